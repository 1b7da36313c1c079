// Building layouts by hand, and tying shapes to their placeholders.
#pragma once

#include "host/base/result.h"
#include "host/document/placeholder.h"

class CustomLayout;
class _Master;

// With the placeholders that this code has in a new presentation, fitted to the page. The position counts from 0,
// -1 = end. Null for an unknown code.
CustomLayout* createLayout(_Master& master, int code, int position = -1);

// An empty one, last in the order, that takes frame and look from the master. Null on failure.
Shape* appendPlaceholder(CustomLayout& layout, PlaceholderKind kind);

// A top-level shape of a slide becomes this placeholder of its layout, with all that it is and says of itself.
HRESULT linkToPlaceholder(Shape& shape, const Shape& layoutPlaceholder);

// From now on it stands where its layout or master says. E_FAIL for shapes that inherit no frame.
HRESULT dropOwnFrame(Shape& placeholder);

// With their formats, links and fields. An empty text is replaced.
HRESULT appendParagraphs(Shape& target, const Shape& source);
HRESULT insertParagraphs(Shape& target, int before,
                         const Shape& source); // before this paragraph, from 0; else at the end
