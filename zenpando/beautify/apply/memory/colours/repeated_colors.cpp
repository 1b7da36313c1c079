/*
 * Notes which filled shapes, texts and headlines look alike on a set of slides, and later brings
 * each group back to one colour. The constructor has to run while the slides still show their
 * former colours, because places and colours become the keys of the maps. Once the slides are
 * recoloured, keep() finds the shapes again by id, reads the colours they have by then and lets
 * the most frequent one win. Shapes go first and words later, as what can be read depends on the
 * fill below. The helpers for cards, marks, art and tones take part in a fixed order set by
 * keepAll().
 */
#include "zenpando/beautify/apply/memory/colours/repeated_colors.h"

#include "zenpando/beautify/apply/memory/colours/colored_things.h"
#include "zenpando/beautify/apply/memory/colours/equal_titles.h"
#include "zenpando/beautify/apply/memory/colours/seen_areas.h"
#include "zenpando/beautify/apply/memory/colours/speaking/named_colors.h"
#include "zenpando/beautify/apply/memory/colours/title_hues.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_format.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/colours/effect_colours.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <set>

using namespace BEAUTIFYDOCUMENT;
using colored::Paint;

namespace
{

// A shape with the paint it has now, not the one it was recorded with. The pointers are borrowed
// and serve for a single pass.
struct Thing {
    _Slide* slide;
    Shape* shape;
    Paint paint;
};

// Words that couldn't be read any more are to take another colour: `unread` holds how they stood out on these slides.
HRESULT makeAlike(const std::vector<Thing>& things, std::set<const Shape*>& changed,
                  std::map<_Slide*, TextContrasts>& unread)
{
    // Pairs compare by the count first, and the flag decides a tie, as false sorts below true.
    // With two shapes in a picked colour and two in a colour that isn't picked, (2, true) beats
    // (2, false).
    const auto votesFor = [&](const Thing& one) { // the theme's colours go first
        const auto isSame = [&](const Thing& other) { return other.paint.color == one.paint.color; };
        return std::pair(std::ranges::count_if(things, isSame), !one.paint.isPicked);
    };
    const auto usual = std::ranges::max_element(things, {}, votesFor);
    // The end has to be ruled out before votesFor() reads through the iterator, which covers an
    // empty list. Fewer than two votes means that no colour is shared: three shapes in three
    // colours stay as they are.
    if (usual == things.end() || votesFor(*usual).first < 2)
        return S_FALSE;
    for (const Thing& thing : things) {
        // A shape that would hardly be seen in the usual colour keeps its own, so a group may end
        // in more than one.
        if (thing.paint.color == usual->paint.color ||
            !isSeenIn(*thing.slide, *thing.shape, thing.paint.color, usual->paint.color))
            continue;
        // The contrasts have to be taken before this shape's fill changes, as they serve as the
        // state to compare with. One record for each slide is enough, and a later group doesn't
        // replace it.
        if (!unread.contains(thing.slide) &&
            !areWordsReadOn(*thing.slide, *thing.shape, thing.paint.color, usual->paint.color))
            unread.emplace(thing.slide, *thing.slide);
        const OwnColors own(*thing.shape);
        drawing::Color color = usual->paint.fill.color();
        // The alpha bits are filled in so that only the hues are compared. Where Background1 is
        // dark on the winning slide but light here, the name would give the wrong colour, so a
        // fixed one is used.
        if ((color.toRgb(thing.slide->themeAgent().interpreter()) | 0xFF000000) != usual->paint.color)
            color = colored::fixed(usual->paint).color(); // its name means another one here, as on a page of its own
        // Only the colour is shared. A translucent panel stays as translucent as it was.
        color.setTransparency(thing.paint.fill.transparency());
        setFillWithEdge(*thing.shape, drawing::Fill::solid(color));
        changed.insert(thing.shape);
        if (const HRESULT code = own.note(); failed(code))
            return code;
    }
    return S_OK;
}

} // namespace

