// What a list gains whose points get places of their own, each with what is said below it.
#include "zenpando/beautify/apply/layout/arrangement.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/geometry.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

// Of the only text below the headline, when any point has sub-points. Plain lines may be parts of one sentence.
QVector<QStringList> Arrangement::sections() const
{
    const auto head = std::ranges::max_element(m_texts, {}, &Text::letters);
    QVector<QStringList> all;
    const Text* first = nullptr;
    bool hasSubpoints = false;
    for (const Text& one : m_texts) {
        if (one.shape == head->shape)
            continue;
        if (first && one.shape != first->shape)
            return {};
        if (!first)
            first = &one;
        if (one.level <= first->level) {
            if (!one.hasMark && !one.isBold)
                return {};
            all.append(QStringList());
        }
        hasSubpoints |= one.level > first->level;
        all.last().append(one.words);
    }
    return hasSubpoints && m_objects.isEmpty() ? all : QVector<QStringList>();
}

// They are seen at a glance then, in a few more lines. Words that have another ink than before are on another ground.
bool Arrangement::setsSectionsApart(const Arrangement& former) const
{
    constexpr int fewest = 3, mostLines = 4, clearly = 32; // of 255
    constexpr double lines = 2;                            // of air
    constexpr double leastLetters = 1.0 / 60;              // of the page's width
    QVector<QRectF> places;
    double air = 0;
    for (const QStringList& section : former.sections()) {
        for (const QString& words : section) {
            const Text* now = find(words);
            if (!now || now->letters < leastLetters * m_page.width() || now->lines > mostLines ||
                (!cardOf(*now) && differenceBetween(now->ink, former.find(words)->ink) > clearly))
                return false;
            air = std::max(air, lines * now->letters);
        }
        places.append(boxOf(section));
    }
    const auto isBesideOther = [&](const QRectF& one) {
        return std::ranges::any_of(places, [&](const QRectF& other) { return areSideBySide(one, other); });
    };
    const auto isFree = [&](const QRectF& one) {
        const QRectF reach = one.adjusted(0, -air, 0, air);
        return std::ranges::none_of(places,
                                    [&](const QRectF& other) { return &one != &other && reach.intersects(other); });
    };
    return places.size() >= fewest && std::ranges::all_of(places, isFree) &&
           2 * std::ranges::count_if(places, isBesideOther) > places.size();
}
