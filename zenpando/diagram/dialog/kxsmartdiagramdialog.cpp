#include "zenpando/diagram/dialog/kxsmartdiagramdialog.h"

#include "host/document/shape.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/waitingwidgets.h"
#include "zenpando/diagram/dialog/kxsmartdiagramjsapi.h"
#include "zenpando/diagram/dialog/kxsmartdiagramrecdataservice.h"
#include "zenpando/diagram/gallery/kxpandotxtodgmjsapi.h"
#include "zenpando/diagram/gallery/smart_diagram_pages.h"
#include "zenpando/diagram/run/kxmultitexttodiagramservice.h"
#include "zenpando/diagram/run/selected_texts.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/web/kwebresourcelocator.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

const KCommandFactoryItem<KxPandoConvertToDiagramCommand, KxMainWindow> item("KxPandoConvertToDiagramCommand");

constexpr int dialogWidth = 880;
constexpr int dialogHeight = 620;

ovolite::KxCommonWebDialog::ApiFactory apiFor(QObject* command)
{
    return [command = QPointer(command)](KxWebViewContainer* container, QWidget* page) {
        auto* api = new KxTextToPomraSmartArtMoreJsApi(container, page);
        api->setCommand(command);
        return api;
    };
}

} // namespace

KxTextToPomraSmartArtMoreJsApi::KxTextToPomraSmartArtMoreJsApi(KxWebViewContainer* container, QWidget* pageWidget)
    : KxBeautifyDocumentJsApi(container, pageWidget)
{
}

void KxTextToPomraSmartArtMoreJsApi::initHandlers()
{
    KxBeautifyDocumentJsApi::initHandlers();
    auto* diagrams = new KxSmartDiagramJsApi(webViewContainer(), this);
    diagrams->setCommand(command());
    setHandler(QStringLiteral("smartdiagram"), diagrams);
    auto* texts = new KxPandoTxToDgmJsApi(webViewContainer(), GetHostWidget());
    texts->setProperty("isMoreDlg", true);
    texts->setCommand(command());
    setHandler(QStringLiteral("texttodiagram"), texts);
}

KxSmartDiagramDialog::KxSmartDiagramDialog(KMainWindow* window, QObject* command)
    : KxCommonWebDialog(apiFor(command), window, dialogWidth, dialogHeight, true, true)
{
    setAttribute(Qt::WA_DeleteOnClose);
    setErrorPage(makeErrorUrlBuilder(1, true));
    setWaitingWidget(new KSkeletonWaitingWidget(this));
}

void KxSmartDiagramDialog::open(KMainWindow* window, QObject* command)
{
    static QPointer<KxSmartDiagramDialog> current;
    if (!current) {
        current = new KxSmartDiagramDialog(window, command);
        current->setProperty("qtspyName", "KxSmartDiagramDialog");
        current->init(smartDiagramPageRoutes().pageUrl(QStringLiteral("smartdiagram_pop")), {}, tr("Diagrams"));
        if (command)
            command->setParent(current);
    } else if (command) {
        command->deleteLater();
    }
    current->showWindow();
}

KCommand* makeChangeCommand(KMainWindow* window, const EncryptedData& content)
{
    auto* command = new KCommand(window);
    command->setProperty("entrance", "change");
    command->setProperty("diagram_item_cnt", content.itemCount);
    command->setProperty("encrypted_aes_key", content.encryptedAesKey);
    command->setProperty("encrypted_diagram", content.encryptedDiagram);
    return command;
}

void KxPandoConvertToDiagramCommand::update()
{
    setEnabled(canChangeActivePresentation() && getActiveViewSlide());
}

void KxPandoConvertToDiagramCommand::onTriggered()
{
    _Slide* slide = getActiveViewSlide();
    if (!slide)
        return;
    const bool isDiagram = shapesOfDiagramWith(*slide, getSelectionShapeRange()).count() > 0;
    if (!isDiagram && textToDiagramSelectionState() == 1)
        startMultiTextToDiagram(QStringLiteral("tmenu_tosmartart"));
    else
        KxSmartDiagramDialog::open(mainWindow());
}
