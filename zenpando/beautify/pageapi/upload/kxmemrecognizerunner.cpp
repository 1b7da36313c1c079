/*
 * Posts the recognition data of the adapter's current slide as a signed JSON request and takes a
 * cache key from the answer. The slide's key is noted at the start, so the result is filed under
 * that slide even if another one is current when the answer comes. A key that is known already can
 * be set without a request.
 */
#include "zenpando/beautify/pageapi/upload/kxmemrecognizerunner.h"

#include "host/document/slide.h"
#include "zenpando/beautify/pageapi/upload/kxsmartbeautifyadapter.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/signing.h"

#include <QJsonObject>

using BEAUTIFYDOCUMENT::RunnerResult;

namespace
{

constexpr int TimeoutMs = 10000;

} // namespace

KxMemRecognizeRunner::KxMemRecognizeRunner(KxSmartBeautifyAdapter& owner)
    : m_owner(owner)
{
    connect(this, &KxRunnerBase::done, this, &KxMemRecognizeRunner::_onDone);
}

void KxMemRecognizeRunner::start(const QSharedPointer<QNetworkAccessManager>& network, const QString& requestId)
{
    const _Slide* slide = m_owner.currentSlide();
    if (!slide)
        return refuse();
    m_slideKey = m_owner.currentSlideKey();
    // Held here because init() is given only the bare pointer.
    m_network = network;
    QVariantMap body{
        {"task", "setcache"}, {"app_id", "mb_quarx_client"}, {"data", m_owner.buildReplaceInfo(slide->id())}};
    // The signature is computed over the body as it stands, before "sig" itself is added; fields
    // inserted after this line wouldn't be covered.
    body.insert("sig", makeRequestSig(body, signingConstant(SigningConstant::Template)));
    init(m_owner.runnerName(), network.data(),
         getDomainUrlWithPath("pomraapiquarx", "/proxy/orvik/api/service/task/setcache"), TimeoutMs,
         QJsonObject::fromVariantMap(body), requestId);
}

void KxMemRecognizeRunner::finishWith(const QString& structureKey)
{
    m_structureKey = structureKey;
    m_isFinished = true;
}

void KxMemRecognizeRunner::_onDone(RunnerResult result, const QJsonDocument& answer)
{
    const bool isGood = result == RunnerResult::Success && answer["result"] == "ok";
    const QString key = isGood ? answer["data"]["cacheKey"].toString() : QString();
    // An answer without "ok" or without a cache key becomes InvalidAnswer, so the owner isn't told
    // of a success with an empty key.
    if (result == RunnerResult::Success && key.isEmpty())
        result = RunnerResult::InvalidAnswer;
    // Must precede the call to the owner, which asks isFinished() there and would otherwise go on
    // waiting.
    finishWith(key);
    m_owner.onRecCacheFinished(m_slideKey, int(result), key);
}
