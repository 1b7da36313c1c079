#include "zenpando/beautify/apply/memory/colours/repeated_colors.h"

#include "zenpando/beautify/apply/memory/colours/colored_things.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/shape.h"
#include "host/document/slide.h"

#include <algorithm>
#include <set>

using namespace BEAUTIFYDOCUMENT;
using colored::Paint;

namespace
{

struct Thing {
    _Slide* slide;
    Shape* shape;
    Paint paint;
};

// Words that couldn't be read any more are to take another colour: `unread` holds how they stood out on these slides.
HRESULT makeAlike(const std::vector<Thing>& things, std::set<const Shape*>& changed,
                  std::map<_Slide*, TextContrasts>& unread)
{
    const auto votesFor = [&](const Thing& one) { // the theme's colours go first
        const auto isSame = [&](const Thing& other) { return other.paint.color == one.paint.color; };
        return std::pair(std::ranges::count_if(things, isSame), !one.paint.isPicked);
    };
    const auto usual = std::ranges::max_element(things, {}, votesFor);
    if (usual == things.end() || votesFor(*usual).first < 2)
        return S_FALSE;
    for (const Thing& thing : things) {
        if (thing.paint.color == usual->paint.color ||
            !isSeenIn(*thing.slide, *thing.shape, thing.paint.color, usual->paint.color))
            continue;
        if (!unread.contains(thing.slide) &&
            !areWordsReadOn(*thing.slide, *thing.shape, thing.paint.color, usual->paint.color))
            unread.emplace(thing.slide, *thing.slide);
        const OwnColors own(*thing.shape);
        drawing::Color color = usual->paint.fill.color();
        color.setTransparency(thing.paint.fill.transparency());
        thing.shape->setFill(drawing::Fill::solid(color));
        changed.insert(thing.shape);
        if (const HRESULT code = own.note(); failed(code))
            return code;
    }
    return S_OK;
}

} // namespace

RepeatedColors::RepeatedColors(const std::vector<_Slide*>& slides)
{
    for (_Slide* slide : slides) {
        const std::vector<colored::Thing> things = colored::thingsOf(*slide, slide->themeAgent().interpreter());
        m_equal.emplace_back(slide, things);
        m_tones.add(*slide, things);
        for (const colored::Thing& thing : things)
            if (const QRect frame = thing.frame.toRect();
                !thing.isOfTable() && thing.fill && isColored(thing.fill->color))
                m_things[{frame.x(), frame.y(), frame.width(), frame.height(), thing.fill->color}].emplace_back(
                    slide, thing.place.first);
    }
}

HRESULT RepeatedColors::keep() const
{
    std::set<const Shape*> changed;
    std::map<_Slide*, TextContrasts> unread;
    for (const auto& [look, shapes] : m_things) {
        std::vector<Thing> things;
        for (const auto& [slide, id] : shapes) {
            Shape* shape = slide->isFree() ? nullptr : slide->shapes().findById(id);
            if (const std::optional<Paint> paint =
                    shape ? colored::paintOf(shape->fill(), slide->themeAgent().interpreter(), 0) : std::nullopt)
                things.push_back({slide, shape, *paint});
        }
        if (const HRESULT code = makeAlike(things, changed, unread); failed(code))
            return code;
    }
    for (const auto& [slide, cards] : m_equal)
        if (const HRESULT code = slide->isFree() ? S_FALSE : cards.keep(*slide, changed); failed(code))
            return code;
    for (const auto& [slide, before] : unread)
        if (const HRESULT code = keepTextsReadable(*slide, before); failed(code))
            return code;
    return m_tones.keep();
}
