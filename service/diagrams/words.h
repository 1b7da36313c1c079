// What a diagram is to say or to show, as clients tell it: a tree of items, texts and pictures.
#pragma once

#include <QJsonArray>
#include <QJsonObject>
#include <QString>
#include <QStringList>
#include <QVector>

namespace Structure
{
inline const QString parallel = "parallel";
inline const QString steps = "steps";
inline const QString cycle = "cycle";
inline const QString pyramid = "pyramid";
inline const QString contrast = "contrast";
inline const QString centre = "centre"; // the first item; its parts are the others
inline const QString pictures = "pictures";
} // namespace Structure

struct DiagramWords {
    struct Line {
        QString text;
        int level = 0; // below the first of its item
    };
    struct Item {
        QVector<Line> lines;
        QString picture; // number of the user's shape that shows it
    };
    QVector<Item> items;
    QStringList colors; // of the deck that it is for, as `recolour` takes them; empty where nobody told
    QStringList fonts;  // of its headings and texts
    QString structure;  // that was asked for or is plain from the tree; empty: the words will tell

    static DiagramWords read(const QJsonObject& document);
    // Several texts are items, and a short one before a long one is its heading; a single one is cut where it counts.
    // Items that are known name their texts by number.
    static DiagramWords ofTexts(const QStringList& texts, const QJsonArray& items = {});
    static DiagramWords ofCount(int items); // nothing is said yet

    QJsonObject toJson() const;
    bool hasText() const;
    bool arePictures() const; // and nothing else
};
