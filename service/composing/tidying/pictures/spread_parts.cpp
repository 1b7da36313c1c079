/*
 * Sorts the shapes of a slide's body into parts (pictures, texts and wholes that move as one) and
 * judges how they lie now. collect fills m_parts, merges what is tied and refuses slides that
 * cannot be arranged. findCaptions then takes captions out of the list and hangs them on their
 * pictures, and isUneven and isWrong judge the parts. Merging and taking captions shift the
 * indexes into m_parts, so none may be kept across these calls, while the shape indexes inside a
 * part stay valid.
 */
#include "service/composing/tidying/pictures/spread.h"

#include "service/composing/creativecrop.h"
#include "service/composing/workpiece/subject.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

namespace
{

using Kind = SlideShape::Kind;

// Factors of the present size. The lower one holds for logos on a cover, badges and ornaments,
// even when their pixels would allow more.
constexpr double mostGrownPicture = 2.2, mostGrownLogo = 1.3;
constexpr double sharp = 350; // pixels across the page

} // namespace

// Without the clear edge that some pictures have.
QRectF Spread::solidBox(int picture) const
{
    const QRectF& box = m_drawing.boxes[picture];
    if (at(picture).kind != Kind::Picture)
        return box;
    // The whole picture, carried from the shape's own box to the box it has in the drawing now.
    const QRectF whole = transformBetween(at(picture).box, box).mapRect(wholeBoxOf(at(picture)));
    // What is shown comes as fractions of the picture. With a whole box from 50 to 250, a shown
    // part from 0.1 to 0.9 runs from 70 to 230. Cutting with the box drops what lies outside it.
    const QRectF solid =
        transformBetween({0, 0, 1, 1}, whole).mapRect(m_drawing.order.subjectOf(at(picture)).shown) & box;
    // If nothing is left after the cut, the full box counts, so a picture never gets an empty box
    // here from its clear edge.
    return solid.isEmpty() ? box : solid;
}

double Spread::scaleOfPicture(int shape) const
{
    if (!is(at(shape).node, "p:pic"))
        return mostGrownPicture;
    const double pixels = m_drawing.order.subjectOf(at(shape)).size.width();
    // Grows only as far as about 350 pixels would still span the page. On a page 960 wide, a
    // picture of 350 pixels in a box 480 wide may double, while one of 175 pixels stays at 1. The
    // limit never falls below 1, and a box narrower than 1 is taken as 1 to keep the division
    // sound.
    return std::clamp(pixels * m_drawing.page.width() / sharp / std::max(1.0, at(shape).box.width()), 1.0,
                      m_drawing.isLogoOfCover(shape) || m_drawing.isBadge(shape) || m_drawing.isOrnament(shape)
                          ? mostGrownLogo
                          : mostGrownPicture);
}

// False when there is nothing to arrange, or too much.
bool Spread::collect()
{
    constexpr int most = 9;
    for (const int shape : qAsConst(m_drawing.body)) {
        const SlideShape& one = at(shape);
        // Members of a group are left to their group, which comes as a shape of its own and is not
        // asked whether it is seen.
        if (one.group >= 0 || one.isHidden || (one.kind != Kind::Group && !m_drawing.isSeen(shape)))
            continue;
        // A subtitle stays where it is and pushes the top down below its letters instead of
        // becoming a part.
        if (m_drawing.isSubtitle(shape)) {
            m_top = m_drawing.letters[shape].bottom() + m_gap;
            continue;
        }
        if (one.kind == Kind::Picture && one.rotation != 0)
            return false; // it lies there as on a table
        Part part;
        // A turned picture has already ended the method, so the test of the rotation matters here
        // for media only: turned media are no Picture.
        part.kind = (one.kind == Kind::Picture || one.kind == Kind::Media) && one.rotation == 0 ? Part::Picture
                    : m_drawing.isPlainText(shape)                                              ? Part::Text
                                                                                                : Part::Whole;
        if (part.kind == Part::Text && m_column.countsBlanks(shape))
            return false;
        part.shapes = {shape};
        // Pictures enter with their solid box, so a clear edge neither ties them to a neighbour
        // nor takes up room.
        part.box = part.kind == Part::Picture ? solidBox(shape) : m_drawing.shownBox(shape);
        part.largest =
            std::min(m_drawing.largestGrowthOf({shape}), part.kind == Part::Picture ? scaleOfPicture(shape) : 1.3);
        // What lies wholly above the room stays out of the arrangement. For a text that does no
        // harm, but a picture or a drawing there ends the attempt.
        if (part.box.bottom() < m_drawing.room.top()) {
            if (part.kind != Part::Text)
                return false;
            continue; // such as a headline that nobody has marked
        }
        m_parts += part;
        m_used |= part.box;
    }
    // Each call merges one pair at most. The merged part has a larger box and may touch others, so
    // the search runs until nothing is tied. It ends because each merge removes a part.
    while (joinTied())
        ;
    // Asked only after the merging, since a small sign that is tied to a drawing has become part
    // of it by then.
    if (std::any_of(m_parts.begin(), m_parts.end(), [&](const Part& part) { return isSign(part); }))
        return false;
    for (Part& part : m_parts)
        if (part.kind != Part::Text)
            m_seen += part.seen = areaOf(part.box & m_drawing.page);
    const auto count =
        std::count_if(m_parts.begin(), m_parts.end(), [](auto& one) { return one.kind == Part::Picture; });
    // The limit counts merged parts: twelve shapes that merge into five parts pass. One part alone
    // has nothing to be arranged with.
    return count > 0 && m_parts.size() > 1 && m_parts.size() <= most;
}

