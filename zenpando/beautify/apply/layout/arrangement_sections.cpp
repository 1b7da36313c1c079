// What a list gains whose points get places of their own, each with what is said below it.
#include "zenpando/beautify/apply/layout/arrangement.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/geometry.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

// Of the only text below the headline: its points, with the plain lines that go on with them, or plain lines that each
// head some or are a sentence. Others may be parts of one. Several texts are a section each.
QVector<QStringList> Arrangement::sections() const
{
    const auto title = std::ranges::find_if(m_texts, &Text::isTitle);
    const auto head = title != m_texts.end() ? title : std::ranges::max_element(m_texts, {}, &Text::letters);
    const auto isPlain = [](const Text& one) { return !one.hasMark && !one.isBold; };
    const auto isBeside = [&](const Text& one) { return one.shape != head->shape; };
    const auto first = std::ranges::find_if(m_texts, isBeside);
    if (first == m_texts.end() || !m_objects.isEmpty())
        return {};
    const bool isAlone = std::ranges::all_of(
        m_texts, [&](const Text& one) { return one.shape == first->shape || one.shape == head->shape; });
    QVector<QStringList> all;
    int shape = 0; // of the one before
    for (const Text& one : m_texts) {
        if (one.shape == head->shape)
            continue;
        if (isAlone ? one.level <= first->level && isPlain(one) == isPlain(*first) : one.shape != shape)
            all.append(QStringList());
        all.last().append(one.words);
        shape = one.shape;
    }
    const auto isPart = [&](const QStringList& section) {
        const Text& only = *find(section.first());
        return section.size() == 1 && isPlain(only) && !only.endsSentence;
    };
    return std::ranges::any_of(all, isPart) ? QVector<QStringList>() : all;
}

// They are seen at a glance then, in a few more lines. Words that have another ink than before are on another ground.
bool Arrangement::setsSectionsApart(const Arrangement& former) const
{
    constexpr int fewest = 2, mostLines = 5, clearly = 32; // of 255
    constexpr double lines = 2;                            // of air
    constexpr double leastLetters = 1.0 / 60;              // of the page's width
    struct Place {
        QRectF words;
        const QRectF* card;
    };
    std::vector<Place> places;
    double air = 0;
    for (const QStringList& section : former.sections()) {
        Place place{{}, nullptr};
        for (const QString& words : section) {
            const Text& before = *former.find(words);
            const std::vector<const Text*> parts = partsOf(words);
            for (const Text* now : parts) {
                const QRectF* card = cardOf(*now);
                const bool losesWord = now->lines > 1 && before.lines == 1 && now->endsInWord && now->endsShort;
                if (now->letters < leastLetters * m_page.width() || now->lines > mostLines ||
                    (!card && (losesWord || differenceBetween(now->ink, before.ink) > clearly)))
                    return false;
                air = std::max(air, lines * now->letters);
                place = {place.words | now->box, card};
            }
            if (parts.empty())
                return false;
        }
        places.push_back(place);
    }
    const auto isBesideOther = [&](const Place& one) {
        return std::ranges::any_of(places, [&](const Place& other) { return areSideBySide(one.words, other.words); });
    };
    const auto isFree = [&](const Place& one) {
        const QRectF reach = one.words.adjusted(0, -air, 0, air);
        return std::ranges::none_of(
            places, [&](const Place& other) { return &one != &other && reach.intersects(other.words); });
    };
    const auto hasOwnCard = [&](const Place& one) {
        return one.card && std::ranges::count(places, one.card, &Place::card) == 1;
    };
    return int(places.size()) >= fewest && (std::ranges::all_of(places, hasOwnCard) ||
                                            (std::ranges::all_of(places, isFree) &&
                                             2 * std::ranges::count_if(places, isBesideOther) > int(places.size())));
}
