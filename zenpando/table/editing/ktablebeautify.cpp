/*
 * Keeps tables in agreement with the shapes that show a part of them, their copies, while the user
 * selects, types, moves and undoes. Selection signals refresh the remembered shape and identities,
 * and typed text is passed on before another shape is remembered. Around a step, the start notes
 * the frames of tables with copies, and the commit compares them and moves or rebuilds the copies.
 * Such follow-up changes join the user's step, so that one undo takes back both.
 */
#include "zenpando/table/editing/ktablebeautify.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/runtime/language.h"
#include "host/shell/ikview.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxview.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/ksceneevent.h"
#include "zenpando/document/base/kxscenebeautifynotifyfilter.h"
#include "zenpando/table/editing/table_styles_addon.h"
#include "zenpando/table/editing/table_tags.h"
#include "zenpando/table/emphasis/ktableemphasizeset.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

KTableBeautify* ZenPandoManager::getTableBeautify()
{
    return service<KTableBeautify>([] { return new KTableBeautify; });
}

namespace
{

// The application's own steps that change which rows and columns a table has.
bool changesRowsOrColumns(const QString& step)
{
    // Each pair is a text and its key for kCachedTr. Steps are known here only by their translated
    // names, so both parts have to match what the application itself looks up.
    static constexpr const char* steps[][2] = {{"Insert Rows Above", "Uil_ObjTable_InsertRowsAbove"},
                                               {"Insert Rows Below", "Uil_ObjTable_InsertRowsBelow"},
                                               {"Insert Columns to the Left", "Uil_ObjTable_InsertColumnsLeft"},
                                               {"Insert Columns to the Right", "Uil_ObjTable_InsertColumnsRight"},
                                               {"Delete Columns", "Uil_ObjTable_DeleteColumns"},
                                               {"Delete Rows", "Uil_ObjTable_DeleteRows"}};
    return std::any_of(std::begin(steps), std::end(steps),
                       [&](const auto& one) { return step == ovrt::kCachedTr("pando_pandouil", one[0], one[1]); });
}

// The selected shape shows a part of the table, but has no cells itself: the part's first cell is what is meant.
void selectEmphasizedCell(Shape& table, const QString& kind)
{
    // toInt leaves this false for a missing or unreadable tag, and then the cell selection stays
    // as it was.
    bool isNumber = false;
    if (kind == QLatin1String("vertical")) {
        // The tag counts columns from 1, cells count from 0, and the end of a range is exclusive:
        // column 3 selects {0, 1, 2, 3}, the head cell of the third column. Rows need no such
        // shift, since the head row is 0.
        const int column = table.tags().value(TagKey::tableEmphasisColumn).toInt(&isNumber);
        if (isNumber)
            table.table()->setSelectedCells({0, 1, column - 1, column});
    } else {
        const int row = table.tags().value(TagKey::tableEmphasisRow).toInt(&isNumber);
        if (isNumber)
            table.table()->setSelectedCells({row, row + 1, 0, 1});
    }
}

bool isSameSize(const QSizeF& one, const QSizeF& other)
{
    // Both sides must differ by less than this. Widths of 100 and 100.005 are the same, 100 and
    // 100.02 are not; without a tolerance, rounding could turn a plain move into a rebuild of the
    // copies.
    constexpr double tolerance = 0.01; // points
    return qAbs(one.width() - other.width()) < tolerance && qAbs(one.height() - other.height()) < tolerance;
}

} // namespace

KTableBeautify::KTableBeautify()
    : m_filter(std::make_unique<KxSceneBeautifyNotifyFilter>())
{
    using Filter = KxSceneBeautifyNotifyFilter;
    // Queued, so the slots run from the event loop, after the code that changed the selection has
    // returned. They must therefore ask for the selection anew and not expect the one that caused
    // the signal.
    connect(m_filter.get(), &Filter::selectionSlideChange, this, &KTableBeautify::onSelectionSlideChanged,
            Qt::QueuedConnection);
    connect(m_filter.get(), QOverload<>::of(&Filter::selectionShapeChanged), this,
            &KTableBeautify::onSelectionShapeChanged, Qt::QueuedConnection);
    if (const KSceneEvent* steps = ZenPandoManager::instance()->getSceneEvent()) {
        // Not queued: within one thread these slots run during the signal. notePlaces needs the
        // frames before the step changes them, and onBeforeDeleteShape needs a table that still
        // exists.
        connect(steps, &KSceneEvent::transactionStart, this, &KTableBeautify::notePlaces);
        connect(steps, &KSceneEvent::transactionCommit, this, &KTableBeautify::onTransaction);
        connect(steps, &KSceneEvent::transactionUndo, this, &KTableBeautify::onTransactionUndo);
        connect(steps, &KSceneEvent::beforeDeleteShape, this, &KTableBeautify::onBeforeDeleteShape);
    }
}

