#include "service/composing/changes/relations.h"

#include "service/composing/changes/bonds.h"
#include "service/composing/tidying/drawing.h"
#include "service/composing/tidying/forms.h"
#include "service/package/geometry.h"

#include <QLineF>

using Kind = SlideShape::Kind;
using Thing = Relations::Thing;
using Pair = Relations::Pair;

namespace
{

enum Side { Above, Below, Left, Right, On };

Side sideOf(const QRectF& label, const QRectF& thing)
{
    constexpr double within = 0.3; // of the label's height
    const double above = thing.top() - label.bottom(), below = label.top() - thing.bottom();
    const double left = thing.left() - label.right(), right = label.left() - thing.right();
    const double most = std::max({above, below, left, right});
    return most < -within * label.height() ? On
           : most == above                 ? Above
           : most == below                 ? Below
           : most == left                  ? Left
                                           : Right;
}

// Rather than corner to corner.
bool areFaceToFace(const QRectF& one, const QRectF& other)
{
    const auto reaches = [](const QRectF& box, const QPointF& middle) {
        return (box.left() < middle.x() && middle.x() < box.right()) ||
               (box.top() < middle.y() && middle.y() < box.bottom());
    };
    return reaches(one, other.center()) || reaches(other, one.center());
}

QVector<QPointF> endsOf(const SlideShape& line)
{
    const pugi::xml_node frame = line.node.child("p:spPr").child("a:xfrm");
    const QPointF middle = line.box.center();
    const double wide = (frame.attribute("flipH").as_bool() ? -1 : 1) * line.box.width();
    const double high = (frame.attribute("flipV").as_bool() ? -1 : 1) * line.box.height();
    const QPointF half = QTransform().rotate(line.rotation).map(QPointF(wide, high) / 2);
    return {middle - half, middle + half};
}

double distanceToEdge(const Thing& thing, const QPointF& point)
{
    const QRectF& box = thing.box;
    if (thing.form == "ellipse" || thing.form == "flowChartConnector") {
        const QPointF away = point - box.center();
        const double by = std::hypot(away.x() / (box.width() / 2), away.y() / (box.height() / 2));
        return std::abs(1 - 1 / std::max(0.001, by)) * std::hypot(away.x(), away.y());
    }
    const double inside =
        std::min({point.x() - box.left(), box.right() - point.x(), point.y() - box.top(), box.bottom() - point.y()});
    return inside >= 0 ? inside : gapBetween(box, {point, QSizeF(0, 0)});
}

bool isNear(double one, double other, double by)
{
    return std::abs(one - other) <= by * std::max(std::abs(one), std::abs(other));
}

bool shareSize(const Thing& one, const Thing& other, double by)
{
    return isNear(one.box.width(), other.box.width(), by) && isNear(one.box.height(), other.box.height(), by);
}

bool shareLook(const Thing& one, const Thing& other)
{
    return one.isBold == other.isBold && one.ink == other.ink && one.fill == other.fill;
}

bool isAlike(const Thing& one, const Thing& other)
{
    constexpr double same = 0.03;
    return one.kind == other.kind && one.isPainted == other.isPainted && one.form == other.form &&
           one.lines.isEmpty() == other.lines.isEmpty() && one.isMarked == other.isMarked &&
           isNear(one.height, other.height, same) && shareLook(one, other);
}

bool isLabel(const Thing& thing)
{
    constexpr int longest = 30;
    return thing.lines.size() == 1 && !thing.isMarked && thing.length <= longest;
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
    constexpr double ofLine = 1.1;
    return thing.isMarked && !thing.hasForm() ? thing.box.adjusted(-ofLine * thing.height, 0, 0, 0) : thing.box;
}

// Below or above a picture.
bool mayBeCaption(const Thing& thing)
{
    constexpr int longest = 120, mostLines = 3;
    return !thing.lines.isEmpty() && thing.lines.size() <= mostLines && !thing.isMarked && thing.length <= longest;
}

// How far the line would have to go on beyond this end to meet the box; nothing where it passes by.
std::optional<double> distanceAhead(const Thing& line, int end, const QRectF& box)
{
    const QPointF from = line.ends[end], way = from - line.ends[1 - end];
    const double length = std::hypot(way.x(), way.y());
    if (length <= 0)
        return {};
    double enters = 0, leaves = 1e9;
    for (const auto& [at, step, low, high] : {std::tuple(from.x(), way.x() / length, box.left(), box.right()),
                                              std::tuple(from.y(), way.y() / length, box.top(), box.bottom())}) {
        if (std::abs(step) < 1e-6) {
            if (at < low || at > high)
                return {};
            continue;
        }
        const auto [near, far] = std::minmax({(low - at) / step, (high - at) / step});
        enters = std::max(enters, near);
        leaves = std::min(leaves, far);
    }
    return enters <= leaves ? std::optional(enters) : std::nullopt;
}

class Comparison
{
public:
    Comparison(const QVector<Pair>& things, const QSizeF& page, double unit)
        : m_things(things)
        , m_page({}, page)
        , m_unit(unit)
        , m_inLine(2 * unit)
        , m_outOfLine(5 * unit)
    {
    }

