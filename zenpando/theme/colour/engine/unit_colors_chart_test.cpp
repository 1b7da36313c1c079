/*
 * Builds small charts from pieces of chart XML, changes the scheme, the mode or both, and checks
 * the colours that come out, either read from the chart's elements or counted in a painted slide.
 * Some tests recolour the slide directly, others hand a change to changeLook and see how the look
 * was carried over. Boxes, notes and cards beside a chart stand for what has to keep matching it.
 * Elements are fetched again after a change, so that the checks see what is stored in the chart
 * then.
 */
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/charts_test.h"
#include "zenpando/theme/colour/colours_test.h"

#include "host/drawing/charts/chartelements.h"

using namespace theme_color;
using chart::ElementType;
using drawing::Fill;

namespace
{

// The first series is red with a yellow second point, as idx counts from 0; the second has no
// colour of its own, and the third is blue. Together they give four entries in accentsOf.
const QString columns = "<c:barChart><c:barDir val='col'/><c:grouping val='clustered'/>" +
                        series(0, filled("D01010") + "<c:dPt><c:idx val='1'/>" + filled("FFEE00") + "</c:dPt>") +
                        series(1) + series(2, filled("102070")) + labels + axisIds + "</c:barChart>";
// The middle line alone has its own colour and width: 38100 EMU are 3 points, at 12700 to the
// point.
const QString lines = "<c:lineChart><c:grouping val='standard'/>" + series(0) +
                      series(1, "<c:spPr><a:ln w='38100'>" + solid("D01010") + "</a:ln></c:spPr>") + series(2) +
                      "<c:marker val='1'/>" + axisIds + "</c:lineChart>";
// varyColors gives each slice another accent, and just the first slice has a colour of its own.
const QString pie = "<c:pieChart><c:varyColors val='1'/>" +
                    series(0, "<c:dPt><c:idx val='0'/>" + filled("20A040") + "</c:dPt>" + labels) + "</c:pieChart>";

// Of each series, and after it of its points that have their own.
std::vector<int> accentsOf(Shape& shape)
{
    std::vector<int> accents;
    // A line has no fill, so the colour of its stroke is taken instead. Accents count from 1 here:
    // a fill with the index of Accent1 gives 1.
    for (const chart::Element& element : chart::Chart(shape).elements())
        if (const auto& fill = element.fill() ? element.fill() : element.lineFill();
            fill && element.type() == ElementType::Series)
            accents.push_back(indexOf(*fill) - Accent1 + 1);
    return accents;
}

std::vector<std::vector<double>> valuesOf(const Shape& shape)
{
    std::vector<std::vector<double>> values;
    // Read from the chart's part and not from its elements, to show that recolouring leaves the
    // numbers alone. Just the first group is read, which is enough for the three plots above, as
    // each has one.
    const chart::Model model = chart::Model::read(*chart::partOf(shape));
    for (const chart::Series& one : model.groups.front().series)
        values.push_back(one.values);
    return values;
}

bool shows(const QImage& image, const QColor& color)
{
    const auto* pixels = reinterpret_cast<const QRgb*>(image.constBits());
    // The colour must match exactly, so the soft edges of bars and lines don't count, and a
    // hundred pixels or fewer are too few to be a bar, a line or a slice.
    return std::count(pixels, pixels + image.width() * image.height(), color.rgb()) > 100;
}

} // namespace

