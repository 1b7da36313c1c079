// The cards of the last result, and the undo steps behind them.
#include "host/shell/chat/chattalk.h"

#include "host/document/presentation.h"
#include "host/document/selection.h"

#include <QScopedValueRollback>

void ChatTalk::choose(const QString& image)
{
    if (isBusy() || !m_hasCards || !copilot())
        return;
    begin();
    showSlide();
    if (!copilot()->TriggerBeautifyApply(this, "onCallback", with("image_id", image)) && isBusy()) {
        end();
        emit cardChanged(image, "error");
    }
}

// Its designs fit no other, to which the user may have gone meanwhile.
void ChatTalk::showSlide()
{
    _Presentation* document = isAboutSlide() ? presentation() : nullptr;
    _Slide* slide = document ? document->slides().findById(m_parameters.value("SelectSlideID").toInt()) : nullptr;
    if (slide && slide != document->selection().currentSlide())
        slide->select();
}

void ChatTalk::showMore()
{
    if (!isBusy() && m_hasCards)
        findMore();
}

void ChatTalk::findMore()
{
    if (!copilot())
        return;
    m_showsMore = true;
    begin();
    showSlide();
    const bool isDone = isAboutSlide() ? copilot()->TriggerBeautifyChangeBatch(this, "onCallback", m_parameters)
                                       : copilot()->TriggerBeautifyChangeImages(this, "onCallback", m_parameters);
    if (!isDone)
        end();
}

// The word counts now, not those of the message.
void ChatTalk::ask(const QString& word)
{
    if (isBusy() || !m_hasCards || !copilot())
        return;
    for (const char* key : {"color", "style", "changefont"})
        m_parameters.remove(key);
    m_parameters["action_key"] = word;
    m_showsMore = false;
    m_hasCards = false; // they go with their function
    begin();
    const bool wasNewest = isResultNewest();
    const bool isDone = copilot()->TriggerBeautifyChangeBatch(this, "onCallback", m_parameters);
    noteTakenBack(wasNewest);
    if (!isDone && isBusy())
        failToDo();
}

void ChatTalk::keep()
{
    if (!m_hasResult || isBusy())
        return;
    if (copilot())
        copilot()->TriggerBeautifyReport(m_parameters, "use");
    endResult();
}

void ChatTalk::discard()
{
    stop(); // another result may be on its way
    if (!m_hasResult)
        return;
    if (copilot()) {
        const QScopedValueRollback calling(m_isCalling, true);
        copilot()->TriggerBeautifyAbandon(m_parameters);
    }
    takeBack(); // after a stop nobody else does
    endResult();
}

void ChatTalk::follow(const _Presentation* shown)
{
    if (isBusy() || (shown && shown == presentation()))
        return;
    endResult();
    emit documentLeft();
}

bool ChatTalk::isResultNewest() const
{
    _Presentation* document = presentation();
    return document && m_ownStep != 0 && document->transactionTool().topStep() == m_ownStep;
}

// Only what the function has done itself, and while nothing came after it.
void ChatTalk::takeBack()
{
    if (!isResultNewest())
        return;
    const QScopedValueRollback calling(m_isCalling, true);
    TransactionTool& tool = presentation()->transactionTool();
    tool.undo();
    m_ownStep = 0;
    m_belowTakenBack = tool.topStep();
}

// Some functions take their result with them when they end.
void ChatTalk::noteTakenBack(bool wasNewest)
{
    _Presentation* document = presentation();
    if (document && isBusy() && wasNewest && !isResultNewest())
        m_belowTakenBack = document->transactionTool().topStep();
}

// No other result came in its place, nor has the user done anything.
void ChatTalk::bringBack()
{
    _Presentation* document = m_belowTakenBack ? presentation() : nullptr;
    if (!document || document->transactionTool().topStep() != m_belowTakenBack)
        return;
    const QScopedValueRollback calling(m_isCalling, true);
    if (document->transactionTool().redo() == S_OK)
        m_ownStep = document->transactionTool().topStep();
}

// A call has ended without new cards.
void ChatTalk::settleCards()
{
    if (!m_hasResult)
        return;
    if (const QString image = std::exchange(m_started, {}); !image.isEmpty())
        emit cardChanged(image, image == m_chosen ? "end" : "");
    if (m_hasCards)
        return;
    if (isResultNewest())
        emit cardsEnded();
    else
        endResult(); // there is nothing left to keep or discard
}

void ChatTalk::endResult()
{
    m_hasCards = false;
    if (std::exchange(m_hasResult, false))
        emit resultEnded();
}

// --- the user does something else ---

void ChatTalk::commit(const QString&)
{
    followUser();
}

// A step that the user brings back is newer than the one below it, but no answer to the message.
void ChatTalk::undo(int)
{
    if (_Presentation* document = isBusy() && !m_isCalling ? presentation() : nullptr)
        m_stepBefore = document->transactionTool().topStep();
    followUser();
}

void ChatTalk::followUser()
{
    if (!isBusy() && !m_isCalling)
        endResult();
}

void ChatTalk::leaveDocument()
{
    if (_Presentation* former = presentation())
        former->transactionTool().unadvise(this);
    m_document = 0;
}
