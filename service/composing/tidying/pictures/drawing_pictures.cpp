#include "service/composing/tidying/calm_ground.h"
#include "service/composing/tidying/drawing.h"
#include "service/composing/tidying/pictures/headline_column.h"
#include "service/composing/tidying/pictures/slices.h"

#include "service/composing/setting/objects.h"
#include "service/composing/workpiece/subject.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/parts/figures.h"

#include <numeric>
#include <optional>

using Kind = SlideShape::Kind;

QVector<QRectF> inRows(const QVector<double>& forms, uint breaks, const Rows& rows)
{
    QVector<QVector<double>> all(1);
    for (int i = 0; i < forms.size(); ++i) {
        all.last() += forms[i];
        if (i + 1 < forms.size() && (breaks >> i & 1))
            all += QVector<double>();
    }
    const QRectF& room = rows.room;
    const auto heightOf = [&](const QVector<double>& row) { // as wide as the room
        return (room.width() - rows.gap * (row.size() - 1)) / std::accumulate(row.begin(), row.end(), 0.0);
    };
    double height = 0;
    for (const QVector<double>& row : qAsConst(all))
        height += heightOf(row);
    const double between = rows.gap * (all.size() - 1) + rows.below * all.size();
    const double scale = std::min(1.0, std::max(0.0, room.height() - between) / height) * rows.shrink;
    QVector<QRectF> boxes;
    double top = room.center().y() - (height * scale + between) / 2;
    for (const QVector<double>& row : qAsConst(all)) {
        const double high = heightOf(row) * scale;
        double left =
            room.center().x() - (std::accumulate(row.begin(), row.end(), 0.0) * high + rows.gap * (row.size() - 1)) / 2;
        for (const double form : row) {
            boxes += QRectF(left, top, form * high, high);
            left = boxes.last().right() + rows.gap;
        }
        top += high + rows.below + rows.gap;
    }
    return boxes;
}

namespace
{

// What is shown of a picture, once its empty edges are gone.
struct Exhibit {
    int shape = 0;
    int caption = -1;
    Edges edges;
    QSizeF size;              // of what is drawn, as the user has it
    double largest = 0;       // height, before it gets blurred
    bool growsLittle = false; // a formula or logo would outgrow the words
    double clear = 0;         // that a rim can show around it
    bool castsShadow = false;
};

// Somebody has given it one.
bool hasOwnEdge(const SlideShape& picture)
{
    const pugi::xml_node properties = shownForm(picture.node).child("p:spPr");
    const pugi::xml_node outline = properties.child("a:ln");
    return (outline && !outline.child("a:noFill")) || properties.child("a:effectLst").first_child() ||
           properties.child("a:solidFill") || picture.node.child("p:style") ||
           pictureFill(picture.node).child("a:stretch").child("a:fillRect").first_attribute() ||
           qstrcmp(properties.child("a:prstGeom").attribute("prst").value(), "rect") != 0;
}

void addShadow(const pugi::xml_node& picture)
{
    pugi::xml_node properties = shownForm(picture).child("p:spPr");
    properties.remove_child("a:effectLst");
    const pugi::xml_node outline = outlineIn(properties);
    const pugi::xml_node effects = properties.insert_child_after("a:effectLst", outline);
    if (!outline.first_child())
        properties.remove_child(outline);
    appendMarkup(effects, R"(<a:outerShdw blurRad="152400" dist="38100" dir="5400000" algn="t" rotWithShape="0">)"
                          R"(<a:srgbClr val="000000"><a:alpha val="22000"/></a:srgbClr></a:outerShdw>)");
}

constexpr double gap = 14; // points
constexpr double rim = 12; // of a plate

class Gallery
{
public:
    explicit Gallery(Drawing& drawing)
        : m_drawing(drawing)
        , m_page(drawing.page)
        , m_gap(gap * drawing.scale)
    {
    }

