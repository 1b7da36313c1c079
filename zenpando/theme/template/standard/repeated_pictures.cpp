/*
 * Deletes ornaments that an old design left on several pages: first the best-scoring set of small
 * pictures that repeat in place, then small marks drawn in the top fifth. The first page's
 * pictures become bundles with a place number for each page, and a search picks the bundles to go.
 * What goes from the selected pages is gathered in one list before it is thinned and removed,
 * since the checks ask which shapes are going. Pictures are compared by address, so equal ones
 * must share one QImage among the pages.
 */
#include "zenpando/theme/template/standard/repeated_pictures.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/package/package.h"
#include "zenpando/document/pictures/drawn_logos.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/pictures/signs.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/theme/template/slide/leftovers.h"
#include "zenpando/theme/template/slide/title_place.h"
#include "zenpando/theme/template/standard/common_decorations.h"

#include <QImage>

#include <algorithm>
#include <map>
#include <numeric>

namespace theme_template
{

namespace
{

using PictureSet = std::vector<const QImage*>;
using PageSet = std::vector<size_t>; // positions among the pages

constexpr double placeTolerance = 10; // points
constexpr int absent = -1;
constexpr int mostSetsTried = 2000; // beside the single ones; a handful of pictures never comes near

// For each page the number of the place where a picture stands on it.
using Places = std::vector<int>;

// Pictures that are on the same pages, and change their places together.
struct Bundle {
    PictureSet pictures;
    Places places;
};

// Goes by the pixels of the image, not by its size on the slide. At about 0.89 pixels for each
// square point, a slide of 960 by 540 has a limit of 460800: 640 by 480 is small, 1200 by 440
// isn't.
bool isSmall(const QImage& picture, const QRectF& slide)
{
    constexpr double halfASlideInPixels = 0.5 * 128 / 72; // for each square point
    return double(picture.width()) * picture.height() < slide.width() * slide.height() * halfASlideInPixels;
}

QPointF cornerOf(PageRecord& page, int shapeId)
{
    for (const identify::diagram::OriginalShape* record : textEntries(page))
        if (record->id == shapeId)
            return record->rect.topLeft();
    return {};
}

// Numbers the places in the order in which the pages show them. Corners at x = 10, none, 18 and 25
// on one height give 0, -1, 0, 1: both 18 and 25 are measured from the first corner, so small
// shifts don't add up.
Places picturePositions(const QImage* picture, const PageRecords& pages)
{
    std::vector<QPointF> corners;
    Places places;
    for (PageRecord* page : pages) {
        const int id = page->pictureMap.key(picture, absent);
        if (id == absent) {
            places.push_back(absent);
            continue;
        }
        const QPointF corner = cornerOf(*page, id);
        const auto known = std::ranges::find_if(corners, [&](const QPointF& other) {
            return qAbs(other.x() - corner.x()) <= placeTolerance && qAbs(other.y() - corner.y()) <= placeTolerance;
        });
        // Taken before the push, which may invalidate the iterator. For a new corner it equals the
        // old size, the very index that the corner gets next.
        places.push_back(int(known - corners.begin()));
        if (known == corners.end())
            corners.push_back(corner);
    }
    return places;
}

// The numbers start at 0 for each picture anew, so two pictures in different corners have equal
// places when they come, go and move together. Joining them spares the search a level of depth.
std::vector<Bundle> findBundles(const PageRecords& pages)
{
    const QRectF slide = pagesSlideRect(pages);
    std::vector<Bundle> bundles;
    for (const QImage* picture : pages.front()->pictures()) {
        if (!isSmall(*picture, slide))
            continue;
        const Places places = picturePositions(picture, pages);
        if (const auto same = std::ranges::find(bundles, places, &Bundle::places); same != bundles.end())
            same->pictures.push_back(picture);
        else
            bundles.push_back({{picture}, places});
    }
    return bundles;
}

// Those of more than one page in which the bundle stands at one place.
std::vector<PageSet> groupPagesByPicturePositions(const std::vector<PageSet>& groups, const Bundle& bundle)
{
    std::vector<PageSet> parts;
    for (const PageSet& group : groups) {
        // Pages {0, 1, 2, 3} with places 0, -1, 0, 1 leave only {0, 2}: page 1 lacks the bundle,
        // and page 3 is alone with its place.
        std::map<int, PageSet> byPlace;
        for (const size_t page : group)
            byPlace[bundle.places[page]].push_back(page);
        for (auto& [place, part] : byPlace)
            if (place != absent && part.size() > 1)
                parts.push_back(std::move(part));
    }
    return parts;
}

// A set scores its pictures times the pages that show all of them alike.
class BestSetSearch
{
public:
    explicit BestSetSearch(std::vector<Bundle> bundles)
        : m_bundles(std::move(bundles))
    {
    }

