// Where the letters of a drawing may grow.
#pragma once

#include <QHash>
#include <QRectF>
#include <QString>

class Drawing;

class RoomForLetters
{
public:
    // The distance that letters keep from others, against the usual one; how much of the page's margins at both sides
    // they may take, in points.
    explicit RoomForLetters(const Drawing& drawing, double distance = 1, double ofMargin = 0);

    // What is free around texts that have no frame, and what belongs to them, with the margins that they keep.
    QRectF around(const QVector<int>& shapes, const QRectF& letters) const;
    // In a frame that can be seen, clear of numbers and icons on its edge.
    QRectF inFrame(int text, const QRectF& letters, double size) const;
    // By the ground's pictures, where they come to stand, with a margin at the sides on which they grow.
    bool isCut(const QRectF& place, const QRectF& letters) const;
    // Paper has stains and edges everywhere. There the frame that its layout gives a text tells where letters may
    // stand.
    QRectF onPaper(int shape) const;
    QString alignmentOf(int shape) const;

private:
    // The other shape with what letters keep clear around it: all that is there, if that isn't much.
    QRectF withMargin(int shape, const QRectF& letters, double line) const;
    bool isOnPattern(const QRectF& letters) const;
    // Grounds have panels and ornaments of their own.
    QRectF onSameGround(QRectF reach, const QRectF& letters) const;

    const Drawing& m_drawing;
    const double m_distance, m_ofMargin;
    mutable QHash<int, QString> m_alignments; // asked for each pair of texts
};
