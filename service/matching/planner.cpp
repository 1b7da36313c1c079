#include "service/matching/planner.h"

#include "service/matching/fitting/tablenote.h"
#include "service/matching/suiting.h"
#include "service/package/geometry.h"
#include "service/reading/texts/points.h"

namespace
{

// In points, on a slide of the usual size.
constexpr double leadLetters = 22;
constexpr double noteLetters = 12;

} // namespace

Planner::Planner(const SlideContent& content, const Reading& reading, const Design& design, const Stage& stage,
                 Measure& measure)
    : m_content(content)
    , m_reading(reading)
    , m_design(design)
    , m_stage(stage)
    , m_measure(measure)
    , m_scale(stage.isOwn() ? content.scale() : scaleBetween(design.slideSize(), content.size))
    , m_fitter(content, stage, m_scale, measure)
{
}

std::optional<Plan> Planner::run(Height height)
{
    m_height = height;
    m_plan.scale = m_scale;
    m_plan.merit = 1;
    m_plan.page = m_plan.body = transformBetween({{}, m_design.slideSize()}, {{}, m_content.size});
    if (!(m_reading.isCover() ? planCover() : planBody()) || !planTitle() || !planObjects())
        return {};
    keepNotesSmall(m_plan, m_content, m_reading, m_stage, m_fitter, m_measure);
    if (m_reading.isCover())
        m_plan.loss = lossOfTitle() + lossOfObjects();
    else if (!isCollage(m_design) && !isCarousel(m_design) && !m_design.isDiagram())
        m_plan.loss = lossOfLetters() + lossOfObjects() + (losesEmphasis() ? 0.3 : 0);
    m_plan.merit -= m_plan.loss + (turnsOrder() ? m_stage.isOwn() ? 0.6 : 0.3 : 0);
    if (m_reading.isCover()) // no matter for the choice, but names must stay readable
        m_plan.loss = std::max(m_plan.loss, lossOfLetters());
    return m_plan;
}

// The place as it lies on the user's slide.
Place Planner::placed(Place place) const
{
    const bool isOfBody = place.shape >= m_design.firstOfBody && !place.bleeds;
    const QTransform& transform = isOfBody ? m_plan.body : m_plan.page;
    const bool isInRound = isSquare(place.box) && place.align == "ctr" && place.anchor == "ctr"; // which stays so
    place.box = isInRound ? mappedInForm(transform, place.box) : transform.mapRect(place.box);
    if (isOfBody && m_plan.mirror) {
        place.box = mirrored(place.box, *m_plan.mirror);
        place.align = place.align == "l" ? "r" : place.align == "r" ? "l" : place.align;
    }
    return place;
}

bool Planner::readsFromRight() const
{
    return !m_reading.items.isEmpty() && allItems(m_reading, [&](const SlideItem& item) {
        return textOf(m_content, item.passages()).isRightToLeft();
    });
}

Place Planner::newPlace(const QString& role, const QString& index, double size, const QRectF& box) const
{
    Place place;
    place.role = role;
    place.type = "f";
    place.index = index;
    place.size = size;
    place.ink = "tx1";
    place.box = box;
    return place;
}

QRectF Planner::clearOfFixed(QRectF box) const
{
    constexpr double besideBoxes = 26; // which panels would crowd
    for (const int shape : m_reading.fixed) {
        const SlideShape& one = m_content.shapes[shape];
        const bool isBox = m_stage.isOwn() && one.isPainted && one.hasText();
        if (!one.isHidden && !m_content.isHiddenMark(shape))
            box = clearOf(box, grown(one.seen(), (isBox ? besideBoxes : gap / 2) * m_scale));
    }
    return box;
}

bool Planner::add(const Place* place, const Paragraphs& paragraphs, double largest)
{
    if (paragraphs.isEmpty())
        return true;
    if (!place)
        return false;
    PlannedText text{placed(*place), paragraphs};
    text.place.box = clearOfFixed(text.place.box);
    if (!m_fitter.fit({&text}, largest))
        return false;
    m_plan.texts += text;
    return true;
}

bool Planner::planTitle()
{
    if (m_reading.title.isEmpty() && !m_stage.isOwn() && m_design.arrangement == "aside")
        return false; // a panel with nothing on it
    if ((m_stage.isOwn() && !m_reading.isCover()) || m_reading.title.isEmpty())
        return true;
    const Place* place = m_design.place("title");
    if (!add(place, plainParagraphs(m_reading.title)))
        return false;
    PlannedText& title = m_plan.texts.last();
    m_plan.merit -= std::max(0.0, 0.8 - title.size / (place->size * m_scale));
    // A little smaller is better than a line for one word.
    PlannedText smaller = title;
    if (const double size = std::round(title.size * 0.88); size >= m_fitter.smallestFor(title) + 6 * m_scale &&
                                                           m_fitter.set(smaller, size) &&
                                                           smaller.height < title.height * 0.7)
        title = smaller;
    return true;
}

