#include "zenpando/web/kxwebviewjsapibase.h"

#include "host/runtime/addresses.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/widgets/kskin.h"
#include "host/web/kxcommonwebwidget.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/core/services/ipagedataservice.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/web/kwebresourcelocator.h"
#include "zenpando/web/utils/feature_switches.h"

#include <QJsonDocument>
#include <QJsonObject>

KxWebViewJsApiBase::KxWebViewJsApiBase(KxWebViewContainer* container, QWidget* pageWidget)
    : KPomraCommonJsApi(container, pageWidget)
{
    KxCommonJsApiHelper::addApi(this);
    if (KSkin* skin = kxApp ? kxApp->skin() : nullptr)
        connect(skin, &KSkin::skinChanged, this,
                [this, skin] { callbackToJS(QStringLiteral("skinChanged"), skin->name()); });
}

KxWebViewJsApiBase::~KxWebViewJsApiBase() = default;

QWidget* KxWebViewJsApiBase::hostWindow() const
{
    return webViewContainer() ? webViewContainer()->window() : nullptr;
}

bool KxWebViewJsApiBase::isPageVisible() const
{
    const QWidget* window = hostWindow();
    return window && window->isVisible();
}

void KxWebViewJsApiBase::callbackStatusToJS(const QString& function, const QVariantMap& data, const QVariant& status)
{
    callbackToJS(function,
                 formatResult(QVariantMap{{QStringLiteral("status"), status}, {QStringLiteral("data"), data}}));
}

void KxWebViewJsApiBase::connectDataService(QObject* service)
{
    if (!service)
        return;
    // By signature, so that a slot which a derived class declares again receives the call.
    const auto join = [](QObject* from, const char* signal, QObject* to, const char* slot) {
        if (from->metaObject()->indexOfSignal(QMetaObject::normalizedSignature(signal + 1)) >= 0 &&
            to->metaObject()->indexOfSlot(QMetaObject::normalizedSignature(slot + 1)) >= 0)
            connect(from, signal, to, slot, Qt::UniqueConnection);
    };
    join(this, SIGNAL(cancelDownloadTemplate()), service, SLOT(onCancelTemplateDownload()));
    join(this, SIGNAL(cancelHttpAccess()), service, SLOT(onCancelHttpAccess()));
    join(this, SIGNAL(retryDownloadTemplate()), service, SLOT(onRetryDownloadTemplate()));
    join(service, SIGNAL(beginDownloadTemplate()), this, SLOT(onBeginDownloadTemplate()));
    join(service, SIGNAL(updateTemplateDownloadProgress(qlonglong, qlonglong)), this,
         SLOT(onUpdateTemplateDownloadProgress(qlonglong, qlonglong)));
    join(service, SIGNAL(downloadTemplateFailed()), this, SLOT(onDownloadTemplateFailed()));
    join(service, SIGNAL(downloadTemplateSuccessed()), this, SLOT(onDownloadTemplateSuccessed()));
    join(service, SIGNAL(beginApplyTemplate()), this, SLOT(onBeginApplyTemplate()));
    join(service, SIGNAL(applyTemplteFinish(bool)), this, SLOT(onApplyTemplateFinished(bool)));
    join(service, SIGNAL(downloadErrorWithMessage(QString, QString, int, int)), this,
         SLOT(onDownloadFailedWithMessage(QString, QString, int, int)));
    if (const auto* data = dynamic_cast<IPageDataService*>(service); data && data->pageHandlesDownloadFailure())
        join(service, SIGNAL(downloadFailedWithMessage(QString, QString, int, int)), this,
             SLOT(onDownloadFailedWithMessage(QString, QString, int, int)));
}

ovolite::KxCommonWebDialog* KxWebViewJsApiBase::createNewUrlWidget(QWidget* parent, int width, int height, bool modal,
                                                                   bool closeButton)
{
    return createNewUrlDialog(parent, width, height, modal, closeButton);
}

ovolite::KxCommonWebDialog* KxWebViewJsApiBase::createNewUrlCefWidget(QWidget* parent, int width, int height,
                                                                      bool modal, bool closeButton)
{
    return createNewUrlWidget(parent, width, height, modal, closeButton);
}

ovolite::KxCommonWebDialog* KxWebViewJsApiBase::createPomraNewUrlCefWidget(QWidget* parent, int width, int height,
                                                                           bool modal, bool closeButton)
{
    return createNewUrlWidget(parent, width, height, modal, closeButton);
}

