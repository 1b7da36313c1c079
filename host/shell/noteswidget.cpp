#include "host/shell/noteswidget.h"

#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/runtime/language.h"
#include "host/shell/kquarxstyle.h"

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
}

NotesWidget::~NotesWidget()
{
    m_presentation.selection().slideNotices().removeNotifyFilter(this);
    m_presentation.transactionTool().unadvise(this);
}

void NotesWidget::focusOutEvent(QFocusEvent* event)
{
    writeNotes();
    QPlainTextEdit::focusOutEvent(event);
}

void NotesWidget::writeNotes()
{
    _Slide* slide = m_presentation.slides().findById(m_slideId);
    const QString text = toPlainText().replace(QLatin1Char('\n'), QLatin1Char('\r'));
    if (!document()->isModified() || !slide || text == slide->notesText())
        return;
    document()->setModified(false);
    if (!m_presentation.transactionTool().readyForUser())
        return;
    UserStep step(m_presentation.transactionTool(), ovrt::kCachedTr("pando_pandouil", "Edit Notes", "Edit Notes"));
    step.finish(slide->setNotesText(text));
}

void NotesWidget::showNotes()
{
    const _Slide* slide = m_presentation.isClosed() ? nullptr : m_presentation.selection().currentSlide();
    m_slideId = slide ? slide->id() : -1;
    setEnabled(slide);
    setPlainText(slide ? slide->notesText().replace(QLatin1Char('\r'), QLatin1Char('\n')) : QString());
    document()->setModified(false);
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

void NotesWidget::undo(int)
{
    showNotes();
}
