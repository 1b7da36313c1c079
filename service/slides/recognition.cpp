/*
 * Sorts the shapes of a slide into title, subtitle, section number, items, objects and footers,
 * and writes that reading as JSON. recognise takes away what has a known role first, then groups
 * the texts left over into items: by marks, by the lines of a single box, or by pairing boxes. The
 * type of slide is settled from this raw grouping, and only then are sentences split and headings
 * cut off. A TextPart holds positions and no text, so a Reading means something only together with
 * the SlideContent it was made from.
 */
#include "service/slides/recognition.h"

#include <QRegularExpression>

#include <algorithm>
#include <map>
#include <numeric>

namespace
{

constexpr int shortLine = 40; // width of a heading at most, in Latin letters

// A type in the slide's own tag is taken over if it is one of these; with another value the type
// is worked out from the content.
const QStringList slideTypes = {"title", "contents", "sectionTitle", "text", "endPage"};

// Clients may send each letter as a "z" or "阿" to keep the words to themselves; lengths remain.
const QRegularExpression contentsWords("^(contents|table of contents|agenda|outline|overview|目\\s?录|议程|提纲"
                                       "|Zzzzzzzz|Zzzzzz|阿\\s?阿)$",
                                       QRegularExpression::CaseInsensitiveOption);
// Unlike the contents words, these may stand anywhere in the title: "Thank you all" matches.
const QRegularExpression thanksWords("thank|感谢|谢谢|the end|questions|q ?& ?a",
                                     QRegularExpression::CaseInsensitiveOption);
// "01", "2." and "③" match; "12345" is too long, and a letter rules a text out.
const QRegularExpression plainNumber("^[\\s\\d.、①-⑩]{1,4}$");

// Blank paragraphs inside the text stay as empty lines; only the ends are trimmed.
QString textOf(const SlideShape& shape)
{
    QStringList lines;
    for (const SlideParagraph& paragraph : shape.paragraphs)
        lines += paragraph.text;
    return lines.join('\n').trimmed();
}

QString textOf(const SlideContent& content, const TextPart& part)
{
    // Not trimmed, so that positions found in this text can be added to part.start, as
    // findHeadings does.
    return content.shapes[part.shape].paragraphs[part.paragraph].text.mid(part.start, part.length);
}

int widthOf(const QString& text)
{
    // Characters from U+2E80 on, Chinese among them, count double: "目录" is 4 wide, "Agenda" 6. A
    // heading of 40 thus has room for 20 Chinese characters.
    return std::accumulate(text.begin(), text.end(), 0,
                           [](int width, QChar letter) { return width + (letter.unicode() >= 0x2E80 ? 2 : 1); });
}

double sizeOf(const SlideShape& shape)
{
    // The largest paragraph speaks for the shape; 0 means that no size is known.
    double size = 0;
    for (const SlideParagraph& paragraph : shape.paragraphs)
        size = std::max(size, paragraph.size);
    return size;
}

TextParts paragraphs(const SlideContent& content, int shape, int first = 0, int last = -1)
{
    // last is exclusive, and a negative one means up to the end. Blank paragraphs are left out,
    // but the others keep their own positions in the shape, which the ranges of readingsJson count
    // on.
    TextParts parts;
    const QVector<SlideParagraph>& list = content.shapes[shape].paragraphs;
    for (int i = first; i < (last < 0 ? list.size() : last); ++i)
        if (!list[i].text.trimmed().isEmpty())
            parts.append({shape, i, 0, list[i].text.size()});
    return parts;
}

int lengthOf(const TextParts& parts)
{
    // Counts characters, not widths: a Chinese character is 1 here and 2 in widthOf.
    int length = 0;
    for (const TextPart& part : parts)
        length += part.length;
    return length;
}

// Reading order: rows from the top, and within a row from the left.
void sortAsRead(const SlideContent& content, QVector<int>& shapes)
{
    std::sort(shapes.begin(), shapes.end(),
              [&](int a, int b) { return content.shapes[a].box.top() < content.shapes[b].box.top(); });
    // A row takes in the boxes whose top lies less than 40% of the first box's height below the
    // first top: with top 100 and height 50, tops under 120. Each is compared with the first of
    // the row, not with its neighbour, so a staircase of boxes doesn't run together into one row.
    for (int start = 0; start < shapes.size();) {
        const QRectF first = content.shapes[shapes[start]].box;
        int end = start + 1;
        while (end < shapes.size() && content.shapes[shapes[end]].box.top() < first.top() + first.height() * 0.4)
            ++end;
        std::sort(shapes.begin() + start, shapes.begin() + end,
                  [&](int a, int b) { return content.shapes[a].box.left() < content.shapes[b].box.left(); });
        start = end;
    }
}

// The items as the marks of an earlier design say: "l_h_a" and "l_h_f" with the item's number in the second place.
QVector<SlideItem> markedItems(const SlideContent& content, QVector<int>& texts)
{
    // The map puts the items in order of their numbers, whatever the order of the shapes.
    std::map<int, SlideItem> items;
    QVector<int> rest;
    for (const int shape : texts) {
        const QString type = content.shapes[shape].unitType;
        // "1_2_1" gives 2. An index without a readable second place gives 0, so such shapes share
        // one item.
        const int number = content.shapes[shape].unitIndex.section('_', 1, 1).toInt();
        if (type == "l_h_a" || type == "l_t")
            items[number].heading += paragraphs(content, shape);
        else if (type == "l_h_f")
            items[number].detail += paragraphs(content, shape);
        else
            rest.append(shape);
    }
    // A single item is too little to trust the marks. texts is still untouched here, so the caller
    // can group all of them in the other ways.
    if (items.size() < 2)
        return {};
    texts = rest;
    QVector<SlideItem> list;
    for (const auto& [number, item] : items)
        list.append(item);
    return list;
}

// One text box: top lines lead, lines below them belong to them.
QVector<SlideItem> itemsOfBox(const SlideContent& content, int shape)
{
    const QVector<SlideParagraph>& lines = content.shapes[shape].paragraphs;
    const TextParts parts = paragraphs(content, shape);
    int top = 99;
    bool bold = false, plain = false;
    for (const TextPart& part : parts) {
        const SlideParagraph& line = lines[part.paragraph];
        top = std::min(top, line.level);
        (line.bold ? bold : plain) = true;
    }
    // Differing levels take precedence; bold decides only where all lines have the same level and
    // some are bold, some not.
    const bool levels = std::any_of(parts.begin(), parts.end(),
                                    [&](const TextPart& part) { return lines[part.paragraph].level > top; });
    const auto leads = [&](const TextPart& part) {
        const SlideParagraph& line = lines[part.paragraph];
        return levels ? line.level == top : !(bold && plain) || line.bold;
    };

    QVector<SlideItem> items;
    // A first line that doesn't lead would have no item to belong to, and items.last() below needs
    // one. Then each line becomes an item of its own. Levels 1, 2, 2, 1, 2 give two items with two
    // details and one; levels 2, 1, 2 give three items without headings.
    const bool headed = (levels || (bold && plain)) && !parts.isEmpty() && leads(parts.first());
    for (const TextPart& part : parts) {
        if (!headed)
            items.append({{}, {part}});
        else if (leads(part))
            items.append({{part}, {}});
        else
            items.last().detail.append(part);
    }
    return items;
}

// One long paragraph: each sentence is an item.
QVector<SlideItem> sentences(const SlideContent& content, const TextPart& whole)
{
    // A Latin stop ends a sentence only before white space or the end, so "3.5" stays whole.
    // Chinese stops need nothing after them.
    static const QRegularExpression end("[.!?](\\s+|$)|[。！？；]");
    // Reads the full paragraph and ignores start and length of the part, so the part must cover
    // all of it. That holds as long as findHeadings has not yet cut it.
    const QString text = content.shapes[whole.shape].paragraphs[whole.paragraph].text;
    QVector<SlideItem> items;
    int start = 0;
    for (auto match = end.globalMatch(text); match.hasNext();) {
        const int stop = match.next().capturedEnd();
        // The stop and the space after it stay with the sentence: "One. Two." gives start 0,
        // length 5 and start 5, length 4.
        items.append({{}, {{whole.shape, whole.paragraph, start, stop - start}}});
        start = stop;
    }
    // What follows the last stop is an item, too, so a paragraph without any stop gives one item.
    if (!text.mid(start).trimmed().isEmpty())
        items.append({{}, {{whole.shape, whole.paragraph, start, text.size() - start}}});
    return items;
}

bool isShortLine(const SlideContent& content, int shape)
{
    return paragraphs(content, shape).size() == 1 && widthOf(textOf(content.shapes[shape])) <= shortLine;
}

// Several text boxes: a short one directly above a longer one, or left of it, is its heading.
QVector<SlideItem> itemsOfBoxes(const SlideContent& content, QVector<int> shapes)
{
    // shapes is a copy, so the caller's order doesn't change. The sorted order becomes the order
    // of the items.
    sortAsRead(content, shapes);
    QVector<int> headings, details;
    for (const int shape : shapes)
        (isShortLine(content, shape) ? headings : details).append(shape);

    QVector<SlideItem> items;
    // Pairs are made only if there are as many short boxes as longer ones; this also ensures that
    // a detail is left for each heading.
    if (headings.size() == details.size() && !details.isEmpty()) {
        for (const int heading : headings) {
            const QPointF from = content.shapes[heading].box.center();
            // The nearest centre wins, on whichever side it lies; squares of the distances are
            // enough to compare. From a heading at (100, 50), a text at (100, 120) is 4900 away
            // and one at (400, 120) 94900, so the first is taken.
            const auto nearest = std::min_element(details.begin(), details.end(), [&](int a, int b) {
                const QPointF toA = content.shapes[a].box.center() - from;
                const QPointF toB = content.shapes[b].box.center() - from;
                return QPointF::dotProduct(toA, toA) < QPointF::dotProduct(toB, toB);
            });
            items.append({paragraphs(content, heading), paragraphs(content, *nearest)});
            // A detail that has been used must go, or the next heading could take it again.
            details.erase(nearest);
        }
        return items;
    }
    // Without pairs each box is an item of its own, and a short first paragraph leads the rest of
    // its box.
    for (const int shape : shapes) {
        const TextParts parts = paragraphs(content, shape);
        if (parts.size() > 1 && widthOf(textOf(content, parts.first())) <= shortLine)
            items.append({{parts.first()}, parts.mid(1)});
        else
            items.append({{}, parts});
    }
    return items;
}

// A colon or dash near the start of a line ends its heading. Where some items have one, short lines are headings, too.
void findHeadings(const SlideContent& content, QVector<SlideItem>& items)
{
    // A Latin colon needs white space after it and a single dash on both sides, so "10:30" and
    // "well-known" are not cut.
    static const QRegularExpression separator("\\s*(：|:\\s|\\s[–—-]\\s|——)\\s*");
    bool found = false;
    for (SlideItem& item : items) {
        found |= !item.heading.isEmpty();
        if (!item.heading.isEmpty() || item.detail.isEmpty())
            continue;
        TextPart& first = item.detail.first();
        const QString text = textOf(content, first);
        const QRegularExpressionMatch match = separator.match(text);
        // No match gives a start of -1, and a separator at the very start or end would leave
        // heading or detail empty. In these cases the item stays whole, as it does when the text
        // before the separator is too wide for a heading.
        if (match.capturedStart() <= 0 || match.capturedEnd() >= text.size() ||
            widthOf(text.left(match.capturedStart())) > shortLine)
            continue;
        // The separator goes to neither side. "Goal: grow fast" has it from 4 to 6: the heading
        // gets start 0, length 4, the detail start 6, length 9. The heading must be made before
        // first.start moves on.
        item.heading = {{first.shape, first.paragraph, first.start, match.capturedStart()}};
        first.start += match.capturedEnd();
        first.length -= match.capturedEnd();
        found = true;
    }
    // This needs a second pass, as an item with a heading may come after a short line without one.
    // The swap leaves the detail empty.
    for (SlideItem& item : items)
        if (found && item.heading.isEmpty() && item.detail.size() == 1 &&
            widthOf(textOf(content, item.detail.first())) <= shortLine)
            std::swap(item.heading, item.detail);
}

int findTitle(const SlideContent& content, const QVector<int>& texts)
{
    // A placeholder or a mark settles it, whatever the sizes; the first such shape wins.
    for (const int shape : texts)
        if (content.shapes[shape].placeholder == "title" || content.shapes[shape].unitType == "a")
            return shape;
    int best = -1;
    double second = 0;
    for (const int shape : texts) {
        const double size = sizeOf(content.shapes[shape]);
        if (best < 0 || size > sizeOf(content.shapes[best])) {
            // The old best is at least as large as the old second, so it can simply take that
            // place.
            second = best < 0 ? 0 : sizeOf(content.shapes[best]);
            best = shape;
        } else {
            second = std::max(second, size);
        }
    }
    // A title is at most 80 wide and, unless it is the only text, 15% larger than the next size:
    // beside 20 points, 24 is enough and 22 is not. If no sizes are known, all are 0 and the first
    // text is judged by its width alone.
    const bool stands = best >= 0 && widthOf(textOf(content.shapes[best])) <= 2 * shortLine &&
                        (texts.size() == 1 || sizeOf(content.shapes[best]) >= second * 1.15);
    return stands ? best : -1;
}

QString typeOf(const SlideContent& content, const Reading& reading, int bodyLength)
{
    // The checks below go from the surest sign to the weakest, and the first that fits decides, so
    // their order matters.
    if (slideTypes.contains(content.type))
        return content.type;
    const QString title =
        reading.title.isEmpty()
            ? QString()
            : content.shapes[reading.title[0].shape].paragraphs[reading.title[0].paragraph].text.trimmed();
    // Slides count from 1. The only slide of a file is not a last one, so it can still become a
    // title page.
    const bool last = content.count > 1 && content.index == content.count;
    const bool brief = reading.objects.isEmpty() && reading.items.size() <= 1 && bodyLength <= 80;
    // Comes before the layout, so a short slide of thanks is an end page even on a section layout.
    if (brief && thanksWords.match(title).hasMatch())
        return "endPage";
    if (!content.layout.isEmpty())
        return content.layout == "title" && last ? "endPage" : content.layout;
    // Entries of a contents page are at least two and all short; the page must also be among the
    // first four and its whole title a contents word.
    const bool lines =
        reading.items.size() >= 2 && std::all_of(reading.items.begin(), reading.items.end(), [](auto& item) {
            return lengthOf(item.heading) + lengthOf(item.detail) <= shortLine;
        });
    if (lines && content.index <= 4 && contentsWords.match(title).hasMatch())
        return "contents";
    if (!brief || title.isEmpty())
        return "text";
    // Of ten brief slides with a title, the first is "title", the tenth "endPage" and those
    // between "sectionTitle".
    return last ? "endPage" : content.index == 1 ? "title" : "sectionTitle";
}

} // namespace

