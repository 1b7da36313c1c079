/*
 * Remembers the logos, names and signs that a slide shows from its master, layout or ground, and
 * puts them back as pictures on the slide when a new look lacks them. The constructor has to run
 * while the old look is on; it gathers logos from picture shapes, from drawings made of several
 * shapes and from marks within ground pictures. Under the new look restore skips what is shown
 * anyway, clears ornaments away, seeks a place for each logo and tags the copy with its source.
 * That source, a name or digest of the picture, also serves to find copies again and to drop
 * needless ones.
 */
#include "zenpando/beautify/apply/memory/logos/keptlogos.h"

#include "zenpando/beautify/apply/memory/footers_in_place.h"
#include "zenpando/beautify/apply/memory/grounds/side_panels.h"
#include "zenpando/beautify/apply/memory/logos/free_places.h"
#include "zenpando/beautify/apply/memory/logos/groundmarks.h"
#include "zenpando/beautify/apply/memory/logos/logo_boards.h"
#include "zenpando/beautify/apply/memory/logos/pagebehind.h"
#include "zenpando/beautify/apply/memory/logos/seen_pages.h"
#include "zenpando/beautify/apply/memory/logos/taken_places.h"
#include "zenpando/beautify/apply/memory/logos/title_beside_logo.h"
#include "zenpando/document/pictures/drawn_logos.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/pictures/signs.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/painted_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/theme/colour/art_pictures.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/text/textlayout.h"

#include <QCache>
#include <QPainter>

#include <algorithm>
#include <optional>

using namespace BEAUTIFYDOCUMENT;
using namespace seen_pages;

