/*
 * Keeps the frame that a strong page colour makes around a plain sheet, or beside one that reaches
 * three edges, when the slide gets another look. The constructor remembers the page's colour and
 * the sheet's id before the change. After it, keep gives the page a colour of the new look and the
 * sheet the theme's colour for pages; S_FALSE tells that nothing was done.
 */
#include "zenpando/beautify/apply/memory/grounds/page_frames.h"

#include "zenpando/beautify/apply/memory/grounds/displaced_pictures.h"
#include "zenpando/beautify/apply/memory/grounds/side_panels.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/colours/own_colors.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using drawing::Fill;

namespace
{

// As large as the page but for a margin on each side.
bool isSheet(const Shape& shape, const QSizeF& page)
{
    constexpr double least = 0.8, margin = 0.01; // of the page
    const QRectF inner = QRectF({}, page).adjusted(margin * page.width(), margin * page.height(),
                                                   -margin * page.width(), -margin * page.height());
    const QRectF frame = shape.frame();
    return inner.contains(frame) && frame.width() >= least * page.width() && frame.height() >= least * page.height();
}

// From edge to edge: the page is a panel beside it.
bool isSideOfPage(const Shape& shape, const QSizeF& page)
{
    constexpr double least = 0.4, most = 0.85; // of the page
    // Cut to the page first, so that what hangs over its edges doesn't add to the share.
    const QRectF frame = shape.frame() & QRectF({}, page);
    const double share = frame.width() * frame.height() / (page.width() * page.height());
    return edgesReached(frame, page) == 3 && share >= least && share <= most;
}

// In white, or in the colour for pages, which a dark look has given it.
Shape* plainSheetOf(_Slide& slide, QRgb ground)
{
    constexpr int same = 8, clearly = 64; // of 255
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const QRgb page = drawing::Color(drawing::Color::Background1).toRgb(theme);
    // The fill also has to differ clearly from the ground, or a shape in the page's own colour
    // would pass for a sheet.
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (Shape& shape = leaf->api();
            !leaf->isPicture() && isShown(shape) && (isSheet(shape, slide.size()) || isSideOfPage(shape, slide.size())))
            if (const std::optional<QRgb> color = opaqueColor(shape.fill(), theme);
                color && differenceBetween(*color, ground) > clearly &&
                (differenceBetween(*color, 0xFFFFFFFF) <= same || differenceBetween(*color, page) <= same))
                return &shape;
    return nullptr;
}

std::optional<QRgb> groundOf(_Slide& slide)
{
    return opaqueColor(pageOfGround(slide).background().item(1)->fill(), slide.themeAgent().interpreter());
}

bool isStrong(QRgb ground)
{
    return drawing::contrast(ground, 0xFFFFFFFF) >= drawing::visibleContrast;
}

// A navy goes with the theme's darkest colour, as a grey does: looks tried in turn would make an accent of it.
std::optional<drawing::Color> frameInLook(QRgb former, _Slide& slide)
{
    constexpr float nearlyBlack = 9; // contrast to white
    const int grey = qGray(former);
    // A navy of 31, 56, 100 has a contrast of about 11.6 to white and goes on as the grey 54; a
    // lighter blue stays as it is.
    const bool isDark = !isColored(former) || drawing::contrast(former, 0xFFFFFFFF) >= nearlyBlack;
    return panelColorInLook(isDark ? qRgb(grey, grey, grey) : former, slide);
}

} // namespace

PageFrame::PageFrame(_Slide& slide)
{
    const std::optional<QRgb> ground = groundOf(slide);
    if (const Shape* sheet = ground && isStrong(*ground) ? plainSheetOf(slide, *ground) : nullptr) {
        m_color = *ground;
        m_sheet = sheet->id();
    }
}

HRESULT PageFrame::keep(_Slide& slide) const
{
    const std::optional<QRgb> ground = m_sheet ? groundOf(slide) : std::nullopt;
    Shape* sheet = ground ? slide.shapes().findById(*m_sheet) : nullptr;
    // A sheet with margins is left alone if the new page is strong or dark itself, since that
    // frames it already. One at the side of the page goes on to get its colours even then.
    if (!sheet || ((isStrong(*ground) || isPageDark(slide)) && !isSideOfPage(*sheet, slide.size())))
        return S_FALSE;
    const std::optional<drawing::Color> color = frameInLook(m_color, slide);
    if (!color)
        return S_FALSE;
    // The slide needs a background of its own first, or it would go on showing its master's.
    HRESULT code = slide.setFollowMasterBackground(false);
    if (succeeded(code))
        code = slide.background().item(1)->setFill(Fill::solid(*color));
    // Built while the sheet still has its former fill, and asked to note once the new one is set.
    // Keep that order: by then the former fill can't be read from the sheet.
    const OwnColors own(*sheet);
    if (succeeded(code))
        code = sheet->setFill(Fill::solid(drawing::Color(drawing::Color::Background1)));
    return failed(code) ? code : own.note();
}
