/*
 * Puts the look of a design slide onto a user's slide, which is changed in place and returned as
 * bytes. Both slides are read into shapes, the user's is sorted into title, items, objects and the
 * like, and shapes are then copied, moved, filled or removed in the slide's XML. Designs for
 * tables or several pictures take a short path that leaves master and texts alone; others replace
 * the master and pour the texts into the design's shapes. The design's shapes must be copied to
 * the slide before anything is written or moved, because the later steps work on those copies.
 * Texts without a place are noted on the way, and their old shapes stay.
 */
#include "service/slides/composer.h"

#include "service/package/markup.h"
#include "service/slides/recognition.h"

#include <QSet>

#include <algorithm>
#include <array>
#include <cmath>

namespace
{

constexpr int firstMasterId = 2147483647; // numbers of masters and layouts lie above it
constexpr double smallestText = 9;        // points
constexpr double mostCropped = 0.5;       // share of a picture that must stay visible
constexpr double readableText = 16;       // below it a list gets a second column

const QString tableUnit = QStringLiteral("β");

// Serves one run for one slide: a second would copy the design's shapes again. It keeps references
// to both files, so they must outlive it.
class Composer
{
public:
    Composer(SlideFile& slide, const SlideFile& design, bool denyCrop)
        : m_slide(slide)
        , m_design(design)
        , m_denyCrop(denyCrop)
        , m_content(readSlide(slide))
        , m_form(readSlide(design))
    {
        // The design decides the slide's type, and it must be set before the content is sorted by
        // it.
        m_content.type = m_form.type;
        m_reading = recognise(m_content);
    }

    void run()
    {
        // A design 960 wide on a slide 720 wide gives 0.75. Both factors must be known before
        // master and shapes are taken, since fitToSlide uses them.
        m_scaleX = m_content.size.width() / m_form.size.width();
        m_scaleY = m_content.size.height() / m_form.size.height();
        if (unit(tableUnit) || unit("d", "2")) {
            // A design for tables or several pictures: the rest of the slide stays as it is.
            takeShapes();
            // Frames get their final boxes first, because pictures are fitted to them afterwards.
            moveBelowTitle();
            replacePictures();
            restyleTables();
            removeLostEffects();
            m_slide.removeUnused();
            return;
        }
        takeMaster();
        takeShapes();
        placeObjects();
        fill();
        // Not before fill, which copies runs out of the old shapes and notes in m_left which of
        // them have to stay.
        removeOldShapes();
        tidySlide();
        m_slide.removeUnused();
    }

private:
    pugi::xml_node page() const { return m_slide.root(m_slide.slide()).child("p:cSld"); }

    void takeMaster()
    {
        const QString presentation = m_slide.target("", "officeDocument");
        const QString layout = m_slide.adopt(m_design, m_design.target(m_design.slide(), "slideLayout"), m_adopted);
        for (const Relation& relation : m_slide.relations(m_slide.slide()))
            if (relation.type == "slideLayout")
                m_slide.unrelate(m_slide.slide(), relation.id);
        // Related after the loop above, which would otherwise take the new layout away with the
        // old.
        m_slide.relate(m_slide.slide(), "slideLayout", layout);

        for (const Relation& relation : m_slide.relations(presentation))
            if (relation.type == "slideMaster" || relation.type == "theme")
                m_slide.unrelate(presentation, relation.id);
        // The new master is found through the layout just adopted, not through the presentation,
        // which doesn't know it yet.
        const QString master = m_slide.target(layout, "slideMaster");
        fitToSlide(m_slide.root(master));
        // The layouts that the master names are fitted along with it, not just the one in use, so
        // that they agree with it in size.
        for (const Relation& relation : m_slide.relations(master))
            if (relation.type == "slideLayout")
                fitToSlide(m_slide.root(relation.target));
        m_slide.relate(presentation, "theme", m_slide.target(master, "theme"));
        pugi::xml_node masters = m_slide.root(presentation).child("p:sldMasterIdLst");
        // The old entries name relations that were removed above.
        masters.remove_children();
        // The 1u makes the sum unsigned: 2147483647 + 1 would overflow an int, while 2147483648 is
        // the lowest id that the format allows here.
        pugi::xml_node entry = masters.append_child("p:sldMasterId");
        set(entry, "id", firstMasterId + 1u);
        set(entry, "r:id", m_slide.relate(presentation, "slideMaster", master).toUtf8().constData());
    }

