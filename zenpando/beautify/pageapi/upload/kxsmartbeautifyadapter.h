// The services work from a copy of the user's slide. This base uploads it, leaves what was recognised in it with the
// service, and tells the two keys that name them there. One request at a time:
//
//     setPendingCallback(name); uploadFile(); startRecCacheRequest(true, network);   ... onUploadRequestFinished
//
// For an unchanged slide nothing is sent again, and the end comes inside the last call.
#pragma once

#include "zenpando/beautify/pageapi/upload/kslidemappingdata.h"
#include "zenpando/document/slides/slidereference.h"

#include <QHash>
#include <QMap>
#include <QSharedPointer>

class KxFileUploader;
class KxMemRecognizeRunner;
class QNetworkAccessManager;

class KxSmartBeautifyAdapter
{
public:
    enum UploadStatus { UploadNotStarted = -99, UploadRunning = 1, UploadFinished = 2 };
    struct UploaderState {
        UploadStatus status = UploadNotStarted;
        QString slideObjKey; // empty after a failure
    };
    struct CachedKeys {
        QString structureKey;
        QString slideObjKey;
        bool needCache = true;
    };

    KxSmartBeautifyAdapter();
    virtual ~KxSmartBeautifyAdapter();

    virtual _Presentation* currentPresentation(); // the active one
    virtual _Slide* currentSlide();
    virtual QString buildReplaceInfo(int slideId); // the recognition in force, as JSON
    virtual QString pathId();
    virtual QString runnerName();

    void setPendingCallback(const QString& callback) { m_pendingCallback = callback; }
    QString pendingCallback() const { return m_pendingCallback; }
    void uploadFile();
    void startRecCacheRequest(bool needCache, const QSharedPointer<QNetworkAccessManager>& network);
    // Ends the request when both keys are known or one has failed; with force in any case.
    virtual bool isUploadReady(bool force);

    bool needsUpload() const { return uploaderState().status == UploadNotStarted; }
    UploaderState uploaderState() const;
    void resetUploader(); // for another attempt, which needs no new file
    void resetUploadAndCache();
    // A request that is finished from the start. The slide key is only taken while this object knows what that upload
    // left out; else the slide is uploaded again.
    void restoreCache(const CachedKeys& keys);
    QString structureKey() const { return m_structureKey; } // the one that was set, or that restoreCache brought
    void setStructureKey(const QString& key) { m_structureKey = key; }
    void forgetStructureKey();
    void clearObjKeyCache();
    void clearMappingData();  // and with it the keys
    qint64 currentSlideKey(); // 0 without a slide

    // For the way back. May this slide of a service's file take the place of the user's? Not when he has changed that
    // since its upload, nor when the file was made from another slide.
    bool fitsUpload(_Slide& slide, _Slide& fileSlide) const;
    // The module has changed the slide itself: what was made from its upload is still good.
    void acceptOwnChange(_Slide& slide);
    // Gives the file, its masters and layouts too, what the uploads left out.
    virtual void restoreBlipsInDocument(_Slide& fileSlide);

    // When the phases of the work began and ended, under their names in reports ("userslide_build_start"):
    // milliseconds since the epoch, as text.
    void stampTime(const QString& phase); // now
    void setTimeStamp(const QString& phase, const QString& time) { m_timeStamps.insert(phase, time); }
    const QMap<QString, QString>& timeStamps() const { return m_timeStamps; }
    void clearTimeStamps() { m_timeStamps.clear(); }
    static void reportUnusualError(const QString& type, int code, const QString& pathId);

protected:
    virtual void onSlideUploaded(qint64 slideKey, const QString& slideObjKey, int errorCode);
    virtual void onRecCacheFinished(qint64 slideKey, int code, const QString& structureKey);
    // Forgets the callback and resets the request.
    virtual void onUploadRequestFinished(bool failed, const QString& callback, const QString& structureKey,
                                         const QString& slideObjKey);

private:
    friend class KxFileUploader;
    friend class KxMemRecognizeRunner;

    struct Release {
        void operator()(KxFileUploader* uploader) const;
        void operator()(KxMemRecognizeRunner* runner) const;
    };
    struct CachedKey {
        SlideReference slide; // as it was when the key was asked for
        QString key;          // empty until it has come
    };
    struct UploadedSlide {
        QList<SlideReference> states; // as uploaded, and after each own change
        QSet<qint64> marks;
    };
    using KeyCache = QHash<qint64, CachedKey>;

    QByteArray buildUploadFile(_Slide& slide); // empty on failure
    QString cachedKey(const KeyCache& cache);  // of the current slide as it is now

    std::unique_ptr<KxFileUploader, Release> m_uploader;
    std::unique_ptr<KxMemRecognizeRunner, Release> m_cacheRunner;
    bool m_needsCache = true;
    QString m_pendingCallback;
    QString m_structureKey;
    KSlideMappingData m_mapping;
    QHash<qint64, UploadedSlide> m_uploaded;
    KeyCache m_slideObjKeys;
    KeyCache m_structureKeys;
    QMap<QString, QString> m_timeStamps;
};