// An icon or an arrow, which belongs to what is beside it.
bool Spread::isSign(const Part& part) const
{
    constexpr double small = 0.008; // of the page
    // On a page of 960 by 540 this is about 4147 square points, a picture of 64 by 64. A whole is
    // a sign if it consists of nothing but lines and text shapes without text.
    return (part.kind == Part::Picture && areaOf(part.box) < small * areaOf(m_drawing.page)) ||
           (part.kind == Part::Whole && std::none_of(part.shapes.begin(), part.shapes.end(), [&](int shape) {
                return at(shape).kind != Kind::Line && (at(shape).kind != Kind::Text || at(shape).hasText());
            }));
}

// Words on a picture, and drawn shapes with all that they touch, say something about each other.
bool Spread::areTied(const Part& one, const Part& other) const
{
    constexpr double within = 0.5, onPicture = 0.3;
    // The box is grown by 1, so shapes that merely touch are tied too, and a text that touches a
    // drawing goes with it.
    if (one.kind == Part::Whole || other.kind == Part::Whole)
        return grown(one.box, 1).intersects(other.box);
    const double shared = areaOf(one.box & other.box);
    // When pictures come in turns, the slightest overlap makes them one part.
    if (one.kind == Part::Picture && other.kind == Part::Picture && m_comeInTurns)
        return shared > 0;
    // Otherwise more than half of the smaller one must be covered: of pictures of 100 by 100 and
    // 200 by 100, an overlap of 60 by 100 ties them, one of 40 by 100 does not.
    if (one.kind == Part::Picture && other.kind == Part::Picture)
        return shared > within * std::min(areaOf(one.box), areaOf(other.box));
    // With two texts, the second stands in for the picture and fails the test of its kind, so
    // texts are not tied to each other. A text must come after the picture in the order of shapes,
    // with over 30% of its box on it.
    const Part &text = one.kind == Part::Text ? one : other, &picture = one.kind == Part::Text ? other : one;
    return picture.kind == Part::Picture && text.shapes.first() > picture.shapes.first() &&
           shared > onPicture * areaOf(text.box);
}

// Such as a ring around what matters there.
bool Spread::isMarkOn(const Part& picture, const Part& mark) const
{
    return picture.kind == Part::Picture && mark.kind == Part::Whole && picture.box.contains(mark.box) &&
           std::none_of(mark.shapes.begin(), mark.shapes.end(),
                        [&](int shape) { return at(shape).hasText() || at(shape).kind == Kind::Group; });
}

bool Spread::joinTied()
{
    for (int i = 0; i < m_parts.size(); ++i)
        for (int j = i + 1; j < m_parts.size(); ++j)
            if (areTied(m_parts[i], m_parts[j])) {
                // Pictures joined to each other stay a Picture, as does a picture with a mark on
                // it. Any other pair becomes a Whole, which from then on ties whatever it touches.
                if ((m_parts[i].kind != Part::Picture || m_parts[j].kind != Part::Picture) &&
                    !isMarkOn(m_parts[i], m_parts[j]))
                    m_parts[i].kind = Part::Whole;
                // The earlier part's shapes stay in front, so shapes.first() still gives the
                // part's place in the order.
                m_parts[i].shapes += m_parts[j].shapes;
                m_parts[i].box |= m_parts[j].box;
                // The part can grow no further than its most limited member.
                m_parts[i].largest = std::min(m_parts[i].largest, m_parts[j].largest);
                // The indexes behind j shift here, so the caller has to start the search anew.
                m_parts.removeAt(j);
                return true;
            }
    return false;
}

