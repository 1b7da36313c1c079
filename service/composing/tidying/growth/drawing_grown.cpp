/*
 * Tries several ways of growing a drawing and keeps the one that pays off, measured by how much
 * its letters gain. The outer step calls a middle one that weighs growth in the present form
 * against stretching, and that in turn weighs growth in place against enlarging. The trials write
 * straight into the members, such as boxes, letters and growth, so each step copies them first and
 * puts them back before the next trial or on rejection. Measurements read the same members and
 * have to be taken before such a restore.
 */
#include "service/composing/tidying/drawing.h"

#include "service/package/geometry.h"

#include <numeric>

namespace
{

constexpr double leastSeen = 1.05; // larger letters; without these a drawing only moves apart

} // namespace
// Straight ones that touch a box without leading to it, as a curve might touch a remark.
QSet<std::pair<int, int>> Drawing::linesAtBoxes() const
{
    constexpr int steps = 60;
    constexpr double near = 3, leading = 12; // points
    QSet<std::pair<int, int>> found;
    for (const int line : body) {
        const QString form = at(line).node.child("p:spPr").child("a:prstGeom").attribute("prst").value();
        if (!isLine(line) || (form != "line" && form != "straightConnector1"))
            continue;
        const auto [from, to] = endsOf(line);
        const QLineF way(from, to);
        for (const int box : body) {
            const QRectF around = grown(boxes[box], near * scale), reach = grown(boxes[box], leading * scale);
            // A line with an end within 12 points of a box is taken to lead there, so its touching
            // the box does not count.
            if (!at(box).isPainted || !at(box).hasText() || reach.contains(from) || reach.contains(to))
                continue;
            for (int step = 0; step <= steps; ++step)
                if (around.contains(way.pointAt(double(step) / steps)))
                    found.insert({line, box});
        }
    }
    return found;
}

double Drawing::areaOfBoxes() const
{
    return std::accumulate(body.begin(), body.end(), 0.0, [&](double sum, int shape) {
        return sum + (at(shape).isPainted && at(shape).hasText() ? areaOf(boxes[shape]) : 0);
    });
}

// Averages growth over the letters, weighted by the width of each text. With growth 1.2, a text of
// width 30 raised by 1 and one of width 10 raised by 1.5 give (36 + 18) / 40 = 1.35, before any
// gain still expected. Without visible text it is the plain growth.
double Drawing::scaleOfLetters()
{
    Heights heights;
    double sum = order.caution < raisesNone ? growth * gainOfLetters(heights) : 0;
    int letters = 0;
    for (const int shape : qAsConst(body)) {
        const int count = at(shape).isHidden ? 0 : widthOf(at(shape).text());
        sum += growth * raised[shape] * count;
        letters += count;
    }
    return letters > 0 ? sum / letters : growth;
}

bool Drawing::growInForm()
{
    constexpr double alike = 0.95, clearly = 1.05, visibly = 1.25, much = 1.4;
    constexpr double slightlyLess = 0.97, less = 0.8; // letters; where all grows much, it also comes to a better place
    const auto places = [&] { return std::tuple(boxes, letters, raised, growth, area, parted); };
    const auto former = places();
    const bool changes = growInPlace();
    if (order.drawing.isCover())
        return changes;
    const auto inPlace = places();
    const double usual = growth, wanted = scaleOfLetters();
    std::tie(boxes, letters, raised, growth, area, parted) = former;
    const double by = enlarge();
    const bool isCautious = order.caution > 1 || !order.harmed.isEmpty(); // letters hardly grow then
    // Enlarging has to beat growth in place clearly, unless it is large itself. Against a usual
    // growth of 1.3, 1.35 fails, as it needs more than 1.365, while 1.45 passes the easier bound
    // of 1.235 and may then cost up to a fifth of the letters' scale.
    if (by > (isCautious ? visibly : 1) && by > (by > much ? alike : clearly) * usual &&
        scaleOfLetters() > (by > much ? less : slightlyLess) * wanted)
        return true;
    magnified.clear();
    std::tie(boxes, letters, raised, growth, area, parted) = inPlace;
    return changes;
}

// Of the page: words of a cover that are centred there have a logo or the like above or below them.
bool Drawing::leavesMiddle(const QVector<QRectF>& former) const
{
    constexpr double near = 0.02; // of the page's width
    const auto isInMiddle = [&](const QRectF& words) {
        return std::abs(words.center().x() - page.center().x()) < near * page.width();
    };
    return order.drawing.isCover() && std::any_of(body.begin(), body.end(), [&](int text) {
               return at(text).hasText() && alignmentOf(text) == "ctr" && isInMiddle(former[text]) &&
                      !isInMiddle(letters[text]);
           });
}

bool Drawing::grow()
{
    const auto former = std::tuple(boxes, letters, raised, growth, parted, stretched, magnified);
    if (!growAnyhow())
        return false;
    // A drawing that had to shrink is kept whatever its letters do.
    if (growth < 1 || (scaleOfLetters() >= leastSeen && !leavesMiddle(std::get<1>(former))))
        return true;
    std::tie(boxes, letters, raised, growth, parted, stretched, magnified) = former;
    return false;
}

bool Drawing::growAnyhow()
{
    constexpr double larger = 1.12, muchLarger = 1.12;   // its area; its letters
    constexpr double slightlyLess = 0.95, clearly = 1.1; // letters; larger boxes alone say no more
    const auto places = [&] { return std::tuple(boxes, letters, raised, growth, area, parted); };
    const auto former = places();
    const bool changes = growInForm();
    const auto inForm = places();
    const auto lines = magnified;
    const double usual = scaleOfLetters(), covered = areaOf(shownArea()), filled = areaOfBoxes();
    std::tie(boxes, letters, raised, growth, area, parted) = former;
    magnified.clear();
    const QSet<std::pair<int, int>> crossed = linesAtBoxes();
    // Containment allows lines that touched boxes before, but no new pair.
    const bool isStretched = stretch() && crossed.contains(linesAtBoxes());
    if (isStretched)
        if (const double now = scaleOfLetters();
            now > muchLarger * usual || (usual < leastSeen && now >= leastSeen) ||
            (now > slightlyLess * usual &&
             (areaOf(shownArea()) > larger * covered || (now > clearly && areaOfBoxes() > larger * filled))))
            return true;
    // The stretch lost, so its traces go and the result in form returns, with magnified restored
    // separately because the tuple lacks it.
    stretched.clear();
    magnified = lines;
    std::tie(boxes, letters, raised, growth, area, parted) = inForm;
    return changes;
}
