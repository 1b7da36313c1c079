// What bringing a table into form costs beside laying out its texts once.
#include "bench/bench.h"
#include "host/document/table.h"
#include "host/testing/deck.h"
#include "host/text/textbody.h"
#include "zenpando/table/fit/ktablefitcontext.h"

using namespace bench;

namespace
{

// Times fitTableStructure on a table of 30 × 10 cells against laying out the text of each cell
// once. file makes the table once as bytes, and onTable loads them anew for each run, off the
// clock, since a second go on the same table would find it tidied already.
QByteArray file()
{
    constexpr int rows = 30;
    constexpr int columns = 10;
    const QStringList texts{"Lamp", "12.50", "What one can say of lamps in a few words", "Oak", "台灯和椅子"};
    const Deck deck = ::deck().slide();
    const Table& table = *deck.on(1).shapes().addTable(rows, columns, 20, 60, 900, 400)->table();
    // Steps of 7 through five texts take 0, 2, 4, 1, 3, so all five come up before one returns. As
    // ten columns are twice five, a column holds the same text from top to bottom.
    for (int i = 0; i < rows * columns; ++i)
        table.cell(i / columns + 1, i % columns + 1)->textFrame().textRange().setText(texts[i * 7 % texts.size()]);
    return deck.saved();
}

void measure()
{
    const QByteArray bytes = file();
    const auto onTable = [&](const std::function<void(Shape&)>& work) {
        const Deck deck = deckFrom(bytes);
        Shape& shape = deck.shape(1, 1);
        return milliseconds([&] { work(shape); });
    };
    const auto tidy = [](Shape& shape) { KTableFitContext().fitTableStructure(&shape); };
    const auto layOut = [](Shape& shape) {
        const Table& table = *shape.table();
        for (int row = 1; row <= table.rowCount(); ++row)
            for (int column = 1; column <= table.columnCount(); ++column)
                table.cell(row, column)->textFrame().body()->layout();
    };
    print("tidying 30 x 10 cells / laying out their texts",
          compare(
              7, [&] { return onTable(tidy); }, [&] { return onTable(layOut); }),
          200);
}

const Topic topic("tidying", measure);

} // namespace
