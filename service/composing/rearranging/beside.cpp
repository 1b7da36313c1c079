#include "service/composing/rearranging/rearranger.h"
#include "service/composing/tidying/pictures/column_of_texts.h"

#include "service/composing/changes/meant_places.h"
#include "service/composing/creativecrop.h"
#include "service/composing/setting/objects.h"
#include "service/composing/workpiece/subject.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/texts/listings.h"

#include <numeric>

namespace
{

using Kind = SlideShape::Kind;

// In points, on a slide of the usual size.
constexpr double gap = 18;
constexpr double padding = 16;
constexpr double goodLetters = 24;

constexpr double mostRaised = 1.6;
constexpr double keeps = 0.98;           // nobody sees the difference
constexpr double leastOfOne = 0.85;      // of several pictures that take one width
constexpr double mostGrownPicture = 2.2; // else it is blurred
constexpr int mostPictures = 6;
constexpr double leastFull = 0.5; // of a panel; else it looks forgotten
constexpr int fewestLetters = 40; // fewer are a caption, or a headline

struct Arrangement {
    QRectF panel;
    QVector<QRectF> pictures;
    double padding = 0; // of the panel; 0 for the usual one
    double raised = 1;
    double broken = 0; // of short lines
    double scale = 1;  // of the pictures
    double merit = -1e9;
};

class Besider : Rearranger
{
public:
    Besider(Drawing& drawing, Heights& heights)
        : Rearranger(drawing, heights)
        , m_column(drawing)
    {
    }