    bool run(bool comeInTurns)
    {
        if (!collect() || !findCaptions())
            return false;
        lookAtPictures();
        m_paper = findPaper();
        const std::optional<double> least = leastGrowth(comeInTurns);
        if (!least)
            return false;
        const QRectF free = freeRoom();
        const double leastInRoom = isAside(free) ? std::min(*least, sameSize) : *least;
        for (const double share : {1.0, 0.5}) // where there is little room
            if (m_best.isEmpty())
                for (uint breaks = 0; breaks < 1u << (m_exhibits.size() - 1); ++breaks)
                    lay(breaks, free, share * rimOfPlates(), leastInRoom);
        if (m_best.isEmpty() && *least < 1)
            layInPlaces(free);
        layBesideHeadline(std::min(1.0, *least));
        keepAside(free);
        for (int i = 0; i < m_best.size(); ++i)
            hang(m_exhibits[i], m_best[i]);
        return !m_best.isEmpty();
    }

private:
    static constexpr double sameSize = 0.97; // nobody sees less

    const SlideShape& at(int shape) const { return m_drawing.at(shape); }

    // A picture alone, out of the middle of its room.
    bool isAside(const QRectF& free) const
    {
        constexpr double visible = 0.04; // of the page's width
        return m_exhibits.size() == 1 && m_others.isEmpty() &&
               std::abs(shown().center().x() - free.center().x()) > visible * m_page.width();
    }

    // False when the slide holds something else, or one picture alone.
    bool collect()
    {
        constexpr int most = 8;
        constexpr double small = 0.03, whole = 0.9; // of the page
        QVector<int> pictures;
        for (const int shape : qAsConst(m_drawing.body)) {
            const SlideShape& one = at(shape);
            const bool isPicture = (one.kind == Kind::Picture || one.kind == Kind::Media) && one.rotation == 0;
            if (one.group < 0 && (m_drawing.isSeen(shape) || one.kind == Kind::Group))
                (isPicture && areaOf(one.box) > small * areaOf(m_page) ? pictures : m_others) += shape;
        }
        if (pictures.isEmpty() || pictures.size() > most || shareIn(m_page, m_drawing.boxes[pictures.first()]) > whole)
            return false;
        sortAsRead(m_drawing.content, pictures);
        for (const int picture : qAsConst(pictures))
            m_exhibits += Exhibit{picture};
        const QColor ground = m_drawing.order.inks.groundOf(m_drawing.boxes[pictures.first()]);
        const int lowest = *std::min_element(pictures.begin(), pictures.end());
        takeWhere(m_others, [&](int shape) { // a white panel on a white page
            const QColor fill = m_drawing.order.inks.theme().fillOf(shownForm(at(shape).node));
            return shape < lowest && at(shape).kind == Kind::Text && !at(shape).hasText() && fill.alpha() == 255 &&
                   contrast(fill, ground) < unseen;
        });
        return true;
    }

    // False with other texts than captions and one that introduces the pictures.
    bool findCaptions()
    {
        constexpr double farthest = 0.06; // of the page's height
        for (const int other : qAsConst(m_others)) {
            const QRectF& words = m_drawing.letters[other];
            const auto owner = std::find_if(m_exhibits.begin(), m_exhibits.end(), [&](const Exhibit& one) {
                const QRectF& box = m_drawing.boxes[one.shape];
                return box.left() < words.center().x() && words.center().x() < box.right() &&
                       std::abs(words.top() - box.bottom()) < farthest * m_page.height();
            });
            if (owner == m_exhibits.end() || owner->caption >= 0 || !at(other).hasText() || at(other).isPainted ||
                at(other).rotation != 0)
                return m_others.size() == 1 && (m_exhibits.size() > 1 || !standsBeside(other));
            owner->caption = other;
            m_below = std::max(m_below, words.height() + airAbove(other));
        }
        m_others.clear();
        return true;
    }

    double airAbove(int caption) const { return (at(caption).hasMarks() ? 1 : 0.5) * m_gap; }

