#include "zenpando/beautify/apply/memory/words/typed_blanks.h"

#include "zenpando/beautify/apply/memory/words/shown_paragraphs.h"

#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"

#include <QRegularExpression>

#include <ranges>

using namespace BEAUTIFYDOCUMENT;

namespace
{

struct Blanks {
    text::TextSpan span;
    QString before;
    bool endLine;
};

std::vector<Blanks> blanksOf(const text::TextBody& body)
{
    static const QRegularExpression several(QStringLiteral("(?<=\\S) {2,}(?=\\S)"));
    const QString letters = body.text();
    std::vector<Blanks> found;
    for (auto match = several.globalMatch(letters); match.hasNext();) {
        const QRegularExpressionMatch one = match.next();
        const int start = one.capturedStart(), end = one.capturedEnd();
        const int paragraph = body.paragraph(body.paragraphAt(start)).start;
        found.push_back({{start, end - start},
                         letters.mid(paragraph, start - paragraph).simplified(),
                         body.layout().lineAt(start - 1) != body.layout().lineAt(end)});
    }
    return found;
}

} // namespace

TypedBlanks::TypedBlanks(_Slide& slide)
{
    for (const drawing::AbstractShape* leaf : shownTexts(slide))
        for (const Blanks& blanks : blanksOf(*leaf->textBody()))
            if (blanks.endLine)
                m_unseen.insert(blanks.before);
}

void TypedBlanks::keepUnseen(_Slide& slide) const
{
    if (m_unseen.isEmpty())
        return;
    for (drawing::AbstractShape* leaf : shownTexts(slide))
        for (const Blanks& blanks : blanksOf(*leaf->textBody()) | std::views::reverse)
            if (!blanks.endLine && m_unseen.contains(blanks.before))
                leaf->textBody()->remove(blanks.span.start, blanks.span.length - 1);
}
