/*
 * Gives centred labels on a cover a common left edge again if they had one before. Both slides are
 * read as lists of labels, and the change is made only when they hold the same words, once
 * left-aligned in one column and now centred, each clear of the others. Each text is then aligned
 * left, and its frame's left edge moves until its words begin where the leftmost line began.
 */
#include "zenpando/beautify/apply/memory/covers/column_of_labels.h"

#include "zenpando/beautify/apply/memory/words/shown_paragraphs.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/fillformat.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <QRegularExpression>

#include <algorithm>
#include <set>

using namespace BEAUTIFYDOCUMENT;

static bool isAligned(const ShownParagraph& line, int alignment)
{
    return line.range.paragraphFormat().alignment() == alignment;
}

// All paragraphs below the title, or none.
static std::vector<ShownParagraph> labelsOn(_Slide& slide, int alignment)
{
    // Up to 16 characters, a colon of either width and something after it: "Date: 4 May" fits, "4
    // May 2025" doesn't.
    static const QRegularExpression label(QStringLiteral("^[^:\uff1a]{1,16}[:\uff1a]\\s*\\S"));
    std::vector<ShownParagraph> lines = shownParagraphs(slide);
    std::erase_if(lines, [](const ShownParagraph& line) { return line.shape->isTitle(); });
    const auto isLabel = [&](const ShownParagraph& line) {
        return line.words.contains(label) && isAligned(line, alignment) && line.range.lineCount() == 1;
    };
    // One other paragraph is enough to give up, and a single label makes no column.
    return lines.size() > 1 && std::ranges::all_of(lines, isLabel) ? lines : std::vector<ShownParagraph>();
}

void alignLabelsAgain(_Slide& former, _Slide& now)
{
    constexpr double same = 2; // points
    const std::vector<ShownParagraph> before = labelsOn(former, AlignLeft), lines = labelsOn(now, AlignCenter);
    const auto isInLine = [&](const ShownParagraph& line) {
        return std::abs(line.place().left() - before.front().place().left()) < same;
    };
    const auto isFilledOrBesideAnother = [&](const ShownParagraph& line) {
        return line.shape->fillFormat().visible() == TriTrue ||
               std::ranges::any_of(lines, [&, place = line.place()](const ShownParagraph& other) {
                   const QRectF there = other.place();
                   return other.shape != line.shape && there.top() < place.bottom() && place.top() < there.bottom();
               });
    };
    const ShapeRange shapes = former.shapes().range();
    const auto title = std::ranges::find_if(shapes, &Shape::isTitle);
    const bool wereInLineWithTitle = // which the look has centred, too
        !before.empty() && title != shapes.end() &&
        std::abs(shapeWordBounds(**title).left() - before.front().place().left()) < same;
    // An empty list of former labels fails here as no permutation of the present one, so isInLine
    // needs no check of its own before front().
    if (lines.empty() || wereInLineWithTitle || std::ranges::any_of(lines, isFilledOrBesideAnother) ||
        !std::ranges::is_permutation(before, lines, {}, &ShownParagraph::words, &ShownParagraph::words) ||
        !std::ranges::all_of(before, isInLine))
        return;
    QRectF column;
    std::set<Shape*> texts;
    for (const ShownParagraph& line : lines) {
        column |= line.place();
        texts.insert(line.shape);
    }
    for (Shape* text : texts) {
        text->textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        // The words have to be laid out anew before they are measured, or the way would still come
        // from the centred ones.
        text->drawing().textBody()->layoutNow();
        const double way = column.left() - shapeWordBounds(*text).left();
        // The right edge stays, so the frame changes its width by the way.
        text->setFrame(text->frame().adjusted(way, 0, 0, 0));
    }
}
