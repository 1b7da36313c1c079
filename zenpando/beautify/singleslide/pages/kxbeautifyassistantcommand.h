// The assistant: a pane whose page leads to all beautify features. One command is the button, one makes the pane.
#pragma once

#include "host/shell/kcommand.h"

class KxBeautifyAssistantCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    KxBeautifyAssistantCommand(KMainWindow* window, QObject* parent);
    void update() override;

public slots:
    void onEntryControlUpdate(bool hide, const QString& key, const QString& method);

protected:
    void onTriggered() override;

private:
    bool m_hidden;
};

class KxBeautifyAssistantTpCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    using KTriggerCommand::KTriggerCommand;
    QWidget* createExtendedWidget(QWidget* parent) override; // null without a page server
};
