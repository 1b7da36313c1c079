/*
 * Improves charts by editing their own parts of the package, which chartIn finds for a shape.
 * showHiddenBars colours bars that vanish in the ground, and wrapChartTitles breaks long titles
 * into paragraphs. growLabelsInPlace asks growthOfLabels how far each chart's letters may grow,
 * takes the least of these, and lets growLabels write it. growLabels holds titles and values in
 * stacked bars to limits of their own, and may thin out the labels below. Text is measured for
 * letters of size 1, so widths are multiplied by a size in points.
 */
#include "service/composing/tidying/drawing.h"

#include "service/matching/fitting/measure.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

using Kind = SlideShape::Kind;

namespace
{

constexpr double ofWidth = 0.86; // of a chart, that is plotted

// All behind the place goes to a paragraph of its own.
pugi::xml_node split(pugi::xml_node paragraph, int at)
{
    // A full copy keeps the formatting of paragraph and runs; afterwards each of the two loses the
    // words that the other keeps.
    pugi::xml_node next = paragraph.parent().insert_copy_after(paragraph, paragraph);
    int start = 0;
    // Both paragraphs have the same runs, so they are walked side by side.
    for (auto [run, copy] = std::pair(paragraph.child("a:r"), next.child("a:r")); run;) {
        const QString text = run.child("a:t").text().get();
        // How many letters of this run stay in front. For "Sales " and "by region" split at 9
        // these are 6 and 3: "Sales by " stays, "region" moves on.
        const int here = std::clamp(at - start, 0, text.size());
        start += text.size();
        run.child("a:t").text().set(text.left(here).trimmed().isEmpty() ? "" : text.left(here).toUtf8().constData());
        copy.child("a:t").text().set(text.mid(here).toUtf8().constData());
        // The step to the next run comes before the removal, since a removed node has no siblings
        // to go on from.
        const pugi::xml_node former = run, formerCopy = copy;
        run = run.next_sibling("a:r");
        copy = copy.next_sibling("a:r");
        if (here == 0)
            paragraph.remove_child(former);
        if (here == text.size())
            next.remove_child(formerCopy);
    }
    // The rear part, so that a caller can split it again.
    return next;
}

// One of the theme's colours that differs most from the others; empty when none can be seen.
QString unlike(const QVector<QColor>& others, const QColor& ground, const Theme& theme)
{
    constexpr double clear = 1.6; // contrast
    QStringList all{"tx1 50"};
    for (int accent = 1; accent <= 6; ++accent)
        for (const char* shade : {"", " 40", " -25"})
            all += "accent" + QString::number(accent) + shade;
    QString best;
    int farthest = 0;
    for (const QString& one : qAsConst(all)) {
        const QColor colour = theme.color(one);
        // The greatest distance there can be, from black to white, as the sum over three channels.
        int nearest = 3 * 255;
        for (const QColor& other : others)
            nearest =
                std::min(nearest, std::abs(colour.red() - other.red()) + std::abs(colour.green() - other.green()) +
                                      std::abs(colour.blue() - other.blue()));
        // What counts is the distance to the nearest of the others, and the largest such distance
        // wins. Among equals the first stays; a colour already in use has 0 and is never taken.
        if (nearest > farthest && contrast(colour, ground) >= clear) {
            farthest = nearest;
            best = one;
        }
    }
    return best;
}

// A value as its label shows it, but for words and signs around it.
QString shownBy(const QString& format, const QString& value)
{
    constexpr int usualDigits = 9;
    bool isNumber = false;
    const double number = value.toDouble(&isNumber);
    if (!isNumber)
        return value;
    // Nine digits hide the remains of binary fractions: 0.30000000000000004 is measured as 0.3.
    if (format.isEmpty() || format == "General")
        return QString::number(number, 'g', usualDigits);
    const bool isShare = format.contains('%');
    // Zeros behind the point, in the first section of the format only: "0.0%" has one, so 0.256
    // becomes "25.6%".
    const int decimals = format.section(';', 0, 0).section('.', 1).count('0');
    return QLocale::c().toString(isShare ? 100 * number : number, 'f', decimals) + (isShare ? "%" : "");
}

// The chart's own, else the theme's.
QString faceOfLabels(const pugi::xml_node& space, const Theme& theme)
{
    const std::vector<pugi::xml_node> own = descendants(space.child("c:txPr"), "a:latin");
    return theme.face(own.empty() ? "+mn-lt" : own.front().attribute("typeface").value());
}

} // namespace

