/*
 * Keeps one step of the presentation's transaction tool open until commit or cancel ends it. Both
 * fetch the tool through takeTool, which forgets it first, so a second call finds nothing to end.
 */
#include "zenpando/textbox/styles/stylepreview.h"

#include "host/document/presentation.h"
#include "host/document/transactiontool.h"

#include <utility>

HRESULT StylePreview::begin(_Presentation& presentation, const std::function<void()>& ended)
{
    cancel();
    TransactionTool& tool = presentation.transactionTool();
    if (const HRESULT code = tool.begin(true); failed(code))
        return code;
    m_tool = &tool;
    m_life = tool.life();
    m_depth = tool.depth();
    tool.setEnder(ended);
    return S_OK;
}

bool StylePreview::isOpen() const
{
    // The life is asked before the tool is touched, as the pointer alone can't tell that the
    // presentation has gone.
    return m_tool && !m_life.expired() && m_tool->depth() >= m_depth;
}

TransactionTool* StylePreview::takeTool()
{
    TransactionTool* tool = isOpen() ? m_tool : nullptr;
    m_tool = nullptr;
    return tool;
}

HRESULT StylePreview::commit(const QString& name)
{
    TransactionTool* tool = takeTool();
    return tool ? tool->commit(name) : E_FAIL;
}

void StylePreview::cancel()
{
    if (TransactionTool* tool = takeTool())
        tool->cancel();
}
