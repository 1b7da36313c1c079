/*
 * Moves the user's words into a style's shape, gives them the look of its sample text and fits
 * them into an area. The sample's look is read first, then the user's text replaces the sample,
 * and the look is laid over it by paragraph level. The fitting functions change width, distances
 * or sizes and compare the frame's lower edge with the area's, so they count on a frame that
 * follows its text. Separator lines are known by nothing but their small size, which ties
 * separateParagraphs, isSeparator and the removal together. Text properties hold sizes in twips,
 * while callers give and get points.
 */
#include "zenpando/textbox/styles/style_text.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/text/link_color.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "host/text/textstyle.h"
#include "zenpando/document/recognition/paragraph_formats.h"
#include "zenpando/document/recognition/recognized_ranges.h"

#include <algorithm>
#include <array>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;
using text::PropertySet;
using text::TextBody;
using text::TextSpan;

namespace
{

constexpr double twipsPerPoint = 20;
constexpr QChar paragraphMark{0x000D};

TextBody* textOf(const Shape& shape)
{
    return shape.drawing().textBody();
}

// Half points are enough for the eye, and pleasant to read in a font box.
int roundedSize(double twips)
{
    // Steps of 10 twips are half points: 247 twips become 250, which is 12.5 points. One step is
    // the least, so no size reaches 0.
    constexpr double step = 10;
    return std::max(1, int(std::lround(twips / step))) * int(step);
}

// Calls the function for each stretch of one look, up to the paragraph's end. Looks may change meanwhile.
template<class Function>
HRESULT forEachRun(const TextBody& body, TextSpan paragraph, Function function)
{
    // The run is looked up again at each position because the function may split or join runs. One
    // that begins earlier or reaches into the next paragraph is cut to the part that counts. If
    // the lookup gives no run beyond the position, the rest of the paragraph is taken at once, so
    // the loop always moves on.
    const int end = paragraph.start + paragraph.length;
    for (int at = paragraph.start; at < end;) {
        const TextSpan run = body.run(std::max(0, body.runAt(at)));
        const int runEnd = run.start + run.length > at ? std::min(end, run.start + run.length) : end;
        if (const HRESULT code = function(TextSpan{at, runEnd - at}); failed(code))
            return code;
        at = runEnd;
    }
    return S_OK;
}

template<class Function>
HRESULT forEachParagraph(const TextBody& body, Function function)
{
    // The function must not change the number of paragraphs. Code that inserts or removes some
    // counts down from the end instead.
    for (int number = 0; number < body.paragraphCount(); ++number)
        if (const HRESULT code = function(body.paragraph(number)); failed(code))
            return code;
    return S_OK;
}

// --- what the user's text got from its own place goes with it ---

HRESULT copyText(const TextBody& user, TextBody& copy)
{
    if (const HRESULT code = copy.copyFrom(user); failed(code))
        return code;
    // The copy gets the sizes as they were seen: 20 points shown at a scale of 0.8 are written as
    // 16.
    const double shown = user.shownFontScale();
    const double reduction = shown < 1 ? user.frameStyle().lineReduction : 0;
    return forEachParagraph(user, [&](TextSpan paragraph) {
        PropertySet format = user.paragraphProperties(paragraph.start);
        pinParagraphFormat(format);
        pinBulletProperties(format);
        format.pin(text::RightToLeft);
        // A text that was shrunk into its frame stood closer, too.
        for (const auto id : {text::LineSpacing, text::SpaceBefore, text::SpaceAfter}) {
            // Line spacing in lines is reduced by subtraction, 1.0 less 0.2 giving 0.8, and ends
            // at 0.7 or more. Distances in points shrink with the letters. Space before and after
            // in lines stays, as it depends on the size anyway.
            text::Spacing spacing = format.spacing(id);
            if (id == text::LineSpacing && spacing.inLines)
                spacing.value = std::max(0.7, spacing.value - reduction);
            else if (!spacing.inLines)
                spacing.value *= shown;
            format.setSpacing(id, spacing);
        }
        if (const HRESULT code = copy.apply(format, paragraph.start, paragraph.length); failed(code))
            return code;
        return forEachRun(user, paragraph, [&](TextSpan run) {
            const PropertySet from = user.runProperties(run.start);
            PropertySet look(PropertySet::Kind::Run);
            look.setSize(roundedSize(from.size() * shown));
            // A negative value is written as 0, so bold and capitals are plainly off and the
            // sample's don't show through until the style's look is laid on.
            for (const quint32 id : {text::RunBold, text::RunCapitals})
                look.set(id, std::max(0, from.get(id)));
            return copy.apply(look, run.start, run.length);
        });
    });
}

bool isEmptyAt(const TextBody& body, int position)
{
    // The length includes the closing paragraph mark. Above 2 there is more than one character
    // before it, so the trimming loops stop in a text of nothing but blanks.
    return body.length() > 2 && body.text(position, 1).trimmed().isEmpty();
}

// Takes out the empty paragraphs between others that the function wants to go.
template<class Function>
HRESULT removeEmptyParagraphs(TextBody& body, Function goes)
{
    // Counts down so that the numbers still to come stay valid. The first and the last paragraph
    // are not touched.
    for (int number = body.paragraphCount() - 2; number > 0; --number) {
        const TextSpan paragraph = body.paragraph(number);
        // With the mark before it: so the next paragraph keeps its own format.
        if (body.isBlank(number) && goes(number))
            if (const HRESULT code = body.remove(paragraph.start - 1, paragraph.length); failed(code))
                return code;
    }
    return S_OK;
}

// Empty lines below the words would take room from them.
HRESULT trimEnd(TextBody& body)
{
    // The position before the closing mark, which itself has to stay.
    while (isEmptyAt(body, body.length() - 2))
        if (const HRESULT code = body.remove(body.length() - 2, 1); failed(code))
            return code;
    return S_OK;
}

// Ornaments go around words, not around the empty lines by which a title was moved.
HRESULT trimLines(TextBody& body)
{
    while (isEmptyAt(body, 0))
        if (const HRESULT code = body.remove(0, 1); failed(code))
            return code;
    return trimEnd(body);
}

// --- what the style says ---

const std::array lookOfRuns = {text::RunSize,          text::RunBold,         text::RunFill,     text::RunLatinFace,
                               text::RunEastAsianFace, text::RunComplexFace,  text::RunSpacing,  text::RunOutline,
                               text::RunEffects,       text::RunHighlight,    text::RunCapitals, text::RunUnderline,
                               text::RunUnderlineFill, text::RunUnderlineLine};

// Lays the sample's look over text that still has the user's formats, which are read while they
// are replaced. Paragraph formats go first and keep the level, by which the look for the runs is
// then chosen. Look and rules are held by reference and must outlive the transfer.
class FormatTransfer
{
public:
    FormatTransfer(Shape& shape, const TextLook& look, const StyleTextRules& rules)
        : m_body(*textOf(shape))
        , m_look(look)
        , m_rules(rules)
        , m_hasGround(bool(shape.fill()))
        , m_userSize(m_body.runProperties(firstLetter(m_body)).size())
    {
        // Two scales lead to the wanted size. With 20 points in the user's text, 40 in the sample
        // and 30 wanted, what comes from the user is multiplied by 1.5 and what comes from the
        // sample by 0.75. Without a wanted size the user's first letter sets it. A size of 0
        // leaves its scale at 1.
        const double wanted = rules.size > 0 ? rules.size * twipsPerPoint : m_userSize;
        const PropertySet& first = lookFor(paragraphLevel(m_body.paragraphProperties(firstLetter(m_body)))).run;
        m_userScale = m_userSize > 0 ? wanted / m_userSize : 1;
        m_styleScale = first.size() > 0 ? wanted / first.size() : 1;
    }

