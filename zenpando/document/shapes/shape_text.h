// Reading and writing the texts of shapes. A paragraph ends in U+000D, U+000B breaks a line.
#pragma once

#include "host/base/result.h"
#include "host/text/propertyset.h"
#include "host/text/textframe.h"

#include <QColor>
#include <QString>

class Shape;

namespace drawing
{
class AbstractShape;
class Color;
} // namespace drawing

namespace BEAUTIFYDOCUMENT
{

// Line breaks come as "\n"; a group gives the texts of its members, one after the other. Text that a template left
// as an example counts as none, unless it is to be kept; in groups it never is. Failure: the shape has no text.
HRESULT getShapeText(Shape* shape, QString* out, bool keepPresetText = false);
TextRange getShapeTextRange(Shape* shape); // null when the shape has no text

HRESULT setShapeText(Shape* shape, const QString& text);
HRESULT setShapeTextIfDifferent(drawing::AbstractShape* shape, const QString& text); // refuses an empty text
// Writes one paragraph in place of all text.
HRESULT writeTextParagraph(Shape* shape, const QString& text);

bool shapeHasText(Shape* shape);    // plain shapes, text boxes and placeholders with more than line ends
bool isTextlessShape(Shape* shape); // lines, and plain shapes without text that show no picture
bool isTextChangedFromPreset(Shape* shape);
int countTextSegments(Shape* shape); // paragraphs and broken lines, empty ones too
bool hasMultipleParagraphs(drawing::AbstractShape* shape);
bool canChangeTextToDiagram(Shape* shape);

// Only for text in one plain colour.
HRESULT getShapeTextColor(Shape* shape, QColor* out);
// Color::LeaveUnchanged leaves it. A transparency above 0 is set too.
HRESULT setShapeTextColor(Shape* shape, const drawing::Color& color, double transparency = 0);

int fontSizeWholePoints(const text::PropertySet& format); // twips, without fractions of a point

// Where the end of a line parts a word, as places in the text. East Asian ones may be parted, but no mail address, not
// even at a dot of its own.
std::vector<int> partedWordsOf(const Shape& shape);
int brokenWordCount(const Shape& shape);

// Without blanks at its ends. Numbers and dates that the application writes read the same on each page.
QString wordsApartFromFields(const text::TextBody& body);

HRESULT setTextFrameModes(Shape* shape); // text shrinks to fit and wraps

} // namespace BEAUTIFYDOCUMENT
