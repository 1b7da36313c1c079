/*
 * Finds what is drawn right beside a line of words, and keeps such marks level with a title that
 * moves up or down. marksBeside joins shapes into clusters and judges a cluster by the rectangle
 * around all its parts. The constructor of LevelMarks uses it before the change and records how
 * far the marks lie below the middle of the title's words. Afterwards follow measures these ways
 * again and shifts the marks by the difference, if all of them have room.
 */
#include "zenpando/beautify/apply/memory/words/marks_beside.h"

#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double largest = 2; // in heights of the words

bool isBeside(const QRectF& mark, const QRectF& words, double height)
{
    constexpr double widestGap = 1.2; // in heights of the words
    // Negative where the two overlap from side to side, 0 where they touch. A mark from 10 to 30
    // and words from 40 to 200 give max(10, -190) = 10.
    const double gap = std::max(words.left() - mark.right(), mark.left() - words.right());
    return gap >= 0 && gap < widestGap * height && mark.width() < largest * height;
}

// A swash of colour that begins before the words and ends below their first letters.
bool isBelowBeginning(const QRectF& mark, const QRectF& words, double height)
{
    return mark.left() < words.left() && words.left() - mark.left() < largest * height && mark.right() > words.left() &&
           mark.right() < words.center().x();
}

} // namespace

std::vector<Shape*> marksBeside(const Shape& text, std::vector<Shape*> shapes)
{
    constexpr double highest = 2.5; // letters: a photo beside a long text is no mark
    const QRectF words = shapeWordBounds(text);
    // The limits below are multiples of this height, so it must not grow with the number of lines.
    // A text 300 high in letters of 20 points counts as 50.
    const double height =
        std::min(words.height(), highest * text.textFrame().textRange().characters(0, 1).font().size());
    std::vector<Shape*> marks;
    SeenRects rects;
    std::erase_if(shapes, [&](Shape* one) { // a sheet that bears them all would join the marks on it
        return !isShown(*one) || one->isPlaceholder() || isPlainTextShape(one) || isLogo(*one) ||
               rects.of(*one).contains(words);
    });
    while (!shapes.empty()) {
        // The loop comes to its end because takeCluster takes the parts that it returns out of
        // shapes.
        const std::vector<Shape*> parts = takeCluster(shapes, shapes.begin(), rects);
        QRectF mark;
        for (Shape* part : parts)
            mark |= rects.of(*part);
        // The cluster must also cross the middle line of the words, so that what lies wholly above
        // or below it is no mark.
        if ((isBeside(mark, words, height) || isBelowBeginning(mark, words, height)) &&
            mark.top() < words.center().y() && mark.bottom() > words.center().y() && mark.height() < largest * height)
            marks.insert(marks.end(), parts.begin(), parts.end());
    }
    return marks;
}

// Positive where the mark is lower than the words, since y grows downwards.
double LevelMarks::wayDown(Shape& mark, const Shape& title)
{
    return seenRect(mark).center().y() - shapeWordBounds(title).center().y();
}

// Without a title no ways are recorded, and follow then has nothing to move.
LevelMarks::LevelMarks(_Slide& slide)
{
    constexpr double same = 2; // points
    const ShapeRange shapes = slide.shapes().range();
    const auto title = std::ranges::find_if(shapes, &Shape::isTitle);
    if (title == shapes.end())
        return;
    m_title = (*title)->id();
    const std::vector<Shape*> marks = marksBeside(**title, shapes.shapes());
    const QRectF words = shapeWordBounds(**title);
    const auto isInRow = [&](Shape* shape) { // of drawings, such as dots along a line, but no bar behind the title
        return isShown(*shape) && !shape->isPlaceholder() && isDrawnOnly(*shape) &&
               !seenRect(*shape).intersects(words) && std::ranges::any_of(marks, [&](Shape* mark) {
                   return std::abs(seenRect(*mark).center().y() - seenRect(*shape).center().y()) < same;
               });
    };
    for (Shape* shape : shapes)
        if (std::ranges::count(marks, shape) || isInRow(shape))
            m_ways.insert(shape->id(), wayDown(*shape, **title));
}

void LevelMarks::follow(_Slide& slide) const
{
    constexpr double seen = 2, furthest = 0.05; // points, of the page's height
    const Shape* title = slide.shapes().findById(m_title);
    std::vector<std::pair<Shape*, double>> moving;
    // A title that is gone ends the loop before its first step, and marks that are gone are passed
    // over. If the title's middle went from 50 to 40 and a mark was level with it, the mark is now
    // 10 below, its way is 0 - 10, and it goes up by 10.
    for (auto mark = m_ways.begin(); title && mark != m_ways.end(); ++mark)
        if (Shape* shape = slide.shapes().findById(mark.key()))
            moving.emplace_back(shape, *mark - wayDown(*shape, *title));
    const auto hasRoom = [&](const auto& one) {
        const auto& [shape, way] = one;
        const QRectF before = seenRect(*shape), now = before.translated(0, way);
        // What the mark overlapped before the shift doesn't stand in its way, only what it would
        // newly reach. The other marks are left out below, as they move along.
        const auto isNew = [&](const QRectF& other) { return other.intersects(now) && !other.intersects(before); };
        return std::abs(way) < furthest * slide.size().height() &&
               std::ranges::none_of(artBeside(slide, before), isNew) &&
               std::ranges::none_of(slide.shapes().range(), [&](Shape* other) {
                   return !m_ways.contains(other->id()) && isShown(*other) && isNew(seenRect(*other));
               });
    };
    // One mark without room keeps all of them where they are, so a row of dots isn't torn apart. A
    // way of 2 points or less is too small to be worth a move.
    if (std::ranges::all_of(moving, hasRoom))
        for (const auto& [shape, way] : moving)
            if (std::abs(way) > seen)
                shape->setTop(shape->top() + float(way));
}
