// What a selected table offers in its bar and menu: "TableDesign" opens the page of its skins, "TidyTable" brings it
// into form, "EmphasiseColumn" lets the user choose how the column with the caret stands out. On a table that only
// shows a row or column of another one they work on that other one.
#pragma once

#include "host/shell/kcommand.h"

class KxPandoTableCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    using KTriggerCommand::KTriggerCommand;

    void update() override; // shows beside tables only
    QString customTip() const override;

protected:
    void onTriggered() override;

private:
    QObject& bridge() const;
    void tidy();
    void offerColumnStyles();
};
