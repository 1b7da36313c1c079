#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"

#include "zenpando/beautify/apply/memory/colours/repeated_colors.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/theme/template/standard_layouts.h"

#include "host/document/presentation.h"

#include <QDateTime>
#include <QElapsedTimer>
#include <QSet>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

SlideRange slidesInRow(_Presentation* presentation, int first, int last)
{
    QVector<int> positions;
    for (int position = std::max(first, 0); presentation && position <= last; ++position)
        positions.append(position);
    return positions.isEmpty() ? SlideRange() : presentation->slides().range(positions);
}

} // namespace

HRESULT insertSlideCopy(_Presentation* presentation, int position, _Presentation* other, int otherPosition)
{
    return applySlideRun(presentation, position, position, other, otherPosition, otherPosition);
}

HRESULT applySlideRun(_Presentation* presentation, int first, int last, _Presentation* other, int otherFirst,
                      int otherLast)
{
    const int count = last - first + 1;
    const SlideRange slides = slidesInRow(presentation, first, last);
    const SlideRange others = slidesInRow(other, otherFirst, otherLast);
    if (count < 1 || slides.count() != count || others.count() != count)
        return E_FAIL;
    return slides.replaceWith(others);
}

KxDirtyDocument::KxDirtyDocument(_Presentation* source)
{
    setSourcePresentation(source);
}

KxDirtyDocument::~KxDirtyDocument() = default;

// --- the source ---

_Presentation* KxDirtyDocument::sourcePresentation() const
{
    return m_sourceLife.expired() || m_source->isClosed() ? nullptr : m_source;
}

void KxDirtyDocument::setSourcePresentation(_Presentation* source)
{
    if (source && source == sourcePresentation())
        return;
    m_source = source;
    m_sourceLife.reset();
    m_sourceIds.clear();
    m_masters.clear();
    m_masterCopies.clear();
    if (!source || source->isClosed())
        return;
    m_sourceLife = source->transactionTool().life();
    for (const _Slide* slide : source->slides().all())
        m_sourceIds.push_back(slide->id());
}

_Slide* KxDirtyDocument::sourceSlide(int index) const
{
    _Presentation* source = sourcePresentation();
    return source && index >= 0 && index < int(m_sourceIds.size()) ? source->findSlideById(m_sourceIds[index])
                                                                   : nullptr;
}

int KxDirtyDocument::indexOfSourceSlide(int slideId) const
{
    const auto found = std::find(m_sourceIds.begin(), m_sourceIds.end(), slideId);
    return found == m_sourceIds.end() ? -1 : int(found - m_sourceIds.begin());
}

// --- the copies ---

_Presentation* KxDirtyDocument::workingPresentation()
{
    if (!m_working && sourcePresentation())
        m_working = _Presentation::createLike(*m_source);
    return m_working.get();
}

size_t KxDirtyDocument::placeOf(int index) const
{
    return std::ranges::lower_bound(m_dirty, index, {}, &Dirty::index) - m_dirty.begin();
}

bool KxDirtyDocument::isDirty(int index) const
{
    const size_t place = placeOf(index);
    return place < m_dirty.size() && m_dirty[place].index == index;
}

int KxDirtyDocument::dirtyPosition(int index) const
{
    return isDirty(index) ? int(placeOf(index)) : -1;
}

std::vector<int> KxDirtyDocument::dirtySlideIndexes() const
{
    std::vector<int> indexes;
    for (const Dirty& one : m_dirty)
        indexes.push_back(one.index);
    return indexes;
}

_Slide* KxDirtyDocument::existingDirtySlide(int index) const
{
    return m_working && isDirty(index) ? m_working->slides().item(dirtyPosition(index) + 1) : nullptr;
}

_Slide* KxDirtyDocument::dirtySlide(int index)
{
    if (isDirty(index))
        return existingDirtySlide(index);
    _Slide* source = sourceSlide(index);
    if (!source)
        return nullptr;
    QElapsedTimer timer;
    timer.start();
    if (failed(setCopy(index, *source, SlideReference(source), QStringLiteral("Get_Dirty_Slide"))))
        return nullptr;
    m_copyDuration = timer.elapsed();
    return existingDirtySlide(index);
}

