/*
 * Answers whether the document may be edited, and finds the host's frames and commands. The
 * questions about editing combine the active view's mode and state with the slide show state of
 * the presentation. Frames are reached from a presentation, through a search of all main windows,
 * or from a main window through its current subwindow. Missing objects on the way lead to null or
 * to a cautious answer. The one state kept here is the flag for the online layout change.
 */
#include "zenpando/document/base/edit_state.h"

#include "zenpando/document/base/active_document.h"

#include "host/document/presentation.h"
#include "host/shell/ikview.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxsubwindow.h"
#include "zenpando/web/utils/host_access.h"

#include <QVariant>

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

namespace
{

bool g_changesOnlineLayout = false;

int activeViewMode()
{
    // Without a view -1, which lies outside each range of modes tested below, so those tests fail
    // by themselves.
    const IKView* view = getActiveView();
    return view ? view->viewMode() : -1;
}

bool runsSlideShow(const _Presentation& presentation)
{
    return presentation.slideShowState() == 1;
}

KxSubWindow* windowOf(const _Presentation* presentation)
{
    if (!kxApp || !presentation)
        return nullptr;
    // Searches every main window, as the presentation needn't be in the current one. Subwindows of
    // other kinds fail the cast and are passed over.
    for (const KMainWindow* window : kxApp->getMainWindows())
        for (QMdiSubWindow* one : window->getMdiArea()->subWindowList())
            if (auto* subWindow = qobject_cast<KSubWindow*>(one);
                subWindow && &subWindow->presentation() == presentation)
                return subWindow->content();
    return nullptr;
}

QWidget* frameOf(const KMainWindow* window, int frameId)
{
    const KSubWindow* subWindow = window ? window->currentSubWindow() : nullptr;
    return subWindow ? subWindow->content()->frameWidget(frameId) : nullptr;
}

} // namespace

bool isActivePresentationEditable()
{
    const IKView* view = getActiveView();
    const _Presentation* presentation = getActivePresentation();
    // A view is required, a presentation is not; canChangeActivePresentation adds that demand.
    return view && !(presentation && runsSlideShow(*presentation)) && view->targetState() < IKView::NotEditable;
}

bool canChangeActivePresentation()
{
    return getActivePresentation() && isActivePresentationEditable();
}

bool isSlideShowRunning(IKView* view)
{
    // A given view is asked about its own document, which may be another one than the active.
    const _Presentation* presentation = view ? &view->document() : getActivePresentation();
    return !presentation || runsSlideShow(*presentation);
}

bool isEditModeNormal()
{
    const int mode = activeViewMode();
    return mode == 0 || mode == 1;
}

bool isViewModeSixOrSeven()
{
    const int mode = activeViewMode();
    return mode == 6 || mode == 7;
}

bool canEditInCurrentMode(IKView* view)
{
    constexpr int notEditable = 5;
    constexpr int lastMode = 7;
    const int mode = view ? view->viewMode() : activeViewMode();
    // Modes 0 to 7 without 5 allow edits. A null view is passed on, so both the show and the mode
    // are then those of what is active.
    return !isSlideShowRunning(view) && mode >= 0 && mode <= lastMode && mode != notEditable;
}

bool activePresentationHasContent()
{
    return getActivePresentationSlideCount() > 0;
}

bool activePresentationAllowsEditing()
{
    const _Presentation* presentation = getActivePresentation();
    return presentation && presentation->editFlag() != 0;
}

quint32 getActivePresentationId()
{
    const _Presentation* presentation = getActivePresentation();
    return presentation ? presentation->id() : 0;
}

bool hasActiveChildFrame(_Presentation* presentation)
{
    const KxSubWindow* window = windowOf(presentation);
    const std::vector<KxFrame> frames = window ? window->frames() : std::vector<KxFrame>();
    return std::any_of(frames.begin(), frames.end(), [](const KxFrame& frame) { return frame.state == 1; });
}

QWidget* findFrameWidgetById(int frameId, _Presentation* presentation)
{
    const KxSubWindow* window = windowOf(presentation);
    return window ? window->frameWidget(frameId) : nullptr;
}

QWidget* findMainWindowFrameWidget(int frameId)
{
    return frameOf(currentMainWindow(), frameId);
}

QWidget* findFrameWidgetFor(int frameId, const QObject* object, bool fallback)
{
    if (!object || !kxApp)
        return nullptr;
    const KMainWindow* window = kxApp->findRelativeMainWindowX(object);
    // Without the fallback a null window goes on to frameOf, which answers null. A null object has
    // already returned above, even with the fallback.
    return frameOf(window || !fallback ? window : currentMainWindow(), frameId);
}

KCommand* findHostCommand(const QString& name)
{
    return findCommand(currentMainWindow(), name);
}

void setCommandAutoTriggerAction(const QString& name, const QString& action)
{
    KCommand* command = findHostCommand(name);
    // Set on the proxy, the action would not reach the command that it stands for, so the target
    // is created first.
    if (auto* proxy = qobject_cast<KProxyCommand*>(command))
        command = proxy->createTarget(); // null while its add-on isn't there
    if (command)
        command->setProperty("autoTriggerAction", action);
}

bool onlineLayoutChangeFlag()
{
    return g_changesOnlineLayout;
}

void setOnlineLayoutChangeFlag(bool running)
{
    g_changesOnlineLayout = running;
}

} // namespace BEAUTIFYDOCUMENT
