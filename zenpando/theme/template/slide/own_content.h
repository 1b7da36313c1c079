// What a slide shows of its own, beside the bars, dots and rings of its design.
#pragma once

#include "zenpando/theme/template/slide/paintedsheet.h"

#include <QRectF>

#include <vector>

class Shape;
class _Slide;

namespace drawing
{
class AbstractShape;
}

namespace theme_template
{

struct Ornament {
    Shape* shape;
    QRectF frame;
};
using Ornaments = std::vector<Ornament>;

bool isAlongSide(const QRectF& frame, const QSizeF& page);    // a bar that dresses the page by itself
bool isOneOf(const Shape& shape, const Ornaments& ornaments); // or a member of one
QRectF frameOf(const Ornaments& figure);

class OwnContent
{
public:
    OwnContent(_Slide& slide, const Ornaments& ornaments);

    // Some of it can be seen and some can't, or it touches a drawing, a logo or, as a small thing at the rim, words.
    // Dots would seem to belong to what is close to them.
    bool disturbs(const Ornaments& figure) const;

    QRectF logosIn(const QRectF& place) const;
    bool isFreeOf(const Ornaments& figure, const QTransform& change) const;

private:
    PaintedSheet sheetOf(const Ornaments& figure, const QTransform& change = {}) const;
    bool onlyStandsOn(const QRectF& stripe) const; // as far as logos do
    bool isCard(const Ornament& ornament, const QRectF& place) const;
    void addDots(const Ornaments& ornaments);
    void add(const drawing::AbstractShape& leaf, const QRectF& frame, const Ornaments& ornaments);
    void addWords(const drawing::AbstractShape& leaf, const Ornaments& ornaments);

    _Slide& m_slide;
    PaintedSheet m_drawings;
    PaintedSheet m_largeDrawings; // the tip of a map seems to be cut off by a bar
    PaintedSheet m_logos;
    std::vector<QRectF> m_logoPlaces;
    PaintedSheet m_words;
    PaintedSheet m_artAtEdges; // on which bars may go on
    PaintedSheet m_dots;       // of a pattern
    bool m_hasPattern = false;
    bool m_isBeside = true;
};

} // namespace theme_template
