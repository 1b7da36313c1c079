/*
 * Takes the joined steps that findSteps() has recognised and lays them anew, with one column for
 * each step and panels behind the parts below the line or arrows. Sizes are tried from the largest
 * down. Each try leaves its heights, padding and top in members from which the placing works, so
 * the last try before it has to be a successful one. Panels are checked for all steps before the
 * first is added, and shapes move after that, so a refusal leaves them where they were.
 */
#include "service/composing/rearranging/steps/steps.h"

#include "service/composing/rearranging/rearranger.h"
#include "service/composing/rearranging/steps/steps_found.h"
#include "service/composing/tidying/panels/air.h"
#include "service/composing/tidying/pictures/column_of_texts.h"
#include "service/matching/fitting/measure.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

namespace
{

using Band = Steps::Band;

// In points, on a slide of the usual size.
constexpr double usualGap = 14, besideLetters = 12; // at most, and as shares of the way to the next step
// The shares take over where steps stand close. At a scale of 1 and a pitch of 150 points, the gap
// is 0.07 * 150 = 10.5 instead of 14 and the margin 9 instead of 12.
constexpr double shareOfGap = 0.07, shareBeside = 0.06;
constexpr double goodLetters = 24;

// Lays the same parts of all steps at one level, as large as the page allows.
class StepSetter : Rearranger
{
public:
    StepSetter(Drawing& drawing, Heights& heights, const Steps& steps)
        : Rearranger(drawing, heights)
        , m_steps(steps)
        , m_bands(steps.bands)
    {
    }

    bool run()
    {
        constexpr double least = 1, less = 0.9, step = 0.04;
        for (int i = 0; i < m_steps.count; ++i) {
            m_texts.emplace_back(m_drawing);
            for (const Band& band : m_bands)
                if (band.isWords)
                    m_texts.back().texts += band.shapes[i].first();
            for (const int text : m_texts.back().texts)
                if (m_texts.back().countsBlanks(text))
                    return false;
        }
        if (!findRoom())
            return false;
        for (double by = wanted(); by >= least; by -= step)
            if (fit(by)) {
                // A smaller size may break lines better. If texts may not grow, it starts at nine
                // tenths: 1.26 for 1.4. Where it does not fit, fit(by) has to run again, as the
                // failed call has overwritten m_levels, from which set() works.
                if (!fit(bestBelow(by, isSecond() ? std::max(least, less * by) : by, least)))
                    fit(by);
                return set();
            }
        return false;
    }

private:
    // In a band of words, by holds the growth of the band, which raisedBy() then adapts to the
    // step.
    struct Level {
        double height = 0, below = 0; // the room to the next
        double by = 1;                // of forms and signs; letters have their own
    };

    QRectF headline() const
    {
        const Passages& title = m_drawing.order.drawing.title;
        return title.isEmpty() ? QRectF() : lettersOf(title.first().parts.first().shape);
    }

    // Works out what does not depend on the size of the letters, so fit() can be repeated on it.
    bool findRoom()
    {
        const double gap = usualGap * m_scale;
        m_room = roomInLine(m_drawing, m_steps.box, headline(), gap);
        // These shapes stay, so the room ends a gap before them. Their middle is enough to tell
        // above from below, since standsAlone() has refused those that reach in among the steps.
        for (const int other : m_steps.rest) {
            const QRectF box = m_drawing.shownBox(other);
            if (box.center().y() < m_steps.box.top())
                m_room.setTop(std::max(m_room.top(), box.bottom() + gap));
            else
                m_room.setBottom(std::min(m_room.bottom(), box.top() - gap));
        }
        m_gap = std::min(gap, shareOfGap * m_steps.pitch);
        m_beside = std::min(besideLetters * m_scale, shareBeside * m_steps.pitch);
        // The gaps lie between the columns, not outside them: 880 points for 4 steps with gaps of
        // 14 make (880 - 42) / 4 = 209.5.
        m_width = (m_room.width() - (m_steps.count - 1) * m_gap) / m_steps.count;
        m_from = 0;
        // Panels begin below the last band that joins the steps: with dates, marks on a line and
        // texts, at the third. The bottom band is not looked at, so at least one lies on panels.
        for (int i = 0; i + 1 < m_bands.size(); ++i)
            if (m_bands[i].isChain || hasAxis(m_bands[i]))
                m_from = i + 1;
        return m_room.isValid() && m_width > 0;
    }

