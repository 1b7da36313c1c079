#include "zenpando/document/base/steps.h"

#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/document/base/passing_events.h"

#include "host/document/presentation.h"
#include "host/runtime/language.h"

#include <QApplication>
#include <QScopedValueRollback>
#include <QWidget>

namespace BEAUTIFYDOCUMENT
{

namespace
{

bool eventsArePassing = false;

class InputFilter : public QObject
{
public:
    explicit InputFilter(const QWidget& window)
        : m_window(window)
    {
        qApp->installEventFilter(this);
    }

private:
    bool eventFilter(QObject* object, QEvent* event) override
    {
        switch (event->type()) {
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonRelease:
        case QEvent::MouseButtonDblClick:
        case QEvent::Wheel:
        case QEvent::KeyPress:
        case QEvent::KeyRelease:
        case QEvent::Shortcut:
        case QEvent::ShortcutOverride:
        case QEvent::InputMethod:
        case QEvent::ContextMenu:
        case QEvent::Close:
        case QEvent::DragEnter:
        case QEvent::Drop:
            break;
        default:
            return false;
        }
        const auto* widget = qobject_cast<QWidget*>(object);
        const bool isLost = widget && widget->window() != &m_window;
        if (isLost)
            event->ignore(); // windows stay open
        return isLost;
    }

    const QWidget& m_window;
};

// Answers whether the document is still there.
bool processEvents(_Presentation& presentation, QEventLoop::ProcessEventsFlags flags)
{
    const std::weak_ptr<const void> life = presentation.transactionTool().life();
    const QScopedValueRollback<bool> passing(eventsArePassing, true);
    QCoreApplication::processEvents(flags);
    return !life.expired() && !presentation.isClosed();
}

} // namespace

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
    return processEvents(presentation, QEventLoop::ExcludeUserInputEvents);
}

bool letEventsPass(_Presentation& presentation, const QWidget* window)
{
    if (!window || !window->isVisible())
        return letEventsPass(presentation);
    const InputFilter filter(*window);
    return processEvents(presentation, QEventLoop::AllEvents);
}

} // namespace BEAUTIFYDOCUMENT
