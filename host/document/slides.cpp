/*
 * Reads and changes the order of the slides, which stands in p:sldIdLst of the main part, while
 * the content of each slide is a part of its own that a relationship leads to. Reading goes
 * through all(), which turns the list entries into _Slide objects; counting and finding build on
 * it. Adding makes a part, ties it to a layout and passes it to enter(), which writes the list
 * entry and tells the sections. The functions that add wrap their steps in a change of the
 * transaction tool and give an empty range when no slide could be made.
 */
#include "host/document/slides.h"

#include "host/document/blankpresentation.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/relationtypes.h"
#include "host/document/sections.h"
#include "host/document/shape.h"
#include "host/package/journal.h"

#include <set>

namespace
{

constexpr int lastCountedId = 1 << 30; // larger ones are left alone, so that the counter never runs out

// An empty shape tree, whose root group takes the shape id 1, and the colour mapping of the
// master. The placeholders are added only once the part has become a slide.
constexpr std::string_view emptySlide =
    "<p:sld xmlns:a=\"http://schemas.openxmlformats.org/drawingml/2006/main\" "
    "xmlns:r=\"http://schemas.openxmlformats.org/officeDocument/2006/relationships\" "
    "xmlns:p=\"http://schemas.openxmlformats.org/presentationml/2006/main\">"
    "<p:cSld><p:spTree><p:nvGrpSpPr><p:cNvPr id=\"1\" name=\"\"/><p:cNvGrpSpPr/><p:nvPr/></p:nvGrpSpPr>"
    "<p:grpSpPr><a:xfrm><a:off x=\"0\" y=\"0\"/><a:ext cx=\"0\" cy=\"0\"/><a:chOff x=\"0\" y=\"0\"/>"
    "<a:chExt cx=\"0\" cy=\"0\"/></a:xfrm></p:grpSpPr></p:spTree></p:cSld>"
    "<p:clrMapOvr><a:masterClrMapping/></p:clrMapOvr></p:sld>";

} // namespace

Slides::Slides(_Presentation& presentation)
    : m_presentation(presentation)
{
}

const std::vector<_Slide*>& Slides::all() const
{
    const package::Part* main = m_presentation.package().mainPart();
    ModelRegistry& models = m_presentation.models();
    const pugi::xml_node list = main ? main->root().child("p:sldIdLst") : pugi::xml_node();
    QHash<QString, const package::Relationship*> links; // looking through all of them costs more with each slide
    return m_list.read(models, main, list, [&](pugi::xml_node entry) {
        _Slide* slide = models.find<_Slide>(entry);
        if (!slide) {
            // Filled at the first entry that the registry doesn't know, so a list of known slides
            // never walks the relationships.
            if (links.isEmpty())
                for (const package::Relationship& link : main->relationships())
                    if (!links.contains(link.id)) // the first counts, as everywhere
                        links.insert(link.id, &link);
            const package::Relationship* link = links.value(QString::fromUtf8(entry.attribute("r:id").value()));
            slide = link ? m_presentation.slideOf(main->targetOf(*link)) : nullptr;
            if (slide)
                models.enterAlias(entry, *slide);
        }
        // Known slides get their entry again as well, since enter() inserts new entries before the
        // listEntry() of a slide.
        if (slide)
            slide->setListEntry(entry);
        return slide;
    });
}

int Slides::count() const
{
    return int(all().size());
}

_Slide* Slides::item(int number) const
{
    return number >= 1 && number <= count() ? all()[number - 1] : nullptr;
}

SlideRange Slides::range() const
{
    return SlideRange(all());
}

SlideRange Slides::range(int number) const
{
    _Slide* slide = item(number);
    return slide ? SlideRange({slide}) : SlideRange();
}

// Keeps the given order and repetitions. With three slides, {2, 5, 0} gives slides 3 and 1,
// because item(6) is null.
SlideRange Slides::range(const QVector<int>& positions) const
{
    std::vector<_Slide*> slides;
    for (int position : positions)
        if (_Slide* slide = item(position + 1))
            slides.push_back(slide);
    return SlideRange(std::move(slides));
}

_Slide* Slides::findById(int id) const
{
    for (_Slide* slide : all())
        if (slide->id() == id)
            return slide;
    return nullptr;
}

