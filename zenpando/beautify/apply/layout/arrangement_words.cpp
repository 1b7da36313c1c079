// What words and tables lose to narrow places, and to others that come first or grow.
#include "zenpando/beautify/apply/layout/arrangement.h"

#include <algorithm>
#include <numeric>

// Narrow columns break the lines of their cells.
bool Arrangement::keepsRows(const Arrangement& former) const
{
    constexpr double most = 1.1; // times as many lines
    const auto rows = [](const Arrangement& one) {
        return std::accumulate(one.m_objects.begin(), one.m_objects.end(), 0,
                               [](int sum, const Object& object) { return sum + object.rows; });
    };
    return rows(*this) <= most * rows(former);
}

// What is said below a table sums it up, and comes after it.
bool Arrangement::keepsConclusion(const Arrangement& former) const
{
    const auto tableOf = [](const Arrangement& one) {
        const auto found = std::ranges::find_if(one.m_objects, [](const Object& object) { return object.rows > 0; });
        return found == one.m_objects.end() ? QRectF() : found->box;
    };
    const QRectF was = tableOf(former), now = tableOf(*this);
    return was.isNull() || now.isNull() || std::ranges::none_of(former.m_texts, [&](const Text& one) {
               const Text* there = one.box.center().y() > was.bottom() ? find(one.words) : nullptr;
               return there && there->box.center().y() < now.top();
           });
}

// A small remark stays one beside what is said in larger letters.
bool Arrangement::keepsWeights(const Arrangement& former) const
{
    constexpr double small = 0.8, nearlyAlike = 0.95;
    return std::ranges::none_of(former.m_texts, [&](const Text& one) {
        const Text* now = find(one.words);
        return now && std::ranges::any_of(former.m_texts, [&](const Text& other) {
                   const Text* there = one.letters < small * other.letters ? find(other.words) : nullptr;
                   return there && now->letters > nearlyAlike * there->letters;
               });
    });
}

// One that stood whole leaves no short word alone on a second line.
bool Arrangement::keepsHeadline(const Arrangement& former) const
{
    const auto head = std::ranges::max_element(former.m_texts, {}, &Text::letters);
    const Text* now = head == former.m_texts.end() ? nullptr : find(head->words);
    return !now || now->lines <= head->lines || !now->endsShort;
}

// Into a column of a few words, where they had more room. A headline may stand beside the rest, and a heading on a
// label may have two lines.
bool Arrangement::squeezesTexts(const Arrangement& former) const
{
    constexpr double narrow = 10;        // times the size of its letters
    constexpr double clearlyMore = 1.25; // lines
    const auto head = std::ranges::max_element(former.m_texts, {}, &Text::letters);
    double widths = 0, lines = 0, formerLines = 0;
    for (const Text& one : former.m_texts)
        if (const Text* now = &one == &*head ? nullptr : find(one.words); now && now->lines > 2) {
            widths += now->lines * now->box.width() / std::max(1.0, now->letters);
            lines += now->lines;
            formerLines += one.lines;
        }
    return widths < narrow * lines && lines > clearlyMore * formerLines;
}
