/*
 * Cuts an answer of the assistant into titled sections, keeps a few of them, and builds the trees
 * for a page and a diagram. parseInsight tries three rules, from the most marked form to the
 * loosest, and hands the first usable result to selectInferences, which also replaces the titles;
 * buildInsightDiagram takes such sections. buildSummaryPage works apart from this, on a recognized
 * page. describeTable turns rows into text with the help of joinLimited.
 */
#include "zenpando/copilot/summarize/insight.h"

#include "zenpando/document/commontree/diagrams.h"
#include "zenpando/document/commontree/pictures.h"
#include "zenpando/document/commontree/spans.h"

#include <algorithm>
#include <climits>

using namespace beautify_common_data;

namespace
{

// Compared with a section's text without its title; a single longer section makes selectInferences
// prefer the short ones.
constexpr int longSection = 100; // letters
constexpr int keptSections = 2;
constexpr int mostSections = 3;
const QChar fullColon(0xFF1A);

// 【Title】：text, and what follows up to the next one.
QList<TextSection> byBrackets(const QStringList& lines)
{
    QList<TextSection> sections;
    for (const QString& raw : lines) {
        const QString line = trimInvisible(raw);
        if (line.isEmpty())
            continue;
        if (!line.startsWith(u'【')) {
            if (!sections.isEmpty())
                sections.last().lines.append(line);
            continue;
        }
        const int end = line.indexOf(u'】');
        if (end < 0)
            continue;
        QString rest = line.mid(end + 1);
        if (rest.startsWith(fullColon))
            rest.remove(0, 1);
        // 【AB】：CD has end 3, so the title is mid(1, 2), AB, and the text is CD. With nothing after
        // the bracket the list starts empty, and the next lines fill it.
        sections.append({line.mid(1, end - 1), rest.isEmpty() ? QStringList() : QStringList(rest)});
    }
    return sections;
}

// 1. Title：text
QList<TextSection> byNumbers(const QStringList& lines)
{
    QList<TextSection> sections;
    for (const QString& raw : lines) {
        const QString line = raw.trimmed();
        if (line.isEmpty())
            continue;
        if (!line[0].isDigit()) {
            if (!sections.isEmpty())
                sections.last().lines.append(line);
            continue;
        }
        const int point = line.indexOf('.');
        const QString rest = point < 0 ? QString() : line.mid(point + 1);
        if (rest.isEmpty())
            continue;
        // In A：B the colon is at 1 of 3 letters and both parts are kept; ：B and A： lack one and
        // are dropped. A text without a colon gets a counted title, 结论1 for the first section.
        const int colon = rest.indexOf(fullColon);
        if (colon < 0)
            sections.append({QStringLiteral("结论%1").arg(sections.size() + 1), {rest}});
        else if (colon > 0 && colon + 1 < rest.size())
            sections.append({rest.left(colon), {rest.mid(colon + 1)}});
    }
    return sections;
}

// Title：text
QList<TextSection> byColons(const QStringList& lines)
{
    QList<TextSection> sections;
    for (const QString& raw : lines) {
        const QString line = raw.trimmed();
        const int colon = line.indexOf(fullColon);
        // Lines without a colon are dropped, not added to the section before, so sections have one
        // line here.
        if (colon > 0 && colon + 1 < line.size())
            sections.append({line.left(colon), {line.mid(colon + 1)}});
    }
    return sections;
}

bool isUsable(const QList<TextSection>& sections)
{
    return sections.size() >= 2 && std::none_of(sections.begin(), sections.end(), [](const TextSection& section) {
               return section.title.isEmpty() && section.lines.isEmpty();
           });
}

template<class Node>
std::unique_ptr<Node> copyOf(const TreeNodeBase& source)
{
    // The copy holds what toJson writes and fromJson reads, nothing else. Node must be the real
    // type of source.
    QJsonObject json;
    source.toJson(json);
    auto copy = std::make_unique<Node>();
    copy->fromJson(json);
    return copy;
}

NodePtr copyOfNode(const TreeNodeBase& source)
{
    switch (source.nodeType()) {
    case NodeType::Title:
        return copyOf<Title>(source);
    case NodeType::Table:
        return copyOf<beautify_common_data::Table>(source);
    case NodeType::Chart:
        return copyOf<beautify_common_data::Chart>(source);
    default:
        return nullptr;
    }
}

// Page order decides, not the order of types: a chart before a table is the one found. It looks at
// direct children alone, and the page keeps ownership.
const TreeNodeBase* firstOf(const Page& page, std::initializer_list<NodeType> types)
{
    for (const NodePtr& child : page.children())
        if (std::find(types.begin(), types.end(), child->nodeType()) != types.end())
            return child.get();
    return nullptr;
}

} // namespace

