/*
 * Raises the letters of a drawing's texts, grouped by rounded size and by the ground they stand
 * on, so that each group grows by one factor. The groups are planned from the largest size down,
 * and what one reaches limits those after it. For each, a wish gives the upper bound, and a search
 * steps down from it until every text fits. That search also writes place, reach and line state
 * into the texts, and raising them reads these. Planning must be complete before the first text is
 * raised, because raising changes the sizes and boxes that planning measures.
 */
#include "service/composing/tidying/letters/raiser.h"

#include "service/package/markup.h"

namespace
{

using Kind = SlideShape::Kind;

// In points, on a slide of the usual size.
constexpr double boldLetters = 32; // if they become clearly larger
constexpr double boldEntries = 40; // where there are few words, as on a list of contents
constexpr double goodHeading = 30;
constexpr double onCards = 28;        // in whole lines, as on panels that lists get
constexpr double visiblyRaised = 1.1; // what has grown before stays as it is
constexpr double besideChart = 20;    // whose own letters stay small

constexpr double ofCaption = 0.8;    // of larger texts that a slide has
constexpr double besideRemark = 1.2; // sizes: a single one doesn't hold back many others
constexpr double ofMargin = 14;      // of the page's, for labels that have no other room

bool isTurned(const SlideShape& text)
{
    // The remainder lies between -180 and 180, so 359.5 degrees gives -0.5 and still counts as
    // upright, while 90 stays 90.
    return std::abs(std::remainder(text.rotation, 360)) >= 1;
}

} // namespace

Raiser::Raiser(Drawing& drawing, Heights& heights)
    : m_drawing(drawing)
    , m_heights(heights)
    , m_room(drawing)
    , m_nearRoom(drawing, 0.5)
    , m_roomAtEdge(drawing, 0.5, ofMargin)
{
}

bool Raiser::run()
{
    // Set before the plan is made, since growthOf() tries tighter room only with it. It stays set,
    // so a gain() asked for later on the same object counts that room too.
    m_mayComeNearer = true;
    // The whole plan is made first: raise() multiplies m_drawing.raised and replaces boxes, and
    // steps() would measure later kinds against them.
    const QVector<Step> steps = this->steps();
    for (const Step& step : steps)
        for (const Text& text : step.texts)
            raise(text, step.by);
    return !steps.isEmpty();
}

// Makes the same plan as run() but applies none of it. Each text counts with its added width: one
// that is 10 wide and grows by 1.2 adds 2.
double Raiser::gain()
{
    double gain = 0;
    for (const Step& step : steps())
        for (const Text& text : step.texts)
            gain += (step.by - 1) * widthOf(m_drawing.at(text.shape).text());
    return gain;
}

QVector<Raiser::Step> Raiser::steps()
{
    QVector<Step> steps;
    Kinds kinds = findKinds();
    Order order = orderOf(kinds);
    // The map is sorted by size and then ground, so going backwards takes the largest letters
    // first. The limits in `order` rely on this, as they only shrink on the way.
    for (auto kind = kinds.rbegin(); kind != kinds.rend(); ++kind) {
        const double size = kind->first.first * m_drawing.growth;
        order.largest = std::min(order.largest, belowSettled(size));
        // A filtered copy under the same key: the search writes places into it, and the texts in
        // `kinds` keep theirs for later comparisons.
        Kinds::value_type growing{kind->first, this->growing(kind->second)};
        const double by = growing.second.isEmpty() ? 1 : growthOf(growing, kinds, wishFor(*kind, kinds, order));
        // Signs grow by themselves and leave the limits for smaller letters untouched.
        if (kind->first.second == Sign) {
            if (by >= leastRaised)
                steps += Step{growing.second, by};
            continue;
        }
        // The size at which this kind ends up, raised or not. With 20 points and a growth of 1.2
        // it is 24, and smaller kinds may then reach at most 24, or 28.8 if this one is only a
        // remark.
        const double reached = by < leastRaised ? std::max(size, order.least) : size * by;
        order.ofSingle = std::min(order.ofSingle, reached);
        order.largest = std::min(order.largest, isRemark(kind->second) ? besideRemark * reached : reached);
        if (by < leastRaised)
            continue;
        // Needs the places that the search has just stored in the texts.
        keepInLine(growing.second);
        steps += Step{growing.second, by};
    }
    for (Step& free : steps)
        for (const Step& other : qAsConst(steps)) {
            // Labels apart from figures take over the smaller growth of texts on figures if the
            // two growths differ by less than one search step, or if their sizes are close. With
            // sizes of 24 and 20 the ratio is 1.2, so a label's 1.24 drops to the other's 1.16.
            const double larger = free.texts.first().size / other.texts.first().size;
            const bool isAlike = free.by < other.by + 0.04 || // each kind has found its own growth, in steps
                                 (larger > 0.99 && larger < 1.25 && groundOf(other.texts.first().shape) != Sign);
            if (other.by < free.by && isAlike && areOnFigures(other.texts) &&
                std::all_of(free.texts.begin(), free.texts.end(), isLabel) && !areOnFigures(free.texts))
                free.by = other.by;
        }
    levelGrowth(steps, kinds);
    return steps;
}