TEST(ChartColors, seriesStillDifferAndAllTextsCanBeRead)
{
    // In the order of accentsOf: in the columns the first series has accent 3 and its yellow point
    // accent 4, and the other two series have 1 and 2.
    const std::pair<QString, std::vector<int>> cases[] = {
        {columns, {3, 4, 1, 2}}, {lines, {1, 2, 3}}, {pie, {1, 2, 3}}};
    for (const int mode : {BackgroundLight1, BackgroundDark2}) {
        for (const auto& [plot, accents] : cases) {
            SCOPED_TRACE(plot.left(12).toStdString() + std::to_string(mode));
            const Deck deck = ::deck().slide();
            _Slide& slide = deck.on(1);
            // Just the line chart gets a theme override. Its lines can show the slide's accents
            // only when that is out of the way.
            Shape& shape = addChart(slide, plot, plot == lines);
            const auto values = valuesOf(shape);
            // The scheme changes before the step begins, and the picture to compare with is taken
            // in between. So the undo at the end has to take back the recolouring and nothing
            // else.
            applyThemeColorsToMaster(slide.master(), sea, mode);
            const QImage before = deck.painted(1);

            UserStep step(deck.tool(), "Colours");
            const UpdateThemeColorParams params;
            ASSERT_EQ(step.finish(ChangeThemeColor().updateThemeColor(&slide, true, &params)), S_OK);

            EXPECT_EQ(accentsOf(shape), accents);
            EXPECT_EQ(valuesOf(shape), values);
            const QImage after = deck.painted(1);
            for (const int accent : accents)
                EXPECT_TRUE(shows(after, sea[drawing::Color::Accent1 + accent - 1])) << accent;
            for (const chart::Element& element : chart::Chart(shape).elements()) {
                if (!element.textFill())
                    continue;
                // Text without a ground of its own stands on the page, whose colour is taken from
                // a pixel near the corner, away from the chart.
                const QRgb ground = element.ground() ? shownOn(slide, element.ground()->color()) : after.pixel(2, 2);
                EXPECT_GE(drawing::contrast(shownOn(slide, element.textFill()->color()), ground), 3)
                    << int(element.type());
            }
            // What was written to the document must look the same as what is held in memory.
            EXPECT_EQ(deck.reopened().painted(1), after);
            deck.tool().undo();
            EXPECT_EQ(deck.painted(1), before);
        }
    }
}

TEST(ChartColors, barsStayApartWhereAccentsLookAlikeAndTheGridStaysBehindThem)
{
    const Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    Shape& shape =
        addChart(slide, "<c:barChart><c:barDir val='col'/><c:grouping val='clustered'/>" + series(0, filled("E2001A")) +
                            series(1, filled("00457C")) + axisIds + "</c:barChart>");
    // Reads the chart again at each call, so the same helper serves before and after the change.
    const auto all = [&](ElementType type) {
        std::vector<chart::Element> found = chart::Chart(shape).elements();
        std::erase_if(found, [type](const chart::Element& element) { return element.type() != type; });
        return found;
    };
    deck.tool().change([&] { return all(ElementType::GridLines).front().setLineFill(Fill::solid(rgb(0xD9D9D9))); });
    // A red and an orange, by HSV about 29 degrees apart. The bars must end up more than 35 apart,
    // so the chart can't just rely on the scheme to keep them distinct.
    QVector<QColor> alike = sea;
    alike[drawing::Color::Accent1] = QColor("#d63b47");
    alike[drawing::Color::Accent2] = QColor("#c55a11");
    ASSERT_EQ(deck.tool().change([&] { return recolour(slide, alike, BackgroundDark1); }), S_OK);

    const std::vector<chart::Element> bars = all(ElementType::Series);
    const QRgb first = shownOn(slide, bars[0].fill()->color()), second = shownOn(slide, bars[1].fill()->color());
    EXPECT_GT(BEAUTIFYDOCUMENT::hueDistance(first, second), 35);
    // The grid began as a pale grey with a contrast of about 1.4 to white. On the dark page it has
    // to be as quiet, though light grey would be loud there.
    EXPECT_LT(drawing::contrast(shownOn(slide, all(ElementType::GridLines).front().lineFill()->color()),
                                shownOn(slide, drawing::Color(drawing::Color::Background1))),
              2);
}

