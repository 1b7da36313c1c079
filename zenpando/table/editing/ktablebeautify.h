// What users do to the look of a table: tidying, skins, and lifting out a row or a column. There is one:
// ZenPandoManager::getTableBeautify. It follows the selection, so that it knows the current table. Each change is one
// step of the user's list; what fails leaves nothing behind.
#pragma once

#include "host/base/result.h"
#include "host/document/table.h"

#include <QObject>
#include <QPointer>
#include <QRectF>
#include <QVariantList>

#include <functional>
#include <memory>
#include <optional>
#include <vector>

class KTableFitContext;
class KxPandoTableAutoAdjustCommandContainer;
class KxSceneBeautifyNotifyFilter;
class _Presentation;
class _Slide;

class KTableBeautify : public QObject
{
    Q_OBJECT

public:
    KTableBeautify();
    ~KTableBeautify() override;

    // The selected table; else the one that the selected shape belongs to, the last one, or the first of the slide.
    Shape* findCurrentTable(_Slide* slide) const;
    Shape* currentTable() const; // of the current slide
    QString currentTableId() const;

    // The caret goes, and what was typed reaches its table or the table's copies. Comes before each change, and before
    // a preview begins.
    void finishInput();

    // --- Skins and tidying. Colours are ten, in hexadecimal digits, in the order of a theme's. ---
    bool isEmptyTable() const;         // true also without one
    bool onekeyBeautify(bool showTip); // keeps the look; false when the table is tidy already
    bool onekeyStructBeautify(int skin, int onekeySkin, const QString& colorIndex, const QVariantList& colors,
                              bool showTip);
    bool setSkin(int skin, const QString& colorIndex, const QVariantList& colors, bool withUndo);
    bool getSkinInfo(int* skin, int* onekeySkin, QString* colorIndex) const; // -1 and empty for a table without a skin
    void restoreSkinAfterTableEdit(); // of the selected table, whose rows or columns are others now

    // --- Emphasis. Rows count from the head row, columns from 1; any type but "vertical" is "horizontal". ---
    bool getSelectedRow(int* row) const;
    bool getSelectedCellRange(CellBlock* cells) const;
    bool getTableInfo(int* bodyRows, int* columns, int* row, int* column) const; // what to offer first
    bool getEmphasizeInfo(int* style, int* row, int* rowCount) const;
    bool getEmphasizeInfo(const QString& type, int* index, int* style) const;
    bool setEmphasize(int index, int style, const QString& type);
    bool clearEmphasize(const QString& type);
    bool setEmphasizeColor(const QString& color); // hexadecimal; empty: that of the table's cells
    bool syncEmphasize(); // after the table has changed; inside the caller's step, if there is one

    bool applyFont(const QString& name); // to the selected text, else to the selected table

    // --- The offer to fit a table into the frame that it was dragged to (ktablebeautify_adjust.cpp). Frames of the
    // host are in twips. ---

    // A table was dragged from one frame to another; its texts may have made it higher than that.
    void tableResized(Shape& table, const QRectF& before, const QRectF& dragged, const QRectF& laidOut);
    HRESULT saveEndDragRects(Shape& table, const QRectF& dragged);
    bool needsAutoAdjust(const QRectF& laidOut, double height) const; // it is far from the height, in points
    void showAutoAdjustEntry(Shape& table, const QRectF& before, const QRectF& dragged, bool mantle);
    bool shouldShowAutoAdjustTips(); // once for each user
    void showAutoAdjustTips();
    void closeAutoAdjustPopup();
    bool onAutoAdjustAction(int buttonState); // fits, takes that back, or brings it again; false when nothing was done
    HRESULT autoAdjustTable();
    void refreshAutoAdjustContainer();

signals:
    void selectionTableChanged();

public slots:
    void onSelectionShapeChanged();
    void onSelectionSlideChanged();
    void onTransaction(const QString& name);
    void onTransactionUndo();
    void onBeforeDeleteShape(int id);
    void lastShapeIdClear();

private:
    // The table that was selected last. Its document may have been closed.
    struct LastShape {
        std::weak_ptr<const void> life;
        _Presentation* presentation = nullptr;
        int slide = 0;
        int shape = 0;
        QStringList texts; // of a copy, as it was then
    };
    // A table with copies, before the user's step.
    struct Place {
        int slide;
        int table;
        QRectF frame;
    };
    void syncLastShape(); // what was typed there reaches its table, or the table's copies
    void forgetLastShape();
    void completePastedTables(); // with the copies that weren't on the clipboard
    void notePlaces();
    void moveEmphasisAlong(); // with the tables that the user has moved, as a part of his step
    bool fitTable(bool showTip, const std::function<HRESULT(Shape& table, const KTableFitContext& context)>& fit);

    LastShape m_last;
    std::vector<Place> m_places;
    int m_lastSlideId = 0;
    QString m_tableId;
    QString m_emphasisId; // of a selected copy: its table's identity
    std::unique_ptr<KxSceneBeautifyNotifyFilter> m_filter;
    QPointer<KxPandoTableAutoAdjustCommandContainer> m_autoAdjust;
    std::optional<bool> m_autoAdjustTipsShowed; // as the settings say, once they were asked
    quint32 m_fitStep = 0;                      // the step that its button takes back
};
