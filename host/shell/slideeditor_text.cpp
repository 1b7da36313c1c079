// Typing: the caret, the selected text, input methods.
#include "host/shell/slideeditor.h"

#include "host/addons/aibeautifytool.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/runtime/language.h"
#include "host/shell/kxview.h"
#include "host/shell/slideclipboard.h"
#include "host/shell/useredit.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"

#include <QGuiApplication>
#include <QInputMethod>
#include <QInputMethodEvent>
#include <QKeyEvent>
#include <QPainter>
#include <QTextBoundaryFinder>

#include <algorithm>

namespace
{

constexpr double BorderWidth = 4; // of a shape with a caret: there it can be dragged

// The id is passed apart from the shape because a cell is reported under the id of its table. The
// drawing is asked for only when the shape is neither free nor a cell.
void tellUnitEdit(int shapeId, const Shape& shape, bool begins)
{
    IPandoAiBeautifyTool* tool = presentationTool();
    if (!tool)
        return;
    tool->enterUnitEdit(shapeId, begins);
    if (!shape.isFree() && !shape.isCell())
        tool->onDecoratedShapeEdit(shape.drawing(), begins);
}

// A letter may be several characters long: with its accents, or outside of the basic plane.
int letterEnd(const QString& text, int position, int direction)
{
    // An "e" followed by a combining accent is one grapheme, so going forward from 0 gives 2. At
    // the end of the text the finder answers -1, and the position comes back unchanged, which
    // eraseBeside() reads as nothing to erase.
    QTextBoundaryFinder letters(QTextBoundaryFinder::Grapheme, text);
    letters.setPosition(position);
    const int end = direction < 0 ? letters.toPreviousBoundary() : letters.toNextBoundary();
    return end < 0 ? position : end;
}

// Is there a letter, digit or ideograph at the place?
bool isInWord(const QString& text, int at)
{
    if (at < 0 || at >= text.size())
        return false;
    // Callers ask for the place before the caret, which may be the second half of a surrogate
    // pair. Both halves have to give the same answer.
    if (text[at].isLowSurrogate() && at > 0)
        --at;
    const bool isPair = text[at].isHighSurrogate() && at + 1 < text.size();
    return QChar::isLetterOrNumber(isPair ? QChar::surrogateToUcs4(text[at], text[at + 1]) : text[at].unicode());
}

// Words as the languages have them: "garden's" is one, and so is every ideograph.
int wordEnd(const QString& text, int position, int direction)
{
    // Walks from boundary to boundary and judges each stretch by its first character, passing over
    // spaces and punctuation. In "ab, cd" going forward from 2 skips "," and " " and returns 6;
    // going backward from 4 skips them too and returns 0.
    QTextBoundaryFinder words(QTextBoundaryFinder::Word, text);
    words.setPosition(position);
    for (;;) {
        const int next = direction < 0 ? words.toPreviousBoundary() : words.toNextBoundary();
        // No further word: the front of the text, or the place before its last character, behind
        // which the caret can't stand.
        if (next < 0)
            return direction < 0 ? 0 : text.size() - 1;
        if (isInWord(text, qMin(position, next)))
            return next;
        position = next;
    }
}

// The word that the caret stands in, not beside; empty when there is none.
std::pair<int, int> wordAround(const QString& text, int caret)
{
    // In "one two" a caret at 5 gives {4, 7}: first the finder runs on to the word's end, then
    // back from there to its start. At 4 or 7 it stands on a boundary, and the pair is empty.
    QTextBoundaryFinder words(QTextBoundaryFinder::Word, text);
    words.setPosition(caret);
    if (words.isAtBoundary() || (!isInWord(text, caret) && !isInWord(text, caret - 1)))
        return {caret, caret};
    const int end = words.toNextBoundary();
    return {words.toPreviousBoundary(), end};
}

} // namespace

