/*
 * Lays the one photo of a slide along the page's edge, as high as it can be, with the headline and
 * the other words in larger letters beside it. After a row of checks on the slide, several widths
 * of the photo are tried and scored by how much of it stays, how large the letters get and how
 * wide it is. Only the best of them is written to the slide. If a check fails or no width works,
 * run returns false before anything is laid out.
 */
#include "service/composing/rearranging/photo_crop.h"
#include "service/composing/rearranging/split/split_ground.h"
#include "service/composing/rearranging/words_and_figures.h"

#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

namespace
{

// One layout that is tried, with all boxes in the coordinates of the page.
struct Side {
    QRectF photo, words, caption;
    double headline = 0; // its height
    // The factor by which their letters grow. It stays 0 until a size has been found that fits,
    // and run takes 0 as a sign that no layout worked.
    double raised = 0;   // the other words
    // Lower than any sum of logarithms that arrange can reach, so the first layout that fits
    // replaces it.
    double merit = -1e9;
};

// Works for a single run: the checks fill the members that arrange and set rely on later.
class PhotoAtEdge : WordsAndFigures
{
public:
    PhotoAtEdge(Drawing& drawing, Heights& heights)
        : WordsAndFigures(drawing, heights)
        , m_caption(drawing)
    {
    }

    bool run()
    {
        const Passages& title = m_drawing.order.drawing.title;
        if (title.isEmpty() || m_drawing.bare.isNull() || m_drawing.order.caution >= raisesNone ||
            m_drawing.sheet != m_drawing.page)
            return false;
        m_title = title.first().parts.first().shape;
        // The order matters: collect finds the words and figures, takeCaption reduces the figures
        // to one and renews m_shown if it took a caption, and the last two checks measure against
        // that.
        if (!collect() || hasAcross() || !takeCaption() || !m_column.boxed.isEmpty() || m_rule >= 0 ||
            !isPhotoBeside() || !isHeadlineAbove())
            return false;
        // Possible only now that exactly one figure is left.
        m_crop.emplace(m_drawing, m_figures.first());
        if (!m_crop->isPhoto())
            return false;
        const Side side = arrange();
        if (side.raised <= 0)
            return false;
        set(side);
        return true;
    }

private:
    // Which leaves a single figure.
    bool takeCaption()
    {
        // On a page 540 high, the caption has to start less than 27 below the photo.
        constexpr double farthest = 0.05; // of the page
        const auto caption =
            std::find_if(m_figures.begin(), m_figures.end(), [&](int figure) { return m_drawing.isPlainText(figure); });
        // Without a caption a lone figure is fine. More than two figures are refused, with or
        // without one.
        if (m_figures.size() > 2 || caption == m_figures.end())
            return m_figures.size() == 1;
        // Read before the erase, which makes the iterator invalid.
        m_caption.texts = {*caption};
        m_figures.erase(caption);
        const QRectF& words = lettersOf(m_caption.texts.first());
        m_shown = m_figures.isEmpty() ? QRectF() : m_drawing.shownBox(m_figures.first());
        // Has to lie within the sides of the photo, give or take 1, and below it. A caption that
        // enters later is refused.
        return words.left() > m_shown.left() - 1 && words.right() < m_shown.right() + 1 &&
               words.center().y() > m_shown.bottom() &&
               words.top() < m_shown.bottom() + farthest * m_drawing.page.height() &&
               !entersLater(m_caption.texts.first());
    }

    // Large, upright or square, at the page's margin, but not at its edge.
    bool isPhotoBeside() const
    {
        // On a page of 960 by 540, the photo has to be higher than 243 and between 9.6 and 115.2
        // away from the side. One that already touches the edge fails, so a slide laid out here is
        // not taken again.
        constexpr double widest = 1.15, highest = 0.45, nearest = 0.01, farthest = 0.12; // width by height; of the page
        const QRectF &box = m_shown, &page = m_drawing.page;
        const double margin = isTextLeft() ? page.right() - box.right() : box.left() - page.left();
        return standBeside() && box.width() < widest * box.height() && box.height() > highest * page.height() &&
               margin > nearest * page.width() && margin < farthest * page.width() && !entersLater(m_figures.first());
    }

    // The headline has to be left-aligned, as set puts its letters at the left of the column. The
    // check for lines comes before the alignment is read, which needs a first one.
    bool isHeadlineAbove() const
    {
        const Inheritance inherited(m_drawing.slide, at(m_title).node);
        const QRectF& words = lettersOf(m_title);
        return m_drawing.isPlainText(m_title) && words.bottom() < m_words.top() && !at(m_title).lines.isEmpty() &&
               words.bottom() < m_shown.center().y() &&
               QString(inherited.ofParagraph(at(m_title).lines.first().paragraph, "algn").as_string("l")) == "l" &&
               !at(m_title).text().isRightToLeft();
    }

