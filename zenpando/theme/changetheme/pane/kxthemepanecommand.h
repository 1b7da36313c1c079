// Makes the pane of themes and its header. Whoever opens it may name the entrance in the property "entryName".
#pragma once

#include "host/shell/kcommand.h"

#include <QVariantMap>

class KxThemePane;
class KxThemeShowWidgetCommand;

class KxThemePaneCommand : public KxTaskPaneCommand
{
    Q_OBJECT

public:
    KxThemePaneCommand(KMainWindow* window, QObject* parent);

    void trigger() override;
    QWidget* createExtendedWidget(QWidget* parent) override;
    void callbackToPage(const QString& function, const QString& data);

public slots:
    // "targetid": "theme", "color" or "font"; "taskPaneData", a hand-over; "first_entry", unless "bWidgetShow".
    void onOpenTpbyAction(const QVariantMap& args);

private:
    void updateEntrance();
    void onSwitchThemeWidget(int tab);

    QPointer<KxThemePane> m_pane;
    KxThemeShowWidgetCommand* m_header;
    KCommand* m_settings = nullptr; // the special edition has none
};