int TextSection::length() const
{
    int length = 0;
    for (const QString& line : lines)
        length += line.size();
    return length;
}

QString joinLimited(const QStringList& items, const QString& separator, int limit)
{
    QString joined = items.value(0);
    for (int i = 1; i < items.size(); ++i) {
        // An empty cell would put two separators together and look like the "||" between the rows
        // of describeTable: a, empty, b becomes a| |b.
        const QString item = items[i].isEmpty() ? QStringLiteral(" ") : items[i];
        // The first item that doesn't fit ends the text, even if a later one is shorter. The new
        // separator isn't counted: with limit 6, abc and def pass as 3 + 3.
        if (item.size() + joined.size() > limit)
            break;
        joined += separator + item;
    }
    return joined;
}

QString describeTable(const QList<QStringList>& rows, int limit)
{
    QStringList texts;
    for (QStringList row : rows) {
        row.replaceInStrings("|", "/"); // it would begin another cell
        // A row is joined without a limit, so the one below drops whole rows: {a, b} and {c|d, e}
        // give a|b||c/d|e.
        texts.append(joinLimited(row, "|", INT_MAX));
    }
    return joinLimited(texts, "||", limit);
}

// A zero-width character before 【 would hide the bracket from startsWith, and trimmed() doesn't
// remove it. Such characters between shown letters stay.
QString trimInvisible(const QString& text)
{
    static const QString invisible(QStringLiteral("\u200B\u200C\u200D\uFEFF\u200E\u200F\u2028\u2029\u2011"));
    const auto isShown = [](QChar letter) { return !letter.isSpace() && !invisible.contains(letter); };
    const auto begin = std::find_if(text.begin(), text.end(), isShown);
    const auto end = std::find_if(text.rbegin(), std::make_reverse_iterator(begin), isShown).base();
    return text.mid(int(begin - text.begin()), int(end - begin));
}

QList<TextSection> parseInsight(const QString& answer)
{
    const QStringList lines = answer.split('\n');
    // The order matters: byColons would accept numbered lines with colons as well, but lose the
    // lines that follow them.
    for (const auto rule : {byBrackets, byNumbers, byColons})
        if (const QList<TextSection> sections = rule(lines); isUsable(sections))
            return selectInferences(sections, keptSections, mostSections);
    return {};
}

QList<TextSection> selectInferences(const QList<TextSection>& sections, int keep, int maxCount)
{
    QList<TextSection> kept = sections.mid(0, maxCount);
    const bool hasLong = std::any_of(sections.begin(), sections.end(),
                                     [](const TextSection& section) { return section.length() > longSection; });
    if (hasLong && sections.size() > keep) {
        QList<int> places;
        for (int i = 0; i < sections.size(); ++i)
            places.append(i);
        // Lengths 120, 30, 50, 40 with keep 2 give the places 1, 3, 2, 0, cut to 1, 3. The stable
        // sort prefers the earlier of two equals, and sorting the places again restores the order
        // of the answer.
        std::stable_sort(places.begin(), places.end(),
                         [&](int a, int b) { return sections[a].length() < sections[b].length(); });
        places = places.mid(0, keep);
        std::sort(places.begin(), places.end());
        kept.clear();
        for (const int place : places)
            kept.append(sections[place]);
    }
    // Numbered after the choice, so the titles run from 1 without gaps; the parsed ones are lost.
    for (int i = 0; i < kept.size(); ++i)
        kept[i].title = QStringLiteral("推论%1").arg(i + 1);
    return kept;
}

std::unique_ptr<Page> buildSummaryPage(const Page& recognized)
{
    auto page = std::make_unique<Page>();
    page->type = recognized.type;
    page->width = recognized.width;
    page->height = recognized.height;
    page->attachmentId = recognized.attachmentId;
    if (const TreeNodeBase* object = firstOf(recognized, {NodeType::Table, NodeType::Chart}))
        page->addChild(copyOfNode(*object));
    const TreeNodeBase* title = firstOf(recognized, {NodeType::Title});
    // A title is added in either case, an empty one if none was recognized; without a table or
    // chart it is the only child.
    page->addChild(title ? copyOfNode(*title) : std::make_unique<Title>());
    return page;
}

std::unique_ptr<Diagram> buildInsightDiagram(const QList<TextSection>& sections)
{
    const auto span = [](const QString& text) {
        auto node = std::make_unique<Span>();
        node->text = text;
        return node;
    };
    // Two levels: a title, with its lines as children. No sections give an empty diagram, not
    // null.
    auto diagram = std::make_unique<Diagram>();
    for (const TextSection& section : sections) {
        auto entry = span(section.title);
        for (const QString& line : section.lines)
            entry->addChild(span(line));
        diagram->addChild(std::move(entry));
    }
    return diagram;
}
