/*
 * Keeps the masters and layouts of a presentation, as objects and as entries in the package:
 * listing, copying, removing and loading them from other files. A page belongs to the file through
 * its part, a relationship from its owner and an entry in the owner's id list, and the code that
 * adds or removes pages keeps these three in step. Masters and layouts draw their ids from one
 * counter. Copies first get their parts and entries, and then the fonts, table styles and text
 * defaults they took from their source. The helpers enter and removeParts open no transaction and
 * rely on their callers for it.
 */
#include "host/document/design.h"

#include "host/document/blankpresentation.h"
#include "host/document/embeddedfonts.h"
#include "host/document/explicitlook.h"
#include "host/document/pagescale.h"
#include "host/document/pagetheme.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/relationtypes.h"
#include "host/document/shapetree.h"
#include "host/document/tablestyles.h"
#include "host/document/textdefaults.h"
#include "host/package/journal.h"

#include <set>

namespace
{

// The file counts masters and layouts from 2^31; the object model counts from 1.
constexpr unsigned firstPageId = 2147483648u;
constexpr unsigned lastCountedId = 3u << 30; // larger ones are left alone, so that the counter never runs out

// 2147483648 is shown as 1 and 2147483660 as 13. A missing entry has the id 0, which lies below
// the range and gives -1.
int shownId(pugi::xml_node entry)
{
    const unsigned id = entry.attribute("id").as_uint();
    return id >= firstPageId ? int(id - (firstPageId - 1)) : -1;
}

// Entries know their pages by relationship id only, so each is resolved through its owner, and the
// relationship must still exist when this is called. The page must not be null, or an entry whose
// link leads nowhere would match.
pugi::xml_node entryOf(pugi::xml_node list, const package::Part& owner, const package::Part* page)
{
    for (pugi::xml_node entry : list.children())
        if (owner.target(entry.attribute("r:id").value()) == page)
            return entry;
    return {};
}

// Some programs delete a slide from the order only. Nobody can see it any more, but a file that holds it without its
// layout or master doesn't open again.
void removeUnlistedSlides(_Presentation& presentation, const package::Part& origin)
{
    // Whether a slide is listed isn't tested here: each slide that depends on the layout or master
    // goes. Callers therefore have to make sure through isUsed that no listed slide does.
    const package::Part& main = *presentation.package().mainPart();
    for (package::Part* slide : main.targets("/slide")) {
        const package::Part* layout = slide->firstTarget("/slideLayout");
        if (layout == &origin || (layout && layout->firstTarget("/slideMaster") == &origin))
            presentation.journal().removePart(*slide);
    }
}

// Positions count from 0, so 1 gives the second entry. A negative position, or one past the end,
// gives a null node.
pugi::xml_node entryBefore(pugi::xml_node list, int position)
{
    pugi::xml_node entry = position < 0 ? pugi::xml_node() : list.first_child();
    while (entry && position-- > 0)
        entry = entry.next_sibling();
    return entry;
}

struct CodeOfType {
    const char* type;
    int code;
};

constexpr CodeOfType layoutCodes[] = {
    {"title", LayoutTitle},
    {"titleOnly", LayoutTitleOnly},
    {"blank", LayoutBlank},
    {"objOnly", LayoutLargeObject},
    {"obj", LayoutObject},
    {"vertTx", LayoutVerticalText},
    {"vertTitleAndTx", LayoutVerticalTitle},
    {"twoObj", LayoutTwoObjects},
    {"secHead", LayoutSectionHeader},
    {"twoTxTwoObj", LayoutComparison},
    {"picTx", LayoutPictureCaption},
};

// A multiset, because the number of placeholders of a kind matters while their order doesn't: a
// page with two bodies differs from a page with one.
std::multiset<int> placeholderKinds(const SlideBase& page)
{
    std::multiset<int> kinds;
    const pugi::xml_node tree = page.shapeTree();
    for (pugi::xml_node shape = shapetree::firstShape(tree); shape; shape = shapetree::nextShape(shape))
        if (placeholder::elementOf(shape))
            kinds.insert(int(placeholder::kindOf(shape)));
    return kinds;
}

// What the shapes of a master or layout took from their presentation.
void bringSurroundings(SlideBase& copy, SlideBase& source)
{
    tablestyles::bring(source.presentation(), copy.presentation(), copy.node());
    explicitlook::leaveTextDefaults(copy, source);
}

} // namespace

