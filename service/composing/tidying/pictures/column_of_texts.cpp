/*
 * Measures what becomes of a column of texts in another width and letter size, and then sets the
 * texts there. The questions about height, rows, broken lines and lone words compare the text as
 * it stands, from painted lines where there are some, with rows measured at the new width. Texts
 * in boxed are judged by their boxes and don't wrap, the others by their letters. Measured frames
 * are kept in m_frames until set() removes indents and blanks, so all comparing has to come before
 * setting.
 */
#include "service/composing/tidying/pictures/column_of_texts.h"

#include "service/composing/changes/harm.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/texts/listings.h"

ColumnOfTexts::Frame ColumnOfTexts::frameOf(int text)
{
    // Taken once, at the first question, and kept until dropIndent() forgets it. Later questions
    // therefore compare with the same former frame.
    if (!m_frames.contains(text))
        m_frames.insert(
            text, {m_drawing.withoutInsets(text, m_drawing.boxes[text]).width(), indentOf(text), blanksWithin(text)});
    return m_frames[text];
}

QRectF ColumnOfTexts::outlineOf(int text) const
{
    return boxed.contains(text) ? m_drawing.boxes[text] : m_drawing.letters[text];
}

double ColumnOfTexts::paddingOf(int text) const
{
    const QRectF& box = m_drawing.boxes[text];
    // Left and right insets together. Texts without a box are measured by their letters, so
    // nothing is taken off for them.
    return boxed.contains(text) ? box.width() - m_drawing.withoutInsets(text, box).width() : 0;
}

// Where the first letters or marks of a text begin in its frame, which a panel makes a gap.
double ColumnOfTexts::indentOf(int text) const
{
    const Inheritance inherited(m_drawing.slide, at(text).node);
    double least = 1000;
    for (const SlideLine& line : at(text).lines) {
        // A single paragraph that isn't set from the left, or whose words run from right to left,
        // makes the indent 0 for the whole text.
        if (QString(inherited.ofParagraph(line.paragraph, "algn").as_string("l")) != "l" || line.text.isRightToLeft())
            return 0;
        // The smallest sum counts, so no paragraph is moved beyond the edge. A margin of 36 with a
        // hanging indent of -18 puts the marks at 18, and one of 27 with -27 at 0.
        least = std::min(least, (inherited.ofParagraph(line.paragraph, "marL").as_double() +
                                 inherited.ofParagraph(line.paragraph, "indent").as_double()) /
                                    emuPerPoint);
    }
    return std::max(0.0, least);
}

bool ColumnOfTexts::isBlank(const pugi::xml_node& paragraph)
{
    // Equations are neither runs nor fields.
    return std::all_of(paragraph.begin(), paragraph.end(), [](const pugi::xml_node& part) {
        return is(part, "a:pPr") || is(part, "a:endParaRPr") ||
               (is(part, "a:r") && QString(part.child("a:t").text().get()).trimmed().isEmpty());
    });
}

// Before and behind the words.
std::vector<pugi::xml_node> ColumnOfTexts::blanksOf(int text) const
{
    std::vector<pugi::xml_node> blanks;
    const pugi::xml_node body = textBodyOf(at(text).node);
    // The last paragraphs come first, from the end backwards, then those before the words. Both
    // runs stop at the first paragraph with words.
    for (pugi::xml_node one = body.last_child(); one && isBlank(one); one = one.previous_sibling())
        blanks.push_back(one);
    for (pugi::xml_node one = body.child("a:p"); one && isBlank(one); one = one.next_sibling("a:p"))
        blanks.push_back(one);
    return blanks;
}

int ColumnOfTexts::rowsOf(int text, double width, double by, double indent)
{
    int rows = 0;
    // Widths are measured in sizes of the letters, so the room is divided by the size. In a width
    // of 400 with size 20, by 1.25, and a margin 18 beyond the indent, 400 - 22.5 = 377.5 is left,
    // which is 15.1 sizes.
    for (const SlideLine& line : at(text).lines)
        rows += m_measure.of(line.text, {line.face, {}, line.bold})
                    .linesIn((width - std::max(0.0, line.margin - indent) * by) / (std::max(1.0, line.size) * by));
    // At least one row, also for a text without lines, so that others may divide by it.
    return std::max(1, rows);
}

