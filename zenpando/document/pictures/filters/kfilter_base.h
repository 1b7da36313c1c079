// Filters that change a picture in place. Most look at one pixel at a time; several of these in a row take one pass.
#pragma once

#include "host/base/result.h"

#include <QImage>
#include <QList>
#include <QRect>

#include <array>

class KFilter_Base
{
public:
    virtual ~KFilter_Base() = default;

    // Also pictures of other formats come out with 32 bits and opacity.
    HRESULT run(QImage& image);

    const QRect& rect() const { return m_rect; }
    void setRect(const QRect& rect) { m_rect = rect; } // null: the whole picture
    virtual int threadCount() const { return m_threads; }
    int setThreadCount(int count); // 1 to 4; answers what it took

    // What a run calls: the first and last once, the other for each band, side by side. A failure of the first ends the
    // run, but never without the last.
    virtual HRESULT beginApply(QImage&, const QRect&) { return S_OK; }
    virtual HRESULT apply(QImage& image, const QRect& rect);
    virtual HRESULT endApply(QImage&, const QRect&) { return S_OK; }

    virtual bool isPixelFilter() const { return false; }
    // From 0 to 255. A channel that becomes negative stays as it was. Only the tables count unless a filter has more to
    // say.
    virtual void filterPixel(int& alpha, int& red, int& green, int& blue) const;

protected:
    using Table = std::array<uchar, 256>;

    int chosenThreads() const { return m_threads; }

    Table m_redTable{};
    Table m_greenTable{};
    Table m_blueTable{};
    Table m_alphaTable{};

private:
    QRect m_rect;
    int m_threads = 1;
};

// Several in one pass. They stay the caller's.
class KFilter_ColorPixelCombo : public KFilter_Base
{
public:
    bool isEmpty() const { return m_filters.isEmpty(); }
    bool takes(const KFilter_Base& filter) const; // one that works on the same part in the same way
    void add(KFilter_Base& filter);
    void clear() { m_filters.clear(); }

    HRESULT beginApply(QImage& image, const QRect& rect) override;
    HRESULT endApply(QImage& image, const QRect& rect) override;
    bool isPixelFilter() const override { return true; }
    void filterPixel(int& alpha, int& red, int& green, int& blue) const override;

private:
    QList<KFilter_Base*> m_filters;
};

// A copy of the picture, in Format_ARGB32, that has gone through all of them in their order.
QImage applyImageFilters(const QImage& image, const QList<KFilter_Base*>& filters);
QImage toArgb32Image(const QImage& image);
