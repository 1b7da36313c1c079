#include "service/composing/page/inks.h"

#include "service/composing/page/areas.h"
#include "service/composing/page/shown_colours.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

#include <QCache>
#include <QPolygonF>

#include <array>

namespace
{

constexpr double leastForAccent = 1.9, leastForYellow = 1.5; // contrast
constexpr std::array<const char*, 7> accents{"accent1", "accent2", "accent3", "accent4", "accent5", "accent6", "tx2"};

bool covers(const pugi::xml_node& shape, const QPointF& point)
{
    const QRectF box = boxOf(shape);
    if (!box.contains(point))
        return false;
    const QPointF share((point.x() - box.left()) / box.width(), (point.y() - box.top()) / box.height());
    if (const pugi::xml_node path = shape.child("p:spPr").child("a:custGeom").child("a:pathLst").first_child()) {
        QPolygonF outline;
        for (const pugi::xml_node step : path.children())
            if (const pugi::xml_node end = step.last_child())
                outline += {end.attribute("x").as_double() / path.attribute("w").as_double(1),
                            end.attribute("y").as_double() / path.attribute("h").as_double(1)};
        return outline.containsPoint(share, Qt::OddEvenFill);
    }
    const bool isRound = qstrcmp(shape.child("p:spPr").child("a:prstGeom").attribute("prst").value(), "ellipse") == 0;
    return !isRound || std::hypot(share.x() - 0.5, share.y() - 0.5) <= 0.5;
}

bool areNear(const QColor& one, const QColor& other)
{
    constexpr int most = 12;
    return std::max({std::abs(one.red() - other.red()), std::abs(one.green() - other.green()),
                     std::abs(one.blue() - other.blue())}) < most;
}

bool isColoured(const QColor& ground)
{
    return ground.hsvSaturationF() >= 0.2 && ground.valueF() >= 0.2;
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
    const bool turnsBrown = tint.hsvHue() >= 15 && tint.hsvHue() < 75 && // orange and yellow, on a dark ground
                            contrast(ground, Qt::white) > contrast(ground, Qt::black);
    const int nearHue = turnsBrown ? 20 : 55;
    return chroma(tint) >= least && chroma(ground) >= least && hueDistance(tint, ground) > nearHue;
}

bool isRed(const QColor& colour)
{
    return colour.hsvSaturationF() > 0.5 && (colour.hsvHue() >= 335 || (colour.hsvHue() >= 0 && colour.hsvHue() < 12));
}

bool hasBreathOfHue(const QColor& paper)
{
    constexpr double least = 0.015;
    return chroma(paper) >= least;
}

// Tints of orange and yellow on bluish white; those of red are pink there.
bool turnsBeige(const QColor& tint, const QColor& ground)
{
    constexpr int otherHue = 90;
    return (turnsBrown(tint) || isRed(tint)) && hasBreathOfHue(ground) && hueDistance(tint, ground) > otherHue;
}

// Bluish or greenish white that is too pale for white panels: a deeper shade of it, which no other colour dulls.
QString deeperPaper(const QColor& ground)
{
    constexpr double visible = 1.22; // contrast
    return shadeFor(ground, ground, visible).name();
}

// Paper that is dark enough for lighter panels.
bool showsWhite(const QColor& ground)
{
    constexpr double visible = 1.1; // contrast
    return contrast(ground, Qt::white) > visible;
}

// Tints of nearly black ink on paper that has a hue.
bool turnsGrey(const QColor& tint, const QColor& ground)
{
    constexpr double dark = 9; // contrast to white
    return contrast(tint, Qt::white) > dark && hasBreathOfHue(ground);
}

// A tint of red on white.
bool turnsPink(const QColor& tint, const QColor& ground)
{
    constexpr double white = 1.05; // contrast
    return isRed(tint) && contrast(ground, Qt::white) < white;
}

// Edges of lines melt into the ground, so that none of their colours counts by itself: of all, one hue is the deck's.
QColor hueOfOrnaments(const QHash<QRgb, int>& counts, const QColor& ground, double least)
{
    constexpr int hues = 24;
    constexpr double mostlyOne = 0.75;
    constexpr double clear = 1.6; // contrast; grounds have shades, too
    std::array<double, hues> shares{}, clearest{};
    std::array<QColor, hues> found;
    double all = 0;
    for (auto count = counts.begin(); count != counts.end(); ++count) {
        const QColor colour(count.key());
        if (!isStrong(colour) || contrast(colour, ground) < clear)
            continue;
        const int hue = colour.hsvHue() * hues / 360;
        const double weight = *count * colour.hsvSaturationF() * colour.valueF();
        all += *count;
        shares[hue] += *count;
        if (std::pair(weight, colour.rgb()) > std::pair(clearest[hue], found[hue].rgb())) {
            clearest[hue] = weight;
            found[hue] = colour;
        }
    }
    const int most = int(std::max_element(shares.begin(), shares.end()) - shares.begin());
    const double withNext = shares[most] + std::max(shares[(most + 1) % hues], shares[(most + hues - 1) % hues]);
    return shares[most] > least && withNext > mostlyOne * all ? found[most] : QColor();
}

const QColor greyForBlack("#606060"); // whose tints are light enough behind words

bool isNearlyBlack(const QColor& colour)
{
    constexpr double dark = 5;          // contrast to white
    constexpr double mostChroma = 0.05; // dark blue is a colour
    return contrast(colour, Qt::white) > dark && chroma(colour) < mostChroma;
}

// A line in a clear hue that is as thin as a pixel.
bool isHalfMelted(const QColor& colour, const QColor& ground)
{
    constexpr double leastTint = 0.25, clear = 1.5, whole = 5; // saturation, contrast
    const double seen = contrast(colour, ground);
    return !isColoured(ground) && !turnsBrown(colour) && colour.hsvSaturationF() > leastTint && seen > clear &&
           seen < whole;
}

// Of a thin line, if the page has one. No letters are a quarter of the page wide, and panels and photos are higher.
QColor colourOfRule(const QImage& bare, const QColor& ground)
{
    constexpr double clear = 1.5, shortest = 0.25, thickest = 0.008; // contrast; of the slide's width and height
    const int most = std::max(2, int(thickest * bare.height()));
    int thick = 0;
    QColor rule;
    for (int y = 0; y < bare.height(); ++y) {
        int length = 0;
        QColor colour;
        for (int x = 0; x < bare.width() && length < shortest * bare.width(); ++x) {
            colour = bare.pixelColor(x, y);
            length = isPlain(colour) && contrast(colour, ground) > clear ? length + 1 : 0;
        }
        const bool isLine = length >= shortest * bare.width();
        if (!isLine && thick > 0 && thick <= most)
            return rule;
        rule = isLine ? colour : rule;
        thick = isLine ? thick + 1 : 0;
    }
    return {};
}

// It takes all colours alike from the ground into which it melts.
bool isGreyOn(const QColor& ground, const QColor& line)
{
    constexpr int most = 3; // of ten parts
    const auto [least, greatest] =
        std::minmax({ground.red() - line.red(), ground.green() - line.green(), ground.blue() - line.blue()});
    return 10 * (greatest - least) <= most * std::max(std::abs(greatest), std::abs(least));
}

// What ornaments show as a plain colour beside the ground's; invalid for photos and slides without any.
QColor colourOfOrnaments(const QImage& bare)
{
    constexpr double least = 0.0008; // of the slide
    constexpr double leastOfAll = 0.25;
    constexpr double leastOfBars = 0.04; // of the slide
    constexpr double asOfLine = 4;       // contrast, where it isn't thinner than a pixel
    QHash<QRgb, int> counts;
    for (int y = 0; y < bare.height(); ++y)
        for (int x = 0; x < bare.width(); ++x)
            ++counts[bare.pixel(x, y)];
    // Of equals always the same: a hash has no order.
    const auto mostOf = [](const QHash<QRgb, int>& colours) {
        auto most = colours.begin();
        for (auto colour = colours.begin(); colour != colours.end(); ++colour)
            if (std::pair(*colour, colour.key()) > std::pair(*most, most.key()))
                most = colour;
        return most;
    };
    if (counts.isEmpty())
        return {};
    const QColor ground = mostOf(counts).key();
    counts.remove(ground.rgb());
    QHash<QRgb, int> strong;
    int all = 0;
    for (auto count = counts.begin(); count != counts.end(); ++count)
        if (isStrong(count.key())) {
            strong.insert(count.key(), *count);
            all += *count;
        }
    if (counts.isEmpty())
        return {};
    const int pixels = bare.width() * bare.height();
    const auto bars = mostOf(counts); // black ones are a deck's look, too; words cover less
    const bool hasBars = *bars > leastOfBars * pixels && isNearlyBlack(bars.key());
    if (!strong.isEmpty()) {
        if (const auto most = mostOf(strong); *most >= std::max(least * pixels, leastOfAll * all))
            return most.key();
        const double enough = hasBars ? least / 4 : 4 * least; // a golden line goes with them
        if (const QColor hue = hueOfOrnaments(strong, ground, enough * pixels); hue.isValid())
            return hue;
    }
    const QColor rule = hasBars || !strong.isEmpty() ? QColor() : colourOfRule(bare, ground);
    if (rule.isValid() && !isGreyOn(ground, rule))
        return shadeFor(rule, ground, asOfLine);
    // Grey rules and nothing else tell of somebody who wants no colours.
    if (hasBars || rule.isValid())
        return greyForBlack;
    const bool isThinLine = *bars > 4 * least * pixels && isHalfMelted(bars.key(), ground);
    return isThinLine ? shadeFor(bars.key(), ground, asOfLine) : QColor();
}

// All offers for a slide ask for it several times, on the same picture.
QColor knownColourOfOrnaments(const QImage& bare)
{
    constexpr int pages = 64;
    thread_local QCache<qint64, QColor> known(pages);
    if (const QColor* colour = known[bare.cacheKey()])
        return *colour;
    const QColor colour = colourOfOrnaments(bare);
    known.insert(bare.cacheKey(), new QColor(colour));
    return colour;
}

} // namespace

