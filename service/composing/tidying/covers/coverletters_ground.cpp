/*
 * Judges whether a part of the cover may take the place worked out for it, from the boxes of the
 * other shapes and from pixels. The parts are first painted out of the slide's picture, so that
 * what lies behind them can be measured; groundIn measures an area of m_art, and findAir uses it
 * to see how far calm ground reaches above and below. isFree then compares the new place with what
 * is known of the former one, so m_art, m_grounds, m_edges and m_grain have to be filled before it
 * is called.
 */
#include "service/composing/tidying/covers/coverletters.h"

#include "service/composing/changes/harm.h"
#include "service/composing/tidying/page_marks.h"
#include "service/package/geometry.h"

namespace
{

// A shape that covers more than this share of the page counts as background: nothing has to keep
// clear of it.
constexpr double wholePage = 0.9;
constexpr int edge = 14;            // of 255, between neighbours
constexpr double comfortable = 0.8; // air above and below, of the size of letters

// Whether the shape fills its box. Only then can isFree reckon with the box alone; a picture
// counts whatever its outline.
bool isRectangle(const SlideShape& shape)
{
    const QString form = shape.node.child("p:spPr").child("a:prstGeom").attribute("prst").value();
    return shape.kind == SlideShape::Kind::Picture || form == "rect" || form == "roundRect";
}

} // namespace

// Where they stand on nothing but the page, that is known; else what surrounds them goes on behind them.
QImage CoverLetters::withoutParts() const
{
    constexpr int margin = 3, alike = 12; // pixels, of 255
    const QImage& bare = m_drawing.bare;
    // Brought to the size of the bare page, whatever the proportions, so that both can be compared
    // at the same x and y.
    QImage art = m_drawing.order.users.picture.scaled(bare.size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation)
                     .convertToFormat(QImage::Format_RGB32);
    const auto isBare = [&](int x, int y) {
        const QRgb one = art.pixel(x, y), other = bare.pixel(x, y);
        return std::abs(qRed(one) - qRed(other)) < alike && std::abs(qGreen(one) - qGreen(other)) < alike &&
               std::abs(qBlue(one) - qBlue(other)) < alike;
    };
    for (const Part& part : m_parts) {
        const QRect pixels = transformBetween(m_page, art.rect())
                                 .mapRect(grown(part.former, 0.1))
                                 .toAlignedRect()
                                 .adjusted(-margin, -margin, margin, margin) &
                             art.rect();
        for (int y = pixels.top(); y <= pixels.bottom(); ++y) {
            // Both colours are taken just outside the area and before the row is painted over. At
            // the border of the image the outermost pixel has to do, though it lies within the
            // area.
            const int before = std::max(0, pixels.left() - 1), after = std::min(art.width() - 1, pixels.right() + 1);
            const QRgb left = art.pixel(before, y), right = art.pixel(after, y);
            // Where both ends differ from the bare page by less than 12 in each channel, its
            // pixels are copied. Otherwise the row blends from end to end: with red 100 at x = 99
            // and 200 at x = 201, x = 150 has a share of 0.5 and becomes 150.
            const bool showsPage = isBare(before, y) && isBare(after, y);
            for (int x = pixels.left(); x <= pixels.right(); ++x) {
                const double share = double(x - before) / std::max(1, after - before);
                const auto mix = [&](int one, int other) { return int(one + share * (other - one)); };
                art.setPixel(x, y,
                             showsPage ? bare.pixel(x, y)
                                       : qRgb(mix(qRed(left), qRed(right)), mix(qGreen(left), qGreen(right)),
                                              mix(qBlue(left), qBlue(right))));
            }
        }
    }
    return art;
}

