// The pane's page: its life, and what it hears of the controller.
#include "zenpando/beautify/pane/kxsmartbeautifypane.h"

#include "zenpando/beautify/pane/api/kxsmartbeautifypanejsapi.h"
#include "zenpando/beautify/pane/controller/kxrunnercontroller.h"
#include "zenpando/beautify/pane/kxsmartbeautifyservice.h"
#include "zenpando/beautify/pane/kxsplitterwebwidget.h"
#include "zenpando/beautify/pane/pane_look.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/web/kwebresourcelocator.h"

// Asks the controller at each call, so a reload tells the page about the slide as it is by then:
// one without content adds ?empty=true.
QString KxSmartBeautifyPane::pageUrl() const
{
    return KWebResourceLocator::pageUrl(PageSmartBeautifyPane) + (m_controller->hasSlideContent() ? "" : "?empty=true");
}

// The widget stays hidden until the page asks to be shown or its load fails. The signals are
// connected before init(), so that none it sets off is lost.
void KxSmartBeautifyPane::createPage()
{
    m_loading.emplace("the page of designs");
    m_webWidget = new KxSplitterWebWidget(this);
    m_webWidget->hide();
    syncWebWidgetSize();
    connect(m_webWidget, &KxSplitterWebWidget::browserCreated, this, &KxSmartBeautifyPane::_onBrowserCreated);
    connect(m_webWidget, &KxSplitterWebWidget::moveSplitter, this, &KxSmartBeautifyPane::_onMoveSplitter);
    connect(m_webWidget, &KxSplitterWebWidget::retryButtonClicked, this, &KxSmartBeautifyPane::_onWebPageReload);
    connect(m_webWidget, &KxSplitterWebWidget::webSucceed, this, &KxSmartBeautifyPane::_onWebSucced);
    m_webWidget->init(pageUrl(), "kxpando_beautify_single_slide_command");
}

void KxSmartBeautifyPane::_onBrowserCreated()
{
    // A repeated signal keeps the first API, so the connections below are made once.
    if (m_pageApi)
        return;
    m_pageApi = new KxSmartBeautifyPaneJsApi(*this, m_webWidget->webViewContainer());
    m_webWidget->setJsApi(m_pageApi);
    // setJsApi() has cut the widget's own answer to reload, so the pane answers, with a fresh
    // pageUrl().
    connect(m_pageApi, qOverload<>(&KPomraCommonJsApi::reload), this, &KxSmartBeautifyPane::_onWebPageReload);
    connect(m_pageApi, qOverload<>(&KPomraCommonJsApi::showView), this, &KxSmartBeautifyPane::_onShowWebView);
}

void KxSmartBeautifyPane::_onWebPageReload()
{
    m_loading.emplace("the page of designs");
    // Back to Requested, so that the coming load can move on to Loaded and recognitionInfo() holds
    // a result until the new page shows.
    m_pageState = PageState::Requested;
    m_webWidget->hide();
    m_webWidget->reload(pageUrl(), "kxsmart_beautify_pane");
    update();
}

void KxSmartBeautifyPane::_onWebSucced(bool ok)
{
    // A failure shows the widget, because it holds the error pane with the retry button. A success
    // shows nothing yet: the page asks for that itself through showView. If it has asked already,
    // the state is Shown and mustn't fall back to Loaded.
    if (!ok) {
        m_loading.reset();
        m_pageState = PageState::Failed;
        m_webWidget->show();
    } else if (m_pageState == PageState::Requested) {
        m_pageState = PageState::Loaded;
    }
}

void KxSmartBeautifyPane::_onShowWebView()
{
    m_loading.reset();
    // Noted even while the pane is closed, though the widget then stays hidden.
    m_pageState = PageState::Shown;
    if (!m_isOpen)
        return;
    m_webWidget->show();
    // Null sends what was recognized before the page could take it.
    recognitionInfo(nullptr);
}

