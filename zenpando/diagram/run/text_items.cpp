/*
 * Groups text shapes into items of a figure, headings and texts, and turns these into a diagram
 * tree or into JSON with numbered texts. textItems tries three readings in turn: pairs of
 * placeholders, a diagram drawn by hand, and the places of the shapes; an empty result hands over
 * to the next. The reading by places sorts the texts into lines and then looks for headings beside
 * or above longer texts. keepFigures stands apart from this: it works on a finished tree and
 * shares only addFigure with the rest.
 */
#include "zenpando/diagram/run/text_items.h"

#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/beautify/identify/identify.h"
#include "zenpando/convert/slide/layout/paragraph_outlines.h"
#include "zenpando/convert/slide/layout/placeholder_pairs.h"
#include "zenpando/diagram/run/selected_texts.h"
#include "zenpando/document/commontree/spans.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include <QJsonArray>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using namespace beautify_common_data;

namespace
{

using TextItems = std::vector<TextItem>;
using Lines = std::vector<std::vector<Shape*>>;

// Two headings of a layout with the content below them.
TextItems pairedItems(const ShapeRange& shapes)
{
    slide_convert::Placeholders placeholders;
    QMap<PlaceholderKind, int> kinds;
    for (Shape* shape : shapes) {
        const auto kind = PlaceholderKind(shape->placeholderKind());
        // One shape that is no placeholder, or has no text frame, ends this reading for the whole
        // selection.
        if (!shape->isPlaceholder() || !shape->hasTextFrame())
            return {};
        placeholders.insert(shape->id(), {slide_convert::shapeRectInPoints(*shape), kind, shape});
        ++kinds[kind];
    }
    // Exactly two headings and two contents, with nothing else selected.
    if (shapes.count() != 4 || kinds.value(PlaceholderKind::Body) != 2 || kinds.value(PlaceholderKind::Object) != 2)
        return {};
    // Without pairs the loop below adds nothing, and the empty result sends textItems on to the
    // next reading.
    const auto pairs = slide_convert::pairNearestPlaceholders(placeholders);
    TextItems items;
    for (const slide_convert::PlaceholderInfo& heading : qAsConst(placeholders))
        if (pairs && heading.kind == PlaceholderKind::Body)
            items.push_back({nullptr, {heading.shape}, {placeholders.value(pairs->value(heading.shape->id())).shape}});
    return items;
}

// As the user has drawn them. Nothing when the diagram has no place for one of the texts.
TextItems identifiedItems(_Slide& slide, const ShapeRange& shapes, const QStringList& counters)
{
    identify::diagram::Identify identification;
    for (Shape* shape : shapes)
        identification.shapes.addShape(*shape);
    identify::diagram::Diagrams found;
    identification.identifyDiagrams(found);
    // With several diagrams, as with none, this reading gives up.
    if (found.size() != 1)
        return {};

    TextItems items;
    int texts = 0;
    for (const identify::diagram::Section& section : found.front().sections) {
        TextItem item;
        for (const identify::diagram::OriginalShape* shape : section.shapes) {
            Shape* source = slide.shapes().findById(shape->id);
            if (!shape->hasText() || shape->fromPresetText || !source)
                continue;
            // Counted before it is sorted, so a number left out below as a mere counter still adds
            // to the total that is compared at the end.
            ++texts;
            // The part after the last underscore, or the whole string when there is none.
            const QString letter = shape->unitType.section(QLatin1Char('_'), -1);
            // The number shape is tested before the letter, so it can't end up among the headings
            // or texts. A mere counter leaves the figure null.
            if (shape == section.numberShape)
                item.figure = counters.contains(shapeDisplayText(source)) ? nullptr : source;
            else if (isTitleUnitType(letter) || letter == QLatin1String("b"))
                item.headings.push_back(source);
            else if (isTextUnitType(letter))
                item.texts.push_back(source);
            else
                return {};
        }
        items.push_back(item);
    }
    // shapeTexts has one entry for each shape with text. If five have text and the sections hold
    // four of them, the result is empty rather than short of one text.
    return texts == shapeTexts(shapes).size() ? items : TextItems();
}

// A heading may begin a little below the text to its right.
bool isInLineWith(const Shape& first, const Shape& other)
{
    constexpr double sameLine = 4; // points
    // Not negative as long as first is the higher one, which linesOf ensures by sorting. With a
    // height of 30, a text 7 points lower is in line when it stands beside (7 < 15), but not when
    // it stands underneath (7 > 4).
    const double below = other.top() - first.top();
    const bool isBeside = other.left() >= first.left() + first.width() || other.left() + other.width() <= first.left();
    return below <= sameLine || (isBeside && below < first.height() / 2);
}

// Column by column: beside a tall text others may stand below each other.
template<class Iterator>
void sortLine(Iterator begin, Iterator end)
{
    std::sort(begin, end, [](Shape* a, Shape* b) { return a->left() < b->left(); });
    while (begin != end) {
        // Shapes that begin no further right than the middle of the leftmost one form its column.
        // With lefts of 57, 60 and 500 and a first width of 400, the middle is 257: the first two
        // are sorted by height, the third comes after them. The leftmost shape belongs to its own
        // column, so each round moves on.
        const double middle = (*begin)->left() + (*begin)->width() / 2;
        const auto next = std::find_if(begin, end, [&](Shape* shape) { return shape->left() > middle; });
        std::sort(begin, next, [](Shape* a, Shape* b) { return a->top() < b->top(); });
        begin = next;
    }
}

// Takes a copy, so sorting leaves the caller's order as it was.
Lines linesOf(std::vector<Shape*> texts)
{
    Lines lines;
    std::sort(texts.begin(), texts.end(), [](Shape* a, Shape* b) { return a->top() < b->top(); });
    for (auto line = texts.begin(); line != texts.end();) {
        // Each text is compared with the highest of the line, not with the one before it;
        // otherwise a staircase of texts could grow into one line.
        const auto end = std::find_if(line, texts.end(), [&](Shape* shape) { return !isInLineWith(**line, *shape); });
        sortLine(line, end);
        lines.emplace_back(line, end);
        line = end;
    }
    return lines;
}

constexpr double sameColumn = 10; // points

// One paragraph, at most half as long as the text: "Dig" can head a text of 6 characters or more.
// An empty shape has no paragraph and so is no heading.
bool isHeadingOf(Shape* heading, Shape* text)
{
    return shapeParagraphs(*heading).size() == 1 &&
           2 * shapeDisplayText(heading).size() <= shapeDisplayText(text).size();
}

// A column of short texts, and beside each a long one.
bool areHeadedLines(const Lines& lines)
{
    // A single pair isn't enough. The left edges are measured against the first line's heading: 60
    // and 69 agree, 60 and 70 don't.
    return lines.size() > 1 && std::all_of(lines.begin(), lines.end(), [&](const std::vector<Shape*>& line) {
               return line.size() == 2 && std::abs(line[0]->left() - lines[0][0]->left()) < sameColumn &&
                      isHeadingOf(line[0], line[1]);
           });
}

// Columns in which a long text stands below each short one: the long ones by their headings. Empty when there is
// another text among them.
QHash<Shape*, Shape*> textsByHeadings(const Lines& lines)
{
    const auto areInOneColumn = [&](const Shape* a, const Shape* b) {
        // Negative when the two stand apart. A heading from 60 to 160 over a text from 45 to 285
        // shares 100 points, more than half of the narrower one's 100.
        const double shared = std::min(a->left() + a->width(), b->left() + b->width()) - std::max(a->left(), b->left());
        return 2 * shared > std::min(a->width(), b->width());
    };
    Lines columns;
    for (const std::vector<Shape*>& line : lines)
        for (Shape* text : line) {
            // The lines come from above, so the back of a column is its lowest text so far, and
            // that is what the next one is compared with.
            const auto column = std::ranges::find_if(
                columns, [&](const std::vector<Shape*>& one) { return areInOneColumn(one.back(), text); });
            (column == columns.end() ? columns.emplace_back() : *column).push_back(text);
        }
    QHash<Shape*, Shape*> texts;
    for (const std::vector<Shape*>& column : columns)
        for (size_t i = 0; i < column.size(); i += 2) {
            // An odd text at the end of a column, or a pair that doesn't fit, discards the pairs
            // of all columns.
            if (i + 1 == column.size() || !isHeadingOf(column[i], column[i + 1]))
                return {};
            texts.insert(column[i], column[i + 1]);
        }
    return texts;
}

TextItems itemsByPlaces(const ShapeRange& shapes, const QStringList& counters)
{
    std::vector<Shape*> texts;
    for (Shape* shape : shapes)
        if (const QString text = shapeDisplayText(shape); !text.isEmpty() && !counters.contains(text))
            texts.push_back(shape);
    const Lines lines = linesOf(texts);
    TextItems items;
    if (areHeadedLines(lines)) {
        for (const std::vector<Shape*>& line : lines)
            items.push_back({nullptr, {line[0]}, {line[1]}});
        return items;
    }
    const QHash<Shape*, Shape*> headed = textsByHeadings(lines);
    // As with headed lines, one pair alone isn't taken for headings.
    const bool haveHeadings = headed.size() > 1;
    // The keys of a hash have no order, so the headings are sorted into lines anew; each brings
    // its text along. Without headings each text becomes an item of its own.
    for (const std::vector<Shape*>& line : haveHeadings ? linesOf(headed.keys().toVector().toStdVector()) : lines)
        for (Shape* text : line)
            items.push_back(haveHeadings ? TextItem{nullptr, {text}, {headed[text]}} : TextItem{nullptr, {}, {text}});
    return items;
}

// In reading order; the first one that isn't empty.
QString* firstTextOf(const ContainerNode& node)
{
    // Goes depth first: the text of a child comes before what is below it. Numbers of items are
    // passed over, since they are no words. The result points into the tree, so callers change the
    // text in place.
    for (const NodePtr& child : node.children()) {
        auto* span = dynamic_cast<Span*>(child.get());
        auto* outline = dynamic_cast<OutLine*>(child.get());
        QString* text = span && span->nodeType() != NodeType::ItemNum ? &span->text
                        : outline                                     ? &outline->text
                                                                      : nullptr;
        if (text && !text->trimmed().isEmpty())
            return text;
        if (const auto* container = dynamic_cast<const ContainerNode*>(child.get()))
            if (QString* below = firstTextOf(*container))
                return below;
    }
    return nullptr;
}

void addTitle(ContainerNode& item, const QString& text)
{
    // An item can therefore stay without children, and diagramOfItems then drops it.
    if (text.isEmpty())
        return;
    auto title = std::make_unique<Title>();
    title->text = text;
    item.addChild(std::move(title));
}

// "12" before "countries" gives "12 countries"; in an item without words the figure becomes the
// title.
void addFigure(ContainerNode& item, const QString& figure)
{
    if (QString* text = firstTextOf(item))
        text->prepend(figure + QLatin1Char(' '));
    else
        addTitle(item, figure);
}

} // namespace

