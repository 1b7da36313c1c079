/*
 * Turns a recognised diagram into a list of other arrangements, has them painted, and applies the
 * chosen one to the slide. createRecognizeLayout takes its own copy of the diagram, finds the
 * region to fill, generates the schemes and hands both to a DiagramOperate, whose pictures go
 * through onFinished to the listeners. A layout depends on the recognition data it came from: when
 * that is destroyed, the painting stops and the layout leaves the cache. The cache holds plain
 * pointers, so the destructor must take the layout out of it.
 */
#include "zenpando/beautify/identify/arrange/kxpandosmartdiagramrecognizelayout.h"

#include "zenpando/beautify/identify/automatic/kxpandosmartdiagramrecognizemgr.h"
#include "zenpando/beautify/identify/pass/shape_likeness.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/beautify/identify/schemes/layout_region.h"
#include "zenpando/beautify/identify/schemes/trend.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/tag_keys.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/shell/useredit.h"

#include <QTimer>

using namespace BEAUTIFYDOCUMENT;
using namespace identify::diagram;
using namespace identify::layout;
using identify::exten::DiagramOperate;

namespace
{

constexpr size_t mostOfferedItems = 6;

std::vector<KxPandoSmartDiagramRecognizeLayout*>& cachedLayouts()
{
    static std::vector<KxPandoSmartDiagramRecognizeLayout*> layouts;
    return layouts;
}

} // namespace

KxSmartDiagramRecognizeData* getOrRecognizeSlide(_Slide& slide)
{
    KxPandoSmartDiagramRecognizeMgr* manager = KxPandoSmartDiagramRecognizeMgr::instance();
    if (!manager || slide.isFree())
        return nullptr;
    if (KxSmartDiagramRecognizeData* known = manager->findDataForSlide(slide))
        return known;

    const auto data = RecognizeDataPointer::create(slide);
    if (!data->readTags(slide))
        data->runPass();
    // Storing the data keeps it alive, because the shared pointer here ends with the function. The
    // raw pointer returned is good only until the manager drops the result, so callers must not
    // keep it over an edit.
    manager->onRecognizeFinished(data, false);
    return data.data();
}

bool hasUniformItems(_Slide& slide, bool strict)
{
    const KxSmartDiagramRecognizeData* data = getOrRecognizeSlide(slide);
    if (!data)
        return true;
    if (data->diagrams.empty())
        return false;
    // Only the first diagram of the slide counts, here as in createRecognizeLayout.
    const Diagram& diagram = data->diagrams.front();
    return diagram.tagVersion == TagVersion::Template || (strict && isUniformDiagram(diagram));
}

bool currentSlideHasUniformItems(bool strict)
{
    _Slide* slide = getCurrentSlide();
    return slide && hasUniformItems(*slide, strict);
}

KxPandoSmartDiagramRecognizeLayout*
KxPandoSmartDiagramRecognizeLayout::createRecognizeLayout(_Slide& slide, QObject* parent, size_t itemCount)
{
    const KxSmartDiagramRecognizeData* data = getOrRecognizeSlide(slide);
    if (!data || data->diagrams.empty() || data->diagrams.front().tagVersion == TagVersion::Template)
        return nullptr;
    auto workingCopy = std::make_unique<KxDiagramDirtyDocument>();
    _Slide* workingSlide = workingCopy->dirtySlideOf(slide);
    if (!workingSlide)
        return nullptr;
    // The layout can outlive the recognition data, so it works with a diagram of its own. The
    // section rectangles are refreshed from the working slide's shapes before the region and the
    // schemes are derived from it.
    Diagram diagram = data->diagrams.front().detached();
    refreshSectionRects(diagram, collectSlideShapeIdMap(*workingSlide));
    const QRectF region = findRegion(*workingSlide, diagram, surroundingsOf(slide, data->identify, diagram));
    if (region.isEmpty())
        return nullptr;

    auto* layout = new KxPandoSmartDiagramRecognizeLayout(std::move(diagram), parent);
    // An itemCount of 4 gives one round, for 4. With 0 the rounds go from 1 to mostOfferedItems,
    // which is 6, and the schemes are appended in that order.
    for (size_t count = itemCount ? itemCount : 1; count <= (itemCount ? itemCount : mostOfferedItems); ++count)
        generate(layout->m_diagram, count, region, layout->m_schemes);
    // DiagramOperate keeps references to the diagram and the schemes, so it gets the layout's
    // members and not locals. m_operate is declared after both in the class and therefore dies
    // before them.
    layout->m_operate =
        std::make_unique<DiagramOperate>(std::move(workingCopy), slide, layout->m_diagram, layout->m_schemes);
    connect(layout->m_operate.get(), &DiagramOperate::finished, layout,
            &KxPandoSmartDiagramRecognizeLayout::onFinished);
    connect(layout->m_operate.get(), &DiagramOperate::ended, layout, &KxPandoSmartDiagramRecognizeLayout::onEnded);
    connect(data, &QObject::destroyed, layout, &KxPandoSmartDiagramRecognizeLayout::onRecognizeDataDestroyed);
    return layout;
}

