#include "service/composing/tidying/drawing.h"
#include "service/composing/tidying/letter_text.h"
#include "service/composing/tidying/page_marks.h"
#include "service/composing/tidying/room_for_letters.h"

#include "service/matching/measure.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

#include <map>
#include <numeric>

namespace
{

using Kind = SlideShape::Kind;
using Text = LetterText;

// In points, on a slide of the usual size.
constexpr double goodLetters = 24;
constexpr double boldLetters = 32; // if they become clearly larger
constexpr double boldEntries = 40; // where there are few words, as on a list of contents
constexpr int fewLetters = 90;     // Latin ones
constexpr double readable = 18;
constexpr double inOneLine = 19; // from there on a sentence that has one keeps it
constexpr double goodHeading = 30;
constexpr double leastLetters = 21; // below however small a headline
constexpr double goodTitle = 54;    // on covers
constexpr double goodName = 28;     // too

constexpr double ofCaption = 0.8;    // of larger texts that a slide has
constexpr double besideRemark = 1.2; // sizes: a single one doesn't hold back many others

constexpr double mostRaised = 1.7;
constexpr double leastRaised = 1.055;
constexpr double clearlyRaised = 1.2;
constexpr double ofMargin = 14;    // of the page's, for labels that have no other room
constexpr double leastInset = 2;   // of tight words in their box
constexpr double narrow = 9;       // sizes of letters; with more lines a text looks like a tower
constexpr double comfortable = 16; // and here they may break

struct Step {
    QVector<Text> texts; // in letters of one size
    double by = 1;
};

bool isTurned(const SlideShape& text)
{
    return std::abs(std::remainder(text.rotation, 360)) >= 1;
}

class Raiser
{
public:
    Raiser(Drawing& drawing, Heights& heights)
        : m_drawing(drawing)
        , m_heights(heights)
        , m_room(drawing)
        , m_nearRoom(drawing, 0.5)
        , m_roomAtEdge(drawing, 0.5, ofMargin)
    {
    }

    bool run()
    {
        m_mayComeNearer = true;
        const QVector<Step> steps = this->steps();
        for (const Step& step : steps)
            for (const Text& text : step.texts)
                raise(text, step.by);
        return !steps.isEmpty();
    }

    // How much larger all letters together would be.
    double gain()
    {
        double gain = 0;
        for (const Step& step : steps())
            for (const Text& text : step.texts)
                gain += (step.by - 1) * widthOf(m_drawing.at(text.shape).text());
        return gain;
    }

private:
    using Kinds = std::map<std::pair<int, int>, QVector<Text>>; // by size; signs, and letters on cards, apart

