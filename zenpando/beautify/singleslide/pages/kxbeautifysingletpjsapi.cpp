#include "zenpando/beautify/singleslide/pages/kxbeautifysingletpjsapi.h"

#include "host/document/presentation.h"
#include "host/runtime/language.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kpopupcefwidget.h"
#include "host/shell/kxtaskpanecontainer.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/beautify/newslide/batch/kxnewslideapplyctrl.h"
#include "zenpando/beautify/singleslide/convertcache.h"
#include "zenpando/beautify/singleslide/pages/object_features.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/kxpandobeautifyslidetransactionfilter.h"
#include "zenpando/document/base/kxscenebeautifynotifyfilter.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/web/startscripts.h"
#include "zenpando/web/utils/host_access.h"

#include <QJsonDocument>
#include <QTimer>

using namespace BEAUTIFYDOCUMENT;

using Api = KxBeautifySingleTpJsapi;
using Service = KxPandoBeautifySingleSlideService;

namespace
{

const QString PaneEntrance = QStringLiteral("pando_rtask_taskbeautify");

// What was found out about slides that were edited since is of no use.
void forgetOtherSlides()
{
    const _Presentation* presentation = getActivePresentation();
    if (ConvertCache* cache = ConvertCache::instance(); cache && presentation)
        cache->dropChangedSlides(presentation->id(), getActiveViewSlideId());
}

bool isTyping()
{
    const IKPomraCore* core = getPomraCore();
    const Shape* selected = getFirstSelectedShape();
    return core && selected && core->isBeingTyped(*selected);
}

// As the application names its own steps.
bool isStep(const QString& step, const char* name)
{
    return step == ovrt::kCachedTr("ovo_dguil", name, name);
}

} // namespace

Api::KxBeautifySingleTpJsapi(KxWebViewContainer* container, QWidget* pageWidget)
    : KxBeautifySingleSlideJsApiBase(container, pageWidget)
{
    m_pageTimes.setBegin();
    using Notices = KxSceneBeautifyNotifyFilter;
    if (Notices* notices = ZenPandoManager::instance()->getSceneBeautifyNotifyFilter()) {
        connect(notices, &Notices::itemActivation, this, &Api::onSelectSlideChange, Qt::QueuedConnection);
        connect(notices, &Notices::itemRemove, this, &Api::onSelectSlideChange, Qt::QueuedConnection);
        connect(notices, &Notices::selectionSlideChanged, this, &Api::onSelectSlideChange, Qt::QueuedConnection);
        connect(notices, qOverload<KxMainWindow*>(&Notices::selectionShapeChanged), this, &Api::onSelectShapeChange,
                Qt::QueuedConnection);
    }
    using Steps = KxPandoBeautifySlideTransactionFilter;
    auto* steps = new Steps(this);
    connect(steps, &Steps::transCommit, this, &Api::onSlideEdited);
    connect(steps, &Steps::transUndo, this, [this] { onSlideEdited({}); });
    connect(&service(), &Service::restoreSkeletonGeneratedTask, this, &Api::onShowEnded);
    connect(&service(), &Service::applyFinish, this,
            [this](StatusCode status) { onApplyEnded(status == StatusCode::Success); });
    connect(&service(), &Service::previewFinish, this, [this](StatusCode status) {
        callbackResult(m_previewCallback, {{"errorCode", int(status)}});
    });
}

void Api::init()
{
    m_slideInfo = currentSlideInfo();
    initJaveScriptServiceData();
    service().prepareCurrentSlide();
    postRefreshEvent(RefreshReason::PageShow, false);
    KxBeautifySingleSlideJsApiBase::init();
}

void Api::initJaveScriptServiceData()
{
    if (m_slideInfo)
        webViewContainer()->executeJavaScript(
            "window.PresInfos=" + QString::fromUtf8(QJsonDocument(m_slideInfo->info()).toJson(QJsonDocument::Compact)));
}

// --- following the document ---

bool Api::isShown() const
{
    return GetHostWidget() && GetHostWidget()->isVisible();
}

BeautifySlideInfo Api::currentSlideInfo() const
{
    if (m_slideInfo && m_slideInfo->isUpToDate() && m_slideInfo->key() == getActiveViewKey())
        return *m_slideInfo;
    BeautifySlideInfo info;
    info.load();
    return info;
}

