/*
 * Notes by id, before an apply, which marks and logos belong near the words of a title, and
 * afterwards moves the title out of their way. The constructor takes the notes from the slide as
 * it is, and keepClear looks the ids up again later, so what is gone by then adds nothing to a
 * sign. giveWay then changes the title's frame and leaves the sign alone.
 */
#include "zenpando/beautify/apply/layout/title_signs.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/apply/layout/content_room.h"
#include "zenpando/beautify/apply/memory/words/marks_beside.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"

using namespace BEAUTIFYDOCUMENT;

// Beside it, before it or below it.
static void giveWay(Shape& title, const QRectF& sign)
{
    constexpr double near = 6, gap = 8; // points
    // The six points of air count at the left and right; above and below, the words may come as
    // close as touching.
    const auto isClear = [&] { return !shapeWordBounds(title).intersects(sign.adjusted(-near, 0, near, 0)); };
    if (sign.isEmpty() || isClear())
        return;
    const QRectF frame = title.frame(), words = shapeWordBounds(title);
    const int lines = title.textFrame().textRange().lineCount();
    const auto fitsIn = [&](const QRectF& room) {
        return succeeded(title.page().presentation().transactionTool().change([&] {
            title.setFrame(room);
            // A narrower frame may wrap the words anew, so they are laid out before their lines
            // are counted.
            title.drawing().textBody()->layoutNow();
            const bool fits = title.textFrame().textRange().lineCount() <= lines &&
                              !textOverflowsFrame(&title.drawing()) && isClear();
            return fits ? S_OK : E_FAIL;
        }));
    };
    // Each try starts from the first frame. With words from 100 and a sign that ends at 140, the
    // left edge moves by 140 + 8 - 100 = 48 points.
    if (!fitsIn(frame.adjusted(sign.right() + gap - words.left(), 0, 0, 0)) &&
        !fitsIn(frame.adjusted(0, 0, sign.left() - gap - frame.right(), 0)))
        fitsIn(frame.adjusted(0, sign.bottom() + gap - words.top(), 0, 0));
}

TitleSigns::TitleSigns(_Slide& slide)
{
    Shape* title = titleOf(slide);
    if (!title || !shapeHasText(title))
        return;
    const QRectF words = shapeWordBounds(*title);
    std::vector<int> marks;
    for (const Shape* mark : marksBeside(*title, slide.shapes().range().shapes()))
        marks.push_back(mark->id());
    m_signs.push_back(marks);
    // A logo that overlapped the words from the start is not noted, so the title keeps that
    // overlap.
    for (const Shape* shape : slide.shapes().range())
        if (isLogo(*shape) && !shape->frame().intersects(words))
            m_signs.push_back({shape->id()});
}

void TitleSigns::keepClear(_Slide& slide) const
{
    Shape* title = titleOf(slide);
    if (!title || !shapeHasText(title))
        return;
    for (const std::vector<int>& parts : m_signs) {
        QRectF sign;
        for (const int id : parts)
            if (Shape* part = slide.shapes().findById(id))
                sign |= seenRect(*part);
        giveWay(*title, sign);
    }
}
