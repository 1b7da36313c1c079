#include "service/composing/tidying/calm_ground.h"
#include "service/composing/tidying/drawing.h"

#include "service/composing/objects.h"
#include "service/package/geometry.h"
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

pugi::xml_node Drawing::addCard(const QVector<int>& texts, const QRectF& box)
{
    const Ground ground = groundBelow(box);
    const pugi::xml_node card = addBelow("Card", box, clearLook(texts, box));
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
        return makeOpaque(card, order.inks.theme().color(order.inks.accentOn(ground.colour, headlineInk())));
    if (ground.isEven)
        return;
    const QColor shown = over(order.inks.theme().fillOf(card), ground.colour);
    pugi::xml_node fill = card.child("p:spPr").child("a:solidFill");
    fill.remove_children();
    set(fill.append_child("a:srgbClr"), "val", shown.name().mid(1).toUpper());
}
