#include "service/matching/fitting/textfit.h"

#include "service/reading/texts/points.h"

#include <cmath>

namespace
{

constexpr double smallestTitle = 18;
constexpr double smallestText = 14;
constexpr double smallestNote = 11;
constexpr double roomyLetters = 16;
constexpr double stub = 1.6; // in letters' sizes
constexpr double deeperLetters = 0.86, hardlySmaller = 0.92;
constexpr double indentStep = 8; // points
constexpr double usualTab = 72;
constexpr double longestWord = 17; // in letters' sizes; longer ones are addresses, which may be broken
constexpr double slack = 1.015;    // for words in bold, and for other programs

PlannedParagraph paragraphOf(const Passage& passage, int level, Mark mark)
{
    PlannedParagraph paragraph;
    paragraph.parts = passage.parts;
    paragraph.level = std::min(level, 4);
    paragraph.mark = mark;
    return paragraph;
}

// The first lines of all items, or of none.
bool hasBoldHeadings(const SlideContent& content, const Reading& reading)
{
    int headed = 0;
    for (const SlideItem& item : reading.items) {
        headed += !item.heading.isEmpty();
        const TextParts first = item.passages().first().parts;
        const SlideLine& line = lineOf(content, first.first());
        if ((widthOf(textOf(content, first)) > 2 * shortLine && !line.bold) || line.hasBoldWords)
            return false; // among bold lines such words would be lost
        if (!line.bold && std::any_of(item.detail.begin(), item.detail.end(), [&](const Passage& passage) {
                return lineOf(content, passage.parts.first()).bold;
            }))
            return false; // so would those below it
    }
    return headed > 0.6 * reading.items.size();
}

// A paragraph keeps the lines that somebody has ended.
Paragraphs withOwnLines(const SlideContent& content, const Paragraphs& whole)
{
    Paragraphs lines;
    for (PlannedParagraph paragraph : whole) {
        const TextParts parts = std::exchange(paragraph.parts, {});
        for (int i = 0; i < parts.size(); ++i) {
            if (i > 0 && standApart(content, parts[i - 1], parts[i])) {
                lines += paragraph;
                lines.last().boldParts = std::min(paragraph.boldParts, paragraph.parts.size());
                paragraph.boldParts -= lines.last().boldParts;
                paragraph.parts.clear();
                paragraph.mark = Mark::None;
                paragraph.goesOn = true;
            }
            paragraph.parts += parts[i];
        }
        lines += paragraph;
    }
    return lines;
}

} // namespace

Paragraphs plainParagraphs(const Passages& passages)
{
    Paragraphs paragraphs;
    for (const Passage& passage : passages)
        paragraphs += paragraphOf(passage, 0, Mark::None);
    return paragraphs;
}

Paragraphs detailParagraphs(const SlideContent& content, const SlideItem& item)
{
    Paragraphs paragraphs;
    for (const Passage& passage : item.detail) {
        const bool isAlone = passage.level == 0 && std::count_if(item.detail.begin(), item.detail.end(),
                                                                 [](auto& other) { return other.level == 0; }) == 1;
        paragraphs += paragraphOf(passage, passage.level, isAlone ? Mark::None : passage.mark);
    }
    return withOwnLines(content, paragraphs);
}

Paragraphs pointParagraphs(const SlideContent& content, const Reading& reading, int number)
{
    const SlideItem& item = reading.items[number];
    Paragraphs paragraphs = plainParagraphs(item.heading.isEmpty() ? item.detail : item.heading);
    for (PlannedParagraph& paragraph : paragraphs)
        if (lineOf(content, paragraph.parts.first()).hasTick)
            paragraph.mark = Mark::Bullet;
    if (hasBoldHeadings(content, reading))
        paragraphs.first().boldParts = paragraphs.first().parts.size();
    if (item.heading.isEmpty())
        return withOwnLines(content, paragraphs);
    Passages detail = item.detail;
    if (!item.separator.isEmpty())
        paragraphs.first().parts += item.separator + detail.takeFirst().parts;
    for (const Passage& passage : qAsConst(detail))
        paragraphs += paragraphOf(passage, passage.level + 1, passage.mark);
    return withOwnLines(content, paragraphs);
}

Paragraphs listParagraphs(const SlideContent& content, const Reading& reading, int first, int count, bool marksLines)
{
    const QVector<SlideItem>& items = reading.items;
    const bool areLines =
        marksLines && items.size() > 1 && !reading.isProse && std::all_of(items.begin(), items.end(), [&](auto& item) {
            return item.passages().first().mark == Mark::None &&
                   (item.heading.isEmpty() || !item.separator.isEmpty()) &&
                   !endsSentence(textOf(content, item.passages()));
        });
    Paragraphs paragraphs;
    for (int i = first; i < first + count; ++i) {
        const SlideItem& item = items[i];
        Paragraphs own = pointParagraphs(content, reading, i);
        own.first().number = item.number;
        const Mark mark = items.size() == 1 ? Mark::None : item.passages().first().mark;
        own.first().mark = !item.number.isEmpty() ? Mark::None : areLines ? Mark::Bullet : mark;
        paragraphs += own;
    }
    return paragraphs;
}

