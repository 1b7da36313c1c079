/*
 * Measures how much of a slide's words can be seen, by painting its shapes small and without
 * letters. Each line of text is marked in one flat colour right after its own shape, so what is
 * left of that colour at the end has had nothing painted over it. Words over words don't show on
 * such a sheet and are worked out from the lines' rectangles. SeenContent sums this up by a
 * paragraph's words, so that a state before a change can be compared with one after it;
 * coveredFooters uses the same sheet for footers.
 */
#include "zenpando/beautify/apply/memory/words/seencontent.h"

#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/pixelallowance.h"
#include "host/drawing/shapepainter.h"
#include "host/text/textlayout.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double twipsPerPoint = 20;
constexpr ushort firstOfEastAsian = 0x2E80;
constexpr double muchOfWords = 0.12; // the feet of their letters
constexpr double half = 0.5;

// Only what covers what: where a text stands there is one flat colour, until something is painted over it.
class Sheet
{
public:
    // At 0.25 pixels to a point, a page of 960 by 540 points takes 240 by 135 pixels. One pixel
    // each way is the least, as a painter can't work on an empty image.
    explicit Sheet(const QSizeF& page)
        : m_image((page * scale).toSize().expandedTo({1, 1}), QImage::Format_RGB32)
    {
        m_image.fill(Qt::white);
    }

    void add(Shape& shape)
    {
        const ovpt::PixelAllowance allowance(m_image.size());
        QPainter painter(&m_image);
        painter.scale(scale / twipsPerPoint, scale / twipsPerPoint);
        drawing::paintShape(painter, drawing::DefaultRenderModel(shape.drawing()),
                            {.page = &shape.page(), .paintsText = false});
    }

    // Has to follow the paint of the shape that holds the words, or its fill would wipe out the
    // mark.
    void mark(const QPolygonF& area)
    {
        QPainter painter(&m_image);
        painter.scale(scale, scale);
        painter.setPen(Qt::NoPen);
        painter.setBrush(QColor::fromRgb(ink));
        painter.drawPolygon(area);
    }

    // Looks at the box around the area, cut to the page. What lies off the page doesn't lower the
    // share, but an area with no pixel on it gives 0.
    double markedShareOf(const QPolygonF& area) const
    {
        const QRect pixels = QTransform::fromScale(scale, scale).map(area).boundingRect().toRect() & m_image.rect();
        int marked = 0;
        for (int y = pixels.top(); y <= pixels.bottom(); ++y)
            for (int x = pixels.left(); x <= pixels.right(); ++x) {
                const QRgb now = m_image.pixel(x, y);
                // White paper differs from the ink by 255, in green alone, and so just misses the
                // limit of 250. Under a half-clear white veil the difference is about 128, and the
                // words still count as seen.
                marked += std::abs(qRed(now) - qRed(ink)) + std::abs(qGreen(now) - qGreen(ink)) +
                              std::abs(qBlue(now) - qBlue(ink)) <
                          alike;
            }
        return pixels.isEmpty() ? 0 : double(marked) / (double(pixels.width()) * pixels.height());
    }

private:
    static constexpr double scale = 0.25;
    static constexpr QRgb ink = 0xFFFF00FF;
    static constexpr int alike = 250; // a veil covers nothing

    QImage m_image;
};

// A line of text.
struct Place {
    const Shape* shape;
    QPolygonF area; // points
    // With blanks simplified, as the key under which its lines are summed up. The positions in
    // letters count in the text before that.
    QString paragraph;
    text::TextSpan letters; // of the paragraph
};

void addLines(std::vector<Place>& places, const drawing::AbstractShape& leaf)
{
    const text::TextBody& body = *leaf.textBody();
    const text::TextLayout& layout = body.layout();
    const QTransform toPage = shapeToPage(leaf);
    const QString letters = body.text();
    for (const text::TextSpan& line : linesWithWords(body)) {
        // Chinese letters fill their line.
        const bool isFull = std::ranges::any_of(letters.mid(line.start, line.length),
                                                [](QChar letter) { return letter.unicode() >= firstOfEastAsian; });
        const double airAbove = isFull ? 0.09 : 0.2, airBelow = isFull ? 0.08 : 0.12;
        QRectF area = layout.rectangle(line.start, line.length);
        area.adjust(0, airAbove * area.height(), 0, -airBelow * area.height());
        const text::TextSpan paragraph = body.paragraph(body.paragraphAt(line.start));
        places.push_back({&leaf.api(),
                          toPage.map(QPolygonF(area)),
                          letters.mid(paragraph.start, paragraph.length).simplified(),
                          {line.start - paragraph.start, line.length}});
    }
}

