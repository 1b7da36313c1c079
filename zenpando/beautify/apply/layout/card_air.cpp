#include "zenpando/beautify/apply/layout/card_air.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_placement.h"
#include "zenpando/document/units/kpandobeautifyunit.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

HRESULT giveCardsAir(_Slide& slide, const QRectF& room)
{
    constexpr double air = 0.5; // above and below the words, in their first line
    std::vector<Shape*> parts, texts;
    QVector<QRectF> cards;
    for (drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& api = shape->api();
        if (!KBeautifyShapeUnit(&api).isBeautifyUnit() || api.isTitle())
            continue;
        if (shape->isPicture() || api.table() || api.hasChart())
            return S_OK;
        parts.push_back(&api);
        if (shape->hasText())
            texts.push_back(&api);
        else if (api.fillFormat().visible() == TriTrue)
            cards.append(api.frame());
    }
    double growth = 1;
    for (const QRectF& card : std::as_const(cards)) {
        QRectF words; // of a heading and its text together
        double line = 0;
        for (const Shape* text : texts)
            if (const QRectF own = shapeWordBounds(*text); card.contains(own.center())) {
                words |= own;
                line = std::max(line, text->drawing().textBody()->layout().lineRectangle(0).height());
            }
        if (!words.isEmpty())
            growth = std::max(growth, (words.height() + 2 * air * twipsToPoints(line)) / card.height());
    }
    const QRectF own = ShapeRange(parts).outerRectangle();
    const double height = std::min(growth * own.height(), room.bottom() - own.top());
    return height > own.height() ? layoutShapesInRect({own.topLeft(), QSizeF(own.width(), height)}, ShapeRange(parts))
                                 : S_OK;
}
