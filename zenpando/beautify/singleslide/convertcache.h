// What has been found out about slides: the tree of their content and the small copy that was uploaded. Whoever comes
// back to a slide that nobody has edited since takes both from here. Entries compare the revisions of the slide, its
// charts, its layout and its master; nobody has to tell them of a change.
#pragma once

#include "zenpando/convert/slide/iconvertctrl.h"

#include <QObject>

#include <functional>
#include <memory>
#include <vector>

class _Presentation;
class _Slide;

// One slide. Workers share it and keep it while they need it, whatever becomes of its place in the cache.
class ConvertCacheEntry : public QObject
{
    Q_OBJECT

public:
    enum class Stage { Needed, Running, Done };

    ConvertCacheEntry(_Slide& slide, std::shared_ptr<slide_convert::IConvertCtrl> conversion);

    // Needed again after an edit, also one that came while the step was running, and after a failure.
    Stage recognition() const;
    Stage upload() const; // also after a day: the file is gone then
    bool isUploaded() const { return m_wasUploaded; } // whatever has happened since, also while it is sent again
    bool isUpToDate() const; // nobody has edited the slide since both steps began

    void startRecognize(const slide_convert::ConvertParams& context);
    void startUpload(const slide_convert::ConvertParams& context, bool keepsStandardLayouts);
    // An edit that leaves the slide's content as the service knows it: what was found out stays in force.
    void keepOver(const std::function<void()>& edit);

    QString runId() const { return m_runId; } // of the content that was recognised last; empty before
    slide_convert::IConvertCtrl& conversion() const { return *m_conversion; }

signals:
    void recognizerFinish(bool ok);
    void uploadFinish(bool ok);

private:
    struct Step {
        quint64 revision = 0; // of the slide when the step began
        bool isRunning = false;
        bool isGood = false;
    };

    quint64 slideRevision() const; // 0 once the slide is gone
    Stage stageOf(const Step& step) const;

    _Slide* m_slide;
    std::weak_ptr<const void> m_presentationLife;
    std::shared_ptr<slide_convert::IConvertCtrl> m_conversion;
    Step m_recognition;
    Step m_upload;
    bool m_wasUploaded = false;
    qint64 m_uploadTime = 0; // ms since the epoch
    QString m_runId;
};

class ConvertCache : public QObject
{
    Q_OBJECT

public:
    static ConvertCache* instance(); // null once the module is unloaded
    explicit ConvertCache(int maxCost = 40, QObject* parent = nullptr);

    std::shared_ptr<ConvertCacheEntry> find(const _Slide& slide); // null when nothing is known of it
    std::shared_ptr<ConvertCacheEntry> obtain(_Slide& slide);

    // True without a slide, and while the step is running.
    bool needRecognize(const _Slide* slide);
    bool needUpload(const _Slide* slide);

    void removeDocument(quint32 documentId);
    // Those of a document that were edited since, except for one slide: its controller has its originals.
    void dropChangedSlides(quint32 documentId, int keptSlideId);

    // The slides that were used least recently go first.
    void setMaxCost(int slides);
    int maxCost() const { return m_maxCost; }

private slots:
    void onDocumentDestroy(_Presentation* presentation);
    void onBeautifyReduceMemory();

private:
    struct Slot {
        quint32 documentId;
        int slideId;
        std::shared_ptr<ConvertCacheEntry> entry;
    };

    std::vector<Slot> m_slots; // the one that was used last comes last
    int m_maxCost;
};
