// What the colours of a drawing say. Things in one colour belong together, others are told apart by theirs, red and
// green say no and yes, and a strong arrow matters more than a faint one.
#pragma once

#include "host/drawing/color.h"

#include <QSize>

#include <map>
#include <optional>
#include <vector>

class Shape;

namespace drawing
{
class SchemeColorInterpreter;
}

namespace BEAUTIFYDOCUMENT
{

// The accents of a theme, that in the most similar hue first; greys aren't among them.
std::vector<drawing::Color> accentsLike(QRgb color, const drawing::SchemeColorInterpreter& theme);

// In each brightness in turn. None shines more than its accent or the former colour.
std::vector<drawing::Color> shadesOf(const std::vector<drawing::Color>& accents, const std::vector<double>& brightness,
                                     QRgb former, const drawing::SchemeColorInterpreter& theme);

int hueDistance(QRgb one, QRgb other); // degrees
// The same with its direction, for colours that run into each other. No further than most look well together.
int hueStep(QRgb from, QRgb to);

constexpr int leastHue = 30; // of 255, between the channels: a dull green is no grey
bool hasHue(QRgb color, int leastChroma = leastHue);
bool areOfOneHue(QRgb one, QRgb other, int degrees = 30, int leastChroma = leastHue);
// Between dark and light, as a taupe: it can be seen on any page, and goes with any accent.
bool isMiddleGrey(QRgb color);

// Pure ones: those in which people tick and cross out. Words may be darker than what is drawn, and are paler on a dark
// page.
enum class Signal { None, Red, Green };
Signal signalOf(QRgb color, double darkest = 0.3);
Signal signalOfWords(QRgb color);

// One new colour for each former one of a slide, after a change of its look. To be asked when each thing can be seen.
class SharedColors
{
public:
    enum class Part { Fill, Line, Words };
    struct Former { // in a plain colour
        Part part;
        QRgb color;
        bool isOfTheme; // it may mean nothing
        float contrast; // to what is painted behind the shape
        int start = 0;
        int length = 0; // of words among others, 0 for all of a shape's
    };
    // The page's ground, where that has one colour.
    static std::vector<Former> partsOf(const Shape& shape, const std::vector<QRgb>& ground,
                                       const std::optional<QRgb>& page, const drawing::SchemeColorInterpreter& theme);

    SharedColors(const drawing::SchemeColorInterpreter& theme, const std::optional<QRgb>& page);

    void add(Shape& shape, const std::vector<Former>& parts, const std::vector<QRgb>& ground,
             bool bearsLightWords = false);
    void keep();

private:
    struct Thing {
        Shape* shape;
        Part part;
        QSize size;
        bool isLarge; // it may be quieter than the others
        bool isLine;  // no edge of a shape
        float formerContrast;
        std::vector<QRgb> ground;
        drawing::Color color;
        QRgb now;
    };
    struct Things {
        bool isOfTheme = false;
        bool isSignal = false;       // in red or green, which stays
        bool bearWords = false;      // light ones, or any of their own
        bool bearLightWords = false; // as they did before
        std::vector<Thing> all;
    };

    struct Stretch { // of a text
        Shape* shape;
        QRgb former;
        int start;
        int length;
    };

    bool isPageDark() const;
    Things& thingsIn(QRgb former);
    void share(QRgb former, Things& things);
    void keepSignal(QRgb former, Things& things);
    bool haveJoined(const Things& things, const Things& others, bool hadOtherHues) const;
    void takeFreeAccent(QRgb former, Things& things);
    bool isFaint(const Thing& line, QRgb color) const;
    void strengthen(Things& things);
    void brighten(Things& things);
    void follow(const Stretch& words);
    void recolor(Things& things, const drawing::Color& color);
    void recolor(Thing& thing, const drawing::Color& color);

    const drawing::SchemeColorInterpreter& m_theme;
    std::optional<QRgb> m_page;
    std::map<QRgb, Things> m_kinds; // by their former colours
    std::vector<Stretch> m_stretches;
};

} // namespace BEAUTIFYDOCUMENT
