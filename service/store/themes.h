// The themes for whole decks, as the build has made them, and the records by which clients fetch their files.
#pragma once

#include "service/http/routes.h"
#include "service/store/design.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QMap>
#include <QStringList>

struct StoredFile {
    QString name; // for `Designs::address`
    QString md5;
    int size = 0;
};

// One that no machine has installed.
struct FetchedFont {
    int id = 0;
    QString name;
    StoredFile archive; // the font, then its licence
    StoredFile bare;
};

struct DeckTheme {
    int id = 0; // also its "tdx" and the index in its tags
    QString name;
    QString look;
    QString colorTag;   // "red", "blue" ...
    QStringList styles; // "simple", "business", "chinese", "cartoon", "technology"
    QStringList scenes; // that it suits, the best first
    bool isDark = false;
    int backgroundStyle = 1; // 1 light 1, 4 dark 1
    QStringList colors;      // twelve "#rrggbb", in the order of the colour scheme
    QStringList fonts;       // by "use_type" from 1: east Asian headings and texts, Latin headings and texts
    StoredFile file;
    QMap<int, StoredFile> contents; // by their number of items
    QStringList pictures;           // cover, contents, section, text, end; for `Designs::address`
    QVector<Design> designs;        // for a single cover, section, end or table of contents; with the theme's id
};

class Themes
{
public:
    explicit Themes(const QString& folder); // none when the folder has no catalogue

    const QVector<DeckTheme>& all() const { return m_themes; }
    const DeckTheme* byId(int id) const;
    const QVector<FetchedFont>& fetchedFonts() const { return m_fonts; }
    const FetchedFont* fetchedFont(const QString& name) const; // null for installed ones
    const FetchedFont* fetchedFont(int id) const;

    QJsonObject record(const HttpRequest& request, const DeckTheme& theme) const; // "lists" and "datas"
    // Each tells its size under both names that clients know.
    static QJsonArray contentsFiles(const HttpRequest& request, const DeckTheme& theme);

    void addRoutes(Routes& routes) const;

private:
    QVector<DeckTheme> m_themes;
    QVector<FetchedFont> m_fonts;
};
