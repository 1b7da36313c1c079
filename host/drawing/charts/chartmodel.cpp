/*
 * Turns the XML of a chart part into a plain Model of groups, series, axes, titles and legend, so
 * that painting code need not touch the file format. partOf finds the part through the shape's
 * relationship, Model::read hands it to a Reader, and the Reader walks the plot area once. Text
 * looks are layered: the chart-wide style is copied first, then each narrower element overwrites
 * only what it sets, and data labels pass down the same way from group to series to point. Absent
 * elements need few checks, because a null pugixml node gives null children, empty strings and
 * zeros. The title is read last, since it may borrow the name of the only series.
 */
#include "host/drawing/charts/chartmodel.h"

#include "host/document/shape.h"
#include "host/package/package.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <string_view>

namespace chart
{

namespace
{

// Text and marker sizes are kept in twips, while the file gives them in points or hundredths of a
// point.
constexpr double twipsPerPoint = 20;
constexpr int mostPoints = 32000;       // of one series, as spreadsheets have it
constexpr int mostClaimedPoints = 1000; // that a file may count without storing a value for them

// Never a null pointer: an absent child or attribute gives "". Callers rely on this when they
// dereference the result or build a string_view from it. The characters belong to the document and
// live no longer than it does.
const char* valueOf(pugi::xml_node parent, const char* child)
{
    return parent.child(child).attribute("val").value();
}

// Switches count as on when they are there without a value.
bool isOn(pugi::xml_node parent, const char* child, bool absent = false)
{
    const pugi::xml_node node = parent.child(child);
    // The default given to as_bool covers only an element without "val"; "absent" covers an
    // element that isn't there at all. So <c:overlay/> is on, val="0" is off, and no element gives
    // what the caller passed.
    return node ? node.attribute("val").as_bool(true) : absent;
}

// No value means that the element or its "val" is absent, or that the number is infinite or NaN.
// Callers choose their own default with value_or, so a stored 0 stays distinct from nothing
// stored.
std::optional<double> numberIn(pugi::xml_node parent, const char* child)
{
    const pugi::xml_attribute value = parent.child(child).attribute("val");
    if (!value)
        return {};
    const double number = value.as_double();
    return std::isfinite(number) ? std::optional(number) : std::nullopt;
}

// Overwrites only what these properties state. The style must therefore come in filled with the
// inherited look, and calls must run from the widest scope to the narrowest.
void applyRunProperties(pugi::xml_node properties, const package::Part* part, TextStyle& style)
{
    if (!properties)
        return;
    // "sz" counts hundredths of a point and is held between 1 and 4000 points. For example,
    // sz="1800" is 18 points and becomes 360 twips.
    if (const pugi::xml_attribute size = properties.attribute("sz"))
        style.size = std::clamp(size.as_int(), 100, 400000) / 100.0 * twipsPerPoint;
    style.bold = properties.attribute("b").as_bool(style.bold);
    style.italic = properties.attribute("i").as_bool(style.italic);
    if (const char* face = properties.child("a:latin").attribute("typeface").value(); *face)
        style.face = QString::fromUtf8(face);
    if (const pugi::xml_node fill = drawing::Fill::elementIn(properties))
        style.fill = drawing::Fill::fromElement(fill, part);
}

// "c:txPr", "c:rich": the first paragraph's defaults.
void applyText(pugi::xml_node body, const package::Part* part, TextStyle& style)
{
    // Angles come in 60000ths of a degree, so rot="-2700000" gives -45. The value -60000000 would
    // be -1000 degrees and stands for an automatic angle; it leaves the style's rotation as it
    // was.
    if (const pugi::xml_attribute rotation = body.child("a:bodyPr").attribute("rot"))
        if (constexpr int automatic = -60000000; rotation.as_int() > automatic)
            style.rotation = rotation.as_int() / 60000.0;
    applyRunProperties(body.child("a:p").child("a:pPr").child("a:defRPr"), part, style);
}

// Each of the four numbers may be absent on its own. Without a manual layout all of them have no
// value and isInner is false.
ManualLayout readLayout(pugi::xml_node parent)
{
    const pugi::xml_node manual = parent.child("c:layout").child("c:manualLayout");
    ManualLayout layout;
    layout.x = numberIn(manual, "c:x");
    layout.y = numberIn(manual, "c:y");
    layout.width = numberIn(manual, "c:w");
    layout.height = numberIn(manual, "c:h");
    layout.isInner = std::string_view(valueOf(manual, "c:layoutTarget")) == "inner";
    return layout;
}

// The count in the file is only a claim, so it can't make the lists large by itself, whereas
// stored points can extend them further. With a ptCount of 5000000 and a last point at idx 1499,
// the claim is cut to 1000 and the point raises the size to 1500.
int sizeOfCache(pugi::xml_node cache)
{
    int size = std::clamp(cache.child("c:ptCount").attribute("val").as_int(), 0, mostClaimedPoints);
    for (const pugi::xml_node point : cache.children("c:pt"))
        size = std::max(size, std::min(point.attribute("idx").as_int() + 1, mostPoints));
    return size;
}

// The stored values below "c:val", "c:cat" and the like: "c:numRef/c:numCache", "c:strLit" ...
pugi::xml_node cacheIn(pugi::xml_node source)
{
    // The first child of a known kind decides. Of labels with several levels only the first c:lvl
    // is used. If nothing matches, the null node leads to size 0 and so to empty lists.
    for (const pugi::xml_node child : source.children()) {
        const std::string_view name = child.name();
        if (name == "c:numLit" || name == "c:strLit")
            return child;
        if (name == "c:numRef")
            return child.child("c:numCache");
        if (name == "c:strRef")
            return child.child("c:strCache");
        if (name == "c:multiLvlStrRef")
            return child.child("c:multiLvlStrCache").child("c:lvl");
    }
    return {};
}

// Positions follow "idx", not the order in the file, and gaps stay NaN so that values keep in step
// with their categories. A ptCount of 4 with points at 0 and 2 gives value, NaN, value, NaN.
std::vector<double> readNumbers(pugi::xml_node source)
{
    const pugi::xml_node cache = cacheIn(source);
    std::vector<double> values(size_t(sizeOfCache(cache)), std::numeric_limits<double>::quiet_NaN());
    for (const pugi::xml_node point : cache.children("c:pt")) {
        const int index = point.attribute("idx").as_int();
        bool isNumber = false;
        // QByteArray parses in the C locale, so the decimal point doesn't depend on the user's
        // settings. Text such as "#N/A" fails to parse and leaves the gap.
        const double value = QByteArray(point.child_value("c:v")).toDouble(&isNumber);
        if (index >= 0 && index < int(values.size()) && isNumber && std::isfinite(value))
            values[size_t(index)] = value;
    }
    return values;
}

// Places texts by "idx" as readNumbers does with values, with an empty string for each gap. Also
// serves for names and titles that refer to cells, as their c:tx holds the same kind of cache.
QStringList readTexts(pugi::xml_node source)
{
    const pugi::xml_node cache = cacheIn(source);
    QStringList texts;
    for (int i = sizeOfCache(cache); i > 0; --i)
        texts.append(QString());
    for (const pugi::xml_node point : cache.children("c:pt")) {
        const int index = point.attribute("idx").as_int();
        if (index >= 0 && index < texts.size())
            texts[index] = QString::fromUtf8(point.child_value("c:v"));
    }
    return texts;
}

// Gives the lines and layers the look onto "style": paragraph defaults first, then the first run's
// own properties. Later runs add text but no look, so the whole text has a single style.
QStringList readRichText(pugi::xml_node rich, const package::Part* part, TextStyle& style)
{
    applyText(rich, part, style);
    applyRunProperties(rich.child("a:p").child("a:r").child("a:rPr"), part, style);
    QStringList lines;
    for (const pugi::xml_node paragraph : rich.children("a:p")) {
        QString line;
        // Goes through all children rather than just a:r, so fields with an a:t count as text too.
        // Children without one add an empty string.
        for (const pugi::xml_node run : paragraph.children()) {
            if (std::string_view(run.name()) == "a:br")
                line += QLatin1Char('\n');
            line += QString::fromUtf8(run.child_value("a:t"));
        }
        // Splitting an empty string still gives one empty line, so a blank paragraph keeps its
        // height. "Sales", a:br, "2020" becomes two lines of the same paragraph.
        lines += line.split(QLatin1Char('\n'));
    }
    return lines;
}

// Serves for a single read. It holds a pointer to the part and a handle into its tree, so both
// must outlive it.
class Reader
{
public:
    explicit Reader(const package::Part& part)
        : m_part(&part)
        , m_space(part.root())
    {
        // Has to be done before anything is read, as the styles of titles, legend, axes and labels
        // start as copies of m_base.
        applyText(m_space.child("c:txPr"), m_part, m_base);
    }

