#include "service/composing/gain.h"

#include "service/package/geometry.h"

using Kind = SlideShape::Kind;

static double usualLetters(const SlideContent& content)
{
    double count = 0, sum = 0;
    for (const SlideShape& shape : content.shapes)
        for (const SlideLine& line : shape.lines)
            if (const double width = widthOf(line.text);
                !shape.isHidden && shape.kind == Kind::Text && shape.placeholder != "title" && line.size > 0) {
                count += width;
                sum += width * std::log(line.size);
            }
    return count > 0 ? sum / count : 0;
}

double gainOf(const SlideContent& before, const SlideContent& after)
{
    QHash<int, QRectF> pictures; // by numbers
    for (const SlideShape& shape : after.shapes)
        pictures.insert(shape.id, shape.box);
    double area = 0, larger = 0;
    for (const SlideShape& shape : before.shapes) {
        const double own = areaOf(shape.box), now = areaOf(pictures.value(shape.id));
        if ((shape.kind != Kind::Picture && shape.kind != Kind::Media) || shape.isHidden || own <= 0 || now <= 0)
            continue;
        area += own;
        larger += own * std::log(now / own) / 2;
    }
    return usualLetters(after) - usualLetters(before) + (area > 0 ? larger / area : 0);
}