    bool hasAxis(const Band& band) const
    {
        return std::any_of(m_steps.axes.begin(), m_steps.axes.end(), [&](int axis) {
            const double level = m_drawing.boxes[axis].center().y();
            return band.box.top() < level && level < band.box.bottom();
        });
    }

    QRectF columnOf(int step) const
    {
        return {m_room.left() + step * (m_width + m_gap), m_room.top(), m_width, m_room.height()};
    }

    // At a scale of 1, letters of 16 points ask for 24 / 16 = 1.5, those of 10 for 2.4, cut to 2,
    // and those of 30 for 0.8, raised to 1. If the order keeps the letters, run() has just 1 to
    // try.
    double wanted() const
    {
        constexpr double most = 2;
        double letters = 0, size = 1; // of the band that says the most
        for (const Band& band : m_bands) {
            double own = 0;
            for (const QVector<int>& step : band.shapes)
                own += band.isWords ? widthOf(at(step.first()).text()) : 0;
            if (own > letters)
                std::tie(letters, size) = std::pair(own, sizeOf(band));
        }
        const double by = goodLetters * m_scale / std::max(1.0, size);
        return m_drawing.order.caution >= keepsLetters ? 1 : std::clamp(by, 1.0, most);
    }

    // Somewhat smaller letters may leave fewer signs and syllables alone in their lines.
    double bestBelow(double most, double from, double least)
    {
        // A later size needs strictly fewer poor ends to win, so a tie keeps the larger one. If
        // from lies below the limit, as 1.26 does for most = 1.4 with a limit of 1.28, the loop
        // does not run and from is returned.
        constexpr double mostForEnds = 0.12, step = 0.04;
        double best = from;
        int fewest = std::numeric_limits<int>::max();
        for (double by = from; by >= std::max(least, most - mostForEnds) && fewest > 0; by -= step) {
            int poor = 0;
            for (ColumnOfTexts& column : m_texts)
                poor += column.poorEnds(widthOfWords(), by);
            if (poor < fewest)
                std::tie(fewest, best) = std::pair(poor, by);
        }
        return best;
    }

    // Some have broken badly.
    bool isSecond() const
    {
        return std::any_of(m_texts.begin(), m_texts.end(), [&](const ColumnOfTexts& column) {
            return std::any_of(column.texts.begin(), column.texts.end(), [&](int text) { return mayNotGrow(text); });
        });
    }

    bool mayNotGrow(int text) const { return m_drawing.order.mayNotGrow(idOf(at(text).node)); }

    // Of its words.
    double sizeOf(const Band& band) const
    {
        double largest = 0;
        for (const QVector<int>& step : band.shapes)
            largest = std::max(largest, at(step.first()).size());
        return largest;
    }

    // Letters of one band come out in one size.
    double raisedBy(const Band& band, int step, double by) const
    {
        // In a band whose largest letters have 16 points, a step with 14 gets 16 / 14 = 1.14 times
        // the band's growth. One with 10 would need 1.6 and gets 1.25.
        constexpr double alike = 1.25;
        return by * std::min(alike, sizeOf(band) / std::max(1.0, at(band.shapes[step].first()).size()));
    }

    // Headings stay whole, and larger than what follows them.
    QVector<double> growths(double by) const
    {
        constexpr double surely = 0.95, ofHeadline = 0.85;
        const Passages& title = m_drawing.order.drawing.title;
        const double headline = title.isEmpty() ? 0 : lineOf(m_drawing.content, title.first().parts.first()).size;
        QVector<double> growths;
        for (const Band& band : m_bands) {
            QVector<int> all;
            for (const QVector<int>& step : band.shapes)
                all += step;
            // Without a title headline is 0, and this limit falls away. Under a headline of 32
            // points, a band of 20 may grow by 0.85 * 32 / 20 = 1.36.
            double own = headline > 0 && band.isWords ? std::min(by, ofHeadline * headline / sizeOf(band)) : by;
            const bool areLines = band.isWords && std::all_of(band.shapes.begin(), band.shapes.end(), [&](auto& step) {
                                      return lettersOf(step.first()).height() < 1.8 * at(step.first()).size();
                                  });
            // Keeps single lines from wrapping. The extra from raisedBy() is divided out because
            // fit() multiplies it in later: 100 points for words 80 wide give 95 / 80 = 1.19, or
            // 1.08 for a step raised by 1.1.
            for (int step = 0; step < m_steps.count && areLines; ++step)
                own = std::min(own, surely * widthOfWords() / lettersOf(band.shapes[step].first()).width() /
                                        raisedBy(band, step, 1));
            growths += std::max(1.0, std::min(own, m_drawing.largestGrowthOf(all)));
        }
        // Small words must not overtake larger ones. Beside a heading of 16 points at 1.2, which
        // makes 19.2, a text of 12 at 1.8 would come to 21.6 and is lowered to 19.2 / 12 = 1.6.
        for (int i = 0; i < m_bands.size(); ++i)
            for (int other = 0; other < m_bands.size(); ++other)
                if (m_bands[i].isWords && m_bands[other].isWords && sizeOf(m_bands[i]) < sizeOf(m_bands[other]))
                    growths[i] =
                        std::clamp(sizeOf(m_bands[other]) * growths[other] / sizeOf(m_bands[i]), 1.0, growths[i]);
        return growths;
    }

