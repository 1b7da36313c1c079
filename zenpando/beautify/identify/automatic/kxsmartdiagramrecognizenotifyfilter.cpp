/*
 * Connects what happens in presentations to the manager of recognized diagrams. Notices of the
 * host and steps relayed by KSceneEvent both come out as signals of the filter, and queued
 * connections take them on to the manager. Its slots therefore run from the event loop, not in the
 * midst of the notice or step that caused them.
 */
#include "zenpando/beautify/identify/automatic/kxsmartdiagramrecognizenotifyfilter.h"

#include "zenpando/beautify/identify/automatic/kxpandosmartdiagramrecognizemgr.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/ksceneevent.h"

#include "host/document/presentation.h"
#include "host/shell/kmainwindow.h"

void ZenPandoManager::startDiagramRecognition()
{
    using Filter = KxSmartDiagramRecognizeNotifyFilter;
    using Manager = KxPandoSmartDiagramRecognizeMgr;
    Manager* manager = Manager::instance();
    const Filter* filter = service<Filter>([] { return new Filter; });
    connect(filter, &Filter::selectionSlideChange, manager, &Manager::onSelectionSlideChanged, Qt::QueuedConnection);
    connect(filter, &Filter::itemActivation, manager, &Manager::onSelectionSlideChanged, Qt::QueuedConnection);
    connect(filter, &Filter::sigDocClosed, manager, &Manager::onDocClosed, Qt::QueuedConnection);
    connect(filter, &Filter::sigDocOpen, manager, &Manager::onDocOpen, Qt::QueuedConnection);
    connect(filter, &Filter::sigTransUndo, manager, &Manager::onTransUndo, Qt::QueuedConnection);
    connect(filter, &Filter::sigTransCommit, manager, &Manager::onTransCommit, Qt::QueuedConnection);
    // The slide that is already showing raises no signal, so it is asked for once by hand.
    manager->onSelectionSlideChanged();
}

KxSmartDiagramRecognizeNotifyFilter::KxSmartDiagramRecognizeNotifyFilter()
{
    const KSceneEvent* steps = ZenPandoManager::instance()->getSceneEvent();
    connect(steps, &KSceneEvent::transactionUndo, this, &KxSmartDiagramRecognizeNotifyFilter::sigTransUndo);
    connect(steps, &KSceneEvent::transactionCommit, this, &KxSmartDiagramRecognizeNotifyFilter::sigTransCommit);
}

int KxSmartDiagramRecognizeNotifyFilter::notify(const ovoNotify& notice)
{
    // Notices that belong to no presentation go straight to the base class.
    if (const _Presentation* presentation = presentationOfNotice(notice)) {
        if (notice.id == NotifyOpened)
            emit sigDocOpen();
        else if (notice.id == NotifyClosing)
            emit sigDocClosed(presentation->id());
    }
    // The base class has to get opening and closing notices as well; the signals for a change of
    // slide are inherited from it.
    return KxSceneBeautifyNotifyFilter::notify(notice);
}
