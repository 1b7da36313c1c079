#pragma once

#include <QRectF>

#include <functional>

class IDataPump;
class KMainWindow;

// An empty table on the slide that the window shows, inside it. The function is told its usual place, in points, and
// may name a better one.
using TablePlace = std::function<QRectF(const QRectF& usual)>;
bool insertTable(KMainWindow& window, int rows, int columns, const TablePlace& place = {});
// The same for a command in which the user has chosen. The source names its size as "tableSize": the rows in the low 16
// bits, the columns in the high ones. Asked for "tablePlace", with the usual one as its value, it may change that.
bool insertChosenTable(KMainWindow& window, IDataPump& source);
