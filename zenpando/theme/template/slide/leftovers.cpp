/*
 * Records where everything stood before a slide takes a theme's design, and afterwards finds
 * places for what the design has none for. A FormerContent must be built before the change, since
 * it keeps ids, reading order and places by words, not the shapes themselves. Later,
 * joinLeftoverTexts puts short plain texts in among the theme's paragraphs by their former order.
 * moveLeftoversAside gathers what lies on the design into clusters and moves each into the best of
 * the free rectangles, scaled down where needed. Each placed cluster becomes an obstacle for the
 * next.
 */
#include "zenpando/theme/template/slide/leftovers.h"
#include "zenpando/beautify/apply/memory/covers/room_below_title.h"

#include "host/document/fillformat.h"
#include "host/document/inheritedlook.h"
#include "host/document/layoutedits.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/apply/memory/moved_aside.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/recognition/paragraph_formats.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"
#include "zenpando/theme/template/shapes/shape_transfer.h"
#include "zenpando/theme/template/slide/drawings.h"
#include "zenpando/theme/template/slide/ornaments.h"
#include "zenpando/theme/template/slide/text_fitting.h"

#include <QLineF>

#include <algorithm>
#include <functional>
#include <iterator>
#include <set>

using namespace BEAUTIFYDOCUMENT;

