// What a summary is composed from: a slide with a title, the user's table or chart, and the findings as its points.
#pragma once

#include "service/insight/findings.h"
#include "service/package/slidefile.h"

struct Summary {
    QString title; // empty: that of the chart, else a word for it
    QString titleGuid;
    QString objectGuid;
    QVector<Finding> findings;

    static Summary read(const QJsonObject& tree); // as clients send it
};

// Takes the slide's other shapes, its notes and effects away. Without the object, or where none can be found, the
// findings stand alone.
void makeSummarySlide(SlideFile& slide, const Summary& summary, bool keepsObject);
