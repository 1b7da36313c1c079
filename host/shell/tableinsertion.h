#pragma once

class IDataPump;
class KMainWindow;

// An empty table on the slide that the window shows, inside it.
bool insertTable(KMainWindow& window, int rows, int columns);
// The same for a command in which the user has chosen. The source names its size as "tableSize": the rows in the low 16
// bits, the columns in the high ones.
bool insertChosenTable(KMainWindow& window, IDataPump& source);
