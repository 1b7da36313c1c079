/*
 * Gives out delivered parameters and unpacks zip archives below a folder. unzip() goes over the
 * archive twice: first it checks the names and kinds of all entries, then it writes them, with one
 * limit for the unpacked bytes of the whole archive. If an entry fails to be written, the files
 * written before it are removed.
 */
#include "host/addons/kpomracorelite.h"

#include "host/runtime/hostconfig.h"
#include "host/runtime/kfpccomb.h"
#include "host/runtime/localpaths.h"
#include "host/runtime/runtime.h"

#include <QDir>
#include <QSaveFile>

#include <sys/stat.h>
#include <zip.h>

namespace
{

constexpr quint64 LargestArchive = quint64(1) << 30; // unpacked

using Archive = std::unique_ptr<zip_t, decltype(&zip_discard)>;

bool isLink(zip_t* archive, zip_uint64_t index)
{
    zip_uint8_t system = 0;
    zip_uint32_t attributes = 0;
    if (zip_file_get_external_attributes(archive, index, 0, &system, &attributes) != 0)
        return false;
    // Archives made on Unix keep the file mode in the upper 16 bits: 0xA1FF0000 shifted by 16 is
    // octal 120777, a symbolic link. For other systems these bits mean something else, so they
    // aren't looked at.
    return system == ZIP_OPSYS_UNIX && S_ISLNK(attributes >> 16);
}

bool staysInside(const QString& folder, const QString& name)
{
    // A backslash separates steps as well, so "a\b.txt" is checked as "a" and "b.txt". Empty steps
    // are passed over because the name of a folder ends in "/"; a leading "/" is therefore refused
    // separately below.
    for (const QString& step : QString(name).replace(QLatin1Char('\\'), QLatin1Char('/')).split(QLatin1Char('/')))
        if (!step.isEmpty() && !LocalPaths::plainName(step))
            return false;
    return !name.startsWith(QLatin1Char('/')) && LocalPaths::inside(folder, folder + QLatin1Char('/') + name);
}

bool writeEntry(zip_t* archive, zip_uint64_t index, const QString& path, quint64& room)
{
    QDir().mkpath(QFileInfo(path).path());
    QSaveFile file(path);
    zip_file_t* entry = zip_fopen_index(archive, index, 0);
    if (!entry || !file.open(QIODevice::WriteOnly)) {
        if (entry)
            zip_fclose(entry);
        return false;
    }
    char buffer[65536];
    zip_int64_t count = 0;
    while ((count = zip_fread(entry, buffer, sizeof buffer)) > 0) {
        // The limit counts the bytes really unpacked, not the size the archive states. From
        // 1073741824 a full block of 65536 leaves 1073676288 for this and all later entries. The
        // -1 marks the failure for the check at the end.
        if (quint64(count) > room || file.write(buffer, count) != count) {
            count = -1;
            break;
        }
        room -= quint64(count);
    }
    // Closing comes first, so the entry is released whatever the outcome. Without commit() the
    // QSaveFile drops its temporary file and leaves a file already at the path as it was.
    return zip_fclose(entry) == 0 && count == 0 && file.flush() && file.commit();
}

} // namespace

QJsonObject IKPomraCoreLite::parameters(int group, int id) const
{
    if (group != KFpccomb::Product)
        return {};
    return HostConfig::instance().group(HostConfig::Section::Items, QString::number(id));
}

bool IKPomraCoreLite::unzip(const QString& file, const QString& folder, QStringList* files) const
{
    int error = 0;
    const Archive archive(zip_open(QFile::encodeName(file).constData(), ZIP_RDONLY, &error), &zip_discard);
    if (!archive || !QDir().mkpath(folder))
        return false;

    // All names are looked at before the first file is written.
    QStringList names;
    const zip_int64_t count = zip_get_num_entries(archive.get(), 0);
    for (zip_int64_t index = 0; index < count; ++index) {
        const QString name = QString::fromUtf8(zip_get_name(archive.get(), index, 0));
        if (name.isEmpty() || !staysInside(folder, name) || isLink(archive.get(), index))
            return false;
        names.append(name);
    }

    quint64 room = LargestArchive;
    QStringList written;
    // Each entry added exactly one name above, so an index into the names is also the entry's
    // index in the archive.
    for (int index = 0; index < names.size(); ++index) {
        const QString path = folder + QLatin1Char('/') + names[index];
        if (names[index].endsWith(QLatin1Char('/'))) {
            QDir().mkpath(path);
            continue;
        }
        if (!writeEntry(archive.get(), index, path, room)) {
            // Folders made on the way stay, and the caller's list is left untouched.
            for (const QString& done : qAsConst(written))
                QFile::remove(done);
            return false;
        }
        written.append(path);
    }
    if (files)
        *files = written;
    return true;
}

IKPomraCoreLite* pomraCoreLite()
{
    Runtime* runtime = Runtime::instance();
    return runtime ? runtime->service<IKPomraCoreLite>() : nullptr;
}