KxPandoSmartDiagramRecognizeLayout::KxPandoSmartDiagramRecognizeLayout(Diagram diagram, QObject* parent)
    : QObject(parent)
    , m_diagram(std::move(diagram))
{
}

KxPandoSmartDiagramRecognizeLayout::~KxPandoSmartDiagramRecognizeLayout()
{
    KxPandoSmartDiagramRecognizeLayoutCache::remove(this);
}

QString KxPandoSmartDiagramRecognizeLayout::currentScheme() const
{
    const GridSignature present(sectionCorners(m_diagram));
    // The item count must match in any case. A scheme that does not reposition needs nothing more;
    // another one must also have the same grid signature as the present corners of the sections.
    const auto found = std::ranges::find_if(m_schemes, [&](const Scheme& scheme) {
        return scheme.itemCount == itemCount() && (!scheme.reposition || GridSignature(scheme.points) == present);
    });
    return found == m_schemes.end() ? QString() : found->name;
}

bool KxPandoSmartDiagramRecognizeLayout::isFor(const _Slide& slide) const
{
    // Without m_operate, as after the recognition data has died, the layout is for no slide.
    return m_operate && m_operate->findSourceSlide() == &slide;
}

bool KxPandoSmartDiagramRecognizeLayout::addListener(std::unique_ptr<LayoutFinished> listener)
{
    // A refused listener is destroyed on return, since this function owns it by then.
    if (std::ranges::any_of(m_listeners, [&](const auto& one) { return one->servesSameAs(*listener); }))
        return false;
    connect(listener.get(), &LayoutFinished::finished, this, &KxPandoSmartDiagramRecognizeLayout::finished);
    m_listeners.push_back(std::move(listener));
    return true;
}

void KxPandoSmartDiagramRecognizeLayout::markTags()
{
    // The flag is set again by each call, so several calls before the end lead to one
    // layoutsEnded. Without m_operate there is nothing to paint, but the listeners still get their
    // end, in a later turn, and do not wait for ever.
    m_endIsDue = true;
    if (m_operate)
        m_operate->markTags();
    else
        QTimer::singleShot(0, this, &KxPandoSmartDiagramRecognizeLayout::onEnded);
}

void KxPandoSmartDiagramRecognizeLayout::onFinished(const QString& name)
{
    for (const auto& listener : m_listeners)
        listener->layoutFinished(name, m_operate->imageOf(name));
}

void KxPandoSmartDiagramRecognizeLayout::onEnded()
{
    // Both the painting and the timers lead here. The first to arrive clears the flag, and those
    // after it do nothing until markTags is called again.
    if (std::exchange(m_endIsDue, false))
        for (const auto& listener : m_listeners)
            listener->layoutsEnded();
}

void KxPandoSmartDiagramRecognizeLayout::onRecognizeDataDestroyed()
{
    // From here on applyScheme fails and isFor is false. The signal ended can no longer come from
    // the painter, so the timer delivers an end that is still due.
    m_operate.reset();
    KxPandoSmartDiagramRecognizeLayoutCache::remove(this);
    QTimer::singleShot(0, this, &KxPandoSmartDiagramRecognizeLayout::onEnded);
}

HRESULT KxPandoSmartDiagramRecognizeLayout::applyScheme(const QString& name)
{
    _Slide* slide = m_operate ? m_operate->findSourceSlide() : nullptr;
    const auto scheme = std::ranges::find(m_schemes, name, &Scheme::name);
    // All refusals come before the step opens, so they touch neither the slide nor the undo list.
    if (!slide || scheme == m_schemes.end() || !isFreeForEdits(slide->presentation()))
        return E_FAIL;
    return inStep(slide->presentation(), Step::DiagramItemCount, [&] {
        // The shapes get their tags before the scheme is applied. If tagging fails, the scheme is
        // not tried and inStep receives the failing code.
        const HRESULT code = tagRecognizedDiagram(*slide, recognizedUnitsOf(m_diagram), RecognizedBy::LocalRules);
        return failed(code) ? code : identify::exten::applySchemeToSlide(*slide, m_diagram, *scheme);
    });
}

void KxPandoSmartDiagramRecognizeLayoutCache::add(KxPandoSmartDiagramRecognizeLayout* layout)
{
    constexpr size_t most = 4;
    cachedLayouts().push_back(layout);
    // A fifth layout pushes out the oldest one, which is only forgotten here and not deleted.
    if (cachedLayouts().size() > most)
        cachedLayouts().erase(cachedLayouts().begin());
}

KxPandoSmartDiagramRecognizeLayout* KxPandoSmartDiagramRecognizeLayoutCache::find(const _Slide& slide)
{
    const auto found = std::ranges::find_if(cachedLayouts(), [&](const auto* layout) { return layout->isFor(slide); });
    return found == cachedLayouts().end() ? nullptr : *found;
}

void KxPandoSmartDiagramRecognizeLayoutCache::remove(KxPandoSmartDiagramRecognizeLayout* layout)
{
    // Removing a layout that is not in the list does nothing, so the destructor may call this
    // after onRecognizeDataDestroyed already has.
    std::erase(cachedLayouts(), layout);
}
