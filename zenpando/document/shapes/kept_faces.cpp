/*
 * Changes the face of a text but leaves alone what depends on its present one. setLatinFace goes
 * through the runs: keepsItsFace rules out those in symbol or fixed-width faces, withoutGaps cuts
 * the spacing blanks out of the others, and what remains gets the new face.
 * giveNumbersTheFaceOfWords cares for the numbers of lists, whose font is a property of the
 * paragraph and not of its runs.
 */
#include "zenpando/document/shapes/kept_faces.h"

#include "host/text/propertyset.h"
#include "host/text/textbody.h"
#include "host/text/textframe.h"

#include <QRegularExpression>

#include <vector>

namespace BEAUTIFYDOCUMENT
{

bool isSymbolFace(const QString& face)
{
    return face == "Symbol" || face == "Webdings" || face.startsWith("Wingdings");
}

bool isFixedWidthFace(const QString& face)
{
    // "mono" counts only at the end of a word and "code" only as a whole word; the other names
    // match anywhere, whatever their case.
    static const QRegularExpression names("mono\\b|courier|consol|menlo|monaco|\\bcode\\b|typewriter|fixedsys",
                                          QRegularExpression::CaseInsensitiveOption);
    return face.contains(names);
}

static bool isGap(const QString& text, const TextRange& run)
{
    static const QRegularExpression numberAtStart("(^|\\r)\\d+$");
    const QString blanks = run.text();
    // A single blank is a gap only after a number that opens a paragraph: in "12 Plan" a run of
    // just the blank starts at 3, and the 2 characters before it are the number. Longer runs of
    // blanks are gaps anywhere.
    return !blanks.isEmpty() && blanks.trimmed().isEmpty() &&
           (blanks.size() > 1 || text.left(run.start() - 1).contains(numberAtStart));
}

std::vector<TextRange> withoutGaps(const QString& text, const TextRange& run)
{
    static const QRegularExpression gap(" {4,}");
    const QString words = run.text();
    if (isGap(text, run))
        return {};
    std::vector<TextRange> parts;
    int start = 0;
    const auto addUntil = [&](int end) {
        if (end > start)
            parts.push_back(run.characters(start, end - start));
    };
    for (auto found = gap.globalMatch(words); found.hasNext();) {
        const QRegularExpressionMatch match = found.next();
        addUntil(match.capturedStart());
        start = match.capturedEnd();
    }
    // A gap moves start past 0 even when it stands at the very front, so 0 means that none was
    // found.
    if (start == 0)
        return {run};
    addUntil(words.size());
    return parts;
}

HRESULT setLatinFace(const TextRange& text, const QString& face)
{
    std::vector<TextRange> plain;
    bool isWhole = true;
    for (int number = 1; number <= text.runCount(); ++number) {
        const TextRange run = text.run(number);
        const std::vector<TextRange> parts =
            keepsItsFace(run.font().name()) ? std::vector<TextRange>() : withoutGaps(text.text(), run);
        // Stays true while each run comes back as one part of full length; then the text is set in
        // one go and not part by part.
        isWhole = isWhole && parts.size() == 1 && parts.front().length() == run.length();
        plain.insert(plain.end(), parts.begin(), parts.end());
    }
    if (isWhole)
        plain = {text};
    // Faces are set only after the loop over the runs, so run numbers can't shift while they are
    // being counted.
    for (const TextRange& range : plain)
        if (const HRESULT code = range.font().setName(face); failed(code))
            return code;
    return S_OK;
}

HRESULT giveNumbersTheFaceOfWords(text::TextBody& body)
{
    // Holds a single property, so applying it leaves the rest of a paragraph's look as it is.
    text::PropertySet follows(text::PropertySet::Kind::Paragraph);
    follows.set(text::BulletFontFollows, 1);
    for (int number = 0; number < body.paragraphCount(); ++number) {
        const text::TextSpan span = body.paragraph(number);
        const text::PropertySet look = body.paragraphProperties(span.start);
        if (look.bulletKind() != BulletNumbered || look.get(text::BulletFontFollows) == 1 ||
            keepsItsFace(look.text(text::BulletFont)))
            continue;
        if (const HRESULT code = body.apply(follows, span.start, span.length); failed(code))
            return code;
    }
    return S_OK;
}

} // namespace BEAUTIFYDOCUMENT
