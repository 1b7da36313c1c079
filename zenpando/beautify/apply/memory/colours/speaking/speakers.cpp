#include "zenpando/beautify/apply/memory/colours/speaking/speakers.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/beautify/apply/memory/colours/drawings/drawn_looks.h"
#include "zenpando/beautify/apply/memory/colours/speaking/answer_colors.h"
#include "zenpando/beautify/apply/memory/colours/speaking/signal_colors.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/engine/huecolormap.h"

#include <QColor>

#include <algorithm>
#include <functional>
#include <map>
#include <set>

using namespace BEAUTIFYDOCUMENT;
using namespace colored;

Speakers::Speakers(const std::vector<Thing>& things, const Dress& dress)
    : m_things(things)
    , m_dress(dress)
{
    findWarnings();
    findSequence();
    findDrawing();
    addStates();
    findMarkedCells();
    findOpposites();
    findReds();
}

bool Speakers::isOne(const Thing& thing) const
{
    return std::ranges::find(m_found, &thing) != m_found.end();
}

bool Speakers::isStep(const Thing& thing) const
{
    return std::ranges::find(m_steps, &thing) != m_steps.end();
}

// A red sign that is like nothing else, or states from green to red. In a table any other colours will do, below
// its head. A deck may have a red card among others, red things only, and a red table with shades of it.
void Speakers::findWarnings()
{
    for (const Thing& thing : m_things)
        if (thing.fill && !thing.fill->isOfPage && toneOf(thing.fill->color) == Tone::Red &&
            !m_dress.has(thing.fill->color) && !m_dress.isMain(thing.fill->color) &&
            (thing.isOfTable() ? hasOtherHues(thing) && !isInHead(thing) : isSign(thing)))
            m_found.push_back(&thing);
    m_warnings = m_found;
}

// Boxes and lines that stand out in red or bright yellow from a deck in another hue, and not as one colour of many.
void Speakers::findReds()
{
    if (std::ranges::any_of(m_things, [&](const Thing& thing) {
            return thing.fill && isColored(thing.fill->color) && !isPale(thing.fill->color) && !isLoud(*thing.fill) &&
                   (!m_dress.isKnown() || m_dress.isOfOtherHue(thing.fill->color));
        }))
        return;
    for (const Thing& thing : m_things)
        if (const std::optional<Paint>& paint = mainPaintOf(thing);
            !thing.isOfTable() && !isOne(thing) && paint && !paint->isOfPage && (isSignal(*paint) || isPin(thing)))
            m_found.push_back(&thing);
}

// A red number on a plan, which says where something is. Those that count steps or cards stand in line.
bool Speakers::isPin(const Thing& thing) const
{
    const auto isNumber = [&](const Thing& one) {
        return one.fill && !one.fill->isOfPage && toneOf(one.fill->color) == Tone::Red && isFigure(one.text) &&
               !m_dress.has(one.fill->color) && !m_dress.isMain(one.fill->color) &&
               std::ranges::any_of(m_things, [&](const Thing& area) { return liesOn(one, area); });
    };
    if (!isNumber(thing))
        return false;
    Things pins;
    for (const Thing& other : m_things)
        if (!other.isOfTable() && other.isLike(thing) && isNumber(other))
            pins.push_back(&other);
    const auto standsInLine = [&](const Thing* one) {
        return std::ranges::any_of(pins, [&](const Thing* other) { return one != other && areAligned({one, other}); });
    };
    return pins.size() > 1 && std::ranges::none_of(pins, standsInLine);
}

// A plain deck may be dressed in a colour that its author writes in, or in a red.
bool Speakers::isSignal(const Paint& paint) const
{
    return m_dress.isKnown() ? isLoud(paint) && m_dress.isOfOtherHue(paint.color)
                             : isMarked(paint) && !isWritten(paint.color);
}

