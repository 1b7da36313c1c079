#include "host/shell/slideeditor.h"

#include "host/addons/aibeautifytool.h"
#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/runtime/language.h"
#include "host/shell/kquarxstyle.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "host/shell/slideclipboard.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"

#include <QKeyEvent>
#include <QMouseEvent>
#include <QPainter>

namespace
{

constexpr double HandleSize = 8; // pixels at 96 dots an inch
constexpr double DragBegins = 4;
constexpr double SmallestSide = 4;
constexpr double NudgeStep = 6; // points; with Control 1
const QColor SelectionColor(0x1a, 0x73, 0xe8);

QString stepName(const char* context, const char* text)
{
    return ovrt::kCachedTr(context, text, text);
}

double scaled(double pixels)
{
    return KQUARXStyle::dpiScaled(pixels);
}

IPandoAiBeautifyTool* presentationTool()
{
    IAiBeautifyTool* tool = kxApp ? kxApp->aiBeautifyTool() : nullptr;
    return tool ? tool->presentationTool() : nullptr;
}

bool isHit(const Shape& shape, const QPointF& twips, double tolerance)
{
    QTransform toPage;
    const QRectF own = shape.drawing().frame().boundingRectangle(&toPage);
    const QPointF inside = toPage.inverted().map(twips);
    return own.adjusted(-tolerance, -tolerance, tolerance, tolerance).contains(inside);
}

} // namespace

SlideEditor::SlideEditor(KxView& view)
    : m_view(view)
{
}

_Presentation& SlideEditor::presentation() const
{
    return m_view.presentation();
}

Selection& SlideEditor::selection() const
{
    return presentation().selection();
}

SlideBase* SlideEditor::page() const
{
    return m_view.page();
}

bool SlideEditor::isFreeForUser() const
{
    return page() && presentation().editFlag() != 0 && !(kxApp && kxApp->isLocked()) &&
           presentation().transactionTool().readyForUser();
}

bool SlideEditor::edit(const QString& name, const std::function<HRESULT()>& change)
{
    if (!isFreeForUser())
        return false;
    UserStep step(presentation().transactionTool(), name);
    return succeeded(step.finish(change()));
}

std::vector<Shape*> SlideEditor::chosenShapes() const
{
    const ShapeRange children = selection().childShapes();
    return children.count() > 0 ? children.shapes() : selection().shapes().shapes();
}

Shape* SlideEditor::shapeAt(const QPointF& position, bool insideGroups) const
{
    if (!page())
        return nullptr;
    const QPointF twips = m_view.pageToView().inverted().map(position);
    const double tolerance = 3 / m_view.pageToView().m11();
    const std::function<Shape*(const std::vector<Shape*>&)> topmost = [&](const std::vector<Shape*>& shapes) -> Shape* {
        for (auto shape = shapes.rbegin(); shape != shapes.rend(); ++shape) {
            if ((*shape)->visible() == TriFalse || !isHit(**shape, twips, tolerance))
                continue;
            if ((*shape)->type() != ShapeType::Group)
                return *shape;
            // A group is hit where one of its members is.
            if (Shape* member = topmost((*shape)->groupItems().shapes()))
                return insideGroups ? member : *shape;
        }
        return nullptr;
    };
    return topmost(page()->shapes().range().shapes());
}

QPolygonF SlideEditor::outline(const Shape& shape) const
{
    QTransform toPage;
    const QRectF own = shape.drawing().frame().boundingRectangle(&toPage);
    return (toPage * m_view.pageToView()).map(QPolygonF(own));
}

QRectF SlideEditor::selectionFrame() const
{
    QRectF frame;
    for (const Shape* shape : chosenShapes())
        frame |= m_view.pageToView().mapRect(shape->drawing().frame().anchorRectangle());
    return frame;
}

SlideEditor::Handle SlideEditor::handleAt(const QPointF& position) const
{
    const QRectF frame = selectionFrame();
    if (frame.isNull())
        return NoHandle;
    const QPointF places[] = {frame.topLeft(),     {frame.center().x(), frame.top()},
                              frame.topRight(),    {frame.right(), frame.center().y()},
                              frame.bottomRight(), {frame.center().x(), frame.bottom()},
                              frame.bottomLeft(),  {frame.left(), frame.center().y()}};
    for (int handle = TopLeft; handle <= Left; ++handle)
        if (QLineF(places[handle], position).length() <= scaled(HandleSize))
            return Handle(handle);
    return NoHandle;
}

