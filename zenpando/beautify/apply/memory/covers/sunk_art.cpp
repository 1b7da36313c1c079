/*
 * Moves the drawings that a new look put along the lower edge of a cover further down, then lets
 * the texts grow and spread into the room. The share of letter size still kept is measured before
 * and after. All of it is one step, undone unless the letters grew clearly or joined groups were
 * parted again.
 */
#include "zenpando/beautify/apply/memory/covers/sunk_art.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/memory/covers/regained_gaps.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

namespace
{

// Of the letters, on average; larger ones make up for nothing.
double shareOfSizeKept(const TextSizes& sizes, _Slide& now)
{
    double before = 0, present = 0;
    for (const Shape* text : textsOfCover(now)) {
        const TextRange range = text->textFrame().textRange();
        for (int number = 1; number <= range.paragraphCount(); ++number) {
            const QString words = range.paragraph(number).text().simplified();
            // Words without a noted size add nothing to either sum. Ten letters gone from 24 to 16
            // and ten grown from 20 to 30 give (160 + 200) / (240 + 200), about 0.82.
            const double size = words.isEmpty() ? 0 : sizes.value(words);
            before += words.size() * size;
            present += words.size() * std::min(size, double(range.paragraph(number).characters(0, 1).font().size()));
        }
    }
    return before > 0 ? present / before : 1;
}

std::vector<Shape*> artAtFoot(_Slide& former, _Slide& now)
{
    const double middle = CoverWords(now).place().center().y();
    std::vector<Shape*> art = now.shapes().range().shapes();
    std::erase_if(art, [&](const Shape* shape) {
        // An id that the former slide has too means that the shape did not come with the look, so
        // it stays where it is.
        return shape->isPlaceholder() || shape->drawing().hasText() || former.shapes().findById(shape->id()) ||
               shape->top() < middle || shape->frame().bottom() < now.size().height();
    });
    return art;
}

} // namespace

bool sinkArtBelowWords(const TextSizes& sizes, _Slide& former, _Slide& now)
{
    constexpr double clearlySmaller = 0.9, clearly = 1.1;
    constexpr double most = 0.4; // of what is seen of it
    const double kept = shareOfSizeKept(sizes, now);
    const bool areJoined = areGroupsJoined(former, now);
    const std::vector<Shape*> art = kept < clearlySmaller || areJoined ? artAtFoot(former, now) : std::vector<Shape*>();
    if (art.empty())
        return false;
    // The lowest top sets one distance for all, so they keep their places to each other: a top of
    // 340 on a page 540 high gives 0.4 * 200 = 80.
    const Shape* lowest = *std::ranges::max_element(art, {}, &Shape::top);
    const double down = most * (now.size().height() - lowest->top());
    return succeeded(now.presentation().transactionTool().change([&] {
        for (Shape* shape : art)
            shape->setTop(shape->top() + float(down));
        regainSizes(sizes, now);
        regainGaps(former, now);
        return shareOfSizeKept(sizes, now) > clearly * kept || (areJoined && !areGroupsJoined(former, now)) ? S_OK
                                                                                                            : E_FAIL;
    }));
}
