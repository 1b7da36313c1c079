// Designs for the current slide, beside it: as a feature of the application's feature pane, and in the special edition
// as a pane of its own.
#pragma once

#include "host/shell/kcommand.h"

#include <QVariantMap>

class KxBeautifySinglePaneVy;
class KxBeautifySingleTpWidget;

class KxBeautifySingleTpCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    using KTriggerCommand::KTriggerCommand;
    QWidget* createExtendedWidget(QWidget* parent) override;

public slots:
    void onOpenTpbyAction(const QVariantMap& parameters); // the pane has been opened

private:
    QPointer<KxBeautifySingleTpWidget> m_widget;
};

class KxBeautifySinglePaneCommand : public KxTaskPaneCommand
{
    Q_OBJECT

public:
    KxBeautifySinglePaneCommand(KMainWindow* window, QObject* parent);
    QWidget* createExtendedWidget(QWidget* parent) override; // once

private:
    QPointer<KxBeautifySinglePaneVy> m_pane;
};

// The head of that pane.
class KxBeautifySinglePaneTopWidgetCommand : public KCommand
{
    Q_OBJECT

public:
    using KCommand::KCommand;
    QWidget* createPocketWidget(QWidget* parent) override;
};
