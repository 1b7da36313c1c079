/*
 * Times the parts of a run with one optional timer for each stage and each page timing, all tied
 * to the durations of the shared collector. The constructor starts every one; a stage ends through
 * stop(), a timing of the page through stopPageTiming(), and stopAll() ends what is left.
 * offerStart() and beginRun() mark the time in which the user only looked: the page timings lose
 * it at once, the stages when they are stopped.
 */
#include "zenpando/fulltext/window/pageapi/kxbeautifyfulltextguard.h"

#include "zenpando/theme/template/changethemetimeinfocollector.h"

#include <QDateTime>

namespace
{

// The names as the statistics have them.
constexpr const char* stageNames[] = {"",
                                      "fulltext_original_frist_page_fetch",
                                      "fulltext_original_frist_page_generate",
                                      "theme_service_recommend",
                                      "fulltext_theme_frist_page_finish",
                                      "fulltext_theme_frist_page_fetch",
                                      "theme_total_time",
                                      "single_beautify_frist_page_finish",
                                      "single_beautify_frist_page_fetch",
                                      "single_beautify_last_page_finish",
                                      "single_beautify_last_page_fetch",
                                      "beautify_fulltext_time"};
// Indexed by the number that the page sends, so the order is fixed. Entry 0 is only a filler, as
// the loops begin at 1.
constexpr const char* pageTimingNames[] = {"",
                                           "fulltext_original_frist_page_rendering",
                                           "fulltext_theme_frist_page_rendering",
                                           "single_beautify_frist_page_rendering",
                                           "single_beautify_last_page_rendering",
                                           "front_lcp_time",
                                           "front_pop_time",
                                           "single_beautify_frist_page_received",
                                           "single_beautify_last_page_received"};

} // namespace

using Guard = KxBeautifyFullTextGuard;

Guard::KxBeautifyFullTextGuard(std::shared_ptr<slide_theme::ChangeThemeTimeInfoCollector> event)
    : m_event(std::move(event))
{
    for (int stage = 1; stage < StageCount; ++stage)
        start(Stage(stage));
    for (int number = 1; number < PageTimingCount; ++number)
        m_pageTimings[number].emplace(&m_event->durations(), pageTimingNames[number]);
}

void Guard::start(Stage stage)
{
    // Ends a timer that still runs, so a restarted stage doesn't overlap with itself.
    stop(stage);
    m_stages[stage].emplace(&m_event->durations(), stageNames[stage]);
}

void Guard::stop(Stage stage)
{
    if (!m_stages[stage])
        return;
    // The two stages before this one concern the original pictures and keep their full time. The
    // pause is 0 until beginRun() has measured it.
    if (stage >= ThemeRecommended)
        m_stages[stage]->update(DurationChange::Subtract, m_paused);
    m_stages[stage].reset();
}

void Guard::stopAll()
{
    for (int stage = 1; stage < StageCount; ++stage)
        stop(Stage(stage));
    for (auto& timing : m_pageTimings)
        timing.reset();
}

bool Guard::stopPageTiming(int number)
{
    // Number 6 is refused here because beginRun() ends that timing. A known timing that has
    // already ended still counts as success.
    if (number < 1 || number >= PageTimingCount || number == StartOffered)
        return false;
    m_pageTimings[number].reset();
    return true;
}

void Guard::offerStart()
{
    if (!m_pageTimings[StartOffered])
        return;
    m_offeredAt = QDateTime::currentMSecsSinceEpoch();
    m_pageTimings[StartOffered]->update(DurationChange::Start);
}

void Guard::beginRun(bool isBlank)
{
    if (!m_pageTimings[StartOffered])
        return;
    // With no pause to measure, m_paused stays 0 and the timer stays in place.
    if (isBlank || m_offeredAt == 0) {
        m_pageTimings[StartOffered]->update(DurationChange::Reset);
        return;
    }
    // Ended before the loop, which therefore skips it; a second run returns at the top, so the
    // pause is subtracted only once.
    m_pageTimings[StartOffered].reset();
    // Offered at 2000 and started at 7000 gives 5000 ms to take off.
    m_paused = QDateTime::currentMSecsSinceEpoch() - m_offeredAt;
    for (int number = 1; number < PageTimingCount; ++number)
        if (number != LongestPaint && m_pageTimings[number])
            m_pageTimings[number]->update(DurationChange::Subtract, m_paused);
}