    // No word breaks, and longer texts have more than a word in a line.
    bool isLegible(int text, double by)
    {
        // Lines of 20 and more, as widthOf() counts, also need over 5.5 sizes of free width: 110
        // points for letters of 20. The margin of a line grows with its letters and is taken off
        // first.
        constexpr double surely = 0.96, narrowest = 5.5;
        constexpr int sentence = 20;
        return std::all_of(at(text).lines.begin(), at(text).lines.end(), [&](const SlideLine& line) {
            const double free = surely * (widthOfWords() - line.margin * by), size = line.size * by;
            return m_measure.of(line.text, {line.face, {}, line.bold}).widestWord() * size < free &&
                   (widthOf(line.text) < sentence || free > narrowest * size);
        });
    }

    // fit() measures heights with this width and setBand() places with it. The two have to agree,
    // or the texts would need another height than the one reserved.
    double widthOfWords() const { return m_width - 2 * m_beside; }

    QRectF blockOf(const Band& band, int step) const
    {
        QRectF all;
        for (const int shape : band.shapes[step])
            all |= grown(m_drawing.shownBox(shape), 0.1);
        return all;
    }

    // Tries one size and fills m_levels, m_padding and m_top for set(). After false they are
    // incomplete or left from an earlier call, so set() must not follow.
    bool fit(double by)
    {
        // Forms take half of the growth: letters at 1.6 give 1 + 0.5 * 0.6 = 1.3, or 1.15 in a
        // chain.
        constexpr double most = 1.5, ofLetters = 0.5; // that signs and forms grow; against letters
        constexpr double mostOfChain = 1.15;          // higher arrows have longer tips, which leave words less room
        m_levels.clear();
        const QVector<double> growths = this->growths(by);
        double all = 0;
        for (int i = 0; i < m_bands.size(); ++i) {
            const Band& band = m_bands[i];
            Level level;
            if (band.isWords) {
                level.by = growths[i];
                for (int step = 0; step < m_steps.count; ++step) {
                    const int text = band.shapes[step].first();
                    const double raised = raisedBy(band, step, level.by);
                    if (!isLegible(text, raised))
                        return false;
                    level.height = std::max(level.height, m_texts[step].heightOf(text, widthOfWords(), raised));
                }
            } else {
                level.by = std::min(1 + ofLetters * (by - 1), band.isChain ? mostOfChain : most);
                for (int step = 0; step < m_steps.count && !band.isChain; ++step)
                    level.by = std::min(level.by, widthOfWords() / blockOf(band, step).width());
                // Forms wider than the words' part of a column would have to shrink. Smaller
                // letters do not change that.
                if (level.by < 1)
                    return false;
                level.height = band.box.height() * level.by;
            }
            if (i + 1 < m_bands.size()) {
                const double own = m_bands[i + 1].box.top() - band.box.bottom();
                // Keeps the former distance within limits. Bands that overlapped have a negative
                // one and get the least.
                level.below = std::clamp(own, 4 * m_scale, 12 * m_scale);
            }
            all += level.height + level.below;
            m_levels += level;
        }
        const int last = m_bands.last().isWords ? m_bands.size() - 1 : m_from;
        const double letters = m_bands[last].isWords ? sizeOf(m_bands[last]) * m_levels[last].by : 0;
        m_padding = std::max(m_beside, airAround(usualLine * letters, enoughAir).padding);
        all += 2 * m_padding;
        if (all > m_room.height())
            return false;
        // Spare height is shared out, up to 0.4 of what the content takes. For 200 points of
        // content in a room of 400, more is 80, and three bands make 80 / 4 = 20 for each of two
        // paddings and two gaps.
        const double free = m_room.height() - all, more = std::min(free, 0.4 * all);
        const double each = more / (m_bands.size() + 1);
        m_padding += each;
        for (int i = 0; i + 1 < m_bands.size(); ++i)
            m_levels[i].below += m_bands[i].isWords && m_bands[i + 1].isWords ? 0.3 * each : each;
        // Of the height still free, 0.4 goes above: 48 of 120 points in that example.
        m_top = m_room.top() + 0.4 * (free - more);
        return true;
    }

