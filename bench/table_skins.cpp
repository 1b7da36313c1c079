// How the cost of a skin grows with the table.
#include "bench/bench.h"
#include "host/document/table.h"
#include "host/testing/deck.h"
#include "zenpando/table/skin/ktableskin.h"
#include "zenpando/table/skin/stated_style.h"

using namespace bench;

namespace
{

// Times KTableSkin::changeSkin on a table of 100 × 10 cells against one of 10 × 10. table makes
// both once as saved bytes, with their style already stated, and paint loads a new deck from them
// for each run, so that no skin is laid over an earlier one and loading stays off the clock. A
// cost that grew just with the cells would give a ratio of 10.
QByteArray table(int rows, int columns)
{
    const Deck deck = ::deck().slide();
    const Table& table = *deck.on(1).shapes().addTable(rows, columns, 20, 60, 900, 400)->table();
    // Fills row by row: with 10 columns, i = 23 goes to row 3, column 4.
    for (int i = 0; i < rows * columns; ++i)
        table.cell(i / columns + 1, i % columns + 1)->textFrame().textRange().setText(QString::number(i));
    stateTableStyle(*deck.shape(1, 1).table()); // as the first skin leaves it
    return deck.saved();
}

void measure()
{
    const QByteArray small = table(10, 10);
    const QByteArray large = table(100, 10);
    const auto paint = [](const QByteArray& file) {
        const Deck deck = deckFrom(file);
        return milliseconds([&] { KTableSkin::changeSkin(&deck.shape(1, 1), 3, KTableSkin::greyPalette); });
    };
    print("a skin on 1,000 cells / on 100",
          compare(
              9, [&] { return paint(large); }, [&] { return paint(small); }),
          12);
}

const Topic topic("skins", measure);

} // namespace