Raiser::Kinds Raiser::findKinds() const
{
    // Sizes are rounded for the key, so 17.6 and 18.4 both count as 18 and grow together, provided
    // that they have the same ground.
    Kinds kinds;
    for (const int shape : qAsConst(m_drawing.body)) {
        const SlideShape& one = m_drawing.at(shape);
        if (one.hasText() && one.kind == Kind::Text && !one.isHidden && !m_drawing.parted.contains(shape) &&
            !isTurned(one) && !isMixed(one) && !hasColumns(one) &&
            !is(one.node, "mc:AlternateContent") && // a picture shows it
            !isAtFootOfCover(shape))
            kinds[{int(std::lround(sizeOfKind(shape))), groundOf(shape)}] += textOf(m_drawing, m_room, shape);
    }
    // A second pass, because standsBesideLongerOnes() compares a text with its whole kind, which
    // must be complete by then.
    for (auto& [kind, texts] : kinds)
        for (Text& text : texts) {
            text.reach = reachOf(text, m_room);
            text.mayBreak = standsBesideLongerOnes(text, texts);
        }
    return kinds;
}

Raiser::Order Raiser::orderOf(const Kinds& kinds) const
{
    const bool isCover = m_drawing.order.drawing.isCover();
    Order order;
    for (const auto& kind : kinds)
        order.letters += lettersOf(kind.second);
    // In points before scaling: 54 on a cover, 40 with at most 90 letters in all texts, otherwise
    // 30.
    order.heading = isCover ? goodTitle : order.letters <= fewLetters ? boldEntries : goodHeading;
    order.largest = std::min(
        {order.heading * m_drawing.scale, belowHeadline(0.9) * m_drawing.scale, belowCoverTitle(), asInTables()});
    order.ofSingle = order.largest;
    // On a cover, a small kind that doesn't grow counts as at least half the largest size. If that
    // is 40, an unraised line of 12 points limits the following ones to 20, not to 12.
    if (isCover && !kinds.empty())
        order.least = 0.5 * kinds.rbegin()->first.first * m_drawing.growth;
    return order;
}

