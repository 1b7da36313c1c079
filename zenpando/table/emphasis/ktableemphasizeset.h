// Sets, clears and keeps up the emphases of a table. Each change is one step, or stands in the caller's.
#pragma once

#include "zenpando/table/emphasis/ktableabstractemphasize.h"

#include <QStringList>

class ShapeRange;

class KTableEmphasizeSet
{
public:
    // False also for tables below two rows or columns.
    static bool setEmphasis(Shape* table, const QString& typeName, const TableEmphasis& emphasis);
    static bool clearEmphasis(Shape* table, const QString& typeName);
    static TableEmphasis emphasisInfo(Shape& table, const QString& typeName); // zeros without one

    struct Offer {
        int bodyRows;
        int columns;
        int row; // the selected one, else the last
        int column;
    };
    static std::optional<Offer> tableInfo(Shape* table);

    // Hexadecimal digits; empty: that of the cells. The copies take it at once, unless one of them is selected.
    static bool setEmphasisColor(Shape* table, const QString& color);
    // Makes the copies anew after the table has changed. Where the user has deleted one, the table forgets it.
    static bool reapplyAll(Shape* table);
    // Inside the caller's step: the copies are what they were, elsewhere (in points), unless they have moved already
    // or were placed together with their table; they go with it.
    static HRESULT moveCopies(Shape& table, const QPointF& distance, const ShapeRange& moved);
    static HRESULT removeCopies(Shape& table);
    // The same for a table that was pasted alone: it gets its copies.
    static HRESULT makeMissingCopies(Shape& table);
    static HRESULT forgetCopy(Shape& copy); // its table does, before the user's deletion

    // After rows or columns came or went, inside the caller's step and before reapplyAll: those stand out from now on
    // that the copies still show.
    static HRESULT followCells(Shape& table);

    // What the user has written into a table goes to its copies; what was written into a copy, to its table. The former
    // texts are those that the copy had when it was selected: only what has changed since goes back.
    static QStringList textsOfCopy(Shape& shape); // none for other shapes
    static bool syncText(Shape& shape, const QStringList& formerTexts);
};
