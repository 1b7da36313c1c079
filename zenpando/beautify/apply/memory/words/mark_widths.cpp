/*
 * Measures how much air the bullets of lists leave before their words, and gives them Arial where
 * a change of face has taken too much of it. The constructor records the least gap of a shown text
 * under the id of its shape, so it has to run before the change. Then keep measures the same texts
 * again in the same way and compares. Texts without a record are left as they are.
 */
#include "zenpando/beautify/apply/memory/words/mark_widths.h"

#include "zenpando/beautify/apply/memory/words/own_letters.h"
#include "zenpando/beautify/apply/memory/words/shown_paragraphs.h"

#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <QFontMetricsF>

#include <algorithm>
#include <vector>

using namespace BEAUTIFYDOCUMENT;

namespace
{

struct Mark {
    text::TextSpan paragraph;
    double gap; // to the words, in sizes of their letters
};

// Passes over paragraphs that are blank, have no bullet character in the face of their words, or
// don't hang it before them, as they have no such gap to measure.
std::vector<Mark> marksOf(const drawing::AbstractShape& leaf)
{
    constexpr int pixels = 200;
    const text::TextBody& body = *leaf.textBody();
    const QFontMetricsF face(latinFaceOf(leaf.api(), pixels));
    std::vector<Mark> marks;
    for (int number = 0; number < body.paragraphCount(); ++number) {
        const text::TextSpan span = body.paragraph(number);
        const text::PropertySet look = body.paragraphProperties(span.start);
        const double size = body.runProperties(span.start).size() * body.shownFontScale();
        const int character = look.get(text::BulletCharacterProperty);
        if (body.isBlank(number) || look.bulletKind() != BulletCharacter || look.get(text::BulletFontFollows) != 1 ||
            look.get(text::FirstLineIndent) >= -1 || character <= 0 || size <= 0)
            continue;
        const int percent = look.get(text::BulletSizeFollows) != 1 && look.has(text::BulletSize)
                                ? std::max(0, look.get(text::BulletSize))
                                : 100;
        // An indent of -400 with letters of 400 leaves a room of 1. A mark half as wide as the
        // letters, at 150 percent, takes 0.75 of it, and the gap is 0.25.
        const double width = face.horizontalAdvance(QChar(ushort(character))) / pixels * percent / 100;
        marks.push_back({span, -look.get(text::FirstLineIndent) / size - width});
    }
    return marks;
}

} // namespace

MarkWidths::MarkWidths(_Slide& slide)
{
    for (const drawing::AbstractShape* leaf : shownTexts(slide))
        if (const std::vector<Mark> marks = marksOf(*leaf); !marks.empty())
            m_gaps.insert(leaf->id(), std::ranges::min(marks, {}, &Mark::gap).gap);
}

void MarkWidths::keep(_Slide& slide) const
{
    constexpr double least = 0.3, unseen = 0.05; // of the letters' size
    if (m_gaps.isEmpty())
        return;
    text::PropertySet usual(text::PropertySet::Kind::Paragraph);
    // With 0 here marksOf passes these paragraphs by from now on.
    usual.set(text::BulletFontFollows, 0);
    usual.setText(text::BulletFont, QStringLiteral("Arial")); // as in all designs
    for (drawing::AbstractShape* leaf : shownTexts(slide)) {
        const auto former = m_gaps.constFind(leaf->id());
        const std::vector<Mark> marks = former == m_gaps.constEnd() ? std::vector<Mark>() : marksOf(*leaf);
        // A former gap of 0.5 gives min(0.3, 0.45), so the marks change below 0.3. A former gap of
        // 0.2 gives 0.15: a list that was tight already must have grown tighter still. One tight
        // mark changes them all, so that a list has one kind of dot.
        if (!marks.empty() && std::ranges::min(marks, {}, &Mark::gap).gap < std::min(least, *former - unseen))
            for (const Mark& mark : marks)
                leaf->textBody()->apply(usual, mark.paragraph.start, mark.paragraph.length);
    }
}
