/*
 * Runs the floating button of a main window and the popup that opens from it, while the
 * OutlinePicker knows the levels and the place. The button is made when it is first shown. A
 * trigger asks the picker for the levels, and popupLevels() later opens the list under the button.
 * An event filter on the window has the picker place a shown button anew whenever the window moves
 * or changes size.
 */
#include "zenpando/textbox/outline/kxpandoselectoutlinecommand.h"

#include "host/runtime/language.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kpopupwidget.h"
#include "host/shell/kxapplication.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/textbox/outline/kxpandoselectoutlinebutton.h"
#include "zenpando/textbox/outline/kxpandoselectoutlinepopupwidget.h"
#include "zenpando/textbox/outline/outlinepicker.h"
#include "zenpando/textbox/styles/style_reports.h"

KxPandoSelectOutlineCommand::KxPandoSelectOutlineCommand(KMainWindow* window, QObject* parent)
    : KCommand(window, parent)
{
    const QString name = ovrt::kCachedTr("zenpando_translate", "select outline", "ZenBeautify_SelectOutline");
    setCommandName(QStringLiteral("SelectOutline"));
    setText(name);
    setTip(name);
    setIcon(kxApp->loadIcon(QStringLiteral("selectoutline")));
    if (window)
        window->installEventFilter(this);
}

KxPandoSelectOutlineCommand::~KxPandoSelectOutlineCommand()
{
    // The button is also a child of the window; if that has deleted it already, the QPointer is
    // null and this does nothing.
    delete m_button;
}

void KxPandoSelectOutlineCommand::showButtonAt(const QPoint& point, bool sideways)
{
    if (!m_button)
        createPocketWidget(mainWindow());
    const QSize size = m_button->size();
    // With a button of 43 by 34 and the point (500, 300), the corner is (457, 283) sideways and
    // (479, 266) otherwise.
    const QPoint corner =
        sideways ? point - QPoint(size.width(), size.height() / 2) : point - QPoint(size.width() / 2, size.height());
    // A button that is already in place is left alone, and the picker's applied mark isn't used
    // up.
    if (m_button->isVisible() && m_button->pos() == corner)
        return;
    // Has to be read before show(), as only a button that was hidden is reported as shown.
    const bool wasVisible = m_button->isVisible();
    m_button->move(corner);
    m_button->show();
    OutlinePicker* picker = OutlinePicker::instance();
    // After a level was applied the button comes back by itself: the mark is used up here and
    // nothing is reported.
    if (picker && picker->isOutlineApplied())
        picker->setOutlineApplied(false);
    else if (!wasVisible)
        reportOutlineHierarchy(HierarchyReport::Shown);
}

void KxPandoSelectOutlineCommand::hideButton()
{
    if (m_button)
        m_button->hide();
}

bool KxPandoSelectOutlineCommand::eventFilter(QObject* watched, QEvent* event)
{
    const bool moved = event->type() == QEvent::Move || event->type() == QEvent::Resize;
    // The filter sees each event of the window, so the picker is looked up only for a move or
    // resize.
    OutlinePicker* picker = moved && watched == mainWindow() ? OutlinePicker::instance() : nullptr;
    if (picker && picker->isOutlineButtonShown())
        picker->placeOutlineButton();
    return KCommand::eventFilter(watched, event);
}

void KxPandoSelectOutlineCommand::trigger()
{
    if (OutlinePicker* picker = OutlinePicker::instance())
        picker->requestLevels();
    KCommand::trigger();
}

KCommand* KxPandoSelectOutlineCommand::clone(KMainWindow* window, QObject* parent)
{
    auto* copy = new KxPandoSelectOutlineCommand(window, parent);
    copy->copyProperties(*this);
    return copy;
}

QWidget* KxPandoSelectOutlineCommand::createPocketWidget(QWidget* parent)
{
    // A command has one button at a time, so a pointer from an earlier call is dead after this.
    delete m_button;
    m_button = new KxPandoSelectOutlineButton(parent);
    m_button->setDefaultCommand(this);
    return m_button;
}

QWidget* KxPandoSelectOutlineCommand::createExtendedWidget(QWidget* parent)
{
    auto* levels = new KxPandoSelectOutlinePopupWidget(parent);
    // 0 stands for no level here: a click in the list reports its level counted from 1.
    reportOutlineHierarchy(HierarchyReport::LevelChosen, 0);
    return levels;
}

void KxPandoSelectOutlineCommand::popupLevels()
{
    // The button may have been hidden or deleted since the trigger, and a slide show may have
    // begun.
    if (!m_button || !m_button->isVisible() || BEAUTIFYDOCUMENT::isSlideShowRunning())
        return;
    auto* popup = new KPopupWidgetEx(m_button);
    popup->setProperty("qtspyName", commandName() + QLatin1String("_PopupWidget"));
    QWidget* levels = createExtendedWidget(popup);
    levels->setProperty("qtspyName", commandName() + QLatin1String("InPopup"));
    popup->setContentWidget(levels);
    connect(popup, &KPopupWidget::aboutToHide, levels, &QObject::deleteLater); // the next one has other levels
    popup->exec(KPopupWidget::getWidgetGlobalBottomLeftPos(*m_button));
}
