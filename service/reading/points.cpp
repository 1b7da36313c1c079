/*
 * Turns the lines of a text box into passages with levels, and these into items with a number, a
 * heading and details. BoxReader strips typed bullets, joins lines that belong together and then
 * finds the levels, each step on the result of the one before. takeLead can split off a line above
 * the list, itemsOf groups passages by level, and refineItems moves numbers and headings into
 * their own fields and judges what kind of list it is. Parts refer to the slide by shape, line,
 * start and length, so cutting a text just shifts these numbers.
 */
#include "service/reading/points.h"

#include "service/reading/counts.h"
#include "service/reading/quotations.h"

#include <QRegularExpression>

#include <algorithm>

namespace
{

constexpr double marginStep = 8; // points; margins that differ less are one level
// Both are widths as widthOf counts them. A line wider than the first without an end mark looks
// broken off; text wider than the second is prose even without an end mark.
constexpr int longSentence = 75;
constexpr int longParagraph = 110;

// Masked texts have plain marks for the Chinese ones, with no blank behind, and '*' for signs that they don't know.
const QRegularExpression typedBullet("^\\s*(?:[•●○■□◆◇▪►▶➢✓·※]\\s*|[-–—*]\\s+|\\*(?=\\p{Han}|\\p{Lu}))");
// The digit test behind the sign keeps "3.5" whole, and at most two digits keep "2024." a year. A
// letter needs a blank behind it. Blanks after the mark are part of the match, so its length leads
// straight to the first word.
const QRegularExpression
    typedNumber("^(?:\\(?\\d{1,2}(?:\\.\\)|[.)、．）])(?!\\d)|（\\d{1,2}）|\\(?[A-Za-z](?:\\)\\.?|\\.)(?=\\s)"
                "|[①-⑳]|[一二三四五六七八九十]{1,2}、)\\s*");
// Also accepts the end of the text, because a letter already taken into the number of an item,
// such as "A)", stands there alone.
const QRegularExpression typedLetter("^\\(?[A-Za-z](?:\\)\\.?|\\.)(?:\\s|$)");
// Items that all begin this way follow each other in time even without numbers: "2019", "Q3",
// "10:30", "May 12:" or "First".
const QRegularExpression
    dated("^(?:(?:Q\\d\\s)?(?:19|20|00)\\d\\d\\b|(?:19|20|00)\\d\\d年|\\d{1,2}(?:[./:]\\d\\d|月)|Q\\d\\b|"
          "\\p{L}{3,8} \\d{1,2}\\s*[:–—-]|第[\\d一二三四五六七八九十]|首先|其次|最后|"
          "(?:First|Second|Third|Then|Finally)\\b)");
// A plain colon needs a blank behind it or a Han character beside it, so "10:30" stays whole. A
// dash needs blanks on both sides, which spares "well-known".
const QRegularExpression separator("\\s*(?:：|:\\s|:(?=\\p{Han})|(?<=\\p{Han}):|\\s[–—-]\\s|——)\\s*");
// A plain point ends a sentence before a capital letter or at the end of the text, so "approx. 5"
// is not cut.
const QRegularExpression sentenceEnd("[.!?](?:\\s+(?=\\p{Lu})|$)|[。！？；]|(?<=\\p{Han})[!?;]");

// Also a path. It stands by itself.
bool isAddress(const QString& text)
{
    static const QRegularExpression one("^[!-~]+[@/.][!-~]+$");
    return text.contains(one);
}

bool endsSentence(const QString& text)
{
    // Colons and semicolons count as ends, too: what follows them on a new line begins something
    // new. The test for empty text must come first, as back() needs a letter.
    return !text.isEmpty() && QStringLiteral(".!?:;。！？：；").contains(text.back());
}

TextPart trimmed(const SlideContent& content, TextPart part)
{
    const QString text = textOf(content, part);
    const QString words = text.trimmed();
    // Everything before the first letter of the trimmed words is blank, so the first place where
    // that letter occurs is where they begin. A part with blanks alone keeps its start and gets
    // length 0.
    part.start += words.isEmpty() ? 0 : text.indexOf(words.front());
    part.length = words.size();
    return part;
}

TextPart without(TextPart part, int letters)
{
    part.start += letters;
    part.length -= letters;
    return part;
}

// A short line above a long text: no line ends so early by itself.
bool isHeadingOf(const QString& line, const QString& text)
{
    return widthOf(line) <= shortLine && widthOf(text) > shortLine;
}

class BoxReader
{
public:
    BoxReader(const SlideContent& content, int shape)
        : m_content(content)
        , m_lines(content.shapes[shape].lines)
        , m_passages(linesAsPassages(content, shape))
    {
    }

    Passages run()
    {
        // Dates are found before lines are joined, because joining asks which numbers count.
        // Levels need whole passages. findLevelsByMarks and findNotes give up once there is a
        // level, so they must follow the steps with stronger signs.
        takeTypedBullets();
        findDates();
        joinBrokenLines();
        findLevels();
        findBlocks();
        findLevelsByMarks();
        findNotes();
        return m_passages;
    }

private:
    // Stands for the whole passage in questions of margin, level and bold letters; the lines
    // joined to it are not asked.
    const SlideLine& first(const Passage& passage) const { return m_lines[passage.parts.first().line]; }

    // Then a star at the front can be a word of one letter, too.
    bool hasMaskedLetters() const
    {
        static const QRegularExpression letters("\\*{3}|[A-Za-z]\\*|\\*[a-z]");
        return std::any_of(m_content.shapes.begin(), m_content.shapes.end(),
                           [](const SlideShape& shape) { return shape.text().contains(letters); });
    }

