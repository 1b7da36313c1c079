/*
 * Chooses the slides of a run and sees to it that the run ends once. beginRun cuts off the run
 * before, collects references to the slides and holds the open work; finishRecognition silences
 * the runners and signals in a later turn. The run's number tells a queued end of an abandoned run
 * from that of the current one.
 */
#include "zenpando/beautify/recognition/tagging/markingtagbase.h"

#include "zenpando/beautify/identify/cell_grid.h"
#include "zenpando/beautify/identify/identify.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/slides/slide_tests.h"
#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/web/utils/kxnetworkmanager.h"

#include "host/document/presentation.h"

using namespace BEAUTIFYDOCUMENT;
using namespace identify::diagram;

namespace beautify_ai_recognize
{

namespace
{

// Looks at the first diagram only. If a unit occurs in it twice, all its section shapes lose their
// family tags; ids not found on the slide are passed over.
void untagBrokenDiagram(_Slide& slide, Identify& loaded)
{
    const ShapeIdMap shapes = collectSlideShapeIdMap(slide);
    Diagrams diagrams;
    loaded.identifySubset(diagrams, shapes);
    if (diagrams.empty() || !hasUnitTwice(diagrams.front()))
        return;
    for (const OriginalShape* record : diagrams.front().sectionShapes())
        if (Shape* shape = shapeOfId(shapes, record->id))
            KBeautifyShapeUnit(shape).clearTags(TagsToClear::Family);
}

bool inspectSlideForRecognition(_Slide& slide, bool skipsTagged)
{
    Identify identification(&slide, nullptr, {.dropShapesUnderGroups = false});
    identification.loadShapes();
    if (isCellGridSlide(identification) || !slideHasContent(&slide))
        return false;
    // Decided before the untagging, which could make a fully tagged slide look incomplete. Slides
    // that are hidden or skipped are untagged all the same.
    const bool takesPart = isSlideVisible(slide) && !(skipsTagged && isCompletelyBeautifiedSlide(slide));
    untagBrokenDiagram(slide, identification);
    return takesPart;
}

std::vector<SlideReference> collectRecognizeSlides(_Presentation& presentation, const std::vector<int>& numbers,
                                                   bool skipsTagged)
{
    std::vector<_Slide*> wanted = numbers.empty() ? presentation.slides().all() : std::vector<_Slide*>();
    // Unknown numbers and repeats are dropped: of {3, 3, 99} in a deck of ten, slide 3 is left,
    // once.
    for (const int number : numbers)
        if (_Slide* slide = presentation.slides().item(number); slide && std::ranges::count(wanted, slide) == 0)
            wanted.push_back(slide);
    std::vector<SlideReference> slides;
    for (_Slide* slide : wanted)
        if (inspectSlideForRecognition(*slide, skipsTagged))
            slides.emplace_back(slide);
    return slides;
}

} // namespace

MarkingTagBase::MarkingTagBase(QObject* parent, DurationMap* durations)
    : IRecognizeMarkingTag(parent)
    , m_durations(durations)
{
}

bool MarkingTagBase::beginRun(_Presentation* presentation, const std::vector<int>& numbers, Tagged tagged)
{
    releaseRunners();
    m_work.reset();
    // With a new number, an end of the earlier run that is still queued drops itself.
    ++m_run;
    m_presentation = presentation;
    m_slides.clear();
    if (presentation)
        m_slides = collectRecognizeSlides(*presentation, numbers, tagged == Tagged::Skip);
    m_isRunning = !m_slides.empty();
    if (m_isRunning)
        m_work.emplace(QStringLiteral("the recognition of slides"));
    return m_isRunning;
}

_Presentation* MarkingTagBase::presentation() const
{
    // Asks the first slide's reference first, so that the plain pointer isn't handed out after the
    // presentation is closed.
    return m_slides.empty() || m_slides.front().isClosed() ? nullptr : m_presentation;
}

void MarkingTagBase::finishRecognition(bool ok)
{
    if (!std::exchange(m_isRunning, false))
        return;
    releaseRunners();
    // In a turn of its own: no runner is at work when the owner deletes all this.
    const auto tell = [this, ok, run = m_run] {
        if (run != m_run)
            return;
        // Before the signal, since this object may be gone after it. The presentation is tested
        // anew because it may have closed since the end was queued.
        m_work.reset();
        emit addSlideFinish(ok && presentation());
    };
    QMetaObject::invokeMethod(this, tell, Qt::QueuedConnection);
}

QNetworkAccessManager* MarkingTagBase::networkManager()
{
    return KxNetworkManager::instance()->networkAccessManager();
}

void MarkingTagBase::releaseRunners()
{
    for (KxRunnerBase* runner : findChildren<KxRunnerBase*>(QString(), Qt::FindDirectChildrenOnly)) {
        // Disconnected first, so that nothing a runner still emits reaches this object.
        runner->disconnect(this);
        runner->release();
    }
}

} // namespace beautify_ai_recognize