namespace
{

// A picture over the whole page of a master or layout.
bool isWholeGround(const drawing::AbstractShape& shape)
{
    // On a page of 960 by 540 points, 9.6 points at the sides and 5.4 above and below may stay
    // bare.
    constexpr double almost = 0.01; // of the page
    const Shape& api = shape.api();
    const QSizeF page = api.page().size();
    const double across = almost * page.width(), down = almost * page.height();
    if (!shape.isPicture() || api.rotation() != 0 || !shape.picture().blip().blipAtom() ||
        !api.frame().contains(QRectF({}, page).adjusted(across, down, -across, -down)))
        return false;
    // A crop can go either way, hence the absolute values.
    const drawing::RelativeRectangle crop = shape.picture().sourceRectangle();
    return std::max({std::abs(crop.left), std::abs(crop.top), std::abs(crop.right), std::abs(crop.bottom)}) < almost;
}

// An opaque picture from edge to edge is ground, too, with a logo on it or not.
bool isBand(const drawing::AbstractShape& shape)
{
    const Shape& api = shape.api();
    const drawing::PictureAtomPtr atom = shape.isPicture() ? shape.picture().blip().blipAtom() : nullptr;
    // The atom is asked first, since the small copy is made from it. A picture one can see through
    // is drawn on a ground and is none itself.
    return atom && api.rotation() == 0 && isAcross(api.frame(), api.page().size()) && !isSeeThrough(smallCopyOf(*atom));
}

// From the back.
DrawingShapes groundPicturesBehind(_Slide& slide)
{
    DrawingShapes grounds;
    forEachPage(slide, [&](SlideBase& page) {
        // The slide's own pictures are its content and are left out.
        DrawingShapes ofPage = &page == &slide ? DrawingShapes() : collectSlideShapes(page.shapes(), Collect::Leaves);
        std::erase_if(
            ofPage, [](const auto* leaf) { return !isShown(leaf->api()) || !(isWholeGround(*leaf) || isBand(*leaf)); });
        // What a later page brings goes before all found so far, while the order within a page
        // stays. paintedTogether relies on this order, and so does the constructor, which names
        // the ground after the last picture.
        grounds.insert(grounds.begin(), ofPage.begin(), ofPage.end());
    });
    return grounds;
}

// As they lie on each other.
drawing::PictureAtomPtr paintedTogether(const DrawingShapes& pictures, _Slide& slide)
{
    constexpr int mostKnown = 16, longestSide = 2400;
    static QCache<QByteArray, drawing::PictureAtomPtr> known(mostKnown); // each slide asks
    QByteArray name;
    // The order of the pictures is part of the key, as another order would look different.
    for (const drawing::AbstractShape* picture : pictures)
        name += pictureOf(*picture) + QByteArray::number(picture->api().top());
    // The cache owns what is put in. Each entry costs one of sixteen, so a new one is not refused
    // and can be read right after.
    if (!known.contains(name))
        known.insert(name, new drawing::PictureAtomPtr(drawing::PictureAtom::fromImage(
                               paintShapes(pictures, QRectF({}, slide.size()), longestSide, &slide))));
    return *known.object(name);
}

// A picture that only this slide has is its content.
bool sharesGround(_Slide& slide, const drawing::PictureAtom& ground)
{
    // A ground that comes from a layout or master is shared by its nature.
    if (&pageOfGround(slide) != &slide)
        return true;
    // The slide itself is passed over, or it would find its own ground and every ground would be
    // shared.
    return std::ranges::any_of(slide.presentation().slides().all(), [&](_Slide* one) {
        const drawing::PictureAtomPtr other = one == &slide ? nullptr : groundPictureOf(*one);
        return other && other->digest() == ground.digest();
    });
}

// Back in a look that has the logo or the words itself, the slide would show them twice.
void removeNeedlessCopies(_Slide& slide)
{
    // The copy stands on the slide itself, so the search is limited to the pages behind it;
    // otherwise each copy would find itself and go. Copies of words are known by their text,
    // pictures by the source in their tag.
    for (Shape* shape : slide.shapes().range())
        if (shape->tags().contains(theme_color::keptLogoTag) &&
            (shape->drawing().hasText()
                 ? saysOn(slide, wordsOf(shape->drawing()), Pages::Behind)
                 : isShownOn(slide, QByteArray::fromHex(shape->tags().value(theme_color::keptLogoTag).toLatin1()),
                             Pages::Behind)))
            shape->remove();
}

// The seal in the middle of a cover is one, too: other layouts show it in a corner.
bool isLogoElsewhere(const _Slide& slide, const Shape& shape)
{
    // An empty name is ruled out below, since two shapes without a picture would otherwise seem to
    // show the same one.
    const QByteArray picture = shape.drawing().isPicture() ? pictureOf(shape.drawing()) : QByteArray();
    const _Master* master = slide.master();
    return !picture.isEmpty() && master && std::ranges::any_of(master->layouts(), [&](CustomLayout* layout) {
        return std::ranges::any_of(layout->shapes().range(), [&](const Shape* other) {
            return isLogo(*other) && pictureOf(other->drawing()) == picture;
        });
    });
}

// A date that the user has on the logo.
QSet<QString> wordsOn(const QRectF& logo, _Slide& slide)
{
    QSet<QString> words;
    // Lines count and not the frame of the text, which may reach over the logo with nothing
    // written there.
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (isShown(leaf->api()) &&
            std::ranges::any_of(linesOf(*leaf), [&](const QRectF& line) { return line.intersects(logo); }))
            words.insert(wordsOf(*leaf));
    return words;
}

// Tables and charts that hide a part of the logo, and pictures that lie on a band along the page.
QSet<int> tablesOn(const QRectF& logo, _Slide& slide)
{
    // On any smaller logo a picture of the slide is not noted here, while tables and charts are.
    const bool isBand = isAcross(logo, slide.size());
    QSet<int> ids;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (isShown(leaf->api()) && (leaf->hasTable() || leaf->hasChart() || (isBand && leaf->isPicture())) &&
            seenFrame(leaf->api()).intersects(logo))
            ids.insert(leaf->id());
    return ids;
}

bool isCentered(const drawing::AbstractShape& words)
{
    // The first paragraph speaks for all. The callers make sure first that there are lines.
    return words.textBody()->paragraphProperties(0).get(text::ParagraphAlignment) == AlignCenter;
}

// The words of the slide that begin where the logo above them does. Centred ones do so by chance.
QString wordsBelow(const QRectF& logo, _Slide& slide)
{
    // Less than this counts as the same edge: with a logo at 40, words at 42.5 begin with it and
    // words at 43 do not. How far below they stand makes no difference, and the first that fit are
    // taken.
    constexpr double near = 3; // points
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const std::vector<QRectF> lines = isShown(leaf->api()) ? linesOf(*leaf) : std::vector<QRectF>();
            !lines.empty() && !isCentered(*leaf) && lines.front().top() >= logo.bottom() &&
            std::abs(lines.front().left() - logo.left()) < near)
            return wordsOf(*leaf);
    return {};
}

