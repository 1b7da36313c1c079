/*
 * Rebuilds an existing slide in place as a summary: a title, optionally its table or chart on the
 * left, and the findings as a bulleted list on the right. Summary::read turns the client's JSON
 * into plain fields, and makeSummarySlide hands them to a Maker that serves for one run. The run
 * first reads what it needs from the old shapes, then deletes, adds and moves shapes in the
 * slide's own XML tree. Effects, notes and comments go last, followed by a clearing of what is no
 * longer used.
 */
#include "service/insight/summaryslide.h"

#include "service/matching/fitting/measure.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QRegularExpression>

#include <algorithm>

namespace
{

// Set as the left margin and, negated, as the first line's indent, so that wrapped lines start
// where the words behind the bullet do.
constexpr double hang = 18;        // points, of a finding's lines behind its mark
constexpr double usualInset = 7.2; // of a frame
const QString guidTag = QStringLiteral("MH_SHAPE_GUID");

// Joins the pieces with nothing between them, because one word may be split among several runs;
// simplified() then trims the result and folds inner white space.
QString textsIn(const pugi::xml_node& node, const char* name)
{
    QString text;
    for (const pugi::xml_node piece : descendants(node, name))
        text += QString::fromUtf8(piece.child_value());
    return text.simplified();
}

QString textOf(const pugi::xml_node& shape)
{
    return textsIn(textBodyOf(shape), "a:t");
}

bool isObject(const pugi::xml_node& shape)
{
    return !descendants(shape, "a:tbl").empty() || !descendants(shape, "c:chart").empty();
}

// On the slide, c:chart is just a reference; the drawing is a part of its own, reached through the
// relation that r:id names. A table has no such reference and gives an empty node.
pugi::xml_node chartIn(const SlideFile& slide, const pugi::xml_node& shape)
{
    for (const pugi::xml_node reference : descendants(shape, "c:chart"))
        return slide.root(slide.targetOf(slide.slide(), reference.attribute("r:id").value()));
    return {};
}

// The words above a chart; one with a single series is named after it.
QString titleOf(const pugi::xml_node& chart)
{
    if (const QString own = textsIn(chart.child("c:title"), "a:t"); !own.isEmpty())
        return own;
    const std::vector<pugi::xml_node> series = descendants(chart.child("c:plotArea"), "c:ser");
    return series.size() == 1 ? textsIn(series.front().child("c:tx"), "c:v") : QString();
}

class Maker
{
public:
    Maker(SlideFile& slide, const Summary& summary)
        : m_slide(slide)
        , m_summary(summary)
        , m_tree(slide.shapeTree())
        , m_page({}, slide.size())
        , m_isChinese(isInChinese(summary.findings.value(0).text))
    {
    }

