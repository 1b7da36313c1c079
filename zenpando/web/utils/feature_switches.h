// Which entries, bubbles and buttons are shown, and what a failed answer of a service means. Each question has its
// fixed answer for the case that nobody has set anything.
#pragma once

#include <QString>

class KMainWindow;

bool querySwitch(const QString& name, bool otherwise);
bool querySwitchWithType(const QString& name, const QString& type, bool otherwise);

enum class SwitchKind { SceneRecommend = 0, Template = 1, ShellExtension = 3, CloudShellExtension = 4 };
bool querySwitchByKind(const QString& name, SwitchKind kind, bool otherwise);

bool isSpecialEdition(); // of the suite, with storage and services of its own

// On for everybody.
constexpr bool isInsertTableSwitchOn() { return true; }
constexpr bool isMoreDesignSwitchOn() { return true; }
constexpr bool isQuickStyleButtonSwitchOn() { return true; }
constexpr bool isTextToDiagramButtonSwitchOn() { return true; }

bool isSmartTableButtonShown();
bool isSmartTableBubbleSwitchOn();
bool isToolbarButtonSwitchOn();
bool isBeautifyDocumentSupported();
bool isMoreThemeTabShown(); // asked once; the answer stays until the program ends

// Is the one-click change offered at this entrance?
bool isOneKeyEntranceEnabled(const QString& entrance);

// The assistant's own switch is asked once, too. A window can be given the pane for single slides instead.
bool isBeautifyAssistantEnabled(const KMainWindow* window);
void setForceSingleBeautify(const KMainWindow* window);

// A flag that is on until it has been used up, for good.
bool readSceneRecommendOnceFlag(const QString& key, bool useUp);

bool isResultOk(const QString& result, const QString& message, int code);
bool isUsageLimitExceeded(const QString& message);
bool isNoRecordMessage(const QString& message);
