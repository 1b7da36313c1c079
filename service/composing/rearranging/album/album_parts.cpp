/*
 * Decides whether a page is a loose set of two to six pictures, and which text belongs to which.
 * Shapes are split into pictures and texts, then the page is refused if pictures cover each other
 * too much or already form a tidy block. After that the headline is settled, and the remaining
 * texts become captions or a single remark. The steps share one list of texts and one result, and
 * each builds on what earlier ones left there, so their order matters.
 */
#include "service/composing/rearranging/album/album_parts.h"

#include "service/composing/rearranging/rearranger.h"
#include "service/composing/workpiece/subject.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/parts/figures.h"
#include "service/reading/sight.h"

namespace
{

using Kind = SlideShape::Kind;
using Picture = AlbumParts::Picture;

// Good for one run, since collect() appends to lists that start empty. The drawing is held by
// reference and must outlive it.
class Finder
{
public:
    explicit Finder(const Drawing& drawing)
        : m_drawing(drawing)
    {
    }

    std::optional<AlbumParts> run()
    {
        constexpr int fewest = 2, most = 6;
        if (!collect() || m_found.pictures.size() < fewest || m_found.pictures.size() > most || !areApart() ||
            areInOrder())
            return {};
        // Must come before the texts are named: it may add the headline to them, take subtitles
        // out, or fill the place of the remark.
        takeHeadline();
        // The title is set only where the headline isn't above the pictures. It then has to move
        // with them, which is done for plain text only.
        const bool mayMoveHeadline = m_found.title < 0 || m_drawing.isPlainText(m_found.title);
        return mayMoveHeadline && nameTexts() ? std::optional(m_found) : std::nullopt;
    }

private:
    const SlideShape& at(int shape) const { return m_drawing.at(shape); }
    const QRectF& lettersOf(int text) const { return m_drawing.letters[text]; }

    bool collect()
    {
        QVector<int> pictures;
        for (const int shape : m_drawing.outermost()) {
            if (m_drawing.isPlainText(shape)) {
                m_texts += shape;
                continue;
            }
            if (!isPicture(shape))
                return false;
            pictures += shape;
        }
        // From here on a picture's place in the list is its place in reading order.
        sortAsRead(m_drawing.content, pictures);
        int cutOut = 0;
        for (const int shape : qAsConst(pictures)) {
            const Subject subject = m_drawing.order.subjectOf(at(shape));
            const QRectF box = shownPartOf(m_drawing, shape, subject.shown);
            m_found.pictures += Picture{shape, box, -1, sharpGrowthOf(subject, box.width(), m_drawing.page.width()),
                                        isRead(subject.kind)};
            // Counts a picture once even if both hold. Of four pictures one may be cut out, but
            // two refuse the page, as 2 * 2 < 4 is false.
            cutOut += subject.isSeeThrough || m_drawing.melts(shape);
        }
        return 2 * cutOut < pictures.size(); // figures by themselves don't show that they stand in line
    }

    // Only what lies on the page counts for the size. On a page of 960 by 540 that must be more
    // than 12960, about 114 by 114.
    bool isPicture(int shape) const
    {
        constexpr double small = 0.025; // of the page
        return at(shape).kind == Kind::Picture && at(shape).rotation == 0 && !m_drawing.isBadge(shape) &&
               areaOf(m_drawing.boxes[shape] & m_drawing.page) > small * areaOf(m_drawing.page);
    }

