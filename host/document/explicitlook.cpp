#include "host/document/explicitlook.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shapeframe.h"
#include "host/document/shapenode.h"
#include "host/document/shapetree.h"
#include "host/document/tablestyles.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/builtintablestyles.h"

#include <QUuid>

#include <array>
#include <sstream>
#include <string_view>

namespace explicitlook
{

namespace
{

using package::Journal;

// Elements that exclude each other: where one stands, the others mustn't come in from a model.
constexpr std::array<std::string_view, 9> exclusive[] = {
    {"a:noFill", "a:solidFill", "a:gradFill", "a:blipFill", "a:pattFill", "a:grpFill"},
    {"a:effectLst", "a:effectDag"},
    {"a:prstGeom", "a:custGeom"},
    {"a:noAutofit", "a:normAutofit", "a:spAutoFit"},
    {"a:buNone", "a:buAutoNum", "a:buChar", "a:buBlip"},
    {"a:buClrTx", "a:buClr"},
    {"a:buSzTx", "a:buSzPct", "a:buSzPts"},
    {"a:buFontTx", "a:buFont"},
    {"a:prstDash", "a:custDash"},
};

bool excludes(std::string_view a, std::string_view b)
{
    if (a == b)
        return true;
    for (const auto& group : exclusive) {
        const bool hasA = std::find(group.begin(), group.end(), a) != group.end();
        if (hasA && std::find(group.begin(), group.end(), b) != group.end())
            return true;
    }
    return false;
}

pugi::xml_node counterpart(pugi::xml_node parent, pugi::xml_node model)
{
    for (pugi::xml_node child : parent.children())
        if (excludes(child.name(), model.name()))
            return child;
    return {};
}

// Containers whose parts are inherited one by one; all other elements count as a whole.
bool isMadeOfParts(std::string_view name)
{
    return name == "a:ln" || name == "a:defRPr" || (name.substr(0, 5) == "a:lvl" && name.substr(6) == "pPr");
}

void insertInOrder(Journal& journal, pugi::xml_node parent, pugi::xml_node model)
{
    const pugi::xml_node mark = journal.insertOrdered(parent, model.name());
    journal.insertCopy(parent, model, mark);
    journal.remove(mark);
}

// What the target leaves open is taken from the model.
void complete(Journal& journal, pugi::xml_node target, pugi::xml_node model)
{
    for (pugi::xml_attribute attribute : model.attributes())
        if (!target.attribute(attribute.name()))
            journal.setAttribute(target, attribute.name(), attribute.value());
    for (pugi::xml_node child : model.children()) {
        if (child.type() != pugi::node_element || std::string_view(child.name()) == "a:extLst")
            continue;
        const pugi::xml_node own = counterpart(target, child);
        if (!own)
            insertInOrder(journal, target, child);
        else if (isMadeOfParts(child.name()) && std::string_view(own.name()) == child.name())
            complete(journal, own, child);
    }
}

pugi::xml_node masterTextStyle(const SlideBase& page, PlaceholderKind kind)
{
    const _Master* master = page.master();
    const pugi::xml_node styles = master ? master->node().child("p:txStyles") : pugi::xml_node();
    if (placeholder::isTitle(kind))
        return styles.child("p:titleStyle");
    const bool isBody = placeholder::areAlike(kind, PlaceholderKind::Body) || kind > PlaceholderKind::Object;
    return styles.child(isBody ? "p:bodyStyle" : "p:otherStyle");
}

void takeTextStyles(Journal& journal, pugi::xml_node text, const Shape& source)
{
    const pugi::xml_node body = journal.ensure(text, "a:bodyPr");
    const pugi::xml_node styles = journal.ensure(text, "a:lstStyle");
    for (const Shape* one = source.placeholderSource(); one; one = one->placeholderSource()) {
        const pugi::xml_node model = one->node().child("p:txBody");
        complete(journal, body, model.child("a:bodyPr"));
        complete(journal, styles, model.child("a:lstStyle"));
    }
    complete(journal, styles, masterTextStyle(source.page(), PlaceholderKind(source.placeholderKind())));
}

} // namespace

void detachPlaceholder(Shape& copy, const Shape& source)
{
    Journal& journal = copy.journal();
    const pugi::xml_node node = copy.node();
    const pugi::xml_node element = placeholder::elementOf(node);
    if (!element)
        return;
    shapeframe::writeInContainer(journal, node, shapeframe::onPage(source));
    if (const pugi::xml_node properties = shapenode::properties(node))
        for (const Shape* one = source.placeholderSource(); one; one = one->placeholderSource())
            complete(journal, properties, shapenode::properties(one->node()));
    if (const pugi::xml_node text = node.child("p:txBody")) {
        takeTextStyles(journal, text, source);
        journal.setAttribute(shapetree::nonVisual(node).child("p:cNvSpPr"), "txBox", "1");
    }
    if (std::string_view(node.name()) != "p:graphicFrame" && !drawing::Geometry2D::isIn(shapenode::properties(node)))
        drawing::Geometry2D().writeTo(journal, shapenode::properties(node));
    if (const pugi::xml_node locks = shapenode::locks(node))
        journal.removeAttribute(locks, "noGrp");
    journal.remove(element);
}

// --- themes ---

bool haveSameTheme(SlideBase& a, SlideBase& b)
{
    const drawing::ThemeBaseStyles* first = a.themeAgent().baseStyles();
    const drawing::ThemeBaseStyles* second = b.themeAgent().baseStyles();
    const bool sameStyles = first == second || (first && second && *first == *second);
    return sameStyles && a.colorScheme() == b.colorScheme() && a.colorMapping() == b.colorMapping();
}

namespace
{

std::vector<pugi::xml_node> findAll(pugi::xml_node top, bool (*accepts)(pugi::xml_node))
{
    std::vector<pugi::xml_node> found;
    top.find_node([&](pugi::xml_node node) {
        if (accepts(node))
            found.push_back(node);
        return false;
    });
    return found;
}

struct StatedColor {
    pugi::xml_node element;
    std::string rgb;
};

std::vector<StatedColor> themeColorsIn(pugi::xml_node top, const drawing::SchemeColorInterpreter& theme)
{
    std::vector<StatedColor> colors;
    for (pugi::xml_node color :
         findAll(top, [](pugi::xml_node node) { return std::string_view(node.name()) == "a:schemeClr"; })) {
        if (std::string_view(color.attribute("val").value()) == "phClr")
            continue;
        const QRgb rgb = drawing::Color::fromElement(color).base().toRgb(theme) & 0xFFFFFF;
        colors.push_back({color, QStringLiteral("%1").arg(rgb, 6, 16, QLatin1Char('0')).toUpper().toStdString()});
    }
    return colors;
}

void stateColors(Journal& journal, pugi::xml_node top, const drawing::SchemeColorInterpreter& theme)
{
    for (const StatedColor& color : themeColorsIn(top, theme)) {
        journal.rename(color.element, "a:srgbClr");
        journal.setAttribute(color.element, "val", color.rgb);
    }
}

// A table's colours stand in its style. The copy gets a style of its own, named after what it says, so that the next
// table from there finds it again.
void stateTableStyle(Journal& journal, pugi::xml_node table, const Shape& source, const Shape& copy)
{
    const pugi::xml_node id = table.child("a:tblPr").child("a:tableStyleId");
    pugi::xml_node style = tablestyles::find(source.presentation(), id.child_value());
    if (!style)
        style = objtable::builtInTableStyle(id.child_value());
    if (!style)
        return;
    pugi::xml_document stated;
    pugi::xml_node own = stated.append_copy(style);
    for (StatedColor& color : themeColorsIn(own, source.page().themeAgent().interpreter())) {
        color.element.set_name("a:srgbClr");
        color.element.attribute("val").set_value(color.rgb.c_str());
    }
    std::ostringstream text;
    stated.print(text, "", pugi::format_raw);
    const std::string ownId =
        QUuid::createUuidV5(QUuid(), QByteArray::fromStdString(text.str())).toString().toUpper().toStdString();
    for (const char* name : {"styleId", "styleName"}) { // built-in ones have neither
        own.remove_attribute(name);
        own.append_attribute(name).set_value(ownId.c_str());
    }
    tablestyles::add(copy.presentation(), own);
    journal.setText(id, ownId);
}

// Links take the theme's colour unless they say that the text's own counts.
void stateLinkColors(Journal& journal, pugi::xml_node top, const drawing::SchemeColorInterpreter& theme)
{
    constexpr char ownColor[] = "<a:extLst><a:ext uri=\"{A12FA001-AC4F-418D-AE19-62706E023703}\"><ahyp:hlinkClr "
                                "xmlns:ahyp=\"http://schemas.microsoft.com/office/drawing/2018/hyperlinkcolor\" "
                                "val=\"tx\"/></a:ext></a:extLst>";
    const QRgb rgb = drawing::Color(drawing::Color::Link).toRgb(theme);
    for (pugi::xml_node link :
         findAll(top, [](pugi::xml_node node) { return std::string_view(node.name()) == "a:hlinkClick"; })) {
        const pugi::xml_node text = link.parent();
        if (std::string_view(text.name()) != "a:rPr" || link.child("a:extLst"))
            continue;
        drawing::Fill::solid(drawing::Color::fromRgb(rgb)).writeTo(journal, *package::partHolding(text), text);
        journal.insertXml(link, ownColor);
    }
}

void stateFonts(Journal& journal, pugi::xml_node top, const drawing::ThemeFontScheme& fonts)
{
    for (pugi::xml_node font :
         findAll(top, [](pugi::xml_node node) { return node.attribute("typeface").value()[0] == '+'; })) {
        const QString face = fonts.resolve(QString::fromUtf8(font.attribute("typeface").value()));
        if (!face.isEmpty() && !face.startsWith('+'))
            journal.setAttribute(font, "typeface", face.toStdString());
    }
}

// Formats that the shape's style takes from the theme's lists.
void stateFormats(Journal& journal, Shape& copy, const Shape& source)
{
    const pugi::xml_node properties = shapenode::properties(copy.node());
    if (!copy.node().child("p:style") || !properties)
        return;
    const drawing::AbstractShape& face = source.drawing();
    if (!drawing::Fill::elementIn(properties))
        face.fill().writeTo(journal, *copy.part(), properties);
    face.outline().writeTo(journal, *copy.part(), properties);
    if (!properties.child("a:effectLst") && !properties.child("a:effectDag"))
        face.effects().writeTo(journal, properties);
}

// Text gets colour and font from the shape's style, then from the presentation's own defaults.
void stateTextDefaults(Journal& journal, pugi::xml_node shape, const Shape& source)
{
    const pugi::xml_node text = shape.child("p:txBody");
    if (!text)
        return;
    const pugi::xml_node styles = journal.ensure(text, "a:lstStyle");
    const pugi::xml_node defaults = source.presentation().package().mainPart()->root().child("p:defaultTextStyle");
    if (const pugi::xml_node reference = shape.child("p:style").child("a:fontRef")) {
        const std::string script = std::string_view(reference.attribute("idx").value()) == "major" ? "+mj-" : "+mn-";
        for (int level = 1; level <= 9; ++level) {
            pugi::xml_document model;
            const std::string name = "a:lvl" + std::to_string(level) + "pPr";
            pugi::xml_node format = model.append_child(name.c_str()).append_child("a:defRPr");
            if (reference.first_child())
                format.append_child("a:solidFill").append_copy(reference.first_child());
            format.append_child("a:latin").append_attribute("typeface").set_value((script + "lt").c_str());
            format.append_child("a:ea").append_attribute("typeface").set_value((script + "ea").c_str());
            complete(journal, journal.ensure(styles, name.c_str()), model.first_child());
        }
    }
    complete(journal, styles, defaults);
    if (defaults.first_child())
        return;
    complete(journal, styles, masterTextStyle(source.page(), PlaceholderKind::None));
    for (int level = 1; level <= 9; ++level) {
        pugi::xml_document model;
        const std::string name = "a:lvl" + std::to_string(level) + "pPr";
        pugi::xml_node format = model.append_child(name.c_str()).append_child("a:defRPr");
        format.append_attribute("sz").set_value(1800);
        format.append_attribute("kern").set_value(0);
        complete(journal, journal.ensure(styles, name.c_str()), model.first_child());
    }
}

// A chart takes its colours from the theme in many places, so the theme itself comes along.
void bringChartTheme(Journal& journal, pugi::xml_node shape, const Shape& source, const Shape& copy)
{
    const char* id = shapenode::graphicData(shape).child("c:chart").attribute("r:id").value();
    package::Part* chart = copy.part()->target(QString::fromUtf8(id));
    const _Master* master = source.page().master();
    const package::Part* theme = master ? master->themePart() : nullptr;
    if (!chart || std::string_view(chart->root().name()) != "c:chartSpace" || !theme ||
        chart->firstTarget(QStringLiteral("/themeOverride")))
        return;

    package::Part& own =
        journal.addPart(copy.presentation().package().freeName(QStringLiteral("/ppt/theme/themeOverride%1.xml")),
                        QStringLiteral("application/vnd.openxmlformats-officedocument.themeOverride+xml"),
                        std::string_view("<a:themeOverride/>"));
    pugi::xml_document schemes;
    drawing::IThemeAgent& agent = source.page().themeAgent();
    agent.colorScheme()->write(schemes.append_child("a:clrScheme"));
    agent.fontScheme()->write(schemes.append_child("a:fontScheme"));
    for (pugi::xml_node scheme : schemes.children())
        journal.insertCopy(own.root(), scheme);
    if (const pugi::xml_node formats = theme->root().child("a:themeElements").child("a:fmtScheme"))
        journal.insertCopy(own.root(), formats);
    journal.addRelationship(
        *chart, QStringLiteral("http://schemas.openxmlformats.org/officeDocument/2006/relationships/themeOverride"),
        own);

    const pugi::xml_node space = chart->root();
    journal.removeChildren(space, {"c:clrMapOvr"});
    pugi::xml_node before = space.child("c:chart");
    for (const char* earlier : {"c:protection", "c:pivotSource"})
        before = space.child(earlier) ? space.child(earlier) : before;
    agent.colorMapping().writeTo(journal, journal.insert(space, "c:clrMapOvr", before));
}

// The ready drawing of a diagram, which is what readers show.
pugi::xml_node diagramDrawing(pugi::xml_node shape, const package::Part& page)
{
    const char* id = shapenode::graphicData(shape).child("dgm:relIds").attribute("r:dm").value();
    const package::Part* data = page.target(QString::fromUtf8(id));
    if (!data)
        return {};
    const pugi::xml_node link =
        data->root().find_node([](pugi::xml_node node) { return std::string_view(node.name()) == "dsp:dataModelExt"; });
    const package::Part* drawing = page.target(QString::fromUtf8(link.attribute("relId").value()));
    return drawing ? drawing->root() : pugi::xml_node();
}

// Size and faces only: colours of cells come from the table's style.
void stateCellDefaults(Journal& journal, pugi::xml_node table, const Shape& source)
{
    const pugi::xml_node defaults = source.presentation().package().mainPart()->root().child("p:defaultTextStyle");
    pugi::xml_document model;
    pugi::xml_node format = model.append_copy(defaults.child("a:lvl1pPr")).child("a:defRPr");
    while (format.remove_child("a:solidFill")) {
    }
    for (pugi::xml_node text :
         findAll(table, [](pugi::xml_node node) { return std::string_view(node.name()) == "a:txBody"; }))
        complete(journal, journal.ensure(journal.ensure(text, "a:lstStyle"), "a:lvl1pPr"), model.first_child());
}

void stateTextsAndCells(Journal& journal, pugi::xml_node copy, const Shape& source)
{
    stateTextDefaults(journal, copy, source);
    if (const pugi::xml_node table = shapenode::table(copy))
        stateCellDefaults(journal, table, source);
}

std::string textDefaultsOf(const _Presentation& presentation)
{
    std::ostringstream text;
    for (pugi::xml_node level : presentation.package().mainPart()->root().child("p:defaultTextStyle").children())
        if (std::string_view(level.name()).substr(0, 5) == "a:lvl")
            level.print(text, "", pugi::format_raw);
    return text.str();
}

} // namespace

void leaveTheme(Shape& copy, const Shape& source)
{
    Journal& journal = copy.journal();
    std::vector<pugi::xml_node> sources;
    std::vector<pugi::xml_node> copies;
    shapenode::collect(source.node(), sources);
    shapenode::collect(copy.node(), copies);
    for (size_t at = 0; at < copies.size() && at < sources.size(); ++at) {
        const Shape& from = *Shape::of(source.page(), sources[at]);
        stateFormats(journal, *Shape::of(copy.page(), copies[at]), from);
        stateTextsAndCells(journal, copies[at], from);
        if (const pugi::xml_node table = shapenode::table(copies[at]))
            stateTableStyle(journal, table, from, copy);
        if (shapenode::graphicOf(copies[at]) == shapenode::Graphic::Chart)
            bringChartTheme(journal, copies[at], from, copy);
    }
    drawing::IThemeAgent& theme = source.page().themeAgent();
    std::vector<pugi::xml_node> trees = {copy.node()};
    for (pugi::xml_node shape : copies)
        if (const pugi::xml_node drawing = diagramDrawing(shape, *copy.part()))
            trees.push_back(drawing);
    for (pugi::xml_node tree : trees) {
        stateLinkColors(journal, tree, theme.interpreter());
        stateColors(journal, tree, theme.interpreter());
        if (const drawing::ThemeFontScheme* fonts = theme.fontScheme())
            stateFonts(journal, tree, *fonts);
    }
}

bool haveSameTextDefaults(const _Presentation& a, const _Presentation& b)
{
    return &a == &b || textDefaultsOf(a) == textDefaultsOf(b);
}

void leaveTextDefaults(Shape& copy, const Shape& source)
{
    std::vector<pugi::xml_node> sources;
    std::vector<pugi::xml_node> copies;
    shapenode::collect(source.node(), sources);
    shapenode::collect(copy.node(), copies);
    for (size_t at = 0; at < copies.size() && at < sources.size(); ++at)
        if (!placeholder::elementOf(copies[at])) // those ask their master
            stateTextsAndCells(copy.journal(), copies[at], *Shape::of(source.page(), sources[at]));
}

void leaveTextDefaults(SlideBase& copy, SlideBase& source)
{
    if (haveSameTextDefaults(copy.presentation(), source.presentation()))
        return;
    const ShapeRange copies = copy.shapes().range();
    const ShapeRange sources = source.shapes().range();
    for (int number = 1; number <= std::min(copies.count(), sources.count()); ++number)
        leaveTextDefaults(*copies.item(number), *sources.item(number));
}

} // namespace explicitlook
