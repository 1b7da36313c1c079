#include "zenpando/beautify/apply/memory/words/regained_sizes.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/memory/words/kept_lines.h"
#include "zenpando/beautify/apply/memory/words/texts_in_room.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textstyle.h"

#include <QRegularExpression>

#include <algorithm>
#include <cmath>
#include <functional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// On texts that a look has given another size: for each paragraph its size before, 0 for what came with the look, and
// the one that it was given.
const QString sizesTag = QStringLiteral("sizesBeforeLook");
constexpr double sameSize = 0.5; // points

template<class Visit>
void forEachParagraph(const Shape& shape, Visit visit)
{
    const TextRange range = shape.textFrame().textRange();
    for (int number = 1; number <= range.paragraphCount(); ++number) {
        const TextRange paragraph = range.paragraph(number);
        if (const QString words = paragraph.text().simplified(); !words.isEmpty())
            visit(words, double(paragraph.characters(0, 1).font().size()));
    }
}

double sizeOf(const Shape& shape)
{
    double size = 0;
    forEachParagraph(shape, [&](const QString&, double one) { size = std::max(size, one); });
    return size;
}

class Growth
{
public:
    Growth(const TextSizes& former, int linesOfTitle, _Slide& now)
        : m_slide(now)
        , m_words(now)
        , m_texts(m_words.texts())
        , m_sizes(former)
        , m_linesOfTitle(linesOfTitle)
    {
    }

    void run()
    {
        constexpr int fewLetters = 280;
        constexpr double step = 0.92, least = 1.08, enough = 0.8, nearly = 0.85; // of the former size
        constexpr double tooSmall = 1.25;                                        // what it lacks
        int letters = 0;
        for (const Shape* text : m_texts)
            letters += text->textFrame().textRange().text().simplified().size();
        if (m_sizes.isEmpty() || letters > fewLetters || m_texts.empty())
            return;
        std::ranges::stable_sort(m_texts, std::greater(), [this](const Shape* shape) { return formerSizeOf(*shape); });
        const auto change = [this](auto&& work) {
            return succeeded(m_slide.presentation().transactionTool().change(work));
        };
        const auto growFrom = [&](Shape& shape, double factor, Lines lines, Below below = Below::KeepsGap) {
            while (factor >= least && !change([&] { return grow(shape, factor, lines, below); }))
                factor *= step;
        };
        change([this] { return m_words.leaveArtBelow(); });
        for (Shape* shape : m_texts) {
            if (!fits(*shape) && !change([&] { return grow(*shape, 1, Lines::AsMany); }))
                change([&] { return takeOwnSize(*shape); });
            keepWordsWhole(*shape);
            growFrom(*shape, lackOf(*shape), Lines::AsMany);
            if (lackOf(*shape) > tooSmall)
                growFrom(*shape, lackOf(*shape), Lines::AsMany, Below::LendsGap);
            const bool stoodOnMore = shape->isTitle() && shape->textFrame().textRange().lineCount() < m_linesOfTitle;
            const bool isWorthLine =
                (!shape->isTitle() || hasFullLines(*shape)) && sizeOf(*shape) < nearly * formerSizeOf(*shape);
            const double wanted = (stoodOnMore || isWorthLine ? 1 : enough) * formerSizeOf(*shape);
            if (!standsInTypedLines(*shape) && !isLineAboveTitle(*shape))
                growFrom(*shape, std::min(lackOf(*shape), wanted / sizeOf(*shape)), Lines::More);
            if (isTorn(*shape))
                spread(*shape);
            if (shape->isTitle())
                takeFewerLines(*shape);
            if (isTorn(*shape) && !change([&] { return shrinkToTypedLines(*shape); }))
                change([&] { return evenLines(*shape) ? S_OK : E_FAIL; });
        }
        for (Shape* shape : m_texts) {
            if (isNarrowest(*shape))
                spread(*shape);
            if (hasTornLine(*shape->drawing().textBody()))
                change([&] { return endLinesEarlier(*shape); });
            noteSizes(*shape);
        }
    }

private:
    enum class Lines { AsMany, More };
    enum class Below { KeepsGap, LendsGap };     // such as an address at the foot of the page
    static constexpr double shortestRest = 0.35; // of the longest line

