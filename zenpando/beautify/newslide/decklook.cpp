/*
 * Brings a slide from a template file into a deck so that it looks like the slides around the
 * place asked for. Control goes from insertSlideInDeckLook() to insertOnOwnLayout(), which
 * rebuilds a text slide on a titled layout of the deck or hands over to insertAsFileHasIt(), which
 * copies the slide whole. Both leave the new slide at position + 1 and end with
 * settleInsertedSlides(). Then ground, cards, the neighbours' look, accents and text colours
 * follow in that order, each step only while those before it have succeeded.
 */
#include "zenpando/beautify/newslide/decklook.h"

#include "host/document/application.h"
#include "host/document/design.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/sections.h"
#include "host/document/shape.h"
#include "host/text/textframe.h"
#include "zenpando/beautify/apply/slide_insertion.h"
#include "zenpando/beautify/newslide/neighbourlook.h"
#include "zenpando/beautify/newslide/neighbourtitle.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/diagrams/visible_accents.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/leaf_shapes.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/document/units/unit_tags.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double gap = 12;  // points, between the title and what is below it
constexpr double edge = 40; // below that

// Told by the unit tag alone. insertOnOwnLayout() does not copy such a shape but hands its text
// and tags to the title of the deck's layout.
bool isTitleUnit(Shape* shape)
{
    return shape->tags().value(TagKey::unitType) == QLatin1String("a");
}

// Small pictures that a page shows on all of its slides.
QVector<QRectF> logosOf(SlideBase& layout)
{
    // On a page of 960 by 540 the limit is 51840 square points: a picture of 200 by 200 counts,
    // one of 300 by 200 does not.
    constexpr double largest = 0.1; // of the page
    const QSizeF size = getOwnerSlideSize(&layout);
    QVector<QRectF> logos;
    // Climbs from the layout to its parents and stops at a page that hides the shapes of its
    // master, since pictures further up are not seen there.
    for (SlideBase* page = &layout; page; page = page->displayMasterShapes() == TriFalse ? nullptr : page->parentPage())
        for (const Shape* shape : page->shapes().range()) {
            const QRectF place = shape->frame();
            if (!shape->isPlaceholder() && !shape->picture().isNull() &&
                place.width() * place.height() < largest * size.width() * size.height())
                logos.append(place);
        }
    return logos;
}

// The template's art comes along, unless it would lie over the deck's logo.
bool bringsArt(_Slide& model, SlideBase& layout)
{
    // The two files may differ in slide size, so the template's frames are brought to the deck's
    // measure. With a deck 720 wide and a template 960 wide the scale is 0.75, and art at x = 100
    // is tested at x = 75. Heights take the same factor.
    const double scale = getOwnerSlideSize(&layout).width() / getOwnerSlideSize(&model).width();
    const QVector<QRectF> logos = logosOf(layout);
    bool hasArt = false;
    for (Shape* shape : model.shapes().range()) {
        if (!isArtOfTemplate(shape))
            continue;
        hasArt = true;
        const QRectF place(shape->frame().topLeft() * scale, shape->frame().size() * scale);
        // One overlap with a logo refuses all of the art. A slide without art gives false as well,
        // so both cases can go onto the deck's own layout.
        if (std::ranges::any_of(logos, [&](const QRectF& logo) { return logo.intersects(place); }))
            return false;
    }
    return hasArt;
}

QRectF around(const ShapeRange& shapes)
{
    QRectF area;
    // Without shapes the area stays a null rectangle, which placeTitle() has to tell from a real
    // one.
    for (const Shape* shape : shapes)
        area |= shape->frame();
    return area;
}

// The deck's title gets the prompt of the other, so that it can be seen, and is known as one.
HRESULT copyPrompt(Shape& source, _Slide& slide)
{
    for (Shape* shape : slide.shapes().range()) {
        if (!shape->isTitle())
            continue;
        const HRESULT code = shape->textFrame().textRange().setText(source.textFrame().textRange().text());
        return failed(code) ? code : KBeautifyShapeUnit(shape).copyTagsFrom(&source, true);
    }
    // A slide without a title is no failure; the prompt is then left out.
    return S_OK;
}

