/*
 * Searches a page for steps that are joined by a line or by their own forms. A row of evenly
 * spaced plain texts gives the pitch; the other shapes are then sorted into steps by their middles
 * and cut into bands from top to bottom. The shapes are collected once, while the found steps are
 * rebuilt for each row that is tried. The first row to pass all checks is the answer.
 */
#include "service/composing/rearranging/steps/steps_found.h"

#include "service/composing/tidying/drawing.h"
#include "service/composing/tidying/forms.h"
#include "service/package/geometry.h"

namespace
{

using Kind = SlideShape::Kind;
using Band = Steps::Band;

class StepFinder
{
public:
    explicit StepFinder(const Drawing& drawing)
        : m_drawing(drawing)
        , m_scale(drawing.scale)
    {
    }

    std::optional<Steps> run()
    {
        if (!collect())
            return {};
        for (const QVector<int>& row : rows())
            if (take(row))
                return m_found;
        return {};
    }

private:
    static constexpr int fewest = 3, most = 8;

    const SlideShape& at(int shape) const { return m_drawing.at(shape); }

    // A flat line is grown, so that it has some height to share with a band.
    QRectF boxOf(int shape) const
    {
        const QRectF box =
            at(shape).hasText() || at(shape).rotation == 0 ? m_drawing.shownBox(shape) : at(shape).bounds();
        return m_drawing.isLine(shape) ? grown(box, 0.5) : box;
    }

    // One unsuitable shape ends the search for the whole page. On a page 540 high, pictures may
    // have up to 0.12 * 540 = 64.8 points. There must be more shapes than the shortest row has
    // texts.
    bool collect()
    {
        constexpr double ofIcons = 0.12; // of the page's height; photos have arrangements of their own
        for (const int shape : m_drawing.outermost()) {
            const Kind kind = at(shape).kind;
            if (m_drawing.forgotten.contains(shape))
                continue;
            if ((kind != Kind::Text && kind != Kind::Line && kind != Kind::Picture && kind != Kind::Group) ||
                (kind == Kind::Group && m_drawing.content.hasWords(shape)) ||
                (kind == Kind::Picture && m_drawing.boxes[shape].height() > ofIcons * m_drawing.page.height()))
                return false;
            m_shapes += shape;
        }
        return m_shapes.size() > fewest;
    }

    // Texts of one kind side by side; first those that say the most.
    QVector<QVector<int>> rows() const
    {
        // Texts are compared with the first of a row, so that it cannot drift: behind one of 12
        // points, sizes above 10.2 and below 13.8 join.
        constexpr double level = 6 /* points */, alike = 0.15;
        QVector<QVector<int>> rows;
        for (const int text : m_shapes) {
            if (!m_drawing.isPlainText(text))
                continue;
            const auto found = std::find_if(rows.begin(), rows.end(), [&](const QVector<int>& row) {
                const int first = row.first();
                return std::abs(at(first).box.top() - at(text).box.top()) < level * m_scale &&
                       std::abs(at(first).size() - at(text).size()) < alike * at(first).size();
            });
            if (found == rows.end())
                rows += QVector<int>{text};
            else
                *found += text;
        }
        const auto lettersIn = [&](const QVector<int>& row) {
            return std::accumulate(row.begin(), row.end(), 0,
                                   [&](int sum, int text) { return sum + widthOf(at(text).text()); });
        };
        std::stable_sort(rows.begin(), rows.end(),
                         [&](auto& one, auto& other) { return lettersIn(one) > lettersIn(other); });
        return rows;
    }

    // Sets count, first and pitch even on the way to false; take() starts afresh with the next
    // row.
    bool measure(QVector<int> row)
    {
        constexpr double even = 0.06;
        if (row.size() < fewest || row.size() > most)
            return false;
        std::sort(row.begin(), row.end(), [&](int a, int b) { return at(a).box.left() < at(b).box.left(); });
        // Middles at 100, 305, 512 and 715 have a pitch of 615 / 3 = 205. The third should be at
        // 510 and is off by 2, less than 0.06 * 205 = 12.3. Texts on one spot have no pitch and
        // fail at the end.
        const auto isEven = [&](auto place) {
            m_found.first = place(row.first());
            m_found.pitch = (place(row.last()) - m_found.first) / (row.size() - 1);
            for (int i = 0; i < row.size(); ++i)
                if (std::abs(place(row[i]) - m_found.first - i * m_found.pitch) > even * m_found.pitch)
                    return false;
            return m_found.pitch > 0;
        };
        m_found.count = row.size();
        if (isEven([&](int text) { return at(text).box.center().x(); }))
            return true;
        const bool areEven = isEven([&](int text) { return m_drawing.letters[text].left(); });
        // Left edges were measured here, but first stands for a middle, so nearly half a pitch is
        // added: an edge at 80 with a pitch of 200 gives 172.
        m_found.first += 0.46 * m_found.pitch;
        return areEven;
    }

