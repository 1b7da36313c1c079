// Slides in the colours of their theme.
#pragma once

#include "zenpando/beautify/apply/memory/changed_colors_test.h"

#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

#include <array>
#include <tuple>

using drawing::Color;
using drawing::Fill;

constexpr QRgb navy = 0xFF24355C, blue = 0xFF4472C4, amber = 0xFFFFC000, red = 0xFFE0483E, green = 0xFF70AD47,
               brown = 0xFF7B5B3A;

inline Fill plain(QRgb color)
{
    return Fill::solid(Color::fromRgb(color));
}

// What every change of a look does to what was coloured by hand.
inline void giveAccents(Deck& made, const std::vector<Shape*>& shapes)
{
    ASSERT_EQ(changeColors(made,
                           [&] {
                               for (size_t i = 0; i < shapes.size(); ++i)
                                   shapes[i]->setFill(Fill::solid(accent(1 + int(i))));
                               return S_OK;
                           }),
              S_OK);
}
