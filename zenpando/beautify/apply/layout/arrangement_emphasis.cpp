// What texts lose that stood out by a colour or on a fill of their own, or that a list mixes with others.
#include "zenpando/beautify/apply/layout/arrangement.h"

#include "zenpando/document/base/color_contrast.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

// A remark in a colour among plain words, and boxes that colours tell apart.
bool Arrangement::keepsColors(const Arrangement& former) const
{
    // Used both ways: fills at least this far apart told two boxes apart before, and fill and ink
    // must both come nearer than this to make them look alike now.
    constexpr int clearly = 60; // of 255
    const auto lookAlikeNow = [&](const Text& one, const Text& other) {
        if (!one.isBoxed || !other.isBoxed || differenceBetween(one.fill, other.fill) < clearly)
            return false;
        const Text *now = find(one.words), *there = find(other.words);
        // One difference is enough to keep two boxes apart, so a clear one in the ink makes up for
        // fills that have become alike. Words that aren't found now lose nothing here.
        return now && there && now->isBoxed == there->isBoxed && differenceBetween(now->fill, there->fill) < clearly &&
               differenceBetween(now->ink, there->ink) < clearly;
    };
    for (const Text& one : former.m_texts)
        if (std::ranges::any_of(former.m_texts, [&](const Text& other) { return lookAlikeNow(one, other); }))
            return false;
    // With no texts this is the end, which is harmless as the lambdas that read it run only for a
    // text.
    const auto head = std::ranges::max_element(former.m_texts, {}, &Text::letters);
    const auto isPlain = [&](const Text& one) { return one.letters < head->letters && !isColored(one.ink); };
    // Colour stands out only against something plain, a smaller text without colour or any object.
    // Without either, the inks may change freely.
    const bool hasPlain = !former.m_objects.isEmpty() || std::ranges::any_of(former.m_texts, isPlain);
    return !hasPlain || std::ranges::all_of(former.m_texts, [&](const Text& one) {
        const Text* now = one.letters < head->letters && isColored(one.ink) ? find(one.words) : nullptr;
        return !now || isColored(now->ink);
    });
}

const QRectF* Arrangement::cardOf(const Text& text) const
{
    // The smallest card around the middle of the text wins, so a card on a larger panel counts and
    // not the panel. The result points into m_cards, or is null on the bare page.
    const QRectF* found = nullptr;
    for (const QRectF& card : m_cards)
        if (card.contains(text.box.center()) &&
            (!found || card.width() * card.height() < found->width() * found->height()))
            found = &card;
    return found;
}

// What stands in a box beside a list, or beside plain words, is none of its points. Words on a panel of their own don't
// end on the bare page.
bool Arrangement::keepsBoxes(const Arrangement& former) const
{
    const auto leavesPanel = [&](const Text& one) {
        // Words that get a box of their own, or another card, haven't left their panel for the
        // page.
        const Text* now = !one.isBoxed && former.cardOf(one) ? find(one.words) : nullptr;
        return now && !now->isBoxed && !cardOf(*now);
    };
    if (std::ranges::any_of(former.m_texts, leavesPanel))
        return false;
    constexpr double hair = 2;
    constexpr int fewestInRow = 3;
    const auto areLike = [](const QRectF& one, const QRectF& other) {
        return std::abs(one.width() - other.width()) < hair && std::abs(one.height() - other.height()) < hair;
    };
    const auto cardsLike = [&](const Arrangement& one, const QRectF& card) {
        // The card itself is among those counted, so one that has no equal gives 1.
        return std::ranges::count_if(one.m_cards, [&](const QRectF& other) { return areLike(card, other); });
    };
    const auto takesFromPage = [&](const QRectF& card) { // or another like it
        return std::ranges::any_of(former.m_texts, [&](const Text& one) {
            // Only words that stood on the bare page count, neither boxed nor on a card.
            const Text* now = one.isBoxed || former.cardOf(one) ? nullptr : find(one.words);
            const QRectF* there = now ? cardOf(*now) : nullptr;
            return there && areLike(card, *there);
        });
    };
    const bool hasPoints =
        std::ranges::any_of(former.m_texts, [](const Text& one) { return one.hasMark && !one.isBoxed; });
    return std::ranges::none_of(former.m_texts, [&](const Text& one) {
        const QRectF* box = one.isBoxed ? former.cardOf(one) : nullptr;
        const Text* there = box ? find(one.words) : nullptr;
        const QRectF* card = there ? cardOf(*there) : nullptr;
        // A text that had no box passes. One whose box has no card now is lost if there were
        // points it could be taken for, if its words aren't found, or if it isn't boxed any more.
        if (!box || !card)
            return box && (hasPoints || !there || !there->isBoxed);
        // The box has become one of a row when more cards are like it than before, and at least
        // three. One that stood alone needs three now, one of four needs five.
        return cardsLike(*this, *card) >= std::max<long>(fewestInRow, cardsLike(former, *box) + 1) &&
               (hasPoints || takesFromPage(*card));
    });
}