Inks::Inks(const Theme& theme, const QSizeF& slide, const QImage& bare)
    : m_theme(theme)
    , m_slide(slide)
    , m_bare(bare)
    , m_paper(bare.isNull() ? theme.color("bg1") : paperOf(bare))
    , m_ofOrnaments(knownColourOfOrnaments(bare))
{
    if (const QColor panels = bare.isNull() ? QColor() : darkPanelsOf(bare);
        panels.isValid() && !isOfTheme(panels) && namesOf(panels).isEmpty())
        m_ofDarkPanels = panels;
}

QColor Inks::groundOf(const QRectF& box) const
{
    QColor ground = m_theme.color("bg1");
    const QRect pixels = transformBetween({{}, m_slide}, m_bare.rect()).mapRect(box).toAlignedRect() & m_bare.rect();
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
    return contrast(Qt::black, ground) > contrast(Qt::white, ground) &&
           !(m_hasLightLetters && contrast(Qt::white, ground) > visible);
}

void Inks::takeColoursOf(const SlideContent& content)
{
    SlideContent body = content; // headlines are white on many grounds
    body.shapes.erase(std::remove_if(body.shapes.begin(), body.shapes.end(),
                                     [](const SlideShape& shape) { return shape.placeholder == "title"; }),
                      body.shapes.end());
    m_hasLightLetters = body.isDark();
    m_ofShapes = coloursOfFills(content, m_theme);
    m_ofWords = coloursOfWords(content, m_theme);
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
    return std::all_of(m_shapes.begin(), m_shapes.end(), [&](const pugi::xml_node& shape) {
        if (!grown(boxOf(shape), 1).intersects(box))
            return true;
        int covered = 0;
        for (int y = 0; y <= steps; ++y)
            for (int x = 0; x <= steps; ++x)
                covered += covers(shape, box.topLeft() + QPointF(box.width() * x, box.height() * y) / steps);
        const bool isLarger = areaOf(boxOf(shape)) > areaOf(box) && frameOf(shape).attribute("rot").as_int() == 0;
        return covered == (steps + 1) * (steps + 1) || (covered == 0 && isLarger);
    });
}

