/*
 * Enlarges the headings and notes of alike columns to sizes common to each kind, and moves the
 * texts so that they keep their distances. ColumnGrower takes the kinds from findColumns(), tries
 * growth for notes and headings from large to small, and keeps the sizes with the highest merit
 * among those that fit. Up to then the drawing is only read; set() writes places, growth and
 * heights into it. Measuring relies on letters and boxes as they were before, so it has to be
 * complete for a column before its first text is set.
 */
#include "service/composing/tidying/drawing.h"
#include "service/composing/tidying/letters/columns_found.h"
#include "service/matching/fitting/measure.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

namespace
{

using Level = TextColumn::Level;
using Sizes = QVector<double>; // of letters, by levels

constexpr double step = 0.03; // of their growth
constexpr double mostGrown = 1.7, leastGrown = 1.08;
constexpr double largestHeading = 30, largestNote = 26, largestEntry = 40; // points, on a slide of the usual size
constexpr double headingOfTitle = 0.85, noteOfTitle = 0.8;
constexpr double belowHeading = 0.88; // notes, which are told from it by their size
constexpr double nearly = 0.985;      // of a width: fonts differ

class ColumnGrower
{
public:
    ColumnGrower(Drawing& drawing, Heights& heights)
        : m_drawing(drawing)
        , m_heights(heights)
    {
    }

    bool run()
    {
        bool changes = false;
        for (const TextColumns& alike : findColumns(m_drawing)) {
            const Sizes sizes = sizesFor(alike);
            // Nothing fits or the gain is too small: this kind keeps its sizes, and the others
            // still get their turn.
            if (sizes.isEmpty())
                continue;
            set(alike, sizes);
            changes = true;
        }
        return changes;
    }

private:
    const SlideShape& at(int shape) const { return m_drawing.at(shape); }
    const QRectF& lettersOf(int text) const { return m_drawing.letters[text]; }
    double ownWidth(int text) const { return m_drawing.withoutInsets(text, m_drawing.boxes[text]).width(); }

    // Its words are painted, against what is measured.
    double widerOf(int text)
    {
        if (const auto known = m_wider.constFind(text); known != m_wider.constEnd())
            return *known;
        // Summed over the lines that can be matched: 110 painted against 100 measured gives 1.1,
        // and freeFor() then reckons with that much less room. Without a match it is 1.
        double painted = 0, measured = 0;
        for (const PaintedLine& line : m_drawing.order.users.lines.value(idOf(at(text).node)))
            for (const SlideLine& written : at(text).lines)
                if (const QString words = line.text.trimmed(); !words.isEmpty() && written.text.contains(words)) {
                    painted += line.box.width();
                    measured += m_measure.of(words, {written.face, {}, written.bold}).width() * written.size;
                    break;
                }
        return m_wider[text] = measured > 0 ? std::clamp(painted / measured, 0.9, 1.4) : 1;
    }

    // In letters of one point.
    double freeFor(const Level& level, const SlideLine& line, double size, double width)
    {
        // The margin grows along with the letters. A width of 180 without margin holds 15 sizes of
        // 12 points, but only 10 of 18.
        return (width - line.margin * size / std::max(1.0, line.size)) / (size * widerOf(level.text));
    }

    const Measure::Text& measured(const SlideLine& line) { return m_measure.of(line.text, {line.face, {}, line.bold}); }

    int rowsOf(const Level& level, const SlideLine& line, double size, double width)
    {
        return measured(line).linesIn(freeFor(level, line, size, width));
    }

    // As it is painted, with the distances between its lines.
    double heightOf(const TextColumn& column, int text, const Sizes& sizes)
    {
        // The painted height is scaled by rows times size: one row of 12 that becomes two of 18
        // goes from 12 to 36, three times as high. The former width is taken 1% wider, so lines
        // that just fitted still count as whole, and the new one slightly narrower.
        double former = 0, now = 0;
        for (int i = 0; i < column.levels.size(); ++i)
            if (const Level& level = column.levels[i]; level.text == text)
                for (const SlideLine& line : level.lines) {
                    former += rowsOf(level, line, level.size, 1.01 * ownWidth(text)) * level.size;
                    now += rowsOf(level, line, sizes[i], nearly * column.width) * sizes[i];
                }
        return lettersOf(text).height() * now / former;
    }

    // Where its texts begin. What has begun on one level in all columns still does.
    QVector<QVector<double>> topsOf(const TextColumns& alike, const Sizes& sizes)
    {
        const double level = 3 * m_drawing.scale;
        QVector<QVector<double>> tops;
        for (const TextColumn& column : alike) {
            tops += QVector<double>{lettersOf(column.texts.first()).top()};
            // The old gap is kept: a heading at 160 that grows from 20 to 30 high, with 8 below
            // it, puts the next text at 198.
            for (int i = 1; i < column.texts.size(); ++i)
                tops.last() += tops.last().last() + heightOf(column, column.texts[i - 1], sizes) +
                               lettersOf(column.texts[i]).top() - lettersOf(column.texts[i - 1]).bottom();
        }
        // Texts that began within 3 points of each other, at scale 1, move down to the lowest of
        // them, so a taller heading on one card lowers the notes on all.
        for (int i = 1; i < alike.first().texts.size(); ++i)
            for (int one = 0; one < alike.size(); ++one)
                for (int other = 0; other < alike.size(); ++other)
                    if (std::abs(lettersOf(alike[one].texts[i]).top() - lettersOf(alike[other].texts[i]).top()) < level)
                        tops[one][i] = std::max(tops[one][i], tops[other][i]);
        return tops;
    }

