// Gives whole decks new colours, fonts, a skin or a tidy layout. All work happens on hidden working copies, one task in
// each turn of the event loop; in the end the changed slides go back in one step of the user's presentation.
//
// A page drives it so: startBeautify; apply for a preview, with a picture of each slide and then "isFinished"; then
// setSlideIndexes, setApplyMode and startOnWorkingCopy. Features derive from it, or use KxFullBeautifyControllerTp.
//
// It belongs to its parent or to whoever made it. Listeners may reset or delete it inside its own signals. Slide indexes
// count from 0 and mean the slides as they stood when the working copies were made.
#pragma once

#include "host/base/result.h"
#include "zenpando/beautify/apply/deck/ksliderecognizedata.h"
#include "zenpando/fulltext/engine/colors/mastercolors.h"
#include "zenpando/fulltext/engine/commandplan.h"
#include "zenpando/online/requests/kxrunnerbase.h"
#include "zenpando/theme/template/kxtaskbase.h"
#include "zenpando/theme/template/run/taskqueue.h"

#include <QMap>
#include <QPointer>
#include <QHash>
#include <QSet>
#include <QSize>
#include <QVariantMap>

#include <array>
#include <map>
#include <memory>
#include <vector>

class DocumentOpenHelper;
class FullBeautifyRequests;
class IFullBeautifyPage;
class KRepeatedShapeGroups;
class KUndoTransactionGuard;
class KxDirtyDocument;
class KxFullTextSlideInstance;
class KxMultiRecognizeRunner;
class KxOnlineTemplateDownloadService;
class QIODevice;
class QJsonArray;
class QNetworkAccessManager;
class _Presentation;
class _Slide;
class kxFullTextMatchDownload;

// The application knows that a whole deck is being worked on for as long as any of these lives.
class FullBeautifyMark
{
public:
    FullBeautifyMark();
    ~FullBeautifyMark();
    FullBeautifyMark(const FullBeautifyMark&) = delete;
    FullBeautifyMark& operator=(const FullBeautifyMark&) = delete;
};

class KxFullBeautifyController : public QObject
{
    Q_OBJECT
public:
    explicit KxFullBeautifyController(QObject* parent = nullptr, bool marksApplication = false);
    ~KxFullBeautifyController() override; // an open step is taken back

    // --- What it works on ---
    void setPresentation(_Presentation* presentation);
    void attachActivePresentation(); // when there is none yet
    _Presentation* presentation() const; // null without one, and once it is closed
    void createDirtyDocuments();         // when there are none yet
    KxDirtyDocument* workingCopy() const { return m_workingCopy.get(); }
    KxDirtyDocument* priorWorkingCopy() const { return m_priorWorkingCopy.get(); } // holds tidied slides beside skins
    void setJsApi(QObject* api) { m_jsApi = api; } // the page that drives it, or null; see IFullBeautifyPage
    QObject* jsApi() const { return m_jsApi; }
    IFullBeautifyPage* page() const; // null without one

    void setSlideIndexes(const std::vector<int>& beautifyDone, const std::vector<int>& needBeautify);
    const std::vector<int>& beautifyDone() const { return m_beautifyDone; }
    const std::vector<int>& needBeautify() const { return m_needBeautify; }
    void setApplyMode(bool applies) { m_isApplyMode = applies; } // false: a preview, which writes nothing back
    void setDocumentKey(const QString& key) { m_documentKey = key; }
    void refreshDocumentKey();
    QString documentKey() const { return m_documentKey; }
    QSize pageSize() const { return m_pageSize; } // of the pictures for the page
    QNetworkAccessManager* networkManager() const { return m_network; }

    // --- A pass. Derived controllers change these ---
    virtual bool startBeautify(); // the active presentation, working copies, and designs for the page to offer
    virtual bool setPageSizeParams(const QVariantMap& parameters); // "width", "height"
    virtual HRESULT apply(const QVariantMap& parameters);
    virtual HRESULT restart(const QVariantMap& parameters); // apply after a stop
    virtual HRESULT stop(const QVariantMap& parameters = {}); // what is under way ends without a word
    virtual QString entrance() const { return QStringLiteral("multibeautify"); }
    virtual void updateProgress(double weight, int percent);
    virtual bool hasBeautifiedSlide() const;

