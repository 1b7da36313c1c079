/*
 * Writes one line to the log under a fixed tag; both texts go in at once, so a "%2" inside the
 * function name stays as it is.
 */
#include "zenpando/theme/oneclick/ioneclickthemeschedule.h"

#include "host/runtime/kxloggerlite.h"

void slide_theme::writeThemeLog(const QString& function, const QString& message)
{
    KxLoggerLite::writeInfo(QStringLiteral("zenpando theme one click"),
                            QStringLiteral("%1: %2 \n").arg(function, message));
}