// --- layouts ---

int layoutCodeOfType(std::string_view type)
{
    // A layout without a type attribute arrives here with an empty text, matches nothing and
    // counts as custom.
    for (const CodeOfType& known : layoutCodes)
        if (type == known.type)
            return known.code;
    return LayoutCustom;
}

CustomLayout::CustomLayout(_Presentation& presentation, package::Part& part)
    : SlideBase(presentation, part)
{
}

SlideBase* CustomLayout::parentPage() const
{
    package::Part* own = part();
    if (!own)
        return nullptr;
    // The master found is kept until the revision changes, and so is a null: a lookup that failed
    // is not repeated before that.
    const quint64 revision = presentation().models().revisionBesideShapes(*own) + 1;
    if (m_masterRevision != revision) {
        m_master = presentation().masterOf(own->firstTarget("/slideMaster"));
        m_masterRevision = revision;
    }
    return m_master;
}

int CustomLayout::id() const
{
    const _Master* master = isFree() ? nullptr : this->master();
    return master && master->part()
               ? shownId(entryOf(master->node().child("p:sldLayoutIdLst"), *master->part(), part()))
               : -1;
}

int CustomLayout::index() const
{
    const _Master* master = isFree() ? nullptr : this->master();
    return master ? numberOf(master->layouts(), this) : 0;
}

int CustomLayout::code() const
{
    return isFree() ? LayoutUnset : layoutCodeOfType(node().attribute("type").value());
}

bool CustomLayout::isUsed() const
{
    // Layouts are compared by address, which relies on getting the same object for a part each
    // time. Slides missing from the order don't count here; remove deals with them.
    const SlideRange slides = presentation().slides().range();
    return std::any_of(slides.begin(), slides.end(), [this](_Slide* slide) { return slide->layout() == this; });
}

HRESULT CustomLayout::remove()
{
    if (isFree() || isUsed())
        return E_FAIL;
    return presentation().transactionTool().change([&] {
        _Master* master = this->master();
        package::Part& own = *part();
        if (!master)
            return E_FAIL;
        removeUnlistedSlides(presentation(), own);
        // The entry has to go before the relationship, since entryOf finds it by following that
        // relationship.
        journal().remove(entryOf(master->node().child("p:sldLayoutIdLst"), *master->part(), &own));
        journal().removeRelationshipsTo(*master->part(), own);
        journal().removePart(own);
        return S_OK;
    });
}

// Returns null when either side is free, when this layout has no master or when the edit fails.
// The position counts from 0.
CustomLayout* CustomLayout::copyTo(_Master& master, int position)
{
    if (isFree() || master.isFree() || !this->master())
        return nullptr;
    CustomLayout* copy = nullptr;
    _Presentation& target = master.presentation();
    target.transactionTool().change([&] {
        package::Journal& journal = target.journal();
        // The map names parts that count as copied already. With the source's master mapped to the
        // target's, the new layout links to the master it joins instead of bringing the old one
        // along.
        QHash<const package::Part*, package::Part*> map{{this->master()->part(), master.part()}};
        package::Part& part = journal.copyPart(*this->part(), map);
        const std::string link = journal.addRelationship(*master.part(), relation::slideLayout, part).toStdString();
        const unsigned id = target.designs().freeId();
        const pugi::xml_node list = journal.ensure(master.node(), "p:sldLayoutIdLst");
        const pugi::xml_node entry = journal.insert(list, "p:sldLayoutId", entryBefore(list, position));
        journal.setAttribute(entry, "id", static_cast<long long>(id));
        journal.setAttribute(entry, "r:id", link);
        copy = target.layoutOf(&part);
        if (!copy)
            return E_FAIL;
        embeddedfonts::bring(presentation(), target, part.root());
        bringSurroundings(*copy, *this);
        return S_OK;
    });
    // The pointer is set before the edit ends, so the object is asked again whether it still has
    // its part.
    return copy && !copy->isFree() ? copy : nullptr;
}

// --- masters ---

_Master::_Master(_Presentation& presentation, package::Part& part)
    : SlideBase(presentation, part)
    , m_design(new Design(*this))
{
}

_Master::~_Master() = default;

