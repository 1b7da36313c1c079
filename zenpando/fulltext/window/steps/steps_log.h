// The lines that the window's work writes to the log. No word of the user's goes in there.
#pragma once

#include <QString>

namespace fulltext_beautify
{

void logStep(const QString& line);
void logStepError(const QString& line);

} // namespace fulltext_beautify
