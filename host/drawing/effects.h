// Shadows, glow and the like. Values. Lengths are in EMU, angles in 1/60000 degree, fractions from 0 to 1.
#pragma once

#include "host/drawing/fill.h"

#include <optional>

namespace drawing
{

// What all shadows share. The distance is measured in the direction, clockwise from the right.
struct ShadowEffect {
    Color color;
    int blur = 0;
    int distance = 0;
    PositiveFixedAngle direction;

    double transparency() const { return color.transparency(); }
    void setTransparency(double value) { color.setTransparency(value); }
    bool operator==(const ShadowEffect&) const = default;
};

struct OuterShadowEffect : ShadowEffect {
    double scaleX = 1;
    double scaleY = 1;
    int skewX = 0;
    int skewY = 0;
    RectangleAlignment alignment = RectangleAlignment::Bottom;
    bool rotatesWithShape = true;

    bool isEqual(const OuterShadowEffect& other) const { return *this == other; }
    bool operator==(const OuterShadowEffect&) const = default;
};

struct InnerShadowEffect : ShadowEffect {
    bool isEqual(const InnerShadowEffect& other) const { return *this == other; }
    bool operator==(const InnerShadowEffect&) const = default;
};

struct PresetShadowEffect : ShadowEffect {
    int preset = 1; // 1 to 20

    bool isEqual(const PresetShadowEffect& other) const { return *this == other; }
    bool operator==(const PresetShadowEffect&) const = default;
};

struct GlowEffect {
    Color color;
    int radius = 0;

    bool isEqual(const GlowEffect& other) const { return *this == other; }
    bool operator==(const GlowEffect&) const = default;
};

struct SoftEdgeEffect {
    int radius = 0;

    int kind() const; // 0 none, 1 to 6 by radius
    static SoftEdgeEffect ofKind(int kind);
    bool operator==(const SoftEdgeEffect&) const = default;
};

struct ReflectionEffect {
    int blur = 0;
    double startAlpha = 1;
    double startPosition = 0;
    double endAlpha = 0;
    double endPosition = 1;
    int distance = 0;
    PositiveFixedAngle direction;
    PositiveFixedAngle fadeDirection{5400000};
    double scaleX = 1;
    double scaleY = 1;
    int skewX = 0;
    int skewY = 0;
    RectangleAlignment alignment = RectangleAlignment::Bottom;
    bool rotatesWithShape = true;

    bool operator==(const ReflectionEffect&) const = default;
};

struct EffectList {
    std::optional<GlowEffect> glow;
    std::optional<InnerShadowEffect> innerShadow;
    std::optional<OuterShadowEffect> outerShadow;
    std::optional<PresetShadowEffect> presetShadow;
    std::optional<ReflectionEffect> reflection;
    std::optional<SoftEdgeEffect> softEdge;

    bool isEmpty() const { return *this == EffectList{}; }
    EffectList withPlaceholder(const Color& color) const;
    bool operator==(const EffectList&) const = default;

    // The node's own effects; no value when it leaves them to the style. An empty list means "none".
    static std::optional<EffectList> readFrom(pugi::xml_node properties);
    static EffectList fromElement(pugi::xml_node effectLst);
    // Writes only the effects that differ. Effects that this type doesn't know stay.
    void writeTo(package::Journal& journal, pugi::xml_node properties) const;
};

using Effects = EffectList;

struct Bevel {
    int width = 76200;
    int height = 76200;
    QString preset = QStringLiteral("circle");
    bool operator==(const Bevel&) const = default;
};

struct Shape3D {
    int depth = 0;
    int contourWidth = 0;
    int z = 0;
    QString material;
    std::optional<Color> depthColor;
    std::optional<Color> contourColor;
    std::optional<Bevel> top;
    std::optional<Bevel> bottom;

    bool isEqual(const Shape3D& other) const { return *this == other; }
    bool operator==(const Shape3D&) const = default;

    static std::optional<Shape3D> readFrom(pugi::xml_node properties); // "a:sp3d"
    void writeTo(package::Journal& journal, pugi::xml_node properties) const;
};

// Camera and light. Kept as written: shapes are painted flat.
struct Scene3D {
    QByteArray xml;

    bool isEqual(const Scene3D& other) const { return *this == other; }
    bool operator==(const Scene3D&) const = default;

    static std::optional<Scene3D> readFrom(pugi::xml_node properties); // "a:scene3d"
    void writeTo(package::Journal& journal, pugi::xml_node properties) const;
};

} // namespace drawing