int _Master::id() const
{
    const package::Part* main = isFree() ? nullptr : presentation().package().mainPart();
    return main ? shownId(entryOf(main->root().child("p:sldMasterIdLst"), *main, part())) : -1;
}

// A master without a name of its own goes by that of its theme, which is also the name of its
// design.
QString _Master::name() const
{
    const QString own = SlideBase::name();
    return own.isEmpty() && !isFree() ? m_design->name() : own;
}

package::Part* _Master::themePart() const
{
    return part() ? part()->firstTarget("/theme") : nullptr;
}

bool _Master::isUsed() const
{
    const SlideRange slides = presentation().slides().range();
    return std::any_of(slides.begin(), slides.end(), [this](_Slide* slide) { return slide->master() == this; });
}

// The list follows the order of the entries and comes from a cache as a reference, so code that
// edits layouts while walking through it needs a copy, as in removeParts.
const std::vector<CustomLayout*>& _Master::layouts() const
{
    const package::Part* own = part();
    return m_layouts.read(presentation().models(), own, node().child("p:sldLayoutIdLst"), [&](pugi::xml_node entry) {
        return presentation().layoutOf(own->target(entry.attribute("r:id").value()));
    });
}

int _Master::layoutCount() const
{
    return isFree() ? 0 : int(layouts().size());
}

CustomLayout* _Master::layout(int number) const
{
    return number >= 1 && number <= layoutCount() ? layouts()[number - 1] : nullptr;
}

// Names need not be unique; the first match in list order wins.
CustomLayout* _Master::layoutByName(const QString& name) const
{
    for (int number = 1; number <= layoutCount(); ++number)
        if (layout(number)->name() == name)
            return layout(number);
    return nullptr;
}

// Here too the first match wins, so LayoutCustom finds the first layout whose type is absent from
// the table of codes.
CustomLayout* _Master::layoutByCode(int code) const
{
    for (int number = 1; number <= layoutCount(); ++number)
        if (layout(number)->code() == code)
            return layout(number);
    return nullptr;
}

// The slide may belong to another master or presentation, so its layout is recognised by likeness.
// The name alone isn't enough: a layout with a title and one body is not the same as one of that
// name with two bodies.
bool _Master::holdsLayoutOf(const _Slide& slide) const
{
    const CustomLayout* layout = slide.layout();
    if (!layout || isFree())
        return false;
    const QString name = layout->name();
    const std::multiset<int> kinds = placeholderKinds(*layout);
    return std::any_of(layouts().begin(), layouts().end(),
                       [&](const CustomLayout* own) { return own->name() == name && placeholderKinds(*own) == kinds; });
}

// The scheme has to exist, as the pointer is followed without a test. setFontScheme therefore
// looks for the theme part before it compares.
const drawing::ThemeFontScheme& _Master::fontScheme() const
{
    return *const_cast<_Master*>(this)->themeAgent().fontScheme();
}

HRESULT _Master::setFontScheme(const drawing::ThemeFontScheme& scheme)
{
    const package::Part* theme = isFree() ? nullptr : themePart();
    if (!theme)
        return E_FAIL;
    if (fontScheme() == scheme)
        return S_FALSE;
    return presentation().transactionTool().change([&] {
        scheme.writeTo(journal(), theme->root().child("a:themeElements"));
        return S_OK;
    });
}

Design* _Master::copyTo(_Presentation& target)
{
    // The position counts from 0 here, so the copy is placed right behind the first design.
    return target.designs().insertCopy(*this, 1);
}

// --- designs ---

int Design::index() const
{
    return isFree() ? 0 : numberOf(m_master.presentation().designs().masters(), &m_master);
}

QString Design::name() const
{
    const package::Part* theme = isFree() ? nullptr : m_master.themePart();
    return theme ? QString::fromUtf8(theme->root().attribute("name").value()) : QString();
}

HRESULT Design::setName(const QString& name)
{
    const package::Part* theme = isFree() ? nullptr : m_master.themePart();
    if (!theme)
        return E_FAIL;
    return m_master.presentation().transactionTool().change([&] {
        m_master.journal().setAttribute(theme->root(), "name", name.toStdString());
        return S_OK;
    });
}

int Design::preserved() const
{
    return triState(!isFree() && m_master.node().attribute("preserve").as_bool());
}

