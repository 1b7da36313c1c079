// Which pages of a presentation have changed. Each is told once: with the end of a step, and in the turn after an undo,
// a redo, a cancelled step or an edit outside of steps.
#pragma once

#include "host/document/presentation.h"
#include "host/document/transactiontool.h"

#include <QHash>
#include <QObject>

class SlideBase;

class IPresentationEvent
{
public:
    virtual ~IPresentationEvent() = default;
    virtual void pageChanged(SlideBase& page) = 0; // a slide, layout or master; new ones, too
};

class PresentationEvents : public QObject, private IPresentationView, private ITransactionEvent
{
    Q_OBJECT

public:
    PresentationEvents(_Presentation& presentation, IPresentationEvent& listener);
    ~PresentationEvents() override;

    void tellNow(); // what hasn't been told yet

private:
    void presentationChanged() override;
    void commit(const QString&) override { tellNow(); }
    std::vector<SlideBase*> takeChanged();

    _Presentation& m_presentation;
    std::weak_ptr<const void> m_life; // of the presentation
    IPresentationEvent& m_listener;
    QHash<const SlideBase*, quint64> m_revisions;
};
