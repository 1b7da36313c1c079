/*
 * Connects the strip of designs with the model, the hover preview, the window for the whole deck
 * and the drop-down page. The model reports clicks and hovers by index; the command looks the tile
 * up and acts by its kind and state. The preview is shared state: hovering makes and moves it,
 * while a click or opening the drop-down hides it. update() keeps the strip's usability and the
 * model's screen type in step with the active presentation.
 */
#include "zenpando/beautify/newslide/gallery/kdododivedodonlinetemplateinlinecommand.h"

#include "host/document/presentation.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kpopupwidget.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/beautify/newslide/designs/kdesigntemplatedataservice.h"
#include "zenpando/beautify/newslide/gallery/kdododivedodonlinetemplategalleryinline.h"
#include "zenpando/beautify/newslide/gallery/kdododivedodonlinetemplatemodel.h"
#include "zenpando/beautify/newslide/gallery/kxpandotemplatepreviewwidget2.h"
#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/fulltext/window/fulltext_entries.h"
#include "zenpando/web/kwebresourcelocator.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/telemetry.h"

using namespace BEAUTIFYDOCUMENT;
using Item = KDododIvedodOnlineTemplateItem;

namespace
{

const KCommandFactoryItem<KDododIvedodOnlineTemplateInlineCommand, KxMainWindow>
    item("KDododIvedodOnlineTemplateInlineCommand");

class DesignsView : public KxQuarxWebGalleryView
{
public:
    using KxQuarxWebGalleryView::KxQuarxWebGalleryView;

protected:
    QSize defaultViewSize() const override { return {560, 520}; }
};

// The place in the list is the number, counted from 1: "qaToolbar" gives 1, "taskPane" 5,
// "designTemplate" 11. An unknown entry gives 0, since indexOf returns -1. Inserting a name
// anywhere but at the end would shift the numbers after it.
int shellEntryType(const QString& entry)
{
    static const QStringList entries{"qaToolbar", "tabButton", "contextMenu",   "fileMenu",
                                     "taskPane",  "shortcut",  "rbFileMenu",    "rbFileMenuSubMenu",
                                     "noTabPage", "homepage",  "designTemplate"};
    return entries.indexOf(entry) + 1;
}

} // namespace

KDododIvedodOnlineTemplateInlineCommand::KDododIvedodOnlineTemplateInlineCommand(KMainWindow* window, QObject* parent)
    : KxBeautifyDocumentWebGalleryCommand(window, parent)
    , m_model(new KDododIvedodOnlineTemplateModel(this))
{
    setPageAddress(KWebResourceLocator::pageUrl(PageTemplateInline));
    // Connected here and not with the strip, so clicks work without any widget.
    connect(m_model, &KGalleryAbstractModel::indexClicked, this,
            &KDododIvedodOnlineTemplateInlineCommand::onIndexClicked);
}

KGalleryAbstractModel* KDododIvedodOnlineTemplateInlineCommand::model() const
{
    return m_model;
}

void KDododIvedodOnlineTemplateInlineCommand::update()
{
    if (isMoreThemeTabShown()) { // the themes stand in its place
        setEnabled(false);
        setVisible(false);
        return;
    }
    setVisible(true);
    _Presentation* presentation = getActivePresentation();
    const bool isUsable =
        presentation && !isActiveDocumentRestricted(presentation) && getActiveSubWindow() && canEditInCurrentMode();
    setEnabled(isUsable);
    // The strip's buttons are set apart from the command's own state, so they are told separately.
    emit setButtonState(isUsable);
    // The screen type matters to the service's list alone. The model ignores a type it already
    // has, so calling this on each update asks for nothing new.
    if (isUsable && isMoreDesignSwitchOn())
        m_model->setScreenType(screenTypeOf(presentation));
}

QWidget* KDododIvedodOnlineTemplateInlineCommand::createInlineWidget(QWidget* parent)
{
    using Strip = KDododIvedodOnlineTemplateGalleryInline;
    auto* strip = new Strip(*this, parent);
    connect(this, &KDododIvedodOnlineTemplateInlineCommand::setButtonState, strip, &Strip::setButtonState);
    // The strip is the context object, so the connection ends with it and the captured pointer
    // isn't used afterwards.
    connect(m_model, &KGalleryAbstractModel::indexHovered, strip,
            [this, strip](int index) { onIndexHovered(index, *strip); });
    return strip;
}

