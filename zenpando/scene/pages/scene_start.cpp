// What scenes have running from the module's start on.
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/kscenenotifyfilter.h"
#include "zenpando/scene/pages/kscenebeautifypomraassistant.h"
#include "zenpando/scene/tips/kscenebeautifytipsassistant.h"

// Ties the source assistant to the filter's document signals, from the first marking to the
// closing.
void ZenPandoManager::startScenes()
{
    const KSceneNotifyFilter* documents = sceneNotifyFilter();
    KSceneBeautifyPomraAssistant* sources = getSceneBeautifyPomraAssistant(true);
    connect(documents, &KSceneNotifyFilter::sourceKnown, sources, &KSceneBeautifyPomraAssistant::markSpecialSource);
    // Without this, what is remembered of a presentation would outlive it.
    connect(documents, &KSceneNotifyFilter::documentCloses, sources, &KSceneBeautifyPomraAssistant::forgetDocument);
    // The result isn't needed; the call makes sure that the assistant exists.
    KSceneBeautifyTipsAssistant::instance();
}