// Leads from the frame on the slide to the root of the chart's own part, where changes take effect
// directly. For other shapes the node is empty; the callers rely on that, since searches in an
// empty node find nothing.
pugi::xml_node Drawing::chartIn(int shape) const
{
    const std::vector<pugi::xml_node> charts =
        at(shape).kind == Kind::Chart ? descendants(at(shape).node, "c:chart") : std::vector<pugi::xml_node>();
    return charts.empty() ? pugi::xml_node()
                          : slide.root(slide.targetOf(slide.slide(), charts.front().attribute("r:id").value()));
}

// Nobody has coloured them, and the theme's next colour is that of the ground. White ones may be spacers.
bool Drawing::showHiddenBars()
{
    constexpr double hidden = 1.15; // contrast
    bool hasOne = false;
    for (const int shape : qAsConst(body)) {
        const pugi::xml_node space = chartIn(shape);
        const QColor own = order.inks.theme().fillIn(space.child("c:spPr"));
        // The chart's own fill may be translucent, so it is laid over the slide's ground; without
        // one the slide's ground counts alone.
        const QColor ground = over(own.isValid() ? own : QColor(Qt::transparent), order.inks.groundOf(boxes[shape]));
        const std::vector<pugi::xml_node> all = descendants(space, "c:ser");
        const auto colourOf = [&](const pugi::xml_node& series) {
            const QColor own = order.inks.theme().fillIn(series.child("c:spPr"));
            // A series without a fill takes an accent by its index, and after six they start
            // again: 0 gives accent1, 7 gives accent2.
            const int accent = series.child("c:idx").attribute("val").as_int() % 6 + 1;
            return own.isValid() ? own : order.inks.theme().color("accent" + QString::number(accent));
        };
        QVector<QColor> others;
        for (const pugi::xml_node& series : all)
            others += colourOf(series);
        for (const pugi::xml_node& series : all) {
            // Any c:spPr of its own, even one without a fill, means that somebody has styled the
            // series, and it is left alone.
            if (!is(series.parent(), "c:barChart") || series.child("c:spPr") ||
                contrast(colourOf(series), ground) >= hidden)
                continue;
            const QString colour = unlike(others, ground, order.inks.theme());
            if (colour.isEmpty())
                continue;
            const pugi::xml_node look =
                appendMarkup(series, "<c:spPr><a:solidFill>" + colorMarkup(colour) + "</a:solidFill></c:spPr>");
            // The format wants the look behind the series' name, or behind its order where it has
            // no name.
            pugi::xml_node(series).insert_move_after(look, series.child("c:tx") ? series.child("c:tx")
                                                                                : series.child("c:order"));
            // So that a second hidden series gets a colour unlike this one.
            others += order.inks.theme().color(colour);
            hasOne = true;
        }
    }
    return hasOne;
}

