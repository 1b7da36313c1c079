#include "zenpando/beautify/singleslide/kxpandobeautifysingleslidemgr.h"

#include "host/shell/ikview.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxtaskpanecontainer.h"
#include "host/shell/kxview.h"
#include "zenpando/beautify/progress/kxbeautifytoastwidget.h"
#include "zenpando/beautify/singleslide/convertcache.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/feature_parameters.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/signing.h"

#include <QUuid>

using namespace BEAUTIFYDOCUMENT;

using Manager = KxPandoBeautifySingleSlideMgr;
using Toast = KxBeautifyToastWidget;

namespace
{

constexpr int Feature = 48309; // whose parameters the server delivers
const QString featurePane = QStringLiteral("PomraTpFeature");

void setEntrance(KCommand* command, const QString& entrance)
{
    if (command)
        command->setProperty("entrance", entrance);
}

void showSpecialPane(KMainWindow* window)
{
    KCommand* command = findCommand(window, QStringLiteral("singleBeautifySideWidget"));
    KxTaskPaneContainer* panes = getTaskpaneContainer(window);
    if (!command || !panes)
        return;
    if (!panes->isFixedCommand(command))
        panes->addCommand(command);
    if (panes->GetVisible() == KxTaskPaneContainer::Hidden)
        panes->SetVisible(KxTaskPaneContainer::Visible);
    panes->activateItem(command, {});
}

} // namespace

Manager* Manager::instance()
{
    return ZenPandoManager::instance()->service<Manager>([] { return new Manager; });
}

Manager::KxPandoBeautifySingleSlideMgr()
{
    m_service.setHoldTransaction(true);
    connect(&m_service, &KxPandoBeautifySingleSlideService::recommendStatus, this, &Manager::onRecommendStatus);
    connect(&m_service, &KxPandoBeautifySingleSlideService::applyFinish, this, &Manager::onApplyFinish);
    connect(ZenPandoManager::instance(), &ZenPandoManager::quitBegins, this, &Manager::closeToast);
}

// --- the ways in ---

void Manager::onBeautifySingleSlideInAlveo()
{
    setForceSingleBeautify(currentMainWindow());
    const QString process = jsonString(Feature, "beautification_process", {});
    if (process == QLatin1String("open_taskpane")) {
        m_firstEntry = "taskslidebeautify";
        return showSideWidget(false, m_firstEntry);
    }
    if (process == QLatin1String("open_popup")) {
        m_firstEntry = "popbeautify";
        KCommand* window = findHostCommand("FullTextBeautifySlide");
        setEntrance(ensureProxyCommandTarget(window), m_firstEntry);
        if (window)
            window->trigger();
        return;
    }
    m_firstEntry = "slidebeautify";
    onBeautifySingleSlide();
}

void Manager::onBeautifySingleSlide()
{
    if (KPomraAccount* account = getPomraAccount(); account && !account->isSignedIn()) {
        if (!m_toast)
            account->signIn({}, [self = QPointer(this)] {
                if (self && self->isSignedIn())
                    self->onBeautifySingleSlide();
            });
        return;
    }
    if (isSlideShowRunning() || m_toast)
        return;
    // What is known of the slide needs no toast until there is a design.
    const bool isKnown = ConvertCache::instance() && !ConvertCache::instance()->needUpload(getActiveViewSlide());
    if (!m_service.prepareCurrentSlide())
        return openSingleBeautifyTaskPane(false, currentMainWindow(), m_firstEntry, m_from);
    if (!isKnown)
        showLoadingToast();
    m_service.requestRecommend();
}

void Manager::openSingleBeautifyTaskPane(bool autoPop, KMainWindow* window, const QString& firstEntry,
                                         const QString& from)
{
    IKPomraCore* core = getPomraCore();
    if (!window || !core)
        return;
    setEntrance(findCommand(window, featurePane), firstEntry);
    core->featurePane()->open(window, {{"pluginName", getModuleAppTag()},
                                       {"targetid", "TpSingleBeautify"},
                                       {"func", "pomra_infeature"},
                                       {"second_func", "pagebeautify"},
                                       {"first_entry", firstEntry},
                                       {"second_entry", "slidebeautify"},
                                       {"autoPop", autoPop},
                                       {"from", from}});
}

void Manager::showSideWidget(bool mayPopUp, const QString& entrance)
{
    KMainWindow* window = currentMainWindow();
    if (isSpecialEdition())
        return showSpecialPane(window);
    openSingleBeautifyTaskPane(mayPopUp && jsonBool(Feature, "autoPop", false), window, entrance, m_from);
}

bool Manager::isSignedIn() const
{
    const KPomraAccount* account = getPomraAccount();
    return account && account->isSignedIn();
}