    // A little of one may lie on another. More of it is meant to, and so are words on a picture.
    bool areApart() const
    {
        constexpr double most = 0.35;
        constexpr double onPicture = 0.2; // of words
        return std::none_of(m_found.pictures.begin(), m_found.pictures.end(), [&](const Picture& one) {
            const bool comesLater = m_drawing.entering.contains(idOf(at(one.shape).node));
            return std::any_of(m_texts.begin(), m_texts.end(),
                               [&](int text) {
                                   return areaOf(lettersOf(text) & one.box) > onPicture * areaOf(lettersOf(text));
                               }) ||
                   std::any_of(m_found.pictures.begin(), m_found.pictures.end(), [&](const Picture& other) {
                       // Measured against `one`, but each pair is tried both ways, so the smaller
                       // picture decides. If 100 by 40 of a picture of 100 by 100 lies on a far
                       // larger one, 4000 is more than 3500 and the page is refused. One that is
                       // in `entering` may share nothing.
                       const double shared = areaOf(one.box & other.box);
                       return &one != &other && shared > (comesLater ? 0 : most * areaOf(one.box));
                   });
        });
    }

    // They fill their place, but for narrow gaps between them.
    bool areInOrder() const
    {
        constexpr double full = 0.88;
        double filled = 0;
        // Two pictures of 300 by 200 with a gap of 20 fill 120000 of 124000, about 97 %, and so
        // count as in order. A shared edge is no overlap for QRectF.
        for (const Picture& one : m_found.pictures) {
            filled += areaOf(one.box);
            for (const Picture& other : m_found.pictures)
                if (&one != &other && one.box.intersects(other.box))
                    return false;
        }
        return filled > full * areaOf(m_found.all());
    }

    // Above all pictures it stays where it is, and so does a line right below it.
    void takeHeadline()
    {
        constexpr double largestCaption = 18; // letters
        const Passages& title = m_drawing.order.drawing.title;
        const int headline = title.isEmpty() ? -1 : title.first().parts.first().shape;
        const double top = m_found.all().top();
        if (headline >= 0 && lettersOf(headline).center().y() < top)
            m_found.headFoot = lettersOf(headline).bottom();
        else
            m_found.title = headline;
        // A large headline takes the place of the remark, so a text left without a picture will
        // refuse the page. A small one may become a caption, while `title` still points to it.
        if (m_found.title >= 0 && at(headline).size() > largestCaption * m_drawing.scale)
            m_found.remark = headline;
        else if (m_found.title >= 0) // it only passes for one
            m_texts += headline;
        // Runs over a copy, because subtitles are removed from the list on the way.
        for (const int text : QVector<int>(m_texts))
            if (m_drawing.isSubtitle(text) && lettersOf(text).center().y() < top) {
                m_found.headFoot = lettersOf(text).bottom();
                m_texts.removeOne(text);
            }
    }

    // Where each has one of its own, they may be longer. One more may speak of all pictures, or at length of the only
    // one that has no caption.
    bool nameTexts()
    {
        constexpr int longest = 60, longestOfSet = 120; // in Latin letters
        // The longer limit stands only if it leaves no picture bare. Three pictures can each get a
        // text of 100 letters. With only two such texts the second pass takes neither: one becomes
        // the remark and the other refuses the page.
        QVector<int> others = captionsUpTo(longestOfSet);
        if (std::any_of(m_found.pictures.begin(), m_found.pictures.end(), hasNone))
            others = captionsUpTo(longest);
        for (const int text : qAsConst(others)) {
            // A short text close to a picture is a caption too many, not a remark, so the page is
            // refused.
            const bool speaksOfOne = !pointsSomewhere(text) && isUpTo(longest, text) && leastDistanceOf(text) < tooFar;
            if (speaksOfOne || m_found.remark >= 0 || !isUpTo(longestOfSet, text))
                return false;
            m_found.remark = text;
        }
        nameLast();
        return true;
    }

    void nameLast()
    {
        QVector<Picture>& all = m_found.pictures;
        const auto last = std::find_if(all.begin(), all.end(), hasNone);
        // Exactly one picture must be bare, which also makes `last` valid below. A headline or a
        // text with an arrow stays a remark.
        if (m_found.remark < 0 || m_found.remark == m_found.title || pointsSomewhere(m_found.remark) ||
            std::count_if(all.begin(), all.end(), hasNone) != 1)
            return;
        const double away = distanceTo(last->box, m_found.remark);
        if (away >= tooFar || away > leastDistanceOf(m_found.remark))
            return;
        last->caption = m_found.remark;
        m_found.remark = -1;
    }

