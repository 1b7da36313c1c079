/*
 * Finds out how far content can spread on a slide, and whether words at a new place stand out as
 * well as before. Most answers rest on Lights, the range of colours sampled behind an area:
 * freeRoom widens the content strip by strip while the ground keeps within that range, and
 * hasLikeGround compares a new place with the former one. The checks on marks and panels compare
 * rectangles instead. They too measure against the former place, so that what was already so
 * before is no reason to refuse.
 */
#include "zenpando/beautify/apply/rearranging/free_room.h"

#include "host/document/shape.h"
#include "host/document/shaperange.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slidegrounds.h"

#include <algorithm>
#include <array>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int visibly = 36; // of 255
constexpr int samples = 600;

// From the darkest to the lightest, of each colour.
struct Lights {
    std::array<int, 3> darkest{255, 255, 255};
    std::array<int, 3> lightest{0, 0, 0};

    // So small a part of the area doesn't count, on either side.
    Lights(const SlideGrounds& grounds, const QRectF& area, double leftOut = 0.01)
    {
        // Where no colours come back, darkest stays 255 and lightest 0. Such an area is like any
        // other, and plain.
        const std::vector<QRgb> colors = grounds.colorsBehind(QPolygonF(area), samples);
        // Of 600 colours, 6 are left out at either end for a share of 0.01, and 72 for 0.12. The
        // share has to stay below one half, or the two ends would cross.
        const auto tail = size_t(leftOut * double(colors.size()));
        for (size_t channel = 0; channel < darkest.size() && !colors.empty(); ++channel) {
            std::vector<int> all;
            for (const QRgb color : colors)
                all.push_back(int(color >> (8 * channel)) & 0xff);
            std::ranges::sort(all);
            darkest[channel] = all[tail];
            lightest[channel] = all[all.size() - 1 - tail];
        }
    }
    // Works in one direction: this area has to lie within the other's range, widened by the
    // difference. Beside a ground from 100 to 120, one from 64 to 156 still passes. A narrower
    // range passes too, but not the other way round.
    bool isLike(const Lights& other, int difference = visibly) const
    {
        for (size_t channel = 0; channel < darkest.size(); ++channel)
            if (darkest[channel] < other.darkest[channel] - difference ||
                lightest[channel] > other.lightest[channel] + difference)
                return false;
        return true;
    }
    bool isPlain() const
    {
        constexpr int hardly = 3;
        for (size_t channel = 0; channel < darkest.size(); ++channel)
            if (lightest[channel] - darkest[channel] > hardly)
                return false;
        return true;
    }
};

} // namespace

QVector<QRectF> marksBeside(const SlideBase& slide, const QRectF& content)
{
    QVector<QRectF> marks;
    // Climbs from the slide to its layout and master, and stops at the first page that hides the
    // shapes of its parent: a layout without them hides the master's from the slide, too.
    for (const SlideBase* page = &slide; page->displayMasterShapes() != TriFalse && page->parentPage();
         page = page->parentPage())
        for (drawing::AbstractShape* leaf : collectSlideShapes(page->parentPage()->shapes(), Collect::Leaves)) {
            Shape& shape = leaf->api();
            if (!isShown(shape) || shape.isPlaceholder() || (!leaf->hasText() && !isLogo(shape)))
                continue;
            const QRectF place = leaf->hasText() ? thickened(shapeTextBounds(&shape)) : shape.frame();
            if (!place.intersects(content))
                marks.append(place);
        }
    return marks;
}

