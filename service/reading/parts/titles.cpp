/*
 * Picks the text that serves as the title of a slide, or answers -1. TitleFinder first reduces the
 * shapes to texts that could be one, taking the headline out of simple groups, and then asks five
 * rules in turn; the first that finds something wins. They go from what the slide states, over
 * what recurs on other slides, to sizes and places on the page. The first rule looks at all given
 * shapes, the later ones at the reduced texts.
 */
#include "service/reading/parts/titles.h"

#include "service/package/geometry.h"
#include "service/reading/parts/connectors.h"
#include "service/reading/parts/figures.h"
#include "service/reading/texts/points.h"

#include <QRegularExpression>

namespace
{

using Kind = SlideShape::Kind;

// On a page 540 high, texts with their centre above 118.8 are at the top.
constexpr double headZone = 0.22; // of the page's height
constexpr int mostAround = 5;
constexpr int mostAroundCover = 12;

class TitleFinder
{
public:
    TitleFinder(const SlideContent& content, const QVector<int>& shapes)
        : m_content(content)
        , m_shapes(shapes)
        , m_height(content.size.height())
        , m_scale(content.scale())
    {
        // Texts joined by lines are parts of a diagram and bare counts such as "02" name no topic,
        // so both leave before sizes are compared. Otherwise a large number would hide the title.
        const QVector<int> joined = joinedAmong(content, shapes);
        for (const int shape : shapes)
            if (const int text = textOf(shape); text >= 0 && !isCount(at(text).text()) && !joined.contains(text))
                m_texts += text;
        // A single letter among words is an ornament, however large.
        const auto isLetter = [&](int text) { return at(text).text().trimmed().size() == 1; };
        // If all texts are single letters, they stay, so that the slide keeps some candidates.
        if (!std::all_of(m_texts.cbegin(), m_texts.cend(), isLetter))
            m_texts.erase(std::remove_if(m_texts.begin(), m_texts.end(), isLetter), m_texts.end());
    }

    int run() const
    {
        // The order matters: a stated title must win over larger letters elsewhere, and the guess
        // for a cover comes last because it asks least of a text.
        for (auto rule : {&TitleFinder::stated, &TitleFinder::repeated, &TitleFinder::largest, &TitleFinder::headline,
                          &TitleFinder::firstOnCover})
            if (const int title = (this->*rule)(); title >= 0)
                return title;
        return -1;
    }

private:
    const SlideShape& at(int shape) const { return m_content.shapes[shape]; }

    // Of a group the headline, when there is one line more at the most.
    int textOf(int shape) const
    {
        if (at(shape).kind != Kind::Group)
            return at(shape).hasText() ? shape : -1;
        QVector<int> texts;
        // A picture or an inner group among the members makes this more than a headline with its
        // form, so the whole group is given up.
        for (const int member : m_content.membersOf(shape)) {
            if (at(member).kind != Kind::Text && at(member).kind != Kind::Line)
                return -1;
            if (at(member).hasText())
                texts += member;
        }
        // The largest letters come first; members of equal size keep their order, so the earlier
        // one is taken as the headline.
        std::stable_sort(texts.begin(), texts.end(), [&](int a, int b) { return at(a).size() > at(b).size(); });
        const auto width = [&](int text) { return widthOf(at(text).text()); };
        // A second text may be a short subtitle of one line, as long as both together fit the
        // width of a title. A group without text ends with -1, as its size is neither one nor two.
        const bool isHeadline = texts.size() == 1 || (texts.size() == 2 && at(texts[1]).lines.size() == 1 &&
                                                      width(texts[1]) <= shortLine * 3 / 2 &&
                                                      width(texts[0]) + width(texts[1]) <= longestTitle);
        return isHeadline ? texts.first() : -1;
    }

    // Asks for the first line, so the text must have one; those in m_texts all passed hasText.
    bool canBeTitle(int text) const
    {
        return widthOf(at(text).text()) <= longestTitle && at(text).lines.size() <= 3 &&
               at(text).lines.first().mark == Mark::None && !hasSentenceBelowBlank(at(text));
    }

    // On the same row, in letters as large: the topic, with its part behind it.
    bool leads(int text, int other) const
    {
        // With a height of 40, the centres must differ by less than 10. Letters of 39 can lead
        // letters of 40, those of 38 can't. The two boxes may overlap by 2 points.
        const QRectF one = at(text).seen(), there = at(other).seen();
        return one.right() <= there.left() + 2 && std::abs(one.center().y() - there.center().y()) < one.height() / 4 &&
               at(text).size() > 0.95 * at(other).size();
    }

