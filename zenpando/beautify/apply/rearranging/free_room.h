// Where a slide could have its content.
#pragma once

#include <QRectF>
#include <QVector>

#include <vector>

class SlideBase;
class SlideGrounds;
class _Slide;

// Around what stands there now, as far as the page's ground is the same: up to its margins and foot, the art of the
// deck, and the obstacles. Points.
QRectF freeRoom(_Slide& slide, const QRectF& content, const QVector<QRectF>& obstacles, double margin, double foot);

// Words and logos of layout and master that the content leaves free. Their small letters are too few to be found by
// their colours.
QVector<QRectF> marksBeside(const SlideBase& slide, const QRectF& content);

// Small drawings of layout and master, such as signs and dots. Too little of them is painted to be found by its
// colours.
std::vector<QRectF> smallMarks(const SlideBase& slide, const SlideGrounds& page);

// Words come to stand on none of them, and right beside none.
bool keepsOffMarks(const std::vector<QRectF>& marks, const QRectF& words, const QRectF& former);

// A text stands out there as well as at its former place: on no art that wasn't behind it before.
bool hasLikeGround(const SlideGrounds& page, const QRectF& place, const QRectF& former);

// With the room at their sides that keeps them off the edges of cards and of art.
QRectF withAirBeside(const QRectF& words);

// What stood in a window, on a card or a band of the deck does so still, and touches no edge of it.
bool keepsToPanels(const std::vector<QRectF>& panels, const QRectF& place, const QRectF& former);
