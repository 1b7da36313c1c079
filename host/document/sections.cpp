/*
 * Reads and edits the section list that the presentation's main part keeps among its extensions.
 * Nothing of the list is cached: each query walks the XML again, so the answers follow every edit,
 * and only the current section's number is held in memory. Moves shift the slides first and then
 * their entries, inside one transaction. The three methods at the end let the code that places,
 * renumbers or removes a slide carry the list along within its own edit.
 */
#include "host/document/sections.h"

#include "host/document/presentation.h"
#include "host/package/journal.h"

Sections::Sections(_Presentation& presentation)
    : m_presentation(presentation)
{
}

// An empty node when there is no main part or no list. pugixml lets empty nodes be asked for
// children and attributes, so callers chain on without a test.
pugi::xml_node Sections::list() const
{
    const package::Part* main = m_presentation.package().mainPart();
    const pugi::xml_node extensions = main ? main->root().child("p:extLst") : pugi::xml_node();
    for (pugi::xml_node extension : extensions.children("p:ext"))
        if (pugi::xml_node found = extension.child("p14:sectionLst"))
            return found;
    return {};
}

// Numbers below 1 or past the last section give an empty node. For 3 the loop steps on twice, to
// the second and the third, and stops when number reaches 0.
pugi::xml_node Sections::section(int number) const
{
    pugi::xml_node found = number >= 1 ? list().child("p14:section") : pugi::xml_node();
    while (found && --number > 0)
        found = found.next_sibling("p14:section");
    return found;
}

pugi::xml_node Sections::entryOf(int slideId) const
{
    for (pugi::xml_node section : list().children("p14:section"))
        for (pugi::xml_node entry : section.child("p14:sldIdLst").children("p14:sldId"))
            if (entry.attribute("id").as_int() == slideId)
                return entry;
    return {};
}

int Sections::count() const
{
    const auto sections = list().children("p14:section");
    return int(std::distance(sections.begin(), sections.end()));
}

QString Sections::name(int number) const
{
    return QString::fromUtf8(section(number).attribute("name").value());
}

// The entry's parent is the p14:sldIdLst and the parent of that the section. Counting the sections
// before it gives the number: two before it make 3. Without an entry all these nodes are empty and
// the result is 0.
int Sections::sectionOf(const _Slide& slide) const
{
    const pugi::xml_node own = entryOf(slide.id()).parent().parent();
    int number = own ? 1 : 0;
    for (pugi::xml_node before = own.previous_sibling("p14:section"); before;
         before = before.previous_sibling("p14:section"))
        ++number;
    return number;
}

SlideRange Sections::slides(int number) const
{
    std::vector<_Slide*> slides;
    // An entry whose id leads to no slide is passed over, so the range can be shorter than the
    // list.
    for (pugi::xml_node entry : section(number).child("p14:sldIdLst").children("p14:sldId"))
        if (_Slide* slide = m_presentation.findSlideById(entry.attribute("id").as_int()))
            slides.push_back(slide);
    return SlideRange(std::move(slides));
}

// The stored number may outlast its section: with 3 stored and two sections left this gives 0.
int Sections::current() const
{
    return m_current <= count() ? m_current : 0;
}

void Sections::setCurrent(int number)
{
    m_current = number;
}

HRESULT Sections::moveToStart(const SlideRange& slides, int number)
{
    if (!section(number))
        return E_INVALIDARG;
    // With sections of 3 and 2 slides before it, the third one starts at 1 + 3 + 2 = 6.
    int index = 1; // of the first slide at or after the section's start
    for (int before = 1; before < number; ++before)
        index += this->slides(before).count();
    return moveAll(slides, index, number);
}

// The section is that of the slide standing at the index now, read before anything moves.
HRESULT Sections::moveToIndex(const SlideRange& slides, int index)
{
    const _Slide* place = m_presentation.slides().item(index);
    return place ? moveAll(slides, index, sectionOf(*place)) : E_INVALIDARG;
}

HRESULT Sections::moveAll(const SlideRange& slides, int index, int number)
{
    return m_presentation.transactionTool().change([&] {
        package::Journal& journal = m_presentation.journal();
        // The slide that will follow the moved ones: the first at or after the index that stays.
        const std::vector<_Slide*>& moved = slides.slides();
        // Of A B C D, with B and C moving to index 2, the search begins at B, skips C as well and
        // ends at D.
        _Slide* next = m_presentation.slides().item(index);
        while (next && std::find(moved.begin(), moved.end(), next) != moved.end())
            next = m_presentation.slides().item(next->index() + 1);
        // Kept by id because its index can shift with each move. 0 means that the slides go to the
        // end.
        const int nextId = next ? next->id() : 0;

        for (_Slide* slide : moved) {
            const int target =
                nextId ? m_presentation.findSlideById(nextId)->index() : m_presentation.slides().count() + 1;
            // Taking out a slide that stands before the target moves the target down by one. With
            // the next slide at 5, a slide from 2 goes to 4, and one from 6 goes to 5. Each lands
            // right before the next slide, so the range keeps its order.
            const HRESULT code = slide->moveTo(slide->index() < target ? target - 1 : target);
            if (failed(code))
                return code;
            const pugi::xml_node own = journal.ensure(section(number), "p14:sldIdLst");
            pugi::xml_node entry = entryOf(slide->id());
            // The slide itself has moved already; there is just no entry or list to follow it.
            if (!entry || !own)
                continue;
            // The next slide may belong to another section, as when this one is empty. Its entry
            // is then no place in this list, and the empty node stands for the end.
            const pugi::xml_node before = entryOf(nextId);
            journal.move(entry, own, before.parent() == own ? before : pugi::xml_node());
        }
        return S_OK;
    });
}

// Expects the slide at its final index. Its entry goes right behind that of the slide before it,
// or to the front of the first section when there is no such slide or it has no entry. Without
// sections nothing is written.
void Sections::slidePlaced(const _Slide& slide)
{
    const pugi::xml_node first = section(1);
    if (!first)
        return;
    package::Journal& journal = m_presentation.journal();
    const int id = slide.id();
    const _Slide* before = m_presentation.slides().item(slide.index() - 1);
    const pugi::xml_node neighbour = before ? entryOf(before->id()) : pugi::xml_node();
    const pugi::xml_node target = neighbour ? neighbour.parent() : journal.ensure(first, "p14:sldIdLst");
    const pugi::xml_node next = neighbour ? neighbour.next_sibling() : target.first_child();
    if (pugi::xml_node entry = entryOf(id)) {
        // An entry that already follows its neighbour is itself the next one and can't be put
        // before itself.
        if (entry != next)
            journal.move(entry, target, next);
        return;
    }
    journal.setAttribute(journal.insert(target, "p14:sldId", next), "id", static_cast<long long>(id));
}

// Finds the entry by the old id. After the change the search would be for the new id and miss it.
void Sections::idChanges(const _Slide& slide, int id)
{
    if (pugi::xml_node entry = entryOf(slide.id()))
        m_presentation.journal().setAttribute(entry, "id", static_cast<long long>(id));
}

void Sections::slideLeaves(const _Slide& slide)
{
    if (pugi::xml_node entry = entryOf(slide.id()))
        m_presentation.journal().remove(entry);
}
