#include "zenpando/beautify/singleslide/pages/kxbeautifysingleslidejsapibase.h"

#include "host/document/presentation.h"
#include "host/runtime/jsonhelper.h"
#include "host/shell/kmainwindow.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/beautify/singleslide/kxbeautifysingleapplyctrl.h"
#include "zenpando/beautify/singleslide/slide_content.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/document/commontree/root.h"
#include "zenpando/online/matching/page_data.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/host_access.h"

#include <QUrl>
#include <QUrlQuery>

using Api = KxBeautifySingleSlideJsApiBase;
using Service = KxPandoBeautifySingleSlideService;

namespace
{

const Api* running = nullptr; // the page whose apply is under way

void setWindowState(KMainWindow* window, bool applying)
{
    if (IKPomraCore* core = getPomraCore(); core && window)
        core->setWindowState(window, applying);
}

} // namespace

Api::KxBeautifySingleSlideJsApiBase(KxWebViewContainer* container, QWidget* pageWidget)
    : KxBeautifyDocumentJsApi(container, pageWidget)
    , m_service(new Service(this))
{
    connect(m_service, &Service::recognizerFinish, this, &Api::notifyTabChange);
    connect(m_service, &Service::skeletonGenerated, this, &Api::notifySkeletonData);
    connect(m_service, &Service::applyFinish, this, &Api::onSingleBeautifyFinish);
}

Api::~KxBeautifySingleSlideJsApiBase()
{
    if (running == this)
        running = nullptr;
}

bool Api::isBeautifyRunning()
{
    return running;
}

// --- the slide ---

void Api::setScriptReady()
{
    m_scriptReady = true;
    emit webScriptReady();
}

void Api::forgetDataKey()
{
    m_hasToldSlide = false;
}

void Api::notifyTabChange()
{
    // A slide that couldn't be recognised has no key; its page must hear of it nevertheless. One that is recognised
    // anew for the design that the page has just asked for is still the same to it.
    const QString key = m_service->dataKey();
    const bool isKnown = m_hasToldSlide && ((!key.isEmpty() && key == m_lastDataKey) || running == this);
    if (!m_scriptReady || !m_service->isRecognized() || isKnown)
        return;
    m_hasToldSlide = true;
    m_lastDataKey = key;
    sendTabChange();
    if (m_service->isReady())
        sendUploadFinish();
}

void Api::tellNoSlide()
{
    forgetDataKey();
    callbackToJS(QStringLiteral("notifyTabChange"), JsonHelper::variantMapSerialize({{"blankSlide", true}}), true);
}

void Api::notifySkeletonData()
{
    if (m_scriptReady && m_service->isRecognized())
        sendUploadFinish();
}

void Api::sendTabChange()
{
    beautify_common_data::Root root;
    root.fromJson(m_service->currentSlideData());
    QVariantMap event{{"tabLocate", pageTypeName(root)},
                      {"diagramItemNum", countPageItems(root)},
                      {"dataKey", m_service->dataKey()},
                      {"blankSlide", isBlankSlide(m_service->currentSlide())}};
    if (const _Presentation* presentation = getActivePresentation())
        event.insert("docId", presentation->id());
    addEncryptedSlide(event);
    callbackToJS(QStringLiteral("notifyTabChange"), JsonHelper::variantMapSerialize(event), true);
}

void Api::sendUploadFinish()
{
    QVariantMap event;
    addEncryptedSlide(event);
    callbackToJS(QStringLiteral("notifyUploadFinish"), JsonHelper::variantMapSerialize(event), true);
}

void Api::addEncryptedSlide(QVariantMap& event) const
{
    QString slide;
    QString key;
    m_service->encryptCurrentSlide(slide, key);
    event.insert("encrypted_aes_key", key);
    event.insert("encrypted_slide", slide);
}

QString Api::pageType() const
{
    const QString address = webViewContainer() ? webViewContainer()->getMainFrameLoadedUrl() : QString();
    const QString type = QUrlQuery(address.section('?', -1)).queryItemValue(QStringLiteral("type"));
    return type.isEmpty() ? QStringLiteral("title") : type;
}

// --- applying ---