    Model read()
    {
        const pugi::xml_node chart = m_space.child("c:chart");
        const pugi::xml_node plot = chart.child("c:plotArea");
        Model model;
        model.look = ShapeLook::read(m_space.child("c:spPr"), m_part);
        model.hasRoundedCorners = isOn(m_space, "c:roundedCorners");
        model.plotLook = ShapeLook::read(plot.child("c:spPr"), m_part);
        model.plotLayout = readLayout(plot);
        for (const pugi::xml_node node : plot.children()) {
            const std::string_view name = node.name();
            // Goes by the ending so that kinds unknown to kindOf still become groups, of
            // Kind::Other. Skipping them would let isPainted accept a chart that is only partly
            // understood.
            if (name.ends_with("Chart"))
                model.groups.push_back(readGroup(node));
            else if (name.ends_with("Ax"))
                model.axes.push_back(readAxis(node));
        }
        // Needs the groups to be complete, because it counts their series and may take a name from
        // them.
        model.title = readMainTitle(chart, model);
        if (const pugi::xml_node legend = chart.child("c:legend"))
            model.legend = readLegend(legend);
        return model;
    }

private:
    // The style is taken by value: the caller's defaults, then c:txPr, then what the rich text
    // says itself. A null node is fine and gives no lines in the default style, which
    // readMainTitle uses for automatic titles.
    Title readTitle(pugi::xml_node node, TextStyle style) const
    {
        Title title;
        applyText(node.child("c:txPr"), m_part, style);
        if (const pugi::xml_node rich = node.child("c:tx").child("c:rich"))
            title.lines = readRichText(rich, m_part, style);
        else if (node.child("c:tx"))
            title.lines = readTexts(node.child("c:tx"));
        title.style = style;
        title.layout = readLayout(node);
        title.overlays = isOn(node, "c:overlay");
        return title;
    }

