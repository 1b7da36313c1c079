#include "service/composing/tidying/drawing.h"

#include "service/composing/tables/tables.h"
#include "service/composing/tidying/calm_ground.h"
#include "service/composing/tidying/page_marks.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

namespace
{

using Kind = SlideShape::Kind;

constexpr double clearOfBand = 13;   // points, to what follows
constexpr double nearHeadline = 0.9; // of a line's height
constexpr double alike = 1.2;        // contrast

// Across the head of the page, below the headline's words.
class HeadBand
{
public:
    HeadBand(Drawing& drawing, int headline)
        : m_drawing(drawing)
        , m_headline(headline)
        , m_words(drawing.letters[headline])
        , m_line(m_words.height() / std::max(1, drawing.at(headline).lines.size()))
        , m_ground(paperOf(drawing.bare))
        , m_tab(findTab())
        , m_ornament(findOrnament())
    {
    }

    // Null where there is no place for one.
    QRectF find()
    {
        const Theme& theme = m_drawing.order.inks.theme();
        m_fill = m_tab.isNull() ? besideTable(accent()) : colourOfTab();
        m_ink = m_fill.isEmpty() || !isOnSlide(theme.color(m_fill)) ? QString() : inkOn(theme.color(m_fill));
        const double end = m_ink.isEmpty() ? 0 : this->end(theme.color(m_fill));
        if (end <= 0)
            return {};
        const QRectF& page = m_drawing.page;
        // With other ornaments that would be left below it.
        const double clear = std::max(end + clearOfBand * m_drawing.scale, m_words.bottom() + nearHeadline * m_line);
        const QRectF around = betweenBars({page.topLeft(), QPointF(page.right(), clear)});
        return around.isEmpty() ? QRectF() : QRectF(around.topLeft(), QPointF(around.right(), end));
    }

    const QString& fill() const { return m_fill; }
    const QString& ink() const { return m_ink; }

private:
    bool isOnPage(const QRectF& box) const { return grown(box, 0.1).intersects(m_drawing.page); } // also a line

    // In the deck's own colour. On light pages dark enough for white letters; tinted ones have a look of their own.
    QString accent() const
    {
        constexpr double visible = 1.5, tinted = 1.28; // contrast, to the page and to white
        constexpr int copper = 30;                     // hue; ochre and light wood turn muddy
        const Inks inks(m_drawing.order.inks.theme(), m_drawing.page.size(), m_drawing.bare);
        const QString accent = inks.accentOn(m_ground, m_drawing.headlineInk());
        const auto colour = [&](const QString& fill) { return inks.theme().color(fill); };
        if (!inks.isLight(m_ground))
            return contrast(colour(accent), m_ground) >= visible ? accent : QString();
        if (contrast(m_ground, Qt::white) > tinted)
            return {};
        if (contrast(colour(accent), Qt::white) >= readableContrast)
            return accent;
        if (accent.contains(' ') || (turnsBrown(colour(accent)) && colour(accent).hsvHue() > copper))
            return {};
        for (const char* shade : {" -25", " -50"})
            if (contrast(colour(accent + shade), Qt::white) >= readableContrast)
                return accent + shade;
        return {};
    }

    // Above others it would be one too many; greys go with all.
    bool isOnSlide(const QColor& colour) const
    {
        constexpr int width = 160;        // pixels
        constexpr int nearHue = 30;       // degrees
        constexpr double coloured = 0.15; // chroma
        constexpr double few = 0.002, least = 0.3;
        const QImage painted = m_drawing.order.users.picture.scaledToWidth(width, Qt::SmoothTransformation);
        int all = 0, same = 0;
        for (int y = 0; y < painted.height(); ++y)
            for (int x = 0; x < painted.width(); ++x)
                if (const QColor pixel = painted.pixelColor(x, y); chroma(pixel) > coloured) {
                    ++all;
                    same += hueDistance(pixel, colour) < nearHue;
                }
        return chroma(colour) < coloured || all <= few * painted.width() * painted.height() || same > least * all;
    }

    // White, or dark on yellow and the like; empty where neither can be read.
    QString inkOn(const QColor& fill) const
    {
        const Theme& theme = m_drawing.order.inks.theme();
        for (const char* ink : {theme.isDark() ? "tx1" : "bg1", theme.isDark() ? "bg1" : "tx1"})
            if (contrast(theme.color(ink), fill) >= readableContrast)
                return ink;
        return {};
    }

    // A small panel at the page's edge, in the headline's row. The band takes its place and its colour.
    QRectF findTab() const
    {
        constexpr double widest = 0.08; // of the page
        constexpr double highest = 2.5; // lines
        constexpr double level = 0.2;   // too
        const QRectF& page = m_drawing.page;
        const auto isOne = [&](const QRectF& box) {
            return isOnPage(box) && (box.left() <= page.left() + 1 || box.right() >= page.right() - 1) &&
                   box.width() < widest * page.width() && box.height() < highest * m_line &&
                   std::abs(box.center().y() - m_words.center().y()) < level * m_line && !box.intersects(m_words);
        };
        for (int shape = 0; shape < m_drawing.content.shapes.size(); ++shape)
            if (m_drawing.isSeen(shape) && !m_drawing.at(shape).hasText() && isOne(m_drawing.shownBox(shape)))
                return m_drawing.shownBox(shape);
        const QVector<QRectF>& marks = m_drawing.order.marks.all();
        const auto mark = std::find_if(marks.begin(), marks.end(), isOne);
        return mark == marks.end() ? QRectF() : *mark;
    }