    void noteSizes(Shape& shape) const
    {
        QStringList sizes;
        bool isOther = false;
        forEachParagraph(shape, [&](const QString& words, double size) {
            const double before = m_sizes.value(words);
            isOther = isOther || std::abs(before - size) >= sameSize;
            sizes.append(QStringLiteral("%1/%2").arg(before).arg(size));
        });
        if (isOther)
            shape.tags().add(sizesTag, sizes.join(' '));
        else
            shape.tags().remove(sizesTag);
    }

    double formerSizeOf(const Shape& shape) const // 0 for the design's own numbers
    {
        double size = 0;
        forEachParagraph(shape, [&](const QString& words, double) { size = std::max(size, m_sizes.value(words)); });
        return size;
    }

    // What was smaller than the title stays clearly so.
    double lackOf(const Shape& shape) const
    {
        constexpr double belowTitle = 0.7, nearTitle = 0.9, most = 2.5;
        double lack = 0;
        forEachParagraph(shape, [&](const QString& words, double size) {
            lack = std::max(lack, m_sizes.value(words, size) / size);
        });
        lack = std::min(lack, most);
        const bool wasSmaller = formerSizeOf(shape) < nearTitle * formerSizeOf(*m_texts.front());
        const double largest = (wasSmaller ? belowTitle : nearTitle) * sizeOf(*m_texts.front());
        return &shape == m_texts.front() ? lack : std::min(lack, largest / sizeOf(shape));
    }

    static bool fits(Shape& shape)
    {
        text::TextBody& body = *shape.drawing().textBody();
        body.layoutNow();
        return body.shownFontScale() >= 1 && body.frameStyle().lineReduction == 0 &&
               shape.textFrame().overflows() != TriTrue;
    }

    // A long title in the look's large letters would stand in tight lines.
    HRESULT takeOwnSize(Shape& shape) const
    {
        constexpr double step = 0.95, smallest = 0.7; // of a quotation, which may find more room with a line more
        const double own = (hasFullLines(shape) ? smallest : 1) * formerSizeOf(shape);
        double factor = step * shape.drawing().textBody()->shownFontScale(); // at first from the letters that are seen
        for (double size = step * sizeOf(shape); own > 0 && size >= own; size *= step) {
            if (const HRESULT code = identify::layout::scaleShapeFonts(shape, factor); failed(code))
                return code;
            if (fits(shape))
                return S_OK;
            factor = step;
        }
        return E_FAIL;
    }

    static HRESULT enlarge(Shape& shape, double more)
    {
        const int anchor = shape.textFrame().anchor();
        const double up = anchor == AnchorTop ? 0 : anchor == AnchorBottom ? more : more / 2;
        return shape.setFrame(shape.frame().adjusted(0, -up, 0, more - up));
    }

    static bool endsShort(const TextRange& range, double least) // of the longest line
    {
        int longest = 0;
        for (int number = 1; number <= range.lineCount(); ++number)
            longest = std::max(longest, range.line(number).length());
        return range.line(range.lineCount()).length() < least * longest;
    }

    // At the end, or of any paragraph: a number that is torn in two.
    static bool hasShortRest(const Shape& shape, double least)
    {
        const TextRange range = shape.textFrame().textRange();
        bool isShort = endsShort(range, least);
        for (int number = 1; number <= range.paragraphCount(); ++number)
            isShort = isShort || endsShort(range.paragraph(number), least);
        return isShort;
    }

    // Beside the words there may be room on the page.
    void widen(Shape& shape, double words) const
    {
        constexpr double rim = 0.06, spare = 4;
        const double width = m_slide.size().width();
        const TextFrame margins = shape.textFrame();
        const double more = words + margins.marginLeft() + margins.marginRight() + spare - shape.width();
        const QRectF before = shape.frame();
        if (more > 0 && succeeded(changeWidth(shape, more)) &&
            (shape.frame().left() < std::min(before.left(), rim * width) ||
             shape.frame().right() > std::max(before.right(), (1 - rim) * width)))
            changeWidth(shape, -more);
    }

    // Such as a name and a place on one line, which would be the first to break.
    static bool hasDividers(const TextRange& range)
    {
        static const QRegularExpression divider(QStringLiteral("\\s[·•|]\\s"));
        TextRange widest = range.paragraph(1);
        for (int number = 2; number <= range.paragraphCount(); ++number)
            if (const TextRange other = range.paragraph(number); boundsOf(other).width() > boundsOf(widest).width())
                widest = other;
        return widest.text().contains(divider);
    }

    // A date, a place and a name below each other, or parted by dividers: larger letters aren't worth breaking them.
    // One long line among two may take a second.
    static bool standsInTypedLines(const Shape& shape)
    {
        const TextRange range = shape.textFrame().textRange();
        return (range.paragraphCount() > 2 || hasDividers(range)) && range.lineCount() == range.paragraphCount();
    }

