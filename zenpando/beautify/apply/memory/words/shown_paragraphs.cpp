#include "zenpando/beautify/apply/memory/words/shown_paragraphs.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"

#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

using namespace BEAUTIFYDOCUMENT;

std::vector<ShownParagraph> shownParagraphs(_Slide& slide)
{
    std::vector<ShownParagraph> all;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        if (!leaf->hasText() || !isShown(shape) ||
            placeholder::isHeaderOrFooter(PlaceholderKind(shape.placeholderKind())))
            continue;
        const TextRange range = shape.textFrame().textRange();
        for (int number = 1; number <= range.paragraphCount(); ++number) {
            const TextRange paragraph = range.paragraph(number);
            if (const QString words = paragraph.text().simplified(); !words.isEmpty())
                all.push_back({&shape, paragraph, words});
        }
    }
    return all;
}