    Relations::Torn run()
    {
        for (int i = 0; i < m_things.size(); ++i) {
            const Pair& one = m_things[i];
            if (isSmaller(one))
                m_torn.smaller += one.was->id;
            if (one.was->kind == Kind::Line)
                compareEnds(one);
            else if (!one.was->isTitle)
                for (int j = 0; j < i; ++j)
                    if (const Pair& other = m_things[j]; !other.was->isTitle) {
                        if (isAlike(*one.was, *other.was))
                            compareLikes(one, other);
                        else if (saysAsLoudly(*one.was, *other.was) &&
                                 !isNear(one.now->height, other.now->height, otherLetters))
                            add(m_torn.unlike, one, other);
                        compareAir(one, other);
                        if (wereLevel(*one.was, *other.was))
                            compareLevels(one, other);
                        compareWithRow(one, other);
                        compareWithRow(other, one);
                    }
            compareWithHeadline(one);
            compareWithNamed(one);
            compareWithLine(one);
            compareWithPage(one);
            for (int j = 0; j < i; ++j)
                compareWithGround(one, m_things[j]);
        }
        return m_torn;
    }

    bool isHardToReadOn(const Thing& panel) const
    {
        constexpr double clearlyLess = 0.8;
        return std::any_of(m_things.begin(), m_things.end(), [&](const Pair& one) {
            return !one.now->isPainted && panel.box.intersects(one.now->box) &&
                   one.now->contrast < std::min(visibleContrast, clearlyLess * one.was->contrast);
        });
    }

    // Something stands partly on it.
    bool isCutBy(const Thing& panel) const
    {
        constexpr double some = 0.1, thin = 4 /* points */;
        return std::any_of(m_things.begin(), m_things.end(), [&](const Pair& one) {
            const QRectF& box = one.now->box;
            const QVector<QRectF> parts = one.now->hasForm() ? QVector<QRectF>{box} : one.now->lines;
            return std::min(box.width(), box.height()) > thin * m_unit &&
                   std::any_of(parts.begin(), parts.end(), [&](const QRectF& part) {
                       const double share = shareIn(part, panel.box);
                       return share > some && share < 1 - some && !part.contains(panel.box);
                   });
        });
    }

private:
    static void add(QSet<int>& torn, const Pair& one, const Pair& other)
    {
        torn += one.was->id;
        torn += other.was->id;
    }

    // It lay over others or over an edge: then it had to change.
    bool wasCramped(const Thing& thing) const
    {
        constexpr double some = 0.02, nearlyAll = 0.95;
        QRectF letters;
        for (const QRectF& line : thing.lines)
            letters |= line;
        return !m_page.contains(thing.box) || (thing.isPainted && !grown(thing.box, m_unit).contains(letters)) ||
               std::any_of(m_things.begin(), m_things.end(), [&](const Pair& other) {
                   const QRectF& there = other.was->box;
                   const auto [behind, front] = std::minmax({&thing, other.was}); // in their order on the slide
                   const bool hidesWords = front->kind == Kind::Picture && !behind->hasForm();
                   const double share = std::max(shareIn(thing.box, there), shareIn(there, thing.box));
                   return other.was != &thing && other.was->kind != Kind::Line && share > some &&
                          (share < nearlyAll || hidesWords);
               });
    }