    HRESULT transferTemplateFormats()
    {
        return forEachParagraph(m_body, [this](TextSpan paragraph) {
            const HRESULT code = copyBulletsByLevel(paragraph);
            return failed(code) ? code : copyRunFormatsByLevel(paragraph);
        });
    }

private:
    const ParagraphLook& lookFor(int level) const
    {
        // A level that the sample doesn't show takes the look of its first paragraph, so the look
        // must not be empty.
        const ParagraphLook* found = findParagraphByLevel(m_look, level);
        return found ? *found : m_look.front();
    }

    // Distances belong to the size of the letters: those of the sample, or those that the user's text had.
    void takeDistances(PropertySet& format, const PropertySet& user) const
    {
        // Only values that the sample sets itself are scaled.
        for (const quint32 id : {text::LeftIndent, text::FirstLineIndent, text::TextDistance})
            if (format.isOwn(id))
                format.set(id, int(std::lround(format.get(id) * m_styleScale)));
        for (const auto id : {text::LineSpacing, text::SpaceBefore, text::SpaceAfter}) {
            // The spacing is the user's, not the sample's. Points grow with his letters, while a
            // multiple of lines does so by itself and stays as it is.
            text::Spacing spacing = user.spacing(id);
            if (!spacing.inLines)
                spacing.value *= m_userScale;
            format.setSpacing(id, spacing);
        }
    }

