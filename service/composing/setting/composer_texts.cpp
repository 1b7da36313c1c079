/*
 * Writes the planned texts into their shapes. writeTexts works on a copy of each PlannedText: it
 * finds the design's copy or makes a new box, lets keepTab and the ink methods change the text,
 * and then hands it to the Writer. The shapes to fill come from m_copies, so the design's shapes
 * have to be on the slide before. What it leaves in m_written, m_texts, m_heights and m_heirs
 * serves later steps, and m_headingInk is carried from one text to the next so that headings agree
 * in colour.
 */
#include "service/composing/setting/composer.h"

#include "service/composing/setting/writer.h"
#include "service/matching/choice.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/texts/points.h"

#include <QRegularExpression>

namespace
{

const QString shapeMark = "MH_SHAPE_GUID"; // by which clients know a text again

} // namespace

pugi::xml_node Composer::newShapeFor(const Place& place)
{
    // The id is also part of the name. Spacing is written in thousandths of a percent: 1.1 becomes
    // 110000.
    const int id = ++m_lastId;
    const pugi::xml_node shape = appendTextBox(tree(), id, "Text " + QString::number(id), place.box,
                                               {place.size, place.ink, place.align, place.anchor, place.bold}, {});
    set(descendants(shape, "a:spcPct").front(), "val", std::lround(place.spacing * 100000));
    m_slide.setTags(applicationPart(shape), m_work.design.unitTags(place));
    return shape;
}

void Composer::inheritFromSources(pugi::xml_node shape, const PlannedText& text)
{
    for (const PlannedParagraph& paragraph : text.paragraphs) {
        const pugi::xml_node source = m_content.shapes[paragraph.parts.first().shape].node;
        // A source gives its mark to the first shape that asks, so two shapes don't end up with
        // the same one. Later shapes skip it, even if the first already had a mark and took none.
        if (std::exchange(m_hasHeir[idOf(source)], true))
            continue;
        QMap<QString, QString> tags = m_slide.tags(applicationPart(shape));
        if (const QString mark = m_slide.tags(applicationPart(source)).value(shapeMark);
            !mark.isEmpty() && !tags.contains(shapeMark)) {
            tags[shapeMark] = mark;
            m_slide.setTags(applicationPart(shape), tags);
        }
    }
}

// Where a page shades off, the parts of a list share the ground that suits the user's ink best, and so one ink.
QColor Composer::groundOf(const PlannedText& text) const
{
    constexpr double alike = 1.5; // contrast
    const QColor own = m_inks.groundOf(text.place.box);
    const QColor users = lineOf(m_content, text.paragraphs.first().parts.first()).ink;
    const QColor ink = users.isValid() ? users : m_inks.theme().color("tx1");
    QColor best = own;
    // Only texts of the same role in the deck's own look are compared, and grounds whose contrast
    // to this one is 1.5 or more don't count. The result may be the ground of another text.
    for (const PlannedText& other : m_plan.texts)
        if (m_isOwn && other.place.role == text.place.role)
            if (const QColor ground = m_inks.groundOf(other.place.box);
                contrast(ground, own) < alike && contrast(ground, ink) > contrast(best, ink))
                best = ground;
    return best;
}

// The user's own colour, or one of the deck's. All take that of the first where it can be read.
QString Composer::headingInk(const PlannedText& text)
{
    const QColor ground = groundOf(text);
    // A new ink replaces the shared one, so the texts that follow start from it.
    if (m_headingInk.isEmpty() || contrast(m_inks.theme().color(m_headingInk), ground) < readableContrast)
        m_headingInk = headingInkOn(ground, text);
    return m_headingInk;
}

