/*
 * Gets the first picture of a film by writing its bytes to a temporary file, letting ffmpeg
 * convert one frame to PNG on its standard output, and decoding that. Failures on the way give a
 * null image.
 */
#include "host/drawing/filmframe.h"

#include "host/runtime/folders.h"

#include <QDeadlineTimer>
#include <QProcess>
#include <QStandardPaths>
#include <QTemporaryFile>

#include <sys/resource.h>

namespace drawing
{

namespace
{

constexpr int timeLimit = 10'000; // ms
constexpr rlim_t memoryLimit = rlim_t(2) << 30;
const QString containers = QStringLiteral("mov,matroska,avi,asf,flv,mpeg,mpegts,ogg");

class FilmReader : public QProcess
{
    // Runs in the child before the program is started, so the limits bind ffmpeg and not the host.
    void setupChildProcess() override
    {
        const rlimit memory{memoryLimit, memoryLimit};
        const rlimit seconds{timeLimit / 1000, timeLimit / 1000};
        const rlimit none{0, 0};
        setrlimit(RLIMIT_AS, &memory);
        // Counts processor time only, 10'000 / 1000 = 10 seconds. A child that merely waits is
        // caught by the deadline in firstFrameOf.
        setrlimit(RLIMIT_CPU, &seconds);
        setrlimit(RLIMIT_CORE, &none);
        setrlimit(RLIMIT_FSIZE, &none); // it answers through its output
    }
};

QStringList argumentsFor(const QString& file)
{
    return {"-nostdin", "-hide_banner", "-loglevel", "quiet", "-threads", "1",
            // The film is the only thing that it may open.
            "-protocol_whitelist", "file", "-format_whitelist", containers, "-max_pixels", "100000000", "-i",
            "file:" + file,
            // Its first picture, with square dots.
            "-map", "0:v:0", "-frames:v", "1", "-vf", "scale=iw*sar:ih", "-threads", "1", "-c:v", "png", "-f",
            "image2pipe", "pipe:1"};
}

} // namespace

QImage firstFrameOf(const QByteArray& film)
{
    const QString program = QStandardPaths::findExecutable(QStringLiteral("ffmpeg"));
    QTemporaryFile file(ovrt::dirs::temporary() + QStringLiteral("/film-XXXXXX"));
    // The flush matters: another process reads the file by name and sees no bytes still in our
    // buffer.
    if (program.isEmpty() || film.isEmpty() || !file.open() || file.write(film) != film.size() || !file.flush())
        return {};
    FilmReader reader;
    reader.setStandardErrorFile(QProcess::nullDevice());
    reader.start(program, argumentsFor(file.fileName()), QIODevice::ReadOnly);
    if (!reader.waitForFinished(timeLimit)) {
        reader.kill();
        // Waits for the killed child to end before the reader is destroyed.
        reader.waitForFinished();
        return {};
    }
    const bool done = reader.exitStatus() == QProcess::NormalExit && reader.exitCode() == 0;
    return done ? QImage::fromData(reader.readAllStandardOutput(), "png") : QImage();
}

} // namespace drawing