// It begins where they do now, or stands in their middle. Not beside the place of these words: a page number at the
// right may begin nearer to the page's edge than any logo ends.
QRectF placeAboveWords(const QRectF& place, const QString& words, _Slide& slide, const std::vector<QRectF>& taken)
{
    constexpr double seen = 4; // points; for less it would only jump from slide to slide
    const DrawingShapes leaves =
        words.isEmpty() ? DrawingShapes() : collectSlideShapes(slide.shapes(), Collect::Leaves);
    // The words are found again by their text, because the new look may have moved them.
    const auto below =
        std::ranges::find_if(leaves, [&](drawing::AbstractShape* leaf) { return wordsOf(*leaf) == words; });
    const std::vector<QRectF> lines = below == leaves.end() ? std::vector<QRectF>() : linesOf(**below);
    // Words that are gone or now begin higher than the logo ends give no edge to go by.
    if (lines.empty() || lines.front().top() < place.bottom())
        return place;
    QRectF above = place;
    // A logo 100 wide over a centred line whose middle is at 300 begins at 250.
    above.moveLeft(isCentered(**below) ? lines.front().center().x() - place.width() / 2 : lines.front().left());
    if (std::abs(above.left() - place.left()) < seen)
        return place;
    // The logo may move within the span of the words and its own place together, so following the
    // words does not carry it further out than either.
    const QRectF room = (*below)->api().frame() | place;
    return above.left() >= room.left() && above.right() <= room.right() && isFree(above, taken) ? above : place;
}

// On which all else of it is drawn. It stood out, but a white page would swallow it.
bool hasLightBoard(const DrawnLogo& logo, QRgb ground)
{
    // The first part is the board. It must be one of several, have a solid fill and hold the
    // frames of all the others.
    const Shape& board = logo.parts.front()->api();
    const drawing::Fill fill = board.fill();
    if (logo.parts.size() == 1 || fill.kind() != drawing::FillType::Solid ||
        !std::ranges::all_of(logo.parts, [&](const auto* part) { return board.frame().contains(part->api().frame()); }))
        return false;
    const QRgb color = fill.color().toRgb(board.page().themeAgent().interpreter());
    // Pale grey on dark blue passes: hardly to be seen on white, but clear on its old ground.
    return drawing::contrast(color, 0xFFFFFFFF) < drawing::visibleContrast &&
           drawing::contrast(color, ground) >= drawing::visibleContrast;
}

// Goes again wherever the logo is whole without it, as any ground into which one had melted.
PaintedLogo withGroundAround(const PaintedLogo& logo, QRgb ground, const QSizeF& page)
{
    constexpr double share = 0.12; // of the lower side
    const QRectF& frame = logo.frame;
    // A logo of 200 by 50 gets 6 points of air. If it begins 4 points from the left edge it gets 4
    // all round, and none where it already reaches past the page.
    const double air =
        std::max(0.0, std::min({share * std::min(frame.width(), frame.height()), frame.left(), frame.top(),
                                page.width() - frame.right(), page.height() - frame.bottom()}));
    const double pixels = logo.picture.width() / frame.width();
    const int rim = std::max(1, qRound(air * pixels));
    QImage whole(logo.picture.size() + QSize(2 * rim, 2 * rim), QImage::Format_ARGB32);
    whole.fill(ground);
    // The painter lives for this statement alone, so the picture is finished before it is
    // returned.
    QPainter(&whole).drawImage(rim, rim, logo.picture);
    // Reckoned back from whole pixels, to keep the scale of the logo. At 1.5 pixels to the point,
    // 5 points of air become 8 pixels, and the frame grows by 5.33 points.
    const double around = rim / pixels;
    return {whole, frame.adjusted(-around, -around, around, around)};
}

} // namespace

