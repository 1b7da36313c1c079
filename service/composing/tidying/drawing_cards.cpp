/*
 * Chooses the look of cards laid behind texts, adds them, and keeps letters and bullets readable
 * on a changed ground. clearLook and quietLook only propose a look. addCard notes the ground, lays
 * the card on it and then settles how opaque it must be. For the texts, keepReadable checks each
 * run and hands over to inkOn when one is too weak; both end in keepBullets.
 */
#include "service/composing/tidying/calm_ground.h"
#include "service/composing/tidying/drawing.h"

#include "service/composing/objects.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

// What a card may cover: soft shades and faint patterns.
bool Drawing::isCalmIn(const QRectF& area) const
{
    // From page units to pixels of the picture, rounded outwards so that pixels cut by the edge
    // count, and kept within the picture.
    const QRect pixels = transformBetween(page, bare.rect()).mapRect(area).toAlignedRect() & bare.rect();
    return isCalm(bare, pixels, order.inks.groundOf(area), 1.5, 0.004);
}

QString Drawing::clearLook(const QVector<int>& texts, const QRectF& box) const
{
    const QColor ground = order.inks.groundOf(box);
    return contrast(ground, Qt::white) < 1.07 ? tint(ground) : cardLookBelow(texts, box);
}

QString Drawing::quietLook(const QVector<int>& texts, const QRectF& box) const
{
    constexpr double visible = 1.2;    // contrast
    constexpr double leastTint = 0.05; // of paper; a darker grey would be dull
    const QColor ground = order.inks.groundOf(box);
    if (!areCardsLighter(ground))
        return clearLook(texts, box);
    const QString accent = order.inks.accentOn(ground, headlineInk());
    // The product is the spread between the strongest and weakest channel: 0 for (240, 240, 240),
    // but 16 / 255 = 0.063 for (240, 240, 224), which is no longer grey.
    const bool isGrey = ground.hsvSaturationF() * ground.valueF() < leastTint;
    const bool suits = isGrey && order.inks.toneOn(ground, accent).isEmpty();
    const QColor tinted = suits ? over(order.inks.theme().color(accent + " @18"), ground) : ground;
    const QColor shade = shadeFor(tinted, ground, visible);
    // An empty look means that the texts could not be read on such a shade, so callers must be
    // ready for it.
    return staysReadable(texts, ground, shade) ? lookOfPanel(shade.name()) : QString();
}

pugi::xml_node Drawing::addCard(const QRectF& box, const QString& look)
{
    // Taken before the card is added, as it has to describe what lies beneath.
    const Ground ground = groundBelow(box);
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
    // The same limit as in clearLook, so that a look chosen for an almost white ground is also
    // finished as one.
    if (contrast(ground.colour, Qt::white) < 1.07)
        return makeOpaque(card, order.inks.theme().color(order.inks.accentOn(ground.colour, headlineInk())),
                          ground.colour);
    if (ground.isEven)
        return;
    const QColor shown = over(order.inks.theme().fillOf(card), ground.colour);
    pugi::xml_node fill = card.child("p:spPr").child("a:solidFill");
    // This drops the old colour together with any transparency noted inside it; the mixed colour
    // already contains the ground.
    fill.remove_children();
    set(fill.append_child("a:srgbClr"), "val", shown.name().mid(1).toUpper());
}

// On a strong panel. Plain letters turn white or dark, coloured ones take a shade that can be read there.
void Drawing::inkOn(int text, const QColor& ground)
{
    // White is taken as soon as it can be read, even where black would stand out more; below that,
    // only if it does no worse than black.
    const bool isDark = contrast(Qt::white, ground) >= std::min(readableContrast, contrast(Qt::black, ground));
    const Theme& theme = order.inks.theme();
    // tx1 is the light one in a dark theme, bg1 in a light one. Pure white or black steps in only
    // where the theme's colour is too weak.
    const QString plain = isDark == theme.isDark() ? "tx1" : "bg1";
    const QString clear = contrast(theme.color(plain), ground) >= readableContrast ? plain
                          : isDark                                                 ? "#FFFFFF"
                                                                                   : "#000000";
    const Inheritance inherited(slide, at(text).node);
    for (const char* part : {"a:r", "a:fld"})
        for (const pugi::xml_node run : descendants(textBodyOf(at(text).node), part)) {
            const QColor own = inherited.inkOf(run, theme);
            pugi::xml_node letters = lettersOf(run);
            // Highlighted letters stand on their own colour, not on this ground.
            if (letters.child("a:highlight"))
                continue;
            const bool keepsHue = own.isValid() && !isPlain(own) && !letters.child("a:hlinkClick");
            setFill(letters, keepsHue ? shadeFor(own, ground).name() : clear);
            if (pugi::xml_node link = letters.child("a:hlinkClick"))
                showInOwnInk(link);
        }
    keepBullets(text, ground, readableContrast);
    inked.insert(text);
}

void Drawing::keepReadable(int text, const QColor& ground)
{
    constexpr double faint = 1.5; // contrast of bullets, which may be paler than words
    const Inheritance inherited(slide, at(text).node);
    const std::vector<pugi::xml_node> runs = descendants(textBodyOf(at(text).node), "a:r");
    // One weak run is enough to ink the whole text anew, so that its runs go on matching each
    // other.
    if (std::any_of(runs.begin(), runs.end(), [&](const pugi::xml_node& run) {
            return contrast(inherited.inkOf(run, order.inks.theme()), ground) < readableContrast;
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
            // Only one of the two may stand in a paragraph's properties; with a:buClrTx the bullet
            // follows the colour of its text.
            look.remove_child("a:buClr");
            putInOrder(look.append_child("a:buClrTx"));
        }
}
