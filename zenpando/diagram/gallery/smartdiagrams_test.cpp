// Smart diagrams as a person meets them: the ribbon's button, the page, the diagram on the slide, one undo. And the
// same road with a service that fails.
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/shape_lookup.h"
#include "zenpando/document/units/unit_key.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/web/pagescripts_test.h"
#include "zenpando/web/utils/local_folders.h"

#include "host/document/pagesetup.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kpopupwidget.h"
#include "host/testing/hostfixture.h"

#include <QApplication>
#include <QCryptographicHash>
#include <QDir>
#include <QProcess>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QString filesPath = QStringLiteral("/proxy/zqsuitmb/quibo/v1/diagram/fileurls");

// What the cache of downloads holds. The tests expect nothing here after a failure or a cancelled
// insertion. Hidden files are listed too, so a partial one under a hidden name would be noticed.
QStringList keptFiles()
{
    QStringList files =
        QDir(getOnlineTemplateCacheDir() + QStringLiteral("online")).entryList(QDir::Files | QDir::Hidden);
    files.removeAll(QStringLiteral("text_uint_calculation.pptx")); // others measure their texts with it
    return files;
}

QJsonObject ask(const QString& path, const QJsonObject& body)
{
    return QJsonDocument::fromJson(fetchFromStandIn(getDomainUrlWithPath("pomraapiquarx", path), &body)).object();
}

} // namespace

// Each test starts with the second slide selected. openPage() sets page, and the helpers below it
// run their scripts there. A QPointer turns null when its object is deleted, so a null page is how
// the tests see that the window has gone.
class SmartDiagrams : public HostFixture
{
protected:
    SmartDiagrams() { presentation().slides().item(2)->select(); }

    // As the button in the ribbon. Waits for the diagrams.
    void openPage()
    {
        // The new page is found by comparison: a container that wasn't there before the trigger
        // must be the one just opened. page has to be null on entry, or the wait below would be
        // content with the old one.
        const auto others = KxWebViewHost::instances(); // galleries beside the selected diagram
        window().commands()->command("SmartDiagram")->trigger();
        ASSERT_TRUE(waitUntil([&] {
            for (KxWebViewContainer* one : KxWebViewHost::instances())
                if (!others.contains(one))
                    page = one;
            return bool(page);
        }));
        // A failed assertion returns from this helper only; the test that called it goes on.
        ASSERT_TRUE(
            waitUntil([&] { return inPage("document.querySelectorAll('.diagram').length").toInt() > 0; }, 20000));
    }

    QVariant inPage(const QString& script) const
    {
        // Before scripts can run, the answer is an invalid QVariant, which toInt() turns into 0
        // and toString() into an empty string. The waits that poll for a number or a text
        // therefore just go on.
        return page->isScriptReady() ? runInPage(*page, script) : QVariant();
    }
    // The selector lands between single quotes in the script, so it must not contain any.
    void click(const QString& selector) const { inPage(QString("document.querySelector('%1').click()").arg(selector)); }
    QString message() const
    {
        // Empty both without a #message and with one that lacks the class "problem", so other
        // notices don't count as failures.
        return inPage("document.querySelector('#message.problem')?.textContent ?? ''").toString();
    }

    // The service's number of the chosen one.
    int chosenId() const
    {
        // The chosen picture's file name is looked up among the service's thumbnails. Only the end
        // of the address is compared, so host and folder may differ. The result is 0 if none
        // matches.
        const QString name =
            QUrl(inPage("document.querySelector('[aria-selected=true] img').src").toString()).fileName();
        const QJsonObject list = ask("/proxy/zqsuitmb/quibo/v1/diagram/list", {{"screen", "16:9"}});
        for (const QJsonValue diagram : list["data"]["diagrams"].toArray())
            if (diagram["thumbUrl"].toString().endsWith(name))
                return diagram["templateInfo"]["id"].toString().toInt();
        return 0;
    }

