/*
 * Moves a slide into a theme's design. `applyTemplateSlide` keeps the slide's arrangement and
 * changes the layout beneath it, while `applyTemplateSlideOfKind` lays it out anew after a
 * template page, or only swaps the design if the page has no kind. Both note the slide in a
 * `SlideMemory` before touching it, show its hidden ornaments, do the layout work and end in
 * `finishSlide`, which recolours, refits the texts and settles that memory. The
 * `TemplateApplyContext` carries state from slide to slide: colours noted earlier, opened contents
 * templates and whether the design has its colour scheme. A failed step usually ends the run with
 * its code, and what earlier steps changed stays changed.
 */
#include "zenpando/theme/template/slide/template_slide.h"
#include "zenpando/beautify/apply/memory/covers/room_below_title.h"

#include "host/document/design.h"
#include "host/document/pagescale.h"
#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/apply/deck/section_numbers.h"
#include "zenpando/beautify/apply/memory/grounds/sheets.h"
#include "zenpando/beautify/apply/memory/moved_aside.h"
#include "zenpando/beautify/apply/memory/words/hidden_texts.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/document/base/kdoceditguard.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/designs/layoutkinds.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/units/unit_tags.h"
#include "zenpando/theme/changetheme/apply/theme_parts.h"
#include "zenpando/theme/colour/changethemecolor.h"
#include "zenpando/theme/template/shapes/placeholder_objects.h"
#include "zenpando/theme/template/slide/agenda_entries.h"
#include "zenpando/theme/template/slide/bands.h"
#include "zenpando/theme/template/slide/contents_diagram.h"
#include "zenpando/theme/template/slide/drawings.h"
#include "zenpando/theme/template/slide/leftovers.h"
#include "zenpando/theme/template/slide/lines_above_title.h"
#include "zenpando/theme/template/slide/mirrored_places.h"
#include "zenpando/theme/template/slide/ornaments.h"
#include "zenpando/theme/template/slide/picture_room.h"
#include "zenpando/theme/template/slide/placeholder_passes.h"
#include "zenpando/theme/template/slide/shape_passes.h"
#include "zenpando/theme/template/slide/text_fitting.h"
#include "zenpando/theme/template/slide/title_place.h"
#include "zenpando/theme/template/standard_layouts.h"
#include "zenpando/theme/template/themetemplateoptions.h"

using namespace BEAUTIFYDOCUMENT;

