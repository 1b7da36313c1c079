// The buttons in the header of the pane of themes.
#pragma once

#include "host/shell/kcommand.h"

class KToolButton;

// Feedback, and the way to the window.
class KxThemeShowWidgetCommand : public KCommand
{
    Q_OBJECT

public:
    using KCommand::KCommand;

    QWidget* createPocketWidget(QWidget* parent) override;
    void followTab(int tab);

signals:
    void showWidget();

protected:
    KToolButton* addSwitchButton(QWidget& header);
    void postThemePaneClick(const QString& element) const;

private:
    void onFeedbackClicked();

    QPointer<QWidget> m_switchButton;
    QString m_title = tr("changeTheme"); // of the feedback
    QString m_function;                  // for the telemetry; empty on the fonts' tab
};

// The special edition keeps settings and feedback behind one button.
class KxThemeShowWidgetCommandVy : public KxThemeShowWidgetCommand
{
    Q_OBJECT

public:
    using KxThemeShowWidgetCommand::KxThemeShowWidgetCommand;

    QWidget* createPocketWidget(QWidget* parent) override;

private:
    void onContainterBtnClicked(KToolButton& button);
};
