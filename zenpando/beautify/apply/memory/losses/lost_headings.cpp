/*
 * Compares the sizes of the paragraphs on a slide before and after its change of look. Both slides
 * are reduced to lists of text with the size of its first letter, and lines are matched by their
 * text. One question is whether a slide of few words has become small as a whole, another whether
 * the former largest text has lost its lead to another one. A simpler check, for single lines that
 * shrank to about half, also serves slides of contents.
 */
#include "zenpando/beautify/apply/memory/losses/lost_headings.h"

#include "zenpando/beautify/apply/memory/words/shown_paragraphs.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/slides/slide_kinds.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <numeric>
#include <vector>

using namespace BEAUTIFYDOCUMENT;

namespace
{

struct Words {
    // Tells lines of the same shape from others; it belongs to the slide, so the list must not
    // outlive it.
    const Shape* shape;
    QString text;
    double size; // of the first letter, as it is seen
    bool isTitle;
};

std::vector<Words> paragraphsOf(_Slide& slide)
{
    std::vector<Words> all;
    for (const auto& [shape, range, words] : shownParagraphs(slide))
        if (!isCounter(words) && (words.size() > 1 || words.front().isLetter()))
            all.push_back({shape, words, range.characters(0, 1).font().size(),
                           shape->isTitle() || isTitleUnitType(shape->tags().value(TagKey::unitType))});
    return all;
}

// How large the letters are now, on average; larger ones make up for nothing.
double sizeKept(const std::vector<Words>& before, const std::vector<Words>& after)
{
    // Weighted by length: 10 letters that went from 40 to 20 and 30 letters that stayed at 20 give
    // (200 + 600) / (400 + 600) = 0.8.
    double former = 0, present = 0;
    for (const Words& words : before) {
        const auto same = std::ranges::find_if(after, [&](const Words& other) {
            return other.text.contains(words.text) || words.text.contains(other.text);
        });
        // Lines without a match are left out of both sums; if none has one, the result is 1, as if
        // nothing had shrunk.
        if (same == after.end())
            continue;
        former += words.text.size() * words.size;
        present += words.text.size() * std::min(same->size, words.size);
    }
    return former > 0 ? present / former : 1;
}

} // namespace

bool losesHeading(_Slide& former, _Slide& now)
{
    constexpr double clearly = 1.2, farLarger = 1.4, leastSize = 0.6, large = 0.06; // of the page's height
    constexpr int fewLetters = 200;
    if (slideTypeOf(&now) == QLatin1String("contents") && shrinksWords(former, now)) // it has hardly any others
        return true;
    const std::vector<Words> before = paragraphsOf(former);
    std::vector<Words> after = paragraphsOf(now);
    // A piece of a former line stays in the list, while a line that is longer than each former one
    // is dropped.
    std::erase_if(after, [&](const Words& words) { // numbers and prompts of the look
        return std::ranges::none_of(before, [&](const Words& one) { return one.text.contains(words.text); });
    });
    const bool isText = isTextSlide(&now);
    const int letters = std::accumulate(before.begin(), before.end(), 0,
                                        [](int sum, const Words& words) { return sum + words.text.size(); });
    const bool areSmall =
        std::ranges::all_of(after, [&](const Words& words) { return words.size < large * now.size().height(); });
    const bool hasTitle = std::ranges::any_of(
        former.shapes().range(), [](const Shape* shape) { return shape->isTitle() && shape->drawing().hasText(); });
    // Text slides with a title are exempt here, as small letters are usual there.
    if (letters <= fewLetters && !(isText && hasTitle) && areSmall && sizeKept(before, after) < leastSize)
        return true;
    const auto heading = std::ranges::max_element(before, {}, &Words::size);
    // Lines of the heading's own shape are no rivals. Beside a heading of 40, another shape's text
    // of 34 is one (40.8), but 33 isn't (39.6).
    const auto isRival = [&](const Words& words) { // one of several lines may be hardly larger than the others
        return words.shape != heading->shape && words.text != heading->text && words.size * clearly > heading->size;
    };
    if (heading == before.end() || std::ranges::any_of(before, isRival))
        return false;
    // Stays 0 if the heading isn't found word for word; then there is nothing to compare and the
    // answer is no.
    double present = 0;
    for (const Words& words : after)
        if (words.text == heading->text)
            present = std::max(present, words.size);
    // Such as the name below a quotation, which stays smaller however large a title the look has.
    const auto leads = [&](const Words& words) {
        double former = 0;
        for (const Words& one : before)
            if (one.text.contains(words.text))
                former = std::max(former, one.size);
        // Compares proportions, not sizes alone. With a heading that went from 40 to 30 and a name
        // that went from 20 to 32, 32 * 40 = 1280 exceeds 1.68 * 30 * 20 = 1008, so the name leads
        // now.
        return words.size > present && words.size * heading->size > clearly * farLarger * present * former;
    };
    return present > 0 &&
           std::ranges::any_of(after, [&](const Words& words) { return leads(words) && !(isText && words.isTitle); });
}

bool shrinksWords(_Slide& former, _Slide& now)
{
    constexpr double half = 0.55;
    const std::vector<Words> after = paragraphsOf(now);
    // A line that is gone doesn't count as shrunk, and one copy that is large enough saves it.
    // From 40, a line may go down to about 22.
    return std::ranges::any_of(paragraphsOf(former), [&](const Words& words) {
        const auto isSame = [&](const Words& other) { return other.text == words.text; };
        return std::ranges::any_of(after, isSame) && std::ranges::none_of(after, [&](const Words& other) {
                   return isSame(other) && other.size >= half * words.size;
               });
    });
}