// Where the deck's titles reach further down, the rest moves or shrinks. Some layouts have theirs in the middle or at
// the foot, where it would lie on the rest.
HRESULT placeTitle(_Slide& slide, const Neighbours& neighbours)
{
    const double slideHeight = slide.size().height();
    std::vector<Shape*> body = slide.shapes().range().shapes();
    // Placeholders such as footers and numbers neither count for the area of the body nor move
    // with it.
    std::erase_if(body, [](const Shape* shape) { return shape->isPlaceholder(); });
    const QRectF area = around(ShapeRange(body));
    Shape* title = titlePlaceholderOf(slide.shapes());
    // This comes before the title's frame is read, so that whatever it changes there counts in the
    // checks below.
    HRESULT code = title ? takeTitleOf(neighbours, *title) : S_OK;
    // On a slide 540 high, a title that starts at 300 is in the way at once. One from 230 to 310
    // only reaches past the middle at 270 and is in the way only if it also meets the body.
    const bool isInTheWay = title && (title->top() > slideHeight / 2 ||
                                      (title->frame().bottom() > slideHeight / 2 && title->frame().intersects(area)));
    // The title gets the strip from 20 points below the top edge to 12 above the body: with a body
    // that starts at 120 it is 88 high. The condition keeps the strip higher than 20 points, and
    // as an empty body has its top at 0, the title then stays.
    if (succeeded(code) && isInTheWay && area.top() > edge + gap)
        code = title->setFrame({area.left(), edge / 2, area.width(), area.top() - gap - edge / 2});
    if (failed(code))
        return code;
    double top = 0;
    // Only placeholders that end in the upper half push the body down. A footer or number at the
    // foot would otherwise send it off the slide.
    for (const Shape* shape : slide.shapes().range())
        if (shape->isPlaceholder() && shape->frame().bottom() < slideHeight / 2)
            top = std::max(top, shape->frame().bottom() + gap);
    if (area.top() >= top || area.isEmpty())
        return S_OK;
    // A body from 100 to 500 that must start at 140 on a slide 540 high has 360 points left for
    // its 400, so the scale is 0.9. A shape at 300, 50 high, goes to 320 and becomes 45 high.
    // Widths stay. As top is less than half the height plus 12, the scale is positive on slides
    // higher than 104 points.
    const double scale = std::min(1.0, (slideHeight - edge - top) / area.height());
    for (Shape* shape : body) {
        QRectF frame = shape->frame();
        frame.moveTop(top + (frame.top() - area.top()) * scale);
        frame.setHeight(frame.height() * scale);
        if (const HRESULT code = shape->setFrame(frame); failed(code))
            return code;
    }
    return S_OK;
}

HRESULT removeAll(_Slide& slide, bool (*isMeant)(Shape*))
{
    // The loop walks a copy of the list, because remove() takes shapes out of the slide meanwhile.
    for (Shape* shape : std::vector(slide.shapes().range().shapes()))
        if (isMeant(shape))
            if (const HRESULT code = shape->remove(); failed(code))
                return code;
    return S_OK;
}

HRESULT removeOtherPlaces(_Slide& slide)
{
    return removeAll(slide, [](Shape* shape) { return shape->isPlaceholder() && !shape->isTitle(); });
}

// The slide that lends design and layout need not be the one before the new slide; without a model
// the position itself serves.
int placeOfModel(const Neighbours& neighbours, int position)
{
    return neighbours.model ? neighbours.model->index() : position;
}

