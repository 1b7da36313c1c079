/*
 * Rearranges pictures and texts so that pictures grow, or come off the words and pictures that
 * they cover. Top-level shapes become parts, which straight gaps divide into a tree of cuts; sizes
 * and directions are then tried over that tree, and the one with the best merit is written to the
 * drawing. The steps run in the order collect(), findCaptions(), isWrong(), cutting and arrange(),
 * since each reads members that the earlier ones have filled. No shape gets a new place before
 * set() has checked the whole arrangement.
 */
#include "service/composing/tidying/column_of_texts.h"

#include "service/composing/creativecrop.h"
#include "service/composing/subject.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/figures.h"

#include <QRegion>

#include <map>
#include <numeric>

namespace
{

using Kind = SlideShape::Kind;

// The constructor multiplies this by the drawing's scale. Columns side by side stand 1.15 times as
// far apart, 20.7 points at scale 1, and parts above each other 18.
constexpr double gap = 18;          // points, on a slide of the usual size
constexpr double beside = 1.15;     // of it
constexpr double inLine = 4;        // points
// Merits are sums of logarithms and small penalties, far above this, so it can mark a failure.
// cut() also uses it as a coordinate beyond any page.
constexpr double impossible = -1e9; // merit
constexpr double mostGrownPicture = 2.2, mostGrownLogo = 1.3;
constexpr double sharp = 350; // pixels across the page

// What moves as one.
struct Part {
    enum { Picture, Text, Whole } kind = Whole;
    // The first one stands for the part where a single shape is asked for, as with texts and in
    // sorting.
    QVector<int> shapes;
    // The index of a shape and not of a part, because the caption's own part is dropped in
    // findCaptions().
    int caption = -1;   // of a picture
    QRectF box;         // as the user has it
    double seen = 0;    // area on the page; 0 for texts
    // How far the part may grow, as a factor of its present size. Joined parts keep the smaller of
    // their limits.
    double largest = 0; // scale
};

// The user's arrangement, cut by straight gaps.
struct Cut {
    QVector<int> parts; // one of them, or pictures
    bool isRow = false;
    // Indexes into m_cuts. Both are -1 in a leaf, which holds either one part or several pictures
    // that are laid out together.
    int first = -1, second = -1;
};

// The places count from the corner of this arrangement and not of the page. A default one has an
// impossible merit, so returning {} means that nothing fits.
struct Laid {
    double merit = impossible;
    QSizeF size;
    QVector<std::pair<int, QRectF>> places; // by parts
};

// An object serves for one run: parts, cuts and flags pile up in its members and are not reset at
// the start.
class Spread
{
public:
    Spread(Drawing& drawing, Heights& heights)
        : m_drawing(drawing)
        , m_heights(heights)
        , m_gap(gap * drawing.scale)
        , m_column(drawing)
    {
    }

    bool run(bool comeInTurns)
    {
        // A slide without faults has to gain log(1.15), about 0.14, to be touched at all. With a
        // fault the merit may fall to -0.4.
        constexpr double leastGained = 1.15, mostLost = -0.4; // where something comes to light by it
        m_comeInTurns = comeInTurns;
        if (m_drawing.bare.isNull() || m_drawing.isHeadlineBesidePicture() || !collect())
            return false;
        // Captions leave the list of parts here, which renumbers it. This has to come before the
        // faults are looked for, so that a caption isn't counted as covered, and before the cuts,
        // which hold indexes of parts.
        findCaptions();
        m_isWrong = isWrong();
        if (m_drawing.order.drawing.isCover() && !m_isWrong)
            return false; // its words stand where the page wants them
        QVector<int> all(m_parts.size());
        std::iota(all.begin(), all.end(), 0);
        if (arrange(m_hidesWords ? cutApart(all) : cut(all), m_isWrong ? mostLost : std::log(leastGained)))
            return true;
        if (!m_hidesMuch)
            return false;
        // The second try takes any arrangement that is possible, but just where words or much of a
        // picture are hidden. The old cuts are dropped because cutApart() builds a new tree.
        m_isLast = true; // they come off each other, as small as that makes them
        m_cuts.clear();
        return arrange(cutApart(all), impossible);
    }

private:
    const SlideShape& at(int shape) const { return m_drawing.at(shape); }

    // Without the clear edge that some pictures have.
    QRectF solidBox(int picture) const
    {
        const QRectF& box = m_drawing.boxes[picture];
        if (at(picture).kind != Kind::Picture)
            return box;
        const QRectF whole = transformBetween(at(picture).box, box).mapRect(wholeBoxOf(at(picture)));
        // The shown part is given in shares from 0 to 1. It is mapped to the picture as it lies
        // now and cut to its box; if nothing is left of it, the whole box counts.
        const QRectF solid =
            transformBetween({0, 0, 1, 1}, whole).mapRect(m_drawing.order.subjectOf(at(picture)).shown) & box;
        return solid.isEmpty() ? box : solid;
    }

    double scaleOfPicture(int shape) const
    {
        if (!is(at(shape).node, "p:pic"))
            return mostGrownPicture;
        // A picture may grow until it has 350 pixels for a whole page width. With 100 pixels on
        // 240 points of a page of 960 that is 100 * 960 / 350 / 240, about 1.14. Coarser pictures
        // get 1, so they keep their size, and fine ones stop at 2.2 or, as a cover's logo, at 1.3.
        const double pixels = m_drawing.order.subjectOf(at(shape)).size.width();
        return std::clamp(pixels * m_drawing.page.width() / sharp / std::max(1.0, at(shape).box.width()), 1.0,
                          m_drawing.isLogoOfCover(shape) ? mostGrownLogo : mostGrownPicture);
    }

