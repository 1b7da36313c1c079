/*
 * Enlarges the pictures of a page that holds nothing but a few pictures with captions, and shares
 * the page between them and the headline. Filler::run() collects the pictures, looks at their own
 * grounds, and passes each possible division to consider(), which lays the pictures in rows and
 * keeps the best result in m_best. A column or band for the headline is tried first; a painted
 * ground behind the pictures is the last resort. Only fill() moves shapes, so a run that finds
 * nothing leaves them in place. belowBand() also prepares m_ground, which setHeadline() later
 * makes the page's ground.
 */
#include "service/composing/tidying/calm_ground.h"
#include "service/composing/tidying/pictures/headline_column.h"

#include "service/composing/setting/objects.h"
#include "service/composing/workpiece/subject.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/parts/figures.h"

#include <QPainter>

#include <functional>

namespace
{

using Kind = SlideShape::Kind;

// In points, on a slide of the usual size.
constexpr double gap = 14;    // between pictures
constexpr double margin = 18; // around them
constexpr double rim = 10;    // of their own ground, on another
constexpr double goodTitle = 40;

constexpr double keeps = 0.98;      // nobody sees the difference
constexpr double leastOfOne = 0.85; // of several pictures that take one height
constexpr double mostGrown = 2.2;   // else it is blurred
constexpr int mostPictures = 6;

// Shape and caption are indices, and a caption of -1 means none. drawn is in shares of the
// picture's box, so (0, 0, 1, 1) is the whole of it, while size is that drawn part as it stands on
// the page now, against which consider() measures growth.
struct Exhibit {
    int shape = 0;
    int caption = -1;
    QRectF drawn; // of the picture, without its empty edges
    QColor ground;
    QSizeF size;
    double clear = 0; // of that ground, around what is drawn
};

// The page is shared out between the headline and the pictures.
struct Division {
    QRectF band; // for the headline; null where that stays as it is
    // The room for the pictures, before margins are taken off.
    QRectF rest;
    double by = 1; // the headline's letters
    bool isColumn = false;
    // Filled only together with isColumn.
    HeadlineColumn::Place column;
};

// No pictures means that no division has passed yet, which is how run() tells; the very low merit
// lets the first one that passes win.
struct Filling {
    Division division;
    QVector<QRectF> pictures;
    double scale = 0;
    double merit = -1e9;
};

class Filler
{
public:
    using Paint = std::function<void(const QRectF&, const QString&)>; // below the drawing

    Filler(Drawing& drawing, Paint paint)
        : m_drawing(drawing)
        , m_paint(std::move(paint))
        , m_page(drawing.page)
        , m_scale(drawing.scale)
        , m_headline(drawing)
    {
        // Without a title m_title stays -1, which has to be checked before it is used as an index.
        const Passages& title = drawing.order.drawing.title;
        if (!title.isEmpty())
            m_title = title.first().parts.first().shape;
    }

    bool run()
    {
        // Without an image of the bare page there is nothing to judge calm areas by. collect()
        // comes last, as it does the most work and fills m_exhibits.
        if (m_drawing.bare.isNull() || m_drawing.order.caution >= raisesNone || !collect())
            return false;
        // Has to come before the first consider(), which divides by the sizes set here.
        lookAtPictures();
        for (const HeadlineColumn::Place& place : m_headline.places())
            consider(besideColumn(place));
        if (const Division division = belowBand(); !division.band.isNull())
            consider(division);
        // Reached only if neither a column nor a band would do, and only for pictures that share
        // one opaque ground, since the painted area takes that colour.
        if (m_best.pictures.isEmpty() && m_haveGround)
            for (const QRectF& rest : calmAreas())
                consider({{}, rest});
        if (m_best.pictures.isEmpty())
            return false;
        fill();
        return true;
    }

private:
    const SlideShape& at(int shape) const { return m_drawing.at(shape); }

    QRectF shown() const
    {
        QRectF all;
        for (const Exhibit& one : m_exhibits)
            all |= m_drawing.boxes[one.shape];
        return all;
    }

