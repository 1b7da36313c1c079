// Pairs of faces for headings and texts, as the build has listed them.
#pragma once

#include <QHash>
#include <QString>
#include <QStringList>
#include <QVector>

struct FontGroup {
    int id = 0;
    QString name; // English
    QString chineseName;
    QStringList styles;
    QStringList faces; // by "use_type" from 1: east Asian headings and texts, Latin headings and texts
    QString card;      // a picture of it; for `Designs::address`

    const QString& heading() const { return faces[2]; }
    const QString& body() const { return faces[3]; }
};

class FontGroups
{
public:
    explicit FontGroups(const QString& folder); // none when the folder has no list

    const QVector<FontGroup>& all() const { return m_groups; }
    const FontGroup* byId(int id) const; // null for an unknown one

    // For a deck of these Latin faces: its own pair is left out, and those whose texts run no wider come first.
    QVector<const FontGroup*> forDeck(const QString& heading, const QString& body) const;

private:
    QVector<FontGroup> m_groups;
    QHash<QString, double> m_widths; // of letters, by their face
};
