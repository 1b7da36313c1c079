/*
 * Reads zip archives through libzip and writes changed copies of them. Both ways of opening end in
 * checkEntries(), which refuses bad names and sizes by the archive's directory before content is
 * unpacked; read() then holds an entry to the size stated there. An ArchiveWriter collects
 * replacements, removals and additions, and finish() writes the result in one go. Its Target is a
 * single libzip source with two sides: reading comes from the old bytes, writing goes to the
 * device. The first failure is kept in the writer and reported by finish(), so callers needn't
 * check each step.
 */
#include "host/package/archive.h"

#include "host/package/package.h"

#include <QBuffer>
#include <QCoreApplication>
#include <QIODevice>
#include <QSet>
#include <QUrl>

#include <zip.h>

#include <cstring>
#include <limits>
#include <utility>

namespace package
{

namespace
{

constexpr qint64 maxEntries = 200'000;
constexpr quint64 maxUnpacked = quint64(4) << 30;
constexpr quint64 usualPacking = 50;       // honest entries grow less when they are unpacked,
constexpr quint64 maxSwelling = 400 << 20; // or not by so much more
constexpr zip_uint16_t firstDay = 0x21;    // that an entry can name; equal states give equal files

QString textOf(zip_error_t* error)
{
    return QString::fromUtf8(zip_error_strerror(error));
}

// Names lead to files elsewhere when someone unpacks them; here they would lead out of the package.
bool isSafeName(const QString& plain)
{
    if (plain.isEmpty() || plain.startsWith('/') || plain.contains('\\') || plain.contains(QChar(0)))
        return false;
    if (plain.size() > 1 && plain[1] == ':')
        return false;
    // The quick search spares most names the split. Only a whole segment counts: "a..b.xml"
    // passes, "a/../b.xml" doesn't.
    return !plain.contains(QLatin1String("..")) || !plain.split('/').contains(QStringLiteral(".."));
}

} // namespace

Archive* Archive::s_first = nullptr;

Archive::Archive()
    : m_next(std::exchange(s_first, this))
{
}

Archive::~Archive()
{
    if (m_zip)
        zip_discard(m_zip);
    // Walks along the links themselves rather than the objects, so the first in the row needs no
    // case of its own.
    Archive** place = &s_first;
    while (*place != this)
        place = &(*place)->m_next;
    *place = m_next;
}

std::unique_ptr<Archive> Archive::open(const QByteArray& bytes, OpenFailure& why)
{
    std::unique_ptr<Archive> archive(new Archive);
    archive->m_bytes = bytes;
    // Copies of one file may be open at once: they hold it together.
    for (const Archive* open = archive->m_next; open; open = open->m_next)
        if (open->m_bytes == bytes)
            archive->m_bytes = open->m_bytes;

    zip_error_t error;
    zip_error_init(&error);
    // The 0 leaves the buffer with us: libzip reads straight from m_bytes while the archive is
    // open. So m_bytes must have its final value before this line and must not change after it.
    zip_source_t* source = zip_source_buffer_create(archive->m_bytes.constData(), archive->m_bytes.size(), 0, &error);
    archive->m_zip = source ? zip_open_from_source(source, ZIP_RDONLY, &error) : nullptr;
    if (!archive->m_zip) {
        // libzip takes over the source only when opening succeeds; after a failure it is still
        // ours to free.
        if (source)
            zip_source_free(source);
        why = {E_FAIL, QCoreApplication::translate("Package", "The file is damaged or is no presentation.")};
    }
    zip_error_fini(&error);
    if (!archive->m_zip || !archive->checkEntries(why))
        return nullptr;
    return archive;
}

std::unique_ptr<Archive> Archive::openInPlace(const QString& path, OpenFailure& why)
{
    std::unique_ptr<Archive> archive(new Archive);
    // m_bytes stays empty on this way, so bytes() has nothing to give to an ArchiveWriter.
    archive->m_zip = zip_open(path.toUtf8().constData(), ZIP_RDONLY, nullptr);
    if (!archive->m_zip) {
        why = {E_FAIL, QCoreApplication::translate("Package", "The file can't be read or is no presentation.")};
        return nullptr;
    }
    return archive->checkEntries(why) ? std::move(archive) : nullptr;
}

bool Archive::checkEntries(OpenFailure& why)
{
    const qint64 count = zip_get_num_entries(m_zip, 0);
    if (count > maxEntries) {
        why = {E_FAIL, QCoreApplication::translate("Package", "The file holds too many parts.")};
        return false;
    }
    m_entries.reserve(count);
    QSet<QString> names;
    names.reserve(static_cast<int>(count));
    quint64 total = 0;
    quint64 swelling = 0;
    for (qint64 index = 0; index < count; ++index) {
        zip_stat_t stat;
        if (zip_stat_index(m_zip, index, 0, &stat) != 0) {
            why = {E_FAIL, QCoreApplication::translate("Package", "The file is damaged.")};
            return false;
        }
        Entry entry{QString::fromUtf8(stat.name), stat.size, stat.crc};
        // Names are judged as they read after decoding, otherwise "..%2Fx.xml" would pass as one
        // harmless segment. The entry itself keeps its name as written.
        const QString plain = entry.name.contains('%') ? QUrl::fromPercentEncoding(entry.name.toUtf8()) : entry.name;
        if (!isSafeName(plain)) {
            why = {E_FAIL, QCoreApplication::translate("Package", "The file holds a part with an unsafe name.")};
            return false;
        }
        // "Slide1.xml" and "slide1.xml" count as the same name, and so do an encoded and a plain
        // spelling.
        const QString key = plain.toLower();
        if (names.contains(key)) {
            why = {E_FAIL, QCoreApplication::translate("Package", "The file holds two parts with the same name.")};
            return false;
        }
        names.insert(key);
        // Counts only what goes beyond fifty times the packed size. 100,000,000 bytes packed into
        // 1,000,000 add 50,000,000; eight such entries stay below the limit of 419,430,400, the
        // ninth crosses it. Dividing in the test keeps the product below from overflowing, as it
        // is formed only when it is no larger than the size.
        if (stat.size / usualPacking > stat.comp_size)
            swelling += stat.size - stat.comp_size * usualPacking;
        // One by one, so that the sum can't run over.
        if (stat.size > maxUnpacked || (total += stat.size) > maxUnpacked || swelling > maxSwelling) {
            why = {E_FAIL, QCoreApplication::translate("Package", "The file is too large when unpacked.")};
            return false;
        }
        m_entries.push_back(std::move(entry));
    }
    return true;
}

bool Archive::read(qint64 index, char* target) const
{
    zip_file_t* file = zip_fopen_index(m_zip, index, 0);
    if (!file)
        return false;
    const quint64 size = m_entries[index].size;
    quint64 done = 0;
    // Starts at 1 so that an entry of size 0, for which the loop doesn't run, isn't taken for a
    // failed read.
    zip_int64_t got = 1;
    while (done < size && (got = zip_fread(file, target + done, size - done)) > 0)
        done += got;
    // One more byte tells whether the entry ends where it says; reaching the end also checks its sum.
    char extra = 0;
    const bool whole = done == size && got >= 0 && zip_fread(file, &extra, 1) == 0;
    zip_fclose(file);
    return whole;
}

QByteArray Archive::read(qint64 index) const
{
    const quint64 size = m_entries[index].size;
    // The size has to fit the int that the array is made with, with some room to spare. An empty
    // entry gives an empty array that isn't null, which repacked() relies on to tell it from a
    // failure.
    if (size > quint64(std::numeric_limits<int>::max() - 64))
        return {};
    QByteArray bytes(static_cast<int>(size), Qt::Uninitialized);
    return read(index, bytes.data()) ? bytes : QByteArray();
}

std::unique_ptr<Archive> Archive::repacked() const
{
    constexpr quint64 worthSaving = 64 << 20; // of what can't be read whole; the size may be a lie
    QBuffer target;
    target.open(QIODevice::WriteOnly);
    ArchiveWriter writer(nullptr, target);
    for (size_t index = 0; index < m_entries.size(); ++index) {
        QByteArray bytes = read(index);
        // A damaged entry is read a second time over zeros: what can be unpacked stays, and the
        // rest is zero. One above 67,108,864 bytes keeps its name and place but becomes empty.
        // Since each entry is added once, the indexes stay the same.
        if (bytes.isNull() && m_entries[index].size <= worthSaving) {
            bytes.fill('\0', int(m_entries[index].size));
            read(index, bytes.data());
        }
        writer.add(m_entries[index].name, bytes);
    }
    QString why;
    OpenFailure failure;
    return writer.finish(why) ? open(target.data(), failure) : nullptr;
}

// What libzip reads from and writes to: the opened bytes on one side, the device on the other.
class ArchiveWriter::Target
{
public:
    Target(const QByteArray& source, QIODevice& device)
        : m_source(source)
        , m_device(device)
    {
        zip_error_init(&m_error);
    }
    ~Target() { zip_error_fini(&m_error); }

