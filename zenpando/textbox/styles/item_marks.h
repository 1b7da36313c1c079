// Numbers or icons beside the points of a list: which points there are, how much room a mark takes, and where it
// stands. All edits stand inside the caller's step; lengths are points.
#pragma once

#include "host/base/result.h"
#include "zenpando/document/recognition/beautifyunitextinfo.h"
#include "zenpando/textbox/styles/style_shapes.h"

#include <QStringList>

struct IconFile {
    QString id;
    QString md5;
    QString url;
    QString localPath;
};

// A paragraph of the highest level.
struct ListItem {
    double fontSize = 0;
    double lineGap = 0; // above the letters of each line
    int lineCount = 1;
    bool hasSubItems = false;
    QRectF rectangle; // its words on the slide
    QString text;     // with single blanks

    bool isMulti() const { return hasSubItems || lineCount > 1; }
};
using ListItems = std::vector<ListItem>;

// Where the paragraphs of a list begin. Only those of the highest level are items.
struct TextPoint {
    int start = 0;
    bool isItem = true;
};
std::vector<TextPoint> pointsByLevel(const Shape& shape);
ListItems buildItemList(const Shape& shape, const std::vector<TextPoint>& points);

// Takes the typed bullets off the points, and the real ones, for a text that otherwise stays as it is.
HRESULT removeItemBullets(Shape& shape, BeautifyTextRanges ranges, std::vector<TextPoint>* points);

// The words of the same items, before the text has taken the structure that was read in it.
QStringList itemTexts(const Shape& shape, const BeautifyTextRanges& ranges);

struct MarkSize {
    double size = 52;
    double gap = 28;

    double width() const { return size + gap; }
    bool operator==(const MarkSize&) const = default;
};
// limitedByLines: no mark is higher than the lines beside it.
MarkSize iconSizeAndGap(const ListItems& items, bool limitedByLines);

// One of the style's numbers for each item; further ones are made of the spare one. What is left over goes. Empty when
// the style has too few: then there are no marks.
HRESULT collectNumberDecorations(StyleShapes& style, const ListItems& items, ShapeList* marks);
HRESULT pasteItemIcons(_Slide& slide, const std::vector<IconFile>& icons, const QString& guid, ShapeList* marks);

HRESULT placeItemMarks(const ShapeList& marks, const ListItems& items, const MarkSize& size, bool sameSizeForAll);
