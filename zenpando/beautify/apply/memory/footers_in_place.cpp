/*
 * Keeps the footers of a slide readable, and near their former places, when the slide takes a new
 * look. The constructor notes places, art and covered footers by shape id, so the object must be
 * made before the change; its other public methods compare the changed slide with those notes. A
 * move back is tried in a transaction that fails, and so is undone, where the words would stand on
 * uneven ground, and the ground is judged from a picture painted without the footers.
 * keepFootersQuiet works on its own, from contrasts measured before the change.
 */
#include "zenpando/beautify/apply/memory/footers_in_place.h"

#include "zenpando/beautify/apply/memory/logos/free_places.h"
#include "zenpando/beautify/apply/memory/moved_aside.h"
#include "zenpando/beautify/apply/memory/words/seencontent.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/slidepainter.h"
#include "host/text/textbody.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

std::vector<Shape*> footersOf(_Slide& slide)
{
    std::vector<Shape*> footers = slide.shapes().range().shapes();
    std::erase_if(footers, [](const Shape* shape) {
        return !placeholder::isHeaderOrFooter(PlaceholderKind(shape->placeholderKind())) || !isShown(*shape) ||
               !shape->drawing().hasText();
    });
    return footers;
}

// Typed on the last line of the page.
std::vector<Shape*> typedFootersOf(_Slide& slide)
{
    // On a page 540 high the words have to begin at 496.8 or lower.
    constexpr double foot = 0.92; // of the page's height
    std::vector<Shape*> footers = slide.shapes().range().shapes();
    std::erase_if(footers, [&](Shape* shape) {
        return shape->isPlaceholder() || !isShown(*shape) || !isPlainTextShape(shape) || shape->rotation() != 0 ||
               shape->textFrame().textRange().lineCount() != 1 ||
               shapeWordBounds(*shape).top() < foot * slide.size().height();
    });
    return footers;
}

// With wayAcross the words are tested as if they stood that far to the side, so moveAside can ask
// before it moves anything. Other footers don't count here; moveAside looks at them itself.
bool standsOnContent(const Shape& footer, double wayAcross = 0)
{
    const QRectF words = shapeWordBounds(footer).translated(wayAcross, 0);
    return std::ranges::any_of(
        collectSlideShapes(footer.page().shapes(), Collect::Leaves), [&](const drawing::AbstractShape* other) {
            return &other->api() != &footer &&
                   !placeholder::isHeaderOrFooter(PlaceholderKind(other->api().placeholderKind())) &&
                   isShown(other->api()) && seenFrame(other->api()).intersects(words);
        });
}

// There it would pass for one of its numbers, however much room it has between them.
bool standsOnTable(const Shape& footer)
{
    const QRectF words = shapeWordBounds(footer);
    return std::ranges::any_of(
        collectSlideShapes(footer.page().shapes(), Collect::Leaves), [&](const drawing::AbstractShape* other) {
            return other->hasTable() && isShown(other->api()) && seenFrame(other->api()).intersects(words);
        });
}

// Others stand on the line that it had.
bool hasLeftLine(const Shape& footer, const QRectF& formerWords)
{
    // For former words 12 high, a text counts if it is less than 18 high and its middle is less
    // than 2 points off theirs.
    constexpr double same = 2, larger = 1.5; // points; no title beside it
    const auto isOnLine = [&](const Shape& text) {
        const QRectF words = shapeWordBounds(text);
        return words.height() < larger * formerWords.height() &&
               std::abs(words.center().y() - formerWords.center().y()) < same;
    };
    // Both must hold: the footer is off its old line, and some other text is still on it.
    return !isOnLine(footer) && std::ranges::any_of(collectSlideShapes(footer.page().shapes(), Collect::Leaves),
                                                    [&](const drawing::AbstractShape* other) {
                                                        return other->hasText() && &other->api() != &footer &&
                                                               isShown(other->api()) && isOnLine(other->api());
                                                    });
}

