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

// Nothing but paper and words: there any colour is new, and the theme's first goes with it.
static bool isBlank(const QImage& bare)
{
    constexpr double visible = 1.1; // contrast
    constexpr double most = 0.01;   // of the page
    constexpr int stroke = 4;       // pixels; letters have no wider ones
    const QColor paper = paperOf(bare);
    const auto isPainted = [&](int x, int y) { return contrast(bare.pixelColor(x, y), paper) > visible; };
    int painted = 0;
    for (int y = stroke; y < bare.height(); ++y)
        for (int x = stroke; x < bare.width(); ++x)
            painted += isPainted(x, y) && isPainted(x - stroke, y) && isPainted(x, y - stroke);
    return painted < most * bare.width() * bare.height();
}

// As dark as white letters need it; yellow ones would turn brown.
QString colourOfPanel(const Drawing& drawing, const QRectF& panel)
{
    constexpr double calm = 6; // contrast; a new colour shall not shout
    const Inks& inks = drawing.order.inks;
    const QColor ground = inks.groundOf(panel);
    const QString accent = inks.accentOn(ground, drawing.headlineInk());
    const QColor colour = inks.theme().color(accent);
    if (!inks.isLight(ground) || isPlain(colour)) // it would glare on a dark ground
        return {};
    const bool isShown = shows(drawing.bare, colour) || inks.isOfShapes(colour) || colour == drawing.headlineInk();
    if (!isShown && (isForeign(colour, ground) || !isBlank(drawing.bare)))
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
