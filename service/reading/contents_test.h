// What stands on a slide, without a file, and what was read there.
#pragma once

#include "service/reading/reading.h"
#include "service/reading/slidecontent.h"

// "[lead] 1 heading{detail/detail} | ..."
inline std::string outlineOf(const SlideContent& content, const Reading& reading)
{
    QStringList items;
    for (const SlideItem& item : reading.items) {
        const QString detail = textOf(content, item.detail).replace('\n', '/');
        items += (item.number.isEmpty() ? "" : '#' + textOf(content, item.number) + ' ') +
                 (item.heading.isEmpty() ? detail : textOf(content, item.heading) + '{' + detail + '}');
    }
    const QString lead = reading.lead.isEmpty() ? "" : '[' + textOf(content, reading.lead) + "] ";
    return (lead + items.join(" | ") + (reading.isOrdered ? " >" : "")).toStdString();
}

// Before a line: '@' a bullet, '>' one level down, '!' bold, '^' a break in place of a new paragraph.
inline SlideShape textAt(const QRectF& box, const QStringList& lines, double size = 20)
{
    SlideShape shape;
    shape.box = box;
    for (QString text : lines) {
        SlideLine line;
        for (; !text.isEmpty() && QString("@>!^").contains(text.front()); text.remove(0, 1)) {
            line.mark = text.front() == '@' ? Mark::Bullet : line.mark;
            line.level += text.front() == '>';
            line.bold |= text.front() == '!';
            line.followsBreak |= text.front() == '^';
        }
        line.text = text;
        line.size = size;
        line.start = shape.lines.isEmpty() ? 0 : shape.lines.last().start + shape.lines.last().text.size() + 1;
        shape.lines += line;
    }
    return shape;
}

inline SlideShape shapeAt(SlideShape::Kind kind, const QRectF& box)
{
    SlideShape shape;
    shape.kind = kind;
    shape.box = box;
    shape.isPainted = true;
    return shape;
}

inline SlideContent slideOf(const QVector<SlideShape>& shapes)
{
    SlideContent content{{960, 540}, {}, {}, {}, false, 5, 9, {}, {textAt({60, 30, 840, 70}, {"Plans"}, 36)}};
    content.shapes += shapes;
    for (int i = 0; i < content.shapes.size(); ++i)
        content.shapes[i].id = i + 2;
    return content;
}
