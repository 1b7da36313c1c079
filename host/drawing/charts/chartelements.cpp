/*
 * Lists the parts of a chart with the fills, lines and text colours they show, and writes changed
 * ones back into the chart's XML. Chart::elements has an ElementLister walk the tree and the Model
 * read from it side by side. An Element for a point or label keeps the node of its series, as its
 * own may not exist yet; setters create that on demand. Changes run through edit, inside the
 * presentation's transaction, and an element renews its remembered colours only when that
 * succeeds. Elements listed earlier don't learn of changes made through others.
 */
#include "host/drawing/charts/chartelements.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/charts/chartcanvas.h"
#include "host/package/journal.h"

#include <string_view>

using drawing::Fill;

namespace chart
{

namespace
{

bool isNamed(pugi::xml_node node, std::string_view name)
{
    return node.name() == name;
}

// A child without "c:idx" counts as index 0, since a missing attribute reads as 0. The result is
// null when no child matches.
pugi::xml_node withIndex(pugi::xml_node parent, const char* name, int index)
{
    for (const pugi::xml_node child : parent.children(name))
        if (child.child("c:idx").attribute("val").as_int() == index)
            return child;
    return {};
}

// Readers expect them in the order of their indexes.
pugi::xml_node insertWithIndex(package::Journal& journal, pugi::xml_node parent, const char* name, int index)
{
    // Index 3 among 1 and 4 goes before 4; index 5 finds no successor and is left to
    // insertOrdered. Callers first make sure that the index isn't there yet, as a second one would
    // be added beside it.
    pugi::xml_node next = parent.child(name);
    while (next && next.child("c:idx").attribute("val").as_int() < index)
        next = next.next_sibling(name);
    const pugi::xml_node node = next ? journal.insert(parent, name, next) : journal.insertOrdered(parent, name);
    journal.setAttribute(journal.insert(node, "c:idx"), "val", static_cast<long long>(index));
    return node;
}

// Skips what the source lacks. The lists of names follow the order of the schema, as the copies
// are inserted in that order.
void copyChildren(package::Journal& journal, pugi::xml_node from, pugi::xml_node to,
                  std::initializer_list<const char*> names)
{
    for (const char* name : names)
        if (const pugi::xml_node child = from.child(name))
            journal.insertCopy(to, child);
}

// Points and labels that have an element take nothing from their series any more, so they start as its copies.
pugi::xml_node ensurePoint(package::Journal& journal, pugi::xml_node series, int index)
{
    // Copies are made only for a new point; one that exists keeps what it states.
    pugi::xml_node point = withIndex(series, "c:dPt", index);
    if (!point) {
        point = insertWithIndex(journal, series, "c:dPt", index);
        copyChildren(journal, series, point, {"c:invertIfNegative", "c:marker", "c:explosion", "c:spPr"});
    }
    return point;
}

void copyLabelSettings(package::Journal& journal, pugi::xml_node from, pugi::xml_node to)
{
    copyChildren(journal, from, to,
                 {"c:numFmt", "c:spPr", "c:txPr", "c:dLblPos", "c:showLegendKey", "c:showVal", "c:showCatName",
                  "c:showSerName", "c:showPercent", "c:showBubbleSize", "c:separator"});
}

pugi::xml_node ensureLabel(package::Journal& journal, pugi::xml_node series, int index)
{
    // A series with labels of its own no longer takes those of its group, so a new element starts
    // with the group's settings. Index -1 stands for the labels of the whole series.
    pugi::xml_node labels = series.child("c:dLbls");
    if (!labels) {
        labels = journal.ensure(series, "c:dLbls");
        copyLabelSettings(journal, series.parent().child("c:dLbls"), labels);
        // Leader lines belong to all labels of a series; a single "c:dLbl" has no place for them,
        // hence they aren't among the shared settings.
        copyChildren(journal, series.parent().child("c:dLbls"), labels, {"c:showLeaderLines", "c:leaderLines"});
    }
    if (index < 0)
        return labels;
    pugi::xml_node label = withIndex(labels, "c:dLbl", index);
    if (!label) {
        label = insertWithIndex(journal, labels, "c:dLbl", index);
        copyLabelSettings(journal, labels, label);
    }
    return label;
}

// A chart can show a title that has no element. Once one is made for it, the overlay of 0 keeps it
// from lying over the plot.
pugi::xml_node ensureTitle(package::Journal& journal, pugi::xml_node chart)
{
    if (!chart.child("c:title"))
        journal.setAttribute(journal.insert(journal.ensure(chart, "c:title"), "c:overlay"), "val", "0");
    return chart.child("c:title");
}

// No fill means removing the stated one, so that the inherited or automatic colour applies again.
// That differs from writing a fill which paints nothing.
void writeFill(package::Journal& journal, package::Part& part, pugi::xml_node holder, const std::optional<Fill>& fill)
{
    if (fill)
        fill->writeTo(journal, part, holder);
    else if (const pugi::xml_node old = Fill::elementIn(holder))
        journal.remove(old);
}

// The fill of the first characters of a title, axis, label or legend, where it states one.
pugi::xml_node statedTextFill(pugi::xml_node node)
{
    // A run outranks the defaults of its paragraph, so it is asked first; "c:txPr" serves elements
    // without rich text. Missing links in these chains yield null nodes, which pugixml lets one
    // query further.
    const pugi::xml_node rich = node.child("c:tx").child("c:rich").child("a:p");
    for (const pugi::xml_node properties : {rich.child("a:r").child("a:rPr"), rich.child("a:pPr").child("a:defRPr"),
                                            node.child("c:txPr").child("a:p").child("a:pPr").child("a:defRPr")})
        if (const pugi::xml_node fill = Fill::elementIn(properties))
            return fill;
    return {};
}

void writeTextFill(package::Journal& journal, package::Part& part, pugi::xml_node node, const std::optional<Fill>& fill)
{
    // Rich text is changed where it stands. Without it the colour goes to "c:txPr", whose three
    // children are made in the order the schema asks for.
    pugi::xml_node body = node.child("c:tx").child("c:rich");
    if (!body) {
        body = journal.ensure(node, "c:txPr");
        for (const char* name : {"a:bodyPr", "a:lstStyle", "a:p"})
            journal.ensure(body, name);
    }
    for (const pugi::xml_node paragraph : body.children("a:p")) {
        // The paragraph's default alone wouldn't do: runs and fields that state a colour would
        // keep it, so each gets the new one or loses its own.
        writeFill(journal, part, journal.ensure(journal.ensure(paragraph, "a:pPr"), "a:defRPr"), fill);
        for (const pugi::xml_node run : paragraph.children())
            if (isNamed(run, "a:r") || isNamed(run, "a:fld"))
                writeFill(journal, part, journal.ensure(run, "a:rPr"), fill);
    }
}

// A fill that tests as false becomes empty, so that an element has just one way to say that
// nothing is seen.
std::optional<Fill> shown(const std::optional<Fill>& fill)
{
    return fill && *fill ? fill : std::nullopt;
}

std::optional<Fill> shown(const std::optional<drawing::Outline>& line)
{
    return line ? shown(line->fill()) : std::nullopt;
}

package::Part* editablePart(const Shape& shape)
{
    // Null for a free shape. Chart::isNull and edit both rest on this, so reading and writing
    // agree on which shapes hold a chart.
    return shape.isFree() ? nullptr : const_cast<package::Part*>(partOf(shape));
}

// Fails before a transaction is opened when there is no part to change. The callback runs at once,
// so it may capture locals by reference.
HRESULT edit(Shape& shape, const std::function<void(package::Journal&, package::Part&)>& change)
{
    package::Part* part = editablePart(shape);
    if (!part)
        return E_FAIL;
    return shape.presentation().transactionTool().change([&] {
        change(shape.journal(), *part);
        return S_OK;
    });
}

// Tells whether a label is read against its point's fill or the plot's. Bars without a stated
// position have it inside when stacked and outside when not; round kinds have it on the slice
// unless it is "outEnd". Other kinds count as lying on the plot.
bool liesOnItsPoint(const Group& group, const Labels& labels)
{
    if (group.kind == Kind::Bar || group.kind == Kind::Column)
        return labels.position.isEmpty() ? group.isStacked() : labels.position != "outEnd";
    return group.isRound() && labels.position != "outEnd";
}

} // namespace

// Walks the chart's tree beside its model, which knows what is shown.
class ElementLister
{
public:
    ElementLister(Shape& shape, const package::Part& part, Chart::Points points)
        : m_shape(shape)
        , m_part(part)
        , m_model(Model::read(part))
        , m_points(points)
    {
    }

