// Placeholders: their two numberings, how they find what they inherit from, and how slides link to layouts.
#pragma once

#include "host/base/result.h"

#include <pugixml.hpp>

#include <QString>

#include <vector>

class Shape;
class SlideBase;

// As the automation side numbers them.
enum class PlaceholderType : int {
    None = -2,
    Title = 1,
    Body = 2,
    CenterTitle = 3,
    Subtitle = 4,
    VerticalTitle = 5,
    VerticalBody = 6,
    Object = 7,
    Chart = 8,
    Bitmap = 9,
    Media = 10,
    Diagram = 11,
    Table = 12,
    SlideNumber = 13,
    Header = 14,
    Footer = 15,
    Date = 16,
    VerticalObject = 17,
    Picture = 18
};

// As the drawing side numbers them.
enum class PlaceholderKind : int {
    None = -2,
    Title = 0,
    Body = 1,
    CenterTitle = 2,
    Subtitle = 3,
    Date = 4,
    SlideNumber = 5,
    Footer = 6,
    Header = 7,
    Object = 8,
    Chart = 9,
    Table = 10,
    ClipArt = 11,
    SmartArt = 12,
    Media = 13,
    SlideImage = 14,
    Picture = 15
};

namespace placeholder
{

pugi::xml_node elementOf(pugi::xml_node shape); // p:ph; null for plain shapes
PlaceholderType typeOf(pugi::xml_node shape);
PlaceholderKind kindOf(pugi::xml_node shape);
bool isTitle(PlaceholderKind kind);
bool isHeaderOrFooter(PlaceholderKind kind);         // date, number, footer, header: a change of layout never adds them
bool areAlike(PlaceholderKind a, PlaceholderKind b); // title and centre title; body, object and subtitle

// Those that a layout has for its slides. Unlinked ones are mere shapes of the layout.
std::vector<Shape*> offeredBy(SlideBase& layout);
// The placeholder of a layout or master that the shape inherits from: by index, else by kind. Null when there is none.
// Shapes whose index says "unlinked" match only when asked for, which a change of layout does.
Shape* matchOn(const SlideBase& page, const Shape& shape, bool evenUnlinked = false);
// Master placeholders stand for families: bodies, pictures, tables and charts inherit from the one body.
bool hasContent(const Shape& shape); // text of its own, or a picture, table, chart ...

// Edits for a change of layout; each stands inside the caller's step.
void link(Shape& shape, const Shape& layoutPlaceholder);       // takes index and kind; an own frame stays
void unlink(Shape& shape);                                     // the frame it shows becomes its own
Shape* addTo(SlideBase& page, const Shape& layoutPlaceholder); // an empty one, linked, last in the order
Shape* addTo(SlideBase& layout, PlaceholderKind kind);         // an empty one that follows the master
void settleIndex(Shape& shape); // a copy on a layout gets an index that no other placeholder there has
void convert(Shape& shape, PlaceholderKind kind); // a plain shape; linked to the first match that is still free

// What an edit view shows in an empty placeholder when its layout has no text for it.
QString promptText(PlaceholderKind kind);

} // namespace placeholder
