// What the figures of a table show, in two or three sentences. Each is true of the cells, and none goes beyond them.
#pragma once

#include <QString>
#include <QStringList>
#include <QVector>

struct Finding {
    QString title;
    QString text;
};

bool isInChinese(const QString& text); // then what is said about it is, too
// Cells stand between "|", rows between "||". A long table arrives cut, so its findings name the rows that they cover.
// Empty where there are fewer than two.
QVector<Finding> findingsIn(const QString& description, const QString& title = {});
