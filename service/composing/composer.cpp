/*
 * Rewrites a slide's markup after a finished plan: copies of the design's shapes go into its tree,
 * the words are written into them, pictures and tables move to their places, and what was taken
 * over is removed. compose does this in one run of Composer, whose steps share the copies, found
 * by their ids in the design, the last id given out, and the record of which new shape follows
 * which former one. In the deck's own look the master, footers and logos stay as they are.
 * dressTables is the smaller job: it fits and colours tables where they stand. Both return heights
 * by shape id.
 */
#include "service/composing/composer.h"

#include "service/composing/collagerecord.h"
#include "service/composing/logos.h"
#include "service/composing/looks.h"
#include "service/composing/objects.h"
#include "service/composing/ownlook.h"
#include "service/composing/shown_colours.h"
#include "service/composing/tables.h"
#include "service/composing/turns.h"
#include "service/composing/writer.h"
#include "service/matching/choice.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/points.h"

#include <QRegularExpression>

namespace
{

using Kind = SlideShape::Kind;

// Tags that begin like this are replaced as a group in withTagsOf; those with other names, such as
// shapeMark, survive.
const QString ourTags = "OVO_VQ_";
const QString carouselType = "OVO_VQ_UNIT_FLASH_PICTURE_TYPE";
const QString shapeMark = "MH_SHAPE_GUID"; // by which clients know a text again

// Drops all of our tags first, so that none of a former design is left where the new one has no
// such tag. The design's tags win over others of the same name.
QMap<QString, QString> withTagsOf(QMap<QString, QString> tags, const QMap<QString, QString>& design)
{
    for (auto tag = tags.begin(); tag != tags.end();)
        tag = tag.key().startsWith(ourTags) ? tags.erase(tag) : std::next(tag);
    tags.insert(design);
    return tags;
}

// A row may eat up its padding.
double mostHeight(const TableFit& table)
{
    // The padding counts above and below: a total of 200 with a padding of 4 gives 208.
    return table.total().height() + 2 * table.padding.height();
}

// Made for a single run on one slide. It holds references to the slide, the composition and the
// plan, which must outlive it, and m_content keeps nodes of the very tree that is being changed.
class Composer
{
public:
    Composer(SlideFile& slide, const Composition& composition, const Plan& plan)
        : m_slide(slide)
        , m_work(composition)
        , m_content(composition.content)
        , m_reading(composition.reading)
        , m_plan(plan)
        , m_isOwn(isForOwnLook(composition.design))
        , m_former(slide)
        , m_inks(m_isOwn ? m_former : Theme(composition.designFile), m_content.size, composition.bare)
        , m_lastId(slide.lastShapeId())
    {
        // A slide in its own look may use colours that its theme lacks; the inks learn them before
        // any is chosen.
        if (m_isOwn)
            m_inks.takeColoursOf(m_content);
    }

    // The order matters. Shapes are freed before the layout goes that they inherit from, copies
    // exist before words and objects look for them, and the former shapes are removed only after
    // their words have been written.
    Heights run()
    {
        freeFromLayout();
        // Read while the former layout is still there, but placed near the end, when it is known
        // what room the rest has taken.
        const QVector<Logo> logos = m_isOwn ? QVector<Logo>() : logosBehind(m_slide);
        if (!m_isOwn)
            takeLook();
        takeShapes();
        writeNumerals();
        writeTexts();
        placeObjects();
        if (!m_isOwn) {
            placeFooters();
            keepFixedWordsLegible();
        }
        placeLogos(logos);
        removeWhatIsLeft();
        markSlide();
        // m_heirs is complete only now: writeTexts and the writer fill it.
        passEffects(m_slide.root(m_slide.slide()), m_heirs);
        if (!m_turns.isEmpty())
            letTakeTurns(m_slide.root(m_slide.slide()), m_turns, m_work.design.variant);
        // Comes last, when no more relations are added and no more shapes removed.
        m_slide.removeUnused();
        return m_heights;
    }

private:
    pugi::xml_node tree() const { return m_slide.shapeTree(); }

    void takeLook()
    {
        // A shared map of adopted parts is read before the master is taken and written back after
        // it, so that whoever shares it knows of this master. takeRelations goes on with
        // m_adopted.
        if (m_work.masters)
            m_adopted = *m_work.masters;
        takeMaster(m_slide, m_work.designFile, m_adopted);
        if (m_work.masters)
            *m_work.masters = m_adopted;
    }

    void freeFromLayout()
    {
        // Objects are always freed, as they move. Fixed shapes and grounds lose their layout only
        // in a new look. Footers are not among them: placeFooters ties those to the new layout.
        QVector<int> shapes = m_isOwn ? QVector<int>() : m_reading.fixed + m_reading.grounds;
        for (const SlideObject& object : m_reading.objects)
            shapes += object.shapes;
        for (const int shape : qAsConst(shapes))
            Inheritance(m_slide, m_content.shapes[shape].node).standAlone(m_isOwn);
    }

    // -- the design's own shapes -------------------------------------------------------------------------------------

