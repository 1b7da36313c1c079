// The pictures beside a list, one above the other, with their captions: they end level with the panels below the
// list's points.
#pragma once

#include "service/composing/tidying/drawing.h"

class FigureBeside
{
public:
    // Nothing else is shown besides that text. Nothing where it is no picture, or doesn't stand at one side.
    static std::optional<FigureBeside> of(Drawing& drawing, int text);

    bool isLeft() const { return m_isLeft; }
    bool holds(int shape) const;
    double gap() const { return m_gap; } // to the panels, and between pictures
    double endOfPanels() const;          // at most, at its right side

    enum class Fit { Level, Whole, Cropped }; // whole and as high as the panels; whole; as high by losing its edges
    // One for each picture, out to the margin. Empty where one would lose by that, or leave its captions.
    QVector<QRectF> placesBeside(const QRectF& panels, Fit fit) const;
    void set(const QVector<QRectF>& places);

private:
    struct Part {
        int picture = -1;
        QVector<int> captions;
        double below = 0; // from its foot to that of its captions
    };

    FigureBeside(Drawing& drawing, int text);
    bool findParts();
    bool findCaptions(const QVector<int>& texts);
    QSizeF sizeOf(const Part& part) const { return m_drawing.at(part.picture).box.size(); }
    QVector<QSizeF> sizesIn(const QSizeF& room) const;
    bool isFree(const Part& part, const QRectF& place) const;
    QRectF wordsOf(int caption) const;
    QPointF wayOf(int caption, const Part& part, const QRectF& place) const;

    Drawing& m_drawing;
    const int m_text;
    QVector<Part> m_parts; // from the top
    bool m_isLeft = false;
    double m_edge = 0; // the margin at its side
    double m_gap = 0;
};