// Sets only what was chosen and stops at the first failure, so an empty look changes nothing and
// succeeds. What was set before a failure isn't taken back here; replaceText() cancels the whole
// step for that.
HRESULT LetterLook::applyTo(Font font) const
{
    HRESULT code = bold ? font.setBold(*bold) : S_OK;
    if (succeeded(code) && italic)
        code = font.setItalic(*italic);
    if (succeeded(code) && underline)
        code = font.setUnderline(*underline);
    if (succeeded(code) && size)
        code = font.setSize(*size);
    if (succeeded(code) && color.isValid())
        code = font.setColor(drawing::Color::fromQColor(color));
    return code;
}

// Goes down into groups by calling itself. Cells come row by row, from left to right, and
// goToNextCell() relies on that order.
std::vector<Shape*> textHolders(Shape& shape)
{
    if (shape.hasTextFrame() == TriTrue)
        return {&shape};
    std::vector<Shape*> holders;
    for (Shape* member : shape.groupItems())
        for (Shape* holder : textHolders(*member))
            holders.push_back(holder);
    const Table* table = shape.table();
    for (int row = 1; table && row <= table->rowCount(); ++row) {
        for (int column = 1; column <= table->columnCount(); ++column) {
            // Rows and columns count from 1 here, but those of the area from 0. With rows 1 and 2
            // of a column merged, row 1 has firstRow 0 and is kept, while row 2 also has firstRow
            // 0 instead of 1 and is left out.
            const CellBlock area = table->mergeArea(row, column);
            Shape* cell = table->cell(row, column);
            if (cell && area.firstRow == row - 1 && area.firstColumn == column - 1) // not covered by a merged one
                holders.push_back(cell);
        }
    }
    return holders;
}

// Decides for the whole class whether text is edited. body(), layout(), marked() and mark() follow
// its result without a check, so they may be called only while it isn't null.
Shape* SlideEditor::typed() const
{
    Shape* shape = selection().state().textShape;
    // Slides and masters have a view each, and one selection.
    const bool isHere = shape && !shape->isFree() && &shape->page() == page();
    return isHere && shape->drawing().textBody() ? shape : nullptr;
}

bool SlideEditor::isTyping() const
{
    return typed();
}

const drawing::AbstractShape* SlideEditor::typedShape() const
{
    const Shape* shape = typed();
    return shape ? &shape->drawing() : nullptr;
}

text::TextBody* SlideEditor::body() const
{
    return typed()->drawing().textBody();
}

const text::TextLayout* SlideEditor::layout() const
{
    return &body()->layout();
}

// The selection keeps just a start and a length; m_caretLeads tells at which end the caret is.
// Both ends are fitted to the text as it is now: with 6 characters, a stored start of 4 and length
// of 5 become 4 to 5, since the last place is before the final character.
SlideEditor::Marked SlideEditor::marked() const
{
    const SelectionState state = selection().state();
    const int last = body()->length() - 1;
    const int start = qBound(0, state.textStart, last);
    const int end = qBound(start, state.textStart + state.textLength, last);
    return m_caretLeads ? Marked{end, start} : Marked{start, end};
}

// The reverse of marked(): anchor 7 and caret 3 are stored as start 3, length 4, with the caret
// leading. It neither checks the range nor ends a run of typing; setCaret() does both.
void SlideEditor::mark(int anchor, int caret)
{
    m_caretLeads = caret < anchor;
    selection().setText(*typed(), qMin(anchor, caret), qAbs(caret - anchor));
}

QPointF SlideEditor::toShape(const Shape& shape, const QPointF& position) const
{
    // The transform leads from the shape to the page, with its rotation, and pageToView() from
    // there to the view. Inverting the product takes a point all the way back, to coordinates that
    // begin at the shape's own corner.
    QTransform toPage;
    shape.drawing().frame().boundingRectangle(&toPage);
    return (toPage * m_view.pageToView()).inverted().map(position);
}

