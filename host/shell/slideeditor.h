// What mouse and keyboard do to the page of a view: select, move, resize, type. Every change is a step of the
// document; while a drag lasts only a frame moves, the shapes follow when the button is let go.
#pragma once

#include "host/document/shaperange.h"
#include "host/text/textframe.h"

#include <QColor>
#include <QPointer>
#include <QPointF>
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

namespace drawing
{
class AbstractShape;
}

namespace text
{
class TextBody;
class TextLayout;
} // namespace text

// The shapes with the text of a shape: itself, the cells of its table, or those of the members of its group.
std::vector<Shape*> textHolders(Shape& shape);

// How letters will look that aren't typed yet, where it differs from those before them.
struct LetterLook {
    std::optional<bool> bold;
    std::optional<bool> italic;
    std::optional<bool> underline;
    std::optional<float> size; // points
    QColor color;              // invalid: theirs

    HRESULT applyTo(Font font) const;
};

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
    bool isDragging() const { return m_drag.started || m_drag.selectsText; }
    const drawing::AbstractShape* typedShape() const; // null while no text is edited
    // The shape may be a cell of a table. The place is a point of the view; none: at the end.
    void beginTyping(Shape& shape, std::optional<QPointF> at = {});
    void endTyping();
    void finishComposing();        // what an input method still holds back becomes text
    QRectF caret() const;          // pixels of the view
    QRectF typedParagraph() const; // the one with the caret
    void selectionChanged();

    // What a new look is for while text is edited: the selected text, else the word around the caret, else letters that
    // are typed next. Of these the range holds the one before, whose look they have so far.
    TextRange textToFormat() const;
    LetterLook* nextLetters(); // null unless the look is for them

    // The commands of menus and keys. False when there was nothing to do, or the document can't be edited now.
    bool insertText(const QString& text);
    bool removeSelected(const char* step = "Delete Object"); // the selected text while there is some, else shapes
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
    struct HandlePlace {
        Handle handle;
        QPointF at; // pixels of the view
    };
    struct Drag {
        Handle handle = NoHandle;
        QPointF from; // pixels of the view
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
    bool edit(const char* step, const std::function<HRESULT()>& change);

    std::vector<Shape*> chosenShapes() const; // members inside a group, else the top-level ones
    QPolygonF outline(const Shape& shape) const;
    QRectF selectionFrame() const;              // pixels of the view, without rotation
    QTransform turn(const QRectF& frame) const; // of the frame around its middle, as the only selected shape stands
    std::vector<HandlePlace> handles() const;
    Handle handleAt(const QPointF& position) const;
    QRectF draggedFrame() const;
    HRESULT takeCopies(const ShapeRange& copies); // new on the page; stands inside a step
    void finishDrag();
    void selectInRubberBand(bool extend);
    void dropFromSelection(Shape& shape);
    void selectNext(bool backwards);

    Shape* textAt(Shape& shape, const QPointF& position) const; // the shape itself, a cell of its table, or null
    void noteClickedText(Shape& shape, const QPointF& position);
    bool isOverTypedText(const QPointF& position) const;

    // Which characters are selected lives in the document's selection alone, since undo brings it back.
    struct Marked {
        int anchor; // the fixed end
        int caret;
        int start() const { return qMin(anchor, caret); }
        int length() const { return qAbs(caret - anchor); }
    };
    Shape* typed() const; // whose text has the caret
    Marked marked() const;
    void mark(int anchor, int caret);
    const text::TextLayout* layout() const;
    text::TextBody* body() const;
    QPointF toShape(const Shape& shape, const QPointF& position) const; // view pixels → twips of the shape
    void setCaret(int position, bool extend);
    bool moveCaret(QKeyEvent& event);
    bool beginTypingInSelected();
    void selectWord();
    bool replaceText(const Marked& old, const QString& text, const char* step = "Typing");
    bool replaceText(const Marked& old, const char* step, bool joins, const std::function<HRESULT(int at)>& insert);
    bool copyText() const; // false when no text is selected
    bool pasteText();
    bool eraseBeside(int direction, bool word);
    bool tab(bool backwards);
    bool changeLevel(int by);
    void goToNextCell(bool backwards);
    void paintComposed(QPainter& painter) const;

    // Where the click went that selected a shape: the words that follow are meant for there.
    struct ClickedText {
        const Shape* holder = nullptr; // perhaps a cell
        int position = 0;
    };

    KxView& m_view;
    Drag m_drag;
    ClickedText m_clicked;
    bool m_caretLeads = false; // it stands before the selected text, not behind it
    qreal m_along = -1;        // where the caret started on its way up and down
    QString m_composing;       // what an input method shows before it is final
    int m_composingCaret = 0;
    bool m_hadTable = false;            // the selection, until it changed
    const Shape* m_toldShape = nullptr; // whose text the add-on knows to be edited
    int m_toldId = -1;
    quint32 m_typedStep = 0; // the undo step of the last typed letter, which the next one joins; 0: none
    bool m_erases = false;   // the last of them took letters away
    LetterLook m_nextLetters;
};
