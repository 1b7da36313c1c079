/*
 * Finds pictures that are drawn from shapes on a slide and gives them their own colours back after
 * the slide was recoloured. Parts that lie near each other are heaped, and a heap counts as a
 * drawing by its forms, hues and few letters; signs, clouds, flags and the samples of a key are
 * added. The constructor stores their paints by shape id, with the contrast to the page for those
 * that lie directly on it. After the change keep restores the paints and shades those that no
 * longer stand out.
 */
#include "zenpando/beautify/apply/memory/colours/drawn_things.h"

#include "zenpando/beautify/apply/memory/colours/plain_pictures.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/own_colors.h"
#include "zenpando/document/slides/shared_colors.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/document/slides/visible_shapes.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;
using colored::Paint;
using colored::Thing;
using colored::Things;
using drawing::Fill;

namespace
{

bool isPicked(const std::optional<Paint>& paint)
{
    return paint && paint->isPicked;
}

// It may have a name on it. Cards bear whole sentences.
bool mayBePart(const Thing& thing, const std::vector<Thing>& things)
{
    // The thing itself is among those looked at, but its own words cannot rule it out there, as 16
    // letters are below the 20 allowed.
    constexpr int longestName = 16, longestOnIt = 20; // letters
    return !thing.isOfTable() && (isPicked(thing.ground) || isPicked(thing.line)) &&
           thing.text.trimmed().size() <= longestName && std::ranges::none_of(things, [&](const Thing& other) {
               return !other.isOfTable() && thing.frame.contains(other.frame.center()) &&
                      other.text.trimmed().size() > longestOnIt;
           });
}

bool areNear(const Thing& one, const Thing& other)
{
    // One frame alone is widened, so a gap of 7 points still counts as near.
    constexpr double reach = 8; // points
    return one.frame.adjusted(-reach, -reach, reach, reach)
        .intersects(other.frame.adjusted(0, 0, 1, 1)); // a line has no height
}

template<class AreAlike>
size_t countKinds(const Things& things, AreAlike areAlike)
{
    // Each thing is compared with the first one of every kind, so the order can matter where
    // likeness does not carry over. With marks 0, 0.1 and 0.2 and a limit of 0.12 there are two
    // kinds, but a single one if 0.1 comes first.
    Things kinds;
    for (const Thing* thing : things)
        if (std::ranges::none_of(kinds, [&](const Thing* one) { return areAlike(*one, *thing); }))
            kinds.push_back(thing);
    return kinds.size();
}

bool areOfOneForm(const Thing& one, const Thing& other)
{
    // Logarithms compare proportions whatever the size: a square is like a frame of 1.1 to 1, at
    // 0.095, and unlike one of 1.2 to 1, at 0.18. Both sides must be above zero, for which
    // isDrawing leaves out empty frames.
    constexpr double alike = 0.12;
    const auto formOf = [](const Thing& thing) { return std::log(thing.frame.width() / thing.frame.height()); };
    return std::abs(formOf(one) - formOf(other)) < alike;
}

// The thing must have a fill or a line, which isDrawing checks before it asks.
QRgb mainColorOf(const Thing& thing)
{
    return thing.fill ? thing.fill->color : thing.line->color;
}

// A funnel, or a bar in several colours.
bool areInOneRow(const Things& areas)
{
    constexpr double alike = 0.1;
    const auto haveSame = [&](auto&& lengthOf) {
        const double first = lengthOf(areas.front()->frame);
        return std::ranges::all_of(
            areas, [&](const Thing* one) { return std::abs(lengthOf(one->frame) - first) <= alike * first; });
    };
    return haveSame([](const QRectF& frame) { return frame.width(); }) ||
           haveSame([](const QRectF& frame) { return frame.height(); });
}

// Parts in many forms and several colours, with hardly a word. Charts are made of like ones, and diagrams of names.
bool isDrawing(const Things& heap)
{
    // A heap of four parts may bear ten letters in all.
    constexpr size_t fewestParts = 4, fewestForms = 3, fewestHues = 2;
    constexpr double mostLetters = 2.5; // for each part
    Things areas, colored;
    double letters = 0;
    for (const Thing* part : heap) {
        letters += part->text.trimmed().size();
        if (part->ground && !part->frame.isEmpty())
            areas.push_back(part);
        if ((part->fill || part->line) && isColored(mainColorOf(*part)))
            colored.push_back(part);
    }
    // The order of these tests matters: areInOneRow reads the first area, and there is one once
    // three forms have been counted.
    return heap.size() >= fewestParts && letters <= mostLetters * double(heap.size()) &&
           countKinds(areas, areOfOneForm) >= fewestForms && !areInOneRow(areas) &&
           countKinds(colored, [](const Thing& one, const Thing& other) {
               return hueDistance(mainColorOf(one), mainColorOf(other)) < colored::otherHue;
           }) >= fewestHues;
}

QRectF frameOf(const Things& heap)
{
    QRectF frame;
    // A line has no height, so each part is taken 1 larger, which gives the frame of any heap with
    // parts a width and a height.
    for (const Thing* part : heap)
        frame |= part->frame.adjusted(0, 0, 1, 1);
    return frame;
}

// Icons on their discs, one for each column of words, are dressed like the deck.
bool hasTwin(const Things& heap, const std::vector<Things>& heaps)
{
    // A heap is told from the others by its address, so it must be an element of heaps and not a
    // copy, or it would be its own twin.
    constexpr double alike = 0.1;
    const QSizeF size = frameOf(heap).size();
    return std::ranges::any_of(heaps, [&](const Things& other) {
        const QSizeF difference = frameOf(other).size() - size;
        return &other != &heap && std::abs(difference.width()) <= alike * size.width() &&
               std::abs(difference.height()) <= alike * size.height();
    });
}

// In its own hue, as far towards white or black as it must go to stand out so much.
drawing::Color shadeOn(const std::vector<QRgb>& ground, const drawing::Color& own, float wanted)
{
    constexpr double step = 0.1, furthest = 0.8;
    // An empty ground counts as seen, which also keeps the loop below from reading its middle.
    const auto isSeen = [&](const drawing::Color& color) {
        return ground.empty() || contrastOnGround(ground, color.toRgb() | 0xFF000000) >= wanted;
    };
    drawing::Color shade = own;
    // Each step sets the brightness anew instead of adding to it. A colour that is seen already is
    // not touched, and the last shade is returned even if it falls short.
    for (double brightness = step; brightness <= furthest && !isSeen(shade); brightness += step)
        shade.setBrightness(isDarkColor(QColor(ground[ground.size() / 2])) ? brightness : -brightness);
    return shade;
}

// Of the page alone.
std::vector<QRgb> groundAt(const QRectF& frame, const SlideGrounds& page)
{
    constexpr int samples = 60;
    return page.colorsBehind(QPolygonF(frame.adjusted(-1, -1, 1, 1)), samples);
}

bool liesOn(const Thing& thing, const Thing& area)
{
    // The centre decides, so a part may stick out of its area. Since the area must have a ground,
    // callers may read the colour of it afterwards.
    return &area != &thing && area.ground && area.frame.contains(thing.frame.center());
}

// Bare, about as large, and in line with it.
bool isBeside(const Thing& sign, const Thing& thing)
{
    // For a sign of 40 by 40 the thing must be 20 to 48 wide and high, with its centre at most 4
    // off in one direction. The distance along the row or column is not limited.
    constexpr double larger = 1.2, smaller = 0.5, tolerance = 0.1;
    constexpr int mostLetters = 2;
    const auto isAsLong = [](double one, double other) { return other <= larger * one && other >= smaller * one; };
    const QPointF way = thing.frame.center() - sign.frame.center();
    return thing.text.trimmed().size() <= mostLetters && isAsLong(sign.frame.width(), thing.frame.width()) &&
           isAsLong(sign.frame.height(), thing.frame.height()) &&
           (std::abs(way.x()) <= tolerance * sign.frame.width() ||
            std::abs(way.y()) <= tolerance * sign.frame.height());
}

std::vector<Things> drawingsOf(const std::vector<Thing>& things, const QSizeF& page)
{
    constexpr double largest = 0.7; // of the page, or it is its ornament
    Things parts;
    for (const Thing& thing : things)
        if (mayBePart(thing, things))
            parts.push_back(&thing);
    const std::vector<Things> heaps = colored::heapsOf(parts, areNear);
    // These are copies, so what is added to a drawing below leaves the heaps as they were. Heaps
    // are added after all drawings are known, and each one added may widen the frame in which the
    // next is looked for.
    std::vector<Things> drawings;
    for (const Things& heap : heaps) {
        const QSizeF size = frameOf(heap).size();
        if (isDrawing(heap) && !hasTwin(heap, heaps) &&
            size.width() * size.height() < largest * page.width() * page.height())
            drawings.push_back(heap);
    }
    // A chair behind the one who sits on it.
    for (Things& drawing : drawings)
        for (const Things& heap : heaps)
            if (const QRectF frame = frameOf(heap); !isDrawing(heap) && frameOf(drawing).contains(frame.center()))
                drawing.insert(drawing.end(), heap.begin(), heap.end());
    return drawings;
}

// With those beside them, and what is drawn on them.
Things signsOf(const std::vector<Thing>& things, const colored::Dress& dress)
{
    // The fill decides if there is one, and the line otherwise; a colour that belongs to the dress
    // makes a thing no sign.
    const auto isOwn = [&](const Thing& thing) {
        const std::optional<Paint>& paint = thing.fill ? thing.fill : thing.line;
        return !thing.isOfTable() && isPicked(paint) && !dress.has(paint->color);
    };
    Things signs;
    for (const Thing& thing : things)
        if (thing.isSketch && isOwn(thing))
            signs.push_back(&thing);
    const auto addAll = [&](auto&& belongs) {
        // The copy holds the signs from before this pass, so one that is added now does not bring
        // in its own neighbours, and a row cannot spread from thing to thing.
        const Things found = signs;
        for (const Thing& thing : things)
            if (std::ranges::find(found, &thing) == found.end() &&
                std::ranges::any_of(found, [&](const Thing* sign) { return belongs(thing, *sign); }))
                signs.push_back(&thing);
    };
    // This pass comes first, so that the next one also finds what is drawn on the neighbours.
    addAll([&](const Thing& thing, const Thing& sign) { return isOwn(thing) && isBeside(sign, thing); });
    addAll([&](const Thing& thing, const Thing& sign) {
        return !thing.isOfTable() && isPicked(thing.ground) && thing.text.isEmpty() && liesOn(thing, sign);
    });
    return signs;
}

// Small bare samples beside a map or a plan: what shares a colour with them is meant by the words there.
Things keyTo(const Things& drawn, const std::vector<Thing>& things, const QSizeF& page)
{
    // On a page of 960 by 540 a sample is at most 96 wide and 54 high.
    constexpr double largest = 0.1; // of the page's width or height
    const auto areSame = [](const std::optional<Paint>& one, const std::optional<Paint>& other) {
        // Greys and colours that were not picked do not count, or any plain box could pass for a
        // sample.
        return one && other && isPicked(one) && isColored(one->color) && one->color == other->color;
    };
    Things key;
    for (const Thing& thing : things)
        if (!thing.isOfTable() && thing.text.trimmed().isEmpty() && thing.frame.width() <= largest * page.width() &&
            thing.frame.height() <= largest * page.height() && std::ranges::find(drawn, &thing) == drawn.end() &&
            std::ranges::any_of(drawn, [&](const Thing* part) {
                return areSame(thing.fill, part->fill) || (!thing.fill && areSame(thing.line, part->line));
            }))
            key.push_back(&thing);
    return key;
}

} // namespace