// Reads the slides without changing them. The number of slides is kept, as keepWords() needs it to
// tell what stands on more than half of them.
RepeatedColors::RepeatedColors(const std::vector<_Slide*>& slides)
    : m_slides(slides.size())
{
    for (_Slide* slide : slides) {
        const std::vector<colored::Thing> things = colored::thingsOf(*slide, slide->themeAgent().interpreter());
        m_equal.emplace_back(slide, things);
        m_marks.emplace_back(slide, things);
        m_headed.emplace_back(slide, things);
        m_tinted.emplace_back(slide, things);
        m_signs.emplace_back(slide, things);
        m_forms.add(*slide, things);
        m_art.push_back({slide, theme_color::JoinedPictures(*slide), DrawnLikeArt(things)});
        m_onArt.emplace_back(slide, *slide);
        const NamedColors named(things);
        m_tones.add(*slide, things, named);
        addWords(*slide, named);
        addHeadline(*slide, named);
        // Frames are rounded to whole units, so that bars at 9.6 and 10.4 share a key. The same
        // green bar on three slides makes one entry with three ids, while a blue one in that place
        // gets an entry of its own. Table cells and fills without a hue are left out.
        for (const colored::Thing& thing : things)
            if (const QRect frame = thing.frame.toRect();
                !thing.isOfTable() && thing.fill && isColored(thing.fill->color))
                m_things[{frame.x(), frame.y(), frame.width(), frame.height(), thing.fill->color}].emplace_back(
                    slide, thing.place.first);
    }
}

// Bars and panels that stand on several slides.
HRESULT RepeatedColors::keepThings(std::set<const Shape*>& changed) const
{
    // Shared by all groups, so that words are put right once, after the last fill has changed.
    std::map<_Slide*, TextContrasts> unread;
    for (const auto& [look, shapes] : m_things) {
        std::vector<Thing> things;
        // Slides that are free and shapes that can't be found by their id are passed over, and so
        // are those whose present fill gives no paint. The others vote with the paint they have
        // now.
        for (const auto& [slide, id] : shapes) {
            Shape* shape = slide->isFree() ? nullptr : slide->shapes().findById(id);
            if (const std::optional<Paint> paint =
                    shape ? colored::paintOf(shape->fill(), slide->themeAgent().interpreter(), 0) : std::nullopt)
                things.push_back({slide, shape, *paint});
        }
        if (const HRESULT code = makeAlike(things, changed, unread); failed(code))
            return code;
    }
    // The equal cards come after the groups, since `changed` then tells them which shapes have
    // just got another fill.
    for (const auto& [slide, cards] : m_equal)
        if (const HRESULT code = slide->isFree() ? S_FALSE : cards.keep(*slide, changed); failed(code))
            return code;
    for (const auto& [slide, before] : unread)
        if (const HRESULT code = keepTextsReadable(*slide, before); failed(code))
            return code;
    return S_OK;
}

// m_equal has an entry for each slide that the constructor was given, so it serves as the list of
// slides here.
HRESULT RepeatedColors::keep() const
{
    std::vector<_Slide*> slides;
    for (const auto& [slide, cards] : m_equal)
        slides.push_back(slide);
    return recolorWithEffects(slides, [this] { return keepAll(); });
}

// Each step runs only if none before it has failed, and the first failure is what the caller gets.
// Codes such as S_FALSE, which aren't failures, end as S_OK.
HRESULT RepeatedColors::keepAll() const
{
    std::set<const Shape*> changed;
    HRESULT code = keepThings(changed);
    if (!failed(code))
        code = m_tones.keep();
    // A second pass, since the tones may have moved colours that the first one had made alike.
    // `changed` still holds the shapes of the first.
    if (!failed(code))
        code = keepThings(changed); // which go with what a slide shows else
    for (const auto& [slide, marks] : m_marks)
        if (!failed(code) && !slide->isFree())
            code = marks.keep(*slide);
    for (const auto& [slide, cards] : m_headed)
        if (!failed(code) && !slide->isFree())
            code = cards.keep(*slide);
    for (const auto& [slide, boxes] : m_tinted)
        if (!failed(code) && !slide->isFree())
            code = boxes.keep(*slide);
    for (const auto& [slide, signs] : m_signs)
        if (!failed(code) && !slide->isFree())
            code = signs.keep(*slide);
    if (!failed(code))
        code = m_forms.keep();
    // Pictures go before what is drawn like them, which is given the colours that stay in the
    // pictures.
    for (const auto& [slide, pictures, drawn] : m_art) {
        if (!failed(code) && !slide->isFree())
            code = pictures.keep(*slide);
        if (!failed(code) && !slide->isFree())
            code = drawn.keep(*slide, pictures.stayingColors(*slide));
    }
    if (!failed(code))
        code = keepWords();
    if (!failed(code))
        code = m_tones.tellApart();
    for (const auto& [slide, words] : m_onArt)
        if (!failed(code) && !slide->isFree())
            code = words.keep(*slide);
    return failed(code) ? code : S_OK;
}

