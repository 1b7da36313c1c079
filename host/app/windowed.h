#pragma once

#include <QString>
#include <QStringList>

// Runs the application with its windows until the user ends it. With a script it plays that instead and ends with it.
int runWindowed(int& argc, char** argv, const QStringList& decks, const QString& script);
