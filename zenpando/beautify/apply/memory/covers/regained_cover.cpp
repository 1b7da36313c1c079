/*
 * Carries the traits of a former cover over to its new version, one step after another on the same
 * slide. Crops, frames and the parts of the title come first, and a failure there ends the work.
 * Then the measures of the former slide are read, the words get their weights, order, sizes and
 * gaps, and the art and signs beside them follow. The order matters, since later steps measure
 * places that earlier ones have set. The last two steps hand their result on to the caller.
 */
#include "zenpando/beautify/apply/memory/covers/regained_cover.h"

#include "zenpando/beautify/apply/memory/covers/air_above_pictures.h"
#include "zenpando/beautify/apply/memory/covers/column_of_labels.h"
#include "zenpando/beautify/apply/memory/covers/crossed_drawings.h"
#include "zenpando/beautify/apply/memory/covers/framed_photos.h"
#include "zenpando/beautify/apply/memory/covers/freed_pictures.h"
#include "zenpando/beautify/apply/memory/covers/line_above_title.h"
#include "zenpando/beautify/apply/memory/covers/parted_title.h"
#include "zenpando/beautify/apply/memory/covers/pictures_on_edges.h"
#include "zenpando/beautify/apply/memory/covers/regained_crops.h"
#include "zenpando/beautify/apply/memory/covers/regained_gaps.h"
#include "zenpando/beautify/apply/memory/covers/regained_icons.h"
#include "zenpando/beautify/apply/memory/covers/regained_order.h"
#include "zenpando/beautify/apply/memory/covers/regained_title.h"
#include "zenpando/beautify/apply/memory/covers/room_below_title.h"
#include "zenpando/beautify/apply/memory/covers/room_beside_drawings.h"
#include "zenpando/beautify/apply/memory/covers/sign_boards.h"
#include "zenpando/beautify/apply/memory/covers/signs_by_title.h"
#include "zenpando/beautify/apply/memory/covers/sunk_art.h"
#include "zenpando/beautify/apply/memory/covers/title_at_foot.h"
#include "zenpando/beautify/apply/memory/covers/title_breaks.h"
#include "zenpando/beautify/apply/memory/logos/keptlogos.h"
#include "zenpando/beautify/apply/memory/logos/logo_by_title.h"
#include "zenpando/beautify/apply/memory/words/regained_sizes.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

// 0 stands for a slide without a title as well as for a title without text.
static int linesOfTitle(_Slide& slide)
{
    const Shape* title = titlePlaceholderOf(slide.shapes());
    return title && title->drawing().hasText() ? int(linesWithWords(*title->drawing().textBody()).size()) : 0;
}

// Those of the former layout, which stand on the slide itself now.
static void takeMarksToQuotes(_Slide& former, _Slide& now)
{
    // Nothing happens unless the new slide has a text with the tag of a kept logo that consists of
    // quotation marks.
    if (std::ranges::any_of(now.shapes().range(), [](Shape* shape) {
            return shape->tags().contains(theme_color::keptLogoTag) && shape->drawing().hasText() &&
                   areQuotationMarks(shape->textFrame().textRange().text());
        }))
        KeptLogos(former).keepMarksAtQuotes(now);
}

HRESULT regainCover(_Slide& former, _Slide& now)
{
    HRESULT code = regainCrops(former, now);
    if (!failed(code))
        code = bringFramesAlong(former, now);
    if (!failed(code))
        code = partTitle(former, now);
    if (failed(code))
        return code;
    // Made before the steps below move anything and used again near the end, when the words have
    // their places.
    const SignsByTitle signs(former, now);
    // Taken once, so that both calls of regainSizes and sinkArtBelowWords go by the same sizes.
    const TextSizes sizes = sizesBeforeLooks(former);
    const int titleLines = linesOfTitle(former);
    regainSteps(former, now);
    regainWeights(former, now);
    regainStress(former, now);
    regainOrder(former, now);
    closeUpToTitle(now);
    putLogoAboveTitle(former, now);
    raiseTitleOfFullCover(now);
    regainSizes(sizes, now, titleLines);
    regainTitleLine(former, now);
    // Gaps are counted in heights of letters, so the sizes have to be set before.
    regainGaps(former, now);
    regainSizes(sizes, now, titleLines); // lines that have left the foot of the page may have found room
    levelLines(former, now);
    closeGapOfShortTitle(now);
    sinkArtBelowWords(sizes, former, now);
    lowerTitleToFoot(former, now);
    regainLineAboveTitle(former, now);
    keepLogoByTitle(former, now);
    regainIcons(former, now);
    keepAirBesideTitle(former, now);
    breakTitleBetweenPhrases(now);
    keepAirAbovePictures(former, now);
    // Looks for room between the words as they stand now, which is why it follows the steps that
    // set sizes, gaps and breaks.
    putBackOnEdges(now);
    alignLabelsAgain(former, now);
    alignFreedPictures(former, now);
    takeRoomBesideDrawings(former, now);
    signs.bringBack();
    takeMarksToQuotes(former, now);
    code = bringSignBoards(former, now);
    return failed(code) ? code : moveCrossedSketches(former, now);
}
