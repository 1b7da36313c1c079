/*
 * Copies the design's shapes onto the slide and fits them to the plan and the deck's colours.
 * takeShapes runs each copy through relations, place, row, table room and mirror before it settles
 * the colours, since these depend on where the copy ends up. m_copies keeps each copy under the
 * design's id, while the copy itself gets a new one from m_lastId. m_inks.cover comes last for a
 * copy, so that grounds asked for later include it. writeNumerals works on the finished copies.
 */
#include "service/composing/setting/composer.h"

#include "service/composing/page/shown_colours.h"
#include "service/composing/setting/looks.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

#include <QRegularExpression>

// The parts that a copied element names come along: tags, pictures.
void Composer::takeRelations(pugi::xml_node node)
{
    for (pugi::xml_attribute attribute : node.attributes()) {
        if (qstrncmp(attribute.name(), "r:", 2) != 0)
            continue;
        const auto relation = std::find_if(m_relations.begin(), m_relations.end(),
                                           [&](const Relation& one) { return one.id == attribute.value(); });
        if (relation == m_relations.end())
            continue;
        const QString part = m_slide.adopt(m_work.designFile, relation->target, m_adopted);
        // Assigning to a pugixml attribute sets its value in the document, so the copy now names
        // the slide's own relation.
        attribute = m_slide.relate(m_slide.slide(), relation->type, part).toUtf8().constData();
    }
    for (const pugi::xml_node child : node.children())
        takeRelations(child);
}

// Marks keep their size, and cards their corners. What belongs to no row goes from the first to the last.
void Composer::fitRow(pugi::xml_node shape, int model)
{
    if (m_plan.rows.isEmpty() || !frameOf(shape))
        return;
    const auto& items = m_work.design.shapesOfItems;
    const auto owner =
        std::find_if(items.begin(), items.end(), [&](const QVector<int>& item) { return item.contains(model); });
    const QRectF box = boxOf(shape);
    // Top left goes by the first row and bottom right by the last, so such a shape stretches along
    // with them.
    if (owner == items.end())
        return setBox(
            shape, QRectF(m_plan.rows.first().way.map(box.topLeft()), m_plan.rows.last().way.map(box.bottomRight())));
    // The item's index is the row's, so the plan needs a row for it.
    const QRectF there = m_plan.rows[owner - items.begin()].way.mapRect(box);
    // The value is a share of the shorter side: 20000 on a side of 50 that grows to 100 becomes
    // 10000, which leaves the radius as it was.
    for (const pugi::xml_node corner : descendants(shape, "a:gd")) {
        const double former = QString(corner.attribute("fmla").value()).section(' ', 1).toDouble();
        const double radius = former * std::min(box.width(), box.height());
        set(corner, "fmla", "val " + QString::number(std::lround(radius / std::min(there.width(), there.height()))));
    }
    setBox(shape, isSquare(box) ? centredIn(there, box.size()) : there);
}

void Composer::makeRoomForTable(pugi::xml_node shape) const
{
    if (m_plan.lowered <= 0 || !frameOf(shape))
        return;
    // Shapes that begin at or below the place's bottom less lowered make way. With a bottom of 400
    // and 60 lowered, a shape from 350 to 500 now runs from 410 to 500; its lower edge stays.
    if (QRectF box = boxOf(shape); box.top() >= m_plan.objects.first().place.box.bottom() - m_plan.lowered) {
        box.setTop(box.top() + m_plan.lowered);
        setBox(shape, box);
    }
}

// As in a mirror; words stay readable.
void Composer::turnRound(pugi::xml_node frame)
{
    set(frame, "flipH", int(!frame.attribute("flipH").as_bool()));
    // Mirrored, a turn runs the other way: 2700000 becomes -2700000.
    if (const pugi::xml_attribute turn = frame.attribute("rot"))
        set(frame, "rot", -turn.as_int());
}

// The user's layouts have titles, but not always.
bool Composer::hasPlaceFor(const pugi::xml_node& shape) const
{
    const std::vector<pugi::xml_node> models =
        shapesIn(m_slide.root(m_slide.layout()).child("p:cSld").child("p:spTree"));
    return placeholderKind(shape) == "title" &&
           std::any_of(models.begin(), models.end(), [](auto& model) { return placeholderKind(model) == "title"; });
}

