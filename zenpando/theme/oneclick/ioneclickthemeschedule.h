// How the steps of a theme change tell of their progress, and the line that they write to the log.
#pragma once

#include <QObject>

enum OneClickThemeScheduleStage : quint8 {
    StageRecommended,
    StageTemplateFetching,
    StageTemplateReceived,
    StageFetchFinished,
    StageSlidesClassified,
    StageTemplateDownloaded,
    StageTemplateLoaded,
    StageSlideQueued,
    StageSlideApplied,
    StageFontDownloading,
    StageFinished
};
Q_DECLARE_METATYPE(OneClickThemeScheduleStage)

namespace slide_theme
{

class IOneClickThemeSchedule : public QObject
{
    Q_OBJECT
public:
    using QObject::QObject;

signals:
    // The share of the whole change, from 0 to 1, that the step just finished adds.
    void progressed(OneClickThemeScheduleStage stage, double delta);
};

void writeThemeLog(const QString& function, const QString& message);

} // namespace slide_theme
