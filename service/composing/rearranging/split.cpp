#include "service/composing/rearranging/rearranger.h"
#include "service/composing/rearranging/split_ground.h"
#include "service/composing/tidying/column_of_texts.h"

#include "service/composing/objects.h"
#include "service/composing/workpiece.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

namespace
{

using Kind = SlideShape::Kind;

// In points, on a slide of the usual size.
constexpr double usualPadding = 26, leastPadding = 18, thinPadding = 11, leastBeside = 14;
constexpr double paddings[] = {usualPadding, leastPadding, thinPadding};
constexpr double gap = 15;
constexpr int mostPictures = 6;

enum class Form { AtSide, Across, Block };

struct Split {
    Form form = Form::AtSide;
    QRectF panel;
    QRectF place;            // that it leaves for the figures
    double below = 0;        // the headline, where the panel takes it in
    QVector<QRectF> figures; // their new boxes; of a drawing one for the whole
    double padding = 0;
    double raised = 1;
    double scale = 1; // of the figures
    double merit = -1e9;
};

class Splitter : Rearranger
{
public:
    Splitter(Drawing& drawing, Heights& heights)
        : Rearranger(drawing, heights)
        , m_column(drawing)
    {
    }

    bool run()
    {
        if (m_drawing.bare.isNull() || m_drawing.order.caution >= keepsPlaces || !collect())
            return false;
        const Split best = arrange();
        if (best.figures.isEmpty())
            return false;
        setFigures(best);
        setTexts(best);
        return true;
    }

private:
    // -- what there is -----------------------------------------------------------------------------------------------

    bool collect()
    {
        QVector<int> texts;
        for (const int shape : qAsConst(m_drawing.body)) {
            const SlideShape& one = at(shape);
            if (one.group >= 0 || one.isHidden || (one.kind != Kind::Group && !m_drawing.isSeen(shape)))
                continue;
            if (one.kind == Kind::Table)
                return false;
            if (m_drawing.isPlainText(shape) && !isOnFigure(shape))
                texts += shape;
            else
                m_figures += shape;
        }
        if (m_figures.isEmpty() || texts.isEmpty())
            return false;
        std::sort(texts.begin(), texts.end(), [&](int a, int b) { return lettersOf(a).top() < lettersOf(b).top(); });
        m_headline = m_drawing.takeHeadline(texts);
        const double head = m_drawing.room.top();
        const auto isInHead = [&](int shape) { return m_drawing.shownBox(shape).center().y() < head; };
        if (std::any_of(m_figures.begin(), m_figures.end(), isInHead) ||
            std::any_of(texts.begin(), texts.end(), isInHead))
            return false;
        takeColumn(texts);
        if (hasSigns())
            return false;
        if (m_column.texts.isEmpty())
            return false;
        if (!areMostWords(texts))
            return false;
        if (!hasFigure())
            return false;
        m_figures += texts; // captions and labels
        m_words = m_column.letters();
        for (const int figure : m_figures)
            m_shown |= grown(m_drawing.shownBox(figure), 0.1);
        const bool areAll = std::all_of(m_figures.begin(), m_figures.end(), [&](int one) { return isPicture(one); });
        m_arePictures = areAll && m_figures.size() <= mostPictures && !overlap();
        if (m_arePictures)
            sortAsRead();
        if (shareIn(m_words, m_shown) > 0.08 && !areAll)
            return false;
        for (const int text : qAsConst(m_column.texts))
            if (m_column.countsBlanks(text) || (entersLater(text) && m_column.texts.size() > 1))
                return false;
        return true;
    }

    // Pictures are laid out in this order: each row from its left, wherever they lie in the file.
    void sortAsRead()
    {
        const auto areInRow = [&](int a, int b) {
            const QRectF one = m_drawing.shownBox(a), other = m_drawing.shownBox(b);
            return std::min(one.bottom(), other.bottom()) - std::max(one.top(), other.top()) >
                   0.5 * std::min(one.height(), other.height());
        };
        const auto sortFrom = [&](auto from, auto to, auto place) {
            std::sort(from, to,
                      [&](int a, int b) { return place(m_drawing.shownBox(a)) < place(m_drawing.shownBox(b)); });
        };
        sortFrom(m_figures.begin(), m_figures.end(), [](const QRectF& box) { return box.top(); });
        for (auto row = m_figures.begin(); row != m_figures.end();) {
            const auto next = std::find_if(row, m_figures.end(), [&](int one) { return !areInRow(*row, one); });
            sortFrom(row, next, [](const QRectF& box) { return box.left(); });
            row = next;
        }
    }

