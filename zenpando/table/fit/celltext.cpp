/*
 * Measures the text of a cell in a look it doesn't have yet, so that sizes can be tried without
 * touching the document. The text is laid out once at a reference size without wrapping, and
 * widths, words and line heights for other sizes are scaled from that. Only text that has to wrap
 * is laid out again, in heightOfLines. Both results are kept in the object, which works on its own
 * copy of the layout input taken in the constructor. estimateTextWidth stands apart and does
 * without any layout.
 */
#include "zenpando/table/fit/celltext.h"

#include "host/document/shape.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "host/text/textlayoutinput.h"

#include <QTextBoundaryFinder>

#include <algorithm>
#include <cmath>

namespace
{

constexpr double twipsPerPoint = 20;
constexpr double veryHigh = 1e6; // twips
constexpr double linesPerLine = 1.2;
// The reference size, in points. It equals twipsPerPoint only by value; the two must not be
// exchanged.
constexpr double naturalSize = 20;
constexpr QChar lineBreak(0x000B);

// A rough share of the size for each sort of letter; whatever is no digit, letter with case or
// space counts as wide as the size.
double widthOfLetter(QChar letter, double size)
{
    if (letter.isDigit())
        return 0.55 * size + 0.05;
    if (letter.isLower())
        return 0.55 * size;
    if (letter.isUpper())
        return 0.7 * size;
    return letter.isSpace() ? 0.3 * size : size;
}

} // namespace

CellText::CellText(const Shape& cell)
    : m_input(std::make_unique<text::TextLayoutInput>())
{
    const text::TextBody* body = cell.textFrame().body();
    if (!body)
        return;
    *m_input = body->layout().input();
    // Blanks at the ends don't count, so a cell with nothing but spaces is measured as empty.
    m_letters = body->text().trimmed().size();
    m_isVertical = body->layout().isVertical();
    for (const text::LayoutParagraph& paragraph : *m_input->paragraphs)
        m_hasBullets |= paragraph.style.bullet.kind != 0;
}

// Defined here because deleting m_input needs the complete type of the layout input.
CellText::CellText(CellText&&) noexcept = default;
CellText::~CellText() = default;

namespace
{

// Letters that look the same are one stretch, however the file cuts them: there is no kerning between two.
void joinEqualRuns(std::vector<text::LayoutRun>& runs)
{
    const auto areEqual = [](const text::CharacterStyle& a, const text::CharacterStyle& b) {
        return a.size == b.size && a.bold == b.bold && a.italic == b.italic && a.capitals == b.capitals &&
               a.baseline == b.baseline && a.latin == b.latin && a.eastAsian == b.eastAsian && a.complex == b.complex &&
               a.isEastAsianText == b.isEastAsianText && a.kerning == b.kerning;
    };
    std::vector<text::LayoutRun> joined;
    for (text::LayoutRun& run : runs) {
        // Runs are joined only if they also follow each other without a gap: 0 to 3 and 3 to 7
        // become one run of 7 letters.
        const bool goesOn = !joined.empty() && joined.back().start + joined.back().length == run.start &&
                            areEqual(joined.back().style, run.style);
        if (goesOn)
            joined.back().length += run.length;
        else
            joined.push_back(std::move(run));
    }
    runs = std::move(joined);
}

} // namespace

text::TextLayoutInput CellText::inputWith(const CellLook& look, double width) const
{
    text::TextLayoutInput input = *m_input;
    // In twips. The width is at least a point, and the height is large enough not to limit the
    // text.
    input.area = QRectF(0, 0, std::max(1.0, width) * twipsPerPoint, veryHigh);
    input.frame.margins = {};
    input.frame.anchor = AnchorTop;
    input.frame.direction = text::TextDirection::Horizontal;
    // The paragraphs are shared through a pointer, so they are copied before being changed;
    // otherwise m_input would change for later measurements.
    auto paragraphs = std::make_shared<std::vector<text::LayoutParagraph>>(*input.paragraphs);
    const auto dress = [&](text::CharacterStyle& letters) {
        letters.size = look.size * twipsPerPoint;
        letters.spacing = look.spacing * twipsPerPoint;
        // Without a given value each run keeps its own weight.
        letters.bold = look.bold.value_or(letters.bold);
        letters.kerning = false; // some texts ask for it from a certain size on; without it none is wider
        if (!look.face.isEmpty())
            letters.latin = letters.eastAsian = look.face;
    };
    for (text::LayoutParagraph& paragraph : *paragraphs) {
        // Only paragraphs with bullets keep their indents, which Piece::at adds to the width
        // again.
        if (paragraph.style.bullet.kind == 0)
            paragraph.style.left = paragraph.style.first = 0;
        paragraph.style.right = 0;
        paragraph.style.alignment = AlignLeft;
        paragraph.style.before = paragraph.style.after = {0, false};
        paragraph.style.lines = {linesPerLine, true};
        for (text::LayoutRun& run : paragraph.runs)
            dress(run.style);
        // Has to follow the dressing: runs of 10 and 12 points are equal only after both have been
        // given the same size.
        joinEqualRuns(paragraph.runs);
        dress(paragraph.endStyle);
    }
    input.paragraphs = paragraphs;
    return input;
}