    // Slides come in many sizes, designs in two. Places follow each side, letters and lines the smaller change; what is
    // as high as wide stays so.
    void fitToSlide(pugi::xml_node node) const
    {
        // Below a tenth of a percent the sizes count as equal, and nothing gets rounded for no
        // gain.
        if (std::abs(m_scaleX - 1) < 0.001 && std::abs(m_scaleY - 1) < 0.001)
            return;
        const double scale = std::min(m_scaleX, m_scaleY);
        // An attribute that isn't there stays away, so that the inherited value still holds.
        const auto resize = [](pugi::xml_node owner, const char* name, double by) {
            if (owner.attribute(name))
                set(owner, name, std::lround(owner.attribute(name).as_double() * by));
        };
        const QLatin1String name(node.name());
        if (name == QLatin1String("a:xfrm") || name == QLatin1String("p:xfrm")) {
            pugi::xml_node offset = node.child("a:off");
            pugi::xml_node size = node.child("a:ext");
            // Read before the resizing, since the shift of square shapes is reckoned from the old
            // sides.
            const double width = size.attribute("cx").as_double();
            const double height = size.attribute("cy").as_double();
            // Sides that differ by less than 2 percent count as equal: 1000 by 1015 is square,
            // 1000 by 1030 isn't.
            const bool square = width > 0 && std::abs(width - height) < width * 0.02;
            resize(offset, "x", m_scaleX);
            resize(offset, "y", m_scaleY);
            resize(size, "cx", square ? scale : m_scaleX);
            resize(size, "cy", square ? scale : m_scaleY);
            // A square shape is centred in the room that a stretched one would fill. With factors
            // 1 and 0.75, a side of 1000 becomes 750 and x moves by a further 1000 * 0.25 / 2 =
            // 125.
            if (square) {
                set(offset, "x", offset.attribute("x").as_llong() + std::lround(width * (m_scaleX - scale) / 2));
                set(offset, "y", offset.attribute("y").as_llong() + std::lround(height * (m_scaleY - scale) / 2));
            }
        } else if (name == QLatin1String("a:ln")) {
            resize(node, "w", scale);
        } else if (name == QLatin1String("a:rPr") || name == QLatin1String("a:defRPr") ||
                   name == QLatin1String("a:endParaRPr")) {
            resize(node, "sz", scale);
        }
        for (const pugi::xml_node child : node.children())
            fitToSlide(child);
    }

    // The parts that a copied element names come along: tags, pictures.
    void takeRelations(pugi::xml_node node)
    {
        for (pugi::xml_attribute attribute : node.attributes()) {
            if (!QLatin1String(attribute.name()).startsWith(QLatin1String("r:")))
                continue;
            // An id counts only within its own slide, and the same one may name something else on
            // the user's. So the part is adopted, related anew and the copy given the new id.
            // Values that match no relation stay as they are.
            for (const Relation& relation : m_design.relations(m_design.slide()))
                if (relation.id == attribute.value()) {
                    const QString part = m_slide.adopt(m_design, relation.target, m_adopted);
                    attribute = m_slide.relate(m_slide.slide(), relation.type, part).toUtf8().constData();
                    break;
                }
        }
        for (const pugi::xml_node child : node.children())
            takeRelations(child);
    }

    // The design's shapes go below what stays of the slide.
    void takeShapes()
    {
        pugi::xml_node tree = page().child("p:spTree");
        int id = 1;
        // Copies are numbered on from the highest id in use, because effects find their shapes by
        // id. If that is 7, the first copy gets 8.
        for (const SlideShape& shape : m_content.shapes)
            id = std::max(id, shape.id);
        // Later shapes in the tree lie on top. Starting right behind the group's properties puts
        // the copies below the old shapes, and moving this mark along keeps their own order.
        pugi::xml_node after = tree.child("p:grpSpPr");
        for (SlideShape& shape : m_form.shapes) {
            after = tree.insert_copy_after(shape.node, after);
            takeRelations(after);
            fitToSlide(after);
            set(after.first_child().child("p:cNvPr"), "id", ++id);
            // From here on the entry stands for the copy on the slide. The box is read again
            // because fitToSlide may have changed it.
            shape.node = after;
            shape.box = boxOf(after);
        }
    }

    // -- texts -------------------------------------------------------------------------------------------------------

    SlideShape* unit(const QString& type, const QString& index = {})
    {
        // Without an index the first shape of the type will do. Removed shapes have an empty node
        // and are passed over, so a unit is no longer found after remove.
        for (SlideShape& shape : m_form.shapes)
            if (shape.unitType == type && (index.isEmpty() || shape.unitIndex == index) && shape.node)
                return &shape;
        return nullptr;
    }

