#include "zenpando/assistant/slide/kxaislidebeautifycontroller.h"

#include "host/document/presentation.h"
#include "host/runtime/language.h"
#include "host/shell/ikview.h"
#include "host/shell/kxview.h"
#include "host/shell/skinned.h"
#include "zenpando/assistant/slide/kxaislidebeautifyapplyitem.h"
#include "zenpando/beautify/pageapi/slide_replacement.h"
#include "zenpando/beautify/pane/controller/kxrunnercontroller.h"
#include "zenpando/beautify/pane/kxsmartbeautifyservice.h"
#include "zenpando/copilot/channel/copilotinfocollect.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/slide_size.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QUuid>

#include <algorithm>
#include <utility>

using Controller = KxAiSlideBeautifyController;
using Item = KxAiSlideBeautifyApplyItem;

namespace
{

constexpr int mostShown = 12;
constexpr int usualPage = 14; // designs that the service tells of at a time
constexpr QSize thumbnail(187, 106);

// Null while another document is in front, or masters are edited: the slide isn't seen then.
KxView* slideView(const ChatCall& call)
{
    auto* view = qobject_cast<KxView*>(BEAUTIFYDOCUMENT::findMainWindowFrameWidget(IKView::SlideFrame));
    const bool isAskedFor = view && &view->presentation() == call.params.value("presentation").value<void*>();
    return isAskedFor && !BEAUTIFYDOCUMENT::isViewModeSixOrSeven() ? view : nullptr;
}

// The first of the slide's and its neighbours' that are known.
QJsonValue colorsOfSlide(const QJsonObject& info)
{
    for (const QJsonValue entry : info["slidesScheme"].toArray())
        if (!entry["colors"].toArray().isEmpty())
            return entry["colors"];
    return {};
}

QJsonObject withColors(QJsonObject design, const QJsonValue& colors)
{
    QJsonObject style = design["applyStyleInfo"].toObject();
    QJsonObject schemes = style["colorSchemes"].toObject();
    if (colors.isNull() || !schemes.contains("colors"))
        return design;
    schemes["colors"] = colors;
    style["colorSchemes"] = schemes;
    design["applyStyleInfo"] = style;
    return design;
}

} // namespace

Controller::KxAiSlideBeautifyController(QObject* parent)
    : QObject(parent)
    , m_infoCollect(copilot_info_collect::createInfoCollect())
{
}

Controller::~KxAiSlideBeautifyController()
{
    delete m_runner; // it speaks to this object
}

// --- finding designs ---

void Controller::request(const ChatCall& call, bool appliesFirst)
{
    m_infoCollect->setSessionInfo(call.params);
    // What is known may be of a slide in another document.
    if (m_runner && m_runner->currentPresentation() != call.params.value("presentation").value<void*>())
        m_isStale = true;
    rewind();
    cancelPendingApply();
    m_isFirstApplyDone = false;
    m_ownStep = 0; // what an earlier call has done stays a step of its own
    m_mode = appliesFirst ? Mode::AppliesFirst : Mode::Browse;
    m_call = call;
    if (m_runner && slideView(m_call)) {
        m_pageStart += m_pageSize;
        turnPage();
        QMetaObject::invokeMethod(this, &Controller::advance, Qt::QueuedConnection);
        return;
    }
    m_pageSize = std::max(1, call.params.value("pageItemCount", 4).toInt());
    m_thumbSize = {call.params.value("thumbWidth", scaled(thumbnail.width())).toInt(),
                   call.params.value("thumbHeight", scaled(thumbnail.height())).toInt()};
    QMetaObject::invokeMethod(this, &Controller::startMatch, Qt::QueuedConnection);
}

