#include "zenpando/assistant/slide/kxaislidebeautifycontroller.h"

#include "host/document/presentation.h"
#include "host/runtime/language.h"
#include "host/shell/ikview.h"
#include "host/shell/kxview.h"
#include "host/shell/widgets/skinned.h"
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

constexpr int usualPage = 14; // designs that the service tells of at a time
constexpr QSize thumbnail(187, 106);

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

// Not while another document is in front, or masters are edited.
KxView* Controller::view() const
{
    auto* view = qobject_cast<KxView*>(BEAUTIFYDOCUMENT::findMainWindowFrameWidget(IKView::SlideFrame));
    const bool isAskedFor = view && &view->presentation() == m_call.params.value("presentation").value<void*>();
    return isAskedFor && !BEAUTIFYDOCUMENT::isViewModeSixOrSeven() ? view : nullptr;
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
    if (m_runner && view()) {
        goToNextPage();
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
    KxView* view = this->view();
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
    // Its file comes with its picture, unless that was shown before: then the page decides.
    const bool appliesFirst = m_call.receiver && m_mode == Mode::AppliesFirst && !m_isFirstApplyDone &&
                              !m_currentItem && !m_items.empty() && !m_items.front()->isThumbDone();
    if (appliesFirst) {
        setCurrentItem(*m_items.front());
        m_items.front()->startThumbnail(true);
    }
    advance(); // the answer may have brought nothing new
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

// Not every design that suits a slide can be made for it: of many, the last may be the only one. They are tried in
// turn, a page at a time, also ahead of the next call.
void Controller::gatherCards()
{
    for (; m_triedCount < int(m_items.size()) && m_items[size_t(m_triedCount)]->isThumbDone(); ++m_triedCount) {
        const Item& item = *m_items[size_t(m_triedCount)];
        m_silentCount = item.isAnswered() ? 0 : m_silentCount + 1;
        if (!item.thumbUrl().isEmpty() && int(m_cards.size()) < mostShown)
            m_cards.push_back(m_triedCount);
    }
    const int end = hasAllCards() ? 0 : m_triedCount + m_pageSize;
    for (int i = m_triedCount; i < std::min(end, int(m_items.size())); ++i)
        m_items[size_t(i)]->startThumbnail(false);
}

bool Controller::hasAllCards() const
{
    const bool isServiceSilent = m_silentCount >= m_pageSize;
    return int(m_cards.size()) >= mostShown || isServiceSilent ||
           (hasAllPages() && m_triedCount == int(m_items.size()));
}

void Controller::goToNextPage()
{
    m_pageStart += m_pageSize;
    if (!hasAllCards()) // the page may have been a short one
        m_pageStart = std::min(m_pageStart, int(m_cards.size()));
}

// Behind the last card come the first ones again.
void Controller::turnPage()
{
    const int count = int(m_cards.size());
    if (m_pageStart < count || !hasAllCards())
        return;
    m_pageStart = count <= m_pageSize ? 0 : m_pageStart - count;
    if (m_pageStart >= count)
        m_pageStart = 0;
}

void Controller::advance()
{
    if (!m_isStale && !m_slideKey.isEmpty())
        gatherCards();
    if (!m_call.receiver || m_mode == Mode::Choice)
        return;
    if (m_isStale) { // the designs that are on their way don't fit any more
        const bool isDone = m_mode == Mode::AppliesFirst && isOwnStepNewest();
        return isDone ? sendCards() : fail(Problem::NoAnswer);
    }
    turnPage();
    const int count = int(m_cards.size());
    if (m_mode == Mode::AppliesFirst && !m_isFirstApplyDone) {
        if (m_currentItem)
            return; // its end goes on here
        if (m_pageStart < count)
            return applyItem(*m_items[size_t(m_cards[size_t(m_pageStart)])]);
    }
    const bool isAllTried = m_triedCount == int(m_items.size());
    if (count >= m_pageStart + m_pageSize || hasAllCards() || (isAllTried && m_pageStart < count))
        return sendCards();
    if (isAllTried)
        askForPage(); // none yet doesn't mean that none fits
}

void Controller::changeBatch(const ChatCall& call)
{
    cancelPendingApply();
    m_mode = Mode::NextCards;
    m_call = call;
    m_reportFlags |= copilot_info_collect::ChangedUse;
    if (m_isStale || !m_runner || !view()) { // the slide has changed: these are others
        const quint32 ownStep = m_ownStep;
        request(call, false);
        m_ownStep = ownStep; // they stand for the same message
        return;
    }
    goToNextPage();
    QMetaObject::invokeMethod(this, &Controller::advance, Qt::QueuedConnection);
}
