/*
 * Turns a range of data values and the settings of an axis into a Scale, then answers where a
 * value lies on it and where its ticks fall. Values enter through Range::include, Scale::of picks
 * the ends and the step, and position, ticks and zero read the result. A logBase above 0 switches
 * position and ticks to logarithms, which need a minimum above 0; logarithmic sees to that.
 */
#include "host/drawing/charts/chartscale.h"

#include <algorithm>
#include <cmath>

namespace chart
{

namespace
{

constexpr int mostTicks = 1000; // whatever a file states

// 1, 2 or 5 times a power of ten.
double roundStep(double least)
{
    // least must be above 0. For 0.23 the magnitude is 0.1, and 0.5 is the first product that is
    // large enough; for 7 none is, so the answer is 10.
    const double magnitude = std::pow(10.0, std::floor(std::log10(least)));
    for (const double factor : {1.0, 2.0, 5.0})
        if (factor * magnitude >= least * (1 - 1e-9))
            return factor * magnitude;
    return 10 * magnitude;
}

Scale logarithmic(const Range& data, const Axis& axis)
{
    Scale scale;
    scale.logBase = std::max(2.0, *axis.logBase);
    const auto power = [&scale](double value, bool up) {
        const double exponent = std::log(std::max(value, 1e-12)) / std::log(scale.logBase);
        return std::pow(scale.logBase, up ? std::ceil(exponent) : std::floor(exponent));
    };
    // Ends go outward to whole powers: data from 3 to 450 in base 10 gives 1 to 1000.
    scale.minimum = axis.minimum.value_or(power(data.minimum, false));
    scale.maximum = axis.maximum.value_or(power(data.maximum, true));
    if (scale.minimum <= 0)
        scale.minimum = 1;
    if (scale.maximum <= scale.minimum)
        scale.maximum = scale.minimum * scale.logBase;
    return scale;
}

} // namespace

void Range::include(double value)
{
    if (!std::isfinite(value))
        return;
    minimum = isEmpty ? value : std::min(minimum, value);
    maximum = isEmpty ? value : std::max(maximum, value);
    isEmpty = false;
}

double Scale::position(double value) const
{
    double place = (value - minimum) / (maximum - minimum);
    // The lower bound keeps the logarithm finite for values at or below zero, which land far
    // before the start.
    if (logBase > 0)
        place = std::log(std::max(value, minimum * 1e-6) / minimum) / std::log(maximum / minimum);
    return isReversed ? 1 - place : place;
}

std::vector<double> Scale::ticks() const
{
    std::vector<double> ticks;
    if (logBase > 0) {
        for (double value = minimum; value <= maximum * (1 + 1e-9) && ticks.size() < mostTicks; value *= logBase)
            ticks.push_back(value);
        return ticks;
    }
    // Counting whole multiples avoids adding up rounding errors. A minimum of 3 with step 5 starts
    // at tick 5.
    const double first = std::ceil(minimum / step - 1e-9);
    const double last = std::floor(maximum / step + 1e-9);
    for (double i = first; i <= last && ticks.size() < mostTicks; ++i)
        ticks.push_back(i * step);
    return ticks;
}

double Scale::zero() const
{
    return std::clamp(0.0, minimum, maximum);
}

Scale Scale::of(const Range& data, const Axis& axis, int mostSteps)
{
    Scale scale;
    if (axis.logBase && *axis.logBase > 1) {
        scale = logarithmic(data, axis);
        scale.isReversed = axis.isReversed;
        return scale;
    }
    double low = data.isEmpty ? 0 : data.minimum;
    double high = data.isEmpty ? 1 : data.maximum;
    // Data far from zero is shown from near its lowest value, all other from zero.
    constexpr double narrow = 1.0 / 6;
    const double spread = high - low;
    // Data from 95 to 100 is narrow, as 5 is below 100 / 6; with five steps the axis runs from 94
    // to 101 in ones.
    const bool isNarrow = spread > 0 && (low > 0 ? spread < high * narrow : high < 0 && spread < -low * narrow);
    if (!isNarrow) {
        low = std::min(low, 0.0);
        high = std::max(high, 0.0);
    }
    if (low == high)
        high = low == 0 ? 1 : low + std::abs(low);
    low = axis.minimum.value_or(low);
    high = axis.maximum.value_or(high);
    if (high <= low)
        high = low + 1;

    scale.step = axis.majorUnit && *axis.majorUnit > 0 ? *axis.majorUnit : roundStep((high - low) / mostSteps);
    constexpr double roomForData = 1.0 / 20; // between the outermost value and the end of the axis
    const double room = (high - low) * roomForData;
    scale.minimum =
        axis.minimum.value_or(std::floor((low < 0 || isNarrow ? low - room : low) / scale.step) * scale.step);
    scale.maximum =
        axis.maximum.value_or(std::ceil((high > 0 || isNarrow ? high + room : high) / scale.step) * scale.step);
    // Also overrules a stated maximum that is not above the minimum, so position has a span to
    // divide by.
    if (scale.maximum <= scale.minimum)
        scale.maximum = scale.minimum + scale.step;
    scale.isReversed = axis.isReversed;
    return scale;
}

} // namespace chart
