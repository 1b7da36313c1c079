// Slides whose diagram is a timeline: what their page shows of them, and what it changes. Items are told by their
// numbers, as texts.
#pragma once

#include "host/base/result.h"

#include <QStringList>
#include <QVariantMap>
#include <QVector>

class _Presentation;
class _Slide;

namespace BEAUTIFYDOCUMENT
{

bool hasTimelineType(_Slide* slide = nullptr); // null: the current slide

// As KBeautifyUnitRoot::findUnitByKey() takes it, told by the timeline's shapes: a theme may have given the slide an id
// of its own. Empty without a timeline.
QString timelineKey(_Slide& slide);

// "count", "emphasis", "emphasisId", "color", "category" and "tdx", all texts; empty where nothing is written.
HRESULT currentSlideTimelineInfo(QVariantMap* out);
HRESULT currentSlideTimelineItemRange(QString* out); // "3,8"

// These stand inside the caller's step. The last two answer E_FAIL while the beautify operations are not there.
HRESULT clearCurrentSlideTimelineEmphasis();

struct TimelineStyle {
    QStringList items;
    QString path; // the file whose first slide shows the look
    QStringList colors;
    QString colorText;   // what the page calls these colours
    bool records = true; // on the slide
};
// Numbers count from 1. Appends the ids of the shapes that it changed.
HRESULT changeTimelineStyle(_Presentation* presentation, int number, const TimelineStyle& style,
                            QVector<int>* changedShapes);
HRESULT changeTimelineEmphasis(_Presentation* presentation, _Slide* slide, const QStringList& items,
                               const QString& path);

} // namespace BEAUTIFYDOCUMENT
