/*
 * Compares all things on a slide before and after a change and collects the ids of those that came
 * off worse: smaller, no longer like their equals, or apart from what they stood with. run() takes
 * the things in their order, holds each against those before it, and then against the headline,
 * the page and what it lies on. Each comparison first asks whether a bond was there before, and
 * only then whether it is gone. Limits for "was" are tighter than those for "is no longer", so
 * small shifts in between go unreported. Two further questions, about words and edges on a panel,
 * aren't part of run().
 */
#include "service/composing/changes/comparison.h"

#include "service/composing/changes/bonds.h"
#include "service/composing/tidying/forms.h"
#include "service/package/geometry.h"

using Kind = SlideShape::Kind;
using Thing = Relations::Thing;
using Pair = Relations::Pair;

namespace
{

// The difference is measured against the larger of the two: 98 is near 100 by 0.03, as 2 <= 3. Two
// zeros are near each other, a zero and anything else aren't as long as `by` is below 1.
bool isNear(double one, double other, double by)
{
    return std::abs(one - other) <= by * std::max(std::abs(one), std::abs(other));
}

// Width and height each have to fit; one area in another shape isn't one size.
bool shareSize(const Thing& one, const Thing& other, double by)
{
    return isNear(one.box.width(), other.box.width(), by) && isNear(one.box.height(), other.box.height(), by);
}

bool shareLook(const Thing& one, const Thing& other)
{
    return one.isBold == other.isBold && one.ink == other.ink && one.fill == other.fill;
}

// Everything that makes two things equals has to agree, colours too. Heights of letters may differ
// a little: 20 and 20.5 pass, 20 and 21 don't.
bool isAlike(const Thing& one, const Thing& other)
{
    constexpr double same = 0.03;
    return one.kind == other.kind && one.isPainted == other.isPainted && one.form == other.form &&
           one.lines.isEmpty() == other.lines.isEmpty() && one.isMarked == other.isMarked &&
           isNear(one.height, other.height, same) && shareLook(one, other);
}

// Words in one size on forms of one kind, whatever their colours.
bool saysAsLoudly(const Thing& one, const Thing& other)
{
    constexpr double same = 0.03;
    return one.isPainted && other.isPainted && one.form == other.form && !one.lines.isEmpty() &&
           !other.lines.isEmpty() && one.isMarked == other.isMarked && isNear(one.height, other.height, same) &&
           one.isBold == other.isBold;
}

// Of what can be seen, with the marks that stand before its lines.
QRectF withMarks(const Thing& thing)
{
    // Letters 20 high get 22 more at the left for the mark. A form keeps its box, since what
    // stands in it doesn't reach out of it.
    constexpr double ofLine = 1.1;
    return thing.isMarked && !thing.hasForm() ? thing.box.adjusted(-ofLine * thing.height, 0, 0, 0) : thing.box;
}

} // namespace

Relations::Torn Comparison::run()
{
    // Each pair comes up once, the later thing with the earlier one, so the comparisons have to
    // name both themselves where both are concerned.
    for (int i = 0; i < m_things.size(); ++i) {
        const Pair& one = m_things[i];
        if (isSmaller(one))
            m_torn.smaller += one.was->id;
        if (one.was->kind == Kind::Line)
            compareEnds(one);
        else if (!one.was->isTitle)
            for (int j = 0; j < i; ++j)
                if (const Pair& other = m_things[j]; !other.was->isTitle) {
                    // Equals are compared in full. Those that differ only in colour or kind are
                    // held to one size of letters and nothing else.
                    if (isAlike(*one.was, *other.was))
                        compareLikes(one, other);
                    else if (saysAsLoudly(*one.was, *other.was) &&
                             !isNear(one.now->height, other.now->height, otherLetters))
                        add(m_torn.unlike, one, other);
                    compareAir(one, other);
                    if (wereLevel(*one.was, *other.was))
                        compareLevels(one, other);
                    // Both ways round, so that each of the two comes first once.
                    compareWithRow(one, other);
                    compareWithRow(other, one);
                }
        compareWithHeadline(one);
        compareWithNamed(one);
        compareWithPictures(one);
        compareWithLine(one);
        compareWithPage(one);
        // Only what comes earlier on the slide, and so lies behind, can be the ground of a thing.
        for (int j = 0; j < i; ++j)
            compareWithGround(one, m_things[j]);
    }
    return m_torn;
}

