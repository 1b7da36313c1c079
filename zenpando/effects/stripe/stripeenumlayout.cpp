/*
 * Sorts the shapes of a diagram's items into texts with their backgrounds, shapes and minor
 * shapes, and picks out the slide's titles. analyzeStripeEnumLayout() first collects the area of
 * each item, because readTitles() needs the areas to keep shapes at an item from counting as a
 * title's background. After that an ItemReader goes through the parts of one item at a time. The
 * record keeps pointers to the slide's shapes, and nothing here changes them.
 */
#include "zenpando/effects/stripe/stripeenumlayout.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/effects/stripe/stripediagram.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double coveringShare = 0.7; // of a text that has a shape behind it
constexpr double textInset = 0.5;     // points
constexpr double pageSlack = 10;
constexpr float thinLine = 1;
constexpr float tinyArea = 64; // square points

// The inset of textArea() can turn both sides of a tiny frame negative: 0.6 by 0.6 becomes -0.4 by
// -0.4, whose product would be a positive area. isValid() keeps that out.
double areaOf(const QRectF& rectangle)
{
    return rectangle.isValid() ? rectangle.width() * rectangle.height() : 0;
}

// For a text area of 100 by 20 the overlap must be at least 1400 of its 2000. The shape's own size
// doesn't count, so a large card and a small plate do equally well.
bool covers(const QRectF& shape, const QRectF& text)
{
    return areaOf(text) > 0 && areaOf(shape & text) >= coveringShare * areaOf(text);
}

// Of the words themselves, not of their frame.
QRectF textArea(Shape& shape)
{
    return shapeTextBounds(&shape).adjusted(textInset, textInset, -textInset, -textInset);
}

bool hasWords(Shape& shape)
{
    return shape.hasTextFrame() == TriTrue && !shape.textFrame().textRange().text().simplified().isEmpty();
}

bool isEmptyUnfilledMarker(Shape& shape, const QString& letter)
{
    return letter == QLatin1String("i") && shape.fillFormat().type() == FillFormatType::None && !hasWords(shape);
}

// Lines and unfilled freeforms with a visible outline go by their weight, since their frame says
// little: a long thin line can span a large one. The rest go by area: 8 by 8 is 64 and still
// minor, 8 by 9 is 72 and isn't.
bool isMinorDecorationShape(Shape& shape)
{
    const LineFormat line = shape.lineFormat();
    if (shape.type() == ShapeType::Line)
        return line.weight() <= thinLine;
    const bool isDrawnLine = shape.type() == ShapeType::Freeform && shape.fillFormat().type() == FillFormatType::None &&
                             line.visible() == TriTrue && line.weight() > 0;
    return isDrawnLine ? line.weight() <= thinLine : shape.width() * shape.height() <= tinyArea;
}

bool hasSchemeFill(Shape& shape)
{
    const int index = shape.tags().value(TagKey::fillSchemeColor).toInt();
    return index >= 1 && index <= 17;
}

// Which of two shapes stays behind a text.
Shape* chooseTextBackground(Shape& text, Shape& current, Shape& candidate)
{
    // A scheme fill outweighs the stacking order. Only if both or neither have one does the nearer
    // shape win: for a text at 5, a candidate at 4 replaces a current one at 3, while at equal
    // distance the current one stays.
    if (hasSchemeFill(current) != hasSchemeFill(candidate))
        return hasSchemeFill(current) ? &current : &candidate;
    const auto distance = [&](const Shape& shape) { return std::abs(text.zOrderPosition() - shape.zOrderPosition()); };
    return distance(current) > distance(candidate) ? &candidate : &current;
}

// One item on its way into the record.
class ItemReader
{
public:
    // In two passes, because a shape can be matched with the texts only when they are all known,
    // whatever the order of the parts. The record is moved out at the end, so each item takes a
    // new reader.
    StripeEnumItem read(const std::vector<KPandoBeautifyUnit*>& parts)
    {
        for (const KPandoBeautifyUnit* part : parts)
            if (Shape* shape = part->shape())
                add(*shape, part->unitTypeLetter());
        for (const Other& other : m_others)
            place(other);
        keepTouchingMarks();
        return std::move(m_item);
    }

private:
    struct Other {
        Shape* shape;
        QString letter;
    };

    void add(Shape& shape, const QString& letter)
    {
        // A text unit without a text frame isn't lost: it goes to the others and may end up as a
        // background.
        const bool isText = isTitleOrSubTitleUnitType(letter) || letter == QLatin1String("f");
        const bool isShape = letter == QLatin1String("i") || letter == QLatin1String("y");
        if (isText && shape.hasTextFrame() == TriTrue)
            m_item.texts.push_back({&shape});
        else if (isShape && hasWords(shape))
            m_item.shapeTexts.push_back({&shape});
        else if (isText || isShape)
            m_others.push_back({&shape, letter});
    }