Raiser::Wish Raiser::wishFor(const Kinds::value_type& kind, const Kinds& kinds, const Order& order) const
{
    const QVector<Text>& texts = kind.second;
    const Kinds::value_type& first = *kinds.rbegin();
    const double size = kind.first.first * m_drawing.growth;
    const bool isCover = m_drawing.order.drawing.isCover();
    const bool leadsOthers =
        texts.size() > 1 || isCover || // a line below all else closes the page
        std::any_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int other) {
            return m_drawing.isSeen(other) && m_drawing.shownBox(other).top() > texts.first().letters.center().y();
        });
    // Compares addresses, so `kind` must be the element inside `kinds` itself. A copy would never
    // count as the heading.
    const bool isHeading = &kind == &first && kinds.size() > 1 && leadsOthers;
    const bool isCaption = texts.size() == 1 && isBelowPicture(m_drawing, texts.first().shape);
    // Several texts of one size may be as large as the general limit allows. A single one also
    // stays within ofSingle, and below a picture within 0.8 of it: 20 where others could have 25.
    const double most = texts.size() > 1
                            ? order.largest
                            : std::min(order.largest, isCaption ? ofCaption * order.ofSingle : order.ofSingle);
    const double usual = isHeading        ? order.heading
                         : isCover        ? nameBelow(first.first.first)
                         : isAlone(texts) ? std::min(boldLetters, belowHeadline(0.9))
                                          : std::min(hasChart() ? besideChart : goodLetters, belowHeadline(0.8));
    Wish wish;
    wish.size = std::min(most, usual * m_drawing.scale);
    if (kind.first.second == Card && !isCover && !hasChart())
        wish.inWholeLines = std::min(most, std::min(onCards, belowHeadline(0.8)) * m_drawing.scale);
    const bool isList = order.letters <= fewLetters && texts.size() > 1;
    // Only for the kind that holds more than half of all letters.
    const bool mayBeBold = !isCover && m_drawing.body.size() > 1 && !hasChart() && 2 * lettersOf(texts) > order.letters;
    // Unless it is a short list, the bolder size is tried only where the normal wish would bring
    // less than a growth of 1.2.
    if (!mayBeBold || !(isList || wish.size < clearlyRaised * size))
        return wish;
    // Entries below a larger kind stay within 0.8 of its present size, so that it still leads: 32
    // below 40.
    const double largestEntry =
        isHeading || kinds.size() == 1 ? most : std::min(most, 0.8 * first.first.first * m_drawing.growth);
    wish.bold = std::min(isList ? largestEntry : most,
                         std::min(isList ? boldEntries : boldLetters, belowHeadline(0.9)) * m_drawing.scale);
    return wish;
}

// Of all texts of one size. Below `leastRaised` they stay as they are.
double Raiser::growthOf(Kinds::value_type& kind, Kinds& kinds, const Wish& wish)
{
    QVector<Text>& texts = kind.second;
    const double size = kind.first.first * m_drawing.growth, wanted = std::min(mostRaised, wish.size / size);
    constexpr double step = 0.04;
    // Tries factors downwards and returns the first at which all texts fit and break evenly, or
    // exactly 1 if none does. From 1.3 with a least of 1.2 it tries 1.3, 1.26 and 1.22. Each try
    // overwrites the places in `texts`, so after a failure they belong to no valid factor.
    const auto raisedBy = [&](double by, double least, bool keepsLines) {
        for (; by >= least; by -= step)
            if (std::all_of(texts.begin(), texts.end(), [&](Text& text) { return fits(text, by, keepsLines); }) &&
                breakEvenly(texts))
                return by;
        return 1.0;
    };
    double by = wish.bold ? raisedBy(std::min(mostRaised, *wish.bold / size), clearlyRaised, true) : 1;
    // Exactly 1 means that the search before found nothing; a growth found here is at least
    // `leastRaised`.
    if (by == 1 && std::all_of(texts.begin(), texts.end(), isOneLine))
        by = raisedBy(wanted, clearlyRaised, true); // rather than in two
    if (by == 1)
        by = raisedBy(wanted, leastRaised, false);
    if (wish.inWholeLines > wish.size) {
        // Must beat the growth found so far by one step and reach 1.1: after 1.16 it needs 1.2. If
        // it fails, the former factor is searched once more, only to restore the places that the
        // failed tries have overwritten.
        const double whole =
            raisedBy(std::min(mostRaised, wish.inWholeLines / size), std::max(by + step, visiblyRaised), true);
        by = whole > 1 ? whole : raisedBy(by, by, false);
    }
    if (const double beside = mostBesideFigures(kind, kinds); by > beside)
        by = raisedBy(beside, leastRaised, false);
    // The near room is tried for a growth below 1.2, the page's edge only if the result is still
    // below `leastRaised`. Signs take part in neither.
    for (const RoomForLetters* room : {&m_nearRoom, &m_roomAtEdge})
        if (m_mayComeNearer && by < (room == &m_nearRoom ? clearlyRaised : leastRaised) && kind.first.second != Sign)
            by = raiseWithTight(texts, by, std::min(wanted, mostBesideFigures(kind, kinds)), *room);
    return by;
}