    PictureSet run(size_t pageCount)
    {
        PageSet all(pageCount);
        std::iota(all.begin(), all.end(), 0);
        grow({}, {all}, 0);
        return m_best;
    }

private:
    // Goes deeper with the later bundles only, so that no set comes up twice. The groups are the
    // pages that show all pictures so far alike, and a further bundle can only make them smaller.
    void grow(const PictureSet& pictures, const std::vector<PageSet>& groups, size_t first)
    {
        // The counter runs only below the top level, since the test for an empty set comes first.
        // So each bundle is tried by itself even when the limit is used up.
        for (size_t next = first; next < m_bundles.size() && (pictures.empty() || ++m_tried <= mostSetsTried); ++next) {
            const std::vector<PageSet> left = groupPagesByPicturePositions(groups, m_bundles[next]);
            size_t pages = 0;
            for (const PageSet& group : left)
                pages = std::max(pages, group.size());
            PictureSet more = pictures;
            more.insert(more.end(), m_bundles[next].pictures.begin(), m_bundles[next].pictures.end());
            if (pages * more.size() > m_bestScore) {
                m_bestScore = pages * more.size();
                m_best = more;
            }
            // The most that this branch can still reach, if all later pictures joined without the
            // loss of a page. With 5 pages, 2 pictures and 3 to come that is 25, so a best score
            // of 25 ends it.
            if (pages * (more.size() + picturesFrom(next + 1)) > m_bestScore)
                grow(more, left, next + 1);
        }
    }

    size_t picturesFrom(size_t first) const
    {
        size_t count = 0;
        for (size_t next = first; next < m_bundles.size(); ++next)
            count += m_bundles[next].pictures.size();
        return count;
    }

