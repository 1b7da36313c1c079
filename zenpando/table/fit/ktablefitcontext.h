// Brings tables into form: their texts are tidied, take letters and margins of one kind, and the whole fits a room on
// the slide. Everything stands inside the caller's step, which takes back what failed.
#pragma once

#include "zenpando/table/skin/table_skins.h"

#include <QRectF>

class Shape;

// Asks a fit that is under way to stop; it ends with E_FAIL.
void setTableFitCancelRequested(bool cancel);
bool tableFitCancelRequested();

class KTableFitContext
{
public:
    // `letsEventsPass`: the user can press Cancel meanwhile (ktableadjusttip.h), and nothing else. When the document is
    // closed meanwhile, the answer is E_FAIL and the table is gone. The manager's context does so.
    explicit KTableFitContext(bool letsEventsPass = false)
        : m_letsEventsPass(letsEventsPass)
    {
    }

    // Rooms are points. Without one the table takes what it may on its slide (target_room.h). A table without head row
    // is only placed in it.

    // E_FAIL also for a table that is in form already.
    HRESULT fitTableStructure(Shape* table, const QRectF& room = {}) const;
    // The letters lose all but their links, fields and raised or lowered ones. An empty table only takes the skin.
    HRESULT fitTableStructureWithSkin(Shape* table, const QRectF& room, int skin, const TablePalette& palette) const;
    // Texts stay as heavy as they are.
    HRESULT fitTableIntoRect(Shape* table, const QRectF& room) const;
    // For tables that came with a design and now hold the user's words. The natural size, in points, is the one that
    // measureAdjustedSize told; a room hardly larger takes small letters at once. `keepsLook`: texts keep their format.
    HRESULT fitTableOfDesign(Shape* table, const QRectF& room, const QSizeF& natural, bool keepsLook) const;

    // What it would take with the smallest good letters, as services count: 3.525 for a point. Nothing is edited.
    static QSizeF measureAdjustedSize(Shape* table);
    static bool isEmptyTable(const Shape* table); // true also without one

private:
    bool m_letsEventsPass;
};
