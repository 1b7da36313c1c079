/*
 * Lists the font families of the machine with the code pages that they serve, and keeps the user's
 * recent choices in the settings. The toolkit may name one family several times with different
 * makers; plainFamilyName() brings these to one name, under which the list joins them. The recent
 * names are read from the settings at each call.
 */
#include "host/text/fontlibrary.h"

#include "host/runtime/settings.h"

#include <QFontDatabase>

namespace
{

constexpr int MostRecentFonts = 10;
const QString RecentFontsKey = QStringLiteral("recentFonts");

quint32 codePageOf(QFontDatabase::WritingSystem system)
{
    switch (system) {
    case QFontDatabase::Latin:
        return FontFamilyInfo::Latin1;
    case QFontDatabase::Japanese:
        return FontFamilyInfo::Japanese;
    case QFontDatabase::SimplifiedChinese:
        return FontFamilyInfo::SimplifiedChinese;
    case QFontDatabase::TraditionalChinese:
        return FontFamilyInfo::TraditionalChinese;
    case QFontDatabase::Korean:
        return FontFamilyInfo::KoreanWansung;
    case QFontDatabase::Symbol:
        return FontFamilyInfo::Symbol;
    default:
        return FontFamilyInfo::Other;
    }
}

} // namespace

QList<FontFamilyInfo> installedFontFamilies()
{
    static const QStringList aliases{"Sans Serif", "Serif", "Monospace"};
    const QFontDatabase database;
    QList<FontFamilyInfo> families;
    for (const QString& entry : database.families()) {
        const QString name = plainFamilyName(entry);
        // Only the last family is compared, which is enough because the toolkit returns the names
        // sorted.
        if (families.isEmpty() || families.last().faceName != name)
            families.append({name, 0, !database.isPrivateFamily(entry) && !aliases.contains(name)});
        // Systems add up over the entries of one family: Latin and Greek together give 1 | 256 =
        // 257.
        for (const QFontDatabase::WritingSystem system : database.writingSystems(entry))
            families.last().codePages |= codePageOf(system);
    }
    return families;
}

QString plainFamilyName(const QString& family)
{
    return family.section(QStringLiteral(" ["), 0, 0);
}

QStringList recentFontNames()
{
    return KSettings().value(RecentFontsKey).toStringList();
}

void addRecentFontNames(const QStringList& names)
{
    QStringList recent = names + recentFontNames();
    recent.removeAll({});
    // Keeps the first of equal names, so choosing C again turns A, B, C into C, A, B. The cut to
    // ten comes after it, or repeats would use up places.
    recent.removeDuplicates();
    KSettings().setValue(RecentFontsKey, QStringList(recent.mid(0, MostRecentFonts)));
}
