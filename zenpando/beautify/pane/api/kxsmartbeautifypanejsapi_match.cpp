// The page asks for matches and for what they rest on.
#include "zenpando/beautify/pane/api/kxsmartbeautifypanejsapi.h"

#include "host/document/presentation.h"
#include "host/runtime/kxloggerlite.h"
#include "zenpando/beautify/pane/controller/kxrunnercontroller.h"
#include "zenpando/beautify/pane/kxsmartbeautifypane.h"
#include "zenpando/beautify/pane/kxsmartbeautifyservice.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/designs/design_indexes.h"
#include "zenpando/document/slides/blank_templates.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Answers the page's questions about matching designs, the templates in use, the slide's type,
// logo colours and cropping. For matches, master info and slide type the callback name is stored
// in a member, the controller is asked, and a finish handler sends the answer. An empty member
// means that nobody is waiting, and the handler then returns at once. Master info stays with the
// controller and is rebuilt locally when it has been marked stale.
const QString LogTag = QStringLiteral("zenpando smart");

QString textOf(const QJsonDocument& document)
{
    return QString::fromUtf8(document.toJson(QJsonDocument::Compact));
}

QString errorText(RunnerResult result)
{
    static const QMap<RunnerResult, QString> reasons{{RunnerResult::Timeout, "timeout"},
                                                     {RunnerResult::NetworkError, "network error"},
                                                     {RunnerResult::InvalidAnswer, "invalid server result"},
                                                     {RunnerResult::NothingToSend, "last request"},
                                                     {RunnerResult::SlideChanged, "slide changed"}};
    // A result that has no entry in the table gives an empty "msg"; "result" says "error" in
    // either case.
    return QStringLiteral(R"({"msg": "%1", "result": "error"})").arg(reasons.value(result));
}

// Of the slide itself, else of the nearest one that has any but a blank one.
TemplateName nearestTemplate(const _Slide& slide)
{
    const Slides& slides = slide.presentation().slides();
    // Looks outwards from the slide, and at equal distance the lower number comes first: from 3 it
    // tries 3, 2, 4, 1, 5 and so on. Numbers beyond either end are tried too, which relies on
    // item() giving null for them. The first complete name that isn't blank wins.
    for (int distance = 0; distance < slides.count(); ++distance) {
        for (const int number : {slide.index() - distance, slide.index() + distance}) {
            const _Slide* other = slides.item(number);
            const TemplateName name = templateOf(other ? other->design() : nullptr);
            if (name.isComplete() && !isBlankTemplate(name.index))
                return name;
        }
    }
    return {};
}

} // namespace

void KxSmartBeautifyPaneJsApi::requestMatchResult(KxWebViewJSContext& context)
{
    const QString callback = context.getValue("callback").toString();
    const QString pageIndex = context.getValue("pageIndex").toString();
    const QString feature = context.getValue("feature").toString();
    if (callback.isEmpty())
        return;
    // Pages count from 0. An empty or negative index is answered with an empty text and starts
    // nothing, so a match already under way goes on.
    if (pageIndex.isEmpty() || pageIndex.toInt() < 0)
        return callbackToJS(callback, {});
    // Answered without asking the service: the request counts as successful, but there is no data.
    if (m_controller.deniesCrop() && feature == "creativecrop")
        return callbackToJS(callback, R"({"result": "ok", "data": null})");

    if (context.getValue("isRunRecRequest").toBool()) {
        m_controller.cancelRecognition();
        m_controller.beginOwnEdit();
    }
    m_controller.setExtParams(context.getValue("extParams").toMap());
    if (!m_matchCallback.isEmpty()) // what is under way may have had other parameters
        m_controller.cancelMatch();
    // Replaces the name of an earlier caller, who gets no answer of his own. It is set before the
    // requests start, so that a result that comes at once finds it.
    m_matchCallback = callback;
    m_controller.startRequests(pageIndex.toInt(), feature,
                               QJsonObject::fromVariantMap(context.getValue("recParams").toMap()));
}

void KxSmartBeautifyPaneJsApi::_onRequestMatchFinish(RunnerResult result, const QJsonDocument& reply)
{
    // Results that arrive after the answer was sent end here.
    if (m_matchCallback.isEmpty())
        return;
    m_controller.cancelMatch();
    const bool ok = result == RunnerResult::Success;
    const QString text = ok ? textOf(reply) : errorText(result);
    KxLoggerLite::write(ok ? KxLoggerLite::Info : KxLoggerLite::Error, LogTag,
                        "requestMatchResult:" + (ok ? "succee" : text));
    // The member is emptied before the page is called, so a new request that the page makes during
    // the call is not wiped afterwards.
    callbackToJS(std::exchange(m_matchCallback, {}), text);
}

void KxSmartBeautifyPaneJsApi::getMasterLayoutInfo(KxWebViewJSContext& context)
{
    if (context.arguments().isEmpty())
        return;
    // The order of the two conditions matters: the mark is cleared only when there is info to
    // rebuild. If it is set while the last request had failed, it survives until a later call
    // finds the state at Success.
    if (m_controller.masterInfoState() == RunnerResult::Success && std::exchange(m_isMasterInfoStale, false))
        rebuildMasterInfo();
    m_masterInfoCallback = context.getValue("callback").toString();
    m_controller.requestMasterInfo();
}

