/*
 * Moves shapes and rescales measures when pages change their size, or when a design is copied to
 * pages of another size. A run goes through the default text style, the masters with their
 * layouts, the slides and the table styles. On a page the shapes are placed first; then sizes that
 * were left to defaults are written out, because only a stated value can be scaled, and the
 * measures follow. Spreading takes the same path with another measure ratio and other rules for
 * stretching, so both are set before it starts. An object is good for one pass.
 */
#include "host/document/pagescale.h"

#include "host/document/measures.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shapenode.h"
#include "host/document/shapetree.h"
#include "host/document/tablestyles.h"
#include "host/document/textdefaults.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/builtintablestyles.h"
#include "host/package/journal.h"
#include "host/package/nodes.h"

#include <cmath>
#include <string_view>

namespace
{

constexpr double emuPerPoint = 12700;

// These are in the units of the file: sz counts hundredths of a point, so 1800 is 18 points, and
// defTabSz counts EMU, so 914400 is 72 points.
constexpr long long usualTextSize = 1800;
constexpr long long usualChartTextSize = 1000;
constexpr long long usualTab = 914400;
constexpr int levelCount = 9;

using package::Journal;

// What a level of the list leaves open is taken from the weaker list, else it is what text has that inherits nothing.
void stateSizes(Journal& journal, pugi::xml_node list, pugi::xml_node weaker, int levels = levelCount)
{
    for (int number = 1; number <= levels; ++number) {
        const std::string name = "a:lvl" + std::to_string(number) + "pPr";
        const pugi::xml_node level = journal.ensure(list, name.c_str());
        // A null weaker list is allowed: its children and attributes are null too, and as_llong
        // then gives the usual value. A level without sz gets 1400 if the weaker list says 1400,
        // and 1800 if that says nothing; a size of its own is kept.
        const pugi::xml_node model = weaker.child(name.c_str());
        if (!level.attribute("defTabSz"))
            journal.setAttribute(level, "defTabSz", model.attribute("defTabSz").as_llong(usualTab));
        if (const pugi::xml_node format = journal.ensure(level, "a:defRPr"); !format.attribute("sz"))
            journal.setAttribute(format, "sz", model.child("a:defRPr").attribute("sz").as_llong(usualTextSize));
    }
}

// Insets and the weight of the line, where no placeholder and no style gives them.
void stateShapeMeasures(const Shape& shape)
{
    Journal& journal = shape.journal();
    // Looks up the chain of placeholders for one with a text body. If there is one, the insets are
    // left to it, and nothing is stated on this shape.
    const Shape* source = shape.placeholderSource();
    while (source && !source->node().child("p:txBody"))
        source = source->placeholderSource();
    if (!source)
        for (const pugi::xml_node one : shapenode::alternatives(shape.node()))
            measures::stateInsets(journal, one.child("p:txBody").child("a:bodyPr"));
    const pugi::xml_node line = shapenode::properties(shape.node()).child("a:ln");
    if (!line || line.attribute("w"))
        return;
    // A line with a weight of its own was left above, as it can be scaled as it is. Here the
    // weight is written only for a visible outline that gets none from elsewhere.
    if (const drawing::Outline outline = shape.drawing().outline(); outline.isVisible() && !outline.hasWidth())
        journal.setAttribute(line, "w", static_cast<long long>(outline.width()));
}

void stateChartTextSize(Journal& journal, pugi::xml_node space)
{
    if (std::string_view(space.name()) != "c:chartSpace")
        return;
    pugi::xml_node text = space.child("c:txPr");
    if (!text) {
        // The schema fixes the order of the children: c:txPr follows c:spPr, or c:chart where
        // there is no c:spPr. The sibling behind that one marks the place.
        const pugi::xml_node after = space.child("c:spPr") ? space.child("c:spPr") : space.child("c:chart");
        text = journal.insertXml(space, "<c:txPr><a:bodyPr/><a:lstStyle/></c:txPr>", after.next_sibling());
    }
    const pugi::xml_node format = journal.ensure(journal.ensure(journal.ensure(text, "a:p"), "a:pPr"), "a:defRPr");
    if (!format.attribute("sz"))
        journal.setAttribute(format, "sz", usualChartTextSize);
}

// The borders of a table may stand in a style that the file only names.
void holdTableStyles(_Presentation& presentation, pugi::xml_node tree)
{
    // A built-in style is copied to a scratch document, named by its id and added to the
    // presentation, so that the last step of run can scale its borders. For an id without a
    // built-in style the copy is a null node, on which setting attributes does nothing, and it is
    // not added.
    for (const pugi::xml_node id : package::findNamed(tree, "a:tableStyleId")) {
        pugi::xml_document named;
        pugi::xml_node style = named.append_copy(objtable::builtInTableStyle(id.child_value()));
        for (const char* name : {"styleId", "styleName"})
            style.append_attribute(name) = id.child_value();
        if (style)
            tablestyles::add(presentation, style);
    }
}

bool isPicture(pugi::xml_node shape)
{
    return std::string_view(shape.name()) == "p:pic";
}

// Texts, bars and lines look right in any proportions.
bool isPlainFrame(pugi::xml_node shape)
{
    // A shape that states no geometry at all counts as plain, as placeholders often do. Whatever
    // has no p:spPr does not, nor does anything filled with a picture.
    const pugi::xml_node properties = shape.child("p:spPr");
    const std::string_view geometry = properties.child("a:prstGeom").attribute("prst").value();
    const bool isPlain =
        geometry == "rect" || geometry == "line" || (geometry.empty() && !properties.child("a:custGeom"));
    return properties && isPlain && !isPicture(shape) && !properties.child("a:blipFill");
}

} // namespace

