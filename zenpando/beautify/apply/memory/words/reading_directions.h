// Designs are made for languages that read from the left. Paragraphs that read from the right go on doing so.
#pragma once

#include <QHash>
#include <QString>

class _Slide;

class ReadingDirections
{
public:
    explicit ReadingDirections(_Slide& slide); // as it is before the change

    bool areFromTheRight() const; // most words, which begin at that side

    enum class Side { Former, Right };                        // that they begin at
    void keep(_Slide& slide, Side side = Side::Former) const; // inside the caller's step

private:
    QHash<QString, int>::const_iterator formerOf(const QString& words) const;

    QHash<QString, int> m_fromTheRight; // by their words, and how they are aligned
    int m_letters = 0;                  // more of those that read from the right
};
