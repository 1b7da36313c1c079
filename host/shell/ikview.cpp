/*
 * Answers questions about one document view by asking the view, its editor and its presentation
 * afresh on each call, so page, selection and editing state are not cached here. Diagrams reach
 * the selection through ViewEditContext, which in turn goes through the view's core for the
 * editing state and the diagram's key. The functions that fill a rectangle write to it only when
 * they succeed.
 */
#include "host/shell/ikview.h"

#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxsubwindow.h"
#include "host/shell/kxview.h"
#include "host/shell/slideeditor.h"
#include "host/shell/slidelistwidget.h"

bool ViewEditContext::isValid() const
{
    // Relies on the order of TargetState: Free and TextEditing lie below NotEditable, so shapes
    // stay editable while text is being typed.
    return m_view.page() && m_view.coreView()->targetState() < IKView::NotEditable;
}

std::vector<drawing::AbstractShape*> ViewEditContext::selectedShapes() const
{
    const Selection& selection = m_view.presentation().selection();
    // Members chosen inside a group take precedence over the group itself.
    const ShapeRange chosen = selection.childShapes().count() > 0 ? selection.childShapes() : selection.shapes();
    std::vector<drawing::AbstractShape*> drawn;
    for (Shape* shape : chosen)
        drawn.push_back(&shape->drawing());
    return drawn;
}

bool ViewEditContext::select(const QString& shapeId)
{
    bool isNumber = false;
    const int id = shapeId.toInt(&isNumber);
    // Text that is no number, or a view without a page, gives null here, and the selection is then
    // left as it was.
    Shape* shape = isNumber && m_view.page() ? m_view.page()->shapes().findById(id) : nullptr;
    return shape && succeeded(m_view.presentation().selection().setShapes(ShapeRange({shape})));
}

QString ViewEditContext::key() const
{
    return m_view.coreView()->diagram()->current();
}

IKView::IKView(KxView& view)
    : QObject(&view)
    , m_view(view)
    , m_editContext(view)
    , m_diagram(new ViewDiagram(*this))
{
}

_Presentation& IKView::document() const
{
    return m_view.presentation();
}

KMainWindow* IKView::window() const
{
    return kxApp ? kxApp->findRelativeMainWindowX(&m_view) : nullptr;
}

SlideBase* IKView::page() const
{
    return m_view.page();
}

Selection& IKView::selection() const
{
    return m_view.presentation().selection();
}

int IKView::kind() const
{
    return m_view.frameId();
}

int IKView::viewMode() const
{
    // Comes before the frame kind, so a slide frame also reports 5 in this state.
    if (document().slideShowState() == 1)
        return 5;
    if (kind() == SlideFrame)
        return 1;
    // Without a page this falls to 6.
    return page() && page()->kind() == PageKind::Layout ? 7 : 6;
}

int IKView::targetState() const
{
    // Tested before typing, so a text still open in the editor does not hide that the document is
    // locked.
    if (document().editFlag() == 0 || document().slideShowState() == 1)
        return NotEditable;
    return m_view.editor().isTyping() ? TextEditing : Free;
}

bool IKView::holdsMouse() const
{
    return m_view.editor().isDragging();
}

QRectF IKView::areaRectangle() const
{
    return m_view.pageRectangle();
}

QRectF IKView::caretRectangle() const
{
    return m_view.editor().caret();
}

QRectF IKView::paragraphRectangle() const
{
    return m_view.editor().typedParagraph();
}

bool IKView::mapRect(QRectF& rectangle, int mode) const
{
    if (!page())
        return false;
    switch (mode) {
    case PageToView:
        // Grows outwards to whole pixels: edges at 10.2 and 20.6 become 10 and 21, so no part of
        // the area is lost.
        rectangle = QRectF(m_view.pageToView().mapRect(rectangle).toAlignedRect());
        return true;
    case PageToViewExact:
        rectangle = m_view.pageToView().mapRect(rectangle);
        return true;
    case ViewToWidget:
        return true; // the view fills its widget
    default:
        return false;
    }
}

// The view shows one slide at a time, so all of them lie at the same place.
bool IKView::slideRectangle(int position, QRectF& twips) const
{
    // Positions count from 0 but items from 1: position 0 asks for item 1.
    if (!document().slides().item(position + 1))
        return false;
    // A point has 20 twips, so a width of 720 becomes 14400.
    twips = QRectF(0, 0, document().pageSetup().width() * 20, document().pageSetup().height() * 20);
    return true;
}

bool IKView::thumbnailRectangle(int position, QRectF& pixels) const
{
    // Climbs from the view to the enclosing sub window. The static cast below depends on this loop
    // ending there or at null.
    const QWidget* step = &m_view;
    while (step && !qobject_cast<const KxSubWindow*>(step))
        step = step->parentWidget();
    if (!step || !document().slides().item(position + 1))
        return false;
    pixels = static_cast<const KxSubWindow*>(step)->slideList()->thumbnail(position);
    return true;
}

void IKView::update(int)
{
    m_view.update();
}
