/*
 * Keeps one list for the whole program; equal texts stand in it once per object, and each
 * destructor takes out one.
 */
#include "host/base/openwork.h"

namespace
{
QStringList& open()
{
    static QStringList work;
    return work;
}
} // namespace

OpenWork::OpenWork(const QString& what)
    : m_what(what)
{
    open().append(what);
}

OpenWork::~OpenWork()
{
    open().removeOne(m_what);
}

QStringList OpenWork::all()
{
    return open();
}