namespace theme_template
{

namespace
{

using Rects = QVector<QRectF>;

// The least shares of its size to which a cluster may shrink: a quarter for pictures and shapes,
// 0.6 for text, half for a row of logos above the design. Anything smaller counts as no place.
constexpr double smallestScale = 0.25;
constexpr double smallestTextScale = 0.6;
constexpr double smallestRow = 0.5;

// A negative amount shrinks the rectangle, which callers use to allow a slight overlap.
QRectF padded(const QRectF& rect, double by)
{
    return rect.adjusted(-by, -by, by, by);
}

// The rectangles of the area that meet no obstacle, and are as high as they can be.
Rects freeRooms(const QRectF& area, Rects obstacles)
{
    // The walk down each column below needs the obstacles from top to bottom.
    std::ranges::sort(obstacles, {}, &QRectF::top);
    QVector<double> lefts{area.left()};
    QVector<double> rights{area.right()};
    // A room that cannot be widened is bounded by the area or by the side of an obstacle, so these
    // edges are the only ones worth trying.
    for (const QRectF& obstacle : obstacles) {
        lefts.append(std::max(area.left(), obstacle.right()));
        rights.append(std::min(area.right(), obstacle.left()));
    }
    // With an area of 100 by 100 and an obstacle from 40 to 60 across and 30 to 50 down, the
    // columns are 0-100, 0-40 and 60-100. The first gives two rooms, 0-30 and 50-100 down; the
    // others are free over their full height. The pair 60-40 is dropped, as its left is not below
    // its right. Rooms may overlap each other.
    Rects rooms;
    for (const double left : lefts) {
        for (const double right : rights) {
            double top = area.top();
            const auto addDownTo = [&](double bottom) {
                if (left < right && top < bottom)
                    rooms.append({QPointF(left, top), QPointF(right, bottom)});
            };
            for (const QRectF& obstacle : obstacles) {
                // Obstacles that merely touch the side of the column do not narrow it; otherwise
                // no column could begin at an obstacle's edge.
                if (obstacle.left() >= right || obstacle.right() <= left)
                    continue;
                addDownTo(std::min(obstacle.top(), area.bottom()));
                // An earlier obstacle may reach further down than this one, so the top must not go
                // back up.
                top = std::max(top, obstacle.bottom());
            }
            addDownTo(area.bottom());
        }
    }
    return rooms;
}

// Of the page, that a shape touches or crosses: a lamp hangs from one, a person may stand on it.
Qt::Edges edgesReached(const QRectF& shape, const QRectF& page)
{
    Qt::Edges edges;
    edges.setFlag(Qt::LeftEdge, shape.left() <= page.left());
    edges.setFlag(Qt::TopEdge, shape.top() <= page.top());
    edges.setFlag(Qt::RightEdge, shape.right() >= page.right());
    edges.setFlag(Qt::BottomEdge, shape.bottom() >= page.bottom());
    return edges;
}

// Takes the sides named by the edges from the target and the other sides from the rectangle;
// moveLeftoversAside stretches its area this way out to the page's edge.
QRectF reachingEdges(const QRectF& rect, const QRectF& target, Qt::Edges edges)
{
    return {
        QPointF((edges & Qt::LeftEdge ? target : rect).left(), (edges & Qt::TopEdge ? target : rect).top()),
        QPointF((edges & Qt::RightEdge ? target : rect).right(), (edges & Qt::BottomEdge ? target : rect).bottom())};
}

// Keeps the size. Where a shape reached two opposite edges, left wins over right and top over
// bottom.
void moveToEdges(QRectF& rect, const QRectF& target, Qt::Edges edges)
{
    if (edges & (Qt::LeftEdge | Qt::RightEdge))
        edges& Qt::LeftEdge ? rect.moveLeft(target.left()) : rect.moveRight(target.right());
    if (edges & (Qt::TopEdge | Qt::BottomEdge))
        edges& Qt::TopEdge ? rect.moveTop(target.top()) : rect.moveBottom(target.bottom());
}

// As large as can be, and then as near as can be to the wanted place. Null when it would be too small anywhere.
QRectF bestPlace(const QRectF& wanted, const Rects& rooms, double smallest, const QRectF& page, bool isCentred)
{
    // The wanted rectangle must have a width and a height, since both divide below;
    // moveLeftoversAside leaves out shapes whose seen rectangle is empty.
    const Qt::Edges edges = edgesReached(wanted, page);
    QRectF best;
    double bestMark = -1;
    for (const QRectF& room : rooms) {
        // Nothing is enlarged, and one scale for both directions keeps the proportions.
        const double scale = std::min({1.0, room.width() / wanted.width(), room.height() / wanted.height()});
        QRectF place(wanted.topLeft(), wanted.size() * scale);
        // Moves the place no further than it takes to lie within the room; the centred case then
        // overrides this.
        place.moveTo(std::max(room.left(), std::min(place.left(), room.right() - place.width())),
                     std::max(room.top(), std::min(place.top(), room.bottom() - place.height())));
        if (isCentred) {
            place.moveCenter(room.center());
            moveToEdges(place, room, edges);
        }
        // A move of 200 points costs 0.1, as much as shrinking by a tenth. Losing an edge that the
        // shape reached costs 0.3, like a move of 600 points.
        constexpr double pointsForAllScale = 2000;
        constexpr double lossOfEdge = 0.3;
        const double loss = QLineF(place.topLeft(), wanted.topLeft()).length() / pointsForAllScale +
                            (isCentred && edgesReached(place, page) != edges ? lossOfEdge : 0);
        const double mark = 1 + scale - loss;
        // Of rooms with equal marks the first wins. If no room allows the smallest scale, best
        // stays null, which callers test for.
        if (scale >= smallest && mark > bestMark) {
            best = place;
            bestMark = mark;
        }
    }
    return best;
}

// As the detail of an agenda's entry does.
bool hasJoinedTheme(Shape& shape, _Slide& slide)
{
    // Without the test for an empty tag, a slide and a shape that both lack one would be taken for
    // a match.
    const QString theme = slide.tags().value(TagKey::templateIndex);
    return !theme.isEmpty() && shape.tags().value(TagKey::templateIndex) == theme;
}

// Trimmed, because FormerContent looks words up in that form. Empty paragraphs stay in the list,
// so an index in it is also the paragraph's number in the text, counted from 0.
QStringList paragraphsOf(const drawing::AbstractShape& shape)
{
    QStringList paragraphs = shape.hasText() ? shape.textBody()->text().split(QChar::CarriageReturn) : QStringList();
    for (QString& paragraph : paragraphs)
        paragraph = paragraph.trimmed();
    return paragraphs;
}

// Before the first paragraph that stood further down.
std::pair<Shape*, int> placeInOrder(const std::vector<Shape*>& places, const FormerContent& former, double top)
{
    // Gives the text and the paragraph to insert before. The list of places must not be empty, as
    // its last one is the answer when nothing stood further down. Words that the former slide did
    // not have count as 0 and so do not stop the search for a text that stood on the page.
    for (Shape* place : places) {
        const QStringList paragraphs = paragraphsOf(place->drawing());
        const auto next = std::ranges::find_if(paragraphs, [&](const QString& one) { return former.topOf(one) > top; });
        if (next != paragraphs.end())
            return {place, int(next - paragraphs.begin())};
    }
    return {places.back(), paragraphsOf(places.back()->drawing()).size()};
}

// Null for an empty list; uniting with a null rectangle gives the other one.
QRectF boundsOf(const std::vector<Shape*>& shapes)
{
    QRectF bounds;
    for (Shape* shape : shapes)
        bounds |= seenRect(*shape);
    return bounds;
}

// Raised one by one, so the last in the list ends on top of the others.
void bringToFront(const std::vector<Shape*>& texts, const QRectF& where)
{
    for (Shape* text : texts)
        if (seenRect(*text).intersects(where))
            text->zOrder(Shape::ToFront);
}

} // namespace

// Words, pictures, picture fills and objects of the user rule a shape out whatever its size; the
// rest must cover at least a twentieth of the slide.
bool isGroundArt(Shape& shape)
{
    constexpr double leastShare = 0.05; // of the slide
    return !shape.drawing().hasText() && !shape.drawing().isPicture() && !shape.fill().hasBlip() &&
           !holdsUsersObject(shape) && shapeCoversSlide(&shape.drawing(), leastShare);
}

// Apart from the title and not over the middle of the page, as the name of a school may be.
bool FormerContent::isInCorner(Shape& text) const
{
    // The words' middle must be more than a fifth of the width away from the page's middle: on a
    // page 960 wide, left of 288 or right of 672.
    constexpr double middle = 0.4; // of the page's width
    const double width = text.page().size().width();
    const QRectF words = seenRect(text);
    return !text.isPlaceholder() && isPlainTextShape(&text) && wasFarAboveTitle(words) &&
           std::abs(words.center().x() - width / 2) > middle / 2 * width;
}

// The title is read first, because isInCorner compares with it while the leaves are gone through.
FormerContent::FormerContent(_Slide& slide)
    : m_directions(slide)
{
    if (const Shape* title = titlePlaceholderOf(slide.shapes()))
        m_title = shapeWordBounds(*title);
    // Groups are included here, so held knows them too; an order is stored for leaves alone, and
    // topOf gives 0 for a group.
    for (const drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::GroupsAndLeaves))
        m_ids.insert(shape->id());
    constexpr double sameRow = 8; // points
    // The first of several names with wide lines begins above the label beside it.
    const auto reachOf = [&](const drawing::AbstractShape& text) {
        const std::vector<QRectF> lines = text.hasText() ? seenLines(text) : std::vector<QRectF>();
        return lines.empty() ? sameRow : std::max(sameRow, lines.front().height() / 2);
    };
    DrawingShapes leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
    // Rows are cut from this order by comparing tops with that of the row's first leaf, so the
    // sort by height must come before the one from left to right.
    std::ranges::stable_sort(leaves, {}, [](const auto* leaf) { return seenRect(leaf->api()).top(); });
    for (auto row = leaves.begin(); row != leaves.end();) {
        const double top = seenRect((*row)->api()).top();
        const double lowest = top + reachOf(**row);
        const auto end =
            std::find_if(row, leaves.end(), [&](const auto* leaf) { return seenRect(leaf->api()).top() > lowest; });
        std::stable_sort(row, end, [](const auto* one, const auto* other) {
            return seenRect(one->api()).left() < seenRect(other->api()).left();
        });
        for (int place = 0; row != end; ++row, ++place) {
            // All in a row share its top plus a small step to the right: with 4 leaves on the
            // slide, a row at 100 gets 100, 102, 104. The steps add up to less than 8, and the
            // next row begins more than 8 lower, so orders are distinct and never run into the
            // next row.
            const double order = top + place * sameRow / double(leaves.size());
            m_orders.insert((*row)->id(), order);
            const QRectF corner = isInCorner((*row)->api()) ? seenRect((*row)->api()) : QRectF();
            // Stored under the whole paragraph and each of its lines, so that words are still
            // found when a theme splits them. Words that occur twice keep their first place in
            // reading order.
            for (const QString& paragraph : paragraphsOf(**row))
                for (const QString& words : QStringList{paragraph} + paragraph.split(QChar(0x0B))) // its lines
                    if (!m_tops.contains(words.trimmed())) {
                        m_tops.insert(words.trimmed(), order);
                        m_corners.insert(words.trimmed(), corner);
                        m_places.insert(words.trimmed(), seenRect((*row)->api()));
                    }
        }
    }
}