    // Some write all that a slide says into the place of its title.
    bool isParagraph(int text) const
    {
        constexpr int longest = 140; // in Latin letters
        constexpr double highest = 0.35;
        const SlideShape& one = at(text);
        // Width alone does not make a paragraph, since a long title can be one sentence. Beyond
        // 140 it also takes a tall box, more than three lines, or a line that begins as a point
        // does.
        return hasSentenceBelowBlank(one) ||
               (widthOf(one.text()) > longest &&
                (one.seen().height() > highest * m_height || one.lines.size() > 3 ||
                 std::any_of(one.lines.begin(), one.lines.end(), [](const SlideLine& line) {
                     return line.mark != Mark::None || line.text.trimmed().startsWith('-');
                 })));
    }

    // In letters as small as those of a text.
    bool hasSentenceBelowBlank(const SlideShape& one) const
    {
        constexpr double largest = 18; // points, on a slide of the usual size
        for (int i = 1; i < one.lines.size(); ++i) {
            const SlideLine &line = one.lines[i], &above = one.lines[i - 1];
            // Starts count letters, with one for each line end. A line of 10 letters at 0 is
            // followed by one at 11; a start of 12 or more tells of a blank line between them.
            if (line.start > above.start + above.text.size() + 1 && line.size < largest * m_scale &&
                widthOf(line.text) > longSentence)
                return true;
        }
        return false;
    }

    // Of several stated titles the topmost wins, and at equal height the first. Those that are
    // really paragraphs are passed over, which leaves the choice to the other rules.
    int stated() const
    {
        int best = -1;
        for (const int shape : m_shapes)
            if (at(shape).hasText() && (at(shape).placeholder == "title" || at(shape).unitType == "a") &&
                !isParagraph(shape))
                if (best < 0 || at(shape).seen().top() < at(best).seen().top())
                    best = shape;
        return best;
    }

    // Such as the answers of a quiz, which stand alike on each of its slides.
    bool isOneOfSeveral(int text) const
    {
        const SlideShape& one = at(text);
        // Painted boxes with letters of nearly one size and similar heights are a set. For a box
        // 40 high, another between 20 and 60 counts, and neither of them is then a title.
        return one.isPainted && std::any_of(m_texts.begin(), m_texts.end(), [&](int other) {
                   const SlideShape& there = at(other);
                   return other != text && there.isPainted && std::abs(there.size() - one.size()) < 0.5 &&
                          std::abs(there.box.height() - one.box.height()) < 0.5 * one.box.height();
               });
    }

    // At one place on many slides, with other words on each.
    int repeated() const
    {
        constexpr double lowest = 0.8, perPointDown = 0.08, muchLarger = 1.2;
        // Height on the page weighs against size. At scale 1, letters of 24 with their top at 30
        // rank 21.6, letters of 40 at 300 rank 16, so the smaller text higher up wins.
        const auto rank = [&](int text) { return (at(text).size() - perPointDown * at(text).seen().top()) / m_scale; };
        int best = -1;
        for (const int text : m_texts)
            if (at(text).likes.slides >= 2 && canBeTitle(text) && !isOneOfSeveral(text) &&
                at(text).seen().top() <= lowest * m_height && (best < 0 || rank(text) > rank(best)))
                best = text;
        // A second pass, since the best text must be known first: if another stands to its left on
        // the same row, that one is the topic and takes its place.
        for (const int text : m_texts)
            if (best >= 0 && at(text).likes.slides >= 2 && canBeTitle(text) && leads(text, best))
                best = text;
        // A text above it in letters more than 1.2 times as large is the better title, though it
        // does not recur. Then this rule gives up and the next ones choose.
        const bool isBelowLarger = best >= 0 && std::any_of(m_texts.begin(), m_texts.end(), [&](int other) {
                                       return at(other).seen().top() < at(best).seen().top() &&
                                              at(other).size() > muchLarger * at(best).size();
                                   });
        return isBelowLarger ? -1 : best;
    }

    // A group may hold the real title, among other words.
    bool isOutdone(int text) const
    {
        constexpr double muchLarger = 1.5;
        // Searches every shape of the slide, because members of groups need not be in the list
        // given to the finder.
        return std::any_of(m_content.shapes.begin(), m_content.shapes.end(), [&](const SlideShape& other) {
            return other.group >= 0 && other.size() > muchLarger * at(text).size();
        });
    }

