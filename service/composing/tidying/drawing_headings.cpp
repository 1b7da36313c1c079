#include "service/composing/tidying/drawing.h"

#include "service/composing/objects.h"
#include "service/matching/measure.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

#include <QRegularExpression>

namespace
{

constexpr int longest = 44; // of a heading, in Latin letters
constexpr int longestUnderlined = 60;
constexpr double strongPanel = 1.5; // contrast to the ground

using Heading = Drawing::Heading;

class HeadingFinder
{
public:
    explicit HeadingFinder(const Drawing& drawing)
        : m_drawing(drawing)
    {
        for (const int shape : drawing.body)
            if (const SlideShape& one = drawing.at(shape);
                one.hasText() && one.kind == SlideShape::Kind::Text && !one.isHidden && !one.isPainted &&
                !drawing.inked.contains(shape) && !drawing.liesOnPanel(shape, strongPanel))
                m_texts += shape;
        // The headline, if nobody has found it.
        const auto isSmaller = [&](int a, int b) { return drawing.at(a).size() < drawing.at(b).size(); };
        if (const auto largest = std::max_element(m_texts.begin(), m_texts.end(), isSmaller);
            drawing.order.drawing.title.isEmpty() && largest != m_texts.end())
            m_texts.erase(largest);
    }

    // With all that look like them, by kinds, each of which stands for itself.
    QVector<QVector<Heading>> run() const
    {
        QVector<const SlideLine*> found;
        forEachLine([&](int shape, const SlideLine& line, const SlideLine* next) {
            if (isShort(line) &&
                (next ? standsOut(line, *next) : isAlone(shape) && (isUnderlined(line) || isAboveText(shape))))
                found += &line;
        });
        QVector<QVector<Heading>> kinds;
        int headings = 0;
        while (!found.isEmpty()) {
            const SlideLine& model = *found.first();
            const int all = found.size();
            found.erase(std::remove_if(found.begin(), found.end(), [&](auto one) { return areAlike(*one, model); }),
                        found.end());
            const QVector<Heading> kind = allLike(model);
            if (!kind.isEmpty() && 2 * (all - found.size()) > kind.size()) {
                kinds += kind;
                headings += kind.size();
            }
        }
        int lines = 0;
        forEachLine([&](int, const SlideLine&, const SlideLine*) { ++lines; });
        return 2 * headings <= lines || lines == 1 ? kinds : QVector<QVector<Heading>>();
    }

private:
    template<class Visit>
    void forEachLine(Visit visit) const
    {
        for (const int shape : m_texts) {
            const QVector<SlideLine>& lines = m_drawing.at(shape).lines;
            for (int line = 0; line < lines.size(); ++line)
                visit(shape, lines[line], line + 1 < lines.size() ? &lines[line + 1] : nullptr);
        }
    }

    // Empty when one of them is no heading, or is shown by a picture of its formula, which keeps its colour.
    QVector<Heading> allLike(const SlideLine& model) const
    {
        QVector<Heading> alike;
        bool isClear = true;
        forEachLine([&](int shape, const SlideLine& line, const SlideLine* next) {
            const bool hasFormula = is(m_drawing.at(shape).node, "mc:AlternateContent");
            if (areAlike(line, model) || (hasFormula && isUnderlined(line) && isUnderlined(model))) {
                isClear &= isShort(line) && !hasFormula && !(next && next->paragraph == line.paragraph);
                alike += {shape, line.paragraph};
            }
        });
        return isClear ? alike : QVector<Heading>();
    }

    bool isAlone(int shape) const { return m_drawing.at(shape).lines.size() == 1; }

    static bool areAlike(const SlideLine& one, const SlideLine& other)
    {
        return std::abs(one.size - other.size) < 0.5 && one.bold == other.bold && one.ink == other.ink &&
               isUnderlined(one) == isUnderlined(other);
    }

    static bool isShort(const SlideLine& line)
    {
        return widthOf(line.text) <= (isUnderlined(line) ? longestUnderlined : longest) && widthOf(line.text) > 2 &&
               line.mark == Mark::None && !line.followsBreak && line.text.contains(QRegularExpression("\\p{L}{2}"));
    }

    static bool isUnderlined(const SlideLine& line)
    {
        const pugi::xml_node letters = line.paragraph.child("a:r").child("a:rPr");
        return !QStringList{"", "none"}.contains(letters.attribute("u").value()) && !letters.child("a:hlinkClick");
    }

    static bool standsOut(const SlideLine& line, const SlideLine& next)
    {
        return line.paragraph != next.paragraph &&
               ((line.bold && !next.bold) || (widthOf(next.text) > 1.3 * widthOf(line.text) &&
                                              (line.size > 1.08 * next.size || isUnderlined(line) ||
                                               QString(":\uff1a").contains(line.text.trimmed().right(1)))));
    }

    // The nearest text below it is longer, and its letters are no larger.
    bool isAboveText(int shape) const
    {
        const SlideLine& line = m_drawing.at(shape).lines.first();
        const QRectF letters = m_drawing.letters[shape];
        if (letters.height() > 3 * line.size * m_drawing.growth * std::max(1.0, m_drawing.raised[shape]))
            return false;
        int below = -1;
        double nearest = 2.2 * letters.height();
        for (const int other : m_texts) {
            const QRectF box = m_drawing.letters[other];
            const double gap = box.top() - letters.bottom();
            const bool isBelow = std::min(box.right(), letters.right()) - std::max(box.left(), letters.left()) >
                                 0.5 * std::min(box.width(), letters.width());
            if (other != shape && isBelow && gap > -0.4 * letters.height() && gap < nearest &&
                box.center().y() > letters.center().y()) {
                nearest = gap;
                below = other;
            }
        }
        if (below < 0)
            return false;
        const SlideLine& next = m_drawing.at(below).lines.first();
        return line.size >= 0.98 * next.size && widthOf(m_drawing.at(below).text()) > 1.3 * widthOf(line.text) &&
               (line.size > 1.05 * next.size || (line.bold && !next.bold) || isUnderlined(line));
    }

