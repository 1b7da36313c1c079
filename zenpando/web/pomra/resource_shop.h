// The shop for pictures, word art, text boxes and other resources: which way it opens, and opening it. Settings and the
// asking page choose between the task pane, a window of its own and a page of the shell.
#pragma once

#include <QString>
#include <QVariantMap>

class KMainWindow;
class QWidget;

int resourceShopMode(); // 1: task pane; else a window
bool isResourceShopAppAvailable();
bool isResourceShopCommandEnabled(const QWidget* widget);

bool activateResourceShopPane(KMainWindow* window, const QVariantMap& parameters);
bool openResourceShopTaskPane(const QWidget* widget, const QVariantMap& parameters);
bool openResourceShop(QVariantMap parameters);

// The mode that `openResourcePage` should be given as "openmode". False: the page can't be opened.
bool resourcePageOpenMode(const QVariantMap& parameters, QString& mode);
bool openResourcePage(const QVariantMap& parameters, QString& error, QWidget* parent = nullptr);

// The shop of one application by itself. 0: popup, 1: task pane, others: not at all.
int splitResourceShopMode(const QString& appId);
void setSplitResourceShopMode(const QString& appId, int mode);
bool openSplitResourceShop(const QString& appId, const QVariantMap& parameters);
bool openSplitResourceShopIfAsked(const QVariantMap& parameters);

// What a plug-in's page is opened with: its type, and all parameters as one text that needs no escaping.
QVariantMap pluginPage(const QString& type, const QVariantMap& parameters);
