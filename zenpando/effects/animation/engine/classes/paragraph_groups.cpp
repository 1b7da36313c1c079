// Classes 18 and 19: texts on cards, or with marks.
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/effects/animation/engine/classes/class_builders.h"
#include "zenpando/effects/animation/engine/classes/template_groups.h"
#include "zenpando/effects/animation/engine/diagram_animation.h"
#include "zenpando/effects/animation/timeline/animation_tags.h"
#include "zenpando/effects/animation/timeline/shape_geometries.h"
#include "zenpando/textbox/styles/style_shapes.h"
#include "zenpando/textbox/styles/style_text.h"

#include "host/document/pictureformat.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Free space between one group's lower edge and the next one's upper edge.
constexpr double gapBetweenGroups = 5;
// With steps of 0.92, fitGroups tries 1, 0.92, 0.85, 0.78, 0.72, 0.66 and 0.61. The next would be
// 0.56, so it gives up after seven tries.
constexpr double smallestScale = 0.6;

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
        // Leaves out the paragraph's mark, which TextLine must not contain.
        --span.length;
        const QString text = body->text(span.start, span.length);
        if (text.trimmed().isEmpty())
            continue;
        int tabs = 0;
        // Needs no check of the length: the text has a character that isn't blank, so the loop
        // ends there at the latest.
        while (text[tabs] == QLatin1Char('\t'))
            ++tabs;
        // One blank at the start isn't taken for a level, two are.
        const bool isIndented =
            tabs > 0 || text.startsWith(QLatin1String("  ")) || body->paragraphProperties(span.start).level() > 0;
        // Tabs are cut from the span, blanks stay in it. Two tabs and a word of five letters at 10
        // make a span of 7, which becomes start 12 and length 5.
        paragraphs.push_back({{body, {span.start + tabs, span.length - tabs}}, isIndented});
    }
    return paragraphs;
}

// Several shapes: one group for each. A single one: a group for each of its top-level paragraphs.
std::vector<TextLines> linesOfGroups(drawing::AbstractShape& shape, bool splits)
{
    std::vector<TextLines> groups;
    for (const Paragraph& paragraph : paragraphsOf(shape)) {
        // The first paragraph opens a group even if it is indented, so no line is lost. "A", an
        // indented "B" and "C" give two groups, A with B and C alone; without splitting they give
        // one.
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
    // If titles are all there is, they are what is meant.
    return texts.empty() ? shapes : texts;
}

HRESULT fillGroup(const Shape& user, const ShapeRange& group, const TextLines& lines)
{
    HRESULT code = fillGroupTexts(group, lines);
    // Without a link the range is empty and the loop does nothing.
    for (Shape* member : user.hasLink() ? group : ShapeRange())
        if (succeeded(code))
            code = member->takeLinkAndDescription(user);
    return code;
}

// One below the other. Answers where the last one ends.
HRESULT placeGroups(const std::vector<ShapeRange>& groups, const GroupLayout& layout, QPointF target, double right,
                    double* bottom)
{
    const bool isAround = layout.fitting == GroupLayout::Around;
    // A picture around the texts reaches beyond them on the right, so the texts get that much
    // less. From 100 to 500 with a margin of 20 the width is 380.
    const double width = right - target.x() - (isAround ? layout.marginsAfter.x() : 0);
    for (const ShapeRange& group : groups) {
        QRectF covered;
        if (const HRESULT code = placeTemplateGroup(group, layout, target, width, &covered); failed(code))
            return code;
        *bottom = covered.bottom();
        // The target is where the words begin, and the picture's edge may lie above them by
        // marginsBefore. A group that ends at 200, with a margin of 12, puts the next target at
        // 217.
        target.setY(covered.bottom() + layout.marginsBefore.y() + gapBetweenGroups);
    }
    return S_OK;
}

// With smaller letters where there is too little room. Fails where these would be tiny.
HRESULT fitGroups(const std::vector<ShapeRange>& groups, GroupLayout layout, const QPointF& target,
                  const QPointF& end)
{
    constexpr double step = 0.92;
    // Each round places the groups anew and measures them. Only if they end too low are distances
    // and letters made smaller, both by the same step, so that they keep their relation. The
    // layout is a copy, so the caller's stays unscaled.
    for (double scale = 1; scale > smallestScale; scale *= step) {
        double bottom = 0;
        if (const HRESULT code = placeGroups(groups, layout, target, end.x(), &bottom); failed(code))
            return code;
        if (bottom <= end.y())
            return S_OK;
        layout.scale(step);
        for (const ShapeRange& group : groups)
            for (Shape* member : group)
                if (const HRESULT code = member->drawing().hasText() ? scaleText(*member, step) : S_OK; failed(code))
                    return code;
    }
    return noRoomForAnimation;
}

} // namespace

HRESULT animateParagraphGroups(_Slide* slide, _Slide* templateSlide, const DrawingShapes& selected)
{
    const DrawingShapes shapes = withoutTitle(selected);
    const ShapeRange model = selectAllSlideShapes(templateSlide);
    if (!slide || model.count() == 0 || shapes.empty())
        return E_FAIL;
    const GroupLayout layout = GroupLayout::of(model);
    std::vector<Shape*> added;
    std::vector<ShapeRange> headingsAlone;
    for (drawing::AbstractShape* shape : shapes) {
        // The lines point into the shape's own text body, so the shape has to stay until its
        // groups are filled.
        const std::vector<TextLines> texts = linesOfGroups(*shape, shapes.size() == 1);
        if (texts.empty() || !shape->api().picture().isNull()) // the cards have no place for a picture
            return E_FAIL;
        const QRectF words = shapeWordBounds(shape->api()); // blank lines below them may reach under a neighbour
        QRectF room;
        HRESULT code = targetRect(shape->api(), words, {}, &room);
        std::vector<ShapeRange> groups(texts.size());
        for (size_t i = 0; succeeded(code) && i < texts.size(); ++i) {
            code = model.copyTo(*slide, ShapeRange::TargetLook, &groups[i]);
            if (succeeded(code))
                code = fillGroup(shape->api(), groups[i], texts[i]);
            added.insert(added.end(), groups[i].begin(), groups[i].end());
            // Its text members are left empty and are deleted at the very end. Until then
            // placeTemplateGroup needs the full number of members, and the list of added shapes
            // still names them.
            if (texts[i].size() == 1)
                headingsAlone.push_back(groups[i]);
        }
        // As wide as the template's texts or the user's frame, whichever reaches further, but not
        // beyond the room. Words at 100, a text width of 300 and a margin of 20 want 420; with a
        // frame to 380 and room to 400 the end is 400.
        const double wanted = words.left() + layout.textWidth + layout.marginsAfter.x();
        const QPointF end(std::min(room.right(), std::max(wanted, shape->api().frame().right())), room.bottom());
        if (succeeded(code))
            code = fitGroups(groups, layout, words.topLeft(), end);
        // Only after the groups have found their place; where there is no room for them the user's
        // shape is still there.
        if (succeeded(code))
            code = shape->api().remove();
        if (failed(code))
            return code;
    }
    HRESULT code = keepNewTextsReadable(*slide, ShapeRange(added));
    for (const ShapeRange& group : headingsAlone)
        if (succeeded(code))
            code = deleteTextItems(group);
    return code;
}
