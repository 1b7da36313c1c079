/*
 * Makes a theme file of a presentation while the client follows the steps as server-sent events,
 * and answers small requests about the files in the drive. For a conversion, the source is read
 * first; the reply's stream then gets either one failure or a Conversion, which looks after its
 * own life. The heavy work has a thread of its own, and that thread queues all telling and storing
 * back to the object, whose event loop stays free for the keep-alive timer. Two atomic flags link
 * both sides: one stops the work, the other says who deletes the object.
 */
#include "service/endpoints/theme/stylecloning.h"

#include "service/cloning/themefile.h"
#include "service/http/answers.h"

#include <QCryptographicHash>
#include <QDateTime>
#include <QDir>
#include <QThread>
#include <QTimer>
#include <QUuid>

#include <atomic>

namespace
{

constexpr int largestSource = 50 * 1024 * 1024; // bytes
constexpr int thumbnailWidth = 1920;
constexpr auto keepAlive = std::chrono::seconds(10);
// With the count below, the numbers run from 1500000000 to 1999999999, which an int can hold.
constexpr int firstNumber = 1500000000; // of the themes that are made here
constexpr int numberCount = 500000000;

enum Problem { NoFile = 40412, TooLarge = 40413, NotReadable = 40414, NoSlides = 40415 };

QByteArray line(const QJsonObject& event)
{
    // Compact JSON has no line breaks, so an event is one data line; the empty line after it ends
    // the event.
    return "data: " + QJsonDocument(event).toJson(QJsonDocument::Compact) + "\n\n";
}

QByteArray failure(Problem problem, const char* text)
{
    return line({{"error_msg", text}, {"msg", text}, {"code", problem}});
}

// From the first event to the last. It lives until its thread has ended, and works no further when the client has gone.
class Conversion : public QObject
{
public:
    Conversion(std::shared_ptr<ReplyStream> stream, const QByteArray& source, const QByteArray& bareTheme,
               const QString& host, Uploads& uploads, Painters& painters)
        : m_stream(std::move(stream))
        , m_source(source)
        , m_bareTheme(bareTheme)
        , m_uploads(uploads)
        , m_painters(painters)
    {
        m_request.headers.insert("host", host.toUtf8());
        auto* timer = new QTimer(this);
        // A line break alone is no event, so clients pass over it, yet it keeps bytes flowing
        // while a long step runs.
        connect(timer, &QTimer::timeout, this, [this] { write("\n"); });
        timer->start(keepAlive);
        m_thread = QThread::create([this] { work(); });
        m_thread->setParent(this);
        // Connected before the start, or a quick run could end unnoticed. What the thread has
        // queued with later() comes before this in the object's event queue, so a failure is still
        // written before the deletion. When painting is due, the object must stay, and exportTheme
        // or the painters' answer deletes it instead.
        connect(m_thread, &QThread::finished, this, [this] { m_isPainting ? void() : deleteLater(); });
        m_thread->start();
    }

    ~Conversion() override
    {
        m_isStopped = true;
        // The thread reads this object's members, and a QThread mustn't be destroyed while it
        // runs, so the members and the child thread wait for its end.
        m_thread->wait();
    }

private:
    void write(const QByteArray& bytes)
    {
        // The first write that fails stops everything: later writes are skipped, and the thread
        // gives up at its next check.
        if (!m_isStopped && !m_stream->write(bytes))
            m_isStopped = true;
    }

    void tell(const char* type, const QJsonObject& data = {})
    {
        write(line({{"type", type}, {"msg", "success"}, {"result", "ok"}, {"data", data}}));
    }

    // From the thread.
    void later(std::function<void()> what) { QMetaObject::invokeMethod(this, std::move(what), Qt::QueuedConnection); }
    // Tells a step and says whether to go on. The event is only queued, so a client that leaves is
    // noticed at a later step. Pass literals only: the pointer is captured, not the text.
    bool reached(const char* type)
    {
        later([=, this] { tell(type); });
        return !m_isStopped;
    }

