// The colours that services choose for what they add to a slide: those of the deck around it.
#pragma once

#include <QJsonArray>

#include <vector>

class _Presentation;

namespace BEAUTIFYDOCUMENT
{

std::vector<unsigned> deckColours(_Presentation& deck); // 0xrrggbb, the most seen first; none is fine
QJsonArray deckColoursJson(_Presentation& deck);        // "#rrggbb"

} // namespace BEAUTIFYDOCUMENT
