/*
 * Copies slides into one working presentation, made on the first demand, and remembers each copy
 * by the id of its source. A failed copy is not remembered, so the next call tries again.
 */
#include "zenpando/beautify/identify/schemes/kxdiagramdirtydocument.h"

#include "zenpando/document/base/steps.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"

using namespace BEAUTIFYDOCUMENT;

KxDiagramDirtyDocument::KxDiagramDirtyDocument() = default;

KxDiagramDirtyDocument::~KxDiagramDirtyDocument() = default;

_Presentation* KxDiagramDirtyDocument::workingPresentation(_Presentation& source)
{
    if (!m_working)
        m_working = _Presentation::createLike(source);
    return m_working.get();
}

_Slide* KxDiagramDirtyDocument::dirtySlideOf(_Slide& source)
{
    if (_Slide* copy = m_copies.value(source.id()))
        return copy;
    _Presentation* working = workingPresentation(source.presentation());
    SlideRange copies;
    const auto copy = [&] { return SlideRange({&source}).copyTo(*working, working->slides().count(), &copies); };
    // The null test must come first, as the copying step dereferences the working presentation.
    if (!working || failed(inStep(*working, QStringLiteral("Get_Dirty_Slide"), copy)))
        return nullptr;
    return m_copies[source.id()] = copies.item(1);
}