    // Runs on the thread, so it touches the stream and the uploads through later() alone. It looks
    // at the stop flag between the long steps; a plain return is enough then, as the finished
    // signal brings the deletion.
    void work()
    {
        reached("recognize_start");
        const std::optional<SlideFile> file = SlideFile::open(m_source);
        if (!file) {
            // Names of parts stand uncompressed in a zip file, so the raw bytes tell a
            // presentation without slides from something that is no presentation.
            const bool isEmpty = m_source.contains("ppt/presentation.xml") && !m_source.contains("ppt/slides/slide");
            later([=, this] {
                write(isEmpty ? failure(NoSlides, "no slides") : failure(NotReadable, "no presentation"));
                m_stream->end();
            });
            return;
        }
        if (!reached("recognize_progressing"))
            return;
        const SourceDeck deck(*file);
        reached("recognize_finish");
        reached("extract_start");
        if (!reached("extract_progressing"))
            return;
        const Palette palette = paletteOf(deck);
        if (!reached("extract_progressing_color"))
            return;
        const Faces faces = facesOf(deck);
        reached("extract_progressing_font");
        reached("extract_finish");
        if (!reached("export_start"))
            return;
        const QByteArray digest = QCryptographicHash::hash(m_source, QCryptographicHash::Md5);
        // The number comes from the content, so the same file gets the same number again. Four
        // bytes of the digest are eight hex digits: ffffffff is 4294967295, leaves 294967295 after
        // the division, and gives 1794967295.
        const int number = firstNumber + int(digest.left(4).toHex().toUInt(nullptr, 16) % numberCount);
        const QByteArray theme = themeFileOf(deck, palette, faces, m_bareTheme, number);
        // Must be set before the thread ends, or the finished signal would delete the object that
        // the painting still needs. If the client has gone it stays false, and exportTheme only
        // closes the stream.
        m_isPainting = !m_isStopped;
        // The deck and the palette end with this function, so the two facts needed later are taken
        // along as values.
        later([=, this, slides = deck.slides().size(), isWorkedOut = palette.isWorkedOut] {
            exportTheme(theme, slides, isWorkedOut);
        });
    }

    void exportTheme(const QByteArray& theme, int slides, bool isWorkedOut)
    {
        // An empty theme means that it couldn't be made, and is told like a failure to keep it.
        const std::optional<QString> key = theme.isEmpty() ? std::nullopt : m_uploads.keep(theme, "theme.pptx");
        if (m_isStopped || !key) {
            if (!key)
                write(failure(NotReadable, "the theme can't be made"));
            m_stream->end();
            return deleteLater();
        }
        // The answer may come later, while the timer goes on writing. The guard is looked at
        // before any member is touched, because the object may be gone by then.
        m_painters.paint(
            theme, thumbnailWidth, [=, this, guard = QPointer(this)](const QVector<PaintedSlide>& painted) {
                if (!guard)
                    return;
                QJsonArray pictures;
                for (int i = 0; i < painted.size(); ++i) {
                    const QImage& picture = painted[i].picture;
                    // Pictures are kept under the theme's key with a number from 1: for the key
                    // "abc" they are "abc.1", "abc.2" and so on.
                    pictures.append(
                        Uploads::address(m_request, m_uploads.keepPicture(QString("%1.%2").arg(*key).arg(i + 1),
                                                                          picture, picture.size())));
                }
                const QString address = Uploads::address(m_request, *key);
                tell("export_result_thumb", {{"thumbs", pictures}});
                tell("export_result_file", {{"file_url", address}});
                tell("export_finish",
                     {{"file_url", address},
                      {"dw_info", QJsonObject{{"theme_color_generate", isWorkedOut ? 1 : 0}, {"slides", slides}}}});
                tell("finish");
                // The stream ends only after "finish" is written, and the object goes last, since
                // nothing else will delete it now.
                m_stream->end();
                deleteLater();
            });
    }

