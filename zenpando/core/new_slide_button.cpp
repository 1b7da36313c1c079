/*
 * Searches the quick help widgets of a view for the button whose default command is the one for
 * new slides.
 */
#include "zenpando/core/new_slide_button.h"

#include "host/shell/kcommand.h"
#include "host/shell/kxview.h"
#include "host/shell/quickhelp.h"

// Both results are written only when true is returned.
bool findNewSlideSmartButton(const KxView* view, KxPandoSlideSmartWidget** widget, KQuickHelpShadowButton** button,
                             bool show)
{
    if (!view)
        return false;
    for (QWidget* helper : view->quickHelpWidgets()) {
        auto* found = qobject_cast<KxPandoSlideSmartWidget*>(helper);
        if (!found)
            continue;
        // Comes before the search for the button, so a widget without a match is shown as well.
        if (show)
            found->show();
        for (KQuickHelpShadowButton* candidate : found->findChildren<KQuickHelpShadowButton*>()) {
            const KCommand* command = candidate->getDefaultCommand();
            if (!command || command->commandName() != QLatin1String("NewSlideSmartWidget"))
                continue;
            *widget = found;
            *button = candidate;
            return true;
        }
    }
    return false;
}
