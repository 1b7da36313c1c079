// How a picture is to fill the area that a template keeps for it. Templates write it as JSON on the area's shape.
#pragma once

#include <QString>
#include <QVector>

class QJsonObject;

struct FillAreaRule {
    enum Mode : int { OtherMode = -1, Full = 0, Fixed = 1, Adaptive = 2 };
    enum ScaleStrategy : int { Smart = 0, Stretch = 1 };

    Mode fillMode = OtherMode;
    ScaleStrategy scaleStrategy = Smart;
    QVector<int> fillEffects; // 1 to 4
    double widthMax = 0;
    double widthMin = 0;
    double heightMax = 0;
    double heightMin = 0;
    QString fillAlign; // as written; fillAlignCode() reads it
};

FillAreaRule parseFillAreaRule(const QJsonObject& json);

enum FillAlign : int {
    NoFillAlign = -1,
    AlignLeftTop = 0,
    AlignLeftBottom = 1,
    AlignLeftMiddle = 2,
    AlignRightTop = 3,
    AlignRightBottom = 4,
    AlignRightMiddle = 5,
    AlignCenterTop = 6,
    AlignCenterBottom = 7,
    AlignCenterMiddle = 8,
    AlignAll = 9
};
FillAlign fillAlignCode(const QString& text); // "LeftTop" or "lt", in any case
