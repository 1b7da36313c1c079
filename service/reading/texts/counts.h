// The numbers and letters that people type before their points: "1.", "(2)", "三、", "b)".
#pragma once

#include <QStringList>

QString formOfMark(const QString& mark); // equal for "1." and "2.", other for "一、" and "(1)"
bool beginsCount(const QString& mark);   // or it is a bullet; "3)" behind "2." only goes on

// Whether they follow each other in any order, one left out at most. The days of dates and initials of names don't.
bool countOn(const QStringList& marks);