    // False when there is nothing to arrange, or too much.
    bool collect()
    {
        // This also bounds the work: nine pictures can be broken into rows in 256 ways, and
        // layPictures() tries them for each room.
        constexpr int most = 9;
        for (const int shape : qAsConst(m_drawing.body)) {
            const SlideShape& one = at(shape);
            // Members of a group are left out since they move with it. The group itself is taken
            // without asking whether it is seen.
            if (one.group >= 0 || one.isHidden || (one.kind != Kind::Group && !m_drawing.isSeen(shape)))
                continue;
            if (one.kind == Kind::Picture && one.rotation != 0)
                return false; // it lies there as on a table
            Part part;
            part.kind = (one.kind == Kind::Picture || one.kind == Kind::Media) && one.rotation == 0 ? Part::Picture
                        : m_drawing.isPlainText(shape)                                              ? Part::Text
                                                                                                    : Part::Whole;
            if (part.kind == Part::Text && m_column.countsBlanks(shape))
                return false;
            part.shapes = {shape};
            part.box = part.kind == Part::Picture ? solidBox(shape) : m_drawing.shownBox(shape);
            // Two limits meet here, what the shape's surroundings or letters allow and what its
            // pixels allow; anything but a picture stops at 1.3.
            part.largest =
                std::min(m_drawing.largestGrowthOf({shape}), part.kind == Part::Picture ? scaleOfPicture(shape) : 1.3);
            // Something above the room stays where it is. A text there is simply no part of the
            // arrangement, but a picture or drawing there calls the whole run off.
            if (part.box.bottom() < m_drawing.room.top()) {
                if (part.kind != Part::Text)
                    return false;
                continue; // such as a headline that nobody has marked
            }
            m_parts += part;
        }
        // Joining enlarges a box, which may then touch a further part, so the search starts again
        // after each join. It ends because each join removes one part.
        while (joinTied())
            ;
        if (std::any_of(m_parts.begin(), m_parts.end(), [&](const Part& part) { return isSign(part); }))
            return false;
        // The areas are measured after joining, when the boxes are final, and within the page, so
        // that what hangs over the edge doesn't count as seen.
        for (Part& part : m_parts)
            if (part.kind != Part::Text)
                m_seen += part.seen = areaOf(part.box & m_drawing.page);
        const auto count =
            std::count_if(m_parts.begin(), m_parts.end(), [](auto& one) { return one.kind == Part::Picture; });
        return count > 0 && m_parts.size() > 1 && m_parts.size() <= most;
    }

    // An icon or an arrow, which belongs to what is beside it.
    bool isSign(const Part& part) const
    {
        // On a page of 960 by 540 points this is about 4150 square points, a picture of 64 by 64.
        // A single sign makes collect() give up, because moving the rest would part it from what
        // it points at.
        constexpr double small = 0.008; // of the page
        return (part.kind == Part::Picture && areaOf(part.box) < small * areaOf(m_drawing.page)) ||
               (part.kind == Part::Whole && std::none_of(part.shapes.begin(), part.shapes.end(), [&](int shape) {
                    return at(shape).kind != Kind::Line && (at(shape).kind != Kind::Text || at(shape).hasText());
                }));
    }

    // Words on a picture, and drawn shapes with all that they touch, say something about each other.
    bool areTied(const Part& one, const Part& other) const
    {
        // A text of 200 by 50 is tied to a picture once they share more than 3000 square points,
        // and if it comes later than the picture in the order of shapes. Without turns, two
        // pictures need to share half of the smaller one; two texts are not tied by lying on each
        // other.
        constexpr double within = 0.5, onPicture = 0.3;
        if (one.kind == Part::Whole || other.kind == Part::Whole)
            return grown(one.box, 1).intersects(other.box);
        const double shared = areaOf(one.box & other.box);
        if (one.kind == Part::Picture && other.kind == Part::Picture && m_comeInTurns)
            return shared > 0;
        if (one.kind == Part::Picture && other.kind == Part::Picture)
            return shared > within * std::min(areaOf(one.box), areaOf(other.box));
        const Part &text = one.kind == Part::Text ? one : other, &picture = one.kind == Part::Text ? other : one;
        return picture.kind == Part::Picture && text.shapes.first() > picture.shapes.first() &&
               shared > onPicture * areaOf(text.box);
    }

    bool joinTied()
    {
        for (int i = 0; i < m_parts.size(); ++i)
            for (int j = i + 1; j < m_parts.size(); ++j)
                if (areTied(m_parts[i], m_parts[j])) {
                    // Two pictures stay a picture and can still be laid in rows. Any other pair
                    // becomes a whole that is scaled in one piece, so its words keep their place
                    // on the picture.
                    if (m_parts[i].kind != Part::Picture || m_parts[j].kind != Part::Picture)
                        m_parts[i].kind = Part::Whole;
                    m_parts[i].shapes += m_parts[j].shapes;
                    m_parts[i].box |= m_parts[j].box;
                    m_parts[i].largest = std::min(m_parts[i].largest, m_parts[j].largest);
                    m_parts.removeAt(j);
                    // The indexes behind j have shifted, so the caller begins anew.
                    return true;
                }
        return false;
    }

