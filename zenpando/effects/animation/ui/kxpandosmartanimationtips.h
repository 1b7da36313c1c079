// Points new users to the gallery of animations. It shows itself below the gallery's button, with the button, until the
// user has opened the gallery or closed the bubble once.
#pragma once

#include "zenpando/effects/animation/ui/ribbonbubble.h"

bool isSmartAnimationKnown();
void setSmartAnimationKnown();

class KxPandoSmartAnimationTips : public RibbonBubble
{
    Q_OBJECT

public:
    KxPandoSmartAnimationTips(QWidget* button, QWidget* window);

public slots:
    void closeAndIC();

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void showBelowButton();
};