    bool take(const QVector<int>& row)
    {
        constexpr double widest = 1.2, ofAxis = 0.7, thin = 4; // ways to the next step; points
        constexpr double between = 0.1, narrow = 0.35;
        m_found = {};
        if (!measure(row))
            return false;
        QVector<QVector<int>> steps(m_found.count);
        for (const int shape : qAsConst(m_shapes)) {
            const QRectF box = boxOf(shape);
            // Counted in pitches: with the first middle at 100 and a pitch of 205, a shape at 510
            // gets 2 and belongs to the third step.
            const double place = (box.center().x() - m_found.first) / m_found.pitch;
            // A small form about halfway between two steps refuses the row below: at 1.45 it is
            // 0.45 from step 1, within 0.1 of a half.
            const int step = int(std::lround(place));
            const bool isWordless = !at(shape).hasText();
            // Has to come before the test for width, which would put a long line with the rest.
            // Four steps with a pitch of 205 need more than 0.7 * 3 * 205 = 430.5.
            if (isWordless && box.height() < thin * m_scale &&
                box.width() > ofAxis * (m_found.count - 1) * m_found.pitch)
                m_found.axes += shape;
            else if (isWordless && box.width() < narrow * m_found.pitch &&
                     std::abs(std::abs(place - step) - 0.5) < between)
                return false; // arrows from one to the next
            else if (box.width() > widest * m_found.pitch || step < 0 || step >= m_found.count)
                m_found.rest += shape;
            else
                steps[step] += shape;
        }
        // The order matters: the three checks after takeBands() read the bands that it fills.
        return !holdPanels(steps) && takeBands(steps) && areJoined() && !haveStepsBetween() && standsAlone();
    }

    // That somebody has made, with most words of a step on them.
    bool holdPanels(const QVector<QVector<int>>& steps) const
    {
        // A text is held if it comes after the panel and more than 0.9 of its letters lie there,
        // or if it is the panel itself. With 60 of 100 letters held, the step has its own card and
        // the row is refused.
        constexpr double mostly = 0.5, within = 0.9;
        return std::any_of(steps.begin(), steps.end(), [&](const QVector<int>& step) {
            return std::any_of(step.begin(), step.end(), [&](int panel) {
                int held = 0, all = 0;
                for (const int text : step) {
                    const int letters = text == panel || m_drawing.isPlainText(text) ? widthOf(at(text).text()) : 0;
                    const bool isOn = text > panel && shareIn(m_drawing.letters[text], boxOf(panel)) > within;
                    all += letters;
                    held += text == panel || isOn ? letters : 0;
                }
                return isPanel(at(panel)) && at(panel).isPainted && held > mostly * all;
            });
        });
    }

    // Evenly spaced columns alone are not enough.
    bool areJoined() const
    {
        return !m_found.axes.isEmpty() ||
               std::any_of(m_found.bands.begin(), m_found.bands.end(), [](const Band& band) { return band.isChain; });
    }

    // Beside a step's mark stands another: its words are elsewhere, such as above the line.
    bool haveStepsBetween() const
    {
        // Compares shapes of one step in one band. One must end before the other begins, so a mark
        // does not match itself.
        const auto areSteps = [&](int one, int other) {
            const QRectF &box = m_drawing.boxes[one], &there = m_drawing.boxes[other];
            return !at(one).hasText() && !at(other).hasText() && box.right() < there.left() &&
                   std::abs(box.width() - there.width()) < m_scale && std::abs(box.top() - there.top()) < m_scale;
        };
        return std::any_of(m_found.bands.begin(), m_found.bands.end(), [&](const Band& band) {
            return std::any_of(band.shapes.begin(), band.shapes.end(), [&](const QVector<int>& step) {
                return std::any_of(step.begin(), step.end(), [&](int one) {
                    return std::any_of(step.begin(), step.end(), [&](int other) { return areSteps(one, other); });
                });
            });
        });
    }