ovolite::KxCommonWebDialog* KxWebViewJsApiBase::openNewUrlDialog(const QVariantMap& arguments, bool secondForm)
{
    const auto value = [&](const char* key) { return arguments.value(QLatin1String(key)); };
    const QUrl url(value("url").toString());
    if (!isModulePage(url) && !secureUrl(url))
        return nullptr;

    // Without a size the window could not be seen, nor closed.
    const auto length = [&](const char* key, int usual) {
        const int wanted = value(key).toInt();
        return wanted > 0 ? wanted : usual;
    };
    const int width = length("width", 800);
    const int height = length("height", 600);
    const bool modal = value("bModal").toBool();
    const bool closeButton = value("closeBtn").toBool();
    QWidget* parent = kxApp->currentMainWindow();
    ovolite::KxCommonWebDialog* dialog = !secondForm ? createNewUrlWidget(parent, width, height, modal, closeButton)
                                         : value("pomraCefDlg").toBool()
                                             ? createPomraNewUrlCefWidget(parent, width, height, modal, closeButton)
                                             : createNewUrlCefWidget(parent, width, height, modal, closeButton);
    if (!dialog)
        return nullptr;
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    dialog->setObjectName(QStringLiteral("zenbeautify_web_view_js_api_base"));
    dialog->setErrorPage(makeErrorUrlBuilder(1, true));
    connect(dialog, &ovolite::KxCommonWebDialog::returnNewWidgetResult, this, &KxWebViewJsApiBase::onCallBackToJs);
    dialog->init(url.toString(), value("transferData").toMap(), value("qtspyName").toString());
    dialog->showWindow();
    dialog->setFocus();
    return dialog;
}

void KxWebViewJsApiBase::login(KxWebViewJSContext& context)
{
    KPomraAccount* account = getPomraAccount();
    if (!account) {
        setResult(context, QVariant(false));
        return;
    }
    const QPointer<KxWebViewJsApiBase> self(this);
    account->signIn(parseContextArgs(context), [self, account, context]() mutable {
        if (self)
            self->publishResult(context, account->isSignedIn());
    });
}

void KxWebViewJsApiBase::getAppInfo(KxWebViewJSContext& context)
{
    KPomraCommonJsApi::getAppInfo(context);
}

void KxWebViewJsApiBase::navigateOnNewWidget(KxWebViewJSContext& context)
{
    openNewUrlDialog(parseContextArgs(context), false);
}

void KxWebViewJsApiBase::navigateOnNewWidgetCef(KxWebViewJSContext& context)
{
    openNewUrlDialog(parseContextArgs(context), true);
}

void KxWebViewJsApiBase::httpGo(KxWebViewJSContext& context)
{
    KPomraCommonJsApi::httpGo(context);
}

void KxWebViewJsApiBase::sendInfoCollect(KxWebViewJSContext&) {}

void KxWebViewJsApiBase::querySwitch(KxWebViewJSContext& context)
{
    const bool on = ::querySwitch(context.getValue(QStringLiteral("name")).toString(),
                                  context.getValue(QStringLiteral("default")).toBool());
    setResult(context, QVariantMap{{QStringLiteral("result"), on}});
}

void KxWebViewJsApiBase::querySwitchWithType(KxWebViewJSContext& context)
{
    const bool on = ::querySwitchWithType(context.getValue(QStringLiteral("name")).toString(),
                                          context.getValue(QStringLiteral("type")).toString(),
                                          context.getValue(QStringLiteral("default")).toBool());
    setResult(context, QVariantMap{{QStringLiteral("result"), on}});
}

void KxWebViewJsApiBase::onCancelDownloadTemplate(KxWebViewJSContext&)
{
    emit cancelDownloadTemplate();
}

void KxWebViewJsApiBase::onCancelHttpAccess(KxWebViewJSContext&)
{
    emit cancelHttpAccess();
}

void KxWebViewJsApiBase::onRetryDownloadTemplate(KxWebViewJSContext&)
{
    emit retryDownloadTemplate();
}

void KxWebViewJsApiBase::getRecentDiagram(KxWebViewJSContext& context)
{
    getRecentSmartDiagram(context);
}

void KxWebViewJsApiBase::getDiagramInfo(KxWebViewJSContext& context)
{
    getOnlineDiagramInfo(context);
}

void KxWebViewJsApiBase::getPreferTemplateScreenType(KxWebViewJSContext& context)
{
    getPreferTemplateScreenTypeCommon(context);
}

