// Finds designs for the slide that one view shows. Recognition, pictures, topic and masters are asked for side by side;
// the match follows when all have ended. What was learnt stays until the user edits, undoes his own work or goes to
// another slide: then everything is reset, and requests under way end with SlideChanged.
//
//     controller.startRequests(1, {}, {});      ... matchResult
//     controller.requestRecCache(callback);     ... recCacheResult of the owner, with the keys for apply tasks
//
// An apply stands between unadviseTransactionSink and adviseTransactionSink, and is told by countApplyStep.
#pragma once

#include "host/document/transactiontool.h"
#include "zenpando/beautify/pageapi/upload/kxsmartbeautifyadapter.h"
#include "zenpando/document/recognition/recognition_store.h"
#include "zenpando/fulltext/engine/colors/kxgetslidescolors.h"
#include "zenpando/online/pictures/kximagecutoutrunner.h"
#include "zenpando/online/pictures/kxslideimagesinfos.h"

#include <optional>

class IKView;
class KxImageRecognizeRunner;
class KxMasterInfoRunner;
class KxMatchRunner;
class KxRecognizeRunner;
class KxRunnerControllerAdapter;
class KxTopicVectorRecognizeRunner;
class KxView;

namespace aiapi
{
struct ApiResult;
}

// A finished recognition of the current slide, to begin with.
struct RecognitionSnapshot {
    BEAUTIFYDOCUMENT::RecognitionStore store;
    QString feature;
    int pageIndex = -1;
    QVariantMap matchParams;
    QJsonObject replaceInfo;
    QJsonObject extParams;
    std::optional<BEAUTIFYDOCUMENT::RunnerResult> masterInfoState;
    KxSmartBeautifyAdapter::CachedKeys keys;
    QString slideType;
};

class KxRunnerController : public QObject, public KxSmartBeautifyAdapter, private ITransactionEvent
{
    Q_OBJECT

public:
    using RunnerResult = BEAUTIFYDOCUMENT::RunnerResult;

    // The owner outlives it and hears nothing from its destructor.
    KxRunnerController(QObject* parent, KxRunnerControllerAdapter& owner, KxView& view,
                       const RecognitionSnapshot* snapshot = nullptr);
    ~KxRunnerController() override;

    void loadSnapshot(const RecognitionSnapshot* snapshot);

    // Asks for what is missing. A match that is known is told again, inside the call.
    void startRequests(int pageIndex, const QString& feature, const QJsonObject& recParams);
    void requestRecognition(const QJsonObject& recParams);
    void requestMasterInfo();
    void requestMatch();
    void cancelRecognition();
    void cancelMatch();
    void resetAll();
    bool checkSlideSwitched(); // when it has, all is reset and the owner told
    bool canRecognize() const;

    void requestRecCache(const QString& callback);
    void uploadForRecCache();

    // They stand over the match's own parameters.
    void setExtParams(const QVariantMap& parameters) { m_extParams = QJsonObject::fromVariantMap(parameters); }
    bool hasFeature(const QString& name, bool only) const;
    QString usedStyleCatTdx() const;

    void adviseTransactionSink();
    void unadviseTransactionSink();
    void countApplyStep() { m_maxApplySteps = ++m_applySteps; }
    int applySteps() const { return m_applySteps; } // own applies in effect: the last steps of the undo list
    int maxApplySteps() const { return m_maxApplySteps; }
    // A new recognition must see the user's own slide: the applies are undone until it has ended, and the application
    // is locked that long.
    void beginOwnEdit();
    void endOwnEdit();
    bool isInOwnEdit() const { return m_ownEditSteps.has_value(); }

    _Presentation* currentPresentation() override; // null once it is closed
    _Slide* currentSlide() override;
    QString buildReplaceInfo(int slideId) override;
    QString pathId() override;
    QString runnerName() override;
    bool isUploadReady(bool force) override;

