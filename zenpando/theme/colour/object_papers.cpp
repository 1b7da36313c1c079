/*
 * Keeps pictures, equations and embedded objects readable on the ground they lie on.
 * DrawingContrasts samples on construction the ground of each shown drawing, on the slide and on
 * the pages it inherits from, under a digest of the original picture; keepVisible later walks a
 * page and hands the drawings it is meant for, with that ground, to keepDrawingVisible. Embedded
 * objects go another way: layPapersBehindObjects removes the papers of an earlier run, finds
 * objects whose dark ink would be lost, and lays light boxes behind them. Both walks add a shape
 * to the grounds only after its own turn, so it is judged against what came before it.
 */
#include "zenpando/theme/colour/object_papers.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/pictures/recolored_pictures.h"
#include "zenpando/document/pictures/signs.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/painted_shapes.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/theme/colour/art_pictures.h"
#include "zenpando/theme/colour/engine/pictures/dark_drawings.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"
#include "zenpando/theme/colour/engine/pictures/picture_inks.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"
#include "zenpando/theme/colour/engine/pictures/seen_parts.h"
#include "zenpando/theme/colour/engine/unit_colors.h"

#include <algorithm>
#include <array>

using namespace BEAUTIFYDOCUMENT;

namespace theme_color
{

namespace
{

const QString paperTag = QStringLiteral("THEME_PAPER");

bool isDrawing(const drawing::AbstractShape* shape)
{
    return shape->isPicture() || shape->isEquation();
}

// In whatever colours: what was turned for one ground may have to be seen on another before the change has settled.
QByteArray pictureOf(const drawing::AbstractShape& shape)
{
    return digestOfOriginal(shape.picture().blip().blipAtom());
}

bool hasShapesOnPictures(_Slide& slide)
{
    // Filled during the walk, so a shape is compared with just those pictures that come before it
    // in the order of the leaves. A picture lying on another picture doesn't count.
    std::vector<QRectF> pictures;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const Shape& shape = leaf->api();
        if (!isShown(shape) || shape.isPlaceholder())
            continue;
        const QRectF frame = shape.frame();
        if (leaf->isPicture())
            pictures.push_back(frame);
        else if (std::ranges::any_of(pictures, [&](const QRectF& picture) {
                     return picture.intersects(frame.adjusted(0, 0, 1, 1)); // lines may have no width
                 }))
            return true;
    }
    return false;
}

// Waves or a hill from the master are no drawing that paper would suit.
bool isNoArt(Shape& picture)
{
    // Ordinary pictures pass too. Left out are just those with the kept-logo tag that lie along an
    // edge and not out of the ground.
    return !picture.tags().contains(keptLogoTag) || isOutOfGround(picture) || !isAlongEdge(picture);
}

bool isOpaquePicture(Shape& shape)
{
    // Without picture data the answer is no, so such a shape is passed over.
    const drawing::PictureAtomPtr picture = shape.drawing().picture().blip().blipAtom();
    return picture && !BEAUTIFYDOCUMENT::isSeeThrough(smallCopyOf(*picture));
}

// With white paper all around what is drawn on it, whatever has become of that.
bool isOnWhitePaper(Shape& shape)
{
    constexpr int nearly = 20; // of 255
    const drawing::Fill shown = shape.drawing().picture();
    // The original is judged, since the picture shown may have been cut out or recoloured by now.
    // Where the white has been cleared in the blip itself, no original is looked up and the answer
    // is no.
    const drawing::PictureAtomPtr former =
        theme_color::hasClearedWhite(shown.blip()) ? nullptr : originalOf(shown.blip().blipAtom());
    const QImage image = former ? smallCopyOf(*former) : QImage();
    const QRect rim = image.rect();
    // Four corners stand for the whole rim, and a clear corner counts as white. The null test has
    // to come first, because an empty image has no pixels to read.
    return !image.isNull() && isShown(shape) && !isLogoOfDeck(shape) && !isOutOfGround(shape) &&
           std::ranges::all_of(std::array{rim.topLeft(), rim.topRight(), rim.bottomLeft(), rim.bottomRight()},
                               [&](const QPoint& corner) {
                                   return qAlpha(image.pixel(corner)) == 0 ||
                                          differenceBetween(image.pixel(corner), 0xFFFFFFFF) < nearly;
                               });
}

bool hasLostPaper(Shape& shape)
{
    return hasPaper(shape) || isRecolored(shape.drawing().picture().blip().blipAtom());
}

// Beside a drawing that has kept its paper, others look badly cut out. Those that have it back.
std::vector<Shape*> keepPapersAlike(_Slide& slide, const std::vector<Shape*>& onCards)
{
    // On a page of 960 by 540 points, drawings below 0.15 * 518400 = 77760 square points can set
    // the measure. If the largest of them has 10000, cut-out ones below 25000 get their paper
    // back.
    constexpr double largest = 0.15, alike = 2.5; // of the page, times as large; cut out they are smaller
    const auto areaOf = [](const Shape* shape) { return shape->width() * shape->height(); };
    const double page = slide.size().width() * slide.size().height();
    std::vector<Shape*> cut;
    double whole = 0;
    const auto takeAsWhole = [&](const Shape* shape) {
        if (areaOf(shape) < largest * page)
            whole = std::max<double>(whole, areaOf(shape));
    };
    // Drawings that need cards count as whole ones too, so they can bring back the paper of others
    // even if no picture on the slide has kept its own.
    std::ranges::for_each(onCards, takeAsWhole);
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (Shape& shape = leaf->api(); leaf->isPicture() && isOnWhitePaper(shape)) {
            if (hasLostPaper(shape))
                cut.push_back(&shape);
            else if (isOpaquePicture(shape))
                takeAsWhole(&shape);
        }
    // If no whole drawing was found, the limit is 0, every area reaches it, and nothing is given
    // back.
    std::erase_if(cut, [&](const Shape* shape) { return areaOf(shape) >= alike * whole; });
    // hasLostPaper holds for either of two reasons, so both are undone without asking which it
    // was.
    for (Shape* shape : cut) {
        takePaperAway(*shape);
        takeFormerDrawingBack(*shape);
    }
    return cut;
}

// The area is in points on the page. The object belongs to the slide and is merely pointed to.
struct Paper {
    QRectF area;
    Shape* object;
};

// Letters that reach into the margin from beside the drawing, such as those of a title, stand on the page.
QRectF clearOfWords(QRectF paper, const QRectF& ink, const Shape& drawing)
{
    for (const drawing::AbstractShape* leaf : collectSlideShapes(drawing.page().shapes(), Collect::Leaves)) {
        if (!leaf->hasText() || !isShown(leaf->api()))
            continue;
        // The paper gives way to a line of text but not beyond the ink. With paper from 92, ink
        // from 100 and a line from 80 to 96, the top moves to 96; if the line reached 104, it
        // would stop at 100. Lines whose centre is level with the ink, such as labels at its side,
        // change nothing.
        for (const QRectF& line : seenLines(*leaf))
            if (line.intersects(paper) && line.center().y() < ink.top())
                paper.setTop(std::min(line.bottom(), ink.top()));
            else if (line.intersects(paper) && line.center().y() > ink.bottom())
                paper.setBottom(std::max(line.top(), ink.bottom()));
    }
    return paper;
}

// Where white paper would have to lie behind a drawing that can't have its own: its black lines sink into such a
// ground. On the page; null for others.
QRectF neededPaper(const Shape& drawing, QRgb ground)
{
    constexpr double gap = 8, smallest = 6; // points; specks at the edge of an empty chart are no drawing
    const QImage image = paintAlone(drawing);
    const ColorClusters behind{ColorCluster::of(ground)};
    constexpr QRgb white = 0xFFFFFFFF;
    // On a ground that isn't dark no paper is needed. On a dark one any of the three signs is
    // enough: ink that sinks, white boxes, or ink that shows on white but is lost on the ground.
    if (!isDarkGround(behind) ||
        !(sinks(inkOf(image, behind, {})) || hasWhiteBoxes(image) || losesInk({image, white}, {image, ground})))
        return {};
    // The bounds of whatever is painted at all. A null rectangle united with a pixel gives that
    // pixel; if nothing is painted it stays null and fails the test for size below.
    QRect painted;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            if (qAlpha(image.pixel(x, y)) > 0)
                painted |= QRect(x, y, 1, 1);
    const QRectF frame = drawing.frame(), page({}, drawing.page().size());
    // The scale applies before the shift: with an image 400 pixels wide in a frame 200 points wide
    // at left 50, pixel 100 lands at 100 * 0.5 + 50 = 100.
    const QTransform toPage = QTransform::fromTranslate(frame.left(), frame.top())
                                  .scale(frame.width() / image.width(), frame.height() / image.height());
    const QRectF ink = toPage.mapRect(QRectF(painted));
    if (const QRectF seen = ink & page; std::max(seen.width(), seen.height()) < smallest)
        return {};
    // The margin asked for is at most half the way to the nearest page edge: 6 points free give 3,
    // and 40 give the full 8. Where the ink touches or crosses an edge the full gap is asked for,
    // and the cut with the page below trims it.
    const double free = std::min({ink.left(), ink.top(), page.right() - ink.right(), page.bottom() - ink.bottom()});
    const double margin = gapAround(ink, drawing, free > 0 ? std::min(gap, free / 2) : gap);
    return clearOfWords(ink.adjusted(-margin, -margin, margin, margin) & page, ink, drawing);
}

// Of an object, which has its former inks again. Like pictures it goes without where lighter ones do.
QRectF paperAfterTurning(Shape& object, QRgb ground)
{
    takeFormerDrawingBack(object);
    const QRectF paper = neededPaper(object, ground);
    // The object is turned only once paper has proved necessary, and where turning succeeds it
    // needs none.
    return paper.isEmpty() || turnDrawingDark(object, ground) ? QRectF() : paper;
}

std::vector<Paper> neededPapers(_Slide& slide)
{
    const DrawingShapes leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
    // Spares slides without embedded objects the sampling of their grounds.
    if (std::ranges::none_of(leaves, &drawing::AbstractShape::isEmbeddedObject))
        return {};
    std::vector<Paper> papers;
    SlideGrounds grounds(slide, SlideGrounds::PageAlone);
    for (drawing::AbstractShape* leaf : leaves) {
        Shape& shape = leaf->api();
        if (!isShown(shape))
            continue;
        // If no ground can be told behind the frame, the object is left as it is and gets no
        // paper.
        if (leaf->isEmbeddedObject())
            if (const std::optional<QColor> ground = grounds.behind(shape.frame()))
                if (const QRectF paper = paperAfterTurning(shape, ground->rgb()); !paper.isEmpty())
                    papers.push_back({paper, &shape});
        // Added after its own turn, since otherwise behind() would find the object itself. Shapes
        // that aren't embedded join as well, because they may be the ground of a later one.
        grounds.add(shape);
    }
    return papers;
}

bool hides(const QRectF& paper, const drawing::AbstractShape& leaf)
{
    if (!leaf.hasText()) {
        // QRectF::intersects finds nothing for a rectangle without width or height, as a straight
        // line has, hence the thickening.
        const QRectF place = thickened(seenRect(leaf.api()));
        return place.intersects(paper) && !place.contains(paper); // that would be its ground
    }
    // Text counts by its lines, not by its frame, so paper may reach into the empty part of a text
    // box.
    return std::ranges::any_of(seenLines(leaf), [&](const QRectF& line) { return line.intersects(paper); });
}

// A box that only covers what the master has there.
bool isInColorOf(const SlideGrounds& page, const drawing::AbstractShape& leaf)
{
    const drawing::Fill fill = leaf.api().fill();
    const std::optional<QColor> behind = page.behind(leaf.api().frame());
    // The fill may name a theme colour, so it is resolved through the page's theme before it is
    // compared with the sampled ground. An unknown ground counts as different.
    return !leaf.hasText() && !leaf.api().line().isVisible() && fill.kind() == drawing::FillType::Solid && behind &&
           differenceBetween(fill.color().toRgb(leaf.api().page().themeAgent().interpreter()), behind->rgb()) <= noise;
}

// Right below its object, where no box in the page's colour lies on it, unless it would hide something there.
void layBelow(Shape& paper, const Paper& needed)
{
    // Positions are compared at the top level, so an object inside a group goes by the place of
    // its group.
    const int position = getTopLevelShape(&needed.object->drawing())->api().zOrderPosition();
    const SlideGrounds page(needed.object->page(), SlideGrounds::PageAlone);
    for (const drawing::AbstractShape* leaf : collectSlideShapes(needed.object->page().shapes(), Collect::Leaves)) {
        // The break relies on leaves that come from back to front: from here on they lie at the
        // object's height or above it, where paper below the object can't cover them.
        if (getTopLevelShape(&leaf->api().drawing())->api().zOrderPosition() >= position)
            break;
        // Other papers are passed over, or two that overlap would send one of them to the back.
        if (isShown(leaf->api()) && !leaf->api().tags().contains(paperTag) && hides(needed.area, *leaf) &&
            !isInColorOf(page, *leaf)) {
            paper.zOrder(Shape::ToBack);
            return;
        }
    }
    paper.setZOrderPosition(position);
}

Shape* addPaper(const Paper& needed, const char* form, const drawing::Fill& fill)
{
    const QRectF& area = needed.area;
    Shape* paper = needed.object->page().shapes().addShape(form, area.left(), area.top(), area.width(), area.height());
    if (!paper)
        return nullptr;
    drawing::Outline none;
    none.setFill(drawing::Fill(drawing::FillType::None));
    paper->setLine(none);
    paper->setFill(fill);
    // This is how a later run finds the paper to remove it, and how layBelow tells papers from
    // content, so it has to be set before that call.
    paper->tags().add(paperTag, QStringLiteral("1"));
    layBelow(*paper, needed);
    return paper;
}

} // namespace

