// A text of a drawing whose letters may grow.
#pragma once

#include "service/matching/fitting/measure.h"

#include <QRectF>
#include <QString>

#include <pugixml.hpp>

struct SlideLine;
struct SlideShape;
class Drawing;
class RoomForLetters;

// A text, where its letters stand, and what lies around them.
struct LetterText {
    int shape = 0;
    QRectF letters;
    double size = 0;
    double margin = 0; // before its letters, where signs stand; behind those that end at the right
    double hang = 0;   // of signs that grow with them, such as those of a list
    QString align;
    QString held; // the side that stays where it is
    double middle = 0;
    bool mayShift = false;   // a centred one, below and above which nothing has the same middle
    bool mayGiveWay = false; // one that begins where nothing else does shifts before it stays small
    bool isBound = false;    // its frame can be seen, or is a part of a group
    bool isNote = false;     // its frame can be seen, but grows with it
    bool wraps = true;
    bool isBroken = false;  // into more lines than it has paragraphs
    double wider = 1;       // its letters, than they are measured
    bool isLevel = true;    // else its letters stand in columns
    bool isShifted = false; // one row, by blanks before its letters
    bool hangs = false;     // from the top of its frame
    bool mayBreak = false;  // a note below a heading, which can go on in another line
    bool isInRow = false;   // one line below a picture, beside the words below another
    QRectF reach;           // that it may take
    QRectF place;           // that it takes with larger letters
};

// A paragraph with words of very different sizes: larger ones would be even more of a jumble.
bool isMixed(const SlideShape& text);

// Set with tabs, which stay where they are.
bool hasColumns(const SlideShape& text);

bool endsWithBlankLine(const pugi::xml_node& text);

// The height of blank paragraphs that hold its words away from the top of their frame.
double blankAbove(const Drawing& drawing, int text);
// They have only moved the words down.
void dropLeadingBreaks(pugi::xml_node paragraph);

// Its first line stands out, and what follows explains it.
bool isNoteBelowHeading(const SlideShape& text);

// That is as wide, and has the text right below it as its caption. Null without one.
QRectF pictureAbove(const Drawing& drawing, int text);
inline bool isBelowPicture(const Drawing& drawing, int text)
{
    return !pictureAbove(drawing, text).isNull();
}

// As a label of what it shows.
bool liesOnPicture(const Drawing& drawing, int text);

// On a tinted box that is as large as its words, such as a remark beside a curve, and grows with them.
bool isNote(const Drawing& drawing, int text);

// That are painted and not blank; 0 where nobody has painted it.
int linesOfUsers(const Drawing& drawing, int text);

// Each paragraph in one line.
bool standsWhole(const Drawing& drawing, const LetterText& text);

struct LargerLine {
    double width = 0; // of its frame, in sizes of letters
    bool isClearlyLarger = false;
};
// Than the user's slide has: for a last word or two, or for a label that gains little by it.
bool addsPoorLine(const Drawing& drawing, const LetterText& text, const SlideLine& line, const Measure::Text& measured,
                  const LargerLine& now);
bool endsWithLoneWord(const Measure::Text& measured, double width); // in sizes of letters; on a line of its own

// All but the room that it may take.
LetterText textOf(const Drawing& drawing, const RoomForLetters& room, int shape);

inline bool isOneLine(const LetterText& text)
{
    return text.letters.height() < 1.7 * text.size;
}