    bool fit(const TextColumns& alike, const Sizes& sizes)
    {
        constexpr double air = 0.9; // sizes of letters, to what lies below
        const QVector<QVector<double>> tops = topsOf(alike, sizes);
        for (int i = 0; i < alike.size(); ++i) {
            const TextColumn& column = alike[i];
            const int last = column.texts.last();
            const double height = heightOf(column, last, sizes), least = air * sizes.last();
            // A box needs air above and below its letters; otherwise the last text has to end
            // above the bottom of the column's room. At 16 points this air is 14.4.
            if (column.isBox ? height + 2 * least > m_drawing.boxes[last].height()
                             : tops[i].last() + height + least > column.bottom)
                return false;
            for (int level = 0; level < column.levels.size(); ++level)
                for (const SlideLine& line : column.levels[level].lines)
                    if (tears(column, level, line, sizes[level], level == 0))
                        return false;
        }
        return true;
    }

    // Headings stay in their lines, and no word breaks.
    bool tears(const TextColumn& column, int i, const SlideLine& line, double size, bool isHeading)
    {
        // A heading of one row has to stay in one, whereas notes may take more rows as long as
        // fit() finds the height.
        const Level& level = column.levels[i];
        return measured(line).widestWord() > freeFor(level, line, size, nearly * column.width) ||
               (isHeading && rowsOf(level, line, size, nearly * column.width) >
                                 rowsOf(level, line, level.size, 1.01 * ownWidth(level.text)));
    }

    // The share of paragraphs that newly end with a word alone in its line.
    double poorEnds(const TextColumns& alike, const Sizes& sizes)
    {
        constexpr double lone = 3.2; // sizes of letters
        int poor = 0, all = 0;
        for (const TextColumn& column : alike)
            for (int i = 0; i < column.levels.size(); ++i)
                for (const SlideLine& line : column.levels[i].lines) {
                    const Level& level = column.levels[i];
                    // Tried at two widths below, as a small difference between fonts may decide
                    // whether the last word drops to a new line.
                    const auto endsAlone = [&](double size, double width) {
                        const double free = freeFor(level, line, size, width);
                        return measured(line).linesIn(free) > 1 && measured(line).lastLineIn(free) < lone;
                    };
                    ++all;
                    poor += !endsAlone(level.size, 1.01 * ownWidth(level.text)) &&
                            (endsAlone(sizes[i], column.width) || endsAlone(sizes[i], nearly * column.width));
                }
        return double(poor) / std::max(1, all);
    }

    // The smallest letters first. Empty where they gain little.
    Sizes sizesFor(const TextColumns& alike)
    {
        constexpr double harmed = 0.92;
        double most = mostGrown;
        bool isHarmed = false;
        for (const TextColumn& column : alike)
            for (const int text : column.texts) {
                // Dividing takes out what the text has gained already: a limit of 1.5 with 1.2
                // behind it leaves 1.25.
                most = std::min(most, m_drawing.largestGrowthOf({text}) / (m_drawing.growth * m_drawing.raised[text]));
                isHarmed |= m_drawing.order.harmed.contains(idOf(at(text).node));
            }
        const Sizes found = sizesFor(alike, most);
        // Searched again under a lower limit: if notes went from 12 to 18, they now get 1.5 * 0.92
        // = 1.38 at most. Where that gains too little, the result is empty.
        return isHarmed && !found.isEmpty() // somewhat smaller they break elsewhere
                   ? sizesFor(alike, harmed * found.last() / sizeOf(alike, found.size() - 1))
                   : found;
    }

