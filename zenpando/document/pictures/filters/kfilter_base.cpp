#include "zenpando/document/pictures/filters/kfilter_base.h"

#include "zenpando/document/pictures/filters/bands.h"

#include <algorithm>

namespace
{

// Bands write side by side, so none of them may be the one that makes the picture's data its own.
QRgb* lineOf(QImage& image, int y)
{
    return reinterpret_cast<QRgb*>(const_cast<uchar*>(image.constScanLine(y)));
}

// Premultiplied colours above their opacity would shine.
void limitToAlpha(QImage& image, const QRect& rect)
{
    for (int y = rect.top(); y <= rect.bottom(); ++y) {
        QRgb* line = lineOf(image, y);
        for (int x = rect.left(); x <= rect.right(); ++x) {
            const int alpha = qAlpha(line[x]);
            line[x] = qRgba(std::min(qRed(line[x]), alpha), std::min(qGreen(line[x]), alpha),
                            std::min(qBlue(line[x]), alpha), alpha);
        }
    }
}

} // namespace

int KFilter_Base::setThreadCount(int count)
{
    constexpr int most = 4;
    return m_threads = std::clamp(count, 1, most);
}

HRESULT KFilter_Base::run(QImage& image)
{
    const QRect part = (m_rect.isEmpty() ? image.rect() : m_rect) & image.rect();
    if (part.isEmpty())
        return S_OK;
    if (image.format() != QImage::Format_ARGB32 && image.format() != QImage::Format_ARGB32_Premultiplied)
        image = toArgb32Image(image);
    image.bits();

    HRESULT code = beginApply(image, part);
    if (succeeded(code) && threadCount() == 1)
        code = apply(image, part);
    else if (succeeded(code))
        forEachBand(part.top(), part.height(), threadCount(),
                    [&](int first, int end) { apply(image, QRect(part.left(), first, part.width(), end - first)); });
    if (image.format() == QImage::Format_ARGB32_Premultiplied)
        limitToAlpha(image, part);
    endApply(image, part);
    return code;
}

HRESULT KFilter_Base::apply(QImage& image, const QRect& rect)
{
    if (!isPixelFilter())
        return E_NOTIMPL;
    for (int y = rect.top(); y <= rect.bottom(); ++y) {
        QRgb* line = lineOf(image, y);
        for (int x = rect.left(); x <= rect.right(); ++x) {
            const QRgb old = line[x];
            int alpha = qAlpha(old), red = qRed(old), green = qGreen(old), blue = qBlue(old);
            filterPixel(alpha, red, green, blue);
            line[x] = qRgba(red < 0 ? qRed(old) : red, green < 0 ? qGreen(old) : green, blue < 0 ? qBlue(old) : blue,
                            alpha < 0 ? qAlpha(old) : alpha);
        }
    }
    return S_OK;
}

void KFilter_Base::filterPixel(int& alpha, int& red, int& green, int& blue) const
{
    alpha = m_alphaTable[alpha];
    red = m_redTable[red];
    green = m_greenTable[green];
    blue = m_blueTable[blue];
}

bool KFilter_ColorPixelCombo::takes(const KFilter_Base& filter) const
{
    return filter.isPixelFilter() && (isEmpty() || (filter.rect() == rect() && filter.threadCount() == threadCount()));
}

void KFilter_ColorPixelCombo::add(KFilter_Base& filter)
{
    m_filters.append(&filter);
    setRect(filter.rect());
    setThreadCount(filter.threadCount());
}

HRESULT KFilter_ColorPixelCombo::beginApply(QImage& image, const QRect& rect)
{
    HRESULT code = S_OK;
    for (KFilter_Base* filter : qAsConst(m_filters))
        if (code = filter->beginApply(image, rect); failed(code))
            break;
    return code;
}

HRESULT KFilter_ColorPixelCombo::endApply(QImage& image, const QRect& rect)
{
    HRESULT code = S_OK;
    for (KFilter_Base* filter : qAsConst(m_filters))
        if (code = filter->endApply(image, rect); failed(code))
            break;
    return code;
}

void KFilter_ColorPixelCombo::filterPixel(int& alpha, int& red, int& green, int& blue) const
{
    for (const KFilter_Base* filter : m_filters)
        filter->filterPixel(alpha, red, green, blue);
}

QImage applyImageFilters(const QImage& image, const QList<KFilter_Base*>& filters)
{
    QImage work = toArgb32Image(image);
    KFilter_ColorPixelCombo pending;
    const auto runPending = [&] {
        if (!pending.isEmpty())
            pending.run(work);
        pending.clear();
    };
    for (KFilter_Base* filter : filters) {
        if (pending.takes(*filter)) {
            pending.add(*filter);
            continue;
        }
        runPending();
        filter->run(work);
    }
    runPending();
    return work;
}

QImage toArgb32Image(const QImage& image)
{
    return image.convertToFormat(QImage::Format_ARGB32);
}
