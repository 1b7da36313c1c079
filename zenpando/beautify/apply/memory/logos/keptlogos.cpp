#include "zenpando/beautify/apply/memory/logos/keptlogos.h"

#include "zenpando/beautify/apply/memory/footers_in_place.h"
#include "zenpando/beautify/apply/memory/grounds/side_panels.h"
#include "zenpando/beautify/apply/memory/logos/free_places.h"
#include "zenpando/beautify/apply/memory/logos/groundmarks.h"
#include "zenpando/beautify/apply/memory/logos/quotation_marks.h"
#include "zenpando/beautify/apply/memory/logos/title_beside_logo.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/pictures/drawn_logos.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/pictures/recolored_pictures.h"
#include "zenpando/document/pictures/signs.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/theme/colour/art_pictures.h"
#include "zenpando/theme/colour/engine/picture_grounds.h"
#include "zenpando/theme/colour/engine/reversed_logos.h"

#include "host/document/design.h"
#include "host/document/fillformat.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/slidepainter.h"
#include "host/text/textlayout.h"

#include <algorithm>
#include <array>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// In the colours that it had first.
QByteArray pictureOf(const drawing::AbstractShape& shape)
{
    return digestOfOriginal(shownPictureOf(shape).blip().blipAtom());
}

// The slide itself, its layout and its master, as far as they are shown.
template<class Visit>
void forEachPage(_Slide& slide, Visit visit)
{
    for (SlideBase* page = &slide; page; page = page->displayMasterShapes() == TriFalse ? nullptr : page->parentPage())
        visit(*page);
}

drawing::Fill groundOf(_Slide& slide)
{
    return pageOfGround(slide).background().item(1)->fill();
}

drawing::PictureAtomPtr groundPictureOf(_Slide& slide)
{
    const drawing::Fill ground = groundOf(slide);
    return ground.hasBlip() && ground.isStretched() ? ground.blip().blipAtom() : nullptr;
}

// A picture over the whole page of a master or layout.
bool isWholeGround(const drawing::AbstractShape& shape)
{
    constexpr double almost = 0.01; // of the page
    const Shape& api = shape.api();
    const QSizeF page = api.page().size();
    const double across = almost * page.width(), down = almost * page.height();
    if (!shape.isPicture() || api.rotation() != 0 || !shape.picture().blip().blipAtom() ||
        !api.frame().contains(QRectF({}, page).adjusted(across, down, -across, -down)))
        return false;
    const drawing::RelativeRectangle crop = shape.picture().sourceRectangle();
    return std::max({std::abs(crop.left), std::abs(crop.top), std::abs(crop.right), std::abs(crop.bottom)}) < almost;
}

// A picture that only this slide has is its content.
bool sharesGround(_Slide& slide, const drawing::PictureAtom& ground)
{
    if (&pageOfGround(slide) != &slide)
        return true;
    return std::ranges::any_of(slide.presentation().slides().all(), [&](_Slide* one) {
        const drawing::PictureAtomPtr other = one == &slide ? nullptr : groundPictureOf(*one);
        return other && other->digest() == ground.digest();
    });
}

// How much of what the page shows can be seen through the slide's own shapes. A thin veil hides nothing.
class PageBehind
{
public:
    enum Part { Drawings, WithWords };

    explicit PageBehind(_Slide& slide, Part part = Drawings)
        : m_slide(slide)
        , m_part(part)
    {
    }

    // White on white: on a dark page it would be an empty box.
    bool isBlank(const QRectF& mark)
    {
        constexpr int seen = 6; // of 255
        if (m_page.isNull())
            m_page = paint(false);
        const QRect place =
            QRectF(mark.topLeft() * scale, mark.size() * scale).toAlignedRect().adjusted(-1, -1, 1, 1) & m_page.rect();
        const int first = place.isEmpty() ? 0 : qGray(m_page.pixel(place.topLeft()));
        for (int y = place.top(); y <= place.bottom(); ++y)
            for (int x = place.left(); x <= place.right(); ++x)
                if (std::abs(qGray(m_page.pixel(x, y)) - first) > seen)
                    return false;
        return true;
    }

