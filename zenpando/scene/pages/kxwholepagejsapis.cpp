/*
 * Registers the page APIs for sections and ends, and enters covers as a scene model that shares
 * the page of sections. The end page can also ask the animation assistant for a filter that fits
 * the current slide.
 */
#include "zenpando/scene/pages/kxwholepagejsapis.h"

#include "zenpando/core/jsapifactory.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/units/scenemodel.h"
#include "zenpando/scene/animations/kaniassbase.h"

static const KJsApiFactoryItem<KxChapterPageJsApi> chapter("sectionTitle");
static const KJsApiFactoryItem<KxEndPageJsApi> endPage("endPage");
static const SceneModel cover("cover", {.pageOf = "sectionTitle",
                                        .tipPicture = "cover",
                                        .tip = QT_TRANSLATE_NOOP("KxSceneTips", "Bring this cover to life")});

void KxEndPageJsApi::getExtFilter(KxWebViewJSContext& context)
{
    KAniAssBase* assistant = animationAssistant();
    _Slide* slide = BEAUTIFYDOCUMENT::getCurrentSlide();
    if (!assistant)
        return;
    QJsonObject filter;
    // Without a slide the page still gets an answer, "is_ok" false with an empty filter; without
    // an assistant it gets none.
    const bool ok = slide && succeeded(assistant->getExtFilter(*slide, filter));
    setResult(context, QVariantMap{{"is_ok", ok}, {"extFilter", filter.toVariantMap()}});
}
