/*
 * Gathers what a slide shows from its layout and master, and tells how words and pictures on the
 * slide lie to it. The constructor sorts plain shapes into pictures, panels and texts once, and
 * the questions then only read these lists. Those about words compare a former place with a new
 * one, so that what was tight before isn't held against the new place.
 */
#include "service/composing/tidying/page_marks.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"

namespace
{

constexpr double rounding = 1, thin = 10; // points

bool isPlain(const pugi::xml_node& shape, const QRectF& page)
{
    // Something that covers nine tenths of the page or more is a ground, not a mark on it.
    constexpr double wholePage = 0.9;
    return !placeholderOf(shape) && !identityOf(shape).attribute("hidden").as_bool() &&
           frameOf(shape).attribute("rot").as_int() == 0 && shareIn(page, boxOf(shape)) < wholePage;
}

bool isPanel(const pugi::xml_node& shape)
{
    const pugi::xml_node properties = shape.child("p:spPr");
    const QString form = properties.child("a:prstGeom").attribute("prst").value();
    // Connectors count without a fill, but a plain shape in the form of a line needs a fill or a
    // solid stroke of its own.
    return QStringList{"rect", "roundRect", "line", "straightConnector1"}.contains(form) &&
           (is(shape, "p:cxnSp") || properties.child("a:solidFill") || properties.child("a:gradFill") ||
            (form == "line" && properties.child("a:ln").child("a:solidFill")));
}

// A line's frame has no height, or no width.
QRectF seenBox(const pugi::xml_node& shape)
{
    const QRectF box = boxOf(shape);
    // A level line with a stroke of 2 has a height of 0 and becomes 2 high, so that it has an
    // area.
    return box.isEmpty() ? grown(box, strokeOf(shape) / 2) : box;
}

// From one end of the words to that of a panel, at the side where they had it.
struct Air {
    double former, now;
    bool isKept(double least, double by) const
    {
        // The words must have been on this side, or at most a point over. With 20 before, a least
        // of 12 and by 0.7, more than 12 * 0.7 - 1 = 7.4 has to be left; with only 5 before, 2.5
        // will do.
        return former > -rounding && now > std::min(former, least) * by - rounding;
    }
};

} // namespace

double strokeOf(const pugi::xml_node& line)
{
    constexpr int usual = 9525;
    // Without a width of its own a line has 9525 / 12700 = 0.75 points.
    return line.child("p:spPr").child("a:ln").attribute("w").as_double(usual) / emuPerPoint;
}

PageMarks::PageMarks(const SlideFile& slide)
{
    QString above = slide.slide();
    for (const QString& page : {slide.layout(), slide.master()}) {
        // Each page's flag governs what lies above it: the slide's hides layout and master both,
        // the layout's only the master. The exchange hands on the page just read for the next
        // round.
        if (!slide.root(std::exchange(above, page)).attribute("showMasterSp").as_bool(true))
            break;
        for (const pugi::xml_node shape : shapesIn(slide.root(page).child("p:cSld").child("p:spTree"))) {
            if (!isPlain(shape, {{}, slide.size()}))
                continue;
            m_all += seenBox(shape);
            // A panel with words in it counts as a panel only. These lists keep the bare boxes, so
            // a line may have no height or width here.
            if (is(shape, "p:pic") || isPanel(shape))
                (is(shape, "p:pic") ? m_pictures : m_panels) += boxOf(shape);
            else if (!descendants(textBodyOf(shape), "a:r").empty())
                m_texts += boxOf(shape);
        }
    }
}

QVector<QRectF> PageMarks::lines() const
{
    QVector<QRectF> lines;
    std::copy_if(m_panels.begin(), m_panels.end(), std::back_inserter(lines),
                 [](const QRectF& panel) { return panel.height() <= thin; });
    return lines;
}

QVector<QRectF> PageMarks::uprights() const
{
    QVector<QRectF> lines;
    // What is thin both ways belongs to lines() alone.
    std::copy_if(m_panels.begin(), m_panels.end(), std::back_inserter(lines),
                 [](const QRectF& panel) { return panel.width() <= thin && panel.height() > thin; });
    return lines;
}