std::vector<TextItem> textItems(_Slide& slide, const ShapeRange& shapes)
{
    // Judged over all the texts together and used by both readings below, so that they agree on
    // which numbers only count.
    const QStringList counters = countersAmong(shapeTexts(shapes));
    TextItems items = pairedItems(shapes);
    if (items.empty())
        items = identifiedItems(slide, shapes, counters);
    return items.empty() ? itemsByPlaces(shapes, counters) : items;
}

std::unique_ptr<Diagram> diagramOfItems(const std::vector<TextItem>& items)
{
    auto diagram = std::make_unique<Diagram>();
    for (const TextItem& one : items) {
        auto item = std::make_unique<DiagramItem>();
        for (Shape* heading : one.headings)
            addTitle(*item, shapeDisplayText(heading));
        for (Shape* text : one.texts) {
            std::unique_ptr<OutLine> outline = slide_convert::outlineFromShape(*text);
            // An outline without children would add an empty part to the item.
            if (!outline || outline->children().empty())
                continue;
            outline->isDiagram = false;
            item->addChild(std::move(outline));
        }
        // Has to come after headings and texts: the figure is put before the first words, which
        // must be there already.
        if (one.figure)
            addFigure(*item, shapeDisplayText(one.figure));
        if (!item->children().empty())
            diagram->addChild(std::move(item));
    }
    return diagram;
}

