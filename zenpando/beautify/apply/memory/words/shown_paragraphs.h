// The paragraphs that a slide shows, but for headers and footers.
#pragma once

#include "host/text/textframe.h"

#include <QString>

#include <vector>

class Shape;
class _Slide;

struct ShownParagraph {
    Shape* shape;
    TextRange range;
    QString words; // without needless blanks, never empty
};

std::vector<ShownParagraph> shownParagraphs(_Slide& slide); // from the back
