/*
 * Remembers which pictures, remarks and texts a slide had and where they stood, then judges or
 * mends new arrangements against that. The constructor sorts the shapes into three lists under
 * their numbers in the slide's order, and the frames that are judged later must be numbered in the
 * same way. One path works on whole blocks and lifts the lower of two that once stood level. The
 * other works on single shapes and only says yes or no. The free function at the end needs no such
 * memory, as it compares the blocks' former frames with their new places.
 */
#include "zenpando/beautify/apply/rearranging/picture_rows.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/shape_text.h"

#include <algorithm>
#include <array>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr std::array levels{0.0, 0.5, 1.0}; // top, middle and foot

// A level of 0 gives the top, 1 the foot: a picture from 100 to 300 has its middle at 100 + 0.5 *
// 200 = 200.
double heightOf(const QRectF& picture, double level)
{
    return picture.top() + level * picture.height();
}

// Both limits must hold: on a page 540 high, letters of 18 are below 0.034 * 540 = 18.36 and those
// of 20 aren't. The size of the first run stands for the whole text.
bool isRemark(Shape& shape, double pageHeight)
{
    constexpr double small = 0.034; // of the page's height
    constexpr int longest = 100;
    return shapeHasText(&shape) && shape.textFrame().textRange().length() <= longest &&
           shape.textFrame().textRange().run(1).font().size() < small * pageHeight;
}

// How much of the text's width is below a picture.
double widthBelow(const QRectF& text, const QRectF& picture)
{
    // Negative where the two don't overlap sideways, hence the limit to zero below. The text's
    // middle decides whether it is below, so one that reaches a little into the picture still
    // counts.
    const double shared = std::min(text.right(), picture.right()) - std::max(text.left(), picture.left());
    return text.center().y() > picture.bottom() ? std::max(0.0, shared) : 0.0;
}

} // namespace

// Heights that differ by less than 1.5% of the page's height count as level, which is 8.1 on a
// page 540 high.
PictureRows::PictureRows(const std::vector<Shape*>& shapes, double pageHeight)
    : m_level(0.015 * pageHeight)
{
    for (int i = 0; i < int(shapes.size()); ++i)
        if (shapes[size_t(i)]->drawing().isPicture())
            m_pictures.push_back({i, shapes[size_t(i)]->frame()});
    // This needs all pictures in their list, as a text counts as a remark when more than one of
    // them is above it. Hence the second loop. One shape may get into both the remarks and the
    // texts.
    for (int i = 0; i < int(shapes.size()); ++i) {
        Shape& shape = *shapes[size_t(i)];
        const auto isAbove = [&](const Part& picture) { return widthBelow(shape.frame(), picture.frame) > 0; };
        const bool isOfSeveral = shapeHasText(&shape) && std::ranges::count_if(m_pictures, isAbove) > 1;
        if (isOfSeveral || isRemark(shape, pageHeight))
            m_remarks.push_back({i, shape.frame()});
        if (isFlowingText(shape) && !shape.isTitle())
            m_texts.push_back({i, shape.frame()});
    }
}

// Works on the places themselves, so a later pair sees what an earlier one has moved. Blocks only
// go up here, and where another block is in the way the place remains as it was.
void PictureRows::level(const std::vector<SlideBlock>& blocks, QVector<QRectF>& places) const
{
    const auto raise = [&](int block, double by) {
        const QRectF place = places[block].translated(0, -by);
        for (int i = 0; i < places.size(); ++i)
            if (i != block && places[i].intersects(place))
                return;
        places[block] = place;
    };
    for (int one = 0; one < places.size(); ++one)
        for (int other = 0; other < one; ++other)
            if (areSideBySide(places[one], places[other])) {
                // Positive where the first block has come down against the other. If tops that
                // were equal are now at 120 and 110, this is 10 and the first is raised by 10; at
                // -10 it would be the other.
                const double by = unevenness(blocks[size_t(one)], places[one], blocks[size_t(other)], places[other]);
                raise(by > 0 ? one : other, std::abs(by));
            }
}

// How much lower than before a picture or text of the first block stands, compared to one of the other.
double PictureRows::unevenness(const SlideBlock& one, const QRectF& place, const SlideBlock& other,
                               const QRectF& otherPlace) const
{
    // Where a former height of the page is now. A picture block scales from its top: from 200 wide
    // at 100 to 300 wide at 120, what was at 140 gets to 120 + 1.5 * 40 = 180. Other blocks just
    // shift.
    const auto heightIn = [](const SlideBlock& block, const QRectF& now, double height) {
        const double growth = block.kind == RoomBlock::Picture ? now.width() / block.frame.width() : 1;
        return now.top() + growth * (height - block.frame.top());
    };
    const auto isOf = [](const SlideBlock& block, const Part& part) {
        return std::ranges::count(block.shapes, part.number) > 0;
    };
    // The first pair that was level decides, so the order matters: pictures with pictures, then
    // texts with texts, and mixed pairs last. Middles and feet count between two pictures alone,
    // since a text's height changes with its width.
    for (const auto& [ones, others] : {std::pair(&m_pictures, &m_pictures), std::pair(&m_texts, &m_texts),
                                       std::pair(&m_pictures, &m_texts), std::pair(&m_texts, &m_pictures)})
        for (const Part& first : *ones)
            for (const Part& second : *others)
                for (const double level : levels) {
                    // The former difference is kept rather than evened out: what was 3 lower may
                    // remain 3 lower, and only what goes beyond that is returned.
                    const double height = heightOf(first.frame, level), former = height - heightOf(second.frame, level);
                    if (isOf(one, first) && isOf(other, second) && std::abs(former) < m_level &&
                        (level == 0 || (ones == &m_pictures && others == &m_pictures)))
                        return heightIn(one, place, height) - heightIn(other, otherPlace, height - former) - former;
                }
    return 0;
}

