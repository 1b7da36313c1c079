/*
 * Finds marks drawn into a background picture and gives each with its own picture, its place in
 * shares of the ground and the colour around it. The constructor of Ground scales the picture down
 * and splits its pixels into ink and ground; marks then frames the ink, sifts, joins and widens
 * the frames, and cuts them out. Measuring is done on the small image and cutting on the whole
 * one, with shares leading from one to the other. marksInGround looks on large areas first, then
 * on small panels if nothing was found, and keeps the answer by the digest of the ground.
 */
#include "zenpando/beautify/apply/memory/logos/groundmarks.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/pixel_areas.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"

#include "host/drawing/contrast.h"

#include <QCache>

#include <algorithm>
#include <array>
#include <memory>
#include <numeric>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Limits given in pixels of m_image, such as the reach from letter to letter, hold for this width.
// Another width would need others.
constexpr int seenWidth = 640; // in which all is measured

// The constructor settles m_ink, m_lines and m_smallPanels, and the public methods only read them.
// A pixel has the index y * width + x throughout, which works on the raw data because RGB32 has
// four bytes a pixel and so no padding between the rows.
class Ground
{
public:
    enum Panels { Large, Small };

    // Small panels hide the marks on them unless they count as ground. Then only such marks are found.
    Ground(const QImage& whole, Panels panels)
        : m_panels(panels)
        , m_whole(whole)
        , m_image(whole.scaledToWidth(seenWidth, Qt::SmoothTransformation).convertToFormat(QImage::Format_RGB32))
        , m_pixels(reinterpret_cast<const QRgb*>(m_image.constBits()))
        , m_ink(size_t(m_image.width()) * size_t(m_image.height()))
        , m_lines(m_ink.size())
        , m_smallPanels(m_ink.size())
    {
        // Comes after all vectors have their size, as it writes to them by index.
        findInk();
    }

    // Several rings or drawings that go on beyond the page. Those that don't are like them.
    bool hasOrnaments() const
    {
        // An area goes on beyond the page once it touches the outermost row or column of pixels.
        // Two such areas with strokes are enough.
        const QRect inside = m_image.rect().adjusted(1, 1, -1, -1);
        return !isPhoto() && std::ranges::count_if(inkAreas(), [&](const QRect& area) {
                                 return shareOfAll(area) >= smallestMark && !inside.contains(area) && hasStrokes(area);
                             }) > 1;
    }

    std::vector<GroundMark> marks() const
    {
        // With a fourth mark none is given at all, not the first three.
        constexpr size_t most = 3;
        std::vector<GroundMark> marks;
        if (isPhoto())
            return marks;
        std::vector<QRect> areas = inkAreas();
        // The full list is kept, since the filter and the widening below must also see neighbours
        // that are no marks themselves.
        const std::vector<QRect> ink = areas;
        std::erase_if(areas, [&](const QRect& area) { return !isMark(area) || isPartOfDrawing(area, ink); });
        joinLines(areas);
        // Widening comes after joining and may take a frame to the edge of the page or past the
        // largest share. Then isMark refuses it below, and it is lifted off with its glow instead
        // of being cut out.
        for (QRect& area : areas)
            area = withTipsInLines(wholeNameAround(area, ink));
        for (const QRect& area : areas)
            if (std::ranges::none_of(areas, [&](const QRect& other) { return other != area && other.contains(area); }))
                marks.push_back({isMark(area) ? cutOut(area) : liftOff(area), shareOf(area), colorAround(area)});
        return marks.size() > most ? std::vector<GroundMark>() : marks;
    }

private:
    bool isPhoto() const // or a pattern
    {
        // On a ground of 640 by 360 more than 69120 pixels of ink make a photo. Lines already
        // erased count as flat.
        constexpr double leastFlat = 0.7;
        return double(std::ranges::count(m_ink, false)) < leastFlat * double(m_ink.size());
    }