QRectF freeRoom(_Slide& slide, const QRectF& content, const QVector<QRectF>& obstacles, double margin, double foot)
{
    constexpr double head = 0.045; // of the page's height
    constexpr double stripOfPage = 0.0125;
    constexpr double air = 0.012, airAtEdge = 0.025;
    const QSizeF page = slide.size();
    const double highest = head * page.height(), strip = stripOfPage * page.width();
    // United with the content, as content that already reaches beyond the margins could otherwise
    // never grow on its other sides.
    const QRectF most = content | QRectF(margin, highest, page.width() - 2 * margin, foot - highest);
    const SlideGrounds grounds(slide, SlideGrounds::PageAlone);
    const Lights inside(grounds, content, 0.12);
    // In turns, so that a corner of art takes as little as possible.
    QRectF room = content;
    std::array<bool, 4> goesOn{true, true, true, true};
    // Left, right, below and above, measured from the room as it is at that moment, so later
    // strips are as long as the room has become.
    const auto beyond = [&](size_t edge, double reach) {
        const std::array<QRectF, 4> strips{QRectF(room.left() - reach, room.top(), reach, room.height()),
                                           {room.right(), room.top(), reach, room.height()},
                                           {room.left(), room.bottom(), room.width(), reach},
                                           {room.left(), room.top() - reach, room.width(), reach}};
        return strips[edge];
    };
    while (std::ranges::count(goesOn, true) > 0)
        for (size_t edge = 0; edge < goesOn.size(); ++edge) {
            if (!goesOn[edge])
                continue;
            // Looks further than it grows. On a page 960 wide the room gains 12, while the ground
            // has to be alike for 36 and free of obstacles for 23.52. An edge that fails once is
            // not tried again.
            const QRectF wider = room | beyond(edge, strip), reach = beyond(edge, strip + air * page.width());
            goesOn[edge] = most.contains(wider) &&
                           Lights(grounds, beyond(edge, strip + airAtEdge * page.width())).isLike(inside) &&
                           std::ranges::none_of(obstacles, [&](const QRectF& one) { return one.intersects(reach); });
            if (goesOn[edge])
                room = wider;
        }
    return room;
}

std::vector<QRectF> smallMarks(const SlideBase& slide, const SlideGrounds& page)
{
    constexpr double small = 0.05; // of the page's width
    constexpr double beside = 2;   // points, for its edge
    const double most = small * slide.size().width();
    std::vector<QRectF> marks = artBeside(slide, {});
    // The seam of 2 points brings the ground around the mark into the samples, and no colour is
    // left out, as a few differing ones are all that shows a tiny sign.
    std::erase_if(marks, [&](const QRectF& mark) {
        return std::max(mark.width(), mark.height()) > most ||
               Lights(page, mark.adjusted(-beside, -beside, beside, beside), 0).isPlain();
    });
    return marks;
}

bool keepsOffMarks(const std::vector<QRectF>& marks, const QRectF& words, const QRectF& former)
{
    // A mark that was already this close to the former words doesn't count.
    return std::ranges::none_of(marks, [&](const QRectF& mark) {
        return mark.intersects(withAirBeside(words)) && !mark.intersects(withAirBeside(former));
    });
}

QRectF withAirBeside(const QRectF& words)
{
    constexpr double air = 16; // points
    return words.adjusted(-air, 0, air, 0);
}

// Where words stood on one plain colour, faint art is seen behind them, too.
bool hasLikeGround(const SlideGrounds& page, const QRectF& place, const QRectF& former)
{
    constexpr int faintly = 14;
    const Lights was(page, former);
    return Lights(page, place).isLike(was, was.isPlain() ? faintly : visibly);
}

bool keepsToPanels(const std::vector<QRectF>& panels, const QRectF& place, const QRectF& former)
{
    constexpr double air = 10; // points
    // The smallest distance to the four edges, negative as soon as one side sticks out.
    const auto airIn = [](const QRectF& panel, const QRectF& one) {
        return std::min({one.left() - panel.left(), one.top() - panel.top(), panel.right() - one.right(),
                         panel.bottom() - one.bottom()});
    };
    // Only panels that held the former place count. Words that had 30 of air need 10 now, words
    // that had 4 need to keep these 4.
    return std::ranges::none_of(panels, [&](const QRectF& panel) {
        const double was = airIn(panel, former);
        return was >= 0 && airIn(panel, place) < std::min(was, air);
    });
}