// --- the toast ---

Toast* Manager::ensureToast()
{
    if (m_toast)
        return m_toast;
    ToastOptions options;
    options.applyWording = KxPandoBeautifySingleSlideService::isApplyInsertSlide();
    m_toast = new Toast(findFrameWidgetFor(IKView::SlideFrame, currentMainWindow(), true), options);
    m_entryId = QUuid::createUuid().toString(QUuid::Id128);
    connect(m_toast, &Toast::sigStopClicked, this, [this] {
        reportClick("load_pop", "cancel");
        closeToast();
    });
    connect(m_toast, &Toast::sigCancelClicked, this, [this] {
        reportClick("operate_pop", "cancel");
        closeToast();
    });
    connect(m_toast, &Toast::sigRetryClicked, this, [this] { tryAnother("load_pop", "retry"); });
    connect(m_toast, &Toast::sigChangeClicked, this, [this] { tryAnother("operate_pop", "change_btn"); });
    connect(m_toast, &QObject::destroyed, this, &Manager::onToastDestroyed);
    return m_toast;
}

void Manager::showLoadingToast()
{
    ensureToast()->setBeautifyStatus(BeautifyStatus::Applying);
    m_toast->show();
    record("display", "page").post(m_elementPath);
    m_loadStart = KTimeSpan::now();
    KSingleSlideClickRecord shown = record("display", "module");
    shown.moduleName = "load_pop";
    shown.post(m_elementPath);
}

void Manager::showFailToast()
{
    ensureToast()->setBeautifyStatus(BeautifyStatus::Failed);
    m_toast->show();
    reportLoad();
}

void Manager::closeToast()
{
    if (m_toast)
        m_toast->close();
}

void Manager::onToastDestroyed()
{
    m_service.onCancelDownload();
    m_elementPath.clear();
}

void Manager::tryAnother(const char* module, const char* button)
{
    if (!isSignedIn()) {
        if (KPomraAccount* account = getPomraAccount())
            account->signIn({}, [] {}); // then he clicks again
        return;
    }
    m_service.onCancelDownload();
    showLoadingToast();
    m_service.requestRecommend();
    reportClick(module, button);
}

// --- the work ---

void Manager::onRecommendStatus(RecommendStatu status)
{
    if (status == RecommendStatu::Chosen) {
        if (!m_toast)
            showLoadingToast();
        return;
    }
    if (status != RecommendStatu::NoDesigns)
        return showFailToast();
    reportLoad();
    closeToast();
    openSingleBeautifyTaskPane(false, currentMainWindow(), m_firstEntry, m_from);
}

void Manager::onApplyFinish(StatusCode status)
{
    const bool ok = status == StatusCode::Success;
    reportApply(ok);
    if (!ok)
        return showFailToast();
    m_service.commitTrans();
    closeToast();
    showSideWidget(true, "pando_rtask_slidebeautify");
}

// --- usage events ---

KSingleSlideClickRecord Manager::record(const char* action, const char* elementType) const
{
    KSingleSlideClickRecord record;
    record.action = action;
    record.elementType = elementType;
    record.entryId = m_entryId;
    if (!m_firstEntry.isEmpty())
        record.firstEntry = m_firstEntry;
    return record;
}

void Manager::reportClick(const char* module, const char* button)
{
    KSingleSlideClickRecord click = record("click", "button");
    click.moduleName = module;
    click.elementName = button;
    click.post(m_elementPath);
}

void Manager::reportLoad()
{
    KSingleSlideClickRecord load = record("load", "page");
    load.more.insert("duration", QString::number(KTimeSpan::now() - m_loadStart));
    load.post(m_elementPath);
}

void Manager::reportApply(bool ok)
{
    const QVariantMap design = m_service.downloadInfo();
    const QString id = QString::number(design["id"].toLongLong());
    const QString type = "beauty_slide";
    KSingleSlideClickRecord click = record("click", "button");
    click.moduleName = "beautify_pop";
    click.elementName = "beautify";
    click.more = makeEventArgs({{"act", "download"},
                                {"mk_key", design["mk_key"].toString()},
                                {"download_key", design["download_key"].toString()},
                                {"download_type", design["download_type"].toString()},
                                {"download_status", ok ? "success" : "fail"},
                                {"resource_id", id},
                                {"resource_type", type},
                                {"resource_name", design["name"].toString()},
                                {"file_type", QString::number(design["file_type"].toInt())},
                                {"resource_uuid", md5Hex((type + '_' + id).toUtf8())},
                                {"text_name", getPresentationName(getActivePresentation())},
                                {"page_id", QString::number(m_service.slideIndex())}});
    click.post(m_elementPath);
}
