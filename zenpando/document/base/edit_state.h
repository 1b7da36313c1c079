// Whether the user can edit the active presentation now, and the host's widgets and commands by number or name.
#pragma once

#include <QString>

class IKView;
class KCommand;
class QObject;
class QWidget;
class _Presentation;

namespace BEAUTIFYDOCUMENT
{

// No slide show runs and the view's content is free for edits. Without a presentation there is nothing in the way.
bool isActivePresentationEditable();
// The same; false without a presentation.
bool canChangeActivePresentation();
// Null asks about the active document. True in doubt, so that callers leave the document alone.
bool isSlideShowRunning(IKView* view = nullptr);
bool isEditModeNormal();                           // the slide list or a slide is in use
bool isViewModeSixOrSeven();                       // masters and layouts
bool canEditInCurrentMode(IKView* view = nullptr); // null asks the active view
bool activePresentationHasContent();
bool activePresentationAllowsEditing();
quint32 getActivePresentationId(); // 0 without one

// Frames: 0 slide list, 1 slides, 4 masters.
bool hasActiveChildFrame(_Presentation* presentation);
QWidget* findFrameWidgetById(int frameId, _Presentation* presentation);
QWidget* findMainWindowFrameWidget(int frameId);
// Of the main window that holds the object; with the fallback else of the current one.
QWidget* findFrameWidgetFor(int frameId, const QObject* object, bool fallback);

KCommand* findHostCommand(const QString& name); // of the current main window
// The command, or the one it stands for, takes this action when it is triggered next.
void setCommandAutoTriggerAction(const QString& name, const QString& action);

// True while the online change of a layout runs; its steps ask for it.
bool onlineLayoutChangeFlag();
void setOnlineLayoutChangeFlag(bool running);

} // namespace BEAUTIFYDOCUMENT