    bool isCovered(const QRectF& mark)
    {
        constexpr double rim = 3, least = 0.25;
        constexpr double leastArea = 0.3, leastInk = 0.1; // of one that is half hidden
        constexpr int visible = 25, same = 8;             // of 255
        if (m_page.isNull())
            m_page = paint(false);
        if (m_whole.isNull())
            m_whole = paint(true);
        const QRect place =
            QRectF(mark.topLeft() * scale, mark.size() * scale).adjusted(-rim, -rim, rim, rim).toAlignedRect() &
            m_page.rect();
        double count = 0, sum = 0, sumOfWhole = 0, squares = 0, products = 0;
        const int ground = qGray(colorAround(m_page, place));
        int area = 0, ink = 0, seenInk = 0;
        const auto add = [&](int below, int seen) {
            sum += below;
            sumOfWhole += seen;
            squares += double(below) * below;
            products += double(below) * seen;
            const bool isInk = std::abs(below - ground) > visible;
            area += std::abs(below - seen) < same;
            ink += isInk;
            seenInk += isInk && std::abs(below - seen) < same;
        };
        for (int y = place.top(); y <= place.bottom(); ++y)
            for (int x = place.left(); x <= place.right(); ++x, ++count)
                add(qGray(m_page.pixel(x, y)), qGray(m_whole.pixel(x, y)));
        return (area < leastArea * count || seenInk <= leastInk * ink) &&
               count * products - sum * sumOfWhole <= least * (count * squares - sum * sum);
    }

    QRgb colorAround(const QRectF& mark)
    {
        if (m_page.isNull())
            m_page = paint(false);
        return colorAround(m_page, QRectF(mark.topLeft() * scale, mark.size() * scale).toAlignedRect() & m_page.rect());
    }

private:
    static constexpr double scale = 0.5;

    static QRgb colorAround(const QImage& image, const QRect& mark)
    {
        std::vector<QRgb> colors;
        for (int x = mark.left(); x <= mark.right(); ++x)
            for (const int y : {mark.top(), mark.bottom()})
                colors.push_back(image.pixel(x, y));
        const auto middle = colors.begin() + long(colors.size() / 2);
        std::ranges::nth_element(colors, middle, {}, [](QRgb color) { return qGray(color); });
        return colors.empty() ? 0xFF000000 : *middle;
    }

    QImage paint(bool isWhole) const
    {
        return drawing::paintSlide(m_slide, (m_slide.size() * scale).toSize(),
                                   {.paintsText = m_part == WithWords, .paintsOwnShapes = isWhole});
    }

    _Slide& m_slide;
    Part m_part;
    QImage m_page;
    QImage m_whole;
};

enum class Pages { All, Behind };

bool isShownOn(_Slide& slide, const QByteArray& picture, Pages pages = Pages::All)
{
    const drawing::PictureAtomPtr ground = groundPictureOf(slide);
    bool isFound = ground && ground->digest() == picture;
    forEachPage(slide, [&](SlideBase& page) {
        if (pages == Pages::Behind && &page == &slide)
            return;
        for (const drawing::AbstractShape* shape : collectSlideShapes(page.shapes(), Collect::Leaves))
            isFound = isFound || (isShown(shape->api()) && pictureOf(*shape) == picture);
        if (!isFound && &page != &slide)
            isFound =
                std::ranges::any_of(drawnLogosOn(page), [&](const DrawnLogo& one) { return one.name == picture; });
    });
    return isFound;
}

QString wordsOf(const drawing::AbstractShape& shape)
{
    return shape.hasText() ? wordsApartFromFields(*shape.textBody()) : QString();
}

// Words of a shape that has been turned by a right angle.
QRectF turnedWith(const Shape& shape, const QRectF& words)
{
    const QPointF center = shape.frame().center();
    return QTransform::fromTranslate(center.x(), center.y())
        .rotate(shape.rotation())
        .translate(-center.x(), -center.y())
        .mapRect(words);
}

