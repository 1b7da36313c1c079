// The only picture beside a list, with its captions: it ends level with the panels below the list's points.
#pragma once

#include "service/composing/tidying/drawing.h"

class FigureBeside
{
public:
    // Nothing else is shown besides that text. Nothing where it is no picture, or doesn't stand at one side.
    static std::optional<FigureBeside> of(Drawing& drawing, int text);

    bool isLeft() const { return m_isLeft; }
    bool holds(int shape) const { return shape == m_picture || m_captions.contains(shape); }
    double gap() const { return m_gap; }      // to the panels
    double endOfPanels() const;               // at most, at its right side
    enum class Fit { Level, Whole, Cropped }; // whole and as high as the panels; no higher; as high by losing its edges
    // Out to the margin. Empty where it would lose by that, or leave its captions.
    QRectF placeBeside(const QRectF& panels, Fit fit) const;
    void set(const QRectF& place);

private:
    FigureBeside(Drawing& drawing, int text, int picture);
    bool isFree(const QRectF& place) const;
    QPointF wayOf(int caption, const QRectF& place) const;

    Drawing& m_drawing;
    const int m_text, m_picture;
    QVector<int> m_captions;
    bool m_isLeft = false;
    double m_edge = 0; // the margin at its side
    double m_gap = 0;
    double m_below = 0; // from its foot to that of its captions
};
