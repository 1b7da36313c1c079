/*
 * Enables the command while the selection suits a diagram, and starts the run with a word for the
 * place it was called from. It keeps no state: both methods ask for the active presentation or the
 * selection anew each time.
 */
#include "zenpando/diagram/run/kxpandotexttodiagramcommand.h"

#include "host/document/presentation.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "zenpando/diagram/run/kxmultitexttodiagramservice.h"
#include "zenpando/diagram/run/selected_texts.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/host_access.h"

namespace
{

const KCommandFactoryItem<KxPandoTextToDiagramCommand, KxMainWindow> item("KxPandoTextToDiagramCommand");

} // namespace

void KxPandoTextToDiagramCommand::update()
{
    setEnabled(isTextToDiagramButtonSwitchOn() && BEAUTIFYDOCUMENT::canChangeActivePresentation() &&
               textToDiagramSelectionState() == 1);
}

void KxPandoTextToDiagramCommand::onTriggered()
{
    const _Presentation* presentation = getActivePresentation();
    const bool hasCaret = presentation && presentation->textEditState() != 0;
    // The menu goes before the caret: a click in the menu during text editing is rmenu_tosmartart,
    // not text_tosmartart.
    const bool isInMenu = property("clickedPlace").toString().startsWith(QLatin1String("menu"));
    startMultiTextToDiagram(isInMenu   ? QStringLiteral("rmenu_tosmartart")
                            : hasCaret ? QStringLiteral("text_tosmartart")
                                       : QStringLiteral("start_tosmartart"));
}
