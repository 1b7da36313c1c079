#include "zenpando/beautify/apply/memory/slidememory.h"

#include "zenpando/beautify/apply/memory/carried_effects.h"
#include "zenpando/beautify/apply/memory/colours/cell_grounds.h"
#include "zenpando/beautify/apply/memory/colours/chart_contrasts.h"
#include "zenpando/beautify/apply/memory/colours/clear_parts.h"
#include "zenpando/beautify/apply/memory/colours/crossed_bars.h"
#include "zenpando/beautify/apply/memory/colours/equal_cards.h"
#include "zenpando/beautify/apply/memory/colours/grey_cells.h"
#include "zenpando/beautify/apply/memory/colours/list_marks.h"
#include "zenpando/beautify/apply/memory/colours/quiet_cards.h"
#include "zenpando/beautify/apply/memory/colours/repeated_colors.h"
#include "zenpando/beautify/apply/memory/colours/speaking_colors.h"
#include "zenpando/beautify/apply/memory/colours/title_hues.h"
#include "zenpando/beautify/apply/memory/covers/cover_height.h"
#include "zenpando/beautify/apply/memory/covers/title_bar.h"
#include "zenpando/beautify/apply/memory/covers/torn_cover.h"
#include "zenpando/beautify/apply/memory/footers_in_place.h"
#include "zenpando/beautify/apply/memory/formerarrangement.h"
#include "zenpando/beautify/apply/memory/grounds/edge_bands.h"
#include "zenpando/beautify/apply/memory/grounds/gauges.h"
#include "zenpando/beautify/apply/memory/grounds/papers.h"
#include "zenpando/beautify/apply/memory/grounds/photos_at_bands.h"
#include "zenpando/beautify/apply/memory/grounds/quiet_art.h"
#include "zenpando/beautify/apply/memory/logos/keptlogos.h"
#include "zenpando/beautify/apply/memory/picture_edges.h"
#include "zenpando/beautify/apply/memory/tables_in_place.h"
#include "zenpando/beautify/apply/memory/theme_forms.h"
#include "zenpando/beautify/apply/memory/words/hidden_texts.h"
#include "zenpando/beautify/apply/memory/words/kept_lines.h"
#include "zenpando/beautify/apply/memory/words/kept_placeholders.h"
#include "zenpando/beautify/apply/memory/words/level_columns.h"
#include "zenpando/beautify/apply/memory/words/mark_widths.h"
#include "zenpando/beautify/apply/memory/words/slanted_texts.h"
#include "zenpando/beautify/apply/memory/words/text_places.h"
#include "zenpando/beautify/apply/memory/words/texts_in_room.h"
#include "zenpando/beautify/apply/memory/words/tight_lines.h"
#include "zenpando/beautify/apply/memory/words/title_lines.h"
#include "zenpando/beautify/apply/memory/words/typed_blanks.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/color_names.h"
#include "zenpando/document/slides/effect_colours.h"
#include "zenpando/document/slides/own_colors.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/document/slides/visible_shapes.h"
#include "zenpando/theme/colour/object_papers.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/propertyset.h"
#include "host/text/textbody.h"
#include "host/text/textframe.h"

#include <QHash>

#include <algorithm>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

using Steps = std::vector<HRESULT (*)(_Slide&)>;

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

static HRESULT runAll(const Steps& steps, _Slide& slide)
{
    for (const auto step : steps)
        if (const HRESULT code = step(slide); failed(code))
            return code;
    return S_OK;
}

SlideColorsItem::SlideColorsItem(HRESULT (*recolor)(_Slide& slide))
{
    colorSteps().push_back(recolor);
}

SlideLinesItem::SlideLinesItem(HRESULT (*follow)(_Slide& slide))
{
    lineSteps().push_back(follow);
}

namespace
{

// Designs are made for languages that read from the left. Paragraphs are known by their words.
class ReadingDirections
{
public:
    explicit ReadingDirections(_Slide& slide)
    {
        forEachParagraph(slide, [&](const QString& words, text::TextBody& body, const text::TextSpan& span) {
            const text::PropertySet look = body.paragraphProperties(span.start);
            if (look.get(text::RightToLeft) > 0)
                m_fromTheRight.insert(words, look.get(text::ParagraphAlignment));
        });
    }

