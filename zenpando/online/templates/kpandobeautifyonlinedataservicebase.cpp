/*
 * Connects the shared data services with the host application: operation names, dialogs on the
 * current main window and reports of failed downloads. One template does this for both kinds of
 * service.
 */
#include "zenpando/online/templates/kpandobeautifyonlinedataservicebase.h"

#include "host/shell/kmainwindow.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/online/requests/kslideinfocoll.h"
#include "zenpando/online/templates/kbeautifymultionlinedataservicebase.h"
#include "zenpando/web/kxwebviewjsapibase.h"
#include "zenpando/web/utils/host_access.h"

template<class Base>
void PandoDataService<Base>::sendDownloadStatusRecord(const QVariantMap& record)
{
    buildDownloadFailedEvent(record);
}

template<class Base>
QString PandoDataService<Base>::operationName(int operation)
{
    return BEAUTIFYDOCUMENT::hostActionText(operation);
}

template<class Base>
ovolite::KxCommonWebDialog* PandoDataService<Base>::createPreviewDialog(int width, int height, bool modal,
                                                                        bool closeButton)
{
    return createNewUrlDialog(currentMainWindow(), width, height, modal, closeButton);
}

// The member functions are defined here and not in the header, so a further base class needs its
// own line, or linking fails.
template class PandoDataService<KBeautifyOnlineDataServiceBase>;
template class PandoDataService<KBeautifyMultiOnlineDataServiceBase>;

void KPandoBeautifyOnlineDataServiceBase::sendDownloadStatusRecord(const QVariantMap& record)
{
    // A running preview gets a negative reply, and the return keeps the failure out of the
    // ordinary report below.
    if (ZenPandoManager* module = ZenPandoManager::instance(); module && module->isOpPreviewing())
        return module->replyToOpPreview(false);
    PandoDataService::sendDownloadStatusRecord(record);
}