    // False when there is anything but pictures with their captions.
    bool collect()
    {
        constexpr double small = 0.03, whole = 0.9; // of the page
        constexpr double farthest = 0.06;           // captions, of the page's height
        const auto isTable = [](const SlideShape& one) { return one.kind == Kind::Table && !one.isHidden; };
        if (std::any_of(m_drawing.content.shapes.begin(), m_drawing.content.shapes.end(), isTable))
            return false;
        QVector<int> pictures, others;
        for (const int shape : qAsConst(m_drawing.body)) {
            const SlideShape& one = at(shape);
            // Members of a group are passed over because the group itself is in the list. A group
            // is kept without asking whether it is seen, and counts among the others.
            if (one.group >= 0 || one.isHidden || (one.kind != Kind::Group && !m_drawing.isSeen(shape)))
                continue;
            // A rotated or tiny picture, or one that nearly fills the page, goes to the others. It
            // can't serve as a caption unless it is plain text, so it normally ends the attempt.
            const bool isPicture = (one.kind == Kind::Picture || one.kind == Kind::Media) && one.rotation == 0 &&
                                   areaOf(one.box) > small * areaOf(m_page) && shareIn(m_page, one.box) < whole;
            (isPicture ? pictures : others) += shape;
        }
        // The limit keeps the ways to split rows in consider() at 32 or fewer, and at least one
        // picture is needed for the shift there.
        if (pictures.isEmpty() || pictures.size() > mostPictures)
            return false;
        sortAsRead(m_drawing.content, pictures);
        for (const int picture : qAsConst(pictures)) {
            // Each pair is tested both ways round, so it is enough that 0.3 of the smaller picture
            // is covered.
            for (const int other : qAsConst(pictures)) // it says something about it, or comes after it
                if (other != picture &&
                    areaOf(m_drawing.boxes[picture] & m_drawing.boxes[other]) > 0.3 * areaOf(m_drawing.boxes[picture]))
                    return false;
            m_exhibits += Exhibit{picture};
        }
        for (const int other : qAsConst(others)) {
            const QRectF& words = m_drawing.letters[other];
            // A caption belongs to the first picture in reading order that has none yet, whose
            // width spans the middle of the words and whose lower edge is close to their top.
            const auto owner = std::find_if(m_exhibits.begin(), m_exhibits.end(), [&](const Exhibit& one) {
                const QRectF& box = m_drawing.boxes[one.shape];
                return one.caption < 0 && box.left() < words.center().x() && words.center().x() < box.right() &&
                       std::abs(words.top() - box.bottom()) < farthest * m_page.height();
            });
            if (owner == m_exhibits.end() || !m_drawing.isPlainText(other))
                return false;
            owner->caption = other;
            // The highest caption sets the room for all rows, and half a gap is the distance that
            // hang() leaves above the words.
            m_below = std::max(m_below, words.height() + 0.5 * gap * m_scale);
        }
        return true;
    }

    void lookAtPictures()
    {
        m_haveGround = true;
        for (Exhibit& one : m_exhibits) {
            const SlideShape& picture = at(one.shape);
            const Subject subject = is(picture.node, "p:pic") ? m_drawing.order.subjectOf(picture) : Subject();
            // An outline, an effect, a style or transparency would show where the picture is
            // cropped or set on a plate, so such a picture gets no ground of its own.
            const pugi::xml_node look = shownForm(picture.node).child("p:spPr");
            const bool isPlain = picture.kind == Kind::Picture && !subject.isSeeThrough &&
                                 !(look.child("a:ln") && !look.child("a:ln").child("a:noFill")) &&
                                 !look.child("a:effectLst").first_child() && !picture.node.child("p:style");
            one.drawn = isPlain && subject.edges.ground.isValid() ? subject.edges.drawn : QRectF(0, 0, 1, 1);
            one.ground = isPlain ? subject.edges.ground : QColor();
            one.clear = subject.edges.clear;
            // One picture without a solid ground, or with one unlike the first picture's, turns
            // this off for all of them.
            m_haveGround &= one.ground.isValid() && one.ground.alpha() == 255 &&
                            contrast(one.ground, m_exhibits.first().ground) < 1.1;
        }
        // A second pass, because only now is it known whether all grounds match. If they don't,
        // empty edges aren't cropped and each picture counts whole.
        for (Exhibit& one : m_exhibits) {
            if (!m_haveGround)
                one.drawn = {0, 0, 1, 1};
            const QSizeF size = m_drawing.boxes[one.shape].size();
            one.size = {std::max(1.0, size.width() * one.drawn.width()),
                        std::max(1.0, size.height() * one.drawn.height())};
            // From a share of the longer side to a length on the page: 0.05 of a picture of 400 by
            // 300 becomes 20.
            one.clear *= std::max(size.width(), size.height());
        }
    }