    bool standsBeside(int text) const
    {
        const QRectF box = m_drawing.boxes[m_exhibits.first().shape], words = grown(m_drawing.shownBox(text), 0.5);
        return sharedHeight(box, words) > 0;
    }

    // What is drawn or written, with its ground all around, can stand on a plate of that ground. Nothing that can be
    // seen gets lost, so this is done even to pictures that mustn't be cropped.
    void lookAtPictures()
    {
        constexpr double sharp = 1000; // pixels across the page
        constexpr double mostGrown = 2.2, asWriting = 1.45;
        constexpr double leastRim = rim / 2; // that shows nothing that a crop has hidden
        bool haveRims = true;
        for (Exhibit& one : m_exhibits) {
            const SlideShape& picture = at(one.shape);
            const Subject subject = is(picture.node, "p:pic") ? m_drawing.order.subjectOf(picture) : Subject();
            const bool isPlain = picture.kind == Kind::Picture && !hasOwnEdge(picture);
            const QSizeF size = m_drawing.boxes[one.shape].size();
            one.clear = subject.edges.clear * std::max(size.width(), size.height());
            one.growsLittle = m_drawing.isLogoOfCover(one.shape) || (isPlain && m_drawing.isWriting(one.shape));
            one.castsShadow = isPlain && !subject.isSeeThrough && !one.growsLittle;
            haveRims &= one.clear >= leastRim * m_drawing.scale;
            one.edges = one.castsShadow ? subject.edges : Edges();
            one.largest = subject.size.height() * m_page.width() / sharp;
        }
        m_haveGround = std::all_of(m_exhibits.begin(), m_exhibits.end(),
                                   [](const Exhibit& one) { return one.edges.ground.isValid(); });
        m_haveGround &= haveRims;
        for (Exhibit& one : m_exhibits) {
            one.castsShadow &= haveRims; // else it would frame what stands at the very edge
            if (!m_haveGround)
                one.edges = {};
            const QRectF &box = m_drawing.boxes[one.shape], &drawn = one.edges.drawn;
            one.size = {std::max(1.0, box.width() * drawn.width()), std::max(1.0, box.height() * drawn.height())};
            one.largest =
                std::min(one.growsLittle ? asWriting * one.size.height()
                                         : std::max(one.largest * drawn.height(), mostGrown * one.size.height()),
                         m_drawing.largestGrowthOf({one.shape}) * one.size.height());
        }
    }

    // Those that can't be seen on the page only keep what is drawn off its lines.
    double rimOfPlates() const
    {
        const bool areUnseen = std::all_of(m_exhibits.begin(), m_exhibits.end(), [&](const Exhibit& one) {
            return isUnseen(one, m_drawing.boxes[one.shape]);
        });
        return m_haveGround ? (areUnseen ? 0.5 : 1) * rim * m_drawing.scale : 0;
    }

    bool isUnseen(const Exhibit& one, const QRectF& place) const
    {
        return one.edges.ground.isValid() && contrast(one.edges.ground, m_drawing.order.inks.groundOf(place)) < unseen;
    }

    QRectF drawnBox(const Exhibit& one) const
    {
        return transformBetween({0, 0, 1, 1}, m_drawing.boxes[one.shape]).mapRect(one.edges.drawn);
    }

