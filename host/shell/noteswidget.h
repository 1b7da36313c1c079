// The notes of the current slide, as plain text.
#pragma once

#include "host/base/notify.h"
#include "host/document/transactiontool.h"

#include <QPlainTextEdit>

class _Presentation;

class NotesWidget : public QPlainTextEdit, private IKCoreNotifyFilter, private ITransactionEvent
{
    Q_OBJECT

public:
    explicit NotesWidget(_Presentation& presentation, QWidget* parent = nullptr);
    ~NotesWidget() override;

protected:
    void focusOutEvent(QFocusEvent* event) override;

private:
    int notify(const ovoNotify& notice) override;
    void undo(int steps) override;
    void showNotes();
    void writeNotes();

    _Presentation& m_presentation;
    int m_slideId = -1;
};