    const std::vector<Bundle> m_bundles;
    PictureSet m_best;
    size_t m_bestScore = 0;
    int m_tried = 0;
};

// On the band of a header that isn't among those that go.
bool standsOnBand(const Shape& shape, const std::vector<Shape*>& going)
{
    constexpr double leastWidth = 0.5, highest = 0.2; // of the slide
    const QSizeF page = shape.page().size();
    const ShapeRange shapes = shape.page().shapes().range();
    // Shapes run from back to front, so those before the top-level shape lie below it. On a slide
    // of 960 by 540 a band is wider than 480 and lower than 108 points.
    const auto self = std::ranges::find(shapes, &BEAUTIFYDOCUMENT::getTopLevelShape(&shape.drawing())->api());
    return std::any_of(shapes.begin(), self, [&](const Shape* below) {
        return !below->isPlaceholder() && below->width() > leastWidth * page.width() &&
               below->height() < highest * page.height() && below->frame().contains(shape.frame()) &&
               std::ranges::find(going, below) == going.end();
    });
}

void removeAll(const std::vector<Shape*>& going)
{
    // The tests read the full list while shapes are erased, hence the copy. All are judged before
    // the first is removed, as the tests also look at what else is on the slide.
    std::vector<Shape*> free = going;
    std::erase_if(free,
                  [&](const Shape* shape) { return standsOnBand(*shape, going) || belongsToWhatStays(*shape, going); });
    for (Shape* shape : free)
        shape->remove();
}

// However far it reaches into the page.
bool isOrnamentAtEdge(Shape& shape)
{
    const drawing::PictureAtomPtr picture =
        shape.drawing().isPicture() ? shape.drawing().picture().blip().blipAtom() : nullptr;
    // A picture that begins at x = 0.5 counts as being at the edge, one that lies 2 points inside
    // doesn't.
    return picture && !QRectF({}, shape.page().size()).adjusted(1, 1, -1, -1).contains(shape.frame()) &&
           !BEAUTIFYDOCUMENT::showsSign(shape) &&
           BEAUTIFYDOCUMENT::isSeeThrough(BEAUTIFYDOCUMENT::smallCopyOf(*picture));
}

// However far from each other: a cover and the last slide may be the only ones.
std::vector<_Slide*> slidesThatShow(const PictureSet& chosen, const PageRecords& pages)
{
    constexpr size_t mostSlides = 12; // each page is compared with all of them
    std::vector<_Slide*> slides;
    for (const PageRecord* page : pages)
        if (slides.size() < mostSlides && std::ranges::any_of(page->pictureMap, [&](const QImage* picture) {
                return std::ranges::find(chosen, picture) != chosen.end();
            }))
            slides.push_back(page->slide);
    return slides;
}

void addPictureShapes(const PictureSet& chosen, const PageRecord& page, BEAUTIFYDOCUMENT::LikeShapes& likes,
                      std::vector<Shape*>& going)
{
    constexpr size_t mostLogos = 2; // more are ornaments
    const bool mayBeLogos = chosen.size() <= mostLogos;
    bool hasThem = false; // some may have gone already
    for (auto entry = page.pictureMap.begin(); entry != page.pictureMap.end(); ++entry)
        if (std::ranges::find(chosen, entry.value()) != chosen.end()) {
            hasThem = true;
            if (Shape* shape = decorationShape(page, entry.key());
                shape && !(mayBeLogos && BEAUTIFYDOCUMENT::isLogo(*shape)) && !BEAUTIFYDOCUMENT::showsSign(*shape) &&
                !standsByTitle(*shape, *page.slide))
                going.push_back(shape);
        }
    // From here on the set is an ornament of three or more pictures, and this page has some of it.
    // Other parts may have missed the search, being too large for isSmall or not on the first
    // page; their likes on the slides that show the set give them away.
    if (mayBeLogos || !hasThem)
        return;
    for (Shape* shape : page.slide->shapes().range()) // they go as a whole
        if (std::ranges::find(going, shape) == going.end() && isOrnamentAtEdge(*shape) &&
            decorationShape(page, shape->id()) == shape && likes.countFor(*shape).slides > 0)
            going.push_back(shape);
}

constexpr double headShare = 0.2; // of the slide

// Up there the theme has marks of its own.
bool isMarkAtHead(Shape& shape)
{
    // On a slide of 960 by 540 a mark ends above 108 and covers less than 5184 square points. A
    // bar of 4 by 92 is one, a band of 960 by 50 isn't.
    constexpr double largest = 0.01; // of the slide
    const QSizeF page = shape.page().size();
    const QRectF frame = shape.frame();
    const drawing::AbstractShape& drawn = shape.drawing();
    return !drawn.isGroup() && !drawn.isPicture() && !drawn.hasText() && !shape.fill().hasBlip() &&
           frame.bottom() < headShare * page.height() &&
           frame.width() * frame.height() < largest * page.width() * page.height();
}

// A line or corner up there may be part of a figure that goes on below.
bool isPartOfFigure(Shape& mark)
{
    const QRectF page({}, mark.page().size());
    std::vector<Shape*> drawn = mark.page().shapes().range().shapes();
    // The mark itself is kept whatever it touches, because the cluster starts from its position in
    // this list.
    std::erase_if(drawn, [&](Shape* shape) { // grounds and bands run to an edge
        return shape != &mark && (shape->drawing().hasText() || shape->isPlaceholder() ||
                                  !page.adjusted(1, 1, -1, -1).contains(shape->frame()));
    });
    SeenRects rects;
    return std::ranges::any_of(takeCluster(drawn, std::ranges::find(drawn, &mark), rects),
                               [&](const Shape* shape) { return shape->frame().bottom() > headShare * page.height(); });
}

void removeMarksAtHead(const PageRecords& pages, const std::vector<int>& slideIndexes)
{
    BEAUTIFYDOCUMENT::LikeShapes likes;
    std::vector<Shape*> going;
    for (const PageRecord* page : pages) {
        std::vector<Shape*> marks;
        for (Shape* shape : isPageSelected(*page, slideIndexes) ? page->slide->shapes().range() : ShapeRange())
            if (isMarkAtHead(*shape) && decorationShape(*page, shape->id()) && likes.countFor(*shape).slides > 0)
                marks.push_back(shape);
        // A drawn logo can consist of several marks, so it is looked for among all marks of the
        // page before any is left out.
        const std::vector<Shape*> logo = BEAUTIFYDOCUMENT::drawnSignAmong(marks);
        std::ranges::copy_if(marks, std::back_inserter(going), [&](Shape* mark) {
            return std::ranges::find(logo, mark) == logo.end() && !isPartOfFigure(*mark) &&
                   !standsByTitle(*mark, *page->slide);
        });
    }
    removeAll(going);
}

} // namespace

void removeRepeatedPictures(const PageRecords& pages, const std::vector<int>& slideIndexes)
{
    if (pages.size() < 2)
        return;
    // Unselected pages count in the search too, though nothing is deleted from them.
    const PictureSet chosen = BestSetSearch(findBundles(pages)).run(pages.size());
    BEAUTIFYDOCUMENT::LikeShapes likes(slidesThatShow(chosen, pages));
    std::vector<Shape*> going;
    for (const PageRecord* page : pages)
        if (isPageSelected(*page, slideIndexes))
            addPictureShapes(chosen, *page, likes, going);
    removeAll(going);
    // Comes after the pictures are gone. This pass has a list of its own, so a picture still
    // waiting to be removed would pass for one that stays, and could hold marks back.
    removeMarksAtHead(pages, slideIndexes);
}

} // namespace theme_template
