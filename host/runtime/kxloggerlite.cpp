/*
 * Sends each line down one path: write cuts the text, blanks it, and only then takes the lock to
 * append to the day's file and call the sink. The state sits in one Log object, and an empty
 * folder in it means that no file is written. Files change with the date when a line arrives, not
 * by a timer.
 */
#include "host/runtime/kxloggerlite.h"

#include <QDateTime>
#include <QDir>
#include <QFile>
#include <QRegularExpression>

#include <mutex>

namespace
{
constexpr int LongestText = 4096; // bytes
constexpr int KeptFiles = 7;

struct Log {
    std::recursive_mutex lock; // a sink may log
    QString folder;
    QDate day;
    QFile file;
    KxLoggerLite::Sink sink;
};

Log& log()
{
    static Log* const log = new Log; // written to until the very end
    return *log;
}

QString cut(const QString& text)
{
    const QByteArray bytes = text.toUtf8();
    if (bytes.size() <= LongestText)
        return text;
    // Bytes of the form 10xxxxxx continue a UTF-8 character. In a text of three-byte characters
    // byte 4096 is such a one, so the end steps back to 4095 and 1365 whole characters remain.
    int end = LongestText;
    while (end > 0 && (static_cast<unsigned char>(bytes[end]) & 0xC0) == 0x80)
        --end; // not through the middle of a character
    return QString::fromUtf8(bytes.constData(), end);
}

QString withoutSecrets(QString text)
{
    static const QRegularExpression query(QStringLiteral(R"((\b[a-z][a-z0-9+.-]*://[^\s"'?#]*\?)[^\s"'#]*)"),
                                          QRegularExpression::CaseInsensitiveOption);
    // Quoted as in JSON (once or, inside a JSON text, twice), else up to the end of the value or, where blanks and
    // semicolons belong to it, of the line.
    static const QRegularExpression named(
        QStringLiteral(R"(((?:\b|_)(?:cookie|authorization|token|sig|encrypt_data)(?:\\*["'])?\s*[:=]\s*))"
                       R"((?:"(?:[^"\\]|\\.)*(?:"|$)|\\+"(?:(?!\\+").)*(?:\\+"|$)|'[^']*(?:'|$)|(?<=:)[^\r\n]*|)"
                       R"((?<=: )[^\r\n]*|(?<=cookie=)[^\r\n]*|[^\s&,;}]*))"),
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::DotMatchesEverythingOption);
    text.replace(query, QStringLiteral("\\1..."));
    // Group 1 is the name with its separator and stays, only the value turns into dots. The name
    // has to start at a word boundary or after an underscore.
    text.replace(named, QStringLiteral("\\1..."));
    return text;
}

void removeOldFiles(const QDir& folder)
{
    // ISO dates make the order of names the order of days, so the oldest come first. With ten
    // files the loop removes indexes 0 to 2.
    const QStringList files = folder.entryList({QStringLiteral("pando-*.log")}, QDir::Files, QDir::Name);
    for (int i = 0; i < files.size() - KeptFiles; ++i)
        QFile::remove(folder.filePath(files[i]));
}

// Today's file, opened when the day has changed.
QFile& currentFile(Log& log, const QDate& today)
{
    if (log.file.isOpen() && log.day == today)
        return log.file;
    log.file.close();
    log.day = today;
    const QDir folder(log.folder);
    log.file.setFileName(folder.filePath(QStringLiteral("pando-%1.log").arg(today.toString(Qt::ISODate))));
    if (log.file.open(QIODevice::Append)) {
        log.file.setPermissions(QFile::ReadOwner | QFile::WriteOwner);
        // Runs after today's file has been made, so that it counts as one of those kept.
        removeOldFiles(folder);
    }
    return log.file;
}
} // namespace

void KxLoggerLite::write(Level level, const QString& tag, const QString& text)
{
    // The cut may take away a closing quote, which is why the expressions also let a quoted value
    // end with the text.
    const QString clean = withoutSecrets(cut(text));
    Log& own = log();
    const std::lock_guard lock(own.lock);
    if (!own.folder.isEmpty()) {
        static const char letters[] = "IWEF";
        const QDateTime now = QDateTime::currentDateTime();
        QFile& file = currentFile(own, now.date());
        const QString line =
            QStringLiteral("%1 %2 %3: %4\n")
                .arg(now.toString(Qt::ISODateWithMs), QString(QLatin1Char(letters[level])), tag, clean);
        file.write(line.toUtf8());
        file.flush();
    }
    // A copy is called, so a sink may replace or remove itself while it runs.
    if (const Sink sink = own.sink)
        sink(level, tag, clean);
}

void KxLoggerLite::setSink(Sink sink)
{
    const std::lock_guard lock(log().lock);
    log().sink = std::move(sink);
}

void KxLoggerLite::open(const QString& folder)
{
    const std::lock_guard lock(log().lock);
    // Makes the next line open a file in the new folder, even on the same day.
    log().file.close();
    log().folder = folder;
}

void KxLoggerLite::close()
{
    open(QString());
}