    static bool isWithinBullet(const SlideLine& line) { return line.followsBreak && line.mark != Mark::None; }

    // "* without the children" explains a word with a star; lists have more of them.
    bool hasOneStar() const
    {
        return std::count_if(m_passages.begin(), m_passages.end(), [this](const Passage& passage) {
                   return textOf(m_content, passage.parts).startsWith('*');
               }) == 1;
    }

    void takeTypedBullets()
    {
        // Asked before the loop, which strips the stars: with two starred lines, the second would
        // be the only one left once the first is done, and would be taken for a note.
        const bool isNoteStar = hasOneStar();
        for (Passage& passage : m_passages) {
            const SlideLine& line = first(passage);
            // A line after a break belongs to the bullet of the line before it and has none of its
            // own, though the slide gives it the same mark.
            passage.mark = line.followsBreak ? Mark::None : line.mark;
            const QString text = textOf(m_content, passage.parts);
            const int typed = typedBullet.match(text).capturedLength();
            const bool mayBeAnyWord =
                text.startsWith('*') && (isNoteStar || isWithinBullet(line) || hasMaskedLetters());
            // A line that is nothing but a bullet sign keeps it, so that no passage loses all its
            // letters here.
            if (typed == 0 || typed >= passage.parts.first().length || mayBeAnyWord)
                continue;
            passage.parts.first() = without(passage.parts.first(), typed);
            passage.mark = Mark::Bullet;
        }
    }

    // "24. February", "1. April": numbers that don't follow each other are words of their lines.
    void findDates()
    {
        QMap<QString, QStringList> marks; // by their form
        for (const Passage& passage : qAsConst(m_passages)) {
            const QString text = textOf(m_content, passage.parts), mark = text.left(typedNumberLength(text)).trimmed();
            if (!mark.isEmpty())
                marks[formOfMark(mark)] += mark;
        }
        // A form seen once tells nothing and still counts. With "24." and "1." the count fails,
        // and from then on no mark of that form is taken for a number in this box.
        for (auto one = marks.begin(); one != marks.end(); ++one)
            if (one->size() > 1 && !countOn(*one))
                m_dates += one.key();
    }

    // It begins with a typed number or letter.
    bool counts(const QString& text) const
    {
        const QString mark = text.left(typedNumberLength(text)).trimmed();
        return !mark.isEmpty() && !m_dates.contains(formOfMark(mark));
    }

    // Whether a line continues the passage before it. The order of the tests is the rule: first
    // what surely joins, then what surely separates, then weaker hints. Moving one changes the
    // answer for lines that meet several. Both texts need at least one letter, since their fronts
    // are read.
    bool goesOn(const Passage& before, const Passage& passage) const
    {
        const SlideLine& line = first(passage);
        const QString text = textOf(m_content, passage.parts);
        const QString earlier = textOf(m_content, before.parts);
        // "Write to" and an address on the second and last line of one paragraph are one passage.
        // After a sentence, a colon or another address, the address stands by itself.
        if (isAddress(text) && endsPair(passage) && !endsSentence(earlier) && !isAddress(earlier))
            return true;
        if (isWithinBullet(line) && text.startsWith('*')) // or an arrow, masked
            return true;
        // A long plain line without an end, followed by one pushed in with blanks, was wrapped by
        // hand. A digit in front means a row of figures instead.
        if (before.mark == Mark::None && passage.mark == Mark::None && isIndentedBelow(passage, before) &&
            isLongUnfinished(before.parts.last()) && !text.front().isDigit())
            return true;
        const bool isApart = standApart(m_content, before.parts.last(), passage.parts.first());
        // Signs of a new beginning: a mark or typed number, an address, a change to or from bold,
        // a deeper level, or a plain line above that had room for the next word.
        if ((isApart && !line.followsBreak && before.mark == Mark::None) || isAddress(text) ||
            passage.mark != Mark::None || counts(text) || line.bold != first(before).bold ||
            (!line.followsBreak && line.level > first(before).level))
            return false;
        // A short bulleted line such as "Tools:" announces what follows the break, so it must not
        // swallow the first of its details.
        if (line.followsBreak && before.mark != Mark::None && earlier.endsWith(':') && widthOf(earlier) <= shortLine)
            return false;
        if (before.mark != Mark::None && !text.front().isLower() && isHeadingOf(earlier, text))
            return false;
        // Inside a bullet a line after a break goes on. In a plain paragraph it does so if it
        // begins with a small letter or the text before is too wide for a short line; two short
        // lines with capitals stay apart.
        if (line.followsBreak && (before.mark != Mark::None || !endsSentence(earlier)))
            return before.mark != Mark::None || text.front().isLower() || widthOf(earlier) > shortLine;
        if (endsSentence(earlier))
            return false;
        // Once one line in the box is known to break off in the middle of a sentence, its plain
        // neighbours without an end mark are joined as well, unless the upper one is short and
        // leaves room.
        if (m_isBrokenByHand && before.mark == Mark::None && (!isApart || isLongUnfinished(before.parts.last())))
            return true;
        if (before.mark == Mark::None && widthOf(earlier) > shortLine &&
            QStringLiteral(",،，").contains(earlier.right(1)))
            return true;
        // "Beans and" with a bullet, then "peas" without one, become one point. Between plain
        // lines the earlier one must begin with a capital, so lists in small letters stay lists.
        return (text.front().isLower() && (before.mark != Mark::None || earlier.front().isUpper())) ||
               (isIndentedBelow(passage, before) && before.mark != Mark::None &&
                !text.front().isDigit()); // rows of numbers stay rows
    }

