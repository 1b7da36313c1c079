/*
 * Reads and changes the colours of single shapes as places of the theme. The tag readers tell the
 * recorded role, while shapeHasFill, shapeHasLine and shapeUsesAccentColor tell the present look;
 * the recolouring functions choose by one or the other which parts to change. Setters that take an
 * index keep the brightness of a fill or line, those that take a Color bring their own. Functions
 * that change several parts stop at the first failure and return its code, leaving the earlier
 * parts changed.
 */
#include "zenpando/effects/stripe/stripe_colors.h"

#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/scheme_color_keys.h"
#include "zenpando/effects/stripe/stripeenumlayout.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"

#include <QHash>

#include <functional>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;

namespace
{

constexpr double halfLight = 0.5;

int schemeIndexFromTag(Shape* shape, const QString& key)
{
    // A negative slot, also that of a null shape, becomes noSchemeColor, so the result can go
    // straight into a setter, which then does nothing.
    const int slot = shape ? drawing::slotOfThemeIndex(shape->tags().value(key).toInt()) : -1;
    return slot < 0 ? noSchemeColor : slot;
}

Color withScheme(const Color& replaced, int schemeIndex, Brightness rule)
{
    // The brightness is read before the scheme changes and written back after it. With HalfIfNone
    // a brightness of 0 becomes 0.5, while -0.25 stays -0.25. The copy keeps the transparency.
    const double brightness = replaced.brightness();
    Color color = replaced;
    color.setScheme(schemeIndex);
    color.setBrightness(qFuzzyIsNull(brightness) && rule == Brightness::HalfIfNone ? halfLight : brightness);
    return color;
}

// The colour with the transparency of the one that it replaces.
Color instead(const Color& replaced, Color color)
{
    color.setTransparency(replaced.transparency());
    return color;
}

bool isLeftAlone(Shape* shape, int schemeIndex)
{
    // Whatever is not below noSchemeColor counts as no record, not just the value itself.
    return !shape || schemeIndex >= noSchemeColor;
}

HRESULT bothParts(HRESULT fill, const std::function<HRESULT()>& line)
{
    // The line comes as a function so that it is not touched once the fill has failed.
    return failed(fill) ? fill : line();
}

} // namespace

int fillSchemeIndex(Shape* shape)
{
    return schemeIndexFromTag(shape, shapeColorKeys.fillFore);
}

int lineSchemeIndex(Shape* shape)
{
    return schemeIndexFromTag(shape, shapeColorKeys.lineFore);
}

int textSchemeIndex(Shape* shape)
{
    return schemeIndexFromTag(shape, textColorKeys.fillFore);
}

bool shapeHasFill(Shape* shape)
{
    return shape && shape->fillFormat().visible() == TriTrue;
}

bool shapeHasLine(Shape* shape)
{
    return shape && shape->lineFormat().visible() == TriTrue;
}

bool shapeUsesAccentColor(Shape* shape)
{
    // A shape without a text frame gives false even if its fill is an accent. Hidden fills and
    // lines don't count either.
    if (!shape || shape->hasTextFrame() != TriTrue)
        return false;
    return isAccent(shape->textFrame().textRange().font().color().getScheme()) ||
           (shapeHasFill(shape) && isAccent(shape->fillFormat().foreColor().getScheme())) ||
           (shapeHasLine(shape) && isAccent(shape->lineFormat().foreColor().getScheme()));
}

Color lighterVariant(int schemeIndex)
{
    // The picker shows light colours before dark ones.
    static const QHash<int, int> columns{{Color::Dark1, 1},       {Color::Text1, 1},      {Color::Light1, 0},
                                         {Color::Dark2, 3},       {Color::Text2, 3},      {Color::Light2, 2},
                                         {Color::Background1, 0}, {Color::Background2, 2}};
    // An index that is not in the table, such as an accent, serves as its own column.
    return themeColorAt(1, columns.value(schemeIndex, schemeIndex));
}

HRESULT setTextColor(Shape* shape, const Color& color)
{
    const TextRange text = getShapeTextRange(shape);
    if (text.isNull() || color.getScheme() == noSchemeColor)
        return S_OK;
    Font font = text.font();
    // Words that the user has coloured stay so.
    return font.fill().kind() == drawing::FillType::Mixed ? S_OK : font.setColor(instead(font.color(), color));
}

HRESULT setTextSchemeColor(Shape* shape, int schemeIndex, double brightness)
{
    if (isLeftAlone(shape, schemeIndex))
        return S_OK;
    // The brightness comes from the caller; setTextColor adds the transparency of the present
    // text.
    Color color{Color::SchemeColor(schemeIndex)};
    color.setBrightness(brightness);
    return setTextColor(shape, color);
}

