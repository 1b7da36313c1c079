/*
 * Puts the words of a diagram as paragraphs on an otherwise empty page and reads that page back.
 * Room::read settles where the diagram may lie, and Draft::make does the rest: it applies the
 * look, writes one paragraph for each line, and pairs the paragraphs read back with the lines they
 * came from. That pairing holds only while both agree in order and number; if the number differs,
 * no draft comes out.
 */
#include "service/diagrams/draft.h"

#include "service/composing/setting/looks.h"
#include "service/decks/deckfonts.h"
#include "service/package/markup.h"
#include "service/reading/texts/points.h"

#include <QRegularExpression>

namespace
{

constexpr double smallest = 12; // letters, where the page is as high as usual
constexpr double usualHeight = 540;
constexpr double leastSide = 40, mostSide = 10000;
constexpr double margin = 0.05; // of the slide, where no area is told
constexpr double headRoom = 0.22;

// A structure named with the words wins over what they say. Otherwise two items are a contrast if
// at least one sounds like a side, and items are steps when they are ordered or more than half
// open like a sequence: 2 of 3 gives 4 > 3, but 2 of 4 gives 4 > 4 and stays parallel. Each item
// needs a passage, since its first one is tested.
QString structureOf(const DiagramWords& words, const SlideContent& content, const Reading& reading)
{
    // Unicode properties let \b count Chinese characters as letters; without them no word boundary
    // would follow 优点 at the end of a line.
    static const QRegularExpression sides(
        "^(?:pros?|cons?|before|after|vs\\.?|versus|advantages?|disadvantages?|strengths?|weaknesses|"
        "优点|缺点|优势|劣势|之前|之后|以前|现在|利|弊)\\b|(?:\\bvs\\.?\\b|对比)",
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption);
    static const QRegularExpression follows("^(?:first|second|third|next|then|after that|finally|lastly|step \\d|phase "
                                            "\\d|首先|其次|然后|接着|最后|第[一二三四五六七八九十\\d])",
                                            QRegularExpression::CaseInsensitiveOption);
    if (!words.structure.isEmpty())
        return words.structure;
    const auto says = [&](const QRegularExpression& pattern) {
        return std::count_if(reading.items.begin(), reading.items.end(), [&](const SlideItem& item) {
            return pattern.match(textOf(content, item.passages().first().parts)).hasMatch();
        });
    };
    if (reading.items.size() == 2 && says(sides) > 0)
        return Structure::contrast;
    return reading.isOrdered || says(follows) * 2 > reading.items.size() ? Structure::steps : Structure::parallel;
}

// Each line becomes a copy of the first paragraph, which therefore needs an a:t to take the text.
// That model is removed last, because the copies are made from it.
pugi::xml_node appendLines(pugi::xml_node shape, const DiagramWords& words)
{
    pugi::xml_node body = textBodyOf(shape);
    const pugi::xml_node model = body.child("a:p");
    for (const DiagramWords::Item& item : words.items)
        for (const DiagramWords::Line& line : item.lines)
            descendants(body.append_copy(model), "a:t").front().text() = line.text.toUtf8().constData();
    body.remove_child(model);
    return shape;
}

} // namespace

std::optional<Room> Room::read(const QJsonObject& request)
{
    Room room;
    const auto length = [](const QJsonValue& value, const char* name) { return value[name].toDouble(); };
    if (const QJsonValue size = request["slideSize"]; size.isObject())
        room.slide = {length(size, "width"), length(size, "height")};
    const QRectF page({}, room.slide);
    // On a page of 960 by 540 this gives left 48, top 118.8, width 864 and height 394.2.
    room.area =
        page.adjusted(page.width() * margin, page.height() * headRoom, -page.width() * margin, -page.height() * margin);
    if (const QJsonValue area = request["area"]; area.isObject())
        room.area =
            QRectF(length(area, "left"), length(area, "top"), length(area, "width"), length(area, "height")) & page;
    // Lengths missing from a given size or area read as 0, and an area wholly off the page is cut
    // down to nothing, so both fail here.
    const auto isSide = [](double side) { return side >= leastSide && side <= mostSide; };
    const bool isReal =
        isSide(page.width()) && isSide(page.height()) && isSide(room.area.width()) && isSide(room.area.height());
    return isReal ? std::optional(room) : std::nullopt;
}

void takeLook(SlideFile& file, const DiagramWords& words, const Room& room)
{
    pugi::xml_node page = file.root(file.target("", "officeDocument")).child("p:sldSz");
    // The type names a preset size, which the new measures need not match.
    page.remove_attribute("type");
    set(page, "cx", emu(room.slide.width()));
    set(page, "cy", emu(room.slide.height()));
    recolour(file, words.colors);
    if (words.fonts.size() == 2)
        changeFonts(file, {words.fonts[0], {}, words.fonts[1], {}});
}

std::optional<Draft> Draft::make(const DiagramWords& words, const Room& room, const QByteArray& model)
{
    std::optional<SlideFile> file = SlideFile::open(model);
    if (!file || !words.hasText())
        return {};
    takeLook(*file, words, room);
    for (pugi::xml_node shape : shapesIn(file->shapeTree()))
        shape.parent().remove_child(shape);
    TextBoxLook look;
    // A page 270 high allows 6, one 1080 high still 12.
    look.size = smallest * std::min(1.0, room.slide.height() / usualHeight); // the least that letters may have
    appendLines(appendTextBox(file->shapeTree(), file->lastShapeId() + 1, "Words", room.area, look, {}), words);

    Draft draft{std::move(*file), {}, {}, {}};
    draft.content = readSlide(draft.file);
    Reading& reading = draft.reading;
    reading.type = "text";
    reading.body = {0};
    const Passages lines = linesAsPassages(draft.content, 0);
    int next = 0;
    for (const DiagramWords::Item& said : words.items) {
        SlideItem item;
        for (const DiagramWords::Line& line : said.lines) {
            if (next >= lines.size())
                return {};
            Passage passage = lines[next++];
            // Levels 0 and 1 both become 0, as heading and detail are already kept apart; level 2
            // becomes 1 and gets a bullet.
            passage.level = std::max(0, line.level - 1);
            passage.mark = passage.level > 0 ? Mark::Bullet : Mark::None;
            (item.heading.isEmpty() && said.lines.size() > 1 ? item.heading : item.detail).append(passage);
        }
        if (said.lines.isEmpty())
            return {};
        reading.items.append(item);
    }
    // A paragraph left over means the page didn't come back line for line.
    if (next != lines.size())
        return {};
    refineItems(draft.content, reading);
    draft.structure = structureOf(words, draft.content, reading);
    for (SlideItem& item : reading.items)
        item.number.clear();
    reading.isNumbered = reading.isProse = false; // the diagram counts by itself
    reading.hasCentre = draft.structure == Structure::centre;
    return draft;
}
