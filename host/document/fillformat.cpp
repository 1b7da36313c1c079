/*
 * Carries automation calls for fills and lines over to a shape's drawing and back. Nothing is
 * cached: getters read through value(), and a setter typically changes a copy of it and hands that
 * whole to setValue(), so the other properties survive. Without a usable shape, value() gives a
 * default and setValue() E_FAIL. Several setters return S_OK before writing when the shape already
 * shows the wanted value. Stretch insets go through PictureFormat instead, being a picture's crop
 * seen from the other side.
 */
#include "host/document/fillformat.h"

#include "host/document/pictureformat.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"

#include <cmath>

using drawing::Color;
using drawing::Fill;
using drawing::FillType;
using drawing::Outline;

namespace
{

constexpr double emuPerPoint = 12700;

// Both ends count as valid; NaN fails the comparisons and is turned away.
bool isFraction(float value)
{
    return value >= 0 && value <= 1;
}

// Resolves scheme colours with the theme of the shape's page, so callers must test isNull() first.
int seenRgb(const Shape& shape, const Color& color)
{
    return drawing::automationRgb(color.toRgb(shape.page().themeAgent().interpreter()));
}

Color withRgb(Color color, int value)
{
    color.setRgb(drawing::rgbOfAutomation(value));
    return color;
}

// A gradient is represented by its first stop. The result is a reference, so it has to be copied
// while the fill still lives, as foreColor() does within its return statement.
const Color& foreColorOf(const Fill& fill)
{
    return fill.kind() == FillType::Gradient && !fill.stops().isEmpty() ? fill.stops().first().color : fill.color();
}

} // namespace

FillFormatType automationTypeOf(const Fill& fill)
{
    switch (fill.kind()) {
    case FillType::None:
        return FillFormatType::None;
    case FillType::Inherited:
        return FillFormatType::Background;
    case FillType::Solid:
        return FillFormatType::Solid;
    case FillType::Pattern:
        return FillFormatType::Pattern;
    case FillType::Picture:
        // The model has one kind for both; only stretching tells a picture from a texture.
        return fill.isStretched() ? FillFormatType::Picture : FillFormatType::Texture;
    case FillType::Gradient:
        return FillFormatType::Gradient;
    case FillType::Mixed:
        break;
    }
    return FillFormatType::Mixed;
}

int automationTypeOf(const Color& color)
{
    enum : int { Rgb = 1, Scheme = 2 };
    return color.isScheme() ? Scheme : Rgb;
}

// --- fill ---

bool FillFormat::isNull() const
{
    return !m_shape || m_shape->isFree();
}

Fill FillFormat::value() const
{
    return isNull() ? Fill() : m_shape->drawing().fill();
}

HRESULT FillFormat::setValue(const Fill& fill)
{
    return isNull() ? E_FAIL : m_shape->drawing().setFill(fill);
}

FillFormatType FillFormat::type() const
{
    // The test keeps a missing shape from being reported with the type of the default fill that
    // value() gives.
    return isNull() ? FillFormatType::Mixed : automationTypeOf(value());
}

int FillFormat::textureType() const
{
    return type() == FillFormatType::Texture ? UserTexture : NoTexture;
}

int FillFormat::visible() const
{
    return triState(bool(value()));
}

HRESULT FillFormat::setVisible(bool visible)
{
    if (isNull())
        return E_FAIL;
    // Without this, showing a gradient or picture that is visible already would replace it with
    // plain Accent1.
    if (triState(visible) == this->visible())
        return S_OK;
    // Hiding writes an empty fill, so showing it again starts from Accent1 and not from the former
    // fill.
    return setValue(visible ? Fill::solid(Color(Color::Accent1)) : Fill());
}

Color FillFormat::foreColor() const
{
    return foreColorOf(value());
}

HRESULT FillFormat::setForeColor(const Color& color)
{
    // Nothing is to be written, but a missing shape is still reported.
    if (color.getScheme() == Color::LeaveUnchanged)
        return isNull() ? E_FAIL : S_OK;
    Fill fill = value();
    // A pattern keeps its kind and only gets a new foreground; gradients, pictures and the rest
    // turn solid.
    if (fill.kind() != FillType::Pattern)
        fill.setType(FillType::Solid);
    fill.setColor(color);
    return setValue(fill);
}

Color FillFormat::backColor() const
{
    return value().backgroundColor();
}

HRESULT FillFormat::setBackColor(const Color& color)
{
    if (color.getScheme() == Color::LeaveUnchanged)
        return isNull() ? E_FAIL : S_OK;
    Fill fill = value();
    fill.setBackgroundColor(color);
    return setValue(fill);
}

