/*
 * Starts, replaces and reports changes of theme for the pages and tiles. Each of the three ways
 * in, applyTemplate, applyById and beginOneClick, first calls dropChange, so at most one of the
 * three members for a running change is set. For a page's own change, connectPages then links the
 * change's signals to the registered page APIs before the work starts. The apply and replace
 * objects give up their place here once they report that they have finished. The form of the page
 * and the title setting go out through broadcast, which leaves out the page that made the change.
 */
#include "zenpando/theme/changetheme/pageapi/changethemesettingsstore.h"

#include "host/document/presentation.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/theme/changetheme/apply/kxthemereplacedoc.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/changetheme/pageapi/kxthemejsapi.h"
#include "zenpando/theme/oneclick/apply/kxcustomapplytheme.h"
#include "zenpando/theme/oneclick/ioneclickthemeservice.h"
#include "zenpando/theme/template/template_units.h"
#include "zenpando/web/utils/host_access.h"

#include <numeric>

using namespace BEAUTIFYDOCUMENT;
using theme::KxApplyTheme;
using theme::KxThemeReplaceDoc;
using theme::ThemeChange;

ChangeThemeSettingsStore* changeThemeSettingsStore()
{
    ZenPandoManager* manager = ZenPandoManager::instance();
    // The manager can be null while the module is unloaded, so callers have to test the result.
    return manager ? manager->service<ChangeThemeSettingsStore>([] { return new ChangeThemeSettingsStore; }) : nullptr;
}

ThemeWidgetType changeThemeWidgetType()
{
    const ChangeThemeSettingsStore* store = changeThemeSettingsStore();
    return store ? store->widgetType() : ThemeInWindow;
}

bool isThemeChangeRefused(const _Presentation* presentation)
{
    // The null test comes first, because the later checks stand for a presentation that exists.
    return !presentation || !canChangeActivePresentation() || !isEditModeNormal() ||
           isActiveDocumentRestricted(presentation);
}

ChangeThemeSettingsStore::ChangeThemeSettingsStore()
{
    // A change still under way is dropped when quitting begins, while the manager still exists.
    connect(ZenPandoManager::instance(), &ZenPandoManager::quitBegins, this, [this] { dropChange(); });
}

// Defined here because the unique pointers need the complete types, which the header only
// forward-declares.
ChangeThemeSettingsStore::~ChangeThemeSettingsStore() = default;

void ChangeThemeSettingsStore::broadcast(const KxThemeJsApi* sender, const QString& function, const QString& data) const
{
    // A null sender matches no entry, so then every registered page hears the call. It goes
    // straight to callbackToJS and doesn't pass through a page's own callback.
    for (KxThemeJsApi* api : m_apis)
        if (api != sender)
            api->callbackToJS(function, data);
}

void ChangeThemeSettingsStore::setWidgetType(const KxThemeJsApi* sender, int type)
{
    // The type comes from a page as a plain number, so only the two enum values get past this
    // point and the cast below is always valid.
    if (type == m_widgetType || (type != ThemeInWindow && type != ThemeInPane))
        return;
    // Set before the loop, since orderStatusList reads the member to learn which form goes first.
    m_widgetType = ThemeWidgetType(type);
    broadcast(sender, "widgetTypeChange", KxThemeJsApi::formatResult(QVariantMap{{"widgetType", type}}));
    for (const KMainWindow* window : kxApp->getMainWindows())
        orderStatusList(window);
}

void ChangeThemeSettingsStore::orderStatusList(const KMainWindow* window) const
{
    auto* list = qobject_cast<KListCommand*>(findCommand(window, QStringLiteral("pandoStatusDesignInfo")));
    // Only a list of exactly two entries is reordered; a missing or different list leaves last
    // null.
    KCommand* last = list && list->count() == 2 ? list->subCommand(1) : nullptr;
    // Moves the last entry only if it is the chosen form, so repeated calls change nothing. With
    // the pane chosen, window then pane becomes pane then window; on the next call the last entry
    // is the window and the method returns.
    if (!last || last->commandName() != (m_widgetType == ThemeInPane ? ThemePaneCommandName : ThemeWindowCommandName))
        return;
    list->removeSubCommand(last);
    list->insertSubCommand(0, last);
}

void ChangeThemeSettingsStore::setTitleUnit(const KxThemeJsApi* sender, bool flag)
{
    if (flag == slide_theme::isTitleUnit())
        return;
    slide_theme::setTitleUnit(flag);
    broadcast(sender, "titleUnitChange", KxThemeJsApi::formatResult(QVariantMap{{"unitTitle", flag}}));
}

void ChangeThemeSettingsStore::dropChange(const KxThemeJsApi* caller)
{
    // Deleting the unfinished object is what takes the change back. For the one-click service only
    // this store's share goes; anyone else who holds the shared pointer keeps it alive.
    m_applyObject.reset();
    m_replaceDoc.reset();
    m_oneClickService.reset();
    broadcast(caller, "applyDropped", {}); // a tile that still shows that it works
}

