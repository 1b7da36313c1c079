/*
 * Shows a web page for diagrams in a gallery popup. init() makes the inner Page, loads the
 * address, marks the web container with the page source and hands the widget to the view. When the
 * page needs its API, Page passes the call back to the view's virtual createJsApi(), so a derived
 * view can supply another API without a page class of its own.
 */
#include "zenpando/scene/diagrampages/kxvirtualdiagramwebgalleryview.h"

#include "host/web/kxwebviewcontainer.h"
#include "zenpando/beautify/newslide/layout/konlinediagramdataservice.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/scene/diagrampages/kxchangediagramjsapi.h"
#include "zenpando/web/kxpomracommonwebwidget.h"
#include "zenpando/web/kwebresourcelocator.h"

class KxVirtualDiagramWebGalleryView::Page : public KxPomraCommonWebWidget
{
public:
    explicit Page(KxVirtualDiagramWebGalleryView& view)
        : KxPomraCommonWebWidget(view.command(), &view, QStringLiteral("kxvirtual_diagram_web_gallery_view"))
        , m_view(view)
    {
    }

protected:
    ovolite::KxCommonJsApi* createJsApi() override { return m_view.createJsApi(webViewContainer()); }

private:
    // Holds as long as the page doesn't outlive the view, which is given to the base as its parent
    // widget.
    KxVirtualDiagramWebGalleryView& m_view;
};

KxVirtualDiagramWebGalleryView::KxVirtualDiagramWebGalleryView(KxGalleryCommand* command, QWidget* parent,
                                                               int pageSource)
    : KxPandoWebGalleryView(command, parent)
    , m_pageSource(pageSource)
{
}

void KxVirtualDiagramWebGalleryView::init(const QString& url)
{
    auto* page = new Page(*this);
    page->init(url, getServerAppId());
    if (KxWebViewContainer* container = page->webViewContainer())
        container->setProperty("pageSource", m_pageSource);
    setWebWidget(page);
}

KxWebViewJsApiBase* KxVirtualDiagramWebGalleryView::createJsApi(KxWebViewContainer* container)
{
    return new KxChangeDiagramJsApi(container);
}

QSize KxVirtualDiagramWebGalleryView::viewSizeForScreenType(BEAUTIFYDOCUMENT::ScreenType type) const
{
    switch (type) {
    case BEAUTIFYDOCUMENT::StandardScreen:
        return {314, 386};
    case BEAUTIFYDOCUMENT::PhoneScreen:
        return {347, 420};
    default:
        return {354, 338};
    }
}

void KxVirtualDiagramWebGalleryView::showEvent(QShowEvent* event)
{
    // Comes before the base class handles the event, so that a derived view can prepare itself
    // first.
    aboutToShow();
    KxPandoWebGalleryView::showEvent(event);
}

void KxVirtualDiagramWebGalleryView::hideEvent(QHideEvent*)
{
    // The module may be gone when the popup hides, so both the manager and the service are tested
    // before use.
    ZenPandoManager* module = ZenPandoManager::instance();
    KOnlineDiagramDataService* service = module ? module->getOnlineDiagramDataService() : nullptr;
    if (service && !service->usesDownloadWindow())
        service->onCancelTemplateDownload();
}