    // A chart with one series is named after it unless somebody took the title away.
    std::optional<Title> readMainTitle(pugi::xml_node chart, const Model& model) const
    {
        constexpr double titleToText = 1.2;
        const pugi::xml_node node = chart.child("c:title");
        const bool hasOneSeries = model.groups.size() == 1 && model.groups.front().series.size() == 1;
        // An element that is there counts even if autoTitleDeleted is set. Without one, a title is
        // made only for exactly one series over all groups, and only if the switch is off.
        if (!node && (isOn(chart, "c:autoTitleDeleted") || !hasOneSeries))
            return {};
        TextStyle style = m_base;
        // Enlarges the chart's text size: 10 points, or 200 twips, become 240. This is only the
        // default, and a size stated in the title replaces it rather than being scaled.
        style.size *= titleToText;
        style.bold = true;
        Title title = readTitle(node, style);
        // Covers both a title element without text and no element at all.
        if (title.lines.isEmpty() && hasOneSeries)
            title.lines = QStringList(model.groups.front().series.front().name);
        // Several series with a title element but no text end here, as does a single series
        // without a name.
        if (title.lines.join(QString()).isEmpty())
            return {};
        return title;
    }

    Legend readLegend(pugi::xml_node node) const
    {
        Legend legend;
        const std::string_view place = valueOf(node, "c:legendPos");
        // One letter per side, right by default. The corner "tr" becomes 'c', since its first
        // letter would be mistaken for the top.
        legend.place = place.empty() ? 'r' : place == "tr" ? 'c' : place.front();
        legend.style = m_base;
        applyText(node.child("c:txPr"), m_part, legend.style);
        legend.layout = readLayout(node);
        legend.look = ShapeLook::read(node.child("c:spPr"), m_part);
        legend.overlays = isOn(node, "c:overlay");
        // An entry may be listed only for its text look, so being listed isn't enough to hide it.
        for (const pugi::xml_node entry : node.children("c:legendEntry"))
            if (isOn(entry, "c:delete"))
                legend.deletedEntries.push_back(entry.child("c:idx").attribute("val").as_int());
        return legend;
    }

