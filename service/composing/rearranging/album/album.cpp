/*
 * Rehangs a slide's pictures, with their captions and one optional remark, as a larger album. The
 * found parts go to an object that tries many layouts in each free room, rates them against the
 * present boxes and keeps the best one. A picture is known by its index in the found list
 * throughout, so the boxes of a hung layout must come in that same order. The search itself works
 * on rectangles; captions may grow once it has ended, and set() comes last, since it moves the
 * shapes that the ratings measure against.
 */
#include "service/composing/rearranging/album/album_parts.h"
#include "service/composing/rearranging/album/album_plan.h"
#include "service/composing/rearranging/album/album_rooms.h"
#include "service/composing/rearranging/album/album_texts.h"
#include "service/composing/rearranging/photo_crop.h"
#include "service/composing/rearranging/rearranger.h"

#include "service/composing/setting/objects.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

namespace
{

// In points, on a slide of the usual size.
constexpr double gap = 10;        // between pictures
constexpr double gapOfNamed = 12; // whose captions stand beside others
// Added above and below the remark when its height is asked for, and taken off again in
// placeOfRemark().
constexpr double aroundRemark = 6;

class Album : Rearranger
{
public:
    // The sizes keep callbacks that hold this object's address, so a copy would go on asking the
    // texts of the first one.
    Album(Drawing& drawing, Heights& heights, const AlbumParts& found)
        : Rearranger(drawing, heights)
        , m_found(found)
        , m_texts(drawing, m_found)
        , m_sizes(sizes())
    {
    }

    bool run()
    {
        constexpr double narrowest = 0.18; // words in a row, of the room
        // The widths matter only where there is a remark; without one, albumsWith() returns before
        // it uses them.
        const QVector<AlbumNode> albums = albumsWith({narrowest, 0.24, 0.3, 0.36, 0.44, 0.54});
        const QVector<AlbumNode> full = m_found.remark < 0 ? QVector<AlbumNode>() : albumsWith({narrowest});
        const QVector<QRectF> rooms = roomsForAlbum(m_drawing, m_found.all(), m_found.headFoot, m_found.title);
        const auto search = [&](const QVector<double>& forms) {
            m_sizes.forms = forms;
            for (const QRectF& room : rooms) {
                for (const AlbumNode& album : albums)
                    consider([&](const QSizeF& size) { return hang(album, m_sizes, size, false); }, room);
                for (const AlbumNode& album : full)
                    consider([&](const QSizeF& size) { return hang(album, m_sizes, size, true); }, room);
            }
        };
        // The first search leaves each picture its own form. Only if that finds nothing may
        // pictures be evened out, and then every list is searched, the first one again too,
        // because the looser rule can now admit what was refused before.
        const QVector<QVector<double>> forms = formsOfPictures();
        search(forms.first());
        m_mayEvenOut = m_best.pictures.isEmpty(); // only then do they lose something for it
        for (int i = 0; m_mayEvenOut && i < forms.size(); ++i)
            search(forms[i]);
        // The last resort is a plain row in the present forms, with captions closer together than
        // the search had them.
        if (m_best.pictures.isEmpty() && isRowOfPairs()) {
            const double size = m_texts.captions().size;
            // The second value is what the gap lacks of 1.5 letters: with letters of 12 and a gap
            // of 12 it is 1.5 * 12 - 12 = 6.
            m_texts.write({size, apart * size - m_sizes.gap});
            for (const QRectF& room : rooms)
                consider([&](const QSizeF& size) { return hangOnLine(formerBoxes(), m_sizes, size); }, room);
        }
        if (m_best.pictures.isEmpty())
            return false;
        // Larger captions need the room that the best layout left over, and set() writes whatever
        // sizes the texts hold by then.
        growCaptions();
        set();
        return true;
    }

private:
    // Arranges the picture numbers in the order found and, if that differs, once more by their
    // centres from left to right. Centres at 300, 100 and 200 give the orders 0, 1, 2 and 1, 2, 0.
    // With a remark, each album is replaced by its variants that have a place for words.
    QVector<AlbumNode> albumsWith(const QVector<double>& widths) const
    {
        QVector<int> rows(m_found.pictures.size());
        std::iota(rows.begin(), rows.end(), 0);
        QVector<int> columns = rows; // read from the left to the right
        std::stable_sort(columns.begin(), columns.end(), [&](int one, int other) {
            return m_found.pictures[one].box.center().x() < m_found.pictures[other].box.center().x();
        });
        QVector<AlbumNode> all = albumsOf(rows);
        if (columns != rows)
            all += albumsOf(columns);
        if (m_found.remark < 0)
            return all;
        QVector<AlbumNode> remarked;
        for (const AlbumNode& album : qAsConst(all))
            remarked += withWords(album, widths);
        return remarked;
    }

