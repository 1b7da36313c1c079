/*
 * Passes calls from a registered command on to the one KTableBeautify of the manager, and its
 * change of table back as a signal. Beyond forwarding it puts arguments in order, unpacks cell
 * ranges and fills in an empty type for the older forms without one. Setters and getters return
 * what KTableBeautify answers.
 */
#include "zenpando/table/editing/kxpandotablebeautifybridgecommand.h"

#include "host/document/shape.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/table/editing/ktablebeautify.h"
#include "zenpando/table/fit/ktablefitcontext.h"

namespace
{

// Constructing this object at program start registers the command under its name; nothing else
// here refers to it.
const KCommandFactoryItem<KxPandoTableBeautifyBridgeCommand, KxMainWindow> item("KxPandoTableBeautifyBridgeCommand");

KTableBeautify& tables()
{
    return *ZenPandoManager::instance()->getTableBeautify();
}

} // namespace

KxPandoTableBeautifyBridgeCommand::KxPandoTableBeautifyBridgeCommand(KMainWindow* window, QObject* parent)
    : KCommand(window, parent)
{
    using Bridge = KxPandoTableBeautifyBridgeCommand;
    connect(&tables(), &KTableBeautify::selectionTableChanged, this, &Bridge::selectionTableChanged);
    // Without a window or a tab bar only the signal above is connected.
    if (const KMdiTabBar* documents = window ? window->mdiTabBar() : nullptr) {
        connect(documents, &KMdiTabBar::currentSubWindowChanged, this, &Bridge::selectionTableChanged);
        // Qt calls receivers in the order of connection, so selectionTableChanged goes out before
        // the last shape id is cleared.
        connect(documents, &KMdiTabBar::currentSubWindowChanged, &tables(), &KTableBeautify::lastShapeIdClear);
    }
}

bool KxPandoTableBeautifyBridgeCommand::isEmptyTable()
{
    return tables().isEmptyTable();
}

bool KxPandoTableBeautifyBridgeCommand::getSelectedRow(int* row)
{
    return tables().getSelectedRow(row);
}

bool KxPandoTableBeautifyBridgeCommand::getSkinInfo(int* skin, int* onekeySkin, QString* colorIndex)
{
    return tables().getSkinInfo(skin, onekeySkin, colorIndex);
}

bool KxPandoTableBeautifyBridgeCommand::getEmphasizeInfo(int* style, int* row, int* rowCount)
{
    return tables().getEmphasizeInfo(style, row, rowCount);
}

bool KxPandoTableBeautifyBridgeCommand::getSelectedCellRange(int* firstRow, int* endRow, int* firstColumn,
                                                             int* endColumn)
{
    CellBlock cells;
    // Without a current table the four results stay unwritten.
    if (!tables().getSelectedCellRange(&cells))
        return false;
    *firstRow = cells.firstRow;
    *endRow = cells.endRow;
    *firstColumn = cells.firstColumn;
    *endColumn = cells.endColumn;
    return true;
}

bool KxPandoTableBeautifyBridgeCommand::onekeyBeautify()
{
    // False means no tip, so the fit runs with a default context and without the long operation.
    return tables().onekeyBeautify(false);
}

bool KxPandoTableBeautifyBridgeCommand::setSkin(int skin, QString colorIndex, QVariantList colors, bool withUndo)
{
    return tables().setSkin(skin, colorIndex, colors, withUndo);
}

// The unnamed flag has no effect here or in clearEmphasize(bool). The row goes on as the index,
// with an empty type.
bool KxPandoTableBeautifyBridgeCommand::setEmphasize(int row, int style, bool)
{
    return tables().setEmphasize(row, style, {});
}

bool KxPandoTableBeautifyBridgeCommand::clearEmphasize(bool)
{
    return tables().clearEmphasize({});
}

bool KxPandoTableBeautifyBridgeCommand::setEmphasizeColor(QString color)
{
    return tables().setEmphasizeColor(color);
}

void KxPandoTableBeautifyBridgeCommand::cancelOnekeyBeautify()
{
    // Only sets a flag. fitTable() clears it when it starts, so a request made before a run does
    // not stop that run.
    setTableFitCancelRequested(true);
}

bool KxPandoTableBeautifyBridgeCommand::getTableInfo(QString* id)
{
    // The id is written even if there is no table; the return value tells the two cases apart.
    const bool hasTable = tables().currentTable();
    *id = tables().currentTableId();
    return hasTable;
}

bool KxPandoTableBeautifyBridgeCommand::getTableInfo(int* bodyRows, int* columns, int* row, int* column)
{
    return tables().getTableInfo(bodyRows, columns, row, column);
}

// Here the type comes first, while KTableBeautify wants it last.
bool KxPandoTableBeautifyBridgeCommand::setEmphasize(QString type, int index, int style)
{
    return tables().setEmphasize(index, style, type);
}

bool KxPandoTableBeautifyBridgeCommand::clearEmphasize(QString type)
{
    return tables().clearEmphasize(type);
}

bool KxPandoTableBeautifyBridgeCommand::getEmphasizeInfo(QString type, int* index, int* style)
{
    return tables().getEmphasizeInfo(type, index, style);
}

bool KxPandoTableBeautifyBridgeCommand::applyFont(QString name)
{
    // The slide count is tested first, so without slides the selection is not asked for.
    return BEAUTIFYDOCUMENT::getActivePresentationSlideCount() > 0 && tables().applyFont(name);
}