void Controller::startMatch()
{
    if (!m_call.receiver) // stopped meanwhile
        return;
    KxView* view = slideView(m_call);
    if (!view || m_runner)
        return fail(Problem::NoAnswer);
    view->endInPlaceEditing();
    m_requestKey = QUuid::createUuid().toString(QUuid::Id128);
    m_runner = new KxRunnerController(this, *this, *view);
    m_thumbSize = BEAUTIFYDOCUMENT::scaledSlideSize(&view->presentation(), m_thumbSize);
    connect(m_runner, &KxRunnerController::matchResult, this, &Controller::onMatched);
    const auto end = [this, runner = QPointer(m_runner)] {
        if (!runner || runner != m_runner) // a later call is about another view
            return;
        reset();
        fail(Problem::NoAnswer);
    };
    connect(view, &QObject::destroyed, this, end, Qt::QueuedConnection); // by then it can't be asked any more
    askForPage();
}

void Controller::askForPage()
{
    if (!m_runner || std::exchange(m_isMatching, true))
        return;
    m_runner->startRequests(m_nextPage, {}, {});
}

void Controller::onMatched(RunnerResult result, const QJsonDocument& reply)
{
    if (!std::exchange(m_isMatching, false))
        return;
    if (result != RunnerResult::Success || reply["result"] != "ok")
        return fail(Problem::NoAnswer);
    const QJsonObject data = reply["data"].toObject();
    const QJsonArray fetched = data["fetchResults"].toArray();
    if (fetched.isEmpty() && m_items.empty())
        return fail(Problem::NothingFits);
    if (m_totalPages < 0) {
        const int count = data["count"].toInt() + data["aiCount"].toInt(), page = data["totalNum"].toInt(usualPage);
        m_totalPages = count < 1 || page < 1 ? 0 : (count + page - 1) / page;
    }
    const QJsonValue colors = colorsOfSlide(m_runner->replaceInfo());
    // The first of each group, then the second of each ...
    QMap<int, std::vector<Item*>> items;
    for (const QJsonValue entry : fetched) {
        const QJsonArray group = entry["group"].toArray();
        for (int place = 0; place < group.size(); ++place) {
            const QString feature = group[place].toObject()["featureTypes"].toArray().first().toString();
            if (feature == "creativepicture" || feature == "aipicture" || feature == "stylepicture")
                continue;
            auto* item = new Item(*this, withColors(group[place].toObject(), colors));
            connect(item, &Item::getImgUrlDone, this, &Controller::advance);
            items[place].push_back(item);
        }
    }
    for (const std::vector<Item*>& sameTurn : items)
        m_items.insert(m_items.end(), sameTurn.begin(), sameTurn.end());
    ++m_nextPage;
    m_runner->requestRecCache(QStringLiteral("chat"));
}

// The service can work now: it has the slide.
void Controller::recCacheResult(bool failed, const QString& callback, const QString& structureKey,
                                const QString& slideKey)
{
    if (callback.isEmpty())
        return;
    if (failed)
        return fail(Problem::NoAnswer);
    m_recognitionKey = structureKey;
    m_slideKey = slideKey;
    const bool appliesFirst =
        m_call.receiver && m_mode == Mode::AppliesFirst && !m_isFirstApplyDone && !m_currentItem && !m_items.empty();
    if (appliesFirst)
        setCurrentItem(*m_items.front());
    const auto shown = std::vector(m_items.begin(), m_items.begin() + std::min<int>(mostShown, int(m_items.size())));
    for (Item* item : shown)
        item->startThumbnail(appliesFirst && item == shown.front());
    if (shown.empty())
        advance();
}

KxApplyRunner::Task Controller::taskFor(const QJsonObject& design) const
{
    KxApplyRunner::Task task;
    task.userSlideObjectKey = m_slideKey;
    task.recognizeDataObjectKey = m_recognitionKey;
    task.templateInfo = design;
    task.thumbnailSize = m_thumbSize;
    task.denyCrop = m_runner ? m_runner->deniesCrop() // also what the slide's pictures forbid
                             : ZenPandoManager::instance()->getSmartBeautifyService()->denyCrop();
    if (m_runner)
        task.parameters = {{"imageInfoMap", m_runner->imageInfos()}};
    return task;
}

