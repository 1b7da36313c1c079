#include "zenpando/beautify/singleslide/kxpandobeautifysingleslideservice.h"

#include "host/document/application.h"
#include "host/runtime/kxloggerlite.h"
#include "host/shell/kmainwindow.h"
#include "zenpando/beautify/singleslide/beautifydownloadfont.h"
#include "zenpando/beautify/singleslide/convertcache.h"
#include "zenpando/beautify/singleslide/slide_content.h"
#include "zenpando/convert/slide/sequentialconvertctrl.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/online/requests/ai_payload.h"

#include <QCoreApplication>
#include <QEvent>
#include <QFileInfo>
#include <QTimer>
#include <QUrl>

using namespace BEAUTIFYDOCUMENT;
using slide_convert::ConvertParams;
using slide_convert::SequentialConvertCtrl;

using Service = KxPandoBeautifySingleSlideService;

namespace
{

QVariantMap& options()
{
    static QVariantMap shared;
    return shared;
}

} // namespace

void logSingleSlideInfo(const QString& message, const QString& function)
{
    KxLoggerLite::writeInfo(QStringLiteral("zenpando_beautify_beautifySinglde"), function + QLatin1Char(' ') + message);
}

Service::KxPandoBeautifySingleSlideService(QObject* parent)
    : QObject(parent)
{
    connect(&m_request, &LatestRequest::finished, this, [this](int error, const QByteArray& body) {
        onAnswer(std::exchange(m_sentRequest, Request::None), error, body);
    });
    connect(&m_applyRequest, &LatestRequest::finished, this, [this](int error, const QByteArray& body) {
        m_isApplySent = false;
        onAnswer(Request::Apply, error, body);
    });
    if (qApp)
        qApp->installEventFilter(this);
}

Service::~KxPandoBeautifySingleSlideService()
{
    dropApply();
}

void Service::later(std::function<void()> work)
{
    QTimer::singleShot(0, this, [this, epoch = m_epoch, work = std::move(work)] {
        if (epoch == m_epoch)
            work();
    });
}

// --- the slide ---

_Presentation* Service::activePresentation() const
{
    return DocumentCollection::instance().findPresentationById(m_documentId);
}

void Service::setTarget(quint32 documentId, int slideIndex, qint64 themeTemplateId)
{
    m_documentId = documentId;
    m_slideIndex = slideIndex;
    m_recognition = m_upload = Stage::Idle;
    if (themeTemplateId != SameTheme)
        m_themeTemplateId = themeTemplateId;

    _Slide* slide = getSlideByIndex(activePresentation(), slideIndex);
    if (slide && slide == m_slide.slide())
        return;
    m_slide = SlideReference(slide);
    m_pendingRequest = Request::None;
    if (m_entry)
        m_entry->disconnect(this);
    m_entry.reset();
}

bool Service::prepareCurrentSlide()
{
    const _Presentation* presentation = getActivePresentation();
    if (!presentation || getCurrentSlideIndex() < 1)
        return false;
    setTarget(presentation->id(), getCurrentSlideIndex());
    uploadFile();
    return onRecognizer();
}

int Service::slideIndex() const
{
    if (const _Slide* slide = currentSlide())
        m_slideIndex = slide->index();
    return m_slideIndex;
}

_Slide* Service::currentSlide() const
{
    return m_slide.slide();
}

bool Service::fillConvertContext(ConvertParams& context) const
{
    _Slide* slide = currentSlide();
    if (!slide)
        return false;
    context.sourceFlag = m_isWholeDocument;
    context.presentation = &slide->presentation();
    context.slideIndex = slide->index();
    return true;
}

bool Service::obtainEntry()
{
    _Slide* slide = currentSlide();
    ConvertCache* cache = ConvertCache::instance();
    if (!slide || !cache || isSlideShowRunning())
        return false;
    if (!m_entry) {
        m_entry = cache->obtain(*slide);
        connect(m_entry.get(), &ConvertCacheEntry::recognizerFinish, this, &Service::onRecognizerFinish);
        connect(m_entry.get(), &ConvertCacheEntry::uploadFinish, this, &Service::onUploadFinish);
    }
    return true;
}

bool Service::onRecognizer(bool wholeDocument, const QJsonValue& answer)
{
    m_isWholeDocument = wholeDocument;
    if (!obtainEntry())
        return false;
    m_recognition = Stage::Running;
    switch (m_entry->recognition()) {
    case ConvertCacheEntry::Stage::Running: // for another worker
        return true;
    case ConvertCacheEntry::Stage::Done:
        endRecognition(true);
        return true;
    case ConvertCacheEntry::Stage::Needed:
        break;
    }

    ConvertParams context;
    context.data = answer;
    if (!fillConvertContext(context)) {
        m_recognition = Stage::Idle;
        return false;
    }
    m_recognitionLocalSpan = {};
    m_recognitionLocalSpan.setBegin();
    m_entry->startRecognize(context);
    return true;
}

void Service::onRecognizerFinish()
{
    if (m_recognition != Stage::Running)
        return;
    if (const auto* conversion = qobject_cast<SequentialConvertCtrl*>(&m_entry->conversion())) {
        const qint64 sent = conversion->recognizeStartTime();
        m_timeRecord.setRecognitionLocalSpan({m_recognitionLocalSpan.begin(), sent});
        m_timeRecord.setRecognitionServiceSpan({sent, KTimeSpan::now()});
    }
    endRecognition(false);
}

// Also after a failure: the service then reads the slide in the uploaded file.
void Service::endRecognition(bool wasKnown)
{
    m_recognition = Stage::Finished;
    const QPointer<Service> self(this);
    emit recognizerFinish(wasKnown);
    if (self && isRecognized() && (m_upload == Stage::Finished || m_upload == Stage::Failed))
        resumePendingRequest();
}