// Defined here, where the filter's type is complete; the header only declares it, and unique_ptr
// can't delete an incomplete type.
KTableBeautify::~KTableBeautify() = default;

Shape* KTableBeautify::findCurrentTable(_Slide* slide) const
{
    Shape* selected = getFirstSelectedShape();
    if (selected && selected->table())
        return selected;
    const QString emphasized = selected ? selected->tags().value(TagKey::emphasizedTable) : QString();
    // The fallback when no identity matches. Without a slide the range is empty and the result is
    // null.
    Shape* first = nullptr;
    for (Shape* shape : slide ? slide->shapes().range() : ShapeRange()) {
        if (!shape->table())
            continue;
        const QString id = shape->tags().value(TagKey::tableBeautify);
        // The test for an empty identity matters: a table without the tag would otherwise equal a
        // selection without one.
        if (!id.isEmpty() && id == emphasized) {
            // Looking up the table also changes its selected cells here. The selected shape can't
            // be null, because its tag has just matched an identity that isn't empty.
            selectEmphasizedCell(*shape, selected->tags().value(TagKey::emphasisKind));
            return shape;
        }
        // m_tableId outlives the selection of a shape without cells, so a user who clicks on a
        // picture still works on the last table.
        if (!id.isEmpty() && id == m_tableId)
            return shape;
        if (!first)
            first = shape;
    }
    return first;
}

Shape* KTableBeautify::currentTable() const
{
    return findCurrentTable(getCurrentSlide());
}

QString KTableBeautify::currentTableId() const
{
    // An empty result means either no table or one that has no identity yet.
    Shape* table = currentTable();
    return table ? table->tags().value(TagKey::tableBeautify) : QString();
}

void KTableBeautify::finishInput()
{
    // Editing ends first, so that the typed text is in the shape when syncLastShape compares.
    const KMainWindow* window = currentMainWindow();
    if (KxView* view = window ? window->getActiveView() : nullptr)
        view->endInPlaceEditing();
    syncLastShape();
}

void KTableBeautify::syncLastShape()
{
    // In an open step, which may be a preview, nothing is final.
    if (m_last.life.expired() || m_last.presentation->isClosed() || m_last.presentation->transactionTool().depth() > 0)
        return;
    // Looked up by number each time, since the shape may have been deleted in the meantime.
    Shape* shape = m_last.presentation->findShapeById(m_last.slide, m_last.shape);
    // After an undo the texts differ as the user wants it, and a step would take the redo away.
    if (!shape || m_last.presentation->transactionTool().redoCount() > 0)
        return;
    // The former texts show what has changed. Afterwards the present ones become the basis, or the
    // next call would take the same change for a new one.
    KTableEmphasizeSet::syncText(*shape, m_last.texts);
    m_last.texts = KTableEmphasizeSet::textsOfCopy(*shape);
}

void KTableBeautify::forgetLastShape()
{
    // Must come before the reset, which drops the numbers and texts it works with. An empty m_last
    // counts as expired, so later calls do nothing.
    syncLastShape();
    m_last = {};
}

void KTableBeautify::onSelectionShapeChanged()
{
    Shape* shape = getFirstSelectedShape();
    if (!shape || !shape->table()) {
        forgetLastShape();
        closeAutoAdjustPopup();
        // A shape without cells keeps the identities for findCurrentTable. Only an empty selection
        // clears them and tells the listeners.
        if (shape)
            return;
        m_tableId.clear();
        m_emphasisId.clear();
        emit selectionTableChanged();
        return;
    }
    // Shape numbers can repeat in another presentation, so the number alone doesn't settle it.
    const bool isOther = m_last.shape != shape->id() || m_last.presentation != &shape->presentation();
    if (isOther)
        forgetLastShape();
    const QString emphasized = shape->tags().value(TagKey::emphasizedTable);
    const QString id = shape->tags().value(TagKey::tableBeautify);
    // A table with an identity is compared by it, and by the emphasis tag if it has one. A table
    // without an identity can only be the same as a copy of the same table; with neither tag it
    // never counts as the same.
    const bool isSame = id.isEmpty() ? !emphasized.isEmpty() && emphasized == m_emphasisId
                                     : id == m_tableId && (emphasized.isEmpty() || emphasized == m_emphasisId);
    // Comes before the return for the same table: two copies of one table share an identity, but
    // each has its own texts to compare with.
    if (isOther)
        m_last = {shape->presentation().transactionTool().life(), &shape->presentation(), shape->page().id(),
                  shape->id(), KTableEmphasizeSet::textsOfCopy(*shape)};
    // This runs for each selected table; the unique connection keeps one end of input from syncing
    // several times.
    if (const IKView* view = getActiveView()) // a file that is saved has what was typed into a copy
        connect(&view->view(), &KxView::inputFinishes, this, &KTableBeautify::syncLastShape, Qt::UniqueConnection);
    if (isSame)
        return;
    m_tableId = id;
    m_emphasisId = emphasized;
    closeAutoAdjustPopup();
    // If the same shape has merely got other tags, they are noted without a signal.
    if (isOther)
        emit selectionTableChanged();
}

