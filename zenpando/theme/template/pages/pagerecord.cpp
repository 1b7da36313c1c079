/*
 * Finds the diagrams of one slide, keeps them in its record and forgets them once the shapes have
 * changed. Units known from the tags come first, and rules are tried when these give nothing. The
 * record owns the Identify object that holds the shapes, so a list from textEntries must not
 * outlive the first run of identifyPage or a call of clearPageIdentification.
 */
#include "zenpando/theme/template/pages/pagerecord.h"

#include "host/document/slide.h"
#include "zenpando/document/base/unit_types.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using namespace identify::diagram;

namespace
{

Identify& identificationOf(PageRecord& page)
{
    if (!page.identify) {
        page.identify = std::make_unique<Identify>(page.slide);
        page.identify->loadShapes();
    }
    return *page.identify;
}

bool isCollage(const Diagram& diagram)
{
    const ShapeList shapes = diagram.sectionShapes();
    return !shapes.empty() && shapes.front()->unitType.contains(QLatin1Char('_')) &&
           isUnitTypeZeta(firstPathPart(shapes.front()->unitType));
}

} // namespace

std::vector<const QImage*> PageRecord::pictures() const
{
    // Compares addresses, not pixels, and follows the map, so the pictures come in the order of
    // ascending shape ids.
    std::vector<const QImage*> distinct;
    for (const QImage* picture : pictureMap)
        if (std::ranges::find(distinct, picture) == distinct.end())
            distinct.push_back(picture);
    return distinct;
}

ShapeList textEntries(PageRecord& page)
{
    return identificationOf(page).shapes.list();
}

void identifyPage(PageRecord& page, bool* contentsChanged)
{
    if (!page.identified) {
        clearPageIdentification(page);
        Identify& identification = identificationOf(page);
        identification.identifySubset(page.diagrams, collectSlideShapeIdMap(*page.slide));
        // An emptied list counts as untagged below, so the rules get their turn.
        if (!page.diagrams.empty() && isCollage(page.diagrams.front()))
            page.diagrams.clear();
        const bool isTagged = !page.diagrams.empty();
        if (!isTagged)
            identification.identifyDiagrams(page.diagrams);
        page.contentsChanged = !isTagged && !page.diagrams.empty();
        page.identified = true;
    }
    if (contentsChanged)
        *contentsChanged = page.contentsChanged;
}

void clearPageIdentification(PageRecord& page)
{
    page.diagrams.clear();
    page.identify.reset();
    page.identified = false;
}

bool isPageSelected(const PageRecord& page, const std::vector<int>& sortedIndexes)
{
    // Slides count from 1 and the list from 0: slide 3 is looked up as 2. An empty list selects
    // nothing here.
    return std::ranges::binary_search(sortedIndexes, page.slide->index() - 1);
}

QRectF pagesSlideRect(const PageRecords& pages)
{
    return pages.empty() ? QRectF() : QRectF({}, pages.front()->slide->size());
}
