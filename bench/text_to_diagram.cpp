// What it costs to set a diagram on a slide in place of a text, beside opening its file and copying its shapes.
#include "bench/bench.h"
#include "host/document/application.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "zenpando/diagram/apply/diagram_apply_services.h"

using namespace bench;

namespace
{

// Measures KTextToSmartArtDataService::apply, which gets a diagram's file and the text chosen for
// it, against opening the file and copying its shapes, and then in a deck of 300 slides against
// one of 3. diagramFile makes the file once as bytes. applying and copying build a new talk for
// each run, so nothing has to be undone between rounds, and both work on slide 2.
struct Application : HostFixture {
    void TestBody() override {}
};

const QStringList points{"Dig the beds", "Sow the peas", "Pick the beans", "Rake the leaves"};

QByteArray diagramFile()
{
    Deck made = deck().slide();
    for (int i = 0; i < points.size(); ++i) {
        // Cards 200 wide stand 220 apart, which leaves gaps of 20; the fourth reaches from 700 to
        // 900. Its text box is set in by 10 at the sides and 20 above and below.
        made.shape("Card").at(40 + 220 * float(i), 180, 200, 240).fill(accent(i + 1));
        made.textBox(points[i]).at(50 + 220 * float(i), 200, 180, 200);
    }
    return made.saved();
}

Deck talkOf(int slides)
{
    Deck made = deck();
    for (int i = 0; i < slides; ++i)
        made.slide().textBox(points.join('\r')).at(60, 150, 800, 300);
    return made;
}

double applying(const QByteArray& file, int slides)
{
    const Deck talk = talkOf(slides);
    auto data = std::make_shared<ai_text_to_smartart::AITextToSmartArtData>();
    // The presentation travels as a void pointer, which carries no type and keeps nothing alive.
    // talk is declared before data and service and so outlives these locals.
    data->init({{"presentation", QVariant::fromValue(static_cast<void*>(&talk.presentation()))},
                {"SelectSlideID", talk.on(2).id()},
                {"SelectShapeIDs", QVariantList{talk.shape(2, 1).id()}}});
    KTextToSmartArtDataService service(data);
    return milliseconds([&] { service.apply(file); });
}

double copying(const QByteArray& file)
{
    const Deck talk = talkOf(3);
    return milliseconds([&] {
        // Opening belongs in the time here, because apply is handed the same unopened bytes.
        const OpenFreePresentationFileHelper opened(file);
        ShapeRange copies;
        opened.GetPresentation()->slides().item(1)->shapes().range().copyTo(talk.on(2), ShapeRange::TargetLook,
                                                                             &copies);
    });
}

void measure()
{
    const Application application;
    const QByteArray file = diagramFile();
    print("setting a diagram on a slide / opening its file and copying its shapes",
          compare(9, [&] { return applying(file, 3); }, [&] { return copying(file); }), 4);
    print("the same in a deck of 300 slides / in one of 3",
          compare(5, [&] { return applying(file, 300); }, [&] { return applying(file, 3); }), 2);
}

const Topic topic("text-to-diagram", measure);

} // namespace
