/*
 * A short message, timed for three seconds, that places itself over the slide when constructed.
 */
#include "zenpando/effects/animation/ui/kxpandodeleteanimationtoastwidget.h"

static constexpr int ShownFor = 3000; // ms

KxPandoDeleteAnimationToastWidget::KxPandoDeleteAnimationToastWidget(const QString& text, QWidget* window)
    : KxPandoShortToast(text, ShownFor, window)
{
    moveOverSlide();
}
