/*
 * Logs as a Qt warning where an exception was caught and its text.
 */
#include "host/base/guard.h"

#include <QtGlobal>

void logCaughtException(const char* where, const char* what)
{
    qWarning("%s: caught %s", where, what);
}
