// Slides as people draw them, without any tag.
#pragma once

#include "host/document/shaperange.h"
#include "host/testing/deck.h"

#include <QStringList>

namespace drawn
{

// Title and detail of a card share one index, so both lists need the same length. With nine
// entries in each, cards() can be asked for nine cards at most.
struct Words {
    QStringList titles;
    QStringList details;
};

inline const Words english{
    {"Prepare", "Sow seed", "Watering", "Harvest", "Cleaning", "Planning", "Repairs", "Trading", "Resting"},
    {"Dig the beds in early March", "Begin with the peas in April", "Twice a week when it is dry",
     "Pick what is ripe every day", "Rake up the leaves in autumn", "Draw the beds for next year",
     "Mend the fence and the shed", "Swap seeds with a neighbour", "Leave the soil under a cover"}};
// The same nine items in the same order, so the boxes stay where they are whichever words are
// passed.
inline const Words chinese{
    {"整理土地", "按时播种", "定期浇水", "及时采收", "清理落叶", "制定计划", "修理工具", "交换种子", "休养土壤"},
    {"三月初翻好每一块菜地", "四月里先从豌豆开始种", "天气干燥时每周浇两次", "成熟的果实每天都要摘",
     "秋天把落叶全部耙干净", "画出明年各块地的安排", "把篱笆和工具棚都修好", "和邻居交换多余的种子",
     "冬天给土壤盖上保护层"}};

inline Shape* box(_Slide& slide, const QRectF& at, const char* geometry = "rect")
{
    return slide.shapes().addShape(geometry, float(at.x()), float(at.y()), float(at.width()), float(at.height()));
}

// Hands the shape back, so that a call can stand inside the list of a range.
inline Shape* written(Shape* shape, const QString& text, float size, bool bold)
{
    shape->textFrame().textRange().setText(text);
    shape->textFrame().textRange().font().setSize(size);
    shape->textFrame().textRange().font().setBold(bold);
    return shape;
}

inline Shape* label(_Slide& slide, const QRectF& at, const QString& text, float size, bool bold = false)
{
    Shape* shape = slide.shapes().addTextBox(float(at.x()), float(at.y()), float(at.width()), float(at.height()));
    // Keeps a long text within the width of its box instead of on one line.
    shape->textFrame().setWordWrap(true);
    return written(shape, text, size, bold);
}

inline Shape* heading(_Slide& slide)
{
    // Ends at y = 90. Two rows of cards begin at 140, but three begin at 55 and would run into it.
    return label(slide, {54, 30, 700, 60}, "The year in the garden", 40);
}

// 200 by 150 points: a ground, a number, a title and a text.
inline ShapeRange card(_Slide& slide, const QPointF& at, const QString& number, const Words& words, int item)
{
    // Added first, so it lies beneath the others. The braced list below is evaluated from left to
    // right, which stacks number, title and text in that order.
    Shape* ground = box(slide, {at, QSizeF(200, 150)});
    ground->setFill(drawing::Fill::solid(drawing::Color::fromRgb(qRgb(231, 235, 242))));
    return ShapeRange({ground, written(box(slide, {at + QPointF(12, 10), QSizeF(52, 44)}, "ellipse"), number, 16, true),
                       label(slide, {at + QPointF(8, 58), QSizeF(184, 32)}, words.titles[item], 22, true),
                       label(slide, {at + QPointF(8, 94), QSizeF(184, 48)}, words.details[item], 15)});
}

// Numbered 01, 02 ... in rows of that many, in the middle of the slide.
inline std::vector<ShapeRange> cards(_Slide& slide, int count, int columns, const Words& words = english)
{
    // Rounds up: 5 cards in 3 columns make 2 rows.
    const int rows = (count + columns - 1) / columns;
    // A card and its gap take 224 by 170 points, and the gap after the last one is taken off
    // again. For 3 columns and 2 rows that is 648 by 320, so the corner is at 156, 140. The fifth
    // card then stands at 380, 310. A last row that isn't full starts at the left like the others.
    const QPointF corner(480 - (columns * 224 - 24) / 2, 300 - (rows * 170 - 20) / 2);
    std::vector<ShapeRange> all;
    for (int i = 0; i < count; ++i)
        all.push_back(
            card(slide, corner + QPointF(i % columns * 224, i / columns * 170), QString("0%1").arg(i + 1), words, i));
    return all;
}

} // namespace drawn