int ColumnOfTexts::rowsNow(int text)
{
    // Letters can be wider than their frame where lines don't wrap, and then their own width is
    // the true one.
    const double former = std::max(frameOf(text).innerWidth, m_drawing.letters[text].width());
    const int rows = rowsOf(text, 1.01 * former, 1, 0);
    const QVector<PaintedLine> lines = m_drawing.order.users.lines.value(idOf(at(text).node));
    // Blank painted lines don't count, as the measured rows have none for blank paragraphs either.
    const auto isFilled = [](const PaintedLine& line) { return !line.text.trimmed().isEmpty(); };
    const int painted = int(std::count_if(lines.begin(), lines.end(), isFilled));
    return painted > 0 ? painted : rows; // words can be narrower or wider than measured
}

bool ColumnOfTexts::keepsLines(int text, double width, double by)
{
    constexpr double spare = 1.003;
    const Frame frame = frameOf(text);
    // From the inner left edge of the frame to the end of the longest line. For an end of 300, an
    // indent of 20 and by 1.1, the width has to be 1.003 * 1.1 * 280, which is 308.9.
    const double end = m_drawing.letters[text].right() - m_drawing.withoutInsets(text, m_drawing.boxes[text]).left();
    return width >= spare * by * (std::max(end, m_drawing.letters[text].width()) - frame.indent);
}

bool ColumnOfTexts::needsMoreRows(double width, double by)
{
    constexpr double nearly = 0.97; // fonts differ
    return std::any_of(texts.begin(), texts.end(), [&](int text) {
        const Frame frame = frameOf(text);
        // With no more rows than lines, nothing has wrapped so far. Then the painted width is a
        // better measure than the font, and a width too small for it means a new row even if the
        // measured rows say otherwise.
        const bool standsWhole = rowsNow(text) <= at(text).lines.size(); // what is painted tells how wide it is
        // A column that is as wide as the former frame in proportion to its letters can't need
        // more rows, so it isn't measured.
        return !boxed.contains(text) && width < by * (frame.innerWidth - frame.indent) &&
               (rowsOf(text, nearly * width, by, frame.indent) > rowsNow(text) ||
                (standsWhole && !keepsLines(text, width, by)));
    });
}

double ColumnOfTexts::growthInBox(int text, double width) const
{
    constexpr double filled = 0.93; // round corners take some of it, too
    // In a box 300 wide with insets of 20 in all and letters 200 wide, the letters may grow by
    // 0.93 * 280 / 200 = 1.3.
    return filled * (width - paddingOf(text)) / m_drawing.letters[text].width();
}

double ColumnOfTexts::heightOf(int text, double width, double by)
{
    if (boxed.contains(text)) {
        const QRectF& letters = m_drawing.letters[text];
        // The box gets higher just by what its letters gain, and its insets stay as they are.
        // Letters 40 high that grow by 1.3 add 12. set() limits the growth in the same way, so
        // height and letters agree.
        return outlineOf(text).height() +
               (std::min(by, std::max(1.0, growthInBox(text, width))) - 1) * letters.height();
    }
    // A margin for fonts that turn out larger than measured: 1.03, or 1.1 at higher caution, or
    // what is noted for this very text if that is more.
    const double caution =
        std::max(m_drawing.order.caution >= keepsLetters ? 1.1 : 1.03, m_drawing.order.cautions.value(at(text).id, 1));
    const Frame frame = frameOf(text);
    const int former = rowsNow(text), measured = rowsOf(text, 0.97 * width, by, frame.indent);
    // Where the longest line still fits, the text can't need more rows than now, even if the
    // measured font says so.
    const int rows = keepsLines(text, width, by) ? std::min(former, measured) : measured;
    // Surplus blanks are taken off too, because dropIndent() will remove them. Six rows instead of
    // five, less two such blanks, make the text one pitch lower.
    const double added = (rows - former - int(surplusOf(text).size())) * pitchOf(text);
    return caution * by * (m_drawing.letters[text].height() + added);
}