QWidget* KDododIvedodOnlineTemplateInlineCommand::createExtendedWidget(QWidget* parent)
{
    hidePreview();
    auto* view = new DesignsView(this, parent);
    auto* page = new KxBeautifyWebWidget(view, 0, true, pageAddress());
    auto* api = new KxBeautifyDocumentJsApi(page->webViewContainer(), page);
    // The page's script interface gets its command before the page gets the interface.
    api->setCommand(this);
    page->setJsApi(api);
    view->setWebWidget(page);
    // The view goes when its popup goes; deleteLater lets the signal finish first.
    if (const auto* popup = qobject_cast<KPopupWidget*>(parent))
        connect(popup, &KPopupWidget::aboutToDestory, view, &QObject::deleteLater);
    return view;
}

// Acts by what the tile holds. An installed design is applied and the function ends there, without
// telemetry. A tile of the service opens the window, or fetches its picture again if that had
// failed; both count as a click.
void KDododIvedodOnlineTemplateInlineCommand::onIndexClicked(int index)
{
    Item* tile = m_model->tile(index);
    // Hidden tiles and those still loading count as disabled, so their clicks end here.
    if (!tile || !tile->isEnabled())
        return;
    hidePreview();
    if (tile->kind() == Item::LocalDesign) {
        const QString path = tile->data().value(QStringLiteral("localPath")).toString();
        if (tile->hasImage() && !path.isEmpty())
            ZenPandoManager::instance()->getDesignTemplateDataService()->applyLocalDesignFile(path);
        return;
    }
    // The place is counted from 1: index 0 is reported as "1".
    EventArgs click =
        makeEventArgs({{"place", QString::number(index + 1)}, {"btn_name", "booth"}, {"source", "booth"}});
    const QVariantMap source{{"source", "booth"}, {"tdx", tile->templateIndex()}};
    if (tile->hasLoadFailed())
        tile->loadThumbnail(true);
    else
        openFullTextBeautifyDialog({{"source", "booth"}, {"tdx", tile->templateIndex()}, {"transferData", source}},
                                   FullTextTab::Skin);
    postTelemetryEvent(QStringLiteral("zq_fulltextbeauty_button_click"), click);
}

// Shows the large preview for a loaded design of the service; over any other tile, or none, the
// preview goes away.
void KDododIvedodOnlineTemplateInlineCommand::onIndexHovered(int index,
                                                             const KDododIvedodOnlineTemplateGalleryInline& strip)
{
    const Item* tile = m_model->tile(index);
    if (!tile || !tile->isEnabled() || tile->kind() != Item::OnlineTemplate || tile->hasLoadFailed() ||
        !strip.isVisible())
        return hidePreview();
    // An index the strip isn't hovering now leaves the preview as it is.
    if (index != strip.hoveredIndex())
        return;
    // Made at the first hover and used again. The QPointer turns null if the widget is deleted,
    // and the next hover then makes another.
    if (!m_preview)
        m_preview = new KxPandoTemplatePreviewWidget2(mainWindow());
    // Sizes before scaling, by the shape of the slides; scaled() is applied when they are handed
    // over.
    const QSize size = tile->screenType() == WideScreen ? QSize(365, 210) : QSize(340, 258);
    // Lines up with the tile's left edge and stands 10 scaled pixels below the strip.
    const QPoint below =
        strip.mapToGlobal(QPoint(strip.tileRect(index).left(), strip.height())) + QPoint(0, scaled(10));
    m_preview->showPreview(below, {scaled(size.width()), scaled(size.height())},
                           {{"screenTypeValue", tile->screenType()}, {"imgUrl", tile->data().value("thumbUrl")}});
}

void KDododIvedodOnlineTemplateInlineCommand::hidePreview()
{
    if (m_preview)
        m_preview->hidePreview();
}

HRESULT KDododIvedodOnlineTemplateInlineCommand::namedValue(const QString& name, QVariant& value)
{
    // Handed out once: the property is cleared after reading, so a second question gets an empty
    // text.
    if (name == QLatin1String("_APP_SRC_")) {
        value = property("_APP_SRC_").toString();
        setProperty("_APP_SRC_", QVariant());
        return S_OK;
    }
    if (name == QLatin1String("businessFrom"))
        value = property("businessFrom").toString();
    if (name == QLatin1String("shellEntryType")) {
        const QString entry = property("shellEntryType").toString();
        // The type the caller put into value chooses the form: for "taskPane" an int gets 5,
        // anything else gets the text.
        value = value.type() == QVariant::Int ? QVariant(shellEntryType(entry)) : QVariant(entry);
    }
    return E_NOTIMPL; // callers take what was filled in
}
