/*
 * Splits the paragraphs of a text into sections, such as the points of a list or headings with
 * what follows them. wordsOf() first sums up the lines of each paragraph that isn't blank;
 * sectionsOf() then picks one sign of a beginning for the whole text, be it headings, bold
 * letters, marks or blank lines, and walks through the paragraphs once. Sections hold first and
 * last indices into paragraphsOf(), blank paragraphs counted. An empty result means that the text
 * shouldn't be split.
 */
#include "service/composing/tidying/panels/sections.h"

#include "service/package/markup.h"
#include "service/reading/texts/points.h"
#include "service/reading/texts/quotations.h"

namespace
{

struct Paragraph {
    int index = 0;
    int level = 1;
    int length = 0;
    bool isMarked = false;
    bool followsBlank = false;
    bool goesOn = false; // a sentence that began before it
    bool hasWords = false;
    bool isBold = false;
    double margin = 0;
    double size = 0;
};

// A heading may go on in smaller letters.
double sizeOfFirstWords(const SlideLine& line)
{
    // The attribute is in hundredths of a point, so 1800 gives 18. If the run or its properties
    // are missing, pugixml hands on empty nodes and the line's own size is used.
    const pugi::xml_attribute own = line.paragraph.child("a:r").child("a:rPr").attribute("sz");
    return own ? own.as_double() / 100 : line.size;
}

QVector<Paragraph> wordsOf(const SlideShape& text)
{
    QVector<Paragraph> words;
    const std::vector<pugi::xml_node> all = paragraphsOf(text);
    for (int i = 0; i < int(all.size()); ++i) {
        Paragraph one;
        for (const SlideLine& line : text.lines)
            if (line.paragraph == all[i] && !line.text.trimmed().isEmpty()) {
                // A length of 0 tells the first line with text: it decides level, size and whether
                // a sentence goes on, while bold has to hold for all lines.
                one.level = one.length == 0 ? line.level : one.level;
                one.margin = line.margin;
                one.size = one.length == 0 ? sizeOfFirstWords(line) : one.size;
                one.isBold = one.length == 0 ? line.bold : one.isBold && line.bold;
                one.goesOn |= one.length == 0 && line.mark == Mark::None && line.text.trimmed()[0].isLower();
                one.isMarked |= line.mark != Mark::None;
                one.hasWords |= !hasOnlySigns(line.text);
                one.length += widthOf(line.text);
            }
        one.index = i;
        // Blank paragraphs are left out but keep their index, so a jump shows them: after 0,
        // paragraph 2 follows a blank. Blanks before the first words don't count.
        one.followsBlank = !words.isEmpty() && words.last().index < i - 1;
        if (one.length > 0)
            words += one;
    }
    return words;
}

double largest(const QVector<Paragraph>& words)
{
    double size = 0;
    for (const Paragraph& one : words)
        size = std::max(size, one.size);
    return size;
}

} // namespace

std::vector<pugi::xml_node> paragraphsOf(const SlideShape& text)
{
    const auto all = textBodyOf(text.node).children("a:p");
    return {all.begin(), all.end()};
}

QVector<Section> sectionsOf(const SlideShape& text)
{
    constexpr int most = 10;
    constexpr double smaller = 0.85; // letters
    constexpr int verse = 45;        // in Latin letters: without marks, shorter lines are verses, names or one message
    QVector<Paragraph> words = wordsOf(text);
    const auto isMarked = [](const Paragraph& one) { return one.isMarked; };
    // Needs at least one paragraph. It is asked again after the removal below, since the highest
    // level may then be another.
    const auto top = [&] {
        return std::min_element(words.begin(), words.end(), [](auto& a, auto& b) { return a.level < b.level; })->level;
    };
    if (words.size() < 2 || isQuotationWithSource(text.text()))
        return {};
    const int highest = top();
    const bool leadsAll = words.first().level == highest &&
                          std::all_of(words.begin() + 1, words.end(), [&](auto& one) { return one.level > highest; });
    // A first line that introduces all the others belongs to no section: with levels 1, 2, 2 it is
    // dropped and level 2 begins the sections. The first section then starts after index 0.
    if (leadsAll || (!words.first().isMarked && std::all_of(words.begin() + 1, words.end(), isMarked)))
        words.removeFirst();
    const int level = top();
    const bool hasMarks = std::any_of(words.begin(), words.end(), isMarked);
    const bool hasBlanks = std::any_of(words.begin(), words.end(), [](auto& one) { return one.followsBlank; });
    const bool hasHeadings = hasMarks && !words.first().isMarked; // above marked lines
    const auto isHeading = [](const Paragraph& one) { return one.isBold; };
    const bool hasBoldOnes = !hasMarks && words.first().isBold && !std::all_of(words.begin(), words.end(), isHeading);
    // Where several points stand out by their size, marked lines between them belong to these.
    const auto isLarge = [&, most = largest(words)](const Paragraph& one) { return one.size > smaller * most; };
    const bool hasLargeOnes = hasMarks && std::count_if(words.begin(), words.end(), isLarge) > 1;
    // Below a list, and not in line with the words of its last point.
    const auto isOutdented = [&](int i) {
        return i > 0 && !words[i].isMarked && words[i - 1].isMarked && words[i].margin < words[i - 1].margin;
    };
    QVector<Section> sections;
    QVector<int> lengths;
    for (int i = 0; i < words.size(); ++i) {
        const Paragraph& one = words[i];
        const bool isNote = one.followsBlank && !one.isMarked;
        // The first sign that applies decides alone. With headings, an unmarked line begins a
        // section after a marked one or a blank, so a second line of a heading stays with it:
        // heading, mark, mark, heading, mark gives 0 to 2 and 3 to 4. Without any sign, each
        // paragraph at the top level begins one.
        const bool begins = one.level == level && (!hasLargeOnes || isLarge(one) || isNote) &&
                            (hasHeadings   ? !one.isMarked && (words[std::max(0, i - 1)].isMarked || one.followsBlank)
                             : hasBoldOnes ? one.isBold
                             : hasMarks    ? one.isMarked || one.followsBlank || isOutdented(i)
                                           : one.followsBlank || !hasBlanks);
        if (sections.isEmpty() || begins) {
            // A section can't begin in the middle of a sentence; one such case shows that the
            // paragraphs are no separate points, so nothing is split.
            if (one.goesOn)
                return {};
            sections += Section{one.index, one.index, false};
            lengths += 0;
        }
        sections.last().last = one.index;
        sections.last().hasWords |= one.hasWords;
        lengths.last() += one.length;
    }
    // The shortest section decides: without marks, lengths of 60 and 40 give no sections. The
    // first paragraph always opens one, so there is a length to compare.
    const bool arePoints = hasMarks || *std::min_element(lengths.begin(), lengths.end()) > verse;
    return sections.size() >= 2 && sections.size() <= most && arePoints ? sections : QVector<Section>();
}
