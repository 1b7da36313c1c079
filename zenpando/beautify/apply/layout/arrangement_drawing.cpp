// What captions, and the boxes and arrows of a drawing, lose to what gets larger around them.
#include "zenpando/beautify/apply/layout/arrangement.h"

#include "zenpando/document/base/geometry.h"

#include <algorithm>
#include <cmath>
#include <functional>

using namespace BEAUTIFYDOCUMENT;

// A remark below a picture, where other words stand elsewhere, stays within its width. One of several may come to stand
// beside its own.
bool Arrangement::keepsCaptions(const Arrangement& former) const
{
    constexpr double overhang = 6; // points
    const auto head = std::ranges::max_element(former.m_texts, {}, &Text::letters);
    const auto isAt = [&](const Text& words, const Object& picture) {
        const double middle = words.box.center().y();
        const bool isBeside =
            former.m_objects.size() > 1 && picture.box.top() < middle && middle < picture.box.bottom();
        return isBeside ||
               (words.box.left() > picture.box.left() - overhang && words.box.right() < picture.box.right() + overhang);
    };
    return std::ranges::none_of(former.m_texts, [&](const Text& one) {
        const Object* above = one.shape == head->shape ? nullptr : former.objectAbove(one.box);
        const Text* now = above && above->rows == 0 ? find(one.words) : nullptr;
        if (!now)
            return false;
        const auto isSame = [&](const Object& picture) { return picture.name == above->name; };
        return std::ranges::any_of(m_objects, isSame) &&
               std::ranges::none_of(m_objects,
                                    [&](const Object& picture) { return isSame(picture) && isAt(*now, picture); }) &&
               std::ranges::any_of(former.m_texts, [&](const Text& other) {
                   return other.shape != head->shape && other.shape != one.shape &&
                          former.objectAbove(other.box) != above;
               });
    });
}

// Below its picture a name stays on its line, and words begin or have their middle where that does.
bool Arrangement::keepsFormOfCaptions(const Arrangement& former) const
{
    constexpr int longestName = 40;
    constexpr double hair = 4, usualMargin = 8; // points
    const double farthest = 0.15 * m_page.height();
    const auto isBelow = [&](const QRectF& words, const QRectF& picture) {
        return picture.left() < words.center().x() && words.center().x() < picture.right() &&
               picture.bottom() < words.center().y() && words.top() < picture.bottom() + farthest;
    };
    const auto isCentred = [](const QRectF& words, const QRectF& picture) {
        return std::abs(words.center().x() - picture.center().x()) < hair;
    };
    const auto beginsWith = [](const QRectF& words, const QRectF& picture) {
        return std::abs(words.left() - picture.left()) < usualMargin;
    };
    const auto leavesLine = [&](const QRectF& words, const QRectF& picture, const QRectF& now, const QRectF& there) {
        return beginsWith(words, picture) ? !beginsWith(now, there) && !isCentred(now, there)
                                          : isCentred(words, picture) && !isCentred(now, there);
    };
    return std::ranges::none_of(former.m_texts, [&](const Text& one) {
        const Text* now = findOnly(one.words, former);
        return now && std::ranges::any_of(former.m_objects, [&](const Object& picture) {
                   const auto there = std::ranges::find(m_objects, picture.name, &Object::name);
                   if (picture.rows > 0 || !isBelow(one.box, picture.box) || there == m_objects.end() ||
                       !isBelow(now->box, there->box))
                       return false;
                   return (one.lines == 1 && now->lines > 1 && one.words.size() <= longestName) ||
                          leavesLine(one.box, picture.box, now->box, there->box);
               });
    });
}

// A text of one line that stood below all else isn't broken, unless others like it are, too, in a column.
bool Arrangement::keepsLastLine(const Arrangement& former) const
{
    const auto last = std::ranges::max_element(former.m_texts, {}, [](const Text& one) { return one.box.top(); });
    const Text* now = last == former.m_texts.end() || last->lines > 1 ? nullptr : find(last->words);
    const auto isBrokenLikeIt = [&](const Text& one) {
        const Text* there =
            one.lines == 1 && one.shape != last->shape && one.letters == last->letters ? find(one.words) : nullptr;
        return there && there->lines > 1 && there->shape != now->shape;
    };
    return !now || now->lines == 1 || now->letters > last->letters ||
           std::ranges::any_of(former.m_texts, isBrokenLikeIt) ||
           std::ranges::count(former.m_texts, last->shape, &Text::shape) > 1 ||
           std::ranges::any_of(former.m_objects, [&](const Object& one) { return one.box.bottom() > last->box.top(); });
}

// The labels of a drawing, and the words in the cells of a table, stay as large as they were.
bool Arrangement::keepsLabels(const Arrangement& former) const
{
    constexpr double nearly = 0.94;
    const auto isSmaller = [&](const Text& one) {
        const Text* now = one.isBoxed ? find(one.words) : nullptr;
        return now && now->isBoxed && now->letters < nearly * former.m_lettersScale * one.letters;
    };
    const auto lettersInTables = [](const Arrangement& one) { // the largest first: tables have no names
        std::vector<double> letters;
        for (const Object& object : one.m_objects)
            if (object.letters > 0)
                letters.push_back(object.letters);
        std::ranges::sort(letters, std::greater());
        return letters;
    };
    const std::vector<double> then = lettersInTables(former), now = lettersInTables(*this);
    const auto [table, smaller] =
        std::ranges::mismatch(then, now, [](double one, double other) { return other >= nearly * one; });
    return former.m_isCut ||
           (std::ranges::none_of(former.m_texts, isSmaller) && (table == then.end() || smaller == now.end()));
}

// A filled box with words comes to lie on no other.
bool Arrangement::keepsBoxesFree(const Arrangement& former) const
{
    constexpr double touch = 2; // points
    const auto othersUnder = [&](const Arrangement& one, int shape) {
        const QRectF frame = one.m_frames.value(shape).adjusted(touch, touch, -touch, -touch);
        return std::ranges::count_if(one.m_cards, [&](const QRectF& card) { return card.intersects(frame); });
    };
    return std::ranges::none_of(former.m_texts, [&](const Text& one) {
        const Text* now = one.isBoxed && former.m_frames.contains(one.shape) ? find(one.words) : nullptr;
        return now && now->shape == one.shape && othersUnder(*this, one.shape) > othersUnder(former, one.shape);
    });
}
