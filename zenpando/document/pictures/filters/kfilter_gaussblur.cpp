#include "zenpando/document/pictures/filters/kfilter_gaussblur.h"

#include "zenpando/document/pictures/filters/bands.h"

#include <algorithm>
#include <cmath>

namespace
{

struct Pass {
    const std::vector<double>& kernel;
    const uchar* source;
    uchar* target;
    QSize size;
    int stride; // bytes of a row
    int bytesPerPixel;
    bool isHorizontal;
};

void blurRows(const Pass& pass, int firstRow, int endRow, int firstColumn, int endColumn)
{
    const int radius = int(pass.kernel.size()) - 1;
    const int channels = std::min(pass.bytesPerPixel, 3);
    const int last = (pass.isHorizontal ? pass.size.width() : pass.size.height()) - 1;
    const int step = pass.isHorizontal ? pass.bytesPerPixel : pass.stride;
    for (int y = firstRow; y < endRow; ++y) {
        for (int x = firstColumn; x < endColumn; ++x) {
            const uchar* line =
                pass.source + (pass.isHorizontal ? qint64(y) * pass.stride : qint64(x) * pass.bytesPerPixel);
            const int centre = pass.isHorizontal ? x : y;
            double sums[3] = {};
            for (int k = -radius; k <= radius; ++k) {
                const uchar* pixel = line + qint64(std::clamp(centre + k, 0, last)) * step;
                const double weight = pass.kernel[std::abs(k)];
                for (int channel = 0; channel < channels; ++channel)
                    sums[channel] += weight * pixel[channel];
            }
            uchar* pixel = pass.target + qint64(y) * pass.stride + qint64(x) * pass.bytesPerPixel;
            for (int channel = 0; channel < channels; ++channel)
                pixel[channel] = uchar(sums[channel]);
        }
    }
}

} // namespace

void CGaussBlurFilter::setSigma(double sigma)
{
    const int radius = std::max(1, int(sigma * 3 + 0.5));
    m_kernel.resize(radius + 1);
    double sum = 0;
    for (int i = 0; i <= radius; ++i) {
        m_kernel[i] = std::exp(i * (-0.5 / (sigma * sigma)) * i);
        sum += m_kernel[i] * (i == 0 ? 1 : 2);
    }
    for (double& weight : m_kernel)
        weight *= 1 / sum;
}

void CGaussBlurFilter::reset()
{
    m_kernel.clear();
}

bool CGaussBlurFilter::apply(const uchar* source, uchar* target, const QSize& size, const QRect& part,
                             int bitsPerPixel) const
{
    if (!source || !target || m_kernel.empty() || (bitsPerPixel != 8 && bitsPerPixel != 24 && bitsPerPixel != 32))
        return false;
    const QRect inside = part & QRect(QPoint(), size);
    if (inside.isEmpty())
        return true;
    const int stride = (size.width() * bitsPerPixel + 31) / 32 * 4;
    std::vector<uchar> between(size_t(stride) * size.height());

    Pass pass{m_kernel, source, between.data(), size, stride, bitsPerPixel / 8, true};
    const auto blur = [&](int first, int end) { blurRows(pass, first, end, inside.left(), inside.right() + 1); };
    const int first = std::max(0, inside.top() - radius());
    const int end = std::min(size.height(), inside.bottom() + 1 + radius());
    forEachBand(first, end - first, m_threads, blur);
    if (m_progress)
        m_progress(100, 50);

    pass.source = between.data();
    pass.target = target;
    pass.isHorizontal = false;
    forEachBand(inside.top(), inside.height(), m_threads, blur);
    if (m_progress)
        m_progress(100, 100);
    return true;
}

HRESULT KFilter_GaussBlur::apply(QImage& image, const QRect& rect)
{
    constexpr int bitsPerPixel = 32;
    if (!(m_blur > 0) || image.depth() != bitsPerPixel)
        return S_OK;
    CGaussBlurFilter blur;
    blur.setSigma(2 * m_blur);
    blur.setThreadCount(chosenThreads());
    const QImage source = image.copy();
    blur.apply(source.constBits(), image.bits(), image.size(), rect, bitsPerPixel);
    return S_OK;
}
