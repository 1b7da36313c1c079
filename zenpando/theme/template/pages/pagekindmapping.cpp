/*
 * Collects the slides of a presentation as page records and sorts them by the kind in their tags.
 * collectPages does the costly part once: it loads the shapes and, on request, paints pictures of
 * what stands at the edge. analyse reads the tags afresh on each call and can then merge text
 * pieces and correct the roles of texts. groupByLayout and textTitleCandidates only read these
 * records, so the pages must have been collected before.
 */
#include "zenpando/theme/template/pages/pagekindmapping.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/slidepainter.h"
#include "zenpando/beautify/identify/cell_grid.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/slide_tests.h"
#include "zenpando/theme/template/pages/text_roles.h"
#include "zenpando/theme/template/pages/textpieces.h"
#include "zenpando/theme/template/shapes/likeness.h"
#include "zenpando/theme/template/shapes/occupancygrid.h"

#include <QSet>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using namespace identify::diagram;

namespace
{

// Where the content of a slide usually stands.
QRectF bodyRegion(const QSizeF& page)
{
    // The numbers hold for a page of 960 by 540 and are stretched in each direction by itself. On
    // a page of 720 by 540 the left edge moves from 54.8 to 41.1 and the top stays at 113.3858.
    return QTransform::fromScale(page.width() / 960, page.height() / 540)
        .mapRect(QRectF(54.8, 113.3858, 850.4, 388.3465));
}

bool liesAtTheEdge(const QRectF& rect, const QRectF& body)
{
    // At least half of the shape must lie outside the body: of an area of 10000, an overlap of
    // 4000 passes and 6000 doesn't. A shape larger than the body never passes, which rules out
    // full backgrounds.
    return area(rect) <= area(body) && area(rect & body) <= area(rect) / 2;
}

bool holdsText(drawing::AbstractShape& shape)
{
    if (!shape.isGroup())
        return shape.hasText() || shape.hasTable();
    return std::ranges::any_of(collectGroupChildren(*shape.asGroup(), Collect::Leaves),
                               [](const drawing::AbstractShape* member) { return member->hasText(); });
}

void correctTextRoles(PageRecord& page, const QString& kind)
{
    // Kinds not named here get no correction.
    if (kind == QLatin1String("title") || kind == QLatin1String("endPage")) {
        chooseTitle(page);
        demoteLongTitles(page);
        markAuthorCompanyDate(page);
    } else if (kind == QLatin1String("contents")) {
        correctContentsHeading(page);
    } else if (kind == QLatin1String("sectionTitle")) {
        demoteLongTitles(page);
    }
}

} // namespace

PageKindMapping::PageKindMapping(_Presentation* presentation)
    : m_presentation(presentation)
{
}

HRESULT PageKindMapping::collectPages(bool collectsPictures)
{
    if (!m_presentation)
        return E_FAIL;
    // Records are made once. A later call that asks for pictures returns here without painting
    // them.
    if (!m_pages.empty())
        return S_OK;
    for (_Slide* slide : m_presentation->slides().all()) {
        // Hidden slides and those that are a grid of cells get no record, so they are absent from
        // the groups and candidates too.
        if (!isSlideVisible(*slide))
            continue;
        auto identification = std::make_unique<Identify>(slide);
        identification->loadShapes();
        if (isCellGridSlide(*identification))
            continue;
        // m_pages keeps the address of this record, so m_records must be a container that doesn't
        // move its elements when it grows.
        PageRecord& page = m_records.emplace_back();
        page.slide = slide;
        page.identify = std::move(identification);
        if (collectsPictures)
            collectPictures(page);
        m_pages.push_back(&page);
    }
    return S_OK;
}

HRESULT PageKindMapping::analyse(bool finalises, bool collectsPictures, const std::vector<int>& slideIndexes)
{
    // Has to be read before collectPages, which fills m_pages.
    const bool wereCollected = !m_pages.empty();
    if (const HRESULT code = collectPages(collectsPictures); failed(code))
        return code;
    m_pagesByKind.clear();
    // Slides can be deleted between two calls. Their pages must go before the loop below reads any
    // tags from them.
    std::erase_if(m_pages, [](const PageRecord* page) { return page->slide->isFree(); });
    for (PageRecord* page : m_pages) {
        if (wereCollected) // the recognition may have split shapes since
            clearPageIdentification(*page);
        // A new snapshot each time, so a kind that was changed since the last call puts the page
        // into its new list.
        page->snapshot = std::make_unique<SlideTagSnapshot>(*page->slide);
        m_pagesByKind[page->snapshot->slideType].push_back(page);
    }
    // The indexes limit only this step. Sorting by kind covers all collected pages.
    if (finalises)
        finalise(slideIndexes);
    return S_OK;
}

