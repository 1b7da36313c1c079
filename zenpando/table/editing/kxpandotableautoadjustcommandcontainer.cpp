/*
 * Runs the round button beside a table that applies a fit, takes it back and applies it again. A
 * click hands the current state to KTableBeautify and moves the button on by the result, while a
 * busy flag holds off closing and deferred events. The line frame and the tips bubble are children
 * of the view, placed from the stored target and the button's own geometry, so the button has to
 * be placed before the bubble. All three delete themselves on closing, which is why they are held
 * or checked through QPointer.
 */
#include "zenpando/table/editing/kxpandotableautoadjustcommandcontainer.h"

#include "zenpando/core/zenpandomanager.h"
#include "zenpando/table/editing/ktablebeautify.h"
#include "zenpando/table/editing/kxpandotableautoadjustlineframe.h"
#include "zenpando/table/editing/kxpandotableautoadjustpopupwidget.h"
#include "zenpando/web/utils/telemetry.h"

#include "host/base/events.h"
#include "host/document/shape.h"
#include "host/shell/ikview.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "host/shell/quickhelp.h"
#include "host/shell/widgets/skinned.h"

#include <QPainter>
#include <QToolButton>

#include <cmath>

namespace
{

// Twips in a point. Shape frames are in points, so a left edge at 72 becomes 1440 before it goes
// to inView().
constexpr double twips = 20;

QRect inView(const KxView& view, const QRectF& page)
{
    return view.pageToView().mapRect(page).toRect();
}

// The bar of shapes stands beside the table, too.
int heightOfBar(const KxView& view)
{
    // The first bar for shapes gives its height, whether visible or not. Without one a scaled 144
    // is assumed.
    for (const KxQuickHelpBarContainer* bar : view.findChildren<KxQuickHelpBarContainer*>())
        if (bar->getType() == KxQuickHelpBarContainer::ForShapes)
            return bar->height();
    return scaled(144);
}

void report(const char* event, std::initializer_list<std::pair<QString, QString>> values)
{
    EventArgs args = makeEventArgs(values);
    postTelemetryEvent(QLatin1String(event), args);
}

} // namespace

KxPandoTableAutoAdjustCommandContainer::KxPandoTableAutoAdjustCommandContainer(KxView& view)
    : QWidget(&view)
    , m_view(view)
    , m_button(new QToolButton(this))
{
    setAttribute(Qt::WA_DeleteOnClose);
    setFixedSize(scaled(28), scaled(28));
    setCursor(Qt::ArrowCursor);
    m_button->setObjectName(QStringLiteral("tableAutoAdjust"));
    m_button->setProperty("qtspyName", QStringLiteral("TableAutoAdjust"));
    m_button->setGeometry(rect());
    m_button->setAutoRaise(true);
    // The tool button covers the whole widget, so it must be transparent for the circle from
    // paintEvent() to show.
    m_button->setStyleSheet(QStringLiteral("QToolButton{background:transparent;border:none;}"));
    m_button->setIconSize({scaled(18), scaled(18)});
    connect(m_button, &QToolButton::clicked, this, &KxPandoTableAutoAdjustCommandContainer::onTableAdjustBtnClicked);
    // Signs up for the deferred events that event() answers by following the table or closing.
    kxApp->deferredEvents()->add(this);
    setButtonState(Offered);
}

// Frame and bubble belong to the view, not to this widget, so they would outlive the button if
// they were not closed here.
KxPandoTableAutoAdjustCommandContainer::~KxPandoTableAutoAdjustCommandContainer()
{
    closeLineFrame();
    closeTipsBubble();
}

