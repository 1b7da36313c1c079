/*
 * Decides whether pictures and texts get a new arrangement, and which. `run` collects the parts,
 * turns them into a tree of cuts in `m_cuts`, and lets `arrange` look for the best layout in the
 * free room; `bestIn` varies the letters' scale and turns one cut at a time, while `lay` judges
 * each attempt by its merit. Merits are sums of logarithms of scales and of penalties, so 0 means
 * nothing gained. A tree that can't be cut is -1, and a layout that can't be had has the merit
 * `impossible`.
 */
#include "service/composing/tidying/pictures/spread.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/parts/figures.h"

#include <numeric>

namespace
{

constexpr double gap = 18; // points, on a slide of the usual size

} // namespace

Spread::Spread(Drawing& drawing, Heights& heights)
    : m_drawing(drawing)
    , m_heights(heights)
    , m_gap(gap * drawing.scale)
    , m_column(drawing)
{
}

bool Spread::run(bool comeInTurns)
{
    constexpr double leastGained = 1.15, mostLost = -0.4; // where something comes to light by it
    m_comeInTurns = comeInTurns;
    if (m_drawing.bare.isNull() || m_drawing.isHeadlineBesidePicture() || !collect())
        return false;
    findCaptions();
    // The two states exclude each other, and they set how much must be gained: a wrong arrangement
    // may cost up to 0.4, an uneven one must not lose, and any other needs log(1.15), about 0.14.
    m_isWrong = isWrong();
    m_isUneven = !m_isWrong && isUneven();
    if (m_drawing.order.drawing.isCover() && !m_isWrong)
        return false; // its words stand where the page wants them
    QVector<int> all(m_parts.size());
    std::iota(all.begin(), all.end(), 0);
    if (arrange(m_hidesWords ? cutApart(all) : cut(all), m_isWrong ? mostLost : m_isUneven ? 0 : std::log(leastGained)))
        return true;
    if (!m_hidesMuch)
        return false;
    // This loosens the limits on size in `layPictures` and may widen the room. The old cuts must
    // go first, as `bestIn` turns whatever is in `m_cuts`, and any layout that is possible will
    // do.
    m_isLast = true; // they come off each other, as small as that makes them
    m_cuts.clear();
    return arrange(cutApart(all), impossible);
}

// The index stands for the cut from now on. Both sides are added before the cut that joins them.
int Spread::add(const Cut& cut)
{
    m_cuts += cut;
    return m_cuts.size() - 1;
}

// Where they lie on each other the pictures stand beside all words.
int Spread::cutApart(QVector<int> parts)
{
    // The pictures are taken out of `parts` below, but the cut needs them all.
    const QVector<int> all = parts;
    const QVector<int> pictures = takeWhere(parts, [&](int part) { return m_parts[part].kind == Part::Picture; });
    if (parts.isEmpty() || !are(parts, Part::Text))
        return cut(all);
    const int texts = cut(parts), others = cut(pictures);
    // A row with the texts at the left; turned by `bestIn`, the texts come above the pictures.
    return add({all, true, texts, others});
}

bool Spread::are(const QVector<int>& parts, int kind) const
{
    return std::all_of(parts.begin(), parts.end(), [&](int part) { return m_parts[part].kind == kind; });
}

// Pictures with something of their own, as many in each.
bool Spread::areAlike(const QVector<int>& columns, const QVector<int>& others) const
{
    const auto count = [&](const QVector<int>& parts, int kind) {
        return int(std::count_if(parts.begin(), parts.end(), [&](int part) { return m_parts[part].kind == kind; }));
    };
    const int pictures = count(columns, Part::Picture), there = count(others, Part::Picture);
    // Multiplied crosswise to compare shares without dividing: one picture with one text is like
    // two pictures with two texts, as 1 * 2 == 2 * 1.
    return pictures > 0 && there > 0 && columns.size() > pictures &&
           count(columns, Part::Text) * there == count(others, Part::Text) * pictures &&
           count(columns, Part::Whole) * there == count(others, Part::Whole) * pictures;
}

