/*
 * Lays out paragraphs of styled text as placed lines, in a room that may be divided into columns.
 * The constructor first turns the paragraphs into pieces of one font each, with a text layout and
 * perhaps a bullet. Then it breaks them into lines down a single column without end, and last it
 * deals these lines out over the columns. Pieces and paragraphs point into the paragraphs of the
 * input, which must therefore outlive the flow. A budget of letters is spent in the order of the
 * text, so in a very long one the later paragraphs go without letters.
 */
#include "host/text/textflow.h"

#include "host/text/numbering.h"

#include <QFontMetricsF>
#include <QRawFont>
#include <QTextOption>

#include <cmath>

namespace text
{

namespace
{

constexpr double endless = 1e6; // twips; more than any page has
constexpr double raisedSize = 2.0 / 3;
constexpr double smallCapitalSize = 0.8;
constexpr QChar lineBreak{0x000B};
constexpr QChar softHyphen{0x00AD};

// The time that a paragraph takes grows with the square of its length. What lies beyond these bounds, which are far
// beyond any page, stays in the text and takes no room.
constexpr int mostLettersOfParagraph = 20'000;
constexpr int mostLettersOfText = 200'000;
// Stacked text makes a piece of each letter that isn't East Asian, so it meets this bound long
// before the one for letters.
constexpr size_t mostPiecesOfParagraph = 2'000;
constexpr int lettersOfPiece = 10; // what a change of font or script costs

// What follows the last one fills whole lines, too.
enum : int { AlignCenter = 2, AlignRight = 3, AlignJustify = 4, AlignDistribute = 5 };

bool isEastAsianVertical(const FrameStyle& frame)
{
    return frame.direction == TextDirection::EastAsianVertical || frame.direction == TextDirection::Stacked ||
           frame.direction == TextDirection::Mongolian;
}

// Punctuation that looks different between lines that run downwards.
QChar verticalForm(QChar c)
{
    // Each form is one code unit, like the character it replaces, so positions in the shown text
    // stay those of the stored text. A character without an entry comes back as it is.
    static const QHash<ushort, ushort> forms = {
        {0xFF0C, 0xFE10}, {0x3001, 0xFE11}, {0x3002, 0xFE12}, {0xFF1A, 0xFE13}, {0xFF1B, 0xFE14}, {0xFF01, 0xFE15},
        {0xFF1F, 0xFE16}, {0xFF08, 0xFE35}, {0xFF09, 0xFE36}, {0x3014, 0xFE39}, {0x3015, 0xFE3A}, {0x3010, 0xFE3B},
        {0x3011, 0xFE3C}, {0x300A, 0xFE3D}, {0x300B, 0xFE3E}, {0x3008, 0xFE3F}, {0x3009, 0xFE40}, {0x300C, 0xFE41},
        {0x300D, 0xFE42}, {0x300E, 0xFE43}, {0x300F, 0xFE44}, {0x2014, 0xFE31}, {0x2026, 0xFE19}};
    return QChar(forms.value(c.unicode(), c.unicode()));
}

QFont fontFor(const CharacterStyle& style, const QString& family, double size)
{
    QFont font;
    font.setFamilies({family, familyFor({}, Script::EastAsian), symbolFamily()});
    // Qt takes whole pixels above 0 only; a size of 0.3 would round to 0.
    font.setPixelSize(std::max(1, static_cast<int>(std::lround(size))));
    font.setHintingPreference(QFont::PreferNoHinting);
    font.setBold(style.bold);
    font.setItalic(style.italic);
    font.setKerning(style.kerning);
    if (style.spacing != 0)
        font.setLetterSpacing(QFont::AbsoluteSpacing, style.spacing);
    return font;
}

// Half of a surrogate pair that stands alone comes back as its own code unit, and addRun then
// steps over it as one character.
uint characterAt(const QString& text, int position)
{
    const QChar c = text[position];
    if (c.isHighSurrogate() && position + 1 < text.size() && text[position + 1].isLowSurrogate())
        return QChar::surrogateToUcs4(c, text[position + 1]);
    return c.unicode();
}

bool takesStandIns(const LayoutParagraph& paragraph, const CharacterStyle& style)
{
    // The test is for a range, so the first of the four must be the lowest and the last the
    // highest. One such character anywhere in the paragraph keeps the quotes of all its runs as
    // they are stored.
    const auto isStandIn = [](QChar c) { return c >= quoteStandIns[0] && c <= quoteStandIns[3]; };
    return style.isEastAsianText && std::none_of(paragraph.text.begin(), paragraph.text.end(), isStandIn);
}

// What is shown in place of the stored characters. Always as long as they are.
QString shownText(const LayoutParagraph& paragraph, bool isVertical)
{
    QString text = paragraph.text;
    // The text layout ends a line at a line separator. The source keeps its own character, and
    // that is the one fillLine looks for.
    text.replace(lineBreak, QChar::LineSeparator);
    // Goes character by character because the length must not change: "ß" stays as it is here,
    // while raising the whole string would make "SS" of it and shift all that follows.
    for (const LayoutRun& run : paragraph.runs)
        if (run.style.capitals != 0)
            for (int i = run.start; i < run.start + run.length; ++i)
                text[i] = text[i].toUpper();
    for (const LayoutRun& run : paragraph.runs)
        if (takesStandIns(paragraph, run.style))
            for (int i = run.start; i < run.start + run.length; ++i)
                for (int quote = 0; quote < 4; ++quote)
                    if (text[i] == quotesBetweenIdeographs[quote])
                        text[i] = quoteStandIns[quote];
    if (isVertical)
        for (QChar& c : text)
            c = verticalForm(c);
    return text;
}

// Cuts the runs of one paragraph into pieces of one font, and makes single pieces for bullets and
// for lines without letters. It holds references to the paragraph and the frame, and a piece
// points to the style that it was made with, so these must live longer.
class PieceMaker
{
public:
    PieceMaker(const LayoutParagraph& paragraph, const FrameStyle& frame)
        : m_paragraph(paragraph)
        , m_frame(frame)
    {
    }

