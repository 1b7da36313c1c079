#include "service/reading/parts/connectors.h"

#include "service/package/geometry.h"

using Kind = SlideShape::Kind;

QVector<int> joinedBy(const SlideContent& content, int line, const QVector<int>& shapes)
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
    const QRectF box = content.shapes[line].bounds();
    QVector<int> found;
    if (content.shapes[line].kind == Kind::Line)
        for (const auto& [from, to] : // descriptions don't tell which of its corners it joins
             {std::pair(box.topLeft(), box.bottomRight()), std::pair(box.bottomLeft(), box.topRight())}) {
            const int one = endsAt(from, to), other = endsAt(to, from);
            if (one >= 0 && other >= 0 && one != other)
                found += {one, other};
        }
    return found;
}

QVector<int> joinedAmong(const SlideContent& content, const QVector<int>& shapes)
{
    QVector<int> found;
    for (const int line : shapes)
        found += joinedBy(content, line, shapes);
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
