// What colours say beside each other, whatever look a slide gets: things in one colour belong together, equal ones are
// told apart by theirs, and a strong one stands out from quiet ones. Single things have found their new colours before.
// Where these have broken a relation, all that it concerns is put in order again.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <map>
#include <set>
#include <utility>
#include <vector>

class _Slide;

class ColorRelations
{
public:
    ColorRelations() = default;
    // Before a change. `seen` is the slide in the look that it has, among the others of its deck.
    ColorRelations(const std::vector<colored::Thing>& things, const colored::Dress& dress, _Slide& seen);
    void keep(_Slide& slide) const; // when all has its colours but the words

private:
    using Place = std::pair<int, int>; // by shape and cell
    using Paints = std::map<Place, colored::Paint>;
    class Present;

    void findSets(const std::vector<colored::Thing>& things);
    void findQuietOnes(const std::vector<colored::Thing>& things, _Slide& seen);
    void findWeakerShades(const std::vector<colored::Thing>& things, _Slide& seen);
    void dressAlike(Present& present) const;
    std::map<QRgb, drawing::Color> accentsOfSets(const Present& present) const; // by the former colours
    void share(Present& present) const;
    void tellApart(Present& present) const;
    void partShades(const Paints& set, Present& present) const;
    void partFromMark(const Paints& set, Present& present) const;
    void partFromBands(const Paints& set, Present& present) const;
    using Change = std::pair<const QRgb, QRgb>; // from the former colour
    static drawing::Color shadeBeside(const Change& moving, const Change& staying, const Present& present);
    bool losesWords(const Change& moving, const Change& staying, const Present& present) const;
    void standBack(Present& present) const;
    void recolor(Change change, const drawing::Color& next, Present& present) const;

    struct Quiet {
        int shape;
        int strongOne;        // that it stood behind
        float contrast;       // to the page
        bool isShade = false; // of the strong one: it may be the brighter one now, but not the same
    };
    struct OfDeck {
        bool isMain; // in the colour of headings
        bool isLarge;
        bool isOfSet; // of equal things in several hues
    };
    Paints m_all;                     // picked by hand, or accents of the theme
    std::map<Place, OfDeck> m_ofDeck; // what stands on the slides around, too
    std::vector<Paints> m_sets;       // of equal things
    std::vector<Quiet> m_quiet;
    std::set<QRgb> m_belowLightWords;
};
