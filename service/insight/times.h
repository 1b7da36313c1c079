// Times as tables and charts write them: years, quarters, months, weekdays, dates.
#pragma once

#include <QStringList>
#include <QVector>

bool isTime(const QString& text);
// Their places from the first time to the last. Empty where the texts don't tell: a time stands there twice, or nobody
// knows which number is the day.
QVector<int> inOrderOfTime(const QStringList& times);
