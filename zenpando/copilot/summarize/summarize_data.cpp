#include "zenpando/copilot/summarize/summarize_data.h"

#include "host/document/shape.h"
#include "host/document/table.h"
#include "host/drawing/charts/categorylabel.h"
#include "host/text/textframe.h"

#include <QRegularExpression>

#include <algorithm>
#include <cmath>

namespace
{

constexpr int mostEntries = 99; // rows, columns, series, values of a series

// What a merged cell says stands in the first of its cells alone.
template<class Visit>
void forEachCell(Table& table, Visit visit)
{
    const int rows = std::min(table.rowCount(), mostEntries), columns = std::min(table.columnCount(), mostEntries);
    for (int row = 1; row <= rows; ++row)
        for (int column = 1; column <= columns; ++column) {
            const CellBlock area = table.mergeArea(row, column);
            const Shape* cell =
                area.firstRow == row - 1 && area.firstColumn == column - 1 ? table.cell(row, column) : nullptr;
            if (!visit(row, cell ? cell->textFrame().textRange().text().trimmed() : QString()))
                return;
        }
}

// As people would say it: percentages as such, and no more than four digits unless they are whole.
QString written(double value, const QString& format)
{
    constexpr int digits = 4;
    if (!std::isfinite(value))
        return {};
    const bool isShare = format.contains('%');
    const double shown = isShare ? value * 100 : value;
    const int whole = shown == 0 ? 1 : int(std::floor(std::log10(std::abs(shown)))) + 1;
    QString text = QString::number(shown, 'f', std::max(0, digits - whole));
    if (text.contains('.'))
        text.remove(QRegularExpression("\\.?0+$"));
    return isShare ? text + '%' : text;
}

QString categoryOf(const chart::Model& model, const chart::Group& group, int index)
{
    const chart::Axis* axis = nullptr;
    for (const QByteArray& id : group.axes)
        if (const chart::Axis* one = model.axis(id); one && one->kind != chart::AxisKind::Value)
            axis = one;
    for (const chart::Series& series : group.series)
        if (const QString label = chart::categoryLabel(series, axis, index); !label.isEmpty())
            return label;
    for (const chart::Series& series : group.series)
        if (index < int(series.x.size()) && std::isfinite(series.x[size_t(index)]))
            return written(series.x[size_t(index)], {});
    return QString::number(index + 1);
}

} // namespace

bool hasTextInTable(const Shape* shape)
{
    bool has = false;
    if (Table* table = shape ? shape->table() : nullptr)
        forEachCell(*table, [&](int, const QString& text) {
            has = !text.isEmpty();
            return !has;
        });
    return has;
}

QList<QStringList> tableRows(const Shape* shape)
{
    QList<QStringList> rows;
    if (!hasTextInTable(shape))
        return rows;
    forEachCell(*shape->table(), [&](int row, const QString& text) {
        if (rows.size() < row)
            rows.append(QStringList());
        rows.last().append(text);
        return true;
    });
    return rows;
}

QList<QStringList> chartRows(const Shape* shape)
{
    const package::Part* part = shape ? chart::partOf(*shape) : nullptr;
    if (!part)
        return {};
    const chart::Model model = chart::Model::read(*part);
    QStringList head{QStringLiteral("类别")};
    QList<QStringList> rows; // below the head
    for (const chart::Group& group : model.groups) {
        // Each value keeps its place. Groups share the rows of their categories.
        size_t count = 0;
        for (const chart::Series& series : group.series)
            count = std::max(count, series.values.size());
        QVector<int> places;
        for (int i = 0; i < std::min(int(count), mostEntries); ++i) {
            const QString category = categoryOf(model, group, i);
            int place = 0;
            while (place < rows.size() && (rows[place].first() != category || places.contains(place)))
                ++place;
            if (place == rows.size())
                rows.append({category});
            places.append(place);
        }
        for (int i = 0; i < std::min(int(group.series.size()), mostEntries); ++i) {
            const chart::Series& series = group.series[size_t(i)];
            for (int value = 0; value < places.size(); ++value) {
                QStringList& row = rows[places[value]];
                while (row.size() < head.size())
                    row.append(QString());
                row.append(value < int(series.values.size()) ? written(series.values[size_t(value)], series.format)
                                                             : QString());
            }
            head.append(series.name);
        }
    }
    for (QStringList& row : rows)
        while (row.size() < head.size())
            row.append(QString());
    const bool hasValue = std::any_of(rows.begin(), rows.end(), [](const QStringList& row) {
        return std::any_of(row.begin() + 1, row.end(), [](const QString& text) { return !text.isEmpty(); });
    });
    if (!hasValue)
        return {};
    rows.prepend(head);
    return rows;
}
