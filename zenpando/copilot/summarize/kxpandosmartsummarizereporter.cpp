/*
 * Remembers which slides were made by a summary and reports when one is deleted or its making is
 * undone. The service calls newSlideId() right after the insertion, while the new slide is
 * current; the document's step signals do the rest. A commit clears the pending slide, so
 * newSlideId() has to come after the commit of the inserting step.
 */
#include "zenpando/copilot/summarize/kxpandosmartsummarizereporter.h"

#include "host/document/presentation.h"
#include "host/runtime/language.h"
#include "zenpando/copilot/channel/summarize_reports.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/ksceneevent.h"

#include <QCoreApplication>
#include <QUuid>

using Reporter = KxPandoSmartSummarizeReporter;

namespace
{

uint documentId()
{
    // Zero stands for no document here and for no slide below; newSlideId() refuses both.
    const _Presentation* presentation = getActivePresentation();
    return presentation ? presentation->id() : 0;
}

uint slideId()
{
    const _Slide* slide = BEAUTIFYDOCUMENT::getCurrentSlide();
    return slide ? uint(slide->id()) : 0;
}

} // namespace

Reporter* Reporter::instance()
{
    ZenPandoManager* manager = ZenPandoManager::instance();
    return manager ? manager->service<Reporter>([] { return new Reporter; }) : nullptr;
}

Reporter::KxPandoSmartSummarizeReporter()
{
    const KSceneEvent* steps = ZenPandoManager::instance()->getSceneEvent();
    if (!steps)
        return;
    connect(steps, &KSceneEvent::transactionUndo, this, &Reporter::onTransactionUndo);
    connect(steps, &KSceneEvent::transactionStart, this, &Reporter::onTransactionStart);
    connect(steps, &KSceneEvent::transactionCommit, this, &Reporter::onTransactionCommit);
}

QString Reporter::newSlideId()
{
    const uint document = documentId(), slide = slideId();
    if (document == 0 || slide == 0)
        return {};
    const QString id = QUuid::createUuid().toString(QUuid::Id128);
    // Say slide 256 of document 12 is new: an undo straight away finds 256 pending and reports it,
    // but after one more committed step the pending slide is 0 and an undo reports nothing.
    m_generatedSlides[document][slide] = id;
    m_pendingSlides[document] = slide;
    return id;
}

void Reporter::onTransactionStart()
{
    // Once the step has run, a deleted slide is no longer current, so it is noted beforehand.
    m_slidesAtStart[documentId()] = slideId();
}

void Reporter::onTransactionCommit(const QString& name)
{
    const uint document = documentId();
    m_pendingSlides[document] = 0;
    // Steps are known by name only, so the text compared has to be the translated one.
    if (name == ovrt::kCachedTr("pando_pandouil", "Delete Slide", "WpDELETESLIDE"))
        onReportCommandClick(document, m_slidesAtStart.value(document), "DeleteAiChartSlide");
}

void Reporter::onTransactionUndo()
{
    const uint document = documentId();
    onReportCommandClick(document, m_pendingSlides.value(document), "UndoDeleteAiChartSlide");
}

void Reporter::onReportCommandClick(uint documentId, uint slideId, const QString& command)
{
    // take() removes the entry, so a slide is reported once at most. Slide 0 and slides of other
    // origin have no entry and give an empty id.
    const QString id = m_generatedSlides[documentId].take(slideId);
    if (!id.isEmpty())
        postSummarizeEvent(
            "command_click",
            {{"type", "5"}, {"command", command}, {"slide_id", id}, {"componet", QCoreApplication::applicationName()}});
}
