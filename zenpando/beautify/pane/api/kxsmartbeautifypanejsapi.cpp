// The page steers its pane.
#include "zenpando/beautify/pane/api/kxsmartbeautifypanejsapi.h"

#include "host/runtime/kdcinfoc.h"
#include "host/shell/ikview.h"
#include "host/shell/kxview.h"
#include "zenpando/beautify/pane/controller/kxrunnercontroller.h"
#include "zenpando/beautify/pane/kxsmartbeautifycustompane.h"
#include "zenpando/beautify/pane/kxsmartbeautifypane.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/kxscenebeautifynotifyfilter.h"
#include "zenpando/fulltext/window/fulltext_entries.h"
#include "zenpando/scene/tips/ksceneballoonsconfigs.h"

#include <QCoreApplication>
#include <QTimer>

// Ties the page's calls to the pane and its controller. The results of the controller's requests
// arrive as signals and are passed on from here to the handlers.
KxSmartBeautifyPaneJsApi::KxSmartBeautifyPaneJsApi(KxSmartBeautifyPane& pane, KxWebViewContainer* container)
    : KxSmartBeautifyJsApiBase(container, &pane)
    , m_pane(pane)
    , m_controller(pane.controller())
{
    connect(&m_controller, &KxRunnerController::matchResult, this, &KxSmartBeautifyPaneJsApi::_onRequestMatchFinish);
    connect(&m_controller, &KxRunnerController::requestMasterInfoFinished, this,
            &KxSmartBeautifyPaneJsApi::_onRequestMasterInfoFinished);
    connect(&m_controller, &KxRunnerController::requestRecFinished, this,
            &KxSmartBeautifyPaneJsApi::_onRequestRecFinished);
    // Without a view there is nothing to listen to. A press counts only while the pane is open.
    if (const IKView* view = m_controller.coreView())
        connect(view->diagram(), &ViewDiagram::mouseDown, this, [this] { m_isMouseDown = m_pane.isOpen(); });
    // Queued, so the pane is updated from the event loop and not in the middle of the selection
    // change that sent the notice.
    if (auto* notices = ZenPandoManager::instance()->getSceneBeautifyNotifyFilter())
        connect(notices, qOverload<>(&KxSceneBeautifyNotifyFilter::selectionShapeChanged), this,
                &KxSmartBeautifyPaneJsApi::_updatePane, Qt::QueuedConnection);
}

KxSmartBeautifyPaneJsApi::~KxSmartBeautifyPaneJsApi()
{
    delete m_customPane;
}

// Answered by the controller, like the slide, the ids and the replace info below, so that the
// page's calls and the controller's requests speak of the same slide.
_Presentation* KxSmartBeautifyPaneJsApi::currentPresentation()
{
    return m_controller.currentPresentation();
}

_Slide* KxSmartBeautifyPaneJsApi::currentSlide()
{
    return m_controller.currentSlide();
}

QString KxSmartBeautifyPaneJsApi::buildReplaceInfo(int slideId)
{
    return m_controller.buildReplaceInfo(slideId);
}

QString KxSmartBeautifyPaneJsApi::pathId()
{
    return m_controller.pathId();
}

QString KxSmartBeautifyPaneJsApi::runnerName()
{
    return m_controller.runnerName();
}

QWidget* KxSmartBeautifyPaneJsApi::previewHostWidget()
{
    return m_controller.view();
}

void KxSmartBeautifyPaneJsApi::onPaneHidden(bool reload)
{
    KxSmartBeautifyPreviewAdapter::endPreview();
    cancelDownload();
    // After an applied step the cached keys are dropped; if nothing was applied, they stay for the
    // next opening.
    if (m_controller.applySteps() > 0)
        m_controller.clearObjKeyCache();
    // -1 stands for no shape.
    m_featureShapeId = m_creativeCropShapeId = -1;
    m_isMouseDown = false;
    // The files go only after the preview and the download have been ended above.
    if (reload) {
        removeDownloadedFiles();
        clearPreviewFiles();
    }
    callbackToJS("onHidePanel", reload ? QStringLiteral(R"({"isReloadPanel": 1})") : QString());
    // Does nothing if no custom pane is open. The page is told in either case, since the release
    // cuts the pane's own signals to this object.
    _releaseCustomPane();
    callbackToJS("quitCustomPane", {});
}

void KxSmartBeautifyPaneJsApi::startTypesetting(KxWebViewJSContext& context)
{
    constexpr int recognizeAgain = 1;
    // Tests a single bit: 1 and 3 ask for a new recognition, while 0, 2 or a missing value don't.
    if (context.getValue("cacheAgainType").toInt() & recognizeAgain) {
        // The running recognition is cancelled before the new one is requested, so that the two
        // don't overlap.
        m_controller.cancelRecognition();
        m_controller.beginOwnEdit();
        m_controller.requestRecognition({});
    }
    // Comes after the new recognition has been requested. Without a callback name no cache is
    // asked for.
    if (const QString callback = context.getValue("callback").toString(); !callback.isEmpty())
        m_controller.requestRecCache(callback);
    // The call returns -1 whatever was started above.
    setResult(context, QVariantMap{{"result", -1}});
}