    // Starts from the wider scope's labels and changes only what the node states. If the group
    // shows values and the series only adds showPercent, the series shows both. A null node gives
    // the base unchanged.
    Labels readLabels(pugi::xml_node node, const Labels& base) const
    {
        Labels labels = base;
        if (!node)
            return labels;
        // Gives default labels, not the base, so nothing inherited survives, the text style
        // included. Points of a series deleted this way start from these defaults too.
        if (isOn(node, "c:delete"))
            return Labels();
        labels.value = isOn(node, "c:showVal", labels.value);
        labels.category = isOn(node, "c:showCatName", labels.category);
        labels.series = isOn(node, "c:showSerName", labels.series);
        labels.percent = isOn(node, "c:showPercent", labels.percent);
        if (const pugi::xml_node separator = node.child("c:separator"))
            labels.separator = QString::fromUtf8(separator.child_value());
        // A format linked to the source is ignored, and the inherited one stays.
        if (const pugi::xml_node format = node.child("c:numFmt"); format && !format.attribute("sourceLinked").as_bool())
            labels.format = QString::fromUtf8(format.attribute("formatCode").value());
        if (const char* position = valueOf(node, "c:dLblPos"); *position)
            labels.position = position;
        applyText(node.child("c:txPr"), m_part, labels.style);
        return labels;
    }

    Series readSeries(pugi::xml_node node, const Labels& groupLabels) const
    {
        Series series;
        series.index = std::max(0, node.child("c:idx").attribute("val").as_int());
        // A name can span several cells, which are joined with spaces: "North" and "Sales" give
        // "North Sales". If that gives nothing, the name may be written directly in c:v.
        series.name = readTexts(node.child("c:tx")).join(QLatin1Char(' '));
        if (series.name.isEmpty())
            series.name = QString::fromUtf8(node.child("c:tx").child_value("c:v"));
        series.categories = readTexts(node.child("c:cat"));
        series.categoryFormat = QString::fromUtf8(cacheIn(node.child("c:cat")).child_value("c:formatCode"));
        // Charts with x and y values store the latter in c:yVal; both end up in the same list.
        const pugi::xml_node values = node.child("c:val") ? node.child("c:val") : node.child("c:yVal");
        series.values = readNumbers(values);
        series.format = QString::fromUtf8(cacheIn(values).child_value("c:formatCode"));
        series.x = readNumbers(node.child("c:xVal"));
        series.sizes = readNumbers(node.child("c:bubbleSize"));
        series.look = ShapeLook::read(node.child("c:spPr"), m_part);
        series.isSmooth = isOn(node, "c:smooth");
        // From percent to a fraction: 25 becomes 0.25. Must precede the points below, which fall
        // back to it.
        series.explosion = numberIn(node, "c:explosion").value_or(0) / 100;
        if (const pugi::xml_node marker = node.child("c:marker")) {
            series.marker.symbol = valueOf(marker, "c:symbol");
            // Given in points; the default of 5 becomes 100 twips.
            series.marker.size = std::clamp(numberIn(marker, "c:size").value_or(5), 2.0, 72.0) * twipsPerPoint;
            series.marker.look = ShapeLook::read(marker.child("c:spPr"), m_part);
        }
        for (const pugi::xml_node point : node.children("c:dPt")) {
            Point& own = series.points[point.child("c:idx").attribute("val").as_int()];
            own.look = ShapeLook::read(point.child("c:spPr"), m_part);
            // A point without its own value takes that of the series, scaled back to percent first
            // because the division applies to both: 0.25 to 25 to 0.25.
            own.explosion = numberIn(point, "c:explosion").value_or(series.explosion * 100) / 100;
        }
        const pugi::xml_node labels = node.child("c:dLbls");
        series.labels = readLabels(labels, groupLabels);
        // Builds on the finished labels of the series, so a point needs to state only its
        // differences.
        for (const pugi::xml_node label : labels.children("c:dLbl"))
            series.pointLabels[label.child("c:idx").attribute("val").as_int()] = readLabels(label, series.labels);
        return series;
    }

