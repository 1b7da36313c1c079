/*
 * Builds standard layouts in a new design from the looks of the presentation's own slides.
 * applyStandardLayouts adds the design and hands it to a builder, whose run() goes from colours to
 * the master, then to the layouts of title, contents, section and end pages, then to the text
 * pages, and last to cleaning up. Slides outside the selection still serve as models and for
 * comparison. The steps share tags that hold the stacking order: they are written before shapes
 * move, read when pages are restacked and cleared at the end, so the order of the steps matters.
 */
#include "zenpando/theme/template/standard/standardlayoutcontext.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/units/recognized_units.h"
#include "zenpando/document/units/shape_lookup.h"
#include "zenpando/theme/colour/master_colors.h"
#include "zenpando/theme/template/pages/pagekindmapping.h"
#include "zenpando/theme/template/shapes/shape_transfer.h"
#include "zenpando/theme/template/shapes/z_order.h"
#include "zenpando/theme/template/standard/common_decorations.h"
#include "zenpando/theme/template/standard/pickupplaceholdershape.h"
#include "zenpando/theme/template/standard/placeholdershapes.h"
#include "zenpando/theme/template/standard/repeated_pictures.h"
#include "zenpando/theme/template/standard/slideshapes.h"
#include "zenpando/theme/template/standard_layouts.h"

#include <algorithm>
#include <functional>

using namespace BEAUTIFYDOCUMENT;

namespace theme_template
{

namespace
{

const QString textKind = QStringLiteral("text");

// Runs the steps one by one and stops at the first failure, whose code it hands back; the later
// steps are then never called. The lambdas may capture locals by reference, because all calls are
// over before this returns.
HRESULT inTurn(std::initializer_list<std::function<HRESULT()>> steps)
{
    for (const auto& step : steps)
        if (const HRESULT code = step(); failed(code))
            return code;
    return S_OK;
}

template<class Step>
HRESULT forEach(const PageRecords& pages, Step step)
{
    for (PageRecord* page : pages)
        if (const HRESULT code = step(*page); failed(code))
            return code;
    return S_OK;
}

// Gives the earliest page that passes the test, or null if none does, so callers need a fallback.
PageRecord* firstWith(const PageRecords& pages, bool (*has)(PageRecord*))
{
    const auto found = std::ranges::find_if(pages, has);
    return found == pages.end() ? nullptr : *found;
}

// Outside of groups.
bool hasTitleUnit(PageRecord* page)
{
    // The tags come from the page's snapshot here, whereas hasBodyTextUnit reads them from the
    // shapes of the slide.
    return std::ranges::any_of(page->snapshot->shapes, [](const ShapeTagSnapshot& shape) {
        return !shape.inGroup && isTitleUnitType(shape.tag(TagKey::unitType));
    });
}

bool hasBodyTextUnit(PageRecord* page)
{
    // Both sides must reach this length, so a text box of 200 by 30 points doesn't make a page
    // count as one with body text.
    constexpr double leastSide = 32; // points
    const SlideShapes shapes(*page->slide);
    return std::ranges::any_of(shapes.entries(), [](const SlideShapes::Entry& entry) {
        return entry.hasText && entry.rect.width() >= leastSide && entry.rect.height() >= leastSide &&
               isTextUnitType(entry.shape->tags().value(TagKey::unitType));
    });
}

// Words that are still to be typed need their place as much as others.
bool waitsFor(const PageRecord& page, PlaceholderKind kind)
{
    // Only placeholders without content count. A filled one has to qualify by its tag, in
    // hasTitleUnit or hasBodyTextUnit.
    return std::ranges::any_of(page.slide->shapes().range(), [kind](const Shape* shape) {
        return shape->isPlaceholder() && !placeholder::hasContent(*shape) &&
               placeholder::areAlike(PlaceholderKind(shape->placeholderKind()), kind);
    });
}

// A ground that can't be taken over costs only the look of the moment: the theme brings its own.
void copyBackground(SlideBase& from, SlideBase& to)
{
    const Shape* source = from.background().item(1);
    if (Shape* target = to.background().item(1); source && target)
        target->setFill(source->fill());
}

void bringPlaceholdersToFront(SlideBase& page)
{
    // Each goes to the very front in turn, so the placeholder visited last ends up above the
    // others.
    for (Shape* shape : page.shapes().range())
        if (shape->isPlaceholder())
            shape->zOrder(Shape::ToFront);
}

void restack(SlideBase& page)
{
    // The tagged order comes first; the other way round, it could put decorations back over the
    // placeholders.
    applyZOrder(page.shapes().range());
    bringPlaceholdersToFront(page);
}

bool holdsAnyOf(Shape& shape, const std::set<int>& ids)
{
    // Looks through the members at every depth but not at the shape's own id: a shape that is
    // itself listed, with no listed member, gives false.
    return std::ranges::any_of(shape.groupItems(),
                               [&](Shape* member) { return ids.contains(member->id()) || holdsAnyOf(*member, ids); });
}

// The entries of an agenda are paired one by one.
HRESULT ungroupContentsDiagram(PageRecord& page)
{
    // Only the first diagram of the page is dealt with, and a page without one counts as success.
    // The units are tagged before any shape tree is processed, and only if the local rules found
    // the diagram.
    bool wasFoundByRules = false;
    identifyPage(page, &wasFoundByRules);
    if (page.diagrams.empty())
        return S_OK;
    const identify::diagram::Diagram& diagram = page.diagrams.front();
    if (wasFoundByRules)
        if (const HRESULT code =
                tagRecognizedDiagram(*page.slide, recognizedUnitsOf(diagram), RecognizedBy::LocalRules);
            failed(code))
            return code;
    // The ids are gathered up front so that each top-level shape can be tested against the whole
    // diagram. Shapes with no part of the diagram inside them are left alone.
    std::set<int> ids;
    for (const identify::diagram::OriginalShape* shape : diagram.allShapes())
        ids.insert(shape->id);
    for (Shape* shape : page.slide->shapes().range())
        if (const HRESULT code = holdsAnyOf(*shape, ids) ? processShapeTree(shape) : S_OK; failed(code))
            return code;
    return S_OK;
}

void tidyDesignPage(SlideBase& page)
{
    const ShapeRange shapes = page.shapes().range();
    clearZOrderTags(shapes);
    // Searches from the end of the range and removes one marker at most, the last one.
    const auto marker = std::find_if(shapes.shapes().rbegin(), shapes.shapes().rend(),
                                     [](Shape* shape) { return shape->name() == TagKey::templateMarker; });
    if (marker != shapes.shapes().rend())
        (*marker)->remove();
}

class StandardLayoutBuilder
{
public:
    StandardLayoutBuilder(const StandardLayoutContext& context, Design& design)
        : m_context(context)
        , m_design(design)
        , m_textPages(pagesOfKind(textKind))
    {
    }

