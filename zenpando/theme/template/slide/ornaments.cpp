/*
 * Clears a design's ornaments out of the way of a slide's own content, by moving, shortening or
 * removing them. Art on the layout or master is shared with other slides, so it isn't touched
 * there: hideBehind copies what stays onto the slide, tags the copies and switches the pages
 * behind off, and showHiddenOrnaments takes that back. hideOrnamentsInTheWay first tries to move
 * all art behind the slide at once, then judges what remains figure by figure. Contrasts are taken
 * before each change and compared after it, so that words stay readable. S_FALSE means that
 * nothing had to change.
 */
#include "zenpando/theme/template/slide/ornaments.h"

#include "zenpando/beautify/apply/memory/grounds/papers.h"
#include "zenpando/beautify/apply/memory/logos/free_places.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"
#include "zenpando/theme/template/slide/art_beside_content.h"
#include "zenpando/theme/template/slide/logos_off_bars.h"
#include "zenpando/theme/template/slide/own_content.h"
#include "zenpando/theme/template/slide/title_marks.h"
#include "zenpando/theme/template/slide/title_place.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <map>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

namespace theme_template
{

namespace
{

const QString markOfTitle = QStringLiteral("title"); // the tag's value on a copy that goes with the title

using Places = std::map<const Shape*, QRectF>;

// It belongs to the words, whatever else the page shows.
bool isRuleOfTitle(const QRectF& frame, _Slide& slide)
{
    // The rule has to begin below the middle of the words and at most one height of theirs beneath
    // them. For words from 100 to 140 that is between 120 and 180. Its left edge or its centre
    // must also be in line with theirs.
    constexpr double thickest = 8, slim = 5, near = 12; // points, times as long as thick, points
    const Shape* title = titleOf(slide);
    if (!title || frame.height() > thickest || frame.width() < slim * frame.height())
        return false;
    const QRectF words = shapeWordBounds(*title);
    return frame.top() > words.center().y() && frame.top() < words.bottom() + words.height() &&
           (std::abs(frame.left() - words.left()) < near || std::abs(frame.center().x() - words.center().x()) < near);
}

// From the lowest to the highest. None where they can't go: with them a logo or words would.
Ornaments artBehind(_Slide& slide)
{
    Ornaments art;
    // Climbs from the slide to its layout and master, and stops at a page that doesn't show what
    // is behind it, since that art can't be seen on the slide.
    for (SlideBase* page = &slide; page->displayMasterShapes() != TriFalse && page->parentPage();) {
        page = page->parentPage();
        Ornaments ofPage;
        for (Shape* shape : page->shapes().range()) {
            if (shape->isPlaceholder() || !isShown(*shape))
                continue;
            // Hiding works for all pages behind at once, so a single logo or text there rules it
            // out for the whole art. Placeholders were skipped before this, as their words don't
            // show on the slide.
            if (isLogo(*shape) || shape->drawing().hasText())
                return {};
            ofPage.push_back({shape, seenFrame(*shape)});
        }
        // Each further page lies below the last one, so its shapes go to the front of the list;
        // hideBehind relies on this order for its copies.
        art.insert(art.begin(), ofPage.begin(), ofPage.end());
    }
    return art;
}

// A panel is art that serves as ground for the content, as isGround judges it.
bool hasPanel(const Ornaments& art, _Slide& slide)
{
    return std::ranges::any_of(art, [&](const Ornament& one) { return isGround(one, slide); });
}

// Empty if there is a panel, even for the small shapes beside it: those can't be hidden without
// copying the panel too, which moveArtBesideContent does.
Ornaments ornamentsBehind(_Slide& slide)
{
    const Ornaments art = artBehind(slide);
    return hasPanel(art, slide) ? Ornaments() : art;
}

Ornaments ornamentsOn(_Slide& slide, const ShapeRange& art)
{
    // Copies made by hideBehind are known by their tag, other ornaments by the caller's list. With
    // a panel among the copies none of them is returned, for they were arranged around the content
    // already.
    Ornaments copies, ornaments;
    for (Shape* shape : slide.shapes().range()) {
        const QRectF frame = seenFrame(*shape);
        if (shape->tags().contains(artOnSlideTag))
            copies.push_back({shape, frame});
        else if (std::ranges::find(art, shape) != art.end() && !isGround({shape, frame}, slide) &&
                 !shape->drawing().hasText())
            ornaments.push_back({shape, frame});
    }
    if (!hasPanel(copies, slide))
        ornaments.insert(ornaments.begin(), copies.begin(), copies.end());
    return ornaments;
}

// Dots of one row, or the parts of a bar. Bars that meet in a corner are two.
bool isOneFigure(const QRectF& one, const QRectF& other)
{
    constexpr double reach = 1; // point
    constexpr double slim = 5;  // times as long as wide
    const auto isLying = [](const QRectF& frame) { return frame.width() > slim * frame.height(); };
    const auto isUpright = [](const QRectF& frame) { return frame.height() > slim * frame.width(); };
    const bool isCrossing = (isLying(one) && isUpright(other)) || (isUpright(one) && isLying(other));
    // Equal sizes, rounded to points, make one figure at any distance: two dots of 10 by 10 at
    // either end of a row belong together. Shapes of other sizes have to touch or come within a
    // point of it.
    return one.size().toSize() == other.size().toSize() ||
           (!isCrossing && one.adjusted(-reach, -reach, reach, reach).intersects(other));
}

std::vector<Ornaments> figuresOf(const Ornaments& ornaments)
{
    std::vector<Ornaments> figures;
    for (const Ornament& one : ornaments) {
        Ornaments figure{one};
        // The new ornament takes in every known figure that it belongs to, so it can join two that
        // had nothing in common until then. If A and C lie apart and B touches both, {A} and {C}
        // become {B, A, C}.
        std::erase_if(figures, [&](const Ornaments& known) {
            const bool isSame =
                std::ranges::any_of(known, [&](const Ornament& other) { return isOneFigure(one.frame, other.frame); });
            if (isSame)
                figure.insert(figure.end(), known.begin(), known.end());
            return isSame;
        });
        figures.push_back(figure);
    }
    return figures;
}

// A photo or a drawn page, for which the ornaments of another look weren't made.
bool hasOwnPicture(_Slide& slide)
{
    // The ground comes from the design then, and its ornaments were made for it.
    if (slide.followMasterBackground() == TriTrue)
        return false;
    const drawing::Fill ground = slide.background().item(1)->fill();
    return ground.hasBlip() && !isPaper(ground, slide);
}

// They were made for the page of their design, and one of them sinks into the slide's own.
bool sinksIntoOwnPage(const Ornaments& figure, _Slide& slide)
{
    constexpr float least = 1.2f; // contrast
    const auto colorOf = [](const drawing::Fill& fill, SlideBase& page) {
        return plainColor(fill, page.themeAgent().interpreter());
    };
    // Without a plain colour of the slide's own there is nothing to compare with, and the answer
    // is no. This goes for a background that follows the master too.
    const std::optional<QRgb> ground =
        slide.followMasterBackground() == TriTrue ? std::nullopt : colorOf(slide.background().item(1)->fill(), slide);
    return ground && std::ranges::any_of(figure, [&](const Ornament& one) {
               // The colour is read with the theme of the page that the ornament stands on, which
               // may differ from the slide's.
               const std::optional<QRgb> color = colorOf(one.shape->fill(), one.shape->page());
               return color && drawing::contrast(*color, *ground) < least;
           });
}

// Without the figure beside it, it stands on fewer lines.
bool isLongTitle(_Slide& slide)
{
    constexpr int many = 3; // ends of lines that nobody has typed
    const Shape* title = titleOf(slide);
    if (!title)
        return false;
    const TextRange words = title->textFrame().textRange();
    const QString text = words.text().trimmed();
    // Five lines with one typed return have four ends of lines, three of which come from the width
    // alone: that is a long title. Counts both returns and line breaks as typed.
    return words.lineCount() - 1 - text.count('\r') - text.count('\v') >= many;
}

// Beside a logo that reaches into one of its ends it is still a stripe.
std::optional<QTransform> endBesideLogo(const Ornaments& figure, const OwnContent& content, const QSizeF& page)
{
    constexpr double gap = 12, shortest = 0.6; // points, of itself
    const QRectF stripe = frameOf(figure), logos = content.logosIn(stripe);
    // Meant for lying stripes, since the length is changed along the width only.
    if (!isStripeAtEdge(stripe, page) || stripe.width() < stripe.height() || logos.isEmpty())
        return {};
    const bool isFirst = logos.center().x() < stripe.center().x();
    const double end = isFirst ? stripe.right() : stripe.left();
    // The stripe keeps the end that is farther from the logos. One from 0 to 960 with a logo from
    // 20 to 120 keeps its right end, and 960 - 120 - 12 = 828 points remain, well above the 576
    // that it needs.
    const double rest = isFirst ? end - logos.right() - gap : logos.left() - gap - end;
    // Qt applies the last of these first: the kept end goes to zero, the width is scaled there,
    // and the end goes back to its place. Heights don't change.
    const QTransform change = QTransform::fromTranslate(end, 0).scale(rest / stripe.width(), 1).translate(-end, 0);
    return rest >= shortest * stripe.width() && content.isFreeOf(figure, change) ? std::optional(change) : std::nullopt;
}

// Without it, half of a cover would be empty.
bool isLargeDisc(const Ornaments& figure, const QSizeF& page)
{
    // On a page 540 points high a disc counts from 216 on. Width and height may differ by a
    // twentieth of the height.
    constexpr double nearly = 0.05, large = 0.4; // of its height, of the page's
    const QRectF frame = frameOf(figure);
    return std::abs(frame.width() - frame.height()) < nearly * frame.height() &&
           frame.height() >= large * page.height();
}

bool goesWithTitle(const Ornament& ornament, _Slide& slide)
{
    // For a copy the tag decides, because the title may have moved since and the copy's place
    // would no longer tell.
    const Tags& tags = ornament.shape->tags();
    return tags.contains(artOnSlideTag) ? tags.value(artOnSlideTag) == markOfTitle
                                        : isMarkOfTitle(ornament.frame, slide);
}

// Of the slide itself.
std::vector<QRectF> placesBeside(const Ornaments& ornaments, _Slide& slide)
{
    // Ornaments are left out, or the marks would be in their own way when a new place for them is
    // sought.
    std::vector<QRectF> places;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (!isOneOf(leaf->api(), ornaments))
            places.push_back(seenRect(leaf->api()));
    return places;
}

// What the user has drawn there does the same, and leaves this one squeezed at the edge of the page.
bool isSecondMark(const QRectF& mark, _Slide& slide, const Ornaments& ofDesign)
{
    constexpr double narrow = 20; // points
    const Shape* title = titleOf(slide);
    const QRectF words = title ? shapeWordBounds(*title) : QRectF();
    // Both have to be true: less than 20 points between the mark and the words, and something
    // drawn by the title that isn't the design's. Without a title or words in it there is no
    // second mark.
    return !words.isEmpty() && words.left() - mark.right() < narrow &&
           std::ranges::any_of(collectSlideShapes(slide.shapes(), Collect::Leaves), [&](drawing::AbstractShape* leaf) {
               Shape& shape = leaf->api();
               return !isOneOf(shape, ofDesign) && isShown(shape) && isDrawnOnly(shape) && standsByTitle(shape, slide);
           });
}

// All of them together.
void keepMarksLevel(_Slide& slide, const Ornaments& all, std::vector<Shape*>& leaving, Places& changed)
{
    Ornaments marks = all;
    // Marks are united into one place and get one way, so that a mark of several parts isn't
    // pulled apart.
    std::erase_if(marks, [&](const Ornament& one) { return !goesWithTitle(one, slide); });
    QRectF place;
    for (const Ornament& mark : marks)
        place |= mark.frame;
    if (marks.empty())
        return;
    const std::optional<QPointF> way =
        isSecondMark(place, slide, all) ? std::nullopt : wayToTitle(place, slide, placesBeside(all, slide));
    // Without a way all marks leave. A way of zero changes nothing, and then they aren't noted in
    // `changed`, which would cause needless copies.
    for (const Ornament& mark : marks)
        if (!way)
            leaving.push_back(mark.shape);
        else if (!way->isNull())
            changed[mark.shape] = mark.shape->frame().translated(*way);
}

std::vector<Shape*> shapesOf(const Ornaments& ornaments)
{
    std::vector<Shape*> shapes;
    for (const Ornament& one : ornaments)
        shapes.push_back(one.shape);
    return shapes;
}

double areaOf(const std::vector<Shape*>& shapes) // that can be seen
{
    double area = 0;
    for (Shape* shape : shapes) {
        // Parts beyond the page don't count. Where shapes overlap, the shared part counts twice.
        const QRectF seen = seenFrame(*shape) & QRectF({}, shape->page().size());
        area += seen.width() * seen.height();
    }
    return area;
}

// The others come onto the slide itself.
HRESULT hideBehind(_Slide& slide, const Ornaments& behind, const std::vector<Shape*>& leaving, const Places& changed)
{
    // Art comes from the lowest to the highest, so counting up from 0 puts the copies behind all
    // of the slide's content in the order they had.
    int position = 0;
    for (const Ornament& one : behind) {
        // What leaves gets no copy, and vanishes when the pages behind are switched off.
        if (std::ranges::find(leaving, one.shape) != leaving.end())
            continue;
        ShapeRange copies;
        HRESULT code = ShapeRange({one.shape}).copyTo(slide, ShapeRange::TargetLook, &copies);
        if (succeeded(code))
            code = copies.item(1)->setZOrderPosition(position++);
        // The frame is looked up by the shape behind the slide, not by its copy, and is set on the
        // copy.
        if (const auto place = changed.find(one.shape); succeeded(code) && place != changed.end())
            code = copies.item(1)->setFrame(place->second);
        if (succeeded(code))
            code = copies.item(1)->tags().add(artOnSlideTag,
                                              goesWithTitle(one, slide) ? markOfTitle : QStringLiteral("1"));
        if (failed(code))
            return code;
    }
    // The slide is tagged even if no copy was made, since showHiddenOrnaments goes by this tag.
    // Switching off comes last, so a failure on the way leaves the art behind in view.
    const HRESULT code = slide.tags().add(artOnSlideTag, QStringLiteral("1"));
    return failed(code) ? code : slide.setDisplayMasterShapes(false);
}

} // namespace

// Takes back what hideBehind did: copies away, tag away, pages behind shown again. A slide without
// the tag is left alone, so one whose art was switched off by someone else stays like that.
HRESULT showHiddenOrnaments(_Slide& slide)
{
    if (!slide.tags().contains(artOnSlideTag))
        return S_FALSE;
    std::vector<Shape*> copies = slide.shapes().range().shapes();
    std::erase_if(copies, [](Shape* shape) { return !shape->tags().contains(artOnSlideTag); });
    HRESULT code = copies.empty() ? S_OK : ShapeRange(copies).remove();
    if (succeeded(code))
        code = slide.tags().remove(artOnSlideTag);
    return failed(code) ? code : slide.setDisplayMasterShapes(true);
}

// Tries to rearrange the whole art behind the slide so that it stands beside the content. Steps
// back with S_FALSE where another ground or a very long title makes this pointless, or where no
// arrangement fits.
static HRESULT moveArtBesideContent(_Slide& slide)
{
    const Ornaments behind = artBehind(slide);
    if (behind.empty() || hasOwnPicture(slide) || isLongTitle(slide))
        return S_FALSE;
    // Beside a panel, `hideOthersInTheWay` doesn't look at it.
    const SmallArt small = hasPanel(behind, slide) ? SmallArt::Leaves : SmallArt::Stays;
    const std::optional<ArtChanges> changes = changesBesideContent(slide, behind, small);
    if (!changes)
        return S_FALSE;
    // Has to be taken before hideBehind, for afterwards the former ground of the words is gone.
    const TextContrasts before(slide);
    const HRESULT code = hideBehind(slide, behind, changes->leaving, changes->places);
    return failed(code) ? code : keepTextsReadable(slide, before);
}

// Decides figure by figure whether an ornament stays, changes or leaves, and carries that out at
// the end. Logos move first, then marks of the title are settled, then the other figures; until
// the decisions are complete no ornament is touched, so each is judged against the same page.
static HRESULT hideOthersInTheWay(_Slide& slide, const ShapeRange& art)
{
    const Ornaments behind = ornamentsBehind(slide);
    Ornaments all = ornamentsOn(slide, art);
    all.insert(all.begin(), behind.begin(), behind.end());
    if (all.empty())
        return S_FALSE;
    const bool isOnPicture = hasOwnPicture(slide);
    // On a picture of the slide's own no ornament suits, so all figures leave there.
    const auto suits = [&](const Ornaments& figure) { return !isOnPicture && !sinksIntoOwnPage(figure, slide); };
    const std::vector<Ornaments> figures = figuresOf(all);
    std::vector<QRectF> bars;
    for (const Ornaments& figure : figures)
        if (suits(figure))
            std::ranges::transform(figure, std::back_inserter(bars), &Ornament::frame);
    // Logos go first: a small step may free a bar that would otherwise have to leave, and
    // OwnContent below is to see them at their new places.
    if (const HRESULT moved = moveLogosOffBars(slide, bars); failed(moved))
        return moved;
    const OwnContent content(slide, all);
    std::vector<Shape*> leaving;
    Places changed;
    // On a picture of its own the slide loses the marks with the rest, so there is no need to
    // level them.
    if (!isOnPicture)
        keepMarksLevel(slide, all, leaving, changed);
    for (const Ornaments& figure : figures) {
        const bool isMark =
            changed.contains(figure.front().shape) || std::ranges::find(leaving, figure.front().shape) != leaving.end();
        const bool suitsPage = suits(figure);
        // Marks that move or leave are settled already. A figure that suits the page and disturbs
        // nothing stays untouched.
        if (isMark || (suitsPage && !content.disturbs(figure)))
            continue;
        std::optional<QTransform> change;
        // The mildest change is tried first: a stripe gets shorter. Only if that isn't possible is
        // a large disc moved or scaled, and what fits neither way leaves.
        if (suitsPage)
            change = endBesideLogo(figure, content, slide.size());
        if (suitsPage && !change && isLargeDisc(figure, slide.size()) && !isLongTitle(slide))
            change = changeThatFits(figure, content, slide);
        // One change for all parts, so that a figure keeps its shape, or leaves as a whole.
        for (const Ornament& one : figure)
            if (change)
                changed[one.shape] = change->mapRect(one.shape->frame());
            else
                leaving.push_back(one.shape);
    }
    if (leaving.empty() && changed.empty())
        return S_FALSE;
    const auto leaves = [&](const Ornament& one) { return std::ranges::find(leaving, one.shape) != leaving.end(); };
    const auto staysAlongSide = [&](const Ornament& one) {
        return !leaves(one) && isAlongSide(one.frame, slide.size());
    };
    // If more than half of the visible area goes, the rest goes too: with 60 of 100 leaving, 120
    // is above 100. Art along a side of the page prevents this, for it looks complete by itself,
    // and a rule under the title stays with its words.
    if (2 * areaOf(leaving) > areaOf(shapesOf(all)) && std::ranges::none_of(all, staysAlongSide))
        for (const Ornament& one : all) // the rest would be a scrap
            if (!leaves(one) && !isRuleOfTitle(one.frame, slide))
                leaving.push_back(one.shape);
    const auto changes = [&](const Ornament& one) { return leaves(one) || changed.contains(one.shape); };
    const TextContrasts before(slide); // words on them have colours that suit them
    std::vector<QRectF> places, ofSlide;
    // These are the frames before the change, where words may have stood on art that is about to
    // go. Those behind the slide are kept apart, since panels may hide parts of them.
    for (const Ornament& one : all)
        if (changes(one))
            (&one.shape->page() == &slide ? ofSlide : places).push_back(one.frame);
    places = seenBesidePanels(places, slide);
    places.insert(places.end(), ofSlide.begin(), ofSlide.end());
    for (const Ornament& one : all) {
        if (&one.shape->page() != &slide || !changes(one))
            continue;
        // Ornaments on the slide itself can be changed directly, without a copy.
        if (const HRESULT code = leaves(one) ? one.shape->remove() : one.shape->setFrame(changed[one.shape]);
            failed(code))
            return code;
    }
    // One change behind the slide is enough to bring all of that art onto it, because the pages
    // behind can be switched off only together.
    HRESULT code = std::ranges::any_of(behind, changes) ? hideBehind(slide, behind, leaving, changed) : S_OK;
    // Words that touched a changed ornament may have had a colour made for it, so they get their
    // own back before contrasts are checked.
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const QRectF words = leaf->hasText() ? shapeWordBounds(leaf->api()) : QRectF();
            !failed(code) && std::ranges::any_of(places, [&](const QRectF& one) { return one.intersects(words); }))
            code = returnOwnInk(leaf->api());
    return failed(code) ? code : keepTextsReadable(slide, before);
}

