/*
 * Picks inks, accents and panel tones that can be seen on a slide's page. The constructor reads
 * paper, ornaments and dark panels from a picture of the bare page; takeColoursOf adds the colours
 * of shapes, words, deck and headline, so answers given before it rest on theme and page alone.
 * shownOn ranks the candidates, accentOn chooses among them, and headingInk and toneOn turn a
 * choice into readable letters or quiet fills. Colours travel as text: a hex value or a scheme
 * name with an optional shade, as in "accent1 -25", and an optional opacity, as in " @65". The
 * functions at the end work on such colours in the markup.
 */
#include "service/composing/page/inks.h"

#include "service/composing/page/areas.h"
#include "service/composing/page/ornaments.h"
#include "service/composing/page/shown_colours.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

#include <QPolygonF>

#include <array>

namespace
{

constexpr double leastForAccent = 1.9, leastForYellow = 1.5; // contrast
// The order is a ranking: namesOf and accentOn take the first that fits, so the text colour tx2
// comes last.
constexpr std::array<const char*, 7> accents{"accent1", "accent2", "accent3", "accent4", "accent5", "accent6", "tx2"};

// Tells whether the shape itself, not just its box, lies under the point. The point is turned into
// shares of the box, 0 to 1, so that it can be compared with outlines in units of their own.
bool covers(const pugi::xml_node& shape, const QPointF& point)
{
    const QRectF box = boxOf(shape);
    if (!box.contains(point))
        return false;
    const QPointF share((point.x() - box.left()) / box.width(), (point.y() - box.top()) / box.height());
    if (const pugi::xml_node path = shape.child("p:spPr").child("a:custGeom").child("a:pathLst").first_child()) {
        // Built from the last point of each step of the first path, so curves become straight
        // lines between their ends. Steps without points, such as the closing one, add nothing.
        // With the odd-even rule, holes count as outside.
        QPolygonF outline;
        for (const pugi::xml_node step : path.children())
            if (const pugi::xml_node end = step.last_child())
                outline += {end.attribute("x").as_double() / path.attribute("w").as_double(1),
                            end.attribute("y").as_double() / path.attribute("h").as_double(1)};
        return outline.containsPoint(share, Qt::OddEvenFill);
    }
    // Shares make any ellipse a circle of radius 0.5: the point (0.1, 0.1) is 0.57 from the middle
    // and so outside. Other preset shapes count as their whole box.
    const bool isRound = qstrcmp(shape.child("p:spPr").child("a:prstGeom").attribute("prst").value(), "ellipse") == 0;
    return !isRound || std::hypot(share.x() - 0.5, share.y() - 0.5) <= 0.5;
}

// Colours go with greys, and with grounds of their own hue.
bool goesWith(const QColor& ink, const QColor& ground)
{
    constexpr int nearHue = 30;
    return !isColoured(ground) || hueDistance(ink, ground) < nearHue;
}

// Also a pale ground can have a hue that a tint shows against.
bool turnsMuddy(const QColor& tint, const QColor& ground)
{
    constexpr double least = 0.05;
    // On a dark ground, orange and yellow may be no more than 20 degrees away from its hue; other
    // pairs may be up to 55 apart. Colours with hardly any chroma pass, whatever their hue.
    const bool turnsBrown = tint.hsvHue() >= 15 && tint.hsvHue() < 75 && // orange and yellow, on a dark ground
                            contrast(ground, Qt::white) > contrast(ground, Qt::black);
    const int nearHue = turnsBrown ? 20 : 55;
    return chroma(tint) >= least && chroma(ground) >= least && hueDistance(tint, ground) > nearHue;
}

bool hasBreathOfHue(const QColor& paper)
{
    constexpr double least = 0.015;
    return chroma(paper) >= least;
}

// Tints of orange and yellow on bluish white; those of red are pink on all but rosy paper.
bool turnsBeige(const QColor& tint, const QColor& ground)
{
    // An orange of hue 30 turns beige on bluish paper of hue 210, being 180 degrees away, but not
    // on cream of hue 45. Reds have the tighter limit.
    constexpr int otherHue = 90, otherThanRed = 20;
    return (turnsBrown(tint) || isRed(tint)) && hasBreathOfHue(ground) &&
           hueDistance(tint, ground) > (isRed(tint) ? otherThanRed : otherHue);
}

// White with a breath of a hue that is too pale for white panels: a deeper shade of it, which no other colour dulls.
QString deeperPaper(const QColor& ground)
{
    constexpr double visible = 1.22, ofCream = 1.12; // contrast; a deep one would be a loud yellow
    // The ground is both the colour to shade and the one to stand out from, so the hue of the
    // paper is kept.
    return shadeFor(ground, ground, turnsBrown(ground) ? ofCream : visible).name();
}

// Paper that is dark enough for lighter panels.
bool showsWhite(const QColor& ground)
{
    constexpr double visible = 1.1; // contrast
    return contrast(ground, Qt::white) > visible;
}

bool isGrey(const QColor& tint)
{
    constexpr double least = 0.05;
    return chroma(tint) < least;
}

// Tints of grey or nearly black ink on paper that has a hue.
bool turnsGrey(const QColor& tint, const QColor& ground)
{
    // Nearly black inks count as grey here even if they have a hue, for a thin tint of them shows
    // none.
    constexpr double dark = 9; // contrast to white
    return (isGrey(tint) || contrast(tint, Qt::white) > dark) && hasBreathOfHue(ground);
}

// A tint of red on white; one of grey would be a drab slab.
bool needsBreath(const QColor& tint, const QColor& ground)
{
    constexpr double white = 1.05; // contrast
    return (isRed(tint) || isGrey(tint)) && contrast(ground, Qt::white) < white;
}

} // namespace