// A number takes less room on the slide than the sign for it on the master.
QRectF wordsSeenOn(_Slide& slide, const drawing::AbstractShape& shape)
{
    const text::TextBody& body = *shape.textBody();
    const text::TextLayout& layout = body.layoutOn(&slide);
    if (&layout == &body.layout())
        return shapeWordBounds(shape.api());
    QRectF words;
    for (int number = 0; number < layout.lineCount(); ++number) {
        const text::TextSpan line = layout.line(number);
        words |= layout.rectangle(line.start, line.length);
    }
    return shapeToPage(shape).mapRect(words);
}

// How far words move in from the page's edge when the band that they stood on stays behind.
QPointF wayFromEdge(const QRectF& words, const QSizeF& page)
{
    constexpr double least = 12; // points
    return {std::max(0.0, least - words.left()) - std::max(0.0, words.right() - (page.width() - least)),
            std::max(0.0, least - words.top()) - std::max(0.0, words.bottom() - (page.height() - least))};
}

// Large quotation marks stand close above the words that they open, which reach into the empty lower half of their
// line.
QRectF withoutRoomBelow(const QString& words, const QRectF& place)
{
    constexpr double marks = 0.5; // of the line
    return areQuotationMarks(words) ? QRectF(place.topLeft(), QSizeF(place.width(), marks * place.height())) : place;
}

bool saysOn(_Slide& slide, const QString& words, Pages pages = Pages::All)
{
    bool isFound = false;
    forEachPage(slide, [&](SlideBase& page) {
        for (const drawing::AbstractShape* shape : collectSlideShapes(page.shapes(), Collect::Leaves))
            isFound = isFound || (!(pages == Pages::Behind && &page == &slide) && isShown(shape->api()) &&
                                  !(&page != &slide && shape->isPlaceholder()) && wordsOf(*shape) == words);
    });
    return isFound;
}

// Back in a look that has the logo or the words itself, the slide would show them twice.
void removeNeedlessCopies(_Slide& slide)
{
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
    const QByteArray picture = shape.drawing().isPicture() ? pictureOf(shape.drawing()) : QByteArray();
    const _Master* master = slide.master();
    return !picture.isEmpty() && master && std::ranges::any_of(master->layouts(), [&](CustomLayout* layout) {
        return std::ranges::any_of(layout->shapes().range(), [&](const Shape* other) {
            return isLogo(*other) && pictureOf(other->drawing()) == picture;
        });
    });
}

// Line by line: the boxes of words are often wider.
std::vector<QRectF> linesOf(drawing::AbstractShape& shape)
{
    constexpr double widthOfBullet = 1.2; // with the gap after it, in heights
    std::vector<QRectF> lines;
    if (shape.hasText())
        for (const text::TextSpan& line : linesWithWords(*shape.textBody())) {
            QRectF words = shape.textBody()->layout().rectangle(line.start, line.length);
            if (shape.textBody()->paragraphProperties(line.start).bulletKind() != 0)
                words.setLeft(words.left() - widthOfBullet * words.height());
            lines.push_back(shapeToPage(shape).mapRect(words));
        }
    return lines;
}

// A date that the user has on the logo.
QSet<QString> wordsOn(const QRectF& logo, _Slide& slide)
{
    QSet<QString> words;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (isShown(leaf->api()) &&
            std::ranges::any_of(linesOf(*leaf), [&](const QRectF& line) { return line.intersects(logo); }))
            words.insert(wordsOf(*leaf));
    return words;
}

// Tables and charts that hide a part of the logo, and pictures that lie on a band along the page.
QSet<int> tablesOn(const QRectF& logo, _Slide& slide)
{
    const bool isBand = isAcross(logo, slide.size());
    QSet<int> ids;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (isShown(leaf->api()) && (leaf->hasTable() || leaf->hasChart() || (isBand && leaf->isPicture())) &&
            seenFrame(leaf->api()).intersects(logo))
            ids.insert(leaf->id());
    return ids;
}