// Without a broken line among texts of its kind that have some, such as the shortest note below a timeline.
bool Raiser::standsBesideLongerOnes(const Text& text, const QVector<Text>& texts) const
{
    // One shared edge is enough: top, bottom or left, within half a letter's size.
    const auto areInLine = [&](const QRectF& one, const QRectF& other) {
        return std::min({std::abs(one.top() - other.top()), std::abs(one.bottom() - other.bottom()),
                         std::abs(one.left() - other.left())}) < 0.5 * text.size;
    };
    const bool isNote = isNoteBelowHeading(m_drawing.at(text.shape));
    return standsWhole(m_drawing, text) && (isNote || isOneLine(text)) &&
           std::any_of(texts.begin(), texts.end(), [&](const Text& other) {
               // Texts bound to their frame are compared with other bound ones wherever these
               // stand; notes and free texts only with those in line with them.
               return !standsWhole(m_drawing, other) &&
                      (text.isBound && !isNote ? other.isBound : areInLine(text.letters, other.letters));
           });
}

// Of two sentences on one level, such as those of a key, not just one goes on in a second line.
bool Raiser::breakEvenly(const QVector<Text>& texts)
{
    constexpr double ofWords = 8; // sizes of letters; single ones stand beside anything
    const auto isLonger = [](const Text& text, double than) {
        return !text.isBound && isOneLine(text) && text.letters.width() > than * text.size;
    };
    // Reads isBroken, which fits() sets for the factor being tried, so all texts must have passed
    // it first. With letters of 20 points, a text wider than 320 may not break beside an unbroken
    // one wider than 160 at the same height.
    return std::none_of(texts.begin(), texts.end(), [&](const Text& one) {
        return one.isBroken && isLonger(one, comfortable) &&
               std::any_of(texts.begin(), texts.end(), [&](const Text& other) {
                   return !other.isBroken && isLonger(other, ofWords) &&
                          std::abs(other.letters.center().y() - one.letters.center().y()) < 0.5 * one.size;
               });
    });
}

// Few tight texts don't hold back all others of their size: they come nearer to what lies around them, or their
// notes take another line.
double Raiser::raiseWithTight(QVector<Text>& texts, double by, double most, const RoomForLetters& room)
{
    constexpr double worthIt = 0.08;
    // Kept across all factors, since a nearer reach doesn't depend on the growth.
    std::map<int, QRectF> nearer; // reaches
    const bool areAll = std::none_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int other) {
        return isTurned(m_drawing.at(other)) && m_drawing.at(other).hasText() &&
               std::abs(m_drawing.content.usualSize({other}) * grownBy(other) - texts.first().size) < 1;
    });
    if (!areAll)
        return by; // such as notes that are stuck on the page, some of them askew
    // Giving up distance must bring at least 0.08 more. From 1.3 with 1.15 already reached, only
    // 1.3 and 1.26 are tried.
    for (double larger = most; larger >= std::max(by, 1.0) + worthIt; larger -= 0.04) {
        // Each try has its own copy, so that the wider reach and the permissions to shift or break
        // don't outlast a failed one.
        QVector<Text> found = texts;
        int tight = 0;
        const bool fit = std::all_of(found.begin(), found.end(), [&](Text& text) {
            if (fitsInPlace(text, larger))
                return true;
            // Labels don't count as tight. Of five texts two may be, and the third ends this try.
            tight += !isLabel(text);
            if (2 * tight > texts.size())
                return false;
            QRectF& reach = nearer[text.shape];
            if (reach.isNull())
                reach = nearerReachOf(text, room);
            text.reach = reach;
            if (fitsInPlace(text, larger))
                return true;
            // Concessions come one at a time, each only if the one before wasn't enough: a nearer
            // reach, then shifting, then breaking.
            text.mayShift |= text.mayGiveWay && isLabel(text);
            if (text.mayShift && fitsInPlace(text, larger))
                return true;
            text.mayBreak |= isNoteBelowHeading(m_drawing.at(text.shape));
            return text.mayBreak && fitsInPlace(text, larger);
        });
        if (!fit)
            continue;
        texts = found;
        return larger;
    }
    return by;
}

