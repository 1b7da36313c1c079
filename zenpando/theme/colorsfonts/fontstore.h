// The font groups that one font assistant knows, and their files.
#pragma once

#include "zenpando/theme/colorsfonts/change_font.h"

#include <QString>

#include <map>
#include <optional>
#include <vector>

struct FontFile {
    int id = 0;
    QString localPath; // where the download goes
    QString fontName;
    QString url;
    QString md5;     // checked where it is known
    QString ttfPath; // of an archive: where its font goes
    bool needsDownload = false;

    const QString& fontPath() const { return ttfPath.isEmpty() ? localPath : ttfPath; }

    // Nothing where name and address make no plain file name. Needs no download when its font is there and sound.
    static std::optional<FontFile> make(int id, const QString& name, const QString& url, const QString& md5);
};

struct FontUse {
    enum { EastAsianHeadings = 1, EastAsianTexts = 2, LatinHeadings = 3, LatinTexts = 4 };
    static constexpr int OnlineFont = 1;

    int useType = EastAsianHeadings;
    int fontType = OnlineFont;
    std::optional<FontFile> file; // none: used by its name
    QString name;

    const QString& displayName() const { return file ? file->fontName : name; }
};

struct FontGroup {
    int id = 0;
    bool pending = true; // until no file of it is missing
    std::vector<FontUse> fonts;

    void updatePending();
    QString faceFor(int useType) const; // the last one counts; empty without one
    // One Latin face serves headings and texts where it names no other.
    FontCommand command() const;
};

// Groups keep their addresses as long as the store lives.
class FontStore
{
public:
    FontGroup& obtainGroup(int id) { return m_groups.try_emplace(id, FontGroup{id}).first->second; }
    const FontGroup* findGroup(int id) const;

private:
    std::map<int, FontGroup> m_groups;
};
