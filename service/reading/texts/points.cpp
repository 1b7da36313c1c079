/*
 * Turns the passages of texts into items with numbers, headings and details. takeLead takes off an
 * opening sentence, itemsOf builds items from the levels, and refineItems moves typed numbers,
 * headings and separators out of the text into fields of their own. Letters aren't copied on the
 * way: a TextPart holds shape, line, start and length, and trimmed and without only shift these.
 * Typed numbers and split headings are taken for all items or for none, so that one odd line can't
 * leave a list half changed.
 */
#include "service/reading/texts/points.h"

#include "service/reading/texts/boxreader.h"
#include "service/reading/texts/counts.h"
#include "service/reading/texts/quotations.h"
#include "service/reading/texts/separators.h"

#include <QRegularExpression>

#include <algorithm>

namespace
{

// For texts that don't end like a sentence; those that do are prose from longSentence on.
constexpr int longParagraph = 110;

// No digit may follow a number, so "1.5" isn't one, and a letter needs a blank behind it, which
// keeps "e.g." whole. The blanks at the end belong to the match and are cut off with it.
const QRegularExpression
    typedNumber("^(?:\\(?\\d{1,2}(?:\\.\\)|[.)、．）])(?!\\d)|（\\d{1,2}）|\\(?[A-Za-z](?:\\)\\.?|\\.)(?=\\s)"
                "|[①-⑳]|[一二三四五六七八九十]{1,2}、)\\s*");

// Unlike in typedNumber the text may end here, since a letter can stand alone as an item's number.
const QRegularExpression typedLetter("^\\(?[A-Za-z](?:\\)\\.?|\\.)(?:\\s|$)");

const QRegularExpression
    dated("^(?:(?:Q\\d\\s)?(?:19|20|00)\\d\\d\\b|(?:19|20|00)\\d\\d年|\\d{1,2}(?:[./:]\\d\\d|月)|Q\\d\\b|"
          "\\p{L}{3,8} \\d{1,2}\\s*[:–—-]|第[\\d一二三四五六七八九十]|首先|其次|最后|"
          "(?:First|Second|Third|Then|Finally)\\b)");

// A Latin stop ends a sentence only before a capital or at the end of the text, so "3.5" and "e.g.
// this" aren't cut. Chinese stops need nothing behind them.
const QRegularExpression sentenceEnd("[.!?](?:\\s+(?=\\p{Lu})|$)|[。！？；]|(?<=\\p{Han})[!?;]");

TextPart trimmed(const SlideContent& content, TextPart part)
{
    const QString text = textOf(content, part);
    const QString words = text.trimmed();
    // The first letter that isn't blank is also the first place where that letter occurs, so
    // indexOf finds the number of blanks before it. A blank part keeps its start and gets length
    // 0.
    part.start += words.isEmpty() ? 0 : text.indexOf(words.front());
    part.length = words.size();
    return part;
}

// Gives a reference into the item, so callers can cut the text in place. The item must have at
// least one passage.
Passage& firstPassage(SlideItem& item)
{
    return item.heading.isEmpty() ? item.detail.first() : item.heading.first();
}

bool isLettered(const SlideContent& content, const SlideItem& item)
{
    // Puts the number before the text, so an item that has a number is judged by it and another by
    // its first words.
    const TextParts parts = item.number + item.passages().first().parts;
    return lineOf(content, parts.first()).isLettered || typedLetter.match(textOf(content, parts.first())).hasMatch();
}

// "3. Which is it?" before "A) ...", "B) ...".
void takeQuestion(const SlideContent& content, Reading& reading)
{
    QVector<SlideItem>& items = reading.items;
    const auto isAnswer = [&](const SlideItem& item) { return isLettered(content, item); };
    // At least two answers must follow, and every one must be lettered. The question itself may
    // have no number, letter or heading.
    if (items.size() > 2 && reading.lead.isEmpty() && items.first().heading.isEmpty() && !isAnswer(items.first()) &&
        items.first().number.isEmpty() && items.first().detail.first().mark != Mark::Number &&
        std::all_of(items.begin() + 1, items.end(), isAnswer))
        reading.lead = items.takeFirst().detail;
}

void takeTypedNumbers(const SlideContent& content, QVector<SlideItem>& items)
{
    // Serves as a test too: 0 means no number, one with no text behind it, or an item that has its
    // number already.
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
    // Numbers that don't follow each other, such as days or initials, stay in the text.
    if (!countOn(marks))
        return;
    for (SlideItem& item : items) {
        // The length must be read before item.number is set, for from then on lengthOfNumber gives
        // 0. With "2. Roots" it is 3: the number becomes "2." and the text begins at "Roots".
        const int length = lengthOfNumber(item);
        TextPart& part = firstPassage(item).parts.first();
        item.number = {trimmed(content, {part.shape, part.line, part.start, length})};
        part = without(part, length);
        firstPassage(item).mark = Mark::None;
    }
}

// "Most will do - some may not."
bool goesOnBehindDash(const QString& text, const QRegularExpressionMatch& separator)
{
    // Tells a sentence with an afterthought from a heading by what stands behind the dash: it ends
    // like a sentence and is shorter than what stands before. A colon is never taken so.
    const QString end = text.mid(separator.capturedEnd()).trimmed();
    return !separator.captured().contains(':') && !separator.captured().contains(u'：') && endsSentence(end) &&
           widthOf(end) < widthOf(text.left(separator.capturedStart()));
}

// Only where every item has a heading then: a colon here and there is a part of its sentence.
void splitHeadings(const SlideContent& content, QVector<SlideItem>& items)
{
    // Works on a copy, so the return in the middle of the loop leaves the items as they were.
    QVector<SlideItem> split = items;
    const bool hasPlain = std::any_of(items.begin(), items.end(), [](auto& item) { return item.heading.isEmpty(); });
    for (SlideItem& item : split) {
        // Where others lack a heading, one that holds a separator itself goes back to the detail,
        // so that it is split in the same way as theirs.
        if (hasPlain && !item.heading.isEmpty() && separatorIn(textOf(content, item.heading)).hasMatch())
            item.detail.prepend(item.heading.takeFirst()); // with points of its own below it
        if (!item.heading.isEmpty())
            continue;
        Passage& passage = item.detail.first();
        const TextPart part = passage.parts.first();
        const QString text = textOf(content, part);
        const QRegularExpressionMatch match = separatorIn(text);
        const int end = match.capturedStart();
        // The start is -1 without a separator and 0 when nothing stands before it. One at the very
        // end would leave no detail.
        if (end <= 0 || match.capturedEnd() >= text.size() || widthOf(text.left(end)) > shortLine ||
            goesOnBehindDash(text, match))
            return;
        // In "Rome – Paris: two hours" the colon is at 12, so the heading takes 12 letters from
        // the part's start. The bullet goes with the heading and is then cleared on the detail, in
        // this order.
        item.heading = {{{{part.shape, part.line, part.start, end}}, 0, passage.mark}};
        item.separator = {{part.shape, part.line, part.start + end, match.capturedLength()}};
        passage.parts.first() = without(part, match.capturedEnd());
        passage.mark = Mark::None;
    }
    items = split;
}

} // namespace