// A text that was hardly larger than others doesn't outgrow them, such as one of the captions, or all the other
// boxes of a drawing.
void Raiser::levelGrowth(QVector<Step>& steps, const Kinds& kinds)
{
    constexpr double hardly = 0.8, hardlyInBoxes = 0.75, most = 1.05;
    const auto growthOf = [&](const QVector<Text>& texts) {
        const auto step = std::find_if(steps.begin(), steps.end(),
                                       [&](const Step& one) { return one.texts.first().shape == texts.first().shape; });
        // A kind without a step hasn't grown, so it counts as 1.
        return step == steps.end() ? 1 : step->by;
    };
    const auto level = [&](Step& step) {
        for (const auto& [kind, all] : kinds) {
            const QVector<Text> texts = growing(all);
            // Where nothing of a kind may grow, the size 0 makes the next condition skip it,
            // before anything asks for its first text.
            const double size = step.texts.first().size, other = texts.isEmpty() ? 0 : texts.first().size;
            // Only slightly smaller kinds on the same ground hold a step back: for 24 points those
            // from 19.2, or from 18 on cards. Outside cards this concerns single texts only.
            if ((step.texts.size() > 1 && kind.second != Card) || kind.second != groundOf(step.texts.first().shape) ||
                other >= size || other < (kind.second == Card ? hardlyInBoxes : hardly) * size)
                continue;
            // If the smaller kind grows by 1.1, the larger may grow by 1.155, or by 1.32 if only
            // the smaller is a remark.
            const double limit = (!isRemark(step.texts) && isRemark(texts) ? besideRemark : most) * growthOf(texts);
            const auto isTooLarge = [&] {
                return step.by > limit || !std::all_of(step.texts.begin(), step.texts.end(),
                                                       [&](Text& text) { return fits(text, step.by, false); });
            };
            // Under the limit the texts are fitted again, so their places belong to the reduced
            // factor. A step that falls below `leastRaised` ends the loop and is removed at the
            // end.
            while (step.by >= leastRaised && isTooLarge())
                step.by -= 0.04;
            // Fitting has set the places anew, which undoes an earlier alignment.
            keepInLine(step.texts);
        }
    };
    const auto isInBoxes = [&](const Step& step) { return groundOf(step.texts.first().shape) == Card; };
    for (Step& step : steps)
        if (!isInBoxes(step))
            level(step);
    // Steps run from large to small, so this goes backwards: a box's reduced growth is already
    // known when the next larger one is compared with it.
    for (auto step = steps.rbegin(); step != steps.rend(); ++step) // each may hold back the next larger ones
        if (isInBoxes(*step))
            level(*step);
    steps.erase(std::remove_if(steps.begin(), steps.end(), [](auto& step) { return step.by < leastRaised; }),
                steps.end());
}