    // A name and a date below each other; one of them may take a second line.
    static bool isEachLineTorn(const Shape& shape)
    {
        const TextRange range = shape.textFrame().textRange();
        int torn = 0;
        for (int number = 1; number <= range.paragraphCount(); ++number)
            torn += range.paragraph(number).lineCount() > 1;
        return torn > 1 && torn == range.paragraphCount();
    }

    // It would take the room of the title for a second one.
    bool isLineAboveTitle(const Shape& shape) const
    {
        const auto title = std::ranges::find_if(m_texts, &Shape::isTitle);
        return title != m_texts.end() && shape.textFrame().textRange().lineCount() == 1 &&
               shapeWordBounds(shape).bottom() <= shapeWordBounds(**title).top();
    }

    // Between a number and an address, say, which were typed on one line.
    static bool endsAtDivider(const TextRange& range)
    {
        static const QRegularExpression divider(QStringLiteral("\\s[·•|/–—]\\s*$"));
        for (int number = 1; number < range.lineCount(); ++number)
            if (range.line(number).text().contains(divider))
                return true;
        return false;
    }

    // Into many lines or ones with a short rest, by the narrow place that a design has beside its art.
    static bool isTorn(const Shape& shape)
    {
        constexpr int many = 2; // more than there are paragraphs
        constexpr double shortest = 0.4;
        const TextRange range = shape.textFrame().textRange();
        return range.lineCount() >= range.paragraphCount() + many || endsAtDivider(range) ||
               (range.lineCount() > range.paragraphCount() && hasShortRest(shape, shortest));
    }

    // A line that breaks while others, in line with it, run on beyond its place.
    bool isNarrowest(const Shape& shape) const
    {
        const TextRange range = shape.textFrame().textRange();
        const QRectF frame = shape.frame();
        return !shape.isTitle() && range.lineCount() > range.paragraphCount() &&
               std::ranges::any_of(m_texts, [&](const Shape* other) {
                   return !other->isTitle() && std::abs(other->left() - frame.left()) < 1 &&
                          shapeWordBounds(*other).right() > frame.right();
               });
    }

    // As wide as it takes for the fewest lines that the page has room for. None is worth a short word left alone.
    void spread(Shape& shape) const
    {
        constexpr double step = 0.05, rim = 0.08; // of the page's width
        const double page = m_slide.size().width();
        const std::vector<PlacedWords> before = m_words.places();
        const bool isEven = !hasShortRest(shape, shortestRest);
        int fewest = shape.textFrame().textRange().lineCount();
        double best = 0;
        for (double more = step * page; shape.width() + more < (1 - 2 * rim) * page; more += step * page)
            m_slide.presentation().transactionTool().change([&] {
                changeWidth(shape, more);
                const int lines = shape.textFrame().textRange().lineCount();
                if (lines < fewest && m_words.isClear(before) && (!isEven || evenLines(shape))) {
                    fewest = lines;
                    best = more;
                }
                return E_FAIL; // this was a trial
            });
        if (best > 0)
            changeWidth(shape, best);
    }

    // Such as a quotation, which reads as well on a line more.
    static bool hasFullLines(const Shape& title)
    {
        constexpr int full = 18, fewest = 3; // letters, lines
        const TextRange text = title.textFrame().textRange();
        return text.lineCount() >= fewest && text.length() >= full * text.lineCount();
    }

    // A column of single words, or of lines that nearly touch, is harder to read than somewhat smaller letters.
    void takeFewerLines(Shape& title) const
    {
        constexpr double step = 0.95, smallest = 0.72; // of the letters that are seen
        constexpr int many = 4;
        if (hasFullLines(title) && fits(title))
            return;
        const double seen = title.drawing().textBody()->shownFontScale();
        int fewest = title.textFrame().textRange().lineCount();
        double best = 1;
        for (double scale = step; fewest >= many && scale > smallest; scale *= step)
            m_slide.presentation().transactionTool().change([&] {
                identify::layout::scaleShapeFonts(title, scale * seen);
                const bool hasRoom = fits(title);
                if (const int lines = title.textFrame().textRange().lineCount(); hasRoom && lines < fewest) {
                    fewest = lines;
                    best = scale * seen;
                }
                return E_FAIL; // this was a trial
            });
        if (best < 1)
            identify::layout::scaleShapeFonts(title, best);
        title.drawing().textBody()->layoutNow();
    }

