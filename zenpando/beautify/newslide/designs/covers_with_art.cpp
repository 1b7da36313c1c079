/*
 * Gives a slide the layout "cover with art" if it was a free title with a few words before its
 * look was changed. takeCoverWithArt() judges the former slide but alters the present one, inside
 * a transaction in which standOn() swaps the layout and ties the texts to its places. The result
 * is judged again before it may stay, and a failure reaches the caller as S_FALSE. The helpers ask
 * textsOfCover() afresh at each step, since the steps change what is on the slide.
 */
#include "zenpando/beautify/newslide/designs/covers_with_art.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/memory/covers/regained_cover.h"
#include "zenpando/beautify/apply/memory/covers/room_below_title.h"
#include "zenpando/beautify/apply/memory/former_slides.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/beautify/apply/memory/losses/plainer_pages.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"
#include "zenpando/theme/template/slide/leftovers.h"
#include "zenpando/theme/template/slide/lines_above_title.h"
#include "zenpando/theme/template/slide/mirrored_places.h"
#include "zenpando/theme/template/slide/text_fitting.h"

#include "host/document/design.h"
#include "host/document/inheritedlook.h"
#include "host/document/layoutedits.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>
#include <array>

using namespace BEAUTIFYDOCUMENT;

// Some programs write titles as any other text.
static Shape* headingOf(_Slide& slide)
{
    const std::vector<Shape*> texts = textsOfCover(slide);
    // A real title wins over any size: one of 24 points beats a plain text of 60. Among texts of
    // the same kind the size of the first letter decides, and of equals the first is taken.
    const auto sizeOf = [](const Shape* text) {
        return std::pair(text->isTitle(), text->textFrame().textRange().characters(0, 1).font().size());
    };
    const auto heading = std::ranges::max_element(texts, {}, sizeOf);
    return heading == texts.end() ? nullptr : *heading;
}

// Lines drawn around all words. They would be left empty where these take other places.
static std::vector<Shape*> framesOfWords(_Slide& slide)
{
    constexpr std::array kinds{ShapeType::AutoShape, ShapeType::Freeform};
    // On a page 960 wide, outlines of 576 points or more are taken for the page's own frame and
    // stay.
    constexpr double widest = 0.6; // of the page, which may have a frame of its own
    const std::vector<Shape*> texts = textsOfCover(slide);
    // Without texts no shape may count, for the test that a frame holds all of them would be true
    // of every outline.
    std::vector<Shape*> frames = texts.empty() ? std::vector<Shape*>() : slide.shapes().range().shapes();
    std::erase_if(frames, [&](const Shape* shape) {
        return std::ranges::find(kinds, shape->type()) == kinds.end() || shape->drawing().hasText() ||
               shape->isPlaceholder() || shape->fill() || !isShown(*shape) ||
               shape->width() >= widest * slide.size().width() || !std::ranges::all_of(texts, [&](const Shape* text) {
                   return shape->frame().contains(shapeWordBounds(*text));
               });
    });
    return frames;
}

// A title that stands free with a few words, and nothing else that the user has put there.
static bool isCover(_Slide& slide)
{
    constexpr double headZone = 0.25; // of the page's height
    constexpr int mostLetters = 280;
    const Shape* heading = headingOf(slide);
    int letters = 0;
    const std::vector<Shape*> frames = framesOfWords(slide);
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        // Empty placeholders without a fill show nothing, so they do not keep a slide from being a
        // cover.
        const bool isEmpty = leaf->isPlaceholder() && leaf->textBody() && !leaf->hasText() && !shape.fill();
        const bool isFrame = std::ranges::find(frames, &shape) != frames.end();
        if (!isShown(shape) || isHeaderOrFooter(shape) || isEmpty || isFrame)
            continue;
        // Any other shown shape without words, such as a picture, ends the test, and so do words
        // in a shape that is neither a placeholder nor a plain text.
        if (!leaf->hasText() || !(leaf->isPlaceholder() || isPlainTextShape(&shape)))
            return false;
        const text::TextBody& body = *leaf->textBody();
        letters += body.length();
        // A single paragraph with a bullet makes the slide one of contents, however few its
        // letters are.
        for (int number = 0; number < body.paragraphCount(); ++number)
            if (body.paragraphProperties(body.paragraph(number).start).bulletKind() > BulletNone)
                return false;
    }
    // On a page 540 high the middle of the heading must lie below 135, as a title further up is
    // that of an ordinary slide. A frame around the words is proof enough without this.
    return heading && letters <= mostLetters &&
           (!frames.empty() || shapeWordBounds(*heading).center().y() > headZone * slide.size().height());
}