// The smaller of the two ratios lets everything fit: from 960 x 540 to 720 x 540 it is min(0.75,
// 1) = 0.75. Both sides of the old size must be above zero, since they divide.
PageScale::PageScale(_Presentation& presentation, const QSizeF& from, const QSizeF& to, ScaleMode mode)
    : m_presentation(presentation)
    , m_mode(mode)
    , m_from(from * emuPerPoint)
    , m_to(to * emuPerPoint)
    , m_ratio(std::min(to.width() / from.width(), to.height() / from.height()))
    , m_measureRatio(m_ratio)
{
}

void PageScale::run()
{
    const package::Journal::AllBranches all(m_presentation.journal());
    const package::Part& main = *m_presentation.package().mainPart();
    if (const Design* first = m_measureRatio == 1 ? nullptr : m_presentation.designs().item(1)) {
        const pugi::xml_node defaults = m_presentation.journal().ensure(main.root(), "p:defaultTextStyle");
        // This must come before the masters are scaled. Sizes taken from a scaled otherStyle would
        // be scaled a second time, at 0.75 from 1800 to 1350 and on to about 1013.
        stateSizes(m_presentation.journal(), defaults,
                   first->master().node().child("p:txStyles").child("p:otherStyle"));
        scaleMeasures(defaults);
    }
    for (_Master* master : m_presentation.designs().masters())
        scaleDesign(*master);
    for (_Slide* slide : m_presentation.slides().all())
        scalePage(*slide);
    // Comes last because the pages may have added styles to this part on the way.
    scaleOnce(main.firstTarget("/tableStyles"));
}

void PageScale::spread(_Master& master)
{
    const package::Journal::AllBranches all(m_presentation.journal());
    beginSpreading();
    scaleDesign(master);
}

void PageScale::spread()
{
    beginSpreading();
    run();
}

void PageScale::beginSpreading()
{
    m_spreads = true;
    // The geometric mean of both directions, as frames may now stretch in one of them. From 960 x
    // 540 to 720 x 540 measures shrink by the root of 0.75, about 0.87, while shapes that keep
    // their proportions still use 0.75.
    m_measureRatio = std::sqrt(m_to.width() / m_from.width() * m_to.height() / m_from.height());
}

void PageScale::scaleDesign(_Master& master)
{
    scalePage(master);
    if (m_measureRatio != 1) {
        Journal& journal = m_presentation.journal();
        const pugi::xml_node styles = journal.ensure(master.node(), "p:txStyles");
        // Only the first level of the title style is filled in, but all nine of the other two.
        // With no weaker list, gaps get the usual values.
        stateSizes(journal, journal.ensure(styles, "p:titleStyle"), {}, 1);
        stateSizes(journal, journal.ensure(styles, "p:bodyStyle"), {});
        stateSizes(journal, journal.ensure(styles, "p:otherStyle"), {});
        scaleMeasures(styles);
    }
    if (!m_spreads) // a template's theme is recognised by what it says
        scaleOnce(master.themePart());
    for (CustomLayout* layout : master.layouts())
        scalePage(*layout);
}