    // Numbers or icons of its lines.
    bool hasSigns() const
    {
        constexpr double small = 0.16, near = 0.06; // of the page
        return std::any_of(m_figures.begin(), m_figures.end(), [&](int figure) {
            const QRectF box = m_drawing.shownBox(figure);
            return !m_drawing.isLine(figure) && box.height() < small * m_drawing.page.height() &&
                   box.width() < small * m_drawing.page.width() &&
                   std::any_of(m_column.texts.begin(), m_column.texts.end(), [&](int text) {
                       const QRectF words = lettersOf(text);
                       return box.center().y() > words.top() && box.center().y() < words.bottom() &&
                              gapBetween(box, words) < near * m_drawing.page.width();
                   });
        });
    }

    bool areMostWords(const QVector<int>& others) const
    {
        constexpr double most = 0.35;
        int own = 0, rest = 0;
        for (const int text : m_column.texts)
            own += widthOf(at(text).text());
        for (const int text : others)
            rest += widthOf(at(text).text());
        return rest < most * (own + rest);
    }

    // Other texts on panels, and lines between columns, are none.
    bool hasFigure() const
    {
        constexpr int fewest = 4; // parts of a drawing
        int parts = 0;
        for (const int shape : m_drawing.body) {
            const Kind kind = at(shape).kind;
            if (!at(shape).isHidden && (kind == Kind::Picture || kind == Kind::Media || kind == Kind::Chart ||
                                        kind == Kind::Diagram || kind == Kind::Other))
                return true;
            parts += m_figures.contains(m_drawing.topOf(shape)) && kind != Kind::Group && m_drawing.isSeen(shape);
        }
        return parts >= fewest;
    }

    bool isPicture(int shape) const
    {
        return at(shape).rotation == 0 && (at(shape).kind == Kind::Picture || at(shape).kind == Kind::Media);
    }

    bool overlap() const
    {
        for (const int one : m_figures)
            for (const int other : m_figures)
                if (one < other && shareIn(m_drawing.shownBox(one), m_drawing.shownBox(other)) > 0.05)
                    return true;
        return false;
    }