// The sun in a corner, of which the page shows a part.
bool isCutByPage(const drawing::AbstractShape& shape)
{
    constexpr double near = 1;    // points
    constexpr double least = 0.2; // of a side
    constexpr int painted = 60;   // of 255
    const drawing::PictureAtomPtr atom = shape.picture().blip().blipAtom();
    const QRectF frame = shape.api().frame();
    const QRectF inner = QRectF({}, shape.api().page().size()).adjusted(near, near, -near, -near);
    const QImage picture = atom && !inner.contains(frame) ? smallCopyOf(*atom) : QImage();
    if (picture.isNull() || !isSeeThrough(picture))
        return false;
    const auto runsOff = [&](const QRect& side) {
        int count = 0;
        for (int y = side.top(); y <= side.bottom(); ++y)
            for (int x = side.left(); x <= side.right(); ++x)
                count += qAlpha(picture.pixel(x, y)) > painted;
        return count > least * side.width() * side.height();
    };
    const int right = picture.width() - 1, bottom = picture.height() - 1;
    return (frame.left() < inner.left() && runsOff({0, 0, 1, bottom + 1})) ||
           (frame.top() < inner.top() && runsOff({0, 0, right + 1, 1})) ||
           (frame.right() > inner.right() && runsOff({right, 0, 1, bottom + 1})) ||
           (frame.bottom() > inner.bottom() && runsOff({0, bottom, right + 1, 1}));
}

bool isUpright(float rotation)
{
    return rotation == 90 || rotation == 270;
}

// What a logo may not lie on. One across the page or in its corner may hide the look's art.
std::vector<QRectF> takenPlaces(_Slide& slide, const QSet<QString>& wordsOnLogo = {}, const QSet<int>& onLogo = {},
                                bool hidesArt = false)
{
    constexpr double largestArt = 0.3;     // of the page; more is ground
    constexpr double largestPicture = 0.8; // the same for a picture on the slide
    const double wholePage = slide.size().width() * slide.size().height();
    std::vector<QRectF> taken;
    forEachPage(slide, [&](SlideBase& page) {
        const bool isOwn = &page == &slide;
        for (drawing::AbstractShape* leaf : collectSlideShapes(page.shapes(), Collect::Leaves)) {
            Shape& shape = leaf->api();
            if (!isShown(shape) || (!isOwn && (shape.isPlaceholder() || hidesArt)) ||
                (leaf->hasText() && wordsOnLogo.contains(wordsOf(*leaf))) || (isOwn && onLogo.contains(leaf->id())))
                continue;
            const QRectF area = rectTwipsToPoints(drawing::CalcOutRect(*leaf));
            const std::vector<QRectF> lines = linesOf(*leaf);
            taken.insert(taken.end(), lines.begin(), lines.end());
            const bool isPanel = shape.fillFormat().visible() == TriTrue;
            const bool isSeen = isPanel || leaf->isPicture() || (!leaf->hasText() && !shape.isPlaceholder());
            const double most =
                isOwn && (leaf->isPicture() || (isPanel && leaf->hasText())) ? largestPicture : largestArt;
            const bool hasOwnWords = isOwn && (leaf->hasChart() || leaf->hasTable());
            if (hasOwnWords || (isSeen && area.width() * area.height() < most * wholePage))
                taken.push_back(area);
        }
    });
    return taken;
}

using Disc = std::vector<QRectF>; // in strips

// A sun that rises at the page's edge is art, however large it is.
std::vector<Disc> largeDiscs(_Slide& slide)
{
    constexpr double mostOfPage = 0.5;
    const double page = slide.size().width() * slide.size().height();
    std::vector<Disc> discs;
    forEachPage(slide, [&](SlideBase& one) {
        for (drawing::AbstractShape* leaf : collectSlideShapes(one.shapes(), Collect::Leaves)) {
            const QRectF seen = seenFrame(leaf->api()) & QRectF({}, slide.size());
            if (isShown(leaf->api()) && !leaf->hasText() && leaf->api().fill() &&
                leaf->geometry() == drawing::Geometry2D(QByteArray("ellipse")) &&
                seen.width() * seen.height() < mostOfPage * page)
                discs.push_back(placesOnPage(leaf->api()));
        }
    });
    return discs;
}

