// Follows presentations as they open and close, and hooks the module's relay of steps into each. There is one:
// ZenPandoManager::sceneNotifyFilter, null until the manager's sceneEventReady().
#pragma once

#include "host/base/notify.h"
#include "zenpando/document/base/ksceneevent.h"

class KSceneNotifyFilter : public QObject, private IKCoreNotifyFilter
{
    Q_OBJECT

public:
    ~KSceneNotifyFilter() override;

    void install();
    KSceneEvent* sceneEvent() { return &m_relay; }

signals:
    void onDocAfterOpen();
    void onSldShowWndExit();
    void onDocBeforeClose(); // it still answers
    void sourceKnown(_Presentation* presentation);
    void documentCloses(_Presentation* presentation);

private:
    int notify(const ovoNotify& notice) override;

    KSceneEvent m_relay;
};
