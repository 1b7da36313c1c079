/*
 * Turns a metafile into svg by piping it through a helper program: the bytes go to its input, the
 * format is its one argument, and the svg comes from its output. Time and size are limited while
 * it runs, and a missing program, a crash or an exit code other than 0 gives a null array.
 */
#include "host/drawing/metafile.h"

#include "host/drawing/pictureheader.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QFileInfo>
#include <QProcess>

#include <dlfcn.h>

namespace ovpt
{

namespace
{

constexpr int timeLimit = 10'000;

// Beside this library, or beside the program.
QString converterPath()
{
    // The address of a function of this library tells which file it was loaded from, so that
    // folder is searched first.
    Dl_info library{};
    QStringList folders;
    if (dladdr(reinterpret_cast<const void*>(&svgOfMetafile), &library) && library.dli_fname)
        folders << QFileInfo(QString::fromLocal8Bit(library.dli_fname)).absolutePath();
    if (QCoreApplication::instance())
        folders << QCoreApplication::applicationDirPath();
    for (const QString& folder : qAsConst(folders)) {
        const QFileInfo program(folder + QLatin1String("/pando-metafile"));
        if (program.isExecutable())
            return program.absoluteFilePath();
    }
    return {};
}

} // namespace

QByteArray svgOfMetafile(const QByteArray& bytes, const QByteArray& format)
{
    // Looked up once per process. A converter that wasn't found then stays unfound until a
    // restart.
    static const QString converter = converterPath();
    if (converter.isEmpty())
        return {};
    QProcess process;
    process.setStandardErrorFile(QProcess::nullDevice());
    process.start(converter, {QString::fromLatin1(format)});
    process.write(bytes);
    process.closeWriteChannel();

    QByteArray svg;
    const QDeadlineTimer deadline(timeLimit);
    // Reading while it runs keeps the converter from blocking on a full pipe. All waits share one
    // deadline, so many small outputs can't stretch the limit.
    while (process.state() != QProcess::NotRunning && !deadline.hasExpired() && svg.size() <= maximumSvgBytes) {
        process.waitForReadyRead(static_cast<int>(deadline.remainingTime()));
        svg += process.readAllStandardOutput();
    }
    if (process.state() != QProcess::NotRunning) {
        process.kill();
        process.waitForFinished();
        return {};
    }
    // Fetches what arrived between the last read and the exit, which is why the size is tested
    // again below.
    svg += process.readAllStandardOutput();
    const bool done = process.exitStatus() == QProcess::NormalExit && process.exitCode() == 0;
    return done && svg.size() <= maximumSvgBytes ? svg : QByteArray();
}

} // namespace ovpt
