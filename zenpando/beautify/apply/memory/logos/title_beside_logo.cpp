#include "zenpando/beautify/apply/memory/logos/title_beside_logo.h"

#include "zenpando/beautify/apply/memory/logos/free_places.h"
#include "zenpando/beautify/apply/memory/words/own_letters.h"
#include "zenpando/beautify/apply/memory/words/seencontent.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

// Its words go on beginning where they do, or stand in the middle.
static QRectF roomBeside(const QRectF& logo, const Shape& title)
{
    constexpr double gap = 12; // points
    const QRectF room = title.frame();
    const double before = logo.right() + gap - room.left(), behind = room.right() - (logo.left() - gap);
    const int alignment = title.textFrame().textRange().paragraphFormat().alignment();
    if (alignment == AlignCenter)
        return room.adjusted(std::min(before, behind), 0, -std::min(before, behind), 0);
    return alignment == AlignRight ? room.adjusted(before, 0, 0, 0) : room.adjusted(0, 0, -behind, 0);
}

void keepTitleOff(const QRectF& logo, _Slide& slide)
{
    constexpr double narrowest = 0.7; // of its place
    constexpr double smallest = 0.85; // of its letters
    for (Shape* title : slide.shapes().range()) {
        if (!title->isTitle() || !isShown(*title) || title->rotation() != 0 || isFree(logo, {shapeWordBounds(*title)}))
            continue;
        const QRectF room = roomBeside(logo, *title);
        if (room.width() < narrowest * title->width())
            continue;
        const SeenContent before(slide);
        const double size = shownSizeOf(*title);
        const int lines = title->textFrame().textRange().lineCount();
        slide.presentation().transactionTool().change([&] {
            title->setFrame(room);
            title->drawing().textBody()->layoutNow();
            const bool fits = !textOverflowsFrame(&title->drawing()) && shownSizeOf(*title) >= smallest * size &&
                              title->textFrame().textRange().lineCount() <= lines &&
                              isFree(logo, {shapeWordBounds(*title)});
            return fits && before.wordsLostIn(SeenContent(slide)).isEmpty() ? S_OK : E_FAIL;
        });
    }
}