HRESULT Design::setPreserved(bool preserved)
{
    if (isFree())
        return E_FAIL;
    // A missing attribute reads as not preserved, so setting false on such a master changes
    // nothing and writes nothing.
    if (triState(preserved) == this->preserved())
        return S_FALSE;
    return m_master.presentation().transactionTool().change([&] {
        m_master.journal().setAttribute(m_master.node(), "preserve", preserved ? "1" : "0");
        return S_OK;
    });
}

HRESULT Design::remove()
{
    // The last design has to stay, as a presentation needs a master, and so does one in use, whose
    // slides would lose their layouts.
    if (isFree() || m_master.presentation().designs().count() < 2 || m_master.isUsed())
        return E_FAIL;
    return m_master.presentation().transactionTool().change([&] {
        removeParts();
        return S_OK;
    });
}

// Has to be called inside an edit, as it opens none itself, unlike remove. A preserved design, the
// last one and one in use stay without any error.
void Design::vanishWhenUnused()
{
    if (!isFree() && !preserved() && m_master.presentation().designs().count() > 1 && !m_master.isUsed())
        removeParts();
}

void Design::removeParts()
{
    package::Journal& journal = m_master.journal();
    package::Part& master = *m_master.part();
    package::Part& main = *m_master.presentation().package().mainPart();
    // A copy of the list, because the removals below change what layouts() is read from.
    const std::vector<CustomLayout*> layouts = m_master.layouts();
    package::Part* theme = m_master.themePart();

    removeUnlistedSlides(m_master.presentation(), master);
    const pugi::xml_node list = main.root().child("p:sldMasterIdLst");
    // The loop also catches a master that is listed more than once. It has to run before the
    // relationships go, as the entries are found through them.
    while (const pugi::xml_node entry = entryOf(list, main, &master))
        journal.remove(entry);
    journal.removeRelationshipsTo(main, master);
    for (CustomLayout* layout : layouts)
        journal.removePart(*layout->part());
    // The presentation itself may lead to the theme of its first master.
    const std::vector<package::Part*> others = main.targets("/theme");
    if (theme && std::find(others.begin(), others.end(), theme) == others.end())
        journal.removePart(*theme);
    journal.removePart(master);
}

Design* Design::duplicate()
{
    // index() counts from 1 and insertCopy from 0, so the number passed on unchanged means the
    // place behind the original: the second design gives 2, the place before the third entry.
    return isFree() ? nullptr : m_master.presentation().designs().insertCopy(m_master, index());
}

// --- the collection ---

Designs::Designs(_Presentation& presentation)
    : m_presentation(presentation)
{
}

const std::vector<_Master*>& Designs::masters() const
{
    const package::Part* main = m_presentation.package().mainPart();
    const pugi::xml_node list = main ? main->root().child("p:sldMasterIdLst") : pugi::xml_node();
    return m_masters.read(m_presentation.models(), main, list, [&](pugi::xml_node entry) {
        return m_presentation.masterOf(main->target(entry.attribute("r:id").value()));
    });
}

int Designs::count() const
{
    return int(masters().size());
}

Design* Designs::item(int number) const
{
    return number >= 1 && number <= count() ? masters()[number - 1]->design() : nullptr;
}

// The ids must be unique across the list of masters and the layout lists of all masters, so both
// are searched. Without entries the result is 2147483648; with 2147483648 and 2147483660 taken it
// is 2147483661. Gaps are not filled.
unsigned Designs::freeId() const
{
    unsigned last = firstPageId - 1;
    const auto look = [&last](pugi::xml_node list) {
        for (pugi::xml_node entry : list.children())
            if (entry.attribute("id").as_uint() < lastCountedId)
                last = std::max(last, entry.attribute("id").as_uint());
    };
    look(m_presentation.package().mainPart()->root().child("p:sldMasterIdLst"));
    for (const _Master* master : masters())
        look(master->node().child("p:sldLayoutIdLst"));
    return last + 1;
}