    void remove(SlideShape* shape)
    {
        // Lets callers hand over the result of unit without looking at it.
        if (!shape)
            return;
        page().child("p:spTree").remove_child(shape->node);
        // The entry itself stays in the list, so that indexes and pointers to its neighbours hold;
        // the empty node marks it as gone.
        shape->node = {};
    }

    void fill()
    {
        // A design shape without text to show is written empty, which clears its sample words.
        // Text without a shape goes to m_left and so keeps its old shape on the slide.
        for (const auto& [type, parts] : {std::pair(QString("a"), m_reading.title), {"b", m_reading.subtitle}}) {
            SlideShape* shape = unit(type);
            if (shape)
                write(*shape, parts, sizeFor(*shape, parts));
            else if (!parts.isEmpty())
                m_left += parts;
        }
        // The size 0 in the call below makes write leave the letters as large as the design has
        // them.
        if (m_reading.number.isEmpty())
            remove(unit("e"));
        else if (SlideShape* shape = unit("e"))
            write(*shape, m_reading.number, 0);
        fillItems();
    }

    void fillItems()
    {
        // Counts from 1 up to the first gap, so places numbered 1, 2 and 4 count as two.
        int places = 0;
        while (unit("l_h_a", itemIndex(places + 1)) || unit("l_t", entryIndex(places + 1)))
            ++places;
        QVector<SlideItem> items = m_reading.items;
        // No numbered headings but one text shape: that takes all items as a single list.
        if (SlideShape* list = places == 0 ? unit("l_h_f", itemIndex(1)) : nullptr) {
            fillList(*list);
            return;
        }
        // With no place of either kind, the items stay in their old shapes.
        if (places == 0) {
            for (const SlideItem& item : items)
                m_left += item.heading + item.detail;
            items.clear();
        }
        for (; items.size() > places; items.removeLast())
            items[places - 1].detail += items.last().heading + items.last().detail;

        for (int i = 0; i < places; ++i) {
            // Places beyond the last item get an empty one, which clears the design's sample
            // words.
            const SlideItem item = i < items.size() ? items[i] : SlideItem();
            if (SlideShape* entry = unit("l_t", entryIndex(i + 1))) {
                write(*entry, item.heading + item.detail, sizeFor(*entry, item.heading + item.detail));
                continue;
            }
            place(i + 1, item);
        }
        // Equal parts get equal letters: the smallest that one of them needs.
        for (const QString type : {"l_h_a", "l_h_f"}) {
            // Larger than the sizes in use, so the first text sets it. If three headings need 20,
            // 18 and 20 points, all are written at 18. This is why place only queues its texts:
            // the size is known once all of them are.
            double size = 1000;
            for (const Waiting& text : m_waiting)
                if (text.shape->unitType == type)
                    size = std::min(size, sizeFor(*text.shape, text.parts));
            for (const Waiting& text : m_waiting)
                if (text.shape->unitType == type)
                    write(*text.shape, text.parts, size);
        }
    }

    // One place for all points, in two columns when there are many.
    void fillList(const SlideShape& list)
    {
        TextParts parts;
        for (const SlideItem& item : m_reading.items)
            parts += item.heading + item.detail;
        const double gap = 24;
        const double usual = templateSize(list) * (parts.size() == 1 ? 1.4 : 1); // a single point is the message
        double size = 0;
        int columns = 0;
        // Tries one column first and a second only if the letters fell below 16 points. With 20 as
        // the usual size and 13 needed in one column, the search starts again at 20 with two
        // columns, each 388 wide in a box of 800.
        while (size < readableText && columns < 2) {
            ++columns;
            const double width = (list.box.width() - gap * (columns - 1)) / columns;
            size = usual;
            // Heights are estimates, so 5 percent of the width and a fifth of the height are held
            // back. Text flows from column to column, hence the height counts once for each.
            while (size > smallestText && heightOf(parts, size, width * 0.95) * 1.2 > list.box.height() * columns)
                size -= 1;
        }
        if (columns > 1) {
            pugi::xml_node frame = list.node.child("p:txBody").child("a:bodyPr");
            set(frame, "numCol", columns);
            set(frame, "spcCol", std::lround(gap * emuPerPoint));
        }
        // Must be set before write, whose paragraphs look at it: in a single list, bold lines are
        // what sets headings apart.
        m_keepsHeadings = true;
        write(list, parts, size);
    }

    // The second item is "1_2_1" for heading and detail, and "1_2" for an entry that holds both.
    static QString itemIndex(int number) { return QString("1_%1_1").arg(number); }
    static QString entryIndex(int number) { return QString("1_%1").arg(number); }