    // What lies between two grounds is one, too: first small panels, then the soft lines along all.
    void addPanelsBetween(const PixelAreas& flat, std::vector<bool>& isGround) const
    {
        constexpr int reach = 2;
        constexpr double smallestPanel = 0.0005; // of all
        const int width = m_image.width();
        // The first round takes panels from 0.05% of all, about 115 pixels at 640 by 360. The
        // second takes any size and already sees those panels as ground.
        for (const double smallest : {smallestPanel * double(m_ink.size()), 0.0}) {
            std::vector<int> beside(isGround.size(), -1);
            std::vector<bool> isBetween(isGround.size());
            for (int y = 0; y < m_image.height(); ++y)
                for (int x = 0; x < width; ++x) {
                    const size_t area = size_t(flat.numbers[size_t(y * width + x)]);
                    if (isGround[area] || isBetween[area] || flat.sizes[area] < smallest)
                        continue;
                    const QRect around = QRect(x - reach, y - reach, 2 * reach + 1, 2 * reach + 1) & m_image.rect();
                    for (int row = around.top(); row <= around.bottom(); ++row)
                        for (int column = around.left(); column <= around.right(); ++column)
                            if (const int other = flat.numbers[size_t(row * width + column)]; isGround[size_t(other)]) {
                                // beside holds the ground last met near this area. If it meets 4,
                                // 4 and then 7, it lies between two grounds; if it meets only 4,
                                // it stays ink.
                                isBetween[area] = isBetween[area] || (beside[area] >= 0 && beside[area] != other);
                                beside[area] = other;
                            }
                }
            // Written only after the whole round, so that the outcome does not hang on the order
            // in which the pixels were visited.
            for (size_t area = 0; area < isGround.size(); ++area)
                isGround[area] = isGround[area] || isBetween[area];
        }
    }

    // How far the ink goes on both ways.
    int extentOf(int at, int step, int most) const
    {
        // The pixel itself counts as one. Counting stops at most + 1, which is enough to know that
        // the ink is thicker than that.
        int extent = 1;
        for (const int way : {-step, step})
            for (int next = at + way; extent <= most && next >= 0 && next < int(m_ink.size()) && m_ink[size_t(next)];
                 next += way)
                ++extent;
        return extent;
    }

