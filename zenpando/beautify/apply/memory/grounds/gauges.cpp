/*
 * Copies small drawn shapes from the pages behind a slide onto it when marks of the former slide
 * lie on them, and takes the copies off again where the pages behind draw the same. A tag on each
 * copy ties the two halves together: bringing sets it, and removal and the questions about shapes
 * on gauges look for it. Copies and originals are matched by their place, so a copy that has been
 * moved away is no longer needless and stays.
 */
#include "zenpando/beautify/apply/memory/grounds/gauges.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <vector>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QString gaugeTag = QStringLiteral("GAUGE_OF_LAYOUT"); // on those that have come along

bool isDrawn(const Shape& shape)
{
    return isShown(shape) && !shape.isPlaceholder() && !shape.drawing().isPicture() && !shape.drawing().hasText() &&
           !shape.drawing().isGroup() && (shape.fill() || shape.line().isVisible());
}

bool isSmall(const Shape& shape)
{
    // The area counts, so a long thin line is small too. On a 960 by 540 page the limit is 25920
    // square points; a case of 100 by 30 has 3000.
    constexpr double largest = 0.05; // of the page
    const QSizeF page = shape.page().size();
    return shape.width() * shape.height() < largest * page.width() * page.height();
}

bool isAt(const QRectF& place, const Shape& shape)
{
    constexpr double near = 1; // points
    // A straight line's frame lacks height or width, and QRectF::contains is false for such a
    // rectangle, so both are thickened. Containment is asked both ways, or a small shape within a
    // large one would pass for being at its place.
    const QRectF own = thickened(shape.frame()), other = thickened(place);
    return other.adjusted(-near, -near, near, near).contains(own) &&
           own.adjusted(-near, -near, near, near).contains(other);
}

std::vector<Shape*> gaugesOn(SlideBase& page)
{
    std::vector<Shape*> gauges = page.shapes().range().shapes();
    std::erase_if(gauges, [](Shape* shape) { return !shape->tags().contains(gaugeTag); });
    return gauges;
}

bool isOnAny(const std::vector<Shape*>& gauges, const Shape& shape)
{
    return std::ranges::any_of(
        gauges, [&](const Shape* gauge) { return thickened(gauge->frame()).contains(thickened(shape.frame())); });
}

// A disc below another one of its size is no case.
bool holds(const Shape& gauge, const QRectF& mark)
{
    // A bar of 7 by 22 has 154 of the 3000 square points of a 100 by 30 case and is a mark. A disc
    // of 20 by 20 on its like has 400, not less than 320, and is none.
    constexpr double mostly = 0.8; // of the gauge
    return gauge.frame().contains(mark) && mark.width() * mark.height() < mostly * gauge.width() * gauge.height();
}

// With what is joined to them, as a battery's pole.
std::vector<Shape*> gaugesAmong(const std::vector<Shape*>& art, const std::vector<QRectF>& marks)
{
    constexpr double touching = 1; // points
    std::vector<Shape*> gauges = art;
    std::erase_if(gauges, [&](const Shape* shape) {
        return std::ranges::none_of(marks, [&](const QRectF& mark) { return holds(*shape, mark); });
    });
    // Joins are tested against the shapes that hold marks, not against what has joined them, so a
    // chain of touching shapes isn't followed past its first link.
    const std::vector<Shape*> whole = gauges;
    const auto isJoined = [&](const Shape* part) {
        return std::ranges::any_of(whole, [&](const Shape* gauge) {
            const QRectF around = gauge->frame().adjusted(-touching, -touching, touching, touching);
            // Without the limit on size, a long rule that touches a case would come along with it.
            return around.intersects(part->frame()) && part->width() <= gauge->width() &&
                   part->height() <= gauge->height();
        });
    };
    std::vector<Shape*> all;
    std::ranges::copy_if(art, std::back_inserter(all), isJoined);
    return all;
}