    // Of several pictures one may give a little to the others.
    double leastOfPictures() const
    {
        constexpr double alone = 0.97, amongOthers = 0.85;
        double was = 0, now = 0;
        int count = 0;
        for (const Pair& one : m_things)
            if (one.was->kind == Kind::Picture) {
                was += areaOf(one.was->box);
                now += areaOf(one.now->box);
                ++count;
            }
        return count > 1 && now > alone * was ? amongOthers : alone;
    }

    bool isSmaller(const Pair& one) const
    {
        constexpr double letters = 0.95;
        const double picture = leastOfPictures();
        const QSizeF was = one.was->box.size(), now = one.now->box.size();
        const bool hasSmallerLetters = one.now->height < letters * one.was->height && // lines may only come closer
                                       one.now->advance < letters * one.was->advance;
        const bool isSmallerPicture = one.was->kind == Kind::Picture && now.width() < picture * was.width() &&
                                      now.height() < picture * was.height();
        return !one.was->isTitle && (hasSmallerLetters || isSmallerPicture) && !wasCramped(*one.was);
    }

    bool areInLine(const Thing& one, const Thing& other, double by) const
    {
        const QPointF apart = one.box.center() - other.box.center();
        return std::abs(apart.x()) < by || std::abs(apart.y()) < by;
    }

    // As they do when a drawing grows as one.
    bool moveAsOne(const Pair& one, const Pair& other) const
    {
        const QPointF there = transformBetween(other.was->box, other.now->box).map(one.was->box.center());
        return QLineF(there, one.now->box.center()).length() < std::max(m_outOfLine, one.now->height / 2);
    }

    void compareLikes(const Pair& one, const Pair& other)
    {
        constexpr double sameSize = 0.02, otherSize = 0.05;
        const bool hadOneSize = one.was->hasForm() && shareSize(*one.was, *other.was, sameSize);
        const bool areLabels = isLabel(*one.was) && isLabel(*other.was);
        const bool couldBeRead = std::min(one.was->contrast, other.was->contrast) >= readableContrast;
        if (!isNear(one.now->height, other.now->height, otherLetters) ||
            (areLabels && couldBeRead && !shareLook(*one.now, *other.now)))
            add(m_torn.unlike, one, other);
        const double apart = std::max(m_outOfLine, one.now->height / 2);
        const bool hadOneRow =
            (hadOneSize || (!one.was->hasForm() && one.was->lines.size() == 1 && other.was->lines.size() == 1)) &&
            areInLine(*one.was, *other.was, m_inLine);
        const bool hasOneRow = areInLine(*one.now, *other.now, apart) ||
                               std::abs(one.now->box.top() - other.now->box.top()) < apart || moveAsOne(one, other);
        if ((hadOneSize && !shareSize(*one.now, *other.now, otherSize)) || (hadOneRow && !hasOneRow))
            add(m_torn.apart, one, other);
    }