void RepeatedColors::addWords(_Slide& slide, const NamedColors& named)
{
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const TextRuns runs = textRunsOf(leaf->api());
        const std::optional<drawing::Color> color = colorOfAllWords(leaf->api());
        // The test for a common colour has to come first, as runs.front() relies on there being a
        // run.
        if (!color || !runs.front().isOwn || leaf->api().fill().kind() != drawing::FillType::None)
            continue;
        const QRect frame = leaf->api().frame().toRect();
        const QRgb seen = color->toRgb(slide.themeAgent().interpreter()) | 0xFF000000;
        if (isColored(seen) && !named.has(seen))
            m_words[{frame.x(), frame.y(), frame.width(), frame.height(), seen}].emplace_back(&slide, leaf->id());
    }
}

// Three titles or more settle the colour by themselves, and names are handed over apart to follow
// them. With fewer, titles and names are put in one list, titles first.
static HRESULT giveOneColor(const std::vector<std::pair<_Slide*, int>>& texts)
{
    constexpr size_t fewest = 3;
    std::vector<Heading> titles, names;
    for (const auto& [slide, id] : texts) {
        Shape* text = slide->isFree() ? nullptr : slide->shapes().findById(id);
        if (const std::optional<drawing::Color> color = text ? colorOfAllWords(*text) : std::nullopt)
            (text->isTitle() ? titles : names).push_back({slide, text, *color});
    }
    if (titles.size() >= fewest)
        return makeHeadingsAlike(titles, names);
    titles.insert(titles.end(), names.begin(), names.end());
    return makeHeadingsAlike(titles);
}

static bool isTitle(const std::pair<_Slide*, int>& text)
{
    const Shape* shape = text.first->isFree() ? nullptr : text.first->shapes().findById(text.second);
    return shape && shape->isTitle();
}

HRESULT RepeatedColors::keepWords() const
{
    std::map<QRgb, std::vector<std::pair<_Slide*, int>>> repeated; // by their former colours
    // More than half of the slides are needed: of five slides, three texts pass (6 > 5) and two
    // don't (4 < 5). Looks in the same former colour are then joined, wherever they stand.
    for (const auto& [look, texts] : m_words)
        if (2 * texts.size() > m_slides) { // labels in a drawing may come back on a few, and go with its colours there
            auto& alike = repeated[std::get<QRgb>(look)];
            alike.insert(alike.end(), texts.begin(), texts.end());
        }
    // A text that is already in the group isn't added twice, as it would then have two votes.
    for (const auto& [former, headlines] : m_headlines) // a title may stand elsewhere on its slide
        if (const auto alike = repeated.find(knownColorLike(repeated, former)); alike != repeated.end())
            std::ranges::copy_if(headlines, std::back_inserter(alike->second), [&](const auto& one) {
                return isTitle(one) && std::ranges::find(alike->second, one) == alike->second.end();
            });
    // Headlines come last and may also be in a group above. They then vote with the colour that
    // they got there.
    for (const auto* words : {&std::as_const(repeated), &m_headlines})
        for (const auto& [former, texts] : *words)
            if (const HRESULT code = giveOneColor(texts); failed(code))
                return code;
    return S_OK;
}

// Below other words, the largest may be a figure that stands out.
static bool standsOnTop(const Shape& headline, _Slide& slide)
{
    return headline.isTitle() ||
           std::ranges::none_of(collectSlideShapes(slide.shapes(), Collect::Leaves), [&](const auto* leaf) {
               // The tops are compared strictly, so words that begin at the same height don't
               // count as above.
               return leaf->api().frame().top() < headline.frame().top() &&
                      std::ranges::any_of(textRunsOf(leaf->api()), isRead);
           });
}

void RepeatedColors::addHeadline(_Slide& slide, const NamedColors& named)
{
    const drawing::AbstractShape* headline = headlineShapeOf(slide);
    const std::optional<drawing::Color> color = headline ? colorOfAllWords(headline->api()) : std::nullopt;
    const QRgb seen = color ? color->toRgb(slide.themeAgent().interpreter()) | 0xFF000000 : 0;
    // `seen` is 0 where no colour was found, which is never used as a key since `color` is tested
    // first. Hues aren't asked for here, unlike in addWords(), so black headlines are recorded
    // too. Colours close to a known one go under its key.
    if (color && !named.has(seen) && headline->api().fill().kind() == drawing::FillType::None &&
        standsOnTop(headline->api(), slide))
        m_headlines[knownColorLike(m_headlines, seen)].emplace_back(&slide, headline->id());
}