    // As they are, and photos as near to a common form as they can come without losing much at their edges.
    QVector<QVector<double>> formsOfPictures() const
    {
        constexpr double usual = 4 / 3.0;
        QVector<QVector<double>> all(1);
        for (const AlbumParts::Picture& one : m_found.pictures)
            all.first() += formOf(one.box);
        QVector<double> sorted = all.first();
        std::sort(sorted.begin(), sorted.end());
        // The middle one of the sorted forms is the first aim: of 0.75, 1.33, 1.5 and 1.78 it is
        // 1.5. There must be at least one picture. An aim that changes nothing, or gives the same
        // list again, isn't searched twice.
        for (const double wanted : {sorted[sorted.size() / 2], usual}) {
            QVector<double> forms;
            for (const AlbumParts::Picture& one : m_found.pictures)
                forms += formNear(wanted, one);
            if (!all.contains(forms))
                all += forms;
        }
        return all;
    }

    static double formOf(const QRectF& box) { return box.width() / box.height(); }

    // Goes towards the wanted form in steps of 0.02 and stops once it is reached or just passed,
    // or before the share kept falls to 0.85. From 1.5 towards 1.33 it ends at 1.5 * 0.88 = 1.32;
    // towards 1.0 it ends at 1.5 * 0.86 = 1.29.
    double formNear(double wanted, const AlbumParts::Picture& one) const
    {
        constexpr double step = 0.02, least = 0.85;
        const double own = formOf(one.box);
        double nearest = own;
        const PhotoCrop crop(m_drawing, one.shape);
        for (double kept = 1 - step; kept > least && std::min(own / wanted, wanted / own) < kept + step; kept -= step) {
            const double tried = wanted > own ? own / kept : own * kept;
            // The last form that could be cut stays; if even the first step fails, that is the
            // picture's own.
            if (crop.shareKept({tried * one.box.height(), one.box.height()}) <= 0)
                break;
            nearest = tried;
        }
        return nearest;
    }

    // Runs while the object is still being built, so it may use only the base class and the
    // members declared before m_sizes.
    AlbumSizes sizes()
    {
        AlbumSizes sizes;
        constexpr double besideCaption = 1; // of its letters, where they would run on into the next
        const double caption = m_texts.captions().size;
        // At a scale of 1, captions of 16 points get a gap of 12, but 16 where the order lists
        // something harmed.
        sizes.gap = std::max((caption > 0 ? gapOfNamed : gap) * m_scale,
                             m_drawing.order.harmed.isEmpty() ? 0 : besideCaption * caption);
        sizes.below = [this](int picture, double width) { return m_texts.heightBelow(picture, width); };
        sizes.heightOfWords = [this](double width) {
            return m_texts.heightOfRemark(width) + 2 * aroundRemark * m_scale;
        };
        return sizes;
    }

    // Each with its caption, but at heights of their own.
    bool isRowOfPairs() const
    {
        // Any two pictures must have no width in common, though their edges may touch; one without
        // a caption rules the row out.
        const QVector<AlbumParts::Picture>& all = m_found.pictures;
        const auto standsAside = [&](const AlbumParts::Picture& one) {
            return one.caption >= 0 && std::all_of(all.begin(), all.end(), [&](const AlbumParts::Picture& other) {
                       return one.shape == other.shape || one.box.right() <= other.box.left() ||
                              other.box.right() <= one.box.left();
                   });
        };
        return m_found.remark < 0 && std::all_of(all.begin(), all.end(), standsAside);
    }