    void place(int number, const SlideItem& item)
    {
        SlideShape* heading = unit("l_h_a", itemIndex(number));
        SlideShape* detail = unit("l_h_f", itemIndex(number));
        if (!heading || !detail)
            return;
        // An item with text but no heading of its own.
        const bool plain = item.heading.isEmpty() && !item.detail.isEmpty();
        // The joined box runs from the heading's upper left corner to the detail's lower right
        // one.
        if (plain && !hasOwnPanel(*heading, *detail)) {
            // One text alone takes the place of both.
            moveTo(*heading, {heading->box.topLeft(), QPointF(detail->box.right(), detail->box.bottom())});
            // Measured on the joined box: 300 by 100 is a wide strip and centred in height, 200 by
            // 100 starts at the top.
            pugi::xml_node frame = heading->node.child("p:txBody").child("a:bodyPr");
            set(frame, "anchor", heading->box.width() > 2.2 * heading->box.height() ? "ctr" : "t");
            // Queued with the heading's shape, so its size is settled together with the other
            // headings.
            m_waiting.append({heading, item.detail});
            remove(detail);
            return;
        }
        // The heading's panel would look empty, so it shows the item's number.
        if (plain)
            writePlain(*heading, QString::number(number));
        else
            m_waiting.append({heading, item.heading});
        if (item.detail.isEmpty())
            remove(detail);
        else
            m_waiting.append({detail, item.detail});
    }

    // A heading on a label or arrow of its own can't be left out.
    bool hasOwnPanel(const SlideShape& heading, const SlideShape& detail) const
    {
        // Looks for a shape around the heading that the detail doesn't reach into. The slack of 2
        // points outwards and 4 inwards keeps small overlaps at the edges from deciding.
        return std::any_of(m_form.shapes.begin(), m_form.shapes.end(), [&](const SlideShape& shape) {
            return shape.unitType.endsWith('i') && shape.box.adjusted(-2, -2, 2, 2).contains(heading.box) &&
                   !shape.box.intersects(detail.box.adjusted(4, 4, -4, -4));
        });
    }

    // Taken from the first run of the first paragraph, in hundredths of a point, 18 points if it
    // names none. Write replaces that paragraph, so the design's size has to be asked for before.
    static double templateSize(const SlideShape& shape)
    {
        return shape.node.child("p:txBody").child("a:p").child("a:r").child("a:rPr").attribute("sz").as_double(1800) /
               100;
    }

    // The design's size, or the largest smaller one at which the text fits its box.
    double sizeFor(const SlideShape& shape, const TextParts& parts) const
    {
        // Goes down in steps of one point and stops at the smallest size even if the text still
        // doesn't fit. A design size already below that is kept.
        double size = templateSize(shape);
        while (size > smallestText && heightOf(parts, size, shape.box.width()) > shape.box.height())
            size -= 1;
        return size;
    }

    // An estimate without font metrics: letters from 0x2E80 on, such as Chinese ones, count as
    // wide as high, capitals 0.66 and others 0.5. Forty small letters at 20 points are 400 long,
    // two lines in a width of 300, so 2 * 20 * 1.25 = 50 high. An empty paragraph counts as one
    // line, no parts at all as 0.
    double heightOf(const TextParts& parts, double size, double width) const
    {
        double lines = 0;
        for (const TextPart& part : parts) {
            double length = 0;
            for (const QChar letter : textOf(part))
                length += letter.unicode() >= 0x2E80 ? 1.0 : letter.isUpper() ? 0.66 : 0.5;
            lines += std::max(1.0, std::ceil(length * size / width));
        }
        return lines * size * 1.25;
    }

    QString textOf(const TextPart& part) const
    {
        return m_content.shapes[part.shape].paragraphs[part.paragraph].text.mid(part.start, part.length);
    }

    void write(const SlideShape& shape, const TextParts& parts, double size)
    {
        pugi::xml_node body = shape.node.child("p:txBody");
        const pugi::xml_node first = body.child("a:p");
        // Copied to a document of its own because the loop below deletes the original.
        pugi::xml_document form; // the design's first paragraph, whose look all others take
        form.append_copy(first);
        while (body.remove_child("a:p"))
            ;
        // Bullets are for detail texts with several paragraphs; a single one stands without.
        for (const TextPart& part : parts)
            writeParagraph(body, form.document_element(), part, size, parts.size() > 1 && shape.unitType == "l_h_f");
        // The format wants at least one paragraph in a text body.
        if (parts.isEmpty())
            writePlain(body, form.document_element(), {});
    }

