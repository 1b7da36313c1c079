/*
 * Keeps a bar centred on one point of the screen. Showing it sets that point from the visible
 * slide, a drag replaces it, and resizeEvent() moves the window back around it, so a changing
 * width grows to both sides. Measures and colours are read from the skin under one class name with
 * an optional part. The look chosen through applyLook() selects those classes and decides whether
 * paintEvent() strokes the gradient border.
 */
#include "zenpando/beautify/progress/slidetoast.h"

#include "host/shell/ikview.h"
#include "host/shell/kxview.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/beautify/progress/theme_resources.h"
#include "zenpando/document/base/edit_state.h"

#include <QPainter>
#include <QPainterPath>

SlideToast::SlideToast(QWidget* parent, double placeInView)
    : KLiteDialog(parent)
    , m_placeInView(placeInView)
    , m_view(qobject_cast<KxView*>(BEAUTIFYDOCUMENT::findMainWindowFrameWidget(IKView::SlideFrame)))
    , m_shadow(new KLiteShadowBorder(this, this))
{
    constexpr int Height = 42;
    constexpr int Radius = 8;
    constexpr int ShadowWidth = 32;
    registerExtendedThemeResources();
    setModal(true);
    setAttribute(Qt::WA_DeleteOnClose);
    setDefaultCloseBtnVisible(false);
    setShadowContentsMargins({});
    setBorderRadius(scaled(hint(nullptr, KDrawHelper::Prop_BorderRadius, Radius)));
    setFixedHeight(scaled(hint(nullptr, KDrawHelper::Prop_Height, Height)));
    m_shadow->setShadowWidth(scaled(hint("BaseShadow", KDrawHelper::Prop_ShadowBlurRadius, ShadowWidth)));
    // The inverse of the move() in the two event handlers: without it the next change of width
    // would pull a dragged bar back to its old place.
    connect(this, &KLiteDialog::dragged, this, [this] { m_centre = pos() + rect().center(); });
}

QString SlideToast::themeClassName(const char* part)
{
    const QString name = QStringLiteral("KxBeautifyToastWidget");
    return part ? name + '_' + part : name;
}

int SlideToast::hint(const char* part, const QString& entry, int otherwise)
{
    return KDrawHelper::getHintFromTheme(themeClassName(part), entry, otherwise);
}

void SlideToast::applyLook(Look look)
{
    m_look = look;
    // Only a failure changes the shadow; a plain warning keeps "BaseShadow" but shares the "Warn"
    // class below with the failure.
    m_shadow->setBorderThemeClass(themeClassName(look == Look::Failure ? "WarnShadow" : "BaseShadow"));
    applyThemeClass(themeClassName(look == Look::Work ? nullptr : "Warn"));
}

void SlideToast::showEvent(QShowEvent* event)
{
    KLiteDialog::showEvent(event);
    if (!m_view)
        return;
    // Only the part of the slide inside the view counts. If none is visible, the whole view serves
    // instead.
    const QRect slide = m_view->coreView()->areaRectangle().toRect() & m_view->rect();
    const QRect area = slide.isEmpty() ? m_view->rect() : slide;
    // With the area's top at 100, a height of 500 and a place of 0.2, the bar's centre lies at 200
    // in the view.
    m_centre = m_view->mapToGlobal({area.center().x(), area.top() + int(area.height() * m_placeInView)});
    move(*m_centre - rect().center());
}

void SlideToast::resizeEvent(QResizeEvent* event)
{
    KLiteDialog::resizeEvent(event);
    // A resize before the first placing has no centre to keep and leaves the position alone.
    if (m_centre)
        move(*m_centre - rect().center());
}

void SlideToast::paintEvent(QPaintEvent* event)
{
    KLiteDialog::paintEvent(event);
    if (m_look != Look::Work)
        return; // the class of the warning has a plain border of its own
    QPainter painter(this);
    painter.setRenderHints(QPainter::RenderHints(hint(nullptr, KDrawHelper::Prop_RenderHints, QPainter::Antialiasing)));
    const double line = KLiteStyle::dpiScaled(1);
    // A stroke lies half on either side of its path, so the path is drawn in by half a line;
    // otherwise the outer half would be cut off at the widget's edge.
    const QRectF middle = QRectF(rect()).adjusted(line / 2, line / 2, -line / 2, -line / 2);
    painter.strokePath(KDrawHelper::getBoundPathF(middle, borderRadius()),
                       QPen(KDrawHelper::getGradientFromTheme(themeClassName(), KDrawHelper::Prop_Border), line));
}
