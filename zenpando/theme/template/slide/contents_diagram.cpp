/*
 * Remembers how the texts of an agenda's first entry stand to one reference text, and puts the
 * texts of each entry back in that relation once the layout has changed. Both passes read the
 * entries from the unit tags of the shapes and choose the reference by the same function.
 * recordContentsDiagram fills the state and regroupContentsDiagram uses it, so they have to run in
 * this order and on the same state. The tie between them is a key without the entry's number, by
 * which an offset from the first entry serves the others too.
 */
#include "zenpando/theme/template/slide/contents_diagram.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "zenpando/beautify/identify/identify.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/recognized_units.h"
#include "zenpando/theme/template/slide/leftovers.h"
#include "zenpando/theme/template/slide/shape_passes.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using namespace identify::diagram;

namespace theme_template
{

namespace
{

// The entries that the tags of a slide tell of. Their shapes may come from different templates: the theme's headings
// and the user's details are one entry.
struct TaggedEntries {
    explicit TaggedEntries(_Slide& slide)
        : shapes(collectSlideShapeIdMap(slide))
        , identification(&slide)
    {
        identification.loadShapes();
        for (OriginalShape* record : identification.shapes.list()) {
            Shape* shape = shapeOfId(shapes, record->id);
            if (!shape)
                continue;
            // The tags on the shapes decide the type and index, whatever loadShapes has put into
            // the records.
            record->unitType = shape->tags().value(TagKey::unitType);
            record->unitIndex = shape->tags().value(TagKey::unitIndex);
            const QStringList index = record->unitIndex.split(QLatin1Char('_'));
            // An index such as "1_3_2" goes to diagram 1, item 3. Shapes with fewer than three
            // numbers belong to no entry.
            if (record->unitType.contains(QLatin1Char('_')) && index.size() >= 3)
                entries[{index[0].toInt(), index[1].toInt()}].addShape(record);
        }
        // Bounds are taken when the entries are complete; turnedFrame needs them to see which side
        // has more room.
        for (auto& [numbers, entry] : entries)
            entry.updateBound();
    }

