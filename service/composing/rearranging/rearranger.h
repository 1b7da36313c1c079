// What all objects have that set a slide anew: the drawing, and how its texts stand.
#pragma once

#include "service/composing/tidying/drawing.h"

// Each text stands below the one before it, and none of the others between them.
bool areColumn(const Drawing& drawing, const QVector<int>& texts, const QVector<QRectF>& others = {});

// Each stands beside a figure of its own, such as a name beside its portrait.
bool areCaptions(const Drawing& drawing, const QVector<int>& texts, const QVector<int>& figures);

// Of a picture, without its clear edges, which hold `shown` of the whole (`Subject`).
QRectF shownPartOf(const Drawing& drawing, int picture, const QRectF& shown);

// What is free for these parts below the headline, and in line with it.
QRectF roomInLine(const Drawing& drawing, const QRectF& parts, const QRectF& headline, double gap);

// Where the page is calm, or a pattern, in which no edge means anything but that of a bar or band.
bool mayTakeCard(const Drawing& drawing, const QRectF& box);

// Pictures that were of one size still are.
bool stayEqual(const QVector<QRectF>& former, const QVector<QRectF>& now);

// Pictures and letters, by both together. Without that a panel has to be a gain by itself.
constexpr double visiblyLarger = 1.12;

class Rearranger
{
protected:
    Rearranger(Drawing& drawing, Heights& heights)
        : m_drawing(drawing)
        , m_heights(heights)
        , m_scale(drawing.scale)
    {
    }
    ~Rearranger() = default;

    const SlideShape& at(int shape) const { return m_drawing.at(shape); }
    const QRectF& lettersOf(int shape) const { return m_drawing.letters[shape]; }
    bool entersLater(int shape) const;
    bool areColumn(const QVector<int>& texts, const QVector<QRectF>& others = {}) const
    {
        return ::areColumn(m_drawing, texts, others);
    }

    // Below some shapes, which bring it along where they come only after a while.
    pugi::xml_node addCardBelow(const QVector<int>& shapes, const QRectF& box, const QString& look)
    {
        return addCardBelow(shapes, box, look, m_drawing.groundBelow(box));
    }
    pugi::xml_node addCardBelow(const QVector<int>& shapes, const QRectF& box, const QString& look,
                                const Drawing::Ground& ground);

    // Its frame keeps its size from now on, and they stand in its middle.
    pugi::xml_node centreWordsOf(int text);

    // Highlights in the colour of the ground, which nobody saw, and which would show on a panel.
    void dropUnseenMarks(int text, const QRectF& area);

    Drawing& m_drawing;
    Heights& m_heights;
    const double m_scale;
};