HRESULT KxDirtyDocument::setCopy(int index, _Slide& slide, const SlideReference& source, const QString& step)
{
    _Presentation* working = workingPresentation();
    if (!working || index < 0 || index >= int(m_sourceIds.size()))
        return E_FAIL;
    forgetGoneMasters();
    const int place = int(placeOf(index));
    const bool replaces = isDirty(index);
    const HRESULT code = inStep(*working, step, [&] {
        if (replaces)
            return working->slides().item(place + 1)->replaceWith(slide);
        SlideRange copies;
        if (const HRESULT copied = SlideRange({&slide}).copyTo(*working, place, &copies); failed(copied))
            return copied;
        if (const HRESULT renamed = copies.item(1)->setId(m_sourceIds[index]); failed(renamed))
            return renamed;
        return source.slide() == &slide ? joinMaster(*copies.item(1), slide.master()) : S_OK;
    });
    if (failed(code))
        return code;
    if (replaces)
        m_dirty[place].source = source;
    else
        m_dirty.insert(m_dirty.begin() + place, {index, m_sourceIds[index], source, {}});
    return S_OK;
}

// The copy has come with a master that is equal to its slide's. Where an earlier slide's has changed, it takes that.
HRESULT KxDirtyDocument::joinMaster(_Slide& copy, const _Master* source)
{
    _Master& own = *copy.master();
    const int known = m_masterCopies.value(source->id(), -1);
    for (_Master* master : m_working->designs().masters()) {
        if (master->id() != known || master == &own)
            continue;
        CustomLayout* layout = master->layoutByName(copy.layout()->name());
        if (!layout)
            layout = copy.layout()->copyTo(*master, -1);
        if (!layout)
            return E_FAIL;
        if (const HRESULT code = copy.setLayoutOnly(*layout); failed(code))
            return code;
        return own.isFree() || own.isUsed() ? S_OK : own.design()->remove();
    }
    m_masters.insert(own.id(), source->id());
    m_masterCopies.insert(source->id(), own.id());
    return S_OK;
}

// Masters go with their last slides, and new ones may get their ids.
void KxDirtyDocument::forgetGoneMasters()
{
    QMap<int, int> masters;
    QMap<int, int> copies;
    for (const _Master* master : m_working->designs().masters())
        if (const int source = sourceMasterOf(master->id()); source != -1) {
            masters.insert(master->id(), source);
            if (m_masterCopies.value(source, -1) == master->id())
                copies.insert(source, master->id());
        }
    m_masters = masters;
    m_masterCopies = copies;
}

int KxDirtyDocument::sourceMasterOf(int workingMasterId) const
{
    return m_masters.value(workingMasterId, -1);
}

void KxDirtyDocument::noteMasterCopy(int workingMasterId, int copyId)
{
    if (const int source = sourceMasterOf(workingMasterId); source != -1)
        m_masters.insert(copyId, source);
}

bool KxDirtyDocument::takeCopyDuration(qint64* ms)
{
    if (m_copyDuration < 0)
        return false;
    *ms = std::exchange(m_copyDuration, -1);
    return true;
}

// --- slides from elsewhere ---

HRESULT KxDirtyDocument::insertSlideToDirty(int index, _Presentation* other, int otherIndex)
{
    _Slide* slide = getSlideByIndex(other, otherIndex + 1);
    if (!slide)
        return E_FAIL;
    Insertion insertion{index, nullptr, {}};
    if (_Slide* former = existingDirtySlide(index)) {
        insertion.former = _Presentation::createLike(*m_working);
        insertion.formerSource = m_dirty[placeOf(index)].source;
        if (!insertion.former || failed(SlideRange({former}).copyTo(*insertion.former, 0, nullptr)))
            return E_FAIL;
    }
    const HRESULT code =
        setCopy(index, *slide, SlideReference(sourceSlide(index)), QStringLiteral("Insert_Slide_To_Dirty"));
    if (succeeded(code))
        m_insertions.push_back(std::move(insertion));
    return code;
}

void KxDirtyDocument::resetInsertCount()
{
    m_insertions.clear();
}

HRESULT KxDirtyDocument::undoInsertedSlides(int index)
{
    const auto first = std::ranges::find(m_insertions, index, &Insertion::index);
    if (first == m_insertions.end())
        return S_FALSE;
    const HRESULT code = first->former ? setCopy(index, *first->former->slides().item(1), first->formerSource,
                                                 QStringLiteral("Insert_Slide_To_Dirty"))
                                       : removeDirtySlide(index);
    if (succeeded(code))
        std::erase_if(m_insertions, [index](const Insertion& one) { return one.index == index; });
    return code;
}

