// Where the pages for single slides lie, and the room that they need in a pane.
#pragma once

#include <QString>

class QWidget;

QString pageServerUrl(const QString& path); // empty without a page server
void widenPaneAround(QWidget* content);     // so far that a page fits