    Sizes sizesFor(const TextColumns& alike, double most)
    {
        constexpr double ofHeading = 0.3, ofPoorEnds = 0.4, ofFirstPoorEnd = 0.14;
        constexpr int few = 90; // Latin letters
        const Passages& title = m_drawing.order.drawing.title;
        const double headline = title.isEmpty() ? 1e3 : lineOf(m_drawing.content, title.first().parts.first()).size;
        int letters = 0;
        for (const TextColumn& column : alike)
            for (const int text : column.texts)
                letters += widthOf(at(text).text());
        // With a headline of 32 and more than 90 letters, at scale 1, headings get at most min(30,
        // 27.2) and notes min(26, 25.6).
        const double largest =
            std::min((letters > few ? largestHeading : largestEntry) * m_drawing.scale, headingOfTitle * headline);
        const double largestBelow = std::min(largestNote * m_drawing.scale, noteOfTitle * headline);
        // A heading already beyond its limit gets 1 and keeps its size.
        const double heading = sizeOf(alike, 0), mostOfHeading = std::max(1.0, largest / heading);
        Sizes best;
        double merit = 0;
        // Notes outside, headings inside, both from large to small. Ending at 0.99 instead of 1
        // lets a heading that stays as it is be tried in spite of rounding.
        for (double by = std::min(most, largestBelow / sizeOf(alike, alike.first().levels.size() - 1)); by >= 1;
             by -= step)
            for (double byOfHeading = std::min(by, mostOfHeading); byOfHeading > 0.99; byOfHeading -= step) {
                // A heading of 18 grown by 1.5 is 27, so notes end at 23.8, 88% of it. The maximum
                // below keeps a level from getting smaller than it is.
                const double limit = std::min(largestBelow, belowHeading * byOfHeading * heading);
                Sizes sizes{heading * byOfHeading};
                for (int level = 1; level < alike.first().levels.size(); ++level)
                    sizes += std::max(sizeOf(alike, level), std::min(sizeOf(alike, level) * by, limit));
                const double grown = growthOfNotes(alike, sizes);
                if (grown < leastGrown || !fit(alike, sizes))
                    continue;
                const double poor = poorEnds(alike, sizes);
                // Notes grown by 1.5 and headings by 1.2 give 0.405 + 0.3 * 0.182 = 0.46. If one
                // paragraph of four newly ends poorly, 0.14 + 0.4 * 0.25 = 0.24 is taken off, so
                // somewhat smaller letters may win.
                const double found = std::log(grown) + ofHeading * std::log(byOfHeading) -
                                     (poor > 0 ? ofFirstPoorEnd + ofPoorEnds * poor : 0);
                if (found > merit)
                    std::tie(best, merit) = std::pair(sizes, found);
                // The largest heading that fits is enough: a smaller one would also lower the
                // limit of the notes.
                break;
            }
        return best;
    }

    static double growthOfNotes(const TextColumns& alike, const Sizes& sizes)
    {
        // Weighted by the width of the words: 100 at 1.5 and 50 at 1.2 give 1.4. Headings, on
        // level 0, don't count.
        double grown = 0, letters = 0;
        for (const TextColumn& column : alike)
            for (int level = 1; level < column.levels.size(); ++level)
                for (const SlideLine& line : column.levels[level].lines) {
                    grown += widthOf(line.text) * sizes[level] / column.levels[level].size;
                    letters += widthOf(line.text);
                }
        return grown / std::max(1.0, letters);
    }

    void set(const TextColumns& alike, const Sizes& sizes)
    {
        const QVector<QVector<double>> tops = topsOf(alike, sizes);
        for (int i = 0; i < alike.size(); ++i) {
            const TextColumn& column = alike[i];
            // All places are found before one is used, as heightOf() reads the letters and boxes
            // that setting a text changes.
            QVector<QRectF> places;
            for (int j = 0; j < column.texts.size(); ++j)
                places += {column.left, tops[i][j], column.width, heightOf(column, column.texts[j], sizes)};
            for (int j = 0; j < column.texts.size(); ++j)
                set(column, column.texts[j], places[j], sizes);
        }
    }

    void set(const TextColumn& column, int text, const QRectF& place, const Sizes& sizes)
    {
        constexpr double spareForFitting = 0.15; // frames that shrink their letters never need to
        // A text may hold both a heading and its notes. With 1.2 and 1.5, `raised` is multiplied
        // by 1.2 and `raisedNotes` gets the remaining 1.25.
        double first = 0, last = 0;              // growth
        for (int i = 0; i < column.levels.size(); ++i)
            if (column.levels[i].text == text) {
                last = sizes[i] / column.levels[i].size;
                first = first > 0 ? first : last;
            }
        m_drawing.raised[text] *= first;
        m_drawing.parted.insert(text);
        if (last != first)
            m_drawing.raisedNotes.insert(text, last / first);
        if (column.isBox) {
            m_drawing.letters[text] = centredIn(lettersOf(text), {lettersOf(text).width(), place.height()});
            m_heights[idOf(at(text).node)] = m_drawing.boxes[text].height();
            return;
        }
        // The place is for the letters, so the insets are added around it, and 15% of its height
        // below as spare.
        const QRectF within = m_drawing.withoutInsets(text, place);
        const double spare = spareForFitting * place.height();
        m_drawing.boxes[text] =
            place.adjusted(place.left() - within.left(), place.top() - within.top(), place.right() - within.right(),
                           place.bottom() - within.bottom() + spare);
        // Anchored at the top, the letters stay at their place however much spare there is below.
        m_drawing.letters[text] = place;
        ::set(textBodyOf(at(text).node).child("a:bodyPr"), "anchor", "t");
        m_heights[idOf(at(text).node)] = place.height() + 0.6 * sizes.last();
    }

    Drawing& m_drawing;
    Heights& m_heights;
    Measure m_measure;
    QHash<int, double> m_wider; // by texts
};

} // namespace

bool Drawing::growColumns(Heights& heights)
{
    return ColumnGrower(*this, heights).run();
}
