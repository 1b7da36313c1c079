#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"

#include "host/addons/runatload.h"
#include "host/document/application.h"
#include "host/runtime/kdcinfoc.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "zenpando/beautify/pageapi/kxbeautifydocumentrestartcommandjsapi.h"
#include "zenpando/beautify/pageapi/page_properties.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/web/kwebresourcelocator.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/webgallery.h"

namespace
{

template<class Api>
ovolite::KxCommonWebDialog* furtherPage(QObject* command, QWidget* parent, int width, int height, bool modal,
                                        bool closeButton)
{
    const auto makeApi = [command = QPointer(command)](KxWebViewContainer* container) -> KxWebViewJsApiBase* {
        auto* api = new Api(container);
        api->setCommand(command);
        return api;
    };
    return createNewUrlDialog(parent, width, height, modal, closeButton, makeApi);
}

const struct DefaultPageApi {
    DefaultPageApi()
    {
        runAtLoad(
            [] {
                setDefaultPageApiMaker([](KxWebViewContainer* container) -> KxWebViewJsApiBase* {
                    return new KxBeautifyDocumentJsApi(container);
                });
            },
            [] { setDefaultPageApiMaker({}); });
    }
} defaultPageApi;

} // namespace

KxBeautifyDocumentJsApi::KxBeautifyDocumentJsApi(KxWebViewContainer* container, QWidget* pageWidget)
    : KxWebViewJsApiBase(container, pageWidget)
{
}

KxBeautifyDocumentJsApi::~KxBeautifyDocumentJsApi() = default;

ovolite::KxCommonWebDialog* KxBeautifyDocumentJsApi::createNewUrlWidget(QWidget* parent, int width, int height,
                                                                        bool modal, bool closeButton)
{
    return furtherPage<KxBeautifyDocumentJsApi>(command(), parent, width, height, modal, closeButton);
}

ovolite::KxCommonWebDialog* KxBeautifyDocumentJsApi::createNewUrlCefWidget(QWidget* parent, int width, int height,
                                                                           bool modal, bool closeButton)
{
    return furtherPage<KxBeautifyDocumentRestartCommandJsApi>(command(), parent, width, height, modal, closeButton);
}

ovolite::KxCommonWebDialog* KxBeautifyDocumentJsApi::createPomraNewUrlCefWidget(QWidget* parent, int width, int height,
                                                                                bool modal, bool closeButton)
{
    return KxBeautifyDocumentJsApi::createNewUrlCefWidget(parent, width, height, modal, closeButton);
}

void KxBeautifyDocumentJsApi::getBeautifyJsApiVersion(KxWebViewJSContext& context)
{
    context.setResult("1.1");
}

void KxBeautifyDocumentJsApi::getChartDocsVisible(KxWebViewJSContext& context)
{
    context.setResult(1);
}

void KxBeautifyDocumentJsApi::getDpiScaledRatio(KxWebViewJSContext& context)
{
    context.setResult(QString::number(KQUARXStyle::dpi()));
}

void KxBeautifyDocumentJsApi::getDeviceId(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"device_id", ovolite::deviceID()}});
}

void KxBeautifyDocumentJsApi::getPluginVersion(KxWebViewJSContext& context)
{
    const QString version = ::getPluginVersion();
    setResult(context, QVariantMap{{"pluginVersion", version.isEmpty() ? KDcInfoCDetail::getVersion() : version}});
}

void KxBeautifyDocumentJsApi::getBeautifyDirPath(KxWebViewJSContext& context)
{
    context.setResult(KWebResourceLocator::resourceDir());
}

void KxBeautifyDocumentJsApi::getCurSkinName(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"skin", BEAUTIFYDOCUMENT::currentSkinName()}});
}

void KxBeautifyDocumentJsApi::getCommandSupport(KxWebViewJSContext& context)
{
    setResult(context, QVariant(QStringList{"ChangeTheme", "ChangeColor", "Preview", "ChangeColorV2", "ChangeFont",
                                            "Upload", "videoCoverMoreHide"}));
}

void KxBeautifyDocumentJsApi::getCommandEntrance(KxWebViewJSContext& context)
{
    if (const QVariant entrance = property("commandEntrance"); !entrance.isNull())
        setResult(context, entrance);
}

QString KxBeautifyDocumentJsApi::_getCommandEntrance() const
{
    return command() ? command()->property("entrance").toString() : QString();
}

void KxBeautifyDocumentJsApi::finishCommand(KxWebViewJSContext&)
{
    doFinish();
}

void KxBeautifyDocumentJsApi::doFinish()
{
    auto* gallery = qobject_cast<KxBeautifyDocumentWebGalleryRestartCommand*>(command());
    if (!gallery)
        return;
    emit KxCommonJsApi::closeWindow();
    gallery->clearWidget();
}

void KxBeautifyDocumentJsApi::onBeginApplyTemplate()
{
    KxWebViewJsApiBase::onBeginApplyTemplate();
    doFinish();
}

void KxBeautifyDocumentJsApi::onDownloadTemplateFailed()
{
    KxWebViewJsApiBase::onDownloadTemplateFailed();
    doFinish();
}

void KxBeautifyDocumentJsApi::onDownloadFailedWithMessage(const QString& result, const QString& message, int downState,
                                                          int waitTime)
{
    KxWebViewJsApiBase::onDownloadFailedWithMessage(result, message, downState, waitTime);
    if (isShowDownloadWindow()) // else the page has been told, and goes on
        doFinish();
}

void KxBeautifyDocumentJsApi::restartCommand(KxWebViewJSContext&)
{
    if (auto* gallery = qobject_cast<KxBeautifyDocumentWebGalleryRestartCommand*>(command()))
        gallery->restart();
}

void KxBeautifyDocumentJsApi::switchDrawer(KxWebViewJSContext& context)
{
    if (const QString action = context.getValue("action").toString(); !action.isEmpty())
        emit switchDrawer(action);
}

void KxBeautifyDocumentJsApi::setCommonProperty(KxWebViewJSContext& context)
{
    if (context.arguments().isEmpty())
        return;
    QVariantMap& properties = activePageProperties();
    const QString key = context.getValue("key").toString();
    if (const QVariant value = context.getValue("value"); value.isValid())
        properties.insert(key, value);
    else
        properties.remove(key);
}

void KxBeautifyDocumentJsApi::getCommonProperty(KxWebViewJSContext& context)
{
    if (!context.arguments().isEmpty())
        setResult(context, activePageProperties().value(context.getValue("key").toString()));
}

void KxBeautifyDocumentJsApi::beginOpPreview(KxWebViewJSContext&) {}

void KxBeautifyDocumentJsApi::endOpPreview(KxWebViewJSContext&)
{
    ZenPandoManager::instance()->endOpPreview(false, false);
}

bool KxBeautifyDocumentJsApi::blockCallbackToJS() const
{
    ZenPandoManager* module = ZenPandoManager::instance();
    return module && module->isOpPreviewing();
}

void KxBeautifyDocumentJsApi::showHoverPreview(KxWebViewJSContext&) {}

void KxBeautifyDocumentJsApi::deleteDiagram(const QString&) {}