// Words that looked alike do so now, on the page or on equal cards.
bool Arrangement::keepsLikeness(const Arrangement& former) const
{
    constexpr double hair = 2;
    constexpr int clearly = 32; // of 255
    constexpr double larger = 1.12;
    const auto areAlike = [](const Text& one, const Text& other) {
        return one.letters == other.letters && one.level == other.level && one.isBold == other.isBold;
    };
    const auto areOnLikeGround = [&](const Text& one, const Text& other) {
        const QRectF *card = cardOf(one), *second = cardOf(other);
        // Equal pointers also cover two texts on the bare page, where both are null. A text on a
        // card and one beside it on the page may differ in ink.
        return card == second || (card && second && std::abs(card->width() - second->width()) < hair &&
                                  std::abs(card->height() - second->height()) < hair);
    };
    const auto areTwoTexts = [](const Text& one, const Text& other) {
        // A single line may grow apart from the others; only texts of several lines each, in
        // different shapes, must keep to one size.
        return one.shape != other.shape && std::min(one.lines, other.lines) > 1;
    };
    return std::ranges::none_of(former.m_texts, [&](const Text& one) {
        const Text* now = find(one.words);
        return now && std::ranges::any_of(former.m_texts, [&](const Text& other) {
                   const Text* there = one.ink == other.ink && areAlike(one, other) ? find(other.words) : nullptr;
                   // Each pair comes up in both orders, so testing for the larger one suffices.
                   // Letters of 20 beside 18 pass, as the limit is 20.16, but beside 17 it is
                   // 19.04 and they fail.
                   return there && ((areTwoTexts(one, other) && now->letters > larger * there->letters) ||
                                    (areAlike(*now, *there) && differenceBetween(now->ink, there->ink) > clearly &&
                                     areOnLikeGround(*now, *there)));
               });
    });
}

// A line that leads to a list is none of its points, and lines that stood alike below each other aren't one now.
bool Arrangement::keepsMarks(const Arrangement& former) const
{
    const auto areAlike = [](const Text& one, const Text& other) {
        return one.hasMark == other.hasMark && one.level == other.level && one.letters == other.letters &&
               one.isBold == other.isBold && one.ink == other.ink && one.box.left() == other.box.left();
    };
    // Only neighbours in the order of the texts are compared. Both may gain or lose their marks
    // together, but not one alone.
    for (int i = 1; i < former.m_texts.size(); ++i) {
        const Text &above = former.m_texts[i - 1], &below = former.m_texts[i];
        const Text *first = find(above.words), *second = find(below.words);
        if (first && second && areAlike(above, below) && first->hasMark != second->hasMark)
            return false;
    }
    // Where nothing had a mark, plain lines may become a list. As soon as one had, a line without
    // a mark mustn't get one, or it would read as a further point.
    return std::ranges::none_of(former.m_texts, &Text::hasMark) ||
           std::ranges::none_of(former.m_texts, [&](const Text& one) {
               const Text* now = one.hasMark ? nullptr : find(one.words);
               return now && now->hasMark;
           });
}