// A strip of earth with a number on it has come along from the old look: elsewhere the number stands in its grass.
bool hasLeftItsStrip(const Shape& footer, const QRectF& formerWords)
{
    constexpr double across = 0.9, highest = 0.25; // of the page
    const QSizeF page = footer.page().size();
    // On a page of 960 by 540 the picture must be wider than 864 and lower than 135. It has to
    // hold the former words and still touch the present ones, which are then on its edge or in its
    // upper or lower part.
    return std::ranges::any_of(footer.page().shapes().range(), [&](Shape* shape) {
        return shape->tags().contains(theme_color::keptLogoTag) && shape->drawing().isPicture() && isShown(*shape) &&
               shape->width() > across * page.width() && shape->height() < highest * page.height() &&
               shape->frame().contains(formerWords) && shape->frame().intersects(shapeWordBounds(footer));
    });
}

bool hasOwnPlace(const Shape& footer)
{
    const Shape* source = footer.placeholderSource();
    return !source || source->frame() != footer.frame();
}

// The slide as it is without these footers.
QImage paintedWithout(const std::vector<Shape*>& footers, _Slide& slide)
{
    constexpr int width = 960;
    QImage picture;
    slide.presentation().transactionTool().change([&] {
        for (Shape* footer : footers)
            footer->setVisible(false);
        // Painted while the footers are hidden, or their own letters would count as unevenness of
        // the ground below them.
        picture =
            drawing::paintSlideOnce(slide, QSizeF(slide.size()).scaled(width, width, Qt::KeepAspectRatio).toSize());
        return E_FAIL; // it is only to be seen
    });
    return picture;
}

struct Ground {
    int gray = 0; // of most of it
    bool isPlain = false;
};

// Takes the middle gray of the pixels as the ground and calls it plain if fewer than 2% of them
// differ from it by more than 40. Of 1000 pixels 19 may differ, but not 20. The middle value,
// unlike a mean, isn't shifted by a few thin lines.
Ground groundOf(const QRectF& place, const Shape& footer, const QImage& slide)
{
    constexpr int alike = 40;      // of 255
    constexpr double lines = 0.02; // of the area
    const double scale = slide.width() / footer.page().size().width();
    // Turned from points into pixels and cut to the picture. A place off the page leaves no
    // pixels, and the ground returned for it isn't plain.
    const QRect pixels = QRectF(place.topLeft() * scale, place.size() * scale).toAlignedRect() & slide.rect();
    std::vector<int> grays;
    for (int y = pixels.top(); y <= pixels.bottom(); ++y)
        for (int x = pixels.left(); x <= pixels.right(); ++x)
            grays.push_back(qGray(slide.pixel(x, y)));
    if (grays.empty())
        return {};
    const auto middle = grays.begin() + long(grays.size() / 2);
    // Reorders the list, which does no harm as the count below doesn't depend on order.
    std::ranges::nth_element(grays, middle);
    const int ground = *middle;
    const auto others = std::ranges::count_if(grays, [&](int gray) { return std::abs(gray - ground) > alike; });
    return {ground, double(others) < lines * double(grays.size())};
}

bool isPlainUnder(const Shape& footer, const QImage& slide)
{
    // An empty cell can look plain in the picture, so tables are ruled out separately.
    return groundOf(shapeWordBounds(footer), footer, slide).isPlain && !standsOnTable(footer);
}

