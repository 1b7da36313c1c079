#include "zenpando/document/base/selected_slides.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/template_tags.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/shell/kxsubwindow.h"

#include <algorithm>
#include <numeric>

namespace BEAUTIFYDOCUMENT
{

namespace
{

QVector<int> positionsOf(const SlideRange& slides)
{
    QVector<int> positions;
    for (const _Slide* slide : slides)
        if (const int number = slide->index())
            positions.append(number - 1);
    return positions;
}

template<class Wanted>
QVector<int> positionsWhere(_Presentation& presentation, Wanted&& isWanted)
{
    QVector<int> positions;
    const std::vector<_Slide*>& slides = presentation.slides().all();
    for (size_t i = 0; i < slides.size(); ++i)
        if (isWanted(*slides[i]))
            positions.append(int(i));
    return positions;
}

QVector<int> slidesOfSelectedDesigns()
{
    QVector<int> positions;
    const Selection* selection = getSelection();
    if (!selection)
        return positions;
    std::set<const Design*> seen;
    for (const Design* design : selection->designs())
        if (seen.insert(design).second)
            positions += slidesUsingDesign(design);
    return positions;
}

} // namespace

int getSelectedSlideCount()
{
    return getSelectionSlideRange().count();
}

bool hasMultipleSelectedSlides()
{
    return getSelectedSlideCount() > 1;
}

QVector<int> getSelectedSlideIndexes()
{
    QVector<int> positions;
    for (const int position : positionsOf(getSelectionSlideRange()))
        if (!positions.contains(position))
            positions.append(position);
    return positions;
}

QVector<int> getSortedSelectedSlideIndexes()
{
    QVector<int> positions = positionsOf(getSelectionSlideRange());
    std::sort(positions.begin(), positions.end());
    return positions;
}

std::set<int> collectSelectedMasterIds()
{
    std::set<int> ids;
    for (const _Slide* slide : getSelectionSlideRange())
        if (const _Master* master = slide->master(); master && master->id() > 0)
            ids.insert(master->id());
    return ids;
}

QVector<int> getSlidesSharingSelectedMasters(_Presentation* presentation)
{
    const std::set<int> ids = collectSelectedMasterIds();
    if (!presentation || ids.empty())
        return {};
    return positionsWhere(*presentation, [&](const _Slide& slide) {
        const _Master* master = slide.master();
        return master && ids.count(master->id()) > 0;
    });
}

QVector<int> slidesUsingDesign(const Design* design)
{
    if (!design)
        return {};
    return positionsWhere(design->master().presentation(),
                          [design](const _Slide& slide) { return slide.design() == design; });
}

QVector<int> slidesUsingLayout(const CustomLayout* layout)
{
    if (!layout)
        return {};
    return positionsWhere(layout->presentation(), [layout](const _Slide& slide) { return slide.layout() == layout; });
}

QVector<int> slidesOfTemplateDesigns(_Presentation* presentation, const QString& category, const QString& index)
{
    const TemplateName name{category, index};
    QVector<int> positions;
    if (!presentation || !name.isComplete())
        return positions;
    for (const _Master* master : presentation->designs().masters())
        if (templateOf(master->design()) == name)
            positions += slidesUsingDesign(master->design());
    return positions;
}

QVector<int> collectTargetSlideIndexes(_Presentation* presentation)
{
    switch (getActiveWindowViewType()) {
    case KxSubWindow::MasterView:
        return presentation ? slidesOfSelectedDesigns() : QVector<int>();
    case KxSubWindow::NotesPageView:
    case KxSubWindow::OverviewType:
    case KxSubWindow::NormalView: {
        const SlideRange selected = getSelectionSlideRange();
        if (selected.count() > 1)
            return positionsOf(selected);
        QVector<int> all(getActivePresentationSlideCount());
        std::iota(all.begin(), all.end(), 0);
        return all;
    }
    default:
        return {};
    }
}

HRESULT selectSlidesByIndexes(const QVector<int>& indexes)
{
    if (indexes.isEmpty())
        return E_FAIL;
    Selection* selection = getSelection();
    if (!selection)
        return S_OK;
    std::vector<_Slide*> slides;
    for (const int position : indexes)
        if (_Slide* slide = getActivePresentationSlide(position + 1))
            slides.push_back(slide);
    return slides.empty() ? S_FALSE : selection->setSlides(SlideRange(std::move(slides)));
}

HRESULT selectActivePresentationSlide(int number)
{
    _Slide* slide = getActivePresentationSlide(number);
    return slide ? slide->select() : E_FAIL;
}

int getSelectedMasterLayoutCount()
{
    constexpr int layoutsOfBuiltInMaster = 24;
    const _Slide* slide = getSelectionSlideRange().item(1);
    const _Master* master = slide ? slide->master() : nullptr;
    return master ? master->layoutCount() : layoutsOfBuiltInMaster;
}

} // namespace BEAUTIFYDOCUMENT
