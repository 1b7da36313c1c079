/*
 * Finds the room that a diagram may spread into. First it gathers what must stay uncovered: texts,
 * pictures and drawn shapes of the slide and the pages it shows through, each with some distance
 * around it, and the title. Then the slide is painted without the diagram, and the free area
 * around it is scanned with the colours of its texts. That area is cut at the obstacles into
 * candidates; the one that covers most of the diagram is evened out around the diagram's centre
 * and drawn inside the margins. An empty rectangle at any stage means no room.
 */
#include "zenpando/beautify/identify/schemes/layout_region.h"

#include "zenpando/beautify/identify/model/insertion_sort.h"
#include "zenpando/beautify/identify/schemes/freeareascanner.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"

#include "host/document/fillformat.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/slidepainter.h"

#include <QLineF>

#include <set>

using namespace BEAUTIFYDOCUMENT;

namespace identify::layout
{

using namespace diagram;

namespace
{

constexpr double slideMargin = 10;

void addObstacle(Rects& obstacles, const QRectF& rect)
{
    // Added on all four sides: a text of 100 by 20 blocks 110 by 30.
    constexpr double distance = 5;
    obstacles.push_back(rect.adjusted(-distance, -distance, distance, distance));
}

void addTexts(Surroundings& around, const ShapeList& shapes)
{
    constexpr float smallPrint = 8;
    constexpr float smallestTitle = 39;
    constexpr double lowestTitleTop = 39;
    for (const OriginalShape* shape : shapes) {
        // Small print doesn't hold the diagram back, and can't be the title either.
        if (!shape->hasText() || shape->fontSize <= smallPrint)
            continue;
        addObstacle(around.obstacles, shape->rect);
        // The first text that fits stays the title, also over several calls with the same
        // surroundings, so the order of the calls decides. The title is kept without the added
        // distance, though it is an obstacle with it.
        if (around.title.isNull() && shape->text.size() >= 4 && shape->fontSize >= smallestTitle &&
            shape->rect.top() <= lowestTitleTop)
            around.title = shape->rect;
    }
}

// What the records of the texts don't tell of, and must not be covered either.
bool isKeptInSight(Shape& shape)
{
    const drawing::AbstractShape& drawn = shape.drawing();
    // A header or footer counts by its text alone, whatever its fill or outline.
    if (placeholder::isHeaderOrFooter(PlaceholderKind(shape.placeholderKind())))
        return shape.textFrame().hasText();
    return drawn.isPicture() || drawn.isEmbeddedObject() || shape.type() == ShapeType::Media ||
           shape.hasSmartArt() == TriTrue || shape.fillFormat().visible() == TriTrue ||
           shape.lineFormat().visible() == TriTrue;
}

// What the diagram lies on now is its ground. That holds for its own shapes, too.
void addDrawings(Rects& obstacles, SlideBase& page, const QRectF& diagram)
{
    // A level or upright line has a frame without height or width, and QRectF::intersects is false
    // for such a rectangle. Without this least size, a line across the diagram would be taken for
    // an obstacle.
    constexpr double hairline = 0.01;
    for (const auto& [id, shape] : collectSlideShapeIdMap(page)) {
        // Placeholders of layouts and masters are only patterns for those of the slide and aren't
        // painted on it.
        if (shape->visible() != TriTrue || (shape->isPlaceholder() && page.kind() != PageKind::Slide) ||
            !isKeptInSight(*shape))
            continue;
        const QRectF frame(shape->frame().topLeft(), shape->frame().size().expandedTo({hairline, hairline}));
        const QRectF rect = rotatedRectBounds(frame, shape->rotation(), frame.center());
        if (!rect.intersects(diagram))
            addObstacle(obstacles, rect);
    }
}

std::vector<QColor> textColorsOf(const Diagram& diagram, const ShapeIdMap& shapeMap)
{
    constexpr double smallPrint = 9.1;
    std::vector<QColor> colors;
    for (const OriginalShape* record : diagram.sectionShapes()) {
        Shape* shape = shapeOfId(shapeMap, record->id);
        const TextRange text = getShapeTextRange(shape);
        // The first character speaks for the whole text. Texts in small print give no colour, so
        // the list can be empty, and then findRegion gives up.
        if (record->fontSize > smallPrint && !text.isNull())
            colors.emplace_back(text.characters(0, 1).font().color().toRgb(shape->page().themeAgent().interpreter()));
    }
    return colors;
}

QImage paintWithout(_Slide& slide, const Diagram& diagram, const ShapeIdMap& shapeMap)
{
    // Lives until the picture is painted, then takes back the hiding, so the shapes must not be
    // shown again by hand.
    const KUndoTransactionGuard takenBack(slide.presentation().transactionTool(), QStringLiteral("ignore!"));
    for (const OriginalShape* record : diagram.allShapes())
        if (Shape* shape = shapeOfId(shapeMap, record->id))
            shape->setVisible(false);
    return drawing::paintSlide(slide, onePixelForEachPoint);
}

// Each candidate that meets the obstacle gives way to its pieces on the sides where the diagram's centre is.
Rects splitBy(const Rects& candidates, const QRectF& obstacle, const QPointF& centre)
{
    Rects pieces;
    for (const QRectF& whole : candidates) {
        const QRectF taken = whole & obstacle;
        if (taken.isEmpty()) {
            pieces.push_back(whole);
            continue;
        }
        // Up to two pieces come of one candidate, and they overlap. With the centre at (480, 300),
        // a slide of 960 by 540 and a title from (50, 30) to (350, 100) leave all below 100 and
        // all to the right of 350. An obstacle that spans the centre both ways leaves nothing.
        if (centre.y() >= taken.bottom())
            pieces.emplace_back(QPointF(whole.left(), taken.bottom()), whole.bottomRight());
        else if (taken.top() >= centre.y())
            pieces.emplace_back(whole.topLeft(), QPointF(whole.right(), taken.top()));
        if (taken.left() >= centre.x())
            pieces.emplace_back(whole.topLeft(), QPointF(taken.left(), whole.bottom()));
        else if (centre.x() >= taken.right())
            pieces.emplace_back(QPointF(taken.right(), whole.top()), whole.bottomRight());
    }
    return pieces;
}

// What lies within an earlier one goes; of the first two, none.
void dropContained(Rects& candidates)
{
    // Goes from the back, so that erasing doesn't shift the places still to be looked at. The last
    // index tested is 2.
    for (size_t i = candidates.size(); i-- > 2;) {
        const auto place = candidates.begin() + std::ptrdiff_t(i);
        if (std::any_of(candidates.begin(), place, [&](const QRectF& earlier) { return liesWithin(*place, earlier); }))
            candidates.erase(place);
    }
}

Rects regionCandidates(const QRectF& freeArea, const Diagram& diagram, const Surroundings& around)
{
    constexpr double thin = 3;
    constexpr size_t mostCandidates = 256; // each obstacle can double them
    // The texts of the first item in their present size are the least that a region must hold.
    QRectF texts;
    for (const OriginalShape* shape : diagram.sections.front().shapes)
        if (shape->hasText())
            texts |= shape->rect;
    const auto isTooSmall = [&](const QRectF& one) {
        return one.width() < texts.width() || one.height() < texts.height();
    };

    const QPointF centre = diagramBound(diagram).center();
    Rects candidates{freeArea};
    for (const QRectF& obstacle : around.obstacles) {
        if (obstacle.width() <= thin || obstacle.height() <= thin)
            continue;
        candidates = splitBy(candidates, obstacle, centre);
        // Contained candidates go first, so that the cut to 256 loses as few different ones as
        // possible.
        if (candidates.size() > mostCandidates) {
            dropContained(candidates);
            candidates.resize(std::min(candidates.size(), mostCandidates));
        }
    }
    std::erase_if(candidates, isTooSmall);
    dropContained(candidates);
    // Sorts out what begins beside or above the title. With a title that ends at 100, a candidate
    // must begin below 90; the tenth leaves some play for one that starts right under it.
    if (!around.title.isEmpty())
        std::erase_if(candidates, [&](const QRectF& one) { return one.top() <= 0.9 * around.title.bottom(); });
    return candidates;
}

// Points go to the larger one, to the one that balances the slide, to a wide one, to one of the items' form, and to the
// one that has more of the diagram now.
class CandidateOrder
{
public:
    CandidateOrder(const QRectF& slide, const QRectF& freeArea, const Diagram& diagram, const Rects& obstacles)
        : m_reference(slide.center() - QPointF(0, aboveMiddle))
        , m_weights(obstacles)
        , m_diagram(diagramBound(diagram))
        , m_itemsAreUpright(isUpright(diagram.sections.front().rect))
    {
        // The obstacles are the weights already on the slide; this square joins them, so it counts
        // towards the limit on weights below.
        if (const QRectF rest = balancingSquare(slide, m_reference, {freeArea}); !rest.isEmpty())
            m_weights.push_back(rest);
    }

