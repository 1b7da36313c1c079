/*
 * Keeps the size and letter width that a text had of its own while it is shown in another size.
 * noteOwnLetters tags a shape with three numbers, own size, shown size and width; ownLettersOf
 * reads them back as long as the shown size still fits, and otherwise measures the letters as they
 * stand. Both go by the first letter that isn't blank.
 */
#include "zenpando/beautify/apply/memory/words/own_letters.h"

#include "host/document/shape.h"
#include "host/text/fonts.h"
#include "host/text/textframe.h"

#include <QFontMetricsF>

#include <algorithm>
#include <cmath>

// The own size, the one that the text was given, and how wide its own letters are.
static const QString ownLettersTag = QStringLiteral("sizeInOwnLetters");
static constexpr double sameSize = 0.3; // points

// Blanks before it may be in another face.
static Font fontOfFirstLetter(const Shape& text)
{
    const TextRange range = text.textFrame().textRange();
    const QString letters = range.text();
    const auto first = std::ranges::find_if(letters, [](QChar letter) { return !letter.isSpace(); });
    // Text of blanks alone falls back on its first character.
    return range.characters(first == letters.end() ? 0 : int(first - letters.begin()), 1).font();
}

double shownSizeOf(const Shape& text)
{
    return fontOfFirstLetter(text).size();
}

QFont latinFaceOf(const Shape& text, int pixels)
{
    const Font font = fontOfFirstLetter(text);
    QFont face(text::familyFor(font.name(), text::Script::Latin));
    face.setPixelSize(pixels);
    face.setBold(font.bold() == TriTrue);
    face.setHintingPreference(QFont::PreferNoHinting);
    return face;
}

// Faces are told apart by their Latin letters only: all others count as equally wide in each.
double letterWidthOf(const Shape& text)
{
    static const QString sentence = QStringLiteral("How we plan to reach more people in the next three years");
    // The result is a share of the letter size: an advance of 5600 pixels over the 56 characters
    // gives 0.5.
    constexpr int size = 200;
    const QString words = text.textFrame().textRange().text();
    const auto letters = std::ranges::count_if(words, [](QChar letter) { return !letter.isSpace(); });
    const auto others = std::ranges::count_if(
        words, [](QChar letter) { return text::scriptOf(letter.unicode(), false) != text::Script::Latin; });
    // Of 10 letters, 6 in other scripts give the fixed width, while with 5 the face is still
    // measured.
    if (2 * others > letters)
        return 1;
    return QFontMetricsF(latinFaceOf(text, size)).horizontalAdvance(sentence) / (size * sentence.size());
}

OwnLetters ownLettersOf(const Shape& text, Shape& noted)
{
    const double size = shownSizeOf(text);
    const QStringList note = noted.tags().value(ownLettersTag).split('/');
    // A note of 24/18/0.5 gives 24 back while the first letter is within 0.3 of 18. At 20 the note
    // is out of date, and 20 counts as the own size.
    if (note.size() == 3 && std::abs(note[1].toDouble() - size) < sameSize)
        return {note[0].toDouble(), note[2].toDouble(), false};
    return {size, letterWidthOf(text), true};
}

void noteOwnLetters(const OwnLetters& own, const Shape& text, Shape& noted)
{
    // Back at its own size a text needs no note, so an earlier one goes.
    if (const double size = shownSizeOf(text); std::abs(size - own.size) > sameSize)
        noted.tags().add(ownLettersTag, QStringLiteral("%1/%2/%3").arg(own.size).arg(size).arg(own.width));
    else
        noted.tags().remove(ownLettersTag);
}