    // The object, the titles and the area they covered are read before the loop deletes shapes.
    // The object is looked up even if it isn't kept, since its chart may still lend the slide a
    // title.
    void run(bool keepsObject)
    {
        pugi::xml_node object = findObject();
        const pugi::xml_node space = chartIn(m_slide, object);
        const QString chartTitle = titleOf(space.child("c:chart"));
        const QString title = !m_summary.title.isEmpty() ? m_summary.title : chartTitle;
        const pugi::xml_node head = findTitle();
        // Has to be taken before setBox moves the object. Unless both a title and an object are
        // there, it is empty with width 0, and the default margins stay.
        const QRectF used = head && object ? Inheritance(m_slide, head).box() | boxOf(object) : QRectF();
        // Walks a list gathered beforehand, so deleting a shape doesn't cut the walk short.
        // Without keepsObject the object's node is gone afterwards, so the block that places it
        // must keep its test of keepsObject.
        for (const pugi::xml_node& shape : shapesIn(m_tree))
            if (shape != head && !(keepsObject && shape == object) && placeholderKind(shape) != "footer")
                m_tree.remove_child(shape);
        if (!head)
            addTitle(!title.isEmpty() ? title : m_isChinese ? "小结" : "Summary");
        // Side by side, so that neither is taken for a part of the other. The composer finds their places.
        QRectF body = m_page.adjusted(m_page.width() * 0.05, m_page.height() * 0.3, -m_page.width() * 0.05,
                                      -m_page.height() * 0.1);
        // On a page 960 points wide the body runs from 48 to 912. Old content from 200 to 920 is
        // 720 wide, more than 576, so the left edge moves to 200 and the right one stays at 912.
        if (used.width() > m_page.width() * 0.6) { // the ground may have a strip at its side
            body.setLeft(std::max(body.left(), used.left()));
            body.setRight(std::min(body.right(), used.right()));
        }
        if (keepsObject && object) {
            // The object takes 55% of the width and the findings start at 60%. A body of 864
            // points gives 475.2 to the object, 43.2 to the gap and 345.6 to the findings.
            const QRectF place(body.topLeft(), QSizeF(body.width() * 0.55, body.height()));
            // Needs the object's old width, so it comes before setBox. Going from 800 points to
            // 475.2 makes the factor 0.594.
            shrinkWords(space, place.width() / boxOf(object).width());
            // A chart title that repeats the slide's would be read twice. Compared is the title
            // that stays or, where there was none, the one asked for.
            if (chartTitle == (head ? textOf(head) : title))
                dropTitle(space.child("c:chart"));
            setBox(object, place);
        }
        addFindings({body.left() + body.width() * 0.6, body.top(), body.width() * 0.4, body.height()});
        leaveBehind();
    }

private:
    // An empty GUID matches nothing. Without that test it would equal the empty value that a shape
    // without the tag yields, and the first such shape would be taken.
    pugi::xml_node withGuid(const QString& guid) const
    {
        for (const pugi::xml_node& shape : shapesIn(m_tree))
            if (!guid.isEmpty() && m_slide.tags(applicationPart(shape)).value(guidTag) == guid)
                return shape;
        return {};
    }

    // A shape with the wanted GUID wins, whatever it holds. Otherwise the slide's single table or
    // chart is taken; with none, or with several to choose from, the node is empty.
    pugi::xml_node findObject() const
    {
        if (const pugi::xml_node named = withGuid(m_summary.objectGuid))
            return named;
        std::vector<pugi::xml_node> objects = shapesIn(m_tree);
        objects.erase(std::remove_if(objects.begin(), objects.end(), [](auto& shape) { return !isObject(shape); }),
                      objects.end());
        return objects.size() == 1 ? objects.front() : pugi::xml_node();
    }

    // A title placeholder with words goes before the shape named by GUID. An empty placeholder
    // doesn't count, so run() deletes it and adds a title of its own.
    pugi::xml_node findTitle() const
    {
        for (const pugi::xml_node& shape : shapesIn(m_tree))
            if (placeholderKind(shape) == "title" && !textOf(shape).isEmpty())
                return shape;
        const pugi::xml_node named = withGuid(m_summary.titleGuid);
        return textOf(named).isEmpty() ? pugi::xml_node() : named;
    }

    // A chart that becomes narrower keeps the proportions of its words, which would run over its edges. Its parts find
    // new places, because those that were set by hand fitted the old shape.
    static void shrinkWords(const pugi::xml_node& space, double factor)
    {
        const pugi::xml_node chart = space.child("c:chart");
        for (const pugi::xml_node part : {chart.child("c:title"), chart.child("c:plotArea"), chart.child("c:legend")})
            part.child("c:layout").remove_child("c:manualLayout");
        // With a factor of 0.594, a size of 1800 becomes 1069, while 1200 would become 712 and is
        // held at 800. Letters without a size read as 0 and are left alone, as are those already
        // at 800 or less.
        constexpr int smallest = 800; // hundredths of a point
        for (const char* name : {"a:defRPr", "a:rPr"})
            for (const pugi::xml_node letters : descendants(space, name))
                if (const int size = letters.attribute("sz").as_int(); size > smallest && factor < 1)
                    set(letters, "sz", std::max(smallest, int(size * factor)));
    }

    static void dropTitle(pugi::xml_node chart)
    {
        // Removing the title isn't enough: a chart with one series would show that series' name
        // instead, unless autoTitleDeleted is 1. The schema wants this element before the plot
        // area, so it goes to the front.
        chart.remove_child("c:title");
        chart.remove_child("c:autoTitleDeleted");
        set(chart.prepend_child("c:autoTitleDeleted"), "val", 1);
    }