    void writePlain(const SlideShape& shape, const QString& text)
    {
        pugi::xml_node body = shape.node.child("p:txBody");
        pugi::xml_document form;
        form.append_copy(body.child("a:p"));
        while (body.remove_child("a:p"))
            ;
        writePlain(body, form.document_element(), text);
    }

    static void writePlain(pugi::xml_node body, const pugi::xml_node& form, const QString& text)
    {
        pugi::xml_node paragraph = body.append_child("a:p");
        paragraph.append_copy(form.child("a:pPr"));
        if (text.isEmpty()) {
            // With no run to carry them, the letter properties move to the paragraph's end mark,
            // so text typed there later has the design's look.
            paragraph.append_copy(form.child("a:r").child("a:rPr")).set_name("a:endParaRPr");
            return;
        }
        pugi::xml_node run = paragraph.append_copy(form.child("a:r"));
        run.child("a:t").text() = text.toUtf8().constData();
    }

    void writeParagraph(pugi::xml_node body, const pugi::xml_node& form, const TextPart& part, double size, bool listed)
    {
        const SlideParagraph& source = m_content.shapes[part.shape].paragraphs[part.paragraph];
        pugi::xml_node paragraph = body.append_child("a:p");
        pugi::xml_node properties = paragraph.append_copy(form.child("a:pPr"));
        if (listed) {
            // The first line hangs back by the same step that each level moves in, 18 points for
            // letters of 20. Levels above 4 are drawn like 4.
            const int indent = static_cast<int>(size * 0.9 * emuPerPoint);
            set(properties, "marL", indent * std::min(source.level, 4));
            set(properties, "indent", -indent);
            // A paragraph may have one kind of bullet only, so the design's "none" has to go
            // first.
            properties.remove_child("a:buNone");
            set(properties.append_child("a:buFont"), "typeface", "Arial");
            set(properties.append_child("a:buChar"), "char", "•");
        }

        // Bold all through is the old look of the paragraph, not a mark on some words, so it gives
        // way to the design.
        const bool wholeBold = !m_keepsHeadings && source.bold && !hasPlainRun(source);
        // Counts letters across runs, a line break as one, in step with the start and length of
        // the part.
        int position = 0;
        for (const pugi::xml_node piece : source.node.children()) {
            const QString name = piece.name();
            if (name == "a:br") {
                if (position >= part.start && position < part.start + part.length)
                    paragraph.append_child("a:br").append_copy(form.child("a:r").child("a:rPr"));
                ++position;
                continue;
            }
            const QString text = QString::fromUtf8(piece.child("a:t").text().get());
            // The share of this run that belongs to the part. For the runs "Sales: " and "up" and
            // a part from 7 with length 2, the first gives 7 to 7 and is skipped, the second gives
            // 0 to 2. Children without text, such as the paragraph's properties, are skipped the
            // same way.
            const int from = std::max(part.start - position, 0);
            const int to = std::min(part.start + part.length - position, text.size());
            position += text.size();
            if (from >= to)
                continue;
            pugi::xml_node run = paragraph.append_copy(form.child("a:r"));
            run.child("a:t").text() = text.mid(from, to - from).toUtf8().constData();
            keepEmphasis(run.child("a:rPr"), piece.child("a:rPr"), wholeBold);
            if (size > 0)
                set(run.child("a:rPr"), "sz", static_cast<int>(std::lround(size * 100)));
        }
    }

    // Only bold set on the run itself counts; a run that doesn't say is plain.
    static bool hasPlainRun(const SlideParagraph& paragraph)
    {
        for (const pugi::xml_node run : paragraph.node.children("a:r"))
            if (!run.child("a:rPr").attribute("b").as_bool())
                return true;
        return false;
    }

    // What the user marked inside a text stays marked; links go on working.
    static void keepEmphasis(pugi::xml_node target, const pugi::xml_node& source, bool wholeBold)
    {
        // Colour, font and size are not in this list, so the design's win.
        for (const char* name : {"i", "u", "strike", "baseline", "lang", "altLang"})
            if (source.attribute(name))
                set(target, name, source.attribute(name).value());
        if (source.attribute("b").as_bool() && !wholeBold)
            set(target, "b", "1");
        // The link's relation id stays valid, since the text comes from this same slide.
        if (const pugi::xml_node link = source.child("a:hlinkClick"))
            target.append_copy(link);
    }

    // -- objects -----------------------------------------------------------------------------------------------------

