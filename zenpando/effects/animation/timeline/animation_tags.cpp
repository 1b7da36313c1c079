/*
 * Keeps a slide's animation in tags of the slide, renumbers the index tags of diagram items, and
 * finds and removes the shapes that animations add as decoration. Nothing is remembered here: each
 * call reads the document anew. Decorations are known by their subtype and reached from the shapes
 * they belong to through the decoration links. Both deletions first gather what has to go and
 * remove it afterwards. No undo step is begun here, so changes that belong together need one from
 * the caller.
 */
#include "zenpando/effects/animation/timeline/animation_tags.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/effects/animation/decorations/decoration_links.h"

#include "host/animation/timeline.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <QStringList>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

QString slideAnimationId(_Slide* slide)
{
    return KBeautifySlide(slide).tagValue(TagKey::slideAnimationId, QStringLiteral("-1"));
}

QString slideAnimationType(_Slide* slide)
{
    return KBeautifySlide(slide).tagValue(TagKey::slideAnimationType);
}

void setSlideAnimationTags(_Slide* slide, const QString& id, const QString& type)
{
    KBeautifySlide tagged(slide);
    tagged.setTag(TagKey::slideAnimationId, id);
    tagged.setTag(TagKey::slideAnimationType, type);
}

void removeSlideAnimationTags(_Slide* slide)
{
    KBeautifySlide tagged(slide);
    tagged.removeTag(TagKey::slideAnimationId);
    tagged.removeTag(TagKey::slideAnimationType);
}

// Has to run before the effects are taken off, as it asks the timeline what moves now. Effects are
// looked up for top-level shapes, so a unit inside a group counts as moving when its group does.
void forgetSlideAnimationOf(_Slide* slide, const DrawingShapes& shapes)
{
    const auto isUnit = [](drawing::AbstractShape* shape) {
        return !KBeautifyShapeUnit(&shape->api()).unitType().isEmpty();
    };
    const auto moves = [&](drawing::AbstractShape* whole) { return slide->timeline().animates(whole->id()); };
    // The two conditions hold for the list as a whole and may be met by different shapes. Only the
    // id goes; the structure code stays for the letters.
    if (std::ranges::any_of(shapes, isUnit) && std::ranges::any_of(toTopLevelShapes(shapes), moves))
        KBeautifySlide(slide).removeTag(TagKey::slideAnimationId);
}

HRESULT removeDynamicNumAnimTags(_Slide* slide)
{
    if (!slide)
        return E_FAIL;
    KBeautifySlide tagged(slide);
    tagged.removeTag(TagKey::slideDynamicNumberType);
    tagged.removeTag(TagKey::slideDynamicNumberFlag);
    return S_OK;
}

namespace
{

// The second number of an index like 1_3_2 says which item of the diagram it is. Empty when there is none.
QString withItemNumber(const QString& index, int number)
{
    QStringList parts = index.split(QLatin1Char('_'));
    // With number 5, 1_3_2 becomes 1_5_2. An index of two parts, such as 1_3, gives an empty
    // string, which both callers turn into E_FAIL without writing a tag.
    if (parts.size() < 3)
        return {};
    parts[1] = QString::number(number);
    return parts.join(QLatin1Char('_'));
}

} // namespace

HRESULT writeUnitIdTag(drawing::AbstractShape* shape, int number)
{
    if (!shape)
        return E_FAIL;
    KBeautifyShapeUnit unit(&shape->api());
    // Only the part behind the last asterisk is renumbered: x*1_3_2 with 5 becomes x*1_5_2. Even
    // an empty tag splits into one empty part, so last() has something to refer to.
    QStringList parts = unit.tagValue(TagKey::unitId).split(QLatin1Char('*')); // the index stands last
    parts.last() = withItemNumber(parts.last(), number);
    return parts.last().isEmpty() ? E_FAIL : unit.setTag(TagKey::unitId, parts.join(QLatin1Char('*')));
}

HRESULT writeUnitIndexTag(drawing::AbstractShape* shape, int number)
{
    if (!shape)
        return E_FAIL;
    KBeautifyShapeUnit unit(&shape->api());
    const QString index = withItemNumber(unit.tagValue(TagKey::unitIndex), number);
    return index.isEmpty() ? E_FAIL : unit.setTag(TagKey::unitIndex, index);
}

bool isDecorationShape(drawing::AbstractShape* shape)
{
    return shape && KBeautifyShapeUnit(&shape->api()).unitSubType() == QLatin1String("f");
}

// Goes from the decorations to what they belong to, not from the titles. A shadow at an ordinary
// text box therefore doesn't count.
bool hasDecoratedTitles(_Slide* slide)
{
    const auto isAnyTitle = [](drawing::AbstractShape* shape) {
        return isTitleOrSubTitleUnitType(KBeautifyShapeUnit(&shape->api()).unitType());
    };
    const ShapeRange shapes = selectAllSlideShapes(slide);
    return std::any_of(shapes.begin(), shapes.end(), [&](Shape* shape) {
        return isDecorationShape(&shape->drawing()) &&
               std::ranges::any_of(decorationTargets(&shape->drawing()), isAnyTitle);
    });
}

HRESULT deleteDecorationShapes(_Slide* slide, const DrawingShapes& shapes, bool clearDecorateId, bool keepListed)
{
    if (!slide || slide->isFree())
        return E_FAIL;
    const auto isListed = [&](drawing::AbstractShape* shape) {
        return std::find(shapes.begin(), shapes.end(), shape) != shapes.end();
    };
    std::vector<Shape*> gone;
    for (drawing::AbstractShape* shape : shapes) {
        if (!shape || shape->isFree())
            continue;
        if (!keepListed && isDecorationShape(shape))
            gone.push_back(&shape->api());
        // A listed decoration is left to the branch above, the only one that heeds keepListed. For
        // a title with decorations A and B and the list {title, A}, keepListed removes just B;
        // without it both go. The search in gone keeps a decoration that two shapes share from
        // being removed twice.
        for (drawing::AbstractShape* decoration : findDecorations(slide, shape))
            if (!isListed(decoration) && std::find(gone.begin(), gone.end(), &decoration->api()) == gone.end())
                gone.push_back(&decoration->api());
        if (clearDecorateId)
            KBeautifyShapeUnit(&shape->api()).removeTag(TagKey::decorateShapeId);
    }
    // Not before the loop is done: it still reads tags and links of shapes that may be in gone.
    for (Shape* shape : gone)
        shape->remove();
    return S_OK;
}

HRESULT deleteSlideDecorationShapes(_Slide* slide, bool clearDecorateId)
{
    if (!slide || slide->isFree())
        return E_FAIL;
    std::vector<Shape*> gone;
    for (Shape* shape : slide->shapes().range()) {
        // Shapes that are about to go keep their tag; clearing it matters only for those that
        // stay.
        if (isDecorationShape(&shape->drawing()))
            gone.push_back(shape);
        else if (clearDecorateId)
            KBeautifyShapeUnit(shape).removeTag(TagKey::decorateShapeId);
    }
    for (Shape* shape : gone)
        shape->remove();
    return S_OK;
}

ShapeRange selectAllSlideShapes(_Slide* slide)
{
    // A null or freed slide gives an empty range, so hasDecoratedTitles answers false for it.
    return slide && !slide->isFree() ? slide->shapes().range() : ShapeRange();
}
