// Typing: the caret, the selected text, input methods.
#include "host/shell/slideeditor.h"

#include "host/addons/aibeautifytool.h"
#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/runtime/language.h"
#include "host/shell/kquarxstyle.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QInputMethodEvent>
#include <QKeyEvent>
#include <QTextBoundaryFinder>

namespace
{

void tellUnitEdit(const Shape& shape, bool begins)
{
    IAiBeautifyTool* tool = kxApp ? kxApp->aiBeautifyTool() : nullptr;
    if (IPandoAiBeautifyTool* presentationTool = tool ? tool->presentationTool() : nullptr)
        presentationTool->enterUnitEdit(shape.id(), begins);
}

bool isWordBreak(QChar letter)
{
    return !letter.isLetterOrNumber();
}

// A letter may be several characters long: with its accents, or outside of the basic plane.
int letterEnd(const QString& text, int position, int direction)
{
    QTextBoundaryFinder letters(QTextBoundaryFinder::Grapheme, text);
    letters.setPosition(position);
    const int end = direction < 0 ? letters.toPreviousBoundary() : letters.toNextBoundary();
    return end < 0 ? position : end;
}

int wordEnd(const QString& text, int position, int direction)
{
    const auto inside = [&](int at) { return direction < 0 ? at > 0 : at < text.size() - 1; };
    const auto next = [&](int at) { return text[direction < 0 ? at - 1 : at]; };
    while (inside(position) && isWordBreak(next(position)))
        position += direction;
    while (inside(position) && !isWordBreak(next(position)))
        position += direction;
    return position;
}

} // namespace

bool SlideEditor::isTyping() const
{
    return selection().textRange().has_value() && !chosenShapes().empty() && body();
}

const drawing::AbstractShape* SlideEditor::typedShape() const
{
    return isTyping() ? &chosenShapes().front()->drawing() : nullptr;
}

text::TextBody* SlideEditor::body() const
{
    const std::vector<Shape*> shapes = chosenShapes();
    return shapes.empty() ? nullptr : shapes.front()->drawing().textBody();
}

const text::TextLayout* SlideEditor::layout() const
{
    return &body()->layout();
}

QPointF SlideEditor::toShape(const Shape& shape, const QPointF& position) const
{
    QTransform toPage;
    shape.drawing().frame().boundingRectangle(&toPage);
    return (toPage * m_view.pageToView()).inverted().map(position);
}

void SlideEditor::beginTyping(Shape& shape, std::optional<QPointF> at)
{
    text::TextBody* text = shape.drawing().textBody();
    if (!text)
        return;
    selection().setShapes(ShapeRange({&shape}));
    m_caret = m_anchor = at ? text->layout().positionAt(toShape(shape, *at)) : text->length() - 1;
    m_along = -1;
    m_typedSteps = -1;
    selection().setText(shape, m_caret, 0);
    tellUnitEdit(shape, true);
    m_view.restartCaret();
    m_view.update();
}

void SlideEditor::endTyping()
{
    if (!isTyping())
        return;
    m_composing.clear();
    Shape& shape = *chosenShapes().front();
    selection().setShapes(ShapeRange({&shape}));
    tellUnitEdit(shape, false);
    m_view.update();
}

QRectF SlideEditor::caret() const
{
    if (!isTyping())
        return {};
    QTransform toPage;
    chosenShapes().front()->drawing().frame().boundingRectangle(&toPage);
    QRectF place = (toPage * m_view.pageToView()).mapRect(layout()->caretRectangle(m_caret));
    place.setWidth(qMax(place.width(), KQUARXStyle::dpiScaled(1.5)));
    return place;
}

void SlideEditor::setCaret(int position, bool extend)
{
    m_caret = qBound(0, position, body()->length() - 1);
    if (!extend)
        m_anchor = m_caret;
    m_typedSteps = -1;
    selection().setText(*chosenShapes().front(), qMin(m_anchor, m_caret), qAbs(m_caret - m_anchor));
    m_view.restartCaret();
    m_view.update();
}

