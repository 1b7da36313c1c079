// Which designs make a diagram of the user's words or pictures, and in which order.
#pragma once

#include "service/diagrams/draft.h"
#include "service/store/designs.h"

// The structure that was found leads, then the largest letters; each style stands once. Arrows, cycles and pyramids
// never lead points that don't follow each other.
using Accepts = std::function<bool(const Design&)>;
QVector<const Design*> diagramsFor(
    const Designs& designs, const Draft& draft, const Room& room,
    const Accepts& accepts = [](const Design&) { return true; });
// With their samples, for so many items.
QVector<const Design*> emptyDiagramsFor(const Designs& designs, const DiagramWords& words, const Room& room);

Stage stageIn(const Draft& draft, const Room& room);
