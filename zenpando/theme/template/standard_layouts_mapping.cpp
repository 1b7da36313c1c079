/*
 * Corrects the tags of the chosen slides, has their pages analysed and then puts them onto the
 * standard layouts. The order matters: types are corrected first, because the choice of covers,
 * sections and end slides reads them, and the drawings on those slides are marked before the
 * analysis. The PageKindMapping that the analysis fills is handed on to applyStandardLayouts and
 * stays with the caller afterwards. recognizeSlidePages shares that mapping but collects pages
 * without correcting a tag.
 */
#include "zenpando/theme/template/standard_layouts.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/theme/template/pages/pagekindmapping.h"
#include "zenpando/theme/template/slide/drawings.h"
#include "zenpando/theme/template/standard/standardlayoutcontext.h"

#include <algorithm>
#include <numeric>

namespace
{

bool beginsOnLayout(const PageRecords& pages, LayoutKind kind)
{
    // Looks at the first page of the kind alone. Without pages it is false, so a deck that lacks a
    // cover or an end slide fails the check in mapTemplateLayouts.
    return !pages.empty() && layoutTypeFromName(slideLayoutName(*pages.front()->slide)) == int(kind);
}

bool isTaggedTitle(Shape& shape)
{
    return BEAUTIFYDOCUMENT::isTitleUnitType(shape.tags().value(TagKey::unitType));
}

// On another slide the same words stand in the same place above a title: they name the deck, not its slides.
bool headsTitleElsewhere(const Shape& words)
{
    constexpr double same = 1; // points
    // Runs of blanks and line breaks count as one blank, so a different wrapping does not make the
    // words differ.
    const auto wordsOf = [](const Shape& shape) { return shape.textFrame().textRange().text().simplified(); };
    const auto isSame = [&](Shape* other) {
        // The other text must not be tagged as a title itself, or two slides with the same title
        // would take it from each other. A shift of 0.6 to the right and 0.3 down adds up to 0.9
        // and still counts as the same place.
        return !isTaggedTitle(*other) && other->drawing().hasText() &&
               (other->frame().topLeft() - words.frame().topLeft()).manhattanLength() < same &&
               wordsOf(*other) == wordsOf(words);
    };
    // Looks through all slides of the presentation, also those that the caller did not choose.
    return std::ranges::any_of(words.page().presentation().slides().all(), [&](_Slide* slide) {
        const ShapeRange shapes = slide->shapes().range();
        return slide != &words.page() && std::ranges::any_of(shapes, isSame) &&
               std::ranges::any_of(shapes, [](Shape* shape) { return isTaggedTitle(*shape); });
    });
}

const Shape* pictureBeside(const Shape& words)
{
    const ShapeRange shapes = words.page().shapes().range();
    const QRectF line = BEAUTIFYDOCUMENT::shapeWordBounds(words);
    const auto picture = std::ranges::find_if(shapes, [&](const Shape* shape) {
        const QRectF frame = shape->frame();
        // The picture has to reach beyond the words above and below and must not overlap them
        // sideways. One from 0 to 260 stands beside words from 90 to 130; one that begins at 270
        // does not. Of several, the first in the order of the shapes is taken.
        return shape->type() == ShapeType::Picture && frame.top() < line.top() && frame.bottom() > line.bottom() &&
               (frame.right() <= line.left() || frame.left() >= line.right());
    });
    return picture == shapes.end() ? nullptr : *picture;
}

// Beside one of several pictures, in the letters of a text beside another one.
bool isOneOfCaptions(const Shape& words)
{
    const Shape* picture = pictureBeside(words);
    const Font font = words.textFrame().textRange().font();
    // Size, weight and fill of the letters all have to match, and the other text needs a different
    // picture: two texts beside the same picture are no pair of captions.
    return picture && std::ranges::any_of(words.page().shapes().range(), [&](const Shape* other) {
               if (other == &words || !other->drawing().hasText() || other->isPlaceholder())
                   return false;
               const Font letters = other->textFrame().textRange().font();
               const Shape* beside = pictureBeside(*other);
               return beside && beside != picture && letters.size() == font.size() && letters.bold() == font.bold() &&
                      letters.fill() == font.fill();
           });
}

// Words below a drawing are no headline, nor are those that stand alone in a place for text. They stay there.
void leaveOtherTexts(_Slide& slide, bool isAlone)
{
    // Losing its three tags, a text is no longer a title to the steps that follow, while the shape
    // itself is not touched. A placeholder loses them if the slide has just been turned into a
    // text slide and it is no title. Any other shape loses them if it begins in the lower half,
    // below 270 on a slide 540 high, or if it names the deck or is a caption.
    for (Shape* shape : slide.shapes().range())
        if (shape->tags().value(TagKey::unitType) == QLatin1String("a") &&
            (shape->isPlaceholder() ? isAlone && !shape->isTitle()
                                    : BEAUTIFYDOCUMENT::seenFrame(*shape).top() > slide.size().height() / 2 ||
                                          headsTitleElsewhere(*shape) || isOneOfCaptions(*shape)))
            for (const QString& tag : {TagKey::unitType, TagKey::unitSubType, TagKey::unitIndex})
                shape->tags().remove(tag);
}

void correctSlideTypes(_Presentation& presentation, const std::vector<int>& slideIndexes)
{
    const QString text = QStringLiteral("text");
    for (_Slide* slide : presentation.slides().range()) {
        if (!isSlideInIndexList(slide, slideIndexes))
            continue;
        const QString recognized = slide->tags().value(TagKey::slideType);
        const QString type = BEAUTIFYDOCUMENT::slideTypeToLayOut(*slide, recognized);
        if (type != recognized)
            slide->tags().add(TagKey::slideType, type);
        // Runs for text slides whether or not their type was corrected; a correction is what makes
        // a text count as alone.
        if (type == text)
            leaveOtherTexts(*slide, type != recognized);
    }
}

std::vector<_Slide*> coversAndSections(_Presentation& presentation, const std::vector<int>& slideIndexes)
{
    // These are the values of the slide type tag, compared after correctSlideTypes may have
    // changed them.
    static const QStringList kinds{"title", "sectionTitle", "endPage"};
    std::vector<_Slide*> slides;
    for (_Slide* slide : presentation.slides().range())
        if (isSlideInIndexList(slide, slideIndexes) && kinds.contains(slide->tags().value(TagKey::slideType)))
            slides.push_back(slide);
    return slides;
}

PageKindMapping& ensureMapping(std::unique_ptr<PageKindMapping>& mapping, _Presentation& presentation)
{
    // A mapping that the caller brings along is used again, with whatever it has collected.
    if (!mapping)
        mapping = std::make_unique<PageKindMapping>(&presentation);
    return *mapping;
}

} // namespace

