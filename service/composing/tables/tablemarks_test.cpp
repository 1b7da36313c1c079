/*
 * Checks which shaded cells TableMarks takes for marks and which for dress. Small tables are drawn
 * as letters, turned into markup and parsed, and what fillAt() gives for each cell is turned back
 * into a letter to compare with the expected drawing.
 */
#include "service/composing/tables/tablemarks.h"

#include <gtest/gtest.h>

// A letter for each cell: '.' is bare, all others are fills. The answer has a letter for each cell that is marked.
static QStringList marksOf(const QStringList& table)
{
    // Read both ways, by letter for the markup and by value for the answer: no two letters may
    // share a colour, and the hex digits have to be capitals.
    static const QHash<QChar, QByteArray> fills{
        {'h', "1F4E79"}, {'p', "E8EEF4"}, {'s', "D5E8C8"}, {'r', "E04030"}, {'y', "FFC000"}};
    QByteArray markup = "<a:tbl>";
    for (const QString& row : table) {
        markup += "<a:tr>";
        for (const QChar cell : row)
            markup += cell == '.' ? QByteArray("<a:tc><a:tcPr/></a:tc>")
                                  : "<a:tc><a:tcPr><a:solidFill><a:srgbClr val=\"" + fills[cell] +
                                        "\"/></a:solidFill></a:tcPr></a:tc>";
        markup += "</a:tr>";
    }
    pugi::xml_document document;
    document.load_string((markup + "</a:tbl>").constData());
    const auto rows = document.child("a:tbl").children("a:tr");
    // One row is the head in each case; the default theme will do, as the fills name no theme
    // colours.
    const TableMarks marks({rows.begin(), rows.end()}, 1, Theme());
    QStringList found;
    for (int row = 0; row < table.size(); ++row) {
        found += QString();
        for (int cell = 0; cell < table[row].size(); ++cell) {
            const QColor fill = marks.fillAt(row, cell);
            found.last() += fill.isValid() ? fills.key(fill.name().mid(1).toUpper().toLatin1()) : QChar('.');
        }
    }
    return found;
}

TEST(TableMarks, areSumsStatesAndTheColumnThatCountsButNoDress)
{
    // Among the stripes, rows 2 and 4 agree, so 'ppp' is dress. Among the sums, the bare row 1
    // shares the turn of rows 3 and 5, so there is no stripe and 'sss' is marked.
    struct {
        QStringList table, marks;
    } const cases[] = {
        {{"hhh", "...", "ppp", "...", "ppp"}, {"...", "...", "...", "...", "..."}},               // stripes
        {{"hhh", "p..", "p..", "p.."}, {"...", "...", "...", "..."}},                             // a first column
        {{"hhh", "...", "...", "sss", "...", "sss"}, {"...", "...", "...", "sss", "...", "sss"}}, // sums
        {{"hhh", "...", "ppp", "...", "ppp", "sss"}, {"...", "...", "...", "...", "...", "sss"}}, // below stripes
        {{"hhhh", "..r.", "..y.", "..r."}, {"....", "..r.", "..y.", "..r."}},                     // states
        {{"hhh", "r..", "y..", "s.."}, {"...", "r..", "y..", "s.."}},                             // from red to green
        {{"..s..", ".....", "....."}, {"..s..", ".....", "....."}},                               // one of the heads
    };
    for (const auto& [table, marks] : cases)
        EXPECT_EQ(marksOf(table), marks) << table.join('/').toStdString();
}
