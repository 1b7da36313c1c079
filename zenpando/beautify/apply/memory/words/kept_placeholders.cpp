/*
 * Remembers which placeholders of a slide held words and which were empty, and uses that after the
 * slide has got another look. The constructor has to run before the change; restore() and
 * clearOfArt() then compare its record with the slide as it stands. restore() turns plain shapes
 * back into placeholders and may add a place for a subtitle, while clearOfArt() only moves empty
 * places. Neither alters the record.
 */
#include "zenpando/beautify/apply/memory/words/kept_placeholders.h"

#include "zenpando/document/shapes/page_art.h"

#include "host/document/design.h"
#include "host/document/explicitlook.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textframe.h"

#include <algorithm>

using BEAUTIFYDOCUMENT::isShown;

namespace
{

QString wordsOf(const Shape& shape) // none of a formula
{
    const text::TextBody* body = shape.drawing().hasText() ? shape.drawing().textBody() : nullptr;
    // Runs of spaces and paragraph ends become single spaces, so the same words still match after
    // they were broken differently. A shape without text gives an empty string, which restore()
    // doesn't use to tell shapes apart.
    return body ? body->text().simplified() : QString();
}

bool isTitle(int kind)
{
    return placeholder::isTitle(PlaceholderKind(kind));
}

bool isEmptyPlace(const Shape& shape)
{
    return shape.isPlaceholder() && !shape.drawing().hasText() && !shape.drawing().isPicture() &&
           !placeholder::isHeaderOrFooter(PlaceholderKind(shape.placeholderKind()));
}

// Titles are short, and stand in the middle or at the foot of tall frames.
QRectF wordsOfEmpty(const Shape& place)
{
    constexpr double lineHeight = 1.2; // of the letters
    const QRectF frame = place.frame();
    if (!place.isTitle())
        return frame;
    const TextFrame text = place.textFrame();
    // A title of 36 points in a frame 60 high, with its top at 30, gets a line of 43.2. In the
    // middle, half of the spare 16.8 lies above it, so the words begin at 38.4. The minimum keeps
    // the spare height from going below zero when the letters are taller than the frame.
    const double line = std::min(frame.height(), lineHeight * double(text.textRange().font().size()));
    const double spare = frame.height() - line;
    const double above = text.anchor() == AnchorMiddle ? spare / 2 : text.anchor() == AnchorBottom ? spare : 0;
    return {frame.left(), frame.top() + above, frame.width(), line};
}

// Of the layout. Null without one that is still free.
const Shape* freePlaceFor(_Slide& slide, int kind)
{
    const ShapeRange shapes = slide.shapes().range();
    const std::vector<Shape*> places = slide.layout() ? placeholder::offeredBy(*slide.layout()) : std::vector<Shape*>();
    const auto free = std::ranges::find_if(places, [&](const Shape* place) {
        // A place is taken once some shape on the slide has it as its source, so two texts of one
        // kind can't both claim it.
        return placeholder::areAlike(PlaceholderKind(place->placeholderKind()), PlaceholderKind(kind)) &&
               std::ranges::find(shapes, place, &Shape::placeholderSource) == shapes.end();
    });
    return free == places.end() ? nullptr : *free;
}

// Only the title is one also where its layout has no place for it.
bool hasPlaceFor(_Slide& slide, int kind)
{
    return isTitle(kind) ? std::ranges::none_of(slide.shapes().range(), &Shape::isTitle)
                         : freePlaceFor(slide, kind) != nullptr;
}

// The names on a cover may be typed later. What stands on it by itself has taken their place.
HRESULT bringPlaceForSubtitle(_Slide& slide)
{
    const Shape* place = freePlaceFor(slide, int(PlaceholderKind::Subtitle));
    const auto isInTheWay = [&](const Shape* shape) {
        return !shape->isTitle() && isShown(*shape) && shape->drawing().hasText() &&
               shape->frame().intersects(place->frame());
    };
    // The test for null has to come first, because isInTheWay reads the frame of the place.
    // S_FALSE says that nothing was added.
    if (!place || std::ranges::any_of(slide.shapes().range(), isInTheWay))
        return S_FALSE;
    return slide.presentation().transactionTool().change(
        [&] { return placeholder::addTo(slide, *place) ? S_OK : E_FAIL; });
}

} // namespace