    void keep(_Slide& slide) const
    {
        if (m_fromTheRight.isEmpty())
            return;
        forEachParagraph(slide, [&](const QString& words, text::TextBody& body, const text::TextSpan& span) {
            const auto former = m_fromTheRight.find(words);
            const text::PropertySet look = body.paragraphProperties(span.start);
            if (former == m_fromTheRight.end() || look.get(text::RightToLeft) > 0)
                return;
            text::PropertySet direction(text::PropertySet::Kind::Paragraph);
            direction.set(text::RightToLeft, 1);
            const bool changesSides = look.get(text::ParagraphAlignment) == AlignLeft && *former != AlignLeft;
            if (changesSides)
                direction.set(text::ParagraphAlignment, AlignRight);
            body.apply(direction, span.start, span.length);
            if (changesSides)
                keepOffPictures(body.owner().api(), slide);
        });
    }

private:
    // A logo may stand at the side where the words begin now.
    static void keepOffPictures(Shape& text, _Slide& slide)
    {
        constexpr double gap = 6;          // points
        constexpr double leastWidth = 0.4; // of the frame
        const TextRange words = text.textFrame().textRange();
        const QRectF place(words.boundLeft(), words.boundTop(), words.boundWidth(), words.boundHeight());
        QRectF frame = text.frame();
        for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
            if (const QRectF picture = leaf->api().frame();
                leaf->isPicture() && isShown(leaf->api()) && picture.intersects(place) && !picture.contains(frame))
                frame.setRight(std::min(frame.right(), picture.left() - gap));
        if (frame.width() < text.width() && frame.width() > leastWidth * text.width())
            text.setFrame(frame);
    }

    template<class Visit>
    static void forEachParagraph(_Slide& slide, Visit visit)
    {
        for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
            for (int number = 0; leaf->hasText() && number < leaf->textBody()->paragraphCount(); ++number) {
                const text::TextSpan span = leaf->textBody()->paragraph(number);
                if (const QString words = leaf->textBody()->text(span.start, span.length).trimmed(); !words.isEmpty())
                    visit(words, *leaf->textBody(), span);
            }
    }

    QHash<QString, int> m_fromTheRight; // and how they are aligned
};

} // namespace

struct SlideMemory::Parts {
    _Slide& slide;
    _Slide* former;
    int touches = 0;
    std::optional<FormerArrangement> arrangement;
    std::optional<CoverHeight> height;
    std::optional<TornCover> cover;
    std::optional<TitleBar> bar;
    std::optional<SlantedTexts> slanted;
    std::optional<EdgeBands> bands;
    std::optional<PhotosAtBands> photos;
    std::optional<QuietArt> art;
    std::optional<CarriedEffects> effects;
    std::optional<TextPlaces> places;
    std::optional<TextsInRoom> room;
    std::optional<TightLines> lines;
    std::optional<KeptLines> breaks;
    std::optional<TitleLines> titles;
    std::optional<MarkWidths> markWidths;
    std::optional<TypedBlanks> blanks;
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
    std::optional<ListMarks> marks;
    std::optional<ChartContrasts> charts;
    std::optional<GreyCells> cells;
    std::optional<CellGrounds> heads;
    std::optional<QuietCards> cards;
    std::optional<EqualCards> equalCards;
    std::optional<ShapeContrasts> shapes;
    std::optional<theme_color::DrawingContrasts> drawings;
    std::optional<TextContrasts> texts;
    std::optional<TitleHues> titleHues;
    std::optional<ReturningEffects> returning;
    QVector<QColor> theme; // none where the slide may have changed already
};

SlideMemory::SlideMemory(_Slide& slide, int touches, _Slide* former)
    : m_parts(new Parts{.slide = slide, .former = former})
{
    add(touches);
}

SlideMemory::SlideMemory(SlideMemory&&) noexcept = default;
SlideMemory::~SlideMemory() = default;

