// A callable for answers that come later: once its context has gone, it does nothing.
#pragma once

#include <QObject>
#include <QPointer>

#include <utility>

template<typename Function>
class KContextBinder
{
public:
    KContextBinder(QObject* context, Function function)
        : m_context(context)
        , m_function(std::move(function))
    {
    }

    template<typename... Arguments>
    void operator()(Arguments&&... arguments) const
    {
        if (m_context)
            m_function(std::forward<Arguments>(arguments)...);
    }

private:
    QPointer<QObject> m_context;
    Function m_function;
};
