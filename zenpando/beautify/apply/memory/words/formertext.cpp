/*
 * Takes a snapshot of a text's place and formats, which can be written back or compared with
 * another. FormerText::of reads it from a shape; writeTo restores paragraph formats, run formats,
 * frame style and frame, in this order, while keepPanel restores a fill and outline that came from
 * the layout. The spans are positions in the former text, so writing back needs a shape whose
 * letters are still the same. Boldness is recorded, but writeTo doesn't set it.
 */
#include "zenpando/beautify/apply/memory/words/formertext.h"

#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textframe.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

static text::PropertySet::Values chosen(const text::PropertySet& set, std::initializer_list<quint32> ids)
{
    // An id that the set has no value for gets no entry, so there is nothing to write back for it
    // later.
    text::PropertySet::Values values;
    for (const quint32 id : ids)
        if (const text::PropertyValue* value = set.find(id))
            values.emplace(id, *value);
    return values;
}

// In points, above and below a paragraph.
static double gapAround(const text::PropertySet::Values& paragraph, double size)
{
    const text::PropertySet look(text::PropertySet::Kind::Paragraph, paragraph, nullptr);
    double gap = 0;
    // Spacing in lines counts in sizes of the letters: half a line before a text of 24 points
    // gives 12, and 6 points after it make 18. Zero or negative spacing adds nothing.
    for (const auto side : {text::SpaceBefore, text::SpaceAfter})
        if (const text::Spacing space = look.spacing(side); space.value > 0)
            gap += space.value * (space.inLines ? size : 1);
    return gap;
}

FormerText FormerText::of(const drawing::AbstractShape& leaf)
{
    const text::TextBody& body = *leaf.textBody();
    const Shape* place = leaf.api().placeholderSource();
    // The values stand in the order of the fields, so a new field needs its value at the same
    // place here. The empty ones for paragraphs, runs and bold are filled by the loops below.
    FormerText text{leaf.api().frame(),
                    place && place->frame() == leaf.api().frame(),
                    lettersOf(leaf),
                    sizeOf(leaf),
                    leaf.api().textFrame().textRange().lineCount(),
                    leaf.api().textFrame().anchor(),
                    leaf.api().textFrame().textRange().paragraphFormat().alignment(),
                    body.frameStyle(),
                    {},
                    {},
                    shapeWordBounds(leaf.api()),
                    body.text().size(),
                    {},
                    place && !leaf.hasFillProp() ? leaf.fill() : drawing::Fill(),
                    leaf.geometry(),
                    !leaf.api().isPlaceholder()};
    // The letters lack the blank end of the text, and spans are cut to match: with 10 letters, a
    // span from 8 with length 5 keeps 2. The loops stop at the first span that starts at 10 or
    // later, so no length becomes negative.
    const int end = int(text.letters.size());
    const auto withWords = [end](text::TextSpan span) {
        span.length = std::min(span.length, end - span.start);
        return span;
    };
    for (int number = 0; number < body.paragraphCount() && body.paragraph(number).start < end; ++number) {
        const text::TextSpan span = withWords(body.paragraph(number));
        text.paragraphs.emplace_back(
            span, chosen(body.paragraphProperties(span.start),
                         {text::BulletKindProperty, text::BulletCharacterProperty, text::BulletNumberingStyle,
                          text::BulletStartNumber, text::BulletPicture, text::BulletSize, text::BulletSizeFollows,
                          text::BulletFont, text::BulletFontFollows, text::LineSpacing, text::SpaceBefore,
                          text::SpaceAfter, text::LeftIndent, text::FirstLineIndent, text::ParagraphAlignment}));
    }
    for (int number = 0; number < body.runCount() && body.run(number).start < end; ++number) {
        const text::TextSpan span = withWords(body.run(number));
        text.runs.emplace_back(span, chosen(body.runProperties(span.start),
                                            {text::RunSize, text::RunItalic, text::RunUnderline, text::RunCapitals}));
        text.bold.emplace_back(span, isBold(leaf, span));
    }
    return text;
}

void FormerText::writeTo(drawing::AbstractShape& leaf) const
{
    text::TextBody& body = *leaf.textBody();
    for (const auto& [span, values] : paragraphs)
        body.apply({text::PropertySet::Kind::Paragraph, values, nullptr}, span.start, span.length);
    for (const auto& [span, values] : runs)
        body.apply({text::PropertySet::Kind::Run, values, nullptr}, span.start, span.length);
    body.setFrameStyle(style);
    // Compared after the formats are back, as a box that grows with its text may have got another
    // height through them.
    if (leaf.api().frame() != frame)
        leaf.api().setFrame(frame);
}

void FormerText::keepPanel(drawing::AbstractShape& leaf) const
{
    // The panel is empty where the former layout gave no fill. A fill that the shape has now, its
    // own or an inherited one, is left in place.
    if (!panel || leaf.hasFillProp() || leaf.fill())
        return;
    leaf.setFill(panel);
    if (form && leaf.geometry() != form)
        leaf.setGeometry(*form);
}

void FormerText::takeWideGapsOf(const FormerText& other)
{
    constexpr double wide = 0.8; // in heights of letters
    // Paragraphs are matched by their number, and surplus ones of the longer text are left out.
    for (size_t i = 0; i < std::min(paragraphs.size(), other.paragraphs.size()); ++i) {
        const text::PropertySet::Values& its = other.paragraphs[i].second;
        // With letters of 20 points a gap is wide above 16, so one of 18 is taken over if this
        // text has less there.
        if (const double gap = gapAround(its, other.size);
            gap > wide * other.size && gap > gapAround(paragraphs[i].second, size))
            for (const quint32 side : {text::SpaceBefore, text::SpaceAfter})
                if (const auto space = its.find(side); space != its.end())
                    paragraphs[i].second.insert_or_assign(side, space->second);
    }
}

QString FormerText::lettersOf(const drawing::AbstractShape& leaf)
{
    QString letters = leaf.textBody()->text();
    while (!letters.isEmpty() && letters.back().isSpace())
        letters.chop(1);
    return letters;
}

double FormerText::sizeOf(const drawing::AbstractShape& leaf)
{
    return leaf.api().textFrame().textRange().characters(0, 1).font().size();
}

bool FormerText::isBold(const drawing::AbstractShape& leaf, const text::TextSpan& span)
{
    // Mixed weights don't give TriTrue, so a span counts as bold only if all of it is.
    return leaf.api().textFrame().textRange().characters(span.start, span.length).font().bold() == TriTrue;
}

bool FormerText::operator==(const FormerText& other) const
{
    // Only the values are compared, not the spans, so texts of different lengths can be equal. The
    // numbers of paragraphs and of runs must still agree.
    const auto isSame = [](const auto& one, const auto& another) { return one.second == another.second; };
    return frame == other.frame && style == other.style && std::ranges::equal(paragraphs, other.paragraphs, isSame) &&
           std::ranges::equal(runs, other.runs, isSame);
}
