#include "zenpando/document/slides/readable/needed_colors.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/readable/readable_shades.h"
#include "zenpando/document/slides/readable/text_grounds.h"
#include "zenpando/document/slides/readable/textreader.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/text/textbody.h"

#include <algorithm>
#include <array>
#include <limits>

using drawing::Color;
using drawing::FillType;

namespace BEAUTIFYDOCUMENT::readable
{

namespace
{

constexpr float clearOnStrongColor = 3.5f; // of light words

Color colorThatHides(const SeenRun& seen, const drawing::SchemeColorInterpreter& theme)
{
    const Color plain(Color::Background1);
    return contrastOn(seen.ground, plain.toRgb(theme)) < unseen ? plain : Color::fromRgb(meanOf(seen.ground));
}

// Nothing for words that came with a design. Without limit for those that have got another ground: nobody has chosen
// their colour for it.
float formerContrast(const SeenRun& seen, const TextContrasts& before)
{
    const TextContrasts::Stretch* former = formerOf(seen, before);
    if (!former)
        return 0;
    return isAnotherColor(former->ground, meanOf(seen.ground)) ? std::numeric_limits<float>::max() : former->contrast;
}

// For plain words that were light on a dark card, or the other way round, and would be so again in it.
std::optional<Color> colorAsBefore(const SeenRun& seen, const TextContrasts::Stretch& former, float present,
                                   const drawing::SchemeColorInterpreter& theme)
{
    const std::optional<QRgb> own = plainColor(seen.run.fill, theme);
    const QRgb ground = meanOf(seen.ground);
    if (!own || !former.color || isColored(*own) || present >= drawing::readableContrast)
        return {};
    const bool wasLight = isLighter(*former.color, former.ground);
    const auto contrast = [&](const Color& color) { return contrastOn(seen.ground, color.toRgb(theme)); };
    const Color plain = std::ranges::max({Color(Color::Text1), Color(Color::Background1)}, {}, contrast);
    const bool isTurned = isLighter(*own, ground) != wasLight && isLighter(plain.toRgb(theme), ground) == wasLight;
    return isTurned && contrast(plain) > present ? std::optional(plain) : std::nullopt;
}

// In patches or soft shades, such as a sky. Letters may look out of a plain ground.
bool isUneven(const std::vector<QRgb>& ground)
{
    constexpr double patches = 0.1, plain = 0.5; // of the ground
    constexpr int sameShade = 12;                // of 255
    const QRgb middle = middleOf(ground);
    const auto shareOf = [&](const auto& isSuch) {
        return double(std::ranges::count_if(ground, isSuch)) / double(ground.size());
    };
    return shareOf([&](QRgb color) { return isAnotherColor(color, middle); }) >= patches ||
           shareOf([&](QRgb color) { return differenceBetween(color, middle) <= sameShade; }) < plain;
}

// The picture or the plain card that words stand on; none where it is the page.
const drawing::AbstractShape* bearerOf(const SeenRun& seen, const drawing::SchemeColorInterpreter& theme)
{
    const drawing::AbstractShape& own = seen.shape->drawing();
    if (opaqueColor(seen.shape->fill(), theme))
        return &own;
    const QRectF words = shapeTextBounds(seen.shape);
    for (SlideBase* page = &seen.shape->page(); page; page = page->parentPage()) {
        const drawing::AbstractShape* bearer = nullptr;
        for (const drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves)) {
            if (leaf == &own)
                break;
            const Shape& shape = leaf->api();
            if (isShown(shape) && (page == &seen.shape->page() || !shape.isPlaceholder()) &&
                shape.frame().contains(words) && (leaf->isPicture() || opaqueColor(shape.fill(), theme)))
                bearer = leaf;
        }
        if (bearer || page->displayMasterShapes() == TriFalse)
            return bearer;
    }
    return nullptr;
}

bool isOnPicture(const SeenRun& seen, const drawing::SchemeColorInterpreter& theme)
{
    const drawing::AbstractShape* bearer = bearerOf(seen, theme);
    return bearer && bearer->isPicture();
}

// Such as a floor of wood, or a meadow.
bool takesLightAndDark(QRgb ground)
{
    return std::ranges::all_of(std::array{0xFFFFFFFF, 0xFF000000}, [&](QRgb letters) {
        return drawing::contrast(letters, ground) >= drawing::visibleContrast;
    });
}

// A theme's dark purple is fainter on a photo than black was.
bool isFainterOnPhoto(float present, float former)
{
    constexpr float asClear = 0.8f, clear = 7;
    return present < std::min(clear, asClear * former);
}

// On a photo neither light nor dark words are clear everywhere, and somebody has chosen between them for it.
std::optional<Color> colorOnSamePhoto(const SeenRun& seen, const TextContrasts::Stretch& former,
                                      const drawing::SchemeColorInterpreter& theme)
{
    constexpr double fewLetters = 0.05;
    constexpr float muchClearer = 2, asClear = 0.8f;
    const QRgb ground = meanOf(seen.ground);
    const std::optional<QRgb> own = plainColor(seen.run.fill, theme);
    if (!own || !former.color || isColored(*former.color) || isAnotherColor(former.ground, ground) ||
        !(isUneven(seen.ground) || (takesLightAndDark(ground) && isOnPicture(seen, theme))))
        return {};
    const bool wasLight = isLighter(*former.color, ground);
    std::array plain{Color(Color::Text1), Color(Color::Background1)};
    if (isLighter(plain[0].toRgb(theme), ground) != wasLight)
        std::swap(plain[0], plain[1]);
    const auto contrast = [&](const Color& color) { return contrastOn(seen.ground, color.toRgb(theme)); };
    // The other one may be clear on most of it, but not lose the first letters.
    if (contrastOn(seen.ground, plain[1].toRgb(theme), fewLetters) > muchClearer * contrast(plain[0]))
        return {};
    const Color& present = seen.run.fill.color();
    const Color& chosen =
        isLighter(*own, ground) == wasLight && contrast(present) >= asClear * contrast(plain[0]) ? present : plain[0];
    const Color before = Color::fromRgb(*former.color);
    return isFainterOnPhoto(contrast(chosen), contrast(before)) ? before : chosen;
}

bool isPagePicture(SlideBase& page)
{
    const drawing::Fill ground = pageOfGround(page).background().item(1)->fill();
    return ground.hasBlip() && ground.isStretched();
}

// A photo in middle tones takes only dark words, and its own lines run through them.
std::optional<Color> blackOnSamePhoto(const SeenRun& seen, const TextContrasts::Stretch& former, float present,
                                      const drawing::SchemeColorInterpreter& theme)
{
    const std::optional<QRgb> own = plainColor(seen.run.fill, theme);
    const QRgb ground = meanOf(seen.ground);
    const Color& ink = seen.run.fill.color();
    if (!own || !former.color || isColored(*former.color) || !isForPlainTexts(ink) || *own != ink.base().toRgb(theme) ||
        isLighter(*own, ground) || isLighter(*former.color, ground) || isAnotherColor(former.ground, ground) ||
        !isFainterOnPhoto(present, contrastOn(seen.ground, *former.color)))
        return {};
    const drawing::AbstractShape* bearer = bearerOf(seen, theme);
    return (bearer ? bearer->isPicture() : isPagePicture(seen.shape->page()))
               ? std::optional(Color::fromRgb(*former.color))
               : std::nullopt;
}

// Yellow words that stood out from a dark ground, on a light one. All of a sentence are as dark.
std::optional<Color> amberOnLight(const SeenRun& seen, const TextContrasts::Stretch& former, float present,
                                  const drawing::SchemeColorInterpreter& theme)
{
    const std::optional<QRgb> own = plainColor(seen.run.fill, theme);
    if (!own || seen.run.fill.color().isScheme() || present >= drawing::readableContrast ||
        !takesLightWords(former.ground) || takesLightWords(meanOf(seen.ground)))
        return {};
    const std::optional<QRgb> amber =
        amberFor(*own, [&](QRgb shade) { return contrastOn(seen.ground, shade) >= drawing::readableContrast; });
    return amber ? std::optional(Color::fromRgb(*amber)) : std::nullopt;
}

// Instead of an accent that is no darker than ochre in any shade, for a strong blue: the one most like the former
// colour.
std::optional<Color> accentAsStriking(const SeenRun& seen, QRgb former, float wanted,
                                      const drawing::SchemeColorInterpreter& theme)
{
    for (const Color& accent : accentsLike(former, theme))
        if (const std::optional<Color> shade = readableShade(accent, seen.ground, theme, wanted))
            return shade;
    return {};
}

// A red that was seen on blue by its hue, however faint, sinks into purple: there it takes the shade that is told best
// from its ground and from plain words.
std::optional<Color> shadeOnNearHue(const SeenRun& seen, const TextContrasts::Stretch& former, float present,
                                    const drawing::SchemeColorInterpreter& theme)
{
    constexpr int far = 120, near = 90; // degrees
    constexpr float clear = 2.5f;
    const std::optional<QRgb> own = plainColor(seen.run.fill, theme);
    const QRgb ground = meanOf(seen.ground), plain = Color(Color::Text1).toRgb(theme);
    if (!own || seen.run.fill.color().isScheme() || present >= clear || !isColored(*own) || !isColored(former.ground) ||
        !isColored(ground) || hueDistance(*own, former.ground) < far || hueDistance(*own, ground) > near)
        return {};
    const auto apart = [&](double brightness) {
        const QRgb color = shadeOf(seen.run.fill.color(), brightness).toRgb(theme);
        return std::min(contrastOn(seen.ground, color), drawing::contrast(color, plain));
    };
    const double best = std::ranges::max(brightnesses, {}, apart);
    return apart(best) >= clear ? std::optional(shadeOf(seen.run.fill.color(), best)) : std::nullopt;
}

// Words in a colour stay nearly as striking as they were, or more than that where they have come onto a dark ground:
// there they look fainter than their contrast says, most of all in a pure red. Those that have got their user's colour
// back, after they had to give way on a dark page, have come onto the next one with it.
std::optional<Color> strikingColor(const SeenRun& seen, const TextContrasts::Stretch& former, float present,
                                   const drawing::SchemeColorInterpreter& theme)
{
    constexpr int leastChroma = 16; // a slate is no black
    constexpr float share = 0.7f, most = 7;
    constexpr float nearlyBlack = 10, nearlyWhite = 9; // small words in a navy are read like plain ones
    constexpr double smallest = 0.03;                  // of the page's height: such as measures in a drawing
    const std::optional<QRgb> now = plainColor(seen.run.fill, theme);
    const bool isBack =
        now && former.color && isColored(*now) && !isColored(*former.color) && haveWordsGivenWay(*seen.shape);
    const bool hasTurnedDark = takesLightWords(meanOf(seen.ground)) && (isBack || !takesLightWords(former.ground));
    const bool isSmall = seen.run.size < smallest * seen.shape->page().size().height();
    // A violet that was clear on grey looks fainter on navy, although it is as light.
    const bool isInHueOfGround = now && former.color && isSmall && takesLightWords(meanOf(seen.ground)) &&
                                 areOfOneHue(*now, meanOf(seen.ground)) && !areOfOneHue(*former.color, former.ground);
    const float least = isInHueOfGround ? clearOnDark : drawing::readableContrast;
    const float wanted = hasTurnedDark && former.contrast >= drawing::visibleContrast
                             ? std::clamp(former.contrast, isSmall ? most : clearOnDark,
                                          former.contrast >= nearlyBlack && !seen.run.isLarge ? nearlyWhite : most)
                             : std::min(former.contrast, std::clamp(share * former.contrast, least, most));
    if (!former.color || (chromaOf(*former.color) < leastChroma && !isBack) ||
        seen.run.fill.kind() != FillType::Solid || present >= tolerance * wanted)
        return {};
    // A teal that was faint on a dark page would be as faint in a darker shade.
    const Color& own = seen.run.fill.color();
    const std::optional<Color> shade = readableShade(own, seen.ground, theme, wanted);
    if (!shade && own.isScheme() && !isForPlainTexts(own) && present < drawing::readableContrast)
        return accentAsStriking(seen, *former.color, wanted, theme);
    const bool staysFaint = wanted < drawing::visibleContrast;
    const auto isOnSameSide = [&, ground = meanOf(seen.ground)](QRgb color) {
        return isLighter(color, ground) == isLighter(own.toRgb(theme), ground);
    };
    if (!shade || !staysFaint || isOnSameSide(shade->toRgb(theme)))
        return shade;
    // But a red is clear on a middle grey only where it is nearly white, and stands out no more from white words.
    constexpr double dull = 0.4;
    const std::optional<Color> clear = readableShade(own, seen.ground, theme, neededContrast(seen, theme));
    return clear && chromaOf(clear->toRgb(theme)) < dull * chromaOf(own.toRgb(theme))
               ? readableShade(own, seen.ground, theme, wanted, isOnSameSide)
               : std::nullopt;
}

Color lightestPlain(const drawing::SchemeColorInterpreter& theme)
{
    return std::ranges::max({Color(Color::Text1), Color(Color::Background1)}, {},
                            [&](const Color& plain) { return drawing::relativeLuminance(plain.toRgb(theme)); });
}

// Both dark and light words can be read on a middle grey. On one that has stayed, light ones do so, and yellow ones
// take the accent most like theirs.
std::optional<Color> lightOnSameGrey(const SeenRun& seen, const TextContrasts::Stretch& former,
                                     const drawing::SchemeColorInterpreter& theme)
{
    const std::optional<QRgb> own = plainColor(seen.run.fill, theme);
    const QRgb ground = meanOf(seen.ground);
    const auto isLight = [&](QRgb color) { return isLighter(color, ground); };
    if (!own || isLight(*own) || !former.color || !isLight(*former.color) || !isMiddleGrey(ground) ||
        isAnotherColor(former.ground, ground))
        return {};
    constexpr float share = 0.8f; // a theme's white may be less clear than white
    if (isColored(*former.color))
        for (const Color& accent : accentsLike(*former.color, theme))
            if (const std::optional<Color> shade =
                    readableShade(accent, seen.ground, theme, tolerance * former.contrast, isLight))
                return shade;
    const Color plain = lightestPlain(theme);
    return contrastOn(seen.ground, plain.toRgb(theme)) >= share * former.contrast ? std::optional(plain) : std::nullopt;
}

// Words that were light on their ground: a dark shade on a strong colour would be dull, and hardly clearer than white.
// An indigo sinks into violet however dark it is.
Color lightRatherThan(const Color& shade, const SeenRun& seen, const TextContrasts::Stretch& former,
                      const drawing::SchemeColorInterpreter& theme)
{
    constexpr float asClear = 0.7f, clearOnItsHue = 2.7f;
    const QRgb ground = meanOf(seen.ground);
    if (!former.color || !isLighter(*former.color, former.ground) || !isColored(ground) ||
        isLighter(shade.toRgb(theme), ground))
        return shade;
    const Color light = lightestPlain(theme);
    const float needed =
        isTintOf(ground, shade.toRgb(theme))
            ? clearOnItsHue
            : std::max(drawing::visibleContrast, asClear * contrastOn(seen.ground, shade.toRgb(theme)));
    return contrastOn(seen.ground, light.toRgb(theme)) >= needed ? light : shade;
}

// A cream on a dark colour was read like white. A theme that has an ochre in its place would make it faint.
std::optional<Color> whiteForCream(const SeenRun& seen, const TextContrasts::Stretch& former, float present,
                                   const drawing::SchemeColorInterpreter& theme)
{
    constexpr int cream = 12;                          // chroma
    constexpr float share = 0.8f, nearlyWhite = 0.65f; // of the former contrast; of luminance
    const std::optional<QRgb> own = plainColor(seen.run.fill, theme);
    if (!own || !former.color || chromaOf(*former.color) < cream || hasHue(*former.color) || !hasHue(*own) ||
        drawing::relativeLuminance(*former.color) < nearlyWhite || !takesLightWords(former.ground) ||
        !takesLightWords(meanOf(seen.ground)) || present >= share * std::min(former.contrast, clearOnDark))
        return {};
    const Color light = lightestPlain(theme);
    return contrastOn(seen.ground, light.toRgb(theme)) > present ? std::optional(light) : std::nullopt;
}

// A grey is a shade of the colour for plain texts. Where that is a navy, its lighter shades are a bright blue, and
// paler.
std::optional<Color> greyAsBefore(const SeenRun& seen, const TextContrasts::Stretch& former,
                                  const drawing::SchemeColorInterpreter& theme)
{
    constexpr int leastChroma = 16, slate = 30;
    constexpr double step = 0.05;
    const std::optional<QRgb> own = plainColor(seen.run.fill, theme);
    if (!own || !former.color || chromaOf(*former.color) >= leastChroma)
        return {};
    Color quiet = seen.run.fill.color();
    if (!isForPlainTexts(quiet) || *own == quiet.base().toRgb(theme))
        return {};
    const auto becomeQuiet = [&] {
        if (const QRgb color = quiet.toRgb(theme); isColored(color))
            quiet.setTransform(drawing::ColorTransform::SaturationModulate, drawing::whole * slate / chromaOf(color));
    };
    becomeQuiet();
    while (!isAnotherColor(former.ground, meanOf(seen.ground)) && quiet.brightness() > step &&
           contrastOn(seen.ground, quiet.toRgb(theme)) < tolerance * former.contrast) {
        quiet.setBrightness(quiet.brightness() - step);
        becomeQuiet();
    }
    return quiet == seen.run.fill.color() ? std::nullopt : std::optional(quiet);
}

// A slate in which plain texts were written, by the name of a colour that is a strong one for headings now. These may
// stand in boxes at the head of the page.
std::optional<Color> plainAsBefore(const SeenRun& seen, const TextContrasts::Stretch& former,
                                   const drawing::SchemeColorInterpreter& theme)
{
    constexpr int strong = 80;                        // between the channels
    constexpr double ofHeadings = 24, headZone = 0.2; // points, of the page
    const std::optional<QRgb> own = plainColor(seen.run.fill, theme);
    const QRgb plain = Color(Color::Text1).toRgb(theme);
    const bool isForHeadings =
        own && chromaOf(*own) >= strong && seen.run.fill.color().isScheme() && *own == Color(Color::Text2).toRgb(theme);
    const bool isHeading = former.isTitle || seen.run.size >= ofHeadings ||
                           seen.shape->frame().bottom() < headZone * seen.shape->page().size().height();
    if (!isForHeadings || isHeading || !former.color || isColored(*former.color) || isColored(plain) ||
        contrastOn(seen.ground, plain) < drawing::readableContrast)
        return {};
    return Color(Color::Text1);
}

// A large pale letter behind smaller words is as pale on its new ground: a clearer one would hide them, however few run
// across it, and so would the colour that letters in front take where the pale one is lost.
std::optional<Color> paleAsBefore(const SeenRun& seen, const TextContrasts::Stretch& former, float present,
                                  const TextReader& reader)
{
    constexpr float pale = 2, hardlyClearer = 1.15f;
    constexpr double step = 0.04;
    constexpr float larger = 1.3f;
    const float size = fontOf(seen).size();
    constexpr double air = 0.2; // above and below letters, of their line: other words may stand there
    const QRectF line = shapeTextBounds(seen.shape);
    const QRectF own = line.adjusted(0, air * line.height(), 0, -air * line.height());
    const auto crosses = [&](const SeenRun& other) {
        return other.shape != seen.shape && larger * fontOf(other).size() <= size &&
               shapeTextBounds(other.shape).intersects(own);
    };
    if (!seen.run.isLarge || former.contrast < unseen || former.contrast >= pale ||
        seen.run.fill.kind() != FillType::Solid || std::ranges::none_of(reader.runs(), crosses))
        return {};
    Color color = seen.run.fill.color();
    if (present < former.contrast / hardlyClearer)
        color = Color(Color::Text1);
    else if (present < hardlyClearer * former.contrast)
        return color;
    for (double clear = std::max(0.0, color.transparency()) + step; clear < 1; clear += step) {
        color.setTransparency(clear);
        if (contrastOn(seen.ground, color.toRgb(reader.theme())) <= former.contrast)
            break;
    }
    return color;
}

// Such words are read more easily than their contrast says, also where they are new.
bool isLightOnStrongColor(const SeenRun& seen, float present, const drawing::SchemeColorInterpreter& theme)
{
    const std::optional<QRgb> own = plainColor(seen.run.fill, theme);
    const QRgb ground = meanOf(seen.ground);
    return own && isColored(ground) && isLighter(*own, ground) && present >= clearOnStrongColor;
}

// Light words on a strong colour are read more easily than their contrast says, and dark ones are dull there: light
// ones stay where they can be read about as well as before, and dark ones that have become less clear give way to them.
std::optional<Color> lightOnStrongColor(const SeenRun& seen, const TextContrasts::Stretch& former, float present,
                                        const drawing::SchemeColorInterpreter& theme)
{
    constexpr float share = 0.8f;
    constexpr int sameHue = 12; // degrees
    const std::optional<QRgb> own = plainColor(seen.run.fill, theme);
    const QRgb ground = meanOf(seen.ground);
    if (!own || !former.color || !isColored(ground))
        return {};
    const Color& color = seen.run.fill.color();
    const bool wasLight = isLighter(*former.color, former.ground);
    if (isLighter(*own, ground)) { // in a lighter shade of their card they needn't be clearer than on any strong colour
        const float most =
            areOfOneHue(former.ground, ground, sameHue) ? tolerance * clearOnStrongColor : former.contrast;
        const float enough = std::max(drawing::visibleContrast, std::min(share * former.contrast, most));
        return wasLight && present >= enough ? std::optional(color) : std::nullopt;
    }
    if ((isColored(*own) && !isForPlainTexts(color)) || (!wasLight && present >= tolerance * former.contrast))
        return {};
    const Color light = lightestPlain(theme);
    const bool isOnSameCard = wasLight && !isAnotherColor(former.ground, ground);
    const float wanted = isOnSameCard
                             ? std::clamp(tolerance * former.contrast, drawing::visibleContrast, clearOnStrongColor)
                             : clearOnStrongColor;
    return contrastOn(seen.ground, light.toRgb(theme)) >= wanted ? std::optional(light) : std::nullopt;
}

// A blue link on a blue card: black is hardly clearer there than the white of the words around it.
Color plainOnStrongColor(const Color& plain, const SeenRun& seen, const drawing::SchemeColorInterpreter& theme)
{
    const QRgb ground = meanOf(seen.ground);
    const Color light = lightestPlain(theme);
    return isForPlainTexts(plain) && isColored(ground) && !isLighter(plain.toRgb(theme), ground) &&
                   contrastOn(seen.ground, light.toRgb(theme)) >= clearOnStrongColor
               ? light
               : plain;
}

// A theme's white may be less clear than white, and a grey a little lighter on its new page. White there is still more
// like the other labels than a dark colour would be.
bool staysLight(const SeenRun& seen, const TextContrasts::Stretch& former, float present,
                const drawing::SchemeColorInterpreter& theme)
{
    constexpr float share = 0.8f, hardlyFainter = 0.9f;
    const float enough = std::min(drawing::visibleContrast, hardlyFainter * former.contrast);
    const std::optional<QRgb> own = plainColor(seen.run.fill, theme);
    const QRgb ground = meanOf(seen.ground);
    return own && former.color && (isForPlainTexts(seen.run.fill.color()) || !isColored(*own)) &&
           *own == seen.run.fill.color().base().toRgb(theme) && !isAnotherColor(former.ground, ground) &&
           isLighter(*former.color, former.ground) && isLighter(*own, ground) &&
           present >= std::max(enough, share * former.contrast);
}

// A grey that has come onto a dark ground looks fainter there than its contrast says.
std::optional<Color> greyOnDark(const SeenRun& seen, const TextContrasts::Stretch& former, float present,
                                const drawing::SchemeColorInterpreter& theme)
{
    constexpr int leastChroma = 16;
    constexpr double step = 0.05;
    const std::optional<QRgb> own = plainColor(seen.run.fill, theme);
    if (seen.run.isLarge || !own || !former.color || chromaOf(*former.color) >= leastChroma ||
        chromaOf(*own) >= leastChroma || former.contrast < drawing::visibleContrast ||
        present >= drawing::readableContrast || !isDarkColor(meanOf(seen.ground)) || isDarkColor(former.ground))
        return {};
    Color shade = seen.run.fill.color();
    while (shade.brightness() + step < 1 && contrastOn(seen.ground, shade.toRgb(theme)) < clearOnDark)
        shade.setBrightness(shade.brightness() + step);
    return shade;
}

// Small words that were dark on a light card would be pale there in the usual shades of an accent that shines. They are
// about as dark as they were, whatever card it is: others share their colour.
std::optional<Color> darkOnCard(const SeenRun& seen, const TextContrasts::Stretch& former, float present,
                                const drawing::SchemeColorInterpreter& theme)
{
    constexpr float share = 0.9f, most = 7;
    constexpr double step = 0.1, darkest = -0.7;
    const std::optional<QRgb> own = plainColor(seen.run.fill, theme);
    if (seen.run.isLarge || !own || !isColored(*own) || isForPlainTexts(seen.run.fill.color()) || !former.color ||
        !isLighter(former.ground, *former.color) || !isLighter(meanOf(seen.ground), *own) ||
        present >= share * std::min(former.contrast, most) || seen.shape->fill().kind() != FillType::Solid)
        return {};
    Color shade = seen.run.fill.color();
    while (shade.brightness() > darkest && isLighter(shade.toRgb(theme), *former.color))
        shade = shadeOf(shade, std::max(darkest, std::min(0.0, shade.brightness()) - step));
    return shade == seen.run.fill.color() ? std::nullopt : std::optional(shade);
}

// Left over in the colour of its ground, or a stray full stop in nearly that. Signs of symbol fonts are small drawings,
// however pale.
bool isUnseenPart(const SeenRun& seen, const TextContrasts::Stretch& former)
{
    constexpr float hardlySeen = 1.2f;
    if (former.isLeftOver)
        return true;
    const QString letters = seen.shape->drawing().textBody()->text(seen.run.start, seen.run.length);
    return former.contrast < hardlySeen && former.end - seen.position <= seen.run.length &&
           std::ranges::all_of(letters, [](QChar letter) { return letter.isPunct() || letter.isSpace(); });
}

} // namespace

