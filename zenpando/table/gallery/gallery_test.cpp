/*
 * Tests the ways in which new tables get onto a slide: the size grid, the online gallery, the
 * place that is chosen for them, and downloads that fail. The fixture holds the insert command of
 * the main window and opens the gallery page for the tests that need it. Success and failure are
 * told mostly by the count of undo steps: an insertion must add exactly one, a failure none.
 */
#include "zenpando/document/base/active_document.h"
#include "zenpando/table/gallery/kxinserttablecommanddataservice.h"
#include "zenpando/table/gallery/kxpandoonlinegallerytablecommand.h"
#include "zenpando/table/gallery/kxpandowidetablegallerymodel.h"
#include "zenpando/table/gallery/new_table_place.h"
#include "zenpando/web/pagescripts_test.h"

#include "host/document/pagesetup.h"
#include "host/document/table.h"
#include "host/shell/hostcommands.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kpopupwidget.h"
#include "host/shell/repeataction.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "host/testing/httpresponder.h"

#include <QCryptographicHash>

using namespace BEAUTIFYDOCUMENT;

namespace
{

class TableGalleries : public HostFixture
{
protected:
    TableGalleries()
        : command(qobject_cast<KxPandoOnlineGalleryTableCommand*>(window().commands()->command("InsertTable")))
    {
    }

    _Slide& slide(int number) const { return *getActivePresentationSlide(number); }
    // Items count from 1, and the tests rely on a new table being the last shape of its slide.
    Shape* lastShape(int number) const { return slide(number).shapes().item(slide(number).shapes().count()); }

    // Opens the gallery and waits for its designed tables.
    KxWebViewContainer* openPage()
    {
        KPopupWidget* popup = KPopupWidget::showCommand(*command, window());
        auto* page = popup ? popup->findChild<KxWebViewContainer*>() : nullptr;
        // The page's script can be ready before the tiles are there, so both are awaited. Null
        // when the popup, the page or its tiles don't come.
        const bool isReady = page && waitUntil([&] {
                                 return page->isScriptReady() &&
                                        runInPage(*page, "document.querySelector('#tables .tile') !== null").toBool();
                             });
        return isReady ? page : nullptr;
    }

    KxPandoOnlineGalleryTableCommand* command;
};

} // namespace

TEST_F(TableGalleries, gridInsertsTheSizeThatWasPointedAt)
{
    ASSERT_TRUE(command);
    KGalleryAbstractModel& grid = *command->model();
    grid.prepareItems();
    const auto* header = qobject_cast<TableGridHeader*>(grid.element(0));
    const struct {
        int row;
        int column;
        quint32 packed;
        // The packed size has the columns in the upper 16 bits and the rows in the lower ones: 3
        // rows and 5 columns give 5 * 65536 + 3 = 327683.
        const char* title;
    } cases[] = {{0, 0, 65537, " 1 * 1 Table"}, {2, 4, 327683, " 3 * 5 Table"}, {7, 23, 1572872, " 8 * 24 Table"}};
    for (const auto& one : cases) {
        // Element 0 is the header, so the cells start at 1 and run row by row.
        const int index = 1 + one.row * KxPandoWideTableGalleryModel::Columns + one.column;
        const int steps = presentation().transactionTool().undoCount();
        emit grid.indexHovered(index);
        EXPECT_EQ(header->text(), one.title);
        emit grid.indexClicked(index);
        QVariant size;
        EXPECT_EQ(command->namedValue("tableSize", size), S_OK);
        EXPECT_EQ(size.toUInt(), one.packed);
        // Inserting must be a single undo step, however much it does inside.
        ASSERT_EQ(presentation().transactionTool().undoCount(), steps + 1);
        Shape* table = lastShape(getCurrentSlideIndex());
        ASSERT_TRUE(table->table());
        EXPECT_EQ(table->table()->rowCount(), one.row + 1);
        EXPECT_EQ(table->table()->columnCount(), one.column + 1);
        EXPECT_TRUE(QRectF({}, slide(1).size()).contains(table->frame()));
    }
    // An index of -1 means that the pointer has left the grid, and the header goes back to its
    // general title.
    emit grid.indexHovered(-1);
    EXPECT_EQ(header->text(), "Insert Table");
    const int steps = presentation().transactionTool().undoCount();
    emit grid.indexClicked(0); // the header
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps);
}

