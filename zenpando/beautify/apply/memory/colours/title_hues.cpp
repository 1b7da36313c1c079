/*
 * Reads the colours of headlines across a deck and carries them over a change of look, in two
 * ways. TitleHues stands for one slide: its constructor compares the headline with those around it
 * and remembers words and colour, and keep() finds the same words again and paints them in a clear
 * shade of it. HeadlineColor stands for a list of slides: it looks for one colour picked for many
 * headlines, and follow() puts an accent of the new scheme in its place. Both constructors have to
 * run before the colours change.
 */
#include "zenpando/beautify/apply/memory/colours/title_hues.h"

#include "zenpando/beautify/apply/memory/colours/colored_things.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/colours/color_names.h"
#include "zenpando/document/slides/colours/effect_colours.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/text/textbody.h"

#include <QSet>

#include <algorithm>
#include <map>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int otherHue = 60; // degrees

// Made only for headlines in one solid fill that is no grey. What is picked is also chosen, but a
// theme colour chosen by hand is not picked.
struct Headline {
    QString words;
    QRgb color = 0;
    bool isChosen = false; // by hand
    bool isPicked = false; // and none of the theme's colours
};

QString wordsOf(const drawing::AbstractShape& shape)
{
    return shape.hasText() ? shape.textBody()->text().trimmed() : QString();
}

} // namespace

bool isRead(const TextRun& run)
{
    constexpr double faint = 0.5;
    return run.isVisible && run.fill.transparency() < faint;
}

const drawing::AbstractShape* headlineShapeOf(_Slide& slide)
{
    constexpr double lowest = 0.25; // of the page
    // A title with words wins whatever its size, place or number of lines. The limits below are
    // for decks that write their titles into plain boxes.
    if (Shape* title = titlePlaceholderOf(slide.shapes()); title && !wordsOf(title->drawing()).isEmpty())
        return &title->drawing();
    const drawing::AbstractShape* headline = nullptr; // of equally large ones the highest, whichever is drawn first
    double largest = 0;
    bool isLargerThanAll = false;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        double size = 0;
        for (const TextRun& run : leaf->hasText() ? textRunsOf(leaf->api()) : TextRuns())
            size = std::max(size, isRead(run) ? run.size : 0.0);
        // Shapes without words that can be read have size 0 and never take part.
        if (size == 0 || size < largest)
            continue;
        // Tells whether the largest size so far belongs to one shape alone. With sizes 20, 32 and
        // 32 the last makes it false, and takes over only if it lies wholly above the other. An
        // equal size can only follow a first headline, so the pointer is set by then.
        isLargerThanAll = size > largest;
        if (isLargerThanAll || leaf->api().frame().bottom() <= headline->api().frame().top())
            headline = leaf;
        largest = size;
    }
    const int mostLines = isLargerThanAll ? 5 : 2; // else it is the text itself, or the first of several paragraphs
    if (headline && headline->api().textFrame().textRange().lineCount() > mostLines)
        return nullptr;
    // On a page 540 high the shape has to begin above 135.
    return headline && headline->api().frame().top() < lowest * slide.size().height() ? headline : nullptr;
}

