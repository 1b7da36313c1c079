/*
 * Keeps the words of a title and a logo apart, and puts a title back where a picture once bore it.
 * keepTitleOff first narrows the title, then tries to indent the words of the cover as a whole,
 * and lowers them last; placeAboveCover instead shrinks the logo step by step until the words can
 * go below it. Trials run in transactionTool().change, where a failure code takes the trial back,
 * so the next attempt starts from the former state.
 */
#include "zenpando/beautify/apply/memory/logos/title_beside_logo.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/memory/logos/free_places.h"
#include "zenpando/beautify/apply/memory/logos/taken_places.h"
#include "zenpando/beautify/apply/memory/words/own_letters.h"
#include "zenpando/beautify/apply/memory/words/seencontent.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

// Its words go on beginning where they do, or stand in the middle.
static QRectF roomBeside(const QRectF& logo, const Shape& title)
{
    constexpr double gap = 12; // points
    const QRectF room = title.frame();
    // What has to be cut from the left or from the right. For a title from 60 to 900 and a logo
    // from 820 to 880, before is 832 and behind 92: a left-aligned title then ends at 808, and a
    // centred one runs from 152 to 808.
    const double before = logo.right() + gap - room.left(), behind = room.right() - (logo.left() - gap);
    const int alignment = title.textFrame().textRange().paragraphFormat().alignment();
    if (alignment == AlignCenter)
        return room.adjusted(std::min(before, behind), 0, -std::min(before, behind), 0);
    return alignment == AlignRight ? room.adjusted(before, 0, 0, 0) : room.adjusted(0, 0, -behind, 0);
}

// Rather in smaller letters than in a line more.
static bool fitsIn(int lines, Shape& title)
{
    constexpr double step = 0.97, smallest = 0.85;
    const double size = shownSizeOf(title);
    const auto isLonger = [&] { return title.textFrame().textRange().lineCount() > lines; };
    // The next size is tested before it is set, so letters of 40 points stop before they would
    // fall below 34.
    while (isLonger() && step * shownSizeOf(title) >= smallest * size)
        if (failed(identify::layout::scaleShapeFonts(title, step)))
            return false;
    return !isLonger();
}

// All of its words go on beginning in one line, where an upright name stands at the edge of the page.
static bool indentCoverBeside(const QRectF& logo, _Slide& slide)
{
    constexpr double gap = 24;    // points
    constexpr double upright = 2; // times as high as wide
    const CoverWords cover(slide);
    const double way = logo.right() + gap - cover.place().left();
    // The logo must be at least twice as high as wide and stand near the left edge of the words or
    // beyond it. With a logo that ends at 100 and words that begin at 60, way is 64.
    if (logo.height() < upright * logo.width() || way <= 0 || logo.center().x() > cover.place().left() + gap)
        return false;
    return succeeded(slide.presentation().transactionTool().change([&] {
        const std::vector<PlacedWords> before = cover.places();
        for (Shape* text : cover.texts()) {
            const int lines = text->textFrame().textRange().lineCount();
            text->setFrame(text->frame().adjusted(way, 0, 0, 0));
            text->drawing().textBody()->layoutNow();
            // The title may shrink to keep its number of lines; the other texts keep their letters
            // and merely mustn't overflow their narrower frames.
            if ((text->isTitle() && !fitsIn(lines, *text)) || textOverflowsFrame(&text->drawing()))
                return E_FAIL;
        }
        return cover.isClear(before) && isFree(logo, takenPlaces(slide)) ? S_OK : E_FAIL;
    }));
}

// All of its words go down together.
static bool lowerCoverBelow(const QRectF& logo, _Slide& slide)
{
    constexpr double gap = 12; // points
    const CoverWords cover(slide);
    // A subtitle marks the slide as a cover; without one, or with the logo's middle below that of
    // the words, nothing is lowered.
    const bool isCover = std::ranges::any_of(cover.texts(), [](const Shape* text) {
        return PlaceholderKind(text->placeholderKind()) == PlaceholderKind::Subtitle;
    });
    const double way = logo.bottom() + gap - cover.place().top();
    return isCover && way > 0 && logo.center().y() <= cover.place().center().y() &&
           succeeded(slide.presentation().transactionTool().change([&] { return cover.move(way); }));
}

