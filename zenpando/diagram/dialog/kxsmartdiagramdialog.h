// The window with diagrams for whatever is selected: texts, pictures, a diagram, or nothing.
#pragma once

#include "host/shell/kcommand.h"
#include "host/web/kxcommonwebwidget.h"
#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"

struct EncryptedData;

// Its page API. Beside the dialog's own handler it has that of the gallery, "texttodiagram".
class KxTextToPomraSmartArtMoreJsApi : public KxBeautifyDocumentJsApi
{
    Q_OBJECT

public:
    explicit KxTextToPomraSmartArtMoreJsApi(KxWebViewContainer* container, QWidget* pageWidget = nullptr);
    void initHandlers() override;
};

class KxSmartDiagramDialog : public ovolite::KxCommonWebDialog
{
    Q_OBJECT

public:
    // The command stays the caller's; its properties may bring the content.
    KxSmartDiagramDialog(KMainWindow* window, QObject* command);

    // One at a time. Works on what is selected now. The command goes with it.
    static void open(KMainWindow* window, QObject* command = nullptr);
};

// A command that brings what a run has found in the user's texts already.
KCommand* makeChangeCommand(KMainWindow* window, const EncryptedData& content);

// "Convert to Diagram": texts go on their way at once; for pictures, a diagram or nothing the window opens.
class KxPandoConvertToDiagramCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    using KTriggerCommand::KTriggerCommand;

    void update() override;

protected:
    void onTriggered() override;
};
