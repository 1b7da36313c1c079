/*
 * Finds looks for the whole deck and gives the deck one of them, in two requests.
 * requestPostBody() turns the chat's words into a search, and parse() keeps the found looks in
 * m_results and either shows them as cards or applies the first. apply() then fetches the pages of
 * that look, and applySkin() hands them to a controller, whose signals bring progress and the end.
 * m_results must stay as it is between the two, since the look is read from it again by m_imageId.
 * terminate() can stop an apply in either stage, the fetch or the controller's work.
 */
#include "zenpando/assistant/deck/changeskinfunc.h"

#include "host/document/presentation.h"
#include "host/net/kcommonhttpaccess.h"
#include "host/runtime/kdcinfoc.h"
#include "host/runtime/kxloggerlite.h"
#include "zenpando/copilot/channel/copilotinfocollect.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/fulltext/engine/kxfullbeautifycontrollertp.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/utils/kxnetworkmanager.h"
#include "zenpando/web/utils/request_headers.h"
#include "zenpando/web/utils/service_urls.h"

#include <QJsonDocument>
#include <QNetworkRequest>

#include <utility>

namespace
{

// For the pages of a look only; the search for looks goes through KPomraService with a limit of
// its own.
constexpr int fetchPatience = 3000; // ms

// Which of the names the chat's words contain.
QJsonArray namesIn(const QVariantList& words, const QStringList& names, const char* kind)
{
    // A name counts when it is part of a word, with case regarded: "dark blue" gives "blue", but
    // "Blue" doesn't. Names are tried in their own order, so a word with two of them gives both in
    // that order, and a name found in two words is listed twice.
    QStringList said;
    QJsonArray found;
    for (const QVariant& word : words) {
        said.append(word.toString());
        for (const QString& name : names)
            if (said.last().contains(name))
                found.append(name);
    }
    if (!said.isEmpty())
        KxLoggerLite::writeInfo(QStringLiteral("zenpando"),
                                QStringLiteral("change skin %1 filter: %2").arg(QLatin1String(kind), said.join(',')));
    return found;
}

} // namespace

ChangeSkinFunc::~ChangeSkinFunc() = default;

QString ChangeSkinFunc::requestUrl() const
{
    return KPomraUtils::getDomainUrl("pomraapiquarx") + "/proxy/orvik/api/easy/v3/stylembs/aiExpSource";
}

QJsonArray ChangeSkinFunc::colorFilter() const
{
    return namesIn(param("color").toList(),
                   localWords({"red", "orange", "yellow", "green", "blue", "purple", "white", "black"}), "color");
}

QJsonArray ChangeSkinFunc::styleFilter() const
{
    // Without style words the action key is searched for a style name instead.
    QVariantList words = param("style").toList();
    if (words.isEmpty() && params().contains("action_key"))
        words.append(param("action_key"));
    return namesIn(words,
                   localWords({"simple", "business", "chinese style", "gradient style", "tech style",
                               "literary and artistic freshness", "cartoon"}),
                   "style");
}

void ChangeSkinFunc::requestPostBody()
{
    // An empty list leaves its key out, so the filter can be sent as an empty object. Colours are
    // left out for a batch change as well.
    QJsonObject filter;
    if (const QJsonArray styles = styleFilter(); !styles.isEmpty())
        filter["styleTags"] = styles;
    if (const QJsonArray colors = colorFilter(); !colors.isEmpty() && !isTriggerBeautifyChangeBatch())
        filter["colorTags"] = colors;
    const QString screen = BEAUTIFYDOCUMENT::aspectRatioText(presentation());
    // The body has to be complete before request() is emitted, since that signal makes the service
    // fetch and post it. The service adds its "limit" afterwards.
    m_requestBody = {{"protocolVersion", "2.2"},
                     {"appId", "quarx_pc"},
                     {"withAnim", true},
                     {"clientVersion", getClientVersion()},
                     {"hdid", KDcInfoCDetail::getHdid()},
                     {"filter", filter},
                     {"zq_client_type", "personal"},
                     {"zq_client_entrance", "smartdiagram"},
                     {"aspectRatio", screen},
                     {"aspectRatioAdapt", screen},
                     {"withMasterThumb", true},
                     {"withColorSchemes", true},
                     {"withSupporting", true},
                     {"withTags", true},
                     {"withCollect", true},
                     {"fetchSlideType", "title"},
                     {"page", 1},
                     {"pageNum", 24},
                     {"sort", "shuffle_toprecs"},
                     {"top_mbids", QJsonArray{param("tid").toInt()}}};
    emit request();
}

