// The automation face of a shape: points, degrees, flags of -1 and 0. The drawing face beside it counts in twips.
// Both are made together and lead to each other.
#pragma once

#include "host/document/model.h"
#include "host/document/tags.h"
#include "host/drawing/effects.h"
#include "host/drawing/fill.h"
#include "host/drawing/outline.h"
#include "host/text/textframe.h"

#include <QRectF>

class FillFormat;
class LineFormat;
class _Master;
class PictureFormat;
class ShapeRange;
class SlideBase;
class Table;

namespace drawing
{
class AbstractShape;
}

enum class ShapeType : int {
    Unreadable = -2,
    AutoShape = 1,
    Chart = 3,
    Freeform = 5,
    Group = 6,
    EmbeddedObject = 7,
    Line = 9,
    LinkedObject = 10,
    Control = 12,
    Picture = 13,
    Placeholder = 14, // whatever it holds
    Media = 16,
    TextBox = 17,
    Table = 19,
    SmartArt = 24,
    VectorPicture = 28
};

class Shape : public AbstractModel
{
public:
    Shape(SlideBase& page, pugi::xml_node node);
    ~Shape() override;

    // The object of a shape's element. Two other things are dressed as shapes: a page's background (its p:cSld), which
    // has only fill, effects and a style, and a table cell (a:tc). Neither has tags or a place in the order.
    static Shape* of(SlideBase& page, pugi::xml_node node);
    static Shape* backgroundOf(SlideBase& page);
    bool isBackground() const;
    bool isCell() const;
    bool takesTags() const override; // false for those two

    int id() const; // unique on its page, group members included; -1 when free
    QString name() const;
    HRESULT setName(const QString& name);
    bool hasLink() const;        // a click on it, or the pointer over it, leads somewhere
    QString description() const; // for those who can't see it
    // From a shape of the same presentation. What that one hasn't stays as it is.
    HRESULT takeLinkAndDescription(const Shape& source);
    // Takes the other's frame, form, look, text and tags, as one edit, and then shows as that one did, whatever it
    // inherited there and inherits here. It stays the same shape: its id, name, role on the layout, angle, text
    // direction, place in the order, other tags, effects, connectors, link and description are kept.
    HRESULT replaceWith(const Shape& other);
    ShapeType type() const;
    SlideBase& page() const;
    Shape* parentGroup() const; // null at top level
    drawing::AbstractShape& drawing() const { return *m_drawing; }

    // Own frame before rotation, in points on the page, group members included.
    float left() const;
    float top() const;
    float width() const;
    float height() const;
    QRectF frame() const;
    float rotation() const; // degrees
    HRESULT setLeft(float points);
    HRESULT setTop(float points);
    HRESULT setWidth(float points); // with a locked aspect the other side follows
    HRESULT setHeight(float points);
    HRESULT setFrame(const QRectF& points); // all four, whatever the aspect lock says
    HRESULT setRotation(float degrees);
    int lockAspect() const;
    HRESULT setLockAspect(bool lock);
    int visible() const;
    HRESULT setVisible(bool visible);
    int horizontalFlip() const;
    int verticalFlip() const;
    enum Flip { Horizontal = 0, Vertical = 1 };
    HRESULT flip(Flip direction);

    int zOrderPosition() const;              // from 0 at the back, among siblings; -1 when free or parked
    HRESULT setZOrderPosition(int position); // the others close up; -1 parks the shape until the step ends
    enum ZOrder { ToFront = 0, ToBack = 1, Forward = 2, Backward = 3 };
    HRESULT zOrder(ZOrder command);

    ShapeRange groupItems() const; // empty for other shapes
    HRESULT ungroup(ShapeRange* members);
    Shape* duplicate();   // the last of the page
    HRESULT copy() const; // to the private buffer; see KPandoCopyPasteImpl
    HRESULT remove();
    HRESULT select(bool replace = true);

    Tags& tags();
    HRESULT addExtData(const QString& name, const QString& value);
    QString extData(const QString& name) const;
    QStringList extDataNames() const;

    TextFrame textFrame() const;
    int hasTextFrame() const;

    // Effective values; setters write the shape's own ones.
    drawing::Fill fill() const;
    HRESULT setFill(const drawing::Fill& fill);
    drawing::Outline line() const;
    HRESULT setLine(const drawing::Outline& line);
    drawing::Effects effects() const;
    HRESULT setEffects(const drawing::Effects& effects);

    FillFormat fillFormat() const;
    LineFormat lineFormat() const;

    int hasTable() const;
    int hasChart() const;
    int hasSmartArt() const;
    Table* table() const; // null for other shapes
    PictureFormat picture() const;

    QString programId() const; // of an embedded object; of a control its class id, all that the file tells
    HRESULT pickUp() const;    // remembers fill, line, effects and text format
    HRESULT applyPickedUp();

    // Placeholders. Types and kinds are the two numberings of placeholder.h; -2 = none.
    bool isPlaceholder() const;
    int placeholderType() const;
    int placeholderKind() const;
    bool isTitle() const;             // the placeholder of a title, centred ones included
    Shape* placeholderSource() const; // of the layout, then of the master; null when unlinked
    // A plain shape becomes the placeholder that matches on its layout, else on the master.
    HRESULT ConvertToPlaceHolder(int kind, _Master* master = nullptr);
    // The placeholder becomes a plain shape that looks the same. It keeps its id, effects and connectors.
    HRESULT detachPlaceholder();
    int acceptsPicture() const;                                 // an empty placeholder that a picture can go into
    HRESULT insertPicture(const drawing::PictureAtomPtr& atom); // keeps the frame, crops to fill it

private:
    friend class drawing::AbstractShape;
    struct Private;
    void dropCaches() override;
    HRESULT change(const std::function<HRESULT()>& edit);
    bool isParked() const;

    std::unique_ptr<Private> d;
    std::unique_ptr<drawing::AbstractShape> m_drawing;
};
