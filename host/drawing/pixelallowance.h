// A few bytes may unpack to a picture that takes a second and hundreds of megabytes. While a page is painted, its
// pictures together may have only so many more pixels than their bytes account for; further ones are left out, whether
// they were unpacked before or not. Photos and screenshots hardly count.
#pragma once

#include <QSize>

#include <set>

namespace ovpt
{

class PixelAllowance
{
public:
    PixelAllowance(); // for this thread, as long as it lives
    ~PixelAllowance();
    PixelAllowance(const PixelAllowance&) = delete;

    static qint64 excessOf(const QSize& size, qint64 bytes);
    static bool admits(const void* picture, qint64 excess); // always, where there is no allowance

private:
    PixelAllowance* m_outer;
    qint64 m_left;
    std::set<const void*> m_admitted;
};

} // namespace ovpt
