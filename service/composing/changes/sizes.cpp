#include "service/composing/changes/sizes.h"

#include "service/package/geometry.h"
#include "service/reading/slidecontent.h"

#include <numeric>

using Kind = SlideShape::Kind;

namespace
{

constexpr double nearly = 1.05;

struct Pair {
    const SlideShape *was, *now;
    double wasHigh = 0, isHigh = 0; // most of its lines; 0 without words
    int length = 0;                 // in Latin letters
    int said = 0;                   // by all texts that were and are as large
    double filled = 0;              // of a box's height, by its words
};

// Of the line in which its middle letter stands, when they are put in order.
double usualHeight(const QVector<PaintedLine>& lines)
{
    QMap<double, int> letters;
    int all = 0;
    for (const PaintedLine& line : lines)
        if (const int count = widthOf(line.text.trimmed()); count > 0) {
            letters[line.box.height()] += count;
            all += count;
        }
    int passed = 0;
    for (auto height = letters.begin(); height != letters.end(); ++height)
        if ((passed += *height) * 2 >= all)
            return height.key();
    return 0;
}

class Sizes
{
public:
    Sizes(const LaidOutSlide& before, const LaidOutSlide& after)
        : m_page({}, before.content.size)
        , m_readable(readable * before.content.scale())
    {
        QHash<int, const SlideShape*> present;
        for (const SlideShape& shape : after.content.shapes)
            present.insert(shape.id, &shape);
        for (int i = 0; i < before.content.shapes.size(); ++i) {
            const SlideShape& shape = before.content.shapes[i];
            const SlideShape* now = present.value(shape.id);
            if (!now || shape.isHidden || shape.kind == Kind::Group || shape.placeholder == "title" ||
                shape.placeholder == "footer" || before.content.isHiddenMark(i))
                continue;
            m_pairs += {&shape, now, usualHeight(before.painted.lines.value(shape.id)),
                        usualHeight(after.painted.lines.value(shape.id)), widthOf(shape.text())};
            m_pairs.last().filled = before.painted.bounds.value(shape.id).height() / std::max(1.0, shape.box.height());
        }
        const auto areNear = [](double one, double other) { return std::abs(one - other) < (nearly - 1) * one; };
        for (Pair& one : m_pairs)
            for (const Pair& other : qAsConst(m_pairs))
                if (areNear(one.wasHigh, other.wasHigh) && areNear(one.isHigh, other.isHigh))
                    one.said += other.length;
    }

    Growths run()
    {
        for (const Pair& one : m_pairs)
            if (one.wasHigh > 0 && one.isHigh > nearly * one.wasHigh)
                compareWithOthers(one);
        for (const Pair& one : m_pairs)
            if (one.was->isPainted && one.wasHigh > 0 && one.filled < nearlyFull &&
                one.now->box.height() > leastForm * one.now->box.width()) // flat ones may become higher
                limit(one, one.now->box.height() / one.was->box.height(), mostOfBoxes * one.isHigh / one.wasHigh);
        const double usual = growthOfWords();
        if (usual > 0)
            for (const QVector<const Pair*>& ornament : ornaments())
                for (const Pair* part : ornament)
                    limit(*part, std::sqrt(areaOf(part->now->box) / std::max(1.0, areaOf(part->was->box))),
                          std::max(mostOfOrnaments, usual));
        return m_most;
    }

private:
    static constexpr double readable = 17; // points from line to line
    static constexpr double mostOfOrnaments = 1.33;
    static constexpr double mostOfBoxes = 1.12, leastForm = 0.65, nearlyFull = 0.85; // around their letters

    void limit(const Pair& one, double growth, double most)
    {
        constexpr double visibly = 1.1;
        if (growth > visibly * most)
            m_most[one.was->id] = std::min(m_most.value(one.was->id, growth), std::max(1.0, most));
    }

    // Boxes of one form with words, or short labels, whatever their colours.
    static bool areOfOneKind(const Pair& one, const Pair& other)
    {
        constexpr int longest = 20; // letters
        const auto formOf = [](const Pair& pair) {
            return QString(pair.now->node.child("p:spPr").child("a:prstGeom").attribute("prst").value());
        };
        return std::max(one.length, other.length) <= longest ||
               (one.was->isPainted && other.was->isPainted && formOf(one) == formOf(other));
    }

