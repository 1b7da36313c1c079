// What summaries write to the log and to the usage events.
#pragma once

#include <QMap>
#include <QString>

using SummarizeFields = QMap<QString, QString>;

void logSummarize(const QString& text); // never the user's words, nor the id of a session
// Own fields replace common ones.
void postSummarizeEvent(const QString& event, const SummarizeFields& common, const SummarizeFields& own = {});
