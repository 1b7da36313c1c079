// Slides that go to another place or another presentation.
#include "host/document/branches.h"
#include "host/document/comments.h"
#include "host/document/designlikeness.h"
#include "host/document/embeddedfonts.h"
#include "host/document/explicitlook.h"
#include "host/document/jumps.h"
#include "host/document/presentation.h"
#include "host/document/relationtypes.h"
#include "host/document/shapenode.h"
#include "host/document/shapetree.h"
#include "host/document/tablestyles.h"
#include "host/package/journal.h"
#include "host/package/jumpmarks.h"

namespace
{

using PartMap = QHash<const package::Part*, package::Part*>;

// Finds or makes the layouts that slides of other presentations need in this one.
class LayoutSupply
{
public:
    // Among equal designs the preferred one is taken; it may be null.
    LayoutSupply(_Presentation& target, const Design* preferred)
        : m_target(target)
        , m_masters(target.designs().masters())
    {
        // The preferred design's masters move to the front and the rest keep their order.
        // findEqual takes the first that fits, so the preferred design wins among equals.
        std::stable_partition(m_masters.begin(), m_masters.end(),
                              [preferred](const _Master* master) { return master->design() == preferred; });
    }

    // The answer is remembered per source layout, so slides that share a layout there share one
    // here, and a layout added to an equal master is added once.
    CustomLayout& equalOf(CustomLayout& source)
    {
        // This reference into the hash stays valid while it is filled, because neither find nor
        // copyOf adds to m_layouts.
        CustomLayout*& known = m_layouts[&source];
        if (known)
            return *known;
        // Once a master's design has been copied here, its other layouts come from that copy too
        // and no search is made, so slides of one design aren't spread over two.
        const Match match = m_designs.contains(source.master()) ? Match() : find(source);
        if (match.layout)
            known = match.layout;
        else
            known = match.master ? source.copyTo(*match.master, -1) : &copyOf(source);
        if (!known)
            throw package::EditRefused();
        return *known;
    }

    // In a copy of its whole design, which is made once.
    CustomLayout& copyOf(CustomLayout& source)
    {
        Design*& design = m_designs[source.master()];
        if (!design)
            design = m_target.designs().insertCopy(*source.master());
        // The copy lists its layouts in the order of the source, so the same index finds the
        // counterpart.
        CustomLayout* layout = design ? design->master().layout(source.index()) : nullptr;
        if (design && !layout) // its master doesn't list it
            layout = source.copyTo(design->master(), -1);
        if (!layout)
            throw package::EditRefused();
        return *layout;
    }

    // Call it after the last slide is placed: m_designs keeps its pointers, and copyOf would hand
    // out a removed design. A copy is unused when its slides have moved on to a design of the
    // target.
    void removeUnusedCopies()
    {
        for (Design* design : qAsConst(m_designs))
            if (!design->master().isUsed())
                design->remove();
    }

private:
    struct Match {
        _Master* master = nullptr;
        CustomLayout* layout = nullptr; // null: the master is equal, but has no such layout yet
    };

    Match find(CustomLayout& source) const
    {
        const _Master& master = *source.master();
        // Themes are compared first, which spares the trial copy below when no master of the
        // target can be equal.
        const auto hasTheme = [&master](const _Master* own) { return haveEqualThemes(master, *own); };
        if (std::none_of(m_masters.begin(), m_masters.end(), hasTheme))
            return {};
        if (explicitlook::haveSameTextDefaults(source.presentation(), m_target))
            return findEqual(source);
        // Copies state what the other presentation's defaults said. So one is made, compared and taken back.
        Match match;
        // The inner supply has its own maps, so the trial copy is never remembered here. m_masters
        // was filled before it was made, so the match can only point to masters that outlast the
        // abort.
        m_target.transactionTool().change([&] {
            match = findEqual(LayoutSupply(m_target, nullptr).copyOf(source));
            return E_ABORT;
        });
        return match;
    }

    // An equal layout in a later master beats an equal master without one. With equal masters A,
    // which has another layout of that name, and B, which has none, B is returned to gain the
    // layout. With A alone the match stays empty and the whole design is copied.
    Match findEqual(const CustomLayout& wanted) const
    {
        Match match;
        for (_Master* master : m_masters) {
            if (!areEqualMasters(*wanted.master(), *master))
                continue;
            for (CustomLayout* layout : master->layouts())
                if (areEqualLayouts(wanted, *layout))
                    return {master, layout};
            if (!match.master && !master->layoutByName(wanted.name())) // layouts are looked up by their names
                match.master = master;
        }
        return match;
    }