bool isPictureInAccents(const Shape& shape)
{
    const auto isAccent = [](const drawing::Color& color) {
        // Relies on the six accents standing in a row in the enum.
        return color.getScheme() >= drawing::Color::Accent1 && color.getScheme() <= drawing::Color::Accent6;
    };
    return std::ranges::any_of(shape.drawing().picture().blip().effects(), [&](const drawing::BlipEffect& effect) {
        // One accent at either end of the duotone is enough.
        return effect.kind == drawing::BlipEffect::Kind::Duotone && (isAccent(effect.from) || isAccent(effect.to));
    });
}

DrawingContrasts::DrawingContrasts(SlideBase& shown, const QHash<QByteArray, QRgb>& groundsOfMarks)
{
    // The given grounds go in first. The walk below doesn't replace an entry that is there, so
    // they win over what would be sampled.
    for (auto mark = groundsOfMarks.begin(); mark != groundsOfMarks.end(); ++mark) {
        m_grounds.insert(mark.key(), {ColorCluster::of(*mark)});
        m_marks.insert(mark.key());
    }
    // Goes from the slide up through its parents and ends after a page that doesn't show its
    // master's shapes, since nothing above that page is seen.
    for (SlideBase* page = &shown; page;
         page = page->displayMasterShapes() == TriFalse ? nullptr : page->parentPage()) { // a logo may come from there
        SlidePicture ground(*page, {});
        // Sampled before any shape is added as a cover, so this is the bare page. keepVisible
        // falls back on it for pictures without a ground of their own.
        if (page == &shown)
            m_page = mainGround(ground.sampleArea(QRectF({}, shown.size())));
        const std::vector<drawing::AbstractShape*> leaves = collectSlideShapes(page->shapes(), Collect::Leaves);
        if (std::ranges::none_of(leaves, isDrawing))
            continue;
        for (drawing::AbstractShape* leaf : leaves) {
            if (!isShown(leaf->api()))
                continue;
            // The first place where a picture is met settles its ground. As the walk starts at the
            // slide, a logo found there and on the master keeps the ground that it has on the
            // slide.
            if (const QByteArray picture = isDrawing(leaf) ? pictureOf(*leaf) : QByteArray();
                !picture.isEmpty() && !m_grounds.contains(picture))
                m_grounds.insert(picture, mainGround(ground.sampleShapeColors(leaf->api())));
            // Comes after the sampling, so a drawing isn't taken for its own ground. Shapes that
            // are no drawings are added too, as they may lie under a later one.
            ground.addCover(leaf->api());
        }
    }
}