    HRESULT copyBulletsByLevel(TextSpan paragraph)
    {
        // Read before anything is applied, since level, spacing, alignment and numbering are taken
        // from it.
        const PropertySet user = m_body.paragraphProperties(paragraph.start);
        const int level = paragraphLevel(user);
        PropertySet format = lookFor(level).paragraph;
        pinParagraphFormat(format);
        pinBulletProperties(format);
        format.clear(text::BulletListIndex);
        takeDistances(format, user);
        format.setLevel(level);
        // These come after the sample's format and win over it, but only where the user's
        // paragraph has a value.
        for (const quint32 id : {text::ParagraphAlignment, text::RightToLeft, text::Tabs})
            if (const text::PropertyValue* value = user.find(id))
                format.put(id, *value);
        // Numbers say something. A style without any has no right to them, unless it brings its own.
        if (user.bulletKind() == BulletNumbered && paragraphBulletKind(format) == BulletNone &&
            !(m_rules.hasMarks && level == 0)) {
            // Has to follow takeDistances: the number keeps the indents it was written with, and
            // these replace the scaled ones of the sample.
            copyBullet(user, format);
            for (const quint32 id : {text::LeftIndent, text::FirstLineIndent})
                format.set(id, user.get(id));
        }
        return m_body.apply(format, paragraph.start, paragraph.length, clearMissingValues);
    }

    HRESULT copyRunFormatsByLevel(TextSpan paragraph)
    {
        const ParagraphLook& look = lookFor(paragraphLevel(m_body.paragraphProperties(paragraph.start)));
        const bool emphasises = hasEmphasis(paragraph);
        return forEachRun(m_body, paragraph, [&](TextSpan run) {
            const PropertySet user = m_body.runProperties(run.start);
            // Starts from the user's whole set, so what isn't in the list, such as a link, passes
            // through. What is in the list goes even when the sample has nothing in its place: a
            // highlight of the user's disappears.
            PropertySet format = user;
            for (const quint32 id : lookOfRuns) {
                format.clear(id);
                if (const text::PropertyValue* value = look.run.find(id))
                    format.put(id, *value);
            }
            // How strong titles are, and how they are written, the deck says.
            if (emphasises || (isTitle(m_rules.kind) && user.get(text::RunBold) > 0))
                format.set(text::RunBold, user.get(text::RunBold));
            // Capitals that the user set win over the sample; without them the sample decides.
            if (user.get(text::RunCapitals) > 0)
                format.set(text::RunCapitals, user.get(text::RunCapitals));
            // A title keeps the proportions between its words: 40 and 20 points become 60 and 30
            // when 60 is wanted. Other texts take the sample's size for their level, whatever the
            // user's runs had.
            format.setSize(
                roundedSize(isTitle(m_rules.kind) ? user.size() * m_userScale : look.run.size() * m_styleScale));
            // On a ground of its own colour a link would be lost.
            if (m_hasGround && user.isOwn(text::RunClickLink))
                format.put(text::RunClickLink,
                           text::withOwnColor(user.value<text::WrittenElement>(text::RunClickLink)));
            return m_body.apply(format, run.start, run.length, clearMissingValues);
        });
    }