DrawnThings::DrawnThings(const std::vector<Thing>& things, const colored::Dress& dress, _Slide& slide)
{
    Things drawn;
    for (const Things& drawing : drawingsOf(things, slide.size()))
        drawn.insert(drawn.end(), drawing.begin(), drawing.end());
    // The key is looked for while drawn holds the drawings alone, so a box in the colour of a sign
    // or a flag does not become a sample through it.
    const Things key = keyTo(drawn, things, slide.size());
    drawn.insert(drawn.end(), key.begin(), key.end());
    // The flags are kept by themselves, since their parts are asked for again below.
    const Things flags = colored::flagsOf(things, slide);
    for (const Things& pictures : {signsOf(things, dress), colored::cloudsOf(things, slide),
                                   colored::orderingSignsOf(things, dress, slide), flags})
        drawn.insert(drawn.end(), pictures.begin(), pictures.end());
    if (drawn.empty())
        return;
    const SlideGrounds page(slide, SlideGrounds::PageAlone);
    for (const Thing* part : drawn) {
        const bool isBand = std::ranges::find(flags, part) != flags.end(); // told apart by those beside it
        // A part on another one of a different colour is seen against that one, which gets its own
        // colour back too, so the page does not matter to it. It is stored with a contrast of 0,
        // as bands are.
        const bool isOnPage = !isBand && std::ranges::none_of(drawn, [&](const Thing* other) {
            return liesOn(*part, *other) && // a cloud is one of many rounds
                   !(part->ground && part->ground->color == other->ground->color);
        });
        const std::vector<QRgb> ground = isOnPage ? groundAt(part->frame, page) : std::vector<QRgb>();
        const std::optional<Paint>& main = part->ground ? part->ground : part->line;
        m_parts.insert(
            {part->place.first,
             {part->ground, part->line, ground.empty() || !main ? 0 : contrastOnGround(ground, main->color)}});
    }
}

