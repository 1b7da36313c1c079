/*
 * Fits the template's paragraph and letter formats to a list that its user has graded and marked
 * already. Both entry points read the user's looks from the source text and change the formats in
 * place; index i means the same paragraph in formats, paragraphs and looks, and there must be at
 * least one. When the list keeps its own look, sizes are settled first, since indents and marks
 * are measured against the new letters. The marks are copied last, since the room for them comes
 * from comparing the template's with the user's.
 */
#include "zenpando/beautify/apply/layout/own_lists.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/apply/layout/unit_paragraphs.h"
#include "zenpando/document/shapes/kept_faces.h"
#include "zenpando/document/slides/slidegrounds.h"

#include <algorithm>
#include <array>
#include <limits>
#include <numeric>
#include <optional>

using namespace BEAUTIFYDOCUMENT;
using text::PropertySet;

namespace
{

using Paragraphs = std::vector<UnitParagraph>;
using ByLevel = std::array<int, paragraphLevelCount>;

// The look is read where the paragraph's first stretch starts, or at the start of the shape's text
// if it has no stretches. The shape must have a text body.
TextLook ownLooks(const Paragraphs& paragraphs)
{
    TextLook looks;
    for (const UnitParagraph& paragraph : paragraphs) {
        const text::TextBody& body = *paragraph.shape->drawing().textBody();
        const int start = paragraph.stretches.empty() ? 0 : paragraph.stretches.front().start;
        looks.push_back({body.paragraphProperties(start), body.runProperties(start)});
    }
    return looks;
}

bool hasMark(const PropertySet& format)
{
    return paragraphBulletKind(format) != BulletNone;
}

// Both sides need a mark, so the user's can replace the template's, but a plain line doesn't gain
// one and a point doesn't lose its own.
bool takesMark(const PropertySet& format, const PropertySet& own)
{
    return hasMark(format) && hasMark(own);
}

// But for those of signs, which only some of its letters have.
void keepFaces(PropertySet& run, const PropertySet& own)
{
    for (const quint32 id : {text::RunLatinFace, text::RunEastAsianFace, text::RunComplexFace})
        if (const QString face = own.text(id); !face.isEmpty() && !isSymbolFace(face))
            run.setText(id, face);
}

// The first paragraph of a level speaks for all of them.
void keepProportions(TextLook& formats, const Paragraphs& paragraphs, const TextLook& looks)
{
    constexpr int point = 20; // twips
    ByLevel own{};
    // Starting from the deepest level lets any level be taken first; from there it moves outwards
    // to the highest one that has text.
    int highest = paragraphLevelCount - 1, highestSize = 0;
    for (size_t i = 0; i < paragraphs.size(); ++i) {
        const int level = paragraphLevel(paragraphs[i].format);
        // Paragraphs without text don't count, and a level that has been measured keeps its first
        // size.
        if (paragraphs[i].stretches.empty() || own[size_t(level)] > 0)
            continue;
        own[size_t(level)] = looks[i].run.size();
        if (level <= highest) {
            highest = level;
            highestSize = formats[i].run.size();
        }
    }
    // Letters of 28 and 20 points, with 24 in the template for the higher level, give the lower
    // one 480 * 400 / 560 = 342 twips, cut to 340, which is 17 points. Levels without a measured
    // size keep the template's.
    for (size_t i = 0; i < paragraphs.size(); ++i)
        if (const int size = own[size_t(paragraphLevel(paragraphs[i].format))]; size > 0)
            formats[i].run.setSize(highestSize * size / own[size_t(highest)] / point * point);
}

// A hanging first line has a negative indent. This is the width of the hang, 0 if the line is
// flush or set in.
int hangingOf(const PropertySet& format)
{
    return std::max(0, -format.get(text::FirstLineIndent));
}

// A square needs more than a dot: as much as it had, for letters of their size.
void makeRoomForMarks(TextLook& formats, const TextLook& looks)
{
    // Extra width for each level, the largest that one of its paragraphs asks for. It starts at 0,
    // so the template's room never shrinks.
    ByLevel wider{};
    for (size_t i = 0; i < formats.size(); ++i) {
        const ParagraphLook& own = looks[i];
        int& most = wider[size_t(paragraphLevel(formats[i].paragraph))];
        // A hang of 360 beside letters of 400 that are now 340 comes to 360 * 340 / 400 = 306. If
        // the template hangs by 240, the level gets 66 more.
        if (takesMark(formats[i].paragraph, own.paragraph) &&
            bulletName(own.paragraph) != bulletName(formats[i].paragraph))
            most = std::max(most, hangingOf(own.paragraph) * formats[i].run.size() / own.run.size() -
                                      hangingOf(formats[i].paragraph));
    }
    for (auto& [format, run] : formats) {
        const auto level = paragraphLevel(format);
        if (!hasMark(format))
            continue;
        // The level's own widening goes into the hang and the left indent alike, so its mark stays
        // put and only the text moves in.
        format.set(text::FirstLineIndent, -hangingOf(format) - wider[size_t(level)]);
        // The sum runs over this level and those above it, so deeper points move in along with the
        // text they belong under.
        format.set(text::LeftIndent,
                   std::accumulate(wider.begin(), wider.begin() + level + 1, format.get(text::LeftIndent)));
    }
}

int numberInShape(const UnitParagraph& paragraph)
{
    return paragraph.stretches.empty()
               ? 0
               : paragraph.shape->drawing().textBody()->paragraphAt(paragraph.stretches.front().start);
}

// Asks the user's text, where the empty line still stands even if no paragraph here was made from
// it.
bool isBelowEmptyLine(const UnitParagraph& paragraph)
{
    const int number = numberInShape(paragraph);
    return number > 0 && paragraph.shape->drawing().textBody()->isBlank(number - 1);
}

// "May: we sow" may become a heading and its text, and lines of one paragraph may become several.
bool wereOneParagraph(const UnitParagraph& above, const UnitParagraph& below)
{
    constexpr QChar lineBreak{0x000B};
    if (above.shape != below.shape || above.stretches.empty() || below.stretches.empty() ||
        numberInShape(above) != numberInShape(below))
        return false;
    const int end = above.stretches.back().start + above.stretches.back().length;
    // Negative when the lower one doesn't come after the upper one in the text. A single line
    // break between them only starts the next line, while two enclose an empty one.
    const int gap = below.stretches.front().start - end;
    return gap >= 0 && above.shape->drawing().textBody()->text(end, gap).count(lineBreak) < 2; // no empty line
}

// Between lines and points, in their letters, whose size still changes. Empty lines that don't come along leave their
// room.
void keepAir(TextLook& formats, const Paragraphs& paragraphs, const TextLook& looks)
{
    constexpr double twipsPerPoint = 20, heightOfLine = 1.2; // the latter in its letters
    for (size_t i = 0; i < formats.size(); ++i) {
        PropertySet& format = formats[i].paragraph;
        for (const auto id : {text::LineSpacing, text::SpaceBefore, text::SpaceAfter}) {
            const text::Spacing own = looks[i].paragraph.spacing(id);
            // Beside letters of 20 points, a space of 10 points becomes 0.5, and a line spacing of
            // 30 points becomes 30 / 24 = 1.25. A size of 0 can't be divided by, so the spacing
            // then stays in points.
            const double unit = looks[i].run.size() / twipsPerPoint * (id == text::LineSpacing ? heightOfLine : 1);
            format.setSpacing(id, own.inLines || unit <= 0 ? own : text::Spacing{own.value / unit, true});
        }
        if (i > 0 && wereOneParagraph(paragraphs[i - 1], paragraphs[i])) {
            // The round before has set this from the user's text already, so the zero lasts.
            formats[i - 1].paragraph.setSpacing(text::SpaceAfter, {0, true});
            format.setSpacing(text::SpaceBefore, {0, true});
        } else if (i > 0 && !paragraphs[i - 1].stretches.empty() && isBelowEmptyLine(paragraphs[i])) {
            // The paragraph before has text, so the empty line between them was left out, and one
            // line of space stands in for it.
            format.setSpacing(text::SpaceBefore, {1, true});
        }
    }
}

// The template's samples leave room for a mark above them. Below a line without one the points begin where it does.
void beginWithPlainLine(TextLook& formats)
{
    // Where the first line begins, which is where a mark stands.
    const auto markOf = [](const PropertySet& format) {
        return std::max(0, format.get(text::LeftIndent)) + format.get(text::FirstLineIndent);
    };
    const PropertySet& first = formats.front().paragraph;
    const int start = markOf(first);
    int outermost = std::numeric_limits<int>::max();
    for (const auto& [format, run] : formats)
        if (hasMark(format))
            outermost = std::min(outermost, markOf(format));
    // Nothing moves if the list opens with a point, has no points, or has them no further in than
    // its first line.
    if (hasMark(first) || outermost == std::numeric_limits<int>::max() || outermost <= start)
        return;
    // With the first line at 0 and points that have a left indent of 720 and a first line of -360,
    // the marks stand at 360, so 360 comes off the left indent. Deeper levels move equally far and
    // keep their steps; lines further out stay.
    for (auto& [format, run] : formats)
        if (markOf(format) >= outermost)
            format.set(text::LeftIndent, format.get(text::LeftIndent) - outermost + start);
}

// Puts the user's marks into the template's formats, paragraph by paragraph. The grounds of the
// old and the new page are each made once and kept, so one object serves sources from a single
// page. The place is held by reference and must outlive it.
class Marks
{
public:
    explicit Marks(const Shape& place)
        : m_place(place)
    {
    }

