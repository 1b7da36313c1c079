#pragma once

#include <QList>

class KCommand;
class KxView;
class QPoint;
class QWidget;
class SlideListWidget;

// Commands that can't be seen are left out.
void showMenu(QWidget& owner, const QList<KCommand*>& commands, const QPoint& at);

// The menus of "commands.json", brought up to date as they open.
void showContextMenu(KxView& view, const QPoint& at);
void showContextMenu(SlideListWidget& list, const QPoint& at);
