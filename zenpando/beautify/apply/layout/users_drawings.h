// What the user has drawn beside his words and pictures: bands, veils, arrows, ornaments. In the deck's own look it
// stays when the rest moves into a template. Cards that hold nothing but what moves give way to the template's.
#pragma once

#include "zenpando/beautify/apply/applystate.h"

#include <QSet>

class UsersDrawings
{
public:
    UsersDrawings() = default;                       // in a design of the template's own none stay
    explicit UsersDrawings(const ApplyState& state); // once it is known what moves

    bool stays(Shape& shape) const { return m_staying.contains(&shape); }
    // Arrows and lines between texts that move, or behind them, would lead nowhere, a veil over a photo that moves
    // would hide the slide, and a band from edge to edge of the page would lose its words: then the template is not for
    // it.
    bool wouldBeTorn() const { return m_wouldBeTorn; }

private:
    QSet<const Shape*> m_staying;
    bool m_wouldBeTorn = false;
};

// The shapes of a figure with what he has drawn between and behind them, from the back to the front.
// None where one of these moves by itself: in the figure it couldn't go on doing so.
ShapeRange withDrawingsAmong(const ApplyState& state, const ShapeRange& figure);