bool FormerContent::held(const Shape& shape) const
{
    return m_ids.contains(shape.id());
}

// Expects the slide after the theme was applied: the shape was there before, fills no placeholder
// and does not carry the theme's tag.
bool FormerContent::isLeftIn(_Slide& slide, Shape& shape) const
{
    return held(shape) && !shape.placeholderSource() && !hasJoinedTheme(shape, slide);
}

double FormerContent::topOf(const QString& paragraph) const
{
    return m_tops.value(paragraph);
}

double FormerContent::topOf(const Shape& shape) const
{
    return m_orders.value(shape.id());
}

QRectF FormerContent::placeOf(const QString& paragraph) const
{
    return m_places.value(paragraph);
}

// False when the former slide had no title with words, since there is no middle to compare with.
bool FormerContent::wasInLineWithTitle(const QRectF& place) const
{
    constexpr double near = 6; // points
    return !m_title.isEmpty() && std::abs(place.center().x() - m_title.center().x()) < near;
}

QRectF FormerContent::cornerOf(const QString& paragraph) const
{
    return m_corners.value(paragraph);
}

// With title words that begin at 200, a text must end above 160. Without a title nothing counts as
// far above.
bool FormerContent::wasFarAboveTitle(const QRectF& place) const
{
    constexpr double far = 40; // points
    return !m_title.isEmpty() && place.bottom() + far < m_title.top();
}