    // The path of the chosen diagram's file.
    QString chooseDiagram(int number) const
    {
        click(QString(".diagram:nth-child(%1)").arg(number));
        // The file is taken to lie beside its picture under the same name: "/a/b.jpg" becomes
        // "/a/b.pptx". path() drops the host and the query, which leaves the form that bend() and
        // seen() are given.
        const QString picture = inPage("document.querySelector('[aria-selected=true] img').src").toString();
        return QUrl(picture).path().replace(".jpg", ".pptx");
    }

    Shapes& shapes() const { return presentation().slides().item(2)->shapes(); }

    QPointer<KxWebViewContainer> page;
};

TEST_F(SmartDiagrams, aDiagramComesFromThePageToTheSlideAndGoesByOneUndo)
{
    // The yardstick for the end: after both undos the content must equal this again.
    const std::string before = contentOf(presentation());
    const int count = shapes().count() - 1; // the empty place for content goes
    const int steps = presentation().transactionTool().undoCount();
    QString firstKey;
    QString filePath;
    for (const int copy : {1, 2}) { // the second one comes from the cache
        openPage();
        filePath = chooseDiagram(4);
        click("#insert");
        // The window closes once the diagram has been inserted, so its going is the sign of
        // success. After a timeout the page's own message says why.
        ASSERT_TRUE(waitUntil([&] { return !page; }, 20000)) << message().toStdString();

        const ShapeRange selected = presentation().selection().shapes();
        ASSERT_GT(selected.count(), 6);
        // The first insertion takes the placeholder away, the second has none to take. With 5
        // shapes at the start and 8 in each diagram, count is 4, and 12 shapes are expected after
        // the first round, 20 after the second.
        EXPECT_EQ(shapes().count(), count + copy * selected.count());
        // Fills must name a colour of the scheme; a fixed one wouldn't follow the presentation
        // when its theme changes.
        for (const Shape* shape : selected)
            if (shape->fill())
                EXPECT_TRUE(shape->fill().color().isScheme()) << shape->name().toStdString();

        // The copies are two diagrams, each found by a key of its own.
        const QString key = unitKey(getDrawingShape(selected.item(1)));
        // In the first round firstKey is still empty, so this asks for a key that isn't; in the
        // second it asks for one that differs from the first diagram's.
        EXPECT_NE(key, firstKey);
        firstKey = key;
        // A new KBeautifySlide in each round builds its units from the slide as it is now, with
        // the latest diagram on it.
        KBeautifySlide units(presentation().slides().item(2));
        units.buildUnits();
        KPandoBeautifyUnit* diagram = units.findUnitByKey(key, true);
        ASSERT_TRUE(diagram);
        // As many units under the found one as shapes selected: a lost shape, or one drawn in from
        // the other copy, would upset the count.
        EXPECT_EQ(int(collectUnitTree({diagram}).size()), selected.count());
    }
    // Both rounds choose the fourth diagram and so the same path; a second download would make
    // this 2.
    EXPECT_EQ(seen(filePath).size(), 1);
    EXPECT_TRUE(events.contains("pomra_smartart_click"));
    EXPECT_EQ(getPomraCore()->resourceUse()->records().last().kind, 68);
    // Each insertion is a single step, however many edits it took, so two undos suffice for two
    // diagrams.
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 2);
    window().commands()->command("Undo")->trigger();
    window().commands()->command("Undo")->trigger();
    EXPECT_TRUE(contentOf(presentation()) == before);
}

