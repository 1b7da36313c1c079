/*
 * Offers a popup with a web page that shows other arrangements for the selected diagram. update
 * decides whether the button shows and whether it can be pressed, and trigger puts the widget from
 * createExtendedWidget into a popup at the mouse pointer. That widget is a gallery view around a
 * web page, and the page's script talks to a KxPandoDiagramSchemesJsApi made for it.
 */
#include "zenpando/beautify/identify/arrange/kxpandodiagramschemescommand.h"

#include "zenpando/beautify/identify/arrange/kxpandodiagramschemesjsapi.h"
#include "zenpando/beautify/identify/arrange/kxpandosmartdiagramrecognizelayout.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/units/recognized_units.h"
#include "zenpando/web/utils/service_urls.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/runtime/language.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kpopupwidget.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

const KCommandFactoryItem<KxPandoDiagramSchemesCommand, KxMainWindow> item("KxPandoDiagramSchemesCommand");

class SchemesView : public KxQuarxWebGalleryView
{
public:
    using KxQuarxWebGalleryView::KxQuarxWebGalleryView;

protected:
    QSize defaultViewSize() const override { return {520, 470}; }
};

bool isOfRecognizedDiagram(drawing::AbstractShape* drawn)
{
    Shape& shape = *getApiShape(drawn);
    // A recognition record is enough by itself; only without one is the shape's tag read as a
    // number and compared.
    return recognitionRecord(shape) || shape.tags().value(TagKey::templateIndex).toInt() == recognizedTemplateIndex;
}

} // namespace

KxPandoDiagramSchemesCommand::KxPandoDiagramSchemesCommand(KMainWindow* window, QObject* parent)
    : KxBeautifyDocumentWebGalleryCommand(window, parent)
{
    setVisible(false);
}

void KxPandoDiagramSchemesCommand::update()
{
    const _Slide* slide = getActiveViewSlide();
    // The order matters for speed: currentSlideHasUniformItems may run a whole recognition pass on
    // this thread, and the && keeps that from happening when no selected shape belongs to a
    // recognised diagram.
    const bool fits =
        slide &&
        std::ranges::any_of(collectRangeShapes(getSelectionShapeRange(), Collect::Leaves), isOfRecognizedDiagram) &&
        currentSlideHasUniformItems(true);
    setVisible(fits);
    // fits is false without a slide, so the pointer is read only when it is set. With an edit flag
    // of 0 the button shows but stays disabled.
    setEnabled(fits && slide->presentation().editFlag() != 0);
}

QString KxPandoDiagramSchemesCommand::customTip() const
{
    return ovrt::kCachedTr("zenpando_translate", "Arrange: as a row, a column or a grid, with more or fewer items");
}

void KxPandoDiagramSchemesCommand::trigger()
{
    auto* popup = new KPopupWidget(mainWindow());
    popup->setContentWidget(createExtendedWidget(popup));
    popup->exec(QCursor::pos());
    KxBeautifyDocumentWebGalleryCommand::trigger();
}

QWidget* KxPandoDiagramSchemesCommand::createExtendedWidget(QWidget* parent)
{
    auto* view = new SchemesView(this, parent);
    auto* page = new KxBeautifyWebWidget(
        view, 0, true,
        getDomainUrlWithPath(QStringLiteral("pomraclientweb"), QStringLiteral("/beautifypando/schemes/index.html")));
    page->setJsApi(new KxPandoDiagramSchemesJsApi(page->webViewContainer(), page));
    view->setWebWidget(page);
    // Only a popup gives this signal; under another kind of parent the view lives until that
    // parent deletes it.
    if (const auto* popup = qobject_cast<KPopupWidget*>(parent))
        connect(popup, &KPopupWidget::aboutToDestory, view, &QObject::deleteLater);
    return view;
}
