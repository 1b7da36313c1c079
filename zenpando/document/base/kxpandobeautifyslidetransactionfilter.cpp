#include "zenpando/document/base/kxpandobeautifyslidetransactionfilter.h"

#include "host/document/presentation.h"
#include "host/shell/kmainwindow.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/kxscenebeautifynotifyfilter.h"
#include "zenpando/web/utils/host_access.h"

KxPandoBeautifySlideTransactionFilter::KxPandoBeautifySlideTransactionFilter(QObject* parent)
    : QObject(parent)
{
    if (KxSceneBeautifyNotifyFilter* notices = ZenPandoManager::instance()->getSceneBeautifyNotifyFilter()) {
        connect(notices, &KxSceneBeautifyNotifyFilter::itemActivation, this, [this] { reattach(); });
        connect(notices, &KxSceneBeautifyNotifyFilter::itemRemove, this, [this](_Presentation* removed) {
            if (removed == m_presentation)
                detach();
        });
    }
    reattach();
}

KxPandoBeautifySlideTransactionFilter::~KxPandoBeautifySlideTransactionFilter()
{
    detach();
}

void KxPandoBeautifySlideTransactionFilter::reattach()
{
    detach();
    m_presentation = getActivePresentation();
    if (!m_presentation)
        return;
    m_life = m_presentation->transactionTool().life();
    m_presentation->transactionTool().advise(this);
}

void KxPandoBeautifySlideTransactionFilter::detach()
{
    if (!m_life.expired())
        m_presentation->transactionTool().unadvise(this);
    m_presentation = nullptr;
    m_life.reset();
}
