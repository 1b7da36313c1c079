// What the design of a template could lie on or take away while it lets everything stand: words below its bands,
// photos below its panels, and what the user has drawn to say something.
#pragma once

#include <QByteArray>
#include <QHash>
#include <QSet>
#include <QString>

class _Slide;

class ShownThings
{
public:
    explicit ShownThings(_Slide& slide);

    bool holdAllOf(const ShownThings& former) const;

private:
    QSet<QString> m_hiddenWords;
    QSet<QString> m_cutWords;            // a part of them, such as by the edge of the page, is enough
    QHash<QByteArray, double> m_covered; // shares of photos, by their files; of copies together
    int m_pointers = 0;                  // the user's own
};