void ChangeThemeSettingsStore::createApplyObject(_Presentation& presentation, const std::vector<int>& indexes,
                                                 bool isTitleUnit)
{
    m_applyObject = std::make_unique<theme::KxCustomApplyThemeWithUi>(
        &presentation, indexes, theme::ApplyThemeOptions{.isTitleUnit = isTitleUnit, .downloadToFile = true});
    // The signal comes from the object itself, so it must not be deleted on the spot. Giving up
    // ownership also keeps a later dropChange from taking back a finished change.
    connect(m_applyObject.get(), &KxApplyTheme::applyThemeFinished, this,
            [this] { m_applyObject.release()->deleteLater(); });
}

void ChangeThemeSettingsStore::createReplaceObject()
{
    m_replaceDoc = KxThemeReplaceDoc::create(true, KxThemeReplaceDoc::WithWindow);
    // Same handover as for the apply object. The deferred deletion lets slots connected later to
    // replaceFinished still run.
    connect(m_replaceDoc.get(), &KxThemeReplaceDoc::replaceFinished, this,
            [this] { m_replaceDoc.release()->deleteLater(); });
}

void ChangeThemeSettingsStore::connectPages(ThemeChange& change, KxThemeJsApi& caller)
{
    for (KxThemeJsApi* api : std::as_const(m_apis)) {
        connect(&change, &ThemeChange::success, api, &KxThemeJsApi::onApplySuccess);
        connect(&change, &ThemeChange::failure, api, &KxThemeJsApi::onApplyFailure);
        connect(&change, &ThemeChange::downloadSuccess, api, &KxThemeJsApi::onDownloadSuccess);
        connect(&change, &ThemeChange::downloadFailure, api, &KxThemeJsApi::onDownloadError);
    }
    // Only the page that asked can stop the download; the others just hear the outcome.
    connect(&caller, &KxThemeJsApi::stopDownload, &change, &ThemeChange::onStopDownload);
}

bool ChangeThemeSettingsStore::applyTemplate(KxThemeJsApi& caller, _Presentation& presentation,
                                             const std::vector<int>& indexes, const QVariantMap& record,
                                             const QVariantMap& args, qint64 startTime)
{
    // The caller is left out, or it would hear applyDropped for the change it is just starting.
    dropChange(&caller);
    const QVariantList fonts = args.value("fonts").toMap().value("lists").toList();
    if (!indexes.empty() && !isBlankPresentation(&presentation)) {
        createApplyObject(presentation, indexes, slide_theme::isTitleUnit());
        connectPages(*m_applyObject, caller);
        // Pages are connected before this call, so signals sent during it reach them. After a
        // failure the member is emptied, which makes the result false.
        if (failed(m_applyObject->apply(record, args, startTime)))
            m_applyObject.reset();
        else
            m_applyObject->downloadFonts(fonts);
        return m_applyObject != nullptr;
    }

    createReplaceObject();
    connectPages(*m_replaceDoc, caller);
    for (KxThemeJsApi* api : std::as_const(m_apis)) {
        connect(m_replaceDoc.get(), &KxThemeReplaceDoc::close, api, &KxThemeJsApi::closeWidget);
        connect(m_replaceDoc.get(), &KxThemeReplaceDoc::replaceFinished, api, &KxThemeJsApi::closeModalWidget);
        connect(m_replaceDoc.get(), &KxThemeReplaceDoc::replaceFinished, api, &KxThemeJsApi::closeSideWidget);
    }
    // Fonts are fetched only once the replacement has started; otherwise the object goes and the
    // caller gets false.
    if (!m_replaceDoc->replace(&presentation, record, args))
        m_replaceDoc.reset();
    else
        m_replaceDoc->downloadFonts(fonts);
    return m_replaceDoc != nullptr;
}

void ChangeThemeSettingsStore::applyById(_Presentation& presentation, const QVariantMap& params)
{
    dropChange();
    if (isBlankPresentation(&presentation)) {
        createReplaceObject();
        m_replaceDoc->start(&presentation, params);
        return;
    }
    std::vector<int> indexes(size_t(getSlideCount(&presentation)));
    // Lists all slides from zero: three slides give 0, 1, 2.
    std::iota(indexes.begin(), indexes.end(), 0);
    // Passes true whatever the shared title setting says, unlike applyTemplate.
    createApplyObject(presentation, indexes, true);
    m_applyObject->requestAndApply(&presentation, params);
}

std::shared_ptr<slide_theme::IOneClickThemeService> ChangeThemeSettingsStore::beginOneClick(bool specify,
                                                                                            const QString& entrance)
{
    dropChange();
    m_oneClickService = slide_theme::createOneClickThemeService(specify);
    m_oneClickService->setEntrance(entrance);
    // The store keeps a share as well, so that the next change can let go of this one.
    return m_oneClickService;
}
