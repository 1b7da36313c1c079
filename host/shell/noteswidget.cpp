#include "host/shell/noteswidget.h"

#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/runtime/language.h"
#include "host/shell/kquarxstyle.h"
#include "host/shell/useredit.h"

#include <QKeyEvent>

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
    showNotes();
    m_pause.setSingleShot(true);
    m_pause.setInterval(PauseOfTyping);
    connect(&m_pause, &QTimer::timeout, this, &NotesWidget::writeNotes);
    connect(this, &QPlainTextEdit::textChanged, &m_pause, qOverload<>(&QTimer::start));
}

NotesWidget::~NotesWidget()
{
    m_presentation.selection().slideNotices().removeNotifyFilter(this);
    m_presentation.transactionTool().unadvise(this);
}

// Undo and redo are the window's: they take back steps of the document.
bool NotesWidget::event(QEvent* event)
{
    auto* key = event->type() == QEvent::ShortcutOverride ? static_cast<QKeyEvent*>(event) : nullptr;
    if (!key || !(key->matches(QKeySequence::Undo) || key->matches(QKeySequence::Redo)))
        return QPlainTextEdit::event(event);
    event->ignore();
    return false;
}

void NotesWidget::focusOutEvent(QFocusEvent* event)
{
    writeNotes();
    QPlainTextEdit::focusOutEvent(event);
}

void NotesWidget::writeNotes()
{
    const QString text = toPlainText();
    if (text == m_known || m_presentation.isClosed() || !isFreeForEdits(m_presentation))
        return;
    _Slide* slide = m_presentation.slides().findById(m_slideId);
    if (!slide)
        return;
    m_known = text;
    UserStep step(m_presentation.transactionTool(), ovrt::kCachedTr("pando_pandouil", "Edit Notes", "Edit Notes"));
    step.finish(slide->setNotesText(QString(text).replace(QLatin1Char('\n'), QLatin1Char('\r'))));
}

void NotesWidget::showNotes()
{
    const _Slide* slide = m_presentation.isClosed() ? nullptr : m_presentation.selection().currentSlide();
    m_slideId = slide ? slide->id() : -1;
    setEnabled(slide);
    setReadOnly(m_presentation.editFlag() == 0);
    const QString text = slide ? slide->notesText().replace(QLatin1Char('\r'), QLatin1Char('\n')) : QString();
    if (text != toPlainText())
        setPlainText(text);
    m_known = text;
}

int NotesWidget::notify(const ovoNotify&)
{
    const _Slide* slide = m_presentation.selection().currentSlide();
    if (slide && slide->id() == m_slideId)
        return 1;
    writeNotes();
    showNotes();
    return 1;
}

void NotesWidget::commit(const QString&)
{
    if (m_slideId != -1 && !m_presentation.selection().currentSlide())
        showNotes(); // the last slide has gone
}

void NotesWidget::undo(int)
{
    showNotes();
}