    Division besideColumn(const HeadlineColumn::Place& place) const
    {
        Division division{place.panel, place.beside, place.by, true, place};
        // Beside a column that belongs to the page, the pictures get everything from its inner
        // edge to the far edge of the page, at full height.
        if (place.isPage) {
            const bool isRight = place.panel.left() > m_page.center().x();
            division.rest = isRight ? QRectF(m_page.topLeft(), QPointF(place.panel.left(), m_page.bottom()))
                                    : QRectF(QPointF(place.panel.right(), 0), m_page.bottomRight());
        }
        return division;
    }

    // The headline takes a band across the page, in larger letters, and the pictures all that is calm below it.
    Division belowBand()
    {
        constexpr double most = 1.5, widest = 0.88, highest = 0.2;
        const Reading& reading = m_drawing.order.drawing;
        if (m_title < 0)
            return {};
        const QRectF& words = m_drawing.letters[m_title];
        if (!reading.head.isEmpty() || !reading.grounds.isEmpty() || at(m_title).isPainted ||
            !m_drawing.isPlainText(m_title) || words.center().y() > 0.3 * m_page.height())
            return {};
        const double size = std::max(1.0, at(m_title).size());
        Division division;
        // The smallest limit decides: at scale 1, a title of size 28 that is 400 wide on a page of
        // 960 could grow by 2.11 in width, but reaches 40 points at 1.43.
        division.by =
            std::clamp(std::min(widest * m_page.width() / words.width(), goodTitle * m_scale / size), 1.0, most);
        const double high = words.height() * division.by, air = std::max(10 * m_scale, 0.35 * size * division.by);
        division.band = {0, 0, m_page.width(), high + 2 * air};
        m_ground = m_drawing.bare;
        const QRect letters =
            transformBetween(m_page, m_ground.rect()).mapRect(grown(words, 4 * m_scale)).toAlignedRect() &
            m_ground.rect();
        // The headline is painted over, so that its old letters don't pass for art of the page.
        // The colour comes from the left edge of the rectangle, which was grown beyond the
        // letters. The temporary painter ends with this statement, so the image can be read right
        // after.
        QPainter(&m_ground).fillRect(letters, m_ground.pixelColor(letters.left(), letters.center().y()));
        const QColor ground = m_drawing.order.inks.groundOf(shown());
        if (division.band.height() > highest * m_page.height() || m_drawing.bandBelow(m_title, ground).isEmpty() ||
            !isEven(division.band, ground))
            return {};
        division.rest = calmBelow(division.band.bottom());
        return division.rest.isEmpty() ? Division() : division;
    }

    bool isEven(const QRectF& area, const QColor& ground)
    {
        // isEvenIn() works on the drawing, so the image without the headline is put in its place
        // for this call. Both swaps must run, or the drawing would be left with the wrong one.
        m_drawing.bare.swap(m_ground);
        const bool isEven = m_drawing.isEvenIn(area, ground);
        m_drawing.bare.swap(m_ground);
        return isEven;
    }

    // Up to the page's edges, where it has no art of its own.
    QRectF calmBelow(double top) const
    {
        constexpr int steps = 48; // of the page's height
        const CalmGround calm(m_ground, m_page);
        QRectF best;
        // Lower ends run from the page's bottom to just under three quarters of its height. The
        // largest strip wins, and a tie keeps the lower end that came first.
        for (int to = steps; to > 0.75 * steps; --to)
            if (const QRectF strip =
                    calm.strip(top + 2 * m_scale, to * m_page.height() / steps, shown().center().x(), gap * m_scale);
                areaOf(strip) > areaOf(best))
                best = strip;
        // The search began 2 points lower, clear of the band's edge; this closes the gap again.
        if (!best.isEmpty())
            best.setTop(top);
        return best;
    }

