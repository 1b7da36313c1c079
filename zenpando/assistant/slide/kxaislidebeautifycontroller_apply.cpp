// The slide takes a design, and may give it back.
#include "zenpando/assistant/slide/kxaislidebeautifycontroller.h"

#include "host/document/presentation.h"
#include "host/runtime/language.h"
#include "zenpando/assistant/slide/kxaislidebeautifyapplyitem.h"
#include "zenpando/beautify/pageapi/slide_replacement.h"
#include "zenpando/beautify/pane/controller/kxrunnercontroller.h"
#include "zenpando/document/base/edit_state.h"

#include <algorithm>
#include <utility>

using Controller = KxAiSlideBeautifyController;

void Controller::apply(const ChatCall& call)
{
    cancelPendingApply();
    m_call = call;
    m_mode = Mode::Choice;
    const int index = call.params.value("image_id").toInt();
    if (m_runner)
        m_runner->checkSlideSwitched();
    if (m_isStale || !view() || index < 0 ||
        index >= int(m_items.size())) { // it was made from what the slide said before
        QMetaObject::invokeMethod(
            this, [this] { sendApplyState("error"); }, Qt::QueuedConnection);
        return;
    }
    Item& item = *m_items[size_t(index)];
    item.setParams(call.params);
    reportResult(call.params.value("action_key").toString(), index, true);
    sendApplyState("start");
    applyItem(item);
}

void Controller::setCurrentItem(Item& item)
{
    m_currentItem = &item;
    connect(&item, &Item::applyDone, this,
            [this, &item](bool ok, RunnerResult result) { onItemApplied(item, ok, result); });
}

void Controller::applyItem(Item& item)
{
    setCurrentItem(item);
    item.apply();
}

bool Controller::replaceSlide(const QString& path)
{
    if (m_runner) // the user may have gone on to another slide, which isn't the one that was asked for
        m_runner->checkSlideSwitched();
    const bool fits = m_runner && !m_isStale && !BEAUTIFYDOCUMENT::isViewModeSixOrSeven();
    _Slide* slide = fits ? m_runner->currentSlide() : nullptr;
    if (!slide || slide->presentation().isBusy())
        return false;
    const bool joins = isOwnStepNewest() && slide->id() == m_ownSlide;
    m_runner->unadviseTransactionSink();
    const HRESULT code = replaceSlideFromFile(
        *slide, {path, "custom", true, ovrt::kCachedTr("KxAiSlideBeautifyApplyItem", "Smart beautify"), joins},
        *m_runner);
    if (succeeded(code)) {
        if (!joins)
            m_runner->countApplyStep();
        m_ownStep = slide->presentation().transactionTool().topStep();
        m_ownSlide = slide->id();
    }
    m_runner->adviseTransactionSink();
    return succeeded(code);
}

bool Controller::isOwnStepNewest() const
{
    _Presentation* presentation = m_runner ? m_runner->currentPresentation() : nullptr;
    return presentation && m_ownStep != 0 && presentation->transactionTool().topStep() == m_ownStep;
}

void Controller::onItemApplied(Item& item, bool ok, RunnerResult result)
{
    disconnect(&item, &Item::applyDone, this, nullptr);
    m_currentItem = nullptr;
    m_isFirstApplyDone = ok || !item.thumbUrl().isEmpty(); // else there is no such design, and the next is the first
    if (ok)
        m_currentImage = int(std::find(m_items.begin(), m_items.end(), &item) - m_items.begin());
    if (m_mode == Mode::Choice)
        sendApplyState(ok ? "end" : "error", result);
    else if (!ok && m_isStale) // nor do the other designs fit any more
        fail(Problem::NoAnswer);
    else
        advance();
}

void Controller::cancelPendingApply()
{
    Item* item = std::exchange(m_currentItem, nullptr);
    if (!item)
        return;
    disconnect(item, &Item::applyDone, this, nullptr);
    item->cancel();
    if (m_mode == Mode::Choice)
        sendApplyState("error");
}

void Controller::abandon()
{
    cancelPendingApply();
    if (!isOwnStepNewest())
        return;
    reportResult("abandon", m_currentImage, true);
    m_isFirstApplyDone = false;
    m_ownStep = 0;
    m_runner->currentPresentation()->transactionTool().undo();
}

void Controller::stop()
{
    m_call = {};
    cancelPendingApply();
    if (!m_hasSentCards) // else what is under way would go on to the slide; the next call begins anew
        reset();
}

void Controller::rewind()
{
    if (m_runner)
        m_runner->checkSlideSwitched();
    if (m_isStale)
        reset();
}

// The user's step comes only now, so the chat still finds the design's as the newest.
void Controller::editStarted()
{
    m_isStale = true;
    advance();
}

void Controller::undoRedo(bool reset, int)
{
    if (reset)
        editStarted();
}