    // Nothing when the pictures have to stay where they are. What lies on another says something about it.
    std::optional<double> leastGrowth(bool comeInTurns) const
    {
        constexpr double within = 0.5;  // of the smaller one
        constexpr double uneven = 0.03; // of the page's height
        constexpr double touched = 0.3; // of a headline: there it has no letters
        constexpr double ofCovered = 0.8, belowWords = 0.85, ofUneven = 0.95, ofAll = 1.08;
        bool areUneven = false, areCovered = false, hideWords = false;
        const Passages& title = m_drawing.order.drawing.title;
        for (const Exhibit& one : m_exhibits) {
            const QRectF& box = m_drawing.boxes[one.shape];
            for (const int text : m_others)
                if (box.intersects(grown(m_drawing.shownBox(text), 0.5))) // lines have no height
                    return {};
            bool standsAlone = m_exhibits.size() > 1; // in no row or column
            for (const Exhibit& other : m_exhibits) {
                const QRectF& there = m_drawing.boxes[other.shape];
                const double covered =
                    one.shape == other.shape ? 0 : areaOf(box & there) / std::min(areaOf(box), areaOf(there));
                if (covered > within || (covered > 0.02 && comeInTurns))
                    return {};
                areCovered |= covered > 0.02 && drawnBox(one).intersects(drawnBox(other));
                const bool isBeside = sharedHeight(box, there) > 0.5 * std::min(box.height(), there.height());
                const bool isLevel = std::abs(box.top() - there.top()) + std::abs(box.bottom() - there.bottom()) <=
                                     uneven * m_page.height();
                areUneven |= isBeside && !isLevel;
                standsAlone &= one.shape == other.shape ||
                               (!isLevel && std::abs(box.center().x() - there.center().x()) > uneven * m_page.height());
            }
            areUneven |= standsAlone;
            if (title.isEmpty())
                continue;
            const QRectF& words = m_drawing.letters[title.first().parts.first().shape];
            hideWords |= words.adjusted(0, 0, 0, -touched * words.height()).intersects(drawnBox(one));
            areUneven |= grown(words, 0.7 * m_gap).intersects(box);
        }
        return areCovered || !m_paper.isNull() ? ofCovered
               : hideWords                     ? belowWords
               : areUneven                     ? ofUneven
               : m_haveGround                  ? sameSize
                                               : ofAll;
    }

    QRectF freeRoom() const
    {
        QRectF free = m_drawing.freeRoom(m_gap);
        for (const int text : m_others) {
            const QRectF words = m_drawing.shownBox(text);
            free = clearOf(free, grown(words, std::clamp(gapBetween(words, shown()), m_gap, 2 * m_gap)));
        }
        free.setTop(std::max(free.top(), m_drawing.topBelowHeadline() + m_gap));
        if (standInMiddle()) {
            const double beside = std::max(free.left() - m_page.left(), m_page.right() - free.right());
            free.setLeft(m_page.left() + beside);
            free.setRight(m_page.right() - beside);
        }
        if (const double edge = edgeInCommon())
            free.setLeft(std::max(free.left(), edge));
        if (!standInMiddle())
            free = m_drawing.inLineWithHeadline(free, shown());
        return m_paper.isNull() ? free : free & grown(m_paper, -0.7 * m_gap);
    }

    QRectF shown() const
    {
        QRectF all;
        for (const Exhibit& one : m_exhibits)
            all |= drawnBox(one);
        return all;
    }

    // Where the headline begins, and the first picture below it. 0 when they don't begin in one line.
    double edgeInCommon() const
    {
        constexpr double inLine = 4; // points
        const Passages& title = m_drawing.order.drawing.title;
        if (title.isEmpty())
            return 0;
        const double left = m_drawing.letters[title.first().parts.first().shape].left();
        double first = m_page.right();
        for (const Exhibit& one : m_exhibits)
            first = std::min(first, drawnBox(one).left());
        return std::abs(first - left) < inLine * m_drawing.scale ? std::min(first, left) : 0;
    }

    // Of the page; there they stay, whatever takes room at one of its sides.
    bool standInMiddle() const
    {
        constexpr double near = 0.005; // of the page's width
        QRectF all;
        for (const Exhibit& one : m_exhibits)
            all |= m_drawing.boxes[one.shape];
        return std::abs(all.center().x() - m_page.center().x()) < near * m_page.width();
    }

