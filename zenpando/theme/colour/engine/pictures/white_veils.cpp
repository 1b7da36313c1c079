/*
 * Finds half-clear white areas and thin white lines, which can't be seen on a white page but would
 * glare on a dark one, and turns them into black that is just as faint on white. Veils keeps its
 * own copy of the picture and finds the areas when it is built; areThere decides by their share
 * whether anything is to be done, and only then does cleared look for the lines, too. A null image
 * means that the picture can stay as it is.
 */
#include "zenpando/theme/colour/engine/pictures/white_veils.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/pixel_areas.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"
#include "zenpando/theme/colour/engine/pictures/pixel_masks.h"

#include <algorithm>

namespace theme_color
{

namespace
{

constexpr int clear = 20, solid = 235; // up to and from, of 255
constexpr int unseen = 245;            // on white

// The grey value that is seen when the pixel lies on white: a grey of 200 with an alpha of 128
// gives 255 - 55 * 128 / 255 = 228.
int greyOnWhite(QRgb pixel)
{
    return 255 - (255 - qGray(pixel)) * qAlpha(pixel) / 255;
}

class Veils
{
public:
    explicit Veils(const QImage& picture)
        : m_picture(picture.convertToFormat(QImage::Format_ARGB32))
        , m_pixels(reinterpret_cast<const QRgb*>(m_picture.constBits()))
        , m_width(m_picture.width())
        , m_count(size_t(m_picture.width()) * size_t(m_picture.height()))
        , m_veils(findVeils())
    {
    }

    bool areThere() const;
    QImage cleared() const;

private:
    template<class IsMeant>
    Mask maskOf(IsMeant isMeant) const
    {
        Mask mask(m_count);
        std::transform(m_pixels, m_pixels + m_count, mask.begin(), isMeant);
        return mask;
    }
    Mask withoutNarrow(const Mask& mask, int reach) const;
    Mask findVeils() const;
    Mask findLines() const;

    // The order of these members matters: they are initialised as they are declared, m_pixels
    // points into m_picture, and findVeils reads all those before m_veils.
    QImage m_picture;
    const QRgb* m_pixels;
    int m_width;
    size_t m_count;
    Mask m_veils;
};

// Widening what is outside the mask eats away its rims, and what is left is widened again, within
// the mask only. With a reach of 1, a band two pixels wide is gone, while one of three keeps its
// middle and grows back.
Mask Veils::withoutNarrow(const Mask& mask, int reach) const
{
    Mask others(mask.size());
    std::ranges::transform(mask, others.begin(), [](char one) { return !one; });
    Mask inner = widened(others, m_width, reach);
    std::ranges::transform(inner, inner.begin(), [](char one) { return !one; });
    Mask whole = widened(inner, m_width, reach + 1); // with its soft edge
    std::ranges::transform(whole, mask, whole.begin(), [](char one, char own) { return one && own; });
    return whole;
}

// Soft edges of letters and shapes are narrower.
Mask Veils::findVeils() const
{
    return withoutNarrow(maskOf([](QRgb pixel) {
                             return qAlpha(pixel) > clear && qAlpha(pixel) < solid &&
                                    BEAUTIFYDOCUMENT::chromaOf(pixel) <= noise;
                         }),
                         1);
}

bool Veils::areThere() const
{
    constexpr double some = 0.01, most = 0.5; // of what is painted; a picture all in white was drawn for the dark
    size_t painted = 0, white = 0;
    for (size_t i = 0; i < m_count; ++i) {
        // Both shares are of painted pixels, so wide clear margins don't matter. With nothing
        // painted, 0 > 0 fails and there are no veils.
        painted += qAlpha(m_pixels[i]) > clear;
        white += m_veils[i] && greyOnWhite(m_pixels[i]) >= unseen;
    }
    return double(white) > some * double(painted) && double(white) < most * double(painted);
}

// Those on the page. On something they are seen, as white letters are.
Mask Veils::findLines() const
{
    constexpr int ofSide = 500; // one pixel to either side of its middle for so many
    const Mask white = maskOf([](QRgb pixel) { return qAlpha(pixel) > clear && greyOnWhite(pixel) >= unseen; });
    // The reach grows with the picture: 1 for up to 999 pixels on the longer side, 4 for 2000.
    // White that outlasts it is an area and no line.
    const Mask wide = withoutNarrow(white, std::max(1, std::max(m_width, m_picture.height()) / ofSide));
    const auto isNarrow = [&](size_t i) { return white[i] && !wide[i] && !m_veils[i]; };
    const BEAUTIFYDOCUMENT::PixelAreas areas = BEAUTIFYDOCUMENT::areasOf(
        m_picture.size(), [&](int one, int other) { return isNarrow(size_t(one)) == isNarrow(size_t(other)); });
    struct Area {
        int solid = 0, onPage = 0, onThings = 0;
    };
    std::vector<Area> found(areas.sizes.size());
    const auto areaOf = [&](size_t i) -> Area& { return found[size_t(areas.numbers[i])]; };
    const auto meet = [&](size_t one, size_t other) {
        if (isNarrow(one) && !isNarrow(other))
            ++(qAlpha(m_pixels[other]) <= clear || m_veils[other] ? areaOf(one).onPage : areaOf(one).onThings);
    };
    for (size_t i = 0; i < m_count; ++i) {
        areaOf(i).solid += qAlpha(m_pixels[i]) >= solid;
        // Each pair of neighbours is met once from either side, as either of them may be the
        // narrow one. Veils count as page, since they are going to be cleared as well.
        for (const size_t before : {size_t(1), size_t(m_width)})
            if (i >= before)
                meet(i, i - before), meet(i - before, i);
    }
    Mask lines(m_count);
    for (size_t i = 0; i < m_count; ++i) {
        const Area& area = areaOf(i);
        // A line has to touch the page more often than other things, and more than a quarter of it
        // has to be solid: of 40 pixels at least 11. Mere soft edges of something else are so left
        // alone.
        lines[i] = isNarrow(i) && area.onPage > area.onThings && 4 * area.solid > areas.sizes[size_t(areas.numbers[i])];
    }
    return lines;
}

QImage Veils::cleared() const
{
    const Mask lines = findLines();
    QImage art = m_picture.copy();
    auto* pixels = reinterpret_cast<QRgb*>(art.bits());
    // Black with an alpha of 255 minus the seen grey looks the same on white: 228 becomes an alpha
    // of 27, and pure white becomes wholly clear. On a dark ground it no longer shines.
    for (size_t i = 0; i < m_count; ++i)
        if (m_veils[i] || lines[i])
            pixels[i] = qRgba(0, 0, 0, 255 - greyOnWhite(pixels[i]));
    return art;
}

} // namespace

QImage withoutWhiteVeils(const QImage& picture)
{
    if (picture.isNull())
        return {};
    const Veils veils(picture);
    return veils.areThere() ? veils.cleared() : QImage();
}

} // namespace theme_color
