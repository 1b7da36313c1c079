/*
 * Finds the white letters on plain coloured boxes in the former drawing and paints them into the
 * recoloured one. Boxes sorts the pixels once, when it is built: areas of one colour that are
 * large, broad and dark enough are boxes, the rest falls into connected parts, and each part
 * learns which box surrounds it. keepWhiteLetters then asks for the box around every pixel and
 * mixes white into that box's present colour. Both images are read as one run of QRgb, so they
 * need 32 bits a pixel and the same size.
 */
#include "zenpando/theme/colour/engine/pictures/white_letters.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/pixel_areas.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"

#include "host/drawing/contrast.h"

#include <algorithm>
#include <optional>

using BEAUTIFYDOCUMENT::differenceBetween;

namespace theme_color
{

namespace
{

constexpr QRgb white = 0xFFFFFFFF;

QRgb mixed(QRgb one, QRgb other, double ofOther)
{
    const auto between = [&](int from, int to) { return int(from + (to - from) * ofOther); };
    return qRgb(between(qRed(one), qRed(other)), between(qGreen(one), qGreen(other)),
                between(qBlue(one), qBlue(other)));
}

// How far a pixel is on the way from the box's colour to white, from 0 to 1. With channel sums of
// 265 for the box and 515 for the pixel it is 250 / 500 = 0.5, a soft edge. The lower limit of 1
// avoids a division by zero for a white box.
double whitenessOf(QRgb pixel, QRgb box)
{
    const auto lightness = [](QRgb color) { return qRed(color) + qGreen(color) + qBlue(color); };
    return std::clamp(double(lightness(pixel) - lightness(box)) / std::max(1, lightness(white) - lightness(box)), 0.0,
                      1.0);
}

// What lies between the boxes, in parts, and what each of these hangs together with.
class Boxes
{
public:
    explicit Boxes(const QImage& drawing);

    // The pixel by which its colour is known; none for what isn't within a single, larger one, or bears other colours.
    std::optional<int> around(int pixel) const;

private:
    static constexpr int none = -1, several = -2;
    int boxAt(int pixel) const;
    void meet(int pixel, int box);
    bool findBoxes(const QRgb* pixels, const QSize& size); // whose letters could be white
    void findNeighbours(const QSize& size);
    void dropColored(const QRgb* pixels);

