// A colour as the document states it: a base value and a row of changes that are applied in order.
// What it looks like is only known together with a theme; see toRgb.
#pragma once

#include <QColor>
#include <QVector>

#include <pugixml.hpp>

#include <array>

namespace drawing
{

struct ColorTransform {
    enum Kind : int {
        Tint = 1,
        Shade,
        Complement,
        Inverse,
        Gray,
        Gamma,
        InverseGamma,
        Alpha = 10,
        AlphaOffset,
        AlphaModulate,
        Hue = 13,
        HueOffset,
        HueModulate,
        Saturation,
        SaturationOffset,
        SaturationModulate,
        Luminance,
        LuminanceOffset,
        LuminanceModulate,
        Red,
        RedOffset,
        RedModulate,
        Green,
        GreenOffset,
        GreenModulate,
        Blue,
        BlueOffset,
        BlueModulate,
    };
    Kind kind = Tint;
    int value = 0; // as in the file: 1/1000 percent, hues in 1/60000 degree

    bool operator==(const ColorTransform&) const = default;
};

class Color
{
public:
    enum Type : int { Rgb = 0, FloatRgb = 1, Hsl = 2, Scheme = 3, System = 4, Preset = 6 };

    // Places of a theme's colour scheme, then those that a mapping leads to.
    enum SchemeColor : int {
        Dark1,
        Light1,
        Dark2,
        Light2,
        Accent1,
        Accent2,
        Accent3,
        Accent4,
        Accent5,
        Accent6,
        Link,
        FollowedLink,
        Background1,
        Text1,
        Background2,
        Text2,
        Placeholder,    // stands for the colour that a style's user gives
        LeaveUnchanged, // setters that get it answer success and do nothing
    };

    // Answers what only a theme knows. Answers are never scheme colours themselves.
    class InterpretingDelegation
    {
    public:
        virtual ~InterpretingDelegation() = default;
        virtual Color schemeColor(int slot) const = 0;
        virtual Color presetColor(int code) const { return presetRgb(code); }
    };

    Color() = default; // opaque black
    explicit Color(SchemeColor slot, bool = false);
    static Color fromRgb(QRgb rgb, bool withAlpha = false);
    static Color fromQColor(const QColor& color, bool withAlpha = false);
    static Color fromHsl(double hueDegrees, double saturation, double lightness);

    Type type() const { return m_type; }
    bool isScheme() const { return m_type == Scheme; }

    int getScheme() const { return m_type == Scheme ? m_code : -1; }
    QRgb getRgb() const { return m_rgb; }                    // the stored value of the kinds with one
    std::array<double, 3> getCrgb() const;                   // float kind: red, green, blue as shown, 0 to 1
    std::array<double, 3> getHsl() const { return m_parts; } // HSL kind: degrees, 0 to 1, 0 to 1
    int presetCode() const { return m_type == Preset ? m_code : -1; }

    // Both drop what the colour was before, its brightness included, and keep its transparency.
    void setScheme(int slot);
    void setRgb(QRgb rgb);

    // −1 black, 0 unchanged, 1 white.
    double brightness() const;
    void setBrightness(double brightness);
    // 0 opaque, 1 invisible.
    double transparency() const;
    void setTransparency(double transparency);

    const QVector<ColorTransform>& transforms() const { return m_transforms; }
    int transform(ColorTransform::Kind kind, int absent = 0) const; // the last one of that kind
    void setTransform(ColorTransform::Kind kind, int value);
    void addTransform(ColorTransform::Kind kind, int value) { m_transforms.append({kind, value}); }

    // The same colour without need of a theme; transforms stay.
    Color resolved(const InterpretingDelegation* theme) const;
    Color base() const; // without transforms
    // A style's open place takes this colour; others stay as they are.
    Color withPlaceholder(const Color& color) const;

    // With alpha. Without a theme, scheme colours are those of the default theme.
    QRgb toRgb(const InterpretingDelegation* theme = nullptr) const;
    QRgb toRgb(const InterpretingDelegation& theme) const { return toRgb(&theme); }
    QColor toQColor(const InterpretingDelegation* theme = nullptr) const { return QColor::fromRgba(toRgb(theme)); }

    bool operator==(const Color&) const = default;

    // The node is a colour element ("a:srgbClr", "a:schemeClr" ...).
    static Color fromElement(pugi::xml_node element);
    // The colour element below the node, which may be absent.
    static bool isElement(pugi::xml_node node);
    static pugi::xml_node elementIn(pugi::xml_node parent);
    static Color readFrom(pugi::xml_node parent); // black when it is absent
    void appendTo(pugi::xml_node parent) const;

    static Color presetRgb(int code);

private:
    Type m_type = Rgb;
    int m_code = 0; // scheme slot, preset or system colour
    QRgb m_rgb = 0xFF000000;
    std::array<double, 3> m_parts{};
    QVector<ColorTransform> m_transforms;
};

// Theme colour numbers of the object model: 0 none, 1 to 12 the scheme's own, 13 text 1, 14 background 1,
// 15 text 2, 16 background 2.
int themeIndexOfSlot(int slot);
int slotOfThemeIndex(int index); // −1 for no theme colour

// The one rule for lighter and darker colours, on the HSL lightness; alpha stays.
QRgb withBrightness(QRgb rgb, double brightness);

// Automation colours are 0x00BBGGRR.
constexpr int automationRgb(QRgb rgb)
{
    return static_cast<int>(((rgb & 0xFF) << 16) | (rgb & 0xFF00) | ((rgb >> 16) & 0xFF));
}
constexpr QRgb rgbOfAutomation(int value)
{
    const auto bits = static_cast<QRgb>(value);
    return 0xFF000000u | ((bits & 0xFF) << 16) | (bits & 0xFF00) | ((bits >> 16) & 0xFF);
}

} // namespace drawing
