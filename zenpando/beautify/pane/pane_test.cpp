// The pane as a person meets it: the button, the offers, what closes it, and a service that fails.
#include "host/document/application.h"
#include "host/drawing/slidepainter.h"
#include "host/shell/kcommand.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxsubwindow.h"
#include "host/shell/kxview.h"
#include "host/shell/noteswidget.h"
#include "zenpando/beautify/info/widgets/kxsmartbeautifypreviewwidget.h"
#include "zenpando/beautify/pane/controller/kxrunnercontroller.h"
#include "zenpando/beautify/pane/kxsmartbeautifycustompane.h"
#include "zenpando/beautify/pane/kxsmartbeautifypane.h"
#include "zenpando/beautify/pane/kxsplitterwebwidget.h"
#include "zenpando/beautify/pane/talk_test.h"
#include "zenpando/web/pagescripts_test.h"

#include <QLabel>
#include <QMouseEvent>
#include <QPushButton>

namespace
{

constexpr int Long = 90000; // ms
const QString TaskPath = "/proxy/orvik/api/service/task/applysmartlayout";
const QString VoucherPath = "/proxy/quibo-beautify/beautify/v1/download/pomra_simpleeasy";
const QString UploadPath = "/proxy/orvik/api/zr4/api/nimbra/zr4/object/upload";

// Gives an invalid value while there is no owner, no page or no script engine yet. That reads as
// false or as an empty string, so a wait can start before the page is there.
QVariant inPageOf(const QWidget* owner, const QString& script)
{
    const auto* page = owner ? owner->findChild<KxWebViewContainer*>() : nullptr;
    return page && page->isScriptReady() ? runInPage(*page, script) : QVariant();
}

bool shows(const QWidget* owner, const QString& selector)
{
    // An element that isn't rendered has no rectangles, and a missing one gives undefined, which
    // isn't above 0. The backticks let a selector contain quotes of either kind.
    return inPageOf(owner, QString("document.querySelector(`%1`)?.getClientRects().length > 0").arg(selector)).toBool();
}

testing::AssertionResult comesToShow(const QWidget* owner, const QString& selector)
{
    if (waitUntil([&] { return shows(owner, selector); }, Long))
        return testing::AssertionSuccess();
    // The page's text goes into the message, to tell what it showed instead.
    return testing::AssertionFailure() << qPrintable(selector + " in " +
                                                     inPageOf(owner, "document.body.innerText").toString());
}

// A failed assertion leaves only this helper, not the test that called it.
void clickIn(const QWidget* owner, const QString& selector)
{
    ASSERT_TRUE(comesToShow(owner, selector));
    // The click runs from a timer after the script has returned, so what it sets off doesn't run
    // inside this call.
    inPageOf(owner, QString("setTimeout(() => document.querySelector(`%1`).click())").arg(selector));
}

// Of a colour's 255 steps, on average.
double difference(const QImage& first, const QImage& second)
{
    // Both pictures shrink to 64 by 36, so that different sizes can be compared and fine
    // differences at edges average out.
    const auto small = [](const QImage& image) {
        return image.scaled(64, 36, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    };
    const QImage one = small(first);
    const QImage other = small(second);
    double sum = 0;
    for (int y = 0; y < one.height(); ++y)
        for (int x = 0; x < one.width(); ++x)
            sum += std::abs(qGray(one.pixel(x, y)) - qGray(other.pixel(x, y)));
    // If half of the pixels differ by 10 and the rest not at all, this gives 5.
    return sum / (one.width() * one.height());
}

} // namespace

class Pane : public TalkFixture
{
protected:
    // A small window has few tiles in sight, which is quicker.
    Pane() { window().resize(900, 700); }