TextFitter::TextFitter(const SlideContent& content, const Stage& stage, double scale, Measure& measure)
    : m_content(content)
    , m_stage(stage)
    , m_scale(scale)
    , m_measure(measure)
{
    for (const SlideShape& shape : content.shapes)
        if (shape.placeholder == "title" && shape.hasText())
            m_headline = shape.size();
}

double TextFitter::smallestFor(const PlannedText& text) const
{
    const QString& role = text.place.role;
    const bool isNote = role == "note" || role == "byline" || (role == "caption" && text.place.shape == 0);
    double smallest = (role == "title" ? smallestTitle : isNote ? smallestNote : smallestText) * std::min(1.0, m_scale);
    for (const PlannedParagraph& paragraph : text.paragraphs)
        if (const double users = lineOf(m_content, paragraph.parts.first()).size; users > 0)
            smallest = std::min(smallest, users);
    return std::ceil(smallest * 2 - 0.01) / 2;
}

// A design's size suits most slides. Whoever writes larger wants to be read from afar.
double TextFitter::largestFor(const PlannedText& text) const
{
    constexpr double mostRaised = 1.5, mostOfHeadline = 1.15, runningTextOfHeadline = 0.85;
    static const QStringList fixed{"title", "subtitle", "byline", "number", "note", "caption"};
    constexpr double roomy = 1.3; // few words take the room that is there
    const bool isPlain = fixed.contains(text.place.role) || text.place.role == "heading";
    const double own = std::round(text.place.size * m_scale * (isPlain ? 1 : roomy));
    if (m_stage.isOwn() && text.place.role == "note")
        return std::max(own, usersFor(text));
    if (fixed.contains(text.place.role))
        return own;
    const double largest = std::max(own, std::round(std::min(usersFor(text), own * mostRaised)));
    const bool isInPlaceOfTitle = m_content.shapes[text.paragraphs.first().parts.first().shape].placeholder == "title";
    if (!m_stage.isOwn() || m_headline <= 0 || isInPlaceOfTitle)
        return largest;
    const bool hasRunningText = std::any_of(text.paragraphs.begin(), text.paragraphs.end(), [&](auto& paragraph) {
        return widthOf(textOf(m_content, paragraph.parts)) > 2 * longSentence;
    });
    const double most = (hasRunningText ? runningTextOfHeadline : mostOfHeadline) * m_headline;
    return std::min(largest, std::max(usersFor(text), most));
}

double TextFitter::usersFor(const PlannedText& text) const
{
    double letters = 0, sizes = 0;
    for (const PlannedParagraph& paragraph : text.paragraphs)
        for (const TextPart& part : paragraph.parts)
            if (const double size = lineOf(m_content, part).size; size > 0) {
                letters += part.length;
                sizes += part.length * size;
            }
    return letters > 0 ? sizes / letters : 0;
}

