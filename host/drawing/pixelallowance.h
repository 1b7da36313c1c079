// A few bytes may unpack to a picture that takes a second and hundreds of megabytes. While a page is painted, its
// pictures together may have only so many more pixels than their bytes account for; further ones are left out, whether
// they were unpacked before or not. Photos and screenshots hardly count.
#pragma once

#include <QByteArray>
#include <QSet>
#include <QSize>

namespace ovpt
{

class PixelAllowance
{
public:
    PixelAllowance(); // for this thread, as long as it lives
    ~PixelAllowance();
    PixelAllowance(const PixelAllowance&) = delete;

    static bool admits(const QByteArray& picture, const QSize& size); // always, where there is no allowance

private:
    PixelAllowance* m_outer;
    qint64 m_left;
    QSet<QByteArray> m_admitted;
};

} // namespace ovpt
