#include "zenpando/document/base/number_words.h"

#include <QStringList>

QString englishNumberWordCapitalized(int n)
{
    static const QStringList words{"One",     "Two",     "Three",     "Four",     "Five",     "Six",      "Seven",
                                   "Eight",   "Nine",    "Ten",       "Eleven",   "Twelve",   "Thirteen", "Fourteen",
                                   "Fifteen", "Sixteen", "Seventeen", "Eighteen", "Nineteen", "Twenty"};
    return n > 0 ? words.value(n - 1) : QString();
}

QString englishNumberWord(int n)
{
    return englishNumberWordCapitalized(n).toLower();
}

QString englishNumberWordUpper(int n)
{
    return englishNumberWordCapitalized(n).toUpper();
}

bool matchesNumId(const QVariant& entry, const QString& id)
{
    return entry.canConvert<QVariantMap>() && entry.toMap().value(QStringLiteral("numid")).toString() == id;
}