// Short lines right below pictures, or right above each of them.
void Spread::findCaptions()
{
    constexpr double farthest = 0.07, below = 0.2; // of the page's height; right below the middle
    constexpr double nearMiddle = 0.1;             // of a picture's width
    constexpr int longest = 80;                    // in Latin letters
    // From a picture's index in m_parts to that of its text; both hold only until the list is
    // rebuilt below.
    QMap<int, int> most;                           // by pictures
    for (const bool isAbove : {false, true}) {
        QMap<int, int> captions;
        bool haveRivals = false;
        for (int text = 0; text < m_parts.size(); ++text) {
            if (m_parts[text].kind != Part::Text || widthOf(at(m_parts[text].shapes.first()).text()) > longest)
                continue;
            const QRectF& words = m_parts[text].box;
            int nearest = -1;
            // Also the limit: a distance of 1 or more is no caption. On a page 540 high, a gap of
            // 27 counts 0.05 / 0.07, about 0.71, or 0.25 if the text is centred below. The
            // sideways offset in page widths is added.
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
            if (const int rival = captions.value(nearest, -1); rival >= 0) {
                const auto isClose = [&](int one) {
                    return gapBetween(m_parts[one].box, m_parts[nearest].box) < farthest * m_drawing.page.height();
                };
                // Two texts claim one picture and both are close, or neither is. The method ends
                // before m_parts is touched, so no picture gets a caption, not even from the first
                // pass.
                if (isClose(text) == isClose(rival))
                    return; // nobody knows which
                haveRivals = true;
                // The text that came first is the close one and keeps the picture; otherwise the
                // new one replaces it below.
                if (isClose(rival))
                    continue;
            }
            if (nearest >= 0)
                captions[nearest] = text;
        }
        const auto pictures =
            std::count_if(m_parts.begin(), m_parts.end(), [](auto& part) { return part.kind == Part::Picture; });
        // Captions below may name just some pictures, unless texts competed for one. Those above
        // must name each picture, and must be more than were found below.
        if (captions.size() > most.size() && ((!isAbove && !haveRivals) || captions.size() == pictures)) {
            most = captions;
            m_areCaptionsAbove = isAbove;
        }
    }
    const QVector<Part> all = m_parts;
    m_parts.clear();
    for (int part = 0; part < all.size(); ++part)
        if (!most.values().contains(part)) {
            m_parts += all[part];
            // The caption is kept as a shape's index, since its own part is gone from the list.
            if (most.contains(part))
                m_parts.last().caption = all[most[part]].shapes.first();
        }
}

// Without the plain ground around what a picture shows.
QRectF Spread::drawnBox(const Part& picture) const
{
    // The last shape speaks for a joined picture. If it is no p:pic, such as a ring, the part's
    // full box counts.
    const int shape = picture.shapes.last();
    return is(at(shape).node, "p:pic") ? transformBetween({0, 0, 1, 1}, m_drawing.boxes[shape])
                                                 .mapRect(m_drawing.order.subjectOf(at(shape)).edges.drawn) &
                                             picture.box
                                       : picture.box;
}

// All pictures side by side and about as high, but each at its own height. With names for some, another text may be
// meant for the others.
bool Spread::isUneven() const
{
    constexpr double level = 0.03; // of the page's height
    constexpr double alike = 0.7;  // heights; a lower one is meant to be so
    bool isUneven = false;
    for (const Part& one : m_parts)
        for (const Part& other : m_parts) {
            if (&one == &other || one.kind != Part::Picture || other.kind != Part::Picture)
                continue;
            // One pair that differs in having a caption, or shares less than 0.7 of the taller
            // height, settles it for the whole slide.
            if ((one.caption < 0) != (other.caption < 0) ||
                sharedHeight(one.box, other.box) < alike * std::max(one.box.height(), other.box.height()))
                return false;
            // Top and bottom offsets add up. On a page 540 high the limit is 16.2, so heights of
            // 300 and 270 with one top are uneven.
            isUneven |= std::abs(one.box.top() - other.box.top()) + std::abs(one.box.bottom() - other.box.bottom()) >
                        level * m_drawing.page.height();
        }
    return isUneven;
}

// A picture lies on words or on another one, or something is cut by the page's edge.
bool Spread::isWrong()
{
    constexpr double least = 0.03; // of a picture
    constexpr double much = 0.1;
    constexpr double cutOff = 4; // points
    bool isWrong = false;
    // Runs through all pairs without an early return, because m_hidesWords and m_hidesMuch are
    // gathered and crossed texts are closed up on the way.
    for (const Part& one : qAsConst(m_parts)) {
        isWrong |= one.kind == Part::Picture && !grown(m_drawing.page, cutOff).contains(one.box);
        for (const Part& other : qAsConst(m_parts)) {
            if (&one == &other || one.kind != Part::Picture || other.kind == Part::Whole)
                continue;
            const bool isCrossed = other.kind == Part::Text && m_column.isCrossedBy(other.shapes.first(), one.box);
            if (isCrossed)
                m_column.closeUp(other.shapes.first());
            m_hidesWords |= isCrossed;
            // A crossed text counts as hidden only if the picture comes later in the order.
            // Between pictures, the drawn boxes are compared, so that overlapping plain grounds do
            // not count.
            m_hidesMuch |= isCrossed ? one.shapes.first() > other.shapes.first()
                                     : other.kind == Part::Picture &&
                                           areaOf(drawnBox(one) & drawnBox(other)) > much * areaOf(other.box);
            // Measured against the other one's area. As each pair comes up in both orders, the
            // smaller picture decides.
            isWrong |=
                isCrossed || (other.kind == Part::Picture && areaOf(one.box & other.box) > least * areaOf(other.box));
        }
    }
    return isWrong;
}