void SlideEditor::press(QMouseEvent& event)
{
    if (event.button() != Qt::LeftButton && event.button() != Qt::RightButton)
        return;
    const QPointF position = event.localPos();
    const bool extend = event.modifiers() & (Qt::ShiftModifier | Qt::ControlModifier);

    if (const ShapeRange shapes = selection().shapes();
        isTyping() && shapes.count() == 1 && isHit(*shapes.item(1), m_view.pageToView().inverted().map(position), 0)) {
        if (event.button() == Qt::LeftButton) {
            const Shape& shape = *chosenShapes().front();
            setCaret(layout()->positionAt(toShape(shape, position)), event.modifiers() & Qt::ShiftModifier);
            m_drag = {};
            m_drag.selectsText = true;
        }
        return;
    }
    endTyping();

    m_drag = {};
    m_drag.from = m_drag.to = position;
    m_drag.handle = event.button() == Qt::LeftButton && !extend ? handleAt(position) : NoHandle;
    if (m_drag.handle != NoHandle)
        return;

    Shape* shape = shapeAt(position);
    if (!shape) {
        if (!extend)
            selection().unselect();
        m_drag.rubberBand = event.button() == Qt::LeftButton;
        return;
    }
    const std::vector<Shape*> chosen = selection().shapes().shapes();
    m_drag.wasSelected = std::find(chosen.begin(), chosen.end(), shape) != chosen.end();
    m_drag.clicked = shape;
    if (!m_drag.wasSelected)
        selection().setShapes(ShapeRange({shape}), !extend);
    if (event.button() == Qt::LeftButton)
        m_drag.handle = Inside;
}

void SlideEditor::move(QMouseEvent& event)
{
    const QPointF position = event.localPos();
    if (m_drag.selectsText && isTyping()) {
        setCaret(layout()->positionAt(toShape(*chosenShapes().front(), position)), true);
        return;
    }
    if (!(event.buttons() & Qt::LeftButton)) {
        static constexpr Qt::CursorShape cursors[] = {Qt::SizeFDiagCursor, Qt::SizeVerCursor,   Qt::SizeBDiagCursor,
                                                      Qt::SizeHorCursor,   Qt::SizeFDiagCursor, Qt::SizeVerCursor,
                                                      Qt::SizeBDiagCursor, Qt::SizeHorCursor};
        const Handle handle = handleAt(position);
        const bool overText = isTyping() && shapeAt(position, true) == chosenShapes().front();
        m_view.setCursor(handle != NoHandle  ? cursors[handle]
                         : overText          ? Qt::IBeamCursor
                         : shapeAt(position) ? Qt::SizeAllCursor
                                             : Qt::ArrowCursor);
        return;
    }
    m_drag.to = position;
    m_drag.keepAspect = event.modifiers() & Qt::ShiftModifier;
    if (!m_drag.started && QLineF(m_drag.from, m_drag.to).length() < scaled(DragBegins))
        return;
    m_drag.started = m_drag.rubberBand || m_drag.handle != NoHandle;
    m_view.update();
}

QRectF SlideEditor::draggedFrame() const
{
    QRectF frame = selectionFrame();
    const QPointF by = m_drag.to - m_drag.from;
    if (m_drag.handle == Inside)
        return frame.translated(m_drag.keepAspect && qAbs(by.x()) > qAbs(by.y()) ? QPointF(by.x(), 0)
                                : m_drag.keepAspect                              ? QPointF(0, by.y())
                                                                                 : by);

    const QRectF old = frame;
    const bool left = m_drag.handle == TopLeft || m_drag.handle == BottomLeft || m_drag.handle == Left;
    const bool right = m_drag.handle == TopRight || m_drag.handle == BottomRight || m_drag.handle == Right;
    const bool top = m_drag.handle == TopLeft || m_drag.handle == TopRight || m_drag.handle == Top;
    const bool bottom = m_drag.handle == BottomLeft || m_drag.handle == BottomRight || m_drag.handle == Bottom;
    if (left)
        frame.setLeft(qMin(frame.left() + by.x(), frame.right() - SmallestSide));
    if (right)
        frame.setRight(qMax(frame.right() + by.x(), frame.left() + SmallestSide));
    if (top)
        frame.setTop(qMin(frame.top() + by.y(), frame.bottom() - SmallestSide));
    if (bottom)
        frame.setBottom(qMax(frame.bottom() + by.y(), frame.top() + SmallestSide));

    const bool corner = (left || right) && (top || bottom);
    const std::vector<Shape*> chosen = chosenShapes();
    const bool locked =
        std::any_of(chosen.begin(), chosen.end(), [](const Shape* shape) { return shape->lockAspect() == TriTrue; });
    if (corner && (locked || m_drag.keepAspect) && old.width() > 0 && old.height() > 0) {
        const double factor = qMax(frame.width() / old.width(), frame.height() / old.height());
        const QSizeF size = old.size() * factor;
        frame = QRectF(left ? old.right() - size.width() : old.left(), top ? old.bottom() - size.height() : old.top(),
                       size.width(), size.height());
    }
    return frame;
}