void Designs::enter(package::Part& master, int position)
{
    package::Journal& journal = m_presentation.journal();
    package::Part& main = *m_presentation.package().mainPart();
    // Asked once, before the lists change, and then counted on: if the master gets 2147483661, its
    // layouts get 2147483662 and so forth. The ids that the layouts brought from their source are
    // overwritten and may have clashed with those in use here.
    unsigned id = freeId();
    const pugi::xml_node list = journal.ensure(main.root(), "p:sldMasterIdLst");
    const pugi::xml_node entry = journal.insert(list, "p:sldMasterId", entryBefore(list, position));
    journal.setAttribute(entry, "id", static_cast<long long>(id));
    journal.setAttribute(entry, "r:id", journal.addRelationship(main, relation::slideMaster, master).toStdString());
    const pugi::xml_node layouts = master.root().child("p:sldLayoutIdLst");
    for (pugi::xml_node layout = layouts.first_child(), next; layout; layout = next) {
        // Taken first, because a removed entry has no sibling to go on from.
        next = layout.next_sibling();
        if (master.target(layout.attribute("r:id").value()))
            journal.setAttribute(layout, "id", static_cast<long long>(++id));
        else
            journal.remove(layout); // a damaged template must not damage the document
    }
}

// The position counts from 0. The source may belong to this presentation or to another one, and
// null is returned when it is free or the edit fails.
Design* Designs::insertCopy(_Master& source, int position)
{
    if (source.isFree())
        return nullptr;
    Design* copy = nullptr;
    const HRESULT code = m_presentation.transactionTool().change([&] {
        // Starting empty, the map lets the master bring its layouts along, and afterwards it tells
        // which copy belongs to which original.
        QHash<const package::Part*, package::Part*> map;
        package::Part& part = m_presentation.journal().copyPart(*source.part(), map);
        enter(part, position);
        _Master* master = m_presentation.masterOf(&part);
        if (!master)
            return E_FAIL;
        embeddedfonts::bring(source.presentation(), *master);
        bringSurroundings(*master, source);
        // The surroundings are brought page by page, as a layout has shapes and text of its own; a
        // layout for which no copy is found is passed over.
        for (CustomLayout* layout : source.layouts())
            if (CustomLayout* own = m_presentation.layoutOf(map.value(layout->part())))
                bringSurroundings(*own, *layout);
        copy = master->design();
        return S_OK;
    });
    return succeeded(code) ? copy : nullptr;
}

Design* Designs::add(const QString& name, int position)
{
    // A blank presentation lives for the length of this call and lends its master. It takes on
    // this presentation's page size first, because insertCopy doesn't fit the shapes to another
    // size.
    const std::unique_ptr<_Presentation> blank = _Presentation::create();
    if (!blank ||
        failed(blank->pageSetup().setSize(m_presentation.pageSetup().width(), m_presentation.pageSetup().height())))
        return nullptr;
    Design* design = nullptr;
    m_presentation.transactionTool().change([&] {
        // Taken before the insertion, since the new design may itself become the first.
        const Design* former = item(1);
        // Callers count from 1, insertCopy from 0: position 3 becomes 2, while 0 or less becomes
        // -1, for no particular place. The enclosing edit joins the insertion, the text sizes and
        // the name.
        design = insertCopy(blank->designs().item(1)->master(), position > 0 ? position - 1 : -1);
        if (design && former)
            takeFreeTextSizes(former->master(), design->master());
        if (design && !name.isEmpty())
            design->setName(name);
        return design ? S_OK : E_FAIL;
    });
    return design;
}

// Only the first design of the file is taken, and out is written on success alone. As in add, the
// position counts from 1, and 0 or less names no place.
HRESULT Designs::load(const QString& path, const QString& password, int position, Design** out)
{
    const std::unique_ptr<_Presentation> source = _Presentation::open(path, password);
    if (!source || source->designs().count() == 0)
        return E_FAIL;
    Design* design =
        insertSpreadCopy(m_presentation, source->designs().item(1)->master(), position > 0 ? position - 1 : -1);
    if (design && out)
        *out = design;
    return design ? S_OK : E_FAIL;
}

HRESULT Designs::applyTemplate(const QString& path, Design** out)
{
    // Loading the design and giving it to the slides form one edit. The design is kept in a local
    // first, so that out stays untouched when the second step fails after the first went well.
    return m_presentation.transactionTool().change([&] {
        Design* design = nullptr;
        HRESULT code = load(path, {}, -1, &design);
        if (succeeded(code))
            code = m_presentation.slides().range().setDesign(*design);
        if (succeeded(code) && out)
            *out = design;
        return code;
    });
}
