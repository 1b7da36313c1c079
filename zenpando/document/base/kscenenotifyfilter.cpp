#include "zenpando/document/base/kscenenotifyfilter.h"

#include "host/document/application.h"
#include "host/document/presentation.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/kxscenebeautifynotifyfilter.h"

void ZenPandoManager::installSceneNotifyFilter()
{
    service<KSceneNotifyFilter>([] { return new KSceneNotifyFilter; })->install();
    emit sceneEventReady();
}

KSceneNotifyFilter* ZenPandoManager::sceneNotifyFilter()
{
    return existingService<KSceneNotifyFilter>();
}

KSceneEvent* ZenPandoManager::getSceneEvent()
{
    KSceneNotifyFilter* filter = sceneNotifyFilter();
    return filter ? filter->sceneEvent() : nullptr;
}

KSceneNotifyFilter::~KSceneNotifyFilter()
{
    DocumentCollection& documents = DocumentCollection::instance();
    documents.notices().removeNotifyFilter(this);
    for (int position = 0; position < documents.count(); ++position)
        m_relay.detachFrom(documents.item(position));
}

// The collection passes on the notices of all its presentations.
void KSceneNotifyFilter::install()
{
    DocumentCollection& documents = DocumentCollection::instance();
    documents.notices().addNotifyFilter(this);
    for (int position = 0; position < documents.count(); ++position)
        m_relay.attachTo(documents.item(position));
    emit onDocAfterOpen();
}

int KSceneNotifyFilter::notify(const ovoNotify& notice)
{
    _Presentation* presentation = presentationOfNotice(notice);
    if (!presentation)
        return 1;
    switch (notice.id) {
    case NotifyOpened:
        m_relay.attachTo(presentation);
        emit onDocAfterOpen();
        break;
    case NotifySourceKnown:
        emit sourceKnown(presentation);
        break;
    case NotifyClosing:
        emit onDocBeforeClose();
        emit documentCloses(presentation);
        m_relay.detachFrom(presentation);
        if (BEAUTIFYDOCUMENT::hasActiveChildFrame(presentation))
            m_relay.notifyAfterRemoveDoc();
        break;
    case NotifySlideShowEnded:
        emit onSldShowWndExit();
        break;
    }
    return 1;
}
