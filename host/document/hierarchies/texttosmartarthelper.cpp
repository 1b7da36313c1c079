/*
 * Replaces a text on a page by a group of boxes, one for each paragraph with words. The form comes
 * from an XML file, readEntries() turns the paragraphs into a tree, and placeHierarchy() gives it
 * frames within roomOf(). Builder then works in a fixed order: addBox() for all boxes, setSizes(),
 * which measures the text in them, and join(), which finds the parents by index. The source is
 * removed last, since each box copies its words and the group takes its place in the stacking
 * order. All edits of the page happen inside one change().
 */
#include "host/document/hierarchies/texttosmartarthelper.h"

#include "host/document/hierarchies/hierarchylayout.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/package/journal.h"
#include "host/runtime/folders.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "host/text/textlayoutinput.h"

#include <algorithm>
#include <cmath>

using drawing::Color;
using drawing::Fill;
using drawing::Outline;

namespace
{

// Letter sizes in the layout are in twentieths of a point, line widths and positions in the XML in
// EMU.
constexpr double twipsPerPoint = 20;
constexpr int emuPerPoint = 12700;
constexpr double cornerRadius = 7; // points

// Holds copies of the strings, since the XML documents they come from end with readForm().
struct Form {
    QString arrangement; // empty: there is no such form
    QString box;
    QString look;    // "solid", "outline" or "none"
    QByteArray line; // of the connectors; empty: without
    double weight = 0;
};

// Looks the key up in the list, whose entry names the file with the form. A list that can't be
// loaded, an unknown key and an unreadable file all give an empty Form, which the caller takes for
// a refusal.
Form readForm(int key)
{
    const QString folder = ovrt::dirs::frameworks() + QStringLiteral("/quarxart/");
    pugi::xml_document list;
    list.load_file(qPrintable(folder + QStringLiteral("smartarts_res.xml")));
    const pugi::xml_node entry = list.child("hierarchies").find_child_by_attribute("key", QByteArray::number(key));
    pugi::xml_document file;
    if (!entry || !file.load_file(qPrintable(folder + "data/" + entry.attribute("name").value() + ".xml")))
        return {};
    // A missing element gives a null node, whose attributes read as empty. So a form without
    // "line" has no connectors, and without "weight" the line is 1 point wide.
    const pugi::xml_node form = file.child("hierarchy");
    const pugi::xml_node box = form.child("box");
    const pugi::xml_node line = form.child("line");
    return {form.attribute("arrangement").value(), box.attribute("form").value(), box.attribute("look").value(),
            line.attribute("form").value(), line.attribute("weight").as_double(1)};
}

bool isBold(const text::LayoutParagraph& paragraph)
{
    // A paragraph without runs counts as bold, since all_of() holds for none.
    return std::ranges::all_of(paragraph.runs, [](const text::LayoutRun& run) { return run.style.bold; });
}

// Without levels of its own a text may have bold headings.
bool hasBoldHeadings(const std::vector<text::LayoutParagraph>& paragraphs)
{
    const auto isOnFirstLevel = [&](const auto& one) { return one.style.level == paragraphs.front().style.level; };
    return isBold(paragraphs.front()) && std::ranges::all_of(paragraphs, isOnFirstLevel);
}

// The stack holds the path from a root to the last entry. Levels 1, 2, 3, 2 put the second 2
// beside the first, as the 3 and the 2 are popped before it is added. A jump from 1 to 3 makes the
// 3 a direct child.
std::vector<HierarchyEntry> readEntries(const text::TextBody& body)
{
    std::vector<HierarchyEntry> roots;
    std::vector<std::pair<int, std::vector<HierarchyEntry>*>> open; // levels, and where their entries stand
    const std::vector<text::LayoutParagraph>& paragraphs = *body.layout().input().paragraphs;
    const bool isHeaded = hasBoldHeadings(paragraphs);
    for (int i = 0; i < body.paragraphCount(); ++i) {
        const text::TextSpan span = body.paragraph(i);
        // The span ends with the paragraph mark, which is left out here. Blank paragraphs give no
        // entry, but i goes on counting, so an entry's number still fits the source text.
        if (body.text(span.start, span.length - 1).trimmed().isEmpty())
            continue;
        const text::LayoutParagraph& paragraph = paragraphs[size_t(i)];
        // Below bold headings the other paragraphs go one level deeper than their style says.
        const int level = paragraph.style.level + int(isHeaded && !isBold(paragraph));
        // Popping first also keeps the pointers valid: push_back() may move the entries of this
        // list, and any list inside them has left the stack by then.
        while (!open.empty() && open.back().first >= level)
            open.pop_back();
        std::vector<HierarchyEntry>& siblings = open.empty() ? roots : open.back().second->back().children;
        siblings.push_back({i, {}});
        open.emplace_back(level, &siblings);
    }
    return roots;
}

// --- letters ---

bool breaksWord(const text::TextLayout& layout, const QString& words)
{
    // Looks at the characters on both sides of a line's start. Letters or digits on both sides
    // mean that a word was cut in two. From U+2E80 on they don't count, because lines may break
    // between ideographs.
    const auto isLetter = [&](int at) {
        constexpr ushort firstIdeograph = 0x2E80;
        return at >= 0 && at < words.size() && words[at].isLetterOrNumber() && words[at].unicode() < firstIdeograph;
    };
    for (int i = 1; i < layout.lineCount(); ++i)
        if (const int start = layout.line(i).start; isLetter(start - 1) && isLetter(start))
            return true;
    return false;
}

// Tries a size on a copy of the layout's input, so the box itself stays as it is until setSizes()
// has found the right one.
bool fits(const Shape& box, double points)
{
    const text::TextBody& body = *box.textFrame().body();
    text::TextLayoutInput input = body.layout().input();
    // The input only points to its paragraphs, so they have to be copied before their sizes
    // change.
    auto paragraphs = std::make_shared<std::vector<text::LayoutParagraph>>(*input.paragraphs);
    for (text::LayoutParagraph& paragraph : *paragraphs) {
        paragraph.endStyle.size = points * twipsPerPoint;
        for (text::LayoutRun& run : paragraph.runs)
            run.style.size = points * twipsPerPoint;
    }
    input.paragraphs = std::move(paragraphs);
    const text::TextLayout layout(input);
    const QRectF room = layout.frameRectangle();
    const QRectF words = layout.textRectangle();
    return words.height() <= room.height() && words.width() <= room.width() + 1 && !breaksWord(layout, body.text());
}

// --- shapes ---

class Builder
{
public:
    // Keeps references only, so the page and the form must outlive the builder.
    Builder(SlideBase& page, const Form& form)
        : m_page(page)
        , m_form(form)
    {
    }