void SlideMemory::add(int touches)
{
    _Slide& slide = m_parts->slide;
    _Slide* former = m_parts->former;
    _Slide& before = former ? *former : slide;
    m_parts->touches |= touches;
    if (touches != Scheme && !m_parts->blanks) {
        m_parts->markWidths.emplace(before);
        m_parts->blanks.emplace(before);
    }
    if (touches & (Places | Design) && !m_parts->arrangement)
        m_parts->arrangement.emplace(before);
    if (touches & (Places | Design) && !m_parts->bands) {
        m_parts->bands.emplace(before);
        m_parts->photos.emplace(before);
        m_parts->height.emplace(before);
        m_parts->slanted.emplace(before);
        m_parts->cover.emplace(before);
    }
    if (touches & (Fonts | Design) &&
        !m_parts->breaks) { // a theme gives texts other faces before it comes to their slide
        m_parts->breaks.emplace(before);
        m_parts->titles.emplace(before);
        m_parts->tables.emplace(before);
    }
    if (touches & Fonts) {
        m_parts->lines.emplace(before);
        TightLines::giveBack(slide);
        m_parts->columns.emplace(before);
        KeptLines::giveBack(slide);
        TitleLines::giveBack(slide);
        LevelColumns::giveBack(slide);
        m_parts->places.emplace(before);
        m_parts->room.emplace(before);
        TablesInPlace tables(before);
        tables.takeSizesFrom(*m_parts->tables);
        m_parts->tables = tables;
    }
    if (touches & Colors) {
        m_parts->placeholders.emplace(before);
        m_parts->directions.emplace(before);
        m_parts->logos.emplace(before);
        m_parts->hidden.emplace(before);
        m_parts->footers.emplace(before);
        m_parts->edges.emplace(before);
        bringGauges(before, slide);
        m_parts->forms.emplace(before);
        m_parts->bar.emplace(before);
        m_parts->marks.emplace(before);
        m_parts->drawings.emplace(before, m_parts->logos->groundsOfMarks());
    } else if (touches & Scheme &&
               std::ranges::any_of(before.shapes().range(), [](Shape* one) { return isLogo(*one); })) {
        m_parts->drawings.emplace(before); // which has to paint it
    }
    if (touches & (Colors | Scheme)) {
        m_parts->art.emplace(before);
        m_parts->shapes.emplace(before);
        m_parts->texts.emplace(before);
        m_parts->titleHues.emplace(before);
        m_parts->returning.emplace(before);
        const std::vector<colored::Thing> seen = colored::thingsOf(before, before.themeAgent().interpreter());
        m_parts->charts.emplace(before, seen);
        m_parts->cells.emplace(before);
        m_parts->heads.emplace(before);
        m_parts->cards.emplace(before);
        m_parts->equalCards.emplace(seen);
        m_parts->clear.emplace(before, seen);
        returnOwnColors(slide);
        GreyCells::giveBack(slide);
        CellGrounds::giveBack(slide);
        m_parts->speaking.emplace(slide, before);
        if (touches & Colors) {
            PictureEdges::takeAway(slide);
            joinEqualAccents(slide, before); // by the names that the user's own colours have
        }
        if (!former)
            m_parts->theme = themeColorsOfModel(&slide);
    }
    if (touches & Shapes) {
        m_parts->effects.emplace(slide, former);
        m_parts->arrangement.reset();
    }
}

