/*
 * Gives a short toast its display time and places it over a point.
 */
#include "zenpando/effects/mediacover/kxpandomediacovertoast.h"

static constexpr int ShownFor = 1500; // ms

KxPandoMediaCoverToast::KxPandoMediaCoverToast(const QString& text, const QPoint& middle, QWidget* window)
    : KxPandoShortToast(text, ShownFor, window)
{
    moveOver(middle);
}
