// The placeholders of a new master take the looks of the user's own title and text.
#pragma once

#include "host/base/result.h"
#include "host/document/placeholder.h"
#include "host/text/textframe.h"

class Shapes;
class _Slide;

namespace theme_template
{

// Both fail when the slide has no such unit, and pass over placeholders without a prompt.
struct PickUpPlaceholderShape {
    static HRESULT pickUp(_Slide& slide, const QString& unitType, Shapes& targets, PlaceholderType type); // the first
};

struct PickUpPlaceholderBodyShape {
    static HRESULT pickUp(_Slide& slide, const QString& unitType, Shapes& targets); // all but the title
};

// What differs within the source stays as it is in the target.
HRESULT copyFont(const Font& from, Font to, bool withColour);
HRESULT copyParagraphFormat(const TextFrame& from, const TextFrame& to); // bullets on or off, and the alignment

} // namespace theme_template