    KxSubWindow& document() const { return *window().currentSubWindow()->content(); }
    // Null until the button is first pressed. After that the same pane is found while it is
    // closed, too.
    KxSmartBeautifyPane* pane() const { return document().findChild<KxSmartBeautifyPane*>(); }
    void pressBeautify() { window().commands()->command("SmartBeautify")->trigger(); }
    void click(const QString& selector) const { clickIn(pane(), selector); }
    testing::AssertionResult offersCome() const { return comesToShow(pane(), ".offer.ready"); }
    bool closes() const
    {
        // A closed pane is hidden, not destroyed, and the notes have to be back as well.
        return waitUntil([&] { return pane()->isHidden() && document().areNotesVisible(); }, Long);
    }

    // The number counts from 1, as nth-child does. The selected mark is taken as the sign that the
    // offer has been applied.
    void apply(int number)
    {
        const QString tile = QString(".offer:nth-child(%1)").arg(number);
        click(tile + ".ready");
        ASSERT_TRUE(comesToShow(pane(), tile + "[aria-selected=true]"));
    }

    // Calls a slot as the page's own script would and waits for the answer. The arguments are
    // script text, so {step: 5} needs no quotes. The pane and its page must exist already.
    QString ask(const QString& slot, const QString& arguments = "{}") const
    {
        return awaitInPage(*pane()->findChild<KxWebViewContainer*>(),
                           QString("host.call('%1', %2)").arg(slot, arguments));
    }