    const std::shared_ptr<ReplyStream> m_stream;
    // This and the bare theme are read from the thread without a lock, which works because they
    // never change.
    const QByteArray m_source;
    const QByteArray m_bareTheme;
    HttpRequest m_request; // only its host, for addresses
    Uploads& m_uploads;
    Painters& m_painters;
    QThread* m_thread = nullptr;
    // Set where the object lives and read by the thread.
    std::atomic_bool m_isStopped = false;
    // Set by the thread and read when its end is handled.
    std::atomic_bool m_isPainting = false;
};

// A missing file, an unreadable one and an empty path all give empty bytes, so callers can't tell
// them from an empty file.
QByteArray contentOf(const QString& path)
{
    QFile file(path);
    return !path.isEmpty() && file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

HttpReply fileNotExists(int status)
{
    return jsonReply({{"result", "fail"}, {"msg", "fileNotExists"}}, status);
}

} // namespace

StyleCloning::StyleCloning(const QString& dataFolder, const QString& bareTheme, Uploads& uploads, Painters& painters)
    : m_drive(dataFolder + "/drive")
    , m_bareTheme(bareTheme)
    , m_uploads(uploads)
    , m_painters(painters)
{
}

QString StyleCloning::pathOf(qint64 group, qint64 file) const
{
    // Group 7 and file 42 give "7/42.pptx" in the drive. Texts that aren't numbers arrive here as
    // 0, which no file can have.
    if (group < 0 || file <= 0)
        return {};
    const QString name = QString("%1.pptx").arg(file);
    // Group 0 looks through all folders in the order of their names and takes the first that has
    // the file.
    const QStringList groups =
        group > 0 ? QStringList{QString::number(group)} : QDir(m_drive).entryList(QDir::Dirs | QDir::NoDotAndDotDot);
    for (const QString& folder : groups)
        if (const QString path = m_drive + '/' + folder + '/' + name; QFile::exists(path))
            return path;
    return {};
}

HttpReply StyleCloning::convert(const HttpRequest& request)
{
    const QJsonObject body = request.json();
    QByteArray source;
    // The key's presence decides, not its value: with a bad cloud id the upload isn't tried. A
    // missing group reads as 0, so any folder will do.
    if (body.contains("cloud_file_id"))
        source = contentOf(pathOf(body["cloud_file_group_id"].toVariant().toLongLong(),
                                  body["cloud_file_id"].toVariant().toLongLong()));
    else
        source = m_uploads.object(body["user_pptx_object_key"].toString()).value_or(QByteArray());

    HttpReply reply;
    reply.type = "text/event-stream";
    reply.headers.insert("x-request-id", QUuid::createUuid().toByteArray(QUuid::WithoutBraces));
    // The stream is served after this function has returned, so the source and the host are
    // captured as copies. Failures are told as events in the stream, too.
    reply.stream = [=, this, host = QString(request.header("host"))](const std::shared_ptr<ReplyStream>& stream) {
        if (source.isEmpty())
            stream->write(failure(NoFile, "no such file"));
        else if (source.size() > largestSource)
            stream->write(failure(TooLarge, "the file is too large"));
        else
            new Conversion(stream, source, contentOf(m_bareTheme), host, m_uploads, m_painters); // deletes itself
    };
    return reply;
}

HttpReply StyleCloning::metadata(const HttpRequest& request) const
{
    // In "/api/v5/files/42/metadata" the part before the first slash is empty and counts as 0, so
    // part 4 is "42".
    const QString path = pathOf(0, request.path.section('/', 4, 4).toLongLong());
    // The route takes every path below its prefix, so the ending has to be checked here.
    if (!request.path.endsWith("/metadata") || path.isEmpty())
        return fileNotExists(404);
    const QByteArray digest = QCryptographicHash::hash(contentOf(path), QCryptographicHash::Sha1).toHex();
    return jsonReply({{"result", "ok"}, {"fileinfo", QJsonObject{{"fsha", QString(digest)}}}});
}

HttpReply StyleCloning::remove(const HttpRequest& request) const
{
    const QJsonObject body = request.json();
    const qint64 group = body["group_id"].toVariant().toLongLong();
    // Deleting needs a group above 0; otherwise pathOf would pick the file from whichever folder
    // has it.
    const QString path = group > 0 ? pathOf(group, body["file_id"].toVariant().toLongLong()) : QString();
    return !path.isEmpty() && QFile::remove(path) ? codeReply(QJsonObject()) : fileNotExists(200);
}

void StyleCloning::addRoutes(Routes& routes)
{
    routes.on("GET", "/beautify/service/api_time", [](const HttpRequest&) {
        return codeReply(QJsonObject{{"timestamp", QDateTime::currentSecsSinceEpoch()}});
    });
    // This handler and the others that capture `this` need the object to outlive the routes.
    routes.on("POST", "/beautify/service/task/convertthemetemplate",
              [this](const HttpRequest& request) { return convert(request); });
    routes.below("GET", "/api/v5/files/", [this](const HttpRequest& request) { return metadata(request); });
    routes.on("POST", "/proxy/tools/api/cloud/v1/delete_file",
              [this](const HttpRequest& request) { return remove(request); });
    // Nothing saves themes yet, so there is no record to remove.
    routes.on("POST", "/user/cloud/theme/v1/del", [](const HttpRequest& request) {
        return request.json()["ids"].toArray().isEmpty() ? codeFailure("ids: a theme is needed")
                                                         : codeReply(QJsonObject());
    });
}