    // Hangs an album in the room and, if a picture would be enlarged beyond its limit, once more
    // in less width. A picture 200 wide with a limit of 1.5 that was hung 400 wide gives 300 / 400
    // = 0.75, so the whole album gets three quarters of its width.
    void consider(const std::function<HungAlbum(const QSizeF&)>& hangIn, const QRectF& room)
    {
        HungAlbum hung = hangIn(room.size());
        double sharp = 1;
        for (int i = 0; i < hung.pictures.size(); ++i) {
            const AlbumParts::Picture& one = m_found.pictures[i];
            sharp = std::min(sharp, one.largest * one.box.width() / hung.pictures[i].width());
        }
        // Hung anew instead of scaled, because the heights of captions and words depend on the
        // width and don't shrink along with the pictures.
        if (sharp < 1)
            hung = hangIn({sharp * hung.size.width(), room.height()});
        if (hung.pictures.isEmpty())
            return;
        // The second height is tried only if the first one was refused.
        for (const double above : {0.4, 0.0}) // of what is left; at the foot there may be art
            if (take(hung, room, above))
                return;
    }

    // Moves its own copy of the layout from the origin into the room, because the checks below
    // compare it with places on the page. It becomes the best one only if it passes them all.
    bool take(HungAlbum hung, const QRectF& room, double above)
    {
        constexpr double ofNarrow = 0.5;
        const QPointF corner(startIn(room, hung.size.width()),
                             room.top() + above * (room.height() - hung.size.height()));
        for (QRectF& box : hung.pictures)
            box.translate(corner);
        hung.words.translate(corner);
        // An album that fills 80 percent of the room's width loses 0.5 * 0.2 = 0.1.
        const double merit = meritOf(hung) - ofNarrow * (1 - hung.size.width() / room.width());
        // On equal merit the earlier find stays, so the order of the search decides ties.
        // Comparing the merit first also spares the other checks for most of what can't win.
        if (merit <= m_merit || isNearlyInLine(hung) || !keepsOrder(hung) || !keepsDirections(hung) ||
            !keepsRemark(hung) || !leavesArt(hung))
            return false;
        m_best = hung;
        m_room = room;
        m_merit = merit;
        return true;
    }

    // Of a single row, into the room below it. All of them move up a little for that.
    void growCaptions()
    {
        constexpr double step = 0.5; // points
        if (m_found.remark >= 0 || m_found.captions().isEmpty() || !areOnOneLine(m_best.pictures) ||
            m_drawing.order.caution >= raisesNone || !m_drawing.order.harmed.isEmpty())
            return;
        const HungAlbum small = m_best;
        const AlbumTexts::Captions usual = m_texts.captions();
        const double foot = m_texts.footOf(small.pictures);
        // Tries the largest size first and takes the first one that fits. All the pictures move by
        // the same amount, so their order and alignment needn't be checked again, only the foot of
        // the room, the length of the captions and the art.
        for (double size = m_texts.largestCaptions(); size > usual.size; size -= step * m_scale) {
            m_texts.write({size, apart * size - m_sizes.gap});
            m_best = small;
            // If the captions reach 20 lower than before, the pictures rise by 10, or by less if
            // the top of the room is nearer.
            const double up =
                std::min((m_texts.footOf(small.pictures) - foot) / 2, topOf(small.pictures) - m_room.top());
            for (QRectF& one : m_best.pictures)
                one.translate(0, -up);
            if (m_texts.footOf(m_best.pictures) <= m_room.bottom() && m_texts.areShortBelow(m_best.pictures) &&
                leavesArt(m_best))
                return;
        }
        // No larger size fitted, so both the texts and the boxes must go back; the loop has left
        // its last attempt in them.
        m_texts.write(usual);
        m_best = small;
    }

    static double topOf(const QVector<QRectF>& pictures)
    {
        double top = pictures.first().top();
        for (const QRectF& one : pictures)
            top = std::min(top, one.top());
        return top;
    }

    // Less than a point from the foot of the first picture counts as the same line.
    static bool areOnOneLine(const QVector<QRectF>& pictures)
    {
        return std::all_of(pictures.begin(), pictures.end(),
                           [&](const QRectF& one) { return std::abs(one.bottom() - pictures.first().bottom()) < 1; });
    }

