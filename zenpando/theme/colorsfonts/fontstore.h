// The font groups that one font assistant knows, and their files.
#pragma once

#include <QString>

#include <map>
#include <vector>

struct FontFile {
    int id = 0;
    QString localPath; // where the download goes
    QString fontName;
    QString url;
    QString md5;     // checked where it is known
    QString ttfPath; // of an archive: where its font goes
    bool needsDownload = false;

    QString fontPath() const { return ttfPath.isEmpty() ? localPath : ttfPath; }
};

struct FontUse {
    enum { TitleText = 1, BodyText = 2 };
    static constexpr int OnlineFont = 1;

    int useType = TitleText;
    int fontType = OnlineFont;
    FontFile* file = nullptr; // null: used by its name
    QString name;

    QString displayName() const { return file ? file->fontName : name; }
};

struct FontGroup {
    int id = 0;
    bool pending = true; // until no file of it is missing; then never again
    std::vector<FontUse> fonts;

    void updatePending();
};

// Groups and files keep their addresses as long as the store lives.
class FontStore
{
public:
    FontGroup& obtainGroup(int id);
    const FontGroup* findGroup(int id) const;
    // A known file stays as it is. Null where name and address make no plain file name.
    FontFile* obtainFile(int id, const QString& name, const QString& url, bool needsDownload);

private:
    std::map<int, FontGroup> m_groups;
    std::map<int, FontFile> m_files;
};