void KxSmartBeautifyPaneJsApi::showNewSlidePane(KxWebViewJSContext&)
{
    // Slides count from 1; a lower index means there is no target, and nothing happens.
    if (const int slide = targetSlideIndex(); slide >= 1)
        ZenPandoManager::instance()->getSceneBalloonsConfigs()->triggerSlideSmartWidget(slide, {}, {});
}

void KxSmartBeautifyPaneJsApi::getBeautifyId(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"beautifyId", pathId()}});
}

void KxSmartBeautifyPaneJsApi::hideSmartMentPane(KxWebViewJSContext&)
{
    m_pane.onHiddenButtonClicked();
}

void KxSmartBeautifyPaneJsApi::showFullTextChangeSkin(KxWebViewJSContext& context)
{
    // Both values are read before the pane is hidden and then copied into the timer's function,
    // because the context belongs to this call and the function runs later. The timer hangs on the
    // application, not on this object, so the window opens even if this object is gone by then.
    const QVariantMap parameters = context.getValue("transferData").toMap();
    const FullTextTab tab = fullTextTab(context.getValue("webPage").toInt());
    m_pane.hidePaneNow(true);
    // The window stays until it is closed; the page's call ends before.
    QTimer::singleShot(0, qApp, [parameters, tab] { openFullTextBeautifyDialog(parameters, tab); });
}

void KxSmartBeautifyPaneJsApi::openCustomBeautifyPane(KxWebViewJSContext& context)
{
    // An earlier custom pane goes first, so there is at most one. It goes even if no new one can
    // be opened.
    _releaseCustomPane();
    if (!m_controller.view() || !m_pane.isOpen())
        return;
    // Paired with holdOpenHeight(false) in _releaseCustomPane(); each path that drops the custom
    // pane there has to undo it.
    m_pane.holdOpenHeight(true);
    m_customPane = new KxSmartBeautifyCustomPane(*m_controller.view(), context.getValue("transferData").toMap());
    connect(m_customPane, &KxSmartBeautifyCustomPane::releasePane, this, &KxSmartBeautifyPaneJsApi::_releaseCustomPane);
    connect(m_customPane, &KxSmartBeautifyCustomPane::beginApply, this,
            &KxSmartBeautifyPaneJsApi::insertOnlineSlideByUrl);
    connect(m_customPane, &KxSmartBeautifyCustomPane::callBackClosePane, this,
            [this] { callbackToJS("quitCustomPane", {}); });
    // Runs from this object to the custom pane, so the disconnect in _releaseCustomPane() doesn't
    // cut it; it ends when the pane is deleted.
    connect(this, &KxSmartBeautifyPaneJsApi::onApplyFinish, m_customPane, &KxSmartBeautifyCustomPane::onApplyFinish);
}

void KxSmartBeautifyPaneJsApi::closeCustomBeautifyPane(KxWebViewJSContext&)
{
    _releaseCustomPane();
}

void KxSmartBeautifyPaneJsApi::_releaseCustomPane()
{
    // Makes repeated calls harmless, and keeps the cancelling below from hitting a download when
    // no custom pane is open.
    if (!m_customPane)
        return;
    cancelDownload(); // who closes the window no longer wants what he chose in it
    // Cut before hiding, so that nothing the window emits while closing leads back in here.
    m_customPane->disconnect(this);
    m_customPane->hide();
    // Deleted later because the window's own releasePane signal may have led here.
    m_customPane->deleteLater();
    m_customPane = nullptr;
    m_pane.holdOpenHeight(false);
}

void KxSmartBeautifyPaneJsApi::firstViewLoadFinished(KxWebViewJSContext& context)
{
    // A page that finishes loading after the pane was closed is ignored.
    if (m_pane.isOpen())
        m_pane.onFirstViewLoaded(context.arguments());
}

void KxSmartBeautifyPaneJsApi::sendInfoCollect(KxWebViewJSContext& context)
{
    const QVariantMap properties = context.getValue("props").toMap();
    QMap<QString, QString> values;
    for (auto property = properties.begin(); property != properties.end(); ++property)
        values.insert(property.key(), property->toString());
    // Inserted after the page's properties, so it replaces a "path_id" the page sent itself. With
    // an empty id the page's value stays.
    if (const QString id = pathId(); !id.isEmpty())
        values.insert("path_id", id);
    if (KDcInfoC* collector = KDcInfoC::instance())
        collector->postGeneralEvent(context.getValue("eventName").toString(), values);
}

void KxSmartBeautifyPaneJsApi::httpGo(KxWebViewJSContext& context)
{
    httpDelayGo(context, true);
}
