// The pane with the animations that an add-on offers for what is selected. It closes when its content hides it.
#pragma once

#include "host/shell/kcommand.h"

#include <QWidget>

class AnimationPane : public QWidget
{
    Q_OBJECT

public:
    explicit AnimationPane(QWidget* parent);

signals:
    void hiddenByContent();

protected:
    bool event(QEvent* event) override;
};

class KxAnimationPaneCommand : public KxTaskPaneCommand
{
    Q_OBJECT

public:
    using KxTaskPaneCommand::KxTaskPaneCommand;

    void update() override;
    void trigger() override; // shows the pane, or closes it
    QWidget* createExtendedWidget(QWidget* parent) override;

private:
    void close(AnimationPane& pane);
};
