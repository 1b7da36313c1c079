/*
 * Counts the PictureReading objects alive on the current thread, so isGoingOn() stays true until
 * the outermost of nested readings ends.
 */
#include "host/drawing/picturereading.h"

#include <QLibrary>

#include <mutex>

namespace ovpt
{

namespace
{

thread_local int readings = 0;

// This library prints by itself, past the toolkit.
void silenceTiff()
{
    for (const char* name : {"TIFFSetWarningHandler", "TIFFSetErrorHandler"})
        if (const QFunctionPointer setHandler = QLibrary::resolve(QStringLiteral("tiff"), 6, name))
            reinterpret_cast<void* (*)(void*)>(setHandler)(nullptr);
}

} // namespace

PictureReading::PictureReading()
{
    // The handlers belong to the whole process, so one call serves all threads.
    static std::once_flag once;
    std::call_once(once, silenceTiff);
    ++readings;
}

PictureReading::~PictureReading()
{
    --readings;
}

bool PictureReading::isGoingOn()
{
    return readings > 0;
}

} // namespace ovpt