HRESULT KxDirtyDocument::copyPriorSlide(int index)
{
    _Slide* slide = m_prior ? m_prior->existingDirtySlide(index) : nullptr;
    if (!slide)
        return S_FALSE;
    const SlideReference source = m_prior->m_dirty[m_prior->placeOf(index)].source;
    const HRESULT code = setCopy(index, *slide, source, QStringLiteral("Copy_Prior_Slide"));
    if (succeeded(code))
        if (const int master = existingDirtySlide(index)->master()->id(); !m_masters.contains(master))
            m_masters.insert(master, m_prior->sourceMasterOf(slide->master()->id()));
    return code;
}

// --- copies that go ---

HRESULT KxDirtyDocument::removeDirtySlides(const std::vector<int>& indexes)
{
    QVector<int> positions;
    for (const int index : indexes)
        if (isDirty(index) && !positions.contains(dirtyPosition(index)))
            positions.append(dirtyPosition(index));
    if (positions.isEmpty())
        return S_FALSE;
    if (const HRESULT code = m_working->slides().range(positions).remove(); failed(code))
        return code;
    const auto isListed = [&](const auto& one) { return std::ranges::count(indexes, one.index) > 0; };
    std::erase_if(m_dirty, isListed);
    std::erase_if(m_insertions, isListed);
    return S_OK;
}

HRESULT KxDirtyDocument::keepDirtySlides(const std::vector<int>& indexes)
{
    std::vector<int> others = dirtySlideIndexes();
    std::erase_if(others, [&](int index) { return std::ranges::count(indexes, index) > 0; });
    return removeDirtySlides(others);
}

HRESULT KxDirtyDocument::clearDirtySlides()
{
    return removeDirtySlides(dirtySlideIndexes());
}

// --- back to the source ---

HRESULT KxDirtyDocument::applySlides(const std::vector<int>& wanted)
{
    m_applied.clear();
    if (m_dirty.empty())
        return S_OK;
    _Presentation* source = sourcePresentation();
    if (!source || !m_working)
        return E_FAIL;

    std::vector<_Slide*> slides;
    std::vector<_Slide*> copies;
    std::vector<int> indexes;
    for (const Dirty& one : m_dirty) {
        _Slide* slide = source->findSlideById(one.slideId);
        const bool isUsers = one.source.slide() == slide && !one.source.isUnchanged() && !one.former.isUnchanged();
        if (!slide || isUsers || std::ranges::count(wanted, one.index) == 0)
            continue;
        slides.push_back(slide);
        copies.push_back(existingDirtySlide(one.index));
        indexes.push_back(one.index);
    }
    if (slides.empty())
        return E_FAIL;

    const HRESULT code = inStep(*source, QStringLiteral("Apply_All_Slide"), [&] {
        const RepeatedColors repeated(slides);
        HRESULT done = preserveDesigns(slides, copies);
        if (!failed(done))
            done = SlideRange(slides).replaceWith(SlideRange(copies));
        return failed(done) ? done : repeated.keep();
    });
    if (failed(code))
        return code;
    for (size_t i = 0; i < indexes.size(); ++i) { // they hold this from now on
        Dirty& one = m_dirty[placeOf(indexes[i])];
        if (one.source.slide())
            one.former = one.source;
        one.source = SlideReference(slides[i]);
    }
    m_applied = std::move(indexes);
    return S_OK;
}

// The user's own designs stay when their last slides leave them, unless what comes was made from them.
HRESULT KxDirtyDocument::preserveDesigns(const std::vector<_Slide*>& slides, const std::vector<_Slide*>& copies) const
{
    QSet<Design*> leaving;
    for (const _Slide* slide : slides)
        leaving.insert(slide->design());
    for (const _Slide* slide : slides.front()->presentation().slides().all())
        if (std::ranges::count(slides, slide) == 0)
            leaving.remove(slide->design());
    QSet<int> continued;
    for (const _Slide* copy : copies)
        if (const _Master* master = copy->master())
            continued.insert(sourceMasterOf(master->id()));
    for (Design* design : qAsConst(leaving))
        if (design && !continued.contains(design->master().id()) && !hasStandardLayouts(*design))
            if (const HRESULT code = design->setPreserved(true); failed(code))
                return code;
    return S_OK;
}
