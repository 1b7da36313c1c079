// What changes in the active presentation, whichever that is, and in which page.
#pragma once

#include "host/document/presentationevents.h"

#include <QObject>

#include <memory>

class KxMainWindow;
class _Presentation;

class KxPandoBeautifySingleSlideFilter : public QObject, private IPresentationEvent
{
    Q_OBJECT

public:
    explicit KxPandoBeautifySingleSlideFilter(QObject* parent = nullptr);

signals:
    void selectionDocumentChanged(KxMainWindow* window);
    void documentDestroy(_Presentation* presentation);
    // With the page's id, once for each page that a step, an undo or a redo has changed. After the last two the slide
    // on the screen counts as changed in any case; -1 when there is none.
    void slideChange(long id);
    void slideMasterChange(long id);
    void slideLayoutChange(long id);
    void selectionShapeChanged();

private:
    void onDocumentChanged();
    void onUndone();
    void attach();
    void pageChanged(SlideBase& page) override;

    std::unique_ptr<PresentationEvents> m_events;
    QList<long> m_changedSlides; // since the last undo
};