    // Flat and 3-D variants share a kind. Bars are told from columns by c:barDir, and a missing
    // direction means columns.
    static Kind kindOf(pugi::xml_node node)
    {
        const std::string_view name = node.name();
        if (name == "c:barChart" || name == "c:bar3DChart")
            return std::string_view(valueOf(node, "c:barDir")) == "bar" ? Kind::Bar : Kind::Column;
        if (name == "c:lineChart" || name == "c:line3DChart")
            return Kind::Line;
        if (name == "c:areaChart" || name == "c:area3DChart")
            return Kind::Area;
        if (name == "c:pieChart" || name == "c:pie3DChart")
            return Kind::Pie;
        if (name == "c:doughnutChart")
            return Kind::Doughnut;
        if (name == "c:scatterChart")
            return Kind::Scatter;
        return name == "c:radarChart" ? Kind::Radar : Kind::Other;
    }

    // Standard also stands for an absent or unknown grouping, including kinds of chart that have
    // none.
    static Grouping groupingOf(pugi::xml_node node)
    {
        const std::string_view name = valueOf(node, "c:grouping");
        if (name == "stacked")
            return Grouping::Stacked;
        if (name == "percentStacked")
            return Grouping::Percent;
        return name == "clustered" ? Grouping::Clustered : Grouping::Standard;
    }

    Group readGroup(pugi::xml_node node) const
    {
        Group group;
        group.kind = kindOf(node);
        group.grouping = groupingOf(node);
        group.variesColors = isOn(node, "c:varyColors");
        group.hasMarkers = isOn(node, "c:marker");
        group.isFilled = std::string_view(valueOf(node, "c:radarStyle")) == "filled";
        // Radar charts tell of markers in their style, so this replaces what was read from
        // c:marker above.
        if (group.kind == Kind::Radar)
            group.hasMarkers = std::string_view(valueOf(node, "c:radarStyle")) == "marker";
        if (group.kind == Kind::Scatter) {
            const std::string_view style = valueOf(node, "c:scatterStyle");
            // Without a style the lines are on. Markers are on for the group whatever the style
            // says.
            group.hasLines = style != "marker" && style != "none";
            group.hasMarkers = true;
        }
        // Percentages become fractions within fixed limits: a gap of 150 is 1.5, an overlap of
        // -100 is -1, and a hole of 50 is 0.5.
        group.gapWidth = std::clamp(numberIn(node, "c:gapWidth").value_or(150), 0.0, 500.0) / 100;
        group.overlap = std::clamp(numberIn(node, "c:overlap").value_or(0), -100.0, 100.0) / 100;
        group.firstAngle = numberIn(node, "c:firstSliceAng").value_or(0);
        group.holeSize = std::clamp(numberIn(node, "c:holeSize").value_or(50), 10.0, 90.0) / 100;
        Labels base;
        base.style = m_base;
        // Read before the series, as each of them starts from the group's labels.
        const Labels labels = readLabels(node.child("c:dLbls"), base);
        for (const pugi::xml_node series : node.children("c:ser"))
            group.series.push_back(readSeries(series, labels));
        // Ids are kept as text and compared byte for byte in Model::axis.
        for (const pugi::xml_node axis : node.children("c:axId"))
            group.axes.emplace_back(axis.attribute("val").value());
        return group;
    }

    static TickMark tickMarkOf(std::string_view name)
    {
        if (name == "none")
            return TickMark::None;
        if (name == "in")
            return TickMark::Inside;
        // An absent or unknown mark counts as a cross.
        return name == "out" ? TickMark::Outside : TickMark::Cross;
    }