bool Api::isSlideInfoChanged() const
{
    return !m_slideInfo || !currentSlideInfo().equals(*m_slideInfo);
}

// Never inside a step of the document.
void Api::scheduleUpdateView(RefreshReason reason)
{
    m_updateReason = reason;
    if (!std::exchange(m_updateScheduled, true))
        QTimer::singleShot(0, this, &Api::onUpdateView);
}

void Api::onUpdateView()
{
    m_updateScheduled = false;
    ConvertCache* cache = ConvertCache::instance();
    postRefreshEvent(m_updateReason, cache && !cache->needRecognize(getActiveViewSlide()));
    m_slideInfo = currentSlideInfo();
    initJaveScriptServiceData();
    m_updatePending = false;
    service().endPreview();
    if (!service().prepareCurrentSlide() && !getActiveViewSlide())
        tellNoSlide();
}

void Api::onSelectSlideChange()
{
    m_hasMissedNews = m_hasMissedNews || isBeautifyRunning();
    if (isBeautifyRunning() || (m_slideInfo && m_slideInfo->key() == getActiveViewKey()))
        return;
    if (isShown())
        scheduleUpdateView(RefreshReason::SlideChange);
    else
        m_updatePending = true;
}

void Api::onSelectShapeChange()
{
    if (!isTyping())
        catchUp();
}

// What was put off while the user was typing.
void Api::catchUp()
{
    if (isBeautifyRunning() || !m_updatePending || !isShown())
        return;
    m_updatePending = false;
    if (isSlideInfoChanged())
        scheduleUpdateView(m_updateReason);
}

// The user may have gone to another slide meanwhile. Once a design has come the offers stay, whatever is shown.
void Api::onApplyEnded(bool isApplied)
{
    const auto follow = [this, isApplied] {
        if (!std::exchange(m_hasMissedNews, false) || isApplied)
            return;
        if (m_slideInfo)
            m_slideInfo->setUpToDate(false);
        m_updatePending = true;
        onSelectShapeChange();
    };
    QMetaObject::invokeMethod(this, follow, Qt::QueuedConnection); // after the news of what the apply did
}

void Api::onSlideEdited(const QString& step)
{
    m_hasMissedNews = m_hasMissedNews || isBeautifyRunning();
    if (isBeautifyRunning())
        return;
    if (m_slideInfo)
        m_slideInfo->setUpToDate(false);
    if (isStep(step, "move object") || isStep(step, "font"))
        return forgetOtherSlides();
    for (const QString& object : {tr("table"), tr("chart"), tr("diagram"), tr("picture"), tr("icon")})
        if (m_slideInfo && step.contains(object, Qt::CaseInsensitive))
            m_slideInfo->clearShapes(); // what has changed in it isn't seen in its size
    if (!isShown() || (!step.isEmpty() && isTyping())) {
        m_updateReason = RefreshReason::SlideEdit;
        m_updatePending = true;
    } else if (isSlideInfoChanged()) {
        scheduleUpdateView(RefreshReason::SlideEdit);
    } else if (m_slideInfo->hasObjectShape()) {
        forgetOtherSlides();
    }
}

void Api::onWidgetShow()
{
    if (isBeautifyRunning() || !isScriptReady() || !m_updatePending)
        return;
    m_updatePending = false;
    if (!isSlideInfoChanged())
        return;
    m_updateReason = RefreshReason::PageShow;
    onUpdateView();
}

// It has stopped what was under way.
void Api::onShowEnded()
{
    forgetDataKey();
    m_slideInfo.reset();
    m_updatePending = true;
    if (isShown())
        onWidgetShow();
}

// --- what the page asks ---

void Api::onScriptReady(KxWebViewJSContext&)
{
    m_pageTimes.setEnd();
    setScriptReady();
    forgetDataKey();
    notifyTabChange();
    QMetaObject::invokeMethod(&service(), &Service::prepareCurrentSlide, Qt::QueuedConnection);
}

