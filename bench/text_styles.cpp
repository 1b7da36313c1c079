// What a style under the pointer costs: on the slide, painted, and taken back again.
#include "bench/bench.h"
#include "host/document/application.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/slidepainter.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "zenpando/textbox/styles/style_procedures.h"
#include "zenpando/textbox/styles/stylepreview.h"

using namespace bench;

namespace
{

// Measures showing a style on the text of slide 2 and taking it back, first against opening the
// style's file and painting the slide, then in a deck of 300 slides against one of 3. styleFile
// makes the style once as bytes, while hovering and opening build a new talk for each run. In
// hovering, the preview begins before the style is applied and is cancelled after the painting.
// The Application in measure lives as long as the measuring.
struct Application : HostFixture {
    void TestBody() override {}
};

const QStringList points{"Dig the beds", "Sow the peas", "Pick the beans", "Rake the leaves"};
constexpr double scale = 1; // pixels for a point

QByteArray styleFile()
{
    Deck made = deck().slide();
    made.shape("Card").at(90, 90, 420, 220).fill(accent(1)).tagged(StyleTag::shapeType, "1");
    made.tagged(StyleTag::adjustWidth, "100_20").tagged(StyleTag::adjustHeight, "100_20");
    made.tagged(StyleTag::adjustLeft, "0_-10").tagged(StyleTag::adjustTop, "0_-10");
    made.textBox("First level").at(100, 100, 400, 200).tagged(StyleTag::shapeType, "0");
    made.tagged(StyleTag::templateType, "1");
    // The last shape is the text box, so the card keeps its size setting.
    made.lastShape().textFrame().setAutoSize(FitGrowShape);
    return made.saved();
}

Deck talkOf(int slides)
{
    // The four points are joined into one box as four paragraphs. Ask for at least 2 slides, since
    // the callers work on slide 2.
    Deck made = deck();
    for (int i = 0; i < slides; ++i)
        made.slide().textBox(points.join('\r')).at(60, 150, 800, 300);
    return made;
}

double hovering(const QByteArray& file, int slides)
{
    const Deck talk = talkOf(slides);
    StyleRequest request;
    request.guid = newGuidString();
    request.kind = TextboxKind::MultPara;
    // Painted once off the clock, so that what a first painting of this slide costs extra doesn't
    // count for the style.
    drawing::paintSlide(talk.on(2), scale);
    return milliseconds([&] {
        // Opened inside the timed part, as in opening, so that both sides of the first comparison
        // bear the cost of the file. Closing it counts as well, since the helper goes at the end
        // of the lambda.
        const OpenFreePresentationFileHelper opened(file);
        StylePreview preview;
        preview.begin(talk.presentation(), [] {});
        applyTemplateSlide(talk.shape(2, 1), *opened.GetPresentation()->slides().item(1), request);
        drawing::paintSlide(talk.on(2), scale);
        preview.cancel();
    });
}

double opening(const QByteArray& file)
{
    const Deck talk = talkOf(3);
    return milliseconds([&] {
        const OpenFreePresentationFileHelper opened(file);
        drawing::paintSlide(talk.on(2), scale);
    });
}

void measure()
{
    const Application application;
    const QByteArray file = styleFile();
    print("showing a style on a text / opening its file and painting the slide",
          compare(
              9, [&] { return hovering(file, 3); }, [&] { return opening(file); }),
          5);
    print("the same in a deck of 300 slides / in one of 3",
          compare(
              5, [&] { return hovering(file, 300); }, [&] { return hovering(file, 3); }),
          1.3);
}

const Topic topic("text-styles", measure);

} // namespace
