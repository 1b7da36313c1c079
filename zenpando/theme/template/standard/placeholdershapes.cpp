/*
 * Turns the user's own boxes into placeholders of a layout, in a way chosen by
 * createPlaceholderShapes from the kind of page. For title, section and contents pages the
 * layout's placeholders are built anew after the boxes of the first slide, then the chosen slides
 * are filled from them. For text pages the layout keeps its placeholders and only the title is
 * linked. Either way a slide is moved onto the layout before its boxes are linked. The first
 * failure ends the run, and what was done up to then stays done.
 */
#include "zenpando/theme/template/standard/placeholdershapes.h"

#include "host/document/design.h"
#include "host/document/layoutedits.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/kbeautifytags.h"
#include "zenpando/theme/template/shapes/placeholder_objects.h"
#include "zenpando/theme/template/shapes/z_order.h"
#include "zenpando/theme/template/standard/pickupplaceholdershape.h"
#include "zenpando/theme/template/standard/slideshapes.h"
#include "zenpando/theme/template/standard/themelayoutplaceholdertext.h"
#include "zenpando/theme/template/standard/title_line.h"
#include "zenpando/theme/template/standard_layouts.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace theme_template
{

namespace
{

// A selector given by its two strings alone gets a body placeholder.
struct Selector {
    QString unitType;
    QString unitSubtype;
    PlaceholderKind kind = PlaceholderKind::Body;
};

const Selector titleSelector{"a", {}, PlaceholderKind::Title};
const Selector subtitleSelector{"b", {}, PlaceholderKind::Subtitle};

Shape* firstPlaceholder(SlideBase& page, PlaceholderKind kind)
{
    const ShapeRange shapes = page.shapes().range();
    const auto found = std::ranges::find(shapes, int(kind), &Shape::placeholderKind);
    return found == shapes.end() ? nullptr : *found;
}

HRESULT copyShapeTags(Shape& from, Shape& to)
{
    KPandoBeautifyTags target(to.tags());
    return copyTags(from.tags(), target);
}

// Headers and footers stay. A failure halfway leaves the layout partly cleared and ends the whole
// run.
HRESULT clearLayoutPlaceholders(CustomLayout& layout)
{
    for (Shape* shape : layout.shapes().range())
        if (shape->isPlaceholder() && !placeholder::isHeaderOrFooter(PlaceholderKind(shape->placeholderKind())))
            if (const HRESULT code = shape->remove(); failed(code))
                return code;
    return S_OK;
}

// Models a new placeholder on the shape: prompt, look, paragraphs, tags and frame. The prompt goes
// in before the look, so that the format falls on the final words. A look that can't be picked up
// is tolerated, but without tags or frame the result is null.
Shape* pickUpIntoLayoutPlaceholder(_Slide& slide, Shape& shape, CustomLayout& layout, PlaceholderKind kind)
{
    Shape* place = appendPlaceholder(layout, kind);
    if (!place)
        return nullptr;
    QString words;
    getShapeText(&shape, &words);
    const QString prompt =
        ThemeLayoutPlaceholderText().promptForShape(slide.tags().value(TagKey::slideType), shape, words);
    // A shape without words leaves the placeholder the prompt that it came with.
    if (!words.isEmpty() && !prompt.isEmpty())
        setShapeText(place, prompt);
    if (succeeded(shape.pickUp()))
        place->applyPickedUp();
    copyParagraphFormat(shape.textFrame(), place->textFrame());
    return failed(copyShapeTags(shape, *place)) || failed(copyShapeFrame(shape, *place)) ? nullptr : place;
}

// What a plain box leaves unsaid, a placeholder would take from its layout.
HRESULT linkKeepingTextFormat(Shape& shape, const Shape& place)
{
    struct Paragraph {
        int bullet;
        int alignment;
        float left;
        float firstLine;
    };
    // All that the link could change is read first, as afterwards the text may already answer with
    // the values of the layout.
    const TextRange whole = shape.textFrame().textRange();
    std::vector<Paragraph> paragraphs;
    for (int number = 1; number <= whole.paragraphCount(); ++number) {
        const ParagraphFormat format = whole.paragraph(number).paragraphFormat();
        paragraphs.push_back({format.bulletKind(), format.alignment(), format.leftIndent(), format.firstLineIndent()});
    }
    // Keeps the runs themselves, so that each size goes back to its own run without counting
    // again.
    std::vector<std::pair<TextRange, float>> sizes;
    for (int number = 1; number <= whole.runCount(); ++number)
        sizes.emplace_back(whole.run(number), whole.run(number).font().size());

    if (const HRESULT code = linkToPlaceholder(shape, place); failed(code))
        return code;

    // Writes only what has changed: a run of 18 points that reads 24 after the link is set back to
    // 18, while one that still reads 18 is not touched. A size that isn't positive is no single
    // size and can't be restored.
    for (const auto& [run, size] : sizes)
        if (size > 0 && run.font().size() != size)
            run.font().setSize(size);
    // Paragraphs are found again by their number, counted from 1, so the link must leave their
    // count and order as they were.
    int number = 0;
    for (const Paragraph& before : paragraphs) {
        ParagraphFormat format = whole.paragraph(++number).paragraphFormat();
        if (format.bulletKind() != before.bullet)
            format.setBulletKind(before.bullet);
        if (format.alignment() != before.alignment)
            format.setAlignment(before.alignment);
        if (format.leftIndent() != before.left)
            format.setLeftIndent(before.left);
        if (format.firstLineIndent() != before.firstLine)
            format.setFirstLineIndent(before.firstLine);
    }
    return S_OK;
}

// The box itself becomes the placeholder, so that its links, fields and effects stay. A member of a group can't: it
// hands its text to a new one, and goes when that has arrived.
HRESULT fillSlidePlaceholder(_Slide& slide, Shape& shape, const Shape& place)
{
    // S_FALSE is a success code: the caller goes on to the next selector.
    if (!shape.drawing().textBody() || shape.isPlaceholder())
        return S_FALSE;
    if (!shape.parentGroup())
        return linkKeepingTextFormat(shape, place);
    ShapeRange copies;
    HRESULT code = ShapeRange({&shape}).copyTo(slide, ShapeRange::KeepLook, &copies);
    if (failed(code) || copies.count() != 1)
        return E_FAIL;
    // Counted after the copy has arrived: on a slide with 7 shapes the tag says 8.
    copies.item(1)->tags().add(ZOrderTag::slide, QString::number(slide.shapes().count()));
    code = linkKeepingTextFormat(*copies.item(1), place);
    // The original goes last, so a failed link leaves the words in their group.
    return failed(code) ? code : shape.remove();
}

// Placeholders are detached while the slide still has its old layout. That also makes its boxes
// plain ones, which fillSlidePlaceholder asks for.
HRESULT moveOntoLayout(_Slide& slide, CustomLayout& layout)
{
    HRESULT code = detachPlaceholderObjects(slide);
    if (succeeded(code))
        code = slide.setLayoutOnly(layout);
    return failed(code) ? code : slide.setFollowMasterBackground(true);
}

// The layout has a placeholder for each selector that the first slide has a shape for.
class SelectedPlaceholderShapes : public IPlaceholderShapes
{
public:
    explicit SelectedPlaceholderShapes(std::vector<Selector> selectors)
        : m_selectors(std::move(selectors))
    {
    }

    // The first slide is the model even if it isn't among the chosen ones; in that case it only
    // lends its looks and isn't changed.
    HRESULT apply(const std::vector<_Slide*>& slides, const std::vector<int>& slideIndexes,
                  CustomLayout& layout) const override
    {
        if (slides.empty())
            return S_OK;
        // Pairs each selector with its placeholder on the layout. The shapes belong to the layout,
        // and the list lives only for this call.
        Places places;
        if (const HRESULT code =
                pickUp(*slides.front(), isSlideInIndexList(slides.front(), slideIndexes), layout, places);
            failed(code))
            return code;
        for (_Slide* slide : slides)
            if (const HRESULT code = isSlideInIndexList(slide, slideIndexes) ? fill(*slide, layout, places) : S_OK;
                failed(code))
                return code;
        return S_OK;
    }

private:
    using Places = std::vector<std::pair<Selector, Shape*>>;

    // Clears the layout before anything is added, or the old placeholders would stand beside the
    // new. Whatever would change the slide itself depends on isChosen.
    HRESULT pickUp(_Slide& first, bool isChosen, CustomLayout& layout, Places& places) const
    {
        if (const HRESULT code = clearLayoutPlaceholders(layout); failed(code))
            return code;
        if (const HRESULT code = isChosen ? detachPlaceholderObjects(first) : S_OK; failed(code))
            return code;
        const SlideShapes shapes(first);
        for (const Selector& selector : m_selectors) {
            Shape* shape = shapes.findUnitShape(selector.unitType, selector.unitSubtype);
            // What the first slide lacks gets no place, so the others aren't filled there either:
            // without a subtitle on the first, a subtitle on the third stays a plain box.
            if (!shape || !shape->drawing().textBody())
                continue;
            // Comes before the pick-up, which copies the shape's tags to the layout.
            if (isChosen && selector.kind == PlaceholderKind::Title)
                shapes.renumberUnit(*shape, selector.unitType);
            places.emplace_back(selector, pickUpIntoLayoutPlaceholder(first, *shape, layout, selector.kind));
            if (!places.back().second)
                return E_FAIL;
        }
        return S_OK;
    }

    // The reverse can happen as well: a slide without a shape for some place leaves that place
    // unfilled, and the rest goes on.
    static HRESULT fill(_Slide& slide, CustomLayout& layout, const Places& places)
    {
        if (const HRESULT code = moveOntoLayout(slide, layout); failed(code))
            return code;
        const SlideShapes shapes(slide);
        for (const auto& [selector, place] : places)
            if (Shape* shape = shapes.findUnitShape(selector.unitType, selector.unitSubtype))
                if (const HRESULT code = fillSlidePlaceholder(slide, *shape, *place); failed(code))
                    return code;
        return S_OK;
    }

    std::vector<Selector> m_selectors;
};

// The order of the selectors is the order in which the places are added to the layout.
struct TitlePlaceholderShapes : SelectedPlaceholderShapes {
    TitlePlaceholderShapes() // date, author, year, company
        : SelectedPlaceholderShapes({titleSelector, subtitleSelector, {"f", "c"}, {"f", "b"}, {"f", "e"}, {"f", "g"}})
    {
    }
};

struct SectionTitlePlaceholderShapes : SelectedPlaceholderShapes {
    SectionTitlePlaceholderShapes() // number, text
        : SelectedPlaceholderShapes({titleSelector, subtitleSelector, {"e", {}}, {"f", "a"}})
    {
    }
};

struct ContentsPlaceholderShapes : SelectedPlaceholderShapes {
    ContentsPlaceholderShapes()
        : SelectedPlaceholderShapes({titleSelector, subtitleSelector})
    {
    }
};

// Only the title becomes a placeholder. The place for content stays empty beside the user's own text.
class TextPlaceholderShapes : public IPlaceholderShapes
{
public:
    // Unlike the other kinds, this one needs no model slide: each chosen slide is handled by
    // itself, with the layout's own title placeholder.
    HRESULT apply(const std::vector<_Slide*>& slides, const std::vector<int>& slideIndexes,
                  CustomLayout& layout) const override
    {
        for (_Slide* slide : slides)
            if (const HRESULT code = isSlideInIndexList(slide, slideIndexes) ? fill(*slide, layout) : S_OK;
                failed(code))
                return code;
        return S_OK;
    }

private:
    static HRESULT fill(_Slide& slide, CustomLayout& layout)
    {
        // Judged before the move, which detaches the placeholders: both tests ask about them and
        // could answer differently afterwards. The pointer isn't used again later;
        // fillTextSlideTitle looks the title up anew.
        const Shape* title = SlideShapes(slide).findTitle();
        const bool hasTitle = title && !isBoxOfDrawing(*title) && !isNameInArt(*title);
        HRESULT code = moveOntoLayout(slide, layout);
        if (succeeded(code) && hasTitle)
            code = fillTextSlideTitle(slide, layout);
        // Runs for slides without a usable title too, and only after the title has been linked.
        return failed(code) ? code : setSlideLayout(slide, layout);
    }

    // The top of a tree, the middle of a wheel, a speech bubble, a plate on a photo: a title would lose its frame.
    static bool isBoxOfDrawing(const Shape& shape)
    {
        // On a page 960 wide, a filled or outlined box counts when it is narrower than 384, or
        // when it is 500 wide and higher than 250. A filled one that lies wholly on a picture
        // counts at any size. A box with neither fill nor line does not, and nor does a
        // placeholder.
        constexpr double widest = 0.4, flattest = 0.5; // of the page, of its width: titles are long
        return !shape.isPlaceholder() && (shape.fill() || shape.line().isVisible()) &&
               (shape.width() < widest * shape.page().size().width() || shape.height() > flattest * shape.width() ||
                (shape.fill() && isOnPicture(shape)));
    }

    // Of a school, on the band of a slide whose title nobody has typed yet.
    static bool isNameInArt(const Shape& shape)
    {
        return shape.parentGroup() && titlePlaceholderOf(shape.page().shapes());
    }

    // Looks into groups as well. The picture has to be shown and to hold the whole frame; an
    // overlap isn't enough.
    static bool isOnPicture(const Shape& shape)
    {
        return std::ranges::any_of(
            collectSlideShapes(shape.page().shapes(), Collect::Leaves), [&](const drawing::AbstractShape* leaf) {
                return leaf->isPicture() && isShown(leaf->api()) && leaf->api().frame().contains(shape.frame());
            });
    }

    static HRESULT fillTextSlideTitle(_Slide& slide, CustomLayout& layout)
    {
        Shape* place = firstPlaceholder(layout, PlaceholderKind::Title);
        Shape* title = place ? SlideShapes(slide).findTitle() : nullptr;
        if (!title)
            return S_OK;
        copyShapeTags(*title, *place);
        // The box gets its final text and frame before the link. For a member of a group the link
        // works on a copy and removes this shape, so later changes to it would be lost.
        joinTitleLine(slide, *title);
        dropTrailingBlanks(*title);
        return fillSlidePlaceholder(slide, *title, *place);
    }

    // Removes blanks and empty lines at the end of the title, and shortens the frame so that the
    // words stay where they were seen.
    static void dropTrailingBlanks(Shape& shape)
    {
        if (shape.textFrame().hasText() != TriTrue || shape.drawing().isEquation())
            return;
        const TextRange whole = shape.textFrame().textRange();
        const QString words = whole.text();
        // The index just past the last character that isn't a space: 5 for "Title" with two line
        // breaks after it, so 2 characters go. It is 0 when all is blank, and such a text is left
        // alone.
        const auto end = int(
            std::find_if_not(words.rbegin(), words.rend(), [](QChar c) { return c.isSpace(); }).base() - words.begin());
        if (end == 0 || end == words.size())
            return;
        // Measures the laid-out words, not the frame, so it has to be asked once before and once
        // after the removal.
        const auto topOfWords = [&] { return rectTwipsToPoints(shape.drawing().textBody()->textRectangle()).top(); };
        const double top = topOfWords();
        whole.characters(end, words.size() - end).remove();

        // Empty lines were typed to lift the words off what lies below: the frame gives up the room that they took.
        const double sunk = topOfWords() - top;
        const QRectF frame = shape.frame();
        // If 40 points of empty lines go, words anchored at the bottom sink by 40, and raising the
        // lower edge by 40 lifts them back. Words in the middle sink by only 20, and the same 40
        // off the height lifts them by 20, hence the double. Words at the top don't sink.
        const double spare = shape.textFrame().anchor() == AnchorMiddle ? 2 * sunk : sunk;
        // Shifts of up to a point are ignored, and the frame must keep some height. A turned shape
        // keeps its frame, as its lower edge isn't the lower side on the page.
        if (sunk > 1 && spare < frame.height() && shape.rotation() == 0)
            shape.setFrame(frame.adjusted(0, 0, 0, -spare));
    }
};

} // namespace

// Null for every other kind of page, so the caller has to test the result.
std::unique_ptr<IPlaceholderShapes> createPlaceholderShapes(const QString& pageKind)
{
    if (pageKind == "title" || pageKind == "endPage")
        return std::make_unique<TitlePlaceholderShapes>();
    if (pageKind == "sectionTitle")
        return std::make_unique<SectionTitlePlaceholderShapes>();
    if (pageKind == "contents")
        return std::make_unique<ContentsPlaceholderShapes>();
    return pageKind == "text" ? std::make_unique<TextPlaceholderShapes>() : nullptr;
}

// Works on the first placeholder of this kind and fails if there is none. It gets the unit type
// that subtitleSelector searches for, and bullets go last, so their result is the one returned.
HRESULT prepareSubtitlePlaceholder(CustomLayout& layout, PlaceholderKind kind)
{
    Shape* place = firstPlaceholder(layout, kind);
    if (!place || failed(dropOwnFrame(*place)) || failed(setShapeText(place, QStringLiteral("单击此处编辑副标题"))))
        return E_FAIL;
    place->tags().add(TagKey::unitType, subtitleSelector.unitType);
    place->tags().add(TagKey::unitIndex, "1");
    return place->textFrame().textRange().paragraphFormat().setBulletKind(BulletNone);
}

HRESULT LayoutAppendPlaceholder::append(CustomLayout& layout, PlaceholderKind kind)
{
    // If the preparation fails, the placeholder just added stays on the layout.
    return appendPlaceholder(layout, kind) ? prepareSubtitlePlaceholder(layout, kind) : E_FAIL;
}

} // namespace theme_template
