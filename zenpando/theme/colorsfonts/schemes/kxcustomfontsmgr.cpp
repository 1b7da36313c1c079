/*
 * Sorts the installed font families into a Latin and an East Asian list and reports both through
 * one signal, with the ids that a decrypted cache file gives to some of them. Both lists are
 * filled when first needed and then stay in the object, for the listing as well as for the check
 * whether a font exists. The ids and the recent names are read anew for each listing.
 */
#include "zenpando/theme/colorsfonts/schemes/kxcustomfontsmgr.h"

#include "host/runtime/codecs.h"
#include "host/runtime/folders.h"
#include "host/text/fontlibrary.h"
#include "zenpando/web/utils/signing.h"

#include <QCollator>
#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

#include <algorithm>

namespace
{

constexpr quint32 LatinPages = FontFamilyInfo::Latin1 | FontFamilyInfo::Symbol | FontFamilyInfo::SimplifiedChinese;
constexpr quint32 AsianPages = FontFamilyInfo::Japanese | FontFamilyInfo::SimplifiedChinese |
                               FontFamilyInfo::KoreanWansung | FontFamilyInfo::TraditionalChinese |
                               FontFamilyInfo::KoreanJohab;

bool isChinese(QChar character)
{
    // Kana and Hangul lie outside this range, so a name written in them alone ranks like a Latin
    // one.
    return character.unicode() >= 0x4E00 && character.unicode() <= 0x9FA5;
}

int chineseRank(const QString& name)
{
    const auto first = std::find_if(name.begin(), name.end(), isChinese);
    return first == name.end() ? 2 : first == name.begin() ? 0 : 1;
}

bool holds(const KxCustomFonts& fonts, const QString& name)
{
    return std::any_of(fonts.begin(), fonts.end(), [&](const KxCustomFontItem& font) { return font.name == name; });
}

// By name, from the cache of the application's online fonts.
QHash<QString, int> recommendedFontIds()
{
    QFile file(ovrt::dirs::zavuriHome() + "/pomraFonts/cache/jsonCache/fontsdata");
    QByteArray text;
    if (!file.open(QIODevice::ReadOnly) ||
        !ovrt::ovcodec::Aes256EcbPkcs5paddingDecrypt(secretNamed("font.cache"), file.readAll(), text))
        return {};
    QHash<QString, int> ids;
    // A null entry is skipped, but the first other one without a numeric id and a text name ends
    // the reading: the fonts before it keep their ids, those after it get none. Text that is no
    // JSON array gives an empty hash.
    for (const QJsonValue font : QJsonDocument::fromJson(text).array()) {
        if (font.isNull())
            continue;
        if (!font["fontId"].isDouble() || !font["fontname"].isString())
            break;
        ids.insert(font["fontname"].toString(), font["fontId"].toInt());
    }
    return ids;
}

QVariantMap listsOf(KxCustomFonts installed, const QHash<QString, int>& recommended, const QStringList& recentNames)
{
    std::sort(installed.begin(), installed.end(),
              [](const KxCustomFontItem& a, const KxCustomFontItem& b) { return fontNameLess(a.name, b.name); });
    QVariantList local;
    QVariantList recent;
    for (const KxCustomFontItem& font : std::as_const(installed)) {
        local.append(QVariantMap{
            {"fontId", recommended.value(font.name, font.id)}, {"fontName", font.name}, {"fontPreviewUrl", ""}});
        // Recent fonts come in the order of the sorted list, not in that of their use, and one
        // that is not installed drops out.
        if (recentNames.contains(font.name))
            recent.append(local.last());
    }
    return {{"recent", recent}, {"recommend", QVariantList()}, {"local", local}};
}

} // namespace

bool fontNameLess(const QString& a, const QString& b)
{
    static const QCollator collator = [] {
        QCollator chinese(QLocale(QLocale::Chinese, QLocale::China));
        chinese.setCaseSensitivity(Qt::CaseInsensitive);
        return chinese;
    }();
    return chineseRank(a) != chineseRank(b) ? chineseRank(a) < chineseRank(b) : collator.compare(a, b) < 0;
}

void KxCustomFontsMgr::loadLocalFonts()
{
    if (!m_latin.isEmpty() && !m_asian.isEmpty())
        return;
    // While either list is empty both are read again, so they are cleared first to keep out
    // duplicates.
    m_latin.clear();
    m_asian.clear();
    for (const FontFamilyInfo& family : installedFontFamilies()) {
        if (!family.isListable || family.faceName == "Default" || family.faceName.startsWith('@'))
            continue;
        // A family can stand in both lists: one with SimplifiedChinese matches both masks. One
        // that names no code page counts as Latin only.
        if (family.codePages == 0 || family.codePages & LatinPages)
            m_latin.append({0, family.faceName});
        if (family.codePages & AsianPages)
            m_asian.append({0, family.faceName});
    }
}

void KxCustomFontsMgr::loadRecommendFonts()
{
    loadLocalFonts();
    const QHash<QString, int> recommended = recommendedFontIds();
    const QStringList recent = recentFontNames();
    emit sigGetFontLst(
        {{"asian", listsOf(m_asian, recommended, recent)}, {"latin", listsOf(m_latin, recommended, recent)}});
}

bool KxCustomFontsMgr::isFontExist(const QString& name)
{
    loadLocalFonts();
    return holds(m_latin, name) || holds(m_asian, name);
}
