#include "zenpando/document/base/kdoceditguard.h"

#include "host/document/presentation.h"

KDocEditGuard::KDocEditGuard(_Presentation& presentation)
    : m_tool(presentation.transactionTool())
{
    if (succeeded(m_tool.begin(true)))
        m_alive = m_tool.life();
}

KDocEditGuard::~KDocEditGuard()
{
    if (!m_alive.expired())
        m_tool.keep();
}