void KxSmartBeautifyPane::setTransferData(const QVariantMap& properties)
{
    setPageProperties(m_webWidget->webViewContainer(), properties);
}

void KxSmartBeautifyPane::onHiddenLargeImgPreview()
{
    if (m_pageApi)
        m_pageApi->KxSmartBeautifyPreviewAdapter::endPreview();
}

void KxSmartBeautifyPane::tellPageHidden()
{
    // Keeps the value the page is told, as m_pageIsStale may change after that.
    m_pageKnowsStale = m_pageIsStale;
    if (m_pageApi)
        m_pageApi->onPaneHidden(m_pageIsStale);
}

void KxSmartBeautifyPane::post(const QString& event, const QString& text)
{
    // Before the browser exists an event is dropped, not queued. What must not be lost has to
    // wait, as in recognitionInfo().
    if (m_pageApi)
        m_pageApi->callbackToJS(event, text);
}

QString KxSmartBeautifyPane::pathId()
{
    return ZenPandoManager::instance()->getSmartBeautifyService()->pathId(m_controller->view());
}

QString KxSmartBeautifyPane::entrance()
{
    return QStringLiteral("smartmenu");
}

void KxSmartBeautifyPane::logoResult(const QString& json)
{
    post(m_controller->logoCallback(), json);
}

void KxSmartBeautifyPane::editStarted()
{
    onHiddenButtonClicked("edit");
}

void KxSmartBeautifyPane::undoRedo(bool reset, int steps)
{
    // A reset closes the pane just as typing does; the page gets no step count then.
    if (reset)
        return onHiddenButtonClicked("edit");
    // Marked before the event goes out, so that a question the page asks in answer finds the mark
    // set.
    if (m_pageApi)
        m_pageApi->markMasterInfoStale();
    post("onUndoRedo", QStringLiteral(R"({"undoRedoStep": %1})").arg(steps));
}

void KxSmartBeautifyPane::resetDone()
{
    // Without a widget there is no page that could be out of date. The rest lets the next
    // recognition be delivered again and makes the next pathId() a new one.
    m_pageIsStale = m_webWidget != nullptr;
    m_firstRecDelivered = false;
    m_firstRecResult.clear();
    ZenPandoManager::instance()->getSmartBeautifyService()->clearPathId(m_controller->view());
}

void KxSmartBeautifyPane::slideSwitched()
{
    onHiddenButtonClicked("switch");
}

// It waits for the page.
void KxSmartBeautifyPane::recognitionInfo(const QJsonObject* aiResultInfo)
{
    // One delivery, until resetDone() clears the flag.
    if (m_firstRecDelivered)
        return;
    // A result that comes too early is kept here; the call with null from _onShowWebView() then
    // sends it.
    if (aiResultInfo)
        m_firstRecResult = aiResultInfo->toVariantMap();
    if (m_firstRecResult.isEmpty() || m_pageState != PageState::Shown)
        return;
    post("onSmartMenuFirstRecDone", KPomraCommonJsApi::formatResult(QVariantMap{{"aiResultInfo", m_firstRecResult}}));
    m_firstRecDelivered = true;
}

void KxSmartBeautifyPane::recCacheResult(bool failed, const QString& callback, const QString& structObjKey,
                                         const QString& slideObjKey)
{
    if (!m_isOpen)
        return;
    // A failure answers with result 0 alone, a success with result 1 and both keys.
    QVariantMap keys{{"result", failed ? 0 : 1}};
    if (!failed)
        keys.insert({{"slideObjKey", slideObjKey}, {"structObjKey", structObjKey}});
    post(callback, KPomraCommonJsApi::formatResult(keys));
}

void KxSmartBeautifyPane::rematch()
{
    post("onRematch");
}

void KxSmartBeautifyPane::stopHttpAccessTimer()
{
    if (m_pageApi)
        m_pageApi->stopRequestTimers();
}

void KxSmartBeautifyPane::startHttpAccessTimer()
{
    if (m_pageApi)
        m_pageApi->startRequestTimers();
}
