#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"

#include "host/shell/kmainwindow.h"
#include "zenpando/document/designs/theme_info.h"
#include "zenpando/web/kpomracommonindependwidget.h"
#include "zenpando/web/utils/host_access.h"

#include <QGuiApplication>
#include <QJsonObject>

void KxBeautifyDocumentJsApi::getPresThemeInfo(KxWebViewJSContext& context)
{
    const BEAUTIFYDOCUMENT::ThemeInfo theme = BEAUTIFYDOCUMENT::getPresentationThemeInfo();
    context.setResult(formatResult(QVariantMap{{"colorSchemes", theme.colors},
                                               {"fontInfos", theme.fonts},
                                               {"isCustomFont", theme.isCustomFont},
                                               {"themeFontName", theme.fontSchemeName}}));
}

void KxBeautifyDocumentJsApi::modifyOrdeleteCustomScheme(KxWebViewJSContext& context)
{
    const QVariantMap arguments = context.arguments();
    if (arguments.isEmpty())
        return;
    const bool isDone = arguments.value("isFontScheme").toBool() ? _modifyOrdeleteCustomFontScheme(arguments)
                                                                 : _modifyOrdeleteCustomColorScheme(arguments);
    context.setResult(QJsonObject{{"is_ok", isDone}});
}

QWidget* KxBeautifyDocumentJsApi::prepareForDialog()
{
    QGuiApplication::restoreOverrideCursor();
    const QWidget* page = GetHostWidget();
    if (auto* popup = qobject_cast<KPomraCommonIndependWidget*>(page ? page->parentWidget() : nullptr))
        popup->setAutoClose(false);
    return mainWindowOf(page);
}

std::function<void(const QString&)> KxBeautifyDocumentJsApi::eventSender(const QString& event)
{
    return [self = QPointer(this), event](const QString& text) {
        if (self)
            self->callbackToJS(event, text);
    };
}
