/*
 * Tells by form alone whether two lines are a quotation and its source, and folds an item holding
 * such a source into the item before it.
 */
#include "service/reading/quotations.h"

#include "service/reading/points.h"

bool isQuotationWithSource(const QString& text)
{
    constexpr int longestSource = 70; // in Latin letters
    // Masked texts have '*' for marks that they don't know.
    static const QRegularExpression quoted("^[\"“”„«»‘‚「『*].*[\"“”«»’‘」』*][.!?。]?$");
    const QStringList lines = text.trimmed().split('\n');
    if (lines.size() != 2)
        return false;
    const QString words = lines.first().trimmed(), source = lines.last().trimmed();
    // The source may be no wider than the quotation: beside one of width 40 the limit is 40,
    // beside one of width 120 it is 70.
    return words.contains(quoted) && !source.contains(quoted) &&
           widthOf(source) <= std::min(longestSource, int(widthOf(words)));
}

void joinSource(const SlideContent& content, QVector<SlideItem>& items)
{
    if (items.size() == 2 && items.last().object < 0 &&
        isQuotationWithSource(textOf(content, items.first().passages() + items.last().passages())))
        items.first().detail += items.takeLast().passages();
}
