// Formats of paragraphs on their way from one text to another. They are values: nothing changes in a text until one is
// applied to it. Levels count from 0.
#pragma once

#include "host/base/result.h"
#include "host/text/propertyset.h"

#include <QString>

#include <vector>

class Shape;

namespace text
{
class TextBody;
}

namespace BEAUTIFYDOCUMENT
{

constexpr int paragraphLevelCount = 9;
constexpr int clearMissingValues = 2; // mode of TextBody::apply

struct ParagraphLook {
    text::PropertySet paragraph;
    text::PropertySet run; // of its first character
};
using TextLook = std::vector<ParagraphLook>;

TextLook readTextLook(const text::TextBody& body); // never empty
// All paragraphs look like one. What belongs to the user's writing stays: links, languages, raised letters ...
HRESULT applyLook(text::TextBody& body, ParagraphLook look);
extern const std::vector<quint32> ownRunProperties;

int paragraphLevel(const text::PropertySet& paragraph);
int paragraphBulletKind(const text::PropertySet& paragraph); // see BulletKind; a picture counts as a character

// The first paragraph of the level; else the last one above it, but not of the three highest levels. Null without one.
const ParagraphLook* findParagraphByLevel(const TextLook& look, int level);
// The same among the paragraphs with one kind of bullet; among all for BulletNone.
const text::PropertySet* findRunByLevel(const TextLook& look, int level, int bulletKind);

extern const std::vector<quint32> bulletPropertyIds;

// What the paragraph inherits becomes its own, so that it holds in another shape.
void pinParagraphFormat(text::PropertySet& paragraph); // alignment, indents and spacing
void pinBulletProperties(text::PropertySet& paragraph);
void copyBullet(const text::PropertySet& from, text::PropertySet& to);
void applyDefaultBullet(text::PropertySet& paragraph);

// Bullets that look alike have one name; empty for a paragraph without one.
QString bulletName(const text::PropertySet& paragraph);

HRESULT replaceTextChar(text::TextBody& body, QChar old, QChar now); // each keeps its format
QString shapeTextPartId(Shape* shape);

} // namespace BEAUTIFYDOCUMENT
