// The words of a summary: the table as the assistant is told of it, and the assistant's answer as short sections, which
// stand in the tree of the slide that is to be made.
#pragma once

#include <QList>
#include <QStringList>

#include <memory>

namespace beautify_common_data
{
class Diagram;
class Page;
} // namespace beautify_common_data

struct TextSection {
    QString title;
    QStringList lines;

    int length() const; // of its lines
};

// The items as far as they fit; the first always stays whole.
QString joinLimited(const QStringList& items, const QString& separator, int limit);
// "|" stands between cells, "||" between rows.
QString describeTable(const QList<QStringList>& rows, int limit);

QString trimInvisible(const QString& text); // white space, and signs that show nothing
// Empty when the answer has no two sections.
QList<TextSection> parseInsight(const QString& answer);
// So many at most; fewer, the shortest ones, when one of them is long. They get numbers in place of their titles.
QList<TextSection> selectInferences(const QList<TextSection>& sections, int keep, int maxCount);

// The page's table or chart, and its title.
std::unique_ptr<beautify_common_data::Page> buildSummaryPage(const beautify_common_data::Page& recognized);
std::unique_ptr<beautify_common_data::Diagram> buildInsightDiagram(const QList<TextSection>& sections);
