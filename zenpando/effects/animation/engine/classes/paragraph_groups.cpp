// Classes 18 and 19: texts on cards, or with marks.
#include "zenpando/document/base/slide_size.h"
#include "zenpando/effects/animation/engine/classes/class_builders.h"
#include "zenpando/effects/animation/engine/classes/template_groups.h"
#include "zenpando/effects/animation/timeline/animation_tags.h"
#include "zenpando/effects/animation/timeline/shape_geometries.h"

#include "host/document/pictureformat.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double gapBetweenGroups = 5;

struct Paragraph {
    TextLine line;
    bool isIndented = false;
};

// Those with words. Tabs and blanks at the start stand for a deeper level.
std::vector<Paragraph> paragraphsOf(drawing::AbstractShape& shape)
{
    std::vector<Paragraph> paragraphs;
    const text::TextBody* body = shape.textBody();
    for (int i = 0; body && i < body->paragraphCount(); ++i) {
        text::TextSpan span = body->paragraph(i);
        --span.length;
        const QString text = body->text(span.start, span.length);
        if (text.trimmed().isEmpty())
            continue;
        int tabs = 0;
        while (text[tabs] == QLatin1Char('\t'))
            ++tabs;
        const bool isIndented =
            tabs > 0 || text.startsWith(QLatin1String("  ")) || body->paragraphProperties(span.start).level() > 0;
        paragraphs.push_back({{body, {span.start + tabs, span.length - tabs}}, isIndented});
    }
    return paragraphs;
}

// Several shapes: one group for each. A single one: a group for each of its top-level paragraphs.
std::vector<TextLines> linesOfGroups(drawing::AbstractShape& shape, bool splits)
{
    std::vector<TextLines> groups;
    for (const Paragraph& paragraph : paragraphsOf(shape)) {
        if (groups.empty() || (splits && !paragraph.isIndented))
            groups.emplace_back();
        groups.back().push_back(paragraph.line);
    }
    return groups;
}

// Among other texts the title isn't meant, and the slide would have none any more.
DrawingShapes withoutTitle(const DrawingShapes& shapes)
{
    DrawingShapes texts;
    std::ranges::copy_if(shapes, std::back_inserter(texts),
                         [](const drawing::AbstractShape* shape) { return !shape->api().isTitle(); });
    return texts.empty() ? shapes : texts;
}

} // namespace

HRESULT animateParagraphGroups(_Slide* slide, _Slide* templateSlide, const DrawingShapes& selected)
{
    const DrawingShapes shapes = withoutTitle(selected);
    const ShapeRange model = selectAllSlideShapes(templateSlide);
    if (!slide || model.count() == 0 || shapes.empty())
        return E_FAIL;
    const GroupLayout layout = GroupLayout::of(model);
    const bool isAround = layout.fitting == GroupLayout::Around;
    const double bottom = getOwnerSlideSize(slide).height();

    for (drawing::AbstractShape* shape : shapes) {
        QPointF target = drawingShapeTextBounds(shape).topLeft();
        const double width = shape->api().frame().right() - target.x() - (isAround ? layout.marginsAfter.x() : 0);
        const std::vector<TextLines> groups = linesOfGroups(*shape, shapes.size() == 1);
        if (groups.empty() || !shape->api().picture().isNull()) // the cards have no place for a picture
            return E_FAIL;
        for (const TextLines& lines : groups) {
            ShapeRange group;
            QRectF covered;
            HRESULT code = model.copyTo(*slide, ShapeRange::TargetLook, &group);
            if (succeeded(code))
                code = fillGroupTexts(group, lines);
            for (Shape* member : shape->api().hasLink() ? group : ShapeRange())
                if (succeeded(code))
                    code = member->takeLinkAndDescription(shape->api());
            if (succeeded(code))
                code = placeTemplateGroup(group, layout, target, width, &covered);
            if (succeeded(code) && lines.size() == 1)
                code = deleteTextItems(group);
            if (failed(code) || covered.bottom() > bottom)
                return failed(code) ? code : E_FAIL;
            target.setY(covered.bottom() + layout.marginsBefore.y() + gapBetweenGroups);
        }
        if (const HRESULT code = shape->api().remove(); failed(code))
            return code;
    }
    return S_OK;
}