    QVector<Step> steps()
    {
        QVector<Step> steps;
        Kinds kinds;
        for (const int shape : qAsConst(m_drawing.body)) {
            const SlideShape& one = m_drawing.at(shape);
            if (one.hasText() && one.kind == Kind::Text && !one.isHidden && !m_drawing.parted.contains(shape) &&
                !isTurned(one) && !isMixed(one) && !is(one.node, "mc:AlternateContent") && // a picture shows it
                !isAtFootOfCover(shape))
                kinds[{int(std::lround(sizeOfKind(shape))), groundOf(shape)}] += textOf(m_drawing, m_room, shape);
        }
        for (auto& [kind, texts] : kinds)
            for (Text& text : texts)
                text.reach = reachOf(text, m_room);
        int letters = 0;
        for (const auto& kind : kinds)
            letters += lettersOf(kind.second);
        const bool hasFewWords = letters <= fewLetters;
        const double heading = m_drawing.order.drawing.isCover() ? goodTitle : hasFewWords ? boldEntries : goodHeading;
        double largest = std::min(
            {heading * m_drawing.scale, belowHeadline(0.9) * m_drawing.scale, belowCoverTitle(), asInTables()});
        const double least = m_drawing.order.drawing.isCover() && !kinds.empty()
                                 ? 0.5 * kinds.rbegin()->first.first * m_drawing.growth
                                 : 0; // below a cover's title the others have no order
        double ofSingle = largest;
        for (auto kind = kinds.rbegin(); kind != kinds.rend(); ++kind) {
            const double size = kind->first.first * m_drawing.growth;
            largest = std::min(largest, belowSettled(size));
            const bool isCaption = kind->second.size() == 1 && isBelowPicture(m_drawing, kind->second.first().shape);
            const double most =
                kind->second.size() > 1 ? largest : std::min(largest, isCaption ? ofCaption * ofSingle : ofSingle);
            const bool isHeading = kind == kinds.rbegin() && kinds.size() > 1;
            const double usual = isHeading                           ? heading
                                 : m_drawing.order.drawing.isCover() ? nameBelow(kinds.rbegin()->first.first)
                                 : isAlone(kind->second)             ? std::min(boldLetters, belowHeadline(0.9))
                                                                     : std::min(goodLetters, belowHeadline(0.8));
            const double wanted = std::min(most, usual * m_drawing.scale);
            const bool isList = hasFewWords && kind->second.size() > 1;
            const double largestEntry = isHeading || kinds.size() == 1
                                            ? most
                                            : std::min(most, 0.8 * kinds.rbegin()->first.first * m_drawing.growth);
            const double bold =
                std::min(isList ? largestEntry : most,
                         std::min(isList ? boldEntries : boldLetters, belowHeadline(0.9)) * m_drawing.scale);
            const bool mayBeBold = !m_drawing.order.drawing.isCover() && m_drawing.body.size() > 1 && !hasChart() &&
                                   2 * lettersOf(kind->second) > letters;
            const auto raisedBy = [&](double by, double least, bool keepsLines) {
                for (; by >= least; by -= 0.04)
                    if (std::all_of(kind->second.begin(), kind->second.end(),
                                    [&](Text& text) { return fits(text, by, keepsLines); }) &&
                        breakEvenly(kind->second))
                        return by;
                return 1.0;
            };
            double by = mayBeBold && (isList || wanted < clearlyRaised * size)
                            ? raisedBy(std::min(mostRaised, bold / size), clearlyRaised, true)
                            : 1;
            if (by == 1 && std::all_of(kind->second.begin(), kind->second.end(), isOneLine))
                by = raisedBy(std::min(mostRaised, wanted / size), clearlyRaised, true); // rather than in two
            if (by == 1)
                by = raisedBy(std::min(mostRaised, wanted / size), leastRaised, false);
            if (by == 1) {
                for (Text& text : kind->second)
                    text.mayNarrow = !text.isBound && text.align == "l";
                by = raisedBy(std::min(mostRaised, wanted / size), clearlyRaised, false);
            }
            if (const double beside = mostBesideFigures(*kind, kinds); by > beside)
                by = raisedBy(beside, leastRaised, false);
            for (const RoomForLetters* room : {&m_nearRoom, &m_roomAtEdge})
                if (m_mayComeNearer && by < (room == &m_nearRoom ? clearlyRaised : leastRaised) &&
                    kind->first.second != Sign)
                    by = raiseWithTight(kind->second, by,
                                        std::min({mostRaised, wanted / size, mostBesideFigures(*kind, kinds)}), *room);
            if (kind->first.second == Sign) {
                if (by >= leastRaised)
                    steps += Step{kind->second, by};
                continue;
            }
            const double reached = by < leastRaised ? std::max(size, least) : size * by;
            ofSingle = std::min(ofSingle, reached);
            largest = std::min(largest, isRemark(kind->second) ? besideRemark * reached : reached);
            if (by < leastRaised)
                continue;
            keepInLine(kind->second);
            steps += Step{kind->second, by};
        }
        for (Step& free : steps) // each kind has found its own growth, in steps
            for (const Step& other : qAsConst(steps))
                if (other.by < free.by && free.by < other.by + 0.04 && areOnFigures(other.texts) &&
                    std::all_of(free.texts.begin(), free.texts.end(), isLabel) && !areOnFigures(free.texts))
                    free.by = other.by;
        levelGrowth(steps, kinds);
        return steps;
    }

    // Of two sentences on one level, such as those of a key, not just one goes on in a second line.
    static bool breakEvenly(const QVector<Text>& texts)
    {
        constexpr double ofWords = 8; // sizes of letters; single ones stand beside anything
        const auto isLonger = [](const Text& text, double than) {
            return !text.isBound && isOneLine(text) && text.letters.width() > than * text.size;
        };
        return std::none_of(texts.begin(), texts.end(), [&](const Text& one) {
            return one.isBroken && isLonger(one, comfortable) &&
                   std::any_of(texts.begin(), texts.end(), [&](const Text& other) {
                       return !other.isBroken && isLonger(other, ofWords) &&
                              std::abs(other.letters.center().y() - one.letters.center().y()) < 0.5 * one.size;
                   });
        });
    }