    HRESULT startOnWorkingCopy(); // writes the results that the page has chosen, and makes the missing ones
    void resetState();            // as after construction; document key, page size and plan stay
    void clearRunFlags();
    bool isInterrupted() const { return m_isInterrupted; }
    bool isApplying() const { return m_isApplying; } // writing back

    // --- The step of the write-back in the user's presentation ---
    void beginApplyStep(const QString& name); // when none is open
    HRESULT commitApplyStep();
    void endPendingStep(); // takes it back
    bool applyStepState() const { return m_isStepCommitted; }

    // --- Tasks ---
    void pushTask(std::unique_ptr<KxTaskBase> task, bool atFront = false); // dropped while interrupted
    void scheduleTasks(); // those that were prepared begin
    void clearTaskList(); // ends what slides have under way; recognitions and thumbnails go on
    void pushPageMessage(const QJsonObject& message, const QString& function, bool atFront = false);
    void tellPage(const QString& function, const QJsonObject& message); // at once; nothing while interrupted

    // --- Recognition ---
    HRESULT startMultiRecognize(const std::vector<int>& slides);
    // The slides count as recognised, without a reading: for commands that need none.
    HRESULT skipRecognition(const std::vector<int>& slides);
    void clearRecognitionData();
    const SlideRecognitions& recognitions() const { return m_recognitions; }
    QString pageTypeOf(int slide) const; // empty for one that was not recognised

    // --- Slides ---
    void createSlideInstances(const std::vector<int>& slides);
    KxFullTextSlideInstance* slideInstance(int index) const;     // null without one
    void pushSlideInstanceTasks(const std::vector<int>& slides); // they begin with scheduleTasks
    void pushReadySlides();               // their commands, in the order of the slides, whichever answers come first
    void releaseSlideInstance(int index); // its commands and result
    int countFinishedSlides(const std::vector<int>& slides) const;
    bool allSlidesFinished(const std::vector<int>& slides) const;
    // With viewMore the slides take the plan of the job as it is.
    void distributePlanParameters(int kind, const QVariantMap& parameters, const std::vector<int>& slides,
                                  bool viewMore);
    kxFullTextMatchDownload* matcher(int kind) const; // null without one
    static HRESULT exportSlideImage(_Slide* slide, const QSize& size, QIODevice& png);

    // --- For commands and matches ---
    _Presentation* templateFile(const QString& path, const QString& password = {}); // stays open. Null on failure
    void removeTemplateFile(const QString& path);
    void closeTemplateFiles();
    std::shared_ptr<DocumentOpenHelper> layoutApplyContext() const { return m_layoutApplyContext; }
    KRepeatedShapeGroups* repeatedShapes() const { return m_repeatedShapes.get(); } // null without such a pass
    int templatePageIndexOf(int slide) const; // from 1 among the slides of its page type; -1 without one
    void recordTemplatePageIndex(int slide, int index);
    HRESULT applyCopyDesign(_Slide& slide); // slides of one design share its copy, whose colours may change
    void forgetDesignCopies() { m_designCopies.clear(); } // the next pass makes new ones
    MasterColors& colors() { return m_colors; }

    // --- Requests of the page ---
    FullBeautifyRequests& requests() const { return *m_requests; }
    HRESULT restoreSlide(const QVariantMap& parameters);
    HRESULT restoreDownloadSlide(const QVariantMap& parameters);
    HRESULT stopIfNotApplying();
    HRESULT downloadTemplates(const QStringList& ids, const QVariantMap& lists);
    bool exportWorkingSlideImage(int slide, const QString& path);
    void postPageEvent(const QVariantMap& parameters);

signals:
    void interrupted(); // the presentation closes or a slide show runs: what was queued is gone
    void beginApplyTemplate();

protected slots:
    virtual void onSlideFinished(int slideIndex, int status);
    virtual void onSlideAllfinished(const QString& method);
    virtual void onSlideBeautifyAllFinished();
    virtual void onEndApplyTemplate(bool ok);

protected:
    void ensureMatcher(const QVariantMap& parameters);
    void prepareMatchers(const std::vector<int>& slides);
    HRESULT recognizeAndRun(const std::vector<int>& slides); // those of an empty list have finished
    void setUndoText(const QString& text) { m_undoText = text; }
    QString undoText() const { return m_undoText; }
    bool endApplyStep(bool ok); // commits it or takes it back; whether the changes stand
    void addBeautifyDone(int slide) { m_beautifyDone.push_back(slide); }

private:
    friend class KxFullBeautifyMultiRecognizePushTask;
    enum class RecognitionStatus { Requested, NoResult, Recognised };

