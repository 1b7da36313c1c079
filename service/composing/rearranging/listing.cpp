#include "service/composing/rearranging/rearranger.h"

#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/listings.h"

namespace
{

// In points, on a slide of the usual size.
constexpr double beside = 18, leastBeside = 12;
constexpr double padding = 14, leastPadding = 7;
constexpr double apart = 12, leastApart = 5; // panels and other lines
constexpr const char* panelFill = "tx1 15";

// What stands between blank lines or lines of another kind.
struct Block {
    int first = 0, last = 0; // paragraphs
    bool isListing = false;
    QRectF lines; // where they stand on the user's slide
};

class ListingSetter : private Rearranger
{
public:
    ListingSetter(Drawing& drawing, Heights& heights)
        : Rearranger(drawing, heights)
    {
    }

    bool run()
    {
        if (m_drawing.bare.isNull() || m_drawing.order.caution >= keepsPlaces || !find() || !isOnCalmPaper())
            return false;
        takeRoom();
        double by = 0, share = 0; // the largest letters, and with them the most air
        for (const double tried : {0.0, 0.3, 0.6, 1.0, 1.5, 2.0})
            if (const double found = raisedWith(tried); found >= std::max(least, nearly * by)) {
                by = std::max(by, found);
                share = tried;
            }
        if (by == 0)
            return false;
        set(raisedWith(share), share);
        return true;
    }

private:
    static constexpr double least = 1, most = 1.6; // letters, against the user's
    static constexpr double nearly = 0.93;

    // Panels begin below the headline, and may reach around the lines where the page is bare.
    void takeRoom()
    {
        constexpr double near = 0.04; // of the page's width
        const Passages& title = m_drawing.order.drawing.title;
        const double width = m_drawing.page.width();
        m_room = m_drawing.room;
        const QRectF around = m_lines.adjusted(-leastBeside * m_scale, 0, (leastBeside + 2) * m_scale, 0);
        const auto reachTo = [&](double left, double right) {
            const QRectF wider(left, m_room.top(), right - left, m_room.height());
            if (m_drawing.isEvenIn(wider, m_drawing.order.inks.groundOf(wider)))
                m_room = wider;
        };
        if (!title.isEmpty())
            if (const double left = lettersOf(title.first().parts.first().shape).left();
                std::abs(left - m_room.left()) < near * width)
                reachTo(left, m_room.right());
        reachTo(std::min(m_room.left(), around.left()),
                std::min(std::max(m_room.right(), around.right()), (1 - near / 2) * width));
    }

    bool find()
    {
        for (const int shape : qAsConst(m_drawing.body)) {
            if (at(shape).isHidden || (!m_drawing.isSeen(shape) && at(shape).kind != SlideShape::Kind::Group))
                continue;
            if (m_text >= 0 || !m_drawing.isPlainText(shape))
                return false;
            m_text = shape;
        }
        if (m_text < 0 || entersLater(m_text) || m_drawing.liesOnPanel(m_text))
            return false;
        const QVector<QRectF> places = placesOfParagraphs(m_drawing.order.users.lines.value(idOf(at(m_text).node)));
        const QVector<bool> belong = linesOfListings(at(m_text));
        const auto paragraphs = textBodyOf(at(m_text).node).children("a:p");
        m_paragraphs = {paragraphs.begin(), paragraphs.end()};
        if (belong.isEmpty() || places.size() > int(m_paragraphs.size()))
            return false;
        const Inheritance inherited(m_drawing.slide, at(m_text).node);
        for (int i = 0; i < places.size(); ++i) {
            if (places[i].isEmpty())
                continue;
            if (QString(inherited.ofParagraph(m_paragraphs[i], "algn").as_string("l")) != "l")
                return false;
            bool isListing = false;
            for (int line = 0; line < belong.size(); ++line)
                isListing |= at(m_text).lines[line].paragraph == m_paragraphs[i] && belong[line];
            if (m_blocks.isEmpty() || m_blocks.last().isListing != isListing)
                m_blocks += Block{i, i, isListing, {}};
            m_blocks.last().last = i;
            m_blocks.last().lines |= places[i];
            m_lines |= places[i];
        }
        return !m_blocks.isEmpty();
    }

    bool isOnCalmPaper() const
    {
        const Inks& inks = m_drawing.order.inks;
        const QColor ground = inks.groundOf(m_drawing.room);
        const QColor panel = inks.theme().color(panelFill);
        return !m_drawing.room.isEmpty() && inks.isLight(ground) && isPlain(panel) && contrast(panel, Qt::white) > 9;
    }

    // More room than the lines have between them by themselves.
    double addedBefore(int block, double by, double share) const
    {
        if (block == 0)
            return m_blocks[block].isListing ? paddingAt(share) : 0;
        const double own = (m_blocks[block].lines.top() - m_blocks[block - 1].lines.bottom()) * by;
        return std::max(0.0, paddingAt(share) + mix(leastApart, apart, share) - own);
    }

    double paddingAt(double share) const { return mix(leastPadding, padding, share); }
    double mix(double low, double high, double share) const { return (low + share * (high - low)) * m_scale; }

    double heightAt(double by, double share) const
    {
        double height = m_lines.height() * by + (m_blocks.last().isListing ? paddingAt(share) : 0);
        for (int block = 0; block < m_blocks.size(); ++block)
            height += addedBefore(block, by, share);
        return height;
    }