namespace theme_template
{

namespace
{

const QString textKind = QStringLiteral("text");
const QString contentsKind = QStringLiteral("contents");
const QString applyTime = QStringLiteral("apply_theme_time");

// Without options the shared defaults count, so callers never have to test for null.
const ThemeTemplateOptions& optionsOf(const SlideApplyExtras& extras)
{
    static const ThemeTemplateOptions defaults;
    return extras.options ? *extras.options : defaults;
}

// Only ever sets the flag, so several passes can report into one outcome without wiping out each
// other's answer.
void noteRemoval(const SlideApplyExtras& extras, bool hasRemoved)
{
    if (extras.outcome && hasRemoved)
        extras.outcome->removedFlag = true;
}

// Colours of its own were made for its old design.
HRESULT followDesignColors(_Slide& slide)
{
    const HRESULT code = slide.dropColorScheme();
    return failed(code) ? code : slide.dropColorMapping();
}

HRESULT takeLayout(_Slide& slide, CustomLayout& layout)
{
    const HRESULT code = setSlideLayout(slide, layout);
    return failed(code) ? code : followDesignColors(slide);
}

HRESULT takeDesign(_Slide& slide, Design& design)
{
    // A slide already in the design keeps its layout and also any colours of its own, since
    // `followDesignColors` isn't reached.
    if (slide.design() == &design)
        return S_OK;
    const CustomLayout* own = slide.layout();
    // The new layout is sought by the old one's name, then by its kind, and last comes the
    // title-only one, which is made if the design lacks it. A slide without a layout goes straight
    // to the last.
    CustomLayout* layout = own ? design.master().layoutByName(own->name()) : nullptr;
    if (!layout && own) {
        // Layouts that hosts have no code for share theirs with others.
        const int kind = own->code() == LayoutObject ? int(LayoutKind::TitleAndContent) : own->code();
        layout = design.master().layoutByName(layoutNameOfType(kind));
    }
    if (!layout && failed(getOrCreateLayout(design, LayoutTitleOnly, &layout)))
        return E_FAIL;
    const HRESULT code = slide.setLayoutOnly(*layout);
    return failed(code) ? code : followDesignColors(slide);
}

HRESULT copyTextSlideTags(const TemplateApplyContext& context, _Slide& slide)
{
    // A template without a text slide is no failure; the slide then keeps the tags it has.
    _Slide* model = findSlideOfType(context.templatePresentation, textKind);
    return model ? copySlideTags(&slide, model, false) : S_OK;
}

void writeThemeTags(const TemplateApplyContext& context, _Slide& slide, const QString& kind)
{
    // Id and name replace what an earlier theme wrote, but only if the template gives them. The
    // slide type below is written only where there is none, so a known type outlives the change of
    // theme.
    for (const auto& [key, tag] : {std::pair("id", TagKey::slideThemeId), std::pair("name", TagKey::slideThemeName)})
        if (context.templateInfo.contains(key))
            slide.tags().add(tag, context.templateInfo.value(key).toString());
    if (!slide.tags().contains(TagKey::slideType))
        slide.tags().add(TagKey::slideType, kind);
}

bool applyTemplateColorScheme(const QVariantMap& data, Design& design)
{
    constexpr int schemeSize = 12;
    QVector<QColor> colors;
    ThemeTelemetryPairs unreported;
    // The order matters: the design is touched only once the colours have been read and are
    // exactly twelve.
    return parseThemeColorList(data, &colors) && colors.size() == schemeSize &&
           applyThemeColorData(data, &design, unreported, theme_color::PagesInUse::WholeMaster);
}

SlideMemory remember(TemplateApplyContext& context, _Slide& slide, int touchesBesideColors)
{
    // Colours noted earlier are moved out of the context, so they serve one call; otherwise they
    // are read now. The other touches are always noted at this moment, so call this before
    // anything on the slide changes.
    auto known = context.colorsBefore.extract(slide.id());
    SlideMemory before = known ? std::move(known.mapped()) : SlideMemory(slide, SlideMemory::Colors);
    before.add(touchesBesideColors);
    return before;
}

void recolor(_Slide& slide, const SlideApplyExtras& extras)
{
    const ScopedDurationTimer timer(extras.durations, QStringLiteral("change_theme_color_time"));
    const ThemeTemplateOptions& options = optionsOf(extras);
    const UpdateThemeColorParams params{options.applyType, options.isApplyResourceDgm, options.targetChartTypes};
    theme_color::ChangeThemeColor().updateThemeColor(&slide, true, &params);
}

// The order counts. The design gets its scheme before the slide is recoloured by it, and texts are
// refitted before bands and overlaps are looked at, since refitting may change the room they take.
// `feet` stays empty for slides laid out anew.
HRESULT finishSlide(TemplateApplyContext& context, _Slide& slide, Design& design, const SlideApplyExtras& extras,
                    SlideMemory& before, const TextFeet& feet = {})
{
    // Done once for all slides of a context. If it fails, the flag stays false and the next slide
    // tries again.
    if (!context.colorSchemeApplied)
        context.colorSchemeApplied = applyTemplateColorScheme(context.templateData, design);
    if (design.master().colorMapping() == drawing::SchemeColorMapping::dark())
        if (const HRESULT code = darkenSheets(slide); failed(code))
            return code;
    recolor(slide, extras);
    refitTexts(slide, feet);
    keepOffBands(slide);
    // The overlap is looked for only if somebody wants the outcome.
    if (extras.outcome && hasOverlappedPlaceholder(slide))
        extras.outcome->overlapFlag = true;
    const HRESULT code = before.settle([&] { return hideOrnamentsInTheWay(slide); });
    return failed(code) ? code : hideOrnamentsInTheWay(slide); // drawings may have got papers that touch others
}

HRESULT findTextLayout(_Slide& slide, Design& design, const QString& name, CustomLayout** layout)
{
    *layout = design.master().layoutByName(name);
    if (*layout)
        return S_OK;
    // The blank layout that steps in has no places for objects, so they are released from theirs
    // first.
    const HRESULT code = detachPlaceholderObjects(slide);
    return failed(code) ? code : getOrCreateLayout(design, LayoutBlank, layout);
}

HRESULT changeTextLayout(_Slide& slide, Design& design, const ThemeTemplateOptions& options)
{
    // Has to be read before `takeLayout`, which gives the slide another layout.
    const QString name = slideLayoutName(slide);
    CustomLayout* layout = nullptr;
    if (const HRESULT code = findTextLayout(slide, design, name, &layout); failed(code))
        return code;

    // Its third shape is the place that its text has left, not a picture that a former theme let it keep.
    const bool isPlain = isPlainTitleContentSlide(slide, name) && hasEmptyObjectPlaceholder(slide);
    // Slides made from a template and slides of the user's own each have their option for whether
    // the title goes where the layout wants it.
    const bool titleFollows =
        isRealTemplateSlide(slide) ? options.isquarxtemplatefollowslayout : options.isusertemplatefollowslayout;
    // The title and the frames of the objects are noted while the old layout still holds; after
    // `takeLayout` their old places could no longer be read.
    const std::optional<TitleNote> title = noteTitle(slide);
    std::vector<QRectF> objectFrames;
    // A plain slide lets its body follow the new layout. On others the objects are detached, so
    // that the layout can't move them, and get their frames back afterwards.
    if (!isPlain)
        detachObjectPlaceholders(slide, objectFrames);
    if (const HRESULT code = takeLayout(slide, *layout); failed(code))
        return code;

    if (isPlain)
        moveSimpleBodyText(slide);
    else
        restoreObjectGeometry(slide, objectFrames);
    cleanUpPlaceholders(slide);
    placeFooters(slide);
    return title ? placeTitle(slide, *title, isPlain || titleFollows) : S_OK;
}

HRESULT applyThroughEngine(_Slide& slide, _Presentation* source, Design& design, const TemplatePage& page)
{
    // The source is brought to the slide's size first, so that its places fit. Without a source
    // this fails like any other step, and an agenda then falls back on `applyContentsLayout`.
    if (!source || failed(spreadPresentation(*source, slide.size())))
        return E_FAIL;
    const KDocEditGuard edits(*source);
    // Holds until the function returns, so also while the examples are removed and the design is
    // taken.
    const KRecognitionStoreScope byTagsAlone(nullptr);
    // Taken before the layout comes: an example text already on the slide stays, one that the
    // template page brings and nothing fills goes.
    const QSet<QString> usersExamples = exampleUnitsOf(slide);
    const HRESULT code = KBeautifyOperations::instance().applyThemeLayoutToSlide(
        slide, *source, {kindBesidePictures(slide, *source, page.kind), page.sectionNumber, page.contentsItemCount});
    if (failed(code))
        return code;
    removeExampleTexts(slide, usersExamples);
    return takeDesign(slide, design);
}

_Presentation* contentsSource(TemplateApplyContext& context, const QString& key)
{
    if (key.isEmpty())
        return context.templatePresentation;
    // The first use of a key makes an empty entry, which then gets its path. Later agendas with
    // the same key share the opened file.
    slide_theme::TemplataData& file = context.contentsTemplates[key];
    if (file.isEmpty())
        file.setFilePath(key);
    return file.presentation();
}

// One list for any number of entries.
HRESULT applyContentsLayout(_Slide& slide, Design& design)
{
    // A master without a contents layout makes this fail, and the slide keeps the layout it has.
    CustomLayout* layout = design.master().layoutByName(layoutNameOfType(int(LayoutKind::Contents)));
    const HRESULT code = layout ? takeLayout(slide, *layout) : E_FAIL;
    if (failed(code))
        return code;
    copyLayoutPlaceholderTags(slide);
    return moveContentIntoPlaceholders(slide);
}

// An agenda that waits for its entries has nothing but their numbers, which would pass for them.
void dropNumbersOfEmptyEntries(_Slide& slide)
{
    // Numbers are only collected during the walk, and none is removed before every leaf has been
    // seen. A title with three counters loses all three; one more shape with other words, a
    // picture or a link, and nothing is removed.
    std::vector<Shape*> numbers;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        if (shape.hasLink() || leaf->isPicture() || leaf->hasTable() || leaf->hasChart() || leaf->hasSmartArt() ||
            leaf->isEmbeddedObject())
            return; // which can be the entries
        if (!leaf->hasText() || shape.isTitle() || isHeaderOrFooter(shape) ||
            isTitleUnitType(shape.tags().value(TagKey::unitType)))
            continue;
        if (!isCounter(leaf->textBody()->text().trimmed()))
            return;
        numbers.push_back(&shape);
    }
    for (Shape* number : numbers)
        number->remove();
}

HRESULT applyContentsPage(TemplateApplyContext& context, _Slide& slide, Design& design, const TemplatePage& page)
{
    dropNumbersOfEmptyEntries(slide);
    // The current entry and the diagram are noted before the engine rebuilds the page, and put
    // back by `markEntry` and `regroupContentsDiagram` at the end.
    const QString current = currentEntryOf(slide);
    ContentsDiagramState diagram{slide};
    recordContentsDiagram(diagram);
    HRESULT code = applyThroughEngine(slide, contentsSource(context, page.contentsKey), design, page);
    // If the fallback fails too, the steps below still run, so that the diagram is grouped again,
    // and the code is returned only at the end.
    if (failed(code))
        code = applyContentsLayout(slide, design);
    // For an agenda that goes on from another page: an offset of 4 makes its first item number 5.
    if (page.contentsOffset > 0)
        renumberSections(slide, page.contentsOffset);
    removePromptTextShapes(slide);
    markEntry(slide, current);
    dropTypedNumbers(slide);
    regroupContentsDiagram(diagram);
    return code;
}

HRESULT layOutAnew(TemplateApplyContext& context, _Slide& slide, Design& design, const TemplatePage& page,
                   const SlideApplyExtras& extras)
{
    const ScopedDurationTimer timer(extras.durations, applyTime);
    bringLeftoversBack(slide);
    if (const HRESULT removed = removeHiddenCopies(slide); failed(removed))
        return removed;
    if (page.kind != contentsKind) // whose entries need the room
        markDrawings(slide);
    // Taken once the hidden copies are gone, but before covering shapes are removed and the engine
    // moves the rest. The later steps compare the new page with it.
    const FormerContent former(slide);
    pinPlaceholderGeometry(slide);
    // Without the count check, so even a slide of one or two shapes loses its covering decoration.
    noteRemoval(extras, removeFullSlideDecorations(slide, false));
    noteRemoval(extras, removeFullSlidePictures(slide, false));
    const HRESULT code = page.kind == contentsKind
                             ? applyContentsPage(context, slide, design, page)
                             : applyThroughEngine(slide, context.templatePresentation, design, page);
    if (failed(code))
        return code;
    placeFooters(slide);
    mirrorPlaces(slide, former);
    // An agenda's texts are its entries, already settled by `applyContentsPage`, so joining
    // leftovers or sharing out the room is for other kinds only.
    if (page.kind != contentsKind) {
        joinLeftoverTexts(slide, former);
        if (const HRESULT removed = removeRepeatedNumber(slide, page.sectionNumber); failed(removed))
            return removed;
        shareRoomBelowTitle(slide);
        if (Shape* title = titleOf(slide))
            keepTypedLines(*title);
        keepLinesAboveTitle(slide, former);
    }
    moveLeftoversAside(slide, former);
    unmarkDrawings(slide);
    writeThemeTags(context, slide, page.kind);
    // Whether the master's shapes show is taken from the reference page; without one the slide
    // keeps its own setting.
    return page.referenceSlide ? slide.setDisplayMasterShapes(page.referenceSlide->displayMasterShapes()) : S_OK;
}

HRESULT takeDesignAsItIs(const TemplateApplyContext& context, _Slide& slide, Design& design,
                         const SlideApplyExtras& extras)
{
    const ScopedDurationTimer timer(extras.durations, applyTime);
    const HRESULT code = takeDesign(slide, design);
    return failed(code) ? code : copyTextSlideTags(context, slide);
}

HRESULT layOutText(const TemplateApplyContext& context, _Slide& slide, Design& design, const SlideApplyExtras& extras)
{
    const ScopedDurationTimer timer(extras.durations, applyTime);
    const ThemeTemplateOptions& options = optionsOf(extras);
    // Comes before the layout changes, while a patch can still be compared with the ground it was
    // made for.
    removeGroundPatches(slide);
    fitShapeTextToBoxes(slide);
    if (!options.keep_picture)
        noteRemoval(extras, removeFullSlidePictures(slide, true));
    // The check for few shapes applies only if an outcome is wanted, and what goes here isn't
    // noted in it.
    removeFullSlideDecorations(slide, extras.outcome != nullptr, options.keep_picture);

    HRESULT code = changeTextLayout(slide, design, options);
    if (succeeded(code))
        code = copyTextSlideTags(context, slide);
    // Only the first slide gets the theme's tags here. The text slide's tags were copied before,
    // so a type that came with them is not replaced.
    if (succeeded(code) && slide.index() == 1)
        writeThemeTags(context, slide, textKind);
    return code;
}

} // namespace