    // Saves to memory and splits the result into parts, so two states of the presentation can be
    // compared as a whole.
    QMap<QString, QByteArray> file() const
    {
        QByteArray bytes;
        presentation().saveToBytes(bytes);
        return partsOf(bytes);
    }
};

TEST_F(Pane, threeOffersInARowAndTheOriginalAgain)
{
    typeTitle("My own");
    idle();
    const auto before = file();
    const int notesHeight = document().findChild<NotesWidget*>()->height();
    pressBeautify();
    EXPECT_FALSE(document().areNotesVisible());
    // Each offer is applied over the one before, without closing the pane in between.
    for (const int number : {1, 2, 3})
        ASSERT_NO_FATAL_FAILURE(apply(number));
    EXPECT_FALSE(file() == before);
    // One upload of the user's slide has to serve all three.
    EXPECT_EQ(seen(UploadPath).size(), 1);

    window().commands()->command("Undo")->trigger();
    // The host's own undo goes from the third offer to the second, and the mark in the page must
    // follow.
    EXPECT_TRUE(comesToShow(pane(), ".offer:nth-child(2)[aria-selected=true]"));
    // Closing and opening again mustn't lose what was applied: the original can still be chosen.
    pressBeautify();
    ASSERT_TRUE(closes());
    pressBeautify();
    click("#original:enabled");
    EXPECT_TRUE(comesToShow(pane(), "#original:disabled"));
    EXPECT_FALSE(shows(pane(), ".offer[aria-selected=true]"));
    // More steps than are left to undo. The typed title must survive, so undoing has to stop where
    // the pane's own work began.
    ask("undoApply", "{step: 5}");
    EXPECT_TRUE(file() == before);
    // A negative step redoes. Nine are more than the three applied, so this ends at the third
    // offer.
    ask("undoApply", "{step: -9}");
    EXPECT_TRUE(comesToShow(pane(), ".offer:nth-child(3)[aria-selected=true]"));
    // The reopened pane must use the first recognition again.
    EXPECT_EQ(seen(RecognitionPath).size(), 1);

    click("#close");
    ASSERT_TRUE(closes());
    EXPECT_TRUE(waitUntil([&] { return document().findChild<NotesWidget*>()->height() == notesHeight; }));
    // Once by the button and once by the page's own close control.
    EXPECT_EQ(events.count("zq_sm_pane_close"), 2);
    EXPECT_TRUE(events.contains("zq_smtwo_time_all"));
}

TEST_F(Pane, tilePreviewAndSlideAreOnePictureAndALookBringsOneMaster)
{
    QString look;
    const int designs = presentation().designs().count();
    for (const int number : {int(PhotoSlide), int(PointsSlide)}) {
        slide(number).select();
        // Selecting another slide closes the pane; in the first round there is none yet.
        ASSERT_TRUE(!pane() || closes());
        pressBeautify();
        ASSERT_TRUE(offersCome());
        // The neighbour's look comes first.
        const QString wanted = look.isEmpty() ? ":not([data-look=own])" : "[data-look=" + look + "]";
        ASSERT_TRUE(comesToShow(pane(), ".offer.ready" + wanted));
        const QString tile = QString("document.querySelector('.offer.ready%1')").arg(wanted);
        // Kept in the page's window object, so that the scripts below act on this same tile.
        look = inPageOf(pane(), "(window.tile = " + tile + ").dataset.look").toString();
        const QString address = inPageOf(pane(), "tile.querySelector('img').src").toString();
        const QImage small = QImage::fromData(fetchFromStandIn(address));

        inPageOf(pane(), "tile.dispatchEvent(new Event('mouseenter'))");
        ASSERT_TRUE(waitUntil([&] { return view().findChild<KxSmartBeautifyPreviewWidget*>(); }, Long));
        const int shownWidth = view().findChild<KxSmartBeautifyPreviewWidget*>()->imageRect().width();
        // Drops the file name from the tile's path, as /a/b/c.png becomes /a/b, and takes the last
        // request below it, which is the preview's.
        const QString previewPath = seen(QUrl(address).path().section('/', 0, -2)).last()["path"].toString();
        const QImage large = QImage::fromData(fetchFromStandIn(QUrl(address).resolved(previewPath).toString()));
        // The preview mustn't be a small picture blown up.
        EXPECT_GE(large.width(), shownWidth);

        inPageOf(pane(), "setTimeout(() => tile.click())");
        ASSERT_TRUE(comesToShow(pane(), ".offer[aria-selected=true]"));
        // Applying has to end the preview.
        EXPECT_TRUE(waitUntil([&] { return !view().findChild<KxSmartBeautifyPreviewWidget*>(); }));
        const QImage applied = drawing::paintSlide(slide(number));
        // The slide is painted from the document itself, so this compares what was promised with
        // what was inserted.
        EXPECT_LT(difference(applied, small), 3);
        EXPECT_LT(difference(applied, large), 3);
        // The second round takes the look of the first, so the count stays one above the start in
        // both.
        EXPECT_EQ(presentation().designs().count(), designs + 1);
    }
}

TEST_F(Pane, closesWithTheUsersOwnWorkAtEachStage)
{
    int round = 0;
    // Four stages and three actions give twelve rounds, each ending with a closed pane and nothing
    // but the user's own work.
    const std::pair<const char*, std::function<void()>> stages[] = {
        {"opening", [] {}},
        {"with offers", [&] { ASSERT_TRUE(offersCome()); }},
        {"applying",
         [&] {
             // Earlier rounds have asked for vouchers too, so the wait looks for one more. Its
             // answer is held back, which leaves the pane in the middle of applying when the
             // action comes.
             const int asked = seen(VoucherPath).size();
             bend(VoucherPath, Silent);
             click(".offer.ready");
             ASSERT_TRUE(waitUntil([&] { return seen(VoucherPath).size() > asked; }, Long));
         }},
        {"applied", [&] { apply(1); }},
    };
    const std::pair<const char*, std::function<void()>> actions[] = {
        {"typing", [&] { typeTitle("Typed"); }},
        {"undo", [&] { presentation().transactionTool().undo(pane()->controller().applySteps() + 1); }},
        {"another slide", [&] { slide(1).select(); }},
    };
    for (const auto& [stage, reach] : stages) {
        for (const auto& [action, act] : actions) {
            SCOPED_TRACE(std::string(action) + " while " + stage);
            slide(PointsSlide).select();
            // A new title each round gives the undo action a step of the user's to take back.
            typeTitle(QString("Round %1").arg(++round));
            pressBeautify();
            ASSERT_NO_FATAL_FAILURE(reach());
            act();
            // Taken before the pane has finished closing, so that a change made by the closing
            // itself would show.
            const auto after = file();
            ASSERT_TRUE(closes());
            // The offers of the old state must leave the page, not just go out of sight with it.
            ASSERT_TRUE(waitUntil([&] { return inPageOf(pane(), "!document.querySelector('.offer')").toBool(); }, Long))
                << "page: " << inPageOf(pane(), "document.body.innerHTML.slice(0, 4000)").toString().toStdString();
            // A late request from the page mustn't touch the document after the pane has closed.
            ask("undoApply");
            EXPECT_TRUE(file() == after);
        }
    }
}

TEST_F(Pane, eachDocumentHasItsOwn)
{
    pressBeautify();
    ASSERT_NO_FATAL_FAILURE(apply(1));
    // Both are kept because pane() and document() follow the current window, which changes next.
    KSubWindow* first = window().currentSubWindow();
    const QPointer<KxSmartBeautifyPane> firstPane = pane();

    openTalk("second.pptx");
    const auto second = file();
    pressBeautify();
    ASSERT_TRUE(offersCome());
    // Opening a pane in another document leaves the first one open.
    EXPECT_TRUE(firstPane->isOpen());
    // Closed from the background, it brings back the notes of its own document, while those of the
    // current one stay hidden.
    firstPane->onHiddenButtonClicked();
    EXPECT_TRUE(waitUntil([&] { return first->content()->areNotesVisible(); }));
    EXPECT_FALSE(document().areNotesVisible());

    // Marks the document as having no changes before it is closed.
    first->presentation().setSaved(true);
    ASSERT_TRUE(window().closeDocument(*first));
    EXPECT_TRUE(waitUntil([&] { return !firstPane; }));
    // The second pane must go on working when the first has gone with its document.
    ASSERT_NO_FATAL_FAILURE(apply(2));
    click("#original:enabled");
    EXPECT_TRUE(comesToShow(pane(), "#original:disabled"));
    EXPECT_TRUE(file() == second);

    // Notes that are shown from elsewhere push the pane out at once, hence no wait here.
    document().setNotesVisible(true);
    EXPECT_TRUE(pane()->isHidden());
    pressBeautify(); // and its document goes in the middle of that
    const QPointer<KxSmartBeautifyPane> secondPane = pane();
    ASSERT_TRUE(window().closeDocument(*window().currentSubWindow()));
    EXPECT_TRUE(waitUntil([&] { return !secondPane; }));
}

TEST_F(Pane, eachFailureEndsInARetryThatWorks)
{
    const QString pagePath = "/beautifypando/smartmenu/index.html";
    bend(pagePath, {{"cutAfter", 0}});
    pressBeautify();
    ASSERT_TRUE(waitUntil([&] { return pane()->findChild<KxSmartBeautifyErrorPane*>(); }, Long));
    idle();
    ASSERT_TRUE(pane()->findChild<KxSmartBeautifyErrorPane*>()->isVisible());
    // A label that is cut off has a visible region smaller than itself, so this checks that the
    // words and the picture fit.
    for (const QLabel* label : pane()->findChild<KxSmartBeautifyErrorPane*>()->findChildren<QLabel*>())
        EXPECT_EQ(label->visibleRegion().boundingRect(), label->rect());
    pane()->findChild<QPushButton*>()->click();
    ASSERT_TRUE(offersCome());
    const int loads = seen(pagePath).size();
    // The mark lives in the page's window object and vanishes when a new page replaces it. The
    // void keeps the script from returning the call's promise.
    inPageOf(pane(), "window.isOld = true; void host.call('reload')");
    ASSERT_TRUE(waitUntil([&] { return inPageOf(pane(), "!window.isOld").toBool(); }, Long));
    ASSERT_TRUE(offersCome());
    // Exactly one more load: the widget and the pane mustn't both answer the request.
    EXPECT_EQ(seen(pagePath).size(), loads + 1);

    // The pane's own first try may have taken a failure before the page asks, so each is there twice.
    const struct {
        QString path;
        QJsonObject how;
        const char* state;
    } cases[] = {
        {RecognitionPath, {{"status", 500}}, "#offline"},
        {RecognitionPath, {{"body", "<html>"}}, "#failed"},
        {MatchPath, {{"cutAfter", 20}}, "#offline"},
        {MatchPath, {{"body", QJsonObject{{"result", "fail"}}}}, "#failed"},
        {UploadPath, {{"status", 500}}, "#failed"},
        {UploadPath, {{"body", "<html>"}}, "#failed"},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.path.toStdString() + QJsonDocument(one.how).toJson().toStdString());
        // The edit closes the pane, so each case begins with a fresh opening.
        typeTitle(title() + "!");
        ASSERT_TRUE(closes());
        for (int i = 0; i < 2; ++i)
            bend(one.path, one.how);
        pressBeautify();
        ASSERT_TRUE(waitUntil(
            [&] {
                // Runs at each poll and presses retry whenever the expected notice is visible,
                // until offers appear. With no such notice it does nothing.
                inPageOf(pane(), QString("document.querySelector('%1:not([hidden]) .retry')?.click()").arg(one.state));
                return shows(pane(), ".offer.ready");
            },
            Long));
    }

