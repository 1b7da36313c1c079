// A picture on its way to another ground. Of what may keep it as visible there, it takes the quietest: its colours
// stay, its ground becomes clear, its inks turn, and only then does it get paper.
#pragma once

#include "zenpando/theme/colour/engine/changethemecolorcontext.h"
#include "zenpando/theme/colour/engine/pictures/picture_inks.h"
#include "zenpando/theme/colour/engine/pictures/seen_parts.h"

#include "host/drawing/blip.h"
#include "host/drawing/fill.h"

class Shape;

namespace theme_color
{

// On the picture's own colours, for one ground.
inline const drawing::BlipEffect allWhite{drawing::BlipEffect::Kind::Luminance, 1, 0};
inline const drawing::BlipEffect allBlack{drawing::BlipEffect::Kind::Luminance, -1, 0};
inline const drawing::BlipEffect unseenStill{drawing::BlipEffect::Kind::Alpha, 0};

bool isRule(const QRectF& frame);

class MovedPicture
{
public:
    MovedPicture(ChangeThemeColorContext& context, Shape& shape, const ColorClusters& formerGround,
                 const ColorClusters& behind, bool hadPaper);

    void keepFormulaVisible();
    void keepVisible(bool wasTurned);
    void keepSeen();
    void keepUnseen();
    bool needsCard() const { return m_needsCard; }

private:
    bool clearGround(bool wasTurned);
    void keepCardOnDark();
    void keepCardOnLight();
    void keepInkOnDark();
    void keepInkOnLight();

    bool turnInksLight(); // of a drawing
    bool reverseArt();    // at an edge of the page
    void clearSunkInks(); // in a drawing of several colours
    bool turnLogo();
    bool turnLogoInBlackInk();
    void showLogo(bool canTurn);
    void laySheet();
    void keepCode();
    bool sinksInPart() const;
    bool isBlackDull() const;
    void recolor(const drawing::BlipEffect& effect);
    bool losesPartsIn(const drawing::BlipEffect& effect) const;
    bool losesPartsOn(QRgb ground) const;
    bool losesPartsOn(const drawing::Fill& sheet) const;
    bool isOnWhitePage() const;
    bool wasOnDark() const;
    bool standsFree() const;
    double shareOfPage() const;
    bool isDarkBehind(const QImage& ink) const;

    ChangeThemeColorContext& m_context;
    Shape& m_shape;
    drawing::Fill m_own;
    ColorClusters m_ground;
    QRgb m_color; // of the ground
    bool m_isDark;
    bool m_isDarkAllOver = false;
    bool m_hadPaper;   // on a former ground
    bool m_wasCleared; // of white, but not of what is nearly white, which would be seen in the dark
    bool m_needsCard = false;
    PictureOnGround m_former;
    Ink m_ink;
};

} // namespace theme_color
