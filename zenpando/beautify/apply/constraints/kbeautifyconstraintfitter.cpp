/*
 * Moves and resizes shapes and evens out their letters to meet the constraints in a tag. The
 * constructor maps adjust-layout ids to shapes, and run depends on that map: it reads the text,
 * adapts the areas to the slide, fits them in their written order with a series wherever an area
 * names one, and ends with the remaining series. The order counts, because later steps measure the
 * shapes as earlier ones left them. shapesOf, areaRect and layOut are the shared way from ids to
 * shapes, to their outline and to a new place.
 */
#include "zenpando/beautify/apply/constraints/kbeautifyconstraintfitter.h"

#include "zenpando/beautify/apply/constraints/constraint_tags.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/shapes/shape_placement.h"

#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

using Model = KBeautifyConstraint;

// How far a group must go to be in line with the first.
QPointF wayIntoLine(const Model::SeriesArea& series, const QRectF& first, const QRectF& content)
{
    const bool across = series.layoutType == Model::AlignedHorizontally;
    if (!across && series.layoutType != Model::AlignedVertically)
        return {};
    QPointF way;
    // The first bit found in the order near edge, centre, far edge decides, so left and right
    // together act as left.
    if (series.positionBits & (across ? Model::Left : Model::Top))
        way = first.topLeft() - content.topLeft();
    else if (series.positionBits & (across ? Model::HorizontalCentre : Model::VerticalCentre))
        way = first.center() - content.center();
    else if (series.positionBits & (across ? Model::Right : Model::Bottom))
        way = first.bottomRight() - content.bottomRight();
    return across ? QPointF(way.x(), 0) : QPointF(0, way.y());
}

// All by the same share: points stay larger than what is said below them.
void scaleLetters(const TextRange& text, float scale)
{
    // At a scale of 1 the sizes are not written at all. Going backwards keeps the numbers of the
    // runs still to come valid.
    for (int number = scale == 1 ? 0 : text.runCount(); number > 0; --number) { // runs may join the one after them
        const TextRange run = text.run(number);
        run.font().setSize(run.font().size() * scale);
    }
}

} // namespace

KBeautifyConstraintFitter::KBeautifyConstraintFitter(_Slide& slide, const QString& constraintText,
                                                     const std::optional<SlideScaleRecord>& scale)
    : m_slide(slide)
    , m_slideRect(QPointF(), getOwnerSlideSize(&slide, SizeUnit::Twips))
    , m_constraintText(constraintText)
    , m_scale(scale)
{
    // With a doubled id it is unclear which shape is meant, and an empty map makes run return at
    // once.
    if (!collectAdjustIds())
        m_shapes.clear();
}

bool KBeautifyConstraintFitter::collectAdjustIds()
{
    // Shapes without a numeric id pass; a number that is already in the map gives false. Members
    // of groups are entered beside the groups themselves.
    const auto add = [this](Shape* shape) {
        bool isNumber = false;
        const int id = shape->tags().value(TagKey::adjustLayoutId).toInt(&isNumber);
        return !isNumber || m_shapes.emplace(id, shape).second;
    };
    for (int number = 1; number <= m_slide.shapes().count(); ++number) {
        Shape* shape = m_slide.shapes().item(number);
        if (!std::ranges::all_of(shape->groupItems(), add) || !add(shape))
            return false;
    }
    return true;
}

HRESULT KBeautifyConstraintFitter::run()
{
    if (m_shapes.empty() || m_constraintText.isEmpty())
        return S_OK;
    const KBeautifyConstraint model(m_constraintText);
    std::vector<SingleArea> areas = model.singleAreaCopies();
    std::vector<SeriesArea> waiting = model.seriesAreaCopies();

    mapToSlide(areas);
    for (const SingleArea& area : areas) {
        fitSingleArea(area);
        // The index counts in the list as it has shrunk: after an area naming 0, the next area
        // naming 0 gets the series that was second.
        const int next = area.serialConstraintIndex;
        if (next < 0 || next >= std::ssize(waiting))
            continue;
        fitSeriesArea(waiting[next]);
        waiting.erase(waiting.begin() + next);
    }
    for (const SeriesArea& series : waiting)
        fitSeriesArea(series);
    m_slide.presentation().selection().unselect();
    return S_OK;
}

