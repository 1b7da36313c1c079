/*
 * Gathers what belongs to a cover's title: the text that weighs most, lines and thin rules stacked
 * above and below it, a painted stroke behind it, a numeral beside it, and the edge that they
 * share. findTitle starts m_parts anew with the title alone, and the other steps measure from that
 * title, so it has to succeed first. addLines extends the list at its two ends, from the top down;
 * findCompanions appends out of that order, so it belongs after addLines. findEdge weighs the text
 * parts and needs the lines to be there already.
 */
#include "service/composing/tidying/covers/coverletters.h"

#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/reading/texts/points.h"

// Such as "Part 2" on a panel of its own, above a title that is nearly as large.
bool CoverLetters::isLabel(int shape) const
{
    constexpr double nearly = 0.65;
    constexpr int longest = 12;
    const auto isOnPanel = [&](int text) { return at(text).isPainted || m_drawing.liesOnPanel(text); };
    return at(shape).hasText() && !isSign(at(shape).text()) && isOnPanel(shape) &&
           widthOf(at(shape).text()) <= longest &&
           std::any_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int other) {
               // The label itself never passes as the other text, as it is on a panel. A label of
               // size 40 needs a text larger than 26 that begins below it.
               return m_drawing.isPlainText(other) && !isOnPanel(other) &&
                      at(other).size() > nearly * at(shape).size() &&
                      m_drawing.letters[other].top() > m_drawing.shownBox(shape).bottom();
           });
}

bool CoverLetters::findTitle()
{
    constexpr double nearly = 0.9; // then the upper one
    int title = -1;
    m_isBelowLabel = std::any_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int one) { return isLabel(one); });
    for (const int shape : qAsConst(m_drawing.body)) {
        if (!at(shape).hasText() || at(shape).isHidden || isSign(at(shape).text()) || m_drawing.isBackdrop(shape) ||
            isLabel(shape))
            continue;
        // Against a best weight of 100, a text higher up wins with more than 90, any other only
        // with more than 111.
        const bool isAbove = title >= 0 && m_drawing.letters[shape].top() < m_drawing.letters[title].top();
        if (title < 0 ||
            m_drawing.weightAsTitle(shape) > (isAbove ? nearly : 1 / nearly) * m_drawing.weightAsTitle(title))
            title = shape;
    }
    // Tested after the choice: where the heaviest text isn't plain, the search fails and doesn't
    // fall back to a lighter one. m_parts is left as it was.
    if (title < 0 || !m_drawing.isPlainText(title))
        return false;
    m_parts = {{title, Kind::Text, m_drawing.letters[title], at(title).size()}};
    return true;
}

// A sign or lines at its sides or another text in its row, to which it belongs.
bool CoverLetters::hasNeighbour(int shape) const
{
    const double near = 26 * m_scale;
    const QRectF& letters = m_drawing.letters[shape];
    const QRectF before(letters.left() - near, letters.top(), near, letters.height());
    const double pixel = m_page.height() / m_art.height(); // each other row is looked at
    const auto hasArt = [&](const QRectF& area) {
        return std::max(groundIn(area, {}).edge, groundIn(area.translated(0, pixel), {}).edge) >= art;
    };
    // Art counts only on both sides at once, and only if the title's own ground has none; on a
    // patterned ground each text would seem to have neighbours.
    if (!hasArt(title().former) && hasArt(before) && hasArt(before.translated(letters.width() + near, 0)))
        return true;
    for (int other = 0; other < m_drawing.content.shapes.size(); ++other) {
        const QRectF box = m_drawing.shownBox(other);
        // A box that holds 0.8 or more of the letters is what they stand on, not a neighbour.
        // Texts in the row count at any distance, other shapes only when nearer than 26 points.
        if (other != shape && m_drawing.isSeen(other) && !m_drawing.isLine(other) &&
            sharedHeight(box, letters) > 0.4 * std::min(box.height(), letters.height()) &&
            shareIn(letters, box) < 0.8 &&
            (at(other).hasText() ? !isSign(at(other).text())
                                 : std::max(box.left() - letters.right(), letters.left() - box.right()) < near))
            return true;
    }
    return false;
}

// A thin line without dots or the like at its ends.
bool CoverLetters::isFreeRule(int shape) const
{
    const double thin = 5 * m_scale;
    const QRectF box = m_drawing.shownBox(shape);
    if (at(shape).hasText() || at(shape).group >= 0 || box.height() > thin || box.width() < 4 * thin)
        return false;
    // Both boxes are grown, because a line's box may have no height, and an empty QRectF
    // intersects nothing.
    for (int other = 0; other < m_drawing.content.shapes.size(); ++other)
        if (other != shape && m_drawing.isSeen(other) && !at(other).hasText() &&
            m_drawing.shownBox(other).height() < 4 * thin &&
            grown(m_drawing.shownBox(other), 1).intersects(grown(box, 1)))
            return false;
    return true;
}