int FillFormat::foreRgb() const
{
    return isNull() ? 0 : seenRgb(*m_shape, foreColor());
}

HRESULT FillFormat::setForeRgb(int value)
{
    // A scheme colour that already shows this RGB stays a scheme colour. Other types must go on
    // even if the number is equal, because setForeColor() may still have to make them solid.
    if (!isNull() && type() == FillFormatType::Solid && value == foreRgb())
        return S_OK;
    return setForeColor(withRgb(foreColor(), value));
}

float FillFormat::transparency() const
{
    return float(value().transparency());
}

HRESULT FillFormat::setTransparency(float transparency)
{
    if (!isFraction(transparency))
        return E_INVALIDARG;
    if (!isNull() && transparency == this->transparency())
        return S_OK;
    Fill fill = value();
    fill.setTransparency(transparency);
    return setValue(fill);
}

int FillFormat::stopCount() const
{
    return value().stops().size();
}

drawing::GradientStop FillFormat::stop(int number) const
{
    // Numbers start at 1; one out of range gives a default stop.
    return value().stops().value(number - 1);
}

HRESULT FillFormat::insertStop(const Color& color, float position, float transparency, float brightness, int number)
{
    Fill fill = value();
    QVector<drawing::GradientStop> stops = fill.stops();
    if (isNull() || fill.kind() != FillType::Gradient)
        return E_FAIL;
    // The negated brightness test also catches NaN. With three stops, numbers 1 to 4 and negative
    // ones pass.
    if (!isFraction(position) || !isFraction(transparency) || !(std::abs(brightness) <= 1) || number == 0 ||
        number > stops.size() + 1)
        return E_INVALIDARG;
    drawing::GradientStop stop{color, position};
    // Zero leaves alone what the given colour already carries; the same goes for transparency
    // below.
    if (brightness != 0)
        stop.color.setBrightness(brightness);
    if (transparency != 0)
        stop.color.setTransparency(transparency);
    // A negative number appends. With three stops, 2 inserts at index 1, while 4 and -1 both go to
    // the end; the position plays no part in the order.
    stops.insert(number < 0 ? stops.size() : number - 1, stop);
    fill.setStops(stops);
    return setValue(fill);
}

HRESULT FillFormat::removeStop(int number)
{
    constexpr int fewestStops = 2;
    Fill fill = value();
    QVector<drawing::GradientStop> stops = fill.stops();
    // Removal needs at least three stops. This comes before the number is checked, so with two
    // stops even a wrong number gives E_FAIL.
    if (isNull() || stops.size() <= fewestStops)
        return E_FAIL;
    if (number < 1 || number > stops.size())
        return E_INVALIDARG;
    stops.remove(number - 1);
    fill.setStops(stops);
    return setValue(fill);
}

HRESULT FillFormat::setGradientAngle(float degrees)
{
    Fill fill = value();
    if (isNull() || fill.kind() != FillType::Gradient)
        return E_FAIL;
    if (!std::isfinite(degrees))
        return E_INVALIDARG;
    // An angle is set together with the linear type, so any other shade type is given up.
    fill.setShadeType(drawing::ShadeType::Linear);
    fill.setLinearAngle(drawing::PositiveFixedAngle::fromDegrees(degrees));
    return setValue(fill);
}

HRESULT FillFormat::setPicture(const drawing::PictureAtomPtr& atom)
{
    return atom ? setValue(Fill::picture(atom)) : E_POINTER;
}

// Turns the cropped fractions of the picture into percentages of the shape. Cropping 0.2 on the
// left and 0 on the right leaves 0.8 visible, so the left inset is -100 * 0.2 / 0.8 = -25: the
// picture reaches a quarter of the shape's width beyond its edge.
QVector<int> FillFormat::stretchInsets() const
{
    const drawing::RelativeRectangle cut = PictureFormat(m_shape).sourceRectangle();
    const auto percent = [](double cut, double otherCut) {
        // The lower bound prevents division by zero when the cuts take up the whole picture.
        return int(std::lround(-100 * cut / std::max(1e-4, 1 - cut - otherCut)));
    };
    return {percent(cut.left, cut.right), percent(cut.top, cut.bottom), percent(cut.right, cut.left),
            percent(cut.bottom, cut.top)};
}