    // The largest letters, or the only text at the top.
    int largest() const
    {
        // Counts all that competes for the eye: words, pictures and other content. Forms, lines
        // and groups without words don't count, so a decorated slide can still pass as a nearly
        // empty one.
        const auto around = std::count_if(m_shapes.begin(), m_shapes.end(), [&](int shape) {
            const Kind kind = at(shape).kind;
            return (kind != Kind::Text && kind != Kind::Line && kind != Kind::Group) || m_content.hasWords(shape);
        });
        const bool isCover = m_content.index == 1 && m_content.count > 1;
        for (const int text : m_texts) {
            const SlideShape& one = at(text);
            const bool isAtTop = one.seen().center().y() < m_height * headZone;
            if (canBeTitle(text) &&
                (isAtTop || (around <= (isCover ? mostAroundCover : mostAround) && !isOutdone(text))) &&
                std::all_of(m_texts.begin(), m_texts.end(), [&](int other) {
                    const bool isAbove = isAtTop && at(other).seen().top() > one.seen().center().y();
                    // Texts below one at the top may be slightly larger: 40 stands against 42, as
                    // 42 times 0.95 is 39.9. Against others it must clearly be the largest: 40
                    // beats 35, which needs 39.2, but not 36.
                    return other == text || one.size() >= at(other).size() * (isAbove ? 0.95 : 1.12);
                }))
                return text;
        }
        return -1;
    }

    // Above all other words, also where a drawing has larger letters.
    int headline() const
    {
        constexpr double lowest = 0.18, overUsual = 1.2;
        const double usual = m_content.usualSize(m_texts);
        for (const int text : m_texts) {
            const QRectF box = at(text).seen();
            if (canBeTitle(text) && at(text).lines.size() <= 2 && box.center().y() < lowest * m_height &&
                at(text).size() >= overUsual * usual && std::all_of(m_shapes.begin(), m_shapes.end(), [&](int other) {
                    // A group has the words of its members, so the one this text belongs to is
                    // left out; it would otherwise compete with its own headline. The 2 points
                    // forgive boxes that are not quite level.
                    return other == text || at(text).group == other || !m_content.hasWords(other) ||
                           at(other).seen().top() > box.top() - 2;
                }))
                return text;
        }
        return -1;
    }

    // A quarter or an abbreviation beside the title, in letters as large.
    bool isMarkBeside(int text) const
    {
        constexpr int longestMark = 4, muchLonger = 3;
        constexpr double asLarge = 0.95;
        const int width = widthOf(at(text).text());
        // "Q3" is 2 wide, so it is a mark if some possible title is at least 6 wide in letters no
        // less than 0.95 of its size.
        return width <= longestMark && std::any_of(m_texts.begin(), m_texts.end(), [&](int other) {
                   return canBeTitle(other) && at(other).size() >= asLarge * at(text).size() &&
                          widthOf(at(other).text()) >= muchLonger * width;
               });
    }

    // A first slide has a title, also where its letters are all alike.
    int firstOnCover() const
    {
        QVector<int> texts = m_texts;
        sortAsRead(m_content, texts);
        // The partition is stable, so texts keep their reading order while marks go behind them. A
        // quarter in the top left corner then doesn't become the title.
        std::stable_partition(texts.begin(), texts.end(), [&](int text) { return !isMarkBeside(text); });
        const bool isCover = m_content.index == 1 && m_content.count > 1 && !texts.isEmpty() && texts.size() <= 4;
        // isCover is false for an empty list, and as it is tested first, texts[0] is not touched
        // then.
        return isCover && at(texts[0]).lines.size() <= 3 && widthOf(at(texts[0]).text()) <= longestTitle &&
                       !isOutdone(texts[0])
                   ? texts[0]
                   : -1;
    }

    const SlideContent& m_content;
    const QVector<int>& m_shapes;
    const double m_height;
    const double m_scale;
    // Indices into all shapes of the slide. A member of a group can be among them although
    // m_shapes holds its group.
    QVector<int> m_texts;
};

} // namespace

int findTitle(const SlideContent& content, const QVector<int>& shapes)
{
    return TitleFinder(content, shapes).run();
}

bool isCount(const QString& text)
{
    // Matches the whole text with one or two digits at its end: "Chapter 12" and "No. 7" are
    // counts, "2024" and "Part 2 of 3" are not. isNumeral adds forms such as "IV.".
    static const QRegularExpression counts("^(part|chapter|section|no|z{4}|z{7})?[\\s.]*\\d{1,2}$",
                                           QRegularExpression::CaseInsensitiveOption);
    return isNumeral(text) || counts.match(text).hasMatch();
}
