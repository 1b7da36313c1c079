/*
 * Keeps words that stood out by their colour from sinking into those around them, and different
 * colours from becoming one. Each step finds the former colour of an ink in the contrasts taken
 * before, judges what is left of the difference, and looks among shades of the theme's accents or
 * of the ink's own colour for one that can be read. What it finds is written into the ink and
 * marked as new; where nothing suits, the ink stays as it is. The steps share one list and compare
 * present colours, so each builds on what those before it have left.
 */
#include "zenpando/document/slides/readable/inks.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/readable/readable_shades.h"
#include "zenpando/document/slides/readable/text_grounds.h"
#include "zenpando/document/slides/readable/textreader.h"

#include "host/document/shape.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <array>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <span>
#include <tuple>

using drawing::Color;
using drawing::FillType;

namespace BEAUTIFYDOCUMENT::readable
{

namespace
{

// Large words may do with the lower contrast, but not in a tint of their own ground, where the hue
// does nothing to set them off.
float neededInColor(const SeenRun& seen, QRgb color)
{
    return seen.run.isLarge && !isTintOf(middleOf(seen.ground), color) ? drawing::visibleContrast
                                                                       : drawing::readableContrast;
}

// What sets a word apart from plain ones in the theme's colours, and can be read as they can: light or dark like them.
std::optional<Color> emphasisFor(
    const SeenRun& seen, QRgb plain, QRgb former, const drawing::SchemeColorInterpreter& theme,
    const std::function<bool(QRgb)>& isFree = [](QRgb) { return true; })
{
    constexpr int clearlyApart = 64;
    const float ground = drawing::relativeLuminance(middleOf(seen.ground));
    // A shade has to differ from the plain words by more than 64, be free for the caller, be
    // readable on the whole ground, and lie on the same side of its middle as the plain words. The
    // last keeps a dark word from turning up among white ones.
    const auto isFitting = [&](QRgb color) {
        return differenceBetween(color, plain) > clearlyApart && isFree(color) &&
               contrastOn(seen.ground, color) >= neededInColor(seen, color) &&
               (drawing::relativeLuminance(color) > ground) == (drawing::relativeLuminance(plain) > ground);
    };
    constexpr std::array between{-0.35, -0.4}; // for a gold that is too light, or nearly black in the usual ones
    // The accents decide first: both lists of steps are tried on one before the next accent gets
    // its turn. The extra steps are thus preferred to another accent, but come after the usual
    // steps of the same one.
    for (const Color& accent : accentsLike(former, theme))
        for (const std::span<const double> steps : {std::span<const double>(brightnesses), {between}})
            for (const double brightness : steps)
                if (const Color shade = shadeOf(accent, brightness); isFitting(shade.toRgb(theme)))
                    return shade;
    return {};
}

// A headline, or what stands beside it. These go with those of the other slides.
bool isAtHead(const SeenRun& seen)
{
    constexpr double head = 0.15; // of the page
    const Shape& shape = *seen.shape;
    // The top edge alone decides for shapes that are no titles. On a page 540 high the limit is
    // 81, so a shape that starts at 60 is at the head and one at 100 isn't.
    return shape.isTitle() || shape.frame().top() < head * shape.page().size().height();
}

// No other words are as large.
bool isHeadline(const SeenRun& seen, const std::vector<Ink>& inks)
{
    // Words of the same size in another shape are enough to rule it out, so of two equally large
    // headings neither is a headline. Other words in its own shape don't count.
    return isAtHead(seen) && std::ranges::none_of(inks, [&](const Ink& other) {
               return other.seen->shape != seen.shape && other.seen->run.size >= seen.run.size;
           });
}

} // namespace

// Concerns only inks whose colour carries a hue offset and whose former colour was a real one.
// Texts that had one colour get one accent shade, and two former colours don't end in shades that
// look alike.
void keepHues(std::vector<Ink>& inks, const TextContrasts& before, const drawing::SchemeColorInterpreter& theme)
{
    std::map<QRgb, Color> chosen; // by their former colours
    for (Ink& ink : inks) {
        const TextContrasts::Stretch* former = formerOf(*ink.seen, before);
        if (ink.color.transform(drawing::ColorTransform::HueOffset) == 0 || !former || !former->color ||
            !isColored(*former->color))
            continue;
        // The entry for the same former colour is passed over, or the shade that was already
        // chosen for it would block itself.
        const auto isFree = [&](QRgb color) {
            return std::ranges::none_of(chosen, [&](const auto& other) {
                return other.first != *former->color && !isAnotherColor(other.second.toRgb(theme), color);
            });
        };
        const QRgb plain = Color(Color::Text1).toRgb(theme);
        auto known = chosen.find(*former->color);
        // If no shade is found on the ground of this ink, nothing is stored, and the next ink of
        // the same former colour tries again on its own.
        if (known == chosen.end())
            if (const auto color = emphasisFor(*ink.seen, plain, *former->color, theme, isFree))
                known = chosen.emplace(*former->color, *color).first;
        // The shade was fitted to the ground of the ink that found it. Others take it over if it
        // is at least visible on theirs, and otherwise keep what they have.
        if (known == chosen.end() ||
            contrastOn(ink.seen->ground, known->second.toRgb(theme)) < drawing::visibleContrast)
            continue;
        ink.isNew = true;
        ink.color = known->second;
    }
}

void keepApart(std::vector<Ink>& inks, const TextContrasts& before, const drawing::SchemeColorInterpreter& theme)
{
    constexpr int otherHue = 60, sameHue = 30, anotherHue = 40; // degrees
    struct Kind {
        // The colour of the first ink stands for the whole kind, also where its inks differ by
        // now.
        QRgb now;
        int letters = 0;
        std::vector<Ink*> inks;
    };
    std::map<QRgb, Kind> kinds; // by their former colours
    for (Ink& ink : inks) {
        const TextContrasts::Stretch* former = formerOf(*ink.seen, before);
        if (!former || former->isTitle || !former->color || !isColored(*former->color) || ink.seen->run.showsLinkColor)
            continue;
        Kind& kind = kinds[*former->color];
        kind.letters += ink.seen->run.length;
        kind.inks.push_back(&ink);
        kind.now = kind.inks.front()->color.toRgb(theme);
    }
    // Two kinds have joined if their hues were more than 60 degrees apart and are now less than
    // 30. Former hues of 220 and 120 with present ones of 200 and 215 fit this: 100 apart before,
    // 15 now.
    const auto haveJoined = [&](const auto& one, const auto& other) {
        return hueDistance(one.first, other.first) > otherHue && isColored(one.second.now) &&
               isColored(other.second.now) && hueDistance(one.second.now, other.second.now) < sameHue;
    };
    const auto isClear = [&](const Ink* ink, QRgb color) {
        const bool isOnDark = takesLightWords(middleOf(ink->seen->ground));
        return contrastOn(ink->seen->ground, color) >= (isOnDark ? clearOnDark : neededContrast(*ink->seen, theme));
    };
    // The colour must be clear on the ground of every ink that would move, and at least 40 degrees
    // in hue from each other kind. Kinds that are plain by now don't stand in the way.
    const auto isFree = [&](const Color& color, const auto& moving) {
        const QRgb rgb = color.toRgb(theme);
        return std::ranges::all_of(moving.second.inks, [&](const Ink* ink) { return isClear(ink, rgb); }) &&
               std::ranges::all_of(kinds, [&](const auto& kind) {
                   return kind.first == moving.first || !isColored(kind.second.now) ||
                          hueDistance(kind.second.now, rgb) >= anotherHue;
               });
    };
    // Each pair is looked at once. Since a move changes the present colour of its kind, later
    // pairs are compared with the new one.
    for (auto one = kinds.begin(); one != kinds.end(); ++one)
        for (auto other = std::next(one); other != kinds.end(); ++other) {
            if (!haveJoined(*one, *other))
                continue;
            const auto lost = [](const auto& kind) { return hueDistance(kind.first, kind.second.now); };
            // The kind that has drifted further from its former hue moves, and on a tie the later
            // one. This has to be a reference into the map, so that the new colour is seen by the
            // pairs that follow.
            auto& moving = lost(*one) > lost(*other) ? *one : *other;
            const auto& staying = &moving == &*one ? *other : *one;
            // Brightness is the outer loop: all accents are tried as they are, then all of them
            // darker, then all lighter. The plain text colour is the last resort, and only for the
            // kind with more letters, so that the shorter one is left as the coloured one.
            std::vector<Color> choice;
            for (const double brightness : {0.0, -0.25, 0.4})
                for (const Color& accent : accentsLike(moving.first, theme))
                    choice.push_back(shadeOf(accent, brightness));
            if (moving.second.letters > staying.second.letters)
                choice.emplace_back(Color::Text1);
            const auto free = std::ranges::find_if(choice, [&](const Color& color) { return isFree(color, moving); });
            if (free == choice.end())
                continue;
            moving.second.now = free->toRgb(theme);
            for (Ink* ink : moving.second.inks) {
                ink->isNew = true;
                ink->color = *free;
            }
        }
}

void keepSignals(std::vector<Ink>& inks, const TextContrasts& before, const drawing::SchemeColorInterpreter& theme)
{
    // The hue is judged at full saturation and middle lightness, so a dark or pale red still says
    // red. Plain colours are turned away first, as a grey has no hue to judge.
    const auto says = [&](const Color& color, Signal signal) {
        const QColor shown(color.toRgb(theme));
        return isColored(shown.rgb()) && signalOf(QColor::fromHsl(shown.hslHue(), 255, 127).rgb()) == signal;
    };
    const auto formerSignal = [&](const Ink& ink) {
        const TextContrasts::Stretch* former = formerOf(*ink.seen, before);
        return former && former->color && !isHeadline(*ink.seen, inks) ? signalOfWords(*former->color) : Signal::None;
    };
    // Both signals must have been among the former words, headlines aside. With red or green alone
    // nothing is changed.
    for (const Signal needed : {Signal::Red, Signal::Green})
        if (std::ranges::none_of(inks, [&](const Ink& ink) { return formerSignal(ink) == needed; }))
            return;
    for (Ink& ink : inks) {
        const Signal signal = formerSignal(ink);
        if (signal == Signal::None || says(ink.color, signal))
            continue;
        const float needed = takesLightWords(middleOf(ink.seen->ground)) ? clearOnDark
                             : ink.seen->run.isLarge                     ? drawing::visibleContrast
                                                                         : drawing::readableContrast;
        // The former colour can be read without a check, because a text without one has no signal
        // and was passed over above. The search starts from it and not from the present colour,
        // which no longer gives the signal.
        const Color own = Color::fromRgb(*formerOf(*ink.seen, before)->color);
        if (const std::optional<Color> color = readableShade(own, ink.seen->ground, theme, needed)) {
            ink.isNew = true;
            ink.color = *color;
        }
    }
}

namespace
{

// Headings on equal cards share it, also the one that has more letters than the words below it.
using Emphasis = std::map<std::pair<QRgb, QRgb>, Color>; // by the former colour and the one that stood out no more
void shareEmphasis(std::vector<Ink>& inks, const TextContrasts& before, const drawing::SchemeColorInterpreter& theme,
                   const Emphasis& given)
{
    // Only inks that still show the lost colour match, since the present one is part of the key;
    // those that got their emphasis back no longer do. The shade was found on another ground, so
    // its contrast is tested on this one.
    for (Ink& ink : inks) {
        const TextContrasts::Stretch* former = formerOf(*ink.seen, before);
        if (!former || !former->color || ink.seen->shape->isPlaceholder() || ink.seen->shape->isCell())
            continue;
        const auto shared = given.find({*former->color, ink.color.toRgb(theme)});
        if (shared != given.end() &&
            contrastOn(ink.seen->ground, shared->second.toRgb(theme)) >= neededContrast(*ink.seen, theme)) {
            ink.isNew = true;
            ink.color = shared->second;
        }
    }
}

// A word in bright red among plain ones hardly stands out in a dull brown, where a brighter shade can be read as well:
// by it and by all that went with it, which goes on doing so.
std::optional<Color> brightAsBefore(const Ink& ink, QRgb former, const std::vector<Ink>& inks,
                                    const TextContrasts& before, const drawing::SchemeColorInterpreter& theme)
{
    constexpr double dull = 0.4, brighter = 1.2;
    const QRgb present = ink.color.toRgb(theme);
    // Acts only on a colour that has lost more than three fifths of its former chroma. From 200 to
    // 70 is such a case, being below 80, and a new shade then needs more than 84, which is 1.2
    // times 70.
    if (chromaOf(present) >= dull * chromaOf(former))
        return {};
    const float most = takesLightWords(middleOf(ink.seen->ground)) ? clearOnDark : drawing::readableContrast;
    // The new shade shouldn't be much less clear than the former colour was, but a very high
    // former contrast isn't demanded again: the value is capped.
    const float wasClear = std::min(tolerance * formerOf(*ink.seen, before)->contrast, most);
    float needed = std::max(neededContrast(*ink.seen, theme), wasClear);
    std::vector<QRgb> ground;
    // Gathers the grounds of all inks that had and still have the same colours as this one on a
    // similar ground, itself included. They are to change alike, so the shade must suit all. As
    // soon as another shape is among them, the full readable contrast is asked for.
    for (const Ink& other : inks) {
        const TextContrasts::Stretch* its = formerOf(*other.seen, before);
        if (!its || its->color != former || other.color.toRgb(theme) != present ||
            isAnotherColor(middleOf(other.seen->ground), middleOf(ink.seen->ground)))
            continue;
        ground.insert(ground.end(), other.seen->ground.begin(), other.seen->ground.end());
        if (other.seen->shape != ink.seen->shape)
            needed = drawing::readableContrast;
    }
    const std::optional<Color> shade = readableShade(ink.color, ground, theme, needed);
    return shade && chromaOf(shade->toRgb(theme)) > brighter * chromaOf(present) ? shade : std::nullopt;
}

// In a title of two parts the colour of the longer one may be the one that was picked. A number or a sign is no part.
bool isPlainPartOfTitle(const Ink& ink, QRgb former)
{
    // Letters are counted, not characters: "24%" has none and "A1" has one, so neither is a part,
    // while "Our" is.
    constexpr int fewestLetters = 2;
    const QString words = ink.seen->paragraph.mid(ink.seen->position, ink.seen->run.length);
    return ink.seen->shape->isTitle() && !isColored(former) &&
           std::ranges::count_if(words, [](QChar one) { return one.isLetter(); }) >= fewestLetters;
}

// One for all words that are alike, as figures of a table over several parts of a photo. Each would take its own hue.
std::optional<Color> emphasisForAll(const Ink& ink, std::span<const Ink> beside, QRgb plain, QRgb former,
                                    const TextContrasts& before, const drawing::SchemeColorInterpreter& theme)
{
    // A copy that keeps the size of this word but stands on the grounds of all words that had its
    // colour. So emphasisFor finds a shade for all of them, and each of these words comes to the
    // same search.
    SeenRun all = *ink.seen;
    all.ground.clear();
    for (const Ink& other : beside)
        if (const TextContrasts::Stretch* its = formerOf(*other.seen, before); its && its->color == former)
            all.ground.insert(all.ground.end(), other.seen->ground.begin(), other.seen->ground.end());
    if (const std::optional<Color> color = emphasisFor(all, plain, former, theme))
        return color;
    const bool isOnSameGround = !isAnotherColor(formerOf(*ink.seen, before)->ground, meanOf(ink.seen->ground));
    const QRgb ground = middleOf(all.ground);
    // With no fitting accent the former colour itself may return, if the ground of this word is
    // still about the same and the colour differs from the plain words on the same side, light or
    // dark.
    const bool standsOut = isAnotherColor(former, plain) && isLighter(former, ground) == isLighter(plain, ground);
    return isOnSameGround && standsOut ? std::optional(Color::fromRgb(former))
                                       : std::nullopt; // as on a photo that stays
}

// One name among others in the head of a table, which has a strong ground of its own: a tint of this one would make it
// fainter than they are.
std::optional<Color> emphasisInHead(const Ink& ink, std::span<const Ink> beside, QRgb former,
                                    const TextContrasts& before, const drawing::SchemeColorInterpreter& theme)
{
    constexpr int otherHue = 60, vivid = 64; // degrees; of 255, between the channels
    constexpr float clearOnStrongColor = 3.5f;
    // Neighbours that had another colour and stand on a similar ground are counted by their
    // present colour; the one with most letters is what the word must differ from.
    std::map<QRgb, int> letters; // in each present colour
    const QRgb ground = middleOf(ink.seen->ground);
    for (const Ink& other : beside)
        if (const TextContrasts::Stretch* its = formerOf(*other.seen, before);
            its && its->color != former && !isAnotherColor(middleOf(other.seen->ground), ground))
            letters[other.color.toRgb(theme)] += other.seen->run.length;
    const auto plain = std::ranges::max_element(letters, {}, &std::pair<const QRgb, int>::second);
    // Nothing to do without such neighbours, if the word already looks different from them, or if
    // the ground is plain.
    if (plain == letters.end() || isAnotherColor(plain->first, ink.color.toRgb(theme)) || !isColored(ground))
        return {};
    // Asks for a vivid colour at least 60 degrees from the hue of the ground, so that it doesn't
    // become a tint of it. It must also be light or dark as the neighbours are, with a contrast of
    // 3.5 or more.
    const auto isFitting = [&](QRgb color) {
        return chromaOf(color) >= vivid && hueDistance(color, ground) >= otherHue &&
               isAnotherColor(color, plain->first) && isLighter(color, ground) == isLighter(plain->first, ground) &&
               contrastOn(ink.seen->ground, color) >= clearOnStrongColor;
    };
    for (const Color& accent : accentsLike(former, theme))
        for (const double brightness : brightnesses)
            if (const Color shade = shadeOf(accent, brightness); isFitting(shade.toRgb(theme)))
                return shade;
    return {};
}

} // namespace

// Goes through the list in stretches, one shape or a row of table cells at a time. In each it
// finds the plain colour and then looks at the words that had another one. Those that still stand
// out may only become brighter, the others get a new emphasis.
void keepEmphasis(std::vector<Ink>& inks, const TextContrasts& before, const drawing::SchemeColorInterpreter& theme)
{
    constexpr float noticed = 0.1f; // of a difference: white and a nearly white blue are one colour to the eye
    const auto areBeside = [](const Shape* one, const Shape* other) { // a figure may be marked among those of its table
        return one == other || (one->isCell() && other->isCell());
    };
    const auto formerColor = [&](const Ink& ink) {
        const TextContrasts::Stretch* former = formerOf(*ink.seen, before);
        return former ? former->color : std::nullopt;
    };
    Emphasis given;
    // Relies on the inks of one shape, and the cells of a table, being next to each other in the
    // list.
    for (auto first = inks.begin(); first != inks.end();) {
        const auto last = std::find_if(first, inks.end(),
                                       [&](const Ink& one) { return !areBeside(one.seen->shape, first->seen->shape); });
        std::map<std::pair<QRgb, QRgb>, int> letters; // in each former colour with the present one
        std::map<QRgb, int> lettersOfFormer;
        std::set<QRgb> ofTitle;
        for (auto ink = first; ink != last; ++ink)
            if (const auto color = formerColor(*ink)) {
                letters[{*color, ink->color.toRgb(theme)}] += ink->seen->run.length;
                lettersOfFormer[*color] += ink->seen->run.length;
                if (isPlainPartOfTitle(*ink, *color))
                    ofTitle.insert(*color);
            }
        // The keys are compared in turn: a plain part of the title first, then all letters in the
        // former colour, then uncoloured before coloured, then the letters of this pair. If 40
        // black letters are now 30 in navy and 10 in red, black beats a former red with 25, and
        // navy counts as its present colour.
        const auto plain = std::ranges::max_element(letters, {}, [&](const auto& one) {
            const QRgb color = one.first.first;
            return std::tuple(ofTitle.contains(color), lettersOfFormer[color], !isColored(color), one.second);
        });
        const std::optional<QRgb> around = plain == letters.end() ? std::nullopt : std::optional(plain->first.first);
        // The zero is never compared with anything: without a plain colour the loop below doesn't
        // run.
        const QRgb now = around ? plain->first.second : 0;
        for (auto ink = first; around && ink != last; ++ink) {
            const std::optional<QRgb> former = formerColor(*ink);
            if (!former || !isColored(*former) || drawing::difference(*former, *around) < noticed ||
                !isAnotherColor(*former, *around) || ink->seen->run.showsLinkColor)
                continue;
            const QRgb present = ink->color.toRgb(theme); // beside quiet figures white is no mark
            // In a table only a coloured word counts as standing out, elsewhere a plain one of a
            // different shade does too.
            const bool standsOut = isAnotherColor(present, now) && (isColored(present) || !ink->seen->shape->isCell());
            std::optional<Color> color = standsOut ? brightAsBefore(*ink, *former, inks, before, theme)
                                                   : emphasisForAll(*ink, {first, last}, now, *former, before, theme);
            if (!color && !standsOut && ink->seen->shape->isCell())
                color = emphasisInHead(*ink, {first, last}, *former, before, theme);
            if (!color)
                continue;
            // Must come before the ink is changed, as its present colour is the key by which
            // shareEmphasis finds the others. The first shade given for a key stays.
            if (!ink->seen->shape->isPlaceholder() && !ink->seen->shape->isCell())
                given.emplace(std::pair(*former, ink->color.toRgb(theme)), *color);
            ink->isNew = true;
            ink->color = *color;
        }
        first = last;
    }
    // Runs after all stretches, so that a card is also reached if it comes earlier in the list
    // than the one that found the shade.
    shareEmphasis(inks, before, theme, given);
}

// Looks at the slide as a whole, tables and links aside. Former colours that caught the eye by
// their strength are compared with the most common plain one, and get a stronger accent if they
// have become dull or have moved too near to it.
void keepFirstSeen(std::vector<Ink>& inks, const TextContrasts& before, const drawing::SchemeColorInterpreter& theme)
{
    constexpr int strong = 96, sameHue = 20;   // of 255, between the channels; degrees
    constexpr double dull = 0.4, better = 1.3; // of what set it apart
    constexpr double larger = 1.1;             // letters than all others
    struct Kind {
        int letters = 0;
        double size = 0;
        bool isOfHeadlines = false;
        std::vector<Ink*> inks;
    };
    std::map<QRgb, Kind> kinds; // by their former colours
    for (Ink& ink : inks) {
        const TextContrasts::Stretch* former = formerOf(*ink.seen, before);
        if (!former || !former->color || ink.seen->run.showsLinkColor || ink.seen->shape->isCell())
            continue;
        Kind& kind = kinds[*former->color];
        kind.letters += ink.seen->run.length;
        kind.size = std::max(kind.size, ink.seen->run.size);
        // A single text at the head marks its whole colour, which is then left as it is.
        kind.isOfHeadlines |= former->isTitle || isAtHead(*ink.seen);
        kind.inks.push_back(&ink);
    }
    // Coloured kinds count as having no letters, so a plain one wins wherever there is one. If the
    // winner is coloured nevertheless, the slide had no plain words to compare with, and nothing
    // is done.
    const auto plain = std::ranges::max_element(
        kinds, {}, [](const auto& kind) { return isColored(kind.first) ? 0 : kind.second.letters; });
    if (plain == kinds.end() || isColored(plain->first))
        return;
    const QRgb around = plain->second.inks.back()->color.toRgb(theme);
    // A dull violet among figures in strong colours is one of them.
    const auto isOneOfStrong = [&](QRgb color, double size) {
        // A colour belongs here if its own chroma is at least 96, or if such a strong colour was
        // used at the same largest size.
        return isColored(color) && std::ranges::any_of(kinds, [&](const auto& other) {
                   return chromaOf(other.first) >= strong && (other.first == color || other.second.size == size);
               });
    };
    std::set<QRgb> taken;
    for (const auto& [former, kind] : kinds) {
        if (!isOneOfStrong(former, kind.size) || kind.isOfHeadlines || kind.letters >= plain->second.letters)
            continue;
        // The first ink speaks for its kind: its present colour is judged and its ground is used
        // for the search. That is why all the others are tested below before any is changed.
        const Ink& first = *kind.inks.front();
        const QRgb present = first.color.toRgb(theme);
        const int apart = differenceBetween(present, around);
        // Size alone sets a kind apart if it is at least 1.1 times that of each other kind: beside
        // words of 20 points, 24 is enough and 21 isn't.
        const bool isToldBySize = std::ranges::all_of(kinds, [&, color = former, size = kind.size](const auto& other) {
            return other.first == color || size >= larger * other.second.size;
        });
        // Still good enough: it has two fifths of its former chroma, and either its size or two
        // fifths of its former difference from the plain words sets it apart.
        if (chromaOf(present) >= dull * chromaOf(former) &&
            (isToldBySize || apart >= dull * differenceBetween(former, plain->first)))
            continue;
        const std::optional<Color> color = emphasisFor(*first.seen, around, former, theme, [&](QRgb one) {
            return std::ranges::none_of(taken, [&](QRgb other) { return !isAnotherColor(one, other); });
        });
        if (!color)
            continue;
        const QRgb next = color->toRgb(theme);
        // A change has to pay: with a present chroma of 100 the new shade needs 130, or else a
        // difference from the plain words that is 1.3 times as large.
        const bool isBetter =
            chromaOf(next) >= better * chromaOf(present) || differenceBetween(next, around) >= better * apart;
        // A duller colour in the right hue is preferred to a stronger one in another. If the hue
        // was already lost, this doesn't hold a new one back.
        const bool losesHue = hueDistance(present, former) <= sameHue && hueDistance(next, former) > sameHue;
        if (!isBetter || losesHue)
            continue;
        const bool canAllBeRead = std::ranges::all_of(kind.inks, [&](const Ink* ink) {
            return contrastOn(ink->seen->ground, next) >= neededInColor(*ink->seen, next);
        });
        // Only a shade that is really given is blocked for later kinds; one that fails on some
        // ground stays free.
        if (canAllBeRead)
            taken.insert(next);
        // The whole kind changes or none of it: if one text can't be read in the shade, the loop
        // runs over an empty list.
        for (Ink* ink : canAllBeRead ? kind.inks : std::vector<Ink*>()) {
            ink->isNew = true;
            ink->color = *color;
        }
    }
}

} // namespace BEAUTIFYDOCUMENT::readable
