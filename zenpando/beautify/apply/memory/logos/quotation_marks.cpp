#include "zenpando/beautify/apply/memory/logos/quotation_marks.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <QLineF>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

static std::vector<QuoteAtMark> textsOn(_Slide& slide)
{
    std::vector<QuoteAtMark> texts;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const QString words = leaf->hasText() ? wordsApartFromFields(*leaf->textBody()) : QString();
            !words.isEmpty() && isShown(leaf->api()))
            texts.push_back({words, shapeWordBounds(leaf->api())});
    return texts;
}

bool areQuotationMarks(const QString& words)
{
    return std::ranges::all_of(words, [](QChar letter) {
        return letter.isSpace() || QStringLiteral("\"'\u201C\u201D\u2018\u2019").contains(letter);
    });
}

QuoteAtMark quoteAt(const QRectF& mark, _Slide& slide)
{
    const std::vector<QuoteAtMark> texts = textsOn(slide);
    const auto largest = std::ranges::max_element(
        texts, {}, [](const QuoteAtMark& text) { return text.place.width() * text.place.height(); });
    if (largest == texts.end())
        return {};
    QuoteAtMark quote = *largest;
    quote.ends = mark.center().x() > quote.place.center().x();
    return quote;
}

QRectF placeAtQuote(const QRectF& mark, const QuoteAtMark& quote, _Slide& slide)
{
    constexpr double same = 5, gap = 6; // points
    const std::vector<QuoteAtMark> texts = textsOn(slide);
    const auto now = std::ranges::find(texts, quote.words, &QuoteAtMark::words);
    if (now == texts.end() || QLineF(now->place.center(), quote.place.center()).length() < same)
        return mark;
    QRectF place = mark;
    if (quote.ends)
        place.moveBottomLeft(now->place.bottomRight() + QPointF(gap, 0));
    else
        place.moveTopRight(now->place.topLeft() - QPointF(gap, 0));
    const bool isFree =
        QRectF({}, slide.size()).contains(place) &&
        std::ranges::none_of(texts, [&](const QuoteAtMark& text) { return text.place.intersects(place); });
    return isFree ? place : QRectF();
}
