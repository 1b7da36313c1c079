// What the animated parts of a slide look like at a moment, as far as effects have changed them.
#pragma once

#include "host/animation/effectscript.h"

#include <QColor>

namespace animation
{

struct Look {
    struct Filter {
        QString name;
        double shown = 1; // part of the shape
        bool comes = true;
    };

    bool isVisible = true;
    QPointF centre; // in parts of the slide
    QSizeF size;
    double rotation = 0; // degrees, beyond the shape's own
    double opacity = 1;
    std::optional<QColor> fill, line, text;
    std::vector<Filter> filters;
    std::optional<double> counted; // so much of its number shows

    bool isInPlace(const Target& target) const;
};

// Plays groups of effects one after another or side by side. Times are milliseconds of one clock, and never go back.
class Looks
{
public:
    explicit Looks(const EffectScript& script);

    void begin(const ClickGroup& group, double now);
    void finish(double now); // all that has begun is at its end
    bool isMoving(double now) const;
    double end() const { return m_end; } // of what has begun; repetitions without end don't count
    std::vector<Look> at(double now);

private:
    struct Played {
        const Action* action;
        double start; // of its group
        bool isFinished = false;
        bool hasBegun = false;
        Look before; // as it found the target
    };
    Look original(int target) const;
    Look lookOf(int target, double now, const Played* until) const;
    void apply(Look& look, const Played& played, double now, bool asFinished) const;
    void reach(double now);

    const EffectScript* m_script;
    std::vector<std::vector<Played>> m_played; // by target, in the order of their beginning
    double m_end = 0;
    double m_endOfRepeats = 0;
};

} // namespace animation
