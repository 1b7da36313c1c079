// What can be done for a picture that would sink.
#include "zenpando/theme/colour/engine/movedpicture.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/theme/colour/art_pictures.h"
#include "zenpando/theme/colour/engine/pictures/dark_drawings.h"
#include "zenpando/theme/colour/engine/pictures/light_logos.h"
#include "zenpando/theme/colour/engine/pictures/melted_drawings.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"
#include "zenpando/theme/colour/engine/pictures/reversed_art.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"
#include "zenpando/theme/colour/engine/pictures/sunk_inks.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using drawing::Fill;

namespace theme_color
{

void MovedPicture::recolor(const drawing::BlipEffect& effect)
{
    Fill picture = m_shape.drawing().picture();
    picture.mutableBlip().setEffects(picture.blip().effects() + QVector<drawing::BlipEffect>{effect});
    m_shape.drawing().setPicture(picture);
}

bool MovedPicture::turnInksLight()
{
    return m_isDarkAllOver &&
           (turnDrawingDark(m_shape, m_color) || (!isLogoOfDeck(m_shape) && clearPalePaper(m_shape, m_color)));
}

bool MovedPicture::reverseArt()
{
    const bool isAtEdge = !standsFree() || isAlongEdge(m_shape);
    const QImage reversed =
        isAtEdge && isOnWhitePage() && !isLogoOfDeck(m_shape) ? reversedArt(pixelsOf(m_shape), m_color) : QImage();
    return !reversed.isNull() && showPixels(m_shape, reversed);
}

// An icon is known by its very colours.
void MovedPicture::clearSunkInks()
{
    constexpr double ofIcons = 0.05; // of the page
    const QImage clearer = shareOfPage() > ofIcons ? withoutSunkInks(pixelsOf(m_shape), m_color) : QImage();
    if (!clearer.isNull())
        showPixels(m_shape, clearer);
}

// Such as a drawn screen: paper would hide it, and with it where the drawing ends.
static bool standsOnBox(const Shape& picture)
{
    const BEAUTIFYDOCUMENT::DrawingShapes leaves =
        BEAUTIFYDOCUMENT::collectSlideShapes(picture.page().shapes(), BEAUTIFYDOCUMENT::Collect::Leaves);
    return std::any_of(leaves.begin(), std::ranges::find(leaves, &picture.drawing()),
                       [&](const drawing::AbstractShape* below) {
                           const Shape& box = below->api();
                           return BEAUTIFYDOCUMENT::isShown(box) && !below->isPicture() && box.fill() &&
                                  box.frame().contains(picture.frame());
                       });
}

// As light or dark as its former ground, unless only the other one shows all of it. A dark name that was faint in the
// dark would sink in a dark sheet.
void MovedPicture::laySheet()
{
    const bool wasDark = wasOnDark();
    if (m_isDark && !wasDark && m_shape.page().kind() == PageKind::Slide && !isLogoOfDeck(m_shape)) {
        m_needsCard = true;
        return;
    }
    constexpr float slightly = 1.7f; // as a dark box gets lighter to be seen on a dark page
    if (m_isDark && wasDark && drawing::contrast(m_color, m_former.ground) < slightly && standsOnBox(m_shape))
        return;
    const Fill &sheet = wasDark ? darkPaper() : paper(), &other = wasDark ? paper() : darkPaper();
    const auto sinksIn = [&](const Fill& fill) {
        const ColorClusters ground{ColorCluster::of(fill.color().toRgb(m_context.schemeColors))};
        return sinks(inkOf(m_former.picture, ground, {}));
    };
    const bool needsOther =
        (losesPartsOn(sheet) && !losesPartsOn(other)) || (wasDark && sinksIn(sheet) && !sinksIn(other));
    layPaper(m_shape, needsOther ? other : sheet, m_former.picture);
}

bool MovedPicture::turnLogo()
{
    return turnLogoLight(m_shape, m_former.ground, m_color) ||
           (isOutOfGround(m_shape) && turnLogoLight(m_shape, m_former.ground, m_color, Shades::AreDrawn));
}

// A sign in a square, or letters on one, would be swallowed.
bool MovedPicture::turnLogoInBlackInk()
{
    const QImage& alone = m_former.picture;
    if (isLogoInBlackInk(m_shape, alone))
        for (const drawing::BlipEffect& turned : {allWhite, reversedInk()})
            if (!losesPartsIn(turned) && (turned == allWhite || turnsLight(alone))) {
                recolor(turned);
                return true;
            }
    return false;
}

void MovedPicture::showLogo(bool canTurn)
{
    if (turnLogoInBlackInk())
        return;
    if (!canTurn || !(turnLogo() || hasBrightField(m_former.picture, m_ground)))
        laySheet();
}

// Cameras read it in black, with some white around it.
void MovedPicture::keepCode()
{
    if (m_shape.page().kind() == PageKind::Slide && !isLogoOfDeck(m_shape))
        m_needsCard = true;
    else
        layPaper(m_shape, whitePaper(), m_former.picture);
}

} // namespace theme_color
