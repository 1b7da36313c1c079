// What the texts and objects of a slide are to each other. Shapes and lines are named by their positions in the
// SlideContent that was read.
#pragma once

#include "service/reading/slidecontent.h"

// Some characters of one line.
struct TextPart {
    int shape = 0;
    int line = 0;
    int start = 0;
    int length = 0;
};
using TextParts = QVector<TextPart>;

// A paragraph as it is meant: lines that were broken by hand flow together again.
struct Passage {
    TextParts parts;
    int level = 0; // below the first of its text or item
    Mark mark = Mark::None;
};
using Passages = QVector<Passage>;

struct SlideItem {
    TextParts number;    // typed before it, or on a shape of its own
    Passages heading;    // one at most
    TextParts separator; // where heading and detail share a line
    Passages detail;
    int object = -1; // the one that belongs to it

    Passages passages() const { return heading + detail; }
};

// What moves as one: a picture, a table, a chart, or the shapes of a figure.
struct SlideObject {
    QVector<int> shapes; // from the back to the front
    QRectF box;
    Passages caption;
};

struct Reading {
    QString type; // "title", "contents", "sectionTitle", "text", "endPage"
    Passages title;
    Passages subtitle;
    Passages byline;
    Passages number; // of a section
    Passages lead;
    Passages note;
    QVector<SlideItem> items;
    bool isProse = false;    // its items are paragraphs
    bool isNumbered = false; // all items
    bool isOrdered = false;  // numbered, but not by letters, or dated
    bool hasCentre = false;  // the first item is what all others belong to
    QVector<SlideObject> objects;

    QVector<int> body;    // all that the lead, items and objects are made of, with their panels and rules
    QVector<int> head;    // panels and rules of the title
    QVector<int> spent;   // they go with the texts that move: panels, rules, groups of them, shapes that show nothing
    QVector<int> fixed;   // logos and ornaments, which stay in place
    QVector<int> grounds; // pictures below the texts
    QVector<int> footers;

    bool isCover() const { return type != QLatin1String("text") && type != QLatin1String("contents"); }
    // Calls `visit` with each list of text parts.
    template<class Visit>
    void forEachText(Visit visit)
    {
        QVector<Passages*> texts{&title, &subtitle, &byline, &number, &lead, &note};
        for (SlideItem& item : items) {
            visit(item.number);
            visit(item.separator);
            texts << &item.heading << &item.detail;
        }
        for (SlideObject& object : objects)
            texts << &object.caption;
        for (Passages* text : texts)
            for (Passage& passage : *text)
                visit(passage.parts);
    }
};

inline const SlideLine& lineOf(const SlideContent& content, const TextPart& part)
{
    return content.shapes[part.shape].lines[part.line];
}
QString textOf(const SlideContent& content, const TextPart& part);
QString textOf(const SlideContent& content, const TextParts& parts);
QString textOf(const SlideContent& content, const Passages& passages);
QString jointBetween(const SlideContent& content, const TextPart& before, const TextPart& after); // a blank or nothing
// The kind of its only shape; Group for a figure.
SlideShape::Kind kindOf(const SlideContent& content, const SlideObject& object);
SlideObject objectOf(const SlideContent& content, QVector<int> shapes);

// They give way to those of a new design. Where a diagram stays as it is, it keeps them and its places for more words.
QVector<int> spentFormsOfDiagrams(const SlideContent& content, const Reading& reading);

// The same slide, read for a special use.
Reading withBodyAsFigure(const SlideContent& content, Reading reading);
// Each object is one figure with its caption and the point that belongs to it. Nothing where there is no such text, or
// where two of them share a shape.
std::optional<Reading> withTextsInFigures(const SlideContent& content, Reading reading);
Reading withOnlyPoints(const SlideContent& content, Reading reading); // prose is cut into sentences; objects stay
// For collages and carousels. Pictures that lie over each other are one figure elsewhere; here each is by itself. Other
// objects stay, and then texts do, too.
Reading withPicturesApart(const SlideContent& content, Reading reading, bool keepsTexts);
// For tidying. Only pictures that hide little of each other: what lies on a picture says something about it.
Reading withStrewnPicturesApart(const SlideContent& content, Reading reading);

// Uploads hold only the posters of films. What the slide was described as tells which pictures these are.
void markFilms(SlideContent& uploaded, const SlideContent& told);

// The reading of one content for another of the same slide. Nothing when they don't tell of the same shapes and lines.
std::optional<Reading> carryOver(Reading reading, const SlideContent& from, const SlideContent& to);
