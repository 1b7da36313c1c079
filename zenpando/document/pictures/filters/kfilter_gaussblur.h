#pragma once

#include "zenpando/document/pictures/filters/kfilter_base.h"

#include <functional>
#include <vector>

// Blurs plain pixels, first along the rows and then across. Beyond the edge the last pixel goes on.
class CGaussBlurFilter
{
public:
    void setSigma(double sigma); // in pixels
    void reset();                // as without a sigma
    int radius() const { return int(m_kernel.size()) - 1; }

    void setThreadCount(int count) { m_threads = count; } // it gives the same with any number
    void setProgress(std::function<void(int total, int done)> progress) { m_progress = std::move(progress); }

    // Both buffers have the rows of a QImage. Only the part is written, and there never the fourth byte of a pixel.
    // False without a sigma, or for other depths than 8, 24 and 32 bits.
    bool apply(const uchar* source, uchar* target, const QSize& size, const QRect& part, int bitsPerPixel) const;

private:
    std::vector<double> m_kernel; // weights by the distance
    int m_threads = 1;
    std::function<void(int total, int done)> m_progress;
};

class KFilter_GaussBlur : public KFilter_Base
{
public:
    explicit KFilter_GaussBlur(double blur) // half of sigma; 0 changes nothing
        : m_blur(blur)
    {
    }

    HRESULT apply(QImage& image, const QRect& rect) override;
    int threadCount() const override { return 1; } // its rows depend on each other: it makes its own bands

private:
    double m_blur;
};