    BEAUTIFYDOCUMENT::PixelAreas m_plain; // of one colour
    std::vector<int> m_first;             // pixels of these; none where they are no box
    BEAUTIFYDOCUMENT::PixelAreas m_parts;
    std::vector<int> m_around; // by parts
};

Boxes::Boxes(const QImage& drawing)
{
    const auto* pixels = reinterpret_cast<const QRgb*>(drawing.constBits());
    m_plain = BEAUTIFYDOCUMENT::areasOf(
        drawing.size(), [&](int one, int other) { return differenceBetween(pixels[one], pixels[other]) <= noise; });
    // The order matters: parts are told apart by boxAt, which needs m_first, and the neighbours
    // need the parts. Without a box m_around stays empty, by which around() knows that there is
    // nothing to find.
    if (!findBoxes(pixels, drawing.size()))
        return;
    m_parts = BEAUTIFYDOCUMENT::areasOf(drawing.size(), [&](int one, int other) { return boxAt(one) == boxAt(other); });
    findNeighbours(drawing.size());
    dropColored(pixels);
}

// Lines may hang together, too, and enclose white fields.
bool Boxes::findBoxes(const QRgb* pixels, const QSize& size)
{
    constexpr int smallest = 400, wide = 3; // pixels; to each side
    constexpr double mostly = 0.5;
    const int width = size.width(), count = width * size.height();
    std::vector<int> inside(m_plain.sizes.size());
    m_first.assign(m_plain.sizes.size(), none);
    // The first and last three rows are left out because the pixels three rows above and below are
    // read.
    for (int i = wide * width; i < count - wide * width; ++i) {
        const auto area = size_t(m_plain.numbers[size_t(i)]);
        const auto isSame = [&](int way) {
            return m_plain.numbers[size_t(i + way)] == int(area) &&
                   differenceBetween(pixels[i + way], pixels[i]) <= noise;
        };
        if (m_plain.sizes[area] < smallest || !isSame(-wide) || !isSame(wide) || !isSame(-wide * width) ||
            !isSame(wide * width))
            continue;
        // Counts pixels that have their own colour three pixels away in all four directions. A
        // lone square of 20 x 20 has 14 x 14 = 196 of them, less than half of 400, and is no box;
        // one of 30 x 30 has 576 of 900 and can be one. Thin nets of lines fail here, however
        // large they are.
        ++inside[area];
        // Lies well inside the area, so it shows the box's colour without soft edges. It stands
        // for the box from here on.
        if (m_first[area] == none)
            m_first[area] = i;
    }
    bool hasBoxes = false;
    for (size_t area = 0; area < inside.size(); ++area)
        if (inside[area] < mostly * m_plain.sizes[area] || m_first[area] == none ||
            drawing::contrast(white, pixels[m_first[area]]) < drawing::visibleContrast)
            m_first[area] = none;
        else
            hasBoxes = true;
    return hasBoxes;
}

void Boxes::findNeighbours(const QSize& size)
{
    m_around.assign(m_parts.sizes.size(), none);
    const int width = size.width(), count = width * size.height();
    for (int i = 0; i < count; ++i) {
        if (boxAt(i) != none)
            continue;
        const int x = i % width;
        // What touches the picture's border isn't enclosed. Leaving here also keeps the four
        // neighbours below within the picture.
        if (x == 0 || x == width - 1 || i < width || i >= count - width) {
            meet(i, several);
            continue;
        }
        for (const int beside : {i - 1, i + 1, i - width, i + width})
            meet(i, boxAt(beside));
    }
}

int Boxes::boxAt(int pixel) const
{
    const int area = m_plain.numbers[size_t(pixel)];
    return m_first[size_t(area)] == none ? none : area;
}

void Boxes::meet(int pixel, int box)
{
    int& around = m_around[size_t(m_parts.numbers[size_t(pixel)])];
    // Goes from none to one box and from there to several, and never back: a part between two
    // boxes belongs to neither, in whatever order its pixels come.
    if (box != none)
        around = around == none || around == box ? box : several;
}

// A white card with black words on it is no letter, nor is a rivet that is darker than its plate.
void Boxes::dropColored(const QRgb* pixels)
{
    constexpr double few = 0.2;
    constexpr int ofEdges = 100; // soft ones have colours, too, but pale ones
    constexpr int darker = 24;
    // The soft edge of a white letter lies between the box's colour and white, so the pixel is
    // compared with that mixture at its own whiteness. Far from it, or clearly darker than the
    // box, it is of another colour.
    const auto isColored = [](QRgb pixel, QRgb box) {
        return qGray(pixel) < qGray(box) - darker ||
               differenceBetween(pixel, mixed(box, white, whitenessOf(pixel, box))) > ofEdges;
    };
    std::vector<int> colored(m_parts.sizes.size());
    for (int i = 0; i < int(m_parts.numbers.size()); ++i)
        if (const std::optional<int> box = around(i); box && isColored(pixels[i], pixels[*box]))
            ++colored[size_t(m_parts.numbers[size_t(i)])];
    // Only after all pixels are counted, since around() reads what is changed here. A part with
    // more than a fifth of such pixels is given up as a whole.
    for (size_t part = 0; part < colored.size(); ++part)
        if (colored[part] > few * m_parts.sizes[part])
            m_around[part] = several;
}

std::optional<int> Boxes::around(int pixel) const
{
    if (m_around.empty())
        return {};
    const auto part = size_t(m_parts.numbers[size_t(pixel)]);
    const int box = boxAt(pixel) == none ? m_around[part] : none;
    // Both none and several are negative, so one comparison rules them out. A part as large as its
    // box or larger is more likely a field within a frame than a letter.
    return box >= 0 && m_parts.sizes[part] < m_plain.sizes[size_t(box)] ? std::optional(m_first[size_t(box)])
                                                                        : std::nullopt;
}

} // namespace

void keepWhiteLetters(const QImage& drawing, QImage& turned, QRgb ground)
{
    const auto* former = reinterpret_cast<const QRgb*>(drawing.constBits());
    auto* present = reinterpret_cast<QRgb*>(turned.bits());
    const Boxes boxes(drawing);
    const int count = drawing.width() * drawing.height();
    for (int i = 0; i < count; ++i) {
        const std::optional<int> box = boxes.around(i);
        if (!box)
            continue;
        // The box's pixel is never written in this loop, because around() gives nothing for pixels
        // of boxes. So its colour is the same for the first letter and the last.
        const QRgb seen = drawing::blended(present[*box], ground);
        // Where the ground is read at least as well on the box, the letter is left as it is and
        // the ground can show through.
        if (drawing::contrast(white, seen) > drawing::contrast(ground, seen))
            present[i] = mixed(seen, white, whitenessOf(former[i], former[*box]));
    }
}

} // namespace theme_color
