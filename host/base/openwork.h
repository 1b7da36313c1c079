// What is still under way: page loads, requests, transfers, applies that wait their turn. Whoever starts such work keeps
// one of these until it ends; scripts and tests go on when none is left.
#pragma once

#include <QString>
#include <QStringList>

class OpenWork
{
public:
    explicit OpenWork(const QString& what);
    ~OpenWork();
    OpenWork(const OpenWork&) = delete;
    OpenWork& operator=(const OpenWork&) = delete;

    static QStringList all();

private:
    QString m_what;
};
