/*
 * Finds a two-line title that is broken within a run of Chinese letters, and changes the width of
 * its shape so that the break falls after the space or punctuation before that run. The new width
 * is computed from the measured parts, then tested on the real layout and undone if the break is
 * not where it should be.
 */
#include "zenpando/beautify/apply/memory/covers/title_breaks.h"

#include "zenpando/beautify/apply/memory/words/regained_sizes.h"
#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

static bool isChinese(QChar letter)
{
    return letter.script() == QChar::Script_Han;
}

static bool endsPhrase(QChar letter) // no bracket that opens
{
    return letter.isSpace() || letter.category() == QChar::Punctuation_Other ||
           letter.category() == QChar::Punctuation_Close || letter.category() == QChar::Punctuation_FinalQuote;
}

void breakTitleBetweenPhrases(_Slide& slide)
{
    constexpr int fewest = 2;   // letters on a line
    constexpr double spare = 1; // points
    Shape* title = titlePlaceholderOf(slide.shapes());
    if (!title || !title->drawing().hasText() || title->textFrame().textRange().lineCount() != 2)
        return;
    const TextRange text = title->textFrame().textRange();
    const QString letters = text.text();
    // Lines start counting at 1 and the string at 0, so this is also the number of letters on the
    // first line.
    const auto endOfFirstLine = [&] { return text.line(2).start() - 1; };
    const int end = endOfFirstLine();
    // Punctuation is not of the Han script, so a title that already breaks beside it is left
    // alone.
    if (end < 1 || end >= letters.size() || !isChinese(letters[end - 1]) || !isChinese(letters[end]))
        return;
    int phrase = end;
    while (phrase > 0 && letters[phrase - 1].isLetterOrNumber())
        --phrase;
    // Also keeps the index from going below 0 where the walk back found no end of a phrase.
    if (phrase < fewest || !endsPhrase(letters[phrase - 1]))
        return;
    // Take 11 equally wide letters, the sixth a comma, broken after the eighth. The parts have 6
    // and 5 letters, so room for 6 moves the break behind the comma. With parts of 4 and 7 the
    // first line would take 7 again, and the change is undone.
    const double width = std::max(text.characters(0, phrase).boundWidth(),
                                  text.characters(phrase, end - phrase).boundWidth() + text.line(2).boundWidth());
    const double margins = title->textFrame().marginLeft() + title->textFrame().marginRight();
    slide.presentation().transactionTool().change([&] {
        const HRESULT code = changeWidth(*title, width + margins + spare - title->width());
        return !failed(code) && text.lineCount() == 2 && endOfFirstLine() == phrase ? S_OK : E_FAIL;
    });
}
