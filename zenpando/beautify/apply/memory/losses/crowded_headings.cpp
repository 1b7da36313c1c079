/*
 * Tells whether a heading that had air around it now stands almost against one of the user's
 * filled shapes. Headings are matched by their words and shapes by their id, so something that is
 * on one of the two slides alone doesn't count.
 */
#include "zenpando/beautify/apply/memory/losses/crowded_headings.h"

#include "zenpando/beautify/apply/memory/words/shown_paragraphs.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/page_art.h"

#include "host/document/shape.h"
#include "host/document/slide.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

bool crowdsHeading(_Slide& former, _Slide& now)
{
    constexpr double close = 0.6, apart = 1.5; // in heights of its line
    const std::vector<ShownParagraph> before = shownParagraphs(former);
    return std::ranges::any_of(shownParagraphs(now), [&](const ShownParagraph& heading) {
        const auto same = std::ranges::find(before, heading.words, &ShownParagraph::words);
        if (!heading.shape->isTitle() || same == before.end())
            return false;
        const QRectF was = same->place(), is = heading.place();
        const double line = is.height() / heading.range.lineCount();
        return std::ranges::any_of(now.shapes().range(), [&](const Shape* shape) {
            const Shape* same = former.shapes().findById(shape->id());
            // Both gaps are measured in lines of the new heading: at 40 points a line, the shape
            // must be nearer than 24 now and have been farther than 60 before.
            return same && isShown(*shape) && !shape->isPlaceholder() && shape->fill() &&
                   gapBetween(is, shape->frame()) < close * line && gapBetween(was, same->frame()) > apart * line;
        });
    });
}