    static void moveTo(SlideShape& shape, const QRectF& box)
    {
        const QString name = shape.node.name();
        // Tables and charts carry their frame directly, other shapes inside their properties. A
        // placeholder may have none and take its place from the layout; it then gets one, put
        // first as the format demands.
        pugi::xml_node frame = shape.node.child("p:xfrm");
        if (!frame) {
            pugi::xml_node properties = shape.node.child(name == "p:grpSp" ? "p:grpSpPr" : "p:spPr");
            frame = properties.child("a:xfrm");
            if (!frame)
                frame = properties.prepend_child("a:xfrm");
        }
        for (const char* part : {"a:off", "a:ext"})
            if (!frame.child(part))
                frame.append_child(part);
        set(frame.child("a:off"), "x", std::lround(box.x() * emuPerPoint));
        set(frame.child("a:off"), "y", std::lround(box.y() * emuPerPoint));
        set(frame.child("a:ext"), "cx", std::lround(box.width() * emuPerPoint));
        set(frame.child("a:ext"), "cy", std::lround(box.height() * emuPerPoint));
        // Box and node must agree, because later steps reckon with the box alone.
        shape.box = box;
    }

    // Pictures, tables and charts go together into the place that the design has for a picture, else they stay.
    void placeObjects()
    {
        SlideShape* place = unit("d");
        QRectF all;
        for (const int i : m_reading.objects)
            all |= m_content.shapes[i].box;
        // Also true without any objects: the design's own picture then stays.
        if (!place || all.isEmpty()) {
            for (const int i : m_reading.objects)
                moveTo(m_content.shapes[i], m_content.shapes[i].box); // its old layout no longer says where
            return;
        }
        if (m_reading.objects.size() == 1 && fillWithPicture(m_content.shapes[m_reading.objects[0]], place->box)) {
            remove(place);
            return;
        }
        // One factor for all keeps them in proportion and in their arrangement, and it may enlarge
        // too. A group of 400 by 200 in a place of 300 by 300 gets min(0.75, 1.5), becomes 300 by
        // 150 and is centred with 75 free above and below.
        const double scale = std::min(place->box.width() / all.width(), place->box.height() / all.height());
        const QPointF corner = place->box.center() - QPointF(all.width(), all.height()) * scale / 2;
        for (const int i : m_reading.objects) {
            SlideShape& object = m_content.shapes[i];
            const QPointF position = corner + (object.box.topLeft() - all.topLeft()) * scale;
            moveTo(object, {position, object.box.size() * scale});
            scaleTable(object.node, scale);
        }
        remove(place);
    }

    // A picture that needs to lose little at its sides fills the whole place.
    bool fillWithPicture(SlideShape& picture, const QRectF& place) const
    {
        pugi::xml_node fill = picture.node.child("p:blipFill");
        // The form of the place against that of the picture: above 1 the place is wider. A place
        // of 2:1 and a picture of 4:3 give 1.5, so two thirds of the picture stay visible.
        const double ratio = (place.width() / place.height()) / (picture.box.width() / picture.box.height());
        // Declines for anything but a picture, for one that the user has cropped already, and
        // where less than half would remain. The caller then fits it whole.
        if (m_denyCrop || !fill || fill.child("a:srcRect").first_attribute() ||
            std::min(ratio, 1 / ratio) < mostCropped)
            return false;
        crop(fill, ratio);
        moveTo(picture, place);
        return true;
    }

    // Takes away at two sides what a frame of another form leaves no room for; what was cut before stays cut.
    static void crop(pugi::xml_node fill, double ratio)
    {
        pugi::xml_node sides = fill.child("a:srcRect");
        // The format wants this element right behind the picture reference.
        if (!sides)
            sides = fill.insert_child_after("a:srcRect", fill.child("a:blip"));
        // A narrower place costs the left and right sides, a wider one top and bottom.
        const auto names = ratio < 1 ? std::array{"l", "r"} : std::array{"t", "b"};
        // Shares are in thousandths of a percent, so 100000 is the whole side.
        double visible = 100000;
        for (const char* name : names)
            visible -= sides.attribute(name).as_double();
        // Each side loses half of what is too much of the visible part. At a ratio of 0.8 an uncut
        // picture gets 10000 left and right; with 20000 cut at the left before, 80000 are visible
        // and each side loses 8000 more, giving 28000 and 8000.
        for (const char* name : names)
            set(sides, name,
                std::lround(sides.attribute(name).as_double() + visible * (1 - std::min(ratio, 1 / ratio)) / 2));
    }

