// Designs go onto the slide, and off it again.
#include "zenpando/beautify/pane/api/kxsmartbeautifypanejsapi.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/runtime/kxloggerlite.h"
#include "host/shell/kxview.h"
#include "host/shell/useredit.h"
#include "zenpando/beautify/pane/controller/kxrunnercontroller.h"
#include "zenpando/beautify/pane/kxsmartbeautifypane.h"
#include "zenpando/beautify/pane/kxsmartbeautifyservice.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/leaf_shapes.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Puts downloaded designs onto the slide and takes them off again through the presentation's own
// undo. canApplyOnlineSlide switches the controller's transaction sink off and
// onOnlineSlideApplied switches it on again, so the two frame the edit between them. A success
// with option 0 raises the controller's step count, and that count bounds what undoApply may take
// back. The remaining calls answer from state that the controller keeps, or note which shape or
// feature was applied.
const QString LogTag = QStringLiteral("zenpando smart");

} // namespace

void KxSmartBeautifyPaneJsApi::insertOnlineSlideByUrl(KxWebViewJSContext& context)
{
    setShowDownloadWindow(false);
    requestOnlineSlide(context.arguments(), context.getValue("featureTypes").toStringList().contains("carousel"));
}

int KxSmartBeautifyPaneJsApi::targetSlideIndex()
{
    return m_controller.slideIndex();
}

KxSmartBeautifyAdapter* KxSmartBeautifyPaneJsApi::uploadOwner()
{
    return &m_controller;
}

// A pane that is closing has been told of an edit or another slide: its offers are of the former state.
bool KxSmartBeautifyPaneJsApi::canApplyOnlineSlide(int&)
{
    // Both this and the slide check run while the sink is still on, so an edit or a slide switch
    // by the user can close the pane before isOpen() is asked below.
    if (KxView* view = m_controller.view())
        view->endInPlaceEditing();
    m_controller.checkSlideSwitched();
    // The sink is off from here even when the answer is false; onOnlineSlideApplied puts it back
    // for success and failure alike.
    m_controller.unadviseTransactionSink();
    return m_pane.isOpen() && currentPresentation() && !currentPresentation()->isBusy();
}

void KxSmartBeautifyPaneJsApi::onOnlineSlideApplied(bool ok, int option, const QString& callback)
{
    if (ok && option == 0)
        m_controller.countApplyStep();
    // A failed apply leaves an earlier mark standing; getMasterLayoutInfo is what clears it.
    m_isMasterInfoStale |= ok;
    m_controller.adviseTransactionSink();
    for (const QString& listener : {QStringLiteral("afterApplyOnlineSlide"), callback})
        callbackToJS(listener, ok ? "true" : "false");
}

void KxSmartBeautifyPaneJsApi::cancelApply(KxWebViewJSContext&)
{
    cancelDownload();
    KxLoggerLite::writeInfo(LogTag, "cancelApply:");
}

void KxSmartBeautifyPaneJsApi::undoApply(KxWebViewJSContext& context)
{
    // First, since what the user is still typing is a step of his own, after which nothing is ours to undo.
    if (KxView* view = m_controller.view())
        view->endInPlaceEditing();
    _Presentation* presentation = currentPresentation();
    if (!presentation || !isFreeForEdits(*presentation))
        return;
    const int applied = m_controller.applySteps();
    // With 2 steps applied out of a maximum of 5, the range is -3 to 2: no "step" undoes 2, 9 is
    // cut to 2, and -4 becomes -3, which redoes three. The lower bound may not exceed the upper
    // one, so maxApplySteps() must never be negative.
    const int steps =
        std::clamp(context.getValue("step", applied).toInt(), applied - m_controller.maxApplySteps(), applied);
    if (steps == 0)
        return;
    KxLoggerLite::writeInfo(LogTag, QStringLiteral("undoApply:%1").arg(steps));
    presentation->transactionTool().undo(steps);
}

void KxSmartBeautifyPaneJsApi::getApplyParams(KxWebViewJSContext& context)
{
    // Until the image infos are merged the page gets an empty map, without the "imageInfoMap" key.
    setResult(context,
              m_controller.imageInfoMerged() ? QVariantMap{{"imageInfoMap", m_controller.imageInfos()}} : QVariantMap());
}

void KxSmartBeautifyPaneJsApi::getReplacePics(KxWebViewJSContext& context)
{
    if (m_pane.isOpen())
        setResult(context, QVariantMap{{"result", "ok"}, {"data", m_controller.cutoutReplacePictures()}});
}

void KxSmartBeautifyPaneJsApi::afterApplyCreativeCrop(KxWebViewJSContext& context)
{
    _Slide* slide = currentSlide();
    if (!slide)
        return;
    int groupCode = 0;
    visitSlideShapeTree(*slide, [&](Shape& shape) {
        const Tags& tags = shape.tags();
        if (tags.value(TagKey::diagramModelType) != "creativeCrop" ||
            tags.value("OVO_VQ_CREATIVE_CROP_TEMPLATE_ID") != context.getValue("tdx").toString())
            return true;
        groupCode = tags.value(TagKey::diagramGroupCode).toInt();
        // For a shape inside a group the group's id is kept, not its own. When no shape matches,
        // the former id stays and the page is told group code 0.
        m_creativeCropShapeId = (shape.parentGroup() ? shape.parentGroup() : &shape)->id();
        return false;
    });
    setResult(context, QVariantMap{{"groupCode", groupCode}});
}

void KxSmartBeautifyPaneJsApi::setSmartBeautifyInfo(KxWebViewJSContext& context)
{
    const QVariant feature = context.getValue("feature_name");
    const QVariant type = context.getValue("smartlayouttype");
    if (feature.isNull() || type.isNull() || !currentSlide())
        return;
    // Layout types other than 0 and 1 are stored as -1, so 2 becomes -1.
    ZenPandoManager::instance()->getSmartBeautifyService()->smartBeautifyInfos().insert(
        currentSlide(), {feature.toString(), type.toInt() == 0 || type.toInt() == 1 ? type.toInt() : -1});
}
