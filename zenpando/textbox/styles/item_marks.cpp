/*
 * Measures the items of a text and sets numbers or icons beside them. Points say which paragraphs
 * are items; from them come the items with their rectangles, from the items the size of the marks,
 * and at last the marks' places. Marks are either numbers that the style brought or pasted icons,
 * and both carry their item's number in a tag. By that tag the routine at the end finds them again
 * and brings them back to their items. Layout is in twips, items and frames are in points.
 */
#include "zenpando/textbox/styles/item_marks.h"

#include "host/document/kpandocopypasteimpl.h"
#include "host/document/presentation.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/recognition/paragraph_formats.h"
#include "zenpando/document/recognition/recognized_ranges.h"
#include "zenpando/document/shapes/drawing_shapes.h"

#include <QFile>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double twipsPerPoint = 20;
constexpr int drawnNumbers = 9; // that a style brings; further ones are copies of its spare mark

ListItem itemOf(const Shape& shape, const text::TextBody& body, text::TextSpan paragraph)
{
    const text::TextLayout& layout = body.layout();
    // Leaves out the end of the paragraph, but keeps at least one position to measure.
    const int length = std::max(1, paragraph.length - 1);
    QRectF place = layout.rectangle(paragraph.start, length);
    ListItem item;
    item.text = body.text(paragraph.start, length).simplified();
    item.fontSize = body.runProperties(paragraph.start).size() / twipsPerPoint;
    item.lineCount = layout.lineAt(paragraph.start + length - 1) - layout.lineAt(paragraph.start) + 1;
    const text::Spacing lines = body.paragraphProperties(paragraph.start).spacing(text::LineSpacing);
    item.lineGap = lines.inLines || lines.value < 0
                       ? std::max(0.0, place.height() / twipsPerPoint / item.lineCount - item.fontSize)
                       : lines.value;
    // Takes the gap off the top, so that marks are centred on the letters. The bottom is the
    // limit, or the height could become negative.
    place.setTop(std::min(place.bottom(), place.top() + item.lineGap * twipsPerPoint));
    // The layout counts from the shape's corner, the item from the slide's.
    item.rectangle = rectTwipsToPoints(place).translated(shape.frame().topLeft());
    return item;
}

struct MarkRule {
    double upTo; // size of the letters
    MarkSize one;
    double sizeOfMulti;
};
// The first row whose limit isn't exceeded applies: letters of 14 points fall into the row of 18
// and get marks of 28 with a gap of 12, or 36 beside a multi item. Rows must stay in rising order,
// and the huge last limit makes sure that the search finds one.
constexpr MarkRule markRules[] = {{8, {18, 4}, 26},   {12, {24, 6}, 32},  {18, {28, 12}, 36}, {24, {32, 16}, 40},
                                  {30, {36, 20}, 44}, {36, {40, 24}, 48}, {1e9, {44, 28}, 52}};

// Turns the spare mark, tagged 0, into number 10 and copies it for the rest. For 12 items the loop
// makes two copies, and the three shapes get 10, 11 and 12. Without a spare mark nothing happens
// here, and the caller finds numbers missing.
HRESULT takeSpareNumbers(StyleShapes& style, int count)
{
    const auto isSpare = [](Shape* shape) { return numberTag(*shape, StyleTag::decorateIndex) == 0; };
    const auto spare = std::find_if(style.accessories.begin(), style.accessories.end(), isSpare);
    if (spare == style.accessories.end())
        return S_OK;
    ShapeList all = {*spare}; // the list of accessories grows meanwhile
    for (int number = drawnNumbers + 2; number <= count; ++number) {
        Shape* copy = all.front()->duplicate();
        if (!copy)
            return E_FAIL;
        all.push_back(copy);
        style.accessories.push_back(copy);
    }
    int number = drawnNumbers;
    for (Shape* shape : all)
        shape->tags().add(StyleTag::decorateIndex, QString::number(++number));
    return S_OK;
}

} // namespace

// Gives a point for each paragraph, blank ones too; those of the top level are items. A shape
// without text gives none.
std::vector<TextPoint> pointsByLevel(const Shape& shape)
{
    const text::TextBody* body = shape.drawing().textBody();
    std::vector<TextPoint> points;
    for (int number = 0; body && number < body->paragraphCount(); ++number) {
        const int start = body->paragraph(number).start;
        points.push_back({start, paragraphLevel(body->paragraphProperties(start)) == 0});
    }
    return points;
}

// The points must fit the text as it is now. Blank paragraphs are passed over and so get no mark.
// A point that isn't an item only marks the item before it as having sub-items; ahead of the first
// item it counts for nothing.
ListItems buildItemList(const Shape& shape, const std::vector<TextPoint>& points)
{
    const text::TextBody* body = shape.drawing().textBody();
    ListItems items;
    for (const TextPoint& point : points) {
        const text::TextSpan paragraph = body->paragraph(body->paragraphAt(point.start));
        if (body->text(paragraph.start, paragraph.length).trimmed().isEmpty())
            continue;
        if (point.isItem)
            items.push_back(itemOf(shape, *body, paragraph));
        else if (!items.empty())
            items.back().hasSubItems = true;
    }
    return items;
}