bool areNear(const QColor& one, const QColor& other)
{
    // Each channel is compared by itself: a difference of 11 in all three still passes, one of 12
    // in a single channel does not.
    constexpr int most = 12;
    return std::max({std::abs(one.red() - other.red()), std::abs(one.green() - other.green()),
                     std::abs(one.blue() - other.blue())}) < most;
}

Inks::Inks(const Theme& theme, const QSizeF& slide, const QImage& bare)
    : m_theme(theme)
    , m_slide(slide)
    , m_bare(bare)
    , m_paper(bare.isNull() ? theme.color("bg1") : paperOf(bare))
    , m_ofOrnaments(ornamentsOf(bare).colour)
    , m_ofMarks(ornamentsOf(bare).ofMarks)
{
    // Kept only if the theme has no name for it, neither as a scheme colour nor as a shade of an
    // accent; named colours can be taken from the theme.
    if (const QColor panels = bare.isNull() ? QColor() : darkPanelsOf(bare);
        panels.isValid() && !isOfTheme(panels) && namesOf(panels).isEmpty())
        m_ofDarkPanels = panels;
}

// Starts from the page below the box and lays the fills of the shapes over it in their order, so
// later ones cover or tint earlier ones. A shape counts if it covers the middle of the box.
QColor Inks::groundOf(const QRectF& box) const
{
    QColor ground = m_theme.color("bg1");
    // From the slide's units to pixels of the picture, cut to its edges. Without a picture, or for
    // a box beyond the page, nothing is left and the theme's background stands.
    const QRect pixels = transformBetween({{}, m_slide}, m_bare.rect()).mapRect(box).toAlignedRect() & m_bare.rect();
    // Scaling to a single pixel averages the area.
    if (!pixels.isEmpty())
        ground = m_bare.copy(pixels).scaled(1, 1, Qt::IgnoreAspectRatio, Qt::SmoothTransformation).pixelColor(0, 0);
    for (const pugi::xml_node& shape : m_shapes)
        if (covers(shape, box.center()))
            ground = over(m_theme.fillOf(shape), ground);
    return ground;
}

bool Inks::isLight(const QColor& ground) const
{
    constexpr double visible = 2; // contrast
    // A middling ground counts as dark once the slide's letters are light and white has a contrast
    // of more than 2 on it, though black would be clearer.
    return contrast(Qt::black, ground) > contrast(Qt::white, ground) &&
           !(m_hasLightLetters && contrast(Qt::white, ground) > visible);
}