    // libzip knows only a plain function and a pointer; "self" is the Target that was given to
    // zip_source_function_create().
    static zip_int64_t handle(void* self, void* data, zip_uint64_t size, zip_source_cmd_t command)
    {
        return static_cast<Target*>(self)->handle(data, size, command);
    }

private:
    zip_int64_t handle(void* data, zip_uint64_t size, zip_source_cmd_t command)
    {
        switch (command) {
        case ZIP_SOURCE_OPEN:
            m_position = 0;
            return 0;
        case ZIP_SOURCE_READ:
            return read(data, size);
        case ZIP_SOURCE_SEEK: {
            const zip_int64_t position =
                zip_source_seek_compute_offset(m_position, m_source.size(), data, size, &m_error);
            if (position < 0)
                return -1;
            m_position = position;
            return 0;
        }
        case ZIP_SOURCE_TELL:
            return m_position;
        case ZIP_SOURCE_STAT: {
            auto* stat = static_cast<zip_stat_t*>(data);
            zip_stat_init(stat);
            stat->size = m_source.size();
            stat->valid |= ZIP_STAT_SIZE;
            return sizeof(zip_stat_t);
        }
        case ZIP_SOURCE_WRITE:
            // A short write counts as a failure, since libzip would go on as if all bytes had
            // arrived.
            return m_device.write(static_cast<const char*>(data), size) == qint64(size) ? zip_int64_t(size) : fail();
        case ZIP_SOURCE_SEEK_WRITE: {
            const zip_int64_t position =
                zip_source_seek_compute_offset(m_device.pos(), m_device.size(), data, size, &m_error);
            return position >= 0 && m_device.seek(position) ? 0 : fail();
        }
        case ZIP_SOURCE_TELL_WRITE:
            return m_device.pos();
        case ZIP_SOURCE_ERROR:
            return zip_error_to_data(&m_error, data, size);
        case ZIP_SOURCE_SUPPORTS:
            return ZIP_SOURCE_SUPPORTS_WRITABLE;
        // Nothing to do: bytes go to the device at once, so a rollback takes none of them back,
        // and the Target belongs to the writer, not to libzip.
        case ZIP_SOURCE_CLOSE:
        case ZIP_SOURCE_FREE:
        case ZIP_SOURCE_BEGIN_WRITE:
        case ZIP_SOURCE_COMMIT_WRITE:
        case ZIP_SOURCE_ROLLBACK_WRITE:
        case ZIP_SOURCE_REMOVE:
            return 0;
        default:
            zip_error_set(&m_error, ZIP_ER_OPNOTSUPP, 0);
            return -1;
        }
    }