    // Short lines right below pictures, or right above each of them.
    void findCaptions()
    {
        constexpr double farthest = 0.07, below = 0.2; // of the page's height; right below the middle
        constexpr double nearMiddle = 0.1;             // of a picture's width
        constexpr int longest = 80;                    // in Latin letters
        QMap<int, int> most;                           // by pictures
        for (const bool isAbove : {false, true}) {
            QMap<int, int> captions;
            for (int text = 0; text < m_parts.size(); ++text) {
                if (m_parts[text].kind != Part::Text || widthOf(at(m_parts[text].shapes.first()).text()) > longest)
                    continue;
                const QRectF& words = m_parts[text].box;
                int nearest = -1;
                double least = 1;
                for (int picture = 0; picture < m_parts.size(); ++picture) {
                    const QRectF& box = m_parts[picture].box;
                    const bool isCentred =
                        std::abs(words.center().x() - box.center().x()) < nearMiddle * box.width() && !isAbove;
                    const double aside = std::abs(words.center().x() - box.center().x()) / m_drawing.page.width();
                    const double away = std::abs(isAbove ? box.top() - words.bottom() : words.top() - box.bottom()) /
                                            m_drawing.page.height() / (isCentred ? below : farthest) +
                                        aside;
                    if (m_parts[picture].kind == Part::Picture && box.left() < words.right() &&
                        words.left() < box.right() && away < least) {
                        least = away;
                        nearest = picture;
                    }
                }
                // Two texts that claim the same picture end the search, and also what was found in
                // the round before is not used. The texts then remain parts of their own.
                if (nearest >= 0 && captions.contains(nearest))
                    return; // nobody knows which
                if (nearest >= 0)
                    captions[nearest] = text;
            }
            const auto pictures =
                std::count_if(m_parts.begin(), m_parts.end(), [](auto& part) { return part.kind == Part::Picture; });
            // Lines above count only if they outnumber those below and each picture has one, since
            // a line above a single picture may as well be a heading.
            if (captions.size() > most.size() && (!isAbove || captions.size() == pictures)) {
                most = captions;
                m_areCaptionsAbove = isAbove;
            }
        }
        // The pairs found so far refer to positions in this copy, while the list itself is built
        // anew without the captions.
        const QVector<Part> all = m_parts;
        m_parts.clear();
        for (int part = 0; part < all.size(); ++part)
            if (!most.values().contains(part)) {
                m_parts += all[part];
                if (most.contains(part))
                    m_parts.last().caption = all[most[part]].shapes.first();
            }
    }

    // Without the plain ground around what a picture shows.
    QRectF drawnBox(const Part& picture) const
    {
        const int shape = picture.shapes.last();
        return is(at(shape).node, "p:pic") ? transformBetween({0, 0, 1, 1}, m_drawing.boxes[shape])
                                                     .mapRect(m_drawing.order.subjectOf(at(shape)).edges.drawn) &
                                                 picture.box
                                           : picture.box;
    }

    // A picture lies on words or on another one, or something is cut by the page's edge.
    bool isWrong()
    {
        constexpr double least = 0.03; // of a picture
        constexpr double much = 0.1;
        constexpr double cutOff = 4; // points
        bool isWrong = false;
        // The loops run to the end even after a fault is found, because the flags about hidden
        // words and hidden pictures must be complete for the choice of cuts and limits.
        for (const Part& one : qAsConst(m_parts)) {
            isWrong |= one.kind == Part::Picture && !grown(m_drawing.page, cutOff).contains(one.box);
            for (const Part& other : qAsConst(m_parts)) {
                if (&one == &other || one.kind != Part::Picture || other.kind == Part::Whole)
                    continue;
                const bool isCrossed = other.kind == Part::Text && m_column.isCrossedBy(other.shapes.first(), one.box);
                if (isCrossed)
                    m_column.closeUp(other.shapes.first());
                m_hidesWords |= isCrossed;
                // A picture hides words when it comes later in the order of shapes. For two
                // pictures what they really draw counts, without plain ground: of one with 200 by
                // 100 points more than 2000 square points must be covered, while 600 shared by the
                // boxes already make a fault. Each pair is seen both ways, so the smaller picture
                // decides.
                m_hidesMuch |= isCrossed ? one.shapes.first() > other.shapes.first()
                                         : other.kind == Part::Picture &&
                                               areaOf(drawnBox(one) & drawnBox(other)) > much * areaOf(other.box);
                isWrong |= isCrossed ||
                           (other.kind == Part::Picture && areaOf(one.box & other.box) > least * areaOf(other.box));
            }
        }
        return isWrong;
    }

    // -- the cuts ----------------------------------------------------------------------------------------------------

    int add(const Cut& cut)
    {
        m_cuts += cut;
        // Cuts refer to each other by index, which stays valid while the vector grows. The two
        // sides are added before the cut that joins them.
        return m_cuts.size() - 1;
    }

    // Where they lie on each other the pictures stand beside all words.
    int cutApart(QVector<int> parts)
    {
        const QVector<int> all = parts;
        // This takes the pictures out of the list, so what remains is tested next. If that is
        // empty or holds more than texts, the ordinary cut is used.
        const QVector<int> pictures = takeWhere(parts, [&](int part) { return m_parts[part].kind == Part::Picture; });
        if (parts.isEmpty() || !are(parts, Part::Text))
            return cut(all);
        // Neither side can come back as -1 here: pictures alone become a leaf at once, and texts
        // alone don't meet the conditions for giving up.
        const int texts = cut(parts), others = cut(pictures);
        return add({all, true, texts, others});
    }

    bool are(const QVector<int>& parts, int kind) const
    {
        return std::all_of(parts.begin(), parts.end(), [&](int part) { return m_parts[part].kind == kind; });
    }