QString Inks::readable(const QString& wanted, const QColor& ground, double least) const
{
    QStringList inks{wanted};
    const bool isLight = contrast(Qt::black, ground) > contrast(Qt::white, ground);
    if (wanted.startsWith('#'))
        inks += shadeFor(QColor(wanted), ground, least + 0.05).name();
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
    for (const QColor& colour : m_ofShapes)
        if (std::none_of(hues.begin(), hues.end(), [&](auto& hue) { return hueDistance(hue, colour) < nearHue; }))
            hues += colour;
    return hues.size() > most;
}

bool Inks::mayFill(const QColor& colour) const
{
    return isOfShapes(colour) || hasAreaOf(m_bare, colour) || isBareWhite(m_bare);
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
    return (chroma(m_paper) >= leastTint && !isOfTheme(m_paper)) || (isColoured(ground) && !isOfTheme(ground));
}

// The headline's ink, be it nearly grey, or a darker or lighter ground.
QColor Inks::toneOfPage(const QColor& ground) const
{
    constexpr double leastTint = 0.08;
    const bool hasTint = m_ofHeadline.isValid() && chroma(m_ofHeadline) >= leastTint;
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

QString Inks::accentOn(const QColor& ground) const
{
    if (m_ofOrnaments.isValid() && contrast(m_ofOrnaments, ground) >= leastForAccent) {
        const QStringList names = namesOf(m_ofOrnaments);
        return names.isEmpty() ? m_ofOrnaments.name() : names.first();
    }
    if (const QColor shade = clearShadeOfOrnaments(ground); shade.isValid())
        return shade.name();
    QStringList wanted;
    for (const char* accent : accents)
        if (isOfShapes(m_theme.color(accent)))
            wanted += accent;
    for (const QColor& colour : m_ofShapes)
        if (contrast(colour, ground) >= visibleContrast)
            wanted += namesOf(colour) + QStringList{colour.name()};
    const bool isStrange = this->isStrange(ground);
    for (const QColor& colour : m_ofWords)
        wanted += (isStrange ? QStringList() : accentsLike(colour)) + namesOf(colour) + QStringList{colour.name()};
    if (m_ofDarkPanels.isValid())
        wanted += m_ofDarkPanels.name();
    if (isStrange)
        wanted += toneOfPage(ground).name();
    const auto isClear = [&](const QString& accent) {
        return contrast(m_theme.color(accent), ground) >= leastForAccent;
    };
    if (const auto clear = std::find_if(wanted.begin(), wanted.end(), isClear); clear != wanted.end())
        return *clear;
    if (m_ofOrnaments.isValid() && contrast(m_ofOrnaments, ground) >= leastForYellow)
        return m_ofOrnaments.name();
    constexpr int near = 25;           // degrees between hues
    for (const char* accent : accents) // beside yellow honeycombs, blue would be out of place
        if (m_ofOrnaments.isValid() && hueDistance(m_theme.color(accent), m_ofOrnaments) < near &&
            contrast(m_theme.color(accent), ground) >= leastForYellow)
            return accent;
    const auto clear = std::find_if(std::begin(accents), std::end(accents), isClear);
    return clear != std::end(accents) ? *clear : "tx1";
}

QString Inks::accentOn(const QColor& ground, const QColor& headline) const
{
    constexpr double least = 1.5; // contrast: the headline itself is no clearer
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
    return turnsBrown(colour) && !carriesWhite(colour) && m_ofHeadline.isValid() && carriesWhite(m_ofHeadline)
               ? accentOn(ground, m_ofHeadline)
               : accent;
}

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
        if (ink.startsWith(accent.startsWith('#') ? "#" : accent.section(' ', 0, 0)) && !isPlain(color) &&
            goesWith(color, ground))
            return ink;
    }
    return {};
}

