#include "host/shell/widgets/ktextedit.h"

KTextEdit::KTextEdit(QWidget* parent)
    : QTextEdit(parent)
{
    setAcceptRichText(false);
    setTabChangesFocus(true);
    connect(this, &QTextEdit::textChanged, this, &KTextEdit::cut);
}

void KTextEdit::cut()
{
    const int length = document()->characterCount() - 1; // without the last paragraph's mark
    if (m_most == 0 || length <= m_most)
        return;
    // Where it was typed, so that the text behind the cursor stays.
    const int excess = length - m_most;
    QTextCursor cursor = textCursor();
    cursor.setPosition(cursor.position() >= excess ? cursor.position() : length);
    cursor.setPosition(cursor.position() - excess, QTextCursor::KeepAnchor);
    cursor.removeSelectedText();
}