    // Few tight texts don't hold back all others of their size: they come nearer to what lies around them, or their
    // notes take another line.
    double raiseWithTight(QVector<Text>& texts, double by, double most, const RoomForLetters& room)
    {
        constexpr double worthIt = 0.08;
        std::map<int, QRectF> nearer; // reaches
        const bool areAll = std::none_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int other) {
            return isTurned(m_drawing.at(other)) && m_drawing.at(other).hasText() &&
                   std::abs(m_drawing.content.usualSize({other}) * grownBy(other) - texts.first().size) < 1;
        });
        if (!areAll)
            return by; // such as notes that are stuck on the page, some of them askew
        for (double larger = most; larger >= std::max(by, 1.0) + worthIt; larger -= 0.04) {
            QVector<Text> found = texts;
            int tight = 0;
            const bool fit = std::all_of(found.begin(), found.end(), [&](Text& text) {
                if (fitsInPlace(text, larger))
                    return true;
                if (2 * ++tight > texts.size())
                    return false;
                QRectF& reach = nearer[text.shape];
                if (reach.isNull())
                    reach = nearerReachOf(text, room);
                text.reach = reach;
                if (fitsInPlace(text, larger))
                    return true;
                text.mayBreak = isNoteBelowHeading(m_drawing.at(text.shape));
                return text.mayBreak && fitsInPlace(text, larger);
            });
            if (!fit)
                continue;
            texts = found;
            return larger;
        }
        return by;
    }

    // One line stays one, at its height: lines may lead to it.
    bool fitsInPlace(Text& text, double by)
    {
        constexpr double nearly = 0.1; // of the letters' size
        return fits(text, by, !text.isBound && isOneLine(text)) &&
               (text.isBound || (text.place.top() < text.letters.top() + nearly * text.size &&
                                 text.place.bottom() > text.letters.bottom() - nearly * text.size));
    }

    // A text that was hardly larger than others doesn't outgrow them, such as one of the captions, or all the other
    // boxes of a drawing.
    void levelGrowth(QVector<Step>& steps, const Kinds& kinds)
    {
        constexpr double hardly = 0.8, most = 1.05;
        const auto growthOf = [&](const QVector<Text>& texts) {
            const auto step = std::find_if(steps.begin(), steps.end(), [&](const Step& one) {
                return one.texts.first().shape == texts.first().shape;
            });
            return step == steps.end() ? 1 : step->by;
        };
        for (Step& step : steps)
            for (const auto& [kind, texts] : kinds) {
                const double size = step.texts.first().size, other = texts.first().size;
                if ((step.texts.size() > 1 && kind.second != Card) ||
                    kind.second != groundOf(step.texts.first().shape) || other >= size || other < hardly * size)
                    continue;
                const double limit = (step.texts.size() > 1 && isRemark(texts) ? besideRemark : most) * growthOf(texts);
                const auto isTooLarge = [&] {
                    return step.by > limit || !std::all_of(step.texts.begin(), step.texts.end(),
                                                           [&](Text& text) { return fits(text, step.by, false); });
                };
                while (step.by >= leastRaised && isTooLarge())
                    step.by -= 0.04;
                keepInLine(step.texts);
            }
        steps.erase(std::remove_if(steps.begin(), steps.end(), [](auto& step) { return step.by < leastRaised; }),
                    steps.end());
    }

    // Whose own letters stay small: much larger ones beside it would outshout it.
    bool hasChart() const
    {
        return std::any_of(m_drawing.body.begin(), m_drawing.body.end(),
                           [&](int shape) { return m_drawing.at(shape).kind == Kind::Chart; });
    }

    // The only text, which leaves some of its room free.
    bool isAlone(const QVector<Text>& texts) const
    {
        constexpr double most = 0.85; // of its room's height
        return m_drawing.body.size() == 1 && !m_drawing.order.drawing.isCover() && lettersOf(texts) > fewLetters &&
               texts.first().letters.height() < most * texts.first().reach.height();
    }

    enum Ground { Sign, Page, Card };
    Ground groundOf(int shape) const
    {
        const bool isOnPage = !m_drawing.at(shape).isPainted && !m_drawing.liesOnPanel(shape);
        const bool isSign = isNumber(m_drawing.at(shape).text()) || liesOnPicture(m_drawing, shape);
        return isSign ? Sign : isOnPage ? Page : Card;
    }

    // Short ones stand in the boxes of a drawing, whose sentences need not be as small.
    static bool isNumber(const QString& text)
    {
        constexpr int longest = 4;
        const QString word = text.trimmed();
        return isSign(word) || (word.size() <= longest &&
                                std::all_of(word.begin(), word.end(), [](QChar one) { return one.isDigit(); }));
    }

    static bool isLabel(const Text& text) { return isOneLine(text) && text.letters.width() < comfortable * text.size; }

    // Labels, each on a figure of its own, which may be no part of what is tidied.
    bool areOnFigures(const QVector<Text>& texts) const
    {
        constexpr int least = 3;
        constexpr double highest = 10; // sizes of letters; others hold a drawing
        const QVector<SlideShape>& shapes = m_drawing.content.shapes;
        return std::count_if(texts.begin(), texts.end(), [&](const Text& text) {
                   for (int other = 0; isLabel(text) && other < shapes.size(); ++other)
                       if (shapes[other].isPainted && shapes[other].kind == Kind::Text && !shapes[other].isHidden) {
                           const QRectF figure = m_drawing.shownBox(other);
                           if (figure.height() < highest * text.size && shareIn(text.letters, figure) > 0.8)
                               return true;
                       }
                   return false;
               }) >= least;
    }

    // Free labels of a drawing grow no more than those on its figures can.
    double mostBesideFigures(const Kinds::value_type& free, Kinds& kinds)
    {
        constexpr double alike = 1.5; // sizes
        double most = mostRaised;
        if (!std::all_of(free.second.begin(), free.second.end(), isLabel) || areOnFigures(free.second))
            return most;
        const bool areHeadings = std::all_of(free.second.begin(), free.second.end(), [&](const Text& text) {
            return m_drawing.standsAbove(text.shape); // others are notes beside it, however large
        });
        for (auto& [kind, texts] : kinds)
            if (kind.second != Sign && (!areHeadings || free.first.first < alike * kind.first) && areOnFigures(texts))
                while (most >= leastRaised &&
                       !std::all_of(texts.begin(), texts.end(), [&](Text text) { return fits(text, most, false); }))
                    most -= 0.04;
        return most;
    }

    // What has begun on one line still does, however many lines follow.
    void keepInLine(QVector<Text>& texts) const
    {
        constexpr double nearly = 1; // points
        const auto areInLine = [&](const Text& one, const Text& other) {
            return !one.isBound && !other.isBound &&
                   std::abs(one.letters.top() - other.letters.top()) < nearly * m_drawing.scale;
        };
        const QVector<Text> found = texts;
        for (Text& text : texts) {
            double highest = text.place.top(), top = highest, lowest = text.reach.bottom() - text.place.height();
            for (const Text& other : found)
                if (areInLine(text, other)) {
                    highest = std::min(highest, other.place.top());
                    top = std::max(top, other.place.top());
                    lowest = std::min(lowest, other.reach.bottom() - other.place.height());
                }
            if (top - highest < nearly * m_drawing.scale)
                continue;
            text.place.moveTop(std::max(highest, std::min(top, lowest)));
            text.hangs = true;
        }
    }

    // Frames that are made alike may have shrunk their letters a little, each for itself: they go on as one kind.
    double sizeOfKind(int shape) const
    {
        constexpr double most = 1.25;
        const auto sizeOf = [&](int one) { return m_drawing.content.usualSize({one}) * m_drawing.raised[one]; };
        const double size = sizeOf(shape);
        const auto near = [](double one, double other) { return std::abs(one - other) < 1; };
        double largest = size;
        for (const int other : qAsConst(m_drawing.body)) {
            const QSizeF own = m_drawing.at(shape).box.size(), there = m_drawing.at(other).box.size();
            if (m_drawing.at(other).hasText() && near(own.width(), there.width()) &&
                near(own.height(), there.height()) && sizeOf(other) < most * size)
                largest = std::max(largest, sizeOf(other));
        }
        return largest;
    }

    int lettersOf(const QVector<Text>& texts) const
    {
        return std::accumulate(texts.begin(), texts.end(), 0, [&](int sum, const Text& text) {
            return sum + widthOf(m_drawing.at(text.shape).text());
        });
    }

    // One text among others that say more.
    bool isRemark(const QVector<Text>& texts) const
    {
        constexpr double most = 0.4; // of all letters
        const int all = std::accumulate(m_drawing.body.begin(), m_drawing.body.end(), 0, [&](int sum, int shape) {
            return sum + (m_drawing.at(shape).isHidden ? 0 : widthOf(m_drawing.at(shape).text()));
        });
        return !m_drawing.order.drawing.isCover() && texts.size() == 1 && lettersOf(texts) < most * all;
    }

    double cautionOf(const Text& text) const
    {
        const TidyingOrder& order = m_drawing.order;
        return std::max(order.caution, order.cautions.value(m_drawing.at(text.shape).id, 1));
    }

    double grownBy(int shape) const { return m_drawing.growth * m_drawing.raised[shape]; }

    // Notes to a table say less than it does.
    double asInTables() const
    {
        double size = 0;
        for (const int shape : qAsConst(m_drawing.body))
            size = std::max(size, m_drawing.at(shape).cellSize * grownBy(shape));
        return size > 0 ? size : goodTitle * m_drawing.scale;
    }

    // Small letters don't outgrow larger ones that have found their place already, such as the captions of what they
    // explain.
    double belowSettled(double size) const
    {
        double most = goodTitle * m_drawing.scale;
        for (const int shape : qAsConst(m_drawing.parted))
            if (!m_drawing.order.drawing.isCover() && m_drawing.at(shape).hasText())
                if (const double former = m_drawing.content.usualSize({shape}) * m_drawing.growth; former >= size)
                    most = std::min(most, former * m_drawing.raised[shape]);
        return most;
    }

    // Letters that leave the headline the largest, or the line of a single text that already is.
    double belowHeadline(double share) const
    {
        const Passages& title = m_drawing.order.drawing.title;
        double size = title.isEmpty() ? 0 : lineOf(m_drawing.content, title.first().parts.first()).size;
        if (size > 0 && m_drawing.body.size() == 1)
            size = std::max(size, m_drawing.at(m_drawing.body.first()).size());
        return size > 0 ? std::max(leastLetters, share * size / m_drawing.scale) : goodTitle;
    }

    // Of names and dates on a cover.
    double nameBelow(double title) const
    {
        constexpr double ofTitle = 0.6;
        return std::clamp(ofTitle * title * m_drawing.growth / m_drawing.scale, goodLetters, goodName);
    }

    // Where a cover's title has grown already, names and dates don't come near its size.
    double belowCoverTitle() const
    {
        constexpr double ofTitle = 0.6;
        double title = 0;
        for (const int shape : qAsConst(m_drawing.parted))
            if (m_drawing.order.drawing.isCover() && m_drawing.at(shape).hasText())
                title = std::max(title, m_drawing.at(shape).size() * m_drawing.raised[shape]);
        return title > 0 ? ofTitle * title : goodTitle * m_drawing.scale;
    }

    // Logos and lines stand there, too. What goes on with a column of others, such as the second of two names, has
    // their size.
    bool isAtFootOfCover(int shape) const
    {
        constexpr double foot = 0.78 /* of the page's height */, nearly = 1;
        const auto isLow = [&](int one) {
            return m_drawing.letters[one].center().y() > foot * m_drawing.page.height();
        };
        const auto isAlike = [&](int other) {
            return m_drawing.at(other).hasText() && !isLow(other) &&
                   std::abs(m_drawing.at(other).size() - m_drawing.at(shape).size()) < nearly &&
                   std::abs(m_drawing.letters[other].left() - m_drawing.letters[shape].left()) < nearly;
        };
        return m_drawing.order.drawing.isCover() && !m_drawing.at(shape).isPainted && !m_drawing.liesOnPanel(shape) &&
               isLow(shape) && std::none_of(m_drawing.body.begin(), m_drawing.body.end(), isAlike);
    }

    // What is free around the letters, or in their frame.
    QRectF reachOf(const Text& text, const RoomForLetters& room) const
    {
        if (text.isBound)
            return room.inFrame(text.shape, text.letters, text.size);
        const QRectF reach = levelWithPictures(room.around({text.shape}, text.letters), text.letters);
        const TidyingOrder& order = m_drawing.order;
        return order.drawing.isCover() ? order.marks.withinLines(text.letters, reach, text.size) : reach;
    }

    // Nearer to others, or to the sides of their box.
    QRectF nearerReachOf(const Text& text, const RoomForLetters& room) const
    {
        QRectF reach = reachOf(text, room);
        const QRectF form = m_drawing.withinForm(text.shape);
        const double inset = leastInset * m_drawing.scale;
        if (m_drawing.at(text.shape).isPainted && text.align != "r")
            reach.setRight(std::max(reach.right(), form.right() - inset));
        if (m_drawing.at(text.shape).isPainted && text.align != "l")
            reach.setLeft(std::min(reach.left(), form.left() + inset));
        return reach;
    }

    // What stands beside a picture or chart, within its height, doesn't stick out above or below it.
    QRectF levelWithPictures(QRectF reach, const QRectF& letters) const
    {
        constexpr double least = 0.2; // of the page's height; others are icons
        const double nearly = 3 * m_drawing.scale;
        for (const int other : qAsConst(m_drawing.body)) {
            const QRectF picture = m_drawing.shownBox(other);
            const bool isBeside = picture.right() <= letters.left() || picture.left() >= letters.right();
            const Kind kind = m_drawing.at(other).kind;
            if ((kind != Kind::Picture && kind != Kind::Chart) || picture.height() < least * m_drawing.page.height() ||
                !isBeside || letters.top() < picture.top() - nearly || letters.bottom() > picture.bottom() + nearly)
                continue;
            reach.setTop(std::max(reach.top(), std::min(picture.top(), letters.top())));
            reach.setBottom(std::min(reach.bottom(), std::max(picture.bottom(), letters.bottom())));
        }
        return reach;
    }

    const Measure::Text& measured(const Text& text, const SlideLine& line)
    {
        return m_measure.of(text.isShifted ? line.text.trimmed() : line.text, {line.face, {}, line.bold});
    }

    int rowsOf(const Text& text, double width, double by, double caution)
    {
        int rows = 0;
        for (const SlideLine& line : m_drawing.at(text.shape).lines) {
            const double size = std::max(1.0, line.size * grownBy(text.shape)) * by * caution;
            rows += text.wraps ? measured(text, line).linesIn((width - line.margin) / size) : 1;
        }
        return rows;
    }

    // The last line is a lone character or short word, which wasn't so before. Where lines can end behind each
    // character, neither does a short one go on in the next.
    bool breaksBadly(const Text& text, double former, double width, double by)
    {
        constexpr double lone = 2.2, loneWord = 1.2; // sizes of letters
        constexpr double ofSentence = 3.2;           // labels may end with a word
        constexpr double shortLine = 16, goesOn = 5;
        constexpr int fewLines = 3;
        constexpr ushort eastAsian = 0x2E80;
        const SlideShape& shape = m_drawing.at(text.shape);
        return text.wraps && std::any_of(shape.lines.begin(), shape.lines.end(), [&](const SlideLine& line) {
                   const bool endsAnywhere = std::any_of(line.text.begin(), line.text.end(),
                                                         [](QChar one) { return one.unicode() >= eastAsian; });
                   const double size = std::max(1.0, line.size * grownBy(text.shape));
                   const Measure::Text& measured = this->measured(text, line);
                   const double before = (former - line.margin) / size, now = (width - line.margin) / (size * by);
                   const bool isSentence = !endsAnywhere && measured.width() > shortLine;
                   const auto endsAlone = [&](double wide) {
                       const int lines = measured.linesIn(wide);
                       const double least = !endsAnywhere && lines > fewLines ? loneWord
                                            : isSentence                      ? ofSentence
                                                                              : lone;
                       return lines > 1 && measured.lastLineIn(wide) < least;
                   };
                   const double shown = now + spareFor(text, by, true) / (size * by); // of its frame
                   const bool isTorn = endsAnywhere && measured.linesIn(before) == 1 &&
                                       (measured.width() < shortLine || measured.lastLineIn(now) < goesOn);
                   return (measured.linesIn(now) > 1 && (isTorn || (endsAlone(now) && !endsAlone(before)))) ||
                          addsPoorLine(m_drawing, text, line, measured, {shown, by >= clearlyRaised});
               });
    }

    // On a last line, where the user's slide has none.
    bool leavesWordsAlone(const Text& text, double former, double width, double by)
    {
        const QVector<SlideLine>& lines = m_drawing.at(text.shape).lines;
        return std::any_of(lines.begin(), lines.end(), [&](const SlideLine& line) {
            const double size = std::max(1.0, line.size * grownBy(text.shape));
            const double now = (width - line.margin) / (size * by);
            const Measure::Text& measured = this->measured(text, line);
            return !endsWithLoneWord(measured, (former - line.margin) / size) &&
                   (endsWithLoneWord(measured, now) ||
                    endsWithLoneWord(measured, now + spareFor(text, by) / (size * by))); // of its frame
        });
    }

    bool breaksHeading(const Text& text, double width, double by)
    {
        const QVector<SlideLine>& lines = m_drawing.at(text.shape).lines;
        return std::any_of(lines.begin(), lines.end() - 1, [&](const SlideLine& line) {
            const double size = std::max(1.0, line.size * grownBy(text.shape)) * by * cautionOf(text);
            return measured(text, line).linesIn((width - line.margin) / size) > 1;
        });
    }

    // Frames are a little wider than their letters need: programs measure them differently.
    // Headings may become bold.
    double spareFor(const Text& text, double by) const { return spareFor(text, by, text.isBroken); }
    double spareFor(const Text& text, double by, bool isBroken) const
    {
        const SlideShape& shape = m_drawing.at(text.shape);
        const bool isHeading = !isBroken && !m_drawing.order.drawing.isCover() &&
                               text.letters.height() < 2 * text.size * shape.lines.size();
        const double forBold = isHeading ? 0.08 * text.letters.width() : 0;
        return text.isBound ? 0 : std::max(0.35 * text.size, forBold) * by;
    }

    // Words in the middle of a box don't reach its sides, unless they did.
    bool leavesAirAside(const Text& text, double width, double by) const
    {
        constexpr double ofLines = 0.6;                     // that break anew anyway
        const double least = text.isBroken ? ofLines : 0.8; // letters' sizes, on both sides together
        const double frame = m_drawing.boxes[text.shape].width();
        return !m_drawing.at(text.shape).isPainted || text.align != "ctr" ||
               frame - width >= std::min(least * text.size * by, frame - text.letters.width());
    }

    // A frame that can be seen has some, or what it had.
    bool leavesAir(const Text& text, double height, double by, bool hasNewLine) const
    {
        constexpr double aroundNewLine = 1.6, few = 4.5;
        const double lines = height / (text.size * by);
        const double least = hasNewLine && lines < few ? aroundNewLine : lines > 1.9 ? 1 : 0.5; // lines
        const double frame = m_drawing.boxes[text.shape].height();
        return !m_drawing.at(text.shape).isPainted ||
               frame - height >= std::min(least * text.size * by, frame - text.letters.height());
    }

    // What keeps letters away from where their frame holds them grows along.
    double blankLinesOf(const Text& text, const QString& anchor) const
    {
        constexpr double least = 0.3; // of the letters' size
        const QRectF &letters = text.letters, &frame = text.reach;
        const double away = anchor == "ctr" ? 2 * std::abs(letters.center().y() - frame.center().y())
                            : anchor == "b" ? frame.bottom() - letters.bottom()
                                            : letters.top() - frame.top();
        return text.isBound && away > least * text.size ? away : 0;
    }

    // Short lines in the middle of a box, without marks: one that goes on below would look like another of them.
    bool isEnumeration(const Text& text) const
    {
        const QVector<SlideLine>& lines = m_drawing.at(text.shape).lines;
        return text.align == "ctr" && !text.isBroken && lines.size() > 1 && !m_drawing.at(text.shape).hasMarks() &&
               text.letters.height() < 1.7 * text.size * lines.size();
    }

    bool fits(Text& text, double by, bool keepsLines)
    {
        if (!text.isLevel || m_drawing.order.mayNotGrow(idOf(m_drawing.at(text.shape).node)) ||
            by * grownBy(text.shape) > m_drawing.largestGrowthOf({text.shape}))
            return false;
        const QRectF& letters = text.letters;
        const QRectF box = m_drawing.withinForm(text.shape);
        const double inset = 7.2;
        const double former = std::max(letters.width(), (text.wraps ? box.width() - 2 * inset : 0));
        const int lines = m_drawing.at(text.shape).lines.size();
        const bool isOneRow = lines == 1 && letters.height() < 1.7 * text.size; // some fill their frame exactly
        const int rows = isOneRow ? 1 : rowsOf(text, former * 1.01, 1, 1);
        double widest = 0, widestLine = 0;
        for (const SlideLine& line : m_drawing.at(text.shape).lines) {
            const Measure::Text& measured = this->measured(text, line);
            const double size = line.size * grownBy(text.shape);
            widest = std::max(widest, measured.widestWord() * size);
            widestLine = std::max(widestLine, line.margin + measured.width() * size);
        }
        // The room at both sides of where the letters are held.
        const double left = letters.left() - text.reach.left(), right = text.reach.right() - letters.right();
        const double moved = text.middle - letters.center().x();
        const double beside = text.mayShift        ? left + right
                              : text.held == "ctr" ? 2 * std::min(left + moved, right - moved)
                              : text.held == "r"   ? left
                                                   : right;
        text.isBroken = rows != lines;
        const double added = beside - spareFor(text, by);
        const double most =
            letters.width() + (text.isBroken ? added : std::max(0.0, added)); // broken ones fill their frame
        const double needed = letters.width() * by * cautionOf(text);
        QVector<double> widths;
        if (!text.isBroken)
            widths = {needed + 1, std::max(needed, widestLine * by * cautionOf(text)) + 1}; // with blanks
        const bool isSmall = by * text.size <= readable * m_drawing.scale;
        const bool mayBreak = lines > 1 ? most > comfortable * text.size : isOneRow && isSmall;
        constexpr double evenLines = 0.62; // two of them, of the whole sentence
        const bool isSentence = isOneRow && !text.isInRow && letters.width() > comfortable * text.size &&
                                text.size < inOneLine * m_drawing.scale && !isBelowPicture(m_drawing, text.shape);
        if (!text.isBroken && isSentence)
            widths += std::min(evenLines * needed, most);
        if (!text.isBroken && text.mayBreak && !text.isBound)
            for (const double share : {evenLines, 0.75})
                widths += std::min(share * needed, most);
        if (!text.isBroken && (isSentence || text.mayBreak || (mayBreak && m_drawing.liesOnPanel(text.shape))))
            widths += most; // sentences, and small words on a card, may take another line
        if (text.isBroken)
            for (const double wider : {1.0, 1.07, 1.14, 1.21, 1.33, 1.45})
                widths += std::min(former * wider, most);
        const double whole = std::min(former, most);
        if (text.isBroken && text.mayNarrow)
            for (const double narrower : {0.94, 0.88}) // a last word takes another one along
                widths += narrower * whole;
        for (const double width : qAsConst(widths)) {
            if (width > most + 0.5 || widest * by > width)
                continue;
            const int now = rowsOf(text, width * 1.01, by, cautionOf(text));
            const bool isTower = now > std::max(rows + 1, int(1.3 * rows)) && width < narrow * text.size * by;
            const bool keepsRows =
                keepsLines || (isEnumeration(text) && !text.mayBreak) || m_drawing.order.drawing.isCover();
            if (keepsRows ? now > rows : isTower || (text.mayBreak && breaksHeading(text, width * 1.01, by)))
                continue;
            if (!text.isBroken && now == rows && rowsOf(text, (width + spareFor(text, by)) * 1.01, by, 1) > rows)
                continue; // there are more spaces than can be seen
            if ((text.isBroken || now > rows) && breaksBadly(text, former * 1.01, width * 1.01, by))
                continue;
            if (width < 0.99 * whole && text.isBroken && leavesWordsAlone(text, former, width, by))
                continue;
            if (now <= rows && !leavesAirAside(text, text.isBroken ? std::min(width, needed) : needed, by))
                continue;
            const double height = letters.height() * by * now / std::max(1, rows);
            const QString anchor =
                Inheritance(m_drawing.slide, m_drawing.at(text.shape).node).ofFrame("anchor").as_string("t");
            if (height + blankLinesOf(text, anchor) * by > text.reach.height() ||
                !leavesAir(text, height, by, now > rows))
                continue;
            QRectF place(0, 0, width, height);
            place.moveTop(letters.top());
            if (anchor == "ctr")
                place.moveTop(letters.center().y() - height / 2);
            else if (anchor == "b")
                place.moveBottom(letters.bottom());
            place.moveTop(
                std::clamp(place.top(), text.reach.top(), std::max(text.reach.top(), text.reach.bottom() - height)));
            place.moveLeft(letters.left());
            if (text.held == "ctr")
                place.moveLeft(text.middle - width / 2);
            else if (text.held == "r")
                place.moveRight(letters.right());
            if (text.mayShift)
                place.moveLeft(std::clamp(place.left(), text.reach.left(),
                                          std::max(text.reach.left(), text.reach.right() - width)));
            if (!text.isBound && m_room.isCut(place, letters | m_room.onPaper(text.shape)))
                continue;
            text.place = place;
            text.isBroken |= now > rows;
            return true;
        }
        return false;
    }

    void raise(Text text, double by)
    {
        m_drawing.raised[text.shape] *= by;
        const double height = text.isBound ? text.reach.height() : text.place.height();
        m_heights[idOf(m_drawing.at(text.shape).node)] = height + text.size * by * (text.isBound ? 0.2 : 0.6);
        pugi::xml_node body = textBodyOf(m_drawing.at(text.shape).node);
        if (text.isBound) {
            const QRectF inner = m_drawing.withoutInsets(text.shape, m_drawing.withinForm(text.shape));
            const double inset = leastInset * m_drawing.scale;
            if (text.reach.right() > inner.right() + 0.1)
                set(body.child("a:bodyPr"), "rIns", emu(inset));
            if (text.reach.left() < inner.left() - 0.1)
                set(body.child("a:bodyPr"), "lIns", emu(inset));
            return;
        }
        if (text.hangs || endsWithBlankLine(body)) // which would push the others up
            set(body.child("a:bodyPr"), "anchor", "t");
        m_drawing.letters[text.shape] = text.place;
        constexpr double surely = 0.03; // of a width: fonts differ
        const double spare = spareFor(text, by) + (standsWhole(m_drawing, text) ? surely * text.place.width() : 0);
        text.place.adjust(text.align == "r"     ? -spare
                          : text.align == "ctr" ? -spare / 2
                                                : 0,
                          0,
                          text.align == "r"     ? 0
                          : text.align == "ctr" ? spare / 2
                                                : spare,
                          0);
        if (text.isBroken || height > 2 * text.size * by) // they may fill their frame
            m_drawing.letters[text.shape] = text.place;
        const double margin = text.margin * (text.isShifted ? by : 1);
        text.place.adjust(text.align == "r" ? 0 : -margin, 0, text.align == "r" ? margin : 0, 0);
        const QRectF inner = m_drawing.withoutInsets(text.shape, text.place);
        m_drawing.boxes[text.shape] =
            text.place.adjusted(text.place.left() - inner.left(), text.place.top() - inner.top(),
                                text.place.right() - inner.right(), text.place.bottom() - inner.bottom());
    }

    Drawing& m_drawing;
    Heights& m_heights;
    RoomForLetters m_room;
    RoomForLetters m_nearRoom;
    RoomForLetters m_roomAtEdge;
    bool m_mayComeNearer = false; // the last resort, when panels have grown and nothing is arranged anew
    Measure m_measure;
};

} // namespace

