// A diagram, or a text, gives way to the diagram of a template file. The user's words move over, all of them or none.
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/beautify/apply/kedittransactionscope.h"
#include "zenpando/beautify/apply/layout/shape_replacement.h"
#include "zenpando/beautify/apply/layout/template_copy.h"
#include "zenpando/beautify/apply/layout/text_sizes.h"
#include "zenpando/beautify/apply/layout/unit_matching.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/diagrams/diagram_numbers.h"
#include "zenpando/document/diagrams/diagram_place.h"
#include "zenpando/document/diagrams/visible_accents.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_placement.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/model_types.h"
#include "zenpando/document/units/shape_lookup.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QString slideModelType = QStringLiteral("OVO_VQ_SLIDE_MODEL_TYPE");

// Twips.
constexpr double nearness = 60;
// Shapes nearer to an edge than 60 twips count as touching it; a place moved off the edge gets
// this wider margin.
constexpr double pageMargin = 340;

// What one change needs to know, gathered before the template file is opened. The unit type and
// index name the diagram to look for in the copy, and empty pairs mean matching by type. The old
// shapes must not be empty, as the first of them marks the stacking position of the new ones.
struct Replacement {
    QString unitType; // of the new diagram
    QString unitIndex;
    UnitPairs pairs;
    bool usesSourceFormat = false;
    bool changesItemCount = false; // as the user has asked
    ShapeRange oldShapes;
    QRectF target; // twips; empty: where the old shapes stand
};

// Also true for a rectangle that reaches beyond the page.
bool isNearEdge(const QRectF& rect, const QRectF& page)
{
    return !page.adjusted(nearness, nearness, -nearness, -nearness).contains(rect);
}

// Each side moves alone, so the rectangle gets smaller instead of being shifted: a left side at 20
// goes to 340 while the right one stays. A side at 60 or further in is left as it is.
QRectF awayFromEdges(QRectF rect, const QRectF& page)
{
    if (rect.left() < nearness)
        rect.setLeft(pageMargin);
    if (rect.top() < nearness)
        rect.setTop(pageMargin);
    if (rect.right() > page.width() - nearness)
        rect.setRight(page.width() - pageMargin);
    if (rect.bottom() > page.height() - nearness)
        rect.setBottom(page.height() - pageMargin);
    return rect;
}

// What the old diagram stood clear of, and the edges of the page.
QVector<QRectF> obstaclesAround(_Slide& slide, const ShapeRange& old, const QRectF& place, const QRectF& page)
{
    // Strips of one twip just outside the four edges, so that the page's border blocks like a
    // shape does.
    QVector<QRectF> obstacles{{0, -1, page.width(), 1},
                              {-1, 0, 1, page.height()},
                              {0, page.height(), page.width(), 1},
                              {page.width(), 0, 1, page.height()}};
    for (Shape* shape : slide.shapes().range()) {
        QRectF rect;
        if (std::count(old.begin(), old.end(), shape) ||
            failed(shapeTextRect(shape, TextRectMode::TextOrTurned, &rect)))
            continue;
        rect = rectPointsToTwips(rect);
        // A line or an empty text has no area, and an empty rectangle never intersects another.
        // One twip makes it count.
        rect.setSize(rect.size().expandedTo({1, 1}));
        // What overlapped the old diagram already is no obstacle, or a diagram on a card would
        // find no place. The others get a border of 60 twips.
        if (!rect.intersects(place))
            obstacles.append(rect.adjusted(-nearness, -nearness, nearness, nearness));
    }
    return obstacles;
}

bool holdsOtherDiagram(_Slide& slide, const ShapeRange& old)
{
    // A leaf belongs to the old diagram if it, or the top-level group around it, is in the range.
    // Both are asked, because the range may hold groups or single shapes.
    return std::ranges::any_of(collectSlideShapes(slide.shapes(), Collect::Leaves), [&](drawing::AbstractShape* shape) {
        const KPandoBeautifyUnit unit(getApiShape(shape));
        return unit.isBeautifyUnit() && unit.isTypePrefixGraphic() &&
               std::ranges::find(old, getApiShape(getTopLevelShape(shape))) == old.end() &&
               std::ranges::find(old, getApiShape(shape)) == old.end();
    });
}

