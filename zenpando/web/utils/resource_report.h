// The event that tells whether something from the services came into a document.
#pragma once

#include <QString>

enum class ResourceApply { Applied = 0, DownloadFailed = 1, ApplyFailed = 6, Ignored = 17 };

void reportResourceApply(const QString& kind, ResourceApply result);
