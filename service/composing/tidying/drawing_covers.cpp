#include "service/composing/tidying/drawing.h"

#include "service/composing/objects.h"
#include "service/composing/tidying/calm_ground.h"
#include "service/matching/measure.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/points.h"

#include <array>
#include <numeric>

namespace
{

using Kind = SlideShape::Kind;

// In points, on a slide of the usual size.
constexpr double titleInOneLine = 60;
constexpr double titleInTwo = 50;
constexpr double titleOfSection = 48;
constexpr double leastInOneLine = 34;
constexpr double goodSubtitle = 28;
constexpr double goodNames = 20;
constexpr double sideMargin = 56;
constexpr double besideArt = 14;
constexpr double leastShare = 0.45; // of the page's width, for a band
constexpr double leastBetweenArt = 0.8;
constexpr double leastHeight = 0.38;
constexpr double wholePage = 0.9;

constexpr double nearlyAsLarge = 0.95; // nobody sees a difference
constexpr double ofTitle = 0.6;        // other letters, where the user has them no larger
constexpr double leastBand = 0.3;      // of the page's height, so that sections of one deck come out alike
constexpr double clear = 1.5;          // contrast of a panel to its ground

// Blanks and blank lines before and after the words, which only moved them.
void dropBlankEnds(pugi::xml_node text)
{
    const auto isBlank = [](const pugi::xml_node& run) { return textOfRun(run).trimmed().isEmpty(); };
    for (const bool atEnd : {false, true})
        for (;;) {
            pugi::xml_node paragraph = atEnd ? text.last_child() : text.child("a:p");
            const std::vector<pugi::xml_node> runs = runsOf(paragraph);
            if (!runs.empty() && !isBlank(atEnd ? runs.back() : runs.front())) {
                pugi::xml_node words = (atEnd ? runs.back() : runs.front()).child("a:t");
                QString kept = words.text().get();
                while (!kept.isEmpty() && kept.at(atEnd ? kept.size() - 1 : 0).isSpace())
                    kept.remove(atEnd ? kept.size() - 1 : 0, 1);
                words.text().set(kept.toUtf8().constData());
                break;
            }
            if (!runs.empty())
                paragraph.remove_child(atEnd ? runs.back() : runs.front());
            else if (text.child("a:p") != text.last_child())
                text.remove_child(paragraph);
            else
                break;
        }
}

// Blanks that move a line to where it looked well until now.
void dropIndents(pugi::xml_node text)
{
    for (const pugi::xml_node paragraph : text.children("a:p"))
        for (const pugi::xml_node run : runsOf(paragraph)) {
            QString words = textOfRun(run);
            while (!words.isEmpty() && words.front().isSpace())
                words.remove(0, 1);
            if (qstrcmp(run.name(), "a:r") != 0)
                break;
            run.child("a:t").text().set(words.toUtf8().constData());
            if (!words.isEmpty())
                break;
        }
}

// Yellow and orange get muddy when they are made darker.
bool goesWithBlack(const QColor& colour)
{
    return colour.hsvHue() >= 20 && colour.hsvHue() < 75 && contrast(colour, Qt::black) > 7;
}

bool areOfOneHue(const QColor& one, const QColor& other)
{
    constexpr int near = 30;
    const int apart = std::abs(one.hsvHue() - other.hsvHue());
    return std::min(apart, 360 - apart) < near;
}

// Of drawings in many shades; invalid where there is hardly any.
QColor mostSeenColour(const QImage& art)
{
    constexpr int hues = 12;
    constexpr double least = 0.01; // of the page
    std::array<int, hues> counts{};
    std::array<QColor, hues> strongest;
    const auto strength = [](const QColor& colour) { return colour.hsvSaturationF() * colour.valueF(); };
    for (int y = 0; y < art.height(); ++y)
        for (int x = 0; x < art.width(); ++x)
            if (const QColor colour = art.pixelColor(x, y); strength(colour) > 0.3) {
                const int hue = colour.hsvHue() * hues / 360;
                ++counts[hue];
                if (!strongest[hue].isValid() || strength(colour) > strength(strongest[hue]))
                    strongest[hue] = colour;
            }
    const auto most = std::max_element(counts.begin(), counts.end());
    return *most > least * art.width() * art.height() ? strongest[most - counts.begin()] : QColor();
}

struct Colours {
    QString panel;
    QString ink;
};

// One of the cover's texts, on its way to its new place.
struct Words {
    int shape = 0;
    double fit = 1;    // what is shown, against what is told: programs shrink texts to their frames
    double size = 0;   // the user's, of its largest letters
    double wide = 1;   // letters, against what is measured: some fonts are replaced, some letters are spaced
    double spread = 1; // the same for lines, with the spaces between paragraphs
    double by = 1;     // larger than the user has it
    double height = 0;
    int rows = 1; // that the user has
};

struct Band {
    QRectF box;
    int texts = 0; // so many of the first stand on it
    double score = 0;
    QVector<Words> words;
    QRectF place; // for the words, if not all of the box
    double margin = 1;
    int added = 0; // lines of the title
};

class CoverSetter
{
public:
    CoverSetter(Drawing& drawing, Heights& heights)
        : m_drawing(drawing)
        , m_heights(heights)
        , m_scale(drawing.scale)
        , m_page(drawing.page)
        , m_ground(drawing.bare, drawing.page)
    {
    }

    bool run(bool isEmptyPage)
    {
        if (!collect())
            return false;
        return isEmptyPage ? fill() : layBand();
    }

    bool layBand()
    {
        const QRectF title = m_drawing.letters[m_words[m_title].shape];
        m_isPhoto |= !m_ground.isCalmIn(title);
        if (!m_isPhoto && m_ground.heightAround(title) < leastHeight * m_page.height())
            return false; // it has a band
        const QRectF around = m_ground.strip(title.top(), title.bottom(), title.center().x(), 0);
        const bool isAnchored = around.left() < 1 || around.right() > m_page.width() - 1;
        if (!m_isPhoto && around.width() < (isAnchored ? leastShare : leastBetweenArt) * m_page.width())
            return false; // it stands in a drawing
        Band best = bestBand();
        m_margin = best.margin;
        if (best.score <= 0)
            return false;
        // There may be more room than was needed.
        m_words = best.words;
        if (setSizes(columnIn(best.box).width()) && heightOf(0, best.texts) + 32 * m_scale < best.box.height())
            best.words = m_words;
        return paint(best);
    }

