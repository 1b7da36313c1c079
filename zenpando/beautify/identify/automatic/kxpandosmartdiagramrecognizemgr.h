// Looks for a diagram on each slide that the user arrives at, unless tags tell of one, beside the UI thread, and keeps
// one result for a slide until that changes. Features treat what it found like the diagram of a template. It never
// changes a document unasked. UI thread.
#pragma once

#include "zenpando/beautify/identify/automatic/kxsmartdiagramrecognizedata.h"
#include "zenpando/core/services/irecognizeddiagrams.h"

#include "host/base/openwork.h"

#include <optional>

class KxPandoSmartDiagramRecognizeMgr : public QObject, public IRecognizedDiagrams
{
    Q_OBJECT

public:
    static KxPandoSmartDiagramRecognizeMgr* instance(); // null once the application quits
    ~KxPandoSmartDiagramRecognizeMgr() override;

    // Null while there is no result for the slide as it is now. One without diagrams is a result, too.
    KxSmartDiagramRecognizeData* findData(quint32 docId, int slideId);
    KxSmartDiagramRecognizeData* findDataForSlide(const _Slide& slide);
    RecognizedUnit* findRecognizedShape(quint32 docId, int slideId, int shapeId) override;
    void removeSlideResult(quint32 docId, int slideId);

    // On this thread, of any slide, footers included. With keepRejected a doubtful diagram counts when it is nearly all
    // that the slide has.
    void recognizeSlideNow(_Slide& slide, bool keepRejected);

    // Both stand inside the caller's step. The first writes what was found on a slide onto it, or onto a copy that has
    // kept the ids of its shapes; false when nothing was found.
    bool tagRecognizedSlide(quint32 docId, int slideId, _Slide& slide);
    bool markSlideDiagramTags(_Slide& slide); // looks now, if need be; false for a slide that has tags

signals:
    void transUndo(int steps);

public slots:
    void onRecognizeFinished(const RecognizeDataPointer& data, bool announce); // keeps it in place of the slide's other
    void onSelectionSlideChanged();
    void onDocClosed(uint docId);
    void onDocOpen() { onSelectionSlideChanged(); }
    void onTransUndo(int steps);
    void onTransCommit();

private:
    struct SlideKey {
        quint32 docId;
        int slideId;
        auto operator<=>(const SlideKey&) const = default;
    };
    using Runs = std::map<SlideKey, RecognizeDataPointer>;

    KxPandoSmartDiagramRecognizeMgr();
    void onAppQuit();
    void runRecognize();
    void onRunEnded(const RecognizeDataPointer& data);
    void drop(const std::function<bool(KxSmartDiagramRecognizeData&)>& isOutdated); // runs as well as results
    void noteOpenWork();

    QList<SlideKey> m_pending; // a call of runRecognize is queued for each
    Runs m_running;            // what comes back and isn't here any more is outdated
    Runs m_results;
    std::optional<OpenWork> m_work;
};

// Of the slide's shapes, members of groups included: the first value that isn't empty.
QString firstShapeTagValue(_Slide& slide, const QString& key);
// The tags of its shapes tell what diagrams it has. Tags of other things don't count, nor do those that edits have made
// untrue.
bool isSlideTagged(_Slide& slide);
// Where the diagram of the current slide has its units from, for reports: "auto_other", "pomra" or "zq".
QString getDiagramTagSource();
