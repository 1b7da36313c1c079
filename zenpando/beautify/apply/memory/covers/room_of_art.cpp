/*
 * Moves the words of a first or last slide down or to the left when the page below or left of them
 * was painted before and is now nearly bare. Both pages are painted small without the slides' own
 * shapes, and the share of pixels that differ from the colour behind the words tells whether art
 * was lost. This works only while the words still stand in their former frames, so that is checked
 * before anything is painted. All texts move by the same distance in one step, which fails if they
 * are no longer clear.
 */
#include "zenpando/beautify/apply/memory/covers/room_of_art.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/slide_kinds.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/slidepainter.h"
#include "host/text/textbody.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Points to be read, wherever the slide stands in the deck.
bool isList(const drawing::AbstractShape& leaf)
{
    // A single bulleted paragraph does not make a list; it takes two.
    const text::TextBody& body = *leaf.textBody();
    int points = 0;
    for (int number = 0; number < body.paragraphCount(); ++number)
        points += body.paragraphProperties(body.paragraph(number).start).bulletKind() > BulletNone;
    return points > 1;
}

// Nothing but a few words, where they were.
bool standsAsBefore(_Slide& former, _Slide& now)
{
    const std::vector<drawing::AbstractShape*> leaves = collectSlideShapes(former.shapes(), Collect::Leaves);
    // One picture, empty placeholder or text box on the former slide is enough to say no, and so
    // is a frame that differs at all.
    return !leaves.empty() && std::ranges::all_of(leaves, [&](const drawing::AbstractShape* leaf) {
        const Shape* same = now.shapes().findById(leaf->id());
        return leaf->isPlaceholder() && leaf->hasText() && !isList(*leaf) && same &&
               same->frame() == leaf->api().frame();
    });
}

class Ground
{
public:
    Ground(_Slide& slide, const QRectF& words)
        : m_scale(width / slide.size().width())
        , m_seen(drawing::paintSlide(slide, (slide.size() * m_scale).toSize(), {.paintsOwnShapes = false}))
        , m_color(page_shares::mostFrequent(m_seen.copy(pixelsOf(words))).color)
    {
    }

    // How much of it has another colour than the page behind the words.
    double paintedShare(const QRectF& room) const
    {
        constexpr int clear = 40; // of 255
        const QRect pixels = pixelsOf(room);
        int painted = 0;
        for (int y = pixels.top(); y <= pixels.bottom(); ++y)
            for (int x = pixels.left(); x <= pixels.right(); ++x)
                painted += differenceBetween(m_seen.pixel(x, y), m_color) > clear;
        return pixels.isEmpty() ? 0 : double(painted) / (pixels.width() * pixels.height());
    }

private:
    static constexpr double width = 96; // pixels

    QRect pixelsOf(const QRectF& place) const
    {
        // Rounded outwards to whole pixels and cut to the image, so that paintedShare reads no
        // pixel outside it.
        return QRectF(place.topLeft() * m_scale, place.size() * m_scale).toAlignedRect() & m_seen.rect();
    }

    // The order of these three matters: the picture is painted at the scale, and the colour is
    // taken from the picture.
    double m_scale;
    QImage m_seen;
    QRgb m_color;
};

} // namespace

void takeRoomOfArt(_Slide& former, _Slide& now)
{
    constexpr double middle = 0.46;               // of the page's height, as it looks
    constexpr double least = 0.25;                // of the page's side
    constexpr double much = 0.3, hardlyAny = 0.1; // of the room
    const Shape* place = now.layout() ? titlePlaceholderOf(now.layout()->shapes()) : nullptr;
    if (!place || !isFirstOrLast(now) || !standsAsBefore(former, now))
        return;
    const CoverWords cover(now);
    const std::vector<PlacedWords> before = cover.places();
    const QRectF words = cover.place(), page({}, now.size());
    const Ground old(former, words), present(now, words);
    const auto hasLost = [&](const QRectF& room) {
        return old.paintedShare(room) > much && present.paintedShare(room) < hardlyAny;
    };
    QPointF way;
    // Words with their middle at 130 on a page 540 high go down by 0.46 * 540 - 130 = 118.4. Those
    // already lower stay, as the distance is never below zero.
    if (const QRectF below(0, words.bottom(), page.width(), page.bottom() - words.bottom());
        below.height() > least * page.height() && hasLost(below))
        way.setY(std::max(0.0, middle * page.height() - words.center().y()));
    // Words that begin at 400 go left by 336 when the layout has its title at 64. They never go
    // right, and both moves can come together.
    if (const QRectF beside(0, 0, words.left(), page.height());
        beside.width() > least * page.width() && hasLost(beside))
        way.setX(std::min(0.0, place->left() - words.left()));
    if (way.isNull())
        return;
    now.presentation().transactionTool().change([&] {
        for (Shape* text : cover.texts())
            text->setFrame(text->frame().translated(way));
        return cover.isClear(before) ? S_OK : E_FAIL;
    });
}