// It comes in behind the slide whose design it takes.
HRESULT insertAsFileHasIt(_Presentation& presentation, int position, const Neighbours& neighbours, _Presentation& file,
                          const NewSlidesChoice& choice, SlideRange* inserted)
{
    // Read before anything comes in, since settleInsertedSlides() is given the section that was
    // current until then.
    const int shownSection = presentation.sections().current();
    HRESULT code = copySlidesIn(presentation, placeOfModel(neighbours, position), file, choice, *inserted);
    if (failed(code))
        return code;
    _Slide& slide = *inserted->item(1);
    // Moves the slide from behind its model to the place asked for: with the model at 5 and
    // position 2 it ends as slide 3.
    code = slide.moveTo(position + 1);
    // Where large art of the neighbours is carried over, the template's own art gives way to it.
    if (succeeded(code) && isTextSlide(&slide) && carryLargeArt(neighbours))
        code = removeAll(slide, isArtOfTemplate);
    // This also holds after the removal above. A slide that keeps the template's art keeps the
    // template's place for its title too.
    if (succeeded(code) && isTextSlide(&slide) && std::ranges::none_of(slide.shapes().range(), isArtOfTemplate))
        code = placeTitle(slide, neighbours);
    return failed(code) ? code : settleInsertedSlides(presentation, shownSection, *inserted);
}

HRESULT insertOnOwnLayout(_Presentation& presentation, int position, const Neighbours& neighbours,
                          const NewSlidesChoice& choice, CustomLayout* contents, SlideRange* inserted)
{
    CustomLayout* layout = titledLayout(presentation, placeOfModel(neighbours, position), contents);
    // The source slide belongs to the presentation that this helper opens, so the helper has to
    // live until the shapes are copied.
    const OpenFreePresentationFileHelper file(choice.path, choice.password);
    _Presentation* opened = file.GetPresentation();
    _Slide* source = opened ? opened->slides().item(1) : nullptr;
    if (!source)
        return E_FAIL;
    // The slide stays as the file has it if the deck offers no titled layout, if it is no text
    // slide, or if it brings art that neither meets a logo nor gives way to the neighbours' art.
    // The layout is tested first because bringsArt() needs one.
    if (!layout || !isTextSlide(source) || (bringsArt(*source, *layout) && !carryLargeArt(neighbours)))
        return insertAsFileHasIt(presentation, position, neighbours, *opened, choice, inserted);

    return inStep(presentation, Step::NewSlide, [&] {
        // The file is fitted to the deck before its shapes are copied. bringsArt() ran earlier, on
        // the sizes as they were, and therefore scales the frames itself.
        if (const HRESULT code = adaptSlideSize(opened, &presentation, choice.takesSize); failed(code))
            return code;
        const int shownSection = presentation.sections().current();
        SlideRange added = presentation.slides().add(position + 1, *layout);
        _Slide* slide = added.item(1);
        if (!slide)
            return E_FAIL;
        // Runs before the template's shapes arrive, so that only places from the deck's layout are
        // taken away.
        HRESULT code = removeOtherPlaces(*slide);
        if (failed(code))
            return code;
        // Art is left behind, a title unit only lends its prompt, and all else is copied in one
        // go.
        std::vector<Shape*> shapes;
        for (Shape* shape : source->shapes().range())
            if (isArtOfTemplate(shape))
                continue;
            else if (!isTitleUnit(shape))
                shapes.push_back(shape);
            else if (code = copyPrompt(*shape, *slide); failed(code))
                return code;
        code = ShapeRange(shapes).copyTo(*slide, ShapeRange::TargetLook, nullptr);
        // Has to follow the copying, since it measures and moves the shapes that have just
        // arrived.
        if (succeeded(code))
            code = placeTitle(*slide, neighbours);
        if (succeeded(code))
            code = copySlideTags(slide, source, false);
        if (succeeded(code))
            code = settleInsertedSlides(presentation, shownSection, added);
        if (succeeded(code) && inserted)
            *inserted = added;
        return code;
    });
}