    // Lines across, with the curves that they end in and their soft edges. What is clearly thicker only stands on them.
    void eraseLines()
    {
        constexpr int softEdge = 40, edge = 2;
        constexpr double longestRun = 0.4; // of the width
        const int width = m_image.width(), height = m_image.height();
        std::vector<int> onLines;
        int thickest = 0;
        for (auto row = m_ink.begin(); row != m_ink.end(); row += width)
            for (auto start = row; start != row + width;) {
                const auto end = std::find(start, row + width, false);
                // At the width of 640 a run must be longer than 256 pixels to be a line.
                if (double(end - start) > longestRun * width) {
                    std::vector<int> heights;
                    for (int at = int(start - m_ink.begin()); at < end - m_ink.begin(); ++at) {
                        onLines.push_back(at);
                        heights.push_back(extentOf(at, width, height));
                    }
                    const auto middle = heights.begin() + std::ptrdiff_t(heights.size() / 2);
                    std::nth_element(heights.begin(), middle, heights.end());
                    thickest = std::max(thickest, 2 * *middle);
                }
                start = std::find(end, row + width, true);
            }
        if (onLines.empty())
            return;
        // Thin in one direction is enough, so a curve still counts where it turns upright. All is
        // measured before the erasing below changes m_ink.
        std::vector<bool> thin(m_ink.size());
        for (int at = 0; at < int(m_ink.size()); ++at)
            thin[size_t(at)] = m_ink[size_t(at)] &&
                               (extentOf(at, width, thickest) <= thickest || extentOf(at, 1, thickest) <= thickest);
        // Soft steps of colour lead from a line into its curves and edges. A harder step, as to a
        // thin letter of another colour, ends the stroke.
        const PixelAreas strokes = areasOf(m_image.size(), [&](int one, int other) {
            return thin[size_t(one)] && thin[size_t(other)] &&
                   differenceBetween(m_pixels[one], m_pixels[other]) <= softEdge;
        });
        std::vector<bool> isLine(strokes.sizes.size());
        // Where something thick crosses the run its pixels are not thin, so they make no line of
        // what they belong to.
        for (const int at : onLines)
            isLine[size_t(strokes.numbers[size_t(at)])] = thin[size_t(at)];
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                if (!isLine[size_t(strokes.numbers[size_t(y * width + x)])])
                    continue;
                // Two pixels around go as well, but only thin ones, so a thick mark on the line
                // keeps its ink. m_lines remembers what was taken, for withTipsInLines and
                // clearGrounds.
                const QRect around = QRect(x - edge, y - edge, 2 * edge + 1, 2 * edge + 1) & m_image.rect();
                for (int row = around.top(); row <= around.bottom(); ++row)
                    for (int at = row * width + around.left(); at <= row * width + around.right(); ++at)
                        if (thin[size_t(at)]) {
                            m_ink[size_t(at)] = false;
                            m_lines[size_t(at)] = true;
                        }
            }
    }

    // A thin tip that lies on a line went with it: there the line looks otherwise than further along.
    QRect withTipsInLines(const QRect& area) const
    {
        const int width = m_image.width();
        QRect whole = area;
        for (const int way : {-1, 1}) {
            // The column one mark height away shows how the line looks without the mark. With the
            // right edge at 100 and a height of 30 it is 130; if columns 101 to 108 differ from
            // it, the frame grows to 108.
            const int edge = way < 0 ? area.left() : area.right(), further = edge + way * area.height();
            const auto isCovered = [&](int x) {
                for (int y = area.top(); y <= area.bottom(); ++y)
                    if (m_lines[size_t(y * width + x)] && m_lines[size_t(y * width + further)] &&
                        differenceBetween(pixel(x, y), pixel(further, y)) > strokeEdge)
                        return true;
                return false;
            };
            int next = edge + way;
            // The bounds are checked first because isCovered reads the further column. If every
            // column up to it differs, no end of a tip was found and the frame stays as it is.
            while (further >= 0 && further < width && next != further && isCovered(next))
                next += way;
            if (next != further)
                whole |= QRect(next - way, area.top(), 1, 1);
        }
        return whole;
    }

    // All that is no large area of one colour, or of one that changes slowly, nor a line across.
    void findInk()
    {
        // Pixels are compared pair by pair and not with one colour for the whole area, so a
        // gradient may go far as long as each step is at most 8.
        constexpr int alike = 8;
        constexpr double smallestFlat = 0.02; // of the ground
        const int width = m_image.width();
        const PixelAreas flat = areasOf(m_image.size(), [this](int one, int other) {
            return differenceBetween(m_pixels[one], m_pixels[other]) <= alike;
        });
        std::vector<bool> isGround(flat.sizes.size());
        for (size_t i = 0; i < m_ink.size(); ++i) {
            const int x = int(i) % width, y = int(i) / width;
            const size_t area = size_t(flat.numbers[i]);
            const bool isAtEdge = x == 0 || y == 0 || x == width - 1 || y == m_image.height() - 1;
            // At 640 by 360 the limit is 4608 pixels. With small panels, whatever touches the edge
            // is ground too, however small, and gives addPanelsBetween more to start from.
            if (flat.sizes[area] >= smallestFlat * double(m_ink.size()) || (m_panels == Small && isAtEdge))
                isGround[area] = true;
        }
        if (m_panels == Small)
            addPanelsBetween(flat, isGround);
        for (size_t i = 0; i < m_ink.size(); ++i) {
            const size_t area = size_t(flat.numbers[i]);
            m_ink[i] = !isGround[area];
            // With large panels this stays false everywhere, as all ground there reaches the
            // limit.
            m_smallPanels[i] = isGround[area] && flat.sizes[area] < smallestFlat * double(m_ink.size());
        }
        eraseLines();
    }

    // The colour that each piece of ink stands on, on the whole.
    std::vector<QRgb> groundsOf(const PixelAreas& pieces) const
    {
        struct Sum {
            int red = 0, green = 0, blue = 0, count = 0;
        };
        std::vector<Sum> sums(pieces.sizes.size());
        const int width = m_image.width(), count = int(m_ink.size());
        // A ground pixel gives its colour once for each ink pixel it touches, so it may count up
        // to four times.
        for (int at = 0; at < count; ++at)
            for (const int next : {at - width, at - 1, at + 1, at + width})
                if (!m_ink[size_t(at)] && next >= 0 && next < count && m_ink[size_t(next)]) {
                    Sum& sum = sums[size_t(pieces.numbers[size_t(next)])];
                    sum = {sum.red + qRed(m_pixels[at]), sum.green + qGreen(m_pixels[at]),
                           sum.blue + qBlue(m_pixels[at]), sum.count + 1};
                }
        std::vector<QRgb> grounds(sums.size());
        std::ranges::transform(sums, grounds.begin(), [](const Sum& sum) {
            // Numbers that belong to no ink have a count of 0, which must not divide. They become
            // black, and inkAreas does not look them up.
            const int all = std::max(1, sum.count);
            return qRgb(sum.red / all, sum.green / all, sum.blue / all);
        });
        return grounds;
    }

    // Letters that stand close together on one ground are one.
    std::vector<QRect> inkAreas() const
    {
        const int width = m_image.width();
        const PixelAreas pieces =
            areasOf(m_image.size(), [this](int one, int other) { return m_ink[size_t(one)] && m_ink[size_t(other)]; });
        const std::vector<QRgb> grounds = groundsOf(pieces);
        std::vector<int> near(m_ink.size(), -1); // the piece
        for (int y = 0; y < m_image.height(); ++y)
            for (int x = 0; x < width; ++x) {
                // Ink spreads its piece 3 pixels around, but not over other ink. Letters that end
                // at column 10 and begin at 17 spread to 13 and 14 and so touch: a gap of up to 6
                // pixels joins them.
                const QRect around = QRect(x - reach, y - reach, 2 * reach + 1, 2 * reach + 1) & m_image.rect();
                for (int row = around.top(); m_ink[size_t(y * width + x)] && row <= around.bottom(); ++row)
                    for (int at = row * width + around.left(); at <= row * width + around.right(); ++at)
                        near[size_t(at)] = pieces.numbers[size_t(m_ink[size_t(at)] ? at : y * width + x)];
            }
        // Pieces whose grounds differ by more than 120 stay apart however close they are, so words
        // on a panel do not grow together with those beside it.
        const PixelAreas areas = areasOf(m_image.size(), [&](int one, int other) {
            const int piece = near[size_t(one)], next = near[size_t(other)];
            return piece >= 0 && next >= 0 &&
                   (piece == next || differenceBetween(grounds[size_t(piece)], grounds[size_t(next)]) <= otherGround);
        });
        std::vector<QRect> frames(areas.sizes.size());
        // Only the ink widens a frame, not the 3 pixels spread around it.
        for (size_t i = 0; i < m_ink.size(); ++i)
            if (m_ink[i])
                frames[size_t(areas.numbers[i])] |= QRect(int(i) % width, int(i) / width, 1, 1);
        // Numbers of areas without ink have left their frames empty.
        std::erase_if(frames, [](const QRect& frame) { return frame.isEmpty(); });
        return frames;
    }

    // An address under the name.
    void joinLines(std::vector<QRect>& marks) const
    {
        for (size_t i = 0; i < marks.size(); ++i)
            for (size_t j = 0; j < marks.size(); ++j) {
                const QRect& upper = marks[i];
                const QRect& lower = marks[j];
                // Under a name 20 pixels high the next line may begin up to 9 below its bottom. A
                // frame is not under itself, as its gap is never above 0, so i and j may be equal.
                const int gap = lower.top() - upper.bottom();
                const bool isUnder =
                    gap > 0 && 2 * gap < upper.height() && lower.left() < upper.right() && upper.left() < lower.right();
                if (isUnder && isMark(upper | lower) &&
                    differenceBetween(colorAround(upper), colorAround(lower)) <= otherGround) {
                    marks[i] |= lower;
                    marks.erase(marks.begin() + std::ptrdiff_t(j));
                    // The erase moves the frames, so the indices and both references no longer
                    // hold and the search starts anew. Each turn has one frame fewer, so it ends.
                    return joinLines(marks);
                }
            }
    }

    bool isOnSmallPanel(const QRect& area) const
    {
        constexpr int reach = 2;
        constexpr double nearlyAll = 0.9;
        int count = 0, onPanel = 0;
        // Only the ring of 2 pixels outside the frame is looked at, as inside it the ink covers
        // the panel.
        const QRect around = area.adjusted(-reach, -reach, reach, reach) & m_image.rect();
        for (int y = around.top(); y <= around.bottom(); ++y)
            for (int x = around.left(); x <= around.right(); ++x)
                if (!area.contains(x, y)) {
                    ++count;
                    onPanel += m_smallPanels[size_t(y * m_image.width() + x)];
                }
        return onPanel > nearlyAll * count;
    }

    // Measured by the frame and not by its ink, so a thin ring counts as much as a full disc.
    double shareOfAll(const QRect& area) const { return double(area.width()) * area.height() / double(m_ink.size()); }

    // It stands clear of the edges.
    bool isMark(const QRect& area) const
    {
        // At 640 by 360 a mark takes from 231 to 11520 pixels, or up to 23040 if it is more than
        // three times as high as wide.
        constexpr double largest = 0.05, largestColumn = 0.1; // of the ground
        const double share = shareOfAll(area);
        return share >= smallestMark && share <= (area.height() > 3 * area.width() ? largestColumn : largest) &&
               m_image.rect().adjusted(1, 1, -1, -1).contains(area) && (m_panels != Small || isOnSmallPanel(area)) &&
               hasStrokes(area);
    }

    // It goes on beside the area, on another ground there.
    bool isPartOfDrawing(const QRect& area, const std::vector<QRect>& ink) const
    {
        // Looks 6 pixels around for something larger that is no mark. A larger neighbour that is a
        // mark itself does no harm, so two names side by side can both stay.
        const QRect around = area.adjusted(-2 * reach, -2 * reach, 2 * reach, 2 * reach);
        return std::ranges::any_of(ink, [&](const QRect& other) {
            return other != area && other.intersects(around) && !other.contains(area) &&
                   shareOfAll(other) > shareOfAll(area) && !isMark(other);
        });
    }

    // A year stands beside a name that runs to the edge, or is lit by a glow.
    QRect wholeNameAround(const QRect& mark, const std::vector<QRect>& ink) const
    {
        constexpr double largest = 0.1; // of the ground
        // Beside a mark 20 high, a part must stand less than 20 away and overlap it by more than
        // 10 in height. What is a mark by itself is not drawn in.
        const auto isPart = [&](const QRect& other) {
            const int gap = std::max(other.left() - mark.right(), mark.left() - other.right());
            const int level = std::min(other.bottom(), mark.bottom()) - std::max(other.top(), mark.top());
            return gap > 0 && gap < mark.height() && 2 * level > mark.height() && !isMark(other) &&
                   shareOfAll(other | mark) < largest && hasStrokes(other);
        };
        const auto part = std::ranges::find_if(ink, isPart);
        // With each part the frame may grow and so reach the next one. A part once taken in has no
        // gap any more, so this comes to an end.
        return part == ink.end() ? mark : wholeNameAround(mark | *part, ink);
    }

    // More than a disc or a bar: letters have many, a long line of them the more.
    bool hasStrokes(const QRect& area) const
    {
        // A disc has two edges a row, and softened into two steps each they make 4 changes, just
        // under the limit. A frame of 60 by 20 needs more than 90 changes, one of 200 by 20 more
        // than 200.
        constexpr double fewestStrokes = 4.5, clearly = 1.5;
        const QRgb ground = colorAround(area);
        std::vector<float> contrasts;
        int changes = 0;
        for (int y = area.top(); y <= area.bottom(); ++y)
            for (int x = area.left(); x < area.right(); ++x) {
                changes += differenceBetween(pixel(x, y), pixel(x + 1, y)) > strokeEdge;
                if (m_ink[size_t(y * m_image.width() + x)])
                    contrasts.push_back(drawing::contrast(pixel(x, y), ground));
            }
        // The contrast that about a tenth of the ink reaches, so a few stray pixels do not decide.
        // Without ink this is the end of the list, and the answer below is no.
        const auto strong = contrasts.begin() + std::ptrdiff_t(contrasts.size() * 9 / 10);
        std::nth_element(contrasts.begin(), strong, contrasts.end());
        return changes > std::max(fewestStrokes * area.height(), double(area.width())) && strong != contrasts.end() &&
               *strong > clearly;
    }

    QRgb pixel(int x, int y) const { return m_pixels[y * m_image.width() + x]; }

    QRgb colorAround(const QRect& area) const { return theme_color::colorAround(m_image, area); }

    QRectF shareOf(const QRect& area) const
    {
        // One pixel more on each side keeps the soft edges, within the image. A frame from 100
        // that is 50 wide becomes 99 to 151, which on a picture 1920 wide is 297 to 453.
        const QRectF wide = QRectF(area).adjusted(-1, -1, 1, 1) & QRectF(m_image.rect());
        return {wide.left() / m_image.width(), wide.top() / m_image.height(), wide.width() / m_image.width(),
                wide.height() / m_image.height()};
    }

    // Soft edges make single pixels stronger than the letters are.
    static QRgb inkOn(QRgb ground, const QImage& cut)
    {
        constexpr double strong = 0.8;
        int furthest = 0;
        for (int y = 0; y < cut.height(); ++y)
            for (int x = 0; x < cut.width(); ++x)
                furthest = std::max(furthest, differenceBetween(cut.pixel(x, y), ground));
        std::array<qint64, 3> sum{};
        qint64 count = 0;
        // The furthest pixel itself always passes, so a cut that has pixels gives a count above 0.
        // In a cut of plain ground all pass, and the ink comes out equal to the ground.
        for (int y = 0; y < cut.height(); ++y)
            for (int x = 0; x < cut.width(); ++x)
                if (const QRgb color = cut.pixel(x, y); differenceBetween(color, ground) >= strong * furthest) {
                    sum = {sum[0] + qRed(color), sum[1] + qGreen(color), sum[2] + qBlue(color)};
                    ++count;
                }
        return qRgb(int(sum[0] / count), int(sum[1] / count), int(sum[2] / count));
    }

    // Another ground or a line may reach into the frame, and the mark's soft edges are mixed with it.
    void clearGrounds(QImage& cut, const QRect& area, QRgb ground) const
    {
        constexpr int alike = 24, softEdge = 4; // of 255, pixels
        const QRectF share = shareOf(area);
        const int width = cut.width(), height = cut.height();
        // Colours are read from this copy to the end, so pixels already written do not change what
        // is worked out for their neighbours.
        const QImage former = cut;
        const auto* colors = reinterpret_cast<const QRgb*>(former.constBits());
        std::vector<int> source(size_t(width * height), -1); // the pixel whose ground goes on here
        std::vector<int> open;
        const auto reach = [&](int at, int from) {
            // Compared with the pixel where this ground began and not with the one before, so a
            // soft edge cannot lead step by step into the ink.
            if (source[size_t(at)] < 0 && differenceBetween(colors[at], colors[from]) <= alike) {
                source[size_t(at)] = from;
                open.push_back(at);
            }
        };
        // Lines are told from what lies on them by their colours where they enter the frame.
        const auto isLine = [&](int at) {
            const int column = at % width, row = at - column;
            return std::ranges::any_of(std::array{row, row + width - 1, column, (height - 1) * width + column},
                                       [&](int end) { return differenceBetween(colors[at], colors[end]) <= alike; });
        };
        // Each pixel looks up its centre in the small image. Where no ink was seen there and the
        // colours agree, a ground begins; from these pixels it then spreads to what the small
        // image was too coarse to tell.
        for (int at = 0; at < width * height; ++at) {
            const int x = int(m_image.width() * (share.left() + share.width() * (at % width + 0.5) / width));
            const int y = int(m_image.height() * (share.top() + share.height() * (at / width + 0.5) / height));
            const size_t seen = size_t(y * m_image.width() + x);
            if (!m_ink[seen] && (m_lines[seen] ? isLine(at) : differenceBetween(colors[at], pixel(x, y)) <= alike))
                reach(at, at);
        }
        while (!open.empty()) {
            const int at = open.back(), from = source[size_t(at)];
            open.pop_back();
            // At a border the neighbour is the pixel itself, which has its source already, so
            // reach passes it over.
            for (const int next :
                 {at % width > 0 ? at - 1 : at, at % width < width - 1 ? at + 1 : at, std::max(at - width, at % width),
                  std::min(at + width, (height - 1) * width + at % width)})
                reach(next, from);
        }
        std::vector<int> beside(source.size(), -1); // the nearest ground in the row, as bands and lines run along it
        for (int row = 0; row < width * height; row += width) {
            for (int at = row, last = -1; at < row + width; ++at)
                beside[size_t(at)] = last = source[size_t(at)] < 0 ? last : at;
            // The second pass comes from the right and replaces only what is further away: for
            // pixel 5 with ground at 2 and 7 it is the 7. A row without ground keeps -1.
            for (int at = row + width - 1, last = -1; at >= row; --at) {
                last = source[size_t(at)] < 0 ? last : at;
                if (int& nearest = beside[size_t(at)]; last >= 0 && (nearest < 0 || last - at < at - nearest))
                    nearest = last;
            }
        }
        const auto onGround = [&](int at) {
            const QRgb color = colors[at];
            const int other = beside[size_t(at)];
            // Beside the mark's own ground the soft edges are already mixed with the right colour.
            if (other < 0 || differenceBetween(colors[other], ground) <= alike)
                return color;
            // The strongest ink near by that makes this colour on the ground beside.
            const int strength = differenceBetween(color, colors[other]);
            QRect near(at % width, at / width, 1, 1);
            near = near.adjusted(-softEdge, -softEdge, softEdge, softEdge) & cut.rect();
            QRgb mixed = color;
            int strongest = strength;
            bool isAtEdge = false;
            for (int y = near.top(); y <= near.bottom(); ++y)
                for (int one = y * width + near.left(); one <= y * width + near.right(); ++one) {
                    isAtEdge = isAtEdge || source[size_t(one)] >= 0;
                    const int full = differenceBetween(colors[one], colors[other]);
                    if (source[size_t(one)] >= 0 || full <= strongest)
                        continue;
                    // With a strength of 60 and a full ink of 200 the alpha is 76. If this ink at
                    // this alpha gives the pixel's colour on the ground beside, the same mix is
                    // made on the mark's ground. full is above strongest here and so never 0.
                    const QRgb ink = (colors[one] & 0xFFFFFF) | QRgb(255 * strength / full) << 24;
                    if (differenceBetween(drawing::blended(ink, colors[other]), color) <= alike) {
                        strongest = full;
                        mixed = drawing::blended(ink, ground);
                    }
                }
            // With no ground within 4 pixels it is the inside of the mark and keeps its colour.
            // Nearer to the edge, what hardly differs from the ground beside becomes ground.
            return !isAtEdge ? color : strength <= alike ? ground : mixed;
        };
        for (int at = 0; at < width * height; ++at)
            cut.setPixel(at % width, at / width, source[size_t(at)] < 0 ? onGround(at) : ground);
    }

    QImage imageOf(const QRect& area) const
    {
        // Taken from the whole picture, rounded outwards and kept within it. ARGB32 lets
        // clearGrounds read the pixels as QRgb and cutOut write alpha.
        const QRectF share = shareOf(area);
        return m_whole
            .copy(QRectF(share.left() * m_whole.width(), share.top() * m_whole.height(),
                         share.width() * m_whole.width(), share.height() * m_whole.height())
                      .toAlignedRect() &
                  m_whole.rect())
            .convertToFormat(QImage::Format_ARGB32);
    }

    // With its glow, which shines on any ground.
    drawing::PictureAtomPtr liftOff(const QRect& area) const
    {
        return drawing::PictureAtom::fromImage(theme_color::thinInksOn(colorAround(area), imageOf(area)));
    }

    // What has one colour leaves its ground behind. All else keeps it as its paper.
    drawing::PictureAtomPtr cutOut(const QRect& area) const
    {
        constexpr int mostOff = 40;
        constexpr double fewOff = 0.12; // small letters have dull edges
        QImage cut = imageOf(area);
        const QRgb ground = colorAround(area);
        // Must come before inkOn: another ground left in the frame could be the furthest colour
        // and be taken for the ink.
        clearGrounds(cut, area, ground);
        const QRgb ink = inkOn(ground, cut);
        const std::array way{qRed(ink) - qRed(ground), qGreen(ink) - qGreen(ground), qBlue(ink) - qBlue(ground)};
        const double length = std::inner_product(way.begin(), way.end(), way.begin(), 0.0);
        // Ink equal to the ground gives no direction to measure along, and the division below
        // would be by 0.
        if (length == 0)
            return drawing::PictureAtom::fromImage(cut);
        QImage alone = cut;
        int off = 0;
        for (int y = 0; y < cut.height(); ++y)
            for (int x = 0; x < cut.width(); ++x) {
                const QRgb color = cut.pixel(x, y);
                const std::array from{qRed(color) - qRed(ground), qGreen(color) - qGreen(ground),
                                      qBlue(color) - qBlue(ground)};
                // How far the pixel lies on the way from ground to ink. For black ink on white a
                // grey of 102 gives 153 / 255 = 0.6, and so an alpha of 153.
                const double strength =
                    std::clamp(std::inner_product(way.begin(), way.end(), from.begin(), 0.0) / length, 0.0, 1.0);
                const QRgb mixed = qRgb(qRed(ground) + int(strength * way[0]), qGreen(ground) + int(strength * way[1]),
                                        qBlue(ground) + int(strength * way[2]));
                // Compares the pixel with what the one ink would give at this strength. Another
                // hue lies off that way, however strong it is.
                off += differenceBetween(mixed, color) > mostOff;
                alone.setPixel(x, y, qRgba(qRed(ink), qGreen(ink), qBlue(ink), int(255 * strength)));
            }
        // In a cut of 200 by 50 fewer than 1200 pixels may be off. Otherwise the cleared cut is
        // used, opaque on its ground.
        const bool hasOneColor = off < fewOff * cut.width() * cut.height();
        return drawing::PictureAtom::fromImage(hasOneColor ? alone : cut);
    }

    static constexpr int strokeEdge = 24, otherGround = 120; // of 255
    static constexpr int reach = 3;                          // from letter to letter
    static constexpr double smallestMark = 0.001;            // of the ground

    Panels m_panels;
    QImage m_whole;
    QImage m_image;
    // Points into m_image, which must be declared before it and stay unchanged, as a change could
    // move the pixels elsewhere.
    const QRgb* m_pixels;
    std::vector<bool> m_ink;
    std::vector<bool> m_lines; // that were ink
    std::vector<bool> m_smallPanels;
};

} // namespace

// The reference leads into the cache and holds until later calls push its entry out, so whoever
// keeps the marks longer needs a copy.
const std::vector<GroundMark>& marksInGround(const drawing::PictureAtom& ground)
{
    constexpr int mostKnown = 64;
    static QCache<QByteArray, std::vector<GroundMark>> known(mostKnown); // each slide asks
    if (const std::vector<GroundMark>* marks = known.object(ground.digest()))
        return *marks;
    const QImage image = ground.image().toImage();
    auto marks = std::make_unique<std::vector<GroundMark>>();
    // A picture narrower than 320 pixels, or one with ornaments, gives an empty list, which is
    // kept like any other answer.
    if (image.width() >= seenWidth / 2 && image.height() > 1)
        if (const Ground large(image, Ground::Large); !large.hasOrnaments()) {
            *marks = large.marks();
            if (marks->empty())
                *marks = Ground(image, Ground::Small).marks();
        }
    // Taken before the release, as the cache owns the list from then on. An entry costs 1 of 64,
    // so the insert does not turn the new one away.
    const std::vector<GroundMark>& found = *marks;
    known.insert(ground.digest(), marks.release());
    return found;
}
