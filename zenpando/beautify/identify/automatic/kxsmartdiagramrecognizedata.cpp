/*
 * Takes one slide through identification and tells later whether the answer still holds. The
 * constructor loads the shapes into records and lets go of the slide, so runPass works on records
 * alone. readTags is the other way to fill the diagrams, and it needs the slide again. Afterwards
 * wasTouched and fitsSlide compare revisions of the slide with those noted at loading.
 */
#include "zenpando/beautify/identify/automatic/kxsmartdiagramrecognizedata.h"

#include "zenpando/beautify/identify/pass/unittypeidentify.h"
#include "zenpando/document/base/tag_keys.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"

#include <QElapsedTimer>

using namespace BEAUTIFYDOCUMENT;
using namespace identify::diagram;

namespace
{

// Grows with each edit of the slide, and of what it takes its look from.
quint64 revisionOf(const _Slide& slide)
{
    return slide.presentation().models().revision(*slide.part()) + slide.lookRevision();
}

bool isOfTemplateDiagram(Shape& shape)
{
    const Tags& tags = shape.tags();
    const QString templateIndex = tags.value(TagKey::templateIndex);
    // A shape counts only with an index other than recognizedTemplateIndex and an underscore in
    // its unit type. One tag alone isn't enough.
    return !templateIndex.isEmpty() && templateIndex.toInt() != recognizedTemplateIndex &&
           tags.value(TagKey::unitType).contains(QLatin1Char('_'));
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
    // From here on the identification holds no pointer to the slide, which must not be reached
    // from the thread of the pass.
    identify.releaseSlide();
    const ShapeIdMap shapes = collectSlideShapeIdMap(slide);
    // identifyDiagrams leaves out records that are set apart, so the marks have to be there before
    // the pass starts.
    for (OriginalShape* record : identify.shapes.list())
        record->isSetApart = isOfTemplateDiagram(*shapeOfId(shapes, record->id));
}

bool KxSmartDiagramRecognizeData::readTags(_Slide& slide)
{
    const ShapeIdMap shapes = collectSlideShapeIdMap(slide);
    Diagrams tagged;
    identify.identifySubset(tagged, shapes);
    // One diagram with a doubled unit discredits the tags of the whole slide. The diagrams held so
    // far stay as they were.
    if (tagged.empty() || std::ranges::any_of(tagged, hasUnitTwice))
        return false;
    // Only the first one is arranged: where the slide has a template's as well, that shall be the user's own.
    std::ranges::stable_partition(
        tagged, [&](const Diagram& diagram) { return !diagram.sections.front().shapes.front()->isSetApart; });
    diagrams = std::move(tagged);
    return true;
}

void KxSmartDiagramRecognizeData::runPass()
{
    QElapsedTimer timer;
    timer.start();
    identify.identifyDiagrams(diagrams);
    if (diagrams.empty() && m_keepRejected)
        takeBestRejected();
    // Comes after the fallback, so that a diagram taken from the rejected ones gets its units too.
    std::ranges::transform(diagrams, std::back_inserter(units), recognizedUnitsOf);
    elapsedMs = timer.elapsed();
}

// A doubtful diagram will do when the slide has little else: a title, perhaps.
void KxSmartDiagramRecognizeData::takeBestRejected()
{
    // The one extra shape is the title: a diagram of 7 shapes is taken on a slide of 8, but not on
    // one of 9.
    if (identify.rejected.empty() || identify.rejected.front().allShapes().size() + 1 < identify.shapes.size())
        return;
    diagrams.push_back(identify.rejected.front());
    // A candidate can be rejected before the pass gives out unit types, so they are set here.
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
    // During an open step the new revision isn't noted, so the first call after the step still
    // compares.
    if (revision == m_fittingRevision || slide->presentation().transactionTool().depth() > 0)
        return true;
    if (!m_slide.isUnchanged())
        return false;
    // Spares the next call the comparison. Loaded at 10 and found unchanged at 12, the result
    // fits, while wasTouched still says true because m_loadedRevision stays at 10.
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
    // The runnable gives up its own reference here, so it doesn't keep the data alive after the
    // receivers have been told.
    emit finished(std::exchange(m_data, {}));
}