TEST(ChartColors, theLoudestOfTwoBarsTakesTheOthersAccentUnlessAnotherChartHasBoth)
{
    for (const bool isAlone : {true, false}) {
        const Deck deck = ::deck().slide();
        _Slide& slide = deck.on(1);
        QVector<QColor> scheme = sea;
        const auto apply = [&](const char* first, const char* second) {
            scheme[drawing::Color::Accent1] = QColor(first);
            scheme[drawing::Color::Accent2] = QColor(second);
            return applyThemeColorsToMaster(slide.master(), scheme, BackgroundLight1);
        };
        // On white the first bar has a contrast of about 2 and the second of about 7, so the
        // second is the loud one.
        ASSERT_EQ(deck.tool().change([&] { return apply("#fda023", "#aa2b1e"); }), S_OK);
        const QString bars = "<c:barChart><c:barDir val='col'/><c:grouping val='clustered'/>" + series(0) + series(1);
        Shape& shape = addChart(slide, bars + axisIds + "</c:barChart>");
        // The other chart has a third series as well. It uses both accents too, so a swap in one
        // chart would give the same accent two meanings on the slide.
        if (!isAlone)
            addChart(slide, bars + series(2) + axisIds + "</c:barChart>");
        // Now accent 1 is the strong one, with about 5.4 on white against 2.5. For the second bar
        // to stay the loudest, the two must trade accents, which gives 2 and 1.
        const auto change = [&] { return apply("#2a7758", "#8fb04a"); };
        ASSERT_EQ(deck.tool().change([&] { return changeLook({&slide}, SlideMemory::Scheme, change); }), S_OK);

        std::vector<int> accents;
        for (const chart::Element& element : chart::Chart(shape).elements())
            if (element.type() == ElementType::Series)
                accents.push_back(element.fill()->color().getScheme() - drawing::Color::Accent1 + 1);
        EXPECT_EQ(accents, isAlone ? (std::vector{2, 1}) : (std::vector{1, 2}));
    }
}

TEST(ChartColors, linesAreSeenAndToldApartInAnyScheme)
{
    // Most accents in these schemes are greens, so lines that simply take one after the other are
    // hard to tell apart.
    const std::array<QVector<QColor>, 2> greens{{{"#0d2418", "#ffffff", "#004327", "#e1f6e9", "#007f50", "#019f97",
                                                  "#5f8831", "#00889c", "#8b7c1e", "#498967", "#008353", "#2a7d81"},
                                                 {"#102010", "#ffffff", "#203a18", "#eef6ea", "#3f7c2f", "#6f8167",
                                                  "#41a05f", "#71834e", "#609d4d", "#50805a", "#3f7c2f", "#6f8167"}}};
    for (const QVector<QColor>& scheme : greens)
        for (const int mode : {BackgroundLight1, BackgroundDark2}) {
            SCOPED_TRACE(scheme[4].name().toStdString() + std::to_string(mode));
            const Deck deck = ::deck().slide();
            _Slide& slide = deck.on(1);
            Shape& shape = addChart(slide, lines);
            const auto change = [&] { return applyThemeColorsToMaster(slide.master(), scheme, mode); };
            ASSERT_EQ(deck.tool().change([&] { return changeLook({&slide}, SlideMemory::Scheme, change); }), S_OK);

            // The page comes first in the list, so the loops below compare the lines with it as
            // well as with each other: three lines make four colours and six pairs.
            std::vector<QRgb> shown{deck.painted(1).pixel(2, 2)};
            for (const chart::Element& element : chart::Chart(shape).elements())
                if (element.type() == ElementType::Series)
                    shown.push_back(shownOn(slide, element.lineFill()->color()));
            for (size_t one = 0; one < shown.size(); ++one)
                for (size_t other = 0; other < one; ++other)
                    EXPECT_GT(drawing::difference(shown[one], shown[other]), 0.11f) << one << ' ' << other;
            // From 1, because 0 is the page itself.
            for (size_t line = 1; line < shown.size(); ++line)
                EXPECT_GT(drawing::contrast(shown[line], shown.front()), 2) << line;
        }
}

