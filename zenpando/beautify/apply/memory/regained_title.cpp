/*
 * Puts a cover's title that a look has broken into lines back on one line, by widening its frame
 * up to the page's rim. This is tried inside a transaction step, which reports failure if the
 * title still breaks or gets in the way of the cover's other words.
 */
#include "zenpando/beautify/apply/memory/regained_title.h"

#include "zenpando/beautify/apply/memory/cover_words.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>

static Shape* titleOf(const std::vector<Shape*>& texts)
{
    const auto title = std::ranges::find_if(texts, &Shape::isTitle);
    return title == texts.end() ? nullptr : *title;
}

static int lineCount(const Shape& shape)
{
    // The count is also read right after the frame has changed, so the layout is brought up to
    // date first.
    shape.drawing().textBody()->layoutNow();
    return shape.textFrame().textRange().lineCount();
}

// Its words stay where they begin, or about their middle.
static QRectF widestFrame(const Shape& title)
{
    constexpr double rim = 0.06; // of the page
    const double width = title.page().size().width(), left = rim * width, right = width - left;
    const int alignment = title.textFrame().textRange().paragraphFormat().alignment();
    QRectF frame = title.frame();
    if (alignment == AlignCenter) {
        // Grows equally to both sides, as far as the nearer rim allows. On a page 960 wide the
        // rims are at 57.6 and 902.4: a title from 300 to 500 has its middle at 400, so half is
        // 342.4 and the frame becomes 57.6 to 742.4. A frame that is wider already stays as it is.
        const double half = std::min(frame.center().x() - left, right - frame.center().x());
        return frame.adjusted(-std::max(0.0, half - frame.width() / 2), 0, std::max(0.0, half - frame.width() / 2), 0);
    }
    if (alignment == AlignRight)
        frame.setLeft(std::min(frame.left(), left));
    else
        frame.setRight(std::max(frame.right(), right));
    return frame;
}

void regainTitleLine(_Slide& former, _Slide& now)
{
    const Shape* before = titleOf(textsOfCover(former));
    const CoverWords cover(now);
    Shape* title = titleOf(cover.texts());
    // Spaces and breaks are evened out before the comparison, so a title counts as the same when
    // only its breaks differ.
    if (!before || !title || lineCount(*before) > 1 || lineCount(*title) < 2 ||
        before->textFrame().textRange().text().simplified() != title->textFrame().textRange().text().simplified())
        return;
    now.presentation().transactionTool().change([&] {
        // Taken before the frame changes, since isClear needs the state from before the attempt.
        const std::vector<QRectF> places = cover.places();
        const HRESULT code = title->setFrame(widestFrame(*title));
        return !failed(code) && lineCount(*title) == 1 && cover.isClear(places) ? S_OK : E_FAIL;
    });
}