std::optional<QRectF> freePlaceOffDiscs(const QRectF& former, _Slide& slide, const std::vector<QRectF>& taken,
                                        double smallest = 0)
{
    std::vector<QRectF> all = taken;
    for (const Disc& disc : largeDiscs(slide))
        all.insert(all.end(), disc.begin(), disc.end());
    const std::optional<QRectF> place = freePlace(former, slide.size(), all, smallest);
    return place ? place : freePlace(former, slide.size(), taken, smallest);
}

// Words that stand on one or beside it can be read.
bool isAcrossEdge(const QRectF& words, const Disc& disc)
{
    const std::array corners{words.topLeft(), words.topRight(), words.bottomLeft(), words.bottomRight()};
    const auto inside = std::ranges::count_if(corners, [&](const QPointF& corner) {
        return std::ranges::any_of(disc, [&](const QRectF& strip) { return strip.contains(corner); });
    });
    return inside > 0 && inside < std::ssize(corners);
}

bool isCentered(const drawing::AbstractShape& words)
{
    return words.textBody()->paragraphProperties(0).get(text::ParagraphAlignment) == AlignCenter;
}

// The words of the slide that begin where the logo above them does. Centred ones do so by chance.
QString wordsBelow(const QRectF& logo, _Slide& slide)
{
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
    const auto below =
        std::ranges::find_if(leaves, [&](drawing::AbstractShape* leaf) { return wordsOf(*leaf) == words; });
    const std::vector<QRectF> lines = below == leaves.end() ? std::vector<QRectF>() : linesOf(**below);
    if (lines.empty() || lines.front().top() < place.bottom())
        return place;
    QRectF above = place;
    above.moveLeft(isCentered(**below) ? lines.front().center().x() - place.width() / 2 : lines.front().left());
    if (std::abs(above.left() - place.left()) < seen)
        return place;
    const QRectF room = (*below)->api().frame() | place;
    return above.left() >= room.left() && above.right() <= room.right() && isFree(above, taken) ? above : place;
}

} // namespace

KeptLogos::KeptLogos(_Slide& slide)
{
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        m_shapes.insert(leaf->id());
    const bool isOurs = isOfOurDesign(slide);
    const auto names = [&](const Shape& shape) {
        return !isSoft(shape) && (isLogo(shape) || isLogoElsewhere(slide, shape) || (!isOurs && showsSign(shape)));
    };
    const auto isKnown = [&](const QByteArray& picture) { // copies can lie on each other
        return std::ranges::find(m_logos, picture, &Logo::source) != m_logos.end();
    };
    const DrawingShapes drawn = isOurs ? DrawingShapes() : findDrawnLogos(slide);
    forEachPage(slide, [&](SlideBase& page) {
        m_pages.push_back(&page);
        const DrawingShapes leaves =
            &page == &slide ? DrawingShapes() : collectSlideShapes(page.shapes(), Collect::Leaves);
        const bool hasLogo = std::ranges::any_of(leaves, [&](const auto* leaf) { return names(leaf->api()); });
        const auto goesAlong = [&](const Shape& shape) { // a pencil and its line are one drawing
            return names(shape) || (hasLogo && !isOurs && isDrawnLine(shape));
        };
        for (drawing::AbstractShape* leaf : leaves)
            if (const Shape& shape = leaf->api(); isShown(shape) && goesAlong(shape) && !isKnown(pictureOf(*leaf)) &&
                                                  std::ranges::find(drawn, leaf) == drawn.end())
                m_logos.push_back({pictureOf(*leaf), shownPictureOf(*leaf), leaf->geometry(), shape.frame(),
                                   wordsOn(shape.frame(), slide), tablesOn(shape.frame(), slide), false,
                                   isCutByPage(*leaf), fillsCorner(shape), BannerPanels(shape, slide)});
    });
    PageBehind page(slide);
    std::erase_if(m_logos, [&](const Logo& logo) { return page.isBlank(logo.frame) || page.isCovered(logo.frame); });
    findWords(slide);
    const auto addMarks = [&](const drawing::PictureAtom& ground, const QRectF& whole) {
        const QTransform toPage =
            QTransform::fromTranslate(whole.left(), whole.top()).scale(whole.width(), whole.height());
        for (const GroundMark& mark : marksInGround(ground))
            if (const QRectF place = toPage.mapRect(mark.place); !page.isCovered(place)) {
                m_logos.push_back({ground.digest(), drawing::Fill::picture(mark.picture), {}, place, {}, {}});
                m_groundsOfMarks.insert(mark.picture->digest(), mark.around);
            }
    };
    if (const drawing::PictureAtomPtr ground = groundPictureOf(slide); ground && sharesGround(slide, *ground))
        addMarks(*ground, groundOf(slide).stretchRectangle().appliedTo(QRectF({}, slide.size())));
    forEachPage(slide, [&](SlideBase& one) {
        for (const drawing::AbstractShape* leaf :
             &one == &slide || isOurs ? DrawingShapes() : collectSlideShapes(one.shapes(), Collect::Leaves))
            if (isShown(leaf->api()) && isWholeGround(*leaf))
                addMarks(*leaf->picture().blip().blipAtom(), leaf->api().frame());
    });
    const QRectF title = wordsOfTitle(slide);
    for (Logo& logo : m_logos) {
        logo.wordsBelow = wordsBelow(logo.frame, slide);
        if (title.intersects(logo.frame))
            logo.title = title;
    }
}