    // It is the second line of a paragraph that has no more.
    bool endsPair(const Passage& passage) const
    {
        // Looks one line back and one ahead, so a paragraph of three or more lines does not
        // qualify; such a block is more likely an address with several rows.
        const int line = passage.parts.first().line;
        return line > 0 && m_lines[line].followsBreak && !m_lines[line - 1].followsBreak &&
               (line + 1 == m_lines.size() || !m_lines[line + 1].followsBreak);
    }

    // With typed blanks or tabs.
    bool isIndentedBelow(const Passage& passage, const Passage& before) const
    {
        return first(passage).text.front().isSpace() && !first(before).text.front().isSpace();
    }

    bool isLongUnfinished(const TextPart& line) const
    {
        const QString text = textOf(m_content, line);
        return !endsSentence(text) && widthOf(text) > longSentence;
    }

    // Somebody has ended its lines by hand: one begins in the middle of a sentence. Where no line has an end mark, long
    // ones are points of their own.
    bool isBrokenByHand() const
    {
        if (std::none_of(m_passages.begin(), m_passages.end(),
                         [&](const Passage& one) { return endsSentence(textOf(m_content, one.parts)); }))
            return false;
        for (int i = 1; i < m_passages.size(); ++i)
            if (m_passages[i].mark == Mark::None && m_passages[i - 1].mark == Mark::None &&
                isLongUnfinished(m_passages[i - 1].parts.last()) &&
                textOf(m_content, m_passages[i].parts).front().isLower())
                return true;
        return false;
    }

    void joinBrokenLines()
    {
        // Judged before any line is joined, since goesOn reads it and joining would hide the
        // broken places.
        m_isBrokenByHand = isBrokenByHand();
        Passages joined;
        for (const Passage& passage : qAsConst(m_passages)) {
            // Compares with the passage as joined so far, not with the single line above, so a
            // paragraph can grow over many lines while its mark stays that of the first.
            if (!joined.isEmpty() && goesOn(joined.last(), passage))
                joined.last().parts += passage.parts;
            else
                joined.append(passage);
        }
        m_passages = joined;
    }

    // Whether the passage stands below the other in the outline.
    bool isBelow(const Passage& passage, const Passage& other) const
    {
        // Tests run from strong to weak: the level set in the slide, bold headings, hanging text,
        // bullets as headings, marks, and margins last. Each answer ends the search, so a margin
        // can't overrule a level.
        const SlideLine& line = first(passage);
        const SlideLine& above = first(other);
        if (line.level != above.level)
            return line.level > above.level;
        const QString text = textOf(m_content, other.parts);
        const bool isHeading = other.mark == Mark::None && !counts(text);
        if (above.bold && !line.bold && m_hasBoldHeadings)
            return true;
        // A bold line that begins like the first passage is a heading itself and closes all that
        // is open above it.
        if (line.bold && m_hasBoldHeadings && beginsAlike(passage, m_passages.first()))
            return false;
        if (hangsBelow(line, above) && passage.mark == Mark::None && other.mark == Mark::Bullet)
            return true;
        if (m_hasBulletHeadings)
            return passage.mark == Mark::None && other.mark == Mark::Bullet;
        if (passage.mark != other.mark && passage.mark != Mark::None && isHeading)
            return true;
        // Text after a break in a bullet goes below it. A typed number of the same form as the one
        // above is its equal, so "2." does not sink under "1.".
        if (((line.followsBreak && !above.followsBreak) || isIndentedBelow(passage, other)) &&
            other.mark != Mark::None && passage.mark == Mark::None)
            return !isTypedNumber(passage) || formOfMark(typedMarkOf(passage)) != formOfMark(typedMarkOf(other));
        // With the other at 10, a margin of 20 is below it and one of 18 is not. Numbers are left
        // out, as wide ones may be set further in without being deeper.
        return line.margin > above.margin + marginStep &&
               (passage.mark != Mark::Number || other.mark != Mark::Number) &&
               !counts(textOf(m_content, passage.parts));
    }

    // It begins where the words of the bullet above it do, not where the bullet stands.
    static bool hangsBelow(const SlideLine& line, const SlideLine& above)
    {
        constexpr double near = 2; // points
        // A bullet with margin 18 and indent -18 has its sign at 0 and its words at 18. A plain
        // line with margin 18 and indent 0 starts there, too, so it hangs below. Boxes must begin
        // at the same place for the margins to be comparable.
        return !line.box.isEmpty() && !above.box.isEmpty() &&
               std::abs(line.margin + line.indent - above.margin) < near && above.margin > marginStep &&
               std::abs(line.box.left() - above.box.left()) < near;
    }

    bool beginsAlike(const Passage& one, const Passage& other) const
    {
        return one.mark == other.mark && std::abs(first(one).margin - first(other).margin) <= marginStep;
    }

    // Where bullets stand before all lines, bold ones lead when none of them follows another.
    bool hasBoldHeadings() const
    {
        const auto isBold = [&](const Passage& passage) { return first(passage).bold; };
        // A heading needs something below it, so a bold last passage shows that bold letters mean
        // something else here.
        if (m_passages.isEmpty() || !isBold(m_passages.first()) || isBold(m_passages.last()))
            return false;
        const Passage& model = m_passages.first();
        if (model.mark == Mark::None || model.mark != m_passages.last().mark)
            return true;
        int headings = 0;
        for (int i = 0; i < m_passages.size(); ++i) {
            if (first(m_passages[i]).level != first(model).level)
                return false;
            if (!isBold(m_passages[i]))
                continue;
            // The next passage exists: the last one is not bold, as tested above, so a bold one
            // has a successor.
            if (isBold(m_passages[i + 1]) || !beginsAlike(m_passages[i], model))
                return false;
            ++headings;
        }
        // One bold bullet among plain ones may be mere emphasis; two or more that alternate with
        // plain ones are headings.
        return headings > 1;
    }

