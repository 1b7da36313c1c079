// Opens a scene page: "InsertTimeline" and "InsertNumberDiagram" for something new, "EditDesign" for what the slide
// shows, or for the selected table. The page finds the diagram and the slide in the command's properties "diagramID"
// and "relatedSlideIndex", and by "getTransferData" whether it is to insert.
#pragma once

#include "host/shell/kcommand.h"

class KxSceneBeautifyWebDialog;

class KxSceneCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    using KTriggerCommand::KTriggerCommand;

    void update() override; // off without a slide that can be edited
    void insertModel(const QString& modelType);
    void editSlide();

protected:
    void onTriggered() override;

private:
    void open(const QString& modelType, const QSize& size, bool inserts);

    QPointer<KxSceneBeautifyWebDialog> m_dialog;
};

// Of the button for new slides: when a tip has clicked it, the page for the tip's model opens, and true is the answer.
bool openTippedScene(const KCommand& button);
