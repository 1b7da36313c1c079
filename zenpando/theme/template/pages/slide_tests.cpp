/*
 * Judges a slide by its hidden flag, by the places of its shapes or by their tags. The grid test
 * works on shapes that Identify has already loaded; its variant for a slide loads them first and
 * then asks the same question.
 */
#include "zenpando/theme/template/pages/slide_tests.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "zenpando/beautify/identify/identify.h"
#include "zenpando/document/base/tag_keys.h"

#include <QSet>

#include <algorithm>

using namespace identify::diagram;

namespace
{

int countClusters(std::vector<double> values)
{
    constexpr double tolerance = 32;
    std::ranges::sort(values);
    int count = 0;
    double first = 0;
    for (const double value : values) {
        // The distance is taken from the first value of a cluster, so a chain of close values does
        // not become one: 0, 20 and 40 make two clusters, from 0 and from 40.
        if (count > 0 && value - first < tolerance)
            continue;
        first = value;
        ++count;
    }
    return count;
}

} // namespace

bool isSlideVisible(const _Slide& slide)
{
    return !slide.isFree() && slide.transition().hidden == 0;
}

bool isCellGridSlide(const Identify& loaded)
{
    constexpr size_t fewestCells = 40;
    std::vector<double> lefts;
    std::vector<double> tops;
    for (const OriginalShape* shape : loaded.shapes.list()) {
        if (shape->hasText())
            continue;
        lefts.push_back(shape->rect.left());
        tops.push_back(shape->rect.top());
    }
    if (lefts.size() < fewestCells)
        return false;
    // Forty or more values give at least one cluster each way, so the divisor is not 0. Shapes
    // with text count in the number: on 48 places, 46 shapes give 95 and pass, 45 give 93 and 51
    // give 106, and both fail.
    const int percent = 100 * int(loaded.shapes.size()) / (countClusters(lefts) * countClusters(tops));
    return percent >= 95 && percent <= 100;
}

bool isCellGridSlide(_Slide& slide)
{
    Identify identification(&slide);
    identification.loadShapes();
    return isCellGridSlide(identification);
}

bool isCompletelyBeautifiedSlide(_Slide& slide)
{
    if (slide.tags().value(TagKey::slideType).isEmpty())
        return false;
    QSet<QString> seen;
    for (Shape* shape : slide.shapes().range()) {
        const Tags& tags = shape->tags();
        const QString type = tags.value(TagKey::unitType);
        const QString index = tags.value(TagKey::unitIndex);
        const QString key = type + QLatin1Char('%') + index;
        // Type and index together name a unit and may not occur twice; either both contain an
        // underscore or neither does.
        if (type.isEmpty() || index.isEmpty() || tags.value(TagKey::beautifyFlag) != TagKey::beautifyFlagValue ||
            type.contains(QLatin1Char('_')) != index.contains(QLatin1Char('_')) || seen.contains(key))
            return false;
        seen.insert(key);
    }
    return true;
}
