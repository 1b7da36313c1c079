/*
 * Writes the theme colours of a shape's or its text's fill, line, shadow and glow into the shape's
 * tags as text, and reads them back as checked values. recordSchemeColors does the writing. The
 * reading functions build the same keys, so both sides have to agree on suffixes, stop numbers and
 * type numbers. For fills and lines the type tag is written last and marks the record as complete:
 * while it is empty the colours are recorded afresh, and once it is there no more than a missing
 * brightness is added.
 */
#include "zenpando/theme/colour/changer/color_records.h"

#include "zenpando/theme/colour/color_values.h"

#include "host/document/fillformat.h"

using BEAUTIFYDOCUMENT::GradientKeys;
using drawing::Color;
using drawing::Fill;
using drawing::FillType;

namespace theme_color
{

namespace
{

const QString brightnessSuffix = QStringLiteral("_BRIGHTNESS");
const QString positionSuffix = QStringLiteral("_POS");
const QString transparencySuffix = QStringLiteral("_TRANS");

// Where a gradient that isn't linear starts: the four corners and the middle.
constexpr int noDirection = -2;
// Used both ways: recordGradient looks up the number of a focus rectangle,
// restoreGradientDescription the rectangle of a number. The numbers are stored in tags, so
// changing one here changes what existing records mean.
const QMap<int, drawing::RelativeRectangle> focusOfDirection = {
    {1, {0, 0, 1, 1}}, {2, {1, 0, 0, 1}}, {3, {0.5, 0.5, 0.5, 0.5}}, {4, {0, 1, 1, 0}}, {5, {1, 1, 0, 0}}};

QString stopKey(const QString& key, int number)
{
    return key + u'_' + QString::number(number);
}

std::optional<double> numberIn(const Tags& tags, const QString& key)
{
    bool isNumber = false;
    const double value = tags.value(key).toDouble(&isNumber);
    return isNumber && std::isfinite(value) ? std::optional(value) : std::nullopt;
}

bool recordColorSchemeIndex(Tags& tags, const Color& color, const QString& key)
{
    const int index = themeIndexOf(color);
    // The index goes in last, and not unless the brightness was accepted, so a failed write leaves
    // no new index without its brightness.
    return index != NoThemeColor && succeeded(tags.add(key + brightnessSuffix, QString::number(color.brightness()))) &&
           succeeded(tags.add(key, QString::number(index)));
}

Color onLight(const Color& color, bool isOnDark)
{
    const int index = themeIndexOf(color);
    // White on a dark ground is text 1 and gets recorded as background 1. recordedFill in
    // KSlideThemeColorChanger makes the same exchange when it reads for a dark ground; change one
    // and the other has to follow.
    const bool isCrossed = isOnDark && (index == Text1 || index == Background1);
    return isCrossed ? withThemeIndex(color, index == Text1 ? Background1 : Text1, color.brightness()) : color;
}

// Diagrams come with records that tell no brightness: theirs is the one that they show.
void completeRecord(Tags& tags, const Color& color, const QString& key)
{
    if (!tags.value(key).isEmpty() && tags.value(key + brightnessSuffix).isEmpty())
        tags.add(key + brightnessSuffix, QString::number(color.brightness()));
}

bool recordGradient(Tags& tags, const Fill& fill, const QString& key, const GradientKeys& keys)
{
    int number = 0;
    for (const drawing::GradientStop& stop : sortedStops(fill)) {
        // Stops count from 1 in order of position, without gaps, since recordedStops ends at the
        // first empty key. One stop without a theme colour gives up the whole gradient: tags of
        // the stops before it stay, but the caller then writes no type.
        const QString ofStop = stopKey(key, ++number);
        if (!recordColorSchemeIndex(tags, stop.color, ofStop))
            return false;
        tags.add(ofStop + positionSuffix, QString::number(stop.position));
        tags.add(ofStop + transparencySuffix, QString::number(stop.color.transparency()));
    }
    const bool isLinear = fill.shadeType() == drawing::ShadeType::Linear;
    tags.add(keys.style, QString::number(int(fill.shadeType())));
    tags.add(keys.angle, QString::number(fill.linearAngle().degrees()));
    tags.add(keys.direction,
             QString::number(isLinear ? noDirection : focusOfDirection.key(fill.focusRectangle(), noDirection)));
    return true;
}

void recordFillSchemeColors(const ElementLook& look, bool isOnDark)
{
    Tags& tags = look.shape().tags();
    const auto& keys = look.keys();
    const Fill fill = look.fill();
    if (!tags.value(keys.fillType).isEmpty()) {
        completeRecord(tags, fill.color(), keys.fillFore);
        completeRecord(tags, fill.backgroundColor(), keys.fillBack);
        return;
    }
    bool isRecorded = false;
    if (fill.kind() == FillType::Solid || fill.kind() == FillType::Pattern)
        isRecorded = recordColorSchemeIndex(tags, onLight(fill.color(), isOnDark), keys.fillFore);
    if (fill.kind() == FillType::Pattern)
        isRecorded = recordColorSchemeIndex(tags, onLight(fill.backgroundColor(), isOnDark), keys.fillBack);
    // Gradient stops are recorded as they are, without the exchange for dark grounds.
    if (fill.kind() == FillType::Gradient)
        isRecorded = recordGradient(tags, fill, keys.fillFore, keys.fillGradient);
    if (isRecorded)
        tags.add(keys.fillType, QString::number(int(automationTypeOf(fill))));
}

void recordLineSchemeColors(const ElementLook& look)
{
    Tags& tags = look.shape().tags();
    const auto& keys = look.keys();
    const Fill fill = look.lineFill();
    if (!tags.value(keys.lineType).isEmpty())
        return completeRecord(tags, fill.color(), keys.lineFore);
    if ((fill.kind() == FillType::Solid && recordColorSchemeIndex(tags, fill.color(), keys.lineFore)) ||
        (fill.kind() == FillType::Gradient && recordGradient(tags, fill, keys.lineFore, keys.lineGradient)))
        tags.add(keys.lineType, QString::number(fill.type()));
}

void recordEffectSchemeColor(Tags& tags, const Color& color, const QString& key)
{
    if (tags.value(key).isEmpty())
        recordColorSchemeIndex(tags, color, key);
    else
        completeRecord(tags, color, key);
}

} // namespace

void recordSchemeColors(const ElementLook& look, bool isOnDark)
{
    recordFillSchemeColors(look, isOnDark);
    recordLineSchemeColors(look);
    // The shadow may belong to a group around the shape, yet its record goes into the shape's own
    // tags.
    if (const std::optional<Color> shadow = getElementShadow(look))
        recordEffectSchemeColor(look.shape().tags(), *shadow, look.keys().shadow);
    if (const drawing::Effects effects = look.effects(); effects.glow)
        recordEffectSchemeColor(look.shape().tags(), effects.glow->color, look.keys().glow);
}

// Fills are numbered as on the automation side, lines as on the drawing side.
std::optional<FillType> recordedKind(const ElementLook& look, Element element)
{
    const bool isLine = element == Element::Line;
    const int type = look.shape().tags().value(isLine ? look.keys().lineType : look.keys().fillType).toInt();
    for (const FillType kind : {FillType::Solid, FillType::Pattern, FillType::Gradient})
        if (isLine ? kind != FillType::Pattern && type == int(kind) : type == int(automationTypeOf(Fill(kind))))
            return kind;
    return {};
}

std::optional<ColorRecord> recordedColor(Shape& shape, const QString& key)
{
    const Tags& tags = shape.tags();
    // A missing or unreadable index becomes 0 here, which isThemeIndex has to turn away.
    const int index = tags.value(key).toInt();
    if (!isThemeIndex(index))
        return {};
    const auto fraction = [&](const QString& suffix, double least) {
        // A recorded brightness of -1.5 comes back as -1, a position of 1.2 as 1, and what is
        // missing or no number as 0.
        return std::clamp(numberIn(tags, key + suffix).value_or(0), least, 1.0);
    };
    return ColorRecord{index, float(fraction(brightnessSuffix, -1)), fraction(positionSuffix, 0),
                       fraction(transparencySuffix, 0)};
}

std::vector<ColorRecord> recordedStops(Shape& shape, const QString& key)
{
    std::vector<ColorRecord> stops;
    // A stop whose tag is filled but damaged is left out and the count goes on, so indices of 5,
    // "x" and 6 give two stops, not three.
    for (int number = 1; !shape.tags().value(stopKey(key, number)).isEmpty(); ++number)
        if (const std::optional<ColorRecord> stop = recordedColor(shape, stopKey(key, number)))
            stops.push_back(*stop);
    return stops;
}

void restoreGradientDescription(Shape& shape, const GradientKeys& keys, Fill& gradient)
{
    using drawing::ShadeType;
    const Tags& tags = shape.tags();
    const auto style = ShadeType(std::clamp(tags.value(keys.style).toInt(), 0, int(ShadeType::Shape)));
    // Compared before setShadeType changes it. A gradient that already had the style keeps its
    // focus rectangle if the recorded direction is missing or not in the table, as noDirection is;
    // one that gets the style now starts from the middle instead.
    const bool hadStyle = gradient.shadeType() == style;
    gradient.setShadeType(style);
    if (style != ShadeType::Linear) {
        constexpr int fromTheMiddle = 3;
        const auto other = hadStyle ? gradient.focusRectangle() : focusOfDirection[fromTheMiddle];
        return gradient.setFocusRectangle(focusOfDirection.value(tags.value(keys.direction).toInt(), other));
    }
    const std::optional<double> angle = numberIn(tags, keys.angle);
    // Compared as text, in the form that recordGradient wrote. QString::number keeps six
    // significant digits, so 33.3333333 is recorded as 33.3333, and comparing numbers would take
    // that for a change.
    if (angle && tags.value(keys.angle) != QString::number(gradient.linearAngle().degrees())) {
        gradient.setLinearAngle(drawing::PositiveFixedAngle::fromDegrees(std::fmod(*angle, 360)));
        gradient.setAngleScaled(false);
    }
}

std::optional<Color> getElementShadow(const ElementLook& look)
{
    drawing::Effects effects = look.effects();
    // The pointer leads into the local effects, so the colour has to leave as a copy.
    if (const Color* own = shadowColorIn(effects))
        return *own;
    // Texts don't take over a group's shadow. A shape climbs from group to group until one has its
    // own, and gets none if the outermost has none either.
    Shape* group = look.level() == Level::Shape ? look.shape().parentGroup() : nullptr;
    return group ? getElementShadow(ElementLook(*group, Level::Shape)) : std::nullopt;
}

} // namespace theme_color
