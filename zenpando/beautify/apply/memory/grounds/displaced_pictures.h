// Pictures for which another look has no good place.
#pragma once

#include <QByteArray>
#include <QHash>
#include <QRectF>

class _Slide;

using PicturePlaces = QHash<QByteArray, QRectF>; // of the largest one of each
PicturePlaces placesOfPictures(_Slide& slide);

// A picture that reaches them is part of the page.
int edgesReached(const QRectF& picture, const QSizeF& page);

// One is clearly smaller, or stands above the title that it stood below, unless a former look had put it there.
bool displacesPictures(_Slide& former, _Slide& now);
// They were arranged for the photo that their slide alone has behind them, and stand elsewhere on it.
bool movesWordsOnPhoto(_Slide& former, _Slide& now);