// Of the widest gap. -1 where pictures and their texts stand in rows, which must stay together.
int Spread::cut(QVector<int> parts)
{
    if (parts.size() == 1 || are(parts, Part::Picture)) {
        QVector<int> shapes;
        for (const int part : qAsConst(parts))
            shapes += m_parts[part].shapes.first();
        sortAsRead(m_drawing.content, shapes);
        // `layPictures` breaks them into rows without changing their order, so they must be in
        // reading order here.
        std::sort(parts.begin(), parts.end(), [&](int a, int b) {
            return shapes.indexOf(m_parts[a].shapes.first()) < shapes.indexOf(m_parts[b].shapes.first());
        });
        return add({parts});
    }
    const auto arePairs = [&](const QVector<int>& one, const QVector<int>& other) { // texts below pictures
        return one.size() > 1 && other.size() > 1 &&
               ((are(one, Part::Picture) && are(other, Part::Text)) ||
                (are(other, Part::Picture) && are(one, Part::Text)));
    };
    const auto havePictures = [&](const QVector<int>& side) {
        return std::any_of(side.begin(), side.end(), [&](int part) { return m_parts[part].kind == Part::Picture; });
    };
    enum { PartsPictures, KeepsPictures, KeepsColumns };
    // Pairs compare the kind of cut first and the gap second: a gap of 5 that keeps pictures
    // together beats one of 40 that parts them. From this start even overlapping parts find a cut,
    // the one with the least overlap.
    std::pair widest(int(PartsPictures), impossible);
    bool isRow = false;
    QVector<int> first, second;
    for (const bool tried : {false, true}) {
        const auto from = [&](int part) { return tried ? m_parts[part].box.left() : m_parts[part].box.top(); };
        const auto to = [&](int part) { return tried ? m_parts[part].box.right() : m_parts[part].box.bottom(); };
        // A part that holds the middle of another goes before it, unless each holds the other's;
        // otherwise their own middles decide, doubled in these sums.
        std::stable_sort(parts.begin(), parts.end(), [&](int a, int b) {
            const bool liesOn = m_parts[a].box.contains(m_parts[b].box.center());
            return liesOn != m_parts[b].box.contains(m_parts[a].box.center()) ? liesOn
                                                                              : from(a) + to(a) < from(b) + to(b);
        });
        for (int i = 1; i < parts.size(); ++i) {
            const QVector<int> before = parts.mid(0, i), behind = parts.mid(i);
            // The gap runs from the furthest end before the cut to the nearest start behind it,
            // and is negative where they overlap.
            double end = impossible, start = -impossible;
            for (const int part : before)
                end = std::max(end, to(part));
            for (const int part : behind)
                start = std::min(start, from(part));
            const bool keepsPictures = !(havePictures(before) && havePictures(behind)) && !arePairs(before, behind);
            const std::pair width(start < end                         ? int(PartsPictures)
                                  : tried && areAlike(before, behind) ? int(KeepsColumns)
                                  : keepsPictures                     ? int(KeepsPictures)
                                                                      : int(PartsPictures),
                                  start - end);
            if (width > widest) {
                widest = width;
                isRow = tried;
                first = before;
                second = behind;
            }
        }
    }
    if (arePairs(first, second))
        return -1;
    const auto areSigns = [&](const QVector<int>& side) {
        constexpr double small = 0.05; // of the page
        return side.size() > 1 && are(side, Part::Picture) && std::all_of(side.begin(), side.end(), [&](int part) {
                   return areaOf(m_parts[part].box) < small * areaOf(m_drawing.page);
               });
    };
    // Several small pictures beside something else are left as they stand; the -1 passes up
    // through all cuts above, and `arrange` then gives up.
    if (isRow && (areSigns(first) || areSigns(second)))
        return -1;
    const int one = cut(first), other = cut(second);
    // By the number of parts: two beside four get a third of the width.
    const double share = widest.first == KeepsColumns ? double(first.size()) / parts.size() : 0;
    return one < 0 || other < 0 ? -1 : add({parts, isRow, one, other, share});
}

