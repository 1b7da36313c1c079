// Pictures that the user brings from files or the clipboard. All of it stands inside the caller's step.
#pragma once

#include "host/drawing/pictureatom.h"

#include <QStringList>

#include <vector>

class Shape;
class SlideBase;

// Fills the slide's empty place for content. Without one it lies below the title, or in the middle of a page without.
Shape* insertPicture(SlideBase& page, const drawing::PictureAtomPtr& picture);

// Several lie side by side in rows. Files that are no pictures go to "refused".
std::vector<Shape*> insertPictures(SlideBase& page, const QStringList& paths, QStringList* refused = nullptr);
