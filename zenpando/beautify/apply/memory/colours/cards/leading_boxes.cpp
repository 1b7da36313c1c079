#include "zenpando/beautify/apply/memory/colours/cards/leading_boxes.h"

#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <limits>
#include <map>

using namespace BEAUTIFYDOCUMENT;
using colored::Thing;

LeadingBoxes::LeadingBoxes(_Slide& slide, const std::vector<Thing>& things)
{
    constexpr float weaker = 0.5f;
    constexpr size_t mostLeading = 2, fewestOthers = 2;
    struct Kind {
        float contrast = 0; // to the page
        std::vector<int> boxes;
    };
    std::map<QRgb, Kind> kinds;
    const SlideGrounds page(slide, SlideGrounds::PageAlone);
    for (const Thing& thing : things)
        if (thing.fill && !thing.isOfTable() && !thing.text.trimmed().isEmpty())
            if (const std::optional<QColor> ground = page.behind(thing.frame)) {
                Kind& kind = kinds[thing.fill->color];
                kind.contrast = std::max(kind.contrast, drawing::contrast(thing.fill->color, ground->rgb()));
                kind.boxes.push_back(thing.place.first);
            }
    const auto first = std::ranges::max_element(kinds, {}, [](const auto& kind) { return kind.second.contrast; });
    if (first == kinds.end() || first->second.boxes.size() > mostLeading ||
        first->second.contrast < drawing::readableContrast)
        return;
    if (kinds.size() != 2) // in several colours each says something by its own
        return;
    const Kind& others = first == kinds.begin() ? kinds.rbegin()->second : kinds.begin()->second;
    if (others.contrast > weaker * first->second.contrast || others.boxes.size() < fewestOthers)
        return;
    m_others = others.boxes;
    m_color = first->first;
    m_leading = first->second.boxes;
}

HRESULT LeadingBoxes::keep(_Slide& slide) const
{
    constexpr float sunk = 2, twice = 2;
    constexpr int nearly = 45; // degrees: a brown may become an amber
    if (m_leading.empty())
        return S_OK;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const SlideGrounds page(slide, SlideGrounds::PageAlone);
    const auto colorOf = [&](const Shape& box) { return box.fill().color().toRgb(theme) | 0xFF000000; };
    const auto contrastOf = [&](const Shape& box, QRgb color) {
        return drawing::contrast(color, page.behind(box.frame()).value_or(Qt::white).rgb());
    };
    const auto boxesOf = [&](const std::vector<int>& ids) {
        std::vector<Shape*> boxes;
        for (const int id : ids)
            if (Shape* box = slide.shapes().findById(id); box && box->fill().kind() == drawing::FillType::Solid)
                boxes.push_back(box);
        return boxes;
    };
    const std::vector<Shape*> others = boxesOf(m_others);
    float ofOthers = std::numeric_limits<float>::max();
    for (const Shape* box : others)
        ofOthers = std::min(ofOthers, contrastOf(*box, colorOf(*box)));
    for (Shape* box : others.empty() ? std::vector<Shape*>() : boxesOf(m_leading)) {
        const float present = contrastOf(*box, colorOf(*box));
        if (present >= sunk || ofOthers < twice * present)
            continue;
        const std::vector<drawing::Color> accents = accentsLike(m_color, theme);
        const auto free = std::ranges::find_if(accents, [&](const drawing::Color& accent) {
            const QRgb color = accent.toRgb(theme) | 0xFF000000;
            return hueDistance(m_color, color) < nearly && contrastOf(*box, color) >= drawing::readableContrast &&
                   std::ranges::all_of(others, [&](const Shape* other) {
                       return hueDistance(colorOf(*other), color) >= colored::otherHue;
                   });
        });
        if (free == accents.end())
            continue;
        const OwnColors own(*box);
        box->setFill(drawing::Fill::solid(*free));
        if (const HRESULT code = own.note(); failed(code))
            return code;
    }
    return S_OK;
}