// Looks at every second pixel in both directions. Without a valid ink, legibility is skipped and
// unread stays 0. An area outside the image gives the initial values: least 255, most 0, no edge.
CoverLetters::Ground CoverLetters::groundIn(const QRectF& area, const QColor& ink) const
{
    constexpr int step = 2; // pixels
    constexpr double readable = 2.5;
    const QRect pixels =
        transformBetween(m_page, m_art.rect()).mapRect(grown(area, 0.1)).toAlignedRect() & m_art.rect();
    Ground ground;
    int all = 0, unread = 0;
    // One byte for each pixel of m_art, kept by ink, since the same pixels are asked about for
    // many places. The answers hold only for the m_art they were found on.
    QByteArray* const inked = ink.isValid() ? &m_legible[ink.rgba()] : nullptr;
    if (inked && inked->isEmpty())
        inked->fill(Unknown, m_art.width() * m_art.height());
    for (int y = pixels.top(); y <= pixels.bottom(); y += step)
        for (int x = pixels.left(); x <= pixels.right(); x += step) {
            const QRgb here = m_art.pixel(x, y);
            const int channels[] = {qRed(here), qGreen(here), qBlue(here)};
            // In the first column and row the neighbour is the pixel itself, which adds no edge;
            // so nothing outside the area counts.
            for (const QRgb other : {m_art.pixel(std::max(pixels.left(), x - step), y),
                                     m_art.pixel(x, std::max(pixels.top(), y - step))}) {
                const int others[] = {qRed(other), qGreen(other), qBlue(other)};
                for (int i = 0; i < 3; ++i)
                    ground.edge = std::max(ground.edge, std::abs(channels[i] - others[i]));
            }
            for (int i = 0; i < 3; ++i) {
                ground.least[i] = std::min(ground.least[i], channels[i]);
                ground.most[i] = std::max(ground.most[i], channels[i]);
            }
            ++all;
            if (!inked)
                continue;
            char& pixel = inked->data()[y * m_art.width() + x];
            if (pixel == Unknown)
                pixel = contrast(QColor(here), ink) < readable ? Unreadable : Readable;
            unread += pixel == Unreadable;
        }
    ground.unread = double(unread) / std::max(1, all);
    return ground;
}

// Expects ground.edge to be known, as a strip is calm if its edge exceeds that by no more than 14.
// Strips overlap, moving on by a third of their height, and the first that isn't calm ends the
// search. It goes to about 0.8 * 2.4 = 1.92 times the size of the letters, the air that isFree
// asks for at a growth of 2.4.
void CoverLetters::findAir(const Part& part, Ground& ground) const
{
    const double further = 2 * m_scale, strip = 6 * m_scale;
    const double most = comfortable * boldestOfSmall * part.size;
    const auto isFree = [&](double top) {
        return groundIn({part.former.left(), top, part.former.width(), strip}, {}).edge <= ground.edge + edge;
    };
    while (ground.above < most && isFree(part.former.top() - ground.above - strip))
        ground.above += further;
    while (ground.below < most && isFree(part.former.bottom() + ground.below))
        ground.below += further;
}

// By itself: what is above and below it stands outside.
bool CoverLetters::standsInBand() const
{
    constexpr double near = 1.2; // of the title's height
    const QRectF letters = title().former;
    // Starts 1.2 title heights away and is narrowed to the nearest text on either side. For a
    // title from 100 to 150 that is 40 to 210; a line that ends at 80 moves the top to 80.
    double top = letters.top() - near * letters.height(), bottom = letters.bottom() + near * letters.height();
    for (const Part& part : qAsConst(m_parts))
        if (part.kind == Kind::Text && part.former.bottom() < letters.center().y())
            top = std::max(top, part.former.bottom());
        else if (part.kind == Kind::Text && part.former.top() > letters.center().y())
            bottom = std::min(bottom, part.former.top());
    return EdgesBelow(m_drawing.bare, m_page, letters).areAboveAndBelow(top, bottom);
}

