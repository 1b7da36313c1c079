/*
 * Gives one element of a page's XML the face of a shape. What kind of shape it is gets worked out
 * from element names and attributes at each call, while questions about content go to the drawing
 * face. Edits pass through change(), which refuses freed shapes and wraps the rest in a
 * transaction. Readers test for a freed shape themselves and answer with an empty or neutral
 * value. Page backgrounds and table cells come as shapes too, so methods that need a real one ask
 * takesTags() first.
 */
#include "host/document/shape.h"

#include "host/document/branches.h"
#include "host/document/fillformat.h"
#include "host/document/pictureformat.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape_p.h"
#include "host/document/shapenode.h"
#include "host/document/shapetree.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"

#include <optional>
#include <string_view>

namespace
{

// Compares the text, not the pointers. An empty node has an empty name and so matches none of the
// names asked for here.
bool isNamed(pugi::xml_node node, std::string_view name)
{
    return name == node.name();
}

std::unique_ptr<drawing::AbstractShape> drawingFaceOf(Shape& shape)
{
    if (isNamed(shape.node(), "p:grpSp"))
        return std::make_unique<drawing::GroupShape>(shape);
    return std::make_unique<drawing::AbstractShape>(shape);
}

// Media comes first because it sits in a p:pic as well and would otherwise pass for a picture. A
// negative media type means that there is none.
ShapeType typeOfPicture(const drawing::AbstractShape& picture)
{
    if (picture.mediaType() >= 0)
        return ShapeType::Media;
    return picture.hasSvg() ? ShapeType::VectorPicture : ShapeType::Picture;
}

ShapeType typeOfFrame(pugi::xml_node frame)
{
    switch (shapenode::graphicOf(frame)) {
    case shapenode::Graphic::Table:
        return ShapeType::Table;
    case shapenode::Graphic::Chart:
        return ShapeType::Chart;
    case shapenode::Graphic::SmartArt:
        return ShapeType::SmartArt;
    default:
        break;
    }
    // What is no table, chart or diagram is taken for an object. A control is told by its element,
    // a linked object by its p:link child; all else, even a frame without an object, counts as
    // embedded.
    const pugi::xml_node object = shapenode::embeddedObject(frame);
    if (isNamed(object, "p:control"))
        return ShapeType::Control;
    return object.child("p:link") ? ShapeType::LinkedObject : ShapeType::EmbeddedObject;
}

// The order decides: a text box is one whatever its outline, and a custom outline goes before a
// preset. The preset "line" gives Line; "rect", or no preset at all, gives AutoShape.
ShapeType typeOfPlainShape(pugi::xml_node shape)
{
    if (shapetree::nonVisual(shape).child("p:cNvSpPr").attribute("txBox").as_bool())
        return ShapeType::TextBox;
    const pugi::xml_node properties = shape.child("p:spPr");
    if (properties.child("a:custGeom"))
        return ShapeType::Freeform;
    const std::string_view preset = properties.child("a:prstGeom").attribute("prst").value();
    return preset == "line" ? ShapeType::Line : ShapeType::AutoShape;
}

} // namespace

// The drawing face is made last because it is handed this shape, whose node and private data must
// stand by then. Members are initialised in the order of the header, so that order matters.
Shape::Shape(SlideBase& page, pugi::xml_node node)
    : AbstractModel(page.presentation(), node)
    , d(new Private(*this, page))
    , m_drawing(drawingFaceOf(*this))
{
}

// Needs the complete Private and AbstractShape, which the header only declares.
Shape::~Shape() = default;

void Shape::dropCaches()
{
    m_drawing->dropCaches();
}

// obtain gets a factory instead of a finished object, so a Shape is built only when the models ask
// for one.
Shape* Shape::of(SlideBase& page, pugi::xml_node node)
{
    return page.presentation().models().obtain<Shape>(node, [&] { return std::make_unique<Shape>(page, node); });
}

// The page is tested first, since its node is read to find the p:cSld.
Shape* Shape::backgroundOf(SlideBase& page)
{
    return page.isFree() ? nullptr : of(page, page.node().child("p:cSld"));
}