// Needs the new frames of both pictures. A picture compared with itself passes, as its ratio and
// its differences don't change.
bool PictureRows::stayInRow(const Part& one, const Part& other, const ShapeFrames& frames) const
{
    const QRectF &first = frames[one.number], &second = frames[other.number];
    if (!areSideBySide(one.frame, other.frame) || !areSideBySide(first, second))
        return true;
    constexpr double alike = 0.3, little = 0.1;
    // Only pictures whose heights were within 30% of each other must keep their ratio. From 200
    // and 180 to 300 and 240 it goes from 1.11 to 1.25, which is 12.5% more and too much.
    const double ratio = one.frame.height() / other.frame.height(), now = first.height() / second.height();
    if (std::abs(ratio - 1) < alike && std::abs(now / ratio - 1) > little)
        return false;
    // One level that held before and still holds is enough: pictures that were level at top and
    // foot may remain so at the top alone. If none held before, there is nothing to keep.
    bool wereLevel = false;
    for (const double level : levels) {
        const double former = heightOf(one.frame, level) - heightOf(other.frame, level);
        const double way = heightOf(first, level) - heightOf(second, level);
        if (std::abs(former) < m_level && std::abs(way - former) < m_level / 2)
            return true;
        wereLevel |= std::abs(former) < m_level;
    }
    return !wereLevel;
}

// A text without a new frame is left out of the comparison. The difference of the tops may change
// by the whole of the tolerance, while pictures get half of it.
bool PictureRows::textsStayLevel(const ShapeFrames& frames) const
{
    for (const Part& one : m_texts)
        for (const Part& other : m_texts) {
            const QRectF &first = frames[one.number], &second = frames[other.number];
            const double former = one.frame.top() - other.frame.top();
            if (!first.isNull() && !second.isNull() && areSideBySide(one.frame, other.frame) &&
                areSideBySide(first, second) && std::abs(former) < m_level &&
                std::abs(first.top() - second.top() - former) > m_level)
                return false;
        }
    return true;
}

bool PictureRows::stayIn(const ShapeFrames& frames) const
{
    // A remark 200 wide that was wholly below a picture needs 100 of it there again. One that
    // wasn't below has a former width of zero, so it passes wherever it goes.
    constexpr double most = 0.5;
    return textsStayLevel(frames) && std::ranges::all_of(m_pictures, [&](const Part& picture) {
               const QRectF& now = frames[picture.number];
               return now.isNull() || (std::ranges::all_of(m_pictures,
                                                           [&](const Part& other) {
                                                               return frames[other.number].isNull() ||
                                                                      stayInRow(picture, other, frames);
                                                           }) &&
                                       std::ranges::all_of(m_remarks, [&](const Part& remark) {
                                           const QRectF& words = frames[remark.number];
                                           return words.isNull() || widthBelow(words, now) >=
                                                                        most * widthBelow(remark.frame, picture.frame);
                                       }));
           });
}

// The width of the picture becomes that of the text, so the height is asked anew. A text takes its
// new place only if that ends above the lowest line, with one point to spare.
void standBelowPictures(const std::vector<SlideBlock>& blocks, QVector<QRectF>& places, double lowest,
                        const std::function<double(int text, double width)>& heightOf)
{
    constexpr double beside = 4, near = 28; // points
    // Judged by the former frames. The text may stick out by less than 4 points on either side,
    // and its top must be within 28 points of the picture's foot, above or below it.
    const auto isRightBelow = [](const SlideBlock& text, const SlideBlock& picture) {
        return text.kind == RoomBlock::Text && picture.kind == RoomBlock::Picture &&
               text.frame.left() > picture.frame.left() - beside &&
               text.frame.right() < picture.frame.right() + beside &&
               std::abs(text.frame.top() - picture.frame.bottom()) < near;
    };
    // Compares addresses, not values, so that the text's own place is left out but an equal place
    // of another block isn't.
    const auto meetsOther = [&](const QRectF& place, int text) {
        return std::ranges::any_of(places,
                                   [&](const QRectF& one) { return &one != &places[text] && one.intersects(place); });
    };
    for (int text = 0; text < places.size(); ++text)
        for (int picture = 0; picture < places.size(); ++picture) {
            const QRectF& above = places[picture];
            if (!isRightBelow(blocks[size_t(text)], blocks[size_t(picture)]) || places[text].top() < above.bottom() - 1)
                continue;
            const double height = heightOf(blocks[size_t(text)].shapes.front(), above.width());
            // The former distance comes back: a text that began 10 below its picture begins at 410
            // when the picture now ends at 400. Where the two overlapped, it begins right at the
            // foot.
            const double gap = std::max(0.0, blocks[size_t(text)].frame.top() - blocks[size_t(picture)].frame.bottom());
            QRectF place(above.left(), above.bottom() + gap, above.width(), height);
            // Right below the picture it would run into another block, so it returns to the height
            // that it had been given, yet with the left edge and width of the picture.
            if (meetsOther(place, text))
                place.moveTop(places[text].top());
            if (place.bottom() < lowest + 1)
                places[text] = place;
        }
}