// Colons and semicolons count as ends too.
bool endsSentence(const QString& text)
{
    return !text.isEmpty() && QStringLiteral(".!?:;。！？：；").contains(text.back());
}

// The caller must see to it that the part has at least so many letters; the length isn't checked.
TextPart without(TextPart part, int letters)
{
    part.start += letters;
    part.length -= letters;
    return part;
}

Passages linesAsPassages(const SlideContent& content, int shape)
{
    Passages passages;
    const QVector<SlideLine>& lines = content.shapes[shape].lines;
    // Blank lines stay as parts of length 0, so a passage's index is its line's number.
    for (int i = 0; i < lines.size(); ++i)
        passages.append(Passage{{trimmed(content, {shape, i, 0, lines[i].text.size()})}});
    return passages;
}

bool standApart(const SlideContent& content, const TextPart& above, const TextPart& below)
{
    constexpr double room = 0.85; // of the widest line
    const QString next = textOf(content, below).trimmed();
    if (above.shape != below.shape || above.line == below.line || next.isEmpty())
        return false;
    static const QRegularExpression ownLine("^(?:[-–—*]\\s|[→⇒➔➜])");
    // After a break that was typed, a dash or arrow in front or a colon above settles it without
    // measuring.
    if (lineOf(content, below).followsBreak &&
        (next.contains(ownLine) || endsInColon(textOf(content, above).trimmed())))
        return true;
    double widest = 0;
    for (const SlideLine& line : content.shapes[above.shape].lines)
        widest = std::max(widest, double(widthOf(line.text.trimmed())));
    // If the widest line is 40, the limit is 34. A line of 20 with a next word of 6 makes 27, so
    // it was ended on purpose; a line of 30 makes 37 and was merely full.
    return widthOf(textOf(content, above).trimmed()) + 1 + widthOf(next.section(' ', 0, 0)) < room * widest;
}