    // As much of the photo as possible, with large letters beside it.
    Side arrange()
    {
        // Goes from half the page down towards 0.34. On a page 960 wide the photo gets 480, then
        // 460.8, and so on.
        constexpr double widest = 0.5, narrowest = 0.34, step = 0.02; // of the page
        constexpr double beside = 0.035;                              // the same, of air
        constexpr double ofWidth = 0.3;                               // against what is cut away
        const QRectF page = m_drawing.page;
        const bool isLeft = isTextLeft();
        const double margin = std::min(lettersOf(m_title).left(), m_words.left());
        Side best;
        for (double share = widest; share > narrowest; share -= step) {
            const double width = share * page.width(), air = beside * page.width();
            Side tried;
            tried.photo = {isLeft ? page.right() - width : page.left(), page.top(), width, page.height()};
            // The words on the left keep the left edge of the headline. On the right they start
            // beside the photo, with air between.
            const double left = isLeft ? lettersOf(m_title).left() : tried.photo.right() + air;
            const double right = isLeft ? tried.photo.left() - air : page.right() - std::max(air, margin / 2);
            // Starts without height; the next line stretches it down to the end of the room, so it
            // holds the headline and the words together.
            tried.words = {left, lettersOf(m_title).top(), right - left, 0};
            tried.words.setBottom(m_drawing.room.bottom());
            if (!m_caption.texts.isEmpty())
                placeCaption(tried, isLeft, margin);
            else if (!isFree(tried.photo)) // for what stands at the page's foot
                endAboveFoot(tried.photo);
            // Asked only after the photo has its final height, since the part cut away depends on
            // its shape.
            const double kept = m_crop->shareKept(tried.photo.size());
            if (kept <= 0 || !isFree(tried.photo) || !setLetters(tried))
                continue;
            // Both factors are above 0 here, as the checks before have made sure. With letters of
            // equal size, half the page with 0.6 of the photo kept gives -0.72, and 0.4 of the
            // page with 0.7 kept gives -0.63, so the narrower one wins.
            tried.merit = std::log(kept) + std::log(tried.raised) + ofWidth * std::log(share);
            // On equal merit the wider one stays, as it was tried first.
            if (tried.merit > best.merit)
                best = tried;
        }
        return best;
    }

    // On a band all across the page's foot, or with air above what else stands there.
    void endAboveFoot(QRectF& photo) const
    {
        constexpr double near = 4; // points, as exactly as the painted page tells
        // The end of the room is what remains if no band is found below.
        photo.setBottom(m_drawing.room.bottom());
        const QRectF joined = SplitGround(m_drawing.bare, m_drawing.page).panelFrom(photo, photo.top(), false, true);
        const SlideFile& slide = m_drawing.slide;
        // The painted page tells only roughly where the ground ends, so the exact edge is taken
        // from a shape of the layout or master that starts there and spans the photo. The photo is
        // only ever made longer by it, never shorter.
        for (const QString& part : {slide.layout(), slide.master()})
            for (const pugi::xml_node shape : shapesIn(slide.root(part).child("p:cSld").child("p:spTree")))
                if (const QRectF band = boxOf(shape); std::abs(band.top() - joined.bottom()) < near * m_scale &&
                                                      band.left() < photo.left() + 1 &&
                                                      band.right() > photo.right() - 1)
                    photo.setBottom(std::max(photo.bottom(), band.top()));
    }

    // Below the photo, which ends above it.
    void placeCaption(Side& tried, bool isLeft, double margin)
    {
        constexpr double air = 5; // points
        const double height = m_caption.heightIn(tried.photo.width() - margin, 1);
        const double bottom = m_drawing.room.bottom() - air * m_scale;
        // Keeps the margin at the page's outer side, though the photo has none: for a photo from
        // 480 to 960 and a margin of 60, the caption goes from 480 to 900.
        tried.caption = tried.photo.adjusted(isLeft ? 0 : margin, 0, isLeft ? -margin : 0, 0);
        tried.caption.setBottom(bottom);
        tried.caption.setTop(bottom - height);
        // Comes last, as it needs the caption's top. With the room ending at 510, a scale of 1 and
        // a caption 20 high, the caption goes from 485 to 505 and the photo ends at 480.
        tried.photo.setBottom(tried.caption.top() - air * m_scale);
    }