    zip_int64_t read(void* data, zip_uint64_t size)
    {
        // The position never exceeds the size, because libzip's offset computation refuses targets
        // outside the data. At the end the count is 0, which tells libzip that no more comes.
        const zip_uint64_t rest = quint64(m_source.size()) - m_position;
        const zip_uint64_t count = std::min(size, rest);
        std::memcpy(data, m_source.constData() + m_position, count);
        m_position += count;
        return count;
    }

    zip_int64_t fail()
    {
        zip_error_set(&m_error, ZIP_ER_WRITE, errno);
        return -1;
    }

    // Shares the data of the archive, which may therefore go before the writer does. The device is
    // only referred to and has to outlive it.
    const QByteArray m_source;
    QIODevice& m_device;
    quint64 m_position = 0;
    zip_error_t m_error;
};

ArchiveWriter::ArchiveWriter(const Archive* source, QIODevice& target)
    : m_target(std::make_unique<Target>(source ? source->bytes() : QByteArray(), target))
{
    zip_error_t error;
    zip_error_init(&error);
    zip_source_t* both = zip_source_function_create(&Target::handle, m_target.get(), &error);
    m_zip = both ? zip_open_from_source(both, source ? 0 : ZIP_CREATE | ZIP_TRUNCATE, &error) : nullptr;
    if (!m_zip) {
        m_failure = textOf(&error);
        if (both)
            zip_source_free(both);
    }
    zip_error_fini(&error);
}

ArchiveWriter::~ArchiveWriter()
{
    // Without a successful finish() the changes are dropped unwritten. libzip still calls the
    // Target here, which works because members are destroyed only after this body.
    if (m_zip)
        zip_discard(m_zip);
}

void ArchiveWriter::replace(qint64 index, const QByteArray& bytes)
{
    put(index, {}, bytes);
}

void ArchiveWriter::add(const QString& name, const QByteArray& bytes)
{
    if (!name.endsWith('/'))
        return put(-1, name, bytes);
    if (!m_zip)
        return;
    const qint64 place = zip_dir_add(m_zip, name.toUtf8().constData(), ZIP_FL_ENC_UTF_8);
    if (place < 0 || zip_file_set_dostime(m_zip, place, 0, firstDay, 0) != 0)
        m_failure = textOf(zip_get_error(m_zip));
}

void ArchiveWriter::remove(qint64 index)
{
    // Only marks the entry. The others keep their indexes until the archive is closed, so those
    // from the source's entries() stay valid through a series of changes.
    if (m_zip && zip_delete(m_zip, index) != 0)
        m_failure = textOf(zip_get_error(m_zip));
}

void ArchiveWriter::put(qint64 index, const QString& name, const QByteArray& bytes)
{
    if (!m_zip || !m_failure.isEmpty())
        return;
    // libzip gets a bare pointer and reads it only in finish(). The held copy keeps the data
    // alive, and a growing vector moves the array objects, not the bytes they point to.
    m_held.push_back(bytes);
    zip_source_t* content = zip_source_buffer(m_zip, m_held.back().constData(), m_held.back().size(), 0);
    const qint64 place = !content     ? -1
                         : index >= 0 ? (zip_file_replace(m_zip, index, content, 0) == 0 ? index : -1)
                                      : zip_file_add(m_zip, name.toUtf8().constData(), content, ZIP_FL_ENC_UTF_8);
    if (place < 0) {
        m_failure = textOf(zip_get_error(m_zip));
        // As with opening, libzip owns the content only after it has accepted it.
        if (content)
            zip_source_free(content);
        return;
    }
    // Pictures and films are packed already: packing them again costs time and gains nothing.
    static const QStringList packed{"png", "jpg", "jpeg", "gif", "mp4", "m4v", "mp3", "m4a", "wmv", "xlsx"};
    const bool store = packed.contains(name.mid(name.lastIndexOf('.') + 1).toLower());
    zip_set_file_compression(m_zip, place, store ? ZIP_CM_STORE : ZIP_CM_DEFLATE, 0);
    zip_file_set_dostime(m_zip, place, 0, firstDay, 0);
}

bool ArchiveWriter::finish(QString& why)
{
    if (m_zip && m_failure.isEmpty()) {
        // All writing happens in here. After an earlier failure it isn't reached and the device
        // stays untouched. Success also frees the handle, so it must be cleared or the destructor
        // would free it again; after a failure the destructor still has to.
        if (zip_close(m_zip) == 0) {
            m_zip = nullptr;
            return true;
        }
        m_failure = textOf(zip_get_error(m_zip));
    }
    why = m_failure;
    return false;
}

} // namespace package
