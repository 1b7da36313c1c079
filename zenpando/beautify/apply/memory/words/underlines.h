// Lines that were drawn exactly as long as the heading above them. They go on ending with its words.
#pragma once

#include <QHash>

class _Slide;

class Underlines
{
public:
    explicit Underlines(_Slide& slide);
    void keep(_Slide& slide) const; // inside the caller's step

private:
    QHash<int, int> m_headings; // by their lines
};