    Band bestBand()
    {
        Band best;
        for (const double margin : {1.0, 0.75, 0.5}) {
            if (best.score > 0 && best.added <= 0)
                break;
            m_margin = margin;
            for (const double share : {1.0, 0.85, 0.7, leastShare})
                for (const int inBand : {m_isPhoto ? int(m_words.size()) : inBandAtFirst(), int(m_words.size())})
                    for (const double least : {leastBand, 0.0})
                        findBand(share * m_page.width(), inBand, least * m_page.height(), best);
        }
        return best;
    }

    // Where other things stand on the page, only the title gets a band, and all keep their places.
    bool markTitle()
    {
        m_words.clear();
        m_badge.clear();
        QVector<QRectF> others;
        for (int shape = 0; shape < m_drawing.content.shapes.size(); ++shape) {
            const SlideShape& one = at(shape);
            if (!m_drawing.isSeen(shape) || m_rules.contains(shape) || shareIn(m_page, one.box) > wholePage)
                continue;
            if (one.hasText() && m_drawing.body.contains(shape) && !isNumeral(one.text()))
                m_words += {.shape = shape, .size = one.size()};
            others += m_drawing.shownBox(shape);
        }
        const auto isSmaller = [](const Words& one, const Words& other) { return one.size < other.size; };
        m_title = std::max_element(m_words.begin(), m_words.end(), isSmaller) - m_words.begin();
        if (m_words.isEmpty())
            return false;
        constexpr double ofOneTitle = 0.75; // the size of its parts
        for (int i = 0; i < m_words.size(); ++i)
            if (i != m_title && m_words[i].size > ofOneTitle * m_words[m_title].size)
                return false;
        m_words = {m_words[m_title]};
        m_title = 0;
        Words& title = m_words.first();
        if (!isPlainText(title.shape) || m_drawing.liesOnPanel(title.shape) || hasUnseenWords())
            return false;
        calibrate(title);
        findAxis();
        m_isPhoto |= !m_ground.isCalmIn(m_drawing.letters[title.shape]);
        if (!m_isPhoto && m_ground.heightAround(m_drawing.letters[title.shape]) < leastHeight * m_page.height())
            return false;
        const QRectF letters = m_drawing.letters[title.shape];
        others.removeOne(m_drawing.shownBox(title.shape));
        double above = 0, below = m_page.bottom();
        for (const QRectF& other : qAsConst(others)) {
            if (other.top() < letters.bottom() && other.bottom() > letters.top())
                return false;
            (other.top() < letters.top() ? above : below) =
                other.top() < letters.top() ? std::max(above, other.bottom()) : std::min(below, other.top());
        }
        const double most = 28 * m_scale, least = 10 * m_scale, clearance = 4 * m_scale;
        // Below zero the title has to take fewer lines than it does.
        for (double padding = most; padding >= -0.25 * letters.height(); padding -= 3 * m_scale) {
            const double top = std::max(above + clearance, letters.top() - padding);
            const double bottom = std::min(below - clearance, letters.bottom() + std::max(padding, least));
            if (bottom - top < 2 * least)
                return false;
            const QRectF strip = stripAt(top, bottom);
            const bool isAnchored = strip.left() < 1 || strip.right() > m_page.width() - 1;
            if (strip.width() < (isAnchored ? leastShare : leastBetweenArt) * m_page.width() ||
                !setSizes(columnIn(strip).width()))
                continue;
            while (title.by > 1 && title.height > strip.height() - 2 * least) {
                title.by = std::max(1.0, title.by - 0.04);
                title.height = heightOf(title, columnIn(strip).width(), title.by);
            }
            if (title.height <= strip.height() - 2 * least)
                return paint({strip, 1, 1, m_words});
        }
        return false;
    }

    // Among drawings that somebody has put on the slide the words stand on a panel, as far as the page is calm: from
    // its top to its foot, or else on a band.
    bool setBesideArt()
    {
        m_words.clear();
        m_badge.clear();
        m_kept.clear();
        m_rules.clear();
        findRules();
        findLabels();
        for (const int shape : qAsConst(m_drawing.body)) {
            if (!m_drawing.isSeen(shape) || m_rules.contains(shape) || m_labels.contains(m_drawing.topOf(shape)) ||
                isGround(shape) || !at(shape).hasText())
                continue;
            if (isNumeral(at(shape).text())) {
                if (!m_ground.isCalmIn(m_drawing.letters[shape]))
                    return false; // it stands on something that is a part of the page
                continue;
            }
            if (!isPlainText(shape))
                return false;
            m_words += {.shape = shape, .size = at(shape).size()};
        }
        if (m_words.isEmpty() || hasUnseenWords())
            return false;
        orderWords();
        findAxis();
        m_art = withoutWords();
        m_ground = CalmGround(m_art, m_page);
        m_isPhoto = false;
        if (fillFrame())
            return true;
        QRectF letters;
        for (const Words& words : qAsConst(m_words))
            letters |= m_drawing.letters[words.shape];
        for (const int label : qAsConst(m_labels)) // between the words; the panel takes its place
            if (!at(label).hasText() && grown(letters, 4 * m_scale).contains(at(label).box.center()) &&
                at(label).box.height() < 5 * m_scale)
                m_rules += label;
        m_labels.erase(std::remove_if(m_labels.begin(), m_labels.end(), [&](int one) { return m_rules.contains(one); }),
                       m_labels.end());
        if (!isPlain(colourOf(m_art, letters)) || std::any_of(m_labels.begin(), m_labels.end(), [&](int label) {
                const QRectF box = m_drawing.shownBox(label);
                return box.top() < letters.bottom() && box.bottom() > letters.top();
            }))
            return false;
        if (!m_ground.isCalmIn(m_drawing.letters[m_words[m_title].shape]))
            return false;
        if (fillSide())
            return true;
        m_kept = m_labels;
        return layBand();
    }

    // With the widest margins that cost no line; else of all that fit.
    bool fitsInto(const QRectF& box, double height)
    {
        for (const bool keepsLines : {true, false})
            for (m_margin = 1; m_margin > 0.25; m_margin -= 0.1) {
                const double width = columnIn(box).width();
                const auto isBroken = [&](const Words& words) {
                    return rowsIn(words, width, words.by) > at(words.shape).lines.size();
                };
                if (setSizes(width) && heightOf(0, m_words.size()) <= height &&
                    !(keepsLines && std::any_of(m_words.begin(), m_words.end(), isBroken)))
                    return true;
            }
        return false;
    }

