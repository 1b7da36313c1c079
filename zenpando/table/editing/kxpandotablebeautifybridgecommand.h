// Table beautify for components that don't link with the module: they find this command by its name, call its slots by
// theirs, and follow its signal. Each slot works on the current table and answers false without one.
#pragma once

#include "host/shell/kcommand.h"

class KxPandoTableBeautifyBridgeCommand : public KCommand
{
    Q_OBJECT

public:
    explicit KxPandoTableBeautifyBridgeCommand(KMainWindow* window, QObject* parent = nullptr);

signals:
    void selectionTableChanged(); // also when the user comes to another document

public slots:
    bool isEmptyTable(); // true without a table
    bool getSelectedRow(int* row);
    bool getSkinInfo(int* skin, int* onekeySkin, QString* colorIndex);
    bool getEmphasizeInfo(int* style, int* row, int* rowCount);
    bool getSelectedCellRange(int* firstRow, int* endRow, int* firstColumn, int* endColumn);
    bool onekeyBeautify();
    bool setSkin(int skin, QString colorIndex, QVariantList colors, bool withUndo);
    bool setEmphasize(int row, int style, bool unused);
    bool clearEmphasize(bool unused);
    bool setEmphasizeColor(QString color);
    void cancelOnekeyBeautify();
    bool getTableInfo(QString* id);
    bool getTableInfo(int* bodyRows, int* columns, int* row, int* column);
    bool setEmphasize(QString type, int index, int style);
    bool clearEmphasize(QString type);
    bool getEmphasizeInfo(QString type, int* index, int* style);
    bool applyFont(QString name);
};