void KxWebViewJsApiBase::insertOnlineDiagram(KxWebViewJSContext& context)
{
    insertOnlineDiagramCommon(context);
}

void KxWebViewJsApiBase::insertLocalDiagram(KxWebViewJSContext& context)
{
    insertLocalSmartArt(context);
}

void KxWebViewJsApiBase::changeDiagramNum(KxWebViewJSContext& context)
{
    changeSmartDiagramNum(context);
}

HRESULT KxWebViewJsApiBase::getRecentSmartDiagram(KxWebViewJSContext&)
{
    return E_FAIL;
}

HRESULT KxWebViewJsApiBase::getOnlineDiagramInfo(KxWebViewJSContext&)
{
    return E_FAIL;
}

HRESULT KxWebViewJsApiBase::getPreferTemplateScreenTypeCommon(KxWebViewJSContext&)
{
    return E_FAIL;
}

HRESULT KxWebViewJsApiBase::insertOnlineDiagramCommon(KxWebViewJSContext&)
{
    return E_FAIL;
}

HRESULT KxWebViewJsApiBase::insertLocalSmartArt(KxWebViewJSContext&)
{
    return E_FAIL;
}

HRESULT KxWebViewJsApiBase::changeSmartDiagramNum(KxWebViewJSContext&)
{
    return E_FAIL;
}

bool KxWebViewJsApiBase::hearsNews() const
{
    return !m_showsDownloadWindow && !blockCallbackToJS() && isPageVisible();
}

bool KxWebViewJsApiBase::isNewest() const
{
    const QList<ovolite::KxCommonJsApi*> live = KxCommonJsApiHelper::apis();
    return !live.isEmpty() && live.last() == this;
}

void KxWebViewJsApiBase::onBeginDownloadTemplate()
{
    if (hearsNews() && isNewest())
        callbackToJS(QStringLiteral("beginDownloadTemplate"), {});
}

void KxWebViewJsApiBase::onUpdateTemplateDownloadProgress(qlonglong received, qlonglong total)
{
    const int percent = total > 0 ? int(qBound<qlonglong>(0, received * 100 / total, 100)) : 100;
    if (hearsNews())
        callbackToJS(QStringLiteral("updateDownloadPercent"), formatResult(percent));
}

void KxWebViewJsApiBase::onDownloadTemplateFailed()
{
    if (hearsNews())
        callbackToJS(QStringLiteral("downloadTemplateFailed"), {});
}

void KxWebViewJsApiBase::onDownloadTemplateSuccessed() {}

void KxWebViewJsApiBase::onBeginApplyTemplate()
{
    if (hearsNews())
        callbackToJS(QStringLiteral("beginApplyTemplate"), {});
}

void KxWebViewJsApiBase::onApplyTemplateFinished(bool ok)
{
    if (hearsNews())
        callbackToJS(QStringLiteral("applyTemplateFinished"), formatResult(ok));
}

void KxWebViewJsApiBase::onDownloadFailedWithMessage(const QString& result, const QString& message, int downState,
                                                     int waitTime)
{
    if (!hearsNews())
        return;
    const QJsonObject news{{QStringLiteral("result"), result},
                           {QStringLiteral("msg"), message},
                           {QStringLiteral("downState"), downState},
                           {QStringLiteral("waitTime"), waitTime}};
    callbackToJSRaw(QStringLiteral("downloadFailedWithMessage"),
                    QString::fromUtf8(QJsonDocument(news).toJson(QJsonDocument::Compact)));
}

void KxWebViewJsApiBase::onCallBackToJs(const QString& function, const QString& text)
{
    callbackToJS(function, text);
}

static PageApiMaker defaultPageApiMaker;

void setDefaultPageApiMaker(const PageApiMaker& maker)
{
    defaultPageApiMaker = maker;
}

KxWebViewJsApiBase* makeDefaultPageApi(KxWebViewContainer* container)
{
    return defaultPageApiMaker ? defaultPageApiMaker(container) : new KxWebViewJsApiBase(container);
}

ovolite::KxCommonWebDialog* createNewUrlDialog(QWidget* parent, int width, int height, bool modal, bool closeButton,
                                               const PageApiMaker& makeApi)
{
    auto* dialog = new ovolite::KxCommonWebDialog(
        [makeApi](KxWebViewContainer* container, QWidget*) { return makeApi(container); }, parent, width, height, modal,
        closeButton, 20);
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    dialog->setErrorPage(makeErrorUrlBuilder(1, true));
    return dialog;
}