// Its line goes on beside what it would be written across.
void moveAside(Shape& footer, const QImage& slide, double furthest = 1) // of the page's width
{
    constexpr double step = 6, gap = 8; // points
    constexpr int sameGround = 20;      // of 255: no panel beside the page's own
    const QRectF words = shapeWordBounds(footer);
    const QRectF page = QRectF({}, footer.page().size()).adjusted(gap, 0, -gap, 0);
    // On a table the gray below the words may be that of a cell. The page's own gray is then read
    // from a picture without the shapes of the slide, while places are still tested against the
    // full one.
    const QImage behind = standsOnTable(footer) ? drawing::paintSlide(static_cast<_Slide&>(footer.page()), slide.size(),
                                                                      {.paintsOwnShapes = false})
                                                : slide;
    const int ofPage = groundOf(words, footer, behind).gray;
    const auto isFreeAt = [&](double way) {
        const QRectF place = words.translated(way, 0);
        if (!page.contains(place))
            return false;
        // Widened by the gap on both sides, so that the words don't end right at an edge or a
        // drawing.
        const Ground ground = groundOf(place.adjusted(-gap, 0, gap, 0), footer, slide);
        return ground.isPlain && std::abs(ground.gray - ofPage) < sameGround && !standsOnContent(footer, way) &&
               std::ranges::none_of(footersOf(static_cast<_Slide&>(footer.page())), [&](const Shape* other) {
                   return other != &footer && shapeWordBounds(*other).intersects(place.adjusted(-gap, 0, gap, 0));
               });
    };
    // Goes outwards in steps of 6, left before right, and takes the first free place, so the
    // footer moves as little as it can. With furthest 0.25 on a page 960 wide the limit is a
    // quarter of 944, thus 234 is the last step. If no place is free the footer stays.
    for (double way = step; way < furthest * page.width(); way += step)
        for (const double across : {-way, way})
            if (isFreeAt(across)) {
                // A placeholder is just shifted. For a typed box the qualified name is needed:
                // without it the call would find this function, which has the same name.
                if (footer.isPlaceholder())
                    footer.setLeft(footer.left() + float(across));
                else
                    BEAUTIFYDOCUMENT::moveAside(footer, footer.frame().translated(across, 0));
                return;
            }
}

const TextContrasts::Stretch* stretchOf(const Shape& footer, const TextContrasts& contrasts)
{
    constexpr int mostEqual = 8; // a number may stand elsewhere, too
    const QString words = footer.textFrame().textRange().text().trimmed();
    // The same words may occur several times on a slide, so the occurrences are tried in turn
    // until one belongs to this very shape. Null if none of the first 8 does.
    for (int number = 0; number < mostEqual; ++number)
        if (const TextContrasts::Stretch* stretch = contrasts.at(words, number, 0);
            stretch && stretch->shape == footer.id())
            return stretch;
    return nullptr;
}

} // namespace

FootersInPlace::FootersInPlace(_Slide& slide)
    : m_art(allArtBeside(slide, {}))
{
    // Later methods find the place by id and pass over footers that have none here, such as those
    // added by the new look.
    for (const Shape* footer : footersOf(slide))
        m_places.insert(footer->id(), placeOf(*footer));
    // Noted so that keepInSight leaves alone what was hidden from the start.
    for (const Shape* footer : coveredFooters(slide))
        m_covered.insert(footer->id());
}

FootersInPlace::Place FootersInPlace::placeOf(const Shape& footer)
{
    const TextRange words = footer.textFrame().textRange();
    return {footer.frame(), words.paragraphFormat().alignment(), words.font().size(),
            footer.drawing().textBody()->frameStyle(), shapeWordBounds(footer)};
}

// The new look has less room for it. A page number may be smaller there for what stands beside it.
bool FootersInPlace::isSqueezed(const Shape& footer, const Place& former)
{
    // Example: letters went from 12 to 10 and the words are 50 wide now. At 12 they would need 60,
    // so a narrower frame squeezes them. A footer is also squeezed if its frame became narrower
    // and its words take more than one line.
    constexpr float smaller = 0.95f;
    const Place now = placeOf(footer);
    return (now.size < smaller * former.size && now.words.width() * former.size > footer.width() * now.size) ||
           (footer.width() < former.frame.width() && linesWithWords(*footer.drawing().textBody()).size() > 1);
}