    const auto before = file();
    bend(VoucherPath, {{"status", 500}});
    click(".offer.ready");
    EXPECT_TRUE(comesToShow(pane(), "#message.problem"));
    // A failed attempt leaves no trace in the document, and the next one gets through.
    EXPECT_TRUE(file() == before);
    apply(1);
}

TEST_F(Pane, offersComeWithoutWordOfTheMasters)
{
    const QString mastersPath = "/proxy/orvik/api/easy/pandov3/sm/fetch/tmplsInfo/bycattdxs";
    pressBeautify();
    click(".offer.ready:not([data-look=own])");
    ASSERT_TRUE(comesToShow(pane(), ".offer[aria-selected=true]"));
    int number = 0;
    // An error status, a body that can't be read, and no answer at all. Each gets a slide of its
    // own, from the first to the third.
    for (const QJsonObject& how : {QJsonObject{{"status", 500}}, {{"body", "<html>"}}, Silent}) {
        slide(++number).select();
        ASSERT_TRUE(closes());
        const int asked = seen(mastersPath).size();
        bend(mastersPath, how);
        pressBeautify();
        // Makes sure that the disturbed request was really sent; otherwise the offers below would
        // prove nothing.
        ASSERT_TRUE(waitUntil([&] { return seen(mastersPath).size() > asked; }, Long));
        ASSERT_TRUE(offersCome());
    }
}