    // The layout's size is meant for a few words.
    void shrinkTitle(const pugi::xml_node& shape)
    {
        constexpr int mostLines = 2;
        constexpr double smallest = 20;
        const Inheritance inherited(m_slide, shape);
        const std::vector<pugi::xml_node> runs = descendants(shape, "a:r");
        const double width = inherited.box().width() - 2 * usualInset;
        if (runs.empty() || width <= 0)
            return;
        const Theme theme(m_slide);
        const Face face{theme.face(inherited.faceOf(runs.front())), theme.face(inherited.faceOf(runs.front(), "a:ea")),
                        inherited.ofRun(runs.front(), "b").as_bool()};
        const Measure::Text words = Measure().of(textOf(shape), face);
        const double usual = inherited.sizeOf(runs.front());
        double size = usual;
        // Dividing by the size gives the width in units of the letters' own size: 880 points are
        // 20 of them at 44 points and 22 at 40. The loop ends at two lines or at the smallest
        // size, even if the words then still need more lines.
        while (size > smallest && words.linesIn(width / size) > mostLines)
            --size;
        // Written only after shrinking; otherwise the run has no size of its own and goes on
        // following the layout.
        if (size < usual)
            set(lettersOf(runs.front()), "sz", std::lround(size * 100));
    }

    // On the deck's layout for a title alone, if the slide's own has no place for one above its content.
    bool findTitleLayout()
    {
        // A title without a frame of its own takes its place from the master and is accepted. One
        // with a frame must have its centre in the top 30% of the page, which rules out title
        // slides with the words in the middle.
        const auto hasTitle = [this](const QString& layout) {
            const std::vector<pugi::xml_node> shapes = shapesIn(m_slide.root(layout).child("p:cSld").child("p:spTree"));
            return std::any_of(shapes.begin(), shapes.end(), [this](auto& shape) {
                return placeholderKind(shape) == "title" &&
                       (!frameOf(shape) || boxOf(shape).center().y() < m_page.height() * 0.3);
            });
        };
        if (hasTitle(m_slide.layout()))
            return true;
        for (const Relation& relation : m_slide.relations(m_slide.master()))
            if (relation.type == "slideLayout" && hasTitle(relation.target) &&
                qstrcmp(m_slide.root(relation.target).attribute("type").value(), "titleOnly") == 0) {
                // A slide belongs to one layout, so the former relation goes before the new one is
                // made.
                for (const Relation& former : m_slide.relations(m_slide.slide()))
                    if (former.type == "slideLayout")
                        m_slide.unrelate(m_slide.slide(), former.id);
                m_slide.relate(m_slide.slide(), "slideLayout", relation.target);
                return true;
            }
        return false;
    }

    void addTitle(const QString& text)
    {
        const double margin = m_page.width() * 0.05;
        const QRectF top(margin, margin, m_page.width() - 2 * margin, m_page.height() * 0.12);
        TextBoxLook look;
        look.size = 32;
        // First a complete text box with its own place and size, which is what remains if no
        // layout offers a title. Otherwise it is stripped below and becomes a placeholder.
        pugi::xml_node shape = appendTextBox(m_tree, m_slide.lastShapeId() + 1, "Title", top, look, text);
        if (!findTitleLayout())
            return;
        // All but the words is the layout's.
        pugi::xml_node properties = shape.child("p:spPr");
        // An own frame, inset or letter size would override the layout's, so each is removed from
        // the shape.
        while (properties.first_child())
            properties.remove_child(properties.first_child());
        shape.child("p:nvSpPr").child("p:cNvSpPr").remove_attribute("txBox");
        set(applicationPart(shape).prepend_child("p:ph"), "type", "title");
        pugi::xml_node body = textBodyOf(shape);
        pugi::xml_node frame = body.child("a:bodyPr");
        while (frame.first_attribute())
            frame.remove_attribute(frame.first_attribute());
        while (frame.first_child())
            frame.remove_child(frame.first_child());
        for (pugi::xml_node paragraph : body.children("a:p")) {
            paragraph.remove_child("a:pPr");
            for (pugi::xml_node run : paragraph.children("a:r"))
                run.remove_child("a:rPr");
        }
        // Has to follow the stripping: it measures with the inherited look, and a size it writes
        // would be lost with the run properties.
        shrinkTitle(shape);
    }