    // Serves one call, as the elements are moved out at its end.
    std::vector<Element> list()
    {
        const pugi::xml_node chart = m_part.root().child("c:chart");
        const pugi::xml_node plot = chart.child("c:plotArea");
        add(ElementType::ChartArea, m_part.root());
        // The title is added with "c:chart" as its node, so that an automatic one without
        // "c:title" can be listed too; Element::node goes on to the title from there.
        if (m_model.title)
            readText(add(ElementType::Title, chart), {chart.child("c:title")});
        addEach(ElementType::Wall, chart, {"c:floor", "c:sideWall", "c:backWall"});
        addEach(ElementType::PlotArea, chart, {"c:plotArea"});
        // Both iterators advance with the nodes, without a check against their ends. The model
        // must therefore hold one group for each child ending in "Chart" and one axis for each
        // ending in "Ax", in the order of the file.
        auto group = m_model.groups.cbegin();
        auto axis = m_model.axes.cbegin();
        for (const pugi::xml_node node : plot.children()) {
            if (std::string_view(node.name()).ends_with("Chart"))
                addGroup(node, *group++);
            else if (std::string_view(node.name()).ends_with("Ax"))
                addAxis(node, *axis++);
        }
        addText(ElementType::DataTable, plot.child("c:dTable"));
        addText(ElementType::Legend, chart.child("c:legend"));
        // An entry of the legend counts only when it states a text colour; the others show that of
        // the legend.
        for (const pugi::xml_node entry : chart.child("c:legend").children("c:legendEntry"))
            if (statedTextFill(entry))
                addText(ElementType::OtherLabel, entry);
        return std::move(m_elements);
    }

private:
    ShapeLook lookOf(pugi::xml_node node) const { return ShapeLook::read(node.child("c:spPr"), &m_part); }