void CoverLetters::addLines(bool below, double farthest)
{
    // Each round measures from the part added last, so a chain of lines may reach further than
    // `farthest`, which limits a single gap, in title sizes.
    for (;;) {
        const Part& last = below ? m_parts.last() : m_parts.first();
        int next = -1;
        double nearest = farthest * title().size;
        for (int shape = 0; shape < m_drawing.content.shapes.size(); ++shape) {
            const QRectF box = m_drawing.shownBox(shape);
            const double gap = below ? box.top() - last.former.bottom() : last.former.top() - box.bottom();
            const bool isKnown = std::any_of(m_parts.begin(), m_parts.end(), [&](auto& p) { return p.shape == shape; });
            // Boxes may overlap a little: below a part 50 high, the next may begin up to 15 above
            // its bottom.
            if (isKnown || !m_drawing.isSeen(shape) || gap > nearest || gap < -0.3 * last.former.height() ||
                box.left() > title().former.right() || box.right() < title().former.left())
                continue;
            next = shape;
            nearest = gap;
        }
        if (next < 0)
            return;
        const QRectF box = m_drawing.shownBox(next);
        const bool isRule = isFreeRule(next);
        const bool isLine =
            m_drawing.isPlainText(next) && !hasNeighbour(next) && !isSign(at(next).text()); // some have a badge
        // The nearest shape ends the search if it doesn't fit. It isn't skipped, so nothing beyond
        // a picture or badge is taken.
        if (!m_drawing.body.contains(next) || !(isRule || isLine))
            return;
        const Part part{next, isRule ? Kind::Rule : Kind::Text, box, isRule ? 0 : at(next).size()};
        if (below)
            m_parts.append(part);
        else
            m_parts.prepend(part);
        // A part put in front moves the title one place on.
        m_title += !below;
    }
}

// A stroke of the brush behind the title; its number beside it.
void CoverLetters::findCompanions()
{
    constexpr double largestNumber = 2.5; // of the title's size
    // Copied, since m_parts grows in the loop.
    const QRectF letters = title().former;
    const double size = title().size;
    for (const int shape : qAsConst(m_drawing.body)) {
        const SlideShape& one = at(shape);
        const QRectF box = m_drawing.shownBox(shape);
        const bool isStroke = one.kind == SlideShape::Kind::Text && one.isPainted && !one.hasText() && !one.isHidden &&
                              one.group < 0 && box.height() < letters.height() &&
                              box.height() > 0.15 * letters.height() && box.intersects(letters) &&
                              box.width() > 0.7 * letters.width() && box.width() < 1.4 * letters.width();
        // Negative where the two overlap sideways, which also keeps the title from becoming its
        // own number.
        const double apart = std::max(box.left() - letters.right(), letters.left() - box.right());
        if (isStroke)
            m_parts += {shape, Kind::Behind, box};
        else if (m_drawing.isPlainText(shape) && isNumeral(one.text()) && one.size() < largestNumber * size &&
                 apart > 0 && apart < 1.5 * size && sharedHeight(box, letters) > 0.5 * letters.height())
            m_parts += {shape, Kind::Beside, box, one.size()};
    }
}

void CoverLetters::findEdge()
{
    constexpr double nearlyOneWidth = 0.01; // of the page
    const QRectF letters = title().former;
    const QString align = m_drawing.alignmentOnCover(title().shape);
    m_edge = align == "ctr" ? Edge::Middle : align == "r" ? Edge::Right : Edge::Left;
    double atLeft = 0, atMiddle = 0, atRight = 0;
    const auto apart = [&](double one, double other) { // one that stands elsewhere says nothing about the rest
        // The cap keeps one distant line from outweighing several that are in line.
        return std::min(std::abs(one - other), farOff * m_page.width());
    };
    for (const Part& part : qAsConst(m_parts))
        if (part.kind == Kind::Text) {
            atLeft += apart(part.former.left(), letters.left());
            atMiddle += apart(part.former.center().x(), letters.center().x());
            atRight += apart(part.former.right(), letters.right());
        }
    (m_edge == Edge::Middle  ? atMiddle
     : m_edge == Edge::Right ? atRight
                             : atLeft) -= nearlyOneWidth * m_page.width(); // such lines stand alike at all edges
    const bool isInMiddle = std::abs(letters.center().x() - m_page.center().x()) < nearMiddle * m_page.width();
    if (isInMiddle && !(align == "l" && atLeft < atMiddle)) // others are as wide by chance
        m_edge = Edge::Middle;
    else if (atLeft + atMiddle + atRight > 0)
        m_edge = atLeft <= std::min(atMiddle, atRight) ? Edge::Left : atMiddle <= atRight ? Edge::Middle : Edge::Right;
}
