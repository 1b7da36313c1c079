// Finds out by its pixels what a picture shows and where its main object is.
#pragma once

#include <QImage>
#include <QRect>

struct Sight {
    QString kind; // "logo", "portrait", "photo", "wenzi" (text), "biaoge" (table) or "tubiao" (chart, screen)
    QRect object; // pixels; null when nothing stands out
    QImage mask;  // as large as the picture: white where the object is, black elsewhere
};
Sight lookAt(const QImage& picture);

// Programs paint plain areas; in photos hardly any pixel is the same as its neighbours. Scaling wipes that out.
bool isPainted(const QImage& picture);

bool mayBeCropped(const QString& kind);
bool showsPeople(const QString& kind);
bool isRead(const QString& kind); // text, tables and charts