QString Inks::toneOn(const QColor& ground, const QString& accent) const
{
    constexpr double least = 1.25, same = 1.04; // contrast
    const QColor tint = m_theme.color(accent);
    const bool isLight = this->isLight(ground);
    const auto plain = [&](const char* name, const char* otherwise) {
        return QString(isPlain(m_theme.color(name)) ? name : otherwise);
    };
    const char* lightest = m_theme.isDark() ? "tx1" : "bg1"; // which may be the paper itself
    const QString light = contrast(m_theme.color(lightest), ground) < same ? "#FFFFFF" : plain(lightest, "#FFFFFF");
    const QString dark = plain(m_theme.isDark() ? "bg1" : "tx1", "#000000");
    const bool dullsPaper = isLight && (turnsGrey(tint, ground) || turnsBeige(tint, ground));
    if (dullsPaper && showsWhite(ground))
        return light + " @65";
    if (dullsPaper && !turnsBrown(ground))
        return deeperPaper(ground);
    if (isLight && !turnsMuddy(tint, ground))
        return turnsPink(tint, ground) || turnsBeige(tint, ground) ? dark + " @6" : QString();
    if (isLight)
        return light + " @65";
    const auto darkened = [&](int share) { return dark + " @" + QString::number(share); };
    const auto toneOf = [&](const QString& fill) { return over(m_theme.color(fill), ground); };
    int share = 30;
    while (m_hasLightLetters && share < 60 && contrast(toneOf(darkened(share)), Qt::white) < readableContrast)
        share += 5;
    return contrast(toneOf(darkened(share)), ground) >= least ? darkened(share) : light + " @14";
}