    HRESULT run()
    {
        // The colours and the master come first, then the layouts. Contents pages are ungrouped
        // before their layout is made, since that step reads their shapes. Cleaning up has to be
        // last because it wipes the order tags the earlier steps rely on.
        return inTurn({[&] { return copyThemeColorsFromPages(); }, [&] { return pickUpMasterPlaceholders(); },
                       [&] { return applyKindLayout("title", LayoutKind::Title); },
                       [&] { return forEach(chosen(pagesOfKind("contents")), ungroupContentsDiagram); },
                       [&] { return applyKindLayout("contents", LayoutKind::Contents); },
                       [&] { return applyKindLayout("sectionTitle", LayoutKind::SectionHeader); },
                       [&] { return applyKindLayout("endPage", LayoutKind::End); }, [&] { return applyTextLayouts(); },
                       [&] { return tidyUp(); }});
    }

private:
    PageRecords pagesOfKind(const QString& kind) const { return m_context.pageMapping.pagesOfKind(kind); }
    bool isChosen(const PageRecord* page) const { return isPageSelected(*page, m_context.slideIndexes); }
    bool keepsPictures() const { return m_context.flags & KeepPictures; }

    PageRecords chosen(PageRecords pages) const
    {
        // The list is taken by value, so pages can be dropped from it without touching the
        // caller's.
        std::erase_if(pages, [this](PageRecord* page) { return !isChosen(page); });
        return pages;
    }

    void recordZOrder(const PageRecords& pages)
    {
        // Has to run before shapes leave the slides, while the original order can still be read.
        // Unselected slides get no tags and are not remembered, so tidyUp doesn't reorder them.
        for (PageRecord* page : chosen(pages)) {
            writeSlideZOrderTags(page->slide->shapes().range());
            m_recorded.insert(page->slide);
        }
    }

    void moveCommon(const PageRecords& pages, SlideBase& target, DeleteMatched deleteMatched) const
    {
        // What is common shows only by comparison, so a single page has nothing to move.
        if (pages.size() > 1)
            moveCommonDecorations(pages, m_context.slideIndexes, target, deleteMatched);
    }

