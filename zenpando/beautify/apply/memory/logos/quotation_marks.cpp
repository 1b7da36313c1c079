/*
 * Finds the text that a large quotation mark belongs to and lets the mark follow when that text
 * has moved. quoteAt has to run before the move and keeps the quote's words, place and frame;
 * placeAtQuote looks the text up again by those words and turns the difference into a way for the
 * mark. Both read the slide through textsOn, so they see the same kind of text. The slide itself
 * isn't changed: the caller gets a rectangle, which is empty where there is no room.
 */
#include "zenpando/beautify/apply/memory/logos/quotation_marks.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

struct SeenText : QuoteAtMark {
    std::vector<QRectF> lines;
};

} // namespace

static std::vector<SeenText> textsOn(_Slide& slide)
{
    std::vector<SeenText> texts;
    // Since areQuotationMarks is true for an empty string as well, this one test drops marks,
    // empty boxes and shapes without text.
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const QString words = leaf->hasText() ? wordsApartFromFields(*leaf->textBody()) : QString();
            !areQuotationMarks(words) && isShown(leaf->api()))
            texts.push_back({{words, shapeWordBounds(leaf->api()), leaf->api().frame()}, seenLines(*leaf)});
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
    constexpr double large = 0.4; // of the one that takes most room
    std::vector<SeenText> texts = textsOn(slide);
    if (texts.empty())
        return {};
    const auto roomOf = [](const QuoteAtMark& text) { return text.place.width() * text.place.height(); };
    // Measured before texts are dropped, so one that lies beyond the mark still sets the bar: with
    // 400 by 100 points as the largest, a text under 16000 square points goes.
    const double most = roomOf(*std::ranges::max_element(texts, {}, roomOf));
    const auto endsAt = [&](const QuoteAtMark& text) { return mark.center().x() > text.place.center().x(); };
    std::erase_if(texts, [&](const QuoteAtMark& text) { // a quote doesn't begin below the mark that ends it
        const bool isBeyond = endsAt(text) ? text.place.top() > mark.bottom() : text.place.bottom() < mark.top();
        return isBeyond || roomOf(text) < large * most;
    });
    if (texts.empty())
        return {};
    // A gap counts as zero where mark and text overlap in that direction; 30 points across and 40
    // down give 50. Copying into a QuoteAtMark leaves the lines behind.
    QuoteAtMark quote = *std::ranges::min_element(texts, {}, [&](const QuoteAtMark& text) {
        const double across = std::max({text.place.left() - mark.right(), mark.left() - text.place.right(), 0.0});
        const double down = std::max({text.place.top() - mark.bottom(), mark.top() - text.place.bottom(), 0.0});
        return std::hypot(across, down);
    });
    quote.ends = endsAt(quote);
    return quote;
}

QRectF placeAtQuote(const QRectF& mark, const QuoteAtMark& quote, _Slide& slide)
{
    constexpr double same = 5, gap = 6, furthest = 15; // points
    constexpr double air = 0.6;                        // above a mark, in its line
    const std::vector<SeenText> texts = textsOn(slide);
    const auto now = std::ranges::find(texts, quote.words, &QuoteAtMark::words);
    if (now == texts.end() || now->lines.empty())
        return mark;
    // An end mark follows the right and bottom edges and an opening one the left and top, so a
    // quote that has become narrower or lower still carries its mark along.
    const QPointF way =
        quote.ends ? QPointF(now->frame.right() - quote.frame.right(), now->place.bottom() - quote.place.bottom())
                   : QPointF(now->frame.left() - quote.frame.left(), now->place.top() - quote.place.top());
    if (std::max(std::abs(way.x()), std::abs(way.y())) < same)
        return mark;
    QRectF place = mark.translated(way), beside = mark;
    if (quote.ends)
        beside.moveBottomLeft({now->lines.back().right() + gap, now->lines.back().center().y()});
    else
        beside.moveTopRight(now->lines.front().topLeft() - QPointF(gap, 0));
    const bool isAside = std::abs(way.x()) > same; // where its lines may be narrower
    // Keeps an opening mark from being left too far behind: with words that begin at 200, a right
    // edge at 170 moves to 185.
    if (isAside && !quote.ends)
        place.moveBottomRight({std::max(place.right(), now->place.left() - furthest),
                               std::max(place.bottom(), now->place.top() - furthest)});
    // Of a mark 100 high the upper 60 may overlap a line, yet the whole mark must lie on the page.
    const auto isFree = [&](const QRectF& one) {
        const QRectF drawn = one.adjusted(0, air * one.height(), 0, 0);
        return QRectF({}, slide.size()).contains(one) && std::ranges::none_of(texts, [&](const SeenText& text) {
                   return std::ranges::any_of(text.lines, [&](const QRectF& line) { return line.intersects(drawn); });
               });
    };
    const bool endsLastLine = isAside && quote.ends; // farther away, it would end what stands below
    for (const QRectF& one : {endsLastLine ? beside : place, endsLastLine ? place : beside})
        if (isFree(one))
            return one;
    return {};
}
