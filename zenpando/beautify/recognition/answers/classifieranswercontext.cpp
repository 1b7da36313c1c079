/*
 * Finds the shapes that a classifier means when it names only rectangles in the pixels of a
 * picture. setImageSize() must come first, as positions are divided by its scale. Then
 * collectSlideShapes() or collectOnly() sorts shapes into lines of text and other objects, and the
 * match methods pick the best record at a place and mark it as taken. Their results point into
 * these lists and hold only until the next collecting.
 */
#include "zenpando/beautify/recognition/answers/classifieranswercontext.h"

#include "zenpando/beautify/recognition/asking/shape_descriptions.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/description/shapejsonexporter.h"
#include "zenpando/document/shapes/prompt_texts.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"

#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"

#include <QJsonArray>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace beautify_ai_recognize
{

namespace
{

// The first of those that fit, by their rank; 0 is the best.
template<class Record, class Rank>
Record* takeBest(std::vector<Record>& records, Rank rankOf)
{
    Record* best = nullptr;
    std::optional<int> bestRank;
    for (Record& record : records) {
        // Only a strictly lower rank replaces the best, so ranks 2, 1, 1 choose the second record.
        if (const std::optional<int> rank = rankOf(record); rank && (!best || *rank < *bestRank)) {
            best = &record;
            bestRank = rank;
        }
    }
    if (best)
        best->isTaken = true;
    return best;
}

} // namespace

std::optional<QRectF> readPositionRect(const QJsonValue& position, const QSizeF& unit)
{
    constexpr double nothing = 1e-5;
    // A missing position becomes an empty array and fails the test of size, so callers needn't
    // check for it.
    const QJsonArray numbers = position.toArray();
    if (numbers.size() != 4 || unit.width() <= nothing || unit.height() <= nothing ||
        !std::all_of(numbers.begin(), numbers.end(), [](const QJsonValue& number) { return number.isDouble(); }))
        return {};
    const auto corner = [&](int at) {
        return QPointF(numbers[at].toDouble() / unit.width(), numbers[at + 1].toDouble() / unit.height());
    };
    // The numbers are two opposite corners. With a unit of 2 by 2, [200, 100, 600, 300] gives the
    // corners (100, 50) and (300, 150), a rectangle of 200 by 100.
    return QRectF(corner(0), corner(2));
}

bool isSameRect(const QRectF& one, const QRectF& other)
{
    // Place and size may each differ by less than one unit of the slide, which absorbs rounding to
    // pixels.
    return std::max({std::abs(one.x() - other.x()), std::abs(one.y() - other.y()),
                     std::abs(one.width() - other.width()), std::abs(one.height() - other.height())}) < 1;
}

ClassifierAnswerContext::ClassifierAnswerContext(_Presentation* presentation)
    : m_presentation(presentation)
{
}

bool ClassifierAnswerContext::setImageSize(const QSize& pixels)
{
    m_slideSize = m_presentation ? getSlideSize(m_presentation) : QSizeF(960, 540);
    if (m_slideSize.isEmpty())
        return false;
    // Pixels for one unit of the slide: a picture 1920 wide of a slide 960 wide gives 2.
    m_scale = {pixels.width() / m_slideSize.width(), pixels.height() / m_slideSize.height()};
    return true;
}

void ClassifierAnswerContext::collectSlideShapes(_Slide& slide)
{
    // The lists start afresh, but excludedShapeIds stays as the caller filled it and applies to
    // the next slide too unless it is cleared.
    m_textShapes.clear();
    m_otherShapes.clear();
    for (Shape* shape : visibleLeafShapes(slide))
        if (!excludedShapeIds.contains(shape->id()))
            collectShape(*shape);
}

void ClassifierAnswerContext::collectOnly(Shape& shape)
{
    m_textShapes.clear();
    m_otherShapes.clear();
    collectShape(shape);
}

void ClassifierAnswerContext::collectShape(Shape& shape)
{
    const VirtualShapeBox box{&shape, shape.id(), turnedFrame(shape)};
    if (shape.hasTextFrame() != TriTrue || shape.textFrame().hasText() != TriTrue) {
        // An empty title is still recorded as text, with no words and the whole shape as its line,
        // so that an answer can match it as a title.
        if (PlaceholderType(shape.placeholderType()) == PlaceholderType::Title)
            m_textShapes.push_back({box, {}, box.shapeBox});
        else
            m_otherShapes.push_back(box);
        return;
    }
    const TextRange whole = shape.textFrame().textRange();
    // A placeholder that shows only its prompt keeps its lines and their places, but their words
    // are dropped so that the prompt doesn't pass for content.
    const bool showsPrompt = whole.text().simplified() == shapePresetText(&shape).simplified();
    for (const ShapeJsonExporter::Line& line : ShapeJsonExporter::linesOf(whole.text())) {
        // One record for each line, all with the box of the shape: an answer may give the place of
        // a line or of the whole shape.
        const TextRange part = whole.characters(line.start, line.text.size());
        const QRectF bounds = BEAUTIFYDOCUMENT::boundsOf(part);
        if (!line.text.isEmpty() && !bounds.isEmpty())
            m_textShapes.push_back({box, showsPrompt ? QString() : line.text, bounds});
    }
}

TextMatches ClassifierAnswerContext::matchVirtualShapes(const QJsonValue& element)
{
    TextMatches matches;
    const auto add = [&](const KVirtualTextShape* line) {
        // Several positions of one element may lead to the same line, which is kept once.
        if (line && std::ranges::count(matches, line) == 0)
            matches.push_back(line);
    };
    QJsonArray positions = element["ori_positions"].toArray();
    positions.append(element["position"]);
    for (const QJsonValue position : qAsConst(positions)) {
        const std::optional<QRectF> place = readPositionRect(position, m_scale);
        if (!place)
            continue;
        add(takeBest(m_textShapes, [&](const KVirtualTextShape& line) -> std::optional<int> {
            const bool isLine = isSameRect(line.paragraphBox, *place);
            if (!isLine && !isSameRect(line.shapeBox, *place))
                return {};
            // The full order is 0 for a line this element already has, 1 for a free line, 2 for
            // one taken before, 3 for the shape of a line it already has, and 4 for any other line
            // of a shape at that place. With 0 and 3, a position that repeats an earlier one finds
            // the same line again instead of using up another. With 1 before 2, two elements at
            // one place get two different lines if there are two.
            if (std::ranges::count(matches, &line) > 0)
                return isLine ? 0 : 3;
            return !isLine ? 4 : line.isTaken ? 2 : 1;
        }));
    }
    if (!matches.empty())
        return matches;
    // Only when no place fits, as after a shape has moved. An id stands for the first line of its
    // shape, and an entry that isn't a number becomes -1.
    for (const QJsonValue id : element["shape_ids"].toArray())
        if (const auto line = std::ranges::find(m_textShapes, id.toInt(-1), &KVirtualTextShape::shapeId);
            line != m_textShapes.end())
            add(&*line);
    return matches;
}

const VirtualShapeBox* ClassifierAnswerContext::matchObject(const QJsonValue& element)
{
    const std::optional<QRectF> place = readPositionRect(element["position"], m_scale);
    // A veil or a frame often has the very place of its picture.
    const VirtualShapeBox* object = takeBest(m_otherShapes, [&](const VirtualShapeBox& box) -> std::optional<int> {
        if (!place || !isSameRect(box.shapeBox, *place))
            return {};
        const bool isEmpty =
            box.shape->isPlaceholder() ? !placeholder::hasContent(*box.shape) : isTextlessShape(box.shape);
        // Content free is 0, content taken is 1, empty is 2: a picture already taken still goes
        // before the empty frame that covers it.
        return isEmpty ? 2 : int(box.isTaken);
    });
    if (object)
        return object;
    // The object may hold text and so be in the other list; its first matching line then stands
    // for the shape. Null means that nothing was found.
    const TextMatches texts = matchVirtualShapes(element);
    return texts.empty() ? nullptr : texts.front();
}

std::set<int> ClassifierAnswerContext::collectedShapeIds() const
{
    // A set, since a shape with three lines has three records but one id. Excluded shapes aren't
    // in it.
    std::set<int> ids;
    for (const VirtualShapeBox& box : m_otherShapes)
        ids.insert(box.shapeId);
    for (const KVirtualTextShape& line : m_textShapes)
        ids.insert(line.shapeId);
    return ids;
}

} // namespace beautify_ai_recognize
