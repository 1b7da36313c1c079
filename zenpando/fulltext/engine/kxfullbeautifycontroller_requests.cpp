// The smaller things that the page asks for besides a pass.
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"

#include "host/document/presentation.h"
#include "host/drawing/slidepainter.h"
#include "zenpando/fulltext/engine/fullbeautifyrequests.h"
#include "zenpando/fulltext/engine/kxfulltextslideinstance.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"
#include "zenpando/web/utils/telemetry.h"

// Without a slideIndex everything is reset: both working copies, the running tasks, the plans and
// the requests. With one, the same is undone for that slide and the tasks go on. A negative index
// changes nothing and still counts as success.
HRESULT KxFullBeautifyController::restoreSlide(const QVariantMap& parameters)
{
    if (!parameters.contains(QStringLiteral("slideIndex"))) {
        for (KxDirtyDocument* copy : {m_priorWorkingCopy.get(), m_workingCopy.get()})
            if (copy)
                copy->clearDirtySlides();
        stop();
        for (const auto& [slide, instance] : m_instances)
            instance->deletePlan();
        m_plan = {};
        // The empty list here goes with the reset of everything, not with a reset of no slide.
        m_requests->forgetSlides({});
        return S_OK;
    }
    const int slide = slideIndexOf(parameters);
    if (slide < 0)
        return S_OK;
    for (KxDirtyDocument* copy : {m_priorWorkingCopy.get(), m_workingCopy.get()})
        if (copy)
            copy->removeDirtySlide(slide);
    // The instance may have been released once the slide was finished, so its absence is normal.
    if (KxFullTextSlideInstance* instance = slideInstance(slide)) {
        instance->deletePlan();
        instance->resetTemplatePageIndex();
    }
    m_requests->forgetSlides({slide});
    return S_OK;
}

// Takes back just the inserted slides. Unlike restoreSlide it leaves the plan and the template
// page alone, and a negative index is an error.
HRESULT KxFullBeautifyController::restoreDownloadSlide(const QVariantMap& parameters)
{
    const int slide = slideIndexOf(parameters);
    if (slide < 0)
        return E_FAIL;
    for (KxDirtyDocument* copy : {m_workingCopy.get(), m_priorWorkingCopy.get()})
        if (copy)
            copy->undoInsertedSlides(slide);
    m_requests->forgetSlides({slide});
    return S_OK;
}

HRESULT KxFullBeautifyController::stopIfNotApplying()
{
    // m_isApplying is true while slides are being written, from onSlideBeautifyAllFinished to
    // endApplyStep.
    return m_isApplying ? E_FAIL : stop();
}

bool KxFullBeautifyController::exportWorkingSlideImage(int slide, const QString& path)
{
    // Looks for a copy that already exists. A slide not yet changed gives false and no file.
    _Slide* copy = m_workingCopy ? m_workingCopy->existingDirtySlide(slide) : nullptr;
    return copy && !m_pageSize.isEmpty() && succeeded(drawing::exportSlide(*copy, path, "png", m_pageSize));
}

void KxFullBeautifyController::postPageEvent(const QVariantMap& parameters)
{
    EventArgs args;
    const QVariantMap properties = parameters.value(QStringLiteral("props")).toMap();
    // Values are sent as text. A list or map among them has no text form and arrives empty.
    for (auto one = properties.begin(); one != properties.end(); ++one)
        args.insert(one.key(), one.value().toString());
    if (!m_documentKey.isEmpty())
        args.insert(QStringLiteral("path_id"), m_documentKey);
    postTelemetryEvent(parameters.value(QStringLiteral("eventName")).toString(), args);
}
