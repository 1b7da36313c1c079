// Gives shapes other faces: one pair for titles, one for all other text. Tables, charts and the members of groups take
// part; pictures and icons keep theirs. All of it stands inside the caller's step.
#pragma once

#include "host/base/result.h"

#include <QMap>
#include <QString>

class Shape;
class SlideRecContext;
class _Slide;

struct ChangeFontFlags {
    bool themeFonts = true;       // text that follows the theme's fonts
    bool otherFonts = true;       // text with a face of its own
    bool fixedWidthWords = false; // in a face that usually marks code
    bool areTitles = false;       // the theme's face for text is not theirs
};

// The faces by these entries. One that is missing or empty leaves its texts alone.
enum FontCommandEntry : int { TitleEastAsian = 0, TextEastAsian = 1, TitleLatin = 2, TextLatin = 3 };
using FontCommand = QMap<int, QString>;

// What is a title comes from the recognition or the tags, else from the placeholders. Null: no recognition.
HRESULT changeShapesFont(const ChangeFontFlags& flags, _Slide* slide, const FontCommand& command,
                         const SlideRecContext* recognition); // a shape that fails doesn't stop the others
HRESULT applyFonts(const ChangeFontFlags& flags, _Slide& slide, const FontCommand& command,
                   const SlideRecContext* recognition); // for callers that settle the slide themselves

HRESULT changeTextFont(const ChangeFontFlags& flags, Shape& shape, const QString& eastAsian, const QString& latin);
HRESULT changeTableFont(const ChangeFontFlags& flags, Shape& shape, const QString& eastAsian, const QString& latin);
HRESULT changeChartFont(const ChangeFontFlags& flags, Shape& shape, const QString& eastAsian, const QString& latin);