TEST_F(Pane, followsThePointerAtItsEdge)
{
    window().resize(900, 900);
    pressBeautify();
    ASSERT_TRUE(offersCome());
    // The drag downwards needs room between the present height and the smallest one.
    ASSERT_TRUE(waitUntil([&] { return pane()->minimumHeight() < pane()->height(); }, Long));
    const int height = pane()->height();
    const QPoint edge = pane()->mapToGlobal(QPoint(100, 0));
    // Moves the real pointer as well as sending the event, because moveSplitter carries no
    // position. Distances count upwards from the edge as it was at the start, also for the second
    // drag.
    const auto moveBy = [&](int up, Qt::MouseButtons buttons) {
        QCursor::setPos(edge - QPoint(0, up));
        QMouseEvent move(QEvent::MouseMove, {}, QCursor::pos(), Qt::NoButton, buttons, {});
        QCoreApplication::sendEvent(pane(), &move);
    };
    const auto dragBy = [&](int up) {
        inPageOf(pane(), "document.getElementById('grip').dispatchEvent(new MouseEvent('mousedown'))");
        ask("getDenyCrop"); // calls arrive in their order
        moveBy(up, Qt::LeftButton);
        // A move without the button ends the drag, as the filter then removes itself.
        moveBy(up, Qt::NoButton);
    };
    dragBy(120);
    EXPECT_TRUE(waitUntil([&] { return pane()->height() == height + 120; })) << pane()->height();
    // The pointer goes far below the pane, whose height has to stop at its minimum.
    dragBy(-height);
    EXPECT_TRUE(waitUntil([&] { return pane()->height() == pane()->minimumHeight(); })) << pane()->height();
    // The drag is over, so even a move with the button down mustn't resize the pane.
    moveBy(50, Qt::LeftButton);
    EXPECT_EQ(pane()->height(), pane()->minimumHeight());
}