    std::vector<FlowPiece> pieces(int mostLetters)
    {
        // With a bound of 5, a run from 3 to 13 stops at 5, and one that starts at 13 gets an end
        // before its start and adds nothing.
        for (const LayoutRun& run : m_paragraph.runs)
            addRun(run, std::min(run.start + run.length, mostLetters));
        // The result is moved out, so this serves one call. The function piece() doesn't touch it
        // and can still be used afterwards.
        return std::move(m_pieces);
    }

    FlowPiece piece(const CharacterStyle& style, Script script, int start, int length, bool isSmallCapital) const
    {
        FlowPiece piece;
        piece.start = start;
        piece.length = length;
        piece.style = &style;
        piece.script = script;
        const double size = style.size * m_frame.fontScale;
        // Both reductions multiply: a style size of 360 at scale 1 becomes 240 when raised, and
        // 192 when it is a small capital as well. The raise is a share of the full 360, so a
        // baseline of 0.3 lifts by 108.
        piece.size = size * (style.baseline != 0 ? raisedSize : 1) * (isSmallCapital ? smallCapitalSize : 1);
        piece.raise = style.baseline * size;
        const QString& family = familyFor(style.faceName(script), script);
        piece.font = fontFor(style, family, piece.size);
        // A piece for a line without letters starts at 0 of a text that may be empty, so the
        // position is tested before the character is read.
        if (style.italic && script == Script::Complex && start < m_paragraph.text.size() &&
            !QRawFont::fromFont(piece.font).supportsCharacter(characterAt(m_paragraph.text, start)))
            piece.font.setItalic(false); // few faces have such letters slanted, and others would show boxes
        if (m_frame.isCell)
            piece.heights = heightsOf(family);
        piece.hasStandIns = script == Script::EastAsian && takesStandIns(m_paragraph, style);
        piece.isUpright = m_frame.direction == TextDirection::Stacked ||
                          (isEastAsianVertical(m_frame) && script == Script::EastAsian);
        return piece;
    }

private:
    void addRun(const LayoutRun& run, int end)
    {
        const QString& text = m_paragraph.text;
        // Never read for the first character of a run: a space there is judged by scriptOf, and no
        // script is carried over from the run before.
        Script before = Script::Latin;
        for (int i = run.start; i < end && m_pieces.size() < mostPiecesOfParagraph;) {
            const uint character = characterAt(text, i);
            const int length = character > 0xFFFF ? 2 : 1;
            // Spaces between two words of one script belong to it.
            const bool isSpace = character == ' ' && i > run.start;
            const Script script = isSpace ? before : scriptOf(character, run.style.isEastAsianText);
            // Read from the stored text, as the shown one has its capitals already. A space is not
            // a lower letter, so "Ab c" makes four pieces: "A", "b", the space and "c".
            const bool isSmall = run.style.capitals == 1 && text[i].isLower();
            append(run, script, isSmall, i, length);
            before = script;
            i += length;
        }
    }