QRectF placeAboveCover(const QRectF& logo, _Slide& slide)
{
    constexpr double rim = 24; // points
    if (isFree(logo, {wordsOfTitle(slide)}))
        return logo;
    for (const double scale : {1.0, 0.85, 0.7, 0.6, 0.5}) {
        QRectF place({}, scale * logo.size());
        place.moveCenter(logo.center());
        // A smaller logo also moves up to the rim if it began lower: 250 high at 60 becomes 175
        // high at 24 for a scale of 0.7, so the words can begin at 211 instead of 322.
        place.moveTop(scale < 1 ? std::min(logo.top(), rim) : logo.top());
        if (lowerCoverBelow(place, slide))
            return place;
    }
    return logo;
}

void keepTitleOff(const QRectF& logo, _Slide& slide)
{
    constexpr double narrowest = 0.7;                   // of its place
    constexpr double smallest = 0.85;                   // of its letters
    constexpr double step = 0.99, hardlySmaller = 0.95; // for a line that would break
    for (Shape* title : slide.shapes().range()) {
        if (!title->isTitle() || !isShown(*title) || title->rotation() != 0 || isFree(logo, {shapeWordBounds(*title)}))
            continue;
        const QRectF room = roomBeside(logo, *title);
        // A title 840 wide has to keep at least 588. Where the logo stands at the beginning of a
        // left-aligned title, the room can even have a negative width, which ends here as well.
        if (room.width() < narrowest * title->width())
            continue;
        const SeenContent before(slide);
        const double size = shownSizeOf(*title);
        const int lines = title->textFrame().textRange().lineCount();
        slide.presentation().transactionTool().change([&]() -> HRESULT {
            title->setFrame(room);
            title->drawing().textBody()->layoutNow();
            while (title->textFrame().textRange().lineCount() > lines &&
                   step * shownSizeOf(*title) >= hardlySmaller * size)
                if (const HRESULT code = identify::layout::scaleShapeFonts(*title, step); failed(code))
                    return code;
            // The loop stops at 0.95 of the size; the limit of 0.85 also catches letters that are
            // shown smaller for other reasons, such as a fit to the frame.
            const bool fits = !textOverflowsFrame(&title->drawing()) && shownSizeOf(*title) >= smallest * size &&
                              title->textFrame().textRange().lineCount() <= lines &&
                              isFree(logo, {shapeWordBounds(*title)});
            return fits && before.wordsLostIn(SeenContent(slide)).isEmpty() ? S_OK : E_FAIL;
        });
    }
    // Measured anew, since a title above may have been skipped or its trial taken back.
    if (const QRectF title = wordsOfTitle(slide);
        !title.isEmpty() && !isFree(logo, {title}) && !indentCoverBeside(logo, slide))
        lowerCoverBelow(logo, slide);
}

static Shape* shownTitleOf(_Slide& slide)
{
    const std::vector<Shape*> shapes = slide.shapes().range().shapes();
    const auto title = std::ranges::find_if(
        shapes, [](const Shape* shape) { return shape->isTitle() && isShown(*shape) && shape->rotation() == 0; });
    return title == shapes.end() ? nullptr : *title;
}

QRectF wordsOfTitle(_Slide& slide)
{
    const Shape* title = shownTitleOf(slide);
    return title ? shapeWordBounds(*title) : QRectF();
}

void keepTitleOn(const QRectF& formerWords, _Slide& slide)
{
    constexpr double smallest = 0.7; // of its letters
    Shape* title = formerWords.isEmpty() ? nullptr : shownTitleOf(slide);
    if (!title || shapeWordBounds(*title).isEmpty())
        return;
    slide.presentation().transactionTool().change([&]() -> HRESULT {
        if (const double share = formerWords.width() / shapeWordBounds(*title).width(); share < 1) {
            text::TextBody& letters = *title->drawing().textBody();
            // The floor holds for the share alone, and the scale at which the letters are shown
            // already is multiplied in: a share of 0.8 at a scale of 0.9 gives 0.72.
            const double factor = std::max(smallest, share) * letters.shownFontScale();
            if (const HRESULT code = identify::layout::scaleShapeFonts(*title, factor); failed(code))
                return code;
            letters.layoutNow();
        }
        // The bottoms are matched once the letters have their final size: words that ended at 160
        // and now end at 250 go up by 90.
        title->setFrame(title->frame().translated(0, formerWords.bottom() - shapeWordBounds(*title).bottom()));
        const QRectF words = shapeWordBounds(*title);
        // Touching the words of another shape makes the step fail, which also takes back the
        // smaller letters.
        const bool isAlone = std::ranges::all_of(slide.shapes().range(), [&](Shape* other) {
            return other == title || !other->drawing().hasText() || !shapeWordBounds(*other).intersects(words);
        });
        return isAlone ? S_OK : E_FAIL;
    });
}