// Timelines, stripes and number diagrams stay where their template has them. Of two on a slide one would cover the
// other there: they stay where they are.
QRectF placeOf(_Slide& slide, const KPandoBeautifyUnit& diagram, const Replacement& replacement, const QRectF& own)
{
    const bool isFixed = !slide.tags().value(TagKey::timelineType).isEmpty() ||
                         hasStripeEnumShape(collectRangeShapes(replacement.oldShapes, Collect::Leaves));
    const QRectF page = rectPointsToTwips({QPointF(), slide.size()});
    // These keep the template's size and position. Only a second diagram on the slide moves them,
    // to the middle of the old shapes; then they are pushed back onto the page. One wider than the
    // page starts at 0.
    if (isFixed || own.isEmpty() || (replacement.target.isEmpty() && isUnitTypeEpsilon(diagram.unitTypeLetter()))) {
        QRectF place = own;
        if (holdsOtherDiagram(slide, replacement.oldShapes))
            place.moveCenter(replacement.oldShapes.outerRectangle().center());
        place.moveLeft(std::max(0.0, std::min(place.left(), page.width() - place.width())));
        place.moveTop(std::max(0.0, std::min(place.top(), page.height() - place.height())));
        return place;
    }

    QRectF room = replacement.target.isEmpty() ? replacement.oldShapes.outerRectangle() : replacement.target;
    // A design that reaches to the edges itself may use the full room. Others are kept off the
    // edges, even if the old shapes touched them.
    if (!isNearEdge(own, page))
        room = awayFromEdges(room, page);
    // Without a target the new diagram has to get along with its neighbours, so the obstacles
    // count. A given target is filled as it is.
    if (replacement.target.isEmpty())
        return placeOfNewDiagram(own.size(), room, obstaclesAround(slide, replacement.oldShapes, room, page),
                                 page.size());

    // The largest size of the same proportions, centred: 8000 by 4000 in a room of 6000 by 6000
    // becomes 6000 by 3000, with 1500 free above and below.
    QRectF place(QPointF(), own.size().scaled(room.size(), Qt::KeepAspectRatio));
    place.moveCenter(room.center());
    return place;
}

std::vector<const KPandoBeautifyUnit*> headingsOfItems(const KPandoBeautifyUnit& diagram)
{
    // Looks exactly two levels down, at the parts of the items; a heading of the diagram itself
    // isn't among them.
    std::vector<const KPandoBeautifyUnit*> headings;
    for (const KPandoBeautifyUnit* item : diagram.children())
        for (const KPandoBeautifyUnit* part : item->children())
            if (part->unitTypeLetter() == QLatin1String("a"))
                headings.push_back(part);
    return headings;
}

// Items whose words had no headings don't get the design's examples of them.
HRESULT leaveOutHeadings(const KPandoBeautifyUnit& diagram, const KPandoBeautifyUnit& successor)
{
    // A diagram without words of the user's keeps the design's example headings, and so does one
    // whose items had headings.
    if (!diagram.hasUserContent(false, false) || !headingsOfItems(diagram).empty())
        return S_OK;
    for (const KPandoBeautifyUnit* heading : headingsOfItems(successor)) {
        Shape* shape = heading->shape();
        // A heading with a fill is part of the drawing, and removing it would leave a hole.
        // Headings that got words of the user's stay as well.
        const bool isTextAlone = shape && shape->fill().kind() == drawing::FillType::None;
        if (isTextAlone && !heading->hasUserContent(false, false))
            if (const HRESULT code = shape->remove(); failed(code))
                return code;
    }
    return S_OK;
}

HRESULT carryContent(_Slide& slide, const KPandoBeautifyUnit& diagram, _Slide& copy, const Replacement& replacement)
{
    // Lives just for this call. The caller has to build the units again, as the matching changes
    // the copy's shapes.
    KBeautifySlide places(&copy);
    places.buildUnits();
    const KPandoBeautifyUnit* successor = places.findUnit(replacement.unitType, replacement.unitIndex);
    if (!successor || diagram.children().empty())
        return E_FAIL;

    // A state without the usual second argument, for one diagram. When the number of items
    // changes, emphasis is kept and a design with fewer items is accepted.
    ApplyState state(slide, nullptr);
    state.keepsEmphasis = state.takesFewerItems = replacement.changesItemCount;
    // The frame modes are set before the words arrive, and only if there are words to come; an
    // untouched design keeps its own.
    for (Shape* shape : diagram.hasUserContent(false, false) ? successor->shapes() : std::vector<Shape*>())
        if (const HRESULT code = shapeHasText(shape) ? setTextFrameModes(shape) : S_OK; failed(code))
            return code;
    // Also without words of the user's: he may have set values.
    HRESULT code = replacement.pairs.isEmpty()
                       ? applyUnitsByMatching(state, diagram.children(), places, successor->children())
                       : applyUnitsByPairs(state, diagram.children(), places, replacement.pairs);
    if (succeeded(code) && replacement.target.isEmpty()) // a text's own headings are known by its pairs
        code = leaveOutHeadings(diagram, *successor);
    if (failed(code))
        return code;
    // All or nothing: if an old shape still holds something that was not taken, the change fails
    // here, before the old shapes are removed.
    const auto wouldBeLost = [&](Shape* shape) { return state.taken.holdsContent(*shape); };
    return std::any_of(replacement.oldShapes.begin(), replacement.oldShapes.end(), wouldBeLost) ? E_FAIL : S_OK;
}

