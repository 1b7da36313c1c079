// Where a carousel has room on a slide: a stack in place of the largest picture or beside it, a row or column only
// where nothing but pictures stands in its way. Points.
#pragma once

#include "zenpando/effects/flashpicture/frames/flashpictureframe.h"

#include <QRectF>

struct CarouselRoom {
    QRectF column; // null where there is none
    QRectF row;
    QRectF stack;
    QRectF largestPicture;

    enum Types : int { Stacks = 0, Rows = 1, Columns = 2 };
    int listType() const { return (column.isNull() ? 0 : Columns) + (row.isNull() ? 0 : Rows); }
    QRectF areaFor(FlashLayout layout) const;
};
CarouselRoom findCarouselRoom(_Slide& slide);