bool Comparison::isHardToReadOn(const Thing& panel) const
{
    // Words that were faint before are held against what they had: with a contrast of 3 they count
    // only below 2.4, or below visibleContrast where that is lower.
    constexpr double clearlyLess = 0.8;
    return std::any_of(m_things.begin(), m_things.end(), [&](const Pair& one) {
        return !one.now->isPainted && panel.box.intersects(one.now->box) &&
               one.now->contrast < std::min(visibleContrast, clearlyLess * one.was->contrast);
    });
}

// Something stands partly on it.
bool Comparison::isCutBy(const Thing& panel) const
{
    constexpr double some = 0.1, thin = 4 /* points */;
    return std::any_of(m_things.begin(), m_things.end(), [&](const Pair& one) {
        const QRectF& box = one.now->box;
        // A form is cut as a whole, words line by line. So a panel that holds some lines fully and
        // leaves out the others cuts nothing.
        const QVector<QRectF> parts = one.now->hasForm() ? QVector<QRectF>{box} : one.now->lines;
        return std::min(box.width(), box.height()) > thin * m_unit &&
               std::any_of(parts.begin(), parts.end(), [&](const QRectF& part) {
                   // Cut means that between a tenth and nine tenths of the part lie on the panel.
                   // A part that holds the whole panel is what the panel stands on, and isn't cut
                   // by it.
                   const double share = shareIn(part, panel.box);
                   return share > some && share < 1 - some && !part.contains(panel.box);
               });
    });
}

void Comparison::add(QSet<int>& torn, const Pair& one, const Pair& other)
{
    // Both are named, since a lost bond doesn't tell which of them caused it. The ids are those
    // from before the change.
    torn += one.was->id;
    torn += other.was->id;
}

// It lay over others or over an edge: then it had to change.
bool Comparison::wasCramped(const Thing& thing) const
{
    constexpr double some = 0.02, nearlyAll = 0.95;
    QRectF letters;
    for (const QRectF& line : thing.lines)
        letters |= line;
    return !m_page.contains(thing.box) || (thing.isPainted && !grown(thing.box, m_unit).contains(letters)) ||
           std::any_of(m_things.begin(), m_things.end(), [&](const Pair& other) {
               const QRectF& there = other.was->box;
               const auto [behind, front] = std::minmax({&thing, other.was}); // in their order on the slide
               // A picture in front of bare words covers them even if they lie wholly below it, so
               // the upper limit doesn't apply there.
               const bool hidesWords = front->kind == Kind::Picture && !behind->hasForm();
               const double share = std::max(shareIn(thing.box, there), shareIn(there, thing.box));
               // An overlap of 0.4 is cramped, while one of 1 is a thing lying on its card, as it
               // should. The thing itself is told by its address, so callers must pass the one in
               // m_things and not a copy.
               return other.was != &thing && other.was->kind != Kind::Line && share > some &&
                      (share < nearlyAll || hidesWords);
           });
}

// Of several pictures one may give a little to the others, and more where all of them gain clearly.
double Comparison::leastOfPictures() const
{
    // Factors for the sides of a picture, chosen by the area of all pictures together. Two that
    // had 20000 may each go down to 0.85 of their sides if they have 20000 now, to 0.8 if they
    // have 23000, but only to 0.97 if they have 19000, as then the loss isn't made up for by the
    // others.
    constexpr double alone = 0.97, amongOthers = 0.85, amongLarger = 0.8;
    constexpr double clearly = 1.1; // area
    double was = 0, now = 0;
    int count = 0;
    for (const Pair& one : m_things)
        if (one.was->kind == Kind::Picture) {
            was += areaOf(one.was->box);
            now += areaOf(one.now->box);
            ++count;
        }
    return count < 2 || now < alone * was ? alone : now > clearly * was ? amongLarger : amongOthers;
}

