// Shared by the sources of Shape.
#pragma once

#include "host/document/shape.h"
#include "host/document/shapetree.h"
#include "host/document/slidebase.h"
#include "host/document/table.h"

struct Shape::Private {
    Private(Shape& shape, SlideBase& page)
        : shape(shape)
        , page(page)
        , isShape(shapetree::isShape(shape.node()))
        , tags(shape)
    {
    }

    pugi::xml_node commonProperties() const { return shapetree::nonVisual(shape.node()).child("p:cNvPr"); }

    Shape& shape;
    SlideBase& page;
    const bool isShape; // no background, no cell; asked before each read of a tag
    Tags tags;
    std::unique_ptr<Table> table;

    Shape* source = nullptr; // of a placeholder
    quint64 sourceRevision = 0;
    quint32 parkedIn = 0; // number of the step in which the shape was taken out of the stacking order
};
