// Commands that action targets carry out themselves, by name and number.
#pragma once

#include "host/shell/actiontarget.h"

#include <QString>

class KMainWindow;

enum BuiltInCommand : int {
    CommandBeautify = 0x5101, // carried out by whoever asks: an add-on's way to run inside the host's command
    CommandNewSlide = 0x5102,
    CommandSymbol = 0x5103
};

OvoCommandId builtInCommand(int type, const QString& name); // null when unknown

// The target of a window; without one, of the application, which works on the current window.
class HostActionTarget : public IActionTarget
{
public:
    explicit HostActionTarget(KMainWindow* window = nullptr) : m_window(window) {}
    HRESULT execute(int id, int parameter, const QVariant& option, IActionTarget* source) override;

private:
    HRESULT addSlide() const;

    KMainWindow* m_window;
};
