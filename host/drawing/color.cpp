/*
 * Reads colours from DrawingML elements, keeps them in the form they were stated in, and writes
 * them back or works them out to an RGB value. A Color is a base (RGB, linear parts, HSL, or a
 * place in a table of names) plus an ordered list of transforms. toRgb first lets resolved replace
 * scheme and preset colours by concrete ones, then runs the transforms in order on a Shade, which
 * holds fractions until the end. Alpha and brightness have no fields of their own: they are
 * transforms too, and their getters and setters search and edit that list.
 */
#include "host/drawing/color.h"

#include "host/drawing/elements.h"
#include "host/drawing/scheme.h"

#include <QtMath>

#include <algorithm>
#include <cstring>

namespace drawing
{

namespace
{

// A preset colour's code is its place in this table, for reading, writing and presetRgb alike. The
// short and long spellings have entries of their own, so a colour is written back with the name it
// was read with.
constexpr const char* presetNames[] = {
    "aliceBlue",
    "antiqueWhite",
    "aqua",
    "aquamarine",
    "azure",
    "beige",
    "bisque",
    "black",
    "blanchedAlmond",
    "blue",
    "blueViolet",
    "brown",
    "burlyWood",
    "cadetBlue",
    "chartreuse",
    "chocolate",
    "coral",
    "cornflowerBlue",
    "cornsilk",
    "crimson",
    "cyan",
    "darkBlue",
    "darkCyan",
    "darkGoldenrod",
    "darkGray",
    "darkGrey",
    "darkGreen",
    "darkKhaki",
    "darkMagenta",
    "darkOliveGreen",
    "darkOrange",
    "darkOrchid",
    "darkRed",
    "darkSalmon",
    "darkSeaGreen",
    "darkSlateBlue",
    "darkSlateGray",
    "darkSlateGrey",
    "darkTurquoise",
    "darkViolet",
    "dkBlue",
    "dkCyan",
    "dkGoldenrod",
    "dkGray",
    "dkGrey",
    "dkGreen",
    "dkKhaki",
    "dkMagenta",
    "dkOliveGreen",
    "dkOrange",
    "dkOrchid",
    "dkRed",
    "dkSalmon",
    "dkSeaGreen",
    "dkSlateBlue",
    "dkSlateGray",
    "dkSlateGrey",
    "dkTurquoise",
    "dkViolet",
    "deepPink",
    "deepSkyBlue",
    "dimGray",
    "dimGrey",
    "dodgerBlue",
    "firebrick",
    "floralWhite",
    "forestGreen",
    "fuchsia",
    "gainsboro",
    "ghostWhite",
    "gold",
    "goldenrod",
    "gray",
    "grey",
    "green",
    "greenYellow",
    "honeydew",
    "hotPink",
    "indianRed",
    "indigo",
    "ivory",
    "khaki",
    "lavender",
    "lavenderBlush",
    "lawnGreen",
    "lemonChiffon",
    "lightBlue",
    "lightCoral",
    "lightCyan",
    "lightGoldenrodYellow",
    "lightGray",
    "lightGrey",
    "lightGreen",
    "lightPink",
    "lightSalmon",
    "lightSeaGreen",
    "lightSkyBlue",
    "lightSlateGray",
    "lightSlateGrey",
    "lightSteelBlue",
    "lightYellow",
    "ltBlue",
    "ltCoral",
    "ltCyan",
    "ltGoldenrodYellow",
    "ltGray",
    "ltGrey",
    "ltGreen",
    "ltPink",
    "ltSalmon",
    "ltSeaGreen",
    "ltSkyBlue",
    "ltSlateGray",
    "ltSlateGrey",
    "ltSteelBlue",
    "ltYellow",
    "lime",
    "limeGreen",
    "linen",
    "magenta",
    "maroon",
    "medAquamarine",
    "medBlue",
    "medOrchid",
    "medPurple",
    "medSeaGreen",
    "medSlateBlue",
    "medSpringGreen",
    "medTurquoise",
    "medVioletRed",
    "mediumAquamarine",
    "mediumBlue",
    "mediumOrchid",
    "mediumPurple",
    "mediumSeaGreen",
    "mediumSlateBlue",
    "mediumSpringGreen",
    "mediumTurquoise",
    "mediumVioletRed",
    "midnightBlue",
    "mintCream",
    "mistyRose",
    "moccasin",
    "navajoWhite",
    "navy",
    "oldLace",
    "olive",
    "oliveDrab",
    "orange",
    "orangeRed",
    "orchid",
    "paleGoldenrod",
    "paleGreen",
    "paleTurquoise",
    "paleVioletRed",
    "papayaWhip",
    "peachPuff",
    "peru",
    "pink",
    "plum",
    "powderBlue",
    "purple",
    "red",
    "rosyBrown",
    "royalBlue",
    "saddleBrown",
    "salmon",
    "sandyBrown",
    "seaGreen",
    "seaShell",
    "sienna",
    "silver",
    "skyBlue",
    "slateBlue",
    "slateGray",
    "slateGrey",
    "snow",
    "springGreen",
    "steelBlue",
    "tan",
    "teal",
    "thistle",
    "tomato",
    "turquoise",
    "violet",
    "wheat",
    "white",
    "whiteSmoke",
    "yellow",
    "yellowGreen",
};

// The rgb is used when an element has no lastClr that can be parsed.
struct SystemColor {
    const char* name;
    QRgb rgb; // for files that don't say what their author saw
};

// A system colour's m_code is a place in this table, and appendTo takes the name from the same
// place.
constexpr SystemColor systemColors[] = {
    {"windowText", 0xFF000000},
    {"window", 0xFFFFFFFF},
    {"scrollBar", 0xFFC8C8C8},
    {"background", 0xFF000000},
    {"activeCaption", 0xFF99B4D1},
    {"inactiveCaption", 0xFFBFCDDB},
    {"menu", 0xFFF0F0F0},
    {"windowFrame", 0xFF646464},
    {"menuText", 0xFF000000},
    {"captionText", 0xFF000000},
    {"activeBorder", 0xFFB4B4B4},
    {"inactiveBorder", 0xFFF4F7FC},
    {"appWorkspace", 0xFFABABAB},
    {"highlight", 0xFF0078D7},
    {"highlightText", 0xFFFFFFFF},
    {"btnFace", 0xFFF0F0F0},
    {"btnShadow", 0xFFA0A0A0},
    {"grayText", 0xFF6D6D6D},
    {"btnText", 0xFF000000},
    {"inactiveCaptionText", 0xFF000000},
    {"btnHighlight", 0xFFFFFFFF},
    {"3dDkShadow", 0xFF696969},
    {"3dLight", 0xFFE3E3E3},
    {"infoText", 0xFF000000},
    {"infoBk", 0xFFFFFFE1},
    {"hotLight", 0xFF0066CC},
    {"gradientActiveCaption", 0xFFB9D1EA},
    {"gradientInactiveCaption", 0xFFD7E4F2},
    {"menuHighlight", 0xFF3399FF},
    {"menuBar", 0xFFF0F0F0},
};

// The order must follow the SchemeColor values, because a place found here is stored as the slot
// and a slot is used as an index here.
constexpr const char* slotNames[] = {"dk1",     "lt1",     "dk2",     "lt2",     "accent1", "accent2",
                                     "accent3", "accent4", "accent5", "accent6", "hlink",   "folHlink",
                                     "bg1",     "tx1",     "bg2",     "tx2",     "phClr"};

using Kind = ColorTransform::Kind;

struct TransformName {
    const char* name;
    Kind kind;
};

// Serves both ways: fromElement looks up the name, appendTo the kind. A kind without a line here
// would be dropped on writing.
constexpr TransformName transformNames[] = {
    {"a:tint", Kind::Tint},
    {"a:shade", Kind::Shade},
    {"a:comp", Kind::Complement},
    {"a:inv", Kind::Inverse},
    {"a:gray", Kind::Gray},
    {"a:gamma", Kind::Gamma},
    {"a:invGamma", Kind::InverseGamma},
    {"a:alpha", Kind::Alpha},
    {"a:alphaOff", Kind::AlphaOffset},
    {"a:alphaMod", Kind::AlphaModulate},
    {"a:hue", Kind::Hue},
    {"a:hueOff", Kind::HueOffset},
    {"a:hueMod", Kind::HueModulate},
    {"a:sat", Kind::Saturation},
    {"a:satOff", Kind::SaturationOffset},
    {"a:satMod", Kind::SaturationModulate},
    {"a:lum", Kind::Luminance},
    {"a:lumOff", Kind::LuminanceOffset},
    {"a:lumMod", Kind::LuminanceModulate},
    {"a:red", Kind::Red},
    {"a:redOff", Kind::RedOffset},
    {"a:redMod", Kind::RedModulate},
    {"a:green", Kind::Green},
    {"a:greenOff", Kind::GreenOffset},
    {"a:greenMod", Kind::GreenModulate},
    {"a:blue", Kind::Blue},
    {"a:blueOff", Kind::BlueOffset},
    {"a:blueMod", Kind::BlueModulate},
};

// Angles in the file count 60000 to a degree, so 5400000 is 90 degrees.
constexpr double degree = 60000;

double clamped(double value)
{
    return std::clamp(value, 0.0, 1.0);
}

// The sRGB curve, with its straight piece near black. A shown 0.5 is about 0.214 in linear light.
double toLinear(double shown)
{
    return shown <= 0.04045 ? shown / 12.92 : std::pow((shown + 0.055) / 1.055, 2.4);
}

// Inverse of toLinear. Negative input takes the straight piece, so pow doesn't see it.
double toShown(double linear)
{
    return linear <= 0.0031308 ? linear * 12.92 : 1.055 * std::pow(linear, 1 / 2.4) - 0.055;
}

// Rounds to the nearest of 256 steps: 0.5 gives 128. Values outside 0 to 1 end at 0 or 255.
int channel(double value)
{
    return static_cast<int>(std::floor(clamped(value) * 255 + 0.5));
}

struct HslColor {
    double hue = 0; // 0 to 1
    double saturation = 0;
    double lightness = 0;
};

// A colour on its way through the transforms: never rounded in between.
struct Shade {
    // The parts are fractions in shown form, as in an ordinary RGB value. Transforms that work on
    // linear light convert and convert back themselves.
    double red = 0;
    double green = 0;
    double blue = 0;
    double alpha = 1;

