/*
 * Holds on to the slide itself and not its number, so position() gives its index of now, even
 * after slides before it were moved or removed.
 */
#include "zenpando/beautify/newslide/newslideplace.h"

#include "zenpando/document/base/active_document.h"

#include "host/document/presentation.h"

using namespace BEAUTIFYDOCUMENT;

NewSlidePlace::NewSlidePlace(int position)
    : m_presentation(getActivePresentation())
{
    if (!m_presentation)
        return;
    m_life = m_presentation->transactionTool().life();
    m_isFirst = position <= 0;
    if (!m_isFirst)
        m_before = SlideReference(getSlideByIndex(m_presentation, position));
}

_Presentation* NewSlidePlace::presentation() const
{
    // The life is checked first: the pointer may be read only while it lasts.
    return m_life.expired() || m_presentation->isClosed() ? nullptr : m_presentation;
}

int NewSlidePlace::position() const
{
    if (!presentation())
        return -1;
    if (m_isFirst)
        return 0;
    const _Slide* before = m_before.slide();
    return before ? before->index() : -1;
}