    HRESULT copyThemeColorsFromPages() const
    {
        // The model is the first text page with a title, else the first text page, else the first
        // title page, else the first page of all. Once one is found, the later lists change
        // nothing.
        PageRecord* model = firstWith(m_textPages, hasTitleUnit);
        for (const PageRecords& pages : {m_textPages, pagesOfKind("title"), m_context.pageMapping.pages()})
            if (!model && !pages.empty())
                model = pages.front();
        const QVector<QColor> colors = themeColorsOfModel(model ? model->slide->master() : nullptr);
        // Anything but a full set of colours leaves the new master's colours as they are, and this
        // isn't treated as an error.
        if (colors.size() != drawing::ThemeColorScheme::fullCount)
            return S_OK;
        return applyThemeColorsToMaster(&m_design.master(), colors, BackgroundLight2);
    }

    HRESULT pickUpMasterPlaceholders()
    {
        if (m_textPages.empty())
            return S_OK;
        _Master& master = m_design.master();
        recordZOrder(m_textPages);
        moveCommon(m_textPages, master, keepsPictures() ? DeleteMatched::Nowhere : DeleteMatched::OnAllPages);

        // Title and body may come from two different slides. The background follows the title
        // page, and the body page only if no page has a title.
        PageRecord* titlePage = firstWith(m_textPages, hasTitleUnit);
        PageRecord* bodyPage = firstWith(m_textPages, hasBodyTextUnit);
        PageRecord* model = titlePage ? titlePage : bodyPage;
        if (model)
            copyBackground(*model->slide, master);
        if (titlePage) {
            if (const HRESULT code = copyInheritedShapes(*titlePage->slide, master); failed(code))
                return code;
            // An empty title has no look to give, and that is no reason to go without the theme.
            PickUpPlaceholderShape::pickUp(*titlePage->slide, "a", master.shapes(), PlaceholderType::Title);
        }
        if (bodyPage)
            PickUpPlaceholderBodyShape::pickUp(*bodyPage->slide, "f", master.shapes());
        // With neither a title nor a body page, the first text page stands in; the list isn't
        // empty at this point.
        finishTextMaster(*(model ? model : m_textPages.front())->slide, master);
        bringPlaceholdersToFront(master);
        return S_OK;
    }

    static HRESULT copyInheritedShapes(_Slide& slide, SlideBase& target)
    {
        // Master before layout is the order in which a slide paints them, so the layout's shapes
        // come after those they are meant to cover.
        const HRESULT code = copyMasterShapesOfSlide(slide, target, Placeholders::Leave);
        return failed(code) ? code : copySlideLayoutShapes(slide, target, Placeholders::Leave);
    }

    void finishTextMaster(_Slide& model, _Master& master) const
    {
        // Without the flag, decorations are compared across the pages of all kinds, not just the
        // text pages.
        if (!(m_context.flags & TextPagesAsTheyAre))
            return moveCommon(m_context.pageMapping.pages(), master, DeleteMatched::OnTextPages);
        // The count tells whether the slide's own layout gave anything. If it is 5 before and
        // still 5 after, the layout was missing or had nothing to copy, and the common decorations
        // of the text pages are used instead.
        const int before = master.shapes().count();
        const QString name = layoutNameOfType(int(LayoutKind::TitleAndContent));
        if (CustomLayout* layout = model.master() ? model.master()->layoutByName(name) : nullptr)
            copyLayoutShapes(*layout, master, Placeholders::Leave);
        if (master.shapes().count() == before)
            moveCommon(m_textPages, master, DeleteMatched::OnTextPages);
    }

    HRESULT applyKindLayout(const QString& kind, LayoutKind layoutKind)
    {
        // The first page of the kind is the model for background and inherited shapes, even if it
        // isn't selected. Without pages of the kind, no layout is asked for.
        const PageRecords pages = pagesOfKind(kind);
        if (pages.empty())
            return S_OK;
        CustomLayout* layout = nullptr;
        if (const HRESULT code = getOrCreateLayout(m_design, int(layoutKind), &layout); failed(code))
            return code;
        _Slide& first = *pages.front()->slide;
        recordZOrder(pages);
        // The layout gets its own copies of the inherited shapes and its own background. If it
        // still showed the master's, the looks taken from the text pages would mix in.
        layout->setDisplayMasterShapes(false);
        layout->setFollowMasterBackground(false);
        copyBackground(first, *layout);

        const HRESULT code =
            inTurn({[&] { return copyInheritedShapes(first, *layout); },
                    [&] { return moveSharedShapes(pages, *layout); }, [&] { return moveDecorations(pages, *layout); }});
        if (failed(code))
            return code;
        restack(*layout);
        return fillLayoutPlaceholders(pages, kind, *layout);
    }

