/*
 * Reads one slide of the user's and later puts a finished slide behind it. takeSelection() fixes
 * the slide and shape, recognize() works on a reduced copy of that slide, and whenRecognized()
 * hands out the resulting tree. requestBeautify() sends a tree to the service, and the reply leads
 * through a download to apply(), which inserts the file. The conversion object links both halves:
 * it yields the tree and also holds the decompressor that apply() needs, so it has to outlive
 * recognition. Callbacks are taken out of their members before they are called, which keeps each
 * to one call and lets cancel() silence them.
 */
#include "zenpando/copilot/summarize/kxpandoslidebeautifier.h"

#include "host/document/application.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/net/kpomranetwork.h"
#include "zenpando/beautify/apply/slide_insertion.h"
#include "zenpando/convert/slide/sequentialconvertctrl.h"
#include "zenpando/copilot/channel/copilot_log.h"
#include "zenpando/copilot/channel/summarize_reports.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/online/downloads/templatedownloadrunners.h"
#include "zenpando/online/requests/ai_payload.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/utils/module_version.h"
#include "zenpando/web/utils/request_headers.h"
#include "zenpando/web/utils/service_urls.h"

#include <QFile>
#include <QJsonDocument>
#include <QTimer>

#include <utility>

using Beautifier = KxPandoSlideBeautifier;
using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int requestTimeoutMs = 60000; // the service makes a slide, and looks at it

// Words that may be a title. Whatever else the slide shows stays there.
bool isWords(const Shape& shape)
{
    // A placeholder can hold a table or a chart, so the type alone doesn't settle it.
    const ShapeType type = shape.type();
    return (type == ShapeType::AutoShape || type == ShapeType::Placeholder || type == ShapeType::TextBox) &&
           !shape.hasTable() && !shape.hasChart();
}

HRESULT insertBehind(_Slide& slide, const QString& path, slide_convert::IDecompress& originals)
{
    // The helper has to stay in scope until the copy is done, since made points into the
    // presentation that it opened.
    const OpenFreePresentationFileHelper file(path);
    _Slide* made = file.GetPresentation() ? file.GetPresentation()->slides().item(1) : nullptr;
    // Before the copy: only with its own pictures is the file's design known as the user's.
    if (!made || !originals.decompress(*made))
        return E_FAIL;
    NewSlidesChoice choice;
    choice.category = "custom";
    choice.rebuilds = true; // its own tags stay
    choice.matchesDestination = true;
    SlideRange inserted;
    // The user's slide gives its own index as the place, so the new slide comes right after it.
    // The selection matters later: KxPandoSmartSummarizeReporter::newSlideId() takes whichever
    // slide is current.
    const HRESULT code = copySlidesIn(slide.presentation(), slide.index(), *file.GetPresentation(), choice, inserted);
    return failed(code) ? code : inserted.select();
}

} // namespace

Beautifier::KxPandoSlideBeautifier(QObject* parent)
    : QObject(parent)
{
}

Beautifier::~KxPandoSlideBeautifier()
{
    cancel();
}

void Beautifier::cancel()
{
    // Both callbacks go first, so whatever still arrives, such as a running download, finds nobody
    // to tell. A finished recognition is kept and can serve the next request.
    m_recognizeCallback = {};
    m_resultCallback = {};
    if (KPomraNetWork* network = m_request ? getPomraNetWork() : nullptr)
        network->cancel(std::exchange(m_request, 0));
    // Only a conversion under way is given up. With m_isRecognizing false and no conversion left,
    // whenRecognized() answers with an empty tree and recognize() may start afresh.
    if (std::exchange(m_isRecognizing, false) && m_conversion) {
        m_conversion->disconnect(this);
        m_conversion.release()->deleteLater(); // it may be the one that calls
    }
}

// --- what the slide says ---

void Beautifier::takeSelection()
{
    // On a second run after a successful recognition the old slide and shape stay, because the
    // tree and the decompressor belong to them.
    if (m_isRecognized || m_isRecognizing)
        return;
    const Shape* shape = getFirstSelectedShape();
    m_slide = SlideReference(getCurrentSlide());
    m_shapeId = shape ? shape->id() : -1;
}

