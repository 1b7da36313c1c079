// A slide that takes the content of another one and stays the same slide.
#include "host/document/comments.h"
#include "host/document/designlikeness.h"
#include "host/document/jumps.h"
#include "host/document/presentation.h"
#include "host/document/relationtypes.h"
#include "host/package/child_order.h"
#include "host/package/journal.h"
#include "host/package/nodes.h"

#include <QSet>

#include <algorithm>

namespace
{

using package::Journal;
using package::Part;

// A transition stands either directly in the slide or anywhere inside an mc:AlternateContent,
// which then counts as the transition as a whole.
bool isTransition(pugi::xml_node node)
{
    const auto isNamedSo = [](pugi::xml_node one) { return std::string_view(one.name()) == "p:transition"; };
    return isNamedSo(node) || (std::string_view(node.name()) == "mc:AlternateContent" && node.find_node(isNamedSo));
}

QString kindOf(const package::Relationship& relationship)
{
    // What follows the last slash: a type that ends in "/relationships/notesSlide" gives
    // "notesSlide".
    return relationship.type.mid(relationship.type.lastIndexOf('/') + 1);
}

QSet<QString> relationshipsNamedIn(const Part& part)
{
    QSet<QString> ids;
    // The predicate always says false, so that find_node doesn't stop and visits every node below
    // the root.
    part.root().find_node([&ids](pugi::xml_node node) {
        for (const pugi::xml_attribute attribute : node.attributes())
            if (std::string_view(attribute.name()).starts_with("r:"))
                ids.insert(QString::fromUtf8(attribute.value()));
        return false;
    });
    return ids;
}

// Both slides stand in one presentation.
class Replacement
{
public:
    // What is kept gets decided here, before run changes either slide. Notes are kept only if the
    // other has no notes text and this slide has a notes page.
    Replacement(_Slide& slide, _Slide& other, const CustomLayout& layout)
        : m_slide(slide)
        , m_other(other)
        , m_layout(layout)
        , m_journal(slide.journal())
        , m_keepsTransition(!other.node().find_child(isTransition))
        , m_keepsNotes(other.notesText().isEmpty() && slide.part()->firstTarget("/notesSlide"))
        , m_keepsComments(other.commentCount() == 0)
    {
    }

    // The order matters. Relationships are dropped after the clearing, when only kept elements
    // still name them, and those without an element are added after the new content is in. Jumps
    // come later, as they are part of that content.
    void run()
    {
        takeTags();
        clear(m_slide.node());
        dropRelationships();
        take(m_slide.node(), m_other.node());
        // The show attribute is no content for clear and take, so a hidden slide stays hidden when
        // the other one isn't.
        if (m_other.transition().hidden)
            m_journal.setAttribute(m_slide.node(), "show", "0");
        takeRelationships();
        takeJumps();
        if (!m_keepsComments)
            comments::adopt(m_slide.presentation(), m_slide);
    }

private:
    // What the slide keeps of its own, and so doesn't take from the other.
    bool stays(pugi::xml_node node) const
    {
        const std::string_view name = node.name();
        // The creationId marks this slide and not its content, so it outlives the exchange and the
        // other's isn't taken.
        if (name == "p:ext")
            return package::hasLocalName(node.first_child(), "creationId") ||
                   (m_keepsComments && package::hasLocalName(node.first_child(), "commentRel"));
        return name == "p:tags" || (m_keepsTransition && isTransition(node));
    }

    // Asked both when dropping and when taking, so that the slide never ends up with its own notes
    // or comments beside the other's.
    bool stays(const package::Relationship& relationship) const
    {
        const QString kind = kindOf(relationship);
        return (m_keepsNotes && kind == "notesSlide") || (m_keepsComments && kind == "comments");
    }

    // Elements that may hold something of both slides.
    static bool isShared(pugi::xml_node node)
    {
        // These are emptied and refilled, not exchanged as a whole, since what stays may lie
        // inside them, such as the creationId in an extension list.
        const std::string_view name = node.name();
        return name == "p:cSld" || name == "p:custDataLst" || name == "p:extLst";
    }

    // Namespace declarations and mc:Ignorable must stay, because kept elements may use their
    // prefixes.
    static bool isContent(pugi::xml_attribute attribute)
    {
        const std::string_view name = attribute.name();
        return !name.starts_with("xmlns") && name != "mc:Ignorable" && name != "show";
    }