    // The parts that a copied element names come along: tags, pictures.
    void takeRelations(pugi::xml_node node)
    {
        for (pugi::xml_attribute attribute : node.attributes()) {
            // Attributes such as r:embed or r:id hold the id of a relation of the design's slide.
            // In the user's slide the same id may be absent or mean another part, so it has to be
            // made anew.
            if (qstrncmp(attribute.name(), "r:", 2) != 0)
                continue;
            const auto relation = std::find_if(m_relations.begin(), m_relations.end(),
                                               [&](const Relation& one) { return one.id == attribute.value(); });
            if (relation == m_relations.end())
                continue;
            const QString part = m_slide.adopt(m_work.designFile, relation->target, m_adopted);
            // The loop variable is only a handle: assigning a string to it changes the value in
            // the document.
            attribute = m_slide.relate(m_slide.slide(), relation->type, part).toUtf8().constData();
        }
        for (const pugi::xml_node child : node.children())
            takeRelations(child);
    }

    // Marks keep their size, and cards their corners. What belongs to no row goes from the first to the last.
    void fitRow(pugi::xml_node shape, int model)
    {
        if (m_plan.rows.isEmpty() || !frameOf(shape))
            return;
        const auto& items = m_work.design.shapesOfItems;
        // The position of the item that holds the shape is also the position of its row in the
        // plan.
        const auto owner =
            std::find_if(items.begin(), items.end(), [&](const QVector<int>& item) { return item.contains(model); });
        const QRectF box = boxOf(shape);
        // With the upper corner moved as the first row and the lower one as the last, such a shape
        // spans all rows: if the first stays and the last goes down by 40, a line beside them
        // becomes 40 longer.
        if (owner == items.end())
            return setBox(shape, QRectF(m_plan.rows.first().way.map(box.topLeft()),
                                        m_plan.rows.last().way.map(box.bottomRight())));
        const QRectF there = m_plan.rows[owner - items.begin()].way.mapRect(box);
        for (const pugi::xml_node corner : descendants(shape, "a:gd")) {
            // The format gives a corner as a share of the shorter side, so a constant radius needs
            // a new share. With "val 10000" and a shorter side of 100 that becomes 50, the value
            // must be 20000.
            const double former = QString(corner.attribute("fmla").value()).section(' ', 1).toDouble();
            const double radius = former * std::min(box.width(), box.height());
            set(corner, "fmla",
                "val " + QString::number(std::lround(radius / std::min(there.width(), there.height()))));
        }
        setBox(shape, isSquare(box) ? centredIn(there, box.size()) : there);
    }

    void makeRoomForTable(pugi::xml_node shape) const
    {
        if (m_plan.lowered <= 0 || !frameOf(shape))
            return;
        // The bottom of the table's place less `lowered` is where it ended before it was moved
        // down. If it ends at 400 now and was lowered by 50, shapes that begin at 350 or below
        // make room. Only their top moves: a panel from 360 to 500 then goes from 410 to 500.
        if (QRectF box = boxOf(shape); box.top() >= m_plan.objects.first().place.box.bottom() - m_plan.lowered) {
            box.setTop(box.top() + m_plan.lowered);
            setBox(shape, box);
        }
    }

    // As in a mirror; words stay readable.
    static void turnRound(pugi::xml_node frame)
    {
        set(frame, "flipH", int(!frame.attribute("flipH").as_bool()));
        if (const pugi::xml_attribute turn = frame.attribute("rot"))
            set(frame, "rot", -turn.as_int());
    }

    // The user's layouts have titles, but not always.
    bool hasPlaceFor(const pugi::xml_node& shape) const
    {
        const std::vector<pugi::xml_node> models =
            shapesIn(m_slide.root(m_slide.layout()).child("p:cSld").child("p:spTree"));
        // Placeholders of other kinds get false even where the layout has the same kind;
        // takeShapes then turns them into ordinary shapes.
        return placeholderKind(shape) == "title" &&
               std::any_of(models.begin(), models.end(), [](auto& model) { return placeholderKind(model) == "title"; });
    }

    // In white, on full colour.
    static bool carriesWords(const Design& design, int panel)
    {
        const auto belongs = [&](const Place& place) {
            // Items count from 1. For a place of no item, with 0, value(-1) gives an empty list,
            // and nothing matches.
            const QVector<int> item = design.shapesOfItems.value(place.item - 1);
            // An item lists its shapes from the lowest up, so the panel must come before the shape
            // with the words. With {12, 13} and words in 13, only 12 carries them.
            return place.ink == "bg1" && item.contains(panel) && item.indexOf(panel) < item.indexOf(place.shape);
        };
        return std::any_of(design.places.begin(), design.places.end(), belongs);
    }

    // In the deck's own look a note keeps the colour of its box.
    QColor fillOfUsers(const QRectF& panel) const
    {
        constexpr double visible = 1.05; // contrast
        QColor fill;
        for (const PlannedText& text : m_plan.texts) {
            if (!panel.contains(text.place.box.center()))
                continue;
            const QColor own = m_former.fillOf(m_content.shapes[text.paragraphs.first().parts.first().shape].node);
            // A panel can show one colour only. If one text had no opaque fill, or two had
            // different ones, none is taken over.
            if (!own.isValid() || own.alpha() < 255 || (fill.isValid() && own != fill))
                return {};
            fill = own;
        }
        // A fill that can hardly be told from the ground would make the panel vanish; the design's
        // tint is used then.
        return m_isOwn && fill.isValid() && contrast(fill, m_inks.groundOf(panel)) > visible ? fill : QColor();
    }

