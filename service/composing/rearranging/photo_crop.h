// What a photo may lose of its edges, so that it fills a frame of another form.
#pragma once

#include "service/composing/tidying/drawing.h"
#include "service/composing/workpiece/subject.h"

constexpr double wholePhoto = 0.99; // of it is seen

class PhotoCrop
{
public:
    PhotoCrop(Drawing& drawing, int photo);

    bool isPlain() const;  // an opaque rectangle
    bool isPhoto() const;  // in a plain frame
    bool hasEdges() const; // that others can join; drawings may, too, but stay whole
    // 0 where too much is cut away: things are seen whole; people may lose a little at both sides, as they do in any
    // photo.
    double shareKept(const QSizeF& frame) const;
    void fill(const QRectF& frame);

private:
    const SlideShape& photo() const { return m_drawing.at(m_photo); }

    Drawing& m_drawing;
    int m_photo;
    Subject m_subject;
};