void SlideEditor::release(QMouseEvent& event)
{
    if (event.button() != Qt::LeftButton)
        return;
    m_drag.to = event.localPos();
    const Drag drag = m_drag;
    if (drag.started && drag.rubberBand)
        selectInRubberBand();
    else if (drag.started && drag.handle != NoHandle)
        finishDrag();
    m_drag = {};
    m_view.update();
    if (drag.started || !drag.clicked || !drag.wasSelected || event.modifiers() != Qt::NoModifier)
        return;

    // A second click on what is selected goes one level deeper: into the group, then into the text.
    if (drag.clicked->type() == ShapeType::Group) {
        if (Shape* member = shapeAt(drag.to, true))
            selection().setShapes(ShapeRange({member}));
        return;
    }
    if (drag.clicked->hasTextFrame() == TriTrue && isFreeForUser())
        beginTyping(*drag.clicked, drag.to);
}

void SlideEditor::finishDrag()
{
    const QRectF from = selectionFrame();
    const QRectF to = draggedFrame();
    if (from == to)
        return;
    const double scale = m_view.pageToView().m11() * 20; // pixels for each point
    const bool moves = m_drag.handle == Inside;
    const double xFactor = from.width() > 0 ? to.width() / from.width() : 1;
    const double yFactor = from.height() > 0 ? to.height() / from.height() : 1;
    const QPointF origin = m_view.pageToView().inverted().map(from.topLeft()) / 20;
    const QPointF target = origin + (to.topLeft() - from.topLeft()) / scale;

    edit(moves ? stepName("ovo_dguil", "move object") : stepName("ovo_dguil", "Resize Object"), [&]() -> HRESULT {
        for (Shape* shape : chosenShapes()) {
            const QRectF old = shape->frame();
            const QRectF frame(target.x() + (old.left() - origin.x()) * xFactor,
                               target.y() + (old.top() - origin.y()) * yFactor, old.width() * xFactor,
                               old.height() * yFactor);
            if (const HRESULT code = shape->setFrame(frame); failed(code))
                return code;
        }
        return S_OK;
    });
}

void SlideEditor::selectInRubberBand()
{
    const QRectF band = QRectF(m_drag.from, m_drag.to).normalized();
    std::vector<Shape*> inside;
    for (Shape* shape : page()->shapes().range())
        if (shape->visible() != TriFalse && band.contains(outline(*shape).boundingRect()))
            inside.push_back(shape);
    if (!inside.empty())
        selection().setShapes(ShapeRange(std::move(inside)));
}

void SlideEditor::doubleClick(QMouseEvent& event)
{
    if (isTyping()) {
        const QString text = body()->text();
        int start = m_caret;
        int end = m_caret;
        while (start > 0 && text[start - 1].isLetterOrNumber())
            --start;
        while (end < text.size() && text[end].isLetterOrNumber())
            ++end;
        setCaret(start, false);
        setCaret(end, true);
        return;
    }
    Shape* shape = shapeAt(event.localPos(), true);
    if (shape && shape->hasTextFrame() == TriTrue && isFreeForUser())
        beginTyping(*shape, event.localPos());
}