    bool set()
    {
        double top = m_top, panelTop = m_top;
        QVector<QPair<double, double>> places;
        for (int i = 0; i < m_bands.size(); ++i) {
            if (i == m_from) {
                panelTop = top;
                top += m_padding;
            }
            places += {top, m_levels[i].height};
            top += m_levels[i].height + m_levels[i].below;
        }
        const double bottom = top + m_padding;
        // Panels come first because they can be refused; once setBand() has moved shapes, there is
        // no way back.
        if (!addPanels(panelTop, bottom))
            return false;
        for (int i = 0; i < m_bands.size(); ++i)
            setBand(i, places[i].first);
        return true;
    }

    // False where the page shows something there.
    bool addPanels(double top, double bottom)
    {
        QVector<QRectF> boxes;
        QStringList looks; // before one of them belongs to the ground
        // With checking and adding in one loop, a refusal at the third step would leave two panels
        // behind.
        for (int step = 0; step < m_steps.count; ++step) {
            boxes += QRectF(QPointF(columnOf(step).left(), top), QPointF(columnOf(step).right(), bottom));
            looks += m_drawing.clearLook(shapesIn(step), boxes.last());
            if (looks.last().isEmpty() || !isFree(boxes.last()))
                return false;
        }
        for (int step = 0; step < m_steps.count; ++step) {
            addCardBelow(shapesIn(step), boxes[step], looks[step]);
            m_drawing.panel |= boxes[step];
        }
        return true;
    }

    // Shapes above and below that findRoom() has seen are not asked for again; these are the fixed
    // ones and those in the head.
    bool isFree(const QRectF& panel) const
    {
        const QVector<int> others = m_drawing.order.drawing.fixed + m_drawing.order.drawing.head;
        return m_drawing.carriesPanel(panel) && std::none_of(others.begin(), others.end(), [&](int other) {
                   return m_drawing.isSeen(other) && m_drawing.shownBox(other).intersects(panel);
               });
    }

    QVector<int> shapesIn(int step) const
    {
        QVector<int> shapes;
        for (int i = m_from; i < m_bands.size(); ++i)
            shapes += m_bands[i].shapes[step];
        return shapes;
    }

    void setBand(int i, double top)
    {
        const Band& band = m_bands[i];
        const Level& level = m_levels[i];
        if (band.isWords) {
            for (int step = 0; step < m_steps.count; ++step) {
                const int text = band.shapes[step].first();
                const QRectF place(columnOf(step).left() + m_beside, top, widthOfWords(), level.height);
                m_texts[step].set(text, place, raisedBy(band, step, level.by), false);
                m_heights[idOf(at(text).node)] = place.height() + 2;
            }
            return;
        }
        // All new places are worked out before the first place() call, because blockOf() and
        // placeOf() measure the shapes where they stand.
        const QVector<QRectF> former = blocksOf(band);
        QVector<QRectF> now;
        for (int step = 0; step < m_steps.count; ++step)
            now += placeOf(band, step, former[step], level, top);
        for (const int axis : m_steps.axes) {
            QRectF box = m_drawing.boxes[axis];
            if (box.center().y() < band.box.top() || box.center().y() > band.box.bottom())
                continue;
            // Lets the line keep its overhang in proportion. Middles at 100 and 700 that go to 90
            // and 720 give 630 / 600 = 1.05, and a line that began at 80 begins at 69. The added
            // point gives the rectangles a height where the middles lie at one level.
            const QTransform along = transformBetween({former.first().center(), former.last().center() + QPointF(0, 1)},
                                                      {now.first().center(), now.last().center() + QPointF(0, 1)});
            box = along.mapRect(box);
            // Replaces the top from the transform by the scaled distance from the band's top, as
            // in placeOf(), so that line and marks stay together.
            box.moveTop(top + (m_drawing.boxes[axis].top() - band.box.top()) * level.by);
            m_drawing.place(axis, box);
        }
        QVector<int> labels;
        for (int step = 0; step < m_steps.count; ++step) {
            const QTransform move = transformBetween(former[step], now[step]);
            for (const int shape : band.shapes[step]) {
                m_drawing.place(shape, move.mapRect(m_drawing.boxes[shape]));
                if (at(shape).hasText())
                    labels += shape;
            }
        }
        setLabels(labels);
    }