KeptPlaceholders::KeptPlaceholders(_Slide& slide)
{
    for (const Shape* shape : slide.shapes().range())
        if (isEmptyPlace(*shape))
            m_emptyPlaces.push_back({shape->placeholderKind(), shape->frame(), wordsOfEmpty(*shape)});
    for (const Shape* shape : slide.shapes().range())
        if (shape->isPlaceholder() && (shape->drawing().hasText() || shape->drawing().isEquation()) &&
            !placeholder::isHeaderOrFooter(PlaceholderKind(shape->placeholderKind())))
            m_texts.push_back({shape->id(), shape->placeholderKind(), wordsOf(*shape)});
    // restore() goes through the texts in this order, and each conversion can use up a place. The
    // others keep their order on the slide, so of two alike the one further back is served first.
    std::ranges::stable_partition(m_texts, [](const Text& text) { return isTitle(text.kind); });
}

HRESULT KeptPlaceholders::restore(_Slide& slide) const
{
    for (const Text& text : m_texts) {
        // Read again for each text, since converting the one before changed the slide.
        const ShapeRange shapes = slide.shapes().range();
        if (std::ranges::any_of(shapes, [&](Shape* shape) { return shape->id() == text.id && shape->isPlaceholder(); }))
            continue; // it has never left
        const auto isPlain = [&](Shape* shape) { return !shape->isPlaceholder() && wordsOf(*shape) == text.words; };
        // The shape with the old id comes first, but only if it still has the same words.
        // Otherwise any plain shape with these words will do, as the text may have been made anew
        // under another id.
        auto found =
            std::ranges::find_if(shapes, [&](Shape* shape) { return shape->id() == text.id && isPlain(shape); });
        // Without words only the id counts. Else a formula would be matched with the first plain
        // shape that has no text, such as a line.
        if (found == shapes.end() && !text.words.isEmpty())
            found = std::ranges::find_if(shapes, isPlain);
        if (found == shapes.end() || !hasPlaceFor(slide, text.kind))
            continue;
        Shape& shape = **found;
        const HRESULT code = slide.presentation().transactionTool().change([&] {
            explicitlook::leaveNothingOpen(shape);
            return shape.ConvertToPlaceHolder(text.kind);
        });
        // The first failure ends it all: later texts and the subtitle are not tried, and the
        // caller gets the code.
        if (failed(code))
            return code;
    }
    const auto isForSubtitle = [](const EmptyPlace& place) { return place.kind == int(PlaceholderKind::Subtitle); };
    // Only a slide that had an empty subtitle before gets one, and only if no other empty place
    // than a title's is there now.
    const bool awaitsSubtitle = std::ranges::any_of(m_emptyPlaces, isForSubtitle) &&
                                std::ranges::none_of(slide.shapes().range(), [](const Shape* shape) {
                                    return isEmptyPlace(*shape) && !shape->isTitle();
                                });
    return awaitsSubtitle ? bringPlaceForSubtitle(slide) : S_OK;
}

void KeptPlaceholders::clearOfArt(_Slide& slide) const
{
    const ShapeRange shapes = slide.shapes().range();
    // In square points. Words can stand on what lies behind all of their place.
    const auto coveredPart = [&](const Shape& empty, const QRectF& place) {
        double covered = 0;
        for (const Shape* shape : shapes) {
            const QRectF seen = shape->frame(), common = seen & place;
            const bool isGround = seen.contains(place) && shape->zOrderPosition() < empty.zOrderPosition();
            // Other placeholders don't count as art. Where two shapes overlap, their common part
            // counts twice. Shapes that don't touch the place add nothing, as their intersection
            // is empty.
            if (!shape->isPlaceholder() && isShown(*shape) && !isGround)
                covered += common.width() * common.height();
        }
        return covered;
    };
    // A copy, from which each former place is struck once it is matched, so that two alike places
    // don't go back to the same spot.
    std::vector<EmptyPlace> left = m_emptyPlaces;
    for (Shape* shape : shapes) {
        if (!isEmptyPlace(*shape))
            continue;
        const auto kind = PlaceholderKind(shape->placeholderKind());
        const auto former = std::ranges::find_if(
            left, [&](const auto& one) { return placeholder::areAlike(PlaceholderKind(one.kind), kind); });
        if (former == left.end())
            continue;
        // Going back must at least halve what is covered: with 500 square points now, the former
        // place needs less than 250. If nothing is covered now, the place stays, since 0 is not
        // less than 0.
        if (2 * coveredPart(*shape, former->words) < coveredPart(*shape, wordsOfEmpty(*shape)))
            shape->setFrame(former->frame);
        left.erase(former);
    }
}
