/*
 * Answers separate questions about a slide that has already been read: which typeface its body
 * uses, and whether arrows, pictures, tables or an unusual title call for special care. The
 * reading holds indices into the shapes of the content, so both arguments have to belong to the
 * same slide. Nothing is changed here, and the functions can be called in any order.
 */
#include "service/composing/workpiece/body_facts.h"

#include "service/composing/page/ownlook.h"
#include "service/composing/tidying/forms.h"
#include "service/matching/choice.h"
#include "service/package/geometry.h"
#include "service/reading/sight.h"
#include "service/reading/texts/points.h"

namespace
{

using Kind = SlideShape::Kind;

} // namespace

QString faceOfTables(const SlideContent& content, const Reading& reading)
{
    // The first table with a known face decides, in the order of the objects; the result is empty
    // if there is none.
    for (const SlideObject& object : reading.objects)
        for (const int shape : object.shapes)
            if (const SlideShape& table = content.shapes[shape]; !table.cellFace.isEmpty())
                return table.cellFace;
    return {};
}

QString bodyFace(const SlideContent& content, const Reading& reading)
{
    // Each passage counts with the face and length of its first part alone. With 40 letters in one
    // face and 25 in another the first wins; a tie goes to the name that sorts first. Without
    // passages the tables decide.
    QMap<QString, int> letters;
    for (const SlideItem& item : reading.items)
        for (const Passage& passage : item.passages())
            letters[lineOf(content, passage.parts.first()).face] += passage.parts.first().length;
    return letters.isEmpty() ? faceOfTables(content, reading) : std::max_element(letters.begin(), letters.end()).key();
}

bool standsOnArrows(const SlideContent& content, const Reading& reading)
{
    const QVector<int> shapes = shapesThatGo(content, reading, true);
    return reading.items.size() > 1 && std::any_of(shapes.begin(), shapes.end(), [&](int shape) {
               const pugi::xml_node line = content.shapes[shape].node.child("p:spPr").child("a:ln");
               const auto hasHead = [&](const char* end) {
                   // A missing end or type reads as an empty string, which means no head, just as
                   // "none" does.
                   return !QStringList{"", "none"}.contains(line.child(end).attribute("type").value());
               };
               return hasHead("a:headEnd") || hasHead("a:tailEnd") || isArrow(content.shapes[shape]);
           });
}

bool hasPictures(const SlideContent& content, const Reading& reading)
{
    const auto are = [&](std::initializer_list<Kind> kinds) {
        return std::any_of(reading.objects.begin(), reading.objects.end(), [&](const SlideObject& object) {
            return std::find(kinds.begin(), kinds.end(), kindOf(content, object)) != kinds.end();
        });
    };
    // A single table anywhere makes the answer false, however many pictures there are.
    return are({Kind::Picture, Kind::Media, Kind::Group}) && !are({Kind::Table});
}

bool hidesWords(const SlideContent& content, const Reading& reading)
{
    constexpr double least = 0.2; // of a text
    return std::any_of(reading.objects.begin(), reading.objects.end(), [&](const SlideObject& object) {
        const int picture = object.shapes.first();
        return kindOf(content, object) == Kind::Picture &&
               std::any_of(reading.body.begin(), reading.body.end(), [&](int text) {
                   // Later shapes are drawn over earlier ones, so just texts with a lower index
                   // can lie beneath the picture. More than a fifth of the text has to be within
                   // its box.
                   return text < picture && content.shapes[text].hasText() &&
                          shareIn(content.shapes[text].seen(), object.box) > least;
               });
    });
}

bool isToBeFilledIn(const SlideContent& content, const Reading& reading)
{
    const auto hasEmptyColumn = [](const SlideShape& table) {
        constexpr int fewest = 3;
        // Relies on the cells being listed row by row, so that the first entry of a column is its
        // heading.
        QMap<int, QVector<bool>> columns; // whether their cells are empty, from the top
        for (const TableCell& cell : table.cells)
            columns[cell.column] += cell.lines.join(QString()).trimmed().isEmpty();
        return std::any_of(columns.begin(), columns.end(), [](const QVector<bool>& column) {
            // A heading over three empty cells makes four and qualifies; over two it does not. One
            // filled cell below the heading rules the column out.
            return column.size() > fewest && !column.first() &&
                   std::count(column.begin() + 1, column.end(), false) == 0;
        });
    };
    return std::any_of(reading.objects.begin(), reading.objects.end(), [&](const SlideObject& object) {
        return hasEmptyColumn(content.shapes[object.shapes.first()]);
    });
}

bool hasItemWithoutWords(const SlideContent& content, const Reading& reading)
{
    return std::any_of(reading.items.begin(), reading.items.end(), [&](const SlideItem& item) {
        const QString text = textOf(content, item.passages());
        // An item with no text at all does not count, just one whose text consists of signs.
        return !text.isEmpty() && hasOnlySigns(text);
    });
}

bool isLabelAmongOthers(const SlideContent& content, const Reading& reading)
{
    constexpr double asLarge = 0.9;
    if (reading.title.isEmpty())
        return false;
    const int title = reading.title.first().parts.first().shape;
    const SlideShape& label = content.shapes[title];
    // A real title placeholder is never a label. Otherwise a neighbour of nearly the same size has
    // to stand beside it: for a label of 20 points and a height of 40, larger than 18 points and
    // sharing more than 20 of that height.
    return label.placeholder != "title" && std::any_of(reading.body.begin(), reading.body.end(), [&](int shape) {
               const SlideShape& other = content.shapes[shape];
               return shape != title && other.hasText() && other.size() > asLarge * label.size() &&
                      sharedHeight(other.seen(), label.seen()) > label.seen().height() / 2;
           });
}

bool hasWordsThatLeadToTitle(const SlideContent& content, const Reading& reading)
{
    const Passages names = reading.subtitle + reading.byline;
    return !reading.title.isEmpty() && std::any_of(names.begin(), names.end(), [&](const Passage& name) {
        const QRectF title = content.shapes[reading.title.first().parts.first().shape].seen();
        // The colon alone is not enough: the middle of the words has to lie above the title's top
        // edge.
        return endsInColon(textOf(content, name.parts).trimmed()) &&
               content.shapes[name.parts.first().shape].seen().center().y() < title.top();
    });
}

bool isMoreThanTitle(const SlideContent& content, const Reading& reading)
{
    if (reading.title.isEmpty())
        return false;
    const QString words = textOf(content, reading.title);
    const TextParts& parts = reading.title.first().parts;
    const auto isBlankBetween = [&](const TextPart& above, const TextPart& below) {
        const SlideLine& line = lineOf(content, above);
        // Starts are compared within one shape only. A line of 10 letters from 0 is followed by
        // one at 11, after the separator; a blank line between them moves it to 12, which is more
        // than 0 + 10 + 1.
        return above.shape == below.shape && lineOf(content, below).start > line.start + line.text.size() + 1;
    };
    // A title without a single letter, such as "2024", also gives true.
    return std::none_of(words.begin(), words.end(), [](QChar one) { return one.isLetter(); }) ||
           std::adjacent_find(parts.begin(), parts.end(), isBlankBetween) != parts.end();
}