void KxPandoTableAutoAdjustCommandContainer::setButtonState(State state)
{
    m_state = state;
    // Offered and TakenBack look alike, since in both the next click applies the fit. Only Applied
    // shows the way back.
    const bool takesBack = state == Applied;
    m_button->setIcon(
        KDrawHelper::loadIcon(QLatin1String(takesBack ? "table_autoadjust_rollback" : "table_autoadjust_apply") +
                              QLatin1String(KDrawHelper::isDarkSkin() ? "_dark" : "")));
    const QString title = takesBack ? tr("Undo") : tr("Table size adjustment options");
    const QString text = takesBack ? tr("Undo the current collation results.")
                                   : tr("Click to organize the table,Intelligently organize format and font size.");
    // The tooltip is rich text, so the translated parts are escaped before they go between the
    // tags.
    m_button->setToolTip(QStringLiteral("<b>%1</b><br>%2").arg(title.toHtmlEscaped(), text.toHtmlEscaped()));
    m_button->setAccessibleName(title);
    update();
}

// --- places ---

void KxPandoTableAutoAdjustCommandContainer::placeBeside(const Shape& table)
{
    const QRect place = inView(m_view, {table.frame().topLeft() * twips, table.frame().size() * twips});
    // Unscaled, a table with its right edge at 400 and its top at 100, beside a bar 144 high, puts
    // the button at 417, 248. The inner max() below keeps the upper bound from falling under 0 in
    // a small view, which std::clamp does not allow.
    const QPoint wanted(place.right() + scaled(17), place.top() + scaled(4) + heightOfBar(m_view));
    // Beside a table that is as wide as the view there is no room: then it lies on the table's edge.
    move(std::clamp(wanted.x(), 0, std::max(0, m_view.width() - width())),
         std::clamp(wanted.y(), 0, std::max(0, m_view.height() - height())));
    raise();
}

void KxPandoTableAutoAdjustCommandContainer::showAt(const Shape& table, const QRectF& before, const QRectF& target)
{
    m_target = target;
    // True if the left or top edge has moved. A table widened from 100 to 80 on the left gets its
    // bubble ending near the button instead of beginning there.
    m_bubbleEndsHere = before.left() != target.left() || before.top() != target.top();
    show();
    placeBeside(table);
}

void KxPandoTableAutoAdjustCommandContainer::showLineFrame(const QRectF& frame, FrameMode mode)
{
    // A closed frame may still exist until it is deleted, so a hidden one is replaced, not shown
    // again.
    if (!isShown(m_frame))
        m_frame = new KxPandoTableAutoAdjustLineFrame(&m_view, mode);
    m_frame->setFrameMode(mode);
    m_frame->showAround(inView(m_view, frame));
    // showAround() raises the frame, so the button has to come back on top.
    raise();
}

void KxPandoTableAutoAdjustCommandContainer::closeLineFrame()
{
    if (m_frame)
        m_frame->close();
}

void KxPandoTableAutoAdjustCommandContainer::placeBubble()
{
    // With the button from 417 to 444 and a bubble 300 wide, unscaled, x is 444 + 17 - 300 = 161
    // if the bubble ends here, else 417 - 17 = 400.
    const int x =
        m_bubbleEndsHere ? geometry().right() + scaled(17) - m_bubble->width() : geometry().left() - scaled(17);
    m_bubble->move(std::clamp(x, 0, std::max(0, m_view.width() - m_bubble->width())),
                   std::max(0, y() - scaled(2) - m_bubble->height()));
    // Must follow the move, because the arrow is reckoned from the bubble's position.
    m_bubble->pointAt(geometry().center().x());
}

void KxPandoTableAutoAdjustCommandContainer::showTipsBubble()
{
    closeTipsBubble();
    m_bubble = new kxPandoTableAutoAdjustPopupWidget(&m_view);
    placeBubble();
    m_bubble->show();
    m_bubble->raise();
    // Remembered after the bubble has closed, so that the next click can be reported as following
    // it.
    m_tipsShown = true;
}

void KxPandoTableAutoAdjustCommandContainer::closeTipsBubble()
{
    if (m_bubble)
        m_bubble->close();
}