    void addFindings(const QRectF& box)
    {
        pugi::xml_node body;
        for (const Finding& finding : m_summary.findings) {
            QString heading = finding.title;
            if (!m_isChinese)
                heading.replace(QRegularExpression("^推论"), "Finding ");
            const QString text = heading + (m_isChinese ? "：" : ": ") + finding.text;
            // The first finding creates the box, and later ones copy its first paragraph and
            // replace the words. Without findings the body stays empty and no box is added.
            if (!body) {
                body = textBodyOf(appendTextBox(m_tree, m_slide.lastShapeId() + 1, "Findings", box, {}, text));
                continue;
            }
            pugi::xml_node paragraph = body.append_copy(body.child("a:p"));
            paragraph.child("a:r").child("a:t").text().set(text.toUtf8().constData());
        }
        for (pugi::xml_node paragraph : body.children("a:p")) {
            pugi::xml_node properties = paragraph.child("a:pPr");
            if (!properties)
                properties = paragraph.prepend_child("a:pPr");
            set(properties, "marL", emu(hang));
            set(properties, "indent", -emu(hang));
            // A paragraph may have one kind of bullet, so the mark for none must go before a
            // character is set.
            properties.remove_child("a:buNone");
            set(properties.append_child("a:buChar"), "char", "•");
            // The first paragraph needs no space above it. The schema wants the spacing before the
            // bullet, but it is appended behind it, hence putInOrder.
            if (paragraph.previous_sibling("a:p")) {
                properties.remove_child("a:spcBef");
                putInOrder(appendMarkup(properties, "<a:spcBef><a:spcPct val=\"40000\"/></a:spcBef>"));
            }
        }
    }

    void leaveBehind()
    {
        pugi::xml_node root = m_slide.root(m_slide.slide());
        // Animations refer to shapes by id, and those shapes may be gone. remove_child takes one
        // match at a time and returns false when none is left, which ends the inner loop.
        for (const char* name : {"p:timing", "p:transition", "mc:AlternateContent"})
            while (root.remove_child(name))
                ;
        for (const Relation& relation : m_slide.relations(m_slide.slide()))
            if (relation.type == "notesSlide" || relation.type == "comments")
                m_slide.unrelate(m_slide.slide(), relation.id);
        m_slide.removeUnused();
    }

    // Both are references, so the slide and the summary must outlive the Maker.
    SlideFile& m_slide;
    const Summary& m_summary;
    pugi::xml_node m_tree;
    const QRectF m_page;
    const bool m_isChinese;
};

} // namespace

// Missing keys read as empty strings and arrays, so incomplete input gives empty fields instead of
// an error. Of several titles or objects the last one counts, while the findings of several
// diagrams add up.
Summary Summary::read(const QJsonObject& tree)
{
    Summary summary;
    for (const QJsonValue child : tree["root_node"]["children"].toArray()) {
        const QString type = child["node_type"].toString();
        if (type == "nt_title") {
            summary.title = child["text"].toString().simplified();
            const QJsonArray guids = child["shape_guids"].toArray();
            summary.titleGuid = guids.isEmpty() ? child["shape_guid"].toString() : guids.first().toString();
        } else if (type == "nt_table" || type == "nt_chart") {
            summary.objectGuid = child["shape_guid"].toString();
        } else if (type == "nt_diagram") {
            // Each section becomes one finding: its text is the heading, and its children's lines
            // are joined by spaces into the body.
            for (const QJsonValue section : child["children"].toArray()) {
                QStringList lines;
                for (const QJsonValue line : section["children"].toArray())
                    lines.append(line["text"].toString().simplified());
                summary.findings.append({section["text"].toString().simplified(), lines.join(' ')});
            }
        }
    }
    return summary;
}

void makeSummarySlide(SlideFile& slide, const Summary& summary, bool keepsObject)
{
    Maker(slide, summary).run(keepsObject);
}