// The ranges must be in the order of the text and hold positions from before the call. Each
// removal shifts those that follow: once three characters are gone, a range at 8 is looked up at
// 5. The points receive the shifted starts, so they fit the changed text.
HRESULT removeItemBullets(Shape& shape, BeautifyTextRanges ranges, std::vector<TextPoint>* points)
{
    text::TextBody* body = shape.drawing().textBody();
    const auto isOutside = [body](const BeautifyTextRange& range) { return body->paragraphAt(range.start) < 0; };
    // All ranges are checked before the first change, so a wrong one leaves the text untouched.
    if (!body || std::any_of(ranges.begin(), ranges.end(), isOutside))
        return E_FAIL;
    int removed = 0;
    for (BeautifyTextRange range : qAsConst(ranges)) {
        range.start -= removed;
        range.end -= removed;
        points->push_back({range.start, range.outline == 1});
        if (range.outline != 1)
            continue;
        const QString words = body->text(range.start, std::max(0, range.length()));
        dropBulletUnlessTyped(words, range);
        const int typed = typedBulletLength(words, range);
        HRESULT code = typed > 0 ? body->remove(range.start, typed) : S_OK;
        removed += typed;
        text::PropertySet format(text::PropertySet::Kind::Paragraph);
        format.setBulletKind(BulletNone);
        format.set(text::LeftIndent, 0);
        format.set(text::FirstLineIndent, 0);
        // Indents are reset only together with a bullet, so paragraphs without one keep theirs.
        // One position is enough to reach the paragraph's format.
        if (succeeded(code) && paragraphBulletKind(body->paragraphProperties(range.start)) != BulletNone)
            code = body->apply(format, range.start, 1);
        if (failed(code))
            return code;
    }
    return S_OK;
}

// Reads the items as removeItemBullets would leave them but changes nothing, so the positions need
// no shifting. Items with no words besides their bullet are left out.
QStringList itemTexts(const Shape& shape, const BeautifyTextRanges& ranges)
{
    QStringList texts;
    const text::TextBody* body = shape.drawing().textBody();
    for (BeautifyTextRange range : ranges) {
        if (!body || range.outline != 1 || body->paragraphAt(range.start) < 0)
            continue;
        const QString words = body->text(range.start, std::max(0, range.length()));
        dropBulletUnlessTyped(words, range);
        const QString text = words.mid(typedBulletLength(words, range)).simplified();
        if (!text.isEmpty())
            texts.append(text);
    }
    return texts;
}

// One size serves the whole list, so the smallest demand of its items wins, though never below 18
// with a gap of 4.
MarkSize iconSizeAndGap(const ListItems& items, bool limitedByLines)
{
    constexpr MarkSize smallest{18, 4};
    MarkSize mark;
    for (const ListItem& item : items) {
        const auto fits = [&item](const MarkRule& rule) { return item.fontSize <= rule.upTo; };
        const MarkRule& rule = *std::find_if(std::begin(markRules), std::end(markRules), fits);
        double size = item.isMulti() ? rule.sizeOfMulti : rule.one.size;
        // The mark may not outgrow its lines: letters of 12 with a gap of 3 allow 12 + 2.7 = 14.7
        // instead of 24, which the lower bound then lifts to 18. A multi item counts two lines and
        // gets 26.7.
        if (limitedByLines)
            size = std::min(size, (item.isMulti() ? 2 : 1) * item.fontSize + 0.9 * item.lineGap);
        mark = {std::min(mark.size, size), std::min(mark.gap, rule.one.gap)};
    }
    return {std::max(mark.size, smallest.size), std::max(mark.gap, smallest.gap)};
}

// Sorts the style's numbers so that marks[i] belongs to items[i] and deletes the surplus from the
// slide. With four items, 5 to 9 go, as do a spare mark and second shapes of the same number.
HRESULT collectNumberDecorations(StyleShapes& style, const ListItems& items, ShapeList* marks)
{
    const int count = int(items.size());
    if (count > drawnNumbers)
        if (const HRESULT code = takeSpareNumbers(style, count); failed(code))
            return code;
    ShapeList found(items.size());
    ShapeList others;
    ShapeList unused;
    for (Shape* shape : style.accessories) {
        const int number = numberTag(*shape, StyleTag::decorateIndex);
        if (shapeTypeOf(*shape) != int(ShapeRole::Ornament) || number < 0)
            others.push_back(shape);
        else if (number >= 1 && number <= count && !found[size_t(number - 1)])
            found[size_t(number - 1)] = shape;
        else
            unused.push_back(shape);
    }
    // Numbers are used for all items or for none. If one is missing, those found are deleted too
    // and the marks come back empty. The gaps go along as null, hence the test in the loop below.
    if (std::count(found.begin(), found.end(), nullptr) > 0) {
        unused.insert(unused.end(), found.begin(), found.end());
        found.clear();
    }
    for (Shape* shape : unused)
        if (const HRESULT code = shape ? shape->remove() : S_OK; failed(code))
            return code;
    // The marks leave the accessories as well; from here on the caller has them only through the
    // result.
    style.accessories = others;
    *marks = found;
    return S_OK;
}