QString Composer::headingInkOn(const QColor& ground, const PlannedText& text) const
{
    const auto inkOfFirst = [&](const TextParts& parts) { return lineOf(m_content, parts.first()).ink; };
    const QColor users = inkOfFirst(text.paragraphs.first().parts);
    // First choice is the user's ink if it is a real colour and readable. Then m_inks chooses,
    // given the title's ink, and the design's ink is the last resort.
    if (users.isValid() && !isPlain(users) && contrast(users, ground) >= readableContrast)
        return users.name();
    const Passages& title = m_reading.title;
    const QString ink = m_inks.headingInk(title.isEmpty() ? QColor() : inkOfFirst(title.first().parts), ground, users);
    return ink.isEmpty() ? text.place.ink : ink;
}

// Some decks write in another ink than their theme has.
QString Composer::bodyInk(const PlannedText& text) const
{
    const QColor ground = groundOf(text), own = m_inks.theme().color("tx1");
    // A paragraph with a label at its front starts in the label's ink, so the first one without
    // speaks for the body.
    const auto body = std::find_if(text.paragraphs.begin(), text.paragraphs.end(),
                                   [](const PlannedParagraph& one) { return one.boldParts == 0; });
    const PlannedParagraph& first = body == text.paragraphs.end() ? text.paragraphs.first() : *body;
    const SlideLine& line = lineOf(m_content, first.parts.first());
    const bool hasInks = !descendants(line.paragraph, "a:solidFill").empty(); // its words keep them
    const QColor users = line.ink;
    // A plain ink, or a text with colours of its own, has to beat tx1 in contrast; a real colour
    // just has to be readable.
    const bool isBetter = isPlain(users) || hasInks ? contrast(users, ground) > contrast(own, ground)
                                                    : users.isValid() && contrast(users, ground) >= readableContrast;
    return isBetter ? users.name() : text.place.ink;
}

// A word of thanks below a list stays in its colour and in the middle. Returns the contrast that its letters need.
double Composer::keepLookOfNote(PlannedText& text) const
{
    constexpr double nearMiddle = 0.02; // of the page
    const TextPart& first = text.paragraphs.first().parts.first();
    const SlideLine& line = lineOf(m_content, first);
    const SlideShape& source = m_content.shapes[first.shape];
    const QString align = Inheritance(m_slide, source.node).ofParagraph(line.paragraph, "algn").as_string();
    const double fromMiddle = source.box.center().x() - text.place.box.center().x();
    // On a slide 960 wide the margin is 19.2: a centred note 10 off the new middle stays centred,
    // one 30 off doesn't. A right-aligned one may lie further right, but not further left.
    if (const double near = nearMiddle * m_slide.size().width();
        (align == "ctr" && std::abs(fromMiddle) < near) || (align == "r" && fromMiddle > -near))
        text.place.align = align;
    if (!line.ink.isValid() || isPlain(line.ink))
        return readableContrast;
    text.place.ink = line.ink.name();
    const auto lineOfParagraph = [&](const PlannedParagraph& one) -> const SlideLine& {
        return lineOf(m_content, one.parts.first());
    };
    const auto plain = std::find_if(text.paragraphs.begin(), text.paragraphs.end(),
                                    [&](auto& one) { return isPlain(lineOfParagraph(one).ink); });
    if (line.bold && plain != text.paragraphs.end()) { // only its first words are coloured
        text.labels = line.ink.name();
        text.place.ink = lineOfParagraph(*plain).ink.name();
        for (PlannedParagraph& paragraph : text.paragraphs)
            if (lineOfParagraph(paragraph).bold && lineOfParagraph(paragraph).ink == line.ink)
                paragraph.boldParts = paragraph.parts.size();
    }
    // Asks for no more than the user's ink already has, so that this ink meets the demand: a
    // contrast of 2 gives 2 if readableContrast is larger.
    return std::min(readableContrast, contrast(line.ink, m_inks.groundOf(text.place.box)));
}

