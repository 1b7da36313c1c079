#include "service/matching/plan.h"

#include "collage/layouts.h"
#include "service/matching/collagefit.h"
#include "service/matching/objectfit.h"
#include "service/matching/rearrangements.h"
#include "service/matching/rows.h"
#include "service/matching/tablenote.h"
#include "service/matching/textfit.h"
#include "service/package/geometry.h"
#include "service/reading/points.h"

namespace
{

using Kind = SlideShape::Kind;

// In points, on a slide of the usual size.
constexpr double gap = 12;
constexpr double leadLetters = 22;
constexpr double noteLetters = 12;
constexpr double captionLetters = 14;
constexpr double goodLetters = 19;
constexpr double twoColumnsFrom = 560;

constexpr int fewestInTurns = 3; // pictures of a carousel
constexpr int mostInTurns = 10;
constexpr double mostCutInTurns = 0.4; // of a picture

constexpr int longestHeading = 80; // in Latin letters
constexpr int longestEntry = 70;
constexpr int longestStatement = 220;

template<class Holds>
bool allItems(const Reading& reading, Holds holds)
{
    return std::all_of(reading.items.begin(), reading.items.end(), holds);
}

bool isCollage(const Design& design)
{
    return design.kind == "collage";
}

bool isCarousel(const Design& design)
{
    return design.kind == "carousel";
}

// Each has a caption or a point of its own, and stays beside it.
bool areCaptioned(const Reading& reading)
{
    return (!reading.items.isEmpty() && reading.items.first().object >= 0) ||
           std::any_of(reading.objects.begin(), reading.objects.end(),
                       [](const SlideObject& object) { return !object.caption.isEmpty(); });
}

// Steps only count; arrows and timelines say that one point leads to the next.
bool hasOrderFor(const Design& design, const Reading& reading)
{
    return reading.isOrdered || (reading.isNumbered && design.arrangement == "steps");
}

// A formula or a panorama: beside words it would be a thin strip.
bool isLowPicture(const SlideContent& content, const SlideObject& object)
{
    return kindOf(content, object) == Kind::Picture && isLowStrip(object.box, content.size);
}

bool suitsObjects(const Design& design, const SlideContent& content, const Reading& reading)
{
    const QVector<SlideObject>& objects = reading.objects;
    const bool arePictures = std::all_of(objects.begin(), objects.end(), [&](const SlideObject& object) {
        const Kind kind = kindOf(content, object);
        return kind == Kind::Picture || kind == Kind::Media;
    });
    if (objects.isEmpty() || design.objectCount == 0)
        return objects.isEmpty() && design.objectCount == 0;
    if (isCollage(design) || isCarousel(design))
        return objects.size() >= (isCarousel(design) ? fewestInTurns : 2) &&
               objects.size() <= (isCarousel(design) ? mostInTurns : collageMaxPictures) && !areCaptioned(reading) &&
               std::all_of(objects.begin(), objects.end(),
                           [&](const SlideObject& object) { return kindOf(content, object) == Kind::Picture; });
    if (design.takes == "video")
        return objects.size() == 1 && content.shapes[objects.first().shapes.first()].isFilm &&
               kindOf(content, objects.first()) == Kind::Media;
    const auto isLow = [&](const SlideObject& object) { return isLowPicture(content, object); };
    if (!reading.items.isEmpty() && std::any_of(objects.begin(), objects.end(), isLow))
        return false;
    const bool arePaired = !reading.items.isEmpty() && reading.items.first().object >= 0;
    if (design.objectCount > 1 || arePaired)
        return arePaired && design.objectCount == objects.size();
    if (design.takes == "cutout")
        return arePictures && objects.size() == 1;
    return reading.isCover() || design.takes == "any" || (arePictures && objects.size() == 1);
}

// One text takes all of its points, with the words that lead to them.
bool holdsPassage(const Design& design)
{
    return design.holds == "list" || design.holds == "prose";
}

// What stands above pictures and tables leads to them, and what then stands below says what follows: neither may come
// after the other, nor both to one place. Nor does a picture come between points and the words that lead to them.
bool turnsOrder(const Design& design, const SlideContent& content, const Reading& reading)
{
    const Place* object = design.place("object");
    if (!object || reading.isCover() || reading.items.isEmpty() || reading.objects.isEmpty())
        return false;
    QRectF objects;
    for (const SlideObject& one : reading.objects)
        objects |= one.box;
    bool leads = false, follows = false;
    for (const SlideItem& item : reading.items)
        for (const Passage& passage : item.passages()) {
            const QRectF words = content.shapes[passage.parts.first().shape].seen();
            leads |= words.bottom() <= objects.top();
            follows |= words.top() >= objects.bottom();
        }
    const bool hasTextBelow = std::any_of(design.places.begin(), design.places.end(), [&](const Place& place) {
        return place.role != "object" && place.box.top() >= object->box.bottom();
    });
    const bool partsFromLead = !reading.lead.isEmpty() && !holdsPassage(design) && !follows && hasTextBelow;
    return partsFromLead || (leads && (follows || hasTextBelow));
}

bool suitsItems(const Design& design, const SlideContent& content, const Reading& reading)
{
    const int count = reading.items.size();
    const auto width = [&](const Passages& passages) { return widthOf(textOf(content, passages)); };
    if (reading.hasCentre != (design.structure == "centre"))
        return false;
    if (design.holds == "none")
        return count == 0;
    if (design.holds == "statement")
        return reading.isProse && count == 1 && width(reading.items.first().detail) <= longestStatement;
    if (design.holds == "prose")
        return reading.isProse;
    if (design.holds == "list")
        return design.takes == "cutout" || (count > 0 && (!reading.isProse || design.objects));

    if (design.items != count || (design.ordered && !hasOrderFor(design, reading) && !design.isDiagram()))
        return false;
    const bool isCounted = !allItems(reading, [](const SlideItem& item) {
        return item.number.isEmpty() && item.passages().first().mark != Mark::Number;
    });
    if (isCounted && !(reading.isNumbered && design.numbered))
        return false;
    // A look's own agenda follows the slant or curve of its ground, which leaves no strip for further texts.
    const bool isSignature = design.arrangement == design.look.toLower();
    if (design.holds == "entries" && isSignature && !(reading.lead + reading.note).isEmpty())
        return false;
    if (design.holds == "entries")
        return allItems(reading, [&](const SlideItem& item) {
            return (item.heading.isEmpty() || (!item.separator.isEmpty() && item.detail.size() == 1)) &&
                   width(item.passages()) <= longestEntry * (reading.isNumbered && count > 6 ? 2 : 1);
        });
    if (design.holds == "headed")
        return design.isDiagram() || allItems(reading, [&](const SlideItem& item) {
                   return !item.heading.isEmpty() && width(item.heading) <= longestHeading;
               });
    return design.holds == "points";
}

class Planner
{
public:
    Planner(const SlideContent& content, const Reading& reading, const Design& design, const Stage& stage,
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

    enum Height {
        AsDrawn,
        Whole,  // the items take all of the room, also where the design leaves some of it free
        ByNeed, // so do they, but some of them more than others
    };
    std::optional<Plan> run(Height height)
    {
        m_height = height;
        m_plan.scale = m_scale;
        m_plan.merit = 1;
        m_plan.page = m_plan.body = transformBetween({{}, m_design.slideSize()}, {{}, m_content.size});
        if (!(m_reading.isCover() ? planCover() : planBody()) || !planTitle() || !planObjects())
            return {};
        keepNotesSmall(m_plan, m_content, m_reading, m_stage, m_fitter, m_measure);
        if (m_reading.isCover())
            m_plan.loss = lossOfTitle();
        else if (!isCollage(m_design) && !isCarousel(m_design) && !m_design.isDiagram())
            m_plan.loss = lossOfLetters() + lossOfObjects() + (losesEmphasis() ? 0.3 : 0);
        m_plan.merit -= m_plan.loss + (turnsOrder() ? m_stage.isOwn() ? 0.6 : 0.3 : 0);
        if (m_reading.isCover()) // no matter for the choice, but names must stay readable
            m_plan.loss = std::max(m_plan.loss, lossOfLetters());
        return m_plan;
    }

private:
    // -- against the user's own slide --------------------------------------------------------------------------------

    double lossOfTitle() const
    {
        constexpr double largeAnyway = 44;
        const auto title = std::find_if(m_plan.texts.begin(), m_plan.texts.end(),
                                        [](const PlannedText& text) { return text.place.role == "title"; });
        if (title == m_plan.texts.end())
            return 0;
        const double users =
            std::min(lineOf(m_content, title->paragraphs.first().parts.first()).size, largeAnyway * m_scale);
        return users > 0 ? std::max(0.0, 1 - title->size / users) : 0;
    }

    double lossOfLetters()
    {
        const double largeAnyway = m_reading.isCover() ? 18 : 30;
        // That shows, however large they still are.
        const double muchSmaller = m_stage.isOwn() ? 0.9 : 0.7;
        // Less so in lines that are as long as the user's.
        constexpr double longLines = 0.8, largeInLongLines = 26;
        constexpr int leastOfLine = 30; // few letters can be what counts: a figure, a word of thanks
        double letters = 0, lost = 0, smaller = 0;
        for (const PlannedText& text : m_plan.texts)
            for (const PlannedParagraph& paragraph : text.paragraphs) {
                const double users = lineOf(m_content, paragraph.parts.first()).size;
                if (users <= 0 || text.place.role == "title" || text.place.role == "note")
                    continue;
                const double share = paragraph.size / users;
                const double kept = share < muchSmaller && !m_reading.isCover()
                                        ? share
                                        : std::max(share, std::min(1.0, paragraph.size / m_scale / largeAnyway));
                const int length = std::max(leastOfLine, textOf(m_content, paragraph.parts).size());
                letters += length;
                lost += length * std::max(0.0, 0.95 - kept);
                const double width = m_content.shapes[paragraph.parts.first().shape].box.width();
                const bool isLong = text.place.box.width() >= longLines * width;
                smaller += length * (isLong && share >= longLines && paragraph.size >= largeInLongLines * m_scale
                                         ? 0
                                         : 1 - std::min(1.0, kept));
            }
        const double mean = letters > 0 ? lost / letters : 0;
        m_plan.smaller = m_reading.isCover() || letters == 0 ? 0 : m_stage.isOwn() ? smaller / letters : mean;
        // Small letters beside free room.
        const bool leavesRoom = mean > 0.05 && !m_design.objects && !m_room.isEmpty() && !m_design.drawn.isNull();
        const double used = leavesRoom ? m_plan.body.mapRect(m_design.drawn).height() / m_room.height() : 1;
        return 1.5 * mean + 0.5 * std::max(0.0, 0.75 - used);
    }

    // A figure or a word that stands out among the texts, and wouldn't afterwards.
    bool losesEmphasis() const
    {
        constexpr double much = 1.4;
        constexpr double little = 1.2;
        QVector<std::pair<double, const PlannedParagraph*>> all; // by the user's size
        QVector<double> sizes;
        for (const PlannedText& text : m_plan.texts)
            for (const PlannedParagraph& paragraph : text.paragraphs)
                if (const double users = lineOf(m_content, paragraph.parts.first()).size;
                    users > 0 && text.place.role != "title" && text.place.role != "heading" &&
                    text.place.role != "lead") {
                    all += {users, &paragraph};
                    sizes += paragraph.size;
                }
        if (all.size() < 2)
            return false;
        std::sort(sizes.begin(), sizes.end());
        std::sort(all.begin(), all.end());
        const double usual = all[(all.size() - 1) / 2].first, now = sizes[sizes.size() / 2];
        return std::any_of(all.begin(), all.end(), [&](const auto& one) {
            return one.first > much * usual && one.second->size < little * now && one.second->boldParts == 0;
        });
    }

    double lossOfObjects()
    {
        constexpr double large = 0.15; // of the page; small pictures are ornaments of their points
        double all = 0, loss = 0;
        for (const SlideObject& object : m_reading.objects)
            all += areaOf(object.box);
        for (const PlannedObject& object : qAsConst(m_plan.objects)) {
            const double own = std::max(1.0, areaOf(m_reading.objects[object.object].box));
            const double weight = std::min(1.0, own / (large * m_content.size.width() * m_content.size.height()));
            const double scale = std::sqrt(areaOf(object.box) / own);
            if (object.table) {
                const double users = m_content.shapes[m_reading.objects[object.object].shapes.first()].cellSize;
                if (users > 0)
                    m_plan.leastScale = std::min(m_plan.leastScale, object.table->size / users);
                continue;
            }
            loss += weight * own / std::max(1.0, all) * 1.5 * std::max(0.0, 0.97 - scale);
            if (weight >= 1)
                m_plan.leastScale = std::min(m_plan.leastScale, scale);
        }
        return loss;
    }

    // The points stood above the objects, or at their left, and would follow them, or the other way round.
    bool turnsOrder() const
    {
        if (m_reading.items.isEmpty() || m_reading.objects.isEmpty() || m_reading.items.first().object >= 0)
            return false;
        QRectF texts, objects, textsNow, objectsNow;
        for (const PlannedText& text : m_plan.texts)
            if (text.place.role != "title")
                for (const PlannedParagraph& paragraph : text.paragraphs) {
                    texts |= m_content.shapes[paragraph.parts.first().shape].seen();
                    textsNow |= text.place.box;
                }
        for (const PlannedObject& object : m_plan.objects) {
            objects |= m_reading.objects[object.object].box;
            objectsNow |= object.box;
        }
        const auto isAbove = [](const QRectF& one, const QRectF& other) {
            return one.bottom() < other.center().y() && one.center().y() < other.top();
        };
        const auto isLeft = [](const QRectF& one, const QRectF& other) {
            return one.right() < other.center().x() && one.center().x() < other.left();
        };
        return (isAbove(texts, objects) && isAbove(objectsNow, textsNow)) ||
               (isAbove(objects, texts) && isAbove(textsNow, objectsNow)) ||
               (isLeft(texts, objects) && isLeft(objectsNow, textsNow)) ||
               (isLeft(objects, texts) && isLeft(textsNow, objectsNow));
    }

    // The place as it lies on the user's slide.
    Place placed(Place place) const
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

    bool readsFromRight() const
    {
        return !m_reading.items.isEmpty() && allItems(m_reading, [&](const SlideItem& item) {
            return textOf(m_content, item.passages()).isRightToLeft();
        });
    }

    Place newPlace(const QString& role, const QString& index, double size, const QRectF& box) const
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

    QRectF clearOfFixed(QRectF box) const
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

    bool add(const Place* place, const Paragraphs& paragraphs, double largest = 1000)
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

    bool planTitle()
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

    // -- covers ------------------------------------------------------------------------------------------------------

    bool planCover()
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
        return add(&place, plainParagraphs(byline), above.size);
    }