// Call it before the leaf's own lines are added: places then holds just the lines collected
// earlier, which are those it can hide.
void coverPlaces(Sheet& sheet, const std::vector<Place>& places, drawing::AbstractShape& leaf)
{
    // A shadow may fall outside the shape, so the test reaches this much further on each side.
    constexpr double shadow = 20; // points
    const QRectF reach = rectTwipsToPoints(drawing::CalcOutRect(leaf)).adjusted(-shadow, -shadow, shadow, shadow);
    if (std::ranges::any_of(places, [&](const Place& one) { return one.area.boundingRect().intersects(reach); }))
        sheet.add(leaf.api()); // all else covers nothing
}

bool isFooter(const Shape& shape)
{
    return placeholder::isHeaderOrFooter(PlaceholderKind(shape.placeholderKind()));
}

// A letter for an ornament, with words over it.
bool isInitial(const Place& one, const Place& other)
{
    constexpr double farHigher = 4;
    return one.paragraph.size() == 1 &&
           one.area.boundingRect().height() > farHigher * other.area.boundingRect().height();
}

struct Crossed {
    double share = 0; // of a line's width lies under or over words of another shape
    double depth = 0; // of its height, at the most
};

Crossed crossedPart(const Place& line, const std::vector<Place>& lines)
{
    constexpr double leastDepth = 0.12; // of the lower line
    const QRectF area = line.area.boundingRect();
    Crossed crossed;
    for (const Place& other : lines) {
        const QRectF common = other.area.boundingRect() & area;
        // Lines that merely touch don't count: with heights of 20 and 30, more than 2.4 must be
        // shared. An empty rectangle intersects nothing in Qt, so the divisions below don't meet a
        // zero.
        if (other.shape != line.shape && !isInitial(line, other) && !isInitial(other, line) &&
            common.height() > leastDepth * std::min(area.height(), other.area.boundingRect().height())) {
            crossed.share = std::min(1.0, crossed.share + common.width() / area.width());
            crossed.depth = std::max(crossed.depth, common.height() / area.height());
        }
    }
    return crossed;
}

} // namespace

SeenContent::SeenContent(_Slide& slide)
{
    Sheet sheet(slide.size());
    std::vector<Place> places;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        if (!isShown(leaf->api()) || isFooter(leaf->api()))
            continue;
        const size_t first = places.size();
        // First the shape, then its words: the fill hides what lies behind it but not its own
        // lines.
        coverPlaces(sheet, places, *leaf);
        if (leaf->hasText())
            addLines(places, *leaf);
        for (size_t i = first; i < places.size(); ++i)
            sheet.mark(places[i].area);
    }
    const QRectF page({}, slide.size());
    // This has to wait for the last shape, which may still cover the first line.
    for (const Place& place : places) {
        const QRectF area = place.area.boundingRect();
        // The sheet ends at the page's edge, so the part beyond is taken off here. A line half off
        // the page and otherwise clear has 0.5 seen.
        const double onPage =
            area.isEmpty() ? 0 : (area & page).width() * (area & page).height() / (area.width() * area.height());
        const double seen = onPage * sheet.markedShareOf(place.area);
        Words& words = m_paragraphs[place.paragraph];
        // A rough count of letters that doesn't depend on their size: a line of 200 by 20 weighs
        // 10, so a short last line counts for less than a full one.
        const double letters = area.height() > 0 ? area.width() / area.height() : 0;
        words.letters += letters;
        const Crossed crossed = crossedPart(place, places);
        // With 0.8 seen and 0.25 of the width crossed, lost is 1 - 0.8 * 0.75 = 0.4. Where the
        // crossing is no deeper than half the line, hidden takes only the 0.2 that is covered.
        const double lost = 1 - seen * (1 - crossed.share);
        words.lost += letters * lost;
        words.hidden += letters * (crossed.depth > half ? lost : 1 - seen);
        // Paragraphs with the same words share one entry, so the list only grows and their losses
        // add up letter by letter.
        words.lostLetters.resize(
            std::max(words.lostLetters.size(), size_t(place.letters.start + place.letters.length)));
        for (int i = 0; i < place.letters.length; ++i)
            words.lostLetters[size_t(place.letters.start + i)] += lost;
    }
}

