#include "zenpando/document/base/kxscenebeautifynotifyfilter.h"

#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/web/utils/host_access.h"

namespace
{

KxMainWindow* currentWindow()
{
    return qobject_cast<KxMainWindow*>(currentMainWindow());
}

} // namespace

KxSceneBeautifyNotifyFilter* ZenPandoManager::getSceneBeautifyNotifyFilter()
{
    const IKApplication* core = getCoreAppContext();
    if (!core || !core->isInitialized())
        return nullptr;
    return service<KxSceneBeautifyNotifyFilter>([] { return new KxSceneBeautifyNotifyFilter; });
}

_Presentation* presentationOfNotice(const ovoNotify& notice)
{
    const DocumentCollection& documents = DocumentCollection::instance();
    for (int i = 0; i < documents.count(); ++i) {
        _Presentation* presentation = documents.item(i);
        Selection& selection = presentation->selection();
        if (notice.source == &presentation->notices() || notice.source == &selection.slideNotices() ||
            notice.source == &selection.shapeNotices())
            return presentation;
    }
    return nullptr;
}

KxSceneBeautifyNotifyFilter::KxSceneBeautifyNotifyFilter(QObject* parent)
    : QObject(parent)
{
    const IKApplication* core = getCoreAppContext();
    if (!isPandoApplication(core))
        return;
    m_documents = &core->documents().notices();
    m_documents.get()->addNotifyFilter(this);
}

KxSceneBeautifyNotifyFilter::~KxSceneBeautifyNotifyFilter()
{
    if (m_documents)
        m_documents.get()->removeNotifyFilter(this);
}

int KxSceneBeautifyNotifyFilter::notify(const ovoNotify& notice)
{
    _Presentation* presentation = presentationOfNotice(notice);
    if (!presentation)
        return 1;

    switch (notice.id) {
    case NotifyClosing:
        emit itemRemove(presentation);
        break;
    case NotifyActivated:
        emit itemActivation(currentWindow());
        break;
    case NotifySlideSelection:
        emit selectionSlideChange();
        emit selectionSlideChanged(currentWindow());
        break;
    case NotifyShapeSelection:
        emit selectionShapeChanged();
        emit selectionShapeChanged(currentWindow());
        break;
    default:
        break;
    }
    return 1;
}
