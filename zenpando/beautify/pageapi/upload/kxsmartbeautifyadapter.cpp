/*
 * Runs two requests for the current slide, the file upload and the caching of its recognition, and
 * joins them into one result. Each ends in its own handler, which stores the key and calls
 * isUploadReady(); that one decides whether the whole is finished and then resets both. Keys are
 * cached per slide and count only while the slide is unchanged. What the uploads left out is kept
 * apart from the requests, so that it outlives them and can be restored into the file that comes
 * back.
 */
#include "zenpando/beautify/pageapi/upload/kxsmartbeautifyadapter.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/runtime/kxloggerlite.h"
#include "zenpando/beautify/identify/automatic/kxpandosmartdiagramrecognizemgr.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/beautify/pageapi/upload/kxfileuploader.h"
#include "zenpando/beautify/pageapi/upload/kxmemrecognizerunner.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/web/utils/telemetry.h"

#include <QDateTime>
#include <QJsonDocument>
#include <QJsonObject>

#include <algorithm>

namespace
{

// The address serves as key within this process. A later slide may get the same address, so the
// key caches also hold a SlideReference and check it.
qint64 keyOf(const _Slide* slide)
{
    return qint64(reinterpret_cast<quintptr>(slide));
}

QString compactJson(const QJsonObject& object)
{
    return QString::fromUtf8(QJsonDocument(object).toJson(QJsonDocument::Compact));
}

} // namespace

KxSmartBeautifyAdapter::KxSmartBeautifyAdapter() = default;

KxSmartBeautifyAdapter::~KxSmartBeautifyAdapter() = default;

void KxSmartBeautifyAdapter::Release::operator()(KxFileUploader* uploader) const
{
    uploader->release();
}

void KxSmartBeautifyAdapter::Release::operator()(KxMemRecognizeRunner* runner) const
{
    // Cuts all the runner's signals, its own link from done to _onDone() included, so a late
    // answer no longer reaches this adapter.
    runner->disconnect();
    runner->release();
}

_Presentation* KxSmartBeautifyAdapter::currentPresentation()
{
    return getActivePresentation();
}

_Slide* KxSmartBeautifyAdapter::currentSlide()
{
    return BEAUTIFYDOCUMENT::getCurrentSlide();
}

qint64 KxSmartBeautifyAdapter::currentSlideKey()
{
    return keyOf(currentSlide());
}

QString KxSmartBeautifyAdapter::buildReplaceInfo(int slideId)
{
    QJsonObject info{{"oldSlideID", slideId}};
    // A recognition of another slide is not exported; the text then holds just the id, such as
    // {"oldSlideID":256}.
    if (BEAUTIFYDOCUMENT::currentRecognition().slide() == currentSlide())
        KBeautifyOperations::instance().exportSlideRecData(info);
    return compactJson(info);
}

QString KxSmartBeautifyAdapter::pathId()
{
    return {};
}

QString KxSmartBeautifyAdapter::runnerName()
{
    return {};
}

QString KxSmartBeautifyAdapter::cachedKey(const KeyCache& cache)
{
    // A slide that isn't in the cache yields a default entry with an empty key, the same answer as
    // for a changed slide.
    const CachedKey cached = cache.value(currentSlideKey());
    return cached.slide.isUnchanged() ? cached.key : QString();
}

void KxSmartBeautifyAdapter::uploadFile()
{
    // An upload that is running or finished is left alone; resetUploader() opens the way for
    // another.
    if (!needsUpload())
        return;
    if (!m_uploader)
        m_uploader.reset(new KxFileUploader(*this));
    if (const QString key = cachedKey(m_slideObjKeys); !key.isEmpty()) {
        // The state goes first because onSlideUploaded() ends in isUploadReady(), which reads it.
        m_uploader->setState({UploadFinished, key});
        return onSlideUploaded(currentSlideKey(), key, 0);
    }
    // Entered before the start, as the upload can end inside start() and onSlideUploaded() fills
    // only entries that exist. The reference also fixes the state of the slide that the key will
    // stand for.
    m_slideObjKeys.insert(currentSlideKey(), {SlideReference(currentSlide()), {}});
    m_uploader->start();
}

