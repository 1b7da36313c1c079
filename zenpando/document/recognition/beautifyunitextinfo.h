// What a recognition service found out about one unit of a slide.
#pragma once

#include <QMap>
#include <QString>
#include <QVector>

// A paragraph of a shape's text. Both ends are inside.
struct BeautifyTextRange {
    int start = -1;
    int end = -1;
    int outline = -1; // its level, from 1
    int spaceStart = -1;
    int spaceCount = -1;
    int bulletType = -1;
    int bulletStyle = -1;
    int bulletNumber = -1;
    bool split = false; // a paragraph is to end here
    bool deleteEnter = false;
    QString customBullet;

    int length() const { return end - start + 1; }
};

using BeautifyTextRanges = QVector<BeautifyTextRange>;

struct BeautifyUnitExtInfo {
    QMap<QString, QString> tags; // as they would stand on a shape
    QVector<int> shapeIds;
    QVector<BeautifyTextRanges> paragraphs;          // for each shape
    QVector<BeautifyTextRanges> secondaryParagraphs; // the same, with room for the paragraph ends to come
    QVector<QVector<int>> mergeGroups;
    QString outlineType;     // "one", "one_multi" ...; empty for units without text
    QMap<int, int> groupMap; // the groups that shapes stand in
    int withGroup = 0;       // the group that the unit stands in; 0 = none
    bool overlying = false;  // is a group that other units name
    QString layerLevel;
    bool highlight = false;
    bool compatible = false;
    QString pictureType;
};

enum class ExtInfoState {
    None,
    OneShape,     // the unit has this shape
    PartOfShape,  // several units share one shape; each covers some of its paragraphs
    SeveralShapes // the unit spans them
};
