// The drawing face of a shape: twips, fills and pictures as values, groups as trees.
#pragma once

#include "host/base/result.h"
#include "host/drawing/effects.h"
#include "host/drawing/fill.h"
#include "host/drawing/geometry2d.h"
#include "host/drawing/outline.h"
#include "host/drawing/theme.h"

#include <QRectF>
#include <QTransform>

#include <memory>
#include <optional>

class Shape;
class SlideBase;

namespace objtable
{
class TableGraphic;
}

namespace text
{
class TextBody;
}

namespace drawing
{

class AbstractShape;
class GroupShape;
class ShapePropertySet;

// Where a shape stands. Twips.
class Frame
{
public:
    explicit Frame(const AbstractShape& shape)
        : m_shape(const_cast<AbstractShape&>(shape))
    {
    }

    // The shape's own rectangle. Top level: on the page; group member: from its parent group's corner, at page scale.
    QRectF rectangle() const;
    HRESULT setRectangle(const QRectF& twips);
    QRectF anchorRectangle() const; // place and size on the page before rotation
    HRESULT setAnchorRectangle(const QRectF& twips);
    // Own rectangle, from (0, 0), and the full mapping to the page: rotation, flips, groups. Always invertible.
    QRectF boundingRectangle(QTransform* toPage) const;

private:
    AbstractShape& m_shape;
};

class AbstractShape
{
public:
    explicit AbstractShape(Shape& shape);
    virtual ~AbstractShape();

    Shape& api() const { return m_api; }
    SlideBase& page() const;
    bool isFree() const;
    int id() const;

    bool isGroup() const;
    bool isPicture() const;
    bool isPlaceholder() const;
    bool isBackground() const;
    bool isCell() const;
    bool isEmbeddedObject() const;
    bool isEquation() const;
    bool isWordArt() const;
    bool isWebShape() const;
    bool hasText() const;
    bool hasTable() const;
    bool hasChart() const;
    bool hasSmartArt() const;

    GroupShape* parentGroup() const; // null at top level
    GroupShape* asGroup();           // null for other shapes
    int indexAmongSiblings() const;  // from 0 at the back

    Frame frame() const { return Frame(*this); }
    qreal rotation() const; // degrees on the page, groups included
    bool isFlippedHorizontally() const;
    bool isFlippedVertically() const;
    // A state of the edit view: no edit, never saved, and pictures of slides show the shape all the same.
    bool isVisibleSelf() const { return m_visibleSelf; }
    void setVisibleSelf(bool visible);
    static quint64 visibleSelfRevision(); // grows with each such change

    // 0xE000000A rotation, 0xB0000005 media kind, 0xE00000EA flags; -1 with present = false when absent.
    int integerProperty(quint32 id, bool* present = nullptr) const;

    // Pictures. A picture fill tests true when there is one; the mutable one writes through.
    Fill picture() const;
    HRESULT setPicture(const Fill& fill);
    HRESULT setPicID(const PictureAtomPtr& atom); // new data; frame, crop, tags and id stay
    PictureAtomPtr storedPicture() const;         // what the file keeps for an equation, object or web shape
    bool hasSvg() const;
    Svg svg() const;
    HRESULT setSvg(const Svg& svg);

    bool hasMedia() const;
    QByteArray media() const;
    int mediaType() const; // 0 video, 2 audio, -1 none
    HRESULT setMedia(const QByteArray& bytes, int type);
    HRESULT removeMedia(); // the poster picture stays

    // Own = written on the shape itself; effective = with placeholders, styles and groups asked.
    bool hasFillProp() const;
    Fill ownFill() const;
    Fill fill() const;
    bool showsBackground() const; // filled with the part of the page's background behind it, which is its fill() then
    HRESULT setFill(const Fill& fill);
    bool hasOutlineProp() const;
    Outline outline() const;
    HRESULT setOutline(const Outline& outline);
    Effects effects() const;
    HRESULT setEffects(const Effects& effects);
    bool hasStyle() const;
    ShapeStyle style() const;
    HRESULT setStyle(const ShapeStyle& style);
    std::optional<Geometry2D> geometry() const; // absent for tables and charts
    HRESULT setGeometry(const Geometry2D& geometry);

    ShapePropertySet propertySet() const; // for comparing shapes

    objtable::TableGraphic* getGraphicData() const; // tables only
    text::TextBody* textBody() const;               // null when the shape can't hold text
    void dropCaches();

private:
    Shape& m_api;
    mutable std::unique_ptr<text::TextBody> m_text; // both are made on first use
    mutable std::unique_ptr<objtable::TableGraphic> m_table;
    bool m_visibleSelf = true;
};

class GroupShape : public AbstractShape
{
public:
    using AbstractShape::AbstractShape;

    int childCount() const;
    AbstractShape* childAt(int position) const; // from 0, from the back
    int leafCount() const;
};

// One order for shapes of any depth on one page: does a stand above b?
bool paintsAbove(const AbstractShape& a, const AbstractShape& b);

// Outer rectangle on the page with rotation, twips.
QRectF CalcOutRect(const AbstractShape& shape);

} // namespace drawing

int getIndexByShape(const drawing::AbstractShape* shape); // from 0 at the back among siblings; -1 = not found
