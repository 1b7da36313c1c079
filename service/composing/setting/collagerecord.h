// What the pictures of a collage have on record, for the client that lets the user go on with it: how the collage was
// made, and the size and crop that the user had given each picture. A new collage starts from those.
#pragma once

#include "service/matching/plan.h"

bool isOneCollage(const SlideFile& file, const SlideContent& content, const Reading& reading); // all its pictures
void bringBackUserCrops(const SlideFile& file, SlideContent& content);

class CollageRecord
{
public:
    // `objects` are the pictures with their frames. `id`: that of their collage; a new one when it is empty.
    CollageRecord(const PlannedCollage& collage, const QVector<PlannedObject>& objects, const QString& id);

    // The picture is as the user had it.
    QMap<QString, QString> tagsFor(const SlideShape& picture) const;
    // Once it has its frame.
    static QMap<QString, QString> tagsOfFrame(const SlideShape& picture);

private:
    QMap<QString, QString> m_common;
};

QString collageIdOf(const SlideFile& file, const SlideShape& picture);
