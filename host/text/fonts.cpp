/*
 * Decides which font family is used for a face that a text names, and which script a character
 * counts as. familyFor() keeps an answer for each face and script; findFamily() works it out,
 * trying first the installed families, then the list of substitutes, and last the hints in the
 * name. These answers, the installed names and the measured heights share one store, which
 * forgetFonts() empties while it raises a revision number. Characters of symbol fonts go a
 * separate way, through tables that lead to Unicode signs.
 */
#include "host/text/fonts.h"

#include "host/text/fontlibrary.h"

#include <QFontDatabase>
#include <QHash>
#include <QRawFont>

#include <algorithm>

namespace text
{

namespace
{

const QString sans = QStringLiteral("Liberation Sans");
const QString serif = QStringLiteral("Liberation Serif");
const QString mono = QStringLiteral("Liberation Mono");
const QString carlito = QStringLiteral("Carlito");
const QString caladea = QStringLiteral("Caladea");
const QString narrow = QStringLiteral("Liberation Sans Narrow");
const QString wideSans = QStringLiteral("DejaVu Sans");
const QString wideSerif = QStringLiteral("DejaVu Serif");
const QString bookSerif = QStringLiteral("P052");
const QString otherMono = QStringLiteral("DejaVu Sans Mono");
const QString eastAsianSans = QStringLiteral("Noto Sans CJK SC");
const QString eastAsianSerif = QStringLiteral("Noto Serif CJK SC");
const QString halfWidth = QStringLiteral("Noto Sans Mono CJK SC"); // Latin letters half as wide as the others

// Latin text takes `latin`; text of other scripts takes `family`.
struct Substitute {
    QString family;
    QString latin; // for Latin letters in an east Asian face
};

// Chosen by the widths of the letters where there is such a face. Names are in lower case and without spaces.
const QHash<QString, Substitute>& substitutes()
{
    // Built once at the first call and not changed afterwards, so pointers to its entries stay
    // good.
    static const QHash<QString, Substitute> list = [] {
        QHash<QString, Substitute> list;
        const auto addPair = [&list](const QString& family, const QString& latin,
                                     std::initializer_list<const char*> names) {
            for (const char* name : names)
                list.insert(QString::fromUtf8(name), {family, latin});
        };
        const auto add = [&](const QString& family, std::initializer_list<const char*> names) {
            addPair(family, family, names);
        };
        add(carlito, {"calibri", "calibrilight"});
        add(caladea, {"cambria"});
        add(sans, {"arial", "arialunicodems", "helvetica"});
        add(serif, {"timesnewroman", "times"});
        add(narrow, {"arialnarrow"});
        add(mono, {"couriernew", "courier"});
        add(otherMono, {"consolas", "lucidaconsole", "lucidasanstypewriter", "menlo", "monaco"});
        add(bookSerif, {"palatino", "bookantiqua"});
        add(QStringLiteral("URW Gothic"), {"centurygothic", "avantgarde"});
        add(QStringLiteral("C059"), {"century"});

        // No twins, but the nearest in width.
        add(sans, {"aptos", "segoeui", "tahoma", "trebuchet"});
        add(carlito, {"aptosdisplay", "gillsans", "candara", "corbel", "twcen", "franklingothic"});
        add(narrow, {"aptosnarrow", "impact"});
        add(wideSans, {"verdana", "lucidasans", "lucidagrande", "arialblack", "montserrat"});
        add(bookSerif, {"georgia", "constantia", "rockwell"});
        add(serif, {"garamond", "baskerville", "goudy", "perpetua", "bodoni"});
        add(wideSerif, {"bookman", "elephant", "lucidabright"});

        addPair(eastAsianSans, sans,
                {"微软雅黑", "微软雅黑light", "microsoftyahei", "microsoftyaheilight", "microsoftyaheiui", "msyh",
                 "华文细黑", "stxihei", "华文黑体", "stheiti"});
        addPair(eastAsianSans, carlito, {"等线", "等线light", "dengxian", "dengxianlight"});
        addPair(eastAsianSans, halfWidth, {"黑体", "simhei", "幼圆", "youyuan"});
        addPair(eastAsianSerif, halfWidth,
                {"宋体", "simsun", "新宋体", "nsimsun", "仿宋", "fangsong", "仿宋_gb2312", "楷体", "kaiti",
                 "楷体_gb2312", "隶书", "lisu"});
        addPair(eastAsianSerif, serif,
                {"华文宋体", "stsong", "华文中宋", "stzhongsong", "华文楷体", "stkaiti", "华文仿宋", "stfangsong",
                 "方正小标宋简体", "方正姚体", "华文新魏", "华文行楷", "华文隶书"});
        addPair(QStringLiteral("Noto Sans CJK TC"), sans,
                {"微軟正黑體", "microsoftjhenghei", "microsoftjhengheiui", "標楷體", "dfkai-sb"});
        addPair(QStringLiteral("Noto Serif CJK TC"), serif, {"新細明體", "pmingliu", "細明體", "mingliu"});
        addPair(QStringLiteral("Noto Sans CJK JP"), sans,
                {"ｍｓｐゴシック", "mspgothic", "メイリオ", "meiryo", "meiryoui", "游ゴシック", "游ゴシックlight",
                 "yugothic", "yugothiclight", "hgp創英角ｺﾞｼｯｸub"});
        addPair(QStringLiteral("Noto Serif CJK JP"), serif, {"ｍｓｐ明朝", "mspmincho", "游明朝", "yumincho"});
        addPair(QStringLiteral("Noto Sans CJK JP"), halfWidth, {"ｍｓゴシック", "msgothic"});
        addPair(QStringLiteral("Noto Serif CJK JP"), halfWidth, {"ｍｓ明朝", "msmincho"});
        addPair(QStringLiteral("Noto Sans CJK KR"), sans,
                {"맑은고딕", "malgungothic", "굴림", "gulim", "돋움", "dotum"});
        addPair(QStringLiteral("Noto Serif CJK KR"), serif, {"바탕", "batang"});
        return list;
    }();
    return list;
}

// For faces that the list doesn't know: what their names give away.
QString kindredFamily(const QString& name, Script script)
{
    const auto has = [&name](std::initializer_list<const char*> parts) {
        return std::any_of(parts.begin(), parts.end(),
                           [&](const char* part) { return name.contains(QString::fromUtf8(part)); });
    };
    // East Asian text always ends in one of two families here, so the tests below are about the
    // other scripts.
    if (script == Script::EastAsian)
        return has({"宋", "楷", "明朝", "song", "ming", "mincho", "serif", "kai"}) ? eastAsianSerif : eastAsianSans;
    // "mono" also sits in "monotype" and "code" in "unicode", which say nothing about the width of
    // the letters.
    if (has({"courier", "console", "typewriter"}) || (has({"mono"}) && !has({"monotype"})) ||
        (has({"code"}) && !has({"unicode"})))
        return otherMono;
    // Comes after the test for typewriter faces, so a name with "courier" gives otherMono in these
    // scripts as well.
    if (script == Script::Complex)
        return wideSans; // it has their letters
    if (has({"narrow", "condensed"}))
        return narrow;
    return has({"serif", "roman", "garamond"}) && !has({"sans"}) ? serif : sans;
}

// Names go on with the weight or the maker: "Segoe UI Semibold", "Gill Sans MT".
const Substitute* findSubstitute(QString name)
{
    // Shortens the name from the end until the list knows it, so the longest known beginning wins:
    // "segoeuisemibold" is found after 8 letters are gone, and "arialnarrowbold" meets
    // "arialnarrow" before "arial". The cut to 64 bounds the number of look-ups; null means that
    // no beginning is known.
    for (name.truncate(64); !name.isEmpty(); name.chop(1))
        if (const auto known = substitutes().constFind(name); known != substitutes().constEnd())
            return &*known;
    return nullptr;
}

// What was found out about the fonts that there are now.
struct Findings {
    QHash<QString, QString> installed;
    // Indexed by the value of Script, which must stay within 0 to 2; the keys are the faces as
    // asked for.
    QHash<QString, QString> families[3]; // by script
    QHash<QString, FaceHeights> heights;
} findings;
quint32 revision = 0;

QString findFamily(const QString& face, Script script)
{
    QHash<QString, QString>& installed = findings.installed;
    // Filled at the first need, and again after forgetFonts() has emptied it.
    if (installed.isEmpty())
        for (const QString& entry : QFontDatabase().families()) {
            const QString family = plainFamilyName(entry);
            installed.insert(family.toLower().remove(QLatin1Char(' ')), family);
        }
    const QString plain = face.toLower().remove(QLatin1Char(' '));
    // An installed face wins for every script, even where a substitute is listed.
    if (const auto own = installed.constFind(plain); own != installed.constEnd())
        return *own;
    const Substitute* known = findSubstitute(plain);
    if (!known)
        return kindredFamily(plain, script);
    // With "simsun", Latin letters get Noto Sans Mono CJK SC and the others Noto Serif CJK SC.
    return script == Script::Latin ? known->latin : known->family;
}

} // namespace

// The result refers to an entry of the cache and ends with forgetFonts() at the latest, so copy a
// name that has to last.
const QString& familyFor(const QString& face, Script script)
{
    QHash<QString, QString>& families = findings.families[static_cast<int>(script)];
    auto found = families.find(face);
    if (found == families.end())
        found = families.insert(face, findFamily(face, script));
    return *found;
}

FaceHeights heightsOf(const QString& family)
{
    QHash<QString, FaceHeights>& known = findings.heights;
    auto found = known.find(family);
    if (found == known.end()) {
        // Measured once at 1000 pixels without hinting, so that no rounding to the pixel grid gets
        // in, and kept as fractions of the font size. An ascent of 905, a leading of 33 and a
        // descent of 212 give 0.938 and 0.212; a negative leading counts as 0.
        constexpr int size = 1000;
        QFont font(family);
        font.setPixelSize(size);
        font.setHintingPreference(QFont::PreferNoHinting);
        const QRawFont raw = QRawFont::fromFont(font);
        found = known.insert(family, {(raw.ascent() + std::max(0.0, raw.leading())) / size, raw.descent() / size});
    }
    return *found;
}

quint32 fontsRevision()
{
    return revision;
}

void forgetFonts()
{
    findings = {};
    // Code that keeps results depending on the fonts can compare fontsRevision() to learn that
    // they are stale.
    ++revision;
}

// Takes a whole code point: half of a surrogate pair would pass for Latin. The ranges are tested
// in rising order, and each step relies on the smaller values being gone. The flag matters only
// for signs that both kinds of writing use.
Script scriptOf(uint c, bool eastAsianText)
{
    if (c < 0x0590) {
        // Signs such as the middle dot, the multiplication sign and the degree sign, which go with
        // the kind of text around them.
        const bool isShared = c == 0xB7 || c == 0xD7 || c == 0xF7 || c == 0xB0 || c == 0xB1 || c == 0xA7;
        return eastAsianText && isShared ? Script::EastAsian : Script::Latin;
    }
    // 0x0590 to 0x0EFF holds Hebrew, Arabic, the Indic scripts and Thai; what follows up to 0x10FF
    // is treated as Latin.
    if (c < 0x1100)
        return c < 0x0F00 ? Script::Complex : Script::Latin;
    if (c < 0x1200)
        return Script::EastAsian;
    if (c < 0x2E80) {
        // The quotation mark 0x201C is east Asian in east Asian text and Latin elsewhere. The gap
        // from 0x2028 to 0x202F, with separators and direction marks, stays Latin.
        const bool isPunctuation = (c >= 0x2010 && c <= 0x2027) || (c >= 0x2030 && c <= 0x205E);
        const bool isSign = c >= 0x2100 && c < 0x2800;
        return eastAsianText && (isPunctuation || isSign) ? Script::EastAsian : Script::Latin;
    }
    const bool isEastAsian = c < 0xA4D0 || (c >= 0xA960 && c < 0xA980) || (c >= 0xAC00 && c < 0xD800) ||
                             (c >= 0xF900 && c < 0xFB00) || (c >= 0xFE10 && c < 0xFE70) ||
                             (c >= 0xFF00 && c < 0xFFF0) || (c >= 0x20000 && c < 0x40000);
    if (isEastAsian)
        return Script::EastAsian;
    // The two ranges hold presentation forms of Hebrew and Arabic; the ligatures just below 0xFB1D
    // stay Latin.
    return (c >= 0xFB1D && c < 0xFE00) || (c >= 0xFE70 && c < 0xFF00) ? Script::Complex : Script::Latin;
}

bool isEastAsianLanguage(const QString& language)
{
    return language.startsWith(QLatin1String("zh"), Qt::CaseInsensitive) ||
           language.startsWith(QLatin1String("ja"), Qt::CaseInsensitive) ||
           language.startsWith(QLatin1String("ko"), Qt::CaseInsensitive);
}

uint characterOfSymbolFont(const QString& font, uint code)
{
    struct Symbol {
        uchar code;
        ushort character;
    };
    static constexpr Symbol wingdings[] = {
        {0x6C, 0x25CF}, {0x6E, 0x25A0}, {0x6F, 0x25A1}, {0x70, 0x25A1}, {0x71, 0x2751}, {0x72, 0x2752}, {0x73, 0x2B27},
        {0x74, 0x29EB}, {0x75, 0x25C6}, {0x76, 0x2756}, {0x77, 0x2B25}, {0x9F, 0x2022}, {0xA1, 0x25CB}, {0xA2, 0x25CB},
        {0xA4, 0x25C9}, {0xA7, 0x25AA}, {0xA8, 0x25FB}, {0xAB, 0x2605}, {0xD8, 0x27A2}, {0xDC, 0x27B2}, {0xDF, 0x2190},
        {0xE0, 0x2192}, {0xE1, 0x2191}, {0xE2, 0x2193}, {0xE8, 0x2794}, {0xF0, 0x21E8}, {0xFB, 0x2717}, {0xFC, 0x2713},
        {0xFD, 0x2612}, {0xFE, 0x2611}, {0x4A, 0x263A}, {0x46, 0x261E}, {0x28, 0x260E}, {0x2A, 0x2709}};
    static constexpr Symbol wingdings2[] = {{0x4F, 0x2717}, {0x50, 0x2713}, {0x51, 0x2612}, {0x52, 0x2611},
                                            {0x96, 0x2022}, {0x97, 0x25CF}, {0x98, 0x25CF}, {0x9A, 0x25CB},
                                            {0x9B, 0x25CB}, {0xA0, 0x25AA}, {0xA1, 0x25A0}, {0xA2, 0x25A0},
                                            {0xA3, 0x25A1}, {0xA4, 0x25A1}, {0xAE, 0x25C6}, {0xAF, 0x25C6}};
    static constexpr Symbol wingdings3[] = {{0x70, 0x25B2}, {0x71, 0x25BC}, {0x74, 0x25C0}, {0x75, 0x25B6},
                                            {0x76, 0x25C1}, {0x77, 0x25B7}, {0x7C, 0x25C2}, {0x7D, 0x25B8},
                                            {0x7E, 0x25B4}, {0x7F, 0x25BE}};
    static constexpr Symbol symbol[] = {{0xB7, 0x2022}, {0xA8, 0x2666}, {0xDE, 0x21D2}, {0xAE, 0x2192}, {0x2D, 0x2212}};

    constexpr uint bullet = 0x2022; // for signs without a likeness
    // Codes may come moved up by 0xF000: 0xF0FC becomes 0xFC, for which the first table gives
    // 0x2713. Codes outside 0xF000 to 0xF0FF are looked up as they are.
    const uint plain = code >= 0xF000 && code <= 0xF0FF ? code - 0xF000 : code;
    const auto look = [plain](const auto& symbols) -> uint {
        for (const Symbol& one : symbols)
            if (one.code == plain)
                return one.character;
        return bullet;
    };
    // The whole name is compared, so the order of these tests doesn't matter and "Wingdings 2"
    // doesn't end in the first table.
    if (font.compare(QLatin1String("Wingdings"), Qt::CaseInsensitive) == 0)
        return look(wingdings);
    if (font.compare(QLatin1String("Wingdings 2"), Qt::CaseInsensitive) == 0)
        return look(wingdings2);
    if (font.compare(QLatin1String("Wingdings 3"), Qt::CaseInsensitive) == 0)
        return look(wingdings3);
    if (font.compare(QLatin1String("Symbol"), Qt::CaseInsensitive) == 0)
        return look(symbol);
    // In other fonts a code from the moved range becomes a bullet; for ordinary characters 0 says
    // that there is no replacement.
    return code >= 0xF000 && code <= 0xF0FF ? bullet : 0;
}

const QString& symbolFamily()
{
    static const QString family = QStringLiteral("DejaVu Sans");
    return family;
}

} // namespace text
