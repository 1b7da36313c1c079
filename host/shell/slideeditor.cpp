/*
 * Turns mouse and keyboard input on a slide view into selection changes, drags, text entry and
 * named edits, and paints frames, handles, marked text and the caret over the page. press fills
 * m_drag and settles the selection, move updates m_drag, paint draws what draggedFrame makes of
 * it, and release applies the result or treats the gesture as a click. Shapes keep their frames
 * until release, so resetting m_drag drops a drag. Mouse positions and selection frames are in
 * view pixels, hit tests and pageToView work from twips, and Shape::frame is in points, 20 twips
 * each.
 */
#include "host/shell/slideeditor.h"

#include "host/addons/aibeautifytool.h"
#include "host/document/application.h"
#include "host/document/ownprompt.h"
#include "host/document/placeholder.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/geometry2d.h"
#include "host/runtime/language.h"
#include "host/shell/ikview.h"
#include "host/shell/kxview.h"
#include "host/shell/slideclipboard.h"
#include "host/shell/useredit.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"

#include <QKeyEvent>
#include <QMouseEvent>
#include <QPainter>

#include <algorithm>

namespace
{

// This is the diameter that paint draws, while handleAt takes it as a radius: a handle can be
// caught up to 4 pixels outside its circle.
constexpr double HandleSize = 8; // pixels at 96 dots an inch
// Pixels between press and pointer before a drag starts; a shorter way is still a click for
// release.
constexpr double DragBegins = 4;
// View pixels that don't go through scaled, so the smallest size in points that a drag can leave
// depends on the zoom.
constexpr double SmallestSide = 4;
constexpr double LineReach = 4; // how far beside a line one still hits it
constexpr double NudgeStep = 6; // points; with Control 1
const QColor SelectionColor(0x1a, 0x73, 0xe8);

double scaled(double pixels)
{
    return KQUARXStyle::dpiScaled(pixels);
}

// A point has 12700 EMU and 20 twips, and 12700 / 20 = 635.
constexpr double emuPerTwip = 635;

// As people see it: files may state less for a table than its texts take.
QRectF shownRectangle(const Shape& shape, QRectF stated)
{
    // The larger height wins: a table stated as 2000 twips high but shown at 1905000 EMU counts as
    // 3000 twips. Hit tests, outlines and the selection frame share this, so they agree with each
    // other.
    if (const Table* table = shape.table())
        stated.setHeight(std::max(stated.height(), table->shownSize().height() / emuPerTwip));
    return stated;
}

// Moves the point into the shape's own unturned rectangle instead of turning the rectangle, so a
// plain contains is enough for rotated shapes. The tolerance, in twips, keeps level and upright
// lines, whose rectangle has no area, within reach.
bool isHit(const Shape& shape, const QPointF& twips, double tolerance)
{
    QTransform toPage;
    const QRectF own = shownRectangle(shape, shape.drawing().frame().boundingRectangle(&toPage));
    const QPointF inside = toPage.inverted().map(twips);
    return own.adjusted(-tolerance, -tolerance, tolerance, tolerance).contains(inside);
}

// True for an empty shape that shows a prompt to type into: one of the listed text placeholders,
// or a plain shape with a prompt of its own. release uses it to start typing at the first click.
bool asksForText(const Shape& shape)
{
    if (shape.hasTextFrame() != TriTrue || shape.textFrame().hasText())
        return false;
    if (!shape.isPlaceholder())
        return !ownPrompt(shape).isEmpty();
    switch (PlaceholderKind(shape.placeholderKind())) {
    case PlaceholderKind::Title:
    case PlaceholderKind::CenterTitle:
    case PlaceholderKind::Subtitle:
    case PlaceholderKind::Body:
    case PlaceholderKind::Object:
        return true;
    default:
        return false;
    }
}

// Where one can look through a shape, one can click through it.
bool isOnlyLines(const Shape& shape)
{
    const ShapeType type = shape.type();
    return type == ShapeType::Line || ((type == ShapeType::AutoShape || type == ShapeType::Freeform) &&
                                       !shape.drawing().hasText() && !shape.drawing().fill());
}

// Refines isHit for shapes without a fill: the point must lie near a drawn path, not just inside
// the rectangle.
bool isLineHit(const Shape& shape, const QPointF& twips, double tolerance)
{
    QTransform toPage;
    const QRectF own = shape.drawing().frame().boundingRectangle(&toPage);
    const std::optional<drawing::Geometry2D> geometry = shape.drawing().geometry();
    // Without geometry there is no path to measure against, so the rectangle that isHit has
    // already accepted decides.
    if (!geometry)
        return true;
    const QPointF inside = toPage.inverted().map(twips);
    QPainterPathStroker around;
    // The stroke lies half on each side of the path, hence twice the tolerance.
    around.setWidth(2 * tolerance);
    for (const drawing::GeometryPath& part : geometry->outlines(own.size()).paths)
        if (around.createStroke(part.path).contains(inside))
            return true;
    return false;
}

// Marks the whole merged area that the cell belongs to; row and column are the places of the
// cell's parent node and of the cell's node.
void selectCell(Table& table, const Shape& cell)
{
    table.setSelectedCells(table.mergeArea(Table::numberOf(cell.node().parent()), Table::numberOf(cell.node())));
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
    return page() && isFreeForEdits(presentation());
}

// The step text serves both as the key of the translation and as the text to fall back on. Without
// a page the change isn't run and the result is false.
bool SlideEditor::edit(const char* step, const std::function<HRESULT()>& change)
{
    return page() && editByUser(presentation(), ovrt::kCachedTr("ovo_dguil", step, step), change);
}

// Members chosen inside an opened group take precedence over the group itself, so moving, copying
// and removing act on them. group, ungroup and selectNext ask for the outer shapes instead.
std::vector<Shape*> SlideEditor::chosenShapes() const
{
    const ShapeRange children = selection().childShapes();
    return children.count() > 0 ? children.shapes() : selection().shapes().shapes();
}

// Finds the topmost visible shape at a view position. With insideGroups it returns the innermost
// member that was hit, else the outermost group around it; null if nothing is there.
Shape* SlideEditor::shapeAt(const QPointF& position, bool insideGroups) const
{
    if (!page())
        return nullptr;
    const QPointF twips = m_view.pageToView().inverted().map(position);
    // Pixels become twips by dividing by the horizontal scale, so the reach stays the same on
    // screen at every zoom.
    const double tolerance = scaled(LineReach) / m_view.pageToView().m11();
    const std::function<Shape*(const std::vector<Shape*>&)> topmost = [&](const std::vector<Shape*>& shapes) -> Shape* {
        // Later shapes lie above earlier ones, so the search runs from the back of the list.
        for (auto shape = shapes.rbegin(); shape != shapes.rend(); ++shape) {
            if ((*shape)->visible() == TriFalse || !isHit(**shape, twips, tolerance))
                continue;
            // A miss goes on to the shapes below, which lets a click pass through an unfilled
            // outline.
            if (isOnlyLines(**shape) && !isLineHit(**shape, twips, tolerance))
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

// The shape's rectangle as a polygon in view pixels, with its rotation, unlike selectionFrame,
// which is built from unturned rectangles.
QPolygonF SlideEditor::outline(const Shape& shape) const
{
    QTransform toPage;
    const QRectF own = shownRectangle(shape, shape.drawing().frame().boundingRectangle(&toPage));
    return (toPage * m_view.pageToView()).map(QPolygonF(own));
}

// Unites the unturned rectangles of the chosen shapes, in view pixels. Rotation is added later by
// turn, so that resizing can work on level sides. Without a selection the result is a null
// rectangle, which handles checks for.
QRectF SlideEditor::selectionFrame() const
{
    QRectF frame;
    for (const Shape* shape : chosenShapes())
        frame |= m_view.pageToView().mapRect(shownRectangle(*shape, shape->drawing().frame().anchorRectangle()));
    return frame;
}

// Rotation about the centre of the frame, for a single chosen shape; several shapes share a level
// frame, so the result is then the identity. QTransform applies the last call first: the centre
// goes to the origin, is turned there and goes back.
QTransform SlideEditor::turn(const QRectF& frame) const
{
    const std::vector<Shape*> chosen = chosenShapes();
    const double angle = chosen.size() == 1 ? chosen.front()->drawing().rotation() : 0;
    QTransform turn;
    turn.translate(frame.center().x(), frame.center().y());
    turn.rotate(angle);
    turn.translate(-frame.center().x(), -frame.center().y());
    return turn;
}

std::vector<SlideEditor::HandlePlace> SlideEditor::handles() const
{
    const QRectF frame = selectionFrame();
    // isNull needs both sides to be zero, so a level line still gets its handles.
    if (frame.isNull())
        return {};
    const HandlePlace all[] = {{TopLeft, frame.topLeft()},         {Top, {frame.center().x(), frame.top()}},
                               {TopRight, frame.topRight()},       {Right, {frame.right(), frame.center().y()}},
                               {BottomRight, frame.bottomRight()}, {Bottom, {frame.center().x(), frame.bottom()}},
                               {BottomLeft, frame.bottomLeft()},   {Left, {frame.left(), frame.center().y()}}};
    // A level or upright line can be made longer, and has no other side to pull at.
    const bool isLevel = frame.height() < 1;
    const bool isUpright = frame.width() < 1;
    const QTransform turned = turn(frame);
    std::vector<HandlePlace> handles;
    for (const HandlePlace& place : all) {
        // Below one pixel of height just Left and Right remain, below one pixel of width just Top
        // and Bottom. If both sides are that small, the level case wins.
        const bool isShown = isLevel     ? place.handle == Left || place.handle == Right
                             : isUpright ? place.handle == Top || place.handle == Bottom
                                         : true;
        if (isShown)
            handles.push_back({place.handle, turned.map(place.at)});
    }
    return handles;
}

SlideEditor::Handle SlideEditor::handleAt(const QPointF& position) const
{
    // Handles would cover a small shape, which then could only be resized: they are taken from outside.
    const QRectF frame = selectionFrame();
    const double shorterSide = qMin(frame.width(), frame.height());
    // At normal scaling this concerns frames whose shorter side is under 24 pixels: pressing
    // inside a 20 pixel high shape moves it. Sides under one pixel are left out, because a line
    // has no inside to take hold of.
    if (shorterSide >= 1 && shorterSide < scaled(3 * HandleSize) &&
        frame.contains(turn(frame).inverted().map(position)))
        return NoHandle;
    for (const HandlePlace& place : handles())
        if (QLineF(place.at, position).length() <= scaled(HandleSize))
            return place.handle;
    return NoHandle;
}

// Decides what the gesture can become. Typed text comes first, then another cell of the same
// table, then the handles, and last the shapes. The order matters: a handle can lie over a
// neighbouring shape and must win there.
void SlideEditor::press(QMouseEvent& event)
{
    if (event.button() != Qt::LeftButton && event.button() != Qt::RightButton)
        return;
    const QPointF position = event.localPos();
    const bool extend = event.modifiers() & (Qt::ShiftModifier | Qt::ControlModifier);

    // Unfinished input method text is settled before the caret or the selection can change under
    // it.
    finishComposing();
    m_drag = {};
    m_clicked = {};
    // A right click on the text ends here too, so typing and the marked text stay as they are.
    if (isOverTypedText(position)) {
        if (event.button() == Qt::LeftButton) {
            setCaret(layout()->positionAt(toShape(*typed(), position)), event.modifiers() & Qt::ShiftModifier);
            m_drag.selectsText = true;
        }
        return;
    }
    // Going from cell to cell keeps typing without a second click; passing through endTyping would
    // first turn this into a click on the table.
    if (isTyping() && typed()->isCell() && event.button() == Qt::LeftButton) {
        if (Shape* cell = textAt(*chosenShapes().front(), position)) {
            beginTyping(*cell, position);
            m_drag.selectsText = true;
            return;
        }
    }
    endTyping();

    m_drag.from = m_drag.to = position;
    // With Shift or Control the click is meant for the selection, so handles are passed over.
    m_drag.handle = event.button() == Qt::LeftButton && !extend ? handleAt(position) : NoHandle;
    if (m_drag.handle != NoHandle)
        return;

    Shape* shape = shapeAt(position);
    if (!shape) {
        if (!extend)
            selection().unselect();
        // With Shift or Control the old selection stays, and the band adds to it on release.
        m_drag.rubberBand = event.button() == Qt::LeftButton;
        return;
    }
    // In a group that was opened by a click, the members are what is clicked.
    const ShapeRange opened = selection().childShapes().count() > 0 ? selection().shapes() : ShapeRange();
    // shapeAt gave the group; asking again with insideGroups yields the member under the pointer.
    if (std::find(opened.begin(), opened.end(), shape) != opened.end())
        shape = shapeAt(position, true);
    const std::vector<Shape*> chosen = chosenShapes();
    // Recorded before the selection changes below: release needs it to tell a first click from a
    // second one on the same shape.
    m_drag.wasSelected = std::find(chosen.begin(), chosen.end(), shape) != chosen.end();
    m_drag.clicked = shape;
    // A shape that is already chosen leaves the selection alone, so that several shapes can be
    // dragged together by any one of them.
    if (!m_drag.wasSelected)
        selection().setShapes(ShapeRange({shape}), !extend);
    if (event.button() == Qt::LeftButton)
        m_drag.handle = Inside;
    else if (const Shape* cell = shape->table() ? textAt(*shape, position) : nullptr)
        selectCell(*shape->table(), *cell); // the menu is about it
}

void SlideEditor::move(QMouseEvent& event)
{
    const QPointF position = event.localPos();
    // Once a press has begun marking text, moves extend the marking even when the pointer leaves
    // the shape.
    if (m_drag.selectsText && isTyping()) {
        setCaret(layout()->positionAt(toShape(*typed(), position)), true);
        return;
    }
    if (!(event.buttons() & Qt::LeftButton)) {
        // Indexed by the handle, so the order must match the values of Handle: clockwise from
        // TopLeft. The cursors don't follow the rotation of a shape.
        static constexpr Qt::CursorShape cursors[] = {Qt::SizeFDiagCursor, Qt::SizeVerCursor,   Qt::SizeBDiagCursor,
                                                      Qt::SizeHorCursor,   Qt::SizeFDiagCursor, Qt::SizeVerCursor,
                                                      Qt::SizeBDiagCursor, Qt::SizeHorCursor};
        const bool overText = isOverTypedText(position);
        const Handle handle = overText ? NoHandle : handleAt(position);
        m_view.setCursor(overText             ? Qt::IBeamCursor
                         : handle != NoHandle ? cursors[handle]
                         : shapeAt(position)  ? Qt::SizeAllCursor
                                              : Qt::ArrowCursor);
        return;
    }
    m_drag.to = position;
    m_drag.keepAspect = event.modifiers() & Qt::ShiftModifier;
    // Once started, a drag stays one even if the pointer comes back near its origin, so release
    // won't take it for a click.
    if (!m_drag.started && QLineF(m_drag.from, m_drag.to).length() < scaled(DragBegins))
        return;
    // A press that took hold of neither a shape nor a handle nor empty page starts nothing.
    m_drag.started = m_drag.rubberBand || m_drag.handle != NoHandle;
    m_view.update();
}

// The selection frame as the drag would leave it, in view pixels and still unturned; both paint
// and finishDrag use it, so the result matches the preview. With Shift, a move keeps to the axis
// with the longer way, and a corner keeps the proportions.
QRectF SlideEditor::draggedFrame() const
{
    QRectF frame = selectionFrame();
    QPointF by = m_drag.to - m_drag.from;
    if (m_drag.handle == Inside)
        return frame.translated(m_drag.keepAspect && qAbs(by.x()) > qAbs(by.y()) ? QPointF(by.x(), 0)
                                : m_drag.keepAspect                              ? QPointF(0, by.y())
                                                                                 : by);

    // Sides are pulled as they stand on the page; the one that isn't pulled stays where it is.
    const QRectF old = frame;
    // The mouse way is brought into the shape's own axes next; subtracting the mapped origin
    // leaves the rotation without the shift. In a shape turned by 90 degrees, pulling 10 pixels
    // down becomes 10 pixels to the right, which widens it.
    const QTransform turned = turn(old);
    by = turned.inverted().map(by) - turned.inverted().map(QPointF());
    const bool left = m_drag.handle == TopLeft || m_drag.handle == BottomLeft || m_drag.handle == Left;
    const bool right = m_drag.handle == TopRight || m_drag.handle == BottomRight || m_drag.handle == Right;
    const bool top = m_drag.handle == TopLeft || m_drag.handle == TopRight || m_drag.handle == Top;
    const bool bottom = m_drag.handle == BottomLeft || m_drag.handle == BottomRight || m_drag.handle == Bottom;
    // Each side stops SmallestSide short of the opposite one, so a frame can't be pulled through
    // itself and mirrored.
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
    // The old sides are divisors below, so a frame without width or height keeps the free result.
    if (corner && (locked || m_drag.keepAspect) && old.width() > 0 && old.height() > 0) {
        // The larger factor wins: 100 by 50 pulled to 150 by 60 gives 1.5 and 1.2, so the frame
        // becomes 150 by 75. The corner opposite the pulled one stays fixed.
        const double factor = qMax(frame.width() / old.width(), frame.height() / old.height());
        const QSizeF size = old.size() * factor;
        frame = QRectF(left ? old.right() - size.width() : old.left(), top ? old.bottom() - size.height() : old.top(),
                       size.width(), size.height());
    }
    // A shape turns about its own centre, which resizing has moved, so the new centre is put where
    // the old rotation would show it. At 90 degrees, widening by 20 to the right moves the centre
    // by (10, 0); turned that is (0, 10), so the frame shifts by (-10, 10) and the other side
    // stays in place.
    return frame.translated(turned.map(frame.center()) - frame.center());
}

// Ends the gesture: a started drag is applied, anything else is a click whose meaning depends on
// whether the shape was selected before the press.
void SlideEditor::release(QMouseEvent& event)
{
    if (event.button() != Qt::LeftButton)
        return;
    m_drag.to = event.localPos();
    // The copy outlives the reset below, while finishDrag and selectInRubberBand still read m_drag
    // itself. Resetting earlier would leave them without a drag.
    const Drag drag = m_drag;
    const bool extend = event.modifiers() & (Qt::ShiftModifier | Qt::ControlModifier);
    if (drag.started && drag.rubberBand)
        selectInRubberBand(extend);
    else if (drag.started && drag.handle != NoHandle)
        finishDrag();
    m_drag = {};
    m_view.update();
    if (drag.started || !drag.clicked)
        return;
    // press has already selected the shape, so what is left is to start typing at a prompt or to
    // note the clicked text.
    if (!drag.wasSelected) {
        // One click is what the prompt asks for.
        if (!extend && asksForText(*drag.clicked) && isFreeForUser())
            beginTyping(*drag.clicked, drag.to);
        else if (!extend)
            noteClickedText(*drag.clicked, drag.to);
        return;
    }
    // Shift or Control on a shape that was already selected takes it out again; done at release,
    // so that such a press can still begin a drag.
    if (extend) {
        dropFromSelection(*drag.clicked);
        return;
    }

    // A second click on what is selected goes one level deeper: into the group, then into the text.
    if (drag.clicked->type() == ShapeType::Group) {
        if (Shape* member = shapeAt(drag.to, true))
            selection().setShapes(ShapeRange({member}));
        return;
    }
    if (Shape* text = textAt(*drag.clicked, drag.to); text && isFreeForUser())
        beginTyping(*text, drag.to);
}

void SlideEditor::dropFromSelection(Shape& shape)
{
    std::vector<Shape*> rest = chosenShapes();
    std::erase(rest, &shape);
    selection().setShapes(ShapeRange(std::move(rest)));
}

// Carries the change from the old to the new selection frame over to each chosen shape, in points,
// then tells the presentation's tool about it.
void SlideEditor::finishDrag()
{
    const QRectF from = selectionFrame();
    const QRectF to = draggedFrame();
    if (from == to)
        return;
    // m11 gives pixels for each twip, and a point has 20 twips.
    const double scale = m_view.pageToView().m11() * 20; // pixels for each point
    const bool moves = m_drag.handle == Inside;
    // A level or upright line has a side of zero; factor 1 keeps it so without a division by zero.
    const double xFactor = from.width() > 0 ? to.width() / from.width() : 1;
    const double yFactor = from.height() > 0 ? to.height() / from.height() : 1;
    const QPointF origin = m_view.pageToView().inverted().map(from.topLeft()) / 20;
    const QPointF target = origin + (to.topLeft() - from.topLeft()) / scale;

    const std::vector<Shape*> shapes = chosenShapes();
    IPandoAiBeautifyTool::ShapeFrames before;
    IPandoAiBeautifyTool::ShapeFrames dragged;
    const auto inTwips = [](const QRectF& points) {
        return QRectF(points.topLeft() * 20, points.size() * 20).toRect();
    };
    const bool isDone = edit(moves ? "move object" : "Resize Object", [&]() -> HRESULT {
        for (Shape* shape : shapes) {
            // Must come before the frame is read: the factors were taken from the shown height,
            // and a smaller stated height would be scaled to something else than the preview.
            if (Table* table = moves ? nullptr : shape->table())
                table->fitRows(); // so that it is as large as it was shown
            const QRectF old = shape->frame();
            // Distances from the frame's corner grow with the frame. At an xFactor of 1.5, a shape
            // 50 points from the left edge and 100 wide ends up 75 points from it and 150 wide. A
            // plain move has factors of 1.
            const QRectF frame(target.x() + (old.left() - origin.x()) * xFactor,
                               target.y() + (old.top() - origin.y()) * yFactor, old.width() * xFactor,
                               old.height() * yFactor);
            before[shape] = inTwips(old);
            dragged[shape] = inTwips(frame);
            if (const HRESULT code = shape->setFrame(frame); failed(code))
                return code;
        }
        return S_OK;
    });
    IPandoAiBeautifyTool* tool = presentationTool();
    if (!isDone || !tool)
        return;
    IPandoAiBeautifyTool::ShapeFrames laidOut;
    // Read back after the edit, as a shape may report another frame than the one it was given. The
    // tool gets all three states in twips, but the mouse positions in view pixels.
    for (Shape* shape : shapes)
        laidOut[shape] = inTwips(shape->frame());
    tool->shapeResized(m_drag.from.toPoint(), m_drag.to.toPoint(), before, dragged, laidOut);
}

// Takes in the shapes that lie wholly inside the band, measured by their turned outlines. An empty
// band changes nothing, as press has already cleared the selection where that was wanted.
void SlideEditor::selectInRubberBand(bool extend)
{
    if (!page())
        return;
    const QRectF band = QRectF(m_drag.from, m_drag.to).normalized();
    std::vector<Shape*> inside;
    for (Shape* shape : page()->shapes().range())
        if (shape->visible() != TriFalse && band.contains(outline(*shape).boundingRect()))
            inside.push_back(shape);
    if (!inside.empty())
        selection().setShapes(ShapeRange(std::move(inside)), !extend);
}

// A first click may already have begun typing; the double click then picks the word. Otherwise it
// goes straight to the text, even of a member deep in a group.
void SlideEditor::doubleClick(QMouseEvent& event)
{
    if (isTyping()) {
        selectWord();
        return;
    }
    Shape* shape = shapeAt(event.localPos(), true);
    Shape* text = shape ? textAt(*shape, event.localPos()) : nullptr;
    if (text && isFreeForUser())
        beginTyping(*text, event.localPos());
}

// Steps through the page's shapes in their stacking order, from the last of the chosen ones, and
// wraps at both ends. Without a selection it starts at the first shape, or backwards at the last.
void SlideEditor::selectNext(bool backwards)
{
    if (!page())
        return;
    const std::vector<Shape*> all = page()->shapes().range().shapes();
    if (all.empty())
        return;
    const ShapeRange chosen = selection().shapes();
    // item counts from 1, so the count itself names the last shape.
    const auto found = chosen.count() > 0 ? std::find(all.begin(), all.end(), chosen.item(chosen.count())) : all.end();
    const int count = int(all.size());
    // Backwards adds count - 1 instead of subtracting 1, which keeps the remainder from going
    // negative: with 5 shapes, index 0 leads to (0 + 4) % 5 = 4.
    const int next = found == all.end() ? (backwards ? count - 1 : 0)
                                        : (int(found - all.begin()) + (backwards ? count - 1 : 1)) % count;
    m_clicked = {};
    selection().setShapes(ShapeRange({all[next]}));
}

// Marked text goes first; without any, typing ends and the chosen shapes are removed.
bool SlideEditor::removeSelected(const char* step)
{
    if (isTyping() && marked().length() > 0)
        return replaceText(marked(), {}, step);
    endTyping();
    const std::vector<Shape*> shapes = chosenShapes();
    if (shapes.empty())
        return false;
    IPandoAiBeautifyTool* tool = presentationTool();
    return edit(step, [&]() -> HRESULT {
        for (Shape* shape : shapes) {
            // Removing the decorations of one shape can take away another one in this list, so
            // each is asked again before its id or drawing is used.
            if (!tool || shape->isFree())
                continue;
            tool->beforeDeleteShape(shape->id());
            tool->removeDecorations(shape->drawing());
        }
        std::vector<Shape*> left = shapes; // a decoration may have been chosen, too
        left.erase(std::remove_if(left.begin(), left.end(), [](const Shape* shape) { return shape->isFree(); }),
                   left.end());
        const HRESULT code = ShapeRange(left).remove();
        if (tool)
            tool->afterDeleteShape();
        return code;
    });
}

bool SlideEditor::copy()
{
    return isTyping() ? copyText() : clipboard::copy(ShapeRange(chosenShapes())) == S_OK;
}

// Nothing is removed unless the copy succeeded. Whether edits are allowed is asked first, so a
// refused cut leaves the clipboard alone.
bool SlideEditor::cut()
{
    return isFreeForUser() && copy() && removeSelected("Cut");
}

bool SlideEditor::paste()
{
    const clipboard::Content content = clipboard::content();
    if (isTyping() && content == clipboard::Text)
        return pasteText();
    // New slides have no place among layouts.
    if (content == clipboard::Nothing || (content == clipboard::Slides && m_view.frameId() == IKView::MasterFrame))
        return false;
    endTyping();
    // Calls editByUser directly because edit demands a page, and slides can be pasted without one.
    // Shapes do need a page and give E_FAIL.
    return editByUser(presentation(), ovrt::kCachedTr("ovo_dguil", "Paste", "Paste"), [&]() -> HRESULT {
        if (content == clipboard::Slides)
            return clipboard::pasteSlides(presentation());
        ShapeRange pasted;
        const HRESULT code = page() ? clipboard::paste(*page(), &pasted) : E_FAIL;
        return code == S_OK ? takeCopies(pasted) : code;
    });
}

bool SlideEditor::duplicate()
{
    const ShapeRange shapes(chosenShapes());
    if (shapes.count() == 0)
        return false;
    endTyping();
    return edit("Duplicate", [&]() -> HRESULT {
        std::vector<Shape*> copies;
        for (Shape* shape : shapes) {
            Shape* copy = shape->duplicate();
            if (!copy)
                return E_FAIL;
            // Shifted by 12 points to the right and down, so that the copy doesn't hide the
            // original.
            copy->setFrame(copy->frame().translated(12, 12));
            copies.push_back(copy);
        }
        return takeCopies(ShapeRange(std::move(copies)));
    });
}

// Last step of paste and duplicate, run inside their edit: the tool, if there is one, sees the new
// shapes before they are selected, and its failure becomes that of the whole edit.
HRESULT SlideEditor::takeCopies(const ShapeRange& copies)
{
    IPandoAiBeautifyTool* tool = presentationTool();
    const HRESULT code = tool ? tool->afterCopyShapes(copies) : S_OK;
    return failed(code) ? code : selection().setShapes(copies);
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
    return edit("move object", [&]() -> HRESULT {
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
    return edit("Group", [&]() -> HRESULT {
        HRESULT code = S_OK;
        Shape* made = shapes.group(&code);
        // A missing group must not pass as success, so an S_OK code is replaced by E_FAIL.
        return made ? selection().setShapes(ShapeRange({made})) : (failed(code) ? code : E_FAIL);
    });
}

// Shapes that are no groups, or that can't be ungrouped, are skipped. The members freed become the
// selection; if there are none, S_FALSE reports that nothing was done.
bool SlideEditor::ungroup()
{
    const ShapeRange shapes = selection().shapes();
    return shapes.count() > 0 && edit("Ungroup", [&]() -> HRESULT {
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

// Returns whether the key was used. The order counts: Escape first drops a drag, then ends typing,
// and just after that clears the selection.
bool SlideEditor::key(QKeyEvent& event)
{
    if (event.key() == Qt::Key_Escape && m_drag.started) {
        m_drag = {}; // nothing has moved yet but the frame
        m_view.update();
        return true;
    }
    if (isTyping()) {
        if (event.key() == Qt::Key_Escape) {
            endTyping();
            return true;
        }
        // Gets the key before the shortcuts and the nudging below, so arrow keys move the caret
        // while text is typed.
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
        // Shift+Tab can arrive as Backtab or as Tab with Shift, so both count as backwards.
        if (isTyping())
            return tab(event.key() == Qt::Key_Backtab || event.modifiers() & Qt::ShiftModifier);
        selectNext(event.key() == Qt::Key_Backtab || event.modifiers() & Qt::ShiftModifier);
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
    // With Control, Alt or Meta held, a key is a shortcut and not text, even if it carries a
    // printable character.
    const bool writes = !text.isEmpty() && text[0].isPrint() &&
                        !(event.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier));
    // F2 opens the text of the selected shape without writing anything into it, so it passes here
    // and insertText is skipped below.
    if (!writes && event.key() != Qt::Key_F2)
        return false;
    if (!isTyping()) {
        if (!beginTypingInSelected())
            return false;
    }
    return !writes || insertText(text);
}

// Draws either the typing state or the selection state over the page. While typing there are no
// handles, and during a drag the preview takes their place.
void SlideEditor::paint(QPainter& painter)
{
    painter.setRenderHint(QPainter::Antialiasing);
    const QPen line(SelectionColor, scaled(1.25));
    if (isTyping()) {
        const Shape& shape = *typed();
        const Marked text = marked();
        QTransform toPage;
        shape.drawing().frame().boundingRectangle(&toPage);
        painter.setPen(QPen(SelectionColor, scaled(1), Qt::DashLine));
        painter.drawPolygon(outline(shape));

        painter.save();
        // From here on the painter works in the shape's own twips, the coordinates of the layout's
        // rectangles, so marking and caret turn and zoom with the shape.
        painter.setTransform(toPage * m_view.pageToView(), true);
        painter.setPen(Qt::NoPen);
        QColor marked = SelectionColor;
        marked.setAlpha(70);
        painter.setBrush(marked);
        for (const QRectF& part : layout()->selection(text.start(), text.length()))
            painter.drawRect(part);
        if (!m_composing.isEmpty()) {
            paintComposed(painter);
        } else if (text.length() == 0 && m_view.isCaretShown()) {
            // Turns what lies below it round, so it can be seen on every ground.
            painter.setCompositionMode(QPainter::CompositionMode_Difference);
            // Divided by the scale because the painter now multiplies by it; the caret stays about
            // 1.5 pixels thick at any zoom. expandedTo widens whichever side is too thin, so it
            // also works for a lying caret.
            const double thickness = scaled(1.5) / m_view.pageToView().m11();
            QRectF place = layout()->caretRectangle(text.caret);
            place.setSize(place.size().expandedTo({thickness, thickness}));
            painter.fillRect(place, Qt::white);
        }
        painter.restore();
        return;
    }

    painter.setPen(line);
    painter.setBrush(Qt::NoBrush);
    const std::vector<Shape*> chosen = chosenShapes();
    for (const Shape* shape : chosen)
        painter.drawPolygon(outline(*shape));
    // Dots show the group around the chosen members, so one can see that it is open.
    if (selection().childShapes().count() > 0) {
        painter.setPen(QPen(SelectionColor, scaled(1), Qt::DotLine));
        for (const Shape* shape : selection().shapes())
            painter.drawPolygon(outline(*shape));
    }
    if (m_drag.started) {
        painter.setPen(QPen(SelectionColor, scaled(1), Qt::DashLine));
        if (m_drag.rubberBand) {
            painter.drawRect(QRectF(m_drag.from, m_drag.to).normalized());
        } else {
            const QRectF frame = draggedFrame();
            // Turns about the centre of the new frame, for which draggedFrame has already
            // corrected the position.
            painter.drawPolygon(turn(frame).map(QPolygonF(frame)));
        }
        return;
    }
    painter.setPen(line);
    painter.setBrush(Qt::white);
    for (const HandlePlace& place : handles())
        painter.drawEllipse(place.at, scaled(HandleSize / 2), scaled(HandleSize / 2));
}
