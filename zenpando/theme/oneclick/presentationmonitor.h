// Tells when a presentation is closed.
#pragma once

#include "host/base/notify.h"

#include <QObject>

#include <cstdint>

class _Presentation;

namespace slide_theme
{

class PresentationMonitor : public QObject, public IKCoreNotifyFilter
{
    Q_OBJECT

public:
    ~PresentationMonitor() override;

    void setPresentation(_Presentation* presentation);
    int notify(const ovoNotify& notice) override;

signals:
    void destroyed(std::uintptr_t presentation); // once; its open steps can still be taken back

private:
    _Presentation* m_presentation = nullptr;
    NotifySourcePointer m_notices;
};

} // namespace slide_theme