    // Where some bullets stand further in than others, those that stand alike are equals, bold or not.
    bool hasMargins() const
    {
        const auto isMarked = [](const Passage& passage) { return passage.mark != Mark::None; };
        const auto model = std::find_if(m_passages.begin(), m_passages.end(), isMarked);
        // Without any marked passage the model is the end of the list. The range is then empty and
        // the model is not read.
        return std::any_of(model, m_passages.end(), [&](const Passage& one) {
            return isMarked(one) && std::abs(first(one).margin - first(*model).margin) > marginStep;
        });
    }

    // Short bullets, each with a plain paragraph of its own below it.
    bool hasBulletHeadings() const
    {
        int bullets = 0;
        for (int i = 0; i < m_passages.size(); ++i) {
            // Plain passages are checked together with the bullet above them, and a bold first
            // line may be the heading of the whole box. Any other marked passage must be a short
            // bullet with a plain, longer text behind it.
            if (m_passages[i].mark == Mark::None || (i == 0 && first(m_passages[i]).bold))
                continue;
            if (m_passages[i].mark != Mark::Bullet || i + 1 == m_passages.size() ||
                m_passages[i + 1].mark != Mark::None ||
                !isHeadingOf(textOf(m_content, m_passages[i].parts), textOf(m_content, m_passages[i + 1].parts)))
                return false;
            ++bullets;
        }
        return bullets >= 2;
    }

    // A count that was typed under the words of a bullet belongs to it.
    bool countsBelow(const Passage& passage, const Passage& before) const
    {
        // The number may stand up to 8 points left of the bullet: for a bullet at 18, a margin of
        // 11 is near enough and 10 is not. Later numbers of the count return to the first through
        // goesOnWith.
        return m_hasMargins && before.mark == Mark::Bullet && isTypedNumber(passage) &&
               beginsCount(typedMarkOf(passage)) && first(passage).margin > first(before).margin - marginStep;
    }

    // Where margins tell the levels, a bullet has that of an earlier one that stands alike, whatever came between them;
    // typed numbers go on where their count began.
    bool goesOnWith(const Passage& passage, const Passage& earlier) const
    {
        if (!m_hasMargins || first(passage).level != first(earlier).level)
            return false;
        if (passage.mark != Mark::None)
            return beginsAlike(passage, earlier);
        const QString mark = typedMarkOf(passage);
        // A first number such as "1." opens a count of its own and must not go back to an earlier
        // one; "2." may, if its form is the same.
        return isTypedNumber(passage) && isTypedNumber(earlier) && !beginsCount(mark) &&
               formOfMark(mark) == formOfMark(typedMarkOf(earlier));
    }

    // The plain text below a bullet ends where the next one begins that stands alike.
    bool endsTextBelow(const Passages& open, const Passage& passage) const
    {
        if (open.size() < 2 || passage.mark == Mark::None || open.last().mark != Mark::None)
            return false;
        // The bullet is the passage right above the open plain text. If the new one matches it,
        // the text is closed, even where isBelow would have put the new bullet under that text.
        const Passage& bullet = open[open.size() - 2];
        return beginsAlike(passage, bullet) && first(passage).level == first(bullet).level;
    }

    void findLevels()
    {
        // These must be set before the loop, as isBelow, countsBelow and goesOnWith read them.
        m_hasBulletHeadings = hasBulletHeadings();
        m_hasBoldHeadings = hasBoldHeadings();
        m_hasMargins = hasMargins();
        Passages open; // the passages above the current one
        for (Passage& passage : m_passages) {
            // Searches from the innermost passage outwards, so the nearest equal wins.
            const auto equal = std::find_if(open.rbegin(), open.rend(),
                                            [&](const Passage& earlier) { return goesOnWith(passage, earlier); });
            // Drops the equal passage and all below it. With three open and a match at index 1,
            // one stays open and the new passage gets level 1, as its equal had.
            if (equal != open.rend())
                open.resize(open.rend() - equal - 1);
            else if (open.isEmpty() || !countsBelow(passage, open.last()))
                while (!open.isEmpty() && (endsTextBelow(open, passage) || !isBelow(passage, open.last())))
                    open.removeLast();
            // The level is the number of passages left open, so the first gets 0 and none can be
            // more than one deeper than the passage before it.
            passage.level = open.size();
            open.append(passage);
        }
    }

    bool isTypedNumber(const Passage& passage) const
    {
        return passage.mark == Mark::None && counts(textOf(m_content, passage.parts));
    }

    // What was typed before it.
    QString typedMarkOf(const Passage& passage) const
    {
        const TextPart& part = passage.parts.first();
        const QString text = textOf(m_content, part), bullet = m_lines[part.line].text.left(part.start).trimmed();
        const int length = typedNumberLength(text);
        // A sign cut off earlier lies before the part's start and can still be read in the line.
        // For "- 1. Dig" the answer is "-", for "1. Dig" it is "1.". A number with nothing behind
        // it is text, not a mark.
        return bullet.isEmpty() && length < text.size() && counts(text) ? text.left(length).trimmed() : bullet;
    }

