/*
 * Decides which placeholder of a layout or master a shape on a page belongs to, and creates,
 * links, unlinks and converts placeholders. A shape is a placeholder if its properties hold a p:ph
 * element, whose type is looked up in one table and whose idx is compared as text. matchOn()
 * searches from the closest agreement to the loosest, while the edits write the attributes that
 * this search reads. Edits of an existing shape's p:ph run through branches::editAll, so its
 * alternatives stay in step. The Shape methods at the end check the preconditions and wrap the
 * edits in a change.
 */
#include "host/document/placeholder.h"

#include "host/document/branches.h"
#include "host/document/explicitlook.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shapeframe.h"
#include "host/document/shapenode.h"
#include "host/document/shapetree.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"

#include <QCoreApplication>

#include <algorithm>
#include <string_view>

namespace placeholder
{

namespace
{

// One type of placeholder as the file, the callers' kinds and the automation types know it.
// verticalType repeats type where there is no separate vertical one.
struct Row {
    const char* name; // in the file
    PlaceholderKind kind;
    PlaceholderType type;
    PlaceholderType verticalType;
    PlaceholderKind family; // what a master has one placeholder for
};

using Kind = PlaceholderKind;
using Type = PlaceholderType;

// The order counts: the first row stands for a missing or unknown type. Each kind occurs once, so
// the search by kind is unambiguous.
constexpr Row rows[] = {
    {"obj", Kind::Object, Type::Object, Type::VerticalObject, Kind::Body},
    {"title", Kind::Title, Type::Title, Type::VerticalTitle, Kind::Title},
    {"body", Kind::Body, Type::Body, Type::VerticalBody, Kind::Body},
    {"ctrTitle", Kind::CenterTitle, Type::CenterTitle, Type::VerticalTitle, Kind::Title},
    {"subTitle", Kind::Subtitle, Type::Subtitle, Type::VerticalBody, Kind::Body},
    {"dt", Kind::Date, Type::Date, Type::Date, Kind::Date},
    {"sldNum", Kind::SlideNumber, Type::SlideNumber, Type::SlideNumber, Kind::SlideNumber},
    {"ftr", Kind::Footer, Type::Footer, Type::Footer, Kind::Footer},
    {"hdr", Kind::Header, Type::Header, Type::Header, Kind::Header},
    {"chart", Kind::Chart, Type::Chart, Type::Chart, Kind::Body},
    {"tbl", Kind::Table, Type::Table, Type::Table, Kind::Body},
    {"clipArt", Kind::ClipArt, Type::Bitmap, Type::Bitmap, Kind::Body},
    {"dgm", Kind::SmartArt, Type::Diagram, Type::Diagram, Kind::Body},
    {"media", Kind::Media, Type::Media, Type::Media, Kind::Body},
    {"sldImg", Kind::SlideImage, Type::None, Type::None, Kind::SlideImage},
    {"pic", Kind::Picture, Type::Picture, Type::Picture, Kind::Body},
};

constexpr const char* unlinkedIndex = "4294967295";

// A placeholder that names no type is one for any object, as is one of a type that nobody knows.
const Row& rowOf(pugi::xml_node element)
{
    const std::string_view name = element.attribute("type").value();
    for (const Row& row : rows)
        if (name == row.name)
            return row;
    return rows[0];
}

const Row* rowOf(PlaceholderKind kind)
{
    for (const Row& row : rows)
        if (row.kind == kind)
            return &row;
    return nullptr;
}

PlaceholderKind familyOf(PlaceholderKind kind)
{
    const Row* row = rowOf(kind);
    return row ? row->family : Kind::None;
}

// Absent means 0, which titles have; other placeholders can't be told apart by it.
std::string_view indexOf(pugi::xml_node element)
{
    // The view points into the document's attribute, so it must not be used after that idx is
    // rewritten.
    const std::string_view index = element.attribute("idx").value();
    return index.empty() ? "0" : index;
}

// Unlinked ones are nobody's match.
template<class Accepts>
pugi::xml_node firstPlaceholder(const SlideBase& page, const Accepts& accepts)
{
    for (pugi::xml_node shape = shapetree::firstShape(page.shapeTree()); shape; shape = shapetree::nextShape(shape))
        if (pugi::xml_node element = elementOf(shape); element && indexOf(element) != unlinkedIndex && accepts(element))
            return shape;
    return {};
}

// A layout may have several of one kind that no index tells apart. Those of the slide take them in the order of their
// ids, which no change of the stacking order touches.
pugi::xml_node findNamesake(const SlideBase& page, pugi::xml_node element)
{
    // Rows are compared by address, so an unknown type counts as the same as obj.
    const auto namesakesIn = [element](pugi::xml_node tree) {
        std::vector<pugi::xml_node> shapes;
        for (pugi::xml_node shape = shapetree::firstShape(tree); shape; shape = shapetree::nextShape(shape))
            if (const pugi::xml_node other = elementOf(shape);
                other && indexOf(other) == indexOf(element) && &rowOf(other) == &rowOf(element))
                shapes.push_back(shape);
        return shapes;
    };
    const std::vector<pugi::xml_node> offered = namesakesIn(page.shapeTree());
    if (offered.size() < 2)
        return offered.empty() ? pugi::xml_node() : offered.front();
    const pugi::xml_node own = element.parent().parent().parent();
    // A slide whose matching shapes have the ids 4, 7 and 9 gives the one with 7 rank 1, thus the
    // second offer. If the layout offers only two, the one with 9 has rank 2 and shares the last.
    const size_t rank = std::ranges::count_if(namesakesIn(shapetree::containerOf(own)), [own](pugi::xml_node other) {
        return shapetree::idOf(other) < shapetree::idOf(own);
    });
    return offered[std::min(rank, offered.size() - 1)];
}

pugi::xml_node findMatch(const SlideBase& page, pugi::xml_node element, bool evenUnlinked)
{
    const PlaceholderKind kind = rowOf(element).kind;
    const std::string_view index = indexOf(element);
    const bool isUnlinked = index == unlinkedIndex;
    if (isUnlinked && !evenUnlinked)
        return {};

    // A master numbers its placeholders by itself and has one for each family.
    const bool isMaster = page.kind() == PageKind::Master;
    if (pugi::xml_node shape = isMaster || isUnlinked ? pugi::xml_node() : findNamesake(page, element))
        return shape;
    // Next the index alone, so a picture placeholder with idx 13 finds the layout's object
    // placeholder with idx 13. 0 is left out, since it is also what a missing idx reads as.
    if (!isMaster && !isUnlinked && index != "0")
        if (pugi::xml_node shape =
                firstPlaceholder(page, [&](pugi::xml_node other) { return indexOf(other) == index; }))
            return shape;
    if (pugi::xml_node shape = firstPlaceholder(page, [&](pugi::xml_node other) { return rowOf(other).kind == kind; }))
        return shape;
    // The loosest step. On a master a chart falls back to its family, the body; on a layout only
    // kinds that areAlike() accepts will do, so a chart finds no body there.
    return firstPlaceholder(page, [&](pugi::xml_node other) {
        return isMaster ? rowOf(other).kind == familyOf(kind) : areAlike(rowOf(other).kind, kind);
    });
}

std::string freeIndex(const SlideBase& page)
{
    int index = 10; // lower ones are those of titles, bodies and footers
    const auto isTaken = [&](pugi::xml_node other) { return indexOf(other) == std::to_string(index); };
    // Takes the first gap: with 10, 11 and 13 in use the result is 12.
    while (firstPlaceholder(page, isTaken))
        ++index;
    return std::to_string(index);
}

// The caller must have created p:ph before, as branches without it are passed over.
void setIndex(Shape& shape, std::string_view index)
{
    branches::editAll(shape.journal(), shape.node(), [&](pugi::xml_node one) {
        if (const pugi::xml_node element = elementOf(one))
            shape.journal().setAttribute(element, "idx", index);
    });
}

Shape* appendEmpty(SlideBase& page, const QString& name)
{
    const int id = page.presentation().takeShapeId();
    const std::string xml = "<p:sp><p:nvSpPr><p:cNvPr id=\"" + std::to_string(id) +
                            "\" name=\"\"/><p:cNvSpPr><a:spLocks noGrp=\"1\"/></p:cNvSpPr><p:nvPr/></p:nvSpPr><p:spPr/>"
                            "<p:txBody><a:bodyPr/><a:lstStyle/><a:p/></p:txBody></p:sp>";
    const pugi::xml_node tree = page.shapeTree();
    // Inserted with p:extLst as the mark, since the schema wants that element last in the tree.
    const pugi::xml_node node = page.journal().insertXml(tree, xml, tree.child("p:extLst"));
    Shape* shape = Shape::of(page, node);
    // Set as an attribute rather than pasted into the text above, where a quote or ampersand in
    // the name would break the XML.
    page.journal().setAttribute(shapetree::nonVisual(node).child("p:cNvPr"), "name", name.toStdString());
    return shape;
}

} // namespace

pugi::xml_node elementOf(pugi::xml_node shape)
{
    return shapenode::applicationProperties(shape).child("p:ph");
}

PlaceholderType typeOf(pugi::xml_node shape)
{
    const pugi::xml_node element = elementOf(shape);
    if (!element)
        return Type::None;
    const bool isVertical = std::string_view(element.attribute("orient").value()) == "vert";
    return isVertical ? rowOf(element).verticalType : rowOf(element).type;
}

PlaceholderKind kindOf(pugi::xml_node shape)
{
    const pugi::xml_node element = elementOf(shape);
    return element ? rowOf(element).kind : Kind::None;
}

bool isTitle(PlaceholderKind kind)
{
    return kind == Kind::Title || kind == Kind::CenterTitle;
}

bool isHeaderOrFooter(PlaceholderKind kind)
{
    return kind == Kind::Date || kind == Kind::SlideNumber || kind == Kind::Footer || kind == Kind::Header;
}

// Narrower than the family in the table: a chart belongs to the body family but isn't alike to a
// body.
bool areAlike(PlaceholderKind a, PlaceholderKind b)
{
    const auto isBody = [](PlaceholderKind kind) {
        return kind == Kind::Body || kind == Kind::Object || kind == Kind::Subtitle;
    };
    return a == b || (isTitle(a) && isTitle(b)) || (isBody(a) && isBody(b));
}

std::vector<Shape*> offeredBy(SlideBase& layout)
{
    std::vector<Shape*> offered;
    for (Shape* shape : layout.shapes().range())
        if (const pugi::xml_node element = elementOf(shape->node()); element && indexOf(element) != unlinkedIndex)
            offered.push_back(shape);
    return offered;
}

Shape* matchOn(const SlideBase& page, const Shape& shape, bool evenUnlinked)
{
    const pugi::xml_node element = elementOf(shape.node());
    const pugi::xml_node found = element ? findMatch(page, element, evenUnlinked) : pugi::xml_node();
    return found ? Shape::of(const_cast<SlideBase&>(page), found) : nullptr;
}

bool hasContent(const Shape& shape)
{
    if (shape.isFree())
        return false;
    // Anything but p:sp, such as a picture or a graphic frame, is content by its mere presence.
    if (std::string_view(shape.node().name()) != "p:sp")
        return true;
    const drawing::AbstractShape& drawing = shape.drawing();
    // Only a fill in the shape's own properties counts, not one that it inherits.
    return drawing.hasText() ||
           drawing::Fill::typeIn(shapenode::properties(shape.node())) == drawing::FillType::Picture;
}

// --- edits ---

void link(Shape& shape, const Shape& layoutPlaceholder)
{
    package::Journal& journal = shape.journal();
    const pugi::xml_node model = elementOf(layoutPlaceholder.node());
    branches::editAll(journal, shape.node(), [&](pugi::xml_node one) {
        const pugi::xml_node element = journal.ensure(shapenode::applicationProperties(one), "p:ph");
        // An attribute the model lacks is removed, for a leftover idx or orient would lead the
        // shape to another match or type.
        for (const char* name : {"type", "orient", "sz", "idx"}) {
            if (pugi::xml_attribute attribute = model.attribute(name))
                journal.setAttribute(element, name, attribute.value());
            else
                journal.removeAttribute(element, name);
        }
    });
}

void unlink(Shape& shape)
{
    const pugi::xml_node element = elementOf(shape.node());
    if (!element || indexOf(element) == unlinkedIndex)
        return;
    const auto inheritsFrame = [](pugi::xml_node one) { return !shapenode::transform(one); };
    // The frame has to be written while the link still stands, as a shape without a transform
    // takes it from its match.
    if (std::ranges::any_of(shapenode::alternatives(shape.node()), inheritsFrame))
        shapeframe::writeInContainer(shape.journal(), shape.node(), shapeframe::inContainer(shape));
    setIndex(shape, unlinkedIndex);
}

// The new shape has no frame of its own: its empty p:spPr leaves it to the layout's.
Shape* addTo(SlideBase& page, const Shape& layoutPlaceholder)
{
    Shape* shape = appendEmpty(page, layoutPlaceholder.name());
    link(*shape, layoutPlaceholder);
    return shape;
}

Shape* addTo(SlideBase& layout, PlaceholderKind kind)
{
    Shape* shape = appendEmpty(layout, isTitle(kind) ? QStringLiteral("标题") : QStringLiteral("文本占位符"));
    const pugi::xml_node element = layout.journal().ensure(shapenode::applicationProperties(shape->node()), "p:ph");
    layout.journal().setAttribute(element, "type", rowOf(kind)->name);
    // A title keeps idx absent, which reads as 0. Others get a number from 10 up, so that slides
    // can find them by index.
    if (!isTitle(kind))
        setIndex(*shape, freeIndex(layout));
    return shape;
}

QString promptText(PlaceholderKind kind)
{
    // The English literals are the keys of the translation, and Qt returns them as they are where
    // no translation is loaded; rewording one cuts it off from its translations.
    const auto translated = [](const char* text) { return QCoreApplication::translate("pando_pandocore", text); };
    switch (kind) {
    case Kind::Title:
    case Kind::CenterTitle:
        return translated("Click to add title");
    case Kind::Subtitle:
        return translated("Click to add subtitle");
    case Kind::Picture:
    case Kind::ClipArt:
        return translated("Click the icon to add a picture");
    case Kind::Chart:
        return translated("Click the icon to add a chart");
    case Kind::Table:
        return translated("Click the icon to add a table");
    case Kind::SmartArt:
        return translated("Click the icon to add a diagram");
    case Kind::Media:
        return translated("Click the icon to add media");
    case Kind::Body:
    case Kind::Object:
        return translated("Click to add text");
    // Dates, footers, headers, slide numbers and slide images have no prompt.
    default:
        return {};
    }
}

// Renumbers the given shape if it is unlinked or shares its index, and leaves the other as it is.
// A body without idx next to a title counts as a clash on 0 and moves to 10 or above.
void settleIndex(Shape& shape)
{
    const pugi::xml_node own = elementOf(shape.node());
    const std::string_view index = indexOf(own);
    const auto isSame = [&](pugi::xml_node other) { return other != own && indexOf(other) == index; };
    if (own && (index == unlinkedIndex || firstPlaceholder(shape.page(), isSame)))
        setIndex(shape, freeIndex(shape.page()));
}

void convert(Shape& shape, PlaceholderKind kind)
{
    const SlideBase& page = shape.page();
    const SlideBase* layout = page.parentPage();
    // What other shapes on the page already follow is out of reach, so two shapes don't end up on
    // one layout placeholder.
    QSet<const Shape*> taken;
    for (const Shape* other : const_cast<SlideBase&>(page).shapes().range())
        if (const Shape* source = other->placeholderSource())
            taken.insert(source);
    const Shape* match = nullptr;
    // All offers are tried for the exact kind before any is tried for a kind alike, so a body
    // takes a free body even if an object placeholder comes first.
    for (bool exactly : {true, false})
        for (const Shape* one : layout ? offeredBy(*const_cast<SlideBase*>(layout)) : std::vector<Shape*>())
            if (!match && !taken.contains(one) &&
                (exactly ? kindOf(one->node()) == kind : areAlike(kindOf(one->node()), kind)))
                match = one;

    package::Journal& journal = shape.journal();
    // p:ph must exist before setIndex() below. If a match was found, link() then overwrites this
    // type with the match's.
    branches::editAll(journal, shape.node(), [&](pugi::xml_node one) {
        const pugi::xml_node element = journal.ensure(shapenode::applicationProperties(one), "p:ph");
        journal.setAttribute(element, "type", rowOf(kind)->name);
        journal.removeAttribute(shapetree::nonVisual(one).child("p:cNvSpPr"), "txBox");
    });
    // Without a match, a slide's placeholder stays unlinked, whereas one on a layout or master
    // needs an index of its own for others to refer to.
    if (match)
        link(shape, *match);
    else
        setIndex(shape, page.kind() == PageKind::Slide ? unlinkedIndex : freeIndex(page));
}

} // namespace placeholder