// The service isn't asked again: what it said of the templates still holds.
void KxSmartBeautifyPaneJsApi::rebuildMasterInfo()
{
    QMap<QString, int> masterTypes;
    // The style in use gets master type 1 unless the designs below name the same key. The keys are
    // category and index run together, so category "ab" with index 12 is "ab12", and
    // usedStyleCatTdx() must have that form as well.
    if (const QString used = m_controller.usedStyleCatTdx(); !used.isEmpty())
        masterTypes.insert(used, 1);
    // The types are read out of the old info here, before setReplaceInfo overwrites it at the end.
    for (const QJsonValue design : m_controller.replaceInfo().value("designs").toArray())
        if (const QString category = design["cat"].toString(); !category.isEmpty())
            masterTypes.insert(category + QString::number(design["tdx"].toInt()), design["masterType"].toInt());
    QVariantMap indexes;
    // The indexes are built anew from the presentation as it is now; the types from the earlier
    // answer are then joined to them.
    buildSlideDesignIndexes(currentPresentation(), currentSlide(), &indexes);
    m_controller.setReplaceInfo(
        KxSmartBeautifyService::buildDesignInfo(indexes, masterTypes, currentPresentation(), true));
}

void KxSmartBeautifyPaneJsApi::_onRequestMasterInfoFinished(RunnerResult result)
{
    if (m_masterInfoCallback.isEmpty())
        return;
    const bool ok = result == RunnerResult::Success;
    const QString text = ok ? textOf(QJsonDocument(m_controller.replaceInfo())) : QString(R"({"result":"error"})");
    KxLoggerLite::write(ok ? KxLoggerLite::Info : KxLoggerLite::Error, LogTag, "getMasterLayoutInfo:" + text);
    callbackToJS(std::exchange(m_masterInfoCallback, {}), text);
}

void KxSmartBeautifyPaneJsApi::getCurSlideMasterLayoutInfo(KxWebViewJSContext& context)
{
    if (context.arguments().isEmpty())
        return;
    const _Slide* slide = currentSlide();
    const TemplateName name = slide ? nearestTemplate(*slide) : TemplateName();
    // When no template is found the keys are still there, with empty texts, so the page has to
    // look at "is_ok".
    setResult(context, QVariantMap{{"is_ok", name.isComplete()},
                                   {"cat", name.isComplete() ? name.category : ""},
                                   {"tdx", name.isComplete() ? name.index : ""}});
}

void KxSmartBeautifyPaneJsApi::getCurrentSlideType(KxWebViewJSContext& context)
{
    const QString callback = context.getValue("callback").toString();
    if (callback.isEmpty())
        return;
    m_slideTypeCallback = callback;
    // A type that is already known goes through the same handler as a fresh one, so the page gets
    // the same form of answer either way.
    if (m_controller.slideType().isEmpty())
        m_controller.requestRecognition({});
    else
        _onRequestRecFinished(RunnerResult::Success);
}

void KxSmartBeautifyPaneJsApi::_onRequestRecFinished(RunnerResult result)
{
    if (m_slideTypeCallback.isEmpty())
        return;
    // The page gets a type even when recognition fails: "text" stands in, and "result" stays "ok".
    // The failure shows only in the level of the log entry.
    const QString type = m_controller.slideType().isEmpty() ? QStringLiteral("text") : m_controller.slideType();
    // Keeping the type, "text" included, spares the next call a recognition. After a change of
    // slide it would be kept for the wrong slide, so it is answered but not stored.
    if (result != RunnerResult::SlideChanged)
        m_controller.setSlideType(type);
    KxLoggerLite::write(result == RunnerResult::Success ? KxLoggerLite::Info : KxLoggerLite::Error, LogTag,
                        "getCurrentSlideType:" + type);
    callbackToJS(std::exchange(m_slideTypeCallback, {}), formatResult(QVariantMap{{"result", "ok"}, {"data", type}}));
}

void KxSmartBeautifyPaneJsApi::getLogoThemeColorList(KxWebViewJSContext& context)
{
    if (context.arguments().isEmpty() || !m_pane.isOpen())
        return;
    const QString callback = context.getValue("callback").toString();
    // If the logo result isn't there yet, the callback name is left with the controller.
    if (m_controller.isLogoDone())
        callbackToJS(callback, m_controller.pendingLogoResult());
    else
        m_controller.setLogoCallback(callback);
}

void KxSmartBeautifyPaneJsApi::getDenyCrop(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"denyCrop", m_controller.deniesCrop()}});
}

void KxSmartBeautifyPaneJsApi::setDenyCrop(KxWebViewJSContext& context)
{
    const bool denies = context.getValue("denyCrop").toBool();
    if (!denies)
        m_controller.allowCropOfPictures();
    ZenPandoManager::instance()->getSmartBeautifyService()->setDenyCrop(denies, true);
}