    // The page's panel that they reach over. Null where they don't, or where the art has other edges than straight
    // ones.
    QRectF findPaper() const
    {
        constexpr double widest = 10000; // room beside other art
        constexpr double touched = 3;    // points
        QRectF all;
        for (const Exhibit& one : m_exhibits)
            all |= m_drawing.boxes[one.shape];
        if (m_drawing.bare.isNull() || !m_drawing.order.drawing.grounds.isEmpty())
            return {};
        const QRectF strip =
            CalmGround(m_drawing.bare, m_page).strip(all.top(), all.bottom(), all.center().x(), widest);
        return strip.isEmpty() || (strip.left() <= all.left() + touched && strip.right() >= all.right() - touched)
                   ? QRectF()
                   : QRectF(strip.left(), 0, strip.width(), m_page.height()) & m_page;
    }

    void lay(uint breaks, const QRectF& free, double rim, double least)
    {
        const double smallestOfAll = m_haveGround ? 0.93 : 0.8; // of several, when the whole gains; words stay readable
        Rows rows{grown(free, -rim), m_gap + 2 * rim, m_below};
        if (rows.room.width() <= 0 || rows.room.height() <= 0)
            return;
        QVector<double> forms;
        for (const Exhibit& one : qAsConst(m_exhibits))
            forms += one.size.width() / one.size.height();
        QVector<QRectF> tried = inRows(forms, breaks, rows);
        for (int i = 0; i < tried.size(); ++i)
            rows.shrink = std::min(rows.shrink, m_exhibits[i].largest / std::max(1.0, tried[i].height()));
        tried = inRows(forms, breaks, rows);
        double before = 0, now = 0;
        for (int i = 0; i < tried.size(); ++i) {
            const Exhibit& one = m_exhibits[i];
            const double wide = one.caption < 0 ? 0 : m_drawing.letters[one.caption].width();
            if (tried[i].height() < std::min(smallestOfAll, least) * one.size.height() ||
                rim * one.size.height() > one.clear * tried[i].height() || wide > tried[i].width() + rows.gap)
                return;
            before += one.size.width() * one.size.height();
            now += areaOf(tried[i]);
        }
        if (now > std::max(m_shown, least * least * before)) {
            m_shown = now;
            m_best = tried;
            m_rim = rim;
        }
    }

    // Where rows of one height would make some much smaller, all keep about their places.
    void layInPlaces(const QRectF& free)
    {
        constexpr double leastOfEach = 0.75, leastOfAll = 0.94; // against what somebody has left uneven
        QVector<QRectF> former;
        QVector<double> largest;
        double before = 0, now = 0;
        for (const Exhibit& one : qAsConst(m_exhibits)) {
            former += drawnBox(one);
            largest += one.largest;
            before += one.size.width() * one.size.height();
        }
        const std::optional<Slices> slices = Slices::of(former, m_gap);
        if (m_exhibits.size() < 3 || m_haveGround || m_below > 0 || !slices)
            return;
        const QVector<QRectF> tried = slices->in(free, largest);
        for (int i = 0; i < tried.size(); ++i) {
            now += areaOf(tried[i]);
            if (tried[i].height() < leastOfEach * m_exhibits[i].size.height())
                return;
        }
        if (now > leastOfAll * leastOfAll * before) {
            m_best = tried;
            m_shown = now;
        }
    }

    // Below or above words a single picture stays at its side of the page.
    void keepAside(const QRectF& free)
    {
        if (m_best.size() != 1 || m_others.isEmpty())
            return;
        QRectF& place = m_best.first();
        const double left = free.left() + m_rim, last = free.right() - m_rim - place.width();
        place.moveLeft(std::clamp(shown().center().x() - place.width() / 2, left, std::max(left, last)));
    }