// --- placeholders of a shape ---

HRESULT Shape::ConvertToPlaceHolder(int kind, _Master*)
{
    if (isFree())
        return E_FAIL;
    if (kind < int(PlaceholderKind::Title) || kind > int(PlaceholderKind::Picture))
        return E_INVALIDARG;
    // S_FALSE means that nothing was done, as distinct from a failure.
    if (isPlaceholder())
        return S_FALSE;
    if (!takesTags() || parentGroup() || drawing().isGroup() || type() == ShapeType::Line ||
        type() == ShapeType::Control)
        return E_FAIL;
    return change([&] {
        placeholder::convert(*this, PlaceholderKind(kind));
        return S_OK;
    });
}

HRESULT Shape::detachPlaceholder()
{
    if (!isFree() && !isPlaceholder())
        return S_FALSE;
    return change([&] {
        explicitlook::detachPlaceholder(*this, *this);
        return S_OK;
    });
}

// Yes only for picture, clip art and object placeholders that are still empty; text or a picture
// fill already counts as content.
int Shape::acceptsPicture() const
{
    const auto kind = PlaceholderKind(placeholderKind());
    const bool fits =
        kind == PlaceholderKind::Picture || kind == PlaceholderKind::ClipArt || kind == PlaceholderKind::Object;
    return triState(fits && !placeholder::hasContent(*this));
}
