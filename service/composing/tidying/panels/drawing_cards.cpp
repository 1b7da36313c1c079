#include "service/composing/tidying/calm_ground.h"
#include "service/composing/tidying/drawing.h"

#include "service/composing/setting/objects.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

// What a card may cover: soft shades and faint patterns.
bool Drawing::isCalmIn(const QRectF& area) const
{
    const QRect pixels = transformBetween(page, bare.rect()).mapRect(area).toAlignedRect() & bare.rect();
    return isCalm(bare, pixels, order.inks.groundOf(area), 1.5, 0.004);
}

QString Drawing::clearLook(const QVector<int>& texts, const QRectF& box) const
{
    const QColor ground = order.inks.groundOf(box);
    return contrast(ground, Qt::white) < 1.07 ? tint(ground) : cardLookBelow(texts, box);
}

static QColor softened(QColor colour, double mostPure)
{
    if (colour.hslSaturationF() > mostPure)
        colour.setHslF(std::max(0.0, colour.hslHueF()), mostPure, colour.lightnessF());
    return colour;
}

QString Drawing::quietLook(const QVector<int>& texts, const QRectF& box) const
{
    constexpr double visible = 1.2;                          // contrast
    constexpr double white = 1.07;                           // the same
    constexpr double leastTint = 0.05;                       // of paper; a darker grey would be dull
    constexpr double mostPure = 0.65, mostPureOnWhite = 0.5; // else a dark green would turn into a loud mint
    const QColor ground = order.inks.groundOf(box);
    const QString accent = order.inks.accentOn(ground, headlineInk());
    const bool isGrey = chroma(ground) < leastTint;
    const bool isWhite = contrast(ground, Qt::white) < white;
    if (isWhite && isGrey) { // of a dark blue, a see-through tint would be grey there
        const QString pale = accent + " 87";
        const QColor shown = order.inks.theme().color(pale), soft = softened(shown, mostPureOnWhite);
        return lookOfPanel(soft == shown ? pale : soft.name());
    }
    if (!isWhite && !areCardsLighter(ground))
        return clearLook(texts, box);
    const QString tone = isGrey ? order.inks.toneOn(ground, accent) : QString();
    if (!tone.isEmpty())
        return lookOfPanel(over(order.inks.theme().color(tone), ground).name());
    const QColor tinted = isGrey ? over(order.inks.theme().color(accent + " @18"), ground) : ground;
    const QColor shade = shadeFor(softened(tinted, mostPure), ground, visible); // a darker cream would be a loud yellow
    return isWhite || staysReadable(texts, ground, shade) ? lookOfPanel(shade.name()) : QString();
}

// Of the headline's hue, or of the accent's where it has none: what the page's ornaments show, else the liveliest that
// the theme has. Empty where none carries white words.
static QString fillBelowWhite(const Inks& inks, const QColor& ground, const QColor& headline)
{
    constexpr double clear = 5, nearly = 2.5; // contrast; a pale colour would become another
    constexpr double leastTint = 0.1;         // slate is grey, and grey panels are slabs
    constexpr double leastPure = 0.4;
    constexpr int sameHue = 20;
    const Theme& theme = inks.theme();
    const auto hasTint = [](const QColor& one) { return chroma(one) >= leastTint; };
    const bool leads = headline.isValid() && hasTint(headline) && contrast(headline, ground) >= visibleContrast;
    const QString accent = leads ? headline.name() : inks.accentOn(ground);
    const QColor hue = theme.color(accent);
    const auto suits = [&](const QColor& one) {
        return one.hsvSaturationF() >= leastPure && hasTint(one) && hueDistance(one, hue) < sameHue &&
               contrast(one, Qt::white) >= clear;
    };
    if (!hasTint(hue))
        return {};
    if (const QColor shown = inks.ofOrnaments(); suits(shown))
        return shown.name();
    QString best;
    for (const char* name : {"accent1", "accent2", "accent3", "accent4", "accent5", "accent6", "tx2"})
        if (const QColor colour = theme.color(name);
            suits(colour) && (leads || suits(hue) || !turnsBrown(colour)) &&
            (best.isEmpty() || contrast(colour, Qt::white) < contrast(theme.color(best), Qt::white)))
            best = name;
    if (!best.isEmpty())
        return best;
    const QColor shade = shadeFor(hue, Qt::white, clear);
    const bool isNear = contrast(hue, Qt::white) >= nearly && !turnsBrown(hue);
    return suits(hue) ? accent : isNear && suits(shade) ? shade.name() : QString();
}

