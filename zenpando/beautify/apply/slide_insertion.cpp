/*
 * Brings slides of one presentation into another. The functions for files and streams open the
 * source and lead to insertSlideRange, which has copySlidesIn make the slides and
 * settleInsertedSlides add footers, see to the section and select them. The slides are either
 * pasted whole, or rebuilt one by one on new slides with a layout of the target. A position is the
 * number of slides that stand before the new ones, while the slides themselves are counted from 1.
 * A failing step ends the sequence, and its code goes back to the caller.
 */
#include "zenpando/beautify/apply/slide_insertion.h"

#include "host/document/application.h"
#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/sections.h"
#include "host/document/shape.h"
#include "host/document/shaperange.h"
#include "host/document/slides.h"
#include "host/document/tags.h"
#include "zenpando/beautify/info/diagram_info.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/core/zenpandobeautifytool.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/template_tags.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/shapes/leaf_shapes.h"
#include "zenpando/document/shapes/shape_copies.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/document/units/scheme_color_tags.h"
#include "zenpando/document/units/unit_tags.h"

#include <algorithm>
#include <numeric>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Stops at the first failure, so the slides after it aren't edited.
template<class Edit>
HRESULT forEachSlide(const SlideRange& slides, Edit edit)
{
    for (_Slide* slide : slides)
        if (const HRESULT code = edit(*slide); failed(code))
            return code;
    return S_OK;
}

HRESULT showInSlideShow(_Slide& slide)
{
    SlideTransition transition = slide.transition();
    // Clears the mark and looks at its former value at once; a slide that wasn't hidden isn't
    // written to.
    return std::exchange(transition.hidden, 0) == 0 ? S_OK : slide.setTransition(transition);
}

// Whole designs, and what is more than shapes, can't be rebuilt.
bool mustBePasted(_Slide& first, const QString& category)
{
    KBeautifySlide units(&first);
    units.buildUnits();
    // The category given by the choice goes before that of the slide.
    return isCustomOrBaseTag(category.isEmpty() ? units.templateCategory() : category) ||
           hasChartMapOrIconContent(units);
}

HRESULT paste(_Presentation& target, int position, const SlideRange& sources, const NewSlidesChoice& choice,
              SlideRange& inserted)
{
    _Slide* before = target.slides().item(position);
    // Must come before the copying, which in the target's look needs these layouts to be there.
    if (choice.matchesDestination && before)
        if (const HRESULT code = copyMissingLayouts(before, sources); failed(code))
            return code;
    const HRESULT code = sources.copyTo(target, position, &inserted,
                                        choice.matchesDestination ? SlideRange::TargetLook : SlideRange::KeepLook);
    const KBeautifySlide neighbour(before);
    const TemplateName name{neighbour.templateCategory(), neighbour.templateIndex()};
    // Slides that were meant to be rebuilt but had to be pasted keep their own template name. The
    // others take that of the slide before them, if it has a complete one.
    if (failed(code) || choice.rebuilds || !neighbour.isBeautifySlide() || !name.isComplete())
        return code;
    return forEachSlide(inserted, [&](_Slide& slide) { return setTemplateName(slide.tags(), name); });
}

// What the slide has in common with the source by its own layout stays where that has it.
HRESULT takeShapesInOwnLook(_Slide& slide, _Slide& source)
{
    std::vector<Shape*> taken = source.shapes().range().shapes();
    // Runs over a list of its own, since places are removed on the way.
    for (Shape* place : std::vector(slide.shapes().range().shapes())) {
        const auto same = std::ranges::find_if(taken, [&](const Shape* shape) {
            return shape->isPlaceholder() && shape->placeholderKind() == place->placeholderKind();
        });
        HRESULT code = S_OK;
        // A place without a counterpart in the source goes. One whose counterpart has no text
        // stays as the layout made it.
        if (same == taken.end())
            code = place->remove();
        else if ((*same)->textFrame().hasText() == TriTrue)
            code = place->textFrame().textRange().setText((*same)->textFrame().textRange().text());
        if (failed(code))
            return code;
        // A source shape is used up by its place, so a second place of the same kind gets the next
        // one. With two such places and one source shape, the first takes its text and the second
        // is removed. What is left in the list is copied at the end.
        if (same != taken.end())
            taken.erase(same);
    }
    return ShapeRange(taken).copyTo(slide, ShapeRange::TargetLook, nullptr);
}

