// What recolouring costs beside painting, and how it grows with the slide. The search for diagrams is taken off.
#include "bench/bench.h"
#include "host/document/table.h"
#include "host/drawing/slidepainter.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "zenpando/beautify/identify/identify.h"
#include "zenpando/theme/colour/changethemecolor.h"
#include "zenpando/theme/colour/master_colors.h"

using namespace bench;

namespace
{

const QVector<QColor> scheme{"#10202c", "#ffffff", "#1c3d52", "#e6f0f4", "#0b6e99", "#f2a541",
                             "#3fa66b", "#8a4fb0", "#f4d35e", "#c8443c", "#2255cc", "#7755aa"};

double onAllSlides(const QByteArray& file, const std::function<void(_Slide&)>& work)
{
    drawing::forgetPaintedSlides();
    const Deck deck = deckFrom(file);
    applyThemeColorsToMaster(deck.on(1).master(), scheme, BackgroundDark1);
    return milliseconds([&] {
        for (int number = 1; number <= deck.slides().count(); ++number)
            work(deck.on(number));
    });
}

double recolouring(const QByteArray& file)
{
    const UpdateThemeColorParams params;
    const auto identifying = [](_Slide& slide) {
        identify::diagram::Diagrams found;
        identify::diagram::Identify(&slide, &found).identify();
    };
    return onAllSlides(
               file, [&](_Slide& slide) { theme_color::ChangeThemeColor().updateThemeColor(&slide, true, &params); }) -
           onAllSlides(file, identifying);
}

void colourByHand(Shape& shape, int number)
{
    drawing::Color color = drawing::Color::fromQColor(QColor::fromHsv(number % 5 * 70, 200, 180));
    color.setTransparency(number % 2 * 0.5);
    shape.setFill(drawing::Fill::solid(color));
    shape.textFrame().textRange().setText(QString::number(number));
    shape.textFrame().textRange().font().setSize(6);
    shape.textFrame().textRange().font().setColor(drawing::Color());
}

QByteArray cards(int count)
{
    Deck deck = ::deck().slide();
    for (int i = 0; i < count; ++i)
        colourByHand(deck.shape().at(float(i % 20 * 47), float(i / 20 * 26), 44, 24).lastShape(), i);
    return deck.saved();
}

QByteArray table(int rows)
{
    constexpr int columns = 20;
    const Deck deck = ::deck().slide();
    const Table& table = *deck.on(1).shapes().addTable(rows, columns, 0, 0, 940, float(rows * 10))->table();
    for (int i = 0; i < rows * columns; ++i)
        colourByHand(*table.cell(i / columns + 1, i % columns + 1), i);
    return deck.saved();
}

void measure()
{
    const QByteArray talk = readFile(sampleTalk("en-16x9-branded"));
    print("recolouring a talk / painting it",
          compare(
              7, [&] { return recolouring(talk); },
              [&] { return onAllSlides(talk, [](_Slide& slide) { drawing::paintSlide(slide); }); }),
          4);
    const auto growth = [](const char* what, const QByteArray& large, const QByteArray& small) {
        print(what,
              compare(
                  7, [&] { return recolouring(large); }, [&] { return recolouring(small); }),
              12);
    };
    growth("recolouring 400 cards / 40", cards(400), cards(40));
    growth("recolouring 1000 cells / 100", table(50), table(5));
}

const Topic topic("colours", measure);

} // namespace
