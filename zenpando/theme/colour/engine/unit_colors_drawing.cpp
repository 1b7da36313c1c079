// Pictures keep their colours, which were made for another ground.
#include "zenpando/theme/colour/engine/unit_colors.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/theme/colour/engine/movedpicture.h"
#include "zenpando/theme/colour/engine/pictures/dark_drawings.h"
#include "zenpando/theme/colour/engine/pictures/faded_pictures.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"
#include "zenpando/theme/colour/engine/pictures/picture_inks.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"
#include "zenpando/theme/colour/engine/pictures/seen_parts.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <numeric>

using drawing::Fill;

namespace theme_color
{

// Dots at the edge of a disc are lost beside it.
ColorClusters mainGround(const ColorClusters& ground)
{
    const int all = std::accumulate(ground.begin(), ground.end(), 0,
                                    [](int sum, const ColorCluster& one) { return sum + one.count; });
    const auto largest = std::ranges::max_element(ground, {}, &ColorCluster::count);
    // A cluster stands for the ground only with more than half of the count: 60 of 100 is returned
    // alone, while 50 of 100 gives all clusters back. An empty ground comes back empty.
    return largest != ground.end() && 2 * largest->count > all ? ColorClusters{*largest} : ground;
}

namespace
{

// What earlier grounds have asked for. Paper keeps its colours.
bool takeColorsBack(Shape& shape)
{
    Fill picture = shape.drawing().picture();
    QVector<drawing::BlipEffect> effects = picture.blip().effects();
    const int former = effects.size();
    for (const drawing::BlipEffect& effect : {allWhite, allBlack, unseenStill})
        effects.removeAll(effect);
    // Other pictures keep a reversed ink; only small ones at the edge and rules lose it here.
    if (isSmallAtEdge(shape) || isRule(shape.frame()))
        effects.removeAll(reversedInk());
    // Effects are only removed above, so an equal size means that nothing changed and the picture
    // need not be written back.
    if (effects.size() == former)
        return false;
    picture.mutableBlip().setEffects(effects);
    shape.drawing().setPicture(picture);
    return true;
}

} // namespace

void showOnPaper(Shape& logo, const Fill& paper, QRgb ground)
{
    constexpr QRgb white = 0xFFFFFFFF;
    // Kept so that the trial below can be undone: the logo is painted in its own colours first,
    // and gets this picture back if paper does not suit it.
    const Fill shown = logo.drawing().picture();
    takeColorsBack(logo);
    takeFormerDrawingBack(logo);
    const QImage alone = paintAlone(logo), ink = inkOnWhite(alone);
    // The checks for missing ink stand first, since the frame is worked out from the painted part.
    // The two losesParts calls are one comparison with its sides swapped; paper is refused when
    // the first holds and the second does not.
    if (ink.isNull() || paintedPart(ink).isEmpty() || isRule(paintedFrame(logo, paintedPart(ink))) || isPhoto(alone) ||
        (losesParts({alone, ground}, {alone, white}, PartsOf::Drawing) &&
         !losesParts({alone, white}, {alone, ground}, PartsOf::Drawing)))
        logo.drawing().setPicture(shown);
    else
        layPaper(logo, paper, ink);
}

// In the colour of the page that the picture has come from, it would be a box on another. A frame shows it everywhere.
static void dropUnseenFill(Shape& picture, const ColorClusters& formerGround)
{
    const Fill fill = picture.fill();
    // The test for an empty ground has to stand before meanColor. A scheme colour is left, as it
    // changes with the theme.
    if (fill.kind() == drawing::FillType::Solid && !picture.line().isVisible() && !fill.color().isScheme() &&
        !formerGround.empty() &&
        BEAUTIFYDOCUMENT::differenceBetween(fill.color().toRgb(), meanColor(formerGround)) <= noise)
        picture.setFill(Fill(drawing::FillType::None));
}

bool keepDrawingVisible(ChangeThemeColorContext& context, Shape& shape, const ColorClusters& formerGround, bool isMark)
{
    const drawing::AbstractShape& drawn = shape.drawing();
    // Has to come before the test of shape.fill() below, where a leftover fill would end the
    // method.
    if (drawn.isPicture())
        dropUnseenFill(shape, formerGround);
    const bool isFormula = drawn.isEquation();
    const bool hadPaper = hasPaper(shape);
    const bool wasTurned = (drawn.isPicture() || isFormula) && takeFormerDrawingBack(shape);
    if (!drawn.picture().hasBlip() || (!isFormula && shape.fill() && !hadPaper) || drawn.mediaType() >= 0 ||
        shape.frame().isEmpty())
        return false;
    // Read before takeColorsBack, which removes allBlack from the effects.
    const bool isLight = drawn.picture().blip().effects().contains(allBlack); // by its own colours
    const bool wasRecolored = takeColorsBack(shape);
    if (hadPaper)
        takePaperAway(shape);
    const ColorClusters behind = context.groundBehind(shape)();
    if (behind.empty())
        return false;
    const bool isDark = isDarkGround(mainGround(behind));
    if (!isFormula && !formerGround.empty() && isDark != isDarkGround(formerGround))
        turnFadedPicture(shape, isDark);
    std::optional<QRgb> first = takeFirstGround(shape);
    // A mark is judged by the former ground, so a first ground noted for it is dropped.
    if (isMark)
        first.reset();
    const bool wasMended = wasRecolored || wasTurned || hadPaper; // its own colours were made for another ground
    const ColorClusters ofOwnColors = first     ? ColorClusters{ColorCluster::of(*first)}
                                      : isLight ? ColorClusters{ColorCluster::of(0xFF000000)}
                                                : ColorClusters();
    // A picture that carried allBlack and has no noted first ground is judged against black, not
    // against the former ground. One that had nothing taken back goes by the former ground.
    const ColorClusters& ground = wasMended && !isMark ? ofOwnColors : formerGround;
    // Copied once the earlier changes are undone and before new ones are made, so that the
    // comparison at the end shows whether this run changed the picture.
    const Fill own = drawn.picture();
    MovedPicture picture(context, shape, ground, behind, hadPaper);
    if (isFormula) {
        picture.keepFormulaVisible();
    } else {
        picture.keepVisible(wasTurned && !first);
        picture.keepSeen();
        picture.keepUnseen();
    }
    // Noted only if the picture needs a card, was changed or has paper; a later run can then ask
    // takeFirstGround which ground its own colours were made for.
    if (!ground.empty() && (picture.needsCard() || drawn.picture() != own || hasPaper(shape)))
        noteFirstGround(shape, meanColor(ground));
    return picture.needsCard();
}

} // namespace theme_color
