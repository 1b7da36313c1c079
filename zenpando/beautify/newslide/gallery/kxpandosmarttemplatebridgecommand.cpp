/*
 * Lets other parts of the application beautify a document, and ask whether one was beautified,
 * through a command found by name. Its slots keep no state: they hand on to the design template
 * service or to the assistant.
 */
#include "zenpando/beautify/newslide/gallery/kxpandosmarttemplatebridgecommand.h"

#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "zenpando/beautify/newslide/designs/kdesigntemplatedataservice.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/scene/pages/kscenebeautifypomraassistant.h"

namespace
{

const KCommandFactoryItem<KxPandoSmartTemplateBridgeCommand, KxMainWindow> item("KxPandoSmartTemplateBridgeCommand");

} // namespace

bool KxPandoSmartTemplateBridgeCommand::beautifyDocument(const QVariantMap& info)
{
    return ZenPandoManager::instance()->getDesignTemplateDataService()->applyDesignTemplateFromMap(info);
}

bool KxPandoSmartTemplateBridgeCommand::isPomraBeautifyTemplate(_Presentation* document)
{
    // Without a document the answer is false, and the assistant is not asked.
    return document && KSceneBeautifyPomraAssistant::isBeautifiedNewDocument(document);
}

bool KxPandoSmartTemplateBridgeCommand::isBeautifyPresentation(_Presentation* document)
{
    return document && KSceneBeautifyPomraAssistant::isBeautifiedFirstSlide(document);
}
