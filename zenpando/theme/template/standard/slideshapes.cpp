/*
 * Ranks the shapes of one slide once, and answers from that ranking which of them is the title or
 * another unit. The rectangles are taken when the object is made, while the tags are read at each
 * call, so a changed tag counts at once. The entries hold plain pointers, so the shapes must
 * outlive their use here.
 */
#include "zenpando/theme/template/standard/slideshapes.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "zenpando/beautify/identify/identify.h"
#include "zenpando/document/base/tag_keys.h"

#include <algorithm>

using namespace identify::diagram;

namespace theme_template
{

namespace
{

bool slideShapeLess(const SlideShapes::Entry& a, const SlideShapes::Entry& b)
{
    // False sorts before true, and the minus signs put the larger area and the higher z-order
    // first.
    return std::tuple(a.hasText, -area(a.rect), -a.zOrder) < std::tuple(b.hasText, -area(b.rect), -b.zOrder);
}

} // namespace

SlideShapes::SlideShapes(_Slide& slide)
{
    Identify identification(&slide, nullptr, {.skipSpecialShapes = false, .dropShapesUnderGroups = false});
    identification.loadShapes();
    for (const OriginalShape* record : identification.shapes.list())
        if (Shape* shape = slide.shapes().findById(record->id))
            m_entries.push_back({shape, record->hasText(), record->rect, record->zOrder});
    std::ranges::stable_sort(m_entries, slideShapeLess);
}

Shape* SlideShapes::findUnitShape(const QString& unitType, const QString& unitSubtype) const
{
    const auto found = std::ranges::find_if(m_entries, [&](const Entry& entry) {
        const Tags& tags = entry.shape->tags();
        return tags.value(TagKey::unitType) == unitType &&
               (unitSubtype.isEmpty() || tags.value(TagKey::unitSubType) == unitSubtype);
    });
    return found == m_entries.end() ? nullptr : found->shape;
}

Shape* SlideShapes::findTitle() const
{
    const QString type = QStringLiteral("a");
    Shape* title = findUnitShape(type);
    const auto own = std::ranges::find(m_entries, title, &Entry::shape);
    if (!title || !own->hasText)
        return title;
    QRectF first = own->rect;
    const auto sizeOf = [](const Shape& shape) { return shape.textFrame().textRange().characters(0, 1).font().size(); };
    // Each step moves the rectangle to the new leader, so the next one has to end still further
    // left. A number from 40 to 140 takes over from a title from 150 to 700 if its middle is
    // within the title's height and its first letter isn't smaller.
    for (const Entry& entry : m_entries) {
        const double middle = entry.rect.center().y();
        const bool leads = entry.hasText && entry.shape->tags().value(TagKey::unitType) == type &&
                           entry.rect.right() <= first.left() && middle > first.top() && middle < first.bottom();
        if (!leads || sizeOf(*entry.shape) < sizeOf(*title))
            continue;
        title = entry.shape;
        first = entry.rect;
    }
    return title;
}

// If the third of three is chosen it becomes 1, and the others get 2 and 3 by rank, not by their
// old numbers. A missing index reads as 0, so it is renumbered too.
void SlideShapes::renumberUnit(Shape& chosen, const QString& unitType) const
{
    if (chosen.tags().value(TagKey::unitIndex).toInt() == 1)
        return;
    int index = 1;
    chosen.tags().add(TagKey::unitIndex, QString::number(index));
    for (const Entry& entry : m_entries)
        if (entry.shape != &chosen && entry.shape->tags().value(TagKey::unitType) == unitType)
            entry.shape->tags().add(TagKey::unitIndex, QString::number(++index));
}

} // namespace theme_template