    void append(const LayoutRun& run, Script script, bool isSmall, int start, int length)
    {
        const bool isStacked = m_frame.direction == TextDirection::Stacked && script != Script::EastAsian;
        // Runs are compared by address, so neighbours with equal styles still get pieces of their
        // own, each pointing to its own run's style. Within a run the characters come in order, so
        // making the last piece longer leaves no gap.
        if (!m_pieces.empty() && m_lastRun == &run && m_lastScript == script && m_lastIsSmall == isSmall &&
            !isStacked) {
            m_pieces.back().length += length;
            return;
        }
        m_pieces.push_back(piece(run.style, script, start, length, isSmall));
        if (isStacked)
            giveRoomBelow(m_pieces.back());
        m_lastRun = &run;
        m_lastScript = script;
        m_lastIsSmall = isSmall;
    }

    // Letters that stand below each other take as much room as they are high, not as they are wide.
    void giveRoomBelow(FlowPiece& piece) const
    {
        const QString letter = m_paragraph.text.mid(piece.start, piece.length);
        const double width = QFontMetricsF(piece.font).horizontalAdvance(letter);
        // A letter of size 240 that is 100 wide gets 140 more, so that it advances by 240, and an
        // inset of 70 to stand in the middle. The measured width already holds the style's
        // spacing, which is why it is added to the size here: the advance comes to the size and
        // one spacing.
        const double more = std::max(0.0, piece.size + piece.style->spacing - width);
        piece.font.setLetterSpacing(QFont::AbsoluteSpacing, piece.style->spacing + more);
        piece.inset = more / 2;
    }