void PageKindMapping::collectPictures(PageRecord& page)
{
    constexpr size_t mostShapes = 256;
    constexpr int mostPictures = 17;
    const ShapeList entries = textEntries(page);
    // Such a crowded slide gets no pictures at all, not just the first ones.
    if (entries.size() > mostShapes)
        return;
    const QRectF body = bodyRegion(page.slide->size());
    const ShapeIdMap shapes = collectSlideShapeIdMap(*page.slide);
    QSet<int> seen;
    for (const OriginalShape* entry : entries) {
        // An entry with text gives a null shape. It passes through the two calls below and is
        // caught by the test after them.
        Shape* shape = entry->hasText() ? nullptr : shapeOfId(shapes, entry->id);
        drawing::AbstractShape* outermost = getTopLevelShape(getDrawingShape(shape));
        if (!outermost || seen.contains(outermost->id()))
            continue;
        // Noted before the tests, so the first entry without text decides for its whole outermost
        // shape, and a group is painted at most once.
        seen.insert(outermost->id());
        if (holdsText(*outermost) || !liesAtTheEdge(entry->rect, body))
            continue;
        // The whole outermost shape is painted but filed under the id of the entry. An empty
        // picture isn't stored and doesn't count towards the limit.
        if (QImage picture = drawing::paintShapes({outermost}); !picture.isNull())
            page.pictureMap.insert(entry->id, storePicture(std::move(picture)));
        if (page.pictureMap.size() == mostPictures)
            return;
    }
}

const QImage* PageKindMapping::storePicture(QImage picture)
{
    // Searches from the newest picture backwards. Similar pictures share one address, so
    // m_pictures must not move its elements when it grows.
    const auto known = std::find_if(m_pictures.rbegin(), m_pictures.rend(),
                                    [&](const QImage& other) { return isImageSimilar(other, picture); });
    return known != m_pictures.rend() ? &*known : &m_pictures.emplace_back(std::move(picture));
}

void PageKindMapping::finalise(const std::vector<int>& slideIndexes)
{
    for (PageRecord* page : m_pages) {
        if (!slideIndexes.empty() && !isPageSelected(*page, slideIndexes))
            continue;
        const QString kind = page->snapshot->slideType;
        // Merging comes first, so the roles are corrected on the merged pieces.
        if (const auto pieces = theme_template::createTextPieces(kind))
            pieces->merge(*page);
        correctTextRoles(*page, kind);
    }
}

QRectF PageKindMapping::mappingSlideRect() const
{
    return m_presentation ? QRectF({}, getSlideSize(m_presentation)) : QRectF();
}

std::vector<PageKindMapping::PageGroup> PageKindMapping::groupByLayout(bool textsOnly) const
{
    constexpr double alike = 0.97;
    std::vector<PageGroup> groups;
    // grids[i] describes the first page of groups[i], so the two lists must grow together.
    std::vector<OccupancyGrid> grids; // of their first pages
    for (PageRecord* page : m_pages) {
        PageShapes member{page, {}};
        OccupancyGrid grid(QSize(10, 10), mappingSlideRect());
        for (const OriginalShape* entry : textEntries(*page)) {
            if (textsOnly && !entry->hasText())
                continue;
            grid.addRect(entry->rect);
            member.shapeIds.push_back(entry->id);
        }
        // A page with nothing to compare joins no group.
        if (member.shapeIds.empty())
            continue;
        const auto likeness = [&](const OccupancyGrid& other) { return OccupancyGrid::similarity(other, grid); };
        const auto best = std::ranges::max_element(grids, {}, likeness);
        // The first page finds no grids, so the end is tested before best is used. With likenesses
        // of 0.98 and 0.99 the page joins the second group, while a best of 0.96 opens a new one.
        // Later members don't alter the grid, so the order of the pages matters.
        if (best != grids.end() && likeness(*best) >= alike) {
            groups[size_t(best - grids.begin())].push_back(member);
        } else {
            groups.push_back({member});
            grids.push_back(std::move(grid));
        }
    }
    return groups;
}

PageKindMapping::PageGroup PageKindMapping::textTitleCandidates() const
{
    constexpr float smallestTitle = 24;
    QRectF top = mappingSlideRect();
    // The top fifth, which is 0 to 108 on a page 540 high. An entry that reaches below it is no
    // candidate, however large its font.
    top.setHeight(top.height() / 5);
    PageGroup candidates;
    for (PageRecord* page : pagesOfKind(QStringLiteral("text"))) {
        const OriginalShape* largest = nullptr;
        // Only a larger font replaces the entry found so far, so of equals the first stays.
        for (const OriginalShape* entry : textEntries(*page))
            if (entry->text.size() >= 2 && entry->fontSize >= smallestTitle && top.contains(entry->rect) &&
                (!largest || entry->fontSize > largest->fontSize))
                largest = entry;
        if (largest)
            candidates.push_back({page, {largest->id}});
    }
    return candidates;
}