void SlideEditor::beginTyping(Shape& shape, std::optional<QPointF> at)
{
    const text::TextBody* text = shape.drawing().textBody();
    if (!text)
        return;
    // Has to come before the selection moves: what the input method hands over goes to the text
    // that has the caret at that moment, which must still be the former one.
    finishComposing();
    m_clicked = {};
    m_along = -1;
    // The first letter typed here must not join an undo step from before.
    m_typedStep = 0;
    m_nextLetters = {};
    m_caretLeads = false;
    // Without a point the caret goes before the last character, the furthest place it can have.
    selection().setText(shape, at ? text->layout().positionAt(toShape(shape, *at)) : text->length() - 1, 0);
    selectionChanged();
    m_view.restartCaret();
}

// In the only shape that is selected. Without any, the letters belong to the title that the slide still lacks.
bool SlideEditor::beginTypingInSelected()
{
    std::vector<Shape*> shapes = chosenShapes();
    if (shapes.empty() && page() && page()->kind() == PageKind::Slide)
        for (Shape* shape : page()->shapes().range())
            if (shape->isTitle() && !placeholder::hasContent(*shape)) {
                shapes = {shape};
                break;
            }
    // Several shapes leave it open which one is meant, so nothing begins. The same holds for a
    // group, even when just one of its members has text.
    if (shapes.size() != 1 || !isFreeForUser())
        return false;
    const std::vector<Shape*> holders = textHolders(*shapes.front());
    if (holders.empty() || shapes.front()->type() == ShapeType::Group)
        return false;
    // A copy, because beginTyping() clears m_clicked.
    const ClickedText clicked = m_clicked;
    // The remembered holder is only compared with the present ones. If it isn't among them, typing
    // begins at the end of the first holder.
    const auto holder = std::find(holders.begin(), holders.end(), clicked.holder);
    beginTyping(holder == holders.end() ? *holders.front() : **holder);
    if (isTyping() && holder != holders.end())
        setCaret(clicked.position, false);
    return isTyping();
}

// Behind a line's words means its end. Elsewhere, as where one takes a shape to move it, the place says nothing.
void SlideEditor::noteClickedText(Shape& shape, const QPointF& position)
{
    const Shape* holder = textAt(shape, position);
    const text::TextBody* text = holder ? holder->drawing().textBody() : nullptr;
    if (!text)
        return;
    const text::TextLayout& layout = text->layout();
    const QPointF at = toShape(*holder, position);
    const int nearest = layout.positionAt(at);
    const int start = layout.lineStart(nearest);
    // The line's rectangle is stretched along the writing direction as far as the click. If the
    // words end at x = 400 and the click is at 900 on the same height, the right edge becomes 900
    // and the click counts as on the line. A click above or below stays outside and means the end
    // of the text.
    QRectF line = layout.rectangle(start, layout.lineEnd(nearest) - start);
    if (layout.isVertical())
        line.setBottom(std::max(line.bottom(), at.y()));
    else
        line.setRight(std::max(line.right(), at.x()));
    m_clicked = {holder, line.contains(at) ? nearest : text->length() - 1};
}

void SlideEditor::endTyping()
{
    if (!isTyping())
        return;
    finishComposing();
    // chosenShapes() is asked while the text is still selected; its shapes then become the
    // selection, so the shape stays selected without a caret.
    selection().setShapes(ShapeRange(chosenShapes()));
    selectionChanged();
    m_view.update();
}

void SlideEditor::finishComposing()
{
    if (m_composing.isEmpty())
        return;
    QGuiApplication::inputMethod()->commit(); // answers by an event of its own
    m_composing.clear();
    m_view.update();
}

// Text editing also begins and ends by undo, or when another slide is shown.
void SlideEditor::selectionChanged()
{
    const ShapeRange chosen = selection().shapes();
    const bool hasTable = chosen.count() == 1 && chosen.item(1)->hasTable() == TriTrue;
    IPandoAiBeautifyTool* tool = presentationTool();
    // The exchange stands first so that m_hadTable is brought up to date even when there is no
    // add-on.
    if (std::exchange(m_hadTable, hasTable) && !hasTable && tool)
        tool->closeAutoAdjustPopup();
    const Shape* shape = typed();
    // Moving the caret within the same text ends here; the add-on hears only of a change of
    // holder.
    if (shape == m_toldShape)
        return;
    m_nextLetters = {};
    if (const Shape* former = std::exchange(m_toldShape, shape)) {
        // Uses the id noted at the beginning, since the selection has already moved on and can't
        // name the former table any more. The old edit is ended before the new one is announced.
        tellUnitEdit(m_toldId, *former, false);
        if (tool)
            tool->setTextChanged(false);
    }
    if (shape) {
        m_toldId = shape->isCell() ? chosenShapes().front()->id() : shape->id();
        tellUnitEdit(m_toldId, *shape, true);
    }
}

