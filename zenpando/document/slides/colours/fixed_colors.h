// Decks whose colours were picked by hand: new ones of the theme would reach little of what they show.
#pragma once

class _Presentation;

namespace BEAUTIFYDOCUMENT
{

// By area, of all that stands out from white paper: fills, letters and grounds. What looks like a colour of the theme
// follows it, whatever it states.
bool showsFixedColors(_Presentation& deck);

} // namespace BEAUTIFYDOCUMENT