HRESULT SlideMemory::settle()
{
    _Slide& slide = m_parts->slide;
    if (slide.isFree())
        return S_FALSE;
    if (m_parts->effects)
        m_parts->effects->restore();
    if (m_parts->directions)
        m_parts->directions->keep(slide);
    if (m_parts->places && m_parts->touches == Fonts)
        m_parts->places->keepInOtherLetters(slide);
    else if (m_parts->places)
        m_parts->places->keep(slide);
    if (m_parts->arrangement) {
        const bool isBack = m_parts->touches & Design && !m_parts->cover->takeLayout(slide) &&
                            m_parts->arrangement->bringBackInRoom(slide);
        if ((isBack || m_parts->arrangement->bringBack(slide)) && m_parts->places)
            m_parts->places->keep(slide);
        m_parts->arrangement->keepSizes(slide);
    }
    if (m_parts->slanted)
        m_parts->slanted->straighten(slide);
    if (m_parts->room)
        m_parts->room->keep(slide);
    if (m_parts->lines)
        m_parts->lines->keep(slide);
    if (m_parts->breaks)
        m_parts->breaks->keep(slide);
    if (m_parts->titles)
        m_parts->titles->keep(slide);
    if (m_parts->blanks) {
        m_parts->blanks->keepUnseen(slide);
        m_parts->markWidths->keep(slide);
    }
    if (m_parts->columns)
        m_parts->columns->keep(slide);
    if (m_parts->tables && m_parts->touches & Fonts)
        if (const HRESULT code = m_parts->tables->keep(slide); failed(code))
            return code;
    if (m_parts->places)
        if (const HRESULT code = runAll(lineSteps(), slide); failed(code))
            return code;
    if (m_parts->logos)
        m_parts->logos->restore(slide, *m_parts->footers);
    if (m_parts->hidden)
        m_parts->hidden->keep(slide);
    if (m_parts->footers)
        m_parts->footers->keep(slide);
    if (m_parts->bands)
        m_parts->bands->keepOff(slide);
    if (m_parts->photos)
        if (const HRESULT code = m_parts->photos->keep(slide); failed(code))
            return code;
    if (m_parts->touches & Colors)
        if (const HRESULT code = removeNeedlessGauges(slide); failed(code))
            return code;
    if (m_parts->height)
        m_parts->height->keep(slide);
    if (!m_parts->texts)
        return S_OK;
    if (m_parts->forms)
        m_parts->forms->keep(slide);
    if (m_parts->touches & Colors && isPageDark(slide))
        if (const HRESULT code = colorPapers(slide); failed(code))
            return code;
    if (themeColorsOfModel(&slide) != m_parts->theme)
        if (const HRESULT code = runAll(colorSteps(), slide); failed(code))
            return code;
    if (const HRESULT code = m_parts->art->keep(slide); failed(code))
        return code;
    m_parts->speaking->keep(slide);
    if (m_parts->marks)
        if (const HRESULT code = m_parts->marks->follow(slide); failed(code))
            return code;
    m_parts->charts->keep(slide, m_parts->speaking->kept());
    if (const HRESULT code = m_parts->cells->follow(slide); failed(code))
        return code;
    if (const HRESULT code = m_parts->heads->keep(slide); failed(code))
        return code;
    theme_color::layPapersBehindObjects(slide);
    if (m_parts->drawings && m_parts->touches & Colors)
        m_parts->drawings->turnDrawingsBelowOthers(slide);
    if (const HRESULT code = keepShapesVisible(slide, *m_parts->shapes); failed(code))
        return code;
    if (m_parts->drawings && m_parts->touches & Colors)
        m_parts->drawings->keepVisible(slide);
    else if (m_parts->drawings)
        m_parts->drawings->keepLogosVisible(slide);
    if (const HRESULT code = m_parts->cards->keep(slide); failed(code))
        return code;
    m_parts->charts->keepFellows(slide);
    if (const HRESULT code = m_parts->speaking->keepSignals(slide); failed(code))
        return code;
    if (const HRESULT code = m_parts->clear->keep(slide); failed(code))
        return code;
    if (const HRESULT code = m_parts->equalCards->keep(slide); failed(code))
        return code;
    m_parts->speaking->keepLabels(slide);
    theme_color::layPapersBehindObjects(slide);
    theme_color::laySheetsBehindPictures(slide);
    if (m_parts->edges)
        m_parts->edges->keep(slide);
    if (m_parts->footers)
        m_parts->footers->keepInSight(slide);
    if (const std::optional<QRgb> page = m_parts->shapes->page(); page && !isDarkColor(*page) && isPageDark(slide))
        darkenCrossedBars(slide);
    m_parts->titleHues->keep(slide);
    HRESULT code = keepTextsReadable(slide, *m_parts->texts);
    if (succeeded(code))
        code = m_parts->speaking->keepLabelledLines(slide);
    if (m_parts->footers)
        keepFootersQuiet(slide, *m_parts->texts);
    if (succeeded(code) && m_parts->placeholders)
        code = m_parts->placeholders->restore(slide);
    if (succeeded(code) && m_parts->bar)
        code = m_parts->bar->follow(slide);
    return failed(code) ? code : m_parts->returning->renew(slide);
}

void SlideMemory::keepDrawingsVisible() const
{
    if (m_parts->drawings && !m_parts->slide.isFree())
        m_parts->drawings->keepVisible(m_parts->slide);
}

HRESULT changeLook(const std::vector<_Slide*>& slides, int touches, const std::function<HRESULT()>& change,
                   const std::function<bool(double)>& goesOn)
{
    const auto isStopped = [&](size_t done) { return goesOn && !goesOn(double(done) / (2.0 * double(slides.size()))); };
    const bool hasOtherColors = touches & (SlideMemory::Colors | SlideMemory::Scheme);
    const RepeatedColors repeated(hasOtherColors ? slides : std::vector<_Slide*>());
    std::vector<SlideMemory> before;
    before.reserve(slides.size());
    for (_Slide* slide : slides) {
        before.emplace_back(*slide, touches);
        if (isStopped(before.size()))
            return E_ABORT;
    }
    HRESULT code = change();
    for (size_t i = 0; i < before.size() && !failed(code); ++i) {
        if (const HRESULT settled = before[i].settle(); failed(settled))
            code = settled;
        else if (isStopped(slides.size() + i + 1))
            code = E_ABORT;
    }
    const HRESULT alike = failed(code) ? code : repeated.keep();
    return failed(alike) ? alike : code;
}
