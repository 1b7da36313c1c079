/*
 * Carries a slide's content across a change of layout, in passes that the caller runs one by one.
 * Before it, frames are pinned and object placeholders are detached, with their frames kept in the
 * caller's list. Afterwards that list goes to restoreObjectGeometry, while other passes fill
 * placeholders, send footers back to the layout's places and remove empty ones. Most lookups go by
 * the placeholder's source in the layout or by the unit type of a shape.
 */
#include "zenpando/theme/template/slide/placeholder_passes.h"

#include "host/document/inheritedlook.h"
#include "host/document/layoutedits.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/kbeautifytags.h"
#include "zenpando/document/units/unit_tags.h"
#include "zenpando/theme/template/shapes/placeholder_objects.h"
#include "zenpando/theme/template/slide/leftovers.h"
#include "zenpando/theme/template/slide/shape_passes.h"
#include "zenpando/theme/template/slide/text_fitting.h"
#include "zenpando/theme/template/slide/title_place.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace theme_template
{

namespace
{

// As the layout has it, from the back.
std::vector<Shape*> placeholdersOfType(_Slide& slide, PlaceholderType type)
{
    // The type is asked of the source in the layout, so a placeholder that has none is left out.
    // The result is a list of its own, which callers walk while they remove shapes.
    std::vector<Shape*> found = slide.shapes().range().shapes();
    std::erase_if(found, [type](const Shape* shape) {
        const Shape* source = shape->placeholderSource();
        return !source || PlaceholderType(source->placeholderType()) != type;
    });
    return found;
}

// A plain shape is never empty in this sense, whatever it holds.
bool isEmptyPlaceholder(const Shape& shape)
{
    return shape.isPlaceholder() && !placeholder::hasContent(shape);
}

// Makes a key that compares number by number. The last part of the tag is left out, and a 0 for a
// heading or a 1 for a text is added: "2_1" gives 2, 0 for the heading of entry 2 and 2, 1 for its
// text. A tag with a single part has no entry and sorts last.
std::vector<int> itemNumbersOf(Shape* shape)
{
    std::vector<int> numbers;
    const QStringList index = shape->tags().value(TagKey::unitIndex).split(QLatin1Char('_'));
    for (const QString& part : index.mid(0, index.size() - 1))
        numbers.push_back(part.toInt());
    // Entries of a list come before other texts, and in each the heading comes first.
    if (numbers.empty())
        return {std::numeric_limits<int>::max()};
    numbers.push_back(isTextUnitType(lastPathPart(unitTypeOf(*shape))));
    return numbers;
}

// Below a title, and with nothing on the slide but ornaments and labels at its margin, rules, and a sheet or band of
// the page.
bool waitsForText(_Slide& slide, const Shape& place)
{
    const Shape* title = titleOf(slide);
    // A picture that meets the room is in the way even if it covers all of it. Any other shape is
    // let through if it is thinner than 4 points, covers the room, or comes within a point of the
    // page's rim.
    const auto isInTheWay = [room = place.frame(), page = QRectF({}, slide.size())](Shape& other) {
        constexpr double thin = 4; // points
        const QRectF seen = seenRect(other);
        const bool isRule = std::min(seen.width(), seen.height()) < thin;
        const bool isOfPage = isRule || seen.contains(room) || !page.adjusted(1, 1, -1, -1).contains(seen);
        return seen.intersects(room) && (other.type() == ShapeType::Picture || !isOfPage);
    };
    // Words count as a label if they end above both the room and the bottom of the title, or begin
    // below the room.
    const auto isLabel = [&, room = place.frame()](Shape& words) {
        const QRectF seen = seenRect(words);
        return seen.bottom() <= std::min(room.top(), title->frame().bottom()) || seen.top() >= room.bottom();
    };
    // The title is checked first because isLabel reads its frame.
    return title && std::ranges::none_of(collectSlideShapes(slide.shapes(), Collect::Leaves), [&](const auto* leaf) {
               Shape& other = leaf->api();
               return &other != title && &other != &place && !isHeaderOrFooter(other) &&
                      ((leaf->hasText() && !isLabel(other)) || isInTheWay(other));
           });
}

// A number counts as decoration, other words and pictures never do.
bool isMereDecoration(Shape& shape)
{
    // A shape with a link is kept, since the link would go with it.
    const QString words = getShapeTextRange(&shape).text().trimmed();
    return isOrnamentUnitType(lastPathPart(unitTypeOf(shape))) && !shape.hasLink() &&
           (words.isEmpty() || isCounter(words));
}

} // namespace

void pinPlaceholderGeometry(_Slide& slide)
{
    for (Shape* shape : slide.shapes().range())
        if (shape->isPlaceholder() && !isHeaderOrFooter(*shape))
            shape->setFrame(shape->frame());
}

// Stops at the first failure. The frame of the shape that failed is in the list by then, as are
// those of the shapes before it.
HRESULT detachObjectPlaceholders(_Slide& slide, std::vector<QRectF>& frames)
{
    const std::vector<Shape*> objects = placeholdersOfType(slide, PlaceholderType::Object);
    for (auto object = objects.rbegin(); object != objects.rend(); ++object) {
        frames.push_back((*object)->frame());
        const HRESULT code = isEmptyPlaceholder(**object) ? (*object)->remove() : (*object)->detachPlaceholder();
        if (failed(code))
            return code;
    }
    return S_OK;
}

bool hasEmptyObjectPlaceholder(_Slide& slide)
{
    return std::ranges::any_of(placeholdersOfType(slide, PlaceholderType::Object),
                               [](const Shape* object) { return isEmptyPlaceholder(*object); });
}

// Uses up one frame for each object, also for a filled one that stays where it is, so that the
// rest keep their turn. An empty one whose frame is right already isn't given one of its own.
// Objects without a frame left stay as they are.
void restoreObjectGeometry(_Slide& slide, std::vector<QRectF> frames)
{
    const std::vector<Shape*> objects = placeholdersOfType(slide, PlaceholderType::Object);
    for (auto object = objects.rbegin(); object != objects.rend() && !frames.empty(); ++object) {
        if (isEmptyPlaceholder(**object) && (*object)->frame() != frames.back())
            (*object)->setFrame(frames.back());
        frames.pop_back();
    }
}

// Returns S_OK without a change if there is no object placeholder, no fitting text, or something
// else in the place. The first text that fits is taken.
HRESULT moveSimpleBodyText(_Slide& slide)
{
    const std::vector<Shape*> objects = placeholdersOfType(slide, PlaceholderType::Object);
    const ShapeRange shapes = slide.shapes().range();
    const auto body = std::ranges::find_if(shapes, [](Shape* shape) {
        return shape->drawing().hasText() && isTextUnitType(unitTypeOf(*shape)) &&
               QStringList{"", "a"}.contains(shape->tags().value(TagKey::unitSubType));
    });
    if (objects.empty() || body == shapes.end())
        return S_OK;

    const QRectF place = objects.back()->frame();
    const Shape* title = titleOf(slide);
    // What can be seen of a shape decides, not its frame. The text itself, the title and the
    // footers don't block the place.
    for (Shape* other : shapes)
        if (other != *body && other != title && !isHeaderOrFooter(*other) && seenRect(*other).intersects(place))
            return S_OK;
    trimEmptyLastParagraphs(**body);
    HRESULT code = (*body)->textFrame().setOrientation(1);
    // The text gets no larger than the title or, without one, than the placeholder's own. Each
    // step runs only if the one before it succeeded, and the frame comes last.
    if (succeeded(code))
        code = limitFontSize(**body, (title ? title : objects.back())->textFrame().textRange().font().size());
    if (succeeded(code))
        code = setTextFrameModes(*body);
    return failed(code) ? code : (*body)->setFrame(place);
}

// The frame is dropped only where dropping the look succeeded. A failure is passed over and the
// next footer has its turn.
void placeFooters(_Slide& slide)
{
    for (Shape* shape : slide.shapes().range())
        if (isHeaderOrFooter(*shape) && shape->placeholderSource() && succeeded(dropOwnLook(*shape)))
            dropOwnFrame(*shape);
}

// Placeholders without a source in the layout go first. Of the rest only empty object placeholders
// may go, and one with a unit type or one that still waits for text stays.
void cleanUpPlaceholders(_Slide& slide)
{
    for (Shape* shape : slide.shapes().range())
        if (isEmptyPlaceholder(*shape) && !shape->placeholderSource())
            shape->remove();
    for (Shape* object : placeholdersOfType(slide, PlaceholderType::Object))
        if (isEmptyPlaceholder(*object) && unitTypeOf(*object).isEmpty() && !waitsForText(slide, *object))
            object->remove();
}

void copyLayoutPlaceholderTags(_Slide& slide)
{
    for (Shape* shape : slide.shapes().range()) {
        KPandoBeautifyTags tags(shape->tags());
        if (Shape* source = shape->placeholderSource())
            copyTags(source->tags(), tags);
    }
}

// Collects first and moves afterwards, so all places are known before the first text looks for its
// own. A shape that is free or has no unit type is left alone.
HRESULT moveContentIntoPlaceholders(_Slide& slide)
{
    QMap<QString, Shape*> places;
    std::vector<Shape*> texts;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        const QString type = leaf->isFree() ? QString() : unitTypeOf(shape);
        if (type.isEmpty())
            continue;
        // Asked before all else, so a placeholder that is mere decoration goes too and never
        // becomes a place.
        if (isMereDecoration(shape))
            shape.remove();
        else if (!shape.placeholderSource() && leaf->hasText())
            texts.push_back(&shape);
        else if (shape.placeholderSource() && (!leaf->hasText() || isTextUnitType(type)))
            places.insert(type, &shape);
    }
    // Texts are moved in the order of their entries. Those with equal keys, such as all without an
    // entry, keep their order on the slide.
    std::ranges::stable_sort(texts, {}, itemNumbersOf);
    for (Shape* source : texts)
        moveTextToMappedShape(places, *source, unitTypeOf(*source));

    // Placeholders with a text body give up their own look and frame and take those of the layout.
    // The first failure ends the pass, with the texts moved already.
    for (Shape* shape : slide.shapes().range()) {
        if (!shape->placeholderSource() || !shape->drawing().textBody())
            continue;
        HRESULT code = dropOwnLook(*shape);
        if (succeeded(code))
            code = dropOwnFrame(*shape);
        if (failed(code))
            return code;
    }
    return S_OK;
}

} // namespace theme_template