    void clear(pugi::xml_node holder)
    {
        for (pugi::xml_attribute attribute = holder.first_attribute(), next; attribute; attribute = next) {
            // The next one is fetched before the removal, after which this one can't be asked any
            // more. The name is copied for the same reason.
            next = attribute.next_attribute();
            if (isContent(attribute))
                m_journal.removeAttribute(holder, std::string(attribute.name()).c_str());
        }
        for (pugi::xml_node child = holder.first_child(), next; child; child = next) {
            next = child.next_sibling();
            if (isShared(child))
                clear(child);
            else if (!stays(child))
                m_journal.remove(child);
        }
    }

    void take(pugi::xml_node holder, pugi::xml_node model)
    {
        for (const pugi::xml_attribute attribute : model.attributes())
            if (isContent(attribute))
                m_journal.setAttribute(holder, attribute.name(), attribute.value());
        // Elements that stay are skipped in the other slide as well, or the slide would hold two
        // of them.
        for (const pugi::xml_node child : model.children()) {
            if (child.type() != pugi::node_element || stays(child))
                continue;
            if (isShared(child))
                take(m_journal.ensure(holder, child.name()), child);
            else
                m_journal.insertCopy(holder, child,
                                     package::placeOf(holder, isTransition(child) ? "p:transition" : child.name()));
        }
        // A list can be left empty by clear, or be made by ensure when the other's has only things
        // that aren't taken. Each level of the recursion removes its own empty lists.
        for (const char* list : {"p:custDataLst", "p:extLst"})
            if (const pugi::xml_node node = holder.child(list); node && !node.first_child())
                m_journal.remove(node);
    }

    // Only the content of the tags is carried over. The p:tags element stays where it is, and take
    // doesn't bring the other's.
    void takeTags()
    {
        const package::Package& package = m_slide.presentation().package();
        m_journal.setTags(package.tags(m_slide.node()), package.tags(m_other.node()));
    }

    void dropRelationships()
    {
        Part& part = *m_slide.part();
        // Gathered after clear, so ids that a kept transition or p:tags uses are still named and
        // survive. No element names the layout's link, so it goes here and takeRelationships makes
        // the new one.
        const QSet<QString> named = relationshipsNamedIn(part);
        for (const package::Relationship& relationship : std::vector(part.relationships()))
            if (!stays(relationship) && !named.contains(relationship.id))
                m_journal.removeRelationship(part, relationship.id);
    }

    // Those that no element names; the others came with their elements.
    void takeRelationships()
    {
        Part& part = *m_slide.part();
        const Part& model = *m_other.part();
        QStringList kinds{"notesSlide", "comments", "themeOverride", "vmlDrawing"};
        // A drawing that is present now came with the diagram's elements, and must not be added a
        // second time.
        if (!part.firstTarget("/diagramDrawing")) // in older files the diagram's data doesn't name it
            kinds.append("diagramDrawing");
        m_journal.addRelationship(part, relation::slideLayout, *m_layout.part());
        const QSet<QString> named = relationshipsNamedIn(model);
        // With the other slide mapped to this one, a copied notes page that links back to its
        // slide leads here instead of bringing a copy of the other.
        QHash<const Part*, Part*> map{{&model, &part}};
        for (const package::Relationship& relationship : model.relationships()) {
            Part* target = model.targetOf(relationship);
            if (target && kinds.contains(kindOf(relationship)) && !stays(relationship) &&
                !named.contains(relationship.id))
                m_journal.addRelationship(part, relationship.type, m_journal.copyPart(*target, map));
        }
    }

    // A layout or master that serves no third slide came with the other one, and its jumps must outlive that.
    void takeJumps()
    {
        // A jump from the other slide to itself came along with the content and becomes a jump of
        // this slide to itself.
        jumps::redirect(m_slide, m_other, m_slide);
        const std::vector<_Slide*> slides = m_slide.presentation().slides().all();
        for (SlideBase* page = m_other.parentPage(); page; page = page->parentPage()) {
            const auto isThirdUser = [&](const _Slide* one) {
                return one != &m_slide && one != &m_other && (one->layout() == page || one->master() == page);
            };
            if (std::none_of(slides.begin(), slides.end(), isThirdUser))
                jumps::redirect(*page, m_other, m_slide);
        }
    }