    // The reference holds only until the next add, which may move the elements in memory. So each
    // caller finishes one element before it adds another.
    Element& add(ElementType type, pugi::xml_node node, int point = -1)
    {
        Element element(m_shape, type, node);
        element.m_point = point;
        const ShapeLook look = lookOf(element.node());
        // Axes and grid lines are drawn even when they state no line, so their default is shown in
        // its place.
        const bool hasDefaultLine = type == ElementType::Axis || type == ElementType::GridLines;
        element.m_own = {shown(look.fill), shown(hasDefaultLine ? gridLine(look) : look.line)};
        return m_elements.emplace_back(std::move(element));
    }

    void addEach(ElementType type, pugi::xml_node parent, std::initializer_list<const char*> names)
    {
        for (const char* name : names)
            for (const pugi::xml_node node : parent.children(name))
                add(type, node);
    }

    // The nodes that may state the colour, its own first.
    void readText(Element& element, std::vector<pugi::xml_node> sources) const
    {
        // Only the first source decides whether the colour is the element's own. The root comes
        // last, as the text settings of the whole chart apply where nothing nearer states a
        // colour; after it there is just the default of TextStyle.
        element.m_hasOwnTextFill = statedTextFill(sources.front());
        sources.push_back(m_part.root());
        const auto stating = std::ranges::find_if(sources, [](auto node) { return bool(statedTextFill(node)); });
        element.m_textFill =
            stating == sources.end() ? TextStyle().fill : Fill::fromElement(statedTextFill(*stating), &m_part);
    }

    void addText(ElementType type, pugi::xml_node node)
    {
        if (node)
            readText(add(type, node), {node});
    }

    void addAxis(pugi::xml_node node, const Axis& axis)
    {
        addEach(ElementType::GridLines, node, {"c:majorGridlines", "c:minorGridlines"});
        addText(ElementType::Title, node.child("c:title"));
        // A deleted axis keeps its grid lines and title, so these are listed before the return.
        if (axis.isDeleted)
            return;
        addText(ElementType::Axis, node);
        addText(ElementType::OtherLabel, node.child("c:dispUnits").child("c:dispUnitsLbl"));
    }

