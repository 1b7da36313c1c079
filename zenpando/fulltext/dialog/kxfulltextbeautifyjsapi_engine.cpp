// What pages ask of the engine that changes whole decks here.
#include "host/document/presentation.h"
#include "zenpando/fulltext/dialog/kxfulltextbeautifyjsapi.h"
#include "zenpando/fulltext/engine/fullbeautifyrequests.h"
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"
#include "zenpando/fulltext/engine/kxfulltextbeautifycommand.h"
#include "zenpando/fulltext/engine/tasks.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"

#include <QBuffer>

using BEAUTIFYDOCUMENT::RunnerResult;

namespace
{

// How the page wants its choice to go on.
enum Scene { WritePreview = 0, FetchPages = 1, WriteWithPages = 2 };

QVariantMap answer(HRESULT code)
{
    return {{"is_ok", succeeded(code)}};
}

QVariantMap refusal(const char* message)
{
    return {{"is_ok", false}, {"msg", message}};
}

QString textOf(RunnerResult result)
{
    switch (result) {
    case RunnerResult::Success:
        return QStringLiteral("succeed");
    case RunnerResult::Timeout:
        return QStringLiteral("timeout");
    case RunnerResult::NetworkError:
        return QStringLiteral("network error");
    case RunnerResult::InvalidAnswer:
        return QStringLiteral("invalid server result");
    case RunnerResult::NothingToSend:
        return QStringLiteral("last request");
    default:
        return {};
    }
}

// A slide's picture for the page, as it is or as it would be.
class ThumbnailTask : public KxTaskBase
{
public:
    ThumbnailTask(KxFullBeautifyController& engine, int slide, bool isWorkingCopy, const QString& callback)
        : m_engine(&engine)
        , m_slide(slide)
        , m_isWorkingCopy(isWorkingCopy)
        , m_callback(callback)
    {
    }

    int kind() const override { return SlideThumbnailTask; }
    void run() override
    {
        if (!m_engine || m_engine->isInterrupted() || !m_engine->presentation())
            return;
        const KxDirtyDocument* copies = m_isWorkingCopy ? m_engine->workingCopy() : nullptr;
        _Slide* slide = copies ? copies->existingDirtySlide(m_slide) : nullptr;
        if (!slide)
            slide = m_engine->presentation()->slides().item(m_slide + 1);
        QBuffer png;
        png.open(QIODevice::WriteOnly);
        if (succeeded(KxFullBeautifyController::exportSlideImage(slide, m_engine->pageSize(), png)))
            m_engine->pushPageMessage(
                {{"slideIndex", m_slide + 1}, {"status", 1}, {"img", QString::fromLatin1(png.data().toBase64())}},
                m_callback);
    }

private:
    QPointer<KxFullBeautifyController> m_engine;
    int m_slide;
    bool m_isWorkingCopy;
    QString m_callback;
};

} // namespace

KxFullTextBeautifyJsApi::~KxFullTextBeautifyJsApi()
{
    setEngineController(nullptr);
}

void KxFullTextBeautifyJsApi::setEngineController(KxFullBeautifyController* controller)
{
    if (m_engine && m_engine->jsApi() == this)
        m_engine->setJsApi(nullptr);
    m_engine = controller;
    if (m_engine)
        m_engine->setJsApi(this);
}

void KxFullTextBeautifyJsApi::apply(KxWebViewJSContext& context)
{
    if (!m_engine)
        return;
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return setResult(context, refusal("apply parameter error."));
    m_callback = arguments.value("callback").toString();
    m_engine->clearRunFlags();
    m_engine->setSlideIndexes(readSortedIntList(arguments, "beautifyDoneIndexs"),
                              readSortedIntList(arguments, "needBeautifyIndexs"));
    const int scene = arguments.value("scece").toInt(); // the page's own spelling
    m_engine->setApplyMode(scene != FetchPages);
    const HRESULT code = scene == WritePreview ? m_engine->startOnWorkingCopy()
                         : scene == FetchPages || scene == WriteWithPages
                             ? m_engine->downloadTemplates(arguments.value("instertSlideIds").toStringList(),
                                                           arguments.value("data").toMap())
                             : S_OK;
    if (failed(code))
        setResult(context, refusal("apply parameter error."));
}

void KxFullTextBeautifyJsApi::preview(KxWebViewJSContext& context)
{
    if (!m_engine)
        return;
    const QVariantMap arguments = parseContextArgs(context);
    m_callback = arguments.value("callback").toString();
    m_engine->clearRunFlags();
    m_engine->setApplyMode(false);
    if (failed(m_engine->apply(arguments)))
        setResult(context, refusal("preview style parameter error."));
}