    // By the height of another text's letters, as it is and as it was. What was smaller becomes no larger than that,
    // and notes are still told apart; what was alike stays so, or nearly. A note or an aside grows no more than what
    // says more.
    static double mostBeside(double former, bool areOfOneKind, bool saysLess)
    {
        constexpr double smaller = 0.95, clearlySmaller = 0.75, staysSmaller = 0.88;
        constexpr double mostUneven = 1.4;
        if (former < clearlySmaller && !areOfOneKind)
            return saysLess ? former : staysSmaller;
        if (former < smaller || (former < nearly && areOfOneKind))
            return 1;
        return saysLess && !areOfOneKind ? nearly * std::max(1.0, former) : mostUneven;
    }

    // Such as the name above a description.
    static bool isHeadingOf(const Pair& other, const Pair& one)
    {
        constexpr double inLine = 4, near = 0.8, larger = 1.15; // points; of its height
        const QRectF heading = other.was->seen(), words = one.was->seen();
        return other.wasHigh > larger * one.wasHigh && !one.was->isPainted && !other.was->isPainted &&
               std::abs(heading.left() - words.left()) < inLine && heading.center().y() < words.top() &&
               words.top() - heading.bottom() < near * heading.height();
    }

    // Only what says most of all may outgrow a few labels.
    void compareWithOthers(const Pair& one)
    {
        constexpr double alike = 1.25, belowHeading = 0.88;
        constexpr int fewest = 3;         // letters; others are signs
        constexpr int longLabel = 40;     // whole sentences may become readable in any case
        constexpr double footZone = 0.85; // of the page's height; sources stand there
        const bool isOneOfMany = one.said < saidByThoseThatStay(one);
        const double least = one.length > longLabel && !isOneOfMany ? m_readable : 0;
        for (const Pair& other : m_pairs) {
            const double former = one.wasHigh / std::max(1.0, other.wasHigh);
            if (other.isHigh > 0 && isHeadingOf(other, one))
                limit(one, one.isHigh / one.wasHigh, belowHeading * other.isHigh / one.wasHigh);
            if (&one == &other || other.isHigh <= 0 || other.length < fewest || former > alike ||
                2 * other.said < one.said || other.was->seen().center().y() > footZone * m_page.height())
                continue;
            const double most = mostBeside(former, isOneOfMany || areOfOneKind(one, other), one.said < other.said);
            limit(one, one.isHigh / one.wasHigh, std::max(least, most * other.isHigh) / one.wasHigh);
        }
    }

    // In letters that were nearly as large: a remark among the many labels of a drawing is one of them.
    int saidByThoseThatStay(const Pair& one) const
    {
        constexpr double nearlyAsLarge = 0.8;
        return std::accumulate(m_pairs.begin(), m_pairs.end(), 0, [&](int sum, const Pair& other) {
            const bool stays = other.isHigh < nearly * other.wasHigh && other.wasHigh > nearlyAsLarge * one.wasHigh;
            return sum + (stays ? other.length : 0);
        });
    }

    // 0 where there are hardly any.
    double growthOfWords() const
    {
        constexpr int fewest = 20;
        double sum = 0, letters = 0;
        for (const Pair& one : m_pairs)
            if (one.wasHigh > 0 && one.isHigh > 0) {
                sum += one.length * one.isHigh / one.wasHigh;
                letters += one.length;
            }
        return letters < fewest ? 0 : sum / letters;
    }

    // Small figures of a few forms that touch each other, and no words.
    QVector<QVector<const Pair*>> ornaments() const
    {
        constexpr int most = 6;
        constexpr double largest = 0.1; // of the page
        QVector<const Pair*> forms;
        for (const Pair& one : m_pairs)
            if (one.was->kind != Kind::Line && (one.was->isPainted || one.was->kind != Kind::Text) &&
                areaOf(one.was->box) < largest * areaOf(m_page))
                forms += &one;
        QVector<int> of(forms.size());
        std::iota(of.begin(), of.end(), 0);
        for (int i = 0; i < forms.size(); ++i)
            for (int j = 0; j < i; ++j)
                if (of[i] != of[j] && grown(forms[i]->was->box, 1).intersects(forms[j]->was->box))
                    std::replace(of.begin(), of.end(), int(of[i]), int(of[j]));
        QMap<int, QVector<const Pair*>> figures;
        for (int i = 0; i < forms.size(); ++i)
            figures[of[i]] += forms[i];
        QVector<QVector<const Pair*>> found;
        for (const QVector<const Pair*>& figure : qAsConst(figures))
            if (figure.size() <= most && std::all_of(figure.begin(), figure.end(), [](const Pair* part) {
                    return part->was->kind == Kind::Text && !part->was->hasText();
                }))
                found += figure;
        return found;
    }