    void addGroup(pugi::xml_node node, const Group& group)
    {
        // Pairs each "c:ser" with a series of the model by position, so the model must keep them
        // all and in the same order. The step forward waits for addLabels, as both calls need the
        // same series.
        auto series = group.series.begin();
        for (const pugi::xml_node one : node.children("c:ser")) {
            addSeries(one, group, *series);
            addLabels(one, group, *series++);
            addEach(ElementType::TrendLine, one, {"c:trendline"});
            for (const pugi::xml_node trend : one.children("c:trendline"))
                addText(ElementType::OtherLabel, trend.child("c:trendlineLbl"));
            addEach(ElementType::ErrorBars, one, {"c:errBars"});
            addEach(ElementType::OtherLines, one.child("c:dLbls"), {"c:leaderLines"});
        }
        addEach(ElementType::OtherLines, node, {"c:dropLines", "c:hiLowLines", "c:serLines"});
        addEach(ElementType::Wall, node.child("c:upDownBars"), {"c:upBars", "c:downBars"});
    }

    // Whether the points differ in colour without stating it. A fill stated by the series rules
    // that out, as fillOf prefers it to the automatic colours.
    static bool varies(const Group& group, const Series& series)
    {
        return group.variesColors && !group.showsLine() && !series.look.fill &&
               (group.isRound() || group.series.size() == 1);
    }

    void addSeries(pugi::xml_node node, const Group& group, const Series& series)
    {
        // With three values and a look stated for point 1, the usual list has the whole series and
        // point 1, while OneByOne has points 0, 1 and 2 and no whole. A series without values is
        // listed as a whole in either case.
        const bool isOneByOne = m_points == Chart::Points::OneByOne && !series.values.empty();
        if (!isOneByOne)
            addPoint(node, group, series, -1);
        for (int point = 0; point < int(series.values.size()); ++point)
            if (isOneByOne || varies(group, series) || series.points.contains(point))
                addPoint(node, group, series, point);
    }

    void addPoint(pugi::xml_node node, const Group& group, const Series& series, int point)
    {
        Element& element = add(ElementType::Series, node, point);
        if (!group.showsLine()) {
            // A whole series whose points vary has no single colour to tell. Otherwise fillOf
            // gives the one that is painted, automatic ones included.
            const bool hasNoColor = point < 0 && varies(group, series);
            element.m_own = {hasNoColor ? std::nullopt : shown(fillOf(group, series, point)),
                             shown(edgeOf(series, point))};
            return;
        }
        const std::optional<Fill> line = shown(lineOf(series));
        // In kinds that show lines a fill of the series colours no area, so what add has read is
        // dropped.
        element.m_own.fill.reset();
        // A point that states its line as hidden must not get the line of the series. For the
        // whole series lineOf has already taken a hidden line into account.
        if (!element.m_own.line && group.hasLines && !(point >= 0 && lookOf(element.node()).line))
            element.m_own.line = line;
        element.m_hasMarker = hasMarkers(group, series);
        if (!element.m_hasMarker)
            return;
        const ShapeLook own = lookOf(element.node().child("c:marker"));
        const ShapeLook& all = series.marker.look;
        const Fill automatic = line.value_or(Fill::solid(defaultColor(series.index)));
        // The point's marker comes first, then the series', then the automatic colour, which is
        // found as in paintMarker. The check by shown comes last, so that a stated empty fill
        // hides the marker's area and isn't replaced by the next source.
        element.m_marker = {shown(own.fill.value_or(all.fill.value_or(automatic))),
                            shown(own.line ? own.line : all.line)};
    }

