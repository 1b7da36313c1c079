// Buttons that show a command and follow it.
#pragma once

#include "host/shell/kcommand.h"

#include <QPointer>
#include <QToolButton>

class KToolButton : public QToolButton
{
    Q_OBJECT

public:
    explicit KToolButton(QWidget* parent = nullptr);

    // A command with a method "syncCommandInfo(QWidget*)" gets to know its button by it.
    void setDefaultCommand(KCommand* command);
    // Where the button stands ("ribbon", "status"); a click leaves it in the command's property "clickedPlace".
    void setPlace(const QString& place) { m_place = place; }
    KCommand* getDefaultCommand() const { return m_command; }
    void setButtonStyle(Qt::ToolButtonStyle style) { setToolButtonStyle(style); }
    QSize sizeHint() const override;
    QSize minimumSizeHint() const override { return sizeHint(); }

protected:
    void paintEvent(QPaintEvent* event) override;
    virtual void act(); // what a click does: carry out the command, or open its gallery below the button

private:
    void follow();

    QPointer<KCommand> m_command;
    QString m_place;
};

// Opens a menu of the commands that its own command lists.
class KMenuButton : public KToolButton
{
    Q_OBJECT

public:
    using KToolButton::KToolButton;

    // A click carries the command out; only its right end, with the arrow, opens the menu.
    void setTriggerAble(bool triggers) { m_triggers = triggers; }
    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void act() override;

private:
    bool m_triggers = false;
    bool m_onArrow = false;
};

// The button of a gallery whose content is a page. The gallery opens again when its command says so with the signal
// "menuButtonPopUp()": dialogs of the page close it.
class KCefPopupMenuButton : public KMenuButton
{
    Q_OBJECT

public:
    using KMenuButton::KMenuButton;

    void setDefaultCommand(KCommand* command);

public slots:
    void popUp(); // nothing while it is open
};
