// Collages: which frames there are for the user's pictures, and the tool that lets him adjust them.
#include "zenpando/beautify/pane/api/kxsmartbeautifypanejsapi.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "zenpando/beautify/pane/controller/kxrunnercontroller.h"
#include "zenpando/picture/collage/collage_preview.h"
#include "zenpando/picture/collage/kplacingpicturescontext.h"
#include "zenpando/picture/placingtool/kxplacingpicturesscreenshottool.h"

#include <QBuffer>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Describes the collage that the slide's pictures form, offers schemes for them with SVG previews,
// and opens the tool that adjusts an existing one. Both queries feed a KPlacingPicturesContext
// from picturesAsRead, so their answers rest on the same picture order. The previews are written
// to a buffer in memory and travel as text inside the answer. adjustCollage switches the
// controller's transaction sink off, and the tool's end callback switches it on again and reports
// to the page.
QString previewOf(const KPlacingPicturesScheme& scheme, const QSize& size)
{
    QBuffer svg;
    svg.open(QIODevice::WriteOnly);
    writeCollagePreviewSvg(scheme, svg, QRect(QPoint(), size));
    return QString::fromUtf8(svg.data());
}

} // namespace

// The service fills its frames in this order, too.
std::vector<Shape*> KxSmartBeautifyPaneJsApi::picturesAsRead()
{
    const std::vector<Shape*> pictures = _collectPictureShapes();
    CollagePictures places;
    // One place is pushed for each picture, in the same order, because the reading order comes
    // back as positions in this list. Positions 1, 0 therefore mean pictures[1] first, then
    // pictures[0].
    for (Shape* picture : pictures) {
        const QRectF place = placedRect(*picture);
        places.push_back({place.x(), place.y(), place.width(), place.height()});
    }
    std::vector<Shape*> ordered;
    for (const int position : collageReadingOrder(places))
        ordered.push_back(pictures[position]);
    return ordered;
}

void KxSmartBeautifyPaneJsApi::getCurrentCollageInfo(KxWebViewJSContext& context)
{
    _Slide* slide = currentSlide();
    if (!slide)
        return setResult(context, QVariantMap{{"count", 0}});
    KPlacingPicturesContext collage(*slide);
    collage.initFromPictures(getDiagramID(), picturesAsRead());
    const KPlacingPicturesContext::Current current = collage.currentInfo();
    QVariantMap answer{{"count", current.count}};
    // With a count of 0 there is no scheme to describe, so the page gets the count alone.
    if (current.count > 0)
        answer.insert({{"schema", current.scheme}, {"crop", current.crop}, {"margin", current.spacing2}});
    setResult(context, answer);
}

void KxSmartBeautifyPaneJsApi::getCollageSchema(KxWebViewJSContext& context)
{
    _Slide* slide = currentSlide();
    if (context.arguments().isEmpty() || !slide)
        return;
    // The page sends its numbers as texts. A missing "width" gives 83, "120" gives 120, and a text
    // that is no number gives 0.
    const auto number = [&](const char* name, const char* usual) {
        return context.getValue(name, usual).toString().toInt();
    };
    const bool crops = context.getValue("crop", "false").toString() == "true";
    const QSize size(number("width", "83"), number("height", "83"));
    KPlacingPicturesContext collage(*slide);
    collage.initFromPictures(getDiagramID(), picturesAsRead());
    QVariantList schemas;
    for (const KPlacingPicturesScheme& scheme : collage.buildSchemes(number("collageCount", "3"), crops))
        schemas.append(
            QVariantMap{{"schema", scheme.code}, {"name", scheme.name}, {"iamge", previewOf(scheme, size)}}); // sic
    setResult(context, schemas.isEmpty() ? QVariant() : QVariantMap{{"data", schemas}});
}

void KxSmartBeautifyPaneJsApi::adjustCollage(KxWebViewJSContext& context)
{
    KxView* view = m_controller.view();
    _Slide* slide = currentSlide();
    QString key;
    // The first picture that has placing info decides; later ones no longer replace the key. With
    // no key at all there is nothing to adjust and the tool stays closed.
    for (Shape* picture : _collectPictureShapes())
        key = key.isEmpty() ? readPlacingInfo(*picture) : key;
    if (!view || !slide || key.isEmpty())
        return setResult(context, QVariantMap{{"isOk", false}});

    // The offers go on to hold: this is a step like those that the page makes.
    m_controller.unadviseTransactionSink();
    // Has to be read before the tool opens, as it is the mark that the end is compared with: 7
    // before and 8 after is a change, 7 and 7 is not, even if the user confirmed.
    const quint32 stepBefore = slide->presentation().transactionTool().topStep();
    // The tool can outlive this object, so the callback holds a guarded pointer and does nothing
    // once the object is gone.
    const auto end = [self = QPointer(this), stepBefore](bool isKept) {
        if (!self)
            return;
        const _Presentation* presentation = self->m_controller.currentPresentation();
        const bool isChanged =
            isKept && presentation && self->currentPresentation()->transactionTool().topStep() > stepBefore;
        if (isChanged)
            self->m_controller.countApplyStep();
        self->m_controller.adviseTransactionSink();
        self->callbackToJS(
            "applyChangeEffect",
            formatResult(QVariantMap{{"module", "placingpicture"}, {"result", isKept}, {"isChanged", isChanged}}));
    };
    // If the tool doesn't open, the sink is put back right here, since otherwise that is left to
    // the end callback.
    const bool isOpen = KxPlacingPicturesScreenShotTool::open(*view, key, end);
    if (!isOpen)
        m_controller.adviseTransactionSink();
    setResult(context, QVariantMap{{"isOk", isOpen}});
}
