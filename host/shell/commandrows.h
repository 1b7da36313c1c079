// "commands.json": which command stands where. A row whose class nobody has registered is left out, so an add-on
// brings its button by adding a row, or its class to the row of a plain one: "Class|KxHostCommand.Name". A row of the
// class "KxListCommand" lists the rows of the place "list/(its name)".
#pragma once

#include <QList>
#include <QString>

class KCommand;
class KMainWindow;

struct CommandRow {
    QString place; // "ribbon/Home/Slides", "quick", "menu/shape", "pane", "status", "quickhelp/shape", "feature"
    QString name;
    QString className;
    QString text; // in the user's language
    QString icon;
    QString entry;    // key that can hide it
    QString size;     // of its button: "" large, "row" icon and text, "icon"; "strip": its gallery in place of one
    QString callback; // decides whether it shows; see commoncallback.h
    QString proxy;    // "command" or "pane": under the name stands a proxy, whose target is of the class
};

// Rows at or below a place, in the order of the file.
QList<CommandRow> commandRows(const QString& place);
// The window's command for a row, made when first asked for; null when its class is unknown or its entry hidden.
KCommand* commandOf(KMainWindow& window, const CommandRow& row);
