/*
 * Finds panels of the layout that photos nearly hide and whose colour is close to that of the
 * page, and takes them off this slide if a change of look makes them stand out. The constructor
 * has to run before the change and keep after it, since each reads the colours and frames as they
 * are at that moment. In between, the recorded frames are the one thing carried over. keep looks
 * for layout art at exactly these frames and hands its ids, with those of what lies within it, to
 * takeLayoutWithout.
 */
#include "zenpando/beautify/apply/memory/grounds/covered_art.h"

#include "zenpando/document/base/geometry.h"
#include "zenpando/document/designs/changed_layouts.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <QStringList>

#include <algorithm>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Empty if the slide has no layout or does not display the master shapes: what it does not show
// needs no hiding.
std::vector<Shape*> artOfLayout(_Slide& slide)
{
    std::vector<Shape*> art;
    if (slide.layout() && slide.displayMasterShapes() != TriFalse)
        for (drawing::AbstractShape* leaf : collectSlideShapes(slide.layout()->shapes(), Collect::Leaves))
            if (!leaf->isPlaceholder() && isShown(leaf->api()))
                art.push_back(&leaf->api());
    return art;
}

// A turned picture is left out because its frame is not the area it covers, a see-through one
// because the panel would shine through it.
QVector<QRectF> photosOn(_Slide& slide)
{
    QVector<QRectF> photos;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const drawing::PictureAtomPtr picture = leaf->isPicture() ? leaf->picture().blip().blipAtom() : nullptr;
            picture && isShown(leaf->api()) && leaf->api().rotation() == 0 && !isSeeThrough(smallCopyOf(*picture)))
            photos.push_back(leaf->api().frame());
    return photos;
}

// None for a panel or a page in more than one colour.
std::optional<float> differenceFromPage(const Shape& panel, _Slide& slide)
{
    // Theme colours are resolved through this slide, so the same panel can give another difference
    // after the change.
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const drawing::Fill page = pageOfGround(slide).background().item(1)->fill(), own = panel.fill();
    if (page.kind() != drawing::FillType::Solid || own.kind() != drawing::FillType::Solid)
        return {};
    return drawing::difference(own.color().toRgb(theme), page.color().toRgb(theme));
}

} // namespace

CoveredArt::CoveredArt(_Slide& slide)
{
    constexpr float faint = 0.08f;
    constexpr double smallest = 0.05, nearlyAll = 0.78; // of the page, of the panel
    const QVector<QRectF> photos = photosOn(slide);
    const QRectF page({}, slide.size());
    const std::vector<Shape*> art = photos.isEmpty() ? std::vector<Shape*>() : artOfLayout(slide);
    // A sign counts if it differs from the page and no photo touches it. One without a single
    // colour gives 0 here and does not count.
    const auto showsSignBeside = [&](const Shape* panel) { // the buttons of a window, say
        return std::ranges::any_of(art, [&](const Shape* sign) {
            return sign != panel && panel->frame().contains(sign->frame()) &&
                   differenceFromPage(*sign, slide).value_or(0) > faint && coveredShare(sign->frame(), photos) == 0;
        });
    };
    for (const Shape* panel : art) {
        const QRectF seen = panel->frame() & page;
        // On a page of 960 by 540 the seen part needs 25,920 square points. A panel without a
        // single colour gives 1 here and is never recorded.
        if (!showsSignBeside(panel) && seen.width() * seen.height() >= smallest * page.width() * page.height() &&
            differenceFromPage(*panel, slide).value_or(1) <= faint && coveredShare(seen, photos) >= nearlyAll)
            m_panels.push_back(panel->frame());
    }
}

// What lies on it goes along.
HRESULT CoveredArt::keep(_Slide& slide) const
{
    // Higher than faint in the constructor: a panel that goes from 0.07 to 0.10 stays.
    constexpr float clear = 0.12f;
    const std::vector<Shape*> art = m_panels.empty() ? std::vector<Shape*>() : artOfLayout(slide);
    std::vector<int> leaving;
    // Frames are compared exactly, so a panel that the look has moved or resized is not found and
    // stays. Where two panels hold the same part, its id is still listed once.
    for (const Shape* panel : art)
        if (std::ranges::find(m_panels, panel->frame()) != m_panels.end() &&
            differenceFromPage(*panel, slide).value_or(0) >= clear)
            for (const Shape* part : art)
                if (panel->frame().contains(part->frame()) && std::ranges::find(leaving, part->id()) == leaving.end())
                    leaving.push_back(part->id());
    return leaving.empty() ? S_FALSE : takeLayoutWithout(leaving, slide);
}

HRESULT takeLayoutWithout(std::vector<int> ids, _Slide& slide)
{
    // Sorted, 7 and 3 give the same key "3,7" as 3 and 7, whatever order the caller found them in.
    // A doubled id would make another key.
    std::ranges::sort(ids);
    QStringList names;
    for (const int id : ids)
        names << QString::number(id);
    return takeChangedLayout(slide, QStringLiteral("withoutOrnaments"), names.join(u','), [&](CustomLayout& layout) {
        // Goes through the leaves, as artOfLayout does, so that a part within a group is hidden
        // without the rest of its group.
        for (const drawing::AbstractShape* leaf : collectSlideShapes(layout.shapes(), Collect::Leaves))
            if (std::ranges::find(ids, leaf->id()) != ids.end())
                leaf->api().setVisible(false);
        return S_OK;
    });
}
