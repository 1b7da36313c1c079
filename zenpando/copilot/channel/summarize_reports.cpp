/*
 * Writes texts to the log under one fixed heading, and merges two sets of fields into one usage
 * event.
 */
#include "zenpando/copilot/channel/summarize_reports.h"

#include "host/runtime/kdcinfoc.h"
#include "host/runtime/kxloggerlite.h"

void logSummarize(const QString& text)
{
    KxLoggerLite::writeInfo(QStringLiteral("zenpando summarize"), text);
}

void postSummarizeEvent(const QString& event, const SummarizeFields& common, const SummarizeFields& own)
{
    KDcInfoC* collector = KDcInfoC::instance();
    if (!collector)
        return;
    // Merged in a copy: common {a: 1, b: 2} with own {b: 3} posts {a: 1, b: 3}.
    SummarizeFields fields = common;
    for (auto field = own.begin(); field != own.end(); ++field)
        fields[field.key()] = field.value();
    collector->postGeneralEvent(event, fields, 0, 0, true);
}
