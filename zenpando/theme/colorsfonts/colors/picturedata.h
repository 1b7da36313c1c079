// The pictures that a presentation uses, for a page that shows them small.
#pragma once

#include "zenpando/document/pictures/pictures.h"

#include <QObject>
#include <QVector>

class Shape;
class SlideBase;
class _Presentation;

namespace picture_data
{

struct Picture {
    int group = 0; // 0 on slides; else the number of the design
    QString title;
    drawing::PictureAtomPtr image;
};

// Slides and masters have a list each; the one for what the user is editing counts.
class PictureDataHelper : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    void reset(); // the lists are made anew when they are needed next
    const QVector<Picture>& pictures();

    // Has their small versions made, one in each turn of the event loop; `requestFinish` follows in a later one.
    void requestPictures(int offset, int limit);
    QByteArray thumbnail(const Picture& picture) const; // as Base64 text; empty when there is none

signals:
    void requestFinish(int offset, int limit);

private:
    void collect();
    void collectPage(SlideBase& page, const QString& title, int group, QVector<Picture>& list);
    void collectShape(Shape& shape, const QString& title, int group, QVector<Picture>& list);
    void makeNext(int index, int offset, int limit);

    QVector<Picture> m_slidePictures;
    QVector<Picture> m_masterPictures;
    BEAUTIFYDOCUMENT::Base64Pictures m_thumbnails;
    int m_collection = 0; // requests for earlier ones end without pictures
    bool m_needsRefresh = true;
};

} // namespace picture_data