    void addLabels(pugi::xml_node node, const Group& group, const Series& series)
    {
        if (series.labels.isShown())
            addLabel(node, group, series, series.labels, -1);
        // Labels on points of different colours have different grounds, so each gets an element
        // although it states nothing itself. In a pie with labels on its slices that gives one for
        // the series and one for each slice.
        const bool liesOnPoints = series.labels.isShown() && liesOnItsPoint(group, series.labels);
        for (int point = 0; point < int(series.values.size()); ++point) {
            // Labels of its own replace those of the series for a point; if they are hidden, the
            // point gets no element.
            if (const auto own = series.pointLabels.find(point); own != series.pointLabels.end()) {
                if (own->second.isShown())
                    addLabel(node, group, series, own->second, point);
            } else if (liesOnPoints && (varies(group, series) || series.points.contains(point))) {
                addLabel(node, group, series, series.labels, point);
            }
        }
    }

    void addLabel(pugi::xml_node node, const Group& group, const Series& series, const Labels& labels, int point)
    {
        Element& element = add(ElementType::DataLabel, node, point);
        const pugi::xml_node ofSeries = node.child("c:dLbls");
        const pugi::xml_node ofGroup = node.parent().child("c:dLbls");
        // Without a node of its own a label shows the look of the series' labels, or of the
        // group's where the series has none.
        if (!element.node()) {
            const ShapeLook look = lookOf(ofSeries ? ofSeries : ofGroup);
            element.m_own = {shown(look.fill), shown(look.line)};
        }
        readText(element, {element.node(), ofSeries, ofGroup});
        // The ground is the fill behind the text: that of the point or, for labels beside it, of
        // the plot area.
        element.m_ground = shown(liesOnItsPoint(group, labels) ? fillOf(group, series, point) : m_model.plotLook.fill);
    }

