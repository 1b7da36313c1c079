/*
 * Changes are made in a working copy of the deck, and what counts as a result is kept as a set of
 * slide indexes. Slides outside that set can be switched between the user's look and a snapshot on
 * standard layouts without becoming a result. Handing over sends the slides of the set to the
 * source, within one undo step, or to a hidden copy when another file is written.
 */
#include "zenpando/fulltext/window/steps/workingdeck.h"

#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/theme/template/template_units.h"

#include "host/document/application.h"
#include "host/document/presentation.h"
#include "host/runtime/language.h"

#include <map>
#include <numeric>

using namespace BEAUTIFYDOCUMENT;

namespace fulltext_beautify
{

namespace
{

QString fullBeautifyStep()
{
    return ovrt::kCachedTr("zenpando_translate", "full beautify", "ZenPando_FullBeautify");
}

} // namespace

WorkingDeck::WorkingDeck(_Presentation* source)
    : m_document(std::make_unique<KxDirtyDocument>(source))
{
}

WorkingDeck::~WorkingDeck() = default;

int WorkingDeck::slideCount() const
{
    return getSlideCount(source());
}

std::vector<int> WorkingDeck::allSlides() const
{
    std::vector<int> indexes(size_t(slideCount()), 0);
    std::iota(indexes.begin(), indexes.end(), 0);
    return indexes;
}

_Slide* WorkingDeck::usersSlide(int index) const
{
    return getSlideByIndex(m_former ? m_former.get() : source(), index + 1);
}

void WorkingDeck::readSlideTypes()
{
    m_slideTypes.clear();
    for (const int index : allSlides()) {
        QString type;
        getSlideType(slide(index), &type);
        m_slideTypes.append(type);
    }
}

// --- the ground ---

void WorkingDeck::keepStandardLayouts()
{
    m_layouts = std::make_unique<KxDirtyDocument>(working());
    for (const int index : allSlides())
        m_layouts->dirtySlide(index);
    m_ground = Ground::StandardLayouts;
}

_Presentation* WorkingDeck::standardLayouts() const
{
    return m_layouts ? m_layouts->workingPresentation() : nullptr;
}

HRESULT WorkingDeck::setGround(Ground ground)
{
    if (m_ground == ground || !m_layouts)
        return S_OK;
    const bool isUsers = ground == Ground::UsersOwn;
    // Both lists are filled in the same order, since each slide is paired with the copy at its
    // place. A missing one ends the call before the step has begun.
    std::vector<_Slide*> slides;
    std::vector<_Slide*> copies;
    for (const int index : allSlides()) {
        if (m_changed.contains(index))
            continue;
        slides.push_back(slide(index));
        copies.push_back(isUsers ? m_document->sourceSlide(index) : getSlideByIndex(standardLayouts(), index + 1));
        if (!slides.back() || !copies.back())
            return E_FAIL;
    }
    const HRESULT code = slides.empty() ? S_OK : inStep(*working(), Step::ChangeTheme, [&] {
        const HRESULT replaced = SlideRange(slides).replaceWith(SlideRange(copies));
        // The user's slides come from the source, so the type is tagged again from what
        // readSlideTypes stored, which has to have run before. An index it doesn't hold gives an
        // empty type.
        for (const int index : allSlides())
            if (succeeded(replaced) && isUsers && !m_changed.contains(index))
                slide(index)->tags().add(TagKey::slideType, slideType(index));
        return replaced;
    });
    // After a failure the old ground stays noted, so the next call tries again instead of
    // returning early.
    if (succeeded(code))
        m_ground = ground;
    return code;
}

bool WorkingDeck::isOnlyPrepared(int index) const
{
    return m_ground == Ground::StandardLayouts && !m_changed.contains(index);
}

// --- the changes ---

void WorkingDeck::noteAllChanged()
{
    const std::vector<int> all = allSlides();
    m_changed = {all.begin(), all.end()};
    m_ground = Ground::UsersOwn;
}

bool WorkingDeck::giveBack(int index)
{
    // Once a result was saved in the document, the user's slide has to come from m_former. It then
    // differs from the document and must be applied like a change; before such a save it equals
    // the source and leaves the result.
    const bool ok = succeeded(inStep(*working(), Step::ChangeTheme, [&] {
        return insertSlideCopy(working(), index, m_former ? m_former.get() : source(), index);
    }));
    if (ok && m_former) // the document has another one by now
        m_changed.insert(index);
    else if (ok)
        m_changed.erase(index);
    return ok;
}

// A slide without anything of its own shows what its layout has. With the layout that would be gone.
std::vector<int> WorkingDeck::giveBackLayoutPictures()
{
    std::vector<int> slides = allSlides();
    // The test does the work: giveBack runs for slides that show only their layout, and a failure
    // drops the slide from the answer. If just slide 1 of 0, 1 and 2 qualifies and succeeds, {1}
    // is left.
    std::erase_if(slides, [this](int index) {
        _Slide* slide = m_document->sourceSlide(index);
        return !slide || !showsOnlyItsLayout(*slide) || !giveBack(index);
    });
    return slides;
}

// --- the design ---

Design* WorkingDeck::keptDesign() const
{
    return m_keptDesign && !m_keptDesign->isFree() ? m_keptDesign : nullptr;
}

// That of an earlier theme goes when nothing uses it any more.
std::vector<int> WorkingDeck::keepDesignOfTheme()
{
    // Marking comes first, since giveBack may take slides out of the set again. The count behind
    // mostUsedDesign comes after both, so returned slides count with the design they have then.
    noteAllChanged();
    std::vector<int> givenBack = giveBackLayoutPictures();
    Design* former = keptDesign();
    m_keptDesign = mostUsedDesign();
    if (m_keptDesign)
        m_keptDesign->setPreserved(true);
    if (!former || former == m_keptDesign)
        return givenBack;
    former->setPreserved(false);
    if (!former->isFree() && !former->master().isUsed())
        former->remove();
    return givenBack;
}

Design* WorkingDeck::mostUsedDesign() const
{
    if (!working())
        return nullptr;
    // Counted in the map but chosen in the order of the masters, as the map is sorted by address.
    // With 2, 3 and 3 slides the second design wins, because an equal count doesn't replace.
    std::map<Design*, int> uses;
    for (const _Slide* slide : working()->slides().all())
        ++uses[slide->design()];
    Design* most = nullptr;
    for (const _Master* master : working()->designs().masters()) // the first of equals
        if (Design* design = master->design(); !most || uses[design] > uses[most])
            most = design;
    return most;
}

bool WorkingDeck::applyMostUsedDesign(int index)
{
    _Slide* page = slide(index);
    Design* design = mostUsedDesign();
    return page && design && succeeded(inStep(*working(), Step::ChangeTheme, [&] { return page->setDesign(*design); }));
}

// --- the way back ---

HRESULT WorkingDeck::applyResult()
{
    // A success that applied no slide becomes E_FAIL, so that the callers' undo step isn't
    // reported as a success.
    const HRESULT code = m_document->applySlides({m_changed.begin(), m_changed.end()});
    return failed(code) || !m_document->appliedSlideIndexes().empty() ? code : E_FAIL;
}

bool WorkingDeck::applyToDocument()
{
    if (!source() || source()->isReadOnly())
        return false;
    KUndoTransactionGuard step(source()->transactionTool(), fullBeautifyStep());
    step.setSuccess(succeeded(applyResult()));
    return succeeded(step.finish());
}

// Another file gets the whole document: the working copy lacks what belongs to no slide.
bool WorkingDeck::save(const QString& path, int format)
{
    _Presentation* source = this->source();
    if (!source || path.isEmpty() || !working())
        return false;
    const _Presentation* shown = DocumentCollection::instance().findPresentationByFile(path);
    if (shown && shown != source)
        return false; // what its window shows would be gone
    if (shown == source) {
        // Taken before the result goes in, and for the first such save alone: later ones must not
        // replace the user's original with an earlier result.
        std::unique_ptr<_Presentation> former = m_former ? nullptr : source->hiddenCopy();
        KUndoTransactionGuard step(source->transactionTool(), fullBeautifyStep());
        step.setSuccess(succeeded(applyResult()) && succeeded(source->saveAs(path, format)));
        if (failed(step.finish()))
            return false;
        source->setSaved(true); // the file was written within the step, which has only now become the document's state
        if (former)
            m_former = std::move(former);
        return true;
    }
    const std::unique_ptr<_Presentation> copy = source->hiddenCopy();
    if (!copy)
        return false;
    // The copy stands in as the source, so that applyResult writes there and not into the user's
    // document. The real source is put back whether or not the file was written.
    m_document->setSourcePresentation(copy.get());
    const bool ok = succeeded(applyResult()) && succeeded(copy->saveAs(path, format));
    m_document->setSourcePresentation(source);
    return ok;
}

} // namespace fulltext_beautify