    // Of the widest gap. -1 where pictures and their texts stand in rows, which must stay together.
    int cut(QVector<int> parts)
    {
        // A leaf. Several pictures are put into reading order, since layPictures() fills its rows
        // in the order given here.
        if (parts.size() == 1 || are(parts, Part::Picture)) {
            QVector<int> shapes;
            for (const int part : qAsConst(parts))
                shapes += m_parts[part].shapes.first();
            sortAsRead(m_drawing.content, shapes);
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
        // Pairs compare their first value before the second, so a gap of 5 points that keeps the
        // pictures on one side beats a gap of 40 that divides them. Even overlapping parts get a
        // cut, with a negative width, if there is nothing better.
        std::pair widest(false, impossible); // pictures stay together, where a gap allows it
        bool isRow = false;
        QVector<int> first, second;
        for (const bool tried : {false, true}) {
            const auto from = [&](int part) { return tried ? m_parts[part].box.left() : m_parts[part].box.top(); };
            const auto to = [&](int part) { return tried ? m_parts[part].box.right() : m_parts[part].box.bottom(); };
            std::stable_sort(parts.begin(), parts.end(), [&](int a, int b) {
                // If the middle of one part lies in the other but not the reverse, the one around
                // it goes first. Otherwise the middles decide, compared as sums of both ends.
                const bool liesOn = m_parts[a].box.contains(m_parts[b].box.center());
                return liesOn != m_parts[b].box.contains(m_parts[a].box.center()) ? liesOn
                                                                                  : from(a) + to(a) < from(b) + to(b);
            });
            for (int i = 1; i < parts.size(); ++i) {
                const QVector<int> before = parts.mid(0, i), behind = parts.mid(i);
                // The gap reaches from the farthest end before it to the nearest start behind it.
                // Ends at 300 and 340 with starts at 365 and 380 leave 25 points.
                double end = impossible, start = -impossible;
                for (const int part : before)
                    end = std::max(end, to(part));
                for (const int part : behind)
                    start = std::min(start, from(part));
                const std::pair width(start >= end && !(havePictures(before) && havePictures(behind)) &&
                                          !arePairs(before, behind),
                                      start - end);
                if (width > widest) {
                    widest = width;
                    isRow = tried;
                    first = before;
                    second = behind;
                }
            }
        }
        // The best cut would still set a row of pictures against a row of texts and lose which
        // belongs to which, so the arrangement is given up.
        if (arePairs(first, second))
            return -1;
        // Several pictures below 5 percent of the page each, beside something else, are likely to
        // mark its lines one by one. Enlarging them as a block would take them away from these.
        const auto areSigns = [&](const QVector<int>& side) {
            constexpr double small = 0.05; // of the page
            return side.size() > 1 && are(side, Part::Picture) && std::all_of(side.begin(), side.end(), [&](int part) {
                       return areaOf(m_parts[part].box) < small * areaOf(m_drawing.page);
                   });
        };
        if (isRow && (areSigns(first) || areSigns(second)))
            return -1;
        const int one = cut(first), other = cut(second);
        // A failure further down passes up through each cut to arrange(), which then leaves the
        // slide as it is.
        return one < 0 || other < 0 ? -1 : add({parts, isRow, one, other});
    }

    // What is free, and where he has put things already, unless they lie on each other.
    QRectF room() const
    {
        // The last try on a slide with a ground may use the margins' whole inside below the area's
        // top. With hidden words just the free room counts, since the old places are part of the
        // trouble. Otherwise the free room is widened by what was already in use, captions
        // included, as long as it keeps a gap to the page's edge.
        const QRectF &area = m_drawing.order.area, inner = m_drawing.withinMargins();
        if (m_isLast && !m_drawing.order.drawing.grounds.isEmpty()) // pictures may lie anywhere on a photo
            return {QPointF(inner.left(), std::max(inner.top(), area.top())), inner.bottomRight()};
        if (m_hidesWords)
            return m_drawing.freeRoom(m_gap);
        QRectF used;
        for (const Part& part : m_parts)
            used |= part.caption < 0 ? part.box : part.box | m_drawing.letters[part.caption];
        const QRectF free = m_drawing.freeRoom(m_gap), page = grown(m_drawing.page, -m_gap);
        return m_drawing.inLineWithHeadline(
            free | (used & QRectF(QPointF(page.left(), std::max(page.top(), free.top())), page.bottomRight())), used);
    }

    // -- the arrangement ---------------------------------------------------------------------------------------------

    bool arrange(int root, double leastMerit)
    {
        if (root < 0)
            return false;
        const QRectF room = this->room();
        const auto [best, raised] = bestIn(room, root);
        if (best.merit <= impossible || best.merit < leastMerit)
            return false;
        // bestIn() leaves the last letters' scale that it tried in m_raised. The chosen one has to
        // be put back before set(), which measures captions and sets texts by it.
        m_raised = raised;
        return set(best, room);
    }

    double lettersWanted() const
    {
        constexpr double good = 24, mostRaised = 1.6;
        QVector<int> texts;
        for (const Part& part : m_parts)
            if (part.kind == Part::Text)
                texts += part.shapes;
        // Letters of 16 points at scale 1 want 24 / 16 = 1.5, those of 12 want 2 and stop at 1.6,
        // and those of 30 stay at 1. The upper limit is kept at 1 or more because a clamp needs
        // ordered bounds.
        const double size = m_drawing.content.usualSize(texts);
        const double most = std::min(mostRaised, std::max(1.0, m_drawing.largestGrowthOf(texts)));
        return texts.isEmpty() ? 1 : std::clamp(good * m_drawing.scale / std::max(1.0, size), 1.0, most);
    }

    // With the letters' scale.
    std::pair<Laid, double> bestIn(const QRectF& room, int root)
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
        // Larger letters are tried first. Scales below 1 come up only for a slide with a fault,
        // and only while nothing has been possible yet; they stay above 0.87.
        for (double by = most; by > leastRaised; by -= step) {
            if (by < 0.999 && (!m_isWrong || best.first.merit > impossible))
                break;
            // The steps needn't meet 1 by themselves: from 1.5 they come to 1.02. That one is
            // taken as exactly 1, so the user's own size is among those tried.
            m_raised = by > 0.999 && by < 1 + step ? 1 : by;
            // -1 leaves the directions as they are; then each inner cut is turned once, one at a
            // time. Leaves have no direction and are skipped.
            for (m_turned = -1; m_turned < m_cuts.size(); ++m_turned) {
                if (m_turned >= 0 && m_cuts[m_turned].first < 0)
                    continue;
                // The stored results depend on the letters' scale and the turned cut, which are
                // not in their key.
                m_known.clear();
                Laid tried = lay(root, room.size());
                if (tried.merit <= impossible)
                    continue;
                // Larger letters pay in proportion to how much there is to read: 20 letters get
                // half of the logarithm, 40 or more the whole. Turning costs 0.15, so it has to
                // bring more than that.
                tried.merit += std::min(1.0, letters / few) * std::log(m_raised) - (m_turned >= 0 ? ofTurning : 0);
                if (tried.merit > best.first.merit)
                    best = {tried, m_raised};
            }
        }
        return best;
    }

