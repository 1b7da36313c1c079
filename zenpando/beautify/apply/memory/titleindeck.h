// A title as it was and is, and what it does with the texts below it when it goes to another place.
#pragma once

#include "zenpando/beautify/apply/memory/titles_of_deck.h"

#include <QPointF>

#include <vector>

class Shape;

size_t linesOf(const Shape& shape); // as it is seen: the former slide may be the user's own
// Of its words. Some lists have a blank for their bullet: they begin behind it.
double leftOf(const Shape& shape);

std::vector<Shape*> wordsInLineBelow(const Shape& title);
std::vector<Shape*> textsInLineBelow(const Shape& title); // in places of the layout

// Many are typed in a text box, which gets its place on the layout with the look.
const Shape* formerTitle(const Shape& title, _Slide& former);

double gapBelow(const Shape& title);

struct TitleInDeck {
    SlideBeforeAndNow slide;
    Shape* title;
    const Shape* before;
    QPointF former, way; // back there

    bool wasLevelWith(const TitleInDeck& other) const;
    bool isAway() const;
    bool hasGoneOut() const; // to wider margins
};
std::vector<TitleInDeck> titlesOf(const std::vector<SlideBeforeAndNow>& slides);

bool hasGapBelow(const TitleInDeck& one);
// Its way, unless art or other words forbid that, or what began in line with it. Inside the caller's step.
void moveWithText(const TitleInDeck& one, bool keepsInLine = true);