void KxFullTextBeautifyJsApi::cancelApply(KxWebViewJSContext& context)
{
    if (m_engine)
        setResult(context, answer(m_engine->stopIfNotApplying()));
}

void KxFullTextBeautifyJsApi::stop(KxWebViewJSContext& context)
{
    if (m_engine)
        setResult(context, answer(m_engine->stop(parseContextArgs(context))));
}

void KxFullTextBeautifyJsApi::restoreSlide(KxWebViewJSContext& context)
{
    if (m_engine)
        setResult(context, answer(m_engine->restoreSlide(parseContextArgs(context))));
}

void KxFullTextBeautifyJsApi::restoreDownloadSlide(KxWebViewJSContext& context)
{
    if (m_engine)
        setResult(context, answer(m_engine->restoreDownloadSlide(parseContextArgs(context))));
}

void KxFullTextBeautifyJsApi::getMasterInfoFromSlide(KxWebViewJSContext& context)
{
    if (m_engine)
        setResult(context, answer(m_engine->requests().requestMasterInfo(parseContextArgs(context))));
}

void KxFullTextBeautifyJsApi::getBeautifyId(KxWebViewJSContext& context)
{
    setResult(context,
              QVariantMap{{"is_ok", bool(m_engine)}, {"beautify_id", m_engine ? m_engine->documentKey() : ""}});
}

// "range": the first and the last slide, from 1. They come in their order, before other work.
void KxFullTextBeautifyJsApi::getSlideThumbnail(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    const QVariantList range = arguments.value("range").toList();
    const int first = range.value(0).toInt(), last = range.value(1).toInt();
    if (!m_engine || !m_engine->presentation() || !m_engine->setPageSizeParams(arguments) || first < 1 ||
        first > last || last > m_engine->presentation()->slides().count())
        return setResult(context, answer(E_FAIL));
    const bool isWorkingCopy = arguments.value("type").toInt() == 1;
    for (int slide = last; slide >= first; --slide)
        m_engine->pushTask(std::make_unique<ThumbnailTask>(*m_engine, slide - 1, isWorkingCopy,
                                                           arguments.value("callback").toString()),
                           true);
}

void KxFullTextBeautifyJsApi::getSmartSlidesColors(KxWebViewJSContext& context)
{
    if (m_engine && failed(m_engine->requests().getColors(parseContextArgs(context))))
        setResult(context, refusal("preview style parameter error."));
}

void KxFullTextBeautifyJsApi::uploadFile(KxWebViewJSContext& context)
{
    if (m_engine && failed(m_engine->requests().uploadSlide(parseContextArgs(context))))
        setResult(context, refusal("upload file error."));
}

void KxFullTextBeautifyJsApi::downloadFile(KxWebViewJSContext& context)
{
    if (m_engine && failed(m_engine->requests().downloadFile(parseContextArgs(context))))
        setResult(context, refusal("download file error."));
}

void KxFullTextBeautifyJsApi::stopDownloadFile(KxWebViewJSContext& context)
{
    if (!m_engine)
        return;
    m_engine->requests().deleteFileDownload();
    setResult(context, answer(S_OK));
}

void KxFullTextBeautifyJsApi::notifyPreviewFinished(bool ok)
{
    sendEvent(QStringLiteral("smBeaPreviewFinished"), ok);
}

void KxFullTextBeautifyJsApi::getMultiSceneMatchRecognize(KxWebViewJSContext& context)
{
    if (const QVariantMap arguments = parseContextArgs(context); !arguments.isEmpty())
        m_sceneMatchCallback = arguments.value("callback").toString();
    handOverSceneMatch();
}

void KxFullTextBeautifyJsApi::onMultiSceneMatchResult(RunnerResult result, const QJsonDocument& document)
{
    const QJsonObject reply = document.object();
    const bool isOk = reply["result"] == QLatin1String("ok") && reply["msg"] == QLatin1String("success");
    const QJsonObject data = isOk ? reply["data"].toObject() : QJsonObject();
    m_sceneMatch = {{"callstatus", data.isEmpty() ? "error" : "ok"}, {"errormsg", textOf(result)}};
    if (!data.isEmpty())
        m_sceneMatch.insert("result", QJsonObject{{"is_ok", true}, {"data", data}});
    handOverSceneMatch();
}

// It stays for later questions.
void KxFullTextBeautifyJsApi::handOverSceneMatch()
{
    if (m_sceneMatch.isEmpty() || m_sceneMatchCallback.isEmpty())
        return;
    callbackToJS(std::exchange(m_sceneMatchCallback, {}),
                 QString::fromUtf8(QJsonDocument(m_sceneMatch).toJson(QJsonDocument::Compact)));
}
