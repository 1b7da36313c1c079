// The colours that services choose for what they add to a slide: those of the deck around it.
#pragma once

#include <QJsonArray>

class _Presentation;

namespace BEAUTIFYDOCUMENT
{

QJsonArray deckColoursJson(_Presentation& deck); // "#rrggbb", the most seen first; none is fine

} // namespace BEAUTIFYDOCUMENT