std::vector<Shape*> DrawingContrasts::keepVisible(_Slide& slide) const
{
    // The drawings on cards are found first, because keepPapersAlike measures the others against
    // them. The caller gets both kinds in one list.
    std::vector<Shape*> onCards = keepVisible(slide, isNoArt);
    std::ranges::copy(keepPapersAlike(slide, onCards), std::back_inserter(onCards));
    return onCards;
}

void DrawingContrasts::turnDrawingsBelowOthers(_Slide& slide) const
{
    // Opaque pictures are treated here just where some other shape lies on a picture; elsewhere
    // the slide stays untouched.
    if (hasShapesOnPictures(slide))
        keepVisible(slide, isOpaquePicture);
}

void DrawingContrasts::keepLogosVisible(SlideBase& page) const
{
    // The lambda can't capture anything, as keepVisible takes a plain function pointer. On layouts
    // and masters just logos, emblems and drawn rules are meant; on a slide, pictures in accent
    // colours that pass isNoArt join them.
    keepVisible(page, [](Shape& picture) {
        const bool isOfSlide = picture.page().kind() == PageKind::Slide;
        return isLogo(picture) || isEmblem(picture) || isDrawnRule(picture) ||
               (isOfSlide && isPictureInAccents(picture) && isNoArt(picture));
    });
}

