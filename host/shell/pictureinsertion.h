// Pictures that come together from files.
#pragma once

#include <QStringList>

#include <vector>

class Shape;
class SlideBase;

// A single one lies where new pictures lie, several side by side in rows. Files that are no pictures go to "refused".
// Stands inside the caller's step.
std::vector<Shape*> insertPictures(SlideBase& page, const QStringList& paths, QStringList* refused = nullptr);
