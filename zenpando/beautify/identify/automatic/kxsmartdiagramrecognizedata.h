// One identification of a slide, and what it found. It is loaded on the UI thread; while the pass runs on another one,
// nothing else touches the identification and its diagrams.
#pragma once

#include "zenpando/beautify/identify/identify.h"
#include "zenpando/document/slides/slidereference.h"
#include "zenpando/document/units/recognized_units.h"

#include "host/base/threadpool.h"

#include <QSharedPointer>

class KxSmartDiagramRecognizeData : public QObject
{
    Q_OBJECT

public:
    explicit KxSmartDiagramRecognizeData(_Slide& slide, identify::diagram::LoadOptions options = {},
                                         bool keepRejected = false);

    // The diagrams that the tags of its shapes tell of. False when there are none, or when edits have made them untrue.
    bool readTags(_Slide& slide);
    void runPass(); // on any one thread

    bool wasTouched() const; // in any way, also by a step that was cancelled
    // The slide holds what it held. While a step is open it counts as that: the step may be working with this result.
    bool fitsSlide();
    bool isClosed() const { return m_slide.isClosed(); }

    const quint32 docId;
    const int slideId;
    identify::diagram::Identify identify;
    identify::diagram::Diagrams diagrams; // they point into the identification
    // The same for units and tags. Empty when the diagrams were read from tags: those say more.
    std::vector<RecognizedDiagram> units;
    qint64 elapsedMs = 0;

private:
    void takeBestRejected();

    SlideReference m_slide;
    quint64 m_loadedRevision;
    quint64 m_fittingRevision;
    bool m_keepRejected;
};

using RecognizeDataPointer = QSharedPointer<KxSmartDiagramRecognizeData>;
Q_DECLARE_METATYPE(RecognizeDataPointer)

class KxSmartDiagramRecognize : public KRunnable
{
    Q_OBJECT

public:
    explicit KxSmartDiagramRecognize(RecognizeDataPointer data);
    void run() override;

signals:
    void finished(const RecognizeDataPointer& data);

private:
    RecognizeDataPointer m_data;
};