// From one line to the next within a paragraph: between these there may be more room.
double ColumnOfTexts::pitchOf(int text)
{
    constexpr double usual = 1.2; // of a line's height
    const QVector<PaintedLine> lines = m_drawing.order.users.lines.value(idOf(at(text).node));
    double pitch = 0, highest = 0;
    for (int i = 0; i < lines.size(); ++i) {
        // The largest step wins, since lines with smaller letters stand closer together.
        highest = std::max(highest, lines[i].box.height());
        if (i > 0 && lines[i].paragraph == lines[i - 1].paragraph)
            pitch = std::max(pitch, lines[i].box.top() - lines[i - 1].box.top());
    }
    // Rows and the blanks between them share the height. rowsNow() is at least 1, so this doesn't
    // divide by zero.
    const double average = m_drawing.letters[text].height() / (rowsNow(text) + frameOf(text).blanks);
    return pitch > 0 ? pitch : highest > 0 ? std::min(average, usual * highest) : average;
}

void ColumnOfTexts::closeUp(int text)
{
    // This only marks the text. The blanks go when it is set, while surplusOf() already counts
    // them. A text whose animation points at parts of it is left alone, as removing paragraphs
    // would shift what the numbers mean.
    const std::vector<pugi::xml_node> targets = descendants(m_drawing.slide.root(m_drawing.slide.slide()), "p:spTgt");
    if (std::none_of(targets.begin(), targets.end(), [&](const pugi::xml_node& target) { // which count lines
            return target.child("p:txEl") && target.attribute("spid").as_int() == idOf(at(text).node);
        }))
        m_closed.insert(text);
}

std::vector<pugi::xml_node> ColumnOfTexts::surplusOf(int text) const
{
    std::vector<pugi::xml_node> surplus;
    if (!m_closed.contains(text))
        return surplus;
    const std::vector<pugi::xml_node> outer = blanksOf(text);
    // Of each run of blanks within the text the first stays, so three in a row have a surplus of
    // two. Those at either end belong to blanksOf(), and no paragraph is in both lists.
    for (const pugi::xml_node paragraph : textBodyOf(at(text).node).children("a:p"))
        if (isBlank(paragraph) && isBlank(paragraph.previous_sibling("a:p")) && paragraph.previous_sibling("a:p") &&
            std::find(outer.begin(), outer.end(), paragraph) == outer.end())
            surplus.push_back(paragraph);
    return surplus;
}

int ColumnOfTexts::blanksWithin(int text) const
{
    const auto paragraphs = textBodyOf(at(text).node).children("a:p");
    return int(std::count_if(paragraphs.begin(), paragraphs.end(), isBlank)) - int(blanksOf(text).size());
}

double ColumnOfTexts::between(int i) const
{
    // Only for i above 0. The present gap is kept within limits: in size 20 a gap of 50 becomes
    // 20, one of 2 becomes 6, or 14 where a box is next to it. Overlapping texts get the least
    // gap, too.
    const double own = outlineOf(texts[i]).top() - outlineOf(texts[i - 1]).bottom();
    const double least = boxed.contains(texts[i]) || boxed.contains(texts[i - 1]) ? 0.7 : 0.3;
    return std::clamp(own, least * at(texts[i]).size(), 1.0 * at(texts[i]).size());
}

double ColumnOfTexts::heightIn(double width, double by)
{
    double height = 0;
    // The gaps grow with the letters, and there is none above the first text.
    for (int i = 0; i < texts.size(); ++i)
        height += heightOf(texts[i], width, by) + (i > 0 ? between(i) * by : 0);
    return height;
}

bool ColumnOfTexts::keepsWords(double width, double by)
{
    constexpr double fewestInLine = 7; // letters' sizes
    return std::all_of(texts.begin(), texts.end(), [&](int text) {
        // A box has lines that don't wrap, so it needs about its former width or room enough for
        // its letters to grow.
        if (boxed.contains(text))
            return width > 0.995 * m_drawing.boxes[text].width() || growthInBox(text, width) > 1;
        const Frame frame = frameOf(text);
        return std::all_of(at(text).lines.begin(), at(text).lines.end(), [&](const SlideLine& line) {
            const double free = width - std::max(0.0, line.margin - frame.indent) * by, size = line.size * by;
            // A line wants room for seven letters, 140 in size 20. Where the former frame gave
            // less, 0.98 of that is enough, so narrow texts aren't turned down for what they were
            // before. The widest word has to fit in any case, or it would be split.
            return free > std::min(fewestInLine * size, 0.98 * (frame.innerWidth - line.margin)) &&
                   m_measure.of(line.text, {line.face, {}, line.bold}).widestWord() * size < free;
        });
    });
}