HRESULT mapTemplateLayouts(std::unique_ptr<PageKindMapping>& mapping, _Presentation& presentation, unsigned flags,
                           std::vector<int>& slideIndexes, DurationMap* durations, bool needsCoverAndEnd)
{
    const ScopedDurationTimer timer(durations, QStringLiteral("standard_layout_time"));
    // The caller's own list is filled, so afterwards it tells which slides were meant: with three
    // slides it holds 0, 1 and 2.
    if (slideIndexes.empty()) {
        slideIndexes.resize(presentation.slides().count());
        std::iota(slideIndexes.begin(), slideIndexes.end(), 0);
    }
    // isSlideInIndexList searches by halves and needs ascending order, while the caller's list
    // keeps its own.
    std::vector<int> sorted = slideIndexes;
    std::ranges::sort(sorted);

    correctSlideTypes(presentation, sorted);
    const std::vector<_Slide*> withDrawings = coversAndSections(presentation, sorted);
    std::ranges::for_each(withDrawings, [](_Slide* slide) { theme_template::markDrawings(*slide); });
    PageKindMapping& pages = ensureMapping(mapping, presentation);
    // The first argument is the flag turned round. StandardLayoutsKeepingPictures is 1 + 8, so
    // both arguments are true; adding TextPagesAsTheyAre makes the first false.
    if (const HRESULT code = pages.analyse(!(flags & TextPagesAsTheyAre), flags & CompareDecorations, sorted);
        failed(code))
        return code;
    // The pages by kind come from the analysis, so this cannot be asked earlier. It still stands
    // before the layouts are applied, so a failure here leaves the slides on the layouts they had.
    if (needsCoverAndEnd && !(beginsOnLayout(pages.pagesOfKind("title"), LayoutKind::Title) &&
                              beginsOnLayout(pages.pagesOfKind("endPage"), LayoutKind::End)))
        return E_FAIL;
    const HRESULT code = theme_template::applyStandardLayouts({presentation, sorted, flags, pages});
    std::ranges::for_each(withDrawings, [](_Slide* slide) { theme_template::unmarkDrawings(*slide); });
    return code;
}

HRESULT recognizeSlidePages(std::unique_ptr<PageKindMapping>& mapping, _Presentation& presentation)
{
    return ensureMapping(mapping, presentation).collectPages(true);
}
