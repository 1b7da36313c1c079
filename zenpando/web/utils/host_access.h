// The application's windows, commands and panes, and the document that is open in them. Each answers null, false, an
// empty value or a failure where something on the way is missing.
#pragma once

#include "host/base/result.h"

#include <QRect>
#include <QString>
#include <QVariant>

class CustomProperties;
class IActionTarget;
class IKApplication;
class KCommand;
class KMainWindow;
class KxTaskPaneContainer;
class KxView;
class KxWindowBase;
class QWidget;
class Shape;
class SlideBase;
class TransactionTool;
class _Presentation;

KCommand* findCommand(const KMainWindow* window, const QString& name);
// Makes a command by its class name and enters it in the window under the other name.
KCommand* createAndAddCommand(KMainWindow* window, const QString& factoryName, const QString& name);
KCommand* findFixedTaskPaneCommand(const QList<KCommand*>& commands, const QString& name);
bool isTaskPaneCommandActive(const KMainWindow* window, const QString& name);
KCommand* ensureProxyCommandTarget(KCommand* command); // null for a command that stands for no other
bool isTemplateFeaturePaneVisible(); // in the current main window
KxTaskPaneContainer* getTaskpaneContainer(const KMainWindow* window);
IActionTarget* getActionTarget(const KxWindowBase* window); // the window's own, else the application's
QString currentRibbonTabId(const QWidget* widget);          // of the widget's main window, else of the current one

KMainWindow* currentMainWindow();
KMainWindow* mainWindowOf(const QWidget* widget); // else the current one
IKApplication* getCoreAppContext();
bool isPandoApplication(const IKApplication* application);
bool isSecondKindApplication(const IKApplication* application); // whose shapes keep their text elsewhere

_Presentation* getActivePresentation();
TransactionTool* getActiveTransactionTool(); // what KUndoTransactionGuard takes
bool isActivePresentationBlocked();
bool isActiveDocumentRestricted(const _Presentation* presentation = nullptr); // null asks about the active one
bool queryDocumentReadOnly(bool otherwise); // `otherwise` counts while no document is open
QString getPresentationName(const _Presentation* presentation);

// Numbers, yes or no as 1 and 0, texts and floating-point numbers; the default for other types and unknown names.
QVariant readDocumentProperty(const CustomProperties* properties, const QString& name, const QVariant& otherwise = {});
HRESULT shapeHasNonBlankText(Shape* shape, bool* hasText);
// A picture shape in its natural size on the page.
HRESULT createShapeFromFile(const QString& path, SlideBase* page, Shape** out);

QRect mainWindowScreenGeometry();          // without the parts that belong to the desktop
int coreViewSideInset(const KxView* view); // pixels; -1 without one