void Inks::takeColoursOf(const SlideContent& content)
{
    SlideContent body = content; // headlines are white on many grounds
    // Works on a copy, as the colours of shapes and words below are still taken from the whole
    // content, titles included.
    body.shapes.erase(std::remove_if(body.shapes.begin(), body.shapes.end(),
                                     [](const SlideShape& shape) { return shape.placeholder == "title"; }),
                      body.shapes.end());
    m_hasLightLetters = body.isDark();
    m_ofShapes = coloursOfFills(content, m_theme);
    m_ofWords = coloursOfWords(content, m_theme);
    m_ofDeck = content.deckColours;
    constexpr int sameHue = 15; // tables and drawings of other slides may bring more of other colours
    // Moves colours of the main accent's hue to the front and keeps the order within both groups,
    // which matters because livelyOn takes the first that fits. On strange paper the theme says
    // little about the page, so the deck's order stays.
    if (!isStrange(m_paper))
        std::stable_partition(m_ofDeck.begin(), m_ofDeck.end(),
                              [&](auto& one) { return hueDistance(one, m_theme.color("accent1")) < sameHue; });
    for (const SlideShape& shape : content.shapes)
        if (shape.placeholder == "title" && shape.hasText())
            m_ofHeadline = shape.lines.first().ink;
}