bool Planner::planCover()
{
    if (m_stage.isOwn())
        m_plan.page = m_plan.body = transformBetween(m_design.body, m_stage.room);
    const Place* number = m_design.place("number");
    if (number && m_reading.number.isEmpty())
        m_plan.merit -= 0.15;
    Passages subtitle = m_reading.subtitle, byline = m_reading.byline;
    if (!number && !m_reading.number.isEmpty())
        std::tie(subtitle, byline) = std::pair(m_reading.number, subtitle + byline);
    if ((number && !add(number, plainParagraphs(m_reading.number))) ||
        !add(m_design.place("subtitle"), plainParagraphs(subtitle)))
        return false;
    if (byline.isEmpty())
        return true;
    if (!m_design.place("byline"))
        return false;

    // The byline begins right below the subtitle, and may reach down as far as the ground is the same.
    Place place = *m_design.place("byline");
    PlannedText& above = m_plan.texts.last();
    if (above.place.anchor == "t") {
        above.place.box.setHeight(std::min(above.place.box.height(), above.height + 6 * m_scale));
        place.box.setTop(m_plan.page.inverted().map(above.place.box.bottomLeft()).y() + 4);
    }
    place.box.setHeight(place.box.height() + (m_design.objects ? 0 : 24));
    // Names that the user writes as large as what stands above them matter as much.
    const double users = lineOf(m_content, byline.first().parts.first()).size;
    const double usersAbove = lineOf(m_content, subtitle.first().parts.first()).size;
    if (users > 0 && usersAbove > 0)
        place.size = std::max(place.size, above.size / m_scale * std::min(1.0, users / usersAbove));
    return add(&place, plainParagraphs(byline), above.size);
}

// A text across the room, which takes what it needs from its top or bottom.
bool Planner::addStrip(Place place, const Passages& passages, double mostShare)
{
    if (passages.isEmpty())
        return true;
    const bool isAtTop = place.role == "lead";
    place.box.setHeight(m_room.height() * mostShare);
    PlannedText text{place, plainParagraphs(passages)};
    // In the deck's own look it stands bare among panels, where plain letters would be lost.
    const bool isHeading =
        m_stage.isOwn() && passages.size() == 1 && widthOf(textOf(m_content, passages.first().parts)) <= shortLine;
    for (PlannedParagraph& paragraph : text.paragraphs)
        if (isAtTop && (lineOf(m_content, paragraph.parts.first()).bold || isHeading))
            paragraph.boldParts = paragraph.parts.size();
    constexpr double mostOfNote = 0.2; // of the room
    if (m_stage.isOwn() && !isAtTop) { // in letters of the user's size
        m_fitter.set(text, m_fitter.usersFor(text));
        text.place.box.setHeight(
            std::max(text.place.box.height(), std::min(text.height + 1, mostOfNote * m_room.height())));
    }
    double largest = 1000;
    for (const PlannedText& other : qAsConst(m_plan.texts)) // at the other end
        if (m_fitter.usersFor(text) <= m_fitter.usersFor(other))
            largest = other.size;
    if (!m_fitter.fit({&text}, largest))
        return false;
    text.place.box.setHeight(text.height + 2);
    if (isAtTop) {
        const double air = passages.size() > 1 ? text.size : 0; // else the last line would seem to lead alone
        m_room.setTop(text.place.box.bottom() + std::max(gap * m_scale, air));
    } else {
        text.place.box.moveBottom(m_room.bottom());
        text.place.anchor = "b";
        constexpr double source = 1.25 * noteLetters; // which may stick to a table
        // Else it would seem to be one of the points.
        const double air = m_reading.objects.isEmpty() || text.size > source * m_scale ? text.size : 0;
        m_room.setBottom(text.place.box.top() - std::max(gap / 2 * m_scale, air));
    }
    m_plan.texts += text;
    return true;
}

bool Planner::planBody()
{
    QRectF drawn = m_design.body;
    for (const Place& place : m_design.body.isNull() ? m_design.places : QVector<Place>())
        drawn |= place.box;
    const QRectF whole = m_stage.isOwn() ? m_stage.room : m_plan.page.mapRect(drawn);
    m_room = clearOfFixed(whole);
    if (areaOf(m_room) < areaOf(whole) * (m_stage.isOwn() ? 0.25 : 0.6))
        return false;

    const bool isPassage = holdsPassage(m_design);
    if (!addStrip(newPlace("note", "3", noteLetters, m_room), m_reading.note, 0.13) ||
        (!isPassage && !addStrip(newPlace("lead", "2", leadLetters, m_room), m_reading.lead, 0.22)))
        return false;
    if (m_height != AsDrawn)
        drawn = {drawn.left(), m_design.drawn.top(), drawn.width(), m_design.drawn.height()};
    if (m_design.isDiagram()) {
        const QRectF kept = roomKeepingForm(m_design, drawn.size(), m_room);
        const double stretch = kept.width() * drawn.height() / (kept.height() * drawn.width());
        m_plan.merit -= 0.5 * (1 - areaOf(kept) / areaOf(m_room)) + 0.3 * std::abs(std::log(stretch));
        m_room = kept;
    }
    m_plan.body = transformBetween(drawn, m_room);
    if (m_stage.isOwn() && m_reading.objects.isEmpty() && readsFromRight())
        m_plan.mirror = m_room.center().x();
    if (m_design.holds == "none")
        return true;
    return isPassage || m_design.holds == "statement" ? planPassage() : planItems();
}
