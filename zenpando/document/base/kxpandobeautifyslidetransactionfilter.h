// The steps of the active presentation, whichever that is, as signals. They come inside the document's own call.
#pragma once

#include "host/document/transactiontool.h"

#include <QObject>

class KxPandoBeautifySlideTransactionFilter : public QObject, private ITransactionEvent
{
    Q_OBJECT

public:
    explicit KxPandoBeautifySlideTransactionFilter(QObject* parent = nullptr);
    ~KxPandoBeautifySlideTransactionFilter() override;

signals:
    void transStartTrans();
    void transUndo(); // also a redo
    void transCommit(const QString& name);

private:
    void reattach();
    void detach();

    void start() override { emit transStartTrans(); }
    void commit(const QString& name) override { emit transCommit(name); }
    void undo(int) override { emit transUndo(); }

    _Presentation* m_presentation = nullptr;
    std::weak_ptr<const void> m_life;
};
