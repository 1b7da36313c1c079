// What happens to words when a slide is arranged anew, as it is really laid out.
#pragma once

#include "service/painting/painters.h"

#include <QSet>

class Theme;
struct SlideContent;

struct LaidOutSlide {
    const SlideContent& content;
    const PaintedSlide& painted;
};

// The share of the area's pixels that are beside other colours, also where edges are soft.
double artIn(const QRectF& area, const QRectF& page, const QImage& bare, int step = 24); // of 255
constexpr int faintOutline = 8;                                                          // too, on even ground
// What wood, cloth and the like show as faint outlines nearly everywhere.
double grainOf(const QImage& bare);
bool isPatterned(const QImage& bare); // all over, so that no edge in it means anything
constexpr double moreArt = 0.01;      // below letters, which one notices

bool endsParagraph(const PaintedLine& line);

// It begins within a word, or is a lone sign that its paragraph's first line had no room for.
bool isTorn(const QVector<PaintedLine>& lines, int line);

// A number's digits and its sign, or an equation, that stood on one line.
bool breaksUnits(const QVector<PaintedLine>& before, const QVector<PaintedLine>& after);

// The ids of texts that lie on something which they didn't touch before, run over its edge, break within a word or
// leave a sign alone; of filled boxes that newly hide something; and of speech bubbles that point elsewhere. `bare`:
// the page without its shapes.
QSet<int> harmedTexts(const LaidOutSlide& before, const LaidOutSlide& after, const QImage& bare);

// A new panel tints the page, or a part of it, and what nobody could tell from the page before (a picture's
// edge, a shape, words) stands out from it.
bool bringsToLight(const LaidOutSlide& before, const LaidOutSlide& after, const Theme& theme);

// A line of code, or of what was typed in columns, stood whole and needs a second one.
bool breaksRows(const SlideContent& content, const PaintedLines& before, const PaintedLines& after);

// What stood below another text stands above it.
bool turnsOrder(const PaintedLines& before, const PaintedLines& after);

// Two columns that were compared line by line no longer stand side by side.
bool partsComparison(const PaintedLines& before, const PaintedLines& after);

// What stood right below a picture or table stands beside it.
bool leavesCaption(const LaidOutSlide& before, const LaidOutSlide& after);

// For slides that are set anew, with their texts on other shapes. A path, a link, a number or an equation is torn in
// two, or most lines that stood whole need a second one without becoming larger.
bool breaksLines(const PaintedLines& before, const PaintedLines& after);

// A dot or the like stood right before a text, as in a key, and no longer does; or a circle with a sign in it.
bool leavesSign(const LaidOutSlide& before, const LaidOutSlide& after);

// The large figures of a slide, such as "38 %" above what it is about.
bool shrinksFigures(const PaintedLines& before, const PaintedLines& after);

// Texts beside which a picture takes its room: they run on in short lines, without becoming larger.
bool squeezesLines(const PaintedLines& before, const PaintedLines& after);