    // It makes room for them where that is worth it.
    void layBesideHeadline(double least)
    {
        constexpr double larger = 1.05;
        if (!m_others.isEmpty())
            return;
        double before = 0;
        for (const Exhibit& one : qAsConst(m_exhibits))
            before += least * least * one.size.width() * one.size.height();
        const double leastShown = larger * larger * std::max(before, m_shown);
        const auto layIn = [&](const QRectF& free) {
            const QVector<QRectF> former = m_best;
            m_best.clear();
            m_shown = leastShown;
            for (uint breaks = 0; breaks < 1u << (m_exhibits.size() - 1); ++breaks)
                lay(breaks, free, rimOfPlates(), least);
            const bool isLarger = !m_best.isEmpty();
            if (!isLarger)
                m_best = former;
            return isLarger;
        };
        HeadlineColumn headline(m_drawing);
        HeadlineColumn::Place best;
        double merit = 0;
        for (const HeadlineColumn::Place& place : headline.places())
            if (layIn(place.beside) && m_shown * place.by > merit) {
                merit = m_shown * place.by;
                best = place;
            }
        if (merit == 0)
            return;
        layIn(best.beside);
        QRectF all;
        for (const QRectF& box : qAsConst(m_best))
            all |= grown(box, m_rim);
        headline.set(best, all);
    }

    // Below the picture's middle, or as far from its left edge as before.
    double leftOfCaption(int caption, const QRectF& former, const QRectF& place) const
    {
        const QRectF& words = m_drawing.letters[caption];
        if (m_drawing.isCentredBelow(caption, former))
            return place.center().x() - words.width() / 2;
        return std::max(place.left(),
                        std::min(words.left() + place.left() - former.left(), place.right() - words.width()));
    }

    void hang(const Exhibit& one, const QRectF& place)
    {
        const QRectF former = m_drawing.boxes[one.shape];
        m_drawing.place(one.shape, grown(place, m_rim));
        if (m_haveGround)
            putOnPlate(at(one.shape), one.edges.drawn, m_drawing.boxes[one.shape], m_rim, one.edges.ground);
        if (one.castsShadow && !(m_haveGround && isUnseen(one, former))) // on a flat page it would be the only one
            addShadow(at(one.shape).node);
        m_drawing.shown += one.shape;
        if (one.caption < 0)
            return;
        const QRectF& words = m_drawing.letters[one.caption];
        const QPointF corner(leftOfCaption(one.caption, former, grown(place, m_rim)),
                             place.bottom() + m_rim + airAbove(one.caption));
        m_drawing.place(one.caption, m_drawing.boxes[one.caption].translated(corner - words.topLeft()));
    }

    Drawing& m_drawing;
    const QRectF m_page;
    const double m_gap;
    QVector<Exhibit> m_exhibits; // in the order of reading
    QVector<int> m_others;       // one text at most
    double m_below = 0;          // room for captions
    bool m_haveGround = false;   // all of them
    QVector<QRectF> m_best;
    QRectF m_paper;     // of the page, that they reach over
    double m_shown = 0; // the sum of their areas
    double m_rim = 0;
};

} // namespace

bool Drawing::isCentredBelow(int caption, const QRectF& picture) const
{
    constexpr double nearMiddle = 0.1; // of the picture's width
    const QRectF& words = letters[caption];
    const bool beginsAtEdge =
        alignmentOf(caption) == "l" && std::abs(words.left() - picture.left()) < at(caption).size();
    return !beginsAtEdge && !at(caption).hasMarks() &&
           std::abs(words.center().x() - picture.center().x()) < nearMiddle * picture.width();
}

bool Drawing::isOpaque() const
{
    return std::all_of(body.begin(), body.end(), [&](int shape) {
        return at(shape).isHidden || (at(shape).kind == Kind::Picture && !order.subjectOf(at(shape)).isSeeThrough);
    });
}

