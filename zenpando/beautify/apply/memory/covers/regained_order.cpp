/*
 * Puts the texts below a cover's title back into the order from top to bottom that their words had
 * on the former slide. textsBelowTitle pairs each present text with the former place of its
 * paragraphs, and isColumn makes sure that both arrangements have a clear order. regainOrder then
 * stacks the shapes anew from the same top, and the step fails if the cover isn't clear
 * afterwards.
 */
#include "zenpando/beautify/apply/memory/covers/regained_order.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/memory/words/shown_paragraphs.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"

#include <QHash>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

struct Text {
    Shape* shape;
    QRectF words;
    QRectF former; // null for words that weren't there
};

std::vector<Text> textsBelowTitle(_Slide& former, _Slide& now)
{
    QHash<QString, QRectF> places;
    for (const ShownParagraph& one : shownParagraphs(former))
        places.insert(one.words, one.place());
    const std::vector<ShownParagraph> paragraphs = shownParagraphs(now);
    const CoverWords cover(now);
    std::vector<Text> texts;
    // Without a title both stay at the height of the page, so texts that begin on the page are all
    // dropped below and nothing is reordered.
    double foot = now.size().height(), formerFoot = foot; // of the title
    for (Shape* shape : cover.texts()) {
        Text text{shape, shapeWordBounds(*shape), {}};
        for (const ShownParagraph& one : paragraphs)
            if (one.shape == shape)
                text.former |= places.value(one.words);
        if (shape->isTitle()) {
            foot = text.words.center().y();
            formerFoot = text.former.center().y();
        } else {
            texts.push_back(text);
        }
    }
    std::erase_if(texts, [&](const Text& one) {
        return one.former.isNull() || one.words.top() < foot || one.former.top() < formerFoot;
    });
    std::ranges::stable_sort(texts, {}, [](const Text& one) { return one.words.top(); });
    return texts;
}

// Each below the one before, and none beside it.
bool isColumn(const std::vector<Text>& texts, QRectF Text::*place)
{
    return std::ranges::adjacent_find(texts, [&](const Text& upper, const Text& lower) {
               const QRectF &above = upper.*place, &below = lower.*place;
               return below.top() < above.center().y() || below.center().y() < above.bottom() ||
                      below.left() > above.right() || below.right() < above.left();
           }) == texts.end();
}

} // namespace

void regainOrder(_Slide& former, _Slide& now)
{
    const std::vector<Text> texts = textsBelowTitle(former, now);
    std::vector<Text> ordered = texts;
    std::ranges::stable_sort(ordered, {}, [](const Text& one) { return one.former.top(); });
    // With no text or just one, both lists are equal and it ends here, so texts.front() exists
    // below.
    if (std::ranges::equal(texts, ordered, {}, &Text::shape, &Text::shape) || !isColumn(texts, &Text::words) ||
        !isColumn(ordered, &Text::former))
        return;
    const CoverWords cover(now);
    now.presentation().transactionTool().change([&] {
        const std::vector<PlacedWords> before = cover.places();
        double top = texts.front().words.top();
        for (size_t i = 0; i < texts.size(); ++i) {
            const Text& text = ordered[i];
            text.shape->setTop(text.shape->top() + float(top - text.words.top()));
            // The gaps belong to the positions, not to the texts. With words at 220 to 280 and 400
            // to 430 the gap is 120; swapped, the lower text goes to 220 and the other to 220 + 30
            // + 120 = 370, so the stack still ends at 430.
            if (i + 1 < texts.size())
                top += text.words.height() + texts[i + 1].words.top() - texts[i].words.bottom();
        }
        return cover.isClear(before) ? S_OK : E_FAIL;
    });
}