DrawingShapes KeptLogos::findDrawnLogos(_Slide& slide)
{
    constexpr double rim = 3; // points
    DrawingShapes parts;
    PageBehind behind(slide);
    forEachPage(slide, [&](SlideBase& page) {
        for (const DrawnLogo& drawn : &page == &slide ? std::vector<DrawnLogo>() : drawnLogosOn(page)) {
            if (behind.isBlank(drawn.frame))
                continue;
            parts.insert(parts.end(), drawn.parts.begin(), drawn.parts.end());
            const bool isKnown = std::ranges::find(m_logos, drawn.name, &Logo::source) != m_logos.end();
            const PaintedLogo painted = isKnown ? PaintedLogo() : paintLogo(drawn, slide);
            if (painted.picture.isNull())
                continue;
            const QRgb ground = behind.colorAround(painted.frame.adjusted(-rim, -rim, rim, rim));
            const drawing::PictureAtomPtr picture = theme_color::pictureWithoutColorAround(painted.picture, ground);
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

// A note on confidentiality, an address, "Page 7". Prompts and footers are places, not words.
void KeptLogos::findWords(_Slide& slide)
{
    constexpr double mostly = 0.6;
    PageBehind seen(slide, PageBehind::WithWords);
    const QRectF whole({}, slide.size());
    forEachPage(slide, [&](SlideBase& page) {
        for (drawing::AbstractShape* leaf :
             &page == &slide ? DrawingShapes() : collectSlideShapes(page.shapes(), Collect::Leaves)) {
            Shape& shape = leaf->api();
            if (leaf->isPlaceholder() || !isShown(shape) || wordsOf(*leaf).isEmpty() || isOnSpine(shape) ||
                (shape.rotation() != 0 && !isUpright(shape.rotation())))
                continue;
            const QRectF place = turnedWith(shape, wordsSeenOn(slide, *leaf)), inside = place & whole;
            if (inside.width() * inside.height() < mostly * place.width() * place.height() || seen.isCovered(inside))
                continue;
            const text::TextBody& body = *leaf->textBody();
            const QPointF way = shape.fill() ? wayFromEdge(place, slide.size()) : QPointF();
            Words words{wordsOf(*leaf),
                        CopiedText(body),
                        body.frameStyle(),
                        {},
                        shape.frame().translated(way),
                        withoutRoomBelow(wordsOf(*leaf), place.translated(way)),
                        shape.rotation(),
                        int(linesWithWords(body).size()),
                        shape.textFrame().textRange().font().color().toRgb(slide.themeAgent().interpreter()),
                        {}};
            for (int number = 0; number < body.paragraphCount(); ++number)
                words.alignments.push_back(
                    body.paragraphProperties(body.paragraph(number).start).get(text::ParagraphAlignment));
            for (const Logo& logo : m_logos)
                if (logo.frame.contains(place.center()))
                    words.logo = logo.showsItsName ? logo.picture.blip().blipAtom()->digest() : logo.source;
            if (areQuotationMarks(words.text))
                words.quote = quoteAt(words.place, slide);
            m_words.push_back(std::move(words));
        }
    });
}

// Other letters may be wider: no more lines than before, and none off the page.
Shape* KeptLogos::write(const Words& words, const QRectF& place, _Slide& slide)
{
    constexpr double step = 0.95, smallest = 0.75;
    const QRectF frame = words.frame.translated(place.topLeft() - words.place.topLeft());
    Shape* copy =
        slide.shapes().addTextBox(float(frame.left()), float(frame.top()), float(frame.width()), float(frame.height()));
    if (!copy)
        return nullptr;
    copy->tags().add(theme_color::keptLogoTag, QStringLiteral("words"));
    text::TextBody& body = *copy->drawing().textBody();
    text::FrameStyle style = words.style;
    style.fit = 0;
    body.setFrameStyle(style);
    if (failed(words.copy.writeTo(*copy))) {
        copy->remove();
        return nullptr;
    }
    for (int number = 0; number < std::min(body.paragraphCount(), int(words.alignments.size())); ++number) {
        text::PropertySet look(text::PropertySet::Kind::Paragraph);
        look.set(text::ParagraphAlignment, words.alignments[size_t(number)]);
        const text::TextSpan span = body.paragraph(number);
        body.apply(look, span.start, span.length);
    }
    copy->setFrame(frame);
    copy->setRotation(words.rotation);
    for (double scale = 1; int(linesWithWords(body).size()) > words.lines && scale > smallest; scale *= step)
        for (int number = 0; number < body.runCount(); ++number) {
            text::PropertySet look;
            const text::TextSpan run = body.run(number);
            look.setSize(int(step * body.runProperties(run.start).size()));
            body.apply(look, run.start, run.length);
        }
    const QRectF now = turnedWith(*copy, shapeWordBounds(*copy));
    const QSizeF page = slide.size();
    const double across = std::max(0.0, -now.left()) - std::max(0.0, now.right() - page.width());
    const double down = std::max(0.0, -now.top()) - std::max(0.0, now.bottom() - page.height());
    if (across != 0 || down != 0)
        copy->setFrame(frame.translated(across, down));
    keepNewTextsReadable(slide, ShapeRange({copy}));
    return copy;
}

// Lines that stand together move together.
void KeptLogos::restoreWords(_Slide& slide, bool ofLostLogos) const
{
    constexpr double near = 15; // points
    std::vector<const Words*> lost;
    for (const Words& words : m_words)
        if (const bool hasLostLogo = !words.logo.isEmpty() && !isShownOn(slide, words.logo);
            hasLostLogo == ofLostLogos && !saysOn(slide, words.text)) {
            const QRectF place = placeAtQuote(words.place, words.quote, slide);
            if (place == words.place)
                lost.push_back(&words);
            else if (!place.isEmpty())
                write(words, place, slide);
        }
    while (!lost.empty()) {
        std::vector<const Words*> block{lost.back()};
        lost.pop_back();
        QRectF around = block.front()->place;
        const auto isNear = [&](const Words* words) {
            return words->place.intersects(around.adjusted(-near, -near, near, near));
        };
        for (auto next = lost.begin(); (next = std::ranges::find_if(lost, isNear)) != lost.end(); lost.erase(next)) {
            block.push_back(*next);
            around |= (*next)->place;
        }
        const std::vector<QRectF> taken = takenPlaces(slide);
        const bool isCrossed =
            std::ranges::any_of(largeDiscs(slide), [&](const Disc& disc) { return isAcrossEdge(around, disc); });
        const std::optional<QRectF> whole =
            isCrossed ? freePlaceOffDiscs(around, slide, taken, 1) : freePlace(around, slide.size(), taken, 1);
        for (const Words* words : block)
            if (const std::optional<QRectF> place = whole ? words->place.translated(whole->topLeft() - around.topLeft())
                                                          : freePlace(words->place, slide.size(), taken, 1))
                write(*words, *place, slide);
    }
}

void KeptLogos::restoreWordsOn(const Logo& logo, const QRectF& place, _Slide& slide) const
{
    for (const Words& words : m_words)
        if (words.logo == logo.source && !saysOn(slide, words.text))
            if (Shape* copy = write(words, words.place.translated(place.topLeft() - logo.frame.topLeft()), slide))
                copy->textFrame().textRange().font().setColor(drawing::Color::fromQColor(QColor(words.color)));
}

bool KeptLogos::areAllOn(_Slide& slide) const
{
    return std::ranges::all_of(m_logos, [&](const Logo& logo) {
        const drawing::PictureAtomPtr& atom = logo.picture.blip().blipAtom();
        return !atom || isShownOn(slide, logo.source) || isShownOn(slide, atom->digest());
    });
}

void KeptLogos::restore(_Slide& slide, const FootersInPlace& footers) const
{
    removeNeedlessSidePanel(slide);
    removeNeedlessCopies(slide);
    restoreWords(slide, false);
    for (const Logo& logo : m_logos) {
        const drawing::PictureAtomPtr& atom = logo.picture.blip().blipAtom();
        if (!atom || isShownOn(slide, logo.source) || isShownOn(slide, atom->digest()))
            continue;
        slide.presentation().transactionTool().change([&] { // without a place for it the ornaments stay
            removeOrnamentsAt(logo.frame, slide);
            if (logo.words.isEmpty())
                keepTitleOff(logo.frame, slide);
            footers.keepOff(logo.frame, slide);
            const bool isWide = isAcross(logo.frame, slide.size());
            if (isWide)
                removeStripesIn(logo.frame, slide);
            std::vector<QRectF> taken = takenPlaces(slide, logo.words, logo.tables, isWide || logo.fillsCorner);
            if (isWide || logo.isCut)
                std::erase_if(taken, [&](const QRectF& one) { return isStripeAtEdge(one, slide.size()); });
            const std::optional<QRectF> place =
                isWide || logo.isCut
                    ? std::ranges::none_of(taken, [&](const QRectF& one) { return one.intersects(logo.frame); })
                          ? std::optional(logo.frame)
                          : std::nullopt
                    : freePlaceOffDiscs(logo.frame, slide, taken);
            Shape* copy = place
                              ? slide.shapes().addPicture(atom, placeAboveWords(*place, logo.wordsBelow, slide, taken))
                              : nullptr;
            if (!copy)
                return E_FAIL;
            copy->drawing().setPicture(logo.picture);
            if (logo.form)
                copy->drawing().setGeometry(*logo.form);
            const QString mark = QString::fromLatin1(logo.source.toHex());
            HRESULT code = logo.panels.bringTo(slide, copy->frame().topLeft() - logo.frame.topLeft(), mark);
            if (!logo.words.isEmpty() || !logo.tables.isEmpty())
                copy->zOrder(Shape::ToBack);
            restoreWordsOn(logo, *place, slide);
            if (isWide)
                keepTitleOn(logo.title, slide);
            if (!failed(code) && isWide && isSeeThrough(smallCopyOf(*atom))) // no tape or ribbon, which ends by itself
                code = theme_color::colorArtPicture(*copy);
            return failed(code) ? code : copy->tags().add(theme_color::keptLogoTag, mark);
        });
    }
    restoreWords(slide, true); // where the logo has found no place
}