    bool takeBands(const QVector<QVector<int>>& steps)
    {
        constexpr double overlap = 0.2; // of the lower one's height
        struct Part {
            int shape, step;
            QRectF box;
        };
        QVector<Part> parts;
        for (int step = 0; step < steps.size(); ++step)
            for (const int shape : steps[step])
                parts += Part{shape, step, boxOf(shape)};
        std::stable_sort(parts.begin(), parts.end(), [](auto& a, auto& b) { return a.box.top() < b.box.top(); });
        // Goes down the page and widens the last band as it goes. A mark 16 high that shares 3
        // points with a taller band starts a new one, as 3 is below 0.2 * 16 = 3.2; with 4 it
        // joins.
        for (const Part& part : qAsConst(parts)) {
            const double shared = m_found.bands.isEmpty() ? 0 : sharedHeight(m_found.bands.last().box, part.box);
            if (m_found.bands.isEmpty() ||
                shared <= overlap * std::min(part.box.height(), m_found.bands.last().box.height()))
                m_found.bands += Band{QVector<QVector<int>>(m_found.count), {}, false, false};
            m_found.bands.last().shapes[part.step] += part.shape;
            m_found.bands.last().box |= part.box;
        }
        const auto isWhole = [](const Band& band) {
            return std::none_of(band.shapes.begin(), band.shapes.end(), [](auto& step) { return step.isEmpty(); });
        };
        const auto leave = [&](const Band& band) {
            for (const QVector<int>& step : band.shapes)
                m_found.rest += step;
        };
        // Bands that some step lacks are given up at the bottom and then at the top, such as a
        // note under one step. One in the middle would lie among the steps, so it refuses the row.
        while (!m_found.bands.isEmpty() && !isWhole(m_found.bands.last()))
            leave(m_found.bands.takeLast());
        while (!m_found.bands.isEmpty() && !isWhole(m_found.bands.first()))
            leave(m_found.bands.takeFirst());
        if (!std::all_of(m_found.bands.begin(), m_found.bands.end(), isWhole))
            return false;
        // With a pitch of 205, a painted form wider than 174.25 in each step makes a chain.
        for (Band& band : m_found.bands) {
            band.isWords = std::all_of(band.shapes.begin(), band.shapes.end(), [&](auto& step) {
                return step.size() == 1 && m_drawing.isPlainText(step.first());
            });
            band.isChain = std::all_of(band.shapes.begin(), band.shapes.end(), [&](auto& step) {
                return std::any_of(step.begin(), step.end(), [&](int shape) {
                    return at(shape).isPainted && boxOf(shape).width() > 0.85 * m_found.pitch;
                });
            });
            m_found.box |= band.box;
        }
        // StepSetter takes the first text of each step and relies on this. It also refuses a row
        // whose bands have all been given up.
        return std::any_of(m_found.bands.begin(), m_found.bands.end(), [](auto& band) { return band.isWords; });
    }

    // Nothing else lies among them, and each line along them belongs to what they have at one level.
    bool standsAlone() const
    {
        // Bands without words take their lines along in setBand(); a line elsewhere would stay
        // behind.
        const auto isInBand = [&](int axis) {
            const double level = boxOf(axis).center().y();
            return std::any_of(m_found.bands.begin(), m_found.bands.end(), [&](const Band& band) {
                return !band.isWords && band.box.top() < level && level < band.box.bottom();
            });
        };
        // The small overlap allowed here still lets findRoom() treat the rest as above or below.
        return std::all_of(m_found.axes.begin(), m_found.axes.end(), isInBand) &&
               std::none_of(m_found.rest.begin(), m_found.rest.end(),
                            [&](int shape) { return sharedHeight(boxOf(shape), m_found.box) > 2 * m_scale; });
    }

    const Drawing& m_drawing;
    const double m_scale;
    QVector<int> m_shapes;
    Steps m_found;
};

} // namespace

std::optional<Steps> findSteps(const Drawing& drawing)
{
    return drawing.bare.isNull() ? std::nullopt : StepFinder(drawing).run();
}
