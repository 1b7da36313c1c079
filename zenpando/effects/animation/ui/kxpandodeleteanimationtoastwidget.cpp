#include "zenpando/effects/animation/ui/kxpandodeleteanimationtoastwidget.h"

#include "host/shell/kxview.h"

static constexpr int ShownFor = 3000; // ms

KxPandoDeleteAnimationToastWidget::KxPandoDeleteAnimationToastWidget(const QString& text, QWidget* window)
    : KxPandoShortToast(text, ShownFor, window)
{
    QRect slide;
    if (slideView())
        slideRectInView(slideView()->coreView(), 0, &slide);
    moveOver(QRectF(slide).center());
}
