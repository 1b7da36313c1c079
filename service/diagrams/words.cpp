/*
 * Brings the words of a diagram into one form, a list of items with levelled lines, whether they
 * come as a tree of nodes, as plain texts or as a mere number of items. Level 0 leads an item and
 * higher levels lie below it. A single text is cut into points by the rules for reading slides,
 * while several texts become one item each or pairs of title and text. toJson writes the items
 * back as a tree that read understands, without levels, pictures, colours or fonts.
 */
#include "service/diagrams/words.h"

#include "service/reading/texts/points.h"

#include <QHash>
#include <QRegularExpression>
#include <QSet>

#include <algorithm>

namespace
{

constexpr int deepest = 8;
constexpr int mostItems = 60;
constexpr int longestName = 100; // of a face

// Two names stand for parallel, so the way back through key() gives one of them, not surely the
// one that was read.
const QHash<QString, QString>& structures()
{
    static const QHash<QString, QString> names{{"dt_stp", Structure::steps},    {"dt_cir", Structure::cycle},
                                               {"dt_pyr", Structure::pyramid},  {"dt_dis", Structure::parallel},
                                               {"dt_cst", Structure::contrast}, {"dt_hie", Structure::centre},
                                               {"dt_pic", Structure::pictures}, {"dt_mat", Structure::parallel}};
    return names;
}

// Line breaks turn into blanks here as well, so a text must be split into lines before.
QString plain(const QString& text)
{
    return text.simplified();
}

bool isPicture(const QString& type)
{
    return type == "nt_picture" || type == "nt_icon";
}

// The node's own text, and those below it one level deeper. A number of its own gives way to the diagram's.
void collect(const QJsonObject& node, int level, DiagramWords::Item& item)
{
    const QString type = node["node_type"].toString();
    if (type == "nt_item_num" || level > deepest)
        return;
    if (isPicture(type) && item.picture.isEmpty())
        item.picture = node["shape_guid"].toString();
    const int before = item.lines.size();
    for (const QString& line : node["text"].toString().split(QRegularExpression("[\\r\\n]")))
        if (const QString text = plain(line); !text.isEmpty())
            item.lines.append({text, level});
    // A node that says nothing takes up no level: the children of a bare group stand where its own
    // text would have stood.
    const int below = item.lines.size() == before ? level : level + 1;
    for (const QJsonValue child : node["children"].toArray())
        collect(child.toObject(), below, item);
}

DiagramWords::Item itemOf(const QJsonObject& node)
{
    DiagramWords::Item item;
    collect(node, 0, item);
    // Title and text stand side by side in the tree.
    const bool isHeaded =
        std::count_if(item.lines.begin(), item.lines.end(), [](auto& line) { return line.level == 0; }) > 1;
    // With more than one line at level 0, the first becomes the title and everything after it
    // moves one deeper: levels 0, 0, 1 become 0, 1, 2.
    for (int i = 1; i < item.lines.size(); ++i)
        item.lines[i].level += isHeaded;
    return item;
}

// An item that stands alone is a centre, and what is below it are its parts.
QVector<DiagramWords::Item> partsOf(const DiagramWords::Item& only)
{
    QVector<DiagramWords::Item> items{{{only.lines.first()}, {}}};
    // The second line sets the level at which parts begin, so there must be at least two lines.
    // Levels 0, 1, 2, 1 give the centre, a part with levels 0 and 1, and a part with level 0. As
    // the second line always opens a part, nothing is added to the centre.
    const int top = only.lines[1].level;
    for (const DiagramWords::Line& line : only.lines.mid(1)) {
        if (line.level <= top)
            items.append(DiagramWords::Item());
        // A later part may stand higher than the second line, as with levels 0, 2, 1; it is held
        // at 0.
        items.last().lines.append({line.text, std::max(0, line.level - top)});
    }
    return items;
}

// A content of nothing but these lines, for the rules that find points.
SlideContent contentOf(const QString& text)
{
    SlideContent content;
    SlideShape shape;
    int start = 0;
    for (const QString& line : text.split(QRegExp("[\\r\\n\\v]"))) {
        if (!line.trimmed().isEmpty()) {
            SlideLine one;
            one.text = line;
            one.start = start;
            // Each leading tab goes one deeper: two tabs give level 3.
            one.level = 1 + line.indexOf(QRegExp("[^\\t]"));
            shape.lines.append(one);
        }
        // Blank lines count too, with 1 for the break that split took away, so start stays a
        // position in the whole text.
        start += line.size() + 1;
    }
    content.shapes.append(shape);
    return content;
}

DiagramWords cut(const QString& text)
{
    const SlideContent content = contentOf(text);
    DiagramWords words;
    if (!content.shapes.first().hasText())
        return words;
    Reading reading;
    reading.items = itemsOf(passagesOf(content, 0));
    // A text that reads as one item is cut at its enumeration or, failing that, into sentences.
    if (reading.items.size() == 1 && !cutAtEnumeration(content, reading))
        reading.items = sentencesOf(content, reading.items.first());
    for (const SlideItem& item : qAsConst(reading.items)) {
        words.items.append(DiagramWords::Item());
        for (const Passage& passage : item.passages()) {
            const bool isHead = !item.heading.isEmpty() && &passage == &item.heading.first();
            words.items.last().lines.append({plain(textOf(content, passage.parts)), isHead ? 0 : passage.level + 1});
        }
        int& first = words.items.last().lines.first().level;
        first = 0;
    }
    // What leads to the points is one of them, so that no word is lost.
    if (!reading.lead.isEmpty())
        words.items.prepend({{{plain(textOf(content, reading.lead)), 0}}, {}});
    return words;
}

// Texts that belong together become one, with a line for each. Where one of them has no place, their own order holds.
QStringList joinedByItems(const QStringList& texts, const QJsonArray& items)
{
    QStringList joined;
    QSet<int> taken;
    for (const QJsonValue item : items) {
        QStringList own;
        for (const QJsonValue number : item.toArray())
            if (const int text = number.toInt(-1); text >= 0 && text < texts.size() && !taken.contains(text)) {
                taken.insert(text);
                own.append(texts[text]);
            }
        if (!own.isEmpty())
            joined.append(own.join(QLatin1Char('\n')));
    }
    // With three texts, [[0,2],[1]] gives two, the first made of texts 0 and 2; [[0,2]] leaves
    // text 1 without a place, so the texts come back as they were. Repeated numbers and those out
    // of range were passed over above.
    return taken.size() == texts.size() ? joined : texts;
}

QJsonObject span(const QString& type, const QString& text, const QJsonArray& children = {})
{
    QJsonObject node{{"node_type", type}, {"text", text}, {"ignore_matched", false}};
    if (!children.isEmpty())
        node.insert("children", children);
    return node;
}

} // namespace