    bool isOnFigure(int text) const
    {
        return std::any_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int other) {
            return other != text && m_drawing.topOf(other) == other && !at(other).isHidden &&
                   (at(other).kind != Kind::Text || at(other).isPainted) && !m_drawing.isLine(other) &&
                   shareIn(lettersOf(text), m_drawing.shownBox(other)) > 0.4;
        });
    }

    // The longest text, with those above and below it that nothing parts from it.
    void takeColumn(QVector<int>& texts)
    {
        if (texts.isEmpty())
            return;
        const auto longest = std::max_element(
            texts.begin(), texts.end(), [&](int a, int b) { return widthOf(at(a).text()) < widthOf(at(b).text()); });
        const int middle = int(longest - texts.begin());
        int from = middle, to = middle;
        QVector<QRectF> figures;
        for (const int figure : qAsConst(m_figures))
            figures += m_drawing.shownBox(figure);
        while (from > 0 && areColumn(texts.mid(from - 1, 2), figures))
            --from;
        while (to + 1 < texts.size() && areColumn(texts.mid(to, 2), figures))
            ++to;
        m_column.texts = texts.mid(from, to - from + 1);
        texts.remove(from, to - from + 1);
    }

    // -- the arrangement ---------------------------------------------------------------------------------------------

    bool standBeside() const
    {
        return std::min(m_words.bottom(), m_shown.bottom()) - std::max(m_words.top(), m_shown.top()) >
               0.3 * std::min(m_words.height(), m_shown.height());
    }

    // Left stays left. What stood above comes first.
    bool isTextLeft() const
    {
        if (standBeside())
            return m_words.center().x() < m_shown.center().x();
        return (m_words.center().y() < m_shown.center().y()) != at(m_column.texts.first()).text().isRightToLeft();
    }

    Split arrange()
    {
        const SplitGround ground(m_drawing.bare, m_drawing.page);
        const bool isLeft = isTextLeft();
        QRectF room = m_drawing.room;
        if (!m_headline.isNull())
            room.setTop(std::max(room.top(), m_headline.bottom() + 0.6 * gap * m_scale));
        Split best;
        m_fill = colourOfPanel(room);
        if (room.isEmpty() || m_fill.isEmpty())
            return best;
        takeBest(best, atSide(ground, room, isLeft));
        if (!standBeside())
            takeBest(best, across(ground, room));
        if (best.figures.isEmpty() && m_arePictures)
            takeBest(best, inBlock(room, isLeft));
        return best;
    }

    void takeBest(Split& best, const QVector<Split>& all)
    {
        for (Split tried : all) {
            if (placeFigures(tried) && setLetters(tried) && tried.merit > best.merit)
                best = tried;
        }
    }

    QVector<Split> atSide(const SplitGround& ground, const QRectF& room, bool isLeft)
    {
        const QRectF page = m_drawing.page;
        const double between = gap * m_scale;
        QVector<Split> found;
        for (int step = 0; step < 63; ++step) {
            const double width = (0.24 + 0.02 * (step / 3)) * page.width();
            Split tried;
            tried.padding = paddings[step % 3] * m_scale;
            const QRectF part(isLeft ? 0 : page.width() - width, room.top(), width, room.height());
            tried.panel = ground.panelFrom(part, m_headline.isNull() ? 0 : room.top());
            if (tried.panel.isEmpty())
                continue;
            takeInTitle(tried, ground, isLeft);
            tried.place = {
                QPointF(isLeft ? tried.panel.right() + between : between,
                        std::min(room.top(), tried.panel.top() + between)),
                QPointF(isLeft ? page.right() - between : tried.panel.left() - between,
                        std::min(page.bottom() - between, std::max(room.bottom(), tried.panel.bottom() - between)))};
            withinGround(tried, ground, room);
            found += tried;
        }
        return found;
    }

    // Wide pictures leave more room above or below them.
    QVector<Split> across(const SplitGround& ground, const QRectF& room)
    {
        const QRectF page = m_drawing.page;
        const auto reaches = [&](double edge, double shown) { return std::abs(edge - shown) < 0.02 * page.width(); };
        const bool bleeds = reaches(page.left(), m_shown.left()) && reaches(page.right(), m_shown.right());
        const double between = gap * m_scale, beside = bleeds ? 0 : between;
        const bool isAbove = m_words.center().y() < m_shown.center().y();
        const QColor fill = m_drawing.order.inks.theme().color(m_fill);
        QVector<Split> found;
        for (int step = 0; step < 30; ++step) {
            const double height = (0.08 + 0.025 * (step / 2)) * room.height();
            Split tried;
            tried.form = Form::Across;
            tried.padding = (step % 2 == 0 ? leastPadding : thinPadding) * m_scale;
            const QRectF part(0, isAbove ? room.top() : room.bottom() - height, page.width(), height);
            tried.panel = ground.panelFrom(part, m_headline.isNull() ? 0 : room.top(), isAbove, !isAbove);
            if (tried.panel.isEmpty() || (isAbove && ground.continues(tried.panel, fill)))
                continue;
            tried.place =
                QRectF(QPointF(beside, isAbove ? tried.panel.bottom() + between : room.top()),
                       QPointF(page.right() - beside, isAbove ? page.bottom() - between : tried.panel.top() - between));
            withinGround(tried, ground, room);
            found += tried;
        }
        return found;
    }

    // The deck's art takes the edges: pictures and a panel of their height make one block.
    QVector<Split> inBlock(const QRectF& room, bool isLeft)
    {
        const QRectF free = room & grown(m_drawing.page, -0.04 * m_drawing.page.height());
        QVector<Split> found;
        for (int step = 0; step < 60; ++step) {
            const double width = (0.22 + 0.02 * (step / 3)) * m_drawing.page.width();
            Split tried;
            tried.form = Form::Block;
            tried.padding = paddings[step % 3] * m_scale;
            tried.panel = {isLeft ? free.left() : free.right() - width, free.top(), width, free.height()};
            tried.place = isLeft ? free.adjusted(width, 0, 0, 0) : free.adjusted(0, 0, -width, 0);
            if (tried.place.width() > 0)
                found += tried;
        }
        return found;
    }

    static void withinGround(Split& tried, const SplitGround& ground, const QRectF& room)
    {
        QRectF& place = tried.place;
        if (!ground.isFree(place))
            place &= QRectF(std::min(room.left(), place.left()), room.top(), 10 * room.width(), room.height());
        if (!ground.isFree(place))
            place &= room;
    }

    // On bare pages, where the headline ends within the panel.
    void takeInTitle(Split& tried, const SplitGround& ground, bool isLeft) const
    {
        const Passages& title = m_drawing.order.drawing.title;
        if (title.isEmpty() || !isLeft || entersLater(m_column.texts.first()))
            return;
        const int shape = title.first().parts.first().shape;
        const QRectF words = lettersOf(shape);
        const double pad = tried.padding;
        if (!m_drawing.isPlainText(shape) || words.width() > tried.panel.width() - 2 * pad ||
            words.right() > tried.panel.right() + pad || words.bottom() > tried.panel.top() + 2 ||
            !ground.isBareAbove(tried.panel.top(), words))
            return;
        tried.below = words.bottom();
        tried.panel.setTop(0);
    }

    bool placeFigures(Split& tried)
    {
        constexpr double keeps = 0.97, most = 2.2, leastFilled = 0.65;
        const double between = gap * m_scale;
        const QRectF& place = tried.place;
        if (place.isEmpty())
            return false;
        QVector<QRectF> boxes;
        if (m_arePictures) {
            QVector<double> forms;
            double area = 0, bestSum = 0;
            for (const int figure : m_figures) {
                const QRectF box = m_drawing.shownBox(figure);
                forms += box.width() / std::max(1.0, box.height());
                area += areaOf(box);
            }
            for (uint breaks = 0; breaks < 1u << (forms.size() - 1); ++breaks) {
                const QVector<QRectF> found = inRows(forms, breaks, {place, 0.7 * between});
                double sum = 0, least = 100;
                for (int i = 0; i < found.size(); ++i) {
                    const double by =
                        std::sqrt(areaOf(found[i]) / std::max(1.0, areaOf(m_drawing.shownBox(m_figures[i]))));
                    sum += areaOf(found[i]);
                    least = std::min(least, by);
                }
                if (least >= (forms.size() > 1 ? 0.9 : keeps) && sum > bestSum) {
                    bestSum = sum;
                    boxes = found;
                }
            }
            if (boxes.isEmpty())
                return false;
            tried.scale = std::sqrt(bestSum / area);
        } else {
            tried.scale = scaleBetween(m_shown.size(), place.size());
            boxes = {centredIn(place, m_shown.size() * tried.scale)};
        }
        if (tried.scale < keeps)
            return false;
        if (tried.scale > most) {
            for (QRectF& box : boxes)
                box = transformBetween(place, centredIn(place, place.size() * most / tried.scale)).mapRect(box);
            tried.scale = most;
        }
        QRectF all;
        for (const QRectF& box : boxes)
            all |= box;
        if (all.width() < leastFilled * place.width() && all.height() < leastFilled * place.height())
            return false;
        tried.figures = boxes;
        return tried.form != Form::Block || joinPanel(tried, all);
    }

    // It takes the height of the figures, and the width that they leave.
    bool joinPanel(Split& tried, const QRectF& all) const
    {
        const bool isLeft = tried.panel.left() < all.left();
        const QRectF block = tried.panel | tried.place;
        const double top = std::clamp(block.center().y() - all.height() / 2 - 0.04 * block.height(), block.top(),
                                      block.bottom() - all.height());
        QRectF place(isLeft ? block.right() - all.width() : block.left(), top, all.width(), all.height());
        const QTransform move = transformBetween(all, place);
        for (QRectF& box : tried.figures)
            box = move.mapRect(box);
        tried.panel = isLeft ? QRectF(QPointF(block.left(), top), place.bottomLeft())
                             : QRectF(place.topRight(), QPointF(block.right(), place.bottom()));
        constexpr double widest = 0.62; // of the block
        return tried.panel.width() < widest * block.width() && m_drawing.isCalmIn(tried.panel);
    }

    double lettersWanted() const
    {
        constexpr double good = 26, largest = 36; // points
        constexpr int few = 60;
        constexpr double most = 1.7;
        int letters = 0;
        for (const int text : m_column.texts)
            letters += widthOf(at(text).text());
        const double size = std::max(1.0, m_drawing.content.usualSize(m_column.texts));
        return m_drawing.order.caution >= keepsLetters
                   ? 1
                   : std::clamp((letters < few ? largest : good) * m_scale / size, 1.0, most);
    }

    QRectF innerOf(const Split& one) const
    {
        const double pad = one.padding;
        const double beside = std::max(pad, leastBeside * m_scale);
        QRectF inner = one.panel.adjusted(beside, pad, -beside, -pad);
        if (one.form == Form::Across) {       // below the headline's first letter
            constexpr double farthest = 0.12; // of the page
            const Passages& title = m_drawing.order.drawing.title;
            const double usual = usualPadding * m_scale;
            const double first = title.isEmpty() ? 0 : lettersOf(title.first().parts.first().shape).left();
            inner.setLeft(first > usual && first < farthest * one.panel.width() ? first : usual);
            inner.setRight(one.panel.right() - usual);
        }
        inner.setTop(std::max(inner.top(), one.below > 0 ? one.below + 0.6 * pad : 0));
        return inner;
    }

    // Where the last line is but a sign or a syllable. East Asian stops may hang over a line's end.
    static bool endsPoorly(const QVector<Measure::Text::Word>& words, double width, double hanging)
    {
        constexpr double shortest = 2.2; // in letters' sizes
        double used = 0;
        bool isFirst = true;
        for (const Measure::Text::Word& word : words) {
            const bool hasStop = std::abs(word.width - 2) < 0.01;
            if (used > 0 && used + word.width - (hasStop ? hanging : 0) > width) {
                used = 0;
                isFirst = false;
            }
            used += word.width + word.blank;
        }
        return !isFirst && used < shortest;
    }

    int poorEnds(double width, double by)
    {
        constexpr double nearly = 0.97; // fonts differ
        int count = 0;
        for (const int text : m_column.texts)
            for (const SlideLine& line : at(text).lines) {
                const QVector<Measure::Text::Word>& words = m_measure.of(line.text, {line.face, {}, line.bold}).words;
                const double free = (width - line.margin * by) / (std::max(1.0, line.size) * by);
                count +=
                    endsPoorly(words, free, 0) || endsPoorly(words, free, 1) || endsPoorly(words, nearly * free, 1);
            }
        return count;
    }

    // It needs no more room than it has, whatever measuring its words says.
    bool keepsLines(double width, double by) const
    {
        return m_column.texts.size() == 1 && by * m_words.width() < 0.99 * width;
    }

    bool keepsCode(double width, double by) const
    {
        return std::none_of(m_column.texts.begin(), m_column.texts.end(),
                            [&](int text) { return isListing(at(text)) && by * lettersOf(text).width() > width; });
    }

    bool setLetters(Split& tried)
    {
        constexpr double leastFull = 0.4, leastGain = 1.0;
        constexpr double spare = 0.03; // texts may need more than they seem to
        const double width = innerOf(tried).width(), all = innerOf(tried).height();
        double best = -1e9;
        for (double by = lettersWanted(); by > 0.99; by -= 0.03) {
            const bool isKept = keepsLines(width, by);
            const double high = isKept ? all : (1 - spare) * all;
            const double needed = isKept ? std::min(m_column.heightIn(width, by), 1.03 * by * m_words.height())
                                         : m_column.heightIn(width, by);
            if (needed > high || (!isKept && (!m_column.keepsWords(width, by) || !keepsCode(width, by))))
                continue;
            const double full = needed / high;
            if (full < leastFull || by * tried.scale < leastGain)
                break;
            const double merit = std::log(by) - 0.15 * std::min(3, poorEnds(width, by)) - std::max(0.0, 0.65 - full) -
                                 (tried.form == Form::Across ? 0.1 : 0.7) * m_column.brokenLines(width, by);
            if (merit > best) {
                best = merit;
                tried.raised = by;
            }
        }
        const double tight = 0.005 * (usualPadding - tried.padding / m_scale);
        tried.merit = std::log(std::min(tried.scale, 1.8)) + best - tight;
        return best > -1e9;
    }

    // -- what changes ------------------------------------------------------------------------------------------------

    void setFigures(const Split& chosen)
    {
        if (m_arePictures) {
            for (int i = 0; i < m_figures.size(); ++i) {
                const QTransform move = transformBetween(m_drawing.shownBox(m_figures[i]), chosen.figures[i]);
                m_drawing.place(m_figures[i], move.mapRect(m_drawing.boxes[m_figures[i]]));
            }
            return;
        }
        const QTransform move = transformBetween(m_shown, chosen.figures.first());
        for (const int figure : m_figures) {
            m_drawing.place(figure, move.mapRect(m_drawing.boxes[figure]));
            if (at(figure).kind == Kind::Text)
                m_drawing.raised[figure] = chosen.scale;
        }
    }

    void setTexts(const Split& chosen)
    {
        const double pad = chosen.padding;
        const QRectF inner = innerOf(chosen);
        m_drawing.panel = chosen.panel;
        m_drawing.keepsHeadline = true;
        const bool isBrought = entersLater(m_column.texts.first());
        const pugi::xml_node card =
            isBrought ? at(m_column.texts.first()).node : m_drawing.addBelow("Card", chosen.panel, lookOfPanel(m_fill));
        if (chosen.below > 0) { // which may lie behind all else
            const pugi::xml_node title = at(m_drawing.order.drawing.title.first().parts.first().shape).node;
            for (pugi::xml_node below = card.previous_sibling(); below; below = below.previous_sibling())
                if (below == title) {
                    m_drawing.slide.shapeTree().insert_move_before(card, title);
                    break;
                }
        }
        const QColor ground =
            over(m_drawing.order.inks.theme().color(m_fill), m_drawing.order.inks.groundOf(chosen.panel));
        if (chosen.below > 0)
            setTitle(inner, ground);
        const double spare = std::max(0.0, inner.height() - m_column.heightIn(inner.width(), chosen.raised));
        double top = inner.top() + spare / 2;
        QVector<double> heights, gaps;
        for (int i = 0; i < m_column.texts.size(); ++i) {
            heights += m_column.heightOf(m_column.texts[i], inner.width(), chosen.raised);
            gaps += i + 1 < m_column.texts.size() ? m_column.between(i + 1) * chosen.raised : 0;
        }
        const bool isAlone = m_column.texts.size() == 1;
        for (int i = 0; i < m_column.texts.size(); ++i) {
            const int text = m_column.texts[i];
            const QRectF place = isAlone ? inner : QRectF(inner.left(), top, inner.width(), heights[i]);
            m_column.set(text, place, chosen.raised, isAlone);
            m_heights[idOf(at(text).node)] = place.height() + (isAlone ? pad / 2 : 2);
            top += heights[i] + gaps[i];
            if (chosen.form != Form::Across)
                alignLeft(text);
            m_drawing.inkOn(text, ground);
        }
        if (isBrought) {
            const int text = m_column.texts.first();
            m_drawing.bringPanel(text, chosen.panel, lookOfPanel(m_fill), inner.left() - chosen.panel.left());
            set(textBodyOf(at(text).node).child("a:bodyPr"), "rIns", emu(chosen.panel.right() - inner.right()));
        }
    }

    // Above the words, where theirs begin.
    void setTitle(const QRectF& inner, const QColor& ground)
    {
        const int title = m_drawing.order.drawing.title.first().parts.first().shape;
        QRectF box = m_drawing.boxes[title];
        const QRectF within = m_drawing.withoutInsets(title, box);
        box.setLeft(inner.left() - (within.left() - box.left()));
        box.setRight(inner.right() + (box.right() - within.right()) + 2);
        setBox(at(title).node, box);
        alignLeft(title);
        m_drawing.inkOn(title, ground);
    }

    void alignLeft(int text)
    {
        const Inheritance inherited(m_drawing.slide, at(text).node);
        for (pugi::xml_node paragraph : textBodyOf(at(text).node).children("a:p")) {
            const QString align = inherited.ofParagraph(paragraph, "algn").as_string("l");
            if (align == "l" || align == "r")
                continue;
            pugi::xml_node look =
                paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr");
            set(look, "algn", at(text).text().isRightToLeft() ? "r" : "l");
        }
    }

    // A new colour on a ground of another hue.
    static bool isForeign(const QColor& colour, const QColor& ground)
    {
        constexpr double least = 0.06;
        constexpr int near = 50;
        const int apart = std::abs(colour.hsvHue() - ground.hsvHue());
        return ground.hsvSaturationF() * ground.valueF() > least && std::min(apart, 360 - apart) > near;
    }

    static bool isBrown(const QColor& colour)
    {
        return colour.hsvHue() > 12 && colour.hsvHue() < 75 && colour.hsvSaturationF() > 0.3;
    }

    // The deck's own colour, as dark as white letters need it; yellow ones would turn brown. Empty where it doesn't go
    // with the ground.
    QString colourOfPanel(const QRectF& panel) const
    {
        constexpr double calm = 6; // contrast; a new colour shall not shout
        const Inks& inks = m_drawing.order.inks;
        const QColor ground = inks.groundOf(panel);
        const QString accent = inks.accentOn(ground, m_drawing.headlineInk());
        const QColor colour = inks.theme().color(accent);
        const bool isShown = shows(m_drawing.bare, colour) || shows(m_drawing.order.users.picture, colour);
        if (!isShown && isForeign(colour, ground))
            return {};
        if (colour.hsvHue() > 20 && colour.hsvHue() < 75 && contrast(colour, Qt::black) > 6)
            return accent;
        const double least = isShown ? readableContrast : calm;
        if (isBrown(colour))
            return {};
        if (contrast(colour, Qt::white) >= least)
            return accent;
        if (accent.startsWith('#') || accent.contains(' '))
            return shadeFor(colour, Qt::white, least + 0.1).name();
        for (const char* shade : {" -25", " -50"})
            if (contrast(inks.theme().color(accent + shade), Qt::white) >= least)
                return accent + shade;
        return {};
    }

    ColumnOfTexts m_column;
    Measure m_measure;
    QVector<int> m_figures;
    QRectF m_headline, m_words, m_shown;
    QString m_fill;
    bool m_arePictures = false;
};

} // namespace

