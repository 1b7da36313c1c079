/*
 * Gives texts that had one colour before a change one colour again, where each alone would have
 * been given its own. The functions pair each ink with its former stretch in the contrasts taken
 * before, gather pointers to inks that belong together, and look for one colour that can be read
 * on all their grounds. All of them write into the same list, mostly through giveColor, whose
 * isNew mark later steps read again, so the order in which they are called shapes the result. The
 * gathered pointers lead into that list, so it must not grow or be sorted meanwhile.
 */
#include "zenpando/document/slides/readable/inks.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/readable/readable_shades.h"
#include "zenpando/document/slides/readable/text_grounds.h"
#include "zenpando/document/slides/readable/textreader.h"

#include "host/document/shape.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <limits>
#include <map>
#include <optional>
#include <set>
#include <tuple>

using drawing::Color;
using drawing::FillType;

namespace BEAUTIFYDOCUMENT::readable
{

namespace
{

struct Choice {
    Color color;
    int letters = 0;
    // Stays true for shades and plain colours that no text has yet. One text that has kept the
    // colour is enough to make it false in commonColor.
    bool isNew = true;
};

// The mark is only ever raised: a text that is already new stays so, even if it gets the colour
// that it had at first. The comparison has to come before the assignment, or it would find no
// difference.
void giveColor(Ink& ink, const Color& color)
{
    ink.isNew |= ink.color != color;
    ink.color = color;
}

// Coloured texts may share another shade that is read on all their grounds. Plain colours come last.
void addShades(std::vector<Choice>& choices, const std::vector<Ink*>& texts,
               const drawing::SchemeColorInterpreter& theme)
{
    // The grounds of all texts are put together, so that a shade is looked for once for all of
    // them and not for each text.
    std::vector<QRgb> ground;
    for (const Ink* ink : texts)
        ground.insert(ground.end(), ink->seen->ground.begin(), ink->seen->ground.end());
    // The count is taken before the loop, as the list grows within it. Otherwise shades of shades
    // would be tried too.
    for (size_t number = 0, count = choices.size(); number < count; ++number)
        if (const auto shade = readableShade(choices[number].color, ground, theme, drawing::readableContrast))
            choices.push_back({*shade});
    // A stable partition, so that within the coloured and within the plain choices the order by
    // kept colours and letters survives.
    std::ranges::stable_partition(choices, [](const Choice& one) { return !isForPlainTexts(one.color); });
}

// One that needn't change, else the one that most letters have: as long as all of them can be read in it as well as
// before, up to a share, or as well as it takes.
std::optional<Choice> commonColor(const std::vector<Ink*>& texts, const TextContrasts& before,
                                  const drawing::SchemeColorInterpreter& theme, float share,
                                  float neededByLarge = drawing::visibleContrast)
{
    std::vector<Choice> choices;
    std::set<int> accents;
    // Colours are compared as the theme shows them: a theme colour and a fixed one that look the
    // same are one choice, in the form in which it came first.
    for (const Ink* ink : texts) {
        auto known = std::ranges::find_if(
            choices, [&](const Choice& one) { return one.color.toRgb(theme) == ink->color.toRgb(theme); });
        if (known == choices.end())
            known = choices.insert(choices.end(), {ink->color});
        known->letters += ink->seen->run.length;
        // One text that keeps this colour makes the whole choice a kept one, which puts it ahead
        // of the new ones below.
        known->isNew &= ink->isNew;
        if (const int scheme = ink->color.getScheme();
            !ink->isNew && scheme >= Color::Accent1 && scheme <= Color::Accent6)
            accents.insert(scheme);
    }
    // With a single colour there is nothing to share. Only accents of texts that have kept their
    // colour are counted, so two new accents don't stop the search.
    if (choices.size() < 2 || accents.size() > 1) // a diagram gives each of its sections an accent
        return {};
    // False sorts before true and the letters are negated, so kept colours lead and the longer
    // ones come first among them. A kept colour with 5 letters gives (false, -5) and goes before a
    // new one with 40, which gives (true, -40).
    std::ranges::stable_sort(choices, [](const Choice& one, const Choice& other) {
        return std::pair(one.isNew, -one.letters) < std::pair(other.isNew, -other.letters);
    });
    // Callers must pass at least one text, and only such as had one solid colour: neither the
    // stretch nor its colour is checked here. All texts share the former colour, so the first one
    // can speak for them.
    const QRgb former = *formerOf(*texts.front()->seen, before)->color;
    if (isColored(former))
        addShades(choices, texts, theme);
    // These come after the colours that the texts have and their shades, so they are taken only if
    // none of those can be read everywhere.
    for (const auto plain : {Color::Text1, Color::Background1})
        choices.push_back({Color(plain)});
    const auto wasSeen = [&](const Ink* ink) {
        return formerOf(*ink->seen, before)->contrast >= drawing::visibleContrast;
    };
    if (!isColored(former) && std::ranges::all_of(texts, wasSeen)) // half on a photo, half beside
        choices.push_back({Color::fromRgb(former)});
    // The first choice that does for every text wins, not the one with the highest contrast, so
    // the order built above decides. The bar is the lower of what the size needs and what the text
    // had, times the share: with a former contrast of 2, below the needed one, and a share of 0.8,
    // a contrast of 1.6 is enough.
    for (const Choice& one : choices)
        if (std::ranges::all_of(texts, [&](const Ink* ink) {
                const float needed = ink->seen->run.isLarge ? neededByLarge : drawing::readableContrast;
                return contrastOn(ink->seen->ground, one.color.toRgb(theme)) >=
                       share * std::min(needed, formerOf(*ink->seen, before)->contrast);
            }))
            return one;
    return {};
}

// Texts that had one colour.
struct Group {
    int placeholder;
    bool isLarge;
    QRgb former;
    QRgb ground;
    std::vector<Ink*> texts;
};

// Texts whose former stretch had no single colour, belonged to another shape or was hardly seen
// are in no group and so keep what they have. Each group has at least one text, which callers rely
// on when they take its front.
std::vector<Group> groupsOf(std::vector<Ink>& inks, const TextContrasts& before, Grounds grounds)
{
    std::vector<Group> groups;
    for (Ink& ink : inks) {
        const Shape& shape = *ink.seen->shape;
        // The style of a table may give each row its own.
        const bool isLeftOut = shape.isCell() && grounds == Grounds::Each && !ink.seen->run.isOwn;
        const TextContrasts::Stretch* former = isLeftOut ? nullptr : formerOf(*ink.seen, before);
        if (!former || !former->color || former->shape != shape.id() || former->contrast < unseen)
            continue;
        const auto canStay = [&](const Ink& other) { // as the layout has them, or in a name of the theme
            const TextContrasts::Stretch* its = other.seen->shape == &shape && (!other.seen->run.isOwn || !other.isNew)
                                                    ? formerOf(*other.seen, before)
                                                    : nullptr;
            return its && its->color == former->color;
        };
        const bool followsLayout = shape.isPlaceholder() && std::ranges::any_of(inks, canStay);
        // Zero joins all texts outside such places into common groups, whatever their shapes. With
        // the id of its shape a text can only be grouped with others of that shape.
        const int placeholder = followsLayout || former->isTitle ? shape.id() : 0;
        const QRgb ground = middleOf(ink.seen->ground);
        // The first text of a group sets its ground, and later ones are compared with that one
        // only. Large and small texts stay apart, since they need different contrasts. When
        // grounds are taken together, the ground doesn't divide them.
        auto group = std::ranges::find_if(groups, [&](const Group& one) {
            return one.placeholder == placeholder && one.isLarge == ink.seen->run.isLarge &&
                   one.former == *former->color &&
                   (grounds == Grounds::Together || !isAnotherColor(one.ground, ground));
        });
        if (group == groups.end())
            group = groups.insert(groups.end(), {placeholder, ink.seen->run.isLarge, *former->color, ground, {}});
        group->texts.push_back(&ink);
    }
    return groups;
}

// White words on a strong colour are read more easily than dark ones of the same contrast.
std::optional<Color> plainColorForAll(const std::vector<Ink*>& texts, const drawing::SchemeColorInterpreter& theme)
{
    // A colour is only as good as its contrast on the worst of the grounds, so one unsuitable text
    // can rule it out for all.
    const auto worst = [&](const Color& color) {
        float least = std::numeric_limits<float>::max();
        for (const Ink* ink : texts)
            least = std::min(least, contrastOn(ink->seen->ground, color.toRgb(theme)));
        return least;
    };
    constexpr float clearOnColor = 2.7f;
    Color light(Color::Background1), dark(Color::Text1);
    // In a dark theme the text colour is the lighter of the two, so the names are set by what the
    // theme shows.
    if (isLighter(dark.toRgb(theme), light.toRgb(theme)))
        std::swap(light, dark);
    const bool areOnColor =
        std::ranges::all_of(texts, [](const Ink* ink) { return isColored(middleOf(ink->seen->ground)); });
    // On coloured grounds light wins as soon as it reaches 2.7, even if dark has more: with 2.9
    // for light and 7 for dark the light one is taken. Otherwise the higher contrast decides, and
    // none is returned if even that is too faint.
    if (areOnColor && worst(light) >= clearOnColor)
        return light;
    const Color& better = worst(light) > worst(dark) ? light : dark;
    return worst(better) >= tolerance * drawing::visibleContrast ? std::optional(better) : std::nullopt;
}

// A white heading on a strong bar is rather told from the lines below it than as dark as these.
bool makesDim(const Color& common, const std::vector<Ink*>& texts, const drawing::SchemeColorInterpreter& theme)
{
    constexpr float least = 0.7f; // of its own contrast
    // Only a change to a darker colour counts. A text with a contrast of 4 may go down to 2.8, or
    // to readableContrast if that is lower. One such text is enough for a yes.
    return std::ranges::any_of(texts, [&](const Ink* ink) {
        const auto contrast = [&](const Color& color) { return contrastOn(ink->seen->ground, color.toRgb(theme)); };
        return isLighter(ink->color.toRgb(theme), common.toRgb(theme)) &&
               contrast(common) < std::min(drawing::readableContrast, least * contrast(ink->color));
    });
}

// A light figure on a middle grey, where a title on white has a dark shade that can be read on both.
bool turnsDarkOnGrey(const Color& common, const Ink& ink, const drawing::SchemeColorInterpreter& theme)
{
    const QRgb ground = middleOf(ink.seen->ground);
    // All three must hold: the ground is a middle grey, the text is lighter than it now, and the
    // shared colour would not be.
    return isMiddleGrey(ground) && isLighter(ink.color.toRgb(theme), ground) && !isLighter(common.toRgb(theme), ground);
}

// On boxes that are lighter here and darker there, each line would choose between light and dark for itself. A title
// that can stay is rather like those of other slides.
void shareLightness(std::vector<Ink>& inks, const TextContrasts& before, const drawing::SchemeColorInterpreter& theme)
{
    struct Boxes {
        QRgb former;
        QRgb ground;
        std::vector<Ink*> texts;
    };
    std::vector<Boxes> alike;
    // Inks of one shape must stand next to each other in the list, since a shape ends here where
    // the next ink has another one.
    for (auto first = inks.begin(); first != inks.end();) {
        const Shape* shape = first->seen->shape;
        const auto last = std::find_if(first, inks.end(), [&](const Ink& ink) { return ink.seen->shape != shape; });
        std::map<QRgb, std::vector<Ink*>> texts; // by their former colours
        for (; first != last; ++first)
            if (const TextContrasts::Stretch* former = formerOf(*first->seen, before);
                former && former->color && former->contrast >= unseen && (!former->isTitle || first->isNew) &&
                !shape->isCell())
                texts[*former->color].push_back(&*first);
        // Each shape counts with one mean ground for each former colour, so boxes are matched as a
        // whole and not line by line. The list of grounds is never empty, as an entry exists only
        // once it has a text.
        for (const auto& [former, ofShape] : texts) {
            std::vector<QRgb> grounds;
            for (const Ink* ink : ofShape)
                grounds.push_back(meanOf(ink->seen->ground));
            const QRgb ground = meanOf(grounds);
            auto boxes = std::ranges::find_if(
                alike, [&](const Boxes& one) { return one.former == former && !isAnotherColor(one.ground, ground); });
            if (boxes == alike.end())
                boxes = alike.insert(alike.end(), {former, ground, {}});
            boxes->texts.insert(boxes->texts.end(), ofShape.begin(), ofShape.end());
        }
    }
    for (const Boxes& boxes : alike) {
        // Only a mixture calls for a step: of three texts, one or two lighter than their grounds
        // do, none or all three don't. Coloured texts are also left alone unless one of them has
        // been turned into a plain colour.
        const auto lighter = std::ranges::count_if(
            boxes.texts, [&](const Ink* ink) { return isLighter(ink->color.toRgb(theme), meanOf(ink->seen->ground)); });
        const bool haveKeptHue = isColored(boxes.former) && std::ranges::none_of(boxes.texts, [](const Ink* ink) {
                                     return ink->isNew && isForPlainTexts(ink->color);
                                 });
        if (lighter == 0 || lighter == long(boxes.texts.size()) || haveKeptHue)
            continue;
        // All or none: if the common colour makes a single text dim, each one keeps its own.
        if (const std::optional<Color> common = plainColorForAll(boxes.texts, theme);
            common && !makesDim(*common, boxes.texts, theme))
            for (Ink* ink : boxes.texts)
                giveColor(*ink, *common);
    }
}

} // namespace

// Groups are settled one after the other. With Grounds::Each a group shares one kind of ground and
// takes the common colour outright. With Grounds::Together it may span several, so the conditions
// are stricter and each ink is tested once more before it gets the colour.
void shareColors(std::vector<Ink>& inks, const TextContrasts& before, const drawing::SchemeColorInterpreter& theme,
                 Grounds grounds)
{
    constexpr float leastShare = 0.8f; // of the former contrast: a theme's white may be less clear
    for (const Group& group : groupsOf(inks, before, grounds)) {
        // The texts must be in one shape whose ground is still about what it was. Only then may
        // they fall to the smaller share of their former contrast.
        const bool areOneText =
            grounds == Grounds::Together && std::ranges::all_of(group.texts, [&](const Ink* ink) {
                return ink->seen->shape == group.texts.front()->seen->shape &&
                       !isAnotherColor(formerOf(*ink->seen, before)->ground, meanOf(ink->seen->ground));
            });
        // If one text of the shape has been given its former colour again, the whole group returns
        // to it, without a search or a further test of contrast.
        const auto hasItsColorBack = [former = Color::fromRgb(group.former)](const Ink* ink) {
            return ink->isNew && ink->color == former;
        };
        // What is just seen on white and on navy is dim on both.
        const std::optional<Choice> common =
            areOneText && std::ranges::any_of(group.texts, hasItsColorBack)
                ? std::optional(Choice{Color::fromRgb(group.former)})
            : grounds == Grounds::Each || areOneText
                ? commonColor(group.texts, before, theme, areOneText ? leastShare : tolerance)
                : commonColor(group.texts, before, theme, tolerance, drawing::readableContrast);
        // Captions in a table, of which some name their tint by hand: nobody has told them apart.
        const bool areNearlyAlike = common && std::ranges::all_of(group.texts, [&](const Ink* ink) {
                                        return ink->seen->shape->isCell() &&
                                               !isAnotherColor(ink->color.toRgb(theme), common->color.toRgb(theme));
                                    });
        // Over different grounds only coloured texts with a coloured choice go on. Plain ones are
        // better served by light or dark on each ground, unless the group is one text or nearly
        // alike already.
        if (grounds == Grounds::Together && !areOneText && !areNearlyAlike &&
            (!isColored(group.former) || !common || isForPlainTexts(common->color)))
            continue;
        // What can stay follows only within its sentence, or as one of a drawing's labels.
        constexpr int longestLabel = 24;
        const bool areLabels = group.placeholder == 0 && std::ranges::all_of(group.texts, [](const Ink* ink) {
                                   return ink->seen->paragraph.size() <= longestLabel;
                               });
        // The shapes are gathered before any ink is changed. A shape counts as soon as one of its
        // inks is new, so an earlier ink of it is reached too, which a single loop would miss. If
        // the common colour is one that a text has kept, all shapes follow.
        std::set<const Shape*> changed;
        for (const Ink* ink : group.texts)
            if (ink->isNew || areLabels || (common && !common->isNew))
                changed.insert(ink->seen->shape);
        for (Ink* ink : group.texts)
            if (common && changed.contains(ink->seen->shape) &&
                (grounds == Grounds::Each ||
                 (!makesDim(common->color, {ink}, theme) && !turnsDarkOnGrey(common->color, *ink, theme))))
                giveColor(*ink, common->color);
    }
}

void shareShadesOfGradients(std::vector<Ink>& inks, const TextContrasts& before,
                            const drawing::SchemeColorInterpreter& theme)
{
    // Only new texts without a single former colour come in here, as those in a gradient. Texts
    // with one are matched by that colour elsewhere.
    std::map<std::pair<int, bool>, std::vector<Ink*>> alike; // by their accents and sizes
    for (Ink& ink : inks)
        if (const TextContrasts::Stretch* former = formerOf(*ink.seen, before);
            ink.isNew && former && !former->color && !former->isTitle && ink.color.isScheme())
            alike[{ink.color.getScheme(), ink.seen->run.isLarge}].push_back(&ink);
    for (const auto& [accent, texts] : alike) {
        // The value of a text is the lowest contrast that its colour has on any of the grounds,
        // and the highest of these wins. A shade with 5 and 2 counts as 2 and loses to one with 4
        // and 3, which counts as 3.
        const auto faintest = [&, &all = texts](const Ink* one) {
            float least = std::numeric_limits<float>::max();
            for (const Ink* ink : all)
                least = std::min(least, contrastOn(ink->seen->ground, one->color.toRgb(theme)));
            return least;
        };
        // A copy, because the loop below also writes to the ink from which it comes. The new mark
        // needs no update, as only new inks were gathered.
        const Color clearest = (*std::ranges::max_element(texts, {}, faintest))->color;
        for (Ink* ink : texts)
            ink->color = clearest;
    }
}

void shareColorsInTexts(std::vector<Ink>& inks, const TextContrasts& before,
                        const drawing::SchemeColorInterpreter& theme)
{
    constexpr float leastShare = 0.8f; // of the former contrast, rather than two hues in a sentence
    // For coloured words the paragraph is part of the key, so they share a colour within it only.
    // Plain words are gathered over their whole shape.
    std::map<std::tuple<const Shape*, QRgb, QString>, std::vector<Ink*>> texts; // with the former colour
    for (Ink& ink : inks)
        if (const TextContrasts::Stretch* former = formerOf(*ink.seen, before);
            former && former->color && former->contrast >= unseen)
            texts[{ink.seen->shape, *former->color, isColored(*former->color) ? ink.seen->paragraph : QString()}]
                .push_back(&ink);
    for (const auto& [text, inksOfText] : texts) {
        if (std::ranges::none_of(inksOfText, &Ink::isNew)) // a design has given its headings another colour
            continue;
        // Coloured words may lose up to a fifth of the contrast that counts, so that they can stay
        // in one hue. Plain ones are held to the general tolerance.
        const float share = isColored(std::get<QRgb>(text)) ? leastShare : tolerance;
        if (const std::optional<Choice> common = commonColor(inksOfText, before, theme, share);
            common && !makesDim(common->color, inksOfText, theme))
            for (Ink* ink : inksOfText)
                giveColor(*ink, common->color);
    }
    // Comes last, since it compares light and dark among the colours that the loop above has
    // settled within each shape.
    shareLightness(inks, before, theme);
}

void shareShadesOfTwins(std::vector<Ink>& inks, const TextContrasts& before,
                        const drawing::SchemeColorInterpreter& theme)
{
    // Twins had the same colour before and name the same one in their own fill, at exactly the
    // same size. A fill that gives no plain colour keeps a text out.
    std::map<std::tuple<QRgb, QRgb, int>, std::vector<Ink*>> twins; // by both colours, and their sizes
    for (Ink& ink : inks) {
        const TextContrasts::Stretch* former = formerOf(*ink.seen, before);
        const std::optional<QRgb> own = plainColor(ink.seen->run.fill, theme);
        if (own && former && former->color && isColored(*former->color) && !former->isTitle &&
            former->contrast >= unseen)
            twins[{*former->color, *own, ink.seen->run.size}].push_back(&ink);
    }
    for (const auto& [look, texts] : twins) {
        // Only a colour that was newly chosen for one of them is tried. Every twin must keep its
        // present contrast in it within the tolerance, but none needs more than a readable one.
        const auto suitsAll = [&, &all = texts](const Ink* one) {
            return one->isNew && std::ranges::all_of(all, [&](const Ink* ink) {
                       const auto contrast = [&](const Color& color) {
                           return contrastOn(ink->seen->ground, color.toRgb(theme));
                       };
                       return contrast(one->color) >=
                              tolerance * std::min(contrast(ink->color), drawing::readableContrast);
                   });
        };
        // The first that suits is taken. Its colour is copied before the loop, which also writes
        // to the ink that it belongs to.
        if (const auto shade = std::ranges::find_if(texts, suitsAll); shade != texts.end())
            for (const Color color = (*shade)->color; Ink * ink : texts)
                giveColor(*ink, color);
    }
}

} // namespace BEAUTIFYDOCUMENT::readable