    // The one that somebody has drawn around the words.
    bool fillFrame()
    {
        constexpr double least = 0.06, most = 0.6; // of the page
        constexpr double highest = 0.84;           // words, in the frame
        for (const int frame : qAsConst(m_drawing.body)) {
            const SlideShape& one = at(frame);
            const double share = areaOf(one.box) / areaOf(m_page);
            const auto isWithin = [&](const Words& words) { return one.box.contains(m_drawing.letters[words.shape]); };
            if (one.kind != Kind::Text || one.hasText() || one.group >= 0 || one.rotation != 0 || share < least ||
                share > most || !std::all_of(m_words.begin(), m_words.end(), isWithin) ||
                !one.node.child("p:spPr").child("a:noFill"))
                continue;
            return fitsInto(one.box, highest * one.box.height()) && paint({one.box, int(m_words.size()), 1, m_words});
        }
        return false;
    }

    bool fillSide()
    {
        constexpr double narrowest = 0.3, widest = 0.8; // of the page's width
        const QRectF title = m_drawing.letters[m_words[m_title].shape];
        const QRectF side = m_ground.strip(0, m_page.height(), title.center().x(), besideArt * m_scale);
        const bool isAtEdge = side.left() < 1 || side.right() > m_page.width() - 1;
        if (!isAtEdge || side.width() < narrowest * m_page.width() || side.width() > widest * m_page.width())
            return false;
        QRectF place = side.adjusted(0, 0.08 * side.height(), 0, -0.08 * side.height());
        QRectF letters;
        for (const Words& words : qAsConst(m_words))
            letters |= m_drawing.letters[words.shape];
        const double gap = 16 * m_scale;
        double move = 0; // of the labels
        for (const int label : qAsConst(m_labels)) {
            const QRectF box = m_drawing.shownBox(label);
            if (!box.intersects(side))
                continue;
            if (box.width() + 2 * gap > side.width())
                return false;
            move = std::clamp(move, side.left() + gap - box.left(), side.right() - gap - box.right());
            if (box.center().y() < letters.center().y())
                place.setTop(std::max(place.top(), box.bottom() + gap));
            else
                place.setBottom(std::min(place.bottom(), box.top() - gap));
        }
        if (!fitsInto(side, place.height()) || !paint({side, int(m_words.size()), 1, m_words, place}))
            return false;
        for (const int label : qAsConst(m_labels))
            if (m_drawing.shownBox(label).intersects(side))
                m_drawing.place(label, m_drawing.boxes[label].translated(move, 0));
        return true;
    }

    // Small panels, the words on them, and other small things that are drawn: they keep their places.
    void findLabels()
    {
        constexpr double largest = 0.08; // of the page
        QRectF words;
        for (const int shape : qAsConst(m_drawing.body))
            words |= at(shape).hasText() && !at(shape).isHidden ? m_drawing.letters[shape] : QRectF();
        const auto isAboveOrBelow = [&](const QRectF& box) {
            const double nearly = 2 * m_scale;
            return box.left() > words.left() - nearly && box.right() < words.right() + nearly;
        };
        const auto hasWordsOn = [&](int panel) {
            return std::any_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int shape) {
                return shape != panel && at(shape).hasText() &&
                       at(panel).box.contains(m_drawing.letters[shape].center());
            });
        };
        for (int shape = 0; shape < m_drawing.content.shapes.size(); ++shape) {
            const SlideShape& one = at(shape);
            const bool isDrawn =
                one.kind == Kind::Group || ((one.kind == Kind::Text || one.kind == Kind::Line) && one.isPainted);
            if (one.group < 0 && isDrawn && !one.isHidden && !m_rules.contains(shape) &&
                areaOf(one.box) < largest * areaOf(m_page) &&
                (m_drawing.content.hasWords(shape) || hasWordsOn(shape) || isAboveOrBelow(one.box)))
                m_labels += shape;
        }
        const QVector<int> panels = m_labels;
        for (const int shape : qAsConst(m_drawing.body))
            if (at(shape).group < 0 && at(shape).hasText() && !panels.contains(shape) &&
                std::any_of(panels.begin(), panels.end(),
                            [&](int panel) { return at(panel).box.contains(m_drawing.letters[shape].center()); }))
                m_labels += shape;
    }

    // The user's slide, where what surrounds the words and labels goes on behind them.
    QImage withoutWords() const
    {
        constexpr int margin = 3; // pixels
        QImage art = m_drawing.order.users.picture.scaled(m_drawing.bare.size(), Qt::IgnoreAspectRatio,
                                                          Qt::SmoothTransformation);
        const QTransform toPixels = transformBetween(m_page, art.rect());
        QVector<QRectF> boxes;
        for (const Words& words : m_words)
            boxes += m_drawing.letters[words.shape];
        for (const int shape : m_rules + m_labels)
            boxes += m_drawing.shownBox(shape);
        for (const QRectF& box : qAsConst(boxes)) {
            const QRect pixels =
                toPixels.mapRect(box).toAlignedRect().adjusted(-margin, -margin, margin, margin) & art.rect();
            for (int y = pixels.top(); y <= pixels.bottom(); ++y) {
                const int before = pixels.left() - 1, after = pixels.right() + 1;
                const QColor left = art.pixelColor(before < 0 ? std::min(after, art.width() - 1) : before, y);
                const QColor right = after < art.width() ? art.pixelColor(after, y) : left;
                for (int x = pixels.left(); x <= pixels.right(); ++x) {
                    const double share = double(x - before) / (after - before);
                    art.setPixelColor(x, y,
                                      QColor::fromRgbF(left.redF() + share * (right.redF() - left.redF()),
                                                       left.greenF() + share * (right.greenF() - left.greenF()),
                                                       left.blueF() + share * (right.blueF() - left.blueF())));
                }
            }
        }
        return art;
    }

    // The last shape that lies on all of the page; -1 for none.
    int lastGround() const
    {
        int last = -1;
        for (const int shape : qAsConst(m_drawing.body))
            last = isGround(shape) ? m_drawing.topOf(shape) : last;
        return last;
    }
    // The lowest of what stands on the panel, where there are other things on the slide; -1 elsewhere.
    int lowestOnPanel() const
    {
        int lowest = -1;
        for (int shape = 0; shape < m_drawing.content.shapes.size() && lowest < 0 && !m_art.isNull(); ++shape)
            if (at(shape).group < 0 && !at(shape).isHidden && m_drawing.boxes[shape].intersects(m_panel) &&
                (m_labels.contains(shape) ||
                 std::any_of(m_words.begin(), m_words.end(), [&](auto& words) { return words.shape == shape; })))
                lowest = shape;
        return lowest;
    }
    const QVector<int>& rules() const { return m_rules; }
    QRectF panel() const { return m_panel; }
    const QString& colour() const { return m_colours.panel; }
    const QString& ink() const { return m_colours.ink; }

