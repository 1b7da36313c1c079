#include "zenpando/theme/colour/engine/movedpicture.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/theme/colour/alike_logos.h"
#include "zenpando/theme/colour/engine/pictures/cutouts.h"
#include "zenpando/theme/colour/engine/pictures/dark_drawings.h"
#include "zenpando/theme/colour/engine/pictures/light_logos.h"
#include "zenpando/theme/colour/engine/pictures/melted_drawings.h"
#include "zenpando/theme/colour/engine/pictures/melted_surroundings.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"
#include "zenpando/theme/colour/engine/pictures/picture_halos.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"
#include "zenpando/theme/colour/engine/pictures/portraits.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"
#include "zenpando/theme/colour/engine/pictures/white_veils.h"
#include "zenpando/theme/colour/engine/unit_colors.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/recolor.h"

#include <algorithm>

using drawing::Color;
using drawing::Fill;

namespace theme_color
{

static bool isDarkAllOver(const ColorClusters& ground)
{
    constexpr int few = 20; // one pixel of so many
    int all = 0, light = 0;
    for (const ColorCluster& one : ground) {
        all += one.count;
        light += isDarkGround({one}) ? 0 : one.count;
    }
    return few * light <= all;
}

// A white edge could hardly be seen there.
static bool wasOnWhite(const ColorClusters& ground)
{
    constexpr double nearlyWhite = 1.35;
    return ground.empty() || drawing::contrast(meanColor(ground), 0xFFFFFFFF) < nearlyWhite;
}

bool isRule(const QRectF& frame)
{
    constexpr double thickest = 4, slimmest = 30; // points, times as long
    const auto [thin, length] = std::minmax({frame.width(), frame.height()});
    return thin <= thickest && length >= slimmest * thin;
}

// A line between paragraphs: its white would be a bar.
static bool isGreyRule(const Shape& picture, const QImage& image)
{
    constexpr int mostColor = 25; // between the channels
    const auto* pixels = reinterpret_cast<const QRgb*>(image.constBits());
    return isRule(picture.frame()) && std::all_of(pixels, pixels + image.width() * image.height(), [](QRgb pixel) {
               return BEAUTIFYDOCUMENT::chromaOf(pixel) <= mostColor;
           });
}

MovedPicture::MovedPicture(ChangeThemeColorContext& context, Shape& shape, const ColorClusters& formerGround,
                           const ColorClusters& behind, bool hadPaper)
    : m_context(context)
    , m_shape(shape)
    , m_own(shape.drawing().picture())
    , m_ground(mainGround(behind))
    , m_color(meanColor(m_ground))
    , m_isDark(isDarkGround(m_ground))
    , m_hadPaper(hadPaper)
    , m_wasCleared(m_isDark && hasClearedWhite(shape.drawing().picture().blip()))
    , m_former{paintAlone(shape), 0xFFFFFFFF}
{
    const QImage ink = m_former.picture;
    if (m_wasCleared)
        m_former.picture = onWhite(ink);
    else if (!formerGround.empty())
        m_former.ground = meanColor(formerGround);
    m_isDarkAllOver = m_isDark && (isDarkAllOver(behind) || isDarkBehind(ink));
    m_ink = inkOf(m_former.picture, m_ground, m_wasCleared ? ColorClusters() : formerGround);
}

// A bright line along the edge of the page may cross the frame of a logo, but not the logo.
bool MovedPicture::isDarkBehind(const QImage& ink) const
{
    const QRectF part = paintedPart(ink);
    return m_shape.rotation() == 0 && !part.isEmpty() &&
           isDarkAllOver(m_context.picture.sampleArea(paintedFrame(m_shape, part)));
}

bool MovedPicture::losesPartsIn(const drawing::BlipEffect& effect) const
{
    drawing::Blip turned;
    turned.setEffects({effect});
    PictureOnGround now{m_former.picture, m_color};
    drawing::recolor(now.picture, turned, m_context.schemeColors);
    return losesParts(m_former, now);
}

bool MovedPicture::losesPartsOn(QRgb ground) const
{
    return losesParts(m_former, {m_former.picture, ground}, PartsOf::Drawing);
}

bool MovedPicture::losesPartsOn(const Fill& sheet) const
{
    return losesPartsOn(sheet.color().toRgb(m_context.schemeColors));
}

bool MovedPicture::isOnWhitePage() const
{
    return wasOnWhite({ColorCluster::of(m_former.ground)});
}

bool MovedPicture::wasOnDark() const
{
    return isDarkGround({ColorCluster::of(m_former.ground)});
}

// What reaches the edge is an ornament.
bool MovedPicture::standsFree() const
{
    return QRectF({}, m_context.slideSize).contains(m_shape.frame());
}

double MovedPicture::shareOfPage() const
{
    const QSizeF page = m_context.slideSize;
    return m_shape.width() * m_shape.height() / (page.width() * page.height());
}

void MovedPicture::keepFormulaVisible()
{
    constexpr double letters = 0.2;
    const int unread = m_ink.lost + m_ink.dim;
    if (unread == 0 || unread < letters * m_ink.seen)
        return;
    const bool isTurned =
        hasColors(pixelsOf(m_shape)) && // red digits among black ones
        (m_isDark ? turnFormulaLight(m_shape, m_color) : turnLogoDark(m_shape, m_former.ground, m_color));
    if (!isTurned)
        recolor(m_isDark ? allWhite : allBlack);
}

// On a strong red or violet, though it stands out from it as much as white does.
bool MovedPicture::isBlackDull() const
{
    constexpr QRgb black = 0xFF000000, white = 0xFFFFFFFF;
    constexpr int strong = 100; // between the channels
    constexpr float clear = 7, asWhite = 4;
    return BEAUTIFYDOCUMENT::chromaOf(m_color) >= strong && drawing::contrast(m_former.ground, black) >= clear &&
           drawing::contrast(m_color, black) < clear && drawing::contrast(m_color, white) >= asWhite;
}

void MovedPicture::keepVisible(bool wasTurned)
{
    if (m_isDark && !wasOnDark() && !m_shape.line().isVisible() && isSquareCode(m_former.picture))
        return keepCode();
    if (!m_wasCleared && isSeeThrough(m_shape.drawing().picture().blip(), m_context.schemeColors)) {
        if (isBlackDull() && turnLogoInBlackInk())
            return;
        return m_isDark ? keepInkOnDark() : keepInkOnLight();
    }
    if (!clearGround(wasTurned))
        m_isDark ? keepCardOnDark() : keepCardOnLight();
}

// By a text that goes on beside it, and would be light and dark on a card.
static bool isCrossedByWords(const Shape& picture)
{
    const QRectF frame = picture.frame();
    return std::ranges::any_of(
        BEAUTIFYDOCUMENT::collectSlideShapes(picture.page().shapes(), BEAUTIFYDOCUMENT::Collect::Leaves),
        [&](const drawing::AbstractShape* leaf) {
            return leaf->hasText() && BEAUTIFYDOCUMENT::isShown(leaf->api()) &&
                   std::ranges::any_of(BEAUTIFYDOCUMENT::seenLines(*leaf), [&](const QRectF& line) {
                       return line.intersects(frame) && !frame.contains(line);
                   });
        });
}

// Its dark parts end there, as those of a photo in a frame do.
static bool isRoundPhoto(const QImage& alone)
{
    return isRound(alone, paintedPart(alone)) && isPhoto(alone);
}

// What was drawn for a white page and has kept its colours may have lost its letters or outlines. On a ground that is
// as dark as the former one, all is as clear as it was, and on one that is only less dark, bright things are seen
// without their outlines.
void MovedPicture::keepSeen()
{
    constexpr float asDark = 1.2f;
    const bool hasSunk = !wasOnDark() || sinks(m_ink);
    if (!m_isDark || drawing::contrast(m_former.ground, m_color) < asDark || m_needsCard ||
        m_shape.drawing().picture() != m_own || hasPaper(m_shape) || isLogoOfDeck(m_shape) ||
        !(hasSunk || sinksInPart()) || !losesInk(m_former, {m_former.picture, m_color}) || !standsFree() ||
        liesOnSomething(m_shape) || isCrossedByWords(m_shape) || isRoundPhoto(m_former.picture) ||
        isBoxInShadow(m_former.picture) || turnInksLight() || reverseArt())
        return;
    if (hasSunk)
        laySheet();
    else
        m_needsCard = true;
}

// A halo brings the outline of such a sign back.
bool MovedPicture::sinksInPart() const
{
    constexpr double much = 0.33;
    return m_ink.lost > much * m_ink.seen && suitsHalo(m_shape, m_former.picture);
}

// What was drawn for a white page and has kept its colours shows where its white ends.
void MovedPicture::keepUnseen()
{
    if (!m_isDark || !isOnWhitePage() || m_needsCard || m_shape.drawing().picture() != m_own || hasPaper(m_shape) ||
        isLogoOfDeck(m_shape) || !isSeeThrough(m_own.blip(), m_context.schemeColors))
        return;
    const QImage turned = withoutWhiteVeils(pixelsOf(m_shape));
    if (turned.isNull() || reverseArt())
        return;
    if (showPixels(m_shape, turned) && standsFree() && !losesInk(m_former, {m_former.picture, m_color}) &&
        losesInk(m_former, {paintAlone(m_shape), m_color})) // which a glow had kept
        m_shape.drawing().setPicture(m_own);
}

// One that had melted into the former page or bar.
bool MovedPicture::clearGround(bool wasTurned)
{
    // A line may be drawn around it.
    const QRgb corner = colorOfRim(pixelsOf(m_shape)).value_or(m_former.picture.pixel(0, 0));
    if (wasOnWhite({ColorCluster::of(corner)}))
        return false;
    if (isLogoOfDeck(m_shape))
        return (wasTurned || meltsInto(m_shape, m_former.ground)) && clearGroundOfLogo(m_shape, m_color);
    return clearMeltedGround(m_shape, wasTurned ? nullptr : &m_former.ground, m_color);
}

void MovedPicture::keepCardOnDark()
{
    constexpr double unseen = 1.15;
    const QImage& alone = m_former.picture;
    if (isBlank(alone)) {
        if (isOnWhitePage())
            recolor(unseenStill);
        return;
    }
    const QRgb page = Color(Color::Background1).toRgb(m_context.schemeColors);
    if (isOnWhitePage() && drawing::contrast(page, m_color) < unseen &&
        (isGreyRule(m_shape, alone) || (isLogoInBlackInk(m_shape, alone) && turnsLight(alone))))
        return recolor(reversedInk());
    if ((!wasOnDark() && turnInksLight()) || !isOnWhitePage())
        return;
    const QImage logo = logoWithoutWhite(m_shape, alone);
    // White that stood out from an ivory page is the logo's own. On it, a flag keeps its colours.
    const bool hasMelted = BEAUTIFYDOCUMENT::differenceBetween(m_former.ground, 0xFFFFFFFF) <= noise;
    const bool isOnOwnPaper = !logo.isNull() && (!hasMelted || m_hadPaper) && hasSeveralHues(logo);
    const bool isSeen = !isOnOwnPaper &&
                        (logo.isNull() ? m_isDarkAllOver && !isLogoOfDeck(m_shape) && clearWhiteAround(m_shape, m_color)
                                       : (m_isDarkAllOver || isDarkBehind(logo)) &&
                                             (turnLogo() || clearWhiteAroundThing(m_shape, m_color)));
    if (isSeen)
        return;
    if (m_wasCleared && liesOnSomething(m_shape)) {
        clearWhiteFringe(m_shape, m_color);
        return;
    }
    if (!logo.isNull() && isLogoOfDeck(m_shape))
        layPaper(m_shape, whitePaper(), logo);
    else if (m_wasCleared)
        laySheet();
    else if (!m_shape.line().isVisible()) { // which is a frame of its own
        constexpr double partly = 0.35, mostly = 0.75;
        constexpr double small = 0.04; // of the page, like signs, whose white is no sky
        // A photo with a white sky was seen to end on an ivory page, and is by its other colours on a dark one. A thing
        // that was photographed on white may fill nearly all of its picture.
        const bool isPhoto = theme_color::isPhoto(alone);
        m_needsCard =
            isOnOwnPaper || (endsInWhite(alone, hasMelted && (!isPhoto || shareOfPage() < small) ? partly : mostly) &&
                             !isCroppedPhoto(alone) && (isFigureOnWhite(alone) || isPhoto));
        if (isPhoto && hasMelted && centrePortrait(m_shape))
            m_needsCard = false; // its neighbours have none
    }
}

void MovedPicture::keepCardOnLight()
{
    constexpr double palePage = 1.8;
    if (!isOnWhitePage() ||
        (drawing::contrast(m_color, 0xFFFFFFFF) < palePage && clearMeltedGround(m_shape, &m_former.ground, m_color)))
        return;
    if (const QImage logo = wasOnWhite(m_ground) ? QImage() : logoWithoutWhite(m_shape, m_former.picture);
        !logo.isNull())
        layPaper(m_shape, whitePaper(), logo);
}

void MovedPicture::keepInkOnDark()
{
    const QImage& alone = m_former.picture;
    const bool isInk = isInOneInk(m_ink, shareOfPage()), isLogo = isLogoOfDeck(m_shape);
    if (isLogo && hasBrightField(alone, m_ground))
        return;
    if (!isLogo && isOnWhitePage() && hasWhiteBoxes(alone)) {
        m_needsCard = !turnInksLight() && !reverseArt();
        return;
    }
    if (!isLogo && isBoxInShadow(alone))
        return;
    constexpr double ofLetters = 0.01, ofCorners = 0.02; // of the page
    const bool isBlack = isInBlackInk(alone) || (shareOfPage() < ofLetters && isInGreyOnTheWhole(alone));
    if (isInk && !isLogo && !isBlack && m_ink.lost == 0 &&
        isColoredArea(alone, m_shape.frame(), m_context.slideSize, ofCorners))
        return; // large red corners are seen well enough, and would shine in white
    const bool keepsHue = m_isDarkAllOver && (isLogo || (isInk && !isBlack));
    if ((losesPartsOn(m_color) && turnLogoInBlackInk()) || (keepsHue && turnLogo()) || m_ink.lost + m_ink.dim == 0)
        return;
    if (isInk && !isInSeveralColors(alone) && !losesPartsIn(allWhite))
        return recolor(allWhite);
    if (!sinks(m_ink) && !(isLogo && losesPartsOn(m_color))) {
        if (isDimAllOver(m_ink))
            reverseArt();
        else if (!isLogo && m_isDarkAllOver && isOnWhitePage())
            clearSunkInks();
        return;
    }
    const bool isFree = standsFree();
    if ((isFree && turnInksLight()) || reverseArt())
        return;
    if (isFree)
        showLogo(keepsHue || (m_isDarkAllOver && isInFewColors(alone, m_ink)));
}

void MovedPicture::keepInkOnLight()
{
    constexpr double partShare = 0.2, nearlyWhite = 1.3;
    const QImage& alone = m_former.picture;
    const bool isFree = standsFree();
    const bool isInk = isInOneInk(m_ink, shareOfPage());
    const bool hasLostParts = m_ink.alone >= partShare * m_ink.seen;
    const float fromWhite = drawing::contrast(m_color, 0xFFFFFFFF);
    if (m_ink.lost + m_ink.dim + m_ink.crumbs == 0 ||
        (!hasLostParts && (isColoredArea(alone, m_shape.frame(), m_context.slideSize) ||
                           (fromWhite < nearlyWhite && isColoredThing(alone)))))
        return;
    if (fromWhite < drawing::visibleContrast && ((hasLostParts && isLogoOfDeck(m_shape)) || isInk) && isFree &&
        hasColors(alone) && turnLogoDark(m_shape, m_former.ground, m_color))
        return;
    if (isInk && !isInSeveralColors(alone) && !losesPartsIn(allBlack))
        return recolor(allBlack);
    if (isColoredThing(alone)) // a lamp or a fruit is seen as such on any colour
        return;
    if (fromWhite < nearlyWhite && standsOnWhiteElsewhere(m_shape))
        return;
    if (fromWhite < nearlyWhite && hasLostParts && isFree && !losesPartsOn(darkPaper()))
        layPaper(m_shape, darkPaper(), alone); // white letters beside a coloured sign
    else if (isFree && isLogoOfDeck(m_shape) && losesPartsOn(m_color) && (sinks(m_ink) || !isCrossedByWords(m_shape)))
        showLogo(fromWhite >= drawing::visibleContrast); // neither black nor white may stand out on red or orange
}

} // namespace theme_color
