#pragma once

#include <QString>

#include <functional>

// The application's log: "log" in the user's data folder, one file a day, seven kept. Any thread may write.
// Texts are cut at 4 KB, and what looks like a login, a signature or a query string is blanked.
class KxLoggerLite
{
public:
    enum Level { Info, Warning, Error, Fatal };

    static void writeInfo(const QString& tag, const QString& text) { write(Info, tag, text); }
    static void writeWarning(const QString& tag, const QString& text) { write(Warning, tag, text); }
    static void writeError(const QString& tag, const QString& text) { write(Error, tag, text); }
    static void writeFatal(const QString& tag, const QString& text) { write(Fatal, tag, text); }
    static void write(Level level, const QString& tag, const QString& text);

    // Hears every line beside the file, with its text as written; for tests. Empty takes it away.
    using Sink = std::function<void(Level, const QString& tag, const QString& text)>;
    static void setSink(Sink sink);

    // Between the two calls lines go to a file in this folder; otherwise only to the sink.
    static void open(const QString& folder);
    static void close();
};
