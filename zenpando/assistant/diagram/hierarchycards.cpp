/*
 * Turns the selected text into one of the hierarchy forms and replaces the form applied before.
 * apply() only asks the manager for the forms; the conversion runs in its answer and ends in a
 * signal. The undo count in the shared data ties the conversions together, as each one first
 * undoes what the last one committed.
 */
#include "zenpando/assistant/diagram/hierarchycards.h"

#include "host/document/presentation.h"
#include "host/runtime/language.h"
#include "zenpando/assistant/diagram/aiquarxartmanager.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/web/utils/service_urls.h"

using namespace ai_text_to_smartart;

HierarchyCards::HierarchyCards(Data data)
    : m_data(std::move(data))
{
}

int HierarchyCards::count()
{
    return int(hierarchyForms().size());
}

// The index must be below count(), since at() throws for others.
QString HierarchyCards::picture(int index)
{
    const QString folder = QStringLiteral("/alveo/resources");
    return getDomainUrlWithPath(QStringLiteral("pomraapiquarx"), folder + hierarchyForms().at(size_t(index)).icon);
}

bool HierarchyCards::apply(int index)
{
    AiQuarxArtManager* manager = AiQuarxArtManager::instance();
    if (index < 0 || index >= count() || !manager)
        return false;
    const int key = hierarchyForms()[size_t(index)].key;
    manager->request(key, this, [this, key](FormsState state, bool ok) {
        if (ok)
            emit applied(convert(key));
        else
            emit unavailable(QStringLiteral("Load Quarxart Plugin  Failed, loadStatus: %1").arg(int(state)));
    });
    return true;
}

bool HierarchyCards::convert(int key)
{
    _Presentation* presentation = m_data->presentation();
    if (!presentation)
        return false;
    // The former diagram has to go first, because the source must be back before isUnchanged() and
    // the conversion look at it.
    m_data->transCountHelper()->undoCounted();
    if (convert(*presentation, key))
        return true;
    m_data->transCountHelper()->redoUndone(); // it has no room: the former one stays
    return false;
}

bool HierarchyCards::convert(_Presentation& presentation, int key)
{
    KUndoTransactionGuard step(presentation.transactionTool(), ovrt::kCachedTr("zenpando_translate", "TextToSmartart"));
    if (!m_data->isUnchanged() || !convertSingleShapeToSmartArt(*m_data, key))
        return false;
    step.setSuccess();
    if (failed(step.finish()))
        return false;
    // Counted only once the step is committed, so that the next convert() undoes this one and
    // nothing older.
    m_data->transCountHelper()->onTransactionCommit();
    return true;
}