QByteArray KxSmartBeautifyAdapter::buildUploadFile(_Slide& slide)
{
    // Originals are dropped only when the slides of all recorded uploads are closed; while one is
    // open, a file made from it may still need them. With no upload recorded this holds too.
    // first() is valid because every record gets a state as soon as it is made.
    if (std::all_of(m_uploaded.cbegin(), m_uploaded.cend(),
                    [](const UploadedSlide& one) { return one.states.first().isClosed(); })) {
        m_uploaded.clear();
        m_mapping.clear();
    }
    stampTime("userslide_build_start");
    const std::unique_ptr<_Presentation> copy = m_mapping.makeSmallCopy(SlideRange({&slide}));
    if (!copy)
        return {};
    if (KxPandoSmartDiagramRecognizeMgr* diagrams = KxPandoSmartDiagramRecognizeMgr::instance())
        diagrams->tagRecognizedSlide(slide.presentation().id(), slide.id(), *copy->slides().item(1));
    QByteArray file;
    if (failed(copy->saveToBytes(file)))
        return {};
    stampTime("userslide_build_end");
    UploadedSlide& uploaded = m_uploaded[keyOf(&slide)];
    // The states start afresh, but the marks add up, so that files from earlier uploads still
    // match. After uploads with marks {11, 12} and {12, 13} the record holds {11, 12, 13}.
    uploaded.states = {SlideReference(&slide)};
    uploaded.marks += KSlideMappingData::marksFor(slide);
    return file;
}

void KxSmartBeautifyAdapter::onSlideUploaded(qint64 slideKey, const QString& slideObjKey, int errorCode)
{
    // The entry may have been cleared during the upload; the key is then not cached but still
    // serves this request through the uploader's state.
    if (m_slideObjKeys.contains(slideKey))
        m_slideObjKeys[slideKey].key = slideObjKey;
    KxLoggerLite::writeInfo("zenpando smart adapter", "uploadFile:" + slideObjKey);
    if (slideObjKey.isEmpty())
        reportUnusualError("sm_slideup_fail", errorCode, pathId());
    isUploadReady(false);
}

void KxSmartBeautifyAdapter::startRecCacheRequest(bool needCache, const QSharedPointer<QNetworkAccessManager>& network)
{
    m_needsCache = needCache;
    // Still goes through the handler, since the upload may have ended already and be waiting for
    // this call.
    if (!needCache)
        return onRecCacheFinished(currentSlideKey(), 0, {});
    if (m_cacheRunner && !m_cacheRunner->isFinished())
        return;
    // A runner that finished with a key answers again at once. One that finished without a key
    // falls through and is replaced by a new attempt.
    if (m_cacheRunner && !m_cacheRunner->structureKey().isEmpty())
        return onRecCacheFinished(currentSlideKey(), 0, m_cacheRunner->structureKey());

    stampTime("userslide_reccache_start");
    m_cacheRunner.reset(new KxMemRecognizeRunner(*this));
    if (const QString key = cachedKey(m_structureKeys); !key.isEmpty()) {
        m_cacheRunner->finishWith(key);
        return onRecCacheFinished(currentSlideKey(), 0, key);
    }
    m_structureKeys.insert(currentSlideKey(), {SlideReference(currentSlide()), {}});
    m_cacheRunner->start(network, pathId());
}

void KxSmartBeautifyAdapter::onRecCacheFinished(qint64 slideKey, int code, const QString& structureKey)
{
    stampTime("userslide_reccache_end");
    // On failure the cached entry keeps its empty key, so a later request asks the service again.
    if (code != 0)
        reportUnusualError("sm_reccache_fail", code, pathId());
    else if (!structureKey.isEmpty() && m_structureKeys.contains(slideKey))
        m_structureKeys[slideKey].key = structureKey;
    isUploadReady(false);
}

bool KxSmartBeautifyAdapter::isUploadReady(bool force)
{
    // While a cache is needed, the request counts as asked only after both calls. An upload that
    // ends before startRecCacheRequest() therefore doesn't finish it.
    const bool isAsked = m_uploader && (m_cacheRunner || !m_needsCache);
    const UploaderState upload = isAsked ? uploaderState() : UploaderState();
    // A failed upload doesn't wait for the cache. The runner can't be null here: a slide key is
    // present only if isAsked held, and with m_needsCache that includes a runner.
    const bool waitsForCache = !upload.slideObjKey.isEmpty() && m_needsCache && !m_cacheRunner->isFinished();
    if (!force && (upload.status != UploadFinished || waitsForCache))
        return false;
    const bool isUploaded = !upload.slideObjKey.isEmpty();
    const QString structureKey = isUploaded && m_needsCache ? m_cacheRunner->structureKey() : QString();
    // With a slide key but an empty structure key the request fails if the cache was needed and
    // succeeds if it wasn't.
    const bool hasFailed = !isUploaded || (m_needsCache && structureKey.isEmpty());
    onUploadRequestFinished(hasFailed, pendingCallback(), structureKey, upload.slideObjKey);
    return true;
}