    // The design's shapes, together smaller, where they would cover the title.
    void moveBelowTitle()
    {
        QRectF all;
        for (const SlideShape& shape : m_form.shapes)
            all |= shape.box;
        const double top = m_reading.title.isEmpty() ? 0 : m_content.shapes[m_reading.title[0].shape].box.bottom();
        // Nothing moves if the shapes start below the title anyway, or if the title ends in the
        // lower half and would leave them too little room.
        if (all.top() >= top || top > m_content.size.height() / 2)
            return;
        // The lower edge stays where it is. Shapes from 40 to 440 under a title that ends at 140
        // shrink to 300 / 400 = 0.75, around the same middle line.
        const double scale = (all.bottom() - top) / all.height();
        const QPointF corner(all.center().x() - all.width() * scale / 2, top);
        for (SlideShape& shape : m_form.shapes)
            moveTo(shape, {corner + (shape.box.topLeft() - all.topLeft()) * scale, shape.box.size() * scale});
    }

    // The user's pictures go into the design's frames, one after the other. Frames that get none are left out; pictures
    // that get none stay where they are.
    void replacePictures()
    {
        QVector<int> pictures;
        // Objects without a picture fill of their own, such as tables and charts, take no frame.
        for (const int i : m_reading.objects)
            if (m_content.shapes[i].node.child("p:blipFill"))
                pictures.append(i);
        for (int number = 1; SlideShape* frame = unit("d", QString::number(number)); ++number) {
            if (number > pictures.size()) {
                remove(frame);
                continue;
            }
            SlideShape& picture = m_content.shapes[pictures[number - 1]];
            const QSizeF shown = picture.box.size();
            pugi::xml_node fill = frame->node.child("p:blipFill");
            // Inserted before the old fill is removed, so that it lands in the same place among
            // the frame's children. Its picture reference holds because both are on this slide.
            frame->node.insert_copy_before(picture.node.child("p:blipFill"), fill);
            frame->node.remove_child(fill);
            // Without cropping the frame gives way: it shrinks to the picture's form around its
            // own centre.
            if (m_denyCrop) {
                QRectF whole(QPointF(), shown.scaled(frame->box.size(), Qt::KeepAspectRatio));
                whole.moveCenter(frame->box.center());
                moveTo(*frame, whole);
            } else {
                const double ratio = (frame->box.width() / frame->box.height()) / (shown.width() / shown.height());
                crop(frame->node.child("p:blipFill"), ratio);
            }
            // Name and description belong to the user's picture, not to the design's sample.
            const pugi::xml_node words = picture.node.child("p:nvPicPr").child("p:cNvPr");
            for (const char* name : {"name", "descr", "title"})
                if (words.attribute(name))
                    set(frame->node.child("p:nvPicPr").child("p:cNvPr"), name, words.attribute(name).value());
            // Comes last, as fill and words are read from its node until here.
            remove(&picture);
        }
    }

    // The user's tables keep their words and get the look of the design's rows: heading, odd, even.
    void restyleTables()
    {
        const auto tableOf = [](const SlideShape& shape) {
            return shape.node.child("a:graphic").child("a:graphicData").child("a:tbl");
        };
        SlideShape* form = unit(tableUnit);
        if (!form)
            return;
        std::vector<pugi::xml_node> looks;
        for (const pugi::xml_node row : tableOf(*form).children("a:tr"))
            looks.push_back(row);
        for (const int i : m_reading.objects) {
            int number = 0;
            for (const pugi::xml_node row : tableOf(m_content.shapes[i]).children("a:tr")) {
                // Row 0 takes look 0, rows 1, 3, 5 take look 1 and rows 2, 4, 6 take look 2. The
                // design's table thus needs three rows for a user's table of three or more.
                const pugi::xml_node look = looks[number == 0 ? 0 : 2 - number % 2];
                pugi::xml_node model = look.child("a:tc");
                for (pugi::xml_node cell : row.children("a:tc")) {
                    restyleCell(cell, model);
                    // The first cell follows the look's first one, those after it the look's last.
                    model = look.last_child();
                }
                ++number;
            }
        }
        remove(form);
    }

    static void restyleCell(pugi::xml_node cell, const pugi::xml_node& model)
    {
        cell.remove_child("a:tcPr");
        // Cell properties have to follow the text in the format.
        cell.insert_copy_after(model.child("a:tcPr"), cell.child("a:txBody"));
        const pugi::xml_node letters = model.child("a:txBody").child("a:p").child("a:r").child("a:rPr");
        for (const pugi::xpath_node found : cell.select_nodes(".//a:r")) {
            pugi::xml_node run = found.node().child("a:rPr");
            if (!run)
                run = found.node().prepend_child("a:rPr");
            // A run may have one fill only, so whatever the user's had goes before the design's
            // comes in.
            for (const char* fill : {"a:noFill", "a:solidFill", "a:gradFill", "a:blipFill", "a:pattFill"})
                run.remove_child(fill);
            const pugi::xml_node line = run.child("a:ln");
            // The order of children counts here as well: the fill stands behind an outline if
            // there is one, otherwise first.
            line ? run.insert_copy_after(letters.child("a:solidFill"), line)
                 : run.prepend_copy(letters.child("a:solidFill"));
            set(run, "b", letters.attribute("b").value());
        }
    }

