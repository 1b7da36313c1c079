/*
 * Runs a command whose popup is a web page. The constructor sets the page's address,
 * createGalleryView builds view, page and script object around this command, and restart reloads
 * the page that view() holds.
 */
#include "zenpando/beautify/newslide/kxnewslidetemplatecommand.h"

#include "host/runtime/language.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "zenpando/beautify/pageapi/kxbeautifydocumentrestartcommandjsapi.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/scene/pages/kxscenecommand.h"
#include "zenpando/web/utils/service_urls.h"

namespace
{

// Made for its effect at load time: it registers the command under this name, and nothing else
// here refers to it.
const KCommandFactoryItem<KxNewSlideTemplateCommand, KxMainWindow> item("KxNewSlideTemplateCommand");

class NewSlidesView : public KxQuarxWebGalleryView
{
public:
    using KxQuarxWebGalleryView::KxQuarxWebGalleryView;

protected:
    QSize defaultViewSize() const override { return {780, 580}; }
};

} // namespace

KxNewSlideTemplateCommand::KxNewSlideTemplateCommand(KMainWindow* window, QObject* parent)
    : KxBeautifyDocumentWebGalleryRestartCommand(window, parent)
{
    setPageAddress(getDomainUrlWithPath(QStringLiteral("pomraclientweb"),
                                        QStringLiteral("/beautifypando/newslide/index.html#/new")));
}

void KxNewSlideTemplateCommand::update()
{
    setEnabled(BEAUTIFYDOCUMENT::isActivePresentationEditable());
}

// The reverse of what openTippedScene returns; that function runs on every query.
bool KxNewSlideTemplateCommand::isExtensible()
{
    return !openTippedScene(*this);
}

QString KxNewSlideTemplateCommand::customTip() const
{
    return ovrt::kCachedTr("zenpando_translate", "New slides from templates, in the look of your deck");
}

void KxNewSlideTemplateCommand::restart()
{
    // Without a view, or a page in it, there is nothing to reload.
    if (KPomraCommonWebWidget* page = view() ? view()->webWidget() : nullptr)
        page->onReload();
}

KxQuarxWebGalleryView* KxNewSlideTemplateCommand::createGalleryView(QWidget* parent)
{
    auto* gallery = new NewSlidesView(this, parent);
    auto* page = new KxBeautifyWebWidget(gallery, 0, true, galleryPageUrl());
    auto* api = new KxBeautifyDocumentRestartCommandJsApi(page->webViewContainer(), page);
    // Set before the page gets its script object, so a call from the page finds the command there.
    api->setCommand(this);
    page->setJsApi(api);
    gallery->setWebWidget(page);
    return gallery;
}
