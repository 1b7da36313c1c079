#include "host/shell/builtincommands.h"

#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/runtime/language.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"

OvoCommandId builtInCommand(int, const QString& name)
{
    if (name == QLatin1String("Beautify"))
        return {CommandBeautify, 0};
    if (name == QLatin1String("NewSlide"))
        return {CommandNewSlide, 0};
    if (name == QLatin1String("Symbol"))
        return {CommandSymbol, 0};
    return {};
}

HRESULT HostActionTarget::execute(int id, int parameter, const QVariant& option, IActionTarget* source)
{
    switch (id) {
    case CommandBeautify:
        // Nothing else happens around the call: its steps and locks are the caller's own.
        return source ? source->execute(id, parameter, option, source) : E_FAIL;
    case CommandNewSlide:
        return addSlide();
    default:
        return S_FALSE;
    }
}

HRESULT HostActionTarget::addSlide() const
{
    const KMainWindow* window = m_window ? m_window : kxApp->currentMainWindow();
    _Presentation* presentation = window ? window->activePresentation() : nullptr;
    if (!presentation)
        return E_FAIL;
    if (!presentation->transactionTool().readyForUser())
        return S_FALSE;

    const _Slide* current = presentation->selection().currentSlide();
    UserStep step(presentation->transactionTool(), ovrt::kCachedTr("pando_pandocore", "New Slide", "New Slide"));
    const int code = current && current->layoutCode() != LayoutTitle ? current->layoutCode() : int(LayoutObject);
    const SlideRange added = presentation->slides().add(current ? current->index() + 1 : 0, code);
    if (added.count() == 0)
        return E_FAIL;
    return step.finish(presentation->selection().setSlides(added));
}
