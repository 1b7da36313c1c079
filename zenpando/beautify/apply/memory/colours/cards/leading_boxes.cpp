/*
 * Finds the one or two boxes with text whose colour stands out most from the page, and keeps them
 * from fading behind the others when the slide gets new colours. The constructor groups the boxes
 * by colour and stores the ids of the strongest group only if it clearly leads. On the changed
 * slide, keep measures all contrasts anew and tries an accent for each leading box first, then the
 * colour of letters. If a box took the latter, lines that had the leading colour follow it.
 */
#include "zenpando/beautify/apply/memory/colours/cards/leading_boxes.h"

#include "zenpando/beautify/apply/memory/colours/drawings/drawn_looks.h"
#include "zenpando/beautify/apply/memory/colours/speaking/named_colors.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/colours/ground_contrasts.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <map>

using namespace BEAUTIFYDOCUMENT;
using colored::Thing;

constexpr float likeLetters = 9.5f; // as strong on their page

// With the sheet that is the page of all else.
static SlideGrounds groundsOf(_Slide& slide)
{
    constexpr double least = 0.7; // of the page
    SlideGrounds grounds(slide, SlideGrounds::PageAlone);
    // A shown shape without text that covers at least 0.7 of the page counts as ground. Otherwise
    // boxes on a white sheet would be measured against the slide's background around it.
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (!leaf->hasText() && isShown(leaf->api()) && visible::shareOfPage(leaf->api()) >= least)
            grounds.add(leaf->api());
    return grounds;
}

LeadingBoxes::LeadingBoxes(_Slide& slide, const std::vector<Thing>& things)
{
    constexpr float weaker = 0.5f;
    constexpr size_t mostLeading = 2, fewestOthers = 2;
    struct Kind {
        float contrast = 0; // to the page
        std::vector<int> boxes;
    };
    std::map<QRgb, Kind> kinds;
    const SlideGrounds page = groundsOf(slide);
    for (const Thing& thing : things) {
        if (!thing.ground || thing.isOfTable() || thing.text.trimmed().isEmpty())
            continue;
        const QRgb color = thing.ground->color;
        const std::optional<QColor> behind = page.behind(thing.frame);
        // Things with nothing known behind them are skipped on the next line, so this 0 is never
        // stored. One with a ground but no fill must reach 9.5 to be counted.
        const float contrast = behind ? drawing::contrast(color, behind->rgb()) : 0;
        if (!behind || (!thing.fill && contrast < likeLetters)) // a pale grey leads nowhere
            continue;
        Kind& kind = kinds[color];
        // Boxes of one colour may lie on different grounds, and the clearest of them speaks for
        // the colour.
        kind.contrast = std::max(kind.contrast, contrast);
        kind.boxes.push_back(thing.place.first);
    }
    const auto first = std::ranges::max_element(kinds, {}, [](const auto& kind) { return kind.second.contrast; });
    // Without any kinds, max_element returns the end, so this has to be tested before first is
    // read.
    if (first == kinds.end() || first->second.boxes.size() > mostLeading ||
        first->second.contrast < drawing::readableContrast)
        return;
    Kind others;
    for (auto kind = kinds.begin(); kind != kinds.end(); ++kind)
        if (kind != first) {
            others.contrast = std::max(others.contrast, kind->second.contrast);
            others.boxes.insert(others.boxes.end(), kind->second.boxes.begin(), kind->second.boxes.end());
        }
    // The leading colour needs at least twice the contrast of the next one: at 12, another may
    // have 6 but not 6.5. Two boxes in other colours are needed, too, as one alone is no group to
    // lead.
    if (others.contrast > weaker * first->second.contrast || others.boxes.size() < fewestOthers)
        return;
    const NamedColors named(things); // a black bin is no white one
    // One such thing gives up the whole colour. No member has been set yet, so m_leading stays
    // empty and keep returns at once.
    if (std::ranges::any_of(things, [&](const Thing& thing) {
            return thing.ground && thing.ground->color == first->first && named.has(thing);
        }))
        return;
    // The leading colour counts, too, so this means two or more colours beside it.
    m_areInSeveralColors = kinds.size() > 2;
    m_others = others.boxes;
    m_color = first->first;
    m_leading = first->second.boxes;
    const auto inItsColor = std::ranges::count_if(things, [&](const Thing& thing) {
        return !thing.isOfTable() && thing.ground && thing.ground->color == m_color;
    });
    // The count includes things without text and those skipped above. If it is higher, m_strength
    // stays 0, which rules out the colour of letters in takeColorOfLetters but not an accent.
    if (inItsColor == std::ssize(m_leading)) // else it goes with drawn things
        m_strength = first->second.contrast;
    for (const Thing& thing : things)
        if (!thing.isOfTable() && !thing.ground && thing.stroke && thing.stroke->color == m_color &&
            thing.text.trimmed().isEmpty())
            m_lines.push_back(thing.place.first);
}

// Of one slide, as it is now.
class LeadingBoxes::Boxes
{
public:
    // Theme, page and leaves are gathered once here, so this must be built after the slide has its
    // new look. The fills of boxes are read afresh at each call.
    explicit Boxes(_Slide& slide)
        : m_slide(slide)
        , m_theme(slide.themeAgent().interpreter())
        , m_page(groundsOf(slide))
        , m_leaves(collectSlideShapes(slide.shapes(), Collect::Leaves))
    {
    }

    const drawing::SchemeColorInterpreter& theme() const { return m_theme; }