// One that the user has whole.
bool ColumnOfTexts::breaks(int text, const SlideLine& line, double width, double by)
{
    const Frame frame = frameOf(text);
    const Measure::Text& measured = m_measure.of(line.text, {line.face, {}, line.bold});
    const double free = width - std::max(0.0, line.margin - frame.indent) * by;
    // The line was one row in its former frame and no longer is. The new width is taken a little
    // smaller, since fonts differ. Lines that had wrapped before don't count.
    return measured.linesIn((frame.innerWidth - line.margin) / std::max(1.0, line.size)) == 1 &&
           measured.linesIn(0.97 * free / (std::max(1.0, line.size) * by)) > 1;
}

double ColumnOfTexts::brokenLines(double width, double by)
{
    int all = 0, broken = 0;
    for (const int text : texts) {
        if (boxed.contains(text)) // whose lines never break
            continue;
        const bool isKept = keepsLines(text, width, by);
        for (const SlideLine& line : at(text).lines) {
            // Lines of texts that keep their width count among all, so the share is that of the
            // whole column. One broken line of four gives 0.25.
            ++all;
            broken += !isKept && breaks(text, line, width, by);
        }
    }
    return all > 0 ? double(broken) / all : 0;
}

bool ColumnOfTexts::breaksHeadings(double width, double by)
{
    return std::any_of(texts.begin(), texts.end(), [&](int text) {
        const QVector<SlideLine>& lines = at(text).lines;
        // A bold first line above a last one that isn't bold is taken for a heading. The measuring
        // comes last, as the other tests are cheaper.
        return !boxed.contains(text) && lines.size() > 1 && lines.first().bold && !lines.last().bold &&
               !keepsLines(text, width, by) && breaks(text, lines.first(), width, by);
    });
}

bool ColumnOfTexts::leavesLoneWords(double width, double by)
{
    constexpr int few = 2;
    constexpr double nearly = 0.97; // fonts differ
    return std::any_of(texts.begin(), texts.end(), [&](int text) {
        if (boxed.contains(text) || keepsLines(text, width, by))
            return false;
        const Frame frame = frameOf(text);
        const QVector<PaintedLine> painted = m_drawing.order.users.lines.value(idOf(at(text).node));
        return std::any_of(at(text).lines.begin(), at(text).lines.end(), [&](const SlideLine& line) {
            // A copy, because words are taken from it below.
            Measure::Text measured = m_measure.of(line.text, {line.face, {}, line.bold});
            const double size = std::max(1.0, line.size);
            // A painted line with the whole text of this one proves that it didn't wrap.
            const auto whole = std::find_if(painted.begin(), painted.end(), [&](const PaintedLine& one) {
                return one.text.trimmed() == line.text.trimmed();
            });
            // A line that already had several rows is not judged, as its short end is nothing new.
            if (whole == painted.end() && measured.linesIn((frame.innerWidth - line.margin) / size) > 1)
                return false;
            const double seen = whole == painted.end() ? 0 : whole->box.width() / size;
            // How much wider the letters are painted than measured. Painted 220 in size 20 is 11
            // sizes, and measured as 10 that gives 1.1, so a width of 400 holds 400 / 22 = 18.2
            // measured sizes. Without a painted line the usual allowance stands in.
            const double wider = std::max(1 / nearly, seen / std::max(1.0, measured.width()));
            const double free = (width - std::max(0.0, line.margin - frame.indent) * by) / (size * by * wider);
            if (measured.linesIn(free) != 2)
                return false;
            // If the line fits in one row once its last two words are gone, then no more than
            // these two stand in the second row.
            measured.words.resize(std::max(0, measured.words.size() - few));
            return measured.linesIn(free) == 1;
        });
    });
}

bool ColumnOfTexts::keepsCode(double width, double by) const
{
    return std::none_of(texts.begin(), texts.end(), [&](int text) {
        // A listing may not wrap at all, so its widest line at the new size has to fit into the
        // column.
        return !boxed.contains(text) && by * m_drawing.letters[text].width() > width && hasListing(at(text));
    });
}