// Programs that don't wrap them let them run over the chart's edge, into the next one or off the page.
bool Drawing::wrapChartTitles()
{
    constexpr double usualSize = 18; // points, where nothing is said
    constexpr double widest = 0.96;  // of the chart
    constexpr int mostLines = 3;
    QString face;
    Measure measure;
    bool hasOne = false;
    const auto wrap = [&](pugi::xml_node paragraph, double room) {
        if (paragraph.child("a:br") || paragraph.child("a:fld")) // somebody has broken it already
            return;
        QString text;
        double size = 0;
        for (const pugi::xml_node run : paragraph.children("a:r")) {
            text += run.child("a:t").text().get();
            // Sizes are noted in hundredths of a point; the largest run decides for the whole
            // title.
            size = std::max(size, run.child("a:rPr").attribute("sz").as_double() / 100);
        }
        if (size == 0)
            size = paragraph.child("a:pPr").child("a:defRPr").attribute("sz").as_double(100 * usualSize) / 100;
        const double width = measure.of(text, {face, {}, true}).width() * size;
        // One line needs no break, and a title of more than three is left as it is.
        const int lines = int(std::ceil(width / room));
        if (lines < 2 || lines > mostLines)
            return;
        for (int left = lines; left > 1; --left) { // of nearly equal length
            // With 2 lines, "Revenue by region and year" has 26 letters and wants its break at 13.
            // The spaces next to that are at 10 and 17; 10 is nearer, so "region and year" goes to
            // the second line.
            const int wanted = text.size() / left;
            const int before = text.lastIndexOf(' ', wanted), behind = text.indexOf(' ', wanted);
            const int at = before < 0 || (behind >= 0 && behind - wanted < wanted - before) ? behind : before;
            // No space to break at; breaks made before this one stay.
            if (at <= 0)
                return;
            paragraph = split(paragraph, at + 1);
            // Text and paragraph are cut at the same place, so that the next round counts within
            // the rest alone.
            text = text.mid(at + 1);
            hasOne = true;
        }
    };
    for (const int shape : qAsConst(body)) {
        const pugi::xml_node title = chartIn(shape).child("c:chart").child("c:title");
        face = faceOfLabels(chartIn(shape), order.inks.theme());
        const double left = title.child("c:layout").child("c:manualLayout").child("c:x").attribute("val").as_double();
        // Gathered first, because wrapping adds paragraphs that would otherwise be visited as
        // well.
        std::vector<pugi::xml_node> paragraphs;
        for (const pugi::xml_node paragraph : title.child("c:tx").child("c:rich").children("a:p"))
            paragraphs.push_back(paragraph);
        // A title placed by hand has less room: starting at 0.3 of a chart 600 wide it gets 0.66
        // of it, 396. Half the width is the least.
        for (const pugi::xml_node& paragraph : paragraphs)
            wrap(paragraph, std::clamp(widest - left, 0.5, widest) * at(shape).box.width());
    }
    return hasOne;
}

static bool hasNumbers(const pugi::xml_node& axis)
{
    // An axis without c:delete is shown, while c:delete without a value means that it is hidden.
    return !(axis.child("c:delete") && axis.child("c:delete").attribute("val").as_bool(true)) &&
           axis.child("c:tickLblPos").attribute("val").as_string() != QString("none");
}

