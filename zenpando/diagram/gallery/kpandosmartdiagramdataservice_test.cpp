#include "zenpando/diagram/gallery/kpandosmartdiagramdataservice.h"

#include "host/document/ownprompt.h"
#include "host/document/pagesetup.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/slide_size.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QTemporaryDir>

using namespace BEAUTIFYDOCUMENT;

namespace
{

struct Service : KPandoSmartDiagramDataService {
    void use(const QString& sid, ScreenType screen)
    {
        KMatchTemplateInfo info;
        info.sid = sid;
        info.screenType = screen;
        addRecentTemplate(info);
        saveRecentTemplates();
    }
    QStringList recent(int screen) const
    {
        QStringList ids;
        for (const QVariant& entry : recentTemplateList(screen))
            ids.append(entry.toMap()["sid"].toString());
        return ids;
    }
};

} // namespace

class SmartDiagramService : public HostFixture
{
};

TEST_F(SmartDiagramService, remembersTheNewestDiagramsOfEachScreen)
{
    Service service;
    service.use("narrow", StandardScreen);
    for (int i = 1; i <= 50; ++i)
        service.use(QString::number(i), WideScreen);
    service.use("1", WideScreen);
    EXPECT_EQ(service.recent(WideScreen).mid(0, 2), (QStringList{"1", "50"}));
    EXPECT_EQ(service.recent(0).size(), 51);
    service.use("new", WideScreen);
    EXPECT_FALSE(service.recent(WideScreen).contains("2"));
    EXPECT_EQ(service.recent(WideScreen).size(), 50);
    EXPECT_EQ(service.recent(StandardScreen), QStringList{"narrow"});

    service.use("narrow", StandardScreen);
    const Service next; // the following day
    EXPECT_EQ(next.recent(0), service.recent(0).mid(0, 48));
    EXPECT_EQ(next.recent(StandardScreen), QStringList{"narrow"});
}

TEST_F(SmartDiagramService, leavesNoEmptyPlaceBelowTheDiagram)
{
    window().commands()->command("NewSlide")->trigger();
    _Slide* slide = BEAUTIFYDOCUMENT::getCurrentSlide();
    const int places = slide->shapes().count();
    const QTemporaryDir folder;
    const QString path = folder.filePath("diagram.pptx");
    ASSERT_EQ(deck().slide().textBox("Heading").presentation().saveCopyAs(path, {}), S_OK);
    EXPECT_TRUE(Service().applyLocalDiagramFile({{"id", "5"}, {"filename", path}}));
    EXPECT_EQ(slide->shapes().count(), places); // the title, and the diagram in place of the other
}

TEST_F(SmartDiagramService, insertsFilesOfTheUserAndTellsTheirScreen)
{
    const QTemporaryDir folder;
    Service service;
    const std::pair<QSizeF, ScreenType> cases[] = {
        {{1024, 768}, StandardScreen}, {{1280, 720}, WideScreen}, {{2000, 1000}, WideScreen}};
    for (const auto& [size, screen] : cases) {
        Deck file = deck().slide().textBox("Heading");
        file.presentation().pageSetup().setSize(size.width(), size.height());
        const QString path = folder.filePath("diagram.pptx");
        ASSERT_EQ(file.presentation().saveCopyAs(path, {}), S_OK);
        const QString id = QString::number(size.width());
        const int steps = presentation().transactionTool().undoCount();
        EXPECT_TRUE(service.applyLocalDiagramFile({{"id", id}, {"filename", path}}));
        EXPECT_EQ(service.recent(screen).value(0), id);
        EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
        EXPECT_EQ(ownPrompt(*presentation().selection().shapes().item(1)), "Heading");
    }
    QJsonArray canvas;
    EXPECT_TRUE(service.collectSlideCanvasInfo(canvas));
    EXPECT_EQ(canvas[0].toObject()["slideID"], 2000);
    EXPECT_EQ(canvas[0].toObject()["slideCanvasColor"], "ffffff");
    EXPECT_FALSE(service.applyLocalDiagramFile({{"id", "5"}, {"filename", folder.filePath("none.pptx")}}));
    EXPECT_FALSE(service.applyLocalDiagramFile({}));
    EXPECT_EQ(service.recent(0).size(), 3);
}
