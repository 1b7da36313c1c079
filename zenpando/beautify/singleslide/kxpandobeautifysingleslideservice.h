// The worker behind every way to beautify one slide. It has the slide recognised and a small copy of it uploaded, asks
// the template service for designs that fit, downloads the chosen one and inserts it behind the slide. Each owner has
// a worker of its own; what is known of a slide they share through ConvertCache.
//
// A slide is taken with `setTarget` or `prepareCurrentSlide`. It stays the target wherever it moves; once it is gone,
// all that is under way for it fails. Requests may come at once: they wait until the slide is ready, and the latest one
// that waits counts. Signals come in a later turn unless a comment says otherwise; a listener may delete the worker with
// `deleteLater`.
#pragma once

#include "host/base/openwork.h"
#include "zenpando/beautify/pageapi/kxsmartbeautifypreviewadapter.h"
#include "zenpando/beautify/singleslide/ksingleslidetimerecord.h"
#include "zenpando/beautify/singleslide/template_ids.h"
#include "zenpando/document/slides/slidereference.h"
#include "zenpando/online/requests/latestrequest.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QObject>
#include <QVariantMap>

#include <functional>
#include <memory>

class BeautifyDownloadFont;
class KUndoTransactionGuard;
class QUrl;
class _Presentation;
class _Slide;
class ConvertCacheEntry;

namespace slide_convert
{
struct ConvertParams;
}

// How an apply or a preview ended. The numbers go to pages.
enum class StatusCode : int { Success = 0, Failure = 1, NoDesignFits = 2 };
Q_DECLARE_METATYPE(StatusCode)

// What became of a recommendation: a design was chosen and is on its way, there is none for this slide, or it failed.
enum class RecommendStatu : int { NetworkError = -2, Failure = -1, Chosen = 0, NoDesigns = 1 };
Q_DECLARE_METATYPE(RecommendStatu)

class KxPandoBeautifySingleSlideService : public QObject, public KxSmartBeautifyPreviewAdapter
{
    Q_OBJECT

public:
    explicit KxPandoBeautifySingleSlideService(QObject* parent = nullptr);
    ~KxPandoBeautifySingleSlideService() override; // takes back a design that is still held

    // --- the slide ---

    static constexpr qint64 SameTheme = -1;
    // Numbers count from 1. A theme's id: designs are to come in its look; 0 for none.
    void setTarget(quint32 documentId, int slideIndex, qint64 themeTemplateId = SameTheme);
    // Targets what the user sees, and has it uploaded and recognised. False without a slide, or during a slide show.
    bool prepareCurrentSlide();

    int slideIndex() const; // where the target stands, or stood last
    _Slide* currentSlide() const; // null once it is gone
    bool isRecognized() const { return m_recognition == Stage::Finished; }
    bool isReady() const { return isRecognized() && m_upload == Stage::Finished; }

    QString dataKey() const; // changes with the slide's content; empty until it was recognised
    QJsonObject currentSlideData() const; // the tree of its content
    QString currentSlidePageType() const; // "title", "contents", "sectionTitle", "text" or "endPage"
    // The tree as the AI services take it. False, with empty texts, when that fails.
    bool encryptCurrentSlide(QString& encryptedSlide, QString& encryptedKey) const;
    QString uploadedSlideKey() const; // of the small copy, in the object storage

    // --- requests; false when nothing is sent and nothing waits. Then the signal for a failure comes, too ---

    bool requestPreview(const QVariantMap& parameters);          // ends in requestPreviewUrlFinish
    bool requestRecommend(const QVariantMap& parameters = {});   // ends in recommendStatus, then maybe applyFinish
    bool requestApply(const QVariantMap& parameters);            // ends in applyFinish
    bool requestTokenDownload(const QVariantMap& parameters);    // ends in recommendStatus or applyFinish
    // A design whose address is known. The fonts that it needs are maps, as the service lists them.
    void applyFile(const QString& fileUrl, const QVariantList& relyFileList, bool followUserLayout);

    QVariantMap downloadInfo() const { return m_downloadInfo; } // the recommended design that was chosen last
    QJsonObject currentRecommendItem() const;                   // the same as the service told it

    // An applied design stays in an open step until it is committed or rolled back. Nobody can edit meanwhile.
    void setHoldTransaction(bool hold) { m_holdsTransaction = hold; }
    // The owner has a step open around this worker's. Else an open step of anybody forbids the apply.
    void setInsideOwnersStep(bool inside) { m_isInsideOwnersStep = inside; }

    // Remotely switched, on by default: a design comes as a new slide. Else it takes the place of the user's slide.
    static bool isApplyInsertSlide();

    // --- what pages need beside ---

    using KxSmartBeautifyPreviewAdapter::showPreview;
    void showPreview(const QString& url); // ends in previewFinish

    // For all workers: "diagram_match_picture", "slide_match_picture".
    static void mergeOptions(const QVariantMap& options);
    static bool isDiagramMatchPictureOn();
    static bool isSlideMatchPictureOn();

