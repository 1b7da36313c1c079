// A copy of a design that has exactly the places which one slide needs. Clients that fill designs themselves leave
// the sample in a place that gets nothing, and have nowhere to put a text that the design has no place for.
#pragma once

#include "service/store/design.h"

#include <set>

struct Tailoring {
    std::set<int> removed; // ids of shapes
    std::set<int> added;   // positions among the design's spare places
    std::set<int> numbered; // shapes whose lists count their points
    int objects = 0;       // so many places stand for the design's one; 0: as it is

    // All of it is said by the name of the copy, so nothing needs to be kept.
    QString fileName(const Design& design) const;
    static Tailoring ofName(const QString& name);
    static QString plainName(const QString& name);

    QByteArray apply(const Design& design, const QByteArray& file) const; // empty when the file can't be read
};
