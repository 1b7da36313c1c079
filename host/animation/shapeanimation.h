// What the timeline of a slide must follow: no effect, trigger or link ever names a shape that is gone.
#pragma once

#include <pugixml.hpp>

#include <QHash>
#include <QSet>

class SlideBase;

namespace animation
{

// Effects, triggers and build entries of these shapes go. Stands inside the caller's edit.
void removeEffectsOf(SlideBase& page, const QSet<int>& shapeIds);

void removePlayback(SlideBase& page, int shapeId); // film and sound of the shape; its other effects stay

// Effects of copied shapes, appended to the end of the target's main sequence. "ids" leads from source to copy, in
// the order of the copies. Each keeps its trigger; one that started with a shape that wasn't copied waits for any
// click.
void copyEffects(const SlideBase& source, SlideBase& target, const QVector<QPair<int, int>>& ids);

} // namespace animation