TEST_F(SmartDiagrams, aPageCanNameTheFileItself)
{
    // 720 to 540 is 4 to 3, so the page must now offer files made for that format, which the check
    // of the path confirms.
    presentation().pageSetup().setSize(720, 540);
    openPage();
    const QString filePath = chooseDiagram(1);
    EXPECT_TRUE(filePath.contains("4x3")) << filePath.toStdString();
    // Calls the API from within the page and returns the event that comes first, or an empty
    // string if none comes in time. The listeners are set before the call, so that a quick answer
    // isn't missed. heard is emptied for each call, so the second one can't read the first one's
    // event.
    const auto insert = [&](const QJsonObject& arguments) {
        inPage(QString("window.heard = []; for (const event of ['applyTemplateFinished', 'downloadTemplateFailed'])"
                       " host.on(event, () => heard.push(event)); void host.call('insertOnlineDiagram', %1)")
                   .arg(QString::fromUtf8(QJsonDocument(arguments).toJson())));
        waitUntil([&] { return inPage("heard.length").toInt() > 0; });
        return inPage("heard[0]").toString();
    };
    const QJsonObject file{{"extra", QJsonObject{{"id", "5"}}},
                           {"storage_url", getDomainUrlWithPath("pomraapiquarx", filePath)}};
    const QJsonObject files{{"lists", QJsonArray{file}}};
    const int count = shapes().count();
    // With an empty templateInfo the call fails although the list holds a usable file, and the
    // slide keeps its shapes. With the id "5", which the file carries under "extra", the same list
    // is accepted.
    EXPECT_EQ(insert({{"templateInfo", QJsonObject()}, {"data", files}}), "downloadTemplateFailed");
    EXPECT_EQ(shapes().count(), count);
    EXPECT_EQ(insert({{"templateInfo", QJsonObject{{"id", "5"}}}, {"data", files}}), "applyTemplateFinished");
    EXPECT_GT(shapes().count(), count);
    // Both calls brought the file's address along, so the service must not have been asked for it.
    EXPECT_TRUE(seen(filesPath).isEmpty());
}

TEST_F(SmartDiagrams, picturesThatDidNotArriveComeLater)
{
    const QJsonObject list = ask("/proxy/zqsuitmb/quibo/v1/diagram/list", {{"screen", "16:9"}});
    // This comes before openPage(), so that the page's first request for each picture meets the
    // cut.
    for (const QJsonValue diagram : list["data"]["diagrams"].toArray())
        bend(QUrl(diagram["thumbUrl"].toString()).path(), {{"cutAfter", 20}});
    openPage();
    // naturalWidth stays 0 while an image has nothing that can be shown, and one hidden by its
    // style doesn't count either. every() is true for an empty list, so it matters that openPage()
    // has already waited for diagrams.
    const auto allAreShown = [&] {
        return inPage("[...document.querySelectorAll('.diagram img')].every(img => img.naturalWidth > 0"
                      " && getComputedStyle(img).visibility === 'visible')")
            .toBool();
    };
    EXPECT_TRUE(waitUntil(allAreShown, 120000)); // the service may have to paint them first
}

