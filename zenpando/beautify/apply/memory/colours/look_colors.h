// What slides take of another look when they keep their own arrangement: its colours, its plain ground and its fonts.
#pragma once

#include "host/base/result.h"
#include "host/drawing/scheme.h"

#include <QColor>
#include <QString>
#include <QVector>

#include <vector>

class _Master;
class _Presentation;
class _Slide;

// A mark of masters that were copied for such slides, and go with them, and of slides that stand on a page of the look.
inline const QString recoloredCopy = QStringLiteral("OVO_VQ_RECOLORED_COPY");

std::vector<_Slide*> slidesInOwnArrangement(_Presentation& presentation);

class LookColors
{
public:
    explicit LookColors(_Master& look);

    // Inside the caller's step. The designs of these slides stay as they are for all others. A single copy in another
    // document is told its former slide: which colours say something is seen by the whole deck. Those that leave the
    // deck's own ground, as most others have done, come to the plain one of the look.
    HRESULT applyTo(const std::vector<_Slide*>& slides, _Slide* former = nullptr,
                    const std::vector<_Slide*>& leavingGround = {}) const;

private:
    enum class Ground { OfLook, Own };
    HRESULT applyTo(_Master& master, Ground ground) const;
    HRESULT prepare(const std::vector<_Slide*>& ofDesign, Ground ground) const;
    int inOrderOf(const QVector<QColor>& former, int slot) const;

    QVector<QColor> m_colors;
    bool m_isDark;
    drawing::ThemeFontScheme m_fonts;
};

// One plain colour, other than white, that most slides of its deck have behind them.
bool isOnGroundOfDeck(_Slide& slide);
bool isDividerInColor(_Slide& slide); // a few words on a strong colour that the other slides don't have

// Dark panels and pictures were arranged for the ground that they have.
bool isPlainAndLight(_Slide& slide, bool mayHavePaper);

// A plain dark colour or a picture of soft light, and nothing else, behind what the user has on the slide. Another look
// brings its own.
bool isPlainAndDark(_Slide& slide);