Reading recognise(const SlideContent& content)
{
    Reading reading;
    QVector<int> texts;
    for (int i = 0; i < content.shapes.size(); ++i) {
        const SlideShape& shape = content.shapes[i];
        // The footer is asked first, so a picture in a footer placeholder is no object. Texts that
        // are empty or marked with a type ending in "i" go nowhere.
        if (shape.placeholder == "footer")
            reading.footers.append(i);
        else if (shape.kind != SlideShape::Kind::Text)
            reading.objects.append(i);
        else if (shape.hasText() && shape.unitType.section('_', -1) != "i")
            texts.append(i);
    }

    if (const int title = findTitle(content, texts); title >= 0) {
        reading.title = paragraphs(content, title);
        texts.removeOne(title);
    }
    // Runs over a copy, because texts shrinks inside the loop.
    for (const int shape : QVector<int>(texts)) {
        const SlideShape& text = content.shapes[shape];
        TextParts* place = text.unitType == "e"                                     ? &reading.number
                           : text.placeholder == "subTitle" || text.unitType == "b" ? &reading.subtitle
                                                                                    : nullptr;
        if (!place)
            continue;
        *place += paragraphs(content, shape);
        texts.removeOne(shape);
    }

    reading.items = markedItems(content, texts);
    if (reading.items.isEmpty()) {
        // Numbers beside the texts only count them.
        QVector<int> numbers;
        for (const int shape : texts)
            if (plainNumber.match(textOf(content.shapes[shape])).hasMatch())
                numbers.append(shape);
        // One number alone may be content, so it stays. Several would count as short lines in
        // itemsOfBoxes and upset the pairing: three numbers, three headings and three details
        // would make six against three.
        if (numbers.size() >= 2)
            for (const int shape : numbers)
                texts.removeOne(shape);

        if (texts.size() == 1)
            reading.items = itemsOfBox(content, texts.first());
        else if (texts.size() > 1)
            reading.items = itemsOfBoxes(content, texts);
    } else {
        // Texts without a mark follow the marked items, each as an item without a heading.
        for (const int shape : texts)
            reading.items.append({{}, paragraphs(content, shape)});
    }

    int length = 0;
    for (const SlideItem& item : reading.items)
        length += lengthOf(item.heading) + lengthOf(item.detail);
    // Must come before the sentences are split: a short paragraph of two sentences would otherwise
    // be two items and the slide no longer brief.
    reading.type = typeOf(content, reading, length);

    // The other types have no items; their remaining texts join the subtitle in reading order, so
    // none is lost.
    if (reading.type != "text" && reading.type != "contents") {
        for (const SlideItem& item : reading.items)
            reading.subtitle += item.heading + item.detail;
        reading.items.clear();
        return reading;
    }
    if (reading.items.size() == 1 && reading.items[0].heading.isEmpty() && reading.items[0].detail.size() == 1)
        reading.items = sentences(content, reading.items[0].detail[0]);
    // Comes after the splitting, so that each sentence can have a heading of its own.
    findHeadings(content, reading.items);
    return reading;
}