// Reads the old look, so the taken places, too, are those from before the change.
KeptLogos::KeptLogos(_Slide& slide)
    : m_taken(takenPlaces(slide))
{
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        m_shapes.insert(leaf->id());
    // In a design of ours signs, drawn logos and pictures used as ground are not searched for.
    // Shapes known as logos, and marks in the ground itself, still are.
    const bool isOurs = isOfOurDesign(slide);
    const auto names = [&](const Shape& shape) {
        return !isMereOrnament(shape) &&
               (isLogo(shape) || isLogoElsewhere(slide, shape) || (!isOurs && showsSign(shape)));
    };
    const auto isKnown = [&](const QByteArray& picture) { // copies can lie on each other
        return std::ranges::find(m_logos, picture, &Logo::source) != m_logos.end();
    };
    // This fills m_logos on its own. The parts it returns are kept out of the loop below, which
    // would add a picture among them a second time.
    const DrawingShapes drawn = isOurs ? DrawingShapes() : findDrawnLogos(slide);
    forEachPage(slide, [&](SlideBase& page) {
        m_pages.push_back(&page);
        // The slide gives no leaves, as what stands on it stays there anyway, but it is noted
        // among the pages.
        const DrawingShapes leaves =
            &page == &slide ? DrawingShapes() : collectSlideShapes(page.shapes(), Collect::Leaves);
        const bool hasLogo = std::ranges::any_of(leaves, [&](const auto* leaf) { return names(leaf->api()); });
        const auto goesAlong = [&](const Shape& shape) { // a pencil and its line are one drawing
            return names(shape) || (hasLogo && !isOurs && isDrawnLine(shape));
        };
        for (drawing::AbstractShape* leaf : leaves)
            if (const Shape& shape = leaf->api(); isShown(shape) && goesAlong(shape) && !isKnown(pictureOf(*leaf)) &&
                                                  std::ranges::find(drawn, leaf) == drawn.end()) {
                m_logos.push_back({pictureOf(*leaf), shownPictureOf(*leaf), leaf->geometry(), shape.frame(),
                                   wordsOn(shape.frame(), slide), tablesOn(shape.frame(), slide), false,
                                   isCutByPage(shape), fillsCorner(shape), BannerPanels(shape, slide)});
                // The painted picture has the board and the outline in it, so the form is dropped
                // and the frame becomes that of the whole. The source stays that of the bare
                // picture, by which a look that shows it is still recognised.
                if (const PaintedLogo whole = paintWithBoard(*leaf, slide); !whole.picture.isNull()) {
                    m_logos.back().picture = drawing::Fill::picture(drawing::PictureAtom::fromImage(whole.picture));
                    m_logos.back().form.reset();
                    m_logos.back().frame = whole.frame;
                    m_logos.back().hasBoard = true;
                }
            }
    });
    PageBehind page(slide);
    // What could not be seen before must not appear now. This comes before the marks are added,
    // which have a check of their own.
    std::erase_if(m_logos, [&](const Logo& logo) { return page.isBlank(logo.frame) || page.isCovered(logo.frame); });
    findWords(slide);
    const auto addMarks = [&](const drawing::PictureAtom& ground, const QRectF& whole, const QByteArray& source) {
        // The scale works first and the shift after it. On a whole page of 960 by 540, a mark that
        // begins at 30 of 1280 pixels lands at 22.5 points.
        const QTransform toPage =
            QTransform::fromTranslate(whole.left(), whole.top()).scale(whole.width(), whole.height());
        for (const GroundMark& mark : marksInGround(ground))
            if (const QRectF place = toPage.mapRect(mark.place); !page.isCovered(place)) {
                // A band that holds the mark goes, or the logo would come back twice, once within
                // the band.
                std::erase_if(m_logos, [&](const Logo& band) {
                    return isAcross(band.frame, slide.size()) && band.frame.contains(place);
                });
                // All marks of one ground get the same source. placeOf and the sorting out of
                // neighbours in restore count on that.
                m_logos.push_back({source, drawing::Fill::picture(mark.picture), {}, place, {}, {}});
                m_logos.back().isInGround = true;
                m_groundsOfMarks.insert(mark.picture->digest(), mark.around);
            }
    };
    // The ground may be stretched past the page or short of it, so the marks are placed by its own
    // rectangle.
    if (const drawing::PictureAtomPtr ground = groundPictureOf(slide); ground && sharesGround(slide, *ground))
        addMarks(*ground, groundOf(slide).stretchRectangle().appliedTo(QRectF({}, slide.size())), ground->digest());
    // These pictures are painted onto one image of the whole page, so here the page is the
    // rectangle, and the frontmost picture gives the source.
    if (const DrawingShapes grounds = isOurs ? DrawingShapes() : groundPicturesBehind(slide); !grounds.empty())
        addMarks(*paintedTogether(grounds, slide), QRectF({}, slide.size()), pictureOf(*grounds.back()));
    const QRectF title = wordsOfTitle(slide);
    // Last, when all logos are gathered, so that marks and drawn logos get their words and title,
    // too.
    for (Logo& logo : m_logos) {
        logo.wordsBelow = wordsBelow(logo.frame, slide);
        if (title.intersects(logo.frame))
            logo.title = title;
    }
}