bool Comparison::isSmaller(const Pair& one) const
{
    constexpr double letters = 0.95;
    const double picture = leastOfPictures();
    const QSizeF was = one.was->box.size(), now = one.now->box.size();
    // Both the height of the letters and the advance of the lines have to fall below 0.95 of what
    // they were.
    const bool hasSmallerLetters = one.now->height < letters * one.was->height && // lines may only come closer
                                   one.now->advance < letters * one.was->advance;
    // Both sides have to shrink. A picture that only gets narrower or only lower isn't smaller in
    // this sense.
    const bool isSmallerPicture =
        one.was->kind == Kind::Picture && now.width() < picture * was.width() && now.height() < picture * was.height();
    // The check for a cramped place comes last, as it goes through all things and is needed only
    // for what did shrink.
    return !one.was->isTitle && (hasSmallerLetters || isSmallerPicture) && !wasCramped(*one.was);
}

bool Comparison::areInLine(const Thing& one, const Thing& other, double by) const
{
    // One shared middle is enough, across or upright, so this holds for rows as well as for
    // columns.
    const QPointF apart = one.box.center() - other.box.center();
    return std::abs(apart.x()) < by || std::abs(apart.y()) < by;
}

// As they do when a drawing grows as one.
bool Comparison::moveAsOne(const Pair& one, const Pair& other) const
{
    // The other one is the measure: its change is applied to the middle of the first. If it
    // doubles from 100 by 100 at the page's corner, a middle at (150, 50) is expected at (300,
    // 100).
    const QPointF there = transformBetween(other.was->box, other.now->box).map(one.was->box.center());
    return QLineF(there, one.now->box.center()).length() < std::max(m_outOfLine, one.now->height / 2);
}

void Comparison::compareLikes(const Pair& one, const Pair& other)
{
    constexpr double sameSize = 0.02, otherSize = 0.05;
    const bool hadOneSize = one.was->hasForm() && shareSize(*one.was, *other.was, sameSize);
    const bool areLabels = isLabel(*one.was) && isLabel(*other.was);
    // If one of two labels could hardly be read, a new colour for it may be needed, so a different
    // look then isn't held against them.
    const bool couldBeRead = std::min(one.was->contrast, other.was->contrast) >= readableContrast;
    if (!isNear(one.now->height, other.now->height, otherLetters) ||
        (areLabels && couldBeRead && !shareLook(*one.now, *other.now)))
        add(m_torn.unlike, one, other);
    const double apart = std::max(m_outOfLine, one.now->height / 2);
    // Only forms of one size or single lines make a row here. Texts of several lines have middles
    // that move with every line break.
    const bool hadOneRow =
        (hadOneSize || (!one.was->hasForm() && one.was->lines.size() == 1 && other.was->lines.size() == 1)) &&
        areInLine(*one.was, *other.was, m_inLine);
    // More ways to pass than before: a shared middle, a shared top, or a place that fits the
    // change of the other.
    const bool hasOneRow = areInLine(*one.now, *other.now, apart) ||
                           std::abs(one.now->box.top() - other.now->box.top()) < apart || moveAsOne(one, other);
    // Sizes had to be within 0.02 before and may now differ by 0.05. Widths of 100 and 101 that
    // become 100 and 104 pass; 100 and 110 don't.
    if ((hadOneSize && !shareSize(*one.now, *other.now, otherSize)) || (hadOneRow && !hasOneRow))
        add(m_torn.apart, one, other);
}

