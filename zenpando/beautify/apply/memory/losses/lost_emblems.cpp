/*
 * Compares a slide with the same slide in its new look and tells whether a small sign has gone. A
 * sign may be a few characters on a small filled shape, characters far larger than the rest on a
 * panel, or a drawing of the layout beside words. The first two are searched for by the same
 * functions on both slides, and the results are compared as text. The drawing is taken from the
 * former layout and looked up on the new slide by its picture. Text signs matter on a first or
 * last slide alone.
 */
#include "zenpando/beautify/apply/memory/losses/lost_emblems.h"

#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/beautify/apply/memory/logos/seen_pages.h"
#include "zenpando/beautify/apply/memory/losses/lost_photos.h"
#include "zenpando/beautify/apply/memory/words/shown_paragraphs.h"
#include "zenpando/document/pictures/signs.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slide_kinds.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

constexpr int longestSign = 3; // letters

// The shape must contain the whole place of the words; one that they stick out of doesn't count.
static bool standsOnOneOf(const DrawingShapes& shapes, const QRectF& words, double largest) // of the page
{
    return std::ranges::any_of(shapes, [&](const drawing::AbstractShape* leaf) {
        return !leaf->api().isPlaceholder() && leaf->api().fill() && isShown(leaf->api()) &&
               page_shares::shareOfPage(leaf->api()) < largest && seenFrame(leaf->api()).contains(words);
    });
}

// A sign or a number in a small shape of its own, which the layout may have for it.
static QString seal(_Slide& slide, const QString& letters = {})
{
    constexpr double largest = 0.05; // of the page
    DrawingShapes shapes = collectSlideShapes(slide.shapes(), Collect::Leaves);
    // Copied before the layout's shapes join: those may lie under a sign, but their own texts must
    // not be taken for one.
    const DrawingShapes texts = shapes;
    if (slide.layout() && slide.displayMasterShapes() != TriFalse)
        for (drawing::AbstractShape* leaf : collectSlideShapes(slide.layout()->shapes(), Collect::Leaves))
            shapes.push_back(leaf);
    for (const drawing::AbstractShape* text : texts) {
        const QString words =
            text->hasText() && isShown(text->api()) ? text->textBody()->text().simplified() : QString();
        const QRectF place = words.isEmpty() ? QRectF() : shapeWordBounds(text->api());
        // Without given letters any short text will do; with them, just the same text counts.
        if (!words.isEmpty() && words.size() <= longestSign && (letters.isEmpty() || words == letters) &&
            standsOnOneOf(shapes, place, largest))
            return words;
    }
    return {};
}

// It would be a stray letter among the lines of a cover or an end.
static bool losesSeal(_Slide& former, _Slide& now)
{
    const QString letters = isFirstOrLast(former) ? seal(former) : QString();
    // The same letters as a plain line of the new slide, with no small shape under them, count as
    // lost.
    return !letters.isEmpty() && seal(now, letters).isEmpty();
}

static bool isSign(const QString& words) // where a word may have two letters
{
    // So "A" and "24%" are signs, but "Hi" isn't.
    return words.size() == 1 ||
           (words.size() <= longestSign && std::ranges::none_of(words, [](QChar one) { return one.isLetter(); }));
}

// On a panel beside the words, and far larger than they are: it takes the place of a picture.
static QString largeSign(_Slide& slide)
{
    constexpr double farLarger = 2;
    constexpr double largest = 0.6; // of the page
    const auto sizeOf = [](const ShownParagraph& one) { return one.range.characters(0, 1).font().size(); };
    const std::vector<ShownParagraph> all = shownParagraphs(slide);
    const auto sign = std::ranges::max_element(all, {}, sizeOf);
    // Compares addresses, so that the sign isn't its own rival. Beside a sign of size 60, a text
    // of 30 is allowed and one of 31 is a rival.
    const auto isRival = [&](const ShownParagraph& one) {
        return &one != &*sign && farLarger * sizeOf(one) > sizeOf(*sign);
    };
    // The check for an empty slide has to come first, since the next one reads the sign.
    if (sign == all.end() || !isSign(sign->words) || std::ranges::any_of(all, isRival))
        return {};
    const bool isOnPanel = standsOnOneOf(collectSlideShapes(slide.shapes(), Collect::Leaves), sign->place(), largest);
    return isOnPanel ? sign->words : QString();
}

bool losesLargeSign(_Slide& former, _Slide& now)
{
    const QString sign = isFirstOrLast(former) ? largeSign(former) : QString();
    return !sign.isEmpty() && largeSign(now) != sign;
}

bool losesEmblem(_Slide& former, _Slide& now)
{
    // A layout that many slides share, or whose shapes the slide hides, has no emblem to lose.
    if (!former.layout() || former.displayMasterShapes() == TriFalse || isOfOurDesign(former) ||
        !isOfFew(former, [&](_Slide& slide) { return slide.layout() == former.layout(); }))
        return false;
    if (losesSeal(former, now))
        return true;
    // Titles are left out, so a drawing that stands beside the title alone isn't an emblem here.
    std::vector<QRectF> texts;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(former.shapes(), Collect::Leaves))
        if (leaf->hasText() && isShown(leaf->api()) && !leaf->api().isTitle())
            texts.push_back(shapeWordBounds(leaf->api()));
    return std::ranges::any_of(former.layout()->shapes().range(), [&](Shape* shape) {
        return isShown(*shape) && isEmblem(*shape) &&
               std::ranges::any_of(texts, [&](const QRectF& words) { return isBesideEmblem(words, *shape); }) &&
               !seen_pages::isShownOn(now, seen_pages::pictureOf(shape->drawing()));
    });
}