void Api::previewWithPic(KxWebViewJSContext& context)
{
    const QVariantMap args = parseContextArgs(context);
    if (args.isEmpty())
        return;
    m_previewCallback = args["callback"].toString();
    catchUp();             // the user has turned to the designs
    if (m_updateScheduled) // and they have the former words
        return callbackResult(m_previewCallback, {{"errorCode", int(StatusCode::Failure)}});
    service().showPreview(args["picFileUrl"].toString());
}

void Api::cancelPreview(KxWebViewJSContext&)
{
    endPreview();
}

void Api::applyWithDoc(KxWebViewJSContext& context)
{
    if (const QVariantMap args = parseContextArgs(context); !args.isEmpty())
        applyWithDocument(args, args["callback"].toString());
}

void Api::cancelApply(KxWebViewJSContext&)
{
    cancelApplyOfPage();
    onApplyEnded(false);
}

void Api::addData(KxWebViewJSContext& context)
{
    Service::mergeOptions(parseContextArgs(context));
}

void Api::uploadTimeInfo(KxWebViewJSContext& context)
{
    service().timeRecord().addFields({{"page_name", pageType()}, {"first_entry", PaneEntrance}});
    if (const QVariantMap times = parseContextArgs(context); !times.isEmpty())
        service().reportTimes(m_pageTimes, times, "KxBeautifySingleTpJsapi::uploadTimeInfo");
}

void Api::getFunctionSupport(KxWebViewJSContext& context)
{
    setResult(context, QVariant(supportedObjectFeatures() + QStringList("ObjectBeautifyCard")));
}

void Api::getObjectBeautifyCardInfo(KxWebViewJSContext& context)
{
    QVariantList kinds;
    for (const ObjectFeature feature : {ObjectFeature::Picture, ObjectFeature::SmartDiagram, ObjectFeature::Chart,
                                        ObjectFeature::WordArt, ObjectFeature::TextBox, ObjectFeature::Table})
        if (isFeatureShapeOnSlide(feature))
            kinds.append(int(feature));
    setResult(context, QVariantMap{{"existShapeList", kinds}});
}

void Api::turnToPomraFeaturePage(KxWebViewJSContext& context)
{
    const int feature = context.getValue(QStringLiteral("featureType"), -1).toInt();
    const bool isOpen = isObjectFeature(feature) &&
                        openObjectFeature(mainWindowOf(GetHostWidget()), ObjectFeature(feature), "beautifyslide");
    setResult(context, QVariantMap{{"is_ok", isOpen}});
}

void Api::getNewSlideData(KxWebViewJSContext& context)
{
    const QString key = service().uploadedSlideKey();
    setResult(context, key.isEmpty() ? QVariantMap() : QVariantMap{{"user_slide_key", key}});
}

// Beside the pane, at its upper end.
void Api::popupNewSlideWidget(KxWebViewJSContext& context)
{
    KMainWindow* window = mainWindowOf(GetHostWidget());
    const KxTaskPaneContainer* panes = getTaskpaneContainer(window);
    const QString name = QStringLiteral("NewSlideGalleryFromTemplateOnBeautifySlide");
    KCommand* command = findCommand(window, name);
    if (!command && panes && !m_newSlidePopup)
        command = createAndAddCommand(window, QStringLiteral("KxNewSlideWebGalleryCommand"), name);
    if (m_newSlidePopup || !panes || !command)
        return setResult(context, QVariant(!m_newSlidePopup.isNull()));

    const QString entrance = QStringLiteral("beauty_norec");
    command->setProperty("entrance", entrance);
    auto* popup = new KCefPopupWidgetExTr(window);
    QWidget* content = command->createExtendedWidget(popup);
    if (!content) {
        popup->deleteLater();
        return setResult(context, QVariant(false));
    }
    changeEntrance(content->findChild<KxWebViewContainer*>(), entrance);
    popup->setProperty("qtspyName", "NewSlidePopupWidget");
    popup->setContentWidget(content);
    popup->exec(panes->mapToGlobal(QPoint()) - QPoint(popup->getPreferSize().width(), 0));
    m_newSlidePopup = popup;
    setResult(context, QVariant(true));
}

void Api::insertSlides(KxWebViewJSContext& context)
{
    if (!m_newSlides)
        m_newSlides = new KxNewSlideApplyCtrl(this);
    m_newSlides->startApply(parseContextArgs(context));
    setResult(context, QVariant(true));
}
