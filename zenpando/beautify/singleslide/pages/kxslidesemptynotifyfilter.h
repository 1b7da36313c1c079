// Tells whether the active presentation has slides, and which kind of view shows it.
#pragma once

#include "host/base/notify.h"

#include <QObject>

namespace beautify_assistant
{

class KxSlidesEmptyNotifyFilter : public QObject, public IKCoreNotifyFilter
{
    Q_OBJECT

public:
    explicit KxSlidesEmptyNotifyFilter(QObject* parent);
    ~KxSlidesEmptyNotifyFilter() override;

    bool hasNoSlides() const { return m_empty; }
    int notify(const ovoNotify& notice) override;

signals:
    void slidesStateChange(bool empty);
    void sigViewTypeChange(int type); // see KxSubWindow::ViewType

private:
    void updateSlideState();

    NotifySourcePointer m_documents; // they pass on what their windows and selections tell
    bool m_empty;
};

} // namespace beautify_assistant
