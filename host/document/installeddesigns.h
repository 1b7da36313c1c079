// The designs that lie beside the program, for decks without a connection.
#pragma once

#include <QStringList>

QStringList installedDesigns(); // paths of *.potx files, by their names
