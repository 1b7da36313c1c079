#include "zenpando/theme/colorsfonts/fontstore.h"

#include "host/runtime/configvalues.h"
#include "host/runtime/localpaths.h"
#include "zenpando/theme/colorsfonts/kfontassistant.h"

#include <QFileInfo>
#include <QUrl>

#include <algorithm>

namespace
{

QString extensionOf(const QString& url)
{
    const QString suffix = QFileInfo(QUrl(url).path()).suffix();
    const bool keepsNone = ovrt::ovcmc::value("VUZAVOZOdizuredUze", "version") == "vy";
    return suffix.isEmpty() || keepsNone ? QString() : '.' + suffix;
}

} // namespace

void FontGroup::updatePending()
{
    pending = pending &&
              std::ranges::any_of(fonts, [](const FontUse& font) { return font.file && font.file->needsDownload; });
}

FontGroup& FontStore::obtainGroup(int id)
{
    return m_groups.try_emplace(id, FontGroup{id}).first->second;
}

const FontGroup* FontStore::findGroup(int id) const
{
    const auto group = m_groups.find(id);
    return group == m_groups.end() ? nullptr : &group->second;
}

FontFile* FontStore::obtainFile(int id, const QString& name, const QString& url, bool needsDownload)
{
    if (const auto known = m_files.find(id); known != m_files.end())
        return &known->second;
    const QString fileName = name + extensionOf(url);
    if (!LocalPaths::plainName(name) || !LocalPaths::plainName(fileName))
        return nullptr;

    const QString folder = KFontAssistant::hiddenFontsDir();
    FontFile file{id, folder + fileName, name, url};
    if (fileName.endsWith(".zip"))
        file.ttfPath = folder + (name.endsWith(".ttf") ? name : name + ".ttf");
    file.needsDownload = needsDownload && !QFileInfo::exists(file.fontPath());
    return &(m_files[id] = file);
}
