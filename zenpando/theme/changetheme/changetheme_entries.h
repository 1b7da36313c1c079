// How features open the themes to choose from, and what the ways in share. Each does nothing where a window, a
// command or a pane is missing.
#pragma once

#include <QVariantMap>

class KMainWindow;
class KxThemeJsApi;
class QObject;

inline const QString ThemePaneCommandName = QStringLiteral("changeThemeSideWidget");
inline const QString ThemeWindowCommandName = QStringLiteral("changeThemeModalWidget");

void showChangeThemeModalWidget(const QString& entry); // or the pane, where the user prefers it
void openChangeThemeSideWidget(const QString& entry, bool autoPop);
void showChangeThemeSideWidget(KMainWindow* window, const QVariantMap& args); // with a hand-over for its page
void hideChangeThemeSideWidget();
void hideChangeThemeSideWidgetIfFree(); // not while the panes are locked or can't be seen
KxThemeJsApi* currentThemePaneApi();

bool isShowChangeThemeGuide();
bool isUseSplitThemeCommand(); // asked once
bool isUserSignedIn();

inline constexpr int ThemeEntriesFeature = 56023; // of the delivered parameters

// The addresses of the pages, with the user's languages.
QString getChangeThemeTpUrl();
QString withLanguages(const QString& url);

// What one form of the page hands to another: {"transferData": {"transferData": {properties}}}.
QVariantMap handedOverProperties(const QVariantMap& args);
void setTransferData(QObject* container, const QVariantMap& args);
QString entranceText(const QString& entrance); // for "updateEntrance"