TEST_F(Pane, theGridFiltersAppliesAndMovesTheMarkInTheLogosColorsToo)
{
    addLogo(PointsSlide);
    pressBeautify();
    click("#logoColors");
    ASSERT_TRUE(comesToShow(pane(), ".offer.ready[data-id$=recolored]"));
    const QJsonValue asked = lastBody(TaskPath);
    const QJsonValue colors = asked["data"]["templateInfo"]["applyStyleInfo"]["colorSchemes"]["colors"];
    // Compares the hue alone, so the logo's red may come back lighter or darker.
    EXPECT_EQ(QColor(colors[4].toString()).hue(), QColor(Qt::red).hue());
    click("#more:enabled");
    ASSERT_TRUE(waitUntil([&] { return view().findChild<KxSmartBeautifyCustomPane*>(); }, Long));
    const QPointer grid = view().findChild<KxSmartBeautifyCustomPane*>();
    window().resize(950, 750);
    // The grid has to lie exactly over the slide view and follow it when the window changes size.
    EXPECT_TRUE(waitUntil([&] { return grid->geometry() == QRect(view().mapToGlobal(QPoint()), view().size()); }));

    const QString look = inPageOf(pane(), "document.querySelector('.offer').dataset.look").toString();
    const QString id = inPageOf(pane(), "document.querySelector('.offer').dataset.id").toString();
    clickIn(grid, QString("#looks [data-value=%1]").arg(look));
    ASSERT_TRUE(comesToShow(grid, QString("#looks [data-value=%1][aria-checked=true]").arg(look)));
    // With a look chosen, no tile of another look may remain visible.
    EXPECT_FALSE(shows(grid, QString(".offer:not([data-look=%1]):not([hidden])").arg(look)));

    const QString tile = QString(".offer[data-id='%1']").arg(id);
    // The voucher itself succeeds but names a file that isn't there, so it is the download that
    // fails.
    bend(VoucherPath,
         {{"body", QJsonObject{{"result", "ok"},
                               {"data", QJsonObject{{"url", getDomainUrlWithPath("pomraapiquarx", "/gone.pptx")}}}}}});
    // The first click fails and leaves the grid open with its message. The second works, closes
    // the grid and moves the mark to the same offer in the pane.
    clickIn(grid, tile);
    EXPECT_TRUE(comesToShow(grid, "#message.problem"));
    clickIn(grid, tile);
    EXPECT_TRUE(waitUntil([&] { return !grid; }, Long));
    EXPECT_TRUE(comesToShow(pane(), tile + "[aria-selected=true]"));
    // The failed attempt mustn't count as a step.
    EXPECT_EQ(pane()->controller().applySteps(), 1);
}

