#include "zenpando/textbox/styles/kxpandotextboxbeautifydataservice.h"

#include "zenpando/core/zenpandomanager.h"

KxPandoTextboxBeautifyDataService* ZenPandoManager::getTextboxBeautifyDataService()
{
    if (isQuitting())
        return existingService<KxPandoTextboxBeautifyDataService>();
    return service<KxPandoTextboxBeautifyDataService>([] { return new KxPandoTextboxBeautifyDataService; });
}

KxPandoTextboxBeautifyDataService::KxPandoTextboxBeautifyDataService(QObject* parent)
    : KPandoBeautifyOnlineDataServiceBase(parent)
{
}

KxPandoTextboxBeautifyDataService::~KxPandoTextboxBeautifyDataService() = default;

void KxPandoTextboxBeautifyDataService::resetApplyState()
{
    m_busy = false;
    cancelDownload();
}

bool KxPandoTextboxBeautifyDataService::rollbackPreview()
{
    return true;
}