// The words below a title may be ordinary ones. The first of them take the place of the subtitle, where others join
// them.
static HRESULT fillSubtitle(_Slide& slide, Shape& title)
{
    const ShapeRange places = slide.layout()->shapes().range();
    const auto subtitle = std::ranges::find(places, int(PlaceholderKind::Subtitle), &Shape::placeholderKind);
    std::vector<Shape*> texts = textsOfCover(slide);
    // Texts that start above the middle of the title are not below it: for a title from 200 to
    // 300, one that starts at 240 is left out and one at 260 stays.
    std::erase_if(texts, [&](Shape* text) {
        return text == &title || text->tags().contains(theme_color::keptLogoTag) ||
               seenRect(*text).top() < seenRect(title).center().y();
    });
    // S_FALSE is no failure, so standOn() goes on. This is also the way out when something already
    // stands in the places below the title.
    if (texts.empty() || subtitle == places.end() || !placesBelowTitle(slide).empty())
        return S_FALSE;
    Shape* first = *std::ranges::min_element(texts, {}, [](Shape* text) { return seenRect(*text).top(); });
    return linkToPlaceholder(*first, **subtitle);
}

// One without a place, such as a second subtitle, is a plain text from now on and can join others.
static HRESULT takeLookOfPlace(Shape& text)
{
    if (!text.placeholderSource())
        return text.detachPlaceholder();
    // Without letters and frame of its own, the text takes both from the place it is linked to.
    const HRESULT code = dropOwnLook(text);
    return failed(code) ? code : dropOwnFrame(text);
}

static HRESULT standOn(CustomLayout& cover, _Slide& slide)
{
    // Records the slide before anything changes, since the steps after the new layout compare with
    // how the texts stood.
    const theme_template::FormerContent content(slide);
    // Must come before the texts move, because a frame is known only by the words that it still
    // surrounds.
    for (Shape* frame : framesOfWords(slide))
        frame->remove();
    Shape* heading = headingOf(slide);
    const Shape* place = titlePlaceholderOf(slide.layout()->shapes());
    const bool becomesTitle = heading && !heading->isTitle();
    // A plain heading is linked to the title place of the layout it has now, before the layout
    // changes. If that layout has no such place, the slide cannot become a cover.
    HRESULT code = !becomesTitle ? S_OK : place ? linkToPlaceholder(*heading, *place) : E_FAIL;
    if (succeeded(code))
        code = slide.setLayoutOnly(cover);
    // Runs after the change of layout, as it looks for the subtitle among the places of the cover.
    if (succeeded(code) && heading)
        code = fillSubtitle(slide, *heading);
    for (Shape* text : textsOfCover(slide))
        if (succeeded(code))
            code = takeLookOfPlace(*text);
    if (failed(code))
        return code;
    theme_template::mirrorPlaces(slide, content);
    theme_template::joinLeftoverTexts(slide, content);
    shareRoomBelowTitle(slide);
    const auto hasPlace = [](Shape* text) {
        return text->placeholderSource() || text->tags().contains(theme_color::keptLogoTag);
    };
    // Where the title was only a plain text, the slide is given up if any text but a kept logo is
    // still without a place after the joining.
    if (becomesTitle && !std::ranges::all_of(textsOfCover(slide), hasPlace))
        return E_FAIL;
    for (Shape* text : textsOfCover(slide))
        if (text->isTitle())
            theme_template::keepTypedLines(*text);
    theme_template::keepLinesAboveTitle(slide, content);
    return code;
}

// Sections in the middle of the deck that were all in colour would stand on the white page of texts.
static bool isSectionInColor(_Slide& former, _Slide& now)
{
    return hasHeadingLayout(former) && becomesWhiter(former, now);
}

// Such as a logo in its corner.
static bool cutsDrawings(_Slide& slide)
{
    const std::vector<QRectF> art = artBeside(slide, {});
    return std::ranges::any_of(slide.shapes().range(), [&](Shape* shape) {
        const QRectF drawn = seenFrame(*shape);
        // Only art that crosses the edge of a drawing cuts it. With art from 0 to 200, a drawing
        // from 150 to 250 is cut, while one from 50 to 100 lies wholly on it and is fine.
        return isShown(*shape) && !shape->drawing().hasText() && std::ranges::any_of(art, [&](const QRectF& one) {
                   return one.intersects(drawn) && !one.contains(drawn);
               });
    });
}

HRESULT takeCoverWithArt(_Slide& former, _Slide& now)
{
    CustomLayout* cover = now.master()->layoutByName(QStringLiteral("cover with art"));
    // What the slide was before decides, so the former one is tested for being a cover. Its place
    // in the deck is asked of the present one, and slides that are neither first nor last qualify
    // only as coloured sections that would turn whiter.
    if (!cover || !now.layout() || !isCover(former) || page_shares::groundPictureOf(former) ||
        !(isFirstOrLast(now) || isSectionInColor(former, now)))
        return S_FALSE;
    const HRESULT taken = now.presentation().transactionTool().change([&] {
        HRESULT code =
            changeLook({&now}, SlideMemory::Colors | SlideMemory::Shapes, [&] { return standOn(*cover, now); });
        if (!failed(code))
            code = regainCover(former, now);
        // Whether drawings are cut or content is lost shows only on the finished cover, so it is
        // tested last and turned into a failure of the whole transaction.
        return !failed(code) && (cutsDrawings(now) || losesContent(former, now)) ? E_FAIL : code;
    });
    // The caller learns only whether the cover was taken; a failure inside looks the same as a
    // slide that did not qualify.
    return failed(taken) ? S_FALSE : S_OK;
}