TEST_F(SmartDiagrams, eachFailureHasItsWordAndLeavesNothing)
{
    const std::string before = contentOf(presentation());
    openPage();
    const QString filePath = chooseDiagram(2);
    const QString notArrived = "The diagram didn't arrive. Check your connection, then try again.";
    // A refusal comes as an ordinary answer, without an error status; its body says "fail". The
    // page chooses its words by the reason and, for "belimited", fills in the time: 40 gives "try
    // again in 40 s".
    const auto refusal = [](const QString& reason, int waitTime = 0) {
        const QJsonObject state{{"downState", 2}, {"waitTime", waitTime}};
        return QJsonObject{{"body", QJsonObject{{"result", "fail"}, {"msg", reason}, {"data", state}}}};
    };
    // The sum is that of a file which nobody can open.
    QJsonObject damaged = ask(filesPath, {{"ids", QJsonArray{chosenId()}}});
    const QByteArray rubbish = "not a presentation";
    const QString sum = QCryptographicHash::hash(rubbish, QCryptographicHash::Md5).toHex();
    // as_const makes the lookup a plain read; operator[] of a changeable QJsonObject would enter a
    // missing key.
    QJsonObject record = std::as_const(damaged)["data"]["fetchResults"][0].toObject();
    // Sum and size are made to agree with the 18 bytes that will arrive, so the download passes
    // its checks and the failure comes only when the file is opened. That is why this case has a
    // message of its own.
    record["md5"] = sum;
    record["filesize"] = QString::number(rubbish.size());
    damaged["data"] = QJsonObject{{"fetchResults", QJsonArray{record}}};

    // Each case names the paths that misbehave and the words that the page must then show. The
    // road can break at filesPath, which gives the file's address, or at filePath, the file
    // itself; only the damaged file needs both.
    const struct {
        const char* name;
        QMap<QString, QJsonObject> wishes;
        QString message;
    } cases[] = {
        {"no answer", {{filesPath, {{"delay", 60000}}}}, notArrived},
        {"refused", {{filesPath, {{"status", 500}}}}, notArrived},
        {"answer cut off", {{filesPath, {{"cutAfter", 20}}}}, notArrived},
        {"answer of something else", {{filesPath, {{"body", "<html>"}}}}, notArrived},
        {"gone",
         {{filesPath, refusal("no record")}},
         "This diagram is no longer available. Please choose another one."},
        {"too often",
         {{filesPath, refusal("belimited", 40)}},
         "Too many requests at the moment. Please try again in 40 s."},
        {"too often today",
         {{filesPath, refusal("daily times exceeded")}},
         "You have reached today's limit. You can go on tomorrow."},
        {"wrong sum", {{filesPath, {{"wrongMd5", true}}}}, notArrived},
        {"file refused", {{filePath, {{"status", 404}}}}, notArrived},
        {"file cut off", {{filePath, {{"cutAfter", 5000}}}}, notArrived},
        {"file changed on its way", {{filePath, {{"wrongMd5", true}}}}, notArrived},
        {"damaged file",
         {{filesPath, {{"body", damaged}}}, {filePath, {{"body", QString(rubbish)}}}},
         "The diagram couldn't be inserted. Your slide is as it was."},
    };
    // All cases share one open page and one chosen diagram, so each also shows that the page can
    // still be used after the failure before it.
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        for (auto wish = one.wishes.begin(); wish != one.wishes.end(); ++wish)
            bend(wish.key(), wish.value());
        click("#insert");
        // The click has to take the former case's message away; otherwise this wait would end at
        // once with the old words.
        EXPECT_TRUE(waitUntil([&] { return !message().isEmpty(); }, 20000));
        EXPECT_EQ(message().toStdString(), one.message.toStdString());
        // Comes before the checks, so that anything still done to the slide or the cache after the
        // message shows in them.
        idle();
        EXPECT_TRUE(contentOf(presentation()) == before);
        // A spoilt file left here could be taken for the real one at the next insertion, which
        // looks in the cache.
        EXPECT_TRUE(keptFiles().isEmpty()) << keptFiles().join(' ').toStdString();
    }

    // Slowness alone is no failure, and after twelve failures the same diagram can still be
    // inserted from the same page.
    bend(filePath, {{"delay", 700}}); // late, but it comes
    click("#insert");
    EXPECT_TRUE(waitUntil([&] { return !page; }, 20000));
    EXPECT_FALSE(contentOf(presentation()) == before);
}

TEST_F(SmartDiagrams, whoCancelsOrClosesHearsNoMoreOfIt)
{
    const std::string before = contentOf(presentation());
    // Four rounds: cancelling and closing, each once while the file's address is asked for and
    // once while the file itself is.
    for (const bool closes : {false, true}) {
        for (const bool atFile : {false, true}) {
            SCOPED_TRACE(QString("closes %1, at the file %2").arg(closes).arg(atFile).toStdString());
            openPage();
            const QString filePath = chooseDiagram(2);
            const QString path = atFile ? filePath : filesPath;
            bend(path, Silent);
            // The user's decision must come after the request has gone out; before that there
            // would be nothing to break off.
            ASSERT_TRUE(isAskedFor(path, [&] { click("#insert"); }));
            if (closes)
                page->window()->close();
            else
                click("#cancel");
            idle();
            // The page may still be loading its thumbnails.
            const auto askedForFiles = [&] { return seen(filesPath).size() + seen(filePath).size(); };
            // Requests made up to now don't matter. Only a retry or the next step of an insertion
            // that lives on would raise the count while further events run.
            const int afterwards = askedForFiles();
            runEvents(100);
            EXPECT_EQ(askedForFiles(), afterwards);
            EXPECT_TRUE(contentOf(presentation()) == before);
            EXPECT_TRUE(keptFiles().isEmpty());
            // A closed window has no page left to ask; after a cancel the page stays, and a stop
            // that the user wanted isn't shown as a problem.
            if (closes)
                continue;
            EXPECT_EQ(message(), "");
            click("#cancel"); // nothing runs any more, so this closes the window
            EXPECT_TRUE(waitUntil([&] { return !page; }));
        }
    }
}

