#include "zenpando/beautify/apply/memory/covers/regained_icons.h"

#include "zenpando/beautify/apply/memory/words/shown_paragraphs.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

struct Line { // a paragraph
    QString words;
    QRectF place;
    double size;
    int alignment;
    drawing::Fill ink;
};

std::vector<Line> linesOf(_Slide& slide)
{
    std::vector<Line> lines;
    for (const ShownParagraph& one : shownParagraphs(slide))
        if (const Font font = one.range.characters(0, 1).font(); font.size() > 0)
            lines.push_back(
                {one.words, one.place(), font.size(), one.range.paragraphFormat().alignment(), font.fill()});
    return lines;
}

bool isDrawing(Shape& shape)
{
    return isShown(shape) && !shape.isPlaceholder() &&
           std::ranges::none_of(collectRangeShapes(ShapeRange({&shape}), Collect::Leaves),
                                [](const drawing::AbstractShape* leaf) { return leaf->hasText(); });
}

// From the back.
ShapeRange iconsBefore(const Line& line, _Slide& slide)
{
    constexpr double smallest = 0.4, largest = 2.2, widestGap = 1.5; // in sizes of the letters
    std::vector<Shape*> icons;
    for (Shape* shape : slide.shapes().range()) {
        const QRectF frame = shape->frame();
        const double gap = line.place.left() - frame.right();
        if (frame.height() > smallest * line.size && std::max(frame.width(), frame.height()) < largest * line.size &&
            frame.top() < line.place.center().y() && frame.bottom() > line.place.center().y() && gap > 0 &&
            gap < widestGap * line.size && isDrawing(*shape))
            icons.push_back(shape);
    }
    return ShapeRange(icons);
}

// A sign on a disc is cut out of it. What has more colours keeps them.
void paint(const ShapeRange& icons, const drawing::Fill& ink, const QColor& ground)
{
    constexpr size_t discAndSign = 2;
    std::vector<QRectF> discs;
    std::vector<drawing::Color> colors;
    for (drawing::AbstractShape* leaf : collectRangeShapes(icons, Collect::Leaves))
        if (const drawing::Fill fill = leaf->api().fill(); !leaf->isPicture() &&
                                                           fill.kind() == drawing::FillType::Solid &&
                                                           std::ranges::count(colors, fill.color()) == 0)
            colors.push_back(fill.color());
    if (colors.size() > discAndSign)
        return;
    for (drawing::AbstractShape* leaf : collectRangeShapes(icons, Collect::Leaves)) {
        if (leaf->isPicture() || leaf->api().fill().kind() != drawing::FillType::Solid)
            continue;
        const QRectF frame = leaf->api().frame();
        const bool isOnDisc = std::ranges::any_of(discs, [&](const QRectF& disc) { return disc.contains(frame); });
        leaf->api().setFill(isOnDisc ? drawing::Fill::solid(drawing::Color::fromQColor(ground)) : ink);
        discs.push_back(frame);
    }
}

void putBefore(const Line& line, const Line& former, const ShapeRange& icons, _Slide& slide,
               const std::vector<Line>& lines)
{
    constexpr double ofLine = 0.85; // lines stand closer together than before
    double scale = line.size / former.size;
    for (const Shape* icon : icons)
        scale = std::min(scale, ofLine * line.place.height() / icon->height());
    const auto placeOf = [&](const QRectF& frame) {
        const QPointF way = frame.topLeft() - QPointF(former.place.left(), former.place.center().y());
        return QRectF(QPointF(line.place.left(), line.place.center().y()) + scale * way, scale * frame.size());
    };
    QRectF area;
    for (const Shape* icon : icons)
        area |= placeOf(icon->frame());
    const std::optional<QColor> ground = SlideGrounds(slide).behind(area);
    const auto isHit = [&](const Line& other) { return other.place.intersects(area); };
    ShapeRange copies;
    if (!ground || !QRectF({}, slide.size()).contains(area) || std::ranges::any_of(lines, isHit) ||
        failed(icons.copyTo(slide, ShapeRange::KeepLook, &copies)))
        return;
    for (Shape* copy : copies)
        copy->setFrame(placeOf(copy->frame()));
    paint(copies, line.ink, *ground);
}

} // namespace

void regainIcons(_Slide& former, _Slide& now)
{
    const std::vector<Line> lines = linesOf(now);
    QHash<QString, int> met; // of equal lines
    for (const Line& before : linesOf(former)) {
        const int number = met[before.words]++;
        const auto line = std::ranges::find_if(
            lines, [&, left = number](const Line& one) mutable { return one.words == before.words && left-- == 0; });
        if (line == lines.end() || line->alignment == AlignLeft) // it would hang out of the column
            continue;
        const ShapeRange icons = iconsBefore(before, former);
        const bool areGone = std::ranges::none_of(icons, [&](const Shape* icon) {
            const Shape* same = now.shapes().findById(icon->id());
            return same && same->name() == icon->name();
        });
        if (icons.count() > 0 && areGone)
            putBefore(*line, before, icons, now, lines);
    }
}
