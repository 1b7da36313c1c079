// A few bytes may unpack to a picture that takes a second and hundreds of megabytes. While a page is painted, its
// pictures together may have only so many more pixels than their bytes account for; further ones are left out, whether
// they were unpacked before or not. Photos and screenshots hardly count.
// Shadows, glows and soft edges are smoothed on layers as large as they reach: together these may cover the page only
// so many times, and further shapes are painted without.
#pragma once

#include <QByteArray>
#include <QSet>
#include <QSize>

namespace ovpt
{

class PixelAllowance
{
public:
    explicit PixelAllowance(const QSizeF& page); // in pixels; for this thread, as long as it lives
    ~PixelAllowance();
    PixelAllowance(const PixelAllowance&) = delete;

    // Always, where there is no allowance.
    static bool admits(const QByteArray& picture, const QSize& size);
    static bool admitsEffects(double pixels);

private:
    PixelAllowance* m_outer;
    qint64 m_left;
    double m_leftForEffects;
    QSet<QByteArray> m_admitted;
};

} // namespace ovpt
