#include "zenpando/web/kxpomracommonwebwidget.h"

#include "host/shell/kcommand.h"
#include "host/shell/kpopupwidget.h"
#include "zenpando/web/kxwebviewjsapibase.h"

KxPomraCommonWebWidget::KxPomraCommonWebWidget(KCommand* command, QWidget* parent, const QString& name)
    : KPomraCommonWebWidget(parent, name)
    , m_command(command)
{
    setObjectName(name);
}

KCommand* KxPomraCommonWebWidget::command() const
{
    return qobject_cast<KCommand*>(m_command);
}

void KxPomraCommonWebWidget::initWebView()
{
    KPomraCommonWebWidget::initWebView();
    if (auto* api = qobject_cast<KxWebViewJsApiBase*>(jsApi()))
        api->setCommand(m_command);
}

void KxPomraCommonWebWidget::setContentSize(const QSize& size)
{
    setFixedSize(size);
    if (!parentWidget())
        return;
    parentWidget()->adjustSize();
    parentWidget()->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    if (auto* popup = qobject_cast<KPopupWidget*>(window()))
        emit popup->updateContentWidgetSize();
}