HRESULT rebuildOn(_Slide& slide, _Slide& source, bool keepsLook)
{
    HRESULT code = copySlideTags(&slide, &source, false);
    // In the source's look its shapes replace those of the new slide. Otherwise the new slide's
    // placeholders stay and take the texts.
    if (succeeded(code))
        code = keepsLook ? replaceSlideShapes(source, slide, true) : takeShapesInOwnLook(slide, source);
    if (succeeded(code))
        code = slide.setTransition(source.transition());
    return failed(code) ? code : slide.setDisplayMasterShapes(source.displayMasterShapes() != 0);
}

bool hasTitle(SlideBase& page)
{
    const ShapeRange shapes = page.shapes().range();
    return std::any_of(shapes.begin(), shapes.end(), [](const Shape* shape) { return shape->isTitle(); });
}

HRESULT rebuild(_Presentation& target, int position, const SlideRange& sources, bool keepsLook, SlideRange& inserted)
{
    std::vector<_Slide*> made;
    for (_Slide* source : sources) {
        const int code = source->layoutCode() == LayoutUnset ? int(LayoutBlank) : source->layoutCode();
        // With position not yet raised, this looks at the slide before the new one, which from the
        // second round on is the one just made.
        CustomLayout* layout = keepsLook ? nullptr : layoutForContent(target, position, code);
        // A source with a title needs a layout that has one too; if none is found, the first
        // choice stands.
        if (CustomLayout* titled = layout && hasTitle(*source) ? titledLayout(target, position, layout) : nullptr)
            layout = titled;
        // The new slide's own number, and at the same time the position for the next, which keeps
        // the order of the sources.
        ++position;
        Slides& slides = target.slides();
        _Slide* slide = (layout ? slides.add(position, *layout) : slides.add(position, code)).item(1);
        if (const HRESULT code = slide ? rebuildOn(*slide, *source, keepsLook) : E_FAIL; failed(code))
            return code;
        made.push_back(slide);
    }
    // Set only when the whole range is made; after a failure the caller's range is as it was.
    inserted = SlideRange(made);
    return S_OK;
}

// The nearest slide before this one, or else after it, that may have footers; null when all are titles.
_Slide* neighbourWithContent(_Slide& slide)
{
    constexpr int farthest = 10;
    Slides& slides = slide.presentation().slides();
    // Goes through up to ten slides before this one and only then looks behind it, so a slide nine
    // places before wins over the one right after.
    for (const int step : {-1, 1})
        for (int i = 1; i <= farthest; ++i)
            if (_Slide* other = slides.item(slide.index() + step * i); other && !hasHeadingLayout(*other))
                return other;
    return nullptr;
}

// A slide joins the section of the one before it, which isn't the shown one when it comes first in that.
HRESULT keepSlidesInCurrentSection(_Presentation& target, int position, int shownSection, const SlideRange& slides)
{
    Sections& sections = target.sections();
    if (&target != getActivePresentation() || sections.count() == 0)
        return S_OK;
    const _Slide* before = target.slides().item(position);
    // Behind a slide of the shown section, the new ones are in it already. If section 3 is shown
    // and the slide before belongs to section 2, they would join 2 and are moved to the start of
    // 3.
    if (before && sections.sectionOf(*before) >= shownSection)
        return S_OK;
    // At least the first section, also when none is shown.
    const int section = std::max(shownSection, 1);
    sections.setCurrent(section);
    return sections.moveToStart(slides, section);
}

