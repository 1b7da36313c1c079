/*
 * Measures the line between the centers of each body and each object and takes the shorter half of
 * these lines as the pairs.
 */
#include "zenpando/convert/slide/layout/placeholder_pairs.h"

#include "host/document/shape.h"

#include <QLineF>

#include <algorithm>
#include <tuple>

namespace slide_convert
{

QRect shapeRectInPoints(const Shape& shape)
{
    const QRectF frame = shape.isFree() ? QRectF() : shape.frame();
    return {int(frame.left()), int(frame.top()), int(frame.width()), int(frame.height())};
}

std::optional<QMap<int, int>> pairNearestPlaceholders(const Placeholders& placeholders)
{
    std::vector<std::tuple<int, int, int>> distances;
    for (auto heading = placeholders.begin(); heading != placeholders.end(); ++heading)
        for (auto content = placeholders.begin(); content != placeholders.end(); ++content)
            if (heading->kind == PlaceholderKind::Body && content->kind == PlaceholderKind::Object) {
                const QLineF line(heading->rectangle.center(), content->rectangle.center());
                distances.emplace_back(int(line.length()), heading.key(), content.key());
            }
    std::sort(distances.begin(), distances.end());
    // Two bodies and two objects give four lines, of which two stay. If bodies 2 and 4 both lie
    // closest to object 3, it turns up twice and there is no result.
    distances.resize(distances.size() / 2);

    QMap<int, int> pairs;
    for (const auto& [distance, heading, content] : distances) {
        if (pairs.contains(heading) || pairs.contains(content))
            return std::nullopt;
        pairs[heading] = content;
        // Stored both ways, so that callers can check a body and an object with the same
        // contains().
        pairs[content] = heading;
    }
    return pairs;
}

} // namespace slide_convert