bool Shape::isBackground() const
{
    return isNamed(node(), "p:cSld");
}

bool Shape::isCell() const
{
    return isNamed(node(), "a:tc");
}

bool Shape::takesTags() const
{
    return d->isShape;
}

// The edit can count on a live element, as a freed shape is turned away before it runs.
HRESULT Shape::change(const std::function<HRESULT()>& edit)
{
    if (isFree())
        return E_FAIL;
    // Optional because the guard is wanted for equations alone. It lives until the function
    // returns and so spans the whole edit.
    std::optional<package::Journal::AllBranches> keep;
    if (drawing().isEquation()) // another look isn't worth the formula
        keep.emplace(journal());
    return presentation().transactionTool().change(edit);
}

SlideBase& Shape::page() const
{
    return d->page;
}

// Backgrounds and cells have no id of their own and also give -1.
int Shape::id() const
{
    return isFree() || !takesTags() ? -1 : page().shapeId(node());
}

QString Shape::name() const
{
    return isFree() ? QString() : QString::fromUtf8(d->commonProperties().attribute("name").value());
}

HRESULT Shape::setName(const QString& name)
{
    // Only a live background or cell stops here. A freed shape goes on to change(), which answers
    // E_FAIL.
    if (!isFree() && !takesTags())
        return E_NOTIMPL;
    return change([&] {
        branches::editCommonProperties(journal(), node(), [&](pugi::xml_node properties) {
            journal().setAttribute(properties, "name", name.toStdString());
        });
        return S_OK;
    });
}

bool Shape::hasLink() const
{
    const pugi::xml_node properties = isFree() ? pugi::xml_node() : d->commonProperties();
    return properties.child("a:hlinkClick") || properties.child("a:hlinkHover");
}

QString Shape::description() const
{
    return isFree() ? QString() : QString::fromUtf8(d->commonProperties().attribute("descr").value());
}

// Copies only what the source has: a missing or empty text leaves the own one in place, and so
// does a missing link.
HRESULT Shape::takeLinkAndDescription(const Shape& source)
{
    if (source.isFree() || &source.presentation() != &presentation() || !takesTags())
        return E_FAIL;
    return change([&] {
        const pugi::xml_node from = source.d->commonProperties();
        const pugi::xml_node to = d->commonProperties();
        for (const char* name : {"descr", "title"})
            if (const char* text = from.attribute(name).value(); *text)
                journal().setAttribute(to, name, text);
        for (const char* name : {"a:hlinkClick", "a:hlinkHover"}) {
            // When the source is this very shape the link would be copied onto itself, so it is
            // skipped.
            if (!from.child(name) || from == to)
                continue;
            // Marks where the link belongs among the properties: the old link if there is one,
            // else a fresh element. The copy goes in before it and the marker is removed, so one
            // link remains.
            const pugi::xml_node place = journal().ensure(to, name);
            journal().insertCopy(to, from.child(name), place);
            journal().remove(place);
        }
        return S_OK;
    });
}

// The placeholder test comes before the element names, so a picture or table in a placeholder is
// reported as Placeholder. Backgrounds, cells and unknown elements end up as AutoShape.
ShapeType Shape::type() const
{
    if (isFree())
        return ShapeType::Unreadable;
    if (placeholder::elementOf(node()))
        return ShapeType::Placeholder;
    if (isNamed(node(), "p:grpSp"))
        return ShapeType::Group;
    if (isNamed(node(), "p:pic"))
        return typeOfPicture(drawing());
    if (isNamed(node(), "p:graphicFrame"))
        return typeOfFrame(node());
    if (isNamed(node(), "p:cxnSp"))
        return ShapeType::Line;
    return isNamed(node(), "p:sp") ? typeOfPlainShape(node()) : ShapeType::AutoShape;
}

// The next group outward, not the outermost one; callers climb by repeating the call.
Shape* Shape::parentGroup() const
{
    if (isFree() || !takesTags())
        return nullptr;
    const pugi::xml_node around = shapetree::containerOf(node());
    return isNamed(around, "p:grpSp") ? of(page(), around) : nullptr;
}

