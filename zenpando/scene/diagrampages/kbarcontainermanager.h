// Gives each slide view that the user comes to a bar for its diagrams. One for the module:
// ZenPandoManager::getBarContainerManager.
#pragma once

#include <QObject>

class KxVirtualDiagramHelpBarContainer;

class KBarContainerManager : public QObject
{
    Q_OBJECT

public:
    KBarContainerManager();

    KxVirtualDiagramHelpBarContainer* container(); // of the active view, made when missing; null without a slide view

protected:
    bool event(QEvent* event) override;
};