    // -- the body ----------------------------------------------------------------------------------------------------

    // A text across the room, which takes what it needs from its top or bottom.
    bool addStrip(Place place, const Passages& passages, double mostShare)
    {
        if (passages.isEmpty())
            return true;
        const bool isAtTop = place.role == "lead";
        place.box.setHeight(m_room.height() * mostShare);
        PlannedText text{place, plainParagraphs(passages)};
        for (PlannedParagraph& paragraph : text.paragraphs)
            if (isAtTop && lineOf(m_content, paragraph.parts.first()).bold)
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
            m_room.setTop(text.place.box.bottom() + gap * m_scale);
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

    bool planBody()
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

    bool planPassage()
    {
        const Place* place = m_design.place(m_design.holds);
        const int count = m_reading.items.size();
        const Paragraphs lead = m_design.holds == "statement" ? Paragraphs() : plainParagraphs(m_reading.lead);
        PlannedText text{place ? placed(*place) : Place(),
                         lead + listParagraphs(m_content, m_reading, 0, count, !m_stage.isOwn())};
        if (!place || text.paragraphs.isEmpty())
            return place;
        if (m_stage.isOwn() && !m_design.objects) // large letters don't crowd the page
            text.place.box.setHeight(text.place.box.height() * 0.88);
        QVector<PlannedText> texts;
        if (m_fitter.fit({&text}))
            texts = {text};
        if (const QVector<PlannedText> two = inTwoColumns(text, lead); !two.isEmpty())
            if (texts.isEmpty() || two.first().size >= text.size + 2 ||
                (two.first().size >= text.size && hasShortLines(text)))
                texts = two;
        if (texts.isEmpty() || (m_stage.isOwn() && !m_design.objects && !gains(texts)))
            return false;
        m_plan.texts += texts;

        judgeLetters(texts.first().size);
        judgeLengths(widthOf(textOf(m_content, allPassages())));
        const double filled = texts.first().height / texts.first().place.box.height();
        if (!m_design.objects && m_design.holds != "statement")
            m_plan.merit -= std::max(0.0, 0.55 - filled);
        if (m_design.arrangement == "open" && m_design.holds == "list" && texts.size() == 1)
            m_plan.merit -= 0.1; // much as the user has it
        if (m_design.holds == "list" && !m_design.objects)
            m_plan.merit -= 0.25;
        return true;
    }

    // In the deck's own look nothing but the text changes: its letters are clearly larger, or its points get headings.
    bool gains(const QVector<PlannedText>& texts) const
    {
        constexpr double clearly = 1.2;
        int headings = 0;
        for (const PlannedText& text : texts)
            for (const PlannedParagraph& paragraph : text.paragraphs)
                headings += paragraph.boldParts > 0 && !lineOf(m_content, paragraph.parts.first()).bold;
        return headings > 1 || texts.first().size >= clearly * m_fitter.usersFor(texts.first());
    }

    Passages allPassages() const
    {
        Passages all;
        for (const SlideItem& item : m_reading.items)
            all += item.passages();
        return all;
    }

    bool hasShortLines(const PlannedText& text) const
    {
        return text.paragraphs.size() > 6 &&
               std::all_of(text.paragraphs.begin(), text.paragraphs.end(), [&](auto& one) {
                   return widthOf(textOf(m_content, one.parts)) * one.size * 0.5 < text.place.box.width() * 0.6;
               });
    }

    // Divided between two items, as evenly as can be.
    QVector<PlannedText> inTwoColumns(const PlannedText& whole, const Paragraphs& lead)
    {
        const int count = m_reading.items.size();
        const QRectF box = whole.place.box;
        if (count < 2 || box.width() < twoColumnsFrom * m_scale || m_content.isUpright() || m_reading.isProse ||
            (!lead.isEmpty() && m_design.objects)) // points in the second column would be parted from it
            return {};
        PlannedText first = whole;
        first.place.box.setWidth((box.width() - 2.5 * gap * m_scale) / 2);
        PlannedText second = first;
        second.place.box.moveRight(box.right());
        second.place.shape = 0;
        second.place.index = "6";
        if (readsFromRight())
            std::swap(first.place.box, second.place.box);
        int best = 0; // none yet
        double lowest = 1e9;
        const auto divide = [&](int at) {
            first.paragraphs = lead + listParagraphs(m_content, m_reading, 0, at, !m_stage.isOwn());
            second.paragraphs = listParagraphs(m_content, m_reading, at, count - at, !m_stage.isOwn());
        };
        const auto leads = [&](int item) { // to the next one
            const auto lineAt = [&](int i) {
                return lineOf(m_content, m_reading.items[i].passages().first().parts.first());
            };
            return lineAt(item).bold && !lineAt(item + 1).bold;
        };
        for (int at = std::max(1, count / 2 - 4); at < std::min(count, count / 2 + 5); ++at) {
            if (leads(at - 1))
                continue;
            divide(at);
            m_fitter.set(first, goodLetters * m_scale);
            m_fitter.set(second, goodLetters * m_scale);
            if (const double height = std::max(first.height, second.height + 1); height <= lowest)
                std::tie(best, lowest) = std::pair(at, height);
        }
        if (best == 0) // a heading would be parted from its text
            return {};
        divide(best);
        if (!m_fitter.fit({&first, &second}))
            return {};
        const double above =
            whole.place.anchor == "ctr" ? (box.height() - std::max(first.height, second.height)) / 2 : 0;
        for (PlannedText* column : {&first, &second}) {
            column->place.anchor = "t";
            column->place.box.setTop(box.top() + std::max(0.0, above - 4));
        }
        return {first, second};
    }

    // Diagrams have a heading and a detail for each item; one text takes both where they lie together.
    std::optional<Place> placeForWholeItem(int number) const
    {
        for (const char* role : {"point", "entry", "caption"})
            if (const Place* place = m_design.place(role, number))
                return *place;
        const Place* heading = m_design.place("heading", number);
        const Place* detail = m_design.place("detail", number);
        if (!heading || !detail || heading->ground != detail->ground)
            return {};
        Place place = *heading;
        place.box |= detail->box;
        place.bold = false;
        place.ink = detail->ink;
        place.anchor = place.box.width() > 4 * place.box.height() ? "ctr" : "t";
        return place;
    }

    // Beside its heading a long paragraph would only get narrower.
    bool squeezesParagraphs() const
    {
        constexpr double most = 5.5, wide = 0.5; // lines, and a letter's width by its size
        const Place* heading = m_design.place("heading", 1);
        const Place* detail = m_design.place("detail", 1);
        if (!m_stage.isOwn() || !heading || !detail || heading->box.right() > detail->box.left())
            return false;
        const double width = placed(*detail).box.width();
        return !allItems(m_reading, [&](const SlideItem& item) {
            return std::all_of(item.detail.begin(), item.detail.end(), [&](const Passage& passage) {
                const double size = lineOf(m_content, passage.parts.first()).size;
                return wide * size * widthOf(textOf(m_content, passage.parts)) < most * width;
            });
        });
    }

    bool planItems()
    {
        QVector<PlannedText> headings, texts;
        const bool isHeaded =
            m_design.holds == "headed" && !squeezesParagraphs() && allItems(m_reading, [&](const SlideItem& item) {
                return !item.heading.isEmpty() || (m_reading.hasCentre && &item == &m_reading.items.first());
            });
        int longest = 0, nested = 0;
        for (int i = 0; i < m_reading.items.size(); ++i) {
            const SlideItem& item = m_reading.items[i];
            const Place* heading = m_design.place("heading", i + 1);
            const Place* detail = m_design.place("detail", i + 1);
            if (isHeaded && heading && detail) {
                headings += PlannedText{placed(*heading), plainParagraphs(item.heading)};
                texts += PlannedText{placed(*detail), detailParagraphs(m_content, item)};
            } else if (const std::optional<Place> place = placeForWholeItem(i + 1)) {
                texts += PlannedText{placed(*place), pointParagraphs(m_content, m_reading, i)};
                nested += !item.heading.isEmpty();
            } else {
                return false;
            }
            longest = std::max(longest, widthOf(textOf(m_content, isHeaded ? item.detail : item.passages())));
        }
        const bool hasMarks = std::any_of(texts.begin(), texts.end(), [](const PlannedText& text) {
            return std::any_of(text.paragraphs.begin(), text.paragraphs.end(),
                               [](auto& one) { return one.mark != Mark::None; });
        });
        const QString start = m_plan.mirror ? "r" : "l"; // of a line
        if (hasMarks && texts.first().place.align != start && m_design.objectCount < 2)
            return false;
        for (PlannedText& text : texts)
            text.place.align = hasMarks ? start : text.place.align;
        if (m_height == ByNeed && (m_plan.rows = setInRows(m_content, m_room, headings, texts, m_fitter)).isEmpty())
            return false;
        double largest = m_height == ByNeed ? texts.first().size : 1000;
        if (!fitAlike(headings))
            return false;
        largest = std::min(largest, headings.isEmpty() ? 1000 : headings.first().size);
        if (!fitAlike(texts, largest) || (m_stage.isOwn() && m_reading.isProse && !gains(texts)))
            return false;
        m_plan.texts += headings + texts;

        judgeLetters(texts.first().size + (isHeaded ? 2 * m_scale : 0));
        m_plan.merit += gainOfLetters(texts) + gainOfBands(headings);
        judgeLengths(longest);
        judgeOrder();
        if (nested == m_reading.items.size() && m_design.objectCount < 2)
            m_plan.merit -= 0.15; // there are designs with places for the headings
        const auto isTallBlock = [](const PlannedText& text) {
            return text.place.align == "ctr" && text.height > 4.5 * text.size;
        };
        const auto isTower = [](const PlannedText& heading) { return heading.height > 3 * heading.size; };
        if (std::any_of(headings.begin(), headings.end(), isTower) ||
            std::any_of(texts.begin(), texts.end(), isTallBlock))
            m_plan.merit -= 0.35; // centred lines are for few words
        if (m_design.isDiagram() && m_design.holds == "headed" && !isHeaded)
            m_plan.merit -= 0.15; // and those with one for the whole point
        if (m_stage.isOwn() && std::any_of(texts.begin(), texts.end(), isNarrowParagraph))
            m_plan.merit -= 0.3; // sentences are read in lines
        const auto [lowest, highest] =
            std::minmax_element(texts.begin(), texts.end(), [](auto& a, auto& b) { return a.height < b.height; });
        if (m_height != ByNeed && highest->height > 3.2 * lowest->height && highest->paragraphs.size() > 2)
            m_plan.merit -= 0.45; // equal places for very unequal points
        if (m_design.holds == "entries")
            m_plan.merit += m_reading.type == "contents" ? 0.1 : m_reading.isNumbered ? 0 : -0.05;
        return true;
    }

    static bool isNarrowParagraph(const PlannedText& text)
    {
        constexpr double narrow = 16, mostLines = 3, line = 1.17; // by the size of its letters
        return text.place.box.width() < narrow * text.size &&
               text.height > mostLines * line * text.size * text.paragraphs.size();
    }

    bool fitAlike(QVector<PlannedText>& texts, double largest = 1000)
    {
        QVector<PlannedText*> all;
        for (PlannedText& text : texts)
            all += &text;
        if (all.isEmpty())
            return true;
        const double spacing = texts.first().place.spacing;
        const bool fits = m_fitter.fit(all, largest);
        m_plan.isTight |= texts.first().place.spacing < spacing;
        return fits;
    }

    // Each of its paragraphs is one.
    static bool areLines(const PlannedText& text)
    {
        constexpr double line = 1.25, halfOne = 0.5; // by the size of its letters
        return text.height < (line * text.paragraphs.size() + halfOne) * text.size;
    }

    bool wereLines(PlannedText text)
    {
        const TextPart& first = text.paragraphs.first().parts.first();
        text.place.box = m_content.shapes[first.shape].box;
        return m_fitter.set(text, lineOf(m_content, first).size) && areLines(text);
    }

    // In the deck's own look a slide gains most by larger letters, but not where they break its lines.
    double gainOfLetters(const QVector<PlannedText>& texts)
    {
        constexpr double most = 0.5, weight = 0.4, ofLines = 0.3;
        constexpr double clearly = 1.2; // larger: then narrow cards below a band may break them
        double users = 0, now = 0, broken = 0;
        for (const PlannedText& text : texts) {
            broken += !areLines(text) && wereLines(text);
            for (const PlannedParagraph& paragraph : text.paragraphs) {
                const int length = widthOf(textOf(m_content, paragraph.parts));
                users += length * lineOf(m_content, paragraph.parts.first()).size;
                now += length * paragraph.size;
            }
        }
        if (m_design.arrangement == "heads" && now > clearly * users)
            broken = 0;
        return m_stage.isOwn() && users > 0
                   ? weight * std::clamp(now / users - 1, 0.0, most) - ofLines * broken / texts.size()
                   : 0;
    }

    // Bands above cards are for a few words, and those across the page show as rows do, with less room.
    double gainOfBands(const QVector<PlannedText>& headings) const
    {
        if (m_design.arrangement != "heads")
            return m_stage.isOwn() && m_design.arrangement == "bands" ? -0.06 : 0;
        const bool areShort = std::all_of(headings.begin(), headings.end(), areLines);
        return areShort && !headings.isEmpty() ? 0.25 : -1;
    }

    void judgeLetters(double size) { m_plan.merit -= 0.05 * std::max(0.0, goodLetters - size / m_scale); }

    void judgeLengths(int letters)
    {
        if (letters < m_design.fewestLetters)
            m_plan.merit -= 0.15 + 0.4 * (1 - double(letters) / m_design.fewestLetters);
        if (m_design.mostLetters > 0 && letters > m_design.mostLetters)
            m_plan.merit -= 0.2 + 0.25 * (double(letters) / m_design.mostLetters - 1) * (m_design.items > 1);
    }

    void judgeOrder()
    {
        const bool countsDates = m_stage.isOwn() && m_design.numbered && m_reading.isOrdered && !m_reading.isNumbered;
        if (m_design.ordered)
            m_plan.merit += !hasOrderFor(m_design, m_reading) ? -0.4 : countsDates ? -0.05 : 0.15;
        else if (m_design.numbered && !m_reading.isNumbered)
            m_plan.merit -= 0.08;
    }

    // -- objects -----------------------------------------------------------------------------------------------------

    QVector<Place> objectPlaces() const
    {
        QVector<Place> places;
        for (const Place& place : m_design.places)
            if (place.isObject())
                places += placed(place);
        std::sort(places.begin(), places.end(), [](auto& a, auto& b) { return a.index.toInt() < b.index.toInt(); });
        for (Place& place : places)
            place.box = place.bleeds ? place.box : clearOfFixed(place.box);
        if (places.size() != 1 || m_reading.objects.size() == 1)
            return places;
        const Place one = places.takeFirst();
        for (const QRectF& box : divideAmong(m_content, m_reading, one.box, 1.5 * gap * m_scale)) {
            places += one;
            places.last().box = box;
            places.last().index = QString::number(places.size());
        }
        return places;
    }

    bool planObjects()
    {
        if (isCollage(m_design))
            return planCollage();
        if (isCarousel(m_design))
            return planCarousel();
        const QVector<Place> places = m_reading.objects.isEmpty() ? QVector<Place>() : objectPlaces();
        if (places.size() < m_reading.objects.size())
            return false;
        for (int i = 0; i < m_reading.objects.size(); ++i) {
            Place place = places[i];
            PlannedText caption{newPlace("caption", "4", captionLetters, place.box),
                                plainParagraphs(m_reading.objects[i].caption)};
            // Below a table it is a note, and begins where the cells' words do.
            const bool isNote = kindOf(m_content, m_reading.objects[i]) == Kind::Table;
            const double above = (isNote ? gap : gap / 2) * m_scale;
            caption.place.align = !isNote ? "ctr" : m_plan.mirror ? "r" : "l";
            caption.place.box.setHeight(place.box.height() * 0.2);
            const bool hasCaption = !caption.paragraphs.isEmpty();
            if (hasCaption && (place.bleeds || !m_fitter.fit({&caption})))
                return false;
            place.box.setHeight(place.box.height() - (hasCaption ? caption.height + above : 0));

            const std::optional<PlannedObject> object = fitObject(m_content, m_reading, i, place, m_stage, m_measure);
            if (!object || !judgeObject(*object))
                return false;
            m_plan.objects += *object;
            const double beside = isNote && object->table ? object->table->padding.width() : 0;
            caption.place.box = {place.box.left() + beside, object->box.bottom() + above - 2,
                                 place.box.width() - 2 * beside, caption.height + 2};
            if (hasCaption)
                m_plan.texts += caption;
        }
        evenOut();
        return true;
    }

    // Pictures that were of one size still are.
    void evenOut()
    {
        constexpr double same = 0.03;
        const auto sizeOf = [&](const PlannedObject& one) { return m_reading.objects[one.object].box.size(); };
        const auto areAlike = [&](const PlannedObject& one, const PlannedObject& other) {
            const QSizeF a = sizeOf(one), b = sizeOf(other);
            return kindOf(m_content, m_reading.objects[one.object]) == Kind::Picture &&
                   kindOf(m_content, m_reading.objects[other.object]) == Kind::Picture && !one.isCropped &&
                   !other.isCropped && std::abs(a.width() - b.width()) < same * a.width() &&
                   std::abs(a.height() - b.height()) < same * a.height();
        };
        const QVector<PlannedObject> all = m_plan.objects;
        for (PlannedObject& one : m_plan.objects)
            for (const PlannedObject& other : all)
                if (areAlike(one, other) && other.box.width() < one.box.width())
                    one.box = centredIn(one.box, other.box.size());
    }

    bool planCollage()
    {
        constexpr double leastOfPage = 0.1;
        Place place = placed(*m_design.place("object"));
        place.box = clearOfFixed(place.box);
        if (areaOf(place.box) < leastOfPage * m_content.size.width() * m_content.size.height())
            return false;
        m_plan.collage = fitCollage(m_content, m_reading, place, m_stage, m_plan.objects);
        double filled = 0;
        for (const PlannedObject& object : qAsConst(m_plan.objects))
            filled += areaOf(object.box) / areaOf(place.box);
        m_plan.merit -= 0.3 * std::max(0.0, 0.9 - filled);
        return m_plan.collage.has_value();
    }

    // All pictures share the place, in the form that most of them have. What would lose too much is shown whole.
    bool planCarousel()
    {
        constexpr double narrowest = 0.75;
        constexpr double widest = 2;
        constexpr double leastOfPage = 0.12;
        Place place = placed(*m_design.place("object"));
        place.box = clearOfFixed(place.box);
        QVector<double> forms;
        for (const SlideObject& object : m_reading.objects)
            forms += object.box.width() / std::max(1.0, object.box.height());
        std::sort(forms.begin(), forms.end());
        const double form = std::clamp(forms[forms.size() / 2], narrowest, widest);
        const QRectF frame = centredIn(place.box, QSizeF(form, 1).scaled(place.box.size(), Qt::KeepAspectRatio));
        if (areaOf(frame) < leastOfPage * m_content.size.width() * m_content.size.height())
            return false;
        m_plan.merit -= 0.3 * std::max(0.0, 0.9 - areaOf(frame) / areaOf(place.box));
        place.box = frame;
        for (int i = 0; i < m_reading.objects.size(); ++i) {
            const SlideObject& object = m_reading.objects[i];
            const double own = object.box.width() / std::max(1.0, object.box.height());
            const bool isCut = m_stage.croppable.contains(object.shapes.first()) &&
                               std::min(own / form, form / own) > 1 - mostCutInTurns;
            place.index = QString("1_%1_1").arg(i + 1);
            const QSizeF size = isCut ? frame.size() : object.box.size().scaled(frame.size(), Qt::KeepAspectRatio);
            m_plan.objects += PlannedObject{place, i, centredIn(frame, size), isCut, {}, false};
        }
        return true;
    }

    bool judgeObject(const PlannedObject& object)
    {
        const double weight = 1.0 / m_reading.objects.size();
        const double filled = areaOf(object.box) / areaOf(object.place.box);
        const double scale =
            std::sqrt(areaOf(object.box) / std::max(1.0, areaOf(m_reading.objects[object.object].box)));
        constexpr double ofBrokenRows = 0.15; // with one more line each
        const double least = object.place.bleeds ? 0.97 : m_design.arrangement == "picture-band" ? 0.85 : 0;
        if (filled < least && !m_reading.isCover())
            return false;
        if (object.table)
            m_plan.merit -= weight * (0.05 * std::max(0.0, 15 - object.table->size / m_scale) +
                                      ofBrokenRows * object.table->broken / object.table->heights.size());
        else if (!object.isCropped && !m_reading.isCover())
            m_plan.merit -= weight * std::max(0.0, 0.95 - scale);
        m_plan.merit -= weight * (object.place.fit == "fill" ? 0.6 : 0.25) * std::max(0.0, 0.9 - filled);
        if (object.place.fit == "contain" &&
            m_stage.croppable.contains(m_reading.objects[object.object].shapes.first()) && !m_reading.items.isEmpty())
            m_plan.merit -= weight * 0.2; // there are designs for photos
        return true;
    }

    const SlideContent& m_content;
    const Reading& m_reading;
    const Design& m_design;
    const Stage& m_stage;
    Measure& m_measure;
    const double m_scale;
    TextFitter m_fitter;
    QRectF m_room; // that is left for the arrangement
    Height m_height = AsDrawn;
    Plan m_plan;
};

} // namespace

Reading readingFor(const Design& design, const SlideContent& content, const Reading& reading)
{
    if (design.rearranges)
        return reading;
    if (design.isDiagram())
        return withOnlyPoints(content, reading);
    if (isCollage(design) || isCarousel(design))
        return areCaptioned(reading) ? reading : withPicturesApart(content, reading, design.holds == "none");
    return design.holds == "none" && !reading.items.isEmpty() ? withBodyAsFigure(content, reading) : reading;
}

bool tidies(const Design& design, const SlideContent& content, const Reading& reading)
{
    return design.tidies() &&
           (!reading.items.isEmpty() ||
            std::none_of(reading.objects.begin(), reading.objects.end(),
                         [&](const SlideObject& object) { return kindOf(content, object) == Kind::Table; }));
}

bool suits(const Design& design, const SlideContent& content, const Reading& reading)
{
    if (content.hasControls) // they can't be moved
        return false;
    if (reading.isCover() ? design.kind != reading.type : design.holds == "cover" || design.kind == "table")
        return false;
    if (!reading.isCover() && reading.items.isEmpty() && reading.objects.isEmpty())
        return false; // an empty slide
    if (const Rearrangement* way = rearrangementOf(design))
        return way->suits(content, reading);
    if (tidies(design, content, reading))
        return true;
    if (content.isUpright() && (design.columns > 1 || design.arrangement == "aside") && !reading.isCover())
        return false;
    return suitsObjects(design, content, reading) && !turnsOrder(design, content, reading) &&
           (reading.isCover() || suitsItems(design, content, reading));
}

QRectF roomKeepingForm(const Design& diagram, const QSizeF& drawn, const QRectF& room)
{
    const double most = diagram.rigid ? 1.15 : 1.6;
    const double wider = room.width() / room.height() / (drawn.width() / drawn.height());
    QSizeF size = room.size();
    if (wider > most)
        size.setWidth(size.width() * most / wider);
    else if (wider < 1 / most)
        size.setHeight(size.height() * wider * most);
    return centredIn(room, size);
}

std::optional<Plan> planSlide(const SlideContent& content, const Reading& reading, const Design& design,
                              const Stage& stage, Measure& measure)
{
    if (content.size.isEmpty() || !suits(design, content, reading))
        return {};
    const auto planAt = [&](Planner::Height height) {
        return Planner(content, reading, design, stage, measure).run(height);
    };
    std::optional<Plan> best = planAt(Planner::AsDrawn);
    const double share = design.drawn.height() / design.body.height();
    if (design.objects || design.items < 2 || design.body.isNull())
        return best;
    constexpr double visibly = 1.1; // larger letters
    const auto take = [&](const std::optional<Plan>& other) {
        if (!best || !other) {
            best = best ? best : other;
            return;
        }
        const bool isLarger = other->texts.last().size > visibly * best->texts.last().size;
        if (other->merit > best->merit + (best->isTight || isLarger ? -0.04 : 0.04))
            best = other;
    };
    if (share >= 0.5 && share <= 0.92)
        take(planAt(Planner::Whole));
    if (design.own && !design.isDiagram())
        take(planAt(Planner::ByNeed));
    return best;
}
