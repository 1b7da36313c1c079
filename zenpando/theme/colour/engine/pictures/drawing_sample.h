// A picture on white paper, small enough to be judged quickly and large enough to show its letters.
#pragma once

#include "zenpando/theme/colour/engine/pictures/pixel_masks.h"

#include <QImage>
#include <QRect>

#include <algorithm>
#include <optional>
#include <vector>

namespace theme_color
{

int strongestChannel(QRgb pixel);

class DrawingSample
{
public:
    explicit DrawingSample(const QImage& picture);

    bool isOnWhite() const; // some lines run out of it
    bool isPhoto() const;
    bool hasSmallPhoto() const;
    bool hasSquareCode() const;
    bool isReadByCameras() const; // their bars and squares mean nothing in white on black
    int countLetters() const;
    bool isPrintedPage() const;
    bool isOfThinLines() const;
    bool isBlack() const;

private:
    QRgb at(int x, int y) const { return m_pixels[size_t(y * m_width + x)]; }
    template<class IsMeant>
    double shareOf(IsMeant isMeant) const
    {
        return double(std::ranges::count_if(m_pixels, isMeant)) / double(m_pixels.size());
    }
    template<class IsMeant>
    Mask withoutSolid(IsMeant isMeant) const; // all but its areas; lines and edges are none
    template<class IsMeant>
    double shareOfSolid(IsMeant isMeant) const
    {
        return double(std::ranges::count(withoutSolid(isMeant), 0)) / double(m_pixels.size());
    }
    std::vector<QRect> framesOfInk() const;
    bool isMostlyWhite() const;
    bool hasWhiteRim(int inset, double leastShare) const;
    int longestRowOfBars(int y) const;
    bool isDark(QPoint place) const
    {
        return QRect(0, 0, m_width, m_height).contains(place) && qGray(at(place.x(), place.y())) < 128;
    }
    int darkFrom(QPoint place, QPoint step) const;
    std::optional<QPointF> cornerOfCode(QPoint edge) const;

    static constexpr int white = 244, pale = 200, ink = 165; // the weakest channel, from and up to
    static constexpr int black = 90;                         // the strongest one

    std::vector<QRgb> m_pixels;
    int m_width;
    int m_height;
};

} // namespace theme_color