TEST(ChartColors, barsAndANoteInTheirColourStandOutFromADarkPage)
{
    const QVector<QColor> blue{"#000000", "#ffffff", "#2a5b7f", "#abdafc", "#9ec544", "#50bea3",
                               "#4a9ccc", "#9a66ca", "#c54f71", "#de9c3c", "#6ba9da", "#a0bcd3"};
    const QVector<QColor> green{"#1f302a", "#ffffff", "#23483d", "#edf4ee", "#2a7758", "#7d9f3c",
                                "#cf8f28", "#378c8a", "#c56d4e", "#6c8f80", "#2a7758", "#c56d4e"};
    Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    QString bars;
    // As many series as there are accents, so the weak ones of the scheme come into play too.
    for (int number = 0; number < 6; ++number)
        bars += series(number);
    Shape& shape = addChart(slide, "<c:barChart><c:barDir val='col'/><c:grouping val='clustered'/>" + bars + axisIds +
                                       "</c:barChart>");
    const Shape& note = addBlackText(deck, {700, 200, 200, 80}, "We are short of money.");
    // The same accent that the sixth bar takes by default, so the note has the colour of a bar.
    fontOf(note).setColor(accent(6));
    addBlackText(deck, {700, 300, 200, 80}, "All else is paid for, and will be next year");
    fontOf(deck.lastShape()).setColor(drawing::Color(drawing::Color::Text1));
    // The first scheme is simply set, as the state to start from. The second goes through
    // changeLook and is the one under test; the page is dark in both.
    ASSERT_EQ(applyThemeColorsToMaster(slide.master(), blue, BackgroundDark1), S_OK);
    const auto change = [&] { return applyThemeColorsToMaster(slide.master(), green, BackgroundDark1); };
    ASSERT_EQ(deck.tool().change([&] { return changeLook({&slide}, SlideMemory::Scheme, change); }), S_OK);
    const QRgb page = deck.painted(1).pixel(2, 2);
    for (const chart::Element& element : chart::Chart(shape).elements())
        if (element.type() == ElementType::Series)
            EXPECT_GE(drawing::contrast(shownOn(slide, element.fill()->color()), page), 2.2f);
    // The note began in the orange of blue[9], while the green scheme has a greyish green in that
    // place. It must keep at least half of the former chroma, so the plain new accent may be too
    // dull for it.
    EXPECT_GE(2 * BEAUTIFYDOCUMENT::chromaOf(shownOn(slide, fontOf(note).color())),
              BEAUTIFYDOCUMENT::chromaOf(blue[9].rgb()));
}

TEST(ChartColors, aLineAloneIsClearOnADarkPageAndAFaintOneStaysBehindAnother)
{
    const auto lineIn = [](const QString& hex) { return "<c:spPr><a:ln>" + solid(hex) + "</a:ln></c:spPr>"; };
    for (const bool isAlone : {true, false}) {
        const Deck deck = ::deck().slide();
        _Slide& slide = deck.on(1);
        Shape& shape =
            addChart(slide, "<c:lineChart><c:grouping val='standard'/>" + series(0, lineIn("C4623A")) +
                                (isAlone ? QString() : series(1, lineIn("D9C9A8"))) + axisIds + "</c:lineChart>");
        // The change itself ties the lines to accents, the first to Accent1 and the second to
        // Accent2, before it sets the scheme. What they looked like before is known from their
        // fixed colours alone.
        const auto change = [&] {
            int accent = drawing::Color::Accent1;
            for (chart::Element& element : chart::Chart(shape).elements())
                if (element.type() == ElementType::Series)
                    element.setLineFill(Fill::solid(drawing::Color(drawing::Color::SchemeColor(accent++))));
            return applyThemeColorsToMaster(slide.master(), sea, isAlone ? BackgroundDark1 : BackgroundLight1);
        };
        ASSERT_EQ(deck.tool().change([&] { return changeLook({&slide}, SlideMemory::Scheme, change); }), S_OK);
        std::vector<float> contrasts;
        for (const chart::Element& element : chart::Chart(shape).elements())
            if (element.type() == ElementType::Series)
                contrasts.push_back(drawing::contrast(shownOn(slide, element.lineFill()->color()),
                                                      shownOn(slide, drawing::Color(drawing::Color::Background1))));
        // A line alone has to be clear. Of two, the second was the faint one, with about 1.6 on
        // white against 4.1, and must stay well behind: if the first has 4.5 now, the second must
        // be below 3.
        if (isAlone)
            EXPECT_GE(contrasts[0], 3.5f);
        else
            EXPECT_LT(1.5f * contrasts[1], contrasts[0]);
    }
}