HRESULT insertAllSlides(_Presentation& target, int position, _Presentation* source)
{
    if (!source)
        return E_FAIL;
    NewSlidesChoice all;
    all.slides.resize(source->slides().count());
    // The choice counts slides from 0, so for three slides this gives 0, 1 and 2.
    std::iota(all.slides.begin(), all.slides.end(), 0);
    return inStep(target, Step::NewSlide, [&] { return insertSlideRange(target, position, *source, all); });
}

// Title and section slides go without, unless they have some. Others have those that their neighbour has, too: in a
// deck without footers the layout's would only show its sample, and the first slide behind a cover the only number.
HRESULT addLayoutHeadersFooters(_Slide& slide)
{
    if (!slide.layout() || (hasHeadingLayout(slide) && !slide.headersFooters()))
        return S_OK;
    const ShapeRange offered = slide.layout()->GetHeadersFooters();
    _Slide* neighbour = neighbourWithContent(slide);
    if (!neighbour)
        return S_OK;
    std::vector<Shape*> wanted;
    for (Shape* footer : offered)
        for (const Shape* other : neighbour->GetHeadersFooters())
            if (other->placeholderKind() == footer->placeholderKind()) {
                // The layout's footer is taken, not the neighbour's; that one only shows which
                // kinds are in use. The break keeps a footer from being added twice.
                wanted.push_back(footer);
                break;
            }
    return slide.AddHeadersFooters(ShapeRange(wanted), false);
}

} // namespace

CustomLayout* layoutForContent(_Presentation& presentation, int position, int code)
{
    const Slides& slides = presentation.slides();
    // At position 0 no slide stands before, and the first slide serves instead.
    const _Slide* before = slides.item(std::max(position, 1));
    const _Master* master = before ? before->master() : nullptr;
    CustomLayout* wanted = master ? master->layoutByCode(code) : nullptr;
    // The layout with the wanted code is preferred only if it is in use. Otherwise the one that
    // the slides of this master use most is taken, leaving out title and section slides.
    if (wanted && wanted->isUsed())
        return wanted;
    QHash<CustomLayout*, int> uses;
    CustomLayout* most = nullptr;
    const auto count = [&](const _Slide& slide) {
        CustomLayout* layout = slide.layout();
        // A layout must be used more often to take the lead, so in a tie the one counted first
        // stays. With one use each, the layout of the slide before wins; a second use of another
        // one overtakes it.
        if (layout && !hasHeadingLayout(slide) && slide.master() == master && ++uses[layout] > uses.value(most))
            most = layout;
    };
    if (before) // where each slide has a layout of its own, that of the cover is no better than this one's
        count(*before);
    for (const _Slide* slide : slides.range())
        if (slide != before)
            count(*slide);
    // Can still be null, if the master has no such layout and no slide counted.
    return most ? most : wanted;
}

// Returns the given layout if it has a title itself, else the master's layout with nothing but a
// title, or null if there is none.
CustomLayout* titledLayout(_Presentation& presentation, int position, CustomLayout* contents)
{
    if (contents && hasTitle(*contents))
        return contents;
    const _Slide* neighbour = presentation.slides().item(std::max(position, 1));
    const _Master* master = neighbour ? neighbour->master() : nullptr;
    return master ? master->layoutByCode(LayoutTitleOnly) : nullptr;
}

HRESULT replaceSlideShapes(_Slide& source, _Slide& destination, bool keepFormatting)
{
    // Emptied first, so that the copies aren't removed along with the old shapes.
    if (const HRESULT code = destination.shapes().range().remove(); failed(code))
        return code;
    return source.shapes().range().copyTo(destination, keepFormatting ? ShapeRange::KeepLook : ShapeRange::TargetLook,
                                          nullptr);
}