    // "For whom: beginners", "What it does:", "1. ...", "2. ...": the plain lines are equals, the numbered ones belong
    // to the one before them.
    bool colonsLeadToNumbers(const QStringList& marks) const
    {
        bool doesOne = false;
        for (int i = 0; i < marks.size(); ++i) {
            if (!marks[i].isEmpty())
                continue;
            const bool leads = i + 1 < marks.size() && !marks[i + 1].isEmpty() && beginsCount(marks[i + 1]);
            // One plain line beside the numbers that doesn't end in a colon breaks the pattern. At
            // least one colon must also lead to a first number, otherwise nothing is gained.
            if ((leads || (i > 0 && !marks[i - 1].isEmpty())) && !endsInColon(textOf(m_content, m_passages[i].parts)))
                return false;
            doesOne |= leads;
        }
        return doesOne;
    }

    // In outlines that were typed or pasted, all lines can have the same bullet of their frame, or none: "一、" stands
    // above "1.", and above plain lines that follow each of them. Plain lines above "1." or "-" are headings.
    void findLevelsByMarks()
    {
        QStringList marks, forms;
        for (const Passage& passage : qAsConst(m_passages)) {
            // A level found through margins or bold letters is the better witness, so this step
            // then leaves everything as it is.
            if (passage.level > 0)
                return;
            marks += typedMarkOf(passage);
            forms += formOfMark(marks.last());
        }
        const int count = m_passages.size();
        if (count - forms.count(QString()) < 2) // one number alone can be a part of its sentence
            return;
        int followed = 0;
        bool areHeadings = forms.first().isEmpty();
        for (int i = 0; i < count; ++i) {
            const bool isPlain = forms[i].isEmpty();
            // Counts plain lines right behind marked ones. One may be a closing remark; from two
            // on, they are taken as explanations and go below their marks.
            followed += i > 0 && isPlain && !forms[i - 1].isEmpty();
            // Plain lines are headings if each is followed by the same mark as the first one is.
            // In "Tools", "1. Spade", "Plants", "1. Beans" both have "1." behind them, so they get
            // level 0 and the numbers level 1.
            areHeadings &= !isPlain || (i + 1 < count && !marks[i + 1].isEmpty() && marks[i + 1] == marks[1]);
        }
        areHeadings |= colonsLeadToNumbers(marks);
        const bool hasLead = forms.first().isEmpty() && endsInColon(textOf(m_content, m_passages.first().parts));
        // hasLead serves as an index here: behind a lead the second line has to be marked,
        // otherwise the first. There are at least two lines at this point.
        if (!areHeadings && forms[hasLead].isEmpty())
            return;
        QStringList open;
        // A lead keeps level 0 and is skipped; the rest then starts at level 1.
        for (int i = hasLead && !areHeadings; i < count; ++i) {
            if (forms[i].isEmpty()) {
                // Under headings a plain line goes back to 0, and the open forms are dropped so
                // that numbers below it start afresh. Otherwise it goes one below the current
                // mark, or to the outermost level if few such lines exist.
                m_passages[i].level = areHeadings ? 0 : hasLead + (followed > 1 ? open.size() : 0);
                open = areHeadings ? QStringList() : open;
                continue;
            }
            // "一、", "1.", "2.", "二、", "1." get 0, 1, 1, 0, 1: a known form returns to its level
            // and closes deeper ones, a new form that begins a count opens one. A new form that
            // doesn't begin one stays at the current level.
            if (const int known = open.indexOf(forms[i]); known >= 0)
                open = open.mid(0, known + 1);
            else if (open.isEmpty() || beginsCount(marks[i]))
                open += forms[i];
            m_passages[i].level = (hasLead || areHeadings) + open.size() - 1;
        }
    }

    // Plain lines in blocks with blank lines between them: the first of each leads, unless it goes on, as verses do.
    // Sentences may stand alone before an address.
    void findBlocks()
    {
        QVector<int> starts;
        for (int i = 0; i < m_passages.size(); ++i) {
            const int line = m_passages[i].parts.first().line;
            if (m_passages[i].level > 0 || m_passages[i].mark != Mark::None)
                return;
            // The line before ends at its start plus its length, and one more is the line end.
            // Anything beyond that is a blank line, so a new block starts here.
            if (i == 0 || m_lines[line].start > m_lines[line - 1].start + m_lines[line - 1].text.size() + 1)
                starts += i;
        }
        const auto standsAlone = [&](int start) {
            return starts.contains(start + 1) || start + 1 == m_passages.size();
        };
        // The last block counts as an address if it has three passages or more; its first then
        // leads the others.
        const bool endsInAddress = !starts.isEmpty() && starts.last() + 2 < m_passages.size();
        const bool areHeadings = std::all_of(starts.begin(), starts.end(), [&](int start) {
            const QString text = textOf(m_content, m_passages[start].parts);
            // A block of one passage is allowed just before such an address. Others need a short
            // first line; a comma at its end shows that it goes on, as in verse.
            return standsAlone(start) ? endsInAddress : widthOf(text) <= shortLine && !text.endsWith(',');
        });
        // A single block is an ordinary paragraph and needs no levels.
        for (int i = 0; starts.size() > 1 && areHeadings && i < m_passages.size(); ++i)
            m_passages[i].level = starts.contains(i) ? 0 : 1;
    }