DrawingShapes KeptLogos::findDrawnLogos(_Slide& slide)
{
    DrawingShapes parts;
    PageBehind behind(slide);
    forEachPage(slide, [&](SlideBase& page) {
        for (const DrawnLogo& drawn : &page == &slide ? std::vector<DrawnLogo>() : drawnLogosOn(page)) {
            if (behind.isBlank(drawn.frame) || belongsToPicture(drawn, page))
                continue;
            // Noted even if the logo is known already: the parts of a second copy must not be
            // taken for logos of their own.
            parts.insert(parts.end(), drawn.parts.begin(), drawn.parts.end());
            const bool isKnown = std::ranges::find(m_logos, drawn.name, &Logo::source) != m_logos.end();
            PaintedLogo painted = isKnown ? PaintedLogo() : paintLogo(drawn, slide);
            if (painted.picture.isNull())
                continue;
            // Taken around the frame as first painted, before any rim is added to it.
            const QRgb ground = behind.colorAround(painted.frame);
            const bool keepsGround = hasLightBoard(drawn, ground);
            if (keepsGround)
                painted = withGroundAround(painted, ground, slide.size());
            // A light board keeps its rim of ground. From any other logo the colour around it is
            // taken out, so that it can stand on another ground.
            const drawing::PictureAtomPtr picture =
                keepsGround ? drawing::PictureAtom::fromImage(painted.picture)
                            : theme_color::pictureWithoutColorAround(painted.picture, ground);
            m_logos.push_back({drawn.name,
                               drawing::Fill::picture(picture),
                               {},
                               painted.frame,
                               wordsOn(painted.frame, slide),
                               tablesOn(painted.frame, slide),
                               true});
            m_groundsOfMarks.insert(picture->digest(), ground);
        }
    });
    return parts;
}

bool KeptLogos::Logo::isOn(_Slide& slide) const
{
    // Without a picture there is nothing to put back, so it counts as shown. The second digest is
    // for pictures painted anew here, which differ from their source.
    const drawing::PictureAtomPtr& atom = picture.blip().blipAtom();
    return !atom || isShownOn(slide, source) || isShownOn(slide, atom->digest());
}

bool KeptLogos::areAllOn(_Slide& slide) const
{
    // True, too, if there are no logos at all.
    return std::ranges::all_of(m_logos, [&](const Logo& logo) { return logo.isOn(slide); });
}

// A little smaller, the parts still stand to each other as they did.
bool KeptLogos::isTornOn(_Slide& slide) const
{
    constexpr double near = 6;        // points
    constexpr double smallest = 0.75; // of its size, on a cover or an end; others do better in the look of their deck
    // On 960 by 540 points this is 41472 square points, which a logo of 240 by 180 just exceeds.
    constexpr double large = 0.08;    // of the page: most of what a cover shows
    constexpr double half = 0.6;      // of its size; the look's own art would be larger
    const bool isAtEnd = isFirstOrLast(slide);
    const double page = slide.size().width() * slide.size().height();
    struct Copy {
        QRectF frame;
        bool hasPaper = false;
    };
    // A copy is found by the digest of the picture that was put in. If there is none its frame is
    // empty, and nothing below calls that torn.
    const auto copyOf = [&](const Logo& part) {
        const drawing::PictureAtomPtr& picture = part.picture.blip().blipAtom();
        const std::vector<Shape*> shapes = slide.shapes().range().shapes();
        const auto copy = std::ranges::find_if(shapes, [&](const Shape* shape) {
            return picture && shape->drawing().isPicture() && pictureOf(shape->drawing()) == picture->digest();
        });
        return copy == shapes.end() ? Copy()
                                    : Copy{theme_color::frameWithoutPaper(**copy), theme_color::hasPaper(**copy)};
    };
    return std::ranges::any_of(m_logos, [&](const Logo& logo) {
        const bool isLarge = isAtEnd && logo.frame.width() * logo.frame.height() > large * page;
        const auto [place, hasPaper] = logo.isInGround || isLarge ? copyOf(logo) : Copy();
        // A large one of 240 points is torn at less than 144.
        if (isLarge && !place.isEmpty() && place.width() < half * logo.frame.width())
            return true;
        return logo.isInGround && !place.isEmpty() &&
               std::ranges::any_of(standingTogetherWith(logo, slide.size()), [&](const Logo* other) {
                   // The width tells how much the part has shrunk, and its neighbour must have
                   // come nearer by the same factor. One that stood 390 points lower should stand
                   // 312 lower at a scale of 0.8; if it is off by more than 6 points, across and
                   // down added up, the logo is torn.
                   const double scale = place.width() / logo.frame.width();
                   const QPointF way = (other->frame.topLeft() - logo.frame.topLeft()) * scale;
                   const auto [seen, hasPaperToo] = copyOf(*other);
                   return !seen.isEmpty() && other != &logo &&
                          ((isAtEnd && scale < smallest) || hasPaper != hasPaperToo ||
                           (seen.topLeft() - place.topLeft() - way).manhattanLength() > near);
               });
    });
}