// A timeline is found by what its slide says.
HRESULT takeSlideTags(_Slide& slide, _Slide& copy)
{
    // These two follow the copy in both directions: a value that it lacks is removed from the
    // slide. The timeline's tags are added to the list only when the copy is a timeline.
    QStringList names{TagKey::slideItemCount, slideModelType};
    if (!copy.tags().value(TagKey::timelineType).isEmpty())
        names += {TagKey::slideId, TagKey::diagramGroupCode, TagKey::timelineType, TagKey::timelineMinimumItems,
                  TagKey::timelineMaximumItems};
    for (const QString& name : qAsConst(names)) {
        const QString value = copy.tags().value(name);
        if (const HRESULT code = value.isEmpty() ? slide.tags().remove(name) : slide.tags().add(name, value);
            failed(code))
            return code;
    }
    return S_OK;
}

// Words end below the card that they begin on, or below the page. Some texts make their own shapes grow.
bool runsOverCard(drawing::AbstractShape& text, const DrawingShapes& shapes, const QSizeF& page)
{
    constexpr double tolerance = 2; // points
    const QRectF words = shapeWordBounds(text.api());
    if (words.isEmpty())
        return false;
    // The card is found by the middle of the words' upper edge, since their lower end may already
    // lie outside it. A card ending at 300 points allows words down to 302; at 303 they run over.
    // Overflowing their own frame or the page counts too.
    const QPointF beginning(words.center().x(), words.top());
    return textOverflowsFrame(&text) || words.bottom() > page.height() + tolerance ||
           std::ranges::any_of(shapes, [&](drawing::AbstractShape* other) {
               const Shape& card = other->api();
               return other != &text && card.fill() && card.frame().contains(beginning) &&
                      words.bottom() > card.frame().bottom() + tolerance;
           });
}

HRESULT replaceDiagramUnits(_Slide& slide, const KPandoBeautifyUnit& diagram, _Slide& copy, _Slide& templateSlide,
                            Replacement replacement, SlideMemory& before)
{
    // Runs on the copy and comes first, so a design that can't take the words is given up before
    // the user's slide is touched.
    HRESULT code = carryContent(slide, diagram, copy, replacement);
    if (failed(code))
        return code;

    KBeautifySlide filled(&copy);
    filled.buildUnits();
    KPandoBeautifyUnit* successor = filled.findUnit(replacement.unitType, replacement.unitIndex);
    const ShapeRange shapes = successor ? makeShapeRange(collectUnitTree({successor}), true) : ShapeRange();
    if (shapes.count() == 0)
        return E_FAIL;
    // The extent before the layout. It is needed again later, when the constraints are fitted from
    // the old to the new place.
    const QRectF own = shapes.outerRectangle();
    const QRectF place = placeOf(slide, diagram, replacement, own);

    ShapeRange added;
    // Set on the unit in the copy, before its shapes are copied to the slide.
    code = successor->setUseSourceFormatApply(replacement.usesSourceFormat);
    if (succeeded(code) && place != own)
        code = layoutShapesInRect(place, shapes);
    if (succeeded(code))
        code =
            shapes.copyTo(slide, replacement.usesSourceFormat ? ShapeRange::KeepLook : ShapeRange::TargetLook, &added);
    // With the target's look the template's accents take the slide's colours and may vanish
    // against its ground. With the source's look they keep their own.
    if (succeeded(code) && !replacement.usesSourceFormat)
        code = replaceHiddenAccents(slide, added);
    // Must precede the removal: the first old shape shows where in the stack the new ones belong.
    if (succeeded(code))
        code = stackAbove(added, *replacement.oldShapes.item(1));
    if (succeeded(code))
        code = replacement.oldShapes.remove();
    if (succeeded(code))
        code = takeSlideTags(slide, copy);
    if (succeeded(code))
        code = fitToConstraint(slide, templateSlide, own, place);
    // Sizes come after the final place is known, and readability after the sizes, since both
    // change how the words lie.
    if (succeeded(code))
        code = unifyUnitFontSizes(collectRangeShapes(added, Collect::Leaves), SmallestInDiagram);
    if (succeeded(code))
        code = keepNewTextsReadable(slide, added);
    // Judged on the finished shapes on the slide. One text that runs over its card fails the whole
    // change, so that the caller can try another design. When the user asked for another number of
    // items, the result is accepted as it is.
    if (succeeded(code) && !replacement.changesItemCount) { // of designs there are others
        const DrawingShapes shapes = collectRangeShapes(added, Collect::Leaves);
        const auto isBurst = [&](drawing::AbstractShape* shape) { return runsOverCard(*shape, shapes, slide.size()); };
        code = std::ranges::any_of(shapes, isBurst) ? E_FAIL : S_OK;
    }
    // The memory was taken before the change and is settled while the new shapes stand in place,
    // before their numbers are renewed.
    if (succeeded(code))
        code = before.settle();
    return failed(code) ? code : renumberNewDiagrams(slide, added);
}

