#include "zenpando/beautify/apply/memory/colours/cards/outgrown_cards.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/font_sizes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_format.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/document/slides/visible_shapes.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;

namespace
{

bool isCard(const Shape& shape)
{
    return isShown(shape) && !shape.drawing().hasText() && shape.rotation() == 0 && !shape.isPlaceholder() &&
           shape.fill().kind() == drawing::FillType::Solid && shape.fill().transparency() == 0;
}

// The card on which most of the words lie, if they end below it.
Shape* cardOutgrownBy(const Shape& text, const DrawingShapes& leaves)
{
    constexpr double most = 0.7, over = 2; // of their height, points
    const QRectF words = shapeWordBounds(text);
    for (auto leaf = std::ranges::find(leaves, &text.drawing()); leaf != leaves.begin();) {
        Shape& card = (*--leaf)->api();
        const QRectF place = card.frame();
        if (!isCard(card) || !place.intersects(words))
            continue;
        const bool bearsThem = place.left() <= words.left() + over && place.right() >= words.right() - over &&
                               place.top() <= words.top() + over &&
                               place.bottom() - words.top() >= most * words.height();
        return bearsThem && place.bottom() < words.bottom() ? &card : nullptr;
    }
    return nullptr;
}

bool isReadOnBoth(_Slide& slide, const std::vector<QRgb>& card, const std::vector<QRgb>& below)
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    return std::ranges::any_of(std::array{Color::Text1, Color::Background1}, [&](auto plain) {
        const QRgb ink = Color(plain).toRgb(theme);
        return contrastOnGround(card, ink) >= drawing::readableContrast &&
               contrastOnGround(below, ink) >= drawing::readableContrast;
    });
}

// Nothing but words that lie between the card's sides already.
bool isFree(const QRectF& strip, const Shape& card, const DrawingShapes& leaves)
{
    constexpr double rim = 0.02, over = 2; // of the page's height, points
    const QRectF sides = card.frame().adjusted(-over, 0, over, 0);
    const auto isOnCard = [&](const QRectF& words) {
        return words.intersects(sides) && words.left() >= sides.left() && words.right() <= sides.right();
    };
    return strip.bottom() <= (1 - rim) * card.page().size().height() &&
           std::ranges::none_of(leaves, [&](const drawing::AbstractShape* leaf) {
               Shape& other = leaf->api();
               const bool isText = leaf->hasText() && !other.fill();
               const QRectF place = isText ? shapeWordBounds(other) : seenFrame(other);
               return &other != &card && isShown(other) && place.intersects(strip) && !place.contains(card.frame()) &&
                      !(isText && isOnCard(place));
           });
}

constexpr int samples = 100;

// A word may be a letter too long for its box, or a line too many. A caption stands below its sign.
bool looksOutOfBox(_Slide& slide, const Shape& text, const SlideGrounds& grounds)
{
    constexpr double over = 4, most = 2.5; // points, of its height
    const QRectF box = text.frame(), words = shapeWordBounds(text);
    const QRectF below(words.left(), box.bottom(), words.width(), words.bottom() - box.bottom());
    return below.height() > over && box.contains(words.center()) && words.height() < most * box.height() &&
           !isReadOnBoth(slide, grounds.colorsBehind(words & box, samples), grounds.colorsBehind(below, samples));
}

// Like boxes go on having like words.
HRESULT fitWordsIntoBoxes(_Slide& slide, const DrawingShapes& leaves)
{
    constexpr double same = 1; // point
    std::optional<SlideGrounds> grounds;
    DrawingShapes texts = leaves;
    std::erase_if(texts, [](const drawing::AbstractShape* leaf) {
        return !leaf->hasText() || !isShown(leaf->api()) || leaf->api().rotation() != 0 ||
               leaf->api().frame().isEmpty() || !getShapeTextFont(&leaf->api());
    });
    DrawingShapes outgrown = texts;
    std::erase_if(outgrown, [&](const drawing::AbstractShape* leaf) {
        if (shapeWordBounds(leaf->api()).bottom() <= leaf->api().frame().bottom())
            return true;
        if (!grounds)
            grounds.emplace(slide);
        return !looksOutOfBox(slide, leaf->api(), *grounds);
    });
    while (!outgrown.empty()) {
        const float size = getShapeTextFont(&outgrown.front()->api())->size();
        const auto isAlike = [&](const drawing::AbstractShape* leaf) {
            return getShapeTextFont(&leaf->api())->size() == size &&
                   std::ranges::any_of(outgrown, [&](const drawing::AbstractShape* other) {
                       return std::abs(other->api().height() - leaf->api().height()) < same;
                   });
        };
        DrawingShapes alike;
        std::ranges::copy_if(texts, std::back_inserter(alike), isAlike);
        std::erase_if(outgrown, [&](const drawing::AbstractShape* leaf) {
            return std::ranges::find(alike, leaf) != alike.end();
        });
        if (const HRESULT code = unifyAutoFitFontSize(alike); failed(code))
            return code;
    }
    return S_OK;
}

} // namespace

HRESULT growCardsToWords(_Slide& slide)
{
    constexpr double air = 4, same = 1; // points
    const DrawingShapes leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
    if (const HRESULT code = fitWordsIntoBoxes(slide, leaves); failed(code))
        return code;
    std::optional<SlideGrounds> grounds;
    for (const drawing::AbstractShape* leaf : leaves) {
        Shape& text = leaf->api();
        Shape* card = leaf->hasText() && isShown(text) && text.rotation() == 0 && !text.fill()
                          ? cardOutgrownBy(text, leaves)
                          : nullptr;
        if (!card)
            continue;
        const QRectF former = card->frame();
        const double more = shapeWordBounds(text).bottom() + air - former.bottom();
        const QRectF strip(former.left(), former.bottom() + same, former.width(), more);
        if (!grounds)
            grounds.emplace(slide);
        if (isReadOnBoth(slide, grounds->colorsBehind(former, samples), grounds->colorsBehind(strip, samples)))
            continue;
        std::vector<Shape*> level;
        for (const drawing::AbstractShape* other : leaves)
            if (const QRectF frame = other->api().frame(); isCard(other->api()) &&
                                                           std::abs(frame.top() - former.top()) < same &&
                                                           std::abs(frame.bottom() - former.bottom()) < same)
                level.push_back(&other->api());
        if (!std::ranges::all_of(level, [&](Shape* one) {
                return isFree(strip.translated(one->frame().left() - former.left(), 0), *one, leaves);
            }))
            continue;
        for (Shape* one : level)
            if (const HRESULT code = one->setFrame(one->frame().adjusted(0, 0, 0, more)); failed(code))
                return code;
    }
    return S_OK;
}
