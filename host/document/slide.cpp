/*
 * Keeps a slide's entry in the presentation's list, its part in the package and the references to
 * it in step while the slide is renumbered, moved or removed. Such edits run in the presentation's
 * transaction tool and write through the journal; a slide that isFree refuses them. The entry is
 * read through listEntry, which refreshes it first. Ranges run the single slide's method for each
 * distinct slide within one outer transaction, and their getters give the common value or a mark
 * for mixed ones.
 */
#include "host/document/slide.h"

#include "host/animation/timeline.h"
#include "host/document/pagetheme.h"
#include "host/document/presentation.h"
#include "host/document/sections.h"
#include "host/document/selection.h"
#include "host/package/journal.h"

#include <string_view>

namespace
{

// Links on a page that lead to a slide that goes.
void removeLinksTo(package::Journal& journal, package::Part& page, const package::Part& slide)
{
    // Loops over a copy, since removeRelationship below changes the page's own list.
    for (const package::Relationship& link : std::vector(page.relationships())) {
        // Only the end of the type is compared, as strict and transitional files begin it
        // differently. The slash and the full ending keep "/slideLayout" out.
        if (!link.type.endsWith(QLatin1String("/slide")) || page.target(link.id) != &slide)
            continue;
        const QByteArray id = link.id.toUtf8();
        // Gathered first and removed after the walk, because removing a node during traverse would
        // take away the walker's position.
        std::vector<pugi::xml_node> users;
        struct Finder : pugi::xml_tree_walker {
            const QByteArray& id;
            std::vector<pugi::xml_node>& users;
            Finder(const QByteArray& id, std::vector<pugi::xml_node>& users)
                : id(id)
                , users(users)
            {
            }
            bool for_each(pugi::xml_node& node) override
            {
                if (id == node.attribute("r:id").value())
                    users.push_back(node);
                // Goes on after a hit, as several elements may use one relationship.
                return true;
            }
        } finder(id, users);
        page.root().traverse(finder);
        for (pugi::xml_node user : users)
            journal.remove(user);
        journal.removeRelationship(page, link.id);
    }
}

} // namespace

struct _Slide::Private {
    explicit Private(_Slide& slide)
        : timeline(slide)
    {
    }

    Timeline timeline;
    // The slide's element in the presentation's list, which carries its id and r:id. It may be
    // stale, so read it through listEntry.
    pugi::xml_node entry;
    CustomLayout* layout = nullptr;
    // The revision plus one at which the layout was looked up; 0 means not yet.
    quint64 layoutRevision = 0;
    bool isLocked = false;
};

_Slide::_Slide(_Presentation& presentation, package::Part& part)
    : SlideBase(presentation, part)
    , d(new Private(*this))
{
}

_Slide::~_Slide() = default;

pugi::xml_node _Slide::listEntry() const
{
    if (isFree())
        return {};
    presentation().slides().all(); // brings the entries up to date
    return d->entry;
}

void _Slide::setListEntry(pugi::xml_node entry)
{
    d->entry = entry;
}

int _Slide::id() const
{
    const pugi::xml_node entry = listEntry();
    return entry ? entry.attribute("id").as_int() : -1;
}

HRESULT _Slide::setId(int id)
{
    if (isFree())
        return E_FAIL;
    if (id < Slides::FirstId)
        return E_INVALIDARG;
    if (id == this->id())
        return S_FALSE;
    return presentation().transactionTool().change([&] {
        Slides& slides = presentation().slides();
        // Another slide that has the number moves to a new one first, so that two entries never
        // share an id. If this slide is 260 and wants 300, the holder of 300 gets a fresh id and
        // then 260 becomes 300.
        if (_Slide* holder = slides.findById(id))
            holder->writeId(slides.takeSlideId());
        writeId(id);
        return S_OK;
    });
}

void _Slide::writeId(int id)
{
    // Sections are told while the entry still has the old id.
    presentation().sections().idChanges(*this, id);
    journal().setAttribute(listEntry(), "id", static_cast<long long>(id));
}

int _Slide::index() const
{
    return isFree() ? 0 : numberOf(presentation().slides().all(), this);
}

CustomLayout* _Slide::layout() const
{
    package::Part* own = part();
    if (!own)
        return nullptr;
    // The added one keeps a revision of 0 apart from the initial 0. A null layout is remembered as
    // well, and looked up again only when the revision differs.
    const quint64 revision = presentation().models().revisionBesideShapes(*own) + 1;
    if (d->layoutRevision != revision) {
        d->layout = presentation().layoutOf(own->firstTarget("/slideLayout"));
        d->layoutRevision = revision;
    }
    return d->layout;
}

SlideBase* _Slide::parentPage() const
{
    return layout();
}

Design* _Slide::design() const
{
    const _Master* master = this->master();
    return master ? master->design() : nullptr;
}