// The steps of an axis below or above what is drawn: programs write a number at each of them, however long it is.
double Drawing::widthOfSteps(const pugi::xml_node& space) const
{
    constexpr int most = 10;
    // There must be at least one series, as the first is used unchecked; growthOfLabels makes sure
    // of that. The result is the width of all the numbers together for letters of size 1, or 0
    // where no value axis with numbers runs sideways.
    const std::vector<pugi::xml_node> series = descendants(space, "c:ser");
    const pugi::xml_node plot = series.front().parent();
    const bool liesDown = plot.child("c:barDir").attribute("val").as_string() == QString("bar");
    const bool hasPoints = is(plot, "c:scatterChart") || is(plot, "c:bubbleChart");
    for (const pugi::xml_node axis : plot.parent().children("c:valAx")) {
        const QString side = axis.child("c:axPos").attribute("val").value();
        // Values run sideways in lying bars, and on the lower or upper axis of charts made of
        // points.
        if (!(liesDown || (hasPoints && (side == "b" || side == "t"))) || !hasNumbers(axis))
            continue;
        const QString grouping = plot.child("c:grouping").attribute("val").value();
        QMap<int, double> ends; // of the bars
        QString format = axis.child("c:numFmt").attribute("formatCode").value();
        for (const pugi::xml_node& one : series) {
            const pugi::xml_node data = one.child(liesDown ? "c:val" : "c:xVal");
            // The data's format applies if the axis is linked to its source, or if it says nothing
            // of this and no format is known yet.
            if (const auto own = descendants(data, "c:formatCode");
                !own.empty() && axis.child("c:numFmt").attribute("sourceLinked").as_bool(format.isEmpty()))
                format = own.front().text().get();
            for (const pugi::xml_node point : descendants(data, "c:pt")) {
                double& end = ends[point.attribute("idx").as_int()];
                const double value = point.child("c:v").text().as_double();
                // Stacked parts add up, others stand side by side: 30 and 50 at one place end at
                // 80 or at 50.
                end = grouping == "stacked" ? end + value : std::max(end, value);
            }
        }
        const pugi::xml_node scaling = axis.child("c:scaling");
        const double largest = grouping == "percentStacked" ? 1
                               : ends.isEmpty()             ? 0
                                                            : *std::max_element(ends.begin(), ends.end());
        // Limits set on the axis win over those found in the data.
        const double to = scaling.child("c:max").attribute("val").as_double(largest);
        const double from = scaling.child("c:min").attribute("val").as_double(0);
        // Without a range there are no steps, and the logarithm below needs a positive one.
        if (to <= from)
            continue;
        double step = axis.child("c:majorUnit").attribute("val").as_double();
        // The smallest step of 1, 2 or 5 times a power of ten that needs no more than ten of them.
        // From 0 to 80 the unit starts at 1, where even 5 gives only 50; the next is 10, and 10 *
        // 10 covers 80. A step set on the axis skips this.
        for (double unit = std::pow(10, std::floor(std::log10((to - from) / most))); step <= 0; unit *= 10)
            for (const int times : {1, 2, 5})
                if (step <= 0 && to - from <= most * times * unit)
                    step = times * unit;
        // The small deduction keeps rounding errors from adding a step: 3.0000001 still counts as
        // 3.
        const double steps = std::max(1.0, std::ceil((to - from) / step - 0.01));
        // The number at the far end stands for the width of each.
        const QString last = shownBy(format, QString::number(from + steps * step, 'g', 12));
        return steps * Measure().of(last, {faceOfLabels(space, order.inks.theme()), {}}).width();
    }
    return 0;
}

// That of the whole chart, or else the largest of its axes and values.
static double sizeOfLabels(const pugi::xml_node& space)
{
    const auto largestIn = [](const pugi::xml_node& look) {
        double largest = 0;
        for (const pugi::xml_node letters : descendants(look, "a:defRPr"))
            largest = std::max(largest, letters.attribute("sz").as_double() / 100);
        return largest;
    };
    // 0 is the answer when no size is noted anywhere; growthOfLabels then leaves the chart alone.
    double largest = largestIn(space.child("c:txPr"));
    if (largest > 0)
        return largest;
    for (const pugi::xml_node look : descendants(space.child("c:chart").child("c:plotArea"), "c:txPr"))
        largest = std::max(largest, largestIn(look));
    return largest;
}

