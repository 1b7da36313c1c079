// What it costs to offer a summary of a table, and to make one in a long deck.
#include "bench/bench.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/document/table.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "zenpando/copilot/summarize/toast/kxpandocopilottoastbase.h"

using namespace bench;

namespace
{

// Measures the command SmartSummarizeTable in a window: its update with a table of 99 × 99 cells
// selected against one of 2 × 2, and its whole run in a deck of 500 slides against one of 5.
// Application brings the presentation to the wished length and keeps slide 2, where addTable sets
// the tables. A run is taken as done when the count of slides has gone up, and is then undone, so
// that the same deck can be used again.
constexpr int Long = 60000; // ms

class Application : public HostFixture
{
public:
    explicit Application(int slides)
    {
        // New slides go in at place 2, so m_slide is the one added last. Ask for at least 2
        // slides, as the constructor then reads item 2.
        while (presentation().slides().count() < slides)
            presentation().slides().add(2, LayoutTitleOnly);
        m_slide = presentation().slides().item(2);
    }
    void TestBody() override {}

    Shape* addTable(int side)
    {
        Shape* table = m_slide->shapes().addTable(side, side, 60, 160, 800, 300);
        table->table()->editCells({0, side, 0, side},
                                  [](Shape& cell) { return cell.textFrame().textRange().setText("7"); });
        return table;
    }

    double offering(Shape* table)
    {
        // Selected before the clock starts, so that the loop times the command's update and not
        // the change of selection.
        presentation().selection().setShapes(ShapeRange({table}));
        KCommand* command = window().commands()->command("SmartSummarizeTable");
        return milliseconds([&] {
            for (int i = 0; i < 100; ++i)
                command->update();
        });
    }

    double summarizing(Shape* table)
    {
        presentation().selection().setShapes(ShapeRange({table}));
        // Counted before the trigger. A count taken afterwards could already hold the new slide,
        // and the wait would then run for its full time.
        const int slides = presentation().slides().count();
        const double time = milliseconds([&] {
            window().commands()->command("SmartSummarizeTable")->trigger();
            waitUntil([&] { return presentation().slides().count() > slides; }, Long);
        });
        // Nothing need be found here: findChild gives null if there is no toast, and deleting null
        // does nothing.
        delete window().findChild<KxPandoCopilotToastBase*>();
        presentation().transactionTool().undo();
        idle();
        return time;
    }

private:
    _Slide* m_slide;
};

void fillWithFigures(Shape& table)
{
    const QList<QStringList> rows{{"Month", "Peas"}, {"June", "42"}, {"July", "118"}, {"August", "176"}};
    // Cells count from 1 and the lists from 0, so 118 in rows[2][1] goes to cell(3, 2). The table
    // needs at least 4 rows and 2 columns; in one of 4 × 4 the last two columns keep their 7.
    for (int row = 0; row < rows.size(); ++row)
        for (int column = 0; column < 2; ++column)
            table.table()->cell(row + 1, column + 1)->textFrame().textRange().setText(rows[row][column]);
}

void measure()
{
    {
        // The block ends the life of this Application before summarizing makes its own.
        Application application(3);
        Shape *large = application.addTable(99), *small = application.addTable(2);
        print("offering a summary of a table of 99 × 99 cells / of 2 × 2",
              compare(
                  9, [&] { return application.offering(large); }, [&] { return application.offering(small); }),
              2);
    }
    const auto summarizing = [](int slides) {
        Application application(slides);
        Shape* table = application.addTable(4);
        fillWithFigures(*table);
        application.summarizing(table); // the service starts its painters
        return application.summarizing(table);
    };
    print("a summary in a deck of 500 slides / in one of 5",
          compare(
              3, [&] { return summarizing(500); }, [&] { return summarizing(5); }),
          1.5);
}

const Topic topic("summaries", measure);

} // namespace