HRESULT FillFormat::setStretchInsets(int left, int top, int right, int bottom)
{
    if (isNull() || !m_shape->drawing().picture())
        return E_FAIL;
    // At a sum of 100 the divisor in cut would be zero, and beyond that negative. Negative insets
    // are fine.
    if (left + right >= 100 || top + bottom >= 100)
        return E_INVALIDARG;
    // Compares in whole percent, so writing back what was read keeps a finer crop: 0.123 on the
    // left alone reads as -14, which would come back as 14 / 114, about 0.1228.
    if (stretchInsets() == QVector<int>{left, top, right, bottom})
        return S_OK;
    // The inverse of stretchInsets(): -25 on the left and 0 on the right give 25 / 125 = 0.2.
    const auto cut = [](int inset, int otherInset) { return -double(inset) / (100 - inset - otherInset); };
    return PictureFormat(m_shape).setSourceRectangle(
        {cut(left, right), cut(top, bottom), cut(right, left), cut(bottom, top)});
}

HRESULT FillFormat::setExtendedType(int drawingKind)
{
    constexpr int preparesPicture = 8; // the picture itself follows
    if (isNull())
        return E_FAIL;
    if (drawingKind == preparesPicture)
        return S_OK;
    // The cast below relies on this range; kinds outside None to Gradient are refused.
    if (drawingKind < int(FillType::None) || drawingKind > int(FillType::Gradient))
        return E_INVALIDARG;
    Fill fill = value();
    fill.setType(FillType(drawingKind));
    return setValue(fill);
}

// --- line ---

bool LineFormat::isNull() const
{
    return !m_shape || m_shape->isFree();
}

Outline LineFormat::value() const
{
    return isNull() ? Outline() : m_shape->drawing().outline();
}

HRESULT LineFormat::setValue(const Outline& outline)
{
    return isNull() ? E_FAIL : m_shape->drawing().setOutline(outline);
}

int LineFormat::visible() const
{
    return triState(value().isVisible());
}

HRESULT LineFormat::setVisible(bool visible)
{
    if (isNull())
        return E_FAIL;
    if (triState(visible) == this->visible())
        return S_OK;
    Outline outline = value();
    // Only the outline's fill is exchanged; width and dashes stay.
    outline.setFill(visible ? Fill::solid(Color(Color::Text1)) : Fill());
    return setValue(outline);
}

float LineFormat::weight() const
{
    return float(value().width() / emuPerPoint);
}

HRESULT LineFormat::setWeight(float points)
{
    constexpr float heaviest = 1584;
    // Zero is allowed; the negated comparison refuses NaN as well.
    if (!(points >= 0) || points > heaviest)
        return E_INVALIDARG;
    if (!isNull() && points == weight())
        return S_OK;
    Outline outline = value();
    // The model holds whole EMU: 0.75 points become 9525.
    outline.setWidth(int(std::lround(double(points) * emuPerPoint)));
    return setValue(outline);
}

int LineFormat::dashStyle() const
{
    return int(value().dashType());
}

HRESULT LineFormat::setDashStyle(int style)
{
    if (style < int(drawing::DashType::Solid) || style > int(drawing::DashType::SystemDashDot))
        return E_INVALIDARG;
    Outline outline = value();
    outline.setDashType(drawing::DashType(style));
    return setValue(outline);
}

Color LineFormat::foreColor() const
{
    // An outline may have no fill of its own; the colour of a default fill then stands in.
    return foreColorOf(value().fill().value_or(Fill()));
}

HRESULT LineFormat::setForeColor(const Color& color)
{
    if (color.getScheme() == Color::LeaveUnchanged)
        return isNull() ? E_FAIL : S_OK;
    Outline outline = value();
    // Unlike a shape's fill, a patterned line isn't kept but becomes solid.
    outline.setFill(Fill::solid(color));
    return setValue(outline);
}

int LineFormat::foreRgb() const
{
    return isNull() ? 0 : seenRgb(*m_shape, foreColor());
}

HRESULT LineFormat::setForeRgb(int value)
{
    // An invisible line has a foreground colour too, so an equal RGB alone isn't enough: the call
    // must still go on to give the line a solid fill.
    if (!isNull() && visible() == TriTrue && value == foreRgb())
        return S_OK;
    return setForeColor(withRgb(foreColor(), value));
}

float LineFormat::transparency() const
{
    return float(value().fill().value_or(Fill()).transparency());
}

HRESULT LineFormat::setTransparency(float transparency)
{
    if (!isFraction(transparency))
        return E_INVALIDARG;
    Outline outline = value();
    // Transparency belongs to the outline's fill, which is therefore taken out, changed and put
    // back.
    Fill fill = outline.fill().value_or(Fill());
    fill.setTransparency(transparency);
    outline.setFill(fill);
    return setValue(outline);
}
