/*
 * Reads a page's name, shapes, background and colours from its XML, and writes changes back
 * through the journal inside transactions, so that they can be undone. On a free page the setters
 * change nothing. What a page does not define itself is sought by walking parentPage(), and a page
 * without a parent counts as the owner of its colours. Lookups by number, name and id rest on two
 * caches in Private, which are rebuilt when a revision number has moved. Shapes turns the cached
 * nodes into Shape objects.
 */
#include "host/document/slidebase.h"

#include "host/document/pagetheme.h"
#include "host/document/presentation.h"
#include "host/document/relationtypes.h"
#include "host/document/shape.h"
#include "host/document/shapetree.h"
#include "host/package/journal.h"

using drawing::SchemeColorMapping;
using drawing::ThemeColorScheme;

// The members receive the page while its constructor is still running, so their constructors may
// keep the reference but must not call the page's virtual methods. They live as long as the page,
// which lets shapes(), tags() and themeAgent() hand out references.
struct SlideBase::Private {
    explicit Private(SlideBase& page)
        : tags(page)
        , shapes(page)
        , theme(page)
    {
    }

    Tags tags;
    Shapes shapes;
    PageTheme theme;

    // Children of the shape tree in file order, without the members of groups.
    std::vector<pugi::xml_node> topShapes;
    quint64 topRevision = 0;
    // Shapes at any depth, under the ids that shapeId() reports, which can differ from those in
    // the XML.
    std::unordered_map<int, pugi::xml_node> shapesById;
    // Holds the revision plus one; 0 means that the ids were not read yet.
    quint64 idsRevision = 0;

    void readIds(const SlideBase& page);
    void enterIds(const SlideBase& page, pugi::xml_node container);
};

SlideBase::SlideBase(_Presentation& presentation, package::Part& part)
    : AbstractModel(presentation, part.root())
    , m_part(&part)
    , d(new Private(*this))
{
    // A page may have come from another presentation: no new shape takes an id that it brings along.
    presentation.noteShapeIds(part.root().child("p:cSld").child("p:spTree"));
}

SlideBase::~SlideBase() = default;

QString SlideBase::name() const
{
    return QString::fromUtf8(node().child("p:cSld").attribute("name").value());
}

HRESULT SlideBase::setName(const QString& name)
{
    if (isFree())
        return E_FAIL;
    return presentation().transactionTool().change([&] {
        journal().setAttribute(node().child("p:cSld"), "name", name.toStdString());
        return S_OK;
    });
}

// The search starts with the page itself, so a master returns itself. If the chain ends without a
// master, the result is null.
_Master* SlideBase::master() const
{
    SlideBase* page = const_cast<SlideBase*>(this);
    while (page && page->kind() != PageKind::Master)
        page = page->parentPage();
    return static_cast<_Master*>(page);
}

Shapes& SlideBase::shapes()
{
    return d->shapes;
}

Tags& SlideBase::tags()
{
    return d->tags;
}

// The page setup belongs to the presentation, so its pages share one size.
QSizeF SlideBase::size() const
{
    return {presentation().pageSetup().width(), presentation().pageSetup().height()};
}

// --- shapes and their ids ---

pugi::xml_node SlideBase::shapeTree() const
{
    return isFree() ? pugi::xml_node() : node().child("p:cSld").child("p:spTree");
}

// The returned vector is refilled in place after a change. A caller that edits shapes while it
// loops must work on a copy.
const std::vector<pugi::xml_node>& SlideBase::topShapes() const
{
    if (d->topRevision == revision())
        return d->topShapes;
    d->topRevision = revision();
    d->topShapes.clear();
    const pugi::xml_node tree = node().child("p:cSld").child("p:spTree");
    for (pugi::xml_node shape = shapetree::firstShape(tree); shape; shape = shapetree::nextShape(shape))
        d->topShapes.push_back(shape);
    return d->topShapes;
}

void SlideBase::Private::readIds(const SlideBase& page)
{
    // The added one keeps a revision of 0 apart from the initial state of idsRevision.
    const quint64 revision = page.presentation().models().revisionBesideEffects(*page.part()) + 1;
    if (idsRevision == revision)
        return;
    idsRevision = revision;
    shapesById.clear();
    enterIds(page, page.node().child("p:cSld").child("p:spTree"));
}

