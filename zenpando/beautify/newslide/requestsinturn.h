// Keeps a request that comes while the records of the former are in use, until that one has told its end. Of several
// that come meanwhile the last counts.
#pragma once

#include <QTimer>

#include <functional>

class RequestsInTurn
{
public:
    bool isBusy() const { return m_isBusy; }

    void run(const std::function<void()>& request)
    {
        if (m_isBusy)
            m_next = request;
        else
            request();
    }

    // The context is the object that the requests belong to.
    template<class Work>
    auto holdBack(QObject* context, const Work& work)
    {
        m_isBusy = true;
        const auto result = work();
        m_isBusy = false;
        if (const auto next = std::exchange(m_next, nullptr))
            QTimer::singleShot(0, context, next);
        return result;
    }

private:
    std::function<void()> m_next;
    bool m_isBusy = false;
};