    const LayoutParagraph& m_paragraph;
    const FrameStyle& m_frame;
    std::vector<FlowPiece> m_pieces;
    const LayoutRun* m_lastRun = nullptr;
    Script m_lastScript = Script::Latin;
    bool m_lastIsSmall = false;
};

QTextOption optionFor(const ParagraphStyle& style, bool wraps)
{
    QTextOption option;
    option.setWrapMode(wraps ? QTextOption::WrapAtWordBoundaryOrAnywhere : QTextOption::ManualWrap);
    option.setUseDesignMetrics(true);
    option.setTextDirection(style.rightToLeft ? Qt::RightToLeft : Qt::LeftToRight);
    // Only justified lines are left to the layout. The others stay at the left, whatever the
    // direction of the text, and fillLine works out how far to move them; aligning them here too
    // would move them twice.
    option.setAlignment(style.alignment >= 4 && wraps ? Qt::AlignJustify : Qt::AlignLeft | Qt::AlignAbsolute);
    option.setTabStopDistance(style.defaultTab > 0 ? style.defaultTab : 1440);
    QList<QTextOption::Tab> tabs;
    // A hanging indent is a place to stop at.
    if (style.first < 0 && style.left > 0)
        tabs.append(QTextOption::Tab(style.left, QTextOption::LeftTab));
    for (const TabStop& stop : style.tabs) {
        const auto type = stop.kind == 'r'   ? QTextOption::RightTab
                          : stop.kind == 'c' ? QTextOption::CenterTab
                          : stop.kind == 'd' ? QTextOption::DelimiterTab
                                             : QTextOption::LeftTab;
        tabs.append(QTextOption::Tab(stop.position, type, QLatin1Char('.')));
    }
    // The layout takes the first stop in the list that lies beyond the pen, so the stop of the
    // hanging indent has to be sorted in among the others.
    std::sort(tabs.begin(), tabs.end(), [](const auto& a, const auto& b) { return a.position < b.position; });
    option.setTabs(tabs);
    return option;
}

// One from another face, as many have none, would hold its word apart though no line ends there, unless it stands
// alone.
void setSoftHyphensApart(const QString& text, QVector<QTextLayout::FormatRange>& formats)
{
    // The empty format doesn't alter the look. Its bounds make the layout shape this one character
    // by itself, apart from the letters around it.
    for (int at = text.indexOf(softHyphen); at >= 0; at = text.indexOf(softHyphen, at + 1))
        formats.append({at, 1, {}});
}

// Numbers go on over deeper paragraphs, and start anew after a shallower one or another way of numbering.
int numberOf(const std::vector<LayoutParagraph>& paragraphs, size_t position)
{
    const ParagraphStyle& own = paragraphs[position].style;
    int number = own.bullet.start;
    // Walks back from the paragraph and counts those of its list. With a start of 3 and levels 0,
    // 1, 0, the last one gets 4: the deeper one is passed over and the first one counts.
    for (size_t i = position; i-- > 0;) {
        const ParagraphStyle& other = paragraphs[i].style;
        // An empty paragraph gets no bullet in addParagraph, so it neither counts nor ends the
        // list.
        if (other.level > own.level || paragraphs[i].text.isEmpty())
            continue;
        const bool isSameList = other.level == own.level && other.bullet.kind == 2 &&
                                other.bullet.style == own.bullet.style && other.bullet.start == own.bullet.start;
        if (!isSameList)
            break;
        ++number;
    }
    return number;
}

FlowBullet makeBullet(const LayoutParagraph& paragraph, const PieceMaker& maker, int number, double fontScale)
{
    const Bullet& source = paragraph.style.bullet;
    // Needs at least one run. The caller sees to that, as it asks for a bullet only when the
    // paragraph has letters laid out.
    const CharacterStyle& style = paragraph.runs.front().style;
    FlowBullet bullet;
    bullet.style = &style;
    const double textSize = style.size * fontScale;
    // A size below 0 is absolute: -12 gives 240 at scale 1. Otherwise it is a percentage of the
    // text's size: 75 of 360 gives 270.
    bullet.size = source.size < 0 ? -source.size * 20 * fontScale : textSize * source.size / 100;
    // This kind has no characters. It takes a square of its size, and its text layout stays null.
    if (source.kind == 3) {
        bullet.width = bullet.size;
        return bullet;
    }
    QString text = source.kind == 2 ? numberText(source.style, number) : QString::fromUcs4(&source.character, 1);
    const Script script = scriptOf(characterAt(text, 0), style.isEastAsianText);
    // Start and length refer to the bullet's own text, not to the paragraph. The piece only lends
    // its font, whose families and size are set anew below.
    FlowPiece piece = maker.piece(style, script, 0, text.size(), false);
    QStringList families = piece.font.families();
    if (source.kind == 1) {
        // A character with a counterpart is replaced by it and drawn from the symbol family.
        // Without one it stays, and the bullet's own font, if it names one, goes before those of
        // the text.
        if (const uint character = characterOfSymbolFont(source.font, source.character)) {
            text = QString::fromUcs4(&character, 1);
            families.prepend(symbolFamily());
        } else if (!source.font.isEmpty()) {
            families.prepend(familyFor(source.font, script));
        }
    } else if (!source.font.isEmpty() && source.font.compare(QLatin1String("Wingdings"), Qt::CaseInsensitive) != 0) {
        families.prepend(familyFor(source.font, script));
    }
    piece.font.setFamilies(families);
    piece.font.setPixelSize(std::max(1, static_cast<int>(std::lround(bullet.size))));
    bullet.text = std::make_unique<QTextLayout>(text, piece.font);
    QTextOption option;
    option.setUseDesignMetrics(true);
    bullet.text->setTextOption(option);
    bullet.text->beginLayout();
    QTextLine line = bullet.text->createLine();
    // The bullet must stay on one line, as only the first line is made and measured.
    line.setLineWidth(endless);
    bullet.text->endLayout();
    bullet.width = line.naturalTextWidth();
    return bullet;
}

// Blanks at the end of a line don't count.
double widthOf(const QTextLine& line, const QString& text, bool rightToLeft)
{
    int last = line.textStart() + line.textLength();
    while (last > line.textStart() && text[last - 1].isSpace())
        --last;
    // Among words of both directions the last character may stand anywhere.
    const auto runsLeft = [](QChar c) { return c.direction() == QChar::DirR || c.direction() == QChar::DirAL; };
    // For text in one direction, the width up to the last character that isn't blank is its cursor
    // position less the line's start. Otherwise that position may lie in the middle of the line,
    // so the layout's own measure is taken.
    const bool isMixed = rightToLeft || std::any_of(text.begin() + line.textStart(), text.begin() + last, runsLeft);
    return isMixed ? line.naturalTextWidth() : line.cursorToX(last) - line.x();
}

bool mayHang(QChar c)
{
    return QStringView(u"\u3001\u3002\uFF0C\uFF0E\uFF61\uFF64").contains(c);
}

// No line begins with a comma or a stop, so one that doesn't fit would take the word before it to the next line.
// It stands beyond the end instead. Answers its width, or 0 when the line stays as it is.
double hangPunctuation(const FlowParagraph& paragraph, QTextLine line)
{
    const QStringView text = QStringView(paragraph.source->text).left(paragraph.text->text().size());
    // A QTextLine is a handle to the layout's line. Though it is passed by value, a new width set
    // here fills the caller's line anew, so start and length must be read again afterwards.
    const int end = line.textStart() + line.textLength();
    // Only the mark behind the very next word can come up.
    const QStringView rest = text.mid(end, std::min(int(text.size()) - end, line.textLength()));
    const auto found = std::find_if(rest.begin(), rest.end(), mayHang);
    if (found == rest.end())
        return 0;
    const int mark = end + int(found - rest.begin());
    // The first piece that ends behind the mark holds it, and so has the font to measure it with.
    const auto piece = std::partition_point(paragraph.pieces.begin(), paragraph.pieces.end(),
                                            [&](const FlowPiece& each) { return each.start + each.length <= mark; });
    const double width = line.width();
    const double beyond = QFontMetricsF(piece->font).horizontalAdvance(*found);
    line.setLineWidth(width + beyond);
    // The wider line counts only if it now ends with that very mark, blanks aside. With a width of
    // 100 and a comma of 10 it is tried at 110; if the comma doesn't come up, or more comes with
    // it, the line goes back to 100.
    if (text.left(line.textStart() + line.textLength()).trimmed().end() == found + 1)
        return beyond;
    line.setLineWidth(width);
    return 0;
}

// Signs after a word, as in "C++", go to the next line with it.
void keepSignsTogether(QTextLine line, QStringView text)
{
    const int start = line.textStart(), end = start + line.textLength();
    // Acts only where the line ends between a word and a plus sign. In "use C++" broken before the
    // first sign, the end is 5 and the word starts at 4, so the line is cut to "use " and "C++"
    // goes on together.
    if (end >= text.size() || text[end] != '+' || text[end - 1].isSpace())
        return;
    constexpr ushort ideographs = 0x2E80; // and what follows: lines may break between them
    // When the word fills the whole line, its start is the line's start and the loop below doesn't
    // run. Otherwise the line would be left empty and the text would never move on.
    int word = end;
    while (word > start && !text[word - 1].isSpace() && text[word - 1] < ideographs)
        --word;
    // Letters that are joined, such as "fi", count as one column.
    for (int columns = word - start; columns > 0 && line.textStart() + line.textLength() > word; --columns)
        line.setNumColumns(columns, line.width());
}

struct LineHeights {
    double ascent = 0;
    double descent = 0;
    double size = 0; // of the largest letters