// What has begun on one line still does, however many lines follow.
void Raiser::keepInLine(QVector<Text>& texts) const
{
    constexpr double nearly = 2; // points
    const auto areInLine = [&](const Text& one, const Text& other) {
        return !one.isBound && !other.isBound &&
               std::abs(one.letters.top() - other.letters.top()) < nearly * m_drawing.scale;
    };
    // Compared with the places before any move, so the result doesn't depend on the order of the
    // texts.
    const QVector<Text> found = texts;
    for (Text& text : texts) {
        // `lowest` becomes the lowest top at which every text of the row still ends within its
        // reach. A bound text is in line with nothing, not even itself, and is left alone below.
        double highest = text.place.top(), top = highest, lowest = text.reach.bottom() - text.place.height();
        bool isLongInRow = false; // nobody knows the height of several lines exactly
        for (const Text& other : found)
            if (areInLine(text, other)) {
                isLongInRow |= other.shape != text.shape && (text.isBroken || other.isBroken);
                highest = std::min(highest, other.place.top());
                top = std::max(top, other.place.top());
                lowest = std::min(lowest, other.reach.bottom() - other.place.height());
            }
        if (top - highest < nearly * m_drawing.scale && !isLongInRow)
            continue;
        // Tops at 100 and 106 with room down to 104 both go to 104. If the room ended at 98, they
        // would go to 100, the highest top.
        text.place.moveTop(std::max(highest, std::min(top, lowest)));
        // Makes raise() anchor the text at its top, so that further lines extend downwards and the
        // first ones stay level.
        text.hangs = true;
    }
}

void Raiser::raise(Text text, double by)
{
    m_drawing.raised[text.shape] *= by;
    const double height = text.isBound ? text.reach.height() : text.place.height();
    // Some slack on top, by the grown size: letters of 20 points raised by 1.2 get 4.8 if bound to
    // a frame and 14.4 if free.
    m_heights[idOf(m_drawing.at(text.shape).node)] = height + text.size * by * (text.isBound ? 0.2 : 0.6);
    pugi::xml_node body = textBodyOf(m_drawing.at(text.shape).node);
    if (text.isBound) {
        const QRectF inner = m_drawing.withoutInsets(text.shape, m_drawing.withinForm(text.shape));
        const double inset = leastInset * m_drawing.scale;
        // A bound text keeps its box. An inset is reduced only on a side where the reach goes
        // beyond it, with 0.1 as tolerance for rounding.
        if (text.reach.right() > inner.right() + 0.1)
            set(body.child("a:bodyPr"), "rIns", emu(inset));
        if (text.reach.left() < inner.left() - 0.1)
            set(body.child("a:bodyPr"), "lIns", emu(inset));
        return;
    }
    // Taken before the leading breaks are dropped from the paragraph.
    const double blank = by * blankAbove(m_drawing, text.shape);
    if (text.hangs || endsWithBlankLine(body)) // which would push the others up
        set(body.child("a:bodyPr"), "anchor", "t");
    dropLeadingBreaks(m_drawing.at(text.shape).lines.first().paragraph);
    m_drawing.letters[text.shape] = text.place;
    constexpr double surely = 0.03; // of a width: fonts differ
    const double spare = spareFor(text, by) + (standsWhole(m_drawing, text) ? surely * text.place.width() : 0);
    // The spare width goes to the side away from the alignment, so the letters don't move: a spare
    // of 8 extends right-aligned text by 8 to the left and centred text by 4 on each side.
    // Otherwise it goes to the right, along with what the hanging part gains.
    text.place.adjust(text.align == "r"     ? -spare
                      : text.align == "ctr" ? -spare / 2
                                            : 0,
                      0,
                      text.align == "r"     ? 0
                      : text.align == "ctr" ? spare / 2
                                            : spare + text.hang * (by - 1),
                      0);
    // Recorded again with the spare width, where the letters may really use it; a single line
    // keeps its narrower place from above.
    if (text.isBroken || height > 2 * text.size * by) // they may fill their frame
        m_drawing.letters[text.shape] = text.place;
    const double margin = text.margin * (text.isShifted ? by : 1);
    text.place.adjust(text.align == "r" ? 0 : -margin, 0, text.align == "r" ? margin : 0, 0);
    const QRectF inner = m_drawing.withoutInsets(text.shape, text.place);
    // Turns the place of the letters into a box by adding the insets back: if they take 7 at the
    // left, the box begins 7 further left. The top also moves up by the blank space above the
    // letters.
    m_drawing.boxes[text.shape] =
        text.place.adjusted(text.place.left() - inner.left(), text.place.top() - inner.top() - blank,
                            text.place.right() - inner.right(), text.place.bottom() - inner.bottom());
}
