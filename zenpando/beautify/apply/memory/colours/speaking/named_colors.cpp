/*
 * Finds out which colours the words of a slide speak of, so that things in those colours can be
 * recognised. A table of names holds the hues of a colour and patterns for its words in many
 * languages; one group of helpers asks whether a thing or text has such a colour, another whether
 * a text mentions it. The constructor of NamedColors brings both together: a name counts when
 * something on the slide has the colour and the text mentions it, or when it belongs to a
 * landmark. Its sets m_names, m_words and m_written then answer the queries, from strict to
 * lenient. drawnLandmarks works without them and pairs labels with the shapes they stand beside.
 */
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
    const char* joined; // signs of languages without gaps between words
    double lightest = 1;
    const char* landmarks = nullptr; // which have this colour on a map
};

// These lie below every real hue, so the test by hue can't match them. Greys, whites and blacks
// are found by lightness instead.
constexpr int noHue = -1; // greys
constexpr int white = -2;
constexpr int black = -3;

// The single signs count at the end of the text alone, so it has to be trimmed before it is
// matched. "\w+see" wants letters before it, which keeps the English verb "see" out.
constexpr char waters[] =
    "(?<!\\w)(?:river|lake|sea|ocean|canal|meer|\\w+see|\\w*fluss|\\w*bach|rivière|fleuve|lac|mer|río|lago|mar|"
    "fiume|mare|rio|rivier|zee|rzeka|jezioro|morze|река|озеро|море|nehri?|gölü?|denizi?)(?!\\w)|(?<!上)[河湖海江]$";
constexpr char woods[] =
    "(?<!\\w)(?:woods?|forest|park|meadow|\\w*wald|\\w*wiese|forêt|bois|parc|bosque|parque|bosco|parco|floresta|bos|"
    "лес|парк|orman[ıi]?)(?!\\w)|[树樹森]林|公[园園]";

// Ranges overlap on purpose of matching: hue 40 answers to orange and yellow, and to brown as well
// when its lightness is at most 0.45. Hues between 330 and 340 have no name. Groups in these
// patterns must not capture, as the constructor reads groups 1 and 2 of the whole expression by
// number.
constexpr std::array names{
    Name{340, 376,
         "red|rot(?:e[mnrs]?)?|rouges?|roj[oa]s?|ross[oaei]|vermelh[oa]s?|rood|rode|röd[at]?|rødt?|czerwon\\w+|"
         "красн(?:~)|kırmızı(?:lar)?",
         "[红紅赤]"},
    Name{12, 45,
         "orange[ns]?|naranjas?|aranci(?:o|one|oni)|laranjas?|oranje|oransje|pomarańczow\\w+|оранжев(?:~)|turuncu",
         "橙|オレンジ"},
    Name{10, 45,
         "brown|braun(?:e[mnrs]?)?|bruns?|brunes?|marr[oó]n(?:es)?|marron[ei]|castanh[oa]s?|bruine?|brunt|brązow\\w+|"
         "коричнев(?:~)|kahverengi",
         "[棕褐茶]", 0.45}, // a dark orange
    Name{36, 70,
         "yellow|gelb(?:e[mnrs]?)?|jaunes?|amarill[oa]s?|giall[oaei]|amarel[oa]s?|geel|gele|gul[at]?|żółt\\w+|"
         "ж[её]лт(?:~)|sarı(?:lar)?",
         "[黄黃]"},
    Name{66, 175,
         "green|grün(?:e[mnrs]?)?|verte?s?|verdes?|verdi|groene?|grön[at]?|grønn?t?|zielon\\w+|зел[её]н(?:~)|"
         "yeşil(?:ler)?",
         "[绿綠緑]", 1, woods},
    Name{175, 255,
         "blue|blau(?:e[mnrs]?)?|bleue?s?|azul(?:es)?|blu|azzurr[oaei]|blauwe?|blåt?t?|niebiesk\\w+|"
         "син(?:ий|яя|ее|ие|его|ей|им|их|юю)|голуб(?:~)|mavi(?:ler)?",
         "[蓝藍青]", 1, waters},
    Name{250, 330, "purple|violett?e?s?|lila|morad[oa]s?|viola|rox[oa]s?|paarse?|fioletow\\w+|фиолетов(?:~)", "紫"},
    Name{noHue, noHue,
         "gr[ae]y|grau(?:e[mnrs]?)?|gris(?:es)?|grigi[oae]?|cinza|cinzent[oa]s?|grijze?|grijs|grå|szar\\w+|сер(?:~)",
         "灰"},
    Name{white, white,
         "white|weiß(?:e[mnrs]?)?|blanc(?:he)?s?|blanc[oa]s?|bianc(?:[oa]|hi|he)|branc[oa]s?|wit(?:te)?|vitt?|"
         "hvi[dt]e?|biał\\w+|бел(?:~)|beyaz",
         "白"},
    Name{black, black,
         "black|schwarz(?:e[mnrs]?)?|noire?s?|negr[oa]s?|ner[oaie]|pret[oa]s?|zwarte?|svart[ae]?|czarn\\w+|"
         "ч[её]рн(?:~)|siyah",
         "黑"},
};

