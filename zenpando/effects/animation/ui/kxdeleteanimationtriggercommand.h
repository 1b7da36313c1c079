// "Delete Animation" in the ribbon: from the selected shapes, or from the selected slides.
#pragma once

#include "host/shell/kcommand.h"

class KxDeleteAnimationTriggerCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    using KTriggerCommand::KTriggerCommand;

    QWidget* createPocketWidget(QWidget* parent) override;
    void update() override;

protected:
    void onTriggered() override;

private slots:
    void onTimer(); // offers the bubble with more ways

private:
    QPointer<QWidget> m_button;
};