    // In line with the headline above them, where they are now; else in the middle.
    double startIn(const QRectF& room, double width) const
    {
        constexpr double sameEdge = 2; // points
        constexpr double wide = 0.8;   // of the room: less would leave the page's other side empty
        const double middle = room.center().x() - width / 2;
        // In a room 640 wide, an album of 500 is centred because it is narrower than 512. The test
        // for a headline must come before the lines below, which read the first title.
        if (m_found.headFoot <= 0 || width < wide * room.width() ||
            m_found.all().left() > room.left() + sameEdge * m_scale)
            return middle;
        const int headline = m_drawing.order.drawing.title.first().parts.first().shape;
        // The letters may begin further left than their box, so the leftmost of both counts, but
        // not beyond the room.
        const double start = std::max(room.left(), std::min(at(headline).box.left(), lettersOf(headline).left()));
        return start + width <= room.right() ? start : middle;
    }

    // Against the pictures as they are.
    double meritOf(const HungAlbum& hung)
    {
        // Pictures that all become 1.2 times as wide and move by a tenth of the page's width on
        // average get log(1.2) - 0.4 * 0.1, about 0.14. The logarithm makes doubling and halving
        // weigh the same.
        constexpr double ofUnlike = 0.3, ofMoving = 0.4, ofSingle = 0.35;
        double was = 0, now = 0, moved = 0;
        QVector<double> scales;
        const QVector<QRectF> former = formerBoxes();
        for (int i = 0; i < former.size(); ++i) {
            scales += std::sqrt(areaOf(hung.pictures[i]) / areaOf(former[i]));
            was += areaOf(former[i]);
            now += areaOf(hung.pictures[i]);
            moved += awayFrom(former[i], hung.pictures[i]) / former.size();
        }
        // The pictures count by their average, but the remark's way is added in full.
        if (m_found.remark >= 0)
            moved += awayFrom(lettersOf(m_found.remark), lettersIn(hung));
        const double larger = std::sqrt(now / was);
        const auto [least, most] = std::minmax_element(scales.begin(), scales.end());
        // The size limits and stayEqual() are conditions, not costs: no gain elsewhere makes up
        // for breaking them.
        return !(areLargeEnough(scales, larger) || (m_mayEvenOut && evensOut(former, hung.pictures, *least, larger))) ||
                       !stayEqual(former, hung.pictures)
                   ? impossible
                   : std::log(larger) - ofUnlike * std::log(*most / *least) - ofMoving * moved -
                         (singlesOut(former, hung.pictures) ? ofSingle : 0);
    }

    // One may give a little to the others, and more where all of them gain clearly, or where nobody reads it and the
    // others hardly lose anything, while one of them gains.
    bool areLargeEnough(const QVector<double>& scales, double all) const
    {
        constexpr double hardlySmaller = 0.97, smaller = 0.86, muchSmaller = 0.8; // by width
        constexpr double asLarge = 0.985, clearlyLarger = 1.05;                   // the same, of all
        constexpr double leastOfOne = 0.73, leastOfOthers = 0.9, leastBesideOne = 0.93;
        // A picture at 0.82 of its width passes if all together grow to 1.1, but not if they stay
        // at 1.0, where 0.86 is the limit.
        const double allowed = all > clearlyLarger ? muchSmaller : all > asLarge ? smaller : hardlySmaller;
        const auto [least, most] = std::minmax_element(scales.begin(), scales.end());
        const auto lose = std::count_if(scales.begin(), scales.end(), [](double one) { return one < leastOfOthers; });
        // The scales are in the order of the pictures, so the position of the least one tells
        // which picture has to be unread.
        return *least > allowed || (lose == 1 && *least > leastOfOne && *most > visiblyLarger && all > leastBesideOne &&
                                    !m_found.pictures[int(least - scales.begin())].isRead);
    }

    // Half the logarithm of the areas' ratio is that of the widths' at equal form: an area four
    // times as large gives about 0.69. Zero means that all are of one size.
    static double unevenness(const QVector<QRectF>& pictures)
    {
        const auto [least, most] =
            std::minmax_element(pictures.begin(), pictures.end(),
                                [](const QRectF& one, const QRectF& other) { return areaOf(one) < areaOf(other); });
        return std::log(areaOf(*most) / areaOf(*least)) / 2;
    }