QRectF SlideEditor::caret() const
{
    if (!isTyping())
        return {};
    QTransform toPage;
    typed()->drawing().frame().boundingRectangle(&toPage);
    QRectF place = (toPage * m_view.pageToView()).mapRect(layout()->caretRectangle(marked().caret));
    // Keeps the caret visible however thin the layout makes it or however small the page is shown.
    place.setWidth(qMax(place.width(), KQUARXStyle::dpiScaled(1.5)));
    return place;
}

QRectF SlideEditor::typedParagraph() const
{
    if (!isTyping())
        return {};
    QTransform toPage;
    typed()->drawing().frame().boundingRectangle(&toPage);
    const text::TextSpan span = body()->paragraph(body()->paragraphAt(marked().caret));
    // For a rotated shape this is the upright rectangle around the turned paragraph.
    return (toPage * m_view.pageToView()).mapRect(layout()->rectangle(span.start, span.length));
}

void SlideEditor::setCaret(int position, bool extend)
{
    const int caret = qBound(0, position, body()->length() - 1);
    // With anchor 3 and caret 5, extending to 8 selects 3 to 8; extending to 1 selects 1 to 3 with
    // the caret in front. The anchor stays where it is.
    mark(extend ? marked().anchor : caret, caret);
    // A caret set on purpose ends the run of typing: the next letter gets its own undo step, and a
    // look chosen for the old place is dropped. m_along is left alone, because Up and Down need it
    // to last.
    m_typedStep = 0;
    m_nextLetters = {};
    m_view.restartCaret();
}

void SlideEditor::selectWord()
{
    const QString text = body()->text();
    const int caret = marked().caret;
    const bool isBefore = isInWord(text, caret); // else the caret may stand behind the word's last letter
    if (!isBefore && !isInWord(text, caret - 1))
        return;
    // In "one two" a caret at 5 finds the end 7 and from there the start 4. A caret at 3 stands
    // behind "one", so 3 is the end already; searching forward from it would reach "two".
    const int end = isBefore ? wordEnd(text, caret, 1) : caret;
    mark(wordEnd(text, end, -1), end);
    m_view.restartCaret();
}

TextRange SlideEditor::textToFormat() const
{
    const Marked text = marked();
    if (text.length() > 0)
        return {body(), text.start(), text.length()};
    const auto [start, end] = wordAround(body()->text(), text.caret);
    if (start < end)
        return {body(), start, end - start};
    // At the start of a paragraph the character before the caret is the break of the paragraph
    // above, so the one behind it is taken. In "ab\rcd\r" caret 3 gives the "c" and caret 5 the
    // "d". This also keeps caret 0 from asking for place -1.
    const bool beginsLine = body()->paragraph(body()->paragraphAt(text.caret)).start == text.caret;
    return {body(), beginsLine ? text.caret : text.caret - 1, 1};
}

LetterLook* SlideEditor::nextLetters()
{
    if (!isTyping() || marked().length() > 0)
        return nullptr;
    // The conditions have to match those of textToFormat(): a pointer is returned exactly when
    // that one falls back to a neighbouring letter.
    const auto [start, end] = wordAround(body()->text(), marked().caret);
    return start == end ? &m_nextLetters : nullptr;
}

Shape* SlideEditor::textAt(Shape& shape, const QPointF& position) const
{
    if (shape.type() == ShapeType::Group)
        return nullptr;
    for (Shape* holder : textHolders(shape))
        if (holder == &shape || QRectF({}, holder->frame().size() * 20).contains(toShape(*holder, position)))
            return holder;
    return nullptr;
}

