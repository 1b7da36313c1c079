// What the figures of a table show, in two or three sentences. Each is true of the cells, and none goes beyond them.
#pragma once

#include <QString>
#include <QStringList>
#include <QVector>

struct Finding {
    QString title;
    QString text;
};

// Cells stand between "|", rows between "||". A long table arrives cut, so its findings name the rows that they cover.
QVector<QStringList> rowsOf(const QString& description);
// Empty where there are fewer than two.
QVector<Finding> findingsIn(const QString& description, const QString& title = {});
