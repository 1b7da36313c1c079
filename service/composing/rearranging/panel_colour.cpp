#include "service/composing/rearranging/panel_colour.h"

#include "service/package/theme.h"

// A new colour on a ground of another hue.
static bool isForeign(const QColor& colour, const QColor& ground)
{
    constexpr double least = 0.06;
    constexpr int near = 50;
    return ground.hsvSaturationF() * ground.valueF() > least && hueDistance(colour, ground) > near;
}

static bool isBrown(const QColor& colour)
{
    return colour.hsvHue() > 12 && colour.hsvHue() < 75 && colour.hsvSaturationF() > 0.3;
}

// As dark as white letters need it; yellow ones would turn brown.
QString colourOfPanel(const Drawing& drawing, const QRectF& panel)
{
    constexpr double calm = 6; // contrast; a new colour shall not shout
    const Inks& inks = drawing.order.inks;
    const QColor ground = inks.groundOf(panel);
    const QString accent = inks.accentOn(ground, drawing.headlineInk());
    const QColor colour = inks.theme().color(accent);
    const bool isShown = shows(drawing.bare, colour) || shows(drawing.order.users.picture, colour);
    if (!isShown && isForeign(colour, ground))
        return {};
    if (colour.hsvHue() > 20 && colour.hsvHue() < 75 && contrast(colour, Qt::black) > 6)
        return accent;
    const double least = isShown ? readableContrast : calm;
    if (isBrown(colour))
        return {};
    if (contrast(colour, Qt::white) >= least)
        return accent;
    if (accent.startsWith('#') || accent.contains(' '))
        return shadeFor(colour, Qt::white, least + 0.1).name();
    for (const char* shade : {" -25", " -50"})
        if (contrast(inks.theme().color(accent + shade), Qt::white) >= least)
            return accent + shade;
    return {};
}