    bool mayRunTasks(); // asked before each

    // Recognition
    void runMultiSceneMatchRecognize();
    void startNextRecognitionTask();
    void sendRecognition(std::vector<int> slides);
    void onRecRequestDone(KxMultiRecognizeRunner& runner, BEAUTIFYDOCUMENT::RunnerResult result,
                          const QJsonDocument& answer);
    void readRecognition(const QJsonArray& slides);
    void markUnrecognized(const std::vector<int>& slides);
    void dispatchRecognizedSlides(const std::vector<int>& slides);
    bool needsRepeatShapePass(std::vector<int>* sample) const;
    void startRepeatShapePass(const std::vector<int>& sample);
    void extractRepeatedShapes();
    bool allRecognized(const std::vector<int>& slides) const;

    // Apply
    void reportSlideResult(int slideIndex, int status);
    void onUpdateTemplateDownloadProgress(qlonglong received, qlonglong total);
    void onDownloadTemplateSuccessed();
    void onDownloadTemplateFailed();
    void onUpdateInsertSlidesProgress(int inserted, int total);
    void postPageEvents(const QString& event, const QString& total, const std::vector<int>& slides) const;

    std::unique_ptr<FullBeautifyMark> m_mark;
    QNetworkAccessManager* m_network;
    QPointer<QObject> m_jsApi;
    _Presentation* m_presentation = nullptr;
    std::weak_ptr<const void> m_presentationLife;
    std::unique_ptr<KxDirtyDocument> m_workingCopy;
    std::unique_ptr<KxDirtyDocument> m_priorWorkingCopy;

    std::vector<int> m_beautifyDone;
    std::vector<int> m_needBeautify;
    QSize m_pageSize;
    QString m_documentKey;
    QString m_method; // of the present apply
    QString m_undoText;
    CommandPlan m_plan; // of the job

    int m_progressBase = 0; // of the phases that have ended, in percent
    bool m_isInterrupted = false;
    bool m_isApplying = false;
    bool m_isApplyMode = false;
    bool m_isTemplateDownloading = false;
    bool m_isStepCommitted = false;
    std::unique_ptr<KUndoTransactionGuard> m_applyStep;

    slide_theme::TaskQueue m_tasks;
    std::vector<std::unique_ptr<KxTaskBase>> m_waitingTasks;

    SlideRecognitions m_recognitions;
    QMap<int, RecognitionStatus> m_recognitionStatus;
    std::vector<std::vector<int>> m_waitingRecognitions; // slides of each request to come
    QSet<KxMultiRecognizeRunner*> m_recognitionRunners; // under way
    std::unique_ptr<KRepeatedShapeGroups> m_repeatedShapes;
    std::vector<int> m_repeatShapeSample;
    bool m_isRepeatShapePassDone = true;

    std::map<int, std::unique_ptr<KxFullTextSlideInstance>> m_instances;
    std::array<std::unique_ptr<kxFullTextMatchDownload>, 2> m_matchers; // by kind
    std::map<QString, std::unique_ptr<DocumentOpenHelper>> m_templateFiles;
    std::shared_ptr<DocumentOpenHelper> m_layoutApplyContext;

    MasterColors m_colors;
    QHash<int, int> m_designCopies; // ids of masters in the working presentation: the original, the copy

    std::unique_ptr<KxOnlineTemplateDownloadService> m_templateService;
    std::unique_ptr<FullBeautifyRequests> m_requests;
};

void markFullTextBeautified(_Presentation& presentation); // with a tag
