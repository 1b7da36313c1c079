/*
 * Makes room for words on a template's filled cards, first by stretching the layout and then by
 * shrinking letters. Both entry points take a snapshot of the slide's parts without the title, and
 * leave slides with pictures, tables or charts alone. The measure is a ratio, so the cards' points
 * and the room's twips never mix. Layout comes before text sizes, since those depend on the space
 * that the words then have.
 */
#include "zenpando/beautify/apply/layout/card_air.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "zenpando/beautify/apply/layout/text_sizes.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_placement.h"
#include "zenpando/document/units/kpandobeautifyunit.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr float nearly = 0.9f; // as large

struct Parts { // all but the title
    explicit Parts(_Slide& slide)
    {
        for (drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
            Shape& api = shape->api();
            if (!KBeautifyShapeUnit(&api).isBeautifyUnit() || api.isTitle())
                continue;
            hasObject |= shape->isPicture() || api.table() || api.hasChart();
            all.push_back(&api);
            if (shape->hasText())
                texts.push_back(&api);
            else if (api.fillFormat().visible() == TriTrue)
                cards.append(api.frame());
        }
    }

    // By how much the fullest card is too low, with air above and below the words, in their first line.
    double missingHeight(double air) const
    {
        // Starts at 1, so cards with enough air ask for no change. Words 80 high with a first line
        // of 20, air 0.5 and a card of 90 give (80 + 20) / 90, about 1.11. The largest ratio wins,
        // because the cards grow together.
        double growth = 1;
        for (const QRectF& card : cards) {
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
        return growth;
    }

    bool hasObject = false;
    std::vector<Shape*> all, texts;
    QVector<QRectF> cards;
};

} // namespace

HRESULT giveTextsRoom(_Slide& slide, const QRectF& room, float formerSize)
{
    const Parts parts(slide);
    const QRectF own = ShapeRange(parts.all).outerRectangle();
    // Letters count as smaller below nine tenths of their former size: with 20 before, from just
    // under 18. Otherwise just the top is raised to the room's.
    const bool isSmaller = usualTextSize(slide) < nearly * formerSize;
    QRectF given = own;
    given.setTop(std::min(own.top(), room.top()));
    if (isSmaller)
        given |= room;
    if (parts.hasObject || parts.all.empty() || given == own)
        return S_OK;
    HRESULT code = layoutShapesInRect(given, ShapeRange(parts.all));
    if (succeeded(code))
        code = setItemTextsAlike(slide, formerSize);
    return failed(code) ? code : growHeadedTexts(slide, formerSize);
}

HRESULT giveCardsAir(_Slide& slide, const QRectF& room, float formerSize)
{
    constexpr double air = 0.5, leastAir = 0.35;
    const Parts parts(slide);
    if (parts.hasObject)
        return S_OK;
    const QRectF own = ShapeRange(parts.all).outerRectangle();
    // The growth stops at the room's lower end. If the room ends above the cards' own bottom, the
    // height is no gain and the layout stays.
    const double height = std::min(parts.missingHeight(air) * own.height(), room.bottom() - own.top());
    HRESULT code = S_OK;
    if (height > own.height())
        code = layoutShapesInRect({own.topLeft(), QSizeF(own.width(), height)}, ShapeRange(parts.all));
    // True at first, so that the loop can begin; it ends once the shrinking reports that nothing
    // got smaller. The parts are read anew for each round, as the words' bounds have changed.
    // Letters shrink just below 0.35 of a line of air, though the cards aim at 0.5.
    bool areSmaller = true;
    while (succeeded(code) && areSmaller && Parts(slide).missingHeight(leastAir) > 1)
        code = shrinkItemTexts(slide, nearly * formerSize, &areSmaller);
    return code;
}