    Laid lay(int cut, const QSizeF& room)
    {
        // Widths of 401 and 403 points both give 100 and share one result, which keeps the many
        // tries of laySides() affordable.
        const std::tuple key(cut, int(room.width() / 4), int(room.height() / 4));
        if (const auto known = m_known.find(key); known != m_known.end())
            return known->second;
        const Cut& one = m_cuts[cut];
        // What is not text, so also a group or joined shapes, is scaled like a picture. A leaf
        // that begins with a text holds nothing else.
        const Laid laid = room.width() <= 0 || room.height() <= 0         ? Laid()
                          : one.first >= 0                                ? laySides(cut, room)
                          : m_parts[one.parts.first()].kind == Part::Text ? layText(one.parts.first(), room)
                                                                          : layPictures(one.parts, room);
        return m_known[key] = laid;
    }

    Laid layText(int part, const QSizeF& room)
    {
        constexpr double comfortable = 14; // letters' sizes in a line
        const int text = m_parts[part].shapes.first();
        m_column.texts = {text};
        const double height = m_column.heightIn(room.width(), m_raised);
        // A text fails if it is too high for the room or if a word would have to be broken. Its
        // column must be set to this one text before anything is measured.
        if (height > room.height() || !m_column.keepsWords(room.width(), m_raised))
            return {};
        if (!m_isWrong && m_column.needsMoreRows(room.width(), m_raised))
            return {}; // a larger picture is no gain for them
        // A rough count of letters in a line. A text of 20 points that shrinks from 300 to 140
        // points in width has 7, half of what is comfortable, and is narrowed by more than double,
        // so it loses 0.3 * 1 * 0.5 = 0.15. A text that gets wider loses nothing here.
        const double inLine = room.width() / (m_raised * std::max(1.0, at(text).size()));
        const double merit = -0.4 * m_column.brokenLines(room.width(), m_raised) -
                             0.3 * std::max(0.0, std::min(1.0, m_parts[part].box.width() / room.width() - 1)) *
                                 std::max(0.0, 1 - inLine / comfortable);
        return {merit, {room.width(), height}, {{part, {0, 0, room.width(), height}}}};
    }

    Laid layPictures(const QVector<int>& parts, const QSizeF& room)
    {
        constexpr double least = 0.97, ofCovered = 0.85, ofHiding = 0.7, ofLast = 0.45;
        constexpr double ofAll = 0.75;  // by width and height
        constexpr double telling = 0.2; // of the page; letters count more than small pictures
        QVector<double> forms;
        double before = 0;
        for (const int part : parts) {
            forms += m_parts[part].box.width() / std::max(1.0, m_parts[part].box.height());
            before += m_parts[part].seen;
        }
        const bool areNamed = // words run on into words beside them
            parts.size() > 1 &&
            std::all_of(parts.begin(), parts.end(), [&](int part) { return m_parts[part].caption >= 0; });
        Laid best;
        // One bit for each place between two neighbours, so four pictures are tried in eight ways.
        for (uint breaks = 0; breaks < 1u << (parts.size() - 1); ++breaks) {
            Rows rows{{{}, room}, (areNamed ? 1.4 : 0.7) * m_gap};
            QVector<QRectF> boxes = inRows(forms, breaks, rows);
            // The rows were first laid as large as the room allows, to see which picture limits
            // them. One that was 100 high and may grow to 2.2 times, but came out 275 high, brings
            // the shrink to 220 / 275 = 0.8 for the rows. While letters are made smaller, no
            // picture may grow.
            for (int i = 0; i < parts.size(); ++i)
                rows.shrink =
                    std::min(rows.shrink, (m_raised < 1 ? 1 : m_parts[parts[i]].largest) *
                                              m_parts[parts[i]].box.height() / std::max(1.0, boxes[i].height()));
            for (int times = 0; times < 3; ++times) { // narrower ones have higher captions
                boxes = inRows(forms, breaks, rows);
                const double below = heightOfCaptions(parts, boxes);
                if (below <= rows.below)
                    break;
                rows.below = below;
            }
            if (heightOfCaptions(parts, boxes) > rows.below)
                continue;
            double now = 0, smallest = 100;
            QRectF all;
            for (int i = 0; i < parts.size(); ++i) {
                now += areaOf(boxes[i]);
                smallest = std::min(smallest, boxes[i].height() / m_parts[parts[i]].box.height());
                all |= boxes[i].adjusted(0, 0, 0, rows.below);
            }
            // How small a picture may become depends on how bad things are, and the worst case is
            // asked first because it includes the milder ones. In the last try the pictures must
            // also keep 0.75 squared, about 56 percent, of the area that was visible before.
            if (smallest < (m_isLast       ? ofLast
                            : m_hidesWords ? ofHiding
                            : m_isWrong    ? ofCovered
                                           : least) ||
                (m_isLast && now < ofAll * ofAll * visibleOf(parts)))
                continue;
            Laid laid;
            // The root of the areas' ratio is the growth in length: from 10000 to 14400 it is 1.2,
            // with a logarithm of 0.18. A gain is weighed by the pictures' share in all that is
            // seen, so half of it makes 0.09; a loss counts in full. Growth beyond 1.8 earns
            // nothing more.
            const double by = std::log(std::min(std::sqrt(now / std::max(1.0, before)), 1.8));
            laid.merit = by < 0 ? by : by * before / std::max(m_seen, telling * areaOf(m_drawing.page));
            // One picture at half its size costs about 0.35 here, even if the others make up for
            // its area.
            if (m_isLast) // none pays for the others
                laid.merit += 0.5 * std::log(smallest);
            laid.size = all.size();
            // The places are shifted to begin at zero. With captions above, the pictures also move
            // down by the space that was counted below them.
            for (int i = 0; i < parts.size(); ++i)
                laid.places += std::pair(
                    parts[i], boxes[i].translated(-all.topLeft() + QPointF(0, m_areCaptionsAbove ? rows.below : 0)));
            if (laid.merit > best.merit)
                best = laid;
        }
        return best;
    }

