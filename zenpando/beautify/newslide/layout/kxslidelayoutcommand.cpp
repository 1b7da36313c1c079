/*
 * Puts a command for slide layouts into the command factory and shows a web page as its gallery.
 * The factory item makes the command for a main window; the command makes a LayoutView, which
 * loads the command's page address and answers the page's script calls through a
 * KxSlideLayoutJsApi. The command itself changes no slide.
 */
#include "zenpando/beautify/newslide/layout/kxslidelayoutcommand.h"

#include "host/runtime/language.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "zenpando/beautify/newslide/layout/kxslidelayoutjsapi.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/scene/diagrampages/kxvirtualdiagramwebgalleryview.h"
#include "zenpando/web/utils/service_urls.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

const KCommandFactoryItem<KxSlideLayoutCommand, KxMainWindow> item("KxSlideLayoutCommand");

class LayoutView : public KxVirtualDiagramWebGalleryView
{
public:
    using KxVirtualDiagramWebGalleryView::KxVirtualDiagramWebGalleryView;

protected:
    // Whatever the screen type, the popup has one size.
    QSize viewSizeForScreenType(ScreenType) const override { return {560, 520}; }
    KxWebViewJsApiBase* createJsApi(KxWebViewContainer* container) override
    {
        return new KxSlideLayoutJsApi(container);
    }
};

} // namespace

KxSlideLayoutCommand::KxSlideLayoutCommand(KMainWindow* window, QObject* parent)
    : KxBeautifyDocumentWebGalleryRestartCommand(window, parent)
{
    setProperty("entrance", QStringLiteral("home"));
}

void KxSlideLayoutCommand::update()
{
    // Needs both a slide in the active view and a presentation that may be changed.
    setEnabled(getActiveViewSlide() && canChangeActivePresentation());
}

QString KxSlideLayoutCommand::customTip() const
{
    return ovrt::kCachedTr("zenpando_translate", "Layout: another arrangement for what stands on the slide");
}

QString KxSlideLayoutCommand::galleryPageUrl() const
{
    return getDomainUrlWithPath(QStringLiteral("pomraclientweb"),
                                QStringLiteral("/beautifypando/newslide/index.html#/layout"));
}

void KxSlideLayoutCommand::restart()
{
    // Before the first opening there is no view to reload; createGalleryView hands over the
    // address when it makes one.
    if (view() && view()->webWidget())
        view()->webWidget()->onReload();
}

KxQuarxWebGalleryView* KxSlideLayoutCommand::createGalleryView(QWidget* parent)
{
    auto* made = new LayoutView(this, parent, 0);
    made->init(galleryPageUrl());
    return made;
}