    // Some words are bold, others not.
    bool hasEmphasis(TextSpan paragraph) const
    {
        bool bold = false;
        bool plain = false;
        // The closing mark is left out, since a plain one after bold words would make them look
        // mixed. An empty paragraph still has one unit to look at.
        forEachRun(m_body, {paragraph.start, std::max(1, paragraph.length - 1)}, [&](TextSpan run) {
            (m_body.runProperties(run.start).get(text::RunBold) > 0 ? bold : plain) = true;
            return S_OK;
        });
        return bold && plain;
    }

    TextBody& m_body;
    const TextLook& m_look;
    const StyleTextRules& m_rules;
    const bool m_hasGround;
    const double m_userSize; // twips
    double m_userScale = 1;
    double m_styleScale = 1;
};

// --- lists with marks ---

struct LevelTypography {
    // Points, except for the line spacing, which is a multiple.
    double size;
    double spacing; // between letters
    double indent;
    double firstLine;
    double before;
    double lines;
};
constexpr double smallSize = 8;
constexpr double largeSize = 38;
// One row for each level. A negative first line hangs to the left of the indent, where the bullet
// has its room. Both tables need the same number of rows, because typographyOf reads them with one
// index.
constexpr std::array<LevelTypography, 5> smallTypography = {{{8, 1.5, 0, 0, 22, 1.3},
                                                             {6, 1.5, 12, -10, 4, 1.3},
                                                             {6, 1.5, 22, -8, 4, 1.3},
                                                             {6, 1.5, 32, -8, 4, 1.3},
                                                             {4, 1.5, 42, -8, 4, 1.3}}};
constexpr std::array<LevelTypography, 5> largeTypography = {{{38, 1.5, 0, 0, 32, 1.3},
                                                             {36, 1.5, 54, -50, 8, 1.3},
                                                             {36, 1.5, 100, -40, 8, 1.3},
                                                             {36, 1.5, 150, -40, 8, 1.3},
                                                             {34, 1.5, 200, -40, 8, 1.3}}};

LevelTypography typographyOf(int level, double size)
{
    // Deeper levels use the last row, and sizes outside 8 to 38 the nearer table. A size of 23
    // lies halfway, so level 1 gets letters of 21 points, an indent of 33, a first line of -30 and
    // 6 points before.
    const auto row = size_t(std::clamp<int>(level, 0, smallTypography.size() - 1));
    const LevelTypography& a = smallTypography[row];
    const LevelTypography& b = largeTypography[row];
    const double share = (std::clamp(size, smallSize, largeSize) - smallSize) / (largeSize - smallSize);
    const auto between = [share](double from, double to) { return from + (to - from) * share; };
    return {between(a.size, b.size),           between(a.spacing, b.spacing), between(a.indent, b.indent),
            between(a.firstLine, b.firstLine), between(a.before, b.before),   between(a.lines, b.lines)};
}

int twips(double points)
{
    return int(std::lround(points * twipsPerPoint));
}

// The air between the points of a long list goes before its letters get small. What is left is what they need; nothing
// happens when that doesn't suffice.
HRESULT tightenToFit(Shape& shape, const QRectF& area)
{
    constexpr double least = 0.2; // of the distances
    TextBody& body = *textOf(shape);
    // How far the frame reaches below the area; negative while there is room left.
    const double tooMuch = shape.frame().bottom() - area.bottom();
    double air = 0;
    for (int number = 1; number < body.paragraphCount(); ++number)
        air += body.paragraphProperties(body.paragraph(number).start).spacing(text::SpaceBefore).value;
    // The distances may lose four fifths at most. With 100 points of air, 30 too many leave a
    // share of 0.7, so 20 points before a paragraph become 14; 85 too many change nothing. Without
    // any air this returns as well, which keeps the division below from having a zero.
    if (tooMuch <= 0 || air * (1 - least) < tooMuch)
        return S_OK;
    const double share = (air - tooMuch) / air;
    return forEachParagraph(body, [&](TextSpan paragraph) {
        PropertySet format(PropertySet::Kind::Paragraph);
        const double before = body.paragraphProperties(paragraph.start).spacing(text::SpaceBefore).value;
        // Rounded down to tenths, so that rounding doesn't add back what was saved.
        format.setSpacing(text::SpaceBefore, {std::floor(before * share * 10) / 10, false});
        return body.apply(format, paragraph.start, paragraph.length);
    });
}

} // namespace