// Put in for each "~" in the words of a name, so that sign can't be used there for itself.
constexpr char endings[] = "ый|ой|ая|ое|ые|ого|ому|ым|ых|ую"; // for "~"

// What is drawn, and speaks of itself in a sentence: "each yellow dot is a hive", "only the two red ones".
constexpr char drawn[] =
    "(?:ones?|dots?|circles?|rings?|arrows?|stars?|squares?|triangles?|pins?|rows?|cells?|lines?|bars?|boxe?s?|"
    "Punkte?n?|Kreise?n?|Pfeile?n?|Linien?|Zeilen?|Felder|Balken|stip(?:pen)?|cirkels?|pijl(?:en)?|lijn(?:en)?|"
    "punkt\\w*|lini\\w+|strzałk\\w+|точ\\w+|круг\\w*|стрелк\\w+|noktal?a?r?|çizgi(?:ler)?|daire(?:ler)?)(?!\\w)|"
    "[的の]?小?(?:圆?点|圆圈|箭头|方块|三角|线|点|丸|線|矢印)";
constexpr char drawnBefore[] =
    "(?<!\\w)(?:points?|cercles?|flèches?|étoiles?|carrés?|lignes?|cases?|puntos?|círculos?|flechas?|estrellas?|"
    "cuadrados?|filas?|celdas?|líneas?|punti|cerchio?|frecc(?:ia|e)|line[ae]|pontos?|setas?|linhas?|"
    "two|three|four|both|zwei|drei|vier|beiden?|deux|trois|quatre|dos|tres|cuatro|due|tre|quattro|dois|duas|três|"
    "quatro|twee|drie|två|dwa|dwie|trzy|дв[ае]|три|iki|üç)\\h+|[两兩三四]个";

// Without the Unicode properties, \w would know ASCII letters only, and the checks for the edges
// of words would fail beside letters such as "ö" or "ж".
const auto anyCase = QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption;

const QRegularExpression& wordsFor(size_t name)
{
    // Compiled once, at the first call, and in the order of names, so that an index fits both
    // arrays.
    static const auto patterns = [] {
        std::array<QRegularExpression, names.size()> made;
        // Group 1 is a word before the name, group 2 what explains it afterwards. "two red dots"
        // gives "two " and " dots", and "red line =" gives " line =". Signs without gaps need 色, い
        // or a following equals sign or colon, or they would match inside other words. The four
        // texts go into one call of arg, which doesn't search them for place markers again.
        for (size_t i = 0; i < made.size(); ++i)
            made[i] = QRegularExpression(
                QStringLiteral("(%4)?(?:(?<!\\w)(?:%1)(?!\\w)|(?:%2)(?:色|い|(?=\\s*[=:：＝])))(\\s*[=:：＝]|\\h+\\w+"
                               "\\h*=|\\h*(?:%3))?")
                    .arg(QString::fromUtf8(names[i].words).replace(u'~', QString::fromUtf8(endings)),
                         QString::fromUtf8(names[i].joined), QString::fromUtf8(drawn), QString::fromUtf8(drawnBefore)),
                anyCase);
        return made;
    }();
    return patterns[name];
}

