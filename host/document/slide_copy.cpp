// Slides that go to another place or another presentation.
#include "host/document/embeddedfonts.h"
#include "host/document/explicitlook.h"
#include "host/document/presentation.h"
#include "host/document/relationtypes.h"
#include "host/document/tablestyles.h"

using PartMap = QHash<const package::Part*, package::Part*>;

namespace
{

// A jump to a slide that was copied later than its own had nowhere to lead at first and was left out. Apart from such
// links both trees are alike, so that the missing ones show.
void bringJumps(package::Journal& journal, const package::Part& source, package::Part& part, const PartMap& map,
                pugi::xml_node from, pugi::xml_node to)
{
    pugi::xml_node twin = to.first_child();
    for (pugi::xml_node child : from.children()) {
        const std::string_view name = child.name();
        if (name.substr(0, 7) != "a:hlink" || name == twin.name()) {
            bringJumps(journal, source, part, map, child, twin);
            twin = twin.next_sibling();
            continue;
        }
        package::Part* target = map.value(source.target(QString::fromUtf8(child.attribute("r:id").value())));
        if (!target)
            continue;
        const pugi::xml_node link = journal.insert(to, child.name(), twin);
        for (const pugi::xml_attribute attribute : child.attributes())
            journal.setAttribute(link, attribute.name(), attribute.value());
        journal.setAttribute(link, "r:id", journal.addRelationship(part, relation::slide, *target).toStdString());
    }
}

bool jumps(const package::Part& slide)
{
    return slide.firstTarget(QStringLiteral("/slide")) != nullptr;
}

// Comments name their authors by ids. Those of older programs are numbers that each presentation gives out itself.
void adoptAuthors(const _Presentation& source, _Presentation& target, const package::Part& slide)
{
    if (&source == &target)
        return;
    package::Journal& journal = target.journal();
    package::Part& main = *target.package().mainPart();
    for (package::Part* comments : slide.targets("/comments")) {
        const bool hasNumbers = std::string_view(comments->root().name()) == "p:cmLst";
        const QString relation = hasNumbers ? relation::commentAuthors : relation::authors;
        const QString list = relation.mid(relation.lastIndexOf('/'));
        package::Part* sourceAuthors = source.package().mainPart()->firstTarget(list);
        if (!sourceAuthors)
            continue;
        package::Part* own = main.firstTarget(list);
        if (!own) {
            PartMap map;
            own = &journal.copyPart(*sourceAuthors, map);
            journal.addRelationship(main, relation, *own);
        }
        const auto adopt = [&](pugi::xml_node comment) { // or a reply, or the mention of what it replies to
            const pugi::xml_attribute id = comment.attribute("authorId");
            const pugi::xml_node author = sourceAuthors->root().find_child_by_attribute("id", id.value());
            if (!id || !author)
                return false;
            const char* key = hasNumbers ? "name" : "id";
            pugi::xml_node same = own->root().find_child_by_attribute(key, author.attribute(key).value());
            if (!same) {
                int last = -1;
                for (pugi::xml_node one : own->root().children(author.name()))
                    last = std::max(last, one.attribute("id").as_int());
                same = journal.insertCopy(own->root(), author);
                if (hasNumbers)
                    journal.setAttribute(same, "id", static_cast<long long>(last + 1));
            }
            journal.setAttribute(comment, "authorId", same.attribute("id").value());
            return false;
        };
        comments->root().find_node(adopt);
    }
}

// The same layouts and masters of both presentations, as far as the copy brought them.
void leaveTextDefaults(_Master& source, _Presentation& target, const PartMap& map)
{
    explicitlook::leaveTextDefaults(*target.masterOf(map.value(source.part())), source);
    for (CustomLayout* layout : source.layouts())
        if (CustomLayout* copy = target.layoutOf(map.value(layout->part())))
            explicitlook::leaveTextDefaults(*copy, *layout);
}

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

} // namespace

HRESULT SlideRange::copyTo(_Presentation& target, int position, SlideRange* copies, Look look) const
{
    if (target.isClosed())
        return E_FAIL;
    const bool isFree = std::any_of(m_slides.begin(), m_slides.end(), [](_Slide* slide) { return slide->isFree(); });
    if (isFree)
        return E_FAIL;
    std::vector<_Slide*> made;
    const HRESULT code = target.transactionTool().change([&] {
        package::Journal& journal = target.journal();
        const int count = target.slides().count();
        const int first = position < 0 || position > count ? count : position;
        _Slide* neighbour = target.slides().item(std::max(first, 1));
        Design* design = neighbour ? neighbour->design() : target.designs().item(1);

        const bool leavesTextDefaults = look == KeepLook && !m_slides.empty() &&
                                        !explicitlook::haveSameTextDefaults(m_slides.front()->presentation(), target);
        PartMap map;
        for (_Slide* slide : m_slides) {
            map.remove(slide->part()); // a repeated slide is copied again
            package::Part& part = journal.copyPart(*slide->part(), map);
            _Slide* copy = target.slides().enter(part, first + int(made.size()));
            if (!copy)
                return E_FAIL;
            adoptAuthors(slide->presentation(), target, part);
            enterNotesMaster(target, part);
            tablestyles::bring(slide->presentation(), target, part.root());
            embeddedfonts::bring(slide->presentation(), target, part.root());
            made.push_back(copy);

            package::Part* layout = part.firstTarget("/slideLayout");
            package::Part* master = layout ? layout->firstTarget("/slideMaster") : nullptr;
            if (!master || target.masterOf(master)->design()->index() > 0)
                continue;
            target.designs().enter(*master);
            embeddedfonts::bring(slide->presentation(), *target.masterOf(master));
            if (leavesTextDefaults)
                leaveTextDefaults(*slide->master(), target, map);
        }
        for (size_t place = 0; place < made.size(); ++place) {
            const package::Part& source = *m_slides[place]->part();
            if (&source.package() != &target.package() && jumps(source))
                bringJumps(journal, source, *made[place]->part(), map, source.root(), made[place]->node());
            if (leavesTextDefaults) // only now: jumps are found by comparing the pages
                explicitlook::leaveTextDefaults(*made[place], *m_slides[place]);
        }
        if (look == KeepLook || !design)
            return made.empty() ? S_FALSE : S_OK;
        for (_Slide* copy : made) {
            Design* brought = copy->design();
            if (brought == design)
                continue;
            copy->applyDesign(*design);
            if (!brought->isFree() && !brought->master().isUsed() &&
                &copy->presentation() != &m_slides.front()->presentation())
                brought->remove();
        }
        return S_OK;
    });
    if (succeeded(code) && copies)
        *copies = SlideRange(std::move(made));
    return code;
}
