/*
 * Hides, resets or shows the diagram of the active view, looked up at each call. The switch for
 * pages clears what is there, then resets it and shows the current slide's model.
 */
#include "zenpando/document/slides/virtual_diagram.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/slides/masked_pictures.h"

#include "host/shell/ikview.h"

namespace BEAUTIFYDOCUMENT
{

namespace
{

// One switch for the whole process, not one for each view.
bool g_visible = false;

ViewDiagram* activeDiagram()
{
    const IKView* view = getActiveView();
    return view ? view->diagram() : nullptr;
}

} // namespace

bool hideVirtualDiagram()
{
    ViewDiagram* diagram = activeDiagram();
    if (!diagram)
        return false;
    diagram->forbidReset(false);
    diagram->clear();
    return true;
}

bool resetVirtualDiagram()
{
    ViewDiagram* diagram = activeDiagram();
    if (!diagram)
        return false;
    diagram->forbidReset(false);
    diagram->reset();
    return true;
}

bool showVirtualDiagram(const QString& modelKey)
{
    ViewDiagram* diagram = activeDiagram();
    if (!diagram)
        return false;
    diagram->show(modelKey);
    // The diagram is asked what it shows now, so a key that it didn't take answers false.
    return diagram->current() == modelKey;
}

void setVirtualDiagramVisible(bool visible)
{
    // Kept before a view is looked for, so the switch holds without one, too.
    g_visible = visible;
    hideVirtualDiagram();
    if (!visible)
        return;
    resetVirtualDiagram();
    QString type;
    QString key;
    if (extractSlideModel(getCurrentSlide(), &type, &key) && !key.isEmpty())
        showVirtualDiagram(key);
}

bool isVirtualDiagramVisible()
{
    return g_visible;
}

} // namespace BEAUTIFYDOCUMENT
