// The structures that a chat can ask a diagram to have.
#pragma once

#include <QStringList>

enum class DiagramStructureType : int {
    None = 0,
    Parallel = 1,
    Step = 2,
    Circulation = 3,
    Pyramid = 4,
    Distribution = 5, // a centre with its parts
    Contrast = 6,
    Hierarchy = 9 // made here, from the levels of the text
};

// As trees of content number them; -1 and None for others.
int structureIndexFromType(DiagramStructureType type);
DiagramStructureType structureTypeFromIndex(int index);

// Named by a button, in the key's own language or the user's; or by the beginning of a message.
DiagramStructureType structureFromActionKey(const QString& key);
DiagramStructureType structureFromMessage(const QString& message);

QString structureOnServer(DiagramStructureType type);    // trees can't say all that can be asked for
QString structureResultTitle(DiagramStructureType type); // empty for None
QStringList structureSubTexts();                         // of the buttons