// Gives back alignment, size and frame style but not the frame, which is left to moveTo.
void FootersInPlace::write(const Place& former, Shape& footer)
{
    const TextRange words = footer.textFrame().textRange();
    words.paragraphFormat().setAlignment(former.alignment);
    words.font().setSize(former.size);
    footer.drawing().textBody()->setFrameStyle(former.style);
}

void FootersInPlace::moveTo(const Place& former, Shape& footer)
{
    footer.setFrame(former.frame);
    footer.textFrame().textRange().paragraphFormat().setAlignment(former.alignment);
    // Callers measure the words straight after the move, so they have to be laid out in the new
    // frame first.
    footer.drawing().textBody()->layoutNow();
}

void FootersInPlace::keepOff(const QRectF& logo, _Slide& slide) const
{
    constexpr double closeToLogo = 4; // points, as they may have stood before
    std::vector<Shape*> moved = footersOf(slide);
    // What remains are footers known from before that the new look has moved and whose words are
    // now less than 4 points from the logo.
    std::erase_if(moved, [&](const Shape* footer) {
        const auto former = m_places.find(footer->id());
        return former == m_places.end() || former->frame == footer->frame() ||
               isFree(logo, {shapeWordBounds(*footer)}, closeToLogo);
    });
    if (moved.empty())
        return;
    const QImage seen = paintedWithout(moved, slide);
    for (Shape* footer : moved)
        slide.presentation().transactionTool().change([&] {
            // The find can't miss, as footers without a former place were dropped above. If the
            // old place is too close to the logo as well, or not plain, the step fails and the
            // footer stays where the new look has it.
            moveTo(*m_places.find(footer->id()), *footer);
            return isFree(logo, {shapeWordBounds(*footer)}, closeToLogo) && isPlainUnder(*footer, seen) ? S_OK : E_FAIL;
        });
}

void FootersInPlace::keep(_Slide& slide) const
{
    // Footers that stand where they did, in a frame of their own, get their former letters back.
    // Those that follow their layout are left to it.
    for (Shape* footer : footersOf(slide))
        if (const auto former = m_places.find(footer->id());
            former != m_places.end() && former->frame == footer->frame() && hasOwnPlace(*footer))
            write(*former, *footer);
    std::vector<Shape*> moved = footersOf(slide);
    // Being moved is no reason by itself to go back: the footer must also stand on content, be
    // squeezed or have left a line that others still keep.
    std::erase_if(moved, [&](const Shape* footer) {
        const auto former = m_places.find(footer->id());
        return former == m_places.end() || former->frame == footer->frame() ||
               !(standsOnContent(*footer) || isSqueezed(*footer, *former) || hasLeftLine(*footer, former->words));
    });
    const QImage seen = moved.empty() ? QImage() : paintedWithout(moved, slide);
    for (Shape* footer : moved) {
        const auto former = m_places.find(footer->id());
        // All three reasons are asked before the step, because the move changes what they measure.
        const bool isNarrow = isSqueezed(*footer, *former), isAlone = hasLeftLine(*footer, former->words);
        const bool hasLeft = hasLeftItsStrip(*footer, former->words);
        // Content below the words is no trouble if it looks plain there and no other reason speaks
        // for going back.
        if (!isNarrow && !isAlone && !hasLeft && isPlainUnder(*footer, seen))
            continue;
        const HRESULT code = slide.presentation().transactionTool().change([&] {
            // The frame alone won't do here: the size and style that fitted it have to come back
            // with it.
            if (isNarrow || hasLeft)
                write(*former, *footer);
            moveTo(*former, *footer);
            // If the former middle was at 510 and the words now have theirs at 512, the frame goes
            // up by 2, and the words share a line with their neighbours again.
            if (isAlone) // whose letters may have another height in the frame
                footer->setTop(footer->top() +
                               float(former->words.center().y() - shapeWordBounds(*footer).center().y()));
            return isPlainUnder(*footer, seen) ? S_OK : E_FAIL;
        });
        // The last resort, when the former place isn't plain and the present one isn't either. If
        // the present one is plain, the footer stays there.
        if (failed(code) && !isPlainUnder(*footer, seen))
            moveAside(*footer, seen);
    }
}

