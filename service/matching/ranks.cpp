#include "service/matching/ranks.h"

#include "service/package/geometry.h"

namespace
{

// A text has shrunk below another that was no larger, or a shorter one, that was clearly smaller, has outgrown it.
// Headings are bold instead.
bool turnsSizes(const SlideContent& content, const Plan& plan)
{
    constexpr double asLarge = 0.99, smaller = 0.92, clearlyLarger = 1.15;
    struct Letters {
        double users, now;
        bool isPlain;
        int length;
    };
    QVector<Letters> all;
    for (const PlannedText& text : plan.texts)
        for (const PlannedParagraph& paragraph : text.paragraphs)
            if (const double users = lineOf(content, paragraph.parts.first()).size; users > 0)
                all += {users, paragraph.size, !text.place.bold && paragraph.boldParts == 0 && paragraph.level == 0,
                        widthOf(textOf(content, paragraph.parts))};
    return std::any_of(all.begin(), all.end(), [&](const Letters& one) {
        const bool shrinks = one.now < smaller * one.users;
        return one.isPlain && std::any_of(all.begin(), all.end(), [&](const Letters& other) {
                   return one.now < smaller * other.now &&
                          (shrinks ? one.users > asLarge * other.users
                                   : one.users > clearlyLarger * other.users && one.length > other.length);
               });
    });
}

// A panel behind one of several points, such as the current part of an agenda.
bool hasMarkedItem(const SlideContent& content, const Reading& reading)
{
    constexpr int fewest = 3;
    constexpr double mostly = 0.5;
    const auto isMarked = [&](const SlideItem& item) {
        const TextPart first = item.passages().first().parts.first();
        const QRectF line = lineOf(content, first).box;
        const QRectF words = line.isEmpty() ? content.shapes[first.shape].seen() : line;
        return std::any_of(reading.spent.begin(), reading.spent.end(), [&](int shape) {
            const SlideShape& panel = content.shapes[shape];
            return panel.isPainted && !panel.hasText() && shareIn(words, panel.box) > mostly;
        });
    };
    return reading.items.size() >= fewest && std::count_if(reading.items.begin(), reading.items.end(), isMarked) == 1;
}

// Two sides that are compared, one of which has several points: in a single list nobody could tell whose they are.
bool mixesSides(const SlideContent& content, const Reading& reading)
{
    constexpr double beside = 0.5; // of the lower one's height
    QHash<int, int> points;        // by text
    for (const SlideItem& item : reading.items)
        ++points[item.passages().first().parts.first().shape];
    const QList<int> texts = points.keys();
    return std::any_of(texts.begin(), texts.end(), [&](int one) {
        return points[one] > 1 && std::any_of(texts.begin(), texts.end(), [&](int other) {
                   const QRectF box = content.shapes[one].seen(), there = content.shapes[other].seen();
                   return (box.right() < there.left() || there.right() < box.left()) &&
                          sharedHeight(box, there) > beside * std::min(box.height(), there.height());
               });
    });
}

// A note in a box of its own, beside plain text.
bool hasFramedItem(const SlideContent& content, const Reading& reading)
{
    int framed = 0;
    for (const SlideItem& item : reading.items)
        framed += content.shapes[item.passages().first().parts.first().shape].isPainted;
    return framed > 0 && framed < reading.items.size();
}

// What stands below or above the points, when all those have headings.
bool hasPlainItem(const Reading& reading)
{
    constexpr int fewest = 3;
    const auto isPlain = [](const SlideItem& item) { return item.heading.isEmpty(); };
    const QVector<SlideItem>& items = reading.items;
    return items.size() >= fewest && std::count_if(items.begin(), items.end(), isPlain) == 1 &&
           (isPlain(items.first()) || isPlain(items.last())) &&
           items.first().passages().first().parts.first().shape != items.last().passages().first().parts.first().shape;
}

} // namespace

QString lostRank(const SlideContent& content, const Reading& reading, const Plan& plan)
{
    return turnsSizes(content, plan)         ? "a text would lose its size among the others"
           : hasMarkedItem(content, reading) ? "the marked point would lose its mark"
           : mixesSides(content, reading)    ? "two sides would become one list"
           : hasFramedItem(content, reading) ? "a note would lose its frame"
           : hasPlainItem(reading)           ? "a remark would become a point"
                                             : QString();
}