HRESULT moveTextIntoTemplateShape(const Shape& user, Shape& style, const BeautifyTextRanges& ranges,
                                  const StyleTextRules& rules)
{
    const TextBody* from = textOf(user);
    TextBody* to = textOf(style);
    if (!from || !to)
        return E_FAIL;
    // The sample's look has to be read now, because copyText overwrites the sample.
    const TextLook look = readTextLook(*to);
    if (const HRESULT code = copyText(*from, *to); failed(code))
        return code;
    // What looks like a number in a title belongs to it.
    HRESULT code = isTitle(rules.kind) ? trimLines(*to) : rebuildTextByRanges(to, ranges);
    // After the ranges, which were read in a text that still had these lines, and before the look,
    // which would take away the small size that they are known by.
    if (succeeded(code) && rules.hadSeparators)
        code = removeEmptyParagraphs(*to, [to](int number) { return isSeparator(*to, number); });
    if (succeeded(code))
        code = trimEnd(*to);
    if (failed(code))
        return code;
    return FormatTransfer(style, look, rules).transferTemplateFormats();
}

int firstLetter(const TextBody& body)
{
    // A text of blanks gives 0, so callers can ask for the properties there without a check.
    const QString text = body.text();
    const auto found = std::find_if_not(text.begin(), text.end(), [](QChar letter) { return letter.isSpace(); });
    return found == text.end() ? 0 : int(found - text.begin());
}

double firstFontSize(const Shape& shape)
{
    // The size as it is seen, with the shrinking of the frame counted in; 0 for a shape without a
    // text body.
    const TextBody* body = textOf(shape);
    return body ? body->runProperties(firstLetter(*body)).size() * body->shownFontScale() / twipsPerPoint : 0;
}

HRESULT scaleText(Shape& shape, double factor)
{
    TextBody& body = *textOf(shape);
    return forEachParagraph(body, [&](TextSpan paragraph) {
        return forEachRun(body, paragraph, [&](TextSpan run) {
            PropertySet size(PropertySet::Kind::Run);
            // Each run is rounded by itself: 18 points times 0.9 are 16.2 and become 16. Scaling
            // in several small steps can therefore end at another size than scaling once.
            size.setSize(roundedSize(body.runProperties(run.start).size() * factor));
            return body.apply(size, run.start, run.length);
        });
    });
}

HRESULT scaleLineSpacing(Shape& shape, double factor)
{
    TextBody& body = *textOf(shape);
    return forEachParagraph(body, [&](TextSpan paragraph) {
        text::Spacing spacing = body.paragraphProperties(paragraph.start).spacing(text::LineSpacing);
        // A fixed distance in points is left alone; only multiples of lines are scaled.
        if (!spacing.inLines)
            return S_OK;
        spacing.value *= factor;
        PropertySet format(PropertySet::Kind::Paragraph);
        format.setSpacing(text::LineSpacing, spacing);
        return body.apply(format, paragraph.start, paragraph.length);
    });
}