// Not over its border, where the shape can be taken and dragged.
bool SlideEditor::isOverTypedText(const QPointF& position) const
{
    const Shape* shape = typed();
    if (!shape)
        return false;
    const QRectF own({}, shape->frame().size() * 20);
    // The border is a width on the screen, so it is divided by the scale of the view. At 0.05
    // pixels per twip, 4 pixels are 80 twips. Cells have no border to be dragged by.
    const double widest = shape->isCell() ? 0 : KQUARXStyle::dpiScaled(BorderWidth) / m_view.pageToView().m11();
    // At most a quarter of the shorter side, so at least half of it stays open to clicks into the
    // text: a side of 200 twips gives up 50 at each end.
    const double border = qMin(widest, qMin(own.width(), own.height()) / 4);
    return own.adjusted(border, border, -border, -border).contains(toShape(*shape, position));
}

bool SlideEditor::moveCaret(QKeyEvent& event)
{
    const bool extend = event.modifiers() & Qt::ShiftModifier;
    const bool word = event.modifiers() & Qt::ControlModifier;
    const QString text = body()->text();
    const Marked old = marked();
    const int direction = event.key() == Qt::Key_Left || event.key() == Qt::Key_Up ? -1 : 1;

    switch (event.key()) {
    case Qt::Key_Left:
    case Qt::Key_Right:
        m_along = -1;
        // A plain arrow with text selected goes to that edge of the selection instead of one
        // letter further. With Ctrl it moves on by a word from the caret.
        if (!extend && old.length() > 0 && !word)
            setCaret(direction < 0 ? old.start() : old.start() + old.length(), false);
        else
            setCaret(word ? wordEnd(text, old.caret, direction) : letterEnd(text, old.caret, direction), extend);
        return true;
    case Qt::Key_Up:
    case Qt::Key_Down: {
        const QRectF place = layout()->caretRectangle(old.caret);
        // The first Up or Down notes how far along the line the caret stands, and the following
        // ones reuse it, so crossing a short line doesn't lose the column. Any other movement
        // handled here, and any edit, sets it back to -1.
        const qreal along = m_along >= 0 ? m_along : layout()->isVertical() ? place.top() : place.left();
        setCaret(layout()->positionOnNextLine(old.caret, direction, along), extend);
        m_along = along;
        return true;
    }
    case Qt::Key_Home:
        m_along = -1;
        setCaret(word ? 0 : layout()->lineStart(old.caret), extend);
        return true;
    case Qt::Key_End:
        m_along = -1;
        setCaret(word ? text.size() - 1 : layout()->lineEnd(old.caret), extend);
        return true;
    default:
        break;
    }

    if (event.matches(QKeySequence::SelectAll)) {
        // Puts the anchor at 0 first, then extends to before the final character.
        setCaret(0, false);
        setCaret(text.size() - 1, true);
        return true;
    }
    return false;
}

bool SlideEditor::copyText() const
{
    const Marked text = marked();
    if (text.length() == 0)
        return false;
    clipboard::copyText(*body(), text.start(), text.length());
    return true;
}

bool SlideEditor::pasteText()
{
    return replaceText(marked(), "Paste", false, [this](int at) { return clipboard::pasteText(*body(), at); });
}

bool SlideEditor::insertText(const QString& text)
{
    // The order matters: marked() needs a text that is being edited, so isTyping() is asked first.
    return isTyping() && !text.isEmpty() && replaceText(marked(), text);
}

bool SlideEditor::eraseBeside(int direction, bool word)
{
    const Marked old = marked();
    if (old.length() > 0)
        return replaceText(old, {});
    const QString text = body()->text();
    const int other = word ? wordEnd(text, old.caret, direction) : letterEnd(text, old.caret, direction);
    // With nothing on that side the key still counts as handled. Going forward, the bound keeps
    // the text's last character from being removed. Marked sorts the two ends itself, so both
    // directions work alike.
    return other == old.caret || replaceText({qBound(0, other, text.size() - 1), old.caret}, {});
}

