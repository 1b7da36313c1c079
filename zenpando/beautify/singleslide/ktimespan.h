// When a step began and when it ended, in ms since the epoch.
#pragma once

#include <QDateTime>

class KTimeSpan
{
public:
    KTimeSpan() = default;
    KTimeSpan(qint64 begin, qint64 end)
        : m_begin(begin)
        , m_end(end)
    {
    }

    static qint64 now() { return QDateTime::currentMSecsSinceEpoch(); }

    // The first value stays, unless it is forced.
    void setBegin(qint64 value = now(), bool force = false) { set(m_begin, value, force); }
    void setEnd(qint64 value = now(), bool force = false) { set(m_end, value, force); }

    qint64 begin() const { return m_begin; } // 0 while not set
    qint64 end() const { return m_end; }
    qint64 duration() const { return m_end - m_begin; } // means nothing until both are set

private:
    static void set(qint64& stamp, qint64 value, bool force)
    {
        if (stamp == 0 || force)
            stamp = value;
    }

    qint64 m_begin = 0;
    qint64 m_end = 0;
};