private:
    const SlideShape& at(int shape) const { return m_drawing.at(shape); }

    // False when something else than plain words stands there.
    bool collect()
    {
        findBadge();
        findRules();
        for (const int shape : qAsConst(m_drawing.body)) {
            const SlideShape& one = at(shape);
            if (isGround(shape)) {
                m_isPhoto = true;
                continue;
            }
            if (m_badge.contains(shape) || m_rules.contains(shape) || one.isHidden ||
                (one.kind == Kind::Text && !one.hasText() && !one.isPainted))
                continue;
            if (!isPlainText(shape))
                return false;
            m_words += {.shape = shape, .size = one.size()};
        }
        if (hasUnseenWords())
            return false;
        orderWords();
        if (m_words.isEmpty() ||
            std::any_of(m_words.begin(), m_words.end(), [&](auto& words) { return isNumeral(at(words.shape).text()); }))
            return false; // a number stands on something that is a part of the page
        const int title = m_words[m_title].shape;
        for (int i = m_words.size() - 1; i >= 0; --i)
            if (m_words[i].shape != title && standsByArt(m_words[i].shape))
                m_kept += m_words.takeAt(i).shape;
        m_title = std::find_if(m_words.begin(), m_words.end(), [&](auto& words) { return words.shape == title; }) -
                  m_words.begin();
        findAxis();
        return true;
    }

    void orderWords()
    {
        std::stable_sort(m_words.begin(), m_words.end(), [&](const Words& one, const Words& other) {
            return m_drawing.letters[one.shape].top() < m_drawing.letters[other.shape].top();
        });
        for (Words& words : m_words)
            calibrate(words);
        const auto isSmaller = [](const Words& one, const Words& other) { return one.size < other.size; };
        m_title = std::max_element(m_words.begin(), m_words.end(), isSmaller) - m_words.begin();
    }

    // Words that stand out by a colour of their own.
    bool hasEmphasis(int text) const
    {
        const QVector<SlideLine>& lines = at(text).lines;
        return std::any_of(lines.begin(), lines.end(), [&](const SlideLine& line) {
            return line.ink != lines.first().ink && !(isPlain(line.ink) && isPlain(lines.first().ink));
        });
    }

    // Somebody has put them out of sight.
    bool hasUnseenWords() const
    {
        return !m_isPhoto && std::any_of(m_words.begin(), m_words.end(), [&](const Words& words) {
            const Inheritance inherited(m_drawing.slide, at(words.shape).node);
            const QColor ground = m_drawing.order.inks.groundOf(m_drawing.letters[words.shape]);
            const std::vector<pugi::xml_node> runs = descendants(textBodyOf(at(words.shape).node), "a:r");
            return std::any_of(runs.begin(), runs.end(), [&](const pugi::xml_node& run) {
                return contrast(inherited.inkOf(run, m_drawing.order.inks.theme()), ground) < unseen;
            });
        });
    }

    // What lies on all of the page, below the words.
    bool isGround(int shape) const
    {
        return !at(shape).hasText() && m_drawing.isSeen(shape) && shareIn(m_page, at(shape).box) > wholePage;
    }

    // It belongs to a logo or sign, beside which it stays.
    bool standsByArt(int shape) const
    {
        const double near = 26 * m_scale;
        const QRectF letters = m_drawing.letters[shape];
        const QRectF left(letters.left() - near, letters.top(), near, letters.height());
        return m_ground.isCalmIn(letters) &&
               (m_ground.hasSignIn(left) || m_ground.hasSignIn(left.translated(letters.width() + near, 0)));
    }

    bool isPlainText(int shape) const
    {
        const SlideShape& one = at(shape);
        const Inheritance inherited(m_drawing.slide, one.node);
        return one.kind == Kind::Text && one.hasText() && !one.isPainted && one.group < 0 && one.rotation == 0 &&
               !is(one.node, "mc:AlternateContent") && // formulas
               QStringList{"", "horz"}.contains(inherited.ofFrame("vert").value()) && !linkOf(one.node) &&
               descendants(one.node, "a:hlinkClick").empty() &&
               std::none_of(one.lines.begin(), one.lines.end(), [](auto& line) { return line.mark != Mark::None; });
    }

    void findRules()
    {
        int title = -1;
        for (const int shape : qAsConst(m_drawing.body))
            if (at(shape).hasText() && !isNumeral(at(shape).text()) &&
                (title < 0 || at(shape).size() > at(title).size()))
                title = shape;
        for (const int shape : qAsConst(m_drawing.body))
            if (title >= 0 && at(shape).group < 0 && isRule(shape, title))
                m_rules += shape;
    }

    // A line that the user has drawn below the title, or through it; the band takes its place.
    bool isRule(int shape, int title) const
    {
        const double thin = 5 * m_scale, near = 22 * m_scale;
        const QRectF box = at(shape).box, letters = m_drawing.letters[title];
        return !at(shape).hasText() && !linkOf(at(shape).node) && box.height() < thin && box.width() > 4 * thin &&
               box.width() < 1.4 * letters.width() && box.center().y() > letters.center().y() - near &&
               box.center().y() < letters.bottom() + near && box.left() < letters.right() &&
               box.right() > letters.left();
    }

    // The number of a section, and the shape that it stands on.
    void findBadge()
    {
        constexpr double largest = 0.5; // of the page's height
        const auto isFree = [&](int shape) {
            return at(shape).group < 0 && at(shape).rotation == 0 &&
                   (at(shape).kind == Kind::Text || at(shape).kind == Kind::Picture) && !at(shape).isHidden;
        };
        for (const int number : qAsConst(m_drawing.body)) {
            if (!isFree(number) || !isNumeral(at(number).text()))
                continue;
            for (const int shape : qAsConst(m_drawing.body))
                if (isFree(shape) && (at(shape).isPainted || at(shape).kind == Kind::Picture) &&
                    (shape == number || !at(shape).hasText()) && at(shape).box.height() < largest * m_page.height() &&
                    at(shape).box.contains(m_drawing.letters[number].center()))
                    m_badge = shape == number ? QVector<int>{number} : QVector<int>{shape, number};
        }
    }

    // Round, where it is nearly so.
    QSizeF sizeOfBadge() const
    {
        constexpr double nearly = 1.15;
        if (m_badge.isEmpty())
            return {0, 0};
        const QSizeF size = at(m_badge.first()).box.size();
        const double larger = std::max(size.width(), size.height());
        return larger < nearly * std::min(size.width(), size.height()) ? QSizeF(larger, larger) : size;
    }

    double heightOfBadge() const { return m_badge.isEmpty() ? 0 : sizeOfBadge().height() + 16 * m_scale; }

    void placeBadge(const QRectF& band)
    {
        if (m_badge.isEmpty())
            return;
        QRectF box(QPointF(), sizeOfBadge());
        box.moveCenter({band.center().x(), band.top() - heightOfBadge() + box.height() / 2});
        for (const int shape : qAsConst(m_badge)) {
            m_drawing.boxes[shape] = m_drawing.letters[shape] = box;
            if (at(shape).hasText())
                m_drawing.raised[shape] = setFrame(shape, "ctr", "ctr");
        }
    }

    void calibrate(Words& words)
    {
        const QRectF& letters = m_drawing.letters[words.shape];
        const double width = 1.01 * std::max(m_drawing.withoutInsets(words.shape, m_drawing.boxes[words.shape]).width(),
                                             letters.width());
        const QVector<SlideLine>& lines = at(words.shape).lines;
        const Inheritance inherited(m_drawing.slide, at(words.shape).node);
        const auto textOf = [&](const SlideLine& line) {
            QString text = line.text;
            while (!text.isEmpty() && text.back().isSpace())
                text.chop(1);
            return m_measure.of(text, {line.face, {}, line.bold});
        };
        const auto heightOf = [&](const SlideLine& line) {
            return line.size * textOf(line).lineHeight * inherited.spacingOf(line.paragraph);
        };
        constexpr double usual = 1.2; // of what is shown to what is measured
        const double unbroken = std::accumulate(lines.begin(), lines.end(), 0.0,
                                                [&](double height, auto& line) { return height + heightOf(line); });
        const bool isUnbroken = letters.height() < usual * unbroken * (lines.size() + 0.6) / lines.size();
        const auto heightAt = [&](double fit) {
            double height = 0;
            for (const SlideLine& line : lines)
                height += (isUnbroken ? 1 : textOf(line).linesIn(width / line.size / fit)) * fit * heightOf(line);
            return height;
        };
        const auto widestAt = [&](double fit) {
            double widest = 0;
            for (const SlideLine& line : lines)
                widest = std::max(widest, textOf(line).width() * line.size * fit);
            return widest;
        };
        constexpr double leastFit = 0.4, nearlyAll = 0.85, nearly = 1.12;
        while (hasFittedLetters(words.shape) && words.fit > leastFit &&
               usual * heightAt(words.fit) > nearly * letters.height() &&
               widestAt(words.fit) > nearly * letters.width())
            words.fit -= 0.02;
        if (words.fit > nearlyAll) // some letters are only set closely
            words.fit = 1;
        const double widest = widestAt(words.fit);
        if (widest > 0 && (isUnbroken || widest < width))
            words.wide = std::clamp(letters.width() / widest, 0.75, 1.3);
        words.spread = std::clamp(letters.height() / std::max(1.0, heightAt(words.fit)), 0.8,
                                  hasBlankEnd(words.shape) ? 1.2 : 2.2);
        words.rows = 0;
        for (const SlideLine& line : lines)
            words.rows += isUnbroken ? 1 : textOf(line).linesIn(width / line.size / words.fit / words.wide);
        constexpr double highest = 1.35; // lines, by the size of their letters
        words.rows =
            std::max(words.rows, int(letters.height() / std::max(1.0, highest * words.size * words.fit) + 0.5));
        words.size *= words.fit;
    }

    bool hasBlankEnd(int shape) const
    {
        const pugi::xml_node text = textBodyOf(at(shape).node);
        const std::vector<pugi::xml_node> first = runsOf(text.child("a:p")), last = runsOf(text.last_child());
        return first.empty() || last.empty() || textOfRun(first.front()).trimmed().isEmpty() ||
               textOfRun(last.back()).trimmed().isEmpty();
    }

    bool hasFittedLetters(int shape) const
    {
        const pugi::xml_node frame = textBodyOf(at(shape).node).child("a:bodyPr");
        return frame.child("a:normAutofit") ||
               (!at(shape).placeholder.isEmpty() && !frame.child("a:spAutoFit") && !frame.child("a:noAutofit"));
    }

    void findAxis()
    {
        constexpr double nearMiddle = 0.04, atSide = 0.16; // of the page's width
        const QRectF title = m_drawing.letters[m_words[m_title].shape];
        const double width = m_page.width();
        if (m_badge.isEmpty() && std::abs(title.center().x() - width / 2) > nearMiddle * width)
            m_align = title.left() < atSide * width ? "l" : title.right() > (1 - atSide) * width ? "r" : "ctr";
    }

    // What stands above the title, and a line or two below it; names and dates don't.
    int inBandAtFirst() const
    {
        const int next = m_title + 1;
        const auto isOneLine = [&](int words) { return at(m_words[words].shape).lines.size() == 1; };
        const bool hasEqual = next + 1 < m_words.size() && isOneLine(next + 1) &&
                              std::abs(m_words[next].size - m_words[next + 1].size) < 0.5;
        return next < m_words.size() && isOneLine(next) && !hasEqual ? next + 1 : next;
    }

    bool isTitle(const Words& words) const { return words.shape == m_words[m_title].shape; }

    const Measure::Text& measured(const Words& words, const SlideLine& line)
    {
        return m_measure.of(line.text.trimmed(), {line.face, {}, isTitle(words) || line.bold});
    }

    double sizeOf(const Words& words, const SlideLine& line, double by) const
    {
        constexpr double spare = 1.03;
        return std::max(1.0, line.size) * words.fit * by * words.wide * spare * m_drawing.order.caution;
    }

    int rowsIn(const Words& words, double width, double by)
    {
        int rows = 0;
        for (const SlideLine& line : at(words.shape).lines)
            rows += measured(words, line).linesIn(width / sizeOf(words, line, by));
        return rows;
    }

    double heightOf(const Words& words, double width, double by)
    {
        const Inheritance inherited(m_drawing.slide, at(words.shape).node);
        double height = 0;
        for (const SlideLine& line : at(words.shape).lines)
            height += measured(words, line).linesIn(width / sizeOf(words, line, by)) * line.size * words.fit * by *
                      measured(words, line).lineHeight * inherited.spacingOf(line.paragraph);
        return height * words.spread;
    }

    double widthOf(const Words& words, double width)
    {
        double widest = 0;
        for (const SlideLine& line : at(words.shape).lines)
            widest = std::max(widest, measured(words, line).width() * sizeOf(words, line, words.by));
        return std::min(width, widest);
    }

    bool breaksWord(const Words& words, double width, double by)
    {
        const QVector<SlideLine>& lines = at(words.shape).lines;
        return std::any_of(lines.begin(), lines.end(), [&](const SlideLine& line) {
            return measured(words, line).widestWord() * sizeOf(words, line, by) > width;
        });
    }

    // False when it would be smaller than the user has it.
    bool setSizes(double width)
    {
        Words& title = m_words[m_title];
        const int lines = at(title.shape).lines.size();
        const auto largest = [&](double from, int rows) {
            for (double size = std::max(from * m_scale, title.size); size >= title.size; size -= 1)
                if (rowsIn(title, width, size / title.size) <= rows && !breaksWord(title, width, size / title.size))
                    return size;
            return 0.0;
        };
        const bool isSection = m_drawing.order.drawing.type == "sectionTitle"; // others of the deck look alike
        double size = largest(isSection ? titleOfSection : titleInOneLine, lines);
        const auto fits = [&](double by) {
            return rowsIn(title, width, by) <= title.rows && !breaksWord(title, width, by);
        };
        if (size < leastInOneLine * m_scale)
            size = std::max(size, largest(isSection ? titleOfSection : titleInTwo, lines + 1));
        if (size == 0)
            size = largest(0, std::max(3, lines + 1));
        if (size <= title.size && !fits(1) && fits(nearlyAsLarge))
            size = nearlyAsLarge * title.size;
        if (size == 0)
            return false;
        title.by = size / title.size;
        title.height = heightOf(title, width, title.by);
        for (Words& words : m_words) {
            if (isTitle(words))
                continue;
            const bool isNear = &words - m_words.data() < inBandAtFirst();
            const double wanted = std::min(ofTitle * size, (isNear ? goodSubtitle : goodNames) * m_scale);
            words.by = std::max(1.0, wanted / std::max(1.0, words.size));
            while (words.by > 1 && rowsIn(words, width, words.by) > at(words.shape).lines.size())
                words.by = std::max(1.0, words.by - 0.05);
            if (rowsIn(words, width, 1) > at(words.shape).lines.size() && words.size > goodNames * m_scale &&
                rowsIn(words, width, nearlyAsLarge) <= at(words.shape).lines.size())
                words.by = nearlyAsLarge;
            if (breaksWord(words, width, words.by))
                return false;
            words.height = heightOf(words, width, words.by);
        }
        return true;
    }

    double gapAfter(int words) const
    {
        return (words < m_title    ? 0.05
                : words == m_title ? 0.2
                                   : 0.35) *
               std::min(m_words[words].size * m_words[words].by, 40 * m_scale);
    }

    double heightOf(int first, int last) const
    {
        double height = 0;
        for (int i = first; i < last; ++i)
            height += m_words[i].height + (i + 1 < last ? gapAfter(i) : 0);
        return height;
    }

    double marginIn(const QRectF& band) const
    {
        return (band.width() < m_page.width() - 1 ? 0.6 : 1) * m_margin * sideMargin * m_scale;
    }

    QRectF stripAt(double top, double bottom) const
    {
        const QRectF title = m_drawing.letters[m_words[m_title].shape];
        return m_isPhoto ? QRectF(0, top, m_page.width(), bottom - top)
                         : m_ground.strip(top, bottom, title.center().x(), besideArt * m_scale);
    }

    void findBand(double width, int inBand, double least, Band& best)
    {
        constexpr double highestOnPhoto = 0.6;
        constexpr double lowest = 0.95, highest = 0.06; // of the page's height
        const double padding = (least > 0 ? 24 : 16) * m_scale, height = m_page.height();
        const double column = columnIn({0, 0, width, 1}).width();
        if (!setSizes(column))
            return;
        const double band = std::max(heightOf(0, inBand) + 2 * padding, least);
        const double names = inBand < m_words.size() ? heightOf(inBand, m_words.size()) + padding : 0;
        double widest = 0;
        for (int i = inBand; i < m_words.size(); ++i)
            widest = std::max(widest, widthOf(m_words[i], column));
        if (m_isPhoto && band > highestOnPhoto * height)
            return;
        const double badge = heightOfBadge();
        const double ideal = 0.5 * (height - badge - band - names) + badge;
        const int added = rowsIn(m_words[m_title], column, m_words[m_title].by) - m_words[m_title].rows;
        for (double by = -0.3 * height; by < 0.3 * height; by += 4 * m_scale) {
            const double top = ideal + by;
            if (top - badge < highest * height || top + band + names > lowest * height)
                continue;
            const double room = 8 * m_scale;
            const QRectF strip = stripAt(top - room, top + band + room).adjusted(0, room, 0, -room);
            const QRectF used(0, top, m_page.width(), band + names);
            const double title = m_drawing.letters[m_words[m_title].shape].center().y();
            if (std::any_of(m_kept.begin(), m_kept.end(), [&](int kept) {
                    const QRectF box = m_drawing.shownBox(kept);
                    return box.intersects(used) || (box.center().y() < title) != (box.center().y() < used.center().y());
                }))
                continue;
            const bool isAnchored = strip.left() < 1 || strip.right() > m_page.width() - 1;
            const double score = strip.width() / m_page.width() - 2 * std::abs(by) / height + (isAnchored ? 0.1 : 0) +
                                 (inBand < m_words.size() ? 0.1 : 0) + (least > 0 ? 0.1 : 0) -
                                 0.1 * std::max(0, added) - 0.1 * (1 - m_margin);
            if (strip.width() < width - 2 * besideArt * m_scale - 1 || score <= best.score)
                continue;
            QRectF below(columnIn(strip).left(), strip.bottom(), widest, names);
            if (m_align != QLatin1String("l"))
                below.moveRight(columnIn(strip).right());
            if (m_align == QLatin1String("ctr"))
                below.moveLeft(strip.center().x() - widest / 2);
            if (names == 0 || m_ground.isCalmIn(below))
                best = {strip, inBand, score, m_words, {}, m_margin, added};
        }
    }

    QRectF columnIn(const QRectF& band) const { return band.adjusted(marginIn(band), 0, -marginIn(band), 0); }

    // On an empty page the accent takes all of it.
    bool fill()
    {
        return setSizes(m_page.width() - 2 * sideMargin * m_scale) &&
               heightOf(0, m_words.size()) < 0.86 * m_page.height() && paint({m_page, int(m_words.size()), 1, m_words});
    }

    // On a photo one of its own tones is best.
    std::optional<Colours> coloursOn(const QColor& ground, const QColor& headline) const
    {
        const Inks& inks = m_drawing.order.inks;
        const Theme& theme = inks.theme();
        const QString dark = theme.isDark() ? "bg1" : "tx1", light = theme.isDark() ? "tx1" : "bg1";
        QStringList wanted{inks.accentOn(ground, headline), inks.accentOn(ground)};
        QColor ofOrnaments = m_art.isNull() ? inks.ofOrnaments() : Inks(theme, m_page.size(), m_art).ofOrnaments();
        if (!m_art.isNull() && !ofOrnaments.isValid())
            ofOrnaments = mostSeenColour(m_art);
        const QString shown = isPlain(headline) && ofOrnaments.isValid() ? ofOrnaments.name() : QString();
        if (!shown.isEmpty())
            wanted.prepend(shown);
        for (int accent = 1; accent <= 6; ++accent)
            wanted += "accent" + QString::number(accent);
        if (m_isPhoto && isPlain(headline))
            wanted.clear();
        for (const QString& accent : qAsConst(wanted)) {
            const bool isLight = goesWithBlack(theme.color(accent));
            const QString panel = isLight ? accent : inks.readable(accent, Qt::white);
            const QColor colour = theme.color(panel);
            if (isPlain(colour) || contrast(colour, ground) < clear ||
                (!isPlain(ground) && !areOfOneHue(colour, ground) && !shows(m_drawing.bare, colour)))
                continue;
            const QString ink = isLight ? dark : light;
            return Colours{panel, contrast(theme.color(ink), colour) >= readableContrast - 0.1 ? ink
                                  : isLight                                                    ? "#000000"
                                                                                               : "#FFFFFF"};
        }
        // A tone of the ground goes with any: a deeper one, or on dark ones a lighter one.
        const double toWhite = contrast(ground, Qt::white);
        const QColor tone = toWhite > 10
                                ? shadeFor(ground, ground, 2)
                                : shadeFor(ground, Qt::white, std::max(readableContrast, 1.1 * clear * toWhite));
        return contrast(tone, ground) < clear ? std::nullopt : std::optional(Colours{tone.name(), "#FFFFFF"});
    }

    QColor colourOf(const QImage& shown, const QRectF& area) const
    {
        const QRect pixels = transformBetween(m_page, shown.rect()).mapRect(area).toAlignedRect() & shown.rect();
        return shown.copy(pixels).scaled(1, 1, Qt::IgnoreAspectRatio, Qt::SmoothTransformation).pixelColor(0, 0);
    }

    bool paint(const Band& found)
    {
        m_words = found.words;
        if (hasEmphasis(m_words[m_title].shape))
            return false;
        const QRectF band = found.box;
        const int inBand = found.texts;
        const QColor ground = !m_art.isNull() ? colourOf(m_art, band)
                              : m_isPhoto     ? colourOf(m_drawing.order.users.picture, band)
                                              : m_drawing.order.inks.groundOf(band);
        const std::optional<Colours> colours = coloursOn(ground, at(m_words[m_title].shape).lines.first().ink);
        if (!colours)
            return false;
        m_colours = *colours;
        const QRectF column = columnIn(band);
        placeBadge(band);
        const double free = band.height() - heightOf(0, inBand) - 2 * sideMargin * m_scale;
        const double gapBeforeNames = inBand > inBandAtFirst() ? std::clamp(free, 0.0, 60 * m_scale) : 0;
        double top =
            (found.place.isNull() ? band : found.place).center().y() - (heightOf(0, inBand) + gapBeforeNames) / 2;
        for (int i = 0; i < m_words.size(); ++i) {
            if (i == inBand)
                top = band.bottom() + 24 * m_scale;
            else if (i == inBandAtFirst()) // names
                top += gapBeforeNames;
            const QRectF place(column.left(), top, column.width(), m_words[i].height);
            this->place(m_words[i], place, i < m_title ? "b" : i == m_title ? (inBand == 1 ? "ctr" : "b") : "t");
            top = place.bottom() + gapAfter(i);
            setInks(m_words[i], i < inBand ? colours->ink : QString(), ground);
        }
        m_panel = band;
        if (m_isPhoto) // some of it stays in view
            m_colours.panel += " @85";
        return true;
    }

    void setInks(const Words& words, const QString& ink, const QColor& ground)
    {
        const QColor panel = m_drawing.order.inks.theme().color(m_colours.panel);
        const Inks& inks = m_drawing.order.inks;
        const Inheritance inherited(m_drawing.slide, at(words.shape).node);
        std::vector<pugi::xml_node> runs;
        for (const pugi::xml_node paragraph : textBodyOf(at(words.shape).node).children("a:p"))
            for (const pugi::xml_node run : runsOf(paragraph)) // dates, too
                runs.push_back(run);
        for (const pugi::xml_node& run : runs) {
            const QColor present = inherited.inkOf(run, inks.theme());
            pugi::xml_node letters = lettersOf(run);
            if (!ink.isEmpty() && (isPlain(present) || contrast(present, panel) < readableContrast))
                setFill(letters, ink);
            else if (ink.isEmpty() && contrast(present, ground) < readableContrast)
                setFill(letters,
                        inks.readable(contrast(Qt::white, ground) > contrast(Qt::black, ground) ? "#FFFFFF" : "tx1",
                                      ground));
            if (!isTitle(words))
                continue;
            letters.remove_child("a:effectLst"); // shadows were meant for another ground
            putInOrder(letters.append_child("a:effectLst"));
            set(letters, "b", 1);
            if (inherited.ofRun(run, "u"))
                set(letters, "u", "none");
        }
    }

    void place(const Words& words, const QRectF& box, const char* anchor)
    {
        const double fit = setFrame(words.shape, m_align, anchor);
        m_drawing.raised[words.shape] = words.by * words.fit * fit;
        m_drawing.boxes[words.shape] = m_drawing.letters[words.shape] = box;
        m_heights[idOf(at(words.shape).node)] = box.height() + 0.6 * words.size * words.by;
    }

    bool hasEffectsOnParagraphs(int shape) const
    {
        const auto targets = descendants(m_drawing.slide.root(m_drawing.slide.slide()), "p:spTgt");
        return std::any_of(targets.begin(), targets.end(), [&](const pugi::xml_node& target) {
            return target.child("p:txEl") && target.attribute("spid").as_int() == idOf(at(shape).node);
        });
    }

    // The text takes all of its frame, and doesn't change it. Returns by how much it was fitted until now.
    double setFrame(int shape, const char* align, const char* anchor) const
    {
        pugi::xml_node text = textBodyOf(at(shape).node);
        pugi::xml_node frame = text.child("a:bodyPr");
        const double fit = frame.child("a:normAutofit").attribute("fontScale").as_double(100000) / 100000;
        for (const char* fitting : {"a:normAutofit", "a:spAutoFit", "a:noAutofit"})
            frame.remove_child(fitting);
        const pugi::xml_node fixed = frame.prepend_child("a:noAutofit");
        if (const pugi::xml_node warp = frame.child("a:prstTxWarp"))
            frame.insert_move_after(fixed, warp);
        for (const char* inset : {"lIns", "tIns", "rIns", "bIns"})
            set(frame, inset, 0);
        set(frame, "anchor", anchor);
        set(frame, "wrap", "square");
        if (!hasEffectsOnParagraphs(shape)) // they go by their numbers
        {
            dropBlankEnds(text);
            dropIndents(text);
        }
        for (pugi::xml_node paragraph : text.children("a:p")) {
            const pugi::xml_node properties = paragraph.child("a:pPr");
            set(properties ? properties : paragraph.prepend_child("a:pPr"), "algn", align);
        }
        return fit;
    }

    Drawing& m_drawing;
    Heights& m_heights;
    const double m_scale;
    const QRectF m_page;
    CalmGround m_ground;
    QImage m_art;           // the user's slide without its words
    QVector<Words> m_words; // from the top down
    int m_title = 0;
    QVector<int> m_badge; // its shape, and the number in it
    QVector<int> m_rules;
    QVector<int> m_kept;
    QVector<int> m_labels;
    bool m_isPhoto = false; // the band needs no calm ground there
    QRectF m_panel;
    Colours m_colours;
    const char* m_align = "ctr";
    double m_margin = 1;
    Measure m_measure;
};

} // namespace