// Letters typed one after the other are one step for the user, and so are letters erased so.
bool SlideEditor::replaceText(const Marked& old, const QString& text, const char* step)
{
    const TransactionTool& tool = presentation().transactionTool();
    // A run goes on only while its step is still the latest one and nothing has been undone.
    const bool goesOn = m_typedStep != 0 && m_typedStep == tool.topStep() && tool.redoCount() == 0;
    const bool isLetter = text.size() == 1 && text != QLatin1String("\r");
    // Typing "a" and "b" makes one step; Backspace after them starts another, which further
    // erasing joins. Enter and insertions of several characters always start their own. This must
    // be worked out before m_erases takes its new value.
    const bool joins = goesOn && (text.isEmpty() ? m_erases : isLetter);
    m_erases = text.isEmpty();
    const bool isNewLine = text == QLatin1String("\r"); // the chosen look waits for letters
    const bool done = replaceText(old, step, joins, [&](int at) {
        const HRESULT code = text.isEmpty() ? S_OK : body()->insert(at, text);
        // The look is applied within the same step, so if it fails, the letters go as well.
        return failed(code) || text.isEmpty() || isNewLine
                   ? code
                   : m_nextLetters.applyTo(TextRange(body(), at, text.size()).font());
    });
    if (done && !text.isEmpty() && !isNewLine)
        m_nextLetters = {};
    return done;
}

bool SlideEditor::replaceText(const Marked& old, const char* step, bool joins,
                              const std::function<HRESULT(int at)>& insert)
{
    if (!isFreeForUser() || !isTyping()) // a preview may have ended, and its shapes with it
        return false;
    TransactionTool& tool = presentation().transactionTool();
    // What stays of the old text, to find out later how much came in, since a paste decides that
    // itself. With 10 characters, 3 replaced at 4 by 5 others: 7 stay, the new length is 12, and
    // the caret goes to 4 + 12 - 7 = 9.
    const int rest = body()->length() - old.length();

    tool.begin();
    HRESULT code = old.length() > 0 ? body()->remove(old.start(), old.length()) : S_OK;
    if (succeeded(code))
        code = insert(old.start());
    if (failed(code)) {
        tool.cancel();
        return false;
    }
    const int caret = old.start() + body()->length() - rest;
    // Not setCaret(): that would forget the look which has to outlast a new line.
    mark(caret, caret);
    tool.commit(ovrt::kCachedTr("ovo_dguil", step, step),
                joins ? TransactionTool::JoinPrevious : TransactionTool::OwnStep);
    // Only typing can be continued. After a paste the 0 makes the next letter start its own step.
    m_typedStep = qstrcmp(step, "Typing") == 0 ? tool.topStep() : 0;
    m_along = -1;
    m_view.restartCaret();
    if (IPandoAiBeautifyTool* addOn = presentationTool())
        addOn->setTextChanged(true);
    return true;
}

// In a table to the next cell; at the beginning of a list's line one level deeper; elsewhere a gap in the text.
bool SlideEditor::tab(bool backwards)
{
    if (typed()->isCell()) {
        goToNextCell(backwards);
        return true;
    }
    // Backwards raises the level from anywhere in the line, not just from its beginning.
    if (backwards)
        return changeLevel(-1);
    const Marked text = marked();
    const bool beginsLine = body()->paragraph(body()->paragraphAt(text.start())).start == text.start();
    const bool isList = ParagraphFormat(body(), text.start(), text.length()).bulletKind() != BulletNone;
    return beginsLine && isList ? changeLevel(1) : insertText(QStringLiteral("\t"));
}

