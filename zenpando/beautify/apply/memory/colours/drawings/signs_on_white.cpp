/*
 * Finds signs, white plates with a red line and black drawings on them, and then the white labels
 * that bear such a sign. The labels come in a second pass, when all signs are known, so their
 * order in the list doesn't matter. A sign on a label is listed again with it, so the result may
 * name a thing twice.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/signs_on_white.h"

#include "zenpando/beautify/apply/memory/colours/drawings/drawn_looks.h"

#include <QColor>

#include <algorithm>

namespace colored
{

namespace
{

bool isWhite(const Thing& thing)
{
    constexpr double lightest = 0.97;
    return !thing.isOfTable() && thing.ground && thing.ground->fill.transparency() <= 0 &&
           QColor(thing.ground->color).lightnessF() >= lightest;
}

// "!", or a symbol.
bool isMark(const QString& text)
{
    // Counted in UTF-16 units, of which a single symbol may take two.
    constexpr int longest = 2;
    const QString mark = text.trimmed();
    return !mark.isEmpty() && mark.size() <= longest &&
           std::ranges::none_of(mark, [](QChar one) { return one.isLetterOrNumber(); });
}

bool isBlackDrawing(const Thing& thing)
{
    constexpr int black = 40; // of 255
    // A thing without a ground must be a mark, so a bare line with no text isn't a black drawing,
    // and its plate is no sign.
    return thing.ground ? thing.text.trimmed().isEmpty() && qGray(thing.ground->color) <= black : isMark(thing.text);
}

Things thingsOn(const Thing& plate, const std::vector<Thing>& things)
{
    Things found;
    // Addresses give the order within the vector, so only things after the plate count. The plate
    // must be an element of this vector, not a copy.
    for (const Thing& thing : things)
        if (&thing > &plate && !thing.isOfTable() && holds(plate, thing))
            found.push_back(&thing);
    return found;
}

// As high as it is wide.
bool isSign(const Thing& plate, const Things& onIt, const Dress& dress)
{
    constexpr double longest = 1.3;
    const auto [shorter, longer] = std::minmax({plate.frame.width(), plate.frame.height()});
    // A plate of 100 by 125 passes, one of 100 by 140 doesn't. An empty plate is refused
    // explicitly, since all_of holds for an empty list.
    return isWhite(plate) && plate.line && toneOf(plate.line->color) == Tone::Red && !dress.has(plate.line->color) &&
           longer <= longest * shorter && plate.text.trimmed().isEmpty() && !onIt.empty() &&
           std::ranges::all_of(onIt, [](const Thing* one) { return isBlackDrawing(*one); });
}

} // namespace

Things signsOnWhite(const std::vector<Thing>& things, const Dress& dress, const QSizeF& page)
{
    constexpr double largest = 0.5; // of the page
    Things signs, found;
    const auto add = [&](const Thing& plate, const Things& onIt) {
        found.push_back(&plate);
        found.insert(found.end(), onIt.begin(), onIt.end());
    };
    for (const Thing& plate : things)
        if (const Things onIt = thingsOn(plate, things); isSign(plate, onIt, dress)) {
            signs.push_back(&plate);
            add(plate, onIt);
        }
    for (const Thing& label : things)
        if (isWhite(label) && label.stroke &&
            label.frame.width() * label.frame.height() <= largest * page.width() * page.height())
            if (const Things onIt = thingsOn(label, things); std::ranges::find_first_of(onIt, signs) != onIt.end())
                add(label, onIt);
    return found;
}

} // namespace colored