bool Drawing::setCover(Heights& heights)
{
    constexpr double white = 1.1; // contrast
    if (bare.isNull() || order.caution >= keepsLetters)
        return false;
    const QColor ground = order.inks.groundOf(page);
    bool isEmpty = contrast(ground, Qt::white) < white && isEvenBelowLetters(page, ground) &&
                   (order.drawing.head + order.drawing.grounds + order.drawing.fixed).isEmpty();
    CoverSetter setter(*this, heights);
    const int below = setter.lastGround();
    isEmpty &= below < 0;
    const bool isDrawn =
        std::any_of(body.begin(), body.end(), [&](int one) { return isSeen(one) && !at(one).hasText(); });
    const bool isSet = setter.run(isEmpty);
    if (!isSet && ((isEmpty && !isDrawn) || (!setter.markTitle() && !setter.setBesideArt())))
        return false;
    const pugi::xml_node panel = addPanel(setter.panel(), lookOfPanel(setter.colour()));
    for (const int rule : setter.rules())
        set(identityOf(at(rule).node), "hidden", 1); // the show may name it
    if (const int above = setter.lowestOnPanel(); above >= 0)
        slide.shapeTree().insert_move_before(panel, at(above).node);
    else if (below >= 0)
        slide.shapeTree().insert_move_after(panel, at(below).node);
    if (isEmpty)
        for (const int footer : order.drawing.footers)
            setInk(footer, setter.ink());
    return true;
}

