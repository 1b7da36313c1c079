#include "zenpando/document/base/ksceneevent.h"

#include "host/document/presentation.h"
#include "host/runtime/language.h"
#include "zenpando/core/zenpandobeautifytool.h"
#include "zenpando/core/zenpandomanager.h"

#include <utility>

namespace
{

KSceneEvent* relay()
{
    ZenPandoManager* module = ZenPandoManager::instance();
    return module ? module->getSceneEvent() : nullptr;
}

} // namespace

void KSceneEvent::attachTo(_Presentation* presentation)
{
    if (presentation)
        presentation->transactionTool().advise(this);
}

void KSceneEvent::detachFrom(_Presentation* presentation)
{
    if (presentation)
        presentation->transactionTool().unadvise(this);
}

void KSceneEvent::start()
{
    if (!(m_mask & BlockStart))
        emit transactionStart();
}

void KSceneEvent::commit(const QString& name)
{
    if (!(m_mask & BlockCommit))
        emit transactionCommit(name);
}

void KSceneEvent::undo(int steps)
{
    if (!(m_mask & BlockUndo))
        emit transactionUndo(steps);
}

bool bringsCopies(const QString& step)
{
    return step == ovrt::kCachedTr("ovo_dguil", "Paste", "Paste") ||
           step == ovrt::kCachedTr("ovo_dguil", "Duplicate", "Duplicate");
}

KSceneEventBlocker::KSceneEventBlocker(unsigned mask)
    : m_relay(relay())
{
    if (m_relay)
        m_formerMask = std::exchange(m_relay->m_mask, mask);
}

KSceneEventBlocker::~KSceneEventBlocker()
{
    if (m_relay)
        m_relay->m_mask = m_formerMask;
}

void ZenPandoInterface::beforeDeleteShape(int shapeId)
{
    if (KSceneEvent* events = relay())
        events->notifyBeforeDeleteShape(shapeId);
}

void ZenPandoInterface::afterDeleteShape()
{
    if (KSceneEvent* events = relay())
        events->notifyAfterDeleteShape();
}

void ZenPandoInterface::enterUnitEdit(int unit, bool begins)
{
    if (KSceneEvent* events = relay())
        events->notifyEnterUnitEdit(unit, begins);
}