bool SlideEditor::moveCaret(QKeyEvent& event)
{
    const bool extend = event.modifiers() & Qt::ShiftModifier;
    const bool word = event.modifiers() & Qt::ControlModifier;
    const QString text = body()->text();
    const int direction = event.key() == Qt::Key_Left || event.key() == Qt::Key_Up ? -1 : 1;

    switch (event.key()) {
    case Qt::Key_Left:
    case Qt::Key_Right:
        m_along = -1;
        if (!extend && m_anchor != m_caret && !word)
            setCaret(direction < 0 ? qMin(m_anchor, m_caret) : qMax(m_anchor, m_caret), false);
        else
            setCaret(word ? wordEnd(text, m_caret, direction) : letterEnd(text, m_caret, direction), extend);
        return true;
    case Qt::Key_Up:
    case Qt::Key_Down: {
        const QRectF place = layout()->caretRectangle(m_caret);
        const qreal along = m_along >= 0 ? m_along : layout()->isVertical() ? place.top() : place.left();
        setCaret(layout()->positionOnNextLine(m_caret, direction, along), extend);
        m_along = along;
        return true;
    }
    case Qt::Key_Home:
        m_along = -1;
        setCaret(word ? 0 : layout()->lineStart(m_caret), extend);
        return true;
    case Qt::Key_End:
        m_along = -1;
        setCaret(word ? text.size() - 1 : layout()->lineEnd(m_caret), extend);
        return true;
    default:
        break;
    }

    if (event.matches(QKeySequence::SelectAll)) {
        setCaret(0, false);
        setCaret(text.size() - 1, true);
        return true;
    }
    return false;
}

bool SlideEditor::copyText() const
{
    if (m_anchor == m_caret)
        return false;
    QString selected = body()->text().mid(qMin(m_anchor, m_caret), qAbs(m_caret - m_anchor));
    QGuiApplication::clipboard()->setText(selected.replace(QLatin1Char('\r'), QLatin1Char('\n')));
    return true;
}

bool SlideEditor::pasteText()
{
    return insertText(
        QGuiApplication::clipboard()->text().remove(QLatin1Char('\r')).replace(QLatin1Char('\n'), QLatin1Char('\r')));
}

bool SlideEditor::insertText(const QString& text)
{
    return isTyping() && !text.isEmpty() && replaceSelected(text);
}

bool SlideEditor::eraseBeside(int direction, bool word)
{
    if (m_anchor != m_caret)
        return replaceSelected({});
    const QString text = body()->text();
    const int other =
        qBound(0, word ? wordEnd(text, m_caret, direction) : letterEnd(text, m_caret, direction), text.size() - 1);
    if (other == m_caret)
        return true;
    m_anchor = other;
    return replaceSelected({});
}

// Letters typed one after the other are one step for the user.
bool SlideEditor::replaceSelected(const QString& text)
{
    if (!isFreeForUser())
        return false;
    TransactionTool& tool = presentation().transactionTool();
    const bool joins = m_typedSteps > 0 && m_typedSteps == tool.undoCount() && tool.redoCount() == 0 &&
                       text.size() == 1 && text != QLatin1String("\r");
    const int start = qMin(m_anchor, m_caret);
    const int length = qAbs(m_caret - m_anchor);
    Shape& shape = *chosenShapes().front();

    tool.begin();
    HRESULT code = length > 0 ? body()->remove(start, length) : S_OK;
    if (succeeded(code) && !text.isEmpty())
        code = body()->insert(start, text);
    if (failed(code)) {
        tool.cancel();
        return false;
    }
    m_caret = m_anchor = start + text.size();
    selection().setText(shape, m_caret, 0);
    tool.commit(ovrt::kCachedTr("ovo_dguil", "Typing", "Typing"),
                joins ? TransactionTool::JoinPrevious : TransactionTool::OwnStep);
    m_typedSteps = tool.undoCount();
    m_along = -1;
    m_view.update();
    return true;
}

void SlideEditor::inputMethod(QInputMethodEvent& event)
{
    m_composing = event.preeditString();
    const QString text = event.commitString();
    if (text.isEmpty()) {
        m_view.update();
        return;
    }
    const std::vector<Shape*> shapes = chosenShapes();
    if (!isTyping() && shapes.size() == 1 && shapes.front()->hasTextFrame() == TriTrue && isFreeForUser())
        beginTyping(*shapes.front());
    insertText(text);
}
