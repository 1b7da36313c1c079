// Pictures that run across the pages of a deck and name it: a conference, a school.
#pragma once

class Shape;

namespace BEAUTIFYDOCUMENT
{

// At the upper or lower edge, with letters or a sign on it. Plain bands and soft patterns are ornaments.
bool isBanner(const Shape& shape);

} // namespace BEAUTIFYDOCUMENT