bool Speakers::isWritten(QRgb color) const
{
    return std::ranges::any_of(m_things, [&](const Thing& thing) {
        return std::ranges::any_of(thing.words, [&](const TextRun& run) {
            const std::optional<QRgb> ink = pickedColorOf(run);
            return ink && hueDistance(*ink, color) < otherHue;
        });
    });
}

bool Speakers::isMarked(const Paint& paint)
{
    return paint.isPicked && isOfMarker(paint.color);
}

bool Speakers::isLoud(const Paint& paint)
{
    return isReddish(paint.color) || isMarked(paint);
}

// A first row in one colour.
bool Speakers::isInHead(const Thing& cell) const
{
    return cell.row == 1 && std::ranges::all_of(m_things, [&](const Thing& other) {
               return other.row != 1 || !cell.isLike(other) ||
                      (other.fill && differenceBetween(other.fill->color, cell.fill->color) <= same);
           });
}

// The yes among the no, the one value that counts. Bands, columns and palettes go on in whole lines, unless they
// are red. What has the hue of the head is dressed like its table, unless others are marked beside it.
void Speakers::findMarkedCells()
{
    std::map<std::pair<int, int>, Things> rows, columns; // by table and number
    for (const Thing& thing : m_things)
        if (thing.row > 1) {
            rows[{thing.place.first, thing.row}].push_back(&thing);
            columns[{thing.place.first, thing.column}].push_back(&thing);
        }
    for (auto& [place, row] : rows) // its label or its sum may be set off
        if (!isFilled(*row.front()))
            row.erase(row.begin());
        else if (!isFilled(*row.back()))
            row.pop_back();
    const auto isOfHead = [&](const Thing& cell) {
        return std::ranges::any_of(m_things, [&](const Thing& head) {
            return head.row == 1 && head.fill && head.isLike(cell) &&
                   theme_color::areOfOneFamily(head.fill->color, cell.fill->color);
        });
    };
    std::set<std::pair<int, QRgb>> marks, ofHeads;
    for (const Thing& cell : m_things)
        if (cell.row > 1 && isFilled(cell) && !m_dress.has(cell.fill->color) &&
            ((isSignal(*cell.fill) && !isOfPalette(cell)) ||
             (cell.fill->isPicked && !runsAlong(rows[{cell.place.first, cell.row}], cell) &&
              !runsAlong(columns[{cell.place.first, cell.column}], cell))))
            (isOfHead(cell) ? ofHeads : marks).emplace(cell.place.first, cell.fill->color);
    std::ranges::copy_if(ofHeads, std::inserter(marks, marks.end()), [&](const auto& mark) {
        return std::ranges::any_of(marks, [&](const auto& other) { return other.first == mark.first; });
    });
    for (const Thing& cell : m_things)
        if (cell.fill && !isOne(cell) && !isInHead(cell) && marks.contains({cell.place.first, cell.fill->color}))
            m_found.push_back(&cell);
}

bool Speakers::isFilled(const Thing& cell)
{
    return cell.fill && !cell.isOfStyle;
}

// A line in the cell's colour, of which others may be marked, or one in which each cell has its own.
bool Speakers::runsAlong(const Things& line, const Thing& cell)
{
    constexpr double mostPlain = 0.25, leastOfMain = 2.0 / 3; // of the line
    const double length = double(line.size());
    const auto isPlain = [](const Thing* one) { return !isFilled(*one); };
    const auto isMain = [&](const Thing* one) {
        return !isPlain(one) && double(std::ranges::count_if(line, [&](const Thing* other) {
                                    return !isPlain(other) && other->fill->color == one->fill->color;
                                })) >= leastOfMain * length;
    };
    return double(std::ranges::count_if(line, isPlain)) <= mostPlain * length &&
           (isMain(&cell) || std::ranges::none_of(line, isMain));
}

bool Speakers::hasOtherHues(const Thing& thing) const
{
    return std::ranges::any_of(m_things, [&](const Thing& other) { return isLikeInOtherHue(thing, other); });
}

bool Speakers::isLikeInOtherHue(const Thing& thing, const Thing& other)
{
    return other.fill && thing.isLike(other) && hueDistance(other.fill->color, thing.fill->color) >= otherHue;
}