// Walks the tree from the back, a group before its members, so the first shape with an id keeps
// it. With ids 4, 4 and -7, and 12 and 13 as the next fresh ones, the shapes get 4, 12 and 13. The
// fresh ids go to the registry; the XML is not touched.
void SlideBase::Private::enterIds(const SlideBase& page, pugi::xml_node container)
{
    ModelRegistry& models = page.presentation().models();
    for (pugi::xml_node shape = shapetree::firstShape(container); shape; shape = shapetree::nextShape(shape)) {
        // A replacement given earlier comes before the file's id, so a shape keeps its id when the
        // map is rebuilt.
        const int replaced = models.replacedShapeId(shape);
        int id = replaced ? replaced : shapetree::idOf(shape);
        if (id <= 0 || shapesById.count(id)) {
            id = page.presentation().takeShapeId();
            models.replaceShapeId(shape, id);
        }
        shapesById.emplace(id, shape);
        // Members enter the same map, which makes ids unique across the whole page and not only
        // within a group.
        if (std::string_view(shape.name()) == "p:grpSp")
            enterIds(page, shape);
    }
}

int SlideBase::shapeId(pugi::xml_node shape) const
{
    if (isFree())
        return -1;
    // Must come before the lookup, because this reading is what finds duplicates and gives them
    // their replacements.
    d->readIds(*this);
    const int replaced = presentation().models().replacedShapeId(shape);
    return replaced ? replaced : shapetree::idOf(shape);
}

pugi::xml_node SlideBase::shapeWithId(int id) const
{
    if (isFree())
        return {};
    d->readIds(*this);
    const auto found = d->shapesById.find(id);
    return found == d->shapesById.end() ? pugi::xml_node() : found->second;
}

// --- background ---

ShapeRange SlideBase::background()
{
    Shape* item = isFree() ? nullptr : Shape::backgroundOf(*this);
    return item ? ShapeRange({item}) : ShapeRange();
}

// A page without a parent has nothing to follow and gives 0, as a free one does.
int SlideBase::followMasterBackground() const
{
    return triState(!isFree() && parentPage() && !node().child("p:cSld").child("p:bg"));
}

HRESULT SlideBase::setFollowMasterBackground(bool follow)
{
    if (isFree())
        return E_FAIL;
    // Such a page never follows, so only the wish to follow is an error; the opposite is already
    // the case.
    if (!parentPage())
        return follow ? E_INVALIDARG : S_FALSE;
    return presentation().transactionTool().change([&] {
        const pugi::xml_node content = node().child("p:cSld");
        const pugi::xml_node own = content.child("p:bg");
        // Having no p:bg of its own is the same as following, so this is true when the page is
        // already as wanted.
        if (follow == !own)
            return S_FALSE;
        if (follow) {
            journal().remove(own);
            return S_OK;
        }
        pugi::xml_node seen;
        // Stops at the nearest ancestor with a background: a slide takes the layout's before the
        // master's.
        for (SlideBase* page = parentPage(); page && !seen; page = page->parentPage())
            seen = page->node().child("p:cSld").child("p:bg");
        // The copy keeps the look the page had while it followed. If no ancestor has a background,
        // a plain fill in bg1 is written. Either goes in front, as the format wants p:bg before
        // the shape tree.
        if (seen)
            journal().insertCopy(content, seen, content.first_child());
        else
            journal().insertXml(content,
                                "<p:bg><p:bgPr><a:solidFill><a:schemeClr val=\"bg1\"/></a:solidFill>"
                                "<a:effectLst/></p:bgPr></p:bg>",
                                content.first_child());
        return S_OK;
    });
}

int SlideBase::displayMasterShapes() const
{
    return triState(!isFree() && node().attribute("showMasterSp").as_bool(true));
}

HRESULT SlideBase::setDisplayMasterShapes(bool display)
{
    if (isFree())
        return E_FAIL;
    // Comes before the test for a master, so asking a master for its default, shown, gives S_FALSE
    // and not an error.
    if (triState(display) == displayMasterShapes())
        return S_FALSE;
    if (kind() == PageKind::Master)
        return E_INVALIDARG; // no other master stands behind it, and the format has no place for the setting
    return presentation().transactionTool().change([&] {
        journal().setAttribute(node(), "showMasterSp", display ? "1" : "0");
        return S_OK;
    });
}

// --- colours ---

const SchemeColorMapping& SlideBase::colorMapping() const
{
    return d->theme.mapping();
}

HRESULT SlideBase::setColorMapping(const SchemeColorMapping& mapping)
{
    if (isFree())
        return E_FAIL;
    return presentation().transactionTool().change([&] {
        pugi::xml_node target;
        // A page with a parent overrides the inherited mapping inside p:clrMapOvr, while one
        // without holds the mapping itself in p:clrMap.
        if (parentPage()) {
            const pugi::xml_node around = journal().ensure(node(), "p:clrMapOvr");
            // The format allows either a:masterClrMapping or the override in this element, not
            // both.
            journal().removeChildren(around, {"a:masterClrMapping"});
            target = journal().ensure(around, "a:overrideClrMapping");
        } else {
            target = journal().ensure(node(), "p:clrMap");
        }
        mapping.writeTo(journal(), target);
        return S_OK;
    });
}

