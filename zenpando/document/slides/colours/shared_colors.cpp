/*
 * Keeps things that shared a colour alike after a change of look, and things that differed apart.
 * partsOf reads a shape's colours in the old look, and add files its parts under those former
 * colours with what they show now. keep then works through these kinds in passes: one colour for
 * each, signals, kinds that have run together, faint lines, dull signs, and last the headings
 * within texts. Each recolouring also updates the filed entry, so that later passes compare with
 * what is shown by then. Large areas are compared with but never recoloured here.
 */
#include "zenpando/document/slides/colours/shared_colors.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/colours/ground_contrasts.h"
#include "zenpando/document/slides/colours/quiet_colors.h"
#include "zenpando/document/slides/visible_shapes.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/elements.h"
#include "host/text/textbody.h"

#include <algorithm>
#include <array>
#include <set>
#include <tuple>

using drawing::Color;
using drawing::Fill;

namespace BEAUTIFYDOCUMENT
{

namespace
{

constexpr int alike = 12;   // of 255, in one channel: one is from a palette, the other from the theme
constexpr int apart = 48;   // nobody takes one for the other
constexpr int sameHue = 15; // degrees
constexpr int otherHue = 60;
constexpr float leastSeen = 1.5f; // contrast

// The differences of the channels are added up: 0xC00000 and 0xC04000 are 64 apart and may be
// confused, 0xC00000 and 0x0000C0 are 384 apart.
bool areClearlyApart(QRgb one, QRgb other)
{
    constexpr int least = 120; // of three channels
    return std::abs(qRed(one) - qRed(other)) + std::abs(qGreen(one) - qGreen(other)) +
               std::abs(qBlue(one) - qBlue(other)) >
           least;
}

float middleContrast(const std::vector<QRgb>& ground, QRgb color)
{
    std::vector<float> contrasts;
    for (const QRgb below : ground)
        contrasts.push_back(drawing::contrast(color, below));
    // The median, so that one odd colour below a shape doesn't decide. Of an even number it is the
    // upper one: contrasts of 2 and 9 give 9. Without any ground the iterator is the end, and the
    // result is 0.
    const auto middle = contrasts.begin() + long(contrasts.size() / 2);
    std::nth_element(contrasts.begin(), middle, contrasts.end());
    return contrasts.empty() ? 0 : *middle;
}

bool isLight(const std::vector<QRgb>& ground)
{
    // Without any ground both are 0, and it counts as dark.
    return middleContrast(ground, 0xFF000000) > middleContrast(ground, 0xFFFFFFFF);
}

// Neither pale nor nearly black: somebody has chosen it to be noticed.
bool isStriking(QRgb color)
{
    constexpr double saturated = 0.5, lightest = 0.8;
    constexpr float darkest = 0.09f;
    const QColor shown(color);
    return shown.hslSaturationF() > saturated && shown.lightnessF() < lightest &&
           drawing::relativeLuminance(color) > darkest;
}

bool isCross(const Shape& shape)
{
    static const std::array<QByteArray, 2> crosses{"mathMultiply", "noSmoking"};
    const std::optional<drawing::Geometry2D> form = shape.drawing().geometry();
    return form && std::ranges::find(crosses, form->presetName()) != crosses.end();
}

bool isOfTheme(QRgb color, const drawing::SchemeColorInterpreter& theme)
{
    // Wider than the limit of the same name above, which tells whether two former colours are one
    // kind.
    constexpr int alike = 16;
    for (int slot = Color::Accent1; slot <= Color::Accent6; ++slot)
        if (differenceBetween(Color(Color::SchemeColor(slot)).toRgb(theme), color) <= alike)
            return true;
    return false;
}

// Of words only where all of a label has one. Placeholders follow their layout.
std::optional<Color> plainColorOf(const Shape& shape, SharedColors::Part part)
{
    // Anything see-through is left out, as its colour isn't the one that is seen.
    const auto plain = [](const std::optional<Fill>& fill) {
        return fill && fill->kind() == drawing::FillType::Solid && fill->transparency() <= 0
                   ? std::optional(fill->color())
                   : std::nullopt;
    };
    if (part == SharedColors::Part::Fill)
        return plain(shape.fill());
    if (part == SharedColors::Part::Line)
        return shape.line().isVisible() ? plain(shape.line().fill()) : std::nullopt;
    std::optional<Color> color;
    // Invisible runs don't count. One run in a link's colour, without a plain fill or in a second
    // colour is enough for the whole label to have none.
    for (const TextRun& run : shape.isPlaceholder() ? TextRuns() : textRunsOf(shape)) {
        if (!run.isVisible)
            continue;
        const std::optional<Color> own = run.showsLinkColor ? std::nullopt : plain(run.fill);
        if (!own || (color && *color != *own))
            return {};
        color = own;
    }
    return color;
}

// Those of headings above plain lines, and the like. A word within a sentence is only stressed.
TextRuns colouredRunsOf(const Shape& shape, const drawing::SchemeColorInterpreter& theme)
{
    TextRuns runs = textRunsOf(shape);
    const QString text = runs.empty() ? QString() : shape.drawing().textBody()->text();
    // A run begins a line at the start of the text or after a character that can't be printed,
    // such as a break. In a sentence a letter or a space comes before it.
    const auto beginsLine = [&](int at) { return at == 0 || !text.midRef(at - 1, 1).at(0).isPrint(); };
    std::erase_if(runs, [&](const TextRun& run) {
        return !beginsLine(run.start) || !run.isOwn || !run.isVisible || run.showsLinkColor ||
               run.fill.kind() != drawing::FillType::Solid || run.fill.transparency() > 0 ||
               !isColored(run.fill.color().toRgb(theme));
    });
    return runs;
}

// A bar in the colour of the drawing above it, which can't change.
bool adjoinsPicture(const Shape& shape)
{
    constexpr double alongside = 0.8, reach = 3; // of the shape, points
    const QRectF frame = shape.frame();
    return std::ranges::any_of(
        collectSlideShapes(shape.page().shapes(), Collect::Leaves), [&](const drawing::AbstractShape* leaf) {
            // The picture is widened by 3 points on each side, so that a bar just below it still
            // meets it. A bar 200 wide under a picture of 180 shares up to 186 with it, more than
            // the 160 needed.
            const QRectF common =
                leaf->isPicture() ? leaf->api().frame().adjusted(-reach, -reach, reach, reach) & frame : QRectF();
            return !common.isEmpty() &&
                   (common.width() >= alongside * frame.width() || common.height() >= alongside * frame.height());
        });
}

} // namespace

// The shorter way round the circle: 350 and 10 are 20 apart, not 340. QColor gives greys a hue of
// -1, so a grey would seem to be next to red; ask for colour first.
int hueDistance(QRgb one, QRgb other)
{
    const int distance = std::abs(QColor(one).hslHue() - QColor(other).hslHue());
    return std::min(distance, 360 - distance);
}

// The signed way from one hue to the other: 350 to 10 gives 20, and 10 to 350 gives -20. Beyond 60
// it is cut off, so that opposite hues give 60. A grey on either side gives 0.
int hueStep(QRgb from, QRgb to)
{
    constexpr int full = 360, farthest = 60;
    const int first = QColor(from).hslHue(), last = QColor(to).hslHue();
    const int step = first < 0 || last < 0 ? 0 : (last - first + full) % full;
    return std::clamp(step > full / 2 ? step - full : step, -farthest, farthest);
}

bool hasHue(QRgb color, int leastChroma)
{
    return chromaOf(color) >= leastChroma;
}

// Both need enough chroma before their hues are compared, as that of a near grey says little.
bool areOfOneHue(QRgb one, QRgb other, int degrees, int leastChroma)
{
    return hasHue(one, leastChroma) && hasHue(other, leastChroma) && hueDistance(one, other) <= degrees;
}

bool isMiddleGrey(QRgb color)
{
    constexpr double darkest = 0.35, palest = 0.83;
    const double lightness = QColor(color).lightnessF();
    return !isColored(color) && lightness >= darkest && lightness <= palest;
}

Signal signalOf(QRgb color, double darkest)
{
    constexpr double saturated = 0.9, lightest = 0.6;
    constexpr int nearlyRed = 8, firstGreen = 90, lastGreen = 160;
    const QColor shown(color);
    // Greys must leave here: their hue of -1 would pass for red below.
    if (shown.hslSaturationF() < saturated || shown.lightnessF() < darkest || shown.lightnessF() > lightest)
        return Signal::None;
    const int hue = shown.hslHue();
    return hue <= nearlyRed || hue >= 360 - nearlyRed ? Signal::Red
           : hue >= firstGreen && hue <= lastGreen    ? Signal::Green
                                                      : Signal::None;
}

Signal signalOfWords(QRgb color)
{
    constexpr double darkest = 0.24, light = 0.5, dullest = 0.3;
    const QColor shown(color);
    // A pink such as 0xFF9999 has a lightness of 0.8, too much for signalOf. It is judged by its
    // hue alone, at full saturation and middle lightness, and is Red. Other words are judged as
    // they are, but may be darker or lighter only within signalOf's limits.
    const bool isPale = shown.lightnessF() > light && shown.hslSaturationF() >= dullest;
    return signalOf(isPale ? QColor::fromHsl(shown.hslHue(), 255, 127).rgb() : color, darkest);
}

// The theme's coloured accents, the nearest in hue first. Empty if all six are grey, so callers
// must not take the first one unasked.
std::vector<Color> accentsLike(QRgb color, const drawing::SchemeColorInterpreter& theme)
{
    std::vector<Color> accents;
    for (int accent = Color::Accent1; accent <= Color::Accent6; ++accent)
        if (isColored(Color(Color::SchemeColor(accent)).toRgb(theme)))
            accents.emplace_back(Color::SchemeColor(accent));
    constexpr int dull = 96, faraway = 90; // a slate is hardly a blue
    constexpr int same = 8;                // of 255
    // A dull accent 20 degrees away counts as 110 and comes after a vivid one at 100. One that is
    // practically the colour itself comes first even if it is dull. Equals keep the theme's order.
    std::ranges::stable_sort(accents, {}, [&](const Color& one) {
        const QRgb accent = one.toRgb(theme);
        if (differenceBetween(accent, color) <= same)
            return -1;
        return hueDistance(accent, color) + (chromaOf(accent) < dull ? faraway : 0);
    });
    return accents;
}

std::vector<Color> shadesOf(const std::vector<Color>& accents, const std::vector<double>& brightness, QRgb former,
                            const drawing::SchemeColorInterpreter& theme)
{
    std::vector<Color> shades;
    // The brightness is the outer loop: every accent comes in the first brightness before any
    // comes in the second. Callers that take the first fit thus prefer another accent to another
    // shade.
    for (const double change : brightness)
        for (const Color& accent : accents) {
            const int calm = std::max(chromaOf(accent.toRgb(theme)), chromaOf(former));
            Color shade = accent;
            shade.setBrightness(change);
            // Another brightness can make a shade more vivid than both the accent and the former
            // colour. A chroma of 200 where 150 is allowed gets 75 percent of its saturation.
            if (const int chroma = chromaOf(shade.toRgb(theme)); chroma > calm)
                shade.addTransform(drawing::ColorTransform::SaturationModulate, drawing::whole * calm / chroma);
            shades.push_back(shade);
        }
    return shades;
}

SharedColors::SharedColors(const drawing::SchemeColorInterpreter& theme, const std::optional<QRgb>& page)
    : m_theme(theme)
    , m_page(page)
{
}

std::vector<SharedColors::Former> SharedColors::partsOf(const Shape& shape, const std::vector<QRgb>& ground,
                                                        const std::optional<QRgb>& page,
                                                        const drawing::SchemeColorInterpreter& theme)
{
    std::vector<Former> parts;
    // Read while the old look stands, with its theme and ground. What could hardly be seen then
    // has no part in this, except crosses. Words count only if coloured and not in the theme's
    // text colour, as ordinary text is no sign of belonging together.
    for (const Part part : {Part::Fill, Part::Line, Part::Words})
        if (const std::optional<Color> color = plainColorOf(shape, part)) {
            const QRgb seen = color->toRgb(theme);
            if ((contrastOnGround(ground, seen) >= leastSeen || isCross(shape)) &&
                (part != Part::Words || (isColored(seen) && color->getScheme() != Color::Text1)))
                parts.push_back({part, seen, color->isScheme() || isOfTheme(seen, theme),
                                 std::min(middleContrast(ground, seen), page ? drawing::contrast(*page, seen) : 21)});
        }
    // Where no single colour holds for all words, the headings among them are noted as stretches.
    // Their length above zero is what tells them from whole parts in add.
    if (!shape.isTitle() && !plainColorOf(shape, Part::Words))
        for (const TextRun& run : colouredRunsOf(shape, theme))
            parts.push_back({Part::Words, run.fill.color().toRgb(theme), false, 0, run.start, run.length});
    return parts;
}

void SharedColors::add(Shape& shape, const std::vector<Former>& parts, const std::vector<QRgb>& ground,
                       bool bearsLightWords)
{
    // To be called when the new look stands: the part's colour is read again here and becomes its
    // present one, while former.color is still that of the old look.
    for (const Former& former : parts) {
        if (former.length > 0) {
            m_stretches.push_back({&shape, former.color, former.start, former.length});
            continue;
        }
        const std::optional<Color> color = plainColorOf(shape, former.part);
        // A part that has no plain colour any more can't be compared. A fill beside a picture that
        // still shows its former colour isn't filed, and so no pass can take it away from the
        // picture.
        if (!color || (former.part == Part::Fill && color->toRgb(m_theme) == former.color && adjoinsPicture(shape)))
            continue;
        // The flags hold for the whole kind: one member with words on it is enough to set them for
        // all.
        Things& things = thingsIn(former.color);
        things.isOfTheme |= former.isOfTheme;
        things.bearLightWords |= bearsLightWords;
        things.bearWords |= bearsLightWords || (former.part == Part::Fill && shape.drawing().hasText());
        things.all.push_back({&shape, former.part, shape.frame().size().toSize(),
                              former.part == Part::Fill && isLargeArea(shape),
                              former.part == Part::Line && !shape.fill() && !ground.empty(), former.contrast, ground,
                              *color, color->toRgb(m_theme)});
    }
}

bool SharedColors::isPageDark() const
{
    // False where the page has no known colour. Code that reads the page's colour after this has
    // said yes needs no check of its own.
    return m_page && takesLightWords(*m_page);
}

// Some are picked from a palette, others from the theme, and nobody sees which.
SharedColors::Things& SharedColors::thingsIn(QRgb former)
{
    // Measured from the colour that opened the kind, not from the last one added. If one channel
    // goes from 0x20 to 0x2A the two are one kind, but 0x34 is 20 away from the first and opens
    // another.
    const auto known =
        std::ranges::find_if(m_kinds, [&](const auto& kind) { return differenceBetween(kind.first, former) <= alike; });
    return known != m_kinds.end() ? known->second : m_kinds[former];
}

// The order matters. Sharing first gives each kind one colour that the comparison of kinds can
// rely on, signals are marked before it is decided which of two kinds gives way, and shades are
// changed only when the hues are settled.
void SharedColors::keep()
{
    for (auto& [former, things] : m_kinds)
        if (isColored(former))
            share(former, things);
    // Red or green alone may be mere decoration, and so may those of the theme. Both together in
    // colours of the user's own are taken as a pair that says something. A cross is a signal even
    // alone.
    const auto hasSignal = [&](Signal signal) {
        return std::ranges::any_of(
            m_kinds, [&](const auto& kind) { return !kind.second.isOfTheme && signalOf(kind.first) == signal; });
    };
    const bool areBoth = hasSignal(Signal::Red) && hasSignal(Signal::Green);
    for (auto& [former, things] : m_kinds)
        if (signalOf(former) != Signal::None &&
            ((areBoth && !things.isOfTheme) ||
             std::ranges::any_of(things.all, [](const Thing& one) { return isCross(*one.shape); })))
            keepSignal(former, things);
    for (auto one = m_kinds.begin(); one != m_kinds.end(); ++one)
        for (auto other = std::next(one); other != m_kinds.end(); ++other)
            if (differenceBetween(one->first, other->first) > apart &&
                haveJoined(one->second, other->second, hueDistance(one->first, other->first) > otherHue)) {
                // Compared from left to right, the lesser one moves: a grey former colour stays
                // before a signal, a signal before words that have kept their colour, and these
                // before the kind with more members. If all is equal, the second moves.
                const auto staysRather = [](const auto& kind) {
                    const std::vector<Thing>& all = kind.second.all;
                    const bool hasStayed = // words by which somebody says something, perhaps in a frame
                        std::ranges::find(all, Part::Words, &Thing::part) != all.end() &&
                        std::ranges::all_of(all, [&](const Thing& one) { return one.now == kind.first; });
                    return std::tuple(!isColored(kind.first), kind.second.isSignal, hasStayed, kind.second.all.size());
                };
                const auto& moving = staysRather(*one) < staysRather(*other) ? one : other;
                takeFreeAccent(moving->first, moving->second);
            }
    // Needs the final hues of all kinds, since a new shade for lines is checked against the lines
    // of the others.
    for (auto& [former, things] : m_kinds) {
        strengthen(things);
        brighten(things);
    }
    // Last, because a heading takes the colour in which its frame has ended.
    for (const Stretch& words : m_stretches)
        follow(words);
}

// A heading in the colour of its frame. Another shade of the same hue may be the one that can be read, and words that
// have kept their colour say something by it.
void SharedColors::follow(const Stretch& words)
{
    const auto kind = std::ranges::find_if(
        m_kinds, [&](const auto& one) { return differenceBetween(one.first, words.former) <= alike; });
    if (kind == m_kinds.end())
        return;
    const std::vector<Thing>& things = kind->second.all;
    // Only something drawn and coloured can lead the words. Without it they keep what they have.
    const auto drawn = std::ranges::find_if(
        things, [](const Thing& one) { return one.part != Part::Words && !one.isLarge && isColored(one.now); });
    if (drawn == things.end())
        return;
    // A heading that has turned black or grey doesn't stay and gets its frame's colour back.
    const auto stays = [&](QRgb color) {
        return isColored(color) &&
               (hueDistance(color, drawn->now) <= sameHue || differenceBetween(color, words.former) <= alike);
    };
    TextRuns runs = textRunsOf(*words.shape);
    // Only runs that lie wholly within the noted stretch: for one of 0 to 7, a run from 0 to 9 is
    // left alone. The places are those read in the old look, so the text must not change in
    // between.
    std::erase_if(runs, [&](const TextRun& run) {
        return run.start < words.start || run.start + run.length > words.start + words.length ||
               run.fill.kind() != drawing::FillType::Solid || stays(run.fill.color().toRgb(m_theme));
    });
    for (TextRun& run : runs)
        run.fill = Fill::solid(drawn->color);
    if (!runs.empty())
        setTextFills(*words.shape, runs);
}

// In the colour that most of them have. Words follow what is drawn.
void SharedColors::share(QRgb former, Things& things)
{
    constexpr int same = 8;
    const bool isDrawn = std::ranges::any_of(things.all, [](const Thing& one) { return one.part != Part::Words; });
    const auto counts = [&](const Thing& thing) { return !thing.isLarge && (!isDrawn || thing.part != Part::Words); };
    // Each member gets as many votes as there are members of nearly its colour, itself included.
    // Large areas get none, nor do words where something is drawn. With three blue ones and a red
    // one, a blue one has 3 and wins; among equals the first does.
    const auto votesFor = [&](const Thing& thing) {
        return counts(thing)
                   ? std::ranges::count_if(
                         things.all,
                         [&](const Thing& one) { return counts(one) && differenceBetween(one.now, thing.now) <= same; })
                   : 0;
    };
    // A copy, as the members are recoloured below while its colour is still being read. There is
    // always one to take, since add files a member whenever it opens a kind.
    const Thing common = *std::ranges::max_element(things.all, {}, votesFor);
    // All of them are large, so there is no colour to follow.
    if (!counts(common))
        return;
    const auto matchesLargeOne = [&](const Thing& thing) { // a bar in the colour of the cards above it
        return thing.part == Part::Fill && std::ranges::any_of(things.all, [&](const Thing& one) {
                   return one.isLarge && differenceBetween(one.now, thing.now) <= same;
               });
    };
    const auto isEdgeInOwnHue = [&](const Thing& thing) { // which goes with what it encloses
        const std::optional<Color> fill =
            thing.part == Part::Line ? plainColorOf(*thing.shape, Part::Fill) : std::nullopt;
        return fill && isColored(thing.now) && hueDistance(fill->toRgb(m_theme), thing.now) <= sameHue;
    };
    // Only a fill that can be seen now and couldn't be in the common colour keeps its own.
    const auto wouldSink = [&](const Thing& thing) { // cards in that colour are held by their words
        return thing.part == Part::Fill && !thing.shape->drawing().hasText() &&
               contrastOnGround(thing.ground, common.now) < leastSeen &&
               contrastOnGround(thing.ground, thing.now) >= leastSeen;
    };
    const bool isAccent = common.color.getScheme() >= Color::Accent1 && common.color.getScheme() <= Color::Accent6;
    const bool isDim = !isColored(common.now) || contrastOnGround(common.ground, common.now) < leastSeen;
    // What was striking and has become grey or nearly invisible gets a new accent for the whole
    // kind. If the common colour is an accent it is kept, as a choice of the theme. Otherwise the
    // members that deviate join it, apart from the exceptions above.
    if (isStriking(former) && isDim && !isAccent)
        takeFreeAccent(former, things);
    else
        for (Thing& thing : things.all)
            if (const bool isShade = thing.part == Part::Words && isColored(thing.now) && // which can be read
                                     hueDistance(thing.now, common.now) <= sameHue;
                !thing.isLarge && !isShade && !matchesLargeOne(thing) && !isEdgeInOwnHue(thing) && !wouldSink(thing) &&
                differenceBetween(thing.now, common.now) > same)
                recolor(thing, common.color);
}

void SharedColors::keepSignal(QRgb former, Things& things)
{
    constexpr double vivid = 0.6;
    // Still vivid and within 15 degrees of the former hue.
    const auto says = [&](QRgb color) {
        return isStriking(color) && QColor(color).hslSaturationF() > vivid && hueDistance(color, former) <= sameHue;
    };
    const auto isFree = [&](QRgb color) { // a cross in the colour of what it crosses out says nothing
        return std::ranges::none_of(m_kinds, [&](const auto& kind) {
            return &kind.second != &things && std::ranges::any_of(kind.second.all, [&](const Thing& one) {
                return one.part == Part::Fill && differenceBetween(one.now, color) <= apart;
            });
        });
    };
    // Set even if nothing has to be recoloured, as keep reads it when it decides which of two
    // kinds gives way.
    things.isSignal = true;
    if (std::ranges::all_of(things.all,
                            [&](const Thing& one) { return one.isLarge || (says(one.now) && isFree(one.now)); }))
        return;
    constexpr double onDark = 0.25;
    const std::vector<Color> accents = accentsLike(former, m_theme);
    // The former colour as a fixed one, lightened a little for a dark page. It is the last choice,
    // if the nearest accent has another hue, is too dull or is already the fill of something else.
    Color own = Color::fromRgb(former);
    if (isPageDark())
        own.setBrightness(onDark);
    const QRgb accent = accents.empty() ? 0 : accents.front().toRgb(m_theme);
    recolor(things, !accents.empty() && says(accent) && isFree(accent) ? accents.front() : own);
}

// Equal shapes, or arrows, or labels. Blue and red ones also where they are two reds now.
bool SharedColors::haveJoined(const Things& things, const Things& others, bool hadOtherHues) const
{
    constexpr int same = 16;
    // Nearly equal colours have joined in any case. Where the hues were far apart, two shades of
    // one hue are enough: 0xC03020 and 0xA02818 differ by 32 in a channel, but by only 48 in all,
    // and both are red.
    const auto areSame = [&](QRgb one, QRgb other) {
        return differenceBetween(one, other) < same ||
               (hadOtherHues && isColored(other) && hueDistance(one, other) < sameHue * 2 &&
                !areClearlyApart(one, other));
    };
    // Fills and edges are compared only at equal size, in whole points, since shapes of one size
    // are read as a series. Words and free lines are compared at any size.
    const auto areAlike = [](const Thing& one, const Thing& other) {
        const bool areFree = one.part == Part::Words || (one.isLine && other.isLine);
        return one.part == other.part && (areFree || one.size == other.size);
    };
    return std::ranges::any_of(things.all, [&](const Thing& one) {
        return isColored(one.now) && std::ranges::any_of(others.all, [&](const Thing& other) {
                   return areAlike(one, other) && areSame(one.now, other.now);
               });
    });
}

// One that nothing else here has.
void SharedColors::takeFreeAccent(QRgb former, Things& things)
{
    // Each member must be seen on its own ground; a single one that would vanish rules the colour
    // out.
    const auto isSeen = [&](QRgb color) {
        return std::ranges::all_of(things.all,
                                   [&](const Thing& one) { return contrastOnGround(one.ground, color) >= leastSeen; });
    };
    // A kind is told from the others by its address. In the strict form everything else counts, in
    // the other one only what is the same part as the first member here and isn't large.
    const auto isTaken = [&](QRgb color, bool countsAll) {
        const auto isLikeOneOf = [&](const Things& others) {
            return std::ranges::any_of(others.all, [&](const Thing& one) {
                return (countsAll || (one.part == things.all.front().part && !one.isLarge)) &&
                       !areClearlyApart(one.now, color);
            });
        };
        return std::ranges::any_of(
            m_kinds, [&](const auto& kind) { return &kind.second != &things && isLikeOneOf(kind.second); });
    };
    // First the accents as they are, the nearest hue in front, then lighter ones, then darker
    // ones.
    std::vector<Color> choice = shadesOf(accentsLike(former, m_theme), {0.0, 0.4, -0.25}, former, m_theme);
    // Those on which white can be read move to the front. The others aren't dropped, and both
    // groups keep their order.
    if (things.bearLightWords && !isPageDark()) // there the accents are light, and bear dark ones
        std::ranges::stable_partition(choice, [&](const Color& color) {
            return drawing::contrast(color.toRgb(m_theme), 0xFFFFFFFF) >= drawing::visibleContrast;
        });
    // The former colour itself, as a last resort if no shade of an accent is free.
    choice.push_back(Color::fromRgb(former));
    std::erase_if(choice, [&](const Color& color) { return !isSeen(color.toRgb(m_theme)); });
    // The whole choice is tried strictly before any colour is accepted in the looser way. If
    // nothing is free even then, all keep what they have.
    for (const bool countsAll : {true, false}) // where much is coloured, it is enough to differ from its like
        for (const Color& color : choice)
            if (!isTaken(color.toRgb(m_theme), countsAll))
                return recolor(things, color);
}

bool SharedColors::isFaint(const Thing& line, QRgb color) const
{
    constexpr float tolerance = 0.95f, share = 0.7f;
    const bool isWide = isLight(line.ground) && !visible::hasThinLine(*line.shape); // on a dark page these are dim, too
    // A line may lose some contrast, but no more than to 70 percent, held between the two limits;
    // a wide one on light ground needs only the lower limit. It is never asked for more than 95
    // percent of what it had: one that was faint at 2 needs 1.9 at most.
    const float wanted = std::min(tolerance * line.formerContrast,
                                  std::clamp(share * line.formerContrast, drawing::visibleContrast,
                                             isWide ? drawing::visibleContrast : drawing::readableContrast));
    const bool touchesPage = m_page && std::ranges::any_of(line.ground, [&](QRgb below) {
                                 return differenceBetween(below, *m_page) <= alike;
                             });
    // A line that touches the page is faint only if it is so on its ground and on the page as
    // well. Elsewhere the ground alone decides.
    return middleContrast(line.ground, color) < wanted && (!touchesPage || drawing::contrast(*m_page, color) < wanted);
}

// Arrows that would be much fainter than they were take another shade, in which they differ from other ones.
void SharedColors::strengthen(Things& things)
{
    constexpr double step = 0.1, most = 0.6;
    const auto faint =
        std::ranges::find_if(things.all, [&](const Thing& one) { return one.isLine && isFaint(one, one.now); });
    if (faint == things.all.end())
        return;
    const auto isTaken = [&](QRgb color) {
        return std::ranges::any_of(m_kinds, [&](const auto& kind) {
            return &kind.second != &things && std::ranges::any_of(kind.second.all, [&](const Thing& one) {
                return one.isLine && differenceBetween(one.now, color) <= apart;
            });
        });
    };
    // Judged for all lines of the kind, since they get one colour together, and against the lines
    // of other kinds, from which it must remain distinct.
    const auto isClear = [&](QRgb color) {
        return !isTaken(color) &&
               std::ranges::none_of(things.all, [&](const Thing& one) { return one.isLine && isFaint(one, color); });
    };
    const bool isOnLight = isLight(faint->ground);
    std::optional<Color> clear;
    // Holds what has been judged, so that a colour that several lines share is checked once. The
    // faint one's own is known to fail.
    std::set<QRgb> tried{faint->now};
    for (const Thing& fellow : things.all) // that has kept a clear one
        if (!clear && fellow.isLine && tried.insert(fellow.now).second && isClear(fellow.now))
            clear = fellow.color;
    // On light ground an amber is asked for before the shade is darkened, and it must pass the
    // same check.
    if (const std::optional<QRgb> amber = isOnLight && !clear ? amberFor(faint->now, isClear) : std::nullopt)
        clear = Color::fromRgb(*amber);
    // Each shade is made from the faint one anew, so the steps don't add up: from a brightness of
    // 0 on light ground it is tried at -0.1, -0.2 and so on to -0.6. On dark ground it grows
    // lighter.
    for (double change = step; !clear && change <= most; change += step) {
        Color shade = faint->color;
        shade.setBrightness(shade.brightness() + (isOnLight ? -change : change));
        if (isClear(shade.toRgb(m_theme)))
            clear = shade;
    }
    // All lines of the kind change, also those that were clear, so that they stay alike. If no
    // clear colour was found, none does.
    for (Thing& thing : things.all)
        if (clear && thing.isLine)
            recolor(thing, *clear);
}

// Signs in the shade of a band, which is for white letters, are dull on a dark page.
void SharedColors::brighten(Things& things)
{
    constexpr double step = 0.1;
    constexpr float clear = 4;
    // Reads the page's colour without a check, so it may be called only after isPageDark below has
    // said yes.
    const auto isOnPage = [&](const Thing& one) {
        return std::ranges::any_of(one.ground, [&](QRgb below) { return differenceBetween(below, *m_page) <= alike; });
    };
    const auto isDull = [&](const Thing& one) {
        return one.part != Part::Words && !one.isLarge && isColored(one.now) && one.color.brightness() < 0 &&
               one.formerContrast >= drawing::visibleContrast &&
               drawing::contrast(*m_page, one.now) < drawing::visibleContrast && isOnPage(one);
    };
    // A lighter shade could take the ground from under white letters, so a kind that bears words
    // stays as it is.
    if (!isPageDark() || things.bearWords)
        return;
    const auto dull = std::ranges::find_if(things.all, isDull);
    if (dull == things.all.end())
        return;
    Color shade = dull->color;
    // Up to the plain accent and no further: -0.25 becomes -0.15, then -0.05, then 0. It may end
    // there with less contrast than wanted.
    while (shade.brightness() < 0 && drawing::contrast(*m_page, shade.toRgb(m_theme)) < clear)
        shade.setBrightness(std::min(0.0, shade.brightness() + step));
    // The shade found for the first dull one serves all of them. Each is judged by its own colour,
    // which the recolouring of the others doesn't touch.
    for (Thing& thing : things.all)
        if (isDull(thing))
            recolor(thing, shade);
}

void SharedColors::recolor(Things& things, const Color& color)
{
    for (Thing& thing : things.all)
        if (!thing.isLarge)
            recolor(thing, color);
}

void SharedColors::recolor(Thing& thing, const Color& color)
{
    // The entry is updated along with the shape. Without this later passes would compare with a
    // colour that is no longer shown.
    const Fill fill = Fill::solid(color);
    thing.color = color;
    thing.now = color.toRgb(m_theme);
    if (thing.part == Part::Fill) {
        thing.shape->setFill(fill);
    } else if (thing.part == Part::Line) {
        // The outline is read and set back with only its fill changed, so that its other
        // properties stay.
        drawing::Outline line = thing.shape->line();
        line.setFill(fill);
        thing.shape->setLine(line);
    } else {
        // All runs get the colour. Words are filed here only if they had one colour throughout;
        // headings within a text go through follow instead.
        TextRuns runs = textRunsOf(*thing.shape);
        for (TextRun& run : runs)
            run.fill = fill;
        setTextFills(*thing.shape, runs);
    }
}

} // namespace BEAUTIFYDOCUMENT