    const QRectF m_page;
    const double m_readable;
    QVector<Pair> m_pairs;
    Growths m_most;
};

} // namespace

Growths outgrown(const LaidOutSlide& before, const LaidOutSlide& after)
{
    return Sizes(before, after).run();
}

Growths halfOfGrowth(const QSet<int>& texts, const PaintedLines& before, const PaintedLines& after)
{
    constexpr double clearly = 1.14;
    Growths half;
    for (const int text : texts) {
        const double was = usualHeight(before.value(text)), now = usualHeight(after.value(text));
        if (was > 0 && now > clearly * was)
            half.insert(text, (1 + now / was) / 2);
    }
    return half;
}

// Before and after, of the texts that only the one or the other has.
static std::pair<double, double> heightsOfSetAnew(const PaintedLines& before, const PaintedLines& after)
{
    const auto usual = [](const PaintedLines& texts, const PaintedLines& others) {
        QVector<PaintedLine> lines;
        for (auto text = texts.begin(); text != texts.end(); ++text)
            lines += others.contains(text.key()) ? QVector<PaintedLine>() : *text;
        return usualHeight(lines);
    };
    return {usual(before, after), usual(after, before)};
}

bool shrinksLetters(const PaintedLines& before, const PaintedLines& after, double scale)
{
    constexpr double least = 0.88;
    constexpr double large = 22; // points from line to line
    const auto [was, now] = heightsOfSetAnew(before, after);
    return now > 0 && now < std::min(large * scale, least * was);
}

static bool isNewPanel(const SlideShape& panel, const SlideContent& before)
{
    constexpr double ground = 0.7; // of the page's height
    return panel.isPainted && !panel.hasText() && panel.kind == SlideShape::Kind::Text &&
           panel.box.height() < ground * before.size.height() &&
           std::none_of(before.shapes.begin(), before.shapes.end(), [&](auto& one) { return one.id == panel.id; });
}

bool leavesPanels(const LaidOutSlide& before, const LaidOutSlide& after)
{
    constexpr double air = 0.05; // of a line's height
    const QVector<SlideShape>& shapes = after.content.shapes;
    return std::any_of(shapes.begin(), shapes.end(), [&](const SlideShape& panel) {
        if (!isNewPanel(panel, before.content))
            return false;
        const auto leaves = [&](const PaintedLine& line) {
            const double least = air * line.box.height();
            return !line.text.trimmed().isEmpty() && panel.box.contains(line.box.center()) &&
                   (line.box.bottom() + least > panel.box.bottom() || line.box.right() > panel.box.right());
        };
        return std::any_of(after.painted.lines.begin(), after.painted.lines.end(),
                           [&](auto& lines) { return std::any_of(lines.begin(), lines.end(), leaves); });
    });
}

bool fillsPanels(const LaidOutSlide& before, const LaidOutSlide& after)
{
    constexpr double larger = 1.03;                 // letters, which need less air
    constexpr double usualAir = 0.22, least = 0.05; // of a line's height, above and below together
    constexpr double atFoot = 0.1, atHead = 0.3;    // words that hang at the end of their panel
    const QVector<SlideShape>& shapes = after.content.shapes;
    const auto [was, now] = heightsOfSetAnew(before.painted.lines, after.painted.lines);
    const double air = now > larger * was ? least : usualAir;
    return std::any_of(shapes.begin(), shapes.end(), [&](const SlideShape& panel) {
        return isNewPanel(panel, before.content) &&
               std::any_of(shapes.begin(), shapes.end(), [&](const SlideShape& text) {
                   const QVector<PaintedLine> lines = after.painted.lines.value(text.id);
                   const QRectF words = after.painted.bounds.value(text.id);
                   const double line = lines.isEmpty() ? 0 : lines.first().box.height();
                   return !lines.isEmpty() && panel.box.contains(words.center()) &&
                          (panel.box.height() - words.height() < air * line ||
                           (panel.box.bottom() - words.bottom() < atFoot * line &&
                            words.top() - panel.box.top() > atHead * line));
               });
    });
}
