// Pictures that were asked for lately stay for a while, with what they have unpacked.
#pragma once

namespace drawing
{

void letKeptPicturesGo(); // a deck has closed

} // namespace drawing