bool Speakers::isSign(const Thing& thing) const
{
    const auto hasLikeIn = [&](Tone tone) {
        return std::ranges::any_of(m_things, [&](const Thing& other) {
            return isLikeInOtherHue(thing, other) && toneOf(other.fill->color) == tone;
        });
    };
    const bool hasWords = std::ranges::any_of(m_things, [&](const Thing& other) { return other.isCaptionOf(thing); });
    return (hasWords && isRare(thing) && (thing.fill->isPicked || !isAmongMany(thing))) ||
           (hasLikeIn(Tone::Amber) && hasLikeIn(Tone::Green) && !isOfPalette(thing));
}

// The only one in its colour, or one of a few among grey cards.
bool Speakers::isRare(const Thing& thing) const
{
    size_t others = 0, greys = 0;
    for (const Thing& other : m_things) {
        if (&other == &thing || !other.ground)
            continue;
        const bool isSame = differenceBetween(thing.fill->color, other.ground->color) <= same;
        if (!isSame && other.fill && thing.isLike(other) && !isPale(other.fill->color))
            return false;
        others += isSame;
        greys += !other.isOfTable() && !other.fill && !other.words.empty();
    }
    return others == 0 || others + 1 < greys;
}

// A diagram in the theme's colours has a red part, too.
bool Speakers::isAmongMany(const Thing& thing) const
{
    constexpr size_t few = 1;
    std::vector<QRgb> hues;
    for (const Thing& other : m_things)
        if (other.fill && !isPale(other.fill->color) && hueDistance(other.fill->color, thing.fill->color) >= otherHue &&
            std::ranges::none_of(hues, [&](QRgb hue) { return hueDistance(hue, other.fill->color) < otherHue; }))
            hues.push_back(other.fill->color);
    return hues.size() > few;
}

// States may have one calm colour beside green.
bool Speakers::isOfPalette(const Thing& thing) const
{
    constexpr int coolest = 170, warmest = 340; // degrees
    std::vector<QRgb> calm;
    for (const Thing& other : m_things)
        if (isLikeInOtherHue(thing, other) && isColored(other.fill->color))
            if (const int hue = QColor(other.fill->color).hslHue(); hue > coolest && hue < warmest)
                calm.push_back(other.fill->color);
    return std::ranges::any_of(calm, [&](QRgb color) { return hueDistance(color, calm.front()) >= otherHue; });
}

// Parts of many sizes and colours without words: trees, cars, signs. Equal ones are told apart by any colours, and
// those in the theme's alone are dressed like the deck.
void Speakers::findDrawing()
{
    constexpr size_t fewest = 3;
    std::vector<const Thing*> parts, apart;
    for (const Thing& thing : m_things) {
        if (thing.isOfTable() || !thing.words.empty() || !thing.fill || thing.fill->isOfPage ||
            m_dress.has(thing.fill->color))
            continue;
        parts.push_back(&thing);
        if (std::ranges::none_of(apart, [&](const Thing* other) {
                return thing.isLike(*other) || hueDistance(thing.fill->color, other->fill->color) < otherHue;
            }))
            apart.push_back(&thing);
    }
    const auto isPicked = [](const Thing* one) { return one->fill->isPicked; };
    if (apart.size() >= fewest && std::ranges::any_of(parts, isPicked))
        m_found.insert(m_found.end(), parts.begin(), parts.end());
}

// Shapes in a line that go from calm colours to an urgent red, or back. That a deck is dressed in one of them
// doesn't matter.
void Speakers::findSequence()
{
    for (const colored::Line& line : colored::linesOf(m_things))
        if (areAligned(line) && (becomesUrgent(line) || growsFromGreenToRed(line)))
            m_steps.insert(m_steps.end(), line.begin(), line.end());
    for (const Thing& first : m_things)
        if (const Things fields = fieldsFrom(first); becomesUrgent(stepsOf(fields)))
            m_steps.insert(m_steps.end(), fields.begin(), fields.end());
    m_found.insert(m_found.end(), m_steps.begin(), m_steps.end());
}