bool Drawing::raiseLetters(Heights& heights)
{
    const bool changes = !order.drawing.isCover() && !order.staysPut && growPart(heights, gainOfLetters(heights));
    return Raiser(*this, heights).run() || changes;
}

double Drawing::gainOfLetters(Heights& heights)
{
    return Raiser(*this, heights).gain();
}

bool Drawing::isClearlyLarger() const
{
    constexpr double clearly = 1.15;
    return growth >= clearly ||
           std::any_of(body.begin(), body.end(), [&](int shape) { return growth * raised[shape] >= clearly; });
}

void Drawing::closeGaps()
{
    constexpr double narrow = 30; // letters' sizes
    for (const int shape : qAsConst(body)) {
        if (!at(shape).hasText() || boxes[shape].width() > narrow * at(shape).size() * raised[shape] * growth)
            continue;
        const Inheritance inherited(slide, at(shape).node);
        for (const SlideLine& line : at(shape).lines) {
            const bool hasGaps = !line.text.isRightToLeft() && widthOf(line.text) < 1.5 * line.text.size();
            if (!hasGaps || qstrcmp(inherited.ofParagraph(line.paragraph, "algn").value(), "just") != 0)
                continue;
            pugi::xml_node paragraph = line.paragraph;
            set(paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "algn", "l");
        }
    }
}