    // In its own colour as long as that is as clear in the new place, and as large beside its letters.
    void keep(PropertySet& format, const ParagraphLook& look, const Shape& from)
    {
        constexpr int twipsPerPoint = 20;
        const PropertySet& own = look.paragraph;
        // Read before the copy can overwrite it: a start number that the format brings goes before
        // the user's.
        const int number = format.get(text::BulletStartNumber);
        copyBullet(own, format);
        // A size in points wouldn't follow the letters, so it becomes a percentage: 14 points
        // beside letters of 20 give 100 * 14 * 20 / 400 = 70.
        if (const int size = own.has(text::BulletSize) ? own.get(text::BulletSize) : 0; size < 0) // in points
            format.set(text::BulletSize, 100 * -size * twipsPerPoint / std::max(1, look.run.size()));
        if (own.bulletKind() == BulletNumbered && number > 0)
            format.set(text::BulletStartNumber, number);
        if (own.get(text::BulletColorFollows) == 1 || !own.has(text::BulletColor))
            return;
        const auto color = own.value<drawing::Color>(text::BulletColor);
        // A colour that was faint before only has to be no fainter now, and a clear one has to
        // reach the common limit. Otherwise the mark takes the colour of its letters.
        if (contrast(color, m_place, m_grounds) < std::min(drawing::visibleContrast, contrast(color, from, m_former))) {
            format.clear(text::BulletColor);
            format.set(text::BulletColorFollows, 1);
        }
    }

private:
    static float contrast(const drawing::Color& color, const Shape& shape, std::optional<SlideGrounds>& grounds)
    {
        if (!grounds)
            grounds.emplace(shape.page());
        const std::optional<QColor> ground = grounds->behind(shape.frame());
        const QRgb ink = color.toRgb(shape.page().themeAgent().interpreter());
        // If the ground isn't known, the colour counts as just clear enough, so an unknown ground
        // in the new place doesn't cost the mark its colour.
        return ground ? drawing::contrast(ink, ground->rgb()) : drawing::visibleContrast;
    }