// Equal ones, row by row, of which some share a colour that somebody has picked: the rooms of a house.
Things Speakers::fieldsFrom(const Thing& first) const
{
    Things fields;
    for (const Thing& thing : m_things)
        if (thing.fill && thing.isLike(first))
            fields.push_back(&thing);
    if (first.isOfTable() || fields.empty() || fields.front() != &first ||
        !std::ranges::all_of(fields, [](const Thing* one) { return one->fill->isPicked; }))
        return {};
    std::ranges::stable_sort(fields, {}, [&](const Thing* one) {
        const double down = one->frame.top() - first.frame.top();
        return std::pair(qRound(down / std::max(1.0, first.frame.height())), one->frame.left());
    });
    return stepsOf(fields).size() < fields.size() ? fields : Things();
}

// Neighbours in one colour are one.
Things Speakers::stepsOf(Things fields)
{
    const auto [rest, end] = std::ranges::unique(fields, [](const Thing* one, const Thing* next) {
        return differenceBetween(one->fill->color, next->fill->color) <= same;
    });
    fields.erase(rest, end);
    return fields;
}

int Speakers::calmnessOf(const Thing* thing)
{
    return hueDistance(thing->fill->color, 0xFFFF0000);
}

// Three colours may be in this order by chance, unless two of them are warm.
bool Speakers::becomesUrgent(Things line)
{
    constexpr size_t fewest = 3;
    constexpr int warm = 60, orange = 15, tolerance = 3; // degrees
    if (!line.empty() && calmnessOf(line.front()) < calmnessOf(line.back()))
        std::ranges::reverse(line);
    const auto isNoCalmer = [&](const Thing* one, const Thing* next) {
        return calmnessOf(next) <= calmnessOf(one) + tolerance &&
               differenceBetween(one->fill->color, next->fill->color) > same;
    };
    return line.size() >= fewest && toneOfOpposite(*line.back()->fill) == Tone::Red &&
           calmnessOf(line.front()) - calmnessOf(line.back()) >= orange &&
           (line.size() > fewest || calmnessOf(line[1]) <= warm) &&
           std::ranges::adjacent_find(line, std::not_fn(isNoCalmer)) == line.end();
}

// The shortest bar is green and the longest red, whatever those between have.
bool Speakers::growsFromGreenToRed(Things bars)
{
    constexpr size_t fewest = 3;
    constexpr double longer = 1.1;
    constexpr int nearHue = 45; // degrees: the green of many themes is a yellowish one
    const auto lengthOf = [](const Thing* bar) { return std::max(bar->frame.width(), bar->frame.height()); };
    const auto isNoLonger = [&](const Thing* one, const Thing* next) {
        return lengthOf(next) < longer * lengthOf(one);
    };
    const auto isGreen = [](const Thing* bar) { return hueDistance(bar->fill->color, 0xFF00FF00) <= nearHue; };
    const auto isRed = [](const Thing* bar) { return toneOfOpposite(bar->fill->color) == Tone::Red; };
    std::ranges::stable_sort(bars, {}, lengthOf);
    return bars.size() >= fewest && std::ranges::adjacent_find(bars, isNoLonger) == bars.end() &&
           isGreen(bars.front()) && isRed(bars.back()) && std::ranges::count_if(bars, isGreen) == 1 &&
           std::ranges::count_if(bars, isRed) == 1;
}

bool Speakers::areAligned(const std::vector<const Thing*>& line)
{
    constexpr double tolerance = 6; // points
    const auto share = [&](auto&& placeOf) {
        return std::ranges::all_of(line, [&](const Thing* one) {
            return std::abs(placeOf(one->frame) - placeOf(line.front()->frame)) <= tolerance;
        });
    };
    return share([](const QRectF& frame) { return frame.left(); }) ||
           share([](const QRectF& frame) { return frame.center().x(); }) ||
           share([](const QRectF& frame) { return frame.top(); }) ||
           share([](const QRectF& frame) { return frame.center().y(); }) ||
           share([](const QRectF& frame) { return frame.bottom(); });
}