    HRESULT moveSharedShapes(const PageRecords& pages, CustomLayout& layout) const
    {
        if (pages.size() < 2)
            return S_OK;
        moveCommon(pages, layout, keepsPictures() ? DeleteMatched::Nowhere : DeleteMatched::OnAllPages);
        // Item shapes are copied from the first page but deleted from every selected one. A failed
        // copy skips the deletion, so nothing is lost, and the run goes on.
        if (failed(copyItemShapes(*pages.front()->slide, layout)))
            return S_OK; // they stay where they are
        return forEach(chosen(pages), [](PageRecord& page) { return deleteItemShapes(*page.slide); });
    }

    HRESULT moveDecorations(const PageRecords& pages, CustomLayout& layout) const
    {
        // Only the first page gives copies, while each selected page loses its own. With pages 2,
        // 5 and 7 of which only 5 is selected, the copies come from 2, the removal happens on 5,
        // and 7 is unchanged.
        return forEach(pages, [&](PageRecord& page) {
            return copyDecorationShapes(*page.slide, layout,
                                        {.copyToTarget = &page == pages.front(),
                                         .removeFromSource = isChosen(&page),
                                         .keepPictures = keepsPictures()});
        });
    }

    HRESULT fillLayoutPlaceholders(const PageRecords& pages, const QString& kind, CustomLayout& layout) const
    {
        std::vector<_Slide*> slides;
        for (const PageRecord* page : pages)
            slides.push_back(page->slide);
        return createPlaceholderShapes(kind)->apply(slides, m_context.slideIndexes, layout);
    }

    HRESULT applyTextLayouts()
    {
        if (m_textPages.empty())
            return S_OK;
        std::map<LayoutKind, PageRecords> pagesByLayout;
        // Title and body give TitleAndContent, a title alone gives TitleOnly. A page without a
        // title goes to Blank even if it has body text.
        for (PageRecord* page : chosen(m_textPages)) {
            const bool hasBody = hasBodyTextUnit(page) || waitsFor(*page, PlaceholderKind::Body);
            const LayoutKind titled = hasBody ? LayoutKind::TitleAndContent : LayoutKind::TitleOnly;
            const bool hasTitle = hasTitleUnit(page) || waitsFor(*page, PlaceholderKind::Title);
            pagesByLayout[hasTitle ? titled : LayoutKind::Blank].push_back(page);
        }
        CustomLayout* layout = nullptr;
        // Only kinds that some selected page needs come up here, in the order of the enum's
        // values.
        for (const auto& [kind, pages] : pagesByLayout) {
            HRESULT code = getOrCreateLayout(m_design, int(kind), &layout);
            if (succeeded(code))
                code = fillLayoutPlaceholders(pages, textKind, *layout);
            if (failed(code))
                return code;
            restack(*layout);
        }
        removeRepeatedPictures(m_textPages, m_context.slideIndexes);
        // Blank is asked for even if no page was sorted into it, and it hides the master's shapes
        // either way.
        const HRESULT code = getOrCreateLayout(m_design, int(LayoutKind::Blank), &layout);
        return failed(code) ? code : layout->setDisplayMasterShapes(false);
    }

    HRESULT tidyUp() const
    {
        // Reordering is limited to slides recorded in this run, but tags are cleared on all
        // slides, masters and layouts. Each slide is reordered before its tags go.
        for (_Slide* slide : m_context.presentation.slides().range()) {
            if (m_recorded.contains(slide))
                applyZOrder(slide->shapes().range());
            clearZOrderTags(slide->shapes().range());
        }
        for (_Master* master : std::vector(m_context.presentation.designs().masters())) {
            tidyDesignPage(*master);
            for (CustomLayout* layout : std::vector(master->layouts()))
                tidyDesignPage(*layout);
        }
        return S_OK;
    }

    const StandardLayoutContext& m_context;
    Design& m_design;
    // Declared after m_context because its initializer reads the page mapping through it; members
    // are set up in the order of declaration.
    const PageRecords m_textPages;
    std::set<const _Slide*> m_recorded; // whose order is in their tags
};

} // namespace

HRESULT applyStandardLayouts(const StandardLayoutContext& context)
{
    Design* design = nullptr;
    if (const HRESULT code = addStandardThemeDesign(context.presentation, &design); failed(code))
        return code;
    // The design is dereferenced only after adding it has succeeded. The builder lives for this
    // one call, so its references to context and design stay valid.
    return StandardLayoutBuilder(context, *design).run();
}

} // namespace theme_template
