#include "host/drawing/pixelallowance.h"

#include <algorithm>
#include <utility>

namespace ovpt
{

namespace
{

constexpr qint64 pixelsOfByte = 40;
constexpr qint64 mostExcess = 150'000'000;

thread_local PixelAllowance* current = nullptr;

} // namespace

PixelAllowance::PixelAllowance()
    : m_outer(std::exchange(current, this))
    , m_left(mostExcess)
{
}

PixelAllowance::~PixelAllowance()
{
    current = m_outer;
}

qint64 PixelAllowance::excessOf(const QSize& size, qint64 bytes)
{
    return std::max<qint64>(0, qint64(size.width()) * size.height() - bytes * pixelsOfByte);
}

bool PixelAllowance::admits(const void* picture, qint64 excess)
{
    if (!current || excess == 0 || current->m_admitted.contains(picture))
        return true;
    if (excess > current->m_left)
        return false;
    current->m_left -= excess;
    current->m_admitted.insert(picture);
    return true;
}

} // namespace ovpt