// --- pages of cards ---

void Controller::turnPage()
{
    const int count = std::min(int(m_items.size()), mostShown);
    if (m_pageStart >= count && (hasAllPages() || m_pageStart >= mostShown))
        m_pageStart = count <= m_pageSize ? 0 : m_pageStart - count;
    if (m_pageStart >= count)
        m_pageStart = hasAllPages() ? 0 : m_pageStart;
}

void Controller::advance()
{
    if (!m_call.receiver || m_mode == Mode::Choice)
        return;
    if (m_isStale) { // the designs that are on their way don't fit any more
        const bool isDone = m_mode == Mode::AppliesFirst && isOwnStepNewest();
        return isDone ? sendCards() : fail(Problem::NoAnswer);
    }
    turnPage();
    const int limit = std::min(int(m_items.size()), mostShown);
    if (limit == 0 && !hasAllPages()) // none yet doesn't mean that none fits
        return askForPage();
    int counted = 0;
    for (int i = m_pageStart; counted < m_pageSize && counted < limit; ++counted) {
        if (i >= limit) {
            if (!hasAllPages() && limit < mostShown)
                return askForPage();
            i = 0;
        }
        if (!m_items[size_t(i++)]->isThumbDone())
            return; // its notice goes on here
    }
    if (m_mode != Mode::AppliesFirst || m_isFirstApplyDone || limit == 0)
        return sendCards();
    if (m_currentItem)
        return;
    if (Item* item = firstOnPage())
        return applyItem(*item);
    m_isFirstApplyDone = true;
    sendCards();
}

// Not every design that suits a slide can be made for it.
Controller::Item* Controller::firstOnPage() const
{
    const int limit = std::min(int(m_items.size()), mostShown);
    for (int i = 0; i < std::min(m_pageSize, limit); ++i)
        if (Item* item = m_items[size_t((m_pageStart + i) % limit)]; !item->thumbUrl().isEmpty())
            return item;
    return nullptr;
}

void Controller::changeBatch(const ChatCall& call)
{
    cancelPendingApply();
    m_mode = Mode::NextCards;
    m_call = call;
    m_reportFlags |= copilot_info_collect::ChangedUse;
    if (m_isStale || !m_runner || !slideView(m_call)) { // the slide has changed: these are others
        request(call, false);
        return;
    }
    m_pageStart += m_pageSize;
    turnPage();
    QMetaObject::invokeMethod(this, &Controller::advance, Qt::QueuedConnection);
}

// --- the slide takes a design ---