namespace
{

std::optional<Headline> headlineOf(_Slide& slide)
{
    const drawing::AbstractShape* shape = headlineShapeOf(slide);
    TextRuns runs = shape ? textRunsOf(shape->api()) : TextRuns();
    // Runs that nobody sees would otherwise spoil the comparison of fills below.
    std::erase_if(runs, [](const TextRun& run) { return !run.isVisible; });
    if (runs.empty() || runs.front().fill.kind() != drawing::FillType::Solid ||
        std::ranges::any_of(runs, [&](const TextRun& run) { return run.fill != runs.front().fill; }))
        return {};
    // The theme of this very slide decides, as others may have another one. A grey headline gives
    // none, so callers that need to know whether there is a headline at all ask headlineShapeOf().
    const QRgb color = runs.front().fill.color().toRgb(slide.themeAgent().interpreter()) | 0xFF000000;
    const bool isChosen = runs.front().isOwn, isScheme = runs.front().fill.color().isScheme();
    return isColored(color) ? std::optional(Headline{wordsOf(*shape), color, isChosen, isChosen && !isScheme})
                            : std::nullopt;
}

// Several in each of two hues, of which one was picked. The colour that headlines have by themselves says nothing
// unless somebody has chosen it for others. A cover may come back at the end, and slides around may have taken the new
// look already.
bool areToldApart(const Headline& own, _Slide& slide)
{
    constexpr int reach = 30; // slides to either side
    constexpr int fewest = 2;
    Slides& slides = slide.presentation().slides();
    // Being sets, they count a cover that comes back with the same words once.
    QSet<QString> alike, others, picked; // by their words
    bool isMeant = false;
    // Slides are numbered from 1: around the fifth this goes from 1 to 35, or to the last one. The
    // slide itself is among them and counts as alike.
    for (int i = std::max(1, slide.index() - reach); i <= std::min(slides.count(), slide.index() + reach); ++i) {
        const std::optional<Headline> one = headlineOf(*slides.item(i));
        // A headline that only follows another master is coloured by that design and tells nothing
        // about this one. Picked colours count across masters.
        if (!one || (!one->isPicked && slides.item(i)->master() != slide.master()))
            continue;
        const bool isOther = hueDistance(one->color, own.color) >= otherHue;
        (isOther ? others : alike).insert(one->words);
        // Picked ones in the own hue count only if the own headline is picked as well. Else the
        // proof has to come from the other hue.
        if (one->isPicked && (isOther || own.isPicked))
            picked.insert(one->words);
        isMeant |= one->isChosen && !isOther;
        // With "Fire" and "Sun" picked in red and "Ice" and "Snow" in the theme's blue, each set
        // has two, and a red headline is told apart. With "Snow" missing it is not.
        if (isMeant && std::min({alike.size(), others.size(), picked.size()}) >= fewest)
            return true;
    }
    return false;
}

bool isPureRed(QRgb color)
{
    constexpr int sameHue = 15; // degrees
    return hueDistance(color, 0xFFFF0000) <= sameHue;
}

// The only one in a strong red that somebody has picked, among those that follow the theme: a day that nobody may
// miss. Any other strong colour does so where all the others are plain, unless the deck itself is dressed in it. A
// cover has its own.
bool standsOutAlone(const Headline& own, _Slide& slide)
{
    constexpr int reach = 30;    // slides to either side
    constexpr int strong = 96;   // of 255, between the channels
    constexpr int fewest = 4;    // others
    constexpr double most = 0.3; // of them in colours that were chosen for them
    // Cheap questions first, before up to 60 other slides are searched. The colour must be picked,
    // strong, not on the first slide, and not the one that the deck is dressed in.
    if (!own.isPicked || slide.index() == 1 || chromaOf(own.color) < strong ||
        differenceBetween(colored::mainColorOf(slide), own.color) <= colored::same)
        return false;
    const bool isRed = isPureRed(own.color);
    Slides& slides = slide.presentation().slides();
    int others = 0, chosen = 0;
    for (int i = std::max(1, slide.index() - reach); i <= std::min(slides.count(), slide.index() + reach); ++i) {
        const drawing::AbstractShape* shape = headlineShapeOf(*slides.item(i));
        // The same words again are no rival, which leaves out the slide itself too.
        if (!shape || wordsOf(*shape) == own.words)
            continue;
        // Grey headlines count here as well, though headlineOf() gives none for them. They are the
        // plain ones that this stands out from.
        ++others;
        if (const std::optional<Headline> one = headlineOf(*slides.item(i))) {
            // Any coloured headline spoils it for a colour that is no red. A red bears others as
            // long as they are at least 30 degrees away.
            if (!isRed || hueDistance(one->color, own.color) < otherHue / 2)
                return false;
            chosen += one->isChosen;
        }
    }
    // Of four others one may have a chosen colour, as 1 is below 1.2, but not two. This matters
    // only for a red, since for other colours the loop has already given up at the first coloured
    // one.
    return others >= fewest && chosen <= most * others;
}

// The nearest one that is seen at a glance.
drawing::Color clearShadeOf(QRgb color, QRgb ground)
{
    constexpr double step = 0.05, most = 0.8;
    const bool isDark = takesLightWords(ground);
    drawing::Color shade = drawing::Color::fromRgb(color);
    // The colour itself is tried first, then lighter ones on a dark ground and darker ones on a
    // light ground. If even the last step has too little contrast, that shade is returned all the
    // same, so callers get the best there is and no failure.
    for (double change = step;
         change <= most && drawing::contrast(shade.toRgb(), ground) < (isDark ? clearOnDark : drawing::visibleContrast);
         change += step)
        shade.setBrightness(isDark ? change : -change);
    return shade;
}

bool hasAccentLike(QRgb color, _Slide& slide)
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const std::vector<drawing::Color> accents = accentsLike(color, theme);
    return !accents.empty() && areOfOneHue(accents.front().toRgb(theme), color);
}