    // One of several that were of about one size.
    static bool singlesOut(const QVector<QRectF>& former, const QVector<QRectF>& now)
    {
        // As widths, less than about 1.28 to 1 before and more than about 1.49 to 1 now.
        constexpr double alike = 0.25, unlike = 0.4; // `unevenness`
        return unevenness(former) < alike && unevenness(now) > unlike;
    }

    // Large ones may give more to small ones, but what was clearly larger than another doesn't become clearly smaller.
    static bool evensOut(const QVector<QRectF>& former, const QVector<QRectF>& now, double least, double all)
    {
        constexpr double leastOfOne = 0.65, leastOfAll = 0.93; // by width
        constexpr double clearly = 1.5;                        // area
        constexpr double hardlyMore = 0.4;                     // `unevenness`
        if (least < leastOfOne || all < leastOfAll || unevenness(now) > unevenness(former) + hardlyMore)
            return false;
        // Areas of 300 and 100 may become 100 and 140, but not 100 and 160, since 1.5 * 100 is
        // less than 160. Pairs closer than 1.5 to 1 at first may change places freely.
        for (int i = 0; i < former.size(); ++i)
            for (int j = 0; j < former.size(); ++j)
                if (areaOf(former[i]) > clearly * areaOf(former[j]) && clearly * areaOf(now[i]) < areaOf(now[j]))
                    return false;
        return true;
    }

    QVector<QRectF> formerBoxes() const
    {
        QVector<QRectF> boxes;
        for (const AlbumParts::Picture& one : m_found.pictures)
            boxes += one.box;
        return boxes;
    }

    // In widths of the page, for moves up and down too, so that it can be weighed against the
    // logarithms in meritOf().
    double awayFrom(const QRectF& former, const QRectF& now) const
    {
        return QLineF(former.center(), now.center()).length() / m_drawing.page.width();
    }

    // In line with the picture above or below it, but not right beside another.
    QRectF placeOfRemark(const HungAlbum& hung)
    {
        const QRectF& room = hung.words;
        // Words to the right of a picture are set in from it only if both share more than this
        // much height; a mere touch at a corner doesn't count.
        const double least = aroundRemark * m_scale, beside = m_texts.besideRemark();
        const bool followsPicture = std::any_of(hung.pictures.begin(), hung.pictures.end(), [&](auto& picture) {
            return picture.right() <= room.left() && sharedHeight(picture, room) > least;
        });
        const double spare = room.height() - m_texts.heightOfRemark(room.width());
        // Half of the spare height goes above the words, within limits. With a least of 6 and 10
        // beside, a spare of 30 gives 15, one of 100 gives 20 and one of 4 gives 6. The inner
        // maximum keeps the upper limit from falling below the lower one, which std::clamp
        // requires.
        const double air = std::clamp(spare / 2, least, std::max(least, 2 * beside));
        return room.adjusted(followsPicture ? beside : 0, air, -beside, -least);
    }

    // It hardly ever fills its width.
    QRectF lettersIn(const HungAlbum& hung)
    {
        // Distances and calm are judged by the width the letters take now, times their growth,
        // because the whole place would seem nearer to pictures on its right than the words are.
        QRectF letters = placeOfRemark(hung);
        letters.setWidth(std::min(letters.width(), lettersOf(m_found.remark).width() * m_texts.growthOfRemark()));
        return letters;
    }

    // Side by side, by columns that only happen to be alike: it would look like a mistake.
    bool isNearlyInLine(const HungAlbum& hung) const
    {
        // At a scale of 1, tops at 100 and 105 are refused, while 100 and 100.5 pass as equal and
        // 100 and 110 as clearly different.
        constexpr double same = 1, near = 8; // points
        const auto isNear = [&](double one, double other) {
            return std::abs(one - other) > same * m_scale && std::abs(one - other) < near * m_scale;
        };
        return std::any_of(hung.pictures.begin(), hung.pictures.end(), [&](const QRectF& one) {
            return std::any_of(hung.pictures.begin(), hung.pictures.end(), [&](const QRectF& other) {
                return one.right() < other.left() &&
                       (isNear(one.top(), other.top()) || isNear(one.bottom(), other.bottom()));
            });
        });
    }

