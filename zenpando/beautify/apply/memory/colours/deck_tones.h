// Each colour that a deck shows becomes one new colour, whatever carries it: areas, lines, words, on all slides. Each
// slide, and each kind of thing, has found new colours by itself, and may have torn apart what belonged together.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"
#include "zenpando/beautify/apply/memory/colours/repeated_places.h"

#include "host/base/result.h"

#include <map>
#include <optional>
#include <set>
#include <vector>

class NamedColors;
class Shape;
class _Slide;

class DeckTones
{
public:
    // Before a change. Tables and what lies behind a good part of the page have their own ways, but lead what has the
    // same colour on their slide. Charts lead, too, and words in the colour of their slide's title go with it.
    void add(_Slide& slide, const std::vector<colored::Thing>& things, const NamedColors& named);

    // When all slides have their colours. The theme's one that most slides have found counts, as long as it tells apart
    // what was told apart; else that of the slide. Inside the caller's step.
    HRESULT keep() const;
    // At the very end: things that were told apart by their colours, and are in one now. Those that have gone further
    // from their own hue take a free accent.
    HRESULT tellApart() const;

private:
    enum class Part { Fill, Line, Words, Series, Cell };
    struct Place {
        int shape;
        Part part;
        int start = 0; // of words; the number of a series or a cell
        int length = 0;
        std::optional<QRgb> area = {}; // below words in the same shape
        QRectF frame = {};             // as it was
        int card = 0;                  // in the same hue, below words in a box of their own, or headed by them
    };
    enum class Sharing { All, Content, Dress, AllButDress, LikeHeadlines };
    using Tones = std::map<QRgb, std::vector<Place>>; // by the colours that they had
    class Present;
    struct OfDeck;

    struct Known {
        _Slide* slide;
        Tones tones;
        Tones areas;  // the large ones
        Tones cells;  // of tables, the first in each colour
        Tones ofPage; // the theme's for words and grounds, where these have a hue, with all that looks like them
        Tones tints;  // pale cards with hardly a hue, where all have the same
        std::vector<Place> greys;  // areas without a hue, which may have got one
        std::optional<QRgb> title; // the colour of its words
        // Red, amber and green ones, but for words in a colour of the deck's art; those that the slide names, and those
        // of a scale.
        std::set<QRgb> telling;
        std::set<QRgb> marked; // yellow cells among others: a note in their colour goes with them
        std::set<QRgb> apart;  // each of one of several equal shapes
    };
    HRESULT share(QRgb former, bool says, const OfDeck& ofDeck, const std::optional<drawing::Color>& ofArea,
                  Present& present) const;
    // All of them go, or the lead is with those that stay.
    std::optional<drawing::Color> leadOfAreas(QRgb former, bool stays, const Present& present, Present& areas) const;
    // That of a band in one of its colours, as boxes in a single one go with theirs; else what the deck has found.
    static std::optional<drawing::Color> nextOfFamily(const std::vector<QRgb>& family, const OfDeck& ofDeck,
                                                      const Present& areas, const Present& present);
    HRESULT shareInFamily(const std::vector<QRgb>& family, const Known& known, const OfDeck& ofDeck,
                          const Present& areas, Present& present) const;
    bool isToldApart(const Known& known, QRgb former, const Present& present) const;
    HRESULT shareColorsOfPage(const Known& known) const;
    // Where most headlines in one colour have taken one of the theme's, whatever else has it goes with them: also large
    // areas, tints, and what would warn by it elsewhere.
    std::map<QRgb, drawing::Color> colorsOfHeadlines() const;
    HRESULT followHeadlines(const Known& known, const std::map<QRgb, drawing::Color>& headlines,
                            Present& present) const;

    struct Headline {
        _Slide* slide;
        Place words;
        QRgb color;
    };
    std::vector<Headline> m_headlines;
    std::vector<Known> m_slides;
    RepeatedPlaces m_places;
};

constexpr int leastTint = 12; // chroma of pale cards, which have a hue beside a heading in the same one
