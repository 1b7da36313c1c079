#include "service/reading/connectors.h"

#include "service/package/geometry.h"

using Kind = SlideShape::Kind;

// Descriptions don't tell which of its corners a line joins.
QVector<int> joinedAmong(const SlideContent& content, const QVector<int>& shapes)
{
    constexpr double reach = 4; // points
    const auto endsAt = [&](const QPointF& end, const QPointF& other) {
        for (const int shape : shapes) {
            const SlideShape& one = content.shapes[shape];
            const QRectF box = grown(one.box, reach * content.scale());
            if (one.kind == Kind::Text && one.isPainted && one.hasText() && box.contains(end) && !box.contains(other))
                return shape;
        }
        return -1;
    };
    QVector<int> found;
    for (const int line : shapes) {
        const QRectF box = content.shapes[line].bounds();
        if (content.shapes[line].kind != Kind::Line)
            continue;
        for (const auto& [from, to] :
             {std::pair(box.topLeft(), box.bottomRight()), std::pair(box.bottomLeft(), box.topRight())}) {
            const int one = endsAt(from, to), other = endsAt(to, from);
            if (one >= 0 && other >= 0 && one != other)
                found += {one, other};
        }
    }
    return found;
}

bool mayBeJoined(const SlideContent& content)
{
    constexpr int fewestLines = 2, fewestTexts = 3;
    const auto count = [&](auto holds) {
        return std::count_if(content.shapes.begin(), content.shapes.end(),
                             [&](const SlideShape& shape) { return !shape.isHidden && holds(shape); });
    };
    return count([](const SlideShape& shape) { return shape.kind == Kind::Line; }) >= fewestLines &&
           count([](const SlideShape& shape) { return shape.kind == Kind::Text && shape.hasText(); }) >= fewestTexts;
}