std::vector<Shape*> KBeautifyConstraintFitter::mappedShapes(const Ids& ids) const
{
    std::vector<Shape*> shapes;
    for (const int id : ids)
        if (const auto found = m_shapes.find(id); found != m_shapes.end())
            shapes.push_back(found->second);
    return shapes;
}

// All or nothing: with ids 1 and 7 and no shape 7 there is no range. An empty list gives none
// either, so the whole slide can be measured but not laid out.
std::optional<ShapeRange> KBeautifyConstraintFitter::shapesOf(const Ids& ids) const
{
    std::vector<Shape*> shapes = mappedShapes(ids);
    if (shapes.empty() || shapes.size() != ids.size())
        return {};
    return ShapeRange(std::move(shapes));
}

std::optional<QRectF> KBeautifyConstraintFitter::areaRect(const Ids& ids) const
{
    if (ids.empty())
        return m_slideRect;
    const std::optional<ShapeRange> shapes = shapesOf(ids);
    return shapes ? std::optional(shapes->outerRectangle()) : std::nullopt;
}

void KBeautifyConstraintFitter::layOut(const Ids& ids, const QRectF& target) const
{
    // Ranges that contradict each other can turn a rectangle inside out.
    const bool isSound = target.width() >= 0 && target.height() >= 0 && std::isfinite(target.right() + target.bottom());
    if (const std::optional<ShapeRange> shapes = shapesOf(ids); shapes && isSound)
        layoutShapesInRect(target, *shapes);
}

void KBeautifyConstraintFitter::fitSeriesArea(const SeriesArea& series) const
{
    if (series.groups.size() < 2)
        return;
    // Letters come first, since a new size changes the text bounds measured below.
    if (series.positionBits & Model::FontSize)
        unifyFontSize(series);

    // The groups are all measured before one is moved, so a missing shape leaves every frame in
    // place.
    std::vector<QRectF> frames, contents;
    QSizeF largest(0, 0);
    for (const Ids& group : series.groups) {
        const std::optional<ShapeRange> shapes = shapesOf(group);
        if (!shapes)
            return;
        frames.push_back(shapes->outerRectangle());
        // A lone shape of bare text is lined up by its letters, other groups by their outline.
        contents.push_back(
            (group.size() == 1 ? textOnlyBounds(*shapes->item(1)) : std::nullopt).value_or(frames.back()));
        largest = largest.expandedTo(frames.back().size());
    }
    for (std::size_t i = 0; i < frames.size(); ++i) {
        QRectF frame = frames[i].translated(wayIntoLine(series, contents[0], contents[i]));
        if (series.positionBits & Model::Width)
            frame.setWidth(largest.width());
        if (series.positionBits & Model::Height)
            frame.setHeight(largest.height());
        if (frame != frames[i])
            layOut(series.groups[i], frame);
    }
}

void KBeautifyConstraintFitter::unifyFontSize(const SeriesArea& series) const
{
    std::vector<Shape*> texts;
    float smallest = std::numeric_limits<float>::max();
    for (const Ids& group : series.groups) {
        const std::optional<ShapeRange> shapes = shapesOf(group);
        // One group that is not a single shape with text calls this off before a letter changes.
        if (!shapes || group.size() != 1 || !shapeHasText(*shapes->item(1)))
            return;
        texts.push_back(shapes->item(1));
        smallest = std::min(smallest, std::max(1.0f, firstFontSize(*texts.back())));
    }
    // With first letters of 18 and 12 the first text is scaled by 2/3, so a 9 point run in it
    // becomes 6. The floor of 1 keeps the divisor above zero.
    for (Shape* text : texts)
        scaleLetters(text->textFrame().textRange(), smallest / std::max(1.0f, firstFontSize(*text)));
}
