#include "zenpando/document/shapes/kept_faces.h"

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
    static const QRegularExpression names("mono\\b|courier|consol|menlo|monaco|\\bcode\\b|typewriter|fixedsys",
                                          QRegularExpression::CaseInsensitiveOption);
    return face.contains(names);
}

bool isGap(const QString& text, const TextRange& run)
{
    static const QRegularExpression numberAtStart("(^|\\r)\\d+$");
    const QString blanks = run.text();
    return !blanks.isEmpty() && blanks.trimmed().isEmpty() &&
           (blanks.size() > 1 || text.left(run.start() - 1).contains(numberAtStart));
}

HRESULT setLatinFace(const TextRange& text, const QString& face)
{
    std::vector<TextRange> plain;
    const int count = text.runCount();
    for (int number = 1; number <= count; ++number)
        if (const TextRange run = text.run(number); !keepsItsFace(run.font().name()) && !isGap(text.text(), run))
            plain.push_back(run);
    if (int(plain.size()) == count)
        plain = {text};
    for (const TextRange& range : plain)
        if (const HRESULT code = range.font().setName(face); failed(code))
            return code;
    return S_OK;
}

} // namespace BEAUTIFYDOCUMENT