    double visibleOf(const QVector<int>& parts) const
    {
        // A region counts shared ground once: two pictures of 100 by 100 that overlap by half make
        // 15000 and not 20000.
        QRegion all;
        for (const int part : parts)
            all += (m_parts[part].box & m_drawing.page).toRect();
        return std::accumulate(all.begin(), all.end(), 0.0,
                               [](double sum, const QRect& one) { return sum + areaOf(one); });
    }

    QRectF placeOfCaption(int part, const QRectF& picture)
    {
        const int text = m_parts[part].caption;
        // One letter's size is added to the measured words as slack. With words of 120 points in
        // size 14 a centred caption gets 134 points at scale 1, or the picture's width if that is
        // less; others take the whole width.
        const double wide = m_raised * (m_drawing.letters[text].width() + at(text).size());
        const double width =
            m_drawing.isCentredBelow(text, m_parts[part].box) ? std::min(picture.width(), wide) : picture.width();
        const double height = m_column.heightOf(text, width, m_raised), away = 0.35 * m_gap;
        return {picture.center().x() - width / 2,
                m_areCaptionsAbove ? picture.top() - height - away : picture.bottom() + away, width, height};
    }

    double heightOfCaptions(const QVector<int>& parts, const QVector<QRectF>& pictures)
    {
        // The highest caption decides for the whole block, so that the rows reserve equal space.
        // Without captions it is 0.
        double most = 0;
        for (int i = 0; i < parts.size(); ++i)
            if (m_parts[parts[i]].caption >= 0)
                most = std::max(most, placeOfCaption(parts[i], pictures[i]).height() + 0.35 * m_gap);
        return most;
    }

    // What stands at the head of both columns.
    bool beginLevel(const QVector<int>& one, const QVector<int>& other) const
    {
        constexpr double nearly = 8; // points
        const auto first = [&](const QVector<int>& parts) -> const Part& {
            return m_parts[*std::min_element(
                parts.begin(), parts.end(), [&](int a, int b) { return m_parts[a].box.top() < m_parts[b].box.top(); })];
        };
        return std::abs(first(one).box.top() - first(other).box.top()) < nearly * m_drawing.scale;
    }

    // At the left, one above the other, but not in one middle.
    bool beginAtOneEdge(const QVector<int>& one, const QVector<int>& other) const
    {
        const auto boxOf = [&](const QVector<int>& parts) {
            return std::accumulate(parts.begin(), parts.end(), QRectF(),
                                   [&](const QRectF& all, int part) { return all | m_parts[part].box; });
        };
        // Boxes from 60 to 460 and from 60 to 260 share their left edge but not their middle, so
        // they were lined up at the left. If the middles agree too, centring them later does no
        // harm.
        const QRectF upper = boxOf(one), lower = boxOf(other);
        const double nearly = inLine * m_drawing.scale;
        return std::abs(upper.left() - lower.left()) < nearly &&
               std::abs(upper.center().x() - lower.center().x()) > nearly;
    }