void SlideEditor::selectNext(bool backwards)
{
    if (!page())
        return;
    const std::vector<Shape*> all = page()->shapes().range().shapes();
    if (all.empty())
        return;
    const ShapeRange chosen = selection().shapes();
    const auto found = chosen.count() > 0 ? std::find(all.begin(), all.end(), chosen.item(chosen.count())) : all.end();
    const int count = int(all.size());
    const int next = found == all.end() ? (backwards ? count - 1 : 0)
                                        : (int(found - all.begin()) + (backwards ? count - 1 : 1)) % count;
    selection().setShapes(ShapeRange({all[next]}));
}

bool SlideEditor::removeSelected()
{
    if (isTyping())
        return eraseBeside(1, false);
    const std::vector<Shape*> shapes = chosenShapes();
    if (shapes.empty())
        return false;
    IPandoAiBeautifyTool* tool = presentationTool();
    return edit(stepName("ovo_dguil", "Delete Object"), [&]() -> HRESULT {
        for (const Shape* shape : shapes)
            if (tool)
                tool->beforeDeleteShape(shape->id());
        const HRESULT code = ShapeRange(shapes).remove();
        if (tool)
            tool->afterDeleteShape();
        return code;
    });
}

bool SlideEditor::copy()
{
    return isTyping() ? copyText() : clipboard::copy(selection().shapes()) == S_OK;
}

bool SlideEditor::cut()
{
    return copy() && removeSelected();
}

bool SlideEditor::paste()
{
    if (isTyping())
        return pasteText();
    return edit(stepName("ovo_dguil", "Paste"), [this]() -> HRESULT {
        ShapeRange pasted;
        const HRESULT code = clipboard::paste(*page(), &pasted);
        return code == S_OK ? selection().setShapes(pasted) : code;
    });
}

bool SlideEditor::duplicate()
{
    const ShapeRange shapes = selection().shapes();
    if (shapes.count() == 0)
        return false;
    return edit(stepName("ovo_dguil", "Duplicate"), [&]() -> HRESULT {
        std::vector<Shape*> copies;
        for (Shape* shape : shapes) {
            Shape* copy = shape->duplicate();
            if (!copy)
                return E_FAIL;
            copy->setFrame(copy->frame().translated(12, 12));
            copies.push_back(copy);
        }
        return selection().setShapes(ShapeRange(std::move(copies)));
    });
}

bool SlideEditor::selectAll()
{
    return page() && succeeded(selection().setShapes(page()->shapes().range()));
}

bool SlideEditor::nudge(const QPointF& points)
{
    const std::vector<Shape*> shapes = chosenShapes();
    if (shapes.empty())
        return false;
    return edit(stepName("ovo_dguil", "move object"), [&]() -> HRESULT {
        for (Shape* shape : shapes)
            if (const HRESULT code = shape->setFrame(shape->frame().translated(points)); failed(code))
                return code;
        return S_OK;
    });
}

bool SlideEditor::group()
{
    ShapeRange shapes = selection().shapes();
    if (shapes.count() < 2)
        return false;
    return edit(stepName("ovo_dguil", "Group"), [&]() -> HRESULT {
        HRESULT code = S_OK;
        Shape* made = shapes.group(&code);
        return made ? selection().setShapes(ShapeRange({made})) : (failed(code) ? code : E_FAIL);
    });
}

bool SlideEditor::ungroup()
{
    const ShapeRange shapes = selection().shapes();
    return shapes.count() > 0 && edit(stepName("ovo_dguil", "Ungroup"), [&]() -> HRESULT {
               std::vector<Shape*> freed;
               for (Shape* shape : shapes) {
                   ShapeRange members;
                   if (shape->type() != ShapeType::Group || failed(shape->ungroup(&members)))
                       continue;
                   freed.insert(freed.end(), members.begin(), members.end());
               }
               return freed.empty() ? S_FALSE : selection().setShapes(ShapeRange(std::move(freed)));
           });
}

