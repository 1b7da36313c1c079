/*
 * Paints a picture of each scheme on a hidden copy of the slide, one per turn of the event loop.
 * markTags tags the copy and queues runScheme, which queues itself again until the schemes run
 * out, then drops the copy and emits ended.
 */
#include "zenpando/beautify/identify/arrange/diagramoperate.h"

#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/units/recognized_units.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/drawing/slidepainter.h"

#include <QTimer>

namespace identify::exten
{

DiagramOperate::DiagramOperate(std::unique_ptr<KxDiagramDirtyDocument> workingCopy, _Slide& slide,
                               const diagram::Diagram& diagram, const layout::Schemes& schemes)
    : m_workingCopy(std::move(workingCopy))
    , m_source(&slide)
    , m_diagram(diagram)
    , m_schemes(schemes)
{
}

_Slide* DiagramOperate::findSourceSlide() const
{
    return m_source.isUnchanged() ? m_source.slide() : nullptr;
}

void DiagramOperate::markTags()
{
    // Repeats the finished pictures for a listener that came late; work under way is not started
    // twice.
    for (const QString& name : m_images.keys())
        emit finished(name);
    if (m_work)
        return;
    m_work.emplace(QStringLiteral("the pictures of arrangements"));
    // Queued before tagging, so a failed copy still leads to failed for each scheme and then to
    // ended.
    QTimer::singleShot(0, this, &DiagramOperate::runScheme);

    _Slide* source = m_source.slide();
    _Slide* copy = source && m_workingCopy ? m_workingCopy->dirtySlideOf(*source) : nullptr;
    const auto tag = [&] {
        return tagRecognizedDiagram(*copy, recognizedUnitsOf(m_diagram), RecognizedBy::LocalRules);
    };
    if (copy && succeeded(BEAUTIFYDOCUMENT::inStep(copy->presentation(), QStringLiteral("mark tag"), tag)))
        m_workingSlide = copy;
}

void DiagramOperate::runScheme()
{
    if (lastSchemeReached()) {
        m_workingSlide = nullptr;
        m_workingCopy.reset();
        m_work.reset();
        emit ended();
        return;
    }
    // Queued before painting, so a scheme that fails doesn't stop the rest. Destroying this object
    // cancels it.
    QTimer::singleShot(0, this, &DiagramOperate::runScheme);
    const layout::Scheme& scheme = m_schemes[m_next++];
    const QImage image = paint(scheme);
    if (image.isNull()) {
        emit failed(scheme.name);
        return;
    }
    if (!m_images.contains(scheme.name))
        m_images.insert(scheme.name, image);
    emit finished(scheme.name);
}

QImage DiagramOperate::paint(const layout::Scheme& scheme) const
{
    if (!m_workingSlide)
        return {};
    // Must be declared before the scheme is applied: it ends after the picture is painted, and the
    // next scheme finds the copy as it was.
    const KUndoTransactionGuard takenBack(m_workingSlide->presentation().transactionTool(),
                                          QStringLiteral("diagram extend"));
    if (!succeeded(applySchemeToSlide(*m_workingSlide, m_diagram, scheme)))
        return {};
    return drawing::paintSlide(*m_workingSlide, layout::onePixelForEachPoint);
}

} // namespace identify::exten
