// What the list of designs says about one of them. Boxes are in points.
#pragma once

#include <QJsonObject>
#include <QMap>
#include <QRectF>
#include <QString>
#include <QStringList>
#include <QVector>

// Where a design takes something of the user's.
struct Place {
    // "title", "subtitle", "number", "heading", "detail", "point", "entry", "list", "statement", "prose", "caption",
    // "object"; spare ones also "lead", "note", "byline"
    QString role;
    QString type; // of its unit
    QString index;
    int shape = 0; // id in the design's file; 0 for a spare place
    int item = 0;  // from 1; 0 when it belongs to no point
    QRectF box;
    double size = 0; // the largest of its letters
    QString ink;     // colours as the scripts write them: "accent1", "tx1 20", "accent2 -25", "accent1 @10"
    QString ground;  // directly under the text; empty for the slide's own
    QString fit;     // of objects: "fill", "contain" or "stand"
    QString align = "l";
    QString anchor = "t";
    QString font = "mn"; // "mj" for that of headings
    bool bold = false;
    bool caps = false;
    double spacing = 1;  // of its lines
    bool bleeds = false; // a picture that reaches the slide's edges

    QChar letter() const { return type.isEmpty() ? QChar() : type.back(); }
    bool isObject() const { return role == QLatin1String("object"); }
};

struct Design {
    int id = 0;
    // "title", "contents", "sectionTitle", "text", "endPage", "diagram", "smartdiagram" (which no gallery lists),
    // "table", "cutout", ...
    QString kind;
    int items = 0;  // places for points or diagram parts; 0 where the kind has none
    QString screen; // "16:9" or "4:3"
    QString look;
    QString variant;  // tells designs of one kind apart: of diagrams their style
    QString category; // with the number, names the template that the slide belongs to
    int number = 0;
    int index = 0; // of the slide within the template
    QString file;  // its name changes with the content
    QString thumbnail;
    QByteArray md5;
    qint64 size = 0;

    QString arrangement;      // the same name in every look
    QString holds;            // "cover", "points", "headed", "entries", "list", "statement", "prose" or "none"
    bool own = false;         // its body can stand in the look of the user's deck
    bool artOnLayout = false; // in place of a ground of its own
    bool ordered = false;
    bool numbered = false;
    QString structure;       // of diagrams
    bool rearranges = false; // all that the slide holds comes to new places, or it doesn't suit it
    bool rigid = false;      // it has round parts, and so mustn't be stretched much
    int fewestLetters = 0;   // of the longest point, for it to look its best
    int mostLetters = 0;
    int columns = 1;
    bool objects = false; // has a place for the user's pictures, tables or charts
    int objectCount = 0;
    QString takes;       // "picture", "any", "table" or "cutout"; "drawn": whatever somebody has drawn
    QRectF body;         // the room of the arrangement; null where that is the whole slide
    QRectF drawn;        // the part of it that is used
    int firstOfBody = 0; // id of its first shape; those before are ground and head
    QVector<Place> places;
    QVector<Place> spare; // made only when there is such a text

    QVector<QVector<int>> shapesOfItems; // ids, with their cards and marks

    QRectF windows;   // around those that a photo shows through; null for other designs
    QStringList mask; // rows of it, "1" where a window is

    static Design read(const QJsonObject& entry);

    bool isDiagram() const { return kind == QLatin1String("diagram") || kind == QLatin1String("smartdiagram"); }
    QSizeF slideSize() const { return {screen == QLatin1String("4:3") ? 720.0 : 960.0, 540}; }
    // What the user has drawn stays, only tidier. Its file is never used.
    bool tidies() const
    {
        return (own && arrangement == QLatin1String("whole") && kind != QLatin1String("design")) || rearranges;
    }
    const Place* place(const QString& role, int item = 0) const; // spare ones too; item 0: any
    QString templateId() const { return category + QString::number(number); }
    QString slideId() const { return templateId() + '_' + QString::number(index); }
    QString unitId(const Place& place) const { return templateId() + "_1*" + place.type + '*' + place.index; }
    QMap<QString, QString> unitTags(const Place& place) const;
};

// Designs come in two shapes; every other slide gets the nearer one.
QString screenOf(const QSizeF& size);
