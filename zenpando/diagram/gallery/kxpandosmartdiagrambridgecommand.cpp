#include "zenpando/diagram/gallery/kxpandosmartdiagrambridgecommand.h"

#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/web/kwebresourcelocator.h"
#include "zenpando/web/utils/service_urls.h"

#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/waitingwidgets.h"
#include "host/web/kxcommonwebwidget.h"

namespace
{

constexpr int dialogWidth = 880;
constexpr int dialogHeight = 620;

const KCommandFactoryItem<KxPandoSmartDiagramBridgeCommand, KxMainWindow> item("KxPandoSmartDiagramBridgeCommand");

} // namespace

void KxPandoSmartDiagramBridgeCommand::update()
{
    setEnabled(BEAUTIFYDOCUMENT::getActiveViewSlide());
}

void KxPandoSmartDiagramBridgeCommand::onTriggered()
{
    if (m_dialog) {
        m_dialog->showWindow();
        return;
    }
    const QPointer<QObject> command(this);
    const auto makeApi = [command](KxWebViewContainer* container, QWidget* page) {
        auto* api = new KxBeautifyDocumentJsApi(container, page);
        api->setCommand(command);
        return api;
    };
    m_dialog = new ovolite::KxCommonWebDialog(makeApi, mainWindow(), dialogWidth, dialogHeight, true, true);
    m_dialog->setAttribute(Qt::WA_DeleteOnClose);
    m_dialog->setErrorPage(makeErrorUrlBuilder(1, true));
    m_dialog->setWaitingWidget(new KSkeletonWaitingWidget(m_dialog));
    m_dialog->init(getDomainUrlWithPath(QStringLiteral("pomraclientweb"),
                                        QStringLiteral("/beautifypando/smartdiagram/index.html")),
                   {}, text());
    m_dialog->showWindow();
}