bool TextFitter::set(PlannedText& text, double size)
{
    if (text.paragraphs.isEmpty()) {
        text.size = size;
        text.height = 0;
        return true;
    }
    const Place& place = text.place;
    const double deeper = std::max(smallestFor(text), std::round(size * deeperLetters));
    const double usersFirst = lineOf(m_content, text.paragraphs.first().parts.first()).size;
    const bool isList = place.role == "list" || place.role == "prose";
    const double usersNote = m_stage.isOwn() && place.role == "note" ? usersFor(text) : 0;
    bool keepsWords = true;
    QVector<double> margins; // by level: where the text above begins
    double margin = 0;       // that the first level had
    int gaps = 0;
    text.size = size;
    text.height = 0;
    text.hasStub = false;
    for (PlannedParagraph& paragraph : text.paragraphs) {
        const double users = lineOf(m_content, paragraph.parts.first()).size;
        paragraph.size = size;
        if (paragraph.level > 0 && m_stage.isOwn() && users > 0 && usersFirst > 0) { // in step with the first
            const double most = users < hardlySmaller * usersFirst ? hardlySmaller * size : size;
            paragraph.size = std::min(most, std::max(users, std::min(deeper, users * size / usersFirst)));
        } else if (paragraph.level > 0) {
            paragraph.size = std::min(size, deeper);
        }
        if (usersNote > 0 && users > 0) // thanks are larger than the address below them
            paragraph.size = size * users / usersNote;
        const bool isCounted = paragraph.mark == Mark::Number || !paragraph.number.isEmpty();
        const bool hasTick = paragraph.mark == Mark::Bullet && lineOf(m_content, paragraph.parts.first()).hasTick;
        paragraph.hang = paragraph.size * (isCounted ? 1.7 : hasTick ? 1.3 : paragraph.mark == Mark::Bullet ? 0.95 : 0);
        const SlideLine& line = lineOf(m_content, paragraph.parts.first());
        const bool isTabbed = line.text.startsWith('\t');
        if (!paragraph.goesOn) {
            margins.resize(paragraph.level);
            const double own = line.margin + (isTabbed ? usualTab : 0);
            const bool isIndented = paragraph.level > 0 && paragraph.mark == Mark::None && own > margin + indentStep;
            margins += (margins.isEmpty() ? 0 : margins.last()) +
                       (isIndented ? std::max(paragraph.hang, paragraph.size) : paragraph.hang);
            margin = paragraph.level == 0 ? own : margin;
        }
        paragraph.margin = margins.last() + (paragraph.goesOn && isTabbed ? paragraph.size : 0);
        const bool isFirst = &paragraph == &text.paragraphs.first() || paragraph.goesOn;
        paragraph.before = isFirst ? 0 : paragraph.size * (isList && paragraph.level == 0 ? 0.35 : 0.15);
        gaps += !isFirst && paragraph.level == 0;

        Face face = place.font == "mj" ? m_stage.heading : m_stage.body;
        face.bold = place.bold || paragraph.boldParts == paragraph.parts.size();
        const QString words = textOf(m_content, paragraph.parts);
        const Measure::Text& measured = m_measure.of(place.caps ? words.toUpper() : words, face);
        const double width = (place.box.width() - paragraph.margin) / paragraph.size / slack / m_stage.caution;
        text.hasStub |= measured.width() > width && measured.width() < width + stub;
        keepsWords &= std::min(measured.widestWord(), longestWord) <= width;
        text.height +=
            paragraph.before + measured.linesIn(width) * measured.lineHeight * place.spacing * paragraph.size;
    }
    text.height *= std::sqrt(m_stage.caution);

    // A list with room to spare breathes.
    if (const double spare = place.box.height() * 0.9 - text.height; isList && gaps > 0 && spare > 0) {
        const double more = std::min(spare / gaps, size * 0.5);
        for (PlannedParagraph& paragraph : text.paragraphs)
            paragraph.before += paragraph.before > 0 && paragraph.level == 0 ? more : 0;
        text.height += more * gaps;
    }
    return keepsWords && text.height + airAround(text) <= place.box.height() + 0.5;
}

double TextFitter::airAround(const PlannedText& text) const
{
    constexpr double share = 0.136; // of the text
    constexpr double enough = 16;   // points
    const bool isLarge = text.place.item > 0 && text.place.role != "heading" && text.size > roomyLetters * m_scale;
    const bool isWide = text.place.box.width() > 2 * text.height;
    return isLarge && text.height > 2 * text.size
               ? std::min(share * text.height, isWide ? enough * m_scale : text.height)
               : 0;
}

// The user's letters in the deck's own look must not shrink: their lines rather move together.
bool TextFitter::fit(const QVector<PlannedText*>& texts, double largest)
{
    constexpr double closest = 0.9; // as most decks have them
    const bool fits = fitAsDrawn(texts, largest);
    double users = 1000;
    for (const PlannedText* text : texts)
        users = std::min(users, usersFor(*text));
    if (!m_stage.isOwn() || (fits && texts.first()->size >= users))
        return fits;
    QVector<PlannedText> former;
    for (PlannedText* text : texts) {
        former += *text;
        text->place.spacing = std::min(text->place.spacing, closest);
    }
    const auto isFull = [](const PlannedText* text) {
        return text->place.item > 0 && text->place.role != "heading" && text->height > 0.8 * text->place.box.height();
    };
    if (fitAsDrawn(texts, std::min(largest, users)) && (!fits || texts.first()->size > former.first().size) &&
        std::none_of(texts.begin(), texts.end(), isFull))
        return true;
    for (int i = 0; i < texts.size(); ++i)
        *texts[i] = former[i];
    return fits;
}

bool TextFitter::fitAsDrawn(const QVector<PlannedText*>& texts, double largest)
{
    double smallest = 1000, users = 1000;
    for (const PlannedText* text : texts) {
        smallest = std::min(smallest, smallestFor(*text));
        users = std::min(users, usersFor(*text));
        largest = std::min(largest, largestFor(*text));
    }
    const auto fitsAt = [&](double size) {
        return std::all_of(texts.begin(), texts.end(), [&](PlannedText* text) { return set(*text, size); });
    };
    double size = std::max(largest, smallest);
    for (; !fitsAt(size); size = std::max(smallest, size - (size > 16 ? 1 : 0.5)))
        if (size <= smallest)
            return false;

    const auto hasStub = [&] {
        return std::any_of(texts.begin(), texts.end(), [](auto text) { return text->hasStub; });
    };
    for (double less = size - 1; hasStub() && less >= std::max({smallest, size * 0.84, m_stage.isOwn() ? users : 0});
         --less)
        if (fitsAt(less) && !hasStub())
            return true;
    return fitsAt(size);
}