    std::optional<SlideGrounds> m_former; // painted for the first mark in a colour of its own
    std::optional<SlideGrounds> m_grounds;
    const Shape& m_place;
};

} // namespace

void keepOwnList(TextLook& formats, const Paragraphs& paragraphs, const Shape& place)
{
    const TextLook looks = ownLooks(paragraphs);
    keepProportions(formats, paragraphs, looks);
    makeRoomForMarks(formats, looks);
    // Comes after the room for marks, which may shift the very positions that are compared here.
    beginWithPlainLine(formats);
    keepAir(formats, paragraphs, looks);
    Marks marks(place);
    for (size_t i = 0; i < formats.size(); ++i) {
        auto& [format, run] = formats[i];
        run.set(text::RunItalic, 0); // words that lean do so by themselves
        const ParagraphLook& own = looks[i];
        keepFaces(run, own.run);
        if (takesMark(format, own.paragraph))
            marks.keep(format, own, *paragraphs[i].shape);
    }
}

void keepOwnOrder(TextLook& formats, const Paragraphs& paragraphs)
{
    constexpr double step = 0.85; // levels of one size would need more room than designs have
    const TextLook looks = ownLooks(paragraphs);
    // Graded on a copy, as the template's sizes are still needed as the lower bound.
    TextLook graded = formats;
    keepProportions(graded, paragraphs, looks);
    const auto sizeOf = [](const ParagraphLook& look) { return look.run.size(); };
    const int lower = int(step * sizeOf(*std::ranges::max_element(formats, {}, sizeOf)));
    for (size_t i = 0; i < formats.size(); ++i) {
        // With 480 as the largest size the limit is 408. A level that the template sets in 320
        // becomes 340 if graded to 340, stops at 408 if graded to 440, and stays at 320 if graded
        // to 280.
        formats[i].run.setSize(std::max(sizeOf(formats[i]), std::min(lower, sizeOf(graded[i]))));
        PropertySet& format = formats[i].paragraph;
        const PropertySet& own = looks[i].paragraph;
        if (!takesMark(format, own))
            continue;
        if (own.bulletKind() == BulletNumbered) {
            // Has to be asked before the kind is set below. A template that counts already keeps
            // its own start number.
            if (format.bulletKind() != BulletNumbered)
                format.set(text::BulletStartNumber, std::max(1, own.get(text::BulletStartNumber)));
            format.setBulletKind(BulletNumbered);
            format.set(text::BulletNumberingStyle, own.get(text::BulletNumberingStyle));
        } else if (format.bulletKind() == BulletNumbered) {
            // The user's mark was no number, so the template's number gives way to the default
            // bullet.
            applyDefaultBullet(format);
        }
    }
}
