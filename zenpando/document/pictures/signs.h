// Pictures that pages of a deck share and that name it: a firm, a school, a conference.
#pragma once

#include "host/base/result.h"

class QImage;
class QRectF;
class Shape;

namespace drawing
{
class AbstractShape;
class Fill;
} // namespace drawing

namespace BEAUTIFYDOCUMENT
{

// Its picture, or the one that stands for an object that was pasted in.
drawing::Fill shownPictureOf(const drawing::AbstractShape& shape);
HRESULT setShownPicture(drawing::AbstractShape& shape, const drawing::Fill& picture);

// With letters or a sign on it, wherever it stands. Grounds, plain bands, soft shapes, patterns and strewn
// things are ornaments.
bool showsSign(const Shape& shape);

bool showsLetters(const QImage& picture);

// Such a picture across the upper or lower edge.
bool isBanner(const Shape& shape);

// Opaque, at two edges of the page: art may go on behind it.
bool fillsCorner(const Shape& picture);

// The sun in a corner, of which the page shows a part. It can be seen through beside what is drawn.
bool isCutByPage(const Shape& picture);

// Across the page, as if by a pencil; no strip of colour.
bool isDrawnLine(const Shape& shape);

// Nothing on it has a clear edge, nor has it one itself.
bool isSoft(const Shape& picture);

// Soft, rows of dots, or art that fades out from a corner of the page: it names nobody.
bool isMereOrnament(const Shape& picture);

// Of a layout, beside a place for words that it goes with: a person for a name. Logos go with the whole deck.
bool isEmblem(const Shape& picture);
bool isBesideEmblem(const QRectF& words, const Shape& emblem);

} // namespace BEAUTIFYDOCUMENT
