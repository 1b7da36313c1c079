// Pale cards and panels that turn dark with their page, each in its own hue: grey, they would say nothing.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <utility>
#include <vector>

class _Slide;

namespace colored
{

bool isPale(QRgb color);
constexpr int leastTint = 10; // of a pale band among others; white and light greys turn with the page

// Coloured panels in line with grey ones, which always turn dark: beside them they would glare. So would others beside
// these.
enum class Beside { InLine, InAllRows }; // of a plan
std::vector<const Thing*> panelsBesideGreyOnes(const std::vector<Thing>& things, int least = leastChroma,
                                               Beside beside = Beside::InAllRows);

// The grey ones of these, as a before beside its after. Grey by hand, they would take an accent while the others stay.
std::vector<const Thing*> greyPanelsBesideOthers(const std::vector<Thing>& things);

void darkenPaleThings(const std::vector<std::pair<int, int>>& places, _Slide& slide);

} // namespace colored