    // As large as all of them have room for, in the lines that they have.
    void setLabels(const QVector<int>& labels)
    {
        // Measures the boxes that setBand() has just placed, so it must run after that. The
        // tightest label decides for all: letters 20 wide in a room of 30 allow 0.95 * 30 / 20 =
        // 1.425, but 10 high in 12 allow 1.14.
        constexpr double surely = 0.95, most = 1.4;
        double by = m_drawing.order.caution >= keepsLetters ? 1 : most;
        if (std::any_of(labels.begin(), labels.end(), [&](int text) { return mayNotGrow(text); }))
            by = 1;
        for (const int text : labels) {
            const QRectF former = m_drawing.order.users.bounds.value(idOf(at(text).node), at(text).box);
            QRectF room = m_drawing.withoutInsets(text, m_drawing.withinForm(text));
            // A painted form that comes earlier and lies behind the label limits it too, as for a
            // number in a text box of its own on a disc.
            for (const int form : m_drawing.body)
                if (form < text && at(form).isPainted && m_drawing.boxes[form].contains(lettersOf(text).center()))
                    room &= m_drawing.withinForm(form);
            by = std::min({by, surely * room.width() / former.width(), surely * room.height() / former.height()});
        }
        for (const int text : labels) {
            m_drawing.raised[text] = std::max(1.0, by);
            m_drawing.parted.insert(text);
            m_heights[idOf(at(text).node)] = m_drawing.boxes[text].height();
        }
    }

    QVector<QRectF> blocksOf(const Band& band) const
    {
        QVector<QRectF> blocks;
        for (int step = 0; step < m_steps.count; ++step)
            blocks += blockOf(band, step);
        return blocks;
    }

    double formerMiddle(int step) const { return m_steps.first + step * m_steps.pitch; }

    QRectF placeOf(const Band& band, int step, const QRectF& former, const Level& level, double top) const
    {
        const QRectF column = columnOf(step);
        QRectF box({}, former.size() * level.by);
        box.moveTop(top + (former.top() - band.box.top()) * level.by);
        if (band.isChain) {
            // Arrows share one horizontal factor over the whole room, so they still meet, while
            // their height grows by level.by.
            const double by = m_room.width() / band.box.width();
            box.setWidth(former.width() * by);
            box.moveLeft(m_room.left() + (former.left() - band.box.left()) * by);
            return box;
        }
        const QVector<QRectF> blocks = blocksOf(band);
        bool isCentred = true;
        // One block that is a tenth of the pitch or more from the middle of its step aligns the
        // whole band at the left, so equal marks do not end up placed differently.
        for (int i = 0; i < m_steps.count; ++i)
            isCentred &= std::abs(blocks[i].center().x() - formerMiddle(i)) < 0.1 * m_steps.pitch;
        const int text = m_texts[step].texts.first();
        const double left = m_drawing.withoutInsets(text, at(text).box).left();
        // Blocks that are not centred keep their distance from the left edge of the words, but do
        // not start before it.
        if (isCentred)
            box.moveLeft(column.center().x() - box.width() / 2);
        else
            box.moveLeft(column.left() + m_beside + std::max(0.0, former.left() - left));
        return box;
    }

    const Steps m_steps;
    const QVector<Band> m_bands;
    std::vector<ColumnOfTexts> m_texts; // by step
    QRectF m_room;
    // findRoom() sets the first three, fit() the last two.
    double m_gap = 0, m_beside = 0, m_width = 0, m_padding = 0, m_top = 0;
    int m_from = 0; // the first band on panels
    QVector<Level> m_levels;
    Measure m_measure;
};

} // namespace

bool laySteps(Drawing& drawing, Heights& heights)
{
    const std::optional<Steps> steps = findSteps(drawing);
    return steps && StepSetter(drawing, heights, *steps).run();
}