// The gallery for a text shows on the slide what the pointer is on.
TEST_F(SmartDiagrams, aPreviewThatFailsIsOver)
{
    Shape* list = shapes().addTextBox(60, 160, 800, 200);
    list->textFrame().textRange().setText("Dig the beds\rSow the peas\rPick the beans");
    presentation().selection().setShapes(ShapeRange({list}));
    auto* command = qobject_cast<KxGalleryCommand*>(window().commands()->command("TextToDiagramStyles"));
    const QPointer<KPopupWidget> popup = KPopupWidget::showCommand(*command, window());
    page = popup->findChild<KxWebViewContainer*>();
    const auto count = [&] { return inPage("document.querySelectorAll('.diagram').length").toInt(); };
    ASSERT_TRUE(waitUntil([&] { return count() > 1; }, 60000));

    const int before = count();
    // The diagrams on offer were made for words that are gone now, so the preview started by the
    // next line has to fail.
    list->textFrame().textRange().setText({});
    // mouseenter doesn't bubble, so it is sent to the diagram itself.
    inPage("document.querySelector('.diagram').dispatchEvent(new MouseEvent('mouseenter'))");
    // The page drops the diagram that failed: of 8, 7 stay.
    EXPECT_TRUE(waitUntil([&] { return count() == before - 1; }, 60000));
    EXPECT_TRUE(waitUntil([] { return !ZenPandoManager::instance()->isOpPreviewing(); }));
    // No transaction may stay open after the failure, or the user's next edits would end up in it.
    EXPECT_EQ(presentation().transactionTool().depth(), 0);
    popup->close();
}

// Plays a script in the program itself, run as a process of its own, and judges by the pictures
// that it paints: the insertion must change the slide, and the undo must bring back each pixel.
TEST(SmartDiagramProgram, playsItAll)
{
    testApplication();
    const QTemporaryDir folder;
    writeFile(folder.filePath("play.txt"), "run NewSlide\n"
                                           "select shape 1\n"
                                           "type \"A year in the garden\"\n"
                                           "picture slide 2 before.png\n"
                                           "tab Insert\n"
                                           "run SmartDiagram\n"
                                           "click \"#counts button:nth-child(3)\"\n"
                                           "click .diagram:nth-child(6)\n"
                                           "picture page page.png\n"
                                           "click \"#insert\"\n"
                                           "picture window window.png\n"
                                           "picture slide 2 inserted.png\n"
                                           "undo\n"
                                           "picture slide 2 undone.png\n");
    layKeys(folder.filePath("home"));
    QProcess program;
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    // The home lies in the temporary folder, so it goes with the test.
    environment.insert("PANDO_HOME", folder.filePath("home"));
    program.setProcessEnvironment(environment);
    // The script and its pictures have relative names, so this decides where they are found.
    program.setWorkingDirectory(folder.path());
    program.start(QCoreApplication::applicationDirPath() + "/pando", {"--run", "play.txt"});
    ASSERT_TRUE(program.waitForFinished(60000));
    ASSERT_EQ(program.exitCode(), 0) << program.readAllStandardError().toStdString();

    const auto picture = [&](const char* name) { return QImage(folder.filePath(name)); };
    // A file that can't be read gives a null image, and two null images are equal; without this
    // check the last comparison could pass with no pictures at all.
    ASSERT_FALSE(picture("before.png").isNull());
    EXPECT_NE(picture("inserted.png"), picture("before.png"));
    EXPECT_EQ(picture("undone.png"), picture("before.png"));
}
