// Paper behind a picture that can be seen through, for a ground on which it can't be read. It belongs to the picture
// and moves with it: a margin around what is painted, with round corners, or round like the picture.
#pragma once

#include "host/drawing/fill.h"

#include <QImage>

class Shape;

namespace theme_color
{

const drawing::Fill& paper();
const drawing::Fill& darkPaper();
const drawing::Fill& whitePaper(); // goes on what the picture itself has, in any theme

QImage paintAlone(const Shape& shape);                            // in ARGB32
QRectF paintedPart(const QImage& image);                          // in shares of its sides
QRectF paintedFrame(const Shape& picture, const QRectF& painted); // of that part, in points
bool isRound(const QImage& image, const QRectF& paintedPart);     // a seal or a disc, whatever is within it
bool hasPaper(Shape& picture);
bool hasCard(Shape& picture); // which is no sign for others beside it

bool canHaveRim(const Shape& picture); // one that is cut to a form, or turned, has no margin for it

// The margin of a paper, which lies neither on what stands beside the drawing nor under it.
double gapAround(const QRectF& drawn, const Shape& drawing, double widest);

void layPaper(Shape& picture, const drawing::Fill& paper, const QImage& alone); // as it is painted by itself
void layCard(Shape& picture, const QRectF& frame);                              // white, as large as that
QRectF frameWithoutPaper(Shape& picture);
drawing::RelativeRectangle cropWithoutPaper(Shape& picture); // paper cuts off its clear margins
bool takePaperAway(Shape& picture);                          // its frame is the former one again; false without paper

} // namespace theme_color
