/*
 * Keeps the marks of lists in step with a new look. The constructor notes, before the change,
 * which paragraphs have marks coloured by their words, in lists where those colours differ, and
 * whether all picked marks of the slide share one colour. follow() first lets the noted paragraphs
 * follow their words again and then turns marks still in that one colour into the first accent. In
 * this order marks handed back to their words are passed over by the second step.
 */
#include "zenpando/beautify/apply/memory/colours/list_marks.h"

#include "zenpando/beautify/apply/memory/colours/colored_things.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/text_colors.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/propertyset.h"
#include "host/text/textbody.h"

#include <algorithm>
#include <set>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;

// Visits marks whose colour is set on the paragraph itself, is not from the theme and is really in
// use, as opposed to one overruled by the flag for following the words.
template<class Visit>
static void forEachPickedMark(_Slide& slide, Visit visit)
{
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        for (int number = 0; leaf->hasText() && number < leaf->textBody()->paragraphCount(); ++number) {
            const text::TextSpan span = leaf->textBody()->paragraph(number);
            const text::PropertySet look = leaf->textBody()->paragraphProperties(span.start);
            if (look.bulletKind() <= BulletNone || !look.isOwn(text::BulletColor) ||
                look.get(text::BulletColorFollows) == 1)
                continue;
            // Alpha is forced to opaque, so that colours can be compared as plain numbers here and
            // in follow().
            if (const auto color = look.value<Color>(text::BulletColor); !color.isScheme())
                visit(color.toRgb() | 0xFF000000, *leaf->textBody(), span);
        }
}

static bool followsWords(const text::PropertySet& look)
{
    return !look.has(text::BulletColor) || look.get(text::BulletColorFollows) == 1;
}

// Passes the trimmed text of each marked paragraph along; it serves as the key by which follow()
// finds the paragraph again.
template<class Visit>
static void forEachMarked(const drawing::AbstractShape& shape, Visit visit)
{
    for (int number = 0; shape.hasText() && number < shape.textBody()->paragraphCount(); ++number) {
        const text::TextSpan span = shape.textBody()->paragraph(number);
        if (const text::PropertySet look = shape.textBody()->paragraphProperties(span.start);
            look.bulletKind() > BulletNone)
            visit(span, shape.textBody()->text(span.start, span.length).trimmed(), look);
    }
}

static QSet<QString> paragraphsInSeveralColors(_Slide& slide)
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    QSet<QString> found;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        std::set<QRgb> colors;
        QSet<QString> paragraphs;
        const TextRuns runs = textRunsOf(leaf->api());
        forEachMarked(*leaf, [&](const text::TextSpan& span, const QString& words, const text::PropertySet& look) {
            // The first run that reaches beyond the start of the paragraph holds its first letter.
            // With runs ending at 5, 12 and 18, a paragraph at 12 gets the third, as the second
            // ends just before it.
            const auto first =
                std::ranges::find_if(runs, [&](const TextRun& run) { return run.start + run.length > span.start; });
            if (first == runs.end() || first->fill.kind() != drawing::FillType::Solid || !followsWords(look))
                return;
            if (const QRgb color = first->fill.color().toRgb(theme) | 0xFF000000; isColored(color)) {
                colors.insert(color);
                paragraphs.insert(words);
            }
        });
        // Counted for each shape alone: two lists, each in a colour of its own, give nothing,
        // while one list in blue and green gives all its coloured paragraphs.
        if (colors.size() > 1)
            found += paragraphs;
    }
    return found;
}

ListMarks::ListMarks(_Slide& slide)
    : m_likeWords(paragraphsInSeveralColors(slide))
{
    std::set<QRgb> colors;
    forEachPickedMark(slide, [&](QRgb color, text::TextBody&, const text::TextSpan&) { colors.insert(color); });
    // A second picked colour anywhere on the slide, or a single one that is hardly a colour,
    // leaves m_color empty, and the marks keep what they have.
    if (colors.size() != 1 || !isColored(*colors.begin()))
        return;
    const bool isPlain = colored::toneOf(*colors.begin()) == colored::Tone::None;
    // A colour with a tone of its own, such as red, counts only if it is also part of how the
    // slide is dressed.
    if (isPlain || colored::Dress(slide).has(*colors.begin()))
        m_color = *colors.begin();
}

HRESULT ListMarks::follow(_Slide& slide) const
{
    text::PropertySet likeWords(text::PropertySet::Kind::Paragraph);
    likeWords.put(text::BulletColorFollows, 1);
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (!m_likeWords.isEmpty())
            forEachMarked(*leaf, [&](const text::TextSpan& span, const QString& words, const text::PropertySet& look) {
                // Goes by text, so a paragraph reworded during the change is not found again.
                // Marks that still follow their words need no writing.
                if (m_likeWords.contains(words) && !followsWords(look))
                    leaf->textBody()->apply(likeWords, span.start, span.length);
            });
    if (!m_color)
        return S_OK;
    text::PropertySet look(text::PropertySet::Kind::Paragraph);
    look.put(text::BulletColor, Color(Color::Accent1));
    return slide.presentation().transactionTool().change([&] {
        forEachPickedMark(slide, [&](QRgb color, text::TextBody& body, const text::TextSpan& span) {
            // Only marks still in exactly the noted colour are changed; what the new look has
            // given to others stays.
            if (color == *m_color)
                body.apply(look, span.start, span.length);
        });
        return S_OK;
    });
}
