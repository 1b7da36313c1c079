// What the frames of a carousel show. Frames stay where they are, with their form and their effects; pictures move
// among them, each with its link, its description and its small copies.
#pragma once

#include "zenpando/effects/flashpicture/frames/flashpictureframe.h"

#include "host/drawing/pictureatom.h"

#include <QSize>
#include <QString>

// A picture of the user's, with what it has on record; or a new one from a file.
HRESULT showPictureOf(const FlashPictureFrame& frame, drawing::AbstractShape& source);
HRESULT showPicture(const FlashPictureFrame& frame, const drawing::PictureAtomPtr& picture);

// Base64 text of a PNG: the middle of what the user has left of the picture, as large as it fits.
QString frameThumbnail(const FlashPictureFrame& frame, const QSize& size);

HRESULT swapFramePictures(const Carousel& carousel, int i, int j);
// Frame n then shows what order[n] showed.
HRESULT arrangeFramePictures(const Carousel& carousel, QVector<int> order);
