/*
 * Builds popup menus from command rows: what was clicked decides the places, their rows become
 * commands of the window, and each one that is visible after its update becomes an action that
 * triggers it.
 */
#include "host/shell/contextmenu.h"

#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/shell/commandrows.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "host/shell/slidelistwidget.h"

#include <QMenu>

void showMenu(QWidget& owner, const QList<KCommand*>& commands, const QPoint& at)
{
    auto* menu = new QMenu(&owner);
    // popup() returns at once, so the menu has to outlive this function; closing it frees it.
    menu->setAttribute(Qt::WA_DeleteOnClose);
    for (KCommand* command : commands) {
        if (!command)
            continue;
        command->update();
        if (!command->isVisible())
            continue;
        QAction* action = menu->addAction(command->icon(), command->text());
        action->setEnabled(command->isEnabled());
        // The command is also the context of the connection: if it is destroyed while the menu
        // stands, the connection goes too and the captured pointer isn't used.
        QObject::connect(action, &QAction::triggered, command, [command] { command->trigger(); });
    }
    menu->popup(at);
}

namespace
{

void showRows(QWidget& widget, const QStringList& places, const QPoint& at)
{
    KMainWindow* window = kxApp->findRelativeMainWindowX(&widget);
    if (!window)
        return;
    QList<KCommand*> commands;
    for (const QString& place : places)
        for (const CommandRow& row : commandRows(place)) {
            commands.append(commandOf(*window, row));
            // Set before showMenu() updates the command, so that its update can already see from
            // which place it was called.
            if (commands.last())
                commands.last()->setProperty("clickedPlace", place);
        }
    showMenu(widget, commands, at);
}

} // namespace

void showContextMenu(KxView& view, const QPoint& at)
{
    const ShapeRange shapes = view.presentation().selection().shapes();
    QStringList places{shapes.count() > 0 ? QStringLiteral("menu/shape") : QStringLiteral("menu/page")};
    if (shapes.count() == 1 && shapes.item(1)->hasTable() == TriTrue)
        places.prepend(QStringLiteral("menu/table"));
    showRows(view, places, at);
}

void showContextMenu(SlideListWidget& list, const QPoint& at)
{
    showRows(list, {QStringLiteral("menu/slide")}, at);
}
