/*
 * Keeps a slide's readable and visible traits through a change of its look, in two phases around
 * that change. First, records are taken from the slide, or from a former copy of it, and some
 * earlier adjustments are handed back on the slide itself. Then, after the change, the records are
 * played back in a fixed order: places, lines, things beside the words, colours, contrasts, texts.
 * Both phases share one set of optional records, in which an empty one means that its aspect needs
 * no care. Features elsewhere add steps of their own through two static lists, and changeLook runs
 * the whole sequence over many slides.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "zenpando/beautify/apply/memory/carried_effects.h"
#include "zenpando/beautify/apply/memory/colours/cards/crossed_bars.h"
#include "zenpando/beautify/apply/memory/colours/cards/equal_cards.h"
#include "zenpando/beautify/apply/memory/colours/cards/leading_boxes.h"
#include "zenpando/beautify/apply/memory/colours/cards/outgrown_cards.h"
#include "zenpando/beautify/apply/memory/colours/cards/quiet_cards.h"
#include "zenpando/beautify/apply/memory/colours/cards/raised_marks.h"
#include "zenpando/beautify/apply/memory/colours/cards/words_at_edges.h"
#include "zenpando/beautify/apply/memory/colours/cell_grounds.h"
#include "zenpando/beautify/apply/memory/colours/chart_contrasts.h"
#include "zenpando/beautify/apply/memory/colours/drawings/arrows_from_boxes.h"
#include "zenpando/beautify/apply/memory/colours/drawings/clear_parts.h"
#include "zenpando/beautify/apply/memory/colours/drawings/strong_forms.h"
#include "zenpando/beautify/apply/memory/colours/grey_cells.h"
#include "zenpando/beautify/apply/memory/colours/list_marks.h"
#include "zenpando/beautify/apply/memory/colours/marks_on_white.h"
#include "zenpando/beautify/apply/memory/colours/repeated_colors.h"
#include "zenpando/beautify/apply/memory/colours/speaking/speaking_colors.h"
#include "zenpando/beautify/apply/memory/colours/styled_tables.h"
#include "zenpando/beautify/apply/memory/colours/title_hues.h"
#include "zenpando/beautify/apply/memory/covers/cover_height.h"
#include "zenpando/beautify/apply/memory/covers/title_bar.h"
#include "zenpando/beautify/apply/memory/covers/torn_cover.h"
#include "zenpando/beautify/apply/memory/footers_in_place.h"
#include "zenpando/beautify/apply/memory/formerarrangement.h"
#include "zenpando/beautify/apply/memory/grounds/corner_ornaments.h"
#include "zenpando/beautify/apply/memory/grounds/covered_art.h"
#include "zenpando/beautify/apply/memory/grounds/edge_bands.h"
#include "zenpando/beautify/apply/memory/grounds/gauges.h"
#include "zenpando/beautify/apply/memory/grounds/layout_rules.h"
#include "zenpando/beautify/apply/memory/grounds/light_panels.h"
#include "zenpando/beautify/apply/memory/grounds/page_frames.h"
#include "zenpando/beautify/apply/memory/grounds/papers.h"
#include "zenpando/beautify/apply/memory/grounds/photos_at_bands.h"
#include "zenpando/beautify/apply/memory/grounds/quiet_art.h"
#include "zenpando/beautify/apply/memory/grounds/reversed_sheets.h"
#include "zenpando/beautify/apply/memory/grounds/soft_photos.h"
#include "zenpando/beautify/apply/memory/logos/keptlogos.h"
#include "zenpando/beautify/apply/memory/logos/logo_bands.h"
#include "zenpando/beautify/apply/memory/page_margins.h"
#include "zenpando/beautify/apply/memory/picture_edges.h"
#include "zenpando/beautify/apply/memory/tables_in_place.h"
#include "zenpando/beautify/apply/memory/theme_forms.h"
#include "zenpando/beautify/apply/memory/words/even_boxes.h"
#include "zenpando/beautify/apply/memory/words/fixed_width_texts.h"
#include "zenpando/beautify/apply/memory/words/formula_frames.h"
#include "zenpando/beautify/apply/memory/words/hidden_texts.h"
#include "zenpando/beautify/apply/memory/words/kept_lines.h"
#include "zenpando/beautify/apply/memory/words/kept_placeholders.h"
#include "zenpando/beautify/apply/memory/words/label_lines.h"
#include "zenpando/beautify/apply/memory/words/lent_margins.h"
#include "zenpando/beautify/apply/memory/words/level_columns.h"
#include "zenpando/beautify/apply/memory/words/mark_widths.h"
#include "zenpando/beautify/apply/memory/words/marks_beside.h"
#include "zenpando/beautify/apply/memory/words/reading_directions.h"
#include "zenpando/beautify/apply/memory/words/slanted_texts.h"
#include "zenpando/beautify/apply/memory/words/tabbed_columns.h"
#include "zenpando/beautify/apply/memory/words/text_places.h"
#include "zenpando/beautify/apply/memory/words/texts_in_room.h"
#include "zenpando/beautify/apply/memory/words/tight_lines.h"
#include "zenpando/beautify/apply/memory/words/typed_blanks.h"
#include "zenpando/beautify/apply/memory/words/typed_gaps.h"
#include "zenpando/beautify/apply/memory/words/underlines.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/colours/color_names.h"
#include "zenpando/document/slides/colours/effect_colours.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/document/slides/visible_shapes.h"
#include "zenpando/theme/colour/alike_logos.h"
#include "zenpando/theme/colour/engine/pictures/light_cards.h"
#include "zenpando/theme/colour/object_papers.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"

#include <algorithm>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

using Steps = std::vector<HRESULT (*)(_Slide&)>;

// A local static is built on first use, so objects in other source files can add steps while the
// program's statics are still being set up, whichever file comes first. That order between files
// isn't fixed, so no step may count on running before or after one from another file.
static Steps& colorSteps()
{
    static Steps steps;
    return steps;
}

static Steps& lineSteps()
{
    static Steps steps;
    return steps;
}

// The first failure ends the run and is passed on; later steps are skipped. Success codes are not:
// a step that answers S_FALSE counts as done, and the whole still gives S_OK.
static HRESULT runAll(const Steps& steps, _Slide& slide)
{
    for (const auto step : steps)
        if (const HRESULT code = step(slide); failed(code))
            return code;
    return S_OK;
}

// Only the function pointer is kept, not the object, and nothing takes it out of the list again.
// Adding the same function twice makes it run twice for a slide.
SlideColorsItem::SlideColorsItem(HRESULT (*recolor)(_Slide& slide))
{
    colorSteps().push_back(recolor);
}

SlideLinesItem::SlideLinesItem(HRESULT (*follow)(_Slide& slide))
{
    lineSteps().push_back(follow);
}

// What is known of one slide between add and settle. Records that are made together are mostly
// checked through one of them, so a new one belongs in the group whose check covers it, or needs
// its own check when settling.
struct SlideMemory::Parts {
    // A reference, not a copy: the slide object has to outlive this memory, even where the slide
    // itself may have gone by the time of settling.
    _Slide& slide;
    _Slide* former;
    // The union of what all calls of add were given. Design first and Fonts later make 32 | 2 =
    // 34, and settling then sees both, while a single call of add looks at its own argument.
    int touches = 0;
    std::optional<FormerArrangement> arrangement;
    std::optional<LevelMarks> levels;
    std::optional<PageMargins> margins;
    std::optional<CoverHeight> height;
    std::optional<TornCover> cover;
    std::optional<TitleBar> bar;
    std::optional<SlantedTexts> slanted;
    std::optional<FormulaFrames> formulas;
    std::optional<FixedWidthTexts> code;
    std::optional<EdgeBands> bands;
    std::optional<PhotosAtBands> photos;
    std::optional<LayoutRules> rules;
    std::optional<SoftPhotos> softPhotos;
    std::optional<ReversedSheet> reversed;
    std::optional<QuietArt> art;
    std::optional<CornerOrnaments> corners;
    std::optional<CoveredArt> covered;
    std::optional<CarriedEffects> effects;
    std::optional<TextPlaces> places;
    std::optional<TextsInRoom> room;
    std::optional<TightLines> lines;
    std::optional<KeptLines> breaks;
    std::optional<LabelLines> titles;
    std::optional<MarkWidths> markWidths;
    std::optional<TypedBlanks> blanks;
    std::optional<TypedGaps> gaps;
    std::optional<TabbedColumns> tabs;
    std::optional<Underlines> underlines;
    std::optional<EvenBoxes> boxes;
    std::optional<LevelColumns> columns;
    std::optional<TablesInPlace> tables;
    std::optional<KeptPlaceholders> placeholders;
    std::optional<ReadingDirections> directions;
    std::optional<KeptLogos> logos;
    std::optional<HiddenTexts> hidden;
    std::optional<FootersInPlace> footers;
    std::optional<PictureEdges> edges;
    std::optional<ThemeForms> forms;
    std::optional<SpeakingColors> speaking;
    std::optional<ClearParts> clear;
    std::optional<StrongForms> strong;
    std::optional<ListMarks> marks;
    std::optional<ChartContrasts> charts;
    std::optional<GreyCells> cells;
    std::optional<CellGrounds> heads;
    std::optional<StyledTables> styled;
    std::optional<QuietCards> cards;
    std::optional<EqualCards> equalCards;
    std::optional<LeadingBoxes> leading;
    std::optional<RaisedMarks> raised;
    std::optional<ArrowsFromBoxes> arrows;
    std::optional<PageFrame> frame;
    std::optional<ShapeContrasts> shapes;
    std::optional<QColor> page; // on an average, as it was painted
    // Made with Colors, and with Scheme just where the slide has a logo or a picture in accents.
    // It can therefore be empty while the other colour records are there, and is checked on its
    // own.
    std::optional<theme_color::DrawingContrasts> drawings;
    // Stands for the whole group from rememberColors: settle goes on to colours, contrasts and
    // texts only if this is set. Those three use the group's other members without checking them.
    std::optional<TextContrasts> texts;
    std::optional<TitleHues> titleHues;
    std::optional<ReturningEffects> returning;
    // Compared with the theme's colours when settling. Left empty where there is a former slide,
    // so that the comparison finds a difference and the added colour steps run.
    QVector<QColor> theme; // none where the slide may have changed already

    void rememberLetters(_Slide& before);
    void rememberLook(_Slide& before);
    void rememberColors(_Slide& before);

    HRESULT settlePlaces(); // of what the change has moved
    HRESULT settleLines();
    HRESULT settleBesideWords(); // logos, footers, bands
    HRESULT settleColors();
    HRESULT settleContrasts();
    HRESULT settleTexts();
};

// The records are taken right here, which may already alter the slide, so this has to stand before
// the change and inside a step that can be undone.
SlideMemory::SlideMemory(_Slide& slide, int touches, _Slide* former)
    : m_parts(new Parts{.slide = slide, .former = former})
{
    add(touches);
}

// Defined here and not in the header, since unique_ptr needs the complete Parts to delete it. The
// move is what lets these stand in a vector, as in changeLook; one that has been moved from holds
// no parts and can't be used again.
SlideMemory::SlideMemory(SlideMemory&&) noexcept = default;
SlideMemory::~SlideMemory() = default;

// Takes the ground behind a rectangle of the slide's full size, with nothing but the page itself
// counted. The result can be empty, so callers need an answer for a page whose colour isn't known.
static std::optional<QColor> paintedPageOf(_Slide& slide)
{
    return SlideGrounds(slide, SlideGrounds::PageAlone).behind({QPointF(), slide.size()});
}

// The order matters because before and slide may be the same object: what giveBack undoes on the
// slide must have been recorded first. Tight lines are recorded just above their giveBack, while
// kept lines and label lines were recorded by add before this call. Places come after all of
// these, so they are taken from the slide without those adjustments.
void SlideMemory::Parts::rememberLetters(_Slide& before)
{
    lines.emplace(before);
    TightLines::giveBack(slide);
    columns.emplace(before);
    KeptLines::giveBack(slide);
    LabelLines::giveBack(slide);
    returnLentMargins(slide);
    places.emplace(before);
    // The tables were first recorded by add, perhaps in an earlier call for Design, when the texts
    // still had their old faces. The new record describes the slide as it is now but takes its
    // sizes from that first one. *tables is set here because Fonts, which leads to this method,
    // also fills that group.
    TablesInPlace present(before);
    present.takeSizesFrom(*tables);
    tables = present;
}

// Logos come before drawings, whose record asks them for the grounds of their marks. Footers are
// filled along with logos too, which lets settleBesideWords pass *footers on after checking logos
// alone.
void SlideMemory::Parts::rememberLook(_Slide& before)
{
    placeholders.emplace(before);
    directions.emplace(before);
    logos.emplace(before);
    corners.emplace(before);
    hidden.emplace(before);
    footers.emplace(before);
    edges.emplace(before);
    bringGauges(before, slide);
    rules.emplace(before);
    forms.emplace(before);
    bar.emplace(before);
    marks.emplace(before);
    drawings.emplace(before, logos->groundsOfMarks());
}

void SlideMemory::Parts::rememberColors(_Slide& before)
{
    softPhotos.emplace(before);
    reversed.emplace(before);
    art.emplace(before);
    covered.emplace(before);
    shapes.emplace(before);
    // The colour that the shapes' record knows wins; the painted page is the fallback. It may
    // still end up empty, and then the test for darkened pages in settleContrasts is skipped.
    page = shapes->page() ? QColor(*shapes->page()) : paintedPageOf(before);
    texts.emplace(before);
    titleHues.emplace(before);
    returning.emplace(before);
    // Read once and shared by the records below that compare things on the slide, so that they all
    // start from the same state, before any colours are given back.
    const std::vector<colored::Thing> seen = colored::thingsOf(before, before.themeAgent().interpreter());
    charts.emplace(before, seen);
    cells.emplace(before);
    heads.emplace(before);
    styled.emplace(before);
    cards.emplace(before);
    equalCards.emplace(seen);
    leading.emplace(before, seen);
    raised.emplace(seen);
    arrows.emplace(seen);
    frame.emplace(before);
    clear.emplace(before, seen);
    strong.emplace(before);
    // Hides the member of the same name, which holds tight lines. The strengths have to be
    // measured before returnOwnColors changes the slide, as before may be that same slide; they
    // are then moved into the speaking colours.
    LineStrengths lines(before);
    returnOwnColors(slide); // in which dark lines may be lost on the page of the last look
    // The records of grey cells, cell grounds and styled tables are made above. Giving back any
    // earlier would lose what they are to remember, wherever there is no former slide.
    GreyCells::giveBack(slide);
    CellGrounds::giveBack(slide);
    StyledTables::giveBack(slide);
    speaking.emplace(slide, before, std::move(lines));
    SoftPhotos::giveBack(slide);
}

// May be called more than once. Groups with a check for an empty member keep their first record,
// so a later call doesn't overwrite the state before the change with one from the middle of it.
// Letters, look and colours have no such check and are recorded anew by each call that names them.
void SlideMemory::add(int touches)
{
    _Slide& slide = m_parts->slide;
    _Slide* former = m_parts->former;
    _Slide& before = former ? *former : slide;
    m_parts->touches |= touches;
    // Compares for equality and doesn't test a bit: a change of the scheme alone skips these, but
    // Scheme with Fonts, 16 | 2 = 18, records them. Blanks stand for the whole group here and in
    // settleLines.
    if (touches != Scheme && !m_parts->blanks) {
        m_parts->markWidths.emplace(before);
        m_parts->blanks.emplace(before);
        m_parts->gaps.emplace(before);
        m_parts->tabs.emplace(before);
        m_parts->underlines.emplace(before);
        m_parts->boxes.emplace(before);
    }
    if (touches & (Places | Design) && !m_parts->arrangement) {
        m_parts->arrangement.emplace(before);
        m_parts->levels.emplace(before);
    }
    if (touches & Design && !m_parts->margins)
        m_parts->margins.emplace(before);
    // Bands stand for the group. Since Design fills it, settlePlaces can use the cover without a
    // check once it has seen Design.
    if (touches & (Places | Design) && !m_parts->bands) {
        m_parts->bands.emplace(before);
        m_parts->photos.emplace(before);
        m_parts->height.emplace(before);
        m_parts->slanted.emplace(before);
        m_parts->formulas.emplace(before);
        m_parts->code.emplace(before);
        m_parts->cover.emplace(before);
    }
    // A theme gives texts other faces before it comes to their slide.
    if (touches & (Fonts | Design) && !m_parts->breaks) {
        m_parts->breaks.emplace(before);
        m_parts->room.emplace(before);
        m_parts->titles.emplace(before);
        m_parts->tables.emplace(before);
    }
    if (touches & Fonts)
        m_parts->rememberLetters(before);
    // Colors takes the full look. Scheme alone looks through the leaves first and makes the
    // drawings' record only where a logo or a picture in accents is found, which spares other
    // slides the painting. With both bits set, the first branch covers it.
    if (touches & Colors) {
        nameLightPanels(slide, before);
        m_parts->rememberLook(before);
    } else if (touches & Scheme &&
               std::ranges::any_of(collectSlideShapes(before.shapes(), Collect::Leaves), [](const auto* leaf) {
                   return isLogo(leaf->api()) || theme_color::isPictureInAccents(leaf->api());
               })) {
        m_parts->drawings.emplace(before); // which has to paint it
    }
    if (touches & (Colors | Scheme)) {
        m_parts->rememberColors(before);
        if (touches & Colors) {
            // Comes after the edges and colours have been recorded, as it alters the slide they
            // may have been read from.
            PictureEdges::takeAway(slide);
            joinEqualAccents(slide, before); // by the names that the user's own colours have
            const drawing::SchemeColorInterpreter theme = before.themeAgent().interpreter();
            for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
                followTextColor(leaf->api(), theme);
        }
        if (!former)
            m_parts->theme = themeColorsOfModel(&slide);
    }
    // New shapes replace the old ones, so positions remembered for the old ones are dropped, even
    // if this same call or an earlier one has just recorded them. Settling then leaves out
    // arrangement, levels and margins. Where both bits are set, Items decides the kind of effects.
    if (touches & (Shapes | Items)) {
        m_parts->effects.emplace(slide, former,
                                 touches & Items ? CarriedEffects::OtherItems : CarriedEffects::OtherDesign);
        m_parts->arrangement.reset();
        m_parts->levels.reset();
        m_parts->margins.reset();
    }
}

HRESULT SlideMemory::Parts::settlePlaces()
{
    if (effects)
        effects->restore();
    if (directions)
        directions->keep(slide);
    if (code)
        if (const HRESULT kept = code->keep(slide); failed(kept))
            return kept;
    if (gaps)
        gaps->keep(slide);
    // Exactly Fonts and nothing else takes the first way. Any further bit, such as Fonts with
    // Colors, 2 | 1 = 3, leads to the plain keep.
    if (places && touches == Fonts)
        places->keepInOtherLetters(slide);
    else if (places)
        places->keep(slide);
    if (arrangement) {
        // For Design, the slide's own arrangement comes back only where there is room, and not if
        // the cover takes the new layout. If that doesn't happen, or without Design, bringBack is
        // tried. Whichever succeeds has moved shapes, so the places are kept once more.
        const bool isBack = touches & Design && !cover->takeLayout(slide) && arrangement->bringBackInRoom(slide);
        if ((isBack || arrangement->bringBack(slide)) && places)
            places->keep(slide);
        arrangement->keepSizes(slide);
    }
    if (slanted)
        slanted->straighten(slide);
    return formulas ? formulas->keep(slide) : S_OK;
}

HRESULT SlideMemory::Parts::settleLines()
{
    if (room)
        room->keep(slide);
    if (lines)
        lines->keep(slide);
    if (breaks)
        breaks->keep(slide);
    if (titles)
        titles->keep(slide);
    if (blanks) {
        blanks->keepUnseen(slide);
        blanks->keepPlaces(slide);
        markWidths->keep(slide);
        tabs->keep(slide);
        // Done a second time, after settlePlaces, because the steps since then have worked on the
        // lines in which the gaps stand.
        gaps->keep(slide);
    }
    if (columns)
        columns->keep(slide);
    if (boxes)
        boxes->keep(slide);
    // The record exists for Design alone as well, where it merely waits for a later add with
    // Fonts; without Fonts there is nothing to keep.
    if (tables && touches & Fonts)
        if (const HRESULT code = tables->keep(slide); failed(code))
            return code;
    if (underlines)
        underlines->keep(slide);
    // Places are recorded for Fonts only, so the added line steps run just when letters may have
    // changed. They come last and find the lines as the steps above leave them.
    if (places)
        if (const HRESULT code = runAll(lineSteps(), slide); failed(code))
            return code;
    return S_OK;
}

HRESULT SlideMemory::Parts::settleBesideWords()
{
    if (corners)
        if (const HRESULT code = corners->giveWay(slide); failed(code))
            return code;
    if (levels)
        levels->follow(slide);
    if (logos)
        logos->restore(slide, *footers);
    if (hidden)
        hidden->keep(slide);
    if (footers)
        footers->keep(slide);
    if (bands)
        bands->keepOff(slide);
    if (photos)
        if (const HRESULT code = photos->keep(slide); failed(code))
            return code;
    if (touches & Colors)
        if (const HRESULT code = removeNeedlessGauges(slide); failed(code))
            return code;
    if (height)
        height->keep(slide);
    if (margins)
        margins->widen(slide);
    if (logos)
        logos->keepMarksAtQuotes(slide);
    return rules ? rules->bring(slide) : S_OK;
}

// Relies on the whole colour group being there. Members from rememberLook are still checked, since
// they are missing when only the scheme changes.
HRESULT SlideMemory::Parts::settleColors()
{
    if (const HRESULT code = reversed->keep(slide); failed(code))
        return code;
    if (const HRESULT code = softPhotos->keepPageLight(slide); failed(code))
        return code;
    if (forms)
        forms->keep(slide);
    if (touches & Colors && arePapersSeen(slide, shapes->page()))
        if (const HRESULT code = colorPapers(slide); failed(code))
            return code;
    // Skipped when the theme has the same colours as before. With a former slide the remembered
    // list is empty and differs from any theme that has colours, so the steps run.
    if (themeColorsOfModel(&slide) != theme)
        if (const HRESULT code = runAll(colorSteps(), slide); failed(code))
            return code;
    if (const HRESULT code = art->keep(slide); failed(code))
        return code;
    if (const HRESULT code = covered->keep(slide); failed(code))
        return code;
    speaking->keep(slide);
    if (marks) {
        HRESULT code = marks->follow(slide);
        if (succeeded(code))
            code = clearWhiteOfMarks(slide);
        if (failed(code))
            return code;
    }
    // Needs what speaking has kept, so it can't move above speaking->keep.
    charts->keep(slide, speaking->kept());
    if (const HRESULT code = styled->keep(slide); failed(code))
        return code;
    if (const HRESULT code = cells->follow(slide); failed(code))
        return code;
    if (const HRESULT code = heads->keep(slide); failed(code))
        return code;
    return S_OK;
}

HRESULT SlideMemory::Parts::settleContrasts()
{
    theme_color::layPapersBehindObjects(slide);
    if (const HRESULT code = frame->keep(slide); failed(code))
        return code;
    if (drawings && touches & Colors)
        drawings->turnDrawingsBelowOthers(slide);
    if (const HRESULT code = keepShapesVisible(slide, *shapes); failed(code))
        return code;
    if (const HRESULT code = darkenBandsOfLogos(slide); failed(code))
        return code;
    // Filled only for Colors; a change of the scheme alone cares for logos and leaves this empty.
    // The cards go behind these shapes further down, after the picture edges have been settled.
    std::vector<Shape*> onCards;
    if (drawings && touches & Colors)
        onCards = drawings->keepVisible(slide);
    else if (drawings)
        drawings->keepLogosVisible(slide);
    if (const HRESULT code = cards->keep(slide); failed(code))
        return code;
    charts->keepFellows(slide);
    if (const HRESULT code = speaking->keepSignals(slide); failed(code))
        return code;
    if (const HRESULT code = clear->keep(slide); failed(code))
        return code;
    if (const HRESULT code = leading->keep(slide); failed(code))
        return code;
    if (const HRESULT code = arrows->keep(slide); failed(code))
        return code;
    if (const HRESULT code = equalCards->keep(slide); failed(code))
        return code;
    if (const HRESULT code = strong->keep(slide); failed(code))
        return code;
    if (const HRESULT code = raised->keep(slide); failed(code))
        return code;
    if (const HRESULT code = speaking->keepFigures(slide); failed(code))
        return code;
    if (const HRESULT code = speaking->keepSamples(slide); failed(code))
        return code;
    speaking->keepLabels(slide);
    // Laid a second time, as the steps since the first have changed colours and drawings on which
    // the papers depend.
    theme_color::layPapersBehindObjects(slide);
    if (edges)
        edges->keep(slide);
    theme_color::layCardsBehind(onCards); // on which edges needn't be seen
    if (footers)
        footers->keepInSight(slide);
    if (touches & Colors && isPageDark(slide))
        moveWordsOntoAreas(slide);
    // For a page that was light and is now dark. If the shapes' record had no page colour, the
    // painted page must be dark too, and one that can't be told counts as white, so nothing is
    // darkened.
    if (page && !isDarkColor(*page) && isPageDark(slide) &&
        (shapes->page() || isDarkColor(paintedPageOf(slide).value_or(Qt::white))))
        darkenCrossedBars(slide);
    return S_OK;
}

// Runs last because the words are judged against the grounds, cards and drawings that the steps
// before have settled. A failure is carried along in code and skips most later steps, and is
// returned at the end.
HRESULT SlideMemory::Parts::settleTexts()
{
    titleHues->keep(slide);
    speaking->keepOddWords(slide);
    HRESULT code = growCardsToWords(slide);
    if (succeeded(code))
        code = keepTextsReadable(slide, *texts);
    if (succeeded(code) && logos)
        code = KeptLogos::keepWordsReadable(slide);
    if (succeeded(code))
        code = speaking->keepLabelledLines(slide);
    // Not tied to code, unlike its neighbours: it runs after a failure as well, and that failure
    // is still returned.
    keepFootersQuiet(slide, *texts);
    if (succeeded(code))
        code = keepMarksLikeWords(slide, *shapes);
    if (succeeded(code) && placeholders)
        code = placeholders->restore(slide);
    if (succeeded(code) && placeholders)
        placeholders->clearOfArt(slide);
    if (succeeded(code))
        code = keepAwaitedTextsReadable(slide);
    if (succeeded(code) && bar)
        code = bar->follow(slide);
    return failed(code) ? code : returning->renew(slide);
}

// Each stage builds on the one before, and the first failure ends the sequence. An empty
// clearBehind is passed over. Without colour records the work ends after the footers, with the
// code reached so far.
HRESULT SlideMemory::settle(const std::function<HRESULT()>& clearBehind)
{
    if (m_parts->slide.isFree())
        return S_FALSE;
    HRESULT code = m_parts->settlePlaces();
    if (succeeded(code))
        code = m_parts->settleLines();
    if (succeeded(code))
        code = m_parts->settleBesideWords();
    if (succeeded(code) && clearBehind)
        code = clearBehind();
    if (succeeded(code) && m_parts->footers)
        m_parts->footers->keepOffNewArt(m_parts->slide);
    if (failed(code) || !m_parts->texts)
        return code;
    code = m_parts->settleColors();
    if (succeeded(code))
        code = m_parts->settleContrasts();
    return failed(code) ? code : m_parts->settleTexts();
}

// Repeats just the pair of steps from settleContrasts that keeps drawings visible and lays cards
// behind them. Does nothing without a drawings' record or for a slide that has gone.
void SlideMemory::keepDrawingsVisible() const
{
    if (m_parts->drawings && !m_parts->slide.isFree())
        theme_color::layCardsBehind(m_parts->drawings->keepVisible(m_parts->slide));
}

// Remembers all slides, calls change once for all of them, then settles each. All memories must
// exist before change, since a shared design alters every slide at once. Nothing here undoes what
// was done when it ends early, and remembering may already have altered slides, so an error or
// E_ABORT leaves that to the caller's step.
HRESULT changeLook(const std::vector<_Slide*>& slides, int touches, const std::function<HRESULT()>& change,
                   const std::function<bool(double)>& goesOn, _Slide* former)
{
    // Remembering is the first half of the share and settling the second. With 4 slides, two
    // remembered give 2 / 8 = 0.25, and the first one settled gives 5 / 8 = 0.625. An empty goesOn
    // never stops.
    const auto isStopped = [&](size_t done) { return goesOn && !goesOn(double(done) / (2.0 * double(slides.size()))); };
    const bool hasOtherColors = touches & (SlideMemory::Colors | SlideMemory::Scheme);
    // Read before the memories are made, because their constructors may already give colours back
    // on the slides.
    const RepeatedColors repeated(hasOtherColors ? slides : std::vector<_Slide*>());
    std::vector<SlideMemory> before;
    before.reserve(slides.size());
    for (_Slide* slide : slides) {
        before.emplace_back(*slide, touches, former);
        if (isStopped(before.size()))
            return E_ABORT;
    }
    const HeadlineColor headlines(touches == SlideMemory::Scheme ? slides : std::vector<_Slide*>());
    HRESULT code = change();
    for (size_t i = 0; i < before.size() && !failed(code); ++i) {
        // S_FALSE from a slide that has gone is no failure, so the loop goes on to the next one,
        // and code keeps the answer of change.
        if (const HRESULT settled = before[i].settle(); failed(settled))
            code = settled;
        else if (isStopped(slides.size() + i + 1))
            code = E_ABORT;
    }
    if (!failed(code) && failed(headlines.follow(slides))) // as single slides, they would keep theirs
        code = E_FAIL;
    // These last steps compare slides with one another, so they wait until each has been settled.
    // If they succeed, the caller gets the success code of change itself, S_FALSE included.
    if (!failed(code))
        theme_color::layPapersAlike(slides);
    const HRESULT alike = failed(code) ? code : repeated.keep();
    return failed(alike) ? alike : code;
}
