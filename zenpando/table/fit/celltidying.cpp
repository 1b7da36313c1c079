/*
 * Edits the texts of a table in place, cell by cell through Table::editCells. One pass takes
 * blanks off both ends of a text and then, in the head row, takes out the breaks; since trimming
 * comes first, no break is left at an end by then. The other pass strips the letters run by run,
 * but for a list of kept properties. All work goes from the back of a text to its front, so that
 * places still to be visited keep their numbers.
 */
#include "zenpando/table/fit/celltidying.h"

#include "host/document/shape.h"
#include "host/document/table.h"
#include "host/text/textbody.h"

#include <algorithm>

namespace
{

// What stands beside it needs no blank.
bool joins(QChar letter)
{
    switch (letter.script()) {
    case QChar::Script_Han:
    case QChar::Script_Hiragana:
    case QChar::Script_Katakana:
        return true;
    default:
        return letter.isSpace() || letter == QChar::CarriageReturn || (letter >= 0x3000 && letter <= 0x303F) ||
               (letter >= 0xFF00 && letter <= 0xFFEF);
    }
}

HRESULT trimCellText(text::TextBody& body)
{
    // The last place of the body is left out, so trimming never touches it.
    const QString text = body.text(0, body.length() - 1);
    const auto isLetter = [](QChar letter) { return !letter.isSpace(); };
    const int start = int(std::find_if(text.begin(), text.end(), isLetter) - text.begin());
    const int end = int(std::find_if(text.rbegin(), text.rend(), isLetter).base() - text.begin());
    if (text.isEmpty() || (start == 0 && end == text.size()))
        return S_OK;
    // In a text of blanks alone the searches cross: start is its size and end is 0.
    if (start >= end)
        return body.remove(0, text.size());
    const HRESULT code = end < text.size() ? body.remove(end, text.size() - end) : S_OK;
    return failed(code) || start == 0 ? code : body.remove(0, start);
}

HRESULT removeHeadBreaks(text::TextBody& body)
{
    for (int i = body.length() - 2; i > 0; --i) {
        const QString around = body.text(i - 1, 3);
        if (around[1] != QChar::CarriageReturn)
            continue;
        // A break counts as a blank here, so of several in a row all but the first just go:
        // "a\r\rb" becomes "a\rb", and then "a b".
        const bool touches = joins(around[0]) || joins(around[2]);
        HRESULT code = touches ? S_OK : body.insert(i, QStringLiteral(" "));
        if (succeeded(code))
            code = body.remove(i + (touches ? 0 : 1), 1);
        if (failed(code))
            return code;
    }
    return S_OK;
}

} // namespace

HRESULT tidyCellTexts(Table& table, int headRow)
{
    return table.editCells({0, table.rowCount(), 0, table.columnCount()}, [&](Shape& cell) {
        text::TextBody* body = cell.textFrame().body();
        const HRESULT code = body ? trimCellText(*body) : S_OK;
        const bool isOfHead = body && Table::numberOf(cell.textFrame().body()->cell().parent()) == headRow;
        return failed(code) || !isOfHead ? code : removeHeadBreaks(*body);
    });
}

HRESULT resetCellFormatting(Table& table)
{
    constexpr quint32 kept[] = {text::RunBaseline,   text::RunLanguage,  text::RunSecondLanguage, text::RunNoProofing,
                                text::RunClickLink,  text::RunHoverLink, text::RunBookmark,       text::RunExtensions,
                                text::RunSymbolFace, text::RunDirtyMark, text::RunSpellingMark};
    constexpr int clearsMissing = 2;
    return table.editCells({0, table.rowCount(), 0, table.columnCount()}, [&](Shape& cell) {
        text::TextBody* body = cell.textFrame().body();
        for (int end = body ? body->length() : 0; end > 0;) {
            // At least one letter is taken each time, so the loop ends whatever start the run
            // tells.
            const int start = std::min(end - 1, body->run(body->runAt(end - 1)).start);
            const text::PropertySet old = body->runProperties(start);
            text::PropertySet plain(text::PropertySet::Kind::Run);
            // Only what the run itself owns is carried over; what it merely inherits isn't written
            // into it.
            for (const quint32 id : kept)
                if (old.isOwn(id))
                    plain.put(id, *old.find(id));
            if (const HRESULT code = body->apply(plain, start, end - start, clearsMissing); failed(code))
                return code;
            end = start;
        }
        return S_OK;
    });
}
