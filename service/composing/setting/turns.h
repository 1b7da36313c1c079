// Pictures that lie on each other take turns in the show: the first is there when the slide opens, and each click
// brings the next one in place of the one before.
#pragma once

#include <QRectF>
#include <QString>
#include <QVector>

#include <pugixml.hpp>

// By their numbers, which no effect names yet. The way is that of the design: "fade" or "wipe".
void letTakeTurns(pugi::xml_node slide, const QVector<int>& pictures, const QString& way);

// One that is shown whole covers those below it all the same: around it the frame shows the slide's own ground.
void coverFrame(const pugi::xml_node& picture, const QRectF& frame);