    static Shade fromRgb(QRgb rgb)
    {
        return {qRed(rgb) / 255.0, qGreen(rgb) / 255.0, qBlue(rgb) / 255.0, qAlpha(rgb) / 255.0};
    }

    // Rounding to eight bits waits until here, so a chain of transforms doesn't pile up rounding
    // errors.
    QRgb toRgb() const { return qRgba(channel(red), channel(green), channel(blue), channel(alpha)); }

    HslColor hsl() const
    {
        const double high = std::max({red, green, blue});
        const double low = std::min({red, green, blue});
        const double range = high - low;
        HslColor result{0, 0, (high + low) / 2};
        // Greys have no hue, and for black and white the division below would be by zero. With
        // saturation 0, a later change of hue leaves a grey as it is.
        if (range < 1e-12)
            return result;
        result.saturation = range / (1 - std::abs(2 * result.lightness - 1));
        // Each branch measures from the sixth of the circle where its channel leads. Red 1, green
        // 0.5, blue 0 gives 0.5 / 6, which is 30 degrees.
        if (high == red)
            result.hue = (green - blue) / range / 6;
        else if (high == green)
            result.hue = ((blue - red) / range + 2) / 6;
        else
            result.hue = ((red - green) / range + 4) / 6;
        // Between red and magenta the red branch gives a negative hue; this brings it back into 0
        // to 1, for example -0.083 to 0.917.
        result.hue -= std::floor(result.hue);
        return result;
    }