HRESULT setTextSchemeColor(Shape* shape, int schemeIndex)
{
    // Unlike fills and lines, text loses its brightness here and goes to 0. Whoever wants to keep
    // it passes it along, as restoreShapeTagColors does.
    return setTextSchemeColor(shape, schemeIndex, 0);
}

HRESULT setFillSchemeColor(Shape* shape, int schemeIndex, Brightness brightness)
{
    if (isLeftAlone(shape, schemeIndex))
        return S_OK;
    FillFormat fill = shape->fillFormat();
    return fill.setForeColor(withScheme(fill.foreColor(), schemeIndex, brightness));
}

HRESULT setLineSchemeColor(Shape* shape, int schemeIndex, Brightness brightness)
{
    if (isLeftAlone(shape, schemeIndex))
        return S_OK;
    LineFormat line = shape->lineFormat();
    return line.setForeColor(withScheme(line.foreColor(), schemeIndex, brightness));
}

HRESULT setFillColor(Shape* shape, const Color& color)
{
    // Only solid fills are recoloured; gradients and pictures stay. setFillSchemeColor makes no
    // such distinction.
    if (!shape || color.getScheme() == noSchemeColor || shape->fillFormat().type() != FillFormatType::Solid)
        return S_OK;
    return shape->fillFormat().setForeColor(instead(shape->fillFormat().foreColor(), color));
}

HRESULT setLineColor(Shape* shape, const Color& color)
{
    if (!shape || color.getScheme() == noSchemeColor)
        return S_OK;
    return shape->lineFormat().setForeColor(instead(shape->lineFormat().foreColor(), color));
}

HRESULT removeTone(Shape* shape)
{
    const auto plain = [](Color color) {
        color.setBrightness(0);
        return color;
    };
    // Only a brightness of 0.5 counts as toned, so a part at 0.8 or -0.25 is left as it is.
    const auto isToned = [](const Color& color) { return qFuzzyCompare(color.brightness(), halfLight); };
    if (shapeHasFill(shape) && isToned(shape->fillFormat().foreColor()))
        if (const HRESULT code = setFillColor(shape, plain(shape->fillFormat().foreColor())); failed(code))
            return code;
    if (shapeHasLine(shape) && isToned(shape->lineFormat().foreColor()))
        return setLineColor(shape, plain(shape->lineFormat().foreColor()));
    return S_OK;
}

HRESULT restoreShapeTagColors(Shape* shape)
{
    if (!shape)
        return S_OK;
    // Only the theme places go back to the record; text, fill and line keep their present
    // brightness. A part without a record is skipped.
    const TextRange text = getShapeTextRange(shape);
    HRESULT code =
        text.isNull() ? S_OK : setTextSchemeColor(shape, textSchemeIndex(shape), text.font().color().brightness());
    if (succeeded(code))
        code = setFillSchemeColor(shape, fillSchemeIndex(shape));
    return failed(code) ? code : setLineSchemeColor(shape, lineSchemeIndex(shape));
}

HRESULT recolorAccentTaggedParts(Shape* shape, int schemeIndex)
{
    // Goes by the record, whether or not the part can be seen; recolorVisibleParts does the
    // reverse.
    return bothParts(isAccent(fillSchemeIndex(shape)) ? setFillSchemeColor(shape, schemeIndex) : S_OK,
                     [&] { return isAccent(lineSchemeIndex(shape)) ? setLineSchemeColor(shape, schemeIndex) : S_OK; });
}

HRESULT recolorVisibleParts(Shape* shape, int schemeIndex)
{
    return bothParts(shapeHasFill(shape) ? setFillSchemeColor(shape, schemeIndex) : S_OK,
                     [&] { return shapeHasLine(shape) ? setLineSchemeColor(shape, schemeIndex) : S_OK; });
}

HRESULT applyAccentToPair(const TextBackgroundPair& pair, int schemeIndex)
{
    // Returns early so that the text keeps its own colour: in the accent as well, it would vanish
    // on its own fill. The same holds for a filled background.
    if (shapeHasFill(pair.text))
        return setFillSchemeColor(pair.text, schemeIndex);
    if (shapeHasFill(pair.background))
        return setFillSchemeColor(pair.background, schemeIndex);
    // Nothing is filled here. The background's line is preferred, and the text's own line serves
    // only when there is no background.
    Shape* outlined = pair.background ? pair.background : pair.text;
    if (shapeHasLine(outlined))
        if (const HRESULT code = setLineSchemeColor(outlined, schemeIndex); failed(code))
            return code;
    return setTextSchemeColor(pair.text, schemeIndex);
}