// What is free, and where he has put things already, unless they lie on each other.
QRectF Spread::room() const
{
    const QRectF &area = m_drawing.order.area, inner = m_drawing.withinMargins();
    if (m_isLast && !m_drawing.order.drawing.grounds.isEmpty()) // pictures may lie anywhere on a photo
        return {QPointF(inner.left(), std::max(inner.top(), area.top())), inner.bottomRight()};
    if (m_hidesWords)
        return m_drawing.freeRoom(m_gap);
    const QRectF free = m_drawing.freeRoom(m_gap), page = grown(m_drawing.page, -m_gap);
    // What has been used counts beyond the free room too, but no nearer to the page's edges than
    // the gap and not above the free room.
    return m_drawing.inLineWithHeadline(
        free | (m_used & QRectF(QPointF(page.left(), std::max(page.top(), free.top())), page.bottomRight())), m_used);
}

bool Spread::arrange(int root, double leastMerit)
{
    if (root < 0)
        return false;
    QRectF widest = room();
    widest.setTop(std::max(widest.top(), m_top));
    const QRectF kept = widest & QRectF(m_used.left(), widest.top(), m_used.width(), widest.height());
    // The second room, no wider than what was used, has its turn when `set` refuses the first
    // layout, not when its merit is too low.
    for (const QRectF& room : {widest, kept}) { // beside the page's art they may have had all that there is
        const auto [best, raised] = bestIn(room, root);
        if (best.merit <= impossible || best.merit < leastMerit)
            return false;
        // `bestIn` leaves the scale it tried last in `m_raised`, so the chosen one must be put
        // back before `set`.
        m_raised = raised;
        if (set(best, room))
            return true;
    }
    return false;
}

double Spread::lettersWanted(double good) const
{
    constexpr double mostRaised = 1.6;
    QVector<int> texts;
    for (const Part& part : m_parts)
        if (part.kind == Part::Text)
            texts += part.shapes;
    const double size = m_drawing.content.usualSize(texts);
    const double most = std::min(mostRaised, std::max(1.0, m_drawing.largestGrowthOf(texts)));
    // At a scale of 1, letters of 18 points get 24 / 18 = 1.33; those of 12 would get 2, and stop
    // at 1.6 or earlier. They never get less than 1.
    return texts.isEmpty() ? 1 : std::clamp(good * m_drawing.scale / std::max(1.0, size), 1.0, most);
}

// With the letters' scale.
std::pair<Spread::Laid, double> Spread::bestIn(const QRectF& room, int root)
{
    constexpr double leastRaised = 0.87; // where something comes to light by it
    constexpr double step = 0.04;
    constexpr double ofTurning = 0.15; // what stood above each other comes beside each other
    constexpr double few = 40;         // letters, which pay for less
    std::pair<Laid, double> best;
    int letters = 0;
    for (const Part& part : m_parts)
        letters += part.kind == Part::Text ? widthOf(at(part.shapes.first()).text()) : 0;
    const double most = m_drawing.order.caution >= keepsLetters ? 1 : lettersWanted();
    for (double by = most; by > leastRaised; by -= step) {
        // Smaller letters are a last resort, for wrong arrangements that fit in no other way.
        if (by < 0.999 && (!m_isWrong || best.first.merit > impossible))
            break;
        // The steps needn't meet 1: from 1.33 they come to 1.01, which is taken as 1 so that
        // unchanged letters are tried as well.
        m_raised = by > 0.999 && by < 1 + step ? 1 : by;
        // -1 turns none, and then each cut with two sides is turned alone.
        for (m_turned = -1; m_turned < m_cuts.size(); ++m_turned) {
            if (m_turned >= 0 && m_cuts[m_turned].first < 0)
                continue;
            // Known layouts are kept by cut and room alone, but depend on the scale and the turned
            // cut as well.
            m_known.clear();
            Laid tried = lay(root, room.size());
            if (tried.merit <= impossible)
                continue;
            // Twenty letters raised by 1.2 bring half of log(1.2), about 0.09, so a short text
            // can't outweigh the pictures.
            tried.merit += std::min(1.0, letters / few) * std::log(m_raised) - (m_turned >= 0 ? ofTurning : 0);
            if (tried.merit > best.first.merit)
                best = {tried, m_raised};
        }
    }
    return best;
}

bool Drawing::spreadOut(Heights& heights, bool comeInTurns)
{
    return !haveColumnsBelowPictures() && Spread(*this, heights).run(comeInTurns);
}
