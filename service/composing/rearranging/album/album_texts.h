// The captions of an album and the remark about all of it: their letters, and the room that they need.
#pragma once

#include "service/composing/rearranging/album/album_parts.h"
#include "service/composing/tidying/pictures/column_of_texts.h"

#include <map>

class AlbumTexts
{
public:
    AlbumTexts(Drawing& drawing, const AlbumParts& found);

    struct Captions {
        double size;         // of their letters
        double narrower = 0; // than its picture, each of them: large letters would run on into the next one
    };
    const Captions& captions() const { return m_captions; }
    void write(const Captions& captions);
    double largestCaptions() const; // with which they may be tried
    double growthOfCaption(int text) const;
    double growthOfRemark() const { return m_raisedRemark; }

    double heightBelow(int picture, double width); // with the air above it
    QRectF placeBelow(int picture, const QRectF& above);
    double footOf(const QVector<QRectF>& pictures);
    bool areShortBelow(const QVector<QRectF>& pictures); // no narrow columns, no single word on the last line

    double heightOfRemark(double width);
    double besideRemark() const;

    void set(int text, const QRectF& place, double by) { m_column.set(text, place, by, false); }
    bool areCentred() const { return m_areCentred; } // all captions

private:
    const SlideShape& at(int shape) const { return m_drawing.at(shape); }
    double usualSizeOfCaptions() const;
    double usualGrowthOfRemark() const;
    double heightOf(int text, double width, double by);
    double heightAsPainted(int text, double width, double by) const;
    double heightOfCaption(int picture, double width);

    const Drawing& m_drawing;
    const AlbumParts& m_found;
    const double m_scale;
    ColumnOfTexts m_column;
    std::map<std::pair<int, int>, double> m_known; // heights of texts
    Captions m_captions;
    const double m_raisedRemark;
    const bool m_areCentred;
};