// An empty case shows the page, in any look.
HRESULT openToPage(Shape& copy, _Slide& former)
{
    constexpr int alike = 8; // of 255
    const drawing::SchemeColorInterpreter theme = former.themeAgent().interpreter();
    const drawing::Fill page = pageOfGround(former).background().item(1)->fill(), own = copy.fill();
    // Without a visible line a copy would vanish together with its fill, so it keeps the fill
    // then.
    const bool isEmpty = page.kind() == drawing::FillType::Solid && own.kind() == drawing::FillType::Solid &&
                         copy.line().isVisible() &&
                         differenceBetween(page.color().toRgb(theme), own.color().toRgb(theme)) < alike;
    return isEmpty ? copy.setFill(drawing::Fill(drawing::FillType::None)) : S_OK;
}

} // namespace

HRESULT bringGauges(_Slide& former, _Slide& slide)
{
    std::vector<QRectF> marks;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(former.shapes(), Collect::Leaves))
        if (isDrawn(leaf->api()) && isSmall(leaf->api()))
            marks.push_back(leaf->api().frame());
    // Read before the copying: an original whose copy is on the slide from an earlier call isn't
    // copied again.
    const std::vector<Shape*> known = gaugesOn(slide);
    for (SlideBase* page = &former; page->displayMasterShapes() != TriFalse && page->parentPage();) {
        page = page->parentPage();
        std::vector<Shape*> art = page->shapes().range().shapes();
        std::erase_if(art, [](const Shape* shape) { return !isDrawn(*shape) || !isSmall(*shape); });
        std::vector<Shape*> gauges = gaugesAmong(art, marks);
        std::erase_if(gauges, [&](const Shape* shape) {
            return std::ranges::any_of(known, [&](const Shape* one) { return isAt(shape->frame(), *one); });
        });
        ShapeRange copies;
        if (const HRESULT code =
                gauges.empty() ? S_OK : ShapeRange(gauges).copyTo(slide, ShapeRange::KeepLook, &copies);
            failed(code))
            return code;
        // Each copy goes to the very back, so the last is moved first: with A below B, B goes
        // down, then A below it. Pages further behind have their turn later, and their copies end
        // up lower still.
        for (int number = copies.count(); number > 0; --number) {
            Shape& copy = *copies.item(number);
            HRESULT code = markAsGauge(copy);
            if (!failed(code))
                code = copy.zOrder(Shape::ToBack);
            if (!failed(code))
                code = openToPage(copy, former);
            if (failed(code))
                return code;
        }
    }
    return S_OK;
}

HRESULT removeNeedlessGauges(_Slide& slide)
{
    std::vector<Shape*> needless = gaugesOn(slide);
    // Size isn't asked here. The lines that LayoutRules draws bear the same tag and are taken off
    // by this comparison too.
    std::vector<Shape*> art;
    for (SlideBase* page = &slide; page->displayMasterShapes() != TriFalse && page->parentPage();) {
        page = page->parentPage();
        std::ranges::copy_if(page->shapes().range(), std::back_inserter(art), [](Shape* one) { return isDrawn(*one); });
    }
    std::erase_if(needless, [&](const Shape* gauge) { // the user may have written on one
        return gauge->drawing().hasText() ||
               std::ranges::none_of(art, [&](const Shape* one) { return isAt(one->frame(), *gauge); });
    });
    return needless.empty() ? S_OK : ShapeRange(needless).remove();
}

HRESULT markAsGauge(Shape& copy)
{
    return copy.tags().add(gaugeTag, QStringLiteral("1"));
}

std::vector<Shape*> shapesOnGauges(SlideBase& page)
{
    const std::vector<Shape*> gauges = gaugesOn(page);
    std::vector<Shape*> shapes = page.shapes().range().shapes();
    // A gauge lies within its own frame, so the gauges themselves are among the result.
    std::erase_if(shapes, [&](const Shape* shape) { return !isOnAny(gauges, *shape); });
    return shapes;
}

bool isOnGauge(const Shape& shape)
{
    // Gathers the page's gauges at each call; for many shapes of a page, shapesOnGauges does so
    // once.
    return isOnAny(gaugesOn(shape.page()), shape);
}
