#include "zenpando/beautify/apply/memory/colours/speaking/named_colors.h"

#include "zenpando/document/base/color_contrast.h"

#include <QColor>
#include <QRegularExpression>

#include <algorithm>
#include <array>

using namespace BEAUTIFYDOCUMENT;
using colored::Thing;

namespace
{

struct Name {
    int from, to; // degrees, beyond 360 where they pass red
    const char* words;
    const char* chinese; // without gaps between words
    double lightest = 1;
};

constexpr int noHue = -1; // greys

constexpr std::array names{
    Name{340, 376,
         "red|rot(?:e[mnrs]?)?|rouges?|roj[oa]s?|ross[oaei]|vermelh[oa]s?|rood|rode|röd[at]?|rødt?|czerwon\\w+",
         "[红紅]色"},
    Name{12, 45, "orange[ns]?|naranjas?|aranci(?:o|one|oni)|laranjas?|oranje|oransje|pomarańczow\\w+", "橙色"},
    Name{10, 45,
         "brown|braun(?:e[mnrs]?)?|bruns?|brunes?|marr[oó]n(?:es)?|marron[ei]|castanh[oa]s?|bruine?|brunt|brązow\\w+",
         "[棕褐]色", 0.45}, // a dark orange
    Name{40, 70, "yellow|gelb(?:e[mnrs]?)?|jaunes?|amarill[oa]s?|giall[oaei]|amarel[oa]s?|geel|gele|gul[at]?|żółt\\w+",
         "[黄黃]色"},
    Name{66, 175, "green|grün(?:e[mnrs]?)?|verte?s?|verdes?|verdi|groene?|grön[at]?|grønn?t?|zielon\\w+", "[绿綠]色"},
    Name{175, 255, "blue|blau(?:e[mnrs]?)?|bleue?s?|azul(?:es)?|blu|azzurr[oaei]|blauwe?|blåt?t?|niebiesk\\w+",
         "[蓝藍]色"},
    Name{250, 330, "purple|violett?e?s?|lila|morad[oa]s?|viola|rox[oa]s?|paarse?|fioletow\\w+", "紫色"},
    Name{noHue, noHue,
         "gr[ae]y|grau(?:e[mnrs]?)?|gris(?:es)?|grigi[oae]?|cinza|cinzent[oa]s?|grijze?|grijs|grå|szar\\w+", "灰色"},
};

constexpr char things[] =
    "(?:rows?|cells?|lines?|bars?|boxe?s?|dots?|Zeilen?|Felder|Balken|Punkte?|lignes?|cases?|filas?|celdas?)";

// What is drawn, and speaks of itself in a sentence: "each yellow dot is a hive".
constexpr char drawn[] = "(?:dots?|circles?|rings?|arrows?|stars?|squares?|triangles?|pins?|Punkte?n?|Kreise?n?|"
                         "Pfeile?n?|stip(?:pen)?|cirkels?|pijl(?:en)?)(?!\\w)|的?(?:圆点|圆圈|箭头|方块|三角)";
constexpr char drawnBefore[] = "(?<!\\w)(?:points?|cercles?|flèches?|étoiles?|carrés?|puntos?|círculos?|flechas?|"
                               "estrellas?|cuadrados?|punti|cerchio?|frecc(?:ia|e)|pontos?|setas?)\\h+";

const QRegularExpression& wordsFor(size_t name)
{
    static const auto patterns = [] {
        std::array<QRegularExpression, names.size()> made;
        for (size_t i = 0; i < made.size(); ++i)
            made[i] = QRegularExpression(
                QStringLiteral(
                    "(%5)?(?:(?<!\\w)(?:%1)(?!\\w)|%2)(\\s*[=:：]|\\h+\\w+\\h*=|\\h+%3\\h*[:：]|\\h*(?:%4))?")
                    .arg(QString::fromUtf8(names[i].words), QString::fromUtf8(names[i].chinese), QLatin1String(things),
                         QString::fromUtf8(drawn), QString::fromUtf8(drawnBefore)),
                QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption);
        return made;
    }();
    return patterns[name];
}

bool isCalled(size_t name, QRgb color, int leastChroma = 0)
{
    if (leastChroma > 0 ? chromaOf(color) < leastChroma : !isColored(color))
        return false;
    const int hue = QColor(color).hslHue();
    const Name& called = names[name];
    return ((hue >= called.from && hue <= called.to) || hue + 360 <= called.to) &&
           QColor(color).lightnessF() <= called.lightest;
}

// Paler ones are paper, and cards.
bool isGrey(const std::optional<colored::Paint>& paint)
{
    constexpr double darkest = 0.3, palest = 0.83;
    const double lightness = paint && !isColored(paint->color) ? QColor(paint->color).lightnessF() : 0;
    return lightness >= darkest && lightness <= palest;
}

bool isCalled(size_t name, const Thing& thing)
{
    if (names[name].from == noHue)
        return isGrey(thing.ground);
    constexpr int pale = 10; // of 255: cells are marked in tints
    return (thing.isOfTable() && thing.ground && isCalled(name, thing.ground->color, pale)) ||
           (thing.fill && isCalled(name, thing.fill->color)) || (thing.line && isCalled(name, thing.line->color));
}

bool areCalled(size_t name, const TextRuns& words)
{
    return std::ranges::any_of(words, [&](const TextRun& run) {
        const std::optional<QRgb> color = colored::pickedColorOf(run);
        return color && isCalled(name, *color);
    });
}

} // namespace

// A single one may be a fruit, a party or a forest, unless it is explained.
NamedColors::NamedColors(const std::vector<Thing>& things)
{
    std::set<size_t> explained;
    for (size_t name = 0; name < names.size(); ++name) {
        if (std::ranges::none_of(
                things, [&](const Thing& thing) { return isCalled(name, thing) || areCalled(name, thing.words); }))
            continue;
        for (const Thing& thing : things)
            for (auto found = wordsFor(name).globalMatch(thing.text); found.hasNext();) {
                const QRegularExpressionMatch match = found.next();
                if (thing.isOfTable() && !isCalled(name, thing) && match.captured() != thing.text.trimmed())
                    continue; // tables tell of many things
                m_names.insert(name);
                if (!match.captured(1).isEmpty() || !match.captured(2).isEmpty())
                    explained.insert(name);
            }
    }
    m_words = m_names;
    if (m_names.size() == 1)
        m_names = explained;
}

bool NamedColors::has(const Thing& thing) const
{
    return std::ranges::any_of(m_names, [&](size_t name) { return isCalled(name, thing); });
}

bool NamedColors::mayName(const Thing& thing) const
{
    return std::ranges::any_of(m_words, [&](size_t name) { return isCalled(name, thing); });
}

bool NamedColors::has(QRgb ofWords) const
{
    return std::ranges::any_of(m_names, [&](size_t name) { return isCalled(name, ofWords); });
}
