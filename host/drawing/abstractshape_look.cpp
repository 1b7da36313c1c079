// Fill, outline, effects and geometry: what a shape states itself, and what it gets from elsewhere.
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shapenode.h"
#include "host/document/shapetree.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"

#include <functional>
#include <string_view>

namespace drawing
{

namespace
{

// Such a fill is a request to keep what is there and not a color to write; setFill() and
// setOutline() answer it with S_OK and no edit.
bool leavesUnchanged(const Fill& fill)
{
    return fill.kind() == FillType::Solid && fill.color().getScheme() == Color::LeaveUnchanged;
}

pugi::xml_node styleNode(const Shape& shape)
{
    return shape.node().child("p:style");
}

// Where its effects stand; null where it can't have any.
pugi::xml_node effectsOwner(const Shape& shape)
{
    const pugi::xml_node table = shapenode::table(shape.node());
    // A table carries its effects in a:tblPr and not in shape properties. If that element is
    // missing the result is null, and setEffects() refuses.
    return table ? table.child("a:tblPr") : shapenode::properties(shape.node());
}

bool isGroupFill(pugi::xml_node element)
{
    return std::string_view(element.name()) == "a:grpFill";
}

// The first page that has a background, from the one asked up to its master.
const SlideBase* backgroundOwner(const SlideBase& page)
{
    const SlideBase* owner = &page;
    // Stops at the topmost page even if that has no background either, so the result is never null
    // but may lack p:bg.
    while (owner->parentPage() && !owner->node().child("p:cSld").child("p:bg"))
        owner = owner->parentPage();
    return owner;
}

Fill backgroundFill(SlideBase& page)
{
    const SlideBase* owner = backgroundOwner(page);
    const pugi::xml_node background = owner->node().child("p:cSld").child("p:bg");
    // A reference is looked up in the theme of the page that was asked, even when a layout or
    // master states it. A fill written out in p:bgPr is read with the part of its owner, because
    // relationship ids count only within their own part.
    if (pugi::xml_node reference = background.child("p:bgRef"))
        return page.themeAgent().fill(StyleMatrixReference::read(reference));
    const pugi::xml_node element = Fill::elementIn(background.child("p:bgPr"));
    return element ? Fill::fromElement(element, owner->part()) : Fill();
}

// Takes p:sp nodes only, so other kinds of members keep their look. The list is complete before
// the caller edits anything, so edits can't disturb the walk.
std::vector<Shape*> leavesOf(Shape& group)
{
    std::vector<pugi::xml_node> inside;
    shapenode::collect(group.node(), inside);
    std::vector<Shape*> leaves;
    for (pugi::xml_node node : inside)
        if (std::string_view(node.name()) == "p:sp")
            leaves.push_back(Shape::of(group.page(), node));
    return leaves;
}

} // namespace

bool AbstractShape::hasFillProp() const
{
    return !isFree() && Fill::elementIn(shapenode::properties(m_api.node()));
}

Fill AbstractShape::ownFill() const
{
    const pugi::xml_node element = isFree() ? pugi::xml_node() : Fill::elementIn(shapenode::properties(m_api.node()));
    return element ? Fill::fromElement(element, m_api.part()) : Fill();
}

bool AbstractShape::showsBackground() const
{
    // Goes from the shape along its placeholder sources, and the nearest one with a word on the
    // matter decides. On one shape useBgFill is asked before the fill, so it wins over it; a fill
    // or style without it ends the search, whatever sources further on say.
    for (const Shape* one = isFree() ? nullptr : &m_api; one; one = one->placeholderSource()) {
        if (one->node().attribute("useBgFill").as_bool())
            return true;
        if (Fill::elementIn(shapenode::properties(one->node())) || styleNode(*one))
            break;
    }
    return false;
}

Fill AbstractShape::fill() const
{
    if (isFree())
        return {};
    if (isBackground() || showsBackground())
        return backgroundFill(page());
    for (const Shape* one = &m_api; one; one = one->placeholderSource()) {
        const pugi::xml_node element = Fill::elementIn(shapenode::properties(one->node()));
        // The group asked is that of the shape which states the group fill, and that may be a
        // placeholder source. A group that says the same passes the question to its own parent;
        // without a parent the fill is empty.
        if (isGroupFill(element)) {
            const GroupShape* group = one->drawing().parentGroup();
            return group ? group->fill() : Fill();
        }
        // Read with the part of the shape that holds the element, since a picture's relationship
        // id is valid only there.
        if (element)
            return Fill::fromElement(element, one->part());
        // Comes after the shape's own element but before the next source, so a style hides
        // whatever the placeholder states.
        if (pugi::xml_node style = styleNode(*one))
            return page().themeAgent().fill(ShapeStyle::read(style).fillReference());
    }
    return {};
}

HRESULT AbstractShape::setFill(const Fill& fill)
{
    if (isFree())
        return E_FAIL;
    // Without a word of its own a cell shows what the table's style says.
    const bool isStated = !m_api.isCell() || Fill::elementIn(shapenode::properties(m_api.node()));
    // For shapes other than cells an equal fill is not written even when it is inherited, so the
    // shape goes on following its source.
    if (leavesUnchanged(fill) || (isStated && fill == this->fill()))
        return S_OK;
    if (!m_api.isBackground() && !m_api.isCell() && !shapenode::properties(m_api.node()))
        return E_NOTIMPL; // tables and charts have no fill of their own
    // The members' edits nest in this one change, so they are undone together with the group's
    // own.
    return m_api.change([&] {
        package::Journal& journal = m_api.journal();
        // Has to go, or showsBackground() would still say yes and fill() would never reach the new
        // element.
        journal.removeAttribute(m_api.node(), "useBgFill");
        // A background or cell may have no properties yet, which is why they are made here if
        // needed.
        fill.writeTo(journal, *m_api.part(), shapenode::ensureProperties(journal, m_api.node()));
        // A group shows its fill through its members.
        if (isGroup())
            for (Shape* leaf : leavesOf(m_api))
                leaf->drawing().setFill(fill);
        return S_OK;
    });
}

bool AbstractShape::hasOutlineProp() const
{
    return !isFree() && shapenode::properties(m_api.node()).child("a:ln");
}

Outline AbstractShape::outline() const
{
    Outline outline;
    if (isFree() || isBackground() || isCell())
        return outline;
    // Unlike fill(), this doesn't stop at the first find, because an outline can be stated in
    // parts. What was found nearer lies over what comes later: a shape that states only a width
    // can take its color from its style or from a placeholder source.
    for (const Shape* one = &m_api; one; one = one->placeholderSource()) {
        if (pugi::xml_node own = shapenode::properties(one->node()).child("a:ln"))
            outline = outline.over(Outline::fromElement(own, one->part()));
        if (pugi::xml_node style = styleNode(*one))
            outline = outline.over(page().themeAgent().outline(ShapeStyle::read(style).lineReference()));
    }
    return outline;
}

HRESULT AbstractShape::setOutline(const Outline& outline)
{
    if (isFree())
        return E_FAIL;
    if ((outline.fill() && leavesUnchanged(*outline.fill())) || outline == this->outline())
        return S_OK;
    // The format has no line for a group, so the outline goes to its members and, unlike in
    // setFill(), nothing is written on the group itself.
    if (isGroup())
        return m_api.change([&] {
            for (Shape* leaf : leavesOf(m_api))
                leaf->drawing().setOutline(outline);
            return S_OK;
        });
    if (m_api.isBackground() || m_api.isCell() || !shapenode::properties(m_api.node()))
        return E_NOTIMPL;
    return m_api.change([&] {
        // The check above has made sure that the properties exist, so nothing has to be created.
        outline.writeTo(m_api.journal(), *m_api.part(), shapenode::properties(m_api.node()));
        return S_OK;
    });
}

Effects AbstractShape::effects() const
{
    if (isFree())
        return {};
    // Asks the page that has the background, which may be the layout or master, and gives no
    // effects if none are stated there.
    if (isBackground())
        return EffectList::readFrom(shapenode::properties(backgroundOwner(page())->node().child("p:cSld")))
            .value_or(Effects());
    for (const Shape* one = &m_api; one; one = one->placeholderSource()) {
        // The optional tells a stated list from none at all. The first one stated is the whole
        // answer; lists are not merged as outlines are.
        if (const std::optional<EffectList> own = EffectList::readFrom(effectsOwner(*one)))
            return *own;
        if (pugi::xml_node style = styleNode(*one))
            return page().themeAgent().effectList(ShapeStyle::read(style).effectReference());
    }
    return {};
}

HRESULT AbstractShape::setEffects(const Effects& effects)
{
    if (isFree())
        return E_FAIL;
    if (effects == this->effects())
        return S_OK;
    if (m_api.isCell() || (!m_api.isBackground() && !effectsOwner(m_api)))
        return E_NOTIMPL;
    return m_api.change([&] {
        // hasTable() leads to a:tblPr, which the check above found. For the rest, a background
        // above all, missing properties are made.
        const pugi::xml_node owner =
            hasTable() ? effectsOwner(m_api) : shapenode::ensureProperties(m_api.journal(), m_api.node());
        effects.writeTo(m_api.journal(), owner);
        return S_OK;
    });
}

bool AbstractShape::hasStyle() const
{
    // For a background only a reference on this very page counts, while style() also finds one on
    // the layout or master.
    return !isFree() && (isBackground() ? m_api.node().child("p:bg").child("p:bgRef") : styleNode(m_api));
}

ShapeStyle AbstractShape::style() const
{
    if (isFree())
        return {};
    if (!isBackground())
        return ShapeStyle::read(styleNode(m_api));
    // A background can refer to the theme for its fill only, so the other references stay at their
    // defaults.
    ShapeStyle style;
    if (pugi::xml_node reference = backgroundOwner(page())->node().child("p:cSld").child("p:bg").child("p:bgRef"))
        style.setFillReference(StyleMatrixReference::read(reference));
    return style;
}

HRESULT AbstractShape::setStyle(const ShapeStyle& style)
{
    if (isFree())
        return E_FAIL;
    if (style == this->style())
        return S_OK;
    // A background passes without properties, since its reference is written beside them and not
    // into them.
    if (m_api.isCell() || isGroup() || (!isBackground() && !shapenode::properties(m_api.node())))
        return E_NOTIMPL;
    return m_api.change([&] {
        package::Journal& journal = m_api.journal();
        if (!isBackground()) {
            style.writeTo(journal, m_api.node());
            return S_OK;
        }
        const pugi::xml_node background = journal.ensure(m_api.node(), "p:bg");
        journal.removeChildren(background, {"p:bgPr", "p:bgRef"}); // the format allows one of the two
        // The reference is built in a document of its own, and only the finished element goes in
        // through the journal, as one recorded insertion.
        pugi::xml_document reference;
        style.fillReference().write(reference.append_child("p:bgRef"));
        journal.insertCopy(background, reference.first_child());
        return S_OK;
    });
}

std::optional<Geometry2D> AbstractShape::geometry() const
{
    // No value means that the shape can't have a geometry, and setGeometry() then refuses. A
    // default Geometry2D at the end means that it can, but neither it nor a placeholder source
    // states one.
    if (isFree() || isGroup() || isBackground() || isCell() || !shapenode::properties(m_api.node()))
        return std::nullopt;
    for (const Shape* one = &m_api; one; one = one->placeholderSource())
        if (Geometry2D::isIn(shapenode::properties(one->node())))
            return Geometry2D::readFrom(shapenode::properties(one->node()));
    return Geometry2D();
}

HRESULT AbstractShape::setGeometry(const Geometry2D& geometry)
{
    const std::optional<Geometry2D> old = this->geometry();
    // Asked before the missing value, because geometry() gives none for a free shape either and
    // the answer would wrongly be E_NOTIMPL.
    if (isFree())
        return E_FAIL;
    if (!old)
        return E_NOTIMPL;
    if (geometry == *old)
        return S_OK;
    return m_api.change([&] {
        // Written on the shape itself even when the old geometry came from a placeholder source,
        // which stays as it is.
        geometry.writeTo(m_api.journal(), shapenode::properties(m_api.node()));
        return S_OK;
    });
}

} // namespace drawing