    QString colourOfTab() const
    {
        constexpr double plain = 0.8;
        const QRectF seen = m_tab & m_drawing.page;
        return colourAt(seen.center(), seen, plain);
    }

    // Two colours that are nearly alike clash: then the band takes that of the table's head.
    QString besideTable(const QString& accent) const
    {
        constexpr double clearlyDarker = 1.3, mostly = 0.6, inCorner = 3; // contrast, share, points
        for (int shape = 0; shape < m_drawing.content.shapes.size() && !accent.isEmpty(); ++shape) {
            const pugi::xml_node row = tableOf(m_drawing.at(shape).node).child("a:tr");
            if (!row || !m_drawing.isSeen(shape))
                continue;
            QRectF head = m_drawing.at(shape).box;
            head.setHeight(row.attribute("h").as_double() / emuPerPoint);
            const double corner = inCorner * m_drawing.scale;
            const QString colour = colourAt(head.topLeft() + QPointF(corner, corner), head, mostly);
            const Theme& theme = m_drawing.order.inks.theme();
            if (!colour.isEmpty() && contrast(theme.color(colour), theme.color(accent)) < clearlyDarker &&
                contrast(theme.color(colour), m_ground) >= readableContrast)
                return colour;
        }
        return accent;
    }

    // What is seen there, by its name if it has one. Empty where it takes less of the area.
    QString colourAt(const QPointF& point, const QRectF& area, double least) const
    {
        const QImage& painted = m_drawing.order.users.picture;
        const QPoint pixel = transformBetween(m_drawing.page, painted.rect()).map(point).toPoint();
        if (!painted.rect().contains(pixel)) // beside the page
            return {};
        const QColor colour = painted.pixelColor(pixel);
        const QStringList names = m_drawing.order.inks.namesOf(colour);
        return shareOf(colour, area) < least ? QString() : names.isEmpty() ? colour.name() : names.first();
    }

    // Short rules, dots and the like, closely below the headline. Null where there are none.
    QRectF findOrnament() const
    {
        constexpr double thickest = 7; // points
        const double scale = m_drawing.scale;
        const auto isOne = [&](const QRectF& box) {
            return box.height() < thickest * scale && box.center().y() > m_words.bottom() - thickest * scale &&
                   box.top() < m_words.bottom() + nearHeadline * m_line && box.left() < m_words.right() &&
                   box.right() > m_words.left() - m_line;
        };
        QRectF ornament;
        for (int shape = 0; shape < m_drawing.content.shapes.size(); ++shape)
            if (const SlideShape& one = m_drawing.at(shape);
                m_drawing.isSeen(shape) && !one.hasText() && isOne(m_drawing.shownBox(shape)))
                ornament |= grown(m_drawing.shownBox(shape),
                                  m_drawing.isLine(shape) ? std::max(0.1, strokeOf(one.node) / 2) : 0.1);
        for (const QRectF& mark : m_drawing.order.marks.all())
            if (isOne(mark))
                ornament |= grown(mark, 0.1);
        return ornament;
    }

    // Where it leaves what follows as much air as that had. An ornament below the headline hangs on its edge, or goes
    // into it where it has the same colour. 0 where there is no place for one.
    double end(const QColor& fill) const
    {
        constexpr double least = 0.4;   // air around the words, of a line's height
        constexpr double lowest = 0.27; // of the page
        constexpr double ofHead = 24;   // points, to the head of a table
        const QRectF& page = m_drawing.page;
        double next = page.bottom();
        for (int shape = 0; shape < m_drawing.content.shapes.size(); ++shape) {
            const QRectF box = m_drawing.shownBox(shape);
            if (!m_drawing.isSeen(shape) || !isOnPage(box) || shape == m_headline ||
                m_drawing.order.drawing.grounds.contains(shape) || m_ornament.contains(grown(box, 0.05)) ||
                box == m_tab || isBeside(box))
                continue;
            const SlideShape& one = m_drawing.at(shape);
            const double top = box.top() - (one.kind == Kind::Table ? ofHead : clearOfBand) * m_drawing.scale;
            if (one.hasText() && !one.isPainted && box.left() < m_words.right() &&
                top < m_words.bottom() + least * m_line) // which belongs to it
                return 0;
            next = std::min(next, top);
        }
        double end = std::max({m_words.bottom(), page.top() + m_words.height() + 2 * least * m_line, m_tab.bottom()});
        if (!m_ornament.isNull()) {
            const double edge = endAtOrnament(fill);
            if (edge < end)
                return 0;
            end = edge;
        }
        return end > next || end > lowest * page.height() ? 0 : end;
    }

