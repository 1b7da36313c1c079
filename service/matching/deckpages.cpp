#include "service/matching/deckpages.h"

#include "service/matching/choice.h"

#include <QHash>
#include <QSet>

#include <algorithm>
#include <cmath>
#include <tuple>

namespace
{

constexpr double smallestLetters = 10;   // points
constexpr double smallestOfCovers = 8.5; // names and dates
constexpr double mostLinesOfHeading = 2.5;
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

// What goes into one place.
struct Filling {
    int letters = 0;
    int paragraphs = 0;
    QSet<int> items; // 0: what belongs to none
};

// The size at which it fills the place, by the usual width of a letter and height of a line.
double sizeIn(const Place& place, const Filling& filling)
{
    constexpr double areaOfLetter = 0.7;
    constexpr double lineHeight = 1.2;
    const double area = place.box.width() * place.box.height();
    return std::min({std::sqrt(area / (areaOfLetter * std::max(filling.letters, 1))),
                     place.box.height() / (lineHeight * std::max(filling.paragraphs, 1)), place.size});
}

double linesIn(const Place& place, const Filling& filling)
{
    constexpr double widthOfLetter = 0.55;
    return filling.letters * widthOfLetter * place.size / place.box.width();
}

// In the deck's own look the title stays as and where it is.
void keepTitle(DeckPage& page)
{
    const Place* title = page.design->place("title");
    if (!title)
        return;
    QJsonArray others;
    for (const QJsonValue pair : std::as_const(page.pairing.pairs))
        if (pair["ssUid"].toString() != page.design->unitId(*title))
            others.append(pair);
    page.pairing.pairs = others;
    page.pairing.tailoring.removed.insert(title->shape);
}

// Who lays several objects into one place knows their forms, and divides it by them.
void leaveDividing(DeckPage& page)
{
    const Place* place = page.design->place("object");
    if (!place || page.pairing.tailoring.objects < 2)
        return;
    page.pairing.tailoring.objects = 0;
    const QString former = page.design->unitId(*place), shared = former.section('*', 0, 1);
    QJsonArray pairs;
    for (const QJsonValue pair : std::as_const(page.pairing.pairs)) {
        QJsonObject one = pair.toObject();
        if (one["ssUid"].toString().section('*', 0, 1) == shared)
            one["ssUid"] = former;
        pairs.append(one);
    }
    page.pairing.pairs = pairs;
}

bool isTextOfBody(const Place& place)
{
    static const QStringList roles{"point", "entry", "list", "statement", "prose", "caption"};
    return roles.contains(place.role);
}

using Fillings = QHash<QString, Filling>; // by the unit that they go to

// The sentence above numbered points would become the first of them.
bool countsLead(const Fillings& fillings)
{
    return std::any_of(fillings.begin(), fillings.end(),
                       [](const Filling& one) { return one.items.size() > 1 && one.items.contains(0); });
}

// Labels and boxes that would all run into one text lose what they are to each other. The points of a list don't, nor
// does a point with those below it.
bool staysTold(const UserUnits& slide, const Design& design, const Fillings& fillings, double size)
{
    constexpr double smallestBesideOthers = 16;
    if (design.items <= 1)
        return design.holds == "list" && slide.isList();
    return size >= smallestBesideOthers &&
           std::all_of(fillings.begin(), fillings.end(), [](const Filling& one) { return one.items.size() <= 1; });
}

struct Candidate {
    DeckPage page;
    std::tuple<bool, int, int, bool, double> rank; // the least is the best
};

std::optional<Candidate> judged(const Design& design, const QVector<UserUnits>& slides, const DeckPageWish& wish)
{
    const UserUnits& first = slides.first();
    const int items = itemCount(first);
    if (first.arePaired && design.objectCount != items) // what belongs together would be parted
        return {};
    const bool isNumbered = first.isNumbered();
    const bool needsNumbers = first.hasNumerals || (isNumbered && design.items > 1);
    if ((design.items > 1 && design.items != items) || design.ordered || (needsNumbers && !design.numbered) ||
        (design.takes == "picture" && !hasOnlyPictures(first)))
        return {};
    for (const UserUnits& slide : slides)
        if (!pairUnits(slide, design))
            return {};
    Candidate found{{&design, *pairUnits(first, design)}, {}};

    if (isForOwnLook(design))
        keepTitle(found.page);

    Fillings fillings;
    for (const QJsonValue pair : std::as_const(found.page.pairing.pairs))
        for (const UserUnits::Unit& unit : first.units)
            if (unit.id == pair["csUid"].toString()) {
                Filling& filling = fillings[pair["ssUid"].toString()];
                filling.letters += unit.letters;
                filling.paragraphs += unit.paragraphs;
                filling.items.insert(unit.item());
            }
    double size = 1000;
    int emptyObjects = 0;
    for (const Place& place : design.places + design.spare) {
        const bool isFilled = fillings.contains(design.unitId(place));
        const Filling filling = fillings.value(design.unitId(place));
        const bool isOfItem = place.item > 0 && design.items > 1 && !(first.arePaired && place.isObject());
        if (isFilled && isOfItem && filling.items.contains(0))
            return {};
        if ((place.role == "heading" || place.role == "detail") && !isFilled) // such points would look torn
            return {};
        if (place.role == "heading" && linesIn(place, filling) > mostLinesOfHeading)
            return {};
        const bool isCentredList = place.align == "ctr" && filling.paragraphs > 1;
        if (wish.isShown && place.item > 0 && isCentredList) // beside those of a single line
            return {};
        const bool isEmptyCard = !isFilled && place.shape > 0 && isTextOfBody(place);
        if (wish.isShown && isEmptyCard)
            return {};
        if (place.isObject())
            emptyObjects += isFilled ? 0 : 1;
        else if (isFilled && place.role != "title")
            size = std::min(size, sizeIn(place, filling));
    }
    if (size < (design.holds == "cover" ? smallestOfCovers : smallestLetters))
        return {};
    const int shared = found.page.pairing.pairs.size() - fillings.size();
    const bool staysClear =
        isNumbered ? !countsLead(fillings) : wish.isShown && staysTold(first, design, fillings, size);
    if (shared > 0 && design.holds != "cover" && !staysClear)
        return {};
    const int unfilled = int(found.page.pairing.tailoring.removed.size());
    const bool isUsed = wish.used.contains(design.slideId()) || wish.used.contains(design.templateId());
    const bool hasNeedlessNumbers = design.numbered && design.kind == "text" && !isNumbered;
    const bool isOtherCover =
        design.holds == "cover" && wish.isInverted.value_or(isInverted(design)) != isInverted(design);
    found.rank = {isUsed, emptyObjects, shared + unfilled, hasNeedlessNumbers || isOtherCover, -size};
    return found;
}

} // namespace