bool isCalled(size_t name, QRgb color, int leastChroma = 0)
{
    // This must come first: Qt gives greys the hue -1, and -1 + 360 = 359 would pass for red
    // below.
    if (leastChroma > 0 ? chromaOf(color) < leastChroma : !isColored(color))
        return false;
    const int hue = QColor(color).hslHue();
    const Name& called = names[name];
    // The second half serves ranges that pass 360. For red, up to 376, hue 10 becomes 370 and
    // fits, while 20 becomes 380 and doesn't.
    return ((hue >= called.from && hue <= called.to) || hue + 360 <= called.to) &&
           QColor(color).lightnessF() <= called.lightest;
}

// Paler ones are paper, and cards.
bool isGrey(const std::optional<colored::Paint>& paint)
{
    constexpr double darkest = 0.3, palest = 0.83;
    // No paint, or a coloured one, counts as lightness 0 and so fails the lower bound.
    const double lightness = paint && !isColored(paint->color) ? QColor(paint->color).lightnessF() : 0;
    return lightness >= darkest && lightness <= palest;
}

// By the words on it: the page and its cards are white, too, and letters black.
bool isCalledByItsWords(size_t name, const Thing& thing)
{
    constexpr double leastLight = 0.97, mostDark = 0.25;
    if (thing.isOfTable() || !thing.ground || !thing.ground->isPicked || isColored(thing.ground->color))
        return false;
    const double lightness = QColor(thing.ground->color).lightnessF();
    // Only white and black get here, so whatever isn't white is tested as black.
    return (names[name].from == white ? lightness >= leastLight : lightness <= mostDark) &&
           wordsFor(name).match(thing.text).hasMatch();
}

bool isCalled(size_t name, const Thing& thing)
{
    if (names[name].from == noHue)
        return isGrey(thing.ground);
    if (names[name].from == white || names[name].from == black)
        return isCalledByItsWords(name, thing);
    // Cells of tables need just this much chroma, where shapes have to pass isColored.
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

// And with nothing that goes on from it: "green energy" is no colour.
bool beginsWithName(size_t name, const QString& words)
{
    static const QRegularExpression goingOn(QStringLiteral("^\\h*\\w"), anyCase);
    const QString text = words.trimmed();
    const QRegularExpressionMatch match = wordsFor(name).match(text);
    // "Green dots" passes, since the match takes in " dots" and nothing is left. In "Green energy"
    // the match ends after "Green", and the word that follows rules it out.
    return match.hasMatch() && match.capturedStart() == 0 && !goingOn.match(text.mid(match.capturedEnd())).hasMatch();
}

// "River Ash" in blue, beside its bends.
bool isLandmark(size_t name, const Thing& thing)
{
    constexpr int longest = 24; // letters
    const char* words = names[name].landmarks;
    // Just the names with a pattern for landmarks can pass. The colour may be that of the shape or
    // of its letters.
    return words && !thing.isOfTable() && thing.text.size() <= longest &&
           (isCalled(name, thing) || areCalled(name, thing.words)) &&
           QRegularExpression(QString::fromUtf8(words), anyCase).match(thing.text.trimmed()).hasMatch();
}

// The river that a name stands beside. What lies behind a headline or marks it isn't meant.
bool isDrawnBeside(size_t name, const Thing& river, const Thing& label)
{
    constexpr double nearby = 12, thinnest = 8, shortest = 100; // points
    const QRectF& frame = river.frame;
    // A label whose middle lies on the shape is written over it, not beside it. Otherwise it has
    // to touch the frame widened by 12 points on each side.
    return !river.isOfTable() && river.text.trimmed().isEmpty() && river.fill && isCalled(name, river.fill->color) &&
           std::min(frame.width(), frame.height()) >= thinnest && std::max(frame.width(), frame.height()) >= shortest &&
           !frame.contains(label.frame.center()) &&
           frame.adjusted(-nearby, -nearby, nearby, nearby).intersects(label.frame);
}

} // namespace