// Without the attribute a shape is visible. A freed one counts as hidden.
int Shape::visible() const
{
    return triState(!isFree() && !d->commonProperties().attribute("hidden").as_bool());
}

HRESULT Shape::setVisible(bool visible)
{
    if (!isFree() && !takesTags())
        return E_NOTIMPL;
    return change([&] {
        // Already as wanted: nothing is written.
        if (triState(visible) == this->visible())
            return S_OK;
        branches::editCommonProperties(journal(), node(), [&](pugi::xml_node properties) {
            // Visible is the state without the attribute, so showing removes it instead of writing
            // a 0.
            if (visible)
                journal().removeAttribute(properties, "hidden");
            else
                journal().setAttribute(properties, "hidden", "1");
        });
        return S_OK;
    });
}

HRESULT Shape::select(bool replace)
{
    return isFree() ? E_FAIL : presentation().selection().setShapes(ShapeRange({this}), replace);
}

Tags& Shape::tags()
{
    return d->tags;
}

TextFrame Shape::textFrame() const
{
    return TextFrame(drawing().textBody());
}

// Goes by the element alone: a p:sp has a frame even without any text, while pictures, groups and
// connectors have none.
int Shape::hasTextFrame() const
{
    return triState(!isFree() && (isNamed(node(), "p:sp") || isCell()));
}

int Shape::hasTable() const
{
    return triState(drawing().hasTable());
}

int Shape::hasChart() const
{
    return triState(drawing().hasChart());
}

int Shape::hasSmartArt() const
{
    return triState(drawing().hasSmartArt());
}

// Made on first use and owned by the shape, so callers must not delete it. Whether there is a
// table is asked each time, so an existing Table object isn't handed out once the table is gone.
Table* Shape::table() const
{
    if (!drawing().hasTable())
        return nullptr;
    if (!d->table)
        d->table = std::make_unique<Table>(const_cast<Shape&>(*this));
    return d->table.get();
}

// The format object takes a shape that it can change, hence the cast in a const method. The same
// holds for fill and line below.
PictureFormat Shape::picture() const
{
    return PictureFormat(const_cast<Shape*>(this));
}

FillFormat Shape::fillFormat() const
{
    return FillFormat(const_cast<Shape*>(this));
}

LineFormat Shape::lineFormat() const
{
    return LineFormat(const_cast<Shape*>(this));
}

// An object names its program in progId. A control's class id stands in the part that its r:id
// leads to. If the attribute or the part is missing, the result is empty.
QString Shape::programId() const
{
    const pugi::xml_node object = isFree() ? pugi::xml_node() : shapenode::embeddedObject(node());
    if (!isNamed(object, "p:control"))
        return QString::fromUtf8(object.attribute("progId").value());
    const package::Part* settings = part()->target(QString::fromUtf8(object.attribute("r:id").value()));
    return settings ? QString::fromUtf8(settings->root().attribute("ax:classid").value()) : QString();
}

bool Shape::isPlaceholder() const
{
    return !isFree() && placeholder::elementOf(node());
}

int Shape::placeholderType() const
{
    return int(isFree() ? PlaceholderType::None : placeholder::typeOf(node()));
}

int Shape::placeholderKind() const
{
    return int(isFree() ? PlaceholderKind::None : placeholder::kindOf(node()));
}

bool Shape::isTitle() const
{
    return placeholder::isTitle(PlaceholderKind(placeholderKind()));
}

// The match is kept until the models' revision changes, and so is the answer that there is none.
// An edit that didn't raise the revision would leave an old source here.
Shape* Shape::placeholderSource() const
{
    if (!isPlaceholder())
        return nullptr;
    const quint64 revision = presentation().models().revision();
    if (d->sourceRevision == revision)
        return d->source;
    // On a slide the layout is searched first. Its own parent page comes next, and only if the
    // layout had no match, so the nearer page wins.
    SlideBase* parent = page().parentPage();
    d->source = parent ? placeholder::matchOn(*parent, *this) : nullptr;
    // A layout may leave a placeholder out that its master has.
    if (!d->source && parent && parent->parentPage())
        d->source = placeholder::matchOn(*parent->parentPage(), *this);
    d->sourceRevision = revision;
    return d->source;
}