    ShapeIdMap shapes;
    Identify identification;
    std::map<std::pair<int, int>, Section> entries; // by the numbers of diagram and item
};

// An item of an entry with its shape.
struct Item {
    const OriginalShape& record;
    Shape& shape;
};

const OriginalShape* chooseReferenceItem(const ContentsDiagramState& state, const ShapeList& items)
{
    const auto distance = [&](const OriginalShape* item) {
        const int length = item->text.size();
        // While recording, the length is still 0 and the longest text wins, as -30 is less than
        // -4. Later the text nearest to the recorded length wins: with 30 recorded, 28 letters
        // come before 6. Of equals the first stays.
        return state.referenceTextLength == 0 ? -length : std::abs(length - state.referenceTextLength);
    };
    const OriginalShape* best = nullptr;
    for (const OriginalShape* item : items) {
        const QString letter = item->hasText() ? lastPathPart(item->unitType) : QString();
        // A first title with words settles it at once, wherever it is in the list.
        if (isTitleUnitType(letter) && lastPathPart(item->unitIndex).toInt() == 1)
            return item;
        if (isTextUnitType(letter) && (!best || distance(item) < distance(best)))
            best = item;
    }
    return best;
}

int readItemOrientation(const Shape& shape)
{
    return shape.textFrame().isNull() ? ContentsDiagramState::unknownOrientation : shape.textFrame().orientation();
}

const OriginalShape* findOtherTemplateItem(const ShapeIdMap& shapes, const ShapeList& items,
                                           const OriginalShape& reference)
{
    const auto found = std::ranges::find_if(items, [&](const OriginalShape* item) {
        Shape* shape = shapeOfId(shapes, item->id);
        return item != &reference && item->hasText() && shape &&
               shape->tags().value(TagKey::templateIndex).toInt() != recognizedTemplateIndex;
    });
    return found == items.end() ? nullptr : *found;
}

void raiseAbove(Shape& shape, const Shape& reference)
{
    // Goes forward one step at a time and also stops when a step changes nothing, or it would
    // never end for a shape that can't be raised.
    for (int position = -1;
         shape.zOrderPosition() < reference.zOrderPosition() && shape.zOrderPosition() != position;) {
        position = shape.zOrderPosition();
        shape.zOrder(Shape::Forward);
    }
}

// Beside the reference: across from the template's other text, else on the side that has more room.
QRectF turnedFrame(const Item& item, const Item& reference, const OriginalShape* other, const QRectF& entry, double gap)
{
    const QRectF own = reference.shape.frame();
    const auto from = [&](double left) { return QRectF({left, own.top()}, item.shape.frame().size().transposed()); };
    // Mirrors the other text's distance: with the reference at 100 and the other at 160, the item
    // begins at 40.
    if (other)
        return from(own.left() + reference.record.rect.x() - other->rect.x());
    const QRectF right = from(own.right() + gap);
    const QRectF left = from(own.left() - gap);
    // The side where the frame covers less of the entry is the freer one; if both are equal it is
    // the left.
    return area(right & entry) < area(left & entry) ? right : left;
}

void scaleText(Shape& shape, double scale, double referenceSize)
{
    constexpr double smallestSize = 14;
    if (qFuzzyCompare(scale, 1))
        return;
    // A size of 16 with a scale of 0.8 would come to 12.8, so the factor becomes 14 / 16 = 0.875.
    // An unknown size of 0 doesn't get as far as this division, as its scale is 1.
    const double factor = referenceSize * scale < smallestSize ? smallestSize / referenceSize : scale;
    if (!qFuzzyCompare(factor, 1))
        identify::layout::scaleShapeFonts(shape, factor);
}

void takeDiagramTags(const Item& item, const Tags& reference)
{
    Tags& tags = item.shape.tags();
    for (const QString& name : {TagKey::templateIndex, TagKey::diagramGroupCode, TagKey::templateCategory})
        tags.add(name, reference.value(name));
    // The item joins the reference's unit but stays itself: the part before the first "*" is the
    // reference's, type and index are its own. Without an id on the reference the item keeps the
    // one it has.
    if (const QString id = reference.value(TagKey::unitId); !id.isEmpty())
        tags.add(TagKey::unitId,
                 QStringList{id.section(QLatin1Char('*'), 0, 0), item.record.unitType, item.record.unitIndex}.join(
                     QLatin1Char('*')));
}

// The theme's row is made for the heading alone.
void centreInRow(Shape& heading, std::vector<Shape*> followers)
{
    // The heading's middle is taken before anything moves, as the place to which the whole group
    // is centred. A heading from 100 to 120 with a detail down to 160 has its middle at 110 and
    // the group's at 130, so both go up by 20.
    const double middle = seenRect(heading).center().y();
    followers.push_back(&heading);
    QRectF all;
    for (Shape* shape : followers)
        all |= seenRect(*shape);
    for (Shape* shape : followers)
        shape->setFrame(shape->frame().translated(0, middle - all.center().y()));
}

bool followsReference(const QString& unitType)
{
    const QString letter = lastPathPart(unitType);
    return unitType.contains(QLatin1Char('_')) && !isTitleUnitType(letter) && !isOrnamentUnitType(letter);
}

void regroupDiagramGroup(const ContentsDiagramState& state, const ShapeIdMap& shapes, const Section& entry)
{
    const OriginalShape* chosen = chooseReferenceItem(state, entry.shapes);
    Shape* chosenShape = chosen ? shapeOfId(shapes, chosen->id) : nullptr;
    if (!chosenShape)
        return;
    const Item reference{*chosen, *chosenShape};
    const int orientation = readItemOrientation(reference.shape);
    // If either size is unknown the scale is 1, and the offsets are used as they were recorded.
    const bool knowsSizes = chosen->fontSize > 0 && state.referenceFontSize > 0;
    const double scale = knowsSizes ? chosen->fontSize / state.referenceFontSize : 1;

    std::vector<Shape*> followers;
    for (const OriginalShape* record : entry.shapes) {
        const auto offset = state.offsets.find(contentsItemKey(record->unitType, record->unitIndex));
        Shape* shape = shapeOfId(shapes, record->id);
        // Only details with a recorded offset move. Titles and ornaments stay where the theme has
        // put them, as does an item that the first entry had no counterpart for.
        if (record == chosen || !followsReference(record->unitType) || offset == state.offsets.end() || !shape)
            continue;
        const Item item{*record, *shape};
        raiseAbove(*shape, reference.shape);
        if (orientation == state.orientation) {
            // Offsets grow with the reference text: from size 20 to 30 the scale is 1.5, and a
            // detail that stood 40 below now stands 60 below. The records keep their places from
            // loading, so the order of the items doesn't matter here.
            const QPointF target = chosen->rect.topLeft() + *offset * scale;
            shape->setFrame(shape->frame().translated(target - record->rect.topLeft()));
        } else {
            // The recorded offset doesn't fit a reference whose text now runs another way. The
            // item is turned as well and stands beside it, with only the vertical offset kept as a
            // gap.
            const OriginalShape* other = findOtherTemplateItem(shapes, entry.shapes, *chosen);
            const QRectF frame = turnedFrame(item, reference, other, entry.rect, offset->y() * scale);
            shape->textFrame().setOrientation(orientation);
            shape->setFrame(frame);
        }
        scaleText(*shape, scale, chosen->fontSize);
        takeDiagramTags(item, reference.shape.tags());
        setTextFrameModes(shape);
        followers.push_back(shape);
    }
    // Only after the loop, since centring needs the final frames of the whole group. Turned items
    // stand beside the heading and aren't centred with it.
    if (!followers.empty() && orientation == state.orientation)
        centreInRow(reference.shape, followers);
}

} // namespace

QString contentsItemKey(const QString& unitType, const QString& unitIndex)
{
    QStringList parts = unitIndex.split(QLatin1Char('_'));
    // Drops the number of the entry: "1_3_2" and "1_4_2" both become "1_2", while the diagram's
    // number stays.
    if (parts.size() > 1)
        parts.removeAt(1);
    return unitType + QLatin1Char('*') + parts.join(QLatin1Char('_'));
}

void recordContentsDiagram(ContentsDiagramState& state)
{
    const TaggedEntries found(state.slide);
    if (found.entries.empty())
        return;
    // The map is sorted by its numbers, so this is the lowest item of the lowest diagram, whatever
    // the order of the shapes.
    const ShapeList& items = found.entries.begin()->second.shapes;
    const OriginalShape* reference = chooseReferenceItem(state, items);
    const Shape* shape = reference ? shapeOfId(found.shapes, reference->id) : nullptr;
    if (!shape)
        return;
    // Set only after the reference has been chosen, because a length of 0 is what makes the choice
    // fall on the longest text.
    state.referenceTextLength = reference->text.size();
    state.referenceFontSize = reference->fontSize;
    state.orientation = readItemOrientation(*shape);
    for (const OriginalShape* item : items)
        if (item != reference)
            state.offsets.insert(contentsItemKey(item->unitType, item->unitIndex),
                                 item->rect.topLeft() - reference->rect.topLeft());
}

void regroupContentsDiagram(ContentsDiagramState& state)
{
    // Empty if recording found no entry or no reference, or if the entry had nothing but its
    // reference.
    if (state.offsets.isEmpty())
        return;
    const TaggedEntries found(state.slide);
    for (const auto& [numbers, entry] : found.entries)
        regroupDiagramGroup(state, found.shapes, entry);
}

} // namespace theme_template
