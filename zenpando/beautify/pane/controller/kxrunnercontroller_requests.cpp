// Recognition, masters, topic and the match that waits for them.
#include "zenpando/beautify/pane/controller/kxrunnercontroller.h"

#include "host/runtime/kxloggerlite.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/beautify/pane/controller/kxrunnercontrolleradapter.h"
#include "zenpando/beautify/pane/kxsmartbeautifyservice.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/online/matching/kxmasterinforunner.h"
#include "zenpando/online/matching/kxmatchrunner.h"
#include "zenpando/online/matching/kxrecognizerunner.h"
#include "zenpando/online/matching/kxtopicvectorrecognizerunner.h"
#include "zenpando/online/pictures/kximagerecognizerunner.h"

#include "host/document/slide.h"

using namespace BEAUTIFYDOCUMENT;

// Starts the requests a match depends on and sends the match once they have ended. Each handler
// notes its result and, where the work can go on, calls requestMatch, which returns without effect
// until the last piece is there; so the replies may come in any order. The recognition must
// succeed, while the others need only end. A new page or feature drops the former match, whereas
// the same question again is answered from the kept reply. The controller holds its slide's
// recognition in m_known.store, apart from the shared one.
void KxRunnerController::startRequests(int pageIndex, const QString& feature, const QJsonObject& recParams)
{
    if (!slideToAskFor()) {
        emit matchResult(RunnerResult::SlideChanged, {});
        return;
    }
    if (!m_recognition.hasSucceeded()) {
        // Ends failed requests without a result, so that the calls below can make them again. Once
        // the recognition has succeeded, failures are left as they are.
        const auto tryAgain = [](auto&... requests) { (void(requests.hasFailed() && requests.end({})), ...); };
        tryAgain(m_masterInfo, m_topic, m_cutout);
    }
    // An unwanted cutout counts as done, because requestMatch waits for its state. For a wanted
    // one, page 1 clears the state, while later pages keep what they have.
    if (!wantsCutout())
        m_cutout.end(RunnerResult::Success);
    else if (pageIndex == 1)
        m_cutout.state.reset();
    // cancelMatch also resets page and feature, so the new values must be set after it.
    if (pageIndex != m_pageIndex || feature != m_feature) {
        cancelMatch();
        m_pageIndex = pageIndex;
        m_feature = feature;
    }
    requestMatch();
    // Before the cutout, which sends the pictures collected here.
    requestImageRecognition();
    requestCreativeCutout();
    requestRecognition(recParams);
    requestTopicVector();
    requestMasterInfo();
}

void KxRunnerController::requestRecognition(const QJsonObject& recParams)
{
    // The running request will answer through its own signal, so nothing is emitted here.
    if (m_recognition.runner)
        return;
    // Only a success is answered again; after a failure the recognition is simply asked for once
    // more.
    if (m_recognition.hasSucceeded()) {
        emit requestRecFinished(RunnerResult::Success);
        return;
    }
    _Slide* slide = slideToAskFor();
    if (!slide) {
        emit requestRecFinished(RunnerResult::SlideChanged);
        return;
    }
    stampTime("biz_recreq_start");
    auto* runner = new KxRecognizeRunner(this);
    m_recognition = {runner, {}};
    connect(runner, &KxRunnerBase::done, this, &KxRunnerController::_onRecRequestDone);
    runner->request(m_owner.entrance(), m_network, &m_presentation, slide, pathId(), recParams);
    QString start;
    QString end;
    runner->buildTimes(&start, &end);
    setTimeStamp("biz_recdata_start", start);
    setTimeStamp("biz_recdata_end", end);
}

void KxRunnerController::cancelRecognition()
{
    m_recognition.end({});
    // The key names the recognition being dropped, so it must not outlast it.
    forgetStructureKey();
}

