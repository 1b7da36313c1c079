#include "zenpando/beautify/apply/memory/covers/room_below_title.h"

#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>
#include <numeric>

using namespace BEAUTIFYDOCUMENT;

std::vector<Shape*> placesBelowTitle(_Slide& slide)
{
    std::vector<Shape*> places;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->hasText() && leaf->textBody() && !isHeaderOrFooter(leaf->api()))
            places.push_back(&leaf->api());
    const auto title = std::ranges::find_if(places, [](const Shape* shape) { return shape->isTitle(); });
    const double top = title == places.end() ? slide.size().height() : (*title)->frame().center().y();
    std::erase_if(places, [top](const Shape* shape) { return !shape->placeholderSource() || shape->top() < top; });
    std::ranges::sort(places, {}, &Shape::top);
    return places;
}

void shareRoomBelowTitle(_Slide& slide)
{
    const std::vector<Shape*> places = placesBelowTitle(slide);
    const auto isTooSmall = [](const Shape* place) {
        return place->drawing().textBody()->shownFontScale() < 1 || place->textFrame().overflows() == TriTrue;
    };
    if (std::ranges::none_of(places, isTooSmall))
        return;

    std::vector<double> needs;
    for (Shape* place : places) {
        const TextFrame frame = place->textFrame();
        place->setFrame({place->left(), place->top(), place->width(), 4 * slide.size().height()});
        needs.push_back(shapeWordBounds(*place).height() + frame.marginTop() + frame.marginBottom() + 8);
    }
    double top = places.front()->top();
    const double room = std::max(needs.front() / 4, 0.9 * slide.size().height() - top);
    const double share = std::min(1.0, room / std::accumulate(needs.begin(), needs.end(), 0.0));
    for (size_t i = 0; i < places.size(); ++i) {
        places[i]->setFrame({places[i]->left(), top, places[i]->width(), needs[i] * share});
        top += needs[i] * share;
    }
}
