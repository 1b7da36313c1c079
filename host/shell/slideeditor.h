// What mouse and keyboard do to the page of a view: select, move, resize, type. Every change is a step of the
// document; while a drag lasts only a frame moves, the shapes follow when the button is let go.
#pragma once

#include "host/document/shaperange.h"

#include <QPointF>
#include <QPointer>
#include <QRectF>
#include <QString>

#include <functional>
#include <optional>

class KxView;
class QInputMethodEvent;
class QKeyEvent;
class QMouseEvent;
class QPainter;
class Selection;
class Shape;
class SlideBase;
class _Presentation;

namespace drawing {
class AbstractShape;
}

namespace text {
class TextBody;
class TextLayout;
} // namespace text

class SlideEditor
{
public:
    explicit SlideEditor(KxView& view);

    void press(QMouseEvent& event);
    void move(QMouseEvent& event);
    void release(QMouseEvent& event);
    void doubleClick(QMouseEvent& event);
    bool key(QKeyEvent& event);
    void inputMethod(QInputMethodEvent& event);
    void paint(QPainter& painter);

    bool isTyping() const;
    const drawing::AbstractShape* typedShape() const; // null while no text is edited
    void beginTyping(Shape& shape, std::optional<QPointF> at = {}); // a point of the view; none: at the end
    void endTyping();
    QRectF caret() const; // pixels of the view

    // The commands of menus and keys. False when there was nothing to do, or the document can't be edited now.
    bool insertText(const QString& text);
    bool removeSelected();
    bool copy();
    bool cut();
    bool paste();
    bool duplicate();
    bool selectAll();
    bool nudge(const QPointF& points);
    bool group();
    bool ungroup();

    Shape* shapeAt(const QPointF& position, bool insideGroups = false) const; // topmost

private:
    enum Handle { NoHandle = -1, TopLeft, Top, TopRight, Right, BottomRight, Bottom, BottomLeft, Left, Inside };
    struct Drag {
        Handle handle = NoHandle;
        QPointF from;    // pixels of the view
        QPointF to;
        bool started = false;
        bool rubberBand = false;
        bool keepAspect = false;
        Shape* clicked = nullptr;
        bool wasSelected = false;
        bool selectsText = false;
    };

    _Presentation& presentation() const;
    Selection& selection() const;
    SlideBase* page() const;
    bool isFreeForUser() const;
    bool edit(const QString& name, const std::function<HRESULT()>& change);

    std::vector<Shape*> chosenShapes() const; // members inside a group, else the top-level ones
    QPolygonF outline(const Shape& shape) const;
    QRectF selectionFrame() const; // pixels of the view, without rotation
    Handle handleAt(const QPointF& position) const;
    QRectF draggedFrame() const;
    void finishDrag();
    void selectInRubberBand();
    void selectNext(bool backwards);

    const text::TextLayout* layout() const;
    text::TextBody* body() const;
    QPointF toShape(const Shape& shape, const QPointF& position) const; // view pixels → twips of the shape
    void setCaret(int position, bool extend);
    bool moveCaret(QKeyEvent& event);
    bool replaceSelected(const QString& text);
    bool copyText() const; // false when no text is selected
    bool pasteText();
    bool eraseBeside(int direction, bool word);

    KxView& m_view;
    Drag m_drag;
    int m_anchor = 0; // fixed end of the selected text
    int m_caret = 0;
    qreal m_along = -1; // where the caret started on its way up and down
    QString m_composing; // what an input method shows before it is final
    int m_typedSteps = -1; // undo steps after the last typed letter: the next one joins it
};