    // With the pictures, up to the page's edges where it has no art there; the largest first.
    QVector<QRectF> calmAreas() const
    {
        constexpr int steps = 40; // of the page's height
        const QRectF words = m_title < 0 ? QRectF() : m_drawing.letters[m_title];
        const double step = m_page.height() / steps;
        const bool isBelow = m_title >= 0 && words.center().y() < shown().center().y() &&
                             words.left() < shown().right() && words.right() > shown().left();
        // Under a headline the area starts a little below the words, by half the space above them,
        // between 4 and 14 points. Otherwise it may start at the page's top.
        const double first = isBelow ? words.bottom() + std::clamp(0.5 * words.top(), 4 * m_scale, 14 * m_scale) : 0;
        const CalmGround calm(m_drawing.bare, m_page, 1.15);
        QVector<QRectF> found;
        // The first + 1 ensures one pass even where the pictures begin above that line.
        for (double top = first; top < std::max(first + 1, shown().top()); top += step)
            for (int to = steps; to > 0.75 * steps; to -= 2) {
                QRectF area = calm.strip(top, to * step, shown().center().x(), 4 * m_scale);
                if (area.isEmpty())
                    continue;
                if (top > first) // up to the edge that it has met
                    area.setTop(upTo(calm, area, first));
                found += area;
            }
        // consider() replaces its best only for a clear gain, so of nearly equal areas the largest
        // stays.
        std::sort(found.begin(), found.end(), [](auto& a, auto& b) { return areaOf(a) > areaOf(b); });
        return found;
    }

    double upTo(const CalmGround& calm, const QRectF& area, double first) const
    {
        // Two and a half pixels of the bare image in the page's units: 1.25 for a page 540 high
        // drawn at 1080. The area is stretched by this to cover the blurred edge, though never
        // above first.
        const double soft = 2.5 * m_page.height() / m_drawing.bare.height(); // edges are
        double top = area.top();
        while (top - 1 > first && calm.hasNoEdgeIn({area.left() + 1, top - 1, area.width() - 2, 1}))
            --top;
        return std::max(first, top - soft);
    }

    bool isSeamless(const QRectF& rest) const
    {
        return m_haveGround && contrast(m_exhibits.first().ground, m_drawing.order.inks.groundOf(rest)) < 1.07;
    }

    void consider(const Division& division)
    {
        constexpr double clearly = 1.12, onGround = 1.2; // which is a bold step
        // A column or band leaves the page's ground as it is; only a division without a band has
        // one painted.
        const bool getsGround = division.band.isNull();
        if (getsGround && isSeamless(division.rest)) // nobody would see it
            return;
        if (getsGround && std::any_of(m_exhibits.begin(), m_exhibits.end(), [&](const Exhibit& one) {
                return one.caption >= 0 ||                                    // whose ink is for the page
                       m_drawing.entering.contains(idOf(at(one.shape).node)); // it would stand there empty
            }))
            return;
        QVector<double> forms;
        for (const Exhibit& one : qAsConst(m_exhibits))
            forms += one.size.width() / one.size.height();
        for (uint breaks = 0; breaks < 1u << (forms.size() - 1); ++breaks) {
            // With a common ground the gap is 27 points instead of 14, because hang() may add a
            // rim of 10 on both sides, which leaves 7 between the rims.
            Rows rows{grown(division.rest, -(getsGround ? 0.8 : 1) * margin * m_scale),
                      (m_haveGround ? 2 * rim + gap / 2 : gap) * m_scale, m_below};
            if (rows.room.width() <= 0 || rows.room.height() <= 0)
                return;
            Filling tried{division, inRows(forms, breaks, rows)};
            // The first layout only shows how far each picture would grow. One that is 100 high
            // and laid out at 275 asks for a shrink of 0.8, and the strictest demand applies to
            // all when they are laid out again.
            for (int i = 0; i < tried.pictures.size(); ++i)
                rows.shrink =
                    std::min(rows.shrink, mostGrown * m_exhibits[i].size.height() / tried.pictures[i].height());
            tried.pictures = inRows(forms, breaks, rows);
            double before = 0, now = 0, least = 100;
            for (int i = 0; i < tried.pictures.size(); ++i) {
                before += m_exhibits[i].size.width() * m_exhibits[i].size.height();
                now += areaOf(tried.pictures[i]);
                least = std::min(least, tried.pictures[i].height() / m_exhibits[i].size.height());
            }
            tried.scale = std::sqrt(now / before);
            // The pictures must grow clearly, unless the headline's letters do. A painted ground
            // leaves those at 1, so there the pictures have to reach 1.2 by themselves.
            if (tried.scale < keeps || least < (m_exhibits.size() > 1 ? leastOfOne : keeps) ||
                (tried.scale < (getsGround ? onGround : clearly) && division.by < clearly))
                continue;
            // The headline counts less than the pictures: raising it by 1.5 adds about 0.12, as
            // much as pictures that grow by 1.13.
            tried.merit = std::log(tried.scale) + 0.3 * std::log(division.by);
            if (tried.merit > m_best.merit + 0.001)
                m_best = tried;
        }
    }

