// From a slide to the features for single objects: which there are, whether the slide has something for them, and the
// way there. The numbers and names are the pages' own.
#pragma once

#include <QString>
#include <QStringList>

class KMainWindow;
class Shape;

enum class ObjectFeature : int {
    Picture = 0,
    SmartDiagram = 1,
    Table = 2, // those with an emphasis first
    Chart = 3,
    WordArt = 4,
    TextBox = 5
};

bool isObjectFeature(int number);
QStringList supportedObjectFeatures(); // "SmartDiagram" and so on; only those whose pane can open
// On the slide that the view shows; members of groups count.
bool isFeatureShapeOnSlide(ObjectFeature feature);
// Selects an object of the kind, first of all one of the selected ones, and opens the feature's pane. A slide without
// one is no failure. "from" tells which page asks.
bool openObjectFeature(KMainWindow* window, ObjectFeature feature, const QString& from);
