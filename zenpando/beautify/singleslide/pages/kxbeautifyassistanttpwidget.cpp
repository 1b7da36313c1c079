#include "zenpando/beautify/singleslide/pages/kxbeautifyassistanttpwidget.h"

#include "host/shell/widgets/waitingwidgets.h"
#include "zenpando/beautify/singleslide/pages/kxbeautifyassistanttpjsapi.h"

ovolite::KxCommonJsApi* KxBeautifyAssistantTpWidget::createJsApi()
{
    return new KxBeautifyAssistantTpJsapi(webViewContainer(), this);
}

QWidget* KxBeautifyAssistantTpWidget::createWaitingWidget()
{
    return KPluginLoadWidget::createPluginLoadWidget(this, QStringLiteral("beautify_assistant_tp"));
}
