// What happens to open presentations that matters to the diagrams found in them. Hidden presentations and cancelled
// steps tell nothing.
#pragma once

#include "zenpando/document/base/kxscenebeautifynotifyfilter.h"

class KxSmartDiagramRecognizeNotifyFilter : public KxSceneBeautifyNotifyFilter
{
    Q_OBJECT

public:
    KxSmartDiagramRecognizeNotifyFilter(); // once the relay of steps is there

    int notify(const ovoNotify& notice) override;

signals:
    void sigDocOpen();
    void sigDocClosed(uint docId);
    void sigTransUndo(int steps); // redo: negative
    void sigTransCommit();
};
