/*
 * Applies downloaded stripe templates, either as an animation of the selected items, to a diagram
 * named by its key, or as a change of a diagram that the base class carries out. The member
 * m_applyMode tells these apart: start sets it before parsing and downloading, and the overrides
 * for parsing, applying and failure branch on it. ApplyMode::None stands for the base's own work,
 * so the mode is put back when an apply ends and before changeDiagram.
 */
#include "zenpando/effects/stripe/kstripeenumerationdataservice.h"

#include "zenpando/beautify/pageapi/slide_replacement.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/ksceneevent.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/effects/animation/service/demoslides.h"
#include "zenpando/effects/stripe/stripediagram.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"

using namespace BEAUTIFYDOCUMENT;

KStripeEnumerationDataService* ZenPandoManager::getStripeEnumerationDataService()
{
    return service<KStripeEnumerationDataService>([] { return new KStripeEnumerationDataService; });
}

KStripeEnumerationDataService::KStripeEnumerationDataService(QObject* parent)
    : KOnlineDiagramDataService(parent)
    , m_demo(new DemoSlides(this))
{
    // A demo that fails is reported by the same signal as a failed template download.
    connect(m_demo, &DemoSlides::failed, this, &KStripeEnumerationDataService::downloadTemplateFailed);
}

void KStripeEnumerationDataService::startSmartAnimApply(const QVariantMap& record, const QVariantList& files,
                                                        const QString& diagramKey, QObject* asker)
{
    start(ApplyMode::SelectedItems, record, files, diagramKey, asker);
}

void KStripeEnumerationDataService::startStripeEnumApply(const QVariantMap& record, const QVariantList& files,
                                                         const QString& diagramKey, QObject* asker)
{
    start(ApplyMode::Diagram, record, files, diagramKey, asker);
}

void KStripeEnumerationDataService::start(ApplyMode mode, const QVariantMap& record, const QVariantList& files,
                                          const QString& diagramKey, QObject* asker)
{
    beginRequest(false, asker);
    m_changeKind = DiagramChangeKind::None;
    // Has to be set before parseTemplateInfo below, which reads the record differently for each
    // mode.
    m_applyMode = mode;
    // The target is noted now, as a slide reference and shape ids, because the selection may
    // change while files are downloaded.
    m_target = {SlideReference(getCurrentSlide()), diagramKey, {}};
    for (const Shape* shape : getSelectionShapeRange())
        m_target.shapes.append(shape->id());
    // A record that can't be read starts no download.
    if (!parseTemplateInfo(record) || !downloadOrFetchFileInfo(files, currentTemplateId()))
        queueFailure(); // the page waits for an end
}

void KStripeEnumerationDataService::showDemoSlides(const QString& url, const QString& md5, QObject* asker)
{
    m_demo->play(url, md5, asker);
}

HRESULT KStripeEnumerationDataService::changeDiagram(const DiagramRequest& request)
{
    m_applyMode = ApplyMode::None; // the last one may have ended without an apply
    return KOnlineDiagramDataService::changeDiagram(request);
}

bool KStripeEnumerationDataService::parseTemplateInfo(const QVariantMap& record)
{
    if (m_applyMode == ApplyMode::None)
        return KOnlineDiagramDataService::parseTemplateInfo(record);
    // A missing map or value ends as 0 here, and so as StripeKind(0).
    const int range = record.value(QStringLiteral("narrExt")).toMap().value(QStringLiteral("range")).toInt();
    m_stripeKind = StripeKind(range);
    const bool isRead = readTemplateRecord(templateInfo(), record, m_screenType);
    templateInfo().sid = templateInfo().tid; // the template is its only slide
    return isRead;
}

bool KStripeEnumerationDataService::applyTemplate()
{
    // The finish signal is sent on success alone; a failure is told by the result.
    if (m_applyMode == ApplyMode::SelectedItems) {
        const bool ok = succeeded(applyStripeSmartAnimation());
        if (ok)
            emit applySmartAnimationFinish();
        return ok;
    }
    if (m_applyMode == ApplyMode::Diagram) {
        // Resolved only now, after the download. If the reference leads to no slide any more, the
        // result is false.
        _Slide* slide = m_target.slide.slide();
        return slide && succeeded(applyStripeTemplate(*slide, m_target.diagramKey, templateInfo().localPath,
                                                      templateInfo().fileKeyDigest, StripeKind::AsTemplate, {}));
    }
    // With no change asked for there is nothing to apply, and that counts as success.
    if (m_changeKind == DiagramChangeKind::None)
        return true;
    // Lives until the function returns, so commit events stay blocked while the base applies the
    // change.
    const KSceneEventBlocker ownSteps(KSceneEvent::BlockCommit);
    return KOnlineDiagramDataService::applyTemplate();
}

// The new diagram takes over how the former one was tinted.
HRESULT KStripeEnumerationDataService::applyDiagramTemplate()
{
    _Slide* slide = m_slide.slide();
    if (!slide)
        return E_FAIL;
    settlePendingEdits(*slide); // a step of its own
    using Name = BEAUTIFYDOCUMENT::Step;
    const Name step = m_changeKind == DiagramChangeKind::Style ? Name::DiagramStyle : Name::DiagramItemCount;
    // The base call may put another key into m_diagramKey, and the tint below is applied by that
    // key. A failed step doesn't restore members, so the former key is put back by hand at the
    // end.
    const QString formerKey = m_diagramKey;
    const HRESULT code = inStep(slide->presentation(), step, [&] {
        keepFoundDiagrams(*slide);
        HRESULT done = KOnlineDiagramDataService::applyDiagramTemplate();
        if (succeeded(done))
            done = reapplyTextTint(*slide, m_diagramKey);
        // Comes after the tint, which could otherwise spoil a contrast that was just fixed.
        if (succeeded(done))
            fixTextContrast(*slide); // what it can't help stays as the design has it
        return done;
    });
    if (failed(code))
        m_diagramKey = formerKey;
    return code;
}

// The page of an animation says so itself.
void KStripeEnumerationDataService::onDownloadFailedWithMessage(const QString& result, const QString& message,
                                                                int downState, int waitTime)
{
    // Changes of a diagram pass on the message and waiting time; the other modes send a bare
    // signal.
    if (m_applyMode == ApplyMode::None)
        KOnlineDiagramDataService::onDownloadFailedWithMessage(result, message, downState, waitTime);
    else
        emit downloadTemplateFailed();
}

void KStripeEnumerationDataService::onApplyTemplateFinish(bool ok)
{
    // Cleared before the base is told. Should that lead to a new request at once, clearing
    // afterwards would wipe out the new mode.
    m_applyMode = ApplyMode::None;
    KOnlineDiagramDataService::onApplyTemplateFinish(ok);
}