TEST_F(TableGalleries, designedTablesFindTheirSlideAndCanBeRepeated)
{
    slide(2).select();
    KxWebViewContainer* page = openPage();
    ASSERT_TRUE(page);
    const int steps = presentation().transactionTool().undoCount();
    runInPage(*page, "document.querySelector('#tables .tile').click()");
    // The table must still land on slide 2, where it was asked for, and not on the one that is
    // shown when the file arrives.
    slide(3).select(); // while the file is on its way
    ASSERT_TRUE(waitUntil([&] { return presentation().transactionTool().undoCount() > steps; }));
    idle();
    EXPECT_TRUE(lastShape(2)->table());
    // The inserted table must not carry tags over from its file.
    EXPECT_EQ(lastShape(2)->tags().count(), 0);
    EXPECT_EQ(presentation().transactionTool().undoName(), "Insert Table");

    slide(3).select();
    KCommand* repeat = commandNamed(window(), "Repeat");
    repeat->trigger();
    // Each repetition works on the current slide and is a step of its own, so with the first
    // insertion there are three. The second table must not cover the first exactly, which the
    // frames show below.
    repeat->trigger();
    ASSERT_EQ(presentation().transactionTool().undoCount(), steps + 3);
    ASSERT_TRUE(lastShape(3)->table());
    EXPECT_NE(lastShape(3)->frame(), slide(3).shapes().item(slide(3).shapes().count() - 1)->frame());

    lastShape(3)->remove();
    presentation().transactionTool().undo();
    // After the undo, no insertion may be left that Repeat could run again.
    EXPECT_FALSE(GetRedoRepeatInfo().canRepeat());

    // The gallery keeps its page, which was hidden when the first table came.
    page = openPage();
    ASSERT_TRUE(page);
    const int before = presentation().transactionTool().undoCount();
    runInPage(*page, "document.querySelector('#tables .tile').click()");
    EXPECT_TRUE(waitUntil([&] { return presentation().transactionTool().undoCount() > before; }));
    idle();
}

TEST_F(TableGalleries, largeTablesStayOnFullSmallSlides)
{
    ASSERT_EQ(presentation().pageSetup().setSize(720, 405), S_OK);
    ASSERT_TRUE(slide(2).shapes().addShape("rect", 0, 0, 720, 405));
    // The wanted place is 800 wide on a slide of 720, and a rectangle covers the whole slide, so
    // no free spot exists. The place must still come out inside the slide and centred across.
    const QRectF place = placeForNewTable(slide(2), {80, 140, 800, 240});
    EXPECT_TRUE(QRectF(0, 0, 720, 405).contains(place)) << place.left() << ' ' << place.width();
    EXPECT_NEAR(place.center().x(), 360, 0.1);
}

TEST_F(TableGalleries, damagedFilesEndWithoutAStep)
{
    HttpResponder files;
    const QByteArray noDeck = "no presentation";
    const Deck empty = deck().slide();
    files.answers["/damaged.pptx"] = {200, noDeck};
    files.answers["/empty.pptx"] = {200, empty.saved()};
    files.answers["/other.pptx"] = {200, "another file"};
    const auto md5Of = [](const QByteArray& bytes) {
        return QString::fromLatin1(QCryptographicHash::hash(bytes, QCryptographicHash::Md5).toHex());
    };
    kxInsertTableCommandDataService service;
    int ends = 0;
    // Only failures are counted, from either signal. A success adds 0, so the wait below would run
    // out.
    QObject::connect(&service, &kxInsertTableCommandDataService::applyTemplteFinish, [&](bool ok) { ends += !ok; });
    QObject::connect(&service, &kxInsertTableCommandDataService::downloadTemplateFailed, [&] { ++ends; });
    const int steps = presentation().transactionTool().undoCount();
    // The four ways to fail: the right sum but no presentation, a presentation without a table, a
    // sum that doesn't match the bytes, and a file that the server doesn't have.
    const QPair<QString, QString> requests[] = {{"/damaged.pptx", md5Of(noDeck)},
                                                {"/empty.pptx", md5Of(files.answers["/empty.pptx"].body)},
                                                {"/other.pptx", md5Of("the right one")},
                                                {"/missing.pptx", md5Of("none")}};
    for (int i = 0; i < 4; ++i) {
        ASSERT_TRUE(service.requestTableUnit(files.url(requests[i].first), requests[i].second, {}, nullptr));
        // Waiting for each end before the next request keeps them apart, and the exact count shows
        // that none has reported twice by then.
        EXPECT_TRUE(waitUntil([&] { return ends == i + 1; })) << requests[i].first.toStdString();
    }
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps);
    EXPECT_FALSE(GetRedoRepeatInfo().canRepeat());
    // Without an address the request is refused at once, through the result and not through a
    // signal.
    EXPECT_FALSE(service.requestTableUnit({}, {}, {}, nullptr));
}
