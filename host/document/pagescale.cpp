#include "host/document/pagescale.h"

#include "host/document/presentation.h"
#include "host/document/shapetree.h"

#include <cmath>
#include <string_view>

namespace
{

constexpr double emuPerPoint = 12700;

struct Measures {
    std::string_view element;
    std::vector<const char*> attributes;
};

const std::vector<Measures>& measures()
{
    static const std::vector<Measures> all = {
        {"a:rPr", {"sz", "spc"}},
        {"a:defRPr", {"sz", "spc"}},
        {"a:endParaRPr", {"sz", "spc"}},
        {"a:spcPts", {"val"}},
        {"a:tab", {"pos"}},
        {"a:bodyPr", {"lIns", "tIns", "rIns", "bIns", "spcCol"}},
        {"a:ln", {"w"}},
        {"a:lnL", {"w"}},
        {"a:lnR", {"w"}},
        {"a:lnT", {"w"}},
        {"a:lnB", {"w"}},
        {"a:lnTlToBr", {"w"}},
        {"a:lnBlToTr", {"w"}},
        {"a:outerShdw", {"blurRad", "dist"}},
        {"a:innerShdw", {"blurRad", "dist"}},
        {"a:prstShdw", {"dist"}},
        {"a:reflection", {"blurRad", "dist"}},
        {"a:glow", {"rad"}},
        {"a:softEdge", {"rad"}},
        {"a:sp3d", {"extrusionH", "contourW", "z"}},
        {"a:bevelT", {"w", "h"}},
        {"a:bevelB", {"w", "h"}},
        {"a:gridCol", {"w"}},
        {"a:tr", {"h"}},
        {"a:tcPr", {"marL", "marR", "marT", "marB"}},
    };
    return all;
}

const std::vector<const char*>* measuresOf(std::string_view element)
{
    static const std::vector<const char*> paragraph = {"marL", "marR", "indent", "defTabSz"};
    if (element == "a:pPr" || (element.substr(0, 5) == "a:lvl" && element.size() == 9) || element == "a:defPPr")
        return &paragraph;
    for (const Measures& one : measures())
        if (one.element == element)
            return &one.attributes;
    return nullptr;
}

pugi::xml_node placementOf(pugi::xml_node shape)
{
    const std::string_view name = shape.name();
    if (name == "p:graphicFrame")
        return shape.child("p:xfrm");
    return shape.child(name == "p:grpSp" ? "p:grpSpPr" : "p:spPr").child("a:xfrm");
}

// Texts, bars and lines look right in any proportions.
bool isPlainFrame(pugi::xml_node shape)
{
    const pugi::xml_node properties = shape.child("p:spPr");
    const std::string_view geometry = properties.child("a:prstGeom").attribute("prst").value();
    const bool isPlain =
        geometry == "rect" || geometry == "line" || (geometry.empty() && !properties.child("a:custGeom"));
    return properties && isPlain && !shape.child("p:blipFill") && !properties.child("a:blipFill");
}

} // namespace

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
    scaleMeasures(m_presentation.package().mainPart()->root().child("p:defaultTextStyle"));
    for (_Master* master : m_presentation.designs().masters())
        scaleDesign(*master);
    for (_Slide* slide : m_presentation.slides().all())
        scalePage(*slide);
}

void PageScale::spread(_Master& master)
{
    const package::Journal::AllBranches all(m_presentation.journal());
    m_spreads = true;
    m_measureRatio = std::sqrt(m_to.width() / m_from.width() * m_to.height() / m_from.height());
    scaleDesign(master);
}

void PageScale::scaleDesign(_Master& master)
{
    scalePage(master);
    scaleMeasures(master.node().child("p:txStyles"));
    for (CustomLayout* layout : master.layouts())
        scalePage(*layout);
}

void PageScale::scalePage(SlideBase& page)
{
    const pugi::xml_node tree = page.shapeTree();
    placeShapes(tree);
    scaleMeasures(tree);
    for (const package::Part* chart : page.part()->targets("/chart"))
        scaleMeasures(chart->root());
}

void PageScale::placeShapes(pugi::xml_node parent)
{
    for (pugi::xml_node child : parent.children()) {
        const std::string_view name = child.name();
        if (shapetree::isShape(child))
            placeShape(child);
        else if (name == "mc:AlternateContent" || name == "mc:Choice" || name == "mc:Fallback")
            placeShapes(child);
    }
}

// Members of groups follow their group.
void PageScale::placeShape(pugi::xml_node shape)
{
    const pugi::xml_node placement = placementOf(shape);
    if (!placement)
        return;
    const bool isUpright = placement.attribute("rot").as_int() % 10800000 == 0;
    const auto place = [&](const char* offset, const char* extent, double from, double to) {
        const pugi::xml_attribute start = placement.child("a:off").attribute(offset);
        const pugi::xml_attribute length = placement.child("a:ext").attribute(extent);
        const double first = start.as_llong();
        const double last = first + length.as_llong();
        const bool coversPage = isUpright && first <= emuPerPoint && last >= from - emuPerPoint;
        const bool stretches =
            (m_mode == ScaleMode::KeepFullBleed && coversPage) || (m_spreads && isUpright && isPlainFrame(shape));
        const double ratio = stretches ? to / from : m_ratio;
        const double middle = m_spreads ? (first + last) / 2 : from / 2; // what keeps its place on the page
        const double shift = middle * (to / from - ratio);
        package::Journal& journal = m_presentation.journal();
        journal.setAttribute(placement.child("a:off"), offset, std::llround(first * ratio + shift));
        journal.setAttribute(placement.child("a:ext"), extent, std::llround((last - first) * ratio));
    };
    place("x", "cx", m_from.width(), m_to.width());
    place("y", "cy", m_from.height(), m_to.height());
}

void PageScale::scaleMeasures(pugi::xml_node node)
{
    if (m_measureRatio == 1 || !node)
        return;
    if (const std::vector<const char*>* attributes = measuresOf(node.name()))
        for (const char* name : *attributes)
            if (const pugi::xml_attribute value = node.attribute(name))
                m_presentation.journal().setAttribute(node, name, std::llround(value.as_llong() * m_measureRatio));
    for (pugi::xml_node child : node.children())
        scaleMeasures(child);
}

Design* insertSpreadCopy(_Presentation& target, _Master& source, int position)
{
    Design* copy = nullptr;
    const HRESULT code = target.transactionTool().change([&] {
        copy = target.designs().insertCopy(source, position);
        if (!copy)
            return E_FAIL;
        const QSizeF from = source.size();
        const QSizeF to = copy->master().size();
        if (from != to)
            PageScale(target, from, to, ScaleMode::KeepFullBleed).spread(copy->master());
        return S_OK;
    });
    return succeeded(code) ? copy : nullptr;
}
