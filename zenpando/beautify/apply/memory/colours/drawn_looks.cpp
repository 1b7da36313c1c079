/*
 * Records how drawn parts look and how well they stand out from the page, and puts that look back
 * after the page has changed. The constructor stores paints, words and a contrast by the id of
 * each shape. A contrast of 0 marks a part that is not measured against the page and gets its
 * paints back as they were. For the others keep compares the old paint with the new page and
 * shades it if it has lost too much.
 */
#include "zenpando/beautify/apply/memory/colours/drawn_looks.h"

#include "zenpando/beautify/apply/memory/colours/kept_looks.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/own_colors.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/document/slides/visible_shapes.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;
using colored::Paint;
using colored::Thing;
using colored::Things;
using drawing::Fill;

namespace
{

// A strong yellow is nearly as light as white, and not lost on it.
bool isSeenByHue(const std::vector<QRgb>& ground, QRgb color)
{
    constexpr float clearly = 0.15f;
    const QRgb below = ground[ground.size() / 2];
    return !isDarkColor(QColor(below)) && isColored(color) && drawing::difference(color, below) >= clearly;
}

// In its own hue, as far towards white or black as it must go to stand out so much, or at least to be seen. Where a
// ground of light and dark parts lets it do so nowhere, it stays.
drawing::Color shadeOn(const std::vector<QRgb>& ground, const drawing::Color& own, float wanted)
{
    constexpr double step = 0.1, furthest = 0.8;
    constexpr float visible = 2;
    const auto contrastOf = [&](const drawing::Color& color) {
        return contrastOnGround(ground, color.toRgb() | 0xFF000000);
    };
    // A colour that is clear enough already, or has no ground to be compared with, comes back as
    // it is.
    if (ground.empty() || contrastOf(own) >= wanted)
        return own;
    // Shades go towards white on a dark ground and towards black on a light one, and the other way
    // is tried afterwards.
    const double away = isDarkColor(QColor(ground[ground.size() / 2])) ? 1 : -1;
    for (const double direction : {away, -away}) {
        drawing::Color clearest = own;
        for (double brightness = step; brightness <= furthest; brightness += step) {
            drawing::Color shade = own;
            shade.setBrightness(direction * brightness);
            // Here the shade has lost too much of its colour, which ends this direction; greys
            // have none to lose and may go the full way.
            if (!colored::keepsHue(shade.toRgb(), own.toRgb()))
                break;
            if (contrastOf(shade) >= wanted)
                return shade;
            if (contrastOf(shade) > contrastOf(clearest))
                clearest = shade;
        }
        // If 2.5 is wanted and a colour at 1.3 gets no further than 2.2, this shade is taken
        // before the other direction is tried. A colour that was at 2 or more already is not
        // changed for such a half success.
        if (contrastOf(own) < visible && contrastOf(clearest) >= visible)
            return clearest;
    }
    return own;
}

// Of the page alone.
std::vector<QRgb> groundAt(const QRectF& frame, const SlideGrounds& page)
{
    constexpr int samples = 60;
    return page.colorsBehind(QPolygonF(frame.adjusted(-1, -1, 1, 1)), samples);
}

} // namespace

bool colored::liesOn(const Thing& thing, const Thing& area)
{
    return &area != &thing && area.ground && area.frame.contains(thing.frame.center());
}

bool colored::keepsHue(QRgb shade, QRgb own)
{
    // A chroma of 40 may fall to 20 but not to 19.
    return !isColored(own) || 2 * chromaOf(shade) >= chromaOf(own);
}

bool colored::holds(const Thing& area, const Thing& part)
{
    // Qt finds a rectangle without width or height in no other one, so the part is made 1 larger
    // for the sake of lines. The margin around the area makes up for this where both frames are
    // equal.
    return area.frame.adjusted(-1, -1, 1, 1).contains(part.frame.adjusted(0, 0, 1, 1));
}

QRectF colored::frameOf(const Things& heap)
{
    QRectF frame;
    for (const Thing* part : heap)
        frame |= part->frame.adjusted(0, 0, 1, 1);
    return frame;
}

