#include "zenpando/beautify/apply/memory/slidememory.h"

#include "zenpando/beautify/apply/memory/carried_effects.h"
#include "zenpando/beautify/apply/memory/text_places.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/document/slides/visible_shapes.h"
#include "zenpando/theme/colour/object_papers.h"

#include "host/document/slide.h"

#include <optional>

using namespace BEAUTIFYDOCUMENT;

static std::vector<HRESULT (*)(_Slide&)>& colorSteps()
{
    static std::vector<HRESULT (*)(_Slide&)> steps;
    return steps;
}

SlideColorsItem::SlideColorsItem(HRESULT (*recolor)(_Slide& slide))
{
    colorSteps().push_back(recolor);
}

struct SlideMemory::Parts {
    _Slide& slide;
    std::optional<CarriedEffects> effects;
    std::optional<TextPlaces> places;
    std::optional<ShapeContrasts> shapes;
    std::optional<TextContrasts> texts;
};

SlideMemory::SlideMemory(_Slide& slide, int touches, _Slide* former)
    : m_parts(new Parts{slide, {}, {}, {}, {}})
{
    _Slide& before = former ? *former : slide;
    if (touches & Fonts)
        m_parts->places.emplace(before);
    if (touches & Colors) {
        m_parts->shapes.emplace(before);
        m_parts->texts.emplace(before);
    }
    if (touches & Shapes)
        m_parts->effects.emplace(slide, former);
}

SlideMemory::SlideMemory(SlideMemory&&) noexcept = default;
SlideMemory::~SlideMemory() = default;

HRESULT SlideMemory::settle()
{
    _Slide& slide = m_parts->slide;
    if (slide.isFree())
        return S_FALSE;
    if (m_parts->effects)
        m_parts->effects->restore();
    if (m_parts->places)
        m_parts->places->keep(slide);
    if (!m_parts->texts)
        return S_OK;
    for (const auto recolor : colorSteps())
        if (const HRESULT code = recolor(slide); failed(code))
            return code;
    if (const HRESULT code = keepShapesVisible(slide, *m_parts->shapes); failed(code))
        return code;
    theme_color::keepDrawingsVisible(slide);
    theme_color::layPapersBehindObjects(slide);
    return keepTextsReadable(slide, *m_parts->texts);
}

HRESULT changeLook(const std::vector<_Slide*>& slides, int touches, const std::function<HRESULT()>& change)
{
    std::vector<SlideMemory> before;
    before.reserve(slides.size());
    for (_Slide* slide : slides)
        before.emplace_back(*slide, touches);
    HRESULT code = change();
    for (size_t i = 0; i < before.size() && !failed(code); ++i)
        if (const HRESULT settled = before[i].settle(); failed(settled))
            code = settled;
    return code;
}