    Shape& m_shape;
    const package::Part& m_part;
    const Model m_model;
    Chart::Points m_points;
    std::vector<Element> m_elements;
};

Element::Element(Shape& shape, ElementType type, pugi::xml_node node)
    : m_shape(&shape)
    , m_type(type)
    , m_node(node)
{
}

// Looked up anew at each call, so it finds what ensureNode or another element has created since.
// Null where the part states nothing of its own.
pugi::xml_node Element::node() const
{
    if (m_type == ElementType::DataLabel)
        return m_point < 0 ? m_node.child("c:dLbls") : withIndex(m_node.child("c:dLbls"), "c:dLbl", m_point);
    if (m_point >= 0)
        return withIndex(m_node, "c:dPt", m_point);
    return isNamed(m_node, "c:chart") ? m_node.child("c:title") : m_node;
}

// Takes the same branches as node, but creates what is absent. It writes to the journal, so it is
// called only inside edit.
pugi::xml_node Element::ensureNode()
{
    package::Journal& journal = m_shape->journal();
    if (m_type == ElementType::DataLabel)
        return ensureLabel(journal, m_node, m_point);
    if (m_point >= 0)
        return ensurePoint(journal, m_node, m_point);
    return isNamed(m_node, "c:chart") ? ensureTitle(journal, m_node) : m_node;
}

HRESULT Element::setLook(const std::optional<Fill>& fill, Aspect aspect, bool isLine)
{
    // A legend entry holds text settings but no "c:spPr", so it can take neither fill nor line.
    if ((aspect == Aspect::Marker && !m_hasMarker) || isNamed(m_node, "c:legendEntry"))
        return E_NOTIMPL;
    const HRESULT code = edit(*m_shape, [&](package::Journal& journal, package::Part& part) {
        // Elements are created only to hold a fill. Removing one must not leave new ones behind: a
        // fresh "c:dPt" or "c:dLbl" would cut the point off from later changes to its series.
        const auto below = [&](pugi::xml_node parent, const char* name) {
            return fill ? journal.ensure(parent, name) : parent.child(name);
        };
        pugi::xml_node holder = fill ? ensureNode() : node();
        if (aspect == Aspect::Marker)
            holder = below(holder, "c:marker");
        holder = below(holder, "c:spPr");
        writeFill(journal, part, isLine ? below(holder, "a:ln") : holder, fill);
    });
    if (Look& look = aspect == Aspect::Own ? m_own : m_marker; succeeded(code))
        (isLine ? look.line : look.fill) = shown(fill);
    return code;
}

HRESULT Element::setFill(const std::optional<Fill>& fill, Aspect aspect)
{
    return setLook(fill, aspect, false);
}

HRESULT Element::setLineFill(const std::optional<Fill>& fill, Aspect aspect)
{
    return setLook(fill, aspect, true);
}

// An empty m_textFill marks an element without text. Taking away a colour that the element doesn't
// state is done at once, without creating nodes for it.
HRESULT Element::setTextFill(const std::optional<Fill>& fill)
{
    if (!m_textFill)
        return E_NOTIMPL;
    if (!fill && !m_hasOwnTextFill)
        return S_OK;
    const HRESULT code = edit(*m_shape, [&](package::Journal& journal, package::Part& part) {
        writeTextFill(journal, part, ensureNode(), fill);
    });
    if (succeeded(code)) {
        m_textFill = fill.value_or(TextStyle().fill);
        m_hasOwnTextFill = fill.has_value();
    }
    return code;
}

bool Chart::isNull() const
{
    return !editablePart(m_shape);
}

Kind Chart::mainType() const
{
    // The null check comes first, as partOf is dereferenced. In a chart of several kinds the first
    // group decides.
    const Model model = isNull() ? Model() : Model::read(*partOf(m_shape));
    return model.groups.empty() ? Kind::Other : model.groups.front().kind;
}

std::vector<Element> Chart::elements(Points points) const
{
    return isNull() ? std::vector<Element>() : ElementLister(m_shape, *partOf(m_shape), points).list();
}

// Newer files wrap the style in alternate content, whose fallback holds the number in the older
// form; that one is asked first. A null chart, or one that states no style, gives 2.
int Chart::style() const
{
    constexpr int usual = 2;
    const pugi::xml_node space = isNull() ? pugi::xml_node() : partOf(m_shape)->root();
    const pugi::xml_node older = space.child("mc:AlternateContent").child("mc:Fallback").child("c:style");
    return (older ? older : space.child("c:style")).attribute("val").as_int(usual);
}

HRESULT Chart::setStyle(int style)
{
    constexpr int styleCount = 48;
    if (style < 1 || style > styleCount)
        return E_INVALIDARG;
    // An unchanged style leaves the file alone. As a null chart also reports a style, it is told
    // apart here.
    if (style == this->style())
        return isNull() ? E_FAIL : S_OK;
    return edit(m_shape, [&](package::Journal& journal, package::Part& part) {
        // The wrapped style has to go, or style() and newer readers would still find it before the
        // plain element written below. Alternate content without a style in its fallback stays.
        if (const pugi::xml_node both = part.root().child("mc:AlternateContent");
            both.child("mc:Fallback").child("c:style"))
            journal.remove(both);
        journal.setAttribute(journal.ensure(part.root(), "c:style"), "val", static_cast<long long>(style));
    });
}

// Drops the colour map and the link to the overriding theme, after which the chart follows the
// theme of its page in full.
HRESULT Chart::removeChartThemeAgent()
{
    return edit(m_shape, [](package::Journal& journal, package::Part& part) {
        journal.removeChildren(part.root(), {"c:clrMapOvr"});
        for (const package::Part* theme : part.targets(QStringLiteral("/themeOverride")))
            journal.removeRelationshipsTo(part, *theme);
    });
}

// Removes only the colours from the overriding theme and keeps the theme linked, so that its other
// parts, such as fonts, still apply.
HRESULT Chart::takeColorsOfPage()
{
    return edit(m_shape, [](package::Journal& journal, package::Part& part) {
        journal.removeChildren(part.root(), {"c:clrMapOvr"});
        for (const package::Part* theme : part.targets(QStringLiteral("/themeOverride")))
            journal.removeChildren(theme->root(), {"a:clrScheme"});
    });
}

// Charts live in parts of their own, so a change in one needn't touch the page's revision. With
// the page at 7 and charts at 5 and 9 the result is 9.
quint64 revisionWithCharts(const SlideBase& page)
{
    const ModelRegistry& models = page.presentation().models();
    quint64 newest = models.revision(*page.part());
    for (const package::Part* chart : page.part()->targets(QStringLiteral("/chart")))
        newest = std::max(newest, models.revision(*chart));
    return newest;
}

} // namespace chart