bool Drawing::laySplit(Heights& heights)
{
    return Splitter(*this, heights).run();
}

// On a strong panel. Plain letters turn white or dark, coloured ones take a shade that can be read there.
void Drawing::inkOn(int text, const QColor& ground)
{
    const bool isDark = contrast(Qt::white, ground) >= std::min(readableContrast, contrast(Qt::black, ground));
    const Theme& theme = order.inks.theme();
    const QString plain = isDark == theme.isDark() ? "tx1" : "bg1";
    const QString clear = contrast(theme.color(plain), ground) >= readableContrast ? plain
                          : isDark                                                 ? "#FFFFFF"
                                                                                   : "#000000";
    const Inheritance inherited(slide, at(text).node);
    const std::vector<pugi::xml_node> runs = descendants(textBodyOf(at(text).node), "a:r");
    const bool isMixed = std::any_of(runs.begin(), runs.end(), [&](const pugi::xml_node& run) {
        return inherited.inkOf(run, theme) != inherited.inkOf(runs.front(), theme);
    });
    for (const char* part : {"a:r", "a:fld"})
        for (const pugi::xml_node run : descendants(textBodyOf(at(text).node), part)) {
            const QColor own = inherited.inkOf(run, theme);
            pugi::xml_node letters = lettersOf(run);
            if (letters.child("a:highlight"))
                continue;
            const bool keepsHue = isMixed && own.isValid() && !isPlain(own) && !letters.child("a:hlinkClick");
            setFill(letters, keepsHue ? shadeFor(own, ground).name() : clear);
            if (pugi::xml_node link = letters.child("a:hlinkClick"))
                showInOwnInk(link);
        }
    inked.insert(text);
}
