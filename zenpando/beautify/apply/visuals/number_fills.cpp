/*
 * Colours a shape by a value between 0 and 100 and lets its style or colours be changed later.
 * Colours come from tags, which are looked up in a given list or else in the page's theme. A
 * partly filled shape gets a gradient of four stops, two per colour, and the later operations rely
 * on that order to tell the main colour from the second. Tags written here record the style and
 * the colour in use for the next call.
 */
#include "zenpando/beautify/apply/visuals/number_fills.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/scheme.h"
#include "host/drawing/theme.h"

#include <algorithm>

using drawing::Color;
using drawing::Fill;
using drawing::FillType;
using drawing::GradientStop;

namespace
{

constexpr int stopsOfMainColor = 2; // and as many of the second one

// Tags number colours as themes do; a list of colours holds the accents.
int placeInList(const QString& colorTag)
{
    constexpr int firstAccent = 5;
    // Tag 5 is place 0 and tag 7 is place 2. Missing tags and those below 5 give a negative place,
    // for which value() on a list returns its default, and so no valid colour.
    return std::max(colorTag.toInt(), 0) - firstAccent;
}

std::optional<Color> resolveTagColor(Shape& shape, const QString& key, const ColorLists& colorLists)
{
    constexpr double backgroundShade = -0.05; // else the empty part couldn't be seen
    const QString tag = shape.tags().value(key);
    if (tag.isEmpty())
        return std::nullopt;
    const QString schemeId = shape.tags().value(TagKey::diagramSchemeColorId);
    // The list counts only when the shape's scheme id is at least 1 and the entry is a readable
    // colour; otherwise the theme decides.
    if (const QColor listed(colorLists.value(schemeId).value(placeInList(tag)));
        schemeId.toInt() >= 1 && listed.isValid())
        return Color::fromQColor(listed);

    Color color(Color::SchemeColor(std::max(drawing::slotOfThemeIndex(tag.toInt()), 0)));
    if (color.getScheme() == Color::Background1)
        color.setBrightness(backgroundShade);
    // Resolved to plain RGB with the page's theme, so the result no longer depends on a scheme
    // slot.
    return Color::fromRgb(color.toRgb(shape.page().themeAgent().interpreter()));
}

// By the side at which the main colour starts.
drawing::PositiveFixedAngle gradientAngle(Shape& shape)
{
    enum Side { Top = 1, Right = 4, Bottom = 6 };
    static const QMap<int, double> degrees = {{Top, 90}, {Right, 180}, {Bottom, 270}};
    const int side = shape.tags().value(TagKey::numVisualGradientDirection).toInt();
    // A side that isn't listed gives 0 degrees, at which the main colour starts on the left.
    return drawing::PositiveFixedAngle::fromDegrees(degrees.value(side));
}

QVector<GradientStop> sortedStops(const Fill& fill)
{
    QVector<GradientStop> stops = fill.stops();
    // The sort has to be stable: the two middle stops share one position, and swapping them would
    // mix up the main and the second colour.
    std::ranges::stable_sort(stops, {}, &GradientStop::position);
    return stops;
}

// A filled icon has no outline. An outlined one has it in the main colour, and shows nothing where it is empty.
HRESULT setFillInStyle(Shape& shape, Fill fill, bool isEmpty, const Color& main, IconFillStyle style)
{
    const bool isOutlined = style == IconFillStyle::Outlined;
    // With any other style the fill is set as given, and the line stays untouched.
    if (!isOutlined && style != IconFillStyle::Filled)
        return shape.setFill(fill);

    if (fill.kind() == FillType::Gradient) {
        QVector<GradientStop> stops = sortedStops(fill);
        // The first two stops hold the main colour and are skipped; what follows is the empty
        // part, clear when outlined and opaque when filled.
        for (int i = stopsOfMainColor; i < stops.size(); ++i)
            stops[i].color.setTransparency(isOutlined ? 1 : 0);
        fill.setStops(stops);
    } else {
        fill.setTransparency(isOutlined && isEmpty ? 1 : 0);
    }
    drawing::Outline line = shape.line();
    line.setFill(isOutlined ? Fill::solid(main) : Fill());
    const HRESULT code = shape.setFill(fill);
    return failed(code) ? code : shape.setLine(line);
}

} // namespace

