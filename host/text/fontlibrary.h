// The font families of this machine, and those that the user has chosen last.
#pragma once

#include <QList>
#include <QStringList>

struct FontFamilyInfo {
    // Bits of the code pages that a font's signature names.
    enum CodePage : quint32 {
        Latin1 = 1u << 0,
        Japanese = 1u << 17,
        SimplifiedChinese = 1u << 18,
        KoreanWansung = 1u << 19,
        TraditionalChinese = 1u << 20,
        KoreanJohab = 1u << 21,
        Symbol = 1u << 31,
        Other = 1u << 8, // a writing system that none of these stands for
    };

    QString faceName;
    quint32 codePages = 0;
    bool isListable = true; // not so the system's own, and names such as "Sans Serif" that stand for another family
};

QList<FontFamilyInfo> installedFontFamilies();

// The name that presentations know. The toolkit's goes on with " [maker]" where two have made one.
QString plainFamilyName(const QString& family);

QStringList recentFontNames(); // newest first
void addRecentFontNames(const QStringList& names);
