/*
 * Picks the shapes of a slide that are shown and hold text, and splits them into paragraphs with
 * words. shownTexts still includes headers and footers; only shownParagraphs leaves them out.
 */
#include "zenpando/beautify/apply/memory/words/shown_paragraphs.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

using namespace BEAUTIFYDOCUMENT;

QRectF ShownParagraph::place() const
{
    return boundsOf(range);
}

DrawingShapes shownTexts(_Slide& slide)
{
    DrawingShapes texts = collectSlideShapes(slide.shapes(), Collect::Leaves);
    std::erase_if(texts, [](const drawing::AbstractShape* leaf) { return !leaf->hasText() || !isShown(leaf->api()); });
    return texts;
}

std::vector<ShownParagraph> shownParagraphs(_Slide& slide)
{
    std::vector<ShownParagraph> all;
    for (const drawing::AbstractShape* leaf : shownTexts(slide)) {
        Shape& shape = leaf->api();
        if (placeholder::isHeaderOrFooter(PlaceholderKind(shape.placeholderKind())))
            continue;
        const TextRange range = shape.textFrame().textRange();
        // Paragraphs of a TextRange are numbered from 1, so the last number is the count itself.
        for (int number = 1; number <= range.paragraphCount(); ++number) {
            const TextRange paragraph = range.paragraph(number);
            // Blank paragraphs are dropped here, which keeps words from ever being empty. The
            // range still covers the paragraph as typed, with its blanks.
            if (const QString words = paragraph.text().simplified(); !words.isEmpty())
                all.push_back({&shape, paragraph, words});
        }
    }
    return all;
}