void KxRunnerController::_onRecRequestDone(RunnerResult result, const QJsonDocument& reply)
{
    KxLoggerLite::writeInfo("zenpando runner", "recRequest:" + reply.toJson(QJsonDocument::Compact));
    stampTime("biz_recreq_end");
    _Slide* slide = slideToAskFor();
    if (!slide)
        return;
    // A reply can arrive well and still be unusable, which counts as a failure from here on.
    if (result == RunnerResult::Success && !takeRecognition(*slide, reply))
        result = RunnerResult::InvalidAnswer;
    // Must come before _catchMatchExtraParam and requestMatch, since both ask whether the
    // recognition has succeeded.
    m_recognition.end(result);
    emit requestRecFinished(result);
    if (result != RunnerResult::Success) {
        endOwnEdit();
        reportFailure("sm_bizrec_fail", result);
        isUploadReady(true);
        // No match can follow without a recognition, so whoever waits for one is told here.
        emit matchResult(result, {});
        return;
    }
    _catchMatchExtraParam();
    endOwnEdit();
    onRecCacheFinished(currentSlideKey(), 0, structureKey());
    requestMatch();
}

// Without its key a recognition is of no use: the match and the apply tasks name it by that.
bool KxRunnerController::takeRecognition(_Slide& slide, const QJsonDocument& reply)
{
    const QString key = reply["cache_key"].toString();
    // Tested before anything is changed, so a refused reply leaves no trace. The code must be the
    // string "2000"; toString makes an empty string of a JSON number.
    if (reply["code"].toString() != "2000" || reply["data"].isUndefined() || key.isEmpty())
        return false;
    if (reply["ai_result_info"].isObject()) {
        const QJsonObject info = reply["ai_result_info"].toObject();
        if (!m_imageRecognition.state && info["ai_recognize_picture_type"].toInt() == 1) { // the reading tells them
            endImageRecognition();
            deliverLogoColors({});
        }
        m_owner.recognitionInfo(&info);
    }

    KBeautifyOperations& operations = KBeautifyOperations::instance();
    // The shared recognition is lent to this slide until the end of the block and then put back.
    // Leaving early in between would leave this slide's data there for others.
    const QJsonDocument formerReply = operations.recognitionJson();
    operations.setRecognitionJson(reply);
    const RecognitionStore former = loadSlideRecData(&slide, reply["data"].toArray());
    // Read while the new recognition is loaded, and before _collectRecParams, which sends it as
    // preSlideType.
    m_known.slideType = KBeautifySlide(&slide).recognizedSlideType();
    if (m_known.slideType.isEmpty())
        m_known.slideType = KBeautifySlide(&slide).slideType();
    _collectRecParams(slide);
    // Puts the former store back and takes the freshly loaded one into this controller.
    m_known.store = swapRecognitionStore(former);
    operations.setRecognitionJson(formerReply);

    setStructureKey(key);
    m_known.matchParams.insert("structObjKey", key);
    return true;
}

void KxRunnerController::requestMasterInfo()
{
    if (m_masterInfo.runner)
        return;
    // Unlike the recognition, a failure is answered from the kept state too, until startRequests
    // clears it.
    if (m_masterInfo.state) {
        emit requestMasterInfoFinished(RunnerResult(*m_masterInfo.state));
        return;
    }
    _Slide* slide = slideToAskFor();
    if (!slide) {
        emit requestMasterInfoFinished(RunnerResult::SlideChanged);
        return;
    }
    m_masterInfo.runner = new KxMasterInfoRunner(this);
    connect(m_masterInfo.runner, &KxRunnerBase::done, this, &KxRunnerController::_onMasterInfoRequestDone);
    m_masterInfo.runner->request(m_owner.entrance(), &m_presentation, slide, m_network,
                                 KxMasterInfoRunner::Scope::WholeDocument);
}

void KxRunnerController::_onMasterInfoRequestDone(RunnerResult result, const QJsonDocument& reply)
{
    // The indexes are a reference into the runner, so they are used up before m_masterInfo.end
    // below.
    if (const QVariantMap& indexes = m_masterInfo.runner->designIndexes(); !indexes.isEmpty()) {
        QMap<QString, int> masterTypes;
        // A failed reply gives an empty list, and the design info is then built without master
        // types. Category "a" with index 12 is filed under "a12".
        for (const QJsonValue known : reply["result"] == "ok" ? reply["data"].toArray() : QJsonArray())
            if (const QString category = known["cat"].toString(); !category.isEmpty())
                masterTypes.insert(category + QString::number(known["tdx"].toInt()), known["masterType"].toInt());
        m_known.replaceInfo =
            KxSmartBeautifyService::buildDesignInfo(indexes, masterTypes, currentPresentation(), true);
        _completeExtParams(m_known.replaceInfo);
    }
    m_masterInfo.end(result);
    emit requestMasterInfoFinished(result);
    requestMatch();
}

