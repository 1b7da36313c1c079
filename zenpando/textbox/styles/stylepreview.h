// A style that is shown on the slide and may be taken back: an open step that the host ends before anything that the
// user does to the document.
#pragma once

#include "host/base/result.h"

#include <QString>

#include <functional>
#include <memory>

class TransactionTool;
class _Presentation;

class StylePreview
{
public:
    ~StylePreview() { cancel(); }

    // "ended" is called when the host ends it.
    HRESULT begin(_Presentation& presentation, const std::function<void()>& ended);
    HRESULT commit(const QString& name);
    void cancel();
    bool isOpen() const; // false once the presentation is closed

private:
    TransactionTool* takeTool(); // null when there is nothing to end

    TransactionTool* m_tool = nullptr;
    std::weak_ptr<const void> m_life; // of the presentation
    int m_depth = 0;                  // of the step among those that are open
};