bool hasMainHue(QRgb color, _Slide& slide)
{
    const QRgb main = colored::mainColorOf(slide);
    return isColored(main) && hueDistance(main, color) < otherHue / 2;
}

// By hand, on the slide or behind it.
bool paintsWith(QRgb color, _Slide& slide)
{
    // The pages behind are asked for all colours given by hand, the slide only for solid fills and
    // lines. Its words are left out, as the headlines in question would find themselves.
    for (SlideBase* page = slide.parentPage(); page; page = page->parentPage())
        if (colorsByHand(*page).contains(color))
            return true;
    const auto isIn = [&](const drawing::Fill& fill) {
        return fill.kind() == drawing::FillType::Solid && (fill.color().toRgb() | 0xFF000000) == color;
    };
    return std::ranges::any_of(collectSlideShapes(slide.shapes(), Collect::Leaves), [&](const auto* leaf) {
        const Shape& shape = leaf->api();
        return isIn(shape.fill()) || isIn(shape.line().fill().value_or(drawing::Fill()));
    });
}

// Both lists run in parallel: the ground at a place belongs to the slide at the same place. The
// colour is worked out anew for each, as their themes may differ.
bool canBeReadOnAll(const drawing::Color& color, const std::vector<_Slide*>& slides, const std::vector<QRgb>& grounds)
{
    for (size_t i = 0; i < slides.size(); ++i)
        if (drawing::contrast(color.toRgb(slides[i]->themeAgent().interpreter()), grounds[i]) <
            drawing::readableContrast)
            return false;
    return true;
}

} // namespace

TitleHues::TitleHues(_Slide& slide)
{
    const std::optional<Headline> headline = headlineOf(slide);
    const bool isOneOfSeveral = headline && areToldApart(*headline, slide);
    // Without a colour keep() does nothing.
    if (!headline || (!isOneOfSeveral && !standsOutAlone(*headline, slide)))
        return;
    // A colour with a meaning is kept in whatever shade can be seen. One that only stood out is
    // given up if it can't be seen as it is.
    m_hasMeaning = isOneOfSeveral || isPureRed(headline->color);
    m_words = headline->words;
    m_color = headline->color;
}

void TitleHues::keep(_Slide& slide) const
{
    if (!m_color)
        return;
    // The headline is found by its words, not by its shape. Only the first shape with them is
    // painted.
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        if (wordsOf(*leaf) != m_words)
            continue;
        const std::optional<QColor> ground = SlideGrounds(slide).behind(shapeWordBounds(leaf->api()));
        // Where no ground is known it is taken for white.
        const QRgb behind = ground.value_or(Qt::white).rgb();
        if (!m_hasMeaning && drawing::contrast(*m_color, behind) < drawing::visibleContrast)
            return; // yellow would be a dull brown on white
        const drawing::Color color = clearShadeOf(*m_color, behind);
        TextRuns runs = textRunsOf(leaf->api());
        for (TextRun& run : runs)
            run.fill = drawing::Fill::solid(color);
        return setTextFills(leaf->api(), runs);
    }
}