    _Presentation& m_target;
    std::vector<_Master*> m_masters; // those that the target had before
    QHash<const _Master*, Design*> m_designs;
    QHash<const CustomLayout*, CustomLayout*> m_layouts;
};

// A notes page brings its master along as a part, but the presentation must also list it. That is
// done only when the target has no notes master yet.
void enterNotesMaster(_Presentation& target, const package::Part& slide)
{
    package::Part& main = *target.package().mainPart();
    const package::Part* notes = slide.firstTarget("/notesSlide");
    package::Part* master = notes ? notes->firstTarget("/notesMaster") : nullptr;
    if (!master || main.firstTarget("/notesMaster"))
        return;
    package::Journal& journal = target.journal();
    const std::string link = journal.addRelationship(main, relation::notesMaster, *master).toStdString();
    const pugi::xml_node entry = journal.ensure(journal.ensure(main.root(), "p:notesMasterIdLst"), "p:notesMasterId");
    journal.setAttribute(entry, "r:id", link);
}

// Files can have ids that nothing is found by. The pages that were read have others instead, which stand in no file
// yet.
void keepShapeIds(const _Slide& source, _Slide& copy)
{
    const auto shapesOf = [](const _Slide& slide) {
        std::vector<pugi::xml_node> shapes;
        for (pugi::xml_node shape = shapetree::firstShape(slide.shapeTree()); shape;
             shape = shapetree::nextShape(shape))
            shapenode::collect(shape, shapes);
        return shapes;
    };
    // The copy's tree has the same shapes in the same order, so they are paired by place. An id is
    // written only where the file's differs from the one the source slide answers with.
    const std::vector<pugi::xml_node> from = shapesOf(source), to = shapesOf(copy);
    for (size_t at = 0; at < std::min(from.size(), to.size()); ++at)
        if (const int id = source.shapeId(from[at]); id != shapetree::idOf(to[at]))
            branches::setId(copy.journal(), to[at], id);
    copy.presentation().noteShapeIds(copy.shapeTree());
}

_Slide& copySlide(_Slide& source, CustomLayout& layout, int position)
{
    _Presentation& target = layout.presentation();
    // With the layout already in the map, the copied slide links to the chosen one instead of
    // bringing its own layout and master. Within one presentation the layout maps to itself.
    PartMap map{{source.layout()->part(), layout.part()}};
    package::Part& part = target.journal().copyPart(*source.part(), map);
    _Slide* copy = target.slides().enter(part, position);
    if (!copy)
        throw package::EditRefused();
    keepShapeIds(source, *copy);
    comments::adopt(source.presentation(), *copy);
    enterNotesMaster(target, part);
    tablestyles::bring(source.presentation(), target, part.root());
    embeddedfonts::bring(source.presentation(), target, part.root());
    return *copy;
}

// Jumps between slides that were copied together lead from copy to copy.
void joinJumps(const std::vector<_Slide*>& sources, const std::vector<_Slide*>& copies)
{
    _Presentation& target = copies.front()->presentation();
    jumps::Targets targets;
    // A slide that was given twice gets its jumps at the first copy: from A, B, A to a, b, c, a
    // jump in b to A leads to a.
    for (size_t place = 0; place < sources.size(); ++place) {
        targets.emplace(package::jumpMark(*sources[place]->part()), copies[place]);
        for (package::Part* led : copies[place]->part()->targets("/slide")) {
            const auto source = std::find(sources.begin(), sources.end(), target.slideOf(led));
            if (source != sources.end())
                jumps::redirect(*copies[place], **source, *copies[source - sources.begin()]);
        }
    }
    jumps::settle(target, targets);
}

} // namespace

HRESULT SlideRange::copyTo(_Presentation& target, int position, SlideRange* copies, Look look) const
{
    const auto isBroken = [](const _Slide* slide) { return slide->isFree() || !slide->master(); };
    if (target.isClosed() || std::any_of(m_slides.begin(), m_slides.end(), isBroken))
        return E_FAIL;
    std::vector<_Slide*> made;
    const HRESULT code = m_slides.empty() ? S_FALSE : target.transactionTool().change([&] {
        const int count = target.slides().count();
        // Of 5 slides, positions -1 and 9 both become 5, which appends; position 2 puts the first
        // copy after the second slide.
        const int first = position < 0 || position > count ? count : position;
        _Slide* neighbour = target.slides().item(std::max(first, 1));
        // Items count from 1, so item 2 is the slide just before position 2; at position 0 it is
        // the first slide. Without slides the first design serves, and without designs the slides
        // have to keep their look.
        Design* design = neighbour ? neighbour->design() : target.designs().item(1);
        const bool keepsLook = look == KeepLook || !design;

        LayoutSupply layouts(target, design);
        for (_Slide* slide : m_slides) {
            CustomLayout* layout = slide->layout();
            if (&slide->presentation() != &target)
                layout = keepsLook ? &layouts.equalOf(*layout) : &layouts.copyOf(*layout);
            _Slide& copy = copySlide(*slide, *layout, first + int(made.size()));
            made.push_back(&copy);
            // For the target's look, the copied design serves only until applyDesign has matched
            // the placeholders against it. After that removeUnusedCopies can drop it.
            if (keepsLook)
                explicitlook::leaveTextDefaults(copy, *slide);
            else if (copy.design() != design)
                copy.applyDesign(*design);
        }
        joinJumps(m_slides, made);
        layouts.removeUnusedCopies();
        return S_OK;
    });
    if (succeeded(code) && copies)
        *copies = SlideRange(std::move(made));
    return code;
}