HRESULT applyOutlineTypographyAtSize(Shape& shape, double size, bool multiLevel)
{
    TextBody* body = textOf(shape);
    if (!body)
        return E_FAIL;
    return forEachParagraph(*body, [&](TextSpan paragraph) {
        const int level = paragraphLevel(body->paragraphProperties(paragraph.start));
        // The size is the outline's, not that of each paragraph: at 23 points level 0 gets 23 and
        // level 1 gets 21. The level itself isn't changed, so this can be repeated with another
        // size.
        const LevelTypography row = typographyOf(level, size);
        PropertySet format(PropertySet::Kind::Paragraph);
        format.set(text::LeftIndent, twips(row.indent));
        format.set(text::FirstLineIndent, twips(row.firstLine));
        format.setSpacing(text::SpaceBefore, {row.before, false});
        format.setSpacing(text::SpaceAfter, {0, false});
        format.setSpacing(text::LineSpacing, {row.lines, true});
        if (const HRESULT code = body->apply(format, paragraph.start, paragraph.length); failed(code))
            return code;
        PropertySet run(PropertySet::Kind::Run);
        run.set(text::RunSpacing, twips(row.spacing));
        run.setSize(roundedSize(row.size * twipsPerPoint));
        // Bold is only switched on here. In a list of one level the letters stay as strong as they
        // were.
        if (multiLevel && level == 0)
            run.set(text::RunBold, 1);
        return body->apply(run, paragraph.start, paragraph.length);
    });
}

HRESULT widenToFit(Shape& shape, const QRectF& area, bool* fitted)
{
    // Stores the answer for the caller each time that it is asked, so the last measurement is what
    // he gets.
    const auto fits = [&] { return *fitted = area.bottom() >= shape.frame().bottom(); };
    const QRectF old = shape.frame();
    const double room = area.right() - old.right();
    if (fits() || room <= 0)
        return S_OK;
    // Tries a few widths and stops at the first that suffices, so the text gets no wider than it
    // needs. With 130 points of room the steps add 43, 86 and then the full 130; the last one
    // isn't rounded down.
    const int steps = room >= 320 ? 5 : room >= 100 ? 3 : 1;
    for (int step = 1; step <= steps; ++step) {
        const double more = step < steps ? step * std::floor(room / steps) : room;
        if (const HRESULT code = shape.setWidth(float(old.width() + more)); failed(code))
            return code;
        if (fits())
            return S_OK;
    }
    // Nothing fitted. The full width stays if it has at least made the text lower, and shrinking
    // can go on from there; otherwise the old width comes back.
    return shape.frame().height() < old.height() ? S_OK : shape.setWidth(float(old.width()));
}

HRESULT shrinkFontToFit(Shape& shape, const QRectF& area, bool multiLevel, bool* fitted)
{
    constexpr double step = 2;
    const double smallest = multiLevel ? 10 : 8;
    for (double size = std::floor(firstFontSize(shape));;) {
        // Distances are tightened before the letters get smaller. The typography of the next size
        // writes the full distances again, so each round starts afresh and doesn't tighten what
        // was already tight.
        if (const HRESULT code = tightenToFit(shape, area); failed(code))
            return code;
        *fitted = area.bottom() >= shape.frame().bottom();
        if (*fitted || size <= smallest)
            return S_OK;
        // The last step may be shorter: with several levels 15 goes to 13, 11 and 10. A text that
        // is already at the smallest size or below only gets its distances tightened.
        size = std::max(size - step, smallest);
        if (const HRESULT code = applyOutlineTypographyAtSize(shape, size, multiLevel); failed(code))
            return code;
    }
}