    // "Note:" among plain paragraphs belongs to the one below it.
    void findNotes()
    {
        if (std::any_of(m_passages.begin(), m_passages.end(),
                        [](const Passage& one) { return one.level > 0 || one.mark != Mark::None; }))
            return;
        const auto announces = [&](int i) { return endsInColon(textOf(m_content, m_passages[i].parts)); };
        // Starts at 1, as a colon in the first line may announce the whole box. The text below
        // must be followed by another announcement or by the end, so that one note can't claim
        // several paragraphs' first one.
        for (int i = 1; i + 1 < m_passages.size(); ++i)
            if (announces(i) && !announces(i + 1) && (i + 2 == m_passages.size() || announces(i + 2)) &&
                isHeadingOf(textOf(m_content, m_passages[i].parts), textOf(m_content, m_passages[i + 1].parts)))
                m_passages[i + 1].level = 1;
    }

    // The slide must outlive the reader, which holds references to it and its lines. m_passages
    // starts with one passage for each line, and each step changes it in place.
    const SlideContent& m_content;
    const QVector<SlideLine>& m_lines;
    Passages m_passages;
    QStringList m_dates; // forms of marks that don't count
    bool m_hasBoldHeadings = false;
    bool m_hasBulletHeadings = false;
    bool m_hasMargins = false;
    bool m_isBrokenByHand = false;
};

Passage& firstPassage(SlideItem& item)
{
    // An item must have a passage in one of the two; itemsOf makes none without.
    return item.heading.isEmpty() ? item.detail.first() : item.heading.first();
}

bool isLettered(const SlideContent& content, const SlideItem& item)
{
    // The number comes first if there is one, because a letter taken out of the text is found
    // there and no longer in the passage.
    const TextParts parts = item.number + item.passages().first().parts;
    return lineOf(content, parts.first()).isLettered || typedLetter.match(textOf(content, parts.first())).hasMatch();
}

// "3. Which is it?" before "A) ...", "B) ...".
void takeQuestion(const SlideContent& content, Reading& reading)
{
    QVector<SlideItem>& items = reading.items;
    const auto isAnswer = [&](const SlideItem& item) { return isLettered(content, item); };
    // Needs a question and at least two answers. It has to run before takeTypedNumbers: "3."
    // before "A)" and "B)" is no count, so the answers would keep their letters in the text.
    if (items.size() > 2 && reading.lead.isEmpty() && items.first().heading.isEmpty() && !isAnswer(items.first()) &&
        items.first().number.isEmpty() && items.first().detail.first().mark != Mark::Number &&
        std::all_of(items.begin() + 1, items.end(), isAnswer))
        reading.lead = items.takeFirst().detail;
}

void takeTypedNumbers(const SlideContent& content, QVector<SlideItem>& items)
{
    // Gives 0 for an item without a typed number, with nothing behind it, or with a number already
    // taken, and all_of below reads that 0 as a no.
    const auto lengthOfNumber = [&](SlideItem& item) {
        const TextPart& part = firstPassage(item).parts.first();
        const int length = typedNumber.match(textOf(content, part)).capturedLength();
        return length < part.length && item.number.isEmpty() ? length : 0;
    };
    if (items.size() < 2 || !std::all_of(items.begin(), items.end(), lengthOfNumber))
        return;
    QStringList marks;
    for (SlideItem& item : items)
        marks += textOf(content, firstPassage(item).parts.first()).left(lengthOfNumber(item));
    // Numbers such as "24." and "1." that don't follow each other are left in their sentences. Up
    // to here no item has been changed.
    if (!countOn(marks))
        return;
    for (SlideItem& item : items) {
        const int length = lengthOfNumber(item);
        TextPart& part = firstPassage(item).parts.first();
        // From "1. Dig" the match takes 3 letters: the number becomes "1." without its blank and
        // the passage begins at "Dig".
        item.number = {trimmed(content, {part.shape, part.line, part.start, length})};
        part = without(part, length);
        firstPassage(item).mark = Mark::None;
    }
}

// Only where every item has a heading then: a colon here and there is a part of its sentence.
void splitHeadings(const SlideContent& content, QVector<SlideItem>& items)
{
    // Works on a copy, so that an item which can't be split ends the whole attempt and leaves the
    // list untouched.
    QVector<SlideItem> split = items;
    const bool hasPlain = std::any_of(items.begin(), items.end(), [](auto& item) { return item.heading.isEmpty(); });
    for (SlideItem& item : split) {
        // Among plain items, a heading that has a separator itself goes back to the front of its
        // details, where it is split like the others. The points below it remain.
        if (hasPlain && !item.heading.isEmpty() && textOf(content, item.heading).contains(separator))
            item.detail.prepend(item.heading.takeFirst()); // with points of its own below it
        if (!item.heading.isEmpty())
            continue;
        Passage& passage = item.detail.first();
        const TextPart part = passage.parts.first();
        const QString text = textOf(content, part);
        const QRegularExpressionMatch match = separator.match(text);
        const int end = match.capturedStart();
        // Covers a missing separator, whose start is -1, one at the very front, one with nothing
        // behind it, and a beginning too long for a heading.
        if (end <= 0 || match.capturedEnd() >= text.size() || widthOf(text.left(end)) > shortLine)
            return;
        item.heading = {{{{part.shape, part.line, part.start, end}}, 0, passage.mark}};
        item.separator = {{part.shape, part.line, part.start + end, match.capturedLength()}};
        // "Dig: in spring" gives the heading "Dig", the separator ": " and the detail "in spring".
        // The separator is kept as a part of its own, so no letter is lost. The mark moves to the
        // heading.
        passage.parts.first() = without(part, match.capturedEnd());
        passage.mark = Mark::None;
    }
    items = split;
}

} // namespace

