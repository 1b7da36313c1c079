// Brings the extent of an area along one axis into its ranges. Twips.
#pragma once

#include <optional>

namespace constraints
{

// What differs by no more than this is in its place.
constexpr double tolerance = 10;

bool isOff(double one, double other);

struct Range {
    double low = 0;
    double high = 0;

    bool isFixed() const; // both ends are the same whole twip
    bool excludes(double value) const { return low - value > tolerance || value - high > tolerance; }
};

// A constraint that is there but gives no range holds its measure where it is.
struct Limit {
    bool isSet = false;
    std::optional<Range> range;

    Range orAt(double value) const { return range.value_or(Range{value, value}); }
};

struct AxisLimits {
    Limit size, start, end, centre;
};

struct AxisFit {
    double start = 0;
    double end = 0;
    double roomBefore = 0; // to grow into; negative when the area is too large already
    double roomAfter = 0;
    bool changed = false;
    bool needsRoom = false; // it still breaks a range
    bool startFixed = false;
    bool endFixed = false;
    bool centreFixed = false;

    double size() const { return end - start; }
    double centre() const { return (start + end) / 2; }
};

AxisFit fitAxis(double start, double end, const AxisLimits& limits);

} // namespace constraints