    // A table's size is the sum of its columns and rows.
    static void scaleTable(const pugi::xml_node& frame, double scale)
    {
        // Pictures and charts have no table inside, so both loops find nothing and the call does
        // no harm to them.
        const pugi::xml_node table = frame.child("a:graphic").child("a:graphicData").child("a:tbl");
        for (pugi::xml_node column : table.child("a:tblGrid").children("a:gridCol"))
            set(column, "w", std::lround(column.attribute("w").as_double() * scale));
        for (pugi::xml_node row : table.children("a:tr"))
            set(row, "h", std::lround(row.attribute("h").as_double() * scale));
    }

    // -- the slide around them ---------------------------------------------------------------------------------------

    void removeOldShapes()
    {
        QSet<int> kept;
        for (const int i : m_reading.objects + m_reading.footers)
            kept.insert(i);
        // A shape stays as a whole even if only one part of its text found no place.
        for (const TextPart& part : m_left)
            kept.insert(part.shape);
        for (int i = 0; i < m_content.shapes.size(); ++i)
            if (!kept.contains(i))
                page().child("p:spTree").remove_child(m_content.shapes[i].node);
    }

    void tidySlide()
    {
        pugi::xml_node root = m_slide.root(m_slide.slide());
        // The slide might hide the master's shapes with this, and they are part of the design.
        root.remove_attribute("showMasterSp");
        pugi::xml_node page = root.child("p:cSld");
        // A background of the slide's own would cover the master's.
        page.remove_child("p:bg");
        page.remove_child("p:custDataLst");
        const pugi::xml_node marks = m_design.root(m_design.slide()).child("p:cSld").child("p:custDataLst");
        // The copied tags name relations of the design's slide and need the same treatment as
        // copied shapes.
        takeRelations(page.insert_copy_after(marks, page.child("p:spTree")));
        // Colours mapped for the old theme would twist those of the new one.
        root.child("p:clrMapOvr").remove_children();
        root.child("p:clrMapOvr").append_child("a:masterClrMapping");

        removeLostEffects();
    }

    // Effects of shapes that are gone would spoil the file.
    void removeLostEffects()
    {
        pugi::xml_node root = m_slide.root(m_slide.slide());
        QSet<QString> ids;
        for (const pugi::xpath_node id : page().select_nodes(".//p:cNvPr/@id"))
            ids.insert(id.attribute().value());
        // One target without a shape is enough to drop the slide's whole timing. For this reason
        // it runs after the shapes have been removed.
        for (const pugi::xpath_node target : root.select_nodes(".//p:timing//@spid"))
            if (!ids.contains(target.attribute().value())) {
                root.remove_child("p:timing");
                break;
            }
    }

    // Points into the list of the design's shapes, which must not grow or shrink while texts wait.
    struct Waiting {
        SlideShape* shape;
        TextParts parts;
    };

    SlideFile& m_slide;
    const SlideFile& m_design;
    const bool m_denyCrop;
    double m_scaleX = 1; // from the design's size to the slide's
    double m_scaleY = 1;
    SlideContent m_content;
    SlideContent m_form; // the design's shapes, later their copies on the slide
    Reading m_reading;
    // Handed to adopt for the layout and for the parts of copied shapes alike, so that both share
    // one record.
    QMap<QString, QString> m_adopted;
    QVector<Waiting> m_waiting;
    bool m_keepsHeadings = false; // whole lines in bold stay so
    TextParts m_left;             // texts that the design has no place for
};

} // namespace

// Gives nothing if the design can't be opened, with the slide still untouched, or if saving yields
// no bytes, by which time the slide has been changed.
std::optional<QByteArray> applyDesign(SlideFile& slide, const QByteArray& design, bool denyCrop)
{
    const std::optional<SlideFile> form = SlideFile::open(design);
    if (!form)
        return {};
    Composer(slide, *form, denyCrop).run();
    const QByteArray bytes = slide.save();
    return bytes.isEmpty() ? std::nullopt : std::optional(bytes);
}