    // Behind the texts that it covers, else among the shapes.
    void place(const Other& other)
    {
        Shape& shape = *other.shape;
        // Such a marker has nothing to put behind a text, even if its frame covers one.
        if (isEmptyUnfilledMarker(shape, other.letter))
            return classify(shape);
        bool isBehindText = false;
        for (TextBackgroundPair& pair : m_item.shapeTexts) {
            if (!covers(shape.frame(), textArea(*pair.text)))
                continue;
            // Here the latest shape that covers the text wins, and the one before it is classified
            // after all.
            if (pair.background)
                classify(*pair.background);
            pair.background = &shape;
            isBehindText = true;
        }
        for (TextBackgroundPair& pair : m_item.texts) {
            if (!covers(shape.frame(), textArea(*pair.text)))
                continue;
            isBehindText = true;
            if (!pair.background) {
                pair.background = &shape;
                continue;
            }
            Shape* stays = chooseTextBackground(*pair.text, *pair.background, shape);
            classify(stays == &shape ? *pair.background : shape);
            pair.background = stays;
        }
        if (!isBehindText)
            classify(shape);
    }

    void classify(Shape& shape)
    {
        (isMinorDecorationShape(shape) ? m_item.minorShapes : m_item.shapes).push_back(&shape);
    }

    // What touches one of the shapes belongs to them.
    void keepTouchingMarks()
    {
        // Marks are compared with the shapes as they were before any mark joined them, so one that
        // touches only another mark stays minor.
        const std::vector<Shape*> shapes = m_item.shapes;
        const auto isFree = [&](Shape* mark) {
            return std::ranges::none_of(shapes, [&](Shape* shape) { return shape->frame().intersects(mark->frame()); });
        };
        // The free marks come first and keep their order; from touching on stand those that move
        // over.
        const auto touching = std::stable_partition(m_item.minorShapes.begin(), m_item.minorShapes.end(), isFree);
        m_item.shapes.insert(m_item.shapes.end(), touching, m_item.minorShapes.end());
        m_item.minorShapes.erase(touching, m_item.minorShapes.end());
    }

    StripeEnumItem m_item;
    std::vector<Other> m_others;
};

// Each item adds an area here, even one without parts, but only items with parts get a record
// later. So itemAreas and items need not match by index.
void appendItemArea(StripeEnumLayout& layout, const KPandoBeautifyUnit& item)
{
    std::vector<KPandoBeautifyUnit*> parts = item.childUnits(true);
    std::erase_if(parts, [](const KPandoBeautifyUnit* part) { return !part->shape(); });
    QRectF area;
    for (const KPandoBeautifyUnit* part : parts)
        if (Shape& shape = *part->shape();
            shape.visible() == TriTrue && !isEmptyUnfilledMarker(shape, part->unitTypeLetter()))
            area |= shape.frame();
    const auto isWhole = [&](const KPandoBeautifyUnit* part) { return part->shape()->frame() == area; };
    layout.itemAreas.push_back(area);
    layout.hasFullAreaShape = layout.hasFullAreaShape || (!area.isEmpty() && std::ranges::any_of(parts, isWhole));
}

// The slide's titles, each with the first shape behind it that is neither the ground of the slide nor at an item.
void readTitles(StripeEnumLayout& layout, const KBeautifySlide& slide)
{
    const QString titleGroup = QStringLiteral("l1-1");
    const QSizeF page = layout.slide->size();
    std::vector<Shape*> loose;
    for (const KPandoBeautifyUnit* unit : slide.findChildUnits({}, {}, {})) {
        Shape* shape = unit->shape();
        if (!shape || shape->hasTextFrame() != TriTrue)
            continue;
        if (unit->isUnitTypeAOrB() && unit->diagramGroupCode() == titleGroup) {
            layout.titleTexts.push_back({shape});
            continue;
        }
        const QRectF frame = shape->frame();
        // On a page of 960 by 540 a frame of 955 by 535 is still the ground. Where it lies isn't
        // asked.
        const bool isGround =
            std::abs(frame.width() - page.width()) < pageSlack && std::abs(frame.height() - page.height()) < pageSlack;
        const auto meetsFrame = [&](const QRectF& area) { return area.intersects(frame); };
        if (!isGround && std::ranges::none_of(layout.itemAreas, meetsFrame))
            loose.push_back(shape);
    }
    for (TextBackgroundPair& title : layout.titleTexts) {
        const QRectF text = textArea(*title.text);
        const auto behind = std::ranges::find_if(loose, [&](Shape* shape) { return covers(shape->frame(), text); });
        title.background = behind == loose.end() ? nullptr : *behind;
    }
}

} // namespace

HRESULT analyzeStripeEnumLayout(StripeEnumLayout& layout)
{
    const StripeDiagram diagram(layout.slide, layout.diagramKey);
    if (!diagram)
        return E_FAIL;
    std::vector<const KPandoBeautifyUnit*> items;
    std::ranges::copy_if(diagram.unit().children(), std::back_inserter(items),
                         [](const KPandoBeautifyUnit* part) { return isUnitTypeH(part->unitTypeLetter()); });
    for (const KPandoBeautifyUnit* item : items)
        appendItemArea(layout, *item);
    readTitles(layout, diagram.slideUnits());
    for (const KPandoBeautifyUnit* item : items)
        if (const std::vector<KPandoBeautifyUnit*> parts = item->childUnits(true); !parts.empty())
            layout.items.push_back(ItemReader().read(parts));
    return S_OK;
}