// The authors and their department go on being told apart, and the name of their school from above the title.
static void keepGaps(Shape& place, const FormerContent& former)
{
    // If the previous paragraph's text ended at 300, one that stood at 320 gets space before it
    // and one at 310 does not. Paragraphs out of one former text get none, as their shared top
    // lies above its foot.
    constexpr double apart = 14; // points
    constexpr float lines = 0.6f;
    const QStringList paragraphs = paragraphsOf(place.drawing());
    const TextRange range = place.textFrame().textRange();
    for (int number = 1; number < paragraphs.size(); ++number) {
        const double foot = former.placeOf(paragraphs[number - 1]).bottom();
        const double top = former.topOf(paragraphs[number]);
        const bool comesFromAbove =
            !paragraphs[number].isEmpty() && top > 0 && top + apart < former.topOf(paragraphs[number - 1]);
        // A foot of 0 means that the previous words are unknown, so there is no distance to keep.
        if (foot == 0 || (top < foot + apart && !comesFromAbove))
            continue;
        // Paragraphs of a range count from 1, the list from 0. The rule is set first so that the
        // 0.6 is read as lines, not points.
        ParagraphFormat format = range.paragraph(number + 1).paragraphFormat();
        if (succeeded(format.setRuleBefore(true)))
            format.setSpaceBefore(lines);
    }
}

void joinLeftoverTexts(_Slide& slide, const FormerContent& former, JoinedLook joined)
{
    constexpr int longestLine = 200;
    const std::vector<Shape*> places = placesBelowTitle(slide);
    std::vector<Shape*> texts = slide.shapes().range().shapes();
    // Only visible, plain, short texts from the former slide may be taken apart into paragraphs; a
    // link, a drawing or a line that belongs to all pages would lose its meaning in the theme's
    // text.
    std::erase_if(texts, [&](Shape* shape) {
        return !former.held(*shape) || shape->isPlaceholder() || shape->visible() != TriTrue || shape->hasLink() ||
               !shape->drawing().hasText() || !isPlainTextShape(shape) || isInDrawing(*shape) ||
               shape->drawing().textBody()->length() > longestLine ||
               shape->tags().contains(theme_color::keptLogoTag); // a line that all pages show
    });
    // placeInOrder needs at least one place.
    if (places.empty() || texts.empty())
        return;
    std::ranges::stable_sort(texts, {}, [&](const Shape* shape) { return former.topOf(*shape); });
    for (Shape* shape : texts) {
        // For a text from far above the title the slide's height is used, so no paragraph that
        // stood on the page counts as lower and it goes to the end of the last place.
        const double top = former.wasFarAboveTitle(seenRect(*shape)) ? slide.size().height() : former.topOf(*shape);
        const auto [place, before] = placeInOrder(places, former, top);
        trimEmptyLastParagraphs(*place);
        text::TextBody& body = *place->drawing().textBody();
        // Read before the insertion, which may put a paragraph with another look at the front.
        const ParagraphLook look = readTextLook(body).front();
        // The former shape goes only once its words are in the new place, so a failed insertion
        // loses none.
        if (succeeded(insertParagraphs(*place, before, *shape))) {
            shape->remove();
            joined == JoinedLook::OfText ? applyLook(body, look) : dropOwnLook(*place);
        }
    }
    // Done after all insertions, because each gap depends on which paragraph finally comes before.
    for (Shape* place : places)
        keepGaps(*place, former);
}