bool SlideEditor::key(QKeyEvent& event)
{
    if (isTyping()) {
        if (event.key() == Qt::Key_Escape) {
            endTyping();
            return true;
        }
        if (moveCaret(event))
            return true;
    }

    if (event.matches(QKeySequence::Copy))
        return copy();
    if (event.matches(QKeySequence::Cut))
        return cut();
    if (event.matches(QKeySequence::Paste))
        return paste();
    if (event.matches(QKeySequence::SelectAll))
        return selectAll();

    const double step = event.modifiers() & Qt::ControlModifier ? 1 : NudgeStep;
    switch (event.key()) {
    case Qt::Key_Tab:
    case Qt::Key_Backtab:
        if (isTyping())
            return insertText(QStringLiteral("\t"));
        selectNext(event.key() == Qt::Key_Backtab);
        return true;
    case Qt::Key_Escape:
        selection().unselect();
        return true;
    case Qt::Key_Backspace:
        return isTyping() ? eraseBeside(-1, event.modifiers() & Qt::ControlModifier) : removeSelected();
    case Qt::Key_Delete:
        return isTyping() ? eraseBeside(1, event.modifiers() & Qt::ControlModifier) : removeSelected();
    case Qt::Key_Left:
        return nudge({-step, 0});
    case Qt::Key_Right:
        return nudge({step, 0});
    case Qt::Key_Up:
        return nudge({0, -step});
    case Qt::Key_Down:
        return nudge({0, step});
    case Qt::Key_Return:
    case Qt::Key_Enter:
        if (isTyping())
            return insertText(event.modifiers() & Qt::ShiftModifier ? QStringLiteral("\v") : QStringLiteral("\r"));
        break;
    default:
        break;
    }

    const QString text = event.text();
    const bool writes = !text.isEmpty() && text[0].isPrint() &&
                        !(event.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier));
    if (!writes && event.key() != Qt::Key_F2)
        return false;
    if (!isTyping()) {
        const std::vector<Shape*> shapes = chosenShapes();
        if (shapes.size() != 1 || shapes.front()->hasTextFrame() != TriTrue || !isFreeForUser())
            return false;
        beginTyping(*shapes.front());
    }
    return !writes || insertText(text);
}

void SlideEditor::paint(QPainter& painter)
{
    painter.setRenderHint(QPainter::Antialiasing);
    const QPen line(SelectionColor, scaled(1.25));
    if (isTyping()) {
        const Shape& shape = *chosenShapes().front();
        QTransform toPage;
        shape.drawing().frame().boundingRectangle(&toPage);
        painter.setPen(QPen(SelectionColor, scaled(1), Qt::DashLine));
        painter.drawPolygon(outline(shape));

        painter.save();
        painter.setTransform(toPage * m_view.pageToView(), true);
        painter.setPen(Qt::NoPen);
        QColor marked = SelectionColor;
        marked.setAlpha(70);
        painter.setBrush(marked);
        for (const QRectF& part : layout()->selection(qMin(m_anchor, m_caret), qAbs(m_caret - m_anchor)))
            painter.drawRect(part);
        painter.restore();
        if (m_anchor == m_caret && m_view.isCaretShown()) {
            // Turns what lies below it round, so it can be seen on every ground.
            painter.setCompositionMode(QPainter::CompositionMode_Difference);
            painter.fillRect(caret(), Qt::white);
        }
        return;
    }

    painter.setPen(line);
    painter.setBrush(Qt::NoBrush);
    const std::vector<Shape*> chosen = chosenShapes();
    for (const Shape* shape : chosen)
        painter.drawPolygon(outline(*shape));
    if (selection().childShapes().count() > 0) {
        painter.setPen(QPen(SelectionColor, scaled(1), Qt::DotLine));
        for (const Shape* shape : selection().shapes())
            painter.drawPolygon(outline(*shape));
    }
    if (m_drag.started) {
        painter.setPen(QPen(SelectionColor, scaled(1), Qt::DashLine));
        painter.drawRect(m_drag.rubberBand ? QRectF(m_drag.from, m_drag.to).normalized() : draggedFrame());
        return;
    }
    if (chosen.empty())
        return;
    const QRectF frame = selectionFrame();
    const QPointF places[] = {frame.topLeft(),     {frame.center().x(), frame.top()},
                              frame.topRight(),    {frame.right(), frame.center().y()},
                              frame.bottomRight(), {frame.center().x(), frame.bottom()},
                              frame.bottomLeft(),  {frame.left(), frame.center().y()}};
    painter.setPen(line);
    painter.setBrush(Qt::white);
    for (const QPointF& place : places)
        painter.drawEllipse(place, scaled(HandleSize / 2), scaled(HandleSize / 2));
}