double CellText::Natural::Piece::at(const CellLook& look) const
{
    // Only the width of the letters grows with the size; spacing counts once per letter and the
    // indent stays. A piece 100 wide with 10 letters, at size 10 and spacing 0.5, gives 100 * 10 /
    // 20 + 5 = 55.
    return width * look.size / naturalSize + letters * look.spacing + indent;
}

const CellText::Natural& CellText::natural(const CellLook& look) const
{
    const auto known = m_natural.find(look.bold);
    if (known != m_natural.end())
        return known->second;
    Natural found;
    // Spacing is left at 0 because Piece::at adds it later. The width of 1 has no effect, as
    // wrapping is turned off.
    text::TextLayoutInput input = inputWith({naturalSize, look.bold, 0, look.face}, 1);
    input.frame.wraps = false;
    const text::TextLayout layout(input);
    found.lineCount = std::max(1, layout.lineCount());
    found.lineHeight = layout.textRectangle().height() / twipsPerPoint / found.lineCount;

    // Where the paragraph begins in the whole text, as the layout counts; the 1 added at the end
    // of each round is the paragraph mark.
    int start = 0;
    for (const text::LayoutParagraph& paragraph : *input.paragraphs) {
        const double indent = std::max(0.0, paragraph.style.left) / twipsPerPoint;
        const auto piece = [&](int from, int length) {
            return Natural::Piece{layout.rectangle(start + from, length).width() / twipsPerPoint, length, indent};
        };
        int from = 0;
        for (const QString& line : paragraph.text.split(lineBreak)) {
            found.lines.push_back(piece(from, line.size()));
            // Skips the line break that split() has taken out.
            from += line.size() + 1;
        }
        QTextBoundaryFinder finder(QTextBoundaryFinder::Line, paragraph.text);
        // toNextBoundary gives -1 at the end, which is not above word and so ends the loop.
        for (int word = 0, next = int(finder.toNextBoundary()); next > word;
             word = next, next = int(finder.toNextBoundary())) {
            // What is longer is no word but an address, and may break anywhere.
            constexpr int mostLetters = 28;
            const QString letters = paragraph.text.mid(word, next - word);
            // The space after a word may hang over the edge of a line and is not measured.
            const int length = letters.trimmed().size();
            if (length > 0)
                found.words.push_back(piece(word, std::min(length, mostLetters)));
        }
        start += paragraph.text.size() + 1;
    }
    return m_natural.emplace(look.bold, std::move(found)).first->second;
}

double CellText::width(const CellLook& look) const
{
    if (m_letters == 0)
        return 0;
    const Natural& natural = this->natural(look);
    // Vertical text stacks its lines sideways, so their heights make up the width.
    if (m_isVertical)
        return natural.lineHeight * natural.lineCount * look.size / naturalSize;
    double widest = 0;
    for (const Natural::Piece& line : natural.lines)
        widest = std::max(widest, line.at(look));
    return widest;
}

double CellText::widestWord(const CellLook& look) const
{
    if (m_letters == 0 || m_isVertical)
        return width(look);
    double widest = 0;
    for (const Natural::Piece& word : natural(look).words)
        widest = std::max(widest, word.at(look));
    return widest;
}

// Empty text still has the height of its line. Text that fits into the width is scaled from the
// natural layout; vertical text takes its longest line and ignores the width.
double CellText::height(const CellLook& look, double width) const
{
    const Natural& natural = this->natural(look);
    const double lines = natural.lineHeight * natural.lineCount * look.size / naturalSize;
    if (m_isVertical && m_letters > 0) {
        double longest = 0;
        for (const Natural::Piece& line : natural.lines)
            longest = std::max(longest, line.at(look));
        return longest;
    }
    return m_letters == 0 || this->width(look) <= width ? lines : heightOfLines(look, width);
}

double CellText::heightOfLines(const CellLook& look, double width) const
{
    // Widths are told apart by whole twips: 50 and 50.03 points both give 1000 and share a result.
    const std::tuple key(look.size, look.bold, int(std::floor(width * twipsPerPoint)));
    const auto known = m_heights.find(key);
    if (known != m_heights.end())
        return known->second;
    const double height = text::TextLayout(inputWith(look, width)).textRectangle().height() / twipsPerPoint;
    return m_heights.emplace(key, height).first->second;
}

int CellText::lines(const CellLook& look, double width) const
{
    const double line = natural(look).lineHeight * look.size / naturalSize;
    // Height divided by that of one line, rounded: 72 over 24 gives 3. The lower limit keeps the
    // division from meeting a zero.
    return m_letters == 0 || m_isVertical ? 1 : int(std::lround(height(look, width) / std::max(1e-3, line)));
}

bool CellText::wraps(const CellLook& look, double width) const
{
    // Breaks the text itself contains count as well, so two short paragraphs give true at any
    // width.
    return lines(look, width) > 1;
}

double CellText::estimateTextWidth(const CellLook& look) const
{
    double widest = 0;
    for (const text::LayoutParagraph& paragraph : *m_input->paragraphs) {
        double width = 0;
        // Starts at -1 to count the gaps between letters instead of the letters. "Ab 1" at size 10
        // is 7 + 5.5 + 3 + 5.55 = 21.05 wide, and a spacing of 1 adds 2.
        int letters = -1;
        for (const QChar letter : paragraph.text) {
            width += widthOfLetter(letter, look.size);
            letters += letter.isSpace() ? 0 : 1;
        }
        widest = std::max(widest, width + std::max(0, letters) * look.spacing);
    }
    return widest;
}
