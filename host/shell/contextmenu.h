#pragma once

class KxView;
class QPoint;
class SlideListWidget;

// The menus of "commands.json", brought up to date as they open.
void showContextMenu(KxView& view, const QPoint& at);
void showContextMenu(SlideListWidget& list, const QPoint& at);
