#include "zenpando/beautify/identify/automatic/kxsmartdiagramrecognizedata.h"

#include "zenpando/beautify/identify/pass/unittypeidentify.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"

#include <QElapsedTimer>

using namespace identify::diagram;

namespace
{

// Grows with each edit of the slide, and of what it takes its look from.
quint64 revisionOf(const _Slide& slide)
{
    return slide.presentation().models().revision(*slide.part()) + slide.lookRevision();
}

} // namespace

KxSmartDiagramRecognizeData::KxSmartDiagramRecognizeData(_Slide& slide, LoadOptions options, bool keepRejected)
    : docId(slide.presentation().id())
    , slideId(slide.id())
    , identify(&slide, nullptr, options)
    , m_slide(&slide)
    , m_loadedRevision(revisionOf(slide))
    , m_fittingRevision(m_loadedRevision)
    , m_keepRejected(keepRejected)
{
    identify.loadShapes();
    identify.releaseSlide();
}

void KxSmartDiagramRecognizeData::runPass()
{
    QElapsedTimer timer;
    timer.start();
    identify.identifyDiagrams(diagrams);
    if (diagrams.empty() && m_keepRejected)
        takeBestRejected();
    std::ranges::transform(diagrams, std::back_inserter(units), recognizedUnitsOf);
    elapsedMs = timer.elapsed();
}

// A doubtful diagram will do when the slide has little else: a title, perhaps.
void KxSmartDiagramRecognizeData::takeBestRejected()
{
    if (identify.rejected.empty() || identify.rejected.front().allShapes().size() + 1 < identify.shapes.size())
        return;
    diagrams.push_back(identify.rejected.front());
    UnitTypeIdentify(diagrams).identify();
}

bool KxSmartDiagramRecognizeData::wasTouched() const
{
    const _Slide* slide = m_slide.slide();
    return !slide || revisionOf(*slide) != m_loadedRevision;
}

bool KxSmartDiagramRecognizeData::fitsSlide()
{
    const _Slide* slide = m_slide.slide();
    if (!slide)
        return false;
    const quint64 revision = revisionOf(*slide);
    if (revision == m_fittingRevision || slide->presentation().transactionTool().depth() > 0)
        return true;
    if (!m_slide.isUnchanged())
        return false;
    m_fittingRevision = revision;
    return true;
}

KxSmartDiagramRecognize::KxSmartDiagramRecognize(RecognizeDataPointer data)
    : m_data(std::move(data))
{
}

void KxSmartDiagramRecognize::run()
{
    m_data->runPass();
    emit finished(std::exchange(m_data, {}));
}