    Laid laySides(int cut, const QSizeF& room)
    {
        const Cut one = m_cuts[cut];
        // Turning swaps the direction of this one cut and leaves the order of its sides.
        const bool isRow = one.isRow != (m_turned == cut);
        const auto isText = [&](int side) { return are(m_cuts[side].parts, Part::Text); };
        const double length = isRow ? room.width() : room.height();
        const auto part = [&](double by) { return isRow ? QSizeF(by, room.height()) : QSizeF(room.width(), by); };
        const auto taken = [&](const Laid& laid) { return isRow ? laid.size.width() : laid.size.height(); };
        // What can be told at once comes first, and the other side has the rest.
        const bool isFirst = isRow ? !isText(one.first) : isText(one.first);
        const int begun = isFirst ? one.first : one.second, rest = isFirst ? one.second : one.first;
        const QVector<int>&upper = m_cuts[one.first].parts, &lower = m_cuts[one.second].parts;
        const bool isInLine = isRow ? beginLevel(upper, lower) : beginAtOneEdge(upper, lower);
        Laid best;
        const auto attempt = [&](double by) {
            const Laid begin = lay(begun, part(by));
            if (begin.merit <= impossible)
                return;
            // The rest gets what was really taken off, not what was offered. If a picture offered
            // 450 of 900 points takes 400, the text has 900 - 400 - 20.7 = 479.3 at scale 1. A
            // rest of zero or less fails in lay().
            const Laid end = lay(rest, part(length - taken(begin) - (isRow ? beside : 1) * m_gap));
            const Laid tried = joined(isFirst ? begin : end, isFirst ? end : begin, isRow, room, isInLine);
            if (tried.merit > best.merit)
                best = tried;
        };
        // A text above or below others has one height for the given width, so a single try is
        // enough. Otherwise shares from 8 to about 86 percent are tried in steps of 3.
        if (!isRow && isText(begun))
            attempt(length);
        else
            for (double share = 0.08; share < 0.87; share += 0.03)
                attempt(share * length);
        return best;
    }

    // Side by side they take the whole width.
    Laid joined(const Laid& first, const Laid& second, bool isRow, const QSizeF& room, bool isInLine) const
    {
        // One side that doesn't fit makes the whole cut impossible; otherwise the merits simply
        // add up.
        if (first.merit <= impossible || second.merit <= impossible)
            return {};
        Laid both;
        both.merit = first.merit + second.merit;
        QPointF one, other;
        if (isRow) {
            both.size = {room.width(), std::max(first.size.height(), second.size.height())};
            // Sides that began on one level stay at the top. Otherwise the lower one is centred:
            // beside 300 points, one of 200 begins 50 further down.
            const double middle = m_isLast || isInLine ? 0 : 0.5; // words stay near the headline
            one.ry() = middle * (both.size.height() - first.size.height());
            other = {room.width() - second.size.width(), middle * (both.size.height() - second.size.height())};
        } else {
            both.size = {std::max(first.size.width(), second.size.width()),
                         first.size.height() + m_gap + second.size.height()};
            const double middle = isInLine ? 0 : 0.5;
            one.rx() = middle * (both.size.width() - first.size.width());
            other = {middle * (both.size.width() - second.size.width()), first.size.height() + m_gap};
        }
        for (const auto& [part, place] : first.places)
            both.places += std::pair(part, place.translated(one));
        for (const auto& [part, place] : second.places)
            both.places += std::pair(part, place.translated(other));
        return both;
    }

    // Short lines that begin at the left end before their frame does.
    QRectF wordsIn(int part, const QRectF& place) const
    {
        // This narrows what has to be calm. With words of 200 points in size 20, only 220 of a
        // frame of 500 are looked at, so art behind its empty right end doesn't matter. A single
        // line that is aligned otherwise or runs from right to left brings the whole frame back.
        const int text = m_parts[part].shapes.first();
        const Inheritance inherited(m_drawing.slide, at(text).node);
        const bool isAtLeft = std::all_of(at(text).lines.begin(), at(text).lines.end(), [&](const SlideLine& line) {
            return QString(inherited.ofParagraph(line.paragraph, "algn").as_string("l")) == "l" &&
                   !line.text.isRightToLeft();
        });
        const double width = m_raised * (m_drawing.letters[text].width() + at(text).size());
        return isAtLeft && width < place.width() ? QRectF(place.topLeft(), QSizeF(width, place.height())) : place;
    }

    // Pictures of one size keep one, and stay level if they were.
    QVector<std::pair<int, QRectF>> withEqualPictures(QVector<std::pair<int, QRectF>> places) const
    {
        constexpr double nearly = 8; // points
        const auto areAlike = [&](int part, int other) {
            const QRectF &one = m_parts[part].box, &another = m_parts[other].box;
            return m_parts[part].kind != Part::Text && m_parts[other].kind != Part::Text &&
                   std::abs(one.width() - another.width()) < nearly * m_drawing.scale &&
                   std::abs(one.height() - another.height()) < nearly * m_drawing.scale;
        };
        // Comparing with the places from before the loop gives the same result in any order.
        const auto former = places;
        for (auto& [part, place] : places) {
            double by = 1, top = place.top();
            for (const auto& [other, there] : former)
                if (areAlike(part, other)) {
                    by = std::min(by, there.height() / place.height());
                    if (std::abs(m_parts[part].box.top() - m_parts[other].box.top()) < nearly * m_drawing.scale &&
                        there.top() < place.bottom() && there.bottom() > place.top())
                        top = std::max(top, there.top());
                }
            // Of two pictures laid 200 and 160 high that once had one size, the larger is scaled
            // by 0.8 and centred in its place. If both were level, it then takes the lower of
            // their tops, but no lower than its own place allows.
            const QRectF even = centredIn(place, by * place.size());
            place = even.translated(0, std::min(top, place.bottom() - even.height()) - even.top());
        }
        return places;
    }