    KSingleSlideTimeRecord& timeRecord() { return m_timeRecord; }
    // What a page measured, by the names of its steps, in ms. The span is that of the page until its script was ready;
    // it grows by the time to the first preview.
    void reportTimes(KTimeSpan& page, const QVariantMap& times, const QString& function);

public slots:
    // With an answer that a classifier has already given, none is asked. False when it can't begin.
    bool onRecognizer(bool wholeDocument = false, const QJsonValue& answer = {});
    void uploadFile();
    void onCancelDownload(); // drops all requests and downloads, and takes back a design that is held. No signal comes
    void commitTrans();
    void rollbackTrans();

signals:
    void recognizerFinish(bool wasKnown); // inside onRecognizer when it was
    void skeletonGenerated(); // the slide is ready, unless a recommendation waited for that
    void recommendStatus(RecommendStatu status);
    void requestPreviewUrlFinish(const QVariantMap& answer); // empty after a failure
    void previewFinish(StatusCode status);
    void applyFinish(StatusCode status);
    void restoreSkeletonGeneratedTask(); // a slide show that stopped the work has ended

protected:
    // For the worker of a whole document, which edits a copy of it.
    virtual _Presentation* activePresentation() const; // the target's
    virtual bool fillConvertContext(slide_convert::ConvertParams& context) const;
    virtual bool applyTemplateData(const QByteArray& file);
    virtual bool deleteNoUseLayout() const { return false; }
    virtual bool skipCandidate(const QVariantMap&) const { return false; }
    virtual void adjustCandidate(QVariantMap&) {}
    virtual UsedTemplates usedTemplates() const;                                 // in the document
    virtual void chooseInTurn(const std::function<void()>& choose) { choose(); } // one of the recommended designs

    // Gives a designed slide the user's own pictures and films. It stands in the service's file or in the document.
    bool decompressToSlide(_Slide& designed);

    bool eventFilter(QObject* watched, QEvent* event) override;
    void notifyPreviewResult(bool ok) override;

private:
    enum class Stage { Idle, Running, Finished, Failed };
    enum class Request { None, Preview, Apply, TokenDownload, Recommend };

    struct Recommendation {
        QJsonArray items;
        int cursor = 0; // goes on through the next list
        QString mkKey;
    };

    struct ApplyRun { // it keeps its slide and what is known of that, whatever becomes of the target
        SlideReference slide;
        std::shared_ptr<ConvertCacheEntry> entry;
        bool followsUserLayout = false;
        QString downloadId;
        BeautifyDownloadFont* fonts = nullptr; // a child
        bool hasDesign = false;
        bool hasFonts = false;
        QByteArray design; // empty when it can't be had
        OpenWork work{QStringLiteral("apply a design")};
    };

    void later(std::function<void()> work); // unless all is cancelled by then

    // The slide.
    bool obtainEntry();
    void onRecognizerFinish();
    void endRecognition(bool wasKnown);
    void onUploadFinish(bool ok);
    void endUpload(bool ok);
    void resumePendingRequest();
    void stopForSlideShow();

    // Requests.
    bool begin(Request request, const QVariantMap& parameters);
    bool send(Request request, const QVariantMap& parameters);
    void failRequest(Request request);
    bool sendPreview(const QVariantMap& parameters);
    bool sendRecommend();
    bool sendApply(const QVariantMap& parameters);
    bool sendTokenDownload(const QVariantMap& parameters);
    QVariantMap beautyBusiness(const QVariantMap& parameters, int templateId) const;
    bool post(Request request, const QUrl& url, const QVariantMap& headers, const QVariantMap& body);
    void onAnswer(Request request, int error, const QByteArray& body);
    void onParseRecommendData(int error, const QJsonObject& answer);
    void onParseApplyData(const QJsonObject& data);
    void onParseTokenDownload(const QJsonObject& data);
    QVariantMap nextCandidate();
    bool downloadCandidate();

    // The apply.
    void downloadTemplate(const QString& url);
    void downloadFonts(const QVariantList& relyFileList);
    void onDesign(const QByteArray& file);
    void finishApply();
    void dropApply();
    bool commit();

    SlideReference m_slide;
    mutable int m_slideIndex = -1;
    quint32 m_documentId = 0;
    qint64 m_themeTemplateId = 0;
    std::shared_ptr<ConvertCacheEntry> m_entry; // of the slide, once it is converted
    Stage m_recognition = Stage::Idle;
    Stage m_upload = Stage::Idle;
    bool m_isWholeDocument = false;
    bool m_wasStoppedByShow = false;
    int m_epoch = 0; // grows with each cancel

    LatestRequest m_request;
    Request m_sentRequest = Request::None;
    LatestRequest m_applyRequest;
    bool m_isApplySent = false;
    Request m_pendingRequest = Request::None; // until the slide is ready
    QVariantMap m_pendingParameters;
    Recommendation m_recommendation;
    QVariantMap m_downloadInfo;
    bool m_followsUserLayout = false;

    std::unique_ptr<ApplyRun> m_run;
    std::unique_ptr<KUndoTransactionGuard> m_transaction;
    bool m_holdsTransaction = false;
    bool m_isInsideOwnersStep = false;

    KTimeSpan m_recognitionLocalSpan;
    KSingleSlideTimeRecord m_timeRecord{QStringLiteral("pomra_beautifyslide_upload")};
};

// A line in the log. No word of the user's, and no address of his files, goes in there.
void logSingleSlideInfo(const QString& message, const QString& function = {});