// A cover of nothing but words on an empty page takes the accent for its ground.
bool Drawing::paintCover()
{
    constexpr double white = 1.1; // contrast
    const QColor ground = order.inks.groundOf(page);
    if (bare.isNull() || contrast(ground, Qt::white) > white || !isEvenBelowLetters(page, ground) ||
        !(order.drawing.head + order.drawing.grounds + order.drawing.fixed).isEmpty())
        return false;
    QColor ink;
    double largest = 0;
    std::vector<pugi::xml_node> runs;
    for (const int shape : body + order.drawing.footers) {
        const SlideShape& one = at(shape);
        if (one.isPainted || one.kind != Kind::Text || is(one.node, "mc:AlternateContent"))
            return false;
        const Inheritance inherited(slide, one.node);
        for (const pugi::xml_node& run : descendants(textBodyOf(one.node), "a:r")) {
            if (run.child("a:rPr").child("a:hlinkClick") ||
                contrast(inherited.inkOf(run, order.inks.theme()), ground) < unseen)
                return false;
            runs.push_back(run);
        }
        if (one.size() > largest) {
            largest = one.size();
            ink = one.lines.first().ink;
        }
    }
    if (runs.empty())
        return false;
    addPanel(page, lookOfPanel(order.inks.readable(order.inks.accentOn(ground, ink), Qt::white)));
    for (const pugi::xml_node& run : runs)
        setFill(lettersOf(run), "bg1");
    return true;
}

bool Drawing::colourCoverTitle(bool isLast)
{
    constexpr double larger = 1.3; // than all others
    constexpr int longest = 80;    // in Latin letters; other slides have texts
    QVector<int> texts;
    for (const int shape : qAsConst(body))
        if (at(shape).hasText() && !at(shape).isHidden)
            texts += shape;
    std::sort(texts.begin(), texts.end(), [&](int a, int b) { return at(a).size() > at(b).size(); });
    return !texts.isEmpty() && (isLast || texts.size() == 1 || at(texts[0]).size() >= larger * at(texts[1]).size()) &&
           (order.drawing.isCover() || widthOf(at(texts.first()).text()) <= longest) &&
           giveAccent(texts.first(), isLast);
}
