/*
 * Turns the places of a design round on one slide, for words that read from the right or a title
 * that follows a number on a picture. mirrorPlaces parts the slide's shapes into those of the look
 * and those left over from the user, drops art that came twice, and mirrors the rest together with
 * a layout changed for this slide. Shapes and layout change in one inner step, which fails as a
 * whole if the title finds no free place. The reading direction is settled after that, whether or
 * not the places were mirrored.
 */
#include "zenpando/theme/template/slide/mirrored_places.h"

#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/document/designs/changed_layouts.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_placement.h"
#include "zenpando/theme/template/slide/leftovers.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace theme_template
{

static bool isDrawn(Shape& shape)
{
    return !shape.isPlaceholder() && isDrawnOnly(shape);
}

// Texts and rules in the column go to the other side as they are, for words that go on beginning at its left.
static HRESULT mirror(const ShapeRange& shapes, const QRectF& column)
{
    // A thin shape without words counts as a rule and goes with the column; a higher one is art
    // and is mirrored.
    constexpr double thickest = 8; // points, of a rule
    std::vector<Shape*> others;
    for (Shape* shape : shapes) {
        const QRectF frame = shape->frame();
        const bool isInColumn = !column.isEmpty() && (shape->drawing().hasText() || frame.height() < thickest) &&
                                frame.left() > column.left() - 1 && frame.right() < column.right() + 1;
        if (!isInColumn) {
            others.push_back(shape);
            continue;
        }
        // The column as a whole lands where its mirror image would be, while its texts keep their
        // distance from its left edge. On a page 960 wide, a column from 50 to 450 moves by 960 -
        // 450 - 50 = 460, so a title and a rule that both began at 50 begin at 510.
        const double way = shape->page().size().width() - column.right() - column.left();
        if (const HRESULT code = shape->setLeft(float(frame.left() + way)); failed(code))
            return code;
    }
    return mirrorOnPage(ShapeRange(others));
}

// Other slides that share it may have their titles at the left.
static HRESULT takeMirroredLayout(_Slide& slide, const QRectF& column)
{
    // The column is part of the key, since a layout mirrored around another column has its shapes
    // elsewhere. An empty column gives "0:0", for a plain mirroring.
    const QString place = QStringLiteral("%1:%2").arg(column.left()).arg(column.width());
    return takeChangedLayout(slide, QStringLiteral("mirroredLayout"), place, [&](CustomLayout& layout) {
        std::vector<Shape*> shapes = layout.shapes().range().shapes();
        // Headers and footers stay where they are, as mirrorPlaces leaves them out on the slide
        // too.
        std::erase_if(shapes, [](const Shape* shape) { return isHeaderOrFooter(*shape); });
        return mirror(ShapeRange(shapes), column);
    });
}

// "04" on a picture of the user's, before the name of its section.
static bool standsBeforeTitle(Shape& number, const Shape& title, const std::vector<Shape*>& leftovers,
                              const FormerContent& former)
{
    // The title has moved by now, so its former place is looked up by its words. The number must
    // have ended to the left of that place and shared some height with it.
    const QRectF place = seenRect(number), was = former.placeOf(title.drawing().textBody()->text().trimmed());
    return number.drawing().hasText() && place.right() < was.left() && place.top() < was.bottom() &&
           place.bottom() > was.top() && std::ranges::any_of(leftovers, [&](Shape* other) {
               return other->drawing().isPicture() && other->frame().contains(place);
           });
}

// Measured by what is seen of each leftover, not by its frame.
static bool areFreeOf(const QRectF& words, const std::vector<Shape*>& leftovers)
{
    return std::ranges::none_of(leftovers, [&](Shape* shape) { return seenRect(*shape).intersects(words); });
}

// The same look for the second time: its art, which is mirrored already, has come once more.
static void removeFormerArt(std::vector<Shape*>& places, const FormerContent& former)
{
    std::vector<Shape*> repeated = places;
    std::erase_if(repeated, [&](Shape* shape) {
        // A shape goes if the slide held it before, it is mere drawing, and a new one has its name
        // and its size to the point. Places can't be compared, for the former one is mirrored.
        return !former.held(*shape) || !isDrawn(*shape) || std::ranges::none_of(places, [&](const Shape* other) {
            return !former.held(*other) && other->name() == shape->name() &&
                   other->frame().size().toSize() == shape->frame().size().toSize();
        });
    });
    for (Shape* shape : repeated) {
        std::erase(places, shape);
        shape->remove();
    }
}

void mirrorPlaces(_Slide& slide, const FormerContent& former)
{
    std::vector<Shape*> places, leftovers;
    // What the user brought along is never mirrored; it is what the title has to keep clear of.
    for (Shape* shape : slide.shapes().range())
        if (!isHeaderOrFooter(*shape))
            (former.isLeftIn(slide, *shape) ? leftovers : places).push_back(shape);
    Shape* title = titlePlaceholderOf(slide.shapes());
    const bool isFromTheRight = former.directions().areFromTheRight();
    // A title that touches nothing left over can stay at the left, even after a number.
    const bool comesAfterNumber = title && title->drawing().hasText() && !areFreeOf(seenRect(*title), leftovers) &&
                                  std::ranges::any_of(leftovers, [&](Shape* shape) {
                                      return standsBeforeTitle(*shape, *title, leftovers, former);
                                  });
    if (!slide.layout() || !(isFromTheRight || comesAfterNumber))
        return;
    // Has to come before mirroring, which would turn the former art round a second time and leave
    // two of each.
    removeFormerArt(places, former);
    // An empty column means that nothing counts as standing in it, and everything is mirrored.
    const QRectF column = isFromTheRight ? QRectF() : title->frame();
    if (!page_shares::groundPictureOf(slide)) // whose calm side is for the words
        slide.presentation().transactionTool().change([&] {
            const HRESULT code = mirror(ShapeRange(places), column);
            // Checked after the move, for the place is known only then. The failure undoes the
            // inner step, so the title goes back and the layout is left alone; former art that was
            // removed before it stays removed.
            if (failed(code) || (!isFromTheRight && !areFreeOf(seenRect(*title), leftovers)))
                return E_FAIL;
            return takeMirroredLayout(slide, column);
        });
    using Side = ReadingDirections::Side;
    former.directions().keep(slide, isFromTheRight ? Side::Right : Side::Former);
}

} // namespace theme_template