    double raisedWith(double share) const
    {
        constexpr double spare = 0.985; // lines that fill their frame exactly would break
        const QRectF& room = m_room;
        const double side = mix(leastBeside, beside, share);
        const Passages& title = m_drawing.order.drawing.title;
        const double headline = title.isEmpty() ? 0 : at(title.first().parts.first().shape).size();
        double by = std::min(most, spare * (room.width() - 2 * side) / m_lines.width());
        if (headline > 0)
            by = std::min(by, std::max(1.0, headline / at(m_text).size()));
        while (by >= least && heightAt(by, share) > room.height())
            by -= 0.01;
        return by;
    }

    void addSpaceAbove(int paragraph, double points) const
    {
        const Inheritance inherited(m_drawing.slide, at(m_text).node);
        pugi::xml_node former = m_paragraphs[paragraph - 1];
        pugi::xml_node own = former.child("a:pPr") ? former.child("a:pPr") : former.prepend_child("a:pPr");
        const double all = inherited.spaceBelow(former) + points;
        own.remove_child("a:spcAft");
        putInOrder(
            appendMarkup(own, QString("<a:spcAft><a:spcPts val=\"%1\"/></a:spcAft>").arg(std::lround(all * 100))));
    }

    void set(double by, double share)
    {
        const QRectF room = m_room;
        const double side = mix(leastBeside, beside, share), pad = paddingAt(share);
        const double height = heightAt(by, share);
        const TidyingOrder& order = m_drawing.order;
        if (!order.lines && order.needsLines)
            *order.needsLines = true; // to see where they really stand
        const QVector<QRectF> places =
            order.lines ? placesOfParagraphs(order.lines->value(idOf(at(m_text).node))) : QVector<QRectF>();
        double added = 0;
        const double top = room.top();
        for (int i = 0; i < m_blocks.size(); ++i) {
            const Block& block = m_blocks[i];
            const double more = addedBefore(i, by, share);
            added += more;
            if (i > 0 && more > 0)
                addSpaceAbove(block.first, more / by); // it grows along with the letters
            if (!block.isListing)
                continue;
            const double from = top + added + (block.lines.top() - m_lines.top()) * by;
            QRectF lines(room.left(), from, room.width(), block.lines.height() * by);
            if (places.size() > block.last) {
                QRectF seen;
                for (int paragraph = block.first; paragraph <= block.last; ++paragraph)
                    seen |= places[paragraph];
                lines = {room.left(), seen.top(), room.width(), seen.height()};
            }
            const QRectF panel = lines.adjusted(0, -pad, 0, pad);
            m_drawing.addBelow("Card", panel, lookOfPanel(panelFill));
            ink(block);
        }
        // The frame's first line stands where the user's did in his.
        const double above = m_blocks.first().isListing ? pad : 0;
        const QRectF inner(room.left() + side, top + above, room.width() - 2 * side + 2, height);
        const QRectF frame = m_drawing.withoutInsets(m_text, m_drawing.boxes[m_text]), &box = m_drawing.boxes[m_text];
        m_drawing.boxes[m_text] = inner.adjusted(box.left() - frame.left(), box.top() - frame.top(),
                                                 box.right() - frame.right(), box.bottom() - frame.bottom());
        m_drawing.letters[m_text] = {inner.topLeft(), QSizeF(m_lines.width() * by, height)};
        m_drawing.raised[m_text] = by;
        m_drawing.parted.insert(m_text);
        m_drawing.inked.insert(m_text);
        m_drawing.keepsHeadline = true;
        pugi::xml_node body = textBodyOf(at(m_text).node).child("a:bodyPr");
        ::set(body, "anchor", "t");
        m_heights[idOf(at(m_text).node)] = height + pad;
    }

    // Most of its letters become white; what had another colour still has, or gets one of its own.
    void ink(const Block& block) const
    {
        const Theme& theme = m_drawing.order.inks.theme();
        const QColor ground = theme.color(panelFill);
        const Inheritance inherited(m_drawing.slide, at(m_text).node);
        QHash<QRgb, int> letters;
        const auto runsOfBlock = [&](auto take) {
            for (int i = block.first; i <= block.last; ++i)
                for (const char* part : {"a:r", "a:fld"})
                    for (const pugi::xml_node run : m_paragraphs[i].children(part))
                        take(run, inherited.inkOf(run, theme));
        };
        runsOfBlock([&](const pugi::xml_node& run, const QColor& own) { letters[own.rgb()] += textOfRun(run).size(); });
        QRgb usual = 0;
        for (auto ink = letters.begin(); ink != letters.end(); ++ink)
            if (*ink > letters.value(usual))
                usual = ink.key();
        const QString white = theme.isDark() ? "tx1" : "bg1";
        const QColor accent = theme.color(m_drawing.order.inks.accentOn(Qt::white));
        runsOfBlock([&](const pugi::xml_node& run, const QColor& own) {
            pugi::xml_node look = ::lettersOf(run);
            if (look.child("a:highlight"))
                return;
            const QColor other = isPlain(own) ? accent : own;
            setFill(look, own.rgb() == usual ? white : shadeFor(other, ground, 7).name());
            if (pugi::xml_node link = look.child("a:hlinkClick"))
                showInOwnInk(link);
        });
    }

    int m_text = -1;
    QRectF m_room;
    QRectF m_lines;
    QVector<Block> m_blocks;
    std::vector<pugi::xml_node> m_paragraphs;
};

} // namespace

bool Drawing::layListing(Heights& heights)
{
    return ListingSetter(*this, heights).run();
}