// A line that somebody has moved in by blanks or a tab would go on further left.
bool ColumnOfTexts::keepsTypedIndents(double width, double by)
{
    return std::none_of(texts.begin(), texts.end(), [&](int text) {
        return !boxed.contains(text) &&
               std::any_of(at(text).lines.begin(), at(text).lines.end(), [&](const SlideLine& line) {
                   const Measure::Text& measured = m_measure.of(line.text, {line.face, {}, line.bold});
                   const double widest = m_drawing.letters[text].width();
                   // Only lines that start with two blanks or a tab and take one row so far are at
                   // stake. A single blank may be a slip and doesn't count.
                   return (line.text.startsWith("  ") || line.text.startsWith('\t')) && by * widest > width &&
                          measured.linesIn(1.05 * widest / std::max(1.0, line.size)) == 1;
               });
    });
}

bool ColumnOfTexts::partsUnits(double width, double by)
{
    constexpr double nearly = 0.98; // each line has its own letters
    const auto rowsIn = [&](const SlideLine& line, double free) {
        QVector<PaintedLine> rows;
        // The rows have no boxes, since only their texts are compared with the former ones.
        for (const QString& row : m_measure.rowsIn(free, line.text, {line.face, {}, line.bold}))
            rows += PaintedLine{{}, row};
        return rows;
    };
    return std::any_of(texts.begin(), texts.end(), [&](int text) {
        const QVector<PaintedLine> former = m_drawing.order.users.lines.value(idOf(at(text).node));
        double seen = 0, measured = 0;
        for (const PaintedLine& line : former)
            seen += line.box.width();
        for (const SlideLine& line : at(text).lines)
            measured += line.size * m_measure.of(line.text, {line.face, {}, line.bold}).width();
        // How much wider the user's letters are than measured, over the whole text. Painted widths
        // of 1040 against 1000 give 1.04 and make the room smaller by that. Without painted lines
        // it is 1.
        const double wider = seen > 0 && measured > 0 ? seen / measured : 1, indent = frameOf(text).indent;
        return std::any_of(at(text).lines.begin(), at(text).lines.end(), [&](const SlideLine& line) {
            const double free =
                (width - std::max(0.0, line.margin - indent) * by) / (std::max(1.0, line.size) * by * wider);
            // A break near the edge may fall either way, so a little more room and a little less
            // are tried too. One bad result of the three is enough.
            return breaksUnits(former, rowsIn(line, free / nearly)) || breaksUnits(former, rowsIn(line, free)) ||
                   breaksUnits(former, rowsIn(line, nearly * free));
        });
    });
}

// East Asian stops may hang over a line's end.
static bool endsPoorly(const QVector<Measure::Text::Word>& words, double width, double hanging)
{
    constexpr double shortest = 2.2; // in letters' sizes
    double used = 0;
    bool isFirst = true;
    for (const Measure::Text::Word& word : words) {
        // A word two letters' sizes wide counts as a sign with its stop. In a width of 10 with 8.5
        // used, it makes 10.5 and goes to a new row, which is then only 2 long and poor. With a
        // hanging of 1 it needs 9.5 and stays.
        const bool hasStop = std::abs(word.width - 2) < 0.01;
        if (used > 0 && used + word.width - (hasStop ? hanging : 0) > width) {
            used = 0;
            isFirst = false;
        }
        used += word.width + word.blank;
    }
    // A line that fits in one row has no poor end, however short it is.
    return !isFirst && used < shortest;
}

int ColumnOfTexts::poorEnds(double width, double by)
{
    constexpr double nearly = 0.97; // fonts differ
    int count = 0;
    for (const int text : texts) {
        if (boxed.contains(text)) // whose lines never break
            continue;
        for (const SlideLine& line : at(text).lines) {
            const QVector<Measure::Text::Word>& words = m_measure.of(line.text, {line.face, {}, line.bold}).words;
            const double free = (width - line.margin * by) / (std::max(1.0, line.size) * by);
            // A line counts once, whichever trial finds the poor end: stops kept inside, stops
            // hanging over, or hanging in a slightly smaller width.
            count += endsPoorly(words, free, 0) || endsPoorly(words, free, 1) || endsPoorly(words, nearly * free, 1);
        }
    }
    return count;
}