    // Words stand beside other words or a form without running on into them.
    void compareAir(const Pair& one, const Pair& other)
    {
        constexpr double least = 0.7, less = 0.6; // of a line's height; of what it was
        constexpr double level = 0.3;             // of the lower one's height
        const auto becomesPanel = [](const Pair& words) { return words.now->hasForm() && !words.was->hasForm(); };
        if ((one.was->hasForm() && other.was->hasForm()) || one.was->kind == Kind::Line ||
            other.was->kind == Kind::Line || becomesPanel(one) || becomesPanel(other))
            return;
        const auto gapIn = [&](const Thing& thing, const Thing& next) -> std::optional<double> {
            const QRectF box = besideWords(thing.form, withMarks(thing), next.box);
            const QRectF there = besideWords(next.form, withMarks(next), thing.box);
            if (sharedHeight(box, there) < level * std::min(box.height(), there.height()))
                return {};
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
    bool haveEdgeBetween(const Pair& one, const Pair& other) const
    {
        return std::any_of(m_things.begin(), m_things.end(), [&](const Pair& card) {
            const auto holds = [&](const Pair& thing) {
                return card.was->box.contains(thing.was->box) && card.now->box.contains(thing.now->box);
            };
            return card.was->isPainted && card.was != one.was && card.was != other.was && holds(one) != holds(other);
        });
    }

    // A picture that fills the page up to an edge still does.
    void compareWithPage(const Pair& one)
    {
        constexpr double most = 0.95; // of that edge
        if (one.was->kind != Kind::Picture)
            return;
        const QRectF &was = one.was->box, &now = one.now->box;
        const double nearly = m_unit, left = 2 * m_unit;
        const bool isHigh = (was & m_page).height() > most * m_page.height();
        const bool isWide = (was & m_page).width() > most * m_page.width();
        if ((isHigh && ((was.left() < m_page.left() + nearly && now.left() > m_page.left() + left) ||
                        (was.right() > m_page.right() - nearly && now.right() < m_page.right() - left))) ||
            (isWide && ((was.top() < m_page.top() + nearly && now.top() > m_page.top() + left) ||
                        (was.bottom() > m_page.bottom() - nearly && now.bottom() < m_page.bottom() - left))))
            m_torn.apart += one.was->id;
    }

    // Shapes of one form, whatever their colours, or columns of text.
    bool wereLevel(const Thing& one, const Thing& other) const
    {
        constexpr double same = 0.02;
        const bool areBeside = one.box.right() <= other.box.left() || other.box.right() <= one.box.left();
        const bool haveOneForm = one.kind == other.kind && one.form == other.form && one.isPainted == other.isPainted &&
                                 one.lines.isEmpty() == other.lines.isEmpty() &&
                                 (one.hasForm() ? shareSize(one, other, same) : isNear(one.height, other.height, same));
        return areBeside && haveOneForm && std::abs(one.box.top() - other.box.top()) < m_inLine;
    }

    // A row stays one, or becomes a column.
    void compareLevels(const Pair& one, const Pair& other)
    {
        const QRectF &box = one.now->box, &there = other.now->box;
        const bool areStacked = std::abs(box.left() - there.left()) < m_outOfLine ||
                                std::abs(box.center().x() - there.center().x()) < m_outOfLine;
        if (std::abs(box.top() - there.top()) > m_outOfLine && !areStacked)
            add(m_torn.apart, one, other);
    }

    // Boxes belong to drawings, which grow as one.
    void compareWithHeadline(const Pair& one)
    {
        const bool isShown = one.was->kind == Kind::Picture || one.was->kind == Kind::Media ||
                             one.was->kind == Kind::Chart || one.was->kind == Kind::Table;
        if (isShown && !wasCramped(*one.was) && std::any_of(m_things.begin(), m_things.end(), [&](const Pair& other) {
                return other.was->isHeadline && leavesHeadline(one, other, m_unit);
            }))
            m_torn.apart += one.was->id;
    }

    // Names at the side of a row of forms, as in a table drawn by hand.
    void compareWithRow(const Pair& label, const Pair& form)
    {
        const auto isBeside = [](const Thing& one, const Thing& other) {
            return one.box.right() <= other.box.left() || other.box.right() <= one.box.left();
        };
        const auto apart = [](const Thing& one, const Thing& other) {
            return std::abs(one.box.center().y() - other.box.center().y());
        };
        if (isLabel(*label.was) && !label.was->hasForm() && !label.was->isTitle && form.was->isPainted &&
            isLabel(*form.was) && isBeside(*label.was, *form.was) && isBeside(*label.now, *form.now) &&
            apart(*label.was, *form.was) < m_inLine && apart(*label.now, *form.now) > m_outOfLine)
            add(m_torn.apart, label, form);
    }

    // What stands on a shape or a picture stays there.
    void compareWithGround(const Pair& one, const Pair& ground)
    {
        constexpr double all = 0.95, most = 0.8;
        if (one.was->hasForm() && one.was->kind != Kind::Line && !one.was->isTitle && ground.was->hasForm() &&
            ground.was->kind != Kind::Line && shareIn(one.was->box, ground.was->box) > all &&
            (shareIn(one.now->box, ground.now->box) < most || leavesMiddle(one, ground) || leavesSpot(one, ground)))
            add(m_torn.apart, one, ground);
    }

    // Of what it stands on, across or upright.
    bool leavesMiddle(const Pair& one, const Pair& ground) const
    {
        constexpr double nearly = 0.02, clearly = 0.05; // of the ground
        const auto leaves = [&](double was, double now, double wasWide, double isWide) {
            return std::abs(was) < std::max(m_inLine, nearly * wasWide) &&
                   std::abs(now) > std::max(m_outOfLine, clearly * isWide);
        };
        const QPointF was = one.was->box.center() - ground.was->box.center();
        const QPointF now = one.now->box.center() - ground.now->box.center();
        const QSizeF former = ground.was->box.size(), present = ground.now->box.size();
        return leaves(was.x(), now.x(), former.width(), present.width()) ||
               leaves(was.y(), now.y(), former.height(), present.height());
    }

    // A mark on a map or a photo shows something there.
    bool leavesSpot(const Pair& mark, const Pair& ground) const
    {
        constexpr double largest = 0.02; // of the map
        return ground.was->hasPlaces && areaOf(mark.was->box) < largest * areaOf(ground.was->box) &&
               !moveAsOne(mark, ground);
    }

    static bool isCaptionOf(const QRectF& words, const Thing& picture)
    {
        const Side side = sideOf(words, picture.box);
        return picture.kind == Kind::Picture && (side == Above || side == Below);
    }

    // A label and the nearest shape, or a caption and its picture.
    void compareWithNamed(const Pair& label)
    {
        constexpr double near = 0.8, away = 1.6; // of a line's height
        constexpr double largest = 0.5;          // of the page; others are grounds
        const bool isShort = isLabel(*label.was);
        if ((!isShort && !mayBeCaption(*label.was)) || label.was->hasForm() || label.was->isTitle ||
            wasCramped(*label.was))
            return;
        const QRectF &was = label.was->box, &now = label.now->box;
        const Pair* named = nullptr;
        double gap = near * label.was->height;
        for (const Pair& other : m_things)
            if (const double width = gapBetween(was, other.was->box);
                other.was != label.was && other.was->hasForm() && other.was->kind != Kind::Line && width < gap &&
                areFaceToFace(was, other.was->box) && (isShort || isCaptionOf(was, *other.was)) &&
                areaOf(other.was->box) < largest * areaOf(m_page)) {
                named = &other;
                gap = width;
            }
        if (!named || moveAsOne(label, *named))
            return;
        const QRectF &thing = named->was->box, &there = named->now->box;
        const Side side = sideOf(was, thing);
        const bool wasCentred = (side == Above || side == Below) &&
                                std::abs(was.center().x() - thing.center().x()) < m_inLine &&
                                std::abs(was.left() - thing.left()) > label.was->height / 2;
        if (sideOf(now, there) != side || gapBetween(now, there) > away * label.now->height ||
            (named->was->kind == Kind::Picture && leavesPlaceAt(label, *named, side)))
            add(m_torn.moved, label, *named);
        else if (wasCentred &&
                 std::abs(now.center().x() - there.center().x()) > std::max(m_outOfLine, label.now->height / 2))
            add(m_torn.unlike, label, *named);
    }

    // Neither its ends nor its middle are where they were beside those of the picture.
    bool leavesPlaceAt(const Pair& label, const Pair& picture, Side side) const
    {
        constexpr double widest = 1.2; // by its picture; others speak of more than that
        const bool isAcross = side == Above || side == Below;
        const auto awayOf = [&](const QRectF& words, const QRectF& shown) {
            const QPointF before = words.topLeft() - shown.topLeft(),
                          behind = words.bottomRight() - shown.bottomRight();
            return isAcross ? std::pair(before.x(), behind.x()) : std::pair(before.y(), behind.y());
        };
        const auto [before, behind] = awayOf(label.was->box, picture.was->box);
        const auto [nowBefore, nowBehind] = awayOf(label.now->box, picture.now->box);
        const double moved = std::min({std::abs(nowBefore - before), std::abs(nowBehind - behind),
                                       std::abs(nowBefore + nowBehind - before - behind) / 2});
        return side != On && label.was->box.width() < widest * picture.was->box.width() &&
               moved > std::max(m_outOfLine, label.now->height / 2);
    }

    // "Yes" and "no" beside the arrows of a tree.
    void compareWithLine(const Pair& label)
    {
        constexpr double near = 1.2, away = 2; // of a line of words
        if (!isLabel(*label.was) || label.was->hasForm() || label.was->isTitle)
            return;
        const Pair* nearest = nullptr;
        double gap = near * label.was->height;
        for (const Pair& other : m_things)
            if (const double width = gapBetween(label.was->box, other.was->box);
                other.was->kind == Kind::Line && width < gap) {
                nearest = &other;
                gap = width;
            }
        if (nearest && gapBetween(label.now->box, nearest->now->box) > away * label.now->height)
            add(m_torn.apart, label, *nearest);
    }

    // Lines that have touched a shape still do, and those that have pointed at it end beside it.
    void compareEnds(const Pair& line)
    {
        for (int end = 0; end < line.was->ends.size(); ++end)
            for (const Pair& other : m_things)
                if (other.was->hasForm() && other.was->kind != Kind::Line &&
                    leaves(other, line.was->ends[end], line.now->ends[end]))
                    add(m_torn.apart, line, other);
        if (line.was->isStraight() && line.now->isStraight())
            for (const int end : {0, 1})
                for (const Pair& other : m_things)
                    if (!endsAtForm(line, end) && !other.was->hasForm() && !other.was->isTitle)
                        compareAim(line, end, other);
    }

    bool leaves(const Pair& thing, const QPointF& was, const QPointF& now) const
    {
        const double touching = 3 * m_unit, apart = 5 * m_unit, pointing = 14 * m_unit;
        const double former = distanceToEdge(*thing.was, was), distance = distanceToEdge(*thing.now, now);
        if (former >= pointing || distance <= (former < touching ? apart : touching) ||
            QLineF(transformBetween(thing.was->box, thing.now->box).map(was), now).length() <= apart)
            return false;
        const auto offMiddle = [](const QPointF& end, const QRectF& box) { // of a side
            return std::min(std::abs(end.x() - box.center().x()), std::abs(end.y() - box.center().y()));
        };
        return offMiddle(was, thing.was->box) >= apart || offMiddle(now, thing.now->box) >= m_unit ||
               distance >= former + touching;
    }

    // Such as the card that it leads to, wherever on that the words stand.
    bool endsAtForm(const Pair& line, int end) const
    {
        const double touching = 3 * m_unit;
        return std::any_of(m_things.begin(), m_things.end(), [&](const Pair& other) {
            return other.was->hasForm() && other.was->kind != Kind::Line &&
                   distanceToEdge(*other.was, line.was->ends[end]) < touching;
        });
    }

    // It leads to some words, which say what the thing at its other end is.
    void compareAim(const Pair& line, int end, const Pair& words)
    {
        constexpr double near = 24, farther = 1.5; // points
        const auto was = distanceAhead(*line.was, end, words.was->box);
        if (!was || *was > near * m_unit)
            return;
        const auto now = distanceAhead(*line.now, end, grown(words.now->box, m_unit));
        if (!now || *now > farther * near * m_unit)
            add(m_torn.apart, line, words);
    }

    static constexpr double otherLetters = 0.08;

    const QVector<Pair>& m_things;
    const QRectF m_page;
    const double m_unit, m_inLine, m_outOfLine;
    Relations::Torn m_torn;
};

// Pictures of two slides must have one size, else fine edges differ.
QImage asSample(const QImage& painted)
{
    constexpr int width = 320;
    return painted.width() > width ? painted.scaledToWidth(width, Qt::SmoothTransformation) : painted;
}

} // namespace

Relations::Relations(const LaidOutSlide& slide, const Theme& theme, int headline)
    : m_page(slide.content.size)
    , m_unit(slide.content.scale())
{
    constexpr double most = 21; // contrast
    const QImage painted = asSample(slide.painted.picture);
    const QVector<SlideShape>& shapes = slide.content.shapes;
    const auto titles =
        std::count_if(shapes.begin(), shapes.end(), [](auto& one) { return one.placeholder == "title"; });
    for (int i = 0; i < slide.content.shapes.size(); ++i) {
        const SlideShape& shape = slide.content.shapes[i];
        if (shape.isHidden || shape.kind == Kind::Group || slide.content.isHiddenMark(i) || shape.isAnimationCopy ||
            shape.placeholder == "footer")
            continue;
        Thing thing{shape.id, shape.kind, shape.node.child("p:spPr").child("a:prstGeom").attribute("prst").value(),
                    shape.bounds(), shape.bounds()};
        thing.fill = theme.fillOf(shape.node);
        thing.isPainted = shape.isPainted;
        thing.isTitle = shape.placeholder == "title" && titles == 1; // some pages are made of them
        thing.isHeadline = shape.id == headline;
        thing.hasPlaces = shape.kind == Kind::Picture ||
                          (shape.kind == Kind::Text && shape.isPainted && !shape.hasText() && !isPanel(shape));
        if (shape.kind == Kind::Line)
            thing.ends = endsOf(shape);
        thing.contrast = most;
        QRectF letters;
        for (const PaintedLine& line : slide.painted.lines.value(shape.id)) {
            const QString words = line.text.trimmed();
            if (words.isEmpty())
                continue;
            if (thing.lines.isEmpty())
                thing.advance = line.box.width() / std::max(1, widthOf(words));
            thing.lines += line.box;
            thing.height = thing.height > 0 ? std::min(thing.height, line.box.height()) : line.box.height();
            letters |= line.box;
            const auto written = std::find_if(shape.lines.begin(), shape.lines.end(),
                                              [&](const SlideLine& one) { return one.text.contains(words); });
            const QColor ground = shape.rotation == 0 ? shownAround(line.box, painted, m_page) : QColor();
            if (written != shape.lines.end() && written->ink.isValid() && ground.isValid())
                thing.contrast = std::min(thing.contrast, ::contrast(written->ink, ground));
        }
        if (shape.kind == Kind::Text && !shape.isPainted && letters.isEmpty())
            continue;
        if (!shape.isPainted && shape.rotation == 0 && !letters.isEmpty())
            thing.box = letters;
        if (shape.hasText()) {
            const SlideLine& first = shape.lines.first();
            std::tie(thing.isMarked, thing.isBold, thing.ink) =
                std::tuple(first.mark != Mark::None, first.bold, first.ink);
            thing.length = widthOf(shape.text());
        }
        m_things += thing;
    }
}

Relations::Torn Relations::tornIn(const Relations& now) const
{
    constexpr double largest = 0.6; // of the page; others are its ground, as are bands across it
    const QRectF page({}, m_page);
    QHash<int, const Thing*> present;
    for (const Thing& thing : now.m_things)
        present.insert(thing.id, &thing);
    QVector<Pair> things;
    for (const Thing& thing : m_things)
        if (const Thing* there = present.take(thing.id))
            things += Pair{&thing, there};
    Comparison comparison(things, m_page, m_unit);
    Torn torn = comparison.run();
    torn.apart += partedIn(things, m_unit);
    const auto isSpoilt = [&](const Thing* panel) {
        const bool isGround = areaOf(panel->box) > largest * areaOf(page) || panel->box.width() > page.width() - 1;
        return panel->isPainted && panel->kind == Kind::Text && panel->lines.isEmpty() &&
               ((!isGround && comparison.isCutBy(*panel)) || comparison.isHardToReadOn(*panel));
    };
    torn.hasSpoiltGround = std::any_of(present.begin(), present.end(), isSpoilt);
    return torn;
}