int _Slide::layoutCode() const
{
    const CustomLayout* layout = isFree() ? nullptr : this->layout();
    return layout ? layout->code() : LayoutUnset;
}

HRESULT _Slide::moveTo(int index)
{
    if (isFree())
        return E_FAIL;
    if (index < 1)
        return E_INVALIDARG;
    const int now = this->index();
    const int last = presentation().slides().count();
    // A number past the end means the last place.
    index = std::min(index, last);
    if (index == now)
        return S_FALSE;
    return presentation().transactionTool().change([&] {
        const pugi::xml_node entry = listEntry();
        // The entry still counts in the list while its new neighbour is looked up, hence the extra
        // step when it moves back. Of five slides, 2 to 4 goes in front of slide 5, and 4 to 2 in
        // front of slide 2. For 2 to 5 there is no next slide, and the null node stands for the
        // end.
        const _Slide* next = presentation().slides().item(index > now ? index + 1 : index);
        journal().move(entry, entry.parent(), next ? next->listEntry() : pugi::xml_node());
        presentation().sections().slidePlaced(*this);
        return S_OK;
    });
}

HRESULT _Slide::remove()
{
    if (isFree())
        return E_FAIL;
    return presentation().transactionTool().change([&] {
        // The design is looked up while the slide still has its part, through which the layout is
        // found.
        Design* design = this->design();
        package::Part& own = *part();
        package::Part& main = *presentation().package().mainPart();
        const pugi::xml_node entry = listEntry();
        // A copy, because the entry's own text goes with the entry, while the lists and the
        // relationship below still need the id.
        const QString link = QString::fromUtf8(entry.attribute("r:id").value());

        // Selection and sections hear of it while the slide still has its entry.
        presentation().selection().slideLeaves(*this);
        presentation().sections().slideLeaves(*this);
        // The main part is left out, since its lists and its relationship to the slide are cleared
        // separately below.
        for (package::Part* other : presentation().package().parts())
            if (other != &own && other != &main)
                removeLinksTo(journal(), *other, own);
        const auto removeFrom = [&](pugi::xml_node list) { // damaged files may name a slide twice
            for (pugi::xml_node one = list.first_child(); one;) {
                // Fetched before the removal, after which the node no longer leads to its sibling.
                const pugi::xml_node next = one.next_sibling();
                if (link == QLatin1String(one.attribute("r:id").value()))
                    journal().remove(one);
                one = next;
            }
        };
        for (pugi::xml_node show : main.root().child("p:custShowLst").children())
            removeFrom(show.child("p:sldLst"));
        removeFrom(entry.parent());
        journal().removeRelationship(main, link);
        journal().removePart(own);
        // Comes after the part's removal, as this slide counts as a user of the design until then.
        if (design)
            design->vanishWhenUnused();
        return S_OK;
    });
}

_Slide* _Slide::duplicate()
{
    SlideRange copies;
    const SlideRange self({this});
    // The free check stands first, so that the presentation and the index are asked for only when
    // the slide has them.
    return !isFree() && succeeded(self.copyTo(presentation(), index(), &copies)) ? copies.item(1) : nullptr;
}

HRESULT _Slide::select()
{
    return SlideRange({this}).select();
}

Timeline& _Slide::timeline()
{
    return d->timeline;
}

int _Slide::lockFlag() const
{
    return triState(d->isLocked);
}

HRESULT _Slide::clearLockFlag()
{
    if (isFree())
        return E_FAIL;
    // The flag lives in this object and not in the file's XML, so no transaction is opened.
    d->isLocked = false;
    return S_OK;
}

int _Slide::commentCount() const
{
    if (isFree())
        return 0;
    int count = 0;
    for (const package::Part* comments : part()->targets("/comments")) {
        // Counts elements only, as the children may also be text or other nodes.
        for (pugi::xml_node comment : comments->root().children())
            count += comment.type() == pugi::node_element;
    }
    return count;
}

// --- ranges ---

_Slide* SlideRange::item(int number) const
{
    return number >= 1 && number <= count() ? m_slides[number - 1] : nullptr;
}

// Keeps the order of first appearance: slides 3, 1, 3 give 3, 1. Edits go over this list so that a
// slide named twice is removed or changed once.
std::vector<_Slide*> SlideRange::unique() const
{
    std::vector<_Slide*> slides;
    for (_Slide* slide : m_slides)
        if (std::find(slides.begin(), slides.end(), slide) == slides.end())
            slides.push_back(slide);
    return slides;
}