    // A date, a place and a name that a design has nearly room for, or a single line of them.
    HRESULT shrinkToTypedLines(Shape& shape) const
    {
        constexpr double step = 0.95, smallest = 0.85; // of the letters that are seen
        const std::vector<PlacedWords> before = m_words.places();
        const TextRange range = shape.textFrame().textRange();
        const auto isWhole = [&] { return standsInTypedLines(shape) || (!shape.isTitle() && range.lineCount() == 1); };
        double factor = step * shape.drawing().textBody()->shownFontScale();
        for (double scale = step; scale > smallest; scale *= step) {
            if (const HRESULT code = identify::layout::scaleShapeFonts(shape, factor); failed(code))
                return code;
            if (fits(shape) && isWhole() && m_words.isClear(before))
                return S_OK;
            factor = step;
        }
        return E_FAIL;
    }

    // No short word alone in the last of as many lines.
    static bool evenLines(Shape& shape)
    {
        constexpr double step = 0.05, narrowest = 0.5;
        const int lines = shape.textFrame().textRange().lineCount();
        const int broken = brokenWordCount(shape);
        const double width = shape.width();
        while (hasShortRest(shape, shortestRest) && shape.textFrame().textRange().lineCount() == lines &&
               shape.width() > narrowest * width)
            changeWidth(shape, -step * width);
        return shape.textFrame().textRange().lineCount() == lines && !hasShortRest(shape, shortestRest) &&
               brokenWordCount(shape) <= broken;
    }

    // So that a number goes to the next one with its sign.
    static HRESULT endLinesEarlier(Shape& shape)
    {
        constexpr double step = 0.02, narrowest = 0.75;
        const text::TextBody& body = *shape.drawing().textBody();
        const int lines = shape.textFrame().textRange().lineCount();
        const double width = shape.width();
        while (hasTornLine(body) && shape.width() > narrowest * width)
            changeWidth(shape, -step * width);
        return !hasTornLine(body) && shape.textFrame().textRange().lineCount() == lines ? S_OK : E_FAIL;
    }

    // Or the words of a list would come close to its marks.
    static void widenIndent(ParagraphFormat format, double factor)
    {
        if (const float hanging = format.firstLineIndent(); hanging < 0 && format.bulletKind() != BulletNone) {
            const float more = float(factor - 1) * -hanging;
            format.setLeftIndent(format.leftIndent() + more);
            format.setFirstLineIndent(hanging - more);
        }
    }

    // No paragraph gets larger than it was.
    HRESULT growLetters(Shape& shape, double factor) const
    {
        const double shown = shape.drawing().textBody()->shownFontScale();
        const TextRange range = shape.textFrame().textRange();
        // All are read first, as text that shrinks to fit does so anew.
        std::vector<std::pair<TextRange, double>> sizes;
        std::vector<std::pair<ParagraphFormat, double>> indents;
        for (int number = 1; number <= range.paragraphCount(); ++number) {
            const TextRange paragraph = range.paragraph(number);
            const double size = paragraph.characters(0, 1).font().size();
            const double lack = m_sizes.value(paragraph.text().simplified(), size) / size;
            for (int run = 1; run <= paragraph.runCount(); ++run)
                sizes.emplace_back(paragraph.run(run),
                                   std::clamp(lack, 1.0, factor) * paragraph.run(run).font().size() / shown);
            indents.emplace_back(paragraph.paragraphFormat(), std::clamp(lack, 1.0, factor));
        }
        for (const auto& [format, wider] : indents)
            widenIndent(format, wider);
        for (const auto& [run, size] : sizes)
            if (const HRESULT code = run.font().setSize(float(size)); failed(code))
                return code;
        return S_OK;
    }

