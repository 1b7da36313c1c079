/*
 * Adds font files to Qt's font database for the running process and keeps a record of them, by
 * which they are found again and taken out. The bytes of a file must pass a check of their table
 * lists before Qt gets them. Adding, looking up and removing share the list of records, which
 * holds the id that Qt needs for the removal. Adding makes the text code forget its fonts;
 * removing also refreshes the open documents.
 */
#include "host/text/privatefonts.h"

#include "host/document/application.h"
#include "host/runtime/localpaths.h"
#include "host/text/fontlibrary.h"
#include "host/text/fonts.h"

#include <QFileInfo>
#include <QFontDatabase>
#include <QtEndian>

#include <algorithm>

namespace
{

constexpr qint64 LargestFont = 64 * 1024 * 1024;

struct PrivateFont {
    int id;
    QString path;
    QStringList faces;
};
std::vector<PrivateFont> privateFonts;

auto findFont(const QString& name)
{
    // Names of faces match in any case, the file's name only exactly. When several records match,
    // the one added first wins.
    return std::ranges::find_if(privateFonts, [&name](const PrivateFont& font) {
        return font.faces.contains(name, Qt::CaseInsensitive) || QFileInfo(font.path).baseName() == name;
    });
}

// A place whose four bytes do not all lie inside the file reads as 0. The results are unsigned
// 32-bit numbers in 64 bits, so sums of two of them cannot wrap.
qint64 numberAt(const QByteArray& file, qint64 place)
{
    return place + 4 <= file.size() ? qFromBigEndian<quint32>(file.constData() + place) : 0;
}

// The face's list of tables begins here. All lie inside the file, and none is missing that every font has.
bool isSoundFace(const QByteArray& file, qint64 start)
{
    constexpr int HeaderSize = 12, EntrySize = 16, OffsetAt = 8, LengthAt = 12;
    if (start + HeaderSize > file.size())
        return false;
    const QByteArray kind = file.mid(int(start), 4);
    if (kind != QByteArray("\0\1\0\0", 4) && kind != "OTTO" && kind != "true")
        return false;
    QByteArrayList missing{"cmap", "head", "hhea", "hmtx", "maxp", "name"};
    // The count is a 16-bit number, the upper half of the four bytes read: 00 0C 00 80 gives 12.
    const qint64 count = numberAt(file, start + 4) >> 16;
    for (qint64 index = 0, entry = start + HeaderSize; index < count; ++index, entry += EntrySize) {
        if (entry + EntrySize > file.size() ||
            numberAt(file, entry + OffsetAt) + numberAt(file, entry + LengthAt) > file.size())
            return false;
        // Tags that are not in the list remove nothing, nor does a tag that comes a second time.
        missing.removeOne(file.mid(int(entry), 4));
    }
    return missing.isEmpty();
}

bool isSoundFont(const QByteArray& file)
{
    constexpr int CountAt = 8, FacesAt = 12, MostFaces = 64;
    if (!file.startsWith("ttcf"))
        return isSoundFace(file, 0);
    const qint64 count = numberAt(file, CountAt);
    if (count == 0 || count > MostFaces)
        return false;
    // An entry beyond the end of the file reads as 0. There the file says "ttcf", which
    // isSoundFace refuses as a kind.
    for (int face = 0; face < count; ++face)
        if (!isSoundFace(file, numberAt(file, FacesAt + 4 * face)))
            return false;
    return true;
}

} // namespace

QStringList KFT_AddPrivateFont(const QString& path)
{
    const QFileInfo info(path);
    const QString place = info.absoluteFilePath();
    // A known file is answered from its record, before the disk is touched, so this also works
    // when the file has gone since.
    if (const auto known = std::ranges::find(privateFonts, place, &PrivateFont::path); known != privateFonts.end())
        return known->faces;

    QFile file(place);
    if (!LocalPaths::plainName(info.fileName()) || !info.isFile() || info.size() > LargestFont ||
        !file.open(QIODevice::ReadOnly))
        return {};
    const QByteArray bytes = file.readAll();
    const int id = isSoundFont(bytes) ? QFontDatabase::addApplicationFontFromData(bytes) : -1;
    if (id < 0)
        return {};
    privateFonts.push_back({id, place, QFontDatabase::applicationFontFamilies(id)});
    text::forgetFonts();
    return privateFonts.back().faces;
}

bool KFT_RemovePrivateFont(const QString& name)
{
    const auto font = findFont(name);
    if (font == privateFonts.end())
        return false;
    // Qt must be told first, because erasing the record ends the iterator that holds the id.
    QFontDatabase::removeApplicationFont(font->id);
    privateFonts.erase(font);
    ClearRenderFontCache();
    return true;
}

QString KFT_GetPrivateFontFilePath(const QString& name)
{
    const auto font = findFont(name);
    return font == privateFonts.end() ? QString() : font->path;
}

void ClearRenderFontCache()
{
    text::forgetFonts();
    const DocumentCollection& documents = DocumentCollection::instance();
    for (int position = 0; position < documents.count(); ++position)
        documents.item(position)->refresh();
}

int KxOnlineFontController::indexOfFont(const QString& name)
{
    const QStringList families = QFontDatabase().families();
    for (int index = 0; index < families.size(); ++index)
        if (plainFamilyName(families[index]).compare(name, Qt::CaseInsensitive) == 0)
            return index;
    return -1;
}