void KxSmartBeautifyAdapter::onUploadRequestFinished(bool, const QString&, const QString&, const QString&)
{
    m_pendingCallback.clear();
    resetUploadAndCache();
}

KxSmartBeautifyAdapter::UploaderState KxSmartBeautifyAdapter::uploaderState() const
{
    return m_uploader ? m_uploader->state() : UploaderState();
}

void KxSmartBeautifyAdapter::resetUploader()
{
    // Gives up a running upload but keeps the uploader, and with it the built file that the next
    // start can use.
    if (m_uploader)
        m_uploader->setState({});
}

void KxSmartBeautifyAdapter::resetUploadAndCache()
{
    m_uploader.reset();
    m_cacheRunner.reset();
    m_structureKey.clear();
    m_needsCache = true;
}

void KxSmartBeautifyAdapter::restoreCache(const CachedKeys& keys)
{
    // Has to come first, as it clears the structure key and sets m_needsCache back to true.
    resetUploadAndCache();
    m_uploader.reset(new KxFileUploader(*this));
    // For a slide without an upload record the state stays at UploadNotStarted, so the next
    // uploadFile() sends it.
    if (m_uploaded.contains(currentSlideKey()))
        m_uploader->setState({UploadFinished, keys.slideObjKey});
    m_needsCache = keys.needCache;
    m_structureKey = keys.structureKey;
    if (!keys.needCache)
        return;
    m_cacheRunner.reset(new KxMemRecognizeRunner(*this));
    m_cacheRunner->finishWith(keys.structureKey);
}

void KxSmartBeautifyAdapter::forgetStructureKey()
{
    m_cacheRunner.reset();
    m_structureKey.clear();
    // Without this the next startRecCacheRequest() would take the same key from the cache again.
    m_structureKeys.remove(currentSlideKey());
}

void KxSmartBeautifyAdapter::clearObjKeyCache()
{
    m_slideObjKeys.clear();
    m_structureKeys.clear();
}

void KxSmartBeautifyAdapter::clearMappingData()
{
    m_mapping.clear();
    m_uploaded.clear();
    // A cached slide key would spare the upload and so lead to a file whose marks and originals
    // are forgotten here. Structure keys don't depend on them and stay.
    m_slideObjKeys.clear();
}

bool KxSmartBeautifyAdapter::fitsUpload(_Slide& slide, _Slide& fileSlide) const
{
    const UploadedSlide uploaded = m_uploaded.value(keyOf(&slide));
    // The marks in the file must be a subset of those recorded; shapes that are gone from the file
    // don't matter. Without a record both sets of the slide are empty, so a file slide with no
    // marks fits and one with mark 5 doesn't. Of the states one unchanged is enough, tried from
    // the newest.
    return uploaded.marks.contains(KSlideMappingData::marksOn(fileSlide)) &&
           (uploaded.states.isEmpty() || std::any_of(uploaded.states.crbegin(), uploaded.states.crend(),
                                                     [](const SlideReference& state) { return state.isUnchanged(); }));
}

void KxSmartBeautifyAdapter::acceptOwnChange(_Slide& slide)
{
    // Does nothing for a slide that was never uploaded; a record made here would have no marks.
    if (const auto uploaded = m_uploaded.find(keyOf(&slide)); uploaded != m_uploaded.end())
        uploaded->states.append(SlideReference(&slide));
}

void KxSmartBeautifyAdapter::restoreBlipsInDocument(_Slide& fileSlide)
{
    m_mapping.restoreSlidePictures(fileSlide.presentation());
}

void KxSmartBeautifyAdapter::stampTime(const QString& phase)
{
    setTimeStamp(phase, QString::number(QDateTime::currentMSecsSinceEpoch()));
}

void KxSmartBeautifyAdapter::reportUnusualError(const QString& type, int code, const QString& pathId)
{
    // The code travels as text inside a JSON string: a file that couldn't be built is reported as
    // {"errcode":"-1"}.
    EventArgs values = makeEventArgs(
        {{"type", type}, {"data", compactJson({{"errcode", QString::number(code)}})}, {"path_id", pathId}});
    postTelemetryEvent("zq_smtwo_unusual_err", values);
}