// What stands beside a warning as its like says something by its colour, too, and so does the edge around its
// words.
void Speakers::addStates()
{
    const std::vector<const Thing*> found = m_found;
    const auto belongsTo = [](const Thing& thing, const Thing* one) {
        return one->fill &&
               ((thing.isLike(*one) && isPale(thing.fill->color) == isPale(one->fill->color)) ||
                (!thing.isOfTable() && thing.line && differenceBetween(thing.line->color, one->fill->color) <= same));
    };
    for (const Thing& thing : m_things)
        if (!isOne(thing) && thing.fill && !m_dress.has(thing.fill->color) &&
            (!thing.fill->isOfPage || toneOf(thing.fill->color) != Tone::None) &&
            std::ranges::any_of(found, [&](const Thing* one) { return belongsTo(thing, one); }))
            m_found.push_back(&thing);
}

bool Speakers::isWrittenIn(Tone tone) const
{
    return std::ranges::any_of(m_things, [&](const Thing& thing) {
        return std::ranges::any_of(thing.words, [&](const TextRun& run) {
            const std::optional<QRgb> ink = pickedColorOf(run);
            return ink && toneOfOpposite(*ink) == tone;
        });
    });
}

// For and against, yes and no: equal things in green and in red, and in no other colours. Below headings in these two,
// pale orange ones are as red.
void Speakers::findOpposites()
{
    const bool isSaid = isWrittenIn(Tone::Red) && isWrittenIn(Tone::Green);
    const auto isMeant = [](const Thing& thing) { return thing.fill && !thing.fill->isOfPage; };
    for (const Thing& thing : m_things) {
        if (!isMeant(thing) || isOne(thing))
            continue;
        std::vector<const Thing*> equal;
        for (const Thing& other : m_things)
            if (isMeant(other) && thing.isNearlyLike(other) && isPale(thing.fill->color) == isPale(other.fill->color))
                equal.push_back(&other);
        const auto toneOf = [&](const Thing* one) {
            return isSaid && isPaleRedOrOrange(one->fill->color) ? Tone::Red : toneOfOpposite(*one->fill);
        };
        const auto has = [&](Tone tone) { return std::ranges::find(equal, tone, toneOf) != equal.end(); };
        if (has(Tone::Red) && has(Tone::Green) && !has(Tone::None) && !isOneAmongDecks(equal))
            m_opposites.push_back(&thing);
    }
    addTintsOfOpposites();
    m_found.insert(m_found.end(), m_opposites.begin(), m_opposites.end());
}

// Larger or smaller ones in the same pale green or red, as fields on a map: alone they would take a strong accent.
void Speakers::addTintsOfOpposites()
{
    constexpr int sameHue = 12; // degrees
    const auto isTint = [](const Thing& thing) {
        return !thing.isOfTable() && thing.fill && thing.fill->isPicked && isPale(thing.fill->color);
    };
    const Things opposites = m_opposites;
    for (const Thing& thing : m_things)
        if (isTint(thing) && !thing.text.trimmed().isEmpty() && !isOne(thing) && !m_dress.has(thing.fill->color) &&
            std::ranges::find(opposites, &thing) == opposites.end() &&
            std::ranges::any_of(opposites, [&](const Thing* one) {
                return isTint(*one) && hueDistance(one->fill->color, thing.fill->color) <= sameHue;
            }))
            m_opposites.push_back(&thing);
}

// The last of several steps in the deck's colour.
bool Speakers::isOneAmongDecks(const std::vector<const Thing*>& equal) const
{
    constexpr ptrdiff_t fewest = 3;
    const auto ofDeck = std::ranges::count_if(equal, [&](const Thing* one) { return m_dress.has(one->fill->color); });
    return ofDeck >= fewest && ofDeck + 1 == std::ssize(equal);
}