    // Accepts values out of range, which the transforms rely on: hue wraps round, saturation and
    // lightness stop at their ends.
    void setHsl(HslColor hsl)
    {
        hsl.hue -= std::floor(hsl.hue);
        hsl.saturation = clamped(hsl.saturation);
        hsl.lightness = clamped(hsl.lightness);
        // The farthest a channel can lie from the lightness without leaving 0 to 1, scaled by the
        // saturation.
        const double reach = hsl.saturation * std::min(hsl.lightness, 1 - hsl.lightness);
        const auto part = [&](double offset) {
            // k is the channel's place on a circle of twelve. For hue 0, red has k = 0 and gets
            // lightness plus reach, while green with 8 and blue with 4 get lightness minus reach.
            const double k = std::fmod(offset + hsl.hue * 12, 12);
            return hsl.lightness - reach * std::clamp(std::min(k - 3, 9 - k), -1.0, 1.0);
        };
        red = part(0);
        green = part(8);
        blue = part(4);
    }

    // change may leave the numbers out of range, as setHsl puts them right.
    template<class Change>
    void changeHsl(Change change)
    {
        HslColor hsl = this->hsl();
        change(hsl);
        setHsl(hsl);
    }

    template<class Change>
    void changeLinear(Change change)
    {
        // The inner clamp keeps the changed light within what toShown is meant for, the outer one
        // catches rounding at the ends.
        for (double* part : {&red, &green, &blue})
            *part = clamped(toShown(clamped(change(toLinear(*part)))));
    }
};

// operation is 0 to set, 1 to add and 2 to multiply. The sum is done in linear light, so setting
// red to a half gives a shown 0.735, or 188 of 255.
void changeChannel(double& part, int operation, double amount)
{
    const double linear = toLinear(part);
    const double changed = operation == 0 ? amount : operation == 1 ? linear + amount : linear * amount;
    part = toShown(clamped(changed));
}

void apply(Shade& shade, const ColorTransform& transform)
{
    // The same number is read in two ways: amount as a fraction of whole, turn as an angle in
    // parts of a full circle. Which one counts depends on the kind.
    const double amount = static_cast<double>(transform.value) / whole;
    const double turn = transform.value / (360 * degree);
    switch (transform.kind) {
    case Kind::Tint:
        // Shrinks the distance to white: amount 1 changes nothing, 0 gives white, and 0.4 takes
        // black to a linear 0.6.
        return shade.changeLinear([&](double part) { return 1 - (1 - part) * amount; });
    case Kind::Shade:
        // The counterpart towards black: amount 1 changes nothing, 0 gives black.
        return shade.changeLinear([&](double part) { return part * amount; });
    case Kind::Complement:
        // Half a turn; setHsl wraps a sum above 1.
        return shade.changeHsl([](HslColor& hsl) { hsl.hue += 0.5; });
    case Kind::Inverse:
        return shade.changeLinear([](double part) { return 1 - part; });
    case Kind::Gray: {
        // Weighs the shown values, not linear light. The weights add up to 1, so white stays
        // white.
        const double gray = 0.299 * shade.red + 0.587 * shade.green + 0.114 * shade.blue;
        shade.red = shade.green = shade.blue = gray;
        return;
    }
    // Treats the parts as linear and encodes them once more, which lightens the middle tones.
    // InverseGamma takes this back.
    case Kind::Gamma:
        for (double* part : {&shade.red, &shade.green, &shade.blue})
            *part = toShown(*part);
        return;
    case Kind::InverseGamma:
        for (double* part : {&shade.red, &shade.green, &shade.blue})
            *part = toLinear(*part);
        return;
    case Kind::Alpha:
        // Setting discards what earlier alpha transforms did, while the two below build on it, so
        // their order counts.
        shade.alpha = clamped(amount);
        return;
    case Kind::AlphaOffset:
        shade.alpha = clamped(shade.alpha + amount);
        return;
    case Kind::AlphaModulate:
        shade.alpha = clamped(shade.alpha * amount);
        return;
    case Kind::Hue:
        return shade.changeHsl([&](HslColor& hsl) { hsl.hue = turn; });
    case Kind::HueOffset:
        return shade.changeHsl([&](HslColor& hsl) { hsl.hue += turn; });
    case Kind::HueModulate:
        // Multiplies the angle itself by a fraction: twice 240 degrees is 480, which wraps to 120.
        return shade.changeHsl([&](HslColor& hsl) { hsl.hue *= amount; });
    case Kind::Saturation:
        return shade.changeHsl([&](HslColor& hsl) { hsl.saturation = amount; });
    case Kind::SaturationOffset:
        return shade.changeHsl([&](HslColor& hsl) { hsl.saturation += amount; });
    case Kind::SaturationModulate:
        return shade.changeHsl([&](HslColor& hsl) { hsl.saturation *= amount; });
    case Kind::Luminance:
        return shade.changeHsl([&](HslColor& hsl) { hsl.lightness = amount; });
    case Kind::LuminanceOffset:
        // Lightness is clamped after every transform, so what goes beyond white here is lost to a
        // modulate that follows.
        return shade.changeHsl([&](HslColor& hsl) { hsl.lightness += amount; });
    case Kind::LuminanceModulate:
        return shade.changeHsl([&](HslColor& hsl) { hsl.lightness *= amount; });
    case Kind::Red:
    case Kind::RedOffset:
    case Kind::RedModulate:
        // The difference is the operation for changeChannel. That works only while the enum lists
        // set, offset and modulate next to each other in this order, for green and blue as well.
        return changeChannel(shade.red, transform.kind - Kind::Red, amount);
    case Kind::Green:
    case Kind::GreenOffset:
    case Kind::GreenModulate:
        return changeChannel(shade.green, transform.kind - Kind::Green, amount);
    case Kind::Blue:
    case Kind::BlueOffset:
    case Kind::BlueModulate:
        return changeChannel(shade.blue, transform.kind - Kind::Blue, amount);
    }
}

// Depends on the enum keeping the kinds without a val in one run from Complement to InverseGamma.
bool hasValue(Kind kind)
{
    return kind < Kind::Complement || kind > Kind::InverseGamma;
}

// Hues count in angles, everything else in fractions.
bool isAngle(Kind kind)
{
    // HueModulate is left out because it is a factor, not an angle.
    return kind == Kind::Hue || kind == Kind::HueOffset;
}

bool isBrightness(const ColorTransform& transform)
{
    return transform.kind == Kind::LuminanceModulate || transform.kind == Kind::LuminanceOffset;
}

bool isAlpha(const ColorTransform& transform)
{
    // Needs the three alpha kinds side by side in the enum.
    return transform.kind >= Kind::Alpha && transform.kind <= Kind::AlphaModulate;
}

// Keeps the order of the list, which brightness and the alpha setters depend on.
QVector<ColorTransform> only(const QVector<ColorTransform>& transforms, bool (*wanted)(const ColorTransform&))
{
    QVector<ColorTransform> result;
    std::copy_if(transforms.begin(), transforms.end(), std::back_inserter(result), wanted);
    return result;
}

// Darkening scales the lightness down; lightening scales it and adds the rest, which moves it that
// far towards white. With 0.4, a lightness of 0.5 becomes 0.5 * 0.6 + 0.4 = 0.7; with -0.25 it
// becomes 0.375. Zero needs no transform.
QVector<ColorTransform> brightnessTransforms(double brightness)
{
    const int amount = fixedFraction(std::clamp(brightness, -1.0, 1.0));
    if (amount == 0)
        return {};
    if (amount < 0)
        return {{Kind::LuminanceModulate, whole + amount}};
    return {{Kind::LuminanceModulate, whole - amount}, {Kind::LuminanceOffset, amount}};
}

} // namespace

// Only the slot is stored; resolved looks up its colour in whatever theme it is given.
Color::Color(SchemeColor slot, bool)
    : m_type(Scheme)
    , m_code(slot)
{
}

Color Color::fromRgb(QRgb rgb, bool withAlpha)
{
    Color result;
    // m_rgb stays opaque and alpha goes into the transforms, where transparency and toRgb look for
    // it.
    result.m_rgb = rgb | 0xFF000000;
    if (withAlpha && qAlpha(rgb) < 255)
        result.setTransparency(1 - qAlpha(rgb) / 255.0);
    return result;
}

Color Color::fromQColor(const QColor& color, bool withAlpha)
{
    return fromRgb(color.rgba(), withAlpha);
}

Color Color::fromHsl(double hueDegrees, double saturation, double lightness)
{
    Color result;
    result.m_type = Hsl;
    // The hue stays in degrees here; toRgb divides it by 360.
    result.m_parts = {hueDegrees, saturation, lightness};
    return result;
}

// The parts are linear light, possibly out of range, so they are clamped and encoded for showing.
// This makes sense only for a FloatRgb colour.
std::array<double, 3> Color::getCrgb() const
{
    return {toShown(clamped(m_parts[0])), toShown(clamped(m_parts[1])), toShown(clamped(m_parts[2]))};
}

void Color::setScheme(int slot)
{
    if (slot == LeaveUnchanged)
        return;
    // Has to be copied before the assignment wipes the list. Transparency survives a change of
    // colour; brightness and other changes belonged to the old one and go.
    const QVector<ColorTransform> alpha = only(m_transforms, isAlpha);
    *this = Color(static_cast<SchemeColor>(slot));
    m_transforms = alpha;
}

void Color::setRgb(QRgb rgb)
{
    const QVector<ColorTransform> alpha = only(m_transforms, isAlpha);
    *this = fromRgb(rgb);
    // Overwrites the whole list, so an alpha within rgb has no effect and the former transparency
    // stays.
    m_transforms = alpha;
}

double Color::brightness() const
{
    // Recognises just the two forms that brightnessTransforms makes: a modulate of 0.75 alone
    // reads as -0.25, and 0.6 with an offset of 0.4 as 0.4. A pair that doesn't add up to whole,
    // such as 0.5 and 0.2, reads as 0.
    const QVector<ColorTransform> parts = only(m_transforms, isBrightness);
    if (parts.size() == 1 && parts[0].kind == Kind::LuminanceModulate && parts[0].value < whole)
        return static_cast<double>(parts[0].value) / whole - 1;
    if (parts.size() == 2 && parts[0].kind == Kind::LuminanceModulate && parts[1].kind == Kind::LuminanceOffset &&
        parts[0].value + parts[1].value == whole)
        return static_cast<double>(parts[1].value) / whole;
    return 0;
}

void Color::setBrightness(double brightness)
{
    // The place among the others matters, so the new ones stand where the old ones stood.
    const auto first = std::find_if(m_transforms.begin(), m_transforms.end(), isBrightness);
    // Still valid after the erase, since nothing before the first match is removed. Without a
    // match it is the end of the list.
    auto place = static_cast<int>(first - m_transforms.begin());
    m_transforms.erase(std::remove_if(m_transforms.begin(), m_transforms.end(), isBrightness), m_transforms.end());
    for (const ColorTransform& transform : brightnessTransforms(brightness))
        m_transforms.insert(place++, transform);
}

double Color::transparency() const
{
    // Starts opaque and runs the alpha transforms alone: alpha 0.5 followed by a modulate of 0.5
    // leaves 0.25, a transparency of 0.75.
    Shade shade;
    for (const ColorTransform& transform : m_transforms)
        if (isAlpha(transform))
            apply(shade, transform);
    return 1 - shade.alpha;
}

void Color::setTransparency(double transparency)
{
    // Compared in the file's own precision. Setting the value it already has leaves the list
    // alone, including offsets and modulates that would otherwise be merged into one alpha.
    if (fixedFraction(transparency) == fixedFraction(this->transparency()))
        return;
    m_transforms.erase(std::remove_if(m_transforms.begin(), m_transforms.end(), isAlpha), m_transforms.end());
    // An opaque colour gets no alpha transform.
    if (const int alpha = whole - fixedFraction(clamped(transparency)); alpha < whole)
        m_transforms.append({Kind::Alpha, alpha});
}

int Color::transform(ColorTransform::Kind kind, int absent) const
{
    // Runs to the end, so the last one of that kind decides; absent comes back when there is none.
    for (const ColorTransform& transform : m_transforms)
        if (transform.kind == kind)
            absent = transform.value;
    return absent;
}

void Color::setTransform(ColorTransform::Kind kind, int value)
{
    for (ColorTransform& transform : m_transforms) {
        if (transform.kind == kind) {
            // Changed in place, because moving it would alter the outcome of the transforms around
            // it.
            transform.value = value;
            return;
        }
    }
    m_transforms.append({kind, value});
}

Color Color::base() const
{
    Color result = *this;
    // Alpha goes too, so the base is opaque.
    result.m_transforms.clear();
    return result;
}

Color Color::withPlaceholder(const Color& color) const
{
    if (getScheme() != Placeholder)
        return *this;
    Color result = color;
    // The placeholder's transforms come after those of the colour put in, so they work on its
    // finished result.
    result.m_transforms += m_transforms;
    return result;
}

Color Color::resolved(const InterpretingDelegation* theme) const
{
    // Colours of the other types hold their own numbers, system colours included, and need no
    // theme.
    if (m_type != Scheme && m_type != Preset)
        return *this;
    static const SchemeColorInterpreter standard;
    const InterpretingDelegation& source = theme ? *theme : standard;
    Color result = m_type == Preset ? source.presetColor(m_code) : source.schemeColor(m_code);
    // Without this, toRgb would take m_rgb from a colour that is still only a reference.
    if (result.m_type == Scheme || result.m_type == Preset) // a delegate that breaks its promise
        result = Color();
    // The theme colour's own transforms run first, then the ones stated on this reference.
    result.m_transforms += m_transforms;
    return result;
}

QRgb Color::toRgb(const InterpretingDelegation* theme) const
{
    const Color color = resolved(theme);
    Shade shade;
    if (color.m_type == Hsl) {
        // setHsl wants the hue in turns, so 120 degrees becomes a third.
        shade.setHsl({color.m_parts[0] / 360, color.m_parts[1], color.m_parts[2]});
    } else if (color.m_type == FloatRgb) {
        const auto [red, green, blue] = color.getCrgb();
        shade = {red, green, blue, 1};
    } else {
        // Rgb and System colours both come here. m_rgb is opaque, so alpha is up to the
        // transforms.
        shade = Shade::fromRgb(color.m_rgb);
    }
    for (const ColorTransform& transform : color.m_transforms)
        apply(shade, transform);
    return shade.toRgb();
}

Color Color::presetRgb(int code)
{
    // A code outside the table gives a default Color.
    if (code < 0 || code >= static_cast<int>(std::size(presetNames)))
        return {};
    QString name = QString::fromLatin1(presetNames[code]);
    for (const auto& [brief, full] : {std::pair("dk", "dark"), std::pair("lt", "light"), std::pair("med", "medium")}) {
        const int length = static_cast<int>(std::strlen(brief));
        // QColor knows only the long names, so dkBlue becomes darkBlue. The test for a capital
        // keeps mediumBlue from being taken for a short form.
        if (name.startsWith(QLatin1String(brief)) && name[length].isUpper())
            name.replace(0, length, QLatin1String(full));
    }
    return fromQColor(QColor(name.toLower()));
}

bool Color::isElement(pugi::xml_node node)
{
    static const char* const names[] = {"a:srgbClr", "a:schemeClr", "a:sysClr", "a:prstClr", "a:hslClr", "a:scrgbClr"};
    return placeOf(names, node.name(), -1) >= 0;
}

pugi::xml_node Color::elementIn(pugi::xml_node parent)
{
    // The first colour child wins; without one the node is empty, and fromElement then returns a
    // default Color.
    return parent.find_child([](pugi::xml_node node) { return isElement(node); });
}

Color Color::readFrom(pugi::xml_node parent)
{
    return fromElement(elementIn(parent));
}

Color Color::fromElement(pugi::xml_node element)
{
    const std::string_view name = element.name();
    const char* value = element.attribute("val").value();
    Color result;
    if (name == "a:srgbClr") {
        // Text that isn't a hexadecimal number parses as 0 and gives black.
        result.m_rgb = 0xFF000000 | (QByteArray(value).toUInt(nullptr, 16) & 0xFFFFFF);
    } else if (name == "a:schemeClr") {
        result.m_type = Scheme;
        // An unknown slot name falls back to Text1.
        result.m_code = placeOf(slotNames, value, Text1);
    } else if (name == "a:sysClr") {
        result.m_type = System;
        for (int i = 0; i < static_cast<int>(std::size(systemColors)); ++i)
            if (std::string_view(systemColors[i].name) == value)
                result.m_code = i;
        // Stays false when lastClr is absent or unreadable, and the table's colour is used then.
        bool seen = false;
        const uint last = QByteArray(element.attribute("lastClr").value()).toUInt(&seen, 16);
        result.m_rgb = seen ? 0xFF000000 | last : systemColors[result.m_code].rgb;
    } else if (name == "a:prstClr") {
        result.m_type = Preset;
        result.m_code = placeOf(presetNames, value, placeOf(presetNames, "black", 0));
    } else if (name == "a:hslClr") {
        result = fromHsl(number(element.attribute("hue")) / degree, fraction(element.attribute("sat"), 0),
                         fraction(element.attribute("lum"), 0));
    } else if (name == "a:scrgbClr") {
        result.m_type = FloatRgb;
        // Kept linear as stated; getCrgb does the conversion when the colour is shown.
        result.m_parts = {fraction(element.attribute("r"), 0), fraction(element.attribute("g"), 0),
                          fraction(element.attribute("b"), 0)};
    }
    // Document order becomes list order, and so the order of application. Children with unknown
    // names are skipped.
    for (const pugi::xml_node child : element.children()) {
        for (const TransformName& known : transformNames) {
            if (std::string_view(known.name) != child.name())
                continue;
            const pugi::xml_attribute amount = child.attribute("val");
            // Hues stay in the file's angle units, to match turn in apply; other amounts are
            // brought to parts of whole.
            const int number = isAngle(known.kind) ? amount.as_int() : fixedFraction(fraction(amount, 0));
            result.m_transforms.append({known.kind, hasValue(known.kind) ? number : 0});
        }
    }
    return result;
}

void Color::appendTo(pugi::xml_node parent) const
{
    // Indexed by m_type, so the order must match the enum of types.
    static const char* const names[] = {"a:srgbClr", "a:scrgbClr", "a:hslClr", "a:schemeClr",
                                        "a:sysClr",  "a:srgbClr",  "a:prstClr"};
    // Padding keeps leading zeros: pure blue is written as 0000FF, not FF.
    const QByteArray hex = QByteArray::number(m_rgb & 0xFFFFFF, 16).toUpper().rightJustified(6, '0');
    pugi::xml_node element = parent.append_child(names[m_type]);
    switch (m_type) {
    case Rgb:
        element.append_attribute("val") = hex.constData();
        break;
    case FloatRgb:
        element.append_attribute("r") = fixedFraction(m_parts[0]);
        element.append_attribute("g") = fixedFraction(m_parts[1]);
        element.append_attribute("b") = fixedFraction(m_parts[2]);
        break;
    case Hsl:
        // Rounded, as a plain cast would cut a hue that fell just short of a whole unit.
        element.append_attribute("hue") = static_cast<int>(std::lround(m_parts[0] * degree));
        element.append_attribute("sat") = fixedFraction(m_parts[1]);
        element.append_attribute("lum") = fixedFraction(m_parts[2]);
        break;
    case Scheme:
        // Clamped so that a slot out of range can't index past the table.
        element.append_attribute("val") = slotNames[std::clamp<int>(m_code, Dark1, Placeholder)];
        break;
    case System:
        element.append_attribute("val") = systemColors[m_code].name;
        element.append_attribute("lastClr") = hex.constData();
        break;
    case Preset:
        element.append_attribute("val") = presetNames[m_code];
        break;
    }
    // Written in list order, so reading the element again gives the same sequence. Kinds without a
    // value become bare elements.
    for (const ColorTransform& transform : m_transforms) {
        for (const TransformName& known : transformNames) {
            if (known.kind != transform.kind)
                continue;
            pugi::xml_node child = element.append_child(known.name);
            if (hasValue(known.kind))
                child.append_attribute("val") = transform.value;
        }
    }
}

// Indexes 1 to 12 are the slots Dark1 to FollowedLink plus one. The text and background slots
// follow with each pair swapped: Text1 is 13 and Background1 14. 0 means no index.
int themeIndexOfSlot(int slot)
{
    switch (slot) {
    case Color::Background1:
        return 14;
    case Color::Text1:
        return 13;
    case Color::Background2:
        return 16;
    case Color::Text2:
        return 15;
    default:
        return slot >= Color::Dark1 && slot <= Color::FollowedLink ? slot + 1 : 0;
    }
}

// Searches themeIndexOfSlot backwards, so the two can't disagree. An index that belongs to no slot
// gives -1, and 0 is ruled out because there it means none.
int slotOfThemeIndex(int index)
{
    for (int slot = Color::Dark1; slot <= Color::Text2; ++slot)
        if (index > 0 && themeIndexOfSlot(slot) == index)
            return slot;
    return -1;
}

// Uses the same transforms as setBrightness, so both lighten and darken alike. The alpha of rgb
// passes through unchanged.
QRgb withBrightness(QRgb rgb, double brightness)
{
    Shade shade = Shade::fromRgb(rgb);
    for (const ColorTransform& transform : brightnessTransforms(brightness))
        apply(shade, transform);
    return shade.toRgb();
}

} // namespace drawing