TEST(ChartColors, theGridStaysQuietAndTheLoudestSeriesLoudOnADarkGroundOfItsOwn)
{
    const Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    // The slide needs a background of its own, as the gradient set below belongs to it and not to
    // the master.
    slide.setFollowMasterBackground(false);
    Shape& shape =
        addChart(slide, "<c:barChart><c:barDir val='col'/><c:grouping val='clustered'/>" + series(0, filled("8EE39A")) +
                            series(1, filled("7C75A8")) + axisIds + "</c:barChart>");
    const auto all = [&](ElementType type) {
        std::vector<chart::Element> found = chart::Chart(shape).elements();
        std::erase_if(found, [type](const chart::Element& element) { return element.type() != type; });
        return found;
    };
    deck.tool().change([&] {
        slide.background().item(1)->setFill(Fill::gradient({{rgb(0xFF141833), 0}, {rgb(0xFF301848), 1}}));
        return all(ElementType::GridLines).front().setLineFill(Fill::solid(rgb(0xFF5A5478)));
    });
    QVector<QColor> colors = sea;
    // The first accent is a dark blue that would sink into this ground, and the second a bright
    // coral. Taken in turn, they would make the pale green series, which was the louder one, the
    // quieter of the two.
    colors[drawing::Color::Accent1] = QColor("#1f4e9c");
    colors[drawing::Color::Accent2] = QColor("#f07060");
    colors[drawing::Color::Accent3] = QColor("#ff60a0");
    ASSERT_EQ(deck.tool().change([&] { return recolour(slide, colors, BackgroundDark1); }), S_OK);

    // The ground is a gradient, so one pixel near the corner stands for it in the checks.
    const QRgb ground = deck.painted(1).pixel(2, 2);
    const auto contrastOf = [&](const Fill& fill) { return drawing::contrast(shownOn(slide, fill.color()), ground); };
    const std::vector<chart::Element> bars = all(ElementType::Series);
    EXPECT_GE(contrastOf(*bars[0].fill()), contrastOf(*bars[1].fill()));
    const Fill grid = *all(ElementType::GridLines).front().lineFill();
    // The grid was a greyish violet. It may be neither strong nor coloured now, or it would
    // compete with the bars.
    EXPECT_LT(contrastOf(grid), 3);
    EXPECT_FALSE(BEAUTIFYDOCUMENT::isColored(shownOn(slide, grid.color())));
}

TEST(ChartColors, aBoxAndANoteGoOnHavingTheColourOfTheirSeries)
{
    for (const int mode : {BackgroundLight1, BackgroundDark1}) {
        Deck deck = ::deck().slide();
        _Slide& slide = deck.on(1);
        Shape& shape =
            addChart(slide, "<c:barChart><c:barDir val='col'/><c:grouping val='clustered'/>" +
                                series(0, filled("1D4863")) + series(1, filled("E4572E")) + axisIds + "</c:barChart>");
        // Filled with the colour of the second series, with words in the page's colour on it.
        Shape& box = addCard(deck, {700, 60, 200, 80}, rgb(0xE4572E));
        box.textFrame().textRange().setText("31% of all orders");
        fontOf(box).setColor(drawing::Color(drawing::Color::Background1));
        Shape& note = addCard(deck, {700, 200, 200, 80}, {});
        // An empty fill leaves the words on the page itself, so here the font alone carries the
        // colour of the series.
        note.setFill(Fill());
        note.textFrame().textRange().setText("hardly anything new");
        fontOf(note).setColor(rgb(0xE4572E));
        ASSERT_EQ(recolour(slide, sea, mode), S_OK);
        std::vector<QRgb> bars;
        for (const chart::Element& element : chart::Chart(shape).elements())
            if (element.type() == ElementType::Series)
                bars.push_back(shownOn(slide, element.fill()->color()));
        // The box must match the bar exactly. The words are held to its hue alone, within 5
        // degrees, so they may be lighter or darker where the page asks for it.
        EXPECT_EQ(shownOn(slide, box.fill().color()), bars[1]);
        EXPECT_LE(BEAUTIFYDOCUMENT::hueDistance(shownOn(slide, fontOf(note).color()), bars[1]), 5);
    }
}