    bool operator()(const QRectF& a, const QRectF& b) const
    {
        constexpr size_t mostWeights = 30;
        // Each criterion gives or takes a point, and the form up to two, so a smaller candidate
        // can win on the others. A larger area alone leads by 1; if the other one has better
        // balance and more of the diagram, the lead is -1.
        int lead = (area(a) > area(b) ? 1 : -1) + pointsForForm(a) - pointsForForm(b);
        // With many weights the balance is left out; it would be worked out anew, with a copy of
        // them all, at every comparison.
        if (!m_weights.empty() && m_weights.size() <= mostWeights)
            lead += imbalance(a) < imbalance(b) ? 1 : -1;
        if (const double more = area(a & m_diagram) - area(b & m_diagram); std::abs(more) > negligible)
            lead += more > 0 ? 1 : -1;
        return lead == 0 ? area(a) > area(b) : lead > 0;
    }

private:
    static constexpr double aboveMiddle = 25;

    static bool isUpright(const QRectF& rect) { return rect.width() < rect.height(); }
    int pointsForForm(const QRectF& rect) const
    {
        // From 0 to 2. For items of 200 by 120, a candidate of 880 by 400 gets both points; for
        // items of 100 by 200 it gets only the one for being wide.
        return int(rect.width() > rect.height()) + int(isUpright(rect) == m_itemsAreUpright);
    }
    double imbalance(const QRectF& candidate) const
    {
        Rects all = m_weights;
        all.push_back(candidate);
        return QLineF(areaWeightedCentre(all), m_reference).length();
    }