QString Inks::toneOfPanels(const QColor& ground, const QString& accent) const
{
    const bool isOldPaper = isLight(ground) && isColoured(ground) && isStrange(ground);
    return isOldPaper ? "#FFFFFF @65" : toneOn(ground, accent);
}

bool isPlain(const QColor& ink)
{
    return ink.isValid() && (ink.hsvSaturationF() < 0.25 || ink.valueF() < 0.25);
}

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
        if (accent.startsWith('#'))
            color.set_name("a:srgbClr");
        set(color, "val", accent.startsWith('#') ? accent.mid(1).toUpper() : words.first());
        if (words.size() > 1) // a darker shade
            set(color.prepend_child("a:lumMod"), "val", (100 + words.last().toInt()) * 1000);
    }
}

void makeOpaque(const pugi::xml_node& shape, const QColor& accent, const QColor& ground)
{
    constexpr double leastTint = 0.05, white = 1.07; // a tint that is made for white would be another on cream or grey
    const bool isTinted = chroma(ground) >= leastTint || contrast(ground, Qt::white) >= white;
    const double light = accent.lightnessF();
    const double saturation = light < 0.5 ? light / (1 - light) : 1;
    for (pugi::xml_node color : shape.child("p:spPr").child("a:solidFill").children()) {
        const int share = color.child("a:alpha").attribute("val").as_int();
        if (share == 0 || !color.remove_child("a:alpha"))
            continue;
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

void strengthenTint(const pugi::xml_node& shape, const QColor& accent, const QColor& ground)
{
    constexpr double least = 1.3; // contrast
    constexpr int most = 45000;   // of 100000
    constexpr int step = 3000;
    for (const pugi::xml_node color : shape.child("p:spPr").child("a:solidFill").children()) {
        pugi::xml_attribute share = color.child("a:alpha").attribute("val");
        QColor tint = accent;
        for (int now = share.as_int(); now > 0 && now < most; now += step) {
            tint.setAlphaF(now / 100000.0);
            share = now;
            if (contrast(over(tint, ground), ground) >= least)
                break;
        }
    }
}

void replaceHiddenAccents(const pugi::xml_node& node, const Theme& theme)
{
    constexpr int accents = 6;
    constexpr double least = 1.3;
    const auto nameOf = [](int accent) { return "accent" + QString::number(accent % accents + 1); };
    const auto shows = [&](int accent) { return contrast(theme.color(nameOf(accent)), theme.color("bg1")) >= least; };
    for (const pugi::xml_node color : descendants(node, "a:schemeClr")) {
        const QString name = color.attribute("val").value();
        const int accent = name.startsWith("accent") ? name.mid(6).toInt() - 1 : -1;
        for (int other = accent; accent >= 0 && !shows(accent) && other < accent + accents; ++other)
            if (shows(other)) {
                set(color, "val", nameOf(other));
                break;
            }
    }
}
