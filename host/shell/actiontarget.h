// Where commands are carried out: a window's target when it has one, else the application's.
#pragma once

#include "host/base/result.h"

#include <QVariant>

// The two numbers by which action targets know a built-in command.
struct OvoCommandId {
    int id = 0;
    int parameter = 0;
    bool isNull() const { return id == 0; }
};

class IActionTarget
{
public:
    virtual ~IActionTarget() = default;
    // 0 carried out, 1 not carried out, negative failure. "source" is used as it is and not kept.
    virtual HRESULT execute(int id, int parameter, const QVariant& option, IActionTarget* source) = 0;
};
