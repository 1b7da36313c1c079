// The core of a document view: what it shows, what is selected there, how its coordinates map.
#pragma once

#include "host/base/notify.h"
#include "host/base/result.h"
#include "host/shell/viewdiagram.h"

#include <QObject>
#include <QPointer>
#include <QRectF>
#include <QString>

#include <vector>

class KMainWindow;
class KxView;
class Selection;
class SlideBase;
class _Presentation;

namespace drawing
{
class AbstractShape;
}

// The selection of a view as diagrams see it.
class ViewEditContext
{
public:
    explicit ViewEditContext(KxView& view)
        : m_view(view)
    {
    }

    bool isValid() const;                                        // shapes of a diagram can be edited now
    std::vector<drawing::AbstractShape*> selectedShapes() const; // inside a group: the chosen members
    bool select(const QString& shapeId);
    QString key() const;

private:
    KxView& m_view;
};

// What is selected inside a text has changed. A view alone sends it, and it goes no further.
constexpr unsigned NotifyTextSelection = 4696;

class IKView : public QObject
{
    Q_OBJECT

public:
    explicit IKView(KxView& view);

    _Presentation& document() const;
    KMainWindow* window() const;
    KxView& view() const { return m_view; }
    SlideBase* page() const; // the slide, layout or master shown; null without slides
    Selection& selection() const;
    ViewEditContext& editContext() { return m_editContext; }
    ViewDiagram* diagram() const { return m_diagram; }

    enum Kind { SlideFrame = 1, MasterFrame = 4 };
    int kind() const;
    // 0 slide list, 1 slide, 2 notes, 3 outline, 4 overview, 5 not editable, 6 master, 7 layout
    int viewMode() const;
    enum TargetState { Free = 0, TextEditing = 1, NotEditable = 2 };
    int targetState() const;
    bool holdsMouse() const; // the user is dragging something

    QRectF areaRectangle() const; // the page in pixels of the view
    // Of the text that is edited, in pixels of the view; null while there is none.
    QRectF caretRectangle() const;
    QRectF paragraphRectangle() const; // the one with the caret
    KNotifySource& notices() { return m_notices; }
    enum Mapping { PageToView = 0, PageToViewExact = 1, ViewToWidget = 2 };
    bool mapRect(QRectF& rectangle, int mode) const; // in place; false leaves it alone
    // By the slide's place, from 0; false for others, which leaves the rectangle alone.
    bool slideRectangle(int position, QRectF& twips) const;
    bool thumbnailRectangle(int position, QRectF& pixels) const; // in the slide list, frame 0
    int rightEdgeInset() const { return m_rightEdgeInset; }
    void setRightEdgeInset(int pixels) { m_rightEdgeInset = pixels; } // -1 = none
    void update(int = 0);

private:
    KxView& m_view;
    ViewEditContext m_editContext;
    ViewDiagram* m_diagram;
    KNotifySource m_notices;
    int m_rightEdgeInset = -1;
};