HRESULT tagSourceFormatApply(_Slide& slide, bool usesSourceFormat)
{
    HRESULT code = S_OK;
    visitSlideShapeTree(slide, [&](Shape& shape) {
        KBeautifyShapeUnit unit(&shape);
        if (unit.isBeautifyUnit() && !unit.diagramGroupCode().isEmpty())
            code = shape.tags().add(TagKey::unitUseSourceFormat, usesSourceFormat ? "1" : "0");
        // Ends the walk at the first failure; a later shape would otherwise overwrite its code.
        return succeeded(code);
    });
    return code;
}

HRESULT copySlidesIn(_Presentation& target, int position, _Presentation& source, const NewSlidesChoice& choice,
                     SlideRange& inserted)
{
    const SlideRange sources = source.slides().range(choice.slides);
    if (sources.count() == 0)
        return E_FAIL;
    // A position outside the presentation means its end: with 5 slides, both -1 and 9 become 5.
    if (const int count = target.slides().count(); position < 0 || position > count)
        position = count;
    HRESULT code = adaptSlideSize(&source, &target, choice.takesSize);
    // Changes the source's own slides before they are copied, so the new ones aren't hidden.
    if (succeeded(code) && choice.rebuilds)
        code = forEachSlide(sources, showInSlideShow);
    if (failed(code))
        return code;
    processSlideRangeShapes(sources);

    // The first slide decides for the whole range whether it is pasted.
    code = !choice.rebuilds || mustBePasted(*sources.item(1), choice.category)
               ? paste(target, position, sources, choice, inserted)
               : rebuild(target, position, sources, !choice.matchesDestination, inserted);
    if (failed(code))
        return code;
    // Also true for slides that had to be pasted although a rebuild was chosen.
    const bool keepsLook = choice.rebuilds && !choice.matchesDestination;
    return forEachSlide(inserted, [&](_Slide& slide) { return tagSourceFormatApply(slide, keepsLook); });
}

HRESULT insertSlideRange(_Presentation& target, int position, _Presentation& source, const NewSlidesChoice& choice,
                         SlideRange* inserted)
{
    // Read before anything is inserted, since the section shown may be another one afterwards.
    const int shownSection = target.sections().current();
    SlideRange slides;
    HRESULT code = copySlidesIn(target, position, source, choice, slides);
    if (succeeded(code))
        code = settleInsertedSlides(target, shownSection, slides);
    if (succeeded(code) && inserted)
        *inserted = slides;
    return code;
}

HRESULT settleInsertedSlides(_Presentation& target, int shownSection, SlideRange& slides)
{
    HRESULT code = forEachSlide(slides, addLayoutHeadersFooters);
    // The number of slides before the first new one, read from where it stands now. The range must
    // not be empty.
    if (succeeded(code))
        code = keepSlidesInCurrentSection(target, slides.item(1)->index() - 1, shownSection, slides);
    if (failed(code))
        return code;
    slides.select();
    return S_OK;
}

HRESULT KBeautifyOperations::insertSlidesFromFile(_Presentation& presentation, int position,
                                                  const NewSlidesChoice& choice, SlideRange* inserted)
{
    // Keeps the source open until the insertion is done, as the slides are read from it.
    const OpenFreePresentationFileHelper file(choice.path, choice.password);
    _Presentation* source = file.GetPresentation();
    return source ? insertSlideRange(presentation, position, *source, choice, inserted) : E_FAIL;
}

HRESULT ZenPandoInterface::insertSlidesFromFile(_Presentation& presentation, const QString& path, int position)
{
    // The temporary helper lives until the end of the whole expression, so the source is still
    // there while its slides are copied. Storing just the pointer first would lose it.
    return insertAllSlides(presentation, position, OpenFreePresentationFileHelper(path).GetPresentation());
}

HRESULT ZenPandoInterface::insertSlidesFromStream(_Presentation& presentation, const QByteArray& bytes, int position)
{
    // Here too the helper must outlast the call that uses its presentation.
    return insertAllSlides(presentation, position, OpenFreePresentationFileHelper(bytes).GetPresentation());
}
