// A picture in other colours carries the one that it was made from, in a private chunk of its file. So it comes back
// wherever the picture has gone meanwhile: into another shape, another deck, or through other programs.
#pragma once

#include "host/drawing/pictureatom.h"

namespace BEAUTIFYDOCUMENT
{

drawing::PictureAtomPtr pictureWithOriginal(const QImage& recolored, const drawing::PictureAtom& original);
drawing::PictureAtomPtr originalOf(const drawing::PictureAtomPtr& picture); // the picture itself when it has none
QByteArray digestOfOriginal(const drawing::PictureAtomPtr& picture); // the same in any colours; empty without picture
bool isRecolored(const drawing::PictureAtomPtr& picture);

} // namespace BEAUTIFYDOCUMENT