    // One with a warning, say, stays on the slide. Panels beside it leave its colour to it.
    bool hasLoudBox() const
    {
        SlideContent boxes;
        // Outside of the deck's own look nothing is collected here.
        for (const int shape : m_reading.fixed)
            if (const SlideShape& one = m_content.shapes[shape]; m_isOwn && one.isPainted && one.hasText())
                boxes.shapes += one;
        return !coloursOfForms(boxes, m_former).isEmpty();
    }

    QColor inkOfHeadline() const
    {
        return m_reading.title.isEmpty() ? QColor() : lineOf(m_content, m_reading.title.first().parts.first()).ink;
    }

    // A look's ground lies below all that stays of the slide; in the deck's own look the body lies above it.
    void takeShapes()
    {
        constexpr double asYellow = 10; // contrast to black: darkened for white words, it would be brown
        const Design& design = m_work.design;
        set(m_slide.root(m_slide.slide()), "xmlns:r",
            m_work.designFile.root(m_work.designFile.slide()).attribute("xmlns:r").value());
        const std::vector<pugi::xml_node> present = shapesIn(tree());
        // Each copy is inserted after the one before, which keeps the design's own stacking. In a
        // new look the first goes right behind the properties at the head of the tree, and so
        // below every shape of the user.
        pugi::xml_node after = m_isOwn && !present.empty() ? present.back() : tree().child("p:grpSpPr");
        const QRectF body = m_plan.body.mapRect(design.body);
        const QColor ground = m_inks.groundOf(body);
        const bool hasWhiteWords = std::any_of(design.places.begin(), design.places.end(),
                                               [](const Place& place) { return place.ink == "bg1"; });
        // The first case that holds decides: a loud box counts before white words, and both matter
        // only in the deck's own look.
        const QString accent = hasLoudBox()               ? m_inks.accentOn(ground, inkOfHeadline())
                               : m_isOwn && hasWhiteWords ? m_inks.accentBelowWhite(ground)
                                                          : m_inks.accentOn(ground);
        // An accent as light as this stays as it is even under words that the design has in white.
        const bool bearsDarkWords = contrast(m_inks.theme().color(accent), Qt::black) > asYellow;
        // On a drawing or pattern a tint would turn muddy.
        const bool isLight = m_inks.isLight(ground);
        const bool needsOpaqueOnes = m_isOwn && isLight && m_inks.hasArt(body);
        const QString tone = m_isOwn ? m_inks.toneOfPanels(ground, accent) : QString();
        for (const pugi::xml_node model : shapesIn(m_work.designFile.shapeTree())) {
            const bool isOfBody = idOf(model) >= design.firstOfBody;
            // Shapes with ids below firstOfBody are the design's title and surroundings, for which
            // this deck has its own. m_copies then has no entry for them, so later steps must
            // reckon with a missing copy.
            if (m_isOwn && !isOfBody)
                continue;
            after = after ? tree().insert_copy_after(model, after) : tree().append_copy(model);
            // Kept under the id that it has in the design, for places and items name it so. On the
            // slide it gets a new number, as its own may be in use there.
            m_copies.insert(idOf(model), after);
            set(identityOf(after), "id", ++m_lastId);
            takeRelations(after);
            // Each of these steps starts from the box that the last one left: first onto the
            // user's page, then to its row, then down for the table. The mirror comes last, since
            // the rows and the table's place are compared with boxes that are not yet mirrored.
            fitShape(after, isOfBody ? m_plan.body : m_plan.page);
            fitRow(after, idOf(model));
            makeRoomForTable(after);
            if (isOfBody && m_plan.mirror && frameOf(after)) {
                setBox(after, mirrored(boxOf(after), *m_plan.mirror));
                if (!is(after, "p:pic")) // arrows point the other way
                    turnRound(frameOf(after));
            }
            if (m_isOwn)
                replaceAccent(after, isLight && carriesWords(design, idOf(model)) && !bearsDarkWords
                                         ? m_inks.readable(accent, Qt::white)
                                         : accent);
            // A solid fill with an alpha value is a tint. The first that applies replaces it: the
            // fill of the user's own box, then the tone for panels. What gets neither is made
            // opaque where art would show through, or strengthened on a dark ground.
            const pugi::xml_node fill = after.child("p:spPr").child("a:solidFill");
            const QColor users = fill.first_child().child("a:alpha") ? fillOfUsers(boxOf(after)) : QColor();
            if (users.isValid())
                setFill(after.child("p:spPr"), users.name());
            else if (!tone.isEmpty() && fill.first_child().child("a:alpha"))
                setFill(after.child("p:spPr"),
                        needsOpaqueOnes ? over(m_inks.theme().color(tone), ground).name() : tone);
            else if (needsOpaqueOnes)
                makeOpaque(after, m_inks.theme().color(accent), ground);
            else if (m_isOwn && !isLight)
                strengthenTint(after, m_inks.theme().color(accent), ground);
            // A placeholder without a counterpart in the layout would have nothing to inherit
            // from; without the mark it is an ordinary shape.
            if (m_isOwn && placeholderOf(after) && !hasPlaceFor(after))
                applicationPart(after).remove_child("p:ph");
            // Only now does the copy have its final box and fill.
            m_inks.cover(after);
        }
    }