void FootersInPlace::keepOffNewArt(_Slide& slide) const
{
    constexpr double furthest = 0.25; // of the page's width
    std::vector<QRectF> art = allArtBeside(slide, {});
    // Compared by exact rectangle, so art that was moved or resized counts as new.
    std::erase_if(art, [this](const QRectF& one) { return std::ranges::count(m_art, one); });
    std::vector<Shape*> footers = footersOf(slide);
    // Typed footers are included here, though no place was noted for them: they only step aside
    // and don't go back.
    std::ranges::copy(typedFootersOf(slide), std::back_inserter(footers));
    std::erase_if(footers, [&](const Shape* footer) {
        const QRectF words = shapeWordBounds(*footer);
        return std::ranges::none_of(art, [&](const QRectF& one) { return one.intersects(words); });
    });
    const QImage seen = footers.empty() ? QImage() : paintedWithout(footers, slide);
    // Touching new art isn't enough to be moved; the ground below the words must be uneven, or a
    // table. The search ends at a quarter of the page's width, so that a footer isn't carried to
    // the other side.
    for (Shape* footer : footers)
        if (!isPlainUnder(*footer, seen))
            moveAside(*footer, seen, furthest);
}

void keepFootersQuiet(_Slide& slide, const TextContrasts& before)
{
    constexpr float unseen = 1.05f, hardlySeen = 2;
    constexpr double step = 0.02;
    constexpr float hair = 1.05f; // more than a step makes: else each change would leave it fainter
    std::vector<Shape*> quiet = slide.shapes().range().shapes();
    // Only footers that were faint before are kept, with a contrast from 1.05 up to but not
    // including 2. Fainter ones weren't to be seen, and stronger ones may look as the new look
    // says.
    std::erase_if(quiet, [&](const Shape* shape) {
        const TextContrasts::Stretch* former =
            isShown(*shape) && shape->drawing().hasText() ? stretchOf(*shape, before) : nullptr;
        return !former || !former->isFooter || former->contrast < unseen || former->contrast >= hardlySeen;
    });
    if (quiet.empty())
        return;
    const TextContrasts now(slide);
    for (const Shape* footer : quiet) {
        const float wanted = stretchOf(*footer, before)->contrast;
        const TextContrasts::Stretch* present = stretchOf(*footer, now);
        // Without a stretch of this shape on the changed slide, or without a colour for it, there
        // is nothing to start from.
        if (!present || !present->color)
            continue;
        Font font = footer->textFrame().textRange().font();
        drawing::Color color = font.color();
        // Transparent letters are mixed with the ground before they are compared with it, so each
        // step of transparency lowers the result.
        const auto contrast = [&] {
            return drawing::contrast(drawing::blended(color.toRgb(slide.themeAgent().interpreter()), present->ground),
                                     present->ground);
        };
        // Fades the letters until they are at most 1.05 times as strong as before: for a former
        // 1.5 it ends at 1.575 or less. Letters that are fainter already aren't strengthened, and
        // the limit on transparency ends the loop in any case.
        while (contrast() > hair * wanted && color.transparency() < 1 - step)
            color.setTransparency(color.transparency() + step);
        // An unchanged colour isn't written, so the footer isn't given one of its own without
        // need.
        if (color != font.color())
            font.setColor(color);
    }
}

void FootersInPlace::keepInSight(_Slide& slide) const
{
    // Brought to the front only if it was known before and not covered then; what the former slide
    // hid stays hidden.
    for (Shape* footer : coveredFooters(slide))
        if (m_places.contains(footer->id()) && !m_covered.contains(footer->id()))
            footer->zOrder(Shape::ToFront);
}
