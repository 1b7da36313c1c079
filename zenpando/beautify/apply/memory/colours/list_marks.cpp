#include "zenpando/beautify/apply/memory/colours/list_marks.h"

#include "zenpando/beautify/apply/memory/colours/colored_things.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/propertyset.h"
#include "host/text/textbody.h"

#include <set>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;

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
            if (const auto color = look.value<Color>(text::BulletColor); !color.isScheme())
                visit(color.toRgb() | 0xFF000000, *leaf->textBody(), span);
        }
}

ListMarks::ListMarks(_Slide& slide)
{
    std::set<QRgb> colors;
    forEachPickedMark(slide, [&](QRgb color, text::TextBody&, const text::TextSpan&) { colors.insert(color); });
    if (colors.size() != 1 || !isColored(*colors.begin()))
        return;
    const bool isPlain = colored::toneOf(*colors.begin()) == colored::Tone::None;
    if (isPlain || colored::Dress(slide).has(*colors.begin()))
        m_color = *colors.begin();
}

HRESULT ListMarks::follow(_Slide& slide) const
{
    if (!m_color)
        return S_OK;
    text::PropertySet look(text::PropertySet::Kind::Paragraph);
    look.put(text::BulletColor, Color(Color::Accent1));
    return slide.presentation().transactionTool().change([&] {
        forEachPickedMark(slide, [&](QRgb color, text::TextBody& body, const text::TextSpan& span) {
            if (color == *m_color)
                body.apply(look, span.start, span.length);
        });
        return S_OK;
    });
}