HRESULT applyNumVisualFill(Shape& shape, float percent, const ColorLists& colorLists)
{
    const std::optional<Color> main = resolveTagColor(shape, TagKey::numVisualMainColor, colorLists);
    const std::optional<Color> second = resolveTagColor(shape, TagKey::numVisualSecondColor, colorLists);
    // Both colours are needed even for a full or empty shape, so nothing is changed when one is
    // missing.
    if (!main || !second)
        return S_FALSE;
    Tags& tags = shape.tags();
    const auto style = IconFillStyle(tags.value(TagKey::iconFillStyle).toInt());
    const bool isEmpty = qFuzzyIsNull(percent);
    if (!isEmpty && !qFuzzyCompare(percent, 100.F)) {
        const double edge = percent / 100.0;
        // At 30 percent the main colour has stops at 0 and 0.3, the second one at 0.3 and 1. Two
        // stops at the same position make a sharp edge instead of a blend.
        const Fill fill =
            Fill::gradient({{*main, 0}, {*main, edge}, {*second, edge}, {*second, 1}}, gradientAngle(shape));
        return setFillInStyle(shape, fill, false, *main, style);
    }
    Fill fill = Fill::solid(isEmpty ? *second : *main);
    // A solid fill passes its transparency on to the new one. This holds only for shapes without
    // an icon style, as setFillInStyle sets its own for the two known styles.
    if (shape.fill().kind() == FillType::Solid)
        fill.setTransparency(shape.fill().transparency());
    if (const HRESULT code = setFillInStyle(shape, fill, isEmpty, *main, style); failed(code))
        return code;
    // Records which of the two colours is showing. applyIconFillStyle compares this tag with the
    // main colour's to learn whether a solid icon is empty.
    return tags.add(TagKey::fillSchemeColor,
                    tags.value(isEmpty ? TagKey::numVisualSecondColor : TagKey::numVisualMainColor));
}

HRESULT applyNumVisualTransparency(Shape& shape, float percent)
{
    Fill fill = shape.fill();
    if (fill.kind() != FillType::Solid && fill.kind() != FillType::Gradient && fill.kind() != FillType::Picture)
        return S_FALSE;
    // 30 percent becomes a transparency of 0.7.
    fill.setTransparency(1 - percent / 100.0);
    return shape.setFill(fill);
}

HRESULT applyIconFillStyle(Shape& icon, IconFillStyle style, const ColorLists& colorLists)
{
    KBeautifyShapeUnit unit(&icon);
    if (!unit.isUnitTypeX() || unit.tagValue(TagKey::iconStyle).toInt() != 1)
        return S_FALSE;
    const Fill fill = icon.fill();
    std::optional<Color> main;
    // Four stops are the mark of a partly filled icon, and the first of them is the main colour.
    // For a solid fill the colour showing may be the second one, so the main colour is resolved
    // from the tags instead.
    if (fill.kind() == FillType::Gradient && fill.stops().size() == 2 * stopsOfMainColor)
        main = sortedStops(fill).front().color;
    else if (fill.kind() == FillType::Solid && valueChanges(unit, NumChange::Fill))
        main = resolveTagColor(icon, TagKey::numVisualMainColor, colorLists);
    if (!main)
        return S_FALSE;
    const bool isEmpty = unit.tagValue(TagKey::fillSchemeColor) != unit.tagValue(TagKey::numVisualMainColor);
    const HRESULT code = setFillInStyle(icon, fill, isEmpty, *main, style);
    // Kept in a tag because applyNumVisualFill reads it there when the value changes next.
    return failed(code) ? code : unit.setTag(TagKey::iconFillStyle, QString::number(int(style)));
}

HRESULT recolorNumVisual(Shape& shape, const QStringList& colors)
{
    const KBeautifyShapeUnit unit(&shape);
    const QColor main(colors.value(placeInList(unit.tagValue(TagKey::numVisualMainColor))));
    const QColor second(colors.value(placeInList(unit.tagValue(TagKey::numVisualSecondColor))));
    Fill fill = shape.fill();
    if (!valueChanges(unit, NumChange::Fill) || fill.kind() != FillType::Gradient ||
        (!main.isValid() && !second.isValid()))
        return S_FALSE;
    QVector<GradientStop> stops = sortedStops(fill);
    for (int i = 0; i < stops.size(); ++i) {
        const QColor& color = i < stopsOfMainColor ? main : second;
        // If just one of the two colours is valid, the stops of the other keep theirs.
        if (!color.isValid())
            continue;
        // Read before the new colour is set and put back after it, so a lighter or darker shade
        // stays one.
        const double brightness = stops[i].color.brightness();
        stops[i].color.setRgb(color.rgb());
        stops[i].color.setBrightness(brightness);
    }
    fill.setStops(stops);
    const HRESULT code = shape.setFill(fill);
    return failed(code) ? code : S_OK;
}