HeadlineColor::HeadlineColor(const std::vector<_Slide*>& slides)
{
    constexpr size_t fewest = 3;
    constexpr double nearlyAll = 0.7; // covers and ends have their own
    size_t count = 0, colored = 0;
    std::map<QRgb, std::vector<size_t>> picked;
    for (size_t i = 0; i < slides.size(); ++i) {
        count += headlineShapeOf(*slides[i]) ? 1 : 0;
        const std::optional<Headline> headline = headlineOf(*slides[i]);
        colored += headline ? 1 : 0;
        if (headline && headline->isPicked)
            picked[headline->color].push_back(i);
    }
    // Among equally frequent colours the lowest value wins, as the map is sorted by them. One
    // headline alone is no habit and ends it here.
    const auto usual = std::ranges::max_element(picked, {}, [](const auto& one) { return one.second.size(); });
    if (usual == picked.end() || usual->second.size() < 2)
        return;
    const auto& [color, alike] = *usual;
    // Of 12 headlines 9 are needed, as 0.7 of them is 8.4. Of four it is three, and with fewer
    // than three in this colour it is never reached. Grey headlines are in the count.
    const bool areNearlyAll = alike.size() >= std::max(double(fewest), nearlyAll * double(count));
    const auto goesWithTheme = [&, color = color](size_t place) {
        _Slide& slide = *slides[place];
        // The places come from slides where headlineOf() found something, so there is a shape to
        // ask.
        return haveWordsGivenWay(headlineShapeOf(slide)->api()) ||
               (areNearlyAll ? hasAccentLike(color, slide) : hasMainHue(color, slide));
    };
    // A colour for some headlines only has to be the sole one: each coloured headline in the list
    // must be picked in it. One of them that goes with the theme speaks for the rest.
    const bool areOfTheme = (areNearlyAll || colored == alike.size()) && std::ranges::any_of(alike, goesWithTheme);
    if (!areOfTheme || std::ranges::any_of(slides, [&, color = color](_Slide* one) { return paintsWith(color, *one); }))
        return;
    // Set only when all conditions hold. Left empty, they make follow() return without a change.
    m_places = alike;
    m_color = color;
}

HRESULT HeadlineColor::follow(const std::vector<_Slide*>& slides) const
{
    const auto isSettled = [&](_Slide* slide) { // or has taken a name of the theme that it was like
        const std::optional<Headline> headline = headlineOf(*slide);
        return !headline || !headline->isPicked || hasAccentLike(m_color, *slide);
    };
    std::vector<_Slide*> alike;
    // Places are positions in the list given to the constructor, so this one needs the same slides
    // in the same order.
    for (const size_t place : m_places)
        alike.push_back(slides[place]);
    // One settled slide is enough to leave all as they are, since the headlines are to stay in one
    // colour.
    if (alike.empty() || std::ranges::any_of(alike, isSettled))
        return S_FALSE;
    const drawing::SchemeColorInterpreter theme = alike.front()->themeAgent().interpreter();
    std::map<QRgb, int> taken; // by words or things that somebody has picked there
    for (_Slide* slide : alike)
        taken.merge(colorsByHand(*slide));
    // An accent in the hue of something painted by hand would seem to belong to it. The theme of
    // the first slide stands for all here, while contrast is measured with each slide's own.
    const auto isTaken = [&](const drawing::Color& color) {
        return std::ranges::any_of(taken, [&](const auto& one) { return areOfOneHue(one.first, color.toRgb(theme)); });
    };
    std::vector<QRgb> grounds;
    for (_Slide* slide : alike)
        grounds.push_back(
            SlideGrounds(*slide).behind(shapeWordBounds(headlineShapeOf(*slide)->api())).value_or(Qt::white).rgb());
    // The lowest accent that passes on all slides is given to all. If none does, the headlines
    // keep the picked colour.
    for (int accent = drawing::Color::Accent1; accent <= drawing::Color::Accent6; ++accent) {
        const drawing::Color color{drawing::Color::SchemeColor(accent)};
        if (isTaken(color) || !canBeReadOnAll(color, alike, grounds))
            continue;
        return recolorWithEffects(alike, [&] {
            for (_Slide* slide : alike) {
                Shape& headline = headlineShapeOf(*slide)->api();
                const OwnColors own(headline);
                headline.textFrame().textRange().font().setColor(color);
                if (const HRESULT code = own.note(); failed(code))
                    return code;
            }
            return S_OK;
        });
    }
    return S_FALSE;
}
