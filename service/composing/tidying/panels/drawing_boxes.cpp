#include "service/composing/tidying/drawing.h"

#include "service/composing/setting/objects.h"
#include "service/matching/fitting/measure.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

using Kind = SlideShape::Kind;

QColor outlineOf(const Theme& theme, const SlideShape& shape)
{
    const pugi::xml_node node = shownForm(shape.node);
    const QColor own = theme.fillIn(node.child("p:spPr").child("a:ln"));
    return own.isValid() ? own : theme.colorIn(node.child("p:style").child("a:lnRef"));
}

void fillShape(pugi::xml_node holder, const QString& ink)
{
    for (const char* fill : {"a:noFill", "a:solidFill", "a:gradFill", "a:pattFill"})
        holder.remove_child(fill);
    const pugi::xml_node made = appendMarkup(holder, "<a:solidFill>" + colorMarkup(ink) + "</a:solidFill>");
    const pugi::xml_node form = holder.child("a:prstGeom") ? holder.child("a:prstGeom") : holder.child("a:custGeom");
    if (form)
        holder.insert_move_after(made, form);
    else
        holder.prepend_move(made);
}

namespace
{

constexpr double pale = 2;             // contrast to the page
constexpr int orange = 36, green = 75; // hues; what is between them stays light
constexpr double tinted = 0.06;        // saturation: else it is white or grey

bool isTinted(const QColor& colour)
{
    return colour.hsvSaturationF() > tinted;
}

// Boxes of one colour get one full colour of the same hue.
class BoxFiller
{
public:
    explicit BoxFiller(Drawing& drawing)
        : m_drawing(drawing)
        , m_inks(drawing.order.inks)
        , m_theme(m_inks.theme())
    {
    }

    bool run()
    {
        constexpr int fewest = 3;
        if (!collect() || !choose())
            return false;
        int count = 0;
        for (const Colour& colour : qAsConst(m_colours))
            count += colour.fill.isEmpty() ? 0 : colour.boxes.size();
        if (count < fewest)
            return false;
        const bool areBold = std::all_of(m_colours.begin(), m_colours.end(), [&](const Colour& colour) {
            return colour.fill.isEmpty() ||
                   std::all_of(colour.boxes.begin(), colour.boxes.end(), [&](int box) { return hasRoomForBold(box); });
        });
        for (const Colour& colour : qAsConst(m_colours))
            if (!colour.fill.isEmpty())
                for (const int shape : colour.boxes + colour.others)
                    paint(shape, colour, areBold);
        if (m_colours.size() == 1)
            for (const int shape : qAsConst(m_drawing.body))
                if (m_drawing.isLine(shape) && isPlain(outlineOf(m_theme, m_drawing.at(shape))))
                    fillShape(outlineIn(lookOf(shape)), m_colours.first().fill);
        return true;
    }

private:
    struct Colour {
        QColor was, outline;
        QVector<int> boxes;  // with words
        QVector<int> others; // without
        QString fill, ink;   // empty where it stays
    };

    pugi::xml_node lookOf(int shape) const { return shownForm(m_drawing.at(shape).node).child("p:spPr"); }

    bool isDashed(int shape) const
    {
        const QString dash = lookOf(shape).child("a:ln").child("a:prstDash").attribute("val").as_string("solid");
        return dash != "solid";
    }