void Controller::apply(const ChatCall& call)
{
    cancelPendingApply();
    m_call = call;
    m_mode = Mode::Choice;
    const int index = call.params.value("image_id").toInt();
    if (m_runner)
        m_runner->checkSlideSwitched();
    if (m_isStale || !slideView(m_call) || index < 0 ||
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
    const bool joins = isOwnStepNewest();
    m_runner->unadviseTransactionSink();
    const HRESULT code = replaceSlideFromFile(
        *slide, {path, "custom", true, ovrt::kCachedTr("KxAiSlideBeautifyApplyItem", "Smart beautify"), joins},
        *m_runner);
    if (succeeded(code)) {
        if (!joins)
            m_runner->countApplyStep();
        m_ownStep = slide->presentation().transactionTool().topStep();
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
    m_isStale |= reset;
}

// --- what the chat hears ---

// The chat may call again from inside.
void Controller::answer(const std::function<void(const ChatCall&)>& tell)
{
    const ChatCall call = std::exchange(m_call, {});
    if (call.receiver)
        tell(call);
}

void Controller::sendCards()
{
    QList<copilotprotocol::reply::GraphicImg> images;
    const int limit = std::min(int(m_items.size()), mostShown);
    for (int i = 0; i < std::min(m_pageSize, limit); ++i) {
        const int index = (m_pageStart + i) % limit;
        if (const QString picture = m_items[size_t(index)]->thumbUrl(); !picture.isEmpty())
            images.append({QString::number(index), picture, {}});
    }
    if (images.isEmpty())
        return fail(Problem::NothingFits);
    m_hasSentCards = true;
    const QString actionKey = m_call.params.value("action_key").toString();
    if (!actionKey.isEmpty())
        reportFunctionClick(actionKey, 1);
    const QVariantMap cards{{"images", QVariant::fromValue(images)},
                            {"defaultIdx", m_currentImage < 0 ? QString() : QString::number(m_currentImage)},
                            {"action_key", actionKey}};
    const CallState state = m_mode == Mode::NextCards ? CallState::ChangingImages : CallState::ResultsReady;
    answer([&](const ChatCall& call) { call.tell(state, cards); });
}

void Controller::sendApplyState(const QString& state, RunnerResult result)
{
    QVariantMap notice{{"state", state}};
    for (const char* key : {"image_id", "msg_seq", "bubble_id"})
        notice[key] = m_call.params.value(key);
    if (state == "start")
        return ChatCall(m_call).tell(CallState::Applying, notice);
    notice["result"] = state == "end" ? "1" : "0";
    notice["reply_status"] = "finished";
    if (result != RunnerResult::Success) {
        notice["error_reason"] = tr("Network Error");
        notice["enable_retry"] = true;
    }
    answer([&](const ChatCall& call) { call.tell(CallState::Applying, notice); });
}

void Controller::fail(Problem problem)
{
    QVariantMap notice{{"reply_status", "error"}};
    if (problem == Problem::NothingFits)
        notice["error_message"] = tr("Sorry, we havent found a suitable beautification plan yet.");
    reportFunctionClick(m_call.params.value("action_key").toString(), 2);
    reset();
    answer([&](const ChatCall& call) {
        QMetaObject::invokeMethod(call.receiver, call.method.toLatin1().constData(), Qt::DirectConnection,
                                  Q_ARG(QString, QString()), Q_ARG(QVariantMap, notice));
    });
}

void Controller::reset()
{
    for (Item* item : std::exchange(m_items, {})) { // one of them may be the one that calls
        item->disconnect(this);
        item->cancel();
        item->deleteLater();
    }
    m_currentItem = nullptr;
    if (KxRunnerController* runner = std::exchange(m_runner, nullptr)) {
        runner->disconnect(this);
        runner->unadviseTransactionSink();
        runner->cancelRecognition();
        runner->cancelMatch();
        runner->deleteLater();
    }
    m_slideKey.clear();
    m_recognitionKey.clear();
    m_currentImage = -1;
    m_pageStart = 0;
    m_nextPage = 1;
    m_totalPages = -1;
    m_isMatching = false;
    m_hasSentCards = false;
    m_isStale = false;
}

// --- reports ---

void Controller::reportResult(const QString& actionKey, int index, bool success)
{
    if (index < 0 || index >= int(m_items.size()))
        return;
    QVariantMap info = m_items[size_t(index)]->params();
    info["infocollect_result"] = success;
    info["infocollect_action_key"] = actionKey;
    info["infocollect_lastSuccessId"] = index;
    info["infocollect_curSource"] = m_items[size_t(index)]->design();
    m_infoCollect->reportResult(info, m_reportFlags);
}

void Controller::reportFunctionClick(const QString& actionKey, int kind)
{
    if (m_items.empty())
        return;
    QVariantMap info = m_call.params;
    info["infocollect_action_key"] = actionKey;
    info["infocollect_lastSuccessId"] = -1;
    m_infoCollect->reportFunctionClick(info, kind);
}

void Controller::reportCurrentResult(const QString& actionKey)
{
    reportResult(actionKey, m_currentImage, true);
    m_reportFlags = 0;
}