// A sign above the middle of a title goes with it to its side.
static QRectF inLineWithTitle(const QRectF& place, _Slide& slide, const Rects& taken)
{
    // Only a title aligned to the left draws the sign with it. If the shifted place would meet
    // something taken, the first one stays.
    const Shape* title = titlePlaceholderOf(slide.shapes());
    if (!title || title->textFrame().textRange().paragraphFormat().alignment() != AlignLeft)
        return place;
    QRectF inLine = place;
    inLine.moveLeft(shapeWordBounds(*title).left());
    return rectIntersectsAny(inLine, taken) ? place : inLine;
}

// The logos of partners, of which a title may reach only one. False for all other things.
static bool takeRow(std::vector<Shape*>& cluster, std::vector<Shape*>& leftovers)
{
    // Fellows have their middle within half the smaller height of the cluster's middle: for 40
    // beside 60, within 20 points. They are counted before any is moved, so a false answer leaves
    // both lists as they were.
    constexpr size_t fewest = 3;
    constexpr double highest = 0.25; // of the page
    const auto isSmallPicture = [](const Shape* shape) {
        return shape->drawing().isPicture() && shape->height() < highest * shape->page().size().height();
    };
    const QRectF first = boundsOf(cluster);
    const auto isFellow = [&](const Shape* shape) {
        const QRectF frame = shape->frame();
        return isSmallPicture(shape) &&
               std::abs(frame.center().y() - first.center().y()) < std::min(frame.height(), first.height()) / 2;
    };
    if (!std::ranges::all_of(cluster, isSmallPicture) ||
        cluster.size() + size_t(std::ranges::count_if(leftovers, isFellow)) < fewest)
        return false;
    std::ranges::copy_if(leftovers, std::back_inserter(cluster), isFellow);
    std::erase_if(leftovers, isFellow);
    return true;
}