void KxPandoTableAutoAdjustCommandContainer::refresh(const Shape& table)
{
    // The button goes first, since placeBubble() reads its geometry. The last raise() puts it
    // above frame and bubble again.
    placeBeside(table);
    if (isShown(m_frame))
        m_frame->showAround(inView(m_view, m_target));
    if (isShown(m_bubble)) {
        placeBubble();
        m_bubble->raise();
    }
    raise();
}

void KxPandoTableAutoAdjustCommandContainer::closeUnlessBusy()
{
    if (!m_busy)
        close();
}

// --- events ---

bool KxPandoTableAutoAdjustCommandContainer::event(QEvent* event)
{
    if (event->type() != DeferredEventType)
        return QWidget::event(event);
    // A running fit lets events pass. They are swallowed here so that the button neither moves nor
    // closes under its own click.
    if (m_busy)
        return true;
    if (m_view.coreView()->targetState() == IKView::Free)
        ZenPandoManager::instance()->getTableBeautify()->refreshAutoAdjustContainer();
    else
        close();
    return true;
}

void KxPandoTableAutoAdjustCommandContainer::enterEvent(QEvent* event)
{
    // A frame that is already visible keeps its mode. leaveEvent() closes only a Hovered one, so a
    // frame shown for another reason survives the mouse passing over.
    if (!isShown(m_frame) && m_state != Applied)
        showLineFrame(m_target, Hovered);
    closeTipsBubble();
    report("zq_beautitable_plan3_hover_show", {{"hover_name", m_state == Applied ? "revoke_hover" : "entrance_hover"}});
    QWidget::enterEvent(event);
}

void KxPandoTableAutoAdjustCommandContainer::leaveEvent(QEvent* event)
{
    if (m_frame && m_frame->frameMode() == Hovered)
        closeLineFrame();
    QWidget::leaveEvent(event);
}

void KxPandoTableAutoAdjustCommandContainer::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setBrush(KDrawHelper::isDarkSkin() ? QColor(45, 45, 45) : QColor(Qt::white));
    painter.setPen(QColor(204, 204, 204));
    // The half pixel on each side keeps the one pixel outline inside the widget.
    painter.drawEllipse(QRectF(rect()).adjusted(0.5, 0.5, -0.5, -0.5));
}

void KxPandoTableAutoAdjustCommandContainer::onTableAdjustBtnClicked()
{
    if (m_busy)
        return;
    KTableBeautify* tables = ZenPandoManager::instance()->getTableBeautify();
    // Events that run during the action can delete this widget. After the call no member may be
    // touched until self has been tested.
    const QPointer<KxPandoTableAutoAdjustCommandContainer> self(this);
    const State state = m_state;
    m_busy = true;
    closeTipsBubble();
    const bool isDone = tables->onAutoAdjustAction(state);
    if (!self)
        return; // the document was closed meanwhile

    const QString kind = m_mantle ? QStringLiteral("mantle_apply") : QStringLiteral("nomantle_apply");
    if (state == Offered)
        report("zq_beautitable_plan3_apply", {{"apply_type", kind}, {"apply_beautiid", tables->currentTableId()}});
    else if (state == Applied)
        report("zq_beautitable_plan3_revoke", {{"revoke_type", kind}});
    // Reading the flag also clears it, so one bubble is reported for one click at most.
    if (std::exchange(m_tipsShown, false))
        postEventWithPluginVersion(QStringLiteral("zq_beautitable_plan3_bubble_apply"));
    m_busy = false;
    closeLineFrame();
    // A first offer that failed stays and can be clicked again. After Applied or TakenBack a
    // failure closes the button.
    if (!isDone && state != Offered) {
        close(); // something else was done since: there is nothing of ours to take back
        return;
    }
    // The states go Offered, Applied, TakenBack, Applied and so on; Offered does not return by
    // clicking.
    if (isDone)
        setButtonState(state == Applied ? TakenBack : Applied);
    report("zq_beautitable_plan3_button_show",
           {{"button_name", m_state == Applied ? "revoke_button" : "entrance_button"},
            {"type_name", m_mantle ? "mantle_entrance" : "nomantle_entrance"}});
}