    // What stood at the left of another, or above it, doesn't come to its other side.
    bool keepsOrder(const HungAlbum& hung) const
    {
        // The point of tolerance lets pictures that touch or barely overlap count as one before
        // the other.
        const auto isBefore = [](double end, double start) { return end < start + 1; };
        const QVector<QRectF> former = formerBoxes();
        for (int i = 0; i < former.size(); ++i)
            for (int j = 0; j < former.size(); ++j) {
                const QRectF &now = hung.pictures[i], &there = hung.pictures[j];
                // Only a full reversal is refused: what stood above another may now stand beside
                // it.
                if ((isBefore(former[i].right(), former[j].left()) && isBefore(there.right(), now.left())) ||
                    (isBefore(former[i].bottom(), former[j].top()) && isBefore(there.bottom(), now.top())))
                    return false;
            }
        return true;
    }

    // Next to a picture that it stood next to. Below all of them it doesn't come among their captions.
    bool keepsRemark(const HungAlbum& hung)
    {
        // On a page 540 high, up to 54 counts as next to it.
        const double near = 0.1 * m_drawing.page.height();
        if (m_found.remark < 0)
            return true;
        bool stoodAlone = true;
        for (int i = 0; i < hung.pictures.size(); ++i)
            if (gapBetween(lettersOf(m_found.remark), m_found.pictures[i].box) < near) {
                // Having had a neighbour, the remark must be near one of its former neighbours
                // again; if the loop finds none, the result is false.
                stoodAlone = false;
                if (gapBetween(lettersIn(hung), hung.pictures[i]) < near)
                    return true;
            }
        const auto isAbove = [&](const QRectF& picture) { return picture.bottom() <= hung.words.top() + 1; };
        // A remark that stood alone is free, unless there are captions and it began below all the
        // pictures: then each of them must still end above it.
        return stoodAlone &&
               (m_found.captions().isEmpty() || lettersOf(m_found.remark).top() < m_found.all().bottom() ||
                std::all_of(hung.pictures.begin(), hung.pictures.end(), isAbove));
    }

    // A remark with an arrow still has the same picture there.
    bool keepsDirections(const HungAlbum& hung) const
    {
        // The arrows to the left, up, right and down, with y growing downwards as on the slide.
        static const QHash<QChar, QPointF> ways{
            {QChar(0x2190), {-1, 0}}, {QChar(0x2191), {0, -1}}, {QChar(0x2192), {1, 0}}, {QChar(0x2193), {0, 1}}};
        const QString words = m_found.remark < 0 ? QString() : at(m_found.remark).text();
        // Without a remark there are no signs to check, so this holds. An arrow that pointed at no
        // picture must still point at none, as -1 is compared like any other number.
        return std::all_of(words.begin(), words.end(), [&](QChar sign) {
            return !ways.contains(sign) || metFrom(lettersOf(m_found.remark), ways[sign], formerBoxes()) ==
                                               metFrom(hung.words, ways[sign], hung.pictures);
        });
    }

    // -1 where there is none.
    static int metFrom(const QRectF& words, const QPointF& way, const QVector<QRectF>& pictures)
    {
        int met = -1;
        double most = 0;
        for (int i = 0; i < pictures.size(); ++i) {
            const QRectF& there = pictures[i];
            const double shared = way.x() != 0
                                      ? sharedHeight(words, there)
                                      : std::min(words.right(), there.right()) - std::max(words.left(), there.left());
            // Not the nearest picture is met but the one that shares the most extent across the
            // way. For an arrow to the right and words from 100 to 140, a picture from 100 to 200
            // shares 40 and wins over one from 130 to 300, which shares 10.
            if (QPointF::dotProduct(there.center() - words.center(), way) > 0 && shared > most) {
                most = shared;
                met = i;
            }
        }
        return met;
    }

