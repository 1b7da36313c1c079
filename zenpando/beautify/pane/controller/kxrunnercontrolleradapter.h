// The owner of a KxRunnerController: who it is, and what it hears. All calls are direct, from inside the controller's
// own work, so the owner deletes the controller only later.
#pragma once

#include <QString>

class QJsonDocument;
class QJsonObject;

class KxRunnerControllerAdapter
{
public:
    virtual ~KxRunnerControllerAdapter() = default;

    virtual QString pathId() = 0;
    virtual QString entrance() = 0;

    virtual void logoResult(const QString& /*json*/) {} // only once a logo callback is set
    virtual void editStarted() {}                       // after the reset
    // Redo counts negative. Without a reset the steps were the owner's own applies.
    virtual void undoRedo(bool /*reset*/, int /*steps*/) {}
    virtual void resetDone() {}
    virtual void slideSwitched() {}
    virtual void recognitionInfo(const QJsonObject* /*aiResultInfo*/) {}
    virtual void recCacheResult(bool /*failed*/, const QString& /*callback*/, const QString& /*structObjKey*/,
                                const QString& /*slideObjKey*/)
    {
    }
    virtual void matchFinished(int /*pageIndex*/, const QJsonDocument& /*reply*/) {} // failed ones too
    virtual void rematch() {}                                                        // the last match no longer holds

    // Saving the slide for its upload keeps the window busy for a moment.
    virtual bool isAnimating() { return false; }
    virtual void stopHttpAccessTimer() {}
    virtual void startHttpAccessTimer() {}
};