bool colored::areAsLarge(const Things& heap, const Things& other)
{
    // The first heap is the measure: if it is 100 wide, the other may be 90 to 110 wide. Swapping
    // the two can change the answer near these limits.
    constexpr double alike = 0.1;
    const QSizeF size = frameOf(heap).size();
    const QSizeF difference = frameOf(other).size() - size;
    return std::abs(difference.width()) <= alike * size.width() &&
           std::abs(difference.height()) <= alike * size.height();
}

DrawnLooks::DrawnLooks(const Things& drawn, const Things& bands, const SlideGrounds& page)
{
    const auto sizeOf = [](const Thing* thing) { return thing->frame.width() * thing->frame.height(); };
    for (const Thing* part : drawn) { // a cloud is one of many rounds, and a line may lead to a name beside its thing
        // A filled part lies on another if its centre does, while a bare line must be held by it
        // entirely. One of the same colour as the larger part below still counts as on the page,
        // since it is seen against the same surroundings.
        const bool isOnPage =
            std::ranges::find(bands, part) == bands.end() && std::ranges::none_of(drawn, [&](const Thing* other) {
                return colored::liesOn(*part, *other) && sizeOf(part) <= sizeOf(other) && // a roof is above its ceiling
                       (part->ground || colored::holds(*other, *part)) &&
                       !(part->ground && part->ground->color == other->ground->color);
            });
        const std::vector<QRgb> ground = isOnPage ? groundAt(part->frame, page) : std::vector<QRgb>();
        const std::optional<Paint>& line = part->ground ? part->line : part->stroke;
        const std::optional<Paint>& main = part->ground ? part->ground : line;
        // Bands and parts that lie on others have no ground here and are stored with a contrast of
        // 0.
        m_parts.insert({part->place.first,
                        {part->ground, line, part->ground ? colored::lookOf(*part).words : TextRuns(),
                         ground.empty() || !main ? 0 : contrastOnGround(ground, main->color)}});
    }
}

HRESULT DrawnLooks::keep(_Slide& slide) const
{
    if (m_parts.empty())
        return S_OK;
    // These are the grounds of the page as it is now, while the contrasts in m_parts are those
    // from before.
    const SlideGrounds page(slide, SlideGrounds::PageAlone);
    for (const auto& [id, look] : m_parts) {
        Shape* shape = slide.shapes().findById(id);
        if (!shape)
            continue;
        constexpr float hardly = 1.05f, faintly = 1.2f, faint = 1.5f, visible = 2, tolerance = 0.85f;
        const float clearly = look.fill ? 2.5f : 4.5f; // thin lines are lost sooner
        theme_color::ShapeFillAgent agent(*shape);
        if (look.fill)
            agent.setForeFill(colored::fixed(*look.fill));
        if (look.line)
            agent.setOutline(colored::fixed(*look.line));
        if (!look.words.empty())
            agent.setTextFills(look.words);
        // Such a part has its paints and words back by now, and nothing more is done to it.
        if (look.contrast == 0)
            continue;
        const OwnColors own(*shape);
        const std::vector<QRgb> ground = groundAt(shape->frame(), page);
        // A white sheet on a pale page has been told by its edge.
        const bool hasEdge =
            look.fill && look.line && look.contrast < faint && contrastOnGround(ground, look.line->color) >= visible;
        const auto shadeOf = [&](const Paint& paint) {
            // A filled part that had a contrast of 2 may fall to 1.7 before it is shaded, but is
            // then brought up to 2 if a shade allows it. One that had 6 needs 2.5. What was below
            // 1.05 was hardly seen before and is not made to stand out now.
            const bool isSeen = look.contrast < hardly || hasEdge || (look.fill && isSeenByHue(ground, paint.color)) ||
                                contrastOnGround(ground, paint.color) >= std::min(tolerance * look.contrast, clearly);
            return isSeen ? colored::fixed(paint)
                          : Fill::solid(shadeOn(ground, colored::fixed(paint).color(),
                                                std::clamp(look.contrast, faintly, clearly)));
        };
        // The paint that was measured is the one that is shaded: the fill, or the line where there
        // is no fill. The line of a filled part stays as put back above.
        if (look.fill)
            agent.setForeFill(shadeOf(*look.fill));
        else
            agent.setOutline(shadeOf(*look.line));
        if (const HRESULT code = own.note(); failed(code))
            return code;
    }
    return S_OK;
}
