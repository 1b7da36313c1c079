#include "zenpando/theme/colour/engine/unit_colors.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/theme/colour/engine/updatethemecolor.h"
#include "zenpando/theme/template/layoutkinds.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"

using namespace BEAUTIFYDOCUMENT;

namespace theme_color
{

namespace
{

bool isHeading(Shape& shape, LayoutKind layoutKind)
{
    const QString type = shape.tags().value(TagKey::unitType);
    if (layoutKind == LayoutKind::Title || layoutKind == LayoutKind::SectionHeader)
        return isTitleOrSubTitleUnitType(type);
    if (layoutKind == LayoutKind::Contents && type.endsWith(u'i'))
        return shape.tags().value(TagKey::unitSubType) == u'd'; // an item's number
    return (layoutKind == LayoutKind::Contents || layoutKind == LayoutKind::End) && isTitleUnitType(type);
}

void changePlainShapeColor(ChangeThemeColorContext& context, Shape& shape)
{
    writeColorLog("ChangeThemeColorImpl::ChangeShapeColorImpl::operator ()", "start shape processing");
    ShapeFillAgent agent(shape);
    UpdateThemeColor update(context, agent);
    if (context.params.applyType == UpdateThemeColorParams::TextOnly) {
        if (isHeading(shape, LayoutKind(context.layoutKind)))
            update.checkTextContrast(context.groundOfText(shape));
        return;
    }

    const bool followsHues = context.params.applyType == UpdateThemeColorParams::FromTag;
    const bool hasNewFill = context.coversSlide(shape) ? update.toBackgroundColor()
                            : followsHues              ? update.byHueMap(FillPart::Shape)
                                          : update.toContrastColor(FillPart::Shape, context.groundBehind(shape));
    if (followsHues)
        update.byHueMap(FillPart::Line);
    else
        update.toContrastColor(FillPart::Line, context.lastGround(shape));
    update.updateTextColor(context.groundOfText(shape), hasNewFill && !FillSummary(shape.fill()).isInvisible());
}

} // namespace

bool isPlainShape(const Shape& shape)
{
    return shape.hasTable() != TriTrue && shape.hasChart() != TriTrue && shape.hasSmartArt() != TriTrue;
}

void changeShapeUnitColor(ChangeThemeColorContext& context, Shape& shape)
{
    const bool isPictureOrObject = shape.drawing().isPicture() || shape.drawing().isEmbeddedObject();
    if (shape.hasChart() == TriTrue)
        changeChartColor(context, shape);
    else if (shape.hasTable() == TriTrue)
        changeTableColor(context, shape);
    else if (isPlainShape(shape) && !(context.checkBackground && isPictureOrObject))
        changePlainShapeColor(context, shape);
    context.picture.addCover(shape);
}

} // namespace theme_color
