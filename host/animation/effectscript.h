// A slide's timeline read for playing: which parts of shapes change, by what, and when after which click. It knows no
// more of the document than that and changes nothing.
#pragma once

#include "host/animation/animationeffect.h"

#include <QPainterPath>
#include <QPointF>
#include <QSizeF>

#include <array>
#include <optional>
#include <vector>

class _Slide;

namespace animation
{

// A stretch of time inside another one; milliseconds.
struct Timing {
    double delay = 0;
    double length = 0;
    double repeat = 1; // infinite: until the next click
    bool reverses = false;
    double accel = 0; // parts of the length
    double decel = 0;
    bool holds = true; // what it has reached stays

    struct Moment {
        double time = 0; // from 0 to the length
        bool hasEnded = false;
    };
    Moment at(double elapsed) const; // since its beginning
    double total() const;            // with its repetitions, without the delay
};

// A shape, or a part of its text.
struct Target {
    static constexpr int Whole = -1;
    static constexpr int Ground = -2; // the shape without its text

    Shape* shape = nullptr;
    int part = Whole; // or a paragraph, from 0
    QPointF centre;   // in parts of the slide, like all places in formulas
    QSizeF size;
    bool isHidden = false; // until its first effect shows it
};

struct Action {
    enum Kind { Values, Visibility, Colour, Motion, Scale, Turn, Filter, Count };
    struct Key {
        double time = 0; // 0 to 1
        QString value;
        QString formula; // of "$", which is the value
    };

    Kind kind = Values;
    int target = 0;
    Property property = Property::None;
    Timing effect; // its delay counts from the click
    Timing own;    // inside the effect
    std::vector<Key> keys;
    bool jumps = false; // from key to key
    bool on = true;     // shows, or comes in; counts up; has a colour at all
    drawing::Color colour;
    std::optional<std::array<double, 3>> colourShift; // hue in degrees, saturation, lightness; in place of the colour
    QPainterPath path;
    std::optional<QPointF> from, to, by; // of sizes, 1 = its own one; of turns x holds the degrees
    QString filter;
};

struct ClickGroup {
    std::vector<Action> actions; // in the order of their beginning
    double length = 0;
    bool goesOn = false; // repeats until the next click
};

struct EffectScript {
    struct ClickSequence {
        int shape = 0; // whose click starts each group in turn
        std::vector<ClickGroup> groups;
    };

    std::vector<Target> targets;
    std::vector<ClickGroup> main;
    bool startsWithSlide = false; // its first group needs no click
    std::vector<ClickSequence> clicked;

    bool isEmpty() const { return targets.empty(); }

    // Longer effects are played in the given time; 0 = all in their own.
    static EffectScript of(_Slide& slide, double longest = 0);
};

} // namespace animation
