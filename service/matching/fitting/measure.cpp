/*
 * Measures a text once, with letters of 200 pixels, and gives widths as multiples of the size of
 * the letters, so one result serves all sizes: for 20 points in a room of 300, ask linesIn(15).
 * measured() cuts the text where a line may end, into words with their blanks, and counting lines
 * only means filling rows with these. Each Measure keeps its own texts, while the fonts are shared
 * by all of them and need a running QGuiApplication.
 */
#include "service/matching/fitting/measure.h"

#include <QFontInfo>
#include <QFontMetricsF>
#include <QRawFont>
#include <QRegularExpression>
#include <QTextBoundaryFinder>

#include <cmath>

namespace
{

constexpr int referenceSize = 200;    // pixels
constexpr double longestAddress = 14; // sizes of letters

struct Font {
    QFontMetricsF metrics;
    double lineHeight;
    QHash<QChar, double> advances;

    double widthOf(QChar letter)
    {
        auto known = advances.find(letter);
        // An advance of 120 pixels is kept as 0.6. A letter that comes as two surrogates gets 0.5
        // for each, so one size in all.
        if (known == advances.end())
            known =
                advances.insert(letter, letter.isSurrogate() ? 0.5 : metrics.horizontalAdvance(letter) / referenceSize);
        return *known;
    }
};

Font& fontOf(const QString& family, bool bold)
{
    // A std::map doesn't move its entries, so the reference to one font holds while others are
    // added. measured() relies on that when it looks up the East Asian face.
    static auto& known = *new std::map<std::pair<QString, bool>, Font>; // fonts must not outlive the application
    auto found = known.find({family, bold});
    if (found == known.end()) {
        QFont font(family);
        // The painter has narrower faces than the system for those that aren't installed.
        if (const QString found = QFontInfo(font).family();
            found != family && found.startsWith("DejaVu") && !found.contains("Mono"))
            font.setFamily(found.contains("Serif") ? "Liberation Serif" : "Liberation Sans");
        font.setPixelSize(referenceSize);
        font.setBold(bold);
        font.setHintingPreference(QFont::PreferNoHinting);
        const QRawFont raw = QRawFont::fromFont(font);
        const Font made{
            QFontMetricsF(font), (raw.ascent() + raw.descent() + std::max(0.0, raw.leading())) / referenceSize, {}};
        found = known.emplace(std::pair(family, bold), made).first;
    }
    return found->second;
}

// The letter that stands for masked ones is narrower than most. These are, in turn, as wide as ordinary words.
QString unmasked(QString text)
{
    static const QRegularExpression masked("z{3}");
    static const QString usual = "etaonisrhelcdau";
    // Once three z stand together, each z of the text is replaced, by its position: "zzz" at the
    // start becomes "eta". The length must stay the same, because rowsIn() cuts the original text
    // by the lengths of these words.
    if (text.contains(masked))
        for (int i = 0; i < text.size(); ++i)
            if (text[i] == 'z')
                text[i] = usual[i % usual.size()];
    return text;
}

// Of the web or of somebody's mail, around the place.
bool isInAddress(const QString& text, int place)
{
    static const QRegularExpression address("://|^www\\.|\\w@\\w"), blank("\\s");
    const int start = text.lastIndexOf(blank, place) + 1, end = text.indexOf(blank, place);
    return text.mid(start, end < 0 ? -1 : end - start).contains(address);
}

Measure::Text measured(const QString& text, const Face& face)
{
    Font& latin = fontOf(face.latin, face.bold);
    Measure::Text result;
    result.lineHeight = latin.lineHeight;
    QTextBoundaryFinder breaks(QTextBoundaryFinder::Line, text);
    // toNextBoundary() gives -1 behind the end, so an empty text has no words, just the line
    // height of its Latin face.
    for (int start = 0, end = breaks.toNextBoundary(); end > 0; start = end, end = breaks.toNextBoundary()) {
        Measure::Text::Word word;
        for (const QChar letter : text.midRef(start, end - start)) {
            const bool isEastAsian = letter.unicode() >= 0x2E80 && !letter.isSurrogate();
            if (isEastAsian)
                result.lineHeight = std::max(result.lineHeight, fontOf(face.eastAsian, false).lineHeight);
            (letter.isSpace() && letter != QChar::Nbsp ? word.blank : word.width) += // that one never ends a line
                isEastAsian ? 1 : latin.widthOf(letter.isSpace() ? ' ' : letter);
        }
        // Numbers may be broken behind their commas, and addresses behind their slashes, but only long ones should be.
        const QChar former = start > 0 ? text[start - 1] : QChar(' ');
        // If 1,000 is cut behind its comma, the two pieces become one word of length 5 again. At
        // the start of the text the former letter is taken as a blank, so nothing is joined while
        // there are no words yet.
        const bool goesOn =
            (text[start].isDigit() && former.isPunct() && former.unicode() < 0x80) ||
            (former == '/' && isInAddress(text, start) && result.words.last().width + word.width < longestAddress);
        word.length = end - start;
        if (goesOn) {
            const Measure::Text::Word begun = result.words.takeLast();
            word.width += begun.width;
            word.length += begun.length;
        }
        result.words.append(word);
    }
    return result;
}

} // namespace

double Measure::Text::widestWord() const
{
    double widest = 0;
    for (const Word& word : words)
        widest = std::max(widest, word.width);
    return widest;
}

double Measure::Text::width() const
{
    double sum = 0;
    for (const Word& word : words)
        sum += word.width + word.blank;
    return sum;
}

// Their number, and how wide the last one is.
static std::pair<int, double> linesOf(const QVector<Measure::Text::Word>& words, double width)
{
    // Keeps the division below from a width of zero or less.
    width = std::max(width, 1.0);
    int lines = 1;
    double used = 0;
    for (const Measure::Text::Word& word : words) {
        if (used > 0 && used + word.width > width) {
            ++lines;
            used = 0;
        }
        // A word of 25 in a width of 10 adds two lines and leaves 5 on the last. The blank is
        // added without a test, so it may run over the edge and starts no line by itself.
        const int broken = int(word.width / width);
        lines += broken;
        used += word.width - broken * width + word.blank;
    }
    return {lines, used};
}

int Measure::Text::linesIn(double width) const
{
    return linesOf(words, width).first;
}

double Measure::Text::lastLineIn(double width) const
{
    return linesOf(words, width).second;
}

// The reference stays valid while further texts are measured, as an unordered_map leaves its
// elements where they are.
const Measure::Text& Measure::of(const QString& text, const Face& face)
{
    const QString key = face.latin + (face.bold ? '+' : '-') + text;
    auto known = m_known.find(key);
    if (known == m_known.end()) {
        const QString eastAsian = face.eastAsian.isEmpty() ? QStringLiteral("Noto Sans CJK SC") : face.eastAsian;
        known = m_known.emplace(key, measured(unmasked(text), {face.latin, eastAsian, face.bold})).first;
    }
    return known->second;
}

QStringList Measure::rowsIn(double width, const QString& text, const Face& face)
{
    // One row is there from the start, so last() has something to add to and an empty text gives
    // one empty row.
    QStringList rows(QString{});
    double used = 0;
    int start = 0;
    for (const Text::Word& word : of(text, face).words) {
        if (used > 0 && used + word.width > width) {
            rows += QString();
            used = 0;
        }
        // Blanks stay at the end of their row, so the rows joined are the text again.
        rows.last() += text.midRef(start, word.length);
        used += word.width + word.blank;
        start += word.length;
    }
    return rows;
}