void PageScale::scalePage(SlideBase& page)
{
    const pugi::xml_node tree = page.shapeTree();
    placeShapes(tree);
    // Places can change while measures don't: from 720 x 540 to 960 x 540 the ratio is 1, so
    // shapes move but fonts stay as they are.
    if (m_measureRatio == 1)
        return;
    std::vector<pugi::xml_node> shapes;
    for (pugi::xml_node shape = shapetree::firstShape(tree); shape; shape = shapetree::nextShape(shape))
        shapenode::collect(shape, shapes);
    for (const pugi::xml_node shape : shapes) {
        stateShapeMeasures(*Shape::of(page, shape));
        // Diagrams are scaled in two steps: placeShape passes the ratios of the frame with a
        // measure factor of 1, and this call passes only the measure factor.
        measures::scaleDiagram(m_presentation.journal(), shape, {1, 1}, m_measureRatio);
    }
    if (!m_spreads)
        holdTableStyles(m_presentation, tree);
    // Starts at the parent of the shape tree, so that what stands beside the tree is scaled with
    // it.
    scaleMeasures(tree.parent());
    // Theme overrides and charts are parts of their own, which scaling the page's tree doesn't
    // reach.
    scaleOnce(page.part()->firstTarget("/themeOverride"));
    for (const package::Part* chart : page.part()->targets("/chart")) {
        // Must come before the scaling, or text of the default size would keep it. If another page
        // leads to the same chart, the size is there already and stays.
        stateChartTextSize(m_presentation.journal(), chart->root());
        scaleOnce(chart);
    }
}

void PageScale::placeShapes(pugi::xml_node parent)
{
    for (pugi::xml_node child : parent.children()) {
        const std::string_view name = child.name();
        if (shapetree::isShape(child) || package::hasLocalName(child, "contentPart"))
            placeShape(child);
        else if (name == "mc:AlternateContent" || name == "mc:Choice" || name == "mc:Fallback")
            placeShapes(child);
    }
}