// Words stand beside other words or a form without running on into them.
void Comparison::compareAir(const Pair& one, const Pair& other)
{
    constexpr double least = 0.7, less = 0.6; // of a line's height; of what it was
    constexpr double level = 0.3;             // of the lower one's height
    const auto becomesPanel = [](const Pair& words) { return words.now->hasForm() && !words.was->hasForm(); };
    // Two forms keep their distance by other rules. Words that get a form of their own now reach
    // farther than their letters did, so their gaps can't be compared.
    if ((one.was->hasForm() && other.was->hasForm()) || one.was->kind == Kind::Line || other.was->kind == Kind::Line ||
        becomesPanel(one) || becomesPanel(other))
        return;
    const auto gapIn = [&](const Thing& thing, const Thing& next) -> std::optional<double> {
        const QRectF box = besideWords(thing.form, withMarks(thing), next.box);
        const QRectF there = besideWords(next.form, withMarks(next), thing.box);
        // Without enough shared height they don't stand beside each other, and there is no gap to
        // speak of. That is why this gives nothing rather than zero.
        if (sharedHeight(box, there) < level * std::min(box.height(), there.height()))
            return {};
        // One of the two differences is negative, depending on which stands at the left. From 0 to
        // 100 and from 120 to 200 they are 20 and -200, so the gap is 20. Where the two overlap it
        // is negative as well.
        return std::max(there.left() - box.right(), box.left() - there.right());
    };
    const auto was = gapIn(*one.was, *other.was), now = gapIn(*one.now, *other.now);
    const double line = std::max(one.now->height, other.now->height);
    if (was && now && *was > 0 && *now < least * line && *now < less * *was && !haveEdgeBetween(one, other))
        for (const Pair& words : {one, other})
            if (!words.was->hasForm()) // what stands in a form doesn't reach out of it
                m_torn.apart += words.was->id;
}

// One of them stands on a card, beside which the other does.
bool Comparison::haveEdgeBetween(const Pair& one, const Pair& other) const
{
    return std::any_of(m_things.begin(), m_things.end(), [&](const Pair& card) {
        const auto holds = [&](const Pair& thing) {
            // It has to lie on the card before and after, so an edge that only one of the slides
            // shows doesn't keep the two apart.
            return card.was->box.contains(thing.was->box) && card.now->box.contains(thing.now->box);
        };
        return card.was->isPainted && card.was != one.was && card.was != other.was && holds(one) != holds(other);
    });
}

// A picture that fills the page up to an edge still does.
void Comparison::compareWithPage(const Pair& one)
{
    constexpr double most = 0.95; // of that edge
    if (one.was->kind != Kind::Picture)
        return;
    const QRectF &was = one.was->box, &now = one.now->box;
    const double nearly = m_unit, left = 2 * m_unit;
    // Cut to the page first, so that what hangs over its edge doesn't count. On a page 540 high,
    // more than 513 have to be filled.
    const bool isHigh = (was & m_page).height() > most * m_page.height();
    const bool isWide = (was & m_page).width() > most * m_page.width();
    // Each edge is judged by itself. A picture that was within one unit of it is torn once it
    // stands more than two units inside; reaching out farther does no harm.
    if ((isHigh && ((was.left() < m_page.left() + nearly && now.left() > m_page.left() + left) ||
                    (was.right() > m_page.right() - nearly && now.right() < m_page.right() - left))) ||
        (isWide && ((was.top() < m_page.top() + nearly && now.top() > m_page.top() + left) ||
                    (was.bottom() > m_page.bottom() - nearly && now.bottom() < m_page.bottom() - left))))
        m_torn.apart += one.was->id;
}

