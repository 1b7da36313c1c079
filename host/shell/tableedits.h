// Rows and columns of the selected table: those of its selected cells, or of the cell with the caret.
#pragma once

class KxMainWindow;

enum class TableEdit { RowsAbove, RowsBelow, ColumnsLeft, ColumnsRight, DeleteRows, DeleteColumns };

bool canEditTable(KxMainWindow& window);
void editTable(KxMainWindow& window, TableEdit edit);
