// "Summarize", beside a selected table or chart: a new slide says what it shows. A toast tells how far that is.
#pragma once

#include "host/shell/kcommand.h"
#include "zenpando/copilot/channel/summarize_reports.h"

class KxMainWindow;

class KxPandoSmartSummarizeCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    explicit KxPandoSmartSummarizeCommand(KxMainWindow* window, QObject* parent = nullptr);

    QString customTip() const override;
    using KCommand::syncCommandInfo;
    Q_INVOKABLE void syncCommandInfo(QWidget* button); // reports when the button comes up

protected:
    void onTriggered() override;
    virtual QList<QStringList> collectData() const = 0; // rows of texts; empty when there is nothing to say

private:
    void startSummarize(const SummarizeFields& reportInfo);
};

class KxPandoSmartSummarizeTableCommand : public KxPandoSmartSummarizeCommand
{
    Q_OBJECT

public:
    using KxPandoSmartSummarizeCommand::KxPandoSmartSummarizeCommand;
    void update() override; // there for a table with a text in it

protected:
    QList<QStringList> collectData() const override;
};

class KxPandoSmartSummarizeChartCommand : public KxPandoSmartSummarizeCommand
{
    Q_OBJECT

public:
    using KxPandoSmartSummarizeCommand::KxPandoSmartSummarizeCommand;

protected:
    QList<QStringList> collectData() const override;
};