    HRESULT grow(Shape& shape, double factor, Lines allowed, Below below = Below::KeepsGap) const
    {
        constexpr double air = 0.8; // of the size of its letters
        const std::vector<Shape*>& all = m_words.texts();
        const std::vector<PlacedWords> before = m_words.places();
        const int lines = shape.textFrame().textRange().lineCount(), broken = brokenWordCount(shape);
        const bool wasTorn = isEachLineTorn(shape);
        const QRectF words = shapeWordBounds(shape);
        HRESULT code = growLetters(shape, factor);
        if (!failed(code) && !fits(shape))
            code = enlarge(shape, std::max(missingHeight(shape.drawing()), (factor - 1) * words.height()));
        if (failed(code))
            return code;
        shape.drawing().textBody()->layoutNow();
        if (shape.textFrame().textRange().lineCount() > lines && allowed == Lines::AsMany)
            widen(shape, words.width() * factor);
        if (shape.textFrame().textRange().lineCount() > lines && (allowed == Lines::AsMany || !evenLines(shape)))
            return E_FAIL;
        if (brokenWordCount(shape) > broken || (isEachLineTorn(shape) && !wasTorn))
            return E_FAIL;
        const double down = shapeWordBounds(shape).bottom() - words.bottom();
        for (size_t i = 0; i < all.size() && down > 0; ++i)
            if (const double gap = before[i].top() - words.bottom(); all[i] != &shape && gap >= -1) {
                const double lent = below == Below::LendsGap ? std::max(0.0, gap - air * sizeOf(shape)) : 0;
                all[i]->setTop(all[i]->top() + float(std::max(0.0, down - lent)));
            }
        return makeRoomAbove(shape, words, before) && !failed(m_words.leaveArtBelow()) && m_words.isClear(before)
                   ? S_OK
                   : E_FAIL;
    }

    // Lines that stood above it go up together where it would come closer to them. False at the head of the page.
    bool makeRoomAbove(const Shape& grown, const QRectF& former, const std::vector<PlacedWords>& before) const
    {
        constexpr double air = 0.3, highest = 0.1; // of the size of its letters, of the page's height
        const std::vector<Shape*>& all = m_words.texts();
        const double top = shapeWordBounds(grown).top();
        std::vector<size_t> above;
        double up = 0, first = top;
        for (size_t i = 0; i < all.size(); ++i)
            if (const double gap = former.top() - before[i].bottom(); all[i] != &grown && gap >= -1) {
                above.push_back(i);
                up = std::max(up, before[i].bottom() + std::min(gap, air * sizeOf(grown)) - top);
                first = std::min(first, before[i].top());
            }
        if (up <= 0)
            return true;
        for (const size_t i : above)
            all[i]->setTop(all[i]->top() - float(up));
        return first - up >= highest * m_slide.size().height();
    }

    _Slide& m_slide;
    const CoverWords m_words;
    std::vector<Shape*> m_texts; // what was largest first
    const TextSizes& m_sizes;
    int m_linesOfTitle;
};

} // namespace

void keepWordsWhole(Shape& label)
{
    constexpr int longest = 120; // letters
    constexpr double step = 0.95, smallest = 0.65, smallestTitle = 0.5;
    if (label.drawing().textBody()->length() > longest || label.textFrame().orientation() != 1 ||
        brokenWordCount(label) == 0)
        return;
    label.presentation().transactionTool().change([&] {
        for (double scale = step; scale >= (label.isTitle() ? smallestTitle : smallest); scale *= step)
            if (succeeded(identify::layout::scaleShapeFonts(label, step)) && brokenWordCount(label) == 0)
                return S_OK;
        return E_FAIL;
    });
}

// A look may make a paragraph of each.
static void addLines(const TextRange& text, TextSizes& sizes)
{
    const QString letters = text.text();
    static const QRegularExpression line(QStringLiteral("[^\\r\\v]*\\S[^\\r\\v]*"));
    for (auto match = line.globalMatch(letters); match.hasNext();) {
        const QRegularExpressionMatch one = match.next();
        const QString words = one.captured().simplified();
        if (!words.isEmpty() && !sizes.contains(words)) // empty for hard spaces alone
            sizes[words] = text.characters(letters.indexOf(words.front(), one.capturedStart()), 1).font().size();
    }
}

TextSizes sizesBeforeLooks(_Slide& slide)
{
    TextSizes sizes;
    for (Shape* shape : textsOfCover(slide)) {
        const QStringList known = shape->tags().value(sizesTag).split(' ');
        int number = 0;
        forEachParagraph(*shape, [&](const QString& words, double size) {
            const QStringList noted = known.value(number++).split('/');
            const bool isOfLook = noted.size() == 2 && std::abs(noted[1].toDouble() - size) < sameSize;
            if (const double before = isOfLook ? noted[0].toDouble() : size; before > 0)
                sizes[words] = std::max(sizes.value(words), before);
        });
        if (known.front().isEmpty())
            addLines(shape->textFrame().textRange(), sizes);
    }
    return sizes;
}

void regainSizes(const TextSizes& former, _Slide& now, int linesOfTitle)
{
    Growth(former, linesOfTitle, now).run();
}