// Those behind the last words would push them up, often by the size of a headline's letters.
static void dropLastBreaks(pugi::xml_node paragraph)
{
    for (pugi::xml_node last = paragraph.last_child(), before; last; last = before) {
        // Taken before the removal, as a removed node has no siblings to go on from. The
        // properties at the paragraph's end are passed over and kept.
        before = last.previous_sibling();
        if (is(last, "a:br"))
            paragraph.remove_child(last);
        else if (!is(last, "a:endParaRPr"))
            return;
    }
}

void ColumnOfTexts::dropIndent(int text)
{
    // Read before anything is changed, since the indent follows from the very margins that are
    // lowered below. The kept frame is forgotten, as it no longer holds.
    const double by = indentOf(text);
    m_frames.remove(text);
    const Inheritance inherited(m_drawing.slide, at(text).node);
    // Both lists are complete before the first paragraph is removed. Removing the surplus first
    // would change what the other finds.
    for (const std::vector<pugi::xml_node>& blanks : {surplusOf(text), blanksOf(text)})
        for (const pugi::xml_node& blank : blanks)
            blank.parent().remove_child(blank);
    dropLastBreaks(textBodyOf(at(text).node).last_child());
    for (const SlideLine& line : at(text).lines) {
        // A line behind a break shares its paragraph with the one before, and the margin would be
        // lowered twice.
        if (line.followsBreak)
            continue;
        const double margin = inherited.ofParagraph(line.paragraph, "marL").as_double() / emuPerPoint;
        pugi::xml_node paragraph = line.paragraph;
        pugi::xml_node properties =
            paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr");
        // The first line's indent is written beside the new margin unchanged, so marks keep their
        // distance to the words. A margin of 36 with -18 becomes 18 with -18, and the marks begin
        // at the edge.
        const QByteArray indent = inherited.ofParagraph(line.paragraph, "indent").value();
        ::set(properties, "marL", emu(std::max(0.0, margin - by)));
        if (!indent.isEmpty())
            ::set(properties, "indent", indent.constData());
    }
}

void ColumnOfTexts::set(int text, const QRectF& place, double by, bool isAlone)
{
    constexpr double spareForFitting = 0.15; // frames that shrink their letters never need to
    if (boxed.contains(text)) {
        // This has to come first, because growthInBox() reads the box and the letters that are
        // replaced below.
        m_drawing.raised[text] = std::min(by, std::max(1.0, growthInBox(text, place.width())));
        const QRectF& box = m_drawing.boxes[text];
        // The room above and below the letters stays the same. In a box of 60 with letters of 40
        // it is 20, so a place 72 high has letters of 52, starting 10 down. box refers to the
        // entry that is overwritten later, so this is worked out before.
        const double air = box.height() - m_drawing.letters[text].height();
        const QRectF within = m_drawing.withoutInsets(text, place);
        m_drawing.letters[text] = {within.left(), place.top() + air / 2, within.width(), place.height() - air};
        m_drawing.boxes[text] = place;
        m_drawing.parted.insert(text);
        return;
    }
    dropIndent(text);
    const QRectF within = m_drawing.withoutInsets(text, place);
    // The frame gets higher than the place by this. Letters set from the top don't move by room
    // added below. Centred ones would, so a text that is alone gets the same above.
    const double more = spareForFitting * place.height();
    // The insets are put around the place, so that the words themselves begin and end where it
    // does.
    m_drawing.boxes[text] =
        place.adjusted(place.left() - within.left(), place.top() - within.top() - (isAlone ? more : 0),
                       place.right() - within.right(), place.bottom() - within.bottom() + more);
    m_drawing.letters[text] = place;
    m_drawing.raised[text] = by;
    m_drawing.parted.insert(text);
    pugi::xml_node frame = textBodyOf(at(text).node).child("a:bodyPr");
    ::set(frame, "anchor", isAlone ? "ctr" : "t");
    ::set(frame, "wrap", "square");
}