bool Beautifier::makeCopy()
{
    _Slide* slide = m_slide.slide();
    m_copy = slide ? slide_convert::SlideCompressor().compress(*slide, true) : nullptr;
    _Slide* copied = m_copy ? m_copy->slides().item(1) : nullptr;
    if (!copied) {
        logSummarize(QStringLiteral("[recognize] : create presentation failed"));
        return false;
    }
    // The loop runs over a vector of its own, since remove() changes the slide's shapes. The
    // selected shape is found by its id, so this relies on the copy keeping the ids of the user's
    // slide.
    for (Shape* shape : std::vector(copied->shapes().range().shapes()))
        if (shape->id() != m_shapeId && !isWords(*shape) && failed(shape->remove())) {
            logSummarize(QStringLiteral("[recognize] : filter presentation failed"));
            return false;
        }
    return true;
}

void Beautifier::recognize()
{
    if (m_isRecognized || m_isRecognizing)
        return logSummarize(QStringLiteral("[recognize] : already recognized"));
    // The former conversion was given a bare pointer to m_copy, so it has to go before makeCopy()
    // replaces that presentation.
    m_conversion.reset();
    if (!makeCopy())
        return;
    m_conversion = slide_convert::createSequentialConvertCtrl();
    using Control = slide_convert::IConvertCtrl;
    connect(m_conversion.get(), &Control::uploadFinish, this, &Beautifier::onRecognizeFinished);
    connect(m_conversion.get(), &Control::recognizerFinish, this, &Beautifier::onRecognizeFinished);
    // Count, errors and flag are set before the work starts, because a signal may come while
    // recognizer() is still running.
    m_finishCount = 0;
    m_errors = {};
    m_isRecognizing = true;
    const slide_convert::ConvertParams parameters{.presentation = m_copy.get(), .slideIndex = 1};
    m_conversion->recognizer(parameters);
    // A callback during recognizer() can lead to cancel(), which empties m_conversion.
    if (m_conversion)
        m_conversion->upload(parameters, true);
}

void Beautifier::onRecognizeFinished(slide_convert::ErrorCode code)
{
    // Recognition and upload both end here, in either order, and their errors add up. If the first
    // reports an error and the second none, m_errors still holds the error at the second call, and
    // the whole counts as failed.
    m_errors |= code;
    if (code)
        logSummarize(QStringLiteral("[recognize] : failed %1").arg(int(code)));
    if (++m_finishCount < 2)
        return;
    // The flags change before the callback is called, since whenRecognized() chooses by them: with
    // m_isRecognizing still set it would only store the callback again.
    m_isRecognizing = false;
    m_isRecognized = !m_errors;
    if (m_isRecognized)
        copilotLogMap("KxPandoSlideBeautifier::onRecognizeFinished",
                      slide_convert::rootToJsonObject(m_conversion->dataRoot()).toVariantMap());
    if (const RecognizeCallback callback = std::exchange(m_recognizeCallback, {}))
        whenRecognized(callback);
}

void Beautifier::whenRecognized(RecognizeCallback callback)
{
    // There is room for one waiting callback; a second call during recognition replaces the first.
    // If recognition failed or never began, the callback gets an empty object at once.
    if (m_isRecognizing)
        m_recognizeCallback = std::move(callback);
    else
        callback(m_isRecognized ? slide_convert::rootToJsonObject(m_conversion->dataRoot()) : QJsonObject());
}

// --- the new slide ---

QString Beautifier::makeBody(const QJsonObject& tree, const QString& intentionCode) const
{
    QString slide, key;
    if (!encryptAiRequestPayload(tree, slide, key))
        return {};
    // The tree travels encrypted, together with the key for it, whose line breaks are taken out. A
    // file is asked for and no thumbnail, as onReply() needs the file's address.
    const QVariantMap body{{"encrypted_slide", slide},
                           {"encrypted_aes_key", key.remove('\n')},
                           {"random_n", 3},
                           {"gen_file", true},
                           {"gen_thumb", false},
                           {"follow_user_layout", true},
                           {"rmsp", KPomraUtils::makeRmspValue(getModuleAppTag())},
                           {"product_name", "quarx-pando-pc"},
                           {"intention_code", intentionCode}};
    return QString::fromUtf8(KPomraUtils::variantToJson(body));
}