    void include(const FlowPiece& piece)
    {
        size = std::max(size, piece.size);
        ascent = std::max(ascent, piece.ascent());
        descent = std::max(descent, piece.descent());
    }
    double sum() const { return ascent + descent; }
};

LineHeights heightsOf(const FlowParagraph& paragraph, const PieceMaker& maker, int start, int end)
{
    LineHeights heights;
    for (const FlowPiece& piece : paragraph.pieces)
        if (piece.start < end && piece.start + piece.length > start)
            heights.include(piece);
    // Holds for an empty paragraph, and for one whose letters lie beyond the bounds. Such a line
    // is as high as a letter in the style of the paragraph's end, so it still takes its room.
    if (heights.sum() == 0) {
        const CharacterStyle& style = paragraph.source->endStyle;
        const Script script = style.isEastAsianText ? Script::EastAsian : Script::Latin;
        heights.include(maker.piece(style, script, 0, 0, false));
    }
    return heights;
}

// A line that is asked to be higher changes above its letters, a lower one on both sides.
LineHeights spaced(const LineHeights& natural, const Spacing& spacing, double reduction, double fontScale)
{
    constexpr double ascentOfLowLine = 0.8;
    const double factor = std::max(0.1, spacing.value - reduction);
    const double height = spacing.inLines ? natural.sum() * factor : spacing.value * 20 * fontScale;
    LineHeights heights = natural;
    // With an ascent of 240 and a descent of 60, a factor of 1.5 gives a height of 450: the
    // descent stays and the ascent grows to 390. A factor of 0.8 gives 240, divided below into 192
    // and 48. A fixed height that is less than the descent is divided in the same way, as its
    // ascent would fall below 0.
    heights.ascent = height - natural.descent;
    if ((spacing.inLines && factor < 1) || heights.ascent < 0) {
        heights.ascent = height * ascentOfLowLine;
        heights.descent = height - heights.ascent;
    }
    return heights;
}

// Between paragraphs a line is as high as its letters' size.
double distance(const Spacing& spacing, double size, double fontScale)
{
    return spacing.inLines ? spacing.value * size : spacing.value * 20 * fontScale;
}

} // namespace

TextFlow::TextFlow(const TextLayoutInput& input, const QSizeF& room)
    : m_input(input)
    , m_room(room)
    , m_lettersLeft(mostLettersOfText)
{
    const FrameStyle& frame = input.frame;
    const double gaps = frame.columnGap * (frame.columns - 1);
    // Needs at least one column. A room of 1000 with two columns and a gap of 100 gives 450 each;
    // gaps wider than the room still leave 1.
    m_columnWidth = std::max(1.0, (room.width() - gaps) / frame.columns);
    paragraphs.reserve(input.paragraphs->size());
    int start = 0;
    for (const LayoutParagraph& paragraph : *input.paragraphs) {
        addParagraph(paragraph, start);
        // Counts the whole stored text and its mark, even if only a part is laid out, so that
        // starts agree with positions in the full text.
        start += paragraph.text.size() + 1;
    }
    double y = 0;
    // Runs after all paragraphs are added, because breakLines finds a paragraph's number by its
    // address and compares it with how many there are.
    for (FlowParagraph& paragraph : paragraphs)
        breakLines(paragraph, y);
    // Relies on there being a line, and so on an input with at least one paragraph.
    height = lines.back().top + lines.back().height;
    if (frame.columns > 1)
        placeInColumns();
}

void TextFlow::addParagraph(const LayoutParagraph& source, int start)
{
    const FrameStyle& frame = m_input.frame;
    FlowParagraph paragraph;
    paragraph.source = &source;
    paragraph.start = start;
    PieceMaker maker(source, frame);
    paragraph.pieces = maker.pieces(std::min(m_lettersLeft, mostLettersOfParagraph));
    // Taken from the last piece, as the bound on pieces may end the text sooner than the one on
    // letters.
    const int length = paragraph.pieces.empty() ? 0 : paragraph.pieces.back().start + paragraph.pieces.back().length;
    // 100 letters in three pieces cost 130. The rest may fall below 0; later paragraphs then get
    // no pieces and are laid out as empty ones.
    m_lettersLeft -= length + lettersOfPiece * static_cast<int>(paragraph.pieces.size());

    paragraph.text = std::make_unique<QTextLayout>(shownText(source, isEastAsianVertical(frame)).left(length));
    paragraph.text->setTextOption(optionFor(source.style, frame.wraps));
    paragraph.text->setCacheEnabled(true);
    QVector<QTextLayout::FormatRange> formats;
    formats.reserve(static_cast<int>(paragraph.pieces.size()));
    for (const FlowPiece& piece : paragraph.pieces) {
        QTextLayout::FormatRange range;
        range.start = piece.start;
        range.length = piece.length;
        range.format.setFont(piece.font);
        formats.append(range);
    }
    setSoftHyphensApart(paragraph.text->text(), formats);
    paragraph.text->setFormats(formats);
    if (source.style.bullet.kind != 0 && length > 0) {
        // The paragraph isn't added yet, so the count of those before it is its own place in the
        // input.
        const int number = source.style.bullet.kind == 2 ? numberOf(*m_input.paragraphs, paragraphs.size()) : 0;
        paragraph.bullet = makeBullet(source, maker, number, frame.fontScale);
    }
    paragraphs.push_back(std::move(paragraph));
}

// Where the first line's text starts: behind the bullet, at the indent when the bullet leaves room for it.
double TextFlow::startOfText(FlowParagraph& paragraph)
{
    const ParagraphStyle& style = paragraph.source->style;
    const double start = std::max(0.0, style.left + style.first);
    if (!paragraph.bullet)
        return start;
    // With an indent of 360 and a first line at -360, a bullet 200 wide starts at 0 and the text
    // at 360. A bullet 500 wide pushes the text to 500.
    const double textStart = std::max(start + paragraph.bullet->width, style.left);
    paragraph.bullet->distance = textStart - start;
    return textStart;
}

// Fills the line and places it between the indents.
FlowLine TextFlow::fillLine(const FlowParagraph& paragraph, QTextLine line, double start) const
{
    const ParagraphStyle& style = paragraph.source->style;
    const QString& text = paragraph.source->text;
    const double width = std::max(1.0, m_columnWidth - start - style.right);
    line.setPosition(QPointF(start, 0));
    // A line that doesn't wrap is filled without a bound but still placed by the column's width.
    // If it is longer, the rest is below 0, and a centred line stands out on both sides.
    line.setLineWidth(m_input.frame.wraps ? width : endless);
    const bool hangs = m_input.frame.wraps && style.hangsPunctuation && !style.rightToLeft;
    const double hanging = hangs ? hangPunctuation(paragraph, line) : 0;
    keepSignsTogether(line, text); // last: whatever sets the line's width fills it anew

    const int end = line.textStart() + line.textLength();
    const bool endsParagraph = end >= paragraph.text->text().size() || text[end - 1] == lineBreak;
    const bool isJustified = style.alignment >= AlignJustify && m_input.frame.wraps && !endsParagraph;
    // The hanging mark doesn't count, so a line at the right puts its last word at the edge and
    // the mark beyond it.
    const double natural = isJustified ? width : widthOf(line, text, style.rightToLeft) - hanging;
    const double rest = width - natural;

    FlowLine placed;
    placed.start = paragraph.start + line.textStart();
    placed.length = line.textLength();
    // Letters of a distributed text aren't spread, so its last line stands in the middle of the width that it has.
    const bool isShortOfWidth =
        style.alignment == AlignDistribute && m_input.frame.wraps && !isJustified && !style.rightToLeft;
    placed.left = style.alignment == AlignCenter || isShortOfWidth ? rest / 2
                  : style.alignment == AlignRight                  ? rest
                                                                   : 0;
    if (style.rightToLeft) // indents are measured from the other side
        placed.left += style.right - start;
    placed.textStart = start + placed.left;
    // The text layout itself moves the last line of a justified text to the side where it begins.
    if (style.rightToLeft && style.alignment >= AlignJustify && m_input.frame.wraps)
        placed.textStart += rest;
    placed.textEnd = placed.textStart + natural;
    return placed;
}

void TextFlow::breakLines(FlowParagraph& paragraph, double& y)
{
    const FrameStyle& frame = m_input.frame;
    const ParagraphStyle& style = paragraph.source->style;
    const PieceMaker maker(*paragraph.source, frame);
    const int paragraphNumber = static_cast<int>(&paragraph - paragraphs.data());
    const int textLength = paragraph.source->text.size();

    double size = 0;
    paragraph.text->beginLayout();
    for (int number = 0;; ++number) {
        // The next line begins where this one ends, so a line must have its final width before
        // another is made.
        const QTextLine line = paragraph.text->createLine();
        if (!line.isValid())
            break;
        FlowLine placed = fillLine(paragraph, line, number == 0 ? startOfText(paragraph) : style.left);
        placed.paragraph = paragraphNumber;
        placed.number = number;

        const int start = placed.start - paragraph.start;
        const LineHeights own = heightsOf(paragraph, maker, start, start + placed.length);
        const LineHeights heights = spaced(own, style.lines, frame.lineReduction, frame.fontScale);
        // Keeps the value of the latest line: the first line's size measures the distance before
        // the paragraph, the last one's the distance after it.
        size = own.size;
        if (number == 0 && paragraphNumber > 0)
            y += distance(style.before, size, frame.fontScale);
        placed.top = y;
        placed.height = heights.sum();
        placed.baseline = heights.ascent;
        y += placed.height;
        lines.push_back(placed);
    }
    paragraph.text->endLayout();
    // The last line holds the mark.
    lines.back().length = paragraph.start + textLength + 1 - lines.back().start;
    if (paragraphNumber + 1 < static_cast<int>(paragraphs.size()))
        y += distance(style.after, size, frame.fontScale);
}

void TextFlow::placeInColumns()
{
    const FrameStyle& frame = m_input.frame;
    int column = 0;
    double top = 0;
    height = 0;
    for (FlowLine& line : lines) {
        // The second test keeps at least one line in a column. Without it, a line higher than the
        // room would leave a column empty.
        const bool isFull = line.top + line.height - top > m_room.height() && line.top > top;
        // The last column takes all that remains, even beyond the room's height.
        if (isFull && column + 1 < frame.columns) {
            ++column;
            // In a room of 1000, lines of 400 have their tops at 0, 400 and 800. The third would
            // end at 1200, so it opens the next column and its top becomes 0. The distance before
            // a paragraph is already part of its top and falls away there.
            top = line.top;
        }
        const double x = column * (m_columnWidth + frame.columnGap);
        line.top -= top;
        line.left += x;
        line.textStart += x;
        line.textEnd += x;
        height = std::max(height, line.top + line.height);
    }
}

} // namespace text
