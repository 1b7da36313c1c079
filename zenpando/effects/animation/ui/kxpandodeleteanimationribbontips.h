// Tells once, after the first animation was deleted, that there are more ways, and opens the page about them.
#pragma once

#include "zenpando/effects/animation/ui/ribbonbubble.h"

class KxPandoDeleteAnimationRibbonTips : public RibbonBubble
{
    Q_OBJECT

public:
    KxPandoDeleteAnimationRibbonTips(QWidget* button, QWidget* window); // from now on the user knows it

    static bool wasShown();
    void showBelowButton();

public slots:
    void onBtnCloseClick();
    void onBtnLookClick();

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
};