// A form behind the words above a list, which no others stand on, goes along with them. -1 without one.
int Composer::tabBelow(const TextPart& lead) const
{
    constexpr double highest = 2.5; // of the letters' size
    const SlideShape& source = m_content.shapes[lead.shape];
    const double size = lineOf(m_content, lead).size;
    // Stands for the first letter: at a size of 20 from (100, 50) the point tested is (110, 60),
    // and a tab must be less than 50 high.
    const QRectF line(source.seen().topLeft(), QSizeF(size, size));
    const auto isTab = [&](int shape) {
        const SlideShape& one = m_content.shapes[shape];
        return one.isPainted && !one.hasText() && one.kind == SlideShape::Kind::Text && one.group < 0 &&
               one.box.height() < highest * size && one.box.contains(line.center()) &&
               m_former.fillOf(one.node).isValid();
    };
    const auto tab = std::find_if(m_reading.spent.begin(), m_reading.spent.end(), isTab);
    return tab == m_reading.spent.end() || source.lines.size() < 2 ? -1 : *tab;
}

void Composer::keepTab(pugi::xml_node shape, PlannedText& text)
{
    const TextPart& lead = text.paragraphs.first().parts.first();
    const int tab = m_isOwn && text.place.role == "lead" && text.paragraphs.size() == 1 ? tabBelow(lead) : -1;
    if (tab < 0)
        return;
    // The tab grows with its letters but doesn't shrink with them: from 16 to 24, a tab 200 wide
    // becomes 300, unless the box is narrower.
    const double larger = std::max(1.0, text.size / lineOf(m_content, lead).size);
    QRectF& box = text.place.box;
    box.setWidth(std::min(box.width(), larger * m_content.shapes[tab].box.width()));
    setBox(shape, box);
    setFill(shape.child("p:spPr"), m_former.fillOf(m_content.shapes[tab].node).name());
    pugi::xml_node frame = textBodyOf(shape).child("a:bodyPr");
    const auto point =
        std::find_if(m_plan.texts.begin(), m_plan.texts.end(), [](auto& one) { return one.place.item > 0; });
    if (point != m_plan.texts.end()) // in line with the words below it
        set(frame, "lIns", emu(std::max(0.0, point->place.box.left() - box.left())));
    text.place.anchor = "ctr";
    // From here on groundOf sees the tab's fill, which is why this runs before the inks are
    // chosen.
    m_inks.cover(shape);
}

// Else its letters become smaller by themselves.
void Composer::giveRoom(pugi::xml_node text, double more)
{
    const QString anchor = textBodyOf(text).child("a:bodyPr").attribute("anchor").as_string("t");
    // The box grows away from where the letters are anchored, so they don't move: 6 more is 3
    // above and 3 below in the middle, and 6 above at the bottom.
    const double above = anchor == "ctr" ? more / 2 : anchor == "b" ? more : 0;
    setBox(text, boxOf(text).adjusted(0, -above, 0, more - above));
}

// The theme may have none for these letters, or another than the slide.
void Composer::keepEastAsianFace(pugi::xml_node shape, const TextPart& users)
{
    const pugi::xml_node run = lineOf(m_content, users).paragraph.child("a:r");
    if (!run) // an equation
        return;
    const QString face = Inheritance(m_slide, m_content.shapes[users.shape].node).faceOf(run, "a:ea");
    for (const pugi::xml_node own : descendants(shape, "a:ea"))
        set(own, "typeface", face);
}