bool SlideEditor::changeLevel(int by)
{
    constexpr int deepest = 9;
    const Marked text = marked();
    const int first = body()->paragraphAt(text.start());
    // Looks at the last selected character, not at the place behind it. In "ab\rcd\r" with 0 to 3
    // selected, that is the break at 2, so the second paragraph keeps its level.
    const int last = body()->paragraphAt(text.start() + qMax(0, text.length() - 1));
    edit("List Level", [&]() -> HRESULT {
        for (int number = first; number <= last; ++number) {
            ParagraphFormat paragraph(body(), body()->paragraph(number).start, 0);
            if (const HRESULT code = paragraph.setLevel(qBound(1, paragraph.level() + by, deepest)); failed(code))
                return code;
        }
        return S_OK;
    });
    return true;
}

void SlideEditor::goToNextCell(bool backwards)
{
    Shape& shape = *chosenShapes().front();
    std::vector<Shape*> cells = textHolders(shape);
    const int next = int(std::find(cells.begin(), cells.end(), typed()) - cells.begin()) + (backwards ? -1 : 1);
    // Only going forward from the last cell gives an index equal to the count: in a table of 2 by
    // 2, 3 + 1 = 4. Going back from the first gives -1, and nothing happens.
    if (Table* table = shape.table(); table && next == int(cells.size())) {
        endTyping(); // the last cell leads to a new row
        if (!editByUser(presentation(), ovrt::kCachedTr("pando_pandouil", "Insert Rows Below", "Insert Rows Below"),
                        [&] { return table->insertRows(table->rowCount(), Table::After); }))
            return;
        // The list from before lacks the new row. In the fresh one the same index is that row's
        // first cell.
        cells = textHolders(shape);
    }
    if (next >= 0 && next < int(cells.size()))
        beginTyping(*cells[size_t(next)]);
}

void SlideEditor::inputMethod(QInputMethodEvent& event)
{
    const QString text = event.commitString();
    const bool writes = !text.isEmpty() || !event.preeditString().isEmpty();
    if (writes && !isTyping())
        beginTypingInSelected();
    // Unfinished letters are kept here and only painted; the document gets nothing but the
    // committed text. An event without either text clears them and doesn't start typing.
    m_composing = isTyping() ? event.preeditString() : QString();
    // Behind the unfinished letters, unless the event names a place among them.
    m_composingCaret = m_composing.size();
    for (const QInputMethodEvent::Attribute& attribute : event.attributes())
        if (attribute.type == QInputMethodEvent::Cursor)
            m_composingCaret = qBound(0, attribute.start, m_composing.size());
    insertText(text);
    m_view.update();
}

// Letters that are still being put together stand where they will go, on a ground of their own. The painter stands
// in the shape's coordinates.
void SlideEditor::paintComposed(QPainter& painter) const
{
    const Marked text = marked();
    // They borrow the look of the letter before the place, or of the first one at the very
    // beginning.
    const Font look = TextRange(body(), qMax(0, text.start() - 1), 1).font();
    QFont font(look.eastAsianName());
    // The painter works in twips, so 12 points become 240. Qt wants a pixel size above zero.
    font.setPixelSize(qMax(1, int(look.size() * 20)));
    const QFontMetricsF metrics(font);
    const QRectF line = layout()->caretRectangle(text.start());
    const QRectF place(line.topLeft(), QSizeF(metrics.horizontalAdvance(m_composing), line.height()));
    painter.fillRect(place, QColor(0xe8, 0xf0, 0xfe));
    painter.setFont(font);
    painter.setPen(QColor(0x20, 0x21, 0x24));
    painter.drawText(place, Qt::AlignLeft | Qt::AlignVCenter | Qt::TextDontClip, m_composing);
    // One pixel of the screen in the shape's units, so the underline and the caret stay equally
    // thin at every zoom.
    const double thickness = KQUARXStyle::dpiScaled(1) / m_view.pageToView().m11();
    painter.fillRect(QRectF(place.left(), place.bottom() - thickness, place.width(), thickness), painter.pen().color());
    const double caret = metrics.horizontalAdvance(m_composing.left(m_composingCaret));
    if (m_view.isCaretShown())
        painter.fillRect(QRectF(place.left() + caret, place.top(), thickness, place.height()), painter.pen().color());
}