bool Inks::hasArt(const QRectF& box) const
{
    constexpr double visible = 1.06; // contrast
    constexpr int columns = 24;      // paper has a grain
    const QRect pixels = transformBetween({{}, m_slide}, m_bare.rect()).mapRect(box).toAlignedRect() & m_bare.rect();
    if (pixels.isEmpty())
        return false;
    // Averaging into 24 by 24 cells evens out the grain, so that the contrast between the lightest
    // and the darkest cell comes from something painted. A plain page gives 1.
    const QImage sample = m_bare.copy(pixels).scaled(columns, columns, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    QColor lightest = sample.pixelColor(0, 0), darkest = lightest;
    for (int y = 0; y < columns; ++y)
        for (int x = 0; x < columns; ++x) {
            const QColor pixel = sample.pixelColor(x, y);
            if (contrast(pixel, Qt::black) > contrast(lightest, Qt::black))
                lightest = pixel;
            if (contrast(pixel, Qt::white) > contrast(darkest, Qt::white))
                darkest = pixel;
        }
    return contrast(lightest, darkest) > visible;
}

bool Inks::isEven(const QRectF& box) const
{
    constexpr int steps = 6;
    // Tests 7 by 7 points of the box, edges included. A shape that comes near must cover all 49 or
    // none, or the box would lie half on it.
    return std::all_of(m_shapes.begin(), m_shapes.end(), [&](const pugi::xml_node& shape) {
        if (!grown(boxOf(shape), 1).intersects(box))
            return true;
        int covered = 0;
        for (int y = 0; y <= steps; ++y)
            for (int x = 0; x <= steps; ++x)
                covered += covers(shape, box.topLeft() + QPointF(box.width() * x, box.height() * y) / steps);
        // A shape that covers no point may still be small enough to sit between them, so it is let
        // pass only if its box is larger than the one tested and not turned.
        const bool isLarger = areaOf(boxOf(shape)) > areaOf(box) && frameOf(shape).attribute("rot").as_int() == 0;
        return covered == (steps + 1) * (steps + 1) || (covered == 0 && isLarger);
    });
}

// Returns the first ink that reaches `least` on the ground, in order of closeness to the wanted
// one: itself, shades of it, the theme's text and background colours, then black or white. The
// last step is taken unchecked, so callers that need the wanted hue must look at what came back,
// as headingInk does.
QString Inks::readable(const QString& wanted, const QColor& ground, double least) const
{
    QStringList inks{wanted};
    const bool isLight = contrast(Qt::black, ground) > contrast(Qt::white, ground);
    // The extra 0.05 leaves room for rounding to whole colour values, which could otherwise fail
    // the check below.
    if (wanted.startsWith('#'))
        inks += shadeFor(QColor(wanted), ground, least + 0.05).name();
    // Shades start from the bare accent: "accent2 -25" on a light ground leads to "accent2 -15",
    // -30, -45 and -60, on a dark one to the lighter 15 to 60.
    for (int percent = 15; percent <= 60 && wanted.startsWith("accent"); percent += 15)
        inks += wanted.section(' ', 0, 0) + ' ' + QString::number(isLight ? -percent : percent);
    for (const QString& ink : inks + QStringList{"tx1", "bg1", "tx2", "bg2"})
        if (contrast(over(m_theme.color(ink), ground), ground) >= least)
            return ink;
    return isLight ? "#000000" : "#FFFFFF";
}

bool Inks::isOfShapes(const QColor& colour) const
{
    return std::any_of(m_ofShapes.begin(), m_ofShapes.end(), [&](auto& one) { return areNear(one, colour); });
}

bool Inks::speakByHues() const
{
    constexpr int nearHue = 30, most = 2;
    QVector<QColor> hues;
    // A colour adds a hue only if it is at least 30 degrees from those already taken. Hues of 0,
    // 20 and 40 thus make two, 0 and 40, which is not yet enough.
    for (const QColor& colour : m_ofShapes)
        if (std::none_of(hues.begin(), hues.end(), [&](auto& hue) { return hueDistance(hue, colour) < nearHue; }))
            hues += colour;
    return hues.size() > most;
}

bool Inks::mayFill(const QColor& colour) const
{
    // Without a picture the last test holds, so any colour may fill.
    return isOfShapes(colour) || hasAreaOf(m_bare, colour) || isBareWhite(m_bare);
}

bool isRed(const QColor& colour)
{
    // Greys have a hue of -1 in Qt, hence the lower bound of 0.
    return colour.hsvSaturationF() > 0.5 && (colour.hsvHue() >= 335 || (colour.hsvHue() >= 0 && colour.hsvHue() < 12));
}

// Also navy and dark brown, say, of which a tint is hardly more than grey.
bool isDull(const QColor& colour)
{
    constexpr double lively = 0.3, dark = 10; // chroma, contrast to white
    return isGrey(colour) || (chroma(colour) < lively && contrast(colour, Qt::white) > dark);
}

// Yellow and orange, once they are darkened.
bool turnsBrown(const QColor& colour)
{
    constexpr int first = 12, last = 75; // hues
    return colour.hsvHue() >= first && colour.hsvHue() <= last;
}

// Pale ones take a deeper shade on light paper.
QColor Inks::clearShadeOfOrnaments(const QColor& ground) const
{
    // Aims at 2.0, a little above the limit of 1.9 by which shownOn drops colours at its end.
    return m_ofOrnaments.isValid() && isLight(ground) && !isColoured(ground) && !turnsBrown(m_ofOrnaments)
               ? shadeFor(m_ofOrnaments, ground, leastForAccent + 0.1)
               : QColor();
}

bool Inks::isOfTheme(const QColor& colour) const
{
    constexpr int same = 3; // of red, green and blue together
    const QStringList scheme = m_theme.scheme();
    return std::any_of(scheme.begin(), scheme.end(), [&](const QString& one) {
        const QColor known(one);
        return std::abs(known.red() - colour.red()) + std::abs(known.green() - colour.green()) +
                   std::abs(known.blue() - colour.blue()) <=
               same;
    });
}

// Pages painted otherwise often leave the theme as it came.
bool Inks::isStrange(const QColor& ground) const
{
    constexpr double leastTint = 0.02; // of paper
    // Either the paper has a tint that is not in the scheme or the given ground is coloured and
    // not in it.
    return (chroma(m_paper) >= leastTint && !isOfTheme(m_paper)) || (isColoured(ground) && !isOfTheme(ground));
}

// The headline's ink, be it nearly grey, or a darker or lighter ground.
QColor Inks::toneOfPage(const QColor& ground) const
{
    constexpr double leastTint = 0.08;
    const bool hasTint = m_ofHeadline.isValid() && chroma(m_ofHeadline) >= leastTint;
    // A headline with some tint that can be told from the ground goes first; otherwise the ground
    // is shaded against itself, so there is a valid answer even without a headline.
    return hasTint && contrast(m_ofHeadline, ground) >= leastForAccent ? m_ofHeadline
                                                                       : shadeFor(ground, ground, visibleContrast);
}

// Tints of dark inks are grey: the theme's of their hue stand for them.
QStringList Inks::accentsLike(const QColor& ink) const
{
    constexpr double dark = 6.5; // contrast to white
    constexpr int sameHue = 15;
    QStringList names;
    for (const char* accent : accents)
        if (const QColor colour = m_theme.color(accent);
            contrast(ink, Qt::white) > dark && isStrong(colour) && hueDistance(colour, ink) < sameHue)
            names += accent;
    return names;
}

// The first; invalid without any.
static QColor livelyOn(const QColor& ground, const QVector<QColor>& colours)
{
    const auto found = std::find_if(colours.begin(), colours.end(), [&](auto& colour) {
        return !isDull(colour) && contrast(colour, ground) >= leastForAccent;
    });
    return found == colours.end() ? QColor() : *found;
}

// What the deck shows and can be told from the ground, in the order in which it is taken.
QStringList Inks::shownOn(const QColor& ground) const
{
    // The order is the ranking that accentOn relies on: ornaments, accents used by shapes, other
    // fills, words, dark panels and, on strange pages, one colour of the deck. A colour may appear
    // more than once, under its names and as a hex value.
    QStringList shown;
    if (const QColor shade = clearShadeOfOrnaments(ground); m_ofOrnaments.isValid())
        shown += namesOf(m_ofOrnaments) + QStringList{m_ofOrnaments.name()} +
                 (shade.isValid() ? QStringList{shade.name()} : QStringList());
    for (const char* accent : accents)
        if (isOfShapes(m_theme.color(accent)))
            shown += accent;
    for (const QColor& colour : m_ofShapes)
        if (contrast(colour, ground) >= visibleContrast)
            shown += namesOf(colour) + QStringList{colour.name()};
    const bool isStrange = this->isStrange(ground);
    for (const QColor& colour : m_ofWords)
        shown += (isStrange ? QStringList() : accentsLike(colour)) + namesOf(colour) + QStringList{colour.name()};
    if (m_ofDarkPanels.isValid())
        shown += m_ofDarkPanels.name();
    // On a strange page this adds the deck's first lively colour or else the tone of the page, so
    // that there is a candidate from outside the theme.
    if (const QColor ofDeck = livelyOn(ground, m_ofDeck); isStrange)
        shown += (ofDeck.isValid() ? ofDeck : toneOfPage(ground)).name();
    // One limit for whatever was gathered, names and hex values alike, as some were added without
    // a check against this ground.
    shown.erase(
        std::remove_if(shown.begin(), shown.end(),
                       [&](const QString& accent) { return contrast(m_theme.color(accent), ground) < leastForAccent; }),
        shown.end());
    return shown;
}

// Goes from what is shown to what is merely possible: lively shown colours, ornaments and marks,
// the deck, dull shown colours, and at last the theme's own accents. Each step returns at once, so
// moving one changes the choice for many pages.
QString Inks::accentOn(const QColor& ground) const
{
    const QStringList shown = shownOn(ground);
    const auto lively =
        std::find_if(shown.begin(), shown.end(), [&](auto& accent) { return !isDull(m_theme.color(accent)); });
    if (lively != shown.end() && isLight(ground))
        return *lively;
    // These get a second chance at the lower limit of 1.5, because a yellow that is plain to see
    // on white may miss the 1.9 of shownOn.
    for (const QColor& colour : {m_ofOrnaments, m_ofMarks})
        if (colour.isValid() && !isDull(colour) && isLight(ground) && contrast(colour, ground) >= leastForYellow)
            return (accentsLike(colour) + namesOf(colour) + QStringList{colour.name()}).first();
    // On a dark ground the deck is asked only if nothing is shown; on a light one it also goes
    // before shown colours that are dull.
    if (const QColor colour = livelyOn(ground, m_ofDeck); colour.isValid() && (shown.isEmpty() || isLight(ground)))
        return (namesOf(colour) + QStringList{colour.name()}).first();
    if (!shown.isEmpty())
        return shown.first();
    if (m_ofOrnaments.isValid() && contrast(m_ofOrnaments, ground) >= leastForYellow)
        return m_ofOrnaments.name();
    constexpr int near = 25;           // degrees between hues
    for (const char* accent : accents) // beside yellow honeycombs, blue would be out of place
        if (m_ofOrnaments.isValid() && hueDistance(m_theme.color(accent), m_ofOrnaments) < near &&
            contrast(m_theme.color(accent), ground) >= leastForYellow)
            return accent;
    // The first accent that is clear enough, or the text colour if none is, so the result is not
    // empty.
    const auto clear = std::find_if(std::begin(accents), std::end(accents), [&](const char* accent) {
        return contrast(m_theme.color(accent), ground) >= leastForAccent;
    });
    return clear != std::end(accents) ? *clear : "tx1";
}

QString Inks::accentOn(const QColor& ground, const QColor& headline) const
{
    constexpr double least = 1.5; // contrast: the headline itself is no clearer
    // A grey, black or very faint headline gives no accent, and the choice falls back to the
    // page's own.
    if (!headline.isValid() || isPlain(headline) || contrast(headline, ground) < least)
        return accentOn(ground);
    const QStringList names = namesOf(headline);
    return names.isEmpty() ? headline.name() : names.first();
}

QString Inks::accentBelowWhite(const QColor& ground) const
{
    const QString accent = accentOn(ground);
    const QColor colour = m_theme.color(accent);
    const auto carriesWhite = [](const QColor& one) { return contrast(one, Qt::white) >= readableContrast; };
    // The headline's colour steps in only where the accent is a yellow or orange too light for
    // white letters and the headline's is dark enough for them.
    return turnsBrown(colour) && !carriesWhite(colour) && m_ofHeadline.isValid() && carriesWhite(m_ofHeadline)
               ? accentOn(ground, m_ofHeadline)
               : accent;
}

// Names of the accents and their two darker shades that come near the colour, unshaded first
// within each accent. It may be empty, so callers add the hex value before they take the first.
QStringList Inks::namesOf(const QColor& color) const
{
    QStringList names;
    for (const char* accent : accents)
        for (const char* shade : {"", " -25", " -50"})
            if (areNear(m_theme.color(QString(accent) + shade), color))
                names += QString(accent) + shade;
    return names;
}

QString Inks::headingInk(const QColor& headline, const QColor& ground, const QColor& present) const
{
    constexpr double nearly = 0.75;
    const bool isDark = contrast(ground, Qt::white) > contrast(ground, Qt::black);
    // On a dark ground the new ink must keep three quarters of the contrast of the present one: 12
    // asks for 9. Elsewhere the usual readable contrast is enough.
    const double least =
        std::max(readableContrast, isDark && present.isValid() ? nearly * contrast(present, ground) : 0);
    QStringList wanted;
    if (headline.isValid() && !isPlain(headline))
        wanted += namesOf(headline) + QStringList{headline.name()};
    wanted += accentOn(ground);
    for (const char* accent : accents) // one of them may have the ground's hue
        if (isColoured(ground) && contrast(m_theme.color(accent), ground) >= leastForAccent)
            wanted += accent;
    for (const QString& accent : qAsConst(wanted)) {
        const QString ink = readable(accent, ground, least);
        const QColor color = m_theme.color(ink);
        // readable may have left the wanted colour for a text colour, black or white; the start of
        // the name shows the former, isPlain the latter. Then the next candidate is tried, and an
        // empty result means that none kept its hue.
        if (ink.startsWith(accent.startsWith('#') ? "#" : accent.section(' ', 0, 0)) && !isPlain(color) &&
            goesWith(color, ground))
            return ink;
    }
    return {};
}

// Where a pink tint would come of an accent that is only seen in small things. Empty without dark bars of another hue.
QString Inks::tintOfBars(const QColor& ground, const QColor& accent) const
{
    constexpr int lastPink = 20, firstPink = 335, otherHue = 40;
    constexpr double narrowest = 0.01;             // of the page
    constexpr double lively = 0.45, breath = 0.14; // brightness; share of it in the tint
    const int hue = accent.hsvHue();
    // Goes on only for pinkish hues, from 335 through 0 to 19, that the page does not show as an
    // area; greys have the hue -1.
    if (m_bare.isNull() || hue < 0 || (hue >= lastPink && hue < firstPink) || mayFill(accent))
        return {};
    const QColor bars = darkPanelsOf(m_bare, narrowest);
    if (!bars.isValid() || hueDistance(bars, accent) < otherHue)
        return {};
    // Dark bars are first brightened to 0.45, as 14 % of a near black would look grey. The mix
    // with the ground is returned as an opaque colour.
    QColor tint = QColor::fromHsvF(bars.hsvHueF(), bars.hsvSaturationF(), std::max(lively, bars.valueF()));
    tint.setAlphaF(breath);
    return over(tint, ground).name();
}

// Finds a quiet fill for panels. On light grounds it names a replacement where a tint of the
// accent would turn grey, beige, pink or muddy, and may return an empty string where no such rule
// applies; on dark grounds it returns a darkening or lightening layer.
QString Inks::toneOn(const QColor& ground, const QString& accent) const
{
    constexpr double least = 1.25, same = 1.04; // contrast
    constexpr double deep = 0.65;               // of a pure red's brightness
    const QColor tint = m_theme.color(accent);
    const bool isLight = this->isLight(ground);
    const auto plain = [&](const char* name, const char* otherwise) {
        return QString(isPlain(m_theme.color(name)) ? name : otherwise);
    };
    const char* lightest = m_theme.isDark() ? "tx1" : "bg1"; // which may be the paper itself
    // White replaces the theme's lightest colour if that is the paper itself, which would not
    // show, or has a hue of its own.
    const QString light = contrast(m_theme.color(lightest), ground) < same ? "#FFFFFF" : plain(lightest, "#FFFFFF");
    const QString dark = plain(m_theme.isDark() ? "bg1" : "tx1", "#000000");
    // Must come before the checks below: paper that shows white gets white panels, paler paper a
    // deeper shade of itself.
    const bool dullsPaper = isLight && (turnsGrey(tint, ground) || turnsBeige(tint, ground));
    if (dullsPaper && showsWhite(ground))
        return light + " @65";
    if (dullsPaper)
        return deeperPaper(ground);
    if (isLight && isRed(tint) && tint.valueF() < deep && needsBreath(tint, ground)) // others would be pink
        return accent + " @7";
    if (isLight && !turnsMuddy(tint, ground))
        return needsBreath(tint, ground) || turnsBeige(tint, ground) ? dark + " @6" : tintOfBars(ground, tint);
    if (isLight)
        return light + " @65";
    const auto darkened = [&](int share) { return dark + " @" + QString::number(share); };
    const auto toneOf = [&](const QString& fill) { return over(m_theme.color(fill), ground); };
    int share = 30;
    // Darkens from 30 % in steps of 5 until white letters are readable on the panel, up to 60 % at
    // most. Without light letters it stays at 30.
    while (m_hasLightLetters && share < 60 && contrast(toneOf(darkened(share)), Qt::white) < readableContrast)
        share += 5;
    // On a ground that is nearly black already, darkening hardly shows, so a thin light layer is
    // used instead.
    return contrast(toneOf(darkened(share)), ground) >= least ? darkened(share) : light + " @14";
}

QString Inks::toneOfPanels(const QColor& ground, const QString& accent) const
{
    const bool isOldPaper = isLight(ground) && isColoured(ground) && isStrange(ground);
    return isOldPaper ? "#FFFFFF @65" : toneOn(ground, accent);
}

bool isPlain(const QColor& ink)
{
    // Saturation or brightness below a quarter makes an ink plain, so a very dark navy is plain
    // too. An invalid colour is not, so callers test validity themselves.
    return ink.isValid() && (ink.hsvSaturationF() < 0.25 || ink.valueF() < 0.25);
}

// Writes the colour in the form that Inks reads. A lumMod of 75000 alone gives "accent1 -25";
// 60000 with a lumOff of 40000 gives "accent1 40"; an alpha of 65000 adds " @65". Without a scheme
// colour the text colour tx1 is named.
QString inkOf(const pugi::xml_node& letters)
{
    const pugi::xml_node color = letters.child("a:solidFill").child("a:schemeClr");
    const auto percent = [&](const char* name) { return color.child(name).attribute("val").as_int() / 1000; };
    QString ink = color.attribute("val").as_string("tx1");
    if (color.child("a:lumMod"))
        ink += ' ' + QString::number(color.child("a:lumOff") ? percent("a:lumOff") : percent("a:lumMod") - 100);
    return color.child("a:alpha") ? ink + " @" + QString::number(percent("a:alpha")) : ink;
}

void replaceAccent(const pugi::xml_node& node, const QString& accent)
{
    const QStringList words = accent.split(' ');
    for (pugi::xml_node color : descendants(node, "a:schemeClr")) {
        if (qstrcmp(color.attribute("val").value(), "accent1") != 0)
            continue;
        // A hex value needs another element, and its value goes without the '#'.
        if (accent.startsWith('#'))
            color.set_name("a:srgbClr");
        set(color, "val", accent.startsWith('#') ? accent.mid(1).toUpper() : words.first());
        // "accent2 -25" becomes a lumMod of 75000. It is put in front because changes to a colour
        // apply in order, and those already there are meant for the shaded accent.
        if (words.size() > 1) // a darker shade
            set(color.prepend_child("a:lumMod"), "val", (100 + words.last().toInt()) * 1000);
    }
}

void makeOpaque(const pugi::xml_node& shape, const QColor& accent, const QColor& ground)
{
    constexpr double leastTint = 0.05, white = 1.07; // a tint that is made for white would be another on cream or grey
    const bool isTinted = chroma(ground) >= leastTint || contrast(ground, Qt::white) >= white;
    const double light = accent.lightnessF();
    // Mixing with white keeps the hue but not the saturation of a dark colour in terms of
    // lightness. At a lightness of 0.3 it falls to 0.3 / 0.7, so satMod becomes 42857; from 0.5
    // upwards it stays.
    const double saturation = light < 0.5 ? light / (1 - light) : 1;
    for (pugi::xml_node color : shape.child("p:spPr").child("a:solidFill").children()) {
        const int share = color.child("a:alpha").attribute("val").as_int();
        // Fills without an alpha are opaque already and stay as they are.
        if (share == 0 || !color.remove_child("a:alpha"))
            continue;
        // On tinted paper the mix is worked out here and set as a fixed colour. It returns at
        // once, since the fill that the loop walks through has been replaced.
        if (isTinted) {
            QColor tint = accent;
            tint.setAlphaF(share / 100000.0);
            return setFill(shape.child("p:spPr"), over(tint, ground).name());
        }
        set(color.append_child("a:satMod"), "val", std::lround(saturation * 100000));
        set(color.append_child("a:lumMod"), "val", share);
        set(color.append_child("a:lumOff"), "val", 100000 - share);
    }
}

// Raises the opacity until the tint can be told from the ground.
void strengthenTint(const pugi::xml_node& shape, const QColor& accent, const QColor& ground)
{
    constexpr double least = 1.3; // contrast
    constexpr int most = 45000;   // of 100000
    constexpr int step = 3000;
    for (const pugi::xml_node color : shape.child("p:spPr").child("a:solidFill").children()) {
        pugi::xml_attribute share = color.child("a:alpha").attribute("val");
        QColor tint = accent;
        // From 10000 it tries 13000, 16000 and so on to 43000 at most, and the last value tried
        // stays even if the contrast is not reached. Shares of 45000 or more, and fills without an
        // alpha, are left alone.
        for (int now = share.as_int(); now > 0 && now < most; now += step) {
            tint.setAlphaF(now / 100000.0);
            share = now;
            if (contrast(over(tint, ground), ground) >= least)
                break;
        }
    }
}

// The counterpart of strengthenTint: lowers the opacity until the contrast is 1.25 or less.
void softenTint(const pugi::xml_node& shape, const QColor& accent, const QColor& ground)
{
    constexpr double most = 1.25; // contrast
    constexpr int step = 1000;    // of 100000
    for (const pugi::xml_node color : shape.child("p:spPr").child("a:solidFill").children()) {
        pugi::xml_attribute share = color.child("a:alpha").attribute("val");
        QColor tint = accent;
        // Stops above 1000, so a tint does not vanish altogether; 14000 can go down to 2000.
        for (int now = share.as_int(); now > step; now -= step) {
            tint.setAlphaF(now / 100000.0);
            share = now;
            if (contrast(over(tint, ground), ground) <= most)
                break;
        }
    }
}

void replaceHiddenAccents(const pugi::xml_node& node, const Theme& theme)
{
    constexpr int accents = 6;
    constexpr double least = 1.3;
    // Counts from 0 and wraps around, so that 6 is accent1 again.
    const auto nameOf = [](int accent) { return "accent" + QString::number(accent % accents + 1); };
    const auto shows = [&](int accent) { return contrast(theme.color(nameOf(accent)), theme.color("bg1")) >= least; };
    for (const pugi::xml_node color : descendants(node, "a:schemeClr")) {
        const QString name = color.attribute("val").value();
        // Other scheme colours give -1, which keeps the loop below from running.
        const int accent = name.startsWith("accent") ? name.mid(6).toInt() - 1 : -1;
        // Looks onward from the hidden accent: for accent5 it tries accent6, then accent1 to
        // accent4. If none shows against the theme's background, the colour stays.
        for (int other = accent; accent >= 0 && !shows(accent) && other < accent + accents; ++other)
            if (shows(other)) {
                set(color, "val", nameOf(other));
                break;
            }
    }
}