Passages passagesOf(const SlideContent& content, int shape)
{
    return BoxReader(content, shape).run();
}

Passages asOnePassage(const SlideContent& content, int shape)
{
    Passage whole;
    for (const Passage& line : linesAsPassages(content, shape))
        whole.parts += line.parts;
    return {whole};
}

Passages takeLead(const SlideContent& content, Passages& passages)
{
    if (passages.size() < 3)
        return {};
    const auto count = [&](int level) {
        return std::count_if(passages.begin() + 1, passages.end(), [=](auto& one) { return one.level == level; });
    };
    const QString text = textOf(content, passages.first().parts);
    // Either nothing else is at the top level and two or more are right below it, or a colon
    // announces passages at the top level. For the second, no other passage may end in the same
    // colon, or the first is just one heading among several.
    const bool standsAbove = count(0) == 0 && count(1) >= 2;
    const bool announces = endsInColon(text) && passages[1].level == 0 && passages.first().mark != Mark::Number &&
                           std::none_of(passages.begin() + 1, passages.end(), [&](const Passage& one) {
                               return textOf(content, one.parts).endsWith(text.back());
                           });
    if (!standsAbove && !announces)
        return {};
    Passage lead = passages.takeFirst();
    lead.mark = Mark::None;
    // The bool counts as 1, so levels 1 and 2 become 0 and 1 and itemsOf finds its items at the
    // top. After a mere colon the levels stay.
    for (Passage& passage : passages)
        passage.level -= standsAbove;
    return {lead};
}

