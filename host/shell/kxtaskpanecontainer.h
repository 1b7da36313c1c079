// The panes on the right of a main window: one is shown at a time, each made by its command when first shown.
#pragma once

#include "host/shell/kcommand.h"

#include <QHash>
#include <QStackedWidget>
#include <QVariantMap>
#include <QWidget>

class KMainWindow;
class KToolButton;
class QHBoxLayout;
class QLabel;

class KxTaskPaneContainer : public QWidget
{
    Q_OBJECT

public:
    explicit KxTaskPaneContainer(KMainWindow& window);

    enum Visibility { Hidden = 0, Visible = 2 };
    int GetVisible() const { return isHidden() ? Hidden : Visible; }
    void SetVisible(int visibility);

    QList<KCommand*> getFixedCommands() const; // those of "commands.json"
    bool isFixedCommand(const KCommand* command) const { return m_fixed.contains(const_cast<KCommand*>(command)); }
    bool isTempCommand(const KCommand* command) const;
    void addCommand(KCommand* command, bool fixed = false);
    void insertFixedCommandAfter(KCommand* command, const KCommand* neighbour);

    // Shows the pane, makes its content once, keeps the map in the command's property
    // "KxTaskPaneContainer_activateItem_params", then calls the method that "invokeMethod" names with the map.
    bool activateItem(KCommand* command, const QVariantMap& parameters);
    bool isActivated(const KCommand* command) const;
    void deactivate(const KCommand* command);
    KCommand* activeItem() const { return m_active; }
    QWidget* contentOf(const KCommand* command) const;
    QStackedWidget* stackWidget() const { return m_stack; }
    bool isFloating() const { return false; }

    // While locked no other pane comes up by itself. The user's own change of panes ends it.
    bool isLock() const { return m_locked; }
    void setLock(bool lock) { m_locked = lock; }

public slots:
    void on_hideTaskpane();
    void on_settingsCmdChanged();

signals:
    void activeItemChanged(KCommand* command);

private:
    KxTaskPaneCommand* activePaneCommand() const; // itself, or the target of a proxy
    void showHeader();
    void showSettings();

    KMainWindow& m_window;
    QLabel* m_title;
    QStackedWidget* m_stack;
    KToolButton* m_settings;
    QHBoxLayout* m_head;
    QHash<const KCommand*, QPointer<QWidget>> m_pockets;
    QList<QPointer<KCommand>> m_commands;
    QList<KCommand*> m_fixed;
    QHash<const KCommand*, QPointer<QWidget>> m_contents;
    QPointer<KCommand> m_active;
    bool m_locked = false;
};