// Icons go to the end of the marks and are numbered by their place there, so the list should come
// in empty for numbers from 1. After a failure it still names those pasted so far.
HRESULT pasteItemIcons(_Slide& slide, const std::vector<IconFile>& icons, const QString& guid, ShapeList* marks)
{
    for (const IconFile& icon : icons) {
        QFile file(icon.localPath);
        if (!file.open(QIODevice::ReadOnly))
            return E_FAIL;
        Shape* shape = nullptr;
        if (const HRESULT code = KPandoCopyPasteImpl::PasteShape(slide, file.readAll(), &shape); failed(code))
            return code;
        marks->push_back(shape);
        const QString number = QString::number(marks->size());
        Tags& tags = shape->tags();
        tags.add(StyleTag::shapeType, QString::number(int(ShapeRole::Ornament)));
        tags.add(StyleTag::decorateIndex, number);
        tags.add(StyleTag::guid, guid);
        if (!icon.id.isEmpty())
            tags.add(StyleTag::templateId, icon.id);
        shape->setName(QStringLiteral("icon_%1").arg(number));
    }
    return S_OK;
}

HRESULT placeItemMarks(const ShapeList& marks, const ListItems& items, const MarkSize& size, bool sameSizeForAll)
{
    constexpr double share = 0.85; // of the way from one item to the next
    // Marks must not touch the next one: items whose tops are 30 points apart allow 25.5. The
    // closest pair decides for all.
    double largest = size.size;
    for (size_t i = 1; i < items.size(); ++i)
        largest = std::min(largest, share * (items[i].rectangle.top() - items[i - 1].rectangle.top()));
    for (size_t i = 0; i < marks.size() && i < items.size(); ++i) {
        Shape& mark = *marks[i];
        const QRectF item = items[i].rectangle;
        // From the tenth on, marks are half as large unless all are to be alike.
        const double target = !sameSizeForAll && i >= drawnNumbers ? largest / 2 : largest;
        const QSizeF own = mark.frame().size().scaled(target, target, Qt::KeepAspectRatio);
        QRectF place({}, own);
        // The full size sets the middle, so smaller marks stay on the same vertical axis. With an
        // item at 200, a gap of 12 and a size of 28 it lies at 174.
        place.moveCenter({item.left() - size.gap - size.size / 2, item.center().y()});
        if (items[i].isMulti())
            place.moveTop(item.top());
        HRESULT code = mark.setLockAspect(true);
        if (succeeded(code))
            code = mark.setFrame(place);
        if (failed(code))
            return code;
    }
    return S_OK;
}

namespace
{

// One for each point, in their order. Empty when there are others.
ShapeList marksOf(Shape& list, size_t count)
{
    ShapeList marks(count);
    size_t found = 0;
    for (Shape* accessory : accessoriesOf(list))
        for (drawing::AbstractShape* leaf : collectRangeShapes(ShapeRange({accessory}), Collect::Leaves)) {
            // Marks can lie inside a grouped accessory, so the tag is read from the leaves.
            const int number = numberTag(leaf->api(), StyleTag::decorateIndex);
            if (number < 1)
                continue;
            // A number beyond the items or one used twice means that marks and text no longer
            // match, as does a missing one below. The empty answer makes the caller leave that
            // list alone.
            if (size_t(number) > count || marks[size_t(number - 1)])
                return {};
            marks[size_t(number - 1)] = &leaf->api();
            ++found;
        }
    return found == count ? marks : ShapeList();
}

HRESULT bringMarksToTheirPoints(_Slide& slide)
{
    for (Shape* shape : slide.shapes().range()) {
        const TemplateType type = templateTypeOf(*shape);
        const bool hasMarks =
            type == TemplateType::AiIcon || type == TemplateType::NumberIcon || type == TemplateType::AiIcon2;
        if (!hasMarks || shapeTypeOf(*shape) != int(ShapeRole::Text) || !shape->drawing().hasText())
            continue;
        const ListItems items = buildItemList(*shape, pointsByLevel(*shape));
        const ShapeList marks = marksOf(*shape, items.size());
        // The marks are either as many as the items or none, so the index fits both.
        for (size_t i = 0; i < marks.size(); ++i) {
            const QRectF point = items[i].rectangle;
            const double middle = marks[i]->frame().center().y();
            // A mark whose middle is still within its item's height stays, even if it isn't
            // centred.
            if (middle >= point.top() && middle <= point.bottom())
                continue;
            // Only the height on the slide changes. Beside an item from 100 to 120 a mark 28 high
            // gets its top at 96; a multi item has it at its own top.
            const double top = items[i].isMulti() ? point.top() : point.center().y() - marks[i]->height() / 2;
            if (const HRESULT code = marks[i]->setTop(float(top)); failed(code))
                return code;
        }
    }
    return S_OK;
}

// Constructed when the module is loaded, this object hands the routine over; nothing here calls it
// by name.
const SlideLinesItem marksFollow(bringMarksToTheirPoints);

} // namespace