// Lines that were parted may be one now, and the other way round.
const SeenContent::Words* SeenContent::find(const QString& paragraph) const
{
    if (const auto same = m_paragraphs.constFind(paragraph); same != m_paragraphs.constEnd())
        return &*same;
    // Without an exact match, the first key in the hash's order that contains the words or lies
    // within them will do.
    const auto alike = std::find_if(m_paragraphs.keyBegin(), m_paragraphs.keyEnd(), [&](const QString& other) {
        return other.contains(paragraph) || paragraph.contains(other);
    });
    return alike == m_paragraphs.keyEnd() ? nullptr : &*m_paragraphs.constFind(*alike);
}

// A line of a long paragraph is only a small share of it.
bool SeenContent::losesLine(const Words& before, const Words& now)
{
    constexpr double mostOfLetter = 0.2;
    constexpr int fewest = 4;
    int lost = 0;
    // Letters are compared by position. If a line of 60 letters in a paragraph of 600 gets
    // covered, the whole share rises by only about 0.1, under muchOfWords, but 60 letters are far
    // more than the fewest.
    for (size_t i = 0; i < std::min(before.lostLetters.size(), now.lostLetters.size()); ++i)
        lost += now.lostLetters[i] > before.lostLetters[i] + mostOfLetter;
    return lost >= fewest;
}

QSet<QString> SeenContent::wordsLostIn(const SeenContent& now) const
{
    QSet<QString> lost;
    for (auto words = m_paragraphs.begin(); words != m_paragraphs.end(); ++words) {
        const Words* present = now.find(words.key());
        // Dividing by at least 1 keeps a paragraph without any area from dividing by zero.
        const double before = words->lost / std::max(1.0, words->letters);
        // A paragraph that is still found is lost if its unseen share grew by more than 0.12, say
        // from 0.1 to 0.25, or if a line of it went. One that isn't found must have been well seen
        // before and have more than three characters, so a missing "07" passes.
        if (present
                ? present->lost / std::max(1.0, present->letters) > before + muchOfWords || losesLine(*words, *present)
                : words.key().size() > 3 &&
                      before < muchOfWords) // numbers of a design may take the place of typed ones
            lost.insert(words.key());
    }
    return lost;
}

QSet<QString> SeenContent::hiddenWords(double leastShare) const
{
    QSet<QString> hidden;
    for (auto words = m_paragraphs.begin(); words != m_paragraphs.end(); ++words)
        if (words->letters > 0 && words->hidden > leastShare * words->letters)
            hidden.insert(words.key());
    return hidden;
}

// Footers are marked but not painted, so they don't cover each other. As places holds only their
// lines, other shapes are painted just where they come near a footer collected earlier.
std::vector<Shape*> coveredFooters(_Slide& slide)
{
    Sheet sheet(slide.size());
    std::vector<Place> places;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        if (!isShown(leaf->api()))
            continue;
        if (!isFooter(leaf->api())) {
            coverPlaces(sheet, places, *leaf);
        } else if (leaf->hasText()) {
            const size_t first = places.size();
            addLines(places, *leaf);
            for (size_t i = first; i < places.size(); ++i)
                sheet.mark(places[i].area);
        }
    }
    std::vector<Shape*> covered;
    // A line wholly off the page has a share of 0 and counts as covered too. A footer is listed
    // once for each covered line.
    for (const Place& place : places)
        if (sheet.markedShareOf(place.area) < half)
            covered.push_back(const_cast<Shape*>(place.shape));
    return covered;
}