colored::Things colored::drawnLandmarks(const std::vector<Thing>& things)
{
    // These point into the vector passed in, which has to outlive them. A label beside two shapes
    // is listed twice, so callers can't count on distinct entries.
    Things landmarks;
    for (size_t name = 0; name < names.size(); ++name)
        for (const Thing& label : things)
            if (isLandmark(name, label))
                for (const Thing& drawn : things)
                    if (isDrawnBeside(name, drawn, label))
                        landmarks.insert(landmarks.end(), {&drawn, &label});
    return landmarks;
}

// A single one may be a fruit, a party or a forest, unless it is explained.
NamedColors::NamedColors(const std::vector<Thing>& things)
{
    std::set<size_t> explained;
    for (size_t name = 0; name < names.size(); ++name) {
        // A colour that nothing on the slide has is skipped, however often the text mentions it.
        if (std::ranges::none_of(
                things, [&](const Thing& thing) { return isCalled(name, thing) || areCalled(name, thing.words); }))
            continue;
        if (std::ranges::any_of(things, [&](const Thing& thing) { return isLandmark(name, thing); }))
            m_names.insert(name);
        for (const Thing& thing : things)
            for (auto found = wordsFor(name).globalMatch(thing.text); found.hasNext();) {
                const QRegularExpressionMatch match = found.next();
                // The text of a cell counts if the cell has the colour itself or says nothing but
                // the name.
                if (thing.isOfTable() && !isCalled(name, thing) && match.captured() != thing.text.trimmed())
                    continue; // tables tell of many things
                m_names.insert(name);
                if (!match.captured(1).isEmpty() || !match.captured(2).isEmpty() || names[name].from == black)
                    explained.insert(name);
            }
    }
    // Copied before the next step narrows the names, so that mayName still knows one that has() no
    // longer does.
    m_words = m_names;
    // With "red" as the sole name and neither "two red dots" nor "red =" anywhere, this leaves
    // m_names empty. A single colour known just from a landmark goes, too.
    if (m_names.size() == 1)
        m_names = explained;
    // Goes through the wider set, so a word written in its own colour is remembered even when its
    // name was dropped above.
    for (const size_t name : m_words)
        for (const Thing& thing : things)
            for (const TextRun& run : thing.words)
                if (const std::optional<QRgb> color = colored::pickedColorOf(run);
                    color && isCalled(name, *color) && beginsWithName(name, thing.text.mid(run.start, run.length)))
                    m_written.insert(*color);
}

bool NamedColors::has(const Thing& thing) const
{
    // Written colours are compared exactly, not by hue, and count even if m_names is empty.
    if (!thing.isOfTable() &&
        ((thing.fill && isWritten(thing.fill->color)) || (thing.line && isWritten(thing.line->color))))
        return true;
    return std::ranges::any_of(m_names, [&](size_t name) { return isCalled(name, thing); });
}

bool NamedColors::mayName(const Thing& thing) const
{
    // The lenient question: it includes a single name that nothing explains.
    return std::ranges::any_of(m_words, [&](size_t name) { return isCalled(name, thing); });
}

bool NamedColors::isWritten(QRgb color) const
{
    return m_written.contains(color);
}

bool NamedColors::has(QRgb ofWords) const
{
    // Finds hues alone; for greys, whites and blacks the answer is no, even if the text names
    // them.
    return std::ranges::any_of(m_names, [&](size_t name) { return isCalled(name, ofWords); });
}
