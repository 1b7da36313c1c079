/*
 * Remembers a textless, strongly coloured shape that differs in hue from its equals in a row, and
 * gives it a new fill if a later recolouring brings them together. The constructor must run before
 * the colours change, as it stores pairs of shape ids; keep() runs afterwards and compares the
 * present fills of each pair. Ids are kept rather than pointers, so both shapes are looked up
 * again on the slide.
 */
#include "zenpando/beautify/apply/memory/colours/cards/lone_marks.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/beautify/apply/memory/colours/speaking/named_colors.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/contrast.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using colored::Paint;
using colored::Thing;

namespace
{

bool isSign(const Thing& thing)
{
    return !thing.isOfTable() && thing.fill && isColored(thing.fill->color) && !colored::isPale(thing.fill->color) &&
           thing.text.trimmed().isEmpty();
}

bool isInRowWith(const Thing& one, const Thing& other)
{
    constexpr double nearly = 3; // points
    // The smaller offset decides, so a row or a column will do: centres at (100, 250) and (250,
    // 252) are 150 and 2 apart, and 2 passes.
    const QPointF way = one.frame.center() - other.frame.center();
    return std::min(std::abs(way.x()), std::abs(way.y())) <= nearly;
}

// Its colour is explained, or comes again.
bool saysByColor(const Thing& mark, const std::vector<Thing>& things)
{
    const auto isOwn = [&](QRgb color) { return differenceBetween(color, mark.fill->color) <= colored::same; };
    return NamedColors(things).has(mark) || std::ranges::any_of(things, [&](const Thing& other) {
               return &other != &mark &&
                      ((other.ground && isOwn(other.ground->color)) || (other.stroke && isOwn(other.stroke->color)) ||
                       std::ranges::any_of(other.words, [&](const TextRun& run) {
                           const std::optional<QRgb> ink = colored::pickedColorOf(run);
                           return ink && isOwn(*ink);
                       }));
           });
}

} // namespace

LoneMarks::LoneMarks(const std::vector<Thing>& things)
{
    // With the mark itself, this makes a row of at least four.
    constexpr size_t fewest = 3;
    for (const Thing& mark : things) {
        if (!isSign(mark))
            continue;
        colored::Things likes;
        for (const Thing& other : things)
            if (&other != &mark && isSign(other) && other.isLike(mark) && isInRowWith(other, mark))
                likes.push_back(&other);
        // Of three blue signs and a red one, the red has three equal likes and passes. A blue one
        // has two blue likes and a red one, which are not of one colour, so it is never taken for
        // the odd one.
        if (likes.size() >= fewest &&
            std::ranges::all_of(likes,
                                [&](const Thing* one) {
                                    return one->fill->color == likes.front()->fill->color &&
                                           hueDistance(one->fill->color, mark.fill->color) >= colored::otherHue;
                                }) &&
            !saysByColor(mark, things))
            m_marks.push_back({mark.place.first, likes.front()->place.first});
    }
}

HRESULT LoneMarks::keep(_Slide& slide) const
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const SlideGrounds grounds(slide, SlideGrounds::PageAlone);
    for (const Mark& one : m_marks) {
        Shape *mark = slide.shapes().findById(one.shape), *other = slide.shapes().findById(one.other);
        const auto own = mark ? colored::paintOf(mark->fill(), theme) : std::nullopt;
        const auto ofLikes = other ? colored::paintOf(other->fill(), theme) : std::nullopt;
        // A shape that is gone or has no paint to compare is passed over, as is a pair still apart
        // in hue.
        if (!own || !ofLikes || hueDistance(own->color, ofLikes->color) >= colored::otherHue)
            continue;
        const QRgb page = grounds.behind(mark->frame()).value_or(Qt::white).rgb();
        std::vector<drawing::Color> colors = accentsLike(own->color, theme);
        std::erase_if(colors, [&](const drawing::Color& accent) {
            const QRgb color = accent.toRgb(theme) | 0xFF000000;
            return hueDistance(color, ofLikes->color) < colored::otherHue ||
                   drawing::contrast(color, page) < drawing::visibleContrast;
        });
        // Added after the filter, so that front() below has something to return even when no
        // accent is far enough from the likes and visible on the page.
        colors.emplace_back(drawing::Color::Text1);
        // Has to be constructed before setFill, with note() called after it. A failure there ends
        // the loop, with earlier marks already changed.
        const OwnColors former(*mark);
        mark->setFill(drawing::Fill::solid(colors.front()));
        if (const HRESULT code = former.note(); failed(code))
            return code;
    }
    return S_OK;
}