bool ColumnOfTexts::countsBlanks(int text) const
{
    const pugi::xml_node body = textBodyOf(at(text).node);
    int first = 0, last = -1, count = 0; // with words
    for (const pugi::xml_node paragraph : body.children("a:p")) {
        if (!isBlank(paragraph)) {
            // The numbers count paragraphs from 0, blank ones included. With a blank, two with
            // words and another blank, first is 1 and last is 2.
            first = last < 0 ? count : first;
            last = count;
        }
        ++count;
    }
    const std::vector<pugi::xml_node> targets = descendants(m_drawing.slide.root(m_drawing.slide.slide()), "p:spTgt");
    return std::any_of(targets.begin(), targets.end(), [&](const pugi::xml_node& target) {
        const pugi::xml_node range = target.child("p:txEl").child("p:pRg");
        // A range is counted with blanks if some stand before the words, which shifts every
        // number, or if it reaches behind the last words. Taking those blanks away would make it
        // point elsewhere.
        return range && target.attribute("spid").as_int() == idOf(at(text).node) &&
               (first > 0 || range.attribute("end").as_int() > last);
    });
}

// Rebuilds where each row of words stands, from measured widths and alignment, and tests these
// instead of the whole outline. A box in the free space behind a short last row thus doesn't count
// as crossing.
bool ColumnOfTexts::isCrossedBy(int text, const QRectF& box)
{
    constexpr double touched = 0.4; // of the letters' size, which is no harm
    struct Row {
        double left, width, height;
    };
    const Inheritance inherited(m_drawing.slide, at(text).node);
    const QRectF& letters = m_drawing.letters[text];
    const double inner = std::max(frameOf(text).innerWidth, letters.width());
    std::vector<Row> rows;
    double all = 0;
    for (const pugi::xml_node paragraph : textBodyOf(at(text).node).children("a:p")) {
        // A blank within the text takes the height of the row before it. Those before the first
        // words add nothing.
        if (isBlank(paragraph) && !rows.empty())
            rows.push_back({0, 0, rows.back().height});
        for (const SlideLine& line : at(text).lines) {
            if (line.paragraph != paragraph)
                continue;
            const Measure::Text& measured = m_measure.of(line.text, {line.face, {}, line.bold});
            const double size = std::max(1.0, line.size), width = inner - line.margin;
            const int count = std::max(1, measured.linesIn(1.01 * width / size));
            const QString align = inherited.ofParagraph(paragraph, "algn").as_string("l");
            for (int row = 1; row <= count; ++row) {
                // All rows but the last are taken as full, and only the last one is measured.
                const double wide =
                    row < count ? width : std::min(width, measured.lastLineIn(1.01 * width / size) * size);
                const double free = width - wide;
                rows.push_back({line.margin + (align == "ctr" ? free / 2 : align == "r" ? free : 0), wide, size});
            }
        }
    }
    // Blanks behind the last words would take a share of the height that the letters don't have.
    while (!rows.empty() && rows.back().width == 0)
        rows.pop_back();
    for (const Row& row : rows)
        all += row.height;
    double top = letters.top();
    const double left = m_drawing.withoutInsets(text, m_drawing.boxes[text]).left();
    return std::any_of(rows.begin(), rows.end(), [&](const Row& row) {
        // Rows share the height of the letters in proportion to their sizes. Each is then made
        // smaller by 0.4 of its size on all sides, 8 in size 20, and rows with nothing left after
        // that, such as blanks, can't be crossed.
        const double height = row.height * letters.height() / all, touch = touched * row.height;
        const QRectF words = QRectF(left + row.left, top, row.width, height).adjusted(touch, touch, -touch, -touch);
        // top goes on from row to row, so the rows have to be tested in order from the first.
        top += height;
        return words.isValid() && words.intersects(box);
    });
}

QRectF ColumnOfTexts::letters() const
{
    QRectF all;
    for (const int text : texts)
        all |= outlineOf(text);
    return all;
}

void ColumnOfTexts::alignLeft(int text)
{
    const Inheritance inherited(m_drawing.slide, at(text).node);
    for (pugi::xml_node paragraph : textBodyOf(at(text).node).children("a:p")) {
        const QString align = inherited.ofParagraph(paragraph, "algn").as_string("l");
        // What is set right stays right. Centred and justified paragraphs are changed, also where
        // they only inherit that.
        if (align == "l" || align == "r")
            continue;
        // The properties have to be the first part of a paragraph, so new ones go in front. The
        // direction is judged by the whole text, which gives all its changed paragraphs the same
        // side.
        pugi::xml_node look = paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr");
        ::set(look, "algn", at(text).text().isRightToLeft() ? "r" : "l");
    }
}