    // 0 where it would look like a mistake.
    double endAtOrnament(const QColor& fill) const
    {
        constexpr double mostly = 0.8;
        const double share = shareOf(fill, m_ornament);
        return share == 0 ? m_ornament.top() : share > mostly ? m_ornament.bottom() : 0;
    }

    // Of what is drawn there.
    double shareOf(const QColor& colour, const QRectF& area) const
    {
        const QImage& painted = m_drawing.order.users.picture;
        const QRect pixels =
            transformBetween(m_drawing.page, painted.rect()).mapRect(grown(area, m_drawing.scale)).toAlignedRect() &
            painted.rect();
        int same = 0, all = 0;
        for (int y = pixels.top(); y <= pixels.bottom(); ++y)
            for (int x = pixels.left(); x <= pixels.right(); ++x) {
                const QColor pixel = painted.pixelColor(x, y);
                const bool isArt = contrast(pixel, m_ground) > alike;
                all += isArt;
                same += isArt && contrast(pixel, colour) < alike;
            }
        return double(same) / std::max(1, all);
    }

    // Without the bars that run along the page's sides, and a number or logo of the slide in the upper right corner.
    // Null where other art reaches into it.
    QRectF betweenBars(const QRectF& head) const
    {
        constexpr double same = 2, beside = 10, soft = 3; // points
        constexpr double narrowest = 0.8;                 // of the page
        const double scale = m_drawing.scale, height = head.height();
        const QRectF& page = m_drawing.page;
        const QVector<QRectF> ornaments{m_tab, m_ornament};
        const CalmGround calm(m_drawing.withoutLetters(m_ground, ornaments), page);
        const auto between = [&](double top, double bottom, double around) {
            return calm.strip(top, bottom, around, 0);
        };
        const double middle = m_words.center().x();
        QRectF free = between(head.top(), head.bottom(), middle);
        const bool isAtLeft = free.left() <= page.left(), isAtRight = free.right() >= page.right();
        if (free.width() < narrowest * page.width() || (!isAtLeft && free.left() + beside * scale > m_words.left()))
            return {};
        for (const QRectF& other :
             {between(head.top(), head.top() + height / 3, middle), // bars begin at the page's top
              between(head.bottom(), head.bottom() + height, middle)}) {
            if (!(isAtLeft && isAtRight) && (std::abs(free.left() - other.left()) > same * scale ||
                                             std::abs(free.right() - other.right()) > same * scale))
                return {}; // before art in a corner it would look cut off
        }
        const double whole = free.right();
        for (int shape = 0; shape < m_drawing.content.shapes.size(); ++shape)
            if (const QRectF box = m_drawing.shownBox(shape); m_drawing.isSeen(shape) && isBeside(box))
                free.setRight(std::min(free.right(), endBefore(box.left(), box.right())));
        const QRectF inner = free.adjusted(soft * scale, 0, -soft * scale, 0);
        const bool hasRoom = free.right() == whole || free.right() > m_words.right() + m_line;
        return hasRoom && m_drawing.isEvenBelowLetters(inner, m_ground, ornaments) ? free : QRectF();
    }

    // What stands between these, in the corner, has as much air at both sides.
    double endBefore(double left, double right) const
    {
        constexpr double least = 14, most = 32; // points
        return left - std::clamp(m_drawing.page.right() - right, least * m_drawing.scale, most * m_drawing.scale);
    }

    // A number or logo of the slide, in the headline's row.
    bool isBeside(const QRectF& box) const
    {
        constexpr double highest = 2, farthest = 0.85; // lines; of the page's width
        return isOnPage(box) && box.left() > std::max(m_words.right() + m_line, farthest * m_drawing.page.width()) &&
               box.height() < highest * m_line && box.center().y() < m_words.bottom();
    }

    Drawing& m_drawing;
    const int m_headline;
    const QRectF m_words;
    const double m_line; // height
    const QColor m_ground;
    const QRectF m_tab;
    const QRectF m_ornament;
    QString m_fill, m_ink;
};

} // namespace

bool isHeadBand(const SlideShape& shape)
{
    return shape.unitType == "i" && QString(identityOf(shape.node).attribute("name").value()).startsWith("Band ");
}

bool Drawing::setHeadBand()
{
    const Passages& title = order.drawing.title;
    const int headline = title.isEmpty() ? -1 : title.first().parts.first().shape;
    if (std::any_of(content.shapes.begin(), content.shapes.end(), isHeadBand) || bare.isNull() || headline < 0 ||
        keepsHeadline || !panel.isEmpty() || !shown.isEmpty() || !isPlainText(headline) ||
        !(hasPlainInk(headline, order.inks.groundOf(letters[headline])) || hasOneInk(headline, headlineInk())))
        return false;
    HeadBand band(*this, headline);
    const QRectF place = band.find();
    if (place.isEmpty())
        return false;
    const double up = letters[headline].center().y() - place.center().y(); // its words stand in the middle
    boxes[headline].translate(0, -up);
    setBox(at(headline).node, boxes[headline]);
    letters[headline].translate(0, -up);
    addPanel(place, lookOfPanel(band.fill()), "Band");
    setInk(headline, band.ink());
    return true;
}