// Shapes of one form, whatever their colours, or columns of text.
bool Comparison::wereLevel(const Thing& one, const Thing& other) const
{
    constexpr double same = 0.02;
    const bool areBeside = one.box.right() <= other.box.left() || other.box.right() <= one.box.left();
    // Forms have to share their size, bare texts the height of their letters, since a column may
    // well be longer than the one beside it.
    const bool haveOneForm = one.kind == other.kind && one.form == other.form && one.isPainted == other.isPainted &&
                             one.lines.isEmpty() == other.lines.isEmpty() &&
                             (one.hasForm() ? shareSize(one, other, same) : isNear(one.height, other.height, same));
    return areBeside && haveOneForm && std::abs(one.box.top() - other.box.top()) < m_inLine;
}

// A row stays one, or becomes a column.
void Comparison::compareLevels(const Pair& one, const Pair& other)
{
    const QRectF &box = one.now->box, &there = other.now->box;
    // One left edge or one middle makes a column of what was a row, and that is allowed. Only a
    // step that is neither is torn.
    const bool areStacked = std::abs(box.left() - there.left()) < m_outOfLine ||
                            std::abs(box.center().x() - there.center().x()) < m_outOfLine;
    if (std::abs(box.top() - there.top()) > m_outOfLine && !areStacked)
        add(m_torn.apart, one, other);
}

// Boxes belong to drawings, which grow as one.
void Comparison::compareWithHeadline(const Pair& one)
{
    const bool isShown = one.was->kind == Kind::Picture || one.was->kind == Kind::Media ||
                         one.was->kind == Kind::Chart || one.was->kind == Kind::Table;
    // A thing that was cramped had to move, so it is excused before any headline is looked at.
    if (isShown && !wasCramped(*one.was) && std::any_of(m_things.begin(), m_things.end(), [&](const Pair& other) {
            return other.was->isHeadline && leavesHeadline(one, other, m_unit);
        }))
        m_torn.apart += one.was->id;
}

// What stands on a shape or a picture stays there.
void Comparison::compareWithGround(const Pair& one, const Pair& ground)
{
    constexpr double all = 0.95, most = 0.8;
    if (one.was->hasForm() && one.was->kind != Kind::Line && !one.was->isTitle && ground.was->hasForm() &&
        ground.was->kind != Kind::Line && shareIn(one.was->box, ground.was->box) > all &&
        (shareIn(one.now->box, ground.now->box) < most || leavesMiddle(one, ground) || leavesSpot(one, ground)))
        add(m_torn.apart, one, ground);
}

// Of what it stands on, across or upright.
bool Comparison::leavesMiddle(const Pair& one, const Pair& ground) const
{
    constexpr double nearly = 0.02, clearly = 0.05; // of the ground
    // On a ground 400 wide a thing up to 8 off counts as in the middle, and has left it when more
    // than 20 off, unless the fixed limits are larger. These take over on small grounds, where a
    // share would be too strict.
    const auto leaves = [&](double was, double now, double wasWide, double isWide) {
        return std::abs(was) < std::max(m_inLine, nearly * wasWide) &&
               std::abs(now) > std::max(m_outOfLine, clearly * isWide);
    };
    const QPointF was = one.was->box.center() - ground.was->box.center();
    const QPointF now = one.now->box.center() - ground.now->box.center();
    const QSizeF former = ground.was->box.size(), present = ground.now->box.size();
    // Either direction is enough: what stays in the middle across but not upright has left it too.
    return leaves(was.x(), now.x(), former.width(), present.width()) ||
           leaves(was.y(), now.y(), former.height(), present.height());
}

// A mark on a map or a photo shows something there.
bool Comparison::leavesSpot(const Pair& mark, const Pair& ground) const
{
    constexpr double largest = 0.02; // of the map
    // Only small things are marks: on a ground of 400 by 400 those below 3200, so 50 by 50 is one
    // and 60 by 60 isn't. The ground is passed second because its change is the measure of where
    // the mark belongs.
    return ground.was->hasPlaces && areaOf(mark.was->box) < largest * areaOf(ground.was->box) &&
           !moveAsOne(mark, ground);
}
