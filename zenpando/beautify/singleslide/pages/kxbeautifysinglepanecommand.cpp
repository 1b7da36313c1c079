#include "zenpando/beautify/singleslide/pages/kxbeautifysinglepanecommand.h"

#include "host/shell/commandbutton.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/beautify/singleslide/pages/kxbeautifysinglepanevy.h"
#include "zenpando/beautify/singleslide/pages/kxbeautifysingletpwidget.h"
#include "zenpando/beautify/singleslide/pages/single_slide_pages.h"
#include "zenpando/web/utils/browser.h"

#include <QHBoxLayout>

namespace
{

const KCommandFactoryItem<KxBeautifySingleTpCommand, KxMainWindow> item("KxBeautifySingleTpCommand");
const KCommandFactoryItem<KxBeautifySinglePaneCommand, KxMainWindow> paneItem("KxBeautifySinglePaneCommand");

} // namespace

QWidget* KxBeautifySingleTpCommand::createExtendedWidget(QWidget* parent)
{
    m_widget = new KxBeautifySingleTpWidget(this, parent, QStringLiteral("tp single slide"));
    widenPaneAround(parent);
    m_widget->init(pageServerUrl("/pomra-single-beautify/v4/?beautifyslide=4.0#/floatwin/pocket"),
                   QStringLiteral("Single Slide"));
    return m_widget;
}

void KxBeautifySingleTpCommand::onOpenTpbyAction(const QVariantMap& parameters)
{
    if (m_widget)
        m_widget->takeOpening(parameters);
}

KxBeautifySinglePaneCommand::KxBeautifySinglePaneCommand(KMainWindow* window, QObject* parent)
    : KxTaskPaneCommand(window, parent)
{
    setExtendCommand(new KxBeautifySinglePaneTopWidgetCommand(window, this));
}

QWidget* KxBeautifySinglePaneCommand::createExtendedWidget(QWidget* parent)
{
    if (!m_pane)
        m_pane = new KxBeautifySinglePaneVy(parent);
    return m_pane;
}

QWidget* KxBeautifySinglePaneTopWidgetCommand::createPocketWidget(QWidget* parent)
{
    auto* head = new QWidget(parent);
    auto* row = new QHBoxLayout(head);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(scaled(4));
    row->addStretch();
    auto* feedback = new KToolButton(head);
    feedback->setToolTip(tr("feedback question"));
    const auto takeIcon = [feedback] {
        feedback->setIcon(KDrawHelper::loadIcon(QStringLiteral("tpresource_feedback")));
    };
    connect(kxApp->skin(), &KSkin::skinChanged, feedback, takeIcon);
    takeIcon();
    connect(feedback, &QAbstractButton::clicked, this, [] { openFeedbackPage(QStringLiteral("beautify single")); });
    row->addWidget(feedback);
    return head;
}
