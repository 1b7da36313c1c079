/*
 * Moves the selection of one presentation by a number of slides. It keeps the id and not a
 * pointer, and looks the presentation up for each move.
 */
#include "zenpando/theme/oneclick/toast/themetoastselectpages.h"

#include "host/document/application.h"
#include "host/document/selection.h"
#include "zenpando/document/base/edit_state.h"

namespace slide_theme
{

ThemeToastSelectPages::ThemeToastSelectPages(QObject* parent)
    : QObject(parent)
    , m_presentationId(BEAUTIFYDOCUMENT::getActivePresentationId())
{
}

bool ThemeToastSelectPages::moveBy(int slides)
{
    _Presentation* presentation = DocumentCollection::instance().findPresentationById(m_presentationId);
    const int current = presentation ? presentation->currentSlideNumber() : -1;
    // Slides count from 1. On the last of three, a step of 1 asks for item 4 and nothing moves.
    if (current < 1 || !presentation->slides().item(current + slides))
        return false;
    return succeeded(presentation->selection().setSlides(presentation->slides().range(current + slides)));
}

} // namespace slide_theme
