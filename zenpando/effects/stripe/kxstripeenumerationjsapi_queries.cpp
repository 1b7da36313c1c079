/*
 * Answers what the page asks about the diagram it belongs to: each slot reads the slide, its tags
 * or the data service and hands the answer back through setResult. The slots find the diagram by
 * the key from getDiagramID. Only getAnimationInfo checks first, through findDiagramAgain, whether
 * that key still has shapes, and may replace it; the others take the key as it stands.
 */
#include "zenpando/effects/stripe/kxstripeenumerationjsapi.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/document/units/unit_key.h"
#include "zenpando/effects/animation/service/selected_shapes.h"
#include "zenpando/effects/stripe/kstripeenumerationdataservice.h"
#include "zenpando/effects/stripe/stripe_tints.h"
#include "zenpando/effects/stripe/stripediagram.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/slidepainter.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The entries of a table of contents are no items.
bool isRealStripeEnum()
{
    // Without a slide in the active view the answer is false. Any tag value other than "contents"
    // counts as a real diagram.
    _Slide* slide = getActiveViewSlide();
    return slide && slide->tags().value(TagKey::slideType) != QLatin1String("contents");
}

// Has an item a part of this subtype? Numbers are "e", grounds "b".
bool hasPart(const DrawingShapes& shapes, const char* subType)
{
    return std::ranges::any_of(shapes, [subType](drawing::AbstractShape* shape) {
        return getApiShape(shape)->tags().value(TagKey::unitSubType) == QLatin1String(subType);
    });
}

} // namespace

// An undo of another style brings back the former diagram, with its key.
void KxStripeEnumerationJsApi::findDiagramAgain()
{
    // A key counts as present when at least one shape of the slide belongs to it.
    _Slide* slide = getCurrentSlide();
    const auto isHere = [&](const QString& key) { return !StripeDiagram(slide, key).shapes().empty(); };
    // The key stays when none is remembered or when it still has shapes. It also stays while
    // another slide is shown, where the old keys would be looked up in the wrong place.
    if (m_diagramKeys.isEmpty() || getCurrentSlideIndex() != getRelatedSlideIndex() || isHere(getDiagramID()))
        return;
    // Searched from the back, so the last key in the list wins: of A, B and C, with C gone from
    // the slide, B is tried before A. If none is found, the present key stays.
    const auto found = std::find_if(m_diagramKeys.crbegin(), m_diagramKeys.crend(), isHere);
    if (found != m_diagramKeys.crend())
        setDiagramID(*found);
}

void KxStripeEnumerationJsApi::getAnimationInfo(KxWebViewJSContext& context)
{
    // Has to come before the key is read below, as it may set another one.
    findDiagramAgain();
    const KStripeEnumerationDataService* service = getStripeEnumerationDataService();
    const QString key = getDiagramID();
    _Slide* slide = getCurrentSlide();
    const StripeDiagram diagram(slide, key);
    const DrawingShapes shapes = diagram.shapes();

    // The service's record is the base; the entries set below replace those of the same name.
    QVariantMap info = service->recognizedDiagramInfo(getRelatedSlideIndex(), key);
    info["isRealStripeEnum"] = isRealStripeEnum();
    info["currentAnimationId"] = service->stripeAnimationId(key);
    info["stripeEnumColor"] = service->currentStripeColor();
    info["bHasSerialNumDec"] = hasPart(shapes, "e");
    info["bHasItemBackGround"] = hasPart(shapes, "b");
    info["diagramId"] = key;
    info["userSlideId"] = service->findUnitIdOnSlide(getRelatedSlideIndex(), key);
    info["bCrossSlideType"] = true;
    info["bCrossDiagramType"] = false;
    info["itemCount"] = int(diagram.collectStripeItems().size());
    info["isFound"] = isAiDiagramId(key); // among plain shapes
    info["textTint"] = service->currentTextTint();
    // Without a slide these three entries are missing from the answer. A slide of 960 by 540 gives
    // a heightToWidth of 0.5625.
    if (slide) {
        info["heightToWidth"] = slide->size().height() / slide->size().width();
        info["templateCate"] = diagram.slideUnits().templateCategory();
        info["templateIndex"] = diagram.slideUnits().templateIndex();
    }
    setResult(context, info);
}

void KxStripeEnumerationJsApi::getStripeEnumerationAnimationId(KxWebViewJSContext& context)
{
    // Text that is empty or no number becomes 0, so is_ok is false for it; "12" gives true and 12.
    const int id = getStripeEnumerationDataService()->stripeAnimationId(getDiagramID()).toInt();
    setResult(context, QVariantMap{{"is_ok", id >= 1}, {"currentAnimationId", id}});
}

void KxStripeEnumerationJsApi::getSelectedObject(KxWebViewJSContext& context)
{
    ShapeRange selected;
    // The view is asked only if hasSelectedShapes finds nothing; a failed query counts as no
    // selection. is_ok stays true either way, and "exist" carries the answer.
    const bool exists = hasSelectedShapes() ||
                        (getViewSelectedShapes(kxApp->currentMainWindow(), &selected) == S_OK && selected.count() > 0);
    setResult(context, QVariantMap{{"is_ok", true}, {"exist", exists}});
}

void KxStripeEnumerationJsApi::usedAccentColor(KxWebViewJSContext& context)
{
    StripeEnumLayout layout(getCurrentSlide(), getDiagramID());
    setResult(context, QVariant(usesAccentColors(layout)));
}

void KxStripeEnumerationJsApi::getSlideThumb(KxWebViewJSContext& context)
{
    constexpr QSize usual(270, 150);
    _Slide* slide = getCurrentSlide();
    // A missing size reads as 0, and one side of 0 or less is enough to fall back to the usual
    // size: 400 by 0 gives 270 by 150.
    const QSize wanted(context.getValue("width").toInt(), context.getValue("height").toInt());
    const QImage picture = slide ? drawing::paintSlide(*slide, wanted.isEmpty() ? usual : wanted) : QImage();
    // Without PNG data no result is set.
    if (const QByteArray png = saveImageToBuffer(picture, "png"); !png.isEmpty())
        setResult(context, QVariant(QString::fromLatin1(png.toBase64())));
}