Passages linesAsPassages(const SlideContent& content, int shape)
{
    Passages passages;
    const QVector<SlideLine>& lines = content.shapes[shape].lines;
    // Each line yields a passage, also a blank one, so a passage's index is at first that of its
    // line.
    for (int i = 0; i < lines.size(); ++i)
        passages.append(Passage{{trimmed(content, {shape, i, 0, lines[i].text.size()})}});
    return passages;
}

bool standApart(const SlideContent& content, const TextPart& above, const TextPart& below)
{
    constexpr double room = 0.85; // of the widest line
    const QString next = textOf(content, below).trimmed();
    // Parts of different boxes, or of the same line, can't show where a line was ended by hand, so
    // the answer is no.
    if (above.shape != below.shape || above.line == below.line || next.isEmpty())
        return false;
    static const QRegularExpression ownLine("^(?:[-–—*]\\s|[→⇒➔➜])");
    if (lineOf(content, below).followsBreak &&
        (next.contains(ownLine) || endsInColon(textOf(content, above).trimmed())))
        return true;
    double widest = 0;
    // Measured over all lines of the box, as the widest shows how much room a line really had.
    for (const SlideLine& line : content.shapes[above.shape].lines)
        widest = std::max(widest, double(widthOf(line.text.trimmed())));
    // If the next word would have fitted, the line was ended on purpose. With a widest line of 60
    // the limit is 51: a line of 40 before a word of 5 makes 46 and stands apart, one of 50 makes
    // 56 and simply wrapped.
    return widthOf(textOf(content, above).trimmed()) + 1 + widthOf(next.section(' ', 0, 0)) < room * widest;
}

Passages passagesOf(const SlideContent& content, int shape)
{
    return BoxReader(content, shape).run();
}

Passages asOnePassage(const SlideContent& content, int shape)
{
    Passage whole;
    // Keeps the lines as separate parts of one passage; marks and levels are not looked at.
    for (const Passage& line : linesAsPassages(content, shape))
        whole.parts += line.parts;
    return {whole};
}

Passages takeLead(const SlideContent& content, Passages& passages)
{
    // A lead must leave at least two passages, otherwise it is a heading with its text.
    if (passages.size() < 3)
        return {};
    const auto count = [&](int level) {
        return std::count_if(passages.begin() + 1, passages.end(), [=](auto& one) { return one.level == level; });
    };
    const QString text = textOf(content, passages.first().parts);
    // The first passage stands above if no other is at level 0 and two or more are directly below
    // it.
    const bool standsAbove = count(0) == 0 && count(1) >= 2;
    // A colon leads all the rest just when no later passage ends with the same sign: in "For:",
    // "...", "Against:", "..." the first one announces its own part, not the whole list.
    const bool announces = endsInColon(text) && passages[1].level == 0 && passages.first().mark != Mark::Number &&
                           std::none_of(passages.begin() + 1, passages.end(), [&](const Passage& one) {
                               return textOf(content, one.parts).endsWith(text.back());
                           });
    if (!standsAbove && !announces)
        return {};
    Passage lead = passages.takeFirst();
    lead.mark = Mark::None;
    for (Passage& passage : passages)
        passage.level -= standsAbove;
    return {lead};
}

QVector<SlideItem> itemsOf(const Passages& passages)
{
    QVector<SlideItem> items;
    // Taken by value, as its level is lowered for the item and the caller's list must stay as it
    // is.
    for (Passage passage : passages) {
        if (passage.level == 0 || items.isEmpty()) {
            items.append(SlideItem());
        } else {
            // When the first passage from below arrives, what the item had as its detail turns out
            // to be its heading. Levels 0, 1, 2, 0 give one item with a heading and details at 0
            // and 1, then an item with a detail alone.
            if (items.last().heading.isEmpty())
                std::swap(items.last().heading, items.last().detail);
            --passage.level;
        }
        items.last().detail.append(passage);
    }
    return items;
}

bool cutAtEnumeration(const SlideContent& content, Reading& reading)
{
    // A count must begin the text or follow a blank or a sign, so digits inside a word are not cut
    // off.
    static const QString start = "(?:^|(?<=[\\s:;,.：；，。]))";
    static const QRegularExpression ways[] = {
        QRegularExpression("[(（]\\d{1,2}[)）]|[①-⑳]"),
        QRegularExpression(start + "\\d{1,2}(?:\\.\\)|[.)、．）])(?!\\d)(?=\\s*\\S)"),
        QRegularExpression(start + "\\(?[a-h]\\)"),
        QRegularExpression(start + "(?:第?[一二三四五六七八九十][、，是]|首先|其次|再次|然后|最后)"),
        QRegularExpression(start + "(?:First|Second|Third|Fourth|Fifth|Final|Last)(?:ly)?,")};
    if (reading.items.size() != 1 || reading.items.first().passages().size() != 1 || !reading.lead.isEmpty())
        return false;
    // One kind of mark is tried at a time and the first that cuts well wins, so "(1)" and "a)" in
    // one text don't get mixed.
    for (const QRegularExpression& way : ways) {
        Passages pieces(1);
        for (const TextPart& part : reading.items.first().detail.first().parts) {
            int from = 0;
            // Adds the text up to the next mark to the current piece. from starts anew in each
            // line while the pieces go on, so a point may run over a line end.
            const auto addUntil = [&](int end) {
                if (const TextPart piece = trimmed(content, {part.shape, part.line, part.start + from, end - from});
                    piece.length > 0)
                    pieces.last().parts += piece;
                from = end;
            };
            // A new piece is opened after each mark is found, so the mark stays at its front.
            // "Steps: (1) dig (2) sow" becomes "Steps:", "(1) dig" and "(2) sow".
            for (auto counts = way.globalMatch(textOf(content, part)); counts.hasNext(); pieces.append(Passage()))
                addUntil(counts.next().capturedStart());
            addUntil(part.length);
        }
        // Three pieces mean two marks; a single one may be a reference within the sentence.
        if (pieces.size() < 3)
            continue;
        // The first piece is what stood before the first mark. It leaves the list even when it is
        // empty, as in a text that begins with "(1)".
        if (const Passage lead = pieces.takeFirst(); !lead.parts.isEmpty())
            reading.lead = {lead};
        reading.items = itemsOf(pieces);
        return true;
    }
    return false;
}