// The service keeps the topic for the match; its answer says nothing more.
void KxRunnerController::requestTopicVector()
{
    _Slide* slide = m_topic.isDue() ? slideToAskFor() : nullptr;
    if (!slide)
        return;
    stampTime("topic_recreq_start");
    m_topic.runner = new KxTopicVectorRecognizeRunner(this);
    connect(m_topic.runner, &KxRunnerBase::done, this, [this](RunnerResult result) {
        stampTime("topic_recreq_end");
        if (result != RunnerResult::Success)
            reportFailure("sm_topic_fail", result);
        // A failed topic is reported but still ends the request, so the match goes on without it.
        m_topic.end(result);
        requestMatch();
    });
    m_topic.runner->request(m_network, *slide, pathId());
}

void KxRunnerController::requestMatch()
{
    // Besides these, a page must be set and no match be running; cancelMatch sets the page to -1,
    // which stops the match here.
    const bool isPrepared = m_recognition.hasSucceeded() && m_topic.state && m_imageRecognition.state &&
                            m_cutout.state && m_masterInfo.state;
    _Slide* slide = isPrepared && m_pageIndex >= 0 && !m_match.runner ? slideToAskFor() : nullptr;
    if (!slide)
        return;
    // The same page and feature were already asked for, so the kept result is told again, be it a
    // success or a failure.
    if (m_match.state) {
        const RunnerResult result = *m_match.state;
        uploadForRecCache();
        emit matchResult(result, QJsonDocument(m_known.matchReply));
        return;
    }

    stampTime("matchreq_start");
    MatchQuestion question{m_feature, m_known.matchParams, m_extParams, m_owner.entrance(), pathId()};
    // Replaces the sizes by those of the cutout. If the cutout failed, the list sent is empty.
    if (wantsCutout())
        question.parameters.insert("slideInfos", _rewriteCutoutSlideInfos());
    m_match.runner = new KxMatchRunner(this);
    connect(m_match.runner, &KxRunnerBase::done, this, &KxRunnerController::_onMatchRequestDone);
    const KRecognitionStoreScope recognition(m_known.store);
    m_match.runner->request(m_network, question, *slide, m_pageIndex,
                            ZenPandoManager::instance()->getSmartBeautifyService()->documentId(&m_presentation));
}

void KxRunnerController::_onMatchRequestDone(RunnerResult result, const QJsonDocument& reply)
{
    stampTime("matchreq_end");
    // Taken first, because m_pageIndex may change in the check below or while matchResult is being
    // handled, and the owner must hear the page this reply belongs to.
    const int pageIndex = m_pageIndex;
    // The reply is for a slide no longer shown: it is neither kept nor emitted, but the owner
    // still learns that the match is over.
    if (checkSlideSwitched())
        return m_owner.matchFinished(pageIndex, reply);

    if (result == RunnerResult::Success && reply["result"] != "ok")
        result = RunnerResult::InvalidAnswer;
    m_match.end(result);
    m_known.matchReply = reply;
    if (result == RunnerResult::Success) {
        // A reply without a result type leaves the former one in force.
        m_matchResultType = reply["data"]["resultType"].toInt(m_matchResultType);
        uploadForRecCache();
    } else {
        reportFailure("sm_match_fail", result);
    }
    emit matchResult(result, reply);
    m_owner.matchFinished(pageIndex, reply);
}

void KxRunnerController::cancelMatch()
{
    m_match.end({});
    m_known.matchReply = {};
    m_pageIndex = -1;
    m_feature.clear();
}

void KxRunnerController::_onDenyCropChanged()
{
    _Slide* slide = currentSlide();
    if (!slide)
        return;
    // The last match was made under the old setting, so its reply must not be given out again.
    cancelMatch();
    // Without a recognition there is nothing to renew; _catchMatchExtraParam will read the new
    // setting when it fills the parameters.
    if (m_recognition.hasSucceeded()) {
        const KRecognitionStoreScope recognition(m_known.store);
        m_known.matchParams.insert("features", _collectFeatures(*slide));
        tellDenyCrop();
    }
    m_owner.rematch();
}