    // Columns of text that have begun on one level still do.
    QVector<std::pair<int, QRectF>> withLevelTexts(QVector<std::pair<int, QRectF>> places) const
    {
        constexpr double nearly = 3; // points
        const auto isText = [&](const auto& place) { return m_parts[place.first].kind == Part::Text; };
        const auto areColumns = [&](const auto& one, const auto& other) {
            // The user's boxes tell whether two texts began on one level; the new places tell
            // whether they still stand beside each other.
            const double apart = m_parts[one.first].box.top() - m_parts[other.first].box.top();
            return isText(one) && isText(other) && std::abs(apart) < nearly * m_drawing.scale &&
                   one.second.top() < other.second.bottom() && other.second.top() < one.second.bottom();
        };
        const auto former = places;
        for (auto& text : places)
            for (const auto& other : former) {
                // Texts are only moved up, to the top of the other one, and only if no other part
                // is in the way. Joining centres the sides, which is how such texts come apart.
                const QRectF raised(QPointF(text.second.left(), other.second.top()), text.second.size());
                const bool isFree = std::none_of(former.begin(), former.end(), [&](const auto& one) {
                    return one.first != text.first && raised.intersects(one.second);
                });
                if (areColumns(text, other) && raised.top() < text.second.top() && isFree)
                    text.second = raised;
            }
        return places;
    }

    // Words above or below a picture, in line with its middle or its left edge, still are.
    bool keepsInLine(const QVector<std::pair<int, QRectF>>& places) const
    {
        const double nearly = inLine * m_drawing.scale;
        const auto leavesLine = [&](const auto& text, const auto& picture) {
            const QRectF &words = m_parts[text.first].box, &shown = m_parts[picture.first].box;
            if (m_parts[text.first].kind != Part::Text || m_parts[picture.first].kind != Part::Picture ||
                words.left() > shown.right() || words.right() < shown.left() || sharedHeight(words, shown) > 0)
                return false;
            // The middle is compared for words centred below or above a picture, the left edge for
            // others. What was within 4 points may be up to 8 apart afterwards, times the scale,
            // before the arrangement is refused.
            const double line = m_drawing.isCentredBelow(m_parts[text.first].shapes.first(), shown) ? 0.5 : 0;
            const auto apart = [&](const QRectF& one, const QRectF& other) {
                return std::abs(one.left() + line * one.width() - other.left() - line * other.width());
            };
            return apart(words, shown) < nearly && apart(text.second, picture.second) > 2 * nearly;
        };
        return std::none_of(places.begin(), places.end(), [&](const auto& text) {
            return std::any_of(places.begin(), places.end(),
                               [&](const auto& picture) { return leavesLine(text, picture); });
        });
    }

    bool set(const Laid& chosen, const QRectF& room)
    {
        // Pictures come first, because their final size decides whether a text has room to move
        // up. The check of the lines is for slides without faults; where something was covered, a
        // lost line is accepted.
        const QVector<std::pair<int, QRectF>> places = withLevelTexts(withEqualPictures(chosen.places));
        if (!m_isWrong && !keepsInLine(places))
            return false;
        // Spare width is halved, but of spare height 40 percent go above, so 100 points leave 40
        // above and 60 below.
        const QPointF corner(room.center().x() - chosen.size.width() / 2,
                             room.top() + 0.4 * (room.height() - chosen.size.height()));
        // All grounds are checked before the second loop writes anything, so a refusal leaves no
        // half-moved slide behind.
        for (const auto& [part, place] : places) {
            const QRectF there = place.translated(corner);
            const int caption = m_parts[part].caption;
            if ((m_parts[part].kind == Part::Text && !m_drawing.isCalmIn(wordsIn(part, there))) ||
                (caption >= 0 && !m_drawing.isCalmIn(placeOfCaption(part, there))))
                return false;
        }
        for (const auto& [part, place] : places) {
            const Part& one = m_parts[part];
            const QRectF there = place.translated(corner);
            if (one.kind == Part::Text) {
                const int text = one.shapes.first();
                m_column.set(text, there, m_raised, false);
                m_heights[idOf(at(text).node)] = there.height() + 2;
                continue;
            }
            if (one.caption >= 0) {
                const QRectF words = placeOfCaption(part, there);
                m_column.set(one.caption, words, m_raised, false);
                m_heights[idOf(at(one.caption).node)] = words.height() + 2;
            }
            // The move is worked out from the part's box, which for a picture leaves out its clear
            // edge, and then applied to the whole box of each shape. So the visible part lands on
            // its place, and joined shapes keep their distances in proportion.
            const QTransform move = transformBetween(one.box, there);
            for (const int shape : one.shapes) {
                m_drawing.place(shape, move.mapRect(m_drawing.boxes[shape]));
                m_drawing.raised[shape] = move.m11();
            }
            // Members of a moved group are marked too, found through the shape at their top.
            for (const int shape : qAsConst(m_drawing.body))
                if (one.shapes.contains(m_drawing.topOf(shape)))
                    m_drawing.parted.insert(shape);
        }
        return true;
    }

    Drawing& m_drawing;
    Heights& m_heights;
    const double m_gap;
    ColumnOfTexts m_column;
    QVector<Part> m_parts;
    QVector<Cut> m_cuts;
    double m_seen = 0; // area of all that isn't text
    bool m_isWrong = false;
    bool m_hidesWords = false;
    bool m_hidesMuch = false; // words, or much of another picture
    bool m_isLast = false;
    bool m_areCaptionsAbove = false;
    bool m_comeInTurns = false;
    // The letters' scale being tried, and after arrange() has chosen, the one to be used.
    // Measuring texts and captions depends on it.
    double m_raised = 1;
    int m_turned = -1; // a cut that goes the other way
    // Results by cut and by the room's width and height in steps of 4 points, valid for one
    // letters' scale and one turned cut.
    std::map<std::tuple<int, int, int>, Laid> m_known;
};

} // namespace

// Each call makes a new object, so nothing from an earlier try is carried over. With turns,
// pictures that overlap at all are kept together as one part instead of being taken apart.
bool Drawing::spreadOut(Heights& heights, bool comeInTurns)
{
    return !haveColumnsBelowPictures() && Spread(*this, heights).run(comeInTurns);
}