int Slides::takeSlideId()
{
    // The main part must exist here, unlike in all().
    const pugi::xml_node list = m_presentation.package().mainPart()->root().child("p:sldIdLst");
    for (const pugi::xml_node entry : list.children("p:sldId")) // slides would look first whether they are still there
        if (const int id = entry.attribute("id").as_int(); id < lastCountedId)
            m_lastId = std::max(m_lastId, id);
    // m_lastId remembers ids handed out before, so the id of a deleted slide isn't used again:
    // after 256 and 300 comes 301, and 302 even if 301 has gone from the list. An empty list
    // starts at 256.
    m_lastId = std::max(m_lastId + 1, FirstId);
    return m_lastId;
}

_Slide* Slides::enter(package::Part& part, int position)
{
    package::Journal& journal = m_presentation.journal();
    package::Part& main = *m_presentation.package().mainPart();
    // Positions count from 0 and item() from 1, so position 0 finds the first slide and the new
    // entry goes before it. A negative position or one past the end finds none, and the entry goes
    // last. This is looked up before the list changes.
    _Slide* next = position < 0 ? nullptr : item(position + 1);
    const int id = takeSlideId();
    const pugi::xml_node entry = journal.insert(journal.ensure(main.root(), "p:sldIdLst"), "p:sldId",
                                                next ? next->listEntry() : pugi::xml_node());
    journal.setAttribute(entry, "id", static_cast<long long>(id));
    journal.setAttribute(entry, "r:id", journal.addRelationship(main, relation::slide, part).toStdString());
    _Slide* slide = m_presentation.slideOf(&part);
    // Told only now, when the slide already has its place in the list.
    if (slide)
        m_presentation.sections().slidePlaced(*slide);
    return slide;
}

SlideRange Slides::add(int number, int layoutCode)
{
    // The slide whose master counts. With five slides, number 3 looks at slide 2, while 0 or 9
    // append and so look at slide 5. Number 1 has none before it and, like an empty presentation,
    // falls back to the first design.
    _Slide* before = number > 1 && number <= count() + 1 ? item(number - 1) : number == 1 ? nullptr : item(count());
    const _Master* master = before ? before->master() : nullptr;
    if (!master && m_presentation.designs().count() > 0)
        master = &m_presentation.designs().item(1)->master();
    if (!master || master->layoutCount() == 0)
        return {};
    if (CustomLayout* layout = master->layoutByCode(layoutCode))
        return add(number, *layout);

    // The master has no layout with this code, so its first one stands in. For a blank slide the
    // placeholders that this layout brought are removed again.
    SlideRange added;
    m_presentation.transactionTool().change([&] {
        added = add(number, *master->layout(1));
        if (added.count() == 0)
            return E_FAIL;
        if (layoutCode != LayoutBlank)
            return S_OK;
        std::vector<Shape*> placeholders = added.item(1)->shapes().range().shapes();
        return ShapeRange(std::move(placeholders)).remove();
    });
    return added;
}

SlideRange Slides::add(int number, CustomLayout& layout)
{
    // Refused before a change begins, so nothing is written for a free layout or one of another
    // presentation.
    if (layout.isFree() || &layout.presentation() != &m_presentation)
        return {};
    _Slide* slide = nullptr;
    const HRESULT code = m_presentation.transactionTool().change([&] {
        package::Journal& journal = m_presentation.journal();
        package::Part& part =
            journal.addPart(m_presentation.package().freeName("/ppt/slides/slide%1.xml"), content::slide, emptySlide);
        journal.addRelationship(part, relation::slideLayout, *layout.part());
        // Number 0 becomes position -1, which appends.
        slide = enter(part, number - 1);
        if (!slide)
            return E_FAIL;
        // What isHeaderOrFooter() picks out is offered by the layout but not put on the new slide.
        for (const Shape* shape : placeholder::offeredBy(layout))
            if (!placeholder::isHeaderOrFooter(PlaceholderKind(shape->placeholderKind())))
                placeholder::addTo(*slide, *shape);
        return S_OK;
    });
    return succeeded(code) ? SlideRange({slide}) : SlideRange();
}

SlideRange Slides::addFresh(int number)
{
    SlideRange added;
    // Adding and marking share one change, and its failure gives an empty range even if add() had
    // made a slide.
    const HRESULT code = m_presentation.transactionTool().change([&] {
        added = add(number, LayoutTitle);
        if (added.count() == 0)
            return E_FAIL;
        markAsDefaultBlank(*added.item(1));
        return S_OK;
    });
    return succeeded(code) ? added : SlideRange();
}