namespace
{

// One edit over all slides, or none.
HRESULT changeAll(const std::vector<_Slide*>& slides, const std::function<HRESULT(_Slide&)>& edit)
{
    if (slides.empty())
        return S_FALSE;
    return slides.front()->presentation().transactionTool().change([&] {
        // S_OK as soon as one slide changed, S_FALSE if none did: S_FALSE, S_OK, S_FALSE give
        // S_OK. The first failure ends the loop and becomes the result of the whole transaction.
        // That belongs to the first slide's presentation, so the slides must share one.
        HRESULT result = S_FALSE;
        for (_Slide* slide : slides) {
            const HRESULT code = edit(*slide);
            if (failed(code))
                return code;
            if (code == S_OK)
                result = S_OK;
        }
        return result;
    });
}

} // namespace

HRESULT SlideRange::remove()
{
    return changeAll(unique(), [](_Slide& slide) { return slide.remove(); });
}

HRESULT SlideRange::select()
{
    return m_slides.empty() ? S_FALSE : m_slides.front()->presentation().selection().setSlides(*this);
}

Design* SlideRange::design() const
{
    Design* common = m_slides.empty() ? nullptr : m_slides.front()->design();
    // Null stands for an empty range as well as for differing designs.
    for (const _Slide* slide : m_slides)
        if (slide->design() != common)
            return nullptr;
    return common;
}

HRESULT SlideRange::setDesign(Design& design)
{
    return changeAll(unique(), [&](_Slide& slide) { return slide.setDesign(design); });
}

namespace
{

template<class Value>
int common(const std::vector<_Slide*>& slides, Value value)
{
    // An empty range counts as mixed. Layout codes 2, 2 give 2, while 2, 7 give TriMixed at the
    // first difference.
    int first = TriMixed;
    for (const _Slide* slide : slides) {
        if (slide == slides.front())
            first = value(*slide);
        else if (value(*slide) != first)
            return TriMixed;
    }
    return first;
}

} // namespace

int SlideRange::layoutCode() const
{
    return common(m_slides, [](const _Slide& slide) { return slide.layoutCode(); });
}

int SlideRange::displayMasterShapes() const
{
    return common(m_slides, [](const _Slide& slide) { return slide.displayMasterShapes(); });
}

HRESULT SlideRange::setDisplayMasterShapes(bool display)
{
    return changeAll(unique(), [display](_Slide& slide) { return slide.setDisplayMasterShapes(display); });
}

int SlideRange::followMasterBackground() const
{
    return common(m_slides, [](const _Slide& slide) { return slide.followMasterBackground(); });
}

HRESULT SlideRange::setFollowMasterBackground(bool follow)
{
    return changeAll(unique(), [follow](_Slide& slide) { return slide.setFollowMasterBackground(follow); });
}

Shapes* SlideRange::shapes() const
{
    // Only a range of exactly one slide has shapes to offer; otherwise it would be unclear which
    // page is meant.
    return count() == 1 ? &m_slides.front()->shapes() : nullptr;
}

ShapeRange SlideRange::background() const
{
    return count() == 1 ? m_slides.front()->background() : ShapeRange();
}

HRESULT SlideRange::setLayoutCode(int code)
{
    return changeAll(unique(), [&](_Slide& slide) { return slide.setLayoutCode(code); });
}

HRESULT SlideRange::setTransition(const SlideTransition& transition)
{
    return changeAll(unique(), [&](_Slide& slide) { return slide.setTransition(transition); });
}

SlideTransition SlideRange::transition() const
{
    if (m_slides.empty())
        return {};
    // Starts from the first slide and mixes each field by itself, so one differing field leaves
    // the others readable. A mixed field stays mixed: durations 1, 2, 1 turn to TriMixed at the
    // second slide, and the third differs from that mark again.
    SlideTransition common = m_slides.front()->transition();
    const auto mix = [](auto& value, auto other) {
        if (value != other)
            value = TriMixed;
    };
    for (const _Slide* slide : m_slides) {
        const SlideTransition other = slide->transition();
        mix(common.entryEffect, other.entryEffect);
        mix(common.duration, other.duration);
        mix(common.advanceTime, other.advanceTime);
        mix(common.speed, other.speed);
        mix(common.advanceOnClick, other.advanceOnClick);
        mix(common.advanceOnTime, other.advanceOnTime);
        mix(common.hidden, other.hidden);
        // The sound has no mark for mixed, so differing sounds leave it cleared, the same as no
        // sound.
        if (common.sound != other.sound)
            common.sound.clear();
    }
    return common;
}

HRESULT SlideRange::applyTemplate(const QString& path)
{
    if (m_slides.empty())
        return S_FALSE;
    _Presentation& presentation = m_slides.front()->presentation();
    // Loading and assigning share one transaction, so a failure in setDesign also fails the
    // loading. The design pointer is used only after load succeeded.
    return presentation.transactionTool().change([&] {
        Design* design = nullptr;
        const HRESULT code = presentation.designs().load(path, {}, -1, &design);
        return failed(code) ? code : setDesign(*design);
    });
}
