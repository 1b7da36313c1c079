// Which command stands where: the host's own rows in "commands.json", and those of add-ons. The host's file has the
// groups in their order; one that only add-ons fill is a row with nothing but its place. A row of an add-on stands behind
// the one of its place that it names in "after"; without that it opens its place. One that has the name of a plain
// command of the host takes its place. A row of the class "KxListCommand" lists the rows of the place
// "list/(its name)".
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

// An add-on's rows: all files of a resource folder. They count from here on until they are withdrawn; bars that stand
// already don't change. Their icons lie in ":/pando/shell/icons".
void addCommandRows(const QString& folder);
void withdrawCommandRows(const QString& folder);

// Rows at or below a place, in the order of the file.
QList<CommandRow> commandRows(const QString& place);
// The window's command for a row, made when first asked for; null when its class is unknown or its entry hidden.
KCommand* commandOf(KMainWindow& window, const CommandRow& row);