    QPointF m_reference;
    Rects m_weights;
    QRectF m_diagram;
    bool m_itemsAreUpright;
};

// As far on both sides; a little further on one that has plenty of room.
std::pair<double, double> evenedOut(double before, double after)
{
    // 400 before and 300 after become 360 and 300, as the larger side may have a fifth more. 310
    // and 300 become 300 and 300, since less than that fifth is not worth an uneven region.
    const double less = std::min(before, after);
    const double more = std::max(before, after) > 1.2 * less ? 1.2 * less : less;
    return before > after ? std::pair(more, less) : std::pair(less, more);
}

QRectF insideMargins(const QRectF& region, const QRectF& slide)
{
    const QRectF inner = slide.adjusted(slideMargin, slideMargin, -slideMargin, -slideMargin);
    // The larger overhang is taken off both sides, which keeps the region's centre where it is.
    // Whole points only: an overhang of less than one remains.
    const double x = std::trunc(std::max({0.0, inner.left() - region.left(), region.right() - inner.right()}));
    const double y = std::trunc(std::max({0.0, inner.top() - region.top(), region.bottom() - inner.bottom()}));
    return region.adjusted(x, y, -x, -y);
}

} // namespace

Surroundings surroundingsOf(_Slide& slide, const Identify& identification, const Diagram& diagram)
{
    std::set<int> own;
    for (const OriginalShape* shape : diagram.allShapes())
        own.insert(shape->id);
    ShapeList others = identification.shapes.list();
    // Without this the diagram's own texts would be obstacles and cut the region at its own
    // centre.
    std::erase_if(others, [&](const OriginalShape* shape) { return own.contains(shape->id); });
    OriginalShapes further;
    identification.loadLayoutShapes(slide, further);
    Identify::loadGridShapes(slide, further);

    Surroundings around;
    // The texts of the slide come before those of its layout and grid, so a title on the slide
    // itself wins.
    addTexts(around, others);
    addTexts(around, further.list());
    // Goes up through the parent pages and ends at the first that doesn't show the shapes of its
    // master.
    for (SlideBase* page = &slide; page; page = page->displayMasterShapes() ? page->parentPage() : nullptr)
        addDrawings(around.obstacles, *page, diagramBound(diagram));
    return around;
}

QRectF chooseRegion(const QRectF& slide, const QRectF& freeArea, const Diagram& diagram, const Surroundings& around)
{
    Rects candidates = regionCandidates(freeArea, diagram, around);
    if (candidates.empty())
        return {};
    // The points of two comparisons needn't agree with a third, and equal areas count against
    // whichever comes first. That is no strict weak ordering, which std::sort would require.
    insertionSort(candidates, CandidateOrder(slide, freeArea, diagram, around.obstacles));
    const QRectF bound = diagramBound(diagram);
    // The share of the diagram decides, and std::ranges::max takes the first of equals. The order
    // just made thus matters only among candidates that cover the same amount.
    const QRectF chosen = std::ranges::max(candidates, {}, [&](const QRectF& one) { return area(one & bound); });

    const QPointF centre = bound.center();
    // The distances to the sides are measured from this centre and would be negative if it lay
    // outside.
    if (!chosen.contains(centre))
        return {};
    const auto [left, right] = evenedOut(centre.x() - chosen.left(), chosen.right() - centre.x());
    const auto [up, down] = evenedOut(centre.y() - chosen.top(), chosen.bottom() - centre.y());
    const QRectF region = insideMargins({centre - QPointF(left, up), centre + QPointF(right, down)}, slide);
    return region.isEmpty() ? QRectF() : region;
}

QRectF findRegion(_Slide& workingSlide, const Diagram& diagram, const Surroundings& around)
{
    const ShapeIdMap shapeMap = collectSlideShapeIdMap(workingSlide);
    std::vector<QColor> textColors = textColorsOf(diagram, shapeMap);
    if (textColors.empty())
        return {};
    const QRectF slide(QPointF(), workingSlide.size());
    const QRectF start = diagramBound(diagram) & slide;
    // The picture has one pixel for each point, so the rectangles go to the scanner and come back
    // without conversion.
    FreeAreaScanner scanner(paintWithout(workingSlide, diagram, shapeMap),
                            QRect(int(start.x()), int(start.y()), int(start.width()), int(start.height())),
                            std::move(textColors));
    const QRect freeArea = scanner.scan().boundingRect();
    return freeArea.isEmpty() ? QRectF() : chooseRegion(slide, freeArea, diagram, around);
}

} // namespace identify::layout
