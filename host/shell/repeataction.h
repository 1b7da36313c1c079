// "Repeat" (F4): does once more what an add-on has done last. Any other edit ends that.
#pragma once

#include "host/base/result.h"

#include <QHash>

#include <functional>

class RedoRepeatInfo
{
public:
    using Action = std::function<HRESULT()>;

    // After the action's own step. It may register itself again while it runs.
    void registerAction(int kind, const Action& action);
    void clear();
    bool canRepeat() const;
    HRESULT repeat(); // E_FAIL when there is nothing to repeat

private:
    static QHash<quint32, quint32> stepsOfDocuments(); // the newest of each, by the ids of documents

    int m_kind = 0;
    Action m_action;
    QHash<quint32, quint32> m_steps;
};

RedoRepeatInfo& GetRedoRepeatInfo();