void KTableBeautify::onSelectionSlideChanged()
{
    const int slide = getCurrentSlideId();
    if (slide == m_lastSlideId)
        return;
    m_lastSlideId = slide;
    // Passes on what was typed on the slide that was left.
    forgetLastShape();
    emit selectionTableChanged();
}

void KTableBeautify::onTransaction(const QString& name)
{
    if (name == ovrt::kCachedTr("pando_pandouil", "Insert Table", "PnINSERTTABLE"))
        tellTableStyles();
    if (changesRowsOrColumns(name)) {
        restoreSkinAfterTableEdit();
        emit selectionTableChanged();
    }
    if (bringsCopies(name))
        completePastedTables();
    // Last, after the steps above may have changed the table, and for a step of any name, because
    // the frames noted at its start belong to this commit.
    moveEmphasisAlong();
}

void KTableBeautify::completePastedTables()
{
    // The selection is taken for what the step has brought. Each table has its own guard, so one
    // that fails doesn't keep the next from getting its copies.
    for (Shape* shape : getSelectionShapeRange())
        if (shape->table() && !shape->tags().value(TagKey::tableBeautify).isEmpty()) {
            KUndoTransactionGuard step(shape->presentation().transactionTool(), {},
                                       KUndoTransactionGuard::JoinPrevious);
            step.setSuccess(succeeded(KTableEmphasizeSet::makeMissingCopies(*shape)));
        }
}

void KTableBeautify::notePlaces()
{
    // Frames may be left from a step that never came to a commit.
    m_places.clear();
    _Slide* slide = getActiveViewSlide();
    for (Shape* shape : slide ? slide->shapes().range() : ShapeRange())
        if (shape->table() && countEmphasisCopies(*shape) > 0)
            m_places.push_back({slide->id(), shape->id(), shape->frame()});
}

void KTableBeautify::moveEmphasisAlong()
{
    // Emptied before any change, so that one set of frames serves one commit.
    const std::vector<Place> places = std::exchange(m_places, {});
    // notePlaces records a single slide, so the first entry's number holds for all. The check for
    // empty comes first, as front() needs an entry.
    _Slide* slide = places.empty() ? nullptr : getActiveViewSlide();
    if (!slide || slide->id() != places.front().slide)
        return;
    const ShapeRange selected = getSelectionShapeRange();
    for (const Place& former : places) {
        // Null if the step has deleted the table.
        Shape* table = slide->shapes().findById(former.table);
        if (!table || !table->table() || table->frame() == former.frame)
            continue;
        // From (100, 50) to (130, 50) at the same size, the copies move by (30, 0). With another
        // size their rows or columns no longer fit, and all are built again, even if the table has
        // moved too.
        const bool isMoved = isSameSize(former.frame.size(), table->frame().size());
        KUndoTransactionGuard step(slide->presentation().transactionTool(), {}, KUndoTransactionGuard::JoinPrevious);
        const QPointF way = table->frame().topLeft() - former.frame.topLeft();
        // All that is selected moves by itself.
        step.setSuccess(isMoved ? succeeded(KTableEmphasizeSet::moveCopies(*table, way, selected))
                                : KTableEmphasizeSet::reapplyAll(table));
    }
}

// Inside the step that deletes it. Shapes of masters and layouts may have the number of a table on the current slide.
void KTableBeautify::onBeforeDeleteShape(int id)
{
    _Slide* slide = getActiveViewSlide();
    Shape* table = slide ? slide->shapes().findById(id) : nullptr;
    if (!table || !table->table())
        return;
    // The table may be a copy, or have copies of its own. Both calls are made without finding out
    // which.
    KTableEmphasizeSet::forgetCopy(*table);
    KTableEmphasizeSet::removeCopies(*table);
}

void KTableBeautify::onTransactionUndo()
{
    // An undo by the popup's own button may come here too, so closing is left to closeUnlessBusy.
    closeAutoAdjustPopup();
}

void KTableBeautify::lastShapeIdClear()
{
    forgetLastShape();
}
