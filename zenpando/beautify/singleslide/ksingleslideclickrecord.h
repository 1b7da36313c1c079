// One usage event of the ways to beautify a slide with one click.
#pragma once

#include "zenpando/web/utils/telemetry.h"

struct KSingleSlideClickRecord {
    QString action; // "click", "display", "load"; the end of the event's name
    QString elementType;
    QString elementName = QStringLiteral("0");
    QString moduleName = QStringLiteral("0");
    QString pageName = QStringLiteral("realpreview_page");
    QString firstEntry = QStringLiteral("slidebeautify");
    QString entryId; // the same for all events of one run
    EventArgs more;

    // Nothing, and false, when one of the texts is empty. "path" is the element of the event before, then of this one.
    bool post(QString& path) const;
};
