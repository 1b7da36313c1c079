#include "service/matching/deckpages.h"

#include <QHash>
#include <QSet>

#include <algorithm>
#include <cmath>
#include <tuple>

namespace
{

constexpr double smallestLetters = 10; // points
const QString textLetters = "abcefgtuvw";
const QString pictureLetter = "d";

// Points, entries or parts of a diagram that have a text.
int itemCount(const UserUnits& slide)
{
    QSet<QString> items;
    for (const UserUnits::Unit& unit : slide.units)
        if (unit.item() > 0 && textLetters.contains(unit.letter()))
            items.insert(unit.index.section('_', 0, 1));
    return items.size();
}

bool hasOnlyPictures(const UserUnits& slide)
{
    return std::all_of(slide.units.begin(), slide.units.end(), [](const UserUnits::Unit& unit) {
        return textLetters.contains(unit.letter()) || pictureLetter == unit.letter();
    });
}

// The size at which so many letters fill a box, by the usual width of a letter and height of a line.
double sizeIn(const Place& place, int letters)
{
    constexpr double areaOfLetter = 0.7;
    const double size = std::sqrt(place.box.width() * place.box.height() / (areaOfLetter * std::max(letters, 1)));
    return std::min(size, place.size);
}

struct Candidate {
    DeckPage page;
    std::tuple<bool, int, int, bool, double> rank; // the least is the best
};

std::optional<Candidate> judged(const Design& design, const QVector<UserUnits>& slides, const DeckPageWish& wish)
{
    const UserUnits& first = slides.first();
    const int items = itemCount(first);
    if ((design.items > 1 && design.items != items) || design.ordered ||
        (design.takes == "picture" && !hasOnlyPictures(first)))
        return {};
    for (const UserUnits& slide : slides)
        if (!pairUnits(slide, design))
            return {};
    Candidate found{{&design, *pairUnits(first, design)}, {}};

    QHash<QString, int> letters; // by the unit that they go to
    for (const QJsonValue pair : std::as_const(found.page.pairing.pairs))
        for (const UserUnits::Unit& unit : first.units)
            if (unit.id == pair["csUid"].toString())
                letters[pair["ssUid"].toString()] += unit.letters;
    double size = 1000;
    int emptyObjects = 0;
    for (const Place& place : design.places) {
        const bool isFilled = letters.contains(design.unitId(place));
        if (place.isObject())
            emptyObjects += isFilled ? 0 : 1;
        else if (isFilled && place.role != "title")
            size = std::min(size, sizeIn(place, letters.value(design.unitId(place))));
    }
    if (size < smallestLetters)
        return {};
    const int shared = found.page.pairing.pairs.size() - letters.size();
    const int unfilled = int(found.page.pairing.tailoring.removed.size());
    const bool isUsed = wish.used.contains(design.slideId()) || wish.used.contains(design.templateId());
    found.rank = {isUsed, emptyObjects, shared + unfilled, design.numbered && design.kind == "text", -size};
    return found;
}

} // namespace

std::optional<DeckPage> chooseDeckPage(const Designs& designs, const QVector<UserUnits>& slides,
                                       const DeckPageWish& wish)
{
    std::optional<Candidate> best;
    for (const Design& design : designs.all()) {
        if (slides.isEmpty() || design.number != wish.look || design.kind != wish.kind || design.screen != wish.screen)
            continue;
        if (std::optional<Candidate> found = judged(design, slides, wish); found && (!best || found->rank < best->rank))
            best = std::move(found);
    }
    return best ? std::optional(best->page) : std::nullopt;
}