// In white, on full colour.
bool Composer::carriesWords(const Design& design, int panel)
{
    const auto belongs = [&](const Place& place) {
        // Items count from 1. With 0 the index is -1, for which value() gives an empty list, so
        // such a place never matches.
        const QVector<int> item = design.shapesOfItems.value(place.item - 1);
        return place.ink == "bg1" && item.contains(panel) && item.indexOf(panel) < item.indexOf(place.shape);
    };
    return std::any_of(design.places.begin(), design.places.end(), belongs);
}

// In the deck's own look a note keeps the colour of its box.
QColor Composer::fillOfUsers(const QRectF& panel) const
{
    constexpr double visible = 1.05; // contrast
    QColor fill;
    for (const PlannedText& text : m_plan.texts) {
        if (!panel.contains(text.place.box.center()))
            continue;
        const QColor own = m_former.fillOf(m_content.shapes[text.paragraphs.first().parts.first().shape].node);
        // One text without an opaque fill, or two with different ones, and the panel gets none of
        // them.
        if (!own.isValid() || own.alpha() < 255 || (fill.isValid() && own != fill))
            return {};
        fill = own;
    }
    return m_isOwn && fill.isValid() && contrast(fill, m_inks.groundOf(panel)) > visible ? fill : QColor();
}

// One with a warning, say, stays on the slide. Panels beside it leave its colour to it.
bool Composer::hasLoudBox() const
{
    SlideContent boxes;
    for (const int shape : m_reading.fixed)
        if (const SlideShape& one = m_content.shapes[shape]; m_isOwn && one.isPainted && one.hasText())
            boxes.shapes += one;
    return !coloursOfForms(boxes, m_former).isEmpty();
}

QColor Composer::inkOfHeadline() const
{
    return m_reading.title.isEmpty() ? QColor() : lineOf(m_content, m_reading.title.first().parts.first()).ink;
}

// A look's ground lies below all that stays of the slide; in the deck's own look the body lies above it.
void Composer::takeShapes()
{
    constexpr double asYellow = 10; // contrast to black: darkened for white words, it would be brown
    const Design& design = m_work.design;
    set(m_slide.root(m_slide.slide()), "xmlns:r",
        m_work.designFile.root(m_work.designFile.slide()).attribute("xmlns:r").value());
    const std::vector<pugi::xml_node> present = shapesIn(tree());
    // Later siblings are drawn above earlier ones. present was read before the first copy went in,
    // so the copies start above the slide's own shapes or below all of them.
    pugi::xml_node after = m_isOwn && !present.empty() ? present.back() : tree().child("p:grpSpPr");
    const QRectF body = m_plan.body.mapRect(design.body);
    const QColor ground = m_inks.groundOf(body);
    const bool hasWhiteWords =
        std::any_of(design.places.begin(), design.places.end(), [](const Place& place) { return place.ink == "bg1"; });
    const QString accent = hasLoudBox()               ? m_inks.accentOn(ground, inkOfHeadline())
                           : m_isOwn && hasWhiteWords ? m_inks.accentBelowWhite(ground)
                                                      : m_inks.accentOn(ground);
    const bool bearsDarkWords = contrast(m_inks.theme().color(accent), Qt::black) > asYellow;
    // On a drawing or pattern a tint would turn muddy.
    const bool isLight = m_inks.isLight(ground);
    const bool needsOpaqueOnes = m_isOwn && isLight && m_inks.hasArt(body);
    QRectF words; // a bar of the page below them is no part of their paper
    for (const PlannedText& text : m_plan.texts)
        words |= text.place.box;
    const QColor paper = isLight && !words.isEmpty() ? m_inks.groundOf(words) : ground;
    const QString tone = m_isOwn ? m_inks.toneOfPanels(paper, accent) : QString();
    for (const pugi::xml_node model : shapesIn(m_work.designFile.shapeTree())) {
        const bool isOfBody = idOf(model) >= design.firstOfBody;
        if (m_isOwn && !isOfBody)
            continue;
        after = after ? tree().insert_copy_after(model, after) : tree().append_copy(model);
        // Under the model's id, as the copy's own changes on the next line.
        m_copies.insert(idOf(model), after);
        set(identityOf(after), "id", ++m_lastId);
        takeRelations(after);
        // The order counts: fitRow maps the box that fitShape has set, and the mirror takes the
        // result.
        fitShape(after, isOfBody ? m_plan.body : m_plan.page);
        fitRow(after, idOf(model));
        makeRoomForTable(after);
        if (isOfBody && m_plan.mirror && frameOf(after)) {
            setBox(after, mirrored(boxOf(after), *m_plan.mirror));
            if (!is(after, "p:pic")) // arrows point the other way
                turnRound(frameOf(after));
        }
        // On light ground an accent behind white words is exchanged for one that white can be read
        // on, unless it is so bright that it bears dark words.
        if (m_isOwn)
            replaceAccent(after, isLight && carriesWords(design, idOf(model)) && !bearsDarkWords
                                     ? m_inks.readable(accent, Qt::white)
                                     : accent);
        if (m_isOwn && isLight)
            softenTint(after, m_inks.theme().color(accent), paper);
        const pugi::xml_node fill = after.child("p:spPr").child("a:solidFill");
        // A transparent fill marks the panels that may take the user's colour or the tone. The
        // user's colour goes first, then the tone, then an opaque tint.
        const QColor users = fill.first_child().child("a:alpha") ? fillOfUsers(boxOf(after)) : QColor();
        if (users.isValid())
            setFill(after.child("p:spPr"), users.name());
        else if (!tone.isEmpty() && fill.first_child().child("a:alpha"))
            setFill(after.child("p:spPr"), needsOpaqueOnes ? over(m_inks.theme().color(tone), paper).name() : tone);
        else if (needsOpaqueOnes)
            makeOpaque(after, m_inks.theme().color(accent), paper);
        else if (m_isOwn && !isLight)
            strengthenTint(after, m_inks.theme().color(accent), ground);
        // A placeholder other than a title, or a title without one in the layout, stays on as a
        // plain shape.
        if (m_isOwn && placeholderOf(after) && !hasPlaceFor(after))
            applicationPart(after).remove_child("p:ph");
        m_inks.cover(after);
    }
}

