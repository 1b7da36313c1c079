// The bar beside a diagram, with the commands of "quickhelp/diagram". While it shows, the bar of the selected shapes
// stays away. It follows the diagram of its view from one style or number of items to the next.
#pragma once

#include "host/base/notify.h"
#include "host/shell/quickhelp.h"

class ViewDiagram;

class KxVirtualDiagramHelpBarContainer : public KxQuickHelpBarContainer, private IKCoreNotifyFilter
{
    Q_OBJECT

public:
    KxVirtualDiagramHelpBarContainer(KxView& view, KMainWindow& window);
    ~KxVirtualDiagramHelpBarContainer() override;

    KMainWindow* mainWindow() const { return m_window; }
    void updateBar() override;
    ViewDiagram* currentTarget() const; // null unless the slide view is in use
    void releaseTarget();               // not while another diagram takes its place

protected:
    QRectF followedRectangle() const override;

private:
    int notify(const ovoNotify& notice) override;
    void keepShapeBarAway(bool away);

    KMainWindow* m_window; // only to tell it from others
    QPointer<ViewDiagram> m_target;
    QPointer<KxQuickHelpBarContainer> m_shapeBar; // that waits
    bool m_isBusy = false;
};
