/*
 * Works out how large the captions and the remark of an album become and how much room they need
 * at a given width. The constructor settles a usual size for the captions and a growth for the
 * remark; write() replaces the former while layouts are tried. Heights, places and the foot of the
 * page follow from the values written last and come through heightOf(), which remembers them. So
 * write() has to be called before measuring with other letters.
 */
#include "service/composing/rearranging/album/album_texts.h"

#include "service/package/markup.h"

// In points, on a slide of the usual size.
static constexpr double aboveCaption = 4; // below its picture
static constexpr double goodCaption = 14, largeCaption = 20, goodRemark = 18;

// True also when there are no captions.
static bool areAllCentred(const Drawing& drawing, const QVector<int>& texts)
{
    return std::all_of(texts.begin(), texts.end(), [&](int text) { return drawing.alignmentOf(text) == "ctr"; });
}

// The usual sizes are computed from the drawing, the found parts and the scale, so these members
// have to stay declared before m_captions and m_raisedRemark.
AlbumTexts::AlbumTexts(Drawing& drawing, const AlbumParts& found)
    : m_drawing(drawing)
    , m_found(found)
    , m_scale(drawing.scale)
    , m_column(drawing)
    , m_captions{usualSizeOfCaptions()}
    , m_raisedRemark(usualGrowthOfRemark())
    , m_areCentred(areAllCentred(drawing, found.captions()))
{
}

// All captions get the largest one, or a little more; where that is far from the others, the one in the middle.
double AlbumTexts::usualSizeOfCaptions() const
{
    constexpr double mostRaised = 1.4, near = 1.3;
    QVector<double> sizes;
    for (const int text : m_found.captions())
        sizes += at(text).size();
    if (sizes.isEmpty())
        return 0;
    std::sort(sizes.begin(), sizes.end());
    // At a scale of 1, sizes of 11, 11 and 12 give 12, as that is below 1.3 * 11 = 14.3; 11, 12
    // and 20 give the middle one, 12. Either then grows to 14, as 1.4 * 11 = 15.4 allows that.
    const double usual = sizes.last() < near * sizes.first() ? sizes.last() : sizes[sizes.size() / 2];
    const bool mayGrow = m_drawing.order.caution < raisesNone;
    return mayGrow ? std::max(usual, std::min(goodCaption * m_scale, mostRaised * sizes.first())) : usual;
}

double AlbumTexts::largestCaptions() const
{
    constexpr double mostRaised = 1.7;
    double largest = largeCaption * m_scale;
    for (const int text : m_found.captions())
        largest = std::min(largest, mostRaised * at(text).size());
    return largest;
}

double AlbumTexts::growthOfCaption(int text) const
{
    // Relative to the caption's own letters, so that all end at one size: for 14, one of 10 grows
    // by 1.4 and one of 14 stays.
    return m_captions.size / std::max(1.0, at(text).size());
}

double AlbumTexts::usualGrowthOfRemark() const
{
    constexpr double most = 1.3;
    const int text = m_found.remark;
    // At a scale of 1, letters of 16 grow by 1.125 to reach 18, those of 12 stop at 1.3, and those
    // of 24 stay, since a remark isn't made smaller.
    return text < 0 || text == m_found.title || m_drawing.order.caution >= raisesNone ||
                   m_drawing.order.mayNotGrow(idOf(at(text).node))
               ? 1
               : std::clamp(goodRemark * m_scale / std::max(1.0, at(text).size()), 1.0, most);
}

void AlbumTexts::write(const Captions& captions)
{
    m_captions = {captions.size, std::max(0.0, captions.narrower)};
    // The remembered heights are filed by text and width alone, so they would be wrong for letters
    // of another size.
    m_known.clear();
}

double AlbumTexts::heightBelow(int picture, double width)
{
    return m_found.pictures[picture].caption < 0 ? 0 : heightOfCaption(picture, width) + aboveCaption * m_scale;
}

QRectF AlbumTexts::placeBelow(int picture, const QRectF& above)
{
    // Centred captions give up half of the narrowing on each side, others all of it on the right,
    // which keeps their left edge in line with the picture's.
    const double start = m_areCentred ? m_captions.narrower / 2 : 0;
    return {above.left() + start, above.bottom() + aboveCaption * m_scale, above.width() - m_captions.narrower,
            heightOfCaption(picture, above.width())};
}

double AlbumTexts::footOf(const QVector<QRectF>& pictures)
{
    double foot = 0;
    for (int i = 0; i < pictures.size(); ++i)
        foot = std::max(foot, pictures[i].bottom() + heightBelow(i, pictures[i].width()));
    return foot;
}

bool AlbumTexts::areShortBelow(const QVector<QRectF>& pictures)
{
    constexpr double line = 1.25, wide = 12; // letters
    constexpr int most = 4, mostOfNarrow = 3;
    for (int i = 0; i < pictures.size(); ++i) {
        const int text = m_found.pictures[i].caption;
        if (text < 0)
            continue;
        const double width = pictures[i].width() - m_captions.narrower;
        // An estimate from the height: letters of 14 make lines of 17.5, so 52.5 is three lines.
        // Four may pass where the width is over 12 * 14 = 168, otherwise three.
        const double lines = heightOfCaption(i, pictures[i].width()) / (line * m_captions.size);
        m_column.texts = {text};
        if (lines > (width > wide * m_captions.size ? most : mostOfNarrow) ||
            m_column.leavesLoneWords(width, growthOfCaption(text)))
            return false;
    }
    return true;
}

double AlbumTexts::heightOfCaption(int picture, double width)
{
    constexpr double wider = 1.06; // than measured, large letters may run
    const int text = m_found.pictures[picture].caption;
    return heightOf(text,
                    (width - m_captions.narrower) / (m_captions.narrower > 0 ? wider * m_drawing.order.caution : 1),
                    growthOfCaption(text));
}

double AlbumTexts::heightOfRemark(double width)
{
    return heightOf(m_found.remark, width - 2 * besideRemark(), m_raisedRemark);
}

double AlbumTexts::besideRemark() const
{
    return 0.6 * m_raisedRemark * at(m_found.remark).size();
}

// Asked for again and again.
double AlbumTexts::heightOf(int text, double width, double by)
{
    constexpr double step = 4, impossible = 1e4; // points
    // Widths are rounded down to steps of 4, so 169.8 is measured as 168 and nearby widths share
    // one result. Rounding up could promise room that isn't there.
    const std::pair key(text, int(width / step));
    if (const auto known = m_known.find(key); known != m_known.end())
        return known->second;
    const double within = std::max(step, key.second * step);
    m_column.texts = {text};
    return m_known[key] = m_column.keepsWords(within, by)
                              ? std::max(m_column.heightOf(text, within, by), heightAsPainted(text, within, by))
                              : impossible;
}

// At least that: it goes by how wide the lines are on the user's slide, in whatever face they are shown there.
double AlbumTexts::heightAsPainted(int text, double width, double by) const
{
    QMap<int, double> lengths; // by paragraph
    const QVector<PaintedLine> lines = m_drawing.order.users.lines.value(idOf(at(text).node));
    for (const PaintedLine& line : lines)
        lengths[line.paragraph] += line.box.width();
    int rows = 0;
    // A paragraph 300 long that grows by 1.2 needs 360, which makes three rows at a width of 170.
    // Without known lines the sum stays 0 and the measured height decides.
    for (const double length : qAsConst(lengths))
        rows += std::max(1, int(std::ceil(by * length / width)));
    return rows * by * m_drawing.letters[text].height() / std::max(1, lines.size());
}
