// Commands: what buttons, menu entries and panes do. One object for each main window; other windows get clones.
#pragma once

#include "host/shell/actiontarget.h"

#include <QIcon>
#include <QList>
#include <QObject>
#include <QPointer>
#include <QString>
#include <QVariant>

class KCommands;
class KMainWindow;
class QWidget;

class KGalleryAbstractModel;

class KCommand : public QObject
{
    Q_OBJECT

public:
    explicit KCommand(KMainWindow* window, QObject* parent = nullptr);
    ~KCommand() override;

    QString commandName() const { return m_name; }
    void setCommandName(const QString& name) { m_name = name; }
    QString factoryName() const { return m_factoryName; } // class name it was made by, for clones
    void setFactoryName(const QString& name) { m_factoryName = name; }
    OvoCommandId ids() const { return m_ids; }
    void setIds(OvoCommandId ids) { m_ids = ids; }

    QString text() const { return m_text; }
    void setText(const QString& text);
    QIcon icon() const { return m_icon; }
    void setIcon(const QIcon& icon);
    QString tip() const { return m_tip; }
    void setTip(const QString& tip);
    bool isVisible() const { return m_visible; }
    void setVisible(bool visible);
    bool isEnabled() const { return m_enabled; }
    void setEnabled(bool enabled);
    bool isChecked() const { return m_checked; }
    void setChecked(bool checked);

    enum Flag : int { KeepsPopupOpen = 0x400, HidesWhenDisabled = 0x2000 };
    int flags() const { return m_flags; }
    void setFlags(int flags) { m_flags = flags; }

    KMainWindow* mainWindow() const;
    KCommands* commands() const;

    // Brings text, visibility and the like up to date. Runs when a menu opens and once a turn after changes.
    virtual void update() {}
    virtual void trigger();
    virtual KCommand* clone(KMainWindow* window, QObject* parent);
    virtual void copyProperties(const KCommand& other); // the dynamic ones too: they carry messages
    virtual QWidget* createExtendedWidget(QWidget* parent);
    virtual QWidget* createPocketWidget(QWidget* parent); // its own button, where it has one
    virtual KCommand* getPopupCommand() { return this; }  // whose popup opens for it
    virtual void syncCommandInfo() {}
    virtual QString customTip() const { return {}; }

signals:
    void changed();
    void triggered();

protected:
    // The event CommandEventType carries out what "ids" name, by the window's action target or else the application's.
    bool event(QEvent* event) override;

private:
    template<class T>
    void change(T& member, const T& value);

    QPointer<QObject> m_window;
    QString m_name;
    QString m_factoryName;
    OvoCommandId m_ids;
    QString m_text;
    QIcon m_icon;
    QString m_tip;
    bool m_visible = true;
    bool m_enabled = true;
    bool m_checked = false;
    int m_flags = 0;
};

class KTriggerCommand : public KCommand
{
    Q_OBJECT

public:
    using KCommand::KCommand;

    void trigger() override;
    QWidget* createPocketWidget(QWidget* parent) override;
    QVariant userData() const { return m_userData; }
    void setUserData(const QVariant& data) { m_userData = data; }

protected:
    virtual void onTriggered() {}

private:
    QVariant m_userData;
};

// A button whose popup shows a gallery.
class KxGalleryCommand : public KCommand
{
    Q_OBJECT

public:
    using KCommand::KCommand;

    virtual bool isTriggerable() const { return false; }
    // This is the click: asked once for each click, never by layout or update.
    virtual bool isExtensible() { return true; }

    // For a row of size "strip": a KGalleryInline of the model's tiles, which stands in the ribbon itself.
    virtual QWidget* createInlineWidget(QWidget* parent);
    virtual KGalleryAbstractModel* model() const { return nullptr; }
};

// Stands for a command that is made when it is first needed.
class KProxyCommand : public KCommand
{
    Q_OBJECT

public:
    explicit KProxyCommand(KMainWindow* window, QObject* parent = nullptr, const QString& targetClass = {});

    void setDelayLoadLib(bool delay) { m_delayed = delay; }
    void setShowAfterPluginLoaded(bool show) { setVisible(show); } // add-ons are loaded before any bar is built
    bool isReady() const { return !m_target.isNull(); }
    virtual KCommand* createTarget(); // once; the same object afterwards
    virtual KCommand* targetCommand() const { return m_target; }

    void update() override;
    void trigger() override;
    KCommand* clone(KMainWindow* window, QObject* parent) override;
    QWidget* createExtendedWidget(QWidget* parent) override;
    KCommand* getPopupCommand() override { return createTarget(); }

private:
    QString m_targetClass;
    QPointer<KCommand> m_target;
    bool m_delayed = true;
};

class KListCommand : public KCommand
{
    Q_OBJECT

public:
    using KCommand::KCommand;

    int count() const;
    KCommand* subCommand(int position) const; // from 0; null outside
    void addSubCommand(KCommand* command);
    void insertSubCommand(int position, KCommand* command);
    void removeSubCommand(KCommand* command);
    void update() override;

private:
    QList<QPointer<KCommand>> m_subCommands;
};

class KxListCommand : public KListCommand
{
    Q_OBJECT

public:
    using KListCommand::KListCommand;

    void trigger() override; // the first of the list
};

// Makes the content of a task pane; triggering it shows the pane.
class KxTaskPaneCommand : public KCommand
{
    Q_OBJECT

public:
    using KCommand::KCommand;
    void trigger() override;

    // The pane's header shows the pocket widget of the one, and a button for the extended widget of the other.
    KCommand* extendCommand() const { return m_extendCommand; }
    void setExtendCommand(KCommand* command) { m_extendCommand = command; }
    KCommand* settingsCommand() const { return m_settingsCommand; }
    void setSettingsCommand(KCommand* command);

signals:
    void settingsCmdChanged();

private:
    QPointer<KCommand> m_extendCommand;
    QPointer<KCommand> m_settingsCommand;
};

class KxTaskPaneProxyCommand : public KProxyCommand
{
    Q_OBJECT

public:
    using KProxyCommand::KProxyCommand;
    void trigger() override;
};

class KxTaskPanePluginCommand : public KxTaskPaneProxyCommand
{
    Q_OBJECT

public:
    using KxTaskPaneProxyCommand::KxTaskPaneProxyCommand;
};

// The commands of one window by name. They are made when first asked for.
class KCommands : public QObject
{
    Q_OBJECT

public:
    explicit KCommands(KMainWindow* window);

    KCommand* findCommand(const QString& name) const; // null when it isn't there yet
    KCommand* command(const QString& name) const { return findCommand(name); }
    void addCommand(const QString& name, KCommand* command);
    QList<KCommand*> all() const;

    void updateAll();

private:
    QHash<QString, QPointer<KCommand>> m_commands;
};