// Some decks show their covers' ground on the master and lay that of their contents over it. A layout that has come
// with a slide is made for contents.
HRESULT takeGround(CustomLayout& layout, CustomLayout& contents)
{
    // This can only switch the master's shapes off. Where the contents show them, the new layout
    // keeps its own setting.
    HRESULT code = contents.displayMasterShapes() ? S_OK : layout.setDisplayMasterShapes(false);
    if (failed(code) || contents.followMasterBackground())
        return code;
    // The layout must stop following its master first, or the fill set next would not be the one
    // it shows.
    code = layout.setFollowMasterBackground(false);
    return failed(code) ? code : layout.background().item(1)->setFill(contents.background().item(1)->fill());
}

bool isSecondBackground(const drawing::Fill& fill)
{
    // Only a solid fill is asked for its colour; pictures and gradients get -1 in place of a slot.
    const int color = fill.kind() == drawing::FillType::Solid ? fill.color().getScheme() : -1;
    return color == drawing::Color::Background2 || color == drawing::Color::Light2;
}

// Templates fill cards with the second background. Some decks keep one of their strong colours there, on which the
// cards' texts could not be read: then the cards get a tint of the first accent.
HRESULT keepCardsQuiet(_Slide& slide)
{
    constexpr float mostDistance = 80; // of luminances
    const drawing::SchemeColorInterpreter colors = slide.themeAgent().interpreter();
    const auto luminance = [&](drawing::Color::SchemeColor slot) {
        return colorLuminance(QColor(drawing::Color(slot).toRgb(&colors)));
    };
    // A second background close to the first is quiet enough, and the template's cards keep it.
    if (std::abs(luminance(drawing::Color::Background1) - luminance(drawing::Color::Background2)) <= mostDistance)
        return S_OK;
    drawing::Color tint(drawing::Color::Accent1);
    // A tenth of the accent remains: over white, a blue of 0, 0, 200 looks like about 230, 230,
    // 250.
    tint.setTransparency(0.9);
    HRESULT code = S_OK;
    visitSlideShapeTree(slide, [&](Shape& shape) {
        if (isSecondBackground(shape.fill()))
            code = shape.setFill(drawing::Fill::solid(tint));
        return succeeded(code);
    });
    return code;
}

} // namespace

HRESULT insertSlideInDeckLook(_Presentation& presentation, int position, const NewSlidesChoice& choice,
                              SlideRange* inserted)
{
    return inStep(presentation, Step::NewSlide, [&] {
        // Gathered before the insertion, so that the new slide cannot count as its own neighbour.
        const Neighbours neighbours = neighboursOf(presentation, position);
        CustomLayout* contents = layoutForContent(presentation, placeOfModel(neighbours, position), LayoutTitleOnly);
        // The layouts from before the insertion are listed here, as afterwards nothing else would
        // tell which one came with the slide.
        const std::vector<CustomLayout*> known =
            contents ? contents->master()->layouts() : std::vector<CustomLayout*>();
        SlideRange added;
        HRESULT code = insertOnOwnLayout(presentation, position, neighbours, choice, contents, &added);
        for (_Slide* slide : added) {
            CustomLayout* layout = slide->layout();
            // A layout of another master is not touched, for its ground belongs to another design
            // than that of the contents.
            const bool isNew = contents && layout && layout->master() == contents->master() &&
                               std::ranges::find(known, layout) == known.end();
            if (succeeded(code) && isNew)
                code = takeGround(*layout, *contents);
            if (succeeded(code))
                code = keepCardsQuiet(*slide);
            // Taken before takeLookOf(), which can add shapes of the neighbours. The last two
            // steps are given this range, so they deal with the template's shapes and leave the
            // deck's own colours alone.
            const ShapeRange ofTemplate = slide->shapes().range();
            if (succeeded(code))
                code = takeLookOf(neighbours, *slide);
            if (succeeded(code))
                code = replaceForeignAccents(*slide, ofTemplate);
            if (succeeded(code))
                code = keepNewTextsReadable(*slide, ofTemplate);
        }
        // On failure the caller's range stays as it was.
        if (succeeded(code) && inserted)
            *inserted = added;
        return code;
    });
}
