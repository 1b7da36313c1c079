// What an area is filled with. A value: read, change, write back.
#pragma once

#include "host/drawing/blip.h"
#include "host/drawing/color.h"

#include <QRectF>
#include <QVector>

namespace package
{
class Journal;
class Part;
} // namespace package

namespace drawing
{

// Fractions cut off at each side; negative ones add an empty margin.
struct RelativeRectangle {
    double left = 0;
    double top = 0;
    double right = 0;
    double bottom = 0;

    bool isNull() const { return left == 0 && top == 0 && right == 0 && bottom == 0; }
    QRectF appliedTo(const QRectF& whole) const;
    bool operator==(const RelativeRectangle&) const = default;

    static RelativeRectangle read(pugi::xml_node node); // attributes l, t, r, b
    void write(pugi::xml_node node) const;
};

// 1/60000 degree, clockwise.
struct PositiveFixedAngle {
    int value = 0;

    double degrees() const { return value / 60000.0; }
    static PositiveFixedAngle fromDegrees(double degrees);
    bool operator==(const PositiveFixedAngle&) const = default;
};

struct GradientStop {
    Color color;
    double position = 0; // 0 to 1

    bool operator==(const GradientStop&) const = default;
};

enum class FillType : int {
    None = 0,
    Inherited = 1, // the group's or the background's
    Solid = 2,
    Pattern = 3,
    Picture = 4, // stretched, or tiled as a texture
    Gradient = 5,
    Mixed = 7,
};

enum class ShadeType : int { Linear = 0, Circle, Rectangle, Shape };
enum class TileFlip : int { None = 0, Horizontal, Vertical, Both };
enum class RectangleAlignment : int {
    TopLeft = 0,
    Top,
    TopRight,
    Left,
    Center,
    Right,
    BottomLeft,
    Bottom,
    BottomRight
};

class Fill
{
public:
    Fill() = default; // none
    explicit Fill(FillType type)
        : m_type(type)
    {
    }
    static Fill solid(const Color& color);
    static Fill gradient(const QVector<GradientStop>& stops, PositiveFixedAngle angle = {});
    static Fill picture(const PictureAtomPtr& atom);

    int type() const { return static_cast<int>(m_type); }
    FillType kind() const { return m_type; }
    // Keeps what the kinds have in common: a new solid fill takes the first stop's or the old fore colour.
    void setType(FillType type);
    explicit operator bool() const { return m_type != FillType::None; }

    const Color& color() const { return m_color; } // solid colour, fore colour of a pattern
    void setColor(const Color& color) { m_color = color; }
    const Color& backgroundColor() const { return m_background; }
    void setBackgroundColor(const Color& color) { m_background = color; }
    int pattern() const { return m_pattern; } // see patternOfName
    void setPattern(int pattern) { m_pattern = pattern; }

    const QVector<GradientStop>& stops() const { return m_stops; }
    void setStops(const QVector<GradientStop>& stops) { m_stops = stops; }
    ShadeType shadeType() const { return m_shade; }
    void setShadeType(ShadeType type) { m_shade = type; }
    PositiveFixedAngle linearAngle() const { return m_angle; }
    void setLinearAngle(PositiveFixedAngle angle) { m_angle = angle; }
    bool isAngleScaled() const { return m_angleScaled; }
    void setAngleScaled(bool scaled) { m_angleScaled = scaled; }
    const RelativeRectangle& focusRectangle() const { return m_focus; }
    void setFocusRectangle(const RelativeRectangle& focus) { m_focus = focus; }
    const RelativeRectangle& tileRectangle() const { return m_tile; } // where a gradient starts to repeat
    void setTileRectangle(const RelativeRectangle& tile) { m_tile = tile; }
    bool rotatesWithShape() const { return m_rotates; }
    void setRotatesWithShape(bool rotates) { m_rotates = rotates; }

    bool isStretched() const { return m_stretched; }
    void setStretched(bool stretched) { m_stretched = stretched; }
    const RelativeRectangle& stretchRectangle() const { return m_stretch; }
    void setStretchRectangle(const RelativeRectangle& stretch) { m_stretch = stretch; }
    const RelativeRectangle& sourceRectangle() const { return m_source; } // the crop
    void setSourceRectangle(const RelativeRectangle& source) { m_source = source; }
    TileFlip tileFlip() const { return m_flip; }
    void setTileFlip(TileFlip flip) { m_flip = flip; }
    RectangleAlignment tileAlignment() const { return m_alignment; }
    void setTileAlignment(RectangleAlignment alignment) { m_alignment = alignment; }
    double tileHorizontalOffset() const { return m_offsetX; } // EMU
    double tileVerticalOffset() const { return m_offsetY; }
    void setTileOffset(double x, double y) { m_offsetX = x, m_offsetY = y; }
    double tileHorizontalRatio() const { return m_ratioX; } // 1 = natural size
    double tileVerticalRatio() const { return m_ratioY; }
    void setTileRatio(double x, double y) { m_ratioX = x, m_ratioY = y; }

    bool hasBlip() const { return m_type == FillType::Picture && !m_blip.isNull(); }
    const Blip& blip() const { return m_blip; }
    Blip& mutableBlip() { return m_blip; }
    void setBlip(const Blip& blip) { m_blip = blip; }

    // 0 to 1, of all colours or the picture. Solid fills, patterns, pictures; a gradient answers its first stop's.
    double transparency() const;
    void setTransparency(double transparency);

    // Colours of kind Placeholder become this one. What a theme's format list needs.
    Fill withPlaceholder(const Color& color) const;

    bool operator==(const Fill&) const = default;
    bool isEqual(const Fill& other) const { return *this == other; }

    // --- tree ---
    // The fill element ("a:solidFill", "a:blipFill", "p:blipFill" ...) among the node's children.
    static pugi::xml_node elementIn(pugi::xml_node properties);
    static FillType typeIn(pugi::xml_node properties, FillType absent = FillType::None); // cheap: reads no picture
    // The part is needed for pictures: their bytes hang on its relationships.
    static Fill fromElement(pugi::xml_node element, const package::Part* part);
    // Replaces the node's fill, or only what differs; an equal fill makes no edit.
    void writeTo(package::Journal& journal, package::Part& part, pugi::xml_node properties) const;

private:
    void readGradient(pugi::xml_node element);
    void readPicture(pugi::xml_node element, const package::Part* part);
    void build(pugi::xml_node parent) const;
    void buildGradient(pugi::xml_node element) const;
    void writePicture(package::Journal& journal, package::Part& part, pugi::xml_node element) const;

    FillType m_type = FillType::None;
    ShadeType m_shade = ShadeType::Linear;
    TileFlip m_flip = TileFlip::None;
    RectangleAlignment m_alignment = RectangleAlignment::TopLeft;
    bool m_angleScaled = false;
    bool m_rotates = true;
    bool m_stretched = true;
    int m_pattern = 0;
    PositiveFixedAngle m_angle;
    Color m_color;
    Color m_background = Color::fromRgb(0xFFFFFFFF);
    QVector<GradientStop> m_stops;
    RelativeRectangle m_focus;
    RelativeRectangle m_tile;
    RelativeRectangle m_stretch;
    RelativeRectangle m_source;
    double m_offsetX = 0;
    double m_offsetY = 0;
    double m_ratioX = 1;
    double m_ratioY = 1;
    Blip m_blip;
};

} // namespace drawing
