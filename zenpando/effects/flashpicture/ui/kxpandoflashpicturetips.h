// Points to the gallery of carousels when a slide has many pictures, three times at most.
#pragma once

#include "zenpando/effects/animation/ui/ribbonbubble.h"

class KxPandoFlashPictureTips : public RibbonBubble
{
    Q_OBJECT

public:
    KxPandoFlashPictureTips(QWidget* button, QWidget* window);

    static bool isWelcome(); // it wasn't shown that often yet
    void showBelowButton();

public slots:
    void closeAndIC();
};