// Where numbers in even steps are too close below a chart to stand level, each of them, some say it all. 1 where each
// stays. `room`: for all of them, by the size of their letters.
int Drawing::intervalOfLabels(int chart, double room) const
{
    constexpr double between = 1.5, uneven = 0.01; // widths of a label; of a step
    const std::vector<pugi::xml_node> series = descendants(chartIn(chart), "c:ser");
    const pugi::xml_node axis = series.empty() ? pugi::xml_node() : series.front().parent().parent().child("c:catAx");
    // An interval that somebody has set is kept, and the names of lying bars stand one below the
    // other, where their width doesn't matter.
    if (!axis || !hasNumbers(axis) || axis.child("c:tickLblSkip") ||
        series.front().parent().child("c:barDir").attribute("val").as_string() == QString("bar"))
        return 1;
    Measure measure;
    const QString face = faceOfLabels(chartIn(chart), order.inks.theme());
    QVector<double> numbers;
    double widest = 0;
    for (const pugi::xml_node point : descendants(series.front().child("c:cat"), "c:v")) {
        bool isNumber = false;
        numbers += QString(point.text().get()).toDouble(&isNumber);
        const double first = numbers.size() > 1 ? numbers[1] - numbers[0] : 0;
        // Each step is held against the first: 2000, 2005, 2010 passes, but 2000, 2005, 2012 does
        // not, nor does any label that isn't a number. Leaving out such labels would lose what
        // readers can't fill in.
        if (!isNumber || (numbers.size() > 2 &&
                          std::abs(numbers.last() - numbers[numbers.size() - 2] - first) > uneven * std::abs(first)))
            return 1;
        widest = std::max(widest, measure.of(point.text().get(), {face, {}}).width());
    }
    if (widest * numbers.size() < room)
        return 1;
    // Twenty labels up to 2.2 wide need 44. In a room of 30 they want 1.5 * 44 = 66, which is more
    // than 2 * 30 but less than 5 * 30, so every fifth stays.
    for (const int interval : {2, 5, 10, 20, 50, 100})
        if (between * widest * numbers.size() < interval * room)
            return interval;
    return 1;
}

// Tries sizes from the largest down and returns the first factor at which names, values and axis
// numbers still fit. 1 means that the labels keep their size; it never asks for smaller ones.
double Drawing::growthOfLabels(int chart, const QSizeF& size) const
{
    constexpr double largest = 18, most = 1.35, step = 0.02;
    constexpr double ofHeight = 0.75, filled = 0.9; // of the chart, and of each label's place
    constexpr double line = 1.3;                    // by the size of its letters
    const pugi::xml_node space = chartIn(chart);
    const double letters = sizeOfLabels(space);
    const std::vector<pugi::xml_node> series = descendants(space, "c:ser");
    if (letters <= 0 || series.empty())
        return 1;
    Measure measure;
    const QString face = faceOfLabels(space, order.inks.theme());
    const pugi::xml_node plot = series.front().parent();
    int count = 0;
    const auto widestIn = [&](const char* part, const pugi::xml_node& ownFormat) {
        double widest = 0;
        const pugi::xml_node data = series.front().child(part);
        const std::vector<pugi::xml_node> points = descendants(data, "c:v"),
                                          formats = descendants(data, "c:formatCode");
        const QString format = ownFormat && !ownFormat.attribute("sourceLinked").as_bool()
                                   ? ownFormat.attribute("formatCode").value()
                               : formats.empty() ? ""
                                                 : formats.front().text().get();
        // Besides returning a width, each call raises the count of places, which the loop at the
        // end divides by; so the calls must come before it.
        count = std::max(count, int(points.size()));
        for (const pugi::xml_node point : points)
            widest = std::max(widest, measure.of(shownBy(format, point.text().get()), {face, {}}).width());
        return widest;
    };
    const std::vector<pugi::xml_node> labels = descendants(plot, "c:showVal");
    // Values count only if some label shows them; showVal without an attribute means yes.
    const auto shown = std::find_if(labels.begin(), labels.end(),
                                    [](const pugi::xml_node& one) { return one.attribute("val").as_bool(true); });
    const double name = widestIn("c:cat", {});
    const double value = shown == labels.end() ? 0 : widestIn("c:val", shown->parent().child("c:numFmt"));
    // Whatever has no bars, lines or areas; its labels don't share out the width, so that test is
    // skipped for it.
    const bool isRound = !is(plot, "c:barChart") && !is(plot, "c:lineChart") && !is(plot, "c:areaChart");
    const bool liesDown = plot.child("c:barDir").attribute("val").as_string() == QString("bar");
    const bool isClustered = is(plot, "c:barChart") && series.size() > 1;
    double beside = 0; // the labels of upright charts
    for (const pugi::xml_node axis : plot.parent().children("c:valAx"))
        if (!liesDown && !isRound && hasNumbers(axis))
            beside += widestIn("c:val", axis.child("c:numFmt"));
    // Reckoned for the greatest growth, so the interval is wide enough for smaller ones too.
    // Dividing by the letters turns points into widths for size 1.
    const int interval = intervalOfLabels(chart, ofWidth * size.width() / (most * letters));
    // Lying bars need a line's height for each name. Upright ones need the wider of name and
    // value, and bars side by side need all their values: three series with values 2 wide take 6.
    const double needed = liesDown ? line : std::max(name / interval, isClustered ? series.size() * value : value);
    const double steps = widthOfSteps(space);
    // The cap keeps letters within 18 points times the scale: at scale 1, letters of 16 start at
    // 1.125, those of 10 at 1.35.
    for (double by = std::min(most, largest * scale / letters); by > 1; by -= step) {
        // Names of lying bars share the height; others share the width left by the numbers beside
        // the chart, which grow as well.
        const double room = liesDown ? ofHeight * size.height() : ofWidth * size.width() - beside * letters * by;
        // Five names of lying bars, 12 points large, in a chart 200 high: each has 0.9 * 150 / 5 =
        // 27, and 1.3 * 12 * 1.35 = 21.06 fits. Without any points the count is taken as 1, so
        // that nothing is divided by 0.
        if ((isRound || needed * letters * by < filled * room / std::max(1, count)) &&
            steps * letters * by <= filled * (ofWidth * size.width() - (liesDown ? name * letters * by : 0)))
            return by;
    }
    return 1;
}

