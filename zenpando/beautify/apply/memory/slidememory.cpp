#include "zenpando/beautify/apply/memory/slidememory.h"

#include "zenpando/beautify/apply/memory/carried_effects.h"
#include "zenpando/beautify/apply/memory/seencontent.h"
#include "zenpando/beautify/apply/memory/text_places.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/effect_colours.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/document/slides/visible_shapes.h"
#include "zenpando/theme/colour/object_papers.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>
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

namespace
{

// What another layout has laid behind a picture or onto other words, or has made a list of, goes back to where it was,
// as large as it was.
class FormerFrames
{
public:
    explicit FormerFrames(_Slide& slide)
        : m_seen(slide)
    {
        for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
            if (leaf->hasText() && leaf->textBody() && !leaf->api().table())
                m_texts.insert(leaf->id(), readText(leaf->api()));
    }

    void bringBack(_Slide& slide) const
    {
        std::vector<std::pair<Shape*, Text>> changed;
        for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
            if (const auto former = m_texts.find(leaf->id()); former != m_texts.end() && leaf->hasText()) {
                leaf->textBody()->layoutNow();
                if (const Text now = readText(leaf->api()); now != *former)
                    changed.emplace_back(&leaf->api(), now);
            }
        const QSet<QString> lost = changed.empty() ? QSet<QString>() : m_seen.wordsLostIn(SeenContent(slide));
        for (const auto& [shape, now] : changed) {
            const Text former = m_texts.value(shape->id());
            const QStringList paragraphs =
                shape->drawing().textBody()->text().split(QChar::CarriageReturn, Qt::SkipEmptyParts);
            const bool isList = paragraphs.size() == 1 && former.bullet == BulletNone && now.bullet > BulletNone;
            if (!isList &&
                std::ranges::none_of(paragraphs, [&](const QString& one) { return lost.contains(one.simplified()); }))
                continue;
            if (former.size > 0 && now.size > 0 && (isList || now.size > former.size))
                identify::layout::scaleShapeFonts(*shape, former.size / now.size);
            if (isList)
                dropList(*shape, former);
            setTextFrameModes(shape);
            shape->textFrame().setAnchor(former.anchor);
            shape->setFrame(former.frame);
        }
    }

private:
    struct Text {
        QRectF frame;
        float size; // of its first letter
        int bullet; // of its first paragraph
        int alignment;
        int anchor;
        bool operator==(const Text&) const = default;
    };

    static Text readText(const Shape& shape)
    {
        const TextRange text = shape.textFrame().textRange();
        const ParagraphFormat first = text.paragraph(1).paragraphFormat();
        return {shape.frame(), text.characters(0, 1).font().size(), first.bulletKind(), first.alignment(),
                shape.textFrame().anchor()};
    }

    static void dropList(Shape& shape, const Text& former)
    {
        ParagraphFormat format = shape.textFrame().textRange().paragraphFormat();
        format.setBulletKind(BulletNone);
        format.setLeftIndent(0);
        format.setFirstLineIndent(0);
        format.setAlignment(former.alignment);
    }

    SeenContent m_seen;
    QHash<int, Text> m_texts;
};

} // namespace

struct SlideMemory::Parts {
    _Slide& slide;
    std::optional<FormerFrames> frames;
    std::optional<CarriedEffects> effects;
    std::optional<TextPlaces> places;
    std::optional<ShapeContrasts> shapes;
    std::optional<TextContrasts> texts;
    std::optional<ReturningEffects> returning;
};

SlideMemory::SlideMemory(_Slide& slide, int touches, _Slide* former)
    : m_parts(new Parts{slide, {}, {}, {}, {}, {}, {}})
{
    _Slide& before = former ? *former : slide;
    if (touches & Places)
        m_parts->frames.emplace(before);
    if (touches & Fonts)
        m_parts->places.emplace(before);
    if (touches & Colors)
        m_parts->shapes.emplace(before);
    if (touches & (Colors | Scheme)) {
        m_parts->texts.emplace(before);
        m_parts->returning.emplace(before);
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
    if (m_parts->frames)
        m_parts->frames->bringBack(slide);
    if (m_parts->places)
        m_parts->places->keep(slide);
    if (!m_parts->texts)
        return S_OK;
    for (const auto recolor : colorSteps())
        if (const HRESULT code = recolor(slide); failed(code))
            return code;
    if (m_parts->shapes) {
        if (const HRESULT code = keepShapesVisible(slide, *m_parts->shapes); failed(code))
            return code;
        theme_color::keepDrawingsVisible(slide);
    }
    theme_color::layPapersBehindObjects(slide);
    const HRESULT code = keepTextsReadable(slide, *m_parts->texts);
    return failed(code) ? code : m_parts->returning->renew(slide);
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