    HRESULT addBox(const HierarchyBox& box, const text::TextBody& source);
    HRESULT setSizes();
    HRESULT join(const HierarchyBox& box, int number);
    Shape* group() const;

private:
    struct Placed {
        Shape* shape;
        int depth;
        // The frame as the layout gave it, from which join() takes the ends of the connectors.
        QRectF frame;
    };
    void turn(pugi::xml_node transform, const QPointF& begin, const QPointF& end);
    void tie(pugi::xml_node end, int box, int side);
    void roundCorners(const Shape& box);
    void setGuide(pugi::xml_node form, const char* name, long long value);
    Color fillOf(int depth) const;
    Color textOn(const Color& ground) const;
    QRgb seen(const Color& color) const;

    SlideBase& m_page;
    const Form& m_form;
    // In the order of the HierarchyBox list, so that parent and number can be used as indices
    // here.
    std::vector<Placed> m_boxes;
    std::vector<Shape*> m_lines;
};

QRgb Builder::seen(const Color& color) const
{
    return color.toRgb(m_page.themeAgent().interpreter());
}

// One accent, lighter from level to level.
Color Builder::fillOf(int depth) const
{
    Color color(Color::Accent1);
    // The first level has the plain accent, the second a brightness of 0.6, the third and all
    // below it 0.8.
    if (depth > 0)
        color.setBrightness(std::min(0.8, 0.4 + 0.2 * depth));
    return color;
}

// Prefers the background colour when its contrast is at least 4, even if the text colour has more.
// Below that the better one wins: 3 against 7 gives the text colour, 3 against 2.5 the background
// colour.
Color Builder::textOn(const Color& ground) const
{
    const auto contrast = [&](Color::SchemeColor slot) { return drawing::contrast(seen(Color(slot)), seen(ground)); };
    constexpr float readable = 4;
    const double light = contrast(Color::Background1);
    return Color(light >= readable || light >= contrast(Color::Text1) ? Color::Background1 : Color::Text1);
}

HRESULT Builder::addBox(const HierarchyBox& box, const text::TextBody& source)
{
    const QRectF& frame = box.frame;
    Shape* shape = m_page.shapes().addShape(m_form.box, float(frame.left()), float(frame.top()), float(frame.width()),
                                            float(frame.height()));
    if (!shape)
        return E_FAIL;
    const bool isSolid = m_form.look == QLatin1String("solid");
    const bool isBare = m_form.look == QLatin1String("none");
    const Color ground = isSolid ? fillOf(box.depth) : Color(Color::Background1);
    Outline line;
    line.setFill(isSolid || isBare ? Fill() : Fill::solid(Color(Color::Accent1)));
    // That is 1.5 points for the first level and 1 point for the others. The multiplication comes
    // first, so the integer division loses nothing.
    line.setWidth(emuPerPoint * (box.depth == 0 ? 3 : 2) / 2);
    HRESULT code = shape->setFill(isBare ? Fill() : Fill::solid(ground));
    if (succeeded(code))
        code = shape->setLine(line);

    text::TextBody& body = *shape->textFrame().body();
    text::TextSpan words = source.paragraph(box.paragraph);
    // Without the paragraph mark, which would bring a second, empty paragraph into the box.
    --words.length;
    if (succeeded(code))
        code = body.insertCopy(0, source, words);
    TextFrame text = shape->textFrame();
    const double corner =
        m_form.box == QLatin1String("roundRect") ? cornerRadius * 0.29 : 0; // it keeps letters off, too
    // A rounded box already holds letters off by 7 * 0.29, about 2 points, so its margin is that
    // much smaller. A box whose shorter side is 100 points gets 7.2 - 2.03 = 5.17.
    const float margin = float(std::max(0.0, std::min(7.2, std::min(frame.width(), frame.height()) * 0.08) - corner));
    // In a box that holds others the lower margin covers all below the heading. So the text keeps
    // clear of the inner boxes, and fits() measures against the heading's height alone.
    const float below = box.holdsOthers ? float(frame.height() - box.headingHeight) : margin / 2;
    if (succeeded(code))
        code = text.setMargins(margin, margin / 2, margin, below);
    if (succeeded(code))
        roundCorners(*shape);
    if (succeeded(code) && (box.holdsOthers || isBare))
        code = text.setAnchor(AnchorTop);
    if (succeeded(code) && m_form.arrangement == QLatin1String("rows"))
        code = text.textRange().paragraphFormat().setAlignment(AlignLeft);
    // Comes after insertCopy(), as the copied words bring their own colour, chosen for another
    // ground.
    if (succeeded(code))
        code = text.textRange().font().setColor(isBare ? Color(Color::Text1) : textOn(ground));
    m_boxes.push_back({shape, box.depth, frame});
    return code;
}

// As round as each other, whatever the size.
void Builder::roundCorners(const Shape& box)
{
    constexpr double whole = 100000;
    const pugi::xml_node form = box.node().child("p:spPr").child("a:prstGeom");
    // The guide set below belongs to this form; others are left as they are.
    if (std::string_view(form.attribute("prst").value()) != "roundRect")
        return;
    const double part = cornerRadius / std::max(1.0f, std::min(box.width(), box.height()));
    // The guide is a share of the shorter side in 100000ths. A side of 70 points gives 10000;
    // below 14 points the share stays at a half, which is as round as it gets.
    setGuide(form, "adj", std::llround(std::min(part, 0.5) * whole));
}

void Builder::setGuide(pugi::xml_node form, const char* name, long long value)
{
    package::Journal& journal = m_page.journal();
    const pugi::xml_node guide = journal.insert(journal.ensure(form, "a:avLst"), "a:gd");
    journal.setAttribute(guide, "name", name);
    journal.setAttribute(guide, "fmla", "val " + std::to_string(value));
}

// The same letters for all boxes of a level, and none larger than those above.
HRESULT Builder::setSizes()
{
    constexpr int smallest = 10;
    // Stands outside the loop on purpose: each level starts from the size the one above ended
    // with, so a deeper level can't be larger.
    int size = 24;
    // Needs at least one box, as there is no deepest of none. The caller checks that.
    const int deepest = std::max_element(m_boxes.begin(), m_boxes.end(), [](const Placed& a, const Placed& b) {
                            return a.depth < b.depth;
                        })->depth;
    for (int depth = 0; depth <= deepest; ++depth) {
        const auto fitAll = [&] {
            return std::all_of(m_boxes.begin(), m_boxes.end(),
                               [&](const Placed& box) { return box.depth != depth || fits(*box.shape, size); });
        };
        // Stops at 9 when even 10 points are too large for one box of the level, and the next line
        // turns that into a failure.
        while (size >= smallest && !fitAll())
            --size;
        if (size < smallest)
            return E_FAIL;
        for (const Placed& box : m_boxes)
            if (box.depth == depth)
                if (const HRESULT code = box.shape->textFrame().textRange().font().setSize(float(size)); failed(code))
                    return code;
    }
    return S_OK;
}

// From the parent's side to this one, around one corner on the way. Lists have a rule above each entry instead.
HRESULT Builder::join(const HierarchyBox& box, int number)
{
    const bool isSideways = m_form.arrangement == QLatin1String("sideways");
    const bool isRule = m_form.look == QLatin1String("none");
    // Roots have no parent to be joined to, but in a list they get their rule too.
    if ((m_form.line.isEmpty() || box.parent < 0) && !isRule)
        return S_OK;
    const QRectF to = box.frame;
    if (isRule) {
        Shape* rule = m_page.shapes().addLine(float(to.left()), float(to.top()), float(to.right()), float(to.top()));
        m_lines.push_back(rule);
        return rule ? S_OK : E_FAIL;
    }
    // The numbers are written as the connection sites of the shapes, which a rectangle counts from
    // the top by way of the left. The order must stay.
    enum Side { Top, Left, Bottom, Right };
    // The parent's number is lower than this one's, and all boxes are placed before the first
    // join().
    const QRectF from = m_boxes[size_t(box.parent)].frame;
    // Hanging boxes are joined from left side to left side, trees sideways from right to left,
    // trees downwards from bottom to top.
    const Side leaves = box.hangs ? Left : isSideways ? Right : Bottom;
    const Side arrives = box.hangs || isSideways ? Left : Top;
    const auto middleOf = [](const QRectF& frame, Side side) {
        return side == Left    ? QPointF(frame.left(), frame.center().y())
               : side == Right ? QPointF(frame.right(), frame.center().y())
                               : QPointF(frame.center().x(), side == Top ? frame.top() : frame.bottom());
    };
    const QPointF begin = middleOf(from, leaves);
    const QPointF end = middleOf(to, arrives);
    Shape* line = m_page.shapes().addLine(float(begin.x()), float(begin.y()), float(end.x()), float(end.y()));
    if (!line)
        return E_FAIL;
    m_lines.push_back(line);

    package::Journal& journal = m_page.journal();
    const pugi::xml_node properties = line->node().child("p:spPr");
    // addLine() made a line between the two points; only here does it get the form with a corner.
    journal.setAttribute(properties.child("a:prstGeom"), "prst", m_form.line.constData());
    if (leaves == Bottom) // it is drawn from side to side, so it has to be turned
        turn(properties.child("a:xfrm"), begin, end);
    if (box.hangs) {                   // around the left of both
        constexpr double distance = 6; // points
        // The guide is a share of the connector's width, and a negative one puts the bend to the
        // left of its start. If the left sides are 12 points apart, 6 points make -50000.
        setGuide(properties.child("a:prstGeom"), "adj1",
                 std::llround(-distance / std::max(1.0, end.x() - begin.x()) * 100000));
    }
    const pugi::xml_node ties = line->node().child("p:nvCxnSpPr").child("p:cNvCxnSpPr");
    // The ties name the shapes and their sites, so that the connector stays attached when a box is
    // moved.
    tie(journal.insertOrdered(ties, "a:stCxn"), box.parent, leaves);
    tie(journal.insertOrdered(ties, "a:endCxn"), number, arrives);
    Outline look;
    look.setFill(Fill::solid(Color(Color::Accent1)));
    look.setWidth(int(m_form.weight * emuPerPoint));
    return line->setLine(look);
}

// The frame in the XML is the one before the turn, so its sides are swapped around the same
// centre. From (480, 200) to (200, 250) the length is 50, the width 280 and the centre (340, 225),
// which gives a corner at (315, 85) and a size of 50 by 280.
void Builder::turn(pugi::xml_node transform, const QPointF& begin, const QPointF& end)
{
    // 90 degrees in units of 1/60000 degree.
    constexpr long long quarterTurn = 5400000;
    const double length = end.y() - begin.y();
    const double width = std::abs(end.x() - begin.x());
    const QPointF centre = (begin + end) / 2;
    package::Journal& journal = m_page.journal();
    const auto set = [&](const char* child, const char* name, double points) {
        journal.setAttribute(transform.child(child), name, std::llround(points * emuPerPoint));
    };
    set("a:off", "x", centre.x() - length / 2);
    set("a:off", "y", centre.y() - width / 2);
    set("a:ext", "cx", length);
    set("a:ext", "cy", width);
    // The flips of the line before the turn no longer apply.
    journal.removeAttribute(transform, "flipH");
    journal.removeAttribute(transform, "flipV");
    // After a quarter turn clockwise the form runs down and to the left, so one that ends further
    // right has to be mirrored.
    if (end.x() >= begin.x())
        journal.setAttribute(transform, "flipV", "1");
    journal.setAttribute(transform, "rot", quarterTurn);
}

void Builder::tie(pugi::xml_node end, int box, int side)
{
    m_page.journal().setAttribute(end, "id", static_cast<long long>(m_boxes[size_t(box)].shape->id()));
    m_page.journal().setAttribute(end, "idx", static_cast<long long>(side));
}

Shape* Builder::group() const
{
    std::vector<Shape*> all = m_lines;
    for (const Placed& box : m_boxes)
        all.push_back(box.shape);
    // A single box without a line stays a plain shape, as there is nothing to group it with.
    return all.size() == 1 ? all.front() : ShapeRange(all).group();
}

// Words end early; boxes would cover what stands at the lower edge of the frame.
QRectF roomOf(const Shape& shape)
{
    constexpr double lowerPart = 0.75;
    QRectF room = shape.frame();
    const double lower = room.top() + lowerPart * room.height();
    // Only shapes that begin in the lowest quarter count, so at least three quarters of the height
    // remain. In a frame from 100 to 500 a shape at 440 moves the lower edge there, and one at 450
    // no longer matters.
    for (const Shape* other : shape.page().shapes().range())
        if (other != &shape && other->top() > lower && room.intersects(other->frame()))
            room.setBottom(other->top());
    return room;
}

} // namespace

