/*
 * Lets a page put an animation on the current slide, take it off, and ask which one is there. The
 * calls share one assistant, made on first use for the page's model, and each answers through the
 * context it was given. The assistant's own signal goes back to the page as a separate callback,
 * for results that come later.
 */
#include "zenpando/scene/pages/kxscenejsapi.h"

#include "host/document/slide.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/slides/kaniassfactory.h"
#include "zenpando/effects/animation/timeline/animation_tags.h"
#include "zenpando/scene/animations/kaniassbase.h"

using BEAUTIFYDOCUMENT::getCurrentSlide;

KAniAssBase* KxSceneJsApi::animationAssistant()
{
    // The model type is read only when the assistant is made; afterwards the same assistant serves
    // this page API. If the factory has none for the model, the pointer stays null and the next
    // call asks again.
    if (!m_animations) {
        m_animations = createAniAssistant(getModelType());
        if (!m_animations)
            return nullptr;
        m_animations->setParent(this);
        connect(m_animations, &KAniAssBase::applyed, this, &KxSceneJsApi::onApplyAnimate);
    }
    // The page can turn to another diagram while the assistant stays, so the id is set anew on
    // each call.
    m_animations->setDiagramId(getDiagramID());
    return m_animations;
}

void KxSceneJsApi::applyAnimate(KxWebViewJSContext& context)
{
    KAniAssBase* assistant = context.arguments().isEmpty() ? nullptr : animationAssistant();
    _Slide* slide = getCurrentSlide();
    if (!assistant || !slide)
        return;
    const auto text = [&](const char* name) { return context.getValue(name).toString(); };
    const HRESULT code =
        assistant->downloadAndApply(context.getValue("id").toInt(), text("url"), text("key"), text("md5"), *slide);
    setResult(context, succeeded(code) ? QVariantMap{{"is_ok", true}}
                                       : QVariantMap{{"is_ok", false}, {"error", "unknow error"}});
}

void KxSceneJsApi::cleanAnimate(KxWebViewJSContext& context)
{
    KAniAssBase* assistant = animationAssistant();
    _Slide* slide = getCurrentSlide();
    if (assistant && slide)
        setResult(context, QVariantMap{{"is_ok", succeeded(assistant->cleanAnimation(*slide))}});
}

void KxSceneJsApi::getAnimateType(KxWebViewJSContext& context)
{
    _Slide* slide = getCurrentSlide();
    const KAniAssBase* assistant = animationAssistant();
    if (!assistant || !slide)
        return;
    // toInt gives 0 for text that is no number, so both 0 and -1 end as "is_ok" false.
    const int type = slideAnimationId(slide).toInt();
    setResult(context, QVariantMap{
                           {"animate_type", type}, {"is_ok", type >= 1}, {"is_animated", assistant->isAnimated(*slide)}});
}

void KxSceneJsApi::onApplyAnimate(int id, bool ok, const QString&)
{
    callbackToJS("onApplyAnimate", formatResult(QVariantMap{{"id", id}, {"is_ok", ok}}));
}
