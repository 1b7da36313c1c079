#include "zenpando/copilot/summarize/toast/kxpandocopilottoastbase.h"

#include "host/shell/kmainwindow.h"
#include "host/shell/krbtabwidget.h"
#include "host/shell/kxtaskpanecontainer.h"
#include "host/shell/quickhelp.h"
#include "host/shell/widgets/klitebutton.h"
#include "zenpando/copilot/summarize/toast/kxpandocopilottoastwidget.h"
#include "zenpando/copilot/summarize/toast/kxpandocopilottoastwidgetv2.h"
#include "zenpando/web/utils/browser.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/kpomrautils.h"

using Toast = KxPandoCopilotToastBase;

Toast::KxPandoCopilotToastBase(QWidget* parent, const QString& spyName)
    : KLiteDialog(parent)
{
    setAttribute(Qt::WA_DeleteOnClose);
    setDefaultCloseBtnVisible(false);
    setWindowModality(Qt::WindowModal);
    setProperty("qtspyName", spyName);
}

Toast::~KxPandoCopilotToastBase()
{
    setMainWindowUiEnabled(true);
}

void Toast::onPrivacyClicked()
{
    openUrlInBrowser(KPomraUtils::getDomainUrl("privacy") + "/policies/privacy/QUARX-AI");
    emit sigPrivacy();
}

void Toast::showEvent(QShowEvent* event)
{
    KLiteDialog::showEvent(event);
    setMainWindowUiEnabled(false);
}

void Toast::setMainWindowUiEnabled(bool enabled)
{
    if (enabled != m_holdsWindow) // it is so already
        return;
    KMainWindow* window = mainWindowOf(this);
    if (!window)
        return;
    m_holdsWindow = !enabled;
    window->statusBar()->setEnabled(enabled);
    const auto parts = window->headerBar()->findChildren<QWidget*>(QString(), Qt::FindDirectChildrenOnly);
    for (QWidget* part : parts)
        part->setEnabled(enabled);
    window->taskpaneContainer()->setEnabled(enabled);
    const auto bars = window->findChildren<KxQuickHelpBarContainer*>();
    for (KxQuickHelpBarContainer* bar : bars)
        bar->setEnabled(enabled);
}

KxPandoCopilotToastBase* createCopilotToast(bool cardStyle, QWidget* parent, const QString& spyName)
{
    if (cardStyle)
        return new KxPandoCopilotToastWidgetV2(parent, spyName);
    return new KxPandoCopilotToastWidget(parent, spyName);
}

void setChildSpyName(QWidget* widget, const QString& name)
{
    const QString above = widget->parentWidget() ? widget->parentWidget()->property("qtspyName").toString() : QString();
    widget->setProperty("qtspyName", above.isEmpty() ? name : above + '_' + name);
}

KLiteButton* makeSpyButton(QWidget* parent, const QString& name)
{
    auto* button = new KLiteButton(parent);
    button->setCursor(Qt::PointingHandCursor);
    button->setFocusPolicy(Qt::NoFocus);
    button->setProperty("qtspyName", name);
    return button;
}
