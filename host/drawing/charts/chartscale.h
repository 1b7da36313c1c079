// The numbers along an axis: from where to where, and in which steps.
#pragma once

#include "host/drawing/charts/chartmodel.h"

namespace chart
{

struct Range {
    double minimum = 0;
    double maximum = 0;
    bool isEmpty = true;

    void include(double value);
};

struct Scale {
    double minimum = 0;
    double maximum = 1;
    double step = 0.2;
    double logBase = 0; // 0 = linear
    bool isReversed = false;

    // 0 at the start of the axis, 1 at its end.
    double position(double value) const;
    std::vector<double> ticks() const;
    double zero() const; // the value nearest to 0 on the axis

    // Round numbers around the data, with a little room, in at most so many steps; what the axis states is kept.
    static Scale of(const Range& data, const Axis& axis, int mostSteps);
};

} // namespace chart