// Pure blue is right for a headline, but a large field of it glares.
static QString calmed(const Theme& theme, const QString& fill)
{
    constexpr double glaring = 0.9, mostPure = 0.65;
    constexpr int darker = 125; // percent
    const QColor colour = theme.color(fill);
    const bool glares = !fill.isEmpty() && colour.hsvSaturationF() > glaring && colour.valueF() > glaring;
    return glares ? softened(colour, mostPure).darker(darker).name() : fill;
}

// A warning, a number, key words: fewer letters than the others, in a hue that these don't have. In that of the panel
// they would turn white as all others do, and have to stand out by their size or weight.
bool Drawing::speakByColour(const QVector<int>& texts, const QColor& panel) const
{
    constexpr int sameHue = 25;
    constexpr double few = 0.5; // of all letters
    constexpr double larger = 1.15;
    const double size = content.usualSize(texts);
    QMap<QRgb, int> letters;
    QMap<int, QSet<QRgb>> inks; // of plain, bold and larger letters
    int all = 0;
    for (const int text : texts) {
        const Inheritance inherited(slide, at(text).node);
        for (const pugi::xml_node run : descendants(textBodyOf(at(text).node), "a:r")) {
            const int width = widthOf(QString(run.child("a:t").text().get()).trimmed());
            const QColor ink = inherited.inkOf(run, order.inks.theme());
            if (width > 0 && ink.isValid() && !run.child("a:rPr").child("a:hlinkClick"))
                letters[ink.rgb()] += width;
            if (width > 0)
                inks[inherited.sizeOf(run) > larger * size ? 2 : inherited.ofRun(run, "b").as_bool()] += ink.rgb();
            all += width;
        }
    }
    if (letters.isEmpty())
        return false;
    const QColor usual = *std::max_element(letters.keyBegin(), letters.keyEnd(),
                                           [&](QRgb a, QRgb b) { return letters[a] < letters[b]; });
    const auto differsByColourAlone = [&](const QColor& ink) {
        return std::any_of(inks.begin(), inks.end(), [&](const QSet<QRgb>& alike) {
            return alike.contains(ink.rgb()) && alike.contains(usual.rgb());
        });
    };
    return std::any_of(letters.keyBegin(), letters.keyEnd(), [&](const QColor& ink) {
        return !isPlain(ink) && letters[ink.rgb()] < few * all &&
               (hueDistance(ink, panel) > sameHue || differsByColourAlone(ink)) &&
               (isPlain(usual) || hueDistance(ink, usual) > sameHue);
    });
}

QString Drawing::strongLook(const QVector<int>& texts, const QRectF& box) const
{
    constexpr double pale = 1.6;    // the page's contrast to white
    constexpr int most = 340;       // letters; long texts are read more easily on paper
    constexpr int mostOnDark = 130; // on navy that is nearly black, which is heavy
    constexpr double dark = 12;     // contrast to white
    const QColor ground = order.inks.groundOf(box);
    if (contrast(ground, Qt::white) >= pale)
        return {};
    const bool isBlack = isPlain(order.inks.ofOrnaments()) && hasAreaOf(bare, Qt::black); // such a page wants no colour
    const QString fill =
        isBlack ? "#333333" : calmed(order.inks.theme(), fillBelowWhite(order.inks, ground, headlineInk()));
    int letters = 0;
    for (const int text : texts) {
        letters += widthOf(at(text).text());
        if (at(text).isPainted &&
            contrast(order.inks.theme().fillOf(at(text).node), order.inks.theme().color(fill)) < visibleContrast)
            return {};
    }
    const QColor colour = order.inks.theme().color(fill);
    const bool isHeavy = !isBlack && contrast(colour, Qt::white) > dark && letters > mostOnDark;
    constexpr int sameHue = 20;
    const bool isLoud = !isBlack && hueDistance(colour, Qt::red) < sameHue; // a large red field sounds the alarm
    if (fill.isEmpty() || letters > most || isHeavy || isLoud || speakByColour(texts, colour))
        return {};
    return lookOfPanel(fill);
}