    std::vector<Shape*> all(const std::vector<int>& ids) const
    {
        std::vector<Shape*> boxes;
        // Shapes that are gone or no longer have a solid fill drop out, since colorOf needs a
        // single colour.
        for (const int id : ids)
            if (Shape* box = m_slide.shapes().findById(id); box && box->fill().kind() == drawing::FillType::Solid)
                boxes.push_back(box);
        return boxes;
    }

    // The alpha is set to full, so that transparency plays no part in comparing colours.
    QRgb colorOf(const Shape& box) const { return box.fill().color().toRgb(m_theme) | 0xFF000000; }
    float contrastOf(const Shape& box, QRgb color) const
    {
        const std::optional<QRgb> card = colored::cardBelow(box, m_leaves, m_theme); // pale on a dark page, perhaps
        // A card below the box comes before the page as its ground, and white is used where
        // neither is known.
        return drawing::contrast(color, card ? *card : m_page.behind(box.frame()).value_or(Qt::white).rgb());
    }
    float contrastOf(const Shape& box) const { return contrastOf(box, colorOf(box)); }

private:
    _Slide& m_slide;
    drawing::SchemeColorInterpreter m_theme;
    SlideGrounds m_page;
    DrawingShapes m_leaves;
};

bool LeadingBoxes::hasSunk(const Shape& box, const Boxes& boxes, const std::vector<Shape*>& others)
{
    constexpr float sunk = 2, twice = 2;
    const float present = boxes.contrastOf(box);
    // A box at 1.6 has sunk if each of the others reaches 3.2. This would also hold for an empty
    // list, which keep doesn't pass on.
    return present < sunk &&
           std::ranges::all_of(others, [&](const Shape* other) { return boxes.contrastOf(*other) >= twice * present; });
}

// Where an accent of its own is left.
bool LeadingBoxes::takeAccent(Shape& box, const Boxes& boxes, const std::vector<Shape*>& others) const
{
    constexpr int nearly = 45; // degrees: a brown may become an amber
    if (m_areInSeveralColors || !hasSunk(box, boxes, others))
        return false;
    const std::vector<drawing::Color> accents = accentsLike(m_color, boxes.theme());
    // The first accent that fits is taken: less than 45 degrees from the former colour, readable
    // on the box's own ground, and in a hue none of the others has. Only m_others are compared, so
    // two leading boxes may get the same accent. If setting the fill fails, the result is false
    // and keep tries the colour of letters.
    const auto free = std::ranges::find_if(accents, [&](const drawing::Color& accent) {
        const QRgb color = accent.toRgb(boxes.theme()) | 0xFF000000;
        return hueDistance(m_color, color) < nearly && boxes.contrastOf(box, color) >= drawing::readableContrast &&
               std::ranges::all_of(others, [&](const Shape* other) {
                   return hueDistance(boxes.colorOf(*other), color) >= colored::otherHue;
               });
    });
    return free != accents.end() && succeeded(box.setFill(drawing::Fill::solid(*free)));
}

bool LeadingBoxes::takeColorOfLetters(Shape& box, const Boxes& boxes, const std::vector<Shape*>& others) const
{
    constexpr float clearly = 1.5f;
    const drawing::Color letters(drawing::Color::Text1);
    const float present = boxes.contrastOf(box);
    const float reached = boxes.contrastOf(box, letters.toRgb(boxes.theme()));
    // Beside a box at 4, one at 5 isn't clearly ahead, as that takes 6. If it is readable, this
    // still counts only when both share a hue, since another hue sets it apart anyway.
    const auto isOutshone = [&](const Shape* other) {
        return present < clearly * boxes.contrastOf(*other) &&
               (present < drawing::readableContrast ||
                !colored::hasOtherHue(boxes.colorOf(box), boxes.colorOf(*other)));
    };
    const bool isWeak = m_areInSeveralColors ? hasSunk(box, boxes, others) : std::ranges::any_of(others, isOutshone);
    // Beside a box at 8, letters must reach 12 to be worth the change. Among several colours it is
    // enough that they equal the clearest.
    const float clearer = m_areInSeveralColors ? 1 : clearly;
    return m_strength >= likeLetters && isWeak &&
           std::ranges::all_of(others,
                               [&](const Shape* other) { return reached >= clearer * boxes.contrastOf(*other); }) &&
           succeeded(box.setFill(drawing::Fill::solid(letters)));
}

HRESULT LeadingBoxes::keep(_Slide& slide) const
{
    if (m_leading.empty())
        return S_OK;
    const Boxes boxes(slide);
    const std::vector<Shape*> others = boxes.all(m_others);
    bool areLikeLetters = false;
    // When none of the others is left there is nothing to compare with, and the leading boxes stay
    // as they are.
    for (Shape* box : others.empty() ? std::vector<Shape*>() : boxes.all(m_leading)) {
        const OwnColors own(*box);
        if (!takeAccent(*box, boxes, others))
            areLikeLetters |= takeColorOfLetters(*box, boxes, others);
        if (const HRESULT code = own.note(); failed(code))
            return code;
    }
    // One box in the colour of letters is enough for all the lines to follow.
    return areLikeLetters ? drawLines(slide) : S_OK;
}

HRESULT LeadingBoxes::drawLines(_Slide& slide) const
{
    for (const int id : m_lines) {
        Shape* shape = slide.shapes().findById(id);
        if (!shape || !shape->line().isVisible())
            continue;
        const OwnColors own(*shape);
        drawing::Outline line = shape->line();
        line.setFill(drawing::Fill::solid(drawing::Color(drawing::Color::Text1)));
        shape->setLine(line);
        if (const HRESULT code = own.note(); failed(code))
            return code;
    }
    return S_OK;
}