    Axis readAxis(pugi::xml_node node) const
    {
        Axis axis;
        const std::string_view name = node.name();
        axis.kind = name == "c:catAx"    ? AxisKind::Category
                    : name == "c:dateAx" ? AxisKind::Date
                    : name == "c:serAx"  ? AxisKind::Series
                                         : AxisKind::Value;
        axis.id = valueOf(node, "c:axId");
        axis.crossingId = valueOf(node, "c:crossAx");
        // A deleted axis stays in the model with its scale, and groups can still find it by id.
        axis.isDeleted = isOn(node, "c:delete");
        const pugi::xml_node scaling = node.child("c:scaling");
        axis.isReversed = std::string_view(valueOf(scaling, "c:orientation")) == "maxMin";
        axis.minimum = numberIn(scaling, "c:min");
        axis.maximum = numberIn(scaling, "c:max");
        axis.logBase = numberIn(scaling, "c:logBase");
        axis.majorUnit = numberIn(node, "c:majorUnit");
        axis.crosses = valueOf(node, "c:crosses");
        axis.crossesAt = numberIn(node, "c:crossesAt");
        // True unless the file says "midCat", so also when the element is absent.
        axis.crossesBetween = std::string_view(valueOf(node, "c:crossBetween")) != "midCat";
        // The look is stored whenever the element is there, even if it has no c:spPr and the look
        // is empty.
        if (const pugi::xml_node lines = node.child("c:majorGridlines"))
            axis.majorGridlines = ShapeLook::read(lines.child("c:spPr"), m_part);
        if (const pugi::xml_node lines = node.child("c:minorGridlines"))
            axis.minorGridlines = ShapeLook::read(lines.child("c:spPr"), m_part);
        axis.majorTicks = tickMarkOf(valueOf(node, "c:majorTickMark"));
        if (const char* position = valueOf(node, "c:tickLblPos"); *position)
            axis.labelPosition = position;
        const pugi::xml_node format = node.child("c:numFmt");
        axis.format = QString::fromUtf8(format.attribute("formatCode").value());
        // Without c:numFmt the format comes from the source as well, and axis.format is empty.
        axis.formatFromSource = !format || format.attribute("sourceLinked").as_bool();
        // 0 means that no interval is set; negative numbers are treated alike.
        axis.labelInterval = std::max(0, node.child("c:tickLblSkip").attribute("val").as_int());
        axis.look = ShapeLook::read(node.child("c:spPr"), m_part);
        axis.style = m_base;
        applyText(node.child("c:txPr"), m_part, axis.style);
        if (const pugi::xml_node title = node.child("c:title")) {
            TextStyle style = m_base;
            style.bold = true;
            axis.title = readTitle(title, style);
            // Unlike the main title, an axis title has no series name to fall back on, so one
            // without lines is dropped.
            if (axis.title->lines.isEmpty())
                axis.title.reset();
        }
        return axis;
    }

    const package::Part* m_part;
    pugi::xml_node m_space;
    TextStyle m_base;
};

} // namespace

// What the properties don't mention stays unset, and a null node gives an empty look. The part is
// passed on to the readers of fills and outlines.
ShapeLook ShapeLook::read(pugi::xml_node properties, const package::Part* part)
{
    ShapeLook look;
    if (const pugi::xml_node fill = drawing::Fill::elementIn(properties))
        look.fill = drawing::Fill::fromElement(fill, part);
    if (const pugi::xml_node line = properties.child("a:ln"))
        look.line = drawing::Outline::fromElement(line, part);
    return look;
}

// Null if no axis has this id; of several with the same id the first is taken. The pointer leads
// into "axes" and is void once that vector changes.
const Axis* Model::axis(const QByteArray& id) const
{
    const auto found = std::find_if(axes.begin(), axes.end(), [&id](const Axis& axis) { return axis.id == id; });
    return found == axes.end() ? nullptr : &*found;
}

// One group of an unknown kind rules out the whole chart, even beside known ones, and so does
// having no groups.
bool Model::isPainted() const
{
    return !groups.empty() &&
           std::none_of(groups.begin(), groups.end(), [](const Group& group) { return group.kind == Kind::Other; });
}

Model Model::read(const package::Part& part)
{
    return Reader(part).read();
}

// Follows the r:id in the shape's graphic data from the part that the shape lies in. Null if the
// shape has no part, the id leads nowhere, or the target isn't XML, so check before calling
// Model::read.
const package::Part* partOf(const Shape& shape)
{
    const pugi::xml_node graphic = shape.node().child("a:graphic").child("a:graphicData");
    const char* id = graphic.child("c:chart").attribute("r:id").value();
    const package::Part* part = shape.part() ? shape.part()->target(QString::fromUtf8(id)) : nullptr;
    return part && part->isXml() ? part : nullptr;
}

} // namespace chart