// Members of groups follow their group.
void PageScale::placeShape(pugi::xml_node shape)
{
    const pugi::xml_node placement = shapenode::transform(shape);
    // A shape that doesn't state both takes its place from elsewhere, as a placeholder does from
    // its layout.
    if (!placement.child("a:off") || !placement.child("a:ext"))
        return;
    // Angles count in 60000ths of a degree, so 10800000 is a half turn. Only at 0 or 180 degrees
    // does the width of the shape run along the width of the page.
    const bool isUpright = placement.attribute("rot").as_int() % 10800000 == 0;
    // The test for a band must be settled before place runs, which overwrites the cx and cy that
    // are compared with the old page. Spanning one direction is enough to stretch in both.
    const pugi::xml_node size = placement.child("a:ext");
    // A drawn band from edge to edge is a piece of the ground, and has no proportions of its own.
    const bool isBand = shape.child("p:spPr").child("a:custGeom") && !isPicture(shape) &&
                        !shape.child("p:spPr").child("a:blipFill") &&
                        (size.attribute("cx").as_llong() >= m_from.width() - emuPerPoint ||
                         size.attribute("cy").as_llong() >= m_from.height() - emuPerPoint);
    // Handles one axis and returns the ratio it used. In points, from 720 to 960 wide at a ratio
    // of 1: a shape from 0 to 720 that stretches gets 4/3 and no shift, so it covers 0 to 960. In
    // Fit mode it keeps its width, and the shift of 360 * 1/3 = 120 centres it at 120 to 840.
    const auto place = [&](const char* offset, const char* extent, double from, double to) {
        const pugi::xml_attribute start = placement.child("a:off").attribute(offset);
        const pugi::xml_attribute length = placement.child("a:ext").attribute(extent);
        const double first = start.as_llong();
        const double last = first + length.as_llong();
        // An edge counts as touched from one point away, so small gaps don't matter.
        const bool reachesStart = first <= emuPerPoint;
        const bool reachesEnd = last >= from - emuPerPoint;
        const bool isFigure = m_spreads && std::string_view(shape.name()) == "p:grpSp";
        const bool coversPage = isUpright && reachesStart && reachesEnd && !isFigure;
        const bool stretches = (m_mode == ScaleMode::KeepFullBleed && coversPage) ||
                               (m_spreads && isUpright && (isBand || isPlainFrame(shape)));
        const double ratio = stretches ? to / from : m_ratio;
        // What keeps its place on the page: of a shape that is cut by one edge, that edge.
        const double middle = m_spreads ? (first + last) / 2 : from / 2;
        // Touching both edges or none is no reason to stay at one. A picture from 620 to 720 on a
        // page that spreads to 960 has its anchor at 720, is shifted by 240, and ends at the new
        // edge, 860 to 960.
        const bool staysAtEdge = reachesStart != reachesEnd && (m_spreads || m_mode == ScaleMode::KeepFullBleed);
        const double anchor = !staysAtEdge ? middle : reachesStart ? 0 : from;
        const double shift = anchor * (to / from - ratio);
        package::Journal& journal = m_presentation.journal();
        journal.setAttribute(placement.child("a:off"), offset, std::llround(first * ratio + shift));
        journal.setAttribute(placement.child("a:ext"), extent, std::llround((last - first) * ratio));
        return ratio;
    };
    const QSizeF ratios{place("x", "cx", m_from.width(), m_to.width()),
                        place("y", "cy", m_from.height(), m_to.height())};
    // Diagrams get the ratios that their frame really got, which may differ between the axes, so
    // that the drawing still fits it.
    std::vector<pugi::xml_node> inside;
    shapenode::collect(shape, inside);
    for (const pugi::xml_node one : inside)
        measures::scaleDiagram(m_presentation.journal(), one, ratios, 1);
}

void PageScale::scaleMeasures(pugi::xml_node node)
{
    measures::scale(m_presentation.journal(), node, m_measureRatio);
}

void PageScale::scaleOnce(const package::Part* part)
{
    // Scaling a shared part twice at 0.5 would leave a quarter of its sizes. Null is skipped, so
    // callers can pass on a link that leads nowhere.
    if (part && m_scaledParts.insert(part).second)
        scaleMeasures(part->root());
}

Design* insertSpreadCopy(_Presentation& target, _Master& source, int position)
{
    Design* copy = nullptr;
    const HRESULT code = target.transactionTool().change([&] {
        // Fetched before the insertion, because a copy put in first place would itself be item 1
        // afterwards.
        const Design* former = target.designs().item(1);
        copy = target.designs().insertCopy(source, position);
        if (!copy)
            return E_FAIL;
        const QSizeF from = source.size();
        const QSizeF to = copy->master().size();
        if (from != to)
            PageScale(target, from, to, ScaleMode::KeepFullBleed).spread(copy->master());
        if (former)
            takeFreeTextSizes(former->master(), copy->master());
        return S_OK;
    });
    // The copy may be set although a later step failed, so the result code decides.
    return succeeded(code) ? copy : nullptr;
}

HRESULT spreadPresentation(_Presentation& presentation, const QSizeF& size)
{
    const QSizeF from(presentation.pageSetup().width(), presentation.pageSetup().height());
    // An empty old size would make the ratios divide by zero.
    if (from.isEmpty() || size.isEmpty())
        return E_FAIL;
    if (from == size)
        return S_FALSE;
    return presentation.transactionTool().change([&] {
        Journal& journal = presentation.journal();
        const pugi::xml_node stated = journal.ensure(presentation.package().mainPart()->root(), "p:sldSz");
        journal.setAttribute(stated, "cx", std::llround(size.width() * emuPerPoint));
        journal.setAttribute(stated, "cy", std::llround(size.height() * emuPerPoint));
        // The type names a standard form, which the new size need not have.
        journal.removeAttribute(stated, "type");
        PageScale(presentation, from, size, ScaleMode::KeepFullBleed).spread();
        return S_OK;
    });
}
