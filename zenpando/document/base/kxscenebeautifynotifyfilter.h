// The application's notices about selections, windows and presentations, as signals.
#pragma once

#include "host/base/notify.h"

#include <QObject>

class KxMainWindow;
class _Presentation;

// Notices of all presentations, windows and selections travel up to the collection of documents, so the filter sits
// there alone and hears those that are opened later, too. The window in a signal is the current main window.
class KxSceneBeautifyNotifyFilter : public QObject, public IKCoreNotifyFilter
{
    Q_OBJECT

public:
    explicit KxSceneBeautifyNotifyFilter(QObject* parent = nullptr);
    ~KxSceneBeautifyNotifyFilter() override;

    int notify(const ovoNotify& notice) override;

signals:
    void selectionSlideChange();
    void selectionShapeChanged();
    void selectionShapeChanged(KxMainWindow* window);
    void selectionSlideChanged(KxMainWindow* window);
    void itemActivation(KxMainWindow* window);
    void itemRemove(_Presentation* presentation); // it still answers

private:
    NotifySourcePointer m_documents;
};

// The open presentation that a notice comes from, itself or by its selection; else null.
_Presentation* presentationOfNotice(const ovoNotify& notice);