DiagramWords DiagramWords::read(const QJsonObject& document)
{
    QJsonObject diagram = document["root_node"].toObject();
    QJsonArray entries = diagram["children"].toArray();
    if (entries.size() == 1 && entries.at(0)["node_type"] == "nt_diagram") {
        diagram = entries[0].toObject();
        entries = diagram["children"].toArray();
    }
    DiagramWords words;
    // An unknown type gives an empty structure, which leaves the choice to structureOf unless a
    // centre or pictures are found below.
    words.structure = structures().value(diagram["diagram_type"].toString());
    // Only the lower 24 bits count: 255 becomes #0000ff.
    for (const QJsonValue color : document["theme"]["color"].toArray())
        words.colors.append(QString("#%1").arg(color.toInt() & 0xFFFFFF, 6, 16, QChar('0')));
    for (const QJsonValue font : document["theme"]["font"].toArray())
        words.fonts.append(font.toString().left(longestName));
    if (entries.size() == 1) { // a centre and its parts
        const QJsonObject only = entries[0].toObject();
        const QJsonArray parts = only["children"].toArray();
        if (!plain(only["text"].toString()).isEmpty() && parts.size() > 1) {
            words.items.append({{{plain(only["text"].toString()), 0}}, {}});
            words.structure = Structure::centre;
            entries = parts;
        }
    }
    for (int i = 0; i < std::min(entries.size(), mostItems); ++i)
        words.items.append(itemOf(entries[i].toObject()));
    // With no text anywhere the empty items stay, as their number is what emptyDiagramsFor goes
    // by.
    if (words.hasText()) // an item that says nothing has no place beside others
        words.items.erase(
            std::remove_if(words.items.begin(), words.items.end(), [](auto& item) { return item.lines.isEmpty(); }),
            words.items.end());
    // Two lines are just a title and its text; from three on, the first is taken as a centre with
    // parts.
    if (words.items.size() == 1 && words.items.first().lines.size() > 2) {
        words.items = partsOf(words.items.first());
        words.structure = Structure::centre;
    }
    if (words.arePictures())
        words.structure = Structure::pictures;
    return words;
}