    _Slide& m_slide;
    _Slide& m_other;
    // The layout to link to: the other slide's, or an equal one of the slide's own design.
    const CustomLayout& m_layout;
    Journal& m_journal;
    const bool m_keepsTransition;
    const bool m_keepsNotes;
    const bool m_keepsComments;
};

// Several designs of a presentation can be equal. A slide stays with its own when the other slide's is one of them.
class OwnDesigns
{
public:
    // Both the master and the layout must be equal for the slide to stay with its own design.
    // Otherwise the other's layout is used, even if only the layout differs.
    CustomLayout& layoutFor(const _Slide& slide, const _Slide& other)
    {
        CustomLayout& layout = *other.layout();
        const _Master* own = slide.master();
        const _Master* master = other.master();
        if (!own || !master || own == master)
            return layout;
        // Whole masters are compared once for each pair; further slides with the same two take the
        // known result.
        const auto known = m_areEqual.find({own, master});
        const bool areEqual = known != m_areEqual.end() ? *known : areEqualMasters(*own, *master);
        m_areEqual.insert({own, master}, areEqual);
        for (CustomLayout* one : areEqual ? own->layouts() : std::vector<CustomLayout*>())
            if (areEqualLayouts(*one, layout))
                return *one;
        return layout;
    }

private:
    QMap<std::pair<const _Master*, const _Master*>, bool> m_areEqual;
};

// Jumps to the copies that are about to go lead to the slides that have taken their content.
void redirectJumps(const std::vector<_Slide*>& slides, const std::vector<_Slide*>& copies)
{
    // If A jumps to B and both were copied, the content now in slide 1 still leads to the copy of
    // B. The map gives that copy's place, 2, and the jump goes to slide 2.
    QHash<const Part*, size_t> places;
    for (size_t place = 0; place < copies.size(); ++place)
        places.insert(copies[place]->part(), place);
    // Layouts and masters can hold jumps too. As a set, it has a page once even when many slides
    // share it.
    QSet<SlideBase*> pages;
    for (_Slide* slide : slides)
        for (SlideBase* page = slide; page; page = page->parentPage())
            pages.insert(page);
    for (SlideBase* page : qAsConst(pages))
        for (const Part* target : page->part()->targets("/slide"))
            if (const auto place = places.constFind(target); place != places.constEnd())
                jumps::redirect(*page, *copies[*place], *slides[*place]);
}

} // namespace

HRESULT _Slide::replaceWith(_Slide& other)
{
    // A slide that takes its own content has nothing to do. A freed one goes on to the range,
    // which gives E_FAIL.
    return &other == this && !isFree() ? S_FALSE : SlideRange({this}).replaceWith(SlideRange({&other}));
}

HRESULT SlideRange::replaceWith(const SlideRange& others) const
{
    const auto isBroken = [](const _Slide* slide) { return slide->isFree() || !slide->layout(); };
    if (count() != others.count() || std::any_of(others.begin(), others.end(), isBroken) ||
        std::any_of(begin(), end(), [](const _Slide* slide) { return slide->isFree(); }))
        return E_FAIL;
    if (m_slides.empty())
        return S_FALSE;
    _Presentation& presentation = m_slides.front()->presentation();
    return presentation.transactionTool().change([&] {
        const bool areGuests = &others.item(1)->presentation() != &presentation;
        SlideRange content = others;
        // The index counts from 1 and the position from 0, so the copies go right after the first
        // slide. That slide is then also the neighbour whose design copyTo prefers among equal
        // ones.
        if (areGuests)
            if (const HRESULT code = others.copyTo(presentation, m_slides.front()->index(), &content); failed(code))
                return code;
        QSet<Design*> oldDesigns;
        OwnDesigns ownDesigns;
        // The old design is noted before the slide is changed, because the replacement links it to
        // another layout.
        for (int number = 1; number <= count(); ++number) {
            if (Design* design = item(number)->design())
                oldDesigns.insert(design);
            _Slide& slide = *item(number);
            _Slide& other = *content.item(number);
            Replacement(slide, other, areGuests ? ownDesigns.layoutFor(slide, other) : *other.layout()).run();
        }
        if (areGuests) {
            // Must come before the copies are removed, while their parts can still be found as
            // targets of jumps.
            redirectJumps(m_slides, content.slides());
            if (const HRESULT code = content.remove(); failed(code))
                return code;
        }
        // Asked last, when neither the slides nor the removed copies use a design that they have
        // left.
        for (Design* design : qAsConst(oldDesigns))
            design->vanishWhenUnused();
        return S_OK;
    });
}
