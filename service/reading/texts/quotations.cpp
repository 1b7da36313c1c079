/*
 * Recognises a line in quotation marks with a shorter one below it, and makes one item of the two.
 * joinSources first collects the places where this fits, then decides whether they are convincing
 * enough, and only then changes the list.
 */
#include "service/reading/texts/quotations.h"

#include "service/reading/texts/points.h"

bool isQuotationWithSource(const QString& text)
{
    constexpr int longestSource = 70; // in Latin letters
    // Masked texts have '*' for marks that they don't know.
    static const QRegularExpression quoted("^[\"“”„«»‘‚「『*].*[\"“”«»’‘」』*][.!?。]?$");
    const QStringList lines = text.trimmed().split('\n');
    if (lines.size() != 2)
        return false;
    const QString words = lines.first().trimmed(), source = lines.last().trimmed();
    // The source may be as wide as the quotation at most, and never above 70.
    return words.contains(quoted) && !source.contains(quoted) &&
           widthOf(source) <= std::min(longestSource, int(widthOf(words)));
}

void joinSources(const SlideContent& content, QVector<SlideItem>& items)
{
    const auto isPlain = [](const SlideItem& item) {
        return item.heading.isEmpty() && item.detail.size() == 1 && item.detail.first().mark == Mark::None;
    };
    // Last one first: taking an item out moves those behind it, and the indexes still to come stay
    // right.
    QVector<int> sources;
    for (int i = 1; i < items.size(); ++i)
        if (items[i].object < 0 && (items.size() == 2 || (isPlain(items[i - 1]) && isPlain(items[i]))) &&
            isQuotationWithSource(textOf(content, items[i - 1].passages() + items[i].passages())))
            sources.prepend(i);
    constexpr int sentence = 60; // in Latin letters; a shorter one in marks can be a point as any other
    const auto isLong = [&](int source) { return widthOf(textOf(content, items[source - 1].detail)) > sentence; };
    // Among more than two items, a single pair must have a long quotation; two pairs bear each
    // other out. An empty list passes and changes nothing.
    if (items.size() > 2 && sources.size() < 2 && !std::all_of(sources.begin(), sources.end(), isLong))
        return;
    for (const int source : qAsConst(sources))
        items[source - 1].detail += items.takeAt(source).passages();
}