TEST(ChartColors, barsAndTheWordsThatMeanThemByTheirHueStayTogether)
{
    using Pairs = std::vector<std::pair<const char*, QRgb>>; // bars and words
    // In the first set the words differ clearly from their bars, such as a deep blue beside
    // turquoise. In the second they are the same colour or a darker tone of it.
    for (const Pairs& pairs : {Pairs{{"FB8C00", 0xF46524}, {"27C7BD", 0x01579B}},
                               {{"B4532A", 0xB4532A}, {"D9A441", 0x9A6F14}, {"6B7F5E", 0x566849}}}) {
        Deck deck = ::deck().slide();
        _Slide& slide = deck.on(1);
        QString bars;
        std::vector<Shape*> notes;
        for (const auto& [bar, words] : pairs) {
            // The number of notes so far is also the number of the series, so a bar and its words
            // share an index. The notes stand 100 points apart, at 60, 160 and 260.
            bars += series(int(notes.size()), filled(bar));
            notes.push_back(&addCard(deck, {700, 60 + 100 * double(notes.size()), 200, 60}, {}));
            notes.back()->setFill(Fill());
            notes.back()->textFrame().textRange().setText("March to September");
            fontOf(*notes.back()).setColor(rgb(words));
        }
        Shape& shape = addChart(slide, "<c:barChart><c:barDir val='col'/><c:grouping val='clustered'/>" + bars +
                                           axisIds + "</c:barChart>");
        ASSERT_EQ(recolour(slide, sea, BackgroundLight1), S_OK);
        // Counts the series in step with the notes; at() would throw if the chart had more series
        // than there are notes.
        size_t number = 0;
        for (const chart::Element& element : chart::Chart(shape).elements())
            if (element.type() == ElementType::Series)
                EXPECT_LE(BEAUTIFYDOCUMENT::hueDistance(shownOn(slide, element.fill()->color()),
                                                        shownOn(slide, fontOf(*notes.at(number++)).color())),
                          35);
    }
}

TEST(ChartColors, palePartsStayAsPaleAsInTheKeyBesideThem)
{
    Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    Shape& shape =
        addChart(slide, "<c:barChart><c:barDir val='col'/><c:grouping val='clustered'/>" + series(0, filled("0E88A8")) +
                            series(1, filled("B4BCC4")) + series(2, filled("E9763A")) + axisIds + "</c:barChart>");
    // Three little squares with the colours of the three series, in the same order, as a key drawn
    // by hand. The middle one is a pale grey.
    std::vector<Shape*> key;
    for (const auto& [top, color] : {std::pair(60, 0xFF0E88A8), {120, 0xFFB4BCC4}, {180, 0xFFE9763A}})
        key.push_back(&addCard(deck, {700, double(top), 20, 20}, rgb(color)));
    ASSERT_EQ(recolour(slide, sea, BackgroundDark1), S_OK);
    size_t number = 0;
    for (const chart::Element& element : chart::Chart(shape).elements())
        if (element.type() == ElementType::Series)
            EXPECT_EQ(shownOn(slide, element.fill()->color()), shownOn(slide, key.at(number++)->fill().color()));
    // Without this, a chart in which no series was found would pass.
    EXPECT_EQ(number, key.size());
}

TEST(ChartColors, wordsAreReadOnWhitePaperThatStaysWhiteWhenThePageTurnsDark)
{
    Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    // The chart, once it has its frame below, lies wholly within this card: from 60 to 660 across
    // and 60 to 460 down, on paper that goes from 40 to 740 and from 40 to 500.
    addCard(deck, {40, 40, 700, 460}, rgb(0xFFFFFF));
    Shape& shape = addChart(slide, "<c:barChart><c:barDir val='col'/><c:grouping val='clustered'/>" + series(0) +
                                       series(1) + axisIds + "</c:barChart>");
    shape.setFrame({60, 60, 600, 400});
    // Just the mapping of the colours turns dark. The card has a fixed white, so it stays, and the
    // words of the chart must not turn light with the page.
    ASSERT_EQ(deck.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Scheme,
                          [&] { return slide.setColorMapping(drawing::SchemeColorMapping::dark()); });
    }),
              S_OK);
    // Makes sure that the loop has met an axis with text at all.
    int axes = 0;
    for (const chart::Element& element : chart::Chart(shape).elements())
        if (element.type() == ElementType::Axis && element.textFill()) {
            EXPECT_GE(drawing::contrast(shownOn(slide, element.textFill()->color()), 0xFFFFFFFF), 3);
            ++axes;
        }
    EXPECT_GT(axes, 0);
}