    void fill()
    {
        const Division& division = m_best.division;
        // Asked first, because a column fills in the band too and would otherwise be set as one.
        if (division.isColumn)
            m_headline.set(division.column, division.rest);
        else if (!division.band.isNull())
            setHeadline(division);
        else
            m_paint(division.rest, lookOfPanel(m_exhibits.first().ground.name()));
        for (int i = 0; i < m_exhibits.size(); ++i)
            hang(m_exhibits[i], m_best.pictures[i]);
    }

    void setHeadline(const Division& division)
    {
        const QRectF words = m_drawing.letters[m_title];
        const pugi::xml_node title = at(m_title).node;
        // The headline leaves its old place, so the image without it becomes the page's ground,
        // and the inks are built anew from it before the title is set.
        m_drawing.bare = m_ground;
        m_drawing.order.inks = Inks(m_drawing.order.inks.theme(), m_page.size(), m_ground);
        m_drawing.order.inks.takeColoursOf(m_drawing.content);
        const QSizeF size = words.size() * division.by;
        const QString align =
            Inheritance(m_drawing.slide, title).ofParagraph(at(m_title).lines.first().paragraph, "algn").as_string("l");
        const double side = 0.04 * m_page.width();
        QRectF place = centredIn(division.band, {m_page.width() - 2 * side, size.height()});
        // A headline aligned to the left keeps its left edge if that lies between 4% and 12% of
        // the page's width, but moves further left where the enlarged words would run past the
        // right side.
        if (align != "ctr" && align != "r" && words.left() < 0.12 * m_page.width() && words.left() > side)
            place.setLeft(std::min(words.left(), m_page.width() - side - size.width()));
        ColumnOfTexts column(m_drawing);
        column.set(m_title, place, division.by, true);
        m_drawing.letters[m_title] = centredIn(place, size);
        if (align != "ctr")
            m_drawing.letters[m_title].moveLeft(align == "r" ? place.right() - size.width() : place.left());
        setBox(title, m_drawing.boxes[m_title]);
        scaleLetters(m_drawing.slide, title, division.by);
        m_drawing.headArea = division.band;
    }

    void hang(const Exhibit& one, const QRectF& place)
    {
        // The clear ground grows with the picture: 6 points around one that doubles become 12,
        // enough for the full rim of 10. With less there is no rim at all.
        const double clear = one.clear * place.height() / one.size.height(); // a crop may hide something beyond
        const double rim = m_haveGround && clear >= ::rim * m_scale ? ::rim * m_scale : 0;
        m_drawing.place(one.shape, grown(place, rim));
        // Comes after place(), since the plate is fitted to the picture's new box.
        if (m_haveGround)
            putOnPlate(at(one.shape), one.drawn, m_drawing.boxes[one.shape], rim, one.ground);
        m_drawing.shown += one.shape;
        if (one.caption < 0)
            return;
        const QRectF& words = m_drawing.letters[one.caption];
        // The shift is worked out from the words, not from their box, so that the letters
        // themselves stand centred under the picture, half a gap below its rim.
        m_drawing.place(one.caption, m_drawing.boxes[one.caption].translated(place.center().x() - words.center().x(),
                                                                             place.bottom() + rim +
                                                                                 0.5 * gap * m_scale - words.top()));
    }

    Drawing& m_drawing;
    const Paint m_paint;
    const QRectF m_page;
    const double m_scale;
    HeadlineColumn m_headline;
    int m_title = -1;
    QVector<Exhibit> m_exhibits; // in the order of reading
    double m_below = 0;          // room for captions
    bool m_haveGround = false;   // all the same
    // Set by belowBand() alone, and valid for fill() only when a band has won.
    QImage m_ground;             // without the headline
    Filling m_best;
};

} // namespace

bool Drawing::layFilled(Heights&)
{
    // True means that the page was laid out anew. The ground for the pictures, if one is needed,
    // is added below the other shapes.
    return Filler(*this, [this](const QRectF& box, const QString& look) { addBelow("Card", box, look); }).run();
}