QVector<SlideItem> sentencesOf(const SlideContent& content, const SlideItem& item)
{
    if (!item.heading.isEmpty() || item.detail.size() != 1)
        return {item};
    Passages sentences(1);
    for (TextPart rest : item.detail.first().parts) {
        while (rest.length > 0) {
            // Each match takes at least one sign, so the rest gets shorter and the loop ends.
            // Without a match the remainder of the line stays in the current sentence, which the
            // next line can finish.
            const QRegularExpressionMatch end = sentenceEnd.match(textOf(content, rest));
            const int length = end.hasMatch() ? end.capturedEnd() : rest.length;
            sentences.last().parts += trimmed(content, {rest.shape, rest.line, rest.start, length});
            rest = without(rest, length);
            if (end.hasMatch())
                sentences.append(Passage());
        }
    }
    // An end mark at the very end has already opened another sentence; the empty one must go
    // before items are made.
    if (sentences.last().parts.isEmpty())
        sentences.removeLast();
    return itemsOf(sentences);
}

void refineItems(const SlideContent& content, Reading& reading)
{
    QVector<SlideItem>& items = reading.items;
    const auto all = [&](auto holds) { return !items.isEmpty() && std::all_of(items.begin(), items.end(), holds); };
    // The question leaves first, so that the remaining items can all be numbered. Numbers come out
    // before headings are split, as they would otherwise end up inside the headings.
    takeQuestion(content, reading);
    takeTypedNumbers(content, items);
    joinSources(content, items);
    reading.isNumbered = items.size() > 1 && all([](SlideItem& item) {
                             return !item.number.isEmpty() || firstPassage(item).mark == Mark::Number;
                         });
    const bool areDated = items.size() > 1 && all([&](SlideItem& item) {
                              return dated.match(textOf(content, firstPassage(item).parts)).hasMatch();
                          });
    // Letters name choices, which don't follow each other.
    reading.isOrdered = areDated || (reading.isNumbered && !isLettered(content, items.last()));
    if (items.size() > 1)
        splitHeadings(content, items);
    // Comes after splitHeadings, since an item with a heading is no prose. A single item without
    // one is prose at any length; several must be plain and wider than 75 with an end mark or 110
    // without. An empty list is not prose.
    reading.isProse = !reading.isNumbered && !areDated && all([&](SlideItem& item) {
        const QString text = textOf(content, item.detail);
        const bool isLong = widthOf(text) > (endsSentence(text) ? longSentence : longParagraph);
        return item.heading.isEmpty() && (items.size() == 1 || (item.detail.first().mark == Mark::None && isLong));
    });
}

void sortByNumbers(const SlideContent& content, Reading& reading)
{
    static const QRegularExpression count("\\d+|[A-Za-z]");
    QMap<int, SlideItem> sorted;
    QSet<int> boxes;
    for (const SlideItem& item : qAsConst(reading.items)) {
        const QString number = count.match(textOf(content, item.number)).captured();
        // One item without a readable number, such as "一、", or tied to an object leaves the whole
        // order as it was.
        if (number.isEmpty() || item.object >= 0)
            return;
        // Letters count from A as 1, in either case, so "b)" is 2. A number that occurs twice
        // replaces the first entry and makes the map smaller than the list, which the check below
        // notices.
        sorted.insert(number.front().isDigit() ? number.toInt() : number.toUpper().front().unicode() - 'A' + 1, item);
        boxes.insert(item.number.first().shape);
    }
    // Distinct numbers that begin at 1 and end at their count have no gaps: 1, 3, 2 get sorted, 1,
    // 2, 4 stay. Within one box the order of the lines is kept. The test for boxes also protects
    // firstKey from an empty map.
    if (boxes.size() > 1 && sorted.size() == reading.items.size() && sorted.firstKey() == 1 &&
        sorted.lastKey() == sorted.size())
        reading.items = sorted.values().toVector();
}

bool endsInColon(const QString& text)
{
    return text.endsWith(':') || text.endsWith(u'：');
}

int typedNumberLength(const QString& text)
{
    // 0 without a number; otherwise the blanks behind it are included.
    return typedNumber.match(text).capturedLength();
}

bool hasOnlySigns(const QString& text)
{
    // Also true for empty text.
    return std::none_of(text.begin(), text.end(), [](QChar one) { return one.isLetterOrNumber(); });
}

bool isNumeral(const QString& text)
{
    // Roman numerals are recognised by their letters, not by their value, and in capitals: "XII"
    // and "IV." pass, "iv" does not.
    static const QRegularExpression numeral("^(?:\\d{1,2}[.、]?|[①-⑳]|[一二三四五六七八九十]|[IVX]{1,4}\\.?)$");
    return numeral.match(text).hasMatch();
}
