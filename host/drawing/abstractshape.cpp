/*
 * Answers what drawing code asks of a shape: its kind, its position among siblings, its frame,
 * table and text. Kinds and frames are read from the shape's XML node at each call; the text and
 * table objects and the view's visibility are what is kept. Where a node is read, a freed shape is
 * caught first and gets an empty or failing answer. Frames are twips outside and EMU inside, and a
 * group member's rectangle passes through its group's coordinates. Both ways of setting a frame
 * end in setAnchorRectangle(), which hands points to the api.
 */
#include "host/drawing/abstractshape.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shapeframe.h"
#include "host/document/shapenode.h"
#include "host/document/shapetree.h"
#include "host/drawing/tablegraphic.h"
#include "host/text/textbody.h"

#include <cmath>
#include <string_view>

namespace drawing
{

namespace
{

// An inch has 914400 EMU and 1440 twips, and 914400 / 1440 = 635.
constexpr double emuPerTwip = 635;
// One counter for the shapes of all presentations: it tells that some shape was shown or hidden,
// not which one.
quint64 visibleSelfChanges = 0;

QRectF twips(const QRectF& emu)
{
    return {emu.x() / emuPerTwip, emu.y() / emuPerTwip, emu.width() / emuPerTwip, emu.height() / emuPerTwip};
}

QRectF emuOf(const QRectF& twips)
{
    return {twips.x() * emuPerTwip, twips.y() * emuPerTwip, twips.width() * emuPerTwip, twips.height() * emuPerTwip};
}

// The name includes the prefix, since pugixml doesn't resolve namespaces.
bool isNamed(pugi::xml_node node, std::string_view name)
{
    return name == node.name();
}

} // namespace

AbstractShape::AbstractShape(Shape& shape)
    : m_api(shape)
{
}

AbstractShape::~AbstractShape() = default;

SlideBase& AbstractShape::page() const
{
    return m_api.page();
}

bool AbstractShape::isFree() const
{
    return m_api.isFree();
}

int AbstractShape::id() const
{
    return m_api.id();
}

// --- kinds ---

bool AbstractShape::isGroup() const
{
    return !isFree() && isNamed(m_api.node(), "p:grpSp");
}

bool AbstractShape::isPicture() const
{
    return !isFree() && isNamed(m_api.node(), "p:pic");
}

bool AbstractShape::isPlaceholder() const
{
    return m_api.isPlaceholder();
}

bool AbstractShape::isBackground() const
{
    return m_api.isBackground();
}

bool AbstractShape::isCell() const
{
    return m_api.isCell();
}

bool AbstractShape::isEmbeddedObject() const
{
    return !isFree() && shapenode::embeddedObject(m_api.node());
}

// Formulas and web shapes always stand in alternate content, beside the picture for programs that don't know them.
bool AbstractShape::isEquation() const
{
    if (isFree())
        return false;
    const std::vector<pugi::xml_node> twins = shapenode::alternatives(m_api.node());
    const auto holdsFormula = [](pugi::xml_node twin) {
        return twin.find_node([](pugi::xml_node node) { return isNamed(node, "a14:m"); });
    };
    // A formula counts only in alternate content: either there are several branches, or something
    // wraps the shape, so that its place in the tree isn't its own node.
    const bool hasBranches = twins.size() > 1 || shapetree::placeOf(m_api.node()) != m_api.node();
    return hasBranches && std::any_of(twins.begin(), twins.end(), holdsFormula);
}

bool AbstractShape::isWebShape() const
{
    // A free shape gets a null place, in which find_node() finds nothing. A shape that nothing
    // wraps is its own place and is ruled out before the search.
    const pugi::xml_node place = isFree() ? pugi::xml_node() : shapetree::placeOf(m_api.node());
    return place != m_api.node() && place.find_node([](pugi::xml_node node) {
        return isNamed(node, "a:graphicData") &&
               std::string_view(node.attribute("uri").value()).find("/webextension") != std::string_view::npos;
    });
}

bool AbstractShape::isWordArt() const
{
    if (isFree())
        return false;
    // Missing children and attributes read as null nodes and empty strings in pugixml, so the
    // chain needs no checks between.
    const pugi::xml_node body = m_api.node().child("p:txBody").child("a:bodyPr");
    const std::string_view warp = body.child("a:prstTxWarp").attribute("prst").value();
    // Either mark is enough. The warp textNoShape says that the text isn't bent, so it counts like
    // no warp at all.
    return body.attribute("fromWordArt").as_bool() || (!warp.empty() && warp != "textNoShape");
}

bool AbstractShape::hasText() const
{
    const text::TextBody* body = textBody();
    return body && body->hasText();
}

bool AbstractShape::hasTable() const
{
    return !isFree() && shapenode::table(m_api.node());
}

bool AbstractShape::hasChart() const
{
    return !isFree() && shapenode::graphicOf(m_api.node()) == shapenode::Graphic::Chart;
}

bool AbstractShape::hasSmartArt() const
{
    return !isFree() && shapenode::graphicOf(m_api.node()) == shapenode::Graphic::SmartArt;
}

// --- place ---

GroupShape* AbstractShape::parentGroup() const
{
    Shape* group = m_api.parentGroup();
    return group ? group->drawing().asGroup() : nullptr;
}

GroupShape* AbstractShape::asGroup()
{
    // Goes by the class of the object and not by its node, so unlike isGroup() it also answers for
    // a free shape.
    return dynamic_cast<GroupShape*>(this);
}

int AbstractShape::indexAmongSiblings() const
{
    if (isFree() || !m_api.takesTags())
        return -1;
    int position = 0;
    const pugi::xml_node container = shapetree::containerOf(m_api.node());
    // Walks in the same order as GroupShape::childAt(), so the number given here finds the same
    // shape there.
    for (pugi::xml_node one = shapetree::firstShape(container); one; one = shapetree::nextShape(one), ++position)
        if (one == m_api.node())
            return position;
    return -1;
}

qreal AbstractShape::rotation() const
{
    return isFree() ? 0 : shapeframe::onPage(m_api).rotation;
}

bool AbstractShape::isFlippedHorizontally() const
{
    return !isFree() && shapeframe::onPage(m_api).isFlippedHorizontally;
}

bool AbstractShape::isFlippedVertically() const
{
    return !isFree() && shapeframe::onPage(m_api).isFlippedVertically;
}

void AbstractShape::setVisibleSelf(bool visible)
{
    // An equal value ends here, so the revision grows and the presentation is told only on a real
    // change.
    if (visible == m_visibleSelf)
        return;
    m_visibleSelf = visible;
    ++visibleSelfChanges;
    // The counter has grown for a free shape too; only the notice needs a live one.
    if (!isFree())
        m_api.presentation().tellChanged();
}

quint64 AbstractShape::visibleSelfRevision()
{
    return visibleSelfChanges;
}

int AbstractShape::integerProperty(quint32 id, bool* present) const
{
    enum : quint32 { Rotation = 0xE000000A, MediaKind = 0xB0000005, PictureFlags = 0xE00000EA };
    enum : int { KeptForScreen = 4, KeptForMail = 8 };
    int value = -1;
    if (isFree()) {
        // nothing to tell
    } else if (id == Rotation) {
        // Degrees in fixed point with 16 bits for the fraction: 90 degrees give 90 * 65536 =
        // 5898240.
        value = int(std::lround(rotation() * 65536));
    } else if (id == MediaKind) {
        value = mediaType();
    } else if (id == PictureFlags) {
        // The file says for which use a picture has been made small already.
        const pugi::xml_node blip = Fill::elementIn(m_api.node()).child("a:blip");
        const std::string_view state = blip.attribute("cstate").value();
        // A state other than these two gives 0, and so does a shape without a picture.
        value = state == "screen" ? KeptForScreen : state == "email" ? KeptForMail : 0;
    }
    // Absence is read off the value: an unknown id, a free shape and a media type of -1 all count
    // as absent. The picture flags are present for any live shape, since they are at least 0.
    if (present)
        *present = value != -1;
    return value;
}

// --- what is inside ---

objtable::TableGraphic* AbstractShape::getGraphicData() const
{
    // The api is asked each time, so the kept object is handed out only while the shape has a
    // table.
    Table* table = m_api.table();
    if (table && !m_table)
        m_table = std::make_unique<objtable::TableGraphic>(*table);
    return table ? m_table.get() : nullptr;
}

text::TextBody* AbstractShape::textBody() const
{
    if (isFree() || m_api.hasTextFrame() != TriTrue)
        return nullptr;
    if (!m_text) {
        const pugi::xml_node node = m_api.node();
        // TextBody takes a mutable shape, while this getter is const and only fills a mutable
        // member.
        auto& self = const_cast<AbstractShape&>(*this);
        // A cell has its text in a:txBody and passes its own node along; other shapes have
        // p:txBody.
        m_text = isCell() ? std::make_unique<text::TextBody>(self, node.child("a:txBody"), node)
                          : std::make_unique<text::TextBody>(self, node.child("p:txBody"));
    }
    return m_text.get();
}

void AbstractShape::dropCaches()
{
    // The TextBody itself stays, so pointers got from textBody() remain valid.
    if (m_text)
        m_text->dropCaches();
}

// --- frame ---

namespace
{

// A member as its group's own coordinates show it, at page scale.
QRectF besideSiblings(const Shape& shape)
{
    const Placement own = shapeframe::inContainer(shape);
    const pugi::xml_node group = shapetree::containerOf(shape.node());
    const Placement around = shapeframe::onPage(*Shape::of(shape.page(), group));
    // The group is placed with its corner at (0, 0) and its size on the page. If it is 200 wide
    // there and its inner rectangle runs from 0 to 100, a member at x 10 with width 20 comes out
    // at x 20 with width 40.
    const GroupSpace space(Placement::of(QRectF(QPointF(0, 0), around.size)),
                           readInnerRectangle(shapenode::transform(group)));
    return space.toOutside(own).rectangle();
}

} // namespace

QRectF Frame::rectangle() const
{
    if (m_shape.isFree())
        return {};
    return m_shape.api().parentGroup() ? twips(besideSiblings(m_shape.api())) : anchorRectangle();
}

HRESULT Frame::setRectangle(const QRectF& rectangle)
{
    if (m_shape.isFree())
        return E_FAIL;
    GroupShape* group = m_shape.parentGroup();
    if (!group)
        return setAnchorRectangle(rectangle);
    // Writing back what rectangle() gave makes no edit, and so no rounding on the way through the
    // conversions.
    if (rectangle == this->rectangle())
        return S_OK;
    // Through the group's coordinates to the page, where shapes are placed.
    const pugi::xml_node xfrm = shapenode::transform(group->api().node());
    const Placement around = shapeframe::onPage(group->api());
    const GroupSpace local(Placement::of(QRectF(QPointF(0, 0), around.size)), readInnerRectangle(xfrm));
    // Starts from the placement the member has now, so its rotation and flips stay; only center
    // and size are replaced.
    Placement wanted = local.toOutside(shapeframe::inContainer(m_shape.api()));
    const QRectF emu = emuOf(rectangle);
    wanted.center = emu.center();
    wanted.size = emu.size();
    const GroupSpace space = shapeframe::spaceInside(group->api().node());
    // Two mappings start from the group's inner coordinates: local leads to page scale from the
    // group's corner, space to the page itself. Going back through the first and out through the
    // second turns a rectangle beside siblings into one on the page.
    const QRectF onPage = space.toOutside(local.toInside(wanted)).rectangle();
    return setAnchorRectangle(twips(onPage));
}

QRectF Frame::anchorRectangle() const
{
    return m_shape.isFree() ? QRectF() : twips(shapeframe::onPage(m_shape.api()).rectangle());
}

HRESULT Frame::setAnchorRectangle(const QRectF& rectangle)
{
    if (m_shape.isFree())
        return E_FAIL;
    if (rectangle == anchorRectangle())
        return S_OK;
    constexpr double twipsPerPoint = 20;
    // 1440 twips, an inch, are handed over as 1440 / 20 = 72 points.
    return m_shape.api().setFrame({rectangle.x() / twipsPerPoint, rectangle.y() / twipsPerPoint,
                                   rectangle.width() / twipsPerPoint, rectangle.height() / twipsPerPoint});
}

QRectF Frame::boundingRectangle(QTransform* toPage) const
{
    if (m_shape.isFree()) {
        if (toPage)
            *toPage = {};
        return {};
    }
    Placement placement = shapeframe::onPage(m_shape.api());
    // A straight line can have a width or height of 0, and a mapping with such a side can't be
    // inverted. The least side is 1 EMU, since this comes before the division.
    placement.size = placement.size.expandedTo({1, 1});
    // Center and size are both scaled before the transform is taken, so it maps twips to twips.
    placement.center /= emuPerTwip;
    placement.size /= emuPerTwip;
    if (toPage)
        *toPage = placement.transform();
    return QRectF(QPointF(0, 0), placement.size);
}

// --- groups ---

int GroupShape::childCount() const
{
    int count = 0;
    if (isGroup())
        for (pugi::xml_node one = shapetree::firstShape(api().node()); one; one = shapetree::nextShape(one))
            ++count;
    return count;
}

AbstractShape* GroupShape::childAt(int position) const
{
    if (!isGroup() || position < 0)
        return nullptr;
    // Walks from the first child at each call, so a loop over all positions costs the square of
    // the count. Past the end the node becomes null, and so does the answer.
    pugi::xml_node one = shapetree::firstShape(api().node());
    for (; one && position > 0; --position)
        one = shapetree::nextShape(one);
    return one ? &Shape::of(page(), one)->drawing() : nullptr;
}

int GroupShape::leafCount() const
{
    std::vector<pugi::xml_node> inside;
    if (isGroup())
        shapenode::collect(api().node(), inside);
    // The collected nodes can include nested groups, which are not leaves: a group of one shape
    // and a group of two has 3.
    return int(
        std::count_if(inside.begin(), inside.end(), [](pugi::xml_node node) { return !isNamed(node, "p:grpSp"); }));
}

// --- order and outlines ---

bool paintsAbove(const AbstractShape& a, const AbstractShape& b)
{
    // A shape is not above itself, which a strict order for sorting needs.
    if (&a == &b || a.isFree() || b.isFree())
        return false;
    // Groups from the outermost to the shape itself; the first difference decides. A group is painted before its
    // members.
    const auto chain = [](const AbstractShape& shape) {
        std::vector<const AbstractShape*> chain;
        for (const AbstractShape* one = &shape; one; one = one->parentGroup())
            chain.insert(chain.begin(), one);
        return chain;
    };
    const std::vector<const AbstractShape*> first = chain(a);
    const std::vector<const AbstractShape*> second = chain(b);
    // Say group G has index 2 and holds A, and C has index 1 beside G. The chains G, A and C
    // differ at depth 0, and 2 > 1 puts A above C, whatever A's index inside G is.
    for (size_t depth = 0; depth < first.size() && depth < second.size(); ++depth)
        if (first[depth] != second[depth])
            return first[depth]->indexAmongSiblings() > second[depth]->indexAmongSiblings();
    // One chain is the beginning of the other, so one shape is a group around the other. The
    // longer chain belongs to the member, which is painted later.
    return first.size() > second.size();
}

QRectF CalcOutRect(const AbstractShape& shape)
{
    return shape.isFree() ? QRectF() : twips(shapeframe::onPage(shape.api()).outerRectangle());
}

} // namespace drawing

int getIndexByShape(const drawing::AbstractShape* shape)
{
    return shape ? shape->indexAmongSiblings() : -1;
}