void Api::beautifySlideWithTheme(KxWebViewJSContext& context)
{
    const QVariantMap args = parseContextArgs(context);
    const QVariantMap designs = args["beautifySingle"].toMap();
    running = this;
    m_callback = args["callback"].toString();
    m_applySpan.setBegin(KTimeSpan::now(), true);
    if (args.contains("themeTemplateInfo"))
        applyTheme(args["themeTemplateInfo"].toMap(), designs);
    else
        applyWithDocument(designs, m_callback);
}

void Api::applyWithDocument(const QVariantMap& design, const QString& callback)
{
    m_callback = callback;
    if (design.contains("id"))
        m_service->requestApply(design);
    else
        m_service->applyFile(design["docFileUrl"].toString(), design["fontInfos"].toList(),
                             design["follow_user_layout"].toBool());
}

void Api::applyTheme(const QVariantMap& theme, const QVariantMap& designs)
{
    setWindowState(mainWindowOf(GetHostWidget()), true);
    if (!m_applyCtrl) {
        m_applyCtrl = new KxBeautifySingleApplyCtrl(this);
        connect(m_applyCtrl, &KxBeautifySingleApplyCtrl::sigApplyFinish, this, &Api::onFullTextSingleBeautifyFinish);
        connect(m_applyCtrl, &KxBeautifySingleApplyCtrl::sigApplyCancelled, this, [this] {
            setWindowState(mainWindowOf(GetHostWidget()), false);
            endRunning();
        });
    }
    m_applyCtrl->cancelApplyWithUi();
    running = this; // the former one may just have ended
    const SingleApplyParams params{theme, designs["templateSid"].toList(), designs["follow_user_layout"].toBool()};
    if (m_applyCtrl->applyWithUi(getActivePresentation(), params))
        replyErrorCode(StatusCode::Success); // the page goes; a toast tells of the rest
    else
        onFullTextSingleBeautifyFinish(StatusCode::Failure);
}

void Api::cancelApplyOfPage()
{
    m_callback.clear();
    m_service->onCancelDownload();
    endRunning();
}

void Api::onSingleBeautifyFinish(StatusCode status)
{
    m_applySpan.setEnd(KTimeSpan::now(), true);
    postApplyClickEvent(m_applySpan.duration(), QStringLiteral("single"));
    replyErrorCode(status);
    endRunning();
}

void Api::onFullTextSingleBeautifyFinish(StatusCode status)
{
    setWindowState(mainWindowOf(GetHostWidget()), false);
    m_applySpan.setEnd(KTimeSpan::now(), true);
    postApplyClickEvent(m_applySpan.duration(), QStringLiteral("full"));
    replyErrorCode(status);
    endRunning();
}

// The news of what the apply has changed in the document comes in this turn, and isn't the user's doing.
void Api::endRunning()
{
    if (running == this)
        QMetaObject::invokeMethod(
            this,
            [this] {
                if (running == this)
                    running = nullptr;
            },
            Qt::QueuedConnection);
}

void Api::callbackResult(const QString& function, const QVariantMap& result)
{
    if (!function.isEmpty())
        callbackToJS(function, JsonHelper::variantMapSerialize({{"result", result}, {"callstatus", "ok"}}), true);
}

void Api::replyErrorCode(StatusCode status)
{
    callbackResult(std::exchange(m_callback, {}), {{"errorCode", int(status)}});
}

// --- what lies beside ---

void Api::getRecommendData(KxWebViewJSContext& context)
{
    QVariantMap data;
    PageDataCache cache;
    if (_Presentation* presentation = getActivePresentation())
        buildEncryptedPageData(data, cache, presentation, 1);
    setResult(context, data);
}

void Api::checkLogin(KxWebViewJSContext& context)
{
    const QString callback = context.getValue(QStringLiteral("callback"), QString()).toString();
    if (KPomraAccount* account = getPomraAccount())
        account->signIn({}, [self = QPointer(this), callback] {
            if (self && !callback.isEmpty())
                self->callbackToJS(callback, JsonHelper::variantMapSerialize({{"callstatus", "ok"}}), true);
        });
}

void Api::forceBeautifySlidePage(KxWebViewJSContext&)
{
    setForceSingleBeautify(mainWindowOf(GetHostWidget()));
}