    // Other things than lines lie on it.
    bool holdsMore(int shape) const
    {
        return std::any_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int other) {
            return other > shape && m_drawing.isSeen(other) && !m_drawing.isLine(other) &&
                   shareIn(m_drawing.shownBox(other), m_drawing.boxes[shape]) > 0.5;
        });
    }

    bool collect()
    {
        constexpr int mostLetters = 70; // more is a text, which full colours make hard to read
        const QColor page = m_inks.groundOf(m_drawing.area);
        QVector<int> holders;
        for (const int shape : qAsConst(m_drawing.body)) {
            const SlideShape& one = m_drawing.at(shape);
            const pugi::xml_node look = lookOf(shape);
            if (one.kind != Kind::Text || !one.isPainted || one.isHidden || m_drawing.forgotten.contains(shape))
                continue;
            if (look.child("a:blipFill") || look.child("a:pattFill") || look.child("a:grpFill") || isDashed(shape))
                continue;
            if (holdsMore(shape)) {
                holders += shape;
                continue;
            }
            QColor fill = m_theme.fillOf(shownForm(one.node));
            if ((!fill.isValid() || fill.alpha() < 255) && m_drawing.showsThrough(shape))
                return false;
            fill = fill.isValid() ? over(fill, page) : page;
            if (one.hasText() &&
                (m_drawing.inked.contains(shape) || !hasInkOfAll(shape, fill) || widthOf(one.text()) > mostLetters ||
                 !holds(grown(m_drawing.boxes[shape], m_drawing.scale), m_drawing.letters[shape])))
                return false;
            const QColor outline = outlineOf(m_theme, one);
            auto found = std::find_if(m_colours.begin(), m_colours.end(), [&](const Colour& colour) {
                return colour.was == fill && colour.outline == outline;
            });
            if (found == m_colours.end())
                found = m_colours.insert(m_colours.end(), Colour{fill, outline, {}, {}, {}, {}});
            (one.hasText() ? found->boxes : found->others) += shape;
        }
        m_page = page;
        const auto isTwin = [&](int holder, int box) {
            const QSizeF one = m_drawing.boxes[holder].size(), other = m_drawing.boxes[box].size();
            return std::abs(one.width() - other.width()) < 0.2 * other.width() &&
                   std::abs(one.height() - other.height()) < 0.2 * other.height();
        };
        return std::none_of(holders.begin(), holders.end(), [&](int holder) {
            return std::any_of(m_colours.begin(), m_colours.end(), [&](const Colour& colour) {
                return std::any_of(colour.boxes.begin(), colour.boxes.end(),
                                   [&](int box) { return isTwin(holder, box); });
            });
        });
    }

    // Black or grey, or the same colour in all boxes.
    bool hasInkOfAll(int box, const QColor& fill)
    {
        if (!m_ink.isValid())
            m_ink = m_drawing.at(box).lines.first().ink;
        return m_drawing.hasPlainInk(box, fill) || m_drawing.hasOneInk(box, m_ink);
    }

    // Colours that somebody has chosen stay.
    bool choose()
    {
        const auto isChosen = [&](const Colour& colour) {
            return colour.was != m_page && (isTinted(colour.was) || contrast(colour.was, m_page) > pale);
        };
        if (std::any_of(m_colours.begin(), m_colours.end(), isChosen))
            return false;
        for (Colour& colour : m_colours) {
            const QColor& outline = colour.outline;
            if (colour.boxes.isEmpty() || !outline.isValid() || outline.alpha() == 0)
                continue;
            const bool isYellow = outline.hsvHue() > orange && outline.hsvHue() < green && isTinted(outline);
            const QString fill =
                isPlain(outline) ? m_inks.accentOn(m_page, m_drawing.headlineInk()) : strongOf(outline, isYellow);
            if (isYellow)
                std::tie(colour.fill, colour.ink) = std::pair(fill, QString("#000000"));
            else
                std::tie(colour.fill, colour.ink) =
                    std::pair(m_inks.readable(fill, Qt::white, contrastIn(colour.boxes)), QString("#FFFFFF"));
        }
        for (const Colour& one : qAsConst(m_colours))
            for (const Colour& other : qAsConst(m_colours))
                if (&one != &other && !one.fill.isEmpty() && areAlike(shownNow(one), shownNow(other)))
                    return false; // they say different things
        return std::none_of(m_colours.begin(), m_colours.end(), [&](auto& colour) { return swallowsLine(colour); });
    }

    // An arrow that begins on a box would be as long as what sticks out of that.
    bool swallowsLine(const Colour& colour) const
    {
        constexpr double inside = 2; // points
        return !colour.fill.isEmpty() && std::any_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int line) {
            const QColor own = outlineOf(m_theme, m_drawing.at(line));
            const bool takesFill = m_colours.size() == 1 && isPlain(own);
            if (!m_drawing.isLine(line) || !(takesFill || areAlike(own, shownNow(colour))))
                return false;
            const auto [from, to] = m_drawing.endsOf(line);
            return std::any_of(colour.boxes.begin(), colour.boxes.end(), [&, way = QLineF(from, to)](int box) {
                return gapBetween(grown(m_drawing.boxes[box], -inside * m_drawing.scale), way) == 0;
            });
        });
    }

    double contrastIn(const QVector<int>& boxes) const
    {
        double least = visibleContrast;
        for (const int box : boxes) {
            const double by = m_drawing.growth * m_drawing.raised[box] / m_drawing.scale;
            for (const SlideLine& line : m_drawing.at(box).lines)
                least = std::max(least, contrastFor(by * line.size, line.bold));
        }
        return least;
    }

    QColor shownNow(const Colour& colour) const
    {
        return colour.fill.isEmpty() ? colour.was : m_theme.color(colour.fill);
    }

    static bool areAlike(const QColor& one, const QColor& other)
    {
        return hueDistance(one, other) < 15 && contrast(one, other) < 1.4;
    }

    // One of the theme's, where it has that hue.
    QString strongOf(const QColor& colour, bool isYellow) const
    {
        constexpr int sameHue = 18;
        for (const char* accent : {"accent1", "accent2", "accent3", "accent4", "accent5", "accent6", "tx2"})
            if (const QColor own = m_theme.color(accent);
                own.hsvSaturationF() > 0.35 && hueDistance(own, colour) < sameHue)
                return accent;
        return QColor::fromHsv(std::max(0, colour.hsvHue()), isYellow ? 200 : 170, isYellow ? 245 : 190).name();
    }

    // In as many lines as now.
    bool hasRoomForBold(int box)
    {
        const SlideShape& one = m_drawing.at(box);
        const double by = m_drawing.raised[box];
        const double width = m_drawing.withoutInsets(box, m_drawing.boxes[box]).width();
        return std::all_of(one.lines.begin(), one.lines.end(), [&](const SlideLine& line) {
            const double free = 0.97 * width / (std::max(1.0, line.size) * by);
            const Measure::Text& bold = m_measure.of(line.text, {line.face, {}, true});
            return line.bold || (bold.widestWord() < free &&
                                 bold.linesIn(free) == m_measure.of(line.text, {line.face, {}, false}).linesIn(free));
        });
    }

    void paint(int shape, const Colour& colour, bool isBold)
    {
        const pugi::xml_node look = lookOf(shape);
        fillShape(look, colour.fill);
        if (!colour.outline.isValid() || isPlain(colour.outline))
            fillShape(outlineIn(look), colour.fill);
        if (!m_drawing.at(shape).hasText())
            return;
        m_drawing.setInk(shape, colour.ink);
        m_drawing.inked.insert(shape);
        for (const pugi::xml_node& run : descendants(textBodyOf(m_drawing.at(shape).node), "a:r"))
            if (isBold)
                set(lettersOf(run), "b", 1);
    }

    Drawing& m_drawing;
    Inks& m_inks;
    const Theme& m_theme;
    Measure m_measure;
    QColor m_page, m_ink;
    QVector<Colour> m_colours;
};

} // namespace

bool Drawing::fillBoxes()
{
    return !order.keepsPaper && !order.inks.theme().isDark() && !content.isDark() &&
           !order.inks.isStrange(order.inks.groundOf(shownArea())) && BoxFiller(*this).run();
}