namespace
{

// A few words in a large room look lost unless a card stands behind them.
bool looksEmpty(const Design& design, const UserUnits& slide)
{
    constexpr int fewLetters = 60;
    const auto isLong = [](const UserUnits::Unit& unit) { return unit.letters > fewLetters; };
    const auto isBare = [](const Place& place) { return place.item > 0 && place.ground.isEmpty(); };
    return std::none_of(slide.units.begin(), slide.units.end(), isLong) &&
           std::any_of(design.places.begin(), design.places.end(), isBare);
}

// In the deck's own look a list without a card is what the user has.
bool looksAsBefore(const Design& design, const UserUnits& slide)
{
    const Place* list = design.items <= 1 && isForOwnLook(design) ? design.place("list") : nullptr;
    return list && list->ground.isEmpty() && slide.isList();
}

} // namespace

bool isInverted(const Design& design)
{
    const Place* title = design.place("title");
    return title && title->ink.startsWith("bg");
}

bool hasInvertedCover(const Designs& designs, int look)
{
    return std::ranges::any_of(designs.all(), [&](const Design& design) {
        return design.number == look && design.kind == "title" && design.takes.isEmpty() && !design.own &&
               isInverted(design);
    });
}

QVector<DeckPage> rankDeckPages(const Designs& designs, const UserUnits& given, const QString& kind,
                                const QString& screen)
{
    // A source or remark at the foot stays there, unless it is all that the slide says.
    UserUnits slide = given;
    const auto isNote = [](const UserUnits::Unit& unit) { return unit.type == "f" && unit.index == "3"; };
    const auto notes = std::remove_if(slide.units.begin(), slide.units.end(), isNote);
    if (std::any_of(slide.units.begin(), notes, [](const UserUnits::Unit& unit) { return unit.letter() != 'a'; }))
        slide.units.erase(notes, slide.units.end());
    else
        slide = given;

    DeckPageWish wish;
    wish.isShown = true;
    std::vector<Candidate> candidates;
    for (const Design& design : designs.all()) {
        if (design.kind != kind || design.screen != screen)
            continue;
        const std::optional<Candidate> found = judged(design, {slide}, wish);
        if (found && std::get<1>(found->rank) == 0) // else a picture's place would stay empty
            candidates.push_back(*found);
    }
    std::stable_sort(candidates.begin(), candidates.end(), [](auto& a, auto& b) { return a.rank < b.rank; });
    std::stable_partition(candidates.begin(), candidates.end(),
                          [&](const Candidate& one) { return !looksEmpty(*one.page.design, slide); });
    std::stable_partition(candidates.begin(), candidates.end(),
                          [&](const Candidate& one) { return !looksAsBefore(*one.page.design, slide); });
    QVector<DeckPage> pages;
    for (const Candidate& candidate : candidates) {
        pages.append(candidate.page);
        leaveDividing(pages.last());
    }
    return pages;
}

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