    bool run()
    {
        if (m_drawing.bare.isNull())
            return false;
        if (isHeadlineAmongTexts() || m_drawing.isHeadlineBesidePicture())
            return false;
        if (!collect() || areTied())
            return standBesideOthers();
        Arrangement best = arrange();
        if (!gainsMuch(best) || (!standBeside() && becomesColumn(best) && breaksLines(best))) // across the page
            best = {};
        if (best.pictures.isEmpty()) {
            m_keepsPlaces = true;
            best = arrange();
            if (!gainsMuch(best) || (!standBeside() && breaksLines(best)))
                best = {};
        }
        if (best.pictures.isEmpty() || !isWorthIt(best))
            return false;
        setPictures(best);
        take(best);
        return true;
    }

private:
    // Such as a large figure below the line that says what it counts.
    bool isHeadlineAmongTexts() const
    {
        const Passages& title = m_drawing.order.drawing.title;
        const QRectF headline = title.isEmpty() ? QRectF() : lettersOf(title.first().parts.first().shape);
        return !title.isEmpty() && std::any_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int text) {
            return m_drawing.isPlainText(text) && lettersOf(text).bottom() < headline.center().y() &&
                   lettersOf(text).right() > headline.left() && lettersOf(text).left() < headline.right();
        });
    }

    void take(const Arrangement& best)
    {
        setTexts(best);
        m_drawing.panel = best.panel;
        if (isInOwnBox(m_column.texts.first()))
            return m_drawing.fill(m_column.texts.first(), best.panel, paddingOf(best));
        const int first = m_column.texts.first();
        const QString quiet = m_drawing.quietLook(m_column.texts, best.panel); // as rows have it
        const QString look = quiet.isEmpty() ? m_drawing.strongLook(m_column.texts, best.panel) : quiet;
        if (entersLater(first))
            m_drawing.bringPanel(first, best.panel, look, paddingOf(best));
        else
            m_drawing.addCard(best.panel, look);
        for (const int text : qAsConst(m_column.texts))
            m_drawing.keepReadable(text, m_drawing.order.inks.groundOf(best.panel));
    }

    // Texts have one side of the page for themselves, and the other holds whatever somebody has drawn: that stays as it
    // is.
    bool standBesideOthers()
    {
        QVector<int> shapes;
        for (const int shape : m_drawing.outermost())
            if (m_drawing.shownBox(shape).bottom() > m_drawing.room.top()) // else a headline that nobody has marked
                shapes += shape;
        m_column.texts = shapes;
        takeWhere(m_column.texts, [&](int shape) { return !m_drawing.isPlainText(shape); });
        std::sort(m_column.texts.begin(), m_column.texts.end(),
                  [&](int a, int b) { return lettersOf(a).top() < lettersOf(b).top(); });
        const QVector<int> texts = m_column.texts;
        for (const bool isLeft : {true, false}) {
            QVector<int> order = texts;
            std::sort(order.begin(), order.end(), [&](int a, int b) {
                return isLeft ? lettersOf(a).right() < lettersOf(b).right() : lettersOf(a).left() > lettersOf(b).left();
            });
            for (int count = order.size(); count > 0; --count) {
                m_column.texts = order.mid(0, count);
                m_pictures = shapes;
                takeWhere(m_pictures, [&](int shape) { return m_column.texts.contains(shape); });
                const QRectF words = m_column.letters(), others = picturesNow();
                if (others.isEmpty() || (isLeft ? words.right() > others.left() : words.left() < others.right()))
                    continue;
                std::sort(m_column.texts.begin(), m_column.texts.end(),
                          [&](int a, int b) { return lettersOf(a).top() < lettersOf(b).top(); });
                if (!canBeSet() || areLedTo())
                    continue;
                const Arrangement kept = withPicturesKept(alignedRoom());
                if (kept.pictures.isEmpty() || kept.raised < visiblyLarger || kept.broken > 0)
                    return false;
                take(kept);
                return true;
            }
        }
        return false;
    }

    // Lines lead from the others to single words, which have to stay at their ends.
    bool areLedTo() const
    {
        constexpr double nearest = 24; // points
        return std::any_of(m_pictures.begin(), m_pictures.end(), [&](int shape) {
            const QRectF& line = m_drawing.boxes[shape];
            return at(shape).kind == Kind::Line && line.width() > line.height() &&
                   std::any_of(m_column.texts.begin(), m_column.texts.end(), [&](int text) {
                       return grown(lettersOf(text), nearest * m_scale).intersects(grown(line, 1));
                   });
        });
    }

    // They are most of the words. Effects count lines, and each text comes onto a panel of its own.
    bool canBeSet()
    {
        constexpr double most = 0.7;
        int letters = 0, all = 0;
        for (const int shape : qAsConst(m_drawing.body)) {
            const int width = at(shape).isHidden ? 0 : widthOf(at(shape).text());
            all += width;
            letters += m_column.texts.contains(shape) ? width : 0;
        }
        return letters >= fewestLetters && letters >= most * all && isColumn() &&
               !areCaptions(m_drawing, m_column.texts, m_pictures) &&
               (m_column.texts.size() == 1 || std::none_of(m_column.texts.begin(), m_column.texts.end(),
                                                           [&](int text) { return entersLater(text); })) &&
               std::none_of(m_column.texts.begin(), m_column.texts.end(),
                            [&](int text) { return m_column.countsBlanks(text); });
    }

    bool isPicture(int shape) const
    {
        const SlideShape& one = at(shape);
        const QVector<int> members = m_drawing.content.membersOf(shape);
        return one.rotation == 0 && (one.kind == Kind::Picture || one.kind == Kind::Media ||
                                     (one.kind == Kind::Group && !members.isEmpty() &&
                                      std::all_of(members.begin(), members.end(),
                                                  [&](int member) { return at(member).kind == Kind::Picture; })));
    }

    // Without the clear edge that some screenshots have.
    QRectF shownBox(int picture) const
    {
        const QRectF& box = m_drawing.boxes[picture];
        if (at(picture).kind != Kind::Picture)
            return m_drawing.shownBox(picture);
        const QRectF whole = transformBetween(at(picture).box, box).mapRect(wholeBoxOf(at(picture)));
        if (!m_shownShares.contains(picture)) // looking at pictures takes long, and all arrangements ask
            m_shownShares.insert(picture, m_drawing.order.subjectOf(at(picture)).shown);
        const QRectF shown = transformBetween({0, 0, 1, 1}, whole).mapRect(m_shownShares[picture]) & box;
        return shown.isEmpty() ? box : shown;
    }

    // Which somebody has filled: that is its panel.
    bool isInOwnBox(int text) const
    {
        const SlideShape& one = at(text);
        const pugi::xml_node look = one.node.child("p:spPr");
        return one.kind == Kind::Text && one.hasText() && one.isOpaque && !one.isHidden && one.group < 0 &&
               one.rotation == 0 && is(one.node, "p:sp") && !look.child("a:custGeom") &&
               QString(look.child("a:prstGeom").attribute("prst").as_string("rect")) == "rect" &&
               QStringList{"", "horz"}.contains(Inheritance(m_drawing.slide, one.node).ofFrame("vert").value());
    }

    double paddingOf(const Arrangement& chosen) const
    {
        return chosen.padding > 0 ? chosen.padding : padding * m_scale;
    }

    // False when there is anything but pictures and plain texts, one below the other.
    bool collect()
    {
        for (const int shape : qAsConst(m_drawing.body)) {
            const SlideShape& one = at(shape);
            if (one.group >= 0 || one.isHidden || (one.kind != Kind::Group && !m_drawing.isSeen(shape)))
                continue;
            if (isPicture(shape))
                m_pictures += shape;
            else if (m_drawing.isPlainText(shape) || isInOwnBox(shape))
                m_column.texts += shape;
            else
                return false;
        }
        if (m_column.texts.size() > 1 &&
            std::any_of(m_column.texts.begin(), m_column.texts.end(), [&](int text) { return isInOwnBox(text); }))
            return false;
        if (m_pictures.size() > mostPictures)
            return false;
        std::sort(m_column.texts.begin(), m_column.texts.end(),
                  [&](int a, int b) { return lettersOf(a).top() < lettersOf(b).top(); });
        m_headline = m_drawing.takeHeadline(m_column.texts);
        int letters = 0;
        for (const int text : qAsConst(m_column.texts))
            letters += widthOf(at(text).text());
        sortAsRead();
        if (m_column.texts.size() > 1 &&
            std::any_of(m_column.texts.begin(), m_column.texts.end(), [&](int text) { return entersLater(text); }))
            return false;
        if (std::any_of(m_column.texts.begin(), m_column.texts.end(), [&](int text) {
                return m_column.countsBlanks(text) || pictureNamedBeside(m_drawing.content, text) >= 0;
            }))
            return false;
        m_isShort = letters < fewestLetters;
        return letters > 0 && !m_pictures.isEmpty() && isColumn() &&
               !areCaptions(m_drawing, m_column.texts, m_pictures);
    }

    void sortAsRead()
    {
        std::sort(m_pictures.begin(), m_pictures.end(), [&](int a, int b) {
            const QRectF one = m_drawing.shownBox(a), other = m_drawing.shownBox(b);
            const bool areInRow = sharedHeight(one, other) > 0.5 * std::min(one.height(), other.height());
            return areInRow ? one.left() < other.left() : one.top() < other.top();
        });
    }

    bool isColumn() const
    {
        QVector<QRectF> pictures;
        for (const int picture : m_pictures)
            pictures += shownBox(picture);
        return !m_column.texts.isEmpty() && areColumn(m_column.texts, pictures);
    }

    // Words on a picture, and pictures on others, say something about them.
    bool areTied()
    {
        constexpr double within = 0.5;
        constexpr double hidden = 0.1;
        constexpr double unreadable = 0.2;
        constexpr double touched = 0.3; // less is no label, but a text that was put too near
        for (const int picture : m_pictures) {
            const QRectF box = shownBox(picture);
            for (const int other : m_pictures + m_column.texts)
                m_hidesMuch |= other < picture && shareIn(m_drawing.shownBox(other), box) > hidden;
            for (const int text : m_column.texts)
                if (text < picture && shareIn(lettersOf(text), box) > unreadable)
                    m_hiddenWords = std::max(m_hiddenWords, shareIn(lettersOf(text), box));
            m_hidesWords = m_hiddenWords > 0;
            for (const int other : m_pictures)
                if (other != picture && areaOf(box & m_drawing.shownBox(other)) >
                                            within * std::min(areaOf(box), areaOf(m_drawing.shownBox(other))))
                    return true;
            for (const int text : m_column.texts)
                if (text > picture && shareIn(lettersOf(text), box) > touched)
                    return true;
        }
        return false;
    }

    // -- the arrangement ---------------------------------------------------------------------------------------------

    bool standBeside() const
    {
        const QRectF words = m_column.letters(), pictures = picturesNow();
        return sharedHeight(words, pictures) > 0.3 * std::min(words.height(), pictures.height());
    }

    bool becomesColumn(const Arrangement& tried) const
    {
        return std::any_of(tried.pictures.begin(), tried.pictures.end(), [&](const QRectF& picture) {
            return picture.top() < tried.panel.bottom() && tried.panel.top() < picture.bottom();
        });
    }

    // Left stays left. What stood above comes first.
    bool isTextLeft() const
    {
        const QRectF words = m_column.letters(), pictures = picturesNow();
        if (standBeside())
            return words.center().x() < pictures.center().x();
        const bool comesFirst = words.center().y() < pictures.center().y();
        return comesFirst != at(m_column.texts.first()).text().isRightToLeft();
    }

    QRectF picturesNow() const
    {
        QRectF all;
        for (const int picture : m_pictures)
            all |= shownBox(picture);
        return all;
    }

    // In a column of its own; the panel would be a third one.
    bool isHeadlineBeside(const QRectF& panel) const
    {
        const Passages& title = m_drawing.order.drawing.title;
        const QRectF headline = title.isEmpty() ? m_headline : lettersOf(title.first().parts.first().shape);
        return !headline.isNull() && sharedHeight(headline, panel) > 0.5 * headline.height() &&
               (headline.right() < panel.left() || headline.left() > panel.right());
    }

    bool isFree(const QRectF& panel) const
    {
        constexpr double softly = 3;        // contrast; grounds may run from dark to light
        const double clear = gap * m_scale; // of the page's lines and footers
        return !isHeadlineBeside(panel) && !m_drawing.art.isHiddenBy(panel.adjusted(0, -clear, 0, clear)) &&
               (m_drawing.isCalmIn(panel) || m_drawing.isEvenIn(panel, m_drawing.order.inks.groundOf(panel), softly)) &&
               !m_drawing.quietLook(m_column.texts, panel).isEmpty();
    }

    static bool breaksLines(const Arrangement& tried)
    {
        constexpr double most = 0.5; // of all that were whole
        return tried.broken > most;
    }

    bool gainsMuch(const Arrangement& tried) const
    {
        constexpr double visibly = 1.1;              // pictures and letters together
        constexpr double few = 0.15, clearly = 1.05; // larger pictures alone don't make up for lines that break
        return m_hidesMuch || m_hidesWords || isCut() ||
               (tried.scale * (m_isShort ? 1 : tried.raised) >= visibly &&
                (tried.broken <= few || tried.raised >= clearly));
    }

    // Words above or below pictures stand well there. It takes larger pictures to make up for shorter lines or a band.
    bool isWorthIt(const Arrangement& tried) const
    {
        constexpr double clearly = 1.2;
        return standBeside() || m_hidesMuch || m_hidesWords || isCut() || tried.scale >= clearly;
    }

    // By the page's edge.
    bool isCut() const
    {
        constexpr double most = 4; // points
        return !grown(m_drawing.page, most * m_scale).contains(m_column.letters() | picturesNow());
    }

    double padded(double by) const { return by * padding * m_scale; }
    double leastPadding(double raised) const // large letters need more air
    {
        constexpr double ofLetters = 0.5;
        return ofLetters * raised * m_drawing.content.usualSize(m_column.texts);
    }

    // Of code, each line stays whole.
    bool keepsLines(double width, double by)
    {
        return m_column.keepsWords(width, by) && (by >= visiblyLarger || !m_column.leavesLoneWords(width, by)) &&
               std::none_of(m_column.texts.begin(), m_column.texts.end(),
                            [&](int text) { return by * lettersOf(text).width() > width && hasListing(at(text)); });
    }

    double lettersWanted() const
    {
        const double size = m_drawing.content.usualSize(m_column.texts);
        return m_drawing.order.caution >= keepsLetters
                   ? 1
                   : std::clamp(goodLetters * m_scale / std::max(1.0, size), 1.0, mostRaised);
    }

    QRectF freeRoom() const
    {
        constexpr double leastMargin = 0.05; // of the page's height
        QRectF room = m_drawing.room & grown(m_drawing.page, -leastMargin * m_drawing.page.height());
        if (m_keepsPlaces) // what he has put on an ornament may stay there
            room |= (m_column.letters() | picturesNow()) &
                    grown(m_drawing.page, -leastMargin * m_drawing.page.height()) &
                    QRectF(0, room.top(), m_drawing.page.width(), m_drawing.page.height());
        if (!m_headline.isNull())
            room.setTop(std::max(room.top(), m_headline.bottom() + gap * m_scale));
        return room;
    }

    // Below the headline's first letter.
    QRectF alignedRoom() const
    {
        const QRectF room = freeRoom();
        const Passages& title = m_drawing.order.drawing.title;
        const QRectF headline = title.isEmpty() ? m_headline : lettersOf(title.first().parts.first().shape);
        QRectF aligned = room;
        if (const double by = headline.left() - room.left();
            !headline.isNull() && by > 0 && by < 0.07 * m_drawing.page.width())
            aligned.setLeft(headline.left());
        return aligned;
    }

    Arrangement arrange()
    {
        constexpr double leastHigh = 0.6; // of the room
        const QRectF room = freeRoom(), aligned = alignedRoom();
        for (double cut = 0; !m_isShort && cut <= 1 - leastHigh; cut += 0.08) // below a line or other ornament
            for (const QRectF& one : {aligned, room})
                if (const Arrangement best = bestIn(one.adjusted(0, cut * one.height(), 0, 0));
                    !best.pictures.isEmpty()) {
                    const Arrangement kept =
                        best.broken > 0 && best.raised == 1 ? withPicturesKept(aligned) : Arrangement();
                    return kept.pictures.isEmpty() || kept.broken > 0 ? best : kept;
                }
        if (const Arrangement kept = m_isShort ? Arrangement() : withPicturesKept(aligned); !kept.pictures.isEmpty())
            return kept;
        if (const Arrangement strip = withStrip(aligned); !strip.pictures.isEmpty())
            return strip;
        return withStrip(room);
    }

    // A few lines stand above or below wide pictures, across the room.
    Arrangement withStrip(const QRectF& room)
    {
        const double highest = m_hidesWords ? 0.45 : 0.35; // of the room
        const double pad = 0.75 * padding * m_scale, between = 0.7 * gap * m_scale;
        const bool isAbove = m_column.letters().center().y() < picturesNow().center().y();
        Arrangement best;
        for (double by = std::min(lettersWanted(), 1.3); by >= 1; by -= 0.04) {
            const double height = m_column.heightIn(room.width() - 2 * pad, by) + 2 * pad;
            if (height > highest * room.height())
                continue;
            const QRectF left =
                isAbove ? room.adjusted(0, height + between, 0, 0) : room.adjusted(0, 0, 0, -height - between);
            QVector<double> forms;
            for (const int picture : qAsConst(m_pictures))
                forms += shownBox(picture).width() / std::max(1.0, shownBox(picture).height());
            for (uint breaks = 0; breaks < 1u << (forms.size() - 1); ++breaks) {
                Arrangement tried;
                tried.pictures = inRows(forms, breaks, {left, between});
                tried.padding = pad;
                tried.raised = by;
                if (!judgePictures(tried, left))
                    continue;
                QRectF all;
                for (const QRectF& box : qAsConst(tried.pictures))
                    all |= box;
                const double spare = (left.height() - all.height()) / 2;
                tried.panel = {room.left(), isAbove ? room.top() + spare / 2 : room.bottom() - height - spare / 2,
                               room.width(), height};
                tried.merit += std::log(by);
                if (tried.merit > best.merit && isFree(tried.panel))
                    best = tried;
            }
        }
        return best;
    }

    Arrangement bestIn(const QRectF& room)
    {
        Arrangement best;
        QVector<double> forms;
        for (const int picture : qAsConst(m_pictures)) {
            const QRectF box = shownBox(picture);
            forms += box.width() / std::max(1.0, box.height());
        }
        for (double share = 0.14; share < 0.74; share += 0.02)
            for (uint variant = 0; variant < 3u << (forms.size() - 1); ++variant) {
                const uint breaks = variant / 3, closeness = variant % 3;
                const QRectF place(room.topLeft(), QSizeF(room.width() * share, room.height()));
                Arrangement tried;
                tried.padding = padded(closeness == 0 ? 1.5 : closeness == 1 ? 1 : 0.65);
                tried.pictures = inRows(forms, breaks, {place, 0.7 * gap * m_scale});
                const double cost = 0.05 * closeness;
                if (judgePictures(tried, place) && addPanel(tried, room) && tried.merit - cost > best.merit &&
                    isFree(tried.panel)) {
                    best = tried;
                    best.merit -= cost;
                }
            }
        return best;
    }

    bool judgePictures(Arrangement& tried, const QRectF& place) const
    {
        constexpr double small = 0.06; // of the page: logos, which take one size
        constexpr double leastOfSmall = 0.7, smallKeep = 0.85, leastOfLargest = 0.85;
        // They lie on words, or on each other: the more they hide, the smaller they may get.
        const double leastOfHiding = m_hidesWords ? std::clamp(1 - m_hiddenWords, 0.6, 0.85) : 0.9;
        double sum = 0, area = 0, least = 100, most = 0, ofLargest = 1, largestOwn = 0;
        bool areSmall = m_pictures.size() > 1;
        QVector<QRectF> former;
        for (int i = 0; i < tried.pictures.size(); ++i) {
            const double own = std::max(1.0, areaOf(shownBox(m_pictures[i]) & m_drawing.page));
            former += shownBox(m_pictures[i]);
            const double by = std::sqrt(areaOf(tried.pictures[i]) / own);
            least = std::min(least, by);
            most = std::max(most, by);
            ofLargest = own > largestOwn ? by : ofLargest;
            largestOwn = std::max(largestOwn, own);
            area += own;
            areSmall &= own < small * areaOf(m_drawing.page);
        }
        const auto [smallest, largest] = std::minmax_element(tried.pictures.begin(), tried.pictures.end(),
                                                             [](auto& a, auto& b) { return areaOf(a) < areaOf(b); });
        const double uneven = std::log(areaOf(*largest) / areaOf(*smallest));
        const double back = std::min(1.0, mostGrownPicture / most);
        for (QRectF& box : tried.pictures) {
            box = transformBetween(place, centredIn(place, place.size() * back)).mapRect(box);
            sum += areaOf(box);
        }
        tried.scale = std::sqrt(sum / area);
        tried.merit = std::log(std::min(tried.scale, 1.8)) - 0.15 * uneven;
        if (ofLargest < leastOfLargest && most > 1) // for the sake of small ones
            return false;
        if (!stayEqual(former, tried.pictures))
            return false;
        const double scale = tried.scale / (m_hidesMuch ? leastOfHiding : 1);
        return scale >= (areSmall ? smallKeep : keeps) && least * back >= (m_hidesWords              ? 0.5
                                                                           : areSmall || m_hidesMuch ? leastOfSmall
                                                                           : m_pictures.size() > 1   ? leastOfOne
                                                                                                     : keeps);
    }

    // In the width that the pictures leave.
    bool addPanel(Arrangement& tried, const QRectF& room)
    {
        constexpr double forEqualHeights = 0.25;
        constexpr double low = 0.55;
        QRectF all;
        for (const QRectF& box : qAsConst(tried.pictures))
            all |= box;
        const double pad = tried.padding, width = room.width() - all.width() - gap * m_scale;
        double height = all.height(), needed = 0;
        for (tried.raised = lettersWanted(); tried.raised >= 1; tried.raised -= 0.04)
            if (needed = m_column.heightIn(width - 2 * pad, tried.raised) + 2 * pad;
                needed <= height && pad >= leastPadding(tried.raised) && keepsLines(width - 2 * pad, tried.raised))
                break;
        if (tried.raised < 1) {
            tried.raised = 1;
            height = m_column.heightIn(width - 2 * pad, 1) + 2 * pad;
            if (height > room.height() || pad < leastPadding(1) || !keepsLines(width - 2 * pad, 1))
                return false;
            tried.merit -= height / all.height() - 1;
            needed = height;
        } else {
            tried.merit += forEqualHeights;
        }
        if (needed < leastFull * height)
            return false;
        tried.broken = m_column.brokenLines(width - 2 * pad, tried.raised);
        tried.merit += std::log(tried.raised) - std::max(0.0, low - needed / height) - 0.5 * tried.broken;

        const bool isLeft = isTextLeft();
        const double top = std::clamp(room.center().y() - height / 2 - 0.04 * room.height(), room.top(),
                                      std::max(room.top(), room.bottom() - height));
        tried.panel = {isLeft ? room.left() : room.right() - width, top, width, height};
        QRectF place(isLeft ? room.right() - all.width() : room.left(), 0, all.width(), all.height());
        place.moveTop(std::min(tried.panel.top(), tried.panel.center().y() - all.height() / 2));
        const QTransform move = transformBetween(all, place);
        for (QRectF& box : tried.pictures)
            box = move.mapRect(box);
        return true;
    }

    // Where they stand well already only the panel is missing.
    Arrangement withPicturesKept(const QRectF& room)
    {
        constexpr double nearest = 6, usualPadding = 10; // points
        constexpr double leastMargin = 0.025;            // of the page's width
        const QRectF words = m_column.letters(), pictures = picturesNow();
        const bool isLeft = words.center().x() < pictures.center().x();
        const double between = isLeft ? pictures.left() - words.right() : words.left() - pictures.right();
        Arrangement kept;
        if (between < nearest * m_scale)
            return kept;
        const double pad = std::max(usualPadding * m_scale, leastPadding(1)),
                     margin = leastMargin * m_drawing.page.width();
        const double clear = std::clamp(between / 3, nearest * m_scale, gap * m_scale);
        // They move away a little where there is room.
        const double free =
            isLeft ? m_drawing.page.right() - 2 * margin - pictures.right() : pictures.left() - 2 * margin;
        const double away = std::clamp(free, 0.0, gap * m_scale - clear) * (isLeft ? 1 : -1);
        const double above = std::max(room.top(), pictures.top()), below = std::min(room.bottom(), pictures.bottom());
        const double inner = isLeft ? pictures.left() - clear : pictures.right() + clear;
        QVector<QRectF> panels; // in line with the headline, if the words have room there
        for (const double beyond : {0.0, pad}) {
            const double outer =
                isLeft ? std::max(margin, std::min(room.left(), words.left() - beyond))
                       : std::min(m_drawing.page.right() - margin, std::max(room.right(), words.right() + pad));
            const double left = std::min(outer, inner), right = std::max(outer, inner);
            panels += {QPointF(left, above), QPointF(right, below)};
            panels += {QPointF(left, std::min(above, words.top() - pad)),
                       QPointF(right, std::max(below, words.bottom() + pad))};
        }
        for (const QRectF& panel : qAsConst(panels)) {
            if (panel.bottom() > m_drawing.page.bottom() - margin || panel.top() < room.top() - pad || !isFree(panel))
                continue;
            for (const double padded : {padding * m_scale, pad})
                for (double by = lettersWanted(); by >= 1; by -= 0.04)
                    if (const double needed = m_column.heightIn(panel.width() - 2 * padded, by) + 2 * padded;
                        needed <= panel.height() && needed > leastFull * panel.height() && padded >= leastPadding(by) &&
                        keepsLines(panel.width() - 2 * padded, by)) {
                        kept.panel = panel;
                        kept.raised = by;
                        kept.broken = m_column.brokenLines(panel.width() - 2 * padded, by);
                        kept.padding = padded;
                        for (const int picture : m_pictures)
                            kept.pictures += shownBox(picture).translated(away, 0);
                        return kept;
                    }
        }
        return kept;
    }

    void setPictures(const Arrangement& chosen)
    {
        for (int i = 0; i < m_pictures.size(); ++i) {
            const int picture = m_pictures[i];
            const QTransform move = transformBetween(shownBox(picture), chosen.pictures[i]);
            m_drawing.place(picture, move.mapRect(m_drawing.boxes[picture]));
        }
    }

    void setTexts(const Arrangement& chosen)
    {
        for (const int text : qAsConst(m_column.texts))
            dropUnseenMarks(text, chosen.panel);
        const double pad = chosen.padding > 0 ? chosen.padding : padding * m_scale;
        const QRectF inner = grown(chosen.panel, -pad);
        const double spare = std::max(0.0, inner.height() - m_column.heightIn(inner.width(), chosen.raised));
        double top = inner.top() + spare / 2;
        QVector<double> heights, gaps;
        for (int i = 0; i < m_column.texts.size(); ++i) {
            heights += m_column.heightOf(m_column.texts[i], inner.width(), chosen.raised);
            gaps += i + 1 < m_column.texts.size() ? m_column.between(i + 1) * chosen.raised : 0;
        }
        for (int i = 0; i < m_column.texts.size(); ++i) {
            const int text = m_column.texts[i];
            const double height = heights[i];
            QRectF place(inner.left(), top, inner.width(), height);
            if (m_column.texts.size() == 1)
                place = inner;
            m_column.set(text, place, chosen.raised, m_column.texts.size() == 1);
            top += height + gaps[i];
            m_heights[idOf(at(text).node)] = place.height() + (m_column.texts.size() == 1 ? pad / 2 : 2);
        }
    }

    ColumnOfTexts m_column;
    QVector<int> m_pictures;
    mutable QHash<int, QRectF> m_shownShares; // of pictures
    QRectF m_headline;
    bool m_hidesMuch = false, m_hidesWords = false;
    double m_hiddenWords = 0; // share of a text
    bool m_keepsPlaces = false;
    bool m_isShort = false; // the text: it needs no column
};

} // namespace

bool Drawing::layBeside(Heights& heights)
{
    return Besider(*this, heights).run();
}
