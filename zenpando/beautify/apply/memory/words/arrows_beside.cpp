/*
 * Measures how much room the words of a label leave to the arrows at their height, and tells
 * whether a change of the text has used it up. The frames from arrowsOn go into spacesToArrows,
 * which needs a label with a text body. Its results from before and after the change are then
 * compared by runsIntoArrow, one paragraph at a time.
 */
#include "zenpando/beautify/apply/memory/words/arrows_beside.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

static constexpr double air = 4; // points

std::vector<QRectF> arrowsOn(SlideBase& page)
{
    std::vector<QRectF> arrows;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(page.shapes(), Collect::Leaves))
        if (!leaf->hasText() && isShown(leaf->api()) && isArrow(leaf->api()))
            arrows.push_back(thickened(leaf->api().frame()));
    return arrows;
}

std::vector<double> spacesToArrows(const drawing::AbstractShape& label, const std::vector<QRectF>& arrows)
{
    const text::TextBody& body = *label.textBody();
    std::vector<double> spaces(size_t(body.paragraphCount()), 2 * air); // and more is all the same
    if (arrows.empty())
        return spaces;
    const std::vector<text::TextSpan> spans = linesWithWords(body);
    const std::vector<QRectF> lines = seenLines(label);
    // Lines and spans are matched by index, so both calls must give the same lines in the same
    // order.
    for (size_t i = 0; i < lines.size(); ++i) {
        const QRectF& line = lines[i];
        // The lines of a paragraph share one entry, which keeps the smallest space.
        double& space = spaces[size_t(body.paragraphAt(spans[i].start))];
        // A line from 100 to 200 and an arrow from 203 to 250 give max(0, 3, -150) = 3. Where they
        // overlap, both differences are negative and 0 is left.
        for (const QRectF& arrow : arrows)
            if (line.top() < arrow.bottom() && arrow.top() < line.bottom())
                space = std::min(space, std::max({0.0, arrow.left() - line.right(), line.left() - arrow.right()}));
    }
    return spaces;
}

// A space of 3 counts if it was 8 before, but not if it was 3.5, as the words were about that
// close already.
bool runsIntoArrow(double space, double spaceBefore)
{
    constexpr double clearly = 1; // points
    return space < air && spaceBefore - space >= clearly;
}
