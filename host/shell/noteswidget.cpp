/*
 * Edits the plain-text notes of the current slide. noteTyping collects the text after each change
 * and restarts a pause; the end of the pause, the loss of focus or a change of slide has
 * writeNotes put the collected texts into the document as one undo step. showNotes goes the other
 * way and loads the slide's notes, after which nothing is waiting to be written.
 */
#include "host/shell/noteswidget.h"

#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/runtime/language.h"
#include "host/shell/useredit.h"
#include "host/shell/widgets/kquarxstyle.h"


namespace
{

constexpr int PauseOfTyping = 700; // ms

} // namespace

NotesWidget::NotesWidget(_Presentation& presentation, QWidget* parent)
    : QPlainTextEdit(parent)
    , m_presentation(presentation)
{
    setFrameShape(QFrame::NoFrame);
    setPlaceholderText(ovrt::kCachedTr("pando_pandouil", "Click to add notes", "Click to add notes"));
    setUndoRedoEnabled(false); // the document's own undo takes notes back
    setMinimumHeight(0);
    document()->setDocumentMargin(KQUARXStyle::dpiScaled(10));
    presentation.selection().slideNotices().addNotifyFilter(this);
    presentation.transactionTool().advise(this);
    // Comes before textChanged is connected, so that the first text doesn't count as typing.
    showNotes();
    m_pause.setSingleShot(true);
    m_pause.setInterval(PauseOfTyping);
    connect(&m_pause, &QTimer::timeout, this, &NotesWidget::writeNotes);
    connect(this, &QPlainTextEdit::textChanged, this, &NotesWidget::noteTyping);
}

NotesWidget::~NotesWidget()
{
    m_presentation.selection().slideNotices().removeNotifyFilter(this);
    m_presentation.transactionTool().unadvise(this);
}

bool NotesWidget::event(QEvent* event)
{
    if (!asksForUndoOrRedo(*event))
        return QPlainTextEdit::event(event);
    event->ignore();
    return false;
}

void NotesWidget::focusOutEvent(QFocusEvent* event)
{
    writeNotes();
    QPlainTextEdit::focusOutEvent(event);
}

// The plain text of the widget would have blanks for no-break spaces, and paragraphs for line breaks.
QString NotesWidget::shownText() const
{
    return document()->toRawText().replace(QChar::ParagraphSeparator, '\r').replace(QChar::LineSeparator, '\v');
}

void NotesWidget::noteTyping()
{
    m_typed.append(shownText());
    m_pause.start();
}

// Change by change, so that what lies between two of them is left alone.
void NotesWidget::writeNotes()
{
    // What can't be written now stays in m_typed for a later call.
    if (m_typed.isEmpty() || m_presentation.isClosed() || !isFreeForEdits(m_presentation))
        return;
    const QStringList typed = std::exchange(m_typed, {});
    // Found by id, because the selection may be on another slide already.
    _Slide* slide = m_presentation.slides().findById(m_slideId);
    if (!slide || typed.last() == slide->notesText())
        return;
    UserStep step(m_presentation.transactionTool(), ovrt::kCachedTr("pando_pandouil", "Edit Notes", "Edit Notes"));
    HRESULT code = S_OK;
    // After the first failure the remaining texts are skipped, and that code reaches finish.
    for (const QString& text : typed)
        code = failed(code) ? code : slide->setNotesText(text);
    step.finish(failed(code) ? code : S_OK);
}

void NotesWidget::showNotes()
{
    const _Slide* slide = m_presentation.isClosed() ? nullptr : m_presentation.selection().currentSlide();
    m_slideId = slide ? slide->id() : -1;
    setEnabled(slide);
    setReadOnly(m_presentation.editFlag() == 0);
    QString text = slide ? slide->notesText() : QString();
    // Setting equal text would put the caret back to the start.
    if (text != shownText())
        setPlainText(text.replace('\r', '\n').replace('\v', QChar::LineSeparator));
    // setPlainText may have gone through noteTyping just now; the loaded text must not be written
    // back as an edit.
    m_typed.clear();
}

int NotesWidget::notify(const ovoNotify&)
{
    const _Slide* slide = m_presentation.selection().currentSlide();
    if (slide && slide->id() == m_slideId)
        return 1;
    // Goes first, while m_slideId still names the slide the text belongs to.
    writeNotes();
    showNotes();
    return 1;
}

void NotesWidget::commit(const QString&)
{
    const _Slide* slide = m_presentation.selection().currentSlide();
    // Typing that waits is left alone, and a move to another slide is left to notify, which writes
    // first.
    if (!slide || (m_typed.isEmpty() && slide->id() == m_slideId))
        showNotes(); // the last slide has gone, or the step may have changed the notes
}

void NotesWidget::undo(int)
{
    showNotes();
}