// Level 0 opens an item and deeper passages join the last one. Levels 0, 1, 2, 0 give two items:
// the first has a heading and details of levels 0 and 1, the second has only a detail.
QVector<SlideItem> itemsOf(const Passages& passages)
{
    QVector<SlideItem> items;
    for (Passage passage : passages) {
        if (passage.level == 0 || items.isEmpty()) {
            items.append(SlideItem());
        } else {
            // The first deeper passage shows that what was gathered so far is a heading. Later
            // ones find it filled and are just added.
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
    static const QString start = "(?:^|(?<=[\\s:;,.：；，。]))";
    static const QRegularExpression ways[] = {
        QRegularExpression("[(（]\\d{1,2}[)）]|[①-⑳]"),
        QRegularExpression(start + "\\d{1,2}(?:\\.\\)|[.)、．）])(?!\\d)(?=\\s*\\S)"),
        QRegularExpression(start + "\\(?[a-h]\\)"),
        QRegularExpression(start + "(?:第?[一二三四五六七八九十][、，是]|首先|其次|再次|然后|最后)"),
        QRegularExpression(start + "(?:First|Second|Third|Fourth|Fifth|Final|Last)(?:ly)?,")};
    if (reading.items.size() != 1 || reading.items.first().passages().size() != 1 || !reading.lead.isEmpty())
        return false;
    // The first way that counts to two wins, and the others aren't tried.
    for (const QRegularExpression& way : ways) {
        Passages pieces(1);
        for (const TextPart& part : reading.items.first().detail.first().parts) {
            int from = 0;
            // Adds what lies between the last cut and this one to the current piece. A piece goes
            // on over the end of a line, so a broken point stays together.
            const auto addUntil = [&](int end) {
                if (const TextPart piece = trimmed(content, {part.shape, part.line, part.start + from, end - from});
                    piece.length > 0)
                    pieces.last().parts += piece;
                from = end;
            };
            // The new piece is appended after the cut, so a number begins its own piece: "Choose:
            // (1) soil (2) seeds" gives "Choose:", "(1) soil" and "(2) seeds".
            for (auto counts = way.globalMatch(textOf(content, part)); counts.hasNext(); pieces.append(Passage()))
                addUntil(counts.next().capturedStart());
            addUntil(part.length);
        }
        // The first piece is what stands before the first number, even if that is nothing, so two
        // numbers make three pieces.
        if (pieces.size() < 3)
            continue;
        if (const Passage lead = pieces.takeFirst(); !lead.parts.isEmpty())
            reading.lead = {lead};
        reading.items = itemsOf(pieces);
        return true;
    }
    return false;
}

QVector<SlideItem> sentencesOf(const SlideContent& content, const SlideItem& item)
{
    // An item with structure of its own comes back unchanged.
    if (!item.heading.isEmpty() || item.detail.size() != 1)
        return {item};
    Passages sentences(1);
    for (TextPart rest : item.detail.first().parts) {
        while (rest.length > 0) {
            // Each match has at least one letter, so the rest shrinks and the loop ends. A
            // sentence without an end goes on in the next part.
            const QRegularExpressionMatch end = sentenceEnd.match(textOf(content, rest));
            const int length = end.hasMatch() ? end.capturedEnd() : rest.length;
            sentences.last().parts += trimmed(content, {rest.shape, rest.line, rest.start, length});
            rest = without(rest, length);
            if (end.hasMatch())
                sentences.append(Passage());
        }
    }
    // A text that ends with its last sentence leaves an empty passage behind, which would become
    // an empty item.
    if (sentences.last().parts.isEmpty())
        sentences.removeLast();
    return itemsOf(sentences);
}

void refineItems(const SlideContent& content, Reading& reading)
{
    QVector<SlideItem>& items = reading.items;
    const auto all = [&](auto holds) { return !items.isEmpty() && std::all_of(items.begin(), items.end(), holds); };
    // The question must go first: it has no number, and takeTypedNumbers does nothing unless every
    // item has one.
    takeQuestion(content, reading);
    takeTypedNumbers(content, items);
    joinSources(content, items);
    reading.isNumbered = items.size() > 1 && all([](SlideItem& item) {
                             return !item.number.isEmpty() || firstPassage(item).mark == Mark::Number;
                         });
    // Must come before splitHeadings, as a date such as "Week 3:" is known by its colon, which the
    // split takes out of the text. Typed numbers must be gone by now, for the pattern begins at
    // the first letter.
    const bool areDated = items.size() > 1 && all([&](SlideItem& item) {
                              return dated.match(textOf(content, firstPassage(item).parts)).hasMatch();
                          });
    // Letters name choices, which don't follow each other.
    reading.isOrdered = areDated || (reading.isNumbered && !isLettered(content, items.last()));
    if (items.size() > 1)
        splitHeadings(content, items);
    // Comes after the split, since a heading rules prose out. A single item without one is prose
    // at any length; several must have no bullets and each be long.
    reading.isProse = !reading.isNumbered && !areDated && all([&](SlideItem& item) {
        const QString text = textOf(content, item.detail);
        const bool isLong = widthOf(text) > (endsSentence(text) ? longSentence : longParagraph);
        return item.heading.isEmpty() && (items.size() == 1 || (item.detail.first().mark == Mark::None && isLong));
    });
}

bool findHeadings(const SlideContent& content, Reading& reading)
{
    const auto isPlain = [](const SlideItem& item) { return item.heading.isEmpty(); };
    QVector<SlideItem>& items = reading.items;
    if (items.size() < 2 || reading.isProse || std::none_of(items.begin(), items.end(), isPlain))
        return false;
    splitHeadings(content, items);
    // splitHeadings changes all items or none, so a plain one left over means that nothing was
    // found.
    return std::none_of(items.begin(), items.end(), isPlain);
}

void sortByNumbers(const SlideContent& content, Reading& reading)
{
    static const QRegularExpression count("\\d+|[A-Za-z]");
    QMap<int, SlideItem> sorted;
    QSet<int> boxes;
    for (const SlideItem& item : qAsConst(reading.items)) {
        const QString number = count.match(textOf(content, item.number)).captured();
        if (number.isEmpty() || item.object >= 0)
            return;
        sorted.insert(number.front().isDigit() ? number.toInt() : number.toUpper().front().unicode() - 'A' + 1, item);
        boxes.insert(item.number.first().shape);
    }
    // Distinct numbers from 1 up to their count have no gap: 1, 3, 2 is sorted, while 1, 2, 4
    // stays as it is. Equal numbers overwrite each other in the map and make it too small. The
    // test of boxes also keeps firstKey from an empty map.
    if (boxes.size() > 1 && sorted.size() == reading.items.size() && sorted.firstKey() == 1 &&
        sorted.lastKey() == sorted.size())
        reading.items = sorted.values().toVector();
}

bool endsInColon(const QString& text)
{
    return text.endsWith(':') || text.endsWith(u'：');
}

// Gives 0 when the text doesn't begin with a number.
int typedNumberLength(const QString& text)
{
    return typedNumber.match(text).capturedLength();
}

// True for an empty text as well.
bool hasOnlySigns(const QString& text)
{
    return std::none_of(text.begin(), text.end(), [](QChar one) { return one.isLetterOrNumber(); });
}

bool isNumeral(const QString& text)
{
    // The whole text must be the numeral, so "12." fits but "123" and "1. Soil" don't.
    static const QRegularExpression numeral("^(?:\\d{1,2}[.、]?|[①-⑳]|[一二三四五六七八九十]|[IVX]{1,4}\\.?)$");
    return numeral.match(text).hasMatch();
}