void moveLeftoversAside(_Slide& slide, const FormerContent& former)
{
    constexpr double groundShare = 0.65;
    constexpr int mostObstacles = 40;
    // On a slide 540 high this is 15 points.
    const double gap = slide.size().height() / 36;
    Rects themes;
    Rects art;
    Rects noOrnaments; // which stay where a logo has its corner
    std::vector<Shape*> ornaments;
    std::vector<Shape*> themeTexts;
    std::vector<Shape*> leftovers;
    for (Shape* shape : slide.shapes().range()) {
        // Shapes over about two thirds of the slide are background; as obstacles they would leave
        // no free room.
        if (isHeaderOrFooter(*shape) || seenRect(*shape).isEmpty() || shapeCoversSlide(&shape->drawing(), groundShare))
            continue;
        if (former.isLeftIn(slide, *shape)) {
            leftovers.push_back(shape);
            continue;
        }
        (isGroundArt(*shape) ? art : themes).append(padded(seenRect(*shape), gap));
        if (shape->drawing().hasText())
            themeTexts.push_back(shape);
        // None of these can be ground art, so the rectangle just appended is the last of the
        // themes.
        if (shape->drawing().hasText() || shape->drawing().isPicture() || shape->fill().hasBlip())
            noOrnaments.append(themes.back());
        else if (!isGroundArt(*shape))
            ornaments.push_back(shape);
    }
    // A copy, since themes grows in the loop and a panel must not count because of another panel.
    const Rects words = themes;
    for (const QRectF& panel : art)
        if (std::ranges::any_of(words, [&](const QRectF& word) { return panel.contains(word.center()); })) {
            themes.append(panel);
            noOrnaments.append(panel);
        }

    const auto isInTheWay = [&](Shape* shape) {
        // Shrunk by half a gap against obstacles padded by a whole one: at 540 high, a leftover
        // closer than 7.5 points is in the way.
        return rectIntersectsAny(padded(seenRect(*shape), -gap / 2), isLogo(*shape) ? noOrnaments : themes);
    };
    SeenRects rects;
    std::vector<std::vector<Shape*>> clusters;
    std::set<Shape*> firstOfRows;
    // Searches from the start each time, because taking a cluster or a row changes the list. At
    // the end, leftovers holds just what may stay where it is.
    for (auto found = leftovers.begin(); (found = std::ranges::find_if(leftovers, isInTheWay)) != leftovers.end();) {
        clusters.push_back(takeCluster(leftovers, found, rects));
        if (takeRow(clusters.back(), leftovers))
            firstOfRows.insert(clusters.back().front());
    }

    const QRectF page({}, slide.size());
    const QRectF design = unitedRect(themes);
    // The design counts as one block, so nothing is put between its parts. The limit on obstacles
    // bounds the work of freeRooms, which tries each left edge with each right one: 41 times 41
    // columns for 40 obstacles.
    Rects taken{design};
    for (Shape* shape : leftovers)
        if (taken.size() < mostObstacles)
            taken.append(padded(seenRect(*shape), gap / 2));
    for (const std::vector<Shape*>& cluster : clusters) {
        const QRectF bounds = boundsOf(cluster);
        const bool isText = std::ranges::all_of(cluster, [](Shape* shape) { return shape->drawing().hasText(); });
        // Below the theme's words the ground is made for reading.
        const QRectF wanted = isText ? QRectF(design.bottomLeft() + QPointF(gap, 0), bounds.size()) : bounds;
        const bool isCentred = !isText && !(cluster.size() == 1 && isLogo(*cluster.front())); // which keeps its corner
        // Half a point beyond the page is kept, so a shape that ran off the slide still reaches
        // the edge when placed there.
        const QRectF onSlide = bounds & padded(page, 0.5);
        const QRectF area =
            reachingEdges(padded(page, -1.5 * gap), onSlide, isText ? Qt::Edges() : edgesReached(bounds, page));
        QRectF place;
        if (firstOfRows.contains(cluster.front()) && bounds.top() < design.top()) // smaller, it still stands above
            place = bestPlace(wanted, freeRooms({area.topLeft(), QPointF(area.right(), design.top())}, taken),
                              smallestRow, page, false);
        // Also the second try for a row that found no room above the design.
        if (place.isNull())
            place =
                bestPlace(wanted, freeRooms(area, taken), isText ? smallestTextScale : smallestScale, page, isCentred);
        if (!place.isNull() && !isText && former.wasInLineWithTitle(bounds))
            place = inLineWithTitle(place, slide, taken);
        // Pictures and shapes without a place are passed on with their own frame, since mapping
        // bounds to bounds changes nothing.
        if (!place.isNull() || !isText) // those without a place may find one when the words have theirs
            for (Shape* shape : cluster)
                moveAside(*shape, mapRectBetweenFrames(shape->frame(), place.isNull() ? bounds : place, bounds));
        if (place.isNull() && !isText)
            bringToFront(themeTexts, bounds);
        if (taken.size() < mostObstacles)
            taken.append(padded(place.isNull() ? bounds : place, gap / 2));
    }
    // Keeps for hiding only the ornaments that meet a logo which stayed; logos were not measured
    // against ornaments above.
    std::erase_if(ornaments, [&](Shape* ornament) {
        return std::ranges::none_of(leftovers, [&](Shape* shape) {
            return isLogo(*shape) && seenRect(*shape).intersects(seenRect(*ornament));
        });
    });
    if (!ornaments.empty())
        hideOrnamentsInTheWay(slide, ShapeRange(ornaments));
}

} // namespace theme_template