void Beautifier::requestBeautify(const QString& intentionCode, const QJsonObject& tree, ResultCallback callback)
{
    // The callback is stored before anything can fail, so that each failure below reaches the
    // caller through finish(). The old task id is cleared, or a failed request would report the
    // previous one.
    m_resultCallback = std::move(callback);
    m_taskId.clear();
    const QString body = makeBody(tree, intentionCode);
    KPomraNetWork* network = getPomraNetWork();
    if (body.isEmpty())
        logSummarize(QStringLiteral("[beautify] : encrypt failed"));
    // The failure is told from the event loop, after this method has returned. If cancel() comes
    // in between, finish() finds no callback and does nothing.
    if (body.isEmpty() || !network)
        return QTimer::singleShot(0, this, [this] { finish(RequestFailed); });
    logSummarize(QStringLiteral("[beautify] : request, %1 letters").arg(body.size()));
    copilotLogMap("KxPandoSlideBeautifier::requestBeautify", tree.toVariantMap());

    const QString url =
        KPomraUtils::getDomainUrl("pomraapiquarx") + "/beautify/structppt/s/pomra/beautify/slide/bytablechart";
    QVariantMap headers{{"X-Client-Type", "pcpando"},
                        {"X-Client-Entrance", "smart_conclusion"},
                        {"X-Client-Version", getClientVersion()},
                        {"X-Client-Plugin-Version", getPluginVersion()},
                        {"Content-Type", "application/json"}};
    applyPomraLoginState(headers, url);
    m_request = network->post(
        url, {{"header", headers}, {"data", body.toUtf8()}, {"bRawData", true}}, KPomraNetWork::Post,
        getModuleBaseName(), getModuleFileVersion(),
        [this](const QByteArray& reply) { // neither comes once it has been cancelled
            // The number is cleared first, so that a cancel() from within the callback doesn't try
            // to cancel a request that has ended.
            m_request = 0;
            onReply(reply);
        },
        [this](const ovpomraresnetwork::DownloadFailInfo& reason) {
            m_request = 0;
            logSummarize(
                QStringLiteral("[beautify] : request failed %1, %2").arg(reason.errorCode).arg(reason.httpStatusCode));
            finish(RequestFailed);
        },
        requestTimeoutMs);
}

void Beautifier::onReply(const QByteArray& body)
{
    const QJsonObject reply = QJsonDocument::fromJson(body).object();
    // A reply without a code, or one that isn't JSON, counts as -1 and fails. Success takes code 0
    // and an address as well; a missing "data" simply gives an empty address.
    const int code = reply.contains("code") ? reply["code"].toInt() : -1;
    const QString address = reply["data"]["file_url"].toString();
    logSummarize(QStringLiteral("[beautify] : request reply %1").arg(code));
    if (code != 0 || address.isEmpty())
        return finish(RequestFailed);
    m_taskId = reply["data"]["task_id"].toString();
    // The runner deletes itself later, from whichever of its two signals comes, as it is still the
    // sender at that moment.
    auto* download = new TemplateDownloadRunners(this);
    connect(download, &TemplateDownloadRunners::success, this, [this, download](int, const QString& path) {
        download->deleteLater();
        onDownloaded(path);
    });
    connect(download, &TemplateDownloadRunners::failure, this, [this, download] {
        download->deleteLater();
        logSummarize(QStringLiteral("[beautify] : download failed"));
        finish(DownloadFailed);
    });
    download->download(0, address, {}, this, true);
}

void Beautifier::onDownloaded(const QString& path)
{
    // cancel() doesn't stop a download, so a missing callback is the sign that the slide is no
    // longer wanted. The file is removed in each case, whether it was used or not.
    const bool isWanted = bool(m_resultCallback);
    const bool isApplied = isWanted && apply(path);
    QFile::remove(path);
    if (!isWanted)
        return;
    if (!isApplied)
        logSummarize(QStringLiteral("[beautify] : apply failed"));
    finish(isApplied ? Applied : ApplyFailed);
}

bool Beautifier::apply(const QString& path)
{
    _Slide* slide = m_slide.slide();
    // The user may have deleted the slide while the service was working, and without the
    // conversion there is no decompressor to restore the pictures.
    if (!slide || !m_conversion || !QFile::exists(path))
        return false;
    return succeeded(inStep(slide->presentation(), Step::BeautifySingleSlide,
                            [&] { return insertBehind(*slide, path, *m_conversion->decompressor()); }));
}

void Beautifier::finish(int code)
{
    // The callback is moved out before the call, so it can start another request without its new
    // callback being lost.
    if (const ResultCallback callback = std::exchange(m_resultCallback, {}))
        callback(code, m_taskId);
}