std::optional<Color> neededColor(const SeenRun& seen, const TextContrasts& before, const TextReader& reader)
{
    constexpr float worthIt = 1.1f;
    const auto wasSeen = [&](const SeenRun& other) { return !before.wasBuried(other.paragraph); };
    const TextContrasts::Stretch* stretch = formerOf(seen, before);
    if ((stretch && isUnseenPart(seen, *stretch)) || before.wasBuriedIn(seen.shape->id(), seen.paragraph) ||
        (before.wasBuried(seen.paragraph) && isCovered(seen, reader, wasSeen)))
        return contrastOf(seen, reader.theme()) < unseen ? std::nullopt
                                                         : std::optional(colorThatHides(seen, reader.theme()));
    const float needed = neededContrast(seen, reader.theme());
    const float former = before.isNull() ? needed : formerContrast(seen, before);
    const float present = contrastOf(seen, reader.theme());
    if (const auto color = stretch ? paleAsBefore(seen, *stretch, present, reader) : std::nullopt)
        return *color == seen.run.fill.color() ? std::nullopt : color;
    if (const auto color = stretch ? colorOnSamePhoto(seen, *stretch, reader.theme()) : std::nullopt)
        return *color == seen.run.fill.color() ? std::nullopt : color;
    if (const auto color = stretch ? blackOnSamePhoto(seen, *stretch, present, reader.theme()) : std::nullopt)
        return color;
    if (const auto color = stretch ? lightOnSameGrey(seen, *stretch, reader.theme()) : std::nullopt)
        return color;
    if (const auto color = stretch ? colorAsBefore(seen, *stretch, present, reader.theme()) : std::nullopt)
        return color;
    if (const auto color = stretch ? amberOnLight(seen, *stretch, present, reader.theme()) : std::nullopt)
        return color;
    if (const auto color = stretch ? shadeOnNearHue(seen, *stretch, present, reader.theme()) : std::nullopt)
        return color;
    if (const auto color = stretch ? whiteForCream(seen, *stretch, present, reader.theme()) : std::nullopt)
        return color;
    if (const auto color = stretch ? strikingColor(seen, *stretch, present, reader.theme()) : std::nullopt)
        return lightRatherThan(*color, seen, *stretch, reader.theme());
    const std::optional<Color> light =
        stretch ? lightOnStrongColor(seen, *stretch, present, reader.theme()) : std::nullopt;
    if (light && *light != seen.run.fill.color())
        return light;
    // What large letters need is little already: only noise beside their former contrast is let pass.
    const float enough = seen.run.isLarge ? needed : tolerance * needed;
    if (before.isNull() && isLightOnStrongColor(seen, present, reader.theme()))
        return {};
    if (light || present >= std::min(tolerance * former, enough) ||
        (stretch && staysLight(seen, *stretch, present, reader.theme()))) {
        if (const auto color = stretch && !light ? darkOnCard(seen, *stretch, present, reader.theme()) : std::nullopt)
            return color;
        if (const auto color = stretch ? greyOnDark(seen, *stretch, present, reader.theme()) : std::nullopt)
            return color;
        if (const auto color = stretch ? plainAsBefore(seen, *stretch, reader.theme()) : std::nullopt)
            return color;
        return stretch ? greyAsBefore(seen, *stretch, reader.theme()) : std::nullopt;
    }
    const bool isGreyedOut = stretch && stretch->contrast < drawing::readableContrast &&
                             seen.shape->fill().kind() == FillType::Solid; // a note on the page has to be read
    if (isGreyedOut)
        if (const auto color = greyOnDark(seen, *stretch, present, reader.theme()))
            return color;
    const drawing::Fill& fill = seen.run.fill;
    const Color own = fill.kind() == FillType::Gradient ? fill.stops().first().color : fill.color();
    // Those of a gradient become one colour, which is as clear as all of them were.
    const float wanted = stretch && fill.kind() == FillType::Gradient
                             ? std::clamp(stretch->contrast, needed, std::max(needed, clearOnDark))
                             : needed;
    const Color color =
        plainOnStrongColor(readableColor(own, seen.ground, reader.theme(), wanted), seen, reader.theme());
    return contrastOn(seen.ground, color.toRgb(reader.theme())) >= worthIt * present ? std::optional(color)
                                                                                     : std::nullopt;
}

} // namespace BEAUTIFYDOCUMENT::readable