    // Of the page, as far as it is in sight now; texts stand where it is calm.
    bool leavesArt(const HungAlbum& hung)
    {
        constexpr double air = 4; // points
        for (int i = 0; i < hung.pictures.size(); ++i) {
            const AlbumParts::Picture& one = m_found.pictures[i];
            // The picture's present box is passed along, because art that it covers already isn't
            // lost by covering it again.
            if (m_drawing.art.isHiddenBy(grown(hung.pictures[i], air), one.box) ||
                (one.caption >= 0 && !isCalmFor(one.caption, m_texts.placeBelow(i, hung.pictures[i]))))
                return false;
        }
        // A remark that is the slide's title is exempt from the test for calm.
        return m_found.remark < 0 || m_found.remark == m_found.title || isCalmFor(m_found.remark, lettersIn(hung));
    }

    // A text that already stands on a busy place may go to another one; only a change from calm to
    // busy is refused.
    bool isCalmFor(int text, const QRectF& place) const
    {
        return m_drawing.isCalmIn(place) || !m_drawing.isCalmIn(lettersOf(text));
    }

    // Writes the best layout into the drawing. It needs one to have been found, as it reads a box
    // for each picture.
    void set()
    {
        for (int i = 0; i < m_found.pictures.size(); ++i) {
            const AlbumParts::Picture& one = m_found.pictures[i];
            hangPicture(one, m_best.pictures[i]);
            if (one.caption < 0)
                continue;
            write(one.caption, m_texts.placeBelow(i, m_best.pictures[i]), m_texts.growthOfCaption(one.caption));
            if (!m_texts.areCentred())
                beginAtEdge(one.caption);
        }
        if (m_found.remark >= 0)
            write(m_found.remark, placeOfRemark(m_best), m_texts.growthOfRemark());
    }

    void hangPicture(const AlbumParts::Picture& one, const QRectF& place)
    {
        // A form that differs by more than this is one that formNear() chose, so the photo is cut
        // to fill its place; smaller differences are only stretched.
        if (std::abs(formOf(place) / formOf(one.box) - 1) > 1 - wholePhoto) {
            PhotoCrop(m_drawing, one.shape).fill(place);
            return;
        }
        // The picture's box needn't be that of its shape, so the change from the old box to the
        // new one is applied to the shape's own.
        m_drawing.place(one.shape, transformBetween(one.box, place).mapRect(m_drawing.boxes[one.shape]));
        m_drawing.shown += one.shape;
    }

    // Sets a caption or the remark in its place and notes the new height for its node. If the
    // remark is the title, its box and letters must also be changed in the slide itself.
    void write(int text, const QRectF& place, double by)
    {
        m_texts.set(text, place, by);
        m_heights[idOf(at(text).node)] = place.height() + 2;
        if (text != m_found.title)
            return;
        setBox(at(text).node, m_drawing.boxes[text]); // which is no part of the drawing
        scaleLetters(m_drawing.slide, at(text).node, by);
    }

    // The side is chosen once from the whole text, so all its paragraphs begin at the same edge,
    // the right one for scripts that run from right to left.
    void beginAtEdge(int text)
    {
        for (pugi::xml_node paragraph : textBodyOf(at(text).node).children("a:p")) {
            // Paragraph properties have to be the first child of their paragraph, hence prepended.
            pugi::xml_node look =
                paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr");
            ::set(look, "algn", at(text).text().isRightToLeft() ? "r" : "l");
        }
    }

    static constexpr double impossible = -1e9; // merit
    static constexpr double apart = 1.5;       // captions side by side, in letters

    // The order of these three matters: the texts are built from the found parts, and sizes() asks
    // the texts.
    const AlbumParts m_found;
    AlbumTexts m_texts;
    AlbumSizes m_sizes;
    bool m_mayEvenOut = false;
    // Without pictures until a layout has been accepted; run() takes that as having found none.
    HungAlbum m_best;
    QRectF m_room; // of it
    // Starts at the value of a refused layout, which therefore doesn't count as better.
    double m_merit = impossible;
};

} // namespace

// Returns false where the order is too cautious, no album is found or no layout passes; set()
// hasn't run then, so the pictures are still where they were.
bool Drawing::layAlbum(Heights& heights)
{
    if (bare.isNull() || order.caution >= keepsLetters)
        return false;
    const std::optional<AlbumParts> found = findAlbum(*this);
    return found && Album(*this, heights, *found).run();
}