// Charts side by side keep labels of one size.
bool Drawing::growLabelsInPlace()
{
    constexpr double larger = 1.05;
    QVector<int> charts;
    // Above any real factor, so that the first chart sets it; where there is no chart it isn't
    // used.
    double by = std::numeric_limits<double>::infinity();
    for (const int shape : qAsConst(body))
        if (chartIn(shape) && !labelled.contains(shape)) {
            charts += shape;
            by = std::min(by, growthOfLabels(shape, boxes[shape].size()));
        }
    // The tightest chart decides for all, and a gain below a twentieth isn't worth a change.
    for (const int chart : qAsConst(charts))
        if (by >= larger)
            growLabels(chart, by);
    return !charts.isEmpty() && by >= larger;
}

// How much larger the values in stacked bars can be without running over the lowest of these.
double Drawing::growthOfValues(int chart, double by) const
{
    constexpr double plotted = 0.75, headroom = 1.05; // of the chart; above its longest bar
    constexpr double digits = 0.9;                    // their height, of the letters' size
    const pugi::xml_node space = chartIn(chart);
    const std::vector<pugi::xml_node> series = descendants(space, "c:ser");
    const pugi::xml_node plot = series.empty() ? pugi::xml_node() : series.front().parent();
    const QString grouping = plot.child("c:grouping").attribute("val").value();
    // Without its first letter the word matches both "stacked" and "percentStacked". Other charts,
    // and lying bars, set no limit here.
    if (!is(plot, "c:barChart") || !grouping.contains("tacked") ||
        plot.child("c:barDir").attribute("val").as_string() == QString("bar"))
        return by;
    QMap<int, double> totals;
    for (const pugi::xml_node& one : series)
        for (const pugi::xml_node point : descendants(one.child("c:val"), "c:pt"))
            totals[point.attribute("idx").as_int()] += point.child("c:v").text().as_double();
    const double highest = totals.isEmpty() ? 0 : *std::max_element(totals.begin(), totals.end());
    for (const pugi::xml_node& one : series) {
        // The labels of a series replace those of the whole plot.
        const pugi::xml_node labels = one.child("c:dLbls") ? one.child("c:dLbls") : plot.child("c:dLbls");
        if (!labels.child("c:showVal").attribute("val").as_bool())
            continue;
        const std::vector<pugi::xml_node> own = descendants(labels, "a:defRPr");
        const double letters = own.empty() || !own.front().attribute("sz")
                                   ? sizeOfLabels(space)
                                   : own.front().attribute("sz").as_double() / 100;
        for (const pugi::xml_node point : descendants(one.child("c:val"), "c:pt")) {
            // Stacked bars share one scale, set by the highest; in percentStacked each bar fills
            // the full height, so its own total counts.
            const double total = grouping == "stacked" ? highest : totals[point.attribute("idx").as_int()];
            const double value = point.child("c:v").text().as_double();
            // A value of 5 below a highest bar of 100, in a chart 300 high, is 5 / 105 * 0.75 *
            // 300 = 10.7 high. Digits of 10-point letters take 9, so they may grow by 1.19.
            if (value > 0 && letters > 0)
                by = std::min(by, value / (headroom * total) * plotted * boxes[chart].height() / (digits * letters));
        }
    }
    return std::max(1.0, by);
}