HRESULT DrawnThings::keep(_Slide& slide) const
{
    if (m_parts.empty())
        return S_OK;
    // The page has its new colours here, and it is measured without the shapes, as it was in the
    // constructor.
    const SlideGrounds page(slide, SlideGrounds::PageAlone);
    for (const auto& [id, look] : m_parts) {
        Shape* shape = slide.shapes().findById(id);
        // A shape may have gone since its look was stored, and the others are still restored.
        if (!shape)
            continue;
        constexpr float hardly = 1.05f, faintly = 1.2f, clearly = 2.5f, tolerance = 0.97f;
        theme_color::ShapeFillAgent agent(*shape);
        if (look.fill)
            agent.setForeFill(colored::fixed(*look.fill));
        if (look.line)
            agent.setOutline(colored::fixed(*look.line));
        if (look.contrast == 0)
            continue;
        const OwnColors own(*shape);
        const std::vector<QRgb> ground = groundAt(shape->frame(), page);
        const auto shadeOf = [&](const Paint& paint) {
            // A part that had a contrast of 2 stays as it was while it has at least 1.94, and is
            // otherwise shaded towards 2. One that had 6 needs 2.5 and is shaded towards that.
            // Below 1.05 it was hardly seen before and keeps its paint.
            const bool isSeen = look.contrast < hardly ||
                                contrastOnGround(ground, paint.color) >= std::min(tolerance * look.contrast, clearly);
            return isSeen ? colored::fixed(paint)
                          : Fill::solid(shadeOn(ground, colored::fixed(paint).color(),
                                                std::clamp(look.contrast, faintly, clearly)));
        };
        // The contrast was taken from the fill if there was one, so that is the paint to shade,
        // and the line beside it stays as restored.
        if (look.fill)
            agent.setForeFill(shadeOf(*look.fill));
        else
            agent.setOutline(shadeOf(*look.line));
        // A failure leaves the remaining parts unrestored and goes to the caller.
        if (const HRESULT code = own.note(); failed(code))
            return code;
    }
    return S_OK;
}
