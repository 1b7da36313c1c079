// The few colours that stand for many pixels.
#pragma once

#include "zenpando/theme/colour/engine/colordata.h"

namespace theme_color
{

struct ClusterParams {
    int k = 6;
    int maxIterations = 20;
    int mergeDistance = 7200; // distances are squared
    int sampleSize = 100;     // pixels looked at along the longer side
    int convergence = 5;
    int channelMask = 248;
    float minShare = 0.01f; // of the most frequent colour; rarer ones are dropped
};

ColorClusters clusterColors(const ClusterParams& params, const std::vector<QRgb>& pixels);

} // namespace theme_color