    // Each picture takes the nearest text, which may lie about as near to another that has one of its own. The texts
    // that are left.
    QVector<int> captionsUpTo(int longest)
    {
        struct Pair {
            double away;
            int text, picture;
        };
        constexpr double aboutAsNear = 0.02; // of the page's height
        QVector<Pair> pairs;
        for (const int text : qAsConst(m_texts)) {
            // With distances of 0.010 to one picture and 0.025 to another, both are below 0.030
            // and make pairs. The text goes to the second if a nearer text has taken the first.
            const double least = leastDistanceOf(text) + aboutAsNear;
            for (int i = 0; isUpTo(longest, text) && !pointsSomewhere(text) && i < m_found.pictures.size(); ++i)
                if (const double away = distanceTo(m_found.pictures[i].box, text); away < std::min(tooFar, least))
                    pairs += {away, text, i};
        }
        std::stable_sort(pairs.begin(), pairs.end(), [](auto& one, auto& other) { return one.away < other.away; });
        QVector<int> left = m_texts;
        // Clears what an earlier pass gave.
        for (Picture& one : m_found.pictures)
            one.caption = -1;
        // The picture is tested first: removeOne() would otherwise take a text off the list
        // without giving it to anyone. It returns false for a text already given away.
        for (const Pair& pair : qAsConst(pairs))
            if (int& caption = m_found.pictures[pair.picture].caption; caption < 0 && left.removeOne(pair.text))
                caption = pair.text;
        return left;
    }

    static bool hasNone(const Picture& one) { return one.caption < 0; }

    bool isUpTo(int longest, int text) const { return widthOf(at(text).text()) <= longest; }

    double leastDistanceOf(int text) const
    {
        double least = tooFar;
        for (const Picture& one : m_found.pictures)
            least = std::min(least, distanceTo(one.box, text));
        return least;
    }

    // As parts of the page's height. Where a text touches two pictures, it stands below its own.
    double distanceTo(const QRectF& picture, int text) const
    {
        // On a page 540 high, a gap of 10.8 counts as 0.02 below a picture and 0.04 elsewhere. The
        // least value keeps that difference where the gap is zero: 0.002 against 0.004. Doubled, a
        // near gap still stays under `tooFar`.
        constexpr double near = 0.05, touching = 0.002;
        constexpr double aside = 2; // counts as far as below
        const double gap = gapBetween(lettersOf(text), picture) / m_drawing.page.height();
        const bool isBelow = lettersOf(text).center().y() > picture.bottom();
        return gap < near ? std::max(gap, touching) * (isBelow ? 1 : aside) : tooFar;
    }

    // Looks for a sign from Unicode's block of arrows. Such a text never becomes a caption, but
    // may be the remark.
    bool pointsSomewhere(int text) const
    {
        const QString words = at(text).text();
        return std::any_of(words.begin(), words.end(), [](QChar sign) { return sign >= 0x2190 && sign <= 0x21ff; });
    }

    static constexpr double tooFar = 0.1; // `distanceTo`

    const Drawing& m_drawing;
    QVector<int> m_texts;
    AlbumParts m_found;
};

} // namespace

QRectF AlbumParts::all() const
{
    // Uniting a null QRectF with a box gives just that box, so the page's corner isn't drawn in.
    QRectF all;
    for (const Picture& one : pictures)
        all |= one.box;
    return all;
}

// Bare pictures are left out, so places in this list don't match those in `pictures`.
QVector<int> AlbumParts::captions() const
{
    QVector<int> all;
    for (const Picture& one : pictures)
        if (one.caption >= 0)
            all += one.caption;
    return all;
}

std::optional<AlbumParts> findAlbum(const Drawing& drawing)
{
    return Finder(drawing).run();
}
