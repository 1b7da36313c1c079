// The steps of all open presentations, and a few happenings of scenes, as signals. There is one for the module:
// ZenPandoManager::getSceneEvent, null before the deferred start-up.
#pragma once

#include "host/document/transactiontool.h"

#include <QObject>
#include <QPointer>

class KSceneEvent : public QObject, private ITransactionEvent
{
    Q_OBJECT

public:
    enum Mask : unsigned { BlockCommit = 1, BlockUndo = 2, BlockStart = 4, BlockAll = 7 };

    void attachTo(_Presentation* presentation);
    void detachFrom(_Presentation* presentation);

    // No mask holds these back.
    void notifyAfterDeleteShape() { emit afterDeleteShape(); }
    void notifyAfterRemoveDoc() { emit afterRemoveDoc(); }
    void notifyBeforeDeleteShape(int shapeId) { emit beforeDeleteShape(shapeId); }
    void notifyDiagramDelete(const QString& key) { emit diagramDelete(key); }
    void notifyDiagramChanged(const QString& key) { emit diagramChanged(key); }
    void notifyEnterUnitEdit(int unit, bool begins) { emit enterUnitEdit(unit, begins); }

signals:
    void afterDeleteShape();
    void afterRemoveDoc();
    void beforeDeleteShape(int shapeId);
    void diagramDelete(const QString& key);
    void diagramChanged(const QString& key);
    void transactionUndo(int steps); // redo: negative
    void transactionCommit(const QString& name);
    void transactionStart();
    void enterUnitEdit(int unit, bool begins);

private:
    friend class KSceneEventBlocker;
    void start() override;
    void commit(const QString& name) override;
    void undo(int steps) override;

    unsigned m_mask = 0;
};

// What the user has pasted or duplicated is selected when such a step is committed.
bool bringsCopies(const QString& step);

// Keeps an operation's own steps from being told back to it. The mask replaces the one in force until the scope ends.
class KSceneEventBlocker
{
public:
    explicit KSceneEventBlocker(unsigned mask);
    ~KSceneEventBlocker();
    KSceneEventBlocker(const KSceneEventBlocker&) = delete;
    KSceneEventBlocker& operator=(const KSceneEventBlocker&) = delete;

private:
    QPointer<KSceneEvent> m_relay;
    unsigned m_formerMask = 0;
};
