// What has become of the colours that one slide of a deck had.
#pragma once

#include "zenpando/beautify/apply/memory/colours/deck_tones.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/base/result.h"
#include "host/drawing/color.h"
#include "host/drawing/scheme.h"

#include <map>
#include <optional>
#include <utility>
#include <vector>

class DeckTones::Present
{
public:
    Present(_Slide& slide, const Tones& tones, const std::vector<Place>& greys = {});

    static bool isPlain(const drawing::Fill& fill);
    static bool areFellows(const QRectF& one, const QRectF& other);            // in their sizes
    static std::vector<std::pair<int, drawing::Color>> seriesOf(Shape& chart); // by their numbers among all its parts
    static std::optional<drawing::Color> colorOfTitle(_Slide& slide);
    static std::optional<drawing::Color> colorAt(Shape& shape, const Place& place);

    // The colour that most of these have now. Words may have lost theirs to be read.
    std::optional<drawing::Color> mainOf(QRgb former) const;

    // Something in another colour has that hue now, or a grey one like those in this colour.
    bool isTaken(QRgb former, const drawing::Color& color) const;

    // On this slide alone, as the parts of a drawing.
    bool hasContentStayed(QRgb former, const DeckTones& deck) const;

    // Shades of one hue that have stayed so, as the boxes and the barrel of one drawing: that of most things first.
    std::vector<std::vector<QRgb>> familiesOfContent(const DeckTones& deck) const;

    // All that is drawn in it, but for what comes back on other slides.
    bool canContentBecome(QRgb former, const drawing::Color& color, const DeckTones& deck) const;

    // As light as it was.
    drawing::Color asLightAs(QRgb former, const drawing::Color& color) const;

    bool isOfWordsAlone(QRgb former) const;

    // Where something drawn has stayed, it was for a reason, which holds for the others, too.
    std::optional<drawing::Color> sharedColorFor(QRgb former) const;

    bool isKeptInChart(QRgb former) const;

    // What the marks and lines have become in which the deck was dressed.
    std::vector<std::pair<drawing::Color, QRgb>> dressIn(QRgb former, const RepeatedPlaces& places) const;

    bool isDressedIn(QRgb former, const drawing::Color& color, const RepeatedPlaces& places) const;

    // Words that have become plain get a colour back with what is drawn in it, but for those of headlines, and those
    // in a slate, which were as plain before. What comes back on other slides is the deck's dress, and doesn't take the
    // colour of a chart, or one that this slide needs beside its own things. S_FALSE if some can't have that colour.
    HRESULT share(QRgb former, const drawing::Color& color, const DeckTones& deck, Sharing sharing, bool says);

    // For another colour, wherever it has stayed, and hardly stronger than it was.
    HRESULT leave(QRgb former, const drawing::Color& color);

    // Headings in the colour of the slide's title, which has another one now.
    HRESULT followTitle(QRgb former);

    // The heads and bands of tables, and charts in one hue, that were in that of the deck's headlines.
    HRESULT followInTablesAndCharts(QRgb headline, const drawing::Color& next);

    // Words in the hue of the area that they stand on: brown ones on honey, which has turned blue.
    HRESULT followAreas();

    // Headings of two cards, each in the hue of its own, may have crossed.
    HRESULT followCards();

    // The lighter one of boxes in one hue, or of two bars: most other slides haven't its shade, and it may have stayed,
    // with all in its colour. Large areas have their own ways.
    HRESULT followFellows(const Present& large, const DeckTones& deck);

    HRESULT tellApart(const DeckTones& deck);

private:
    static constexpr double halfway = 0.5; // to black

    struct Thing {
        Shape* shape;
        Place place;
        drawing::Color color;
        QRgb now;
    };

    bool haveMet(const Thing& one, const Thing& other) const;
    std::optional<QRgb> findMet(const std::vector<Thing>& things, const std::vector<Thing>& others) const;
    HRESULT stepAside(QRgb former, QRgb met, const DeckTones& deck);

    // What the areas like this one have become, where all had its hue. Marks that come back are none.
    std::optional<drawing::Color> shadeOfFellows(QRgb former, const Thing& area, const DeckTones& deck) const;

    // In the dark, a dim arrow is lost sooner than an area.
    bool canBecome(const Thing& thing, QRgb next, bool mayWordsTurn = false) const;

    QRgb seen(const drawing::Color& color) const { return color.toRgb(m_theme) | 0xFF000000; }

    void give(Thing& thing, const drawing::Color& color);

    BEAUTIFYDOCUMENT::TextRuns runsOf(const Thing& words) const;
    double sizeOf(const Thing& thing) const; // 0 for all but words

    // Others as large were in another hue, and have this one now: good and bad would look alike.
    bool isToldFromFellows(const Thing& words, QRgb former, const drawing::Color& color) const;

    void setColor(Thing& words, BEAUTIFYDOCUMENT::TextRuns runs, const drawing::Color& color);

    const SlideGrounds& grounds();

    bool isReadIn(const Thing& words, const drawing::Color& color);

    // Names below photos stay alike, though a picture of the page is a little darker behind one of them.
    void shareShades(const std::vector<Thing*>& things);

    // In a shade that can be read.
    void write(Thing& thing, const drawing::Color& color);

    _Slide& m_slide;
    drawing::SchemeColorInterpreter m_theme;
    std::map<QRgb, std::vector<Thing>> m_kinds; // by their former colours
    std::vector<Thing> m_greys;
    std::optional<SlideGrounds> m_grounds; // below its words, until an area changes
};