TEST(ChartColors, aRedSeriesAmongCalmOnesStaysAndNoOtherTurnsRed)
{
    // The same red as the fill of the first series below.
    constexpr QRgb critical = 0xFFD84315;
    const Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    Shape& shape =
        addChart(slide, "<c:barChart><c:barDir val='col'/><c:grouping val='stacked'/>" + series(0, filled("D84315")) +
                            series(1, filled("80CBC4")) + axisIds + "</c:barChart>");
    // The first two accents are one red. The second series would turn red with either of them, and
    // would then look like the critical one.
    QVector<QColor> withReds = sea;
    withReds[drawing::Color::Accent1] = withReds[drawing::Color::Accent2] = QColor("#c8443c");

    ASSERT_EQ(deck.tool().change([&] { return recolour(slide, withReds, BackgroundLight1); }), S_OK);

    std::vector<QRgb> colors;
    for (const chart::Element& element : chart::Chart(shape).elements())
        if (element.type() == ElementType::Series)
            colors.push_back(shownOn(slide, element.fill()->color()));
    // Must hold before the two are used by index.
    ASSERT_EQ(colors.size(), 2u);
    EXPECT_EQ(colors[0], critical);
    EXPECT_GT(BEAUTIFYDOCUMENT::hueDistance(colors[1], critical), 35);
}

TEST(ChartColors, aRedLimitAcrossBarsStaysAndTheyDontTurnRed)
{
    // The same colour as the stroke of the line below.
    constexpr QRgb limit = 0xFFC0322B;
    const Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    // Two groups in one plot: the bars come first, and the limit is a line across them, 3 points
    // wide.
    Shape& shape =
        addChart(slide, "<c:barChart><c:barDir val='col'/><c:grouping val='clustered'/>" + series(0, filled("2F5D8C")) +
                            axisIds + "</c:barChart><c:lineChart><c:grouping val='standard'/>" +
                            series(1, "<c:spPr><a:ln w='38100'>" + solid("C0322B") + "</a:ln></c:spPr>") + axisIds +
                            "</c:lineChart>");
    QVector<QColor> withReds = sea;
    withReds[drawing::Color::Accent1] = withReds[drawing::Color::Accent2] = QColor("#d43b47");

    ASSERT_EQ(deck.tool().change([&] { return recolour(slide, withReds, BackgroundLight1); }), S_OK);

    std::vector<QRgb> colors;
    // mainFill serves bars and line alike, so the list has the bars at 0 and the limit at 1.
    for (const chart::Element& element : chart::Chart(shape).elements())
        if (element.type() == ElementType::Series)
            colors.push_back(shownOn(slide, element.mainFill()->color()));
    ASSERT_EQ(colors.size(), 2u);
    EXPECT_GT(BEAUTIFYDOCUMENT::hueDistance(colors[0], limit), 35);
    EXPECT_EQ(colors[1], limit);
}

TEST(ChartColors, labelsAreAboutAsClearOnTheNewColourOfTheirSlice)
{
    const Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    // The slices have no colours of their own and take the accents, which the change below
    // replaces.
    Shape& shape = addChart(slide, "<c:pieChart><c:varyColors val='1'/>" + series(0, labels) + "</c:pieChart>");
    const auto change = [&] {
        drawing::ThemeColorScheme scheme = slide.colorScheme();
        // No single text colour suits all three: black has about 3.7 on the first and white about
        // 5.7, while the pale second one needs dark words.
        const std::array colors{0xFFC03030, 0xFFF8DCCC, 0xFF7A3B73}; // black is visible on the first, but faint
        for (int accent = 0; accent < int(colors.size()); ++accent)
            scheme.setColor(drawing::Color::Accent1 + accent, drawing::Color::fromRgb(colors[size_t(accent)]));
        return slide.master()->setColorScheme(scheme);
    };
    ASSERT_EQ(deck.tool().change([&] { return changeLook({&slide}, SlideMemory::Scheme, change); }), S_OK);

    // Taken after the change, so that labels and slices are both resolved with the new scheme.
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    // The labels of single points are checked, each against the slice it stands on; those of the
    // series as a whole have a negative point and are left out.
    for (const chart::Element& element : chart::Chart(shape).elements())
        if (element.type() == ElementType::DataLabel && element.point() >= 0)
            EXPECT_GE(
                drawing::contrast(element.textFill()->color().toRgb(theme), element.ground()->color().toRgb(theme)),
                drawing::readableContrast)
                << element.point();
}