QJsonObject tellTexts(_Slide& slide, const ShapeRange& shapes)
{
    const QStringList counters = countersAmong(shapeTexts(shapes)); // the diagram counts by itself
    QJsonArray texts;
    QHash<const Shape*, int> numbers;
    for (Shape* shape : shapes) {
        if (const QString text = shapeDisplayText(shape); text.isEmpty() || counters.contains(text))
            continue;
        // The size before the append is the index that the text is about to get. Texts that are
        // skipped get no number.
        numbers.insert(shape, texts.size());
        const QStringList paragraphs = shapeParagraphs(*shape);
        texts.append(QJsonObject{{"content", paragraphs.join(QLatin1Char(' '))},
                                 {"paragraphs", QJsonArray::fromStringList(paragraphs)}});
    }
    QJsonArray items;
    for (const TextItem& item : textItems(slide, shapes)) {
        // The figure may be null. Null is no key in numbers, so it drops out below together with
        // shapes that were skipped above.
        std::vector<Shape*> parts{item.figure};
        parts.insert(parts.end(), item.headings.begin(), item.headings.end());
        parts.insert(parts.end(), item.texts.begin(), item.texts.end());
        QJsonArray own;
        for (const Shape* part : parts)
            if (numbers.contains(part))
                own.append(numbers[part]);
        items.append(own);
    }
    return {{"text_list", texts}, {"items", items}};
}

void keepFigures(ContainerNode& diagram, const QStringList& counters)
{
    for (const NodePtr& child : diagram.children()) {
        auto* item = dynamic_cast<DiagramItem*>(child.get());
        if (!item)
            continue;
        // Inner items come first. If an item has no words of its own, its figure goes before those
        // of the inner one: "7" before "12 countries".
        keepFigures(*item, counters);
        // Collected before anything is changed, because addFigure may add a child to the very list
        // that this loop runs over.
        QStringList figures;
        for (const NodePtr& part : item->children())
            if (const auto* number = dynamic_cast<const ItemNum*>(part.get());
                number && !number->text.trimmed().isEmpty() && !counters.contains(number->text))
                figures.append(number->text.trimmed());
        for (const QString& figure : qAsConst(figures))
            addFigure(*item, figure);
    }
}
