// What the designs beside the slide cost while a person edits: the pane looks whether the slide has changed for it.
#include "bench/bench.h"
#include "host/base/openwork.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/useredit.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "zenpando/beautify/singleslide/kxpandobeautifysingleslidemgr.h"

using namespace bench;

namespace
{

struct Application : HostFixture {
    using HostFixture::presentation;
    using HostFixture::window;
    void TestBody() override {}

    void growTo(int slides)
    {
        Deck open(std::shared_ptr<_Presentation>(&presentation(), [](_Presentation*) {}));
        while (open.slides().count() < slides)
            open.slide().textBox("A point").textBox("Another point").textBox("The last point");
        open.slides().item(5)->select();
    }
};

// Moves that leave the slide the same for the pane, so that nothing else follows.
double edits(_Presentation& presentation)
{
    Shape& shape = *presentation.slides().item(5)->shapes().item(1);
    return milliseconds([&] {
        for (int i = 0; i < 50; ++i)
            editByUser(presentation, "nudge", [&] { return shape.setLeft(float(20 + i % 2)); });
    });
}

void measure()
{
    const auto withPane = [](int slides) {
        auto application = std::make_unique<Application>();
        application->growTo(slides);
        KxPandoBeautifySingleSlideMgr::openSingleBeautifyTaskPane(false, &application->window(), "task", "bench");
        waitUntil([] { return OpenWork::all().isEmpty(); }, 60000);
        runEvents(3000);
        edits(application->presentation());
        return edits(application->presentation());
    };
    print("50 edits beside the pane in 500 slides / in 5",
          compare(
              3, [&] { return withPane(500); }, [&] { return withPane(5); }),
          3);
}

const Topic topic("slide-pane", measure);

} // namespace