TEST(ChartColors, whitePaperOfAChartTurnsDarkWithThePage)
{
    for (const int mode : {BackgroundLight1, BackgroundDark1}) {
        const Deck deck = ::deck().slide();
        _Slide& slide = deck.on(1);
        Shape& shape = addChart(slide, columns);
        const auto setPaper = [&](ElementType type, QRgb color) {
            for (chart::Element& element : chart::Chart(shape).elements())
                if (element.type() == type)
                    element.setFill(Fill::solid(rgb(color)));
            return S_OK;
        };
        // White for the whole chart and a light grey for the plot on it, so both kinds of paper
        // are tried: the one that takes the page's colour and the one that becomes a little
        // lighter than it.
        deck.tool().change([&] {
            setPaper(ElementType::ChartArea, 0xFFFFFF);
            return setPaper(ElementType::PlotArea, 0xD9D9D9);
        });

        ASSERT_EQ(recolour(slide, sea, mode), S_OK);

        // The comparison works both ways: below 90 on the dark page, and not below it on the light
        // one, where the paper has to stay light.
        for (const chart::Element& element : chart::Chart(shape).elements())
            if (element.type() == ElementType::ChartArea || element.type() == ElementType::PlotArea)
                EXPECT_EQ(qGray(shownOn(slide, element.fill()->color())) < 90, mode == BackgroundDark1);
    }
}

TEST(ChartColors, chartsOfOtherTypesAndBrokenOnesArePassedOver)
{
    Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    Shape& other = addChart(slide, lines, true);
    Shape& wanted = addChart(slide, columns);
    // A bar chart without series, then a chart with an empty plot, and then one whose part is
    // taken away while its shape stays on the slide.
    addChart(slide, "<c:barChart><c:barDir val='col'/></c:barChart>");
    addChart(slide, "");
    slide.journal().removePart(const_cast<package::Part&>(*chart::partOf(addChart(slide, columns))));
    // Added after the broken charts, to show that the recolouring gets past them and reaches the
    // other shapes.
    Shape& card = addCard(deck, {800, 40, 100, 100}, rgb(0x20A040));

    ASSERT_EQ(recolour(slide, sea, BackgroundDark1, {.targetChartTypes = {UpdateThemeColorParams::ColumnChart}}), S_OK);

    // The line chart isn't of the wanted type, so its theme override must still be there.
    EXPECT_TRUE(chart::partOf(other)->firstTarget("/themeOverride"));
    // Three series and the one point with its own look.
    EXPECT_EQ(accentsOf(wanted).size(), 4u);
    EXPECT_GT(accentsOf(wanted).front(), 0);
    EXPECT_EQ(indexOf(card.fill()), Accent1);
}

TEST(ChartColors, aChartGoesBackToItsAutomaticLook)
{
    const Deck deck = ::deck().slide();
    Shape& shape = addChart(deck.on(1), columns);
    chart::Chart chart(shape);

    // An empty fill takes away the element's own colour, and what is left comes from the style of
    // the chart.
    for (chart::Element& element : chart.elements())
        ASSERT_EQ(element.setFill({}), S_OK);
    ASSERT_EQ(chart.setStyle(10), S_OK);

    // The second point is still listed, but without a colour of its own it follows its series: 1
    // and 1, and then 2 and 3 for the others.
    EXPECT_EQ(accentsOf(shape), (std::vector{1, 1, 2, 3}));
    EXPECT_EQ(chart.style(), 10);
    // The chart schema wants c:style ahead of c:chart, so it can't just be added at the end.
    EXPECT_STREQ(chart::partOf(shape)->root().first_child().name(), "c:style");
}
