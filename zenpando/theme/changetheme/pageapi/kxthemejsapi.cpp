/*
 * Answers the calls of the theme page and sends events back to it. A page's request goes through
 * the settings store, which runs the change and calls the onApply and onDownload slots of the
 * registered APIs; these pass the news on through sendToPage. Windows and panes are not touched
 * directly in most cases: signals ask the owner to close, resize or preview. The constructor
 * registers the object with the store and the destructor removes it, so the store's list holds
 * only live pages. The theme of the current slide is remembered, so that the page hears about it
 * only when it differs.
 */
#include "zenpando/theme/changetheme/pageapi/kxthemejsapi.h"

#include "host/document/slide.h"
#include "host/document/tags.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kpopupcefwidget.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/kxscenebeautifynotifyfilter.h"
#include "zenpando/document/base/selected_slides.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/changetheme/pageapi/changethemesettingsstore.h"
#include "zenpando/theme/changetheme/window/kxpandochangethemepopwidget.h"
#include "zenpando/theme/oneclick/ioneclickthemeservice.h"
#include "zenpando/theme/oneclick/theme_records.h"
#include "zenpando/theme/template/template_units.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/host_access.h"

#include <QDateTime>

#include <numeric>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// This and the next value step in when the page of OneKeyApply sends no usable number.
constexpr int UnknownTemplateKind = 3;
constexpr int ThemeFileType = 113;

// Tells a real 0 from a missing value: "0" gives 0, while an absent or non-numeric value gives the
// fallback.
int numberOr(const QVariant& value, int otherwise)
{
    bool isNumber = false;
    const int number = value.toInt(&isNumber);
    return isNumber ? number : otherwise;
}

// A theme of the user's own may have changed under its address, so no kept file counts.
QVariantMap prepareRecord(QVariantMap record, const QString& entrance)
{
    QVariantList files = record.value("lists").toList();
    // With an empty list, value(0) yields an empty map, so files[0] below is reached only when a
    // first entry exists.
    if (QVariantMap file = files.value(0).toMap(); file.value("isCustom").toBool()) {
        file.insert("checkLocal", false);
        // The maps and lists are copies, so each changed level has to be put back into the one
        // above it.
        files[0] = file;
        record.insert("lists", files);
    }
    QVariantMap entry = record.value("templateInfo").toMap();
    // An entry point that the page has already named is kept.
    if (!entry.contains("first_entry"))
        entry.insert("first_entry", entrance);
    record.insert("templateInfo", entry);
    return record;
}

} // namespace

KxThemeJsApi::KxThemeJsApi(KxWebViewContainer* container, PageCallback callback, QWidget* pageWidget)
    : KxBeautifyDocumentJsApi(container, pageWidget)
    , m_store(changeThemeSettingsStore())
    , m_pageCallback(std::move(callback))
{
    if (KxSceneBeautifyNotifyFilter* notices = ZenPandoManager::instance()->getSceneBeautifyNotifyFilter()) {
        connect(notices, &KxSceneBeautifyNotifyFilter::selectionSlideChanged, this, &KxThemeJsApi::onSelectChange);
        connect(notices, &KxSceneBeautifyNotifyFilter::itemActivation, this, &KxThemeJsApi::onSelectChange);
    }
    if (m_store)
        m_store->addApi(this);
}

// The widget of the callback is going by now.
KxThemeJsApi::~KxThemeJsApi()
{
    // A callback that does nothing, rather than an empty one, because sendToPage would answer an
    // empty one by calling the page directly.
    m_pageCallback = [](const QString&, const QString&) {};
    if (m_store)
        m_store->removeApi(this);
    // Stopping the download below may still lead to slots of this object, and these must not close
    // the owner's widgets any more.
    disconnect(this, &KxThemeJsApi::closeModalWidget, nullptr, nullptr);
    disconnect(this, &KxThemeJsApi::closeSideWidget, nullptr, nullptr);
    // Comes last, after the callback and the closing signals are cut off. It reaches only a change
    // that this page has started.
    emit stopDownload();
}

void KxThemeJsApi::sendToPage(const QString& function, const QString& data)
{
    if (m_pageCallback)
        m_pageCallback(function, data);
    else
        callbackToJS(function, data);
}

// --- applying ---

