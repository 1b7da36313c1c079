// What lines lose on cards that make some more important than others, without their last word, or when they run into
// one text with others.
#include "zenpando/beautify/apply/layout/arrangement.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/geometry.h"

#include <QHash>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

// Lines that looked alike stand on equal ones.
bool Arrangement::keepsCardsEqual(const Arrangement& former) const
{
    constexpr double clearly = 1.2;
    const auto areEqual = [](const QRectF* one, const QRectF* other) {
        return !one || !other ||
               std::max(one->width(), other->width()) < clearly * std::min(one->width(), other->width());
    };
    return std::ranges::none_of(former.m_texts, [&](const Text& one) {
        const Text* now = findOnly(one.words, former);
        const QRectF* card = now ? cardOf(*now) : nullptr;
        return card && std::ranges::any_of(former.m_texts, [&](const Text& other) {
                   const bool areAlike = one.letters == other.letters && one.level == other.level &&
                                         one.isBold == other.isBold && one.ink == other.ink;
                   const Text* there = areAlike ? findOnly(other.words, former) : nullptr;
                   return there && !areEqual(card, cardOf(*there)) &&
                          areEqual(former.cardOf(one), former.cardOf(other));
               });
    });
}

// A name below a quotation and a remark far below that aren't a list.
bool Arrangement::keepsTextsApart(const Arrangement& former) const
{
    constexpr double far = 2.5, nearly = 0.95; // in letters; of their size
    constexpr int clearly = 32;                // of 255
    for (int i = 1; i < m_texts.size(); ++i) {
        const Text &above = m_texts[i - 1], &below = m_texts[i];
        const Text *first = former.findOnly(above.words, *this), *second = former.findOnly(below.words, *this);
        if (above.shape != below.shape || !first || !second || first->shape == second->shape)
            continue;
        const auto areAlike = [](const Text& one, const Text& other) {
            return std::min(one.letters, other.letters) > nearly * std::max(one.letters, other.letters) &&
                   one.isBold == other.isBold && differenceBetween(one.ink, other.ink) < clearly;
        };
        const double letters = std::max(first->letters, second->letters);
        if (areAlike(above, below) &&
            (!areAlike(*first, *second) || gapBetween(first->box, second->box) > far * letters))
            return false;
    }
    return true;
}

// A short line that was whole leaves no word alone on a second one, unless its letters are clearly larger. Nor do those
// of a list break whose points all were, but for one of many.
bool Arrangement::keepsLinesWhole(const Arrangement& former) const
{
    constexpr double clearly = 1.15;
    constexpr int many = 6;
    QHash<int, int> points; // of texts whose lines are whole
    for (const Text& one : former.m_texts)
        ++points[one.shape];
    for (const Text& one : former.m_texts)
        if (one.lines > 1 || !one.hasMark)
            points.remove(one.shape);
    QHash<int, int> broken;
    for (const Text& one : former.m_texts) {
        const Text* now = one.lines == 1 ? findOnly(one.words, former) : nullptr;
        if (!now || now->lines == 1 || now->letters >= clearly * one.letters)
            continue;
        if (now->endsInWord || (points.contains(one.shape) && many * ++broken[one.shape] > points[one.shape]))
            return false;
    }
    return true;
}