HRESULT SlideBase::dropColorMapping()
{
    if (isFree())
        return E_FAIL;
    if (!hasOwnColorMapping())
        return S_FALSE;
    return presentation().transactionTool().change([&] {
        const pugi::xml_node around = node().child("p:clrMapOvr");
        journal().removeChildren(around, {"a:overrideClrMapping"});
        // The format wants one of the two children here, so the removed override is replaced by
        // the one that means "as the master".
        journal().ensure(around, "a:masterClrMapping");
        return S_OK;
    });
}

bool SlideBase::hasOwnColorMapping() const
{
    return !isFree() && (!parentPage() || package::descend(node(), {"p:clrMapOvr", "a:overrideClrMapping"}));
}

const ThemeColorScheme& SlideBase::colorScheme() const
{
    return *d->theme.colorScheme();
}

HRESULT SlideBase::setColorScheme(const ThemeColorScheme& scheme)
{
    if (isFree())
        return E_FAIL;
    if (hasOwnColorScheme() && colorScheme() == scheme)
        return S_FALSE;
    return presentation().transactionTool().change([&] {
        package::Part* theme = d->theme.themePart();
        // An override part can be made for a page with a parent, but a page without one needs an
        // existing theme to write to.
        if (!theme && !parentPage())
            return E_FAIL;
        if (!theme) {
            theme = &journal().addPart(presentation().package().freeName("/ppt/theme/themeOverride%1.xml"),
                                       content::themeOverride, std::string_view("<a:themeOverride/>"));
            journal().addRelationship(*part(), relation::themeOverride, *theme);
        }
        // In an override the scheme stands directly below the root, in a full theme below
        // a:themeElements.
        scheme.writeTo(journal(), parentPage() ? theme->root() : theme->root().child("a:themeElements"));
        return S_OK;
    });
}

HRESULT SlideBase::dropColorScheme()
{
    package::Part* own = isFree() ? nullptr : d->theme.ownPart();
    if (!own)
        return S_FALSE;
    return presentation().transactionTool().change([&] {
        // Runs over a copy of the list, since removing a relationship changes the list itself. The
        // links go before the part they lead to.
        for (const package::Relationship& link : std::vector(part()->relationships()))
            if (part()->target(link.id) == own)
                journal().removeRelationship(*part(), link.id);
        journal().removePart(*own);
        return S_OK;
    });
}

bool SlideBase::hasOwnColorScheme() const
{
    if (isFree())
        return false;
    if (!parentPage())
        return true;
    // The part alone is not enough: without an a:clrScheme in it, the page has no scheme of its
    // own.
    const package::Part* own = d->theme.ownPart();
    return own && own->root().child("a:clrScheme");
}

drawing::IThemeAgent& SlideBase::themeAgent()
{
    return d->theme;
}

// Takes the highest number along the chain: with 12 for the theme, 15 for the layout and 9 for the
// master it is 15. The walk ends at an ancestor that is free.
quint64 SlideBase::lookRevision() const
{
    quint64 newest = d->theme.revision();
    for (const SlideBase* page = parentPage(); page && page->part(); page = page->parentPage())
        newest = std::max(newest, presentation().models().revision(*page->part()));
    return newest;
}

// --- the collection ---

Shapes::Shapes(SlideBase& page)
    : m_page(page)
{
}

int Shapes::count() const
{
    return m_page.isFree() ? 0 : int(m_page.topShapes().size());
}

Shape* Shapes::item(int number) const
{
    // Both 0 and count() + 1 give null. As count() is 0 for a free page, its tree is not read
    // here.
    return number >= 1 && number <= count() ? Shape::of(m_page, m_page.topShapes()[number - 1]) : nullptr;
}

// Compares the UTF-8 bytes, so case matters. Shapes inside groups are not found.
Shape* Shapes::item(const QString& name) const
{
    if (m_page.isFree())
        return nullptr;
    const QByteArray wanted = name.toUtf8();
    for (pugi::xml_node shape : m_page.topShapes())
        if (wanted == shapetree::nonVisual(shape).child("p:cNvPr").attribute("name").value())
            return Shape::of(m_page, shape);
    return nullptr;
}

ShapeRange Shapes::range() const
{
    if (m_page.isFree())
        return {};
    std::vector<Shape*> shapes;
    shapes.reserve(m_page.topShapes().size());
    for (pugi::xml_node shape : m_page.topShapes())
        shapes.push_back(Shape::of(m_page, shape));
    return ShapeRange(std::move(shapes));
}

Shape* Shapes::findById(int id) const
{
    // The node is empty for an unknown id and for a free page alike, so both end as null.
    const pugi::xml_node shape = m_page.shapeWithId(id);
    return shape ? Shape::of(m_page, shape) : nullptr;
}
