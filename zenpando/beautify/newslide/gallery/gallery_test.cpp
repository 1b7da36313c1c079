// The strip of designs: what stands in it with and without the service, and what a click does.
#include "host/document/design.h"
#include "host/document/installeddesigns.h"
#include "host/document/presentation.h"
#include "host/runtime/kxlocalstorage.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/testing/hostfixture.h"
#include "zenpando/beautify/newslide/gallery/kdododivedodonlinetemplateinlinecommand.h"
#include "zenpando/beautify/newslide/gallery/kdododivedodonlinetemplatemodel.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/web/utils/local_folders.h"

#include <QDateTime>

namespace
{

// Longest wait for a tile or a request; waitUntil gives up after it.
constexpr int patience = 30000; // ms
const QString listPath = QStringLiteral("/proxy/orvik/api/easy/pandov3/feature/stylembs");
using Item = KDododIvedodOnlineTemplateItem;

} // namespace

class DesignStrip : public HostFixture
{
protected:
    Item& tile(int index) { return *static_cast<KDododIvedodOnlineTemplateModel*>(command.model())->tile(index); }
    // Tile 0 stands for the whole strip, as filling starts with it. The picture is waited for too,
    // because a local design without one ignores clicks.
    bool isFilled(Item::Kind kind)
    {
        return waitUntil([&] { return tile(0).kind() == kind && tile(0).isEnabled() && tile(0).hasImage(); }, patience);
    }

    KDododIvedodOnlineTemplateInlineCommand command{&window(), nullptr};
};

TEST_F(DesignStrip, designsOfTheServiceAreAskedForOnceADay)
{
    // No strip widget is shown here, so the test does what its showEvent would do.
    static_cast<KDododIvedodOnlineTemplateModel*>(command.model())->fill();
    ASSERT_TRUE(isFilled(Item::OnlineTemplate));
    EXPECT_NE(tile(0).templateIndex(), 0);
    EXPECT_EQ(seen(listPath).size(), 1);

    // A model of its own has no tiles yet, but finds the list the first one had kept. That answer
    // arrives inside fill(), so the next line needs no waiting.
    KDododIvedodOnlineTemplateModel second;
    second.fill();
    EXPECT_EQ(second.tile(0)->data()["thumbUrl"], tile(0).data()["thumbUrl"]);
    EXPECT_EQ(seen(listPath).size(), 1);

    QString value;
    QString time;
    ASSERT_TRUE(webLocalStorage()->webStorageGet("template_gallery_v4_2", value, time));
    // Puts the kept list back under the same key with a time one day and one minute ago (86400000
    // + 60000 ms), just past the day it is good for. The third model must then ask the service
    // again.
    webLocalStorage()->webStorageAdd("template_gallery_v4_2", value,
                                     QString::number(QDateTime::currentMSecsSinceEpoch() - 86400000 - 60000));
    KDododIvedodOnlineTemplateModel third;
    third.fill();
    EXPECT_TRUE(waitUntil([] { return seen(listPath).size() == 2; }, patience));
}

TEST_F(DesignStrip, withoutTheServiceInstalledDesignsApply)
{
    // With no installed design the fallback would hide tile 0, and the wait below would run out.
    if (installedDesigns().isEmpty())
        GTEST_SKIP() << "the build for the sanitizers lays none beside the program";
    // A failed request for the list sends the model to the installed designs.
    bend(listPath, {{"status", 500}});
    static_cast<KDododIvedodOnlineTemplateModel*>(command.model())->fill();
    ASSERT_TRUE(isFilled(Item::LocalDesign));
    const std::string before = contentOf(presentation());
    const QString former = presentation().slides().item(2)->design()->name();
    // The command's constructor connected this signal, so the design is applied just as by a real
    // click.
    emit command.model()->indexClicked(0);
    EXPECT_NE(presentation().slides().item(2)->design()->name(), former);
    // One Undo has to take back the whole change, as the comparison with the content from before
    // shows.
    window().commands()->command("Undo")->trigger();
    EXPECT_TRUE(contentOf(presentation()) == before);
}