QString ChangeSkinFunc::parse(const QJsonObject& reply)
{
    // A returned text is the failure that the service reports, an empty one means that all is well
    // so far. For example, {"data": {"slides": []}} passes the first two checks and ends with
    // "slides is empty".
    if (!reply["data"].isObject())
        return QStringLiteral("data is null");
    if (!reply["data"]["slides"].isArray())
        return QStringLiteral("slides is null");
    m_results = reply["data"]["slides"].toArray();
    if (m_results.isEmpty())
        return QStringLiteral("slides is empty");
    setResultCount(m_results.size());
    infoCollect().items = m_results.toVariantList();
    // Here the looks are only offered, and the deck isn't touched until a card is chosen.
    if (param("onlyThemeTemplates").toBool()) {
        setState(CallState::ResultsReady);
        showResults();
        return {};
    }
    // Success means only that the fetch has begun. What goes wrong later is reported by
    // callbackUiRequestFailed() from the handlers below.
    return apply(m_resultIds.first()) ? QString() : QStringLiteral("apply failed");
}

// --- the pages of the chosen look ---

bool ChangeSkinFunc::apply(int index)
{
    KxNetworkManager* network = KxNetworkManager::instance();
    // The network is checked first, so beginApply() isn't entered when nothing could be fetched.
    if (!network || !beginApply(index))
        return false;

    const QJsonValue look = m_results.at(index);
    const QString screen = BEAUTIFYDOCUMENT::aspectRatioText(presentation());
    const QJsonObject body{{"appId", "quarx_pc"},
                           {"aspectRatio", screen},
                           {"aspectRatioAdapt", screen},
                           {"catTdxs", QJsonArray{QJsonObject{{"cat", look["cat"]}, {"tdx", look["tdx"]}}}},
                           {"clientVersion", getClientVersion()},
                           {"page", 0},
                           {"protocolVersion", "1.0"},
                           {"stps", QJsonArray{"title", "contents", "sectionTitle", "endPage"}}};
    QNetworkRequest request(getDomainUrlWithPath("pomraapiquarx", "/proxy/orvik/api/easy/pandov3/sm/fetch/supporting"));
    request.setRawHeader("X-Requested-With", "XMLHttpRequest");
    request.setRawHeader("Content-Type", "application/json; charset=utf8");
    setZqClientHeaders(request, "aigc_theme");
    applyPomraLoginCookies(request, network->networkAccessManager());
    m_fetch = new KCommonHttpAccess(network->post(request, QJsonDocument(body).toJson()),
                                    QStringLiteral("callbackName"), fetchPatience);
    // As a child the fetch can't outlive this function, even if it never ends.
    m_fetch->setParent(this);
    connect(m_fetch, &KCommonHttpAccess::done, this, [this](KCommonHttpAccess* access) {
        // deleteLater() only takes effect back in the event loop, so the access can still be read
        // below. m_fetch is cleared before that, because what follows may lead to terminate(),
        // which would otherwise delete the access in the middle of its own signal.
        access->deleteLater();
        m_fetch.clear();
        onFetchSupportingFinished(*access);
    });
    m_fetch->go();
    return true;
}

void ChangeSkinFunc::onFetchSupportingFinished(const KCommonHttpAccess& access)
{
    QJsonArray pages;
    for (const QJsonValue page : QJsonDocument::fromJson(access.rawResult())["data"]["slides"].toArray())
        pages.append(QJsonObject{{"cat", page["cat"]},
                                 {"id", page["id"]},
                                 {"itemCnt", page["itemCnt"]},
                                 {"stp", page["stp"]},
                                 {"tdx", page["tdx"]}});
    // An error ends the call even if pages could be read. The text depends on the pages alone: a
    // timeout without any gives "slides is empty", one with some gives an empty text.
    if (access.isTimeout() || access.isNetworkError() || pages.isEmpty())
        return callbackUiRequestFailed(pages.isEmpty() ? QStringLiteral("slides is empty") : QString());
    applySkin(pages);
}

// --- the deck ---

