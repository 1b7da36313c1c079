/*
 * Writes single lines to the host's log, as information or as errors, both under the same tag.
 */
#include "zenpando/fulltext/window/steps/steps_log.h"

#include "host/runtime/kxloggerlite.h"

namespace fulltext_beautify
{

namespace
{

const QString tag = QStringLiteral("zenpando AIFulltextbeautify");

}

void logStep(const QString& line)
{
    KxLoggerLite::writeInfo(tag, line);
}

void logStepError(const QString& line)
{
    KxLoggerLite::writeError(tag, line);
}

} // namespace fulltext_beautify