HRESULT texttosmartarthelper::textToSmartArtByShape(Shape& shape, int key)
{
    const Form form = readForm(key);
    const text::TextBody* source = shape.textFrame().body();
    // These cases are refused before a transaction begins. A shape inside a group is among them.
    if (form.arrangement.isEmpty() || !source || !source->hasText() || shape.parentGroup())
        return E_FAIL;
    const std::vector<HierarchyBox> boxes = placeHierarchy(readEntries(*source), form.arrangement, roomOf(shape));
    SlideBase& page = shape.page();
    return page.presentation().transactionTool().change([&] {
        Builder builder(page, form);
        for (const HierarchyBox& box : boxes)
            if (const HRESULT code = builder.addBox(box, *source); failed(code))
                return code;
        // No boxes means that the form's arrangement is an unknown word or that no paragraph gave
        // an entry. setSizes() must not run then.
        HRESULT code = boxes.empty() ? E_FAIL : builder.setSizes();
        for (int i = 0; succeeded(code) && i < int(boxes.size()); ++i)
            code = builder.join(boxes[size_t(i)], i);
        if (failed(code))
            return code;
        Shape* made = builder.group();
        if (!made)
            return E_FAIL;
        // The position is read while the source still stands on the page, so its removal has to
        // come after.
        code = made->setZOrderPosition(shape.zOrderPosition());
        return succeeded(code) ? shape.remove() : code;
    });
}