void KxThemeJsApi::apply(KxWebViewJSContext& context)
{
    // Taken before any other work, so that the time handed to the apply object covers the
    // preparation too.
    const qint64 start = QDateTime::currentMSecsSinceEpoch();
    const QVariantMap args = context.arguments();
    if (args.isEmpty() || !m_store)
        return;
    const QVariantMap record = prepareRecord(args.value("templateInfo").toMap(), property("entrance").toString());
    _Presentation* presentation = getActivePresentation();
    if (isThemeChangeRefused(presentation))
        return onDownloadError(record.value("datas").toMap().value("id").toInt());

    // The check above has ruled out a null presentation. All slides are the default: five slides
    // give 0 to 4.
    std::vector<int> indexes(size_t(BEAUTIFYDOCUMENT::getSlideCount(presentation)));
    std::iota(indexes.begin(), indexes.end(), 0);
    if (args.value("applySelectSlide").toBool()) {
        const QVector<int> selected = getSortedSelectedSlideIndexes();
        // An empty selection has to end here. Passed on, an empty list would make applyTemplate
        // replace the presentation's slides with the theme's own.
        if (selected.isEmpty())
            return onDownloadError(record.value("lists").toList().value(0).toMap().value("id").toInt());
        // The selection takes the place of the full list: with slides 1 and 3 selected out of 0 to
        // 4, only 1 and 3 remain.
        indexes.assign(selected.begin(), selected.end());
    }
    // False means that nothing has started, so the page is told here.
    if (!m_store->applyTemplate(*this, *presentation, indexes, record, args, start))
        onApplyFailure();
}

void KxThemeJsApi::enableOneKeyApply(KxWebViewJSContext& context)
{
    setResult(context,
              QVariantMap{{"enableOneKey", isOneKeyEntranceEnabled(property("oneClickFpccombValue").toString())}});
}

void KxThemeJsApi::OneKeyApply(KxWebViewJSContext& context)
{
    QVariantMap args = context.arguments();
    // A missing or unreadable number becomes -1 and is turned away below; 0 is accepted.
    const int id = numberOr(args.value("id"), -1);
    if (id < 0 || !m_store)
        return;
    if (isThemeChangeRefused(getActivePresentation()))
        return onDownloadError(id);
    args.insert("second_entry", property("oneClickFpccombValue").toString());
    const slide_theme::RecommendFetchSimplifyData theme{id,
                                                        id,
                                                        args.value("resource_name").toString(),
                                                        numberOr(args.value("moban_type"), UnknownTemplateKind),
                                                        args.value("fontData").toMap(),
                                                        args.value("colorData").toMap()};
    KPopupCefWidget::closeActivePopupWidget();
    // beginOneClick drops any change under way, and all pages hear of that, this one included.
    m_store->beginOneClick(true, property("entrance").toString())
        ->changeSpecifiedTheme(theme, numberOr(args.value("file_type"), ThemeFileType), args);
    // The one-click service isn't connected to the pages, so this page is told here, as soon as
    // the call returns. It also closes the widgets.
    onDownloadSuccess(id);
}

void KxThemeJsApi::onApplySuccess()
{
    // Comes first, so the page learns the slide's new theme before it hears of the success.
    onSelectChange();
    sendToPage("applySuccess");
}

void KxThemeJsApi::onApplyFailure()
{
    sendToPage("applyFailure");
}

void KxThemeJsApi::onDownloadSuccess(int id)
{
    sendToPage("onDownloadSuccess", QString::number(id));
    emit closeModalWidget();
    emit closeSideWidget();
    emit closePopWidget();
}

void KxThemeJsApi::onDownloadError(int id)
{
    sendToPage("onDownloadError", QString::number(id));
}

// --- the page and the document ---

void KxThemeJsApi::webLoadFinish(KxWebViewJSContext&)
{
    emit showView();
}

void KxThemeJsApi::getEntrance(KxWebViewJSContext& context)
{
    // The owner's property wins; without it the pop-up window's entrance is used. If neither
    // exists, no result is set.
    if (const QVariant own = property("entrance"); own.isValid())
        setResult(context, own);
    else if (const QObject* window = kxPandoChangeThemePopWidget::instance(false))
        setResult(context, window->property("entrance"));
}

bool KxThemeJsApi::readThemeId()
{
    _Slide* slide = getCurrentSlide();
    // Without a current slide the remembered number stays, so this counts as no change.
    const QString id = slide ? slide->tags().value(TagKey::slideThemeId) : m_themeId;
    // Stores the new number and compares it with the old one in a single step. Going from "12" to
    // "15" returns true, and reading "15" again returns false.
    return std::exchange(m_themeId, id) != id;
}