    KxView* view() const;
    IKView* coreView() const; // both are null once the view has gone
    int slideIndex() const { return m_slideIndex; }
    bool hasSlideContent() const { return m_hasSlideContent; }
    bool hasUserText() const { return m_hasUserText; }
    QString slideType() const { return m_known.slideType; }
    void setSlideType(const QString& type) { m_known.slideType = type; }
    // Pictures stay whole: the user wants it everywhere, or those of this slide would lose their sense.
    bool deniesCrop() const;
    void allowCropOfPictures() { m_known.hasPicturesToKeepWhole = false; }     // of this slide
    unsigned featureFlags() const { return m_known.featureFlags.value_or(0); } // of SlideFeature
    QVariantMap slideInfo() const { return m_known.slideInfo; }
    QMap<int, QString> shapeUnitTypes() const { return m_known.shapeUnitTypes; }
    QVariantMap imageInfos() const { return m_known.imageInfos; }
    bool imageInfoMerged() const { return m_known.imageInfoMerged; }
    QVariantList cutoutReplacePictures() const;
    QJsonObject replaceInfo() const { return m_known.replaceInfo; }
    void setReplaceInfo(const QJsonObject& info) { m_known.replaceInfo = info; }
    std::optional<RunnerResult> masterInfoState() const { return m_masterInfo.state; } // none before its end
    int matchResultType() const { return m_matchResultType; }
    void setMatchResultType(int type) { m_matchResultType = type; }
    bool isLogoDone() const { return !m_known.logoResult.isEmpty(); }
    QString pendingLogoResult() const { return m_known.logoResult; }
    QString logoCallback() const { return m_known.logoCallback; }
    void setLogoCallback(const QString& callback) { m_known.logoCallback = callback; }

signals:
    void matchResult(BEAUTIFYDOCUMENT::RunnerResult result, const QJsonDocument& reply);
    void requestRecFinished(BEAUTIFYDOCUMENT::RunnerResult result);
    void requestMasterInfoFinished(BEAUTIFYDOCUMENT::RunnerResult result);

private:
    template<class Runner>
    struct Request {
        Runner* runner = nullptr;          // while it is under way
        std::optional<RunnerResult> state; // once it has ended

        bool isDue() const { return !runner && !state; }
        bool hasSucceeded() const { return state == RunnerResult::Success; }
        bool hasFailed() const { return state && !hasSucceeded(); }
        // Nothing more is heard of the runner. Answers whether there was one.
        bool end(std::optional<RunnerResult> result)
        {
            state = result;
            if (!runner)
                return false;
            runner->disconnect(runner->parent());
            std::exchange(runner, nullptr)->deleteLater(); // it may be the sender
            return true;
        }
    };

    // What is known of the slide.
    struct Knowledge {
        BEAUTIFYDOCUMENT::RecognitionStore store;
        QString slideType;
        std::optional<unsigned> featureFlags;
        QVariantMap slideInfo;
        QMap<int, QString> shapeUnitTypes;
        QVariantMap matchParams;
        QJsonDocument matchReply;
        QJsonObject replaceInfo;
        KxSlideImagesInfos images;
        QVariantMap imageInfos; // by shape ids
        bool imageInfoMerged = false;
        bool hasPicturesToKeepWhole = false;
        ImgCutoutInfo cutout;
        QString logoResult;
        QString logoCallback;
    };

    void start() override;
    void undo(int steps) override;
    void resetAfterUserEdit();
    void onUploadRequestFinished(bool failed, const QString& callback, const QString& structureKey,
                                 const QString& slideObjKey) override;

    _Slide* slideToAskFor(); // null when the view shows another one, or none
    void readSlideState();
    void reportFailure(const char* type, RunnerResult result);

    void _onRecRequestDone(RunnerResult result, const QJsonDocument& reply);
    bool takeRecognition(_Slide& slide, const QJsonDocument& reply);
    void _onMasterInfoRequestDone(RunnerResult result, const QJsonDocument& reply);
    void requestTopicVector();
    void _onMatchRequestDone(RunnerResult result, const QJsonDocument& reply);
    void _onDenyCropChanged();

    void _collectRecParams(_Slide& slide);
    void _catchMatchExtraParam();
    void tellDenyCrop(); // to the match
    QStringList _collectFeatures(_Slide& slide);
    void _collectSlideInfo(_Slide& slide);
    void _completeExtParams(const QJsonObject& designInfo);

    void requestImageRecognition();
    void _onImageRecRequestDone(const aiapi::ApiResult& result);
    void endImageRecognition();
    void deliverLogoColors(const QJsonArray& schemes);
    bool wantsCutout() const { return hasFeature(QStringLiteral("creativecutout"), true); }
    void requestCreativeCutout();
    void _onImageCreativeCutoutReqFinished(RunnerResult result, const ImgCutoutInfo& info);
    QVariantList _rewriteCutoutSlideInfos() const;

    KxRunnerControllerAdapter& m_owner;
    _Presentation& m_presentation;
    QPointer<IKView> m_coreView;
    QNetworkAccessManager* m_network;

    int m_slideIndex = 0;
    bool m_hasSlideContent = false;
    bool m_hasUserText = false;
    Knowledge m_known;

    int m_pageIndex = -1; // of the match that is wanted; -1: none is
    QString m_feature;
    QJsonObject m_extParams;
    int m_matchResultType = -1;

    Request<KxRecognizeRunner> m_recognition;
    Request<KxMasterInfoRunner> m_masterInfo;
    Request<KxTopicVectorRecognizeRunner> m_topic;
    Request<KxImageRecognizeRunner> m_imageRecognition;
    Request<KxImageCutoutRunner> m_cutout;
    Request<KxMatchRunner> m_match;
    KxGetSlidesColors m_logoColors;

    int m_applySteps = 0;
    int m_maxApplySteps = 0;
    std::optional<int> m_ownEditSteps; // undone for the time of a recognition
};
