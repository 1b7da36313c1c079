/*
 * Reduces pixels to a few clusters in the manner of k-means. A histogram of masked colours is
 * built first and its close entries merged; if fewer than k remain, they are the result. Otherwise
 * they are assigned to k centres again and again, until the centres hardly move, clusters drop out
 * or the iterations run out. Working on the histogram keeps the rounds independent of the number
 * of pixels.
 */
#include "zenpando/theme/colour/engine/color_clustering.h"

#include <algorithm>

namespace theme_color
{

namespace
{

int squaredDistance(QRgb a, QRgb b)
{
    const int red = qRed(a) - qRed(b);
    const int green = qGreen(a) - qGreen(b);
    const int blue = qBlue(a) - qBlue(b);
    // At most 3 * 255 * 255 = 195075, which fits an int. Alpha plays no part.
    return red * red + green * green + blue * blue;
}

// Leaves no empty ones, and each with its mean as its colour.
void mergeCloseClusters(const ClusterParams& params, ColorClusters& clusters)
{
    for (ColorCluster& cluster : clusters)
        cluster.color = cluster.mean();
    for (ColorCluster& cluster : clusters) {
        if (cluster.count == 0)
            continue;
        // Takes the first cluster that is close enough, not the closest. With a limit of 7200,
        // greys 48 apart merge (3 * 48 * 48 = 6912), while those 49 apart do not (7203).
        const auto near = std::ranges::find_if(clusters, [&](const ColorCluster& other) {
            return other.count > 0 && &other != &cluster &&
                   squaredDistance(other.color, cluster.color) <= params.mergeDistance;
        });
        if (near == clusters.end())
            continue;
        // The merged cluster is only emptied here, because erasing it would invalidate the loop.
        // Empty ones are skipped until they are erased at the end.
        near->add(std::exchange(cluster, {}));
        near->color = near->mean();
    }
    std::erase_if(clusters, [](const ColorCluster& cluster) { return cluster.count == 0; });
}

ColorClusters colorHistogram(const ClusterParams& params, const std::vector<QRgb>& pixels)
{
    // The zero alpha in the mask makes pixels that differ only in alpha share an entry.
    const QRgb mask = qRgba(params.channelMask, params.channelMask, params.channelMask, 0);
    ColorClusters entries;
    QHash<QRgb, size_t> places;
    for (auto first = pixels.begin(); first != pixels.end();) {
        const QRgb key = *first & mask;
        // A run of equal pixels is counted at once, which saves a hash lookup for each pixel.
        const auto end = std::find_if(first, pixels.end(), [&](QRgb pixel) { return (pixel & mask) != key; });
        if (!places.contains(key)) {
            places.insert(key, entries.size());
            entries.emplace_back();
        }
        entries[places.value(key)].add(ColorCluster::of(key, int(end - first)));
        first = end;
    }
    mergeCloseClusters(params, entries);
    if (entries.empty())
        return entries;
    // If the most frequent colour counts 5050 and the share is 0.01, entries below 50 go. If it
    // counts 60, the limit is cut to 0 and nothing goes.
    const int fewest = int(std::ranges::max(entries, {}, &ColorCluster::count).count * double(params.minShare));
    std::erase_if(entries, [&](const ColorCluster& entry) { return entry.count < fewest; });
    return entries;
}

ColorClusters assignToCentres(const ColorClusters& histogram, const std::vector<QRgb>& centres)
{
    // One cluster per centre in the same order; a centre that attracts nothing leaves an empty
    // one.
    ColorClusters clusters(centres.size());
    for (const ColorCluster& entry : histogram) {
        const auto nearest =
            std::ranges::min_element(centres, {}, [&](QRgb centre) { return squaredDistance(centre, entry.color); });
        clusters[size_t(nearest - centres.begin())].add(entry);
    }
    return clusters;
}

} // namespace

ColorClusters clusterColors(const ClusterParams& params, const std::vector<QRgb>& pixels)
{
    const ColorClusters histogram = colorHistogram(params, pixels);
    if (int(histogram.size()) < params.k)
        return histogram;

    constexpr int middle = 125;
    std::vector<QRgb> centres;
    // The centres start evenly spread over the hues: 0, 60, 120 and so on up to 300 for a k of 6.
    for (int i = 0; i < params.k; ++i)
        centres.push_back(QColor::fromHsl(360 / params.k * i, middle, middle).rgb());
    ColorClusters clusters;
    for (int iteration = 0; iteration < params.maxIterations; ++iteration) {
        clusters = assignToCentres(histogram, centres);
        mergeCloseClusters(params, clusters);
        // Once a cluster is merged or empty, clusters and centres no longer match by place, and
        // the loop below would read past the end.
        if (clusters.size() < centres.size())
            break;
        int moved = 0;
        // The exchange stores the new centre and yields the old one, so this measures the longest
        // move, squared.
        for (size_t i = 0; i < centres.size(); ++i)
            moved = std::max(moved, squaredDistance(std::exchange(centres[i], clusters[i].color), clusters[i].color));
        if (moved <= params.convergence)
            break;
    }
    return clusters;
}

} // namespace theme_color
