/*
 * Each object becomes its thread's current allowance and puts the outer one back when it dies, so
 * nested ones must end in reverse order. The static methods charge the innermost.
 */
#include "host/drawing/pixelallowance.h"

#include <utility>

namespace ovpt
{

namespace
{

constexpr qint64 pixelsOfByte = 40;
constexpr qint64 mostExcess = 150'000'000;
constexpr double pagesOfEffects = 60;

thread_local PixelAllowance* current = nullptr;

} // namespace

PixelAllowance::PixelAllowance(const QSizeF& page)
    : m_outer(std::exchange(current, this))
    , m_left(mostExcess)
    , m_leftForEffects(page.width() * page.height() * pagesOfEffects)
{
}

PixelAllowance::~PixelAllowance()
{
    current = m_outer;
}

bool PixelAllowance::admits(const QByteArray& picture, const QSize& size)
{
    // A picture of 1000 by 1000 pixels in 10,000 bytes has 1,000,000 - 400,000 = 600,000 in
    // excess. It is charged once; repeats are free.
    const qint64 excess = qint64(size.width()) * size.height() - picture.size() * pixelsOfByte;
    if (!current || excess <= 0 || picture.isEmpty() || current->m_admitted.contains(picture))
        return true;
    if (excess > current->m_left)
        return false;
    current->m_left -= excess;
    current->m_admitted.insert(picture);
    return true;
}

bool PixelAllowance::admitsEffects(double pixels)
{
    if (!current)
        return true;
    if (pixels > current->m_leftForEffects)
        return false;
    current->m_leftForEffects -= pixels;
    return true;
}

} // namespace ovpt
