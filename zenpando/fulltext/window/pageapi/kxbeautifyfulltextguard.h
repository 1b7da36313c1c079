// How long the parts of a run take, as the user sees them. All begin when the window opens; the time in which he only
// looked at it, before he started the run, doesn't count.
#pragma once

#include "zenpando/web/utils/telemetry.h"

#include <array>
#include <memory>
#include <optional>

namespace slide_theme
{
class ChangeThemeTimeInfoCollector;
}

class KxBeautifyFullTextGuard
{
public:
    enum Stage {
        OriginalFetched = 1,
        OriginalGenerated,
        ThemeRecommended,
        ThemeFirstFinished,
        ThemeFirstFetched,
        ThemeFinished,
        BeautyFirstFinished,
        BeautyFirstFetched,
        BeautyFinished,
        BeautyFetched,
        Kept,
        StageCount
    };
    // Those that the page itself ends, by the numbers that it has for them.
    enum PageTiming { LongestPaint = 5, StartOffered = 6, PageTimingCount = 9 };

    explicit KxBeautifyFullTextGuard(std::shared_ptr<slide_theme::ChangeThemeTimeInfoCollector> event);

    void start(Stage stage);
    void stop(Stage stage);
    bool isRunning(Stage stage) const { return m_stages[stage].has_value(); }
    void stopAll();

    bool stopPageTiming(int number); // false for an unknown one
    void offerStart();               // from now on the user only looks
    void beginRun(bool isBlank);     // and now he has started it

private:
    std::shared_ptr<slide_theme::ChangeThemeTimeInfoCollector> m_event;
    std::array<std::optional<ScopedDurationTimer>, StageCount> m_stages;
    std::array<std::optional<ScopedDurationTimer>, PageTimingCount> m_pageTimings;
    qint64 m_offeredAt = 0; // ms since the epoch
    qint64 m_paused = 0;    // ms
};