// Which stands above or below it, in its middle: they look like one as long as they have about one width.
bool CoverLetters::outgrowsPicture(const Part& part) const
{
    constexpr double about = 1.25;
    const double near = nearMiddle * m_page.width();
    return std::any_of(m_drawing.content.shapes.begin(), m_drawing.content.shapes.end(), [&](const SlideShape& one) {
        const QRectF box = one.seen();
        // True only if the part passes the limit by growing: beside a picture 200 wide, going from
        // 240 to 260 does, while one that was 260 already may go on. Pictures that fill the page
        // don't count.
        return one.kind == SlideShape::Kind::Picture && !one.isHidden && shareIn(m_page, box) < wholePage &&
               sharedHeight(box, part.former) <= 0 && std::abs(box.center().x() - part.former.center().x()) < near &&
               part.former.width() < about * box.width() && part.place.width() > about * box.width();
    });
}

// Needs place, by and broken to be set. The first failing test decides; boxes come first, pixels
// after them. A part that keeps its place is free without further tests.
bool CoverLetters::isFree(const Part& part) const
{
    constexpr int shaded = 24, photo = 40; // of 255
    constexpr double nearlyNone = 0.03, newOutline = 0.002;
    constexpr double drawn = 0.4, byAThird = 1.34; // grain that is as strong as a drawing
    constexpr double air = 0.5;                    // above and below words on a panel, of their size
    constexpr double besidePicture = 0.4;          // and the like, above and below it
    constexpr double besideForm = 0.9;             // at their side
    constexpr double keptBeside = 0.65;            // of the title's air there
    const double atSides = 0.075 * m_page.width(), atTop = 0.055 * m_page.width(), atFoot = 0.05 * m_page.height();
    const double clear = 5 * m_scale;
    const double beside = std::max(12 * m_scale, 0.6 * part.size * part.by);
    constexpr double highest = 0.36; // of the page, where it breaks
    const QRectF place = grown(part.place, 0.1), former = grown(part.former, 0.1);
    if (part.place == part.former)
        return true;
    if (!part.broken.isEmpty() && part.place.height() > highest * m_page.height())
        return false;
    if (m_grain > drawn && part.by > byAThird)
        return false; // it would cover the figure that such a page shows, as the rings of a tree
    // On a page of 960 by 540 this leaves 72 at the sides, 52.8 at the top and 27 at the foot, if
    // the sheet is the whole page. Joined with the former places below, so that what stood outside
    // the margins already isn't refused for that.
    const QRectF inner = m_drawing.sheet.adjusted(atSides, atTop, -atSides, -atFoot);
    if (!(inner | former | grown(title().former, 0.1)).contains(place) || // all lines begin with the title
        !m_drawing.order.marks.leaveAir(part.former, part.place, part.size, part.by) || outgrowsPicture(part))
        return false;
    bool isInBox = false; // and so is all of the place
    for (int other = 0; other < m_drawing.content.shapes.size(); ++other) {
        if (!m_drawing.isSeen(other) ||
            std::any_of(m_parts.begin(), m_parts.end(), [&](auto& one) { return one.shape == other; }))
            continue;
        const QRectF box = m_drawing.shownBox(other);
        // The box of a slanting line is mostly empty, so it is left to the tests on pixels.
        if (shareIn(m_page, box) > wholePage ||
            (m_drawing.isLine(other) && std::min(box.width(), box.height()) > clear))
            continue;
        const double covered = shareIn(former, box);
        if (covered > 0.8 && !isRectangle(at(other)))
            continue; // its colours tell
        isInBox |= covered > 0.8 && at(other).isPainted && !at(other).hasText();
        // Asked for air grows with the letters but is limited by the gap that was there. With size
        // 40, by 1.5, m_scale 1 and a gap of 100, beside is 36, the title keeps max(36, min(54,
        // 65)) = 54 at its side and 24 above and below. With a gap of 20 it keeps 20 in both
        // directions.
        const double gap = std::max(0.0, gapBetween(former, box)),
                     kept = part.kind == Kind::Text && part.shape != title().shape ? 1 : keptBeside,
                     good = std::min(std::max(beside, besideForm * part.size * part.by), kept * gap),
                     atSide = std::max(std::min(beside, gap), good),
                     above = std::min(std::max(clear, besidePicture * part.size * part.by), gap);
        const double within = std::max(clear, air * part.size * part.by);
        // Words on a panel have to stay within it, less its air, or within where they were. Those
        // outside keep the distances around it; a shape that they touched already is left to the
        // next test.
        if (covered > 0.8 ? !(box.adjusted(beside, within, -beside, -within) | former).contains(place)
                          : gap > 0 && box.adjusted(-atSide, -above, atSide, above).intersects(place))
            return false;
        if (covered > 0 && covered <= 0.8 && shareIn(place, box) > covered)
            return false;
    }
    // Has to come before the rest: without letters there is no ink to compare, and artBelowLines
    // divides by the size.
    if (part.size == 0)
        return true;
    // The index comes from the address, so part has to be an element of m_parts itself, never a
    // copy.
    const int index = int(&part - m_parts.data());
    const QRectF around = part.place.adjusted(-beside, 0, beside, 0);
    if (m_edges[index].areCrossedBy(around))
        return false;
    if (!isInBox && straddlesArt(m_art, m_page, former, place))
        return false;
    const Ground& known = m_grounds[index];
    const bool isOnPanel = m_drawing.liesOnPanel(part.shape); // what shines through it is everywhere there
    // On a panel, outlines is set to 1, which switches this test off.
    if (const double outlines = isOnPanel ? 1 : artIn(former, m_page, m_art, faintOutline);
        outlines < nearlyNone && artIn(around, m_page, m_art, faintOutline) > outlines + std::max(newOutline, m_grain))
        return false; // it would leave the cloud or the like that it stands on
    if (m_grain > newOutline && artBelowLines(part, place) > artBelowLines(part, former) + moreArt)
        return false; // such as the joint between two boards
    const Ground found = groundIn(place.adjusted(-beside, 0, beside, 0), at(part.shape).lines.first().ink);
    // Up to 3% may be hard to read, or more if it is less than before: from 10% to 8% passes. On a
    // panel that was above 3% already, this doesn't count.
    if (found.unread > nearlyNone && found.unread >= known.unread && !(isOnPanel && known.unread > nearlyNone))
        return false;
    if (isInBox)
        return true; // whatever shines through it
    // On ground as lively as a photo, ranges of colour tell nothing, so the amount of art decides
    // alone.
    if (known.edge >= photo)
        return artIn(place, m_page, m_art) <= artIn(former, m_page, m_art) + moreArt;
    const double clearly = comfortable * part.size * part.by;
    // Asks for no more air than findAir found: size 20 and by 1.5 want 24, but with 10 known
    // above, only 10 are looked at.
    if (groundIn(place.adjusted(0, -std::min(clearly, known.above), 0, std::min(clearly, known.below)), {}).edge >
        known.edge + edge)
        return false; // it would sit on what is below it, or hang from what is above
    // The colours may reach a little beyond the former range: from a least red of 200 and an edge
    // of 10, down to 200 - 24 - 10 = 166.
    for (int i = 0; i < 3; ++i)
        if (found.least[i] < known.least[i] - shaded - known.edge ||
            found.most[i] > known.most[i] + shaded + known.edge)
            return false;
    // The edge may double, or rise by 14 if that is more: from 4 to 18, from 30 to 60.
    return found.edge <= known.edge + std::max(edge, known.edge);
}

double CoverLetters::artBelowLines(const Part& part, const QRectF& place) const
{
    constexpr double usual = 1.2, air = 0.15; // a line's height, of its letters' size; what they leave free of it
    // Counted from the former height for either place, so that both are cut alike: 96 high at size
    // 40 is 96 / 48 = 2 lines. Of each, the middle 70% is looked at and the mean returned.
    const int lines = std::max(1, int(std::lround(part.former.height() / (usual * part.size))));
    const double height = place.height() / lines;
    double art = 0;
    for (int line = 0; line < lines; ++line)
        art += artIn({place.left(), place.top() + (line + air) * height, place.width(), (1 - 2 * air) * height}, m_page,
                     m_drawing.bare);
    return art / lines;
}