    const Drawing& m_drawing;
    QVector<int> m_texts;
};

} // namespace

// In bold it takes no more lines.
static bool hasRoomForBold(const Drawing& drawing, const Heading& heading)
{
    constexpr double slack = 1.04;
    Measure measure;
    const double width = drawing.withoutInsets(heading.shape, drawing.boxes[heading.shape]).width();
    const SlideShape& shape = drawing.at(heading.shape);
    return std::all_of(shape.lines.begin(), shape.lines.end(), [&](const SlideLine& line) {
        if (line.paragraph != heading.paragraph || line.bold)
            return true;
        const double size = line.size * drawing.growth * drawing.raised[heading.shape];
        const auto linesAs = [&](bool bold) {
            return measure.of(line.text, {line.face, {}, bold}).linesIn(width / size / (bold ? slack : 1));
        };
        return linesAs(true) <= linesAs(false);
    });
}

bool Drawing::colourHeadings()
{
    constexpr int most = 12;
    struct Change {
        pugi::xml_node run;
        QString ink;
    };
    if (order.inks.speakByHues())
        return false;
    QVector<Change> changes;
    QVector<Heading> headings;
    const QColor headline = headlineInk();
    const auto isLighter = [](const QColor& one, const QColor& other) {
        return contrast(one, Qt::black) > contrast(other, Qt::black);
    };
    bool areUsers = false; // somebody has coloured some of them
    const auto take = [&](const Heading& heading, QVector<Change>& taken) {
        if (inked.contains(heading.shape) || order.unlike.contains(idOf(at(heading.shape).node)))
            return false;
        const Inheritance inherited(slide, at(heading.shape).node);
        const QColor bare = order.inks.groundOf(shownBox(heading.shape));
        const QColor within = groundWithin(content, body, heading.shape, order.inks.theme(), bare);
        const QColor& ground = within.isValid() ? within : bare;
        for (const pugi::xml_node run : descendants(heading.paragraph, "a:r")) {
            const QColor present = inherited.inkOf(run, order.inks.theme());
            const QString ink = order.inks.headingInk(headline, ground, present);
            areUsers |= !isPlain(present) || run.child("a:rPr").child("a:hlinkClick");
            if (ink.isEmpty() || contrast(present, ground) < unseen ||
                isLighter(present, ground) != isLighter(order.inks.theme().color(ink), ground))
                return false; // white would become black
            taken += {run, ink};
        }
        return true;
    };
    for (const QVector<Heading>& kind : HeadingFinder(*this).run())
        if (QVector<Change> taken;
            std::all_of(kind.begin(), kind.end(), [&](auto& heading) { return take(heading, taken); })) {
            changes += taken;
            headings += kind;
        }
    if (areUsers || headings.size() > most)
        return false;
    const bool canBeBold = std::all_of(headings.begin(), headings.end(),
                                       [&](const Heading& heading) { return hasRoomForBold(*this, heading); });
    for (const Change& change : qAsConst(changes)) {
        pugi::xml_node letters = lettersOf(change.run);
        setFill(letters, change.ink);
        letters.remove_attribute("u");
        if (canBeBold)
            set(letters, "b", 1);
    }
    coloured = headings;
    return !changes.isEmpty();
}

bool shows(const QImage& picture, const QColor& colour)
{
    constexpr double least = 0.0005; // of the slide
    constexpr int nearly = 24;
    int count = 0;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x) {
            const QRgb pixel = picture.pixel(x, y);
            count += std::abs(qRed(pixel) - colour.red()) + std::abs(qGreen(pixel) - colour.green()) +
                         std::abs(qBlue(pixel) - colour.blue()) <
                     nearly;
        }
    return count > least * picture.width() * picture.height();
}

bool Drawing::hasPlainInk(int text, const QColor& ground) const
{
    const Inheritance inherited(slide, at(text).node);
    const std::vector<pugi::xml_node> runs = descendants(textBodyOf(at(text).node), "a:r");
    return !runs.empty() && std::all_of(runs.begin(), runs.end(), [&](const pugi::xml_node& run) {
        const QColor present = inherited.inkOf(run, order.inks.theme());
        return isPlain(present) && contrast(present, ground) >= unseen && !run.child("a:rPr").child("a:hlinkClick");
    });
}

bool Drawing::hasOneInk(int text, const QColor& ink) const
{
    const Inheritance inherited(slide, at(text).node);
    const std::vector<pugi::xml_node> runs = descendants(textBodyOf(at(text).node), "a:r");
    return std::all_of(runs.begin(), runs.end(), [&](const pugi::xml_node& run) {
        return inherited.inkOf(run, order.inks.theme()) == ink && !run.child("a:rPr").child("a:hlinkClick");
    });
}

void Drawing::setInk(int text, const QString& ink)
{
    for (const pugi::xml_node& run : descendants(textBodyOf(at(text).node), "a:r"))
        setFill(lettersOf(run), ink);
}
