/*
 * Serves the table buttons, told apart by commandName(): one triggers the host's design command,
 * the others have the bridge command tidy the table or change its emphasized column. The bridge is
 * called by slot name through QMetaObject, and results come back through return values and
 * pointers to local variables. A trigger first moves the selection from an overlaid copy to the
 * table it belongs to, because the bridge's slots work on the current table. Nothing is remembered
 * here between two triggers.
 */
#include "zenpando/table/editing/kxpandotablecommand.h"

#include "host/document/shape.h"
#include "host/runtime/language.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxview.h"
#include "host/shell/widgets/klitetoastwidget.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/table/emphasis/ktableabstractemphasize.h"

#include <QCursor>
#include <QMenu>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const KCommandFactoryItem<KxPandoTableCommand, KxMainWindow> item("KxPandoTableCommand");
const QString bridgeName = QStringLiteral("KxPandoTableBeautifyBridgeCommand");
const QString column = QStringLiteral("vertical");

QString translated(const char* text)
{
    return ovrt::kCachedTr("zenpando_translate", text);
}

// The one whose row or column the selected table shows, else that itself.
Shape* selectedTable()
{
    Shape* selected = getFirstSelectedShape();
    if (!selected || !selected->table())
        return nullptr;
    Shape* emphasized = findEmphasizedTable(*selected);
    return emphasized ? emphasized : selected;
}

} // namespace

void KxPandoTableCommand::update()
{
    // Without an active slide the selection is not looked at; the null table then both hides and
    // disables the command.
    const Shape* table = getActiveViewSlide() ? selectedTable() : nullptr;
    setVisible(table);
    // Only the column command depends on canBeEmphasized(): a table that fails this test still
    // shows the button, but greyed.
    const bool fits = table && (commandName() != "EmphasiseColumn" || canBeEmphasized(*table));
    setEnabled(fits && canChangeActivePresentation());
}

QString KxPandoTableCommand::customTip() const
{
    if (commandName() == "TableDesign")
        return translated("Skins, colors and highlighted rows for this table");
    return commandName() == "TidyTable" ? translated("Fit columns, rows and letters of this table")
                                        : translated("Let a column of this table stand out");
}

void KxPandoTableCommand::onTriggered()
{
    Shape* table = selectedTable();
    if (!table)
        return;
    // Must come before the calls below, which work on the selection and would otherwise change the
    // small copy instead of its table.
    if (table != getFirstSelectedShape())
        table->select();
    if (commandName() == "EmphasiseColumn")
        offerColumnStyles();
    else if (commandName() == "TidyTable")
        tidy();
    else if (KCommand* design = findHostCommand("EditDesign"))
        design->trigger();
}

// Looks the bridge up in this main window and adds it under the same name if it is not there yet,
// so callers can use the reference without a null test.
QObject& KxPandoTableCommand::bridge() const
{
    KCommand* command = findCommand(mainWindow(), bridgeName);
    return *(command ? command : createAndAddCommand(mainWindow(), bridgeName, bridgeName));
}

// An empty table is sorted out first and never reaches onekeyBeautify. The toast appears only when
// nothing was done; its text depends on which of the two calls ended the matter.
void KxPandoTableCommand::tidy()
{
    bool isEmpty = false;
    bool isDone = false;
    QMetaObject::invokeMethod(&bridge(), "isEmptyTable", Q_RETURN_ARG(bool, isEmpty));
    if (!isEmpty)
        QMetaObject::invokeMethod(&bridge(), "onekeyBeautify", Q_RETURN_ARG(bool, isDone));
    KxView* view = mainWindow()->getActiveView();
    if (isDone || !view)
        return;
    auto* toast = new KLiteToastWidget(mainWindow());
    toast->setText(isEmpty ? translated("There is no text in this table yet")
                           : translated("This table is tidy already"));
    toast->show(view);
}

void KxPandoTableCommand::offerColumnStyles()
{
    int rows = 0;
    int columns = 0;
    int selectedRow = 0;
    int selectedColumn = 0;
    int emphasizedColumn = 0;
    int usedStyle = 0;
    bool isKnown = false;
    // The types in Q_ARG choose the overload: four int pointers lead to the slot with the counts
    // and the position, not to the one that takes a QString pointer. They must match the slot's
    // declaration, since this is resolved at run time.
    QMetaObject::invokeMethod(&bridge(), "getTableInfo", Q_RETURN_ARG(bool, isKnown), Q_ARG(int*, &rows),
                              Q_ARG(int*, &columns), Q_ARG(int*, &selectedRow), Q_ARG(int*, &selectedColumn));
    if (!isKnown)
        return;
    QMetaObject::invokeMethod(&bridge(), "getEmphasizeInfo", Q_ARG(QString, column), Q_ARG(int*, &emphasizedColumn),
                              Q_ARG(int*, &usedStyle));
    auto* menu = new QMenu(mainWindow());
    // popup() returns at once, so the menu has to outlive this method and deletes itself when
    // closed.
    menu->setAttribute(Qt::WA_DeleteOnClose);
    const auto offer = [&](const QString& text, int style) {
        QAction* action = menu->addAction(text);
        action->setCheckable(true);
        // With style 5 on column 2 and the caret in column 3, no entry is checked: 5 fails on the
        // column and 0 is not the used style.
        action->setChecked(style == usedStyle && (style == 0 || emphasizedColumn == selectedColumn));
        // The inner lambda runs after this method has returned, so it copies what it needs. The
        // bridge as context object ends the connection if the bridge goes first.
        connect(action, &QAction::triggered, &bridge(), [bridge = &bridge(), selectedColumn, style] {
            if (style == 0)
                QMetaObject::invokeMethod(bridge, "clearEmphasize", Q_ARG(QString, column));
            else
                QMetaObject::invokeMethod(bridge, "setEmphasize", Q_ARG(QString, column), Q_ARG(int, selectedColumn),
                                          Q_ARG(int, style));
        });
    };
    offer(translated("Outlined Column"), 4);
    offer(translated("Filled Column"), 5);
    offer(translated("Raised Column"), 6);
    menu->addSeparator();
    offer(translated("No Emphasis"), 0);
    menu->popup(QCursor::pos());
}