HRESULT applyTemplateSlide(TemplateApplyContext& context, _Slide& slide, Design& design, const SlideApplyExtras& extras)
{
    if (slide.isFree() || design.isFree())
        return E_FAIL;
    // Noted before the hidden ornaments are shown, so the memory holds the slide as it was handed
    // in.
    SlideMemory before = remember(context, slide, SlideMemory::Fonts | SlideMemory::Places);
    // Measured on the old layout, for `refitTexts` to use once the texts have moved.
    const TextFeet feet = textFeetOf(slide);
    HRESULT code = showHiddenOrnaments(slide);
    if (!failed(code))
        code = layOutText(context, slide, design, extras);
    return failed(code) ? code : finishSlide(context, slide, design, extras, before, feet);
}

HRESULT applyTemplateSlideOfKind(TemplateApplyContext& context, _Slide& slide, Design& design, const TemplatePage& page,
                                 const SlideApplyExtras& extras)
{
    // A design without layouts is turned down before anything on the slide has changed.
    if (slide.isFree() || design.isFree() || design.master().layoutCount() == 0)
        return E_FAIL;
    constexpr int asItIs = SlideMemory::Fonts | SlideMemory::Places;
    // Without a kind only fonts and places are noted, as for a text slide; laying out anew asks
    // for `Shapes` instead.
    SlideMemory before = remember(context, slide, page.kind.isEmpty() ? asItIs : SlideMemory::Shapes);
    HRESULT code = showHiddenOrnaments(slide);
    if (!failed(code))
        code = page.kind.isEmpty() ? takeDesignAsItIs(context, slide, design, extras)
                                   : layOutAnew(context, slide, design, page, extras);
    // Before drawings take their colours, which are for the bare page. `finishSlide` looks again, as texts may move.
    if (!failed(code))
        code = hideOrnamentsInTheWay(slide);
    return failed(code) ? code : finishSlide(context, slide, design, extras, before);
}

} // namespace theme_template