QRectF Drawing::freeRoom(double gap) const
{
    constexpr double margin = 0.05; // of the page's height
    constexpr double step = 2;      // points
    constexpr double edge = 1.06;   // contrast
    const QRectF inner = grown(page, -margin * page.height());
    const QRectF held = room & withinMargins();
    QRectF free = held.adjusted(gap, 0, -gap, -gap); // it may end where something begins
    const QColor ground = order.inks.groundOf(free);
    const auto reach = [&](QMarginsF outwards) {
        const auto next = [&] { return free.marginsAdded(outwards); };
        const QRectF former = free;
        const auto added = [&] {
            const QRectF wider = next();
            const bool isRow = outwards.top() + outwards.bottom() > 0;
            return QRectF(outwards.right() > 0 ? free.right() : wider.left(),
                          outwards.bottom() > 0 ? free.bottom() : wider.top(), isRow ? wider.width() : step,
                          isRow ? step : wider.height());
        };
        const auto crossesEdge = [&] { // of a pale panel; behind a thin line the page goes on
            const QPointF out(outwards.right() - outwards.left(), outwards.bottom() - outwards.top());
            const QRectF strip = added(), beyond = strip.translated(2 * out);
            const QColor inside = order.inks.groundOf(strip.translated(-out));
            return order.inks.isLight(ground) && page.contains(beyond) &&
                   contrast(inside, order.inks.groundOf(strip)) > edge &&
                   contrast(inside, order.inks.groundOf(beyond)) > edge;
        };
        while (page.contains(next()) && isEvenIn(added(), ground) && !crossesEdge())
            free = next();
        if (!page.contains(next())) // else it has met something
            return;
        for (double back = 0; back < 1.5 * gap && free != former; back += step)
            free = free.marginsRemoved(outwards);
    };
    if (!bare.isNull() && !free.isEmpty()) {
        for (const QMarginsF& outwards : {QMarginsF(0, 0, 0, step), QMarginsF(step, 0, 0, 0), QMarginsF(0, 0, step, 0)})
            reach(outwards);
        if (order.drawing.title.isEmpty() &&
            std::none_of(body.begin(), body.end(), [&](int shape) { return at(shape).hasText(); }))
            reach({0, step, 0, 0}); // nobody needs the place that its layout has for a headline
    }
    free &= inner;
    if (!isOpaque() || order.area.isEmpty())
        return free;
    // Photos may lie on a photo, and where they hide the page's art already.
    const Passages& title = order.drawing.title;
    const QRectF below(0, title.isEmpty() ? 0 : order.area.top(), page.width(), page.height());
    const QRectF wider = order.drawing.grounds.isEmpty() ? free | (shownArea() & below & inner) : below & inner;
    if (!title.isEmpty() && wider.intersects(letters[title.first().parts.first().shape]))
        return free;
    free = wider;
    for (const int fixed : order.drawing.fixed)
        if (isSeen(fixed) && !shownBox(fixed).intersects(shownArea()))
            free = clearOf(free, grown(shownBox(fixed), gap / 2));
    return free;
}

bool Drawing::haveColumnsBelowPictures() const
{
    constexpr double equal = 0.02, different = 0.1;
    double column = 0, narrowest = 1e9, widest = 0;
    int count = 0;
    for (const int picture : body) {
        const QRectF& shown = boxes[picture];
        if (at(picture).kind != Kind::Picture)
            continue;
        const auto words = std::find_if(body.begin(), body.end(), [&](int text) {
            const QRectF& frame = boxes[text];
            return isPlainText(text) && letters[text].top() >= shown.bottom() &&
                   letters[text].top() < shown.bottom() + 2 * at(text).size() && frame.left() < shown.center().x() &&
                   frame.right() > shown.center().x();
        });
        if (words == body.end())
            return false;
        const double width = boxes[*words].width();
        column = count++ > 0 ? column : width;
        if (std::abs(width - column) > equal * column)
            return false;
        narrowest = std::min(narrowest, shown.width());
        widest = std::max(widest, shown.width());
    }
    return count > 1 && narrowest < (1 - different) * widest && widest < (1 + equal) * column;
}

bool Drawing::layPictures(bool comeInTurns)
{
    if (haveColumnsBelowPictures() || !Gallery(*this).run(comeInTurns))
        return false;
    area = areaBelow(room.top());
    return true;
}