    // An empty result means that the design's own numeral may stay. A typed number loses its
    // brackets and dots, so "(2)" becomes "2".
    QString numberOf(const SlideItem& item) const
    {
        static const QRegularExpression marks("[\\s.()（）、．]");
        if (!item.number.isEmpty())
            return textOf(m_content, item.number).remove(marks);
        const SlideLine& line = lineOf(m_content, item.passages().first().parts.first());
        // The third paragraph of an alphaLc list gives 'c'. Beyond 26 there is no single letter,
        // and the ordinal is written as a number if the list doesn't begin at one.
        if (line.numbering.startsWith("alpha") && line.ordinal >= 1 && line.ordinal <= 26)
            return QChar((line.numbering.startsWith("alphaUc") ? 'A' : 'a') + line.ordinal - 1);
        // The first item decides for the whole list. One that begins at 4 writes 4, 5 and so on
        // over the design's numerals; one that begins at 1 leaves them.
        const bool countsFromOne =
            lineOf(m_content, m_reading.items.first().passages().first().parts.first()).ordinal <= 1;
        return countsFromOne ? QString() : QString::number(line.ordinal);
    }

    // The user's own numbers and letters stand for the design's.
    void writeNumerals()
    {
        // The copies are sorted by their ids in the design, so the first shape called "Number" is
        // taken for the first item, the second for the next. Numerals beyond the last item keep
        // their text.
        int counted = 0;
        for (const pugi::xml_node& shape : qAsConst(m_copies)) {
            const std::vector<pugi::xml_node> runs = descendants(shape, "a:r");
            if (runs.empty() || !QString(identityOf(shape).attribute("name").value()).startsWith("Number"))
                continue;
            const pugi::xml_node letters = runs.front().child("a:rPr");
            // The colour is corrected even where the items have no numbers, since the numeral
            // itself stays. Without wrapping, a longer number such as 12 can't break into two
            // lines.
            setFill(letters, m_inks.readable(inkOf(letters), m_inks.groundOf(boxOf(shape)), visibleContrast));
            set(textBodyOf(shape).child("a:bodyPr"), "wrap", "none");
            if (!m_reading.isNumbered || counted >= m_reading.items.size())
                continue;
            if (const QString number = numberOf(m_reading.items[counted++]); !number.isEmpty())
                runs.front().child("a:t").text() = number.toUtf8().constData();
        }
    }

    // -- texts -------------------------------------------------------------------------------------------------------

    pugi::xml_node newShapeFor(const Place& place)
    {
        const int id = ++m_lastId;
        // Appended at the end of the tree, so it lies above what is there already. A line spacing
        // of 1.2 is written as 120000, as the format counts in thousandths of a percent.
        const pugi::xml_node shape = appendTextBox(tree(), id, "Text " + QString::number(id), place.box,
                                                   {place.size, place.ink, place.align, place.anchor, place.bold}, {});
        set(descendants(shape, "a:spcPct").front(), "val", std::lround(place.spacing * 100000));
        m_slide.setTags(applicationPart(shape), m_work.design.unitTags(place));
        return shape;
    }