pugi::xml_node Drawing::addCard(const QRectF& box, const QString& look, const Ground& ground)
{
    const pugi::xml_node card = addBelow("Card", box, look);
    coverGround(card, ground);
    return card;
}

Drawing::Ground Drawing::groundBelow(const QRectF& card) const
{
    constexpr double visible = 1.15; // contrast
    const QColor ground = order.inks.groundOf(card);
    return {ground, isEvenIn(card, ground, visible)};
}

// Nothing uneven shines through it.
void Drawing::coverGround(const pugi::xml_node& card, const Ground& ground) const
{
    if (contrast(ground.colour, Qt::white) < 1.07)
        return makeOpaque(card, order.inks.theme().color(order.inks.accentOn(ground.colour, headlineInk())),
                          ground.colour);
    if (ground.isEven)
        return;
    const QColor shown = over(order.inks.theme().fillOf(card), ground.colour);
    pugi::xml_node fill = card.child("p:spPr").child("a:solidFill");
    fill.remove_children();
    set(fill.append_child("a:srgbClr"), "val", shown.name().mid(1).toUpper());
}

// On a strong panel. Plain letters turn white or dark, coloured ones take a shade that can be read there.
void Drawing::inkOn(int text, const QColor& ground)
{
    const bool isDark = contrast(Qt::white, ground) >= std::min(readableContrast, contrast(Qt::black, ground));
    const Theme& theme = order.inks.theme();
    const QString plain = isDark == theme.isDark() ? "tx1" : "bg1";
    const QString clear = contrast(theme.color(plain), ground) >= readableContrast ? plain
                          : isDark                                                 ? "#FFFFFF"
                                                                                   : "#000000";
    constexpr double leastPure = 0.25;
    constexpr double nearly = 0.75; // as bright as white letters, which stand beside them on a colour
    const double bright =
        std::max(readableContrast, ground.hsvSaturationF() < leastPure ? 0 : nearly * contrast(Qt::white, ground));
    const auto isDim = [&](const QColor& own) { // in the panel's own hue
        constexpr int sameHue = 25;
        return ground.hsvSaturationF() >= leastPure && hueDistance(own, ground) < sameHue;
    };
    const Inheritance inherited(slide, at(text).node);
    for (const char* part : {"a:r", "a:fld"})
        for (const pugi::xml_node run : descendants(textBodyOf(at(text).node), part)) {
            const QColor own = inherited.inkOf(run, theme);
            pugi::xml_node letters = lettersOf(run);
            if (letters.child("a:highlight"))
                continue;
            const bool keepsHue = own.isValid() && !isPlain(own) && !letters.child("a:hlinkClick") && !isDim(own);
            setFill(letters, keepsHue ? shadeFor(own, ground, bright).name() : clear);
            if (pugi::xml_node link = letters.child("a:hlinkClick"))
                showInOwnInk(link);
        }
    keepBullets(text, ground, readableContrast);
    inked.insert(text);
}

void Drawing::keepReadable(int text, const QColor& ground)
{
    constexpr double faint = 1.5;              // contrast of bullets, which may be paler than words
    constexpr double asPage = 1.15, shown = 2; // contrasts of a panel to the page, and of coloured ink there
    const double least = contrast(ground, paperOf(bare)) < asPage ? shown : readableContrast;
    const Inheritance inherited(slide, at(text).node);
    const std::vector<pugi::xml_node> runs = descendants(textBodyOf(at(text).node), "a:r");
    if (std::any_of(runs.begin(), runs.end(), [&](const pugi::xml_node& run) {
            const QColor ink = inherited.inkOf(run, order.inks.theme());
            return contrast(ink, ground) < (isPlain(ink) ? readableContrast : least);
        }))
        return inkOn(text, ground);
    keepBullets(text, ground, faint);
}

void Drawing::keepBullets(int text, const QColor& ground, double least)
{
    const Inheritance inherited(slide, at(text).node);
    for (pugi::xml_node paragraph : textBodyOf(at(text).node).children("a:p"))
        if (const QColor bullet = inherited.inkOfBullet(paragraph, order.inks.theme());
            bullet.isValid() && contrast(bullet, ground) < least) {
            pugi::xml_node look =
                paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr");
            look.remove_child("a:buClr");
            putInOrder(look.append_child("a:buClrTx"));
        }
}