void Service::uploadFile()
{
    if (!obtainEntry())
        return;
    m_upload = Stage::Running;
    switch (m_entry->upload()) {
    case ConvertCacheEntry::Stage::Running:
        return;
    case ConvertCacheEntry::Stage::Done:
        return endUpload(true);
    case ConvertCacheEntry::Stage::Needed:
        break;
    }
    ConvertParams context;
    if (fillConvertContext(context))
        m_entry->startUpload(context, !m_isWholeDocument);
    else
        m_upload = Stage::Idle;
}

void Service::onUploadFinish(bool ok)
{
    if (m_upload != Stage::Running)
        return;
    if (const auto* conversion = qobject_cast<SequentialConvertCtrl*>(&m_entry->conversion())) {
        const KTimeSpan compression = conversion->compressTimeSpan();
        const qint64 sent = conversion->uploadStartTime();
        m_timeRecord.setCompressionSpan(compression);
        m_timeRecord.setUploadLocalSpan({compression.end(), sent});
        m_timeRecord.setUploadServiceSpan({sent, KTimeSpan::now()});
        m_timeRecord.setField("upload_file_size", QString::number(conversion->uploadFileSize()));
    }
    m_timeRecord.setField("ErrorCode", ok ? "0" : "1");
    endUpload(ok);
}

void Service::endUpload(bool ok)
{
    m_upload = ok ? Stage::Finished : Stage::Failed;
    if (!ok) // no design is made from nothing, nor from an earlier file
        failRequest(std::exchange(m_pendingRequest, Request::None));
    if (isRecognized())
        resumePendingRequest();
}

QString Service::dataKey() const
{
    return m_entry ? m_entry->runId() : QString();
}

QJsonObject Service::currentSlideData() const
{
    _Presentation* presentation = activePresentation();
    if (!presentation)
        return {};
    const slide_convert::RootPtr root =
        m_entry ? m_entry->conversion().dataRoot() : slide_convert::createDefaultRoot(presentation);
    QJsonObject data = slide_convert::rootToJsonObject(root);
    if (m_entry)
        data.insert("doc_name", QFileInfo(presentation->name()).completeBaseName());
    return data;
}

QString Service::currentSlidePageType() const
{
    return m_entry ? pageTypeName(*m_entry->conversion().dataRoot()) : QStringLiteral("text");
}

bool Service::encryptCurrentSlide(QString& encryptedSlide, QString& encryptedKey) const
{
    if (encryptAiRequestPayload(currentSlideData(), encryptedSlide, encryptedKey))
        return true;
    encryptedSlide.clear();
    encryptedKey.clear();
    return false;
}

QString Service::uploadedSlideKey() const
{
    return m_entry ? QUrl(slide_convert::attachmentUrl(m_entry->conversion().dataRoot())).path().section('/', 1)
                   : QString();
}

bool Service::decompressToSlide(_Slide& designed)
{
    slide_convert::IDecompress* originals = m_entry ? m_entry->conversion().decompressor() : nullptr;
    return originals && originals->decompress(designed);
}

// --- slide shows ---

bool Service::eventFilter(QObject*, QEvent* event)
{
    // While a document closes there may be none: that is no show, and others go on.
    if (event->type() == QEvent::Show && getActivePresentation() && isSlideShowRunning())
        stopForSlideShow();
    else if (event->type() == QEvent::Hide && m_wasStoppedByShow && !isSlideShowRunning()) {
        m_wasStoppedByShow = false;
        QMetaObject::invokeMethod(this, &Service::restoreSkeletonGeneratedTask, Qt::QueuedConnection);
    }
    return false;
}

void Service::stopForSlideShow()
{
    const Request sent = std::exchange(m_sentRequest, Request::None);
    const Request pending = std::exchange(m_pendingRequest, Request::None);
    const bool wasApplying = m_run || m_isApplySent;
    if (m_recognition == Stage::Running || m_upload == Stage::Running)
        m_wasStoppedByShow = true;
    else if (sent == Request::None && pending == Request::None && !wasApplying)
        return;
    m_recognition = m_upload = Stage::Idle;
    onCancelDownload();
    failRequest(sent);
    failRequest(pending);
    if (wasApplying)
        failRequest(Request::Apply);
}

// --- what pages need beside ---

void Service::showPreview(const QString& url)
{
    setHostWidget(currentMainWindow());
    beginPreview({{"url", url}, {"hasAnimation", false}});
}

void Service::notifyPreviewResult(bool ok)
{
    emit previewFinish(ok ? StatusCode::Success : StatusCode::Failure);
}

void Service::mergeOptions(const QVariantMap& changed)
{
    for (auto option = changed.begin(); option != changed.end(); ++option)
        options().insert(option.key(), option.value());
}

bool Service::isDiagramMatchPictureOn()
{
    return options().value("diagram_match_picture").toBool();
}

bool Service::isSlideMatchPictureOn()
{
    return options().value("slide_match_picture").toBool();
}

void Service::reportTimes(KTimeSpan& page, const QVariantMap& times, const QString& function)
{
    page.setEnd(page.end() + times["first_preview_response_time"].toInt(), true);
    m_timeRecord.setShowSpan(page);
    for (auto time = times.begin(); time != times.end(); ++time)
        m_timeRecord.setField(time.key(), QString::number(time->toInt()));
    m_timeRecord.post();
    KxLoggerLite::writeInfo(QStringLiteral("zenpando"), m_timeRecord.toJson(function));
}
