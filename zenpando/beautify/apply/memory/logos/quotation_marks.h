// Large quotation marks that a layout has around the words of a slide.
#pragma once

#include <QRectF>
#include <QString>

class _Slide;

bool areQuotationMarks(const QString& words);

struct QuoteAtMark {
    QString words; // empty without any
    QRectF place;
    bool ends = false; // at the mark
};

QuoteAtMark quoteAt(const QRectF& mark, _Slide& slide); // the text that takes most room

// The mark stands beside its quote wherever that is now, and where it was as long as that hasn't moved. Empty where
// there is no room for it.
QRectF placeAtQuote(const QRectF& mark, const QuoteAtMark& quote, _Slide& slide);