// Runs inside a step of the caller's: a failure returns with the copy still in the presentation.
// On success the copy is gone and the user's slide is selected again.
HRESULT replaceDiagramFromFile(_Slide& slide, const KPandoBeautifyUnit& diagram, const LayoutSource& file,
                               const Replacement& replacement, SlideMemory& before)
{
    // The file stays open until the function returns, because the first slide of the source is
    // read again for the constraints after the copying.
    const KEditTransactionScope opened(file.path, file.password);
    _Presentation* source = opened.presentation();
    if (!source || source->slides().count() == 0 || replacement.oldShapes.count() == 0)
        return E_FAIL;
    // Must come before the copy is inserted, so that its rectangles are measured against the same
    // page as the user's.
    HRESULT code = matchPresentationSlideSize(source, &slide.presentation(), false);
    if (succeeded(code))
        code = clearAdjustLayoutIds(slide);
    if (failed(code))
        return code;

    _Slide* copy = insertTemplateCopy(slide, *source->slides().item(1), replacement.usesSourceFormat);
    if (!copy)
        return E_FAIL;
    code = replaceDiagramUnits(slide, diagram, *copy, *source->slides().item(1), replacement, before);
    if (succeeded(code))
        code = copy->remove();
    return failed(code) ? code : slide.select();
}

HRESULT changeDiagram(_Slide& slide, const LayoutSource& file, DiagramChoice& choice, Replacement replacement)
{
    // Items that come one by one are groups.
    SlideMemory before(slide, replacement.changesItemCount ? SlideMemory::Items : SlideMemory::Shapes);
    if (const HRESULT code = dissolveUnitGroups(slide); failed(code))
        return code;
    KBeautifySlide units(&slide);
    units.buildUnits();
    // Looked up after dissolving and building the units, and valid as long as the units object
    // lives, which is to the end of this function.
    KPandoBeautifyUnit* diagram = units.findUnitByKey(choice.unitKey, true);
    if (!diagram)
        return E_FAIL;
    // Written back to the caller's choice, which then says what was really used. Without a wish,
    // the old diagram's own setting goes on.
    if (choice.format == SourceFormatNotGiven)
        choice.format = diagram->isUseSourceFormatApply() ? UsesSourceFormat : UsesTargetFormat;

    replacement.unitType = choice.unitType;
    replacement.unitIndex = choice.unitIndex;
    replacement.usesSourceFormat = choice.format == UsesSourceFormat;
    replacement.oldShapes = makeShapeRange(collectUnitTree({diagram}), true);
    return replaceDiagramFromFile(slide, *diagram, file, replacement, before);
}

} // namespace

// Keeps the number of items, so the pairs of the file apply, and a text that runs over its card
// makes the change fail.
HRESULT KBeautifyOperations::changeDiagramStyle(_Presentation&, _Slide& slide, const LayoutSource& file,
                                                DiagramChoice& choice)
{
    Replacement replacement;
    replacement.pairs = file.shapePairs;
    return changeDiagram(slide, file, choice, replacement);
}

// Passes no pairs: they belong to a certain number of items, and the units are matched by type
// instead.
HRESULT KBeautifyOperations::changeDiagramItemCount(_Presentation&, _Slide& slide, const LayoutSource& file,
                                                    DiagramChoice& choice)
{
    Replacement replacement;
    replacement.changesItemCount = true;
    return changeDiagram(slide, file, choice, replacement);
}

HRESULT KBeautifyOperations::applyDiagramToShape(Shape& shape, const LayoutSource& file, const QString& unitType,
                                                 const QString& unitIndex, const QRectF& target)
{
    // Stays null for a removed shape, or for one on a page that is no slide, such as a layout; the
    // call then fails before anything is changed.
    auto* slide = shape.isFree() ? nullptr : dynamic_cast<_Slide*>(&shape.page());
    KBeautifySlide units(slide);
    units.buildUnits();
    const KPandoBeautifyUnit* diagram = slide ? units.addStoreUnits(&shape) : nullptr;
    if (!diagram)
        return E_FAIL;
    // The source's look and a changed item count are both off. The target comes in points and is
    // kept in twips; an empty one means the place of the shape itself.
    const Replacement replacement{
        unitType, unitIndex, file.shapePairs, false, false, ShapeRange({&shape}), rectPointsToTwips(target)};
    // Opens the step itself, unlike the two functions above, so that memory, copy and replacement
    // are one change.
    return slide->presentation().transactionTool().change([&] {
        SlideMemory before(*slide, SlideMemory::Shapes);
        return replaceDiagramFromFile(*slide, *diagram, file, replacement, before);
    });
}
