// Whether a slide can take another arrangement, and whether one that it took is for it.
#pragma once

#include <QByteArray>
#include <QRectF>
#include <QStringList>
#include <QVector>

class SlideGrounds;
class _Slide;

// Arrows, and labelled boxes in labelled boxes, tell what belongs to what. No arrangement has a place for that.
bool isDrawnFigure(_Slide& slide);

// A text there would run from a light ground into a dark one: over the edge of a band, or into a picture.
bool hasEdge(const SlideGrounds& grounds, const QRectF& place); // points

// A layout is for the slide only when everything that it says is there, where the deck has its content, nothing lies
// on something else or over an edge in the ground, numbers and captions stay with theirs, and letters and pictures can
// still be made out.
class LayoutCheck
{
public:
    explicit LayoutCheck(_Slide& slide); // before it takes the layout
    bool isFulfilled() const;
    // The same for a user who sees what he chooses: pictures may get smaller, and he knows where his content stands.
    bool keepsContent(double leastShareOfObjects = 0.5) const;

private:
    struct Caption {
        QString words;
        QByteArray picture; // the digest of its data; empty for one that is linked or missing
    };
    static QVector<Caption> captionsOf(_Slide& slide);
    bool keepsCaptions() const;

    _Slide& m_slide;
    QStringList m_words;
    QRectF m_room;
    int m_overlaps;
    int m_cut;
    QVector<Caption> m_captions;
    int m_brokenGrounds;
    double m_objects;
    double m_letters;
    int m_numbers;
};
