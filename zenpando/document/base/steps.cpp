#include "zenpando/document/base/steps.h"

#include "zenpando/core/kundotransactionguard.h"

#include "host/document/presentation.h"
#include "host/runtime/language.h"

#include <QCoreApplication>
#include <QScopedValueRollback>

namespace BEAUTIFYDOCUMENT
{

namespace
{

bool eventsArePassing = false;

}

QString stepName(Step step)
{
    constexpr auto host = "pando_pandouil";
    constexpr auto module = "zenpando_translate";
    switch (step) {
    case Step::PageSetup:
        return ovrt::kCachedTr(host, "Page Setup");
    case Step::DesignTemplate:
        return ovrt::kCachedTr(host, "Design Template");
    case Step::BeautifyDocument:
        return ovrt::kCachedTr(module, "beautify special document", "ZenPando_BeautifySpecialDocument");
    case Step::DiagramStyle:
        return ovrt::kCachedTr(module, "change diagram style", "ZenPando_ChangeDiagramStyle");
    case Step::DiagramItemCount:
        return ovrt::kCachedTr(module, "change diagram num", "ZenPando_ChangeDiagramNum");
    case Step::IntelligentLayout:
        return ovrt::kCachedTr(module, "intelligent layout", "ZenPando_OnlineIntelligentLayout");
    case Step::ChangeLayout:
        return ovrt::kCachedTr(module, "change layout", "ZenPando_OnlineChangeLayout");
    case Step::ChangeTheme:
        return ovrt::kCachedTr(module, "ChangeTheme", "ZenPando_ChangeTheme");
    case Step::NewSlide:
        return ovrt::kCachedTr("pando_pandocore", "New Slide");
    case Step::BeautifySingleSlide:
        return ovrt::kCachedTr(module, "BeautifySingleSlide", "ZenPando_BeautifySingleSlide");
    }
    return {};
}

HRESULT inStep(_Presentation& presentation, Step step, const std::function<HRESULT()>& edit)
{
    return inStep(presentation, stepName(step), edit);
}

HRESULT inStep(_Presentation& presentation, const QString& name, const std::function<HRESULT()>& edit)
{
    if (eventsArePassing)
        return E_FAIL;
    KUndoTransactionGuard guard(presentation.transactionTool(), name);
    const HRESULT code = edit();
    if (failed(code))
        return code;
    guard.setSuccess();
    const HRESULT finished = guard.finish();
    return failed(finished) ? finished : code;
}

bool letEventsPass(_Presentation& presentation)
{
    const std::weak_ptr<const void> life = presentation.transactionTool().life();
    const QScopedValueRollback<bool> passing(eventsArePassing, true);
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    return !life.expired() && !presentation.isClosed();
}

} // namespace BEAUTIFYDOCUMENT
