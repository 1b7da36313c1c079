// How a collage was made. Each of its pictures has this on record, as JSON.
#pragma once

#include <QMarginsF>
#include <QString>

struct KPlacingPicturesInfo {
    QMarginsF margin; // from the area of the collage to its pictures; points
    bool fullPicture = false;
    QString code;   // the name of its layout
    QString scheme; // the code of its layout, which pages call "schema"
    QString lastFullPicture;
    QString lastCropPicture;
    double spacing = 5;

    bool fromJson(const QString& json); // what the text doesn't have stays as it is; false when it is no record at all
    QString toJson() const;
    void setCode(const QString& name); // also the last one of its kind, so fullPicture comes first
};
