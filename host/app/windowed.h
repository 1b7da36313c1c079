#pragma once

#include <QString>
#include <QStringList>

struct WindowedRun {
    QStringList decks;
    QString script;                  // played instead of waiting for a user; the program ends with it
    bool beautifiesDocument = false; // the first thing that the user sees
};

// Runs the application with its windows until the user ends it.
int runWindowed(int& argc, char** argv, const WindowedRun& run);