TEST_F(Pane, tellsAndSelectsWhatFeaturesWorkOn)
{
    slide(TableSlide).select();
    pressBeautify();
    ASSERT_TRUE(offersCome());
    EXPECT_TRUE(ask("getSupportFeatures").contains(R"({"feature":"beautitable","isSupport":32})"));
    // Nothing is selected yet, so this shows that the selection checked below comes from
    // selectTableShape.
    EXPECT_EQ(ask("getSelectionShapeType"), R"({"isOk":false})");
    ask("selectTableShape");
    EXPECT_EQ(ask("getSelectionShapeType"),
              R"({"data":{"selectShapeCount":1,"shapeTypeInfo":{"table":{"count":1}}},"isOk":true})");
    EXPECT_EQ(ask("getFeatureShapeId"), QString(R"({"shapeId":%1})").arg(slide(TableSlide).shapes().item(2)->id()));

    slide(PhotoSlide).select();
    ASSERT_TRUE(closes());
    pressBeautify();
    ASSERT_TRUE(offersCome());
    ask("selectPicShape", "{isCollage: true}");
    EXPECT_EQ(ask("getPlacingPicShapeId"),
              QString(R"({"shapeIds":[%1]})").arg(slide(PhotoSlide).shapes().item(3)->id()));
    ask("selectTextboxShape", "{type: 'f'}");
    EXPECT_TRUE(ask("getSelectionShapeType").contains(R"("textLineCount":3)"));
    EXPECT_TRUE(ask("getZoneInfos").contains(R"("status":"ok")"));

    const QString denied = ask("getDenyCrop");
    click("#denyCrop");
    EXPECT_TRUE(waitUntil([&] { return ask("getDenyCrop") != denied; }, Long));
    // The next match request must carry the opposite of the earlier answer: if that contained
    // "false", denyCrop is now true.
    EXPECT_TRUE(
        waitUntil([&] { return lastBody(TaskPath)["data"].toObject()["denyCrop"] == denied.contains("false"); }, Long));
    // Changing the choice asks for new offers but isn't an edit that closes the pane.
    EXPECT_TRUE(pane()->isOpen());
}

TEST_F(Pane, aPortraitGetsATabForItsCutout)
{
    QImage portrait(400, 500, QImage::Format_RGB32);
    QPainter painter(&portrait);
    for (int i = 0; i < 8; ++i) // a wall in shades of one colour; a flat one would be a drawing's
        painter.fillRect(i * 50, 0, 50, 500, QColor(i & 1 ? 72 : 86, i & 2 ? 136 : 150, i & 4 ? 200 : 214));
    QLinearGradient coat(100, 0, 300, 0);
    coat.setStops({{0, Qt::black}, {0.4, Qt::darkGreen}, {0.7, Qt::yellow}, {1, Qt::darkRed}});
    painter.fillRect(60, 290, 280, 195, coat);
    QLinearGradient face(0, 60, 0, 300);
    face.setStops({{0, QColor(240, 200, 170)}, {1, QColor(160, 110, 80)}});
    painter.setBrush(face);
    painter.drawEllipse(110, 60, 180, 240);
    // The painter must be done before the image is used as a picture.
    painter.end();
    Deck({&presentation(), [](auto*) {}}).slide(LayoutTitleOnly).picture(portrait).at(500, 120, 280, 350);
    _Slide& added = slide(presentation().slides().count());
    added.shapes().item(1)->textFrame().textRange().setText("Our gardener");
    added.select();

    pressBeautify();
    ASSERT_TRUE(offersCome());
    ASSERT_TRUE(shows(pane(), "#features [data-value=creativecutout]"));
    // The option is on without a click, since a portrait mustn't be cropped.
    EXPECT_TRUE(shows(pane(), "#denyCrop:checked"));
    click("#features [data-value=creativecutout]");
    // Also accepts the notice for no offers, so that a wrong result fails at the next line and not
    // after the whole wait.
    ASSERT_TRUE(comesToShow(pane(), ".offer.ready[data-arrangement^=cutout], #empty:not([hidden])"));
    ASSERT_FALSE(shows(pane(), "#empty"));
    // Choosing the tab has to select the portrait for the feature to work on.
    EXPECT_EQ(presentation().selection().shapes().count(), 1);
    EXPECT_TRUE(ask("getReplacePics").contains("isReplaceUserPic"));
    apply(1);
}

TEST_F(Pane, anEmptySlideGetsAHintAndAsksNothing)
{
    presentation().slides().add(1, LayoutTitle).select();
    pressBeautify();
    EXPECT_TRUE(comesToShow(pane(), "#blank"));
    // The hint must come from the slide's being empty, without a request to the recognition
    // service.
    EXPECT_TRUE(seen(RecognitionPath).isEmpty());
    // The slide added at the front has moved the others up by one.
    slide(PointsSlide + 1).select();
    ASSERT_TRUE(closes());
    pressBeautify();
    EXPECT_TRUE(offersCome());
}
