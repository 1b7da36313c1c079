// Lines that were drawn exactly as long as the heading above them. They go on ending with its words. Those between the
// lines of a heading stay as close below the upper one, rather than run through its letters.
#pragma once

#include <QHash>

class _Slide;

class Underlines
{
public:
    explicit Underlines(_Slide& slide);
    void keep(_Slide& slide) const; // inside the caller's step

private:
    struct Between {
        int heading;
        size_t upper;    // line of it
        double distance; // from its baseline, points
    };
    QHash<int, int> m_headings; // by their lines
    QHash<int, Between> m_between;
};