HRESULT applyFadeOut(Shape& shape)
{
    TextBody& body = *textOf(shape);
    // The first character's fill is the pattern for all the letters. It must be a gradient with
    // three stops, since the first two are moved below and the third stays as it is.
    drawing::Fill fill = body.runProperties(0).fill();
    QVector<drawing::GradientStop> stops = fill.stops();
    const int length = body.length() - 1;
    const QRectF whole = body.layout().rectangle(0, length);
    if (fill.kind() != drawing::FillType::Gradient || stops.size() != 3 || whole.width() <= 0)
        return E_FAIL;

    struct Letter {
        TextSpan span; // two units for signs beyond the basic plane, which can't be parted
        QRectF place;
    };
    std::vector<Letter> letters; // the layout goes with the first edit
    const QString text = body.text(0, length);
    for (int at = 0; at < length; at += letters.back().span.length) {
        // A surrogate pair is taken as one letter; a high surrogate at the very end stands alone,
        // so nothing beyond the text is read.
        const int units = text[at].isHighSurrogate() && at + 1 < length ? 2 : 1;
        letters.push_back({{at, units}, body.layout().rectangle(at, units)});
    }
    std::reverse(letters.begin(),
                 letters.end()); // a field takes a look as a whole: in the end that of its first letter
    for (const auto& [span, letter] : letters) {
        // Each letter gets a gradient that begins at its own place in the whole text. In a text
        // 200 wide, a letter at 50 that is 10 wide has its first stop at 0.25 and its second at
        // 0.325. Both end at 1, so the stops stay in order near the right edge.
        const double start = std::clamp((letter.left() - whole.left()) / whole.width(), 0.0, 1.0);
        stops[0].position = start;
        stops[1].position = std::min(1.0, start + 1.5 * letter.width() / whole.width());
        fill.setStops(stops);
        PropertySet look(PropertySet::Kind::Run);
        look.setFill(fill);
        if (const HRESULT code = body.apply(look, span.start, span.length); failed(code))
            return code;
    }
    return S_OK;
}

constexpr double separatorHeight = 0.5; // of the lines with words

HRESULT separateParagraphs(Shape& shape)
{
    TextBody& body = *textOf(shape);
    PropertySet mark(PropertySet::Kind::Run);
    // Half the size of the first character, so 18 points give a line of 9. Without a bullet and
    // without space before or after, the letter size and the line spacing alone decide its height.
    mark.setSize(roundedSize(body.runProperties(0).size() * separatorHeight));
    PropertySet format(PropertySet::Kind::Paragraph);
    format.setBulletKind(BulletNone);
    format.setSpacing(text::SpaceBefore, {0, false});
    format.setSpacing(text::SpaceAfter, {0, false});
    // From the end, so that an inserted mark doesn't shift the paragraphs still to come. Where one
    // of the two neighbours is blank there is already a gap, and none is added.
    for (int number = body.paragraphCount() - 1; number > 0; --number) {
        const int start = body.paragraph(number).start;
        if (body.isBlank(number) || body.isBlank(number - 1))
            continue;
        HRESULT code = body.insert(start, paragraphMark);
        if (succeeded(code))
            code = body.apply(mark, start, 1);
        if (succeeded(code))
            code = body.apply(format, start, 1);
        if (failed(code))
            return code;
    }
    return S_OK;
}

// Empty lines of the user's are as high as the words around them once a style has come.
bool isSeparator(const TextBody& body, int paragraph)
{
    // Words of 10 points and a separator of 5, scaled by 0.85, become 8.5 and 4.5. That is a share
    // of 0.53, which a limit of exactly one half would miss.
    constexpr double most = separatorHeight + 0.1; // sizes are rounded each time that a text shrinks
    const TextSpan span = body.paragraph(paragraph);
    return body.isBlank(paragraph) &&
           body.runProperties(span.start).size() < most * body.runProperties(firstLetter(body)).size();
}

HRESULT joinParagraphs(Shape& shape)
{
    // Blank lines of the user's between paragraphs go as well, whatever their size.
    return removeEmptyParagraphs(*textOf(shape), [](int) { return true; });
}
