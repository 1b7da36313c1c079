// The notes of the current slide, as plain text.
#pragma once

#include "host/base/notify.h"
#include "host/document/transactiontool.h"

#include <QPlainTextEdit>
#include <QTimer>

class _Presentation;

class NotesWidget : public QPlainTextEdit, private IKCoreNotifyFilter, private ITransactionEvent
{
    Q_OBJECT

public:
    explicit NotesWidget(_Presentation& presentation, QWidget* parent = nullptr);
    ~NotesWidget() override;

    void writeNotes(); // what was typed since the last time; also runs by itself after a pause

protected:
    bool event(QEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;

private:
    int notify(const ovoNotify& notice) override;
    void commit(const QString& name) override;
    void undo(int steps) override;
    void showNotes();
    QString shownText() const; // as the document writes it
    void noteTyping();

    _Presentation& m_presentation;
    int m_slideId = -1;
    QStringList m_typed; // the text after each change that the document has yet to get
    QTimer m_pause;
};
