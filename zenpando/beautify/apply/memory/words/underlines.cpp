/*
 * Keeps thin lines in step with the heading they were drawn for. The constructor measures a slide
 * before a change and notes, by shape id, lines as long as a one-line heading and lines between
 * two baselines of a longer text. Afterwards keep measures the same texts with the same helpers,
 * then sets the width of the former and the top of the latter. As ids are held rather than shapes,
 * a line or heading that is gone by then is skipped.
 */
#include "zenpando/beautify/apply/memory/words/underlines.h"

#include "zenpando/beautify/apply/memory/words/own_letters.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"

#include <QFontMetricsF>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double seen = 2; // points

bool isLine(const Shape& shape)
{
    constexpr double thickest = 6, slim = 10; // points, times as long as thick
    const QRectF frame = shape.frame();
    return isShown(shape) && !shape.drawing().hasText() && !shape.drawing().isPicture() && shape.rotation() == 0 &&
           frame.height() <= thickest && frame.width() > slim * frame.height();
}

bool isBelow(const QRectF& line, const QRectF& words)
{
    // Words from 100 to 140 take a line whose top lies between 120 and 164. Null words never
    // match, as no top is both above and below 0.
    constexpr double furthest = 0.6; // of the heading's height
    return line.top() > words.center().y() && line.top() < words.bottom() + furthest * words.height();
}

// Null for more than one line.
QRectF wordsOf(const Shape& text)
{
    const bool isHeading = isShown(text) && text.drawing().hasText() && text.rotation() == 0 &&
                           text.textFrame().textRange().lineCount() == 1;
    return isHeading ? shapeWordBounds(text) : QRectF();
}

// On the page, of a text with several lines.
std::vector<double> baselinesOf(const Shape& text)
{
    constexpr int size = 200;
    if (!isShown(text) || !text.drawing().hasText() || text.rotation() != 0 || text.textFrame().orientation() != 1)
        return {};
    const text::TextBody& body = *text.drawing().textBody();
    const std::vector<text::TextSpan> lines = linesWithWords(body);
    if (lines.size() < 2)
        return {};
    // The descent as a share of the font size, so that one measurement serves lines of different
    // sizes. With a share of 0.25, a line in 40 points has its baseline 10 above its bottom.
    const double descent = QFontMetricsF(latinFaceOf(text, size)).descent() / size;
    const QTransform toPage = shapeToPage(text.drawing());
    std::vector<double> baselines;
    for (const text::TextSpan& line : lines)
        baselines.push_back(toPage.mapRect(body.layout().rectangle(line.start, line.length)).bottom() -
                            descent * text.textFrame().textRange().characters(line.start, 1).font().size());
    return baselines;
}

} // namespace

Underlines::Underlines(_Slide& slide)
{
    constexpr double exactly = 0.02; // of its length
    const ShapeRange shapes = slide.shapes().range();
    for (const Shape* line : shapes) {
        if (!isLine(*line))
            continue;
        const QRectF frame = line->frame();
        const double most = exactly * frame.width();
        const auto heading = std::ranges::find_if(shapes, [&](const Shape* text) {
            const QRectF words = wordsOf(*text);
            return isBelow(frame, words) && std::abs(frame.left() - words.left()) < most &&
                   std::abs(frame.right() - words.right()) < most;
        });
        if (heading != shapes.end())
            m_headings.insert(line->id(), (*heading)->id());
        for (const Shape* text : shapes) {
            if (!text->frame().contains(frame.center()))
                continue;
            const std::vector<double> baselines = baselinesOf(*text);
            const double place = frame.center().y();
            // With baselines at 100 and 160, a line from above 98 to below 130 belongs to the
            // upper one; further down it is left out. Adding 1 to the index, not taking 1 from the
            // size, keeps an empty list from wrapping around.
            for (size_t upper = 0; upper + 1 < baselines.size(); ++upper)
                if (place > baselines[upper] - seen && place < (baselines[upper] + baselines[upper + 1]) / 2)
                    m_between.insert(line->id(), {text->id(), upper, place - baselines[upper]});
        }
    }
}

void Underlines::keep(_Slide& slide) const
{
    constexpr double same = 8; // points
    for (auto one = m_headings.begin(); one != m_headings.end(); ++one) {
        Shape* line = slide.shapes().findById(one.key());
        const Shape* heading = slide.shapes().findById(one.value());
        const QRectF words = line && heading ? wordsOf(*heading) : QRectF();
        // The test for empty words comes first, as line may be null only then. A line that has
        // left its heading's start by more than 8 points, or still ends within 2 of the words, is
        // left alone.
        if (words.isEmpty() || !isBelow(line->frame(), words) || std::abs(line->left() - words.left()) > same ||
            std::abs(line->frame().right() - words.right()) < seen)
            continue;
        line->setWidth(float(words.right() - line->left()));
    }
    for (auto one = m_between.begin(); one != m_between.end(); ++one) {
        Shape* line = slide.shapes().findById(one.key());
        const Shape* heading = slide.shapes().findById(one->heading);
        const std::vector<double> baselines = line && heading ? baselinesOf(*heading) : std::vector<double>();
        // Also true for the empty list of a missing shape, so line isn't null below. A heading
        // that now has too few lines ends here, too.
        if (one->upper + 1 >= baselines.size())
            continue;
        // Positive when the line has come too close to the upper baseline or above it. It is only
        // ever moved down, by more than 2 points and less than half the gap between the baselines.
        const double way = baselines[one->upper] + one->distance - line->frame().center().y();
        if (way > seen && way < (baselines[one->upper + 1] - baselines[one->upper]) / 2)
            line->setTop(line->top() + float(way));
    }
}
