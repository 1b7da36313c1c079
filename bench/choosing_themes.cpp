// What the ways to a theme add to its apply, and what the open pane adds to going through a long deck.
#include "bench/bench.h"
#include "host/base/openwork.h"
#include "host/shell/hostcommands.h"
#include "host/shell/kcommand.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/changetheme/pageapi/changethemesettingsstore.h"
#include "zenpando/theme/oneclick/apply/kxcustomapplytheme.h"

#include <numeric>

using namespace bench;

namespace
{

struct Application : HostFixture {
    using HostFixture::presentation;
    using HostFixture::turn;
    using HostFixture::window;
    void TestBody() override {}

    void growTo(int slides)
    {
        Deck open(std::shared_ptr<_Presentation>(&presentation(), [](_Presentation*) {}));
        while (open.slides().count() < slides)
            open.slide().textBox(QStringLiteral("Point %1").arg(open.slides().count()));
    }
};

void settle()
{
    waitUntil([] { return OpenWork::all().isEmpty(); }, 300000);
}

void measure()
{
    Application application;
    _Presentation& talk = application.presentation();
    const QVariantMap theme{{"resource_id", 20270001}};
    application.growTo(30);
    std::vector<int> indexes(30);
    std::iota(indexes.begin(), indexes.end(), 0);
    const auto takenBack = [&](const std::function<void()>& change) {
        const double time = milliseconds(change);
        talk.transactionTool().undo();
        return time;
    };
    const auto byTile = [&] {
        changeThemeSettingsStore()->applyById(talk, theme);
        settle();
    };
    const auto bare = [&] {
        theme::KxCustomApplyTheme change(&talk, indexes, {.downloadToFile = true});
        change.requestAndApply(&talk, theme);
        settle();
    };
    takenBack(bare); // the file is there from now on
    print("a tile on 30 slides / the bare apply",
          compare(
              3, [&] { return takenBack(byTile); }, [&] { return takenBack(bare); }),
          1.5);

    application.growTo(200);
    const auto walking = [&](bool withPane) {
        if (withPane)
            commandNamed(application.window(), ThemePaneCommandName)->trigger();
        else
            hideChangeThemeSideWidget();
        settle();
        return milliseconds([&] {
            for (_Slide* slide : talk.slides().range()) {
                slide->select();
                application.turn();
            }
        });
    };
    walking(true);
    print("200 slides with the pane / without it",
          compare(
              3, [&] { return walking(true); }, [&] { return walking(false); }),
          1.2);
}

const Topic topic("choosing-themes", measure);

} // namespace
