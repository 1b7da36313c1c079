/*
 * Offers the selected diagram's alternatives in two popup buttons and in a pane. All three
 * commands go through followDiagram(), which writes the diagram's key and slide index into
 * properties of the command. They load the same page and give it a KxIntelligentLayoutJsApi; the
 * page source set on the web container tells the page which of the three it serves. The buttons
 * hide when no diagram fits, while the pane stays and tells its page about a new diagram.
 */
#include "zenpando/scene/diagrampages/kxdiagramgallerycommand.h"

#include "host/document/presentation.h"
#include "host/runtime/language.h"
#include "host/shell/ikview.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/beautify/newslide/layout/konlinediagramdataservice.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/units/unit_key.h"
#include "zenpando/scene/diagrampages/kxintelligentlayoutjsapi.h"
#include "zenpando/scene/diagrampages/kxvirtualdiagramwebgalleryview.h"
#include "zenpando/web/kwebresourcelocator.h"
#include "zenpando/web/kxpomracommonwebwidget.h"
#include "zenpando/web/utils/service_urls.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

const KCommandFactoryItem<KxDiagramStyleCommand, KxMainWindow> styleItem("KxDiagramStyleCommand");
const KCommandFactoryItem<KxDiagramItemsCommand, KxMainWindow> itemsItem("KxDiagramItemsCommand");

const KCommandFactoryItem<KxRelatedDiagramTpCommand, KxMainWindow> paneItem("KxRelatedDiagramTpCommand");

QString pageOfDiagrams()
{
    return getDomainUrlWithPath(QStringLiteral("pomraclientweb"),
                                QStringLiteral("/beautifypando/newslide/index.html#/diagram"));
}

// The command's page works on the diagram that the user has selected. False without one of a template.
bool followDiagram(KCommand& command)
{
    const IKView* view = getActiveView();
    const _Slide* slide = getActiveViewSlide();
    const QString key = view && slide ? view->diagram()->current() : QString();
    // An empty key stands for no view, no slide and no selected diagram alike. On false both
    // properties keep their former values, so the result, not the properties, tells whether a
    // diagram fits now.
    if (key.isEmpty() || isAiDiagramId(key))
        return false;
    command.setProperty("diagramID", key);
    command.setProperty("relatedSlideIndex", slide->index());
    return true;
}

class PaneOfDiagrams : public KxPomraCommonWebWidget
{
public:
    using KxPomraCommonWebWidget::KxPomraCommonWebWidget;

protected:
    ovolite::KxCommonJsApi* createJsApi() override { return new KxIntelligentLayoutJsApi(webViewContainer()); }
};

// Its page shows the diagram as it would be.
class DiagramView : public KxVirtualDiagramWebGalleryView
{
public:
    using KxVirtualDiagramWebGalleryView::KxVirtualDiagramWebGalleryView;

protected:
    KxWebViewJsApiBase* createJsApi(KxWebViewContainer* container) override
    {
        return new KxIntelligentLayoutJsApi(container);
    }
};

} // namespace

KxDiagramGalleryCommand::KxDiagramGalleryCommand(KMainWindow* window, QObject* parent, int pageSource)
    : KxBeautifyDocumentWebGalleryRestartCommand(window, parent)
    , m_pageSource(pageSource)
{
    setVisible(false);
}

void KxDiagramGalleryCommand::update()
{
    const bool fits = followDiagram(*this);
    setVisible(fits);
    // The order of the operands matters: only when followDiagram() has found an active view and
    // slide is the presentation dereferenced. With an edit flag of 0 the button shows but can't be
    // used.
    setEnabled(fits && getActivePresentation()->editFlag() != 0);
}

QString KxDiagramGalleryCommand::galleryPageUrl() const
{
    return pageOfDiagrams();
}

void KxDiagramGalleryCommand::restart()
{
    // Neither the view nor its widget need exist yet, and then there is no page to reload.
    if (view() && view()->webWidget())
        view()->webWidget()->onReload();
}

KxQuarxWebGalleryView* KxDiagramGalleryCommand::createGalleryView(QWidget* parent)
{
    auto* made = new DiagramView(this, parent, m_pageSource);
    // This can't move into a constructor of the view's base: the page gets its API from the
    // virtual createJsApi(), and during construction a base doesn't reach the override in
    // DiagramView.
    made->init(galleryPageUrl());
    return made;
}

KxDiagramStyleCommand::KxDiagramStyleCommand(KMainWindow* window, QObject* parent)
    : KxDiagramGalleryCommand(window, parent, DiagramStyleOfBar)
{
}

QString KxDiagramStyleCommand::customTip() const
{
    return ovrt::kCachedTr("zenpando_translate", "Style: the same words as another kind of diagram");
}

KxDiagramItemsCommand::KxDiagramItemsCommand(KMainWindow* window, QObject* parent)
    : KxDiagramGalleryCommand(window, parent, DiagramCountOfBar)
{
}

QString KxDiagramItemsCommand::customTip() const
{
    return ovrt::kCachedTr("zenpando_translate", "Items: the same diagram with more or fewer items");
}

void KxRelatedDiagramTpCommand::update()
{
    // Read first, because followDiagram() overwrites it. The key outlasts a gap in the selection:
    // diagram A, nothing, then A again sends no message, while A and then B sends one. The page is
    // tested last, so the properties follow the user even while there is no page.
    const QVariant former = property("diagramID");
    if (followDiagram(*this) && property("diagramID") != former && m_page)
        m_page->invokeJs(QStringLiteral("diagramChanged"), {});
}

QWidget* KxRelatedDiagramTpCommand::createExtendedWidget(QWidget* parent)
{
    // Done before the page is made, so that its first request already finds the selected diagram
    // in the properties.
    followDiagram(*this);
    m_page = new PaneOfDiagrams(this, parent, QStringLiteral("kxrelated_diagram_tp"));
    m_page->init(pageOfDiagrams(), getServerAppId());
    if (KxWebViewContainer* container = m_page->webViewContainer())
        container->setProperty("pageSource", int(DiagramStyleOfPane));
    return m_page;
}