// No more than that, and within the chart's width.
double Drawing::growthOfTitle(int chart, double by) const
{
    constexpr double widest = 0.9; // of the chart
    const pugi::xml_node title = chartIn(chart).child("c:chart").child("c:title");
    // Reckoned as if all the words stood on one line in the largest size found, which is on the
    // cautious side for a wrapped title.
    double size = 0, width = 0;
    for (const char* name : {"a:rPr", "a:defRPr"})
        for (const pugi::xml_node letters : descendants(title, name))
            size = std::max(size, letters.attribute("sz").as_double() / 100);
    Measure measure;
    const QString face = faceOfLabels(chartIn(chart), order.inks.theme());
    for (const pugi::xml_node words : descendants(title, "a:t"))
        width += size * measure.of(words.text().get(), {face, {}, true}).width();
    // A title 400 wide in a chart of 600 may grow by 540 / 400 = 1.35. One without words has width
    // 0, taken as 1 to avoid dividing by it. The factor passed in must not be below 1, or the
    // limits would cross.
    return std::clamp(widest * boxes[chart].width() / std::max(1.0, width), 1.0, by);
}

void Drawing::growLabels(int chart, double by)
{
    constexpr double largestOfAxis = 18; // points, of its title
    // Remembered, so that growLabelsInPlace passes over this chart.
    labelled.insert(chart);
    const pugi::xml_node space = chartIn(chart), title = space.child("c:chart").child("c:title");
    // Asks with the size that the letters are about to have, and so must come before the sizes are
    // rewritten.
    if (const int interval = intervalOfLabels(chart, ofWidth * boxes[chart].width() / (by * sizeOfLabels(space)));
        interval > 1) {
        pugi::xml_node axis = space.child("c:chart").child("c:plotArea").child("c:catAx"), next;
        // The format wants the new element before these three. They are named from last to first,
        // so the one kept is the earliest present.
        for (const char* name : {"c:extLst", "c:noMultiLvlLbl", "c:tickMarkSkip"})
            if (axis.child(name))
                next = axis.child(name);
        pugi::xml_node skip =
            next ? axis.insert_child_before("c:tickLblSkip", next) : axis.append_child("c:tickLblSkip");
        set(skip, "val", interval);
    }
    // Both read the present sizes, so they are settled before the loop below changes them.
    const double ofTitle = growthOfTitle(chart, by), ofValues = growthOfValues(chart, by);
    const auto growthOf = [&](const pugi::xml_node& letters) {
        // Climbs from the letters to the nearest title or set of labels that holds them; letters
        // in neither take the full factor.
        for (pugi::xml_node owner = letters; owner; owner = owner.parent())
            if (owner == title || is(owner, "c:dLbls"))
                return owner == title ? ofTitle : ofValues;
            else if (is(owner, "c:title")) // of an axis
                return std::min(by, std::max(1.0, largestOfAxis * scale / letters.attribute("sz").as_double() * 100));
        return by;
    };
    for (const char* name : {"a:defRPr", "a:rPr"})
        for (const pugi::xml_node letters : descendants(space, name))
            if (letters.attribute("sz"))
                set(letters, "sz", std::lround(letters.attribute("sz").as_double() * growthOf(letters) / 10) * 10);
}