DiagramWords DiagramWords::ofTexts(const QStringList& texts, const QJsonArray& items)
{
    QStringList said;
    for (const QString& text : joinedByItems(texts, items))
        if (!text.trimmed().isEmpty())
            said.append(text);
    if (said.size() == 1)
        return cut(said.first());

    DiagramWords words;
    const auto isShort = [](const QString& text) {
        return widthOf(plain(text)) <= shortLine && !text.trimmed().contains(QRegExp("[\\r\\n\\v]"));
    };
    // Pairs need an even number above 2, with each first text short and on one line and the second
    // wider than it; a single exception makes every text an item by itself. Short, long, short,
    // long gives two items.
    const bool arePairs = said.size() % 2 == 0 && said.size() > 2 && [&] {
        for (int i = 0; i < said.size(); i += 2)
            if (!isShort(said[i]) || widthOf(plain(said[i + 1])) <= widthOf(plain(said[i])))
                return false;
        return true;
    }();
    for (int i = 0; i < said.size(); ++i) {
        Item item;
        // Takes the title and steps on to its text, which the even number guarantees. The lines of
        // that text then all get level 1.
        if (arePairs)
            item.lines.append({plain(said[i++]), 0});
        for (const QString& line : said[i].split(QRegExp("[\\r\\n\\v]")))
            if (!line.trimmed().isEmpty())
                item.lines.append({plain(line), item.lines.isEmpty() ? 0 : 1});
        words.items.append(item);
    }
    return words;
}

// The items have no lines, so hasText is false and DiagramMaker uses the design with its samples.
// A negative count gives no items.
DiagramWords DiagramWords::ofCount(int items)
{
    DiagramWords words;
    words.items.resize(std::clamp(items, 0, mostItems));
    return words;
}

// The first of several lines is the title and the rest stand beside it as equals; itemOf puts them
// one deeper again.
QJsonObject DiagramWords::toJson() const
{
    QJsonArray entries;
    for (const Item& item : items) {
        QJsonArray texts;
        for (const Line& line : item.lines)
            texts.append(span(texts.isEmpty() && item.lines.size() > 1 ? "nt_title" : "nt_text", line.text, {}));
        entries.append(QJsonObject{{"node_type", "nt_diagram_item"}, {"children", texts}});
    }
    // dt_seq is not among structures(), so an undecided structure is still empty when it is looked
    // up again in read.
    const QString type = structures().key(structure, "dt_seq");
    const QJsonObject diagram{{"node_type", "nt_diagram"}, {"diagram_type", type}, {"children", entries}};
    return {{"data_describe_type", "dt_diagram"}, {"data_version", "1.0"}, {"root_node", diagram}};
}

bool DiagramWords::hasText() const
{
    return std::any_of(items.begin(), items.end(), [](const Item& item) { return !item.lines.isEmpty(); });
}

bool DiagramWords::arePictures() const
{
    // all_of holds for an empty list, so that case is ruled out first.
    return !items.isEmpty() && !hasText() &&
           std::all_of(items.begin(), items.end(), [](const Item& item) { return !item.picture.isEmpty(); });
}
