// The face and size that the user gave a text, which may be shown in other letters of another size since.
#pragma once

#include <QFont>

class Shape;

struct OwnLetters {
    double size;  // of the first letter, as it is seen
    double width; // of the face's letters on average, in sizes
    bool areShown;
};

double shownSizeOf(const Shape& text);
QFont latinFaceOf(const Shape& text, int pixels);
double letterWidthOf(const Shape& text); // in its present face

// Notes stand on the shape itself, or on the table that holds it as a cell.
OwnLetters ownLettersOf(const Shape& text, Shape& noted);
void noteOwnLetters(const OwnLetters& own, const Shape& text, Shape& noted); // once it has its new size