HRESULT hideOrnamentsInTheWay(_Slide& slide, const ShapeRange& art)
{
    // If this has moved the art, the slide now holds tagged copies and shows nothing behind it,
    // and the next call judges those copies as ornaments of the slide.
    const HRESULT moved = moveArtBesideContent(slide);
    if (failed(moved))
        return moved;
    const HRESULT hidden = hideOthersInTheWay(slide, art);
    // The second part may find nothing to do although the first has changed the slide; the answer
    // of the first counts then.
    return hidden == S_FALSE ? moved : hidden;
}

HRESULT hideOrnamentsBelowPictures(_Slide& slide, _Slide& former)
{
    std::vector<QRectF> kept, ofDesign;
    std::vector<Shape*> art;
    for (Shape* shape : slide.shapes().range()) {
        // Shapes with an id that the former slide had are the user's, as are logos with their tag;
        // the rest came with the design.
        const bool isKept = former.shapes().findById(shape->id()) || shape->tags().contains(theme_color::keptLogoTag);
        if (shape->drawing().isPicture() || shape->fill().hasBlip())
            (isKept ? kept : ofDesign).push_back(seenFrame(*shape));
        else if (!isKept && !shape->drawing().hasText())
            art.push_back(shape);
    }
    // What remains is art of the design that meets a kept picture. Art that also meets a picture
    // of the design was composed with it and is left alone.
    std::erase_if(art, [&](Shape* shape) {
        const auto isOn = [frame = seenFrame(*shape)](const QRectF& picture) { return picture.intersects(frame); };
        return std::ranges::none_of(kept, isOn) || std::ranges::any_of(ofDesign, isOn);
    });
    if (!art.empty())
        return hideOrnamentsInTheWay(slide, ShapeRange(art));
    // With no such art on the slide the others are looked at only if art from behind has just come
    // onto it; otherwise the slide stays as the design made it.
    const HRESULT moved = moveArtBesideContent(slide);
    const HRESULT hidden = moved == S_OK ? hideOthersInTheWay(slide, {}) : moved;
    return hidden == S_FALSE ? moved : hidden;
}

} // namespace theme_template