void Composer::writeTexts()
{
    constexpr double slack = 0.2; // of the letters' size: room between lines, which the last one doesn't need
    Writer writer(m_content, m_former, m_inks, m_heirs, m_isOwn);
    QSet<int> begun; // items
    for (PlannedText text : m_plan.texts) {
        // Refers to the copy, so the changes to text.place below show here too: an ink set for
        // accent1 is what the test for tx1 sees.
        const Place& place = text.place;
        const pugi::xml_node shape = m_copies.contains(place.shape) ? m_copies[place.shape] : newShapeFor(place);
        // takeShapes may have exchanged the accent in the shape, so its letters tell the ink in
        // use.
        if (m_isOwn && place.ink.startsWith("accent1"))
            text.place.ink = inkOf(descendants(shape, "a:rPr").front());
        keepTab(shape, text);
        const PlannedParagraph& first = text.paragraphs.first();
        // A label followed by more words, or a second paragraph, makes a heading body text as far
        // as its ink goes.
        const bool saysMore =
            text.paragraphs.size() > 1 || (first.boldParts > 0 && first.boldParts < first.parts.size());
        if (m_isOwn && place.ink == "tx1")
            text.place.ink = place.role == "heading" && !saysMore ? headingInk(text) : bodyInk(text);
        const bool hasLabels = std::any_of(text.paragraphs.begin(), text.paragraphs.end(),
                                           [](const PlannedParagraph& one) { return one.boldParts > 0; });
        if (m_isOwn && hasLabels && place.role != "lead")
            text.labels = headingInk(text);
        if (!m_work.face.isEmpty() && place.font == "mn")
            set(descendants(shape, "a:latin").front(), "typeface", m_work.face);
        if (m_isOwn && place.font == "mn")
            keepEastAsianFace(shape, first.parts.first());
        writer.write(shape, text, groundOf(text),
                     !m_isOwn               ? contrastFor(text.size / m_plan.scale, place.bold)
                     : place.role == "note" ? keepLookOfNote(text)
                                            : readableContrast);
        inheritFromSources(shape, text);
        m_written.insert(place.shape);
        // The same surplus that giveRoom adds below: a box of 100 with letters of 20 counts as
        // 104.
        m_heights.insert(idOf(shape), place.box.height() + slack * text.size);
        if (m_isOwn && featureOf(m_work.design) == Feature::wholeSlide)
            giveRoom(shape, slack * text.size);
        m_texts.push_back(shape);
        if (place.item > 0 && !begun.contains(place.item) && text.paragraphs.first().number.isEmpty() &&
            isCounted(textOf(m_content, text.paragraphs.first().parts), place.item))
            removeMarks(place.item);
        // Taken after removeMarks, so that dots that are gone aren't named as companions.
        if (place.item > 0 && !begun.contains(place.item))
            m_heirs.companions.insert(idOf(shape), companionsOf(place.item));
        begun.insert(place.item);
    }
}

// A mere digit is a number where it counts the items; a letter may be a name's first.
bool Composer::isCounted(const QString& text, int item)
{
    static const QRegularExpression letter("^\\(?[A-Za-z]");
    // "B) Costs" fails the first test because of its letter; "2 Teams" passes the second for item
    // 2.
    return (typedNumberLength(text) > 0 && !text.contains(letter)) || text.startsWith(QString::number(item) + ' ');
}

// The dots beside an item that has a number of its own. Discs with the design's numbers stay.
void Composer::removeMarks(int item)
{
    const QVector<int> companions = companionsOf(item);
    const auto isNumber = [&](const pugi::xml_node& copy) {
        return companions.contains(idOf(copy)) &&
               QString(identityOf(copy).attribute("name").value()).startsWith("Number");
    };
    if (std::any_of(m_copies.begin(), m_copies.end(), isNumber))
        return;
    for (const int id : companions)
        for (auto copy = m_copies.begin(); copy != m_copies.end(); ++copy)
            if (idOf(*copy) == id && QString(identityOf(*copy).attribute("name").value()).startsWith("Mark")) {
                copy->parent().remove_child(*copy);
                // Without the entry, companionsOf no longer finds the removed shape. Erasing
                // invalidates the iterator, so the loop has to be left at once.
                m_copies.erase(copy);
                break;
            }
}

QVector<int> Composer::companionsOf(int item) const
{
    const QVector<Place>& places = m_work.design.places;
    QVector<int> ids;
    // Gives the ids of the copies, not the design's, and leaves out shapes that hold texts. Items
    // count from 1, so 0 gives an empty list.
    for (const int shape : m_work.design.shapesOfItems.value(item - 1))
        if (m_copies.contains(shape) &&
            std::none_of(places.begin(), places.end(), [&](auto& one) { return one.shape == shape; }))
            ids += idOf(m_copies[shape]);
    return ids;
}
