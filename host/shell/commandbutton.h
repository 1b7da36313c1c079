// A button that shows a command and follows it.
#pragma once

#include "host/shell/kcommand.h"

#include <QPointer>
#include <QToolButton>

class KToolButton : public QToolButton
{
    Q_OBJECT

public:
    explicit KToolButton(QWidget* parent = nullptr);

    void setDefaultCommand(KCommand* command);
    KCommand* getDefaultCommand() const { return m_command; }
    void setButtonStyle(Qt::ToolButtonStyle style) { setToolButtonStyle(style); }

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    void follow();
    void click();

    QPointer<KCommand> m_command;
};