bool PageMarks::cut(const PaintedLines& words) const
{
    const auto isCut = [&](const PaintedLine& line) {
        return !line.text.trimmed().isEmpty() && std::any_of(m_panels.begin(), m_panels.end(), [&](const QRectF& mark) {
            // Qt finds no intersection with a box that has no width, so the mark is grown a
            // little. The words' box shrinks by a point, so that mere touching is no cut.
            return mark.width() <= thin && mark.height() > thin &&
                   grown(line.box, -rounding).intersects(grown(mark, 0.1));
        });
    };
    return std::any_of(words.begin(), words.end(),
                       [&](auto& text) { return std::any_of(text.begin(), text.end(), isCut); });
}

bool PageMarks::leaveAir(const QRectF& former, const QRectF& now, double size, double by) const
{
    constexpr double mostly = 0.8;
    constexpr double hardly = 0.7; // nearer to lines, as larger letters have more air of their own
    constexpr double enough = 0.6; // of the size of the letters
    const auto leavesAir = [&](const QRectF& panel) {
        const double least = enough * size, wider = std::min(panel.width(), panel.height()) <= thin ? hardly : by;
        const Air above{panel.top() - former.bottom(), panel.top() - now.bottom()};
        const Air below{former.top() - panel.bottom(), now.top() - panel.bottom()};
        const Air before{panel.left() - former.right(), panel.left() - now.right()};
        const Air behind{former.left() - panel.right(), now.left() - panel.right()};
        // For words not mostly inside the panel, one side with enough air will do, and words that
        // overlapped it before are let through.
        if (shareIn(former, panel) <= mostly)
            return former.intersects(panel) || above.isKept(least, wider) || below.isKept(least, wider) ||
                   before.isKept(least, 1) || behind.isKept(least, 1);
        const Air top{former.top() - panel.top(), now.top() - panel.top()};
        const Air bottom{panel.bottom() - former.bottom(), panel.bottom() - now.bottom()};
        // Inside a panel, top and bottom both count, unless the words already stuck out there.
        return (top.former < 0 || top.isKept(size, by)) && (bottom.former < 0 || bottom.isKept(size, by)) &&
               now.right() < std::max(panel.right(), former.right());
    };
    return withinLines(former, now, size) == now && std::all_of(m_panels.begin(), m_panels.end(), leavesAir);
}

QRectF PageMarks::withinLines(const QRectF& words, QRectF place, double size) const
{
    constexpr double near = 1.5, slightly = 0.3; // of the size
    for (const QRectF& line : m_panels) {
        // Below zero when words and line overlap in height, otherwise the distance between them.
        const double gap = std::max(line.top() - words.bottom(), words.top() - line.bottom());
        if (line.height() > thin || gap < -size || gap > near * size || words.left() < line.left() - rounding ||
            words.right() > line.right() + slightly * size)
            continue;
        // With a line from 100 to 400 and words of size 20 from 110 to 300, 10 points above it, a
        // place from 80 to 450 becomes 99 to 401.
        place.setLeft(std::max(place.left(), line.left() - rounding));
        place.setRight(std::min(place.right(), std::max(words.right(), line.right() + rounding)));
    }
    return place;
}

bool PageMarks::beginAt(double left) const
{
    constexpr double nearly = 3; // points: letters have some air of their own
    const auto beginsThere = [&](const QRectF& box) { return std::abs(box.left() - left) < nearly; };
    return std::any_of(m_panels.begin(), m_panels.end(), beginsThere) ||
           std::any_of(m_pictures.begin(), m_pictures.end(), beginsThere);
}

bool PageMarks::frame(const QRectF& picture) const
{
    constexpr double filled = 0.8;
    return std::any_of(m_all.begin(), m_all.end(), [&](const QRectF& frame) {
        // The picture has to fill most of the frame: in one of 100 by 100, a picture of 92 by 92
        // fills 85 % and counts, one of 88 by 88 fills 77 % and doesn't.
        return frame.contains(picture) && shareIn(frame, picture) > filled;
    });
}