    // What it only touches stays in sight.
    bool isFree(const QRectF& photo) const
    {
        constexpr double touched = 2; // points
        // Made smaller by 2 points on each side, so that neighbours which share an edge with the
        // photo do not count as covered.
        const QRectF frame = grown(photo, -touched * m_scale);
        const QVector<int> others = m_drawing.order.drawing.fixed + m_drawing.order.drawing.head;
        return !m_drawing.art.isHiddenBy(frame) && std::none_of(others.begin(), others.end(), [&](int other) {
            return m_drawing.isSeen(other) && m_drawing.shownBox(other).intersects(frame);
        });
    }

    // Finds the height of the headline and the largest letters with which the words fit below it.
    // Sets raised only on success.
    bool setLetters(Side& tried)
    {
        constexpr double good = 26, most = 1.5, step = 0.03, mostBroken = 0.3, mostLines = 2.3;
        const double width = tried.words.width();
        const QRectF& title = lettersOf(m_title);
        ColumnOfTexts headline(m_drawing);
        headline.texts = {m_title};
        // A headline that fits the new width with a little to spare keeps its measured height; a
        // wider one is measured as it wraps anew.
        tried.headline = title.width() < 0.99 * width ? title.height() : headline.heightIn(width, 1);
        // Allows two lines but not three: at 40 points the limit is 110.4, while two lines take
        // about 96 and three 144.
        if (tried.headline > mostLines * 1.2 * at(m_title).size() || !headline.keepsWords(width, 1))
            return false;
        const double room = tried.words.height() - tried.headline - gap();
        // At least 1, as it is divided by below.
        const double size = std::max(1.0, m_drawing.content.usualSize(m_column.texts));
        // Goes from large to small, so the first size that fits is the largest. Letters of 20
        // points start at 1.3, those of 14 at the limit of 1.5, and those of 30 are tried only as
        // they are, since none get smaller. The height has to leave 3 percent to spare.
        for (double by = std::clamp(good * m_scale / size, 1.0, most); by > 0.99; by -= step)
            if (1.03 * m_column.heightIn(width, by) < room && m_column.keepsWords(width, by) &&
                m_column.brokenLines(width, by) <= mostBroken) {
                tried.raised = by;
                return true;
            }
        return false;
    }

    double gap() const { return 0.8 * at(m_title).size(); } // below the headline

    // Writes the chosen layout to the slide and notes the new heights of the texts, which are 2
    // larger than the boxes measured.
    void set(const Side& chosen)
    {
        m_drawing.keepsHeadline = true;
        m_crop->fill(chosen.photo);
        for (const int text : qAsConst(m_caption.texts)) {
            m_caption.set(text, chosen.caption, 1, false);
            m_heights[idOf(at(text).node)] = chosen.caption.height() + 2;
        }

        const QRectF& place = chosen.words;
        // The place is meant for the letters, so the box grows by its insets: with 7 at the left,
        // it starts 7 left of the place. The extra 2 at the right and below leave some slack for
        // the wrapping.
        const QRectF box = m_drawing.boxes[m_title], within = m_drawing.withoutInsets(m_title, box);
        setBox(at(m_title).node,
               {QPointF(place.left() - (within.left() - box.left()), place.top() - (within.top() - box.top())),
                QPointF(place.right() + (box.right() - within.right()) + 2,
                        place.top() + chosen.headline + (box.bottom() - within.bottom()) + 2)});
        ::set(textBodyOf(at(m_title).node).child("a:bodyPr"), "anchor", "t");

        double top = place.top() + chosen.headline + gap();
        const double spare = place.bottom() - top - m_column.heightIn(place.width(), chosen.raised);
        // The words stay at their old height if they can, but go down by no more than half of the
        // spare room. From 150 with an old top of 200 and 60 to spare, they start at 180. The
        // inner maximum keeps the limits in order, which clamp requires.
        top += std::clamp(m_words.top() - top, 0.0, std::max(0.0, spare / 2));
        for (int i = 0; i < m_column.texts.size(); ++i) {
            const int text = m_column.texts[i];
            const double height = m_column.heightOf(text, place.width(), chosen.raised);
            // Gaps grow with the letters. The last text has none, as there is no next one to ask
            // about.
            const double between = i + 1 < m_column.texts.size() ? m_column.between(i + 1) * chosen.raised : 0;
            m_column.set(text, {place.left(), top, place.width(), height}, chosen.raised, false);
            m_heights[idOf(at(text).node)] = height + 2;
            top += height + between;
        }
    }

    int m_title = -1;
    ColumnOfTexts m_caption;
    // Empty until run knows the figure it is made for.
    std::optional<PhotoCrop> m_crop;
};

} // namespace

// Tells whether the slide was laid out this way, so that the caller can go on with something else
// if not.
bool Drawing::layPhotoAtEdge(Heights& heights)
{
    return PhotoAtEdge(*this, heights).run();
}
