// While a long operation of the document keeps the UI thread busy, answers cannot arrive; the time-outs of requests
// stand still that long.
#pragma once

// Every living one is known and takes part.
class KxRunnerTimerControl
{
public:
    virtual ~KxRunnerTimerControl();
    KxRunnerTimerControl(const KxRunnerTimerControl&) = delete;
    KxRunnerTimerControl& operator=(const KxRunnerTimerControl&) = delete;

    virtual bool stopTimer() = 0; // was it running?
    virtual void startTimer() = 0;

    // Pauses nest; the last resume starts what was stopped. A resume without a pause does nothing.
    static void pauseAll();
    static void resumeAll();

protected:
    KxRunnerTimerControl();
};

// Pauses for as long as it lives, from the start or from the first expensive step on.
class KxRunnerTimerPauseGuard
{
public:
    explicit KxRunnerTimerPauseGuard(bool pauseNow = true);
    ~KxRunnerTimerPauseGuard();
    KxRunnerTimerPauseGuard(const KxRunnerTimerPauseGuard&) = delete;
    KxRunnerTimerPauseGuard& operator=(const KxRunnerTimerPauseGuard&) = delete;

    void pause();

private:
    bool m_hasPaused = false;
};
