// From an uploaded slide and a design to the finished slide and its picture. What the painter finds overflowing is set
// once more, then refused.
#pragma once

#include "service/composing/workpiece/workpiece.h"

struct Order : SlideOrder {
    QByteArray slide;
    int pictureWidth = 960;
};

struct Work : Outcome {
    QByteArray file;
    QImage picture;
};

class Studio
{
public:
    Studio(const Designs& designs, Painters& painters);

    // `done` is called once, in a later turn of the event loop.
    void compose(const Order& order, std::function<void(const Work&)> done);

private:
    class Job;

    const Designs& m_designs;
    Painters& m_painters;
    // The offers for one slide come in a row. By the digest of what was painted.
    QCache<QByteArray, PaintedSlide> m_paintedSlides{16};
    Findings m_findings;
};
