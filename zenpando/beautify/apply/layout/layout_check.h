// Whether a slide can take another arrangement, and whether one that it took is for it.
#pragma once

#include <QByteArray>
#include <QColor>
#include <QHash>
#include <QRectF>
#include <QStringList>
#include <QVector>

#include <vector>

class SlideGrounds;
class _Slide;

// Arrows, and labelled boxes in labelled boxes, tell what belongs to what. No arrangement has a place for that.
bool isDrawnFigure(_Slide& slide);

// From the darkest to the lightest, of 255. A tenth at either end is left out.
int spreadOfLights(const std::vector<QRgb>& colors);
constexpr int unrestDifference = 60; // such as leaves on a bright photo

// A text there would run from a light ground into a dark one: over the edge of a band, or into a picture.
constexpr int edgeDifference = 90; // by how much one is lighter, of 255
bool hasEdge(const SlideGrounds& grounds, const QRectF& place, int mostDifference = edgeDifference); // points

// A layout is for the slide only when everything that it says is there, where the deck has its content, nothing lies
// on something else or over an edge in the ground, numbers and captions stay with theirs, and letters and pictures can
// still be made out.
class LayoutCheck
{
public:
    // Before it takes the layout. Another look may take away what kept a photo calm behind the words.
    explicit LayoutCheck(_Slide& slide, bool isForOtherLook = false);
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
    bool keepsPictures() const;

    _Slide& m_slide;
    QStringList m_words;
    QRectF m_room;
    int m_overlaps;
    int m_cut;
    QVector<Caption> m_captions;
    int m_mostDifference; // in the ground of a text
    int m_brokenGrounds;
    double m_objects;
    QHash<QByteArray, double> m_pictures; // their areas
    double m_letters;
    int m_numbers;
};
