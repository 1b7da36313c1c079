/*
 * Turns a font's name and address into the paths of its files, and tells which face a group uses
 * for each kind of text. make notes whether a file must be fetched, updatePending sums that up for
 * the group, and command resolves the faces that a change of fonts needs.
 */
#include "zenpando/theme/colorsfonts/fontstore.h"

#include "host/runtime/configvalues.h"
#include "host/runtime/localpaths.h"
#include "host/text/privatefonts.h"
#include "zenpando/theme/colorsfonts/kfontassistant.h"

#include <QFileInfo>
#include <QUrl>

#include <algorithm>

namespace
{

QString extensionOf(const QString& url)
{
    // Parsed as an address first, so that a query stays out of the suffix: "a.ttf?x=1" gives
    // "ttf".
    const QString suffix = QFileInfo(QUrl(url).path()).suffix();
    const bool keepsNone = ovrt::ovcmc::value("VUZAVOZOdizuredUze", "version") == "vy";
    return suffix.isEmpty() || keepsNone ? QString() : '.' + suffix;
}

} // namespace

std::optional<FontFile> FontFile::make(int id, const QString& name, const QString& url, const QString& md5)
{
    const QString fileName = name + extensionOf(url);
    if (!LocalPaths::plainName(name) || !LocalPaths::plainName(fileName))
        return {};
    const QString folder = KFontAssistant::hiddenFontsDir();
    FontFile file{id, folder + fileName, name, url, md5};
    // Name "A" with an address ending in ".zip" downloads to A.zip, and its font goes to A.ttf.
    if (fileName.endsWith(".zip"))
        file.ttfPath = folder + (name.endsWith(".ttf") ? name : name + ".ttf");
    // A file that is there but can't be registered counts as missing. For a good one this test
    // also registers the font.
    file.needsDownload = !QFileInfo::exists(file.fontPath()) || KFT_AddPrivateFont(file.fontPath()).isEmpty();
    return file;
}

void FontGroup::updatePending()
{
    pending = std::ranges::any_of(fonts, [](const FontUse& font) { return font.file && font.file->needsDownload; });
}

QString FontGroup::faceFor(int useType) const
{
    QString face;
    for (const FontUse& font : fonts)
        if (font.useType == useType)
            face = font.displayName();
    return face;
}

FontCommand FontGroup::command() const
{
    const QString latinHeading = faceFor(FontUse::LatinHeadings);
    const QString latinText = faceFor(FontUse::LatinTexts);
    return {{TitleEastAsian, faceFor(FontUse::EastAsianHeadings)},
            {TextEastAsian, faceFor(FontUse::EastAsianTexts)},
            {TitleLatin, latinHeading},
            {TextLatin, latinText.isEmpty() ? latinHeading : latinText}};
}

const FontGroup* FontStore::findGroup(int id) const
{
    const auto group = m_groups.find(id);
    return group == m_groups.end() ? nullptr : &group->second;
}
