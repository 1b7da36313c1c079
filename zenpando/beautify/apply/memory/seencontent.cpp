/*
 * Measures how much of each paragraph and picture on a slide can be seen, and compares two such
 * measurements. The constructor adds the shapes to the painted ground one by one and notes the
 * colours in each one's area right after it was added. Once all are there it samples the same
 * areas again: where the colours differ, something lies on top. Shares off the page and under
 * other words are taken off too. The comparing methods treat their own object as the state before
 * and the argument as the state after.
 */
#include "zenpando/beautify/apply/memory/seencontent.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textlayout.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Text layouts are measured in twips, pages in points.
constexpr double twipsPerPoint = 20;
constexpr double muchOfPicture = 0.25;
constexpr double muchOfWords = 0.12; // the feet of their letters

// Something on the slide, with what was painted there when it was the foremost.
struct Place {
    const Shape* shape;
    QPolygonF area; // points
    std::vector<QRgb> colors;
    QString paragraph; // of a line of text
};

std::vector<QRgb> colorsAt(const SlideGrounds& grounds, const QPolygonF& area)
{
    // Both samplings of a place need the same area and number of samples, because hiddenShare
    // compares them by index.
    constexpr int samples = 60;
    return grounds.colorsBehind(area, samples);
}

// Shares of what lies on the slide have been painted over.
double hiddenShare(const Place& place, const SlideGrounds& grounds)
{
    // A sample counts as hidden when any one channel is off by more than 40, so soft shades and
    // edges don't. 15 such samples of 60 give 0.25. An area that yields no samples counts as
    // wholly hidden.
    constexpr int difference = 40;
    const std::vector<QRgb> now = colorsAt(grounds, place.area);
    int hidden = 0;
    for (size_t i = 0; i < now.size() && i < place.colors.size(); ++i)
        hidden += std::max({std::abs(qRed(now[i]) - qRed(place.colors[i])),
                            std::abs(qGreen(now[i]) - qGreen(place.colors[i])),
                            std::abs(qBlue(now[i]) - qBlue(place.colors[i]))}) > difference;
    return now.empty() ? 1 : double(hidden) / double(now.size());
}

QTransform pageFrom(const drawing::AbstractShape& shape, QRectF* frame)
{
    QTransform toPage;
    *frame = shape.frame().boundingRectangle(&toPage);
    // Qt applies the left factor first: the text moves to the corner of its frame, then takes the
    // shape's way to the page, and is turned into points last. In another order the corner, which
    // is in twips, would be added to points.
    return QTransform::fromTranslate(frame->left(), frame->top()) * toPage *
           QTransform::fromScale(1 / twipsPerPoint, 1 / twipsPerPoint);
}

void addLines(std::vector<Place>& places, const drawing::AbstractShape& leaf, const SlideGrounds& grounds)
{
    const text::TextBody& body = *leaf.textBody();
    const text::TextLayout& layout = body.layout();
    QRectF frame;
    const QTransform toPage = pageFrom(leaf, &frame);
    const QString letters = body.text();
    for (int number = 0; number < layout.lineCount(); ++number) {
        const text::TextSpan line = layout.line(number);
        // Blanks at the end don't widen the area, and lines of nothing but blanks are left out.
        const int length = letters.mid(line.start, line.length).trimmed().size();
        if (length == 0)
            continue;
        constexpr double airAbove = 0.25, airBelow = 0.2; // around the letters
        QRectF area = layout.rectangle(line.start, length);
        area.adjust(0, airAbove * area.height(), 0, -airBelow * area.height());
        // Each line carries the text of its whole paragraph, so all its lines add up under one key
        // however they are broken.
        const text::TextSpan paragraph = body.paragraph(body.paragraphAt(line.start));
        const QPolygonF onPage = toPage.map(QPolygonF(area));
        places.push_back({&leaf.api(), onPage, colorsAt(grounds, onPage),
                          letters.mid(paragraph.start, paragraph.length).simplified()});
    }
}

bool isCountedPicture(const drawing::AbstractShape& leaf, const QSizeF& page)
{
    constexpr double groundShare = 0.65; // more is the ground of the words
    // Only the part on the page counts. On a page of 960 by 540 the limit is 336960 square points:
    // a picture of 700 by 480 is counted, one of 960 by 400 is a ground.
    const QRectF frame = leaf.api().frame() & QRectF({}, page);
    return (leaf.isPicture() || leaf.hasTable() || leaf.hasChart() || leaf.hasSmartArt() || leaf.isEquation()) &&
           !frame.isEmpty() && frame.width() * frame.height() < groundShare * page.width() * page.height();
}