QJsonArray readingsJson(const SlideContent& content, const Reading& reading, int slideId)
{
    QJsonArray units;
    const auto add = [&](const QString& type, const QString& index, const TextParts& parts) {
        std::map<int, QJsonArray> ranges; // by shape
        for (const TextPart& part : parts) {
            // Ranges count through the whole shape, with one character for the end of each
            // paragraph before. After "Goal", the paragraph "Grow fast" starts at 5.
            int start = part.start;
            for (int i = 0; i < part.paragraph; ++i)
                start += content.shapes[part.shape].paragraphs[i].text.size() + 1;
            // Ends are inclusive, and the mark of a paragraph belongs to the range that reaches it.
            const SlideParagraph& paragraph = content.shapes[part.shape].paragraphs[part.paragraph];
            const int end = start + part.length;
            // A part that reaches the end of its paragraph takes the mark with it; one that stops
            // earlier ends on its last character and is flagged as split. For "Goal: grow fast"
            // the heading is 0 to 3, split, and the detail 6 to 15.
            if (part.start + part.length == paragraph.text.size())
                ranges[part.shape].append(QJsonArray{start, end, paragraph.level});
            else
                ranges[part.shape].append(QJsonArray{start, end - 1, paragraph.level, QJsonObject{{"split", true}}});
        }
        if (ranges.empty())
            return;
        QJsonArray ids, texts;
        // Both lists are filled in one go, so that the ranges at a position belong to the shape at
        // the same position.
        for (const auto& [shape, list] : ranges) {
            ids.append(content.shapes[shape].id);
            texts.append(list);
        }
        units.append(QJsonObject{{"label", QJsonObject{{"OVO_VQ_UNIT_TYPE", type}, {"OVO_VQ_UNIT_INDEX", index}}},
                                 {"shape_id", ids},
                                 {"text_range", texts},
                                 {"layerLevel", "1"}});
    };

    add("a", "1", reading.title);
    add("b", "1", reading.subtitle);
    add("e", "1", reading.number);
    for (int i = 0; i < reading.items.size(); ++i) {
        const SlideItem& item = reading.items[i];
        // The second item gets "1_2", and "1_2_1" as a pair; markedItems reads its number from
        // that second place.
        const QString index = QString("1_%1").arg(i + 1);
        if (reading.type == "contents") {
            add("l_t", index, item.heading + item.detail); // an entry is one text, no pair
            continue;
        }
        add("l_h_a", index + "_1", item.heading);
        add("l_h_f", index + "_1", item.detail);
    }
    // Each letter counts for itself: two pictures and a chart get 1, 2 and 1.
    std::map<QString, int> counts;
    for (const int shape : reading.objects) {
        static const std::map<SlideShape::Kind, QString> letters = {
            {SlideShape::Kind::Picture, "d"}, {SlideShape::Kind::Table, "β"}, {SlideShape::Kind::Chart, "α"},
            {SlideShape::Kind::Diagram, "η"}, {SlideShape::Kind::Media, "θ"},
        };
        const auto letter = letters.find(content.shapes[shape].kind);
        // Objects of kind Other have no letter and are not reported.
        if (letter == letters.end())
            continue;
        const QString index = QString::number(++counts[letter->second]);
        units.append(
            QJsonObject{{"label", QJsonObject{{"OVO_VQ_UNIT_TYPE", letter->second}, {"OVO_VQ_UNIT_INDEX", index}}},
                        {"shape_id", QJsonArray{content.shapes[shape].id}},
                        {"layerLevel", "1"}});
    }
    return {QJsonObject{{"id", slideId},
                        {"isAI", 1},
                        {"label", QJsonObject{{"OVO_VQ_SLIDE_TYPE", reading.type}}},
                        {"recType", "normal"},
                        {"priority", 0},
                        {"layoutType", reading.items.size() > 1 ? 2 : 1},
                        {"textUneven", 0},
                        {"shapes", units}}};
}
