// The zip file below a package: reads entries within the limits for files from outside, and writes a new
// archive that takes over untouched entries as they lie there, still packed.
#pragma once

#include <QByteArray>
#include <QString>

#include <memory>
#include <vector>

class QIODevice;
struct zip;

namespace package
{

struct OpenFailure;

class Archive
{
public:
    struct Entry {
        QString name; // as written: "ppt/slides/slide1.xml"
        quint64 size = 0;
        quint32 crc = 0;
    };

    ~Archive();

    // Checks names and sizes. Null on failure, with the reason.
    static std::unique_ptr<Archive> open(const QByteArray& bytes, OpenFailure& why);
    // Reads from the file itself while the object lives: for one entry out of a big file.
    static std::unique_ptr<Archive> openInPlace(const QString& path, OpenFailure& why);

    const std::vector<Entry>& entries() const { return m_entries; }
    const QByteArray& bytes() const { return m_bytes; }

    // Unpacks into "target", which has room for the entry's size. False when it is damaged or holds
    // more or less than it says.
    bool read(qint64 index, char* target) const;
    QByteArray read(qint64 index) const; // null on failure

    // The same entries in the same order, packed anew as far as they can be read: damaged files open, but what
    // doesn't fit their directory can't be carried over as it lies. Null on failure.
    std::unique_ptr<Archive> repacked() const;

private:
    Archive();
    bool checkEntries(OpenFailure& why);

    // All that live. A plain row: it must outlast the last of them at the program's end.
    static Archive* s_first;
    Archive* m_next;

    QByteArray m_bytes;
    zip* m_zip = nullptr;
    std::vector<Entry> m_entries;
};

// Writes the entries of an opened archive, with some replaced, removed or added.
class ArchiveWriter
{
public:
    // "source" may be null: then the archive starts empty.
    ArchiveWriter(const Archive* source, QIODevice& target);
    ~ArchiveWriter();

    void replace(qint64 index, const QByteArray& bytes);
    void remove(qint64 index);
    void add(const QString& name, const QByteArray& bytes);

    // Nothing is written before. False when that failed; the target's content is of no use then.
    bool finish(QString& why);

private:
    class Target;

    void put(qint64 index, const QString& name, const QByteArray& bytes);

    std::unique_ptr<Target> m_target;
    zip* m_zip = nullptr;
    std::vector<QByteArray> m_held; // libzip reads them while it writes
    QString m_failure;
};

} // namespace package
