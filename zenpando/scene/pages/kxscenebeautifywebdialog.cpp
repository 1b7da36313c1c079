/*
 * Works out the address of a scene page and opens it in a window of its own. show tests the
 * address, settles the size and creates the dialog, whose base class gets a factory that makes the
 * page API from the model's key. That API is given the command and the transfer data. After a
 * successful load the page is told to update its data.
 */
#include "zenpando/scene/pages/kxscenebeautifywebdialog.h"

#include "host/runtime/addresses.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "host/shell/widgets/waitingwidgets.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/core/jsapifactory.h"
#include "zenpando/document/units/scenemodel.h"
#include "zenpando/scene/pages/kxscenejsapi.h"
#include "zenpando/web/kwebresourcelocator.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/service_urls.h"

#include <QWebEngineView>

namespace
{

KxWebViewJsApiBase* makePageApi(KxWebViewContainer* container, const QString& modelType, const QVariantMap& data,
                                QObject* command)
{
    KxWebViewJsApiBase* api = createJsApiByKey(modelType, container);
    if (!api)
        return nullptr;
    if (command)
        api->setCommand(command);
    // An API of another class keeps the command but gets no transfer data.
    if (auto* scene = qobject_cast<KxSceneJsApi*>(api))
        scene->setTransferData(data);
    return api;
}

} // namespace

QString scenePageUrl(const QString& modelType)
{
    const SceneModel* model = SceneModel::find(modelType);
    // A model that is unknown or has an empty page goes by its key: "abc" ends in
    // "index.html#/abc".
    return getDomainUrlWithPath("pomraclientweb", model && *model->page
                                                      ? QString(model->page)
                                                      : "/beautifypando/scene/index.html#/" + modelType);
}

KxSceneBeautifyWebDialog* KxSceneBeautifyWebDialog::show(const QString& modelType, const QString& url, int width,
                                                         int height, const QVariantMap& data, QObject* command)
{
    if (!isModulePage(url) && !secureUrl(url))
        return nullptr;
    const QRect screen = mainWindowScreenGeometry();
    QSize size = screen.size();
    // Both measures must be above 0, else the window fills the screen. Scaling comes before the
    // limit: if 960 by 640 scales to 1920 by 1280, a screen of 1920 by 1080 cuts it to 1920 by
    // 1080.
    if (width > 0 && height > 0)
        size = KQUARXStyle::dpiScaledSize(QSizeF(width, height)).toSize().boundedTo(size);

    auto* dialog = new KxSceneBeautifyWebDialog(modelType, size, data, command);
    dialog->init(url, {}, QStringLiteral("kxscene_beautify_web_dialog"));
    // The screen's own corner is added because a second screen doesn't start at 0, 0. A window of
    // 960 by 640 on 1920 by 1080 is offset by 480 and 220.
    dialog->move(screen.topLeft() + QPoint(screen.width() - size.width(), screen.height() - size.height()) / 2);
    dialog->showWindow();
    return dialog;
}

KxSceneBeautifyWebDialog::KxSceneBeautifyWebDialog(const QString& modelType, const QSize& size, const QVariantMap& data,
                                                   QObject* command)
    : KxCommonWebDialog(
          [modelType, data, command = QPointer(command)](KxWebViewContainer* container, QWidget*) {
              // The command is held by a QPointer. If it is deleted before this runs, makePageApi
              // gets null and sets none.
              return makePageApi(container, modelType, data, command);
          },
          kxApp->currentMainWindow(), 0, 0, true, false)
{
    setAttribute(Qt::WA_DeleteOnClose);
    setErrorPage(makeErrorUrlBuilder(1, true));
    setWaitingWidget(new KSkeletonWaitingWidget(this));
    resize(size);
    connect(webWidget(), &ovolite::KxCommonWebWidget::loadFinished, this, [this](bool ok) {
        // The && in the script makes it do nothing in a page that doesn't define the function.
        if (ok)
            webWidget()->webViewContainer()->getWebView()->page()->runJavaScript(
                QStringLiteral("window.onShowWindowUpdateData && window.onShowWindowUpdateData()"));
    });
}