// How much of a line lies under or over words of another shape.
double crossedShare(const Place& line, const std::vector<Place>& lines)
{
    // Overlaps must be deeper than a fifth of the less high line: for areas 11 and 20 points high,
    // more than 2.2 points. Pictures, which have no paragraph, and lines of the same shape are
    // left out. Several lines may cross the same stretch and be summed twice, hence the limit of 1
    // at the end.
    constexpr double leastDepth = 0.2; // of the lower line
    const QRectF area = line.area.boundingRect();
    double width = 0;
    for (const Place& other : lines) {
        const QRectF common = other.area.boundingRect() & area;
        if (other.shape != line.shape && !other.paragraph.isEmpty() &&
            common.height() > leastDepth * std::min(area.height(), other.area.boundingRect().height()))
            width += common.width();
    }
    return area.width() > 0 ? std::min(1.0, width / area.width()) : 0;
}

} // namespace

SeenContent::SeenContent(_Slide& slide)
{
    SlideGrounds grounds(slide, SlideGrounds::PageAlone);
    std::vector<Place> places;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        if (!isShown(shape) || placeholder::isHeaderOrFooter(PlaceholderKind(shape.placeholderKind())))
            continue;
        // Added before its colours are read, so that these include the shape itself and later
        // differences come only from what is put over it.
        grounds.add(shape);
        if (isCountedPicture(*leaf, slide.size())) {
            const QPolygonF area(shape.frame());
            places.push_back({&shape, area, colorsAt(grounds, area), {}});
        } else if (leaf->hasText() && leaf->textBody()) {
            addLines(places, *leaf, grounds);
        }
    }
    const QRectF page({}, slide.size());
    // Runs only when all shapes are on the ground; before that, shapes further in front would be
    // missing from the comparison.
    for (const Place& place : places) {
        const QRectF area = place.area.boundingRect();
        // A picture with a quarter of its width off the page gets 0.75 here. If a fifth of its
        // samples are hidden as well, 0.75 * 0.8 = 0.6 of it is seen.
        const double onPage =
            area.isEmpty() ? 0 : (area & page).width() * (area & page).height() / (area.width() * area.height());
        const double seen = onPage * (1 - hiddenShare(place, grounds));
        if (place.paragraph.isEmpty()) {
            m_pictures.insert(place.shape->id(), seen);
            continue;
        }
        Words& words = m_paragraphs[place.paragraph];
        // Width by height is a measure of the amount of text that doesn't depend on its size: 220
        // by 11 points gives 20, and so does 440 by 22. If half of that line is seen and nothing
        // crosses it, 10 are lost. Equal paragraphs in several shapes are summed.
        const double letters = area.height() > 0 ? area.width() / area.height() : 0;
        words.letters += letters;
        words.lost += letters * (1 - seen * (1 - crossedShare(place, places)));
    }
}

// Lines that were parted may be one now, and the other way round.
const SeenContent::Words* SeenContent::find(const QString& paragraph) const
{
    if (const auto same = m_paragraphs.constFind(paragraph); same != m_paragraphs.constEnd())
        return &*same;
    // Only without an exact match is a paragraph sought that contains this one or is contained in
    // it. If several fit, the first in the hash's order is taken, and that order isn't fixed.
    const auto alike = std::find_if(m_paragraphs.keyBegin(), m_paragraphs.keyEnd(), [&](const QString& other) {
        return other.contains(paragraph) || paragraph.contains(other);
    });
    return alike == m_paragraphs.keyEnd() ? nullptr : &*m_paragraphs.constFind(*alike);
}

QSet<QString> SeenContent::wordsLostIn(const SeenContent& now) const
{
    QSet<QString> lost;
    for (auto words = m_paragraphs.begin(); words != m_paragraphs.end(); ++words) {
        const Words* present = now.find(words.key());
        // The floor of 1 avoids a division by zero. A paragraph that is still there is lost when
        // its hidden share grows by more than 0.12: from 0.05 to 0.2 it is, to 0.15 it isn't. One
        // that is gone counts only if it was nearly all in sight before and has more than three
        // characters.
        const double before = words->lost / std::max(1.0, words->letters);
        if (present ? present->lost / std::max(1.0, present->letters) > before + muchOfWords
                    : words.key().size() > 3 &&
                          before < muchOfWords) // numbers of a design may take the place of typed ones
            lost.insert(words.key());
    }
    return lost;
}

bool SeenContent::isLostIn(const SeenContent& now) const
{
    if (!wordsLostIn(now).isEmpty())
        return true;
    // A picture that is gone has the value 0, so it counts as lost only if more than a quarter of
    // it was seen before.
    for (auto picture = m_pictures.begin(); picture != m_pictures.end(); ++picture)
        if (now.m_pictures.value(picture.key()) < *picture - muchOfPicture)
            return true;
    return false;
}
