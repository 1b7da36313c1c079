// Templates in the deck's own look go where the deck has its content, beside the art of its layouts. Rectangles are
// twips.
#pragma once

#include "host/base/result.h"

#include <QRectF>

class Shape;
class _Slide;

Shape* titleOf(_Slide& slide); // also a text that the recognition in force takes for it

// The places that the slide has for content, or else its layout, and what it shows of that now. Null when that is too
// little to go by.
QRectF contentRoom(_Slide& slide);

double topOfContent(_Slide& slide); // where its words and pictures begin below the title

// For the next layout: this one may fill less of the room. Any other design takes the note away.
HRESULT noteContentRoom(_Slide& slide, const QRectF& room);

struct PlacesInRoom { // both null when they stood in the room
    QRectF from;
    QRectF to;
};
// Tables can need more height than their new place has, however small their letters are.
bool tablesStandInRoom(_Slide& slide, const QRectF& room);

// Moves the places of a template's slide into the room, all but its title, and shrinks them where they need more.
// From its top: templates leave a title's height free there.
HRESULT fitPlacesIntoRoom(_Slide& copy, const QRectF& room, PlacesInRoom* fitted, bool fromTop = false);
bool standsBesideTitle(_Slide& slide, const QRectF& room);

// For words that are read from the right: the first item comes there. All but the title.
HRESULT mirrorPlaces(_Slide& templateSlide);