QRectF KeptLogos::placeOf(const QByteArray& source) const
{
    // An unknown source gives an empty rectangle. For marks, the first one found stands for the
    // ground, and the answer spans all that stand together with it.
    const auto logo = std::ranges::find(m_logos, source, &Logo::source);
    if (logo == m_logos.end() || !logo->isInGround)
        return logo == m_logos.end() ? QRectF() : logo->frame;
    QRectF whole;
    for (const Logo* part : standingTogetherWith(*logo, {}))
        whole |= part->frame;
    return whole;
}

// Where a logo has no place as a whole, its slogan would go to another corner than the sign above it.
static QRectF nearPart(const QRectF& place, const QRectF& part, const QSizeF& page, const std::vector<QRectF>& taken)
{
    constexpr double near = KeptLogos::closeTogether, gap = 12; // points
    // An empty part means that the partner has not been put back, so there is nothing to stand
    // near.
    if (part.isEmpty() || place.intersects(part.adjusted(-near, -near, near, near)))
        return place;
    // To the right of the part, on its lower edge. Beside a sign that ends at 172.5 across and 504
    // down, a slogan 13.5 high begins at 184.5 and 490.5.
    const QRectF beside({part.right() + gap, part.bottom() - place.height()}, place.size());
    return QRectF({}, page).contains(beside) && isFree(beside, taken, 0) ? beside : place;
}

// A map that reaches into its paper would lose a corner. What lies below all of it is its ground.
static void lowerBelowNeighbours(Shape& sign)
{
    const QRectF frame = sign.frame();
    // A shape that holds the whole sign is passed over, since under it the sign would vanish. The
    // first one that overlaps it in part decides.
    for (const Shape* shape : sign.page().shapes().range())
        if (shape != &sign && isShown(*shape) && shape->frame().intersects(frame) && !shape->frame().contains(frame)) {
            sign.setZOrderPosition(shape->zOrderPosition());
            return;
        }
}