void KxThemeJsApi::onSelectChange()
{
    if (readThemeId())
        sendToPage("selectChange", m_themeId);
}

void KxThemeJsApi::getMasterLayoutInfo(KxWebViewJSContext& context)
{
    // The result is ignored, but the number is now remembered, so the next onSelectChange stays
    // silent for the same theme.
    readThemeId();
    setResult(context, QVariantMap{{"is_ok", !m_themeId.isEmpty()}, {"id", m_themeId}});
}

void KxThemeJsApi::getRecommendData(KxWebViewJSContext& context)
{
    QVariantMap data;
    buildEncryptedPageData(data, m_pageData, getActivePresentation(), 1);
    setResult(context, data);
}

void KxThemeJsApi::getSlidePageCount(KxWebViewJSContext& context)
{
    setResult(context,
              QVariantMap{{"sumCount", getActivePresentationSlideCount()}, {"selectedCount", getSelectedSlideCount()}});
}

void KxThemeJsApi::showHoverPreview(KxWebViewJSContext& context)
{
    if (!context.arguments().isEmpty())
        emit toShowHoverPreview(context.arguments());
}

void KxThemeJsApi::stopHoverPreview(KxWebViewJSContext&)
{
    emit toStopHoverPreview();
}

// --- settings and forms ---

void KxThemeJsApi::widgetType(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"widgetType", int(changeThemeWidgetType())}});
}

void KxThemeJsApi::setWidgetType(KxWebViewJSContext& context)
{
    // The page passes itself as sender, so it doesn't get widgetTypeChange for its own request.
    if (m_store && !context.arguments().isEmpty())
        m_store->setWidgetType(this, context.getValue("widgetType").toInt());
}

void KxThemeJsApi::titleUnit(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"unitTitle", slide_theme::isTitleUnit()}});
}

void KxThemeJsApi::setTitleUnit(KxWebViewJSContext& context)
{
    // Pages send "titleUnit" as a number, but get the setting back as a bool under "unitTitle".
    if (m_store && !context.arguments().isEmpty())
        m_store->setTitleUnit(this, context.getValue("titleUnit").toInt() != 0);
}

void KxThemeJsApi::changeThemeWinStatus(KxWebViewJSContext& context)
{
    WidgetState state = WidgetAtMinimum;
    // The owner writes its answer through the pointer while the signal is being sent, so the
    // connection has to be direct. With no receiver the state stays WidgetAtMinimum.
    emit getModalWidgetState(&state);
    setResult(context, QVariantMap{{"winState", QString::number(state)}});
}

void KxThemeJsApi::showMaximized(KxWebViewJSContext&)
{
    emit setModalWidgetState(WidgetFillsScreen);
}

void KxThemeJsApi::showMinimized(KxWebViewJSContext&)
{
    emit setModalWidgetState(WidgetAtMinimum);
}

void KxThemeJsApi::showSideWidget(KxWebViewJSContext& context)
{
    if (context.arguments().isEmpty() || !m_store)
        return;
    // The other pages are told before the side widget appears, and this page's window closes only
    // after its arguments have been handed over.
    m_store->broadcast(this, "sideWidgeEntrance", {});
    showChangeThemeSideWidget(mainWindowOf(webViewContainer()), context.arguments());
    emit closeModalWidget();
}

void KxThemeJsApi::showSeparateWidget(KxWebViewJSContext& context)
{
    const QVariantMap args = context.arguments();
    // Looked up before anything closes, so the pop-up stays open when the command is missing.
    KCommand* command = findHostCommand(ThemeWindowCommandName);
    if (args.isEmpty() || !command)
        return;
    emit closePopWidget();
    // The property names the caller just for this trigger. It is cleared right after, or a later
    // start from elsewhere would carry the same entry.
    command->setProperty("_Caller_", handedOverProperties(args).value("extra").toMap().value("entry"));
    command->trigger();
    command->setProperty("_Caller_", {});
    // The window is asked for only after the command has run, and then receives the arguments for
    // its page.
    if (kxPandoChangeThemePopWidget* window = kxPandoChangeThemePopWidget::instance(true))
        setTransferData(window->webViewContainer(), args);
    setResult(context, QVariantMap{{"is_ok", true}});
}