QString Composer::numberOf(const SlideItem& item) const
{
    static const QRegularExpression marks("[\\s.()（）、．]");
    // "(3)" and "3." both come out as 3.
    if (!item.number.isEmpty())
        return textOf(m_content, item.number).remove(marks);
    const SlideLine& line = lineOf(m_content, item.passages().first().parts.first());
    // The third of an alphaUc list is C, of another alpha list c. From the 27th on, the lines
    // below decide.
    if (line.numbering.startsWith("alpha") && line.ordinal >= 1 && line.ordinal <= 26)
        return QChar((line.numbering.startsWith("alphaUc") ? 'A' : 'a') + line.ordinal - 1);
    // A list that starts at 1 leaves the design's numbers standing; one that starts at 4 writes 4,
    // 5 and so on.
    const bool countsFromOne = lineOf(m_content, m_reading.items.first().passages().first().parts.first()).ordinal <= 1;
    return countsFromOne ? QString() : QString::number(line.ordinal);
}

// The user's own numbers and letters stand for the design's.
void Composer::writeNumerals()
{
    int counted = 0;
    for (const pugi::xml_node& shape : qAsConst(m_copies)) {
        const std::vector<pugi::xml_node> runs = descendants(shape, "a:r");
        if (runs.empty() || !QString(identityOf(shape).attribute("name").value()).startsWith("Number"))
            continue;
        const pugi::xml_node letters = runs.front().child("a:rPr");
        // Done for unnumbered lists too, whose design numbers stay but still need to be seen on
        // their ground.
        setFill(letters, m_inks.readable(inkOf(letters), m_inks.groundOf(boxOf(shape)), visibleContrast));
        set(textBodyOf(shape).child("a:bodyPr"), "wrap", "none");
        if (!m_reading.isNumbered || counted >= m_reading.items.size())
            continue;
        // counted moves on even if the number is empty, so later copies keep to their items.
        if (const QString number = numberOf(m_reading.items[counted++]); !number.isEmpty())
            runs.front().child("a:t").text() = number.toUtf8().constData();
    }
}
