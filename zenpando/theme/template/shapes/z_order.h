// A layout is put together from shapes of a master, a layout and slides. Each tells in a tag where it stood, so that
// all can be stacked again: those of the master at the back, those of slides in front.
#pragma once

#include <QString>

#include <vector>

class Shape;
class ShapeRange;

namespace ZOrderTag
{
inline const QString master = QStringLiteral("MasterZOrder");
inline const QString layout = QStringLiteral("LayoutZOrder");
inline const QString slide = QStringLiteral("SlideZOrder");
} // namespace ZOrderTag

void writeZOrderTags(const ShapeRange& shapes, const QString& tag); // where it is missing
void writeSlideZOrderTags(const ShapeRange& shapes);
void clearZOrderTags(const ShapeRange& shapes); // also of the members of groups

bool zOrderLess(Shape* a, Shape* b);        // shapes without a tag come after those of the master
void applyZOrder(const ShapeRange& shapes); // all of a page; equal ones keep their order