// The former result goes first: each look is given to the deck as it was before this call.
void ChangeSkinFunc::applySkin(const QJsonArray& pages)
{
    // The callback runs code of the chat, which may delete this function; after that no member may
    // be touched.
    const QPointer<ChangeSkinFunc> self(this);
    invokeCallback(CallState::Abandoned, params());
    if (!self)
        return;
    // Asked only now, since the document may have been closed during the fetch or the callback.
    if (!presentation())
        return callbackUiRequestFailed(QStringLiteral("the document is closed"));
    using Controller = KxFullBeautifyControllerTp;
    m_controller = new Controller(this);
    // Connected before apply() is called, so a signal that comes from within that call isn't
    // missed.
    connect(m_controller, &KxFullBeautifyController::interrupted, this, &ChangeSkinFunc::onBeautifyInterrupted);
    connect(m_controller, &Controller::sigSlideFinished, this, &ChangeSkinFunc::onSlideFinished);
    connect(m_controller, &Controller::sigFullTextBeautifyApplyFinished, this, &ChangeSkinFunc::onChangeSkinFinished);
    m_controller->attachPresentation(presentation());

    // The whole deck, counted from 0: three slides give 0, 1, 2.
    QVariantList slides;
    for (int index = 0; index < presentation()->slides().count(); ++index)
        slides.append(index);
    // Colours and template come from the search result, the pages from the second request; both
    // must belong to the same look.
    const QJsonValue look = m_results.at(m_imageId);
    const QVariantMap parameters{{"method", "ChangeSkin"},
                                 {"slides", pages.toVariantList()},
                                 {"color", look["colorSchemes"].toVariant()},
                                 {"templateId", look["tid"].toVariant()},
                                 {"colorIndex", 0},
                                 {"width", 154},
                                 {"height", 87},
                                 {"slideIndexs", slides},
                                 {"userTarget", false}};
    // A refusal at once takes the same way as a failure that the controller signals later.
    if (failed(m_controller->apply(parameters)))
        onChangeSkinFinished(false);
}

void ChangeSkinFunc::onSlideFinished(int done, int total)
{
    // Progress is told only while no result has been applied yet; a silent call tells none.
    if (m_isSilent || m_isApplied)
        return;
    // A copy, so the counts don't stay in the parameters of later callbacks.
    QVariantMap data = params();
    data["index"] = done;
    data["total"] = total;
    setState(CallState::Executing);
    invokeCallback(data);
}

void ChangeSkinFunc::onChangeSkinFinished(bool ok)
{
    // A failure leaves before m_lastSuccessId is set, which thus still names the last look that
    // succeeded.
    if (!ok)
        return callbackUiRequestFailed(QStringLiteral("apply failed"));
    m_lastSuccessId = m_imageId;
    // The flag is read and cleared in one go, so only the first success sees it set. That one
    // shows the cards; a later one, with a result already applied and no batch, just ends the card
    // that was chosen. A silent call gets its parameters back and no cards.
    const bool isFirst = std::exchange(m_isFirstRequest, false);
    if (m_isSilent) {
        invokeCallback(params());
    } else if (m_isApplied && !isTriggerBeautifyChangeBatch() && !isFirst) {
        setState(CallState::Applying);
        callbackTriggerGraphicImg(m_imageId, CardState::End);
    } else {
        setState(CallState::ResultsReady);
        showResults();
    }
    if (!param("action_key").toString().isEmpty())
        reportFunctionClick(m_lastSuccessId, 1);
}

void ChangeSkinFunc::showResults(int defaultId)
{
    // Cleared here too, because cards can be shown without any apply; a choice among them is then
    // no longer the first.
    m_isFirstRequest = false;
    // The card ids serve as indexes into m_results. The words offered are all names that
    // styleFilter() knows, so a message with one of them narrows the next search.
    sendCards(
        nextCards([this](int id) { return std::as_const(m_results)[id]["thumbUrl"].toString(); }),
        localWords({"simple", "business", "chinese style", "tech style", "literary and artistic freshness", "cartoon"}),
        defaultId);
}

void ChangeSkinFunc::terminate()
{
    // Deleted at once, which is possible because the handler of done clears m_fetch before it goes
    // on.
    delete m_fetch;
    // The member is emptied first, so a second terminate() from within these calls finds nothing
    // to do. Disconnecting comes before the step is ended, or the controller's last signals could
    // still reach onChangeSkinFinished().
    if (KxFullBeautifyControllerTp* controller = std::exchange(m_controller, nullptr)) {
        controller->disconnect(this);
        controller->endPendingStep();
        controller->resetState();
        controller->deleteLater(); // it may be the one that calls
    }
}