    // Hands the mark of a former shape to the first text that takes a paragraph from it. If its
    // words are spread over three texts, the other two get none, so that one mark doesn't stand on
    // the slide twice. A text made of several sources keeps the first mark that it finds.
    void inheritFromSources(pugi::xml_node shape, const PlannedText& text)
    {
        for (const PlannedParagraph& paragraph : text.paragraphs) {
            const pugi::xml_node source = m_content.shapes[paragraph.parts.first().shape].node;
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

    // The user's own colour, or one of the deck's. All take that of the first where it can be read.
    QString headingInk(const PlannedText& text)
    {
        const QColor ground = m_inks.groundOf(text.place.box);
        // A new ink that is chosen here, for another ground, also stays for the headings that
        // follow.
        if (m_headingInk.isEmpty() || contrast(m_inks.theme().color(m_headingInk), ground) < readableContrast)
            m_headingInk = headingInkOn(ground, text);
        return m_headingInk;
    }

    QString headingInkOn(const QColor& ground, const PlannedText& text) const
    {
        const auto inkOfFirst = [&](const TextParts& parts) { return lineOf(m_content, parts.first()).ink; };
        const QColor users = inkOfFirst(text.paragraphs.first().parts);
        // The user's own ink counts if it is a real colour and readable on the new ground. Else
        // the ink of the title helps to choose one, and if that yields nothing, the place keeps
        // the design's.
        if (users.isValid() && !isPlain(users) && contrast(users, ground) >= readableContrast)
            return users.name();
        const Passages& title = m_reading.title;
        const QString ink =
            m_inks.headingInk(title.isEmpty() ? QColor() : inkOfFirst(title.first().parts), ground, users);
        return ink.isEmpty() ? text.place.ink : ink;
    }

    // Some decks write in another ink than their theme has.
    QString bodyInk(const PlannedText& text) const
    {
        const QColor ground = m_inks.groundOf(text.place.box), own = m_inks.theme().color("tx1");
        // The first paragraph without bold parts speaks for the body, since labels may have a
        // colour of their own. If all of them have labels, the first paragraph must do.
        const auto body = std::find_if(text.paragraphs.begin(), text.paragraphs.end(),
                                       [](const PlannedParagraph& one) { return one.boldParts == 0; });
        const PlannedParagraph& first = body == text.paragraphs.end() ? text.paragraphs.first() : *body;
        const SlideLine& line = lineOf(m_content, first.parts.first());
        const bool hasInks = !descendants(line.paragraph, "a:solidFill").empty(); // its words keep them
        const QColor users = line.ink;
        // A plain ink, or one beside coloured words, only has to do better than the theme's text
        // colour, and on equal contrast the place's ink stays. A real colour must be readable by
        // itself.
        const bool isBetter = isPlain(users) || hasInks
                                  ? contrast(users, ground) > contrast(own, ground)
                                  : users.isValid() && contrast(users, ground) >= readableContrast;
        return isBetter ? users.name() : text.place.ink;
    }

    // A word of thanks below a list stays in its colour and in the middle. Returns the contrast that its letters need.
    double keepLookOfNote(PlannedText& text) const
    {
        constexpr double nearMiddle = 0.02; // of the page
        const TextPart& first = text.paragraphs.first().parts.first();
        const SlideLine& line = lineOf(m_content, first);
        const SlideShape& source = m_content.shapes[first.shape];
        // Both must hold: the note stood over the same middle, within 19.2 on a page 960 wide, and
        // its paragraph was centred, be it by inheritance.
        if (std::abs(source.box.center().x() - text.place.box.center().x()) < nearMiddle * m_slide.size().width() &&
            Inheritance(m_slide, source.node).ofParagraph(line.paragraph, "algn").as_string() == QString("ctr"))
            text.place.align = "ctr";
        if (!line.ink.isValid() || isPlain(line.ink))
            return readableContrast;
        text.place.ink = line.ink.name();
        const auto lineOfParagraph = [&](const PlannedParagraph& one) -> const SlideLine& {
            return lineOf(m_content, one.parts.first());
        };
        const auto plain = std::find_if(text.paragraphs.begin(), text.paragraphs.end(),
                                        [&](auto& one) { return isPlain(lineOfParagraph(one).ink); });
        // Here the colour belongs to the labels, not to the note: the text takes the ink of the
        // first plain paragraph, and bold paragraphs in the same colour as the first become labels
        // as a whole.
        if (line.bold && plain != text.paragraphs.end()) { // only its first words are coloured
            text.labels = line.ink.name();
            text.place.ink = lineOfParagraph(*plain).ink.name();
            for (PlannedParagraph& paragraph : text.paragraphs)
                if (lineOfParagraph(paragraph).bold && lineOfParagraph(paragraph).ink == line.ink)
                    paragraph.boldParts = paragraph.parts.size();
        }
        // If the user's colour has a contrast of 3 on its ground, no more than 3 is asked for, and
        // the note needn't change its colour to be legible.
        return std::min(readableContrast, contrast(line.ink, m_inks.groundOf(text.place.box)));
    }

    // Else its letters become smaller by themselves.
    static void giveRoom(pugi::xml_node text, double more)
    {
        const QString anchor = textBodyOf(text).child("a:bodyPr").attribute("anchor").as_string("t");
        // The box grows on the side where the anchor leaves the letters in place. With 4 more,
        // centred text gets 2 above and 2 below, text at the bottom all 4 above, other text all 4
        // below.
        const double above = anchor == "ctr" ? more / 2 : anchor == "b" ? more : 0;
        setBox(text, boxOf(text).adjusted(0, -above, 0, more - above));
    }

    void writeTexts()
    {
        constexpr double slack = 0.2; // of the letters' size: room between lines, which the last one doesn't need
        Writer writer(m_content, m_former, m_inks, m_heirs, m_isOwn);
        QSet<int> begun; // items
        // A copy, as the plan is const. `place` refers into this copy, so each change of
        // text.place.ink below is seen by the conditions after it.
        for (PlannedText text : m_plan.texts) {
            const Place& place = text.place;
            const pugi::xml_node shape = m_copies.contains(place.shape) ? m_copies[place.shape] : newShapeFor(place);
            // takeShapes may have put another accent into the copied shape, so its letters tell
            // the ink, not the design.
            if (m_isOwn && place.ink.startsWith("accent1"))
                text.place.ink = inkOf(descendants(shape, "a:rPr").front());
            const PlannedParagraph& first = text.paragraphs.first();
            // A heading that is followed by more paragraphs, or bold in its first parts only,
            // holds running text as well. It is then coloured like a body, and just its labels
            // like a heading.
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
            // In a new look the size is divided by the plan's scale before the contrast is chosen.
            // In the deck's own look a note may ask for less than the usual contrast, and
            // keepLookOfNote sets its ink and alignment on the way.
            writer.write(shape, text,
                         !m_isOwn               ? contrastFor(text.size / m_plan.scale, place.bold)
                         : place.role == "note" ? keepLookOfNote(text)
                                                : readableContrast);
            inheritFromSources(shape, text);
            m_written.insert(place.shape);
            // For a box of 100 with letters of 20 this gives 104: the place and the slack below
            // its last line.
            m_heights.insert(idOf(shape), place.box.height() + slack * text.size);
            if (m_isOwn && featureOf(m_work.design) == Feature::wholeSlide)
                giveRoom(shape, slack * text.size);
            m_texts.push_back(shape);
            // Asked once for each item, at its first text. The marks must go before the companions
            // are collected below, or removed shapes would be among them.
            if (place.item > 0 && !begun.contains(place.item) && text.paragraphs.first().number.isEmpty() &&
                isCounted(textOf(m_content, text.paragraphs.first().parts), place.item))
                removeMarks(place.item);
            if (place.item > 0 && !begun.contains(place.item))
                m_heirs.companions.insert(idOf(shape), companionsOf(place.item));
            begun.insert(place.item);
        }
    }

    // A mere digit is a number where it counts the items; a letter may be a name's first.
    static bool isCounted(const QString& text, int item)
    {
        static const QRegularExpression letter("^\\(?[A-Za-z]");
        // The second test takes a digit without a dot, but only at its own position: "2 Sow the
        // seeds" passes it as the second item and not as the third.
        return (typedNumberLength(text) > 0 && !text.contains(letter)) || text.startsWith(QString::number(item) + ' ');
    }

    // The dots beside an item that has a number of its own.
    void removeMarks(int item)
    {
        for (const int id : companionsOf(item))
            for (auto copy = m_copies.begin(); copy != m_copies.end(); ++copy)
                if (idOf(*copy) == id && QString(identityOf(*copy).attribute("name").value()).startsWith("Mark")) {
                    copy->parent().remove_child(*copy);
                    // Erasing ends the life of the iterator, so the inner loop must be left at
                    // once. The ids in the outer loop are a list of their own and aren't affected.
                    m_copies.erase(copy);
                    break;
                }
    }

    // The shapes of an item that hold no text or object, such as panels and marks, by their ids on
    // the slide and not in the design. Those that were not copied or are already removed are left
    // out.
    QVector<int> companionsOf(int item) const
    {
        const QVector<Place>& places = m_work.design.places;
        QVector<int> ids;
        for (const int shape : m_work.design.shapesOfItems.value(item - 1))
            if (m_copies.contains(shape) &&
                std::none_of(places.begin(), places.end(), [&](auto& one) { return one.shape == shape; }))
                ids += idOf(m_copies[shape]);
        return ids;
    }

    // They take the places and the look that the new layout has for them.
    void placeFooters()
    {
        const std::vector<pugi::xml_node> models =
            shapesIn(m_slide.root(m_slide.layout()).child("p:cSld").child("p:spTree"));
        for (const int position : m_reading.footers) {
            pugi::xml_node shape = m_content.shapes[position].node;
            // Matched by the type of placeholder, such as date or slide number. A footer for which
            // the layout has no counterpart is left as it is.
            const auto model = std::find_if(models.begin(), models.end(), [&](const pugi::xml_node& one) {
                return qstrcmp(placeholderOf(one).attribute("type").value(),
                               placeholderOf(shape).attribute("type").value()) == 0;
            });
            if (model == models.end())
                continue;
            set(placeholderOf(shape), "idx", placeholderOf(*model).attribute("idx").value());
            // Emptied, the shape takes its box, margins and letters from the placeholder of the
            // layout that its idx now names.
            shape.child("p:spPr").remove_children();
            pugi::xml_node body = textBodyOf(shape);
            body.child("a:bodyPr").remove_attributes();
            body.child("a:lstStyle").remove_children();

            QRectF box = boxOf(*model);
            for (const PlannedObject& object : m_plan.objects)
                if (object.box.intersects(box))
                    setBox(shape, box = besidePicture(*model, object.box));
            const QString align = descendants(*model, "a:lvl1pPr").front().attribute("algn").value();
            // The letters fill only a part of a wide box, so the ground is read at the fifth where
            // they should be: in a centred box from 100 to 300 that is from 180 to 220.
            const QRectF letters(box.left() + box.width() * (align == "l"   ? 0
                                                             : align == "r" ? 0.8
                                                                            : 0.4),
                                 box.top(), box.width() * 0.2, box.height());
            const QString ink = m_inks.readable("tx2", m_inks.groundOf(letters));
            for (pugi::xml_node paragraph : body.children("a:p")) {
                paragraph.remove_child("a:pPr");
                for (const pugi::xml_node run : runsOf(paragraph)) {
                    lettersOf(run).remove_attribute("sz");
                    for (const char* name : {"a:latin", "a:ea", "a:solidFill"})
                        lettersOf(run).remove_child(name);
                    // Left unset where it is readable, so that the colour goes on following the
                    // layout.
                    if (ink != "tx2")
                        setFill(lettersOf(run), ink);
                }
            }
        }
    }

    // They stay where they are, though the strip below them goes with the former look, or its dark ground.
    void keepFixedWordsLegible()
    {
        constexpr double mostly = 0.7;
        const bool changesBrightness = m_content.isDark() != m_inks.theme().isDark();
        const QVector<int> going = shapesThatGo(m_content, m_reading, false);
        for (const int shape : m_reading.fixed) {
            const QRectF box = m_content.shapes[shape].seen();
            // A shape that goes counts as the strip if more than 0.7 of the words' box lies in it.
            // Without it the words may stand on a quite different ground, even if both looks are
            // light.
            const bool losesStrip = std::any_of(going.begin(), going.end(), [&](int other) {
                return shareIn(box, m_content.shapes[other].bounds()) > mostly;
            });
            if (m_content.hasWords(shape) && (changesBrightness || losesStrip))
                keepLegible(m_slide, m_content, objectOf(m_content, {shape}), m_former, m_inks, m_inks.groundOf(box));
        }
    }

    // The row of footers, drawn together into the part of the slide that a picture leaves free.
    QRectF besidePicture(const pugi::xml_node& model, const QRectF& picture) const
    {
        const QRectF page({}, m_content.size);
        // The picture is taken over the full height of the page, so that only the width shrinks.
        // With a picture from 640 to 960, the free part is 640 wide, and a footer that was 216
        // wide at 720 becomes 144 wide at 480.
        const QRectF free = clearOf(page, {picture.left(), 0, picture.width(), page.height()});
        return transformBetween(page, free).mapRect(boxOf(model));
    }

    // -- objects -----------------------------------------------------------------------------------------------------

    bool takesTurns() const { return m_work.design.kind == "carousel"; }

    void placeObjects()
    {
        // Objects that already form a collage pass on its id to the new one.
        std::optional<CollageRecord> collage;
        if (m_plan.collage)
            collage.emplace(*m_plan.collage, m_plan.objects,
                            isOneCollage(m_slide, m_content, m_reading)
                                ? collageIdOf(m_slide, m_content.shapes[m_reading.objects.first().shapes.first()])
                                : QString());
        for (const PlannedObject& planned : m_plan.objects) {
            const SlideObject& object = m_reading.objects[planned.object];
            const SlideShape& first = m_content.shapes[object.shapes.first()];
            // The design's own picture or frame at this place. It is still needed below, for its
            // outline, its tags and its position in the tree; removeWhatIsLeft takes it away
            // later.
            const pugi::xml_node place = m_copies.value(planned.place.shape);
            QMap<QString, QString> record = collage ? collage->tagsFor(first) : QMap<QString, QString>();
            if (planned.table) {
                layTable(first.node, planned.box.topLeft(), *planned.table);
                // A table that is dressed already keeps its colours in the deck's own look, and
                // only its cells are anchored.
                if (m_isOwn && isDressed(first.node, m_former, m_inks))
                    anchorCells(first.node);
                else
                    dressTable(first.node, m_work.tableLook, m_former, m_inks);
                m_heights.insert(idOf(first.node), mostHeight(*planned.table));
            } else if (m_plan.collage || takesTurns()) {
                // In collages and carousels each picture goes into a frame, whole, cropped or as
                // it is. The subject tells what a crop should keep.
                putInFrame(first, planned.box,
                           planned.isWhole     ? InFrame::Whole
                           : planned.isCropped ? InFrame::Cropped
                                               : InFrame::AsItIs,
                           m_work.subjects.value(object.shapes.first()));
                if (m_plan.collage)
                    record.insert(CollageRecord::tagsOfFrame(first));
                else if (planned.isCropped)
                    takeOutline(first, place);
                else
                    coverFrame(first.node, planned.place.box);
            } else if (planned.isCropped) {
                cropInto(first, planned.box, m_work.subjects.value(object.shapes.first()));
                takeOutline(first, place);
            } else {
                if (!m_isOwn)
                    keepLegible(m_slide, m_content, object, m_former, m_inks, m_inks.groundOf(planned.box));
                moveObject(m_slide, m_content, object, planned.box);
            }
            if (kindOf(m_content, object) == Kind::Picture) {
                // Later ones win: first the tags of the design's picture, then those of the place,
                // then the record of the collage. Tags of the user's picture that are not ours
                // stay with it.
                QMap<QString, QString> tags = m_slide.tags(applicationPart(place));
                tags.insert(m_work.design.unitTags(planned.place));
                tags.insert(record);
                m_slide.setTags(applicationPart(first.node),
                                withTagsOf(m_slide.tags(applicationPart(first.node)), tags));
            }
            // Put right before the design's shape, the object takes over its depth in the stack,
            // and several shapes keep their order among themselves.
            for (const int shape : object.shapes)
                tree().insert_move_before(m_content.shapes[shape].node, place);
            if (takesTurns()) { // with a new number it leaves its former effects behind
                set(identityOf(first.node), "id", ++m_lastId);
                m_turns += m_lastId;
            }
        }
    }

    // -- the slide around them ---------------------------------------------------------------------------------------

    void placeLogos(const QVector<Logo>& logos)
    {
        // Logos come after all else and get what room is left, so everything that stays on the
        // slide has to be listed here first.
        LogoRoom room{m_reading.isCover(), m_plan.scale, {}};
        for (const PlannedText& text : m_plan.texts)
            room.taken += text.place.box;
        for (const PlannedObject& object : m_plan.objects)
            room.taken += object.box;
        for (const int shape : m_reading.fixed)
            room.taken += m_content.shapes[shape].seen();
        // placeFooters has emptied the boxes of the footers, so their place must be asked of the
        // new layout; the content still knows the former one. Empty footers take no room.
        for (const int shape : m_reading.footers)
            if (m_content.shapes[shape].hasText())
                room.taken += Inheritance(m_slide, m_content.shapes[shape].node).box();
        for (const Logo& logo : logos) {
            const pugi::xml_node picture = addLogo(m_slide, logo, room, m_inks, m_former);
            if (!picture)
                continue;
            set(identityOf(picture), "id", ++m_lastId);
            m_slide.setTags(applicationPart(picture), {{"OVO_VQ_UNIT_TYPE", "j"}});
            // The next logo must keep clear of this one too.
            room.taken += boxOf(picture);
        }
    }

    void removeWhatIsLeft()
    {
        // Places without words: text shapes that the plan didn't use, and the design's pictures,
        // whose place the user's objects have taken. For a place without a copy the node is null,
        // and nothing is removed.
        for (const Place& place : m_work.design.places)
            if (!m_written.contains(place.shape))
                tree().remove_child(m_copies.value(place.shape));
        // From here on the nodes of these shapes in m_content are gone and must not be read.
        for (const int shape : shapesThatGo(m_content, m_reading, m_isOwn))
            tree().remove_child(m_content.shapes[shape].node);
        for (const pugi::xml_node& shape : m_texts)
            Writer::addPlainForm(shape);
        // Must follow the removals, since it looks for ties to ids that are no longer there.
        cutLooseTies();
    }

    // Connectors whose shapes are gone end where they are.
    void cutLooseTies()
    {
        QSet<int> present;
        // Shapes within groups count as present too. The connector itself stays; only its tie is
        // removed.
        for (const pugi::xml_node identity : descendants(tree(), "p:cNvPr"))
            present.insert(identity.attribute("id").as_int());
        for (const char* end : {"a:stCxn", "a:endCxn"})
            for (pugi::xml_node tie : descendants(tree(), end))
                if (!present.contains(tie.attribute("id").as_int()))
                    tie.parent().remove_child(tie);
    }

    void markSlide()
    {
        const pugi::xml_node page = tree().parent();
        const QMap<QString, QString> design = m_work.designFile.tags(m_work.designFile.shapeTree().parent());
        // In the deck's own look the slide keeps its tags and gets just the type of slide from the
        // design, and with a carousel its type too. In a new look all of our tags are replaced by
        // the design's.
        QMap<QString, QString> tags = m_slide.tags(page);
        if (m_isOwn)
            tags["OVO_VQ_SLIDE_TYPE"] = design["OVO_VQ_SLIDE_TYPE"];
        if (!m_turns.isEmpty())
            tags[carouselType] = design[carouselType];
        m_slide.setTags(page, m_isOwn ? tags : withTagsOf(tags, design));
    }

    // Members are initialised in this order, whatever the constructor lists: m_work must precede
    // m_relations, and m_isOwn and m_former must precede m_inks, which are made from them.
    SlideFile& m_slide;
    const Composition& m_work;
    const SlideContent& m_content;
    const Reading& m_reading;
    const Plan& m_plan;
    const bool m_isOwn;
    const Theme m_former;
    const QList<Relation> m_relations = m_work.designFile.relations(m_work.designFile.slide());
    Inks m_inks;
    QString m_headingInk;
    int m_lastId;
    QMap<QString, QString> m_adopted;
    QMap<int, pugi::xml_node> m_copies; // of the design's shapes, by their ids there
    // Ids in the design, as in m_copies; m_hasHeir and m_heights use ids on the slide.
    QSet<int> m_written;
    std::vector<pugi::xml_node> m_texts;
    QHash<int, bool> m_hasHeir;
    QVector<int> m_turns; // the pictures of a carousel, by their numbers
    // Filled by the writer and by writeTexts, and read once, when the effects are passed on.
    Heirs m_heirs;
    Heights m_heights;
};

} // namespace

// Changes the slide in place. The result has an entry for each text written and each table laid,
// by its id on the slide; pictures have none.
Heights compose(SlideFile& slide, const Composition& composition, const Plan& plan)
{
    return Composer(slide, composition, plan).run();
}

// Takes the first shape of every object for a table without asking its kind, so the reading must
// hold tables only. Nothing else on the slide moves to make room; the returned heights tell how
// tall each may become.
Heights dressTables(SlideFile& slide, const Composition& composition, const Stage& stage)
{
    const SlideContent& content = composition.content;
    const Inks inks(Theme(slide), content.size, composition.bare);
    Measure measure;
    Heights heights;
    for (const SlideObject& object : composition.reading.objects) {
        const SlideShape& table = content.shapes[object.shapes.first()];
        // Only the part on the page counts: a table from 300 to 580 on a page 540 high has 240 to
        // fit into.
        const QRectF room = table.box & QRectF({}, content.size);
        if (const auto fit = fitTable(
                table, {room.size(), stage.ofCells(), content.scale(), stage.caution, stage.keepsFacesOfCells(), true},
                measure)) {
            layTable(table.node, room.topLeft(), *fit);
            heights.insert(idOf(table.node), mostHeight(*fit));
        }
        // Also for a table that could not be fitted: it keeps its measures and has no entry in the
        // heights, but gets the colours.
        dressTable(table.node, composition.tableLook, inks.theme(), inks);
    }
    return heights;
}
