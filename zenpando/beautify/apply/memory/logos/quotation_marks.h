// Large quotation marks that a layout has around the words of a slide.
#pragma once

#include <QRectF>
#include <QString>

class _Slide;

bool areQuotationMarks(const QString& words);

struct QuoteAtMark {
    QString words; // empty without any
    QRectF place;  // of the words
    QRectF frame;
    bool ends = false; // at the mark
};

QuoteAtMark quoteAt(const QRectF& mark, _Slide& slide); // of the texts that take much room, the nearest

// The mark goes the way of its quote, whose lines may also have become fewer, or else right beside it. Empty where
// there is no room for it.
QRectF placeAtQuote(const QRectF& mark, const QuoteAtMark& quote, _Slide& slide);