std::vector<Shape*> DrawingContrasts::keepVisible(SlideBase& page, bool (*isMeant)(Shape& picture)) const
{
    const std::vector<drawing::AbstractShape*> leaves = collectSlideShapes(page.shapes(), Collect::Leaves);
    // Looks ahead so that a page without any such drawing is spared the colour context.
    if (std::ranges::none_of(leaves, [&](const auto* leaf) { return isDrawing(leaf) && isMeant(leaf->api()); }))
        return {};
    std::vector<Shape*> needCards;
    const UpdateThemeColorParams params;
    ChangeThemeColorContext context(page, true, params);
    for (drawing::AbstractShape* leaf : leaves) {
        if (!isShown(leaf->api()))
            continue;
        // The ground is the one sampled on construction, not what context has gathered in this
        // walk; a picture not met then gets that of the bare page. A drawing goes on the list when
        // keepDrawingVisible returns true.
        if (isDrawing(leaf) && isMeant(leaf->api()) &&
            keepDrawingVisible(context, leaf->api(), m_grounds.value(pictureOf(*leaf), m_page),
                               m_marks.contains(pictureOf(*leaf))))
            needCards.push_back(&leaf->api());
        context.picture.addCover(leaf->api());
    }
    return needCards;
}

void layPapersBehindObjects(_Slide& slide)
{
    // Old papers have to go before the grounds are sampled, or an object would seem to lie on a
    // light ground already and lose its paper in this run.
    for (Shape* shape : slide.shapes().range())
        if (shape->tags().contains(paperTag))
            shape->remove();
    constexpr double radius = 6; // points
    // The list is complete before the first paper is laid, so no new paper is taken for the ground
    // of another object.
    for (const Paper& needed : neededPapers(slide)) {
        Shape* paper = addPaper(needed, "roundRect", drawing::Fill::solid(drawing::Color(drawing::Color::Light1)));
        if (!paper)
            continue;
        drawing::Geometry2D form("roundRect");
        // The adjustment of a roundRect is its radius in 100000ths of the shorter side. For an
        // area of 100 by 60 points it is 100000 * 6 / 60 = 10000, so corners look alike on papers
        // of different sizes. The division holds because neededPapers leaves out empty areas.
        form.setAdjust("adj", qRound(100000 * radius / std::min(needed.area.width(), needed.area.height())));
        paper->drawing().setGeometry(form);
    }
}

} // namespace theme_color
