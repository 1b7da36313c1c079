// Says over a video that its cover has changed.
#pragma once

#include "zenpando/beautify/info/widgets/kxpandoshorttoast.h"

class KxPandoMediaCoverToast : public KxPandoShortToast
{
    Q_OBJECT

public:
    KxPandoMediaCoverToast(const QString& text, const QPoint& middle, QWidget* window); // in pixels of the slide view
};