// Runs when the new look is on. Old side panels and copies go first, so that they neither double a
// logo nor take up its place.
void KeptLogos::restore(_Slide& slide, const FootersInPlace& footers) const
{
    removeNeedlessSidePanel(slide);
    removeNeedlessCopies(slide);
    const QHash<QByteArray, Names> allNames = restoreWords(slide, false);
    // The keys are pointers into m_logos, which does not change here, so they hold for the whole
    // run. The first has places worked out for a group, the second the frames of copies already
    // made.
    QHash<const Logo*, QRectF> together, restored;
    for (const Logo& logo : m_logos) {
        if (logo.isOn(slide))
            continue;
        const drawing::PictureAtomPtr& atom = logo.picture.blip().blipAtom();
        const Names names = allNames.value(logo.source);
        // A logo goes the same way as the words that belong to it. If there are none, the way is
        // null and it stays.
        QRectF former = logo.frame.translated(names.way);
        slide.presentation().transactionTool().change([&] { // without a place for it the ornaments stay
            if (logo.hasBoard)
                former = placeAboveCover(former, slide);
            std::vector<const Logo*> drawn = standingTogetherWith(logo, slide.size());
            // Once put back, a partner is found on the slide just like one of the look's own, so
            // restored ones are told apart first. They stay in the group, which later parts need.
            std::erase_if(drawn, [&](const Logo* part) { // a partner that the look shows itself
                return part != &logo && !restored.contains(part) && part->isOn(slide);
            });
            // Room is made for all parts at once, as the places of the whole group are sought
            // together below.
            for (const Logo* part : drawn) {
                const QRectF frame = part == &logo ? former : part->frame.translated(names.way);
                removeOrnamentsAt(frame, slide);
                lowerArtBelow(frame, slide);
                // Where words stood on the logo before, the title may do so again.
                if (part->words.isEmpty())
                    keepTitleOff(frame, slide);
                footers.keepOff(frame, slide);
            }
            const bool isWide = isAcross(logo.frame, slide.size());
            if (isWide)
                removeStripesIn(logo.frame, slide);
            // Asked after the clearing, so that ornaments just removed no longer count. Words and
            // tables that lay on the logo before are named here as well.
            std::vector<QRectF> taken =
                takenPlaces(slide, logo.words + names.words, logo.tables, isWide || logo.fillsCorner);
            // What was drawn beside it stood as close.
            std::erase_if(taken, [&](const QRectF& one) {
                return std::ranges::any_of(m_logos, [&](const Logo& other) {
                    return &other != &logo && other.source == logo.source && other.frame == one;
                });
            });
            // A band or a cut logo reaches the edge by itself, so a stripe there is no hindrance.
            if (isWide || logo.isCut)
                std::erase_if(taken, [&](const QRectF& one) { return isStripeAtEdge(one, slide.size()); });
            // Done for the first part of a group that comes up. The others then find their places
            // in the table, and if the group has none, each goes on alone.
            if (drawn.size() > 1 && !together.contains(&logo))
                together.insert(placesTogether(drawn, names.way, slide, taken));
            // From best to least: the place worked out with the group, then the former one if it
            // is as free as before. Something wide or cut fits nowhere but where it was, so it has
            // that place or none. Others look for a free place, and discs are minded if no words
            // go along.
            std::optional<QRectF> place =
                together.contains(&logo)                                             ? together.value(&logo)
                : names.way.isNull() && isAsFreeAsBefore(logo, former, slide, taken) ? former
                : isWide || logo.isCut
                    ? std::ranges::none_of(taken, [&](const QRectF& one) { return one.intersects(logo.frame); })
                          ? std::optional(logo.frame)
                          : std::nullopt
                : names.words.isEmpty() ? freePlaceOffDiscs(former, slide, taken)
                                        : freePlace(former, slide.size(), taken);
            // Alone, but not far off: if the partner is already back, its frame draws this part
            // near.
            if (place && drawn.size() > 1 && !together.contains(&logo))
                place = nearPart(*place, restored.value(drawn[1]), slide.size(), taken);
            // Places of a group are used as they are, since moving one part above some words would
            // tear it from the rest.
            Shape* copy =
                !place ? nullptr
                       : slide.shapes().addPicture(atom, together.contains(&logo)
                                                             ? *place
                                                             : placeAboveWords(*place, logo.wordsBelow, slide, taken));
            // The failure ends the change for this logo, and the loop goes on with the next.
            if (!copy)
                return E_FAIL;
            restored.insert(&logo, copy->frame());
            // The shape was made from the bare atom. The whole fill brings along what else was set
            // for the picture.
            copy->drawing().setPicture(logo.picture);
            if (logo.form)
                copy->drawing().setGeometry(*logo.form);
            const QString mark = QString::fromLatin1(logo.source.toHex());
            // Panels move as far as the logo did and bear the same mark, so they can be told to
            // belong to it.
            HRESULT code = logo.panels.bringTo(slide, copy->frame().topLeft() - logo.frame.topLeft(), mark);
            // The copy is newer than the words and tables that lay on the logo, and would hide
            // them if it stayed in front.
            if (!logo.words.isEmpty() || !logo.tables.isEmpty())
                copy->zOrder(Shape::ToBack);
            else if (logo.isInGround && !isSeeThrough(smallCopyOf(*atom)))
                lowerBelowNeighbours(*copy);
            restoreWordsOn(logo, *place, slide);
            if (isWide)
                keepTitleOn(logo.title, slide);
            // An error from the panels is kept and not covered up by a later success.
            if (!failed(code) && isWide && isSeeThrough(smallCopyOf(*atom))) // no tape or ribbon, which ends by itself
                code = theme_color::colorArtPicture(*copy);
            // The tag holds the source in hex, which removeNeedlessCopies reads at the next change
            // of look. Without it the copy would pass for the user's own picture and stay for
            // good.
            return failed(code) ? code : copy->tags().add(theme_color::keptLogoTag, mark);
        });
    }
    restoreWords(slide, true); // where the logo has found no place
}
