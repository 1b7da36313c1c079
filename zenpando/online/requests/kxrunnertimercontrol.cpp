#include "zenpando/online/requests/kxrunnertimercontrol.h"

#include <map>

namespace
{

struct Registry {
    std::map<KxRunnerTimerControl*, bool> isPaused;
    int depth = 0;
};

Registry& registry()
{
    static Registry all;
    return all;
}

} // namespace

KxRunnerTimerControl::KxRunnerTimerControl()
{
    registry().isPaused[this] = false;
}

KxRunnerTimerControl::~KxRunnerTimerControl()
{
    registry().isPaused.erase(this);
}

void KxRunnerTimerControl::pauseAll()
{
    ++registry().depth;
    for (auto& [control, isPaused] : registry().isPaused)
        if (!isPaused)
            isPaused = control->stopTimer();
}

void KxRunnerTimerControl::resumeAll()
{
    if (registry().depth == 0 || --registry().depth > 0)
        return;
    for (auto& [control, isPaused] : registry().isPaused) {
        if (isPaused)
            control->startTimer();
        isPaused = false;
    }
}

KxRunnerTimerPauseGuard::KxRunnerTimerPauseGuard(bool pauseNow)
{
    if (pauseNow)
        pause();
}

KxRunnerTimerPauseGuard::~KxRunnerTimerPauseGuard()
{
    if (m_hasPaused)
        KxRunnerTimerControl::resumeAll();
}

void KxRunnerTimerPauseGuard::pause()
{
    if (m_hasPaused)
        return;
    m_hasPaused = true;
    KxRunnerTimerControl::pauseAll();
}
