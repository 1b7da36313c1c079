/*
 * Moves one slide to other theme colours in a single transaction. updateThemeColor checks its
 * arguments and builds a context, which carries the schemes and lookups through all further calls.
 * The slide's own background comes first; then the content is split into units, each a shape or a
 * diagram, and these are changed one by one. For the apply type FromTag the hue map and the large
 * fills have to be in the context before the first unit changes.
 */
#include "zenpando/theme/colour/changethemecolor.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/colours/quiet_colors.h"
#include "zenpando/theme/colour/engine/unit_colors.h"
#include "zenpando/theme/colour/engine/updatethemecolor.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

using namespace BEAUTIFYDOCUMENT;

namespace theme_color
{

namespace
{

// Black around a photo that is all of the slide, as on a screen. What juts out of the photo would be seen on any other.
bool isBlackAroundPhoto(const Shape& background, _Slide& slide)
{
    constexpr double nearlyAll = 0.75; // of the page
    constexpr int black = 24;          // of 255
    const drawing::Fill fill = background.fill();
    // A black that comes from the theme does not count and is changed like any other.
    if (fill.kind() != drawing::FillType::Solid || fill.color().isScheme() || qGray(fill.color().toRgb()) > black)
        return false;
    // Clipped to the page, so what juts out does not help. On a page of 960 by 540 a photo of 960
    // by 410 is enough with 76 percent, one of 960 by 400 with 74 is not.
    const QRectF page({}, slide.size());
    return std::ranges::any_of(collectSlideShapes(slide.shapes(), Collect::Leaves), [&](const auto* leaf) {
        const QRectF seen = leaf->api().frame() & page;
        return leaf->isPicture() && isShown(leaf->api()) &&
               seen.width() * seen.height() > nearlyAll * page.width() * page.height();
    });
}

void changeBackground(ChangeThemeColorContext& context, _Slide& slide)
{
    Shape* background = slide.background().item(1);
    // A background that follows the master is not the slide's own to change.
    if (!background || slide.followMasterBackground() == TriTrue || isBlackAroundPhoto(*background, slide))
        return;
    ShapeFillAgent agent(*background);
    UpdateThemeColor(context, agent).toBackgroundColor();
}

QSet<QRgb> largeFillsOf(_Slide& slide)
{
    QSet<QRgb> fills;
    // Shapes without a picked colour are left out, and equal colours count once.
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const std::optional<QRgb> color = colorPickedFor(leaf->api()); color && isLargeArea(leaf->api()))
            fills.insert(*color);
    return fills;
}

HueColorMap hueMapOf(const ChangeThemeColorContext& context, _Slide& slide, const ColorUnitCollection& collection)
{
    ShapeList counted;
    for (const ColorUnit& unit : collection.units) {
        // A unit holds one or the other, so std::get below cannot throw. A diagram that does not
        // follow the slide's hues has no say in them.
        if (Shape* const* shape = std::get_if<Shape*>(&unit)) {
            counted.push_back(*shape);
        } else if (const auto& diagram = std::get<DiagramUnit>(unit); followsSlideHues(context, diagram)) {
            const ShapeList shapes = diagram.allShapes();
            counted.insert(counted.end(), shapes.begin(), shapes.end());
        }
    }
    // Comes after the gathering, so the shapes from diagrams are sifted too.
    std::erase_if(counted, [&](Shape* shape) { return !isPlainShape(*shape) || context.coversSlide(*shape); });
    const QString order = slide.tags().value(QStringLiteral("OVO_VQ_TEMPLATE_COLORSCHEME"));
    return buildSlideHueMap(context.schemeColors, counted, readColorOrder(order));
}

bool isKept(const Shape& shape, const QSet<int>& kept)
{
    // Goes up through the groups, so the id of a group keeps all that is in it.
    const Shape* one = &shape;
    while (one && !kept.contains(one->id()))
        one = one->parentGroup();
    return one;
}

void changeUnits(ChangeThemeColorContext& context, _Slide& slide)
{
    ColorUnitCollection collection = ColorUnitCollection::buildFromSlide(slide);
    // Done before the hue map is built, so kept shapes do not count there. largeFillsOf reads the
    // slide itself and still sees them. Diagrams are not checked against the kept ids.
    std::erase_if(collection.units, [&](const ColorUnit& unit) {
        Shape* const* shape = std::get_if<Shape*>(&unit);
        return shape && isKept(**shape, context.params.keptShapes);
    });
    if (context.params.applyType == UpdateThemeColorParams::FromTag) {
        // Both read colours that the loop below replaces, so they cannot be put off.
        context.hueMap = hueMapOf(context, slide, collection);
        context.largeFills = largeFillsOf(slide);
    }
    for (const ColorUnit& unit : collection.units) {
        if (const DiagramUnit* diagram = std::get_if<DiagramUnit>(&unit))
            changeDiagramUnitColor(context, *diagram);
        else
            changeShapeUnitColor(context, *std::get<Shape*>(unit));
    }
}

} // namespace

HRESULT ChangeThemeColor::updateThemeColor(_Slide* slide, bool checkBackground, const UpdateThemeColorParams* params)
{
    if (!slide || !params)
        return E_INVALIDARG;
    if (slide->isFree())
        return E_FAIL;
    writeColorLog("ChangeThemeColor::updateThemeColor", "start slide processing",
                  QStringLiteral("index: %1, applyType: %2").arg(slide->index()).arg(params->applyType));
    // The first and last type stand for the whole range. With a type outside it only the
    // background changes.
    const bool isKnownType =
        params->applyType >= UpdateThemeColorParams::SameIndex && params->applyType <= UpdateThemeColorParams::TextOnly;
    // Also decides the result: a slide without shapes still goes through the background change,
    // but the call returns E_FAIL.
    const bool hasShapes = slide->shapes().count() > 0;
    const HRESULT code = slide->presentation().transactionTool().change([&] {
        ChangeThemeColorContext context(*slide, checkBackground, *params);
        changeBackground(context, *slide);
        if (hasShapes && isKnownType)
            changeUnits(context, *slide);
        return S_OK;
    });
    return hasShapes ? code : E_FAIL;
}

} // namespace theme_color
